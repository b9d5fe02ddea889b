// The main screen: the heads, the strip with the device's state, and what it does in scenes that end after a time.
#include <set>

#include <gmock/gmock.h>

#include "core/config/GameConfig.h"
#include "core/figure/Monster.h"
#include "core/figure/Role.h"
#include "core/message/Message.h"
#include "core/patch/Updator.h"
#include "core/pop/MainEvents.h"
#include "core/pop/MainUI.h"
#include "core/pop/SceneExit.h"
#include "core/role/PayHooks.h"
#include "core/scene/EntityManager.h"
#include "core/scene/map/GameMap.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/world/SceneController.h"
#include "role.pb.h"
#include "tests/Game.h"

using namespace GameConfig;

namespace {

// Google Test builds a new fixture for each TEST_F, so each body starts from a screen that has
// been entered and has run for one second. The tests then go one of three ways in: they dispatch
// an event, push a server message as text, or tap a node by its name. They look at what the named
// nodes show afterwards.
struct MainScreens : testing::Test, Game {
    MainScreens() {
        enter(60);
        run(1);
    }
    // A moment on the server's clock, counted from now. A test that gives in(90) as an end can
    // therefore expect 1 minute 30 on the screen, whatever the clock says.
    static int64_t in(int seconds) { return GM::getCurServerTime() + seconds; }
    // Stores the next mode before it dispatches, so a listener that reads sceneMode finds the same
    // value as in the event. std::exchange hands back the former one for lastMode. The run() at
    // the end lets the screen react before the test looks.
    void mode(int next) {
        auto& scene = SceneController::getInstance();
        const int last = std::exchange(scene.sceneMode, next);
        EventManager::dispatch(EVENT_SCENE_MODE_CHANGE, {.mode = next, .lastMode = last});
        run();
    }
    // A hidden title reads as "", so one comparison tells apart the count to the start, the count
    // to the end, and no count.
    std::string title() { return isShown("Text_DaoJiShi") ? text("Text_DaoJiShi") : ""; }
    std::string time() { return text("Text_ShiJian"); }
    static constexpr const char *kToStart = "开始倒计时", *kToEnd = "结束倒计时";
};

// A panel of a feature that does not exist yet.
struct Stub : UIer {
    // Takes the arguments that a factory passes on and ignores them, so it can be registered under
    // the name of any panel.
    explicit Stub(const Args&) { setSize(10, 10); }
};

}  // namespace

TEST_F(MainScreens, StripShowsTheDevice) {
    // The shown delay is held between 20 and 1000: -5 reads 20ms and 1500 reads 1000ms. The limits
    // belong to the better colour: 200 is still green and 201 is not, and 500 is still yellow.
    const struct {
        int delay;
        const char* text;
        Color color;
    } pings[] = {{-5, "20ms", GREEN}, {200, "200ms", GREEN}, {201, "201ms", YEYYLOW}, {500, "500ms", YEYYLOW}, {1500, "1000ms", RED}};
    for (const auto& ping : pings) {
        EventManager::dispatch(EVENT_HEART_BEAT_TIME, ping.delay);
        EXPECT_EQ(text("Text_MS"), ping.text);
        // The colours are compared to a bool, which says nothing when it fails; the delay is
        // printed to tell which row it was.
        EXPECT_TRUE(shown<Label>("Text_MS").textColor() == ping.color) << ping.delay;
    }
    // A level lights one cell less than its number, from cell 3 downwards: "3" gives cells 3 and
    // 2, "2" gives cell 3, "1" gives none. A word that is no number gives none either. "4" comes
    // last, to show that cells which went out light up again.
    const struct {
        const char* level;
        const char* cells;
    } charges[] = {{"3", "32"}, {"2", "3"}, {"1", ""}, {"unknown", ""}, {"4", "321"}};
    for (const auto& charge : charges) {
        EventManager::dispatchSystem("BETTERY_CHANGED", {"", charge.level});
        std::string cells;
        for (const char* cell : {"3", "2", "1"})
            if (isShown(std::string("battery") + cell)) cells += cell;
        EXPECT_EQ(cells, charge.cells) << charge.level;
    }
    // Code 7 gets the same picture as 60020, so two different codes may end in one picture.
    const struct {
        const char* code;
        const char* picture;
    } networks[] = {{"60012", "UIImages/mian_tubiao_xinhao.png"}, {"60020", "UIImages/mian_tubiao_meixinhao.png"},
        {"7", "UIImages/mian_tubiao_meixinhao.png"}, {"60010", "UIImages/main_wifi_green.png"}};
    for (const auto& network : networks) {
        EventManager::dispatchSystem("CORE_NETWORK_REFRESH", {network.code});
        EXPECT_EQ(shown<Image>("Signal").path(), network.picture) << network.code;
    }
}

