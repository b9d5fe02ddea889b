// Touches on a map, and the selection: by tap, by script, and by itself while the player does not fight.
#include "core/config/GameConfig.h"
#include "core/figure/Elem.h"
#include "core/figure/Monster.h"
#include "core/figure/Npc.h"
#include "core/scene/EntityManager.h"
#include "core/scene/Pathfinding.h"
#include "core/scene/Services.h"
#include "core/scene/map/MapState.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/world/SceneController.h"
#include "engine/node/Stage.h"

using namespace GameConfig;

namespace {

// After a walk order, further ones are dropped for this long, so quick taps do not restart the
// search for a way again and again.
constexpr double kWalkProtection = 0.25;
constexpr int kChooseStep = 30;  // steps from one automatic choice to the next
constexpr int kShrine = 9;  // a kind of element that opens a list
constexpr int kWalkMark = 8401, kBlockedMark = 8404, kFriendlyRing = 8402, kEnemyRing = 8403;

bool canSelect(SceneObject& figure) { return RoleController::getInstance().canSelect(&figure); }

}  // namespace

// --- Touches

Vec2 GameMap::cameraPoint(Vec2 p) {
    // Moves a point towards the middle of the screen, the more the further out it lies, and half
    // as much in height. With the centre at (400, 300) and a camera height of 100, (600, 450)
    // becomes 600 - 100 * 200 / 400 = 550 and 450 - 100 * 150 / 300 / 2 = 425. The centre itself
    // stays where it is.
    const float x = Stage::center().x, y = Stage::center().y, height = static_cast<float>(MAP_CAMERA_HEIGHT);
    return {p.x - height * std::floor(p.x - x) / x, p.y + height * std::floor(y - p.y) / y / 2};
}

void GameMap::touched(const Touch& touch) {
    // Acts when the finger is lifted. The mount gets start and end of the touch first; if it takes
    // the gesture, no tap follows.
    if (touch.phase != Touch::End) return;
    if (Role* role = GetRole(); role && role->upDownMount(touch.start, touch.point)) return;
    tapped(touch.point);
}

void GameMap::tapped(Vec2 screenPoint) {
    // From here on the point is in the map's own coordinates, the ones that pickAt compares with
    // the figures' rectangles.
    const Vec2 point = toParent().inverse()(cameraPoint(screenPoint));
    if (pickAt(point)) return;
    // Stands after pickAt, so a rocket move blocks walking but not the choice of a figure.
    if (const auto* hud = MainHud::get(); hud && hud->isRocketMove()) return;
    walkTo(MapPoint::getGridPoint(point));
}

void GameMap::walkTo(Cell cell) {
    auto& way = Pathfinding::getInstance();
    // When the order is dropped, the mark on the ground and the hang-up status below still follow
    // the tap.
    if (Role* role = GetRole(); role && !state_->walkProtection && !way.isFindingClickProtect()) {
        way.stop();
        if (auto* quests = QuestService::get()) quests->removeCheckAttackTimer();
        role->targetMove({.pos = cell});
        // The timer does nothing when it fires; that it is pending is what holds back the next
        // order.
        state_->walkProtection = after(kWalkProtection, [] {});
    }
    showTouchGroundEffect(cell);
    if (auto* battle = AutoBattle::get()) battle->updateHangUpStatus();
}

void GameMap::showTouchGroundEffect(Cell cell) {
    const bool open = isCanMove(cell);
    // One mark for open cells and one for blocked ones, each made at its first use and then moved
    // about. The reference is to the slot in the state, so a mark made below is kept there.
    Weak<FrameAnimator>& mark = open ? state_->blueMark : state_->redMark;
    if (!mark) {
        auto made = FrameAnimator::create(open ? kWalkMark : kBlockedMark);
        mark = made.get();
        addEffect(std::move(made));
    }
    mark->setPosition(MapPoint::getPixelPoint(cell));
    mark->setVisible(true);
    // At the end the mark is hidden, not removed, so that the next tap can use it again. The
    // capture copies the weak pointer, as the mark may be gone by then.
    mark->play({.loop = 0,
        .onComplete =
            [mark] {
                if (mark) mark->setVisible(false);
            },
        .setChange = true});
}

