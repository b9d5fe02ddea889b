// VIP on the practice server.
#pragma once

#include <cstdint>

#include "practice/Practice.h"

// What a payment brings: experience, and a month of VIP to who has none.
void addVipExp(Practice::Player& player, int64_t exp);
int vipLevOf(Practice::Player& player);  // 0 while it has lapsed