TEST_F(MainScreens, TellsOfTheDownload) {
    // The second round shows that the line comes back after a stop, and with the right share: 30
    // of 120 is 25%.
    for (int round = 0; round < 2; ++round) {
        EventManager::dispatch(EVENT_UPDATOR_PROGRESS, {.curProgress = 30, .totalProgress = 120});
        EXPECT_EQ(text("SplitUpdate"), "分包资源下载：25%");
        EventManager::dispatch(EVENT_UPDATOR_STOP);
        EXPECT_FALSE(isShown("SplitUpdate"));
    }
}

TEST_F(MainScreens, HeadShowsModeBuffsAndShakes) {
    // Mode 5 is shown by a name, while mode 3 appears as its bare number.
    push("s10216 { mode: 5 }");
    EXPECT_EQ(text("Des"), "全体");
    push("s10216 { mode: 3 }");
    EXPECT_EQ(text("Des"), "3");

    auto& buffs = RoleController::getInstance().roleOtherVo.buffs;
    // Neither of these two counts: the number stays 0, and a tap on the button then opens no list.
    // The buff added below has an end time and brings the number to 1.
    buffs = {{.bid = BuffBidConst::Hp}, {.bid = 987654}};
    EventManager::dispatch(EVENT_ROLE_BUFF_CHANGE);
    run();
    EXPECT_EQ(text("Num"), "0");
    tap("ButtonBuff");
    EXPECT_FALSE(isShown("List_Buff"));
    buffs.push_back({.bid = 999900, .end_time = in(90)});
    EventManager::dispatch(EVENT_ROLE_BUFF_CHANGE);
    run();
    EXPECT_EQ(text("Num"), "1");
    tap("ButtonBuff");
    // Read right after the tap, with no run() between, so the 90 seconds are still whole.
    EXPECT_EQ(text("Text_ShiJian"), "00:01:30");

    // The second blow falls 0.05 seconds after the first, while the head may be out of its place.
    // If the shake took that place for its home, the head would end up beside where it began; the
    // comparison allows no difference.
    const Vec2 home = shown("Role").position();
    EventManager::dispatch(EVENT_ROLE_HURT);
    run(0.05);
    EventManager::dispatch(EVENT_ROLE_HURT);
    run(0.2);
    EXPECT_TRUE(shown("Role").position() == home);
}

