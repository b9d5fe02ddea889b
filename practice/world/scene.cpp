// What a role asks for on the maps: to enter and to walk, to pass portals, to collect, to pick up, to jump and to fly.
#include <algorithm>

#include "core/config/GameConfig.h"
#include "core/config/ObjectsConfig.h"
#include "core/system/GetConfig.h"
#include "practice/RoleRecord.h"
#include "practice/contests/WorldServer.h"
#include "practice/guild/Defence.h"
#include "practice/role/Buffs.h"
#include "practice/role/Vip.h"
#include "practice/story/Tasks.h"
#include "practice/world/Bosses.h"
#include "practice/world/Dungeons.h"
#include "practice/world/Fields.h"
#include "practice/world/Skills.h"

using namespace GameConfig;

namespace {

// Seconds between two steps of the lands, asked for by a timer of each player who has entered.
constexpr double kStep = 0.2;
constexpr int kUseReach = 9, kPickReach = 5, kBesidePortal = 5;  // cells
constexpr int kJumpReach = 9;  // from a jump point to where the role takes off or lands
// Multiplies the walking speed in c10306. A role whose speed comes to 10 cells a second may have
// gone 0.5 * 2.2 * 10 = 11 cells after half a second, and kSlack makes that 16.
constexpr double kHurry = 2.2;  // how much faster than on foot a role may be: mounts, spells, late messages
// Cells: kSlack is granted on top of what the speed allows. A held role gets kStopsIn alone,
// however long ago it last moved, so that the step it was taking can still end.
constexpr int kSlack = 5, kStopsIn = 2;
constexpr double kGrowsAgain = 30;
constexpr double kBite = 2;
constexpr float kBiteReach = 5;
constexpr int64_t kFightLasts = 5;
constexpr int kHealsInFight = 2;  // per cent, with each bite
constexpr int kCoinBind = 5, kExpOfCollecting = 30;

// What a role is collecting.
struct Collecting {
    // 0 while nothing is being collected.
    int64_t id = 0;
    double since = 0;
};

Land::Key keyOf(Practice::Player& player) { return {player.role().rid(), player.role().srv_id()}; }

// Works for any message with a rid and a srv_id. The caller fills in the rest.
template <class Message> Message about(Practice::Player& player) {
    Message message;
    message.set_rid(player.role().rid());
    message.set_srv_id(player.role().srv_id());
    return message;
}

// Back to the last place that the server believes.
void putBack(Practice::Player& player) {
    msg::s10307 back;
    back.set_x(placeOf(player).cell.x);
    back.set_y(placeOf(player).cell.y);
    player.send(back);
}

// Cell and time change together, for c10306 reckons the longest step from the time of the last
// accepted place. A new cell with the old time would let the next step be too long.
void moveTo(Practice::Player& player, Cell cell) {
    Place& place = placeOf(player);
    place.cell = cell;
    place.since = player.practice().now();
}

bool isHeld(Practice::Player& player) { return player.state<FightBuffs>().hold(player.practice().now()); }

bool isWithin(Practice::Player& player, Cell cell, int reach) {
    return MapPoint::getDistance(placeOf(player).cell, cell) <= static_cast<float>(reach);
}

// Out of the portal that leads back, a few steps from it.
void pass(Practice::Player& player, int mapId) {
    // An unknown map leaves the role where it is. Otherwise it comes out at the born cell, unless
    // a portal there leads to the map it is leaving; with several of those the last one counts.
    // The old map is read from the role's place, so this search has to come before Land::enter.
    const Land* land = Land::find(player.practice(), mapId);
    if (!land) return;
    Cell cell = land->bornCell();
    for (const MapPlace& at : land->map().elems)
        if (const auto* row = ObjectsConfig::getConfigByBid<ElemRow>(at.bid);
            row && row->type == ElemType::Passageway && row->mapBid == placeOf(player).map)
            cell = land->openNear({at.x, at.y}, kBesidePortal);
    Land::enter(player, mapId, &cell);
}

// Beasts bite who stands beside them, and on the battlefield people strike. The pools help a little, and fill up who has got away.
void biteOrHeal(Practice::Player& player) {
    RoleRecord& role = RoleRecord::of(player);
    auto beasts = Land::of(player).beastsNear(placeOf(player).cell, kBiteReach);
    if (role.isDead()) return;
    auto foes = Land::of(player).foesNear(player, placeOf(player).cell, kBiteReach);
    const bool isProtected = hasBuff(player, BuffBidConst::Protect1);
    // What remains are the server's own people, and these on a battlefield only. A protected role
    // has no foes left here, but beasts still bite it.
    std::erase_if(foes, [&](const Land::Foe& foe) {  // players strike by themselves
        return isProtected || foe.player || !Land::of(player).isBattlefield();
    });
    // Asked before the held ones are sorted out below: a stunned beast nearby still counts as a
    // fight and keeps the role from resting. Alone, the role heals once its last fight is at least
    // kFightLasts seconds old.
    if (beasts.empty() && foes.empty()) {
        if (player.practice().time() - role.lastFight >= kFightLasts) role.heal();
        return;
    }
    role.lastFight = player.practice().time();
    role.heal(kHealsInFight);
    msg::s10214 fight;
    fight.set_status(1);
    player.send(fight);
    const double now = player.practice().now();
    std::erase_if(beasts, [now](const Land::Beast* beast) { return beast->buffs.hold(now); });
    std::erase_if(foes, [now](const Land::Foe& foe) { return foe.buffs->hold(now); });
    // One enemy at most strikes in each round, however many stand around, and people come before
    // beasts.
    if (!foes.empty()) strikeBack(player, foes[0]);
    else if (!beasts.empty()) strikeBack(player, *beasts[0]);
}

}  // namespace

