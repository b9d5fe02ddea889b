/*
 * Builds an animal, or a thing to stand on, out of tubes, balls and marks added to a Sculpture.
 * addAnimal lets gaitOf reduce the pose to a few numbers, and Maker::make then picks a builder by
 * the kind of beast. Builders place their pieces relative to to.frame, which must be set before a
 * piece is added; body keeps the trunk's frame for limbs that start at the trunk but end on the
 * ground. fourLegs leaves to.frame at the head, and head, horns, antlers and the small extras in
 * make rely on that. x runs to the sides, y ahead and z up.
 */
#include <algorithm>

#include "engine/draw/Dolls.h"
#include "engine/draw/Paint.h"

namespace art {

namespace {

constexpr float PI = 3.14159265f;
const Color INK{34, 28, 42}, WHITE{250, 250, 252}, GOLD{240, 190, 84}, RED{196, 46, 48};

// Shades go towards a bluish dark and lights towards a warm white, not towards plain black and
// white, so the hue shifts along with the brightness.
Color darker(Color c, float t = 0.35f) { return mix(c, {24, 18, 48, 255}, t); }
Color lighter(Color c, float t = 0.35f) { return mix(c, {255, 250, 236, 255}, t); }

// How an animal moves: taken from the movements that figures know.
struct Gait {
    float wave = 0, other = 0;  // of the step or the breath
    float step = 0;  // length of a step
    float rise = 0, lunge = 0, rear = 0, roll = 0;  // pixels up and ahead; degrees up in front, and onto the side
    float strike = 0;  // 0 to 1: how far a blow has come
};

// A phase from 0 to 1 is one full round of the wave: at 0.25 wave is 1 and other about 0. Fields
// that a case does not set stay 0, and builders read a step of 0 as not walking and a roll other
// than 0 as lying down.
Gait gaitOf(const DollPose& pose) {
    const float p = pose.phase;
    Gait g{std::sin(p * 2 * PI), std::cos(p * 2 * PI)};
    switch (pose.move) {
        case Move::Walk:
        // The absolute value lifts the body twice in a round, once for each pair of legs: 2.5
        // pixels at phase 0.25 and again at 0.75.
        case Move::RideWalk: g.step = 9, g.rise = std::abs(g.wave) * 2.5f; break;
        // Hurt and Fall are held poses: with wave and other at 0 nothing swings or breathes,
        // whatever the phase.
        case Move::Hurt: g.lunge = -5, g.rear = 14, g.wave = g.other = 0; break;
        case Move::Fall: g.roll = 84, g.wave = g.other = 0; break;
        case Move::Stand:
        case Move::Ride:
        case Move::Sit: g.rise = g.other * 0.5f; break;
        // Any move without a case of its own lands here, so a new one that is not a blow needs its
        // own case.
        default:  // every blow: back, then forwards
            // The blow is at its height at phase 0.43, where p * 1.15 is 0.5, and over at 0.87;
            // the clamp holds it at about 0 from there on.
            g.strike = std::sin(std::clamp(p * 1.15f, 0.f, 1.f) * PI);
            // Draws back to almost -5 by phase 0.3, then shoots ahead: at 0.65 the sine is 1 and
            // the lunge 12. At 1 it is back at -5.
            g.lunge = p < 0.3f ? -p * 16 : -5 + std::sin((p - 0.3f) / 0.7f * PI) * 17;
            // The front rises to 17 degrees, then drops; at phase 0.6 the limit of -10 applies and
            // the factor 1 - p makes it -4. That factor also brings the tilt back to 0 at the end.
            g.rear = p < 0.35f ? p * 50 : std::max(-10.f, 17 - (p - 0.35f) * 110) * (1 - p);
            g.wave = g.other = 0;
    }
    return g;
}

// The order of the members counts: addAnimal fills the first three in braces, and coat and other
// then read their colours from a. Both references must outlive the Maker.
struct Maker {
    Sculpture& to;
    const Animal& a;
    const Gait g;
    const Clay coat{a.coat}, other{a.other}, dark{INK, 0.5f};
    Frame body{};

    // Three marks for each eye, each on a slightly larger ellipsoid than the one before, so the
    // iris lies over the white and the glint over the iris. centre and radii must be those of the
    // ball that carries the face. The inner marks sit closer to the middle, at 38, 35 and 33
    // degrees for around = 38. A light colour with some alpha replaces the iris.
    void eyes(Vec3 centre, Vec3 radii, float around, float up, float size, Color iris = {60, 44, 40}) {
        for (float side : {-1.f, 1.f}) {
            to.mark(centre, radii * 1.03f, side * around, up, size, size * 1.15f, {WHITE, 0, 1});
            to.mark(centre, radii * 1.05f, side * (around - 3), up - 1, size * 0.66f, size * 0.86f, {a.light.a ? a.light : iris, 0, 1});
            to.mark(centre, radii * 1.07f, side * (around - 5), up + size * 0.2f, size * 0.22f, size * 0.24f, {WHITE, 0, 1});
        }
    }

    // --- On four legs

    struct Build {
        float length = 25, height = 24, belly = 10, leg = 3.4f;  // half the trunk's length; its height above the ground; radii
        float neck = 12, neckUp = 50, head = 8.5f, snout = 7;
        // The number picks a case in fourLegs: 0 goes to the default there, and 4 is a long tail
        // in the second colour that hangs down.
        int tail = 0;  // thin, bushy, stub, tuft
        bool hoofs = false, mane = false, stripes = false;
    };

