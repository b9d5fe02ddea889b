// The war of the guilds between servers on the practice server (guildwar.cpp), and the king palace, which its winner holds, or that of
// the own server's league while there is no war (kingpalace.cpp).
#pragma once

#include <vector>

#include "faction.pb.h"
#include "guildwar.pb.h"
#include "practice/People.h"

namespace GuildWar {
// The leaders of the best guilds, with the guilds' names, the best first: of all servers, or of this one alone. The first one's guild
// holds the king palace, wherever it can be in that list.
std::vector<msg::SceneRole> leaders(Practice& practice, bool ofAllServers);

void goTo(Practice& practice, int phase);  // at once, from 1 on: pairings; then ready, fight and end of both rounds
msg::KeptWarGuild known(const msg::KeptGuild& guild);  // as a war names it
int seatOf(Practice& practice, int64_t gid);  // 1 to 16 while the guilds are known and the pairings are not, else 0
}  // namespace GuildWar

namespace KingPalace {
const msg::KeptWarGuild& king(Practice& practice);
void won(Practice& practice, const msg::KeptWarGuild& guild);  // the last battle of an evening
}  // namespace KingPalace
