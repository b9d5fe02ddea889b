// The page of an activity that gives one package: what is in it, a button that claims it, and one that leads to the recharge.
//
//     struct ActRechargeReward final : GiftPage {
//         ActRechargeReward() : GiftPage("XianShiHuoDong.XianShiHuoDong7", ActivityIconId::rechargeReward, "", [] { return &acts()._rechargeReward; }) {}
//     };
//
// The state is that of the controller, which has taken in each answer before the page shows it.
#pragma once

#include <optional>

#include "core/pop/AskOnce.h"
#include "gui/activity/ActivityPage.h"
#include "rechargeact.pb.h"

class GiftPage : public ActivityPage {
protected:
    using Gift = std::function<const std::optional<msg::s12512>&()>;
    // `event`: whose gift it is, where the page tells the time in its own way.
    GiftPage(std::string_view layout, int activity, std::string_view banner, Gift gift, int event = 0);

private:
    void show();
    const Gift gift_;
    const AskOnce ask_{*this};
};
