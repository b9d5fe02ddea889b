// One side of a fight: its attributes, and what skills, talents and buffs do for it.
//
//     const Blows::Blow blow = strike(practice, Fighter::of(player, Fighter::Beast, skill.bid), Fighter::of(wolf, now), skill);
#pragma once

#include "core/config/SkillConfig.h"
#include "practice/world/Blows.h"

struct Fighter {
    enum Kind { Person, Beast, Boss };
    Kind kind = Person;
    msg::s10203 strength;
    bool isWeak = false;  // less than three tenths of its life are left
    Effects effects;

    static Fighter of(Practice::Player& player, Kind foe, int skill = 0);  // with that skill
    static Fighter of(const Land::Beast& beast, double now);
    static Fighter of(const Land::Foe& foe, double now);
};

Blows::Blow strike(Practice& practice, const Fighter& by, const Fighter& at, const SkillRow& skill);