TEST_F(MainScreens, SelectionHasAHeadOrABossBar) {
    // Both figures are put three cells beside the role. The doubled braces in the text are fmt's
    // way to write single ones; {0} and {1} are used twice, for the player and for the monster.
    const Cell at = GetRole()->getGridPos();
    push(
        fmt::format("s10303 {{ roles {{ rid: 90 srv_id: '1' name: '八戒' career: 2 lev: 375 x: {0} y: {1} hp: 4 hp_max: 1000 }} }}"
                    "s10301 {{ mons {{ id: 77 bid: 40003 x: {0} y: {1} hp: 430 hp_max: 1000 lev: 120 }} }}",
            at.x + 3, at.y));
    run(0.5);
    // Marks the figure as chosen by hand before the map shows it as selected. A null figure is
    // passed over, so the ASSERT below has to make sure that both exist.
    auto select = [](SceneObject* figure) {
        if (figure) figure->isManualSelected = true, GetMap()->showSelected(figure);
    };
    Monster* boss = EntityManager::getInstance().getMonsterById(77);
    Player* player = EntityManager::getInstance().getPlayerById(90, "1");
    ASSERT_TRUE(boss && player);

    select(boss);
    // 430 of 1000 hp, with one decimal. The boss has the bar and no head; for the player below it
    // is the other way round.
    EXPECT_EQ(text("Text_BossXue"), "43.0%");
    EXPECT_FALSE(isShown("TargetName"));
    push("s10213 { rid: 90 srv_id: '1' change_list { code: 3 val: 4 } }");
    select(player);
    // The three labels are joined without a space, so one comparison covers them all.
    EXPECT_EQ(text("TargetName") + text("TextTargetLv") + text("TargetBloodNum"), "八戒51%");
    EXPECT_FALSE(isShown("Text_BossXue"));
    // Written without an event, so the selection is not touched by a change of scene. The boss is
    // selected in between because the player is the current one, and his head has to be filled
    // again to get the hidden name.
    SceneController::getInstance().sceneMode = SceneMode::icefire;
    select(boss), select(player);
    EXPECT_EQ(text("TargetName"), "神秘人");
    // With the name hidden, a tap on the head must not open the list. The real change of mode that
    // follows takes the head away.
    tap("TargetIcon");
    EXPECT_FALSE(isShown("ListView"));
    mode(SceneMode::normal);
    EXPECT_FALSE(isShown("TargetName"));
}

TEST_F(MainScreens, ModeAndPoolsAreChosen) {
    tap("ButtonPK");
    run(0.5);
    // The choice must reach the head and close the list; no message is pushed between the tap and
    // the check.
    shown<ListView>("List_MoShi").item(1)->tap();
    run(0.5);
    EXPECT_EQ(text("Des"), "帮派");
    EXPECT_FALSE(isShown("List_MoShi"));

    push("s10202 { coin_bind: 5000 }");
    push("s10223 { hp_pool_val: 1000 mp_pool_val: 0 }");
    tap("BloodButton");
    run(0.5);
    // Searches inside the panel, so a label of the same name elsewhere on the stage can't answer
    // for it. The number is the hp pool, 1000, and not the mp pool, 0.
    EXPECT_EQ(shown("Panel_QiXue").find<Label>("Text_ShengYu")->text(), "1000");
}

TEST_F(MainScreens, VipButtonOpensWhatIsDue) {
    EXPECT_TRUE(isShown("ButtonMainVip"));
    // Static, as the factory below is registered without an owner and might be called when this
    // test is over. It notes the page that was asked for and then makes an empty panel.
    static int tab;
    UIer::define("recharge.RechargeSystem", [](const Args& args) { return tab = args.tag().first(), std::make_unique<Stub>(args); });
    EventManager::dispatch(EVENT_VIP_INFO_UPDATE);
    std::set<int> due;
    // Declared after the set, so it is destroyed before it: the hook provided under this owner
    // holds the set by reference.
    const Owner recharge;
    Hooks::isRechargeDue.provide(recharge, [&](int page) { return due.contains(page); });
    // The first round has nothing due: no red point, and the button opens page 4. Then page 3
    // becomes due and is opened. In the last round 2 and 3 are both due, and 2 wins.
    for (int expected : {4, 3, 2}) {
        if (expected < 4) due.insert(expected);
        EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {.id = 111, .state = true});
        EXPECT_EQ(GM::hasRedPoint(&shown("ButtonMainVip")), expected < 4);
        tap("ButtonMainVip");
        EXPECT_EQ(tab, expected);
        // The panel has to go before the next round, which taps the button again and expects
        // another page.
        UIManager::closeAllRunningUILayer();
        run(0.5);
    }
    // Pages 2 and 3 are still due here, yet the red point goes once the first recharge is
    // finished.
    Hooks::isFinishFirstRecharge.provide(recharge, [] { return true; });
    EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {.id = 111, .state = true});
    EXPECT_FALSE(GM::hasRedPoint(&shown("ButtonMainVip")));
}

