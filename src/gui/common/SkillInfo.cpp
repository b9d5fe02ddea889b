/*
 * Writes a skill into whichever known controls it finds below a node, and skips those that are
 * absent. The list is cleared on each call, so the same layout can be reused for one skill after
 * another.
 */
#include "gui/common/SkillInfo.h"

#include "core/system/Language.h"
#include "core/system/ResPathManager.h"
#include "ctrl/world/SkillController.h"
#include "engine/base/Format.h"
#include "engine/ui/Image.h"
#include "engine/ui/ListView.h"
#include "engine/ui/RichText.h"

void SkillInfo::addText(ListView& list, std::string_view markup, Color color) {
    // Empty markup adds no row, so a skill that lacks one of its two descriptions leaves no blank
    // line.
    if (markup.empty()) return;
    auto* text = list.push(std::make_unique<RichText>("", 20, color));
    text->setWidth(list.size().width);
    text->setText(markup);
}

void SkillInfo::show(Node& below, const SkillRow& skill, bool showLev) {
    if (auto* name = below.find<Label>("Text_Title")) name->setText(skill.name);
    if (auto* icon = below.find<Image>("Icon")) icon->setPicture(ResPathManager::getSkillIcon(skill.resId));
    auto *caption = below.find<Label>("Text_CD"), *time = below.find<Label>("Text_ShiJian");
    // The two labels work as a pair and are left alone unless both exist. With showLev only the
    // caption shows, carrying the level; otherwise both show, or neither when the cool-down is 0.
    // The value is divided by 1000, so 1500 reads 1.5 and 2000 reads 2.
    if (caption && time) {
        const int cd = SkillController::cdOf(skill);
        time->setVisible(!showLev && cd > 0);
        caption->setVisible(showLev || cd > 0);
        time->setText(fill(Language::get("roleskill", 3), fmt::format("{:g}", cd / 1000.0)));
        caption->setText(showLev ? fill(Language::get("roleskill", 19), skill.lev) : Language::get("roleskill", 20));
    }
    if (auto* list = below.find<ListView>("ListView_Xia")) {
        list->clear();
        addText(*list, skill.descNormal);
        addText(*list, skill.desc);
    }
}
