#include "engine/draw/StandInKinds.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <string>

#include "engine/draw/DollLooks.h"
#include "engine/draw/PaintFrames.h"
#include "engine/draw/PaintMotifs.h"
#include "engine/draw/PaintScenes.h"

namespace art {

using namespace palette;

namespace {

// Leaves all insets at 0, so the result scales as a whole when stretched.
StandIn picture(Bitmap bitmap) { return {std::move(bitmap), {}}; }

StandIn saying(StandIn plate, const Job& j) {
    plate.words = j.what;
    return plate;
}

// Callers paint at twice the wanted width and keep the left part, so the frame runs round three
// sides and is open at the cut. A job 100 wide is painted 200 wide and comes back 100 wide.
StandIn leftHalf(StandIn whole) {
    int w = whole.bitmap.width / 2;
    Bitmap left(w, whole.bitmap.height);
    for (int y = 0; y < left.height; ++y) std::copy_n(&whole.bitmap.at(0, y), w, &left.at(0, y));
    // The real right border went with the other half, so a single column is held there; the other
    // three insets still fit the picture.
    whole.insets.right = 1;
    return {std::move(left), whole.insets};
}

// Enlarges to twice the size by blending the four nearest source pixels, with weights of 1 and 3
// quarters in each direction. Column 5 takes 3/4 of source column 2 and 1/4 of column 3; column 6
// takes 1/4 of column 2 and 3/4 of column 3.
Bitmap doubled(const Bitmap& small) {
    Bitmap big(small.width * 2, small.height * 2);
    for (int y = 0; y < big.height; ++y) {
        int j = std::max(0, (y - 1) / 2), j1 = std::min(j + 1, small.height - 1), lower = y % 2 ? 1 : 3;
        for (int x = 0; x < big.width; ++x) {
            // At the right edge i1 stays on the last column, so nothing is read beyond the source;
            // j1 does the same for the last row.
            int i = std::max(0, (x - 1) / 2), i1 = std::min(i + 1, small.width - 1), right = x % 2 ? 1 : 3;
            const Color &a = small.at(i, j), &b = small.at(i1, j), &c = small.at(i, j1), &d = small.at(i1, j1);
            auto part = [&](uint8_t Color::*p) {
                // The four weights add up to 16, so the division brings the sum back to 0..255 and
                // the cast loses only the fraction. Alpha is blended like the other channels and
                // does not weight them.
                return uint8_t(((a.*p * (4 - right) + b.*p * right) * (4 - lower) + (c.*p * (4 - right) + d.*p * right) * lower) / 16);
            };
            big.at(x, y) = {part(&Color::r), part(&Color::g), part(&Color::b), part(&Color::a)};
        }
    }
    return big;
}

// Lays art over target with its top left corner at (left, top). The loop bounds clip it on all
// four sides, so negative offsets and art larger than the target are allowed.
void put(Bitmap& target, const Bitmap& art, int left, int top) {
    for (int y = std::max(0, -top); y < std::min(art.height, target.height - top); ++y)
        for (int x = std::max(0, -left); x < std::min(art.width, target.width - left); ++x) {
            Color c = art.at(x, y);
            Color& under = target.at(left + x, top + y);
            // Alpha becomes the larger of the two, so an opaque ground stays opaque and an empty
            // one takes the alpha of the art.
            under = {uint8_t((c.r * c.a + under.r * (255 - c.a)) / 255), uint8_t((c.g * c.a + under.g * (255 - c.a)) / 255),
                uint8_t((c.b * c.a + under.b * (255 - c.a)) / 255), std::max(c.a, under.a)};
        }
}

// A colour with alpha 0 counts as not given, and the ground is then returned unchanged.
Color tinted(Color ground, const Job& j, float part) { return j.color.a ? mix(ground, j.color, part) : ground; }

// Motifs are sized against a field of 80 units, so the scale is the shorter side divided by 80,
// times the part to fill. In a 160 by 160 picture a part of 0.5 gives a scale of 1.
void drawCentred(Canvas& c, std::string_view motif, float part, Color tint) {
    paintMotif(c, motif, {{c.width() / 2.f, c.height() / 2.f}, std::min(c.width(), c.height()) / 80.f * part}, tint);
}

// Tries the most definite source first: the motif the job names, then the name from its first
// underscore on, then the whole name. If none of them tells a motif, the hash picks a treasure, so
// the same job still gets the same one.
std::string_view motifOf(const Job& j) {
    if (!j.what.empty()) return j.what;
    size_t feature = j.name.find('_');  // the first word only tells the feature
    std::string_view motif = feature == j.name.npos ? std::string_view() : motifOfName(j.name.substr(feature));
    if (motif.empty()) motif = motifOfName(j.name);
    return motif.empty() ? motifOfNumber(MotifKind::Treasure, j.hash) : motif;
}

// What an item's name tells: its kind, and which of that kind it is. A name that is only a number gives any kind.
struct Kind {
    std::string_view motif;
    Color tint;
    bool dyed = false;
    int shine = 0;  // the tenth of a kind shines, the twentieth more so
};

Kind kindOf(const Job& j, MotifKind otherwise) {
    const std::string_view motif = motifOfName(j.name);
    // The tint steps by number / 3 + number, not by the number itself, so motif and tint do not
    // run through their lists in step.
    if (motif.empty()) return {motifOfNumber(otherwise, j.number), tintOfNumber(j.number / 3 + j.number)};
    // A number equal to the hash is not taken as a place within the kind, so the motif gets a tint
    // from the hash but no dye and no shine.
    if (j.number == j.hash) return {motif, tintOfNumber(j.hash / 3 + j.hash)};
    // Shine grows by one with every ten and stops at 3: number 7 gives 0, 25 gives 2 and 45 gives
    // 3.
    return {motif, tintOfKind(j.number), true, int(std::min(j.number / 10, 3u))};
}

// An icon alone, in a faint light, for a frame that lies behind it.
void light(Canvas& c, Color tint, int shine) {
    const float side = float(std::min(c.width(), c.height()));
    const Vec2 middle{c.width() / 2.f, c.height() / 2.f};
    // The glow gets stronger with the shine, from 0.3 at shine 0 to 0.9 at shine 3.
    c.soft(Path().circle(middle, side * 0.3f), side * 0.11f, fade(mix(tint, {255, 250, 230, 255}, 0.4f), 0.3f + 0.2f * float(shine)));
    if (!shine) return;
    Path rays;
    rays.star(middle, 8 + 4 * shine, side * 0.47f, side * 0.2f);
    c.soft(rays, 2, fade(mix(tint, {255, 246, 210, 255}, 0.6f), 0.3f + 0.12f * float(shine)));
}

// Paints on a clear canvas without a ground of its own. The light goes down before the motif,
// which must lie over it, and 0.84 of the field leaves the light a margin to show in.
StandIn alone(const Job& j, MotifKind otherwise) {
    Canvas c(j.w, j.h);
    const Kind kind = kindOf(j, otherwise);
    light(c, kind.tint, kind.shine);
    paintMotif(c, kind.motif, {{j.w / 2.f, j.h / 2.f}, std::min(j.w, j.h) / 80.f * 0.84f}, kind.tint, kind.dyed);
    return picture(c.bitmap());
}

// The chat bubbles 2001 ... and the frames for heads 3001 ... each have an ornament.
struct Ornament {
    std::string_view motif;
    Color color;
};
const Ornament& ornamentOf(uint32_t number) {
    static constexpr Ornament ALL[] = {
        {"lotus", {64, 176, 150}},
        {"cloud", {92, 160, 236}},
        {"peach", {246, 130, 130}},
        {"flame", {220, 72, 40}},
        {"moon", {92, 84, 190}},
        {"flower", {226, 110, 180}},
        {"dragon", {214, 160, 50}},
        {"phoenix", {176, 50, 70}},
    };
    // Adding 7 is one step back in a list of eight without going below zero. 2001 and 3001 both
    // give the first entry, 2008 and 3008 the last, and 2009 starts again. A table of another
    // length needs another offset.
    return ALL[(number + 7) % std::size(ALL)];
}

void drawHeadFrame(Canvas& c, uint32_t number) {
    const Ornament& ornament = ornamentOf(number);
    const Place place{{c.width() / 2.f, c.height() / 2.f}, std::min(c.width(), c.height()) / 80.f};
    sketch(c,
        "tint o 40 38 35 h o 40 38 26 gold o 40 38 37 h o 40 38 34 gold o 40 38 27.5 h o 40 38 25.5 tint3- o 40 7.5 2.6 o 9.5 38 2.6 o "
        "70.5 38 2.6 o 18.5 16.5 2.6 o 61.5 16.5 2.6",
        place, ornament.color);
    // The middle ornament comes last because it is the largest and must lie over the two beside
    // it. It also sits lower, 25 units below the centre against 19.
    for (float x : {-22.f, 22.f, 0.f})
        paintMotif(c, ornament.motif, {place({x, x ? 19.f : 25.f}), place.scale * (x ? 0.27f : 0.4f)}, ornament.color);
}

void drawBubble(Canvas& c, uint32_t number) {
    const Ornament& ornament = ornamentOf(number);
    const Place place{{c.width() / 2.f, c.height() / 2.f}, std::min(c.width(), c.height()) / 80.f};
    sketch(c,
        "gold M16 10 L64 10 Q76 10 76 22 L76 46 Q76 58 64 58 L38 58 L20 74 L23 58 L16 58 Q4 58 4 46 L4 22 Q4 10 16 10 tint- r 7.5 13.5 65 "
        "41 8",
        place, mix(ornament.color, {12, 20, 34, 255}, 0.35f));
    // The body of the bubble reaches from 10 to 58 units and its tail down to 74, so the middle of
    // the body is at 34, which is 6 above the centre of the field.
    paintMotif(c, ornament.motif, {place({0, -6}), place.scale * 0.46f}, mix(ornament.color, {255, 255, 255, 255}, 0.25f));
}

// A motif before a painted ground of its own.
StandIn mounted(const Job& j, std::string_view motif, Color tint, bool square) {
    Canvas c(j.w, j.h);
    float w = float(j.w), h = float(j.h), r = std::min(w, h) / 2;
    Path shape, rim, glow;
    // Shape and rim must be given the same outline, since the rim is painted on the edge of the
    // ground. The square has slightly rounded corners, a tenth of the shorter side.
    if (square) shape.box(1, 1, w - 2, h - 2, r * 0.2f), rim.ring(1, 1, w - 2, h - 2, r * 0.2f, 2);
    else shape.circle({w / 2, h / 2}, r - 1), rim.circle({w / 2, h / 2}, r - 1).hole().circle({w / 2, h / 2}, r - 3.4f);
    c.fill(shape,
        Finish{mix(tint, {10, 10, 26, 255}, 0.82f), mix(tint, {14, 14, 34, 255}, 0.5f), mix(tint, {255, 240, 210, 255}, 0.2f), 0.9f, 0, 0,
            {}, 0, 0.9f});
    glow.circle({w / 2, h * 0.52f}, r * 0.5f);
    c.soft(glow, r * 0.25f, fade(mix(tint, {255, 250, 230, 255}, 0.55f), 0.42f));
    drawCentred(c, motif, 0.76f, mix(tint, {255, 255, 255, 255}, 0.12f));
    // The rim comes last so that it covers whatever glow or motif reaches the edge.
    c.fill(rim, material(GOLD, 1, 0.8f));
    return picture(c.bitmap());
}

}  // namespace

namespace kind {

StandIn window(const Job& j) { return paintWindow(j.w, j.h); }
// Painted at double width, so that after the cut the half has exactly the width of the job.
StandIn halfWindow(const Job& j) { return leftHalf(paintWindow(j.w * 2, j.h)); }
StandIn panel(const Job& j) { return paintPanel(j.w, j.h, tinted(NIGHT, j, 0.18f), 0.82f, mix(STEEL, GOLD, 0.35f)); }
StandIn framed(const Job& j) { return paintPanel(j.w, j.h, tinted(NIGHT, j, 0.3f), 0.95f, GOLD); }
StandIn shade(const Job& j) { return paintShade(j.w, j.h, tinted(NIGHT, j, 0.3f), 0.72f); }
StandIn veil(const Job& j) { return paintShade(j.w, j.h, j.color, 1); }
StandIn strip(const Job& j) { return paintFading(j.w, j.h, fade(tinted(NIGHT, j, 0.6f), 0.9f), true); }
StandIn fadeOut(const Job& j) { return paintFading(j.w, j.h, fade(tinted(NIGHT, j, 0.3f), 0.8f), false); }
StandIn parchment(const Job& j) { return paintParchment(j.w, j.h); }
StandIn title(const Job& j) { return paintTitle(j.w, j.h, j.color); }
StandIn halfTitle(const Job& j) { return leftHalf(paintTitle(j.w * 2, j.h, j.color)); }
// When pressed, the fixed amber replaces the job's colour; in chosenRow the job's colour wins and
// the same amber is only the fallback.
StandIn row(const Job& j) { return paintRow(j.w, j.h, j.pressed ? Color{150, 96, 34} : tinted(DUSK, j, 0.5f), j.pressed); }
StandIn chosenRow(const Job& j) { return paintRow(j.w, j.h, j.color.a ? j.color : Color{150, 96, 34}, true); }

StandIn shadow(const Job& j) { return paintShadow(j.w, j.h); }
StandIn warning(const Job& j) { return paintWarning(j.w, j.h); }
StandIn nothing(const Job& j) { return picture(Bitmap(j.w, j.h)); }

StandIn quarter(const Job& j) {
    Canvas c(j.w, j.h);
    float r = float(std::min(j.w, j.h));
    // The centre is the bottom right corner, so only the upper left quarter of the disc and its
    // rings falls inside the picture.
    Vec2 m{float(j.w), float(j.h)};
    Path ground, rings;
    ground.circle(m, r - 2);
    c.fill(ground, fade(mix(NIGHT, AZURE, 0.3f), 0.6f));
    // Each ring is 2 pixels wide at any size. With r = 100 their outer radii are 98, 84 and 48.
    for (float k : {1.f, 0.86f, 0.5f}) rings.circle(m, r * k - 2).hole().circle(m, r * k - 4);
    c.fill(rings, fade(GOLD, 0.6f));
    return picture(c.bitmap());
}

StandIn ray(const Job& j) {
    Canvas c(j.w, j.h);
    Path beams;
    Vec2 m{j.w / 2.f, j.h / 2.f};
    auto at = [&](float angle) { return m + Vec2{std::cos(angle) * j.w * 0.47f, std::sin(angle) * j.h * 0.47f}; };
    // Twelve beams start 0.5236 radians apart, a twelfth of a turn, and each is 0.24 wide, so the
    // gaps are a little wider than the beams.
    for (int i = 0; i < 12; ++i) beams.polygon({m, at(i * 0.5236f), at(i * 0.5236f + 0.24f)});
    c.soft(beams, 3, {255, 236, 176, 120});
    for (int y = 0; y < j.h; ++y)
        for (int x = 0; x < j.w; ++x) {
            // d is 1 in the middle and 0 on the ellipse that touches the sides, and it is held at
            // 0 in the corners beyond.
            float dx = (x - m.x) / m.x, dy = (y - m.y) / m.y, d = std::max(0.f, 1 - std::sqrt(dx * dx + dy * dy));
            Pixel& p = c.at(x, y);
            float k = std::min(1.f, d * 1.6f);
            // Colour and alpha are scaled by the same k, so the beams are gone before the picture
            // ends and show no hard edge. Halfway out d is 0.5, which makes k 0.8 and the warm
            // core laid over it 0.1875 strong.
            p = {p.r * k, p.g * k, p.b * k, p.a * k};
            p.over({255, 214, 120}, d * d * 0.75f);
        }
    return picture(c.bitmap());
}

StandIn pedestal(const Job& j) {
    Canvas c(j.w, j.h);
    float w = float(j.w), h = float(j.h);
    Path side, top, line;
    // Two overlapping ellipses make the body. The upper one is slightly larger and lower than the
    // top painted over it, so a strip of the side stays visible all round.
    side.ellipse({w / 2, h * 0.62f}, w * 0.47f, h * 0.32f).ellipse({w / 2, h * 0.4f}, w * 0.44f, h * 0.3f);
    c.fill(side, material(j.color, 3, 1.4f));
    top.ellipse({w / 2, h * 0.38f}, w * 0.42f, h * 0.27f);
    c.fill(top, material(mix(j.color, {255, 240, 210, 255}, 0.35f), 2, 0));
    line.ellipse({w / 2, h * 0.38f}, w * 0.42f, h * 0.27f).hole().ellipse({w / 2, h * 0.38f}, w * 0.4f, h * 0.24f);
    c.fill(line, material(GOLD, 1, 0));
    return picture(c.bitmap());
}

StandIn wheel(const Job& j) {
    constexpr int kSectors = 8, kSteps = 8;  // steps: of each arc
    Canvas c(j.w, j.h);
    const Vec2 hub{float(j.w) / 2, float(j.h) / 2};
    const float radius = std::min(hub.x, hub.y) - 4, inner = radius * 0.9f;
    Path rim, line;
    rim.circle(hub, radius);
    c.fill(rim, material(GOLD, 5, 2));
    for (int sector = 0; sector < kSectors; ++sector) {
        std::vector<Vec2> corners{hub};
        // Both ends of the arc are included, so neighbouring sectors share their edge and leave no
        // gap.
        for (int i = 0; i <= kSteps; ++i) {
            // The half step back centres sector 0 on the top of the wheel, from -22.5 to 22.5
            // degrees. With sine for x and minus cosine for y the sectors run clockwise, so sector
            // 2 points to the right.
            const float angle = (float(sector) - 0.5f + float(i) / kSteps) * 2 * std::numbers::pi_v<float> / kSectors;
            corners.push_back({hub.x + inner * std::sin(angle), hub.y - inner * std::cos(angle)});
        }
        Path area;
        area.polygon(corners);
        // Dark and light sectors alternate. The number of sectors must stay even, or the last
        // would look like the first beside it.
        c.fill(area, material(mix(j.color, sector % 2 ? NIGHT : PALE_GOLD, sector % 2 ? 0.5f : 0.12f), 2, 1));
    }
    line.circle(hub, inner).hole().circle(hub, inner - 4);
    c.fill(line, material(PALE_GOLD, 1, 0));
    return picture(c.bitmap());
}

StandIn links(const Job& j) {
    Canvas c(j.w, j.h);
    Path beads;
    // Beads keep their size and their spacing of 14 pixels, so a wider picture gets more of them,
    // not larger ones. A width of 40 gives three, at 6, 20 and 34.
    for (float x = 6; x < j.w - 4; x += 14) beads.ellipse({x, j.h / 2.f}, 4.6f, 2.8f);
    c.fill(beads, material(j.color, 1, 1));
    return picture(c.bitmap());
}

StandIn towerFloor(const Job& j) {
    Canvas c(j.w, j.h);
    float w = float(j.w), h = float(j.h), eaves = h * 0.42f;
    Path wall, windows, pillars, roof, trim;
    // The wall starts above the eaves, at 0.8 of their height, so that the roof painted later
    // covers its upper edge. At a height of 200 the eaves are at 84 and the wall begins at about
    // 67.
    wall.box(w * 0.14f, eaves * 0.8f, w * 0.72f, h - eaves * 0.8f - 2);
    c.fill(wall, material({150, 48, 40}, 2, 1.4f));
    for (int i = 0; i < 5; ++i) windows.box(w * (0.2f + i * 0.126f), eaves * 1.25f, w * 0.09f, (h - eaves) * 0.6f, 2);
    // The glow must come before the panes, or it would lie over them.
    c.shine(windows, 5, {255, 190, 90, 130});
    c.fill(windows, material({255, 212, 128}, 1, 1));
    for (int i = 0; i < 6; ++i) pillars.box(w * (0.145f + i * 0.139f), eaves * 0.8f, w * 0.018f, h - eaves * 0.8f - 2);
    c.fill(pillars, material(GOLD, 1, 0.8f));
    roof.move({w * 0.24f, 4})
        .line({w * 0.76f, 4})
        .curve({w * 0.82f, eaves * 0.5f}, {w * 0.9f, eaves * 0.8f}, {w - 3, eaves * 0.62f})
        .bend({w * 0.94f, eaves}, {w * 0.88f, eaves * 1.06f});
    // This half of the outline mirrors the one above point by point: 0.12 answers 0.88, 0.06
    // answers 0.94, and 3 answers w - 3. A change to one side needs the same change on the other.
    roof.line({w * 0.12f, eaves * 1.06f})
        .bend({w * 0.06f, eaves}, {3, eaves * 0.62f})
        .curve({w * 0.1f, eaves * 0.8f}, {w * 0.18f, eaves * 0.5f}, {w * 0.24f, 4})
        .close();
    c.fill(roof, material({52, 122, 112}, 3, 1.4f));
    trim.box(w * 0.235f, 2, w * 0.53f, 6, 3).box(w * 0.12f, eaves, w * 0.76f, 5, 2);
    c.fill(trim, material(GOLD, 1, 0.8f));
    return picture(c.bitmap());
}

// --- Controls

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

// A large round button is mostly room for the finger.
StandIn round(const Job& j) {
    // Up to 80 wide the button fills the picture. Above that it takes 3/5 of the shorter side,
    // centred in clear room: 200 by 200 gives a button of 120 at an offset of 40.
    if (j.w <= 80) return paintRound(j.w, j.h, j.color, j.what);
    int side = std::min(j.w, j.h) * 3 / 5;
    Bitmap result(j.w, j.h);
    put(result, paintRound(side, side, j.color, j.what).bitmap, (j.w - side) / 2, (j.h - side) / 2);
    return picture(std::move(result));
}

// The lock gets a canvas of its own and is laid on the finished slot, so the slot's insets are
// kept.
StandIn lockedSlot(const Job& j) {
    StandIn result = slot(j);
    Canvas c(j.w, j.h);
    drawCentred(c, "lock", 0.5f, GOLD);
    put(result.bitmap, c.bitmap(), 0, 0);
    return result;
}

// --- Marks and icons

StandIn dot(const Job& j) { return paintDot(j.w, j.h, j.color); }
StandIn sign(const Job& j) { return paintSign(j.w, j.h, j.what, j.color); }
StandIn stamp(const Job& j) {
    // The colour alone decides the mark: more red than blue, or green above 200, gives the check,
    // anything else the cross. Recolouring a stamp can therefore change its meaning.
    return saying(paintStamp(j.w, j.h, j.color, j.color.r > j.color.b || j.color.g > 200 ? "check" : "close"), j);
}
StandIn banner(const Job& j) { return saying(paintBanner(j.w, j.h, j.color), j); }
StandIn plaque(const Job& j) { return saying(paintPlaque(j.w, j.h, j.color), j); }
StandIn flourish(const Job& j) { return paintFlourish(j.w, j.h, GOLD); }

StandIn grade(const Job& j) {
    static constexpr Color COLORS[] = {{240, 196, 74}, {222, 84, 60}, {168, 92, 220}, {70, 150, 226}, {132, 150, 166}};
    // Only the last character of the name counts, so the name must not be empty.
    std::string_view letter = j.name.substr(j.name.size() - 1);
    // The position in this string is the index into COLORS, so both must keep the same order. B is
    // at 2 and takes the third colour; a character not found, such as a lower-case letter, gets
    // gold.
    size_t place = std::string_view("SABCD").find(letter);
    return paintSign(j.w, j.h, letter, place == letter.npos ? GOLD : COLORS[place]);
}

StandIn medal(const Job& j) {
    // The index is the number modulo 3, so the first place takes the second entry, the second
    // place the third and the third place the first.
    static constexpr Color METALS[] = {{198, 122, 70}, {236, 176, 60}, {176, 190, 206}};
    Canvas c(j.w, j.h);
    float s = std::min(j.w, j.h) / 80.f;
    Place place{{j.w / 2.f, j.h / 2.f}, s};
    sketch(c, "red M18 42 L8 78 L24 70 L34 78 L40 48 m tint p 12 40 34 34 29 o 40 34 25 tint3- o 40 34 25 h o 40 34 22.4", place,
        METALS[j.number % 3]);
    Path digit;
    // The disc is centred at 34 of 80 units, so the digit is raised by 6 to sit in its middle.
    // Only the last digit is shown.
    digit.add(signPath(std::to_string(j.number % 10)), {{j.w / 2.f, j.h / 2.f - 6 * s}, s * 1.05f});
    c.fill(digit, material({255, 248, 226}, 1, 1.2f));
    return picture(c.bitmap());
}

StandIn cover(const Job& j) {
    Canvas c(j.w, j.h);
    c.fill(Path().circle({j.w / 2.f, j.h / 2.f}, std::min(j.w, j.h) / 2.f), Color{8, 12, 22, 255});
    return picture(c.bitmap());
}

StandIn icon(const Job& j) {
    Canvas c(j.w, j.h);
    drawCentred(c, motifOf(j), 0.96f, j.color.a ? j.color : tintOfNumber(j.hash));
    return picture(c.bitmap());
}

StandIn greyIcon(const Job& j) {
    Canvas c(j.w, j.h);
    drawCentred(c, motifOf(j), 0.96f, j.color.a ? j.color : ASH);
    // Has to follow the drawing, since it takes the colour out of what is already on the canvas.
    c.grey();
    return picture(c.bitmap());
}

StandIn pile(const Job& j) {
    Canvas c(j.w, j.h);
    // The number sets the size of the heap, not a count of pieces, and above 8 nothing grows. 5
    // gives three rows of 3, 2 and 1 motifs, 8 gives four rows of 5, 4, 3 and 2. 0 looks like 1,
    // because the wrapped subtraction becomes -1 and halves to 0.
    const int broad = 1 + int(std::min(j.number, 8u)) / 2, rows = 1 + int(std::min(j.number, 8u) - 1) / 2;
    // The tightest of three limits wins: the width for the broadest row, the height for all rows,
    // and 0.7 of the height so that a single motif does not fill the picture. Neighbours stand 50
    // units apart in a field of 80 and so overlap.
    const float scale = std::min({j.w / (0.62f * broad + 0.5f), j.h / (0.4f * rows + 0.55f), 0.7f * j.h}) / 80, step = 50 * scale;
    c.soft(Path().ellipse({j.w / 2.f, j.h * 0.6f}, j.w * 0.4f, j.h * 0.32f), 12, {255, 206, 110, 120});
    for (int row = rows - 1; row >= 0; --row)  // from behind, where the heap is highest
        for (int i = 0, count = std::max(1, broad - row); i < count; ++i)
            paintMotif(c, j.what, {{j.w / 2.f + (i - (count - 1) / 2.f) * step, j.h - (34 + 30 * row) * scale}, scale});
    return picture(c.bitmap());
}

StandIn faint(const Job& j) {
    StandIn result = icon(j);
    for (Color& c : result.bitmap.pixels) {
        // The weights add up to 8 but the sum is divided by 16, which halves the brightness before
        // 40 is added. The result lies between 40 and 167, so white becomes 150, 167, 200 and
        // black 36, 40, 48: a bluish grey with little contrast.
        int grey = (c.r * 2 + c.g * 5 + c.b) / 16 + 40;
        c = {uint8_t(grey * 9 / 10), uint8_t(grey), uint8_t(std::min(255, grey * 6 / 5)), uint8_t(c.a * 3 / 5)};
    }
    return result;
}

StandIn emblem(const Job& j) { return mounted(j, motifOf(j), j.color.a ? j.color : tintOfNumber(j.hash), false); }

StandIn badge(const Job& j) {
    Canvas c(j.w, j.h);
    Place place{{j.w / 2.f, j.h / 2.f}, std::min(j.w, j.h) / 80.f};
    sketch(c, "gold M40 3 L74 14 Q76 54 40 77 Q4 54 6 14 tint M40 11 L67 20 Q67 50 40 68 Q13 50 13 20", place, tintOfNumber(j.number));
    Path digits;
    // Numbers below 100 are written out; of larger ones only the last digit is shown, so 57 stays
    // 57 and 123 becomes 3.
    const std::string number = std::to_string(j.number < 100 ? j.number : j.number % 10);
    const float size = number.size() > 1 ? 0.8f : 1.05f;
    // Digits are spread evenly about the centre: a single one has offset 0, two have -11 and 11
    // units.
    for (size_t i = 0; i < number.size(); ++i)
        digits.add(signPath(number.substr(i, 1)),
            {place.at + Vec2{(2 * float(i) + 1 - float(number.size())) * 11, -3} * place.scale, place.scale * size});
    c.fill(digits, material({255, 244, 214}, 1, 1.2f));
    return picture(c.bitmap());
}

StandIn corner(const Job& j) {
    Canvas c(j.w, j.h);
    const float w = j.w, h = j.h;
    // A slanting band across the upper left corner, between 42 and 82 percent of the way along the
    // top and the left edge.
    c.fill(Path().polygon({{w * 0.42f, 0}, {w * 0.82f, 0}, {0, h * 0.82f}, {0, h * 0.42f}}), material(j.color));
    return picture(c.bitmap());
}

StandIn rank(const Job& j) {
    static constexpr std::string_view NAMES[] = {"巡山小妖", "灵霄力士", "一方土地", "镇岳山神", "护城城隍", "天罡星君", "伏魔真君",
        "九霄天师", "天蓬元帅", "托塔天王", "太乙天尊", "齐天大圣"};
    // Only the bitmap of the title is taken, so unlike title this plate has no insets and scales
    // as a whole.
    StandIn plate = picture(paintTitle(j.w, j.h, mix(tintOfNumber(j.number), {60, 16, 30, 255}, 0.4f)).bitmap);
    // Numbers count from 1. Zero and numbers past the table leave the plate without words.
    if (j.number >= 1 && j.number <= std::size(NAMES)) plate.words = NAMES[j.number - 1];
    return plate;
}

StandIn item(const Job& j) {
    Canvas c(j.w, j.h);
    light(c, {190, 214, 240}, 0);
    // Only names made up of digits alone use the number ranges below; a name with other characters
    // goes straight on to alone.
    if (j.name.find_first_not_of("0123456789") == j.name.npos) {
        // The division takes in a whole hundred: 2000 to 2099 are bubbles, 3000 to 3099 head
        // frames.
        if (j.number / 100 == 20) return drawBubble(c, j.number), picture(c.bitmap());
        if (j.number / 100 == 30) return drawHeadFrame(c, j.number), picture(c.bitmap());
        // If this returns false the canvas is dropped, and alone starts again on a new one with
        // its own light. The limit maps all larger numbers to 99999.
        if (paintWorn(c, int(std::min(j.number, 99999u)))) return picture(c.bitmap());
    }
    // The remainder matters only when the name tells no motif: every third number is then gear,
    // the others treasure.
    return alone(j, j.number % 3 ? MotifKind::Treasure : MotifKind::Gear);
}
StandIn headFrame(const Job& j) {
    Canvas c(j.w, j.h);
    drawHeadFrame(c, j.number);
    return picture(c.bitmap());
}
// Takes its colour from the same table as the item icon, so a bubble and its icon match when their
// numbers do.
StandIn chatBubble(const Job& j) { return paintSpeech(j.w, j.h, mix(ornamentOf(j.number).color, NIGHT, 0.55f)); }
StandIn ornament(const Job& j) {
    Canvas c(j.w, j.h);
    drawCentred(c, ornamentOf(j.number).motif, 0.96f, ornamentOf(j.number).color);
    return picture(c.bitmap());
}
StandIn spiritStone(const Job& j) { return alone(j, MotifKind::Rune); }
// The careers' skills are 1 and 2, two digits for the skill, then its stage, which has the same form in another colour.
StandIn skill(const Job& j) {
    // 10231 splits into career 1, skill 02 and stage 3; the last digit is not used. The skill
    // picks the motif, and the stage changes only the tint.
    const uint32_t career = j.number / 10000, which = j.number / 100 % 100, stage = j.number / 10 % 10;
    if (career == 1 || career == 2)
        return mounted(j, motifOfNumber(career == 1 ? MotifKind::BladeSkill : MotifKind::SpellSkill, which),
            tintOfKind(which * 3 + stage + career), false);
    return mounted(j, motifOfNumber(MotifKind::Skill, j.number / 10 + j.number), tintOfNumber(j.number / 10 * 3 + j.number), false);
}
StandIn buff(const Job& j) { return mounted(j, motifOfNumber(MotifKind::Skill, j.number), tintOfNumber(j.number + 3), true); }
StandIn rune(const Job& j) {
    const Kind kind = kindOf(j, MotifKind::Rune);
    return mounted(j, kind.motif, kind.tint, true);
}
StandIn chapter(const Job& j) { return mounted(j, j.number % 2 ? "scroll" : "books", tintOfNumber(j.number), false); }
StandIn mount(const Job& j) { return picture(paintPortrait(j.w, j.h, figurineOf(mountOf(int(j.number % 100))), Portrait::Whole, true)); }
StandIn smiley(const Job& j) { return picture(paintSmiley(j.w, j.number, int(j.hash % 7))); }

StandIn beast(const Job& j) {
    static constexpr std::string_view BEASTS[] = {"tiger", "dragon", "phoenix", "turtle", "fish", "butterfly", "horse"};
    // Beasts repeat every seven numbers, and number / 7 shifts the tint at each round: 3 and 10
    // are both turtles, with tints 3 and 11. Pictures under 100 wide get a square ground, larger
    // ones a round one.
    return mounted(j, BEASTS[j.number % std::size(BEASTS)], tintOfNumber(j.number / 7 + j.number), j.w < 100);
}

// --- Figures

StandIn petHead(const Job& j) { return picture(paintPortrait(j.w, j.h, petOf(int(j.number % 100)), Portrait::Head, true)); }
StandIn careerHead(const Job& j) { return picture(paintPortrait(j.w, j.h, playerOfCareer(int(j.number)), Portrait::Head, true)); }
StandIn careerMark(const Job& j) {
    // Numbers 20 to 29 get the fan, all others the sword.
    return mounted(j, j.number / 10 == 2 ? "fan" : "sword", j.number / 10 == 2 ? Color{214, 84, 142} : AZURE, false);
}
StandIn careerBody(const Job& j) { return picture(paintPortrait(j.w, j.h, playerOfCareer(int(j.number)), Portrait::Whole, false)); }
StandIn newRole(const Job& j) {
    // The ending of the name alone chooses the figure; any name that does not end in "nv" gets
    // career 1.
    return picture(paintPortrait(j.w, j.h, playerOfCareer(j.name.ends_with("nv") ? 2 : 1), Portrait::Half, false));
}
StandIn boyHead(const Job& j) { return picture(paintPortrait(j.w, j.h, playerOfCareer(1), Portrait::Head, true)); }
StandIn boy(const Job& j) { return picture(paintPortrait(j.w, j.h, playerOfCareer(1), Portrait::Whole, false)); }
StandIn girl(const Job& j) { return picture(paintPortrait(j.w, j.h, playerOfCareer(2), Portrait::Whole, false)); }
// Only the last five digits select the figure, which also keeps the number within the range of
// int.
StandIn person(const Job& j) { return picture(paintPortrait(j.w, j.h, npcOf(int(j.number % 100000)), Portrait::Half, false)); }
StandIn monsterHead(const Job& j) { return picture(paintPortrait(j.w, j.h, monsterOf(int(j.number)), Portrait::Head, true)); }
StandIn monsterBody(const Job& j) { return picture(paintPortrait(j.w, j.h, monsterOf(int(j.number)), Portrait::Half, false)); }

StandIn lair(const Job& j) {
    Bitmap ground = paintAnyLandscape(j.w, j.h, j.hash, 0.3f);
    // The figure takes three quarters of the height and starts an eighth down, so about an eighth
    // of the ground stays free above and below it.
    put(ground, paintPortrait(j.w, j.h * 3 / 4, monsterOf(int(j.number)), Portrait::Whole, false), 0, j.h / 8);
    return picture(std::move(ground));
}

StandIn darkGirl(const Job& j) {
    StandIn result = girl(j);
    // Only alpha is kept, so the figure becomes a flat silhouette with its soft edges intact.
    for (Color& c : result.bitmap.pixels) c = {46, 40, 66, c.a};
    return result;
}

StandIn poster(const Job& j) {
    Bitmap ground = paintAnyLandscape(j.w, j.h, j.hash, 0.15f);
    // The top is the height minus the rounded figure height, so the figure always ends on the last
    // row. At 401 the figure is 300 high and starts at 101; a plain quarter, 100, would leave one
    // row of ground below it.
    put(ground, paintPortrait(j.w, j.h * 3 / 4, playerOfCareer(int(j.hash % 2) + 1), Portrait::Half, false), 0, j.h - j.h * 3 / 4);
    return picture(std::move(ground));
}

StandIn book(const Job& j) {
    Bitmap ground = paintAnyLandscape(j.w, j.h, j.hash, 0.3f);
    // The copy changes only the size, so chapter still picks its motif and tint by the number of
    // the original job.
    Job sign = j;
    sign.w = sign.h = j.w / 2;
    put(ground, chapter(sign).bitmap, j.w / 4, (j.h - sign.h) / 2);
    return picture(std::move(ground));
}

// --- Places

StandIn login(const Job& j) { return picture(paintLogin(j.w, j.h)); }
StandIn loadingA(const Job& j) { return picture(paintLoading(j.w, j.h, 1)); }
StandIn loadingB(const Job& j) { return picture(paintLoading(j.w, j.h, 2)); }
StandIn festival(const Job& j) { return picture(paintLoading(j.w, j.h, 3)); }
StandIn view(const Job& j) { return picture(paintAnyLandscape(j.w, j.h, j.hash, 0.3f)); }
StandIn dimView(const Job& j) { return picture(paintAnyLandscape(j.w, j.h, j.hash, 0.62f)); }
// Only a quarter of the pixels are painted, and doubled fills in the rest, which gives a softer
// picture for less work.
StandIn largeView(const Job& j) { return picture(doubled(paintAnyLandscape(j.w / 2, j.h / 2, j.hash, 0.3f))); }
StandIn chart(const Job& j) { return picture(paintChart(j.w, j.h, j.hash)); }
// The fixed 8 stands where chart passes the hash, so the world chart does not depend on the job's
// name.
StandIn worldChart(const Job& j) { return picture(doubled(paintChart(j.w / 2, j.h / 2, 8))); }

StandIn colouredView(const Job& j) {
    // The fixed 3 replaces the hash, so two such views of the same size differ only in their wash.
    Bitmap result = paintAnyLandscape(j.w, j.h, 3, 0.2f);
    Color wash = tinted({60, 10, 14, 255}, j, 0.4f);
    for (Color& c : result.pixels) c = mix(c, wash, 0.6f);
    return picture(std::move(result));
}

StandIn island(const Job& j) {
    static constexpr std::string_view SIGHTS[] = {"hall", "tower", "gate", "mountain", "house", "pine"};
    // A sight named by the job wins. Otherwise the hash is divided by 5 before the remainder is
    // taken: 37 gives 7, then 1, which is the tower.
    return picture(paintIsland(j.w, j.h, j.what.empty() ? SIGHTS[j.hash / 5 % std::size(SIGHTS)] : j.what, j.hash));
}

StandIn logo(const Job& j) {
    Canvas c(j.w, j.h);
    // The scale follows the height alone, so a wider picture gets more room at the sides, not a
    // larger emblem.
    Place place{{j.w / 2.f, j.h / 2.f}, j.h / 100.f};
    float s = place.scale;
    sketch(c,
        "glow e 40 42 62 26 gold t 7 -46 72 -14 79 40 74 94 79 126 72 white o -22 58 9 o -8 52 12 o 8 56 12 e -12 63 26 7 o 102 58 9 o 88 "
        "52 12 o 72 56 12 e 92 63 26 7 "
        "red o 40 36 40 gold o 40 36 40 h o 40 36 36",
        place, {255, 190, 90});
    int side = int(74 * s);
    // The head has a canvas of its own because the clip below would otherwise cut away the clouds
    // and the ring already painted on c.
    Canvas face(j.w, j.h);
    Bitmap hero = paintPortrait(side, side, monsterOf(35036), Portrait::Head, false);
    // Nothing is clipped in this loop, so the picture must be at least as wide as the head, about
    // three quarters of its height.
    for (int y = 0; y < side; ++y)
        for (int x = 0; x < side; ++x) face.at(j.w / 2 - side / 2 + x, int(j.h * 0.46f) - side / 2 + y).over(hero.at(x, y), 1);
    // Centre and radius must agree with the ring in the sketch: it lies at 36 units, 4 above the
    // centre, with an inner radius of 36, so a disc of 35 keeps the head just inside it.
    face.clip(Path().circle({j.w / 2.f, j.h / 2.f - 4 * s}, 35 * s));
    c.draw(face, 0, 0);
    // Comes last so that the staff lies across the ring and the head.
    paintMotif(c, "staff", {{j.w / 2.f, j.h * 0.78f}, s * 1.6f, 50}, GOLD);
    return picture(c.bitmap());
}

}  // namespace kind
}  // namespace art
