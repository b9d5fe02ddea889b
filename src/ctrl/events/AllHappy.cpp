/*
 * Holds the points and goals of one activity and lights its red dot while a reward can be claimed.
 * s13675 brings the whole state; s13676 and s13677 only alter it, so they are ignored until it is
 * there. Messages of another type are passed over.
 */
#include "ctrl/events/AllHappy.h"

#include <algorithm>

#include "core/Controller.h"
#include "core/network/Neter.h"
#include "ctrl/events/ActivityController.h"
#include "ctrl/events/RechargeActController.h"

using GameConfig::ActivityIconId::allHappy;

AllHappy::AllHappy() {
    on([this](const msg::s13675& d) {
        if (d.type() != allHappy) return;
        _allHappyInfo = d;
        checkAllHappyRed();
    });
    on([this](const msg::s13676& d) {
        if (d.type() != allHappy || !_allHappyInfo) return;
        update(*_allHappyInfo, d);
        EventManager::dispatch(EVENT_ALL_HAPPY_UPDATE, d);
        checkAllHappyRed();
    });
    on([this](const msg::s13677& d) {
        if (d.activity_type() != allHappy || !_allHappyInfo) return;
        _allHappyInfo->add_take_list(d.point());
        EventManager::dispatch(EVENT_ALL_HAPPY_GET_REWARD, d);
        checkAllHappyRed();
    });
}

// Points are a new total, not an increase. A changed goal replaces the stored one with the same
// id; one that is not stored yet is not added.
void AllHappy::update(msg::s13675& state, const msg::s13676& news) {
    state.set_point(news.point());
    for (msg::GoalProgress& goal : *state.mutable_dest_list())
        for (const msg::GoalProgress& changed : news.dest_list())
            if (changed.id() == goal.id()) goal = changed;
}

void AllHappy::checkAllHappyRed() {
    const auto& taken = _allHappyInfo->take_list();
    // Needs _allHappyInfo, which each caller has checked or just set. A reward is known by the
    // points it costs: with 50 points, rows at 20, 40 and 60, and 20 taken, the row at 40 lights
    // the dot.
    const bool isDue = std::ranges::any_of(_allHappyInfo->reward(), [&](const msg::PointReward& row) {
        return row.point() <= _allHappyInfo->point() && std::ranges::find(taken, row.point()) == taken.end();
    });
    RechargeActController::getInstance().setRed(11, isDue);
}

void AllHappy::c13675(int id) {
    Neter::send<msg::c13675>([id](auto& r) { r.set_activity_type(id); });
}
void AllHappy::c13677(int id, int point) {
    Neter::send<msg::c13677>([&](auto& r) { r.set_activity_type(id), r.set_point(point); });
}

CONTROLLER(AllHappy)
ACTIVITY(ActivityIconId::allHappy, AllHappy, c13675)
