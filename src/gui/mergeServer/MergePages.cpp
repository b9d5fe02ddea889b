// Pages of the merge events: gifts for logins and recharges. Words and the league are with those of the carnival (gui/openserver).
#include <algorithm>

#include "controls/Goals.h"
#include "core/pop/UIManager.h"
#include "ctrl/events/MergeServerController.h"
#include "gui/activity/LoginPage.h"

using namespace GameConfig;

namespace {

MergeServerController& merge() { return MergeServerController::getInstance(); }

}  // namespace

// Leaves the page itself to LoginPage and hands it what belongs to this event: the login state of
// the controller, the opening time and the reward rows. Only the days left are added here.
struct MergeServerSeriesLogin final : LoginPage {
    MergeServerSeriesLogin()
        : LoginPage("KaiFuKuangHuan.LianXuDengLu", 0, "", merge().seriesLogin,
              merge().days.calcActivityOpenTime(MergeServerID::seriesLogin, 1), merge().rowsOf("mergeLogin", MergeServerID::seriesLogin)) {
        showDays([] { return merge().daysLeft(MergeServerID::seriesLogin); });
    }
};

// Shows one goal for each tier of recharge. show() builds them from the running sum and the set of
// tiers already taken, at the start and on each EVENT_MERGE_TOTAL_RECHARGE.
class MergeServerRechargeTotal final : public ActivityPage {
public:
    MergeServerRechargeTotal() : ActivityPage("HeFuHuoDong.HeFuLeiChong", 0) {
        showDays([] { return merge().daysLeft(MergeServerID::rechargeReward); });
        on(EVENT_MERGE_TOTAL_RECHARGE, [this] { show(); });
        show();
    }

private:
    void show() {
        const int64_t sum = merge().mergeTotalRecharge;
        std::vector<Goal> goals;
        for (const auto& [key, tier] : merge().rowsOf("sumCharge", MergeServerID::rechargeReward).entries()) {
            const int gold = tier["gold"].toInt();
            goals.push_back({.num = gold,
                .state = goalState(sum >= gold, merge().mergeTotalGet.contains(gold)),
                .rewards = Reward::list(tier["items"]),
                .text = fmt::format("累计充值<br/>{}/{}元宝", std::min<int64_t>(sum, gold), gold)});
        }
        // Puts the tiers in rising order of gold, whatever order the rows come in.
        std::ranges::sort(goals, {}, &Goal::num);
        goals_.showDueFirst(std::move(goals));
    }

    GoalRows goals_{*this,
        {.uiId = 578, .claim = [](int gold) { merge().c12587(gold); }, .early = "充  值", .go = [] { UIManager::loadUILayer(303, Tag{1}); }}};
};

WINDOW("mergeServer.MergeServerSeriesLogin", MergeServerSeriesLogin)
WINDOW("mergeServer.MergeServerRechargeTotal", MergeServerRechargeTotal)
