// Digits, and words that single letters stand for, made of pictures: "font/fight_attack.fnt". Where such a font
// file is missing, they are painted from the game's own font.
#pragma once

#include <algorithm>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/Picture.h"

// A character as a font draws it.
struct Raster {
    Bitmap bitmap;
    int left = 0, top = 0;  // of the bitmap, from the pen's place on the base line, in pixels
};

// How the painted ones of a font look.
struct DigitLook {
    Color top, bottom, edgeColor;
    std::map<char32_t, std::u32string> words;  // what a character shows where that isn't itself

    struct Letter {
        Raster filled, outlined;
        int advance;
    };

    static const DigitLook& of(std::string_view font);
    static int edge(int pixels) { return std::max(1, pixels / 12); }  // its width, for a font of that many pixels
    std::u32string word(char32_t character) const;
    Raster paint(const std::vector<Letter>& letters, int pixels) const;
};

// A font file in the usual text form, one line for each character, with one picture that holds them all.
struct DigitFile {
    struct Sign {
        PictureRef picture;
        float left, top, advance;  // `top`: from the top of the line down
    };
    float lineHeight = 0;
    std::map<char32_t, Sign> signs;  // none: not readable

    static DigitFile read(const std::string& path);
};
