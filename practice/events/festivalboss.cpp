// The bosses of the festival. They stand on maps of their own, fall to the players and to the server's people, and return together.
#include <algorithm>

#include "core/config/GameConfig.h"
#include "engine/base/Format.h"
#include "practice/RoleRecord.h"
#include "practice/events/Activities.h"
#include "practice/events/Festivals.h"
#include "practice/world/Fields.h"
#include "rechargeact.pb.h"

using GameConfig::ActivityIconId::festivalBoss;
using Player = Practice::Player;

namespace {

// A round brings the slain bosses back. Within a round, one boss at most falls to the server's
// people every 35 seconds.
constexpr int kRound = 180, kFallsEvery = 35;  // seconds
constexpr int kCalled = 39600;  // comes with an item (festivals.cpp)
constexpr float kReach = 12;  // that one wanders from its place
constexpr struct Ground { int map, boss, lev; } kGrounds[] = {{41510, 39601, 90}, {41520, 39602, 210}, {41530, 39603, 370}};
// The same four places serve each of the maps. A place is known elsewhere by its index here, which
// also goes into the key of a slain boss.
constexpr Cell kPlaces[] = {{44, 34}, {134, 102}, {130, 30}, {46, 104}};

using Herds = msg::KeptHerds;
// Multiplying by the number of places leaves room for the index, so keys can't collide: map 41510
// with place 2 gives 41510 * 4 + 2 = 166042, and map 41520 starts at 166080.
int keyOf(const Ground& ground, int place) { return ground.map * static_cast<int>(std::size(kPlaces)) + place; }
bool isSlain(const Herds& herds, const Ground& ground, int place) { return std::ranges::count(herds.slain(), keyOf(ground, place)) > 0; }
// That the client still loads.
struct Goal {
    int map = 0;
};

// Null when the map is not one of the festival's, which callers also use to ask whether a player
// stands on one.
const Ground* groundOf(int map) {
    const auto* ground = std::ranges::find(kGrounds, map, &Ground::map);
    return ground == std::end(kGrounds) ? nullptr : ground;
}

// Gives a valid index for any cell, however far away. It serves both the home of a slain beast and
// the coordinates that a client sends.
int placeNear(Cell cell) {
    const auto* place = std::ranges::min_element(kPlaces, {}, [cell](Cell one) { return MapPoint::getDistance(one, cell); });
    return static_cast<int>(place - kPlaces);
}

Land::Beast* bossAt(Land& land, int place) {
    const auto near = land.beastsNear(kPlaces[place], kReach);
    const auto boss = std::ranges::find_if(near, [](const Land::Beast* beast) { return Festivals::isFestivalBoss(beast->look.bid()); });
    return boss == near.end() ? nullptr : *boss;
}

// Outside the festival round is 0: next_time is then the activity's begin, and the bosses are
// reported as not alive.
msg::s13660 stateOf(const Practice& practice, const Herds& herds) {
    msg::s13660 state;
    state.set_next_time(herds.round() ? herds.round() + kRound : beginOf(practice, festivalBoss));
    for (const Ground& ground : kGrounds) {
        msg::FestivalBoss& boss = *state.add_list();
        boss.set_map_bid(ground.map);
        boss.set_mon_bid(ground.boss);
        for (int place = 0; place < static_cast<int>(std::size(kPlaces)); ++place) {
            msg::BossPoint& point = *boss.add_xy_list();
            point.set_pos_x(kPlaces[place].x);
            point.set_pos_y(kPlaces[place].y);
            point.set_is_alive(herds.round() && !isSlain(herds, ground, place));
        }
    }
    return state;
}

// Only records and announces the fall. The beast itself, if it still stands, is removed by
// followHerds on its next pass.
void fall(Practice& practice, const Ground& ground, int place) {
    practice.state<Herds>().add_slain(keyOf(ground, place));
    msg::s13662 news;
    news.set_mon_bid(ground.boss);
    news.set_pos_x(kPlaces[place].x);
    news.set_pos_y(kPlaces[place].y);
    for (Player* player : practice.players()) player->send(news);
}

// Brings the shared herd record up to date. Each online player's timer calls it, so its steps are
// tied to the clock and not to the number of calls: whoever comes first in a new round does the
// work for all.
Herds& live(Practice& practice) {
    auto& herds = practice.state<Herds>();
    const int64_t now = practice.time(), begin = beginOf(practice, festivalBoss);
    // Rounds the time down to a whole round since the begin. With begin 1000 and now 1400, two
    // rounds have passed and the current one began at 1360.
    const int64_t round = isRunning(practice, festivalBoss) ? begin + (now - begin) / kRound * kRound : 0;
    if (herds.round() != round) {
        // Clearing forgets the slain, which is what makes the bosses return. It also wipes the
        // time of the next fall, so that has to be set afterwards. The end of the festival passes
        // here too, with round 0.
        herds.Clear();
        herds.set_round(round);
        herds.set_falls(now + kFallsEvery);
        const msg::s13660 state = stateOf(practice, herds);
        for (Player* player : practice.players()) player->send(state);
    }
    if (!round || now < herds.falls()) return herds;
    herds.set_falls(now + kFallsEvery);  // to the server's people, where no player is
    // Ground and place come from the same counter, modulo 3 and modulo 4. These share no divisor,
    // so 12 successive values reach each pair once. Counter 100 gives ground 1 and place 0.
    const Ground& ground = kGrounds[now / kFallsEvery % std::size(kGrounds)];
    const int place = static_cast<int>(now / kFallsEvery % std::size(kPlaces));
    // A map with a player on it is left to the players. That turn is then lost, not moved to
    // another map.
    const bool isVisited = std::ranges::any_of(practice.players(), [&](Player* player) { return placeOf(*player).map == ground.map; });
    if (!isVisited && !isSlain(herds, ground, place)) fall(practice, ground, place);
    return herds;
}

// Where somebody is to see it.
void followHerds(Practice& practice, const Ground& ground) {
    // The record decides and the map follows: a beast that should be gone is killed, a missing one
    // is summoned. Where both agree nothing happens, so this can run every second.
    const Herds& herds = live(practice);
    Land& land = *Land::find(practice, ground.map);
    for (int place = 0; place < static_cast<int>(std::size(kPlaces)); ++place) {
        const bool isAlive = herds.round() && !isSlain(herds, ground, place);
        Land::Beast* boss = bossAt(land, place);
        if (boss && !isAlive) land.hurt(*boss, boss->look.hp());
        if (!boss && isAlive) land.summon(ground.boss, kPlaces[place], ground.lev)->isCalled = true;
    }
}

// An empty text means the player may enter. An unknown ground is refused before anything is read
// from it, which the caller relies on when it uses the pointer afterwards.
std::string whyNot(Player& player, const Ground* ground) {
    const int lev = ground ? MapConfig::getMapById(ground->map)["lev"].toInt() : 0;
    if (!ground || !isRunning(player.practice(), festivalBoss)) return "活动未开启";
    if (RoleRecord::of(player).base().lev() < lev) return fill("达到%d级后才能进入", lev);
    if (RoleRecord::of(player).isDead()) return "复活后才能前往";
    return placeOf(player).copy ? "请先离开副本" : "";
}

// Registered while the program starts. The maps count as known only as long as the festival runs.
[[maybe_unused]] const bool isField = Fields::add({.maps = {kGrounds[0].map, kGrounds[1].map, kGrounds[2].map},
    .isKnown = [](Practice& practice, int) { return isRunning(practice, festivalBoss); }});

}  // namespace

