// Draws what stands in for a picture that the resource folders lack. All stand-ins share one look: dark
// ink panels, gold frames, jade and vermilion for buttons and warnings.
#pragma once

#include <string_view>

#include "engine/draw/Bitmap.h"

struct StandIn {
    Bitmap bitmap;  // at its natural size
    Insets insets;  // borders that keep their size when the picture is stretched; all 0: it scales as a whole
    std::string_view words = {};  // what a word picture says; written across its middle
};

// The kind (panel, button, tab, icon, head, bar, ...) is told from the path's folder and name. The same path
// always gives the same picture, and names that differ give pictures that can be told apart where that matters.
// May be called from any thread.
// Frames of a set are asked for as "liveThing/<family>/<id>/<facing>_<frame>.png" and "effect/<id>/<frame>.png".
StandIn paintStandIn(std::string_view path);
Size standInSize(std::string_view path);  // its bitmap's, known without painting
