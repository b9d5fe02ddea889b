// What a role does each day counts for its points and rewards. Each feature reports its own activity:
//
//     Daily::done(player, Daily::Bounty);
#pragma once

#include "practice/Practice.h"

namespace Daily {
// Rows of the table activityHelp.
enum Activity {
    Boss = 1,
    Bounty = 2,
    GuildTask = 3,
    Trial = 4,
    HangUp = 10,
    IceFire = 1000,
    Quiz = 1001,
    PeakArena = 1002,
    PeakDuel = 1004,
    League = 1003,
    GuildFeast = 1005,
    Defence = 1006,
    War = 1007,
    GuildBoss = 1009,
    Worship = 1010,
    Riddle = 1011,
    Plunder = 1012,
    Realms = 1013
};
void done(Practice::Player& player, int activity);
}
