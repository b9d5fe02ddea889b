// Path finding on the capital's grid (317 × 224 cells) against a textbook A*, both measured in the same run:
//
//     tools/build bench && build/bench --benchmark_filter=Path
//
// `times_faster` must stay above 5 for ways across the map, and `least` above 1 on a machine that does nothing else: no
// pair of cells may be slower.
#include <chrono>
#include <random>

#include <benchmark/benchmark.h>

#include "core/config/MapConfig.h"
#include "core/scene/map/AStarFindPath.h"
#include "engine/host/Files.h"
#include "tests/TextbookSearch.h"

namespace {

struct City {
    City() {
        Files::setSearchPaths({SOURCE_DIR "/res/"});
        map = MapConfig::getMapGridDataById(10401);
        finder.init(map->grids, map->width, map->height);
        textbook = std::make_unique<TextbookSearch>(map->grids, map->width, map->height);
        for (int y = 0; y < map->height; ++y)
            for (int x = 0; x < map->width; ++x)
                if (finder.isReachable({149, 125}, {x, y})) open.push_back({x, y});
    }
    const MapData* map;
    AStarFindPath finder;
    std::unique_ptr<TextbookSearch> textbook;
    std::vector<Cell> open;
};
City& city() {
    static City made;
    return made;
}

template <class Search> double seconds(Search& search, Cell from, Cell to, int calls) {
    auto start = std::chrono::steady_clock::now();
    for (int i = 0; i < calls; ++i) benchmark::DoNotOptimize(search.findWay(from, to));
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count() / calls;
}

}  // namespace

static void PathAcrossTheMap(benchmark::State& state) {
    City& c = city();
    // From the portal in the west to the one in the east, from the hills to the southern road, and between corners.
    const std::pair<Cell, Cell> ways[] = {{{14, 124}, {300, 148}}, {{130, 10}, {220, 190}}, {{12, 40}, {300, 60}}, {{256, 44}, {40, 150}}};
    double ours = 0, theirs = 0;
    for (auto _ : state) {
        double time = 0;
        for (auto [from, to] : ways) {
            time += seconds(c.finder, from, to, 1);
            theirs += seconds(*c.textbook, from, to, 1);
            if (c.finder.findWay(from, to).empty()) state.SkipWithError("there is no way");
        }
        ours += time;
        state.SetIterationTime(time / std::size(ways));
    }
    state.counters["times_faster"] = theirs / ours;
}
BENCHMARK(PathAcrossTheMap)->UseManualTime()->Unit(benchmark::kMicrosecond);

// Pairs up to so many cells apart; each time is the best of several, so that only the searches are compared.
static void PathBetweenAnyCells(benchmark::State& state) {
    City& c = city();
    std::mt19937 random(7);
    int range = static_cast<int>(state.range(0)), calls = range < 30 ? 20 : 2;
    double ours = 0, theirs = 0, least = 1e9;
    int slower = 0, pairs = 0;
    for (auto _ : state) {
        Cell from = c.open[random() % c.open.size()], to;
        do
            to = {from.x + static_cast<int>(random() % (2 * range + 1)) - range,
                from.y + static_cast<int>(random() % (2 * range + 1)) - range};
        while (!c.finder.isReachable(from, to));
        double a = 1e9, b = 1e9;
        for (int i = 0; i < 7; ++i)
            a = std::min(a, seconds(c.finder, from, to, calls)), b = std::min(b, seconds(*c.textbook, from, to, calls));
        ours += a, theirs += b, slower += a > b, ++pairs;
        least = std::min(least, b / a);
        state.SetIterationTime(a);
    }
    state.counters["times_faster"] = theirs / ours;
    state.counters["least"] = least;
    state.counters["slower_pairs"] = slower;
    state.counters["pairs"] = pairs;
}
BENCHMARK(PathBetweenAnyCells)->UseManualTime()->Iterations(3000)->Arg(1)->Arg(3)->Arg(8)->Arg(25)->Arg(80)->Arg(316)->Unit(benchmark::kNanosecond);

static void PathToAnUnreachableCell(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(city().finder.findWay({149, 125}, {112, 69}));  // the island
}
BENCHMARK(PathToAnUnreachableCell);

static void PathAfterAGateHasClosed(benchmark::State& state) {
    City& c = city();
    int closed = 0;
    for (auto _ : state) {
        closed = !closed;
        for (int y = 121; y < 128; ++y) c.finder.setZone({187, y}, closed);
        c.finder.changed();
        benchmark::DoNotOptimize(c.finder.isReachable({186, 124}, {188, 124}));
    }
    for (int y = 121; y < 128; ++y) c.finder.setZone({187, y}, 0);
    c.finder.changed();
}
BENCHMARK(PathAfterAGateHasClosed)->Unit(benchmark::kMicrosecond);
