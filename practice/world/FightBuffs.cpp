/*
 * Keeps for each buff the time when it ends and compares that with the caller's clock, so a buff
 * that has run out needs no clearing away.
 */
#include "practice/world/FightBuffs.h"

#include <algorithm>
#include <array>

#include "core/config/BuffConfig.h"
#include "core/config/GameConfig.h"

using namespace GameConfig::BuffStatus;

namespace {

constexpr double kSteady = 5;  // seconds after a hold

bool isHolding(const BuffRow& row) {
    return std::ranges::count(std::array{FBuffStatusFreeze, FBuffStatusVertigo, FBuffStatusSleep}, row.slaveStatus);
}

}  // namespace

bool FightBuffs::add(int bid, double now) {
    const BuffRow* row = BuffConfig::getBuffByBid(bid);
    // A hold of 3 seconds begun at 100 ends at 103, and until 108 no hold gets through, not even
    // the same one.
    if (!row || (isHolding(*row) && now < steadyUntil_)) return false;
    ends_[bid] = now + static_cast<double>(row->duration) / 1000;
    if (isHolding(*row)) steadyUntil_ = ends_[bid] + kSteady;
    return true;
}

bool FightBuffs::has(int bid, double now) const {
    const auto found = ends_.find(bid);
    return found != ends_.end() && now < found->second;
}

bool FightBuffs::hold(double now) const {
    return std::ranges::any_of(
        ends_, [now](const auto& buff) { return now < buff.second && isHolding(*BuffConfig::getBuffByBid(buff.first)); });
}

Effects FightBuffs::effects(double now) const {
    Effects all;
    // Only buffs with a row get into the map, so the row is there.
    for (const auto& [bid, ends] : ends_)
        if (now < ends) all.add(BuffConfig::getBuffByBid(bid)->effects);
    return all;
}
