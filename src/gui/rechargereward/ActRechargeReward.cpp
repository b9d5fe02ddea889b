// One package for recharging any sum.
#include "core/config/GameConfig.h"
#include "ctrl/events/RechargeActController.h"
#include "gui/activity/GiftPage.h"

struct ActRechargeReward final : GiftPage {
    ActRechargeReward()
        : GiftPage(
              "XianShiHuoDong.XianShiHuoDong7", GameConfig::ActivityIconId::rechargeReward, "",
              []() -> const auto& { return RechargeActController::getInstance()._rechargeReward; }) {
        RechargeActController::getInstance().actRechargeRedpoint();
    }
};

WINDOW("rechargereward.ActRechargeReward", ActRechargeReward)
