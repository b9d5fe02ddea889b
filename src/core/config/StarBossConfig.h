// The monsters of the treasure maps between servers.
#pragma once

#include "engine/base/Value.h"

class StarBossConfig {
public:
    static const Value& getCSrvTrsMonsByMap(int mapId);  // `bid`, `x` and `y` of each; none on any other map
};