TEST_F(MainScreens, FightControlsMakeRoomForIcons) {
    // One coordinate of each of three groups: the wheel's x, the first skill button's x and the
    // chat's y. The last two are taken on the screen, so a move of a parent counts as well.
    const auto places = [this] {
        return std::vector{
            shown("PanelWheel").position().x, shown("ButtonSkill1").toScreen({0, 0}).x, shown("PanelTalk").toScreen({0, 0}).y};
    };
    const auto home = places();
    EventManager::dispatch(EVENT_MAINUI_CHANGE_MODE, int{MainUIMode::Icon});
    run(0.2);
    // Each of these changes comes after 0.2 seconds, while 0.6 are given to one that should end. A
    // move that took its start from a half-way place would add up, and the exact comparison with
    // home at the end would fail.
    EventManager::dispatch(EVENT_MAINUI_CHANGE_MODE, int{MainUIMode::Skill});  // before it has ended
    run(0.2);
    EventManager::dispatch(EVENT_MAINUI_CHANGE_MODE, int{MainUIMode::Icon});
    run(0.6);
    const auto away = places();
    EXPECT_LE(away[0], home[0] - 164);
    // The skill button has to be beyond x 1280, the chat at -84 or lower, and the wheel at least
    // 164 left of its home.
    EXPECT_GE(away[1], 1280);
    EXPECT_LE(away[2], -84);
    EventManager::dispatch(EVENT_MAINUI_CHANGE_MODE, int{MainUIMode::Skill});
    run(0.6);
    EXPECT_EQ(places(), home);
}

TEST_F(MainScreens, ExperienceFillsTheBar) {
    auto& own = RoleController::getInstance();
    own.roleBaseVo.exp_max = 10'000;
    // With 10,000 to the next level, a gain of 1000 adds no light and one of 1001 adds one; a fall
    // to 0 adds none. The first row merely sets the start, so its lights are not compared.
    for (const auto& [exp, lights] : {std::pair{2000, 0}, {3000, 0}, {4001, 1}, {0, 0}}) {
        own.roleAssetsVo.exp = exp;
        auto& bar = shown<ProgressBar>("RoleExp");
        // Counted before the event, since a light is a new child of the bar and the bar has other
        // children too.
        const size_t before = bar.children().size();
        EventManager::dispatch(EVENT_ROLE_ASSETS_CHANGE);
        if (exp != 2000) { EXPECT_EQ(bar.children().size() - before, static_cast<size_t>(lights)) << exp; }
        EXPECT_FLOAT_EQ(bar.percent(), static_cast<float>(exp) / 100);
        // Lets the light of this round end before the next round counts the children.
        run(5);
    }
    // A maximum of 0 must give an empty bar, not the result of a division by it.
    own.roleBaseVo.exp_max = 0;
    EventManager::dispatch(EVENT_ROLE_ASSETS_CHANGE);
    EXPECT_EQ(shown<ProgressBar>("RoleExp").percent(), 0);
}

TEST_F(MainScreens, SystemLinesRunThroughTheirMarquees) {
    // Goes two levels down from the main screen and takes the rich texts whose parent is visible.
    // The plain text has lost its tags, hence no <b> in what is expected.
    const auto texts = [] {
        std::vector<std::string> all;
        for (const auto& node : GetMainUI()->children())
            for (const auto& child : node->children())
                if (auto* text = dynamic_cast<RichText*>(child.get()); text && node->isVisible()) all.push_back(text->plainText());
        return all;
    };
    EventManager::dispatch(
        EVENT_CHAT_SYSTEM, SystemLine{{SystemMsgType::topSystem, SystemMsgType::logistics, SystemMsgType::faction}, "蟠桃会<b>开始</b>"});
    // Three types go in and two lines come out, so not each type has a marquee of its own here.
    // After 30 seconds both lines have run through.
    EXPECT_THAT(texts(), testing::ElementsAre("蟠桃会开始", "蟠桃会开始"));
    run(30);
    EXPECT_TRUE(texts().empty());
}

