// What points at a control: a glowing frame around it, and a bubble beside it.
//
//     row.add(UIer::create("gameguide.GuideBound", Args(width, height)))->bind({});
//     row.add(UIer::create("gameguide.GuideText", Args("点击这里", 4)))->bind({.left = width});
//
// The number tells where the bubble stands: 1 above, 2 below, 3 to the left, 4 to the right. Its tip is at its position.
#include "controls/Bubble.h"
#include "core/pop/UIer.h"
#include "engine/node/Action.h"

class GuideBound final : public UIer {
public:
    explicit GuideBound(const Args& args) {
        setSize({args.get<float>(0), args.get<float>(1)});
        run(Act::forever(Act::sequence(Act::fadeTo(.5, 110), Act::fadeIn(.5))));
    }

private:
    void build(Mesh& mesh) override {
        constexpr Color kGlow{255, 214, 92};
        constexpr int kRings = 5;
        for (int ring = -kRings; ring <= kRings; ++ring) {  // brightest in the middle
            const auto away = static_cast<float>(ring);
            const Color color{kGlow.r, kGlow.g, kGlow.b, static_cast<uint8_t>(ring == 0 || ring == 1 ? 255 : 150 / std::abs(ring))};
            const float left = away, bottom = away, right = size().width - away, top = size().height - away;
            mesh.area({left, bottom, right - left, 1}, color);
            mesh.area({left, top - 1, right - left, 1}, color);
            mesh.area({left, bottom + 1, 1, top - bottom - 2}, color);
            mesh.area({right - 1, bottom + 1, 1, top - bottom - 2}, color);
        }
    }
};

class GuideText final : public UIer {
public:
    explicit GuideText(const Args& args) {
        constexpr Bubble::Tail kTails[] = {Bubble::Tail::Down, Bubble::Tail::Up, Bubble::Tail::Right, Bubble::Tail::Left};
        constexpr Vec2 kAway[] = {{0, 1}, {0, -1}, {-1, 0}, {1, 0}};
        constexpr float kRoom = 22, kTail = 6;  // around the text
        const size_t side = static_cast<size_t>(std::clamp(args.get<int>(1, 4), 1, 4)) - 1;
        auto* ground = make<Bubble>(kTails[side]);
        auto* text = ground->make<Label>(args.get<std::string>(), 22, Color{255, 244, 200});
        ground->setSize(text->size().width + 2 * kRoom, text->size().height + 2 * kRoom);
        text->bind({.shift = kAway[side] * kTail});
        run(Act::forever(Act::sequence(Act::moveBy(.4, kAway[side] * 6), Act::moveBy(.4, kAway[side] * -6))));
    }
};

WINDOW("gameguide.GuideBound", GuideBound)
[[maybe_unused]] static const bool windowGuideBound2 = UIer::define("gameguide.GuideBound2", detail::makeWindow<GuideBound>);
WINDOW("gameguide.GuideText", GuideText)
