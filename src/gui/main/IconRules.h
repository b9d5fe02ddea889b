// Which icons of the menu show, and which of them are open.
#pragma once

#include <vector>

#include "core/config/OpenFeaturesConfig.h"
#include "engine/base/Value.h"

namespace IconRules {

constexpr const char* kWedding = "ButtonHunLi";
enum ActivityState { Announced = 2, Running = 3 };

struct IconLook {
    bool isShown = false, isOpen = false;
};
IconLook lookOf(const Value& icon, const Feature* unlock);  // a row of the table `ui`, and when it opens; nothing: it is open

}  // namespace IconRules
