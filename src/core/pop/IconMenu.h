// The icon menu of the main screen, as shows of something new use it: they fly to one of its icons.
#pragma once

#include <optional>
#include <string>

#include "core/system/Service.h"
#include "engine/base/Geometry.h"

class IconMenu : public Service<IconMenu> {                   // by MainIconMenu
public:
    virtual void updateUIMode(int mode, bool animated) = 0;  // leaves that GameConfig::MainUIMode for the other one
    virtual std::optional<Vec2> getNewIconWPosition(const std::string& icon) const = 0;        // on the screen
};
