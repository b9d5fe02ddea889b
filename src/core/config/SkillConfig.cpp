#include "core/config/SkillConfig.h"

#include "core/system/GetConfig.h"

const Value& SkillConfig::getSkillByBid(int bid) { return GetConfig("skill")[bid]; }
