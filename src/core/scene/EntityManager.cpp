/*
 * Creates the figures of the map from the server's data, updates them, finds them and removes
 * them. addEntity queues the data, and a timer turns one entry per tick into a figure on the map
 * and in the list of its type; the own role comes directly by addRole. Placed figures are handed
 * to the map and the lists hold weak pointers, so a figure that ends elsewhere leaves an empty
 * entry, which step clears. Removals and the look-ups of data search the queue as well, because a
 * figure may still be waiting there.
 */
#include "core/scene/EntityManager.h"

#include <algorithm>
#include <array>
#include <deque>

#include "core/Controller.h"
#include "core/config/GameConfig.h"
#include "core/figure/Decorate.h"
#include "core/figure/Drop.h"
#include "core/figure/Elem.h"
#include "core/figure/FrameAnimator.h"
#include "core/figure/Monster.h"
#include "core/figure/Npc.h"
#include "core/figure/Pet.h"
#include "core/figure/Role.h"
#include "core/figure/Sprite.h"
#include "core/pop/MainUI.h"
#include "core/scene/Services.h"
#include "core/scene/map/GameMap.h"
#include "core/system/GlobalManager.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/world/SceneController.h"
#include "engine/base/Clock.h"
#include "engine/base/Logger.h"
#include "engine/host/TestAndroid.h"
#include "engine/node/Stage.h"
#include "scene.pb.h"

using namespace GameConfig;

namespace {

// One queued figure per tick makes at most 20 a second, which spreads the work of a crowd over
// many frames.
constexpr double DELAY_LOAD_TIME = 0.05;
constexpr int kShowPlayersFrom = 4;  // own level: beginners have the world to themselves
constexpr int kDungeonEffect = 8209;
constexpr float kDungeonEffectHeight = 130;
constexpr double kDungeonDelay = 0.4;
constexpr int kSpreadTries = 20;
constexpr int kNameSteps = 6;  // from one look at the names in a crowd to the next
constexpr const char* kTreasureBox = "Button_baoxiang";

// The types that have a list; list() gives null for others, and addEntity refuses them.
constexpr int kTypes[] = {ObjectType::PLAYER, ObjectType::MONSTER, ObjectType::NPC, ObjectType::ELEM, ObjectType::PET, ObjectType::DROP,
    ObjectType::SCENE_DECORATED};

// The cast is unchecked: the data must be of the class that belongs to its type, as create pairs
// them.
template <class T> std::shared_ptr<T> as(const std::shared_ptr<SceneVo>& vo) { return std::static_pointer_cast<T>(vo); }

// Cells around the place where a monster fell, each a knight's move or so from the one before, in growing rings.
class Spiral {
public:
    explicit Spiral(Cell start) : cell_(start) {}

    // The next open cell. Where the tries find none, the cell of the item before: it is at least one that can be reached.
    Cell next(const GameMap& map) {
        for (int i = 0; i < kSpreadTries; ++i) {
            walk();
            if (map.isCanMove(cell_)) return last_ = cell_;
        }
        // Moves the walk back as well, so the search for the next item starts from this cell.
        // Before anything was found, last_ is the start cell.
        return cell_ = last_;
    }

private:
    // The first call stays on the start cell, since step 0 has no movement. Ring r then takes 8r -
    // 2 steps: 2r - 1 along each of the first two sides and 2r along each of the last two. Ring 1
    // has 6, from (0, 0) over (1, -2), (3, -1), (2, 1), (1, 3) and (-1, 2) to (-3, 1), where ring
    // 2 goes on with 14.
    void walk() {
        if (step_ > 8 * ring_ - 2) ++ring_, step_ = 1;
        const int side = step_ == 0 ? 0 : step_ <= 2 * ring_ - 1 ? 1 : step_ <= 4 * ring_ - 2 ? 2 : step_ <= 6 * ring_ - 2 ? 3 : 4;
        constexpr Cell ways[] = {{0, 0}, {1, -2}, {2, 1}, {-1, 2}, {-2, -1}};
        cell_ = cell_ + ways[side];
        ++step_;
    }
    // cell_ has to be declared before last_, which is initialised from it.
    Cell cell_, last_ = cell_;
    int step_ = 0, ring_ = 1;
};

}  // namespace

struct EntityManager::State {
    struct Waiting {
        int type;
        std::shared_ptr<SceneVo> vo;
        // Given for pets; a pet whose owner has gone when its turn comes is not created.
        Weak<Player> owner;
    };
    std::deque<Waiting> queue;
    Timer adding;
    std::array<List, ObjectType::SCENE_DECORATED + 1> lists;  // who has gone leaves a gap until the next step
    std::vector<Weak<SceneObject>> hidden;  // by setAllEntityVisible
    // dropsMoved holds the answer of dropMoveing from the step before.
    bool entityVisible = true, dropsMoved = false;
    int playerHide = 0;
    bool monsterHide = false;
    std::array<bool, PlayerComponent::danSoul + 1> componentHide{};
    int steps = 0;

