// What activities change in the rest of the game, while they run.
#pragma once

#include "practice/world/Land.h"

namespace Festivals {
int expTimes(Practice& practice);  // what a slain beast is worth
bool isDoubled(Practice::Player& player, int dungeonType);  // what its runs bring, but for experience
int expPercent(Practice& practice);  // with what all have donated together
void slain(Practice::Player& player, const Land::Beast& beast);  // may drop more
int64_t expiryOf(const Practice& practice, int itemBid);  // of one that is gained now; 0: never
bool isFestivalBoss(int monBid);  // (festivalboss.cpp)
void bossSlain(Practice::Player& player, const Land::Beast& beast);
void married(Practice& practice, int64_t one, int64_t other, int grade);  // with a wedding of that grade, from 1
}
