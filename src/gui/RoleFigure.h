// The own role as it looks now, large and alone in a panel of a window.
#pragma once

#include "core/role/RoleModelUtil.h"

inline DrawObject& showRoleFigure(Node& panel) {
    panel.removeChildren();
    auto* figure = panel.add(RoleModelUtil::getRoleBiGModel());
    figure->set(DrawObjectType::TITLE, 0);                   // windows show it in a place of its own
    figure->bind({});
    return *figure;
}
