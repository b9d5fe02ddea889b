#include "engine/node/Action.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/node/Node.h"

namespace {

constexpr double kGoesOn = -1;
constexpr float kPi = std::numbers::pi_v<float>;

float bounceOut(float t) {
    if (t < 1 / 2.75f) return 7.5625f * t * t;
    if (t < 2 / 2.75f) return t -= 1.5f / 2.75f, 7.5625f * t * t + .75f;
    if (t < 2.5f / 2.75f) return t -= 2.25f / 2.75f, 7.5625f * t * t + .9375f;
    return t -= 2.625f / 2.75f, 7.5625f * t * t + .984375f;
}

float eased(Ease ease, float rate, float t) {
    constexpr float back = 1.70158f;
    switch (ease) {
        case Ease::Linear: return t;
        case Ease::In: return std::pow(t, rate);
        case Ease::Out: return std::pow(t, 1 / rate);
        case Ease::InOut: return t < .5f ? std::pow(2 * t, rate) / 2 : 1 - std::pow(2 - 2 * t, rate) / 2;
        case Ease::SineIn: return 1 - std::cos(t * kPi / 2);
        case Ease::SineOut: return std::sin(t * kPi / 2);
        case Ease::SineInOut: return (1 - std::cos(t * kPi)) / 2;
        case Ease::ExpoIn: return t <= 0 ? 0 : std::pow(2.0f, 10 * (t - 1));
        case Ease::ExpoOut: return t >= 1 ? 1 : 1 - std::pow(2.0f, -10 * t);
        case Ease::BackIn: return t * t * ((back + 1) * t - back);
        case Ease::BackOut: return t -= 1, t * t * ((back + 1) * t + back) + 1;
        case Ease::BounceOut: return bounceOut(t);
        case Ease::ElasticOut: return t <= 0 || t >= 1 ? t : std::pow(2.0f, -10 * t) * std::sin((t - .075f) * 2 * kPi / .3f) + 1;
    }
    return t;
}

// Something that changes steadily over a span of time.
class Interval : public Action {
public:
    explicit Interval(double seconds) : seconds_(seconds) {}
    void start(Node& node) override { passed_ = 0, begin(node); }
    double step(Node& node, double elapsed) override {
        passed_ += elapsed;
        const bool over = passed_ >= seconds_ - 1e-9;
        change(node, eased(ease_, rate_, over ? 1 : static_cast<float>(passed_ / seconds_)));
        return over ? std::max(0.0, passed_ - seconds_) : kGoesOn;
    }
    void setEase(Ease ease, float rate) { ease_ = ease, rate_ = rate; }

protected:
    virtual void begin(Node&) {}
    virtual void change(Node& node, float progress) = 0;

private:
    double seconds_, passed_ = 0;
    Ease ease_ = Ease::Linear;
    float rate_ = 2;
};

template <class Self, class Base = Interval> class Copied : public Base {
public:
    using Base::Base;
    ActionRef copy() const override { return std::make_unique<Self>(static_cast<const Self&>(*this)); }
};

float mix(float a, float b, float t) { return a + (b - a) * t; }

// Moves by differences, so that several movements of one node add up.
class Move : public Copied<Move> {
public:
    using Path = std::function<Vec2(Vec2 start, float progress)>;  // relative to the start
    Move(double seconds, Path path) : Copied(seconds), path_(std::move(path)) {}
    void begin(Node& node) override { start_ = node.position(), done_ = {}; }
    void change(Node& node, float progress) override {
        const Vec2 now = path_(start_, progress);
        node.setPosition(node.position() + (now - done_));
        done_ = now;
    }

private:
    Path path_;
    Vec2 start_, done_;
};

// From what the node shows at the start to a target.
template <class T> class Towards : public Copied<Towards<T>> {
public:
    using Read = std::function<T(Node&)>;
    using Write = std::function<void(Node&, T from, T to, float progress)>;
    Towards(double seconds, T to, Read read, Write write)
        : Copied<Towards<T>>(seconds), to_(to), read_(std::move(read)), write_(std::move(write)) {}
    void begin(Node& node) override { from_ = read_(node); }
    void change(Node& node, float progress) override { write_(node, from_, to_, progress); }

private:
    T from_{}, to_;
    Read read_;
    Write write_;
};

template <class T> ActionRef towards(double seconds, T to, typename Towards<T>::Read read, typename Towards<T>::Write write) {
    return std::make_unique<Towards<T>>(seconds, to, std::move(read), std::move(write));
}

class Once : public Copied<Once, Action> {
public:
    explicit Once(std::function<void(Node&)> handler) : handler_(std::move(handler)) {}
    double step(Node& node, double elapsed) override {
        handler_(node);
        return elapsed;
    }

private:
    std::function<void(Node&)> handler_;
};

std::vector<ActionRef> copies(const std::vector<ActionRef>& actions) {
    std::vector<ActionRef> out;
    for (const ActionRef& action : actions) out.push_back(action->copy());
    return out;
}

class Sequence : public Action {
public:
    explicit Sequence(std::vector<ActionRef> actions) : actions_(std::move(actions)) {}
    void start(Node& node) override {
        at_ = 0;
        if (!actions_.empty()) actions_[0]->start(node);
    }
    double step(Node& node, double elapsed) override {
        while (at_ < actions_.size()) {
            elapsed = actions_[at_]->step(node, elapsed);
            if (elapsed < 0) return kGoesOn;
            if (!node.isAlive()) return 0;
            if (++at_ < actions_.size()) actions_[at_]->start(node);
        }
        return elapsed;
    }
    ActionRef copy() const override { return std::make_unique<Sequence>(copies(actions_)); }

private:
    std::vector<ActionRef> actions_;
    size_t at_ = 0;
};

class Together : public Action {
public:
    explicit Together(std::vector<ActionRef> actions) : actions_(std::move(actions)) {}
    void start(Node& node) override {
        over_.assign(actions_.size(), false);
        for (ActionRef& action : actions_) action->start(node);
    }
    double step(Node& node, double elapsed) override {
        double left = elapsed;
        bool all = true;
        for (size_t i = 0; i < actions_.size() && node.isAlive(); ++i) {
            if (over_[i]) continue;
            const double rest = actions_[i]->step(node, elapsed);
            over_[i] = rest >= 0;
            all &= over_[i];
            if (over_[i]) left = std::min(left, rest);
        }
        return all ? left : kGoesOn;
    }
    ActionRef copy() const override { return std::make_unique<Together>(copies(actions_)); }

private:
    std::vector<ActionRef> actions_;
    std::vector<bool> over_;
};

class Repeat : public Action {
public:
    Repeat(ActionRef action, int times) : action_(std::move(action)), times_(times) {}
    void start(Node& node) override { left_ = times_, action_->start(node); }
    double step(Node& node, double elapsed) override {
        while (left_ != 0) {
            const double rest = action_->step(node, elapsed);
            if (rest < 0) return kGoesOn;
            if (!node.isAlive()) return 0;
            if (left_ > 0) --left_;
            if (left_ == 0) return rest;
            action_->start(node);
            if (rest >= elapsed) return kGoesOn;  // it takes no time: once a step is enough
            elapsed = rest;
        }
        return elapsed;
    }
    ActionRef copy() const override { return std::make_unique<Repeat>(action_->copy(), times_); }

private:
    ActionRef action_;
    int times_, left_ = 0;
};

// Lets the time of another action pass in its own way.
class Warp : public Action {
public:
    Warp(ActionRef action, float factor) : action_(std::move(action)), factor_(factor) {}
    void start(Node& node) override { action_->start(node); }
    double step(Node& node, double elapsed) override {
        const double rest = action_->step(node, elapsed * factor_);
        return rest < 0 ? kGoesOn : rest / factor_;
    }
    ActionRef copy() const override { return std::make_unique<Warp>(action_->copy(), factor_); }

private:
    ActionRef action_;
    float factor_;
};

Vec2 bezier(Vec2 a, Vec2 b, Vec2 c, Vec2 d, float t) {
    const float u = 1 - t;
    return a * (u * u * u) + b * (3 * u * u * t) + c * (3 * u * t * t) + d * (t * t * t);
}

}  // namespace

