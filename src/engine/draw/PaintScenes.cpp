/*
 * Paints whole pictures from a seed and a set of colours: mountain landscapes with optional
 * scenes, a map scroll and an island. paintLandscape works out six ranges, colours each pixel
 * straight into a Bitmap, then draws the scenes on Canvas layers and lays them over it with blend.
 * The per-column ridges in Range feed the pixel loop and later also the stars and the palace
 * scene. paintLogin, paintLoading and paintAnyLandscape hand it their colours and a sight. One
 * Dice runs through a whole picture, so a roll added or removed anywhere changes what is drawn
 * after it.
 */
#include "engine/draw/PaintScenes.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/draw/PaintMotifs.h"

namespace art {

namespace {

// A linear congruential generator. The lowest bits of such a state repeat after few steps, so roll
// drops eight of them and divides the other 24, which a float holds exactly, by 2 to the power 24.
// With a quotient of 0.5, roll(5, 20) gives 12.5.
struct Dice {
    uint32_t state;
    float roll(float low = 0, float high = 1) {
        state = state * 1664525u + 1013904223u;
        return low + (high - low) * float(state >> 8) / 16777216.f;
    }
};

// Colour for calculation. Channels use the scale 0 to 255 but may leave it between steps, since
// lit adds light without a limit; they are clamped only on the way back to Color. That step also
// sets alpha to 255, so the alpha of a source colour is lost here.
struct Tone {
    float r = 0, g = 0, b = 0;
    Tone() = default;
    Tone(Color c) : r(c.r), g(c.g), b(c.b) {}
    Tone(float x, float y, float z) : r(x), g(y), b(z) {}
    // Goes the part t of the way to o, and beyond it if t leaves 0 to 1, so callers bound t first.
    Tone to(const Tone& o, float t) const { return {r + (o.r - r) * t, g + (o.g - g) * t, b + (o.b - b) * t}; }
    Tone lit(const Tone& o, float k) const { return {r + o.r * k, g + o.g * k, b + o.b * k}; }
    operator Color() const {
        auto byte = [](float v) { return uint8_t(std::clamp(v, 0.f, 255.f)); };
        return {byte(r), byte(g), byte(b), 255};
    }
};

// Eases from 0 to 1 with level ends: 0.25 gives 0.156, 0.5 gives 0.5. Because it clamps first,
// callers may pass a raw ramp such as (noise - 0.42) * 6, which yields 0 up to 0.42 and 1 from
// about 0.587.
float smooth(float t) {
    t = std::clamp(t, 0.f, 1.f);
    return t * t * (3 - 2 * t);
}

// One range of peaks: where its ridge runs and how steeply it falls there.
struct Range {
    // One entry per column of the picture. As y runs down, a smaller ridge value is a higher peak.
    std::vector<float> ridge, fall;
    Tone rock, mist, glint;
    float depth = 1;  // how far below the ridge it sinks into the mist

