/*
 * Keeps what the server tells about field bosses and the role's limits on them, and brings the
 * role to the bosses. Answers update the stored lists and counters first and then raise an event,
 * so listeners read the new state. A way to another map takes two steps: c10904 asks to enter, and
 * s10904 walks on once the role is in. Chat links and hooks lead into the same ways, after checks
 * of map, floor and VIP level. The red dot for private bosses is worked out anew when dungeon
 * counts or the bag change.
 */
#include "ctrl/world/BossController.h"

#include <algorithm>

#include "core/Controller.h"
#include "core/Opening.h"
#include "core/config/BossConfig.h"
#include "core/config/GameConfig.h"
#include "core/config/VipConfig.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "core/pop/MainUI.h"
#include "core/pop/SceneExit.h"
#include "core/pop/SysDialogNewBox.h"
#include "core/pop/UIManager.h"
#include "core/scene/Pathfinding.h"
#include "core/system/Language.h"
#include "core/system/PublicFunction.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/role/VipController.h"
#include "ctrl/world/DungController.h"
#include "ctrl/world/HangUpController.h"
#include "ctrl/world/MapController.h"
#include "ctrl/world/SceneController.h"
#include "ctrl/world/SkillBar.h"

using namespace GameConfig;

namespace {

constexpr int kBossUi = 316, kRechargeUi = 303, kVipTab = 4, kRedTips = 165;
constexpr int kVipTooLow = 31602, kPayForFloor = 31603;  // notices

bool isOn(int mapBid) { return SceneController::getInstance().sceneBid == mapBid; }

void walkTo(int mapBid, Cell cell, int monBid = 0, bool canFly = false) {
    Pathfinding::Goal goal{.mapId = mapBid, .x = cell.x, .y = cell.y, .canFly = canFly};
    // With a monster the goal names it and automatic attack starts on arrival. Without one the
    // role just walks to the cell and stops there.
    if (monBid) {
        goal.type = ObjectType::MONSTER;
        goal.bid = monBid;
        goal.callBack = [] { HangUpController::getInstance().startHangUp(HangUpType::Attack); };
    }
    Pathfinding::getInstance().start(std::move(goal));
}

}  // namespace

// The boss list is given the function that reports a change of care to the server, so it needs no
// knowledge of messages itself.
BossController::BossController()
    : _bossList([](int monBid, bool isCare) { Neter::send<msg::c10903>([&](auto& r) { r.set_mon_bid(monBid), r.set_is_care(isCare); }); }) {
    on(&BossController::s10904);
    on([](const msg::s10905& d) { EventManager::dispatch(EVENT_WORLD_BOSS_ANGER_UPDATE, d); });
    on(&BossController::s10906);
    on(&BossController::s10907);
    on(&BossController::s10919);
    on(&BossController::s10922);
    // The counters are asked for again from the server at this event and not reset here, so the
    // stored values stay until the answers come.
    on(EVENT_IN_THE_SMALL_HOURS_24, [this] { c10919(), c10906(), c10922(); });
    // The dot depends on the entries left and on the tickets in the bag, so either change has to
    // bring a new check.
    on(EVENT_DUNG_COUNT, &BossController::checkPrivateBossRed);
    on(EVENT_ROLE_BAG_CHANGE_DELAY, &BossController::checkPrivateBossRed);

    Hooks::isCanAttackBoss.provide(*this, [this](int monBid) { return isCanAttackBoss(monBid); });
    // A living boss gives 0, whatever time is still stored with it.
    Hooks::bossReviveTime.provide(*this, [this](int monBid) { return _bossList.get(monBid).isAlive ? 0 : _bossList.get(monBid).cd; });
    ChatController::getInstance().onDrop(
        *this, ChatController::FieldBosses, [this](const DropRecord& drop) { _dropBroadcastList.add(drop); });
    // Both kinds of boss map are left in the same way, by a Leave request to the server.
    for (const int mode : {SceneMode::worldboss, SceneMode::normalboss}) SceneExit::define(*this, mode, [this] { c10904(Leave); });
    defineLinks();
}

// --- What the server tells

