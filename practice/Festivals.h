// What activities change in the rest of the game, while they run.
#pragma once

#include "practice/Land.h"

namespace Festivals {
int expTimes(Practice& practice);                            // what a slain beast is worth
bool isDoubled(Practice::Player& player, int dungeonType);    // what its runs bring, but for experience
int expPercent(Practice& practice);                          // with what all have donated together
void slain(Practice::Player& player, const Land::Beast& beast);          // may drop more
bool isGround(int map);                                      // where only the festival's bosses stand (festivalboss.cpp)
bool isFestivalBoss(int monBid);
void bossSlain(Practice::Player& player, const Land::Beast& beast);
std::string callBoss(Practice::Player& player, int item);    // "" when it came, otherwise why not
void married(Practice& practice, int64_t one, int64_t other, int grade); // with a wedding of that grade, from 1
}
