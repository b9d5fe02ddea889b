/*
 * Fills controls that the layouts already have: a flag from the row of CorpsIconData with the
 * given id, and a member's place from its message record.
 */
#include "gui/topduel/CorpsParts.h"

#include "ctrl/contests/TopDuelController.h"
#include "engine/base/Format.h"
#include "engine/ui/Control.h"
#include "gui/common/RoleFigure.h"

void showCorpsFlag(Image& flag, int icon) {
    for (const Value& row : TopDuelController::kContest.rows("CorpsIconData").items()) {
        if (row["id"].toInt() != icon) continue;
        flag.setPicture(fmt::format("UIImages/{}.png", row["bgRes"].text()));
        control<Image>(flag, "Image_tubiao").setPicture(fmt::format("UIImages/{}.png", row["icon"].text()));
    }
}

void showCorpsMember(Node& place, const msg::CorpsMember& member) {
    // The figure takes its looks as pairs of key and value, so the message's list is converted
    // first.
    Appearances looks;
    for (const msg::Show& look : member.animates()) looks.push_back({look.key(), look.val()});
    showPlayerFigure(control(place, "Panel_xingxiang"), member.career(), looks);
    control<Label>(place, "Text_mingzi").setText(member.name());
    control<Label>(place, "BitmapFontLabel_1").setText(std::to_string(member.power()));
}