TEST_F(MainScreens, TimedScenesCountDown) {
    // Names the type of the times, so that the calls below can write them in bare braces.
    const auto dispatch = [](Event<void> event, SceneTimes times) { EventManager::dispatch(event, times); };
    const struct {
        const char* name;
        Event<void> entered;
        int mode;
    } scenes[] = {
        {"hero trial", EVENT_HEROTEST_ENTER, SceneMode::herotest},
        {"peak arena", EVENT_PEAKEDNESS_ENTER, SceneMode::peakedness},
        {"guild protection", EVENT_FACTION_PROTECT_ENTER, SceneMode::factionprotect},
        {"peak duel", EVENT_TOPDUEL_ENTER, SceneMode::topduel},
        {"wedding", EVENT_MARRY_SCENE_ENTER, SceneMode::marry},
        {"guild war between servers", EVENT_FACTION_BATTLE_SRV_ENTER, SceneMode::factionbattlesrv},
        {"ice and fire", EVENT_ICEFIRE_ENTER_INFO, SceneMode::icefire},
        {"guild boss", EVENT_FACTION_BOSS_ENTER, SceneMode::factionboss},
        {"guild dinner", EVENT_FACTION_DINNER_BEGIN, SceneMode::faction},
    };
    for (const auto& scene : scenes) {
        SCOPED_TRACE(scene.name);
        mode(scene.mode);
        // The second event must replace the first count: 90 seconds are shown, not 30. If both
        // went on, the label would jump between them.
        dispatch(scene.entered, {.end = in(30)});
        dispatch(scene.entered, {.end = in(90)});  // in its place
        EXPECT_EQ(title(), kToEnd);
        EXPECT_EQ(time(), "0时1分30秒");
        // A little over one second, so that exactly one tick has passed: 1 minute 29 is left.
        run(1.1);
        EXPECT_EQ(time(), "0时1分29秒");
        EventManager::dispatch(EVENT_MAINUI_DUNGTIMER_STATE, false);
        EXPECT_EQ(title(), "");
        mode(SceneMode::normal);
        // After the change of scene the label must be gone from the stage, not just hidden as
        // after the event above.
        EXPECT_FALSE(Stage::scene()->find("Text_DaoJiShi"));
    }
}

TEST_F(MainScreens, CountsToTheStartFirst) {
    for (const auto& [entered, scene] :
        {std::pair{EVENT_FACTION_BATTLE_SRV_ENTER, SceneMode::factionbattlesrv}, {EVENT_FACTION_BOSS_ENTER, SceneMode::factionboss}}) {
        mode(scene);
        // The count to the start has 3 seconds, so after 3.5 the same event must have led on to
        // the count to the end without a second one.
        EventManager::dispatch(entered, SceneTimes{.end = in(60), .begin = in(3)});
        EXPECT_EQ(title(), kToStart);
        run(3.5);
        EXPECT_EQ(title(), kToEnd);
        // Ends the count in both scenes, although its name speaks of just one.
        EventManager::dispatch(EVENT_FACTION_BOSS_CLEAR);
        EXPECT_EQ(title(), "");
    }
    // Of the guild war its phase says which.
    const struct {
        int64_t phase;
        const char* title;
    } phases[] = {{2, kToStart}, {3, kToEnd}, {4, ""}, {5, kToStart}, {6, kToEnd}};
    for (const auto& phase : phases) {
        // The phase is in the pair that begins with 1. The pair {2, 9} stands before it, so taking
        // the first pair would give a wrong answer. The scene is still that of the guild boss,
        // from the last turn of the loop above.
        EventManager::dispatch(EVENT_FACTION_BATTLE_INFO, FactionBattleInfo{{{2, 9}, {1, phase.phase}}, in(60)});
        EXPECT_EQ(title(), phase.title) << phase.phase;
    }
}