PRACTICE_AFTER(c10200) {
    // A copy, because a pointer to its cell goes into Land::enter, which gives the role its place
    // anew. A role without a map yet has no cell to pass on.
    const Place place = placeOf(player);
    Land::enter(player, place.map, place.map ? &place.cell : nullptr, place.copy);
    if (RoleRecord::of(player).isDead()) RoleRecord::of(player).tellDeath();
    // The step is for the whole practice and not for this player, so with several players it is
    // called that much more often.
    player.every(kStep, [&player] { Land::step(player.practice()); });
    player.every(kBite, [&player] { biteOrHeal(player); });
}

PRACTICE(c10302) {
    Land& land = Land::of(player);
    msg::s10302 answer;
    for (const MapPlace& at : land.map().npcs) {
        msg::SceneNpc& npc = *answer.add_npcs();
        npc.set_id(at.aId);
        npc.set_bid(at.bid);
        npc.set_x(at.x);
        npc.set_y(at.y);
        npc.set_dir(at.dir);
    }
    // Things that have been taken are left out until they grow again, since land.thing finds none
    // for them.
    for (const MapPlace& at : land.map().elems)
        if (land.thing(at.aId)) *answer.add_elems() = land.seen(at);
    player.send(answer);
    msg::s10325 lying;
    // Drops that belong to others are not shown, and c10326 refuses them by the same test.
    for (const Land::Drop& drop : land.drops())
        if (drop.isFor(player)) *lying.add_drop() = drop.group;
    if (lying.drop_size()) player.send(lying);
    land.look(player, true);
}

// --- Moves

PRACTICE(c10306) {
    Land& land = Land::of(player);
    const Place& place = placeOf(player);
    const Cell cell{request.x(), request.y()};
    // Time since the last accepted move. A refused one does not restart it, so the allowance goes
    // on growing and a role whose messages were late can catch up.
    const double seconds = player.practice().now() - place.since,
                 cells = seconds * kHurry * static_cast<double>(RoleRecord::of(player).all.info().mspd()) / MapPoint::kCell;
    const double reach = isHeld(player) ? kStopsIn : cells + kSlack;
    // The client is told its old place again, and the others hear nothing of the refused move.
    if (!land.isOpen(cell) || MapPoint::getDistance(place.cell, cell) > reach) return putBack(player);
    moveTo(player, cell);
    auto seen = about<msg::s10306>(player);
    seen.set_x(cell.x);
    seen.set_y(cell.y);
    land.tellOf(keyOf(player), seen);
}

PRACTICE(c10327) {
    // Only passed on to the others: the place that the server keeps is changed by c10306.
    auto seen = about<msg::s10327>(player);
    seen.set_x(request.x());
    seen.set_y(request.y());
    seen.set_move_ms(request.move_ms());
    Land::of(player).tellOf(keyOf(player), seen);
}

// From jump point to jump point, some of them on rocks that no road leads to; near the first and the last of them the role may take off and land where it likes.
PRACTICE(c10351) {
    Land& land = Land::of(player);
    const auto& path = request.jump_path();
    // The size is tested before path[0] is read. Both putting back and moving rely on it too: the
    // end of the path is used only if isKnown, so there are at least two points then.
    bool isKnown = !isHeld(player) && path.size() >= 2 && isWithin(player, {path[0].jump_x(), path[0].jump_y()}, kJumpReach);
    for (const msg::JumpPoint& point : path) {
        const MapPlace* at = land.thing(point.id());
        const auto* row = at ? ObjectsConfig::getConfigByBid<ElemRow>(at->bid) : nullptr;
        const Cell cell{point.jump_x(), point.jump_y()};
        // Each point must name a jump point of this land and lie within kJumpReach of it. Only the
        // last one, where the role comes to stand, must also be an open cell; those between may be
        // rocks.
        isKnown = isKnown && row && row->type == ElemType::Jump && (&point != &*path.rbegin() || land.isOpen(cell)) &&
            MapPoint::getDistance({at->x, at->y}, cell) <= kJumpReach;
    }
    // The answer goes out in either case, with code 0 for a refused path, and the role is then put
    // back. The others see accepted jumps only.
    auto answer = about<msg::s10351>(player);
    answer.set_code(isKnown);
    *answer.mutable_jump_path() = path;
    player.send(answer);
    if (!isKnown) return putBack(player);
    moveTo(player, {path.rbegin()->jump_x(), path.rbegin()->jump_y()});
    land.tellOf(keyOf(player), answer);
}

