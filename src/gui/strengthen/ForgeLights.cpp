/*
 * Draws lines from the materials to the piece and sends light along them, all inside one panel
 * that is emptied at each start. play hands over to start through a timer without delay; start
 * asks wayOf for the corners of each path, lays the still lines and schedules the moving strokes,
 * and a ring follows once the slowest path is done. succeed adds a flash to the same panel and
 * needs no start before it.
 */
#include "gui/strengthen/ForgeLights.h"

#include <cmath>

#include "core/figure/FrameAnimator.h"
#include "engine/node/Action.h"

namespace {

constexpr int kGlow = 9162, kStroke = 9163, kRing = 9164;
constexpr float kStrokeLength = 200, kSpeed = 1600, kBeside = 64;  // kBeside: from a material's middle to where its line turns
constexpr Color kLine{255, 206, 96, 110};
constexpr int kRingParts = 8;
constexpr double kRingPause = 0.05;

// Lies on the way from `a` to `b`, so much of it.
void lie(Node& node, Vec2 a, Vec2 b, float part = 1) {
    // The position is the middle of the stretch covered, not its end: from x 0 to 100 with a part
    // of 0.5, it is 25.
    node.setPosition(a + (b - a) * (part / 2));
    node.setRotation(-std::atan2(b.y - a.y, b.x - a.x) * 57.29578f);
}

}  // namespace

Vec2 ForgeLights::middleOf(const std::string& control) const {
    const Node& node = page_.getControl(control);
    return node.convert({node.size().width / 2, node.size().height / 2}, page_.getControl("Panel_Effect"));
}

// Out of its place, across, and in: level first where the piece stands beside it, upright where it stands above.
std::vector<Vec2> ForgeLights::wayOf(const std::string& control) const {
    const Vec2 a = middleOf(control), b = middleOf(to_);
    // The longer axis decides. From (0, 0) to (300, 100) the corners are (0, 0), (64, 0), (64,
    // 100) and (300, 100).
    if (std::abs(b.x - a.x) > std::abs(b.y - a.y)) {
        const float x = a.x + std::copysign(kBeside, b.x - a.x);
        return {a, {x, a.y}, {x, b.y}, b};
    }
    const float y = a.y + std::copysign(kBeside, b.y - a.y);
    return {a, {a.x, y}, {b.x, y}, b};
}

void ForgeLights::play() {
    TimerTool::addDelay(page_, 0, [this] { start(); });  // everything has its place by then
}

void ForgeLights::start() {
    Node& host = page_.getControl("Panel_Effect");
    // Strokes still waiting from an earlier start would otherwise be added to the emptied panel.
    host.stopActions();
    host.removeChildren();
    const Vec2 middle = middleOf(to_);
    auto* glow = host.make<FrameAnimator>(kGlow);
    glow->setPosition(middle);
    glow->play();
    double arrival = 0;
    for (const std::string& control : from_) {
        // Each material has its own clock from zero: the legs of one path follow each other, while
        // the paths run side by side.
        double begin = 0;
        const std::vector<Vec2> way = wayOf(control);
        for (size_t i = 1; i < way.size(); ++i) {
            const Vec2 a = way[i - 1], b = way[i];
            const float length = std::hypot(b.x - a.x, b.y - a.y);
            // Where both ends are level, the leg across has no length; it gets no line and costs
            // no time.
            if (length < 1) continue;
            auto* line = host.make<Panel>(Size{length, 4});
            line->setBackground(kLine);
            line->setAnchor(0.5, 0.5);
            lie(*line, a, b);
            const double seconds = length / kSpeed;
            host.run(Act::sequence(Act::delay(begin), Act::call([&host, a, b, length, seconds] {
                auto* stroke = host.make<FrameAnimator>(kStroke);
                stroke->play({.removeSelf = true});
                stroke->run(Act::custom(seconds, [a, b, length](Node& node, float part) {
                    lie(node, a, b, part);
                    // The stroke is stretched to its leg: for a length of 300 it ends at 1.5 times
                    // its own 200.
                    node.setScale({length / kStrokeLength * part, 1});
                }));
            })));
            begin += seconds;
        }
        arrival = std::max(arrival, begin);
    }
    for (int i = 0; i < kRingParts; ++i)
        host.run(Act::sequence(Act::delay(arrival + i * kRingPause), Act::call([&host, middle, i] {
            auto* part = host.make<FrameAnimator>(kRing);
            part->setPosition(middle);
            part->setRotation(360.0f * static_cast<float>(i) / kRingParts);
            part->play({.removeSelf = true});
        })));
}

void ForgeLights::succeed(int effect) {
    Node& host = page_.getControl("Panel_Effect");
    auto* flash = host.make<FrameAnimator>(effect);
    flash->setPosition(middleOf(to_));
    flash->play({.removeSelf = true});
}
