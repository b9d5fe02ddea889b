/*
 * Runs queued texts one at a time, with visibility doubling as the sign that one is running. A
 * text shown while hidden starts at once; otherwise it waits until the running one calls next.
 */
#include "gui/main/RollingMsg.h"

#include "engine/node/Action.h"
#include "engine/ui/RichText.h"

namespace {

constexpr float kPace = 140;  // pixels a second
constexpr size_t kMost = 30;  // that wait; older ones are dropped

}  // namespace

RollingMsg::RollingMsg(Size size, Color color) : color_(color) {
    setPicture("UIImages/common_tit_bantouming.png");
    setSize(size);
    setClipping(true);
    setVisible(false);
}

void RollingMsg::show(const std::string& markup) {
    waiting_.push_back(markup);
    if (waiting_.size() > kMost) waiting_.pop_front();
    if (!isVisible()) next();
}

void RollingMsg::next() {
    // An empty queue hides the marquee, and that lets the following show start it again.
    setVisible(!waiting_.empty());
    if (waiting_.empty()) return;
    auto* text = make<RichText>(waiting_.front(), 22, color_);
    waiting_.pop_front();
    text->setAnchor(0, 0.5f);
    text->setPosition(size().width, size().height / 2);
    // The text has to cross the whole width and its own length: 560 and 140 make 700 pixels, five
    // seconds at this pace.
    const float way = size().width + text->size().width;
    text->run(Act::sequence(Act::moveBy(way / kPace, {-way, 0}), Act::call([this] { next(); }), Act::remove()));
}
