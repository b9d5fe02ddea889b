// The buffs that fights put on somebody for some seconds: a player, a beast, or one of the server's people.
#pragma once

#include <map>

#include "core/config/Effects.h"

class FightBuffs {
public:
    // Anew, as long as its row tells. False: who was held just now withstands what would hold him again.
    bool add(int bid, double now);
    bool has(int bid, double now) const;
    bool hold(double now) const;  // who carries them can neither walk nor strike
    Effects effects(double now) const;

private:
    std::map<int, double> ends_;  // by buff
    double steadyUntil_ = 0;
};
