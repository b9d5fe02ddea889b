// The dungeons' controller: the run that the role is in, and the runs of the day.
#include <gmock/gmock.h>

#include "core/config/DungConfig.h"
#include "core/config/GameConfig.h"
#include "core/pop/SceneExit.h"
#include "core/system/GetConfig.h"
#include "ctrl/events/DoubleDungeons.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/world/DungController.h"
#include "ctrl/world/HangUpController.h"
#include "ctrl/world/SceneController.h"
#include "tests/Game.h"

using namespace GameConfig;
using testing::ElementsAre, testing::IsEmpty;

namespace {

// Feeds the dungeon controller server messages written as text, and checks the requests it sends,
// the windows it opens and the counts it keeps. The first fixture uses small tables and empty
// windows that just note their opening, so the controller's decisions can be seen alone. The
// second keeps the real end screens and follows their buttons and countdowns. In both, s11102
// begins a run, s11103 decides it and s11101 takes the role out, and much of what is checked is
// what happens when these come late, twice or not at all.
enum { Power = 205, Clear = 321, TooWeak = 352, SweepResult = 392, Fail = 476, Hall = 516 };  // windows

struct Dungeons : testing::Test, Game {
    Dungeons() {
        // The rows differ in how a run ends: 5 and 6 have an end screen, 7 counts down, and 8 has
        // neither. Number 4 is left out on purpose, as the tests ask for it too.
        table("dungeon",
            R"({"5": {"bid": 5, "type": 38, "dekaronId": 9, "endCalcType": 1, "enterAuto": 1, "quitId": 2, "reliveCd": 8, "autoRule": [3, [7, 8, 2]]},
                             "6": {"bid": 6, "type": 40, "endCalcType": 1}, "7": {"bid": 7, "type": 5, "endDown": 5}, "8": {"bid": 8, "type": 5},
                             "20000": {"bid": 20000, "type": 33, "times": 2}, "20200": {"bid": 20200, "type": 41, "times": 1}})");
        // Floor 1 of challenge 9 asks for a power of 10 and floor 2 for 900000000, so a role of
        // level 60 passes the first and is warned at the second.
        table("dungBox",
            R"({"challengeTips": {"9": {"1": {"power": 10}, "2": {"power": 900000000}}}, "panel": {"33": [{"layerId": 516, "tab": [2, 1]}], "38": [{"layerId": 516, "tab": [1, 2]}]},
                             "typeCnt": {"38": [[0, 2, 3], [1, 9, 5]]}, "buyCnt": {"1": {"38": {"vip": [[0, 9, 2]]}}},
                             "show": [[{"openId": 1}], [{"openId": 1}, {"openId": 999}]]})");
        table("boss", R"({"hell": [{"mapBid": 77}]})");
        enter(60);
        for (int window : {Power, Clear, TooWeak, SweepResult, Fail, Hall})
            UIer::define(UIManager::moduleOf(window), [this, window](const Args& args) {
                // Notes the windows in the order of their opening, but keeps the arguments of the
                // latest one alone.
                opened.push_back(window), opening = args;
                return std::make_unique<UIer>();
            });
        // Reading requests also takes them away, so this drops what entering the game has sent and
        // the tests start counting from zero.
        requests<msg::c11130>();
    }
    static DungController& dungeons() { return DungController::getInstance(); }
    static void changeScene(int from, int to) { EventManager::dispatch(EVENT_SCENE_MODE_CHANGE, {.mode = to, .lastMode = from}); }
    // Empties the list as it returns it, so a second call reports what opened since the first.
    std::vector<int> opensAfter(double seconds) {
        run(seconds);
        return std::exchange(opened, {});
    }
    std::vector<int> opened;
    Args opening;
};

}  // namespace

