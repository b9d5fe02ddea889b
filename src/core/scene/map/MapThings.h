// What stands on a painted map: houses, walls, trees, rocks. Seen from the south and from above.
#pragma once

#include <memory>
#include <string_view>

#include "engine/draw/Bitmap.h"

struct MapThing {
    Bitmap picture;
    int left = 0, bottom = 0;  // how far it reaches out to the left of its footprint, and below it
};

// A thing of a plan with a footprint of w x d cells; a few `variant`s of each kind differ a little. The same picture
// serves all that are alike. May be called from any thread. An unknown kind gives an empty picture.
std::shared_ptr<const MapThing> paintMapThing(std::string_view kind, int w, int d, uint32_t variant);