    // Takes out at most one entry, the first of that type that is accepted.
    template <class Accepts> void dropQueued(int type, Accepts accepts) {
        const auto found = std::ranges::find_if(queue, [&](const Waiting& waiting) { return waiting.type == type && accepts(waiting); });
        if (found != queue.end()) queue.erase(found);
    }
};

EntityManager::EntityManager() : state_(std::make_unique<State>()) {
    every(0, [this](double elapsed) {
        if (!TestAndroid::stopsScene) step(elapsed);
    });
    on(EVENT_ROLE_LEVEL_UP, [this](int before) {
        // Passes just for the rise that crosses level 4: from 3 to 4 the others appear, from 4 to
        // 5 nothing is left to do. While setAllEntityVisible hides everything, nothing is shown
        // here either.
        if (before >= kShowPlayersFrom || RoleController::getInstance().roleBaseVo.lev < kShowPlayersFrom || !state_->entityVisible) return;
        for (Player& player : getPlayers())
            if (!player.isRole() && !player.isDisappear()) player.setAllVisible(true);
    });
}

EntityManager::~EntityManager() = default;

Role* GetRole() {
    // Null both when there is no manager and when it has no role yet.
    const auto* registry = EntityManager::existing();
    return registry ? registry->getRole() : nullptr;
}

EntityManager::List* EntityManager::list(int type) const {
    // The search also guards the array: a type that is not in kTypes never becomes an index.
    return std::ranges::find(kTypes, type) != std::end(kTypes) ? &state_->lists[type] : nullptr;
}

// --- Each step

void EntityManager::step(double elapsed) {
    // Gaps are cleared here, before anybody walks the lists in this step. forget must not do it,
    // as it may be called in the middle of such a walk.
    for (const int type : kTypes) std::erase_if(state_->lists[type], [](const Weak<SceneObject>& figure) { return !figure; });
    for (const int type : {ObjectType::PLAYER, ObjectType::PET, ObjectType::MONSTER, ObjectType::NPC})
        for (SceneObject& figure : Figures<SceneObject>(list(type))) figure.update(elapsed);
    if (++state_->steps % kNameSteps == 0) keepNamesLegible();
    // All that fell has landed: what collects by itself may begin.
    if (std::exchange(state_->dropsMoved, dropMoveing()) && !state_->dropsMoved && AutoBattle::get())
        AutoBattle::get()->checkAutoPickDrop();
}

// Who stands behind others keeps only the name while their labels need the room, and so does who hides an NPC's. The
// own role and the target have all.
void EntityManager::keepNamesLegible() {
    if (!role_) return;
    std::vector<Player*> players;
    for (Player& player : getPlayers())
        if (player.isVisible() && isInView(player)) players.push_back(&player);
    // Whoever ranks first claims room first: the own role, then the selected player, then the
    // others with the smaller y before the larger.
    const auto rank = [](const Player* player) {
        return std::pair(player->isRole() ? 0 : player->_isSelected ? 1 : 2, player->position().y);
    };
    // Stable, so that two players at the same y keep the order of the list and do not trade their
    // labels from one look to the next.
    std::ranges::stable_sort(players, {}, rank);
    std::vector<Rect> taken;
    for (const Npc& npc : getNpcs())
        if (npc.isVisible() && isInView(npc)) taken.push_back(npc.labelRect());
    const auto isFree = [&taken](
                            const Rect& room) { return std::ranges::none_of(taken, [&](const Rect& other) { return other.meets(room); }); };
    for (Player* player : players) {
        using enum Player::Labels;
        const Rect all = player->labelRect(All), name = player->labelRect(Name);
        const bool hasAll = player->isRole() || player->_isSelected || isFree(all);
        player->showLabels(hasAll ? All : isFree(name) ? Name : Faint);
        // A player without the full label still claims the room of the name, even a faint one, so
        // those ranked later give way to it.
        taken.push_back(hasAll ? all : name);
    }
}

bool EntityManager::isInView(const SceneObject& figure) const {
    // Counts up to a whole screen from the role in each direction. It reads role_ unchecked;
    // keepNamesLegible has returned before when there is none.
    const Vec2 way = figure.position() - role_->position();
    return std::abs(way.x) < Stage::size().width && std::abs(way.y) < Stage::size().height;
}

