// The rewards for recharging and spending, and the hub where the activities of limited time have their pages.
//
// Each of those activities is an object of its own, with its state, requests and dot (see WishingTree.h). The schedule asks for it when
// it is announced or runs (see ActivityController.h). An event without data says: read that state anew.
#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "core/config/Hooks.h"
#include "core/role/Services.h"
#include "core/system/Session.h"
#include "ctrl/events/RechargeGift.h"
#include "engine/base/Value.h"

namespace Hooks {
inline Hook<int(int id)> openActivityGroup{0};  // by OpenServerController: of the rewards in the table `open`, 0 outside the activity's days
}

class RechargeActController final : public Ctrl<RechargeActController>, public RechargeService {
public:
    RechargeActController();

    template <class T> using List = google::protobuf::RepeatedPtrField<T>;
    using Taken = std::set<int>;  // what was claimed, each by its goal

    // --- The hub: for each activity with a tab there, or an icon on the main screen
    std::map<int, bool> redPointInfo;  // by tab. EVENT_MAINUI_RED_TIPS tells of each change.
    void setRed(int tab, bool isDue);  // also of its entry on the main screen; stays out while the activity does not run
    void tellOfNews(int tab);  // lights it once each time that the activity runs
    // On the main screen while the activity runs. It sparkles at each change of the schedule.
    void addIcon(std::string_view button, int activity, bool countsDown = false);

    // --- First recharge. EVENT_RECHARGE_FIRST_STATE.
    enum FirstState { NotRecharged, Recharged, Claimed };
    int _firstState = NotRecharged;
    bool isFinishFirstRecharge() const { return _firstState > NotRecharged; }
    void c12509(int type);  // 0: asks, 1: claims the reward
    void checkIsOpenFRTips() override;  // the bubble at its icon
    void checkIsOpenFRUI();  // opens its window, when nothing was recharged yet

    // --- Daily recharge. EVENT_RECHARGE_DAILY_STATE; EVENT_RECHARGE_DAILY_SUM_GET after a claim for gold.
    bool _isIconOpen = false;  // it runs
    int _dailyGroup = 1;  // of its rewards in the table shopExt
    int64_t _daySum = 0;  // gold recharged today
    int _dayNum = 0;  // days with a recharge
    Taken _sumList, _dayList;  // by gold, by days
    std::map<int, Value> getSumTiers() const;  // the rewards of dailyCharge for the role's career and level, by gold
    std::vector<Value> getDayRows() const;  // of dailyChargeDay: those for the role's career and level, the fewest days first
    void c12518();
    void c12515(int type, int val);  // claims; 0: for that gold, 1: for so many days
    void checkIsOpenDRTips();  // the bubble at its icon

    // --- Total recharge of the days after the server's opening. EVENT_OPEN_SERVER_TOTAL_RECHARGE.
    int64_t _serverTotalRecharge = 0;
    Taken _serverTotalList;
    bool isScrollToBottom = false;  // its page shows the last goals when it opens next
    bool isSrvTotalShow() const;  // there is something to claim or to reach
    bool isRechargeGateOpen() const;  // from level 80, or after the first recharge
    static constexpr int kServerTotal = 1;  // its type in c12587
    void checkServerTotal();  // also for its page, after it has marked the day's first opening

    // --- Totals of a day's activity: recharge, spending, single recharges. EVENT_DAILY_TOTAL_RECHARGE, EVENT_DAILY_TOTAL_CONSUME,
    //     EVENT_DAILY_ONCE_RECHARGE.
    int64_t dailyTotalRecharge = 0, dailyTotalConsume = 0;
    List<msg::GoldReward> dailyTotalList, dailyTotalConsumeList, dailyOnceRechargeList;
    Taken dailyTotalGet, dailyTotalConsumeGet;
    std::map<int, msg::GoldTimes> dailyOnceRechargeGet;  // by gold
    void c12585(int id);
    void c12586(int id);  // 0: the total recharge after the server's opening
    void c12587(int gold, int type);  // claims; type: the activity's id, or kServerTotal
    void c12588(int id);

    // --- The gift for any recharge
    RechargeGift gift{GameConfig::ActivityIconId::rechargeReward, Hooks::activityTimeLeft, [this](bool isDue) { setRed(9, isDue); }};
    void c12512() { gift.c12512(); }

private:
    void followHub();  // RechargeActHub.cpp
    void followTotals();  // RechargeActTotals.cpp
    void showFirstRecharge();
    void showDailyRecharge();
    void checkDailyRed();
    void checkTotalsRed();

    struct Icon {
        std::string button;
        int activity;
        bool countsDown;
    };
    void showIcons(bool isNews);
    std::vector<Icon> icons_;
    std::map<int, int64_t> told_;  // of tabs: when the activity began that they told of
};
