// The field bosses: who slays them and when they return, what the ways to them cost a role each day, and how long it may stay.
#include <algorithm>

#include "boss.pb.h"
#include "core/config/BossConfig.h"
#include "core/config/ItemConfig.h"
#include "core/config/VipConfig.h"
#include "core/system/GetConfig.h"
#include "dungeon.pb.h"
#include "engine/base/Format.h"
#include "factionbattle.pb.h"
#include "practice/RoleRecord.h"
#include "practice/contests/WorldServer.h"
#include "practice/events/Daily.h"
#include "practice/events/Points.h"
#include "practice/role/Feats.h"
#include "practice/role/Vip.h"
#include "practice/world/Bosses.h"
#include "practice/world/Fields.h"

using Player = Practice::Player;

namespace {

// Both ends can occur: fallAt adds between 0 and 300 to kLeast, so a boss is away for 300 to 600
// seconds. kMost also limits how far back live() looks.
constexpr int kLeast = 300, kMost = 600;  // seconds until a slain boss is back
// live() adds the minute modulo 50 to this, so the hunters are numbers 500 to 549.
constexpr int kHunters = 500;  // the first of the server's people who hunt bosses
constexpr int kIslandsEvery = 3;  // of the minutes, one is for the islands
constexpr int kKillsKept = 10, kDropsKept = 20;
// The anger that a slain boss adds; another monster adds 1. The scale up to the highest anger is
// cut into kRemarks equal parts, with a remark at the end of each.
constexpr int kAngerOfBoss = 10, kRemarks = 3;  // the last remark is the countdown
constexpr int64_t kGrace = 3;  // seconds that a client may be late in leaving
constexpr int kGold = 2, kCoinBind = 5, kCoins = 50;  // kCoins: for each level of a floor's own monster
constexpr int kCrystals[] = {62002, 62012, 62022}, kRelicCrystal = 23112, kDragonSoul = 34229;  // items that they give

// Where the role goes to on the map that its client still loads.
struct Goal {
    // Map 0 means that no arrival is awaited.
    int map = 0, boss = 0;
};
// What the client knows. It is told again when that has changed.
struct Told {
    // Each message is filled when its client first asks for it. Until then its type or list is
    // empty, and the timer of c10200 sends no news of it.
    msg::s10906 world;
    msg::s10919 ridge;
    msg::s10922 relic;
};

using Bosses::stateOf;
bool isOnIsland(int monBid) { return static_cast<bool>(WorldServer::rowOf(monBid)); }
// A row of either table; slain() still tests whether there is one, as a monster that is no boss
// also comes through here.
const Value& rowOf(int monBid) { return isOnIsland(monBid) ? WorldServer::rowOf(monBid) : BossConfig::getBoss(monBid); }
int mapOf(int monBid) {
    return (isOnIsland(monBid) ? GetConfig("kfWorld")["islandBoss"][monBid] : BossConfig::getBoss(monBid))["mapBid"].toInt();
}

// Either the island bosses or the others, never both together, in the order of the table's maps.
std::vector<int> allBosses(bool onIslands = false) {
    std::vector<int> all;
    for (const auto& [map, row] : GetConfig("boss")["bossMap"].entries())
        for (const Value& boss : row["boss"].items())
            if (isOnIsland(boss.toInt()) == onIslands) all.push_back(boss.toInt());
    return all;
}

// Bosses on the islands count as Ridge, whatever BossConfig says of them, so they share that
// kind's limit of kills.
BossConfig::Kind kindOf(int monBid) { return isOnIsland(monBid) ? BossConfig::Ridge : BossConfig::getKind(monBid); }
// The first boss in a map's row decides for the whole map, so bosses of different kinds must not
// share one.
BossConfig::Kind kindOfMap(int map) { return kindOf(BossConfig::getMapBosses(map)["boss"].at(0).toInt()); }
bool isAngry(int map) { return kindOfMap(map) == BossConfig::Hell || kindOfMap(map) == BossConfig::Relic; }

template <class Message> void tellAll(Practice& practice, const Message& message) {
    for (Player* player : practice.players()) player->send(message);
}

void tellState(Practice& practice, int monBid) {
    const msg::BossStatus& boss = stateOf(practice, monBid);
    if (isOnIsland(monBid)) return WorldServer::tellBoss(practice, monBid, boss);
    msg::s10907 news;
    news.set_mon_bid(monBid);
    // The status is true while the boss lives, that is, while cd is 0.
    news.set_status(!boss.cd());
    news.set_cd(boss.cd());
    // Time and name of the last kill go out only while the boss is down. kill(0) is the newest,
    // because fallAt puts it in front.
    if (boss.cd() && boss.kill_size()) {
        news.set_time(boss.kill(0).time());
        news.set_name(boss.kill(0).name());
    }
    tellAll(practice, news);
}

// One of its rare things, another one each time.
int dropOf(int monBid, int64_t time) {
    // The time picks the item: at 1003 with 4 items it is 1003 % 4 = 3, the last one. With an
    // empty list the divisor becomes 1 rather than 0.
    const Value& items = rowOf(monBid)["show"];
    return items.at(static_cast<size_t>(time) % std::max<size_t>(items.size(), 1)).toInt();
}

void report(Practice& practice, int monBid, const msg::SceneRole& finder, int64_t time) {
    msg::DropReport drop;
    drop.set_mon_or_elem(monBid);
    drop.set_map_bid(mapOf(monBid));
    drop.set_item_bid(dropOf(monBid, time));
    *drop.mutable_item() = itemOf(drop.item_bid(), 1);
    drop.set_role_name(finder.name());
    drop.set_rid(finder.rid());
    drop.set_srv_id(finder.srv_id());
    drop.set_role_career(finder.career());
    drop.set_role_career_sub(finder.career_sub());
    drop.set_role_lev(finder.lev());
    drop.set_time(time);
    // News from the islands is handed to WorldServer and does not enter the list kept here.
    if (isOnIsland(monBid)) return WorldServer::report(practice, drop);
    auto& kept = *practice.state<msg::KeptBosses>().mutable_drops();
    *kept.Add() = drop;
    // One is added at a time, so removing one is enough to hold the limit. The oldest is in front
    // here, unlike in a boss's list of kills.
    if (kept.size() > kDropsKept) kept.DeleteSubrange(0, 1);
    msg::s10344 news;
    *news.add_list() = drop;
    tellAll(practice, news);
}

// The time to its return comes from the clock, so that what others leave to chance stays as it is.
void fallAt(Practice& practice, int monBid, const msg::SceneRole& killer, int64_t time) {
    msg::BossStatus& boss = stateOf(practice, monBid);
    // The same time and boss give the same wait. For boss 10 at 7000: 1000 + 370 = 1370, modulo
    // 301 is 166, so it is back at 7000 + 300 + 166 = 7466.
    boss.set_cd(time + kLeast + (time / 7 + monBid * 37) % (kMost - kLeast + 1));
    auto& kills = *boss.mutable_kill();
    msg::BossKill& kill = *kills.Add();
    kill.set_time(time);
    kill.set_name(killer.name());
    // Add() can only append, so the new kill is turned round to the front and the others move back
    // by one. The last is then the oldest, which RemoveLast drops.
    std::rotate(kills.begin(), kills.end() - 1, kills.end());
    if (kills.size() > kKillsKept) kills.RemoveLast();
    // Comes after the kill is recorded, since the message takes its name and time from there.
    tellState(practice, monBid);
    report(practice, monBid, killer, time);
}

// When there is something to do again.
struct Next {
    // Shared by all players' timers. It begins at 0, so the first call of live() does its work at
    // once.
    int64_t time = 0;
};

// Each minute one boss falls to the server's own people, where no player is. They have begun before the first player came.
void live(Practice& practice) {
    auto& kept = practice.state<msg::KeptBosses>();
    const int64_t now = practice.time();
    int64_t& next = practice.state<Next>().time;
    if (now < next) return;
    std::vector<int> bosses = allBosses();
    const std::vector<int> islanders = allBosses(true);
    // Makes up for minutes in which nobody was online, but for ten at most: at 60000 it begins
    // with minute 991 and ends with 1000. Whoever fell earlier would be back by now, as no wait
    // exceeds kMost.
    for (int64_t minute = std::max(kept.minute(), (now - kMost) / 60) + 1; minute <= now / 60; ++minute) {
        const auto& hunted = minute % kIslandsEvery ? bosses : islanders;
        if (hunted.empty()) continue;
        // Steps of seven keep neighbours in the list from falling one after the other. Minute 1000
        // is not divisible by 3, so with 12 bosses it takes 7000 % 12 = 4, the fifth of them.
        const int monBid = hunted[static_cast<size_t>(minute) * 7 % hunted.size()];
        // Looks at where the players are now, also for minutes that are made up for.
        const bool isVisited = std::ranges::any_of(
            practice.players(), [monBid](Player* player) { return placeOf(*player).map == mapOf(monBid); });
        if (!isVisited && Bosses::isAlive(practice, monBid))
            fallAt(practice, monBid, somebody(kHunters + static_cast<int>(minute % 50)), minute * 60);
    }
    kept.set_minute(now / 60);
    // The start of the next minute, or earlier if a boss returns before it: at 60025 it is 60060,
    // but 60040 if one is due then. A boss slain by a player in between is not missed, since its
    // wait of at least 300 seconds is longer than this one.
    next = (now / 60 + 1) * 60;
    // From here on the list holds the islanders too, because they return by the same rule. It must
    // follow the loop above, which chooses between the two lists.
    std::ranges::copy(islanders, std::back_inserter(bosses));
    for (const int monBid : bosses)
        if (const int64_t cd = stateOf(practice, monBid).cd(); cd > now) next = std::min(next, cd);
        else if (cd) Bosses::bringBack(practice, monBid);
}

// --- What a role has used up today

struct Limit {
    // Refers to the role's own counter, so that ++limit.used counts for the day, even on a
    // temporary Limit.
    int& used;
    int most;
    // Never below 0, even if the counter has gone past the limit.
    int left() const { return std::max(most - used, 0); }
};
// World and Ridge have counters of their own; every other kind falls through to that of the relic,
// whose limit depends on the VIP level.
Limit killsOf(Player& player, BossConfig::Kind kind) {
    if (kind == BossConfig::World) return {player.timesToday("worldBoss"), BossConfig::getMisc()["maxTired"].toInt()};
    if (kind == BossConfig::Ridge) return {player.timesToday("ridgeBoss"), BossConfig::getMisc()["ancientMaxTired"].toInt()};
    return {player.timesToday("relicBoss"), VipConfig::getVip(vipLevOf(player))["relicEnter"].toInt()};
}
// Of the table's two columns for the relic, this one is for the entries, and the other for the kills.
Limit relicEntries(Player& player) { return {player.timesToday("relic"), VipConfig::getVip(vipLevOf(player))["relicKill"].toInt()}; }
Limit hellEntries(Player& player) { return {player.timesToday("hell"), VipConfig::getVip(vipLevOf(player))["bossHell"].toInt()}; }
Limit crystals(Player& player) {
    // The limit is looked up by the type of the first entry in the ridge's list; ridgeOf reports
    // the count under the same type.
    const int type = BossConfig::getRidge()["list"].at(0)["elemType"].toInt();
    return {player.timesToday("crystal"), GetConfig("kfWorld")["misc"]["kf_island_elem_tired_max"][type].toInt()};
}

msg::s10906 worldOf(Player& player) {
    msg::s10906 world;
    // Marks the message as filled, which the timer tests, and as news without the list of bosses.
    // The full answer to c10906 has 0 here.
    world.set_type(1);
    world.set_tired(killsOf(player, BossConfig::World).used);
    msg::BossMapCount& hell = *world.add_list();
    hell.set_map_bid(BossConfig::getHell()["mapBid"].toInt());
    hell.set_cnt(hellEntries(player).used);
    return world;
}

// The map, for whom it is open: others need not know what is there.
Land* openLand(Player& player, const Value& place) {
    const int map = place["mapBid"].toInt();
    // Null for a role below the map's level, and also where Land finds no map, so callers must
    // test it.
    return RoleRecord::of(player).base().lev() < MapConfig::getMapById(map)["lev"].toInt() ? nullptr : Land::find(player.practice(), map);
}

msg::s10919 ridgeOf(Player& player) {
    msg::s10919 ridge;
    ridge.set_tired(killsOf(player, BossConfig::Ridge).used);
    // Added before the land is looked up, so the list is never empty and the timer can tell by it
    // that the client has asked.
    msg::RidgeElem& elem = *ridge.add_elems();
    elem.set_elem_type(BossConfig::getRidge()["list"].at(0)["elemType"].toInt());
    elem.set_tired(crystals(player).used);
    const Land* land = openLand(player, BossConfig::getRidge());
    if (!land) return ridge;
    // Many places share a kind, but each kind is listed once. The set also keeps the order fixed,
    // without which tellNews would see changes where there are none. Type 1 is for things, 2 for
    // beasts.
    std::set<std::pair<int, int>> kinds;
    for (const MapPlace& at : land->map().elems) kinds.insert({1, at.bid});
    for (const MapPlace& at : land->map().mons)
        if (!Bosses::isBoss(at.bid, land->mapId())) kinds.insert({2, at.bid});
    for (const auto& [type, bid] : kinds) {
        const Land::Stock stock = land->stock(bid);
        msg::RidgeEntry& entry = *ridge.add_list();
        entry.set_type(type);
        entry.set_bid(bid);
        entry.set_map_bid(land->mapId());
        entry.set_num(stock.count);
        entry.set_next_flush(stock.next);
    }
    return ridge;
}

msg::s10922 relicOf(Player& player) {
    msg::s10922 relic;
    relic.set_type(1);
    relic.set_rest_enter_times(relicEntries(player).left());
    relic.set_rest_kill_times(killsOf(player, BossConfig::Relic).left());
    const Land* land = openLand(player, BossConfig::getRelic());
    for (const Value& target : BossConfig::getRelic()["list"].items()) {
        msg::RelicCount& count = *relic.add_info_list();
        // The entry has already been added, so the types count from 1 in the order of the table.
        count.set_type(relic.info_list_size());
        // Without an open map the entry stays in the list, with no number set.
        if (land) count.set_num(land->stock(target["bid"].toInt()).count);
    }
    return relic;
}

template <class Message> void tellNews(Player& player, Message& told, Message now) {
    // Compares the messages byte by byte, so the timer may build a new one every second and still
    // send nothing while all is as before.
    if (now.SerializeAsString() == told.SerializeAsString()) return;
    player.send(now);
    told = std::move(now);
}

// --- The stay on a boss map

void tellAnger(Player& player, int remark = 0) {
    const auto& hunt = player.state<msg::KeptHunt>();
    if (hunt.countdown()) remark = kRemarks;
    msg::s10905 news;
    news.set_anger_point(hunt.anger());
    news.set_time(hunt.countdown());
    // The ids of the remarks follow that of the map: the map's number plus 1, 2 or 3.
    if (remark) news.set_msg_id(placeOf(player).map + remark);
    player.send(news);
}

void addAnger(Player& player, int more) {
    auto& hunt = player.state<msg::KeptHunt>();
    const int most = BossConfig::getMisc()["hellAngerMax"].toInt(), before = hunt.anger();
    // slain() calls this on every map, so the others are turned away here. At full anger nothing
    // more happens, which keeps the countdown from starting again.
    if (!isAngry(placeOf(player).map) || before >= most) return;
    hunt.set_anger(std::min(before + more, most));
    if (hunt.anger() == most) hunt.set_countdown(player.practice().time());
    const int remark = kRemarks * hunt.anger() / most;
    // A remark goes out when a new third is reached. With a maximum of 100, going from 30 to 40
    // gives 3 * 40 / 100 = 1 against 0 before, so the first one is sent; from 40 to 50 gives 1
    // both times, and none is.
    tellAnger(player, remark > kRemarks * before / most ? remark : 0);
}

void stay(Player& player) {
    auto& hunt = player.state<msg::KeptHunt>();
    const int64_t now = player.practice().time();
    if (!isAngry(placeOf(player).map)) return;
    // One point a minute. goTo sets grown to the time of entry, so the first comes after a full
    // minute.
    if (now >= hunt.grown() + 60) {
        hunt.set_grown(now);
        addAnger(player, 1);
    }
    const Value& misc = BossConfig::getMisc();
    // The role is led out once both spans of the table and the grace are over. If they were 30 and
    // 10 seconds and the countdown began at 1000, that would be at 1043.
    if (hunt.countdown() && now >= hunt.countdown() + misc["hellAngerSec"].toInt() + misc["hellQuitSec"].toInt() + kGrace)
        Bosses::leave(player);
}

// Why the role may not enter. Nothing: it may, and has paid for it.
std::string enter(Player& player, int map) {
    RoleRecord& role = RoleRecord::of(player);
    const int lev = MapConfig::getMapById(map)["lev"].toInt(), vip = vipLevOf(player);
    if (!Bosses::isClosed(map)) return "请自行前往该地图";
    if (role.isDead()) return "复活后才能前往";
    if (placeOf(player).copy > 0) return "请先离开副本";
    if (role.base().lev() < lev) return fill("达到%d级后才能进入", lev);
    const BossConfig::Kind kind = kindOfMap(map);
    if (kind == BossConfig::Home) {
        const Value& floor = BossConfig::getFloor(BossConfig::getFloorByMap(map));
        if (vip < floor["vipOpenLv"].toInt()) return fill("VIP%d及以上才能进入", floor["vipOpenLv"].toInt());
        // From vipFreeLv on entry is free, and the payment is not even tried; below it the floor's
        // price in gold is taken here.
        if (vip < floor["vipFreeLv"].toInt() && !role.pay(kGold, floor["gold"].toInt())) return "元宝不足";
    }
    // Other kinds have no limit of entries. A Home floor is already paid for at this point.
    if (kind != BossConfig::Hell && kind != BossConfig::Relic) return "";
    const Limit entries = kind == BossConfig::Hell ? hellEntries(player) : relicEntries(player);
    if (!entries.left()) return "今日挑战次数已用完";
    if (kind == BossConfig::Relic) {
        const Value& misc = BossConfig::getMisc();
        int tickets = 0;
        // Each band holds the first and last entry of the day that it covers, and the tickets for
        // them. With one entry used, the second is asked for, and a band from 2 to 3 fits: 2 <= 2
        // and 1 < 3. Without a fitting band no tickets are needed.
        for (const Value& band : misc["relicItemNum"].items())
            if (band.at(0).toInt() <= entries.used + 1 && entries.used < band.at(1).toInt()) tickets = band.at(2).toInt();
        if (!role.pays(misc["relicItem"].toInt(), tickets, misc["relicItemGold"].toInt())) return "门票和元宝不足";
    }
    // Counted only after the payment has succeeded.
    ++entries.used;
    return "";
}

void arrive(Player& player) {
    // Taken and cleared in one step, so the answer goes out once. If the role has ended up on
    // another map, the goal is dropped without an answer.
    const Goal goal = std::exchange(player.state<Goal>(), {});
    if (goal.map != placeOf(player).map) return;
    msg::s10904 answer;
    answer.set_map_bid(goal.map);
    answer.set_mon_bid(goal.boss);
    player.send(answer);
}

}  // namespace

