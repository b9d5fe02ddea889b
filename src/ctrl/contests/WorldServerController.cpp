/*
 * Tracks the island bosses, travels between servers and carries out the steps of the plunder. Boss
 * messages are merged into bossMapInfo and _bossList, which other code reaches through hooks. A
 * journey to another server is only noted in journey_ when it is requested; goOn carries out its
 * step after both the server list and the scene have arrived, in whichever order they come.
 * Walking is left to Pathfinding, and what follows on arrival is handed over as a callback.
 */
#include "ctrl/contests/WorldServerController.h"

#include <algorithm>

#include "core/Controller.h"
#include "core/Opening.h"
#include "core/config/BossConfig.h"
#include "core/config/GameConfig.h"
#include "core/config/MapConfig.h"
#include "core/network/Neter.h"
#include "core/pop/ChatLinks.h"
#include "core/pop/SceneExit.h"
#include "core/scene/Pathfinding.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "core/system/TimeUtils.h"
#include "ctrl/events/ActivityController.h"
#include "ctrl/world/BossController.h"
#include "ctrl/world/HangUpController.h"
#include "ctrl/world/SceneController.h"
#include "ctrl/world/SkillBar.h"

using namespace GameConfig;

namespace {

constexpr int kCapital = 10401;  // a map of every server

const Value& misc() { return GetConfig("kfWorld")["misc"]; }

void fight() { HangUpController::getInstance().startHangUp(HangUpType::Attack); }
// The callback runs through Pathfinding; left empty, the walk has no action of its own to follow.
void walkTo(int mapBid, Cell cell, std::function<void()> callback = {}) {
    Pathfinding::getInstance().start({.mapId = mapBid, .x = cell.x, .y = cell.y, .callBack = std::move(callback)});
}
Cell cellOf(int monBid) {
    const Value& xy = WorldServerController::islandBoss(monBid)["xy"];
    return {xy.at(0).toInt(), xy.at(1).toInt()};
}

}  // namespace

// The boss list gets the function that tells the server which bosses the player cares about, so it
// needs to know nothing of the network itself.
WorldServerController::WorldServerController()
    : _bossList([](int monBid, bool isCare) { Neter::send<msg::c12264>([&](auto& r) { r.set_mon_bid(monBid), r.set_is_care(isCare); }); }) {
    on(&WorldServerController::s12260);
    on(&WorldServerController::s12263);
    on(&WorldServerController::s12265);
    on([](const msg::s12261& d) {
        // The server's answer to Go names the map and the cell to walk to, and the hunt starts on
        // arrival. Other ways need no walk.
        if (d.type() == Go) walkTo(d.map_bid(), {d.pos_x(), d.pos_y()}, fight);
    });
    on([this](const msg::s12266& d) {
        // Only the goals named are overwritten; those missing from the message keep their
        // progress.
        for (const msg::PlunderGoal& goal : d.list()) goalList[goal.id()] = goal.proc();
        EventManager::dispatch(EVENT_WORLDSERVER_PLUNDER_GOAL);
    });
    on([this](const msg::s12270& d) {
        _ownSrvId = d.srv_id();
        _curSrvId = d.curr_srv_id();
        _srvList = {d.list().begin(), d.list().end()};
        // Must follow the new _curSrvId, with which goOn decides whether the journey has arrived.
        goOn();
        EventManager::dispatch(EVENT_WORLDSERVER_INFO);
    });
    on(EVENT_SCENE_MODE_CHANGE, [this] {
        journey_.isLoaded = true;
        // Pending steps lead to places in kCapital, so arriving in another scene drops them.
        if (SceneController::getInstance().sceneBid != kCapital) journey_.step = None;
        goOn();
    });

    Hooks::isCanAttackIslandBoss.provide(*this, &WorldServerController::isCanAttackBoss);
    Hooks::islandBosses.provide(*this, [this] { return &_bossList; });
    ChatController::getInstance().onDrop(
        *this, ChatController::WorldServer, [this](const DropRecord& drop) { _dropBroadcastList.add(drop); });
    SceneExit::define(*this, SceneMode::bossisland, [this] { c12261(Leave); });
    // A link from the chat only leads to the boss; with false, no fight starts on arrival when he
    // is on the present map.
    ChatLinks::define(*this, ChatEvent::bossisland, [this](const ChatLink& link) { goToBoss(static_cast<int>(link.number(0)), false); });
}

// --- The islands

const Value& WorldServerController::islandBoss(int monBid) { return GetConfig("kfWorld")["islandBoss"][monBid]; }

