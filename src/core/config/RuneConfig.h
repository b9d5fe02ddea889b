// The runes and their tower.
#pragma once

#include <string>

#include "engine/base/Value.h"

class RuneConfig {
public:
    static const Value& getTowerData(int floor);             // `runePos`, `runeType`: the place and the kinds of runes that it opens
    static bool getBtnConNoShow(int floor);                  // after it the tower does not offer to go on
    static const Value& getRuneInfoById(int id);
    static std::string getRuneTowerName(int64_t floor);      // "镇妖塔4层"; the number itself where there is no such floor
};
