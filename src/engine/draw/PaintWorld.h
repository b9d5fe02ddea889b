// The ground of maps without pictures of their own.
#pragma once

#include <functional>
#include <string_view>

#include "engine/draw/Paint.h"

namespace art {

// The ground of a map, tile by tile without seams. (left, top) is the tile's corner in pixels from the map's upper
// left. `cell` tells what lies there, by column and row from the same corner: 0 open, 1 blocked, 2 shade.
struct Ground {
    std::string_view map;  // its picture's name decides the soil
    std::function<int(int column, int row)> cell;  // empty: open everywhere
    int cellSize = 30;
};
Bitmap paintGround(int w, int h, int left, int top, const Ground& ground);

}  // namespace art
