/*
 * Fills placeholders in texts and holds the UTF-8 and text helpers around that. fillText() copies
 * plain text through and hands each "%" to readPlaceholder(); append() then has show() turn the
 * value into text and pads the result to its width. Values pass through Value, so a number given
 * as text still works with "%d". Widths and precisions of texts count characters, not bytes, which
 * is why the filling relies on the same decoder as toCharacters() and characterCount().
 */
#include "engine/base/Format.h"

#include <algorithm>
#include <charconv>

#include "engine/base/Value.h"

namespace {

constexpr int MAX_WIDTH = 200;  // a larger width or precision in a text is a slip, not a wish
constexpr char32_t BROKEN = 0xFFFD;

// One placeholder as it stands in the text.
struct Placeholder {
    bool left = false, zeros = false, plus = false;
    // A precision of -1 means that none was given; "%.f" gives 0 instead.
    int width = 0, precision = -1;
    char kind = 0;
    size_t length = 0;  // in the text; 0: this "%" begins no placeholder
};

bool isDigit(char c) { return c >= '0' && c <= '9'; }

// Takes all the digits but caps the number at each step, so that a long row of them cannot
// overflow: "9999" goes 9, 99, 200, 200.
int readNumber(std::string_view text, size_t& at) {
    int number = 0;
    for (; at < text.size() && isDigit(text[at]); ++at) number = std::min(number * 10 + (text[at] - '0'), MAX_WIDTH);
    return number;
}

// Expects the text to begin with "%". Flags may come in any order and more than once. In "%05d"
// the 0 is a flag and 5 the width; in "%10d" the 1 ends the flags, so the width is 10.
Placeholder readPlaceholder(std::string_view text) {
    Placeholder found;
    size_t at = 1;
    for (; at < text.size() && std::string_view("-0+").find(text[at]) != std::string_view::npos; ++at)
        (text[at] == '-' ? found.left : text[at] == '0' ? found.zeros : found.plus) = true;
    found.width = readNumber(text, at);
    if (at < text.size() && text[at] == '.') found.precision = readNumber(text, ++at);
    // Without a known letter here the length stays 0, and the caller keeps the "%" as plain text.
    if (at < text.size() && std::string_view("sdiufgxc").find(text[at]) != std::string_view::npos) {
        found.kind = text[at];
        found.length = at + 1;
    }
    return found;
}

// Cuts between characters, so a Chinese character is never split. A text that is short enough
// comes back byte for byte, broken bytes included.
std::string cut(std::string_view text, int characters) {
    std::u32string all = toCharacters(text);
    return static_cast<int>(all.size()) <= characters ? std::string(text) : toUtf8(std::u32string_view(all).substr(0, characters));
}

// The value as the placeholder shows it, before it is padded. `isNumber` tells whether zeros may pad it.
std::string show(const Placeholder& how, const FormatArg& arg, bool& isNumber) {
    using Kind = FormatArg::Kind;
    // The common type does the conversions below: the text "7" under "%03d" becomes the number 7
    // and then "007".
    Value value = arg.kind == Kind::Whole ? Value(arg.whole) : arg.kind == Kind::Real ? Value(arg.real) : Value(std::string(arg.text));
    if (how.kind == 's' || (how.kind == 'c' && value.isText()))
        return how.precision < 0 ? value.toText() : cut(value.toText(), how.precision);
    // Returns before isNumber is set, so such a text is padded with spaces even where the
    // placeholder asks for zeros.
    if (std::isnan(value.toDouble(NAN))) return value.toText();  // a text that is no number

    int precision = how.precision < 0 ? 6 : how.precision;
    isNumber = how.kind != 'c';
    switch (how.kind) {
        case 'f': return fmt::format("{:.{}f}", value.toDouble(), precision);
        case 'g': return fmt::format("{:.{}g}", value.toDouble(), precision);
        case 'x': return fmt::format("{:x}", static_cast<uint64_t>(value.toInt64()));
        // 0x110000 is one past the last character, so anything too large reaches toUtf8() as
        // invalid and comes out as U+FFFD.
        case 'c': return toUtf8(std::u32string(1, static_cast<char32_t>(std::clamp<int64_t>(value.toInt64(), 0, 0x110000))));
        // Serves d, i and u alike: fractions are dropped, 3.7 gives "3", and a negative number
        // keeps its minus even under "%u".
        default: return std::to_string(value.toInt64());
    }
}

void append(std::string& out, const Placeholder& how, const FormatArg& value) {
    bool isNumber = false;
    std::string text = show(how, value, isNumber);
    // The sign goes in before the width is measured, since it takes up one of the places. "%+05d"
    // with 42 makes "+42", two places are missing, and the zeros go behind the sign: "+0042".
    if (isNumber && how.plus && text[0] != '-') text.insert(text.begin(), '+');
    int missing = how.width - static_cast<int>(characterCount(text));
    if (missing > 0) {
        if (how.left) text.append(missing, ' ');
        else if (how.zeros && isNumber) text.insert(text[0] == '-' || text[0] == '+' ? 1 : 0, missing, '0');
        else text.insert(0, missing, ' ');
    }
    out += text;
}

// Takes the first character off the text.
char32_t takeCharacter(std::string_view& text) {
    // The text must not be empty. Only this one byte is taken until the whole sequence has proved
    // valid, so after a broken start the reading goes on at the very next byte and always moves
    // forward.
    unsigned char first = text[0];
    text.remove_prefix(1);
    if (first < 0x80) return first;
    // The number of bytes that must follow. 0x80 to 0xC1 and 0xF5 upwards cannot begin a character
    // and give 0.
    int more = first >= 0xF0 && first < 0xF5 ? 3 : first >= 0xE0 && first < 0xF0 ? 2 : first >= 0xC2 && first < 0xE0 ? 1 : 0;
    if (!more || static_cast<int>(text.size()) < more) return BROKEN;
    // Keeps the payload of the first byte: five bits with one byte to follow, four with two, three
    // with three.
    char32_t code = first & (0x3F >> more);
    for (int i = 0; i < more; ++i) {
        unsigned char next = text[i];
        if ((next & 0xC0) != 0x80) return BROKEN;
        code = code << 6 | (next & 0x3F);
    }
    constexpr char32_t least[] = {0, 0x80, 0x800, 0x10000};
    // Refuses characters written with more bytes than they need, as E0 80 80 for 0, as well as
    // surrogates and codes beyond Unicode.
    if (code < least[more] || code > 0x10FFFF || (code >= 0xD800 && code < 0xE000)) return BROKEN;
    text.remove_prefix(more);
    return code;
}

}  // namespace

