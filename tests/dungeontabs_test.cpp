// Tabs of the dungeon hall and the windows that they open, as the player uses them: shrine, demon abyss, trial bosses, and the
// exchange of their medals.
#include "controls/ItemIcon.h"
#include "core/config/ExchangeConfig.h"
#include "core/config/GameConfig.h"
#include "core/system/GlobalManager.h"
#include "ctrl/items/ExchangeController.h"
#include "ctrl/world/DungController.h"
#include "practice/RoleRecord.h"
#include "practice/world/Dungeons.h"
#include "team.pb.h"
#include "tests/Game.h"

using namespace GameConfig;

namespace {

enum { Pass = 30500, SweepCard = 30505, Medal = 30510, Shrine = 20200, Abyss = 20000 };

// Fixture for tests that play through the user interface. A test enters at a level and opens the
// hall on a tab. It then taps controls by their names or pushes server messages written as text,
// and checks the texts, toasts and requests that follow. The game runs just as long as run() is
// told to.
struct DungeonTabs : testing::Test, Game {
    DungController& dungeons() { return DungController::getInstance(); }
    void open(int lev, Tag tab, bool buys = false) {
        enter(lev);
        show(std::move(tab), buys);
    }
    // Opening the hall may send requests of its own. Reading requests takes them out, so the last
    // line empties the three kinds that the tests count, and what they find later comes from their
    // own taps.
    void show(Tag tab, bool buys = false) {
        UIManager::loadUILayer(516, tab, buys);
        run(0.5);
        requests<msg::c11100>(), requests<msg::c11138>(), requests<msg::c11167>();
    }
    void tapAndWait(const char* button) {
        tap(button);
        run(0.5);
    }
    // A button below a control of that name, where others are called the same.
    void tapIn(const char* control, const char* button) {
        shown(control).find(button)->tap();
        run(0.5);
    }
    // Gives a text such as "1/1", where the number after the slash is what is needed.
    std::string price(const char* place) { return shown(place).find("ItemPrice")->find<RichText>("")->plainText(); }
    bool isChecked(const char* box) { return shown<CheckBox>(box).isChecked(); }
};

}  // namespace

TEST_F(DungeonTabs, TheShrineIsSweptWithBosses) {
    open(180, Tag{1, 4});
    Dungeons::keepGrade(player(), Shrine, 1);
    Owner spirits;
    // The limit lies between 99 and 100 free cells: with 99 a question comes up instead of the
    // sweep's window, with 100 the window opens. Providing again under the same owner replaces the
    // first answer.
    Hooks::freeSpiritCells.provide(spirits, [] { return 99; });
    tapAndWait("Btn_SaoDang");
    EXPECT_NE(asked(), "");
    EXPECT_FALSE(isShown("CheckBox11"));
    tapAndWait("ButtonNo");

    Hooks::freeSpiritCells.provide(spirits, [] { return 100; });
    tapAndWait("Btn_SaoDang");
    // At 40 a boss, the price of 240 means six bosses, which is the limit. The four taps down
    // leave two, and that is the number the request must carry.
    for (int i = 0; i < 6; ++i) tapIn("ImageNum", "Button_Jia");
    EXPECT_EQ(toast(), "召唤BOSS的数量已达上限");
    EXPECT_EQ(text("Text_18_1"), "消耗240元宝");
    for (int i = 0; i < 4; ++i) tapIn("ImageNum", "Button_Jian");
    tapAndWait("CheckBox11");
    // Without a card the confirmation leads to the places where cards are found, and no request
    // goes out. The window stays open behind it, so the same button works once there are cards.
    hold(SweepCard, 0);
    tapAndWait("Button_QueDing");
    EXPECT_TRUE(isShown("SourceTips"));
    tapBeside();
    EXPECT_TRUE(requests<msg::c11138>().empty());
    hold(SweepCard, 2);
    record().addAsset(2, 1000);
    // The sum of both assets is compared, so the check holds whichever of the two pays.
    const auto gold = [this] { return record().asset(2) + record().asset(3); };
    const int64_t before = gold();
    tapAndWait("Button_QueDing");
    EXPECT_EQ(gold(), before - 2 * 40);
    const auto sent = requests<msg::c11138>();
    ASSERT_EQ(sent.size(), 1u);
    EXPECT_EQ(sent[0].boss_num(), 2);
    EXPECT_EQ(text("Text_Num"), "1/2");

    // One of the two cards is spent, which leaves one for the next sweep, and that needs one.
    EXPECT_EQ(price("Image_XiaoHao"), "1/1");  // the result
    tapAndWait("Button_JiXu");
    EXPECT_EQ(text("Text_18_1"), "消耗80元宝") << "begins with the bosses of the last sweep";
}

