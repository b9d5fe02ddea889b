// The dragon vein of a role: items bring it dragon soul.
#pragma once

#include "practice/Practice.h"

namespace DragonVein {
void gain(Practice::Player& player, int64_t soul);
}
