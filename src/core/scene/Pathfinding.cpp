#include "core/scene/Pathfinding.h"

#include "core/config/GameConfig.h"
#include "core/config/MapConfig.h"
#include "core/config/ObjectsConfig.h"
#include "core/figure/FrameAnimator.h"
#include "core/figure/Role.h"
#include "core/pop/MainUI.h"
#include "core/pop/SceneExit.h"
#include "core/pop/UIManager.h"
#include "core/scene/EntityManager.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "ctrl/world/SceneController.h"
#include "scenes/MainScene.h"

namespace ObjectType = GameConfig::ObjectType;

namespace {

constexpr double kProtect = 0.5, kLook = 0.5;  // seconds
constexpr int kRetry = 3, kGiveUp = 12;  // looks that find the role standing
constexpr int kArrivalEffect = 8210;
constexpr int kWorldMap = 317;  // shows a new map before the role passes to it
constexpr float kAround = 10;  // cells from the place that is known to where the goal may stand

std::optional<Cell> portalTo(int mapId, int nextMap) {
    if (const MapData* map = MapConfig::getMapGridDataById(mapId))
        for (const MapPlace& place : map->elems)
            if (const auto* row = ObjectsConfig::getConfigByBid<ElemRow>(place.bid);
                row && row->type == GameConfig::ElemType::Passageway && row->mapBid == nextMap)
                return Cell{place.x, place.y};
    return {};
}

}  // namespace

Pathfinding::Pathfinding() : routes_(GetConfig("mapLink")) {}

void Pathfinding::start(Goal goal) {
    if (goal.isTaskFly && SceneController::getInstance().isFlying()) return;  // a second tap
    stop();
    if (auto* quests = QuestService::get()) quests->removeCheckAttackTimer();  // of the way before
    if (!goal.mapId) goal.mapId = SceneController::getInstance().sceneBid;
    if (goal.range <= 0 && goal.type) goal.range = static_cast<float>(GM::getObjRange(goal.type));
    goal_ = std::move(goal);
    finding_ = true;
    idle_ = 0;
    protect_ = after(kProtect, [] {});
    watch_ = every(kLook, [this](double) { watch(); });
    showEffect(true);
    goOn();
}

void Pathfinding::stop(bool stands) {
    ++leg_;
    flight_ = {};
    TimerTool::remove(protect_);
    TimerTool::remove(watch_);
    if (std::exchange(finding_, false)) showEffect(false);
    goal_ = {};
    if (Role* role = GetRole(); role && stands) role->stand();
}

void Pathfinding::hideFindingEffect() { showEffect(false); }

// Of several equal ones the one at the place that is known, else any; and then no other one.
SceneObject* Pathfinding::goalObject() {
    if (!goal_.type) return nullptr;
    const auto& entities = EntityManager::getInstance();
    const Cell known{goal_.x, goal_.y};
    const bool isKnown = goal_.x >= 0 && goal_.y >= 0;
    SceneObject* object = goal_.id ? entities.getObjectById(goal_.type, goal_.id) : nullptr;
    if (!object && goal_.bid) object = entities.getObjectByBid(goal_.type, goal_.bid, isKnown ? &known : nullptr);
    if (object && object->id != goal_.id && isKnown && MapPoint::getDistance(object->getGridPos(), known) > kAround) return nullptr;
    if (object) goal_.id = object->id;
    return object;
}

// As it is seen, as the caller says, or as the tables have it.
std::optional<Cell> Pathfinding::goalCell() {
    if (goal_.mapId == SceneController::getInstance().sceneBid)
        if (const SceneObject* object = goalObject()) return object->getGridPos();
    if (goal_.type && (goal_.x < 0 || goal_.y < 0)) {
        const char* table = goal_.type == ObjectType::MONSTER ? "monPos" : goal_.type == ObjectType::NPC ? "npcPos" : "elemPos";
        const Value& pos = GetConfig(table)[goal_.bid]["pos"];
        if (pos.at(0).toInt() != goal_.mapId) return {};
        goal_.x = pos.at(1).toInt();
        goal_.y = pos.at(2).toInt();
    }
    return goal_.x >= 0 && goal_.y >= 0 ? std::optional(Cell{goal_.x, goal_.y}) : std::nullopt;
}

