// A skill that a stage opens, in a cell of ChongWuXiTong.JiNengGe: until then it is grey and says which stage.
#pragma once

#include "core/config/SkillConfig.h"
#include "core/system/Language.h"
#include "core/system/ResPathManager.h"
#include "engine/base/Format.h"
#include "engine/ui/Control.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

inline void showSkillCell(Node& cell, int skillBid, bool isOpen, int stage) {
    const SkillRow* skill = SkillConfig::getSkillByBid(skillBid);
    auto& icon = control<Image>(cell, "Image_jineng");
    icon.setPicture(ResPathManager::getSkillIcon(skill ? skill->resId : 0));
    icon.setGrey(!isOpen);
    control<Node>(cell, "Image_2").setVisible(!isOpen);
    auto& opens = control<Label>(cell, "Text_jiesuo");
    opens.setVisible(!isOpen);
    opens.setText(fill(Language::get("pet", 15), stage));
}
