// Keeps pictures for those who asked for them, and for a while longer: how long, a GameConfig::ClearType says.
#pragma once

#include <functional>
#include <string_view>

#include "engine/base/Owner.h"
#include "engine/draw/Picture.h"

class ResCacheManager {
public:
    // Loads a picture beside the game and holds it for `owner`.
    static void loadImage(Owner& owner, std::string_view path, int clearType, std::function<void(PictureRef)> callback = {});

    static void removeAllUnused();  // all that no owner holds and that may ever go; for low memory
    static void removeUnusedTextures();  // pictures that nobody shows and nobody keeps
    static void reload();  // files have come or gone: tables, layouts and pictures are read anew
    static void changeScene();  // the next scene has been loaded

    static void dumpResCached();  // into the log: what is kept, and for how many owners
    static void dumpTextureCached();
};
