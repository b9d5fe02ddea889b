// The pet beside a role, as fights see it.
#pragma once

#include "practice/Practice.h"
#include "role.pb.h"

namespace Pets {
msg::s10203 strengthOf(Practice::Player& player);
int strokeOf(Practice::Player& player);  // its skill; 0: no pet
int64_t forceOf(int skill);  // per cent of its attack
}  // namespace Pets
