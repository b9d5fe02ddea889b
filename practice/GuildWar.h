// The war of the guilds between servers on the practice server (guildwar.cpp), and the king palace, which its winner holds, or that of
// the own server's league while there is no war (kingpalace.cpp).
#pragma once

#include <optional>
#include <vector>

#include "activity.pb.h"
#include "core/scene/map/MapPoint.h"
#include "faction.pb.h"
#include "guildwar.pb.h"
#include "practice/People.h"

namespace GuildWar {
// The leaders of the best guilds, with the guilds' names, the best first: of all servers, or of this one alone. The first one's guild
// holds the king palace, wherever it can be in that list.
std::vector<msg::SceneRole> leaders(Practice& practice, bool ofAllServers);

void goTo(Practice& practice, int phase);                    // at once, from 1 on: pairings; then ready, fight and end of both rounds
bool isOn(Practice& practice);                               // in place of the league
msg::KeptWarGuild known(const msg::KeptGuild& guild);         // as a war names it
int seatOf(Practice& practice, int64_t gid);                 // 1 to 16 while the guilds are known and the pairings are not, else 0
void schedule(Practice& practice, msg::Activity& activity);  // a war that testers have begun stands in the schedule, and no league

// --- On the field
bool isKnown(Practice& practice, int copy);
bool isFought(Practice& practice, int copy);                 // and its people need not wait
Cell goalOf(Practice& practice, int copy, const msg::SceneRole& who, Cell from);     // where one of them goes next
std::optional<Cell> campOf(Practice::Player& player);        // where it revives; nothing elsewhere
void slain(Practice& practice, int copy, const msg::SceneRole& by);
bool mayTake(Practice::Player& player, int thing);           // no crystal of the own side
void taken(Practice::Player& player, int thing);
}  // namespace GuildWar

namespace KingPalace {
const msg::KeptWarGuild& king(Practice& practice);
void won(Practice& practice, const msg::KeptWarGuild& guild);            // the last battle of an evening
}  // namespace KingPalace