// --- The tap on a figure

// Of each kind the first that was placed.
bool GameMap::pickAt(Vec2 point) {
    // The order of the loops is the order of precedence where figures overlap: players, elements,
    // NPCs, monsters. Elements and NPCs are also walked to; players and monsters are just
    // selected.
    const auto& registry = EntityManager::getInstance();
    Role* role = GetRole();
    const auto goTo = [role](SceneObject& object) {
        if (role) role->moveToElement(&object);
        return true;
    };
    for (Player& player : registry.getPlayers())
        if (!player.isRole() && player.isVisible() && player.getFigureVisible() && player.id > 0 && player.getRect().contains(point))
            return pick(player);
    for (Elem& elem : registry.getElements()) {
        const int kind = elem.getInfo()->type;
        if ((kind != ElemType::Collect && kind != kShrine) || !elem.isVisible() || !elem.getRect().contains(point) || !canSelect(elem))
            continue;
        // An element of the own camp lets the tap through to what lies behind it, or to the
        // ground.
        if (const auto* camps = CampSrvService::get(); camps && camps->isOwnElem(elem)) continue;
        return pick(elem) && goTo(elem);
    }
    for (Npc& npc : registry.getNpcs())
        if (npc.isVisible() && npc.getRect().contains(point)) return pick(npc) && goTo(npc);
    // A monster that has a master cannot be tapped.
    for (Monster& monster : registry.getMonsters())
        if (monster.getRect().contains(point) && monster.getInfo()->master_rid == 0 && canSelect(monster)) return pick(monster);
    return false;
}

bool GameMap::pick(SceneObject& figure) {
    // Must come before showSelected, which would make every tapped figure the selected one: the
    // first tap selects, a second on the same figure attacks.
    if (auto* battle = AutoBattle::get(); battle && getSelected() == &figure && GetRole()) battle->startAttack();
    // Keeps updateSelectObject from replacing the player's own choice.
    figure.isManualSelected = true;
    SceneController::getInstance().canPK(&figure, true);  // tells why not; the figure is selected all the same
    showSelected(&figure);
    return true;
}

// --- The selection

void GameMap::showSelected(SceneObject* figure) {
    State& s = *state_;
    SceneObject* former = getSelected();
    // The target can vanish by itself, and then both pointers are null although the HUD still
    // shows it. isSelecting remembers that there was one, so showSelected(nullptr) goes on and
    // clears up instead of returning here.
    if (figure == former && s.isSelecting == (figure != nullptr)) return;
    if (former) {
        if (auto* monster = dynamic_cast<Monster*>(former)) monster->showName(false);
        former->_isSelected = false;
    }
    // Before the new selection, because dispatchBossHp below may show the bar again for the new
    // monster.
    EventManager::dispatch(EVENT_DUNG_BOSS_HP_UPDATE, {.isHide = true, .id = 0});

    selectTarget_ = figure;
    s.isSelecting = figure;
    auto* monster = dynamic_cast<Monster*>(figure);
    auto* player = dynamic_cast<Player*>(figure);
    // A figure without a shadow gets no ring but is selected all the same.
    if (!figure || !figure->shadow) showRing(0, false);
    else if (monster) {
        showRing(kEnemyRing, true);
        monster->showName(true);
        monster->dispatchBossHp();
    } else if (player) showRing(SceneController::getInstance().canPK(player) ? kEnemyRing : kFriendlyRing, true);
    else showRing(kFriendlyRing, false);

    if (auto* skills = SkillService::get(); skills && (monster || player)) skills->updateHangUpSkill();
    if (auto* hud = MainHud::get()) hud->setSelectTarget(figure);
    if (figure) figure->_isSelected = true;
    else EventManager::dispatch(EVENT_ROLE_SELECT_TARGET_RETURN, 0);
}

