#include "practice/GuildFields.h"

#include "core/config/GameConfig.h"
#include "factionbattle.pb.h"
#include "practice/Activities.h"
#include "practice/Bosses.h"
#include "practice/Festivals.h"
#include "practice/GuildWar.h"
#include "practice/Guilds.h"
#include "practice/Marriages.h"
#include "practice/RoleRecord.h"

using Player = Practice::Player;

namespace {

constexpr int kFirstCopy = 1'000'000;
constexpr Cell kPeakMiddle{23, 16}, kDuelMiddle{54, 34}, kRealmsMiddle{63, 40};
// The camps of who fights for a side, a GameConfig::ModeEx for each map.
constexpr struct { int map, camp; } kCamps[] = {{GuildFields::kLeague, GameConfig::ModeEx::factionbattle}, {GuildFields::kPeak, GameConfig::ModeEx::peakedness},
                                                    {GuildFields::kDuel, GameConfig::ModeEx::athletices}, {GuildFields::kWar, GameConfig::ModeEx::factionbattlesrv},
                                                    {GuildFields::kRealms, GameConfig::ModeEx::threepk}};
int campOn(int map) {
    const auto found = std::ranges::find(kCamps, map, [](const auto& one) { return one.map; });
    return found == std::end(kCamps) ? 0 : found->camp;
}

struct Copies { int last = kFirstCopy; };
struct Told { std::map<int, bool> all; };                    // by activity

bool isKnown(Practice& practice, int copy) {
    return League::isKnown(practice, copy) || Defence::isKnown(practice, copy) || GuildBoss::isKnown(practice, copy) || Feast::isKnown(practice, copy) || PeakArena::isKnown(practice, copy) || PeakDuel::isKnown(practice, copy) ||
           Weddings::isKnown(practice, copy) || Worship::isKnown(practice, copy) || Realms::isKnown(practice, copy) || GuildWar::isKnown(practice, copy);
}

}  // namespace

bool GuildFields::isOne(int map) {
    return std::ranges::count(std::array{kLeague, kDefence, kCourt, kDen, kPeak, kDuel, kWar, kWedding, kWorship, kWorldWorship, kRealms}, map) > 0 || Festivals::isGround(map);
}
bool GuildFields::hasSides(int map) { return campOn(map); }
bool GuildFields::isFought(Practice& practice, int copy) {
    return League::isFought(practice, copy) || PeakArena::isFought(practice, copy) || PeakDuel::isFought(practice, copy) || Realms::isFought(practice, copy) ||
           GuildWar::isFought(practice, copy);
}
void GuildFields::slain(Practice& practice, int copy, const msg::SceneRole& by) {
    League::slain(practice, copy, by);
    PeakArena::slain(practice, copy, by);
    PeakDuel::slain(practice, copy, by);
    Realms::slain(practice, copy, by);
    GuildWar::slain(practice, copy, by);
}
void GuildFields::struck(Practice& practice, int copy, const msg::SceneRole& by, int64_t damage) { PeakDuel::struck(practice, copy, by, damage); }
Cell GuildFields::goalOf(Practice& practice, int map, int copy, const msg::SceneRole& who, Cell from) {
    if (map == kWar) return GuildWar::goalOf(practice, copy, who, from);
    return map == kPeak ? kPeakMiddle : map == kDuel ? kDuelMiddle : map == kRealms ? kRealmsMiddle : League::centre();
}
std::optional<Cell> GuildFields::campOf(Player& player) {
    for (const auto& camp : {League::campOf(player), PeakDuel::campOf(player), Realms::campOf(player), GuildWar::campOf(player)})
        if (camp) return camp;
    return {};
}

int GuildFields::newCopy(Practice& practice) { return ++practice.state<Copies>().last; }

void GuildFields::takeSide(Player& player, int camp, int side) {
    msg::s10201& base = RoleRecord::of(player).base();
    base.set_mode_ex_type(camp);
    base.set_mode_ex_id(side);
    msg::s10218 change;
    change.set_rid(player.role().rid());
    change.set_srv_id(player.role().srv_id());
    change.set_type(base.mode_ex_type());
    change.set_id(side);
    player.send(change);
}

void GuildFields::go(Player& player, int map, int copy, Cell cell, int side) {
    keepPlace(player.state<msg::KeptGuildFields>(), Bosses::wayBack(player));
    takeSide(player, side ? campOn(map) : 0, side);
    Land::enter(player, map, &cell, copy);
}

void GuildFields::goHome(Player& player) {
    const auto& kept = player.state<msg::KeptGuildFields>();
    RoleRecord::of(player).wake();
    takeSide(player, 0, 0);
    const Cell cell{kept.x(), kept.y()};
    if (!Land::enter(player, kept.map(), &cell)) Land::enter(player, 0);
}

bool GuildFields::isNews(Player& player, int activity, bool isOpen) {
    const auto told = player.state<Told>().all.try_emplace(activity, isOpen).first;
    return std::exchange(told->second, isOpen) != isOpen;
}

std::vector<Player*> GuildFields::playersIn(Practice& practice, int copy) {
    std::vector<Player*> players = practice.players();
    std::erase_if(players, [copy](Player* player) { return placeOf(*player).copy != copy; });
    return players;
}

void GuildFields::tell(Practice& practice, int copy, const google::protobuf::Message& message) {
    for (Player* player : playersIn(practice, copy)) player->send(message);
}

msg::SceneRole GuildFields::fighter(Practice& practice, int64_t gid, int number, int lev) {
    constexpr int kNumbers = 9000;
    const msg::KeptGuild* guild = Guilds::find(practice, gid);
    msg::SceneRole who = guild ? Guilds::fellow(practice, *guild, number) : somebody(kNumbers + number);
    const msg::s10203 nature = natureOf(lev);
    who.set_lev(lev);
    who.set_hp_max(nature.hp_max());
    who.set_hp(nature.hp_max());
    who.set_guild_id(gid);
    who.set_guild_name(guild ? guild->info().name() : "");
    return who;
}

Cell GuildFields::placeIn(const Land& land, Cell camp, int number) {
    const Cell place{camp.x + 3 * (number % 4) - 4, camp.y + 4 * (number / 4) - 3};
    return land.isOpen(place) ? place : land.openNear(camp, 2);
}

// Whose match is no more, after the server was started anew or while the role was away, wakes up at home.
PRACTICE_AFTER(c10200) {
    Place& place = placeOf(player);
    const bool isOpen = Festivals::isGround(place.map) ? isRunning(player.practice(), GameConfig::ActivityIconId::festivalBoss) : isKnown(player.practice(), place.copy);
    if (!GuildFields::isOne(place.map) || isOpen) return;
    RoleRecord::of(player).wake();
    const auto& kept = player.state<msg::KeptGuildFields>();
    place = {kept.map(), {kept.x(), kept.y()}};
    RoleRecord::of(player).wake();
    GuildFields::takeSide(player, 0, 0);
}

// Whoever has got out of the field, by whichever way, fights for no side. Who comes back dead has its figure only now.
PRACTICE_AFTER(c10302) {
    if (GuildFields::isOne(placeOf(player).map) && RoleRecord::of(player).isDead()) RoleRecord::of(player).tellDeath();
    const int camp = RoleRecord::of(player).base().mode_ex_type();
    if (camp != campOn(placeOf(player).map) && std::ranges::count(kCamps, camp, [](const auto& one) { return one.camp; })) GuildFields::takeSide(player, 0, 0);
}
