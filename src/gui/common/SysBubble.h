// What a figure says, over its head. The tail's tip stands at the bubble's position.
//
//     UIer::create("SysBubble", Args(markup, 5000, fromPlayer))
//
// A bubble that has been shown for its time removes itself.
#pragma once

#include "controls/Bubble.h"
#include "core/pop/UIer.h"

class SysBubble final : public UIer {
public:
    explicit SysBubble(const Args& args);
    void setText(std::string_view markup, int milliseconds, bool fromPlayer = false);

private:
    Bubble* ground_;
    RichText* text_;
};
