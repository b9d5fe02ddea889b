// What players do for the rankings that count it: achievements, flowers, recharges, spending. Features tell it:
//
//     countForRank(player, RankType::SendFlowers, 99);
//
// What a board reads from the role itself, such as its power, needs no telling.
#pragma once

#include "practice/Practice.h"
#include "rechargeact.pb.h"

void countForRank(Practice::Player& player, int board, int64_t amount);  // a GameConfig::RankType
msg::s13690 rewardsOfDay();  // of the daily ones, by places
// 0: none.
struct RankPlace {
    int place = 0;
    int64_t value = 0;
};
RankPlace rankOf(Practice::Player& player, int board);
int64_t doneForRank(Practice::Player& player, int board);  // of the daily ones: today
