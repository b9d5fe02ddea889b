/*
 * Finds exchange offers, either a whole group by its number or one offer by its id.
 */
#include "core/config/ExchangeConfig.h"

#include "core/system/GetConfig.h"

const Value& ExchangeConfig::getDataByGroup(int group) { return GetConfig("exchange")[group]; }

const Value& ExchangeConfig::getGoods(int exchangeId) {
    // Ids aren't keys here, so the groups are searched.
    for (const auto& [key, group] : GetConfig("exchange").entries())
        for (const Value& goods : group["items"].items())
            if (goods["exchangeId"].toInt() == exchangeId) return goods;
    static const Value none;
    return none;
}
