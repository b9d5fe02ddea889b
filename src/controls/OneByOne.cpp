/*
 * Lays out all the empty places at once and lets delayed actions fill them in turn. in() gives
 * each place its own delay and ends each turn with land(), which can also be used alone on things
 * already placed.
 */
#include "controls/OneByOne.h"

#include "core/config/GameConfig.h"
#include "core/figure/FrameAnimator.h"
#include "engine/node/Action.h"
#include "engine/ui/Box.h"
#include "engine/ui/ListView.h"

namespace {

constexpr double kEach = 0.15;
constexpr int kFlash = 9120;

}  // namespace

void OneByOne::in(ListView& list, size_t count, std::function<void(Node& place, int index)> show) {
    list.clear();
    list.jumpToPercent(0);
    Box* line = nullptr;
    for (int i = 0; i < static_cast<int>(count); ++i) {
        // Indexes 0 to 6 share the first line; 7 opens the second.
        if (i % kPerLine == 0) {
            line = list.push(std::make_unique<Box>());
            line->setGap({40, 0});
            line->setHeight(kLineHeight);
        }
        auto made = std::make_unique<Node>(Size{GameConfig::ItemWidth, GameConfig::ItemHeight});
        made->setAnchor(.5f, .5f);
        Node* place = line->add(std::move(made));
        const auto appear = [&list, show, place, line, i] {
            show(*place, i);
            land(*place);
            list.showItem(static_cast<size_t>(list.indexOf(*line)));
        };
        // The action runs on the place itself, so it goes when the list is cleared. Index 10 comes
        // after 1.5 seconds.
        place->run(Act::sequence(Act::delay(i * kEach), Act::call(appear)));
    }
}

void OneByOne::land(Node& thing, double after, float from, double seconds) {
    // The scale at the time of the call is the one it returns to: 0.8 with a `from` of 1.5 starts
    // at 1.2 and shrinks to 0.8.
    const float scale = thing.scale().x;
    const auto appear = [&thing, size = scale * from] { thing.setOpacity(255), thing.setScale(size); };
    const auto flash = [&thing] {
        auto* light = thing.make<FrameAnimator>(kFlash);
        light->bind({});
        light->play({.removeSelf = true, .speed = 60});
    };
    // Hidden at once, so that it isn't seen during the delay.
    thing.setOpacity(0);
    thing.run(Act::sequence(Act::delay(after), Act::call(appear), Act::scaleTo(seconds, scale), Act::call(flash)));
}
