// Characters as pictures, each drawn once for its size. Sizes are design pixels; on denser screens the
// pictures are as much finer. Widgets show texts; only they need this.
#pragma once

#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/draw/Mesh.h"
#include "engine/draw/Picture.h"

// How a text looks.
struct TextStyle {
    int size = 22;
    Color color{240, 250, 255, 255};
    int outline = 0;  // width of the outline, 0: none
    Color outlineColor{0, 0, 0, 255};
    bool shadow = false;
    Color shadowColor{0, 0, 0, 160};
    Vec2 shadowOffset{1, -2};
    bool bold = false;
    bool underline = false;
    std::string font;  // "": the game's own; else a file ("font/zyziti.TTF"), or picture digits ("font/VIPNew.fnt")
    bool operator==(const TextStyle&) const = default;
};

struct Glyph {
    PictureRef picture;  // white, to be tinted; nothing for blanks
    Rect place;  // of the picture, from the pen's place on the base line
};

class Font {
public:
    // The one for a style's font, size and weight. It stays until the next frame.
    static Font& of(const TextStyle& style);

    float advance(char32_t character);  // to the next character; draws nothing
    const Glyph& glyph(char32_t character);
    const Glyph& outline(char32_t character, int width);  // to be put behind the glyph
    float lineHeight() const { return lineHeight_; }
    float ascent() const { return ascent_; }  // from the base line to the top of the line

    // Adds a line of text to a mesh, with all that its style says, from a pen's place on the base line; gives the x
    // where it ends. `clip`: what lies outside it is cut off.
    static float draw(Mesh& mesh, std::u32string_view text, const TextStyle& style, Vec2 pen, const Rect* clip = nullptr);
    static float snap(float length);  // to whole pixels of the device

    // Before each frame, by the stage: starts anew after a change of the scale, or when too much is held.
    static void refresh();
    // Grows with it: texts laid out under another version are laid out again.
    static int version();
    static void close();  // with the screen
    static int renderedCount();  // glyphs drawn so far: a still screen draws none

private:
    friend struct FontStore;
    struct Face;
    struct Entry {
        Face* face = nullptr;  // nothing: a blank, or a box for what no font has
        float advance = 0;
        bool drawn = false;
        Glyph glyph;
        std::vector<std::pair<int, Glyph>> outlines;  // by width
    };
    Font(const TextStyle& style, float scale);
    Entry& entry(char32_t character);
    Glyph render(const Entry& entry, char32_t character, int outline) const;
    Face* faceOf(char32_t character) const;
    void readDigits();

    std::string name_;
    int size_, pixels_;
    bool bold_;
    float scale_, lineHeight_, ascent_;
    const struct DigitLook* digits_ = nullptr;  // painted digits
    std::unordered_map<char32_t, Entry> entries_;
};
