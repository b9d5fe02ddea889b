// Pictures as the screen holds them: small ones share atlas pages, so that a full screen is a handful of batches.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/base/Geometry.h"
#include "engine/base/Owner.h"
#include "engine/draw/Bitmap.h"

struct SDL_Texture;

struct Picture {
    SDL_Texture* texture = nullptr;
    Rect uv{0, 0, 1, 1};  // within the texture; its y runs downwards
    Size size;  // natural size in design pixels
    Insets insets;  // a stand-in's own borders for stretching
    bool standIn = false;
    std::string_view words = {};  // a stand-in's that says something: widgets write it across its middle
    std::shared_ptr<void> place;  // keeps its place in the atlas

    // The same, ready to be drawn. A stand-in is painted only when somebody looks at it: before that it knows its size.
    const Picture& seen() const { return paint ? paint() : *this; }
    std::function<const Picture&()> paint = {};
};
using PictureRef = std::shared_ptr<const Picture>;

class Pictures {
public:
    // Always gives a picture: the file of that path, or its stand-in (with one line in the log the first time).
    // `grey`: the copy without colours.
    static PictureRef get(std::string_view path, bool grey = false);
    // The same, decoded beside the game; the handler runs at once when the picture is there already.
    static void load(Owner& owner, std::string path, bool grey, std::function<void(PictureRef)> handler);

    static PictureRef add(const Bitmap& bitmap);  // drawn by code: glyphs, snapshots
    // Drawn by code that takes its time: beside the game, like the loading of files.
    static void paint(Owner& owner, bool grey, std::function<Bitmap()> painter, std::function<void(PictureRef)> handler);
    static const PictureRef& white();  // one white point, for plain areas

    static void forget(std::string_view path);  // its file has changed
    static void reload();  // any file may have: who shows a picture keeps it, who asks gets it anew
    static void removeUnused();  // drops what nobody shows
    static void removeUnused(std::string_view path);  // the one of that path, if nobody shows it
    // Whether these bytes are a whole PNG or JPEG picture with sides up to `longest`. What comes from outside is asked this
    // before it is kept: a few bytes can unpack to more than the memory holds.
    static bool isPicture(std::string_view bytes, int longest);
    static void step();  // hands over what was decoded; the engine's, once a step
    static void close();  // with the screen
    static int screen();  // grows with every closed screen and reload: pictures kept elsewhere are void then
    static std::string report();  // what is held, for the log
};