void Pathfinding::goOn() {
    ++leg_;
    int here = SceneController::getInstance().sceneBid;
    bool isHere = here == goal_.mapId;
    const std::optional<Cell> place = goalCell();
    if (goal_.canFly && goal_.isTaskFly && place) {
        goal_.isTaskFly = false;  // the rest is a few steps
        return fly(*place, goal_.mapId, false, [this] { goOn(); });
    }
    if (isHere) {
        if (place) walkTo(*place, goal_.range, false);
        else if (SceneController::getInstance().isElemAndNpcRequest()) stop();  // it is not on this map
        return;
    }
    std::vector<int> way = routes_.find(here, goal_.mapId);
    if (std::optional<Cell> portal = way.size() > 1 ? portalTo(here, way[1]) : std::nullopt) return walkTo(*portal, 0, true);
    if (!goal_.canFly) return stop();
    fly(place.value_or(Cell{0, 0}), goal_.mapId, false, [this] { goOn(); });
}

void Pathfinding::walkTo(Cell cell, float range, bool isPortal) {
    Role* role = GetRole();
    if (!role) return;  // the next scene goes on
    auto isThere = [cell, range](Role& r) { return MapPoint::isPosEqualInRange(r.getGridPos(), cell, std::max(range, 1.5f)); };
    // Whoever ends a move on a portal passes it.
    if (isThere(*role)) return isPortal ? role->moveEndCall() : arrived();
    role->targetMove({cell, range, [self = Weak<Pathfinding>(this), leg = leg_, isThere, isPortal] {
                          Role* walker = GetRole();
                          if (self && self->leg_ == leg && walker && isThere(*walker) && !isPortal) self->arrived();
                      }});
}

void Pathfinding::arrived() {
    SceneObject* object = goalObject();
    bool isNpc = goal_.type == ObjectType::NPC, collects = goal_.type == ObjectType::ELEM && !goal_.callBack;
    if (collects && !object && idle_ + kRetry < kGiveUp) return;  // it is still to be placed: watch() comes back to it
    Goal goal = std::move(goal_);
    stop();
    if (object && (isNpc || collects)) GetRole()->moveToElement(object);
    else if (const SceneVo* npc = isNpc ? EntityManager::getInstance().getNpcDataByBid(goal.bid) : nullptr)
        GetMainScene()->showNpcView(npc->id, npc->bid, nullptr);
    if (goal.callBack) goal.callBack();
}

// A walk may be refused (a spell binds the role), put off (it strikes) or broken (a gate closes): it is taken up again.
void Pathfinding::watch() {
    Role* role = GetRole();
    if (!role || !SceneController::getInstance().isElemAndNpcRequest()) return;  // between two maps
    if (role->isMoving() || role->isDoingAttack() || role->isDoingJump() || UIManager::getRunningUILayer(kWorldMap) || SceneExit::isAsking())
        idle_ = 0;
    else if (++idle_ >= kGiveUp) stop();
    else if (idle_ % kRetry == 0 && !flight_.mapId) goOn();
}

void Pathfinding::showEffect(bool shown) {
    EventManager::dispatch(EVENT_MAINUI_EFFECT_MANAGE, {GameConfig::MainUiEffectOrder::FindWay, shown});
}

void Pathfinding::flyShoes(int x, int y, int mapId, int kind, std::function<void()> callback) {
    if (SceneController::getInstance().isFlying()) return;
    stop();
    fly({x, y}, mapId, kind == Travel, std::move(callback));
}

void Pathfinding::fly(Cell cell, int mapId, bool isFree, std::function<void()> callback) {
    if (SceneController::getInstance().isFlying()) return;  // watch() comes back to it
    flight_ = {mapId, std::move(callback)};
    SceneController::getInstance().c10329(cell, mapId, isFree);
}

void Pathfinding::flyCallback() {
    if (!flight_.mapId || SceneController::getInstance().sceneBid != flight_.mapId) return;  // the new scene is still to come
    Flight flight = std::exchange(flight_, {});
    if (flight.callback) flight.callback();
}

void Pathfinding::reset() { stop(); }

void Pathfinding::receive302Callback() {
    if (std::exchange(arrives_, false)) flyEffect();
    if (flight_.mapId) flyCallback();
    else if (finding_) {
        showEffect(true);  // leaving a dungeon has hidden it
        goOn();
    }
}

void Pathfinding::flyEffect() {
    Role* role = GetRole();
    arrives_ = !role || !SceneController::getInstance().isElemAndNpcRequest();  // it is not yet on its new map
    if (arrives_) return;
    auto effect = FrameAnimator::create(kArrivalEffect);
    effect->play({.loop = 0, .removeSelf = true});
    role->addEffect(std::move(effect));
}
