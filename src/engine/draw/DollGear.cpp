/*
 * Builds the things a doll holds or bears: an arm in its grip, a charm at its left hand and wings
 * at its back. addArm and addCharm place their parts around the origin of whatever frame the
 * Sculpture has at the time, so the caller must set that frame first. addWeapon does so from the
 * bones of the pose, while paintWorn sets its own to show a piece alone. addWings makes a frame
 * for each side itself. Both addWeapon and addWings leave the default frame behind, so that later
 * parts don't land in a hand or on a wing.
 */
#include "engine/draw/DollBones.h"
#include "engine/draw/Paint.h"

namespace art {

namespace {

const Color GOLD{240, 190, 84}, WOOD{134, 88, 54}, WHITE{250, 250, 252}, RED{196, 46, 48};

}  // namespace

// Models w.arm around the grip: z runs along the weapon and y to where the palm looks, with the
// hand at the origin. Size stretches what goes through blade, and the fan and the ring; hilts,
// shafts, guards and tassels keep fixed measures.
void addArm(Sculpture& to, const Weapon& w) {
    const float k = w.size;
    // A light whose alpha is 0 means that the weapon has none; then the metal's third value is 0
    // as well, and blade lays no line of light.
    const Clay metal{w.metal, 1, w.light.a ? 0.35f : 0.f}, gold{GOLD, 1}, grip{w.grip, 0.1f}, wood{WOOD, 0.2f};
    const Clay light{w.light, 0, 1, {}, 0, false};
    const Shape edge{.sides = 4, .flat = 0.26f, .across = {0, 1, 0}, .facets = true};
    // Both lists come by value, so scaling them touches the copies alone. At size 1.12 a sword's
    // point moves from z 47 to 52.6.
    auto blade = [&](std::vector<Vec3> points, std::vector<float> radii) {
        for (Vec3& p : points) p = p * k;
        for (float& r : radii) r *= k;
        to.tube(points, radii, metal, edge);
        if (!w.light.a) return;
        // These radii are already scaled, so 0.35 is a share of the blade's own. With .flat at 1.1
        // the line is 0.35 * 1.1 = 0.385 thick against the blade's 0.26, and so shows on both flat
        // sides.
        for (float& r : radii) r *= 0.35f;  // a line of light along it
        to.tube(points, radii, light, {.flat = 1.1f, .across = {0, 1, 0}});
    };
    auto tassel = [&](float z) { to.tube({{0, 0, z}, {0, -3, z - 5}, {0, -3.5f, z - 12}}, {0.7f, 1.3f, 2}, {RED}); };
    switch (w.arm) {
        case Arm::Sword:
            to.tube({{0, 0, -6}, {0, 0, 5}}, {1.4f, 1.5f}, grip);
            to.ball({0, 0, -7}, 2.2f, gold);
            to.tube({{0, -5, 6.4f}, {0, 0, 5}, {0, 5, 6.4f}}, {1.2f, 2, 1.2f}, gold);
            blade({{0, 0, 6}, {0, 0, 26}, {0, 0, 42}, {0, 0, 47}}, {2.9f, 2.8f, 2.3f, 0.1f});
            tassel(-7);
            break;
        case Arm::Saber:
            to.tube({{0, 0, -6}, {0, 0, 5}}, {1.5f, 1.6f}, grip);
            to.ball({0, 0, 5.6f}, {3.6f, 4.6f, 1.2f}, gold);
            blade({{0, 0, 6}, {0, -0.6f, 20}, {0, 1.2f, 34}, {0, 6.5f, 45}}, {3, 4.2f, 5, 0.2f});
            tassel(-6);
            break;
        case Arm::Spear:
            to.tube({{0, 0, -30}, {0, 0, 42}}, {1.4f, 1.4f}, {w.grip, 0.3f});
            to.tube({{0, 0, 41}, {0, 0, 45}}, {2.4f, 1.8f}, gold);
            blade({{0, 0, 44}, {0, 0, 50}, {0, 0, 62}}, {1.6f, 4.2f, 0.1f});
            to.tube({{0, 0, 43}, {0, -1.5f, 38}, {0, -1, 33}}, {1.6f, 3.6f, 3}, {RED});
            break;
        case Arm::Staff:
            to.tube({{0, 0, -34}, {0, 0, 40}}, {1.9f, 1.9f}, {w.grip, 0.4f});
            // Each cap is 8 long, so starts at -34 and 32 make them end flush with the shaft,
            // which runs from -34 to 40.
            for (float end : {-34.f, 32.f}) to.tube({{0, 0, end}, {0, 0, end + 8}}, {2.6f, 2.6f}, gold);
            if (w.light.a) to.ball({0, 0, 42}, 4, light);
            break;
        case Arm::Fan:
            // Nine ribs, 0.21 radians apart, open to about 48 degrees on either side. At the tip
            // neighbours stand 25 * 0.21 = 5.25 apart, less than the 6.6 a rib is wide there, so
            // the fan shows no gaps. Odd ribs take the plain metal; -3 % 2 is -1, which counts as
            // odd too.
            for (int i = -4; i <= 4; ++i) {
                float a = i * 0.21f;
                to.tube({{0, 0, 1}, {0, std::sin(a) * 25 * k, std::cos(a) * 25 * k}}, {0.5f, 3.3f * k},
                    {i % 2 ? w.metal : mix(w.metal, w.grip, 0.3f), 0.1f}, {.flat = 0.14f, .across = {0, 1, 0}});
            }
            to.ball({0, 0, 1}, 1.8f, gold);
            tassel(-1);
            break;
        case Arm::Axe:
            to.tube({{0, 0, -14}, {0, 0, 34}}, {1.6f, 1.6f}, wood);
            blade({{0, 2, 28}, {0, 10, 29}, {0, 15, 29}}, {4, 8.5f, 10.5f});
            to.ball({0, 0, 35}, 2.4f, gold);
            break;
        case Arm::Rake:
            to.tube({{0, 0, -30}, {0, 0, 38}}, {1.7f, 1.7f}, wood);
            to.tube({{0, -11, 38}, {0, 11, 38}}, {2.3f, 2.3f}, metal);
            for (float y = -10; y <= 10; y += 4) to.tube({{0, y, 38}, {0, y, 44}, {5, y, 49}}, {1.3f, 1.2f, 0.2f}, metal);
            break;
        case Arm::Blades:  // a double-ended crescent
            to.tube({{0, 0, -28}, {0, 0, 36}}, {1.5f, 1.5f}, grip);
            blade({{0, -11, 46}, {0, 0, 37}, {0, 11, 46}}, {0.3f, 4, 0.3f});
            blade({{0, 0, -28}, {0, 0, -40}}, {3.4f, 0.2f});
            break;
        case Arm::Brush:
            to.tube({{0, 0, -14}, {0, 0, 26}}, {1.5f, 1.7f}, wood);
            to.tube({{0, 0, 26}, {0, 0, 30}}, {2.8f, 3}, gold);
            to.tube({{0, 0, 29}, {0, 0, 36}, {0, 0, 44}}, {2.8f, 4, 0.3f}, {{50, 44, 62}, 0.3f});
            break;
        case Arm::Bow:
            to.tube({{0, -7, -28}, {0, 1, -16}, {0, 2.5f, 0}, {0, 1, 16}, {0, -7, 28}}, {0.8f, 1.6f, 1.9f, 1.6f, 0.8f}, {w.grip, 0.4f});
            to.tube({{0, -7, -28}, {0, -7, 28}}, {0.4f, 0.4f}, {WHITE, 0, 0.5f});
            break;
        case Arm::Ring: {  // a wheel of fire
            std::vector<Vec3> round;
            // 0.6283 is a tenth of a full turn, so point 10 falls on point 0 and closes the wheel.
            // Its centre lies 13 above the hand and the angle starts at the bottom, which puts the
            // rim itself in the grip.
            for (int i = 0; i <= 10; ++i) round.push_back({0, std::sin(i * 0.6283f) * 13 * k, 13 * k + std::cos(i * 0.6283f) * -13 * k});
            to.tube(round, {2.2f}, {w.metal, 1, 0.2f});
            for (int i = 0; i < 6; ++i)
                to.tube({{0, std::sin(i * 1.047f) * 13 * k, 13 * k + std::cos(i * 1.047f) * 13 * k},
                            {0, std::sin(i * 1.047f + 0.3f) * 21 * k, 13 * k + std::cos(i * 1.047f + 0.3f) * 21 * k}},
                    {2.4f, 0.2f}, {w.light.a ? w.light : Color{255, 150, 60}, 0, 0.8f});
            break;
        }
        case Arm::None: break;
    }
}

// Models w.charm in an upright frame, z up and y to the wearer's front, with the hand near the
// origin. Parts that grow with size multiply by k one by one, as there is no helper like blade to
// do it.
void addCharm(Sculpture& to, const Weapon& w) {
    const Clay body{w.metal, 0.8f}, gold{GOLD, 1}, grip{w.grip, 0.3f}, glow{w.light.a ? w.light : Color{255, 236, 160}, 0, 1};
    const float k = w.size;
    switch (w.charm) {
        case Charm::Gourd:
            to.ball({0, 0, -7 * k}, 6.6f * k, body);
            to.ball({0, 0, 1.5f * k}, 4.4f * k, body);
            to.tube({{0, 0, -3.4f * k}, {0, 0, -1.4f * k}}, {4.6f * k, 4.4f * k}, {RED});
            to.tube({{0, 0, 5 * k}, {1, 0, 8.5f * k}}, {1.4f, 1.6f}, grip);
            break;
        case Charm::Lantern:
            to.tube({{0, 0, 3}, {0, 4, 7}, {0, 12, 6}}, {0.8f, 0.8f, 0.8f}, {WOOD});
            to.tube({{0, 12, 6}, {0, 12, 1}}, {0.4f, 0.4f}, {WOOD});
            to.ball({0, 12, -6}, {6.6f * k, 6.6f * k, 7 * k}, {w.metal, 0, 0.55f, mix(w.metal, GOLD, 0.5f), 3});
            for (float z : {-12.5f, 0.5f}) to.tube({{0, 12, z}, {0, 12, z + 1}}, {3, 3}, gold);
            to.tube({{0, 12, -13}, {0, 12, -20}}, {0.8f, 1.5f}, {RED});
            break;
        case Charm::Shield:
            to.ball({-3, 2, 0}, {2.6f, 12 * k, 13.5f * k}, body);
            to.ball({-5, 2, 0}, {2, 8.4f * k, 9.6f * k}, {w.grip, 0.5f});
            to.ball({-7, 2, 0}, {1.6f, 3.4f, 3.4f}, gold);
            break;
        case Charm::Flute:
            to.tube({{0, -4, -3}, {0, 19, 7}}, {1.5f, 1.5f}, {w.metal, 0.6f});
            // The holes follow the flute's own line, from (-4, -3) by (23, 10), at t 0.3, 0.46,
            // 0.62, 0.78 and 0.94. If the tube's ends change, these numbers must change with them.
            for (float t = 0.3f; t < 0.95f; t += 0.16f) to.ball({-1.2f, -4 + 23 * t, -3 + 10 * t}, 0.8f, {{40, 40, 50}});
            to.tube({{0, -4, -3}, {0, -5, -12}}, {0.6f, 1.5f}, {RED});
            break;
        case Charm::Scroll:
            for (float z : {-8.f, 8.f}) to.tube({{-7, 3, z}, {7, 3, z}}, {1.9f, 1.9f}, {WOOD, 0.4f});
            to.plate({{-6, 4, -8}, {6, 4, -8}, {6, 4, 8}, {-6, 4, 8}}, {w.metal, 0, 0.3f});
            break;
        case Charm::Lotus:
            for (int ring = 0; ring < 2; ++ring)
                for (int i = 0; i < 7 - ring * 2; ++i) {
                    // Seven outer petals come first, then five inner ones that reach less far but
                    // rise higher, to 15 against 11. The 0.4 radians turn the inner ring against
                    // the outer.
                    float a = i * 6.2832f / (7 - ring * 2) + ring * 0.4f, out = (ring ? 5 : 9) * k;
                    to.tube({{0, 0, 3}, {std::sin(a) * out * 0.7f, std::cos(a) * out * 0.7f, 5.f + ring * 2},
                                {std::sin(a) * out, std::cos(a) * out, 11.f + ring * 4}},
                        {1.6f, 3.4f * k, 0.3f}, {ring ? w.metal : mix(w.metal, WHITE, 0.4f), 0.2f},
                        {.flat = 0.3f, .across = {std::cos(a), -std::sin(a), 0}});
                }
            to.ball({0, 0, 8}, 2.4f, glow);
            break;
        case Charm::Orb:
            to.ball({0, 1, 10}, 5.8f * k, {w.metal, 1, 0.45f});
            to.ball({0, 1, 10}, 3, glow);
            to.tube({{-5, 1, 4}, {0, 1, 2.5f}, {5, 1, 4}}, {1, 2, 1}, gold);
            break;
        case Charm::Umbrella:
            to.tube({{0, 0, -10}, {0, 0, 44}}, {1.1f, 1.1f}, {WOOD});
            to.skirt({{{0, 0, 50}, 0.6f, 0.6f}, {{0, 0, 45}, 15 * k, 15 * k}, {{0, 0, 36}, 27 * k, 27 * k}},
                {w.metal, 0, 0, mix(w.metal, WHITE, 0.35f), 2}, 8, 0.05f);
            to.ball({0, 0, 51}, 1.8f, gold);
            break;
        case Charm::Mirror:
            to.ball({0, 3, 9}, {9 * k, 1.4f, 9 * k}, gold);
            to.ball({0, 4, 9}, {7.2f * k, 1.2f, 7.2f * k}, {w.metal, 1, 0.5f});
            to.tube({{0, 3, 0}, {0, 3, -6}}, {1.4f, 1.6f}, {w.grip, 0.4f});
            break;
        case Charm::Bell:
            to.tube({{0, 0, 3}, {0, 0, 8}}, {1.6f, 1.8f}, grip);
            to.skirt(
                {{{0, 0, 3}, 1, 1}, {{0, 0, 1}, 4.4f * k, 4.4f * k}, {{0, 0, -6 * k}, 6 * k, 6 * k}, {{0, 0, -12 * k}, 8.6f * k, 8.6f * k}},
                body);
            // z both places a band and chooses its radii: -2 is above -3 and gets the narrow pair,
            // -11 the wide one. Each band is a little wider than the body at its height, or it
            // would sink into it.
            for (float z : {-2.f, -11.f})
                to.skirt({{{0, 0, z * k}, (z > -3 ? 5.3f : 8.6f) * k, (z > -3 ? 5.3f : 8.6f) * k},
                             {{0, 0, (z - 1.6f) * k}, (z > -3 ? 5.6f : 9.2f) * k, (z > -3 ? 5.6f : 9.2f) * k}},
                    gold);
            to.ball({0, 0, -12.5f * k}, 2.6f, gold);
            break;
        case Charm::Case:  // of swords, their hilts above it
            for (float y : {-4.6f, 0.f, 4.6f}) {
                to.tube({{0, y, 15}, {0, y, 23}}, {1.2f, 1.3f}, grip);
                to.ball({0, y, 24}, 1.9f, gold);
                to.tube({{0, y - 2.3f, 17}, {0, y + 2.3f, 17}}, {1, 1}, gold);
            }
            to.tube({{0, 0, -20}, {0, 0, 16}}, {8.6f, 8.6f}, body, {.sides = 4, .flat = 0.5f, .across = {0, 1, 0}, .facets = true});
            for (float z : {-20.f, -3.f, 12.f})
                to.tube({{0, 0, z}, {0, 0, z + 3.4f}}, {9.5f, 9.5f}, gold, {.sides = 4, .flat = 0.55f, .across = {0, 1, 0}, .facets = true});
            break;
        case Charm::None: break;
    }
}

// Pose and wearer must be those the body was built with, because the hands are found anew from
// them through bonesOf.
void addWeapon(Sculpture& to, const Weapon& weapon, const Person& wearer, const DollPose& pose) {
    const Bones bones = bonesOf(pose, wearer);
    to.frame = weapon.arm == Arm::Fan ? bones.grip.turned(0, -45) : bones.grip;  // never seen from its edge alone
    if (weapon.arm != Arm::None) addArm(to, weapon);
    if (weapon.charm != Charm::None) {
        // Charms hang or stand upright from whatever way the hand is held.
        to.frame = Frame::along(bones.hand[1] + bones.hips.y * 2.5f, {0, 0, 1}, bones.hips.y);
        addCharm(to, weapon);
    }
    to.frame = {};
}

// Both sides are alike; they beat faster on the way.
void addWings(Sculpture& to, const Wings& w, const DollPose& pose) {
    const bool moves = pose.move != Move::Stand;
    // On the way the beat widens from 9 to 20 degrees; its pace comes from pose.phase alone, one
    // full beat for each 1 that phase gains.
    const float beat = std::sin(pose.phase * 6.2832f) * (moves ? 20.f : 9.f), k = w.size;
    for (float side : {-1.f, 1.f}) {
        if (w.half && side > 0) continue;
        // The wing's own frame: x runs out along it, z up, y to the front.
        Frame root = Frame{}.at({side * 3, -4, 0}).turned(0, 0, side * (-6 - beat * 0.6f)).turned(0, side * (28 + beat), 0);
        to.frame = root;
        // Mirrors x for the side and scales, so the shapes below are written once, for a wing
        // running out along plus x. A positive back lies behind, a negative one in front.
        auto at = [&](float x, float z, float back = 0) { return Vec3{side * x * k, -back * k, z * k}; };
        switch (w.shape % 5) {
            case 0:  // feathers in three rows
                for (int row = 2; row >= 0; --row)
                    for (int i = 0; i < 7; ++i) {
                        // t goes from 0 at the top feather to 1 at the lowest. In row 0 the first
                        // points 1.15 radians up and is 44 long, the last 0.6 down and 44 * 0.55 =
                        // 24.2 long; each further row is shorter and set lower.
                        float t = i / 6.f, a = (1.15f - t * 1.75f) - row * 0.12f, length = (44 - row * 12) * (1 - 0.45f * t * t),
                              out = 4 + (1 - t) * 12;
                        Vec3 from = at(out, 9 * (1 - t) + 2, row * 0.8f),
                             to_ = at(out + std::cos(a) * length, 9 * (1 - t) + std::sin(a) * length, 2.f + row * 0.8f);
                        to.tube({from, mix(from, to_, 0.6f) + Vec3{0, 0, 1.5f}, to_}, {1.8f * k, 4 * k, 0.6f * k},
                            {row == 0          ? w.color
                                    : row == 1 ? mix(w.color, w.other, 0.35f)
                                               : mix(w.color, w.other, 0.8f),
                                0.15f},
                            {.flat = 0.2f, .across = {0, 0, 1}});
                    }
                to.tube({at(0, 0), at(10, 10), at(22, 19), at(30, 21)}, {3 * k, 3.6f * k, 2.6f * k, 0.8f * k}, {w.color, 0.2f});
                break;
            case 1: {  // a butterfly's
                const Clay inner{w.color, 0.3f, 0.25f}, outer{w.other, 0.3f, 0.1f}, spot{mix(w.color, WHITE, 0.7f), 0, 0.8f};
                to.tube(
                    {at(1, 2), at(18, 17), at(34, 34)}, {2 * k, 15 * k, 9 * k}, outer, {.flat = 0.07f, .across = {side * 0.7f, 0, -0.7f}});
                to.tube(
                    {at(1, 0), at(14, -10), at(24, -24)}, {2 * k, 11 * k, 5 * k}, outer, {.flat = 0.07f, .across = {side * 0.7f, 0, 0.7f}});
                // back is -1 here and -1.6 for the spots, so from the front the inner colour lies
                // over the outer and the spots over both. In one plane they would cut into each
                // other.
                to.tube({at(3, 3, -1), at(17, 16, -1), at(27, 27, -1)}, {1 * k, 10 * k, 5 * k}, inner,
                    {.flat = 0.07f, .across = {side * 0.7f, 0, -0.7f}});
                to.tube({at(3, -1, -1), at(13, -9, -1), at(19, -18, -1)}, {1 * k, 7 * k, 3 * k}, inner,
                    {.flat = 0.07f, .across = {side * 0.7f, 0, 0.7f}});
                to.ball(at(30, 31, -1.6f), Vec3{3.4f, 1, 3.4f} * k, spot);
                to.ball(at(20, -17, -1.6f), Vec3{2.4f, 1, 2.4f} * k, spot);
                break;
            }
            case 2:  // skin between fingers
                for (int i = 0; i < 4; ++i) {
                    // b is the next finger's a, and l - 6 its length, so q is where the next
                    // finger ends. Finger 0 stands at 0.95 and is 46 long, and its skin reaches to
                    // 0.4 and 40.
                    float a = 0.95f - i * 0.55f, b = a - 0.55f, l = 46 - i * 6.f;
                    // hollow is the middle between the two tips, drawn a fifth of the way back to
                    // the root, which gives the skin its scalloped edge.
                    Vec3 from = at(6, 8), p = at(6 + std::cos(a) * l, 8 + std::sin(a) * l),
                         q = at(6 + std::cos(b) * (l - 6), 8 + std::sin(b) * (l - 6)), hollow = mix(mix(p, q, 0.5f), from, 0.2f);
                    to.plate({from, p, hollow, q}, {w.color, 0.2f, 0, mix(w.color, w.other, 0.5f), 1});
                    to.tube({from, p}, {1.7f * k, 0.5f * k}, {w.other, 0.4f});
                }
                to.tube({at(0, 0), at(6, 8)}, {2.6f * k, 2.2f * k}, {w.other, 0.4f});
                break;
            case 3:  // blades of light
                for (int i = 0; i < 5; ++i) {
                    float a = 1.05f - i * 0.42f, l = 50 - std::abs(i - 1) * 8.f;
                    to.tube(
                        {at(6, 4), at(6 + std::cos(a) * l * 0.5f, 4 + std::sin(a) * l * 0.5f), at(6 + std::cos(a) * l, 4 + std::sin(a) * l)},
                        {1 * k, 4 * k, 0.2f * k}, {i % 2 ? w.other : w.color, 0.6f, 0.65f},
                        {.sides = 4, .flat = 0.3f, .across = {0, 0, 1}, .facets = true});
                }
                to.ball(at(5, 4), 3.6f * k, {WHITE, 0, 1});
                break;
            default:  // leaves and petals
                for (int i = 0; i < 6; ++i) {
                    float a = 1.2f - i * 0.42f, l = 42 - std::abs(i - 2) * 6.f;
                    Vec3 end = at(5 + std::cos(a) * l, 3 + std::sin(a) * l, i % 2 * 2.f);
                    // across is square to the leaf's direction, and side keeps that true on the
                    // mirrored wing. Every other leaf sits 2 further back, so that neighbours
                    // don't share a plane.
                    to.tube({at(5, 3), mix(at(5, 3), end, 0.55f) + Vec3{0, 0, 2}, end}, {1 * k, 7 * k, 0.3f * k},
                        {i % 2 ? w.color : w.other, 0.2f}, {.flat = 0.12f, .across = {-std::sin(a) * side, 0, std::cos(a)}});
                }
                break;
        }
    }
    to.frame = {};
}

}  // namespace art
