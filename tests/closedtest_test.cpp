// The closed test, on the practice server that is one.
#include "core/pop/IconMenu.h"
#include "core/system/GlobalManager.h"
#include "ctrl/events/DeleteTestController.h"
#include "ctrl/role/RoleController.h"
#include "engine/host/UserDefault.h"
#include "practice/RoleRecord.h"
#include "tests/Game.h"
#include "tests/LostAnswer.h"

namespace {

// The numbers under which the three windows are opened.
constexpr int kLogins = 567, kRebate = 568, kPackets = 569;
constexpr const char *kLoginIcon = "BtnShanCeLianDeng", *kCashIcon = "BtnShanCeTiXian";

struct ClosedTest : testing::Test, Game {
    static bool isRed(const char* button) { return GM::hasRedPoint(Stage::scene()->find(button)); }  // icons hide behind a window
    static bool hasIcon(const char* name) { return IconMenu::get()->getIconByName(name); }
    DeleteTestController& test() { return DeleteTestController::getInstance(); }
};

}  // namespace

// Goes the whole way on the test server: the icons appear, the wings are claimed, the gold is
// cashed out, and each red point goes out once nothing is left to claim.
TEST_F(ClosedTest, ANewcomerClaimsTheWingsAndCashesOut) {
    // The choice must stand before the role is created, since it decides which server the role
    // belongs to.
    UserDefault::set("ChooseServerID", "2");
    createRole("悟空");
    run(12);
    ASSERT_EQ(scene(), "MainScene");
    tap("ZhangJie");  // the first chapter's title
    EXPECT_TRUE(test()._isDelTest);
    EXPECT_TRUE(hasIcon(kLoginIcon) && hasIcon("BtnShanCeFanLi") && hasIcon(kCashIcon));
    EXPECT_TRUE(isRed(kLoginIcon) && isRed(kCashIcon));

    open(kLogins);
    EXPECT_TRUE(isShown("Panel_1") && isRed("Button_1") && isRed("Button_LingQu"));
    // The answer to the claim is lost on the way. The server's record must still show one pair of
    // wings, not two, and the button must end up as claimed.
    loseAnswer(*this, [this] { tap("Button_LingQu"); });
    EXPECT_EQ(record().itemNum(21650), 1);
    EXPECT_EQ(shown<Button>("Button_LingQu").title(), "已领取");
    EXPECT_FALSE(shown("Button_LingQu").isTouchable() || isRed("Button_1") || isRed(kLoginIcon));
    tap("ButtonClose");

    open(kPackets);
    const int64_t before = RoleController::getInstance().roleAssetsVo.gold;
    EXPECT_EQ(text("Text_AllNum"), "668");
    // Tapped on the nodes themselves with no time between, so the window closes while the claim is
    // still on its way.
    shown("Button_LingQu").tap();
    shown("ButtonClose").tap();  // before the answer comes
    run(0.5);
    // The gold arrives and the red point goes out without the window, so both hang on the
    // controller and not on the open view.
    EXPECT_EQ(RoleController::getInstance().roleAssetsVo.gold, before + 668);
    EXPECT_FALSE(isRed(kCashIcon));
    // A new window has to learn from the kept state that the gold is gone.
    open(kPackets);
    EXPECT_EQ(shown<Button>("Button_LingQu").title(), "已提现");
    EXPECT_FALSE(shown("Button_LingQu").isTouchable());
}

TEST_F(ClosedTest, OtherServersHaveNone) {
    enter(100);
    run(1);
    EXPECT_FALSE(hasIcon(kLoginIcon) || hasIcon("BtnShanCeFanLi") || hasIcon(kCashIcon));
    EXPECT_TRUE(hasIcon("BtnYiJianFanKui"));
    // The one flag switches the icons at once: those of the test appear and the one for feedback
    // gives way.
    push("s14136 { is_test: 1 }");
    EXPECT_TRUE(hasIcon(kLoginIcon));
    EXPECT_FALSE(hasIcon("BtnYiJianFanKui"));
}

