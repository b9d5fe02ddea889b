// Players that only this client sees, to try a crowded scene: they stand around the own role, and strike now and then.
#pragma once

#include "core/system/Session.h"

class BotController final : public Ctrl<BotController> {
public:
    void setBotCount(int count);  // in place of those before
    void createPlaySkillTimer(double seconds);  // between two blows; 0: none

private:
    int count_ = 0;
    Timer blows_;
};
