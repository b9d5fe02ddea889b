// In battle the bag changes all the time. That costs little, however many quick tips wait; and what all features work out from
// it some seconds later, no frame pays alone.
#include <chrono>

#include <benchmark/benchmark.h>

#include "bag.pb.h"
#include "core/system/EventManager.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/start/NewTipsManager.h"
#include "engine/base/Logger.h"
#include "engine/node/Stage.h"
#include "practice/server/LocalGame.h"

namespace {

// The kinds are dealt out by i % 6, so kMaterial falls on items 5, 11 and so on up to 395: 66 of
// the 400.
constexpr int kItems = 400, kMaterial = 20700, kKinds[] = {10013, 11813, 12113, 14213, 15213, kMaterial};

double seconds() { return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count(); }

void BagChangesInBattle(benchmark::State& state) {
    Logger::setLevel(Logger::Error);
    LocalGame game(SOURCE_DIR "/res");
    game.enter(360);
    game.run(10);
    auto& bag = RoleBagController::getInstance();
    bag.roleEquipList.clear();
    bag.roleBagList.clear();
    for (int i = 1; i <= kItems; ++i) bag.roleBagList[i] = {.id = i, .bid = kKinds[i % std::size(kKinds)], .quantity = 1, .pos = i};
    for (int i = 1; i <= 30; ++i) NewTipsManager::getInstance().checkItemUse(bag.roleBagList[i]);
    msg::s10506 changed;
    changed.set_bag_code("bag");
    double change = 0, longest = 0, all = 0;
    for (auto _ : state) {
        const double start = seconds();
        // Only these hundred dispatches count as change; the delivery of the message after them is
        // left out.
        for (int i = 0; i < 100; ++i) EventManager::dispatch(EVENT_ROLE_BAG_CHANGE, BagChange{{kMaterial}, 1});
        change += seconds() - start;
        EventManager::deliver(changed);
        double most = 0;
        // Of the 330 steps the last 35, from i = 295, are measured. The steps before them still
        // have to run, for they bring the game to the moment when the delayed work is done.
        for (int i = 0; i < 330; ++i) {
            const double step = seconds();
            game.run(LocalGame::kStep);
            const double taken = seconds() - step;
            // The comma keeps both updates under the condition: most is the longest late step of
            // this round, all the sum of the late steps over every round.
            if (i >= 295) most = std::max(most, taken), all += taken;
        }
        longest += most;
    }
    // Dividing seconds by thousands of rounds gives milliseconds for one: 0.5 s over 100 rounds is
    // 0.5 / 0.1 = 5 ms. change_ms is divided by 100 again, for a single dispatch.
    const auto each = static_cast<double>(state.iterations()) / 1e3;
    state.counters["change_ms"] = change / each / 100;
    state.counters["longest_step_ms"] = longest / each;
    state.counters["all_ms"] = all / each;
}
BENCHMARK(BagChangesInBattle)->Unit(benchmark::kMillisecond);

}  // namespace
