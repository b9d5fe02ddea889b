// The days on which events run, counted from a date: that of the server's opening, of a merge, or of the role's creation. The first
// day is the date's own, whatever the hour. `openGroup` of a table has the events by id, each with rows of the first day, how many,
// and the group of the table's other rows that holds then.
#pragma once

#include <cstdint>
#include <optional>

#include "engine/base/Value.h"

class DayWindows {
public:
    explicit DayWindows(const char* table) : name_(table) {}
    int64_t date = 0;  // until it is known, all is long over

    int64_t getActivityTime(int id) const;  // seconds left; 0: it does not run
    int64_t getActivityRankTime(int id) const;  // the same; 0 before the first day, -1 after that
    int64_t getTime(int startDay, int days) const;  // of any days
    std::optional<int> getOpenActivityGroup(int id) const;  // nothing while it does not run
    int64_t calcActivityOpenTime(int id, int day) const;  // when that day of the event begins
    const Value& rowOn(int id, int today) const;  // the one whose days these are; nothing: it does not run then
    // As the pages tell the player on that day: so many are left, the last one included; below 0: so many until it begins; 0: it is over.
    int daysLeft(int id, int today) const;
    const Value& table() const;
    const Value& rows(int id) const;

private:
    int64_t begin(int startDay) const;
    const char* const name_;
};
