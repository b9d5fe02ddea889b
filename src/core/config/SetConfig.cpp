/*
 * Hands out the whole `set` table for the settings window.
 */
#include "core/config/SetConfig.h"

#include "core/system/GetConfig.h"

const Value& SetConfig::getAllSetInfo() { return GetConfig("set"); }
