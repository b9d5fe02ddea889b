#include "core/figure/Figure.h"
#include "core/figure/Models.h"
#include "core/system/FrameAnimator.h"
#include "engine/base/Logger.h"
#include "engine/host/Files.h"
#include "engine/node/Stage.h"

using namespace GameConfig;

namespace {

struct Figures : testing::Test {
    Figures() {
        Files::setSearchPaths({SOURCE_DIR "/res/"});
        Stage::open({400, 300});
        Stage::setScene(std::make_unique<Node>());
    }
    ~Figures() override { Stage::close(); }
    static void run(double seconds) {
        for (double t = 0; t < seconds - 1e-9; t += 1.0 / 60) Stage::step(1.0 / 60);
        Stage::endFrame();
    }
    static double lengthOf(int id, int action = 1) { return FrameConfig::getWithID(id)->action(action)->seconds(); }
    Node& scene() { return *Stage::scene(); }
};

struct Listener : FigureDelegate {
    void attackStart() override { told += "start "; }
    void attackClose() override { told += "close "; if (onClose) onClose(); }
    void attackBroken() override { told += "broken "; }
    void hurtEnd() override { told += "hurt "; }
    std::string told;
    std::function<void()> onClose;
};

// Where of the screen something is seen, in design pixels from its middle.
[[maybe_unused]] Rect seen() {
    const Bitmap screen = Stage::snapshot();
    const Color ground = screen.at(0, 0);
    int left = 1000, right = -1, top = 1000, bottom = -1;
    for (int y = 0; y < screen.height; ++y)
        for (int x = 0; x < screen.width; ++x)
            if (!(screen.at(x, y) == ground)) left = std::min(left, x), right = std::max(right, x + 1), top = std::min(top, y), bottom = std::max(bottom, y + 1);
    return {float(left), float(top), float(right - left), float(bottom - top)};
}

}  // namespace

TEST_F(Figures, PlaysEndAfterTheirTimeAndLoopsNever) {
    struct Case { const char* name; int id; FramePlay play; double pace; bool ends; };
    const Case cases[] = {
        {"once", 9020, {.loop = 0}, 1, true},
        {"as the set says: a loop", 9020, {}, 1, false},
        {"as the set says: once", 9120, {}, 1, true},
        {"a loop that something waits for", 9020, {.removeSelf = true}, 1, true},
        {"a loop by wish", 9120, {.loop = 1}, 1, false},
        {"at twice the pace", 9120, {.loop = 0, .speed = 200}, 2, true},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        int done = 0;
        auto* effect = scene().add(FrameAnimator::create(c.id));
        const Weak<FrameAnimator> alive = effect;
        FramePlay play = c.play;
        if (c.ends && !play.removeSelf) play.onComplete = [&] { ++done; };
        effect->play(play);
        const double length = lengthOf(c.id) / c.pace;
        run(length - 0.04);
        EXPECT_TRUE(alive && done == 0);
        run(0.08);
        EXPECT_EQ(alive.get() == nullptr, play.removeSelf);
        EXPECT_EQ(done, play.onComplete ? 1 : 0);
        run(length * 2);
        EXPECT_EQ(done, play.onComplete ? 1 : 0);
        scene().removeChildren();
    }
}
