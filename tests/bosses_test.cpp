// The field bosses as the client keeps them, and the page that shows them. Their server is tested with their maps.
#include "core/config/BossConfig.h"
#include "core/config/GameConfig.h"
#include "core/item/ItemTips.h"
#include "core/pop/ChatLinks.h"
#include "core/scene/Pathfinding.h"
#include "core/system/GlobalManager.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/world/BossController.h"
#include "ctrl/world/SceneController.h"
#include "ctrl/world/SkillBar.h"
#include "dungeon.pb.h"
#include "engine/ui/ListView.h"
#include "practice/People.h"
#include "practice/RoleRecord.h"
#include "practice/world/Bosses.h"
#include "tests/Game.h"

using namespace GameConfig;

namespace {

constexpr int kUnlisted = 77001;  // a boss of which the practice server says nothing
// The number that opens the boss window, which also goes by the name boss.BossBaseUI.
constexpr int kUi = 316;

// The client's side of the bosses, for a role of level 100 unless told otherwise. slain() and
// back() push the server's messages by hand, so a test decides when a boss dies or returns without
// a fight on the practice server.
struct FieldBosses : testing::Test, Game {
    explicit FieldBosses(int lev = 100) { enter(lev); }
    static BossController& bosses() { return BossController::getInstance(); }
    static const BossState& state(int monBid) { return bosses()._bossList.get(monBid); }
    static int64_t now() { return GM::getCurServerTime(); }
    // The field cd carries the moment of the return and not a duration. Negative seconds thus make
    // a boss whose return is already past, which is a case of its own below.
    void slain(int monBid, int64_t seconds, std::string_view by = "悟空") {
        push(fmt::format("s10907 {{ mon_bid: {} cd: {} time: {} name: '{}' }}", monBid, now() + seconds, now(), by));
    }
    // A return carries a status and neither time nor name, and so it must leave the list of kills
    // alone.
    void back(int monBid) { push(fmt::format("s10907 {{ mon_bid: {} status: 1 }}", monBid)); }
};

}  // namespace

TEST_F(FieldBosses, FollowedOnesAreAnnouncedBeforeTheyReturn) {
    std::vector<int> told;
    // Stands in for the window: it notes which boss was announced and opens nothing.
    windowModules()["boss.BossRefreshTips"] = [&told](const Args& args) { return told.push_back(args.get<int>()), nullptr; };
    // Runs first and then takes what was told, leaving the list empty, so each call counts the
    // announcements of its own stretch of time.
    const auto announced = [&](double seconds) { return run(seconds), std::exchange(told, {}).size(); };

    bosses()._bossList.follow(kUnlisted, true);  // before the server has ever told of it
    // After 8 seconds 272 are left and nothing is said; after 11 there are 269 and the
    // announcement has come. The other times in this test are chosen around the same point.
    slain(kUnlisted, 280);
    EXPECT_EQ(announced(8), 0U);
    EXPECT_EQ(announced(3), 1U);
    EXPECT_EQ(announced(300), 0U) << "once";

    slain(kUnlisted, 280);
    run(5);
    back(kUnlisted);  // a card has brought it back
    // The first death would have been announced about 10 seconds after it, well within the 28 that
    // are run here. The new one is due between 28 and 31 seconds.
    slain(kUnlisted, 300);
    EXPECT_EQ(announced(28), 0U) << "the time of the former death counts no more";
    EXPECT_EQ(announced(3), 1U);

    slain(kUnlisted, 280);
    // Following ends after the death was told, so an announcement already waiting has to be
    // dropped.
    bosses()._bossList.follow(kUnlisted, false);
    EXPECT_EQ(announced(15), 0U);
    // With 270 seconds left the moment to announce has passed, and following now must not make up
    // for it.
    slain(kUnlisted, 270);
    bosses()._bossList.follow(kUnlisted, true);
    EXPECT_EQ(announced(15), 0U) << "it is too late for that";

    slain(kUnlisted, 280);
    SceneController::getInstance().sceneMode = SceneMode::dungeon;
    EXPECT_EQ(announced(15), 0U) << "not in a dungeon";
}

