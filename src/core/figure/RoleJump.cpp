// Where no road leads: the own role's ways over the jump points of the map.
#include <algorithm>

#include "core/config/GameConfig.h"
#include "core/figure/RoleState.h"
#include "core/scene/EntityManager.h"
#include "core/scene/map/GameMap.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/world/SceneController.h"

using namespace GameConfig;

namespace {

using Points = std::vector<MapJumpPoint>;

const MapJumpPoint* pointOf(const Points& points, int bid) {
    const auto found = std::ranges::find(points, bid, &MapJumpPoint::bid);
    return bid && found != points.end() ? &*found : nullptr;
}

// From a point that the role reaches on foot to the nearest one of its chain from which a road leads to the target.
// Nothing where the chain ends, or comes back to a point that it has passed.
std::vector<const MapJumpPoint*> chainTo(
    const AStarFindPath& ways, const Points& points, const MapJumpPoint& start, JumpLink MapJumpPoint::*side, Cell target) {
    std::vector<const MapJumpPoint*> chain;
    for (const MapJumpPoint* point = &start; point && std::ranges::find(chain, point) == chain.end();
         point = pointOf(points, (point->*side).bid)) {
        chain.push_back(point);
        if (ways.isReachable(point->cell, target)) return chain;
    }
    return {};
}

}  // namespace

// Leaves the route empty where a road leads to the target, and where no jumps do either.
void Role::planRoute(Cell target) {
    auto& route = state_->route;
    route.clear();
    GameMap* map = GetMap();
    const Cell here = getGridPos();
    if (!map || here == target || !SceneController::getInstance().isElemAndNpcRequest()) return;
    const AStarFindPath& ways = map->aStart();
    if (ways.isReachable(here, target)) return;

    const Points& points = MapConfig::getJumpPointByMapId(map->mapId());
    std::vector<const MapJumpPoint*> chain;  // the one with the fewest jumps
    for (const MapJumpPoint& start : points) {
        if ((!start.next.bid && !start.last.bid) || !ways.isReachable(here, start.cell)) continue;
        for (auto side : {&MapJumpPoint::next, &MapJumpPoint::last})
            if (auto found = chainTo(ways, points, start, side, target); !found.empty() && (chain.empty() || found.size() < chain.size()))
                chain = std::move(found);
    }
    if (chain.empty()) return;

    // From its end to its beginning. Who lands or takes off near enough does so just where it wants to be.
    const MapJumpPoint& landing = *chain.back();
    if (MapPoint::getDistance(target, landing.cell) > RoleJumpPointRange) {
        route.push_front({.jumps = false, .cell = target});
        route.push_front({.jumps = true, .cell = landing.cell, .elemBid = landing.bid});
    } else route.push_front({.jumps = true, .cell = target, .elemBid = landing.bid});
    for (auto point = chain.rbegin() + 1; point != chain.rend(); ++point) {
        if (ways.isReachable((*point)->cell, route.front().cell)) route.push_front({.jumps = false, .cell = route.front().cell});
        route.push_front({.jumps = true, .cell = (*point)->cell, .elemBid = (*point)->bid});
    }
    if (MapPoint::getDistance(here, route.front().cell) > RoleJumpPointRange)
        route.push_front({.jumps = false, .cell = route.front().cell});
    else route.front().cell = here;

    for (size_t i = 1; i < route.size(); ++i) {
        const MapJumpPoint* from = route[i].jumps && route[i - 1].jumps ? pointOf(points, route[i - 1].elemBid) : nullptr;
        if (from) route[i].link = from->next.bid == route[i].elemBid ? from->next : from->last;
    }
}

// The next leg, from the end of the one before.
void Role::runRoute() {
    auto& route = state_->route;
    // A point that a road leads to and another one leads away from needs no jump.
    while (!route.empty() && route.front().jumps && (route.size() == 1 || !route[1].jumps)) route.pop_front();
    if (route.empty()) {
        if (const auto call = std::exchange(state_->routeTarget.endCallBack, {})) call();
    } else if (route.front().jumps) jumpRoute();
    else {
        const Cell cell = route.front().cell;
        route.pop_front();
        setMoveEndCallBack([this] { runRoute(); });
        createPathAndMove(cell, route.empty() ? state_->routeTarget.range : 0);
    }
}

void Role::jumpRoute() {
    State& s = *state_;
    if (isTransForm()) {
        for (Appearance& look : RoleController::getInstance().roleOtherVo.animate)
            if (look.key == Look::Transform) look.val = 0;
        updateTransform(0);
    }
    s.enemyGridPos.reset();
    stopMoveSound();

    std::vector<JumpTo> jumps;
    std::vector<SceneController::JumpPoint> announced;
    for (bool takesOff = true; !s.route.empty() && s.route.front().jumps; takesOff = false) {
        const State::Leg leg = std::move(s.route.front());
        s.route.pop_front();
        if (const SceneVo* elem = EntityManager::getInstance().getElemDataByBid(leg.elemBid)) announced.push_back({elem->id, leg.cell});
        if (!takesOff) jumps.push_back({leg.cell, leg.link.action, leg.link.seconds, leg.link.height, leg.link.triggerElem});
    }
    const Cell end = jumps.back().cell;
    if (announced.size() >= 2) {
        SceneController::getInstance().c10351(announced);
        set306Pos(end);
        setRealGridPos(end);
        s.startJump = true;
    }
    jumpToPos(std::move(jumps), [this] {
        state_->startJump = false;
        if (steerOn()) return;  // who has taken the joystick meanwhile steers from here
        setMoveEndCallBack([this] { runRoute(); });
        moveEndCall();  // the end of a jump is that of a move
    });
}

// At the end of the joystick's line: over the gap, when a jump leads about where the joystick points.
bool Role::rocketJump() {
    auto* hud = MainHud::get();
    const Cell* end = hud && hud->isRocketMove() ? hud->getRocketEndPos() : nullptr;
    GameMap* map = GetMap();
    const Cell here = getGridPos();
    if (!end || !map || !MapPoint::isPosEqualInRange(here, *end, 1)) return false;

    const Points& points = MapConfig::getJumpPointByMapId(map->mapId());
    const auto near = std::ranges::find_if(
        points, [here](const MapJumpPoint& point) { return MapPoint::isPosEqualInRange(here, point.cell, RoleJumpPointRange); });
    if (near == points.end()) return false;
    const int direction = hud->getRocketDir();
    const auto isAhead = [&](const MapJumpPoint* to) {
        const int turn = to ? std::abs(MapPoint::getDirType(MapPoint::getDirAngle(here, to->cell)) - direction) : 4;
        return turn <= 1 || turn == 7;
    };
    const MapJumpPoint *last = pointOf(points, near->last.bid), *next = pointOf(points, near->next.bid);
    const MapJumpPoint* to = isAhead(last) ? last : isAhead(next) ? next : nullptr;
    if (!to) return false;
    targetMove({.pos = to->cell, .endCallBack = [this] { steerOn(); }});
    return true;
}
