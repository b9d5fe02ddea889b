// A text that counts down to a moment of the server: "00:05:30". It is taken from the clock at each step, so that it is
// right after a pause, too.
//
//     Countdown::show(getControl<Label>(row, "Text_Time"), boss.cd, [&row] { row.setGrey(false); });
//
// It shows its zero for a second, hides, and then calls. Called again, it counts to the new moment alone.
#pragma once

#include <cstdint>
#include <functional>

class Label;

class Countdown {
public:
    static void show(Label& text, int64_t until, std::function<void()> over = {});
    static void hide(Label& text);                           // no call
};