TEST_F(FieldBosses, AreAnnouncedBesideEachOtherUntilTheyAreBack) {
    // Counts what the row shows, with 0 for a row that is missing or hidden, so a hidden row
    // counts as no announcement even if it still has children.
    const auto announced = [this] {
        run();
        const auto* row = Stage::scene()->find("BossReminders");
        return row && row->isShown() ? row->children().size() : 0;
    };
    for (const int boss : {kUnlisted, kUnlisted + 1, kUnlisted + 2}) {
        bosses()._bossList.follow(boss, true);
        // With 273 seconds each, all three are due within the 4 seconds run below, yet the row has
        // room for two.
        slain(boss, 273);
    }
    run(4);
    EXPECT_EQ(announced(), 2U) << "the third one waits";
    const auto& shownNow = shown("BossReminders").children();
    EXPECT_NE(shownNow[0]->position().x, shownNow[1]->position().x);
    UIManager::loadUILayer(kUi);
    EXPECT_EQ(announced(), 0U) << "a window is open";
    UIManager::closeAllRunningUILayer();
    // The reminder of a boss that is back leaves at once, while the waiting one takes the free
    // place a little later, within the next 5 seconds.
    back(kUnlisted);  // a card has done it
    EXPECT_EQ(announced(), 1U);
    run(5);
    EXPECT_EQ(announced(), 2U);

    // A second set of states beside the controller's own. Both use the same row of reminders, so
    // this one's must appear there and leave again when its state is reset.
    BossStates islands([](int, bool) {});  // another server's
    back(kUnlisted + 1), back(kUnlisted + 2);
    islands.set(kUnlisted, {.isAlive = false, .cd = now() + 272, .isCare = true});
    run(5);
    EXPECT_EQ(announced(), 1U);
    islands.set(kUnlisted, {});
    EXPECT_EQ(announced(), 0U);
}

TEST_F(FieldBosses, KeepTheirRecords) {
    // The kills come out of order, with times 10, 30 and 20. The client sorts them with the latest
    // first, so the one of 30 leads.
    push(
        fmt::format("s10906 {{ tired: 2 boss {{ mon_bid: {} status: 1 is_care: 1 kill {{ time: 10 name: '八戒' }} kill {{ time: 30 name: "
                    "'沙僧' }} kill {{ time: 20 }} }} list {{ map_bid: 40600 cnt: 3 }} }}",
            kUnlisted));
    ASSERT_EQ(state(kUnlisted).kill.size(), 3U);
    EXPECT_EQ(state(kUnlisted).kill[0].name, "沙僧");
    slain(kUnlisted, 100);
    back(kUnlisted);
    // Neither message says whether the boss is followed, so that must be kept from the list
    // before.
    EXPECT_TRUE(state(kUnlisted).isAlive && state(kUnlisted).isCare);
    ASSERT_EQ(state(kUnlisted).kill.size(), 4U) << "a return is no kill";
    EXPECT_EQ(state(kUnlisted).kill[0].name, "悟空");

    // With type 1 the message adds to what is known: map 40600 keeps its 3 and 40700 joins it.
    // With tired at 3, getTired() gives 0, for it tells what is left and not what is used.
    push("s10906 { type: 1 tired: 3 list { map_bid: 40700 cnt: 1 } }");
    EXPECT_EQ(toast(), "参与击杀妖王，今日可击杀次数减少");
    EXPECT_EQ(bosses().getTired(), 0);
    EXPECT_EQ(bosses()._mapCountList, (std::map<int, int>{{40600, 3}, {40700, 1}}));
    // Without a type the message is the whole state, so the counts of maps it doesn't name are
    // dropped. The bosses themselves are kept.
    push("s10906 { tired: 0 }");
    EXPECT_TRUE(bosses()._mapCountList.empty()) << "a new day";
    EXPECT_TRUE(bosses()._bossList.find(kUnlisted)) << "whom the list leaves out stays known";

    push("s10919 { tired: 4 elems { elem_type: 1 tired: 2 } }");
    // A message of type 2 changes just the elements: the ridge stays at 4 although this one says
    // 9, and element 1 keeps its count.
    push("s10919 { type: 2 tired: 9 elems { elem_type: 2 tired: 5 } }");
    EXPECT_EQ(bosses()._ridgeTired, 4);
    EXPECT_EQ(bosses().elemTired, (std::map<int, int>{{1, 2}, {2, 5}}));
    push("s10922 { type: 1 rest_enter_times: 2 rest_kill_times: 1 info_list { type: 3 num: 7 } }");
    // Type 3 brings the entries alone. The 9 kills it carries are ignored and the 1 from before
    // stays.
    push("s10922 { type: 3 rest_enter_times: 1 rest_kill_times: 9 }");
    EXPECT_EQ(bosses().enterTimes, 1);
    EXPECT_EQ(bosses().bossTimes, 1);
    EXPECT_EQ(bosses().elemList[3], 7);
    EXPECT_EQ(bosses().getThreeTimes(), 2);
    // A full message without entries has to empty the lists and not leave them as they were.
    push("s10919 {} s10922 { type: 1 }");
    EXPECT_TRUE(bosses().elemTired.empty() && bosses().elemList.empty()) << "a new day";
}

