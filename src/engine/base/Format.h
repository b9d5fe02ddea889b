// Fills texts that come from tables. A wrong placeholder, a missing or a surplus value never does harm:
// a placeholder without a value stays in the text as it is.
#pragma once

#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

// One value for a placeholder.
class FormatArg {
public:
    template <class T, std::enable_if_t<std::is_integral_v<T> || std::is_enum_v<T>, int> = 0> FormatArg(T number)
        : kind(Kind::Whole), whole(static_cast<long long>(number)) {}
    template <class T, std::enable_if_t<std::is_floating_point_v<T>, int> = 0> FormatArg(T number) : kind(Kind::Real), real(number) {}
    FormatArg(std::string_view value) : kind(Kind::Text), text(value) {}
    FormatArg(const std::string& value) : kind(Kind::Text), text(value) {}
    FormatArg(const char* value) : kind(Kind::Text), text(value ? value : "") {}

    enum class Kind { Whole, Real, Text } kind;
    long long whole = 0;
    double real = 0;
    std::string_view text;
};

// Placeholders: %s %d %i %u %f %g %x %c with flags, width and precision ("%02d", "%0.1f"), and %%.
std::string fillText(std::string_view format, const std::vector<FormatArg>& values);

template <class... T> std::string fill(std::string_view format, const T&... values) { return fillText(format, {FormatArg(values)...}); }

// A text from outside (a player's name, a chat line) made safe for rich-text markup.
std::string escapeMarkup(std::string_view text);

// UTF-8: broken bytes count as one character each and are replaced by U+FFFD.
std::u32string toCharacters(std::string_view text);
std::string toUtf8(std::u32string_view text);
size_t characterCount(std::string_view text);

// Whole numbers from a text of digits with nothing else around them; `absent` for everything else.
long long parseWhole(std::string_view text, long long absent);
std::vector<std::string> splitText(std::string_view text, char separator);
std::string trimText(std::string_view text);
