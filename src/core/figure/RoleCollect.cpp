// The own role and the things around it: what it collects, picks up and passes through.
#include "core/config/GameConfig.h"
#include "core/figure/Drop.h"
#include "core/figure/Elem.h"
#include "core/figure/RoleState.h"
#include "core/pop/MainUI.h"
#include "core/pop/UIManager.h"
#include "core/scene/EntityManager.h"
#include "core/scene/Pathfinding.h"
#include "core/scene/map/GameMap.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/SoundController.h"
#include "ctrl/world/SceneController.h"
#include "engine/node/Stage.h"
#include "scenes/MainScene.h"

using namespace GameConfig;

namespace {

constexpr int kUse = 2;  // how c10320 and c10321 name the use of an element
constexpr int kShrine = 9;  // a kind of element that opens a list
constexpr float kElementReach = 64, kPortalReach = 80;  // pixels
constexpr double kCollectGuard = 10;
constexpr float kProgressHeight = 170;

void showCollecting(bool shown) { EventManager::dispatch(EVENT_MAINUI_EFFECT_MANAGE, {MainUiEffectOrder::Collect, shown}); }

// Gives the first match in the registry, not the nearest. The distance must be below reach: at
// exactly 64 pixels an element is not yet found with a reach of 64.
Elem* elemWithin(int kind, Vec2 from, float reach) {
    for (Elem& elem : EntityManager::getInstance().getElements())
        if (elem.id && elem.getInfo()->type == kind && (MapPoint::getPixelPoint(elem.getInfo()->cell()) - from).length() < reach)
            return &elem;
    return nullptr;
}

}  // namespace

// --- Collecting: asked for, run on a bar, and in the end confirmed

void Role::startCollect(const Collect& collect) {
    State& s = *state_;
    // One request at a time: collectId stays set until the collecting ends or the guard clears it.
    if (s.collectId > 0) return;
    if (!SceneController::getInstance().c10320(collect.id, kUse, &collect)) return;
    s.collectId = collect.id;
    // Each request has its own end, so that none is cut short by the one before.
    TimerTool::remove(s.collectGuard);
    // With no answer in this time the id is cleared, or no other collecting could begin.
    s.collectGuard = after(kCollectGuard, [this] { state_->collectId = 0; });
}

void Role::showCollect(const Collect& collect) {
    State& s = *state_;
    const bool isWanted = collect.id == s.collectId;  // else the player has gone on meanwhile
    if (isWanted) TimerTool::remove(s.collectGuard);
    // Without a time there is nothing to wait for, so no bar is made and the id is freed.
    if (!isWanted || collect.time <= 0) {
        if (isWanted) s.collectId = 0;
        return showCollecting(false);
    }
    MainUI* screen = GetMainUI();
    // The screen owns the bar and the state only points to it; one that is still there is used
    // again.
    if (!s.collectPro && screen) {
        auto progress = std::make_unique<ShowProgress>();
        s.collectPro = progress.get();
        progress->setPosition(Stage::size().width / 2, kProgressHeight);
        screen->addNode(
            std::move(progress), SceneController::getInstance().sceneMode == SceneMode::marry ? UILevel::TIPS : UILevel::TIPS_EFFECT);
    }
    if (!s.collectPro || s.collectPro->isRun()) return;
    SoundController::getInstance().playEffect("ui_caiji");
    s.isCollecting = collect.callServer;
    // The time is divided by 1000: 1500 gives 1.5.
    s.collectPro->setTime(collect.time / 1000.0);
    const Weak<Role> self = this;
    // The request is copied, because the reference may be gone by the time the bar ends, and so
    // may the role.
    s.collectPro->start(collect.content.empty() ? Language::get("mainscene", 1) : collect.content, [self, done = collect] {
        if (self) self->collected(done);
    });
    if (Elem* elem = EntityManager::getInstance().getElemById(collect.id)) elem->updateCollectAnim(true);
}

void Role::collected(const Collect& collect) {
    if (collect.callServer) {
        const Weak<Role> self = this;
        // isCollecting stays true until the answer, so isCollect() still holds although the id and
        // the bar are gone. Automatic fighting is told even if the role no longer exists.
        SceneController::getInstance().c10321(collect.id, kUse, [self, bid = collect.bid] {
            if (self) self->state_->isCollecting = false;
            if (auto* battle = AutoBattle::get(); battle && bid && battle->isHangUping()) battle->collectComplete(bid);
        });
        // Cleared before deleCollectPro, which would otherwise send c10345 for an element that has
        // just been collected.
        state_->collectId = 0;
        auto& registry = EntityManager::getInstance();
        registry.updateElemCollectState(collect.id);
        if (Elem* elem = registry.getElemById(collect.id)) elem->updateCollectAnim(false);
    }
    deleCollectPro();
    if (collect.done) collect.done();
}

void Role::deleCollectPro() {
    State& s = *state_;
    TimerTool::remove(s.collectGuard);
    // An id still set means an open request: its animation is stopped and c10345 is sent. The
    // exchange clears it first, so a repeated call sends nothing more.
    if (const int64_t asked = std::exchange(s.collectId, 0)) {
        if (Elem* elem = EntityManager::getInstance().getElemById(asked)) elem->updateCollectAnim(false);
        SceneController::getInstance().c10345(asked);
        showCollecting(false);
    }
    if (!s.collectPro) return;
    s.collectPro->dispose();
    showCollecting(false);
}