// --- The bosses

bool Bosses::isBoss(int monBid, int map) { return std::ranges::count(BossConfig::getMapBosses(map)["boss"].items(), Value(monBid)) > 0; }
// A boss whose time has passed still counts as slain until live() or a card clears cd through
// bringBack.
bool Bosses::isAlive(Practice& practice, int monBid) { return !stateOf(practice, monBid).cd(); }
void Bosses::fall(Practice& practice, int monBid, const msg::SceneRole& killer) { fallAt(practice, monBid, killer, practice.time()); }

// A boss not yet known gets an empty state on first use, and so counts as alive.
msg::BossStatus& Bosses::stateOf(Practice& practice, int monBid) { return (*practice.state<msg::KeptBosses>().mutable_all())[monBid]; }

void Bosses::follow(Player& player, int monBid, bool isCare) {
    auto& care = *player.state<msg::KeptHunt>().mutable_care();
    // Removed in either case, so that following a boss twice does not list it twice.
    care.erase(std::remove(care.begin(), care.end(), monBid), care.end());
    if (isCare) care.Add(monBid);
}

void Bosses::bringBack(Practice& practice, int monBid) {
    // The kills stay in the list; only the time of return is cleared.
    stateOf(practice, monBid).clear_cd();
    tellState(practice, monBid);
}

