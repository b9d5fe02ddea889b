// What roles reach in the days after a server's opening, and after a merge.
#pragma once

#include "practice/Practice.h"

namespace OpenGoals {
void slain(Practice::Player& player, int monBid, bool isBoss);  // first kills, and words that drop
void hunted(Practice::Player& player, int kind, int times);  // 1 equipment, 2 peak, 3 runes
void fought(Practice::Player& player, bool isChampion);  // a match of the guild league
void married(Practice& practice, int64_t one, int64_t other);
}
