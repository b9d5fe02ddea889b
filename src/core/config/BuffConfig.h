// The buffs that figures carry.
#pragma once

#include <string>
#include <vector>

#include "core/config/Effects.h"

struct BuffRow {
    BuffRow() = default;
    explicit BuffRow(const Value& row);
    int bid = 0, group = 0, lev = 1, iconId = 0;
    std::string name, desc, desc2;
    bool isGood = false;
    int64_t duration = 0;  // milliseconds; 0: until it is taken away
    int slaveStatus = 0;  // the GameConfig::BuffStatus that it puts on its figure
    Effects effects;
    enum Show { Experience = 1, Inspiration = 2 };
    int showType = 0, showRate = 0;  // a bonus of dungeons, in per cent
    bool isnotview = false;  // left out of the count on the head panel
    int appearres = 0, disappearres = 0;  // frame sets
    // location: 1 head, 2 middle, 3 feet; speed: per cent.
    struct Effect {
        int res;
        int location;
        float scale, speed;
    };
    std::vector<Effect> casterbuff;
};

class BuffConfig {
public:
    static const BuffRow* getBuffByBid(int bid);  // nothing for an unknown one
};
