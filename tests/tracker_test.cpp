// The quest tracker, the talks and the role that does quests by itself, as the player taps through them.
#include "core/config/GameConfig.h"
#include "core/figure/Role.h"
#include "core/system/Pathfinding.h"
#include "ctrl/HangUpController.h"
#include "ctrl/RoleController.h"
#include "ctrl/SceneController.h"
#include "ctrl/TaskLogic.h"
#include "engine/base/Clock.h"
#include "practice/RoleRecord.h"
#include "practice/Tasks.h"
#include "task.pb.h"
#include "tests/Game.h"

using namespace GameConfig;

namespace {

struct Tracker : testing::Test, Game {
    TaskController& store() { return TaskController::getInstance(); }
    const TaskRecord* main() { return store().getCurMainTaskData(); }
    static std::string row(int bid) { return "Task" + std::to_string(bid); }

    size_t taps = 0;
    // What is in front of the player for the quest: the talk, or the window that it wants.
    void answer() {
        for (const char* button : {"ButtonLingQuJiangLi", "ButtonQueDing", "Button_ShiYong"})
            if (isShown(button)) return tap(button);
        for (const char* button : {"Button_PeiDai", "Btn_JieSuoChuiLian", "Button_QuanXuan", "Button_QueDing"})      // a title, a divine weapon, items
            if (isShown(button)) tap(button);
        run(1);
        tap("ButtonClose");
    }

    // Taps on the quest, and on what it brings, until the next one has come. False: it does not get on.
    bool play(int bid) {
        const auto isResting = [] { return !Pathfinding::getInstance().isFinding() && !HangUpController::getInstance().isHangUping() && !GetRole()->isMoving() && !GetRole()->isCollect(); };
        for (int second = 0; second < 400; ++second) {
            if (!main() || main()->bid != bid) return true;
            if (UIManager::isMainUI()) answer();
            else if (isResting()) ++taps, printf("tap %d at %d: %d,%d state %d %d\n", bid, SceneController::getInstance().sceneBid, GetRole()->getGridPos().x, GetRole()->getGridPos().y, main()->status, main()->curr_value), tap(row(bid));
            run(1);
        }
        savePicture("/tmp/fail.png");
        return false;
    }
};

}  // namespace

TEST_F(Tracker, LeadsANewcomerThroughTheMainLine) {
    enter();
    run(1);
    for (int bid = 10001; bid <= 10054; ++bid) {
        ASSERT_TRUE(main());
        ASSERT_EQ(main()->bid, bid);
        const double began = Clock::now();
        ASSERT_TRUE(play(bid)) << bid << " " << main()->status << " " << main()->curr_value;
        printf("%d %s lev %d %.0f s, %zu taps\n", bid, TaskConfig::getTaskByBid(bid)->name.c_str(), RoleController::getInstance().roleBaseVo.lev, Clock::now() - began, std::exchange(taps, 0));
    }
    EXPECT_GE(RoleController::getInstance().roleBaseVo.lev, 14);
}
