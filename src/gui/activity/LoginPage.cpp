/*
 * Builds one row per login day from the rewards, the player's state for that day and the date on
 * which it ends. It is rebuilt at every change of the LoginDays, which the page shares and to
 * which it sends claims.
 */
#include "gui/activity/LoginPage.h"

#include <algorithm>

#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/TimeUtils.h"

LoginPage::LoginPage(std::string_view layout, int activity, std::string_view banner, LoginDays& days, int64_t begin, const Value& rows)
    : ActivityPage(layout, activity, banner),
      days_(days),
      begin_(begin),
      hasRows_(!rows.empty()),
      goals_(*this, {.uiId = kHub, .claim = [this](int day) { days_.c12554(day); }, .early = Language::get("rechargeAct", 19), .go = [] {}}) {
    // Rewards from a table are read once here; without one, show takes them anew from the server's
    // list.
    for (const Value& row : rows.items()) rewards_[row["day"].toInt()] = Reward::list(row["items"]);
    on(days.changed, &LoginPage::show);
    show();
}

int64_t LoginPage::endOf(int day) const {
    constexpr int64_t kDay = 24 * 3600;
    // The last second of the day: day 1 ends at begin_ + 86399, day 3 at begin_ + 259199.
    return begin_ + kDay * day - 1;
}

GoalState LoginPage::stateOf(int day) const {
    const auto state = days_.get.find(day);
    if (state == days_.get.end()) return GoalState::Early;
    // 1 is due and 2 is done. Other values count as done without table rows, and as early with
    // them.
    return state->second == 1 ? GoalState::Due : state->second == 2 || !hasRows_ ? GoalState::Done : GoalState::Early;
}

void LoginPage::show() {
    if (!hasRows_) {
        rewards_.clear();
        for (const auto& [day, reward] : days_.list) rewards_[day] = Reward::list(reward.items());
    }
    std::vector<Goal> goals;
    for (const auto& [day, rewards] : rewards_)
        goals.push_back({.num = day,
            .state = stateOf(day),
            .rewards = rewards,
            .text = fmt::format("第{}天{}", day, begin_ ? "<br/>" + TimeUtils::convertTimeStampToDateStr3(endOf(day)) : "")});
    const auto isMissed = [this, now = GM::getCurServerTime()](
                              const Goal& goal) { return goal.state == GoalState::Early && now >= endOf(goal.num); };
    // Stable, so the days stay ascending both among the missed and among the rest.
    std::ranges::stable_partition(goals, std::not_fn(isMissed));  // missed ones last
    goals_.showDueFirst(std::move(goals));
}
