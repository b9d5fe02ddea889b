// The power guide: what makes a role stronger, and how strong a role of its level is.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/Value.h"

class StrongConfig {
public:
    static std::vector<Value> getAssets(int lev);  // that concern a role of that level: `bid`, `name`, `desc`, `desc2`
    // The least power of each grade from 1, the best, to 5, for roles of that level. The last band of the table goes on.
    static std::vector<int64_t> getBand(int lev);
    static int getGrade(int lev, int64_t power);  // 0 when the table has none
};
