/*
 * Looks up how items are obtained: an item's row lists `wayIds`, and getWayById resolves each one.
 */
#include "core/config/ItemSourceConfig.h"

#include "core/system/GetConfig.h"

const Value& ItemSourceConfig::getItemGetways(int bid) { return GetConfig("itemGet")["itemGetways"][bid]; }
const Value& ItemSourceConfig::getWayById(int wayId) { return GetConfig("itemGet")["allWays"][wayId]; }
const Value& ItemMakeFlagConfig::getItemMakeFlagById(int flag) { return GetConfig("itemMakeFlag")[flag]; }
