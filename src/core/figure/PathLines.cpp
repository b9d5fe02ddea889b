/*
 * Collects paths and stops and draws them all again whenever one is added. Nothing is dropped, so
 * the lines stay as long as the node does.
 */
#include "core/figure/PathLines.h"

#include "core/scene/map/GameMap.h"

// Found again by its name, so a map has one such node. The reference stays good after the move,
// since only the ownership passes to the map.
PathLines& PathLines::of(GameMap& map) {
    constexpr const char* name = "mapDrawNode";
    if (auto* lines = map.find<PathLines>(name)) return *lines;
    auto made = std::make_unique<PathLines>();
    PathLines& lines = *made;
    lines.setName(name);
    map.addElement(std::move(made), 1000);
    return lines;
}

void PathLines::add(const std::vector<Cell>& path) {
    paths_.push_back(path);
    redraw();
}

void PathLines::addStop(Cell cell) {
    stops_.push_back(cell);
    redraw();
}

void PathLines::build(Mesh& mesh) {
    const auto dot = [&mesh](Cell cell, float radius, Color color) {
        const Vec2 at = MapPoint::getPixelPoint(cell);
        mesh.area({at.x - radius, at.y - radius, radius * 2, radius * 2}, color);
    };
    for (const auto& path : paths_)
        for (size_t i = 1; i < path.size(); ++i) {
            // Starts at the second cell: a path of one cell draws nothing.
            mesh.line(MapPoint::getPixelPoint(path[i - 1]), MapPoint::getPixelPoint(path[i]), 1, {0, 255, 0});
            dot(path[i], 5, {255, 0, 0});
        }
    for (const Cell cell : stops_) dot(cell, 10, {0, 0, 255});
}
