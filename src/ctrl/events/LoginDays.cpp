/*
 * Keeps one event's login days and tells its owner through showRed and the changed event. A full
 * reply fills the maps, and a successful claim then changes one day.
 */
#include "ctrl/events/LoginDays.h"

#include <algorithm>

#include "core/network/Neter.h"
#include "ctrl/events/ActivityController.h"

LoginDays::LoginDays(int activity, Event<void> changed, std::function<void(bool isDue)> showRed) : changed(changed), activity_(activity) {
    const auto tell = [this, showRed = std::move(showRed)] {
        showRed(isDue());
        // Names the member, since the constructor's parameter of the same name is gone when this
        // runs.
        EventManager::dispatch(this->changed);
    };
    on([this, tell](const msg::s12553& d) {
        if (d.activity_type() != activity_) return;
        const int64_t begin = ActivityController::getInstance().getActivityBeginTime(activity_);
        // If begin_ was 1000 and the schedule now says 2000, the old days are dropped; with the
        // same begin, they are only overwritten.
        if (std::exchange(begin_, begin) != begin) list.clear(), get.clear();
        for (const msg::DayReward& day : d.reward()) list[day.day()] = day;
        for (const msg::DayState& day : d.list()) get[day.day()] = day.state();
        tell();
    });
    on([this, tell](const msg::s12554& d) {
        if (d.code() != 1 || d.type() != activity_) return;
        get[d.day()] = 2;
        tell();
    });
}

bool LoginDays::isDue() const {
    return std::ranges::any_of(get, [](const auto& day) { return day.second == 1; });
}

void LoginDays::c12553() {
    Neter::send<msg::c12553>([this](auto& r) { r.set_activity_type(activity_); });
}
void LoginDays::c12554(int day) {
    Neter::send<msg::c12554>([this, day](auto& r) { r.set_activity_type(activity_), r.set_day(day); });
}
