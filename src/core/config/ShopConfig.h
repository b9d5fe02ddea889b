// What the shops sell, and where a missing item can be bought at once.
#pragma once

#include <vector>

#include "core/item/Price.h"
#include "engine/base/Value.h"

class ShopConfig {
public:
    // Classes of goods. Those sold on the spot are on no shelf.
    enum Class {
        General = 1,
        Growth = 2,
        Weekly = 3,
        ForBoundGold = 10,
        OnTheSpot = 11,
        Timed = 12,
        ForHonour = 13,
        Flowers = 14,
        Favourable = 15,
        Opening = 16
    };

    // `itemBid` and `itemNum` for one purchase, `price`, and who may buy it; nothing for an unknown id.
    static const Value& getShopItemInfoById(int id);
    // The goods of a class that are such an item. What Growth lacks may be among the weekly ones.
    static const Value& getShopItemInfoByBid(int bid, int shopClass);
    static std::vector<int> getShopListByType(int shopClass);  // ids
    static Price getPrice(const Value& goods, int64_t count = 1);
};

class QuickBuyConfig {
public:
    // By GameConfig::GoodsSource: `id` of the goods or of the exchange, `code` of the currency and `val`, its price. From the
    // source Choices, a list: each with the opener `ui` of the tips that sell it.
    static const Value& getIdByBidAndSource(int bid, int source);
    static constexpr int Choices = 3;
};
