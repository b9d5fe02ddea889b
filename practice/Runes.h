// A role's runes, for what gives some: hunts, boxes, the tower.
#pragma once

#include <string>
#include <vector>

#include "practice/Practice.h"

int freeRunePlaces(Practice::Player& player);                // in the bag of runes
void gainRunes(Practice::Player& player, const std::vector<int>& ids);
std::string openRuneBox(Practice::Player& player, int bid, int64_t count);           // why not, or ""

int runeTowerFloor(Practice::Player& player);                // the highest that was passed, 0: none
void passRuneTower(Practice::Player& player, int floor);     // opens the slots and types up to there