bool EntityManager::dropMoveing() const {
    // Waiting drops count as moving, because they fly as soon as they are made. Otherwise the
    // pause between two ticks of the queue could pass for the end of the fall.
    return std::ranges::any_of(state_->queue, [](const State::Waiting& waiting) { return waiting.type == ObjectType::DROP; }) ||
        std::ranges::any_of(
            state_->lists[ObjectType::DROP], [](const Weak<SceneObject>& drop) { return drop && static_cast<Drop&>(*drop).isFlying(); });
}

// --- The queue

void EntityManager::addEntity(int type, std::shared_ptr<SceneVo> vo, Weak<Player> owner) {
    if (!vo || !list(type)) return Logger::error("EntityManager:addEntity etype or vo is null.");
    state_->queue.push_back({type, std::move(vo), std::move(owner)});
    // The timer lives as long as there is work: the first entry starts it, and createNext stops it
    // when it finds the queue empty.
    if (!state_->adding) state_->adding = every(DELAY_LOAD_TIME, [this](double) { createNext(); });
}

void EntityManager::stopAddEntity() {
    state_->queue.clear();
    TimerTool::remove(state_->adding);
}

void EntityManager::createNext() {
    if (state_->queue.empty()) return TimerTool::remove(state_->adding);
    // Without a map, or while everything is hidden, the entries stay in the queue and the timer
    // asks again at its next tick.
    if (!GetMap() || !state_->entityVisible) return;
    // Moved out before pop_front destroys the entry; creating a figure may then queue further ones
    // without harm to this one.
    const State::Waiting next = std::move(state_->queue.front());
    state_->queue.pop_front();
    SceneObject* placed = getObjectById(next.type, next.vo->id, next.vo->srv_id);
    // Data for a figure that is already placed does not make a second one but moves the first to
    // the new cell. Pets and drops are not found by getObjectById and so go on to create, where
    // createPet refills a pet that its owner already has.
    if (!placed) return create(next.type, next.vo, next.owner.get());
    if (auto* figure = dynamic_cast<BaseObject*>(placed)) figure->placeAt(next.vo->cell());
    else placed->setPosition(MapPoint::getPixelPoint(next.vo->cell()));
}

void EntityManager::create(int type, const std::shared_ptr<SceneVo>& vo, Player* owner) {
    switch (type) {
        case ObjectType::PLAYER: return createPlayer(as<PlayerVo>(vo));
        case ObjectType::MONSTER: return createMonster(as<MonsterVo>(vo));
        case ObjectType::ELEM: return createElement(as<ElemVo>(vo));
        case ObjectType::SCENE_DECORATED: return createDecorate(as<DecorateVo>(vo));
        case ObjectType::PET:
            // A pet is placed beside its owner, so without one it is dropped silently.
            if (owner) createPet(as<PetVo>(vo), *owner);
            return;
        case ObjectType::NPC: {
            auto npc = std::make_unique<Npc>();
            npc->setPosition(MapPoint::getPixelPoint(vo->cell()));
            npc->init(as<NpcVo>(vo));
            npc->setFigureState({ActionType::FStateStand, vo->dir});
            place(std::move(npc));
            return;
        }
        case ObjectType::DROP: {
            auto drop = std::make_unique<Drop>();
            drop->init(as<DropVo>(vo));
            drop->fly();
            place(std::move(drop));
            return;
        }
        default: return;
    }
}

// Needs a map and a type with a list; on the way through the queue createNext and addEntity have
// checked both. The plain pointer is taken first, since figure is empty after the move.
SceneObject* EntityManager::place(std::unique_ptr<SceneObject> figure) {
    SceneObject* placed = figure.get();
    GetMap()->addElement(std::move(figure));
    list(placed->getType())->push_back(placed);
    return placed;
}

void EntityManager::createPlayer(std::shared_ptr<PlayerVo> vo) {
    if (RoleController::getInstance().isRole(vo->id, vo->srv_id)) return;  // it comes by addRole
    auto made = std::make_unique<Player>();
    Player& player = *made;
    player.setPosition(MapPoint::getPixelPoint(vo->cell()));
    player.init(vo);
    player.setFigureState({ActionType::FStateStand, vo->dir});
    place(std::move(made));
    player.refreshStatus();
    dungeonEnterEffect(player);
    // Hidden here and not skipped, so that the listener for the level-up can show the player once
    // the own role reaches level 4.
    if (RoleController::getInstance().roleBaseVo.lev < kShowPlayersFrom) player.setAllVisible(false);
}

