/*
 * Keeps dot 21 of the recharge activities in step with whether today's first opening is still to
 * come, on daily red updates and activity icon changes.
 */
#include "ctrl/events/DoubleDrops.h"

#include "core/Controller.h"
#include "ctrl/events/RechargeActController.h"
#include "ctrl/start/SetController.h"

DoubleDrops::DoubleDrops() {
    for (const auto event : {EVENT_DAILY_RED_UPDATE, EVNET_ACTIVITY_ICON}) on(event, &DoubleDrops::checkDropDoubleRed);
}

void DoubleDrops::checkDropDoubleRed() {
    RechargeActController::getInstance().setRed(21, SetController::getInstance().isDailyFirstOpen(GameConfig::DailyRedIds::DailyDropDouble));
}

CONTROLLER(DoubleDrops)