TEST_F(FieldBosses, AreAttackedWhileTheDayAllows) {
    table("boss", R"({"misc": {"maxTired": 3, "ancientMaxTired": 5}, "boss": {
        "1": {"showType": 1, "tired": 1}, "2": {"showType": 2, "tired": 1}, "3": {"showType": 3}, "5": {"showType": 5, "tired": 1}, "7": {"showType": 7, "tired": 1}, "8": {"showType": 8, "tired": 1}}})");
    // The counters that shouldn't matter are set against the expected answer, so a check of the
    // wrong one fails. World and ridge count up to their limits of 3 and 5, while the relic counts
    // down to 0. Boss 3 costs nothing and 99 is not in the table, so no counter stops them.
    const struct {
        int boss, world, ridge, relic;
        bool may;
    } cases[] = {
        {1, 2, 9, 0, true},
        {1, 3, 0, 9, false},
        {2, 0, 0, 9, false},
        {3, 9, 9, 0, true},
        {5, 9, 4, 0, true},
        {5, 0, 5, 9, false},
        {7, 9, 9, 1, true},
        {7, 0, 0, 0, false},
        {8, 9, 9, 1, true},
        {8, 0, 0, 0, false},
        {99, 9, 9, 0, true},
    };
    for (const auto& c : cases) {
        bosses()._tired = c.world, bosses()._ridgeTired = c.ridge, bosses().bossTimes = c.relic;
        EXPECT_EQ(Hooks::isCanAttackBoss(c.boss), c.may) << c.boss << " " << c.world << " " << c.ridge << " " << c.relic;
    }
}

TEST_F(FieldBosses, LinksLeadToTheirFloors) {
    // requests() hands over what was sent since it was last asked, so the result is the number of
    // entries that this one link has caused.
    const auto follow = [this](const char* link) { return ChatLinks::hrefFunc(link), run(), requests<msg::c10904>().size(); };
    auto& vip = RoleController::getInstance().roleBaseVo.vip_lv;
    EXPECT_EQ(follow("12|40200|92|110|1"), 0U) << "whatever floor it names";
    EXPECT_NE(asked().find("VIP1"), std::string::npos) << asked();
    tap("ButtonNo");
    vip = 1;
    EXPECT_EQ(follow("12|40200|92|110|2"), 0U);
    // VIP1 passes the first check, so the question is now about the price of the second floor;
    // still nothing is sent before an answer.
    EXPECT_NE(asked().find("20元宝"), std::string::npos) << asked();
    EXPECT_NE(asked().find("第二层"), std::string::npos) << asked();
    tap("ButtonNo");
    vip = 4;
    // The level is set on both sides, since vip belongs to the client and the practice server goes
    // by its own record.
    record().base().set_vip_lv(vip);
    EXPECT_EQ(follow("12|40200|92|110|2"), 1U);
    // Time to change the map and then walk to the point that the link names.
    run(40);
    EXPECT_EQ(SceneController::getInstance().sceneBid, 40200);
    EXPECT_LT(MapPoint::getDistance(placeOf(player()).cell, {92, 110}), 2) << "and on to the point";
    for (const char* link : {"12|40700|40|40|1", "11|40700", "11|40200"}) EXPECT_EQ(follow(link), 0U) << link;
    EXPECT_EQ(follow("11|42900"), 1U);
}

// Built on Game directly, because the fixture would enter with its default level of 100 and the
// refusal needs a lower one.
TEST(BossLinks, WaitForTheRolesLevel) {
    Game game;
    game.enter(50);
    ChatLinks::hrefFunc("10|40001");
    game.run();
    EXPECT_FALSE(UIManager::getRunningUILayer(kUi));
    EXPECT_EQ(game.toast(), "该功能尚未开启");
}

TEST_F(FieldBosses, CardsWorkWhereABossIsDead) {
    constexpr int kCard = 22710, kBoss = 39101;
    // Sets the map on the client alone and then asks, so no map has to be entered.
    const auto works = [](int map) { return SceneController::getInstance().sceneBid = map, bosses().isOpenBossRevive(kCard); };
    EXPECT_FALSE(works(99901));
    EXPECT_EQ(toast(), "当前地图无法使用该道具");
    // With all of the map's bosses alive, the refusal must come from there being nobody to bring
    // back, not from the map.
    for (const Value& boss : BossConfig::getMapBosses(40100)["boss"].items()) back(boss.toInt());
    EXPECT_FALSE(works(40100));
    EXPECT_EQ(toast(), "当前地图没有待刷新的BOSS");
    slain(kBoss, 60);
    EXPECT_TRUE(works(40100));
}

