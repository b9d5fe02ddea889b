// The points that a role earns by what it does, while the activity for them runs. Each feature reports its own aim:
//
//     earnPoints(player, Aim::Boss);
#pragma once

#include "practice/Practice.h"

enum class Aim { Recharge = 1, Login, Water, Spend, Strengthen, Boss, Dungeon, Arena };  // rows of `scoreDest` in the table `daily`
inline constexpr int kAims = 8;

void earnPoints(Practice::Player& player, Aim aim);
