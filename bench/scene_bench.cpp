// A crowded map: 300 dressed players walk or fight in view, as the scene's registry makes and drives them. One step of the
// game and its frame, against handing the same pictures to SDL one by one.
#include <chrono>
#include <ctime>

#include <benchmark/benchmark.h>

#include "bag.pb.h"
#include "bench/Direct.h"
#include "core/config/GameConfig.h"
#include "core/figure/Role.h"
#include "core/scene/EntityManager.h"
#include "core/scene/map/GameMap.h"
#include "core/system/App.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/world/SceneController.h"
#include "ctrl/world/SkillController.h"
#include "engine/base/Clock.h"
#include "engine/base/Logger.h"
#include "engine/host/Files.h"
#include "practice/server/LocalGame.h"
#include "practice/world/Land.h"
#include "skill.pb.h"

using namespace GameConfig;

namespace {

// 25 players in a row make 12 rows.
constexpr int kPlayers = 300, kAcross = 25;

// Makes the player with this number; the same number always gives the same look and place, so runs
// can be compared. Ids start at 100, apart from the own role's 1.
std::shared_ptr<PlayerVo> dressed(int number) {
    auto vo = std::make_shared<PlayerVo>();
    vo->id = 100 + number;
    vo->srv_id = vo->msrv_id = "1";
    vo->name = "仙友" + std::to_string(number);
    vo->guild_name = number % 2 ? "花果山" : "";
    vo->career = 1 + number % 2;
    vo->lev = 100;
    vo->hp = vo->hp_max = 1000;
    vo->mspd = 150;
    // Number 3 has career 2 and look 200 + 21 + 1 = 222, so the entries with 200 and 400 added
    // become 422 and 622. As 3 divides by three it also gets 10002, but 0 for the last entry,
    // which only every fourth player has.
    const int look = vo->career * 100 + 21 + number / 2 % 3;
    vo->animate = {{10, 200 + look}, {11, look}, {15, 400 + look}, {5, number % 3 ? 0 : 10001 + number / 3 % 4},
        {2, number % 4 ? 0 : 40001 + number / 4 % 8}};
    // Multiplying comes before dividing, because 40 / 25 alone would be 1 and squeeze the columns
    // together. x runs from 31 to 69 and y from 22 to 40; number 299 stands at 69, 40. Some
    // columns lie one cell apart, others two.
    vo->x = 31 + number % kAcross * 40 / kAcross;
    vo->y = 22 + number / kAcross * 20 / (kPlayers / kAcross);
    return vo;
}

// To and fro.
void walk(int steps) {
    // New orders go out at steps 90, 180 and so on; in between the players finish what they were
    // told.
    if (steps % 90) return;
    for (Player& player : EntityManager::getInstance().getPlayers()) {
        // The id picks one of four directions, and every second order adds 4 to it: player 101
        // gets direction 1 at step 90 and 5 at step 180.
        const Cell cell = player.getGridPos(), way = MapPoint::getDirPoint(static_cast<int>(player.id % 4) + (steps / 90 % 2 ? 0 : 4));
        // The target is nine cells away from where the player is now. The own role gets no orders.
        if (!player.isRole()) player.moveToPos({cell.x + way.x * 9, cell.y + way.y * 9});
    }
}

// Each casts once a second on a neighbour: strokes and skills with their effects, numbers, and a buff with every fourth.
void fight(int steps) {
    constexpr int kSecond = 60, skills[] = {10000, 10500, 10600, 10200, 20000, 20500, 20600, 20200};
    // Spreads the casts over the second: five players cast in each step, 60 numbers apart. At step
    // 61 these are 1, 61, 121, 181 and 241.
    for (int64_t i = steps % kSecond; i < kPlayers; i += kSecond) {
        // Even numbers, which dressed gives career 1, take the first four skills, odd ones the
        // last four. Number 1 at step 61 takes index 4 + (1 + 1) % 4 = 6, so 20600, and a second
        // later the next one, 20200.
        const int bid = skills[i % 2 * 4 + (steps / kSecond + i) % 4];
        msg::s10408 cast;
        cast.set_skill_bid(bid);
        cast.set_user_type(ObjectType::PLAYER);
        cast.set_user_id(100 + i);
        cast.set_user_srv_id("1");
        auto* hit = cast.add_target_infos();
        hit->set_target_type(ObjectType::PLAYER);
        // The remainder closes the ring: number 299 hits number 0, whose id is 100.
        hit->set_target_id(100 + (i + 1) % kPlayers);
        hit->set_target_srv_id("1");
        // From 500 to 899, so nobody is reported dead and the crowd stays complete, whatever the
        // loss shown below.
        hit->set_target_hp(500 + steps % 400);
        auto* loss = hit->add_target_change();
        loss->set_code(1);
        loss->set_val(100 + (steps * 37 + i * 91) % 9000);
        EventManager::deliver(cast);
        // The same sum that picks the skill, so the buff goes with the first skill of each four.
        if ((steps / kSecond + i) % 4) continue;
        msg::s10409 buff;
        buff.set_target_type(ObjectType::PLAYER);
        buff.set_target_id(hit->target_id());
        buff.set_target_srv_id("1");
        buff.set_target_hp(hit->target_hp());
        buff.set_buff_bid(i % 2 ? 200001 : 200012);
        EventManager::deliver(buff);
    }
}

// live is called before every step and gives the crowd its orders. Everything else is the same for
// walking and fighting, so their numbers can be compared.
void CrowdedMapAgainstItsPictures(benchmark::State& state, void (*live)(int steps)) {
    Logger::setLevel(Logger::Error);
    Files::setSearchPaths({SOURCE_DIR "/res/"});
    // Game time now moves only by Clock::advance, so a slow machine plays the same course of
    // events as a fast one.
    Clock::useManual(1'530'000'000);
    Stage::open({1280, 720});
    Stage::setScene(std::make_unique<Node>());
    auto& own = RoleController::getInstance();
    own.roleBaseVo.rid = own.roleBaseVo.career = 1;
    own.roleBaseVo.lev = 100;
    own.roleInfoVo.hp = own.roleInfoVo.hp_max = 1000;
    SceneController::getInstance().sceneMode = SceneMode::worldboss;
    // The result is not used; the call makes sure that the controller exists before the first cast
    // is delivered.
    SkillController::getInstance();
    // 100 by 64 cells on 3000 by 1920 pixels, so a cell is 30 by 30. All 6400 cells get the same
    // type, and no obstacle bends the ways.
    MapData data{.type = SceneMode::worldboss, .width = 100, .height = 64, .pixelW = 3000, .pixelH = 1920};
    data.grids.assign(100 * 64, MapGridType::SAFE);
    Stage::scene()->make<GameMap>(1, data);
    auto& registry = EntityManager::getInstance();
    registry.addRole({51, 36}, ActionDir::FDirDown);
    for (int i = 0; i < kPlayers; ++i) registry.addEntity(ObjectType::PLAYER, dressed(i));

    int steps = 0;
    const auto step = [&] {
        // Orders come first, so that the step right after them already carries them out at the
        // advanced time.
        live(++steps);
        Clock::advance(App::kStep);
        App::step();
    };
    // 1200 steps with every twelfth drawn, a hundred frames in all: loading and first drawings
    // stay out of the measurement.
    for (int i = 0; i < 20 * 60; ++i) {  // until all have come and every pose has been drawn
        step();
        if (i % 12 == 0) Stage::draw();
    }

    using Time = std::chrono::steady_clock;
    double logic = 0, whole = 0, direct = 0;
    for (auto _ : state) {
        const auto start = Time::now();
        step();
        const auto stepped = Time::now();
        Stage::draw();
        const auto drawn = Time::now();
        // Repeats the frame just drawn, so it must stay behind Stage::draw.
        drawDirectly();
        const auto end = Time::now();
        logic += std::chrono::duration<double>(stepped - start).count();
        whole += std::chrono::duration<double>(drawn - start).count();
        direct += std::chrono::duration<double>(end - drawn).count();
    }
    const double frames = static_cast<double>(state.iterations()) / 1e3;
    state.counters["ratio"] = whole / direct;
    state.counters["step_ms"] = logic / frames;
    state.counters["whole_ms"] = whole / frames;
    state.counters["direct_ms"] = direct / frames;
    state.counters["players"] = registry.getPlayers().size();
    state.counters["pictures"] = Stage::counts().triangles / 2;
    Stage::close();
    // The library may call a benchmark several times to find its number of rounds, and others run
    // in the same process. Session and clock are therefore put back for whoever comes next.
    Session::restart();
    Clock::useDevice();
}
// An item that drops into a full bag, with all that the features work out from it, against a step and a frame among 300 players.
void PickingUpAnItem(benchmark::State& state) {
    constexpr int kFull = 120, kKinds[] = {10013, 11213, 11813, 12413, 13013, 13613, 14213, 15215, 20700, 21001, 22670, 23200};
    LocalGame game(SOURCE_DIR "/res");
    Logger::setLevel(Logger::Error);
    game.enter(360);
    game.run(10);
    auto& bag = RoleBagController::getInstance();
    RoleController::getInstance().roleBaseVo.bag_volume = kFull;
    bag.roleBagList.clear();
    // Stops at 119, which leaves one place for the item that is picked up.
    for (int i = 1; i < kFull; ++i)
        bag.roleBagList[i] = {.id = i, .bid = kKinds[static_cast<size_t>(i) % std::size(kKinds)], .quantity = 1 + i % 9, .pos = i};
    const Cell own = placeOf(game.player()).cell;
    for (int i = 0; i < kPlayers; ++i) {
        auto vo = dressed(i);
        // Keeps these ids clear of low ones. A million divides by four, so walk gives the players
        // the same directions as without it.
        vo->id += 1'000'000;
        // Moves the crowd around the own player: columns reach from 20 cells before it to 18
        // behind, rows from 10 to 8.
        vo->x += own.x - 51, vo->y += own.y - 32;
        EntityManager::getInstance().addEntity(ObjectType::PLAYER, std::move(vo));
    }
    double frames = 0, gains = 0;
    int steps = 0, taken = 0;
    const auto timed = [](const auto& work) {
        const std::clock_t start = std::clock();  // of this program alone
        work();
        return static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC;
    };
    const auto step = [&] {
        walk(++steps);
        Clock::advance(App::kStep);
        App::step();
    };
    for (int i = 0; i < 10 * 60; ++i) step();
    Stage::draw();
    for (auto _ : state) {
        // The yardstick is an ordinary step with its drawing. The item below is timed with a step
        // but without a drawing.
        frames += timed([&] {
            step();
            Stage::draw();
        });
        msg::s10500 gained;
        auto* pile = gained.add_bags();
        pile->set_bag_code("bag");
        auto* item = pile->add_items();
        // Ids from 1001 on never meet the 1 to 119 already in the bag, and each round has a new
        // one.
        item->set_id(1'000 + ++taken);
        item->set_bid(kKinds[static_cast<size_t>(taken) % std::size(kKinds)]);
        item->set_quantity(1);
        gains += timed([&] {
            EventManager::deliver(gained);
            EventManager::dispatch(EVENT_ROLE_BAG_CHANGE_DELAY);  // else some seconds later, over several steps
            step();
        });
        // Takes the item out directly and outside the timing, so every round starts with 119
        // again.
        bag.roleBagList.erase(1'000 + taken);
    }
    const auto each = static_cast<double>(state.iterations()) / 1e3;
    state.counters["frame_ms"] = frames / each;
    state.counters["item_ms"] = gains / each;
    state.counters["ratio"] = gains / frames;
    // Both sums cover the same rounds, so they compare directly: with 8 ms for a frame, an item
    // may take up to 4.
    if (gains > frames / 2) state.SkipWithError("an item costs more than half of a frame");
}
BENCHMARK(PickingUpAnItem)->Unit(benchmark::kMillisecond)->MinTime(2);
BENCHMARK_CAPTURE(CrowdedMapAgainstItsPictures, Walking, walk)->Unit(benchmark::kMillisecond)->MinTime(2);
BENCHMARK_CAPTURE(CrowdedMapAgainstItsPictures, Fighting, fight)->Unit(benchmark::kMillisecond)->MinTime(2);

}  // namespace
