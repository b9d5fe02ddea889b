/*
 * Holds the running map's grids, layer nodes and decorations. The constructor makes the ground and
 * gathers the decorations; initMapData fills in what may change while both of these stay, and can
 * be called again. Nodes handed over go into layers that are made when first used. Each third move
 * of the role makes refreshDecorate compare the list with the role's cell and add or drop entries
 * in EntityManager, so the decorations follow the role and not the camera.
 */
#include "core/scene/map/GameMap.h"

#include "core/config/GameConfig.h"
#include "core/scene/EntityManager.h"
#include "core/scene/Services.h"
#include "core/scene/map/MapState.h"
#include "engine/base/Logger.h"
#include "engine/node/Stage.h"

using namespace GameConfig;

namespace {

// Does not own the map: GetMap has to be asked anew and its answer checked for null.
Weak<GameMap> current;

constexpr int kRefreshStep = 3;  // the role's moves from one look at the decorations to the next
constexpr int kDecorateMargin = 10;  // cells beyond the edge of the screen
constexpr int kHangUpDungeon = 99999;

// Half the screen in cells, rounded up, since the count goes both ways from the role's cell.
int decorateRange(float screen) { return static_cast<int>(std::ceil(screen / 2 / MapPoint::kCell)) + kDecorateMargin; }

}  // namespace

GameMap* GetMap() { return current.get(); }

GameMap::GameMap(int mapId, const MapData& data) : state_(std::make_shared<State>()) {
    current = this;
    setName("GameMap");
    setTouchable(true);
    setStepping(true);
    state_->ground = make<Maper>(data);
    state_->decorations = data.effects;
    state_->decorations.insert(state_->decorations.end(), data.particles.begin(), data.particles.end());
    initMapData(mapId, data);
    on(EVENT_ROLE_MOVE, [this] {
        // Two moves only count; the third starts again from 0 and refreshes.
        if (++state_->moves < kRefreshStep) return;
        state_->moves = 0;
        refreshDecorate();
    });
}

void GameMap::initMapData(int mapId, const MapData& data) {
    // Comes before the new size: endZoom, which this may call, limits the view by the bgSize_ of
    // the map being left.
    if (state_->moving) stopMapMove();
    mapId_ = mapId;
    type_ = data.type;
    hangUp_ = data.hangUp;
    bgSize_ = {static_cast<float>(data.pixelW), static_cast<float>(data.pixelH)};
    setSize(bgSize_);
    aStart_.init(data.grids, data.width, data.height);
    safe_ = data.safeGrids;
}

void GameMap::dispose() {
    Logger::debug("GameMap:dispose");
    if (auto* skills = SkillService::get()) skills->clearHurtText();
    removeFromParent();
}

bool GameMap::canHangUp() const {
    const bool dungeon = type_ == SceneMode::dungeon && mapId_ != kHangUpDungeon;
    return USE_HANGUP && !dungeon && hangUp_ != 0;
}

// --- Grids

bool GameMap::isSafeArea(Cell cell) const {
    // isInside must come before the lookup. The grids lie row after row: with a width of 100, cell
    // (5, 2) is at 205. Without a list no cell is safe.
    return !safe_.empty() && isInside(cell) && safe_[static_cast<size_t>(cell.y) * aStart_.width() + cell.x] == 1;
}

// Looks for a walkable cell on the way back from end to start. An end inside the grid is not
// tested itself, so this is for ends already known to be blocked.
Cell GameMap::findCanMovePoint(Cell start, Cell end) const {
    // A place that others have linked may lie anywhere: the way back begins at the edge.
    Cell cell{std::max(0, std::min(end.x, aStart_.width() - 1)), std::max(0, std::min(end.y, aStart_.height() - 1))};
    if (cell != end && isCanMove(cell)) return cell;
    const Cell step = MapPoint::getDirPoint(MapPoint::getDirType(MapPoint::getDirAngle(cell, start)));
    // The longer axis bounds the steps: from (7, 2) back to (2, 4) at most 5. The direction is not
    // taken anew on the way, so the line can miss start.
    for (int left = std::max(std::abs(cell.x - start.x), std::abs(cell.y - start.y)); left > 0; --left) {
        cell = cell + step;
        if (isCanMove(cell)) return cell;
    }
    // Nothing was found: the end comes back as it was given, perhaps outside the grid.
    return end;
}

