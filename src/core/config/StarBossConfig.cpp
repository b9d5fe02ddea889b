/*
 * Looks up the monsters of one map in the `starBoss` table.
 */
#include "core/config/StarBossConfig.h"

#include "core/system/GetConfig.h"

const Value& StarBossConfig::getCSrvTrsMonsByMap(int mapId) { return GetConfig("starBoss")["treasure"][mapId]; }
