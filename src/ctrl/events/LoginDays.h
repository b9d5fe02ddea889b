// Rewards for each day of an event on which the player logs in. Several events have some and speak the same messages, told apart by
// the event's id; the controller of each keeps one:
//
//     LoginDays seriesLogin{openServerID::seriesLogin, EVENT_OPEN_SERVER_SEVEN_LOGIN, [this](bool isDue) { setRedPoint(10, isDue); }};
#pragma once

#include <cstdint>
#include <functional>
#include <map>

#include "core/system/Listening.h"
#include "rechargeact.pb.h"

class LoginDays final : public Listening<Owner> {
public:
    LoginDays(int activity, Event<void> changed, std::function<void(bool isDue)> showRed);

    const Event<void> changed;
    std::map<int, msg::DayReward> list;  // by day, as the server gives them
    std::map<int, int> get;  // by day: 1 claimable, 2 claimed; else it is still to come, or was missed
    bool isDue() const;

    void c12553();
    void c12554(int day);  // claims

private:
    const int activity_;
    int64_t begin_ = 0;  // of the days that are known, where the schedule has them: later ones begin anew
};
