/*
 * Measures characters and draws texts from glyphs that are made on first use. Font::of() finds the
 * Font for a style's name, size and weight; each Font keeps an entry per character, and an entry
 * gets its glyph only when it is drawn. All share one store of open faces and one scale in device
 * pixels. When that scale changes or the glyphs grow too many, refresh() drops the Fonts but keeps
 * the faces, and raises the version so that holders of old glyphs can tell.
 */
#include "engine/ui/Font.h"

#include <SDL_ttf.h>
#include <fontconfig/fontconfig.h>

#include "engine/base/Logger.h"
#include "engine/host/Files.h"
#include "engine/node/Stage.h"
#include "engine/ui/Digits.h"

// One font file. SDL keeps it at one size and outline at a time.
struct Font::Face {
    std::unique_ptr<MappedFile> file;  // each new character is read from it
    TTF_Font* font;
    int pixels = 0, outline = 0;

    // The body runs before the members go, so the font is closed while the mapped bytes it reads
    // are still there.
    ~Face() { TTF_CloseFont(font); }
    void set(int newPixels, int newOutline) {
        // `pixels` begins at 0, which no Font asks for, so the first call sets a size whatever the
        // face was opened with. Equal values are skipped because a change makes SDL_ttf drop its
        // cached glyphs.
        if (pixels != newPixels) TTF_SetFontSize(font, pixels = newPixels);
        if (outline != newOutline) TTF_SetFontOutline(font, outline = newOutline);
    }
    int advance(char32_t c, int size) {
        set(size, 0);
        int advance = 0;
        TTF_GlyphMetrics32(font, c, nullptr, nullptr, nullptr, nullptr, &advance);
        return advance;
    }
    Raster draw(char32_t c, int size, int width);
};

namespace {

constexpr size_t kMostPixels = 3 * 2048 * 2048;  // of glyphs: some three atlas pages

struct FontFile {
    std::string path;
    int index = 0;  // of the face within the file
    bool operator<(const FontFile& o) const { return std::tie(path, index) < std::tie(o.path, o.index); }
};

// Looks up the fonts of the system. Stays for the whole run: its start takes some milliseconds.
class SystemFonts {
public:
    static SystemFonts& get() {
        static SystemFonts fonts;
        return fonts;
    }
    ~SystemFonts() {
        // The set belongs to fontconfig and has to go before FcFini() ends the library.
        if (all_) FcFontSetDestroy(all_);
        FcFini();
    }
    FontFile chinese(bool bold) {
        FcPattern* wanted = pattern(bold);
        FcResult result;
        FcPattern* found = FcFontMatch(nullptr, wanted, &result);
        // The path points into the found pattern, so it is copied into a string before the pattern
        // is destroyed.
        FontFile file = found ? fileOf(found) : FontFile{};
        if (found) FcPatternDestroy(found);
        FcPatternDestroy(wanted);
        return file;
    }
    // A font that has the character, or none.
    FontFile having(char32_t character) {
        // Sorting all fonts is slow, so it is done at the first missing character and kept. The
        // list runs from the best match down, which makes the first hit the closest one.
        if (!all_) {
            FcPattern* wanted = pattern(false);
            FcResult result;
            all_ = FcFontSort(nullptr, wanted, FcTrue, nullptr, &result);
            FcPatternDestroy(wanted);
        }
        for (int i = 0; all_ && i < all_->nfont; ++i) {
            FcCharSet* characters = nullptr;
            FcBool colored = FcFalse;
            FcPatternGetBool(all_->fonts[i], FC_COLOR, 0, &colored);
            // Coloured fonts, such as those for emoji, are passed over: Face::draw() keeps only
            // the alpha of a glyph and would lose their colours.
            if (!colored && FcPatternGetCharSet(all_->fonts[i], FC_CHARSET, 0, &characters) == FcResultMatch &&
                FcCharSetHasChar(characters, character))
                return fileOf(all_->fonts[i]);
        }
        return {};
    }

private:
    static FcPattern* pattern(bool bold) {
        FcPattern* p = FcPatternCreate();
        FcPatternAddString(p, FC_FAMILY, reinterpret_cast<const FcChar8*>("sans-serif"));
        FcPatternAddString(p, FC_LANG, reinterpret_cast<const FcChar8*>("zh-cn"));
        FcPatternAddInteger(p, FC_WEIGHT, bold ? FC_WEIGHT_BOLD : FC_WEIGHT_MEDIUM);
        // Both substitutions must be done before matching or sorting: they add the user's settings
        // and fill in what the pattern leaves open.
        FcConfigSubstitute(nullptr, p, FcMatchPattern);
        FcDefaultSubstitute(p);
        return p;
    }
    static FontFile fileOf(FcPattern* p) {
        FcChar8* path = nullptr;
        int index = 0;
        if (FcPatternGetString(p, FC_FILE, 0, &path) != FcResultMatch) return {};
        FcPatternGetInteger(p, FC_INDEX, 0, &index);
        // Only the low 16 bits number the face; the high ones name an instance of a variable font.
        // 0x20001 becomes 1.
        return {reinterpret_cast<const char*>(path), index & 0xffff};
    }
    FcFontSet* all_ = nullptr;
};

std::string ownFont() {
    for (const char* name : {"fonts/game.ttf", "fonts/game.otf", "fonts/game.ttc"})
        if (std::string path = Files::fullPath(name); !path.empty()) return path;
    return "";
}

// Controls, marks of direction and joiners take no room.
bool isInvisible(char32_t c) {
    return c < 0x20 || (c >= 0x7f && c < 0xa0) || c == 0xad || (c >= 0x200b && c <= 0x200f) || (c >= 0x2028 && c <= 0x202e) ||
        (c >= 0x2060 && c <= 0x206f) || (c >= 0xfe00 && c <= 0xfe0f) || c == 0xfeff || (c >= 0xe0000 && c < 0xe1000);
}

Bitmap missingBox(int width, int height) {
    // At least 3 a side, so that a hole remains inside the frame. The inside is white with alpha
    // 0, which keeps the frame's edge from darkening when scaled.
    Bitmap box(std::max(width, 3), std::max(height, 3), {255, 255, 255, 0});
    for (int y = 0; y < box.height; ++y)
        for (int x = 0; x < box.width; ++x)
            if (x == 0 || y == 0 || x == box.width - 1 || y == box.height - 1) box.at(x, y).a = 150;
    return box;
}

// Light texts on dark panels, as nearly all are, look thinner than they were drawn; this gives their edges back.
uint8_t strengthen(uint8_t alpha) {
    static const auto table = [] {
        std::array<uint8_t, 256> t{};
        // An exponent below 1 lifts the middle and leaves the ends alone: 0 stays 0, 64 becomes
        // 84, 128 becomes 147, 255 stays 255.
        for (size_t i = 0; i < t.size(); ++i) t[i] = static_cast<uint8_t>(std::lround(255 * std::pow(static_cast<double>(i) / 255, 0.8)));
        return t;
    }();
    return table[alpha];
}

int currentVersion = 1, rendered = 0;
size_t heldPixels = 0;

}  // namespace

