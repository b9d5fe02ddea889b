// The rules of the single arena, and what its ranks bring each day.
#pragma once

#include <vector>

#include "core/item/Reward.h"

class DuelConfig {
public:
    static const Value& getConst(std::string_view key);  // a row of `duel_const`
    static const Value& getRankBands();  // the best first: `LowRank` is the last place of each
    static const Value& getBand(int rank);  // nothing for a rank without reward
    static std::vector<Reward> getRewards(const Value& band);
};
