// Whom automatic battle hunts, and where it looks for prey: on any map, by the rules of a dungeon, and in special scenes.
#include "core/config/GameConfig.h"
#include "core/figure/Elem.h"
#include "core/figure/Monster.h"
#include "core/figure/Role.h"
#include "core/scene/EntityManager.h"
#include "core/scene/Pathfinding.h"
#include "core/scene/map/GameMap.h"
#include "core/system/GetConfig.h"
#include "ctrl/contests/IceFireController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/world/HangUpController.h"
#include "ctrl/world/SceneController.h"
#include "ctrl/world/SkillController.h"
#include "engine/base/Clock.h"
#include "engine/base/Logger.h"

using namespace GameConfig;

namespace {

constexpr double kLook = 1;  // seconds
// kShortStop is also how near to a scene's gathering place counts as being there.
constexpr float kShortStop = 2, kFarStop = 8;  // cells from a monster that was told of: by career
constexpr Cell kPeakPlace{23, 16}, kThreeSidesPlace{63, 40};
constexpr Cell kGuildBossFrom{51, 41}, kGuildBossTo{61, 51};  // the square around it, with its bounds

const EntityManager& registry() { return EntityManager::getInstance(); }
bool canSelect(SceneObject& figure) { return RoleController::getInstance().canSelect(&figure); }
Cell cellIn(const Value& pair) { return {pair.at(0).toInt(), pair.at(1).toInt()}; }
void walkTo(Cell cell, float range = 0) { Pathfinding::getInstance().start({.x = cell.x, .y = cell.y, .range = range}); }

// Gives the first match in the list's order, not the nearest, or null; the pointer refers to an
// element of the list and is meant for use at once.
template <class List, class Accepts> auto* firstOf(const List& figures, Accepts accepts) {
    for (auto& figure : figures)
        if (accepts(figure)) return &figure;
    // Both returns must deduce the same type, which a plain nullptr would not give.
    return static_cast<decltype(&*figures.begin())>(nullptr);
}

bool isOther(const Player& player) { return !player.isRole() && !player.isDisposed(); }

// Dungeons whose table contradicts itself.
bool isSound(const DungeonService::AutoRule& rule, Cell born) {
    // If the birth place lay inside the end area, going back there would trigger the return again.
    // With radius 5, a distance of 5 is refused and 6 is accepted.
    const float way = MapPoint::getDistance(born, rule.place);
    if (way > static_cast<float>(rule.radius)) return true;
    Logger::error(born == rule.place ? "配置错误，终点区域坐标不能为出生点" : "配置错误，终点区域半径大于终点坐标到出生点的距离");
    return false;
}

}  // namespace

// --- The choice

BaseObject* HangUpController::getAttackHangUpObj() {
    Role* role = GetRole();
    if (!role) return nullptr;
    if (registry().getHideTag(ObjectType::MONSTER) == 1) {  // who hides the monsters is after players
        Player* last = nullptr;
        // The loop does not stop at a match, so the last suitable player in the list is taken,
        // whatever the distance.
        for (Player& player : registry().getPlayers())
            if (isOther(player) && !SceneController::getInstance().isAlly(player) && !isPassedOver(player)) last = &player;
        return last;
    }
    // In these scenes the role is sent about and strikes through lookAround, so no target is
    // handed back.
    if (huntsInScene()) return nullptr;

    const auto* dungeon = DungeonService::get();
    const auto rule = dungeon && dungeon->isInDungeon() ? dungeon->autoRule() : DungeonService::AutoRule();
    const bool chases = rule.mode == DungeonService::Chase;
    // Having reached the end area, its edge included, the role turns back to its birth place and
    // chooses nobody on the way.
    if (chases && MapPoint::getDistance(role->getGridPos(), rule.place) <= static_cast<float>(rule.radius)) {
        const auto& born = RoleController::getInstance().getBornInfo();
        if (isSound(rule, {born.bornX, born.bornY})) role->moveToBornPos();
        return nullptr;
    }
    // Keeps to the same enemy between steps, even if another has come nearer, until it is gone or
    // passed over.
    if (chases && lastEnemy_ && !isPassedOver(*lastEnemy_)) return lastEnemy_.get();

    // Wider than the test in nearestMonster: it ignores the quest and canSelect. So while other
    // monsters are about, the role may get no target and yet does not search on.
    const bool hasPrey = firstOf(registry().getMonsters(), [this](const Monster& monster) {
        const MonsterVo* vo = monster.getInfo();
        return vo && !(vo->mode_ex_type == ModeEx::territory && vo->mode_ex_id) && !isPassedOver(monster);
    });
    if (!hasPrey) return searchOn(rule), nullptr;
    BaseObject* found = nearestMonster();
    // Cleared under other rules, so that an enemy from an earlier chase is not taken up again
    // later.
    lastEnemy_ = chases ? found : nullptr;
    return found;
}

