// After the login the features show their icons one by one. That costs no more than twice of building the menu with all of them.
#include <chrono>

#include <benchmark/benchmark.h>

#include "core/config/MainUIConfig.h"
#include "core/pop/IconMenu.h"
#include "core/pop/UIManager.h"
#include "engine/base/Logger.h"
#include "engine/node/Stage.h"
#include "practice/server/LocalGame.h"

namespace {

double seconds() { return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count(); }

// Both ways of showing the icons end with this inside their timing, so work put off until the next
// step or drawing is counted too.
void frame() {
    Stage::step(1 / 60.0);
    Stage::draw();
    Stage::endFrame();
}

void IconsComeOneByOne(benchmark::State& state) {
    Logger::setLevel(Logger::Error);
    LocalGame game(SOURCE_DIR "/res");
    game.table("openFeatures", R"({"data": []})");  // none waits for its unlocking
    // The configuration nests icons in lines and lines in areas; here they become one flat list.
    std::vector<Value> icons;
    for (const Value& area : MainUIConfig::getAllIcons().items())
        for (const Value& line : area.items()) icons.insert(icons.end(), line.items().begin(), line.items().end());
    for (const Value& icon : icons)
        for (const std::string& module : {UIManager::moduleOf(icon["index"].toInt()), icon["window"].text()})
            if (!module.empty() && !UIer::isDefined(module)) UIer::define(module, [](const Args&) { return std::make_unique<UIer>(); });
    game.enter(360);
    game.run(1);
    // All activities run, whatever their features say.
    Hooks::openActivityTimeLeft.provide(game, [](int) { return 60; });
    Hooks::activityTimeLeft.provide(game, [](int) { return 60; });
    Hooks::roleActivityTimeLeft.provide(game, [](int) { return 60; });
    Hooks::activityState.provide(game, [](int) { return 3; });
    // A first menu serves only to learn which icons can be found by name. It is taken away before
    // the measuring, where each round builds its own.
    UIer* first = Stage::scene()->add(UIer::create("main.MainIconMenu"));
    std::vector<std::string> names;
    for (const Value& icon : icons)
        if (IconMenu::get()->getIconByName(icon["button"].text())) names.push_back(icon["button"].text());
    first->removeFromParent();
    // With too few icons the comparison would say little, so the benchmark gives up.
    if (names.size() < 60) return state.SkipWithError("fewer than 60 icons");
    double together = 0, oneByOne = 0;
    for (auto _ : state) {
        double start = seconds();
        // The yardstick: the menu built with all its icons, and the frame that shows it.
        Stage::scene()->add(UIer::create("main.MainIconMenu"));
        frame();
        together += seconds() - start;

        // Hiding the icons and drawing a frame without them stays out of both times. The second
        // measurement then starts from a menu that has none of these icons.
        for (const std::string& name : names) IconMenu::show(name, false);
        frame();
        start = seconds();
        for (const std::string& name : names) {
            IconMenu::show(name, true);
            // The icon must be found right after the call, without a frame in between; otherwise
            // its cost could hide elsewhere.
            if (!IconMenu::get()->getIconByName(name)) return state.SkipWithError((name + " is not there at once").c_str());
        }
        frame();
        const double taken = seconds() - start;
        oneByOne += taken;
        state.SetIterationTime(taken);
        // Takes off the menu added last. Without this every round would leave one more in the
        // scene and make the following frames dearer.
        Stage::scene()->children().back()->removeFromParent();
        frame();
    }
    state.counters["icons"] = static_cast<double>(names.size());
    state.counters["ratio"] = oneByOne / together;
    // The limit holds for the sums over all rounds: 25 ms together and 60 ms one by one give 2.4
    // and fail.
    if (oneByOne > 2 * together) state.SkipWithError("one by one they take more than twice the time");
}
BENCHMARK(IconsComeOneByOne)->UseManualTime()->Unit(benchmark::kMillisecond);

}  // namespace
