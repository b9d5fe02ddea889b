// The runes and their tower.
#pragma once

#include <string>

class RuneConfig {
public:
    static std::string getRuneTowerName(int64_t floor);      // "镇妖塔4层"; the number itself where there is no such floor
};