TEST_F(ClosedTest, TheWindowOpensOnTheRewardThatIsNext) {
    enter(100);
    // Opens the window for a number of logins and the rewards already claimed, and returns which
    // of the three panels is shown, or 0 if none is.
    const auto panel = [this](int logins, const char* claimed, int tab = 1) {
        // Claims from an earlier call would otherwise still count in this one.
        test().dayGet.clear();
        push(fmt::format("s14137 {{ day: {} {} }}", logins, claimed));
        open(kLogins, Tag{tab});
        for (int i = 1; i <= 3; ++i)
            if (isShown(fmt::format("Panel_{}", i))) return i;
        return 0;
    };
    EXPECT_EQ(panel(1, ""), 1);
    // The first reward needs two logins, so after one login one more is missing.
    EXPECT_EQ(text("Text_DaoJiShi"), "再登录1天即可达成目标");
    EXPECT_FALSE(isShown("Button_LingQu") || isRed("Button_1"));
    // The window stays open across the change and must take up the new day without being opened
    // again.
    push("s14136 { is_test: 1 } s14137 { day: 2 }");  // midnight
    EXPECT_TRUE(isShown("Button_LingQu") && isRed("Button_1"));
    EXPECT_EQ(panel(2, ""), 1);
    EXPECT_EQ(panel(2, "list: 2"), 2);
    // With the first reward claimed, two logins lead to the second panel and six already to the
    // third.
    EXPECT_EQ(panel(6, "list: 2"), 3);
    EXPECT_EQ(panel(9, "list: 2"), 3);
    EXPECT_FALSE(isShown("Button_LingQu")) << "that one comes by mail";
    EXPECT_EQ(text("Text_DaoJiShi"), "");
    // An unclaimed first reward goes before later ones, even after nine logins. Only asking for
    // another tab, as in the next line, overrides this; tab 1 leaves the choice to the window.
    EXPECT_EQ(panel(9, ""), 1);
    EXPECT_EQ(panel(9, "", 3), 3);
}

TEST_F(ClosedTest, GoldIsSavedForThreeDaysAndCashedOutOnTheFourth) {
    enter(100);
    int days = 2;
    Owner welfare;
    // The hook reads the variable by reference, so setting days later moves the server's age
    // without providing it anew.
    Hooks::openServerDays.provide(welfare, [&days] { return days; });
    push("s14136 { is_test: 1 } s14151 { red_packet_list { day: 1 gold_num: 50 } }");
    open(kPackets);
    // On the second day that day already counts as saved, with 0 as it has no entry, while the
    // third is still to come.
    EXPECT_TRUE(isShown("Panel_HaveMoney2") && isShown("Panel_NoMoney3") && !isShown("Panel_HaveMoney3") && !isShown("Panel_NoMoney2"));
    EXPECT_EQ(shown("Panel_HaveMoney2").find<Label>("Text_Num")->text(), "0");
    EXPECT_FALSE(shown("Button_LingQu").isTouchable() || isRed(kCashIcon));

    days = 4;
    push("s14151 { red_packet_list { day: 1 gold_num: 50 } red_packet_list { day: 3 gold_num: 7 } }");
    EXPECT_TRUE(shown("Button_LingQu").isTouchable() && isRed(kCashIcon));
    // 50 from the first day and 7 from the third; the second has no entry and adds nothing.
    EXPECT_EQ(text("Text_AllNum"), "57");
    // An answer with only a message is a refusal: it is shown, and the button stays usable for
    // another try.
    push("s14152 { msg: '今日已满' }");
    EXPECT_EQ(toast(), "今日已满");
    EXPECT_TRUE(shown("Button_LingQu").isTouchable());
}

// The button must open the recharge and also take the rebate window away.
TEST_F(ClosedTest, TheRebateLeadsToTheRecharge) {
    enter(100);
    open(kRebate);
    tap("Button_ChongZhi");
    run(0.5);
    EXPECT_TRUE(isShown("Grid_Dang"));
    EXPECT_FALSE(isShown("ChongZhiFanLi"));
}
