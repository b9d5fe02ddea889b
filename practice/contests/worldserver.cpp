// Several servers together: the islands of their bosses, journeys from one to the other, and the plunder of elixirs.
#include "worldserver.pb.h"

#include <algorithm>

#include "activity.pb.h"
#include "core/config/BossConfig.h"
#include "core/config/GameConfig.h"
#include "core/config/PlunderReward.h"
#include "core/system/GetConfig.h"
#include "engine/base/Format.h"
#include "guide.pb.h"
#include "practice/RoleRecord.h"
#include "practice/contests/WorldServer.h"
#include "practice/events/Activities.h"
#include "practice/events/Daily.h"
#include "practice/world/Bosses.h"
#include "practice/world/Fields.h"

using namespace GameConfig;
using Player = Practice::Player;

namespace {

constexpr int kCapital = 10401, kIslandMaps = 10;  // kIslandMaps: their type in the table of boss maps
constexpr const char* kServers[] = {"1", "2", "3", "4"};
constexpr int kDropsKept = 20;
constexpr int kDanPower = 31, kElixir = 23441, kGreatElixir = 23442, kGreatOneIn = 5;  // a currency; items
constexpr int kElixirs = 30, kMana = 1000, kManaOfElixir = 20, kRaidEvery = 30;  // of each server; seconds
constexpr int kPowerOfPerson = 5;
constexpr float kReach = 12;  // cells from the NPC
// The numbers are used as ids for the client, as keys of the kept counts, and less one as the
// index into attackDest, so their order must match that table.
enum Goal { HandedIn = 1, SpiritPower, Plunders };

const Value& misc() { return GetConfig("kfWorld")["misc"]; }

// --- The islands

// Where the role goes to on the map that its client still loads; and what its client knows.
struct Target {
    // A map of 0 means that no journey is under way.
    int map = 0, bid = 0;
};
// stock has entries just for maps the client has asked about, and tellStock looks at no others.
// isAsked says that the client has the list of drops and wants the new ones.
struct Told {
    std::map<int, msg::IslandMap> stock;
    std::string server;
    bool isAsked = false;
};

std::vector<int> islands() {
    std::vector<int> maps;
    for (const Value& island : GetConfig("kfWorld")["island"].items()) maps.push_back(island["mapBid"].toInt());
    return maps;
}

// Things and monsters. Who may not go there yet need not know.
msg::IslandMap stockOf(Player& player, int map) {
    msg::IslandMap stock;
    stock.set_map_bid(map);
    // Too low a level and a land that isn't there end alike: the answer then holds the map's
    // number and nothing else.
    const Land* land = RoleRecord::of(player).base().lev() < MapConfig::getMapById(map)["lev"].toInt() ? nullptr
                                                                                                       : Land::find(player.practice(), map);
    if (!land) return stock;
    // One kind may stand in many places but gets one entry. The sets also give a fixed order,
    // which the comparison of bytes in tellStock relies on.
    std::set<int> things, beasts;
    for (const MapPlace& at : land->map().elems) things.insert(at.bid);
    for (const MapPlace& at : land->map().mons)
        if (!Bosses::isBoss(at.bid, map)) beasts.insert(at.bid);
    // Fills what both kinds of entry have in common. The setter for the bid has a different name
    // in each, so it is called afterwards on the entry just added.
    const auto add = [land](auto& entry, int bid) { entry.set_num(land->stock(bid).count), entry.set_cd(land->stock(bid).next); };
    for (const int bid : things) add(*stock.add_elem(), bid), stock.mutable_elem()->rbegin()->set_elem_bid(bid);
    for (const int bid : beasts) add(*stock.add_mon(), bid), stock.mutable_mon()->rbegin()->set_mon_bid(bid);
    return stock;
}

void tellStock(Player& player) {
    for (auto& [map, told] : player.state<Told>().stock) {
        const msg::IslandMap now = stockOf(player, map);
        if (now.SerializeAsString() == told.SerializeAsString()) continue;
        told = now;
        // The entry holds things and monsters together and goes out under both types. Type 3 is
        // for bosses, see tellBoss.
        for (const int type : {1, 2}) {
            msg::s12263 news;
            news.set_type(type);
            *news.add_map() = now;
            player.send(news);
        }
    }
}

void describe(msg::IslandBoss& boss, int monBid, const msg::BossStatus& state) {
    boss.set_mon_bid(monBid);
    // A cd of 0 means that the boss is alive.
    boss.set_is_alive(!state.cd());
    boss.set_cd(state.cd());
    *boss.mutable_kill_list() = state.kill();
}

// The client has the map: on to the target.
void arrive(Player& player) {
    // The target is taken out before anything is checked, so a client that turns up on another map
    // loses it and isn't led there later.
    const Target target = std::exchange(player.state<Target>(), {});
    if (target.map != placeOf(player).map) return;
    const Land& land = Land::of(player);
    msg::s12261 answer;
    answer.set_map_bid(target.map);
    answer.set_mon_bid(target.bid);
    // Things and monsters are both searched. If the bid stands in several places, the last one
    // found is the answer.
    for (const auto* places : {&land.map().elems, &land.map().mons})
        for (const MapPlace& at : *places)
            if (at.bid == target.bid) answer.set_pos_x(at.x), answer.set_pos_y(at.y);
    // A pos_x still at 0 means that nothing was found, and then the client hears nothing.
    if (answer.pos_x()) player.send(answer);
}

// --- The servers

int numberOf(const std::string& srvId) { return static_cast<int>(parseWhole(srvId, 0)); }
std::string whereIs(Player& player) {
    const std::string server = WorldServer::serverAt(placeOf(player));
    return server.empty() ? player.role().srv_id() : server;
}

msg::s12270 groupOf(Player& player) {
    msg::s12270 group;
    group.set_srv_id(player.role().srv_id());
    group.set_curr_srv_id(whereIs(player));
    for (const char* server : kServers) group.add_list(server);
    return group;
}

void travel(Player& player, const std::string& srvId) {  // "": home
    RoleRecord::of(player).wake();
    // A visitor's side is the number of his home server, so people from the same server stay on
    // one side wherever they go.
    Fields::takeSide(player, srvId.empty() ? 0 : ModeEx::worldserver, srvId.empty() ? 0 : numberOf(player.role().srv_id()));
    // Other servers are copies with negative numbers: server 3 is copy -3, which serverAt turns
    // back into "3".
    Land::enter(player, kCapital, nullptr, -numberOf(srvId));
}

// --- The plunder

// The servers as they are in the running plunder, or were in the last. Every half minute one takes an elixir from another.
msg::KeptWorldServer& now(Practice& practice) {
    auto& kept = practice.state<msg::KeptWorldServer>();
    // While a plunder runs, its own begin counts. Afterwards the kept one stays, so the last
    // standings can still be seen until the next plunder starts.
    const int64_t begin = isRunning(practice, ActivityIconId::plunder) || !kept.begin() ? beginOf(practice, ActivityIconId::plunder)
                                                                                        : kept.begin();
    // A new begin starts all servers afresh. The drops live in the same state but are left alone.
    if (kept.begin() != begin) {
        kept.set_begin(begin);
        // Raids are counted in half minutes since time zero, so starting from begin means that
        // none are owed from before.
        kept.set_raided(begin / kRaidEvery);
        kept.clear_servers();
        for (const char* id : kServers) {
            msg::PlunderServer& server = *kept.add_servers();
            server.set_srv_id(id);
            // The product comes before the remainder: servers 1 to 4 start with 1130, 1260, 1390
            // and 1120. The plus below is 110, 120, 130 and 100.
            server.set_mana(kMana + 130 * numberOf(id) % 400);
            server.set_plus(100 + 10 * (numberOf(id) % 4));
            server.set_dan_num(kElixirs);
        }
    }
    return kept;
}

// Elixirs and mana change together: one elixir less is 20 mana less. Nothing stops the count at
// zero here, so callers that take one away must first see that there is one, as raid and
// whyNotTake do.
void move(Practice& practice, const std::string& srvId, int elixirs) {  // and tells all
    msg::s12265 news;
    news.set_type(1);
    for (msg::PlunderServer& server : *now(practice).mutable_servers()) {
        if (server.srv_id() != srvId) continue;
        server.set_dan_num(server.dan_num() + elixirs);
        server.set_mana(server.mana() + elixirs * kManaOfElixir);
        *news.add_list() = server;
    }
    for (Player* player : practice.players()) player->send(news);
}

void raid(Practice& practice) {
    auto& kept = now(practice);
    // Every player's timer calls this, and the kept number of the half minute lets one raid
    // through. Half minutes that were missed are not made up for.
    if (!isRunning(practice, ActivityIconId::plunder) || practice.time() / kRaidEvery <= kept.raided()) return;
    kept.set_raided(practice.time() / kRaidEvery);
    // The step from one to the other is 1 to 3, so no server ever robs itself. For number 30, from
    // is 30 % 4 = 2 and to is (2 + 1 + 30 / 7 % 3) % 4 = 0: server "3" loses one to server "1".
    const auto from = static_cast<size_t>(kept.raided()) % std::size(kServers),
               to = (from + 1 + static_cast<size_t>(kept.raided()) / 7 % 3) % std::size(kServers);
    // The half minute is used up even if there was nothing to take. The index fits because now()
    // adds the servers in the order of kServers.
    if (kept.servers(static_cast<int>(from)).dan_num() <= 0) return;
    move(practice, kServers[from], -1);
    move(practice, kServers[to], 1);
}

// Gives the counter itself, for reading or changing. The counts belong to one plunder: at the
// first call in a new one they are all cleared, and a goal not touched yet starts at 0.
int& goalOf(Player& player, Goal goal) {
    auto& kept = player.state<msg::KeptPlunder>();
    if (kept.begin() != now(player.practice()).begin()) kept.Clear(), kept.set_begin(now(player.practice()).begin());
    return (*kept.mutable_goals())[goal];
}

void tellGoals(Player& player, int type) {
    msg::s12266 goals;
    goals.set_type(type);
    for (const Goal goal : {HandedIn, SpiritPower, Plunders}) {
        msg::PlunderGoal& one = *goals.add_list();
        one.set_id(goal);
        one.set_proc(goalOf(player, goal));
    }
    player.send(goals);
}

void add(Player& player, Goal goal, int more) {
    // The count stops here. whyNotTake holds the same count of Plunders against a limit of its
    // own, which can't be reached if this one is lower.
    const int most = GetConfig("kfWorld")["attackDest"].at(static_cast<size_t>(goal - 1))["times"].toInt();
    int& done = goalOf(player, goal);
    if (done >= most) return;
    // With 18 of 20 done, 5 more give 20. Once it is full, the client gets no more news of this
    // goal.
    done = std::min(done + more, most);
    tellGoals(player, 1);
}

void tellServers(Player& player, int type) {
    msg::s12265 all;
    all.set_type(type);
    *all.mutable_list() = now(player.practice()).servers();
    player.send(all);
}

const msg::PlunderServer& serverOf(Practice& practice, const std::string& srvId) {
    const auto& servers = now(practice).servers();
    const auto found = std::ranges::find(servers, srvId, &msg::PlunderServer::srv_id);
    // For an id that isn't on the list the answer is an empty server, with no elixirs and no plus,
    // so callers need no check for null.
    return found == servers.end() ? msg::PlunderServer::default_instance() : *found;
}

std::string whyNotTo(Player& player, const std::string& srvId) {
    const int lev = misc()["kf_world_enter_lv"].toInt();
    if (!std::ranges::count(kServers, srvId)) return "该服务器不在世界服中";
    if (!isRunning(player.practice(), ActivityIconId::worldServer)) return "世界服尚未开启";
    if (!isRunning(player.practice(), ActivityIconId::plunder)) return "仙丹掠夺尚未开启";
    if (RoleRecord::of(player).base().lev() < lev) return fill("达到%d级后才能前往其他服务器", lev);
    if (RoleRecord::of(player).isDead()) return "复活后才能前往";
    // Whoever is on another server already may go straight on to the next; others must be on a
    // free map.
    if (!Land::of(player).isFree() && WorldServer::serverAt(placeOf(player)).empty()) return "请先离开此处";
    return "";
}

// Asked twice, by mayCollect at the start and by collected at the end. An empty answer means that
// he may take it.
std::string whyNotTake(Player& player) {
    const std::string here = WorldServer::serverAt(placeOf(player));
    if (here.empty()) return "这是本服的仙丹，请小心守护";
    if (!isRunning(player.practice(), ActivityIconId::plunder)) return "仙丹掠夺已经结束";
    if (goalOf(player, Plunders) >= misc()["kf_attack_dan_limit_cnt"].toInt()) return "本次掠夺次数已用完";
    if (serverOf(player.practice(), here).dan_num() <= 0) return "该服务器的仙丹已被夺光";
    return RoleRecord::of(player).hasRoomFor(kElixir) ? "" : "背包已满";
}

}  // namespace

