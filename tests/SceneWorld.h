// A map of a test's own with the own role on it, connected to a practice server in this process: what the client asks
// for can be read there, and the test pushes what the server tells.
#pragma once

#include <set>

#include <gmock/gmock.h>

#include "core/config/GameConfig.h"
#include "core/figure/Monster.h"
#include "core/figure/Role.h"
#include "core/network/Neter.h"
#include "core/pop/MainUI.h"
#include "core/scene/EntityManager.h"
#include "core/scene/Pathfinding.h"
#include "core/scene/map/GameMap.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/world/SceneController.h"
#include "scene.pb.h"
#include "tests/Game.h"
#include "tests/Neighbours.h"

struct SceneWorld : testing::Test, Game {
    static constexpr int kMap = 77, kWidth = 100, kHeight = 60;

    std::set<std::pair<int, int>> blocked;  // cells of the next map
    std::string elems = "[]";  // its elements, for the tables of jump points
    MapData data;

    SceneWorld() {
        Neter::connect(
            *this, "", 0, "", [](bool) {}, "mobile_game_client-----");
        own().rid = own().roleBaseVo.rid = 1;
        own().roleBaseVo.srv_id = "s_1";
        own().roleBaseVo.name = "悟空";
        own().roleBaseVo.career = 1;
        own().roleBaseVo.lev = 100;
        own().roleInfoVo.hp = own().roleInfoVo.hp_max = 1000;
        own().roleInfoVo.mspd = 300;
        registry();
        scene();
        run(kStep);  // connected
    }

    // A new map, all open but for the cells in `blocked`, with the own role on it.
    void enter(Cell cell = {50, 30}, int mode = GameConfig::SceneMode::normal) {
        std::string rows;
        for (int y = 0; y < kHeight; ++y) {
            std::string row;
            for (int x = 0; x < kWidth; ++x) row += blocked.contains({x, y}) ? '#' : '.';
            rows += (y ? ",\"" : "\"") + row + '"';
        }
        write("map/map/77.json",
            fmt::format(R"({{"Image": "test", "name": "试炼场", "type": {}, "pixelW": {}, "pixelH": {}, "grids": [{}], "elems": {}}})",
                mode, kWidth * 30, kHeight * 30, rows, elems));
        MapConfig::forget(kMap);
        const MapData* read = MapConfig::getMapGridDataById(kMap);
        ASSERT_TRUE(read);
        data = *read;
        scene().sceneMode = mode;
        scene().sceneBid = kMap;
        registry().removeAll();
        std::unique_ptr<Node> waiting = GetRole() ? GetRole()->removeFromScene() : nullptr;
        if (GetMap()) GetMap()->dispose();
        if (waiting) Stage::scene()->add(std::move(waiting));
        Stage::scene()->make<GameMap>(kMap, data);
        registry().addRole(cell, 2);
        push("s10302 {}");
        forget();
    }

    // One step, so that a test can follow what happens next.
    void push(std::string_view messages) {
        practice.push(messages);
        run(kStep);
    }
    // Each figure takes its turn.
    void place(std::string_view messages) {
        push(messages);
        run(0.05 * 20);
    }
    void forget() {
        requests<msg::c10306>(), requests<msg::c10320>(), requests<msg::c10321>(), requests<msg::c10326>(), requests<msg::c10345>(),
            requests<msg::c10351>();
    }

    static EntityManager& registry() { return EntityManager::getInstance(); }
    static SceneController& scene() { return SceneController::getInstance(); }
    static RoleController& own() { return RoleController::getInstance(); }
    static Role& role() { return *GetRole(); }
};
