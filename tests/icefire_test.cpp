// The ice-fire battlefield, against the people of the practice server.
#include "core/config/GameConfig.h"
#include "core/scene/Services.h"
#include "ctrl/contests/IceFireController.h"
#include "ctrl/world/HangUpController.h"
#include "ctrl/world/SceneController.h"
#include "practice/RoleRecord.h"
#include "practice/contests/IceFire.h"
#include "practice/world/Land.h"
#include "tests/Game.h"

namespace {

constexpr double kBegin = 9 * 60, kEnd = 15 * 60;  // seconds after the start of the server

struct IceFireBattle : testing::Test, Game {
    IceFireBattle() { enter(120); }
    // run takes a length of time, this takes a second on the practice server's clock. Within a
    // test the seconds must rise, as time only goes forward.
    void runTo(double second) { run(second - practice.now()); }
    int map() const { return SceneController::getInstance().sceneBid; }
    // Ends about five seconds after the begin, in the waiting map; the last three are for the
    // change of scene.
    void join() {
        runTo(kBegin + 2);
        open(68);
        tap("Btn_DanRen");
        run(3);
    }
};

}  // namespace

TEST_F(IceFireBattle, IsEnteredOnlyWhileItRuns) {
    runTo(kBegin - 5);
    open(68);
    EXPECT_EQ(text("Text_time"), "12:30-13:00");
    EXPECT_TRUE(shown<Button>("Btn_DanRen").isGrey());
    IceFireController::getInstance().c12250();  // as a client would that does not wait
    run(1);
    EXPECT_EQ(toast(), "冰火战场尚未开启");
    runTo(kBegin + 2);
    EXPECT_FALSE(shown<Button>("Btn_DanRen").isGrey());  // without opening it again
    const int home = map();
    tap("Btn_DanRen");
    run(3);
    EXPECT_EQ(map(), IceFire::kWaiting);
    EXPECT_FALSE(isShown("Btn_DanRen"));
    tap("Button_TuiChu");
    run(0.5);
    EXPECT_NE(asked().find("即将开始"), std::string::npos);
    // Leaves at once, although the question about leaving has not been answered.
    IceFireController::getInstance().c12251();
    run(3);
    EXPECT_EQ(map(), home);
}

TEST_F(IceFireBattle, IsFoughtByItselfUntilTheResult) {
    const int home = map();
    join();
    const Cell camp = GetRole()->getGridPos();
    tap("Button_GuaJi");
    run(3);
    EXPECT_EQ(GetRole()->getGridPos(), camp) << "there is nothing to hunt yet";
    EXPECT_TRUE(HangUpController::getInstance().isHangUping());
    runTo(kBegin + 65);
    ASSERT_EQ(map(), IceFire::kBattle);
    EXPECT_EQ(text("Text_XiaYi"), "达到100积分可得");
    // Looks afresh at each call, so health lost in the meantime is seen.
    const auto foes = [this] { return Land::of(player()).foesNear(player(), placeOf(player()).cell, 1000); };
    for (const Land::Foe& foe : foes()) EXPECT_EQ(foe.look.lev(), 120);
    // One point of damage is enough to tell a foe that was kept from a new one at full health once
    // the connection is back.
    Land::of(player()).hurt(foes().at(0), 1, player());
    practice.cut();
    run(3);
    EXPECT_TRUE(std::ranges::any_of(foes(), [](const Land::Foe& foe) { return foe.look.hp() < foe.look.hp_max(); }))
        << "they stay as they were while the connection was lost";
    HangUpController::getInstance().startHangUp(GameConfig::HangUpType::Attack);
    // At most 60 times 3 seconds, cut short by the first kill. Counted from 68 seconds after the
    // begin this reaches 248, well short of the 360 the battle lasts.
    for (int i = 0; i < 60 && !IceFireController::getInstance().standing.kill_num(); ++i) { run(3); }
    // A reference, so later checks read the current standing; the score to compare with is copied
    // before leaving.
    const auto& standing = IceFireController::getInstance().standing;
    EXPECT_GT(standing.kill_num(), 0);
    EXPECT_GE(standing.score(), 100);
    EXPECT_EQ(text("Text_JiFen"), std::to_string(standing.score()));
    EXPECT_GT(record().itemNum(23100), 0);

    const int64_t score = standing.score();
    IceFireController::getInstance().c12251();
    run(3);
    EXPECT_EQ(map(), home);
    IceFireController::getInstance().c12250();  // back to the fight, with what was won
    run(3);
    EXPECT_EQ(map(), IceFire::kBattle);
    EXPECT_GE(standing.score(), score);
    runTo(kEnd + 3);
    EXPECT_TRUE(isShown("Btn_LiKai"));
    tap("Btn_LiKai");
    run(3);
    EXPECT_EQ(map(), home);
}

TEST_F(IceFireBattle, OfAnotherDayIsForgotten) {
    const int home = map();
    // 70 seconds after the begin the waiting is over, so joining leads straight into the battle.
    comeBack(kBegin + 70 - practice.now());
    IceFireController::getInstance().c12250();
    run(3);
    ASSERT_EQ(map(), IceFire::kBattle);
    // One day to the second: by the time of day alone a battle would be running again, so it is
    // the date that must send the player home.
    comeBack(86400);
    run(3);
    EXPECT_EQ(map(), home);
}
