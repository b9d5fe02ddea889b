// Redraws a window once for many changes: in the next step, however often it was asked to.
//
//     const Refresh refresh(*this, [this] { showAttributes(); });
//     on(EVENT_ROLE_INFO_CHANGE, refresh);
//     on(EVENT_ROLE_ASSETS_CHANGE, refresh);
#pragma once

#include <functional>
#include <memory>

#include "core/system/TimerTool.h"

class Refresh {
public:
    Refresh(Owner& owner, std::function<void()> redraw) : state_(std::make_shared<State>(owner, std::move(redraw))) {}
    void operator()() const {
        if (!state_->next) state_->next = TimerTool::addDelay(state_->owner, 0, state_->redraw);
    }

private:
    struct State {
        State(Owner& owner, std::function<void()> redraw) : owner(owner), redraw(std::move(redraw)) {}
        Owner& owner;  // events call no more once it has ended
        std::function<void()> redraw;
        Timer next;
    };
    std::shared_ptr<State> state_;
};