TEST_F(DungeonTabs, RunsInTheAbyssAreMergedAndDivided) {
    // One level short of the limit: 449 is refused, and the same tap is accepted at 450.
    open(449, Tag{2, 1});
    tapAndWait("CheckBox_HeBing");
    EXPECT_EQ(toast(), "等级达到巅峰80级后可合并次数");
    record().setLev(450);
    run(0.5);
    tap("XinJiNeng");  // a new skill
    push("s11106 { list { bid: 20000 times: 4 buy_times: 2 } }");
    tapAndWait("CheckBox_HeBing");
    EXPECT_FALSE(isChecked("CheckBox_HeBing")) << "not before the server has merged them";
    EXPECT_EQ(text("Text_FuBenCiShu"), "4/4");
    EXPECT_EQ(text("Text_XiaoHao"), "消耗18元宝");
    // All four runs are chosen already, so a fifth is refused until the push below reports a
    // purchase. Then the same tap works, and the price goes from 18 to 24.
    tapIn("Row_CiShu2", "Button_Jia");
    EXPECT_EQ(toast(), "不能超过剩余次数");
    push("s11151 { code: 1 type: 1 arge: 20000 }");
    tapIn("Row_CiShu2", "Button_Jia");
    EXPECT_EQ(text("Text_XiaoHao"), "消耗24元宝") << "one more was bought";
    // Fewer runs are left now than are chosen. The choice of five is not cut down, but after one
    // tap down to four the tap up is refused, because four is already more than the three that are
    // left. The price therefore stays at 18.
    push("s11106 { list { bid: 20000 times: 3 buy_times: 2 } }");
    EXPECT_EQ(text("Text_XiaoHao"), "消耗24元宝") << "the choice stays";
    for (const char* button : {"Button_Jian", "Button_Jia"}) tapIn("Row_CiShu2", button);
    EXPECT_EQ(text("Text_XiaoHao"), "消耗18元宝") << "and doesn't rise again";
    // Two taps bring the choice from four to two. The third and the one after the loop meet the
    // lower limit, and the toast tells of it.
    for (int i = 0; i < 3; ++i) tapIn("Row_CiShu2", "Button_Jian");
    tapIn("Row_CiShu2", "Button_Jian");
    EXPECT_EQ(toast(), "至少合并2次");
    tapAndWait("Button_QueDing");
    EXPECT_TRUE(isChecked("CheckBox_HeBing"));
    const std::string need = price("Image_EnterNeed");
    EXPECT_TRUE(need.ends_with("/2")) << need;

    push("s11106 { list { bid: 20000 times: 1 } }");
    // Throws away the request that merged the runs, so that the one counted below is the request
    // that divides them.
    requests<msg::c11167>();
    tapAndWait("CheckBox_HeBing");
    const auto sent = requests<msg::c11167>();
    ASSERT_EQ(sent.size(), 1u) << "with one run left they are divided all the same";
    EXPECT_EQ(sent[0].ShortDebugString(), "dung_type: 33 type: 1");
    // The box is clear again, so this tap asks for a merge, and one run is too few for that.
    tapAndWait("CheckBox_HeBing");
    EXPECT_EQ(toast(), "剩余次数至少为2次才可合并");
}