TEST_F(MainScreens, DinnerDoesNotCountInOtherScenes) {
    UIer::define("factionactivity.FactionDinnerText", [](const Args& args) { return std::make_unique<Stub>(args); });
    mode(SceneMode::faction);
    // The dinner would begin in 2 seconds, but the scene is left before that. The run of 3 seconds
    // below goes past its start: if its count still came, it would show less than a minute in
    // place of 600 - 3 = 597 seconds.
    EventManager::dispatch(EVENT_FACTION_DINNER_BEGIN, SceneTimes{.end = in(60), .begin = in(2)});
    EXPECT_EQ(title(), "");
    mode(SceneMode::herotest);
    EventManager::dispatch(EVENT_HEROTEST_ENTER, SceneTimes{.end = in(600)});
    run(3);
    EXPECT_EQ(time(), "0时9分57秒");
}

TEST_F(MainScreens, DungeonBeginsAfterItsCountdown) {
    mode(SceneMode::dungeon);
    // Three seconds to the start, and a minute from there to the end. The big number counts first;
    // the timer takes over when it is gone.
    EventManager::dispatch(
        EVENT_DUNG_ENTER, DungeonRun{.start_time = in(3), .end_time = in(63), .config = Value::parseJson(R"({"timeShow": 1})")});
    EXPECT_EQ(text("Text_Miao"), "3");
    EventManager::dispatch(EVENT_MAINUI_DUNGTIMER_STATE, true);
    run(3.05);
    EXPECT_FALSE(isShown("Text_Miao"));
    EXPECT_EQ(title(), kToEnd);
    // About 60 seconds are left after 3.05, so the reading may fall on either side of the full
    // minute.
    EXPECT_TRUE(time().starts_with("00:59") || time().starts_with("01:00")) << time();
    EventManager::dispatch(EVENT_DUNG_CLEAR, DungeonClear{});
    EXPECT_EQ(title(), "");
    // The start lies a second back, so there is no number to count down; and this run has no
    // config that asks for the timer.
    EventManager::dispatch(EVENT_DUNG_ENTER, DungeonRun{.start_time = in(-1), .end_time = in(63)});  // has begun
    EXPECT_FALSE(isShown("Text_Miao") || isShown("Text_DaoJiShi"));
}

TEST_F(MainScreens, DungeonLinesAreFilled) {
    const Value row = Value::parseJson(R"({"name": "火云洞", "sideName": {"2": "二层"}, "sideShow": [0, [
        [1, 1, [40003, 20], "%s <cur>/<max>"], [2, 1, [40003], "%s"], [3, 9, [50], "<cur>/<max>"], [4, 14, [], ["甲", "乙"]], [5, 15, [[0, 40003, "怪", 8]], "%s:<mon><cur>/<max>"], [6, 13, [], ""]]]})");
    mode(SceneMode::dungeon);
    EventManager::dispatch(EVENT_DUNG_ENTER, DungeonRun{.floor = 2, .config = row});
    EXPECT_EQ(text("Text_title"), "二层");
    EventManager::dispatch(
        EVENT_DUNG_SIDE_INFO, std::vector<DungeonLine>{{1, {3}}, {2, {3}}, {3, {7}}, {4, {2}}, {5, {1, 4}}, {6, {1}}, {9, {1}}});
    const char* lines[] = {"牛魔王 3/20", "Err-Mon-3-1", "7/50", "乙", "一:牛魔王4/8", "Err-S-13"};
    for (int line = 1; line <= 6; ++line) EXPECT_EQ(shown<RichText>(fmt::format("Text_Hang{}", line)).plainText(), lines[line - 1]);
    EventManager::dispatch(
        EVENT_DUNG_SIDE_INFO, std::vector<DungeonLine>{{4, {99}}, {4, {0}}, {4, {}}, {5, {-1}}, {5, {2, 1}}});  // nothing there
    for (int line : {4, 5}) EXPECT_EQ(shown<RichText>(fmt::format("Text_Hang{}", line)).plainText(), lines[line - 1]);
    mode(SceneMode::normal);
    EXPECT_FALSE(isShown("Text_title"));
    // The first number of sideShow is not 0 here, and no title is shown.
    EventManager::dispatch(EVENT_DUNG_ENTER, DungeonRun{.config = Value::parseJson(R"({"sideShow": [7, []]})")});
    EXPECT_FALSE(isShown("Text_title"));
}

