// What the shops sell, by shop id.
#pragma once

#include "engine/base/Value.h"

class ShopConfig {
public:
    static const Value& getShopItemInfoById(int id);         // `itemBid`, `itemNum` for one purchase, `price`; nothing for an unknown id
};
