// The tabs of the hall where one dungeon opens the next, played with the practice server.
#include "ctrl/world/DungController.h"
#include "engine/ui/ListView.h"
#include "practice/RoleRecord.h"
#include "practice/world/Dungeons.h"
#include "practice/world/Land.h"
#include "tests/Game.h"

namespace {

// Plays the tabs of the hall in which passing one dungeon opens another, with answers from the
// practice server instead of pushed ones. A test enters a role whose dungeon record is emptied,
// writes any grades it needs, and then calls open(), which fetches the counts before window 516 is
// loaded. Progress comes from fight(), which kills everything in a real run, or from keepGrade(),
// which writes a grade without one. Runs, tickets and unlocked floors are then read from the
// screen and the server's record.
enum { ChapterSoul = 5, Mystery, Palace, Ticket = 30505 };

struct DungeonLadders : testing::Test, Game {
    void enter(int lev) {  // and has not passed the dungeons of lower levels, as such a role has
        Game::enter(lev);
        player().state<msg::KeptDungeons>().Clear();
    }
    DungController& dungeons() { return DungController::getInstance(); }
    void open(int tab) {
        // Asks for the counts and lets the answer arrive before the window is built on them.
        dungeons().getDungTimes();
        run();
        UIManager::loadUILayer(516, Tag{1, tab});
        run(1);
    }
    // From the tab's button through the fight and the clear screen, until the hall is back.
    void fight(std::string_view enters) {
        tap(enters);
        run(5);
        // A failed ASSERT leaves only this helper; the calling test goes on with its own checks.
        ASSERT_TRUE(dungeons()._isInDung) << toast();
        if (isShown("ButtonOnlyYes")) tap("ButtonOnlyYes");  // where the run begins
        // Goes round again because more beasts may appear after the first are dead. After 60
        // rounds it gives up, and the check of isPass below fails instead of the test hanging.
        for (int i = 0; i < 60 && dungeons()._isInDung; ++i) {
            Land& land = Land::of(player());
            // Each beast is hit for all the life it has, so one blow is enough.
            for (Land::Beast* beast : land.beastsNear(placeOf(player()).cell, 1000)) land.hurt(*beast, beast->look.hp(), &player());
            run(1);
        }
        ASSERT_TRUE(dungeons().isPass);
        dungeons().c11101();
        run(5);
    }
    Node& card(std::string_view list, size_t at) { return *shown<ListView>(list).item(at); }
    int sweeps() { return static_cast<int>(requests<msg::c11138>().size()); }
};

}  // namespace

TEST_F(DungeonLadders, AnSOpensTheNextChapter) {
    enter(130);
    open(ChapterSoul);
    const auto state = [this](size_t at, const char* text) { return card("ListView_fuben", at).find<Label>(text)->text(); };
    // The chosen card is the one drawn at full scale, so a scale of 1 tells which it is.
    const auto isLarge = [this](size_t at) { return card("ListView_fuben", at).find("Panel_1")->scale().x == 1; };
    // Cards count from 0. The second is barred by the missing S, the third by its level, 160
    // against the role's 130.
    EXPECT_EQ(state(1, "Text_zhuangtai"), "S级通关清静经后开启");
    EXPECT_EQ(state(2, "Text_zhuangtai"), "160级开启");
    card("ListView_fuben", 1).tap();
    EXPECT_EQ(toast(), "S级通关清静经后开启");
    run(.5);
    // Tapping a barred card only tells the reason; the choice stays on the first.
    EXPECT_TRUE(isLarge(0));
    tap("Btn_SaoDang");
    EXPECT_EQ(toast(), "S级通关后可扫荡");

    fight("Btn_JinRu");
    EXPECT_EQ(state(0, "Text_tongguan"), "最高评级：S");
    EXPECT_TRUE(isLarge(1)) << "the hall is back, on the next one";
    EXPECT_EQ(text("Text_Num"), "1/2");
    record().addItem(Ticket, 1);
    // The fight took one of the two runs, and sweeping the first chapter takes the other: the
    // chapters share one count.
    card("ListView_fuben", 0).tap();
    tap("Btn_SaoDang");
    run(.5);
    tap("ButtonYes");
    run(.5);
    EXPECT_EQ(text("Text_Num"), "0/2");
}

