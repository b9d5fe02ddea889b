/*
 * Adds up character widths from `from` on, remembering the latest place where a break is allowed,
 * and returns to that place once the width is exceeded.
 */
#include "engine/ui/LineBreak.h"

#include <string>

namespace {

constexpr std::u32string_view kClosing = U"，。、；：？！…—～·’”）》〉」』】〕〗｝］％℃,.;:?!)]}%";
constexpr std::u32string_view kOpening = U"‘“（《〈「『【〔〖｛［([{";

bool isOneOf(char32_t c, std::u32string_view set) { return set.find(c) != set.npos; }
bool isWord(char32_t c) { return c > ' ' && c < 0x2000; }

}  // namespace

bool LineBreak::allowed(char32_t before, char32_t after, bool words) {
    if (after == ' ') return false;
    if (before == ' ') return true;
    if (words && isWord(before) && isWord(after)) return false;
    return !isOneOf(after, kClosing) && !isOneOf(before, kOpening);
}

size_t LineBreak::end(std::u32string_view text, const std::vector<float>& widths, size_t from, float width, bool words) {
    float x = 0;
    size_t best = 0;
    for (size_t i = from; i < text.size(); ++i) {
        if (text[i] == '\n') return i + 1;
        if (i > from && allowed(text[i - 1], text[i], words)) best = i;
        x += widths[i];
        // A `best` of 0 means no place was found, as a real one lies past `from`; the line is then
        // cut here. Its first character stays however wide, so the result is beyond `from`.
        if (x > width + 0.01f && i > from && text[i] != ' ') return best ? best : i;
    }
    return text.size();
}
