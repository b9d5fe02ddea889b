// A role's spirit stones, for what gives some.
#pragma once

#include <string>

#include "core/config/ItemConfig.h"
#include "practice/Practice.h"

namespace SpiritStones {
// Such items that drop in a dungeon become stones at once. False: it is none, or the bag of stones is full.
bool drop(Practice::Player& player, int bid, int64_t count);
// Opens gifts, and what is made of essence. Why not, or "".
std::string use(Practice::Player& player, const ItemInfoVo& info, int64_t count);
bool isUsable(const ItemInfoVo& info);
}  // namespace SpiritStones
