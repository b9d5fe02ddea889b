/*
 * Makes the small white pictures of light and puts them into meshes. A light is made in one of two
 * ways: as a filled path if it has a clear outline, else point by point from a brightness formula
 * that ends up in the alpha. Pictures are made at first use, kept in one shared array, and dropped
 * when the screen number changes. addLight takes its picture from there and adds it as a turned,
 * tinted rectangle.
 */
#include "engine/draw/Lights.h"

#include <array>
#include <cmath>
#include <numbers>

#include "engine/draw/Paint.h"

namespace {

constexpr float kTurn = 2 * std::numbers::pi_v<float>;
// In the order of Light, because lightNamed turns the position found here straight into the enum
// value. The assertion below checks only the number of names, not their order.
constexpr std::string_view kNames[] = {
    "soft", "spark", "ring", "runes", "ray", "beam", "slash", "smoke", "petal", "leaf", "flake", "feather", "star", "bolt", "bubble"};
static_assert(std::size(kNames) == size_t(Light::COUNT));

// Anything at or below 0 gives 1, so callers may pass negative distances for "well inside". At
// 0.25 it is still 0.84, at 0.5 exactly half.
float fall(float x) { return x <= 0 ? 1 : x >= 1 ? 0 : 1 - x * x * (3 - 2 * x); }  // from 1 to 0, smooth at both ends
// A soft line: 1 where x equals `at`, 0 from `width` away on either side.
float bump(float x, float at, float width) { return fall(std::abs(x - at) / width); }

// The brightness at a point: x and y from -1 to 1, y upwards.
float brightness(Light light, float x, float y) {
    // In the corners r reaches 1.41. That is why 1 - r is cut off at 0 before each std::pow: a
    // negative base with a broken exponent gives NaN.
    const float r = std::hypot(x, y), angle = std::atan2(y, x);
    switch (light) {
        case Light::Soft: return std::pow(std::max(0.0f, 1 - r), 1.8f);
        case Light::Spark: {  // four long thin rays around a point
            // The exponential makes the rays thin: 1/30 away from the axis, about one pixel of 64,
            // it is down to 0.37.
            const float ray = std::max(fall(std::abs(x)) * std::exp(-y * y * 900), fall(std::abs(y)) * std::exp(-x * x * 900));
            return std::min(1.0f, ray * 0.9f + std::pow(std::max(0.0f, 1 - r * 2.6f), 1.5f) + 0.25f * std::pow(std::max(0.0f, 1 - r), 3.0f));
        }
        // A bright line with a weaker glow around it. The glow ends at 0.8 + 0.2 = 1, right at the
        // picture's side, so nothing is cut off.
        case Light::Ring: return bump(r, 0.82f, 0.09f) * 0.9f + bump(r, 0.8f, 0.2f) * 0.35f;
        case Light::Runes: {  // two circles, a square turned twice, and beads
            float v = bump(r, 0.94f, 0.035f) + bump(r, 0.74f, 0.028f) * 0.8f + bump(r, 0.84f, 0.16f) * 0.18f;
            for (int i = 0; i < 2; ++i) {
                const float turn = static_cast<float>(i) * kTurn / 8, u = std::abs(x * std::cos(turn) - y * std::sin(turn)),
                            w = std::abs(x * std::sin(turn) + y * std::cos(turn));
                // The larger of the two turned coordinates is constant along a square, here at
                // 0.52. Its corners lie at 0.52 * 1.414 = 0.735, so they touch the inner circle at
                // 0.74.
                v = std::max(v, bump(std::max(u, w), 0.52f, 0.03f) * 0.75f);
            }
            // The remainder is the angle to the nearest eighth of a turn, and times r a length
            // along the circle. One formula so draws all eight beads at r = 0.84.
            const float step = kTurn / 8, at = std::remainder(angle, step) * r;
            return std::min(1.0f, v + fall(std::hypot(at, r - 0.84f) / 0.07f) * 0.9f + std::max(0.0f, 0.16f - r) * 2);
        }
        case Light::Ray: {  // long rays around a middle
            // The factors of the angle must be whole numbers, or a seam would show on the left
            // where the angle jumps from pi to -pi.
            const float beams = 0.55f + 0.3f * std::cos(angle * 6) + 0.25f * std::cos(angle * 10 + 1);
            return std::clamp(beams, 0.0f, 1.0f) * std::pow(std::max(0.0f, 1 - r), 1.1f) * 0.9f;
        }
        case Light::Beam:
            return std::pow(fall(std::abs(x)), 2.0f) * (0.35f + 0.65f * fall(std::abs(x) * 3)) *
                fall(std::max(0.0f, std::abs(y) - 0.5f) * 2);
        case Light::Slash: {  // a crescent that is brightest at its outer edge, fading to one end
            // Inside the circle of 0.92 but outside a second one moved left by 0.28. On the axis
            // that leaves light from x = 0.42 to the rim on the right and nothing on the left.
            const float inner = std::hypot(x + 0.28f, y), edge = fall((r - 0.92f) / 0.06f) * (1 - fall((inner - 0.7f) / 0.28f));
            return edge * std::clamp(0.5f + x * 0.9f, 0.0f, 1.0f) * std::clamp(0.62f + y * 0.7f, 0.0f, 1.0f);
        }
        case Light::Smoke: return fall(r) * std::clamp(0.25f + 1.1f * art::cloud(x * 34 + 64, y * 34 + 64), 0.0f, 1.0f) * 0.9f;
        case Light::Bubble:
            return bump(r, 0.85f, 0.08f) * 0.8f + fall(r / 0.9f) * 0.14f + fall(std::hypot(x + 0.35f, y - 0.4f) / 0.2f) * 0.8f;
        default: return 0;
    }
}

// Shapes with edges of their own, in a box of 64 x 64.
art::Path shape(Light light) {
    // Lights without an outline leave the path empty, and draw takes that as the sign to use
    // brightness instead. A new light needs a case in one of the two, or it stays invisible.
    art::Path path;
    switch (light) {
        case Light::Petal:
            path.move({32, 4}).curve({54, 14}, {56, 44}, {36, 60}).line({32, 54}).line({28, 60}).curve({8, 44}, {10, 14}, {32, 4}).close();
            break;
        case Light::Leaf:
            path.move({32, 2}).curve({50, 20}, {48, 46}, {33, 56}).line({32, 63}).line({31, 56}).curve({16, 46}, {14, 20}, {32, 2}).close();
            break;
        case Light::Feather:
            path.move({34, 2})
                .curve({52, 16}, {46, 42}, {34, 52})
                .line({31, 63})
                .line({30, 52})
                .line({22, 46})
                .line({26, 40})
                .line({18, 34})
                .curve({18, 18}, {24, 8}, {34, 2})
                .close();
            break;
        case Light::Star: path.star({32, 33}, 5, 30, 13); break;
        case Light::Bolt: path.polygon({{38, 1}, {16, 34}, {30, 34}, {20, 63}, {50, 25}, {34, 26}, {46, 1}}); break;
        case Light::Flake:
            // Six arms, each with a pair of mirrored twigs. An arm ends 29 from the middle at 32,
            // so it stays within the box.
            for (int i = 0; i < 6; ++i) {
                const float a = static_cast<float>(i) * kTurn / 6;
                const Vec2 along{std::cos(a), std::sin(a)}, side{-along.y, along.x}, middle{32, 32};
                path.brush({middle, middle + along * 29}, 5, 4, 3);
                path.brush({middle + along * 17, middle + along * 25 + side * 9}, 4, 3, 2);
                path.brush({middle + along * 17, middle + along * 25 + side * -9}, 4, 3, 2);
            }
            break;
        default: break;
    }
    return path;
}

Bitmap draw(Light light) {
    if (const art::Path path = shape(light); !path.empty()) {
        art::Canvas canvas(64, 64);
        // Light from the middle, so that tinted ones are not flat.
        art::Finish finish{{190, 190, 200}, {235, 235, 240}, {255, 255, 255}, 0.5f, 3, 0.7f};
        canvas.fill(path, finish);
        return canvas.bitmap();
    }
    // Thin lines need more pixels: a circle of the runes with half width 0.028 covers about 2
    // pixels to each side at 160, but less than one at 64.
    const int side = light == Light::Runes || light == Light::Ring || light == Light::Slash ? 160 : light == Light::Ray ? 128 : 64;
    Bitmap out(side, side);
    for (int j = 0; j < side; ++j)
        for (int i = 0; i < side; ++i) {
            float sum = 0;
            // Four samples in each pixel, at a quarter and three quarters both ways, smooth the
            // edges. Rows count downwards while y points upwards, hence the 1 minus.
            for (int k = 0; k < 4; ++k)
                sum += brightness(light,
                    (static_cast<float>(i) + 0.25f + 0.5f * static_cast<float>(k & 1)) / static_cast<float>(side) * 2 - 1,
                    1 - (static_cast<float>(j) + 0.25f + 0.5f * static_cast<float>(k >> 1)) / static_cast<float>(side) * 2);
            // The colour is white throughout and only the alpha carries the shape, which leaves
            // the tint to the vertices. Sums above 1 are cut here, so the formulas need not care.
            out.at(i, j) = {255, 255, 255, static_cast<uint8_t>(std::clamp(sum / 4, 0.0f, 1.0f) * 255 + 0.5f)};
        }
    return out;
}

}  // namespace