// The row is tested first, because kindOfMap needs a map that has bosses.
bool Bosses::isClosed(int map) { return BossConfig::getMapBosses(map) && kindOfMap(map) != BossConfig::World; }

bool Bosses::goTo(Player& player, int map) {
    const Place from = placeOf(player);
    // Who is already there neither pays nor uses up an entry, and the anger stays.
    if (from.map == map) return true;
    if (const std::string why = enter(player, map); !why.empty()) return player.say(why), false;
    auto& hunt = player.state<msg::KeptHunt>();
    // On the way from one closed map to another the place kept earlier stays, so that leaving
    // leads back outside and not into the first of them.
    if (!isClosed(from.map)) keepPlace(hunt, from);
    hunt.clear_anger();
    hunt.clear_countdown();
    hunt.set_grown(player.practice().time());
    return Land::enter(player, map);
}

void Bosses::leave(Player& player) {
    RoleRecord::of(player).wake();
    const Place back = wayBack(player);
    // The way back must be known before Land::enter changes the role's place. If wayBack finds
    // nothing but the present map, the other branch is taken.
    if (back.map != placeOf(player).map) Land::enter(player, back.map, &back.cell);
    else Land::enter(player, 0);
}

// Tries the kept places in turn: before the boss map, before the guild field, before the dungeon.
// If none applies it is the present place, so the result is always usable as a Place.
Place Bosses::wayBack(Player& player) {
    const Place& here = placeOf(player);
    const auto from = [](const auto& kept) { return Place{kept.map(), {kept.x(), kept.y()}}; };
    if (const auto& hunt = player.state<msg::KeptHunt>(); isClosed(here.map) && hunt.map()) return from(hunt);
    if (Fields::isOne(here.map)) return from(player.state<msg::KeptGuildFields>());
    return here.copy > 0 ? from(player.state<msg::KeptDungeons>()) : here;
}

