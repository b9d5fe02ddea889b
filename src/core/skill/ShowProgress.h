// Shows that the role is busy: what it does, and a bar that fills until it is done.
#pragma once

#include <functional>
#include <string_view>

#include "engine/node/Node.h"

class ShowProgress : public Node {
public:
    ShowProgress();
    void setTime(double seconds) { time_ = seconds; }
    void start(std::string_view text, std::function<void()> end);  // `end` may remove it
    bool isRun() const { return isRun_; }
    void dispose() { removeFromParent(); }

private:
    double time_ = 1;
    bool isRun_ = false;
};