TEST_F(Dungeons, WarnWhoeverIsTooWeak) {
    dungeons().c11100(4);  // there is none
    dungeons().c11100(5);
    dungeons().c11100(5);  // two fast taps
    // One request for three calls: 4 has no row, and the second tap on 5 comes while the first is
    // unanswered.
    auto sent = requests<msg::c11100>();
    ASSERT_EQ(sent.size(), 1u);
    push("s11100 {}");
    EXPECT_EQ(sent[0].ShortDebugString(), "dung_bid: 5 floor: 1");

    dungeons().c11100(5, 3, 2);
    EXPECT_THAT(opened, ElementsAre(TooWeak));
    EXPECT_THAT(requests<msg::c11100>(), IsEmpty());
    // The third argument of the warning is the callback that goes in anyway. It must keep the
    // floor and the npc of the call that was held back.
    opening.get<std::function<void()>>(2)();  // goes all the same
    sent = requests<msg::c11100>();
    ASSERT_EQ(sent.size(), 1u);
    EXPECT_EQ(sent[0].ShortDebugString(), "dung_bid: 5 floor: 2 npc_id: 3");

    // Map 77 is listed under hell in the boss table, so the role is asked first, although floor 1
    // needs hardly any power.
    SceneController::getInstance().sceneBid = 77;  // the underworld
    dungeons().c11100(5);
    EXPECT_THAT(requests<msg::c11100>(), IsEmpty());
    EXPECT_NE(asked(), "");
}

TEST_F(Dungeons, AreFoughtAndLeft) {
    EXPECT_FALSE(dungeons().isInDungeon());
    push("s11102 { dung_bid: 5 floor: 1 } s11153 { list { type: 1 num: 3 } }");
    EXPECT_TRUE(dungeons().isInDungeon());
    // The place is the first two numbers of [7, 8, 2] in the row's autoRule. The quit message
    // below comes from quitId, and the hang-up from enterAuto.
    EXPECT_EQ(dungeons().autoRule().place, (Cell{7, 8}));
    EXPECT_EQ(Hooks::dungeonQuitMsg(), 2);
    EXPECT_TRUE(HangUpController::getInstance().isHangUping());

    HangUpController::getInstance().stopHangUp("");  // as a new map does
    changeScene(SceneMode::normal, SceneMode::dungeon);
    run();
    EXPECT_TRUE(HangUpController::getInstance().isHangUping()) << "told before its map came";

    push("s11103 { dung_bid: 5 is_pass: 1 }");
    EXPECT_EQ(Hooks::dungeonQuitMsg(), 0) << "nothing is lost any more";
    // The end screen waits a moment: nothing after 0.5 seconds, but the window by 1.1.
    EXPECT_THAT(opensAfter(0.5), IsEmpty());
    EXPECT_THAT(opensAfter(0.6), ElementsAre(Clear));

    push("s11130 { type: 38 times: 1 }");
    SceneExit::leave(SceneMode::dungeon);
    EXPECT_EQ(requests<msg::c11101>().size(), 1u);
    // Code 0 is a refusal, so its text is shown and the role stays in the dungeon. Only code 1
    // ends the stay.
    push("s11101 { code: 0 msg: '请稍候' }");
    EXPECT_EQ(toast(), "请稍候");
    EXPECT_TRUE(dungeons().isInDungeon());
    push("s11101 { code: 1 }");
    EXPECT_FALSE(dungeons().isInDungeon());
    EXPECT_TRUE(dungeons()._buffBuyList.empty());
    EXPECT_EQ(requests<msg::c11130>().size(), 1u) << "its grades may have changed";
    EXPECT_THAT(opensAfter(1.1), ElementsAre(Hall));
    // Type 38 has the tab [1, 2] in the panel table, so the hall opens where the role came from.
    EXPECT_EQ(opening.tag().tag, (std::vector{1, 2}));
    // Outside a dungeon there is nothing to leave, and the request isn't sent.
    dungeons().c11101();
    EXPECT_THAT(requests<msg::c11101>(), IsEmpty());
}

TEST_F(Dungeons, LeadToMorePowerAfterAFailure) {
    // The role is out before the delay has passed, so the window of failure doesn't open; the hall
    // and the way to more power do. The second run has no result, so the earlier failure must not
    // count again.
    push("s11102 { dung_bid: 5 } s11103 { dung_bid: 5 } s11101 { code: 1 }");
    EXPECT_THAT(opensAfter(1.1), ElementsAre(Hall, Power)) << "at any level";
    push("s11102 { dung_bid: 5 } s11101 { code: 1 }");
    EXPECT_THAT(opensAfter(1.1), ElementsAre(Hall)) << "once for each";
}

TEST_F(Dungeons, EndWithTheirScene) {
    push("s11102 { dung_bid: 5 } s11103 { dung_bid: 5 is_pass: 1 }");
    // The scene changes while the end screen is still waiting to open. The run has to end without
    // an s11101, and the waiting window has to be dropped.
    changeScene(SceneMode::dungeon, SceneMode::normal);  // while the connection was down
    EXPECT_FALSE(dungeons().isInDungeon());
    EXPECT_THAT(opensAfter(1.1), IsEmpty()) << "nothing is left to be cleared";
    // The late answer still leads to the hall, though the run was already over.
    push("s11101 { code: 1 }");
    EXPECT_THAT(opensAfter(1.1), ElementsAre(Hall));
}

