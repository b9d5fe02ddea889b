#include "core/config/StrongConfig.h"

#include <algorithm>

#include "core/system/GetConfig.h"

std::vector<Value> StrongConfig::getAssets(int lev) {
    std::vector<Value> open;
    for (const Value& row : GetConfig("strong")["asset"].items())
        if (lev >= row["lev"].toInt()) open.push_back(row);
    return open;
}

int StrongConfig::getGrade(int lev, int64_t power) {
    const auto& bands = GetConfig("strong")["power"].items();
    const int last = static_cast<int>(bands.size()) - 1;
    if (last < 0) return 5;
    for (const Value& grade : bands[std::clamp((lev - 1) / 10, 0, last)].items())
        if (power >= grade.at(1).toInt64()) return grade.at(0).toInt();
    return 5;
}
