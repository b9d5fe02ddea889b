/*
 * Leads the role to a goal, over several maps if need be, one leg at a time. start() stores the
 * goal and goOn() chooses the next leg: a walk to the goal, a walk to a portal, or a flight. A
 * change of scene comes back through receive302Callback(), which ends a flight or calls goOn() for
 * the next leg, while watch() takes up a walk that has come to a halt. arrived() and stop() end
 * the search. flyShoes() uses the same flight without a goal.
 */
#include "core/system/Pathfinding.h"

#include "core/config/GameConfig.h"
#include "core/config/MapConfig.h"
#include "core/config/ObjectsConfig.h"
#include "core/figure/Role.h"
#include "core/pop/MainUI.h"
#include "core/system/EntityManager.h"
#include "core/system/FrameAnimator.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "ctrl/SceneController.h"
#include "scenes/MainScene.h"

namespace ObjectType = GameConfig::ObjectType;

namespace {

constexpr double kProtect = 0.5, kLook = 0.5;              // seconds
// With a look every half second, a standing role sets out again after 1.5 seconds and the search
// is given up after 6.
constexpr int kRetry = 3, kGiveUp = 12;                    // looks that find the role standing
constexpr int kArrivalEffect = 8210;

std::optional<Cell> portalTo(int mapId, int nextMap) {
    if (const MapData* map = MapConfig::getMapGridDataById(mapId))
        for (const MapPlace& place : map->elems)
            if (const auto* row = ObjectsConfig::getConfigByBid<ElemRow>(place.bid); row && row->type == GameConfig::ElemType::Passageway && row->mapBid == nextMap)
                return Cell{place.x, place.y};
    return {};
}

SceneObject* objectOf(const Pathfinding::Goal& goal) {
    auto& entities = EntityManager::getInstance();
    if (!goal.type) return nullptr;
    // The id names one object; the bid helps out when there is no id or nothing is found by it.
    SceneObject* object = goal.id ? entities.getObjectById(goal.type, goal.id) : nullptr;
    return object || !goal.bid ? object : entities.getObjectByBid(goal.type, goal.bid);
}

// Where the goal stands: as it is seen, as the caller says, or as the tables have it.
std::optional<Cell> placeOf(const Pathfinding::Goal& goal, bool isHere) {
    if (isHere)
        if (SceneObject* object = objectOf(goal)) return object->getGridPos();
    // A negative x or y leaves the place to the tables.
    if (goal.x >= 0 && goal.y >= 0) return Cell{goal.x, goal.y};
    const char* table = goal.type == ObjectType::MONSTER ? "monPos" : goal.type == ObjectType::NPC ? "npcPos" : "elemPos";
    // The row holds map, x and y: {1001, 40, 25} gives cell 40, 25 for a goal on map 1001 and
    // nothing for a goal on another map.
    const Value& pos = GetConfig(table)[goal.bid]["pos"];
    if (!goal.type || pos.at(0).toInt() != goal.mapId) return {};
    return Cell{pos.at(1).toInt(), pos.at(2).toInt()};
}

}  // namespace

Pathfinding::Pathfinding() : routes_(GetConfig("mapLink")) {}

void Pathfinding::start(Goal goal) {
    stop();
    if (!goal.mapId) goal.mapId = SceneController::getInstance().sceneBid;
    if (goal.range <= 0 && goal.type) goal.range = static_cast<float>(GM::getObjRange(goal.type));
    goal_ = std::move(goal);
    finding_ = true;
    idle_ = 0;
    protect_ = after(kProtect, [] {});
    // Timer and effect come before goOn(): a role that is already there arrives within that call,
    // and stop() must find both to end them.
    watch_ = every(kLook, [this](double) { watch(); });
    showEffect(true);
    goOn();
}

void Pathfinding::stop(bool stands) {
    // The end of a walk compares its own leg with this number, so a walk still under way can no
    // longer report an arrival.
    ++leg_;
    flight_ = {};
    TimerTool::remove(protect_);
    TimerTool::remove(watch_);
    if (std::exchange(finding_, false)) showEffect(false);
    goal_ = {};
    if (Role* role = GetRole(); role && stands) role->stand();
}

void Pathfinding::hideFindingEffect() { stop(); }

