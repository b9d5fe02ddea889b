/*
 * Tests the engine's controls on a real stage of 1280 by 720, without the game around them. Each
 * test puts nodes into a fresh scene or builds them from a layout, sends touches through Stage,
 * steps frames by hand and checks positions, handlers, pixels or log lines. Time passes only
 * through frames(), 60 to the second, so flights, double taps and long presses can be counted out
 * in frames. Coordinates have their origin at the bottom left with y upwards, while snapshots
 * count their rows from the top, hence the 719 - y where pixels are read.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/base/Logger.h"
#include "engine/host/Files.h"
#include "engine/node/Stage.h"
#include "engine/ui/Box.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Widgets.h"

namespace {

// Opens the stage anew for each test. The scene belongs to Stage and the fixture merely points to
// it; nodes made in it live until they are removed or the scene is replaced.
struct Widgets : testing::Test {
    Node* scene = nullptr;
    std::vector<std::string> log;

    void SetUp() override {
        Files::setSearchPaths({SOURCE_DIR "/res/"});
        open(1280);
        Logger::listen([this](Logger::Level level, const std::string& line) {
            // Graver levels have lower numbers, so this keeps warnings and whatever is worse.
            // Tests of layouts count these lines.
            if (level <= Logger::Warn) log.push_back(line);
        });
    }
    void TearDown() override {
        // Goes first, because the listener holds this fixture, which is about to be destroyed, and
        // the two calls below might still log something.
        Logger::listen({});
        Layout::reload();
        Stage::close();
    }
    void open(int width) {
        ASSERT_TRUE(Stage::open({width, 720}));
        Stage::setScene(std::make_unique<Node>());
        scene = Stage::scene();
    }
    // Some frames of the game.
    void frames(int count = 1) {
        for (; count > 0; --count) Stage::step(1 / 60.0), Stage::draw(), Stage::endFrame();
    }
    // A finger that moves along the points, a frame for each, and lifts.
    void drag(std::vector<Vec2> points) {
        // Needs at least one point. With a single one the finger comes down and lifts with no
        // frame between, which makes a plain tap.
        Stage::touch(Touch::Begin, points[0]);
        // A frame follows each move, so the distance between two points is also the speed: 50
        // pixels apart means 3000 a second. A repeated point holds the finger still for a frame
        // and lets the speed die down.
        for (size_t i = 1; i < points.size(); ++i) Stage::touch(Touch::Move, points[i]), frames();
        Stage::touch(Touch::End, points.back());
    }
    // Rows are squares with sides of the given length. A count of 0 gives an empty list for tests
    // that fill it themselves.
    ListView* list(ListView::Direction direction, Size size, int count, float length) {
        auto* list = scene->make<ListView>(direction, size);
        for (int i = 0; i < count; ++i) list->push(std::make_unique<Panel>(Size{length, length}));
        return list;
    }
};

TEST_F(Widgets, ADragCancelsTheButtonItBeganOn) {
    auto* view = scene->make<ListView>(ListView::Direction::Vertical, Size{300, 300});
    int taps = 0;
    for (int i = 0; i < 10; ++i) {
        auto button = std::make_unique<Button>();
        button->setSize(300, 60);
        button->onTap([&] { ++taps; });
        view->push(std::move(button));
    }
    frames();
    // The rows are 60 high and start at the top, so y = 250 meets the first button, which spans
    // 240 to 300. Moves of about 6 pixels still count as a tap. Leaving the button ends the tap
    // for good, even if the finger returns. Moving 40 pixels upwards scrolls the list instead.
    struct {
        const char* what;
        std::vector<Vec2> way;
        int taps;
        bool scrolled;
    } cases[]{
        {"a tap", {{100, 250}}, 1, false},
        {"a trembling finger", {{100, 250}, {104, 256}, {100, 252}}, 1, false},
        {"off the button, across the list", {{100, 250}, {400, 250}}, 0, false},
        {"off and back again", {{100, 250}, {400, 250}, {100, 250}}, 0, false},
        {"along the list", {{100, 150}, {100, 170}, {100, 190}}, 0, true},
    };
    for (const auto& c : cases) {
        taps = 0;
        // The last case scrolls, and a list that is not at its start would put other buttons under
        // the finger.
        view->jumpToPercent(0);
        drag(c.way);
        EXPECT_EQ(taps, c.taps) << c.what;
        EXPECT_EQ(!view->isAtStart(), c.scrolled) << c.what;
    }
}

TEST_F(Widgets, ANestedListTakesOnlyDragsAlongItsOwnAxis) {
    auto* outer = scene->make<ListView>(ListView::Direction::Vertical, Size{300, 300});
    for (int i = 0; i < 8; ++i) {
        auto row = std::make_unique<ListView>(ListView::Direction::Horizontal, Size{300, 100});
        for (int k = 0; k < 8; ++k) row->push(std::make_unique<Button>())->setSize(100, 100);
        outer->push(std::move(row));
    }
    frames();
    // With the outer list at its start the second row spans y from 100 to 200, and the drags below
    // begin at 150.
    auto* inner = dynamic_cast<ListView*>(outer->item(1));
    // The first clear movement decides which list takes the drag, and the choice holds until the
    // finger lifts. In the third case 30 pixels across give it to the inner list, and the 140
    // pixels upwards that follow no longer move the outer one. With 6 pixels each way neither has
    // been chosen.
    struct {
        const char* what;
        std::vector<Vec2> way;
        bool inner, outer;
    } cases[]{
        {"across", {{250, 150}, {220, 152}, {180, 155}}, true, false},
        {"down the page", {{250, 150}, {252, 180}, {255, 220}}, false, true},
        {"across, then down: it stays with the inner one", {{250, 150}, {220, 150}, {215, 290}}, true, false},
        {"too short for either", {{250, 150}, {244, 156}}, false, false},
    };
    for (const auto& c : cases) {
        // Both go back, or the second row would no longer lie under the finger in the next case.
        outer->jumpToPercent(0);
        inner->jumpToPercent(0);
        drag(c.way);
        EXPECT_EQ(!inner->isAtStart(), c.inner) << c.what;
        EXPECT_EQ(!outer->isAtStart(), c.outer) << c.what;
    }
}

TEST_F(Widgets, AFlyingListComesToRestAndIsStoppedByAFinger) {
    auto* view = scene->make<ListView>(ListView::Direction::Vertical, Size{300, 300});
    int taps = 0, ends = 0;
    for (int i = 0; i < 100; ++i) {
        auto* row = view->push(std::make_unique<Button>());
        row->setSize(300, 50);
        row->onTap([&] { ++taps; });
    }
    view->onScrollEnd([&] { ++ends; });
    // Let go at 50 pixels a frame, so that the list has speed to fly on with. The drag also begins
    // on a button, which must not take it for a tap.
    drag({{100, 50}, {100, 100}, {100, 150}, {100, 200}});
    const float let = view->innerPosition().y;
    frames(5);
    EXPECT_GT(view->innerPosition().y, let + 50) << "it flies on";
    // The second point equals the first: the finger rests for one frame and lifts without giving
    // the list new speed.
    drag({{100, 150}, {100, 150}});
    frames(30);
    EXPECT_FALSE(view->isScrolling());
    EXPECT_EQ(taps, 0) << "the finger that stops it taps nothing";
    // Flight and stop make one scroll, so its end is told once and not a second time for the
    // finger that stopped it.
    EXPECT_EQ(ends, 1);

    // A vertical list has its end at an inner position of 0. Pulling 200 pixels further makes that
    // positive, and within two seconds it must be back at exactly 0, not merely near it.
    view->jumpToPercent(100);
    drag({{100, 50}, {100, 150}, {100, 250}});
    EXPECT_GT(view->innerPosition().y, 10) << "pulled beyond its end";
    frames(120);
    EXPECT_EQ(view->innerPosition().y, 0);
    EXPECT_EQ(view->percent(), 100);
}

TEST_F(Widgets, AListPulledBeyondAnEndComesToRestThere) {
    // The seven rows make 742, so a list of any of these heights can scroll. The broken heights
    // put the end at a fraction, such as 742 - 316.7 = 425.3, where rounding could keep a list for
    // ever just short of rest.
    for (const float height : {300.f, 316.7f, 511.9f})
        for (const float pull : {-30.f, -7.f, 7.f, 30.f}) {
            auto* view = list(ListView::Direction::Vertical, {300, height}, 7, 106);
            frames();
            // A positive pull moves the finger up and goes beyond the end, a negative one beyond
            // the start. Beginning right there, twelve steps of 30 make 360 pixels, and steps of 7
            // make 84.
            view->jumpToPercent(pull > 0 ? 100 : 0);
            std::vector<Vec2> way{{100, 150}};
            for (int i = 0; i < 12; ++i) way.push_back(way.back() + Vec2{0, pull});
            drag(way);
            frames(90);
            EXPECT_FALSE(view->isScrolling()) << height << " " << pull << ": it takes no taps";
            EXPECT_EQ(view->percent(), pull > 0 ? 100 : 0);
            view->removeFromParent();
        }
}

TEST_F(Widgets, PagesTurnOneByOne) {
    auto* pages = scene->make<PageView>(Size{400, 300});
    for (int i = 0; i < 4; ++i) pages->push(std::make_unique<Panel>());
    int turned = 0;
    pages->onPage([&](int) { ++turned; });
    // The cases build on each other, each beginning on the page where the last one ended. The
    // first covers 250 of 400 pixels. The flick covers just 30, but is let go at 15 a frame. The
    // third moves 20 and then rests for six frames, so neither distance nor speed turns the page.
    struct {
        const char* what;
        std::vector<Vec2> way;
        int page;
    } cases[]{
        {"more than half of it", {{350, 100}, {200, 100}, {100, 100}}, 1},
        {"a flick", {{300, 100}, {285, 100}, {270, 100}}, 2},
        {"a little, and held", {{300, 100}, {280, 100}, {280, 100}, {280, 100}, {280, 100}, {280, 100}, {280, 100}, {280, 100}}, 2},
        {"back", {{100, 100}, {350, 100}}, 1},
    };
    for (const auto& c : cases) {
        drag(c.way);
        frames(40);
        EXPECT_EQ(pages->page(), c.page) << c.what;
        EXPECT_EQ(pages->innerPosition().x, -400 * c.page) << c.what;
    }
    // From 0 to 1, to 2 and back to 1. The drag that fell back to its page is not told.
    EXPECT_EQ(turned, 3);
}

TEST_F(Widgets, TurnedPagesFollowTheFinger) {
    auto* pages = scene->make<PageView>(Size{200, 200});
    // Turned about its middle, which stays at (300, 300), where the drags begin.
    pages->setAnchor(.5f, .5f);
    pages->setPosition(300, 300);
    pages->setRotation(-45);  // the next page lies above on the right
    pages->setClipping(false);
    for (int i = 0; i < 4; ++i) pages->push(std::make_unique<Panel>());
    // What counts is the part of the way along the slanted axis. Straight down by 70 gives 70 *
    // cos 45°, about 49 pixels, towards the next page, and straight left gives as much. The way to
    // (250, 350) runs square to the axis and gives 0, so page 3 stays. Each case starts from the
    // page of the one before.
    struct {
        const char* what;
        Vec2 to;
        int page;
    } cases[]{
        {"down its slant", {250, 250}, 1},
        {"straight down", {300, 230}, 2},
        {"straight to the left", {230, 300}, 3},
        {"across it", {250, 350}, 3},
        {"up", {300, 370}, 2},
    };
    for (const auto& c : cases) {
        // Passes through the halfway point, then rests six frames at the goal, so the turn comes
        // from the distance and not from a flick.
        drag({{300, 300}, (Vec2{300, 300} + c.to) * .5f, c.to, c.to, c.to, c.to, c.to, c.to, c.to});
        frames(40);
        EXPECT_EQ(pages->page(), c.page) << c.what;
    }
}

TEST_F(Widgets, ASliderIsDraggedWithinAList) {
    // Five items of 100 in a width of 300: the list could scroll by 200 along the very axis on
    // which the slider is dragged.
    auto* view = list(ListView::Direction::Horizontal, {300, 100}, 5, 100);
    auto* slider = view->item(0)->make<Slider>();
    slider->setSize(100, 20);
    slider->setPosition(50, 50);
    float ended = -1;
    slider->onEnd([&](float percent) { ended = percent; });
    frames();
    // The slider spans x from 0 to 100. The finger ends at 250, far beyond it, and the value stops
    // at 100.
    drag({{20, 50}, {50, 50}, {80, 52}, {250, 60}});
    EXPECT_EQ(ended, 100);
    EXPECT_TRUE(view->isAtStart());
}

TEST_F(Widgets, AHandlerMayRemoveItsOwnControl) {
    auto* view = list(ListView::Direction::Vertical, {300, 300}, 0, 0);
    for (int i = 0; i < 3; ++i) {
        auto* row = view->push(std::make_unique<Button>());
        row->setSize(300, 60);
        // The handler lives in the button that it removes, so once it has run the touch code may
        // use neither the button nor the handler again.
        row->onTap([row] { row->removeFromParent(); });
    }
    frames();
    drag({{100, 280}});
    EXPECT_EQ(view->items().size(), 2u);
    frames(20);  // no double tap
    // The top row of 60 in a height of 300 has its middle at 300 - 30 = 270.
    EXPECT_EQ(view->item(0)->position().y, 270) << "the next one has moved up";
    // Goes a step further: the handler takes away the whole list, and with it the row whose tap is
    // still being handled.
    view->item(0)->onTap([view] { view->removeFromParent(); });
    drag({{100, 280}});
    frames();
    EXPECT_EQ(Stage::hit({100, 280}), nullptr);
}

TEST_F(Widgets, WhatIsDisabledOrHiddenUnderAFingerIsNotTapped) {
    auto* button = scene->make<Button>();
    button->setSize(200, 60);
    button->setPosition(100, 30);
    int taps = 0;
    // Disables the button from within its own tap, so the second finger, already down, lifts from
    // a disabled button.
    button->onTap([&] { ++taps, button->setEnabled(false); });
    for (int finger : {1, 2}) Stage::touch(Touch::Begin, {100, 30}, finger);
    for (int finger : {1, 2}) Stage::touch(Touch::End, {100, 30}, finger);
    EXPECT_EQ(taps, 1) << "two fingers buy once";
    button->setEnabled(true);
    Stage::touch(Touch::Begin, {100, 30});
    // Hides the parent and not the button itself: a touch must also end when something above its
    // node disappears.
    scene->setVisible(false);
    Stage::touch(Touch::End, {100, 30});
    EXPECT_EQ(taps, 1);
    scene->setVisible(true);
    drag({{100, 30}});
    EXPECT_EQ(taps, 2);

    // Held by two fingers, and the first one leads to another scene.
    button->setEnabled(true);
    int held = 0;
    // 0.1 seconds are 6 frames, and 12 are run. The handler replaces the scene while the second
    // finger still rests on the old button, so that finger must not call it again. Afterwards the
    // fixture's scene pointer is out of date and must not be used.
    button->onLongPress([&] { ++held, Stage::setScene(std::make_unique<Node>()); }, 0.1);
    for (int finger : {1, 2}) Stage::touch(Touch::Begin, {100, 30}, finger);
    frames(12);
    EXPECT_EQ(held, 1);
}

TEST_F(Widgets, TheSecondOfTwoQuickTapsIsForWhatTheFirstHasHit) {
    int taps = 0;
    // Later buttons lie on top of earlier ones at the same place. The inner lambda copies tapped,
    // because the parameter is gone by the time of the tap.
    const auto put = [this](float x, bool goesOn, std::function<void(Node&)> tapped) {
        auto* button = scene->make<Button>();
        button->setSize(200, 60);
        button->setPosition(x, 30);
        button->setGoesOn(goesOn);
        button->onTap([button, tapped] { tapped(*button); });
    };
    const auto count = [&taps](Node&) { ++taps; };
    // The first tap comes at once, the second after 15 frames and the third 20 frames after that,
    // late enough to count by itself. Where a tap uncovers or opens another button, the second is
    // swallowed and the third alone counts, hence 1. It gets through when both the tapped button
    // and the new one are set to go on, as in a talk, hence 2.
    struct {
        const char* what;
        std::function<void()> prepare;
        float second;  // where, 0.25 seconds after the first
        int taps;  // of three, the last one later
    } cases[]{
        {"the same button", [&] { put(100, false, count); }, 100, 3},
        {"what it uncovers", [&] { put(100, false, count), put(100, false, [](Node& window) { window.removeFromParent(); }); }, 100, 1},
        {"what it opens", [&] { put(100, false, [&](Node&) { put(100, false, count); }); }, 100, 1},
        {"the next page of a talk", [&] { put(100, true, [&](Node&) { put(100, true, count); }); }, 100, 2},
        {"a talk that it opens", [&] { put(100, false, [&](Node&) { put(100, true, count); }); }, 100, 1},
        {"a button beside it", [&] { put(0, false, count), put(200, false, count); }, 110, 3},
    };
    for (const auto& c : cases) {
        taps = 0;
        c.prepare();
        // The case with two neighbours taps at 90 and then at 110. Their common edge is at 100, so
        // two taps just 20 pixels apart meet different buttons, and both count.
        drag({{c.second == 100 ? 100.f : 90.f, 30}}), frames(15);
        drag({{c.second, 30}}), frames(20);
        drag({{c.second, 30}}), frames(20);
        EXPECT_EQ(taps, c.taps) << c.what;
        scene->removeChildren();
    }
}

TEST_F(Widgets, ListPositions) {
    using D = ListView::Direction;
    // Ten rows of 100 in a view of 300 leave 700 to scroll. A vertical list starts at -700 and
    // ends at 0, a horizontal one runs from 0 to -700. Percentages above 100 are cut to 100 and
    // NAN becomes 0. If the rows fit, as three do, the list stays at 0 percent wherever it is
    // sent.
    struct {
        D direction;
        int count;
        float jump, percent, inner;
    } cases[]{
        {D::Vertical, 10, 0, 0, -700},
        {D::Vertical, 10, 100, 100, 0},
        {D::Vertical, 10, 250, 100, 0},
        {D::Vertical, 10, 50, 50, -350},
        {D::Vertical, 3, 70, 0, 0},
        {D::Vertical, 0, 100, 0, 0},
        {D::Vertical, 10, NAN, 0, -700},
        {D::Horizontal, 10, 0, 0, 0},
        {D::Horizontal, 10, 100, 100, -700},
    };
    for (const auto& c : cases) {
        auto* view = list(c.direction, {300, 300}, c.count, 100);
        view->jumpToPercent(c.jump);
        EXPECT_EQ(view->percent(), c.percent) << c.count << " rows at " << c.jump;
        EXPECT_EQ(c.direction == D::Vertical ? view->innerPosition().y : view->innerPosition().x, c.inner)
            << c.count << " rows at " << c.jump;
        view->removeFromParent();
    }
    // Rows of 50, 150, 50, 50 and 50 make 350, and four gaps of -10 bring that to 310. Item 2
    // begins 50 - 10 + 150 - 10 = 180 below the top, which leaves 310 - 100 - 180 = 30 beneath the
    // view and so a position of -30.
    auto* uneven = list(D::Vertical, {100, 100}, 5, 50);
    uneven->item(1)->setSize(50, 150);
    uneven->setMargin(-10);
    uneven->jumpToItem(2);
    EXPECT_EQ(uneven->innerSize().height, 5 * 50 + 100 - 40);
    EXPECT_EQ(uneven->innerPosition().y, -(310 - 100 - 180));
}

TEST_F(Widgets, WhatThePlayerLooksAtStaysInItsPlace) {
    auto* view = list(ListView::Direction::Vertical, {300, 300}, 20, 100);
    view->jumpToItem(5);
    // Kept by pointer, as its index changes with the rows above: after the first insertion it is
    // item 6.
    Node* seen = view->item(5);
    frames();
    // Measured on the screen, since the position within the list does change. The changes add up
    // from case to case, and the place must stay exactly the same after each.
    const Vec2 place = seen->toScreen({0, 0});
    const auto row = [] { return std::make_unique<Panel>(Size{100, 70}); };
    struct {
        const char* what;
        std::function<void()> change;
    } cases[]{
        {"one comes above", [&] { view->insert(0, row()); }},
        {"one goes above", [&] { view->removeItem(2); }},
        {"one above grows", [&] { view->item(1)->setHeight(333); }},
        {"one above hides", [&] { view->item(1)->setVisible(false); }},
        {"many come below",
            [&] {
                for (int i = 0; i < 9; ++i) view->push(row());
            }},
    };
    for (const auto& c : cases) {
        c.change();
        frames();
        EXPECT_EQ(seen->toScreen({0, 0}), place) << c.what;
    }
    // The start is the exception: holding the rows in place here would push the new first row out
    // of sight.
    view->jumpToPercent(0);
    view->insert(0, row());
    EXPECT_EQ(view->percent(), 0) << "at the start new rows show";
}

TEST_F(Widgets, AListKeepsTheRowsOfItsItems) {
    auto* list = scene->make<ListView>(ListView::Direction::Vertical, Size{200, 400});
    Panel row;
    row.setSize(200, 50);
    std::vector<std::string> tapped;
    const auto show = [&](const std::vector<std::string>& names) {
        // Rows are matched to their items by the key that the last function returns. The name may
        // occur twice, as "b" does, without upsetting the match.
        list->fill(
            row, names,
            [&](Node& shown, const std::string& name) {
                shown.setName(name);
                // Copies the name, because the list of names passed to show() is gone before the
                // row is tapped.
                shown.onTap([&tapped, name] { tapped.push_back(name); });
            },
            [](const std::string& name) { return name; });
    };
    const auto middleOf = [&](std::string_view name) { return list->find(name)->toScreen({100, 25}); };
    show({"a", "b", "b", "c"});
    frames();
    const Vec2 finger = middleOf("c");
    Stage::touch(Touch::Begin, finger);
    // "c" moves from the fourth place to the second, its middle from y = 225 to 325. The touch
    // survives only if the row under the finger is still the same node and not a new one with the
    // same name.
    show({"new", "c", "a"});  // an item comes and another goes while the finger is down
    frames();
    Stage::touch(Touch::End, middleOf("c"));
    EXPECT_THAT(tapped, testing::ElementsAre("c"));
    ASSERT_EQ(list->items().size(), 3u);
    EXPECT_GT(middleOf("new").y, middleOf("c").y);
    EXPECT_GT(middleOf("c").y, middleOf("a").y);
}

TEST_F(Widgets, AFillIsSpreadOverFramesAndEndedByANewerOne) {
    auto* view = list(ListView::Direction::Vertical, {300, 300}, 0, 0);
    const auto make = [](const char* name) {
        return [name](int) {
            auto row = std::make_unique<Panel>(Size{100, 50});
            row->setName(name);
            return row;
        };
    };
    int done = 0;
    view->fill(100, make("old"), [&] { done += 100; });
    // Twelve rows come at once and four more with each frame, so two frames make 20.
    EXPECT_EQ(view->items().size(), 12u);
    frames(2);
    EXPECT_EQ(view->items().size(), 20u);
    // Begun while 80 old rows are still to come. Sixty frames would have been enough for them too,
    // so done == 1 shows that the old fill has stopped and its callback was dropped.
    view->fill(30, make("new"), [&] { ++done; });
    frames(60);
    EXPECT_EQ(view->items().size(), 30u);
    EXPECT_EQ(done, 1);
    for (const Node* row : view->items()) EXPECT_EQ(row->name(), "new");
}

TEST_F(Widgets, OnlyRowsInViewAreDrawn) {
    auto* view = list(ListView::Direction::Vertical, {300, 300}, 1000, 50);
    // Gives the rows something to draw; a background takes two triangles.
    for (Node* row : view->items()) static_cast<Panel*>(row)->setBackground(Color{});
    frames();
    // Six rows of 50 fill the view. The bounds leave room for rows cut at the edges: fewer than 20
    // rows at the start, more than 5 in the middle.
    EXPECT_LT(Stage::counts().triangles, 20 * 2);
    view->jumpToPercent(50);
    frames();
    EXPECT_GT(Stage::counts().triangles, 5 * 2);
}

TEST_F(Widgets, ABoxFollowsItsChildren) {
    auto* box = scene->make<Box>(Box::Flow::Row);
    box->setGap({10, 10});
    for (float width : {40, 60, 80}) box->make<Panel>(Size{width, 30});
    // Gives the left edges of the visible children and, as the last number, the width of the box.
    const auto places = [&] {
        std::vector<float> x;
        for (const auto& child : box->children())
            if (child->isVisible()) x.push_back(child->position().x);
        x.push_back(box->size().width);
        return x;
    };
    using Places = std::vector<float>;
    // The second stands at 40 + 10 = 50, the third at 50 + 60 + 10 = 120, and the box ends at 120
    // + 80 = 200. A hidden child below takes up neither its width nor its gap.
    EXPECT_EQ(places(), (Places{0, 50, 120, 200}));
    box->children()[1]->setWidth(20);
    EXPECT_EQ(places(), (Places{0, 50, 80, 160}));
    box->children()[0]->setVisible(false);
    EXPECT_EQ(places(), (Places{0, 30, 110}));
    // A width set by hand no longer follows the children; they are centred in it instead. They
    // need 20 + 10 + 80 = 110 of the 210, so 50 stay free on each side.
    box->setWidth(210);
    EXPECT_EQ(places(), (Places{50, 80, 210}));
    auto copy = box->clone();
    copy->children()[0]->setVisible(true);
    // With its first child shown the copy needs 160 of 210 and so begins at 25. Had it kept the
    // places of the original, the third would stand at 80.
    EXPECT_EQ(copy->children()[2]->position().x, 25 + 40 + 10 + 20 + 10) << "a copy places its own";
}

TEST_F(Widgets, ButtonStatesAreApart) {
    Button* button = scene->make<Button>("UIImages/common_btn_qing.png", "", "UIImages/common_btn_hui.png");
    button->setTitle("确定");
    const Color plain = button->caption().textColor();
    button->setGrey(true);
    // Not bright means the third picture, but the button can still be touched. Greyness is kept
    // apart from it and has to outlast the return to bright.
    button->setBright(false);
    EXPECT_TRUE(button->isTouchable());
    EXPECT_EQ(button->path(), "UIImages/common_btn_hui.png");
    button->setBright(true);
    EXPECT_TRUE(button->isGrey());
    EXPECT_NE(button->caption().textColor(), plain);
    button->setGrey(false);
    EXPECT_EQ(button->caption().textColor(), plain);
    EXPECT_EQ(button->path(), "UIImages/common_btn_qing.png");
}

TEST_F(Widgets, ClipsCutWhatLiesOutside) {
    // The red child covers 200 by 200 and its frame just the lower left quarter. Point (40, 40)
    // lies within the frame, (160, 160) in the child alone. Turned by 180 degrees about a corner
    // moved to (200, 200), the frame covers 100 to 200 and the two change roles. The triangle
    // holds points with x + y below 150: 80 is inside, 320 outside.
    struct {
        const char* what;
        std::function<void(Panel& frame)> clip;
        bool low, high;
    } cases[]{
        {"nothing", [](Panel&) {}, true, true},
        {"the frame's own rectangle", [](Panel& frame) { frame.setClipping(true); }, true, false},
        {"the same, turned about its corner",
            [](Panel& frame) { frame.setRotation(180), frame.setPosition(200, 200), frame.setClipping(true); }, false, true},
        {"a triangle",
            [](Panel& frame) {
                frame.setClipShape({{0, 0}, {150, 0}, {0, 150}});
            },
            true, false},
        {"a hole in its place",
            [](Panel& frame) {
                frame.setClipShape({{0, 0}, {150, 0}, {0, 150}}, true);
            },
            false, true},
    };
    for (const auto& c : cases) {
        auto* frame = scene->make<Panel>(Size{100, 100});
        auto* red = frame->make<Panel>(Size{200, 200});
        red->setBackground(Color{255, 0, 0, 255});
        c.clip(*frame);
        Bitmap picture = Stage::snapshot();
        const auto isRed = [&](int x, int y) { return picture.at(x, 719 - y).r == 255; };
        EXPECT_EQ(isRed(40, 40), c.low) << c.what;
        EXPECT_EQ(isRed(160, 160), c.high) << c.what;
        frame->removeFromParent();
    }
}

TEST_F(Widgets, SmallPicturesStretchOverTheScreenWhereverTheyLieInTheirTexture) {
    std::vector<PictureRef> pictures;  // beside each other, each of another colour than its neighbours
    for (int i = 0; i < 60; ++i)
        pictures.push_back(Pictures::add(Bitmap(64, 64, {static_cast<uint8_t>(i % 3 * 100), 50, static_cast<uint8_t>(i * 4), 255})));
    // Insets of 14 leave 36 pixels of the picture to be stretched over 1112 on the screen. At that
    // scale the smallest slip at the edge of its room would show a neighbour's colour.
    auto* image = scene->make<Image>("", Size{1140, 520});
    image->center();
    image->setInsets({14, 14, 14, 14});
    for (size_t i = 0; i < pictures.size(); i += 8) {
        image->setPicture(pictures[i]);
        const Bitmap picture = Stage::snapshot();
        for (int x : {100, 640, 1180})
            EXPECT_EQ(picture.at(x, 360), (Color{static_cast<uint8_t>(i % 3 * 100), 50, static_cast<uint8_t>(i * 4), 255}))
                << i << " at " << x;
    }
}

// As hours of play do it: pictures of all sizes come and go, some stay. None may lose its room to a later one.
TEST_F(Widgets, APictureKeepsItsRoomWhileOthersComeAndGo) {
    // Takes the number after the first comma of the report, so it depends on how that text is
    // worded.
    const auto count = [] { return std::stoi(Pictures::report().substr(Pictures::report().find(", ") + 2)); };
    std::vector<std::pair<PictureRef, Color>> held;
    uint32_t chance = 1;
    // A generator with a fixed start, so each run makes the same pictures. The low 8 bits are
    // dropped because they repeat after a short while in generators of this kind.
    const auto upTo = [&chance](uint32_t most) { return ((chance = chance * 1664525 + 1013904223) >> 8) % most; };
    int after = 0;
    for (int i = 0; i < 30000; ++i) {
        if (held.size() > 600) {
            // Swaps a picture picked by chance to the back and drops it there, so the rooms that
            // come free are scattered among those still held.
            std::swap(held[upTo(static_cast<uint32_t>(held.size()))], held.back());
            held.pop_back();
        }
        const Color color{static_cast<uint8_t>(upTo(256)), static_cast<uint8_t>(upTo(256)), static_cast<uint8_t>(i), 255};
        // Every ninth picture may measure up to 203 on a side, the others up to 27, so rooms of
        // very different sizes have to be found and reused.
        const int large = i % 9 ? 24 : 200;
        held.emplace_back(Pictures::add(Bitmap(4 + static_cast<int>(upTo(large)), 4 + static_cast<int>(upTo(large)), color)), color);
        if (i == 3000) after = count();
    }
    // About as many pictures are held after 30000 rounds as after 3000, so the count may hardly
    // grow. More would mean that freed rooms are not used again.
    EXPECT_LE(count(), after + 1);
    for (size_t i = 0; i < held.size(); ++i) {
        // Lays the 601 pictures out in rows of 40, spaced 30 apart and 20 wide. The middle of each
        // must still have the colour it was made with.
        auto* image = scene->make<Image>("", Size{20, 20});
        image->setPicture(held[i].first);
        image->setPosition(20 + static_cast<float>(i % 40) * 30, 20 + static_cast<float>(i / 40) * 30);
    }
    const Bitmap picture = Stage::snapshot();
    for (size_t i = 0; i < held.size(); ++i)
        EXPECT_EQ(picture.at(20 + static_cast<int>(i % 40) * 30, 719 - 20 - static_cast<int>(i / 40) * 30), held[i].second) << i;
}

// A red dot at the corner of a row shows whole, but nothing of the rows that are scrolled away.
TEST_F(Widgets, WhatStandsOutOfAListsItemsShowsAtItsEnds) {
    auto* rows = list(ListView::Direction::Vertical, {300, 300}, 10, 60);
    rows->setPosition(100, 100);
    for (Node* row : rows->items()) {
        static_cast<Panel*>(row)->setBackground(Color{0, 0, 255, 255});
        auto* dot = row->make<Panel>(Size{26, 26});
        dot->setBackground(Color{255, 0, 0, 255});
        // The dot reaches from 37 to 63 on a row of 60.
        dot->setPosition(37, 37);  // 3 beyond the corner
    }
    // Rows of 60 stand in the middle of the width of 300, so they begin at 100 + 120, and 50 more
    // meets the dot. The list's upper edge is at y = 400; 401 lies just outside it, where the dot
    // still reaches at the start of the list.
    const auto above = [](int y) { return Stage::snapshot().at(100 + 120 + 50, 719 - y); };
    EXPECT_EQ(above(401).r, 255);
    // Away from its start the list cuts at its edge, and no dot may show above it any more.
    rows->jumpToItem(3);
    EXPECT_EQ(above(401).r, 8);
}

// --- Layouts

Value json(std::string text) {
    // Lets layouts be written with single quotes inside C++ strings. Their texts can therefore
    // hold no apostrophe.
    std::replace(text.begin(), text.end(), '\'', '"');
    return Value::parseJson(text);
}

TEST_F(Widgets, ControlsAreBoundToTheirParent) {
    // Boxes are x, y, width and height, from the bottom left. Without a bond the panel is centred,
    // (1280 - 100) / 2 = 590, and x and y are offsets from there. One side fixes the distance to
    // that edge: 1280 - 20 - 100 = 1160. Two opposite sides override the size: 1280 - 20 - 30 =
    // 1230. The anchor does not change where a bound control lies.
    struct {
        const char* place;
        Rect normal, wide;
    } cases[]{
        {"", {590, 335, 100, 50}, {750, 335, 100, 50}},
        {"'x': -200, 'y': 30", {390, 365, 100, 50}, {550, 365, 100, 50}},
        {"'right': 20, 'top': 10", {1160, 660, 100, 50}, {1480, 660, 100, 50}},
        {"'left': 300, 'bottom': 200", {300, 200, 100, 50}, {300, 200, 100, 50}},
        {"'left': 20, 'right': 30, 'bottom': 0", {20, 0, 1230, 50}, {20, 0, 1550, 50}},
        {"'fill': 5", {5, 5, 1270, 710}, {5, 5, 1590, 710}},
        {"'right': 20, 'anchor': [0, 0]", {1160, 335, 100, 50}, {1480, 335, 100, 50}},
    };
    for (const auto& c : cases) {
        const Value layout = json(std::string("{'Panel': '', 'fill': 0, 'children': [{'Panel': 'P', 'size': [100, 50]") +
            (*c.place ? ", " : "") + c.place + "}]}");
        const auto normal = Layout::build(layout, {1280, 720}), wide = Layout::build(layout, {1600, 720});
        EXPECT_EQ(normal->find("P")->box(), c.normal) << c.place;
        EXPECT_EQ(wide->find("P")->box(), c.wide) << c.place;
        // The same result must come from building for the wide screen and from widening a tree
        // that was built for the normal one.
        normal->setSize(1600, 720);
        EXPECT_EQ(normal->find("P")->box(), c.wide) << c.place << ", after the screen has changed";
    }
    // log[0] is read only if the check fails, when there is at least one line.
    EXPECT_TRUE(log.empty()) << log[0];
}

TEST_F(Widgets, ABoundControlKeepsItsEdgeAndAMovedOneItsPlace) {
    auto root = Layout::build(json("{'Panel': '', 'size': [400, 100], 'children': [{'Label': 'Text', 'text': '1', 'right': 10}, {'Panel': "
                                   "'Moved', 'size': [10, 10], 'right': 0}]}"),
        {});
    auto* label = root->find<Label>("Text");
    label->setText("123456789");
    // The longer text grows to the left, as its right edge is bound at 400 - 10.
    EXPECT_FLOAT_EQ(label->box().x + label->box().width, 390);
    // Setting a position by hand releases the bond to the right edge, so the wider parent no
    // longer moves the panel.
    root->find("Moved")->setPosition(50, 50);
    root->setWidth(500);
    EXPECT_FLOAT_EQ(label->box().x + label->box().width, 490);
    EXPECT_EQ(root->find("Moved")->position(), (Vec2{50, 50}));
}

TEST_F(Widgets, AFaultInALayoutIsToldAndTheRestBuilds) {
    // The faulty control stands between two sound ones, Y and Last. It must be told in exactly one
    // line, and Last must be built all the same. The second Y is a fault only because of the
    // first.
    struct {
        const char* control;
        const char* told;
    } cases[]{
        {"'Buton': 'X'", "there is no kind \"Buton\""},
        {"'size': [1, 2]", "has no kind"},
        {"'Button': ''", "needs a name"},
        {"'Label': 'X', 'txet': 'a'", "unknown key \"txet\", meant \"text\"?"},
        {"'Label': 'X', 'fontSize': 'big'", "\"fontSize\" wants a whole number"},
        {"'Label': 'X', 'color': 'purpel'", "\"color\" wants a colour"},
        {"'Panel': 'X', 'size': 30", "\"size\" wants [width, height]"},
        {"'Panel': 'X', 'left': '3'", "\"left\" wants a number"},
        {"'Panel': 'X', 'style': 'nosuch'", "there is no style \"nosuch\""},
        {"'Panel': 'Y'", "two children named \"Y\""},
        {"'List': 'X', 'children': [{'Panel': 'Z', 'left': 3}]", "a list places its rows itself"},
        {"'Include': 'X', 'from': 'No.Such'", "ui/No/Such.json: there is no such file"},
        {"'Include': 'X', 'from': 'CommonUI.Slot', 'with': {'cuont': 3}", "does not take \"cuont\""},
        {"'Panel': 'X', 'children': [3]", "a child is no control"},
    };
    for (const auto& c : cases) {
        log.clear();
        Layout::reload();
        auto root = Layout::build(json(std::string("{'Panel': 'Root', 'size': [9, 9], 'children': [{'Panel': 'Y'}, {") + c.control +
                                      "}, {'Label': 'Last', 'text': 'here'}]}"),
            {});
        EXPECT_TRUE(root->find<Label>("Last")) << c.control;
        // Stops the test here if the number is wrong, since the next check reads log[0].
        ASSERT_EQ(log.size(), 1u) << c.control << (log.empty() ? "" : log[0] + "\n" + log.back());
        EXPECT_NE(log[0].find(c.told), std::string::npos) << log[0];
    }
}

TEST_F(Widgets, HostileLayoutsEnd) {
    const std::string folder = testing::TempDir() + "layouts/";
    Files::setSearchPaths({folder});
    // A limit on depth alone would not do: two includes of itself double the controls at each
    // level, over a billion by the thirtieth. The nested repeats ask for a million times a million
    // rows. Each case must still give a tree, and at least 1 but no more than 20 lines in the log.
    struct {
        const char* what;
        std::string text;
    } cases[]{
        {"no JSON", "{\"Panel\": "},
        {"includes itself", R"({"Include": "A", "from": "Bad"})"},
        {"includes itself twice", R"({"Panel": "A", "children": [{"Include": "B", "from": "Bad"}, {"Include": "C", "from": "Bad"}]})"},
        {"a million rows",
            R"({"Panel": "A", "children": [{"Panel": "{n}", "repeat": 1000000, "children": [{"Panel": "{n}", "repeat": 1000000}]}]})"},
    };
    for (const auto& c : cases) {
        ASSERT_TRUE(Files::write(folder + "ui/Bad.json", c.text));
        log.clear();
        // The file has a new text under the same name, so what was read before has to be
        // forgotten.
        Layout::reload();
        EXPECT_TRUE(Layout::build("Bad")) << c.what;
        EXPECT_GE(log.size(), 1u) << c.what;
        EXPECT_LE(log.size(), 20u) << c.what;
    }
    Files::remove(folder);
}

TEST_F(Widgets, ATemplateRowIsClonedWithAllThatItHolds) {
    auto root = Layout::build(json("{'Panel': '', 'size': [400, 400], 'children': [{'List': 'Rows', 'fill': 0}, {'Button': 'Row', "
                                   "'hidden': true, 'tag': 7, 'size': [400, 60], 'text': '领取',"
                                   "'children': [{'Label': 'Name', 'left': 10}, {'CheckBox': 'Check', 'right': 10}, {'List': 'Inner', "
                                   "'size': [50, 50], 'children': [{'Panel': 'P', 'size': [20, 20]}]}]}]}"),
        {});
    const Node* row = root->find("Row");
    auto* rows = root->find<ListView>("Rows");
    for (const char* name : {"悟空", "八戒"}) {
        auto* copy = rows->push(row->cloneAs<Button>());
        // The template is hidden and its copies start out hidden as well.
        copy->setVisible(true);
        copy->find<Label>("Name")->setText(name);
        copy->find<CheckBox>("Check")->setChecked(true);
        copy->find<ListView>("Inner")->push(std::make_unique<Panel>(Size{20, 20}));
        // The two panels need just 40, but the inner size is never less than the list's own height
        // of 50.
        EXPECT_EQ(copy->find<ListView>("Inner")->innerSize().height, 50);
        EXPECT_EQ(copy->find<ListView>("Inner")->items().size(), 2u);
        EXPECT_EQ(copy->tag(), 7);
        EXPECT_EQ(copy->title(), "领取");
        EXPECT_EQ(copy->find<Label>("Name")->box().x, 10);
    }
    // Changes to the copies must not reach the template, or later rows would start out with checks
    // already set.
    EXPECT_FALSE(row->isVisible());
    EXPECT_FALSE(row->find<CheckBox>("Check")->isChecked());
    EXPECT_EQ(rows->item(1)->find<Label>("Name")->text(), "八戒");
}

}  // namespace