void Role::stopCollect() {
    deleCollectPro();
    // deleCollectPro leaves this alone, because collected() calls it while the confirmation may
    // still be under way.
    state_->isCollecting = false;
}

// True from the request to the confirmation; hasCollectBar() covers only the time in which the bar
// runs.
bool Role::isCollect() const { return state_->collectPro || state_->collectId > 0 || state_->isCollecting; }

bool Role::hasCollectBar() const { return state_->collectPro && state_->collectPro->isRun(); }

void Role::pickUpElement() {
    if (state_->collectId > 0) return;
    // callServer stays false here, so the end of such a bar sends no c10321.
    if (const Elem* elem = elemWithin(ElemType::AutoPickup, position(), kElementReach))
        startCollect({.id = elem->id, .time = elem->getConfig() ? elem->getConfig()->time : 0, .content = Language::get("mainscene", 1)});
}

// --- Drops

void Role::pickUpDrops() {
    auto& registry = EntityManager::getInstance();
    if (registry.dropMoveing()) return;
    for (Drop& drop : registry.getDrops()) pickUpDrop(drop);
}

bool Role::pickUpDrop(SceneObject& drop) {
    State& s = *state_;
    const auto* vo = dynamic_cast<const DropVo*>(drop.getInfo());
    // The drop last asked for is remembered by both ids, so that repeated looks don't send the
    // same request.
    if (!vo || (vo->id == s.pickUpDropId && vo->itemId == s.pickUpItemId)) return false;
    if (!MapPoint::isPosEqualInRange(getGridPos(), vo->gridPos, static_cast<float>(Distance::Pick))) return false;
    s.pickUpDropId = vo->id;
    s.pickUpItemId = vo->itemId;
    SceneController::getInstance().c10326(vo->id, vo->itemId);
    return true;
}

void Role::resetPickID() { state_->pickUpDropId = state_->pickUpItemId = 0; }

// --- Portals

// While the joystick is held it looks often: a portal that lets nobody pass is asked once, until the role has left it.
void Role::checkPassageway(bool steered) {
    const Elem* portal = elemWithin(ElemType::Passageway, position(), kPortalReach);
    // For portal 5 the first look finds 0 and goes on, the next ones find 5 and stop. Out of reach
    // 0 is stored, so a return asks again. Without steered, each call asks.
    const int64_t asked = std::exchange(state_->portal, portal ? portal->id : 0);
    if (!portal || (steered && asked == portal->id)) return;
    const int mapBid = portal->getConfig() ? portal->getConfig()->mapBid : 0;
    const Weak<Role> self = this;
    const auto passes = [self, id = portal->id, mapBid] {
        if (self) self->pass(id, mapBid);
    };
    // When showNewMap returns true, the passing is left to it; otherwise the role passes at once.
    if (auto* world = WorldMap::get(); !world || !world->showNewMap(mapBid, passes)) passes();
}

void Role::pass(int64_t portal, int mapBid) {
    if (const auto* hud = MainHud::get(); hud && hud->isRocketMove()) rocketMoveEndCall();
    auto& scene = SceneController::getInstance();
    if (scene.checkNextSceneIsDownloaded(mapBid)) scene.c10320(portal, kUse);
}

// --- Going to something, and acting on it

void Role::moveToElement(SceneObject* object) {
    if (const auto* hud = MainHud::get(); hud && hud->isRocketMove()) return;
    if (!object && GetMap()) object = GetMap()->getSelected();
    if (!object || !object->getInfo() || isJumping()) return;
    const int type = object->getType(), bid = object->getInfo()->bid;
    const Cell here = getGridPos(), there = object->getGridPos();
    if (MapPoint::getDistance(here, there) > static_cast<float>(GM::getObjRange(type))) {
        auto* battle = AutoBattle::get();
        return Pathfinding::getInstance().start({.mapId = SceneController::getInstance().sceneBid,
            .type = type,
            .bid = bid,
            .id = object->id,
            .callBack = battle && battle->isHangUping() ? battle->collectsOn() : nullptr});
    }

    // Here it stays, wherever it was going.
    Pathfinding::getInstance().stop();
    if (isMoving()) {
        stand();
        // stand() ends the walk; this drops what was to follow it, so that an older errand doesn't
        // start here.
        setMoveEndCallBack({});
    }
    // On the same cell there is no direction to turn to.
    if (!(here == there)) setFigureState({ActionType::FStateStand, MapPoint::getDirType(MapPoint::getDirAngle(here, there))});
    if (type == ObjectType::NPC) {
        if (MainScene* scene = GetMainScene()) scene->showNpcView(object->id, bid, object);
        return;
    }
    if (type != ObjectType::ELEM) return;
    // The cast rests on the type check above. The row may still be null, which gives a time of 0
    // and no text.
    const ElemRow* row = static_cast<Elem*>(object)->getConfig();
    if (row && row->type == kShrine) {
        UIManager::addTipLayer(UIer::create("dungeon.DungeonShrineTowerList", Args(object->id, bid)));
        return;
    }
    // Unlike pickUpElement, this sets callServer, so the end of the bar is confirmed with c10321
    // and the bid can reach collectComplete.
    startCollect({.id = object->id, .time = row ? row->time : 0, .content = row ? row->collectTip : "", .callServer = true, .bid = bid});
}
