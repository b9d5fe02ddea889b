/*
 * Caches what the server tells of recharge tiers, month card, investment and gifts. Several
 * requests are registered as openings at the end; the handlers store their replies, and some then
 * dispatch an event. Red dots come in through setRedPoint and are read by others through the hook
 * isRechargeDue.
 */
#include "ctrl/RechargeController.h"

#include "core/Controller.h"
#include "core/Opening.h"
#include "core/network/Neter.h"
#include "core/role/PayHooks.h"

RechargeController::RechargeController() {
    on(&RechargeController::s12543);
    on(&RechargeController::s12542);
    on(&RechargeController::s12516);
    on(&RechargeController::s12581);
    on(&RechargeController::s13610);
    on(&RechargeController::s13613);
    // Tab 0 and tabs beyond the array give false instead of reading outside it.
    Hooks::isRechargeDue.provide(*this, [this](int tab) { return tab > 0 && static_cast<size_t>(tab) < _redPoint.size() && _redPoint[tab]; });
}

void RechargeController::s12543(const msg::s12543& d) {
    _rechargeList = {d.list().begin(), d.list().end()};
    // Ascending by price; being stable, the sort leaves tiers of equal price in the server's
    // order.
    std::ranges::stable_sort(_rechargeList, {}, &msg::RechargeTier::rmb);
}

void RechargeController::s12542(const msg::s12542& d) {
    // Adds to the entries already known and removes none.
    _gold.insert(d.gold().begin(), d.gold().end());
    EventManager::dispatch(EVENT_RECHARGE_LIST);
}

void RechargeController::s12516(const msg::s12516& d) {
    // The flags are numbers in the message, and just 1 counts as yes.
    _monthInfo = {.isBuy = d.is_buy() == 1, .isGet = d.is_take() == 1, .day = d.day(), .gold = d.gold(), .allDay = d.all_day(), .rebackGet = d.reback_take() == 1};
    _monthCardGet = {d.take_list().begin(), d.take_list().end()};
    // Tells a real answer from the defaults, so it is set before the event.
    _monthCardGetInit = true;
    EventManager::dispatch(EVENT_RECHARGE_MONTH_INFO);
}

void RechargeController::s12581(const msg::s12581& d) {
    // A push leaves the stored investment as it is.
    if (d.is_push()) return;
    // Replaces the whole struct, which also empties its list, so no levels of an earlier answer
    // linger.
    _investData = {.init = true, .type = d.type(), .times = d.buy_cnt()};
    for (const msg::InvestLevel& level : d.list()) _investData.list[level.lev()] = level.is_get();
}

void RechargeController::s13610(const msg::s13610& d) {
    // Type 0 brings the gifts themselves and resets their counts, which must happen before the
    // loop below fills in the bought ones. Gifts 1 and 2 with a bought entry of 3 for gift 2 end
    // at 0 and 3. Other types touch the counts alone.
    if (d.type() == 0) {
        for (const msg::DayGift& gift : d.data()) _giftList[gift.type()] = gift, _giftGet[gift.type()] = 0;
        _giftInit = true;
    }
    for (const msg::DayGiftNum& bought : d.list()) _giftGet[bought.type()] = bought.num();
    EventManager::dispatch(EVENT_RECHARGE_DAY_GIFT_INIT);
}

void RechargeController::s13613(const msg::s13613& d) { goldBindGift = d; }

void RechargeController::setRedPoint(int index, bool state) {
    // An index outside the range that the hook accepts is ignored.
    if (index > 0 && static_cast<size_t>(index) < _redPoint.size()) _redPoint[index] = state;
}

void RechargeController::c12543() { Neter::send<msg::c12543>(); }
void RechargeController::c12542() { Neter::send<msg::c12542>(); }
void RechargeController::c12516() { Neter::send<msg::c12516>(); }
void RechargeController::c12517(int type) { Neter::send<msg::c12517>([&](auto& r) { r.set_type(type); }); }
void RechargeController::c12580(int type) { Neter::send<msg::c12580>([&](auto& r) { r.set_type(type); }); }
void RechargeController::c12581() { Neter::send<msg::c12581>(); }
void RechargeController::c12582(int type, int lev) { Neter::send<msg::c12582>([&](auto& r) { r.set_type(type), r.set_lev(lev); }); }
void RechargeController::c13610() {
    // The gifts count as not loaded from here until an answer of type 0 arrives.
    _giftInit = false;
    Neter::send<msg::c13610>();
}
void RechargeController::c13613(int type) { Neter::send<msg::c13613>([&](auto& r) { r.set_type(type); }); }

CONTROLLER(RechargeController)
OPENING(RechargeController, c12543)
OPENING(RechargeController, c13610)
OPENING(RechargeController, c13613, 0)
OPENING(RechargeController, c12542)
OPENING(RechargeController, c12581)
OPENING(RechargeController, c12516)