std::string fillText(std::string_view format, const std::vector<FormatArg>& values) {
    std::string out;
    size_t used = 0;
    while (!format.empty()) {
        size_t percent = std::min(format.find('%'), format.size());
        out += format.substr(0, percent);
        format.remove_prefix(percent);
        if (format.empty()) break;
        // Has to come before readPlaceholder(), which would find no letter in "%%" and leave both
        // signs standing.
        if (format.starts_with("%%")) {
            out += '%';
            format.remove_prefix(2);
            continue;
        }
        Placeholder found = readPlaceholder(format);
        // Values are used up in the order of the placeholders; one that stays in the text uses up
        // none.
        if (found.length && used < values.size()) append(out, found, values[used++]);
        else out += format.substr(0, std::max<size_t>(found.length, 1));
        format.remove_prefix(std::max<size_t>(found.length, 1));
    }
    return out;
}

std::string escapeMarkup(std::string_view text) {
    std::string out;
    out.reserve(text.size());
    for (char c : text) {
        switch (c) {
            case '<': out += "&lt;"; break;
            case '>': out += "&gt;"; break;
            case '&': out += "&amp;"; break;
            case '"': out += "&quot;"; break;
            case '\'': out += "&apos;"; break;
            default: out += c;
        }
    }
    return out;
}

std::u32string toCharacters(std::string_view text) {
    std::u32string out;
    out.reserve(text.size());
    while (!text.empty()) out += takeCharacter(text);
    return out;
}

std::string toUtf8(std::u32string_view text) {
    std::string out;
    out.reserve(text.size() * 3);
    for (char32_t c : text) {
        if (c > 0x10FFFF || (c >= 0xD800 && c < 0xE000)) c = BROKEN;
        if (c < 0x80) {
            out += static_cast<char>(c);
            continue;
        }
        // For U+20AC two bytes follow: the first is 0xE0 | 2 = 0xE2, then come the next six bits
        // as 0x82 and the last six as 0xAC.
        int more = c < 0x800 ? 1 : c < 0x10000 ? 2 : 3;
        constexpr int lead[] = {0, 0xC0, 0xE0, 0xF0};
        out += static_cast<char>(lead[more] | c >> 6 * more);
        while (more--) out += static_cast<char>(0x80 | (c >> 6 * more & 0x3F));
    }
    return out;
}

size_t characterCount(std::string_view text) {
    size_t count = 0;
    for (; !text.empty(); ++count) takeCharacter(text);
    return count;
}

// A leading minus is accepted, but no plus and no blanks. An empty text and a number beyond the
// range give `absent` too.
long long parseWhole(std::string_view text, long long absent) {
    long long number = 0;
    auto [rest, fault] = std::from_chars(text.data(), text.data() + text.size(), number);
    return fault == std::errc() && rest == text.data() + text.size() ? number : absent;
}

// Gives one part more than there are separators: "a,,b" has an empty part in the middle, and an
// empty text gives one empty part.
std::vector<std::string> splitText(std::string_view text, char separator) {
    std::vector<std::string> parts;
    for (size_t end; (end = text.find(separator)) != std::string_view::npos; text.remove_prefix(end + 1))
        parts.emplace_back(text.substr(0, end));
    parts.emplace_back(text);
    return parts;
}

std::string trimText(std::string_view text) {
    // The wide blank has three bytes, so it is compared as a whole; within the set of single bytes
    // it could tear other characters apart. The loop repeats because both sorts of blanks may
    // alternate.
    constexpr std::string_view blank = " \t\r\n\v\f", wide = "　";  // as wide as a Chinese character
    while (true) {
        text = text.substr(0, text.find_last_not_of(blank) + 1);
        text.remove_prefix(std::min(text.find_first_not_of(blank), text.size()));
        if (text.starts_with(wide)) text.remove_prefix(wide.size());
        else if (text.ends_with(wide)) text.remove_suffix(wide.size());
        else return std::string(text);
    }
}
