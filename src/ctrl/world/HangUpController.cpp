/*
 * Runs automatic battle and automatic attack from one repeating tick that counts game steps and
 * acts on about every eighth. A battle step first goes for drops, then collects for a quest or
 * strikes the selected target, asking the hunting code for a new one when the selection is no use.
 * isHangUp_ and isAttack_ decide which branch runs, and type_ and task_ narrow what it is after.
 * tried_ and triedSince_ measure time without progress, so that drops, targets and elements share
 * one rule for giving up. Quest news, pauses and reconnects only change this state; the next tick
 * picks it up.
 */
#include "ctrl/world/HangUpController.h"

#include <algorithm>

#include "core/Controller.h"
#include "core/config/Hooks.h"
#include "core/figure/Drop.h"
#include "core/figure/Elem.h"
#include "core/figure/Role.h"
#include "core/figure/Sprite.h"
#include "core/message/Message.h"
#include "core/pop/MainUI.h"
#include "core/pop/UIManager.h"
#include "core/scene/EntityManager.h"
#include "core/scene/Pathfinding.h"
#include "core/scene/map/GameMap.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "ctrl/start/LoginController.h"
#include "ctrl/story/TaskController.h"
#include "ctrl/world/SceneController.h"
#include "ctrl/world/SkillController.h"
#include "engine/base/Clock.h"
#include "engine/base/Logger.h"

using namespace GameConfig;

namespace {

constexpr int HANG_UP_COUNT = 8;  // steps of the game for one of the battle
// kPause is the rest after the last sign of steering, kIdle the time without move or cast before
// battle starts by itself, kTaskEnd the delay for kLateTasks.
constexpr double kPause = 1.5, kIdle = 60, kTaskEnd = 3;  // seconds
// Seconds without progress before a figure is passed over, and how long it then stays so.
constexpr double kPatience = 8, kPassOver = 30;
constexpr float kPickReach = 20;  // cells
constexpr int kSellWindow = 351;
constexpr int kLateTasks[] = {10008, 10118};  // what they show at their end takes a moment
enum Text { Suspended = 1, GoesOn = 2 };  // of the section "hangup"

bool isSteered() { return MainHud::get() && MainHud::get()->isRocketMove(); }

}  // namespace

HangUpController::HangUpController() : status_(HangUpStatus::normal) {
    provide();
    on(EVENT_DUNG_QUIT, [this] {
        if (isHangUp_) stopHangUp("退出副本停止挂机");
    });
    on(EVENT_NETWORK_TASK, [this](const TaskNews& news) {
        const TaskRecord* task = TaskController::getInstance().getTaskDataByBid(news.bid);
        if (task) processTaskUpdate(task->bid, task->status);
    });
    // A pending look around belongs to the scene that was left, so it goes before a saved battle
    // is taken up.
    on(EVENT_SCENE_MODE_CHANGE, [this] {
        TimerTool::remove(recheck_);
        recoveryHangupState();
    });
}

// --- On, off, and waiting

void HangUpController::createTick() {
    // Both starts call this, so the tick comes back after removeScheduler; stopping leaves it
    // running, and update returns early while both flags are off.
    if (!tick_) tick_ = every(0, [this](double) { update(); });
}

void HangUpController::startHangUp(int type, const std::optional<Task>& task) {
    createTick();
    const bool isForTask = type == HangUpType::TaskMonster || type == HangUpType::TaskCollect;
    task_ = isForTask ? task : std::nullopt;  // may be a copy of the one kept here
    type_ = type;
    isHangUp_ = true;
    // The next tick makes this 9, which is not below 8, so the first step is not delayed.
    count_ = HANG_UP_COUNT;  // begins at once
    tried_ = nullptr;
    // Without this, an old time could make update call checkTaskHangUp in the very first step.
    triedSince_ = Clock::now();
    setStatus(HangUpStatus::hangup);
}

// The cause is not used here. task_ is lost, so whoever needs it afterwards must copy it first, as
// collectsOn and recordHangupState do.
void HangUpController::stopHangUp(std::string_view) {
    isHangUp_ = isAttack_ = false;
    type_ = count_ = 0;
    task_.reset();
    lastEnemy_ = nullptr;
    TimerTool::remove(finding_);
    TimerTool::remove(pause_);
    setStatus(HangUpStatus::normal);
}

void HangUpController::changeHangUp() { status_ == HangUpStatus::normal ? startHangUp(HangUpType::Attack) : stopHangUp("手动停止挂机"); }

