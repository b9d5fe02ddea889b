// Digits, and words that single letters stand for, made of pictures: "font/fight_attack.fnt". Where such a font
// file is missing, they are painted from the game's own font.
#pragma once

#include <map>
#include <string>
#include <string_view>

#include "engine/draw/Picture.h"

// How the painted ones of a font look.
struct DigitLook {
    Color top, bottom, edge;
    std::map<char32_t, std::u32string> words;     // what a character shows where that isn't itself

    static const DigitLook& of(std::string_view font);
    std::u32string word(char32_t character) const;
};

// A font file in the usual text form, one line for each character, with one picture that holds them all.
struct DigitFile {
    struct Sign {
        PictureRef picture;
        float left, top, advance;                 // `top`: from the top of the line down
    };
    float lineHeight = 0;
    std::map<char32_t, Sign> signs;               // none: not readable

    static DigitFile read(const std::string& path);
};
