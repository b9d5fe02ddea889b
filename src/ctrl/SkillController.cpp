/*
 * Turns the wish to cast into a queued skill, a run to the target, or a stroke with its request to
 * the server. The own stroke starts at once in roleUseSkill, without waiting for an answer. When
 * the server reports a cast, s10408 plays the stroke of other fighters only, but shows the damage
 * on each target it can find.
 */
#include "ctrl/SkillController.h"

#include "core/Controller.h"
#include "core/figure/Monster.h"
#include "core/figure/Role.h"
#include "core/network/Neter.h"
#include "core/scene/map/GameMap.h"
#include "core/system/EntityManager.h"
#include "ctrl/SceneController.h"
#include "engine/base/Clock.h"
#include "skill.pb.h"

using namespace GameConfig;

namespace {

constexpr int kStrokes = 3;                                  // kinds of them
// At a distance of 5 cells career 1 must run closer first, while the others can strike.
constexpr int reachOf(int career) { return career == 1 ? 3 : 8; }        // cells

// Gives null for a type other than player or monster. The server id counts for players only.
BaseObject* fighter(int type, int64_t id, const std::string& srvId) {
    auto& registry = EntityManager::getInstance();
    if (type == ObjectType::PLAYER) return registry.getPlayerById(id, srvId);
    return type == ObjectType::MONSTER ? registry.getMonsterById(id) : nullptr;
}

}  // namespace

SkillController::SkillController() {
    provide();
    on(&SkillController::s10408);
}

bool SkillController::roleUseSkill(int skillId, bool isNext) {
    Role* role = GetRole();
    auto* target = GetMap() ? dynamic_cast<BaseObject*>(GetMap()->getSelected()) : nullptr;
    if (!role || role->isRiding()) return false;
    // During a stroke nothing is sent: the skill either becomes the next attack or joins the
    // queue, and the target isn't checked yet.
    if (role->isDoingAttack()) {
        if (!isNext) return role->pushSkillToQueue(skillId);
        role->setNextAttackSkill(skillId);
        return true;
    }
    const bool fights = target && (target->getType() == ObjectType::MONSTER || target->getType() == ObjectType::PLAYER);
    if (!fights || target->isDead() || role->isDoingJump() || !role->isCanUseSkill()) return false;
    if (!SceneController::getInstance().canPK(target, true)) return false;

    const int reach = reachOf(role->getInfo()->career);
    const Cell there = target->getType() == ObjectType::MONSTER ? target->getRealGridPos() : target->getGridPos();
    // Only a greater distance starts the run, so career 1 still strikes at exactly 3 cells. The
    // skill goes along with the reach.
    if (MapPoint::getDistance(role->getGridPos(), there) > static_cast<float>(reach)) return role->followAttack(*target, {skillId, reach});
    role->stopCollect();
    if (role->isMoving()) role->stand();
    else role->send306Pos();
    c10401(skillId, *target);
    if (!role->isFighting()) role->setFighting(true);
    role->setAttackEnemy(target);
    // The offset is 0 to 2, so the stroke actions must follow FStateAttack1 without a gap.
    role->playAttack(ActionType::FStateAttack1 + Random::between(0, kStrokes - 1), role->getAtkSpeed());
    return true;
}

void SkillController::c10401(int skillId, const SceneObject& target) {
    Neter::send<msg::c10401>([&](auto& r) {
        r.set_skill_bid(skillId);
        r.set_target_type(target.getType());
        r.set_target_id(target.id);
        r.set_target_srv_id(target.srv_id);
    });
}

// The own stroke plays already.
void SkillController::s10408(const msg::s10408& d) {
    const Weak<BaseObject> user = fighter(d.user_type(), d.user_id(), d.user_srv_id());
    for (const msg::SkillTarget& info : d.target_infos()) {
        const Weak<BaseObject> target = fighter(info.target_type(), info.target_id(), info.target_srv_id());
        if (!target) continue;
        // Stands behind the target check, so a user none of whose targets is found here plays no
        // stroke.
        if (user && !user->isRole() && !user->isDoingJump()) {
            user->stopMove();
            user->setAttackEnemy(target.get());
            user->playAttack(ActionType::FStateAttack1, user->getAtkSpeed());
        }
        // Checked again before each call, because the stroke or the hurt may remove the target;
        // the weak pointer is then null.
        if (target) target->hurt();
        if (target) target->updateHP({.value = info.target_hp()});
    }
}

CONTROLLER(SkillController)
