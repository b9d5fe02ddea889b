/*
 * Asks the server which dungeon types are doubled, keeps the answer for the page, and lights dot
 * 22 until the day's first opening is marked. The dot depends on that mark alone, not on the list.
 */
#include "ctrl/events/DoubleDungeons.h"

#include "core/Controller.h"
#include "core/network/Neter.h"
#include "ctrl/events/ActivityController.h"
#include "ctrl/events/RechargeActController.h"
#include "ctrl/start/SetController.h"

using namespace GameConfig;

DoubleDungeons::DoubleDungeons() {
    on([this](const msg::s13652& d) {
        // A reply replaces the whole list, so types from a former one don't linger.
        dailyDungDouble = {d.list().begin(), d.list().end()};
        checkDungDoubleRed();
    });
    for (const auto event : {EVENT_DAILY_RED_UPDATE, EVNET_ACTIVITY_ICON}) on(event, &DoubleDungeons::checkDungDoubleRed);
    RechargeActController::getInstance().addIcon("BtnFuBenShuangBei", ActivityIconId::dailDoubleDungeon, true);
}

void DoubleDungeons::checkDungDoubleRed() {
    RechargeActController::getInstance().setRed(22, SetController::getInstance().isDailyFirstOpen(DailyRedIds::DailyDungDouble));
}

void DoubleDungeons::c13652() { Neter::send<msg::c13652>(); }

CONTROLLER(DoubleDungeons)
ACTIVITY(ActivityIconId::dailyDungDouble, DoubleDungeons, c13652)
ACTIVITY(ActivityIconId::dailDoubleDungeon, DoubleDungeons, c13652)
