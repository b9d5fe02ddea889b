// The icon menu of the main screen, as features use it: they bring and take away their icons, hang things on them, and fly to them.
//
//     if (auto* icons = IconMenu::get()) icons->setIconMenuLock("BtnQiRiHaoLi", isRunning, {.id = 9999, .openId = 9901});
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "core/config/OpenFeaturesConfig.h"
#include "core/system/Service.h"
#include "engine/base/Geometry.h"

class Node;

class IconMenu : public Service<IconMenu> {                   // by MainIconMenu
public:
    virtual Node* getIconByName(std::string_view icon) const = 0;            // nothing while it is not there
    virtual bool isConfigIcon(std::string_view icon) const = 0;              // there is such an icon, or entry of a group
    virtual void setIconMenuLock(std::string_view icon, bool isOpen, const Feature& row) = 0;
    virtual void setRedTips(std::string_view icon, bool state) = 0;
    virtual void checkDailyTime() = 0;                       // the activities of the day have changed
    virtual void updateNewFuncPreview() = 0;
    virtual void updateUIMode(int mode, bool animated) = 0;  // leaves that GameConfig::MainUIMode for the other one
    virtual std::optional<Vec2> getNewIconWPosition(const std::string& icon) const = 0;        // on the screen
};
