// The settings that the player has, in the order of their pages.
#pragma once

#include "engine/base/Value.h"

class SetConfig {
public:
    // `id`, `name`, `desc`, `def` and where it shows: `type` 1 the system page, 2 that of automatic battle; `btnType` 3 a check
    // box, 2 a switch, 1 one of a choice; `singleIds` those of which only one can be on.
    static const Value& getAllSetInfo();
};
