// The role window and what opens from it, against the practice server.
#include <gmock/gmock.h>

#include "controls/AttrLines.h"
#include "core/config/GameConfig.h"
#include "core/config/Hooks.h"
#include "core/message/Message.h"
#include "core/system/GlobalManager.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/role/TitleController.h"
#include "engine/ui/Layout.h"
#include "practice/RoleRecord.h"
#include "tests/Game.h"
#include "tests/LostAnswer.h"

namespace {

using testing::ElementsAre;

// Window numbers, in the form that loadUILayer and open take.
constexpr int kRoleWindow = 308, kTitles = 78, kAddPoint = 310, kTouxian = 367;

// The constructor calls enter, so a test body starts with the role already in the game. The two
// references reach the shared controllers, whose state the tests compare with what the windows
// show.
struct RoleInfo : testing::Test, Game {
    RoleController& role = RoleController::getInstance();
    TitleController& titles = TitleController::getInstance();

    RoleInfo() { enter(); }
    // Opens a window by its module name and runs once, so that a test can read its labels right
    // away.
    void openTip(const char* module) {
        UIManager::addTipLayer(UIer::create(module));
        run();
    }
};

}  // namespace

// Spare points and a rank title within reach share one mark on Button1. 30 points light it and 29
// do not; at rank 0 a power of 2000 lights it and 1999 does not. Rank 12 and the largest int stay
// dark even with a billion power, so the step to the rank after them must neither find one nor
// overflow. With "Dian" closed, 60 points and a power of 2000 count for nothing.
TEST_F(RoleInfo, TheFirstTabHasARedPointForPointsAndRankTitlesOnceTheyAreOpen) {
    const struct {
        bool isOpen;
        int points, touxian;
        int64_t power;
        bool due;
    } cases[] = {{true, 29, 1, 0, false}, {true, 30, 1, 0, true}, {true, 0, 0, 1999, false}, {true, 0, 0, 2000, true},
        {true, 0, 12, 1'000'000'000, false}, {true, 0, 2'147'483'647, 1'000'000'000, false}, {false, 60, 0, 2000, false}};
    // Both hooks are answered by the test, so the outcome hangs on the case and not on what the
    // role has opened so far.
    Hooks::isFunctionOpenById.provide(*this, [](int) { return true; });
    for (const auto& c : cases) {
        SCOPED_TRACE(fmt::format("{} points, rank {}, power {}", c.points, c.touxian, c.power));
        Hooks::isFuncOpen.provide(*this, [&](std::string_view, std::string_view button) { return button != "Dian" || c.isOpen; });
        // The state arrives before the window loads, so the first check is about a window built
        // from data that was already there.
        push(fmt::format(
            "s10203 {{ power: {} }} s10219 {{ type: 1 rid: {} srv_id: '1' animate {{ key: 20 val: {} }} }} s10241 {{ point: {} }}", c.power,
            rid, c.touxian, c.points));
        UIManager::loadUILayer(kRoleWindow);
        EXPECT_EQ(GM::hasRedPoint(&shown("Button1")), c.due);
        // Going to 0 and back makes the open window work out its mark again: with 30 points it has
        // to be lit after the 0 as well.
        push("s10241 { point: 0 }");
        push(fmt::format("s10241 {{ point: {} }}", c.points));
        EXPECT_EQ(GM::hasRedPoint(&shown("Button1")), c.due) << "while it is open";
    }
}

TEST_F(RoleInfo, ItFollowsTheServerWithOneRedrawForManyChanges) {
    UIManager::loadUILayer(kRoleWindow);
    run();
    EXPECT_EQ(text("Name"), "悟空");
    EXPECT_EQ(text("ShengMingNum"), std::to_string(record().all.info().hp_max()));

    // Levels above the highest count anew, with the peak's mark.
    const float plain = Label("1", shown<Label>("DengJi").style().size).size().width;
    for (const auto& [level, written, marked] : {std::tuple(370, "370", false), {371, "1", true}, {9, "9", false}}) {
        // The practice server answers from the record, so a new level reaches the window through
        // the request that follows.
        record().base().set_lev(level);
        role.c10201();
        run();
        EXPECT_EQ(text("DengJi"), written);
        // The mark is recognised by width. The "1" of level 371 must be wider than one and a half
        // digits, while the three digits of "370" stay under four and a half.
        EXPECT_EQ(shown("DengJi").size().width > plain * static_cast<float>(std::string(written).size()) * 1.5f, marked) << level;
    }

    const std::string before = text("FangYuNum");
    msg::s10203 info = record().all.info();
    for (int def : {7001, 7002, 7003}) {
        info.set_def(def);
        // No frame passes between the three deliveries, so a label that redrew on arrival would
        // show 7001 in the first round.
        EventManager::deliver(info);
        EXPECT_EQ(text("FangYuNum"), before) << "drawn at once";
    }
    // One frame is enough for the redraw, and the last of the three values wins.
    run(1 / 60.0);
    EXPECT_EQ(text("FangYuNum"), "7003");
}

TEST_F(RoleInfo, AttributesAreExplainedInTheirKinds) {
    // Fields that are left out still get a row, with 0. Rates come in tenths: 1207 reads 120.7,
    // 155 reads 15.5%, and 150 reads 15% without a trailing zero.
    push("s10203 { atk_min: 1023 atk_max: 1354 hp_max: 252448 atk_speed: 1207 critrate: 155 luckrate: 150 hurt: 5 liliang: 42 }");
    openTip("rolenew.RoleAttrDesc");
    EXPECT_THAT(rows("GunDongLieBiao", {"GongJi", "GongJiNum"}),
        ElementsAre("物理攻击 1023-1354", "防御 0", "气血 252448", "法力 0", "命中 0", "闪避 0"));
    shown("TeShuShuXing").tap();
    run(3 / 60.0);
    tap("JiaDianShuXing");  // while the longer list is still being filled
    run(0.5);
    // The match is exact, so a row added late by the abandoned filling would fail it.
    EXPECT_THAT(rows("GunDongLieBiao", {"GongJi", "GongJiNum"}), ElementsAre("力量 42", "敏捷 0", "体魄 0", "智力 0"));
    tap("TeShuShuXing");
    run(0.5);
    const auto special = rows("GunDongLieBiao", {"GongJi", "GongJiNum"});
    // Asserted, because the checks below reach as far as index 10.
    ASSERT_EQ(special.size(), 17u);
    EXPECT_THAT(std::vector(special.begin(), special.begin() + 7),
        ElementsAre("攻速 120.7", "移速 0", "五行攻击 0", "五行防御 0", "伤害加成 0.5%", "伤害减免 0%", "暴击 15.5%"));
    EXPECT_EQ(special[10], "幸运一击 15%");
}

// The bonus starts at level 60 and five levels behind. The expected values fit 70 plus the gap: 65
// - 60 gives 75%, 88 - 80 gives 78%, and 230 - 100 just reaches 200%, where it is held for level
// 200. A world level of 371 is written as 1, like a role's own.
TEST_F(RoleInfo, TrailingTheWorldLevelBringsExperience) {
    const struct {
        int level, world;
        const char *worldText, *bonus;
    } cases[] = {{59, 300, "300", "0%"}, {60, 64, "64", "0%"}, {60, 65, "65", "75%"}, {80, 88, "88", "78%"}, {100, 230, "230", "200%"},
        {200, 371, "1", "200%"}};
    for (const auto& c : cases) {
        push(fmt::format("s10201 {{ lev: {} }} s10225 {{ world_lev: {} }}", c.level, c.world));
        openTip("rolenew.WorldLevelAdd");
        EXPECT_EQ(text("DengJi_num") + " " + text("JingYan_num"), std::string(c.worldText) + " " + c.bonus);
        shown("QueRen").tap();  // features that open with such levels lie above it
        run();
    }
}

TEST_F(RoleInfo, TitlesAreWornAndTakenOff) {
    record().titles.clear_titles();
    // Three are owned, but the first kind counts 2 of 25 below, so one belongs to another kind.
    for (int bid : {33801, 33813, 33826}) record().titles.add_titles()->set_bid(bid);
    titles.c12801();
    run();
    open(kTitles);
    auto& list = shown<ListView>("listview");
    const auto isFirstWorn = [&] { return list.find("Image_Worn")->isShown(); };
    EXPECT_EQ(list.item(0)->find<Label>("Text_Num")->text(), "2/25");
    EXPECT_FALSE(isFirstWorn());
    for (int taps = 0; taps < 2; ++taps) tap("Button_PeiDai");
    EXPECT_EQ(titles.chooseTitleBid, 33801) << "a double tap only wears it";
    // The look that others see has to agree with the controller's choice.
    EXPECT_EQ(role.getAnimateByKey(GameConfig::Look::Title), 33801);
    EXPECT_TRUE(isFirstWorn());
    EXPECT_EQ(shown<Button>("Button_PeiDai").title(), "卸  下");
    // Waits until the next tap no longer counts as part of the double tap; this one is meant to
    // take the title off.
    run(0.5);
    tap("Button_PeiDai");
    EXPECT_EQ(titles.chooseTitleBid, 0);
    EXPECT_FALSE(isFirstWorn());

    list.item(2)->tap();  // the next kind, of which nothing is owned
    run(0.5);
    EXPECT_EQ(shown<Button>("Button_PeiDai").title(), "未获得");
    EXPECT_FALSE(shown("Button_PeiDai").isTouchable());

    // Worn through the controller and not through the window, so the window has to find its
    // starting place from the worn title when it opens again.
    titles.c12802(33826);
    run();
    open(kTitles);  // at the one that is worn
    EXPECT_EQ(shown<Button>("Button_PeiDai").title(), "卸  下");
}

TEST_F(RoleInfo, ARankTitleIsReachedWithPowerAndItems) {
    UIManager::loadUILayer(kTouxian);
    run();
    EXPECT_THAT(rows("ListView_TouXian", {"Text_ZhuangTai"}), testing::Each(""));
    // The message tells the client its power and the record tells the practice server; both are
    // set, so that the two sides judge by the same number.
    push("s10203 { power: 100 }");
    record().all.mutable_info()->set_power(100);
    tap("Button_JinSheng");
    EXPECT_EQ(Message::last(), "战力不足，无法晋升");

    record().all.mutable_info()->set_power(5000);
    push("s10203 { power: 5000 }");
    run(0.5);
    tap("Button_JinSheng");
    EXPECT_EQ(role.getAnimateByKey(GameConfig::Look::RankTitle), 1);
    // The window about the promotion lies on top and is closed by a tap on its background.
    shown("TouXianJinSheng").parent()->find("alertBackground")->tap();
    run();
    EXPECT_EQ(rows("ListView_TouXian", {"Text_ZhuangTai"})[0], "当前");
    const int64_t items = RoleBagController::getInstance().getBagItemNumByBid(23200);
    record().all.mutable_info()->set_power(5000);
    // Reading the requests also empties the list, so the count below starts here.
    requests<msg::c12810>();
    // The second promotion loses its answer. Five items go for one request, where a second one
    // would make it ten, and the window still has to learn that the rank was reached.
    loseAnswer(*this, [this] { tap("Button_JinSheng"), tap("Button_JinSheng"); });
    EXPECT_EQ(requests<msg::c12810>().size(), 1u) << "a double tap pays for one";
    EXPECT_EQ(RoleBagController::getInstance().getBagItemNumByBid(23200), items - 5);
    EXPECT_EQ(rows("ListView_TouXian", {"Text_ZhuangTai"})[1], "当前") << "or the next tap would pay for one more";
}

TEST_F(RoleInfo, PointsAreSharedByHandOrByTheCareersAdvice) {
    record().base().set_lev(10);
    role.c10241();
    run();
    const int free = role.leftRolePoint;
    // The steps below spend two points by hand and leave the rest to the advice, so there must be
    // enough of them.
    ASSERT_GE(free, 10);
    UIManager::loadUILayer(kAddPoint);
    run();
    const auto points = [this](int row) { return shown(fmt::format("Panel_Hang{}", row)).find<Label>("Text_ShuLiang")->text(); };
    // At 0 the minus button has nothing to take back, and the count must not turn negative.
    tap("Button_Jian");
    EXPECT_EQ(points(1), "0");
    tap("Button_Jia");
    tap("Button_Jia");
    EXPECT_EQ(points(1) + " " + text("Text_DianShu"), "2 " + std::to_string(free - 2));
    tap("Button_TuiJian");
    EXPECT_EQ(text("Text_DianShu"), "0");
    tap("Button_Jia");
    EXPECT_EQ(text("Text_DianShu"), "0") << "more than there are";

    const int strength = std::stoi(points(1));
    const int64_t attack = role.roleInfoVo.atk_max;
    // Points given out in the window stay a plan until this button sends them. The first touch and
    // the two taps after it may make one request between them.
    touch(shown("Button_QueDing"));
    for (int more = 0; more < 2; ++more) tap("Button_QueDing");  // before the answer, and just after it
    EXPECT_EQ(requests<msg::c10242>().size(), 1u) << "or as many are spent again";
    EXPECT_EQ(role.leftRolePoint, 0);
    // Key 28 is the attribute that the first row raises.
    EXPECT_EQ(role.rolePointList[28], strength);
    EXPECT_GT(role.roleInfoVo.atk_max, attack);
    // Once the points are spent the row starts from 0 again, as it counts only what is not yet
    // confirmed.
    EXPECT_EQ(points(1), "0");
    EXPECT_EQ(Message::last(), "加点成功");
}

TEST_F(RoleInfo, APoolIsFilledOnceATap) {
    constexpr int kPools = 362, kCoin = 5;
    // Adding the difference sets the coins to exactly 5000, whatever the record held.
    record().addAsset(kCoin, 5000 - record().asset(kCoin));
    open(kPools);
    // The button has the same name in both panels, so it is looked for inside its own.
    const auto buy = [this](const char* pool) { touch(*shown(pool).find("Button_GouMai")); };
    // The second touch on the same pool is dropped, but the other pool must not be held back by
    // it: three touches make two requests.
    for (const char* pool : {"Panel_QiXue", "Panel_QiXue", "Panel_FaLi"}) buy(pool);
    run(0.5);
    EXPECT_EQ(requests<msg::c10552>().size(), 2u) << "one for each";
    // The coins left after two fillings do not pay for a third, so nothing is sent and the ways to
    // get them open instead.
    buy("Panel_QiXue");
    run(0.5);
    EXPECT_TRUE(requests<msg::c10552>().empty());
    EXPECT_TRUE(isShown("ListView_TuJing")) << "where to get coins";
}

TEST_F(RoleInfo, AnyNumberOfPointsIsSharedAtOnce) {
    table("rolePoint", R"({"recommend": {"1": {"28": 3, "99": 2}}})");  // the window has no row for 99
    UIManager::loadUILayer(kAddPoint);
    // With the largest int, handing points out one by one would take two billion steps, so the
    // shares have to be calculated. The share of 99 has no row to go to, yet no point may be left
    // over.
    push("s10241 { point: 2147483647 }");
    tap("Button_TuiJian");
    EXPECT_EQ(text("Text_DianShu"), "0");
}

TEST_F(RoleInfo, AttributesShowWithoutTheLabelsThatALayoutLacks) {
    // This layout has a label for the name alone, so the value and the rise given below have
    // nowhere to go and must be passed over.
    write("ui/CommonUI/AttrLine.json", R"({"Panel": "Line", "size": [200, 30], "children": [{"Label": "Text_Name"}]})");
    Layout::reload();
    Node box;
    AttrLines::show(box, std::vector<AttrLines::Line>{{"攻击", "5", "↑1"}});
    ASSERT_EQ(box.children().size(), 1u);
    EXPECT_EQ(box.find<Label>("Text_Name")->text(), "攻击");
}

TEST_F(RoleInfo, AttributesShowHowMuchTheyRise) {
    const auto gains = [](const std::map<int, int>& now, const std::map<int, int>& next) {
        std::string text;
        for (const auto& line : AttrLines::gains(AttrLines::listOf(now), AttrLines::listOf(next))) text += line.value + line.next + " ";
        return text;
    };
    // 2700 over 900 is a rise of 1800, an unchanged 12 gets no arrow, and an attribute that is new
    // in the next state counts from 0.
    EXPECT_EQ(gains({{1, 900}, {6, 12}}, {{1, 2700}, {6, 12}, {7, 5}}), "900↑1800 12 0↑5 ");
    // An empty next state means that there is nothing further, not that 900 is lost.
    EXPECT_EQ(gains({{1, 900}}, {}), "900 ") << "at the top";
}

TEST_F(RoleInfo, ANewNameIsFreeOnceAndThenTakesAnItem) {
    // Sets both the name and the box on each call, so a choice to buy does not carry over from the
    // call before.
    const auto ask = [this](const char* name, bool buys = false) {
        shown<TextField>("Input_Name").setText(name);
        shown<CheckBox>("Check_GouMai").setChecked(buys);
        tap("ButtonYes");
        return Message::last();
    };
    openTip("rolenew.RoleChangeName");
    // A lone space counts as no name at all.
    shown<TextField>("Input_Name").setText(" ");
    tap("ButtonYes");
    EXPECT_EQ(Message::last(), "请输入新的名号");
    shown<TextField>("Input_Name").setText("斗战胜佛");
    tap("ButtonYes");
    EXPECT_EQ(role.roleBaseVo.name, "斗战胜佛");
    EXPECT_FALSE(Stage::scene()->find("GaiMing"));
    run(0.3);  // no double tap

    openTip("rolenew.RoleChangeName");
    EXPECT_EQ(ask("斗战胜佛"), "新名号与现在的名号相同");
    EXPECT_EQ(ask("孙行者"), "改名符不足");
    EXPECT_EQ(ask("孙 行者", true), "此名号不可用，请另取一个");
    // The price is 100: with 99 the change is refused, and with 100 it goes through.
    push("s10202 { gold: 99 }");
    EXPECT_EQ(ask("孙行者", true), "元宝不足");
    push("s10202 { gold: 100 }");
    ask("孙行者", true);
    EXPECT_EQ(role.roleBaseVo.name, "孙行者");
}