bool Bosses::costsKill(int monBid) { return isOnIsland(monBid) || BossConfig::getBoss(monBid)["tired"].toInt() > 0; }
// Bosses that cost no kill can be hurt without limit; for the others the day's count must have
// something left.
bool Bosses::mayHurt(Player& player, int monBid) { return !costsKill(monBid) || killsOf(player, kindOf(monBid)).left(); }

void Bosses::slain(Player& player, const Land::Beast& beast) {
    const int monBid = beast.look.bid();
    const Value& row = rowOf(monBid);
    // Does nothing on maps without anger.
    addAnger(player, beast.isBoss ? kAngerOfBoss : 1);
    if (costsKill(monBid)) ++killsOf(player, kindOf(monBid)).used;
    if (beast.isBoss) fall(player.practice(), monBid, seenAs(player));
    if (BossConfig::getKind(monBid) == BossConfig::World) {
        Daily::done(player, Daily::Boss);
        earnPoints(player, Aim::Boss);
        countFeat(player, "bosses");
    }
    const msg::s10201& base = RoleRecord::of(player).base();
    // Roles from dropLev on get nothing: with 200, level 199 still does and 200 does not. A row
    // without the value takes a default above the highest level, so every role gets a drop.
    if (row && base.lev() < row["dropLev"].toInt(GameConfig::RoleMaxLev + 1)) {
        std::vector drops{dropOf(monBid, player.practice().time())};
        int forOthers = 0;  // the week's first piece can be sold, or given to the guild's store
        // Items without a career fit everybody. The search ends at the first that fits, so there
        // is at most one such piece besides the one chosen by time.
        for (const Value& bid : row["show"].items())  // and the first piece for the finder's career
            if (const int career = ItemConfig::getCnfItem()[bid.toInt()]["condition"]["career"].toInt(); !career || career == base.career()) {
                drops.push_back(bid.toInt());
                constexpr int64_t kWeek = 7 * 86400;
                // Blocks of seven days counted from time 0, not from a Monday: 1209600 is the
                // first second of week 2.
                const auto week = static_cast<int>(player.practice().time() / kWeek);
                int& last = (*player.state<msg::KeptCounts>().mutable_times())["bossPiece"];
                // Stores this week and compares the one before, so only the first such piece in a
                // week is passed on as sellable.
                if (std::exchange(last, week) != week) forOthers = bid.toInt();
                break;
            }
        Land::of(player).drop({beast.look.x(), beast.look.y()}, drops, &player, forOthers);
    }
    for (const Value& floor : BossConfig::getFloors())
        if (floor["mon"].toInt() == monBid) RoleRecord::of(player).addAsset(kCoinBind, kCoins * beast.look.lev());
}

