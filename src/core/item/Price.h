// What something costs: so much of a currency, or so many of an item.
//
//     const Price price{"gold", 500};                       // or by the currency's code, as tables and messages have it
//     const Price price = Reward::of(row["enterCost"]);
//
//     showPrice(getControl("JiaGe"), price);                // controls/Price.h
//     if (!GM::showItemSourceTips({price})) enter();        // unless it is too dear: then it says how to get what is missing
#pragma once

#include <string_view>

#include "core/item/Reward.h"

struct Price {
    int currency = 0;  // its code; 0: items
    int bid = 0;  // the item, or the one that stands for the currency
    int64_t num = 0;

    Price() = default;
    Price(int currency, int64_t num);
    Price(std::string_view currency, int64_t num);
    Price(const Reward& items) : bid(items.bid), num(items.num) {}
    static Price ofExchange(const Value& goods);  // a row of the table `exchange`

    int64_t held() const;  // by the role
    bool isHeld() const { return held() >= num; }
};
