// The achievements. What the role's own records do not tell, features do:
//
//     countForAchieve(player, AchieveConfig::Guesses, 1);
#pragma once

#include "core/config/AchieveConfig.h"
#include "practice/Practice.h"

int reachedAchieves(Practice::Player& player);  // how many
void countForAchieve(Practice::Player& player, AchieveConfig::Type type, int64_t amount);
