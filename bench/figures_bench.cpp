// 300 dressed players who walk: one step of the game and its frame, against handing the same pictures to SDL one by one.
#include <chrono>

#include <benchmark/benchmark.h>

#include "bench/Direct.h"
#include "core/figure/Models.h"
#include "engine/base/Logger.h"
#include "engine/host/Files.h"
#include "engine/node/Stage.h"
#include "engine/ui/Image.h"

using namespace GameConfig;

namespace {

// In rows of 25 these make 12 rows. Number 299 starts at x = 60 + 24 * 48 = 1212 and y = 30 + 11 *
// 50 = 580, within the stage of 1280 by 720.
constexpr int kPlayers = 300;

// As a player stands on the map: a shadow, wings, and the body with its weapons.
class Walker final : public Node {
public:
    explicit Walker(int number) : Node(Size{80, 100}), direction_(number % 8) {
        setAnchor(0.5f, 0);
        setPosition(60 + static_cast<float>(number % 25) * 48, 30 + static_cast<float>(number / 25) * 50);
        // Eight neighbours in a row share a look, and every fourth group has the plain look 0.
        // Number 16 has career 1 and look 22, hence body 122, weapon 322 and auxiliary 522.
        const int career = 1 + number % 2, look = number / 8 % 4 ? 20 + number / 8 % 4 : 0;
        auto* shadow = add(std::make_unique<Image>("UIImages/shadow/shadow2.png"), -1);
        shadow->setPosition(40, 0);
        auto* model = add(std::make_unique<Node>(Size{80, 100}), 2);
        wings_ = model->add(std::make_unique<WingModel>(), -2);
        wings_->updateShow(20001 + number % 3);
        wings_->setPosition(40, 120);
        figure_ = model->add(Figure::create(), 1);
        figure_->setFigure(career);
        figure_->setPlayerBody(career * 100 + look);
        figure_->setWeapon(200 + career * 100 + look);
        figure_->setAuxiliary(400 + career * 100 + look);
        figure_->setPositionEx({40, 50});
        // turn reaches through figure_ and wings_, so both must have been made by now.
        turn(direction_);
        setStepping(true);
    }

private:
    // The one place where the direction changes, so that figure, wings and the way walked agree.
    void turn(int direction) {
        direction_ = direction;
        figure_->setFigureState({ActionType::FStateMove, direction_});
        wings_->play({ActionType::FStateMove, direction_});
    }
    void step(double elapsed) override {
        // One entry for each direction from 0 to 7. Diagonals use .7 because a step of (.7, .7) is
        // about as long as one of (1, 0).
        constexpr Vec2 ways[] = {{1, 0}, {.7f, -.7f}, {0, -1}, {-.7f, -.7f}, {-1, 0}, {-.7f, .7f}, {0, 1}, {.7f, .7f}};
        setPosition(position() + ways[direction_] * static_cast<float>(elapsed * 150));
        // The order in depth follows y: a walker at y = 200 gets -20 and lies above one at y = 300
        // with -30. Every fifth step is enough for that.
        if (++steps_ % 5 == 0) setZ(static_cast<int>(-position().y / 10));
        // Four of eight directions further is the way back. At 60 steps a second a walker goes 150
        // units out and returns, so the crowd does not drift away.
        if (steps_ % 60 == 0) turn((direction_ + 4) % 8);
    }
    // Plain pointers that own nothing: the nodes belong to the model, to which add gave them.
    Figure* figure_;
    WingModel* wings_;
    int direction_, steps_ = 0;
};

void PlayersWalkingAgainstTheirPictures(benchmark::State& state) {
    Logger::setLevel(Logger::Error);
    Files::setSearchPaths({SOURCE_DIR "/res/"});
    Stage::open({1280, 720});
    Stage::setScene(std::make_unique<Node>());
    for (int i = 0; i < kPlayers; ++i) Stage::scene()->add(std::make_unique<Walker>(i));
    for (int i = 0; i < 600; ++i) {  // until every pose has been drawn
        Stage::step(1.0 / 60);
        if (i % 4 == 0) Stage::draw();
    }

    using Time = std::chrono::steady_clock;
    double whole = 0, step = 0, direct = 0;
    for (auto _ : state) {
        const auto start = Time::now();
        Stage::step(1.0 / 60);
        const auto stepped = Time::now();
        Stage::draw();
        const auto drawn = Time::now();
        // This must follow Stage::draw at once, for it repeats the batches of that very frame.
        drawDirectly();
        const auto end = Time::now();
        step += std::chrono::duration<double>(stepped - start).count();
        // Counted from start, so whole holds the step and the drawing, while direct holds the SDL
        // calls alone.
        whole += std::chrono::duration<double>(drawn - start).count();
        direct += std::chrono::duration<double>(end - drawn).count();
    }
    const double frames = static_cast<double>(state.iterations()) / 1e3;
    state.counters["ratio"] = whole / direct;
    state.counters["step_ms"] = step / frames;
    state.counters["whole_ms"] = whole / frames;
    state.counters["direct_ms"] = direct / frames;
    // Two triangles make one picture.
    state.counters["pictures"] = Stage::counts().triangles / 2;
    state.counters["batches"] = Stage::counts().batches;
    Stage::close();
}
BENCHMARK(PlayersWalkingAgainstTheirPictures)->Unit(benchmark::kMillisecond);

}  // namespace
