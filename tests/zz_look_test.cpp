/*
 * Plays the game and writes pictures of it for a person to judge; nothing is asserted about them,
 * so a wrong look fails no test. Each test builds its own Game for the given parameter. One
 * follows the first task from the talk to the reward, the other enters with 35 and opens one
 * window after another. Most pictures come after a run, which lets the last change reach the
 * screen.
 */
#include "core/config/GameConfig.h"
#include "core/figure/Role.h"
#include "core/system/Pathfinding.h"
#include "ctrl/TaskLogic.h"
#include "ctrl/HangUpController.h"
#include "practice/RoleRecord.h"
#include "practice/Tasks.h"
#include "tests/Game.h"
using namespace GameConfig;
struct LookAt : testing::TestWithParam<int> {};
TEST_P(LookAt, Pictures) {
    Game game(GetParam());
    // The parameter is part of the name, so the runs with 1280 and 1600 do not overwrite each
    // other: /tmp/look-1280-1new.png.
    const auto file = [&](const char* name) { return "/tmp/look-" + std::to_string(GetParam()) + "-" + name + ".png"; };
    game.enter();
    game.run(4);
    game.savePicture(file("1new"));
    game.tap("Task10001");
    game.run(6);
    game.savePicture(file("2talk"));
    game.tap("ButtonQueDing"); game.tap("ButtonQueDing"); game.tap("ButtonQueDing");
    game.run(1);
    game.tap("Task10001");
    game.run(12);
    game.savePicture(file("3reward"));
    if (game.isShown("ButtonQueDing")) game.tap("ButtonQueDing");
    game.savePicture(file("4reward"));
}
TEST_P(LookAt, Later) {
    Game game(GetParam());
    const auto file = [&](const char* name) { return "/tmp/look-" + std::to_string(GetParam()) + "-" + name + ".png"; };
    game.enter(35);
    game.run(4);
    game.savePicture(file("5later"));
    UIManager::loadUILayer(300);
    game.run(1);
    game.savePicture(file("6quests"));
    UIManager::closeAllRunningUILayer();
    UIManager::loadUILayer(300, Tag{2});
    game.run(1);
    game.savePicture(file("7quests"));
    UIManager::closeAllRunningUILayer();
    EventManager::dispatch(EVENT_MAINTASK_ACC_MENU, TaskMenu{10040, 1});
    game.run(1);
    game.savePicture(file("8why"));
    UIManager::loadUILayer(365, 10033);
    game.run(1);
    game.savePicture(file("9commit"));
    UIManager::closeAllRunningUILayer();
    UIManager::loadUILayer(229, 1, 10157);
    game.run(1);
    game.savePicture(file("10npc"));
}
INSTANTIATE_TEST_SUITE_P(All, LookAt, testing::Values(1280, 1600));
