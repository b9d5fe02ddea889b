/*
 * Turns each state it is told into either an immediate redraw or a timed run towards it. show()
 * decides which and sets the target, run() moves the shown level and per cent on with each tick,
 * and stand() ends the run on the exact target. write() draws what is shown at that moment.
 */
#include "controls/LevelBar.h"

#include <algorithm>
#include <tuple>

#include "core/figure/FrameAnimator.h"
#include "engine/base/Format.h"

namespace {

constexpr double kTick = 0.025;  // of a way that has its time

}  // namespace

bool LevelBar::show(const State& state, bool atOnce) {
    // Tuples compare the level first, then the experience: level 3 with 10 is further than level 2
    // with 400.
    const std::tuple now(state.lev, state.exp), before(state_.lev, state_.exp);
    const bool isSame = state.of == state_.of, hasRisen = isSame && now > before;
    const auto& [percent, seconds] = parts_.pace;
    if (!hasRisen || atOnce || (percent <= 0 && seconds <= 0)) {
        state_ = state;
        // An unchanged state leaves a run that is under way alone. Another `of` or a step back
        // ends it.
        if (atOnce || !running_ || !isSame || now < before) stand();
        return hasRisen;
    }
    if (seconds > 0) {
        // Must come before state_ changes, since stand() jumps to the old target, from which the
        // gain is measured.
        stand();  // a way before this one ends here
        // From level 2 with 50 of 100 to level 3 with 30 it is 30 - 50 + 100 = 80 experience; in 2
        // seconds that makes 80 * 0.025 / 2 = 1 each tick.
        gain_ = static_cast<double>(state.exp - state_.exp);
        for (int lev = state_.lev; lev < state.lev; ++lev) gain_ += need(lev);
        gain_ *= kTick / seconds;
    }
    state_ = state;
    // With a pace in per cent, a run under way keeps its timer and simply heads for the new state.
    if (!running_) running_ = TimerTool::add(page_, seconds > 0 ? kTick : 0, [this](double) { run(); });
    return true;
}

void LevelBar::stand() {
    TimerTool::remove(running_);
    lev_ = state_.lev;
    percent_ = need(lev_) > 0 ? static_cast<double>(state_.exp) * 100 / need(lev_) : 0;
    write();
}

void LevelBar::run() {
    const bool hasTime = parts_.pace.seconds > 0;
    percent_ += hasTime ? gain_ * 100 / std::max(need(lev_), 1.) : parts_.pace.percent;
    while (percent_ >= 100 && lev_ < state_.lev) {
        // The surplus is converted to the next level's measure: 110% of 100 leaves 10 experience,
        // which is 5% of 200. With a pace in per cent it is dropped.
        percent_ = hasTime ? (percent_ - 100) * need(lev_) / std::max(need(lev_ + 1), 1.) : 0;
        ++lev_;
        rise();
    }
    const bool isThere = lev_ >= state_.lev && (need(lev_) <= 0 || percent_ * need(lev_) >= static_cast<double>(state_.exp) * 100);
    isThere ? stand() : write();
}

void LevelBar::rise() {
    if (parts_.flash) {
        auto* flash = page_.getControl(parts_.bar).make<FrameAnimator>(parts_.flash);
        flash->bind({.right = -flash->size().width / 2});
        flash->play({.removeSelf = true});
    }
    if (parts_.risen) parts_.risen();
}

void LevelBar::write() {
    auto& bar = page_.getControl<ProgressBar>(parts_.bar);
    // During a run the number is worked out from the per cent shown; at rest it is the exact
    // experience, free of rounding.
    const int64_t most = parts_.need(lev_), exp = running_ ? static_cast<int64_t>(percent_ * static_cast<double>(most) / 100) : state_.exp;
    const std::string text = most ? fmt::format("{}/{}", exp, most) : "MAX";
    bar.setPercent(most ? static_cast<float>(percent_) : 100);
    parts_.text.empty() ? bar.setText(text) : page_.setText(parts_.text, text);
    if (parts_.level) parts_.level(lev_);
}
