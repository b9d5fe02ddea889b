// A role's spirit stones, for what gives some.
#pragma once

#include "practice/Practice.h"

namespace SpiritStones {
// Such items that drop in a dungeon become stones at once. False: it is none, or the bag of stones is full.
bool drop(Practice::Player& player, int bid, int64_t count);
}  // namespace SpiritStones
