// A role's runes, for what gives some: hunts, boxes, the tower.
#pragma once

#include <string>
#include <vector>

#include "dungeon.pb.h"
#include "practice/Practice.h"

int freeRunePlaces(Practice::Player& player);  // in the bag of runes
void gainRunes(Practice::Player& player, const std::vector<int>& ids);

int anyRune(Practice::Player& player);  // of the types that are open to the role, the better the rarer

int runeTowerFloor(Practice::Player& player);  // the highest that was passed, 0: none
int floorAfter(int floors);  // so many of them lead up to that one
void passRuneTower(Practice::Player& player, int floor);  // opens the slots and types up to there
void rewardRuneTower(Practice::Player& player, int floor, msg::s11103& result);  // the run through that floor has succeeded