TEST_F(FieldBosses, ACardIsUsedOnOneOfTheDead) {
    SceneController::getInstance().sceneBid = 40100;
    for (const Value& boss : BossConfig::getMapBosses(40100)["boss"].items()) back(boss.toInt());
    // One boss is due during the test and the other long after it, so the open list has one row
    // that runs out and one that can be used.
    slain(39101, 3);
    slain(39102, 60);
    ItemTips{.bid = 22710, .item = BagItem{.id = 1, .bid = 22710}, .uiId = 311}.show();
    run(0.5);
    shown<ListView>("ListView_Button").items().back()->find("Button_MuBan")->tap();
    run(0.5);
    // A reference to the rows on the screen, so the checks below see how the open list changes.
    const auto& rows = shown<ListView>("ListView_jishabiao").items();
    ASSERT_EQ(rows.size(), 2U);
    // More than the 3 seconds of the first boss have now passed. No message of its return is
    // pushed; the row finds out from the time.
    run(4);
    EXPECT_FALSE(rows[0]->find("Button_qianwang")->isTouchable()) << "it has come back by itself";
    EXPECT_EQ(rows[0]->find<Label>("Text_7")->text(), "已刷新");
    rows[1]->find("Button_qianwang")->tap();
    run();
    const auto sent = requests<msg::c10921>();
    ASSERT_EQ(sent.size(), 1U);
    EXPECT_EQ(sent[0].mon_bid(), 39102);
    EXPECT_EQ(sent[0].item_bid(), 22710);
    EXPECT_FALSE(isShown("ListView_jishabiao"));
}

TEST_F(FieldBosses, ADotTellsOfAnEntryThatTicketsPay) {
    auto& vip = RoleController::getInstance().roleBaseVo.vip_lv;
    // The push makes the client work out the dot anew. It says that one entry is used, which is
    // why the ticket below is that of the second.
    const auto isDue = [this] { return push("s11130 { type: 43 times: 1 }"), bosses().redPointInfo[BossConfig::Private]; };
    const BossConfig::Ticket ticket = BossConfig::getPrivateTicket(2);
    vip = 5;
    hold(ticket.bid, 0);
    EXPECT_FALSE(isDue());
    record().addItem(ticket.bid, ticket.num);
    run();
    EXPECT_TRUE(isDue());
    // The tickets are still there, so it is the VIP level alone that puts the dot out.
    vip = 0;
    EXPECT_FALSE(isDue());
}

TEST_F(FieldBosses, TheirFindsAreListedRaritiesFirst) {
    constexpr int kRare = 10006, kPlain = 10015;
    DropRecords records;
    // Two rare finds, at times 0 and 10, and 18 plain ones. The one added after the loop makes 21,
    // one more than the list keeps. The plain find of time 1 goes, although the rare one of time 0
    // is older.
    for (int i = 0; i < 20; ++i) records.add({.time = i, .itemBid = i % 10 ? kPlain : kRare});
    records.add({.time = 5, .itemBid = kPlain});
    const auto& list = records.list();
    ASSERT_EQ(list.size(), DropRecords::kMost);
    EXPECT_EQ(list[0].time, 10);
    EXPECT_EQ(list[1].time, 0);
    EXPECT_EQ(list[2].time, 19);
    EXPECT_EQ(list.back().time, 2) << "the oldest plain one went";
}

TEST_F(FieldBosses, NamesInRecordsArePlainText) {
    // A name may hold what looks like markup. It has to appear letter for letter, both in a plain
    // label and within the rich text of a find.
    slain(39101, 60, "<b>悟空");
    UIManager::loadUILayer(326, 39101);
    run(0.5);
    EXPECT_EQ(shown<ListView>("ListView_jishabiao").item(0)->find<Label>("Text_name")->text(), "<b>悟空");
    UIManager::closeAllRunningUILayer();
    bosses()._dropBroadcastList.add(
        {.mapName = "长安郊野", .monName = "混世魔王", .roleName = "<b>悟空", .srvId = "s_7", .time = now(), .itemBid = 10006});
    UIManager::loadUILayer(kUi, Tag{BossConfig::DropRecords});
    run(0.5);
    const auto& rows = shown<ListView>("ListView_diaoluo").items();
    Node& first = *rows[0];
    const std::string line = first.find<RichText>("Text_diaoluo")->plainText();
    EXPECT_NE(line.find("S7、<b>悟空"), std::string::npos) << line;
    EXPECT_TRUE(first.find("Panel_zhiding")->isVisible()) << "a rarity";
    const size_t before = rows.size();
    // The find is made on the practice server and reaches the window while it is open; the rows
    // are held by reference, so the new one shows up in their size.
    Bosses::fall(practice, 39102, somebody(3));
    run();
    EXPECT_EQ(rows.size(), before + 1) << "the list follows";
}

// --- The window

namespace {

// Brings the listed bosses back on the practice server before each test, so that no death left
// from its start changes rows or countdowns.
struct BossWindow : FieldBosses {
    BossWindow() {
        for (const Value& boss : BossConfig::getMisc()["bossList"].items()) Bosses::bringBack(practice, boss.toInt());
        run();
    }
    // With 0 the window chooses a boss by itself; any other number asks for that boss.
    void open(int monBid = 0) {
        UIManager::loadUILayer(kUi, monBid);
        run(0.5);
    }
    // The row of a boss, by its name.
    Node& row(std::string_view name) {
        // The label may say more than the name, so its beginning is compared. An unknown name
        // fails the test but still returns a node, since a reference has to refer to something.
        for (Node* one : shown("Panel_boss").find<ListView>("ListView")->items())
            if (one->find<Label>("Text_bossming")->text().starts_with(name)) return *one;
        ADD_FAILURE() << name;
        return shown("Panel_boss");
    }
    bool isShownIn(Node& row, std::string_view control) { return row.find(control)->isVisible(); }
};

}  // namespace