void HangUpController::setStatus(int status) {
    // Set before the events go out, so that listeners who ask getHangUpStatus see the new value.
    // The effect stays on while the battle is suspended.
    status_ = status;
    EventManager::dispatch(EVENT_HANGUP_STATE_UPDATE, status);
    EventManager::dispatch(EVENT_MAINUI_EFFECT_MANAGE, {MainUiEffectOrder::HangUp, status != HangUpStatus::normal});
}

// Each call starts the wait anew, and its end does so again while the player still steers; only
// 1.5 quiet seconds lead to resumeHangup. The single-target attack ends even when no battle is on.
void HangUpController::pauseHangup() {
    isAttack_ = false;
    if (!isHangUp_) return;
    TimerTool::remove(pause_);
    pause_ = after(kPause, [this] { isSteered() ? pauseHangup() : resumeHangup(); });
}

void HangUpController::resumeHangup() {
    // Its own end has come, or somebody ends it before.
    const bool isSuspended = status_ == HangUpStatus::temp;
    if (!isHangUp_ || !(pause_ || isSuspended)) return;
    TimerTool::remove(pause_);
    // Unlike a fresh start, going on waits for a full eight steps.
    count_ = 0;
    tried_ = nullptr;
    if (!isSuspended) return;
    Message::showMsg(Language::get("hangup", GoesOn));
    setStatus(HangUpStatus::hangup);
    checkTaskHangUp();
}

// The message comes only on the change from hangup to temp; further calls just prolong the pause.
void HangUpController::updateHangUpStatus() {
    if (!isHangUp_) return;
    if (status_ == HangUpStatus::hangup) {
        setStatus(HangUpStatus::temp);
        Message::showMsg(Language::get("hangup", Suspended));
    }
    pauseHangup();
}

// Whoever has put the phone aside fights on. The timer starts anew with each move and each cast.
void HangUpController::autoStarHangUp() {
    TimerTool::remove(idle_);
    const int mode = SceneController::getInstance().sceneMode;
    if (GM::isWin() || !GetMap() || !GetRole() || (mode != SceneMode::newplayer && mode != SceneMode::normalHangUp)) return;
    // In a safe area no timer is left, since the old one has been removed above. Elsewhere it
    // repeats, so a battle stopped later may start again without any further move.
    if (!GetMap()->isSafeArea(GetRole()->getGridPos()))
        idle_ = every(kIdle, [this](double) {
            if (!isHangUp_) startHangUp(0);
        });
}

// --- Across a lost connection

void HangUpController::recordHangupState() {
    if (isHangUp_) saved_ = {type_, task_};
}

// The role's record comes first, and the map that follows it ends every battle: this is called for both.
void HangUpController::recoveryHangupState() {
    // While offline the saved state is kept for a later call; once used it is taken out, so a
    // second call cannot restart the battle.
    if (!saved_ || LoginController::getInstance().isOffline()) return;
    const Saved saved = *std::exchange(saved_, std::nullopt);
    startHangUp(saved.type, saved.task);
    count_ = 0;
}

// --- The steps

void HangUpController::update() {
    if (!(isHangUp_ || isAttack_) || isSteered()) return;
    // One stroke follows the other at once, but leaves the queue to what the player presses meanwhile.
    const Role* role = GetRole();
    const bool strikes = role && role->isDoingAttack();
    if (strikes) triedSince_ = Clock::now();
    // The count goes on during a stroke, so the first tick after a long one acts at once instead
    // of waiting for eight more.
    if (++count_ < HANG_UP_COUNT || strikes) return;
    count_ = 0;
    if (!isHangUp_) return commonAttack();
    // A pause skips the step but leaves type_ and task_ as they are. Drops come before targets,
    // and true from rolePickDropNow means that nothing else may move the role in this step.
    if (pause_ || rolePickDropNow()) return;
    if (type_ == HangUpType::TaskCollect) collect();
    else attackHangUp();
    // Whoever has strayed from what the quest wants is led back to it.
    if (!task_ || !GetMap() || GetMap()->getSelected() || Pathfinding::getInstance().isFinding() || Clock::now() - triedSince_ < kPatience)
        return;
    // Set first, so that a fruitless attempt is repeated only after another kPatience and not in
    // every step.
    triedSince_ = Clock::now();
    checkTaskHangUp();
}