    // Colours a point on or below the ridge; a y above it counts as the ridge itself. unit
    // converts pixels to those of a picture 720 high, so strokes and contour keep their
    // proportions at any size.
    Tone at(int x, int y, float unit) const {
        float below = std::max(0.f, y - ridge[x]), run = std::min(below, depth), slope = std::clamp(fall[x], -1.2f, 1.2f);
        // ridge[0] only shifts the noise, so that the ranges do not all show the same strokes.
        // Since run stops at depth, the pattern no longer changes further down, where mist has
        // covered it.
        float stroke = cloud((x - run * slope * 0.8f) * unit * 1.9f, run * unit * 0.42f + ridge[0]);  // runs down the slope
        float lit = std::clamp(0.5f - slope * 0.42f + (stroke - 0.5f) * 2.2f, 0.f, 1.f);
        Tone stone = rock.to(glint, lit * 0.42f);
        float contour = 1 - std::min(1.f, below * unit / 9);
        // Takes away up to 30 percent of the rock's colour at the ridge, fading to nothing 9 units
        // below. This dark edge parts a range from the one behind it.
        stone = stone.lit(rock, -0.3f * contour);
        // With stroke at 0.5 the mist is half reached at depth / 2 and complete at depth. Other
        // strokes shift that by (stroke - 0.5) * depth / 2, which makes the edge of the mist
        // ragged.
        float sink = smooth((below + (stroke - 0.5f) * depth * 0.5f) / depth);
        return stone.to(mist, sink);
    }
};

// Steep peaks, crags on their flanks and, on the nearer ranges, trees.
std::vector<float> makeRidge(int w, float base, float height, int peaks, float trees, Dice& dice) {
    std::vector<float> ridge(w, base);
    float unit = 1280.f / w;
    for (int i = 0; i < peaks; ++i) {
        // Each peak gets its own slot of w / peaks columns and strays at most 0.4 of a slot from
        // its middle, so the peaks stay spread over the whole width.
        float centre = (i + dice.roll(-0.4f, 0.4f) + 0.5f) * w / peaks, tall = height * dice.roll(0.3f, 1),
              wide = w / float(peaks) * dice.roll(0.4f, 0.95f);
        float lean = dice.roll(0.65f, 1.5f), steep = dice.roll(1.5f, 3.4f);
        for (int x = std::max(0, int(centre - wide * 3)); x < std::min(w, int(centre + wide * 3)); ++x) {
            // Distance from the summit, 1.5 at one width away before the lean. The lean squeezes
            // one flank and stretches the other, so peaks are lopsided.
            float t = std::abs((x - centre) / wide * (x < centre ? lean : 1 / lean)) * 1.5f;
            // min lets the higher of two overlapping peaks win instead of adding them up. The last
            // factor falls linearly and so makes a pointed summit where the power curve alone
            // would be flat: t = 0 gives base - tall, t = 1 gives base - 0.42 * tall.
            ridge[x] = std::min(ridge[x], base - tall / (1 + std::pow(t, steep)) * (1 - 0.16f * std::min(t, 1.f)));
        }
    }
    float offset = dice.roll(0, 256);
    for (int x = 0; x < w; ++x) {
        float u = x * unit, wide = cloud(u * 0.22f + offset, offset * 3) - 0.5f,
              crag = std::abs(cloud(u * 0.9f + offset, offset * 5) - 0.5f), chip = cloud(u * 3.1f, offset * 7) - 0.5f;
        // abs folds the crag noise into sharp creases. Crags and the wide waves grow with the
        // range's height, while the chips are divided by unit and so depend only on the picture's
        // size.
        ridge[x] += (wide * 0.36f + crag * 0.42f) * height * 0.6f + chip * 9 / unit;
    }
    if (trees > 0)
        for (int x = 0; x < w;) {
            // The 2 added here keeps each crown at least two columns wide, so the loop moves on
            // however small trees is.
            int crown = int(dice.roll(0.6f, 1.4f) * trees) + 2;
            float grove = smooth((cloud(x * unit * 0.5f + offset, 9) - 0.42f) * 6), tall = dice.roll(0.5f, 1.5f) * trees * grove;
            for (int i = 0; i < crown && x + i < w; ++i) {
                // Samples the middle of each column, from -1 to 1 across the crown, so the
                // parabola below is symmetric. A crown of 4 has t = -0.75, -0.25, 0.25, 0.75 and
                // rises by 0.44, 0.94, 0.94 and 0.44 of tall.
                float t = 2 * (i + 0.5f) / crown - 1;
                ridge[x + i] -= tall * (1 - t * t);
            }
            x += crown;
        }
    return ridge;
}

void blend(Bitmap& target, Canvas& canvas, int left, int top) {
    // Both loops visit only the overlap of canvas and target, so left and top may be negative:
    // left = -5 starts at canvas column 5.
    for (int y = std::max(0, -top); y < std::min(canvas.height(), target.height - top); ++y)
        for (int x = std::max(0, -left); x < std::min(canvas.width(), target.width - left); ++x) {
            Pixel p = canvas.at(x, y);
            if (p.a < 0.003f) continue;
            Color& c = target.at(left + x, top + y);
            // The canvas colour counts as already multiplied by its alpha, so only the colour
            // underneath is weighted, by 1 - alpha. The cap keeps the sum within a byte.
            auto over = [&](uint8_t under, float part) { return uint8_t(std::min(255.f, part * 255 + under * (1 - p.a))); };
            c = {over(c.r, p.r), over(c.g, p.g), over(c.b, p.b), 255};
        }
}

// A roof with raised eaves; its ridge lies at (x, y).
void addRoof(Path& path, float x, float y, float half, float rise) {
    // Follows the ridge, the right side, the underside and then the left side in mirrored points,
    // so a change on one side needs its twin on the other. The tips at 1.14 * half lie at 0.62 *
    // rise, above the underside at 1.12 * rise; that turns the eaves up.
    path.move({x - half * 0.5f, y}).line({x + half * 0.5f, y});
    path.curve({x + half * 0.62f, y + rise * 0.55f}, {x + half * 0.8f, y + rise * 0.85f}, {x + half * 1.14f, y + rise * 0.62f});
    path.bend({x + half * 0.98f, y + rise * 1.05f}, {x + half * 0.86f, y + rise * 1.12f});
    path.line({x - half * 0.86f, y + rise * 1.12f}).bend({x - half * 0.98f, y + rise * 1.05f}, {x - half * 1.14f, y + rise * 0.62f});
    path.curve({x - half * 0.8f, y + rise * 0.85f}, {x - half * 0.62f, y + rise * 0.55f}, {x - half * 0.5f, y}).close();
}

// A hall of several floors that stands on (x, y).
void drawHall(Canvas& c, float x, float y, float half, int floors, const Mood& mood, float haze) {
    // Pulls the hall's colours towards the mist: haze 0 keeps them, 1 leaves mist alone. Glow and
    // panes of the windows further down are not hazed, so they shine through.
    auto tone = [&](Color own) { return mix(own, mood.mist, haze); };
    Finish roof = material(tone({38, 70, 84}), 1, 0), wall = material(tone({122, 42, 38}), 1, 0), rim = material(tone(mood.light), 0, 0);
    float floor = half * 0.42f, rise = half * 0.34f;
    Path terrace, steps;
    terrace.box(x - half * 1.25f, y - floor * 0.28f, half * 2.5f, floor * 0.3f)
        .box(x - half * 1.5f, y - floor * 0.08f, half * 3, floor * 0.35f);
    c.fill(terrace, material(tone({150, 150, 150}), 1, 0));
    steps.polygon({{x - half * 0.2f, y - floor * 0.28f}, {x + half * 0.2f, y - floor * 0.28f}, {x + half * 0.32f, y + floor * 0.27f},
        {x - half * 0.32f, y + floor * 0.27f}});
    c.fill(steps, tone({210, 204, 188}));
    float base = y - floor * 0.28f;
    for (int i = 0; i < floors; ++i) {
        // Each floor is narrower by 0.24 of half: 1, 0.76, 0.52, 0.28. From a seventh line of
        // thought on nothing would be left, as the sixth floor already has a negative width, so
        // floors must stay at 5 or fewer.
        float k = half * (1 - 0.24f * i), top = base - floor;
        Path body, windows, eaves, line;
        body.box(x - k * 0.78f, top, k * 1.56f, floor);
        c.fill(body, wall);
        // The lowest bit is set to make the number odd, so one window stands in the middle: k = 40
        // gives 4 | 1 = 5, k = 20 gives 3.
        int bays = std::max(3, int(k / 9) | 1);
        for (int b = 0; b < bays; ++b) {
            float wide = k * 1.5f / bays;
            windows.box(x - k * 0.75f + b * wide + wide * 0.2f, top + floor * 0.34f, wide * 0.6f, floor * 0.5f);
        }
        // The glow goes down before the panes, which would otherwise be veiled by it.
        c.shine(windows, std::max(1.f, half * 0.05f), fade(mood.light, 0.7f));
        c.fill(windows, mix(mood.light, {255, 250, 220, 255}, 0.35f));
        addRoof(eaves, x, top - rise * 0.85f, k, rise);
        c.fill(eaves, roof);
        line.brush({{x - k * 1.14f, top - rise * 0.25f}, {x - k * 0.9f, top + rise * 0.16f}, {x, top + rise * 0.2f},
                       {x + k * 0.9f, top + rise * 0.16f}, {x + k * 1.14f, top - rise * 0.25f}},
            0.8f, half * 0.035f, 0.8f);
        line.box(x - k * 0.52f, top - rise * 0.95f, k * 1.04f, std::max(1.f, half * 0.035f));
        c.fill(line, rim);
        // The next floor starts 0.05 * rise below this roof's ridge, which leaves no gap between
        // them. After the last floor the spire stands on the same level.
        base = top - rise * 0.8f;
    }
    Path spire;
    spire.brush({{x, base - rise * 0.05f}, {x, base - rise * 0.9f}}, half * 0.06f, half * 0.05f, 0.6f)
        .circle({x, base - rise * 0.3f}, half * 0.06f);
    c.fill(spire, rim);
}

// A small bank of cloud: round puffs on one level, lit from above.
void drawBank(Canvas& c, float x, float y, float wide, float tall, Color top, Color low, Dice& dice) {
    Path puffs;
    // Puffs are largest in the middle, 0.52 * tall before the roll, and shrink to both ends. Their
    // centres sit one radius above a common level, so the bank has a flat foot. A step of 1.15
    // radii makes neighbours overlap; tall must be above 0, or t would stand still.
    for (float t = 0.08f; t < 0.95f;) {
        float r = tall * (0.18f + 0.34f * std::sin(t * 3.14159f)) * dice.roll(0.8f, 1.2f);
        puffs.circle({x + (t - 0.5f) * wide, y + tall * 0.4f - r}, r);
        t += r * 1.15f / wide;
    }
    c.fill(puffs, {low, mix(top, low, 0.3f), top, 0.9f, std::max(1.f, tall * 0.06f), 0.4f, {}, 0, 0.1f});
}

// The shape is drawn around (0, 0) with its neck reaching right to x = 32, then placed, scaled
// and, if wanted, mirrored. Pale and dark parts need separate paths because a fill has one finish.
void drawCrane(Canvas& c, float x, float y, float s, bool mirror) {
    Path body, dark;
    Place place{{x, y}, s, 0, mirror};
    body.brush({{-26, 3}, {-12, -2}, {4, 0}}, 1, 3.4f, 2.4f).brush({{4, 0}, {16, 3}}, 4, 4, 1.2f);
    body.brush({{0, 0}, {-4, -14}, {-18, -24}, {-26, -22}}, 3, 7, 0.6f).brush({{4, 0}, {10, -14}, {24, -22}, {34, -19}}, 3, 7, 0.6f);
    dark.brush({{14, 3}, {26, 6}, {32, 5}}, 1, 1, 0.4f)
        .brush({{-20, -23}, {-30, -20}}, 2, 1.5f, 0.4f)
        .brush({{27, -21}, {37, -17}}, 2, 1.5f, 0.4f)
        .brush({{-26, 3}, {-31, 4}}, 1.4f, 1, 0.4f);
    Path a, b;
    a.add(body, place), b.add(dark, place);
    c.fill(a, Color{250, 248, 238, 245});
    c.fill(b, Color{40, 44, 60, 230});
}

// A pine branch reaching in from the upper left corner of a picture.
void drawPine(Canvas& c, float s, Color ink, Color needles, Dice& dice) {
    Path wood;
    auto p = [s](float x, float y) { return Vec2{x * s, y * s}; };
    // Starts at x = -20 * s, outside the picture, so that the branch seems to come in from beyond
    // the edge.
    wood.brush({p(-20, 40), p(60, 62), p(130, 48), p(210, 78), p(300, 70)}, 20 * s, 12 * s, 2 * s);
    wood.brush({p(120, 50), p(170, 96), p(230, 118)}, 8 * s, 6 * s, 1.5f * s).brush({p(60, 60), p(90, 20), p(150, 4)}, 8 * s, 6 * s, 1.5f * s);
    c.fill(wood, material(ink, 2, 0));
    // Each tuft is a path of its own so that it can get its own shade between needles and ink.
    for (Vec2 at : {p(300, 62), p(250, 60), p(235, 110), p(190, 84), p(150, 2), p(110, 16), p(150, 40), p(40, 48), p(70, 90), p(205, 52)}) {
        Path tuft;
        for (int i = 0; i < 26; ++i) {
            // The angle runs from pi to 2 pi, where the sine is negative; with y running down, the
            // needles fan out upwards from left to right.
            float a = 3.1416f + 3.1416f * i / 25.f, r = s * dice.roll(26, 42);
            tuft.brush({at, at + Vec2{std::cos(a) * r * 1.25f, std::sin(a) * r * 0.6f}}, 1.6f * s, 1.5f * s, 0.4f);
        }
        c.fill(tuft, mix(needles, ink, dice.roll(0, 0.5f)));
    }
}

// Four travellers and a white horse, seen against the light, walking to the right over a hill.
void drawTravellers(Canvas& c, float x, float y, float s, Color ink, Color light) {
    Path dark, white, gold;
    // Figures are drawn with their feet at y = 0 and placed along the hill by dx. Monk and horse
    // must share one offset, or the rider leaves the saddle.
    auto at = [&](float dx) { return Place{{x + dx * s, y}, s}; };
    Path monkey;  // leads, his staff over the shoulder
    monkey.circle({0, -46}, 5.5f)
        .brush({{0, -41}, {-1, -24}, {-2, -18}}, 7, 10, 8)
        .brush({{-2, -19}, {6, -10}, {5, 0}}, 6, 4.6f, 4)
        .brush({{-3, -19}, {-8, -9}, {-13, -1}}, 6, 4.6f, 4);
    monkey.brush({{0, -37}, {8, -34}, {11, -41}}, 4, 4, 3).brush({{-5, -22}, {-16, -18}, {-20, -28}, {-15, -32}}, 2, 2.4f, 1);
    monkey.polygon({{-6, -24}, {6, -24}, {8, -13}, {-9, -13}});
    Path staff;
    staff.brush({{-24, -47}, {26, -36}}, 2.2f, 2.2f, 2.2f);
    Path plumes;
    plumes.brush({{1, -51}, {-5, -66}, {-20, -68}}, 1.4f, 1.4f, 0.5f).brush({{3, -51}, {1, -68}, {-13, -76}}, 1.4f, 1.4f, 0.5f);
    Path horse;
    horse.ellipse({0, -24}, 20, 9).brush({{14, -27}, {24, -38}, {28, -46}}, 11, 8, 6).brush({{27, -46}, {34, -41}, {37, -38}}, 6, 5, 4);
    horse.brush({{13, -20}, {17, -10}, {15, 0}}, 6, 4, 3)
        .brush({{10, -20}, {8, -9}, {11, 0}}, 6, 4, 3)
        .brush({{-13, -20}, {-17, -10}, {-14, 0}}, 7, 4, 3)
        .brush({{-10, -20}, {-8, -8}, {-11, 0}}, 6, 4, 3);
    horse.brush({{-18, -27}, {-27, -21}, {-28, -9}}, 4, 5, 1);
    Path monk;  // rides, in a broad hat
    monk.polygon({{-8, -28}, {9, -28}, {6, -50}, {-4, -50}})
        .circle({1, -54}, 4.6f)
        .polygon({{-14, -55}, {1, -64}, {16, -55}})
        .brush({{4, -44}, {11, -37}}, 4, 4, 3)
        .brush({{2, -28}, {8, -18}, {8, -13}}, 6, 5, 4);
    Path pig;  // stout, with his rake
    pig.circle({1, -42}, 6.5f)
        .ellipse({0, -25}, 12, 13)
        .brush({{5, -42}, {11, -40}}, 5, 5, 5)
        .brush({{-4, -14}, {-8, -1}}, 8, 6, 5)
        .brush({{4, -14}, {8, -1}}, 8, 6, 5)
        .polygon({{-4, -47}, {-9, -54}, {-1, -50}});
    pig.brush({{-16, -58}, {10, -14}}, 2, 2, 2).polygon({{-24, -54}, {-10, -63}, {-8, -60}, {-22, -51}});
    Path friar;  // carries the luggage on a pole
    friar.circle({0, -48}, 5)
        .brush({{0, -43}, {0, -22}}, 9, 12, 12)
        .brush({{-3, -20}, {-9, -1}}, 7, 5, 4)
        .brush({{3, -20}, {8, -1}}, 7, 5, 4)
        .brush({{-26, -38}, {0, -41}, {26, -38}}, 2, 2, 2);
    friar.brush({{-24, -38}, {-24, -28}}, 1, 1, 1).brush({{24, -38}, {24, -28}}, 1, 1, 1).box(-31, -29, 14, 13, 3).box(17, -29, 14, 13, 3);
    dark.add(monkey, at(150)).add(monk, at(58)).add(pig, at(-20)).add(friar, at(-86));
    white.add(horse, at(58));
    gold.add(staff, at(150)).add(plumes, at(150));
    // The horse is filled first so that the rider's leg covers its flank, and the gold last so
    // that the staff crosses the leader's body.
    c.fill(white, material(mix({226, 226, 230}, ink, 0.35f), 1.5f * s, 0));
    Finish f = material(ink, std::max(1.f, 1.6f * s), 0);
    f.light = light, f.relief = 0.9f, f.slope = 0.1f;
    c.fill(dark, f);
    c.fill(gold, mix(light, {255, 210, 110, 255}, 0.6f));
}

void drawLantern(Canvas& c, float x, float y, float s) {
    Path body, glow, rim;
    glow.ellipse({x, y}, s, s * 1.1f);
    // The halo comes first, so the lantern's body stays clear in front of it.
    c.shine(glow, s * 0.9f, {255, 140, 50, 120});
    body.move({x - s * 0.6f, y - s * 0.7f})
        .bend({x, y - s * 1.2f}, {x + s * 0.6f, y - s * 0.7f})
        .line({x + s * 0.42f, y + s * 0.75f})
        .line({x - s * 0.42f, y + s * 0.75f})
        .close();
    Finish f{{196, 62, 24}, {250, 132, 44}, {255, 224, 140}, -0.9f, std::max(1.f, s * 0.15f), 0.4f, {}, 0, 0};
    c.fill(body, f);
    rim.box(x - s * 0.42f, y + s * 0.68f, s * 0.84f, s * 0.12f);
    c.fill(rim, Color{255, 240, 180, 255});
}

}  // namespace

Bitmap paintLandscape(int w, int h, const Mood& mood, Sight sight) {
    // Multiplying by a large odd number carries neighbouring seeds far apart, so moods 1 and 2 do
    // not start with similar rolls.
    Dice dice{mood.seed * 2654435761u + 17};
    constexpr int RANGES = 6;
    std::array<Range, RANGES> ranges;
    Tone rock = mood.rock, mist = mood.mist, top = mood.skyTop, middle = mood.skyMiddle, low = mood.skyLow, light = mood.light;
    // The middle colour is reached at 0.33 * h and the low one at 0.66 * h. Further down smooth
    // clamps, so the low colour simply goes on.
    auto sky = [&](float y) {
        float t = y / (h * 0.66f);
        return t < 0.5f ? top.to(middle, smooth(t * 2)) : middle.to(low, smooth(t * 2 - 1));
    };
    float side = mood.orb.x > 0.5f ? 1.f : -1.f, unit = 720.f / h;
    for (int i = 0; i < RANGES; ++i) {
        // Index 0 is the farthest range. For i = 0 to 5 the base sinks from 0.58 to 0.98 of h and
        // the height shrinks from about 0.33 to 0.2 of h; trees begin at i = 2 and are scaled to
        // 12.8 pixels for i = 5 at h = 720.
        float near = (i + 1) / float(RANGES), base = h * (0.5f + 0.48f * near), height = h * (0.36f - 0.16f * near);
        Range& r = ranges[i];
        r.ridge = makeRidge(w, base, height, 11 - i, i >= 2 ? (i - 1) * 3.2f / unit : 0, dice);
        r.fall.resize(w);
        // The slope is taken over several columns, 9 to each side at h = 720, because single
        // crowns and chips would make the shading flicker.
        int reach = int(8 / unit) + 1;
        for (int x = 0; x < w; ++x)
            r.fall[x] = side * (r.ridge[std::min(w - 1, x + reach)] - r.ridge[std::max(0, x - reach)]) / (2.f * reach);
        Tone air = sky(base - height * 0.55f);
        // Distance takes colour away: the farthest range keeps about 26 percent of its rock colour
        // over the sky's, the nearest all of it.
        r.rock = air.to(rock, 0.24f + 0.76f * near * near);
        // The nearest range has no other in front of it, so it sinks mostly into dark rock instead
        // of mist and gives the picture a firm foot.
        r.mist = sky(base).to(mist, 0.25f + 0.6f * near).to(rock, i == RANGES - 1 ? 0.85f : 0);
        r.glint = r.rock.to(light, 0.25f).to(r.mist, 0.45f);
        r.depth = h * (0.17f + 0.08f * near);
    }

    Bitmap picture(w, h);
    float cx = mood.orb.x * w, cy = mood.orb.y * h, radius = mood.orbSize * h;
    for (int y = 0; y < h; ++y) {
        Tone air = sky(float(y));
        for (int x = 0; x < w; ++x) {
            // Searches from the nearest range to the farthest for the first whose ridge lies above
            // the pixel's lower edge; -1 means open sky.
            int covering = RANGES - 1;
            while (covering >= 0 && y + 1 <= ranges[covering].ridge[x]) --covering;
            // The part of the pixel below the ridge, which smooths the outline: with a ridge at
            // 100.3, pixel 100 is covered by 0.7.
            float cover = covering < 0 ? 0 : std::clamp(y + 1 - ranges[covering].ridge[x], 0.f, 1.f);
            Tone colour = air;
            // Only pixels that are not fully covered need the colour behind the ridge; this spares
            // the noise for the others.
            if (cover < 1) {
                if (covering > 0 && y > ranges[covering - 1].ridge[x]) {
                    colour = ranges[covering - 1].at(x, y, unit);
                } else {
                    float u = x * unit, v = y * unit, veil = cloud(u * 0.16f + mood.seed * 40.f, v * 0.62f);
                    colour = air.to(mist, smooth((veil - 0.48f) * 3.4f) * 0.42f);
                    // Without an orb, 9 lies beyond the halo's reach of 5 radii, so nothing is
                    // drawn and nothing is divided by zero.
                    float d = radius > 0 ? std::sqrt((x - cx) * (x - cx) + (y - cy) * (y - cy)) / radius : 9;
                    if (d < 5) {
                        // The halo falls with the square of the distance: 0.27 of the light at the
                        // rim, 0.07 at three radii. disc rises from 0 to 1 over the outermost
                        // pixel, which smooths the edge.
                        float halo = 1 - d / 5, disc = std::clamp((1 - d) * radius, 0.f, 1.f);
                        colour = colour.lit(light, halo * halo * 0.42f);
                        if (disc > 0)
                            colour = colour.to(light.to({255, 252, 240}, 0.4f - 0.3f * smooth((cloud(u * 0.6f, v * 0.6f) - 0.4f) * 4)),
                                disc * (0.94f - 0.3f * smooth((veil - 0.5f) * 4)));
                    }
                }
            }
            if (cover > 0) colour = colour.to(ranges[covering].at(x, y, unit), cover);
            picture.at(x, y) = colour;
        }
    }

    float s = h / 720.f;
    if (mood.stars)
        for (int i = 0; i < 160; ++i) {
            // The product of two rolls favours small values, so stars gather in the upper sky.
            int x = int(dice.roll() * (w - 2)), y = int(dice.roll() * dice.roll() * h * 0.5f);
            if (y + 1 >= ranges[0].ridge[x]) continue;
            float k = dice.roll(0.25f, 1);
            Color& c = picture.at(x, y);
            c = Tone(c).lit({210, 225, 255}, k * 0.8f);
        }

    if (sight == Sight::Palace) {
        float x = w * 0.5f, y = h * 0.6f;
        Canvas c(int(900 * s), int(560 * s));
        float ox = x - c.width() / 2.f, oy = y - 400 * s;
        auto hall = [&](float dx, float dy, float half, int floors, float haze) {
            drawHall(c, x + dx * s - ox, y + dy * s - oy, half * s, floors, mood, haze);
        };
        // From back to front: the outer towers first and with the most haze, the main hall last,
        // so that it covers its neighbours.
        hall(-250, -28, 44, 4, 0.5f), hall(250, -28, 44, 4, 0.5f);
        hall(-128, -8, 58, 2, 0.3f), hall(128, -8, 58, 2, 0.3f);
        hall(0, 6, 104, 3, 0.12f);
        blend(picture, c, int(ox), int(oy));
        Color bright = mix(mood.mist, {255, 250, 238, 255}, 0.6f);
        Canvas sea(w, int(330 * s));
        for (int row = 0; row < 5; ++row) {
            Path swell;
            float level = (112 + row * 34) * s, foot = level + 105 * s, phase = dice.roll(0, 256);
            // This cx runs along the swell and hides the orb's cx only inside the loop; the cranes
            // use the outer one again.
            for (float cx = -40 * s; cx < w + 40 * s;) {
                float wave = cloud(cx / s * 0.12f + phase, phase), r = dice.roll(14, 40) * s * (0.5f + wave),
                      top = level + (0.5f - wave) * 62 * s;
                // The box under each puff fills the row down to its foot, since circles alone
                // would leave holes. Lower rows are drawn later and lie in front.
                swell.circle({cx, top}, r).box(cx - r, top, 2 * r, foot - top);
                cx += r * 1.05f;
            }
            Color crest = mix(bright, mood.mist, row * 0.17f);
            sea.fill(swell, {fade(mood.mist, 0), mix(fade(mood.mist, 0.9f), crest, 0.4f), crest, 1.2f, 5 * s, 0.32f, {}, 0, 0.16f});
        }
        Path warmth;
        warmth.ellipse({w * 0.5f, 108 * s}, 230 * s, 26 * s);
        sea.soft(warmth, 24 * s, fade(mood.light, 0.3f));
        blend(picture, sea, 0, int(y - 90 * s));
        const Range& front = ranges[RANGES - 1];
        // Paints the nearest range once more over halls and clouds, so that they stand behind it.
        // Its peaks rise to about 0.78 * h, and starting at 0.7 * h leaves room for crags and
        // trees.
        for (int yy = int(h * 0.7f); yy < h; ++yy)
            for (int xx = 0; xx < w; ++xx)
                if (float cover = std::clamp(yy + 1 - front.ridge[xx], 0.f, 1.f); cover > 0)
                    picture.at(xx, yy) = Tone(picture.at(xx, yy)).to(front.at(xx, yy, unit), cover);
    }
    if (sight == Sight::Travellers) {
        Canvas c(w, int(300 * s));
        float base = 190 * s;
        Path hill;
        hill.move({0, base + 60 * s})
            .curve({w * 0.25f, base + 40 * s}, {w * 0.3f, base - 6 * s}, {w * 0.52f, base})
            .curve({w * 0.7f, base + 4 * s}, {w * 0.8f, base + 50 * s}, {float(w), base + 34 * s});
        // The hill runs on to 310, below the canvas height of 300, so its lower edge stays out of
        // sight.
        hill.line({float(w), 310 * s}).line({0, 310 * s}).close();
        Color ink = mix(mood.rock, {8, 10, 20, 255}, 0.6f);
        Finish f = material(ink, 2, 0);
        f.light = mix(ink, mood.light, 0.5f), f.grain = 0.35f, f.slope = 0.4f;
        c.fill(hill, f);
        Path grass;
        for (int i = 0; i < 220; ++i) {
            // Approximates the hill's curve rather than reading it, so both must change together.
            // At t = 0 the grass starts 60 units below base, at 0.25 it is 30, near the middle 0;
            // the extra 8 sink the roots into the hill.
            float x = dice.roll() * w, t = x / w,
                  y = base + (t < 0.52f ? 60 * (1 - smooth(t / 0.5f)) : 42 * smooth((t - 0.54f) / 0.36f)) * s + 8 * s;
            grass.brush({{x, y}, {x + dice.roll(-4, 9) * s, y - dice.roll(8, 22) * s}}, 1.8f * s, 1.2f * s, 0.4f);
        }
        c.fill(grass, ink);
        drawTravellers(c, w * 0.46f, base + 7 * s, 1.75f * s, ink, mood.light);
        blend(picture, c, 0, h - c.height());
    }
    Canvas air(w, int(h * 0.62f));
    if (sight == Sight::Lanterns)
        for (int i = 0; i < 26; ++i) {
            float size = dice.roll(5, 20);
            drawLantern(air, dice.roll(0.03f, 0.97f) * w, dice.roll(0.06f, 0.92f) * air.height(), size * s);
        }
    if (sight != Sight::None) {
        // Cranes fly a little below the sun or moon, but over the palace they keep to the upper
        // right, clear of the main hall.
        float flockX = sight == Sight::Palace ? w * 0.78f : cx, flockY = sight == Sight::Palace ? h * 0.2f : cy + 40 * s;
        for (int i = 0; i < 5; ++i)
            drawCrane(air, flockX + (i - 2) * 62 * s + dice.roll(-14, 14) * s, flockY + std::abs(i - 2) * 22 * s,
                dice.roll(0.55f, 0.85f) * s, flockX > w * 0.5f);
        drawPine(air, 1.15f * s, mix(mood.rock, {6, 8, 16, 255}, 0.7f), mix(mood.rock, {20, 60, 56, 255}, 0.5f), dice);
    }
    blend(picture, air, 0, 0);
    return picture;
}

Bitmap paintLogin(int w, int h) {
    // The moon stands centred behind the main hall: it spans about 0.115 to 0.425 of the height,
    // and the spire reaches up to about 0.25.
    Mood mood{{8, 16, 46}, {26, 58, 108}, {126, 160, 196}, {12, 30, 54}, {132, 160, 194}, {255, 224, 158}, {0.5f, 0.27f}, 0.155f, 11, true};
    return paintLandscape(w, h, mood, Sight::Palace);
}

Bitmap paintLoading(int w, int h, int which) {
    // Values other than 1 and 2 end at the lantern picture, so any number gives a result.
    if (which == 1)
        return paintLandscape(w, h,
            {{232, 132, 78}, {250, 196, 128}, {255, 232, 190}, {40, 62, 84}, {244, 214, 186}, {255, 96, 56}, {0.7f, 0.3f}, 0.13f, 23, false},
            Sight::Travellers);
    if (which == 2)
        return paintLandscape(w, h,
            {{30, 92, 120}, {110, 178, 182}, {238, 236, 206}, {24, 74, 86}, {168, 208, 206}, {255, 236, 180}, {0.26f, 0.22f}, 0.1f, 37,
                false},
            Sight::Palace);
    return paintLandscape(w, h,
        {{26, 12, 48}, {92, 30, 74}, {236, 126, 84}, {46, 18, 48}, {214, 140, 130}, {255, 214, 130}, {0.76f, 0.2f}, 0.09f, 51, true},
        Sight::Lanterns);
}

Bitmap paintAnyLandscape(int w, int h, uint32_t seed, float dim) {
    static const Mood MOODS[] = {
        {{14, 26, 54}, {40, 72, 112}, {166, 176, 190}, {18, 36, 54}, {150, 168, 190}, {226, 232, 250}, {0.7f, 0.25f}, 0.1f, 1, true},
        {{48, 22, 58}, {130, 62, 86}, {240, 166, 120}, {44, 26, 52}, {214, 164, 160}, {255, 206, 140}, {0.3f, 0.3f}, 0.1f, 2, false},
        {{18, 62, 78}, {74, 138, 140}, {212, 222, 190}, {20, 58, 64}, {190, 214, 204}, {250, 240, 196}, {0.65f, 0.24f}, 0.09f, 3, false},
        {{66, 18, 22}, {150, 48, 30}, {246, 150, 70}, {52, 18, 24}, {226, 128, 88}, {255, 196, 92}, {0.5f, 0.3f}, 0.11f, 4, false},
        {{24, 22, 62}, {74, 64, 136}, {196, 170, 214}, {30, 28, 66}, {178, 164, 210}, {240, 220, 255}, {0.35f, 0.25f}, 0.1f, 5, true},
    };
    Mood mood = MOODS[seed % std::size(MOODS)];
    // Changes a copy, so the table stays as it is. The range 60 to 1059 keeps clear of the seeds
    // of the login and loading pictures, and keeps the noise offset of seed * 40 small enough for
    // a float's precision.
    mood.seed = seed % 1000 + 60;
    // Yields 0.2 to 0.74 in ten steps: for seed 123, 123 / 7 = 17, its last digit 7, thus 0.62.
    mood.orb.x = 0.2f + 0.6f * float(seed / 7 % 10) / 10;
    Bitmap picture = paintLandscape(w, h, mood, Sight::None);
    for (Color& c : picture.pixels) c = mix(c, {10, 17, 30, 255}, dim);
    return picture;
}

Bitmap paintChart(int w, int h, uint32_t seed) {
    Bitmap chart(w, h);
    Dice dice{seed * 77 + 5};
    float shift = dice.roll(0, 256);
    Tone paper = Color{232, 214, 174}, stain = Color{196, 166, 118}, grass = Color{148, 164, 112}, water = Color{128, 166, 176},
         ink = Color{78, 62, 48};
    for (int y = 0; y < h; ++y)
        for (int x = 0; x < w; ++x) {
            // Both axes are scaled by the width, so the land is not distorted and keeps its shape
            // at other sizes.
            float u = x * 400.f / w, v = y * 400.f / w, land = cloud(u * 0.3f + shift, v * 0.4f), fine = cloud(u * 1.5f, v * 1.5f);
            Tone c = paper.to(stain, smooth((fine - 0.4f) * 2) * 0.4f);
            c = c.to(grass, smooth((land - 0.46f) * 6) * 0.6f);
            // Water begins below 0.37 and is strongest from about 0.314 down. The ink line on the
            // same 0.37 marks the coast, so both numbers must move together.
            c = c.to(water, smooth((0.37f - land) * 18) * 0.85f);
            if (std::abs(land - 0.37f) < 0.006f) c = c.to(ink, 0.5f);
            chart.at(x, y) = c;
        }
    Canvas marks(w, h);
    float s = w / 640.f;
    for (int i = 0; i < 46; ++i) {
        // Must repeat the pixel loop's formula for land, or motifs would land in the water. Below
        // 0.42 the spot is skipped, which also keeps a margin to the coast.
        float x = dice.roll(0.04f, 0.96f) * w, y = dice.roll(0.06f, 0.94f) * h, land = cloud(x * 400 / w * 0.3f + shift, y * 400 / w * 0.4f);
        if (land < 0.42f) continue;
        std::string_view motif = land > 0.54f ? "mountain" : i % 3 ? "pine" : "hall";
        paintMotif(marks, motif, {{x, y}, s * dice.roll(0.4f, 0.75f)}, {122, 138, 116});
    }
    marks.scaleAlpha(0.8f);
    blend(chart, marks, 0, 0);
    return chart;
}

Bitmap paintIsland(int w, int h, std::string_view sight, uint32_t seed) {
    Canvas c(w, h);
    Dice dice{seed * 91 + 3};
    float fw = float(w), fh = float(h), s = std::min(fw, fh * 1.3f) / 400;
    Path land, rock;
    std::vector<Vec2> rim;
    for (int i = 0; i < 14; ++i) {
        float a = i * 6.2832f / 14, k = dice.roll(0.84f, 1);
        rim.push_back({fw / 2 + std::cos(a) * fw * 0.44f * k, fh * 0.62f + std::sin(a) * fh * 0.2f * k});
    }
    // The outline passes through the midpoints between rim points, with the rim points as
    // controls. Neighbouring bends share their direction there, so no corners show, and the last
    // one ends at middle(0), where the path began.
    auto middle = [&](size_t i) { return (rim[i % rim.size()] + rim[(i + 1) % rim.size()]) * 0.5f; };
    land.move(middle(0));
    for (size_t i = 1; i <= rim.size(); ++i) land.bend(rim[i % rim.size()], middle(i));
    land.close();
    // The rock contains the land's outline too and is filled first; the grass then covers its top
    // and leaves the cliff below.
    rock.add(land).polygon(
        {{fw * 0.1f, fh * 0.64f}, {fw * 0.9f, fh * 0.64f}, {fw * 0.72f, fh * 0.84f}, {fw * 0.5f, fh * 0.92f}, {fw * 0.28f, fh * 0.84f}});
    Finish stone = material({118, 96, 78}, 4 * s, 1.5f), grass = material({110, 152, 78}, 4 * s, 1);
    stone.grain = 0.9f, stone.slope = 0.8f, grass.grain = 0.6f;
    c.fill(rock, stone);
    c.fill(land, grass);
    for (int i = 0; i < 5; ++i)
        paintMotif(c, i % 2 ? "pine" : "rocks", {{fw * dice.roll(0.18f, 0.82f), fh * dice.roll(0.42f, 0.56f)}, s * dice.roll(0.9f, 1.4f)},
            {104, 132, 128});
    paintMotif(c, sight, {{fw / 2, fh * 0.42f}, s * 2.7f}, tintOfNumber(seed));
    Color top{250, 250, 246, 235}, low{176, 196, 210, 215};
    // Drawn last, to hide the rock's lower end. The middle bank follows the outer two and so lies
    // in front of them.
    for (float x : {0.2f, 0.78f, 0.48f}) drawBank(c, fw * x, fh * 0.88f, fw * 0.36f, fh * 0.13f, top, low, dice);
    return c.bitmap();
}

}  // namespace art
