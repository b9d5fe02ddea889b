/*
 * Fills the own role from the records of RoleController, runs its regular checks and carries it
 * from one map to the next. init copies the records into a PlayerVo for Player; later the
 * overrides let Player do its part and pass health, fights and looks on to the records, the main
 * screen and listeners. removeFromScene and refreshStatus are the two halves of a map change: one
 * ends what belongs to the old map and hands the node over alive, the other puts buffs, title and
 * fairy back. Where a step or an event may destroy the role, a weak pointer is tested before going
 * on.
 */
#include "core/figure/Role.h"

#include "core/config/GameConfig.h"
#include "core/figure/RoleState.h"
#include "core/figure/Sprite.h"
#include "core/scene/Pathfinding.h"
#include "core/scene/map/GameMap.h"
#include "core/skill/BuffController.h"
#include "core/system/GlobalManager.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/world/SceneController.h"
#include "engine/base/Clock.h"

using namespace GameConfig;

namespace {
constexpr int kStepsASecond = 60, kElementStep = 15, kPortalStep = 8;
constexpr double kFightQuery = 7;
constexpr float kFewHp = 0.2f;
}  // namespace

Role::Role() : state_(std::make_shared<State>()) {}

void Role::init(Cell born) {
    const auto& own = RoleController::getInstance();
    const RoleBaseVo& base = own.roleBaseVo;
    auto vo = std::make_shared<PlayerVo>();
    vo->id = base.rid;
    vo->srv_id = base.srv_id;
    vo->msrv_id = base.msrv_id;
    vo->name = base.name;
    vo->sex = base.sex;
    vo->career = base.career;
    vo->career_sub = base.career_sub;
    vo->lev = base.lev;
    vo->realm = base.realm;
    vo->face_id = base.face_id;
    vo->vip_lv = base.vip_lv;
    vo->status = base.status;
    vo->mode = base.mode;
    vo->mode_ex_type = base.mode_ex_type;
    vo->mode_ex_id = base.mode_ex_id;
    vo->slave_status = base.slave_status;
    vo->obj_name = base.obj_name;
    vo->guild_id = base.gid;
    vo->guild_srv_id = base.gsrv_id;
    vo->guild_name = base.guild_name;
    vo->guild_position = base.guild_position;
    vo->hp = own.roleInfoVo.hp;
    vo->hp_max = own.roleInfoVo.hp_max;
    vo->mspd = static_cast<int>(own.roleInfoVo.mspd);
    // A speed of zero or less leaves the default of the PlayerVo.
    if (own.roleInfoVo.use_atk_speed > 0) vo->use_atk_speed = own.roleInfoVo.use_atk_speed;
    vo->hidden = own.roleOtherVo.hidden;
    vo->animate = own.roleOtherVo.animate;
    vo->pet_bid = own.roleOtherVo.pet_bid;
    for (const Buff& buff : own.roleOtherVo.buffs) vo->buff_bids.push_back(buff.bid);
    vo->crime = static_cast<int>(own.roleAssetsVo.crime);
    vo->x = born.x;
    vo->y = born.y;
    Player::init(std::move(vo));
    if (base.status == 1) setFighting(true);
    setMoveSpeedOffset(0);
}

// --- Each step

void Role::update(double elapsed) {
    if (!parent()) return;
    const Weak<Role> self = this;
    Player::update(elapsed);
    if (!self || !parent()) return;  // the step has led to another map
    if (isFighting() && stepCount_ % kStepsASecond == 0) checkFightState();
    // Every 15th step: at 60 steps a second, four looks a second.
    if (stepCount_ % kElementStep == 0) {
        pickUpElement();
        pickUpDrops();
    }
    const auto* hud = MainHud::get();
    if (hud && hud->isRocketMove() && stepCount_ % kPortalStep == 0) checkPassageway(true);
}

