// The skills of players, weapons and companions.
#pragma once

#include "engine/base/Value.h"

class SkillConfig {
public:
    static const Value& getSkillByBid(int bid);              // `name`; `resId`, its icon
};
