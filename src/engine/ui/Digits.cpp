/*
 * Supplies the two kinds of digits that a font can have. DigitFile::read() cuts signs out of the
 * picture that a font file names, and DigitLook paints them from letters already drawn, in colours
 * chosen by the font's name. Both only prepare data; measuring and placing are up to the caller.
 */
#include "engine/ui/Digits.h"

#include "engine/base/Format.h"
#include "engine/base/Logger.h"
#include "engine/host/Files.h"

const DigitLook& DigitLook::of(std::string_view font) {
    static const std::map<char32_t, std::u32string> hits{{'A', U"暴击"}, {'B', U"闪避"}, {'C', U"格挡"}, {'D', U"灵宠"}, {'F', U"会心"}};
    static const std::map<char32_t, std::u32string> numerals{{'0', U"十"}, {'1', U"一"}, {'2', U"二"}, {'3', U"三"}, {'4', U"四"},
        {'5', U"五"}, {'6', U"六"}, {'7', U"七"}, {'8', U"八"}, {'9', U"九"}};
    static const std::pair<std::string_view, DigitLook> looks[] = {
        {"fight_attacked", {{255, 150, 120, 255}, {226, 30, 30, 255}, {70, 8, 8, 255}, hits}},
        {"fight_attack", {{255, 248, 190, 255}, {255, 150, 30, 255}, {96, 30, 0, 255}, hits}},
        {"FightWordGreen", {{214, 255, 170, 255}, {60, 205, 70, 255}, {8, 62, 20, 255}, hits}},
        {"fight_pet", {{206, 244, 255, 255}, {54, 160, 255, 255}, {8, 36, 92, 255}, hits}},
        {"fight_dot", {{242, 206, 255, 255}, {190, 84, 240, 255}, {54, 12, 84, 255}, hits}},
        {"fight_arcana", {{255, 255, 255, 255}, {255, 110, 190, 255}, {92, 8, 60, 255}, {{'A', U"暴击"}, {'D', U"奥义"}}}},
        {"longmaishuzi", {{255, 246, 206, 255}, {236, 182, 84, 255}, {70, 36, 8, 255}, numerals}},
        {"", {{255, 250, 214, 255}, {250, 190, 70, 255}, {84, 40, 6, 255}, {}}},
    };
    // The first name contained in the font's name wins, so order counts: "fight_attacked" also
    // contains "fight_attack" and must stand before it. A font that matches none gets the last
    // look. The table is static, so callers may keep the reference.
    for (const auto& [name, look] : looks)
        if (font.find(name) != font.npos) return look;
    return std::end(looks)[-1].second;
}

std::u32string DigitLook::word(char32_t character) const {
    const auto at = words.find(character);
    return at == words.end() ? std::u32string(1, character) : at->second;
}