// The first column and the lowest row are never entered.
Cell GameMap::getEndPointByDir(Cell start, int direction) const {
    const Cell step = MapPoint::getDirPoint(direction);
    // A direction without a step would loop for ever. Below, start trails one cell behind and is
    // the last that could be entered.
    if (step == Cell{} || !isCanMove(start)) return start;
    for (Cell cell = start;; start = cell) {
        cell = cell + step;
        if (cell.x <= 0 || cell.y <= 0 || !isCanMove(cell)) return start;
    }
}

// --- Layers

Node& GameMap::layer(LayerLevel level) {
    // A reference into state_, so that a new node is kept there for the next call.
    Node*& node = state_->layers[level];
    if (!node) node = add(std::make_unique<Node>(), level);
    return *node;
}

void GameMap::addElement(std::unique_ptr<Node> node) {
    // Read before the move: within one call the node could be gone before its position is asked. A
    // height of 250 gives -25 and one of 100 gives -10, so what stands lower gets the higher
    // order.
    const int z = getZOrder(node->position().y);
    addElement(std::move(node), z);
}

void GameMap::addElement(std::unique_ptr<Node> node, int z) {
    node->setZ(z);
    layer(ELEMENT).add(std::move(node));
}

void GameMap::addEffect(std::unique_ptr<Node> node) {
    const int z = getZOrder(node->position().y);
    addEffect(std::move(node), z);
}

void GameMap::addEffect(std::unique_ptr<Node> node, int z) {
    node->setZ(z);
    layer(EFFECT).add(std::move(node));
}

void GameMap::addElementFront(std::unique_ptr<Node> node) { layer(ELEMENT_FRONT).add(std::move(node)); }
void GameMap::addHurtText(std::unique_ptr<Node> node) { layer(HURT).add(std::move(node)); }
void GameMap::addParticle(std::unique_ptr<Node> node) { add(std::move(node), PARTICLE); }

// --- Decorations

void GameMap::refresh() {
    refreshGround();
    refreshDecorate();
}

void GameMap::refreshGround() {
    const Vec2 from = fromScreen({0, 0}), to = fromScreen({Stage::size().width, Stage::size().height});
    state_->ground->refresh({from.x, from.y, to.x - from.x, to.y - from.y});
}

void GameMap::refreshDecorate() {
    const Role* role = GetRole();
    // Without the own role on this map there is no middle to measure from, and what is registered
    // stays.
    if (!role || !role->isBelow(*this)) return;
    auto& registry = EntityManager::getInstance();
    const Cell middle = role->getGridPos(), range{decorateRange(Stage::size().width), decorateRange(Stage::size().height)};
    const auto isNear = [&](Cell cell) { return std::abs(cell.x - middle.x) <= range.x && std::abs(cell.y - middle.y) <= range.y; };

    // Ids are gathered first, since removal could change the list that the loop walks over.
    std::vector<int64_t> far;
    for (SceneObject& placed : registry.getDecorate())
        if (!isNear(placed.getInfo()->cell())) far.push_back(placed.getInfo()->id);
    for (int64_t id : far) registry.removeDecorate(id);

    for (const MapDecoration& row : state_->decorations) {
        // A row already registered under its aId is left alone, so repeated calls add nothing
        // twice.
        if (!isNear({row.x, row.y}) || registry.getObjectData(ObjectType::SCENE_DECORATED, row.aId)) continue;
        auto vo = std::make_shared<DecorateVo>();
        vo->id = row.aId;
        vo->x = row.x;
        vo->y = row.y;
        vo->type = row.type;
        vo->resId = row.resId;
        registry.addEntity(ObjectType::SCENE_DECORATED, std::move(vo));
    }
}
