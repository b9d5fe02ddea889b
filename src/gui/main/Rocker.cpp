/*
 * Turns a held touch into a direction number and lets the knob follow the finger. Each touch is
 * measured from the middle of the background: while held it places the knob and may report a
 * direction, and on End or Cancel the knob glides back and -1 goes out.
 */
#include "gui/main/Rocker.h"

#include "core/scene/map/MapPoint.h"
#include "engine/node/Action.h"

namespace {

constexpr float kDead = 14;  // pixels around the middle that mean nothing yet
constexpr int kHome = 1;
constexpr int kFaint = 150;  // the map shows through

}  // namespace

Rocker::Rocker(std::function<void(int)> handler) : Image("UIImages/main_rocker_bg.png"), handler_(std::move(handler)) {
    setTouchable(true);
    setCascade(false, false);
    setOpacity(kFaint);
    knob_ = make<Image>("UIImages/main_rocker.png");
    knob_->bind({});
}

void Rocker::touched(const Touch& touch) {
    const Vec2 middle{size().width / 2, size().height / 2};
    if (touch.phase == Touch::End || touch.phase == Touch::Cancel) {
        knob_->run(Act::sequence(Act::ease(Act::moveTo(0.12, middle), Ease::Out), Act::call([this] { knob_->bind({}); })), kHome);
        return handler_(-1);
    }
    const Vec2 way = fromScreen(touch.point) - middle;
    // The knob stays within a circle. With a background 200 wide and a knob 80 wide the reach is
    // 80, so a finger 160 away puts it at half that way.
    const float length = way.length(), reach = size().width / 2 - knob_->size().width / 4;
    // A new touch may come during the glide home, which would otherwise go on moving the knob.
    knob_->stopActions(kHome);
    knob_->setPosition(middle + way * (length > reach ? reach / length : 1));
    // Inside the dead zone nothing is reported, so a direction given before still stands there.
    // The angle uses the finger's true way, not the shortened one.
    if (length > kDead) handler_(MapPoint::getDirType(MapPoint::getDirAngle({}, way)));
}