// First all edges, then the letters, brighter on top.
Raster DigitLook::paint(const std::vector<Letter>& letters, int pixels) const {
    // For 48 pixels the edge is 4, with 52 rows above the base line and 12 + 4 = 16 below it.
    const int width = edge(pixels), above = pixels + width, below = pixels / 4 + width;
    int whole = 2 * width;
    for (const Letter& letter : letters) whole += letter.advance;
    Raster out{Bitmap(whole, above + below), -width, above};
    const auto mix = [](Color a, Color b, float t) {
        const auto part = [t](uint8_t x, uint8_t y) {
            // The bytes are widened to int before the subtraction, so going from a brighter to a
            // darker value works too.
            return static_cast<uint8_t>(std::lround(static_cast<float>(x) + static_cast<float>(y - x) * t));
        };
        return Color{part(a.r, b.r), part(a.g, b.g), part(a.b, b.b), part(a.a, b.a)};
    };
    const auto put = [&](const Raster& letter, int pen, bool filled) {
        for (int y = 0; y < letter.bitmap.height; ++y)
            for (int x = 0; x < letter.bitmap.width; ++x) {
                // `top` counts up from the base line while rows count down, hence the subtraction.
                // What reaches beyond the bitmap is cut off below.
                const int toX = pen + letter.left + x, toY = above - letter.top + y;
                const uint8_t alpha = letter.bitmap.at(x, y).a;
                if (!alpha || toX < 0 || toY < 0 || toX >= out.bitmap.width || toY >= out.bitmap.height) continue;
                Color& to = out.bitmap.at(toX, toY);
                // The gradient belongs to the line, not the letter: it starts at row `width`, ends
                // at the base line, and stays at the bottom colour beneath.
                const Color ink = filled
                    ? mix(top, bottom, std::clamp(static_cast<float>(toY - width) / static_cast<float>(pixels), 0.0f, 1.0f))
                    : edgeColor;
                // An empty pixel takes the ink's colour whole and only its alpha from the letter;
                // mixing with transparent black would darken the rim.
                if (to.a) to = mix(to, ink, static_cast<float>(alpha) / 255);
                else to = {ink.r, ink.g, ink.b, alpha};
            }
    };
    // An edge reaches into the neighbouring letter, so drawing letter by letter would paint it
    // over a finished neighbour.
    for (const bool filled : {false, true}) {
        int pen = width;
        for (const Letter& letter : letters) {
            put(filled ? letter.filled : letter.outlined, pen, filled);
            pen += letter.advance;
        }
    }
    return out;
}

DigitFile DigitFile::read(const std::string& path) {
    DigitFile file;
    const auto text = Files::read(path);
    PictureRef page;
    for (const std::string& line : splitText(text.value_or(""), '\n')) {
        const auto value = [&line](std::string_view key) -> std::string {
            // The space and the equals sign keep "x" from matching "xoffset". In "char id=65" the
            // key is found at 4, so its value starts at 4 + 2 + 2 = 8.
            const size_t at = line.find(" " + std::string(key) + "=");
            if (at == line.npos) return "";
            const size_t from = at + key.size() + 2;
            if (line[from] == '"') return line.substr(from + 1, line.find('"', from + 1) - from - 1);
            return trimText(line.substr(from, line.find(' ', from) - from));
        };
        const auto number = [&](std::string_view key) {
            return static_cast<float>(std::clamp<long long>(parseWhole(value(key), 0), -8192, 8192));
        };
        if (line.starts_with("common ")) file.lineHeight = number("lineHeight");
        // Only the first page counts, and it must come before the characters, which are skipped
        // without it. The file name is taken relative to the font's folder.
        if (line.starts_with("page ") && !page) page = Pictures::get(path.substr(0, path.rfind('/') + 1) + value("file"));
        const long long character = parseWhole(value("id"), 0);
        if (!line.starts_with("char ") || character <= 0 || !page || page->standIn) continue;
        const Size size{number("width"), number("height")};
        const float x = number("x"), y = number("y");
        Sign sign{nullptr, number("xoffset"), number("yoffset"), number("xadvance")};
        // A sign without size, or one reaching outside the page, gets no picture but keeps its
        // advance, as a space needs.
        if (size.width > 0 && size.height > 0 && x >= 0 && y >= 0 && x + size.width <= page->size.width &&
            y + size.height <= page->size.height) {
            auto part = std::make_shared<Picture>(*page);
            // The page may itself be part of a larger texture, so the cut is scaled into its uv:
            // with a uv width of 0.5 and a page 256 wide, x = 64 adds 0.125.
            part->uv = {page->uv.x + page->uv.width * x / page->size.width, page->uv.y + page->uv.height * y / page->size.height,
                page->uv.width * size.width / page->size.width, page->uv.height * size.height / page->size.height};
            part->size = size;
            sign.picture = std::move(part);
        }
        file.signs[static_cast<char32_t>(character)] = std::move(sign);
    }
    // The reader of the signs divides by the line height, so without one the whole file counts as
    // unreadable.
    if (file.lineHeight <= 0) file.signs.clear();
    if (text && file.signs.empty()) Logger::warn("Unreadable digit font:", path);
    return file;
}