PRACTICE(c10329) {
    constexpr int kShoes = 33100;
    if (isHeld(player)) return player.refuse<msg::s10329>("身不由己，无法飞行");
    const bool isFree = request.is_free() || GetConfig("vip")["data"][vipLevOf(player)]["freeFly"].toInt();
    const MapData* map = MapConfig::getMapGridDataById(request.map_bid());
    const Cell cell{request.x(), request.y()};
    // Cells count from 0, so on a map 100 wide 99 is the last column.
    const bool inside = map && cell.x >= 0 && cell.y >= 0 && cell.x < map->width && cell.y < map->height;
    // Nobody flies out of a match or a dungeon, or past the gates of closed grounds. Boss maps are left freely.
    const auto isPublic = [&player](int map) {
        const Land* land = Land::find(player.practice(), map);
        return land && land->isFree();
    };
    const Place& from = placeOf(player);
    // A copy above 0 keeps the role in, whatever its map is.
    const bool mayLeave = from.copy <= 0 && (Bosses::isClosed(from.map) || isPublic(from.map));
    // Within its own map a role may fly even if that map is not public; another map must be.
    const bool isOpen = inside && mayLeave && (request.map_bid() == from.map || isPublic(request.map_bid()));
    // The item is taken last, when all else allows the flight, so a refusal costs nothing.
    const bool flies = isOpen && (isFree || RoleRecord::of(player).takeItem(kShoes, 1));
    // Says the first reason that holds: no item left, the goal is closed, or the role must leave
    // its place first. A cell outside the map gets just the answer with code 0.
    if (inside && !flies) player.say(isOpen ? "筋斗云符不足，无法飞行" : mayLeave ? "无法直接前往该处" : "请先离开此处");
    // On the same map the role is only moved, and both it and the others are told. Another map has
    // to be entered; there a closed cell is dropped and Land::enter chooses the place. Land::find
    // cannot be null in that branch, for isPublic has already found the land.
    if (flies && request.map_bid() == placeOf(player).map) {
        moveTo(player, cell);
        msg::s10308 flown;
        flown.set_type(ObjectType::PLAYER);
        flown.set_target_id(player.role().rid());
        flown.set_target_srv_id(player.role().srv_id());
        flown.set_x(cell.x);
        flown.set_y(cell.y);
        flown.set_dir(placeOf(player).dir);
        player.send(flown);
        Land::of(player).tellOf(keyOf(player), flown);
    } else if (flies)
        Land::enter(player, request.map_bid(), Land::find(player.practice(), request.map_bid())->isOpen(cell) ? &cell : nullptr);
    msg::s10329 answer;
    answer.set_code(flies);
    player.send(answer);
}

PRACTICE(c10353) {
    // Looks on the asker's own land only. There is no answer if the person is not there.
    const Cell* cell = Land::of(player).cellOf({request.rid(), request.srv_id()});
    if (!cell) return;
    msg::s10353 answer;
    answer.set_rid(request.rid());
    answer.set_srv_id(request.srv_id());
    answer.set_pos_x(cell->x);
    answer.set_pos_y(cell->y);
    player.send(answer);
}

PRACTICE(c11105) {
    msg::s11105 answer;
    answer.set_map_bid(placeOf(player).map);
    if (const Land::Beast* beast = Land::of(player).prey(player)) {
        answer.set_has_mon(1);
        // A dead beast is looked for at its home, where it will be again, a living one where it
        // stands now.
        answer.set_pos_x(beast->isAlive() ? beast->look.x() : beast->home.x);
        answer.set_pos_y(beast->isAlive() ? beast->look.y() : beast->home.y);
        answer.set_mon_id(beast->look.id());
    } else if (Dungeons::isFought(player) || Defence::isFought(player)) {  // more of them are to come
        // No beast can be named at the moment, so the born cell is given and mon_id stays empty.
        answer.set_has_mon(1);
        answer.set_pos_x(Land::of(player).bornCell().x);
        answer.set_pos_y(Land::of(player).bornCell().y);
    }
    player.send(answer);
}

// --- Things: portals lead away, the others are collected

