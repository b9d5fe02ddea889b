/*
 * Keeps the draw's state from s13671 and, after a successful draw, its new points. Results go to
 * the window by event.
 */
#include "ctrl/events/LuckyTreasure.h"

#include "core/Controller.h"
#include "core/network/Neter.h"
#include "ctrl/events/ActivityController.h"

LuckyTreasure::LuckyTreasure() {
    on([this](const msg::s13671& d) { _luckyTreasure = d; });
    on([this](const msg::s13672& d) {
        // A draw's answer amends the stored state, so without one there is nothing to amend.
        if (!_luckyTreasure) return;
        if (!d.code()) return EventManager::dispatch(EVENT_LUCKY_TREASURE_FAIL);
        // Stored before the event, so listeners already read the new points.
        _luckyTreasure->set_point_curr(d.point_curr());
        EventManager::dispatch(EVENT_LUCKY_TREASURE_UPDATE, d);
    });
}

void LuckyTreasure::c13671(int id) {
    Neter::send<msg::c13671>([id](auto& r) { r.set_activity_type(id); });
}
void LuckyTreasure::c13672(int id) {
    Neter::send<msg::c13672>([id](auto& r) { r.set_activity_type(id); });
}

CONTROLLER(LuckyTreasure)
ACTIVITY(ActivityIconId::luckyTreasure, LuckyTreasure, c13671)
