// Many spirit stones are animated, but a frame of their page with a full bag, all of its rows built, costs little more than with 30 stones.
#include <chrono>

#include <benchmark/benchmark.h>

#include "core/config/SpiritConfig.h"
#include "core/pop/UIManager.h"
#include "engine/base/Logger.h"
#include "engine/node/Stage.h"
#include "engine/ui/ListView.h"
#include "mental.pb.h"
#include "practice/server/LocalGame.h"

namespace {

constexpr int kFew = 30, kMany = 505;

double seconds() { return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count(); }

void frame() {
    Stage::step(1 / 60.0);
    Stage::draw();
    Stage::endFrame();
}

// Seconds of so many frames.
double frames(int count) {
    const double start = seconds();
    for (int i = 0; i < count; ++i) frame();
    return seconds() - start;
}

// Hearts are animated, the red stones shine. The page opens with rows for the first thirty.
bool show(LocalGame& game, int stones) {
    auto& bag = *game.player().state<msg::s12339>().mutable_spirit_list();
    bag.Clear();
    for (int i = 0; i < stones; ++i) {
        bag.Add()->set_id(i + 1);
        bag.rbegin()->set_spirit_index(
            i % 2 ? SpiritConfig::getSpiritId(50 + i / 2 % 4, i / 8 % 4) : SpiritConfig::getSpiritId(1 + i / 2 % 13, 4));
    }
    UIManager::closeAllRunningUILayer();
    UIManager::loadUILayer(308, Tag{4});  // which asks for the bag
    game.run(1);
    auto* list = Stage::scene()->find<ListView>("ListView_BeiBao");
    for (int i = 0; list && stones > kFew && i < 40; ++i) list->jumpToPercent(100), game.run(0.05);
    if (list) list->jumpToPercent(0);
    frames(60);  // pictures are there from now on
    return list && static_cast<int>(list->items().size()) == (stones + 4) / 5;
}

void SpiritPageWithAFullBag(benchmark::State& state) {
    constexpr int kFrames = 120;
    Logger::setLevel(Logger::Error);
    LocalGame game(SOURCE_DIR "/res");
    game.enter(360);
    game.run(1);
    double few = 0, many = 0;
    for (auto _ : state) {
        if (!show(game, kFew)) return state.SkipWithError("not all rows stand");
        few += frames(kFrames);
        if (!show(game, kMany)) return state.SkipWithError("not all rows stand");
        const double taken = frames(kFrames);
        many += taken;
        state.SetIterationTime(taken / kFrames);
    }
    state.counters["ratio"] = many / few;
    if (many > 2 * few) state.SkipWithError("a full bag costs more than twice as much");
}
BENCHMARK(SpiritPageWithAFullBag)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(5);

}  // namespace