// All that is open. The faces outlive the glyphs, which start anew with every version.
struct FontStore {
    std::map<FontFile, std::unique_ptr<Font::Face>> faces;
    std::map<std::pair<std::string, bool>, Font::Face*> chosen;  // by a style's font and weight
    std::vector<std::unique_ptr<Font>> fonts;
    float scale = 0;

    ~FontStore() {
        // Every font must be closed before TTF_Quit(), and the members themselves would only go
        // after this body.
        faces.clear();
        if (TTF_WasInit()) TTF_Quit();
    }

    Font::Face* open(const FontFile& file) {
        if (file.path.empty()) return nullptr;
        // The entry is made before the file is tried and stays null on failure, so a bad font is
        // opened and reported only once.
        auto [at, isNew] = faces.try_emplace(file);
        if (!isNew) return at->second.get();
        if (!TTF_WasInit() && TTF_Init() != 0) return Logger::error("No font system:", TTF_GetError()), nullptr;
        auto mapped = std::make_unique<MappedFile>(file.path);
        const std::string_view bytes = mapped->bytes();
        // The font reads straight from the mapping, which therefore moves into the Face with it.
        // The 1 lets SDL_ttf free the reader; the size 22 is replaced by the first set().
        TTF_Font* font = TTF_OpenFontIndexRW(SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size())), 1, 22, file.index);
        if (!font) return Logger::error("Unreadable font:", file.path, TTF_GetError()), nullptr;
        TTF_SetFontHinting(font, TTF_HINTING_LIGHT);
        at->second = std::make_unique<Font::Face>(std::move(mapped), font);
        return at->second.get();
    }

    Font::Face* choose(const std::string& name, bool bold) {
        // Answers are kept, even null ones, so each message below appears once per font and
        // weight. A named font falls back to the usual one of its weight, and a bold usual one to
        // the regular, so the calls nest three deep at most.
        auto [at, isNew] = chosen.try_emplace({name, bold});
        if (!isNew) return at->second;
        Font::Face* face = nullptr;
        if (!name.empty()) {
            if (std::string path = Files::fullPath(name); !path.empty()) face = open({path, 0});
            if (!face) Logger::debug("Missing font, the usual one stands in:", name), face = choose("", bold);
        } else {
            // The game's own font goes before the system's and serves both weights.
            face = open({ownFont(), 0});
            if (!face) face = open(SystemFonts::get().chinese(bold));
            if (!face && bold) face = choose("", false);
            else if (!face) Logger::error("No font at all: texts stay blank");
        }
        return chosen[{name, bold}] = face;
    }

    Font::Face* having(char32_t character) {
        // Faces already open are asked first, which saves the search through the system's fonts.
        // Null entries of failed files are skipped. The result is null when no font has the
        // character.
        for (auto& [file, face] : faces)
            if (face && TTF_GlyphIsProvided32(face->font, character)) return face.get();
        return open(SystemFonts::get().having(character));
    }
};

