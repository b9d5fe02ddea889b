// The page of an event that rewards each day on which the player logs in, with the date of each:
//
//     struct MergeServerSeriesLogin final : LoginPage {
//         MergeServerSeriesLogin()
//             : LoginPage("KaiFuKuangHuan.LianXuDengLu", 0, "", merge().seriesLogin, merge().days.calcActivityOpenTime(MergeServerID::seriesLogin, 1),
//                         merge().rowsOf("mergeLogin", MergeServerID::seriesLogin)) {
//             showDays([] { return merge().daysLeft(MergeServerID::seriesLogin); });
//         }
//     };
//
// Without rows of a table, the rewards are those that the server names.
#pragma once

#include "controls/Goals.h"
#include "ctrl/events/LoginDays.h"
#include "gui/activity/ActivityPage.h"

class LoginPage : public ActivityPage {
protected:
    // `begin`: midnight of the first day; `rows`: each with `day` and `items`.
    LoginPage(std::string_view layout, int activity, std::string_view banner, LoginDays& days, int64_t begin, const Value& rows = Value());

private:
    int64_t endOf(int day) const;
    GoalState stateOf(int day) const;
    void show();
    LoginDays& days_;
    const int64_t begin_;
    const bool hasRows_;
    std::map<int, std::vector<Reward>> rewards_;  // by day
    GoalRows goals_;
};