void BossController::s10906(const msg::s10906& d) {
    enum { All = 0 };
    if (d.type() == All) {
        // A full answer rebuilds the counts per map, while the bosses are overwritten one by one.
        // The other types bring just the tiredness and the counts they list.
        _mapCountList.clear();
        for (const msg::BossStatus& boss : d.boss()) {
            BossState state{.isAlive = boss.status() != 0, .cd = boss.cd(), .isCare = boss.is_care() == 1};
            for (const msg::BossKill& kill : boss.kill()) state.kill.push_back({kill.time(), kill.name()});
            // Latest kill first. s10907 relies on this order when it puts a new kill at the front.
            std::ranges::sort(state.kill, std::ranges::greater(), &BossState::Kill::time);
            _bossList.set(boss.mon_bid(), std::move(state));
        }
    } else if (d.tired() > _tired) Message::showMsg(Language::get("boss", 8));
    _tired = d.tired();
    for (const msg::BossMapCount& map : d.list()) _mapCountList[map.map_bid()] = map.cnt();
    if (d.type() == All) EventManager::dispatch(EVENT_WORLD_BOSS_LIST);
    else EventManager::dispatch(EVENT_WORLD_BOSS_TIRED);
}

void BossController::s10907(const msg::s10907& d) {
    // Starts from the stored state, because this message doesn't carry the care mark or the older
    // kills; a fresh state would lose both.
    BossState state = _bossList.get(d.mon_bid());
    state.isAlive = d.status() != 0;
    state.cd = d.cd();
    // Put at the front, which keeps the latest kill first without sorting again. A boss that comes
    // back to life adds no kill.
    if (!state.isAlive) state.kill.insert(state.kill.begin(), {d.time(), d.name()});
    _bossList.set(d.mon_bid(), std::move(state));
    EventManager::dispatch(EVENT_WORLD_BOSS_UPDATE, d.mon_bid());
}

void BossController::s10919(const msg::s10919& d) {
    enum { All = 0, Crystals = 2, Strength = 3 };
    // Entries are merged by type and number in every case, so a partial answer leaves the others
    // as they were.
    for (const msg::RidgeEntry& entry : d.list()) _ridgeList[{entry.type(), entry.bid()}] = entry;
    if (d.type() == All) elemTired.clear();
    // The other fields are read just for the types that they belong to. Taking them from any
    // message would overwrite good values with whatever an unrelated answer holds there.
    if (d.type() == All || d.type() == Crystals)
        for (const msg::RidgeElem& elem : d.elems()) elemTired[elem.elem_type()] = elem.tired();
    if (d.type() == All || d.type() == Strength) _ridgeTired = d.tired();
    EventManager::dispatch(EVENT_BOSS_BIDGE_INFO, d);
}

void BossController::s10922(const msg::s10922& d) {
    // All is 1 here, unlike the 0 of s10906 and s10919, so these local numbers must not be shared
    // between the handlers.
    enum { All = 1, Targets = 2, Entries = 3, Kills = 4 };
    // Cleared on a full answer alone; a change of targets writes over single entries and keeps the
    // rest.
    if (d.type() == All) elemList.clear();
    if (d.type() == All || d.type() == Targets)
        for (const msg::RelicCount& target : d.info_list()) elemList[target.type()] = target.num();
    if (d.type() == All || d.type() == Entries) enterTimes = d.rest_enter_times();
    if (d.type() == All || d.type() == Kills) bossTimes = d.rest_kill_times();
    EventManager::dispatch(EVENT_BOSS_THREE_INFO, d);
}

void BossController::c10906() { Neter::send<msg::c10906>(); }
void BossController::c10919() { Neter::send<msg::c10919>(); }
void BossController::c10922() { Neter::send<msg::c10922>(); }
void BossController::c10921(int cardBid, int monBid) {
    Neter::send<msg::c10921>([&](auto& r) { r.set_item_bid(cardBid), r.set_mon_bid(monBid); });
}

// --- Ways

void BossController::walkToBoss(int monBid, bool canFly) {
    walkTo(BossConfig::getBoss(monBid)["mapBid"].toInt(), BossConfig::getCell(monBid), monBid, canFly);
}

void BossController::goToBoss(int monBid) {
    const int mapBid = BossConfig::getBoss(monBid)["mapBid"].toInt();
    // On the boss's map the role can set off at once. From elsewhere the monster's number travels
    // with the request, and s10904 walks to it after the entry.
    if (isOn(mapBid)) walkToBoss(monBid);
    else c10904(Enter, mapBid, monBid);
}

void BossController::c10904(Way type, int mapBid, int monBid, std::optional<Cell> enterMovePos) {
    Pathfinding::getInstance().stop(true);  // or it would walk back to where it was going
    // Overwritten at each request, even with nothing, so that a spot from an earlier request can't
    // be used for this one.
    enterMovePos_ = enterMovePos;
    const MapData* map = MapConfig::getMapGridDataById(mapBid);
    // The role enters at the map's first birth place. A map that is unknown or has none, as when
    // no map is given, sends a default place.
    const MapPlace at = map && !map->borns.empty() ? map->borns[0] : MapPlace{};
    Neter::send<msg::c10904>([&](auto& r) { r.set_type(type), r.set_map_bid(mapBid), r.set_x(at.x), r.set_y(at.y), r.set_mon_bid(monBid); });
}

