// Reads the markup of rich texts: tolerant, in one pass, and cheap for whatever is handed in.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/ui/Font.h"

struct Markup {
    static constexpr char32_t kPicture = 0xfffc;  // stands in the text for a picture

    struct Look {  // of a stretch of characters
        TextStyle style;
        int link = -1;  // in `links`
        int picture = -1;  // in `pictures`: the stretch is that picture
    };
    struct Picture {
        std::string source;  // a path; of an animation its name
        Size size;  // 0: the picture's own
        bool animation = false;
    };

    std::u32string text;  // without tags, lines ended by '\n'
    std::vector<int> lookOf;  // of each character, in `looks`
    std::vector<Look> looks;
    std::vector<Picture> pictures;
    std::vector<std::string> links;

    Markup() = default;
    Markup(std::string_view source, const TextStyle& defaults);
};
