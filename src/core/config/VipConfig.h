// The levels of VIP, what each gives, and the cards that give VIP for a time.
#pragma once

#include <string>

#include "engine/base/Value.h"

class VipConfig {
public:
    static const Value& getVip(int lev);  // nothing for an unknown one
    static std::string getBenefits(int lev);  // as markup, a line each
    // By their items: `seconds`, `gold` that buys one at once (0: not for sale), `trial`, the level that it lets the role try.
    static const Value& getCards();
};
