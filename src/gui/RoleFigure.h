// The own role as it looks now, large and alone in a panel of a window.
#pragma once

#include "core/role/RoleModelUtil.h"
#include "ctrl/RoleController.h"

inline DrawObject& showRoleFigure(Node& panel) {
    const RoleController& role = RoleController::getInstance();
    panel.removeChildren();
    auto* figure = panel.add(RoleModelUtil::getBigModelByAnimates(role.roleBaseVo.career, role.roleOtherVo.animate));
    figure->set(DrawObjectType::TITLE, 0);                   // windows show it in a place of its own
    figure->bind({});
    return *figure;
}
