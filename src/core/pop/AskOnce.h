// What is dear and can't be taken back is asked for once: a second tap does nothing until the answer came, and stood for a
// moment to be seen.
//
//     setControlTouch("ButtonForge", [this] { ask_([] { EquipController::getInstance().c11386(11); }); });
//     on([this](const msg::s11386&) { ask_.answered(); });
//     ...
//     const AskOnce ask_{*this};
//
// A copy holds back with it, also in a dialog that outlasts the window.
#pragma once

#include <functional>
#include <memory>

#include "core/system/TimerTool.h"

class AskOnce {
public:
    static constexpr double kPatience = 5, kLook = 0.3;  // seconds: for an answer, and between two taps

    explicit AskOnce(Owner& owner) : state_(std::make_shared<State>(&owner)) {}
    bool isWaiting() const { return static_cast<bool>(state_->waits); }
    void operator()(const std::function<void()>& request) const {
        if (isWaiting()) return;
        if (state_->owner) state_->waits = TimerTool::addDelay(*state_->owner, kPatience, [] {});
        request();
    }
    void answered() const { TimerTool::resetDelay(state_->waits, kLook); }  // also with a refusal

private:
    struct State {
        explicit State(Owner* owner) : owner(owner) {}
        Weak<Owner> owner;
        Timer waits;
    };
    std::shared_ptr<State> state_;
};
