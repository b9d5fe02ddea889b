// One package for recharging any sum.
#include "ctrl/events/RechargeActController.h"
#include "gui/activity/GiftPage.h"

// Adds nothing of its own to GiftPage but a layout, an activity id and the gift kept by
// RechargeActController.
struct ActRechargeReward final : GiftPage {
    ActRechargeReward()
        : GiftPage("XianShiHuoDong.XianShiHuoDong7", GameConfig::ActivityIconId::rechargeReward, RechargeActController::getInstance().gift) {
    }
};

WINDOW("rechargereward.ActRechargeReward", ActRechargeReward)
