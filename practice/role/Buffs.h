// The buffs that stay with a role: from items, VIP, its pools and a revival. What skills do in a fight ends with it.
#pragma once

#include <cstdint>

#include "practice/Practice.h"

void giveBuff(
    Practice::Player& player, int bid, int64_t end);  // in place of others of its group; end: in Unix time, 0: until it is taken away
void prolongBuff(Practice::Player& player, int bid, int64_t times = 1);  // by the time that its row tells
bool hasBuff(Practice::Player& player, int bid);
void followBuffs(Practice::Player& player);  // takes those whose time is over; those of the pools are there while these hold something
