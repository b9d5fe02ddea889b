// Gifts for reaching a level: the list of all, and the window that offers the next one.
#include <algorithm>

#include "controls/Goals.h"
#include "controls/RewardIcons.h"
#include "ctrl/events/WelfareController.h"
#include "ctrl/role/RoleController.h"

namespace {

// Turns level gifts into goals for two windows, which share goalOf and useFor and so judge and
// claim a gift in the same way. WelfareLevUp lists all of curLevGifts, while WelfareLevGift holds
// the one passed to it and closes once that is done. Both redraw on s12502 and on the reward
// event.
WelfareController& welfare() { return WelfareController::getInstance(); }

Goal goalOf(const Value& gift) {
    // A quota of 0 means no limit, so the state below tests quota before left. With a quota of 100
    // and 97 given out, 3 are left; at 0 left the gift is no longer Due.
    const int lev = gift["lv"].toInt(), quota = gift["num"].toInt(), left = std::max(quota - welfare().levGiftTimes(lev), 0);
    const int status = welfare().levGiftStatus(lev);
    Goal goal{.num = lev, .state = goalState(status == WelfareController::Due && (!quota || left), status == WelfareController::Taken)};
    goal.rewards = Reward::list(gift["item"]);
    goal.text = fmt::format("达到{}级", lev);
    if (quota) goal.text += fmt::format("<br/><font color='#FFA650' size='18'>剩余{}份</font>", left);
    return goal;
}

GoalUse useFor(int window) {
    return {.uiId = window, .claim = [](int lev) { welfare().c12503(lev); }};
}

}  // namespace

class WelfareLevUp final : public UIer {
public:
    WelfareLevUp() : UIer("FuLiXiTong.DengJiLiBao") {
        on([this](const msg::s12502&) { show(); });
        on(EVENT_WELFARE_GET_LEVREWARD, &WelfareLevUp::show);
        show();
    }

private:
    // What can be claimed first, what was claimed last.
    void show() {
        std::vector<Goal> goals;
        for (const auto& [lev, gift] : welfare().curLevGifts) goals.push_back(goalOf(gift));
        // Stable, so gifts in the same state keep their order from curLevGifts.
        std::ranges::stable_sort(goals, {}, [](const Goal& goal) {
            return goal.state == GoalState::Due ? 0 : goal.state == GoalState::Early ? 1 : 2;
        });
        goals_.show(goals);
    }
    GoalRows goals_{*this, useFor(46)};
};

class WelfareLevGift final : public UIer {
public:
    explicit WelfareLevGift(const Args& args) : UIer("FuLiXiTong.DengJiTanChuang"), gift_(args.get<Value>()) {
        setLayerType(LT_DIALOG);
        on([this](const msg::s12502&) { show(); });
        on(EVENT_WELFARE_GET_LEVREWARD, &WelfareLevGift::show);
        show();
    }

private:
    void show() {
        const Goal goal = goalOf(gift_);
        if (goal.state == GoalState::Done) return close();
        setText("Text_DengJi", fmt::format("达到{}级可领取", goal.num));
        RewardIcons::in(getControl("Row_JiangLi"), goal.rewards, 502);
        showClaimButton(getControl<Button>("Button_LingQu"), goal, useFor(502));
    }
    // Only the config of the gift is kept; its status and the number left are asked anew on each
    // show.
    const Value gift_;
};

WINDOW("welfare.WelfareLevUp", WelfareLevUp)
WINDOW("welfare.WelfareLevGift", WelfareLevGift)
