#include "practice/world/FightBuffs.h"

#include <algorithm>

#include "core/config/BuffConfig.h"
#include "core/config/GameConfig.h"

using namespace GameConfig::BuffStatus;

void FightBuffs::add(int bid, double now) {
    if (const BuffRow* row = BuffConfig::getBuffByBid(bid)) ends_[bid] = now + static_cast<double>(row->duration) / 1000;
}

bool FightBuffs::has(int bid, double now) const {
    const auto found = ends_.find(bid);
    return found != ends_.end() && now < found->second;
}

bool FightBuffs::hold(double now) const {
    constexpr int kHolding[] = {FBuffStatusFreeze, FBuffStatusVertigo, FBuffStatusSleep};
    return std::ranges::any_of(ends_, [now, &kHolding](const auto& buff) {
        return now < buff.second && std::ranges::count(kHolding, BuffConfig::getBuffByBid(buff.first)->slaveStatus);
    });
}

Effects FightBuffs::effects(double now) const {
    Effects all;
    for (const auto& [bid, ends] : ends_)
        if (now < ends) all.add(BuffConfig::getBuffByBid(bid)->effects);
    return all;
}
