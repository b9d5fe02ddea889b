// The big picture of a new role, or its head. A branding folder may bring its own figures.
#pragma once

#include <string>

#include "core/system/Backdoor.h"
#include "engine/base/Format.h"

inline std::string rolePicture(int career, int sex, bool head = false) {
    if (!head && sex == 1 && Backdoor::hasBoyPath()) return Backdoor::boyPath;
    if (!head && sex == 0 && Backdoor::hasGirlPath()) return Backdoor::girlPath;
    return fill(head ? "UIImages/head_%d_%d.png" : "UIImages/custom/role_%d_%d.png", career, sex);
}