    // Makes legs, trunk, tail, saddle and neck, in that order, and ends with to.frame at the head.
    // Whatever belongs to the head must be added after this call.
    void fourLegs(const Build& b) {
        body = Frame{}.at({0, g.lunge, b.height + g.rise}).turned(g.rear, 0, g.roll);
        // Lying on its side, the trunk rests on the ground, so its middle is one belly radius up.
        if (g.roll != 0) body.origin.z = b.belly;
        const Clay trunk{a.coat, 0.1f, 0, darker(a.coat, 0.75f), b.stripes ? 6.f : 0.f};
        const float l = b.length;
        for (int i = 0; i < 4; ++i) {
            const bool front = i < 2;
            // Legs 0 and 3 move together and 1 and 2 against them: a front leg goes with the hind
            // leg of the other side.
            const float side = i % 2 ? -1.f : 1.f, turn = (i == 0 || i == 3) ? 1.f : -1.f;
            // A foot is in the air just while it swings ahead, because other is the rate at which
            // wave changes. Walking, the swing runs from -9 to 9 and the lift up to 4.5. A blow
            // raises the front feet by up to 9 more.
            const float swing = g.step * g.wave * turn, lift = std::max(0.f, g.other * turn) * g.step * 0.5f + (front ? g.strike * 9 : 0);
            // Legs are placed in ground coordinates: body(...) carries the hip over from the
            // trunk, while the foot gets its own height. In the trunk's frame the feet would tilt
            // and rise with it.
            to.frame = {};
            Vec3 top = body({side * b.belly * 0.55f, front ? l * 0.66f : -l * 0.7f, -1}),
                 foot{top.x * 1.02f, top.y + swing + (front ? g.strike * 9 : -g.strike * 2), 2.6f + lift};
            // When lying, the feet go with the trunk too, so that the legs stick out sideways and
            // do not reach for the ground.
            if (g.roll != 0) foot = body({side * b.belly * 0.5f, front ? l * 0.9f : -l * 0.5f, -b.height + 3});
            // A little past the middle of the leg, pushed 1.5 ahead in front and 3 back behind, so
            // that front and hind legs bend opposite ways.
            Vec3 knee = mix(top, foot, 0.52f) + Vec3{0, front ? 1.5f : -3, lift * 0.4f};
            to.tube({top, knee, foot}, {b.leg * (front ? 1.5f : 1.9f), b.leg, b.leg * 0.86f}, {i % 2 ? a.coat : a.coat});
            to.ball(foot + Vec3{0, b.hoofs ? 0.4f : 1.6f, -0.4f},
                b.hoofs ? Vec3{b.leg * 1.05f, b.leg * 1.1f, 2.4f} : Vec3{b.leg * 1.2f, b.leg * 1.5f, 2.3f},
                b.hoofs ? Clay{darker(a.other, 0.65f), 0.4f} : other);
        }
        // From here on the pieces tilt and roll with the trunk.
        to.frame = body;
        to.tube({{0, -l, 0}, {0, -l * 0.3f, -0.5f}, {0, l * 0.45f, 0.5f}, {0, l, 3}},
            {b.belly * 0.86f, b.belly * 0.98f, b.belly, b.belly * 0.84f}, trunk, {.flat = 1.06f});
        to.tube({{0, -l * 0.6f, -b.belly * 0.42f}, {0, l * 0.6f, -b.belly * 0.34f}}, {b.belly * 0.66f, b.belly * 0.7f},
            {a.other, 0, 0, {}, 0, false});
        // tailLag is 5.4 while walking and 0 otherwise, as only the walk sets a step; it carries
        // the tail higher. sway goes to the side and grows towards the tip.
        const float tailLag = g.step * 0.6f, sway = g.wave * 5;
        switch (b.tail) {
            case 1:
                to.tube({{0, -l, 3}, {sway, -l - 12, 4 + tailLag}, {sway * 1.6f, -l - 24, 12 + tailLag}}, {3, 6.4f, 0.8f},
                    {a.coat, 0, 0, a.other, 0.6f});
                break;
            case 2: to.ball({0, -l - 1.5f, 4}, 3.4f, other); break;
            case 3:
                to.tube({{0, -l, 4}, {sway * 0.5f, -l - 8, 2 + tailLag}, {sway, -l - 11, -9 + tailLag}}, {1.6f, 1.4f, 1.2f}, coat);
                to.tube({{sway * 0.9f, -l - 10.5f, -7 + tailLag}, {sway * 1.1f, -l - 11, -16 + tailLag}}, {2.6f, 0.8f}, other);
                break;
            case 4:
                to.tube({{0, -l, 5}, {sway * 0.5f, -l - 9, 5 + tailLag}, {sway, -l - 13, -8 + tailLag}, {sway, -l - 11, -17}},
                    {2.2f, 5, 4.2f, 0.6f}, other);
                break;
            default:
                to.tube({{0, -l, 3}, {sway, -l - 12, 5 + tailLag}, {sway * 1.8f, -l - 19, 15 + tailLag}}, {2.2f, 1.9f, 1.2f},
                    {a.coat, 0, 0, darker(a.coat, 0.7f), b.stripes ? 3.f : 0.f});
                break;
        }
        if (a.saddled) {
            // The cloth is thinner than the trunk, but its axis is raised by half the belly, so it
            // comes out on the back alone. With a belly of 10 it reaches 13.2 up, while its sides,
            // at 8.2, stay inside.
            to.tube({{0, -9, b.belly * 0.5f}, {0, 9, b.belly * 0.55f}}, {b.belly * 0.82f, b.belly * 0.84f}, {RED, 0.1f});
            to.tube({{0, -10, b.belly + 3}, {0, 0, b.belly + 0.5f}, {0, 9, b.belly + 4}}, {5, 5.6f, 3.4f}, {{112, 66, 42}, 0.4f},
                {.flat = 0.5f});
            to.tube({{0, -10.5f, b.belly * 0.5f}, {0, -9.4f, b.belly * 0.5f}}, {b.belly * 0.86f, b.belly * 0.86f}, {GOLD, 0.8f});
            to.tube({{0, 9.4f, b.belly * 0.55f}, {0, 10.5f, b.belly * 0.55f}}, {b.belly * 0.88f, b.belly * 0.88f}, {GOLD, 0.8f});
        }
        // Ends what addAnimal began with hideFrom: trunk, legs, tail and saddle come before this
        // call, neck and head after it.
        if (a.onlyHead) to.showFrom();
        // Neck and head: the head stays level.
        const float up = b.neckUp * PI / 180;
        Vec3 root{0, l * 0.82f, b.belly * 0.35f}, top = root + Vec3{0, std::cos(up) * b.neck, std::sin(up) * b.neck};
        to.tube({root, mix(root, top, 0.6f), top}, {b.belly * 0.72f, b.head * 0.78f, b.head * 0.72f}, {a.coat, 0.1f});
        if (b.mane)
            to.tube({root + Vec3{0, -6, 6}, mix(root, top, 0.6f) + Vec3{0, -6, 4}, top + Vec3{0, -1, b.head * 0.95f}}, {3.6f, 5, 3.2f},
                other, {.flat = 0.6f, .across = {0, -1, 1}});
        // Takes back 70 percent of the trunk's tilt: when hurt, 14 degrees are met by -9.8 and the
        // head keeps 4.2. A blow lowers the head by up to 12 degrees, and the breath rocks it
        // slightly.
        to.frame = body.at(top).turned(-g.rear * 0.7f + g.strike * -12 + g.other * 1.5f);
    }

    // The muzzle and the ears of a head at the frame's origin.
    void head(const Build& b, float earUp, float earWide, bool round = false) {
        // Skull and middle are used for the ball and for the eyes, which must lie on the same
        // surface.
        const Vec3 skull{b.head, b.head * 1.02f, b.head * 0.95f}, middle{0, 3, 2};
        to.ball(middle, skull, coat);
        to.tube({{0, 5, -0.5f}, {0, 7 + b.snout, -1.6f}}, {b.head * 0.68f, b.head * 0.48f}, other, {.flat = 0.86f});
        // The nose moves out with the snout and stays ahead of the muzzle's end: for a snout of 10
        // the muzzle ends at 17 and the nose sits at 19.
        to.ball({0, 8.5f + b.snout * 1.05f, 0.4f}, {b.head * 0.24f, 1.4f, 1.5f}, dark);
        eyes(middle, skull, 38, 13, 31);
        for (float side : {-1.f, 1.f}) {
            if (round) {
                // For round ears earWide and earUp are radii. The inner ear is a smaller ball set
                // about 1 further ahead, so that it shows in front of the outer one.
                to.ball({side * b.head * 0.72f, 0.5f, 2 + b.head * 0.86f}, {earWide, 1.6f, earUp}, coat);
                to.ball({side * b.head * 0.72f, 1.6f, 2 + b.head * 0.84f}, {earWide * 0.6f, 1.2f, earUp * 0.62f}, other);
            } else {
                // Pointed ears run outwards and up by earUp, and a negative value lets them hang:
                // with a head of 12 and earUp of -3 the root is at 9.4 and the tip at 8.6.
                to.tube({{side * b.head * 0.56f, 0, 2 + b.head * 0.62f}, {side * b.head * 0.86f, -1.5f, 2 + b.head * 0.8f + earUp}},
                    {earWide, 0.5f}, coat, {.flat = 0.5f});
                to.tube({{side * b.head * 0.57f, 1.1f, 2.4f + b.head * 0.66f},
                            {side * b.head * 0.82f, -0.4f, 2 + b.head * 0.8f + earUp * 0.72f}},
                    {earWide * 0.55f, 0.3f}, other, {.flat = 0.4f});
            }
        }
    }