TEST_F(DungeonTabs, TheAbyssRestsBetweenRuns) {
    open(100, Tag{2, 1}, true);
    EXPECT_FALSE(isShown("Button_GouMai")) << "runs are left";
    // The timeout is a point in time, not a length: 65 seconds from now shows as one minute and
    // some seconds. The check compares just the minute, so the seconds may differ.
    push(fmt::format("s11161 {{ list {{ bid: 20000 timeout: {} }} }}", practice.time() + 65));
    EXPECT_EQ(text("Text_timer").substr(0, 3), "01:");
    // With a pass in the bag, a missing pass can't be what stops the three ways in. The toast must
    // come from the rest between runs.
    hold(Pass, 1);
    for (const char* way : {"Btn_DanRen", "Btn_DuiWu", "Btn_ZiDong"}) {
        tapAndWait(way);
        EXPECT_EQ(toast(), "副本冷却中，请稍后再来") << way;
    }
    EXPECT_TRUE(requests<msg::c11100>().empty());
    run(65);
    EXPECT_FALSE(isShown("Text_timer"));
    tap("Btn_DanRen");
    EXPECT_EQ(requests<msg::c11100>().size(), 1u);
}

TEST_F(DungeonTabs, QuestionsOutliveTheHall) {
    open(100, Tag{2, 1});
    push(fmt::format("s11161 {{ list {{ bid: 20000 timeout: {} }} }}", practice.time() + 65));
    tapAndWait("Button_guan");
    // The question is still open when its hall goes. The answer must carry the dungeon's bid
    // without reading it from the closed window.
    UIManager::closeRunningUILayer(516);  // as when the team enters meanwhile
    run();
    tap("ButtonYes");
    EXPECT_EQ(requests<msg::c11161>().back().bid(), 20000);
}

TEST_F(DungeonTabs, SweepsShowWhatTheyBring) {
    enter(100);
    // Five gains and one asset become four icons: 23050 comes twice and keeps both places, the two
    // entries of 61900 share one, 9 has none, and the asset adds the last.
    push(
        "s11130 { type: 38 times: 1 }"
        "s11125 { list { dung_bid: 21100 gain_list { item_bid: 61900 num: 3 } gain_list { item_bid: 23050 num: 2 } gain_list { item_bid: "
        "61900 num: 4 }"
        " gain_list { item_bid: 23050 num: 1 } gain_list { item_bid: 9 num: 1 } assets { type: 5 num: 700 } } }");
    run(1);
    std::vector<int> shownItems;
    // The cast to a reference and at() both throw when a place is empty or holds something else,
    // so a changed layout fails the test instead of reading a wrong object.
    for (Node* place : shown<ListView>("Panel_ItemList").items())
        shownItems.push_back(dynamic_cast<ItemIcon&>(*place->children().at(0)).bid());
    EXPECT_EQ(shownItems, (std::vector{23050, 23050, 50093, 34202})) << "spirit stones as one, what is unknown not at all";
    EXPECT_FALSE(isShown("Image_XiaoHao_0"));

    hold(SweepCard, 2);
    requests<msg::c11138>();
    // No time passes between the two taps, so the second arrives before any answer to the first.
    for (int taps = 0; taps < 2; ++taps) shown("Button_JiXu").tap();  // a double tap sweeps once
    run();
    EXPECT_EQ(requests<msg::c11138>().size(), 1u);
    // With the runs used up, the same button offers to buy more for this type. For type 37 below
    // it just tells the player to come back tomorrow. Neither case may send a sweep.
    push("s11130 { type: 38 times: 9 }");
    tapAndWait("Button_JiXu");
    EXPECT_TRUE(isShown("Button_GouMai"));
    touch(*shown("CiShu").find("ButtonClose"));
    push("s11130 { type: 37 times: 9 } s11125 { list { dung_bid: 20100 } }");
    tapAndWait("Button_JiXu");
    EXPECT_EQ(toast(), "今日次数已用完，明日再来吧");
    EXPECT_TRUE(requests<msg::c11138>().empty());
}

TEST_F(DungeonTabs, TheSilkHoleSellsTheTokenThatOpensIt) {
    open(320, Tag{1, 3});
    record().addAsset(2, 1000);
    // The first tap opens a list of things to buy instead of entering, the second buys from it,
    // and the third enters. That is why a single request to enter is expected, and why the role
    // gets money beforehand.
    tapAndWait("Btn_TiaoZhan");
    tapIn("ListView_Button", "Button_MuBan");
    tapAndWait("Btn_TiaoZhan");
    const auto sent = requests<msg::c11100>();
    ASSERT_EQ(sent.size(), 1u);
    EXPECT_EQ(sent[0].dung_bid(), 20130);
}

