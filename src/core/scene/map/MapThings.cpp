/*
 * Draws the houses, walls, trees and stones of a map in code, each as a picture of its own.
 * paintMapThing finds the kind in a table, makes a canvas as large as the footprint and the
 * table's row ask for, lets the row's painter fill it and keeps the result for the next request.
 * The painters share helpers such as roof, front and leaves, and later calls cover earlier ones,
 * so their order matters. Painters that need chance seed it from the variant. The kept pictures
 * are shared between threads under a mutex.
 */
#include "core/scene/map/MapThings.h"

#include <map>
#include <mutex>
#include <tuple>

#include "core/scene/map/MapPoint.h"
#include "engine/draw/Paint.h"

using art::Canvas, art::Path, art::fade, art::material, art::mix;

namespace {

constexpr float kCell = MapPoint::kCell;
constexpr Color kInk{26, 24, 34}, kStone{150, 146, 136}, kTimber{126, 78, 48}, kRed{164, 52, 40}, kPlaster{222, 208, 178},
    kGold{222, 170, 76};

// Chance that can be repeated: the same seed gives the same row of rolls.
class Dice {
public:
    explicit Dice(uint32_t seed) : state_(seed * 2654435761u + 977) {}
    float roll(float from, float to) {
        state_ = state_ * 1664525u + 1013904223u;
        // The upper 24 bits, which a float holds exactly, become a fraction below 1: 0x800000
        // gives the middle between `from` and `to`.
        return from + (to - from) * static_cast<float>(state_ >> 8) / (1 << 24);
    }

private:
    uint32_t state_;
};

// A drawing whose origin is the lower left corner of the footprint; y runs downwards, so what stands up is below 0.
struct Sketch {
    // A house of 4 by 3 cells, with 66 above and a margin of 24, has wide 120, deep 90 and top
    // 156: a canvas of 168 by 180 pixels with its origin at (24, 156).
    Sketch(int w, int d, float up, float margin)
        : wide(w * kCell),
          deep(d * kCell),
          margin(margin),
          top(deep + up),
          canvas(static_cast<int>(wide + 2 * margin), static_cast<int>(top + margin)) {}
    // The constructor computes `top` from `deep`, and the canvas from `wide` and `top`. Members
    // are initialised in the order of declaration, so these two lines must keep theirs.
    float wide, deep, margin, top;
    Canvas canvas;