namespace Act {

ActionRef moveTo(double seconds, Vec2 to) {
    return std::make_unique<Move>(seconds, [to](Vec2 start, float t) { return (to - start) * t; });
}
ActionRef moveBy(double seconds, Vec2 by) {
    return std::make_unique<Move>(seconds, [by](Vec2, float t) { return by * t; });
}
ActionRef bezierTo(double seconds, Vec2 c1, Vec2 c2, Vec2 to) {
    return std::make_unique<Move>(seconds, [=](Vec2 start, float t) { return bezier({}, c1 - start, c2 - start, to - start, t); });
}
ActionRef spline(double seconds, std::vector<Vec2> points) {
    if (points.size() < 2) return moveTo(seconds, points.empty() ? Vec2{} : points[0]);
    return std::make_unique<Move>(seconds, [points = std::move(points)](Vec2 start, float t) {
        const int last = static_cast<int>(points.size()) - 1;
        const float along = t * static_cast<float>(last);
        const int i = std::min(static_cast<int>(along), last - 1);
        const float u = along - static_cast<float>(i);
        auto at = [&](int k) { return points[std::clamp(k, 0, last)]; };
        // A curve through b and c whose slope follows their neighbours.
        const Vec2 a = at(i - 1), b = at(i), c = at(i + 1), d = at(i + 2);
        return bezier(b, b + (c - a) * (1 / 6.0f), c - (d - b) * (1 / 6.0f), c, u) - start;
    });
}
ActionRef jumpBy(double seconds, Vec2 by, float height, int hops) {
    return std::make_unique<Move>(seconds, [=](Vec2, float t) {
        const float hop = t >= 1 ? 0 : std::fmod(t * static_cast<float>(hops), 1.0f);
        return Vec2{by.x * t, by.y * t + height * 4 * hop * (1 - hop)};
    });
}
ActionRef scaleTo(double seconds, float to) { return scaleTo(seconds, Vec2{to, to}); }
ActionRef scaleTo(double seconds, Vec2 to) {
    return towards<Vec2>(
        seconds, to, [](Node& n) { return n.scale(); }, [](Node& n, Vec2 a, Vec2 b, float t) { n.setScale(a + (b - a) * t); });
}
ActionRef scaleBy(double seconds, float factor) {
    return towards<Vec2>(
        seconds, {factor, factor}, [](Node& n) { return n.scale(); },
        [](Node& n, Vec2 a, Vec2 k, float t) {
            n.setScale({mix(a.x, a.x * k.x, t), mix(a.y, a.y * k.y, t)});
        });
}
ActionRef rotateTo(double seconds, float degrees) {
    return towards<float>(
        seconds, degrees, [](Node& n) { return n.rotation(); }, [](Node& n, float a, float b, float t) { n.setRotation(mix(a, b, t)); });
}
ActionRef rotateBy(double seconds, float degrees) {
    return towards<float>(
        seconds, degrees, [](Node& n) { return n.rotation(); }, [](Node& n, float a, float by, float t) { n.setRotation(a + by * t); });
}
ActionRef fadeTo(double seconds, int opacity) {
    return towards<int>(
        seconds, opacity, [](Node& n) { return n.opacity(); },
        [](Node& n, int a, int b, float t) {
            n.setOpacity(static_cast<int>(std::lround(mix(static_cast<float>(a), static_cast<float>(b), t))));
        });
}
ActionRef tintTo(double seconds, Color to) {
    return towards<Color>(
        seconds, to, [](Node& n) { return n.color(); },
        [](Node& n, Color a, Color b, float t) {
            auto byte = [t](uint8_t x, uint8_t y) { return static_cast<uint8_t>(std::clamp(mix(x, y, t), 0.0f, 255.0f)); };
            n.setColor({byte(a.r, b.r), byte(a.g, b.g), byte(a.b, b.b), 255});
        });
}
ActionRef blink(double seconds, int times) {
    return towards<bool>(
        seconds, true, [](Node& n) { return n.isVisible(); },
        [times](
            Node& n, bool before, bool, float t) { n.setVisible(t >= 1 ? before : std::fmod(t * static_cast<float>(times), 1.0f) > .5f); });
}
ActionRef sizeTo(double seconds, Size to) {
    return towards<Size>(
        seconds, to, [](Node& n) { return n.size(); },
        [](Node& n, Size a, Size b, float t) { n.setSize(mix(a.width, b.width, t), mix(a.height, b.height, t)); });
}
ActionRef custom(double seconds, std::function<void(Node&, float)> change) {
    return towards<int>(
        seconds, 0, [](Node&) { return 0; }, [change = std::move(change)](Node& n, int, int, float t) { change(n, t); });
}

ActionRef delay(double seconds) {
    return custom(seconds, [](Node&, float) {});
}
ActionRef call(std::function<void()> handler) {
    return std::make_unique<Once>([handler = std::move(handler)](Node&) { handler(); });
}
ActionRef show() {
    return std::make_unique<Once>([](Node& n) { n.setVisible(true); });
}
ActionRef hide() {
    return std::make_unique<Once>([](Node& n) { n.setVisible(false); });
}
ActionRef place(Vec2 at) {
    return std::make_unique<Once>([at](Node& n) { n.setPosition(at); });
}
ActionRef remove() {
    return std::make_unique<Once>([](Node& n) { n.removeFromParent(); });
}

ActionRef sequence(std::vector<ActionRef> actions) { return std::make_unique<Sequence>(std::move(actions)); }
ActionRef together(std::vector<ActionRef> actions) { return std::make_unique<Together>(std::move(actions)); }
ActionRef repeat(ActionRef action, int times) { return std::make_unique<Repeat>(std::move(action), std::max(times, 0)); }
ActionRef forever(ActionRef action) { return std::make_unique<Repeat>(std::move(action), -1); }
ActionRef speed(ActionRef action, float factor) { return std::make_unique<Warp>(std::move(action), std::max(factor, 1e-3f)); }
ActionRef ease(ActionRef action, Ease ease, float rate) {
    if (auto* interval = dynamic_cast<Interval*>(action.get())) interval->setEase(ease, rate);
    return action;
}

}  // namespace Act
