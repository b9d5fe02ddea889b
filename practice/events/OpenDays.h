// The events that run on certain days after a server's opening, a merge or the role's creation: a GameConfig::openServerID or a
// MergeServerID. Each of the servers counts its own days; the console sets them.
#pragma once

#include "activity.pb.h"
#include "core/item/Reward.h"
#include "practice/events/Points.h"
#include "practice/events/Welfare.h"

namespace OpenDays {
int sinceMerge(Practice::Player& player);  // 1 on its day; 0: there was none
int sinceCreation(Practice::Player& player);
void set(Practice::Player& player, int days);  // since the opening
void merge(Practice::Player& player, int days);  // 0: never

bool isOn(Practice::Player& player, int event);
int group(Practice::Player& player, int event);  // of its rows in the table; 0 also while it does not run
int day(Practice::Player& player, int event);  // of the event, 1 on its first; 0: it does not run
int64_t begin(Practice::Player& player, int event);  // of the days that run
int64_t end(Practice::Player& player, int event);
std::vector<msg::Activity> schedule(Practice::Player& player);  // those that the client looks for there

std::vector<Reward> rewards(Practice::Player& player, const Value& rows);  // for the role's career
}

// The carnival after a merge.
namespace Carnival {
void earn(Practice::Player& player, Aim aim);
bool isExpDoubled(Practice& practice);
bool isDoubled(Practice& practice, int dungeonType);
}
