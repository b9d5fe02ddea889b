// Cells of the walk grid, pixels of the map, and the eight directions: 0 right, 1 right-down, 2 down, ... clockwise.
#pragma once

#include <vector>

#include "engine/base/Geometry.h"

struct Cell {
    int x = 0, y = 0;
    bool operator==(const Cell&) const = default;
    Cell operator+(Cell o) const { return {x + o.x, y + o.y}; }
};

namespace MapPoint {

constexpr int kCell = 30;  // pixels, both ways

Vec2 getPixelPoint(Cell cell);  // the middle of the cell
Cell getGridPoint(Vec2 pixel);  // the cell that holds it
float getDistance(Cell a, Cell b);  // straight, in cells
inline bool isPosEqualInRange(Cell a, Cell b, float range) { return getDistance(a, b) <= range; }

// Degrees from the right, against the clock; 0 also for points that coincide.
float getDirAngle(Vec2 from, Vec2 to);
float getDirAngle(Cell from, Cell to);
int getDirType(float angle);  // the direction it points in
// The direction a figure faces then: all eight. Which of them have pictures of their own is the frame sets' affair.
inline int getDirType2(float angle) { return getDirType(angle); }
Cell getDirPoint(int direction);  // one cell's step; {0, 0} for -1

std::vector<Cell> combinePath(const std::vector<Cell>& path);  // the ends of its straight runs
std::vector<Cell> deletePointByRange(std::vector<Cell> path, float range);  // stops within `range` cells of its end

}  // namespace MapPoint
