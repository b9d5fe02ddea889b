#include <gtest/gtest.h>

#include "engine/base/Logger.h"
#include "engine/host/Files.h"
#include "engine/node/Stage.h"
#include "engine/ui/Box.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Widgets.h"

namespace {

struct Widgets : testing::Test {
    Node* scene = nullptr;
    std::vector<std::string> log;

    void SetUp() override {
        Files::setSearchPaths({SOURCE_DIR "/res/"});
        open(1280);
        Logger::listen([this](Logger::Level level, const std::string& line) {
            if (level <= Logger::Warn) log.push_back(line);
        });
    }
    void TearDown() override {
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
        Stage::touch(Touch::Begin, points[0]);
        for (size_t i = 1; i < points.size(); ++i) Stage::touch(Touch::Move, points[i]), frames();
        Stage::touch(Touch::End, points.back());
    }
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
    struct { const char* what; std::vector<Vec2> way; int taps; bool scrolled; } cases[]{
        {"a tap", {{100, 250}}, 1, false},
        {"a trembling finger", {{100, 250}, {104, 256}, {100, 252}}, 1, false},
        {"off the button, across the list", {{100, 250}, {400, 250}}, 0, false},
        {"off and back again", {{100, 250}, {400, 250}, {100, 250}}, 0, false},
        {"along the list", {{100, 150}, {100, 170}, {100, 190}}, 0, true},
    };
    for (const auto& c : cases) {
        taps = 0;
        view->jumpToPercent(0);
        drag(c.way);
        EXPECT_EQ(taps, c.taps) << c.what;
        EXPECT_EQ(!view->isAtStart(), c.scrolled) << c.what;
    }
}

}  // namespace
