// The tables of contests in which players climb from dan to dan by their score, and whose seasons end on a day of the month: "kfFight"
// is that of the peak arena.
//
//     constexpr ContestConfig kContest{"kfFight"};
//     setText("Text_mingzi", kContest.dan(info.dan_id)["danName"].text());
#pragma once

#include <map>
#include <string>
#include <string_view>

#include "core/system/GetConfig.h"

struct ContestConfig {
    std::string_view table;

    const Value& rows(const char* section) const { return GetConfig(table)[section]; }
    const Value& dan(int danId) const;  // nothing for an unknown one
    const Value& danByScore(int64_t score) const;  // the first whose band holds it; nothing when none does
    const Value& joinReward(int fights, int floor) const;  // of that many a day, for who has passed that floor of the rune tower
    const Value& exploitReward(int exploit) const;

    struct Date {
        int month, day;
    };
    Date seasonEnd() const;  // on the device's calendar

    // What a message tells of rewards, by their goals; those that it leaves out are not reached yet.
    enum State { Early = 0, Due = 1, Claimed = 2 };
    std::map<int, int> joinStates(const auto& told) const { return states("FightRwData", "times", told); }
    std::map<int, int> exploitStates(const auto& told) const { return states("exploitRwData", "exploit", told); }
    static bool hasDue(const std::map<int, int>& states);

private:
    std::map<int, int> states(const char* section, const char* goal, const auto& told) const {
        std::map<int, int> all;
        for (const Value& row : rows(section).items()) all[row[goal].toInt()] = Early;
        for (const auto& one : told) all[one.key()] = one.status();
        return all;
    }
};
