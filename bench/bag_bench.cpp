// The bag opens as fast with 120 items as with few: the lines in view are made at once, the others frame by frame.
#include <chrono>

#include <benchmark/benchmark.h>

#include "controls/BagBox.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/role/RoleController.h"
#include "engine/base/Clock.h"
#include "engine/base/Logger.h"
#include "engine/host/Files.h"
#include "engine/node/Stage.h"

namespace {

constexpr int kKinds[] = {10013, 11213, 11813, 12413, 13013, 13613, 14213, 15215, 23200, 22670};

double seconds() { return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count(); }

// Seconds until a frame shows the grid.
double open(int items) {
    auto& held = RoleBagController::getInstance().roleBagList;
    held.clear();
    for (int i = 0; i < items; ++i) held[i + 1] = {.id = i + 1, .bid = kKinds[i % std::size(kKinds)], .quantity = 1 + i % 3, .pos = i};
    const double start = seconds();
    auto* place = Stage::scene()->make<Node>(Size{440, 440});
    place->make<RoleBagBox>("bag", 311);
    Stage::step(1 / 60.0);
    Stage::draw();
    const double taken = seconds() - start;
    place->removeFromParent();
    Stage::endFrame();
    return taken;
}

void BagGridOpens(benchmark::State& state) {
    Logger::setLevel(Logger::Error);
    Files::setSearchPaths({SOURCE_DIR "/res/"});
    Clock::useManual(1'530'000'000);
    Stage::open({});
    Stage::setScene(std::make_unique<Node>());
    auto& role = RoleController::getInstance().roleBaseVo;
    role.lev = 100, role.career = 1, role.bag_volume = 120;
    open(120);  // pictures and glyphs are there from now on
    double few = 0, many = 0;
    for (auto _ : state) {
        few += open(30);
        const double taken = open(120);
        many += taken;
        state.SetIterationTime(taken);
    }
    state.counters["ratio"] = many / few;
    if (many > 2 * few) state.SkipWithError("120 items take more than twice the time of 30");
    Stage::close();
}
BENCHMARK(BagGridOpens)->UseManualTime()->Unit(benchmark::kMillisecond);

}  // namespace
