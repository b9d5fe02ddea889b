/*
 * Turns numbers, texts and colours into the forms that windows show. The short forms share
 * shorten() and differ in unit table, threshold and decimals; the Chinese words come from the
 * recursive chinese(), which numToChar() guards against negative input.
 */
#include "core/system/PublicFunction.h"

#include "engine/base/Format.h"

namespace {

struct Unit {
    int64_t size;
    const char* name;
};
constexpr Unit kChinese[] = {{1'000'000'000'000, "万亿"}, {100'000'000, "亿"}, {10'000, "万"}};
constexpr Unit kEnglish[] = {{1'000'000'000'000, "T"}, {1'000'000'000, "B"}, {1'000'000, "M"}, {1'000, "K"}};

template <size_t count> std::string shorten(int64_t number, int64_t from, int decimals, const Unit (&units)[count]) {
    // INT64_MIN has no positive counterpart, so it is left to the next line, which writes it in
    // full.
    if (number < 0 && number > INT64_MIN) return "-" + shorten(-number, from, decimals, units);
    if (number < from) return std::to_string(number);
    // The threshold must not lie below the smallest unit, or no unit would be found here.
    const Unit unit = *std::ranges::find_if(units, [number](const Unit& u) { return u.size <= number; });
    const int64_t whole = number / unit.size;
    std::string text = std::to_string(whole);
    if (whole < 1000) {  // more digits than these say nothing
        const int64_t scale = decimals == 2 ? 100 : 10;
        // With two decimals 100500 has whole 10 and rest 500; 500 / 100 is 5, padded to ".05", so
        // "10.05万". With one decimal 120000 gives "12.0", cut to "12万".
        text += fmt::format(".{:0{}}", number % unit.size / (unit.size / scale), decimals);
        text.erase(text.find_last_not_of('0') + 1);
        if (text.back() == '.') text.pop_back();
    }
    return text + unit.name;
}

std::string chinese(int64_t number) {
    static constexpr const char* digits[] = {"零", "一", "二", "三", "四", "五", "六", "七", "八", "九"};
    static constexpr Unit units[] = {{100'000'000, "亿"}, {10'000, "万"}, {1'000, "千"}, {100, "百"}, {10, "十"}};
    for (const Unit& unit : units) {
        if (number < unit.size) continue;
        // The part above the unit and the rest are spelled by the same function. For 105 the rest
        // 5 is below 100 / 10, so a "零" fills the gap: "一百零五".
        const int64_t rest = number % unit.size;
        return chinese(number / unit.size) + unit.name + (rest == 0 ? "" : (rest < unit.size / 10 ? "零" : "") + chinese(rest));
    }
    return digits[number];
}

}  // namespace

std::string getShortNum(int64_t number, bool narrow) { return shorten(number, narrow ? 10'000 : 100'000, 1, kChinese); }
std::string getShortNum2(int64_t number) { return shorten(number, 10'000, 2, kChinese); }
std::string getEngNum(int64_t number) { return shorten(number, 1'000, 1, kEnglish); }

std::string getConstNum(int64_t number) {
    // The larger unit is tried first: 300000000 becomes "3亿", not "30000万".
    for (const Unit& unit : {kChinese[1], kChinese[2]})
        if (number != 0 && number % unit.size == 0) return std::to_string(number / unit.size) + unit.name;
    return std::to_string(number);
}

std::string numToChar(int64_t number) {
    const std::string text = chinese(std::max<int64_t>(number, 0));
    // 12 is spelled "一十二" and loses its first character; 112 keeps its "一十", which is not at the
    // start.
    return text.starts_with("一十") ? text.substr(std::string_view("一").size()) : text;
}

std::string strVertical(std::string_view text) {
    std::u32string lines;
    for (char32_t character : toCharacters(text)) (lines += character) += U'\n';
    if (!lines.empty()) lines.pop_back();
    return toUtf8(lines);
}

std::string colorToString(Color color) { return fmt::format("#{:02X}{:02X}{:02X}", color.r, color.g, color.b); }
