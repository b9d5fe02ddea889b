#pragma once

#include <vector>

#include "core/scene/SceneVo.h"

// The buffs of the own role that the main screen counts and lists: not those of the HP and MP pools.
std::vector<Buff> shownBuffs();
