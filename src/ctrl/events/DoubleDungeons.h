// The dungeons that bring twice as much while this runs.
#pragma once

#include <vector>

#include "core/system/Session.h"

class DoubleDungeons final : public Ctrl<DoubleDungeons> {
public:
    DoubleDungeons();

    std::vector<int> dailyDungDouble;  // types of dungeons
    void c13652();
    void checkDungDoubleRed();  // also for the page, after it has marked the day's first opening
};
