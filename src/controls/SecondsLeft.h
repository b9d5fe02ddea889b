// Shows the seconds that are left, at once and then each second; after the last one calls `over`.
//
//     showSecondsLeft(*this, 10, [this](int left) { setText("Text_time", fill("（%d）", left)); }, [this] { leave(); });
#pragma once

#include <functional>

#include "core/system/TimerTool.h"

inline Timer showSecondsLeft(Owner& owner, int seconds, std::function<void(int left)> show, std::function<void()> over) {
    if (seconds <= 0) return over(), Timer();
    show(seconds);
    return TimerTool::addCountdown(owner, 1, seconds, [left = seconds, show = std::move(show), over = std::move(over)](double, bool finished) mutable {
        finished ? over() : show(--left);
    });
}