    // Drawn in the frame that is set at the time, with the roots 4 to each side and 9 up. The tips
    // end at wide + 1 and 10 + tall: 15 and 13 give 16 to the side and 23 up.
    void horns(float wide, float tall, Color color) {
        for (float side : {-1.f, 1.f})
            to.tube(
                {{side * 4, 1, 9}, {side * wide, 2, 12 + tall * 0.3f}, {side * (wide + 1), 3, 10 + tall}}, {2.4f, 2, 0.4f}, {color, 0.6f});
    }

    void antlers() {
        for (float side : {-1.f, 1.f}) {
            to.tube(
                {{side * 3.5f, 0, 9}, {side * 9, -4, 20}, {side * 7, -2, 31}}, {1.6f, 1.3f, 0.4f}, {lighter({176, 130, 84}, 0.2f), 0.2f});
            // The second prong starts close to the main one, at a height of 17, and points ahead.
            // Sizes are fixed and do not follow the head's size.
            to.tube({{side * 8, -3.5f, 17}, {side * 15, 2, 24}}, {1.2f, 0.4f}, {lighter({176, 130, 84}, 0.2f), 0.2f});
        }
    }

    // --- In the air

    void bird(float size, float neck, bool hooked, bool skin) {
        // Flying on or striking, the wings beat wide, up to about 36 degrees in flight; at rest
        // the smaller factor leaves about 16. The sine keeps the beat within 46 whatever wave and
        // strike add up to.
        const float beat = std::sin(g.step > 0 || g.strike > 0 ? g.wave * 0.9f + g.strike : g.wave * 0.35f) * 46, k = size;
        // Skin wings fly 10 higher. A fallen animal sinks by 22, to 8 with feathers and 18 with
        // skin.
        const float height = (skin ? 40.f : 30.f) + g.wave * 2.5f - (g.roll != 0 ? 22.f : 0.f);
        // Only the feathered kinds dive in a blow, from 20 degrees up in front to 6 down; the
        // others hold 30.
        body = Frame{}.at({0, g.lunge * 1.3f, height}).turned(skin ? 30 : 20 - g.strike * 26, 0, g.roll);
        to.frame = body;
        to.tube({{0, -11 * k, -1}, {0, 0, 0}, {0, 10 * k, 4 * k}}, {4 * k, 9 * k, 5.5f * k}, coat);
        to.tube({{0, 0, -3 * k}, {0, 9 * k, 0}}, {6.4f * k, 4.6f * k}, other);
        for (float side : {-1.f, 1.f}) {
            // Each wing gets a frame of its own at the shoulder. side mirrors the angle, so both
            // wings go up and down together.
            to.frame = body.at({side * 5 * k, 2 * k, 4 * k}).turned(0, 0, side * -(14 + beat * 0.8f));
            for (int i = 0; i < 6; ++i) {
                // The six feathers or fingers fan from a little ahead of sideways, 0.5 radians, to
                // almost straight back, -1.4. They shorten from 34 to 21 and their roots move in
                // towards the shoulder.
                const float t = i / 5.f, angle = 0.5f - t * 1.9f, length = (34 - 13 * t) * k;
                Vec3 from{side * (9 - 7 * t) * k, 1, 0}, tip = from + Vec3{side * std::cos(angle) * length, std::sin(angle) * length, -1.5f};
                if (skin) {
                    // 0.38 is the step from one finger to the next, 1.9 / 5, so each plate of skin
                    // fills the space up to its neighbour. The point between the two tips is
                    // pulled 12 percent inwards, which gives the wing its hollow edge.
                    const float next = angle - 0.38f;
                    Vec3 q = from + Vec3{side * std::cos(next) * length * 0.84f, std::sin(next) * length * 0.84f, -1.5f};
                    to.plate({from, tip, mix(mix(tip, q, 0.5f), from, 0.12f), q}, {darker(a.coat, 0.2f), 0.1f, 0, a.other, 1});
                    to.tube({from, tip}, {1.4f, 0.4f}, coat);
                } else {
                    to.tube({from, mix(from, tip, 0.6f), tip}, {2, 3.9f * k, 0.8f},
                        {i % 2 ? a.coat : mix(a.coat, a.other, 0.3f), 0.1f, 0, darker(a.other, 0.5f), hooked ? 0.f : 0.75f},
                        {.flat = 0.22f, .across = {0, 1, 0}});
                }
            }
            to.tube({{0, 0, 0.5f}, {side * 11 * k, 5 * k, 1}, {side * 24 * k, 11 * k, 0}}, {3.2f * k, 3 * k, 0.8f}, coat);
        }
        to.frame = body;
        if (!skin)
            for (float x : {-4.f, 0.f, 4.f})
                to.tube({{x * 0.4f, -9 * k, 0}, {x * k, -25 * k, -2}}, {2, 3.6f * k}, {x == 0 ? a.coat : mix(a.coat, a.other, 0.5f)},
                    {.flat = 0.25f});
        // Hooked birds hold their feet ahead, ready to grasp; the others let them trail behind.
        for (float side : {-1.f, 1.f})
            to.tube({{side * 3 * k, -3, -6 * k}, {side * 3.4f * k, hooked ? 6.f : -16.f, -13 * k}}, {1.5f, 1.2f},
                {skin ? darker(a.coat) : Color{232, 150, 60}});
        // The neck grows twice as fast upwards as ahead: size 1 and neck 17 put the head 17.5
        // ahead and 23 up.
        Vec3 root{0, 9 * k, 4 * k}, top{0, (9 + neck * 0.5f) * k, (6 + neck) * k};
        to.tube({root, mix(root, top, 0.5f) + Vec3{0, 3, 0}, top}, {4.8f * k, 3.4f * k, 3.6f * k},
            {a.coat, 0, 0, a.other, hooked ? 0.f : 0.5f});
        // Turns the head back against the tilt of the body, 30 or 20 degrees, so that it looks
        // about level.
        to.frame = body.at(top).turned(skin ? -30 : -18);
        const Vec3 skull = Vec3{6, 6.2f, 5.8f} * k, middle{0, 1, 1};
        to.ball(middle, skull, coat);
        eyes(middle, skull, 42, 8, 34, hooked ? Color{214, 120, 20} : Color{60, 44, 40});
        if (skin) {
            // The comma joins the ear and the fang into one statement, so the loop makes both on
            // each side.
            for (float side : {-1.f, 1.f})
                to.tube({{side * 3.5f * k, 0, 4 * k}, {side * 7.5f * k, -1, 14 * k}}, {3.6f * k, 0.5f}, coat, {.flat = 0.5f}),
                    to.tube({{side * 1.8f, 6.4f * k, -1.4f}, {side * 1.9f, 7 * k, -4.4f}}, {0.8f, 0.1f}, {WHITE});
            to.ball({0, 6.6f * k, 0}, {1.8f, 1.6f, 1.2f}, dark);
        } else if (hooked) {
            to.tube({{0, 5 * k, 1}, {0, 11 * k, 0}, {0, 12 * k, -4 * k}}, {3.2f * k, 2.4f * k, 0.3f}, {GOLD, 0.7f});
            for (float x : {-1.f, 0.f, 1.f}) to.tube({{x * 2, 0, 5 * k}, {x * 6 * k, -9 * k, 12 * k}}, {2.2f * k, 0.3f}, {GOLD, 0.4f});
        } else {
            to.tube({{0, 5 * k, 1}, {0, 19 * k, -1}}, {1.8f * k, 0.3f}, {{226, 150, 70}, 0.4f});
            to.ball({0, 0, 5.4f * k}, {3.4f * k, 4 * k, 1.8f * k}, {RED});
        }
    }

