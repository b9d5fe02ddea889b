/*
 * Runs two kinds of countdown on timers. That of a label keeps its timer in the label's data,
 * where a later show or hide finds and stops it. countDown counts its ticks instead of reading a
 * clock, and leaves the timer to its caller.
 */
#include "controls/Countdown.h"

#include <algorithm>

#include "core/system/GlobalManager.h"
#include "core/system/TimeUtils.h"
#include "engine/ui/Label.h"

void Countdown::show(Label& text, int64_t until, std::function<void()> over) {
    // Has to come before setData, which would replace the handle of a timer that still runs.
    hide(text);
    text.setVisible(true);
    text.setText(TimeUtils::sec2HourMinSec(until - GM::getCurServerTime()));
    text.setData(TimerTool::add(text, 1, [&text, until, over = std::move(over)](double) {
        const int64_t left = until - GM::getCurServerTime();
        if (left >= 0) return text.setText(TimeUtils::sec2HourMinSec(left));
        const auto last = over;  // hiding ends what the timer holds
        hide(text);
        if (last) last();
    }));
}

void Countdown::hide(Label& text) {
    if (Timer* running = text.data<Timer>()) TimerTool::remove(*running);
    text.setVisible(false);
}

Timer countDown(Owner& owner, int seconds, std::function<void(int left)> show, std::function<void()> over) {
    // With nothing to count, `over` is called at once, `show` is not, and the caller gets an empty
    // timer.
    if (seconds <= 0) return over(), Timer();
    show(seconds);
    return TimerTool::addCountdown(
        owner, 1, seconds, [left = seconds, show = std::move(show), over = std::move(over)](double, bool finished) mutable {
            // `seconds` itself has been shown already, so it counts down first: from 3, the first
            // tick shows 2.
            finished ? over() : show(--left);
        });
}
