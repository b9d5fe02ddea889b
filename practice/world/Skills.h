// What the practice server's fights offer to other features.
#pragma once

#include "practice/world/Land.h"

void teachSkill(Practice::Player& player, int bid);  // and tells its client; once
void stopCooling(Practice::Player& player);  // its skills are always ready, until it leaves
void strikeBack(Practice::Player& player, const Land::Beast& beast);  // a bite, or a blow that it announces first
void strikeBack(Practice::Player& player, const Land::Foe& foe);  // one of the server's people
