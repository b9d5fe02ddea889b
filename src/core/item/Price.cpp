/*
 * Brings the ways of naming a cost down to a currency code or an item, and looks up how much of it
 * the role has.
 */
#include "core/item/Price.h"

#include "core/config/GameConfig.h"
#include "core/config/Hooks.h"

Price::Price(int currency, int64_t num) : currency(currency), bid(GameConfig::MoneyCodeMap(currency).itemBid), num(num) {}
Price::Price(std::string_view currency, int64_t num) : Price(GameConfig::MoneyCodeMap(currency), num) {}

Price Price::ofExchange(const Value& goods) {
    const int currency = goods["consumeType"].toInt();
    const int64_t num = goods["consumeNum"].toInt64();
    // A consumeType of 0 means that the goods are paid for with items.
    return currency ? Price(currency, num) : Price(Reward{.bid = goods["consumeItemBid"].toInt(), .num = num});
}

int64_t Price::held() const { return currency ? Hooks::roleAsset(currency) : Hooks::bagItemNum(bid); }
