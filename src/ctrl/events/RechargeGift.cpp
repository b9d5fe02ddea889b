#include "ctrl/events/RechargeGift.h"

#include "core/network/Neter.h"

RechargeGift::RechargeGift(int activity, const Hook<double(int id)>& timeLeft, std::function<void(bool isDue)> showRed)
    : activity_(activity), timeLeft_(timeLeft), showRed_(std::move(showRed)) {
    on([this](const msg::s12512& d) {
        if (d.activity_type() != activity_ || timeLeft_(activity_) <= 0) return;
        _rechargeReward = d;
        showRed_(d.status() != Claimed);
    });
    on([this](const msg::s12514& d) {
        if (d.activity_type() != activity_ || !_rechargeReward) return;
        _rechargeReward->set_status(Claimed);
        showRed_(false);
    });
}

void RechargeGift::actRechargeRedpoint() {
    if (timeLeft_(activity_) > 0) showRed_(_rechargeReward && _rechargeReward->status() == Due);
}

void RechargeGift::c12512() {
    Neter::send<msg::c12512>([this](auto& r) { r.set_activity_type(activity_); });
}
void RechargeGift::c12514() {
    Neter::send<msg::c12514>([this](auto& r) { r.set_activity_type(activity_); });
}