TEST_F(MainScreens, DungeonLinesLeaveRoomForTheNext) {
    mode(SceneMode::dungeon);
    for (const auto& [bid, row] : GetConfig("dungeon").entries()) {
        // A missing number reads as -1, so rows without lines are passed over too.
        if (row["sideShow"].at(0).toInt(-1) != 0) continue;
        std::vector<DungeonLine> lines;
        for (const Value& line : row["sideShow"].at(1).items()) lines.push_back({line.at(0).toInt(), {1, 1}});
        EventManager::dispatch(EVENT_DUNG_ENTER, DungeonRun{.floor = 1, .config = row});
        EventManager::dispatch(EVENT_DUNG_SIDE_INFO, lines);
        const auto at = [this](int line) -> RichText& { return *Stage::scene()->find<RichText>(fmt::format("Text_Hang{}", line)); };
        for (int line = 1; line < 6; ++line)
            EXPECT_TRUE(at(line).lineCount() < 2 || at(line + 1).plainText().empty()) << bid << " " << at(line).plainText();
    }
}

TEST_F(MainScreens, ExitLeavesEachSceneInItsWay) {
    Node* panel = UIManager::addTipLayer(UIer::create("main.MainDungeonPanel"));
    int left = 0;
    // Each possible way out writes its own number, so the test can tell which one was taken. The
    // number is copied into the lambda; the result is shared.
    for (int any = 0; any < 40; ++any) SceneExit::define(*panel, any, [&left, any] { left = any; });
    const struct {
        int mode, map;
        bool asks;
    } scenes[] = {{SceneMode::faction, 1, false}, {SceneMode::icefire, 41000, true}, {SceneMode::factionbattle, 1, true},
        {SceneMode::factionprotect, 1, true}, {SceneMode::herotest, 1, true}, {SceneMode::peakedness, 1, true},
        {SceneMode::worldboss, 1, false}, {SceneMode::topduel, 1, true}, {SceneMode::marry, 1, false}, {SceneMode::festivalboss, 1, false},
        {SceneMode::kingWorship, 1, false}, {SceneMode::threepk, 1, true}, {SceneMode::bossisland, 1, false},
        {SceneMode::factionbattlesrv, 1, true}, {SceneMode::factionboss, 1, false}};
    for (const auto& scene : scenes) {
        // Set without an event, so the screen stays as it is and the button has to go by the
        // current mode.
        SceneController::getInstance().sceneMode = scene.mode;
        tap("Button_TuiChu");
        // Where the player is asked, nothing may have been left before the answer; elsewhere the
        // tap alone must do it.
        EXPECT_EQ(left != scene.mode, scene.asks) << scene.mode;
        if (scene.asks) tap("ButtonYes");
        run(0.5);
        EXPECT_EQ(left, scene.mode);
    }
    // The same scene left without a question in the table above. With the boss fought, it has to
    // ask.
    Hooks::isFactionBossFought.provide(*panel, [] { return true; });
    left = 0;
    SceneController::getInstance().sceneMode = SceneMode::factionboss;
    tap("Button_TuiChu");
    EXPECT_EQ(left, 0);
    EXPECT_TRUE(isShown("ButtonYes"));
    EventManager::dispatch(EVENT_DUNG_CLEAR, DungeonClear{.isPass = true});
    EXPECT_FALSE(isShown("ButtonYes")) << "the fight that it asks about is won";
}

