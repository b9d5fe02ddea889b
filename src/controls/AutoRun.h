// A step that goes on by itself, for a button such as "一键升级", until the page ends it: a material is used up, the server refuses,
// the top is reached. It ends with the page, too.
//
//     setControlTouch("Btn_ZiDong", [this] { auto_.toggle(); });
//     ...
//     AutoRun auto_{*this, {.step = [this] { feed(); }, .pause = .2, .changed = [this](bool isOn) { showCaption(isOn); }}};
//
// With `waits`, the next step comes after the answer to the last one, on which the page calls `answered` or `stop`.
#pragma once

#include <functional>

#include "core/system/TimerTool.h"

class AutoRun {
public:
    struct Run {
        std::function<void()> step;  // at once, and again
        double pause = 0;  // seconds between two of them, or after an answer
        std::function<void(bool isOn)> changed = {};  // also for a stop of what doesn't run
        bool waits = false;
    };
    AutoRun(Owner& page, Run run) : page_(page), run_(std::move(run)) {}

    bool isOn() const { return isOn_; }
    void toggle();  // a double tap counts once
    void start();
    void stop();
    void answered();

private:
    void step();

    Owner& page_;
    const Run run_;
    bool isOn_ = false;
    Timer next_, tapped_;
};
