// Pictures that fill a screen: landscapes in ink and colour, with peaks, clouds, palaces and travellers.
#pragma once

#include "engine/draw/Paint.h"

namespace art {

struct Mood {
    Color skyTop, skyMiddle, skyLow;
    Color rock, mist;  // the near peaks, and what they sink into
    Color light;  // sun or moon, windows, rims
    Vec2 orb;  // where sun or moon stands, as parts of the picture
    float orbSize = 0.1f;  // radius as a part of the height; 0: none
    uint32_t seed = 1;
    bool stars = false;
};

enum class Sight { None, Palace, Travellers, Lanterns };

Bitmap paintLandscape(int w, int h, const Mood& mood, Sight sight);

// Some landscape for a name, dimmed so that a window's text stands out on it.
Bitmap paintAnyLandscape(int w, int h, uint32_t seed, float dim);

Bitmap paintLogin(int w, int h);
Bitmap paintLoading(int w, int h, int which);

// A map as a small painted scroll.
Bitmap paintChart(int w, int h, uint32_t seed);

// An island with one sight, as on the world map.
Bitmap paintIsland(int w, int h, std::string_view sight, uint32_t seed);

}  // namespace art