BaseObject* HangUpController::nearestMonster() const {
    // Needs a role, which the caller has checked. Monsters with a master are left out, and without
    // a quest inList lets every bid through.
    return nearest(registry().getMonsters(), GetRole()->position(), kAnywhere, [this](Monster& monster) {
        const MonsterVo* vo = monster.getInfo();
        return vo && inList(vo->bid) && !vo->master_rid && canSelect(monster) && !isPassedOver(monster);
    });
}

// No monster is left in sight.
void HangUpController::searchOn(const DungeonService::AutoRule& rule) {
    if (rule.mode == DungeonService::BackToBorn) return GetRole()->moveToBornPos();
    if (rule.mode == DungeonService::ToPlace) return GetRole()->targetMove({.pos = rule.place});
    const auto* dungeon = DungeonService::get();
    // Collecting takes any element here, not just the quest's. If it finds none or a path is still
    // being walked, the server may be asked instead.
    if (dungeon && dungeon->isInDungeon() && dungeon->autoCollect() && collect(true)) return;
    if (mayAsk_) SceneController::getInstance().c11105();
}

// --- A monster that the server knows of

void HangUpController::setFubenFindPos(const Cell* place, int hasMonster, int64_t monsterId) {
    // The cell is copied, so the caller's pointer need not outlive the call; null forgets the
    // place, and an id of 0 means no monster.
    toldPlace_ = place ? std::optional(*place) : std::nullopt;
    mayAsk_ = hasMonster == 1;
    toldMonster_ = monsterId;
}

void HangUpController::fubenFindMonster() {
    if (!toldPlace_ || !GetRole() || *toldPlace_ == GetRole()->getGridPos()) return;
    // Career 1 goes up to 2 cells from the place, the others stop at 8.
    walkTo(*toldPlace_, RoleController::getInstance().roleBaseVo.career == 1 ? kShortStop : kFarStop);
}

// A boss is attacked as soon as it is in sight.
void HangUpController::greetToldMonster() {
    Monster* monster = toldMonster_ ? registry().getMonsterById(toldMonster_) : nullptr;
    // Not in sight yet: what was told is kept, and each battle step looks again.
    if (!monster) return;
    // Forgets the place and the id so that this happens once, but passes 1 so that searchOn may
    // ask for the next monster. An ordinary one is then left to the usual choice.
    setFubenFindPos(nullptr, 1, 0);
    if (!monster->isBoss() || !GetMap()) return;
    GetMap()->showSelected(monster);
    Pathfinding::getInstance().stop(true);
}

// --- Special scenes: the role goes where the fights are, and looks around there

bool HangUpController::huntsInScene() {
    const auto goTo = [](Cell cell) {
        // Within 2 cells the role stays, otherwise every step would start the walk anew.
        if (MapPoint::getDistance(GetRole()->getGridPos(), cell) > kShortStop) walkTo(cell);
    };
    switch (SceneController::getInstance().sceneMode) {
        case SceneMode::icefire:
            if (!IceFireController::isInFightScene()) return false;  // nobody fights on the waiting map
            iceFireFindMonster();
            return true;
        case SceneMode::factionbattle: goTo(cellIn(GetConfig("guildWar")["conf"]["multi_point_area"])); break;
        case SceneMode::topduel: goTo(cellIn(GetConfig("kfArenaValue")["confData"]["hangup_point"])); break;
        case SceneMode::peakedness: goTo(kPeakPlace); break;
        case SceneMode::threepk: goTo(kThreeSidesPlace); break;
        case SceneMode::factionboss: {
            // Anywhere in the square is good enough; from outside, a cell is drawn between its
            // corners, so that not all roles head for the same spot.
            const Cell here = GetRole()->getGridPos(), from = kGuildBossFrom, to = kGuildBossTo;
            const bool isThere = here.x >= from.x && here.x <= to.x && here.y >= from.y && here.y <= to.y;
            if (!isThere) walkTo({Random::between(from.x, to.x), Random::between(from.y, to.y)});
            break;
        }
        case SceneMode::factionbattlesrv:  // its crystals are the player's choice
        case SceneMode::bossisland: break;
        // Any other scene falls back to the general choice, without the repeated look around.
        default: return false;
    }
    checkAttack();
    return true;
}

