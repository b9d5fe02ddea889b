/*
 * Finds goods by id or by item within a class, and prices them in the currency that their class
 * calls for.
 */
#include "core/config/ShopConfig.h"

#include "core/system/GetConfig.h"

const Value& ShopConfig::getShopItemInfoById(int id) { return GetConfig("shop")[id]; }

const Value& ShopConfig::getShopItemInfoByBid(int bid, int shopClass) {
    for (const int id : getShopListByType(shopClass))
        if (const Value& goods = getShopItemInfoById(id); goods["itemBid"].toInt() == bid) return goods;
    // Runs at most once more, because the second call asks for Weekly. An item in both classes is
    // thus taken from Growth.
    if (shopClass == Growth) return getShopItemInfoByBid(bid, Weekly);
    static const Value none;
    return none;
}

std::vector<int> ShopConfig::getShopListByType(int shopClass) {
    std::vector<int> ids;
    for (const Value& id : GetConfig("shopClass")[shopClass]["ids"].items()) ids.push_back(id.toInt());
    return ids;
}

Price ShopConfig::getPrice(const Value& goods, int64_t count) {
    const int shopClass = goods["type"].toInt();
    // Classes other than these two cost plain gold; five goods at 30 come to 150.
    return {shopClass == ForBoundGold ? "gold_bind" : shopClass == ForHonour ? "assist" : "gold", goods["price"].toInt64() * count};
}

const Value& QuickBuyConfig::getIdByBidAndSource(int bid, int source) { return GetConfig("quickShop")[bid][source]; }
