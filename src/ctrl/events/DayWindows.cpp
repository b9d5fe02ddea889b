/*
 * Turns rows of start day, length and group into times, measured from the midnight that begins the
 * day of `date`. begin() converts a day number into a timestamp, getTime() tests the clock against
 * it, and the public queries walk an event's rows with these. rowOn() and daysLeft() work on plain
 * day numbers from the caller instead and never read the clock.
 */
#include "ctrl/events/DayWindows.h"

#include <algorithm>

#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "engine/base/Clock.h"

namespace {

constexpr int64_t kDay = 24 * 3600;

}  // namespace

const Value& DayWindows::table() const { return GetConfig(name_); }
const Value& DayWindows::rows(int id) const { return table()["openGroup"][id]; }

// Day 1 is the date itself: for the 10th at 15:00, day 3 begins on the 12th at 00:00.
int64_t DayWindows::begin(int startDay) const {
    std::tm midnight = Clock::local(date);
    midnight.tm_hour = midnight.tm_min = midnight.tm_sec = 0;
    return Clock::fromLocal(midnight) + (startDay - 1) * kDay;
}

// Start days below 1 are moved to 1 and the length is kept, so 0 with 3 days covers days 1 to 3.
int64_t DayWindows::getTime(int startDay, int days) const {
    const int64_t now = GM::getCurServerTime(), start = begin(std::max(startDay, 1)), end = start + days * kDay;
    return start <= now && now < end ? end - now : 0;
}

int64_t DayWindows::getActivityTime(int id) const {
    for (const Value& row : rows(id).items())
        if (const int64_t left = getTime(row.at(0).toInt(), row.at(1).toInt())) return left;
    return 0;
}

int64_t DayWindows::getActivityRankTime(int id) const {
    const int64_t left = getActivityTime(id);
    // An event without rows gives 0, never -1, and must not reach at(0) below.
    if (left || rows(id).empty()) return left;
    return GM::getCurServerTime() < begin(std::max(rows(id).at(0).at(0).toInt(), 1)) ? 0 : -1;
}

std::optional<int> DayWindows::getOpenActivityGroup(int id) const {
    for (const Value& row : rows(id).items())
        if (getTime(row.at(0).toInt(), row.at(1).toInt())) return row.at(2).toInt();
    return {};
}

// Counts from the last row's start: if that is day 8, day 2 of the event is day 9. Without rows,
// day counts from the date.
int64_t DayWindows::calcActivityOpenTime(int id, int day) const {
    const Value& all = rows(id);
    return begin(all.empty() ? day : all.at(all.size() - 1).at(0).toInt() + day - 1);
}

// Returns a reference, so a miss needs an empty value that outlives the call.
const Value& DayWindows::rowOn(int id, int today) const {
    static const Value none;
    const auto& all = rows(id).items();
    const auto row = std::ranges::find_if(
        all, [today](const Value& one) { return one.at(0).toInt() <= today && today < one.at(0).toInt() + one.at(1).toInt(); });
    return row == all.end() ? none : *row;
}

// For a start on day 3 and 4 days: on day 5 it gives 2, on day 1 it gives -2, and on day 9 min(6,
// 0) gives 0.
int DayWindows::daysLeft(int id, int today) const {
    if (const Value& row = rowOn(id, today)) return row.at(0).toInt() + row.at(1).toInt() - today;
    return std::min(today - rows(id).at(0).at(0).toInt(), 0);
}