// --- The islands

bool WorldServer::isIsland(int map) { return BossConfig::getMapBosses(map)["type"].toInt() == kIslandMaps; }

const Value& WorldServer::rowOf(int monBid) {
    // Must outlive the call, as callers get a reference to it when the boss has no row.
    static const Value none;
    if (GetConfig("kfWorld")["islandBoss"][monBid])
        for (const Value& island : GetConfig("kfWorld")["island"].items())
            for (const Value& row : island["list"].items())
                if (row["bid"].toInt() == monBid) return row;
    return none;
}

void WorldServer::tellBoss(Practice& practice, int monBid, const msg::BossStatus& state) {
    msg::s12263 news;
    news.set_type(3);
    msg::IslandMap& map = *news.add_map();
    map.set_map_bid(GetConfig("kfWorld")["islandBoss"][monBid]["mapBid"].toInt());
    describe(*map.add_boss(), monBid, state);
    for (Player* player : practice.players()) player->send(news);
}

void WorldServer::report(Practice& practice, const msg::DropReport& drop) {
    auto& kept = *practice.state<msg::KeptWorldServer>().mutable_drops();
    *kept.Add() = drop;
    // The oldest stands first and goes when the twenty-first arrives.
    if (kept.size() > kDropsKept) kept.DeleteSubrange(0, 1);
    msg::s10344 news;
    news.set_type(2);
    *news.add_list() = drop;
    for (Player* player : practice.players())
        if (player->state<Told>().isAsked) player->send(news);
}

