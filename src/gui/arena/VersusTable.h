// Who fights whom, side by side, for two seconds before the fight. Nothing can be touched meanwhile.
#pragma once

#include <string>
#include <vector>

#include "core/pop/UIer.h"

class VersusTable : public UIer {
protected:
    struct Fighter {
        bool isRight = false;
        int career = 1, lev = 0;
        std::string name, dan;
        int64_t power = 0;
    };
    explicit VersusTable(const std::vector<Fighter>& fighters, std::function<void()> then = {});
};