void HangUpController::iceFireFindMonster() {
    const Value& places = GetConfig("binghuo")["allMonPoint"];
    // The draw is taken as counting from 1, so a 1 means the entry at 0. With an empty table the
    // role stays where it is but still looks around.
    if (places.size()) walkTo(cellIn(places.at(static_cast<size_t>(Random::index(static_cast<int>(places.size()))) - 1)));
    TimerTool::remove(finding_);
    // Looks once a second during the walk, as attackHangUp does not act while the role moves. Any
    // monster, other player or selection is enough to stop and strike, and then the looking ends.
    finding_ = every(kLook, [this](double) {
        const bool isFound = registry().getMonsters().size() || firstOf(registry().getPlayers(), isOther) ||
            (GetMap() && GetMap()->getSelected());
        if (!isFound) return;
        castCommonUse();
        TimerTool::remove(finding_);
    });
}

void HangUpController::checkAttack() {
    // Battle steps come here again and again; the pending timer keeps it to one look at a time.
    if (!isHangUp_ || recheck_) return;
    recheck_ = after(kLook, [this] {
        // False means nothing to fight or no skill ready, so it looks again after another second,
        // as long as the battle is on.
        if (!lookAround()) checkAttack();
    });
}

// True: that was enough.
bool HangUpController::lookAround() {
    Role* role = GetRole();
    if (!role || !GetMap()) return true;
    const SceneObject* selected = GetMap()->getSelected();
    const auto isPrey = [](Monster& monster) { return !monster.isDisposed() && canSelect(monster); };
    if (SceneController::getInstance().sceneMode == SceneMode::bossisland) {
        // A role that is busy is left alone; a later battle step starts the looking again.
        if (!canAttackHangUp()) return true;
        const bool hasBoss = firstOf(registry().getMonsters(), [&](Monster& monster) { return monster.isBoss() && isPrey(monster); });
        // Collecting comes only when nothing is selected and no boss can be attacked; ordinary
        // monsters do not prevent it.
        Elem* elem = selected || hasBoss ? nullptr : firstOf(registry().getElements(), [](const Elem& e) {
            return e.getInfo()->type == ElemType::Collect && e.getConfig() && !e.getConfig()->notAutoCollect && !e.collectState;
        });
        if (elem) return role->moveToElement(elem), true;
        if (!selected && !firstOf(registry().getMonsters(), isPrey)) return false;
        return castCommonUse();
    }
    const auto isFoe = [](Player& player) {
        return isOther(player) && !player.isDead() && !player.isDisappear() && SceneController::getInstance().canPK(&player);
    };
    // A selection is enough by itself; otherwise there must be a monster that can be selected or a
    // living, visible player whom canPK allows.
    if (!selected && !firstOf(registry().getMonsters(), isPrey) && !firstOf(registry().getPlayers(), isFoe)) return false;
    return castCommonUse();
}

bool HangUpController::castCommonUse() {
    // Walking ends before the cast, and the role is left standing even when no skill turns out to
    // be ready.
    Pathfinding::getInstance().stop();
    if (Role* role = GetRole()) {
        role->setLastMovePos(nullptr);
        role->stand();
    }
    auto& skills = SkillController::getInstance();
    const int skill = skills.getCommonUseSkill();
    if (skill) skills.hangUpUseSkill(skill);
    // Any skill but 0 gives true, which ends the looking in checkAttack.
    return skill;
}
