// One package for recharging any sum. One is given among the activities of limited time, one after the server's opening; they speak the
// same messages, told apart by the event's id. The controller of each keeps one:
//
//     RechargeGift gift{openServerID::minRecharge, Hooks::openActivityTimeLeft, [this](bool isDue) { setRedPoint(9, isDue); }};
//
// Its page is a gui/activity/GiftPage.h.
#pragma once

#include <functional>
#include <optional>

#include "core/config/GameConfig.h"
#include "core/config/Hooks.h"
#include "core/system/Listening.h"
#include "rechargeact.pb.h"

class RechargeGift final : public Listening<Owner> {
public:
    RechargeGift(int activity, const Hook<double(int id)>& timeLeft, std::function<void(bool isDue)> showRed);

    enum Status { Early, Due, Claimed };
    std::optional<msg::s12512> _rechargeReward;  // with its Status
    void actRechargeRedpoint();  // its page was opened
    void c12512();
    void c12514();  // claims

private:
    const int activity_;
    const Hook<double(int id)>& timeLeft_;
    const std::function<void(bool)> showRed_;
    bool wasSeen_ = false;  // today, in this state: the dot comes back only for something to claim
};
