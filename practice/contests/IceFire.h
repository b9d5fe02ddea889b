// The ice-fire battlefield of the practice server. Its people fight there, with the players and with the beasts.
#pragma once

#include "practice/Practice.h"

namespace IceFire {
inline constexpr int kWaiting = 41000, kBattle = 41100;  // maps
void slain(Practice::Player& player, bool isPerson);  // by that player, who gets score for it
}
