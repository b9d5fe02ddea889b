// What can be exchanged for other items or for currencies, in groups: each window shows one.
#pragma once

#include "engine/base/Value.h"

class ExchangeConfig {
public:
    // `items` of a group. Each has an `exchangeId`, gives `itemBid` and takes `consumeNum` of the currency `consumeType` or, where
    // that is 0, of `consumeItemBid`. A `limitNum` of 0 is none.
    static const Value& getDataByGroup(int group);
    static const Value& getGoods(int exchangeId);  // nothing for an unknown one
};
