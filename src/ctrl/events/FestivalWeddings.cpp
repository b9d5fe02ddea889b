/*
 * Serves two wedding pages: the gifts are kept here, while the ranking is only passed on with its
 * event. Dots 23 and 24 follow each page's own first opening of the day.
 */
#include "ctrl/events/FestivalWeddings.h"

#include "core/Controller.h"
#include "core/network/Neter.h"
#include "ctrl/events/ActivityController.h"
#include "ctrl/events/RechargeActController.h"
#include "ctrl/start/SetController.h"

using namespace GameConfig;

FestivalWeddings::FestivalWeddings() {
    on([this](const msg::s13075& d) { dailyOnlyYouList = d.list(); });
    // Nothing is stored, so a page must be listening before it asks with c13076.
    on([](const msg::s13076& d) { EventManager::dispatch(EVENT_DAILY_MARRY_RANK, d); });
    // Both dots are checked together, since a new day or an icon change can concern either page.
    for (const auto event : {EVENT_DAILY_RED_UPDATE, EVNET_ACTIVITY_ICON})
        on(event, [this] {
            checkOnlyYouRed();
            checkDailyMarryRed();
        });
}

void FestivalWeddings::checkOnlyYouRed() {
    RechargeActController::getInstance().setRed(23, SetController::getInstance().isDailyFirstOpen(DailyRedIds::DailyOnlyYou));
}
void FestivalWeddings::checkDailyMarryRed() {
    RechargeActController::getInstance().setRed(24, SetController::getInstance().isDailyFirstOpen(DailyRedIds::DailyMarry));
}

void FestivalWeddings::c13075() { Neter::send<msg::c13075>(); }
void FestivalWeddings::c13076() { Neter::send<msg::c13076>(); }

CONTROLLER(FestivalWeddings)
ACTIVITY(ActivityIconId::onlyYou, FestivalWeddings, c13075)
ACTIVITY(ActivityIconId::dailyMarry, FestivalWeddings, c13076)
