// What the bag shows of features that are built on top of it.
#pragma once

#include "core/config/Hooks.h"

struct WornFairy { int id = 0; int64_t expire_ts = 0; };     // id: its row in the table "fairy"; 0: none

namespace Hooks {

inline Hook<WornFairy()> wornFairy{{}};                      // by FairyController
inline Hook<bool()> isActHeartLock{false};                   // by MarryController
inline Hook<bool()> isDecorationDue{false};                  // by DecorationController: the red dot of the ornaments

}  // namespace Hooks
