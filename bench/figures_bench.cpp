// 300 dressed players who walk: one step of the game and its frame, against handing the same pictures to SDL one by one.
#include <chrono>

#include <SDL.h>
#include <benchmark/benchmark.h>

#include "core/figure/Models.h"
#include "engine/base/Logger.h"
#include "engine/draw/Canvas.h"
#include "engine/host/Files.h"
#include "engine/node/Stage.h"
#include "engine/ui/Image.h"

using namespace GameConfig;

namespace {

constexpr int kPlayers = 300;

// As a player stands on the map: a shadow, wings, and the body with its weapons.
class Walker final : public Node {
public:
    explicit Walker(int number) : Node(Size{80, 100}), direction_(number % 8) {
        setAnchor(0.5f, 0);
        setPosition(60 + static_cast<float>(number % 25) * 48, 30 + static_cast<float>(number / 25) * 50);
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
        turn(direction_);
        setStepping(true);
    }

private:
    void turn(int direction) {
        direction_ = direction;
        figure_->setFigureState({ActionType::FStateMove, direction_});
        wings_->play({ActionType::FStateMove, direction_});
    }
    void step(double elapsed) override {
        constexpr Vec2 ways[] = {{1, 0}, {.7f, -.7f}, {0, -1}, {-.7f, -.7f}, {-1, 0}, {-.7f, .7f}, {0, 1}, {.7f, .7f}};
        setPosition(position() + ways[direction_] * static_cast<float>(elapsed * 150));
        if (++steps_ % 5 == 0) setZ(static_cast<int>(-position().y / 10));
        if (steps_ % 60 == 0) turn((direction_ + 4) % 8);
    }
    Figure* figure_;
    WingModel* wings_;
    int direction_, steps_ = 0;
};

// The frame's pictures, each with a call of its own.
void drawDirectly(const std::vector<SDL_Vertex>& vertices, const std::vector<Canvas::Batch>& batches, const std::vector<int>& indices) {
    SDL_Renderer* renderer = Stage::renderer();
    SDL_SetRenderDrawColor(renderer, 8, 12, 18, 255);
    SDL_RenderClear(renderer);
    for (const Canvas::Batch& batch : batches) {
        int width = 0, height = 0;
        SDL_QueryTexture(batch.texture, nullptr, nullptr, &width, &height);
        SDL_SetTextureBlendMode(batch.texture, SDL_BLENDMODE_BLEND);
        for (int i = 0; i < batch.indexCount; i += 6) {
            const SDL_Vertex &a = vertices[batch.firstVertex + indices[batch.firstIndex + i]], &b = vertices[batch.firstVertex + indices[batch.firstIndex + i + 2]];
            const float u = std::min(a.tex_coord.x, b.tex_coord.x), v = std::min(a.tex_coord.y, b.tex_coord.y);
            const SDL_Rect from{static_cast<int>(std::lround(u * static_cast<float>(width))), static_cast<int>(std::lround(v * static_cast<float>(height))),
                                static_cast<int>(std::lround(std::abs(a.tex_coord.x - b.tex_coord.x) * static_cast<float>(width))), static_cast<int>(std::lround(std::abs(a.tex_coord.y - b.tex_coord.y) * static_cast<float>(height)))};
            const SDL_FRect to{std::min(a.position.x, b.position.x), std::min(a.position.y, b.position.y), std::abs(a.position.x - b.position.x), std::abs(a.position.y - b.position.y)};
            if (a.position.x > b.position.x) SDL_RenderCopyExF(renderer, batch.texture, &from, &to, 0, nullptr, SDL_FLIP_HORIZONTAL);
            else SDL_RenderCopyF(renderer, batch.texture, &from, &to);
        }
    }
    SDL_RenderPresent(renderer);
}

void PlayersWalkingAgainstTheirPictures(benchmark::State& state) {
    Logger::setLevel(Logger::Error);
    Files::setSearchPaths({SOURCE_DIR "/res/"});
    Stage::open({1280, 720});
    Stage::setScene(std::make_unique<Node>());
    for (int i = 0; i < kPlayers; ++i) Stage::scene()->add(std::make_unique<Walker>(i));
    for (int i = 0; i < 150; ++i) Stage::step(1.0 / 60), Stage::draw();       // until every pose has been drawn

    using Time = std::chrono::steady_clock;
    double whole = 0, step = 0, direct = 0;
    for (auto _ : state) {
        const auto start = Time::now();
        Stage::step(1.0 / 60);
        const auto stepped = Time::now();
        Stage::draw();
        const auto drawn = Time::now();
        drawDirectly(Stage::canvas().vertices(), Stage::canvas().batches(), Stage::canvas().indices());
        const auto end = Time::now();
        step += std::chrono::duration<double>(stepped - start).count();
        whole += std::chrono::duration<double>(drawn - start).count();
        direct += std::chrono::duration<double>(end - drawn).count();
    }
    const double frames = static_cast<double>(state.iterations()) / 1e3;
    state.counters["ratio"] = whole / direct;
    state.counters["step_ms"] = step / frames;
    state.counters["whole_ms"] = whole / frames;
    state.counters["direct_ms"] = direct / frames;
    state.counters["pictures"] = Stage::counts().triangles / 2;
    state.counters["batches"] = Stage::counts().batches;
    Stage::close();
}
BENCHMARK(PlayersWalkingAgainstTheirPictures)->Unit(benchmark::kMillisecond);

}  // namespace
