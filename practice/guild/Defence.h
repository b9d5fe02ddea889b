// The defence of the guild's grounds against beasts.
#pragma once

#include "practice/Practice.h"

namespace Defence {
bool isFought(Practice::Player& player);
void slain(Practice& practice, int copy, int64_t exp);
}  // namespace Defence