bool HangUpController::canAttackHangUp() const {
    const Role* role = GetRole();
    return role && role->isCanMove() && !role->isCollect() && !role->isMoving() && !role->isDoingJump();
}

bool HangUpController::holdsUp(SceneObject& figure) {
    const double now = Clock::now();
    // A new figure starts the clock. Taken up at second 100 and never struck, it is passed over at
    // 108 and becomes eligible again at 138; strokes and collecting in between move triedSince_
    // on.
    if (tried_.get() != &figure) tried_ = &figure, triedSince_ = now;
    if (now - triedSince_ < kPatience) return false;
    passOver(figure);
    return true;
}

void HangUpController::passOver(SceneObject& figure) {
    const double now = Clock::now();
    // Clears figures that are gone, entries that have run out and any older entry of this figure,
    // so each has one entry at most and the list stays short.
    std::erase_if(passedOver_, [&](const auto& entry) { return !entry.first || entry.first.get() == &figure || entry.second <= now; });
    passedOver_.emplace_back(&figure, now + kPassOver);
    tried_ = nullptr;
}

bool HangUpController::isPassedOver(const SceneObject& figure) const {
    // Time is checked here too, because old entries are only removed by the next passOver.
    return std::ranges::any_of(passedOver_, [&](const auto& entry) { return entry.first.get() == &figure && Clock::now() < entry.second; });
}

void HangUpController::attackHangUp() {
    GameMap* map = GetMap();
    // Stands before the check and before the selection is read: it may stop a walk and select a
    // boss, which this same step can then strike.
    greetToldMonster();
    if (!map || !canAttackHangUp()) return;
    SceneObject* selected = map->getSelected();
    const bool counts = selected && (selected->getType() == ObjectType::PLAYER || selected->getType() == ObjectType::MONSTER) &&
        !selected->isDisposed();
    // Only clears the selection; the next target is chosen in a later step.
    if (counts && (static_cast<BaseObject*>(selected)->isDead() || holdsUp(*selected))) return map->showSelected(nullptr);
    if (!counts) {
        selected = getAttackHangUpObj();
        map->showSelected(selected);
        // The choice may have sent the role walking instead, so there is nothing to cast at.
        if (!selected) return;
    }
    auto& skills = SkillController::getInstance();
    const int skill = skills.getCanUseSkill();
    if (skill) Logger::debug("挂机使用技能", skill);
    // A skill of 0 means that none is ready, and the common attack fills the gap.
    skills.hangUpUseSkill(skill ? skill : SkillController::commonAttackSkill());
}

// --- Drops

Drop* HangUpController::nextDrop() const {
    const auto drops = Sprite::getAutoPickDrops();
    const auto next = std::ranges::find_if(drops, [this](const Drop* drop) { return !isPassedOver(*drop); });
    return next == drops.end() ? nullptr : *next;
}

bool HangUpController::rolePickDropNow() {
    Role* role = GetRole();
    if (!role) return false;
    // Drops still in motion hold the battle back, even before it is asked whether the role may
    // act.
    if (EntityManager::getInstance().dropMoveing()) return true;
    if ((role->getSprite() && role->getSprite()->isAutoPick()) || !canAttackHangUp()) return false;
    Drop* drop = nextDrop();
    if (!drop) return false;
    const Cell there = drop->getInfo()->gridPos;
    const float distance = MapPoint::getDistance(role->getGridPos(), there);
    if (distance > kPickReach) return false;
    // A full bag must not stop the fight: false lets the battle go on, with a hint unless that
    // window is already open.
    if (Hooks::freeBagCells() <= 0) {
        if (auto* tips = NewTips::get(); tips && !UIManager::getRunningUILayer(kSellWindow)) tips->addBagFullTips();
        return false;
    }
    if (holdsUp(*drop)) {
        role->resetPickID();  // so that it asks anew when its time comes again
        return false;
    }
    // Near enough, the role picks up; otherwise, up to 20 cells away, it walks there and a later
    // step picks up.
    if (distance <= static_cast<float>(Distance::Pick)) role->pickUpDrop(*drop);  // which waits for the answer
    else role->targetMove({.pos = there});
    return true;
}

void HangUpController::checkAutoPickDrop() {
    const Role* role = GetRole();
    if (role && role->getSprite() && !EntityManager::getInstance().dropMoveing()) role->getSprite()->playPickAction();
}

// --- Things to collect

