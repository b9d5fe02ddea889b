// The quest tracker, the talks and the role that does quests by itself, as the player taps through them.
#include "core/config/GameConfig.h"
#include "core/figure/Role.h"
#include "core/system/Pathfinding.h"
#include "ctrl/HangUpController.h"
#include "ctrl/RoleController.h"
#include "ctrl/TaskLogic.h"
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

    // What is in front of the player for the quest: the talk, or the window that it wants.
    void answer() {
        for (const char* button : {"ButtonLingQuJiangLi", "ButtonQueDing", "Button_ShiYong"})
            if (isShown(button)) return tap(button);
        if (!isShown("Button_PeiDai")) return;
        tap("Button_PeiDai");
        tap("ButtonClose");
    }

    // Taps on the quest, and on what it brings, until the next one has come. False: it does not get on.
    bool play(int bid) {
        const auto isResting = [] { return !Pathfinding::getInstance().isFinding() && !HangUpController::getInstance().isHangUping() && !GetRole()->isMoving() && !GetRole()->isCollect(); };
        for (int second = 0; second < 400; ++second) {
            if (!main() || main()->bid != bid) return true;
            if (UIManager::isMainUI()) answer();
            else if (isResting()) tap(row(bid));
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
    const std::set<int> wanted{10001, 10002, 10003, 10004, 10005, 10006, 10007, 10008, 10009, 10010, 10011, 10012, 10013, 10014, 10015, 10016, 10017, 10018, 10019, 10020, 10021, 10022, 10023, 10024, 10025};
    for (const int bid : wanted) {
        ASSERT_TRUE(main());
        ASSERT_EQ(main()->bid, bid);
        ASSERT_TRUE(play(bid)) << bid << " " << main()->status << " " << main()->curr_value;
    }
    EXPECT_GE(RoleController::getInstance().roleBaseVo.lev, 14);
}