bool Bosses::mayCollect(Player& player) {
    // The limit holds on the ridge alone; elsewhere the first test already allows it.
    if (kindOfMap(placeOf(player).map) != BossConfig::Ridge || crystals(player).left()) return true;
    player.say("今日采集次数已用完");
    return false;
}

void Bosses::collected(Player& player) {
    const BossConfig::Kind kind = kindOfMap(placeOf(player).map);
    if (kind == BossConfig::Ridge)
        RoleRecord::of(player).gain(
            {itemOf(kCrystals[static_cast<size_t>(++crystals(player).used) % std::size(kCrystals)], 1), itemOf(kDragonSoul, 1)});
    if (kind == BossConfig::Relic) RoleRecord::of(player).gain({itemOf(kRelicCrystal, 1)});
}

std::string Bosses::payForPrivate(Player& player) {
    const Value& misc = BossConfig::getMisc();
    RoleRecord& role = RoleRecord::of(player);
    if (role.base().vip_lv() < misc["privateEnterVip"].toInt()) return fill("VIP%d及以上才能挑战", misc["privateEnterVip"].toInt());
    int& entries = player.timesToday("privateBoss");
    // The entries used so far serve as index, so the day's first entry takes row 0 of both tables.
    const Value& tickets = misc["privateEnterItem"].at(static_cast<size_t>(entries));
    const int count = tickets.at(2).toInt(), gold = misc["privateEnterGold"].at(static_cast<size_t>(entries)).at(1).toInt();
    // The table has the gold for the whole entry, while pays() is given a price for one ticket:
    // 100 gold for 3 tickets makes 33, rounded down. A count of 0 is divided by 1 instead.
    if (!role.pays(tickets.at(1).toInt(), count, gold / std::max(count, 1))) return "挑战令和元宝不足";
    ++entries;
    return "";
}