bool HangUpController::collect(bool anything) {
    Role* role = GetRole();
    GameMap* map = GetMap();
    if (Pathfinding::getInstance().isFinding()) return false;
    if (!role || !map) return stopHangUp("角色不存在停止挂机"), false;
    if (role->isCollect()) triedSince_ = Clock::now();
    // A quest whose count has reached 0 waits here until processTaskUpdate ends it.
    if (role->isCollect() || (task_ && task_->num <= 0)) return false;

    auto* elem = dynamic_cast<Elem*>(map->getSelected());
    // holdsUp comes last since it changes state: when it gives up on the element, the search below
    // already leaves that one out.
    if (!elem || elem->getInfo()->type != ElemType::Collect || isPassedOver(*elem) || holdsUp(*elem)) {
        // `anything` lifts the limit to the quest's element; the other conditions hold either way.
        elem = nearest(EntityManager::getInstance().getElements(), role->position(), kAnywhere, [&](const Elem& e) {
            const ElemRow* row = e.getConfig();
            return (anything || inList(e.getInfo()->bid)) && e.getInfo()->type == ElemType::Collect && row && !row->notAutoCollect &&
                !e.collectState && !isPassedOver(e);
        });
        map->showSelected(elem);
    }
    if (elem) role->moveToElement(elem);
    return elem;
}

void HangUpController::collectComplete(int bid) {
    if (!task_ || task_->bid != bid) return;
    // The count is lowered inside the log call's argument, so removing this line would keep the
    // battle from ever finishing. With num 2 and no quest, the second completion stops it.
    Logger::debug("剩余采集数量", --task_->num);
    if (task_->num <= 0 && !task_->taskBid) stopHangUp("采集完成");  // a quest ends it itself
}

std::function<void()> HangUpController::collectsOn() {
    if (!task_) return {};
    // Holds its own copy of the task, so it still works after stopHangUp has cleared task_.
    return [task = task_] { getInstance().startHangUp(HangUpType::TaskCollect, task); };
}

// --- Quests

void HangUpController::processTaskUpdate(int taskBid, int status) {
    const auto isOn = [this, taskBid] { return isHangUp_ && task_ && task_->taskBid == taskBid; };
    if (status != TaskState::Finish || !isOn()) return;
    const auto goOn = [this, taskBid, isOn] {
        // Asked again because up to three seconds may have passed since the first check.
        if (!isOn()) return;  // the player has begun something else
        // Stops before guiding, so that it cannot end what the guide sets going.
        stopHangUp("任务完成停止挂机");
        if (auto* quests = QuestService::get()) quests->autoGuide(taskBid);
    };
    if (std::ranges::find(kLateTasks, taskBid) != std::end(kLateTasks)) after(kTaskEnd, goOn);
    else goOn();
}

// Back to what the quest needs, once nothing is left to pick up.
void HangUpController::checkTaskHangUp() {
    GameMap* map = GetMap();
    // A drop or a selected target still has to be dealt with, so the role is not led away from it.
    if (!task_ || !map || nextDrop() || map->getSelected()) return;
    SceneObject* target = getAttackHangUpObj();
    map->showSelected(target);
    if (auto* quests = QuestService::get(); quests && !target) quests->autoGuide(task_->taskBid, task_->bid);
}

// --- The attack on one target

void HangUpController::startAttack() {
    if (isHangUp_) return;
    createTick();
    isAttack_ = true;
}

void HangUpController::checkCommonAttackStart(SceneObject& enemy) {
    // A player is always answered; a monster only on maps where automatic battle is not possible.
    if (enemy.getType() == ObjectType::PLAYER || (GetMap() && !GetMap()->canHangUp())) startAttack();
}

void HangUpController::commonAttack() {
    const Role* role = GetRole();
    // Only a wait: isAttack_ stays on and the next step tries again, whereas a missing or dead
    // enemy below ends the attack.
    if (!role || !GetMap() || role->isDoingJump() || role->isFollowAttacking()) return;
    const auto* target = dynamic_cast<const BaseObject*>(GetMap()->getSelected());
    const bool isEnemy = target && (target->getType() == ObjectType::PLAYER || target->getType() == ObjectType::MONSTER);
    if (!isEnemy || target->isDead()) return stopAttack();
    // Taken after the checks, so a chosen skill is kept until a stroke uses it, and then used just
    // once.
    const int next = std::exchange(nextSkill_, 0);
    SkillController::getInstance().hangUpUseSkill(next ? next : SkillController::commonAttackSkill());
}

CONTROLLER(HangUpController)
