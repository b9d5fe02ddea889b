/*
 * Counts down to a moment of the server's clock and removes itself at zero, after running the
 * callback. Between two looks at that clock it only subtracts ticks, and a return to the
 * foreground starts it afresh.
 */
#include "gui/dungeon/DungeonTimer.h"

#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/TimeUtils.h"

namespace {

constexpr int kTicks[] = {1000, 100};  // milliseconds, by kind
constexpr int kInStep = 20'000;  // after so long it looks at the server's clock again
enum Text { kToEnd = 15, kToStart = 16 };  // of the section "dungeon"

}  // namespace

DungeonTimer::DungeonTimer(int kind, int64_t end, bool isReady, std::function<void()> callback)
    : UIer("FuBenXiTong.DaoJiShi"), kind_(kind), end_(end), callback_(std::move(callback)) {
    bind({});
    setText("Text_DaoJiShi", Language::get("dungeon", isReady ? kToStart : kToEnd));
    setText("Text_ShiJian", "");
    // Another kind must stop here, since kTicks has entries for these two only; it gets neither
    // callback nor removal.
    if (kind != Seconds && kind != Tenths) return;
    on(EVENT_CORE_FOREGROUND, &DungeonTimer::start);
    start();
}

void DungeonTimer::start() {
    left_ = (end_ - GM::getCurServerTime()) * 1000;
    ticks_ = 0;
    show();
    // Without this, a restart would leave the old timer counting beside the new one.
    TimerTool::remove(timer_);
    const int tick = kTicks[kind_];
    timer_ = every(tick / 1000.0, [this, tick](double) {
        // That is every 20 ticks of 1000 ms, or 200 of 100 ms.
        if (++ticks_ * tick >= kInStep) left_ = (end_ - GM::getCurServerTime()) * 1000, ticks_ = 0;
        left_ -= tick;
        show();
        if (left_ > 0) return;
        if (callback_) callback_();
        removeUI(false);
    });
}

void DungeonTimer::show() {
    setText("Text_ShiJian", kind_ == Tenths ? TimeUtils::mSec2MinSecMSec(left_) : TimeUtils::sec2CHHourMinSec(left_ / 1000));
}
