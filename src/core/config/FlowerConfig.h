// The flowers that players give each other, and what their intimacy is worth.
#pragma once

#include "engine/base/Value.h"

class FlowerConfig {
public:
    static const Value& getFlowerList();
    static const Value& getFlowerDataByBid(int bid);  // `intimacy`, `charm` and how it rains; nothing for no flower
    static int getHeartByIntimacy(int intimacy);  // that two friends have earned, up to 5
};
