// Where the lines of a text end.
#pragma once

#include <string_view>
#include <vector>

struct LineBreak {
    // The end of the line that starts at `from`: past its line feed, or where the next line starts. `widths` are those
    // of the characters. Closing signs never start a line, opening ones never end one, and blanks at its end don't count.
    // `words`: Latin words and numbers stay whole where they fit.
    static size_t end(std::u32string_view text, const std::vector<float>& widths, size_t from, float width, bool words = true);
    static bool allowed(char32_t before, char32_t after, bool words = true);
};
