// The two ways into a dungeon for teams, of which each team target has its GameConfig::TeamType.
#pragma once

#include <functional>

// With the own team, whose leader turns it to that dungeon first. Without one, to the window of teams; a matching that runs ends.
void enterWithTeam(int teamType, int dungeon, bool endsMatching = true);
// For whom a team of the right size is there: without a question.
void startWithTeam(int teamType, int dungeon);
// Lets the server find players or a team. The window of teams opens when it has begun, then `begun` follows.
void matchTeam(int teamType, int dungeon, std::function<void()> begun = {});
// Opens the window of teams, unless it is open: for tabs that show it as soon as a team has come about (EVENT_TEAM_CREATE).
void showTeam();
