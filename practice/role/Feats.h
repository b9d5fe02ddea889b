// What goals of events ask for: `"goal": ["petStage", 3]` in a table. Most of it the role's records tell; the rest features count:
//
//     countFeat(player, "hunt1", 10);
#pragma once

#include <string>

#include "practice/Practice.h"

void countFeat(Practice::Player& player, const std::string& what, int64_t amount = 1);
int64_t featOf(Practice::Player& player, const std::string& what);
inline bool isReached(Practice::Player& player, const Value& goal) { return featOf(player, goal.at(0).text()) >= goal.at(1).toInt64(); }