// One whose death was reported while it waited does not appear any more.
void EntityManager::createMonster(std::shared_ptr<MonsterVo> vo) {
    auto* skills = SkillService::get();
    // Asked before hp is looked at, so the report is taken up in both cases.
    const bool isDead = skills && skills->takeDeadTarget(vo->id, vo->srv_id);
    if (vo->hp <= 0 || isDead) return;
    auto made = std::make_unique<Monster>();
    Monster& monster = *made;
    monster.setPosition(MapPoint::getPixelPoint(vo->cell()));
    monster.init(vo);
    monster.setFigureState({ActionType::FStateStand, vo->dir});
    place(std::move(made));
    if (auto* camps = CampService::get()) camps->checkFactionProtect(monster);
}

void EntityManager::createElement(std::shared_ptr<ElemVo> vo) {
    if (auto* camps = CampSrvService::get(); camps && SceneController::getInstance().sceneMode == SceneMode::factionbattlesrv)
        camps->setElemId(*vo);
    auto made = std::make_unique<Elem>();
    Elem& elem = *made;
    elem.setPosition(MapPoint::getPixelPoint(vo->cell()));
    elem.init(std::move(vo));
    // Elements of map layer 1, and those without a row, stand among the figures. The others go to
    // the map's effects, which place does not do, so they are entered in the list by hand.
    if (!elem.getConfig() || elem.getConfig()->mapLayer == 1) place(std::move(made));
    else {
        GetMap()->addEffect(std::move(made));
        list(ObjectType::ELEM)->push_back(&elem);
    }
}

void EntityManager::createPet(std::shared_ptr<PetVo> vo, Player& owner) {
    // Players of whom just the name shows get no pet; the own role gets one regardless.
    if (!owner.isRole() && owner.isShowOnlyName()) return;
    // A player has one pet at a time: new data refills the pet that is there, and it keeps its
    // place on the map and in the list.
    if (Pet* pet = owner.getPet()) return pet->init(std::move(vo));
    auto made = std::make_unique<Pet>();
    Pet& pet = *made;
    pet.setOwner(&owner);
    pet.init(std::move(vo));
    pet.setPosition(owner.position() + Pet::kPlace);
    place(std::move(made));
    owner.setPet(&pet);
    // A pet made while its owner is out of sight must not stand there alone.
    if (!owner.isVisible() || !owner.getFigureVisible()) pet.setVisible(false);
}

void EntityManager::createDecorate(std::shared_ptr<DecorateVo> vo) {
    auto made = std::make_unique<Decorate>();
    Decorate& decorate = *made;
    decorate.setPosition(MapPoint::getPixelPoint(vo->cell()));
    // When init refuses, the figure ends with made; neither the map nor the list has seen it yet.
    if (!decorate.init(std::move(vo))) return;
    GetMap()->addEffect(std::move(made));
    list(ObjectType::SCENE_DECORATED)->push_back(&decorate);
}

// Dungeons let their visitors appear in a flash.
void EntityManager::dungeonEnterEffect(SceneObject& figure) {
    GameMap* map = GetMap();
    if (!map || SceneController::getInstance().sceneMode != SceneMode::dungeon) return;
    figure.setVisible(false);
    TimerTool::addDelay(figure, kDungeonDelay, [&figure] {
        const auto* fighter = dynamic_cast<const BaseObject*>(&figure);
        // The state may have changed during the 0.4 seconds: a fighter that has disappeared by
        // then stays hidden, unless it is one's own. Figures that are no fighters always show.
        if (!fighter || fighter->isMy() || !fighter->isDisappear()) figure.setVisible(true);
    });
    auto effect = FrameAnimator::create(kDungeonEffect);
    effect->setPosition(figure.position() + Vec2{0, kDungeonEffectHeight});
    effect->play({.loop = 0, .removeSelf = true});
    map->addElementFront(std::move(effect));
}

// --- The own role

void EntityManager::addRole(Cell pos, int dir) {
    GameMap* map = GetMap();
    if (!map) return Logger::error("EntityManager:addRole: there is no map.");
    std::unique_ptr<Node> node;
    // There is one Role for all maps: later calls take it from its old place and give the same
    // object to the new map, so pointers to it stay valid.
    if (role_) node = role_->detach();
    else {
        auto made = std::make_unique<Role>();
        role_ = made.get();
        made->init(pos);
        node = std::move(made);
    }
    Role& role = *role_;
    // removeAll empties the lists but spares the role, which therefore has to be entered again.
    // The test prevents a double entry when the lists were not emptied in between.
    if (std::ranges::none_of(state_->lists[ObjectType::PLAYER], [&](const Weak<SceneObject>& player) { return player.get() == &role; }))
        list(ObjectType::PLAYER)->push_back(&role);
    role.setFigureState({ActionType::FStateStand, dir, true});
    role.setRealGridPos(pos);
    role.set306Pos(pos);
    map->addRole(std::move(node), pos);
    role.safeState = map->isSafeArea(pos);
    role.refreshStatus();
    dungeonEnterEffect(role);
    RoleController::getInstance().setRole(&role);
}

