// A picture in memory: straight (not premultiplied) RGBA, the first row on top.
#pragma once

#include <vector>

#include "engine/base/Geometry.h"

struct Bitmap {
    int width = 0, height = 0;
    std::vector<Color> pixels;

    Bitmap() = default;
    Bitmap(int w, int h, Color fill = {0, 0, 0, 0}) : width(w), height(h), pixels(size_t(w) * h, fill) {}
    bool empty() const { return pixels.empty(); }
    Color& at(int x, int y) { return pixels[size_t(y) * width + x]; }
    const Color& at(int x, int y) const { return pixels[size_t(y) * width + x]; }
};
