/*
 * Keeps the festival's exchange offers and how often the player used them, and lights dot 19 while
 * one can be made. The dot is worked out again after a list, an exchange or a change in the bag.
 */
#include "ctrl/events/FestivalExchange.h"

#include <algorithm>

#include "core/Controller.h"
#include "core/network/Neter.h"
#include "ctrl/events/ActivityController.h"
#include "ctrl/events/RechargeActController.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/role/RoleController.h"

using GameConfig::ActivityIconId::dailyExchange;

FestivalExchange::FestivalExchange() {
    const auto changed = [this] {
        checkTimeExchangeRed();
        EventManager::dispatch(EVENT_DAILY_EXCHANGE);
    };
    on([this, changed](const msg::s10572& d) {
        // Other exchange activities use the same messages and are told apart by type.
        if (d.type() != dailyExchange) return;
        dailyExchangeList = d.data();
        for (const msg::ExchangeNum& offer : d.list()) dailyExchangeGet[offer.id()] = offer.num();
        changed();
    });
    on([this, changed](const msg::s10573& d) {
        if (d.type() != dailyExchange) return;
        // The answer brings no count, so one exchange is added here; an offer without an entry
        // starts at 0.
        ++dailyExchangeGet[d.id()];
        changed();
    });
    on(EVENT_ROLE_BAG_CHANGE_DELAY, &FestivalExchange::checkTimeExchangeRed);
}

void FestivalExchange::checkTimeExchangeRed() {
    const int lev = RoleController::getInstance().roleBaseVo.lev;
    const auto holds = [](const msg::ItemCost& cost) {
        return RoleBagController::getInstance().getBagItemNumByBid(cost.bid()) >= cost.num();
    };
    const bool isDue = std::ranges::any_of(dailyExchangeList, [&](const msg::ExchangeOffer& offer) {
        const auto made = dailyExchangeGet.find(offer.id());
        // With a limit of 3, two exchanges leave one and three leave none. A limit of 0 or less
        // means no limit.
        const bool isLeft = offer.limit_num() <= 0 || made == dailyExchangeGet.end() || made->second < offer.limit_num();
        // Both level bounds are included. The size is tested first because cost_list(0) needs an
        // entry.
        return isLeft && offer.lv_min() <= lev && lev <= offer.lv_max() && offer.cost_list_size() && holds(offer.cost_list(0));
    });
    RechargeActController::getInstance().setRed(19, isDue);
}

void FestivalExchange::c10572(int id) {
    Neter::send<msg::c10572>([id](auto& r) { r.set_type(id); });
}
void FestivalExchange::c10573(int offer, int id) {
    Neter::send<msg::c10573>([&](auto& r) { r.set_id(offer), r.set_type(id); });
}

CONTROLLER(FestivalExchange)
ACTIVITY(ActivityIconId::dailyExchange, FestivalExchange, c10572)