// --- Drops

void EntityManager::addDrop(const msg::s10325& drops) {
    const GameMap* map = GetMap();
    if (!map) return;
    for (const msg::DropGroup& group : drops.drop()) {
        std::vector<const msg::DropItem*> items;
        for (const msg::DropItem& item : group.item()) items.push_back(&item);
        // Shuffles the items, so chance decides which of them lies nearest to the middle. With
        // three left, Random::index picks 1 to 3, the - 1 makes a position of it, and the picked
        // item changes places with the third, which later rounds leave alone.
        for (size_t left = items.size(); left > 1; --left) std::swap(items[left - 1], items[Random::index(static_cast<int>(left)) - 1]);

        const Cell fell{group.x(), group.y()};
        // One walk for the whole group: each item goes on where the one before stopped.
        Spiral places(fell);
        for (const msg::DropItem* item : items) {
            auto vo = std::make_shared<DropVo>();
            // The items of a group share its id and differ in itemId, so removeDrop has to compare
            // both.
            vo->id = group.id();
            vo->map_bid = group.map_bid();
            vo->remain_time = group.remain_time();
            vo->itemId = item->id();
            vo->bid = item->bid();
            vo->bind = item->bind();
            vo->num = item->num();
            // gridPos is the cell where the item lands, while x and y keep the cell where the
            // group fell. startPos and endPos are the same two places in pixels.
            vo->gridPos = places.next(*map);
            vo->x = fell.x;
            vo->y = fell.y;
            vo->startPos = MapPoint::getPixelPoint(fell);
            vo->endPos = MapPoint::getPixelPoint(vo->gridPos);
            addEntity(ObjectType::DROP, std::move(vo));
        }
    }
}

void EntityManager::removeDrop(int64_t groupId, int64_t itemId, int kind) {
    // The cast to DropVo relies on both searches below asking for the type DROP alone.
    const auto isIt = [=](const SceneVo& vo) { return vo.id == groupId && static_cast<const DropVo&>(vo).itemId == itemId; };
    state_->dropQueued(ObjectType::DROP, [&](const State::Waiting& waiting) { return isIt(*waiting.vo); });
    auto* drop = static_cast<Drop*>(first(ObjectType::DROP, [&](const SceneObject& placed) { return isIt(*placed.getInfo()); }));
    if (!drop) return;
    // Forgotten before the pick-up plays, so that look-ups do not find a drop that is already
    // taken while it is still moving on the screen.
    forget(*drop);
    Node* box = kind == IntoBox && GetMainUI() ? GetMainUI()->find(kTreasureBox) : nullptr;
    // Where the target of the flight is missing, be it the role or the box on the main screen, the
    // drop simply vanishes.
    if (kind == ByRole && role_) drop->playPickUpAction(role_->position());
    else if (box) drop->playDungPickUpEffect(*box);
    else drop->dispose();
}

// --- Pets

void EntityManager::addPet(Player& player, int petBid) {
    auto pet = std::make_shared<PetVo>();
    pet->bid = petBid;
    pet->masterName = player.isRole() ? RoleController::getInstance().roleBaseVo.name : player.vo()->name;
    // The records name the pet at once, although its figure comes later by the queue.
    player.vo()->pet_bid = petBid;
    if (player.isRole()) RoleController::getInstance().roleOtherVo.pet_bid = petBid;
    addEntity(ObjectType::PET, std::move(pet), &player);
}

void EntityManager::removePet(Player& player) {
    player.vo()->pet_bid = 0;
    if (player.isRole()) RoleController::getInstance().roleOtherVo.pet_bid = 0;
    // A pet that still waits has to go too, or it would appear after its removal.
    state_->dropQueued(ObjectType::PET, [&](const State::Waiting& waiting) { return waiting.owner.get() == &player; });
    if (Pet* pet = player.getPet()) {
        forget(*pet);
        pet->dispose();
    }
    player.setPet(nullptr);
}

// --- Removal

// Leaves a gap: somebody may be walking the list.
void EntityManager::forget(SceneObject& figure) {
    // The figure's type must have a list, for the pointer is used unchecked; removeWithEntity
    // tests it before it calls.
    List& figures = *list(figure.getType());
    const auto at = std::ranges::find_if(figures, [&](const Weak<SceneObject>& placed) { return placed.get() == &figure; });
    if (at != figures.end()) *at = nullptr;
}

void EntityManager::removeWithEntity(SceneObject& figure) {
    if (!list(figure.getType())) return;
    forget(figure);
    if (GameMap* map = GetMap()) map->hideSelected(figure);
}

