/*
 * Finds the level band of an elixir and works out both rewards from that row; a level outside the
 * bands brings nothing.
 */
#include "core/config/PlunderReward.h"

#include <algorithm>
#include <cmath>

#include "core/system/GetConfig.h"

PlunderReward PlunderReward::of(int bid, int lev, bool isDouble, int plus) {
    const Value& table = GetConfig("kfWorld");
    const auto& bands = table["attackDan"][bid].items();
    const auto band = std::ranges::find_if(
        bands, [lev](const Value& one) { return one["levMin"].toInt() <= lev && lev <= one["levMax"].toInt(); });
    if (band == bands.end()) return {};
    // `plus` is a full percentage: 120 stays 120, or becomes 170 when the double time adds 50.
    const int percent = 100 + (isDouble ? table["misc"]["kf_attack_double_plus"].toInt() : 0) + plus - 100;
    const double exp = 13 + std::pow(lev * 0.5, 2 + 0.002 * lev);
    // Adding 99 rounds up, so 15 at 110 per cent gives 17; the experience is cut to a whole
    // number.
    return {((*band)["danLingli"].toInt64() * percent + 99) / 100, static_cast<int64_t>(exp * (*band)["expRatio"].toDouble())};
}