    Path placed(const Path& path) const { return Path().add(path, {{margin, top}}); }
    void fill(const Path& path, const art::Finish& finish) { canvas.fill(placed(path), finish); }
    void fill(const Path& path, Color color) { canvas.fill(placed(path), color); }
    void soft(const Path& path, float blur, Color color) { canvas.soft(placed(path), blur, color); }
    void stroke(const std::vector<Vec2>& points, float width, Color color) {
        canvas.fill(placed(Path().brush(points, width, width, width)), color);
    }
    // The foot of the shadow is pushed to the right and up to 8 pixels below the ground line, into
    // the margin, so the light seems to come from the left.
    void shadow(float x, float w, float depth) {
        soft(Path().polygon({{x, -depth}, {x + w, -depth}, {x + w + 14, 6}, {x + 8, 8}}), 6, {14, 16, 26, 110});
    }
};

// --- Buildings

// A tiled roof between its eaves (`low`) and its ridge (`high`), its corners turned up.
void roof(Sketch& s, float left, float right, float low, float high, Color tiles, float hip = 0.16f) {
    float w = right - left, out = 9, tip = low - 9;
    // `a` and `b` are the ends of the ridge, drawn in by `hip` of the width: between 2 and 118,
    // 0.16 puts them at about 20.6 and 99.4. `middle` lies 8 below half the height, which gives
    // the slopes their sag.
    float a = left + w * hip, b = right - w * hip, middle = (low + high) / 2 + 8;
    Path shape;
    shape.move({left - out, tip})
        .bend({left + w * 0.06f, low + 4}, {left + w * 0.2f, low + 4})
        .line({right - w * 0.2f, low + 4})
        .bend({right - w * 0.06f, low + 4}, {right + out, tip});
    shape.bend({right - w * hip * 0.4f, middle}, {b, high}).line({a, high}).bend({left + w * hip * 0.4f, middle}, {left - out, tip}).close();
    s.soft(shape, 4, {12, 14, 24, 90});
    art::Finish finish = material(tiles, 2, 1.6f);
    finish.slope = 0.55f, finish.grain = 0.25f;
    s.fill(shape, finish);
    // About one row of tiles for 11 pixels of width, at least 3. A seam joins the same share of
    // the ridge and of the eaves, so the seams fan out downwards.
    int rows = std::max(3, static_cast<int>(w / 11));
    for (int i = 1; i < rows; ++i) {
        float t = static_cast<float>(i) / rows, x0 = a + (b - a) * t, x1 = left + w * t;
        s.stroke({{x0, high + 3}, {(x0 + x1) / 2, middle - 4}, {x1, low + 2}}, 1.6f, fade(kInk, 0.42f));
        s.stroke({{x0 + 2.5f, high + 3}, {(x0 + x1) / 2 + 2.5f, middle - 4}, {x1 + 2.5f, low + 2}}, 1.2f, fade({255, 250, 230}, 0.16f));
    }
    s.stroke({{left - out + 2, tip + 4}, {left + w * 0.12f, low + 3}, {left + w * 0.3f, low + 4}, {right - w * 0.3f, low + 4},
                 {right - w * 0.12f, low + 3}, {right + out - 2, tip + 4}},
        3, fade(mix(tiles, {255, 240, 200}, 0.5f), 0.6f));
    s.fill(Path().brush({{a - 7, high - 7}, {a + 2, high - 1}, {(a + b) / 2, high}, {b - 2, high - 1}, {b + 7, high - 7}}, 4, 7, 4),
        material(mix(tiles, kInk, 0.4f), 2, 1.2f));
}

// A wall with posts, from its foot `low` up to `high`. `doors` counts from the middle outwards: 0
// gives windows throughout, 1 a door in the middle bay, 2 doors in the three middle bays. Paint
// the roof afterwards, so that its eaves cover the upper edge.
void front(Sketch& s, float left, float right, float low, float high, Color wall, Color posts, int doors) {
    float w = right - left;
    art::Finish plaster = material(wall, 1, 1.2f);
    plaster.slope = -0.35f;  // the eaves shade it
    s.fill(Path().box(left, high, w, low - high), plaster);
    // The last bit makes the count odd, so that there is a middle bay: 110 pixels give 4 and thus
    // 5 bays of 22.
    int bays = std::max(3, static_cast<int>(w / 26)) | 1;
    float bay = w / bays;
    for (int i = 0; i < bays; ++i) {
        float x = left + i * bay;
        bool door = std::abs(i - bays / 2) < doors;
        Path pane;
        pane.box(x + 4, high + 8, bay - 8, low - high - (door ? 8 : 20));
        s.fill(pane, door ? Color{58, 34, 28} : Color{96, 72, 52});
        for (float y = high + 13; y < low - (door ? 4 : 14); y += 6) s.stroke({{x + 5, y}, {x + bay - 5, y}}, 1, fade(kGold, 0.4f));
        s.stroke({{x + bay / 2, high + 9}, {x + bay / 2, low - (door ? 1 : 13)}}, 1, fade(kGold, 0.4f));
    }
    for (int i = 0; i <= bays; ++i) s.fill(Path().box(left + i * bay - 2.5f, high, 5, low - high), material(posts, 1, 0.8f));
}

void base(Sketch& s, float left, float right, float height) {
    s.fill(Path().box(left, -height, right - left, height, 1), material(kStone, 2, 1.2f));
}

// The wall goes by the variant modulo 3, tiles and red lamps go by it modulo 4, so the looks
// repeat after 12 variants. The ridge rises with the depth of the footprint.
void house(Sketch& s, uint32_t variant) {
    static constexpr Color kTiles[] = {{78, 92, 112}, {92, 88, 96}, {110, 82, 70}, {70, 98, 104}};
    float w = s.wide;
    s.shadow(0, w, 62);
    base(s, 3, w - 3, 6);
    front(s, 9, w - 9, -6, -50, variant % 3 ? kPlaster : Color{196, 170, 130}, kTimber, 1);
    roof(s, 2, w - 2, -44, -s.deep - 30, kTiles[variant % 4]);
    if (variant % 4 == 1)
        for (float x : {w * 0.3f, w * 0.7f}) s.fill(Path().ellipse({x, -34}, 5, 6), material({214, 60, 44}, 2, 1));
}

void hall(Sketch& s, uint32_t) {
    float w = s.wide;
    s.shadow(-4, w + 8, 100);
    base(s, -4, w + 4, 16);
    // Four steps of 4 pixels, each narrower by 2 on both sides; the topmost ends at -16, level
    // with the base.
    for (int i = 0; i < 4; ++i) s.fill(Path().box(w / 2 - 34 + i * 2, -4.f * i - 4, 68 - i * 4, 4), material({206, 200, 186}, 1, 0.8f));
    front(s, 12, w - 12, -16, -72, {178, 62, 46}, {132, 34, 30}, 2);
    roof(s, -2, w + 2, -64, -108, {214, 156, 52}, 0.08f);
    front(s, w * 0.14f, w * 0.86f, -104, -126, {178, 62, 46}, {132, 34, 30}, 0);
    roof(s, w * 0.09f, w * 0.91f, -120, -s.deep - 82, {222, 164, 56}, 0.14f);
}

void pagoda(Sketch& s, uint32_t) {
    float w = s.wide, m = w / 2, y = -8;
    s.shadow(0, w, 90);
    base(s, -2, w + 2, 8);
    // Storeys from the ground up, each narrower and a pixel lower than the one beneath; `y` is the
    // foot of the next. Seven of them leave `y` at -232 and put the tip at -256, which a depth of
    // one cell and the table's 230 just hold with 260.
    for (int i = 0; i < 7; ++i) {
        float half = w * (0.42f - 0.035f * i), height = 26 - i;
        front(s, m - half, m + half, y, y - height, {214, 190, 150}, kRed, i == 0);
        roof(s, m - half - 5, m + half + 5, y - height + 5, y - height - 13, {96, 82, 74}, 0.2f);
        y -= height + 9;
    }
    s.fill(Path().brush({{m, y - 24}, {m, y + 4}}, 2, 4, 7), material(kGold, 1.5f, 1));
    s.fill(Path().circle({m, y - 12}, 5), material(kGold, 1.5f, 1));
}

void bricks(Sketch& s, float left, float right, float low, float high, Color color) {
    art::Finish finish = material(color, 1.5f, 1.4f);
    finish.grain = 0.4f, finish.slope = 0.45f;
    s.fill(Path().box(left, high, right - left, low - high), finish);
    int row = 0;
    // Each pass draws the joint above a course and the upright joints within it; every other
    // course is shifted by 7.5 pixels, half a brick.
    for (float y = low - 8; y > high + 2; y -= 8, ++row) {
        s.stroke({{left, y}, {right, y}}, 1, fade(kInk, 0.3f));
        for (float x = left + (row % 2 ? 15.f : 7.5f); x < right; x += 15) s.stroke({{x, y}, {x, y + 8}}, 1, fade(kInk, 0.24f));
    }
}

// Pieces of long walls, which join without a seam. Two cells thick, it is the palace's red one.
void wall(Sketch& s, uint32_t) {
    // Both forms fill the width from edge to edge, and their battlements repeat every 7.5 pixels
    // or every cell. Both steps divide a width in whole cells, so the pattern carries on into the
    // next piece.
    if (s.deep <= 2 * kCell) {
        s.soft(Path().box(0, -4, s.wide, 14), 4, {14, 16, 26, 110});
        art::Finish red = material({168, 58, 44}, 0, 0);
        red.slope = 0.3f, red.grain = 0.2f;
        s.fill(Path().box(0, -58, s.wide, 58), red);
        s.fill(Path().box(0, -8, s.wide, 8), material(kStone, 1, 0));
        for (float x = 0; x < s.wide; x += 7.5f) s.fill(Path().box(x, -78, 7.5f, 24, 2), material({206, 150, 52}, 1, 0.6f));
        s.fill(Path().box(0, -82, s.wide, 7), material({176, 118, 40}, 1, 0));
        return;
    }
    s.soft(Path().box(0, -6, s.wide, 20), 6, {14, 16, 26, 120});
    bricks(s, 0, s.wide, 0, -66, {124, 120, 118});
    s.fill(Path().box(0, -98, s.wide, 34), material({176, 168, 152}, 0, 0));
    for (float x = 0; x < s.wide; x += kCell) {
        s.stroke({{x, -96}, {x, -68}}, 1, fade(kInk, 0.2f));
        for (float y : {-80.f, -112.f}) s.fill(Path().box(x + 3, y, 18, 16), material({142, 136, 130}, 1.5f, 1.2f));
    }
}

// Pieces of a wall that runs up the map: its top seen from above, as deep as the footprint and
// lifted by 22 or 34 pixels.
void wallNorth(Sketch& s, uint32_t) {
    if (s.wide <= 2 * kCell) {
        for (float y = -s.deep - 22; y < -22; y += 7.5f) s.fill(Path().box(8, y, s.wide - 16, 7.5f, 2), material({206, 150, 52}, 1, 0.6f));
        s.fill(Path().box(s.wide / 2 - 4, -s.deep - 22, 8, s.deep), material({176, 118, 40}, 1, 0));
        return;
    }
    s.fill(Path().box(0, -s.deep - 34, s.wide, s.deep), material({176, 168, 152}, 0, 0));
    // Ends before -34, where a piece too many would start: a depth of 90 gives -124, -94 and -64.
    for (float y = -s.deep - 34; y < -36; y += kCell) {
        s.stroke({{15, y}, {s.wide - 15, y}}, 1, fade(kInk, 0.2f));
        for (float x : {0.f, s.wide - 15}) s.fill(Path().box(x, y + 3, 15, 20), material({142, 136, 130}, 1.5f, 1.2f));
    }
}

void tower(Sketch& s, uint32_t) {
    float w = s.wide;
    s.shadow(0, w, 110);
    bricks(s, 0, w, 0, -92, {112, 110, 112});
    s.fill(Path().box(-3, -100, w + 6, 10), material({158, 150, 140}, 1.5f, 1.2f));
    front(s, 14, w - 14, -98, -136, {178, 62, 46}, {132, 34, 30}, 1);
    roof(s, 3, w - 3, -130, -168, {74, 96, 100}, 0.16f);
    roof(s, 20, w - 20, -166, -196, {74, 96, 100}, 0.2f);
}

// Where the river goes through the wall.
void watergate(Sketch& s, uint32_t variant) {
    wall(s, variant);
    for (int i = 0; i < 3; ++i) {
        // The centres lie 0.3 of the width apart and an opening is 52 wide, so six cells, with 54
        // pixels from centre to centre, are the least that keeps the openings apart.
        float x = s.wide * (0.2f + 0.3f * i);
        s.fill(Path().move({x - 26, 0}).line({x - 26, -26}).curve({x - 26, -52}, {x + 26, -52}, {x + 26, -26}).line({x + 26, 0}).close(),
            Color{22, 44, 58});
        for (float k = -18; k <= 18; k += 9) s.stroke({{x + k, -2}, {x + k, -42}}, 1.6f, {62, 66, 70});
    }
}

void arch(Sketch& s, uint32_t) {
    float w = s.wide;
    bool great = w > 14 * kCell;
    float height = great ? 120.f : 84.f;
    for (float x : {10.f, w * 0.32f, w * 0.68f, w - 10}) {
        // Finds the two end posts, 14 pixels shorter under the lower side roofs. The test by
        // position needs three cells of width; in a narrower arch the inner posts come within 20
        // pixels of an edge too.
        bool outer = x < 20 || x > w - 20;
        s.soft(Path().ellipse({x + 6, -2}, 16, 6), 3, {14, 16, 26, 120});
        s.fill(Path().box(x - 6, outer ? -height + 14 : -height, 12, outer ? height - 14 : height),
            material(great ? Color{214, 214, 208} : kRed, 2, 1.2f));
        s.fill(Path().box(x - 10, -12, 20, 12, 2), material(kStone, 2, 1.2f));
    }
    s.fill(Path().box(4, -height + 12, w - 8, 12), material({52, 98, 112}, 2, 1.2f));
    s.fill(Path().box(w * 0.3f, -height - 12, w * 0.4f, 24), material({42, 62, 120}, 2, 1.4f));
    s.fill(Path().box(w * 0.42f, -height - 8, w * 0.16f, 16), material(kGold, 1.5f, 1));
    Color tiles = great ? Color{216, 164, 60} : Color{70, 98, 104};
    roof(s, 0, w * 0.31f, -height + 14, -height - 12, tiles);
    roof(s, w * 0.69f, w, -height + 14, -height - 12, tiles);
    roof(s, w * 0.25f, w * 0.75f, -height - 10, -height - 44, tiles);
}

void stall(Sketch& s, uint32_t variant) {
    static constexpr Color kCloth[] = {{196, 62, 48}, {58, 118, 150}, {214, 158, 62}, {84, 134, 82}};
    float w = s.wide;
    s.shadow(0, w, 40);
    for (float x : {6.f, w - 6}) s.fill(Path().box(x - 2, -70, 4, 70), material(kTimber, 1, 0.8f));
    s.fill(Path().box(6, -28, w - 12, 22, 2), material(kTimber, 2, 1.2f));
    Dice dice(variant + 7);
    // A roll up to 3.99, cut to a whole number, gives 0 to 3, the indices of kCloth.
    for (float x = 14; x < w - 10; x += 11)
        s.fill(Path().circle({x, -31}, dice.roll(3.5f, 5.5f)), material(kCloth[static_cast<int>(dice.roll(0, 3.99f))], 1.5f, 0.8f));
    Color cloth = kCloth[variant % 4];
    s.soft(Path().box(2, -64, w - 4, 14), 3, {12, 14, 24, 110});
    // Two strips for each cell, so the last differs in colour from the first. Their upper ends are
    // drawn in towards the middle: with 60 pixels, 0 becomes 3 and 60 becomes 57.
    int strips = static_cast<int>(w / 15);
    for (int i = 0; i < strips; ++i) {
        float x = i * w / strips, next = (i + 1) * w / strips;
        art::Finish finish = material(i % 2 ? Color{236, 226, 202} : cloth, 1, 0.8f);
        s.fill(Path()
                   .move({x, -52})
                   .bend({(x + next) / 2, -44}, {next, -52})
                   .line({next * 0.9f + w * 0.05f, -88})
                   .line({x * 0.9f + w * 0.05f, -88})
                   .close(),
            finish);
    }
}

// --- What grows

void trunk(Sketch& s, Vec2 from, Vec2 to, float width, Color bark = {92, 62, 44}) {
    // The middle point is pushed on by 0.3 of the sideways run, so a slanting branch bows while an
    // upright trunk stays straight.
    s.fill(Path().brush({from, (from + to) * 0.5f + Vec2{(to.x - from.x) * 0.3f, 0}, to}, width * 1.5f, width, width * 0.6f),
        material(bark, 1.5f, 1));
}

// A cloud of leaves: a dark body, lit dabs on it.
void leaves(Sketch& s, Vec2 at, float rx, float ry, Color color, Dice& dice, int dabs = 26) {
    Path body;
    for (int i = 0; i < 11; ++i) {
        // Eleven steps of 0.571 go once round the circle; the ellipse after the loop fills the
        // middle of the ring.
        float a = i * 0.571f;
        body.circle(at + Vec2{std::cos(a) * rx * 0.68f, std::sin(a) * ry * 0.62f}, std::min(rx, ry) * dice.roll(0.36f, 0.5f));
    }
    body.ellipse(at, rx * 0.8f, ry * 0.75f);
    art::Finish finish = material(mix(color, {20, 40, 46}, 0.25f), 4, 1.6f);
    finish.slope = 0.6f, finish.grain = 0.35f;
    s.fill(body, finish);
    for (int i = 0; i < dabs; ++i) {
        // The square root spreads the dabs evenly over the area instead of crowding them at the
        // centre.
        float a = dice.roll(0, 6.28f), r = std::sqrt(dice.roll(0, 0.8f));
        Vec2 p = at + Vec2{std::cos(a) * rx * r, std::sin(a) * ry * r - ry * 0.1f};
        // Brightness by height: a dab half of `ry` above the centre gets 0.75, one as far below it
        // 0.25.
        float light = std::clamp(0.5f - (p.y - at.y) / ry * 0.5f, 0.f, 1.f);
        s.fill(Path().ellipse(p, dice.roll(2.5f, 5), dice.roll(1.8f, 3), dice.roll(-40, 40)),
            fade(mix(color, {252, 250, 200}, light * 0.5f), 0.55f));
    }
}

// The shadow of a plant on one cell. The plants that follow also count from 15, the middle of the
// first cell, whatever the size of the footprint.
void ground(Sketch& s, float radius) { s.soft(Path().ellipse({kCell / 2 + 8, -8}, radius, radius * 0.36f), 5, {14, 20, 20, 130}); }

void pine(Sketch& s, uint32_t variant) {
    Dice dice(variant);
    float lean = dice.roll(-8, 8);
    ground(s, 30);
    trunk(s, {15, -6}, {15 + lean, -96}, 7);
    // Four tiers at -50, -71, -92 and -113, their half width falling from 34 to 16. They follow
    // the lean of the trunk, the topmost in full, and shift to either side in turn.
    for (int i = 0; i < 4; ++i) {
        float y = -50 - i * 21.f, rx = 34 - i * 6.f, side = (i % 2 ? 7.f : -7.f);
        leaves(s, {15 + lean * (0.4f + 0.2f * i) + side, y}, rx, 13, mix({46, 96, 72}, {74, 116, 60}, dice.roll(0, 1)), dice, 16);
    }
}

// `size` scales the positions and the leaves but not the thickness of the wood. The dots of
// `second` come last, so that they lie on the foliage.
void broad(Sketch& s, uint32_t variant, Color color, Color second, float size) {
    Dice dice(variant * 5 + 3);
    ground(s, 32 * size);
    trunk(s, {15, -5}, {13, -50 * size}, 8);
    trunk(s, {14, -34 * size}, {32, -60 * size}, 4);
    leaves(s, {2, -64 * size}, 24 * size, 20 * size, color, dice);
    leaves(s, {32, -66 * size}, 24 * size, 19 * size, color, dice);
    leaves(s, {16, -84 * size}, 26 * size, 19 * size, mix(color, second, 0.4f), dice);
    for (int i = 0; i < 22; ++i)
        s.fill(Path().circle({15 + dice.roll(-36, 36) * size, -dice.roll(50, 96) * size}, dice.roll(1.2f, 2.6f)), fade(second, 0.85f));
}

void willow(Sketch& s, uint32_t variant) {
    Dice dice(variant + 11);
    ground(s, 34);
    trunk(s, {15, -5}, {11, -72}, 8);
    leaves(s, {15, -82}, 34, 20, {104, 146, 70}, dice, 20);
    for (int i = 0; i < 34; ++i) {
        // A twig starts lower the further it is from the middle, as the crown curves: at -88 for x
        // 15, at about -74 for x 54.
        float x = dice.roll(-24, 54), y = -88 + std::abs(x - 15) * 0.35f, length = dice.roll(26, 58);
        s.fill(Path().brush({{x, y}, {x + (x - 15) * 0.12f, y + length * 0.5f}, {x + (x - 15) * 0.1f, y + length}}, 2.4f, 2, 0.6f),
            fade(mix({84, 130, 62}, {186, 206, 116}, dice.roll(0, 1)), 0.8f));
    }
}

void bamboo(Sketch& s, uint32_t variant) {
    Dice dice(variant + 29);
    ground(s, 22);
    for (int i = 0; i < 5; ++i) {
        float x = 2 + i * 6.5f + dice.roll(-2, 2), h = dice.roll(74, 108), lean = dice.roll(-9, 9);
        s.stroke(
            {{x, -dice.roll(2, 12)}, {x + lean * 0.4f, -h * 0.5f}, {x + lean, -h}}, 3, mix({92, 132, 62}, {142, 168, 84}, dice.roll(0, 1)));
        for (int k = 0; k < 8; ++k) {
            Vec2 at{x + lean * 0.8f, -h * dice.roll(0.45f, 1)};
            float side = dice.roll(-20, 20);
            s.fill(Path().brush({at, at + Vec2{side * 0.6f, 3}, at + Vec2{side, 10}}, 1, 4, 0.5f),
                fade(mix({70, 122, 62}, {168, 196, 104}, dice.roll(0, 1)), 0.9f));
        }
    }
}

void dead(Sketch& s, uint32_t variant) {
    Dice dice(variant + 41);
    Color bark{74, 62, 58};
    ground(s, 20);
    trunk(s, {15, -4}, {12, -58}, 7, bark);
    for (int i = 0; i < 7; ++i) {
        Vec2 from{13, -dice.roll(26, 58)}, to = from + Vec2{dice.roll(12, 34) * (i % 2 ? 1.f : -1.f), -dice.roll(12, 34)};
        s.fill(Path().brush({from, from + (to - from) * 0.5f + Vec2{0, 4}, to}, 4, 2.6f, 0.8f), material(bark, 1, 0.8f));
    }
}

// --- Stones and small things

void rock(Sketch& s, uint32_t variant) {
    Dice dice(variant + 57);
    ground(s, 22);
    for (int i = 0; i < 3; ++i) {
        float x = 4 + i * 11.f, r = dice.roll(9, 16);
        std::vector<Vec2> corners;
        // The corners go round in order of their angle, so the rolled distances dent the outline
        // without tangling it.
        for (int k = 0; k < 7; ++k)
            corners.push_back({x + std::cos(k * 0.9f) * r * dice.roll(0.8f, 1.1f), -r * 0.7f + std::sin(k * 0.9f) * r * dice.roll(0.7f, 1)});
        art::Finish finish = material({128, 126, 122}, 3, 1.5f);
        finish.grain = 0.7f;
        s.fill(Path().polygon(corners), finish);
    }
}

// A mountain as the ink painters have them: steep ribs, dark at the foot of each, mist below.
void peak(Sketch& s, uint32_t variant) {
    Dice dice(variant * 13 + 71);
    float w = s.wide, h = s.top - 24;
    s.soft(Path().ellipse({w / 2 + 16, -10}, w * 0.52f, 26), 10, {14, 20, 26, 120});
    struct Rib {
        float x, wide, high;
    };
    std::vector<Rib> ribs;
    for (int i = 0; i < 9; ++i) {
        float t = (i + 0.5f) / 9, x = w * t + dice.roll(-12, 12);
        // The height falls off from the middle: before its roll the fifth rib, with t 0.5, has all
        // of `h`, the first, with t 0.06, a third.
        ribs.push_back({x, w * dice.roll(0.2f, 0.3f), h * (1 - 1.5f * std::abs(t - 0.5f)) * dice.roll(0.72f, 1)});
    }
    // The highest come first, so that lower ribs cover their feet and seem to stand in front.
    std::sort(ribs.begin(), ribs.end(), [](const Rib& a, const Rib& b) { return a.high > b.high; });
    for (const Rib& r : ribs) {
        float low = -dice.roll(0, 18), left = std::max(r.x - r.wide / 2, -6.f), right = std::min(r.x + r.wide / 2, w + 6), top = -r.high;
        Path shape;
        shape.move({left, low}).curve({left + r.wide * 0.1f, top * 0.5f}, {r.x - r.wide * 0.3f, top * 0.96f}, {r.x - r.wide * 0.06f, top});
        shape.curve({r.x + r.wide * 0.22f, top * 0.97f}, {right - r.wide * 0.08f, top * 0.5f}, {right, low}).close();
        art::Finish finish = material(mix({96, 106, 108}, {124, 128, 112}, dice.roll(0, 1)), 4, 1.8f);
        finish.slope = 0.75f, finish.grain = 1.1f;
        s.fill(shape, finish);
        for (int i = 0; i < 12; ++i) {  // the strokes that give the stone its folds
            float t = dice.roll(-0.3f, 0.3f), y = top * dice.roll(0.25f, 0.88f), length = dice.roll(18, 46) * std::min(1.f, r.high / 160);
            // `y` is negative, so the strokes draw together towards the summit: the factor is
            // about 0.93 at a quarter of the height and 0.48 at 0.88 of it.
            float x = r.x + t * r.wide * (1.1f + y / r.high * 0.7f);
            s.fill(Path().brush({{x, y}, {x + t * 10, y + length * 0.5f}, {x + t * 22, y + length}}, 0.6f, 3, 0.5f),
                fade(t > 0 ? kInk : Color{232, 232, 214}, t > 0 ? 0.34f : 0.22f));
        }
        if (r.high > h * 0.5f)
            for (int i = 0; i < 5; ++i)
                s.fill(Path().ellipse({r.x + dice.roll(-0.16f, 0.16f) * r.wide, top + dice.roll(4, 26)}, dice.roll(5, 11), dice.roll(3, 6)),
                    material({66, 104, 70}, 2, 0.8f));
    }
    s.soft(Path().ellipse({w / 2, -4}, w * 0.46f, 12), 9, {226, 232, 226, 110});
}

void pillar(Sketch& s, uint32_t) {
    s.soft(Path().ellipse({21, -4}, 18, 7), 4, {14, 16, 26, 120});
    s.fill(Path().box(1, -14, 28, 14, 2), material(kStone, 2, 1.2f));
    s.fill(Path().box(6, -118, 18, 106), material({226, 222, 208}, 4, 1.4f));
    // The bands start 16 pixels apart, from -20 to -100, and so stay on the shaft, which ends at
    // -118.
    for (int i = 0; i < 6; ++i)
        s.fill(Path().brush({{6, -20.f - i * 16}, {15, -30.f - i * 16}, {24, -28.f - i * 16}}, 2, 5, 2), material(kGold, 1.5f, 0.6f));
    s.fill(Path().box(2, -126, 26, 10, 3), material(kGold, 2, 1.2f));
    s.fill(Path().circle({15, -132}, 7), material({250, 214, 120}, 2, 1.2f));
}

void lantern(Sketch& s, uint32_t) {
    s.soft(Path().ellipse({20, -3}, 13, 5), 3, {14, 16, 26, 120});
    s.fill(Path().box(7, -8, 16, 8, 2), material(kStone, 2, 1));
    s.fill(Path().box(12, -40, 6, 34), material(kStone, 1.5f, 1));
    s.fill(Path().box(6, -56, 18, 17, 2), material({250, 206, 118}, 2, 1.2f));
    s.fill(Path().polygon({{1, -55}, {15, -68}, {29, -55}}), material({96, 92, 94}, 2, 1.2f));
}

void lion(Sketch& s, uint32_t) {
    art::Finish stone = material({196, 190, 176}, 3, 1.3f);
    s.soft(Path().ellipse({20, -3}, 16, 6), 3, {14, 16, 26, 120});
    s.fill(Path().box(2, -14, 26, 14, 2), material(kStone, 2, 1.2f));
    s.fill(Path().ellipse({15, -26}, 10, 14), stone);
    s.fill(Path().circle({15, -43}, 10), stone);
    for (float x : {10.f, 20.f}) s.fill(Path().circle({x, -45}, 1.6f), kInk);
    s.fill(Path().box(7, -24, 5, 12, 2).box(18, -24, 5, 12, 2), stone);
}

void well(Sketch& s, uint32_t) {
    s.fill(Path().ellipse({15, -10}, 17, 11), material(kStone, 3, 1.4f));
    s.fill(Path().ellipse({15, -12}, 11, 7), Color{24, 40, 54});
    for (float x : {-1.f, 28.f}) s.fill(Path().box(x, -48, 4, 40), material(kTimber, 1, 0.8f));
    roof(s, -8, 38, -44, -62, {110, 82, 70});
}

void tomb(Sketch& s, uint32_t variant) {
    s.soft(Path().ellipse({20, -6}, 24, 10), 4, {14, 16, 26, 120});
    art::Finish earth = material({118, 108, 90}, 4, 1.4f);
    earth.grain = 0.8f;
    s.fill(Path().ellipse({15, -14}, 21, 15), earth);
    s.fill(Path().box(8, -34, 14, 30, 5), material({158, 154, 146}, 2, 1.2f));
    for (float y = -28; y < -10; y += 5) s.stroke({{15, y}, {15, y + 3}}, variant % 2 ? 3 : 2, fade(kInk, 0.6f));
}

void bones(Sketch& s, uint32_t variant) {
    Dice dice(variant + 83);
    art::Finish bone = material({226, 216, 190}, 1.5f, 1);
    for (int i = 0; i < 4; ++i) {
        // The bones are scattered by chance; the skull has a fixed place and is painted after
        // them, on top.
        Vec2 a{dice.roll(0, 30), -dice.roll(2, 22)}, b = a + Vec2{dice.roll(-16, 16), dice.roll(-6, 6)};
        s.fill(Path().brush({a, b}, 3.6f, 2.4f, 3.6f), bone);
    }
    s.fill(Path().circle({15, -14}, 7).box(11, -10, 8, 6, 2), bone);
    for (float x : {12.5f, 17.5f}) s.fill(Path().circle({x, -14}, 1.8f), kInk);
}

// A painter has to keep within `up` plus the depth, and within `margin` at the sides and below, as
// the canvas is no larger. A margin of 0 ends the picture at its footprint, which the walls need
// to join.
struct Kind {
    std::string_view name;
    float up, margin;  // how far it reaches above its footprint, and around it
    void (*paint)(Sketch&, uint32_t variant);
};
constexpr Kind kKinds[] = {
    {"house", 66, 24, house},
    {"hall", 130, 36, hall},
    {"pagoda", 230, 24, pagoda},
    {"wall", 48, 0, wall},
    {"wall north", 48, 0, wallNorth},
    {"watergate", 48, 0, watergate},
    {"tower", 100, 24, tower},
    {"arch", 160, 24, arch},
    {"stall", 48, 20, stall},
    {"pine", 110, 40, pine},
    {"willow", 100, 50, willow},
    {"bamboo", 100, 30, bamboo},
    {"dead", 80, 40, dead},
    {"peach", 90, 50,
        [](Sketch& s, uint32_t v) {
            broad(s, v, {236, 150, 172}, {255, 224, 230}, 0.92f);
        }},
    {"maple", 100, 50,
        [](Sketch& s, uint32_t v) {
            broad(s, v, v % 2 ? Color{206, 106, 52} : Color{196, 140, 58}, {250, 204, 110}, 1);
        }},
    {"rock", 20, 24, rock},
    {"peak", 120, 40, peak},
    {"pillar", 120, 20, pillar},
    {"lantern", 50, 20, lantern},
    {"lion", 40, 20, lion},
    {"well", 50, 24, well},
    {"tomb", 20, 24, tomb},
    {"bones", 10, 24, bones},
};

}  // namespace

