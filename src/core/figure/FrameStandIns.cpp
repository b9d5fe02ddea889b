/*
 * Paints pictures in code for frame sets. The folder in a job's path decides the kind, and the
 * kind decides which model goes into the clay and with what scale, turn and ground. After the
 * switch one shared ending draws the clay and turns the bitmap's own measures back into design
 * pixels for `at`. The clay and the pose live only for the length of one call, so calls share no
 * changing state of this file.
 */
#include "core/figure/FrameStandIns.h"

#include <cmath>
#include <cstdlib>

#include "core/config/GameConfig.h"
#include "engine/draw/DollLooks.h"

using namespace art;
using namespace GameConfig::ActionType;

namespace FrameStandIns {

namespace {

enum class Kind { Body, Weapon, Charm, Wing, Mount, MountFront, Pet, Fairy, Npc, Monster, Thing, Treasure, Effect };

// The first folder found in the path wins. The slashes on both sides belong to the match:
// "/mount/" is not found in ".../mountFront/...", and a path that begins with "player/" has no
// slash before it and so does not count as a body.
Kind kindOf(const std::string& path) {
    const std::pair<std::string_view, Kind> folders[] = {{"/player/", Kind::Body}, {"/weapon/", Kind::Weapon}, {"/auxiliary/", Kind::Charm},
        {"/wing/", Kind::Wing}, {"/mount/", Kind::Mount}, {"/mountFront/", Kind::MountFront}, {"/pet/", Kind::Pet},
        {"/sprite/", Kind::Fairy}, {"/npc/", Kind::Npc}, {"/elem/", Kind::Thing}, {"/treasure/", Kind::Treasure}, {"/mon/", Kind::Monster}};
    for (const auto& [folder, kind] : folders)
        if (path.find(folder) != path.npos) return kind;
    // A path with none of these folders is an effect only if it begins with "effect/"; whatever is
    // left counts as a monster.
    return path.starts_with("effect/") ? Kind::Effect : Kind::Monster;
}

constexpr int kLargeBeast = 200;  // what the sets of large wings and pets add to the small ones'; of players: FASHIONS
constexpr float kPlayer = 1.5f, kLargePlayer = 3.9f;  // pixels for the dolls' own

// Several actions may share a move: attacks 7 and 8 both thrust, 3 and 10 both smash. An action
// that is not listed stands, so a new one needs a case here before it is seen to move.
Move moveOf(int action) {
    switch (action) {
        case FStateMove: return Move::Walk;
        case FStateHurt: return Move::Hurt;
        case FStateHorseStand: return Move::Ride;
        case FStateHorseMove: return Move::RideWalk;
        case FStateDeath: return Move::Fall;
        case FStateSit:
        case FStateDoubleSit: return Move::Sit;
        case FStateAttack1: return Move::Slash;
        case FStateAttack2: return Move::Upward;
        case FStateAttack3: return Move::Smash;
        case FStateAttack4: return Move::Cast;
        case FStateAttack5: return Move::Spin;
        case FStateAttack6: return Move::Throw;
        case FStateAttack7: return Move::Thrust;
        case FStateAttack8: return Move::Thrust;
        case FStateAttack9: return Move::Glide;
        case FStateAttack10: return Move::Smash;
        case FStateJump1: return Move::Leap;
        case FStateJump2: return Move::Flip;
        case FStateJump3: return Move::Glide;
        case FStateRideUp:
        case FStateRideDown: return Move::Leap;
        default: return Move::Stand;
    }
}

}  // namespace

// The values set before the switch are the common case, and a kind changes only what differs.
// `ground` says how many design pixels below the middle of the set the model's ground lies; `turn`
// is in degrees.
Bitmap paint(const Job& job, Rect& at) {
    const Kind kind = kindOf(job.path);
    const DollPose pose{moveOf(job.action), job.phase};
    Sculpture clay;
    // A view is an eighth of a full turn: view 1 gives 45 degrees, view 7 gives 315. By default
    // the ground lies half the figure's height below the middle.
    float scale = kPlayer, ground = job.size.height / 2, turn = static_cast<float>(job.view) * 45;
    switch (kind) {
        case Kind::Body:
        case Kind::Weapon:
        case Kind::Charm: {
            const bool large = job.id % 100 >= FASHIONS;
            // Large sets have a fixed turn, so the job's view makes no difference to them.
            if (large) scale = kLargePlayer, ground = 205, turn = 66;
            if (kind == Kind::Body) {
                addPerson(clay, playerOf(job.id), pose);
                break;
            }
            // Cut where the body of its career hides it.
            const Person wearer = playerOf(job.id / 100 % 2 ? 100 : 200);
            // The wearer goes in between these two calls and before the weapon, as it is here only
            // to cover parts of it. The hundreds of the id choose the wearer: 1105 gives 11, which
            // is odd, so body 100; 1205 gives 12, so body 200.
            clay.hideFrom();
            addPerson(clay, wearer, pose);
            clay.showFrom();
            addWeapon(clay, kind == Kind::Weapon ? weaponOf(job.id) : charmOf(job.id), wearer, pose);
            break;
        }
        case Kind::Wing: {
            // The last three digits tell the size and the last two the design: 1203 leaves 203, a
            // large set of design 3, while 1103 leaves 103, a small set of the same design.
            const bool large = job.id % 1000 >= kLargeBeast;
            if (large) scale = 3.4f, turn = 90, ground = 0;
            else ground = 43;  // the model stands above the back that it grows from
            Wings wings = wingsOf(job.id % 100);
            wings.half = large;  // windows show them as two, one mirrored
            addWings(clay, wings, pose);
            break;
        }
        case Kind::Mount:
        case Kind::MountFront: {
            // Mounts are drawn on high canvases: `height` 390 in their table stands them on the ground.
            const int number = job.id % 100;
            Animal mount = mountOf(number);
            ground = number <= MOUNTS_TO_SIT_ON ? 165 : 180;
            scale = 1.2f * mount.size;
            if (kind == Kind::MountFront) {
                // The part before the rider exists in views 1 and 2 only. The others return here
                // with a bitmap of one point, and `at` keeps what the caller had in it.
                if (job.view != 1 && job.view != 2) return Bitmap(1, 1);
                mount.onlyHead = true;
            }
            addAnimal(clay, mount, pose);
            break;
        }
        case Kind::Pet: {
            const Figurine pet = petOf(job.id % 100);
            // The limit for pets is 300: 22101 leaves 101, a small pet of design 1.
            const bool large = job.id % 1000 >= 300;
            addFigurine(clay, pet, pose);
            scale = pet.size() * (large ? 3.2f : 1);
            if (large) turn = 60, ground = 130;
            break;
        }
        case Kind::Fairy:
            addAnimal(clay, fairyOf(job.id), pose);
            scale = 1;
            break;
        case Kind::Npc: {
            const Figurine npc = npcOf(job.id);
            addFigurine(clay, npc, pose);
            scale = 1.4f * npc.size();
            break;
        }
        case Kind::Treasure:  // a weapon by itself, floating upright; the folder names whose it is
            turn = 66, scale = kLargePlayer;
            // The ground swings around 30: 36 at phase 0.25, 24 at 0.75. Phases 0 and 1 both give
            // 30, so a loop closes without a jump.
            ground = 30 + 6 * std::sin(job.phase * 6.2831853f);
            // Reads the number behind the last slash: ".../treasure/1105" gives 1105. The path
            // must therefore end with that folder, without a slash after it.
            addArm(clay, weaponOf(std::atoi(job.path.c_str() + job.path.rfind('/') + 1)));
            break;
        case Kind::Thing:
            turn = 70;
            addThing(clay, thingOf(job.id), job.phase);
            break;
        default: {
            const Figurine monster = monsterOf(job.id);
            addFigurine(clay, monster, pose);
            // Figures of up to 130 keep the plain scale, higher ones grow with their height. A
            // person of height 260 and size 1 gets 1.35 * 2.6 = 3.51.
            scale = (monster.isPerson ? 1.35f : 1) * (job.size.height > 130 ? job.size.height / 100 : 1) * monster.size();
        }
    }
    int left = 0, top = 0;
    Sculpture::View view{.turn = turn, .scale = scale * job.detail};
    if (pose.move == Move::Hurt) view.wash = {255, 90, 70, 60};
    Bitmap bitmap = clay.draw(view, left, top);
    // The clay was drawn `detail` times larger, and `k` takes that back. With detail 2, a bitmap
    // 200 high, top -180 and ground 60, h is 100 and y is -60 + 90 - 100 = -70: the picture
    // reaches from 70 below the middle to 30 above it.
    const float k = 1 / job.detail, h = static_cast<float>(bitmap.height) * k;
    at = {static_cast<float>(left) * k, -ground - static_cast<float>(top) * k - h, static_cast<float>(bitmap.width) * k, h};
    return bitmap;
}

bool isEffect(const std::string& path) { return path.starts_with("effect/"); }

}  // namespace FrameStandIns