TEST_F(DungeonLadders, OnlyWhatTheServerHasToldBarsAFloor) {
    // Floor 2 asks for 9, of which the server has said nothing, and so is open. Floor 3 asks for
    // 2, which is known and not passed, and so is locked.
    table("dungeon", R"({"1": {"bid": 1, "type": 46}, "2": {"bid": 2, "type": 46, "preBid": 9}, "3": {"bid": 3, "type": 46, "preBid": 2}})");
    table("dungBox",
        R"({"show": [[{}, {}, {}, {}, {}, {}, {}]], "typeCnt": {"46": [[0, 999, 2]]}, "hongmeng": [{"bid": 1}, {"bid": 2}, {"bid": 3}]})");
    enter(420);
    open(Palace);
    const auto isChosen = [this](size_t at) { return card("ListView_5", at).find("Image_choose")->isVisible(); };
    EXPECT_TRUE(isChosen(0)) << "of 9 is nothing known";
    card("ListView_5", 1).tap();
    EXPECT_TRUE(isChosen(1));
    card("ListView_5", 2).tap();
    // The tap on the locked floor leaves the choice where it was.
    EXPECT_TRUE(isChosen(1));
    EXPECT_TRUE(card("ListView_5", 2).find("Image_suo")->isVisible());
}

TEST_F(DungeonLadders, APalaceFloorIsSweptForItsGrade) {
    enter(420);
    Dungeons::keepGrade(player(), 26000, 1);
    Dungeons::keepGrade(player(), 26010, 4);
    open(Palace);
    // Empties the list of sweeps, so that the counts below start from zero.
    requests<msg::c11138>();
    tap("Btn_SaoDang");
    run(.5);
    EXPECT_EQ(text("Text_PingJi1"), "C级");
    tap("Button_QueDing");
    run(.5);
    EXPECT_EQ(sweeps(), 0);
    EXPECT_TRUE(isShown("SourceTips")) << "without a ticket";
    tapBeside();
    record().addItem(Ticket, 1);
    run();
    // The same dialog is still open and goes through now that the ticket is there.
    tap("Button_QueDing");
    EXPECT_FALSE(isShown("Button_QueDing"));
    EXPECT_EQ(sweeps(), 1);
    run();
    EXPECT_EQ(dungeons().runsOf(DungeonRuns::OfType, 46)->left, 1);
    run(0.5);
    // The earlier sweep has been counted and cleared, so this direct call must be the only one. A
    // second would come from something still listening after the first.
    dungeons().c11138(26000);
    run();
    EXPECT_EQ(sweeps(), 1) << "nobody waits for the next one";
}

TEST_F(DungeonLadders, ThePathLeadsOnFromFloorToFloor) {
    enter(200);
    auto& kept = player().state<msg::KeptDungeons>();
    dungeons().c11163();
    open(Mystery);
    tap("Btn_SaoDang");
    EXPECT_EQ(toast(), "尚未通关任何楼层");
    // Floor 1 has the id 22000, so floor 3 is 22000 + 3 - 1 = 22002.
    for (int floor = 1; floor <= 3; ++floor) Dungeons::keepGrade(player(), 22000 + floor - 1, 1);
    kept.set_mystery_floor(3);
    // The record was changed behind the client's back, so it has to ask again before the tab is
    // opened.
    dungeons().c11163();
    open(Mystery);
    EXPECT_EQ(text("Text_jiangli"), "第四层奖励");
    // Pages count from 0: with three floors passed, page 3 is the fourth floor, the next to be
    // fought.
    EXPECT_EQ(shown<PageView>("PageView_1").page(), 3);
    tap("Button_xia");
    run(.5);
    EXPECT_EQ(text("Text_jiangli"), "第三层奖励");
    EXPECT_TRUE(isShown("Image_8"));
    // Positions have to be settled before a point on the page is turned into screen coordinates.
    Stage::layOut();
    Vec2 finger = shown<PageView>("PageView_1").item(3)->toScreen({120, 220});
    // The finger moves by 50 both ways after each phase, so it goes down at the start point and
    // lifts 150 away from it. The commas keep all three steps in the loop, with a run() after each
    // touch.
    for (const auto phase : {Touch::Begin, Touch::Move, Touch::Move, Touch::End})
        Stage::touch(phase, finger), finger = finger - Vec2{50, 50}, run();
    run(.5);
    EXPECT_EQ(text("Text_jiangli"), "第四层奖励") << "drawn nearer";

    fight("Btn_TiaoZhan");
    EXPECT_EQ(kept.mystery_floor(), 4);
    EXPECT_EQ(shown("Image_XinXi").find<Label>("Text")->text(), "王屋山");
    EXPECT_EQ(text("Text_jiesuoceng"), "通关第二层解锁");
    EXPECT_EQ(text("Text_cishu"), "1/2");
    record().addItem(Ticket, 1);
    tap("Btn_SaoDang");
    run(.5);
    tap("ButtonYes");
    run(.5);
    EXPECT_EQ(text("Text_cishu"), "0/2");
    UIManager::closeRunningUILayer(392);  // what it has brought
    // The fight and the sweep have used both runs, so the button answers with a toast and asks
    // nothing.
    tap("Btn_SaoDang");
    EXPECT_EQ(toast(), "今日已无挑战次数");
}
