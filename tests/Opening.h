// For tests of the events after a server's opening and after a merge: the server is in its first day, and was never merged.
#pragma once

#include "ctrl/events/MergeServerController.h"
#include "ctrl/events/OpenServerController.h"
#include "ctrl/items/RoleBagController.h"
#include "practice/events/OpenDays.h"
#include "tests/Game.h"

struct Opening : testing::Test, Game {
    Opening() {
        enter(120);
        run();
    }
    void setDay(int day) {
        OpenDays::set(player(), day);
        run(1);
    }
    void mergeSince(int day) {
        OpenDays::merge(player(), day);
        run(2);
    }
    int64_t held(int bid) const { return RoleBagController::getInstance().getBagItemNumByBid(bid); }
    OpenServerController& opening = OpenServerController::getInstance();
    MergeServerController& merge = MergeServerController::getInstance();
};