PRACTICE(c12260) {
    msg::s12260 all;
    const auto& care = player.state<msg::KeptHunt>().care();
    for (const int map : islands()) {
        // Read from right to left: the fresh stock is remembered, then copied into the answer. The
        // bosses below are added to the copy alone; in the remembered one they would make
        // tellStock see a change each time.
        msg::IslandMap& island = *all.add_map() = player.state<Told>().stock[map] = stockOf(player, map);
        for (const Value& boss : BossConfig::getMapBosses(map)["boss"].items()) {
            describe(*island.add_boss(), boss.toInt(), Bosses::stateOf(player.practice(), boss.toInt()));
            island.mutable_boss()->rbegin()->set_is_care(std::ranges::count(care, boss.toInt()) > 0);
        }
    }
    player.send(all);
    if (std::exchange(player.state<Told>().isAsked, true)) return;
    msg::s10344 drops;  // the client never asks for them
    drops.set_type(2);
    *drops.mutable_list() = player.practice().state<msg::KeptWorldServer>().drops();
    player.send(drops);
}

PRACTICE(c12261) {
    if (request.type()) return Bosses::leave(player);
    if (!WorldServer::isIsland(request.map_bid())) return player.say("无法前往该地图");
    // Must be asked before goTo, which may move him. Who is there already needs no new map, so
    // arrive is called at once; for others it waits for c10302.
    const bool isThere = placeOf(player).map == request.map_bid();
    if (!Bosses::goTo(player, request.map_bid())) return;
    player.state<Target>() = {request.map_bid(), request.mon_bid()};
    if (isThere) arrive(player);
}

