// The carnival after a merge: what the player does brings points to him and to the whole server.
#include "controls/Goals.h"
#include "core/pop/Refresh.h"
#include "core/system/Language.h"
#include "ctrl/events/MergeServerController.h"
#include "ctrl/start/SetController.h"
#include "engine/base/Format.h"
#include "gui/activity/ActivityPage.h"
#include "gui/activity/AimList.h"

using namespace GameConfig;

// Shows two bars over one event: world goals measured by the points of all, and boxes measured by
// the player's own. show() rebuilds both from the controller, and claims go out as c13677, marked
// World or Own.
class MergeServerFullDonate final : public ActivityPage {
public:
    MergeServerFullDonate() : ActivityPage("HeFuHuoDong.HeFuKuangHai", 0) {
        showDays([this] { return merge_.daysLeft(MergeServerID::happy); });
        setControlTouch("Button_GetAward", &MergeServerFullDonate::claimOwn);
        // One Refresh is copied into all five handlers, so each of them ends in the same show().
        const Refresh refresh(*this, [this] { show(); });
        for (const auto event : {EVENT_MERGE_DONATE_REFRESH, EVENT_MERGE_DONATE_GET_REWARD_REFRESH, EVENT_MERGE_DONATE_WORLD_NUM_REFRESH})
            on(event, refresh);
        on([refresh](const msg::s13675&) { refresh(); });
        on([refresh](const msg::s13676&) { refresh(); });
        SetController::getInstance().c10920(1, DailyRedIds::MergeDonate);
        merge_.c13678();  // its answer puts out the red dot
        show();
    }

private:
    // Asks for all due boxes of the player at once. The button and a tap on any box both come
    // here, so it does not matter which box was tapped.
    void claimOwn() { merge_.c13677(MergeServerController::Own, 0, merge_.getPersonRewardList()); }

    void show() {
        constexpr int kGift = 1;  // the others begin by themselves
        const int all = merge_.totalNumPoint, own = merge_.personNumPoint;
        std::vector<Goal> goals;
        for (const Value& row : merge_.worldGoals().items()) {
            const int num = row["num"].toInt();
            // Only rows of type kGift can become due and be claimed. The others stay Early however
            // many points there are, so no claim is offered for them.
            goals.push_back({.num = num,
                .state = row["type"].toInt() == kGift ? goalState(all >= num, merge_.worldRewardList.contains(num)) : GoalState::Early,
                .text = row["desc"].text(),
                .picture = row["icon"].text()});
        }
        // The num of the last row stands as the target, so the rows are expected in rising order.
        // Without rows the target is 0.
        setText("Text_AllNum", fill(Language::get("openServer", 9), all, goals.empty() ? 0 : goals.back().num));
        world_.show(all, goals);

        // The list is used again for the boxes, which is possible only after world_ has been
        // shown.
        goals.clear();
        for (const Value& box : merge_.rowsOf("mergePersonScore", MergeServerID::happy).items()) {
            const int cnt = box["cnt"].toInt();
            goals.push_back({.num = cnt,
                .state = goalState(own >= cnt, merge_.checkPersonReward(cnt)),
                .rewards = Reward::list(box["items"]),
                .effect = box["id"].toInt()});
        }
        setText("Text_HaiDianNum", std::to_string(own));
        boxes_.show(own, goals);
        // Tests the same list that claimOwn() sends, so the button is on only when there is
        // something to ask for.
        getControl<Button>("Button_GetAward").setEnabled(!merge_.getPersonRewardList().empty());
        // As long as there is no happyInfo, the list of aims is left as it is.
        if (merge_.happyInfo) aims_.show(merge_.happyInfo->dest_list());
    }

    MergeServerController& merge_ = MergeServerController::getInstance();
    AimList aims_{*this, "嗨点"};
    GoalBar world_{getControl("Panel_AllAward"),
        {.uiId = 578, .claim = [this](int num) { merge_.c13677(MergeServerController::World, num); }}, GoalBar::BySteps};
    GoalBar boxes_{getControl("Panel_ItemAward"), {.uiId = 578, .claim = [this](int) { claimOwn(); }}, GoalBar::BySteps};
};

WINDOW("mergeServer.MergeServerFullDonate", MergeServerFullDonate)
