// Timers in seconds of game time. They belong to an owner and end with it.
#pragma once

#include <cstdint>
#include <functional>

#include "engine/base/Owner.h"

// Names a timer; an empty one, or one that has ended, is accepted everywhere.
class Timer {
public:
    explicit operator bool() const;  // still running

private:
    friend class TimerTool;
    uint64_t id_ = 0;
};

class TimerTool {
public:
    // Every interval, the first time one interval from now; 0 means every step. Gives the time since the last call.
    static Timer add(Owner& owner, double interval, std::function<void(double elapsed)> handler);
    // Once; 0 means the next step.
    static Timer addDelay(Owner& owner, double delay, std::function<void()> handler);
    // `count` times; the last call has `finished` set.
    static Timer addCountdown(Owner& owner, double interval, int count, std::function<void(double elapsed, bool finished)> handler);

    static void resetDelay(const Timer& timer, double delay);  // a waiting one-shot timer waits again
    static void remove(Timer& timer);  // also from the timer's own handler
    static void removeAll();
    static void step(double elapsed);  // the engine's, once a step
};
