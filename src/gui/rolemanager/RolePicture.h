// The big picture of a role before the game. A branding folder may bring its own figures.
#pragma once

#include <string>

#include "core/patch/Backdoor.h"
#include "engine/base/Format.h"

inline std::string rolePicture(int career, int sex) {
    if (sex == 1 && Backdoor::hasBoyPath()) return Backdoor::boyPath;
    if (sex == 0 && Backdoor::hasGirlPath()) return Backdoor::girlPath;
    return fill("UIImages/custom/chuangjue%d_%s.png", career, sex == 1 ? "nan" : "nv");
}
