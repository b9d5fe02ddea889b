// The titles that roles own. Those that have a `goal` in the table come by themselves, once it is reached (practice/role/Feats.h).
#pragma once

#include <cstdint>

#include "practice/Practice.h"

void giveTitle(Practice::Player& player, int bid, int64_t end = 0);  // end: in Unix time, 0: for good; what lasts longer stays so
void followTitles(Practice::Player& player);  // takes those whose time is over, and gives what has been earned
