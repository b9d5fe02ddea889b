/*
 * Looks up the market's rows and works out what a sale brings in. Rows are found by scanning for a
 * matching field, and both proceeds functions take the same VIP-dependent percentage but round it
 * in opposite directions.
 */
#include "core/config/MarketConfig.h"

#include "core/config/TableIndex.h"
#include "core/system/GetConfig.h"

namespace {

// The first match wins. The empty row is static because callers receive a reference that must
// outlive the call.
const Value& find(const Value& rows, const char* key, int wanted) {
    for (const Value& row : rows.items())
        if (row[key].toInt() == wanted) return row;
    static const Value none;
    return none;
}

int taxRate(int vipLev) { return MarketConfig::getMarketValueCnf()[vipLev < 1 ? "tax_rate" : "vip_tax_rate"]["value"].toInt(); }

}  // namespace

const Value& MarketConfig::getMarketCnf() { return GetConfig("marketType"); }
const Value& MarketConfig::getSmallType(int group, int goodsType) {
    return find(getMarketCnf()["smallType"][group], "goods_type", goodsType);
}
const Value& MarketConfig::getBuySmallType(int group, int goodsType) {
    return find(getMarketCnf()["buySmallType"][group], "goods_type", goodsType);
}
const Value& MarketConfig::getMarketValueCnf() { return GetConfig("marketValue"); }

const std::map<int, std::vector<Value>>& MarketConfig::getBuyMarketItemCnf() {
    static TableIndex<std::map<int, std::vector<Value>>> groups;
    return groups.of(GetConfig("buyMarketItem"), [](const Value& table, auto& index) {
        for (const Value& row : table.items()) index[row["groupId"].toInt()].push_back(row);
    });
}
const Value& MarketConfig::getBuyItemDataByItemBid(int bid) { return find(GetConfig("buyMarketItem"), "itemBid", bid); }
const Value& MarketConfig::getMarketItemCnf() { return GetConfig("marketItem"); }

int MarketConfig::getReferencePrice(int goodsType) {
    int price = 0;
    // The loop does not stop at a match, so a kind listed in several groups gets the price of the
    // last one.
    for (const auto& [group, rows] : getMarketCnf()["smallType"].entries())
        if (const Value& row = find(rows, "goods_type", goodsType)) price = row["price"].toInt();
    return price;
}

int64_t MarketConfig::getProceeds(int64_t price, int vipLev) {
    // A price equal to the minimum is already taxed. The division cuts the tax down: 199 at 5
    // percent pays 9 and leaves 190.
    return price < getMarketValueCnf()["min_tax_amount"]["value"].toInt64() ? price : price - price * taxRate(vipLev) / 100;
}
// Adding 99 first rounds up: 199 at 5 percent pays 1094 / 100 = 10 and leaves 189. No minimum
// applies here.
int64_t MarketConfig::getRequestProceeds(int64_t price, int vipLev) { return price - (price * taxRate(vipLev) + 99) / 100; }