TEST_F(BossWindow, BeginsWithTheBossThatSuitsTheRole) {
    const struct {
        int lev, monBid;
        const char* chosen;
    } cases[] = {
        {20, 0, "混世魔王"}, {100, 0, "寅将军"}, {149, 0, "寅将军"}, {999, 0, "牛头鬼王"}, {20, 40005, "妖皇"}, {999, 77001, "牛头鬼王"}};
    // A boss that is asked for wins over the level, as 40005 does for level 20. An unknown one
    // such as 77001 falls back to the choice by level.
    for (const auto& c : cases) {
        RoleController::getInstance().roleBaseVo.lev = c.lev;
        open(c.monBid);
        EXPECT_TRUE(text("Text_huangjin").starts_with(c.chosen)) << c.lev << ": " << text("Text_huangjin");
        EXPECT_TRUE(isShownIn(row(c.chosen), "chooseImage"));
        EXPECT_EQ(isShown("Text_wudiaoluo"), c.lev == 999);
        UIManager::closeAllRunningUILayer();
        run();
    }
}

TEST_F(BossWindow, ShowsWhoIsDeadAndForHowLong) {
    open();
    slain(40001, 3);
    // The row is kept for the whole test, so the changes must be made to this node and not to a
    // new one in its place.
    Node& dead = row("混世魔王");
    const auto isGrey = [&dead] { return static_cast<Button&>(dead).isGrey() && dead.find<Image>("Image_touxiang")->isGrey(); };
    // The countdown still stands at zero for its last second. One more second clears it without
    // any word from the server.
    for (const char* left : {"00:00:03", "00:00:02", "00:00:01", "00:00:00"}) {
        EXPECT_EQ(dead.find<Label>("TextBMF_daojishi")->text(), left);
        EXPECT_TRUE(isGrey() && isShownIn(dead, "TextBMF_daojishi"));
        run(1);
    }
    // isGrey() needs both the button and the picture to be grey, so each is asked alone here; one
    // that stayed grey would otherwise go unseen.
    EXPECT_FALSE(static_cast<Button&>(dead).isGrey() || dead.find<Image>("Image_touxiang")->isGrey() || isShownIn(dead, "TextBMF_daojishi"));
    slain(40001, -1);
    EXPECT_FALSE(isGrey() || isShownIn(dead, "TextBMF_daojishi")) << "it is back, though nobody has told it";
    slain(40001, 500);
    EXPECT_TRUE(isGrey());
    back(40001);
    EXPECT_FALSE(isGrey() || isShownIn(dead, "TextBMF_daojishi"));
}

TEST_F(BossWindow, FollowsABoss) {
    open();
    // Throws away what opening the window may have sent, so that the first request below is the
    // one made by the box.
    requests<msg::c10903>();
    tap("CheckBox_guanzhu");
    run();
    EXPECT_FALSE(asked().empty());
    EXPECT_TRUE(isShownIn(row("寅将军"), "Image_yiguanzhu"));
    EXPECT_EQ(requests<msg::c10903>().at(0).is_care(), 1);
    tap("ButtonOnlyYes");
    row("异草守卫").tap();
    // The box belongs to the chosen boss and must change with the choice, without sending anything
    // of its own to be followed.
    EXPECT_FALSE(shown<CheckBox>("CheckBox_guanzhu").isChecked()) << "nobody follows this one";
    row("寅将军").tap();
    EXPECT_TRUE(shown<CheckBox>("CheckBox_guanzhu").isChecked());
    tap("CheckBox_guanzhu");
    run();
    EXPECT_FALSE(isShownIn(row("寅将军"), "Image_yiguanzhu"));
    EXPECT_EQ(requests<msg::c10903>().at(0).is_care(), 0);
}

TEST_F(BossWindow, KeepsItsViewFromBossToBossAndLeadsThere) {
    open();
    EXPECT_EQ(text("Text_cishu"), "Boss可击杀次数：3/3");
    tap("Button_bossxinxi");
    // Choosing another boss keeps the page with the properties open and fills it with the new
    // boss's values.
    row("混世魔王").tap();
    EXPECT_TRUE(isShown("Panel_bossshuxing"));
    EXPECT_EQ(text("Text_Value"), "186500");
    tap("Button_qianwang");
    run();
    EXPECT_FALSE(UIManager::getRunningUILayer("boss.BossBaseUI"));
    EXPECT_TRUE(Pathfinding::getInstance().isFinding());
}

// --- The other tabs