    // --- On the ground

    void snake(int heads) {
        // A fallen snake keeps only 0.15 of its raised height. It sways three times as far while
        // moving as at rest.
        const float sway = g.wave * (g.step > 0 ? 6 : 2), rise = g.roll != 0 ? 0.15f : 1;
        to.frame = Frame{}.at({0, g.lunge, 0});
        const Clay scales{a.coat, 0.4f, 0, darker(a.coat, 0.4f), 7};
        const float k = heads > 1 ? 1.5f : 1;
        // sway changes its sign from one bend to the next, so neighbouring bends move against each
        // other and the body winds.
        to.tube({Vec3{-4 + sway, -30, 2}, Vec3{12 - sway, -20, 4}, Vec3{-13 + sway, -8, 5}, Vec3{9 - sway, 2, 5}, Vec3{-2, 5, 7}},
            {0.8f, 3.6f * k, 5 * k, 5.8f * k, 6 * k}, scales);
        for (int i = 0; i < heads; ++i) {
            // t spreads the heads from -0.5 to 0.5: of nine, the first is 31 to one side, the
            // fifth in the middle and the last 31 to the other. A single head gets 0, without
            // dividing by heads - 1 = 0. The factor (heads > 1) drops the uneven heights for it.
            const float t = heads > 1 ? i / (heads - 1.f) - 0.5f : 0, out = t * 62, wave = std::sin(i * 1.9f) * 4 * (heads > 1);
            // Of several heads the middle ones stand highest: about 54 at t = 0 and 31 at the
            // ends, before the uneven part of up to 4.
            const float up = (34 + wave + (heads > 1 ? 20 - std::abs(t) * 46 : 0)) * rise + g.other * 1.2f,
                        ahead = 8 + g.strike * 13 + std::abs(t) * 6;
            // Never below 6, so that a fallen head rests on the ground and does not sink in: 34 *
            // 0.15 would give 5.1.
            Vec3 top{out + sway * 0.5f, ahead, std::max(up, 6.f)};
            // Set anew for each head, because the frame was moved to the previous head further
            // down.
            to.frame = Frame{}.at({0, g.lunge, 0});
            to.tube({{-2, 3, 6}, {out * 0.35f - sway * 0.4f, -2, up * 0.5f}, {out * 0.85f, ahead - 5, up * 0.86f}, top},
                {5.6f, 4.6f, 4.2f, 4.4f}, scales);
            // The outer heads turn by up to 25 degrees, left and right in opposite ways.
            to.frame = to.frame.at(top).turned(-6, t * 50);
            const Vec3 skull{6.6f, 8.4f, 5.2f}, middle{0, 3.5f, 1};
            to.ball(middle, skull, {a.coat, 0.4f});
            to.ball({0, 6.5f, -1.4f}, {5, 6, 2.6f}, other);
            eyes(middle, skull, 44, 20, 30, {220, 60, 40});
            to.tube({{0, 12, -0.6f}, {0, 17, -1}, {1.4f, 20, -0.4f}}, {0.7f, 0.5f, 0.2f}, {RED});
            if (heads > 1) horns(7, 6, GOLD);
        }
    }

    void shell(bool scorpion, bool spider) {
        const float height = 13 + g.rise + g.strike * 4;
        // Twice the roll, 168 degrees, lays a fallen animal almost on its back.
        body = Frame{}.at({0, g.lunge, g.roll != 0 ? 9 : height}).turned(g.rear * 0.5f, 0, g.roll * 2);
        for (int i = 0; i < (spider ? 8 : 6); ++i) {
            // i / 2 is a whole number here: the rows run from -1 to 1 for six legs and from -1.5
            // to 1.5 for eight. turn alternates along each side and across it; with six legs 0, 3
            // and 4 step together, then 1, 2 and 5.
            const float side = i % 2 ? -1.f : 1.f, row = i / 2 - (spider ? 1.5f : 1.f), turn = (i / 2 + i) % 2 ? 1.f : -1.f;
            const float lift = std::max(0.f, g.other * turn) * g.step * 0.6f;
            // As in fourLegs, feet are set in ground coordinates. That is why the lunge is added
            // to them by hand, while the hip gets it through body.
            to.frame = {};
            Vec3 from = body({side * 9, row * 6, 0}),
                 foot{side * (spider ? 32.f : 25.f), g.lunge + row * 13 + g.wave * turn * g.step * 0.6f, 0.8f + lift};
            // On its back the legs go with the body, so that they point into the air.
            if (g.roll != 0) foot = body({side * 20, row * 10, -13});
            to.tube({from, mix(from, foot, 0.5f) + Vec3{0, 0, spider ? 16.f : 10.f}, foot}, {2.6f, 2.1f, 0.6f},
                {i % 2 ? a.coat : a.coat, 0.4f, 0, a.other, spider ? 3.f : 0.f});
        }
        to.frame = body;
        if (spider) to.ball({0, -15, 5}, {14, 15, 12.5f}, {a.coat, 0.3f, 0, a.other, 3});
        to.ball({0, 0, 1},
            spider         ? Vec3{9.5f, 10, 8}
                : scorpion ? Vec3{11, 14, 6.6f}
                           : Vec3{19, 13, 9},
            {a.coat, 0.6f, 0, darker(a.coat, 0.3f), scorpion ? 2.f : 0.f});
        if (scorpion)
            to.tube({{0, -11, 2}, {0, -23, 9}, {0, -23, 26}, {0, -10 + g.strike * 16, 36 - g.strike * 6},
                        {0, -2 + g.strike * 20, 31 - g.strike * 10}},
                {5.4f, 5, 4.2f, 3.6f, 0.4f}, {a.coat, 0.6f, 0, a.other, 4});
        if (!spider) {
            for (float side : {-1.f, 1.f}) {  // claws
                // How far the inner finger of a claw spreads: 0.5 at rest, 1.5 at the height of a
                // blow.
                const float open = 0.5f + g.strike;
                Vec3 elbow{side * (scorpion ? 17.f : 23.f), 12, 3},
                    wrist{side * (scorpion ? 15.f : 20.f), 22 + g.strike * 7, 6 + g.strike * 5};
                to.tube({{side * 10, 6, 0}, elbow, wrist}, {2.8f, 2.6f, 2.6f}, {a.coat, 0.5f});
                to.tube(
                    {wrist, wrist + Vec3{side * 5, 8, 1}, wrist + Vec3{-side * 1, 17, 2}}, {3, 5.4f, 0.4f}, {a.coat, 0.6f}, {.flat = 0.6f});
                to.tube({wrist, wrist + Vec3{-side * 4 * open, 7, 0}, wrist + Vec3{-side * 3, 14, 1}}, {2, 3, 0.3f},
                    {lighter(a.coat, 0.25f), 0.6f}, {.flat = 0.6f});
                // Without a scorpion's or spider's face the eyes are balls on stalks; the other
                // two get marks on the body further down.
                if (!scorpion)
                    to.tube({{side * 5, 8, 8}, {side * 6, 11, 14}}, {1.2f, 1.2f}, coat),
                        to.ball({side * 6, 11.6f, 15.4f}, 3, {WHITE, 0.4f}), to.ball({side * 6, 13.8f, 15.6f}, 1.6f, dark);
            }
        }
        if (spider || scorpion)
            eyes({0, scorpion ? 3.f : 0.f, 1}, scorpion ? Vec3{11, 14, 6.6f} : Vec3{9.5f, 10, 8}, 20, 20, 24, {220, 40, 40});
    }

