/*
 * Builds a panel, a box to tick, a slider and a bar on top of Image. The parts of a control are
 * child nodes with fixed names, and by these names cloned(), setTrack() and caption() find them
 * again. Setters change the look without calling a handler; touches go through the same setters
 * and then call a copy of the handler, so that it may set another one. The bar alone moves by
 * step(), which takes shown_ towards percent_.
 */
#include "engine/ui/Widgets.h"

#include <algorithm>
#include <cmath>

namespace {

const Binding kWhole{0, 0, 0, 0, {}};

// std::clamp would let NaN through, as a comparison with it is false, so a caller's 0 / 0 ends as
// 0 here.
float asPercent(float percent) { return std::isnan(percent) ? 0 : std::clamp(percent, 0.0f, 100.0f); }

// The node's rectangle with a margin around it.
bool near(const Node& node, Vec2 screenPoint, float margin) {
    const Vec2 p = node.fromScreen(screenPoint);
    return p.x >= -margin && p.y >= -margin && p.x < node.size().width + margin && p.y < node.size().height + margin;
}

}  // namespace

// --- Panel

Panel::Panel(Size size) : Image("", size) { setAnchor(0, 0); }

void Panel::setBackground(Color bottom, Color top) {
    bottom_ = bottom;
    top_ = top;
    redraw();
}

void Panel::build(Mesh& mesh) {
    // Drawn before the picture, so that it lies behind it.
    if (bottom_.a || top_.a) mesh.area({0, 0, size().width, size().height}, bottom_, top_);
    Image::build(mesh);
}

void Panel::copyLook(const Panel& from) {
    Image::copyLook(from);
    bottom_ = from.bottom_;
    top_ = from.top_;
}

std::unique_ptr<Node> Panel::cloneSelf() const {
    auto copy = std::make_unique<Panel>();
    copy->copyLook(*this);
    return copy;
}

// --- CheckBox

CheckBox::CheckBox(std::string_view box, std::string_view tick) : Image(box) {
    tick_ = make<Image>(tick);
    tick_->setName("tick");
    tick_->bind({});
    tick_->setVisible(false);
    setTouchable(true);
}

void CheckBox::setTick(std::string_view path) { tick_->setPicture(path); }

void CheckBox::setChecked(bool checked) {
    checked_ = checked;
    tick_->setVisible(checked);
}

bool CheckBox::contains(Vec2 screenPoint) const { return near(*this, screenPoint, 10); }

void CheckBox::tapped() {
    setChecked(!checked_);
    if (!change_) return;
    const auto handler = change_;
    handler(checked_);
}

std::unique_ptr<Node> CheckBox::cloneSelf() const {
    auto copy = std::make_unique<CheckBox>("", "");
    copy->copyLook(*this);
    copy->checked_ = checked_;
    return copy;
}

void CheckBox::cloned() {
    Image::cloned();
    tick_ = child<Image>("tick");
}

// --- Slider

Slider::Slider(std::string_view track, std::string_view fill, std::string_view knob) : Image(track) {
    fill_ = make<Image>(fill);
    fill_->setName("fill");
    fill_->bind(kWhole);
    knob_ = make<Image>(knob);
    knob_->setName("knob");
    setTouchable(true);
    setPercent(0);
}

void Slider::setPercent(float percent) {
    percent_ = asPercent(percent);
    fill_->setFill(Fill::Right, percent_ / 100);
    knob_->setPosition(size().width * percent_ / 100, size().height / 2);
}

void Slider::sizeChanged() {
    // Until the constructor has made the knob there is nothing to place; knob_ is made after
    // fill_, so testing it covers both.
    if (knob_) setPercent(percent_);
}

bool Slider::contains(Vec2 screenPoint) const { return near(*this, screenPoint, 14); }

bool Slider::takesOver(const Touch& touch) {
    const Vec2 way = touch.point - touch.start;
    // A drag has to go more than 4 sideways and at least as far as up or down: (6, 5) is taken,
    // (4, 0) and (6, 8) aren't.
    return touch.phase == Touch::Move && std::abs(way.x) > 4 && std::abs(way.x) >= std::abs(way.y);
}

void Slider::touched(const Touch& touch) {
    if (touch.phase != Touch::Cancel && size().width > 0) {
        const float before = percent_;
        setPercent(fromScreen(touch.point).x / size().width * 100);
        // Past an end the value stays at 0 or 100, so dragging on calls nobody.
        if (percent_ != before && change_) {
            const auto handler = change_;
            handler(percent_);
        }
    }
    // isAlive() is asked since the change handler may have removed the slider. A cancelled touch
    // keeps the value reached and also counts as the end.
    if ((touch.phase == Touch::End || touch.phase == Touch::Cancel) && isAlive() && end_) {
        const auto handler = end_;
        handler(percent_);
    }
}

std::unique_ptr<Node> Slider::cloneSelf() const {
    auto copy = std::make_unique<Slider>("", "", "");
    copy->copyLook(*this);
    copy->percent_ = percent_;
    return copy;
}

void Slider::cloned() {
    Image::cloned();
    fill_ = child<Image>("fill");
    knob_ = child<Image>("knob");
}

// --- ProgressBar

ProgressBar::ProgressBar(std::string_view fill, std::string_view track) : Image(fill) {
    setTrack(track);
    show(0);
}

void ProgressBar::setTrack(std::string_view path) {
    auto* track = child<Image>("track");
    if (!track && !path.empty()) {
        track = add(std::make_unique<Image>(), -1);
        track->setName("track");
        track->bind(kWhole);
    }
    if (track) track->setPicture(path);
}

void ProgressBar::show(float percent) {
    shown_ = percent;
    setFill(direction_, percent / 100);
}

void ProgressBar::setPercent(float percent, double seconds) {
    percent_ = asPercent(percent);
    if (seconds > 0 && percent_ != shown_) {
        // From 20 to 80 in 2 seconds gives 30 a second. The start is shown_, so a new target in
        // mid-move continues from where the bar stands.
        speed_ = (percent_ - shown_) / static_cast<float>(seconds);
        setStepping(true);
    } else {
        setStepping(false);
        show(percent_);
    }
}

void ProgressBar::step(double elapsed) {
    const float next = shown_ + speed_ * static_cast<float>(elapsed);
    // The sign of the speed tells from which side the target is reached; a step beyond it lands on
    // percent_ exactly.
    const bool there = speed_ > 0 ? next >= percent_ : next <= percent_;
    if (there) setStepping(false);
    show(there ? percent_ : next);
}

void ProgressBar::setDirection(Image::Fill direction) {
    direction_ = direction;
    show(shown_);
}

Label& ProgressBar::caption() {
    if (auto* label = child<Label>("text")) return *label;
    auto* label = make<Label>("", 18);
    label->setName("text");
    label->setOutline(2, {20, 16, 12, 255});
    label->setAlign(Align::Middle);
    label->bind({});
    return *label;
}

void ProgressBar::setText(std::string_view text) { caption().setText(text); }

std::unique_ptr<Node> ProgressBar::cloneSelf() const {
    auto copy = std::make_unique<ProgressBar>("", "");
    copy->copyLook(*this);
    copy->direction_ = direction_;
    // The copy stands at the target at once, even while the original is still moving.
    copy->percent_ = copy->shown_ = percent_;
    copy->show(percent_);
    return copy;
}
