// What a role's passive skills, potentials and talents do in its fights, as their tables tell. Those that raise attributes count among them.
#pragma once

#include <vector>

#include "chapter.pb.h"
#include "core/config/SkillConfig.h"
#include "practice/Practice.h"

namespace Boons {
std::vector<int> passiveSkills(Practice::Player& player);  // one more with each turn, and what scriptures have taught
Effects of(Practice::Player& player, int skill = 0);  // and what counts for that skill only
int coolDownOf(Practice::Player& player, const SkillRow& skill);  // milliseconds
std::vector<msg::SkillPotential> potentialsOf(Practice::Player& player);  // by skill, with the talents that shorten its cool-down
}
