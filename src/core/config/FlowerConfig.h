// The flowers that players give each other, and what their intimacy is worth.
#pragma once

class FlowerConfig {
public:
    static int getHeartByIntimacy(int intimacy);             // that two friends have earned, up to 5
};