void EntityManager::removeEntity(int type, int64_t id, const std::string& srvId, bool anyServer) {
    if (!list(type)) return;
    // The entry in the queue goes as well, or the figure would be created after the server had
    // removed it.
    state_->dropQueued(
        type, [&](const State::Waiting& waiting) { return waiting.vo->id == id && (anyServer || sameServer(waiting.vo->srv_id, srvId)); });
    SceneObject* figure = first(
        type, [&](const SceneObject& placed) { return placed.id == id && (anyServer || sameServer(placed.srv_id, srvId)); });
    // The own role stays, even when its id matches; it outlasts the changes of maps.
    if (!figure || figure == role_.get()) return;
    // The steps up to the check may end the figure, so it is watched from here on and the plain
    // pointer is used again only when it is still alive.
    const Weak<SceneObject> going = figure;
    removeWithEntity(*figure);
    if (auto* player = dynamic_cast<Player*>(going.get())) removePet(*player);
    if (!going) return;
    figure->stopActions();
    figure->dispose();
}

void EntityManager::removeDecorate(int64_t id) { removeEntity(ObjectType::SCENE_DECORATED, id); }

void EntityManager::removeAll() {
    stopAddEntity();
    state_->hidden.clear();
    // Otherwise the next step would take the missing drops for landed ones and start the automatic
    // pick-up.
    state_->dropsMoved = false;
    // Each list is emptied before its figures are disposed of. Whatever disposing sets off then
    // finds no dying figures in that list, and the loop walks a list that nobody else can change.
    for (const int type : kTypes)
        for (const Weak<SceneObject>& figure : std::exchange(state_->lists[type], {}))
            if (figure && figure.get() != role_.get()) figure->dispose();
    // The role lives on, but its pet was in the list and has been disposed of.
    if (role_) role_->setPet(nullptr);
}

// --- Look-ups

Figures<Player> EntityManager::getPlayers() const { return Figures<Player>(list(ObjectType::PLAYER)); }
Figures<Monster> EntityManager::getMonsters() const { return Figures<Monster>(list(ObjectType::MONSTER)); }
Figures<Npc> EntityManager::getNpcs() const { return Figures<Npc>(list(ObjectType::NPC)); }
Figures<Elem> EntityManager::getElements() const { return Figures<Elem>(list(ObjectType::ELEM)); }
Figures<Drop> EntityManager::getDrops() const { return Figures<Drop>(list(ObjectType::DROP)); }
Figures<Pet> EntityManager::getPets() const { return Figures<Pet>(list(ObjectType::PET)); }
Figures<SceneObject> EntityManager::getDecorate() const { return Figures<SceneObject>(list(ObjectType::SCENE_DECORATED)); }

template <class Accepts> SceneObject* EntityManager::first(int type, Accepts accepts) const {
    // Gives the first match in the order of the list, which is the order in which the figures were
    // placed.
    for (SceneObject& figure : Figures<SceneObject>(list(type)))
        if (accepts(figure)) return &figure;
    return nullptr;
}

template <class Accepts> std::shared_ptr<SceneVo> EntityManager::firstQueued(int type, Accepts accepts) const {
    for (const State::Waiting& waiting : state_->queue)
        if (waiting.type == type && accepts(*waiting.vo)) return waiting.vo;
    return nullptr;
}

Player* EntityManager::getPlayerById(int64_t id, const std::string& srvId) const {
    // An id counts for a player only together with the server; monsters, elements and NPCs are
    // found by their id alone.
    return static_cast<Player*>(first(ObjectType::PLAYER, [&](const SceneObject& figure) { return figure.is(id, srvId); }));
}

Monster* EntityManager::getMonsterById(int64_t id) const { return static_cast<Monster*>(getObjectById(ObjectType::MONSTER, id)); }
Elem* EntityManager::getElemById(int64_t id) const { return static_cast<Elem*>(getObjectById(ObjectType::ELEM, id)); }
Npc* EntityManager::getNpcObjById(int64_t id) const { return static_cast<Npc*>(getObjectById(ObjectType::NPC, id)); }

Elem* EntityManager::getElemByBid(int bid) const {
    return static_cast<Elem*>(first(ObjectType::ELEM, [=](const SceneObject& figure) { return figure.getInfo()->bid == bid; }));
}

Elem* EntityManager::getElemByMapId(int mapId) const {
    return static_cast<Elem*>(first(ObjectType::ELEM, [=](const SceneObject& figure) {
        const ElemRow* row = static_cast<const Elem&>(figure).getConfig();
        return row && row->mapBid == mapId;
    }));
}

