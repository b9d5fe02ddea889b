// The king palace, and what its guild gets: a salary for each member, and rewards that the leader gives to one of them.
#pragma once

#include <array>

#include "core/system/Session.h"
#include "guildwar.pb.h"

class KingPalaceController final : public Ctrl<KingPalaceController> {
public:
    KingPalaceController();

    enum Salary { None, Due, Taken, TooLazy };
    enum Red { SalaryDue = 1, RewardDue, RedCount };
    int64_t _kingGid = 0;  // 0: nobody holds it
    std::string _kingGsid;
    int _salaryState = None;
    std::array<bool, RedCount> _redPoint{};
    bool isOfKings() const;  // the own guild holds it
    bool canAllot() const;  // the own role leads it and has a reward to give
    msg::s13801 palace;  // what was told last

    void c13801();
    void c13802();  // takes the salary
    void c13803(int64_t rid, const std::string& srvId);  // gives the reward to a member
    void c13805();
    void c13807();  // whether the own guild has won while the role was away

private:
    void refreshDots();
    bool hasReward_ = false;
};
