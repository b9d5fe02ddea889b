// Goods of which everybody gets only so many. EVENT_DAILY_SHOP_LIMIT.
#pragma once

#include <map>

#include "core/system/Session.h"
#include "rechargeact.pb.h"

class LimitedShop final : public Ctrl<LimitedShop> {
public:
    LimitedShop();

    google::protobuf::RepeatedPtrField<msg::LimitedGoods> dailyShopList;
    std::map<int, int> dailyShopGet;  // how many were bought, by the goods' gold
    void c13682(int id);
    void c13683(int id, int gold);  // buys one
    void checkDailyShopLimitRed();  // also for the page, after it has marked the day's first opening
};