PRACTICE(c12264) { Bosses::follow(player, request.mon_bid(), request.is_care()); }

// --- The servers

std::string WorldServer::serverAt(const Place& place) { return place.copy < 0 ? std::to_string(-place.copy) : ""; }

PRACTICE(c12270) { player.send(groupOf(player)); }

PRACTICE(c12271) {
    const bool isAway = !WorldServer::serverAt(placeOf(player)).empty();
    // Asking for his own server is the same as asking to go home.
    if (request.type() || request.srv_id() == player.role().srv_id()) return isAway ? travel(player, "") : player.say("您已在本服");
    if (const std::string why = whyNotTo(player, request.srv_id()); !why.empty()) return player.say(why);
    travel(player, request.srv_id());
}

// The client has the map. Whoever has left the other server, by whichever way, is no visitor any more.
PRACTICE_AFTER(c10302) {
    if (player.state<Target>().map) arrive(player);
    const std::string here = WorldServer::serverAt(placeOf(player));
    // The side is taken from those who still bear the visitors' mode alone, so sides given by
    // other fields stay.
    if (here.empty() && RoleRecord::of(player).base().mode_ex_type() == ModeEx::worldserver) Fields::takeSide(player, 0, 0);
    if (std::exchange(player.state<Told>().server, here) == here) return;
    player.send(groupOf(player));
    tellServers(player, 1);
}