// Everything from the first list, and one item from the second, chosen by the time. An empty
// second list is skipped, as there would be nothing to divide by.
std::vector<int> Bosses::dropsOfPrivate(Player& player, int monBid) {
    std::vector<int> drops;
    const Value& boss = GetConfig("boss")["privateBoss"][monBid];
    for (const Value& item : boss["musrDrop"].items()) drops.push_back(item.toInt());
    if (const auto& rare = boss["drop"].items(); !rare.empty())
        drops.push_back(rare[static_cast<size_t>(player.practice().time()) % rare.size()].toInt());
    return drops;
}

// --- What the client asks for

PRACTICE_AFTER(c10200) {
    if (isAngry(placeOf(player).map)) placeOf(player) = Bosses::wayBack(player);  // who goes offline there must go in anew
    // Besides the shared work of live(), this watches the role's stay and sends what has changed
    // of the lists that its client has opened.
    player.every(1, [&player] {
        live(player.practice());
        stay(player);
        Told& told = player.state<Told>();
        if (told.world.type()) tellNews(player, told.world, worldOf(player));
        if (told.ridge.elems_size()) tellNews(player, told.ridge, ridgeOf(player));
        if (told.relic.type()) tellNews(player, told.relic, relicOf(player));
    });
}

PRACTICE(c10903) { Bosses::follow(player, request.mon_bid(), request.is_care()); }

