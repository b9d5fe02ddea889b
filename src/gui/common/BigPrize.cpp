/*
 * Fills the prize part of a page that the caller owns, either with a floating picture and a text
 * or with a figure and up to four skill buttons. Both ways begin in choosePanel(), which shows one
 * panel, hides the other, writes the name and returns the panel in which the further controls are
 * looked up. Nothing is remembered between calls.
 */
#include "gui/common/BigPrize.h"

#include "core/config/SkillConfig.h"
#include "core/pop/UIer.h"
#include "core/skill/SkillTip.h"
#include "core/system/ResPathManager.h"
#include "engine/node/Action.h"
#include "gui/pet/PetFigure.h"

namespace {

Node& choosePanel(UIer& page, const char* name, const Value& title) {
    for (const char* panel : {"Panel_jingshu", "Panel_chongwu"}) page.getControl(panel).setVisible(panel == std::string_view(name));
    page.setText(page.getControl(name), "Text_Name", title.text());
    return page.getControl(name);
}

}  // namespace

void showChapterPrize(UIer& page, const Value& chapter, const std::string& markup) {
    Node& panel = choosePanel(page, "Panel_jingshu", chapter["titleTask"]);
    Node& place = page.getControl(panel, "Panel_xingxiang");
    // Otherwise a second call would lay its picture over the first.
    place.removeChildren();
    auto* picture = place.make<Image>(ResPathManager::getChapterIcon(chapter["icon"].text()));
    picture->bind({});
    picture->setSize(190, 190);
    picture->run(Act::forever(Act::sequence(Act::moveBy(1, {0, 8}), Act::moveBy(1, {0, -8}))));
    page.getControl<RichText>(panel, "RichText").setText(markup);
}

void showPetPrize(UIer& page, const Value& pet) {
    Node& panel = choosePanel(page, "Panel_chongwu", pet["name"]);
    showPetFigure(page.getControl(panel, "Panel_xingxiang"), pet);
    for (size_t i = 0; i < 4; ++i) {
        auto& button = page.getControl(panel, fmt::format("Button_{}", i + 1));
        const Value& known = pet["allSkills"].at(i);
        const SkillRow* skill = SkillConfig::getSkillByBid(known.at(0).toInt());
        button.setVisible(skill != nullptr);
        // A place without a known skill is hidden and left alone, since there is no row to read
        // from.
        if (!skill) continue;
        page.getControl<Image>(button, "Image").setPicture(ResPathManager::getSkillIcon(skill->resId));
        // The numbers are copied, so a later touch does not depend on the rows.
        page.setControlTouch(button, [bid = skill->bid, petBid = pet["bid"].toInt(), stage = known.at(1).toInt()] {
            SkillTip{.skillBid = bid, .skillType = SkillTip::Pet, .petBid = petBid, .lockStage = stage}.show();
        });
    }
}
