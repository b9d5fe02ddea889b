// The two ways into a dungeon for teams, of which each team target has its GameConfig::TeamType.
#pragma once

#include <functional>

#include "engine/base/Owner.h"

// With the own team, whose leader turns it to that dungeon first. Without one, to the window of teams; a matching that runs ends.
void enterWithTeam(int teamType, int dungeon, bool endsMatching = true);
// For whom a team of the right size is there: without a question.
void startWithTeam(int teamType, int dungeon);
// Lets the server find players or a team. The window of teams opens when it has begun, then `begun` follows.
void matchTeam(int teamType, int dungeon, std::function<void()> begun = {});
// For tabs that open the window of teams as soon as a team has come about.
void showNewTeam(Owner& tab);
