// The own role's dragon vein.
#pragma once

#include <cstdint>
#include <optional>

#include "core/system/Session.h"

class DragonVeinController final : public Ctrl<DragonVeinController> {
public:
    DragonVeinController();

    struct DragonVeinInfo {
        int dragon_vein = 0, stage = 0, lev = 0;  // all 0 before the activation
        int64_t dragon_soul = 0, power = 0;
    };
    std::optional<DragonVeinInfo> dragonVeinInfo;  // nothing until the server has told it
    bool checkRedPoint() const;  // the next step can be paid

    void c12616();
    void c12617();  // one step up; the first one activates it
};
