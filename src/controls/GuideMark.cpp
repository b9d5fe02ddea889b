/*
 * Both marks build themselves and start their endless motion in the constructor, so the caller
 * only has to place them. The bubble swings inside the GuideText node, whose own position stays as
 * the caller set it.
 */
#include "controls/GuideMark.h"

#include "engine/node/Action.h"
#include "engine/ui/RichText.h"

namespace {

constexpr float kWidest = 200, kBorder = 12, kTail = 11;     // of the text, around it, and of the bubble's tail
constexpr float kSwing = 12;
constexpr double kBeat = 0.5;

Vec2 awayFrom(Bubble::Tail tail) {
    switch (tail) {
        case Bubble::Tail::Left: return {1, 0};
        case Bubble::Tail::Right: return {-1, 0};
        case Bubble::Tail::Up: return {0, -1};
        default: return {0, 1};
    }
}

}  // namespace

GuideBound::GuideBound() : Image("UIImages/common_box_xuanzhong.png") {
    setInsets({30, 30, 30, 30});
    run(Act::forever(Act::sequence(Act::fadeTo(kBeat, 110), Act::fadeTo(kBeat, 255))));
}

GuideText::GuideText(std::string_view markup, Bubble::Tail tail) {
    const Vec2 away = awayFrom(tail);
    auto* ground = make<Bubble>(tail);
    auto* text = ground->make<RichText>(markup, 20);
    if (text->size().width > kWidest) text->setWidth(kWidest);
    // The tail adds length only on its own axis: a text of 100 by 20 with the tail at the left
    // gives 135 by 44.
    ground->setSize(text->size().width + 2 * kBorder + kTail * std::abs(away.x), text->size().height + 2 * kBorder + kTail * std::abs(away.y));
    text->bind({.shift = away * (kTail / 2)});
    ground->run(Act::forever(Act::sequence(Act::moveBy(kBeat, away * kSwing), Act::moveBy(kBeat, away * -kSwing))));
}
