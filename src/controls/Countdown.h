// What counts down. A text shows the time until a moment of the server, "00:05:30", taken from the clock at each step, so that
// it is right after a pause, too:
//
//     Countdown::show(getControl<Label>(row, "Text_Time"), boss.cd, [&row] { row.setGrey(false); });
//
// It shows its zero for a second, hides, and then calls. Called again, it counts to the new moment alone. Anything else is
// told the seconds that are left, at once and then each second, and after the last one it is over:
//
//     countDown(*this, 10, [this](int left) { setText("Text_time", fill("（%d）", left)); }, [this] { leave(); });
#pragma once

#include <cstdint>
#include <functional>

#include "core/system/TimerTool.h"

class Label;

class Countdown {
public:
    static void show(Label& text, int64_t until, std::function<void()> over = {});
    static void hide(Label& text);  // no call
};

Timer countDown(Owner& owner, int seconds, std::function<void(int left)> show, std::function<void()> over);
