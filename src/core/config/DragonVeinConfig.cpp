/*
 * Finds a step or a stage bonus of the dragon vein by its numbers, or the row right after it. What
 * comes next is decided by the order of the rows alone, so the tables must list them in the order
 * of progress.
 */
#include "core/config/DragonVeinConfig.h"

#include <algorithm>

#include "core/system/GetConfig.h"

namespace {

// So many rows after the one of that place.
template <class Fits> const Value& find(const char* list, size_t after, Fits fits) {
    static const Value none;
    const auto& rows = GetConfig("dragonVein")[list].items();
    const auto found = std::ranges::find_if(rows, fits);
    // With `after` 1 the last level of a stage leads on to the row below it, even if that starts a
    // new stage. After the last row the result is empty.
    const auto at = static_cast<size_t>(found - rows.begin()) + after;
    return found == rows.end() || at >= rows.size() ? none : rows[at];
}

const Value& step(int vein, int stage, int lev, size_t after) {
    return find("upLev", after,
        [&](const Value& row) { return row["dragon"].toInt() == vein && row["stage"].toInt() == stage && row["lev"].toInt() == lev; });
}
const Value& bonus(int vein, int stage, size_t after) {
    return find("stageAdd", after, [&](const Value& row) { return row["dragon"].toInt() == vein && row["stage"].toInt() == stage; });
}

}  // namespace

const Value& DragonVeinConfig::getUpLvCnf(int vein, int stage, int lev) { return step(vein, stage, lev, 0); }
const Value& DragonVeinConfig::getNextConf(int vein, int stage, int lev) { return step(vein, stage, lev, 1); }
const Value& DragonVeinConfig::getStageAdd(int vein, int stage) { return bonus(vein, stage, 0); }
const Value& DragonVeinConfig::getNextStageAdd(int vein, int stage) {
    // Vein 0 with stage 0 has no row to start from, so the first bonus is taken directly.
    return vein || stage ? bonus(vein, stage, 1) : GetConfig("dragonVein")["stageAdd"].at(0);
}
