#include "core/scene/map/MapPoint.h"

#include "core/config/GameConfig.h"

static_assert(MapPoint::kCell == GameConfig::GRID_WIDTH && MapPoint::kCell == GameConfig::GRID_HEIGHT);

namespace MapPoint {

Vec2 getPixelPoint(Cell cell) { return {(cell.x + 0.5f) * kCell, (cell.y + 0.5f) * kCell}; }

Cell getGridPoint(Vec2 pixel) { return {static_cast<int>(std::floor(pixel.x / kCell)), static_cast<int>(std::floor(pixel.y / kCell))}; }

// The cells may come from anywhere, and so be further apart than a whole number tells.
float getDistance(Cell a, Cell b) {
    return std::hypot(static_cast<float>(a.x) - static_cast<float>(b.x), static_cast<float>(a.y) - static_cast<float>(b.y));
}

float getDirAngle(Vec2 from, Vec2 to) {
    Vec2 way = to - from;
    if (way == Vec2{}) return 0;
    float angle = std::atan2(way.y, way.x) * static_cast<float>(1 / GameConfig::PI_180);
    if (angle < 0) angle += 360;
    return angle < 360 ? angle : 0;  // a hair below 0 rounds up to 360
}

float getDirAngle(Cell from, Cell to) {
    return getDirAngle(
        Vec2{static_cast<float>(from.x), static_cast<float>(from.y)}, Vec2{static_cast<float>(to.x), static_cast<float>(to.y)});
}

int getDirType(float angle) {
    return static_cast<int>(-std::lround(angle / 45) & 7);  // angles run against the clock, directions with it
}

Cell getDirPoint(int direction) {
    static constexpr Cell kSteps[] = {{1, 0}, {1, -1}, {0, -1}, {-1, -1}, {-1, 0}, {-1, 1}, {0, 1}, {1, 1}};
    return direction >= 0 && direction < 8 ? kSteps[direction] : Cell{};
}

std::vector<Cell> combinePath(const std::vector<Cell>& path) {
    std::vector<Cell> ends;
    for (size_t i = 0; i < path.size(); ++i) {
        bool inner = i > 0 && i + 1 < path.size();
        if (inner && path[i].x - path[i - 1].x == path[i + 1].x - path[i].x && path[i].y - path[i - 1].y == path[i + 1].y - path[i].y)
            continue;
        ends.push_back(path[i]);
    }
    return ends;
}

std::vector<Cell> deletePointByRange(std::vector<Cell> path, float range) {
    // From the end, so that a way that passes the target behind a wall goes on to the right side of it.
    if (path.empty()) return path;
    Cell target = path.back();
    while (path.size() > 1 && isPosEqualInRange(path[path.size() - 2], target, range)) path.pop_back();
    return path;
}

}  // namespace MapPoint
