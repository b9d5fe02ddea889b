/*
 * Shows either a medal or a text for a place, setting both visibilities each time so that a row
 * can be filled again.
 */
#include "controls/RankList.h"

#include "core/system/Language.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

std::string rankText(int place) { return place ? std::to_string(place) : Language::get("rank", 16); }

void showRankPlace(const Node& row, int place) {
    // Place 0 gets no medal; its label says what rankText has for it.
    const bool hasMedal = place >= 1 && place <= 3;
    if (auto* medal = row.find<Image>("Image_xuhao")) {
        medal->setVisible(hasMedal);
        if (hasMedal) medal->setPicture(fmt::format("UIImages/common_ranking_icon_{}.png", place));
    }
    if (auto* number = row.find<Label>("Text_xuhao")) {
        number->setVisible(!hasMedal);
        number->setText(rankText(place));
    }
}