// A client that asks for this has just been opened, and knows nothing yet.
PRACTICE_AFTER(c10900) { player.state<Told>() = {}; }

PRACTICE_AFTER(c10200) {
    player.every(1, [&player] {
        Practice& practice = player.practice();
        raid(practice);
        tellStock(player);
        // The player's kept begin differs until goalOf has run for the new plunder. tellGoals does
        // that, so this goes out once and not every second.
        if (player.state<msg::KeptPlunder>().begin() != now(practice).begin()) tellServers(player, 0), tellGoals(player, 0);
        // Past this line he is on another server and the plunder is over. Home is copy 0, so he
        // isn't sent back again at the next second.
        if (WorldServer::serverAt(placeOf(player)).empty() || isRunning(practice, ActivityIconId::plunder)) return;
        player.say("仙丹掠夺已经结束");
        travel(player, "");
    });
}

// --- The plunder

PRACTICE(c12265) { tellServers(player, 0); }
PRACTICE(c12266) { tellGoals(player, 0); }

void WorldServer::slain(Player& player, bool isPerson) { add(player, SpiritPower, isPerson ? kPowerOfPerson : 1); }

bool WorldServer::mayCollect(Player& player, int thing) {
    // Things other than the elixirs are no concern of this and may always be collected.
    const std::string why = thing == misc()["kf_attack_dan_elem"].toInt() ? whyNotTake(player) : "";
    if (!why.empty()) player.say(why);
    return why.empty();
}

void WorldServer::collected(Player& player, int thing) {
    // Asked again because others may have taken the last elixir since mayCollect said yes.
    if (thing != misc()["kf_attack_dan_elem"].toInt() || !whyNotTake(player).empty()) return;
    RoleRecord& role = RoleRecord::of(player);
    // One in five is a great one, provided there is room. whyNotTake has made sure of room for the
    // common kind alone, so that is what he gets otherwise.
    const bool isGreat = player.practice().random(1, kGreatOneIn) == 1 && role.hasRoomFor(kGreatElixir);
    role.gain({itemOf(isGreat ? kGreatElixir : kElixir, 1)});
    add(player, Plunders, 1);
    move(player.practice(), serverAt(placeOf(player)), -1);
}

PRACTICE(c12267) {
    RoleRecord& role = RoleRecord::of(player);
    const MapPlace* npc = MapConfig::getMapObjByBid(kCapital, ObjectType::NPC, misc()["kf_attack_up_item_npc"].toInt());
    const Place& here = placeOf(player);
    // Copy 0 is home, so the same map on another server doesn't do.
    if (here.map != kCapital || here.copy || MapPoint::getDistance(here.cell, {npc->x, npc->y}) > kReach)
        return player.say("请回到本服长安城提交仙丹");
    const std::string own = player.role().srv_id();
    const PlunderReward reward = PlunderReward::of(request.item_bid(), role.base().lev(),
        isRunning(player.practice(), ActivityIconId::plunderDouble), serverOf(player.practice(), own).plus());
    // The order matters: the item is taken last, once it is clear that it earns something.
    if (!reward.danLingli || !role.takeItem(request.item_bid(), 1)) return player.say("您没有可以提交的仙丹");
    role.addAsset(kDanPower, reward.danLingli);
    role.addExp(reward.exp);
    player.say(fill("提交成功，获得%d丹灵力", reward.danLingli));
    add(player, HandedIn, 1);
    // His own server gains the elixir and 20 mana. This doesn't ask whether a plunder is running;
    // after the end it still changes the standings that were kept.
    move(player.practice(), own, 1);
    Daily::done(player, Daily::Plunder);
}
