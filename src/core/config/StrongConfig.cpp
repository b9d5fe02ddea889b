/*
 * Picks the power guide's entries for a role's level and grades its power against the thresholds
 * of its level band.
 */
#include "core/config/StrongConfig.h"

#include <algorithm>

#include "core/system/GetConfig.h"

namespace {

constexpr int kLevelsOfBand = 10;

}  // namespace

std::vector<Value> StrongConfig::getAssets(int lev) {
    std::vector<Value> open;
    for (const Value& row : GetConfig("strong")["asset"].items())
        if (lev >= row["lev"].toInt()) open.push_back(row);
    return open;
}

std::vector<int64_t> StrongConfig::getBand(int lev) {
    const auto& bands = GetConfig("strong")["power"].items();
    std::vector<int64_t> least;
    // Levels 1 to 10 use the first band, 11 to 20 the second. An empty table is left out
    // beforehand, as the clamp needs an upper bound of at least 0.
    if (!bands.empty())
        for (const Value& grade : bands[std::clamp((lev - 1) / kLevelsOfBand, 0, static_cast<int>(bands.size()) - 1)].items())
            least.push_back(grade.at(1).toInt64());
    return least;
}

int StrongConfig::getGrade(int lev, int64_t power) {
    const auto band = getBand(lev);
    // Thresholds run from the best grade down, so the first one reached is the grade. With 900,
    // 600 and 300, a power of 700 is grade 2; 100 reaches none and is capped at 3.
    const auto reached = std::ranges::find_if(band, [power](int64_t least) { return power >= least; });
    return static_cast<int>(std::min<size_t>(reached - band.begin() + 1, band.size()));
}
