// The points that a role earns by what it does, while the activity for them runs. Each feature reports its own aim:
//
//     earnPoints(player, Aim::Boss);
#pragma once

#include "practice/Practice.h"

enum class Aim { Recharge = 1, Paid880, Paid1880, Paid2880, Bounty, Trial, Abyss, GuildTask, Dungeon, Boss, Arena, Strengthen, Spend };
inline constexpr int kAims = 13;  // rows of `scoreDest` in the table `daily`
inline constexpr std::pair<Aim, int> kSumsPaid[] = {{Aim::Paid880, 880}, {Aim::Paid1880, 1880}, {Aim::Paid2880, 2880}};

void earnPoints(Practice::Player& player, Aim aim);
