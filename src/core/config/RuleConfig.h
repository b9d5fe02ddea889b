// The rules and help texts of the windows, by rule id.
#pragma once

#include "engine/base/Value.h"

class RuleConfig {
public:
    // The lines, each with `desc` (rich text) and `lineId`; empty for a rule that has none.
    static const Value& getDescById(int ruleId);
};
