// Whom the own role may select, whom it chooses, and what follows from its fights.
#include "core/config/GameConfig.h"
#include "core/figure/Elem.h"
#include "core/figure/Monster.h"
#include "core/figure/Npc.h"
#include "core/figure/Role.h"
#include "core/message/Message.h"
#include "core/scene/EntityManager.h"
#include "core/scene/Services.h"
#include "core/scene/map/GameMap.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/world/SceneController.h"

using namespace GameConfig;

namespace {

// Decides which figures the own role may select and picks the nearest by distance on the grid.
// Both searches go through nearest, which puts each figure to canSelect, so a rule added there
// holds for them all. The choice is marked on the map and returned, but not stored. The fight
// state reported by the figure is kept here too, and checkRideMount reads it before it mounts.
constexpr int kNpcReachX = 20, kNpcReachY = 15;  // cells
constexpr int kRealmGuard = 7;  // type of the monsters that a realm owns, for its own roles

bool isGone(const BaseObject& figure) { return figure.isDisposed() || figure.isDead(); }

bool isRideScene(int sceneMode) {
    constexpr int scenes[] = {SceneMode::herotest, SceneMode::normal, SceneMode::faction, SceneMode::newplayer, SceneMode::worldboss,
        SceneMode::normalboss, SceneMode::festivalboss, SceneMode::normalHangUp};
    return std::ranges::find(scenes, sceneMode) != std::end(scenes);
}

bool canSelectMonster(const Monster& monster, const RoleController& own) {
    const MonsterVo* vo = monster.getInfo();
    if (!vo || isGone(monster)) return false;
    // A monster whose master is the own role is no target.
    if (vo->master_rid > 0 && own.isRole(vo->master_rid, vo->master_srv_id)) return false;
    if (vo->invincible == 1 || monster.getBuffStatus(BuffStatus::FBuffStatusPetCatch) == 1) return false;
    const RoleBaseVo& me = own.roleBaseVo;
    // Types other than 0 and 2 are settled inside this block; the realm and faction tests below do
    // not apply to them.
    if (vo->mode_ex_type != 0 && vo->mode_ex_type != 2) {
        const bool isNobodys = vo->mode_ex_type == ModeEx::territory && vo->mode_ex_id == 1;
        // Type and id must both match for the monster to be on the own side. With equal types, a
        // role of id 3 cannot select a monster of id 3, but can select one of id 4.
        return !isNobodys && !(vo->mode_ex_type == me.mode_ex_type && vo->mode_ex_id == me.mode_ex_id);
    }
    if (vo->realm) {
        const bool isGuard = monster.getConfig() && monster.getConfig()->type == kRealmGuard;
        // A guard can be selected only by roles of its own realm, any other realm monster only by
        // roles of other realms.
        if (isGuard != (vo->realm == me.realm)) return false;
    }
    // The same gid may occur on two servers, so the monster is on the own side only if the server
    // matches as well. A gid of 0 belongs to nobody.
    return !vo->gid || vo->gid != me.gid || !sameServer(vo->gsrv_id, me.gsrv_id);
}

template <class Figure> SceneObject* nearest(const Figures<Figure>& figures, Cell from, const RoleController& own) {
    SceneObject* found = nullptr;
    float least = 0;
    for (SceneObject& figure : figures) {
        if (!own.canSelect(&figure)) continue;
        const float distance = MapPoint::getDistance(from, figure.getGridPos());
        // Of figures at equal distance the first one stays, because only a smaller distance
        // replaces it.
        if (!found || distance < least) found = &figure, least = distance;
    }
    return found;
}

}  // namespace

bool RoleController::canSelect(SceneObject* figure) const {
    if (!figure) return false;
    switch (figure->getType()) {
        case ObjectType::NPC: {
            if (!role || !figure->isVisible()) return false;
            const Cell at = figure->getGridPos(), from = role->getGridPos();
            // The limits are inclusive and apply to each axis alone: 20 cells across and 15 down
            // is still in reach, 21 across is not.
            return std::abs(at.x - from.x) <= kNpcReachX && std::abs(at.y - from.y) <= kNpcReachY;
        }
        case ObjectType::ELEM: {
            const auto* elem = dynamic_cast<const Elem*>(figure);
            return elem && elem->getConfig() && !elem->getConfig()->notClick;
        }
        case ObjectType::PLAYER: {
            const auto* player = dynamic_cast<const Player*>(figure);
            // The own figure is among the players too and has to be left out, or it would be the
            // nearest at distance 0.
            return player && !player->isRole() && !isGone(*player) && player->isVisible() && SceneController::getInstance().canPK(figure);
        }
        case ObjectType::MONSTER: {
            const auto* monster = dynamic_cast<const Monster*>(figure);
            return monster && canSelectMonster(*monster, *this);
        }
        default: return false;
    }
}

SceneObject* RoleController::selectTarget(bool isSkill) {
    if (!role) return nullptr;
    const Cell from = role->getGridPos();
    const EntityManager& registry = EntityManager::getInstance();
    // The range test relies on the order of the ModeEx values: whatever lies between the two
    // bounds also counts as fighting players.
    const bool fightsPlayers = roleBaseVo.mode == RoleMode::Fight || roleBaseVo.mode == RoleMode::Team ||
        (roleBaseVo.mode_ex_type >= ModeEx::factionbattle && roleBaseVo.mode_ex_type <= ModeEx::factionbattlesrv);
    // The kinds are tried in order, not compared: a player far away is preferred to a monster
    // close by.
    SceneObject* target = fightsPlayers ? nearest(registry.getPlayers(), from, *this) : nullptr;
    if (!target && !registry.getHideTag(ObjectType::MONSTER)) target = nearest(registry.getMonsters(), from, *this);
    if (!target && !isSkill) target = nearest(registry.getNpcs(), from, *this);
    // A skill's target is marked as well, but a skill causes neither the event nor the toast.
    if (target) {
        if (GameMap* map = GetMap()) map->showSelected(target);
        if (!isSkill) EventManager::dispatch(EVENT_ROLE_SELECT_TARGET_RETURN, target->getType());
    } else if (!isSkill) Message::showMsg("找不到目标");
    return target;
}

SceneObject* RoleController::selectEnemy() {
    // Unlike selectTarget, this does not look at the role's mode first; canSelect alone decides.
    SceneObject* enemy = role ? nearest(EntityManager::getInstance().getPlayers(), role->getGridPos(), *this) : nullptr;
    if (!enemy) Message::showMsg("附近没有敌对玩家");
    else if (GameMap* map = GetMap()) map->showSelected(enemy);
    return enemy;
}

void RoleController::showFightingText(bool fights) {
    // The state is empty before the first report, so even a first "not fighting" passes and is
    // sent out.
    if (fighting_ == fights) return;
    fighting_ = fights;
    if (!fights) stopAttackWarning();
    EventManager::dispatch(EVENT_ROLE_FIGHT_STATE_CHANGE, fights);
}

void RoleController::checkRideMount(bool mounts) {
    auto* rides = RideService::get();
    if (!rides || !role || mountBid <= 0) return;
    const bool mayRide = isRideScene(SceneController::getInstance().sceneMode), rides_ = role->hasSitMountEx();
    // Mounting needs a scene that allows it, no fight and no mount under the role yet.
    if (mounts && mayRide && !rides_ && !isFighting()) rides->c12602();
    // A call to dismount does nothing in a scene where riding is allowed.
    if (!mounts && !mayRide && rides_) rides->c12603();
}
