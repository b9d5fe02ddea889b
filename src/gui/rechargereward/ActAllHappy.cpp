// Points for what the player does in the game anyway, and rewards for points.
#include <algorithm>

#include "controls/Goals.h"
#include "core/config/GameConfig.h"
#include "ctrl/events/AllHappy.h"
#include "gui/activity/ActivityPage.h"
#include "gui/activity/AimList.h"

// Shows the points collected, a bar of rewards to claim and the list of aims. Two events and a
// server message lead to show(), which turns each reward row of _allHappyInfo into a Goal for
// boxes_ and passes the aims to aims_. Claiming a goal sends its points to the server, unless the
// activity is over.
class ActAllHappy final : public ActivityPage {
public:
    ActAllHappy() : ActivityPage("XianShiHuoDong.KuangHuan", GameConfig::ActivityIconId::allHappy, "word_xianshihuo_kuanghuan") {
        for (const auto event : {EVENT_ALL_HAPPY_UPDATE, EVENT_ALL_HAPPY_GET_REWARD}) on(event, &ActAllHappy::show);
        on([this](const msg::s13675&) { show(); });
        show();
    }

private:
    void show() {
        // The state may not have come yet; its message then runs show() again.
        if (!happy_._allHappyInfo) return;
        const msg::s13675& state = *happy_._allHappyInfo;
        setText("Text_JiFen", fmt::format("当前积分：{}", state.point()));
        std::vector<Goal> goals;
        for (const msg::PointReward& row : state.reward()) {
            // A reward is known by its points: with 120 points the row for 100 is reached, and it
            // is taken if 100 is in take_list().
            const bool isTaken = std::ranges::find(state.take_list(), row.point()) != state.take_list().end();
            goals.push_back({row.point(), goalState(state.point() >= row.point(), isTaken), Reward::list(row.items())});
        }
        boxes_.show(state.point(), goals);
        aims_.show(state.dest_list());
    }

    AllHappy& happy_ = AllHappy::getInstance();
    AimList aims_{*this};
    GoalBar boxes_{getControl("Bar_JiangLi"),
        {.uiId = kHub,
            .claim =
                [this](int point) {
                    if (!isOver()) happy_.c13677(GameConfig::ActivityIconId::allHappy, point);
                }},
        GoalBar::ByValue};
};

WINDOW("rechargereward.ActAllHappy", ActAllHappy)
