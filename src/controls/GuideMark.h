// What leads the player to a control: a frame that glows around it, and a bubble with a hint beside it.
//
//     button.add(std::make_unique<GuideBound>())->bind({.left = 0, .right = 0, .top = 0, .bottom = 0});
//     auto* hint = panel.make<GuideText>("点击这里，开始旅程", Bubble::Tail::Left);
//     hint->setPosition(row.convert({row.size().width, row.size().height / 2}, panel));
#pragma once

#include <string_view>

#include "controls/Bubble.h"
#include "engine/ui/Image.h"

class GuideBound : public Image {
public:
    GuideBound();
};

// The tip of its tail is at its position, and swings to and from it.
class GuideText : public Node {
public:
    explicit GuideText(std::string_view markup, Bubble::Tail tail = Bubble::Tail::Left);
};
