// The ways of the own role and where they ended, drawn on the map for developers (GM::IsDrawPathLine).
#pragma once

#include <vector>

#include "core/scene/map/MapPoint.h"
#include "engine/node/Node.h"

class GameMap;

class PathLines final : public Node {
public:
    static PathLines& of(GameMap& map);  // made on first use
    void add(const std::vector<Cell>& path);
    void addStop(Cell cell);

protected:
    void build(Mesh& mesh) override;

private:
    std::vector<std::vector<Cell>> paths_;
    std::vector<Cell> stops_;
};
