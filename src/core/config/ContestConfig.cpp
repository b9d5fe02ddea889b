/*
 * Finds rows in the tables of one contest, whose name is in `table`, and works out when its season
 * ends. The row lookups share firstOf, which returns the first match in table order or a shared
 * empty Value.
 */
#include "core/config/ContestConfig.h"

#include <algorithm>

#include "core/system/GlobalManager.h"
#include "engine/base/Clock.h"

namespace {

const Value& firstOf(const Value& rows, const auto& fits) {
    static const Value none;
    const auto found = std::ranges::find_if(rows.items(), fits);
    return found == rows.items().end() ? none : *found;
}

}  // namespace

const Value& ContestConfig::dan(int danId) const {
    return firstOf(rows("danData"), [danId](const Value& row) { return row["danId"].toInt() == danId; });
}

// Both ends of a band belong to it, so where two bands touch, the earlier row wins.
const Value& ContestConfig::danByScore(int64_t score) const {
    return firstOf(
        rows("danData"), [score](const Value& row) { return row["scoreMin"].toInt64() <= score && score <= row["scoreMax"].toInt64(); });
}

const Value& ContestConfig::joinReward(int fights, int floor) const {
    return firstOf(rows("FightRwData"), [fights, floor](const Value& row) {
        return row["times"].toInt() == fights && row["runeMin"].toInt() <= floor && floor <= row["runeMax"].toInt();
    });
}

const Value& ContestConfig::exploitReward(int exploit) const {
    return firstOf(rows("exploitRwData"), [exploit](const Value& row) { return row["exploit"].toInt() == exploit; });
}

ContestConfig::Date ContestConfig::seasonEnd() const {
    const std::tm date = Clock::local(GM::getCurServerTime());
    const int day = rows("confData")["month_day"].toInt();
    // tm_mon counts from 0. With day 15, 20 March gives (2 + 1) % 12 + 1 = 4, April, and 20
    // December wraps to 1. On the 15th itself the season still ends this month.
    return {(date.tm_mon + (date.tm_mday > day)) % 12 + 1, day};
}

bool ContestConfig::hasDue(const std::map<int, int>& states) {
    return std::ranges::any_of(states, [](const auto& one) { return one.second == Due; });
}
