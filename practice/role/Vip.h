// VIP on the practice server.
#pragma once

#include <cstdint>

#include "practice/Practice.h"

// What a payment brings: experience, and VIP for a month at least.
void addVipExp(Practice::Player& player, int64_t exp);
int vipLevOf(Practice::Player& player);  // 0 while it has lapsed