// The role is in, and goes on by itself.
void BossController::s10904(const msg::s10904& d) {
    // Three ways go on from here. Without a monster it is the spot stored by the request; a
    // monster of the boss table has its cell there; another one is sought among the floors by map
    // and number together. If no floor fits, the role stays at the entrance.
    if (d.type() != Enter) return;
    if (!d.mon_bid()) {
        // Taken out as it is read, so the spot serves for one entry.
        if (const auto to = std::exchange(enterMovePos_, {})) walkTo(d.map_bid(), *to);
    } else if (BossConfig::getBoss(d.mon_bid())) walkTo(d.map_bid(), BossConfig::getCell(d.mon_bid()), d.mon_bid());
    else
        for (const Value& floor : BossConfig::getFloors())
            if (floor["mapBid"].toInt() == d.map_bid() && floor["mon"].toInt() == d.mon_bid())
                return walkTo(d.map_bid(), {floor["pos"].at(0).toInt(), floor["pos"].at(1).toInt()}, d.mon_bid());
}

void BossController::defineLinks() {
    ChatLinks::define(*this, ChatEvent::worldboss, [](const ChatLink& link) {
        const int monBid = static_cast<int>(link.number(0));
        const Value& boss = BossConfig::getBoss(monBid);
        // An unknown boss and a feature that is still closed get the same notice. The boss is
        // tested first, so no openId is asked of a missing row.
        if (boss && Hooks::isFunctionOpenById(boss["openId"].toInt())) UIManager::loadUILayer(kBossUi, monBid);
        else Message::showMsg(Language::get("common", 4));
    });
    // Other players write these: they lead nowhere else, and what a way costs is asked for that map.
    ChatLinks::define(*this, ChatEvent::ridgeElem, [this](const ChatLink& link) {
        // The number from the link is just compared. A link that names another map does nothing,
        // and no notice is shown.
        if (const int mapBid = BossConfig::getRidge()["mapBid"].toInt(); link.number(0) == mapBid) c10904(Enter, mapBid);
    });
    ChatLinks::define(*this, ChatEvent::bosshomelink, [this](const ChatLink& link) {
        // The floor is worked out from the map and not read from the link, so the checks for VIP
        // level and price below fit the place that is really entered.
        const int mapBid = static_cast<int>(link.number(0)), floor = BossConfig::getFloorByMap(mapBid);
        const Cell to{static_cast<int>(link.number(1)), static_cast<int>(link.number(2))};
        if (!floor) return;
        // Who is on the floor already has no entry to pay and walks straight to the cell.
        // Otherwise the floor must be open to the VIP level, and then the entry is free or
        // confirmed in a dialog.
        if (isOn(mapBid)) walkTo(mapBid, to);
        else if (isBossFloorVipOpen(floor)) isBossFloorVipEnter(floor, [this, mapBid, to] { c10904(Enter, mapBid, 0, to); });
    });
    Hooks::leadToBossHell.provide(*this, [](int mapBid, int x, int y) {
        // False tells the caller that this map isn't dealt with here. True means that it was,
        // whether the role walks or the tips are to open.
        if (!BossConfig::isHellMap(mapBid)) return false;
        if (isOn(mapBid)) walkTo(mapBid, {x, y});
        else if (auto tips = UIer::create("boss.BossHellTips", Args(0, mapBid, Cell{x, y}))) UIManager::addTipLayer(std::move(tips));
        return true;
    });
}

// --- What the role may do

int BossController::getTired() const { return std::max(0, BossConfig::getMisc()["maxTired"].toInt() - _tired); }
int BossController::getThreeTimes() const {
    // The number of the coming entry: with relicKill at 3 and 2 entries left, one is used up and
    // the result is 2.
    return VipConfig::getVip(VipController::getInstance().getRoleVipLev())["relicKill"].toInt() - enterTimes + 1;
}

std::optional<BossController::Entries> BossController::privateEntries() {
    const auto& dungeons = DungController::getInstance();
    const auto runs = dungeons.runsOf(DungeonRuns::OfType, DungeonType::privateboss);
    // No counts yet gives no value, which callers must tell apart from having no entries left.
    if (!runs) return {};
    const int bought = *dungeons.bought(DungeonRuns::OfType, DungeonType::privateboss);
    // Bought runs are taken off both numbers: 3 left of 5 with 1 bought becomes 2 of 4.
    return Entries{runs->left - bought, runs->most - bought};
}