// Takes a full account of each map named. The old island is erased first, or elements and monsters
// no longer listed would linger. Bosses of the configuration that the message leaves out get a
// blank state: with 1, 2 and 3 configured and 1 and 3 told, boss 2 is reset. Maps that aren't
// named stay as they were.
void WorldServerController::s12260(const msg::s12260& d) {
    for (const msg::IslandMap& map : d.map()) {
        bossMapInfo.erase(map.map_bid());
        for (const Value& boss : BossConfig::getMapBosses(map.map_bid())["boss"].items())
            if (!std::ranges::count(map.boss(), boss.toInt(), &msg::IslandBoss::mon_bid)) _bossList.set(boss.toInt(), {});
        take(map, true);
    }
    EventManager::dispatch(EVENT_WORLDSERVER_BOSS_INFO);
}

void WorldServerController::s12263(const msg::s12263& d) {
    enum { Elems = 1, Mons, Bosses };
    // Each map is copied so that the parts the type doesn't speak of can be cleared. Type 2, for
    // instance, leaves only the monsters, and take then doesn't touch elements or bosses.
    for (msg::IslandMap map : d.map()) {
        if (d.type() != Elems) map.clear_elem();
        if (d.type() != Mons) map.clear_mon();
        if (d.type() != Bosses) map.clear_boss();
        take(map, false);
    }
    EventManager::dispatch(EVENT_WORLDSERVER_BOSS_UPDATE);
}

// Merges one map into the stored island, creating it if need be. Only s12260 tells whether a boss
// is cared for; for an update from s12263 the known mark is carried over, since the new state
// replaces the old one whole and would lose it.
void WorldServerController::take(const msg::IslandMap& map, bool tellsCare) {
    Island& island = bossMapInfo[map.map_bid()];
    for (const msg::IslandElem& elem : map.elem()) island.elem[elem.elem_bid()] = {elem.num(), elem.cd()};
    for (const msg::IslandMon& mon : map.mon()) island.mon[mon.mon_bid()] = {mon.num(), mon.cd()};
    for (const msg::IslandBoss& boss : map.boss()) {
        BossState state{.isAlive = boss.is_alive() != 0,
            .cd = boss.cd(),
            .isCare = tellsCare ? boss.is_care() == 1 : _bossList.get(boss.mon_bid()).isCare};
        for (const msg::BossKill& kill : boss.kill_list()) state.kill.push_back({kill.time(), kill.name()});
        _bossList.set(boss.mon_bid(), std::move(state));
    }
}

// Bosses that don't belong to the islands aren't limited here. For the others the tiredness must
// be below the maximum: with a maximum of 5, 4 still allows the attack and 5 doesn't.
bool WorldServerController::isCanAttackBoss(int monBid) {
    return !islandBoss(monBid) || BossController::getInstance()._ridgeTired < BossConfig::getMisc()["ancientMaxTired"].toInt();
}

// On the present map the role simply walks. Elsewhere the server is asked first, and the listener
// of s12261 walks on and fights whatever `fights` says.
void WorldServerController::goToBoss(int monBid, bool fights) {
    const int mapBid = islandBoss(monBid)["mapBid"].toInt();
    if (!mapBid) return;  // another player has written the link
    if (mapBid == SceneController::getInstance().sceneBid) walkTo(mapBid, cellOf(monBid), fights ? fight : std::function<void()>());
    else c12261(Go, mapBid, cellOf(monBid), monBid);
}

void WorldServerController::c12261(Way type, int mapBid, Cell at, int monBid) {
    Neter::send<msg::c12261>(
        [&](auto& r) { r.set_type(type), r.set_map_bid(mapBid), r.set_pos_x(at.x), r.set_pos_y(at.y), r.set_mon_bid(monBid); });
}

// --- The servers

std::string WorldServerController::nextUpdate() {
    // Adds the remaining time of the activity to the server's time, counting a negative rest as 0:
    // at 1000 with 600 left it formats 1600, with -1 left it formats 1000.
    return TimeUtils::convertTimeStampToCNDateStr7(
        GM::getCurServerTime() + std::max<int64_t>(ActivityController::getInstance().getActivityTime(ActivityIconId::worldServer), 0));
}

// Notes the step and its destination before asking, replacing any journey still pending. For a way
// other than Go the destination is the own server, whatever srvId is sent, because goOn compares
// it with _curSrvId.
void WorldServerController::c12271(Way type, const std::string& srvId, Step then) {
    journey_ = {then, type == Go ? srvId : _ownSrvId};
    Neter::send<msg::c12271>([&](auto& r) { r.set_type(type), r.set_srv_id(srvId); });
}

// At home the step is carried out at once; otherwise it waits in journey_ until the return has
// ended.
void WorldServerController::atHome(Step step) {
    if (isHome()) carryOut(step);
    else c12271(Leave, "0", step);
}

