// The page of an activity that gives one package: what is in it, a button that claims it, and one that leads to the recharge.
//
//     struct ActRechargeReward final : GiftPage {
//         ActRechargeReward() : GiftPage("XianShiHuoDong.XianShiHuoDong7", ActivityIconId::rechargeReward, acts().gift) {}
//     };
#pragma once

#include "core/pop/AskOnce.h"
#include "ctrl/events/RechargeGift.h"
#include "gui/activity/ActivityPage.h"

class GiftPage : public ActivityPage {
protected:
    GiftPage(std::string_view layout, int activity, RechargeGift& gift);

private:
    void show();
    RechargeGift& gift_;
    const AskOnce ask_{*this};
};