bool BossController::isCanAttackBoss(int monBid) const {
    // A boss that costs no tiredness can be attacked at any time, whatever its kind. For the
    // others each kind has a counter of its own, and a kind not named below is refused.
    if (BossConfig::getBoss(monBid)["tired"].toInt() <= 0) return true;
    switch (BossConfig::getKind(monBid)) {
        case BossConfig::World: return getTired() > 0;
        // Here the stored value is what has been used up, so it has to be below the limit; the
        // other two cases count what is left.
        case BossConfig::Ridge: return _ridgeTired < BossConfig::getMisc()["ancientMaxTired"].toInt();
        case BossConfig::Relic: return bossTimes > 0;
        default: return false;
    }
}

bool BossController::isBossFloorVipOpen(int floor) {
    const int needed = BossConfig::getFloor(floor)["vipOpenLv"].toInt();
    // A refusal also opens a dialog that leads to recharging, so call this when the player acts
    // and not to colour a button.
    if (VipController::getInstance().getRoleVipLev() >= needed) return true;
    SysDialogNewBox::show(
        {.msgId = kVipTooLow, .params = {std::to_string(needed)}, .callback = [] { UIManager::loadUILayer(kRechargeUi, Tag{kVipTab}); }});
    return false;
}

void BossController::isBossFloorVipEnter(int floor, std::function<void()> callback) {
    const Value& row = BossConfig::getFloor(floor);
    // From the free level on, the callback runs at once, before this returns. Below it the
    // callback goes to the dialog that names the price, and may never run.
    if (VipController::getInstance().getRoleVipLev() >= row["vipFreeLv"].toInt()) callback();
    else
        SysDialogNewBox::show({.msgId = kPayForFloor, .params = {row["gold"].toText(), numToChar(floor)}, .callback = std::move(callback)});
}

const BossStates& BossController::statesOn(int mapBid) const {
    constexpr int kIsland = 10;
    // An empty list that lives as long as the program, so that a reference can be returned even if
    // nobody provides the islands' bosses.
    static const BossStates unknown(nullptr);
    if (BossConfig::getMapBosses(mapBid)["type"].toInt() != kIsland) return _bossList;
    const BossStates* islands = Hooks::islandBosses();
    return islands ? *islands : unknown;
}

bool BossController::isOpenBossRevive(int cardBid) const {
    const int mapBid = SceneController::getInstance().sceneBid;
    const bool worksHere = BossConfig::isCardFor(cardBid, mapBid);
    // The states are held by reference and the choice of list is made once, before the bosses of
    // the map are gone through.
    const auto isDead = [&states = statesOn(mapBid)](const Value& boss) { return !states.get(boss.toInt()).isAlive; };
    // The card has to fit this map and at least one of its bosses has to be dead. The notice below
    // tells which of the two failed: 17 if the card fits, 16 if it doesn't.
    if (worksHere && std::ranges::any_of(BossConfig::getMapBosses(mapBid)["boss"].items(), isDead)) return true;
    Message::showMsg(Language::get("boss", worksHere ? 17 : 16));
    return false;
}

// --- Red dots

void BossController::checkPrivateBossRed() {
    constexpr int kPrivateBosses = 317;  // a feature
    // While the feature is closed the dot is neither lit nor cleared; past this line it is always
    // set one way or the other.
    if (!Hooks::isFunctionOpenById(kPrivateBosses)) return;
    const auto entries = privateEntries();
    const bool isLeft = entries && entries->left > 0 &&
        RoleController::getInstance().roleBaseVo.vip_lv >= BossConfig::getMisc()["privateEnterVip"].toInt();
    // The ticket belongs to the coming entry, so it can be looked up only when the entries are
    // known and one is left.
    const BossConfig::Ticket ticket = isLeft ? BossConfig::getPrivateTicket(entries->next()) : BossConfig::Ticket{};
    // isLeft is asked again because the ticket is empty without it, and an empty one says nothing
    // about what is needed.
    setRedPoint(BossConfig::Private, isLeft && RoleBagController::getInstance().getBagItemNumByBid(ticket.bid) >= ticket.num);
}

void BossController::setRedPoint(int index, bool state) {
    // Several kinds share one dot on the main screen. Clearing one of them leaves it lit as long
    // as another is still true, so the event carries the sum of them and not this state.
    redPointInfo[index] = state;
    EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {kRedTips, std::ranges::any_of(redPointInfo, &std::pair<const int, bool>::second)});
}

CONTROLLER(BossController)
OPENING(BossController, c10906)
OPENING(BossController, c10922)
OPENING(BossController, c10919)