namespace {
std::unique_ptr<FontStore> store;
}

Font::Font(const TextStyle& style, float scale)
    : name_(style.font),
      size_(style.size),
      pixels_(std::max(1, static_cast<int>(std::lround(static_cast<float>(style.size) * scale)))),
      bold_(style.bold),
      scale_(scale) {
    // Fonts differ widely in what they call a line. Here it is centred on the middle of the characters, so
    // that captions sit in the middle of their buttons with every font.
    const float em = static_cast<float>(pixels_), height = std::round(em * 1.26f);
    lineHeight_ = height / scale;
    ascent_ = std::round(em * 0.375f + height / 2) / scale;
    // Comes last, because it works with lineHeight_ and ascent_.
    if (name_.ends_with(".fnt")) readDigits();
}

Font& Font::of(const TextStyle& style) {
    if (!store) store = std::make_unique<FontStore>();
    // The scale is taken once and then holds for every Font until refresh(), even if the screen
    // changes in between.
    if (store->scale == 0) store->scale = Stage::pixelScale();
    // Colours, shadow and outline are not compared, since they do not need a Font of their own.
    // The reference holds until refresh() or close(); new Fonts do not move it.
    for (auto& font : store->fonts)
        if (font->size_ == style.size && font->bold_ == style.bold && font->name_ == style.font) return *font;
    store->fonts.emplace_back(new Font(style, store->scale));
    return *store->fonts.back();
}

Font::Face* Font::faceOf(char32_t c) const {
    // A ".fnt" name is no font that SDL could open, so its letters come from the usual bold face.
    Face* usual = name_.ends_with(".fnt") ? store->choose("", true) : store->choose(name_, bold_);
    return usual && !TTF_GlyphIsProvided32(usual->font, c) ? store->having(c) : usual;
}

Font::Entry& Font::entry(char32_t c) {
    auto [at, isNew] = entries_.try_emplace(c);
    Entry& entry = at->second;
    if (!isNew) return entry;
    // A tab lies below 0x20 and would count as invisible, so it is measured as a space.
    if (c == '\t') c = ' ';
    if (isInvisible(c)) {
        entry.drawn = true;
        return entry;
    }
    int advance = 0;
    if (digits_) {
        // Must add up as render() does, edge included, or the painted word would not fit its
        // advance. Two letters of 48 with an edge of 4 make 104.
        for (char32_t part : digits_->word(c))
            if (Face* face = faceOf(part)) advance += face->advance(part, pixels_) + DigitLook::edge(pixels_);
    } else {
        entry.face = faceOf(c);
        // A character that no font has is one em wide, which leaves room for its box.
        advance = entry.face ? entry.face->advance(c, pixels_) : pixels_;
        // Marked as drawn, the entry keeps its empty glyph and no missing box is made for it.
        entry.drawn = !store->choose("", false);  // without any font all is blank
    }
    entry.advance = static_cast<float>(advance) / scale_;
    return entry;
}

