// A thousand lines that arrive while the chat panel is hidden cost little more than keeping them.
#include <chrono>

#include <benchmark/benchmark.h>

#include "core/config/GameConfig.h"
#include "core/pop/MainUI.h"
#include "core/system/EventManager.h"
#include "ctrl/social/ChatController.h"
#include "engine/base/Logger.h"
#include "practice/server/LocalGame.h"

namespace {

constexpr int kLines = 1000;

double seconds() { return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count(); }

// Seconds until all are kept, and the next frame is done.
double hear(LocalGame& game) {
    msg::s11010 line;
    line.mutable_said()->set_rid(7);
    line.mutable_said()->set_name("沙僧");
    line.mutable_said()->set_channel(GameConfig::ChatChannel::world);
    auto* part = line.mutable_said()->add_msg();
    part->set_type(GameConfig::ChatEvent::text);
    part->set_msg("有人一起去打牛魔王吗？翻过这座山，就到火焰山了。");
    const double start = seconds();
    for (int i = 0; i < kLines; ++i) EventManager::deliver(line);
    const double taken = seconds() - start;
    game.run(0.1);
    return taken;
}

void HiddenChatHears(benchmark::State& state) {
    LocalGame game(SOURCE_DIR "/res");
    Logger::setLevel(Logger::Error);
    game.enter(100);
    hear(game);
    double shown = 1e9, filed = 1e9;  // the best of each: other programs may run
    for (auto _ : state) {
        const double taken = hear(game);  // with the panel, the strip and the horn
        shown = std::min(shown, taken);
        state.SetIterationTime(taken);
    }
    GetMainUI()->removeChildren();  // nobody listens but the controller
    for (int i = 0; i < 50; ++i) filed = std::min(filed, hear(game));
    state.counters["ratio"] = shown / filed;
    if (shown > 2 * filed) state.SkipWithError("hearing takes more than twice the time of keeping");
}
BENCHMARK(HiddenChatHears)->Iterations(50)->UseManualTime()->Unit(benchmark::kMillisecond);

}  // namespace
