// What an elixir taken from another server brings when it is handed in.
#pragma once

#include <cstdint>

struct PlunderReward {
    int64_t danLingli = 0, exp = 0;
    // For a role of that level. isDouble: in the double time; plus: what its server gives, in per cent.
    static PlunderReward of(int bid, int lev, bool isDouble, int plus);
};