Raster Font::Face::draw(char32_t c, int size, int width) {
    Raster out;
    set(size, 0);
    // Bearing and ascent are read before the outline is set; its width is accounted for by hand at
    // the end.
    int least = 0;
    TTF_GlyphMetrics32(font, c, &least, nullptr, nullptr, nullptr, nullptr);
    const int ascent = TTF_FontAscent(font);
    set(size, width);
    SDL_Surface* surface = TTF_RenderGlyph32_Blended(font, c, {255, 255, 255, 255});
    if (!surface) return out;
    const auto alpha = [&](int x, int y) {
        // Blended glyphs have 32 bits a pixel with alpha in the top byte. Rows are found by the
        // pitch, in bytes, which may exceed the width.
        return static_cast<uint8_t>(
            reinterpret_cast<const uint32_t*>(static_cast<const uint8_t*>(surface->pixels) + size_t(y) * surface->pitch)[x] >> 24);
    };
    // Finds the smallest box around what is visible. It starts inside out, so x1 stays -1 for a
    // blank glyph, which then leaves an empty raster.
    int x0 = surface->w, x1 = -1, y0 = surface->h, y1 = -1;
    for (int y = 0; y < surface->h; ++y)
        for (int x = 0; x < surface->w; ++x)
            if (alpha(x, y)) x0 = std::min(x0, x), x1 = std::max(x1, x), y0 = std::min(y0, y), y1 = std::max(y1, y);
    if (x1 >= 0) {
        out.bitmap = Bitmap(x1 - x0 + 1, y1 - y0 + 1);
        for (int y = y0; y <= y1; ++y)
            for (int x = x0; x <= x1; ++x) out.bitmap.at(x - x0, y - y0) = {255, 255, 255, strengthen(alpha(x, y))};
        // SDL_ttf moves a glyph that reaches left of the pen into the surface, and this undoes it:
        // with x0 = 0, a bearing of -2 and no outline, left is -2.
        out.left = x0 - std::max(0, -least) - width;
        out.top = ascent - y0 + width;
    }
    SDL_FreeSurface(surface);
    return out;
}

Glyph Font::render(const Entry& entry, char32_t c, int outline) const {
    if (!Stage::isOpen()) return {};
    ++rendered;
    Raster raster;
    if (digits_) {
        std::vector<DigitLook::Letter> letters;
        for (char32_t part : digits_->word(c))
            if (Face* face = faceOf(part)) {
                const int edge = DigitLook::edge(pixels_);
                // The advance repeats the sum in entry(), and the edge drawn is the one paint()
                // leaves room for.
                letters.push_back({face->draw(part, pixels_, 0), face->draw(part, pixels_, edge), face->advance(part, pixels_) + edge});
            }
        raster = digits_->paint(letters, pixels_);
    } else if (entry.face) {
        raster = entry.face->draw(c, pixels_, outline);
    } else if (!outline) {
        // The box stands on the base line: at 32 pixels it is 24 wide with 4 free on either side.
        // It gets no outline.
        raster = {missingBox(pixels_ * 3 / 4, pixels_ * 3 / 4), pixels_ / 8, pixels_ * 3 / 4};
    }
    const Bitmap& bitmap = raster.bitmap;
    if (bitmap.empty()) return {};
    // Counts two more pixels each way than the glyph has, so 30 × 40 costs 32 * 42 = 1344.
    // refresh() compares the sum with its limit.
    heldPixels += size_t(bitmap.width + 2) * (bitmap.height + 2);
    const float w = static_cast<float>(bitmap.width), h = static_cast<float>(bitmap.height);
    // The place is in design pixels from the pen, with y at the lower edge: a top of 24 and a
    // height of 30 give -6, below the base line.
    return {Pictures::add(bitmap),
        {static_cast<float>(raster.left) / scale_, (static_cast<float>(raster.top) - h) / scale_, w / scale_, h / scale_}};
}

void Font::readDigits() {
    const DigitFile file = Files::exists(name_) ? DigitFile::read(name_) : DigitFile{};
    if (file.signs.empty()) {
        digits_ = &DigitLook::of(name_);
        return;
    }
    const float k = lineHeight_ / file.lineHeight;  // the size asked for, not the file's own
    for (const auto& [character, sign] : file.signs) {
        Entry& entry = entries_[character];
        // The picture is already there, and render() must not replace it. This holds for signs
        // without a picture too.
        entry.drawn = true;
        entry.advance = sign.advance * k;
        if (!sign.picture) continue;
        const Size size = sign.picture->size;
        // The file measures down from the top of the line, a glyph up from the base line. With an
        // ascent of 40, k = 0.5, top 10 and height 60, the lower edge is at 40 - 35 = 5.
        entry.glyph = {sign.picture, {sign.left * k, ascent_ - (sign.top + size.height) * k, size.width * k, size.height * k}};
    }
}

float Font::advance(char32_t character) { return entry(character).advance; }

