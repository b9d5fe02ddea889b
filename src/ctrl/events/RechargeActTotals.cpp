// Rewards for totals: of recharges since the server's opening, and of a day's recharges and spending.
#include "core/Opening.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "core/pop/IconMenu.h"
#include "core/pop/MainUI.h"
#include "core/system/GetConfig.h"
#include "ctrl/events/ActivityController.h"
#include "ctrl/events/RechargeActController.h"
#include "ctrl/events/RechargeController.h"
#include "ctrl/start/SetController.h"

using namespace GameConfig;

namespace {

constexpr int kServerTotalTab = 6, kServerTotalRed = 166;  // of the recharge window

const Value& serverTotalGoals() { return GetConfig("open")["sum"][Hooks::openActivityGroup(openServerID::totalRecharge)]; }

// Due means reached and not yet taken, and reaching the exact sum is enough. With rows 100, 300
// and 1000, a sum of 300 and 100 taken, the row of 300 makes it true; once 300 is taken too it is
// false, as it is for no rows.
bool isAnyDue(const auto& rows, int64_t sum, const RechargeActController::Taken& taken) {
    return std::ranges::any_of(rows, [&](const msg::GoldReward& row) { return row.gold() <= sum && !taken.contains(row.gold()); });
}

}  // namespace

// An answer is stored first, then the dots are worked out from the stored state, then the event
// goes out, so that listeners find both up to date. Type 0, push_type for consumption, brings the
// rows and starts the daily claims afresh; other types leave the rows and just add or renew
// claims.
void RechargeActController::followTotals() {
    on([this](const msg::s12585& d) {
        if (d.class_() != ActivityIconId::dailyRechargeOnce) return;
        if (d.type() == 0) dailyOnceRechargeList = d.reward(), dailyOnceRechargeGet.clear();
        // Newer counts replace older ones of the same gold, unlike the totals below, where a claim
        // is just a member of a set.
        for (const msg::GoldTimes& claims : d.list()) dailyOnceRechargeGet[claims.gold()] = claims;
        checkTotalsRed();
        EventManager::dispatch(EVENT_DAILY_ONCE_RECHARGE);
    });
    on([this](const msg::s12586& d) {
        if (d.class_() == 0) {
            _serverTotalRecharge = d.gold_acc();
            // Claims are added here; a shorter list in a later answer takes none away.
            _serverTotalList.insert(d.list().begin(), d.list().end());
            checkServerTotal();
            EventManager::dispatch(EVENT_OPEN_SERVER_TOTAL_RECHARGE);
        }
        if (d.class_() != ActivityIconId::dailyRechargeTotal) return;
        dailyTotalRecharge = d.gold_acc();
        if (d.type() == 0) dailyTotalList = d.reward(), dailyTotalGet.clear();
        dailyTotalGet.insert(d.list().begin(), d.list().end());
        checkTotalsRed();
        EventManager::dispatch(EVENT_DAILY_TOTAL_RECHARGE);
    });
    on([this](const msg::s12588& d) {
        if (d.act_type() != ActivityIconId::dailyConsumeTotal) return;
        dailyTotalConsume = d.gold();
        if (d.push_type() == 0) dailyTotalConsumeList = d.reward(), dailyTotalConsumeGet.clear();
        dailyTotalConsumeGet.insert(d.got_rewards().begin(), d.got_rewards().end());
        checkTotalsRed();
        EventManager::dispatch(EVENT_DAILY_TOTAL_CONSUME);
    });
    on([this](const msg::s12587& d) {
        if (!d.code()) return Message::showMsg(d.msg());  // also those of other controllers
        // The claim must be in the set before the dots are checked, or the row just taken would
        // still count as due.
        const auto claimed = [&](Taken& taken, Event<void> event) {
            taken.insert(d.gold());
            checkTotalsRed();
            EventManager::dispatch(event);
        };
        switch (d.type()) {
            case kServerTotal:
                _serverTotalList.insert(d.gold());
                checkServerTotal();
                return EventManager::dispatch(EVENT_OPEN_SERVER_TOTAL_RECHARGE);
            case ActivityIconId::dailyRechargeTotal: return claimed(dailyTotalGet, EVENT_DAILY_TOTAL_RECHARGE);
            case ActivityIconId::dailyConsumeTotal: return claimed(dailyTotalConsumeGet, EVENT_DAILY_TOTAL_CONSUME);
            case ActivityIconId::dailyRechargeOnce:
                // find keeps an unknown tier from being created with a count of 0. For a known
                // one, times 1 of 3 becomes 2 and the tier stays due; 3 of 3 ends it.
                if (const auto row = dailyOnceRechargeGet.find(d.gold()); row != dailyOnceRechargeGet.end()) {
                    row->second.set_times(row->second.times() + 1);
                    checkTotalsRed();
                    EventManager::dispatch(EVENT_DAILY_ONCE_RECHARGE);
                }
        }
    });
}