PRACTICE(c10904) {
    if (request.type()) return Bosses::leave(player);
    // Read before goTo, which changes the place. Who was already there loads no map, so c10302
    // will not come and the answer must go out here.
    const bool isThere = placeOf(player).map == request.map_bid();
    if (!Bosses::goTo(player, request.map_bid())) return;
    player.state<Goal>() = {request.map_bid(), request.mon_bid()};
    if (isThere) arrive(player);
}

// The client has the map.
PRACTICE_AFTER(c10302) {
    if (player.state<Goal>().map) arrive(player);
    if (isAngry(placeOf(player).map)) tellAnger(player);
}

PRACTICE(c10906) {
    // Brings the bosses up to date first, so that none whose time has passed is listed as slain.
    live(player.practice());
    // The answer is a copy: what is kept for the timer stays without the bosses and with type 1,
    // as worldOf builds it, or the next comparison would find a difference.
    msg::s10906 answer = player.state<Told>().world = worldOf(player);
    answer.set_type(0);
    const auto& care = player.state<msg::KeptHunt>().care();
    for (const int monBid : allBosses()) {
        // Refers to the entry in the answer, so the changes below do not reach the state that all
        // players share.
        msg::BossStatus& status = *answer.add_boss() = stateOf(player.practice(), monBid);
        status.set_mon_bid(monBid);
        status.set_status(!status.cd());
        status.set_is_care(std::ranges::count(care, monBid) > 0);
    }
    player.send(answer);
}

// Keeping the answer also starts the timer's news, which from then on compares with it.
PRACTICE(c10919) { player.send(player.state<Told>().ridge = ridgeOf(player)); }
PRACTICE(c10922) { player.send(player.state<Told>().relic = relicOf(player)); }

PRACTICE(c10921) {
    const int map = placeOf(player).map, boss = request.mon_bid();
    if (!BossConfig::isCardFor(request.item_bid(), map) || !Bosses::isBoss(boss, map)) return player.say("此处无法使用");
    if (Bosses::isAlive(player.practice(), boss)) return player.say("该妖王尚未被击败");
    // The card is taken last, when it is certain that it will bring the boss back.
    if (!RoleRecord::of(player).takeItem(request.item_bid(), 1)) return player.say("道具数量不足");
    Bosses::bringBack(player.practice(), boss);
}