Npc* EntityManager::getNpcObjByBid(int bid) const {
    return static_cast<Npc*>(first(ObjectType::NPC, [=](const SceneObject& figure) { return figure.getInfo()->bid == bid; }));
}

SceneObject* EntityManager::getObjectById(int type, int64_t id, const std::string& srvId) const {
    if (type == ObjectType::PLAYER) return getPlayerById(id, srvId);
    if (type == ObjectType::PET || type == ObjectType::DROP || !list(type))
        return nullptr;  // known by their owner, and by their group and item
    return first(type, [=](const SceneObject& figure) { return figure.id == id; });
}

// With near, the closest of equal figures is chosen. Without it an NPC is the first with that bid,
// while a monster or an element is picked at random. Other types give null.
SceneObject* EntityManager::getObjectByBid(int type, int bid, const Cell* near) const {
    if (type == ObjectType::NPC && !near) return getNpcObjByBid(bid);
    if (type != ObjectType::MONSTER && type != ObjectType::NPC && type != ObjectType::ELEM) return nullptr;
    std::vector<SceneObject*> equal;
    for (SceneObject& figure : Figures<SceneObject>(list(type)))
        if (figure.getInfo()->bid == bid) equal.push_back(&figure);
    if (equal.empty()) return nullptr;
    if (near)
        return *std::ranges::min_element(
            equal, {}, [near](const SceneObject* figure) { return MapPoint::getDistance(figure->getGridPos(), *near); });
    return equal[Random::index(static_cast<int>(equal.size())) - 1];
}

std::shared_ptr<SceneVo> EntityManager::getObjectData(int type, int64_t id, const std::string& srvId) const {
    // getInfo lends the data as a plain const pointer. weak_from_this leads back to the shared
    // pointer that already owns it, so the caller shares the ownership; a new shared_ptr made from
    // the plain pointer would delete the data twice.
    if (const SceneObject* figure = getObjectById(type, id, srvId))
        return std::const_pointer_cast<SceneVo>(figure->getInfo()->weak_from_this().lock());
    // The server is compared for players alone, as in getObjectById.
    return firstQueued(type, [&](const SceneVo& vo) { return vo.id == id && (type != ObjectType::PLAYER || sameServer(vo.srv_id, srvId)); });
}

const SceneVo* EntityManager::getElemDataByBid(int bid) const {
    if (const Elem* elem = getElemByBid(bid)) return elem->getInfo();
    // The shared pointer returned by firstQueued ends with this line, and the queue's own keeps
    // the data alive. The result is borrowed: whoever wants to keep it takes getObjectData, which
    // shares the ownership.
    return firstQueued(ObjectType::ELEM, [=](const SceneVo& vo) { return vo.bid == bid; }).get();
}

const SceneVo* EntityManager::getElemDataByMapId(int mapId) const {
    if (const Elem* elem = getElemByMapId(mapId)) return elem->getInfo();
    return firstQueued(ObjectType::ELEM, [=](const SceneVo& vo) {
        // Waiting data has no Elem yet that could be asked for its row, so the row is looked up by
        // bid.
        const ElemRow* row = ObjectsConfig::getConfigByBid<ElemRow>(vo.bid);
        return row && row->mapBid == mapId;
    }).get();
}

const SceneVo* EntityManager::getNpcDataByBid(int bid) const {
    if (const Npc* npc = getNpcObjByBid(bid)) return npc->getInfo();
    return firstQueued(ObjectType::NPC, [=](const SceneVo& vo) { return vo.bid == bid; }).get();
}

// --- What shows

void EntityManager::updateElemCollectState(int64_t id) {
    if (Elem* elem = getElemById(id); elem && elem->getConfig() && elem->getConfig()->clear) elem->collectState = true;
}

void EntityManager::updateTaskElemVisible() {
    // A positive answer of the quests shows an element, a negative one hides it, and 0 leaves it
    // as it is.
    const auto* quests = QuestService::get();
    if (!quests) return;
    for (Elem& elem : getElements())
        if (const int display = quests->displayOfElem(elem.getInfo()->bid)) elem.setVisibleEx(display > 0);
}

void EntityManager::updateTaskNPCVisible() {
    const auto* quests = QuestService::get();
    if (!quests) return;
    for (Npc& npc : getNpcs()) {
        // Renewed for each NPC, also for those whose visibility the quests leave alone.
        npc.setNpcEffect();
        if (const int display = quests->displayOfNpc(npc.getInfo()->bid)) npc.setVisibleEx(display > 0);
    }
}