    void golem(bool crystal) {
        const float swing = g.wave * g.step, k = 1;
        body = Frame{}.at({0, g.lunge, 30 + g.rise}).turned(g.rear * 0.6f - g.strike * 8, 0, 0);
        // Falls onto its back, not onto its side: 82 degrees up in front and no roll. This
        // replaces the frame above as a whole, lunge and rise included.
        if (g.roll != 0) body = Frame{}.at({0, 0, 12}).turned(82);
        const Clay stone{a.coat, crystal ? 0.9f : 0.05f, crystal ? 0.25f : 0},
            pale{lighter(a.coat, 0.2f), crystal ? 0.9f : 0.05f, crystal ? 0.3f : 0}, moss{a.other, crystal ? 0.6f : 0, crystal ? 0.5f : 0};
        // side shifts the seed by one either way, 3 + side being 2 and 4, so the two sides of a
        // pair get different numbers.
        auto rock = [&](Vec3 at, Vec3 radii, const Clay& clay, uint32_t seed) { to.rock(at * k, radii * k, clay, seed); };
        to.frame = {};
        for (float side : {-1.f, 1.f}) {
            // Standing, the feet are placed in ground coordinates and step in turn; lying, they
            // follow the body. The stone above each foot sits a little past halfway to the hip, so
            // it follows both ends.
            Vec3 foot = g.roll != 0 ? body({side * 9, 0, -24})
                                    : Vec3{side * 10, swing * side + g.lunge, 7 + std::max(0.f, g.other * side) * g.step * 0.3f};
            rock(foot, {8, 9, 8}, stone, 3 + side), rock(mix(foot, body({side * 7, 0, -4}), 0.55f), {6, 6, 7}, pale, 9 + side);
        }
        to.frame = body;
        rock({0, 0, 6}, {18, 14, 17}, stone, 1);
        rock({0, -3, 19}, {15, 12, 9}, moss, 2);
        for (float side : {-1.f, 1.f}) {
            // Arms swing against the foot on the same side. A blow lifts both fists by 34, from
            // -10 to 24, and brings them 18 ahead; the upper arm goes half as far.
            const float up = g.strike * 34, ahead = -swing * side + g.strike * 18;
            rock({side * 20, 0, 14}, {9, 8, 8}, pale, 5 + side);
            rock({side * 25, 3 + ahead * 0.5f, 2 + up * 0.5f}, {6.5f, 6.5f, 8}, stone, 7 + side);
            rock({side * 26, 7 + ahead, -10 + up}, {9.5f, 9.5f, 9}, pale, 11 + side);
        }
        rock({0, 6, 27}, {10, 9, 8.5f}, pale, 4);
        for (float side : {-1.f, 1.f}) to.ball({side * 4, 14, 28}, {2.6f, 1.6f, 1.8f}, {a.light.a ? a.light : Color{255, 220, 90}, 0, 1});
        to.tube({{-4, 14.2f, 22.5f}, {4, 14.2f, 22.5f}}, {1, 1}, dark);
        // Five crystals fan over the back from -1.2 to 1.2 radians, one for each of the colours
        // listed. Without crystals, a twig with two leaves grows on the head where the second
        // colour has more green than red.
        if (crystal)
            for (int i = 0; i < 5; ++i) {
                const Color colors[] = {{120, 220, 255}, {255, 120, 100}, {130, 230, 120}, {255, 220, 100}, {210, 140, 255}};
                const float s = (i - 2) * 0.6f;
                to.tube({{std::sin(s) * 13, -8, 16}, {std::sin(s) * 24, -15, 30 + std::cos(s) * 14}}, {5, 0.3f}, {colors[i], 0.9f, 0.45f},
                    {.sides = 5, .facets = true});
            }
        else if (a.other.g > a.other.r)
            to.tube({{3, -2, 26}, {5, -4, 34}}, {0.8f, 0.6f}, {{90, 140, 70}}), to.ball({8, -4, 36}, {4, 1.5f, 2.6f}, {{120, 180, 80}}),
                to.ball({2, -4, 37}, {3.6f, 1.5f, 2.4f}, {{120, 180, 80}});
    }

    void flower() {
        const float sway = g.wave * 3;
        // body is the blossom. It leans with sway, and the stem's upper end uses the same value,
        // so the two stay together.
        body = Frame{}.at({sway, g.lunge, 34 + g.other}).turned(g.rear * 0.7f - g.strike * 24, 0, g.roll * 0.9f);
        // Must agree with the stem, whose upper end drops to 14 as well when fallen.
        if (g.roll != 0) body.origin.z = 14;
        const Clay leaf{{92, 160, 78}, 0.1f, 0, {132, 198, 96}, 2}, stem{{74, 132, 70}};
        to.frame = Frame{}.at({0, g.lunge, 0});
        for (int i = 0; i < 5; ++i) {  // roots that walk
            // Five roots, 72 degrees apart. i * 2 shifts each one within the wave, so they creep
            // one after the other, by up to 2.7.
            const float angle = i * 1.2566f + 0.3f, step = std::sin(g.wave + i * 2) * g.step * 0.3f;
            to.tube({{0, 0, 12}, {std::sin(angle) * 9, std::cos(angle) * 9, 9}, {std::sin(angle) * 18, std::cos(angle) * 18 + step, 1}},
                {4, 3, 0.8f}, {{134, 98, 62}});
        }
        to.tube({{0, 0, 8}, {sway * 0.5f, 1, 20}, {sway, 0, g.roll != 0 ? 14.f : 32.f}}, {6, 5, 5}, stem);
        for (float side : {-1.f, 1.f})
            to.tube(
                {{side * 3, 0, 16}, {side * 15, 2 + g.strike * 12, 24 + g.strike * 10}, {side * 27, 5 + g.strike * 18, 18 + g.strike * 16}},
                {2, 7, 0.5f}, leaf, {.flat = 0.2f, .across = {0, 1, 0}});
        to.frame = body;
        for (int ring = 0; ring < 2; ++ring)
            for (int i = 0; i < 8; ++i) {
                // Petals stand 45 degrees apart. The inner ring is turned by half a step, shorter
                // and 5 further ahead, so it covers the gaps of the outer one. The across
                // direction is at a right angle to the petal, which keeps its flat side to the
                // front.
                const float angle = i * 0.7854f + ring * 0.39f, out = ring ? 17.f : 23.f;
                Vec3 tip{std::sin(angle) * out, -3.f + ring * 5, 5 + std::cos(angle) * out};
                to.tube({{0, -2, 5}, mix(Vec3{0, -2, 5}, tip, 0.6f) + Vec3{0, 2, 0}, tip}, {3, 6.4f, 0.6f},
                    {ring ? lighter(a.coat, 0.3f) : a.coat, 0.2f}, {.flat = 0.24f, .across = {std::cos(angle), 0, -std::sin(angle)}});
            }
        const Vec3 skull{12, 8, 12}, middle{0, 3, 5};
        to.ball(middle, skull, {a.other, 0.1f});
        eyes(middle, skull, 25, 8, 30);
        // The mouth, with three teeth on a slightly larger ellipsoid so that they lie over the
        // dark.
        to.mark(middle, skull * 1.04f, 0, -30, 36, 20, dark);
        for (float x : {-9.f, 0.f, 9.f}) to.mark(middle, skull * 1.06f, x, -23, 6, 10, {WHITE, 0, 1});
    }

