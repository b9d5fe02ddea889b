// Welfare on the practice server, and how long each of its servers has been open.
#pragma once

#include "practice/Practice.h"

int openServerDays(Practice::Player& player);  // 1 on the first; its `open_days` in server.json when somebody first asks

namespace Scriptures {
void slain(Practice::Player& player, int monsterBid);
}
