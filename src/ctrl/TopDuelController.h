// The single arena and the red dots of the arena window.
#pragma once

#include <array>

#include "core/system/Session.h"

class TopDuelController final : public Ctrl<TopDuelController> {
public:
    // The tabs of the arena window.
    enum Tab { Single = 1, Peakedness, ThreePK, TopDuel };
    std::array<bool, TopDuel + 1> _redPoint{};               // by tab
    void setRedPoint(int tab, bool isDue);
};
