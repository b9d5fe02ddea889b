// Effects without pictures: each a few lights that turn, grow and fade.
#include <algorithm>
#include <cmath>
#include <iterator>

#include "core/figure/FrameStandIns.h"
#include "engine/draw/Lights.h"

namespace FrameStandIns {

namespace {

// A full turn in radians. Angles given to around() are in radians, while the turn of a light is in
// degrees.
constexpr float kTurn = 6.2831853f;
constexpr Color kGold{255, 206, 96}, kRed{255, 84, 60}, kBlue{96, 180, 255}, kGreen{120, 240, 130}, kViolet{200, 120, 255},
    kOrange{255, 150, 60}, kPale{235, 240, 255}, kPink{255, 140, 190}, kWhite{255, 255, 255};

// What a recipe draws with. Places are counted from the middle of the effect.
struct Brush {
    Mesh& mesh;
    Vec2 middle;
    Size size;
    Color color;
    float phase, time;  // 0 to 1 through the play; seconds since its start
    int id;
    bool grey;

    // Recipes may let alpha or size run down to zero or below, since such lights are dropped here.
    // A tint with alpha 0 means the effect's own colour; otherwise only its red, green and blue
    // count, because alpha is overwritten.
    void put(Light light, Vec2 at, Size of, float alpha, float turn = 0, Color tint = {0, 0, 0, 0}, Blend blend = Blend::Add) const {
        if (alpha <= 0.004f || of.width <= 0 || of.height <= 0) return;
        Color c = tint.a ? tint : color;
        // The weights add up to 256, so the shift brings the sum back to 0 to 255. Red 255, 84, 60
        // gives 33999 >> 8 = 132.
        if (grey) c.r = c.g = c.b = static_cast<uint8_t>((c.r * 77 + c.g * 151 + c.b * 28) >> 8);
        // Capped because recipes pass more than 1 to hold a light at full strength for a while:
        // gone * 1.3 stays full until gone falls below about 0.77.
        c.a = static_cast<uint8_t>(std::min(alpha, 1.0f) * 255);
        addLight(mesh, light, {middle + at, of, turn, c, blend});
    }
    void dot(Light light, Vec2 at, float side, float alpha, float turn = 0, Color tint = {0, 0, 0, 0}) const {
        put(light, at, {side, side}, alpha, turn, tint);
    }
    // Lying on the ground: a circle seen from the side.
    void flat(Light light, float side, float alpha, float turn, Vec2 at = {}, float squeeze = 0.48f) const {
        // The unit square serves twice: shifted by half it is the shape to turn, and as it stands
        // it goes to fan() along with the points.
        constexpr Vec2 corners[4] = {{0, 0}, {1, 0}, {1, 1}, {0, 1}};
        const float cos = std::cos(turn * kTurn / 360), sin = std::sin(turn * kTurn / 360);
        Vec2 points[4];
        for (int i = 0; i < 4; ++i) {
            const Vec2 p{(corners[i].x - 0.5f) * side, (corners[i].y - 0.5f) * side};
            // Turned first and squeezed after, so the picture spins within a resting ellipse. The
            // other way round the ellipse itself would swing. Unturned, a side of 100 becomes 100
            // wide and 48 high.
            points[i] = middle + at + Vec2{p.x * cos - p.y * sin, (p.x * sin + p.y * cos) * squeeze};
        }
        Color c = color;
        if (grey) c.r = c.g = c.b = static_cast<uint8_t>((c.r * 77 + c.g * 151 + c.b * 28) >> 8);
        // Clamped at both ends, as there is no early return for negative alpha here.
        c.a = static_cast<uint8_t>(std::clamp(alpha, 0.0f, 1.0f) * 255);
        mesh.fan(lightPicture(light), points, corners, 4, c, Blend::Add);
    }
    // A sine moved into 0 to 1, with pace in beats per second and shift in whole beats. With no
    // shift it starts at 0.5.
    float beat(float pace = 1, float shift = 0) const { return 0.5f + 0.5f * std::sin((time * pace + shift) * kTurn); }
    // With pace 0.5 and shift 0.25, three seconds give 1.75 and so 0.75. Shifts of i / n space n
    // members evenly; it relies on time not being negative, as fmod keeps the sign.
    float own(float pace, float shift) const { return std::fmod(time * pace + shift, 1.0f); }  // the way of one of a stream, 0 to 1
    // The same number for the same one, 0 to 1.
    static float chance(int i, int which = 0) {
        // A multiplying hash whose upper bits are folded into the lower 16. It keeps no state, so
        // a spark has the same place in each frame instead of jittering. Both 0 and 1 can come
        // out.
        uint32_t h = static_cast<uint32_t>(i * 97 + which * 31 + 7) * 2654435761u;
        return static_cast<float>((h ^ h >> 15) & 0xffff) / 65535;
    }
};

Vec2 around(float angle, float rx, float ry) { return {std::cos(angle) * rx, std::sin(angle) * ry}; }
// Half a sine wave: nothing at both ends, 1 in the middle. The clamp makes values outside 0 to 1
// count as an end, so a recipe can start a light late or end it early by scaling the phase.
float arch(float t) { return std::sin(std::clamp(t, 0.0f, 1.0f) * kTurn / 2); }

// --- Played once

void burst(const Brush& b) {
    // The square root makes growth quick at first and slow later: at a quarter of the play the
    // burst is already half way out.
    const float side = std::min(b.size.width, b.size.height), out = std::sqrt(b.phase), gone = 1 - b.phase;
    b.dot(Light::Ray, {}, side * (0.6f + 0.5f * out), gone * 0.9f, b.phase * 50);
    b.dot(Light::Soft, {}, side * (0.9f - 0.5f * b.phase), gone * gone, 0, kWhite);
    b.dot(Light::Ring, {}, side * (0.2f + 0.85f * out), gone * 0.9f);
    for (int i = 0; i < 12; ++i) {
        // The effect's id picks the distances, so bursts with different ids scatter their sparks
        // differently.
        const float far = side * (0.12f + out * (0.26f + 0.2f * Brush::chance(i, b.id)));
        b.dot(Light::Spark, around(static_cast<float>(i) * kTurn / 12 + 0.4f * Brush::chance(i, 3), far, far), side * 0.2f * gone,
            gone * 1.3f);
    }
}

void firework(const Brush& b) {  // rises, and bursts into flowers
    constexpr float kRise = 0.3f;
    // After the rise, t runs from 0 to 1 over the remaining 0.7 of the play; phase 0.65 gives 0.5.
    const float top = b.size.height * 0.22f, t = std::max(b.phase - kRise, 0.0f) / (1 - kRise), out = std::sqrt(t), gone = 1 - t;
    if (b.phase < kRise) {
        const float way = b.phase / kRise;
        // At way 0 the heights cancel to the bottom edge, at way 1 they leave top. With a height
        // of 420 the light climbs from -210 to 92.4, where the flowers open.
        b.put(Light::Soft, {0, (way - 1) * (top + b.size.height * 0.5f) + top}, {b.size.width * 0.05f, b.size.height * 0.2f}, 1, 0, kWhite);
        return;
    }
    b.dot(Light::Soft, {0, top}, b.size.width * 0.5f * gone, gone * gone, 0, kWhite);
    for (int i = 0; i < 48; ++i) {
        // The 48 sparks form three shells of 16: white inside, gold in the middle, the effect's
        // colour outside.
        const float far = b.size.width * (i % 3 == 0 ? 0.18f : i % 3 == 1 ? 0.32f : 0.46f) * out;
        // The drop grows with t squared, as under gravity, up to 0.16 of the height.
        const Vec2 at = around(static_cast<float>(i) * kTurn / 48 + 0.3f * Brush::chance(i, b.id), far, far) +
            Vec2{0, top - t * t * b.size.height * 0.16f};
        b.dot(Light::Spark, at, b.size.width * 0.09f * (0.4f + gone), gone * 1.4f, 0, i % 3 == 0 ? kWhite : i % 3 == 1 ? kGold : b.color);
    }
}

void flash(const Brush& b) {  // a shine that runs over an icon
    // The middle of the beam runs from -0.6 to 0.6 of the width once scaled by 0.8 below. On a
    // width of 180 that is -108 to 108, so it enters and leaves beyond the edges at 90, and arch()
    // fades it there.
    const float way = (b.phase * 1.5f - 0.25f) * b.size.width - b.size.width / 2, seen = arch(b.phase);
    b.put(Light::Beam, {way * 0.8f, 0}, {b.size.width * 0.42f, b.size.height * 1.05f}, seen * 0.9f, -24, kWhite);
    // This spark lives from phase 0.375 to 1, the next from 0.125 to 0.75. Outside those spans
    // arch() gives no size, and put() drops them.
    b.dot(Light::Spark, {b.size.width * 0.26f, b.size.height * 0.26f}, b.size.width * 0.5f * arch(b.phase * 1.6f - 0.6f), 1);
    b.dot(Light::Spark, {-b.size.width * 0.28f, -b.size.height * 0.2f}, b.size.width * 0.36f * arch(b.phase * 1.6f - 0.2f), 1);
}

void dust(const Brush& b) {
    const float out = std::sqrt(b.phase), gone = 1 - b.phase;
    for (int i = 0; i < 9; ++i) {
        const float side = b.size.height * (0.35f + 0.45f * out + 0.2f * Brush::chance(i));
        // Drawn with normal blending so that the smoke covers what is behind it; added light would
        // only brighten it.
        b.put(Light::Smoke,
            around(static_cast<float>(i) * kTurn / 9, b.size.width * (0.12f + 0.28f * out), b.size.height * (0.08f + 0.16f * out)) +
                Vec2{0, b.phase * 8},
            {side, side * 0.8f}, gone * 0.85f, static_cast<float>(i * 40), b.color, Blend::Normal);
    }
    b.flat(Light::Ring, b.size.width * (0.3f + 0.8f * out), gone * 0.5f, 0, {0, -b.size.height * 0.1f}, 0.36f);
}

void puff(const Brush& b) {  // a cloud out of which somebody steps
    const float out = std::sqrt(b.phase), gone = 1 - b.phase;
    for (int i = 0; i < 14; ++i) {
        // Odd clouds go far out and even ones stay near, which fills the middle as well as the
        // rim.
        const float side = b.size.width * (0.3f + 0.25f * out), far = (i % 2 ? 0.34f : 0.18f) * out;
        // Steps of 2.4 radians are about 137.5 degrees, close to the golden angle, so the clouds
        // spread without lining up in spokes.
        b.put(Light::Smoke, around(static_cast<float>(i) * 2.4f, b.size.width * far, b.size.height * far) + Vec2{0, b.phase * 14},
            {side, side}, gone * 1.1f, static_cast<float>(i * 50) + b.phase * 40, i % 3 ? kPale : b.color, Blend::Normal);
    }
    b.dot(Light::Ray, {}, b.size.width * (0.7f + 0.4f * out), gone * gone * 0.9f, b.phase * 40);
}

void tapped(const Brush& b) {  // an arrow of light comes down where a finger was
    const float gone = 1 - b.phase, in = 1 - b.phase * 0.7f;
    // One ring opens from 0.35 to the full width while the next closes from 0.8 to 0.24 of it.
    b.flat(Light::Ring, b.size.width * (0.35f + 0.65f * std::sqrt(b.phase)), gone, 0);
    b.flat(Light::Ring, b.size.width * 0.8f * in, gone * 0.9f, 0);
    for (int i = 0; i < 4; ++i)
        b.dot(Light::Spark, around(static_cast<float>(i) * kTurn / 4 + b.phase * 2, b.size.width * 0.4f * in, b.size.width * 0.2f * in),
            b.size.width * 0.26f, gone);
    b.put(Light::Soft, {0, b.size.height * 0.2f * in}, {b.size.width * 0.24f, b.size.height * 1.2f}, gone * 0.8f);
}

void slash(const Brush& b) {
    // The stroke sweeps 190 degrees clockwise and is gone at about phase 0.91, a little before the
    // play ends. The id shifts its start by 0, 40 or 80 degrees, so neighbouring skills cut
    // differently: 5103 starts at 70, 5101 at 110 and 5102 at 150.
    const float seen = arch(b.phase * 1.1f), side = std::max(b.size.width, b.size.height),
                turn = 70 - b.phase * 190 + static_cast<float>(b.id % 3 * 40);
    b.dot(Light::Slash, {}, side * 1.06f, seen, turn);
    b.dot(Light::Slash, {}, side * 0.92f, seen, turn + 14, kWhite);
    // Sparks sit on the arc of the stroke, so its degrees are turned into radians for around().
    for (int i = 0; i < 5; ++i)
        b.dot(Light::Spark, around(turn * kTurn / 360 + static_cast<float>(i) * 0.25f, side * 0.4f, side * 0.4f),
            side * 0.16f * (1 - b.phase), seen);
}

void charge(const Brush& b) {  // light gathers
    for (int i = 0; i < 14; ++i) {
        // Each spark travels from the rim to the middle one and a half times during the play, from
        // a start of its own. It grows and brightens as it nears, which hides the jump back to the
        // rim.
        const float t = std::fmod(b.phase * 1.5f + Brush::chance(i), 1.0f), far = (1 - t) * b.size.width * 0.5f;
        b.dot(Light::Spark, around(static_cast<float>(i) * 2.4f + t, far, far), b.size.width * 0.16f * (0.4f + t), t * (1 - b.phase * 0.5f));
    }
    b.dot(Light::Soft, {}, b.size.width * (0.2f + 0.5f * b.phase), 0.9f * arch(b.phase * 0.9f + 0.1f), 0, kWhite);
    // The ring closes to a fifth of its width while it brightens, against the fading sparks.
    b.dot(Light::Ring, {}, b.size.width * (1 - 0.8f * b.phase), b.phase * 0.8f);
}

void strip(const Brush& b) {  // runs along a line
    const float seen = 0.55f + 0.45f * b.beat(2);
    b.put(Light::Soft, {}, {b.size.width * 1.1f, b.size.height * 1.6f}, seen * 0.7f);
    b.put(Light::Soft, {}, {b.size.width, b.size.height * 0.6f}, seen, 0, kWhite);
    for (int i = 0; i < 4; ++i) {
        // Four sparks a quarter of the way apart; arch() shrinks and hides each at the ends, where
        // it jumps back to the start.
        const float t = b.own(1.2f, static_cast<float>(i) / 4);
        b.dot(Light::Spark, {(t - 0.5f) * b.size.width, (Brush::chance(i) - 0.5f) * b.size.height * 0.5f}, b.size.height * 1.1f, arch(t));
    }
}

// --- Without end

void ring(const Brush& b) {  // around the feet of what is selected
    const float side = b.size.width * (0.94f + 0.05f * b.beat(0.9f));
    // At 40 degrees a second the runes need nine seconds for a turn.
    b.flat(Light::Runes, side, 0.95f, b.time * 40);
    b.flat(Light::Ring, side * 1.08f, 0.55f + 0.3f * b.beat(0.9f), 0);
    b.flat(Light::Soft, side * 1.1f, 0.35f, 0);
    // The orbit is 0.43 by 0.2 of the side, nearly the squeeze of flat(), so these lights seem to
    // run on the same ground as the runes.
    for (int i = 0; i < 4; ++i)
        b.dot(Light::Soft, around(b.time * 1.4f + static_cast<float>(i) * kTurn / 4, side * 0.43f, side * 0.2f), side * 0.12f, 0.9f, 0,
            kWhite);
}

void portal(const Brush& b) {
    // Ground level of the portal: the runes lie here and the rings and sparks start from here.
    const float w = b.size.width, foot = -b.size.height * 0.36f;
    b.flat(Light::Soft, w * 1.25f, 0.7f, 0, {0, foot}, 0.42f);
    b.flat(Light::Runes, w, 0.95f, b.time * 36, {0, foot}, 0.42f);
    b.flat(Light::Runes, w * 0.62f, 0.8f, -b.time * 64, {0, foot}, 0.42f);
    b.put(Light::Beam, {0, b.size.height * 0.08f}, {w * 0.86f, b.size.height * 0.95f}, 0.34f + 0.12f * b.beat(0.6f));
    for (int i = 0; i < 3; ++i) {  // rings that rise and grow thin
        // Rings follow each other by a third of the way, narrowing from 0.82 to 0.62 of the width.
        // They are invisible at foot and top, so the return to the ground is not seen.
        const float t = b.own(0.5f, static_cast<float>(i) / 3);
        b.flat(Light::Ring, w * (0.82f - 0.2f * t), arch(t) * 0.8f, 0, {0, foot + t * b.size.height * 0.72f}, 0.4f);
    }
    for (int i = 0; i < 9; ++i) {
        const float t = b.own(0.45f, Brush::chance(i)), angle = static_cast<float>(i) * 2.4f + t * 2;
        // The sine adds only 6 units of height to a wide swing sideways, which makes the climb
        // look like a spiral seen from the side.
        b.dot(Light::Spark, {std::cos(angle) * w * 0.36f, foot + t * b.size.height * 0.8f + std::sin(angle) * 6}, w * 0.13f, arch(t), 0,
            i % 2 ? kWhite : b.color);
    }
}

void aura(const Brush& b) {
    const float side = std::min(b.size.width, b.size.height);
    b.dot(Light::Ray, {}, side * 1.05f, 0.55f + 0.2f * b.beat(0.5f), b.time * 22);
    // Turns against the first rays and faster, so the two patterns keep shifting over each other.
    b.dot(Light::Ray, {}, side * 0.85f, 0.4f, -b.time * 31);
    b.dot(Light::Soft, {}, side * 0.95f, 0.4f + 0.2f * b.beat(0.7f));
    for (int i = 0; i < 7; ++i) {
        // The id shifts the starts, so auras with different ids don't send out their sparks in
        // step.
        const float t = b.own(0.5f, Brush::chance(i, b.id)), far = side * (0.2f + 0.27f * t);
        b.dot(Light::Spark, around(static_cast<float>(i) * kTurn / 7 + t, far, far), side * 0.13f, arch(t));
    }
}

void border(const Brush& b) {  // lights run around an icon
    // The path lies 5 units inside the box on each side. A box of 94 gives w = h = 84 and a way of
    // 336.
    const float w = b.size.width - 10, h = b.size.height - 10, way = 2 * (w + h), shine = 0.45f + 0.3f * b.beat(0.8f);
    // Turns a distance along the path into a point, clockwise from the top left corner: top,
    // right, bottom, left. With sides of 84, a distance of 100 is 16 down the right side, at {42,
    // 26}.
    const auto at = [&](float d) -> Vec2 {
        // The tail can lie before the start of the path, and fmod would keep the minus sign.
        // Adding one lap first brings it round: -0.119 of the way becomes 0.881.
        d = std::fmod(d + way, way);
        if (d < w) return {d - w / 2, h / 2};
        if (d < w + h) return {w / 2, h / 2 - (d - w)};
        if (d < 2 * w + h) return {w / 2 - (d - w - h), -h / 2};
        return {-w / 2, -h / 2 + (d - 2 * w - h)};
    };
    for (float side : {-1.0f, 1.0f}) {
        b.put(Light::Soft, {0, side * h / 2}, {w * 1.15f, 9}, shine);
        b.put(Light::Soft, {side * w / 2, 0}, {9, h * 1.15f}, shine);
    }
    for (int light = 0; light < 2; ++light)
        for (int i = 0; i < 8; ++i) {
            // Two lights half a lap apart make 0.55 laps a second. Each drags seven more dots
            // behind it, 1.7 percent of the way apart, smaller and fainter towards the end.
            const float d = (b.time * 0.55f + static_cast<float>(light) / 2) * way - static_cast<float>(i) * way * 0.017f,
                        fade = 1 - static_cast<float>(i) / 8;
            if (i == 0) b.dot(Light::Spark, at(d), 30, 1, 0, kWhite);
            b.dot(Light::Soft, at(d), 9 + 11 * fade, fade);
        }
}

void glow(const Brush& b) {  // behind the caption of a button that waits
    const float w = b.size.width, h = b.size.height, shine = 0.5f + 0.35f * b.beat(0.9f);
    // Each pass draws two opposite edges: bottom and left, then top and right.
    for (float side : {-1.0f, 1.0f}) {
        b.put(Light::Soft, {0, side * (h / 2 - 5)}, {w * 1.05f, h * 0.3f}, shine);
        b.put(Light::Soft, {side * (w / 2 - 5), 0}, {h * 0.3f, h * 1.1f}, shine);
    }
    for (int i = 0; i < 7; ++i) {
        // The sparks keep their places on the rim; t only swells and fades them, each at its own
        // moment.
        const float t = b.own(0.7f, Brush::chance(i, b.id));
        b.dot(Light::Spark, around(static_cast<float>(i) * 2.4f, w * 0.46f, h * 0.42f), 16 + 16 * arch(t), arch(t), 0,
            i % 2 ? kWhite : b.color);
    }
}

void shine(const Brush& b) {  // a round icon that has news
    const float side = std::min(b.size.width, b.size.height);
    b.dot(Light::Ring, {}, side * (0.92f + 0.05f * b.beat()), 0.6f + 0.3f * b.beat());
    b.dot(Light::Ray, {}, side * 1.15f, 0.45f, b.time * 40);
    for (int i = 0; i < 3; ++i) {
        // Three heads a third of a circle apart run clockwise, as the angle falls with time.
        const float angle = -b.time * 3 + static_cast<float>(i) * kTurn / 3;
        // The larger angles lie behind the head, so these dots form its tail: from 0.2 down to
        // 0.08 of the side, and white only at the head.
        for (int k = 0; k < 5; ++k)
            b.dot(Light::Soft, around(angle + static_cast<float>(k) * 0.14f, side * 0.43f, side * 0.43f),
                side * (0.2f - 0.03f * static_cast<float>(k)), 1 - static_cast<float>(k) / 5, 0, k ? b.color : kWhite);
    }
}

void beam(const Brush& b) {
    b.put(Light::Beam, {}, {b.size.width, b.size.height}, 0.7f + 0.2f * b.beat(1.3f));
    b.put(Light::Beam, {}, {b.size.width * 0.4f, b.size.height}, 0.8f, 0, kWhite);
    for (int i = 0; i < 8; ++i) {
        // One chance sets when a spark climbs and another, below, where across the beam, so the
        // two are not tied together.
        const float t = b.own(0.8f, Brush::chance(i));
        b.dot(Light::Spark, {(Brush::chance(i, 1) - 0.5f) * b.size.width * 0.7f, (t - 0.5f) * b.size.height * 0.9f}, b.size.width * 0.3f,
            arch(t));
    }
}

void rising(const Brush& b) {  // a new level
    // The ground circle lies a fifth of the width above the lower edge: for 130 by 240 at -94
    // instead of -120.
    const float w = b.size.width, foot = -b.size.height / 2 + w * 0.2f;
    b.flat(Light::Runes, w * 1.1f, 0.95f, b.time * 70, {0, foot});
    b.put(Light::Beam, {0, 0}, {w * 0.9f, b.size.height}, 0.55f + 0.2f * b.beat(1.5f));
    for (int i = 0; i < 4; ++i) {
        const float t = b.own(0.9f, static_cast<float>(i) / 4);
        b.flat(Light::Ring, w * (0.95f - 0.3f * t), arch(t), 0, {0, foot + t * b.size.height * 0.85f}, 0.4f);
    }
    for (int i = 0; i < 12; ++i) {
        const float t = b.own(0.8f, Brush::chance(i));
        // Every third light is a star, four of the twelve. Each makes a quarter turn during its
        // climb.
        b.dot(i % 3 ? Light::Spark : Light::Star, {(Brush::chance(i, 1) - 0.5f) * w * 0.8f, foot + t * b.size.height * 0.9f}, w * 0.15f,
            arch(t), t * 90, i % 2 ? kWhite : b.color);
    }
}

void flame(const Brush& b) {
    const float w = b.size.width, h = b.size.height;
    for (int i = 0; i < 11; ++i) {
        // Eleven evenly spaced blobs keep the fire closed, each shrinking from 0.75 to 0.25 of the
        // width on its way up.
        const float t = b.own(1.1f, static_cast<float>(i) / 11), side = w * (0.75f - 0.5f * t);
        // The sway is multiplied by t, so the root of the flame stands still and only the tip
        // flickers. The lowest quarter is pale yellow, the hot core.
        b.put(Light::Soft, {std::sin(b.time * 7 + static_cast<float>(i) * 2) * w * 0.1f * t, (t - 0.42f) * h * 0.9f}, {side, side * 1.5f},
            (1 - t) * 0.8f, 0, t < 0.25f ? Color{255, 240, 190} : b.color);
    }
}

void storm(const Brush& b) {  // a summoned clan of lights around a figure
    for (int i = 0; i < 18; ++i) {
        // Every light winds twice around the figure on its way up. Odd ones are half a turn ahead,
        // which gives two strands, and the radius narrows from 0.46 to 0.26 of the width.
        const float t = b.own(0.35f, static_cast<float>(i) / 18), angle = t * kTurn * 2 + static_cast<float>(i % 2) * kTurn / 2,
                    r = b.size.width * (0.46f - 0.2f * t);
        // A positive sine is the raised, far side of the orbit. Lights there are dimmed to 0.45,
        // which gives depth although everything is drawn on one layer.
        b.dot(i % 3 ? Light::Soft : Light::Spark, {std::cos(angle) * r, (t - 0.5f) * b.size.height * 0.95f + std::sin(angle) * r * 0.3f},
            b.size.width * 0.17f, arch(t) * (std::sin(angle) > 0 ? 0.45f : 1), 0, i % 4 ? b.color : kWhite);
    }
    b.flat(Light::Runes, b.size.width * 0.95f, 0.6f, b.time * 30, {0, -b.size.height * 0.45f});
}

void petals(const Brush& b) {  // drift over a place
    for (int i = 0; i < 9; ++i) {
        const float t = b.own(0.16f, Brush::chance(i)),
                    x = (Brush::chance(i, 1) - 0.5f) * b.size.width + std::sin(b.time + static_cast<float>(i)) * 12;
        // Height swings between 0.35 and 1 of the width, so a petal seems to tumble. A fall takes
        // 6.25 seconds, and arch() hides the return to the top.
        b.put(Light::Petal, {x, (0.5f - t) * b.size.height}, {11, 11 * (0.35f + 0.65f * b.beat(0.4f, Brush::chance(i, 2)))}, arch(t),
            b.time * 60 + static_cast<float>(i * 50), b.color, Blend::Normal);
    }
}

void smoke(const Brush& b) {
    for (int i = 0; i < 6; ++i) {
        // Clouds grow from 0.3 to 0.8 of the width in five seconds, fading in at the bottom and
        // out at the top.
        const float t = b.own(0.2f, static_cast<float>(i) / 6), side = b.size.width * (0.3f + 0.5f * t);
        b.put(Light::Smoke, {std::sin(t * 4 + static_cast<float>(i)) * b.size.width * 0.12f, (t - 0.45f) * b.size.height}, {side, side},
            arch(t) * 0.5f, t * 80 + static_cast<float>(i * 60), b.color, Blend::Normal);
    }
}

void fireflies(const Brush& b) {
    for (int i = 0; i < 10; ++i) {
        const float p = static_cast<float>(i);
        // The pace sideways differs for each light and from the pace up and down, so the swarm
        // does not move as one.
        b.dot(Light::Soft,
            {std::sin(b.time * (0.4f + 0.1f * Brush::chance(i)) + p * 2) * b.size.width * 0.45f,
                std::sin(b.time * 0.6f + p * 1.3f) * b.size.height * 0.4f},
            14, b.beat(0.5f, Brush::chance(i, 1)), 0, i % 3 ? b.color : kWhite);
    }
}

// The heart of a soul: a pearl of light, which as many sparks circle as it has kinds of strength.
void soul(const Brush& b) {
    constexpr Color kinds[] = {kRed, kGreen, kGold, kBlue};  // strength, agility, physique, intellect
    // The six ways to choose two of the four kinds.
    constexpr int pairs[][2] = {{0, 1}, {0, 2}, {0, 3}, {1, 2}, {1, 3}, {2, 3}};
    const float side = b.size.width;
    // The tens digit chooses: 1 to 4 are a single kind, higher ones a pair by the remainder of 6.
    // So 40121 has row 1, twice green, and 40152 has row 4 and remainder 0, red with green. The
    // six ids from 40150 on meet each pair once. A soul's tens digit must not be 0, as row would
    // be -1 and point before the table.
    const int row = b.id / 10 % 10 - 1, first = row < 4 ? row : pairs[b.id % 6][0], second = row < 4 ? row : pairs[b.id % 6][1];
    b.dot(Light::Soft, {}, side * (0.92f + 0.06f * b.beat(0.5f)), 0.8f);
    b.dot(Light::Ray, {}, side * 0.95f, 0.35f, b.time * 18);
    // The two cores are shifted to opposite sides, so a pair shows both colours where they don't
    // overlap. A single kind paints both alike.
    b.dot(Light::Soft, {-side * 0.07f, side * 0.02f}, side * 0.5f, 1, 0, kinds[first]);
    b.dot(Light::Soft, {side * 0.07f, -side * 0.02f}, side * 0.5f, 1, 0, kinds[second]);
    b.dot(Light::Soft, {-side * 0.06f, side * 0.08f}, side * 0.2f, 0.9f, 0, kWhite);
    b.dot(Light::Ring, {}, side * 0.72f, 0.7f);
    for (int i = 0; i < 4; ++i) {
        const float angle = b.time * 1.6f + static_cast<float>(i) * kTurn / 4;
        b.dot(Light::Spark, around(angle, side * 0.36f, side * 0.36f), side * 0.2f, 0.9f, 0, kinds[i % 2 ? first : second]);
    }
}

// One row of the table: the recipe, the box it scales itself to and its main colour. Plain
// function pointers let the whole table be constexpr.
struct Effect {
    int id;
    void (*draw)(const Brush&);
    Size size;
    Color color;
};

// Searched from the top, so rows need no order, but of two rows with the same id only the first
// would count. Sizes are both the scale of the drawing and the answer of effectSize().
constexpr Effect kEffects[] = {
    {3013, burst, {130, 130}, kGreen},
    {3101, puff, {190, 190}, kPink},
    {3111, puff, {190, 190}, kBlue},
    {4002, ring, {220, 110}, kRed},
    {4007, burst, {240, 240}, kGold},
    {4008, aura, {220, 220}, kGold},
    {4016, slash, {150, 150}, kRed},
    {4101, shine, {590, 590}, kGold},
    {4103, burst, {150, 150}, kGold},
    {4104, strip, {240, 20}, kGold},
    {4105, flame, {32, 40}, kOrange},
    {4108, flash, {180, 70}, kGold},
    {4111, glow, {130, 130}, kGold},
    {4113, burst, {150, 150}, kOrange},
    {8198, rising, {130, 240}, kViolet},
    {8199, rising, {130, 240}, kGold},
    {8200, ring, {170, 90}, kGold},
    {8207, dust, {130, 70}, kPale},
    {8208, dust, {100, 60}, kPale},
    {8209, puff, {190, 190}, kViolet},
    {8400, portal, {130, 150}, kBlue},
    {8401, tapped, {80, 40}, kGreen},
    {8402, ring, {112, 56}, kGreen},
    {8403, ring, {112, 56}, kRed},
    {8404, tapped, {80, 40}, kRed},
    {8601, aura, {240, 240}, kGold},
    {8602, storm, {220, 280}, kGold},
    {8603, ring, {240, 120}, kGold},
    {8610, flash, {60, 40}, kGold},
    {8730, firework, {300, 420}, kRed},
    {8817, firework, {460, 520}, kPink},
    {8701, fireflies, {240, 160}, kGreen},
    {8702, petals, {260, 200}, kPink},
    {8703, smoke, {130, 170}, kPale},
    {8704, flame, {50, 70}, kOrange},
    {9001, glow, {96, 96}, kGold},
    {9002, border, {94, 94}, kGold},
    {9013, border, {100, 100}, kBlue},
    {9020, glow, {172, 76}, kGold},
    {9030, shine, {100, 100}, kGold},
    {9044, border, {90, 90}, kOrange},
    {9045, border, {90, 90}, kRed},
    {9101, aura, {250, 250}, kGold},
    {9102, aura, {160, 160}, kGold},
    {9107, glow, {280, 130}, kGold},
    {9111, aura, {230, 230}, kGold},
    {9112, beam, {60, 180}, kBlue},
    {9113, burst, {320, 320}, kGold},
    {9114, burst, {260, 260}, kBlue},
    {9115, smoke, {130, 100}, kPale},
    {9116, shine, {140, 140}, kGold},
    {9117, aura, {260, 260}, kRed},
    {9118, aura, {216, 216}, kViolet},
    {9120, burst, {130, 130}, kGold},
    {9121, aura, {116, 116}, kViolet},
    {9122, aura, {116, 116}, kOrange},
    {9123, aura, {116, 116}, kRed},
    {9127, burst, {160, 160}, kGold},
    {9128, flash, {94, 104}, kPale},
    {9135, burst, {140, 140}, kGreen},
    {9136, charge, {200, 200}, kGold},
    {9146, glow, {172, 76}, kGold},
    {9162, storm, {360, 400}, kBlue},
    {9163, strip, {200, 18}, kGold},
    {9164, charge, {120, 120}, kGold},
    {9165, burst, {420, 260}, kGold},
    {9166, flame, {46, 56}, kOrange},
    {9170, shine, {104, 104}, kGold},
    {9178, aura, {280, 280}, kViolet},
    {9179, flame, {80, 100}, kOrange},
    {9180, fireflies, {140, 220}, kGold},
    {9182, aura, {200, 120}, kGold},
    {9183, smoke, {200, 110}, kViolet},
    {9184, puff, {420, 420}, kGold},
    {9188, burst, {110, 110}, kGold},
    {9195, rising, {200, 260}, kGold},
    {9196, flash, {90, 90}, kPale},
    // Skills: strokes, hits and what flies, of the swordsman, the sorceress, their other shapes, pets and beasts; then buffs
    {5101, slash, {170, 170}, kPale},
    {5102, slash, {170, 170}, kBlue},
    {5103, slash, {180, 180}, kGold},
    {5104, burst, {120, 120}, kGold},
    {5105, slash, {200, 200}, kBlue},
    {5106, rising, {150, 220}, kGold},
    {5107, charge, {150, 150}, kGold},
    {5108, rising, {140, 180}, kBlue},
    {5111, burst, {90, 90}, kOrange},
    {5112, burst, {110, 110}, kGold},
    {5113, burst, {110, 110}, kBlue},
    {5121, charge, {120, 120}, kBlue},
    {5122, charge, {120, 120}, kViolet},
    {5123, charge, {120, 120}, kGold},
    {5124, aura, {80, 80}, kBlue},
    {5125, storm, {130, 130}, kGreen},
    {5126, charge, {140, 140}, kRed},
    {5127, strip, {160, 30}, kViolet},
    {5128, burst, {130, 130}, kOrange},
    {5129, rising, {150, 220}, kPink},
    {5131, burst, {90, 90}, kBlue},
    {5132, burst, {100, 100}, kViolet},
    {5133, burst, {110, 110}, kRed},
    {5141, puff, {240, 240}, kGold},
    {5142, slash, {230, 230}, kGold},
    {5143, dust, {240, 120}, kOrange},
    {5151, slash, {100, 100}, kGreen},
    {5152, burst, {80, 80}, kGreen},
    {5153, rising, {110, 160}, kGreen},
    {5161, slash, {100, 100}, kRed},
    {5162, ring, {200, 100}, kRed},
    {5163, dust, {230, 110}, kOrange},
    {5171, ring, {140, 70}, kGold},
    {5172, flame, {60, 80}, kOrange},
    {5173, smoke, {70, 50}, kViolet},
    {5174, fireflies, {90, 40}, kGold},
    {5175, ring, {130, 65}, kPink},
    {5176, ring, {110, 55}, kBlue},
    // Spirit stones: hearts of four kinds by their quality, then pairs of them, and the shine of the best
    {40110, soul, {84, 84}, kPale},
    {40111, soul, {84, 84}, kBlue},
    {40112, soul, {84, 84}, kViolet},
    {40113, soul, {84, 84}, kOrange},
    {40120, soul, {84, 84}, kPale},
    {40121, soul, {84, 84}, kBlue},
    {40122, soul, {84, 84}, kViolet},
    {40123, soul, {84, 84}, kOrange},
    {40130, soul, {84, 84}, kPale},
    {40131, soul, {84, 84}, kBlue},
    {40132, soul, {84, 84}, kViolet},
    {40133, soul, {84, 84}, kOrange},
    {40140, soul, {84, 84}, kPale},
    {40141, soul, {84, 84}, kBlue},
    {40142, soul, {84, 84}, kViolet},
    {40143, soul, {84, 84}, kOrange},
    {40150, soul, {84, 84}, kOrange},
    {40151, soul, {84, 84}, kOrange},
    {40152, soul, {84, 84}, kOrange},
    {40153, soul, {84, 84}, kOrange},
    {40154, soul, {84, 84}, kOrange},
    {40155, soul, {84, 84}, kOrange},
    {40190, flash, {80, 80}, kGold},
    {50001, storm, {150, 170}, kGold},
    {50002, storm, {150, 170}, kViolet},
};

// Unknown effects are skills and hits: each number has a form and a colour of its own.
Effect effectOf(int id) {
    for (const Effect& effect : kEffects)
        if (effect.id == id) return effect;
    // Slash and burst stand here twice, so they come up about twice as often as the others.
    constexpr void (*forms[])(const Brush&) = {slash, burst, rising, slash, charge, burst, storm};
    constexpr Color colors[] = {kBlue, kGold, kRed, kViolet, kGreen, kOrange, kPink, kPale};
    // Hashed so that neighbouring ids look different, yet an id keeps its look in each frame and
    // each run. The upper 24 bits are used.
    const uint32_t h = static_cast<uint32_t>(id) * 2654435761u >> 8;
    // The remainder of 7 picks the form, and dividing it away before picking the colour keeps the
    // two independent, with 56 combinations. Id 1 gives h = 10368889: remainder 6 is storm, and
    // 1481269 % 8 = 5 is orange.
    return {id, forms[h % std::size(forms)], {190, 190}, colors[h / 7 % std::size(colors)]};
}

}  // namespace

// Uses the same lookup as the drawing, so the size also fits effects that are not in the table.
Size effectSize(int id) { return effectOf(id).size; }

void drawEffect(Mesh& mesh, int id, float phase, float time, Vec2 middle, bool grey) {
    const Effect effect = effectOf(id);
    // The brush is filled in the order of its fields and lives for this call only. All movement
    // comes from phase and time, so the same arguments add the same lights again. Phase must stay
    // within 0 to 1, since recipes take its square root and use 1 - phase as strength.
    effect.draw({mesh, middle, effect.size, effect.color, phase, time, id, grey});
}

}  // namespace FrameStandIns