TEST_F(MainScreens, ExitKeepsNothingOfAFormerScene) {
    for (const bool isOver : {false, true}) {  // by its result, or with the scene
        mode(SceneMode::herotest);
        run(1);
        tap("Button_TuiChu");
        EXPECT_TRUE(isShown("ButtonYes"));
        // The question about the trial must close either way, by the event of its end or by the
        // change of mode.
        isOver ? EventManager::dispatch(EVENT_HEROTEST_CLEAR) : mode(SceneMode::normal);
        EXPECT_FALSE(isShown("ButtonYes"));
        // Leaves the scene in the first round too, so that the next round enters it anew.
        mode(SceneMode::normal);
    }
    mode(SceneMode::dungeon);
    EventManager::dispatch(EVENT_DUNG_ENTER, DungeonRun{.type = DungeonType::thunderTemple});
    run(1);
    EXPECT_TRUE(isShown("btnInspire"));
    mode(SceneMode::worldboss);
    EXPECT_FALSE(isShown("btnInspire"));
    mode(SceneMode::factionboss);
    // Starts a countdown in this scene, which must not go on in the next one.
    push("s11447 { result: 1 }");
    EXPECT_TRUE(isShown("Text_Miao"));
    mode(SceneMode::worldboss);
    EXPECT_FALSE(isShown("Text_Miao"));
}

TEST_F(MainScreens, SceneModesCloseWhatDoesNotBelong) {
    const struct {
        int mode;
        bool stays;
    } modes[] = {{SceneMode::normal, true}, {SceneMode::icefire, true}, {SceneMode::bossisland, true}, {SceneMode::dungeon, true},
        {SceneMode::herotest, false}};
    for (const auto& next : modes) {
        // Opened again for each mode, as the end of the former round has closed it.
        open(308);
        mode(next.mode);
        EXPECT_EQ(UIManager::isMainUI(), next.stays) << next.mode;
        UIManager::closeAllRunningUILayer();
        run(0.5);
    }
    mode(SceneMode::serverboss);
    EXPECT_TRUE(Stage::scene()->find("ListView"));
}

// A split build has the first maps only.
TEST(SplitBuild, OffersItsRestWhereItsMapsEnd) {
    // Enters with 10 and not with the fixture's 60, hence a Game of its own and the names written
    // with it.
    Game game;
    game.enter(10);
    auto& scene = SceneController::getInstance();
    // Without split.json nothing counts as missing. With it, 99902 is still there and 10401 is
    // not.
    EXPECT_TRUE(scene.checkNextSceneIsDownloaded(10401));
    // 20,971,520 bytes are 20 times 1024 times 1024, which the offer shows as 20.0MB.
    game.write("split.json", R"({"packs": [{"name": "east.zip", "size": 20971520, "md5": "1"}]})");
    EXPECT_TRUE(scene.checkNextSceneIsDownloaded(99902));
    for (int i = 0; i < 2; ++i) EXPECT_FALSE(scene.checkNextSceneIsDownloaded(10401));  // one offer, however often the player tries
    game.run();
    EXPECT_THAT(game.text("Text_ShuoMing"), testing::HasSubstr("20.0MB"));
    game.tap("Button_XiaZai");
    game.run();
    EXPECT_GT(game.logged("can't be fetched"), 0);  // this server has none
    EXPECT_THAT(game.text("Text_ShuoMing"), testing::HasSubstr("中断"));
    // Progress after the failure brings the panel back to the download, and the button for
    // starting it is hidden again.
    EventManager::dispatch(EVENT_UPDATOR_PROGRESS, {10 << 20, 20 << 20});
    EXPECT_EQ(game.text("Text_JinDu"), "10.0MB / 20.0MB");
    EXPECT_FALSE(Game::isShown("Button_XiaZai"));

    // With this status, the same button asks for the reward once the download is complete: exactly
    // one request, and the panel closes.
    RoleController::getInstance().splitRewardStatus = 1;
    EventManager::dispatch(EVENT_UPDATOR_COMPLETE);
    game.run(0.2);
    game.tap("Button_XiaZai");
    game.run();
    EXPECT_EQ(game.requests<msg::c10251>().size(), 1U);
    EXPECT_FALSE(Game::isShown("Text_ShuoMing"));
    // The updator's state belongs to the process, and other tests may run in it after this one.
    Updator::reset();
}
