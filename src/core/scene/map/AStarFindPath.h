// Finds ways on the walk grid of one map. Cells outside the grid are blocked.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "core/scene/map/MapPoint.h"

class AStarFindPath {
public:
    AStarFindPath();
    ~AStarFindPath();
    void init(std::vector<uint8_t> grid, int width, int height);  // row after row, cell (0, 0) first
    void setZone(Cell cell, int value);  // outside the grid: ignored
    void changed();  // after a batch of setZone

    int getZoneInfo(Cell cell) const;  // 0 open, 1 blocked, 2 shade
    bool isCanMove(Cell cell) const { return getZoneInfo(cell) != 1; }
    bool isReachable(Cell from, Cell to) const;  // at once, without a search
    // From start to end, both included, each cell beside the one before; empty when there is no way.
    std::vector<Cell> findWay(Cell start, Cell end) const;
    int width() const;
    int height() const;

private:
    struct Grid;
    std::unique_ptr<Grid> grid_;
};
