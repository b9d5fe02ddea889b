/*
 * Keeps the goods with a purchase limit and how many the player bought. Dot 13 needs two things:
 * something still to be had, and the day's first opening still to come. Goods are known by their
 * gold value in both lists.
 */
#include "ctrl/events/LimitedShop.h"

#include <algorithm>

#include "core/Controller.h"
#include "core/network/Neter.h"
#include "ctrl/events/ActivityController.h"
#include "ctrl/events/RechargeActController.h"
#include "ctrl/start/SetController.h"

using namespace GameConfig;

LimitedShop::LimitedShop() {
    on([this](const msg::s13682& d) {
        // The same messages serve other activities, which must not overwrite these goods.
        if (d.activity_type() != ActivityIconId::shopLimit) return;
        dailyShopList = d.datas();
        for (const msg::GoodsBought& goods : d.list()) dailyShopGet[goods.gold()] = goods.buy_cnt();
        checkDailyShopLimitRed();
    });
    on([this](const msg::s13683& d) {
        if (d.activity_type() != ActivityIconId::shopLimit) return;
        // Here buy_cnt is the new total, so it replaces the old count.
        dailyShopGet[d.gold()] = d.buy_cnt();
        EventManager::dispatch(EVENT_DAILY_SHOP_LIMIT);
    });
}

void LimitedShop::checkDailyShopLimitRed() {
    const bool isAnyLeft = std::ranges::any_of(dailyShopList, [this](const msg::LimitedGoods& goods) {
        const auto bought = dailyShopGet.find(goods.gold());
        // Goods never bought count as 0: with a max_cnt of 5, four bought leave one, five leave
        // none.
        return (bought == dailyShopGet.end() ? 0 : bought->second) < goods.max_cnt();
    });
    RechargeActController::getInstance().setRed(13, isAnyLeft && SetController::getInstance().isDailyFirstOpen(DailyRedIds::DailyShopLimit));
}

void LimitedShop::c13682(int id) {
    Neter::send<msg::c13682>([id](auto& r) { r.set_activity_type(id); });
}
void LimitedShop::c13683(int id, int gold) {
    Neter::send<msg::c13683>([&](auto& r) { r.set_activity_type(id), r.set_gold(gold); });
}

CONTROLLER(LimitedShop)
ACTIVITY(ActivityIconId::shopLimit, LimitedShop, c13682)