PRACTICE(c10320) {
    Land& land = Land::of(player);
    const MapPlace* at = land.thing(request.id());
    const auto* row = at ? ObjectsConfig::getConfigByBid<ElemRow>(at->bid) : nullptr;
    // A portal to a map without data leads nowhere and is refused, before pass would look for it.
    const bool leads = row && (row->type != ElemType::Passageway || MapConfig::getMapGridDataById(row->mapBid));
    msg::s10320 answer;
    // leads comes first: it makes sure that at and row are there for the tests after it.
    answer.set_code(leads && isWithin(player, {at->x, at->y}, kUseReach) && Bosses::mayCollect(player) &&
        Fields::mayTake(player, at->bid) && WorldServer::mayCollect(player, at->bid));
    answer.set_id(request.id());
    player.send(answer);
    if (!answer.code()) return;
    if (row->type == ElemType::Passageway) return pass(player, row->mapBid);
    // From here c10321 reckons whether the work took long enough.
    player.state<Collecting>() = {request.id(), player.practice().now()};
    // Things picked up in passing are settled at once, with 10 to 60 coins, and are gone for
    // kGrowsAgain seconds. The others wait for c10321.
    if (row->type != ElemType::AutoPickup) return;
    RoleRecord::of(player).addAsset(kCoinBind, player.practice().random(10, 60));
    land.take(*at, kGrowsAgain);
}

PRACTICE(c10321) {
    Land& land = Land::of(player);
    // Emptied whatever comes of it: one start pays once at most, and a finish that comes too early
    // needs a new start.
    const Collecting collecting = std::exchange(player.state<Collecting>(), {});
    const MapPlace* at = land.thing(request.id());
    const auto* row = at ? ObjectsConfig::getConfigByBid<ElemRow>(at->bid) : nullptr;
    // The time of the row is in milliseconds, and four fifths of it suffice, as the client's clock
    // and the messages may differ a little: 5000 is done after 4 seconds.
    const bool isDone = row && collecting.id == request.id() && player.practice().now() - collecting.since >= row->time * 0.0008;
    msg::s10321 answer;
    answer.set_code(isDone);
    answer.set_id(request.id());
    player.send(answer);
    if (!isDone) return;
    RoleRecord::of(player).addExp(kExpOfCollecting);
    Tasks::collected(player, row->bid);
    Bosses::collected(player);
    Fields::taken(player, row->bid);
    WorldServer::collected(player, row->bid);
    // Things without clear stay where they are for the next one.
    if (row->clear) land.take(*at, kGrowsAgain);
}

// Broken off: a c10321 that still comes finds no matching id.
PRACTICE(c10345) { player.state<Collecting>() = {}; }

// --- What lies on the ground

PRACTICE(c10326) {
    Land& land = Land::of(player);
    RoleRecord& role = RoleRecord::of(player);
    msg::s10326 answer;
    answer.set_id(request.id());
    answer.set_item_id(request.item_id());
    const auto group = std::ranges::find(land.drops(), request.id(), [](const Land::Drop& drop) { return drop.group.id(); });
    if (group == land.drops().end() || !group->isFor(player)) return;  // somebody else was faster, or found it
    auto& items = *group->group.mutable_item();
    const auto item = std::ranges::find(items, request.item_id(), &msg::DropItem::id);
    if (item == items.end()) return;
    const bool hasFairy = std::ranges::any_of(
        role.all.animate(), [](const msg::Show& look) { return look.key() == Look::Fairy && look.val(); });
    // The more lies there, the wider it is spread: three items may be picked up from 5 + 3 + 4 =
    // 12 cells away. With a fairy the distance does not count.
    if (!hasFairy && !isWithin(player, {group->group.x(), group->group.y()}, kPickReach + group->group.item_size() + 4)) {
        answer.set_msg("离得太远，捡不到！");
        return player.send(answer);
    }
    if (!role.hasRoomFor(item->bid())) return player.send(answer);  // without a word: its client asks at each step
    // The item has to be gained before it is erased, as it lives in the group. The empty group
    // goes last, and neither items nor group may be used after that.
    role.gain({itemOf(item->bid(), item->num(), item->bind())});
    items.erase(item);
    if (items.empty()) land.drops().erase(group);
    answer.set_code(1);
    player.send(answer);
    // Set after the picker's own answer has gone out, which therefore has no type.
    answer.set_type(2);
    land.tell(answer, &player);
}

// --- Prison: a role works off its crimes at once

PRACTICE(c10257) {
    RoleRecord& role = RoleRecord::of(player);
    role.all.mutable_assets()->set_crime(0);
    player.send(role.all.assets());
    auto seen = about<msg::s10328>(player);
    // The role itself must hear it too, since tellOf is for those around it.
    player.send(seen);
    Land::of(player).tellOf(keyOf(player), seen);
}