    void ghost(bool fairy) {
        const float hover = 15 + g.wave * 2.5f;
        // Leans 9 degrees ahead when moving and up to 20 in a blow. It takes only 0.3 of the roll,
        // so a fallen one sinks to 5 and tips by 25 degrees.
        body = Frame{}.at({0, g.lunge, g.roll != 0 ? 5 : hover}).turned(g.strike * -20 - g.step, 0, g.roll * 0.3f);
        to.frame = body;
        const Clay veil{a.coat, 0.2f, fairy ? 0.25f : 0.35f}, hem{a.other, 0.2f, 0.4f};
        // How far the veil trails: about 11 when moving, and the breath at rest. The lowest ring
        // takes it 2.4 times, which puts it about 28 behind.
        const float k = fairy ? 0.8f : 1.1f, lag = g.step * 1.2f + g.other;
        to.skirt({{{0, 0, 26 * k}, 5 * k, 4.5f * k}, {{0, 0, 16 * k}, 9 * k, 8 * k}, {{0, -lag, 4}, 11 * k, 10 * k},
                     {{0, -lag * 2.4f - 2, -10 * k}, 4 * k, 4 * k}},
            veil, 6, 0.12f);
        for (float side : {-1.f, 1.f})
            to.tube({{side * 5 * k, 1, 23 * k}, {side * 13 * k, 7 + g.strike * 8, (19 + g.wave * 2 + g.strike * 10) * k},
                        {side * 16 * k, 14 + g.strike * 12, (15 + g.strike * 14) * k}},
                {2.6f * k, 3.6f * k, 4.4f * k}, hem, {.flat = 0.6f, .across = {0, 0, 1}});
        const Vec3 skull = Vec3{12, 12, 12.4f} * k, middle{0, 1, 36 * k};
        if (fairy) {
            to.ball(middle, skull, {{255, 222, 190}, 0, 0.15f});
            // The function gives the edge of the hair by the angle around the head: 30 within 50
            // degrees of the front, which leaves the face free, and -35 elsewhere.
            to.cap(middle, skull * 1.08f, [](float around) { return std::abs(around) < 50 ? 30.f : -35.f; }, {a.other, 0.5f});
            for (float side : {-1.f, 1.f}) {
                to.ball({side * 9, -2, 47 * k}, 4.4f, {a.other, 0.5f});
                // The upper and lower wing flutter with wave, the tips a little more than the
                // middle.
                to.tube({{side * 3, -4, 20 * k}, {side * 18, -12 + g.wave * 3, 34 * k}, {side * 26, -14 + g.wave * 4, 46 * k}}, {1, 9, 2},
                    {mix(a.coat, WHITE, 0.5f), 0.3f, 0.5f}, {.flat = 0.1f, .across = {side * 0.5f, 0, -0.8f}});
                to.tube({{side * 3, -4, 18 * k}, {side * 15, -12 + g.wave * 3, 10 * k}, {side * 20, -13 + g.wave * 4, 2}}, {1, 6, 1.4f},
                    {mix(a.coat, WHITE, 0.5f), 0.3f, 0.5f}, {.flat = 0.1f, .across = {side * 0.5f, 0, 0.8f}});
            }
        } else {
            to.ball(middle, skull, {{40, 34, 62}, 0, 0.3f});
            // The same edge as for hair, but on a larger ellipsoid and further down, so that it
            // forms a hood around the dark face.
            to.cap(
                middle, skull * 1.16f, [](float around) { return std::abs(around) < 52 ? 24.f : -50.f; }, veil);
            to.tube({{0, -2, 46 * k}, {0, -7, 56 * k}, {0, -16 - lag, 58 * k}}, {9, 5, 0.5f}, veil);
        }
        eyes(middle, skull, 24, -4, fairy ? 28.f : 24.f, fairy ? Color{90, 110, 190} : Color{120, 240, 255});
        if (fairy) to.mark(middle, skull * 1.03f, 0, -32, 12, 7, {{220, 90, 100}, 0, 1});
    }

    // --- To stand on

    void cloud() {
        // Hovers by the wave alone. Hurt, fall and blows set it to 0, so the cloud is still then.
        const float d = g.wave * 1.2f;
        to.frame = Frame{}.at({0, 0, 10 + d});
        struct Puff {
            Vec3 at;
            float r;
        };
        // The first entry names its type, which gives the whole list its type. Puffs are wider
        // than high, and those below the middle take the second colour, as a shaded underside.
        for (const auto& [at, r] : {Puff{{0, 0, 0}, 15}, {{15, 4, 1}, 11}, {{-15, 3, 1}, 11}, {{6, 13, -1}, 11}, {{-8, -12, 0}, 12},
                 {{10, -12, 1}, 10}, {{-22, -6, -2}, 7}, {{23, -4, -2}, 7}, {{0, -22, 0}, 8}})
            to.ball(at, {r * 1.25f, r * 1.25f, r * 0.66f}, {at.z < 0 ? a.other : a.coat, 0, 0.12f});
        // Two curls behind, drawn out 9 further while moving.
        for (float side : {-1.f, 1.f})
            to.tube({{side * 8, -24, 3}, {side * 17, -35 - g.step, 6}, {side * 13, -42 - g.step, 11}, {side * 8, -37 - g.step, 10}},
                {6, 5, 3, 1}, {a.other, 0, 0.15f});
    }

