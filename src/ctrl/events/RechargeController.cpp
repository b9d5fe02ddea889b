/*
 * Keeps what the server has told of the recharge window and turns it into red dots, quick tips and
 * events for the pages. Answers arrive in the s-handlers, which store them and, where dots or
 * pages depend on them, recheck the dots or send an event; the c-methods send the requests. The
 * dots share one array, which RechargeActController also writes for its total, and one tip on the
 * main screen sums them up. A payment's tip depends on the month card's state, so a payment told
 * before s12516 waits until EVENT_DAILY_RED_UPDATE.
 */
#include "ctrl/events/RechargeController.h"

#include "core/Controller.h"
#include "core/Opening.h"
#include "core/item/Services.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "core/pop/MainUI.h"
#include "core/pop/UIManager.h"
#include "core/role/PayHooks.h"
#include "core/system/GetConfig.h"
#include "ctrl/events/RechargeActController.h"
#include "ctrl/role/VipController.h"
#include "ctrl/start/NewTipsManager.h"
#include "ctrl/start/SetController.h"

using namespace GameConfig;

namespace {

constexpr int kRechargeRedTip = 111;
constexpr int kWindow = 303, kPaid = 510;
constexpr int kMostCardDays = 366;  // each is shown
constexpr int kInvestTip = 25, kMonthCardTip = 26;
// These are places in _redPoint, and Invest and MonthCard also serve as the tab that a quick tip
// opens.
enum RedPoint { GoldBind = 1, Invest, MonthCard };

// A newcomer is not told of offers before the first recharge.
bool isGateOpen() { return RechargeActController::getInstance().isRechargeGateOpen(); }

const std::vector<Value>& levelsOf(int plan) { return GetConfig("shopExt")["rebate"][plan]["lev"].items(); }

}  // namespace

RechargeController::RechargeController() {
    on(&RechargeController::s12543);
    on(&RechargeController::s12542);
    on(&RechargeController::s12516);
    on(&RechargeController::s12517);
    on(&RechargeController::s12580);
    on(&RechargeController::s12581);
    on(&RechargeController::s12582);
    on(&RechargeController::s13610);
    on(&RechargeController::s13613);
    on(&RechargeController::s13684);
    on(EVENT_IN_THE_SMALL_HOURS_24, [this] {
        c13610();
        c12516();
        c13613(0);
    });
    on(EVENT_ROLE_LEVEL_UP, [this] {
        checkInvestRed();
        checkMonthCardRed();
    });
    on(EVENT_RECHARGE_FIRST_STATE, &RechargeController::checkInvestIcon);
    on(EVENT_DAILY_RED_UPDATE, [this] {  // also the last that a login asks for
        checkRed();
        // exchange empties it, so a later update of the daily dots does not tell of the same
        // payment again.
        if (const int gold = std::exchange(paidBefore_, 0)) checkRechargeTips(gold);
    });
    // Tabs 1 to 6 have a dot; for a number outside them the answer is false.
    Hooks::isRechargeDue.provide(
        *this, [this](int tab) { return tab > 0 && static_cast<size_t>(tab) < _redPoint.size() && _redPoint[tab]; });
}

void RechargeController::s12543(const msg::s12543& d) {
    _rechargeList = {d.list().begin(), d.list().end()};
    std::ranges::stable_sort(_rechargeList, {}, &msg::RechargeTier::rmb);
}

void RechargeController::s12542(const msg::s12542& d) {
    _gold.insert(d.gold().begin(), d.gold().end());
    EventManager::dispatch(EVENT_RECHARGE_LIST);
}

void RechargeController::s12516(const msg::s12516& d) {
    _monthInfo = {.isBuy = d.is_buy() == 1,
        .isGet = d.is_take() == 1,
        .day = std::clamp(d.day(), 0, kMostCardDays),
        .gold = d.gold(),
        .allDay = std::clamp(d.all_day(), 0, kMostCardDays),
        .rebackGet = d.reback_take() == 1};
    _monthCardGet = {d.take_list().begin(), d.take_list().end()};
    _monthCardGetInit = true;
    checkMonthCardRed();
    EventManager::dispatch(EVENT_RECHARGE_MONTH_INFO);
}

void RechargeController::s12517(const msg::s12517& d) {
    if (d.code() == 0) return Message::showMsg(d.msg());
    if (d.type() == Today) {
        _monthInfo.isGet = true;
        _monthCardGet.insert(_monthInfo.day);
        checkMonthCardRed();
        EventManager::dispatch(EVENT_RECHARGE_MONTH_GET);
    } else if (d.type() == Reback) {
        _monthInfo.rebackGet = true;
        checkMonthCardRed();
        EventManager::dispatch(EVENT_RECHARGE_MONTH_REBACK);
    }
}

