// The own role's fights: it runs after its enemy, plays one skill after the other, dies and revives.
#include <algorithm>

#include "core/config/GameConfig.h"
#include "core/figure/Monster.h"
#include "core/figure/RoleState.h"
#include "core/pop/UIManager.h"
#include "core/scene/map/GameMap.h"
#include "ctrl/world/SceneController.h"

using namespace GameConfig;

namespace {

constexpr double kFollowStep = 0.3, kHangUpDelay = 1;
constexpr float kInsideReach = 2;  // cells that the role goes nearer than the skill needs
constexpr size_t kMostSkills = 3;
constexpr int kReliveWindow = 497, kReliveSeconds = 5;

// Where the server has it, which tells nothing of monsters that only this client knows.
Cell cellOf(const SceneObject& target) {
    const auto* monster = dynamic_cast<const Monster*>(&target);
    return monster && !monster->isVirtual ? monster->getRealGridPos() : target.getGridPos();
}

bool revivesByCountdown() {
    const int mode = SceneController::getInstance().sceneMode;
    if (mode == SceneMode::factionprotect || mode == SceneMode::factionbattle || mode == SceneMode::factionbattlesrv) return true;
    const auto* dungeon = DungeonService::get();
    if (!dungeon || !dungeon->isInDungeon()) return false;
    constexpr int others[] = {DungeonType::boss, DungeonType::ring, DungeonType::runetower, DungeonType::pet};
    return std::ranges::find(others, dungeon->getCurDungeonType()) == std::end(others);
}

}  // namespace

// --- Following an enemy until a skill reaches it

bool Role::followAttack(SceneObject& target, const SkillService::Skill& skill, float range) {
    State& s = *state_;
    if (isJumping()) return false;
    const Cell cell = cellOf(target);
    if (isFollowAttacking() && s.enemyGridPos == cell && attackEnemy() == &target && s.skill.bid == skill.bid) return true;
    const SkillService::Skill wanted = skill;  // may be the one kept here
    attackEnemy_ = &target;
    s.skill = wanted;
    s.enemyGridPos = cell;
    s.arrivedAtOnce = false;
    targetMove({.pos = cell, .range = (range > 0 ? range : static_cast<float>(wanted.distance)) - kInsideReach});
    if (!isUnderWay() && !s.arrivedAtOnce) {
        stopFollow();
        return false;
    }
    startFollow();
    // It stood near enough already: the end of that walk has come before the follow.
    if (s.arrivedAtOnce) after(0, [this] { checkFollowAttack(); });
    return true;
}

void Role::startFollow() {
    Player::startFollow();
    if (!state_->followAttack) state_->followAttack = every(kFollowStep, [this](double) { planFollow(); });
}

void Role::stopFollow() {
    Player::stopFollow();
    TimerTool::remove(state_->followAttack);
}

// A chase ends with its enemy, and with its walk: whatever it was that held the role up.
void Role::planFollow() {
    SceneObject* enemy = attackEnemy();
    if (!enemy || enemy->isDisposed() || enemy->isDeath() || !isUnderWay()) return stopFollow();
    if (state_->enemyGridPos && !(enemy->getGridPos() == *state_->enemyGridPos)) followAttack(*enemy, state_->skill);
}

void Role::checkFollowAttack() {
    State& s = *state_;
    SceneObject* enemy = attackEnemy();
    if (!enemy) return stopFollow();
    s.arrivedAtOnce = true;
    if (!isFollowAttacking() || !s.skill.bid || enemy->isDeath()) return;
    stopFollow();
    if (auto* battle = AutoBattle::get()) battle->checkCommonAttackStart(*enemy);
    if (auto* skills = SkillService::get()) skills->roleUseSkill(s.skill.bid, true);
}

// --- Skills that were pressed during an attack

bool Role::pushSkillToQueue(int skillId) {
    State& s = *state_;
    if (s.skillQueue.size() >= kMostSkills || skillId <= 0 || skillId == s.nextSkill) return false;
    std::erase(s.skillQueue, skillId);
    s.skillQueue.push_back(skillId);
    return true;
}

void Role::setNextAttackSkill(int skillId) {
    std::erase(state_->skillQueue, skillId);
    state_->nextSkill = skillId;
}

void Role::clearSkillQueue() {
    state_->skillQueue.clear();
    state_->nextSkill = 0;
    if (auto* skills = SkillService::get()) skills->clearComboSkill();
}

void Role::attackClose() {
    State& s = *state_;
    const Weak<Role> self = this;
    if (const auto waiting = std::exchange(s.lastMove, std::nullopt)) {
        setFigureState({ActionType::FStateStand});
        clearSkillQueue();
        targetMove(*waiting);
    } else if (s.nextSkill || !s.skillQueue.empty()) useNextSkill();
    else if (!isMoving()) stand();
    else playRun();
    if (self) runAttackCloseCalls();
}

// One that is refused, such as one that was pressed twice, makes way for the one after it.
void Role::useNextSkill() {
    State& s = *state_;
    action_ = ActionType::FStateNone;  // the attack is over, and nothing else has begun
    const Weak<Role> self = this;
    auto* skills = SkillService::get();
    bool used = false;
    do {
        int skill = std::exchange(s.nextSkill, 0);  // a sprint sets what follows it
        if (!skill) {
            skill = s.skillQueue.front();
            s.skillQueue.pop_front();
        }
        used = skills && skills->roleUseSkill(skill, true);
        if (!self) return;
    } while (!used && !isMoving() && (s.nextSkill || !s.skillQueue.empty()));
    if (!used && !isMoving()) setFigureState({ActionType::FStateStand});
}

bool Role::isCanUseSkill(int* status) const {
    using namespace BuffStatus;
    for (const int key : {FBuffStatusFreeze, FBuffStatusVertigo, FBuffStatusSilence, FBuffStatusSleep, FBuffStatusDisappear})
        if (getBuffStatus(key)) {
            if (status) *status = key;
            return false;
        }
    return true;
}

// --- Death and revival

void Role::death() {
    if (isDeath()) return;
    const bool falls = isJumping();
    state_->lastMove.reset();  // or it would go there after its first stroke in its next life
    Player::death();
    if (GameMap* map = GetMap(); map && falls) {
        map->stopMapMove();
        map->isResetToCenter = true;
        map->updateMapPosition();
    }
    stopMoveSound();
    stopUpdateMap();
    if (auto* battle = AutoBattle::get(); battle && battle->isHangUping()) battle->stopHangUp("角色死亡");
    if (!UIManager::getRunningUILayer(kReliveWindow) && revivesByCountdown()) UIManager::loadUILayer(kReliveWindow, kReliveSeconds);
}

void Role::relive(int64_t hp, int64_t hpMax) {
    Player::relive(hp, hpMax);
    checkFubenHangUp();
    if (isDisappear()) return;
    auto& scene = SceneController::getInstance();
    scene.enterMapHangUp();
    if (auto* battle = AutoBattle::get(); battle && scene.sceneMode == SceneMode::topduel) battle->startHangUp(HangUpType::Attack);
}

void Role::checkFubenHangUp() {
    const auto isDue = [this] {
        const auto* battle = AutoBattle::get();
        return battle && battle->dungHangUp() && !battle->isHangUping() && !isDead();
    };
    if (!isDue()) return;
    TimerTool::remove(state_->hangUp);
    state_->hangUp = after(kHangUpDelay, [isDue] {
        if (isDue()) AutoBattle::get()->startHangUp(HangUpType::Attack);
    });
}