TEST_F(Dungeons, EndAsTheirRowsSay) {
    // clang-format off
    const struct { int dungeon, isPass; std::vector<int> opens; size_t leaves; } cases[] = {
        {5, 1, {Clear}, 0}, {5, 0, {Fail}, 0}, {6, 0, {Clear}, 0}, {6, 2, {Clear}, 0},
        {7, 1, {}, 0},  // the exit counts down
        {8, 1, {}, 1},
        {99, 1, {}, 1}, {99, 0, {Fail}, 0},  // without a row
    };
    // clang-format on
    for (const auto& [dungeon, isPass, opens, leaves] : cases) {
        // The doubled braces come out of fmt::format as single ones, and {0} puts the same dungeon
        // into both messages.
        push(fmt::format("s11102 {{ dung_bid: {0} }} s11103 {{ dung_bid: {0} is_pass: {1} }}", dungeon, isPass));
        EXPECT_EQ(opensAfter(1.1), opens) << dungeon << " " << isPass;
        // Read for each case in turn, which also clears the requests for the next one.
        EXPECT_EQ(requests<msg::c11101>().size(), leaves) << dungeon << " " << isPass;
    }
    // The new floor begins before the delay of the last end has passed, so that end's window must
    // not open over it.
    push("s11103 { dung_bid: 5 is_pass: 1 } s11102 { dung_bid: 5 floor: 2 }");
    EXPECT_THAT(opensAfter(1.1), IsEmpty()) << "the next floor has begun";
}

TEST_F(Dungeons, CountTheRunsOfTheDay) {
    const auto pets = [] { return *dungeons().runsOf(DungeonRuns::OfType, DungeonType::pet); };
    const auto abyss = [] { return *dungeons().runsOf(DungeonRuns::OfDungeon, 20000); };
    // Without a message about the type there is no count at all, which is not the same as a count
    // of zero.
    EXPECT_FALSE(dungeons().runsOf(DungeonRuns::OfType, DungeonType::ring));
    push("s11130 { type: 38 times: 2 buy_times: 0 list { bid: 5 star: 2 } } s11106 { list { bid: 20000 times: 1 buy_times: 1 } }");
    EXPECT_EQ(dungeons().starOf(5), 2);
    // The two messages count differently. For type 38, times are the runs used: 3 - 2 = 1. For
    // 20000 they are the runs left, 1, while the most is the row's 2 and 1 bought, 3.
    EXPECT_EQ(pets().left, 1);
    EXPECT_EQ(pets().toBuy, 2);
    EXPECT_EQ(abyss().left, 1);
    EXPECT_EQ(abyss().most, 3);
    // The tabs of the panel table choose the flag: [1, 2] for type 38 is the second of the single
    // ones, [2, 1] for type 33 the first of the team ones.
    EXPECT_TRUE(dungeons().redListSingle[2]);
    EXPECT_TRUE(dungeons().redListTeam[1]);

    // Two sweeps succeed and take a run each. The third has ret_code 0 and must leave the count at
    // 0.
    push("s11138 { ret_code: 1 dung_bid: 5 } s11138 { ret_code: 1 dung_bid: 20000 } s11138 { ret_code: 0 ret_str: '不行' dung_bid: 5 }");
    EXPECT_EQ(pets().left, 0);
    EXPECT_EQ(abyss().left, 0);
    EXPECT_FALSE(dungeons().redListSingle[2]);
    EXPECT_FALSE(dungeons().redListTeam[1]);

    // Type 0 names a type of dungeon and type 1 a single dungeon. Each purchase adds a run, and
    // the second also opens the window given as ui_code.
    push("s11151 { code: 1 type: 0 arge: 38 } s11151 { code: 1 type: 1 arge: 20000 ui_code: 516 ui_args: 2 }");
    EXPECT_EQ(pets().left, 1);
    EXPECT_EQ(pets().toBuy, 1);
    EXPECT_EQ(abyss().left, 1);
    EXPECT_EQ(abyss().most, 4);
    EXPECT_THAT(opensAfter(0.1), ElementsAre(Hall));

    push("s11125 { list { dung_bid: 5 } list { dung_bid: 5 } }");
    EXPECT_THAT(opensAfter(0.1), ElementsAre(SweepResult)) << "the window hears of the second";
}

