// What a filling of the HP and MP pools costs and holds.
#pragma once

#include "engine/base/Value.h"

class HpMpConfig {
public:
    // `type` is a RoleController::Pool. The row has `coin_bind`, the price, and `val`, what it adds.
    static const Value& getConfigByLevType(int lev, int type);
};
