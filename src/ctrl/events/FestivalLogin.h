// A reward for each day on which the player logs in, for seven days. EVENT_DAILY_SEVEN_LOGIN.
#pragma once

#include "core/config/GameConfig.h"
#include "core/system/Session.h"
#include "ctrl/events/LoginDays.h"

class FestivalLogin final : public Ctrl<FestivalLogin> {
public:
    LoginDays dailySeven{GameConfig::ActivityIconId::dailySeven, EVENT_DAILY_SEVEN_LOGIN, showRed};
    void c12553() { dailySeven.c12553(); }

private:
    static void showRed(bool isDue);
};