TEST_F(Dungeons, DoubleWhatTheServersOpeningSaysFirst) {
    auto& daily = DoubleDungeons::getInstance().dailyDungDouble;
    EXPECT_FALSE(dungeons().checkIsDoubleDung(DungeonType::pet));
    daily = {DungeonType::pet};
    EXPECT_TRUE(dungeons().checkIsDoubleDung(DungeonType::pet));
    const std::vector<int> opening{DungeonType::trial};
    // The list of the opening replaces the daily one instead of adding to it, so pet is no longer
    // doubled although the daily list still has it. The local vector hides the fixture's member of
    // the same name.
    Hooks::openDoubleDungeons.provide(*this, [&opening] { return &opening; });
    EXPECT_FALSE(dungeons().checkIsDoubleDung(DungeonType::pet));
    EXPECT_TRUE(dungeons().checkIsDoubleDung(DungeonType::trial));
}

TEST_F(Dungeons, AreDescribed) {
    table("dungeon", R"({"1": {"lev": 370}, "2": {"lev": 450, "openTime": [[[9, 0], [22, 5]], [[23, 0], [23, 30]]]}})");
    table("dungTower", "[1, 2, 3, 4, 5, 6, 7, 8, 9, 10]");
    // The tables were changed after the game had been entered, so they have to be read again.
    reloadConfig();
    EXPECT_EQ(DungConfig::getDungLevLimitStr(1), "370级");
    // Levels above 370 are counted anew: 450 - 370 = 80.
    EXPECT_EQ(DungConfig::getDungLevLimitStr(2), "巅峰80级");
    EXPECT_EQ(DungConfig::getDungOpenTime(1), "全天开放");
    // Shows the first span alone, with the minutes filled up to two digits.
    EXPECT_EQ(DungConfig::getDungOpenTime(2), "9:00 - 22:05");
    // The list begins one floor below the given one, but not before 1 or after 8: 5 gives 4, while
    // 10 would give 9 and gives 8.
    for (const auto& [floor, first] : {std::pair(0, 1), {1, 1}, {5, 4}, {10, 8}, {12, 8}})
        EXPECT_EQ(DungConfig::getDungTowerList(floor)[0].toInt(), first) << floor;
    EXPECT_FALSE(DungConfig::getTowerConfByFloor(0));
    // A band is from, to and value, and the first that fits wins: 1 lies in both and gives 3.
    // Below, 0 lies in no band and gives 0.
    EXPECT_EQ(DungConfig::ofVipBand(Value::parseJson("[[0, 2, 3], [1, 9, 5]]"), 1), 3);
    EXPECT_EQ(DungConfig::ofVipBand(Value::parseJson("[[1, 2, 3]]"), 0), 0);
}

// --- The screens at the end of a run

namespace {

// Here the end screens are the real ones, and just the warning is an empty window. In the endCalc
// table a button's last number is its countdown: 30 seconds to leave for dungeon 5, 20 to leave or
// 4 to go on for dungeon 6.
struct RunEnd : testing::Test, Game {
    RunEnd() {
        table(
            "dungeon", R"({"5": {"bid": 5, "type": 38, "endCalcType": 1, "dekaronId": 5}, "6": {"bid": 6, "type": 40, "endCalcType": 2}})");
        table("dungBox", R"({"challengeTips": {"5": {"3": {"power": 900000000}}},
                             "endCalc": {"1": [{"showType": 9, "arge": []}, {"showType": 13, "arge": [[1, "", 30], [2, "", 0]]}],
                                         "2": [{"showType": 17, "arge": [[1, "", 20], [2, "继续", 4]]}]}})");
        enter(60);
        UIer::define(UIManager::moduleOf(TooWeak), [](const Args&) { return std::make_unique<UIer>(); });
    }
    // Takes the requests away too, so each call counts the leaves since the last one.
    size_t left() { return requests<msg::c11101>().size(); }
};

}  // namespace

