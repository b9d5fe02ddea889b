/*
 * Follows the recharge package of one activity: it keeps the last s12512 with the package's
 * status, turns that into a red dot through showRed_, and drops answers for other activities.
 */
#include "ctrl/events/RechargeGift.h"

#include "core/network/Neter.h"

RechargeGift::RechargeGift(int activity, const Hook<double(int id)>& timeLeft, std::function<void(bool isDue)> showRed)
    : activity_(activity), timeLeft_(timeLeft), showRed_(std::move(showRed)) {
    on([this](const msg::s12512& d) {
        if (d.activity_type() != activity_ || timeLeft_(activity_) <= 0) return;
        // Compared before the new answer is stored: a changed status counts as unseen, so the dot
        // may light again.
        if (_rechargeReward && _rechargeReward->status() != d.status()) wasSeen_ = false;
        _rechargeReward = d;
        showRed_(d.status() == Due || (d.status() != Claimed && !wasSeen_));
    });
    on([this](const msg::s12514& d) {
        if (d.activity_type() != activity_ || !_rechargeReward) return;
        _rechargeReward->set_status(Claimed);
        showRed_(false);
    });
    on(EVENT_IN_THE_SMALL_HOURS_24, [this] { wasSeen_ = false; });
}

// Opening the page settles the dot of Early; Due keeps its own.
void RechargeGift::actRechargeRedpoint() {
    wasSeen_ = true;
    if (timeLeft_(activity_) > 0) showRed_(_rechargeReward && _rechargeReward->status() == Due);
}

void RechargeGift::c12512() {
    Neter::send<msg::c12512>([this](auto& r) { r.set_activity_type(activity_); });
}
void RechargeGift::c12514() {
    Neter::send<msg::c12514>([this](auto& r) { r.set_activity_type(activity_); });
}
