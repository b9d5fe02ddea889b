// The joints of a doll on two legs, and how they stand in each movement.
#pragma once

#include <array>

#include "engine/draw/Dolls.h"

namespace art {

// Degrees: `swing` to the front, `spread` to the side, `bend` of the elbow or knee.
struct Limb {
    float swing = 0, spread = 0, bend = 0;
};

struct Stance {
    float rise = 0, ahead = 0;  // of the hips
    float turn = 0, lean = 0, tilt = 0;  // of all of it
    float twist = 0, bow = 0;  // of the chest above the hips
    float look = 0, nod = 0;  // of the head
    Limb right, left, rightLeg, leftLeg;
    float weapon = 60, roll = 0;  // how far the weapon stands up from the forearm, and out to the side
    float drift = 0;  // where loose cloth and hair lag, to the back
};
Stance stanceOf(const DollPose& pose);

struct Bones {
    Frame hips, chest, head;
    std::array<Vec3, 2> shoulder, elbow, hand, hip, knee, foot;  // right, left
    Frame grip, otherGrip;  // z along the weapon, y where the palm looks
    float drift = 0;
};
Bones bonesOf(const DollPose& pose, const Person& person);

}  // namespace art