// Only where that journey leads, and during the plunder: one that was refused is forgotten with the next.
void WorldServerController::goOn() {
    // Called from both s12270 and the scene change. Whichever comes first finds a condition unmet
    // and leaves the step for the other.
    if (!journey_.step || !journey_.isLoaded || _curSrvId != journey_.srvId) return;
    // The step is taken out before the plunder is checked, so it is used up even if the plunder
    // isn't running and can't start later by surprise.
    const Step step = std::exchange(journey_.step, None);
    if (isOn(ActivityIconId::plunder)) carryOut(step);
}

// Leads to the NPC for commitMed, and to the element for the other steps. A place missing from the
// map configuration ends it without a walk.
void WorldServerController::carryOut(Step step) {
    const int type = step == commitMed ? ObjectType::NPC : ObjectType::ELEM, elem = misc()["kf_attack_dan_elem"].toInt();
    const int bid = step == commitMed ? misc()["kf_attack_up_item_npc"].toInt() : elem;
    const MapPlace* at = MapConfig::getMapObjByBid(kCapital, type, bid);
    if (!at) return;
    Pathfinding::Goal goal{.mapId = kCapital, .type = type, .bid = bid, .x = at->x, .y = at->y, .canFly = true};
    // Keeps the coordinates but drops the element as a target, so the role just goes to the spot.
    if (step == protectMed) goal.type = goal.bid = 0;
    // Collecting starts on arrival only while plunders are left; without any, the role still walks
    // there.
    if (step == findMed && getInstance().plundersLeft() > 0)
        goal.callBack = [elem] { HangUpController::getInstance().startHangUp(HangUpType::TaskCollect, HangUpController::Task{elem, 1}); };
    Pathfinding::getInstance().start(std::move(goal));
}

// --- The plunder

bool WorldServerController::isOn(int activity) {
    // Both are needed: an activity that is marked as running but has no time left counts as over.
    const auto& schedule = ActivityController::getInstance();
    return schedule.getActivityState(activity) == ActivityController::Running && schedule.getActivityTime(activity) > 0;
}

// The plunders done are read as progress of a goal that s12266 brings: a limit of 10 and a
// progress of 4 leave 6.
int WorldServerController::plundersLeft() const {
    constexpr int kPlunders = 3;  // a goal
    return misc()["kf_attack_dan_limit_cnt"].toInt() - goal(kPlunders);
}

// Goes through the elixirs in the order of the configuration and gives the first one in the bag,
// or 0 if there is none.
int WorldServerController::heldElixir() {
    const auto& elixirs = misc()["kf_attack_dan_bids"].items();
    const auto held = std::ranges::find_if(elixirs, [](const Value& bid) { return Hooks::bagItemNum(bid.toInt()) > 0; });
    return held == elixirs.end() ? 0 : held->toInt();
}

// The pointer leads into serverList and is lost when s12265 assigns a new list, so it shouldn't be
// stored. An unknown server gives null.
const msg::PlunderServer* WorldServerController::serverOf(const std::string& srvId) const {
    const auto found = std::ranges::find(serverList, srvId, &msg::PlunderServer::srv_id);
    return found == serverList.end() ? nullptr : &*found;
}

void WorldServerController::s12265(const msg::s12265& d) {
    // Type 0 brings the whole list. Other types overwrite the servers already known, each in its
    // place, and don't add new ones.
    if (!d.type()) return serverList.assign(d.list().begin(), d.list().end());
    for (const msg::PlunderServer& server : d.list())
        std::ranges::replace_if(
            serverList, [&](const msg::PlunderServer& one) { return one.srv_id() == server.srv_id(); }, server);
    EventManager::dispatch(EVENT_WORLDSERVER_PLUNDER_SERVER);
}

void WorldServerController::c12260() { Neter::send<msg::c12260>(); }
void WorldServerController::c12265() { Neter::send<msg::c12265>(); }
void WorldServerController::c12266() { Neter::send<msg::c12266>(); }
void WorldServerController::c12267(int itemBid) {
    Neter::send<msg::c12267>([&](auto& r) { r.set_item_bid(itemBid); });
}
void WorldServerController::c12270() { Neter::send<msg::c12270>(); }

CONTROLLER(WorldServerController)

ACTIVITY(ActivityIconId::worldServer, WorldServerController, c12260)
ACTIVITY(ActivityIconId::worldServer, WorldServerController, c12265)
ACTIVITY(ActivityIconId::worldServer, WorldServerController, c12266)
ACTIVITY(ActivityIconId::worldServer, WorldServerController, c12270)

// A journey may have ended while the connection was lost.
OPENING(WorldServerController, c12260)
OPENING(WorldServerController, c12265)
OPENING(WorldServerController, c12266)
OPENING(WorldServerController, c12270)