const Glyph& Font::glyph(char32_t character) {
    Entry& e = entry(character);
    if (!e.drawn) {
        e.glyph = render(e, character, 0);
        // Set for an empty result as well, so a blank character is not tried at every draw.
        e.drawn = true;
    }
    return e.glyph;
}

const Glyph& Font::outline(char32_t character, int width) {
    Entry& e = entry(character);
    for (auto& [known, glyph] : e.outlines)
        if (known == width) return glyph;
    const bool blank = !glyph(character).picture;
    // Never thinner than one device pixel nor wider than the em: a width of 2 at scale 1.5 gives 3
    // pixels. The entry stays filed under the width asked for.
    const int pixels = std::clamp(static_cast<int>(std::lround(static_cast<float>(width) * scale_)), 1, pixels_);
    return e.outlines.emplace_back(width, blank ? Glyph{} : render(e, character, pixels)).second;
}

float Font::draw(Mesh& mesh, std::u32string_view text, const TextStyle& style, Vec2 pen, const Rect* clip) {
    Font& font = of(style);
    const auto quad = [&](const Glyph& glyph, Vec2 at, Color color) {
        if (!glyph.picture) return;
        Rect to{at.x + glyph.place.x, at.y + glyph.place.y, glyph.place.width, glyph.place.height}, part{0, 0, 1, 1};
        if (clip) {
            const float x0 = std::max(to.x, clip->x), x1 = std::min(to.x + to.width, clip->x + clip->width);
            const float y0 = std::max(to.y, clip->y), y1 = std::min(to.y + to.height, clip->y + clip->height);
            if (x1 <= x0 || y1 <= y0) return;
            // The share of the glyph still visible: one 20 wide at x = 10, clipped from 15 on,
            // keeps the part from 0.25 with width 0.75.
            part = {(x0 - to.x) / to.width, (y0 - to.y) / to.height, (x1 - x0) / to.width, (y1 - y0) / to.height};
            to = {x0, y0, x1 - x0, y1 - y0};
        }
        mesh.quad(*glyph.picture, to, color, part);
    };
    const auto pass = [&](bool outline, Vec2 offset, Color color) {
        Vec2 at = pen + offset;
        for (char32_t c : text) {
            quad(outline ? font.outline(c, style.outline) : font.glyph(c), at, color);
            at.x += font.advance(c);
        }
        return at.x;
    };
    const bool outlined = style.outline > 0 && !style.font.ends_with(".fnt");  // picture digits have their own
    // Back to front, a whole text at a time, so that no outline covers the letter beside it. The
    // shadow takes the outlined shape when there is an outline, or it would be too thin.
    if (style.shadow) pass(outlined, {snap(style.shadowOffset.x), snap(style.shadowOffset.y)}, style.shadowColor);
    if (outlined) pass(true, {}, style.outlineColor);
    const float end = pass(false, {}, style.color);
    if (style.underline) {
        Rect line{pen.x, pen.y - snap(static_cast<float>(style.size) * 0.16f), end - pen.x,
            std::max(1 / font.scale_, snap(static_cast<float>(style.size) / 18.0f))};
        if (clip) {
            const float right = std::min(line.x + line.width, clip->x + clip->width);
            line.x = std::max(line.x, clip->x);
            // Becomes negative when the line lies wholly outside the clip; the check below then
            // leaves it out.
            line.width = right - line.x;
        }
        if (line.width > 0) mesh.area(line, style.color);
    }
    return end;
}

float Font::snap(float length) {
    // Uses the scale of the glyphs where there is one, so that offsets match them. At scale 1.5 a
    // length of 1 becomes 2 device pixels, 1.33 design pixels.
    const float scale = store && store->scale > 0 ? store->scale : Stage::pixelScale();
    return std::round(length * scale) / scale;
}

void Font::refresh() {
    // The limit is 12,582,912 pixels; a glyph of 48 × 48 costs 2500, so some 5000 of them reach
    // it.
    if (!store || (store->scale == Stage::pixelScale() && heldPixels < kMostPixels)) return;
    // Every Font& and Glyph& handed out ends here, so nobody may hold one across this call.
    store->fonts.clear();
    store->scale = Stage::pixelScale();
    heldPixels = 0;
    ++currentVersion;
}

int Font::version() { return currentVersion; }

void Font::close() {
    // Ends the Fonts, the faces and SDL_ttf together; the next Font::of() starts anew.
    store.reset();
    heldPixels = 0;
    ++currentVersion;
}

int Font::renderedCount() { return rendered; }
