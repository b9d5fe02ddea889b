// A reward for each day of the activity on which the player logs in.
#include <algorithm>

#include "controls/Goals.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/TimeUtils.h"
#include "ctrl/ActivityController.h"
#include "ctrl/RechargeActController.h"
#include "gui/activity/ActivityPage.h"

using namespace GameConfig;

class DailySevenLogin final : public ActivityPage {
public:
    DailySevenLogin() : ActivityPage("XianShiHuoDong.XianShiHuoDong2", ActivityIconId::dailySeven, "word_xianshihuo_denglu") {
        on(EVENT_DAILY_SEVEN_LOGIN, &DailySevenLogin::show);
        show();
    }

private:
    static constexpr int kDay = 24 * 3600;
    int64_t endOf(int day) const { return begin_ + int64_t{kDay} * day - 1; }

    GoalState stateOf(int day) const {
        const auto state = acts_.dailySevenGet.find(day);
        return state == acts_.dailySevenGet.end() ? GoalState::Early : state->second == 1 ? GoalState::Due : GoalState::Done;
    }

    // What can be claimed stands first, then what is still to come, what was missed, and what was claimed. They keep their places
    // while the page is open, so that no other comes under the finger.
    void sort() {
        if (days_.size() == acts_.dailySevenList.size()) return;
        days_.clear();
        for (const auto& [day, reward] : acts_.dailySevenList) days_.push_back(day);
        std::ranges::stable_sort(days_, {}, [this, now = GM::getCurServerTime()](int day) {
            const GoalState state = stateOf(day);
            return state == GoalState::Due ? 0 : state == GoalState::Done ? 3 : now < endOf(day) ? 1 : 2;
        });
    }

    void show() {
        sort();
        std::vector<Goal> goals;
        for (const int day : days_)
            goals.push_back({.num = day, .state = stateOf(day), .rewards = Reward::list(acts_.dailySevenList[day].items()),
                             .text = fmt::format("第{}天{}", day, begin_ ? "<br/>" + TimeUtils::convertTimeStampToDateStr3(endOf(day)) : "")});
        goals_.show(goals);
    }

    RechargeActController& acts_ = RechargeActController::getInstance();
    const int64_t begin_ = ActivityController::getInstance().getActivityBeginTime(ActivityIconId::dailySeven);
    std::vector<int> days_;
    GoalRows goals_{*this, {.uiId = kHub, .claim = [this](int day) { acts_.c12554(ActivityIconId::dailySeven, day); }, .early = Language::get("rechargeAct", 19)}};
};

WINDOW("rechargereward.DailySevenLogin", DailySevenLogin)
