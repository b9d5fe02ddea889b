// What recharging and spending gold wins: for the sum of recharges, for single ones, and for the sum spent.
#include "controls/Goals.h"
#include "core/pop/UIManager.h"
#include "ctrl/events/RechargeActController.h"
#include "gui/activity/ActivityPage.h"

using namespace GameConfig;

namespace {

constexpr int kRecharge = 303;
void recharge() { UIManager::loadUILayer(kRecharge, Tag{1}); }

RechargeActController& acts() { return RechargeActController::getInstance(); }

}  // namespace

// The pages below differ in their lists, texts and events, and each builds its goals in show().
// Opening and every change event lead there, and a claim goes out from the rows through the
// function that withClaim() puts in.
class RechargeGoals : public ActivityPage {
protected:
    RechargeGoals(int activity, std::string_view banner, Event<void> changed, GoalUse use)
        : ActivityPage("XianShiHuoDong.LeiJi", activity, banner), goals_(*this, withClaim(std::move(use), activity)) {
        on(changed, [this] { show(); });
    }
    // The first show() has to wait until here: in the constructor of this class the derived part
    // doesn't exist yet, and show() is pure virtual.
    void ready() override { show(); }
    virtual void show() = 0;

    // The sum so far, and what each goal of it wins.
    void showSum(const char* what, int64_t sum, const auto& rewards, const RechargeActController::Taken& taken) {
        // A goal is known by its gold, both for the comparison and in taken. With a sum of 500,
        // goals of 100 and 500 are reached and 1000 is not. The sum isn't used up by a claim, so
        // several goals can be due at once.
        std::vector<Goal> goals;
        for (const msg::GoldReward& row : rewards)
            goals.push_back({row.gold(), goalState(sum >= row.gold(), taken.contains(row.gold())), Reward::list(row.items()),
                fmt::format("{}<br/>{}元宝", what, row.gold())});
        setText("Text_LeiJi", fmt::format("{}：{}元宝", what, sum));
        goals_.show(goals);
    }
    GoalRows goals_;

private:
    // Static, since it runs while the members are still being built. It completes what the page
    // passed in with the window and the claim, and leaves .early and .go alone. The activity goes
    // along with the gold because all these pages claim through the same request.
    static GoalUse withClaim(GoalUse use, int activity) {
        use.uiId = kHub;
        use.claim = [activity](int gold) { acts().c12587(gold, activity); };
        return use;
    }
};

class DailyRechargeTotal final : public RechargeGoals {
public:
    DailyRechargeTotal()
        : RechargeGoals(ActivityIconId::dailyRechargeTotal, "word_xianshihuo_leiji", EVENT_DAILY_TOTAL_RECHARGE,
              {.early = "充  值", .go = recharge}) {}

private:
    void show() override { showSum("累计充值", acts().dailyTotalRecharge, acts().dailyTotalList, acts().dailyTotalGet); }
};

class DailyConsumeTotal final : public RechargeGoals {
public:
    // Spending has no window to lead to, so nothing is passed for .early or .go; the claim is
    // still added by the base class.
    DailyConsumeTotal() : RechargeGoals(ActivityIconId::dailyConsumeTotal, "word_xianshihuo_leijixiaofei", EVENT_DAILY_TOTAL_CONSUME, {}) {}

private:
    void show() override { showSum("累计消费", acts().dailyTotalConsume, acts().dailyTotalConsumeList, acts().dailyTotalConsumeGet); }
};

class DailyRechargeOnce final : public RechargeGoals {
public:
    DailyRechargeOnce()
        : RechargeGoals(
              ActivityIconId::dailyRechargeOnce, "word_xianshihuo_danbi", EVENT_DAILY_ONCE_RECHARGE, {.early = "充  值", .go = recharge}) {}

private:
    void show() override {  // each recharge of that sum allows one more claim
        std::vector<Goal> goals;
        for (const msg::GoldReward& row : acts().dailyOnceRechargeList) {
            // A sum never recharged has no entry, and a default GoldTimes with 0 for both numbers
            // stands in for it.
            const auto found = acts().dailyOnceRechargeGet.find(row.gold());
            const msg::GoldTimes times = found == acts().dailyOnceRechargeGet.end() ? msg::GoldTimes() : found->second;
            // times is how many claims are used and count how many are allowed. At 1 of 2 the goal
            // is due, at 2 of 2 it is taken. At 0 of 0 it is neither: without the test of count, 0
            // >= 0 would mark it as taken before any recharge.
            goals.push_back({row.gold(), goalState(times.times() < times.count(), times.count() && times.times() >= times.count()),
                Reward::list(row.items()), fmt::format("单笔充值<br/>{}元宝", row.gold())});
        }
        setText("Text_LeiJi", "单笔充值达到指定数额，即可领取");
        goals_.show(goals);
    }
};

WINDOW("rechargereward.DailyRechargeTotal", DailyRechargeTotal)
WINDOW("rechargereward.DailyConsumeTotal", DailyConsumeTotal)
WINDOW("rechargereward.DailyRechargeOnce", DailyRechargeOnce)
