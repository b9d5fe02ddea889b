// The countdown in the upper middle of a timed scene: to its start or to its end. It goes when the time is over.
#pragma once

#include <functional>

#include "core/pop/UIer.h"

class DungeonTimer final : public UIer {
public:
    enum Kind { Seconds = 0, Tenths = 1 };  // another kind shows only its title
    // `end` is a moment of the server's time; `isReady`: the scene starts then.
    DungeonTimer(int kind, int64_t end, bool isReady, std::function<void()> callback = {});

private:
    void start();
    void show();
    int kind_;
    int64_t end_, left_ = 0;  // left_: in milliseconds
    int ticks_ = 0;
    std::function<void()> callback_;
    Timer timer_;
};
