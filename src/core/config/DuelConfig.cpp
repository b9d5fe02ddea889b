/*
 * Reads the duel's constants and finds the reward band for a rank, which getRewards turns into two
 * items.
 */
#include "core/config/DuelConfig.h"

#include <algorithm>

#include "core/system/GetConfig.h"

namespace {

constexpr int kHonour = 34213, kCopper = 34202;  // items

}  // namespace

const Value& DuelConfig::getConst(std::string_view key) { return GetConfig("duel")["duel_const"][key]; }
const Value& DuelConfig::getRankBands() { return GetConfig("duel")["duel_rank_reward"]; }

const Value& DuelConfig::getBand(int rank) {
    static const Value none;
    const auto& bands = getRankBands().items();
    // Only the lower end is checked, so bands must run from the best rank down: with LowRank 1, 3
    // and 10, rank 2 gets the second. Rank 0 gets none.
    const auto band = std::ranges::find_if(bands, [rank](const Value& row) { return rank > 0 && rank <= row["LowRank"].toInt(); });
    return band == bands.end() ? none : *band;
}

std::vector<Reward> DuelConfig::getRewards(const Value& band) {
    // `Reward` is read by position: honour first, copper second.
    return {{.bid = kHonour, .bind = 1, .num = band["Reward"].at(0).toInt64()},
        {.bid = kCopper, .bind = 1, .num = band["Reward"].at(1).toInt64()}};
}
