// Movements of nodes in time:
//
//     node->run(Act::sequence(Act::moveBy(0.3, {0, 40}), Act::call([=] { ... }), Act::remove()));
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/base/Geometry.h"

class Node;

class Action {
public:
    virtual ~Action() = default;
    virtual void start(Node&) {}  // again for every repetition
    // Moves on by `elapsed` seconds; gives what was left over when it ended, or less than 0 while it goes on.
    virtual double step(Node& node, double elapsed) = 0;
    virtual std::unique_ptr<Action> copy() const = 0;
};
using ActionRef = std::unique_ptr<Action>;

enum class Ease { Linear, In, Out, InOut, SineIn, SineOut, SineInOut, ExpoIn, ExpoOut, BackIn, BackOut, BounceOut, ElasticOut };

namespace Act {

ActionRef moveTo(double seconds, Vec2 to);
ActionRef moveBy(double seconds, Vec2 by);  // several at once add up
ActionRef bezierTo(double seconds, Vec2 control1, Vec2 control2, Vec2 to);
ActionRef spline(double seconds, std::vector<Vec2> points);  // through the points, from the first one
ActionRef jumpBy(double seconds, Vec2 by, float height, int hops = 1);
ActionRef scaleTo(double seconds, float to);
ActionRef scaleTo(double seconds, Vec2 to);
ActionRef scaleBy(double seconds, float factor);
ActionRef rotateTo(double seconds, float degrees);
ActionRef rotateBy(double seconds, float degrees);
ActionRef fadeTo(double seconds, int opacity);
inline ActionRef fadeIn(double seconds) { return fadeTo(seconds, 255); }
inline ActionRef fadeOut(double seconds) { return fadeTo(seconds, 0); }
ActionRef tintTo(double seconds, Color to);
ActionRef blink(double seconds, int times);
ActionRef sizeTo(double seconds, Size to);
ActionRef custom(double seconds, std::function<void(Node&, float progress)> change);  // progress from 0 to 1

ActionRef delay(double seconds);
ActionRef call(std::function<void()> handler);
ActionRef show();
ActionRef hide();
ActionRef place(Vec2 at);
ActionRef remove();  // the node from its parent

ActionRef sequence(std::vector<ActionRef> actions);
ActionRef together(std::vector<ActionRef> actions);
ActionRef repeat(ActionRef action, int times);
ActionRef forever(ActionRef action);
ActionRef speed(ActionRef action, float factor);
// For a single movement, not for sequences. `rate` is the power of In, Out and InOut.
ActionRef ease(ActionRef action, Ease ease, float rate = 2);

template <class... More> ActionRef sequence(ActionRef first, ActionRef second, More... more) {
    std::vector<ActionRef> all;
    all.push_back(std::move(first));
    all.push_back(std::move(second));
    (all.push_back(std::move(more)), ...);
    return sequence(std::move(all));
}
template <class... More> ActionRef together(ActionRef first, ActionRef second, More... more) {
    std::vector<ActionRef> all;
    all.push_back(std::move(first));
    all.push_back(std::move(second));
    (all.push_back(std::move(more)), ...);
    return together(std::move(all));
}

}  // namespace Act