    void disc() {  // a lotus
        to.frame = Frame{}.at({0, 0, 9 + g.wave}).turned(0, g.wave * 4);
        for (int ring = 0; ring < 3; ++ring)
            for (int i = 0; i < 10; ++i) {
                // Ten petals a ring, 36 degrees apart, each ring turned by half a petal against
                // the one before. The rings go in from 30 to 24 and 18 while their tips rise from
                // 2 to 7 and 12, which makes a cup around the middle.
                const float angle = (i + ring * 0.5f) * 0.6283f, out = 30 - ring * 6.f;
                Vec3 side{std::sin(angle), std::cos(angle), 0};
                to.tube({side * 8, side * (out * 0.72f) + Vec3{0, 0, -3.f + ring * 2}, side * out + Vec3{0, 0, 2.f + ring * 5}},
                    {3, 7, 0.6f},
                    {ring == 0          ? a.coat
                            : ring == 1 ? lighter(a.coat, 0.3f)
                                        : lighter(a.coat, 0.6f),
                        0.2f},
                    {.flat = 0.26f, .across = {side.y, -side.x, 0}});
            }
        to.ball({0, 0, 1}, {17, 17, 4}, {a.other, 0.3f, 0.2f});
    }

    void blade() {  // a sword that flies
        // The sword lies level with its point ahead, and lifts it by 2.7 degrees while moving.
        to.frame = Frame{}.at({0, 0, 10 + g.wave * 1.4f}).turned(g.step * 0.3f);
        to.tube({{0, -20, 0}, {0, 18, 0}, {0, 40, 0}, {0, 50, 0}}, {8, 8, 6, 0.3f}, {a.coat, 1, 0.15f},
            {.sides = 4, .flat = 0.22f, .facets = true});
        to.tube({{-14, -18, 1}, {0, -22, 0}, {14, -18, 1}}, {2, 4, 2}, {GOLD, 1}, {.flat = 0.6f});
        to.tube({{0, -22, 0}, {0, -38, 0}}, {2.6f, 2.6f}, {a.other, 0.4f, 0, darker(a.other), 5});
        to.ball({0, -40, 0}, 3.6f, {GOLD, 1});
        // The strip of light lies 0.6 above the middle of the blade and takes the animal's light
        // colour where it has some alpha.
        to.tube({{0, -12, 0.6f}, {0, 38, 0.6f}}, {1.6f, 0.8f}, {a.light.a ? a.light : Color{140, 230, 255}, 0, 1, {}, 0, false},
            {.flat = 1.4f});
    }

    void leaf() {
        to.frame = Frame{}.at({0, 0, 9 + g.wave * 1.4f}).turned(g.step * 0.3f);
        // Both ends curl up by 5 to 6 and the middle stays low, where the leaf is widest.
        to.tube({{0, -32, 5}, {0, -14, 0}, {0, 10, 0}, {0, 38, 6}}, {2, 19, 20, 0.6f}, {a.coat, 0.2f, 0, lighter(a.coat, 0.25f), 3},
            {.flat = 0.1f});
        to.tube({{0, -42, 12}, {0, -30, 5}, {0, 34, 6}}, {1.6f, 1.6f, 0.6f}, other);
    }

    void carp() {
        // The swing grows towards the tail, from 0.4 of sway to 2.4 at the fin's tips, 12 when
        // swimming. From the middle forwards there is none, so a saddle stays in place.
        const float sway = g.wave * (g.step > 0 ? 5 : 2.5f);
        body = Frame{}.at({0, g.lunge, 24 + g.wave * 1.5f});
        to.frame = body;
        to.tube({{sway, -34, 1}, {sway * 0.4f, -18, 0}, {0, 0, 0}, {0, 18, 0}, {0, 30, -1}}, {3, 9, 14, 13, 7},
            {a.coat, 0.5f, 0, a.other, 2.4f}, {.flat = 1.1f});
        for (float up : {-1.f, 1.f})
            to.tube({{sway, -32, 1}, {sway * 1.8f, -44, up * 9.f}, {sway * 2.4f, -52, up * 17.f}}, {3, 6, 0.6f}, {lighter(a.coat), 0.2f},
                {.flat = 0.16f, .across = {0, 0.5f, 1}});
        for (float side : {-1.f, 1.f})
            to.tube({{side * 10, 10, -4}, {side * 23, 0, -8 + g.wave * 3}}, {3, 7}, {lighter(a.coat), 0.2f},
                {.flat = 0.16f, .across = {0, 1, 0}});
        to.tube({{0, 8, 12}, {0, -4, 21}, {0, -18, 13}}, {2, 6, 1}, {lighter(a.coat), 0.2f}, {.flat = 0.16f, .across = {0, 0.5f, 1}});
        // The face is part of the trunk's tube here, so the marks get an ellipsoid of 13, the
        // tube's radius at that place.
        eyes({0, 18, 0}, {13, 14, 14}, 46, 12, 24);
        for (float side : {-1.f, 1.f}) to.tube({{side * 4, 34, -4}, {side * 12, 40, -2}, {side * 16, 34, -9}}, {0.9f, 0.8f, 0.3f}, {GOLD});
        if (a.saddled) saddle(13);
    }

    // top is the height of the back above the frame's origin. The cloth is raised by half of it:
    // for 13 its axis is near 6.5 and its upper edge near 17. The frame of the body must be set.
    void saddle(float top) {
        to.tube({{0, -8, top * 0.5f}, {0, 7, top * 0.5f}}, {top * 0.84f, top * 0.84f}, {RED, 0.1f});
        to.tube({{0, -9, top + 3}, {0, 0, top + 1}, {0, 8, top + 4}}, {5, 5.6f, 3.4f}, {{112, 66, 42}, 0.4f}, {.flat = 0.5f});
    }

    void turtle() {
        for (int i = 0; i < 4; ++i) {
            // Legs step in the same diagonal pairs as in fourLegs, but slide without being lifted.
            // They are set in ground coordinates, so the shell rises and falls above them.
            const float side = i % 2 ? -1.f : 1.f, turn = (i == 0 || i == 3) ? 1.f : -1.f;
            to.frame = {};
            to.tube({{side * 15, i < 2 ? 13.f : -13.f, 12}, {side * 21, (i < 2 ? 18.f : -18.f) + g.wave * g.step * turn * 0.6f, 3}},
                {6, 5.4f}, {a.other});
        }
        to.frame = Frame{}.at({0, 0, 17 + g.rise});
        to.ball({0, 0, -2}, {22, 26, 7}, {lighter(a.other, 0.3f)});
        to.ball({0, 0, 1}, {21, 25, 17}, {a.coat, 0.4f, 0, darker(a.coat, 0.3f), 3});
        to.tube({{0, 22, 0}, {0, 32, 5}, {0, 38, 8}}, {6, 5.6f, 6}, other);
        to.ball({0, 40, 9}, {8, 9, 7.4f}, other);
        eyes({0, 40, 9}, {8, 9, 7.4f}, 40, 14, 30);
        horns(5, 5, GOLD);
        if (a.saddled) saddle(15);
    }

