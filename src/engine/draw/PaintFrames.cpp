/*
 * Draws the pieces of the interface, such as windows, buttons, slots, bubbles and signs, each on a
 * fresh canvas of the size asked for. A paint function lays paths on the canvas from back to
 * front, so the order of the fills decides what stays visible, and hands the result to finish,
 * which pairs the bitmap with its insets. Borders mostly come from filling a shape in gold and
 * then a slightly smaller copy over it, or from an outline with a hole in it. Signs come from
 * signPath, whose outlines are centred on zero and which the callers move and scale. Nothing is
 * kept between calls.
 */
#include "engine/draw/PaintFrames.h"

#include <algorithm>
#include <cmath>

namespace art {

using namespace palette;

namespace {

// An edge of 0 is passed where the gold should have no dark outline, as in the thin rims of rows
// and troughs. The colours set here replace whatever material worked out from GOLD.
Finish gold(float bevel = 1, float edge = 1) {
    Finish f = material(GOLD, bevel, edge);
    f.dark = {128, 76, 30}, f.light = {255, 240, 196}, f.relief = 0.9f, f.edge = {24, 14, 10, 220};
    return f;
}

// The initialiser goes by position, so it depends on the order of the fields in Finish. A caller
// that wants more than the gradient sets it afterwards, as paintParchment does with the grain.
Finish plain(Color top, Color bottom) { return {bottom, mix(top, bottom, 0.5f), top, 1, 0, 0, {}, 0, 0}; }

// A cloud scroll that fills a corner: two curls meeting in it, each `size` long.
void addScroll(Path& path, Vec2 corner, float sx, float sy, float size) {
    // The points below lie on a grid of 32 units. A size of 27 gives u = 0.84, so the farthest
    // point, at 30, lands about 25 pixels from the corner. The lower bound of 1.2 keeps small
    // scrolls from thinning away.
    float u = size / 32, w = std::max(1.2f, size * 0.085f);
    auto at = [&](float x, float y) { return corner + Vec2{sx * x * u, sy * y * u}; };
    path.brush({at(2, 2), at(16, 1), at(28, 5), at(30, 13), at(23, 16), at(19, 11), at(23, 9)}, w, w * 1.2f, w * 0.6f);
    // The same curl with x and y swapped, which makes the scroll symmetrical about the diagonal. A
    // change to one list of points needs the same change in the other.
    path.brush({at(2, 2), at(1, 16), at(5, 28), at(13, 30), at(16, 23), at(11, 19), at(9, 23)}, w, w * 1.2f, w * 0.6f);
    path.circle(at(10, 10), w * 1.1f);
}

// The signs turn each scroll towards the inside of the rectangle: the right-hand ones run to
// negative x, the lower ones to negative y.
void addScrolls(Path& path, float x, float y, float w, float h, float size) {
    addScroll(path, {x, y}, 1, 1, size);
    addScroll(path, {x + w, y}, -1, 1, size);
    addScroll(path, {x, y + h}, 1, -1, size);
    addScroll(path, {x + w, y + h}, -1, -1, size);
}

// Clouds in the ground of a large panel, faint enough to read on.
void addClouds(Canvas& canvas, int margin, Color light, float strength) {
    // Blends into pixels that are already there, so the ground must be filled first and the frame
    // drawn afterwards, or the clouds would be missing or would cover the gold.
    for (int y = margin; y < canvas.height() - margin; ++y)
        for (int x = margin; x < canvas.width() - margin; ++x) {
            Pixel& p = canvas.at(x, y);
            // Leaves out pixels that the ground covers by less than half, so no cloud shows
            // outside the shape.
            if (p.a < 0.5f) continue;
            // One layer of noise shifts the place where the next is read, which bends the clouds
            // into wisps instead of round blots.
            float warp = cloud(x * 0.35f, y * 0.5f);
            float c = cloud(x * 0.4f + warp * 60, y * 0.9f + warp * 30);
            // Noise up to 0.48 leaves the ground bare and noise from about 0.79 gives full cloud;
            // between them it rises evenly.
            c = std::clamp((c - 0.48f) * 3.2f, 0.f, 1.f);
            // The clouds grow from nothing at the margin to full strength 40 pixels further in.
            // With a margin of 8 and a width of 80 the middle is only 32 pixels from it, so they
            // reach 0.8 at most.
            float edge = std::min({x - margin, y - margin, canvas.width() - margin - x, canvas.height() - margin - y}) / 40.f;
            p.over(light, c * strength * std::clamp(edge, 0.f, 1.f));
        }
}

// Signs, dots, stamps and other pieces that pass no insets get the defaults of Insets.
StandIn finish(const Canvas& canvas, Insets insets = {}) { return {canvas.bitmap(), insets}; }
Insets all(float v) { return {v, v, v, v}; }

// The corner radius that suits a size.
float rounding(float w, float h) { return std::min({w, h, 60.f}) * 0.16f; }

}  // namespace

// The scrolls start 15 pixels in and are 27 long, so they end by 42, within the insets of 44.
// Moving or enlarging them means raising the insets as well, or the corners would reach into the
// part between them.
StandIn paintWindow(int w, int h) {
    Canvas c(w, h);
    float fw = float(w), fh = float(h);
    Path shape;
    shape.box(4, 4, fw - 8, fh - 8, 7);
    c.soft(shape, 3, {0, 0, 0, 150}, {0, 1});
    Finish ground = plain({22, 36, 56, 250}, {10, 16, 28, 252});
    c.fill(shape, ground);
    // Has to follow the fill of the ground, whose alpha it tests, and come before the band and
    // scrolls, which stay clear of clouds that way.
    addClouds(c, 8, {92, 130, 168}, 0.13f);
    Path band;
    band.ring(3, 3, fw - 6, fh - 6, 8, 4);
    c.fill(band, gold(1));
    Path dark;
    dark.ring(7, 7, fw - 14, fh - 14, 4, 3);
    c.fill(dark, Color{6, 10, 18, 150});
    Path line;
    line.ring(11, 11, fw - 22, fh - 22, 2, 1.4f);
    c.fill(line, fade(GOLD, 0.75f));
    Path scrolls;
    addScrolls(scrolls, 15, 15, fw - 30, fh - 30, 27);
    c.fill(scrolls, gold(1, 0.8f));
    for (float x : {5.f, fw - 5})
        for (float y : {5.f, fh - 5}) {
            Path stud;
            stud.circle({x, y}, 4.6f);
            c.fill(stud, gold(2));
        }
    return finish(c, all(44));
}

// `opacity` fades only the ground. Both lines have strengths of their own, so a panel with opacity
// 0 still shows its frame.
StandIn paintPanel(int w, int h, Color ground, float opacity, Color line) {
    Canvas c(w, h);
    float fw = float(w), fh = float(h);
    Path shape, rim, inner;
    shape.notched(1, 1, fw - 2, fh - 2, 6);
    c.fill(shape, plain(fade(mix(ground, STEEL, 0.12f), opacity), fade(mix(ground, {4, 6, 12}, 0.25f), opacity)));
    // The outline after hole() is cut out of the one before it. The second lies 1.4 further in on
    // each side and is therefore 2.8 smaller in width and height, which leaves a rim 1.4 wide. The
    // inner line below is made the same way, 0.9 wide.
    rim.notched(1, 1, fw - 2, fh - 2, 6).hole().notched(2.4f, 2.4f, fw - 4.8f, fh - 4.8f, 5.6f);
    c.fill(rim, fade(line, 0.85f));
    inner.notched(5, 5, fw - 10, fh - 10, 6).hole().notched(5.9f, 5.9f, fw - 11.8f, fh - 11.8f, 5.7f);
    c.fill(inner, fade(line, 0.28f));
    return finish(c, all(14));
}

// The pale rim is mixed from the ground colour, so it suits any tint, but it keeps its strength of
// 0.3 whatever the opacity.
StandIn paintShade(int w, int h, Color ground, float opacity) {
    Canvas c(w, h);
    Path shape, inner;
    shape.box(1, 1, float(w - 2), float(h - 2), 5);
    c.fill(shape, plain(fade(ground, opacity), fade(mix(ground, {4, 6, 12}, 0.3f), opacity)));
    inner.ring(1, 1, float(w - 2), float(h - 2), 5, 1);
    c.fill(inner, fade(mix(ground, {190, 214, 236}, 0.5f), 0.3f));
    return finish(c, all(8));
}

StandIn paintFading(int w, int h, Color ground, bool bothEnds) {
    Canvas c(w, h);
    for (int y = 0; y < h; ++y)
        for (int x = 0; x < w; ++x) {
            // `s` is the strength across the width. With both ends fading it peaks in the middle;
            // otherwise it is greatest at the left and falls to nothing at the right.
            float t = (x + 0.5f) / w, s = bothEnds ? 1 - std::abs(2 * t - 1) : 1 - t;
            // The factor above 1 makes a solid stretch before the fading starts: with both ends
            // fading, everything between about 23% and 77% of the width is full; otherwise about
            // the first 13% is.
            s = std::clamp(s * (bothEnds ? 2.2f : 1.15f), 0.f, 1.f);
            // Smooths the ramp so that it starts and ends without a visible crease.
            s = s * s * (3 - 2 * s);
            bool rim = y == 0 || y == h - 1;
            c.at(x, y).over(rim ? fade(GOLD, 0.7f) : ground, s);
        }
    // Keeps the fading parts outside the stretch between the insets: that is the middle fifth when
    // both ends fade, and the leftmost fifth, where the strength is nearly full, when one does.
    float side = bothEnds ? w * 0.4f : 0;
    return finish(c, {side, 2, bothEnds ? side : w * 0.8f, 2});
}

StandIn paintParchment(int w, int h) {
    Canvas c(w, h);
    float fw = float(w), fh = float(h);
    Path shape, rim, stain;
    shape.box(3, 3, fw - 6, fh - 6, 6);
    c.soft(shape, 2, {0, 0, 0, 120}, {0, 1});
    Finish paper = plain({248, 236, 206}, {226, 204, 160});
    paper.grain = 0.5f;
    c.fill(shape, paper);
    rim.ring(2, 2, fw - 4, fh - 4, 7, 3);
    c.fill(rim, gold(1, 0.8f));
    stain.ring(8, 8, fw - 16, fh - 16, 3, 1);
    c.fill(stain, Color{150, 104, 52, 150});
    return finish(c, all(16));
}

// `tip` is the length of the pointed ends. At 300 by 40 it is 22, from the height; at 60 by 40 it
// is 12, from the width, so the two points never take more than 40% of the plate.
StandIn paintTitle(int w, int h, Color ground) {
    Canvas c(w, h);
    float fw = float(w), fh = float(h), mid = fh / 2, tip = std::min(fh * 0.55f, fw * 0.2f);
    auto plate = [&](float in) {
        Path p;
        // The points draw in half as much again as the straight edges, since a slanting side needs
        // a larger shift to show a border of like thickness. For the inner plate, 2.6 in, the tips
        // move by 3.9.
        float k = in * 1.5f;
        p.move({tip, 2 + in})
            .line({fw - tip, 2 + in})
            .curve({fw - tip * 0.7f - k, mid * 0.55f + in}, {fw - tip * 0.3f - k, mid * 0.9f}, {fw - 1 - k, mid});
        p.curve({fw - tip * 0.3f - k, mid * 1.1f}, {fw - tip * 0.7f - k, fh - mid * 0.55f - in}, {fw - tip, fh - 2 - in});
        p.line({tip, fh - 2 - in}).curve({tip * 0.7f + k, fh - mid * 0.55f - in}, {tip * 0.3f + k, mid * 1.1f}, {1 + k, mid});
        p.curve({tip * 0.3f + k, mid * 0.9f}, {tip * 0.7f + k, mid * 0.55f + in}, {tip, 2 + in}).close();
        return p;
    };
    c.fill(plate(0), gold(1));
    // Covers all but the outer margin of the gold plate; what remains visible of that is the
    // border.
    c.fill(plate(2.6f), plain(mix(ground, {255, 255, 255}, 0.16f), mix(ground, {0, 0, 0}, 0.4f)));
    Path line;
    line.box(tip, 6, fw - 2 * tip, 1).box(tip, fh - 7, fw - 2 * tip, 1);
    c.fill(line, fade(PALE_GOLD, 0.45f));
    for (float x : {tip * 0.62f, fw - tip * 0.62f}) {
        Path jewel;
        jewel.star({x, mid}, 4, fh * 0.13f, fh * 0.07f);
        c.fill(jewel, gold(1, 0.8f));
    }
    return finish(c, {tip + 4, 8, tip + 4, 8});
}

StandIn paintRow(int w, int h, Color ground, bool chosen) {
    Canvas c(w, h);
    float fw = float(w), fh = float(h);
    Path shape, rim;
    shape.box(2, 2, fw - 4, fh - 4, 5);
    c.fill(shape, plain(fade(mix(ground, {255, 255, 255}, chosen ? 0.18f : 0.08f), 0.92f), fade(mix(ground, {0, 0, 0}, 0.25f), 0.92f)));
    rim.ring(1, 1, fw - 2, fh - 2, 6, chosen ? 2.2f : 1.2f);
    c.fill(rim, chosen ? gold(1, 0) : gold(0, 0).faded(0.55f));
    // Low rows go without the corner stars. Where they are drawn, they sit 5 pixels in and reach 5
    // further, so they end at 10, inside the insets of 14 and 12.
    if (fh >= 50) {
        Path corners;
        for (float x : {1.f, fw - 1})
            for (float y : {1.f, fh - 1}) corners.star({x + (x < 2 ? 4 : -4), y + (y < 2 ? 4 : -4)}, 4, 5, 2);
        c.fill(corners, gold(1, 0).faded(chosen ? 1 : 0.7f));
    }
    return finish(c, {14, 12, 14, 12});
}

// The cloth ends in a point at the bottom middle, and `tail` is the height of that point, limited
// by the width so that narrow banners do not become spikes.
StandIn paintBanner(int w, int h, Color cloth) {
    Canvas c(w, h);
    float fw = float(w), fh = float(h), in = fw * 0.1f, tail = std::min(fh * 0.16f, fw * 0.4f);
    Path body, trim, rod;
    body.move({in, 10}).line({fw - in, 10}).line({fw - in, fh - tail}).line({fw / 2, fh - 2}).line({in, fh - tail}).close();
    Finish f = material(cloth, 1, 1);
    f.slope = 0.7f, f.grain = 0.25f;
    c.fill(body, f);
    float t = std::max(2.f, fw * 0.03f);
    trim.move({in, 10}).line({fw - in, 10}).line({fw - in, fh - tail}).line({fw / 2, fh - 2}).line({in, fh - tail}).close();
    // The cut-out follows the cloth at a distance of `t`, but the slanting lower edges rise by 0.6
    // t at the sides and 1.5 t at the point, to keep the trim even there. At a width of 100, t is
    // 3 and these are 1.8 and 4.5.
    trim.hole()
        .move({in + t, 10})
        .line({fw - in - t, 10})
        .line({fw - in - t, fh - tail - t * 0.6f})
        .line({fw / 2, fh - 2 - t * 1.5f})
        .line({in + t, fh - tail - t * 0.6f})
        .close();
    c.fill(trim, gold(1, 0));
    // The rod spans 4 to 11 from the top while the cloth starts at 10, so drawing it last hides
    // the upper edge of the cloth.
    rod.box(1, 4, fw - 2, 7, 3);
    c.fill(rod, gold(2));
    Path knobs;
    knobs.circle({4, 7.5f}, 3.8f).circle({fw - 4, 7.5f}, 3.8f);
    c.fill(knobs, material(VERMILION, 1, 1));
    return finish(c, {fw * 0.3f, tail + 8, fw * 0.3f, 16});
}

StandIn paintButton(int w, int h, Color color, bool pressed) {
    Canvas c(w, h);
    // `n` is the size of the notched corners, 7 at a height of 50 and held between 4 and 9. `sink`
    // moves the whole face down by 1.5 when pressed; each later shape has to add it too, or it
    // would come loose from the plate.
    float fw = float(w), fh = float(h), n = std::clamp(fh * 0.14f, 4.f, 9.f), sink = pressed ? 1.5f : 0;
    auto plate = [&](float in) {
        Path p;
        p.notched(2 + in, 2 + in + sink, fw - 4 - 2 * in, fh - 5 - 2 * in, n);
        return p;
    };
    // A pressed button casts no shadow, which together with the sinking makes it look level with
    // the ground.
    if (!pressed) c.soft(plate(0), 2, {0, 0, 0, 130}, {0, 2});
    c.fill(plate(0), gold(1, 1));
    c.fill(plate(2.2f), Color{32, 18, 10, 210});
    Color face = pressed ? mix(color, {10, 8, 20}, 0.32f) : color;
    Finish f = material(face, 2, 0);
    // The negative slope and relief reverse the shading, so a pressed face looks hollow instead of
    // raised.
    f.slope = pressed ? -0.15f : 0.7f, f.relief = pressed ? -0.4f : 0.5f;
    f.dark = mix(face, {8, 8, 24}, 0.5f), f.light = mix(face, {255, 252, 236}, 0.48f);
    c.fill(plate(3.4f), f);
    Path line, curls;
    // The curls need room beside the caption. On smaller buttons the path stays empty, and so the
    // fill below has nothing to draw.
    if (fw > 100 && fh > 44)
        for (float side : {1.f, -1.f}) {
            // The right-hand curl is the left one mirrored: `side` flips x and the start is
            // measured from the right edge.
            Vec2 at{side > 0 ? 9.f : fw - 9, fh / 2 + sink};
            auto p = [&](float x, float y) { return at + Vec2{side * x, y}; };
            curls.brush({p(0, -2), p(8, -7), p(14, -1), p(9, 3), p(7, -1)}, 1, 1.8f, 1)
                .brush({p(0, 3), p(6, 9), p(15, 7), p(20, 1)}, 1, 1.8f, 0.5f);
        }
    c.fill(curls, fade(PALE_GOLD, pressed ? 0.2f : 0.42f));
    line.notched(7, 7 + sink, fw - 14, fh - 15, n).hole().notched(7.9f, 7.9f + sink, fw - 15.8f, fh - 16.8f, n);
    c.fill(line, fade(PALE_GOLD, pressed ? 0.25f : 0.4f));
    // At most 30% of the width goes to each side, so at least 40% is left between the insets
    // however narrow the button is.
    float side = std::min(fw * 0.3f, n + 22);
    return finish(c, {side, fh * 0.3f, side, fh * 0.3f});
}

StandIn paintTab(int w, int h, bool chosen, bool upright) {
    Canvas c(w, h);
    float fw = float(w), fh = float(h);
    // One side is left square and runs to the edge of the canvas: the right one when upright,
    // otherwise the bottom. As the inner plate reaches that edge too, no border shows there, and
    // the tab can join what it stands against.
    auto plate = [&](float in) {
        Path p;
        // The radius shrinks with the inset so that the inner corners follow the outer ones.
        float r = std::min(12.f, std::min(fw, fh) * 0.25f) - in * 0.5f;
        if (upright)
            p.move({fw, 1 + in})
                .line({2 + in + r, 1 + in})
                .bend({2 + in, 1 + in}, {2 + in, 1 + in + r})
                .line({2 + in, fh - 1 - in - r})
                .bend({2 + in, fh - 1 - in}, {2 + in + r, fh - 1 - in})
                .line({fw, fh - 1 - in});
        else
            p.move({2 + in, fh})
                .line({2 + in, 2 + in + r})
                .bend({2 + in, 2 + in}, {2 + in + r, 2 + in})
                .line({fw - 2 - in - r, 2 + in})
                .bend({fw - 2 - in, 2 + in}, {fw - 2 - in, 2 + in + r})
                .line({fw - 2 - in, fh});
        return p.close();
    };
    Color face = chosen ? Color{206, 142, 58} : Color{34, 54, 80};
    c.fill(plate(0), chosen ? gold(1, 1) : material({104, 116, 134}, 1, 1));
    Finish f = material(face, 2, 0);
    f.slope = 0.8f, f.relief = 0.35f;
    f.dark = mix(face, {20, 10, 20}, 0.55f), f.light = mix(face, {255, 244, 214}, chosen ? 0.55f : 0.22f);
    c.fill(plate(2.2f), f);
    Path mark;
    // The mark of the chosen tab sits near the closed side, opposite the open one.
    float y = upright ? fh / 2 : fh * 0.16f, x = upright ? fw * 0.1f : fw / 2;
    if (chosen) {
        mark.star({x, y}, 4, 5, 2);
        c.fill(mark, Color{255, 246, 214, 220});
    }
    return finish(c, {std::min(24.f, fw * 0.3f), std::min(20.f, fh * 0.3f), std::min(24.f, fw * 0.3f), std::min(20.f, fh * 0.3f)});
}

// The sign is drawn at its natural size when the radius is 38. The face then has a radius of 29.4,
// against a reach of about 18 for the signs.
StandIn paintRound(int w, int h, Color color, std::string_view sign) {
    Canvas c(w, h);
    float r = std::min(w, h) / 2.f;
    Vec2 m{w / 2.f, h / 2.f};
    Path rim, face, cut;
    rim.circle(m, r - 2);
    c.soft(rim, 1, {0, 0, 0, 130}, {0, 1});
    c.fill(rim, gold(2, 1));
    face.circle(m, r * 0.8f - 1);
    Finish f = material(color, 2, 1);
    f.slope = 0.7f;
    c.fill(face, f);
    Path glyph;
    glyph.add(signPath(sign), {m, r / 38});
    Finish g = material({255, 240, 206}, 1, 1);
    c.fill(glyph, g);
    return finish(c);
}

// `strength` says how far the colour shows. At 0 the ground and rim keep their fixed tones and the
// corners are left out, so `color` makes no difference.
StandIn paintSlot(int w, int h, Color color, float strength) {
    Canvas c(w, h);
    float fw = float(w), fh = float(h), r = rounding(fw, fh) * 0.7f;
    Path outer, ground;
    outer.box(1, 1, fw - 2, fh - 2, r);
    c.fill(outer, Color{6, 9, 16, 235});
    ground.box(4, 4, fw - 8, fh - 8, r * 0.6f);
    for (int y = 4; y < h - 4; ++y)
        for (int x = 4; x < w - 4; ++x) {
            // Squared distance from a point a little below the middle, which places the glow
            // there. At the middle of the lower edge d is about 0.37, still fairly bright; in the
            // upper corners it passes 1 and is cut off.
            float dx = (x + 0.5f) / fw - 0.5f, dy = (y + 0.5f) / fh - 0.62f, d = std::min(1.f, (dx * dx + dy * dy) * 2.6f);
            Color deep = mix({12, 18, 30}, color, 0.16f * strength), bright = mix({40, 58, 82}, color, 0.62f * strength);
            // Noise read twice as densely down as across gives flat streaks, which shift the
            // border between bright and deep.
            float silk = (cloud(x * 1.2f, y * 2.4f) - 0.5f) * 0.3f;
            c.at(x, y).over(mix(bright, deep, std::clamp(d + silk, 0.f, 1.f)), 1);
        }
    Path rim, line;
    rim.ring(1.5f, 1.5f, fw - 3, fh - 3, r, 2.8f);
    Finish f = material(mix({176, 140, 84}, color, strength), 1, 1);
    f.relief = 0.9f;
    c.fill(rim, f);
    line.ring(5.5f, 5.5f, fw - 11, fh - 11, r * 0.4f, 0.9f);
    c.fill(line, fade(mix(GOLD, color, strength), 0.35f));
    if (strength > 0) {
        Path corners;
        // The corner pieces reach 2 + 0.15 of the width inwards. At 64 wide that is 11.6, inside
        // the insets of 16.
        float k = fw * 0.15f;
        for (float x : {2.f, fw - 2})
            for (float y : {2.f, fh - 2}) {
                float sx = x < 3 ? 1.f : -1.f, sy = y < 3 ? 1.f : -1.f;
                corners.polygon({{x, y}, {x + sx * k, y}, {x + sx * k * 0.55f, y + sy * k * 0.3f}, {x + sx * k * 0.3f, y + sy * k * 0.55f},
                    {x, y + sy * k}});
            }
        Finish bright = material(mix(color, {255, 255, 255}, 0.25f), 1, 0.8f);
        c.fill(corners, bright);
    }
    return finish(c, all(fw * 0.25f));
}

StandIn paintMedallion(int w, int h, Color color) {
    Canvas c(w, h);
    Vec2 m{w / 2.f, h / 2.f};
    float r = std::min(w, h) / 2.f;
    Path rim, ground, line;
    rim.circle(m, r - 1.5f).hole().circle(m, r * 0.87f);
    // Slightly larger than the hole in the rim, 0.9 against 0.87 of the radius, so no gap opens
    // between them. The rim is filled afterwards and covers the overlap.
    ground.circle(m, r * 0.9f);
    c.fill(ground, plain(mix(color, {10, 14, 24}, 0.45f), mix(color, {8, 10, 18}, 0.8f)));
    c.fill(rim, gold(1, 1));
    line.circle(m, r * 0.8f).hole().circle(m, r * 0.8f - 1);
    c.fill(line, fade(GOLD, 0.4f));
    Path studs;
    // The step of 1.5708 is a quarter turn and the start of 0.7854 an eighth, so the studs sit on
    // the diagonals, on the rim.
    for (int i = 0; i < 4; ++i)
        studs.circle(m + Vec2{std::cos(i * 1.5708f + 0.7854f), std::sin(i * 1.5708f + 0.7854f)} * (r * 0.92f), std::max(1.4f, r * 0.07f));
    c.fill(studs, gold(1, 0.8f));
    return finish(c);
}

// Only the frame is painted and the middle stays clear, so that whatever it surrounds can be seen
// through it.
StandIn paintChoice(int w, int h) {
    Canvas c(w, h);
    float fw = float(w), fh = float(h), k = std::min(fw, fh) * 0.26f;
    Path haze, line, corners;
    haze.ring(5, 5, fw - 10, fh - 10, 7, 4);
    c.soft(haze, 3, {255, 196, 84, 235});
    line.ring(6, 6, fw - 12, fh - 12, 6, 2);
    c.fill(line, Color{255, 240, 190, 255});
    for (float x : {4.f, fw - 4})
        for (float y : {4.f, fh - 4}) {
            float sx = x < 5 ? 1.f : -1.f, sy = y < 5 ? 1.f : -1.f;
            corners.polygon({{x, y}, {x + sx * k, y}, {x + sx * k * 0.8f, y + sy * 4}, {x + sx * 4, y + sy * 4},
                {x + sx * 4, y + sy * k * 0.8f}, {x, y + sy * k}});
        }
    c.fill(corners, gold(1, 1));
    return finish(c, {fw / 3, fh / 3, fw / 3, fh / 3});
}

StandIn paintCheck(int w, int h, bool ticked) {
    Canvas c(w, h);
    float fw = float(w), fh = float(h);
    // The ticked piece holds the tick alone, without box or rim. It has to lie over the unticked
    // one for both to be seen.
    if (ticked) {
        Path tick;
        tick.add(signPath("check"), {{fw / 2, fh / 2}, std::min(fw, fh) / 40});
        Finish f = material({120, 226, 120}, 1, 1.2f);
        c.fill(tick, f);
        return finish(c);
    }
    Path box, rim;
    box.box(1, 1, fw - 2, fh - 2, 5);
    c.fill(box, plain({14, 24, 40}, {34, 54, 80}));
    rim.ring(1, 1, fw - 2, fh - 2, 5, 2.4f);
    c.fill(rim, gold(1, 0.8f));
    return finish(c, all(8));
}

// The ends are half circles with a radius of half the height. The insets take 2 (r + 2), that is
// the height plus 4, so the width must be greater than that to leave anything between them.
StandIn paintTrough(int w, int h) {
    Canvas c(w, h);
    float fw = float(w), fh = float(h), r = fh / 2;
    Path rim, ground;
    rim.box(0.5f, 0.5f, fw - 1, fh - 1, r);
    c.fill(rim, gold(1, 0));
    ground.box(2.2f, 2.2f, fw - 4.4f, fh - 4.4f, r);
    c.fill(ground, plain({6, 9, 16}, {36, 50, 70}));
    return finish(c, {r + 2, r * 0.9f, r + 2, r * 0.9f});
}

// Shares its rounding with paintTrough. A change to the radius of one should be made in the other,
// or a filling would no longer follow the ends of its trough.
StandIn paintFilling(int w, int h, Color color) {
    Canvas c(w, h);
    float fw = float(w), fh = float(h), r = fh / 2;
    Path shape, sheen;
    shape.box(0.5f, 0.5f, fw - 1, fh - 1, r);
    Finish f = plain(mix(color, {255, 255, 255}, 0.35f), mix(color, {30, 8, 20}, 0.45f));
    c.fill(shape, f);
    sheen.box(r * 0.7f, fh * 0.16f, fw - r * 1.4f, fh * 0.26f, fh * 0.13f);
    c.fill(sheen, Color{255, 255, 255, 110});
    return finish(c, {r + 1, r * 0.9f, r + 1, r * 0.9f});
}

// The code stretches bubbles around the middle third, so the tail keeps its place there or at the left edge.
StandIn paintBubble(int w, int h, bool tailAbove, Color ground) {
    Canvas c(w, h);
    float fw = float(w), fh = float(h);
    // The tail overlaps the box by one pixel, so no seam shows between them. Its tip draws in
    // faster than the box, 1.6 or 1.8 times the inset, which leaves gold visible around the point.
    auto shape = [&](float in) {
        Path p;
        if (tailAbove) {
            p.box(2 + in, fh * 0.2f + in, fw - 4 - 2 * in, fh * 0.8f - 2 - 2 * in, 4);
            p.polygon(
                {{fw * 0.5f, 1 + in * 1.6f}, {fw * 0.6f - in * 0.6f, fh * 0.2f + in + 1}, {fw * 0.4f + in * 0.6f, fh * 0.2f + in + 1}});
        } else {
            p.box(13 + in, 1 + in, fw - 14 - 2 * in, fh - 2 - 2 * in, 4);
            p.polygon({{1 + in * 1.8f, fh / 2}, {14 + in, fh * 0.3f + in * 0.4f}, {14 + in, fh * 0.7f - in * 0.4f}});
        }
        return p;
    };
    c.fill(shape(0), gold(0, 0.8f));
    c.fill(shape(1.5f), plain(mix(ground, {255, 255, 255}, 0.12f), mix(ground, {0, 0, 0}, 0.25f)));
    return finish(c, {fw / 3, 3, fw / 3, 3});
}

// A chat bubble whose tail hangs at the upper right corner.
StandIn paintSpeech(int w, int h, Color ground) {
    Canvas c(w, h);
    float fw = float(w), fh = float(h);
    // The tail keeps a fixed place, from 12 to 28 below the top with its tip at 18, whatever the
    // height of the bubble.
    auto shape = [&](float in) {
        Path p;
        p.box(1 + in, 1 + in, fw - 12 - 2 * in, fh - 2 - 2 * in, 9);
        p.polygon({{fw - 14 - in, 12 + in}, {fw - 1 - in * 2, 18}, {fw - 14 - in, 28 - in}});
        return p;
    };
    c.fill(shape(0), gold(0, 0.8f));
    c.fill(shape(1.4f), plain(mix(ground, {255, 255, 255}, 0.14f), mix(ground, {0, 0, 0}, 0.22f)));
    // The larger third value, 26, takes in the tail on the right. The 36 above and below is
    // reached from a height of 90 on; lower bubbles use 40% of their height.
    return finish(c, {14, std::min(36.f, fh * 0.4f), 26, std::min(36.f, fh * 0.4f)});
}

StandIn paintDot(int w, int h, Color color) {
    Canvas c(w, h);
    float r = std::min(w, h) / 2.f;
    Vec2 m{w / 2.f, h / 2.f};
    Path rim, face, gleam;
    rim.circle(m, r - 1);
    c.fill(rim, material({255, 232, 196}, 1, 0.8f));
    face.circle(m, r * 0.78f);
    Finish f = material(color, 2, 0);
    f.slope = 0.8f;
    c.fill(face, f);
    gleam.ellipse(m - Vec2{r * 0.2f, r * 0.34f}, r * 0.34f, r * 0.18f, -20);
    c.fill(gleam, Color{255, 255, 255, 150});
    return finish(c);
}

StandIn paintSign(int w, int h, std::string_view sign, Color color) {
    Canvas c(w, h);
    Path p;
    // The signs reach about 18 from their centre, and strokes add half their width, so 42 units
    // across hold them with little to spare.
    float scale = std::min(w, h) / 42.f;
    p.add(signPath(sign), {{w / 2.f, h / 2.f}, scale});
    // Bevel and edge grow with the sign within limits. At 42 pixels they are 2.5 and 1.6; at 84
    // they are 5 and 3, the edge being capped; at 21 the edge is held at 1.
    Finish f = material(color, std::max(1.f, 2.5f * scale), std::clamp(1.6f * scale, 1.f, 3.f));
    f.slope = 0.8f, f.relief = 0.8f;
    c.fill(p, f);
    return finish(c);
}

StandIn paintStamp(int w, int h, Color color, std::string_view sign) {
    Canvas c(w, h);
    float fw = float(w), fh = float(h);
    Path ring, mark;
    ring.ring(3, 3, fw - 6, fh - 6, 7, 3.4f);
    ring.ring(9, 9, fw - 18, fh - 18, 4, 1.2f);
    mark.add(signPath(sign), {{fw / 2, fh / 2}, fh / 62});
    c.fill(ring, color);
    c.fill(mark, fade(color, 0.5f));  // faint, for words may be written over it
    for (int y = 0; y < h; ++y)  // the ink has not taken everywhere
        for (int x = 0; x < w; ++x) {
            Pixel& p = c.at(x, y);
            // The lower bound of 0.35 keeps the worn places legible.
            float k = std::clamp(cloud(x * 3.1f, y * 3.1f) * 5 - 1.2f, 0.35f, 1.f);
            // Works on the finished pixels, so it must come after every fill. Colour and alpha
            // shrink by the same factor, which thins the ink without changing its tint.
            p = {p.r * k, p.g * k, p.b * k, p.a * k};
        }
    return finish(c);
}

StandIn paintPlaque(int w, int h, Color color) {
    Canvas c(w, h);
    float fw = float(w), fh = float(h);
    for (int y = 0; y < h; ++y)
        for (int x = 0; x < w; ++x) {
            // `u` and `v` run from 0 in the middle to 1 at the edges. Across, the colour is full
            // up to u = 0.55 and then fades; up and down, it is full up to about v = 0.61.
            float u = std::abs((x + 0.5f) / fw * 2 - 1), v = std::abs((y + 0.5f) / fh * 2 - 1);
            float s = std::clamp((1 - u) * 2.2f, 0.f, 1.f) * std::clamp((1 - v * v) * 1.6f, 0.f, 1.f);
            // Noise read seven times as densely down as across gives long level streaks like those
            // of a brush.
            float brush = std::clamp(cloud(x * 0.5f, y * 3.5f) * 2.2f - 0.2f, 0.3f, 1.f);
            c.at(x, y).over(mix(color, {20, 8, 16}, v * 0.4f), s * brush * 0.85f);
        }
    Path ends;
    float k = fh * 0.16f;
    // Only a plaque more than twice as wide as high has room for the stars at its ends.
    if (fw > fh * 2) ends.star({fw * 0.08f + k, fh / 2}, 4, k, k * 0.4f).star({fw * 0.92f - k, fh / 2}, 4, k, k * 0.4f);
    c.fill(ends, gold(1, 0.8f));
    return finish(c);
}

StandIn paintFlourish(int w, int h, Color color) {
    Canvas c(w, h);
    float fw = float(w), fh = float(h), m = fh / 2;
    Path p;
    // Two designs: a long strip, such as 200 by 20, becomes a symmetrical divider with a star in
    // the middle; anything stouter, such as 60 by 30, becomes a pair of curls growing from a stem
    // at the right.
    if (fw > fh * 4) {
        p.brush({{1, m}, {fw * 0.42f, m}}, 0.4f, 1.2f, 2).brush({{fw - 1, m}, {fw * 0.58f, m}}, 0.4f, 1.2f, 2);
        p.star({fw / 2, m}, 4, m * 0.9f, m * 0.4f).circle({fw * 0.44f, m}, m * 0.3f).circle({fw * 0.56f, m}, m * 0.3f);
    } else {
        float t = fh * 0.12f;
        p.brush({{fw * 0.98f, m}, {fw * 0.6f, m}, {fw * 0.28f, fh * 0.16f}, {fw * 0.1f, fh * 0.42f}, {fw * 0.3f, fh * 0.55f}}, 0.8f,
            t * 1.6f, t);
        p.brush({{fw * 0.98f, m}, {fw * 0.62f, fh * 0.66f}, {fw * 0.36f, fh * 0.9f}, {fw * 0.14f, fh * 0.78f}}, 0.8f, t * 1.3f, t * 0.6f);
        p.circle({fw * 0.9f, m}, t);
    }
    c.fill(p, material(color, 1, 0.8f));
    return finish(c);
}

StandIn paintShadow(int w, int h) {
    Canvas c(w, h);
    for (int y = 0; y < h; ++y)
        for (int x = 0; x < w; ++x) {
            // `d` is 1 in the middle and 0 on the ellipse that touches the edges. The darkness
            // stays at its full half out to about 58% of the way and then fades, and the corners
            // remain clear.
            float dx = (x + 0.5f) / w * 2 - 1, dy = (y + 0.5f) / h * 2 - 1, d = 1 - dx * dx - dy * dy;
            if (d > 0) c.at(x, y).over({4, 6, 14}, std::min(1.f, d * 1.5f) * 0.5f);
        }
    return finish(c);
}

StandIn paintWarning(int w, int h) {
    Canvas c(w, h);
    for (int y = 0; y < h; ++y)
        for (int x = 0; x < w; ++x) {
            // Distance from the nearest edge, counted in thirds of the canvas, so the middle third
            // is free of red. The insets are the same thirds, which keeps the glow out of the
            // stretch between them.
            float dx = std::min(x, w - 1 - x) / (w / 3.f), dy = std::min(y, h - 1 - y) / (h / 3.f);
            float k = std::max(0.f, 1 - std::min(1.f, dx)), l = std::max(0.f, 1 - std::min(1.f, dy));
            // The shares of both directions add up in the corners, so they are capped at 1 before
            // the strength is applied. Halfway into the left third, clear of top and bottom, it is
            // 0.25 x 0.75, about 0.19.
            c.at(x, y).over({220, 24, 16}, std::min(1.f, k * k + l * l) * 0.75f);
        }
    return finish(c, {w / 3.f, h / 3.f, w / 3.f, h / 3.f});
}

// The outlines are centred on zero with y pointing down and reach about 17 units each way. Callers
// divide their size by constants that rely on this, so a larger sign would run over its ground in
// each of them.
Path signPath(std::string_view sign) {
    Path p;
    auto bar = [&p](std::vector<Vec2> points, float width = 6) { p.brush(points, width, width, width); };
    // Draws each segment as a stroke of its own, which keeps the bends sharp, while bar passes all
    // points to one stroke. The condition i + 1 < size also copes with an empty list, where size -
    // 1 would wrap around.
    auto corner = [&](std::vector<Vec2> points, float width = 6) {
        for (size_t i = 0; i + 1 < points.size(); ++i) bar({points[i], points[i + 1]}, width);
    };
    auto arrow = [&](float dx, float dy) {
        // Turns an arrow drawn to the right into the given direction. For up, (0, -1), the tip
        // at(17, 0) becomes (0, -17). The direction must have length 1, or the arrow would change
        // size.
        auto at = [&](float along, float side) { return Vec2{dx * along - dy * side, dy * along + dx * side}; };
        p.polygon({at(17, 0), at(-1, 17), at(-1, 7), at(-17, 7), at(-17, -7), at(-1, -7), at(-1, -17)});
    };
    // Names are compared exactly, capitals included. Several branches draw more than one stroke
    // without braces by joining the calls with commas; a semicolon there would end the branch and
    // break the chain.
    if (sign == "close") bar({{-11, -11}, {11, 11}}, 7), bar({{11, -11}, {-11, 11}}, 7);
    else if (sign == "plus") bar({{-13, 0}, {13, 0}}, 7), bar({{0, -13}, {0, 13}}, 7);
    else if (sign == "minus") bar({{-13, 0}, {13, 0}}, 7);
    else if (sign == "check") corner({{-14, 1}, {-4, 12}, {15, -12}}, 7);
    else if (sign == "right") arrow(1, 0);
    else if (sign == "left") arrow(-1, 0);
    else if (sign == "up") arrow(0, -1);
    else if (sign == "down") arrow(0, 1);
    else if (sign == "back") bar({{12, 12}, {15, -2}, {4, -9}, {-8, -8}}, 6), p.polygon({{-18, -8}, {-5, -18}, {-5, 2}});
    else if (sign == "?") bar({{-9, -8}, {-6, -15}, {3, -16}, {9, -9}, {5, -2}, {0, 3}, {0, 7}}, 6), p.circle({0, 15}, 3.6f);
    else if (sign == "!") p.polygon({{-4.5f, -17}, {4.5f, -17}, {2.6f, 7}, {-2.6f, 7}}).circle({0, 14}, 3.8f);
    else if (sign == "i") p.circle({0, -13}, 3.8f), bar({{0, -4}, {0, 15}}, 6);
    else if (sign == "A") corner({{-12, 16}, {0, -16}, {12, 16}}), bar({{-7, 6}, {7, 6}}, 5);
    else if (sign == "B")
        corner({{-10, -16}, {-10, 16}}), bar({{-10, -16}, {4, -15}, {8, -8}, {3, -1}, {-8, 0}}),
            bar({{-8, 0}, {6, 1}, {11, 8}, {6, 15}, {-10, 16}});
    else if (sign == "C") bar({{12, -10}, {4, -16}, {-7, -13}, {-12, 0}, {-7, 13}, {4, 16}, {12, 10}});
    else if (sign == "D") corner({{-10, -16}, {-10, 16}}), bar({{-10, -16}, {3, -15}, {12, -5}, {12, 5}, {3, 15}, {-10, 16}});
    else if (sign == "S") bar({{11, -11}, {4, -16}, {-6, -15}, {-10, -8}, {-5, -2}, {5, 2}, {10, 8}, {6, 15}, {-4, 16}, {-11, 11}});
    else if (sign == "0") bar({{0, -16}, {-9, -10}, {-10, 0}, {-9, 10}, {0, 16}, {9, 10}, {10, 0}, {9, -10}, {0, -16}});
    else if (sign == "1") corner({{-7, -9}, {1, -16}, {1, 16}}), bar({{-7, 16}, {9, 16}}, 5);
    else if (sign == "2") bar({{-9, -9}, {-4, -16}, {5, -16}, {9, -9}, {5, 0}, {-9, 15}}), bar({{-9, 15}, {10, 15}});
    else if (sign == "3") bar({{-9, -12}, {-1, -16}, {8, -12}, {7, -4}, {-1, -1}}), bar({{-1, -1}, {8, 2}, {9, 11}, {0, 16}, {-10, 12}});
    else if (sign == "4") corner({{4, 16}, {4, -16}, {-11, 7}, {11, 7}});
    else if (sign == "5") corner({{9, -16}, {-7, -16}, {-8, -2}}), bar({{-8, -2}, {2, -4}, {10, 3}, {8, 13}, {-1, 16}, {-10, 12}});
    else if (sign == "6") bar({{7, -15}, {-5, -9}, {-10, 4}, {-6, 14}, {3, 16}, {10, 9}, {7, 1}, {-1, -1}, {-9, 5}});
    else if (sign == "7") corner({{-10, -16}, {10, -16}, {-3, 16}});
    else if (sign == "8") bar({{0, -1}, {-8, -7}, {-5, -15}, {5, -15}, {8, -7}, {0, -1}, {-10, 7}, {-6, 15}, {6, 15}, {10, 7}, {0, -1}});
    else if (sign == "9") bar({{-7, 15}, {5, 9}, {10, -4}, {6, -14}, {-3, -16}, {-10, -9}, {-7, -1}, {1, 1}, {9, -5}});
    else if (sign == "vs")
        corner({{-18, -13}, {-10, 13}, {-3, -13}}, 5), bar({{17, -9}, {11, -13}, {4, -10}, {6, -2}, {14, 1}, {16, 9}, {9, 13}, {3, 9}}, 5);
    else p.star({0, 0}, 4, 17, 6);
    // A name that matches no branch has become a four-pointed star by now, so a caller gets
    // something to draw even for a sign unknown here.
    return p;
}

}  // namespace art
