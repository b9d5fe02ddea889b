// The power guide: what makes a role stronger, and how strong a role of its level is.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/Value.h"

class StrongConfig {
public:
    static std::vector<Value> getAssets(int lev);            // that concern a role of that level: `bid`, `name`, `desc`, `desc2`
    // 1, the best, to 5. The table has a band for every ten levels; beyond the last one it counts on.
    static int getGrade(int lev, int64_t power);
};
