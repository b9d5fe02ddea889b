#include "engine/draw/StandIn.h"

#include <algorithm>
#include <string>

#include "engine/draw/PaintFigures.h"
#include "engine/draw/PaintFrames.h"
#include "engine/draw/PaintMotifs.h"
#include "engine/draw/PaintScenes.h"

using namespace art;
using namespace art::palette;

namespace {

// What a painter gets to know of the path.
struct Job {
    std::string_view name;           // without folders and ending
    int w, h;
    Color color;                     // the colour that the name asks for, else the rule's own
    bool pressed;                    // the second look of a button, a tab, a row
    uint32_t hash;                   // of the whole path
    uint32_t number;                 // the first number in the name, else the hash
};

struct Rule {
    std::string_view pattern;        // over the path without its ending; "*" stands for anything
    int w, h;                        // natural size
    StandIn (*paint)(const Job&);
    Color color = {0, 0, 0, 0};
    std::string_view words = {};
};

bool matches(std::string_view text, std::string_view pattern) {
    size_t t = 0, p = 0, star = pattern.npos, mark = 0;
    while (t < text.size()) {
        if (p < pattern.size() && pattern[p] == '*') star = p++, mark = t;
        else if (p < pattern.size() && pattern[p] == text[t]) ++p, ++t;
        else if (star != pattern.npos) p = star + 1, t = ++mark;
        else return false;
    }
    while (p < pattern.size() && pattern[p] == '*') ++p;
    return p == pattern.size();
}

uint32_t hashOf(std::string_view text) {
    uint32_t h = 2166136261u;
    for (char c : text) h = (h ^ uint8_t(c)) * 16777619u;
    return h ^ (h >> 15);
}

// --- Colours named in a name, matched against the parts between its underscores.

struct Hue {
    std::string_view pattern;
    Color color;
};

constexpr Color RED = VERMILION, ORANGE{214, 116, 40}, YELLOW{206, 152, 48}, GREEN{66, 156, 84}, CYAN = JADE, BLUE = AZURE, PURPLE{128, 72, 176}, PINK{214, 84, 142}, WHITE{206, 216, 226}, GREY{96, 104, 118};
constexpr Hue HUES[] = {
    {"hongcheng", {204, 78, 40}}, {"zihong", {168, 44, 110}}, {"jinhuang", {216, 158, 48}}, {"qianhuang", {208, 172, 92}}, {"qianlan", {72, 132, 176}}, {"shenlan", {34, 74, 124}},
    {"danlan", {70, 118, 156}}, {"shenlv", {44, 128, 72}}, {"huangan", {120, 88, 40}}, {"*hong", RED}, {"hong*se", RED}, {"hongqizi", RED}, {"hongdian", RED}, {"red", RED}, {"guildred", RED},
    {"*huang", YELLOW}, {"huangqizi", YELLOW}, {"huangguaqi", YELLOW}, {"huangsuo", YELLOW}, {"jinse", YELLOW}, {"jin", YELLOW}, {"jinyuan", YELLOW}, {"golden", YELLOW}, {"cheng", ORANGE}, {"chengse*", ORANGE},
    {"*lan", BLUE}, {"lanse", BLUE}, {"lanxing", BLUE}, {"languaqi", BLUE}, {"lantiaoda", BLUE}, {"blue", BLUE}, {"guildbule*", BLUE}, {"zi", PURPLE}, {"zise", PURPLE}, {"ziguaqi", PURPLE}, {"purple", PURPLE},
    {"lv", GREEN}, {"lvse", GREEN}, {"lvdian", GREEN}, {"green", GREEN}, {"qing", CYAN}, {"fen", PINK}, {"bai", WHITE}, {"*hui", GREY}, {"huise", GREY}, {"huidian", GREY}, {"an", GREY},
};

Color colourOf(std::string_view name, Color otherwise) {
    std::string part;
    for (size_t end = name.size(); end != name.npos && end > 0;) {
        size_t start = name.rfind('_', end - 1);
        part = name.substr(start == name.npos ? 0 : start + 1, start == name.npos ? end : end - start - 1);
        while (!part.empty() && part.back() >= '0' && part.back() <= '9') part.pop_back();
        for (const Hue& hue : HUES)
            if (matches(part, hue.pattern)) return hue.color;
        end = start;
    }
    return otherwise;
}

// --- Painters for the rules. Where a rule gives no colour, its painter has one of its own.

StandIn picture(Bitmap bitmap) { return {std::move(bitmap), {}}; }

StandIn half(StandIn whole) {                                // the left half; a layout adds its mirror image
    int w = whole.bitmap.width / 2;
    Bitmap left(w, whole.bitmap.height);
    for (int y = 0; y < left.height; ++y) std::copy_n(&whole.bitmap.at(0, y), w, &left.at(0, y));
    whole.insets.right = 1;
    return {std::move(left), whole.insets, whole.words};
}

Bitmap doubled(const Bitmap& small) {
    Bitmap big(small.width * 2, small.height * 2);
    for (int y = 0; y < big.height; ++y)
        for (int x = 0; x < big.width; ++x) {
            int i = std::max(0, (x - 1) / 2), j = std::max(0, (y - 1) / 2), i1 = std::min(i + 1, small.width - 1), j1 = std::min(j + 1, small.height - 1);
            float u = x % 2 ? 0.25f : 0.75f, v = y % 2 ? 0.25f : 0.75f;
            big.at(x, y) = mix(mix(small.at(i, j), small.at(i1, j), u), mix(small.at(i, j1), small.at(i1, j1), u), v);
        }
    return big;
}

Color tinted(Color ground, const Job& j, float part) { return j.color.a ? mix(ground, j.color, part) : ground; }

StandIn window(const Job& j) { return paintWindow(j.w, j.h); }
StandIn halfWindow(const Job& j) { return half(paintWindow(j.w * 2, j.h)); }
StandIn panel(const Job& j) { return paintPanel(j.w, j.h, tinted(NIGHT, j, 0.18f), 0.82f, mix(STEEL, GOLD, 0.35f)); }
StandIn framed(const Job& j) { return paintPanel(j.w, j.h, tinted(NIGHT, j, 0.3f), 0.95f, GOLD); }
StandIn shade(const Job& j) { return paintShade(j.w, j.h, tinted(NIGHT, j, 0.3f), 0.72f); }
StandIn strip(const Job& j) { return paintFading(j.w, j.h, fade(tinted(NIGHT, j, 0.45f), 0.9f), true); }
StandIn fadeOut(const Job& j) { return paintFading(j.w, j.h, fade(tinted(NIGHT, j, 0.3f), 0.8f), false); }
StandIn parchment(const Job& j) { return paintParchment(j.w, j.h); }
StandIn title(const Job& j) { return paintTitle(j.w, j.h, j.color); }
StandIn halfTitle(const Job& j) { return half(paintTitle(j.w * 2, j.h, j.color)); }
StandIn row(const Job& j) { return paintRow(j.w, j.h, j.pressed ? Color{150, 96, 34} : tinted(DUSK, j, 0.5f), j.pressed); }
StandIn banner(const Job& j) { return paintBanner(j.w, j.h, j.color); }
StandIn button(const Job& j) { return paintButton(j.w, j.h, j.color, j.pressed); }
StandIn tab(const Job& j) { return paintTab(j.w, j.h, j.pressed, false); }
StandIn sideTab(const Job& j) { return paintTab(j.w, j.h, j.pressed, true); }
StandIn slot(const Job& j) { return paintSlot(j.w, j.h, GOLD, 0); }
StandIn quality(const Job& j) { return paintSlot(j.w, j.h, j.color, 1); }
StandIn medallion(const Job& j) { return paintMedallion(j.w, j.h, j.color); }
StandIn choice(const Job& j) { return paintChoice(j.w, j.h); }
StandIn box(const Job& j) { return paintCheck(j.w, j.h, false); }
StandIn tick(const Job& j) { return paintCheck(j.w, j.h, true); }
StandIn trough(const Job& j) { return paintTrough(j.w, j.h); }
StandIn filling(const Job& j) { return paintFilling(j.w, j.h, j.color); }
StandIn bubble(const Job& j) { return paintBubble(j.w, j.h, false, j.color); }
StandIn hanging(const Job& j) { return paintBubble(j.w, j.h, true, j.color); }
StandIn speech(const Job& j) { return paintSpeech(j.w, j.h, j.color); }
StandIn dot(const Job& j) { return paintDot(j.w, j.h, j.color); }
StandIn stamp(const Job& j) { return paintStamp(j.w, j.h, j.color, {}); }
StandIn plaque(const Job& j) { return paintPlaque(j.w, j.h, j.color); }
StandIn flourish(const Job& j) { return paintFlourish(j.w, j.h, GOLD); }
StandIn shadow(const Job& j) { return paintShadow(j.w, j.h); }
StandIn warning(const Job& j) { return paintWarning(j.w, j.h); }
StandIn nothing(const Job& j) { return picture(Bitmap(j.w, j.h)); }

// Round buttons and plain signs.
StandIn closing(const Job& j) { return paintRound(j.w, j.h, VERMILION, "close"); }
StandIn leaving(const Job& j) { return paintRound(j.w, j.h, VERMILION, "back"); }
StandIn adding(const Job& j) { return paintRound(j.w, j.h, JADE, "plus"); }
StandIn taking(const Job& j) { return paintRound(j.w, j.h, JADE, "minus"); }
StandIn asking(const Job& j) { return paintRound(j.w, j.h, {44, 96, 140}, "?"); }
StandIn noting(const Job& j) { return paintRound(j.w, j.h, AMBER, "!"); }
StandIn upward(const Job& j) { return paintRound(j.w, j.h, JADE, "up"); }
StandIn downward(const Job& j) { return paintRound(j.w, j.h, JADE, "down"); }
StandIn leftward(const Job& j) { return paintRound(j.w, j.h, JADE, "left"); }
StandIn arrow(const Job& j) { return paintSign(j.w, j.h, "right", j.color); }
StandIn arrowLeft(const Job& j) { return paintSign(j.w, j.h, "left", j.color); }
StandIn versus(const Job& j) { return paintSign(j.w, j.h, "vs", {232, 92, 44}); }
StandIn grade(const Job& j) {                                // a letter or digit at the name's end
    static constexpr Color COLORS[] = {{240, 196, 74}, {222, 84, 60}, {168, 92, 220}, {70, 150, 226}, {132, 150, 166}};
    std::string_view letter = j.name.substr(j.name.size() - 1);
    size_t place = std::string_view("SABCD").find(letter);
    return paintSign(j.w, j.h, letter, place == letter.npos ? GOLD : COLORS[place]);
}

StandIn medal(const Job& j) {
    static constexpr Color METALS[] = {{236, 176, 60}, {176, 190, 206}, {198, 122, 70}};
    Canvas c(j.w, j.h);
    float s = std::min(j.w, j.h) / 80.f;
    Place place{{j.w / 2.f, j.h / 2.f}, s};
    Color metal = METALS[(j.number + 2) % 3];
    sketch(c, "red M18 42 L8 78 L24 70 L34 78 L40 48 m", place);
    sketch(c, "tint p 12 40 34 34 29 o 40 34 25 tint3- o 40 34 25 h o 40 34 22.4", place, metal);
    Path digit;
    digit.add(signPath(std::to_string(j.number % 10)), {{j.w / 2.f, j.h / 2.f - 6 * s}, s * 1.05f});
    c.fill(digit, material({255, 248, 226}, 1, 1.2f));
    return picture(c.bitmap());
}

// --- Icons

void drawCentred(Canvas& c, std::string_view motif, float part, Color tint, float dy = 0) {
    float s = std::min(c.width(), c.height()) / 80.f * part;
    paintMotif(c, motif, {{c.width() / 2.f, c.height() * (0.5f + dy)}, s}, tint);
}

StandIn icon(const Job& j) {                                 // a motif alone, told by the name
    Canvas c(j.w, j.h);
    std::string_view motif = motifOfName(j.name);
    if (motif.empty()) motif = motifOfNumber(MotifKind::Treasure, j.number);
    drawCentred(c, motif, 0.96f, j.color.a ? j.color : tintOfNumber(j.hash));
    return picture(c.bitmap());
}

StandIn numbered(const Job& j, MotifKind kind) {
    Canvas c(j.w, j.h);
    std::string_view motif = j.number == j.hash ? motifOfName(j.name) : std::string_view();
    if (motif.empty()) motif = motifOfNumber(kind, j.number);
    Path glow;
    glow.circle({j.w / 2.f, j.h / 2.f}, std::min(j.w, j.h) * 0.3f);
    Color tint = tintOfNumber(j.number / 3 + j.number);
    c.soft(glow, j.w * 0.09f, fade(mix(tint, {255, 250, 230, 255}, 0.4f), 0.3f));
    drawCentred(c, motif, 0.84f, tint);
    return picture(c.bitmap());
}

StandIn item(const Job& j) { return numbered(j, j.number % 3 ? MotifKind::Treasure : MotifKind::Gear); }

StandIn disc(const Job& j, std::string_view motif, Color tint, bool square) {   // a motif before a painted ground
    Canvas c(j.w, j.h);
    float w = float(j.w), h = float(j.h), r = std::min(w, h) / 2;
    Path shape, rim;
    if (square) shape.box(1, 1, w - 2, h - 2, r * 0.2f), rim.ring(1, 1, w - 2, h - 2, r * 0.2f, 2);
    else shape.circle({w / 2, h / 2}, r - 1), rim.circle({w / 2, h / 2}, r - 1).hole().circle({w / 2, h / 2}, r - 3.4f);
    c.fill(shape, Finish{mix(tint, {10, 10, 26, 255}, 0.82f), mix(tint, {14, 14, 34, 255}, 0.5f), mix(tint, {255, 240, 210, 255}, 0.2f), 0.9f, 0, 0, {}, 0, 0.9f});
    Path glow;
    glow.circle({w / 2, h * 0.52f}, r * 0.5f);
    c.soft(glow, r * 0.25f, fade(mix(tint, {255, 250, 230, 255}, 0.55f), 0.42f));
    drawCentred(c, motif, 0.76f, mix(tint, {255, 255, 255, 255}, 0.12f));
    c.fill(rim, material(GOLD, 1, 0.8f));
    return picture(c.bitmap());
}

StandIn skill(const Job& j) { return disc(j, motifOfNumber(MotifKind::Skill, j.number / 100 + j.number), tintOfNumber(j.number / 100 * 3 + j.number), false); }
StandIn buff(const Job& j) { return disc(j, motifOfNumber(MotifKind::Skill, j.number), tintOfNumber(j.number + 3), true); }
StandIn rune(const Job& j) { return disc(j, motifOfNumber(MotifKind::Rune, j.number / 100), tintOfNumber(j.number), true); }
StandIn chapter(const Job& j) { return disc(j, j.number % 2 ? "scroll" : "books", tintOfNumber(j.number), false); }
StandIn beast(const Job& j) {
    static constexpr std::string_view BEASTS[] = {"tiger", "dragon", "phoenix", "turtle", "fish", "butterfly", "horse"};
    return disc(j, BEASTS[j.number % std::size(BEASTS)], tintOfNumber(j.number / 7 + j.number), j.w < 100);
}
StandIn mount(const Job& j) { return disc(j, j.number % 4 ? "horse" : "cloudride", tintOfNumber(j.number), true); }
StandIn emblem(const Job& j) {                               // the round icons of the main screen
    std::string_view motif = motifOfName(j.name);
    return disc(j, motif.empty() ? motifOfNumber(MotifKind::Treasure, j.hash) : motif, colourOf(j.name, tintOfNumber(j.hash)), false);
}
StandIn faint(const Job& j) {                                // what an empty slot waits for
    StandIn result = icon(j);
    for (Color& c : result.bitmap.pixels) {
        uint8_t grey = uint8_t((c.r * 2 + c.g * 5 + c.b) / 8 * 0.5f + 40);
        c = {uint8_t(grey * 0.9f), grey, uint8_t(std::min(255.f, grey * 1.2f)), uint8_t(c.a * 0.6f)};
    }
    return result;
}
StandIn badge(const Job& j) {                                // VIP and the like: a shield whose jewel tells the rank
    Canvas c(j.w, j.h);
    Place place{{j.w / 2.f, j.h / 2.f}, std::min(j.w, j.h) / 80.f};
    sketch(c, "gold M40 3 L74 14 Q76 54 40 77 Q4 54 6 14 tint M40 11 L67 20 Q67 50 40 68 Q13 50 13 20", place, tintOfNumber(j.number));
    Path sign;
    sign.add(signPath(std::to_string(j.number % 10)), {place.at - Vec2{0, 3 * place.scale}, place.scale * 1.05f});
    c.fill(sign, material({255, 244, 214}, 1, 1.2f));
    return picture(c.bitmap());
}
StandIn rank(const Job& j) {                                 // a title worn over the head
    StandIn plate = paintTitle(j.w, j.h, mix(tintOfNumber(j.number), {60, 16, 30, 255}, 0.4f));
    return picture(std::move(plate.bitmap));
}
StandIn smiley(const Job& j) { return picture(paintSmiley(j.w, j.number, int(j.hash % 7))); }

// --- Figures

StandIn careerHead(const Job& j) { return picture(paintHead(j.w, j.h, lookOfCareer(int(j.number)), true)); }
StandIn careerMark(const Job& j) { return disc(j, j.number / 10 == 2 || j.number == 2 ? "fan" : "sword", j.number / 10 == 2 || j.number == 2 ? PINK : AZURE, false); }
StandIn monsterHead(const Job& j) { return picture(paintHead(j.w, j.h, lookOfMonster(j.number), true)); }
StandIn monsterBody(const Job& j) { return picture(paintHalfBody(j.w, j.h, lookOfMonster(j.number))); }
StandIn person(const Job& j) { return picture(paintHalfBody(j.w, j.h, lookOfPerson(j.number))); }
StandIn boy(const Job& j) { return picture(paintHalfBody(j.w, j.h, lookOfCareer(1))); }
StandIn girl(const Job& j) { return picture(paintHalfBody(j.w, j.h, lookOfCareer(2))); }
StandIn careerBody(const Job& j) { return j.number == 2 ? girl(j) : boy(j); }

// --- Places

StandIn login(const Job& j) { return picture(paintLogin(j.w, j.h)); }
StandIn loadingA(const Job& j) { return picture(paintLoading(j.w, j.h, 1)); }
StandIn loadingB(const Job& j) { return picture(paintLoading(j.w, j.h, 2)); }
StandIn festival(const Job& j) { return picture(paintLoading(j.w, j.h, 3)); }
StandIn view(const Job& j) { return picture(paintAnyLandscape(j.w, j.h, j.hash, 0.3f)); }
StandIn dimView(const Job& j) { return picture(paintAnyLandscape(j.w, j.h, j.hash, 0.62f)); }
StandIn largeView(const Job& j) { return picture(doubled(paintAnyLandscape(j.w / 2, j.h / 2, j.hash, 0.3f))); }
StandIn worldMap(const Job& j) { return picture(doubled(paintChart(j.w / 2, j.h / 2, 8))); }
StandIn redView(const Job& j) {
    Bitmap view = paintAnyLandscape(j.w, j.h, 3, 0.2f);
    for (Color& c : view.pixels) c = mix(c, tinted({70, 10, 14, 255}, j, 0.4f), 0.6f);
    return picture(std::move(view));
}
StandIn island(const Job& j) {
    static constexpr std::string_view SIGHTS[] = {"hall", "tower", "gate", "mountain", "house", "pine"};
    return picture(paintIsland(j.w, j.h, SIGHTS[j.hash / 5 % std::size(SIGHTS)], j.hash));
}

StandIn logo(const Job& j) {
    Canvas c(j.w, j.h);
    Place place{{j.w / 2.f, j.h / 2.f}, j.h / 100.f};
    float s = place.scale;
    sketch(c, "glow e 40 42 74 30 gold t 7 -46 72 -14 79 40 74 94 79 126 72 white o -22 58 9 o -8 52 12 o 8 56 12 e -12 63 26 7 o 102 58 9 o 88 52 12 o 72 56 12 e 92 63 26 7", place, {255, 190, 90});
    sketch(c, "red o 40 36 40 gold o 40 36 40 h o 40 36 36", place);
    Canvas face(j.w, j.h);
    Bitmap hero = paintHead(int(74 * s), int(74 * s), {Race::Ape, {200, 54, 36}, 0}, false);
    for (int y = 0; y < hero.height; ++y)
        for (int x = 0; x < hero.width; ++x) face.at(j.w / 2 - hero.width / 2 + x, int(j.h * 0.46f) - hero.height / 2 + y).over(hero.at(x, y), 1);
    Path disc;
    disc.circle({j.w / 2.f, j.h / 2.f - 4 * s}, 35 * s);
    face.clip(disc);
    c.draw(face, 0, 0);
    paintMotif(c, "staff", {{j.w / 2.f, j.h * 0.78f}, s * 1.6f, 50}, GOLD);
    return picture(c.bitmap());
}

StandIn quarter(const Job& j) {                              // a ring whose other quarters a layout adds by mirroring
    Canvas c(j.w, j.h);
    float r = float(std::min(j.w, j.h));
    Vec2 m{float(j.w), float(j.h)};
    Path ground, rings;
    ground.circle(m, r - 2);
    c.fill(ground, fade(mix(NIGHT, AZURE, 0.3f), 0.6f));
    for (float k : {1.f, 0.86f, 0.5f}) rings.circle(m, r * k - 2).hole().circle(m, r * k - 4);
    c.fill(rings, fade(GOLD, 0.6f));
    return picture(c.bitmap());
}

StandIn ray(const Job& j) {                                  // a wheel of light behind a prize
    Canvas c(j.w, j.h);
    Path beams;
    Vec2 m{j.w / 2.f, j.h / 2.f};
    for (int i = 0; i < 12; ++i) beams.polygon({m, m + Vec2{std::cos(i * 0.5236f) * j.w * 0.48f, std::sin(i * 0.5236f) * j.h * 0.48f}, m + Vec2{std::cos(i * 0.5236f + 0.24f) * j.w * 0.48f, std::sin(i * 0.5236f + 0.24f) * j.h * 0.48f}});
    for (int y = 0; y < j.h; ++y)
        for (int x = 0; x < j.w; ++x) {
            float dx = (x - m.x) / m.x, dy = (y - m.y) / m.y, d = std::max(0.f, 1 - std::sqrt(dx * dx + dy * dy));
            c.at(x, y).over({255, 206, 110}, d * d * 0.7f);
        }
    c.soft(beams, 2, {255, 232, 160, 90});
    return picture(c.bitmap());
}

StandIn pedestal(const Job& j) {
    Canvas c(j.w, j.h);
    float w = float(j.w), h = float(j.h);
    Path side, top, line;
    side.ellipse({w / 2, h * 0.62f}, w * 0.47f, h * 0.32f).ellipse({w / 2, h * 0.4f}, w * 0.44f, h * 0.3f);
    c.fill(side, material(j.color, 3, 1.4f));
    top.ellipse({w / 2, h * 0.38f}, w * 0.42f, h * 0.27f);
    c.fill(top, material(mix(j.color, {255, 240, 210, 255}, 0.35f), 2, 0));
    line.ellipse({w / 2, h * 0.38f}, w * 0.42f, h * 0.27f).hole().ellipse({w / 2, h * 0.38f}, w * 0.4f, h * 0.24f);
    c.fill(line, material(GOLD, 1, 0));
    return picture(c.bitmap());
}

StandIn path(const Job& j) {                                 // links between points of a chart
    Canvas c(j.w, j.h);
    Path beads;
    for (float x = 6; x < j.w - 4; x += 14) beads.ellipse({x, j.h / 2.f}, 4.6f, 2.8f);
    c.fill(beads, material(j.color, 1, 1));
    return picture(c.bitmap());
}

// The first rule that fits counts, so special names stand above general ones.
constexpr Rule RULES[] = {
    // Full screens
    {"backdoor/logo", 460, 240, logo},
    {"backdoor/loading", 1280, 720, loadingA},
    {"backdoor/boy", 420, 600, boy},
    {"backdoor/girl", 420, 600, girl},
    {"backdoor/*", 1280, 720, login},
    {"UIImages/custom/jieri*", 1280, 720, festival},
    {"UIImages/custom/loading2", 1280, 720, loadingB},
    {"UIImages/custom/loading*", 1280, 720, loadingA},
    {"UIImages/custom/san_bg", 1280, 720, dimView},
    {"*denglu_bg*", 1280, 720, login},
    {"*login*bg*", 1280, 720, login},
    {"UIImages/*logo*", 460, 240, logo},
    {"UIImages/custom/*", 1280, 720, view},

    // Icons by folder
    {"icon/item/*", 80, 80, item},
    {"icon/shenshi/*", 80, 80, [](const Job& j) { return numbered(j, MotifKind::Rune); }},
    {"icon/skill_big/*", 104, 104, skill},
    {"icon/skill/*", 80, 80, skill},
    {"icon/fuwen/*", 80, 94, rune},
    {"icon/bufficon/*", 36, 36, buff},
    {"icon/head/player/*", 100, 100, careerHead},
    {"icon/head/monsterbig/*", 110, 110, monsterHead},
    {"icon/head/ride/*", 90, 90, mount},
    {"icon/head/*", 90, 90, monsterHead},
    {"icon/mon/*", 90, 90, monsterHead},
    {"icon/banshenxiang/*", 260, 300, monsterBody},
    {"icon/shenshou/*", 200, 200, beast},
    {"icon/pet/*", 84, 84, beast},
    {"icon/vip/*", 56, 44, badge},
    {"icon/touxian/*", 130, 46, rank},
    {"icon/jingshu/*", 84, 84, chapter},
    {"icon/car/*", 180, 220, person},
    {"icon/book/*", 120, 120, monsterHead},
    {"icon/expAnim*", 44, 44, smiley},
    {"expAnim*", 44, 44, smiley},
    {"icon/*", 80, 80, item},
    {"bust/*", 360, 440, person},
    {"monsters_head/*", 90, 90, monsterHead},

    // Frames and grounds
    {"UIImages/transparent", 8, 8, nothing},
    {"UIImages/fight_warning", 96, 96, warning},
    {"UIImages/shadow/shadow1", 84, 34, shadow},
    {"UIImages/shadow/shadow3", 150, 60, shadow},
    {"UIImages/shadow/*", 104, 42, shadow},
    {"UIImages/bubble/*", 92, 84, speech, {44, 92, 120}},
    {"UIImages/head/*", 120, 120, medallion, {150, 96, 40}},
    {"UIImages/common_fframe_btn_wenhao", 44, 44, asking},
    {"UIImages/common_fframe_tanhao", 32, 32, noting},
    {"UIImages/*_fframe_bg2", 280, 400, halfWindow},
    {"UIImages/*huodong_bg_small", 427, 537, halfWindow},
    {"UIImages/jiehun_aixun_bg4", 344, 442, halfWindow},
    {"UIImages/common_fframe_*", 480, 320, window},
    {"UIImages/common_sframe_*", 400, 280, window},
    {"UIImages/common_sfram_title_*", 160, 48, halfTitle, {112, 34, 30}},
    {"UIImages/common_title_bg", 180, 46, halfTitle, {30, 52, 78}},
    {"UIImages/common_title_fbiaoti", 420, 62, title, {132, 38, 30}},
    {"UIImages/common_titlename_bg", 260, 54, title, {112, 34, 30}},
    {"UIImages/common_title_*", 240, 44, title, {30, 52, 78}},
    {"UIImages/common_jiemian_*", 96, 96, framed},
    {"UIImages/common_tips_tit_*", 340, 54, strip},
    {"UIImages/common_tips_line", 320, 12, flourish},
    {"UIImages/common_tips_wenhao", 36, 36, asking},
    {"UIImages/common_tips_diban", 134, 120, framed},
    {"UIImages/common_shuzijianpan_bg", 120, 120, framed},
    {"UIImages/common_tit_bantouming", 240, 46, strip},
    {"UIImages/*_tit_bantouming", 240, 46, strip},
    {"UIImages/common_mingzi_bg", 195, 40, strip},
    {"UIImages/common_line_*", 240, 16, flourish},
    {"UIImages/*_diwen_line", 400, 12, flourish},
    {"UIImages/common_huise_bg", 40, 40, shade, GREY},
    {"UIImages/common_qianhui_bg", 40, 40, shade},
    {"UIImages/common_banhui_bg", 160, 60, fadeOut},
    {"UIImages/common_yinying_*", 240, 40, strip},
    {"UIImages/common_changbanhui_bg", 60, 60, shade},
    {"UIImages/common_chengsejianbian_bg", 300, 120, fadeOut},
    {"UIImages/common_bg_bantouming", 32, 32, shade},
    {"UIImages/common_diban_tu", 64, 64, panel},
    {"UIImages/common_hongse_bg", 40, 19, filling},
    {"UIImages/common_jinse_bg", 110, 104, medallion},
    {"UIImages/common_quan_*", 240, 240, quarter},
    {"UIImages/shenshi_xingkong_bg", 360, 240, dimView},
    {"UIImages/common_sichou_bg2", 60, 300, banner, {150, 34, 34}},
    {"UIImages/common_sichou_bg", 400, 60, strip, {190, 44, 40}},
    {"UIImages/common_lan_bg", 730, 514, dimView},
    {"UIImages/common_bg_nv*", 360, 480, girl},
    {"UIImages/common_tag_huodong", 120, 100, row},
    {"UIImages/main_renwulan_btn_bg*", 85, 68, shade, NIGHT},
    {"UIImages/main_renwulan_btn_biaoti*", 40, 126, sideTab},
    {"UIImages/fuben_jiesudaojishi_bg", 180, 60, strip},
    {"UIImages/chat_voice*", 96, 80, framed},
    {"UIImages/yindao_wenzikuang_bg3", 81, 40, hanging, DUSK},
    {"UIImages/yindao_wenzikuang*", 81, 40, bubble, DUSK},
    {"UIImages/haoyou_liaotianqipao*", 92, 84, speech, {150, 92, 36}},
    {"UIImages/yindao_dianji", 75, 72, choice},
    {"UIImages/yindao_jiantou*", 84, 60, arrow, GOLD},
    {"UIImages/common_lingxin_xuanzhong", 109, 109, choice},
    {"UIImages/common_fuben_xuanzhongkuang", 90, 90, choice},
    {"UIImages/common_box_xuanzhong", 96, 96, choice},
    {"UIImages/*_taizi_xuanzhong", 220, 90, pedestal, AMBER},
    {"UIImages/*_taizi_guangxiao", 260, 260, ray},

    // Tabs and rows
    {"UIImages/common_btn_title_*2", 56, 140, sideTab},
    {"UIImages/common_btn_title_*", 150, 60, tab},
    {"UIImages/zuoqi_btn_zuobian*", 190, 68, row},
    {"UIImages/fuli_tag_zuobian*", 200, 70, row},
    {"UIImages/vip_yeqian*", 170, 64, row},
    {"UIImages/vip_xuanzhong*", 170, 64, [](const Job& j) { return paintRow(j.w, j.h, {150, 96, 34}, true); }},
    {"UIImages/common_tag_yiji*", 210, 74, row},
    {"UIImages/common_tag_erji*", 200, 70, row, {20, 34, 50}},
    {"UIImages/common_btn_lantiaoda*", 280, 100, row, AZURE},
    {"UIImages/common_list_sijiao*", 120, 100, row},
    {"UIImages/common_list_bar_wo", 120, 60, [](const Job& j) { return paintRow(j.w, j.h, {110, 78, 30}, false); }},
    {"UIImages/common_list_bar_danlan", 120, 60, [](const Job& j) { return paintRow(j.w, j.h, {60, 104, 140}, true); }},
    {"UIImages/common_list_*", 120, 60, row},
    {"UIImages/bangpai_tab_*", 120, 60, row},
    {"UIImages/dianfeng_*_bg", 320, 70, row},
    {"UIImages/*_tag_*up", 200, 70, row},
    {"UIImages/*_tag_*down", 200, 70, row},
    {"UIImages/*_tab_*", 150, 60, tab},

    // Boxes for icons
    {"UIImages/common_ubox_bai", 80, 80, quality, {240, 250, 255}},
    {"UIImages/common_ubox_lan", 80, 80, [](const Job& j) { return paintSlot(j.w, j.h, {134, 218, 248}, 1); }},
    {"UIImages/common_ubox_zi", 80, 80, [](const Job& j) { return paintSlot(j.w, j.h, {230, 142, 255}, 1); }},
    {"UIImages/common_ubox_cheng", 80, 80, [](const Job& j) { return paintSlot(j.w, j.h, {255, 166, 80}, 1); }},
    {"UIImages/common_ubox_hong", 80, 80, [](const Job& j) { return paintSlot(j.w, j.h, {255, 84, 84}, 1); }},
    {"UIImages/common_ubox_fen", 80, 80, [](const Job& j) { return paintSlot(j.w, j.h, {255, 84, 155}, 1); }},
    {"UIImages/common_box_lingxin*", 109, 109, medallion, AZURE},
    {"UIImages/common_box_suo*", 80, 80, [](const Job& j) { StandIn s = slot(j); Canvas c(j.w, j.h); drawCentred(c, "lock", 0.5f, GOLD); for (int y = 0; y < j.h; ++y) for (int x = 0; x < j.w; ++x) { Pixel p; p.over(s.bitmap.at(x, y), 1); Pixel q = c.at(x, y); if (q.a > 0.5f) s.bitmap.at(x, y) = {uint8_t(q.r * 255), uint8_t(q.g * 255), uint8_t(q.b * 255), 255}; } return s; }},
    {"UIImages/main_zhandou_btn_jinengbg*", 86, 86, medallion, {60, 84, 116}},
    {"UIImages/common_btn_jinyuan*", 82, 82, medallion, {70, 60, 50}},
    {"UIImages/shenshi_box_hunxin", 120, 120, medallion, PURPLE},
    {"UIImages/*touxiangkuang*", 70, 70, slot},
    {"UIImages/*touxiang_bg*", 90, 90, slot},
    {"UIImages/shouchong_wuqi_bg", 88, 88, quality, {255, 196, 90}},
    {"UIImages/*_box_*", 80, 80, slot},
    {"UIImages/ditu_jinshu_bg", 109, 103, medallion, {140, 90, 40}},
    {"UIImages/main_skill_cd_cover", 74, 74, [](const Job& j) { Canvas c(j.w, j.h); c.fill(Path().circle({j.w / 2.f, j.h / 2.f}, j.w / 2.f), Color{8, 12, 22, 255}); return picture(c.bitmap()); }},
    {"UIImages/role_item_useless", 60, 60, [](const Job& j) { return paintShade(j.w, j.h, {190, 24, 20}, 1); }},

    // Bars
    {"UIImages/*blood_under", 60, 20, trough},
    {"UIImages/common_bar_under", 60, 20, trough},
    {"UIImages/main_progress_blood_light", 40, 18, [](const Job& j) { return paintDot(j.w, j.h, {255, 200, 90}); }},
    {"UIImages/main_progress_blood", 60, 18, filling, {220, 140, 44}},
    {"UIImages/*_blood*", 60, 16, filling, {212, 44, 36}},
    {"UIImages/*xuetiao1", 60, 18, trough},
    {"UIImages/*xuetiao*", 60, 16, filling, {212, 44, 36}},
    {"UIImages/*_bar_*", 60, 16, filling, {80, 160, 90}},
    {"UIImages/*progress*", 60, 16, filling, {80, 160, 90}},

    // Round buttons and signs
    {"UIImages/common_btn_guan*", 50, 48, closing},
    {"UIImages/common_btn_huodong_tuichu", 64, 64, closing},
    {"UIImages/*btn_guanbi*", 56, 56, closing},
    {"UIImages/main_fuben_btn_tuichu", 64, 64, leaving},
    {"UIImages/*btn_tuichu*", 56, 56, closing},
    {"UIImages/*close", 56, 56, closing},
    {"UIImages/main_xiacaidan_btn_show", 48, 48, upward},
    {"UIImages/common_btn_jia", 50, 50, adding},
    {"UIImages/*button_add", 50, 50, adding},
    {"UIImages/common_btn_jian", 50, 50, taking},
    {"UIImages/common_btn_shang", 50, 50, upward},
    {"UIImages/common_btn_xia", 50, 50, downward},
    {"UIImages/common_btn_jiantou", 56, 56, leftward},
    {"UIImages/*btn_fangxiang", 88, 72, arrowLeft, GOLD},
    {"UIImages/*btn*jiantou*", 44, 44, arrow, GOLD},
    {"UIImages/*jiantou*", 50, 30, arrow, GREEN},
    {"UIImages/*wenhao*", 40, 40, asking},
    {"UIImages/*tanhao*", 36, 36, noting},
    {"UIImages/*_vs", 120, 90, versus},
    {"UIImages/common_word_S", 90, 90, grade},
    {"UIImages/common_word_A", 90, 90, grade},
    {"UIImages/common_word_B", 90, 90, grade},
    {"UIImages/common_word_C", 90, 90, grade},
    {"UIImages/common_word_D", 90, 90, grade},
    {"UIImages/common_ranking_icon*", 50, 52, medal},
    {"UIImages/common_cbox_gou", 36, 36, tick},
    {"UIImages/common_cbox_dui", 36, 36, tick},
    {"UIImages/*_cbox_*", 36, 36, box},
    {"UIImages/ditu_icon_hong", 26, 26, dot, {232, 40, 32}},
    {"UIImages/*hongdian", 26, 26, dot, {232, 40, 32}},
    {"UIImages/map_monster", 24, 24, dot, {232, 40, 32}},
    {"UIImages/*dian", 24, 24, dot, GREY},
    {"UIImages/ditu_icon_lv*", 20, 20, dot, GREEN},
    {"UIImages/ditu_icon_lan", 20, 20, dot, BLUE},
    {"UIImages/guild*", 34, 40, icon},
    {"UIImages/common_tubiao_yuankuang*", 40, 40, medallion, WHITE},
    {"UIImages/*_dengji_bg4", 40, 40, medallion, {190, 60, 40}},
    {"UIImages/*_dengji_bg*", 36, 36, medallion, AZURE},
    {"UIImages/common_tubiao_shibian*", 30, 22, flourish},
    {"UIImages/*xiaosuo2", 30, 34, [](const Job& j) { Canvas c(j.w, j.h); drawCentred(c, "lock", 1, GOLD); c.grey(); return picture(c.bitmap()); }},
    {"UIImages/*suo", 44, 50, [](const Job& j) { Canvas c(j.w, j.h); drawCentred(c, "lock", 1, GOLD); return picture(c.bitmap()); }},
    {"UIImages/role_lock", 44, 48, [](const Job& j) { Canvas c(j.w, j.h); drawCentred(c, "lock", 1, GOLD); return picture(c.bitmap()); }},
    {"UIImages/ditu_xuxian*", 140, 14, path, {180, 140, 90}},
    {"UIImages/longmai_xian_jihuo", 120, 14, path, GOLD},
    {"UIImages/longmai_xian*", 120, 14, path, GREY},
    {"UIImages/*_xian*", 120, 14, path, AZURE},
    {"UIImages/longmai_yuan_jihuo", 48, 48, [](const Job& j) { return disc(j, "flame", {216, 110, 40}, false); }},
    {"UIImages/longmai_yuan*", 48, 48, medallion, GREY},

    // Hanging things
    {"UIImages/*guaqi*", 58, 245, banner, RED},
    {"UIImages/paihang_qizi*", 200, 250, banner},
    {"UIImages/*_qizhi_shibai*", 260, 300, banner, {84, 88, 104}},
    {"UIImages/*_qizhi*", 260, 300, banner, RED},
    {"UIImages/qitian_tit_*qizi", 90, 160, banner},
    {"UIImages/service_banner*", 36, 60, banner, RED},
    {"UIImages/*taizi*", 260, 110, pedestal, {150, 70, 52}},
    {"UIImages/*guang_bg*", 140, 140, ray},
    {"UIImages/*jikuang_bg", 160, 160, ray},

    // Stamps
    {"UIImages/common_tubiao_yilingqu", 116, 50, stamp, {232, 72, 52}, "已领取"},
    {"UIImages/common_word_yilingwan", 116, 50, stamp, {232, 72, 52}, "已领完"},
    {"UIImages/common_tubiao_weidacheng", 116, 50, stamp, {168, 178, 192}, "未达成"},
    {"UIImages/common_tubiao_yitiaozhan", 116, 50, stamp, {232, 72, 52}, "已挑战"},
    {"UIImages/word_richang_yiwancheng", 116, 50, stamp, {96, 204, 110}, "已完成"},
    {"UIImages/word_richang_yijieshu", 116, 50, stamp, {168, 178, 192}, "已结束"},
    {"UIImages/common_tubiao_dengjibuzu", 130, 46, stamp, {232, 72, 52}, "等级不足"},
    {"UIImages/ditu_tubiao_yijisha", 90, 40, stamp, {168, 178, 192}, "已击杀"},
    {"UIImages/word_jiehun_weijihuo", 116, 50, stamp, {168, 178, 192}, "未激活"},
    {"UIImages/common_tubiao_yizhuangbei", 74, 30, plaque, RED, "已装备"},
    {"UIImages/common_tubiao_yiyoushuxing", 60, 28, plaque, RED, "已有"},

    // Pictures of words
    {"UIImages/common_word_shuangbeichanchu", 104, 82, stamp, {240, 150, 50}, "双倍产出"},
    {"UIImages/common_word_weijiacheng", 90, 32, plaque, GREY, "未加成"},
    {"UIImages/word_feng_bg", 80, 94, medallion, GREY},
    {"UIImages/word_feng*", 80, 94, [](const Job& j) { return disc(j, "rings", GREY, true); }},
    {"UIImages/fuwen_word_chenggonglv1", 200, 44, plaque, {60, 130, 70}, "成功率100%"},
    {"UIImages/fuwen_word_chenggonglv*", 200, 44, plaque, GREY, "成功率0%"},
    {"UIImages/word_jiesuan_shengli", 220, 100, plaque, RED, "胜利"},
    {"UIImages/word_jiesuan_shibai", 220, 100, plaque, GREY, "失败"},
    {"UIImages/word_gxhd", 220, 50, plaque, RED, "恭喜获得"},
    {"UIImages/word_shenshoujuexing", 260, 70, plaque, PURPLE, "神兽觉醒"},
    {"UIImages/word_peishi_shengjiechenggong", 240, 60, plaque, RED, "升阶成功"},
    {"UIImages/word_peishi_qianghuamubiao", 160, 40, plaque, BLUE, "强化目标"},
    {"UIImages/word_qianghua__shengjie", 160, 44, plaque, RED, "已满阶"},
    {"UIImages/zuoqi_word_huanhuazhong", 287, 45, plaque, CYAN, "幻化中"},
    {"UIImages/zudui_word_exp", 30, 30, icon},
    {"UIImages/word_xianshihuo_denglu", 280, 70, plaque, RED, "登录有礼"},
    {"UIImages/word_xianshihuo_xiaofei", 280, 70, plaque, RED, "消费排行"},
    {"UIImages/word_xianshihuo_qingdian", 280, 70, plaque, RED, "庆典烟花"},
    {"UIImages/word_xianshihuo_leiji", 280, 70, plaque, RED, "累计充值"},
    {"UIImages/word_xianshihuo_jingyan", 280, 70, plaque, RED, "双倍经验"},
    {"UIImages/word_xianshihuo_jieri", 280, 70, plaque, RED, "节日兑换"},
    {"UIImages/word_xianshihuo_fubentongguan", 562, 176, plaque, RED, "副本通关 双倍奖励"},
    {"UIImages/word_xianshihuo_fuben", 280, 70, plaque, RED, "双倍副本"},
    {"UIImages/word_xianshihuo_diaoluo", 280, 70, plaque, RED, "额外掉落"},
    {"UIImages/word_xianshihuo_caidengmi", 280, 70, plaque, RED, "猜灯谜"},
    {"UIImages/word_xianshihuo_yiren", 280, 70, plaque, RED, "幸运转盘"},
    {"UIImages/word_xianshihuo_zhaohuanboss", 512, 139, plaque, RED, "召唤首领 人人有奖"},
    {"UIImages/word_xianshihuo_zhaohuan", 280, 70, plaque, RED, "召唤首领"},
    {"UIImages/word_xianshihuo_xunbaofanli", 270, 147, plaque, RED, "寻宝返利"},
    {"UIImages/word_xianshihuo_jishaboss", 548, 186, plaque, RED, "击杀首领 额外掉落"},
    {"UIImages/word_xianshihuo_bossshousha", 270, 147, plaque, RED, "首领首杀"},
    {"UIImages/word_xianshihuo_jiazhi", 646, 158, plaque, RED, "超值好礼 限时放送"},
    {"UIImages/word_xianshihuo_chongzhi", 346, 54, plaque, RED, "充值即可领取"},
    {"UIImages/word_xinchun_yungou", 280, 70, plaque, RED, "幸运云购"},
    {"UIImages/word_xinchun_tianjiang", 280, 70, plaque, RED, "天降红包"},
    {"UIImages/word_xinchun_xingyun", 240, 60, plaque, RED, "幸运大奖"},
    {"UIImages/word_shance_tianjianghongbao", 280, 70, plaque, RED, "天降红包"},
    {"UIImages/word_shance_lianxudenglu", 240, 60, plaque, RED, "连续登录"},
    {"UIImages/word_shance_feicuilingyi", 200, 50, plaque, CYAN, "翡翠灵翼"},
    {"UIImages/word_shance_xiaofeifanli*", 280, 70, plaque, RED, "消费返利"},
    {"UIImages/word_shance_xiaofeiyuanbao", 280, 70, plaque, RED, "消费元宝 领取红包"},
    {"UIImages/word_shuangdan_jieshu", 200, 50, plaque, RED, "距离结束"},
    {"UIImages/word_kaifu_wangzhezhengba", 280, 70, plaque, RED, "王者争霸"},
    {"UIImages/word_kaifu_zhanli", 120, 44, plaque, RED, "战力"},
    {"UIImages/word_kaifu_xianshigoumai", 280, 70, plaque, RED, "限时购买"},
    {"UIImages/word_kaifu_xianshi", 280, 70, plaque, RED, "限时抢购"},
    {"UIImages/word_kaifu_xiansh1", 280, 70, plaque, RED, "限时抢购"},
    {"UIImages/word_kaifu_huangjinboss", 280, 70, plaque, RED, "黄金首领"},
    {"UIImages/word_kaifu_zhaohuanboss", 507, 111, plaque, RED, "召唤首领 赢取大奖"},
    {"UIImages/word_kaifu_wanchengsandang", 280, 60, plaque, RED, "完成三档"},
    {"UIImages/word_kaifu_shunjianfanbei*", 280, 60, plaque, RED, "瞬间翻倍"},
    {"UIImages/word_kaifu_meirichongzhi", 280, 70, plaque, RED, "每日充值"},
    {"UIImages/word_kaifu_meidangtian", 260, 60, plaque, RED, "每档每天可领"},
    {"UIImages/word_kaifu_leichonghaoli", 240, 54, plaque, RED, "累充豪礼"},
    {"UIImages/word_kaifu_jipinlibao", 240, 60, plaque, RED, "极品礼包"},
    {"UIImages/word_kaifu_chongwushengjie", 280, 70, plaque, RED, "宠物升阶"},
    {"UIImages/word_kaifu_bei", 40, 40, plaque, RED, "倍"},
    {"UIImages/word_meirileichong", 240, 54, plaque, RED, "每日累充"},
    {"UIImages/word_meirishouchong*", 280, 60, plaque, RED, "每日首充"},
    {"UIImages/word_zadan_jindanyouxi", 240, 54, plaque, RED, "金蛋游戏"},
    {"UIImages/word_zadan_gailvhuode", 200, 44, plaque, RED, "概率获得"},
    {"UIImages/word_jiehun_xinhunhaoli", 240, 54, plaque, PINK, "新婚豪礼"},
    {"UIImages/word_jiehun_xijieliangyuan", 260, 54, plaque, PINK, "喜结良缘"},
    {"UIImages/word_jiehun_xi", 110, 110, plaque, RED, "囍"},
    {"UIImages/word_jiehun_songhua", 200, 54, plaque, PINK, "送花"},
    {"UIImages/word_jiehun_dayinghuode", 240, 50, plaque, PINK, "答应即可获得"},
    {"UIImages/word_dianfeng_wodezhandui", 160, 40, plaque, BLUE, "我的战队"},
    {"UIImages/word_dianfeng_wodejingji", 160, 40, plaque, BLUE, "我的竞技"},
    {"UIImages/word_chongwu_manjiepingfen", 140, 36, plaque, BLUE, "满阶评分"},
    {"UIImages/word_chongwu_dangqianpingfen", 140, 36, plaque, BLUE, "当前评分"},
    {"UIImages/word_bangpai_shenji", 90, 40, plaque, RED, "神级"},
    {"UIImages/word_bangpai_xianji", 90, 40, plaque, YELLOW, "仙级"},
    {"UIImages/word_bangpai_tianji", 90, 40, plaque, PURPLE, "天级"},
    {"UIImages/word_bangpai_diji", 90, 40, plaque, BLUE, "地级"},
    {"UIImages/word_fuli_weixinjiahaoyou", 280, 60, plaque, GREEN, "微信加好友"},
    {"UIImages/word_fuben_saodangchenggong", 240, 54, plaque, RED, "扫荡成功"},
    {"UIImages/word_yunghou_meicigoumai", 240, 44, plaque, RED, "每次购买可得"},
    {"UIImages/word_wangzheshendian_wangzhelianmeng", 200, 44, plaque, RED, "王者联盟"},
    {"UIImages/word_wangzheshendian_mengzhu", 120, 44, plaque, RED, "盟主"},
    {"UIImages/word_longmai_jie", 40, 40, plaque, RED, "阶"},
    {"UIImages/word_longming_*", 54, 200, banner, {150, 40, 34}},
    {"UIImages/word_juese_zhan", 40, 40, icon},
    {"UIImages/duti_tit_keqingru", 110, 40, plaque, GREEN, "可进入"},
    {"UIImages/ditu_word_zhongli", 100, 40, plaque, GREEN, "中立地图"},
    {"UIImages/ditu_word_pk", 100, 40, plaque, RED, "自由PK"},
    {"UIImages/yindao_zuoqi_tag_tishiwenzi", 200, 50, plaque, RED, "豪礼相送"},
    {"UIImages/*forging_word*", 90, 36, plaque, BLUE, "高级"},
    {"UIImages/main_juese_zhan*", 90, 44, plaque, {190, 90, 30}, "战力"},
    {"UIImages/*word_*", 220, 54, plaque, RED},

    // Places
    {"UIImages/ditu_shijie_bg", 2400, 1720, worldMap},
    {"UIImages/ditu_under", 954, 478, [](const Job& j) { return picture(paintChart(j.w, j.h, 4)); }},
    {"UIImages/ditu_changancheng", 562, 428, island},
    {"UIImages/ditu_aolaicun", 668, 310, island},
    {"UIImages/ditu_baihuling", 619, 376, island},
    {"UIImages/ditu_wuzhuangguan", 385, 229, island},
    {"UIImages/ditu_zhongli1", 787, 348, island},
    {"UIImages/ditu_zhongli*", 470, 360, island},
    {"UIImages/ditu_jinshu_tiao", 200, 45, title, {112, 34, 30}},
    {"UIImages/ditu_jinse_bg", 60, 50, framed},
    {"UIImages/ditu_icon*", 36, 40, icon},
    {"UIImages/ditu_tubiao*", 44, 44, icon},
    {"UIImages/ditu_*", 463, 370, island},
    {"UIImages/peishi_jianyin*", 80, 80, faint},
    {"UIImages/role_equipment*", 80, 80, faint},
    {"UIImages/jiehun_jianying*", 300, 420, [](const Job& j) { StandIn s = girl(j); for (Color& c : s.bitmap.pixels) c = {46, 40, 66, c.a}; return s; }},
    {"UIImages/chuangjianjuese_icon_nan", 90, 90, [](const Job& j) { return picture(paintHead(j.w, j.h, lookOfCareer(1), true)); }},
    {"UIImages/chuangjianjuese_icon_nv", 90, 90, [](const Job& j) { return picture(paintHead(j.w, j.h, lookOfCareer(2), true)); }},
    {"UIImages/*btn_touxiang", 90, 90, [](const Job& j) { return picture(paintHead(j.w, j.h, lookOfCareer(1), true)); }},
    {"UIImages/*_nan", 44, 44, [](const Job& j) { return disc(j, "person", BLUE, false); }},
    {"UIImages/*_nv", 44, 44, [](const Job& j) { return disc(j, "person", PINK, false); }},
    {"UIImages/profession*", 420, 560, careerBody},
    {"UIImages/message_professional_*", 44, 44, emblem},
    {"UIImages/dabao_boss*", 300, 380, monsterBody},
    {"UIImages/jingji_beijing", 1300, 1260, largeView},
    {"UIImages/longmai_bg*", 700, 480, view},
    {"UIImages/shuangdan_bg", 682, 130, redView, RED},
    {"UIImages/shuangdan_xiangshikuang_bg", 680, 298, view},
    {"UIImages/qitian_bg_hongse", 760, 480, redView, RED},
    {"UIImages/jiehun_bg*", 900, 520, redView, PINK},
    {"UIImages/chibang_bg", 648, 570, view},
    {"UIImages/chibang_jinengkuang", 160, 125, framed},
    {"UIImages/common_bg_emoshenyuan", 950, 432, view},
    {"UIImages/*jingjichang_bg", 960, 484, view},
    {"UIImages/kaifu_huodong_bg", 300, 420, person},
    {"UIImages/*shuoming_bg*", 120, 120, parchment},
    {"UIImages/fuwenbaota_bg_*", 338, 115, row, {110, 54, 40}},

    // What remains of the interface, by the word for its kind
    {"UIImages/main_icon*", 76, 76, emblem},
    {"UIImages/main_btn*", 76, 76, emblem},
    {"UIImages/main_zhandou_btn*", 86, 86, emblem},
    {"UIImages/main_bth*", 60, 60, emblem},
    {"UIImages/mian_bth_vip", 54, 52, badge},
    {"UIImages/common_btn_tubao*", 58, 96, framed},
    {"UIImages/common_btn_jiayou", 76, 76, emblem},
    {"UIImages/danhun_btn*", 118, 68, button, RED},
    {"UIImages/xunbao_btn_kai", 84, 40, [](const Job& j) { return paintButton(j.w, j.h, GREEN, false); }},
    {"UIImages/xunbao_btn_guan", 84, 40, [](const Job& j) { return paintButton(j.w, j.h, GREY, false); }},
    {"UIImages/default_button*", 140, 60, button, GREY},
    {"UIImages/common_btn_hongcheng*", 182, 74, button},
    {"UIImages/*btn_xiugai", 44, 44, [](const Job& j) { return disc(j, "letter", CYAN, false); }},
    {"UIImages/*btn*", 140, 60, button, JADE},
    {"UIImages/*button*", 140, 60, button, JADE},
    {"UIImages/*hongbao_bg", 120, 100, framed, RED},
    {"UIImages/*hongbao*", 150, 190, icon},
    {"UIImages/*jindan*", 170, 200, icon},
    {"UIImages/*_kuang*", 80, 80, slot},
    {"UIImages/*kuang", 96, 96, framed},
    {"UIImages/*_tit_*", 218, 46, title, {112, 34, 30}},
    {"UIImages/*title*", 240, 50, title, {112, 34, 30}},
    {"UIImages/*biaoti*", 240, 50, title, {112, 34, 30}},
    {"UIImages/*_mubiao", 44, 44, icon},
    {"UIImages/vip_tubiao*", 56, 44, badge},
    {"UIImages/*tubiao_xinhao", 34, 30, icon, GREEN},
    {"UIImages/*wifi*", 34, 30, icon},
    {"UIImages/*meixinhao", 34, 30, icon, GREY},
    {"UIImages/common_icon*", 40, 40, icon},
    {"UIImages/common_tubiao*", 44, 44, icon},
    {"UIImages/*_icon*", 48, 48, icon},
    {"UIImages/*_tubiao*", 60, 60, icon},
    {"UIImages/*yuanbao", 40, 40, icon},
    {"UIImages/common_tongbi", 40, 40, icon},
    {"UIImages/fuwen_*", 40, 40, icon},
    {"UIImages/common_*_hua", 120, 120, icon},
    {"UIImages/common_yanhua", 88, 88, icon},
    {"UIImages/*choujidan", 120, 140, icon},
    {"UIImages/qitian_zhanshi5", 300, 300, [](const Job& j) { Canvas c(j.w, j.h); drawCentred(c, "staff", 0.95f, GOLD); return picture(c.bitmap()); }},
    {"UIImages/qitian_zhanshi*", 300, 300, [](const Job& j) { Canvas c(j.w, j.h); drawCentred(c, j.number % 2 && j.number > 5 ? "spear" : "saber", 0.95f, GOLD); return picture(c.bitmap()); }},
    {"UIImages/*yueliang", 200, 200, icon},
    {"UIImages/*diban*", 96, 96, panel},
    {"UIImages/*_di", 96, 60, panel},
    {"UIImages/*beijing*", 960, 540, view},
    {"UIImages/*_bg*", 96, 96, panel},
    {"UIImages/*_xuanzhong*", 96, 96, choice},
    {"UIImages/*line*", 240, 16, flourish},
    {"UIImages/default_image", 80, 80, slot},
    {"UIImages/11", 50, 50, careerMark},
    {"UIImages/21", 50, 50, careerMark},
    {"UIImages/*", 80, 80, icon},
};

uint32_t numberIn(std::string_view name, uint32_t otherwise) {
    size_t first = name.find_first_of("0123456789");
    if (first == name.npos) return otherwise;
    uint32_t value = 0;
    for (; first < name.size() && name[first] >= '0' && name[first] <= '9'; ++first) value = value * 10 + uint32_t(name[first] - '0');
    return value;
}

// --- The world: what lies under map/ and liveThing/ tells more in its name than a rule can hold.

struct MapSize {
    std::string_view name;
    int w, h;
};
constexpr MapSize MAPS[] = {
    {"changancheng", 9500, 6702}, {"liushahuangmo", 6500, 5000}, {"shouhu", 4200, 2800}, {"daleiyinsi", 3200, 2500}, {"pansidong1", 3400, 2400}, {"zhuanzhifuben", 2450, 2100},
    {"jingshu6", 2400, 2000}, {"aolaicunfuben2", 2000, 1296}, {"xuanbing", 3345, 2005}, {"kuafubangzhan", 7000, 6000}, {"kuafuwangzhemobai", 2560, 1440}, {"shanggu", 7200, 6300},
    {"shenshoudao", 7500, 5500},
};

StandIn paintMapPart(std::string_view path, std::string_view name) {
    if (path.find("mtext/") != path.npos) return paintBanner(54, 220, {126, 36, 32});
    if (path.find("smdata/") != path.npos) {
        float w = 1, h = 1;
        for (const MapSize& map : MAPS)
            if (map.name == name) w = float(map.w), h = float(map.h);
        float scale = std::min(900 / w, 640 / h);
        return picture(paintChart(int(w * scale), int(h * scale), hashOf(name)));
    }
    // A tile: "<map>/<column>_<row>".
    size_t mark = name.rfind('_');
    float column = float(numberIn(name, 0) % 512), row = mark == name.npos ? 0 : float(numberIn(name.substr(mark + 1), 0) % 512);
    std::string_view map = path.substr(0, path.size() - name.size());
    return picture(paintGround(256, 256, column * 256, row * 256, hashOf(map)));
}

}  // namespace

StandIn paintStandIn(std::string_view full) {
    std::string_view path = full.substr(0, 400);
    while (path.starts_with('/') || path.starts_with("./")) path.remove_prefix(1);
    if (size_t dot = path.rfind('.'); dot != path.npos && path.find('/', dot) == path.npos) path = path.substr(0, dot);
    size_t slash = path.rfind('/');
    std::string_view name = slash == path.npos ? path : path.substr(slash + 1);
    if (path.starts_with("map/")) return paintMapPart(path, name);

    std::string whole(path);
    if (slash == path.npos && !path.starts_with("expAnim")) whole = "UIImages/" + whole;
    uint32_t hash = hashOf(path);
    for (const Rule& rule : RULES)
        if (matches(whole, rule.pattern)) {
            bool pressed = matches(name, "*down*") || matches(name, "*yixuanze*") || matches(name, "*_liang");
            Job job{name, rule.w, rule.h, colourOf(name, rule.color), pressed, hash, numberIn(name, hash)};
            StandIn result = rule.paint(job);
            result.words = rule.words;
            return result;
        }
    return item({name, 80, 80, {}, false, hash, numberIn(name, hash)});
}