void RechargeController::s12580(const msg::s12580& d) {
    if (d.code() == 0) return Message::showMsg(d.msg());
    // The month card shares this message with the plans but must not become _investData.type; its
    // state is asked for anew instead.
    if (d.type() == kBuyMonthCard) {
        c12516();
        NewTipsManager::getInstance().removeTips(kMonthCardTip);
        return;
    }
    _investData.type = d.type();
    // Counted before the dot is checked. A second purchase raises times from 1 to 2, so a level
    // whose reward was taken once is due again.
    ++_investData.times;
    checkInvestRed();
    EventManager::dispatch(EVENT_RECHARGE_INVEST_BUY);
    NewTipsManager::getInstance().removeTips(kInvestTip);
}

void RechargeController::s12581(const msg::s12581& d) {
    if (d.is_push()) return;
    // Replaces everything, so levels that this answer leaves out count as not taken. Without init,
    // checkInvestIcon keeps the button hidden.
    _investData = {.init = true, .type = d.type(), .times = d.buy_cnt()};
    for (const msg::InvestLevel& level : d.list()) _investData.list[level.lev()] = level.is_get();
    checkInvestRed();
    checkInvestIcon();
}

void RechargeController::s12582(const msg::s12582& d) {
    if (d.code() == 0) return Message::showMsg(d.msg());
    ++_investData.list[d.lev()];
    checkInvestRed();
    checkInvestIcon();
    EventManager::dispatch(EVENT_RECHARGE_INVEST_GET, d);
}

void RechargeController::s13610(const msg::s13610& d) {
    // Type 0 brings the whole list: its gifts start at 0 bought, and the counts below then
    // overwrite that. The other way round, the counts would be lost.
    if (d.type() == 0) {
        _giftList.clear();
        _giftGet.clear();
        for (const msg::DayGift& gift : d.data()) _giftList[gift.type()] = gift, _giftGet[gift.type()] = 0;
        _giftInit = true;
    }
    for (const msg::DayGiftNum& bought : d.list()) _giftGet[bought.type()] = bought.num();
    EventManager::dispatch(EVENT_RECHARGE_DAY_GIFT_INIT);
}

// Whole replaces the stored message, without an event. Taken and Changed touch single fields, so
// the rest of the last whole answer stays as it was.
void RechargeController::s13613(const msg::s13613& d) {
    enum Type { Whole, Taken, Changed };
    if (d.type() == Whole) goldBindGift = d;
    else if (d.type() == Taken) goldBindGift.set_is_take(1);
    else if (d.type() == Changed) {
        goldBindGift.set_status(d.status());
        goldBindGift.set_is_take(d.is_take());
        goldBindGift.set_timeout(d.timeout());
    }
    checkGoldBindGiftRed();
    if (d.type() != Whole) EventManager::dispatch(EVENT_RECHARGE_GOLDBING_GIFT);
}

// --- After a payment

void RechargeController::s13684(const msg::s13684& d) {
    if (d.rebate_type() != 0) return;
    // What was paid while the game was closed is told before what the role has.
    if (_monthCardGetInit) checkRechargeTips(d.gold());
    else paidBefore_ = std::max(paidBefore_, d.gold());
    UIManager::loadUILayer(kPaid, d);
}

// At most one hint at what else there is, each once.
void RechargeController::checkRechargeTips(int gold) {
    // The limits themselves do not count: 980 is middle but not large, and 60 is neither.
    const bool isLarge = gold > 980, isMiddle = gold > 60;
    const struct {
        int tip;
        bool isDue;
        int window, tab;
    } offers[] = {
        {29, isLarge && Hooks::canBuyOpenServerGift(), 521, 1},
        {24, isLarge && VipController::getInstance().getRoleVipLev() <= 0, kWindow, 4},
        {kInvestTip, isLarge && !checkIsInVest(), kWindow, Invest},
        {kMonthCardTip, isMiddle && !checkIsMonthCard(), kWindow, MonthCard},
        {23, Hooks::hasTimeItems(), 457, 1},
        {27, Hooks::hasWeekItems(), 70, 1},
    };
    // The order of the table is the ranking, and the search stops at the first that is due. If
    // that tip was offered before, insert fails and nothing is shown; later rows are not tried.
    const auto offer = std::ranges::find(offers, true, [](const auto& one) { return one.isDue; });
    if (offer != std::end(offers) && rechargeTips_.insert(offer->tip).second)
        NewTipsManager::getInstance().addTips(offer->tip, {.uiId = offer->window, .args = Args(Tag{offer->tab})});
}