bool Festivals::isFestivalBoss(int monBid) { return monBid == kCalled || std::ranges::count(kGrounds, monBid, &Ground::boss); }
// The place comes from the beast's home, since it may have moved before it died. A boss called
// with an item doesn't match the ground's own and leaves the herd record alone.
void Festivals::bossSlain(Player& player, const Land::Beast& beast) {
    const Ground* ground = groundOf(placeOf(player).map);
    if (ground && beast.look.bid() == ground->boss) fall(player.practice(), *ground, placeNear(beast.home));
}

PRACTICE_AFTER(c10200) {
    player.every(1, [&player] {
        // Runs wherever the player is, so rounds go on with nobody on the maps. When the festival
        // ends, the bosses are removed first and the player is sent home after that.
        live(player.practice());
        const Ground* ground = groundOf(placeOf(player).map);
        if (ground) followHerds(player.practice(), *ground);
        if (ground && !isRunning(player.practice(), festivalBoss)) Fields::goHome(player);
    });
}

PRACTICE(c13660) { player.send(stateOf(player.practice(), live(player.practice()))); }

PRACTICE(c13661) {
    enum { Leave };
    const int here = placeOf(player).map;
    if (request.type() == Leave) return groundOf(here) ? Fields::goHome(player) : void();
    const Ground* ground = groundOf(request.map_bid());
    if (const std::string why = whyNot(player, ground); !why.empty()) return player.say(why);
    if (here == ground->map) return;  // it was tapped twice
    constexpr int kBeside = 4;
    // Puts the bosses in place before the player arrives, without waiting for the next tick.
    followHerds(player.practice(), *ground);
    // Remembered until the client reports its map loaded; the confirmation goes out then.
    player.state<Goal>().map = ground->map;
    Fields::go(player, ground->map, 0,
        Land::find(player.practice(), ground->map)->openNear(kPlaces[placeNear({request.x(), request.y()})], kBeside), 0);
}

// The client has the map.
PRACTICE_AFTER(c10302) {
    // Taking the goal out makes the answer go out once. It is dropped if the player is on another
    // map by then.
    if (const int map = std::exchange(player.state<Goal>().map, 0); map && map == placeOf(player).map) player.send("s13661 { type: 1 }");
}
