// The players' market: which kinds of goods there are, which items can be asked for, and its rules. Groups and kinds
// (`goods_type`) are those of the table `marketType`; look-ups that find no row give nothing.
#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "engine/base/Value.h"

class MarketConfig {
public:
    static constexpr int All = 99999;  // kinds, qualities, stages and stars, where they filter
    enum Filter { Quality = 1, Stage = 2, Star = 3 };  // in `screen_view` of a kind

    static const Value& getMarketCnf();  // `bigType`, the groups, and `smallType`, the kinds of each
    static const Value& getSmallType(int group, int goodsType);
    // The same for purchase requests. Their groups begin with all requests and the own ones.
    static constexpr int AllRequests = 1, OwnRequests = 2, RequestGroups = 2;
    static const Value& getBuySmallType(int group, int goodsType);
    static const Value& getMarketValueCnf();  // by key: `value`

    static const std::map<int, std::vector<Value>>& getBuyMarketItemCnf();  // what can be asked for, by group
    static const Value& getBuyItemDataByItemBid(int bid);
    static const Value& getMarketItemCnf();  // names of goods, each with all its items

    static int getSellPosLimit() { return 10; }  // goods in one stall
    static int getReferencePrice(int goodsType);  // of one piece; 0: nobody knows
    // What a part of some goods is worth, of the price of all.
    static int64_t getShare(int64_t price, int64_t quantity, int64_t part) { return quantity > 0 ? price * part / quantity : 0; }
    // What the seller gets of that. VIP players pay less tax.
    static int64_t getProceeds(int64_t price, int vipLev);
    static int64_t getRequestProceeds(int64_t price, int vipLev);  // there the tax is rounded up
};