namespace {

struct BossTabs : BossWindow {
    BossTabs() { RoleController::getInstance().roleBaseVo.lev = 480; }
    // Closes what is open and lets that finish first, so that each tab is built anew and takes no
    // choice over from the last one.
    void openTab(int tab) {
        UIManager::closeAllRunningUILayer();
        run();
        UIManager::loadUILayer(kUi, Tag{tab});
        run(0.5);
    }
    std::string counters() { return text("Text_cishu"); }
    static int& vip() { return RoleController::getInstance().roleBaseVo.vip_lv; }
    static bool isOpen() { return UIManager::getRunningUILayer("boss.BossBaseUI"); }
    // Taps, waits and counts the entries asked for. It also takes them away, so a test that wants
    // to look at a request must fetch it itself after the confirmation.
    size_t go() { return tap("Button_qianwang"), run(), requests<msg::c10904>().size(); }
};

}  // namespace

TEST_F(BossTabs, HomeHasFloorsThatVipOpens) {
    const Value& third = BossConfig::getFloor(3);
    const int boss = third["boss"].at(1).toInt();
    // Opening by a boss of the third floor has to lead to its tab and floor as well.
    open(boss);
    EXPECT_EQ(text("Text_huangjin"), BossConfig::getName(boss));
    EXPECT_NE(counters().find(third["gold"].toText() + "元宝"), std::string::npos) << counters();
    EXPECT_EQ(go(), 0U);
    EXPECT_NE(asked().find("VIP3"), std::string::npos) << asked();
    tap("ButtonNo");
    // VIP is checked before the price: with level 3 the next question is about the gold, and the
    // request goes out after the yes.
    vip() = 3;
    run();
    EXPECT_EQ(go(), 0U);
    tap("ButtonYes");
    run();
    const auto sent = requests<msg::c10904>();
    ASSERT_EQ(sent.size(), 1U);
    EXPECT_EQ(sent[0].mon_bid(), boss);
    EXPECT_FALSE(isOpen());

    openTab(BossConfig::Home);
    EXPECT_EQ(text("Text_huangjin"), BossConfig::getName(39104)) << "the nearest one of the first floor";
    tap("Button_bossxinxi");
    shown<ListView>("ListView_ceng").item(1)->tap();
    EXPECT_EQ(text("Text_huangjin"), BossConfig::getName(39114));
    // A change of floor goes back to the finds, whereas a change of boss keeps the page that was
    // open.
    EXPECT_TRUE(isShown("Panel_diaoluo"));
}

TEST_F(BossTabs, TheChoiceOutlastsALostConnection) {
    openTab(BossConfig::Home);
    shown<ListView>("ListView_ceng").item(1)->tap();
    shown("Panel_boss").find<ListView>("ListView")->item(0)->tap();
    tap("Button_bossxinxi");
    const std::string chosen = text("Text_huangjin");
    // Floor, boss and page were all changed from what the window opens with, so a window built
    // anew without its choice would be noticed.
    practice.cut();
    run(5);
    EXPECT_EQ(text("Text_huangjin"), chosen);
    EXPECT_TRUE(isShown("Panel_bossshuxing"));
}

TEST_F(BossTabs, TheUnderworldCountsItsEntries) {
    // Five entries without VIP and ten with VIP1: 5 - 5 = 0, 10 - 2 = 8 and 5 - 8 = -3. What is
    // left is shown even below zero.
    const struct {
        int vip, used;
        const char* left;
    } cases[] = {{0, 5, "剩余挑战次数：0"}, {1, 2, "剩余挑战次数：8"}, {0, 8, "剩余挑战次数：-3"}};
    for (const auto& c : cases) {
        vip() = c.vip;
        bosses()._mapCountList[40600] = c.used;
        openTab(BossConfig::Hell);
        EXPECT_TRUE(counters().starts_with(c.left)) << counters();
        EXPECT_EQ(go(), 0U);
        EXPECT_EQ(isShown("Button_JinRu"), c.vip == 1);
        if (c.vip == 0) {
            EXPECT_EQ(toast(), "今日挑战次数已用完");
            continue;
        }
        tap("Button_JinRu");
        run();
        EXPECT_EQ(requests<msg::c10904>().at(0).map_bid(), 40600);
    }
    // The last case has left no VIP and -3 entries, yet a role on the map itself isn't refused: it
    // walks there, asks for no entry and keeps the window open.
    SceneController::getInstance().sceneBid = 40600;
    EXPECT_EQ(go(), 0U);
    EXPECT_TRUE(Pathfinding::getInstance().isFinding() && isOpen()) << "whoever is there walks";
}

