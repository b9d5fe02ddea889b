// The three divine weapons.
#pragma once

#include "engine/base/Value.h"

class GodWeaponConfig {
public:
    // By type, from 1: `name`; `item`, its materials; `skill`, pairs of a skill and the level that opens it; `list`, its
    // levels from 0 (sealed), each with `maxExp` (0 at the top) and `attr`, pairs of a code and a value.
    static const Value& getAllWeapon();
    static const Value& getWeapon(int type);
};