Light lightNamed(std::string_view name) {
    const auto at = std::find(std::begin(kNames), std::end(kNames), name);
    return at == std::end(kNames) ? Light::Soft : static_cast<Light>(at - std::begin(kNames));
}

const Picture& lightPicture(Light light) {
    static std::array<PictureRef, size_t(Light::COUNT)> pictures;
    static int screen = -1;
    // Pictures belong to one screen number. All are let go at once when it changes and drawn again
    // when next asked for, so don't keep the returned reference across such a change.
    if (screen != Pictures::screen()) pictures = {}, screen = Pictures::screen();
    PictureRef& picture = pictures[size_t(light)];
    if (!picture) picture = Pictures::add(draw(light));
    return *picture;
}

void addLight(Mesh& mesh, Light light, const LightPlace& place) {
    // Serve twice, as the corners of the rectangle and as the picture's fractions, so the picture
    // turns along with its rectangle.
    static constexpr Vec2 corners[4] = {{0, 0}, {1, 0}, {1, 1}, {0, 1}};
    const float turn = place.turn * kTurn / 360, cos = std::cos(turn), sin = std::sin(turn);
    Vec2 points[4];
    for (int i = 0; i < 4; ++i) {
        const Vec2 p{(corners[i].x - 0.5f) * place.size.width, (corners[i].y - 0.5f) * place.size.height};
        points[i] = place.at + Vec2{p.x * cos - p.y * sin, p.x * sin + p.y * cos};
    }
    mesh.fan(lightPicture(light), points, corners, 4, place.color, place.blend);
}
