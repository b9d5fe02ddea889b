#include "core/config/ShopConfig.h"

#include "core/system/GetConfig.h"

const Value& ShopConfig::getShopItemInfoById(int id) { return GetConfig("shop")[id]; }