TEST_F(DungeonTabs, AreMarkedAsSoonAsTheyOpen) {
    constexpr int kTrialBosses = 2;  // from level 120 on
    enter(119);
    EXPECT_FALSE(dungeons().redListTeam[kTrialBosses]);
    record().setLev(120);
    // The marks need not change together with the level, so the game gets some seconds to work
    // them out.
    run(5);
    EXPECT_TRUE(dungeons().redListTeam[kTrialBosses]);
}

TEST_F(DungeonTabs, TrialBossesWaitForTeamsAndTheirMedalsForAnExchange) {
    open(210, Tag{2, 2});
    EXPECT_EQ(text("Text_cishu") + text("Text_cishuall"), "3/3");
    auto& list = shown<ListView>("ListView");
    EXPECT_TRUE(list.item(2)->find("Image_XuanZhong")->isVisible()) << "the highest that the role has reached";
    EXPECT_TRUE(GM::hasRedPoint(list.item(2)));
    EXPECT_TRUE(list.item(3)->find("Image_dengjibuzu")->isVisible());
    EXPECT_EQ(shown<ListView>("ListView_ZhanShi").items().size(), 4u);
    // Tapping the entry that is selected already must leave its details as they are.
    list.item(2)->tap();  // again
    run(0.5);
    EXPECT_EQ(text("Text_chengzhuang"), "6阶橙装");
    tapAndWait("Btn_ZiDong");
    const auto matches = requests<msg::c11211>();
    ASSERT_FALSE(matches.empty());
    // The search may send more than one request, so the last one is compared.
    EXPECT_EQ(matches.back().ShortDebugString(), "type: 3 arge: 21002 is_match: 1 flag: 1");
    EXPECT_FALSE(isShown("Text_chengzhuang")) << "the window of teams is there now";

    UIManager::closeAllRunningUILayer();
    auto& exchanges = ExchangeController::getInstance();
    hold(Medal, 0);
    EXPECT_FALSE(exchanges.checkMedalExchange());
    UIManager::loadUILayer(369);
    hold(Medal, 45);
    EXPECT_TRUE(exchanges.checkMedalExchange());
    const int64_t before = record().itemNum(35007);
    Node& chest = *shown<ListView>("ListView").item(0);
    chest.find("Button_GouMai")->tap();
    run(0.5);
    EXPECT_EQ(record().itemNum(35007), before + 1);
    // "0/1" counts what is left: the single exchange of the day is used, and the button is locked.
    EXPECT_EQ(chest.find<Label>("Text_ShengYu")->text(), "今日可兑换：0/1");
    EXPECT_FALSE(chest.find("Button_GouMai")->isTouchable());
    shown<ListView>("ListView").item(1)->find("Button_GouMai")->tap();
    run(0.5);
    EXPECT_TRUE(isShown("SourceTips"));
    // Now there are medals enough, so a refusal of 1201 can come from the daily limit alone. The
    // controller is called directly because the button no longer takes touches, and the refusal
    // must cost no medals.
    hold(Medal, 65);
    exchanges.c10540(1201);
    run(0.5);
    EXPECT_EQ(toast(), "今日可兑换次数不足");
    EXPECT_EQ(record().itemNum(Medal), 65);
    exchanges.c10540(1202, 2);
    exchanges.c10539(ExchangeController::kMedals);
    run(0.5);
    EXPECT_EQ(exchanges.leftOf(ExchangeConfig::getGoods(1202)), 1) << "of three a day";
}

TEST_F(DungeonTabs, TheClassicsSoulIsEnteredWithATeam) {
    enter(150);
    UIManager::addTipLayer(UIer::create("dungeon.DungeonClassicsSoul"));
    run(0.5);
    EXPECT_EQ(text("Text_Num"), "2/2");
    tapAndWait("Btn_ZiDong");
    // Waits up to 120 seconds for a team to come together and enter. The bound makes the test fail
    // rather than hang if that never happens.
    for (int i = 0; i < 120 && !dungeons().isInDungeon(); ++i) run(1);
    EXPECT_EQ(dungeons().getCurDungeonBid(), 20050);
}
