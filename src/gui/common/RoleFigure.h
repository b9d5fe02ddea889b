// The figure in a window, and the places of worn pieces around it.
#pragma once

#include <map>
#include <optional>

#include "core/config/RoleFashionConfig.h"
#include "core/role/RoleModelUtil.h"

// The own role as it looks now, large and alone in a panel.
inline DrawObject& showRoleFigure(Node& panel) {
    panel.removeChildren();
    auto* figure = panel.add(RoleModelUtil::getRoleBiGModel());
    figure->set(DrawObjectType::TITLE, 0);  // windows show it in a place of its own
    figure->bind({});
    return *figure;
}

// Another player on a pedestal.
inline DrawObject& showPlayerFigure(Node& panel, int career, const Appearances& looks) {
    panel.removeChildren();
    auto* figure = panel.add(RoleModelUtil::getBigModelByAnimates(career, looks));
    figure->set(DrawObjectType::TITLE, 0);
    figure->setScale(0.6F);
    figure->bind({.shift = {0, -50}});
    return *figure;
}

// What of the figure a type of fashion changes, to its `panelId`. Nothing for chat bubbles and head frames: those have a picture.
constexpr int kFashionBubble = 151;
inline std::optional<DrawObjectType> fashionPart(int fashionType) {
    switch (fashionType) {
        case 121: return DrawObjectType::MAINHAND_WEAPON;
        case 132: return DrawObjectType::CLOTH;
        case 142: return DrawObjectType::OFFHAND_WEAPON;
        default: return {};
    }
}
inline std::string fashionPicture(const FashionRow& fashion) {
    return fashion.type == kFashionBubble ? fmt::format("UIImages/bubble/{}.png", fashion.resId)
                                          : fmt::format("UIImages/head/{}_1.png", fashion.resId);
}

// By what is worn there, a GameConfig::EquipPos: layouts number them from Image_DaoJu1 on, and that is their tag.
inline std::map<int, Node*> equipSlots(const Node& window) {
    std::map<int, Node*> slots;
    for (int i = 1; Node* slot = window.find(fmt::format("Image_DaoJu{}", i)); ++i) slots[slot->tag()] = slot;
    return slots;
}
