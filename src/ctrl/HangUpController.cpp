/*
 * Repeats strokes on a timer until a skill cannot be used, the role or the skill service is gone,
 * or somebody stops it.
 */
#include "ctrl/HangUpController.h"

#include "core/Controller.h"
#include "core/figure/Role.h"
#include "core/scene/map/GameMap.h"
#include "ctrl/SkillController.h"

namespace {
constexpr double kTick = 8 / 60.0;                           // seconds
}

void HangUpController::startAttack() {
    // A timer already running is kept, so a second call does not double the strokes.
    if (!tick_) tick_ = every(kTick, [this](double) { commonAttack(); });
}

void HangUpController::checkCommonAttackStart(SceneObject& enemy) {
    // An enemy player starts it on any map, others just where the map forbids hanging up.
    if (enemy.getType() == GameConfig::ObjectType::PLAYER || (GetMap() && !GetMap()->canHangUp())) startAttack();
}

void HangUpController::commonAttack() {
    const Role* role = GetRole();
    auto* skills = SkillService::get();
    if (!role || !skills) return stopAttack();
    // Leaves before nextSkill_ is taken, so a chosen skill waits for the first free tick.
    if (role->isDoingAttack() || role->isFollowAttacking()) return;
    // Taking the skill clears it: it serves for one try, even if that fails.
    const int next = std::exchange(nextSkill_, 0);
    if (!skills->roleUseSkill(next ? next : SkillController::commonAttackSkill(), false)) stopAttack();
}

void HangUpController::changeHangUp() { isCommonAttacking() ? stopAttack() : startAttack(); }

CONTROLLER(HangUpController)