// --- Red dots, and the button for the investment

bool RechargeController::hasInvestLeft() const {
    // The role's level does not matter here, unlike in checkInvestRed: a plan bought twice with a
    // level taken once still has something left.
    return std::ranges::any_of(
        levelsOf(_investData.type), [this](const Value& row) { return investTaken(row["lev"].toInt()) < _investData.times; });
}

int RechargeController::investTaken(int lev) const {
    const auto taken = _investData.list.find(lev);
    return taken == _investData.list.end() ? 0 : taken->second;
}

// Without a plan, level 350 still sees the offer and 351 does not.
bool RechargeController::isInvestShow() const { return checkIsInVest() ? hasInvestLeft() : Hooks::roleLevel() <= kInvestMaxLevel; }

void RechargeController::checkInvestIcon() {
    EventManager::dispatch(EVENT_RECHARGE_INVEST_ICON, isGateOpen() && _investData.init && (!checkIsInVest() || hasInvestLeft()));
}

// Without a plan the dot is a daily reminder; with one it needs a level that is reached and was
// taken fewer times than the plan was bought.
void RechargeController::checkInvestRed() {
    const bool isDue = !checkIsInVest()
        ? Hooks::isDailyFirstOpen(DailyRedIds::Invest)
        : std::ranges::any_of(levelsOf(_investData.type), [this](const Value& row) {
              return row["lev"].toInt() <= Hooks::roleLevel() && investTaken(row["lev"].toInt()) < _investData.times;
          });
    setRedPoint(Invest, isDue && isGateOpen());
}

void RechargeController::checkMonthCardRed() {
    const bool isDue = checkIsMonthCard() ? !_monthInfo.isGet || !_monthInfo.rebackGet : Hooks::isDailyFirstOpen(DailyRedIds::MonthCard);
    setRedPoint(MonthCard, isDue && isGateOpen());
}

// Unlike the investment and the month card, this dot does not wait for the gate.
void RechargeController::checkGoldBindGiftRed() {
    setRedPoint(GoldBind, goldBindGift.status() ? !goldBindGift.is_take() : Hooks::isDailyFirstOpen(DailyRedIds::GoldBindGift));
}

void RechargeController::checkRed() {
    checkGoldBindGiftRed();
    checkInvestRed();
    checkMonthCardRed();
}

// Index 0 and those from 7 up are ignored. The common tip is on while one dot is, so putting out
// one tab leaves it lit for another.
void RechargeController::setRedPoint(int index, bool state) {
    if (index <= 0 || static_cast<size_t>(index) >= _redPoint.size()) return;
    _redPoint[index] = state;
    EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {kRechargeRedTip, std::ranges::find(_redPoint, true) != _redPoint.end()});
}

// The note to SetController comes first, as checkRed asks isDailyFirstOpen again; a dot for
// something to take stays on.
void RechargeController::opened(int dailyRedId) {
    SetController::getInstance().c10920(1, dailyRedId);
    checkRed();
}

// --- Requests

void RechargeController::c12543() { Neter::send<msg::c12543>(); }
void RechargeController::c12542() { Neter::send<msg::c12542>(); }
void RechargeController::c12516() { Neter::send<msg::c12516>(); }
void RechargeController::c12517(int type) {
    Neter::send<msg::c12517>([&](auto& r) { r.set_type(type); });
}
void RechargeController::c12580(int type) {
    Neter::send<msg::c12580>([&](auto& r) { r.set_type(type); });
}
void RechargeController::c12581() { Neter::send<msg::c12581>(); }
void RechargeController::c12582(int type, int lev) {
    Neter::send<msg::c12582>([&](auto& r) { r.set_type(type), r.set_lev(lev); });
}
void RechargeController::c13610() {
    // The old lists stay, but do not count as loaded until an answer of type 0 has replaced them.
    _giftInit = false;
    Neter::send<msg::c13610>();
}
void RechargeController::c13613(int type) {
    Neter::send<msg::c13613>([&](auto& r) { r.set_type(type); });
}

// Among the openings below, c13613 gets 0, which asks; a 1 would take the gift.
CONTROLLER(RechargeController)
OPENING(RechargeController, c12543)
OPENING(RechargeController, c13610)
OPENING(RechargeController, c13613, 0)
OPENING(RechargeController, c12542)
OPENING(RechargeController, c12581)
OPENING(RechargeController, c12516)
