// What a map keeps of its camera, its decorations and the touches on it. For the files of GameMap alone.
#pragma once

#include <array>
#include <optional>

#include "core/figure/FrameAnimator.h"
#include "core/figure/Role.h"
#include "core/scene/map/GameMap.h"
#include "core/scene/map/Maper.h"

struct GameMap::State {
    Maper* ground = nullptr;
    std::array<Node*, HURT + 1> layers{};

    // --- Camera
    Weak<Role> role;
    std::optional<Vec2> focus;  // the point of the map that the scrolling keeps at one place of the screen
    std::optional<Vec2> quakeOrigin;  // where the map was before it shook, until it is scrolled
    bool moving = false;  // a scripted scroll or a zoom
    bool zooming = false;

    // --- Decorations: those near the role stand on the map
    std::vector<MapDecoration> decorations;
    int moves = 0;  // of the role, since the last look at them

    // --- Touches and selection
    Timer walkProtection;
    bool isSelecting = false;  // somebody was selected; may have ended meanwhile
    int steps = 0;  // towards the next automatic choice
    Weak<FrameAnimator> ring, redMark, blueMark;
    bool ringFollows = false;
};
