#include "controls/AutoRun.h"

#include "core/pop/AskOnce.h"

namespace {

constexpr double kPatience = 5;  // for an answer that may be lost with its connection

}  // namespace

void AutoRun::toggle() {
    if (tapped_) return;
    tapped_ = TimerTool::addDelay(page_, AskOnce::kLook, [] {});
    isOn_ ? stop() : start();
}

void AutoRun::start() {
    isOn_ = true;
    if (run_.changed) run_.changed(true);
    step();
}

void AutoRun::stop() {
    isOn_ = false;
    TimerTool::remove(next_);
    if (run_.changed) run_.changed(false);
}

// There is one run, however many steps the player asks for meanwhile.
void AutoRun::step() {
    TimerTool::remove(next_);
    if (run_.waits) next_ = TimerTool::addDelay(page_, kPatience, [this] { stop(); });
    else next_ = TimerTool::addDelay(page_, run_.pause, [this] { step(); });
    run_.step();
}

void AutoRun::answered() {
    if (!isOn_) return;
    TimerTool::remove(next_);
    next_ = TimerTool::addDelay(page_, run_.pause, [this] { step(); });
}
