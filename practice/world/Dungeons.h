// The dungeons of the practice server. Every run has a copy of its map for itself; what is to be slain there, the lines of the side
// panel in the dungeon's row tell.
#pragma once

#include <string>
#include <vector>

#include "dungeon.pb.h"
#include "practice/Practice.h"
#include "scene.pb.h"

namespace Dungeons {
// --- Runs (dungeon.cpp)
// A whole team, its leader first, or one player; `people` are the server's own and fight along. The leader learns why they may not.
void enter(
    const std::vector<Practice::Player*>& players, const std::vector<msg::SceneRole>& people, int dungBid, int floor = 1, int npc = 0);
void leave(Practice::Player& player);  // its client learns whether it could
void slain(Practice& practice, int copy, const msg::SceneMon& beast, int64_t exp);  // exp: what it is worth
bool isFought(Practice::Player& player);  // it is in a run that is not over
int inspired(Practice::Player& player);  // per cent that inspirations add to its blows

// --- What a role may do today, and has done (dungeonday.cpp)
struct Runs {
    int left = 0;
    bool isLimited = false;
};
Runs runsOf(Practice::Player& player, int dungBid);  // of its type, or where a type has none, its own
void useRuns(Practice::Player& player, int dungBid, int runs);  // below 0: gives them back
int mergedRuns(Practice::Player& player, int dungType);  // that one entry takes in: 1 and more
int gradeOf(Practice::Player& player, int dungBid);  // the best, 1 to 5 for S to D; 0: not yet passed
void keepGrade(Practice::Player& player, int dungBid, int grade);
int64_t coolUntil(Practice::Player& player, int dungBid);
void coolDown(Practice::Player& player, int dungBid);
// What a passed run brings, more for a better grade.
msg::DungeonSweep reward(Practice::Player& player, int dungBid, int grade, int runs = 1);
}