// Paints a kind once for each size and variant and then hands out the same picture. An unknown
// kind gives a fresh MapThing that nothing was painted into, not a null pointer.
std::shared_ptr<const MapThing> paintMapThing(std::string_view kind, int w, int d, uint32_t variant) {
    static std::mutex mutex;
    static std::map<std::tuple<std::string_view, int, int, uint32_t>, std::shared_ptr<const MapThing>> painted;
    auto thing = std::make_shared<MapThing>();
    for (const Kind& row : kKinds) {
        if (row.name != kind) continue;
        // Held while painting too, so a second thread that wants the same picture waits and then
        // finds it. A painter must not call paintMapThing itself: a thread cannot lock this mutex
        // twice.
        std::lock_guard lock(mutex);
        // The key takes `row.name`, a literal that lasts, and not `kind`, whose text belongs to
        // the caller and may be gone while the map lives on. If painting throws, the entry stays
        // empty and the next request tries again.
        auto& known = painted[{row.name, w, d, variant}];
        if (known) return known;
        Sketch sketch(w, d, row.up, row.margin);
        row.paint(sketch, variant);
        thing->picture = sketch.canvas.bitmap();
        // Where the lower left corner of the footprint lies in the picture, counted from the left
        // and the lower edge.
        thing->left = thing->bottom = static_cast<int>(row.margin);
        return known = thing;
    }
    return thing;
}