TEST_F(BossTabs, TheRidgeHasCrystalsMonstersAndBosses) {
    // Drops what the practice server has told, so that the rows show just the numbers pushed here.
    bosses()._ridgeList.clear();
    const auto next = now() + 5;
    push(
        fmt::format("s10919 {{ tired: 7 elems {{ elem_type: 1 tired: 3 }} list {{ type: 2 bid: 31081 map_bid: 42900 num: 4 }} list {{ "
                    "type: 1 bid: 20601 map_bid: 42900 num: 6 next_flush: {} }} }}",
            next));
    openTab(BossConfig::Ridge);
    const auto& rows = shown("Panel_boss").find<ListView>("ListView")->items();
    ASSERT_EQ(rows.size(), 2 + BossConfig::getRidge()["boss"].size());
    // Six crystals are left, so the row counts down to the next ones without being grey. Type 1
    // comes first although it was sent second.
    EXPECT_TRUE(isShownIn(*rows[0], "TextBMF_daojishi") && !static_cast<Button*>(rows[0])->isGrey());
    EXPECT_EQ(text("Text_num"), "6");
    EXPECT_EQ(counters(), "今日可采集次数：17/20");
    // Carries no time of a next flush, so the countdown must go, and the count moves from 20 - 3
    // to 20 - 4.
    push("s10919 { type: 2 elems { elem_type: 1 tired: 4 } list { type: 1 bid: 20601 map_bid: 42900 num: 5 } }");
    EXPECT_EQ(counters(), "今日可采集次数：16/20");
    EXPECT_FALSE(isShownIn(*rows[0], "TextBMF_daojishi"));
    rows[1]->tap();
    EXPECT_EQ(counters(), "");
    rows[2]->tap();
    EXPECT_TRUE(isShown("Panel_diaoluo"));
    // The 7 of the first message still holds, as the second was of type 2: 5 - 7 = -2.
    EXPECT_EQ(counters(), "上古BOSS可击杀次数：-2/5");
    rows[0]->tap();
    tap("Button_qianwang");
    run();
    const auto sent = requests<msg::c10904>();
    ASSERT_EQ(sent.size(), 1U);
    EXPECT_EQ(sent[0].map_bid(), 42900);
    // Crystals are no boss, so the request names the map alone.
    EXPECT_EQ(sent[0].mon_bid(), 0);
    EXPECT_FALSE(isOpen());
}

TEST_F(BossTabs, TheRelicTakesTickets) {
    // Three states at once: type 1 has two left, type 2 is listed with none, and type 3 isn't
    // listed, which makes its row grey until a message names it.
    push("s10922 { type: 1 rest_enter_times: 0 rest_kill_times: 1 info_list { type: 1 num: 2 } info_list { type: 2 } }");
    openTab(BossConfig::Relic);
    const auto& rows = shown("Panel_boss").find<ListView>("ListView")->items();
    EXPECT_EQ(rows[0]->find<Label>("Text_shuaxin")->text(), "");
    EXPECT_EQ(rows[1]->find<Label>("Text_shuaxin")->text(), "已被清空，等待刷新");
    EXPECT_TRUE(static_cast<Button*>(rows[2])->isGrey());
    push("s10922 { type: 2 info_list { type: 3 num: 1 } }");
    EXPECT_FALSE(static_cast<Button*>(rows[2])->isGrey());
    rows[2]->tap();
    EXPECT_TRUE(isShown("Panel_diaoluo"));
    EXPECT_FALSE(isShown("CheckBox_guanzhu") || isShown("Button_jisha"));
    tap("Button_qianwang");
    EXPECT_EQ(toast(), "今日挑战次数已用完");

    // Gives one entry back, without which the tap would end in the refusal above.
    push("s10922 { type: 3 rest_enter_times: 1 }");
    const int ticket = BossConfig::getMisc()["relicItem"].toInt();
    hold(ticket, 1);
    // The first three rows are kinds, so the fourth is the first boss of the relic, as the request
    // at the end confirms.
    rows[3]->tap();
    tap("Button_qianwang");
    EXPECT_EQ(shown("MenPiao").find<Label>("Text_num")->text(), "2") << "the second entry of the day";
    // The second entry takes 2 tickets and 1 is held, so the missing one is paid for.
    EXPECT_EQ(text("Text_2_0"), "门票不足，将花费20元宝补足");
    tap("ButtonOnlyYes");
    run();
    const auto sent = requests<msg::c10904>();
    ASSERT_EQ(sent.size(), 1U);
    EXPECT_EQ(sent[0].mon_bid(), BossConfig::getRelic()["boss"].at(0).toInt());
}