// The server ends the fight: it is asked now and then.
void Role::checkFightState() {
    // Tested every 60th step, but asked only when 7 have passed since fightTime_: set at 100, it
    // is still quiet at 106 and asks at 107.
    if (Clock::now() - fightTime_ < kFightQuery) return;
    RoleController::getInstance().c10214();
    fightTime_ = Clock::now();
}

// --- What the role's records and the main screen show of it

void Role::showHP() {
    vo_->hp = curHp;
    vo_->hp_max = maxHp;
    auto& own = RoleController::getInstance();
    own.roleInfoVo.hp = curHp;
    own.roleInfoVo.hp_max = maxHp;
    own.roleSceneChange();
    // With a maximum of 1000 the warning shows at 150 during a fight, but not at 250; at 0 it is
    // stopped, since nothing is left to warn of.
    if (curHp > 0 && static_cast<float>(curHp) < kFewHp * static_cast<float>(maxHp) && own.isFighting()) own.showAttackWarning(true);
    else own.stopAttackWarning();
}

void Role::setFighting(bool fighting) {
    Player::setFighting(fighting);
    auto& own = RoleController::getInstance();
    own.showFightingText(fighting);
    if (!fighting && Pathfinding::getInstance().isFinding()) own.checkRideMount(true);
}

void Role::hurt() {
    const Weak<Role> self = this;
    // Listeners hear of it before Player reacts, and one of them may remove the role.
    EventManager::dispatch(EVENT_ROLE_HURT);
    if (self) Player::hurt();
}

void Role::updateShow(const Appearances& changes) {
    const Weak<Role> self = this;
    // Here Player goes first, so that listeners find the new look.
    Player::updateShow(changes);
    if (self) EventManager::dispatch(EVENT_ROLE_MODEL_UPDATE, changes);
}

// It flies beside the role, not in it: a new map needs a new one.
void Role::updateSprite(int64_t fairy) {
    Sprite* sprite = getSprite<Sprite>();
    // A zero id removes the fairy; one that no longer runs is replaced instead of updated.
    if (!fairy || (sprite && !sprite->isRunning())) {
        if (sprite) sprite->removeFromParent();
        sprite_ = nullptr;
        sprite = nullptr;
    }
    if (!fairy || !GetMap()) return;
    if (sprite) sprite->updateAnim(static_cast<int>(fairy));
    else {
        auto made = std::make_unique<Sprite>(static_cast<int>(fairy));
        // The map owns the sprite; sprite_ only points to it.
        sprite_ = sprite = made.get();
        GetMap()->addElement(std::move(made));
    }
    GM::setObjDisappear(sprite, isDisappear(), 1);
}

// --- From map to map

void Role::refreshStatus() {
    clearEffect();
    auto& buffs = BuffController::getInstance();
    // Removed before the list from the records is added, so that no buff is there twice.
    buffs.removeObjBuff(id, srv_id);
    for (const Buff& buff : RoleController::getInstance().roleOtherVo.buffs) buffs.addBuff(buff, *this, false);
    replayTitle();
    setVisible(true);
    Player::refreshStatus();
    updateSprite(RoleController::getInstance().getAnimateByKey(Look::Fairy));
}

std::unique_ptr<Node> Role::removeFromScene() {
    jumpStop();
    stopCollect();
    stopFollow();
    state_->route.clear();
    state_->moveEnd = {};
    state_->startJump = false;
    // Gone before attackClose below, so that the end of the attack finds no move waiting.
    state_->lastMove.reset();
    resetPickID();  // the next map counts its drops anew
    clearSkillQueue();
    set306Pos(getGridPos());  // the server has placed it on the next map: this cell means nothing there
    if (isDoingAttack()) attackClose();
    stand();
    stopActions();
    stopUpdateMap(true);
    if (GetMap()) GetMap()->stopMapMove();
    TimerTool::remove(state_->hangUp);
    BuffController::getInstance().removeObjBuff(id, srv_id);
    updateSprite(0);
    return detach();
}

void Role::dispose() {
    stopUpdateMap(true);
    Player::dispose();
}
