// How long windows take to build, and what the tree of nodes costs beside the mere drawing of its triangles.
#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <new>

#include <SDL.h>
#include <benchmark/benchmark.h>

#include "engine/base/Logger.h"
#include "engine/draw/Canvas.h"
#include "engine/host/Files.h"
#include "engine/node/Action.h"
#include "engine/node/Stage.h"
#include "engine/ui/Font.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Widgets.h"

namespace {
// Only ever rises: the benchmarks take its value before their loop and subtract it afterwards.
size_t allocations = 0;
}

// Replaces the global operator new for the whole program; the library's array form ends up here
// too, but memory that C code takes straight from malloc is not counted. A size of 0 becomes 1,
// because malloc(0) may return null, which would be thrown here as bad_alloc.
[[gnu::noinline]] void* operator new(size_t size) {
    ++allocations;
    if (void* memory = std::malloc(size ? size : 1)) return memory;
    throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, size_t) noexcept { std::free(memory); }

namespace {

double seconds() { return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count(); }

// Must run before fillScene, which hangs its groups under the scene set here.
void openStage() {
    Logger::setLevel(Logger::Error);
    Stage::open({});
    Stage::setScene(std::make_unique<Node>());
}

// A third each of pictures, nine-slices and labels, all of a few pixels, in groups of a hundred.
void fillScene(int count, bool moving) {
    // Set in the first turn already, since 0 % 100 is 0, so no later turn meets it null.
    Node* group = nullptr;
    for (int i = 0; i < count; ++i) {
        if (i % 100 == 0) {
            group = Stage::scene()->make<Node>(Size{160, 160});
            // Eight groups to a row, 160 apart. Node 1700 opens group 17, which is column 1 of row
            // 2 and stands at (160, 320).
            group->setPosition(static_cast<float>(i / 100 % 8) * 160, static_cast<float>(i / 100 / 8) * 160);
        }
        Node* node = nullptr;
        if (i % 3 == 0) {
            node = group->make<Image>("icon/item/21001.png", Size{6, 6});
        } else if (i % 3 == 1) {
            auto* panel = group->make<Image>("UIImages/common_btn_huang.png", Size{9, 7});
            panel->setInsets({2, 2, 2, 2});
            node = panel;
        } else {
            // The last digit gives just ten different texts, however many labels there are.
            node = group->make<Label>(std::to_string(i % 10), 8);
        }
        // Ten by ten places, 15 apart: node 57 stands at (109, 79) in its group and the last one
        // at (139, 139), so all start within its 160.
        node->setPosition(4 + static_cast<float>(i % 10) * 15, 4 + static_cast<float>(i / 10 % 10) * 15);
        // The second move takes back the first, so a node swings about its place and does not
        // drift away in a long run.
        if (moving) node->run(Act::forever(Act::sequence(Act::moveBy(1, {3, 2}), Act::moveBy(1, {-3, -2}))));
    }
}

void frame() {
    Stage::step(1 / 60.0);
    Stage::draw();
    Stage::endFrame();
}

// The triangles of the last frame, and nothing else.
void drawDirectly(const Canvas& frame) {
    SDL_Renderer* renderer = Stage::renderer();
    SDL_SetRenderDrawColor(renderer, 8, 12, 18, 255);
    SDL_RenderClear(renderer);
    for (size_t i = 0; i < frame.batches().size(); ++i) {
        const Canvas::Batch& b = frame.batches()[i];
        // A batch knows where its vertices begin but not where they end: that is where the next
        // one begins, or the end of the list for the last. With 100 vertices and batches from 0
        // and 40, they have 40 and 60. SDL counts the indices from the pointer it is given, so
        // they must be relative to the batch's first vertex.
        const int end = i + 1 < frame.batches().size() ? frame.batches()[i + 1].firstVertex : static_cast<int>(frame.vertices().size());
        SDL_RenderGeometry(renderer, b.texture, frame.vertices().data() + b.firstVertex, end - b.firstVertex,
            frame.indices().data() + b.firstIndex, b.indexCount);
    }
    SDL_RenderPresent(renderer);
}

// Every node moves in every frame. "ratio" is the time of a frame to that of its bare triangles.
void MovingScene(benchmark::State& state) {
    openStage();
    fillScene(3000, true);
    for (int i = 0; i < 5; ++i) frame();
    // Held in a variable of its own before the loop, and taken after five frames, when first-time
    // work is done.
    const Canvas triangles = Stage::canvas();
    double scene = 0, direct = 0;
    const size_t before = allocations;
    for (auto _ : state) {
        const double start = seconds();
        frame();
        const double middle = seconds();
        drawDirectly(triangles);
        const double end = seconds();
        scene += middle - start;
        direct += end - middle;
        // Just the scene's share becomes the time of the benchmark; the direct drawing goes into
        // the counters alone.
        state.SetIterationTime(middle - start);
    }
    // Sums over all iterations: 600 ms of scenes to 200 ms of bare triangles gives 3.
    state.counters["ratio"] = scene / direct;
    state.counters["direct_ms"] = direct / static_cast<double>(state.iterations()) * 1000;
    state.counters["triangles"] = Stage::counts().triangles;
    state.counters["batches"] = Stage::counts().batches;
    state.counters["allocations"] = static_cast<double>(allocations - before) / static_cast<double>(state.iterations());
    Stage::close();
}
// Without UseManualTime the times given to SetIterationTime would not be used, and the direct
// drawing would be measured as well.
BENCHMARK(MovingScene)->UseManualTime()->Unit(benchmark::kMillisecond);

// From one frame to the next a still screen renders no glyph, builds no mesh and allocates nothing; also when it
// is drawn again because one node has moved.
void StillScreen(benchmark::State& state) {
    openStage();
    fillScene(3000, false);
    Node* moved = Stage::scene()->make<Node>();
    // The comma keeps frame() inside the loop, so each of the five positions is drawn. The node
    // ends at x = 4.
    for (int i = 0; i < 5; ++i) moved->setX(static_cast<float>(i)), frame();
    // Taken after the warm-up, so that what the first frames load and build does not count.
    const size_t before = allocations;
    const int glyphs = Font::renderedCount();
    int meshes = 0;
    for (auto _ : state) {
        frame();
        // Comes after the frame, so the change is drawn by the next one. From 4 the node goes to
        // 0, then to and fro between 1 and 0, so that each turn really changes it.
        if (state.range(0)) moved->setX(moved->position().x == 0 ? 1.0f : 0.0f);
        meshes += Stage::counts().builtMeshes;
    }
    // One deviation of the three is enough, and the benchmark then reports an error in place of a
    // time. The text is put together after the comparison, so its own strings cannot cause the
    // failure.
    if (allocations != before || glyphs != Font::renderedCount() || meshes)
        state.SkipWithError(("a still screen made " + std::to_string(allocations - before) + " allocations, " +
            std::to_string(Font::renderedCount() - glyphs) + " glyphs, " + std::to_string(meshes) + " meshes")
                                .c_str());
    Stage::close();
}
// Runs twice: with 0 nothing is touched between frames, with 1 the extra node is moved after each.
BENCHMARK(StillScreen)->ArgName("redrawn")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

// A window of 500 controls with captions, from a layout that was read before; "read_ms" is the first time.
void BuildWindow(benchmark::State& state) {
    openStage();
    // The slash at the end belongs to the name, since the path of the file is simply appended to
    // it.
    const std::string folder = (std::filesystem::temp_directory_path() / "widgets_bench/").string();
    Files::setSearchPaths({folder, SOURCE_DIR "/res/"});
    // Must be written before the first build. A row is ten controls, counting itself and the one
    // that holds the buttons, and 50 rows make the 500; the window comes on top.
    Files::write(folder + "ui/Bench.json", R"({"Panel": "Window", "style": "window", "size": [1200, 700], "children": [
        {"Panel": "Row{n}", "style": "row", "left": 20, "right": 20, "top": 20, "repeat": 50, "children": [
            {"Image": "Icon", "style": "slot", "left": 10}, {"Image": "Line", "style": "line", "left": 0, "right": 0, "bottom": 0},
            {"Label": "Name", "style": "heading", "text": "齐天大圣孙悟空", "left": 100},
            {"Label": "Power", "style": "goldNumber", "text": "战力 128650", "x": 20},
            {"Label": "Note", "style": "note", "text": "距离下次挑战还有三分钟", "right": 300},
            {"Row": "Buttons", "right": 10, "gap": 10, "children": [
                {"Button": "Look", "style": "jadeButton smallButton", "text": "查看"},
                {"Button": "Fight", "style": "vermilionButton smallButton", "text": "挑战"}
            ]},
            {"ProgressBar": "Blood", "style": "bloodBar", "width": 100, "percent": 50}
        ]}
    ]})");
    // Measures the building, the adding to the scene and the first draw together, before the loop
    // starts.
    const double start = seconds();
    Stage::scene()->add(Layout::build("Bench"));
    Stage::draw();
    state.counters["read_ms"] = (seconds() - start) * 1000;
    // A std::function, because the lambda calls itself by name. A leaf counts 1, and the scene
    // itself is counted too.
    const std::function<int(const Node&)> count = [&](const Node& node) {
        int nodes = 1;
        for (const auto& child : node.children()) nodes += count(*child);
        return nodes;
    };
    state.counters["nodes"] = count(*Stage::scene());
    // The first turn removes two windows, its own and the one built above. Clearing the scene and
    // ending the frame are paused out, so building and adding are what is timed.
    for (auto _ : state) {
        Stage::scene()->add(Layout::build("Bench"));
        state.PauseTiming();
        Stage::scene()->removeChildren();
        Stage::endFrame();
        state.ResumeTiming();
    }
    Layout::reload();
    Files::remove(folder);
    Stage::close();
}
BENCHMARK(BuildWindow)->Unit(benchmark::kMillisecond);

}  // namespace