TEST_F(BossTabs, PrivateBossesTakeTicketsAndVip) {
    table("dungeon", R"({"24000": {"bid": 24000, "type": 43}})");
    const struct {
        int lev;
        const char* boss;
    } levels[] = {{80, "蜈蚣道人"}, {199, "玉兔精"}, {480, "大鹏金翅雕"}};
    for (const auto& c : levels) {
        RoleController::getInstance().roleBaseVo.lev = c.lev;
        openTab(BossConfig::Private);
        EXPECT_TRUE(text("Text_huangjin").starts_with(c.boss)) << text("Text_huangjin");
    }
    // Gives the question if one is open and the toast otherwise, so a refusal and a request for
    // gold can be compared in the same way.
    const auto answer = [this] { return tap("Button_qianwang"), run(0.3), asked().empty() ? toast() : asked(); };
    vip() = 0;
    EXPECT_EQ(answer(), "VIP等级达到1级后可挑战个人BOSS");
    vip() = 5;
    push("s11130 { type: 43 times: 2 buy_times: 1 }");
    EXPECT_EQ(counters(), "进入次数：0/2") << "bought runs are for other dungeons";
    EXPECT_EQ(answer(), "今日进入次数已用完");
    const BossConfig::Ticket ticket = BossConfig::getPrivateTicket(1);
    hold(ticket.bid, 0);
    // Without times no entry is used, so the first ticket applies. None is held, and its price is
    // asked for.
    push("s11130 { type: 43 }");
    EXPECT_NE(answer().find("30元宝"), std::string::npos);
    tap("ButtonYes");
    run();
    const auto sent = requests<msg::c11100>();
    ASSERT_EQ(sent.size(), 1U);
    EXPECT_EQ(sent[0].npc_id(), 39508) << "the boss names the run";
}

// --- On the boss maps

namespace {

// Enters map 40600 through the controller, as a role of level 300, and gives the change of map
// time to finish.
struct OnBossMap : FieldBosses {
    OnBossMap() : FieldBosses(300) { go(40600); }
    void go(int mapBid) {
        bosses().c10904(BossController::Enter, mapBid);
        run(4);
    }
};

}  // namespace

TEST_F(OnBossMap, TheSidePanelListsThemAndLeadsThere) {
    const auto& rows = shown<ListView>("ListView1").items();
    ASSERT_EQ(rows.size(), 6U);
    const auto shows = [&rows](const char* control) { return rows[0]->find(control)->isVisible(); };
    slain(39201, 2);
    EXPECT_TRUE(shows("TextBMF_daojishi") && !shows("Text_shuaxin"));
    // Past the 2 seconds of the death, with no message of a return: the panel goes by the time
    // alone.
    run(3.1);
    EXPECT_TRUE(!shows("TextBMF_daojishi") && shows("Text_shuaxin")) << "it must be back";
    rows[0]->tap();
    EXPECT_TRUE(shows("chooseEffect") && Pathfinding::getInstance().isFinding());
    // The boss has to be dead again for the card's list to have a row; then leaving must close
    // both the list and the panel.
    slain(39201, 60);
    UIManager::addTipLayer(UIer::create("boss.BossRevive", Args(22710)));
    EXPECT_TRUE(isShown("ListView_jishabiao"));
    bosses().c10904(BossController::Leave);
    run(4);
    EXPECT_FALSE(isShown("ListView1"));
    EXPECT_FALSE(isShown("ListView_jishabiao")) << "the card was for that map";
}

TEST_F(OnBossMap, AngerEndsInAPromptThatEndsWithItsMap) {
    const auto anger = [this](int points, int msg, int64_t since = 0) {
        push(fmt::format("s10905 {{ anger_point: {} msg_id: {} time: {} }}", points, msg, since));
    };
    anger(66, 40602);
    EXPECT_EQ(text("Text_Num"), "66");
    EXPECT_TRUE(isShown("Image_qipao"));
    run(4);
    EXPECT_FALSE(isShown("Image_qipao"));
    anger(100, 1234567, now());  // words that nobody knows
    EXPECT_EQ(text("Text_Num"), "100");
    // After 9 seconds there is no prompt, after 11.2 there is. The wait counts from the time in
    // the message and doesn't depend on its words being known.
    run(9);
    EXPECT_FALSE(isShown("Button_Enter"));
    run(2.2);
    EXPECT_TRUE(isShown("Button_Enter"));
    EXPECT_EQ(text("Text_2"), "你的怒气已满，无法继续停留");
    EventManager::dispatch(EVENT_ROLE_REVIVE);
    EXPECT_TRUE(isShown("Button_Enter")) << "who dies under it must leave all the same";

    // Empties the requests, so that the single one expected below is the leave sent here.
    requests<msg::c10904>();
    bosses().c10904(BossController::Leave);  // before the prompt does
    run(4);
    EXPECT_FALSE(isShown("Button_Enter") || isShown("Text_Num"));
    // Longer than the prompt would wait before acting, so a timer that outlived its map would show
    // as a second request.
    run(6);
    EXPECT_EQ(requests<msg::c10904>().size(), 1U) << "nobody is sent off the next map";

    go(40600);
    // The anger has been full for a minute, so the prompt is due at once and not after the usual
    // wait.
    anger(100, 40603, now() - 60);
    run(1.2);
    // Nothing is tapped from here on, so the leave found below comes from the prompt's own
    // countdown.
    requests<msg::c10904>();
    run(5);
    const auto sent = requests<msg::c10904>();
    ASSERT_EQ(sent.size(), 1U) << "it acts by itself";
    EXPECT_EQ(sent[0].type(), BossController::Leave);
}