void Pathfinding::goOn() {
    ++leg_;
    int here = SceneController::getInstance().sceneBid;
    bool isHere = here == goal_.mapId;
    std::optional<Cell> place = placeOf(goal_, isHere);
    if (goal_.canFly && goal_.isTaskFly && place) {
        // Cleared before the flight, or goOn() would fly again after each landing.
        goal_.isTaskFly = false;                           // the rest is a few steps
        return fly(*place, goal_.mapId, false, [this] { goOn(); });
    }
    if (isHere) {
        // Without a place the search ends only if the map's objects have been asked for; until
        // then it waits for receive302Callback().
        if (place) walkTo(*place, goal_.range, false);
        else if (SceneController::getInstance().isElemAndNpcRequest()) stop();       // it is not on this map
        return;
    }
    std::vector<int> way = routes_.find(here, goal_.mapId);
    // The route starts with the present map: for {1001, 1002, 1005} the portal to 1002 is sought,
    // and the next scene asks for a new route.
    if (std::optional<Cell> portal = way.size() > 1 ? portalTo(here, way[1]) : std::nullopt) return walkTo(*portal, 0, true);
    if (!goal_.canFly) return stop();
    fly(place.value_or(Cell{0, 0}), goal_.mapId, false, [this] { goOn(); });
}

void Pathfinding::walkTo(Cell cell, float range, bool isPortal) {
    Role* role = GetRole();
    if (!role) return;                                     // the next scene goes on
    // A portal's range of 0 counts as 1.5 in this test, while targetMove() gets the range
    // unchanged.
    auto isThere = [cell, range](Role& r) { return MapPoint::isPosEqualInRange(r.getGridPos(), cell, std::max(range, 1.5f)); };
    // Whoever ends a move on a portal passes it.
    if (isThere(*role)) return isPortal ? role->moveEndCall() : arrived();
    // The walk can outlast this object or its leg, and can end short of the cell, so all three are
    // checked. After a portal the next scene goes on.
    role->targetMove({cell, range, [self = Weak<Pathfinding>(this), leg = leg_, isThere, isPortal] {
        Role* walker = GetRole();
        if (self && self->leg_ == leg && walker && isThere(*walker) && !isPortal) self->arrived();
    }});
}

void Pathfinding::arrived() {
    SceneObject* object = objectOf(goal_);
    bool isNpc = goal_.type == ObjectType::NPC, collects = goal_.type == ObjectType::ELEM && !goal_.callBack;
    // Looks 3 and 6 of a standing role lead here again in vain; at look 9 the sum is 12, no longer
    // below kGiveUp, and the search ends without the object.
    if (collects && !object && idle_ + kRetry < kGiveUp) return;       // it is still to be placed: watch() comes back to it
    // Taken out first, because stop() clears goal_. The search is over before the callback runs,
    // so the callback may start a new one.
    Goal goal = std::move(goal_);
    stop();
    if (object && (isNpc || collects)) GetRole()->moveToElement(object);
    else if (const SceneVo* npc = isNpc ? EntityManager::getInstance().getNpcDataByBid(goal.bid) : nullptr) GetMainScene()->showNpcView(npc->id, npc->bid, nullptr);
    if (goal.callBack) goal.callBack();
}

// A walk may be refused (a spell binds the role), put off (it strikes) or broken (a gate closes): it is taken up again.
void Pathfinding::watch() {
    Role* role = GetRole();
    if (!role || !SceneController::getInstance().isElemAndNpcRequest()) return;      // between two maps
    // A flight under way is not asked for again, but its looks count too: if the role just stands,
    // the twelfth drops the flight with the search.
    if (role->isMoving() || role->isDoingAttack() || role->isDoingJump()) idle_ = 0;
    else if (++idle_ >= kGiveUp) stop();
    else if (idle_ % kRetry == 0 && !flight_.mapId) goOn();
}

void Pathfinding::showEffect(bool shown) { EventManager::dispatch(EVENT_MAINUI_EFFECT_MANAGE, {GameConfig::MainUiEffectOrder::FindWay, shown}); }

void Pathfinding::flyShoes(int x, int y, int mapId, int kind, std::function<void()> callback) {
    stop();
    fly({x, y}, mapId, kind == Travel, std::move(callback));
}

void Pathfinding::fly(Cell cell, int mapId, bool isFree, std::function<void()> callback) {
    flight_ = {mapId, std::move(callback)};
    SceneController::getInstance().c10329(cell, mapId, isFree);
}

void Pathfinding::flyCallback() {
    if (!flight_.mapId || SceneController::getInstance().sceneBid != flight_.mapId) return;      // the new scene is still to come
    // Emptied before the call, since the callback may begin another flight, which must not be
    // wiped.
    Flight flight = std::exchange(flight_, {});
    if (flight.callback) flight.callback();
}

void Pathfinding::reset() { stop(); }

void Pathfinding::receive302Callback() {
    if (std::exchange(arrives_, false)) flyEffect();
    if (flight_.mapId) flyCallback();
    else if (finding_) goOn();
}

void Pathfinding::flyEffect() {
    Role* role = GetRole();
    // While this is set, receive302Callback() calls the effect again, until role and map are both
    // there.
    arrives_ = !role || !SceneController::getInstance().isElemAndNpcRequest();      // it is not yet on its new map
    if (arrives_) return;
    auto effect = FrameAnimator::create(kArrivalEffect);
    effect->play({.loop = 0, .removeSelf = true});
    role->addEffect(std::move(effect));
}
