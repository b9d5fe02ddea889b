/*
 * Builds one free-standing thing, such as a chest, a plant, a flag or a censer, out of tubes,
 * balls, plates and skirts added to the caller's Sculpture. The size goes into the sculpture's
 * frame first, so the shapes below are written in the plain units of size 1. One switch then picks
 * the parts, and the phase drives what sways, floats, circles or rises. Shapes are added to what
 * the sculpture holds already, and the frame is put back to its default at the end.
 */
#include <algorithm>

#include "engine/draw/Dolls.h"
#include "engine/draw/Paint.h"

namespace art {

// The frame the caller had set is replaced, not built upon, so a thing stands at the origin. The
// phase should run from 0 to 1 and not be negative: std::fmod keeps the sign, and the rising rings
// and smoke would start below their lowest place.
void addThing(Sculpture& to, const Object& o, float phase) {
    const Color gold{240, 190, 84}, wood{142, 92, 56}, white{250, 250, 252}, red{200, 46, 48}, green{96, 168, 80};
    // One whole sine wave for phase 0 to 1, so whatever hangs on it ends where it began and the
    // movement can repeat without a jump.
    const float wave = std::sin(phase * 6.2832f), k = o.size;
    const Clay paint{o.color, 0.3f}, metal{gold, 1}, timber{wood, 0.2f}, leaf{green, 0.1f}, light{{255, 240, 170}, 0, 1};
    auto darker = [](Color c) { return mix(c, {24, 18, 48, 255}, 0.35f); };
    auto stalk = [&](Vec3 from, Vec3 end, float wide, const Clay& clay) {
        // The middle point is lifted by 2 so that the stalk arches. `across` is the stalk's
        // direction on the ground turned by a right angle: towards (0, 15, 8) it is (-15, 0,
        // 0.01). The small z keeps it from being zero for an upright stalk.
        to.tube({from, mix(from, end, 0.5f) + Vec3{0, 0, 2}, end}, {wide, wide * 1.6f, 0.3f}, clay,
            {.flat = 0.25f, .across = Vec3{from.y - end.y, end.x - from.x, 0.01f}});
    };
    to.frame = Frame{}.scaled(k);
    switch (o.thing) {
        case Thing::Chest:
            to.plate({{-17, -11, 0}, {-17, 11, 0}, {-17, 11, 16}, {-17, -11, 16}}, {darker(o.color)});
            to.plate({{17, -11, 0}, {17, 11, 0}, {17, 11, 16}, {17, -11, 16}}, {darker(o.color)});
            to.plate({{-17, 11, 0}, {17, 11, 0}, {17, 11, 16}, {-17, 11, 16}}, paint);
            to.plate({{-17, -11, 0}, {17, -11, 0}, {17, -11, 16}, {-17, -11, 16}}, paint);
            to.tube({{-17.5f, 0, 16}, {17.5f, 0, 16}}, {12, 12}, {o.color, 0.4f}, {.flat = 0.85f, .across = {0, 1, 0}});
            for (float x : {-16.f, 0.f, 16.f}) {
                // A little thicker than the lid, 12.7 against 12, so that the bands stand out of
                // it instead of lying in the same surface. The outer two reach x = 17.6, just past
                // the lid's end at 17.5.
                to.tube({{x - 1.6f, 0, 16}, {x + 1.6f, 0, 16}}, {12.7f, 12.7f}, metal, {.flat = 0.86f, .across = {0, 1, 0}});
                to.tube({{x, 11.6f, 15}, {x, 11.6f, 1}}, {1.6f, 1.6f}, metal);
            }
            to.ball({0, 12.6f, 14}, {3.6f, 1.8f, 4}, metal);
            // The place follows the wave but the radius its absolute value, so the glint swells
            // from 1.6 to 2.6 twice in each round.
            to.ball({12 + wave, 12, 27 + wave * 2}, 1.6f + std::abs(wave), light);
            break;
        case Thing::Jar:
            to.skirt(
                {{{0, 0, 0}, 7, 7}, {{0, 0, 9}, 14, 14}, {{0, 0, 20}, 13, 13}, {{0, 0, 27}, 6, 6}}, {o.color, 0.8f, 0, darker(o.color), 1});
            to.ball({0, 0, 28.5f}, {7.6f, 7.6f, 3.4f}, {red});
            to.tube({{0, 0, 27}, {0, 0, 28}}, {6.4f, 6.4f}, metal);
            // Leans inwards with the wall behind it, which narrows from radius 14 at z = 9 to 13
            // at z = 20.
            to.plate({{-6, 13.9f, 9}, {6, 13.9f, 9}, {6, 13.4f, 20}, {-6, 13.4f, 20}}, {red, 0, 0.2f});
            break;
        case Thing::PeachTree: {
            // The same sway goes to the upper trunk, the branch tips, the leaves and the fruit, so
            // the crown moves as one while the roots stay. A new part of the crown needs it too,
            // or it comes loose.
            const float s = wave * 0.8f;
            to.tube({{0, 0, 0}, {3, 0, 14}, {-2 + s, 0, 28}, {2 + s, 0, 38}}, {6, 4.4f, 3.6f, 2}, timber);
            to.tube({{0, 0, 22}, {-14 + s, 2, 34}}, {3, 1.4f}, timber), to.tube({{0, 0, 24}, {14 + s, -2, 36}}, {3, 1.4f}, timber);
            for (const Vec3 at : {Vec3{0, 0, 46}, {-15, 2, 40}, {15, -2, 41}, {-7, 9, 37}, {8, 8, 38}, {0, -10, 41}})
                to.ball(at + Vec3{s, 0, 0}, {13, 12, 10}, leaf);
            // These all have a positive y, which puts the fruit on one side of the crown.
            for (const Vec3 at : {Vec3{-13, 13, 35}, {3, 19, 36}, {16, 9, 38}, {-3, 12, 47}, {-22, 6, 42}, {10, 4, 52}})
                to.ball(at + Vec3{s, 0, 0}, 4.2f, {o.color, 0.4f, 0, mix(o.color, white, 0.5f), 0.8f});
            break;
        }
        case Thing::Lingzhi:
            for (const Vec3 at : {Vec3{0, 0, 24}, {-13, 5, 14}, {12, 4, 17}}) {
                to.tube({{at.x * 0.3f, at.y, 0}, {at.x * 0.8f, at.y, at.z * 0.6f}, at}, {2.6f, 2.2f, 2.4f}, timber);
                // The cap's width comes from its height above the ground: at z = 24 it is about
                // 14.9 by 13.4, at z = 14 only 8.7 by 7.8. The taller ones are so the wider ones.
                to.ball(at + Vec3{0, 0, 1}, {at.z * 0.62f, at.z * 0.56f, 4.2f}, {o.color, 0.8f, 0, mix(o.color, gold, 0.6f), 1.2f});
            }
            // Steps of 1.05 are nearly a sixth of a full turn, so six stalks close the circle.
            for (int i = 0; i < 6; ++i) stalk({0, 0, 0}, {std::sin(i * 1.05f) * 17, std::cos(i * 1.05f) * 15, 8}, 1.6f, leaf);
            break;
        case Thing::Pill:
            // Moves the frame, so that the ball and its circling lights float together. The height
            // runs from 9 to 15, and with a radius of 9 the ball just touches the ground at its
            // lowest.
            to.frame = to.frame.at({0, 0, 12 + wave * 3});
            to.ball({0, 0, 0}, 9, {o.color, 1, 0.25f});
            for (int i = 0; i < 3; ++i) {
                // Thirds of a turn apart and one whole turn per phase. The doubled angle in the
                // height below makes each light bob twice on its way round.
                float a = (phase + i / 3.f) * 6.2832f;
                to.ball({std::sin(a) * 16, std::cos(a) * 16, std::sin(a * 2) * 4}, 2.2f, light);
            }
            break;
        case Thing::Thunder:
            to.skirt({{{0, 0, 6}, 12, 12}, {{0, 0, 0}, 20, 20}}, {{92, 84, 110}, 0.3f});
            for (int i = 0; i < 4; ++i) {
                float a = i * 1.5708f + phase;
                // The distance from the middle goes 12, 8, 10, 3 while the angle swings out and
                // back, which gives the bolt its kinks on the way up.
                to.tube({{std::sin(a) * 12, std::cos(a) * 12, 5}, {std::sin(a + 0.5f) * 8, std::cos(a + 0.5f) * 8, 16},
                            {std::sin(a) * 10, std::cos(a) * 10, 20}, {std::sin(a + 0.6f) * 3, std::cos(a + 0.6f) * 3, 33 + wave * 3}},
                    {1.8f, 1.6f, 1.6f, 0.2f}, {o.color, 0, 0.9f});
            }
            to.ball({0, 0, 10}, 6, {white, 0, 1});
            break;
        case Thing::Rice:
            for (int i = 0; i < 11; ++i) {
                // Steps of 2.4 radians never line the stalks up in so small a tuft, and the
                // remainders vary distance and height. For i = 5 the foot is 7.4 from the middle
                // and the top at 28 + 2 * 4 = 36.
                float a = i * 2.4f, r = 4 + i % 4 * 3.4f, lean = wave * 1.6f;
                Vec3 foot{std::sin(a) * r, std::cos(a) * r, 0}, top = foot * 1.5f + Vec3{lean, 0, 28.f + i % 3 * 4};
                to.tube({foot, mix(foot, top, 0.6f), top}, {1, 0.9f, 0.7f}, leaf);
                // The ear starts at the stalk's top, goes outwards and hangs 6 below it. `lean` is
                // added a second time here, so the tip sways twice as far as the stalk.
                to.tube(
                    {top, top + Vec3{std::sin(a) * 4 + lean, std::cos(a) * 4, 1}, top + Vec3{std::sin(a) * 8 + lean, std::cos(a) * 8, -6}},
                    {1.6f, 2.4f, 1}, {o.color, 0, 0, darker(o.color), 5});
            }
            break;
        case Thing::Shoots:
            for (const Vec3 at : {Vec3{0, 0, 30}, {-11, 5, 20}, {11, 3, 22}})
                to.tube({{at.x, at.y, 0}, {at.x, at.y, at.z * 0.5f}, at}, {at.z * 0.24f, at.z * 0.2f, 0.3f}, {o.color, 0.1f, 0, green, 3});
            for (int i = 0; i < 5; ++i) stalk({0, 0, 0}, {std::sin(i * 1.3f) * 18, std::cos(i * 1.3f) * 14, 10}, 1.8f, leaf);
            break;
        case Thing::Herb:
            // Eight leaves an eighth of a turn apart, by turns low and green (z = 11) and high in
            // the object's colour (z = 17). Only the tips take the wave.
            for (int i = 0; i < 8; ++i)
                stalk({0, 0, 1}, {std::sin(i * 0.785f) * 20 + wave, std::cos(i * 0.785f) * 17, 11.f + i % 2 * 6}, 3.4f,
                    {i % 2 ? o.color : green, 0.1f});
            for (float x : {-4.f, 1.f, 5.f})
                to.tube({{x * 0.4f, 0, 2}, {x, 0, 18}, {x * 1.3f + wave, 0, 30}}, {0.8f, 0.8f, 2}, {mix(o.color, white, 0.5f)});
            break;
        case Thing::Hive:
            to.tube({{0, -6, 0}, {0, -6, 40}}, {4, 3}, timber);
            to.tube({{0, -6, 38}, {0, 8, 40}}, {2.4f, 2}, timber);
            to.tube({{0, 6, 37}, {0, 6, 30}, {0, 6, 20}, {0, 6, 13}}, {3, 9, 9.5f, 4}, {o.color, 0.2f, 0, darker(o.color), 5});
            // The hive's side is at about y = 6 + 9.5 = 15.5 here, so this flat ball reaching to
            // 16 shows as a dark hole on it.
            to.ball({0, 15, 20}, {2.2f, 1, 2.6f}, {{50, 34, 30}});
            for (int i = 0; i < 3; ++i) {
                // One round per phase, with three rises and falls on the way because the height
                // uses three times the angle.
                float a = (phase + i / 3.f) * 6.2832f;
                to.ball(
                    {std::sin(a) * 17, 6 + std::cos(a) * 14, 26 + std::sin(a * 3) * 4}, {1.5f, 2.2f, 1.5f}, {gold, 0, 0, {40, 34, 40}, 2});
            }
            break;
        case Thing::Crystal:  // in one colour
        case Thing::Ore: {
            Color colors[] = {o.color, {110, 200, 240}, {120, 210, 120}, {240, 200, 90}, {230, 110, 90}};
            // Ore keeps the mixed colours above, as the condition is false from the start. A
            // crystal replaces all but the first with paler tints of its own colour, up to 0.32 of
            // white for i = 4.
            for (int i = 1; o.thing == Thing::Crystal && i < 5; ++i) colors[i] = mix(o.color, white, 0.08f * i);
            for (int i = 0; i < 5; ++i) {
                float a = i * 1.2566f;
                Vec3 foot{std::sin(a) * 8, std::cos(a) * 7, 0};
                // The outward lean grows with the height, and the remainder varies the length: i =
                // 2 ends at z = 23 + 14 = 37, i = 0 at 23.
                to.tube({foot, foot * 1.5f + Vec3{0, 0, 16.f + i % 3 * 6}, foot * 1.7f + Vec3{0, 0, 23.f + i % 3 * 7}}, {5, 4.6f, 0.4f},
                    {colors[i], 1, 0.2f}, {.sides = 6, .facets = true});
            }
            // Wider than the circle of feet, at most 8 from the middle, so the crystals seem to
            // grow out of the rock.
            to.rock({0, 2, 3}, {17, 14, 7}, {{128, 122, 132}}, 5);
            break;
        }
        case Thing::Talisman:
            to.frame = to.frame.at({0, 0, 8 + wave * 2});
            to.plate({{-9, 0, 0}, {9, 0, 0}, {9, 0, 34}, {-9, 0, 34}}, {{250, 222, 120}, 0, 0.35f});
            // The strokes lie at y = 0.8, in front of the paper at y = 0. On the paper's own plane
            // they would be half sunk in it.
            for (float z : {6.f, 12.f, 18.f, 24.f, 29.f})
                to.tube({{-5 + wave * 0.3f, 0.8f, z}, {0, 0.8f, z + 2}, {5, 0.8f, z}}, {0.9f, 1.1f, 0.9f}, {o.color, 0, 0.4f});
            to.tube({{0, 0.8f, 5}, {0, 0.8f, 30}}, {1, 1}, {o.color, 0, 0.4f});
            break;
        case Thing::Peony:
            for (int i = 0; i < 7; ++i) stalk({0, 0, 2}, {std::sin(i * 0.9f) * 19, std::cos(i * 0.9f) * 16, 12}, 3.4f, leaf);
            to.tube({{0, 0, 0}, {1, 0, 12}, {wave, 0, 22}}, {1.6f, 1.6f, 1.8f}, leaf);
            for (int ring = 0; ring < 3; ++ring)
                for (int i = 0; i < 7; ++i) {
                    // Each ring is turned by 0.45, half the step between petals, so its petals
                    // stand in the gaps of the ring outside it. The reach shrinks from 15 to 10.6
                    // and 6.2 while the rings get higher and paler.
                    float a = i * 0.8976f + ring * 0.45f, out = 15 - ring * 4.4f;
                    Vec3 side{std::sin(a), std::cos(a), 0};
                    to.tube({Vec3{wave, 0, 22}, Vec3{wave, 0, 25.f + ring * 2} + side * (out * 0.7f),
                                Vec3{wave, 0, 28.f + ring * 3} + side * out},
                        {2, 6, 1.6f}, {mix(o.color, white, ring * 0.22f), 0.2f}, {.flat = 0.3f, .across = {side.y, -side.x, 0}});
                }
            to.ball({wave, 0, 31}, 2.6f, metal);
            break;
        case Thing::Flag:
            to.tube({{0, 0, 0}, {0, 0, 62}}, {1.8f, 1.8f}, timber);
            to.ball({0, 0, 63}, 3, metal);
            // The first point stays on the pole, and the others take the wave with changing signs,
            // so the cloth ripples instead of swinging like a board.
            to.tube({{0, 0, 50}, {10, 2 * wave, 49}, {22, -3 * wave, 47}, {34, 3 * wave, 46}}, {11, 10.5f, 9, 6}, {o.color, 0.1f},
                {.flat = 0.08f, .across = {0, 0, 1}});
            // Follows the cloth's ripple with an offset in y. At x = 5 the cloth is about at y =
            // wave, the strip at 1.8 + wave; change both together or the strip sinks into the
            // cloth.
            to.tube({{5, 1.8f + wave, 50}, {16, 1.4f - wave, 48}}, {3, 2.6f}, {mix(o.color, white, 0.75f), 0, 0.2f},
                {.flat = 0.3f, .across = {0, 0, 1}});
            to.skirt({{{0, 0, 5}, 5, 5}, {{0, 0, 0}, 9, 9}}, {{120, 116, 128}});
            break;
        case Thing::Step:  // a ring of light steps into the air
            for (int i = 0; i < 3; ++i) {
                // Three rings a third of the way apart. Each rises by 20 while its radius shrinks
                // from 17 to about 7.7, then starts again below. When the phase wraps from 1 to 0
                // every ring is where it was, so no jump shows.
                float up = std::fmod(phase + i / 3.f, 1.f), r = 17 * (1 - up * 0.55f);
                to.skirt({{{0, 0, 2 + up * 20}, r, r}, {{0, 0, up * 20}, r + 2.4f, r + 2.4f}},
                    {mix(o.color, white, up * 0.6f), 0, 1, {}, 0, false});
            }
            break;
        case Thing::Lantern:
            to.tube({{0, 0, 0}, {0, 0, 56}}, {2.2f, 1.8f}, timber);
            to.tube({{0, 0, 54}, {10, 0, 57}, {16, 0, 52}}, {1.6f, 1.4f, 1.2f}, timber);
            // Lantern, caps and the tassel's upper end share one shift, while the tassel's lower
            // end moves twice as far and seems to trail.
            to.ball({16 + wave, 0, 41}, {9, 9, 9.4f}, {o.color, 0.2f, 0.6f, mix(o.color, gold, 0.5f), 3});
            for (float z : {32.f, 50.f}) to.tube({{16 + wave, 0, z}, {16 + wave, 0, z + 1}}, {4, 4}, metal);
            to.tube({{16 + wave, 0, 32}, {16 + wave * 2, 0, 22}}, {1, 1.8f}, {red});
            break;
        case Thing::Censer:
            for (int i = 0; i < 3; ++i)
                to.tube(
                    {{std::sin(i * 2.094f) * 10, std::cos(i * 2.094f) * 10, 12}, {std::sin(i * 2.094f) * 13, std::cos(i * 2.094f) * 13, 0}},
                    {3.4f, 2.4f}, metal);
            to.ball({0, 0, 17}, {16, 16, 9}, {o.color, 0.8f, 0, mix(o.color, gold, 0.5f), 1});
            to.tube({{0, 0, 24}, {0, 0, 26}}, {14, 14.5f}, metal);
            for (float side : {-1.f, 1.f}) to.tube({{side * 13, 0, 22}, {side * 18, 0, 30}, {side * 12, 0, 33}}, {1.8f, 1.8f, 1.6f}, metal);
            for (int i = 0; i < 3; ++i) {
                // Puffs climb from 30 to 62 and grow from radius 3 to 7, a third of the way apart
                // like the rings of Step. Adding i to the sine gives each its own drift to the
                // side.
                float up = std::fmod(phase + i / 3.f, 1.f);
                to.ball({std::sin(up * 5 + i) * 4, 0, 30 + up * 32}, 3 + up * 4, {{226, 230, 240}, 0, 0.6f, {}, 0, false});
            }
            break;
        case Thing::COUNT: break;
    }
    // Whatever is added next would otherwise inherit this thing's size and, for the floating ones,
    // its height.
    to.frame = {};
}

}  // namespace art