void EntityManager::updateMonsterHide(bool hide) {
    // Kept for getHideTag, because the loop reaches just the monsters that are placed already.
    state_->monsterHide = hide;
    for (Monster& monster : getMonsters()) {
        // Bosses stay in sight whatever the setting, and a monster may have no figure to hide yet.
        if (monster.isBoss() || !monster.getFigure()) continue;
        monster.getFigure()->setVisible(!hide);
        if (!hide) monster.setFigureState({monster.getCurAction(), monster.getDirection(), true});
    }
}

void EntityManager::updatePlayerHide(int type) {
    // Stored before the loop, so a player that asks getHideTag while it updates gets the new
    // value.
    state_->playerHide = type;
    for (Player& player : getPlayers())
        if (!player.isRole()) player.updateHideState();
}

void EntityManager::setPlayerComponentHide(int component, bool hide) {
    // The component is an index into componentHide, so numbers outside suit to danSoul are turned
    // away here and answered with false in getPlayerComponentHideTag.
    if (component < PlayerComponent::suit || component > PlayerComponent::danSoul) return;
    state_->componentHide[component] = hide;
    for (Player& player : getPlayers())
        if (!player.isRole()) player.updateComponentHide(component, hide);
}

int EntityManager::getHideTag(int type) const {
    // For players the number last given to updatePlayerHide, for monsters 1 or 0, for other types
    // 0.
    return type == ObjectType::PLAYER ? state_->playerHide : type == ObjectType::MONSTER && state_->monsterHide;
}

bool EntityManager::getPlayerComponentHideTag(int component) const {
    return component >= PlayerComponent::suit && component <= PlayerComponent::danSoul && state_->componentHide[component];
}

// Shows again only what it has hidden itself: some figures have reasons of their own to be out of sight.
void EntityManager::setAllEntityVisible(bool visible) {
    // Also holds the queue: createNext makes nothing while this is false, so newcomers do not
    // appear among hidden figures.
    state_->entityVisible = visible;
    if (visible) {
        // The list is emptied as it is taken, so a second call with true has nothing to show
        // again.
        for (const Weak<SceneObject>& figure : std::exchange(state_->hidden, {})) {
            const auto* fighter = dynamic_cast<const BaseObject*>(figure.get());
            // The figure may have ended since, or may have disappeared for a reason of its own;
            // such a fighter stays hidden unless it is one's own.
            if (figure && (!fighter || fighter->isMy() || !fighter->isDisappear())) figure->setVisible(true);
        }
    } else
        for (const int type : kTypes)
            for (SceneObject& figure : Figures<SceneObject>(list(type))) {
                // Figures that are out of sight already are not noted, so showing everything again
                // leaves them hidden, and a second call with false enters nobody twice.
                if (!figure.isVisible()) continue;
                figure.setVisible(false);
                state_->hidden.push_back(&figure);
            }
    // The role's sprite is in none of the lists and has to follow separately.
    if (Sprite* fairy = role_ ? role_->getSprite<Sprite>() : nullptr) fairy->setVisible(visible);
}

// --- The next target

void EntityManager::chooseObj() {
    GameMap* map = GetMap();
    const auto& own = RoleController::getInstance();
    const int mode = own.roleBaseVo.mode;
    if (!map || !role_ || (mode != RoleMode::Peace && mode != RoleMode::Fight && mode != RoleMode::Team)) return;
    const auto isNear = [&](const SceneObject& figure) {
        // Half a screen in each direction, a narrower field than that of isInView.
        const Vec2 way = figure.position() - role_->position();
        return std::abs(way.x) < Stage::size().width / 2 && std::abs(way.y) < Stage::size().height / 2;
    };

    std::vector<SceneObject*> targets;
    for (Player& player : getPlayers()) {
        if (player.isRole() || player.isDisposed() || player.isDead() || player.isDisappear() || !isNear(player) || !own.canSelect(&player))
            continue;
        // In team mode whoever canSelect admits is a target; in the other two modes allies are
        // left out as well.
        if (mode == RoleMode::Team || !SceneController::getInstance().isAlly(player)) targets.push_back(&player);
    }
    // Two passes put the bosses before the other monsters, and both after the players.
    for (const bool bosses : {true, false})
        for (Monster& monster : getMonsters())
            if (monster.isBoss() == bosses && isNear(monster) && own.canSelect(&monster)) targets.push_back(&monster);
    if (targets.empty()) return;

    const auto current = std::ranges::find(targets, map->getSelected());
    // Goes round the targets: with A, B and C and B selected it takes C, and after C it takes A
    // again. A selection that is not among them, or none, also leads to the first.
    SceneObject* next = current == targets.end() || current + 1 == targets.end() ? targets.front() : current[1];
    next->isManualSelected = true;
    map->showSelected(next);
}

CONTROLLER(EntityManager)
