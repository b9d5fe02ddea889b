// What a blow does, by the attributes of both sides.
//
//     const Blows::Blow blow = Blows::strike(practice, Blows::strengthOf(role, true), Blows::strengthOf(wolf), {.force = 180, .isSkill = true});
#pragma once

#include "practice/RoleRecord.h"
#include "practice/world/Land.h"

namespace Blows {

// What a side brings into a fight: its attributes, and in `hurt` and `be_hurt` also what only counts against such a foe.
msg::s10203 strengthOf(const RoleRecord& role, bool isAgainstBeast);
msg::s10203 strengthOf(const Land::Beast& beast);
msg::s10203 strengthOf(const Land::Foe& foe);
msg::s10203 strengthOf(const msg::SceneRole& one);  // of the server's own people

struct Manner {
    int64_t force = 100;  // per cent of the attack
    bool isSkill = false;
};
struct Blow {
    int64_t damage = 0;
    int mark = 0;  // how it is shown: Evaded, Critical, Lucky or Blocked; 0 as it is
};
inline constexpr int kEvaded = 5, kCritical = 6, kLucky = 12, kBlocked = 13;
Blow strike(Practice& practice, const msg::s10203& by, const msg::s10203& at, const Manner& manner);
int64_t thrownBack(const RoleRecord& role, int64_t damage);  // of a skill's, to who struck the role
bool isDazed(Practice::Player& by, const Land::Beast& beast);  // by that player's strokes, and misses its turn

}  // namespace Blows
