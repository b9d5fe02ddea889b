// What teams are formed for: rows of the table `team`, with `typeId`, `typeName`, `argName`, `arg`, `arg2` (the dungeon), `reLev` and `desc2`.
#pragma once

#include <string>
#include <vector>

#include "engine/base/Value.h"

// From which role level to which.
struct TeamLevels {
    int lv = 1, maxLv = 100;
};

struct TeamTargetGroup {
    int typeId = 0;  // a GameConfig::TeamType
    std::string typeName;
    Value row;  // the only one of that type; nothing where there are several
    std::vector<Value> group;  // these
};

class TeamTargetConfig {
public:
    static const std::vector<Value>& getTargets();  // all rows
    static std::vector<TeamTargetGroup> getTargetData();  // by type, in the order of the table
    static const Value& getDataByTypeIdAndArg2(int typeId, int arg2);  // nothing for an unknown one
    // Whom a row admits into a team of a role of that level; `otherwise` without a row or a rule.
    static TeamLevels levels(const Value& row, int roleLev, TeamLevels otherwise);
};