TEST_F(RunEnd, WaitsForThePlayerWhoGoesOn) {
    push(
        "s11102 { dung_bid: 5 floor: 1 } s11103 { dung_bid: 5 is_pass: 2 floor: 1 drop { item_bid: 20001 num: 3 } drop { item_bid: 10312 "
        "num: 1 } }");
    run(25);
    // The screen came up about a second after the end, so 24 of its 30 seconds are gone.
    EXPECT_EQ(text("Text_time"), "（6）");
    // Leaves the request without an answer, so the screen stays between two floors for as long as
    // the test wants.
    practice.answerOnce("c11100", "");
    tap("ButtonContinue");
    ASSERT_EQ(requests<msg::c11100>().at(0).floor(), 2);
    run(40);
    EXPECT_EQ(left(), 0u) << "nobody is taken out of the next floor";
    // The refusal starts the wait again from its full 30 seconds, after which the role is taken
    // out once.
    push("s11100 { code: 0 msg: '次数不足' }");
    run(31);
    EXPECT_EQ(left(), 1u);
    EXPECT_FALSE(isShown("ButtonClose"));
}

TEST_F(RunEnd, WaitsWhileItWarns) {
    push("s11102 { dung_bid: 5 floor: 2 } s11103 { dung_bid: 5 is_pass: 2 floor: 2 }");
    run(2);
    // Floor 3 needs a power of 900000000, so the warning opens and holds the countdown until it is
    // closed.
    tap("ButtonContinue");
    run(60);
    EXPECT_EQ(left(), 0u);
    UIManager::closeRunningUILayer(TooWeak);
    run(31);
    EXPECT_EQ(left(), 1u);
}

TEST_F(RunEnd, GoesWithTheDungeon) {
    // Tries the screen of a passed run and that of a failed one, as each has its own button and
    // must close by itself.
    for (const auto& [end, button] : {std::pair("is_pass: 2 floor: 1", "ButtonContinue"), {"", "Button_tuichu"}}) {
        push(fmt::format("s11102 {{ dung_bid: 5 floor: 1 }} s11103 {{ dung_bid: 5 {} }}", end));
        run(2);
        EXPECT_TRUE(isShown(button));
        EventManager::dispatch(EVENT_SCENE_MODE_CHANGE, {.mode = SceneMode::normal, .lastMode = SceneMode::dungeon});
        run();
        EXPECT_FALSE(isShown(button));
    }
}

TEST_F(RunEnd, TakesNobodyOutOfTheNextRun) {
    push("s11102 { dung_bid: 5 } s11103 { dung_bid: 5 }");
    run(2);
    EXPECT_TRUE(isShown("Button_tuichu"));
    push("s11102 { dung_bid: 5 }");  // the team has set out again
    // Longer than the countdown of the failed run would have lasted, so a timer left over from it
    // would show as a request to leave.
    run(11);
    EXPECT_EQ(left(), 0u);
}

TEST_F(RunEnd, OffersWhatTheGradeAllows) {
    // clang-format off
    const struct { const char* run; bool leaves, goesOn; } cases[] = {
        {"dung_bid: 6 is_pass: 2 evaluate: 1", false, true},
        {"dung_bid: 6 is_pass: 2 evaluate: 2", true, false},
        {"dung_bid: 6 is_pass: 0", true, false},  // the table has no button for it
    };
    // clang-format on
    for (const auto& [run, leaves, goesOn] : cases) {
        push(fmt::format("s11102 {{ dung_bid: 6 floor: 1 }} s11103 {{ {} floor: 1 }}", run));
        // The loop's own variable is called run and hides the method, hence the qualified call.
        Game::run(1.5);
        EXPECT_EQ(isShown("ButtonClose"), leaves) << run;
        EXPECT_EQ(isShown("ButtonContinue"), goesOn) << run;
        // Drops earlier requests, so that the next check sees those of the countdown: shown after
        // about 1 second, it ends 4 seconds later, within the 6 that pass in all.
        requests<msg::c11100>();
        Game::run(4.5);
        EXPECT_EQ(requests<msg::c11100>().size(), goesOn) << run;
        // The screens to leave still have seconds on their countdown and would reach into the next
        // case.
        UIManager::closeAllRunningUILayer();
    }
}

TEST_F(RunEnd, LeavesTheDungeonAndTellsItsOpener) {
    bool isTold = false;
    push("s11102 { dung_bid: 5 }");
    // Opens the window directly with 3 seconds and a callback. After 2.5 seconds it shows 1, and
    // within the next second it must call back, send the request to leave and close.
    UIManager::loadUILayer(347, 3, std::function<void()>([&isTold] { isTold = true; }));
    run(2.5);
    EXPECT_EQ(text("Text_time"), "（1）");
    EXPECT_FALSE(isTold);
    run(1);
    EXPECT_TRUE(isTold);
    EXPECT_EQ(left(), 1u);
    EXPECT_FALSE(isShown("Button_tuichu"));
}
