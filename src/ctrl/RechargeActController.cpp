/*
 * Provides the recharge service and the first recharge hook, and passes on red dots.
 */
#include "ctrl/RechargeActController.h"

#include "core/Controller.h"
#include "core/pop/MainUI.h"
#include "core/role/PayHooks.h"

RechargeActController::RechargeActController() {
    RechargeService::provide();
    Hooks::isFinishFirstRecharge.provide(*this, [this] { return isFinishFirstRecharge(); });
}

void RechargeActController::setRed(int tab, int tip, bool state) {
    // The state is stored by tab but announced by tip: two separate numbers.
    redPointInfo[tab] = state;
    EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {tip, state});
}

void RechargeActController::checkIsOpenFRTips() {}

CONTROLLER(RechargeActController)
