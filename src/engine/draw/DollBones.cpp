/*
 * Turns a pose, meaning a move and a phase within it, into joint positions and frames for drawing
 * a figure. stanceOf picks a set of angles and offsets for the move, either by formula from the
 * phase or by blending between key stances through play. bonesOf then adjusts those angles for the
 * person's clothes and build and walks outward from the hips to chest, head, arms, legs and grips,
 * each part placed in the frame of the one before. Nothing is kept between calls, so the same pose
 * and person give the same bones.
 */
#include "engine/draw/DollBones.h"

#include <algorithm>
#include <cstring>

namespace art {

namespace {

constexpr float PI = 3.14159265f;
// Counts the floats in a Stance so that between can treat it as a flat array. This holds only
// while Stance, its limbs included, is made of floats alone; a member of another type would have
// its bits blended as if they were floats.
constexpr int FIELDS = sizeof(Stance) / sizeof(float);

// Blends every field in a straight line, t = 0 giving a and t = 1 giving b. Angles get no
// wrap-around: from 350 to 10 the result passes through 180, so neighbouring keys must hold angles
// that are numerically close.
Stance between(const Stance& a, const Stance& b, float t) {
    float from[FIELDS], to[FIELDS];
    // Copying through memcpy reads the struct as floats without breaking the aliasing rules, which
    // a pointer cast would do; it needs Stance to stay trivially copyable.
    std::memcpy(from, &a, sizeof a), std::memcpy(to, &b, sizeof b);
    for (int i = 0; i < FIELDS; ++i) from[i] += (to[i] - from[i]) * t;
    Stance out;
    std::memcpy(&out, from, sizeof out);
    return out;
}

// One moment of a move: the stance to be reached exactly when the phase equals at.
struct Key {
    float at;
    Stance stance;
};

// Finds the first key at or after the phase and eases into it from the key before. Keys must be in
// ascending order of at, and there must be at least one, since the first is read before the loop
// and the last may be returned after it.
Stance play(std::initializer_list<Key> keys, float phase) {
    const Key* before = keys.begin();
    for (const Key& key : keys) {
        if (key.at >= phase) {
            // True for the first key, where before still points at the key itself, so a phase at
            // or below the first key holds that stance. It also keeps the division below from
            // being by zero when two keys share a time.
            if (key.at <= before->at) return key.stance;
            float t = (phase - before->at) / (key.at - before->at);
            // The smoothing makes the motion slow at both keys and fastest midway: t = 0.25
            // becomes 0.15625, while 0.5 stays 0.5. In Slash, phase 0.4 lies halfway between 0.28
            // and 0.52, so twist is halfway from 42 to -28, which is 7.
            return between(before->stance, key.stance, t * t * (3 - 2 * t));
        }
        before = &key;
    }
    // A phase beyond the last key holds the last stance.
    return before->stance;
}

// On guard: the blow begins and ends here.
constexpr Stance READY{
    .rise = -2, .twist = 12, .right = {28, 16, 62}, .left = {24, 24, 58}, .rightLeg = {-14, 9, 14}, .leftLeg = {20, 8, 18}, .weapon = 74};

}  // namespace

// Gives the stance for a move at its phase. Designated fields must follow the order in which
// Stance declares them, and those left out take its defaults. Nothing pins the feet to the ground,
// so a change to rise or lean usually needs matching changes to leg swing and bend.
Stance stanceOf(const DollPose& pose) {
    // Both waves have the same value at phase 0 and 1, so moves built on them alone repeat without
    // a jump.
    float p = pose.phase, wave = std::sin(p * 2 * PI), other = std::cos(p * 2 * PI);
    switch (pose.move) {
        case Move::Stand:
            // The rise runs from 0 at phase 0 down to -1.8 at phase 0.5, so breathing only ever
            // sinks the hips below their resting height.
            return {.rise = 0.9f * other - 0.9f,
                .twist = 2,
                .bow = other * 1.2f,
                .nod = other * 1.5f,
                .right = {8 + other * 2, 15 + other, 26},
                .left = {6 + other * 2, 15 + other, 22},
                .rightLeg = {-3, 5, 2},
                .leftLeg = {5, 5, 4},
                .weapon = 34,
                .roll = 30,
                .drift = 2 + wave * 1.5f};
        case Move::Walk: {
            float back = -wave;
            // The second argument is the direction in which the first is changing, so the knee
            // bends only while the leg travels forward and stays at 8 while it travels back. At
            // phase 0 the left leg has swing 4 and bend 70, the right leg swing 4 and bend 8.
            auto leg = [](float w, float o) { return Limb{w * 40 + 4, 3, std::max(0.f, o) * 62 + 8}; };
            // The absolute value peaks twice in a cycle, giving one bob for each step, between
            // -2.6 and -0.2. Each arm takes the opposite wave to the leg on its own side. The look
            // gives back 9 of the 11 degrees of twist, so the head stays nearly still while the
            // chest turns.
            return {.rise = std::abs(wave) * 2.4f - 2.6f,
                .lean = -11,
                .twist = wave * 11,
                .look = -wave * 9,
                .nod = 6,
                .right = {wave * 40 + 8, 12, 54},
                .left = {back * 44 + 8, 12, 52},
                .rightLeg = leg(back, -other),
                .leftLeg = leg(wave, other),
                .weapon = -34,
                .roll = 24,
                .drift = 11 + other * 2};
        }
        case Move::Sit:
            return {.rise = -25 + other * 0.5f,
                .bow = other,
                .nod = -2,
                .right = {40, 16, 56},
                .left = {40, 16, 56},
                .rightLeg = {78, 42, 122},
                .leftLeg = {78, 42, 122},
                .weapon = 90,
                .drift = 1};
        case Move::Ride:
        case Move::RideWalk: {
            // Sits low in its own picture: mounts raise their riders by more than their backs are high.
            float trot = pose.move == Move::RideWalk ? std::abs(wave) * 3 : other * 0.7f;
            // While the mount walks, the rider bobs twice a cycle by up to 3 and leans forward; at
            // rest there is only a slow sway of 0.7 either way.
            return {.rise = trot - 27,
                .lean = pose.move == Move::RideWalk ? -7.f : 0.f,
                .nod = 2,
                .right = {26, 14, 48},
                .left = {42, 8, 50},
                .rightLeg = {48, 40, 62},
                .leftLeg = {48, 40, 62},
                .weapon = 70,
                .drift = pose.move == Move::RideWalk ? 10 + other * 2 : 2 + wave};
        }
        case Move::Hurt:
            // Phase is not used here, so the figure holds this one recoil for the whole move. A
            // positive lean tips backwards, as the negative one in Walk tips forwards.
            return {.rise = -4,
                .ahead = -3,
                .lean = 17,
                .bow = -14,
                .nod = -16,
                .right = {-34, 40, 40},
                .left = {-22, 46, 48},
                .rightLeg = {24, 8, 12},
                .leftLeg = {-8, 10, 34},
                .weapon = 40,
                .drift = -8};
        case Move::Fall:
            // Also a fixed pose: lean 88 lays the body almost flat on its back, and rise -27
            // brings the hips from 32 down to 5.
            return {.rise = -27,
                .lean = 88,
                .bow = -4,
                .look = 16,
                .right = {18, 58, 14},
                .left = {-10, 62, 26},
                .rightLeg = {6, 13, 12},
                .leftLeg = {22, 14, 46},
                .weapon = 10,
                .drift = 0};
        case Move::Slash:  // from the shoulder, down across the front
            // Starting and ending on READY lets blows follow one another without a jump. The look
            // runs against the twist in each key between, so the face stays closer to the front
            // than the chest does.
            return play({{0, READY},
                            {0.28f,
                                {.rise = -1,
                                    .ahead = -2,
                                    .lean = 4,
                                    .twist = 42,
                                    .look = -26,
                                    .right = {158, 26, 66},
                                    .left = {48, 30, 40},
                                    .rightLeg = {-20, 10, 16},
                                    .leftLeg = {24, 8, 20},
                                    .weapon = 96,
                                    .drift = 0}},
                            {0.52f,
                                {.rise = -6,
                                    .ahead = 7,
                                    .lean = -14,
                                    .twist = -28,
                                    .look = 18,
                                    .right = {62, -6, 8},
                                    .left = {-38, 34, 34},
                                    .rightLeg = {-34, 8, 18},
                                    .leftLeg = {46, 8, 44},
                                    .weapon = 8,
                                    .drift = 12}},
                            {0.74f,
                                {.rise = -6,
                                    .ahead = 7,
                                    .lean = -16,
                                    .twist = -44,
                                    .look = 26,
                                    .right = {22, -22, 14},
                                    .left = {-44, 34, 34},
                                    .rightLeg = {-34, 8, 18},
                                    .leftLeg = {46, 8, 44},
                                    .weapon = -8,
                                    .drift = 8}},
                            {1, READY}},
                p);
        case Move::Upward:  // back up the same way
            // The first key is close to the 0.74 key of Slash instead of READY, so the arm is
            // already low across the body at phase 0. Changing the low end of one calls for the
            // same change in the other.
            return play({{0,
                             {.rise = -5,
                                 .lean = -12,
                                 .twist = -36,
                                 .look = 20,
                                 .right = {16, -20, 18},
                                 .left = {-30, 30, 34},
                                 .rightLeg = {-26, 8, 14},
                                 .leftLeg = {36, 8, 34},
                                 .weapon = -4}},
                            {0.5f,
                                {.rise = 1,
                                    .ahead = 4,
                                    .lean = 3,
                                    .twist = 34,
                                    .look = -20,
                                    .right = {128, 40, 10},
                                    .left = {-10, 40, 40},
                                    .rightLeg = {-22, 8, 10},
                                    .leftLeg = {26, 8, 18},
                                    .weapon = 30,
                                    .drift = 8}},
                            {1, READY}},
                p);
        case Move::Thrust:
            // The keys at 0.55 and 0.75 differ only slightly in the right arm and in drift, which
            // holds the lunge at full reach before the return to guard.
            return play({{0, READY},
                            {0.3f,
                                {.rise = -3,
                                    .ahead = -4,
                                    .lean = 4,
                                    .twist = 48,
                                    .look = -34,
                                    .right = {-12, 20, 96},
                                    .left = {74, 12, 12},
                                    .rightLeg = {-12, 8, 30},
                                    .leftLeg = {24, 8, 18},
                                    .weapon = 4}},
                            {0.55f,
                                {.rise = -9,
                                    .ahead = 11,
                                    .lean = -18,
                                    .twist = -30,
                                    .look = 26,
                                    .right = {86, 2, 2},
                                    .left = {-56, 26, 22},
                                    .rightLeg = {-46, 8, 12},
                                    .leftLeg = {62, 8, 62},
                                    .weapon = 2,
                                    .drift = 14}},
                            {0.75f,
                                {.rise = -9,
                                    .ahead = 11,
                                    .lean = -18,
                                    .twist = -30,
                                    .look = 26,
                                    .right = {84, 2, 4},
                                    .left = {-56, 26, 22},
                                    .rightLeg = {-46, 8, 12},
                                    .leftLeg = {62, 8, 62},
                                    .weapon = 2,
                                    .drift = 8}},
                            {1, READY}},
                p);
        case Move::Spin: {
            // The whole body makes one full turn over the phase, so start and end face the same
            // way. The rise goes from -4 to 5 at the halfway point and back.
            Stance s{.rise = -4 + std::sin(p * PI) * 9,
                .turn = p * 360,
                .lean = -5,
                .right = {74, 62, 6},
                .left = {60, 66, 20},
                .rightLeg = {-16, 14, 30},
                .leftLeg = {12, 10, 12},
                .weapon = 6,
                .roll = 40,
                .drift = 10};
            return s;
        }
        case Move::Smash:
            // The hips go up to 44 with both knees well bent, then drop to 21 for the blow. From
            // 0.62 to 0.82 the body keeps still and only the right arm, weapon and drift change,
            // so the impact is held.
            return play({{0, READY},
                            {0.4f,
                                {.rise = 12,
                                    .ahead = 2,
                                    .lean = 10,
                                    .bow = -10,
                                    .nod = -6,
                                    .right = {172, 12, 40},
                                    .left = {164, 10, 50},
                                    .rightLeg = {-18, 8, 60},
                                    .leftLeg = {28, 8, 70},
                                    .weapon = 112,
                                    .drift = -4}},
                            {0.62f,
                                {.rise = -11,
                                    .ahead = 8,
                                    .lean = -26,
                                    .bow = 12,
                                    .nod = -12,
                                    .right = {50, -6, 6},
                                    .left = {44, -4, 12},
                                    .rightLeg = {-20, 16, 52},
                                    .leftLeg = {60, 14, 76},
                                    .weapon = 6,
                                    .drift = 14}},
                            {0.82f,
                                {.rise = -11,
                                    .ahead = 8,
                                    .lean = -26,
                                    .bow = 12,
                                    .nod = -12,
                                    .right = {46, -6, 8},
                                    .left = {44, -4, 12},
                                    .rightLeg = {-20, 16, 52},
                                    .leftLeg = {60, 14, 76},
                                    .weapon = 2,
                                    .drift = 4}},
                            {1, READY}},
                p);
        case Move::Cast:  // the weapon stands upright before the face, the free hand calls
            return play({{0, READY},
                            {0.35f,
                                {.rise = 1,
                                    .bow = -4,
                                    .right = {52, 8, 96},
                                    .left = {112, 30, 40},
                                    .rightLeg = {-4, 8, 4},
                                    .leftLeg = {8, 8, 8},
                                    .weapon = 40,
                                    .drift = -3}},
                            {0.7f,
                                {.rise = 4,
                                    .lean = 3,
                                    .bow = -7,
                                    .nod = -8,
                                    .right = {96, 34, 16},
                                    .left = {104, 44, 12},
                                    .rightLeg = {-4, 10, 2},
                                    .leftLeg = {10, 10, 8},
                                    .weapon = 74,
                                    .drift = -6}},
                            {1, READY}},
                p);
        case Move::Throw:
            // The left arm throws, going from swing -40 to 92, so the twist has the opposite signs
            // to those in Slash, and the right arm swings back as a counterweight.
            return play({{0, READY},
                            {0.35f,
                                {.rise = -1,
                                    .lean = 8,
                                    .twist = -38,
                                    .look = 26,
                                    .right = {60, 20, 30},
                                    .left = {-40, 40, 80},
                                    .rightLeg = {16, 8, 18},
                                    .leftLeg = {-20, 8, 14},
                                    .weapon = 60}},
                            {0.6f,
                                {.rise = -4,
                                    .ahead = 6,
                                    .lean = -14,
                                    .twist = 36,
                                    .look = -26,
                                    .right = {-34, 34, 30},
                                    .left = {92, 4, 2},
                                    .rightLeg = {42, 8, 40},
                                    .leftLeg = {-32, 8, 12},
                                    .weapon = 40,
                                    .drift = 10}},
                            {1, READY}},
                p);
        case Move::Leap: {
            // The arc is finished early: it peaks near phase 0.45, is back to 0 near 0.91, and the
            // cap keeps it there instead of letting it go negative.
            float up = std::sin(std::min(p * 1.1f, 1.f) * PI);
            return {.rise = -4 + up * 6,
                .lean = -12,
                .nod = 6,
                .right = {-24, 44 + up * 20, 20},
                .left = {62 + up * 16, 30, 24},
                .rightLeg = {-34, 6, 46},
                .leftLeg = {66, 6, 84},
                .weapon = 40,
                .drift = 13 + wave * 2};
        }
        case Move::Flip:
            // Lean runs from 0 to -360, one forward somersault about the hips that ends upright,
            // with the knees tucked all the way.
            return {.rise = 8,
                .lean = -p * 360,
                .bow = 24,
                .nod = 10,
                .right = {52, 20, 70},
                .left = {52, 20, 70},
                .rightLeg = {92, 8, 104},
                .leftLeg = {96, 8, 104},
                .weapon = 60,
                .drift = 8};
        case Move::Glide:
            // The nod of 36 gives back most of the lean of -46, so the head looks ahead while the
            // body lies forward.
            return {.rise = 4,
                .lean = -46,
                .nod = 36,
                .right = {-56, 30, 6},
                .left = {-56, 30, 6},
                .rightLeg = {-10, 5, 8},
                .leftLeg = {-22, 5, 30},
                .weapon = 20,
                .drift = 18};
        default: return {};
    }
}

// Builds the skeleton from the hips outward. In the paired arrays index 0 is the right side and 1
// the left. The order matters: the chest needs the finished body frame, and the head and arms need
// the chest.
Bones bonesOf(const DollPose& pose, const Person& person) {
    Stance s = stanceOf(pose);
    if ((person.cut == Cut::Gown || person.cut == Cut::Robe) && pose.move == Move::Walk)  // small steps below long clothes
        for (Limb* leg : {&s.rightLeg, &s.leftLeg}) leg->swing *= 0.62f, leg->bend *= 0.5f;
    // Shoulders take only three tenths of the change in girth, while the hip joints below take all
    // of it. At girth 1.5 shoulders of 11 become 12.65, and hips of 4.6 become 6.9.
    const float girth = person.girth, leg = 15.5f, upper = 12, lower = 11.5f, shoulders = (person.lady ? 9.2f : 11) * (0.7f + 0.3f * girth);
    Bones b;
    b.drift = s.drift;
    Frame body;
    // The two leg parts add up to 31, so with straight legs and no rise the feet end 1 above the
    // origin.
    body.origin = {0, s.ahead, 32 + s.rise};
    body = body.turned(s.lean, s.turn, s.tilt);
    b.hips = body;
    // Bow and twist start above the hips, so they move chest, head and arms but leave the legs
    // alone. Bow is negated, so a positive value bends forwards, the reverse of lean.
    b.chest = body.at({0, 0, 7}).turned(-s.bow, -s.twist);
    // The head inherits the chest's bow and adds three tenths more, so a bow of 10 tips it by 13
    // before the nod is applied.
    b.head = b.chest.at({0, 0.5f, 20}).turned(-s.bow * 0.3f + s.nod, -s.look);
    // A limb hangs down, swings to the front and spreads to its side.
    auto reach = [](const Frame& f, Vec3 from, const Limb& limb, float side, float first, float second, float bendsTo, Vec3& joint,
                     Vec3& end) {
        // Multiplying by side mirrors the spread, so a positive value moves either limb outwards
        // and a negative one brings it across the body.
        Frame l = f.at(from).turned(limb.swing, 0, -limb.spread * side);
        joint = l({0, 0, -first});
        // The second part turns from the first part's frame at the joint, so its bend adds to the
        // swing. With bendsTo at 1 the elbow folds forwards, and at -1 the knee folds backwards,
        // which lets stances give both as positive angles.
        Frame second_ = l.at({0, 0, -first}).turned(limb.bend * bendsTo);
        end = second_({0, 0, -second});
        return second_;
    };
    for (int i = 0; i < 2; ++i) {
        float side = i ? -1.f : 1.f;
        const Limb &arm = i ? s.left : s.right, &foot = i ? s.leftLeg : s.rightLeg;
        b.shoulder[i] = b.chest({side * shoulders, 0, 16.5f});
        Frame fore = reach(b.chest, {side * shoulders, 0, 16.5f}, arm, side, upper, lower, 1, b.elbow[i], b.hand[i]);
        b.hip[i] = b.hips({side * 4.6f * girth, 0, 0});
        // The returned frame is dropped because only the knee and foot positions are wanted; for
        // the arm it is kept to aim the grip.
        reach(b.hips, {side * 4.6f * girth, 0, 0}, foot, side, leg, leg, -1, b.knee[i], b.foot[i]);
        // The left hand has a fixed angle of 80, so the weapon field affects only the right.
        float angle = (i ? 80 : s.weapon) * PI / 180;
        // At angle 0 the blade carries on along the forearm, at 90 it stands square to it, and
        // above 90, as in the raised Smash at 112, it tips back towards the elbow.
        Vec3 blade = fore.z * -std::cos(angle) + fore.y * std::sin(angle);
        // Roll pushes the right blade sideways. At roll 30 this adds half a unit across a
        // direction of length one, which turns it by about 27 degrees and not by 30.
        if (!i) blade = blade + fore.x * std::sin(s.roll * PI / 180);
        (i ? b.otherGrip : b.grip) = Frame::along(b.hand[i], blade, fore.z);
    }
    return b;
}

}  // namespace art