void RechargeActController::checkTotalsRed() {
    setRed(1, isAnyDue(dailyTotalList, dailyTotalRecharge, dailyTotalGet));
    setRed(2, isAnyDue(dailyTotalConsumeList, dailyTotalConsume, dailyTotalConsumeGet));
    // A tier here may be claimed more than once: it is due while times is below count. A tier that
    // the server sent no claims for is not due.
    setRed(3, std::ranges::any_of(dailyOnceRechargeList, [this](const msg::GoldReward& row) {
        const auto claims = dailyOnceRechargeGet.find(row.gold());
        return claims != dailyOnceRechargeGet.end() && claims->second.times() < claims->second.count();
    }));
}

// While time is left, one goal not yet taken is enough, whether reached or not. Afterwards the
// stored dot decides; checkServerTotal puts it out when no time is left, so the button goes too.
bool RechargeActController::isSrvTotalShow() const {
    if (Hooks::openActivityTimeLeft(openServerID::totalRecharge) > 0)
        return std::ranges::any_of(
            serverTotalGoals().items(), [this](const Value& goal) { return !_serverTotalList.contains(goal["gold"].toInt()); });
    return RechargeController::getInstance()._redPoint[kServerTotalTab];
}

// The dot lights for two reasons. One is a goal reached and not taken. The other is a reminder
// while the last goal is still ahead: with goals 100 and 500, 200 recharged and 100 taken, nothing
// can be claimed, but 200 is below 500, so isDailyFirstOpen decides.
void RechargeActController::checkServerTotal() {
    const auto& goals = serverTotalGoals().items();
    bool isDue = false;
    // The goals must be known not to be empty before back() is reached.
    if (isRechargeGateOpen() && Hooks::openActivityTimeLeft(openServerID::totalRecharge) > 0 && !goals.empty())
        isDue = std::ranges::any_of(goals,
                    [this](const Value& goal) {
                        return goal["gold"].toInt() <= _serverTotalRecharge && !_serverTotalList.contains(goal["gold"].toInt());
                    }) ||
            (_serverTotalRecharge < goals.back()["gold"].toInt() &&
                SetController::getInstance().isDailyFirstOpen(DailyRedIds::OpenServerRecharge));
    // Set before IconMenu::show, because isSrvTotalShow may read this dot.
    RechargeController::getInstance().setRedPoint(kServerTotalTab, isDue);
    EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {kServerTotalRed, isDue});
    IconMenu::show("BtnKaiLeiChong", isRechargeGateOpen() && isSrvTotalShow());
}

// --- Requests

void RechargeActController::c12585(int id) {
    Neter::send<msg::c12585>([id](auto& r) { r.set_class_(id); });
}
void RechargeActController::c12586(int id) {
    Neter::send<msg::c12586>([id](auto& r) { r.set_class_(id); });
}
void RechargeActController::c12587(int gold, int type) {
    Neter::send<msg::c12587>([&](auto& r) { r.set_gold(gold), r.set_type(type); });
}
void RechargeActController::c12588(int id) {
    Neter::send<msg::c12588>([id](auto& r) { r.set_act_type(id); });
}

OPENING(RechargeActController, c12586, 0)
ACTIVITY(ActivityIconId::dailyRechargeTotal, RechargeActController, c12586)
ACTIVITY(ActivityIconId::dailyRechargeOnce, RechargeActController, c12585)
ACTIVITY(ActivityIconId::dailyConsumeTotal, RechargeActController, c12588)
ACTIVITY(ActivityIconId::rechargeReward, RechargeActController, c12512)