    // For animals on four legs the order is fixed: a Build, fourLegs, then head and extras in the
    // frame it leaves. Values missing from a Build keep their defaults. The switch has no default,
    // so a new kind without a case adds nothing.
    void make() {
        switch (a.beast) {
            case Beast::Wolf: {
                Build b{.length = 19, .height = 21, .belly = 8.4f, .neck = 10, .neckUp = 38, .head = 9, .snout = 6, .tail = 1};
                fourLegs(b);
                head(b, 8, 3.6f);
                break;
            }
            case Beast::Dog: {
                Build b{
                    .length = 24, .height = 36, .belly = 11.6f, .leg = 4.4f, .neck = 15, .neckUp = 52, .head = 12, .snout = 7, .tail = 1};
                fourLegs(b);
                head(b, -3, 5);
                // The collar and its bell are placed from the head, below it, so they move with
                // the head and not with the trunk.
                to.tube({{-6, -1, -7}, {0, 4, -9}, {6, -1, -7}}, {1.8f, 2, 1.8f}, {RED});
                to.ball({0, 6, -10.5f}, 2.6f, {GOLD, 1});
                break;
            }
            case Beast::Fox: {
                Build b{
                    .length = 16, .height = 18, .belly = 6.8f, .leg = 2.6f, .neck = 9, .neckUp = 48, .head = 9, .snout = 5.4f, .tail = 1};
                fourLegs(b);
                head(b, 11, 4.4f);
                break;
            }
            case Beast::Tiger: {
                Build b{
                    .length = 21, .height = 22, .belly = 10.4f, .leg = 4.2f, .neck = 9, .neckUp = 30, .head = 11, .snout = 3, .stripes = true};
                fourLegs(b);
                head(b, 4, 4, true);
                break;
            }
            case Beast::Lion: {
                Build b{
                    .length = 21, .height = 24, .belly = 10.4f, .leg = 4.2f, .neck = 11, .neckUp = 42, .head = 11, .snout = 3, .tail = 3};
                fourLegs(b);
                // The mane is a wide, flat ball around the head. It reaches only 6 ahead, while
                // the skull reaches about 14, so the face stands out of it.
                to.ball({0, -2, 2}, {17, 8, 17}, {a.other, 0, 0, darker(a.other, 0.3f), 3});
                head(b, 4, 4, true);
                break;
            }
            case Beast::Bear: {
                Build b{.length = 19, .height = 21, .belly = 12.6f, .leg = 5, .neck = 9, .neckUp = 28, .head = 11.5f, .snout = 4, .tail = 2};
                fourLegs(b);
                head(b, 3.6f, 3.8f, true);
                break;
            }
            case Beast::Mouse: {
                Build b{.length = 12, .height = 12, .belly = 9, .leg = 2.4f, .neck = 7, .neckUp = 30, .head = 9.5f, .snout = 5};
                fourLegs(b);
                head(b, 7, 7, true);
                for (float side : {-1.f, 1.f}) to.tube({{side * 1.5f, 15, -4}, {side * 1.6f, 15.4f, -7}}, {1.2f, 1}, {WHITE});
                break;
            }
            case Beast::Deer: {
                Build b{.length = 17,
                    .height = 28,
                    .belly = 7.6f,
                    .leg = 2.2f,
                    .neck = 17,
                    .neckUp = 62,
                    .head = 7.6f,
                    .snout = 6,
                    .tail = 2,
                    .hoofs = true};
                fourLegs(b);
                head(b, 5, 3);
                antlers();
                break;
            }
            case Beast::Boar: {
                Build b{.length = 18,
                    .height = 18,
                    .belly = 11.6f,
                    .leg = 3.2f,
                    .neck = 8,
                    .neckUp = 12,
                    .head = 10,
                    .snout = 6,
                    .hoofs = true,
                    .mane = true};
                fourLegs(b);
                head(b, 5, 4);
                // Tusks start at the sides of the muzzle, near its end at 13, and point up and
                // out.
                for (float side : {-1.f, 1.f}) to.tube({{side * 4, 12, -3}, {side * 7, 15, 3}}, {1.5f, 0.2f}, {WHITE, 0.6f});
                break;
            }
            case Beast::Horse: {
                Build b{.length = 24,
                    .height = 38,
                    .belly = 11,
                    .leg = 3.2f,
                    .neck = 21,
                    .neckUp = 60,
                    .head = 8.6f,
                    .snout = 10,
                    .tail = 4,
                    .hoofs = true,
                    .mane = true};
                fourLegs(b);
                head(b, 6, 3);
                break;
            }
            // The same measures as the Horse, plus a horn; a change meant for both has to be made
            // in both.
            case Beast::Unicorn: {
                Build b{.length = 24,
                    .height = 38,
                    .belly = 11,
                    .leg = 3.2f,
                    .neck = 21,
                    .neckUp = 60,
                    .head = 8.6f,
                    .snout = 10,
                    .tail = 4,
                    .hoofs = true,
                    .mane = true};
                fourLegs(b);
                head(b, 6, 3);
                to.tube({{0, 5, 9}, {0, 13, 27}}, {2.2f, 0.2f}, {GOLD, 1, 0.2f, WHITE, 4});
                break;
            }
            case Beast::Ox: {
                Build b{.length = 24,
                    .height = 35,
                    .belly = 14,
                    .leg = 4.4f,
                    .neck = 12,
                    .neckUp = 26,
                    .head = 11,
                    .snout = 7,
                    .tail = 3,
                    .hoofs = true};
                fourLegs(b);
                head(b, 3, 4);
                horns(15, 13, {232, 222, 196});
                break;
            }
            case Beast::Qilin: {
                Build b{.length = 24,
                    .height = 37,
                    .belly = 11.6f,
                    .leg = 3.8f,
                    .neck = 18,
                    .neckUp = 56,
                    .head = 10,
                    .snout = 7,
                    .tail = 4,
                    .hoofs = true,
                    .mane = true};
                fourLegs(b);
                head(b, 6, 3.4f);
                antlers();
                for (float side : {-1.f, 1.f})
                    to.tube({{side * 3, 15, -1}, {side * 12, 18, 2}, {side * 16, 13, -6}}, {0.8f, 0.8f, 0.3f}, {GOLD});
                break;
            }
            case Beast::Crane: bird(1, 17, false, false); break;
            case Beast::Eagle: bird(1.25f, 8, true, false); break;
            case Beast::Bat: bird(0.9f, 3, false, true); break;
            case Beast::Snake: snake(1); break;
            case Beast::Hydra: snake(9); break;
            case Beast::Crab: shell(false, false); break;
            case Beast::Scorpion: shell(true, false); break;
            case Beast::Spider: shell(false, true); break;
            case Beast::Golem: golem(false); break;
            case Beast::Crystal: golem(true); break;
            case Beast::Flower: flower(); break;
            case Beast::Ghost: ghost(false); break;
            case Beast::Fairy: ghost(true); break;
            case Beast::Cloud: cloud(); break;
            case Beast::Disc: disc(); break;
            case Beast::Blade: blade(); break;
            case Beast::Leaf: leaf(); break;
            case Beast::Carp: carp(); break;
            case Beast::Turtle: turtle(); break;
            case Beast::COUNT: break;
        }
    }
};

}  // namespace

// Adds the whole animal in the given pose and hands the Sculpture back with its frame reset.
void addAnimal(Sculpture& to, const Animal& animal, const DollPose& pose) {
    // Must come before the first piece. Of the builders, fourLegs alone calls showFrom itself,
    // ahead of the neck; for the others the next such call is the one below.
    if (animal.onlyHead) to.hideFrom();
    Maker maker{to, animal, gaitOf(pose)};
    maker.make();
    // Called for every animal, so that pieces added afterwards do not fall under a hideFrom still
    // open.
    to.showFrom();
    // The builders leave the frame at their last piece; without this, whatever is added next would
    // be placed from there.
    to.frame = {};
}

}  // namespace art
