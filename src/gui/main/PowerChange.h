// The combat power rises: it counts up to the new number over the windows, below the role.
#pragma once

#include "core/pop/UIer.h"

class PowerChange final : public UIer {
public:
    PowerChange(int64_t rise, int64_t from);
    void sumNewPower(int64_t rise);  // one more, while it still shows

private:
    void showAction();
    int64_t from_, shown_, to_;
};
