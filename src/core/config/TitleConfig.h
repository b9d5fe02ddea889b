// The titles that a role can own and show over its head.
#pragma once

#include "engine/base/Value.h"

class TitleConfig {
public:
    static int getTypeCount();
    static const Value& getTypeInfoByType(int type);  // `name`, `type`, `bids`; types count from 1
    static const Value& getAllTitleInfo();
    static const Value& getTitleInfoByBid(int bid);
    // Rank titles, from 1: `name`, `powerMin`, `costItem`, `attr`. Nothing beyond the top.
    static const Value& getTouxian(int64_t touxian);
};
