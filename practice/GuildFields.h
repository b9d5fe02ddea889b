// Where guilds fight on the practice server: the league, two guilds against each other (league.cpp), and the defence of one against
// the beasts (defence.cpp); its feast (feast.cpp) and its boss (guildboss.cpp); the war between servers (GuildWar.h). And where players
// do, in the peak arena (peak.cpp) and in the peak duel (duel.cpp).
// Each match has a copy of its map for itself, and the server's people fight along.
// A wedding (wedding.cpp), the worship of the kings (worship.cpp) and the fight of the three realms (threepk.cpp) have their maps in the same way;
// the bosses of the festival (festivalboss.cpp) have maps that all share.
#pragma once

#include <optional>

#include "practice/Land.h"

namespace GuildFields {
inline constexpr int kLeague = 41200, kDefence = 30700, kCourt = 41300, kDen = 41350, kPeak = 41400, kDuel = 41600, kWar = 41220, kWedding = 41800, kWorship = 41500, kWorldWorship = 41501, kRealms = 41700;        // maps
inline constexpr int64_t kShowsResult = 25;                  // seconds before those who are still there are sent home

bool isOne(int map);
bool hasSides(int map);                                      // there everybody fights for one
bool isFought(Practice& practice, int copy);                 // and its people need not wait
void slain(Practice& practice, int copy, const msg::SceneRole& by);          // somebody of the other side
void struck(Practice& practice, int copy, const msg::SceneRole& by, int64_t damage);
Cell goalOf(Practice& practice, int map, int copy, const msg::SceneRole& who, Cell from);       // where one of the people goes next
std::optional<Cell> campOf(Practice::Player& player);        // where it revives; nothing elsewhere
int newCopy(Practice& practice);                             // of a map, that no dungeon has
void go(Practice::Player& player, int map, int copy, Cell cell, int side);           // keeps the way back
void goHome(Practice::Player& player);
void takeSide(Practice::Player& player, int camp, int side);                 // camp: a GameConfig::ModeEx, 0: for none
// Whether an activity is open to the role, and that is news for its client.
bool isNews(Practice::Player& player, int activity, bool isOpen);
std::vector<Practice::Player*> playersIn(Practice& practice, int copy);
void tell(Practice& practice, int copy, const google::protobuf::Message& message);
// One of the guild's people, or where it has too few, anybody; as strong as suits roles of that level.
msg::SceneRole fighter(Practice& practice, int64_t gid, int number, int lev);
Cell placeIn(const Land& land, Cell camp, int number);       // of the people who wait there
// Closes the copies that everybody has left, once what was played there is over.
void sweepUp(Practice& practice, auto& fields, const auto& isOver) {
    std::erase_if(fields, [&](const auto& field) {
        const bool isLeft = isOver(field.second) && playersIn(practice, field.first).empty();
        if (isLeft) Land::close(practice, field.first);
        return isLeft;
    });
}
}  // namespace GuildFields

namespace League {
bool isKnown(Practice& practice, int copy);
bool isFought(Practice& practice, int copy);                 // and its people need not wait
Cell centre();
std::optional<Cell> campOf(Practice::Player& player);        // where it revives; nothing elsewhere
void slain(Practice& practice, int copy, const msg::SceneRole& by);
void collected(Practice::Player& player, int thing);
}  // namespace League

namespace PeakArena {
bool isKnown(Practice& practice, int copy);
bool isFought(Practice& practice, int copy);
void slain(Practice& practice, int copy, const msg::SceneRole& by);
}  // namespace PeakArena

namespace PeakDuel {
bool isKnown(Practice& practice, int copy);
bool isFought(Practice& practice, int copy);
std::optional<Cell> campOf(Practice::Player& player);
int64_t blow(Practice& practice, const msg::SceneRole& by, const msg::SceneRole& foe, int share);        // of one of the people; about so many per cent of the foe's life
void slain(Practice& practice, int copy, const msg::SceneRole& by);
void struck(Practice& practice, int copy, const msg::SceneRole& by, int64_t damage);
}  // namespace PeakDuel

namespace Realms {
bool isKnown(Practice& practice, int copy);
bool isFought(Practice& practice, int copy);
std::optional<Cell> campOf(Practice::Player& player);
void slain(Practice& practice, int copy, const msg::SceneRole& by);
}  // namespace Realms

namespace Worship {
bool isKnown(Practice& practice, int copy);
}  // namespace Worship

namespace Defence {
bool isKnown(Practice& practice, int copy);
bool isFought(Practice::Player& player);
void slain(Practice& practice, int copy, int64_t exp);
}  // namespace Defence

namespace GuildBoss {
bool isKnown(Practice& practice, int copy);
}  // namespace GuildBoss

namespace Feast {
bool isKnown(Practice& practice, int copy);
void said(Practice::Player& player, const std::string& text);            // to its guild: it may be an answer
bool mayDrink(Practice::Player& player, int thing);          // else it is told why not
void drunk(Practice::Player& player, int thing);
}  // namespace Feast
