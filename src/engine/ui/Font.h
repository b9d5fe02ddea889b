// Single characters as pictures. Sizes are design pixels; on denser screens the pictures are as much finer.
#pragma once

#include <string>

#include "engine/draw/Picture.h"

// How a text looks.
struct TextStyle {
    int size = 22;
    Color color{240, 250, 255, 255};
    int outline = 0;                              // width of the outline, 0: none
    Color outlineColor{0, 0, 0, 255};
    bool shadow = false;
    Color shadowColor{0, 0, 0, 160};
    Vec2 shadowOffset{1, -2};
    bool bold = false;
    bool underline = false;
    std::string font;                             // "": the game's own; else a path below "fonts/", or "digits/<name>" for picture digits
    bool operator==(const TextStyle&) const = default;
};

struct Glyph {
    PictureRef picture;                           // nothing for blanks; white, to be tinted
    PictureRef outline;                           // behind it, with the style's outline
    Rect place;                                   // of the picture, from the pen's place on the base line
    Rect outlinePlace;
    float advance = 0;                            // to the next character
};

class Font {
public:
    static const Glyph& glyph(char32_t character, const TextStyle& style);
    static float lineHeight(const TextStyle& style);
    static float ascent(const TextStyle& style);  // from the base line to the top of the line
    static void close();                          // with the screen
    static int renderedCount();                   // glyphs drawn so far: a still screen draws none
};
