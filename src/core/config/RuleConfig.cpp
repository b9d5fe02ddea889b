/*
 * Hands out the lines of a rule from the `rule` table.
 */
#include "core/config/RuleConfig.h"

#include "core/system/GetConfig.h"

const Value& RuleConfig::getDescById(int ruleId) { return GetConfig("rule")[ruleId]; }