void GameMap::hideSelected(const SceneObject& figure) {
    if (getSelected() == &figure) showSelected(nullptr);
}

void GameMap::checkSelectIsNpc() {
    SceneObject* figure = getSelected();
    if (figure && figure->getType() == ObjectType::NPC && !canSelect(*figure)) showSelected(nullptr);
}

void GameMap::showRing(int effectId, bool follows) {
    State& s = *state_;
    // Removing the ring also empties the weak pointer, so the check below makes one with the new
    // id. An id of 0 just removes.
    if (s.ring && s.ring->id() != effectId) s.ring->removeFromParent();
    if (!effectId) return;
    if (!s.ring) {
        auto ring = FrameAnimator::create(effectId);
        s.ring = ring.get();
        ring->play({.loop = 1});
        addEffect(std::move(ring));
    }
    // With an id other than 0 a selected figure is required; showSelected sets selectTarget_
    // before it calls this.
    s.ring->setPosition(getSelected()->position());
    s.ringFollows = follows;
}

void GameMap::updateRing() {
    State& s = *state_;
    if (!s.ring) return;
    const SceneObject* figure = getSelected();
    // A figure that is hidden loses its ring but stays selected.
    if (!figure || figure->isDisposed() || !figure->isVisible()) s.ring->removeFromParent();
    else if (s.ringFollows) s.ring->setPosition(figure->position());
}

// --- Each step

void GameMap::step(double) {
    refreshGround();  // nothing to do unless the map has moved
    if (state_->isSelecting && !getSelected()) showSelected(nullptr);
    updateRing();
    updateSelectObject();
}

// Players before monsters, and any boss within reach before nearer monsters.
void GameMap::updateSelectObject() {
    const Role* role = GetRole();
    // Steps count only while there is a role. The counter starts anew even if one of the checks
    // below then prevents a choice.
    if (!role || ++state_->steps < kChooseStep) return;
    state_->steps = 0;
    if (const auto* battle = AutoBattle::get(); battle && (battle->isHangUping() || battle->isCommonAttacking())) return;
    if (const SceneObject* selected = getSelected(); selected && selected->isManualSelected) return;

    const Value& cells = GetConfig("misc")["path_rad"];
    // The table gives the reach in cells: entry 0 for players, 1 for bosses, 2 for other monsters.
    // An entry of 10 reaches 10 * kCell pixels.
    const auto reach = [&](size_t kind) { return static_cast<float>(cells.at(kind).toInt() * MapPoint::kCell); };
    const auto& registry = EntityManager::getInstance();
    auto& scene = SceneController::getInstance();
    const Vec2 here = role->position();
    SceneObject* found = nullptr;
    if (RoleController::getInstance().roleBaseVo.mode != RoleMode::Peace)
        found = nearest(registry.getPlayers(), here, reach(0), [&](Player& p) { return !p.isRole() && !p.isDead() && scene.canPK(&p); });
    if (!found) {
        const auto isBoss = [](const Monster& m) { return m.getConfig() && GM::isBossMonster(m.getConfig()->type); };
        // Takes the first boss in the registry's order, not the nearest one.
        for (Monster& monster : registry.getMonsters())
            if (!found && isBoss(monster) && (monster.position() - here).length() < reach(1)) found = &monster;
        // Bosses are left out here, so one beyond reach(1) is not chosen even if it lies within
        // reach(2).
        if (!found) found = nearest(registry.getMonsters(), here, reach(2), [&](Monster& m) { return !isBoss(m); });
    }
    // If the one found may not be selected, no second candidate is tried, and an earlier automatic
    // selection ends.
    showSelected(found && canSelect(*found) ? found : nullptr);
}
