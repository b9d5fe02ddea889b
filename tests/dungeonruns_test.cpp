// Runs through the dungeons of the practice server, with the whole client.
#include "chapter.pb.h"
#include "core/config/BossConfig.h"
#include "core/config/DungConfig.h"
#include "core/config/GameConfig.h"
#include "core/scene/Services.h"
#include "core/system/GetConfig.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/world/DungController.h"
#include "ctrl/world/SceneController.h"
#include "practice/People.h"
#include "practice/RoleRecord.h"
#include "practice/world/Dungeons.h"
#include "practice/world/Land.h"
#include "task.pb.h"
#include "tests/Game.h"

using namespace GameConfig;

namespace {

// Sends the dungeon controller's requests to the practice server, lets time pass in run(), and
// compares what the client then holds with the server's records. A test enters at a chosen level,
// puts items, grades or spent runs straight into the server's state, and then goes in, fights and
// leaves through the shared helpers. Two flags must be kept apart: _isInDung turns false once a
// run is decided, while isInDungeon() stays true until the role has left. The fighting loops stop
// at the first.
struct PlayedDungeons : testing::Test, Game {
    void enter(int lev) {  // and has not passed the dungeons of lower levels, as such a role has
        Game::enter(lev);
        // Starts without grades, so that a grade of 1 found later comes from the run itself or
        // from a keepGrade() in the test.
        player().state<msg::KeptDungeons>().Clear();
    }
    DungController& dungeons() { return DungController::getInstance(); }
    int map() const { return SceneController::getInstance().sceneBid; }
    // Floor comes before npc here, but c11100 takes the npc first. The five seconds leave time for
    // the answer and the new map, so callers can check either at once.
    void go(int bid, int floor = 1, int npc = 0) {
        dungeons().c11100(bid, npc, floor);
        run(5);
    }
    // All that stands there falls.
    void strikeAll() {
        Land& land = Land::of(player());
        // Each beast is hurt by as much as its look shows in hp, with the player as the one who
        // struck.
        for (Land::Beast* beast : land.beastsNear(placeOf(player()).cell, 1000)) land.hurt(*beast, beast->look.hp(), &player());
    }
    // To the end of the run, or so many seconds.
    void fight(int seconds = 60) {
        // Strikes once a second, so beasts that appear in between fall in the next round. Running
        // out of seconds isn't reported here, which is why the tests check isPass or the grade
        // afterwards.
        for (int i = 0; i < seconds && dungeons()._isInDung; ++i) strikeAll(), run(1);
    }
    void leave() {
        dungeons().c11101();
        run(3);
    }
};

}  // namespace

TEST_F(PlayedDungeons, AreFoughtByThemselvesAndLeftForWhereTheRoleCameFrom) {
    enter(120);
    const int home = map();
    dungeons().c11100(21100);
    // Short enough that the second request, sent by go(), still counts as part of the same tap.
    run(0.15);
    go(21100);
    EXPECT_EQ(requests<msg::c11100>().size(), 1u) << "a double tap enters once";
    EXPECT_EQ(map(), 30550);
    ASSERT_TRUE(dungeons()._isInDung);
    // Time passes without strikeAll(), unlike in fight(), so the role has to win by its own
    // hang-up battle within 120 seconds.
    for (int i = 0; i < 120 && dungeons()._isInDung; ++i) run(1);
    EXPECT_FALSE(dungeons()._isInDung);
    EXPECT_TRUE(dungeons().isPass) << "the automatic battle suffices";
    EXPECT_EQ(Dungeons::gradeOf(player(), 21100), 1);
    leave();
    EXPECT_EQ(map(), home);
    EXPECT_FALSE(dungeons().isInDungeon());
    // The grade above was read from the server; this one is the client's own copy, which must have
    // caught up after leaving.
    EXPECT_EQ(dungeons().starOf(21100), 1);
}

TEST_F(PlayedDungeons, OfEveryKindCanBeEntered) {
    enter(120);
    record().setLev(RoleMaxLev);
    record().base().set_vip_lv(1);
    // Goes through the real table, so a newly added row is tried as well. Winning isn't asked for,
    // just entering and getting out again.
    for (const auto& [key, row] : GetConfig("dungeon").entries()) {
        SCOPED_TRACE(row["name"].text());
        const int bid = row["bid"].toInt();
        if (row["type"].toInt() == DungeonType::marry) continue;  // only for two
        // Rows of one type share the day's runs, so without clearing them a later row would be
        // refused because of an earlier one.
        player().today<msg::KeptDungeonDay>().Clear();
        player().state<msg::s11161>().Clear();
        // Meets the row's own conditions first: a grade for the dungeon that must come before, and
        // the entry cost as a pair of item and number.
        if (row["preBid"].toInt()) Dungeons::keepGrade(player(), row["preBid"].toInt(), 1);
        if (const Value& cost = row["enterCost"]; !cost.empty()) record().addItem(cost.at(0).toInt(), cost.at(1).toInt());
        go(bid, 1, 40001);
        ASSERT_EQ(dungeons().curDungInfo.bid, bid) << toast();
        // At most 12 rounds of two seconds. The role then leaves even if the run is still going
        // on.
        for (int i = 0; i < 12 && dungeons()._isInDung; ++i) strikeAll(), run(2);
        dungeons().c11101();
        run(2);
        ASSERT_FALSE(dungeons().isInDungeon());
    }
}

TEST_F(PlayedDungeons, AreRefusedWithTheReason) {
    enter(100);
    // Calls the server's enter() directly, past the client's own checks, so the text comes from
    // the server. A refused role must not have been put into a copy of a map.
    const auto refusal = [this](int bid, int floor = 1) {
        Dungeons::enter({&player()}, {}, bid, floor);
        run();
        EXPECT_FALSE(placeOf(player()).copy);
        return toast();
    };
    EXPECT_EQ(refusal(21005), "等级达到350级方可进入");
    EXPECT_EQ(refusal(20100), "蛛丝令牌不足");
    EXPECT_EQ(refusal(22000, 3), "请先通关前一层");
    EXPECT_EQ(refusal(24000), "该副本尚未开启") << "without a boss";
    EXPECT_EQ(refusal(12345), "该副本尚未开启");
    record().setLev(130);
    EXPECT_EQ(refusal(21401), "需先以S级评价通关清静经");
    // Spends both runs through 21100 and then asks for 21101, which is refused although it was
    // never entered.
    Dungeons::useRuns(player(), 21100, 2);
    EXPECT_EQ(refusal(21101), "今日次数已用完") << "all of a type share them";
}

TEST_F(PlayedDungeons, FailWhenTheTimeIsOverAndAreOpenAgainTheNextDay) {
    enter(100);
    // One of the two runs is spent beforehand and go() takes the other, so the zero below shows
    // that a lost run counts too.
    Dungeons::useRuns(player(), 21100, 1);
    go(21101);
    // Without this the role would fight by itself and might win before the time is over.
    AutoBattle::get()->stopHangUp("");
    run(301);
    EXPECT_FALSE(dungeons()._isInDung);
    EXPECT_FALSE(dungeons().isPass);
    EXPECT_EQ(Dungeons::gradeOf(player(), 21101), 0);
    EXPECT_EQ(Dungeons::runsOf(player(), 21101).left, 0);
    constexpr int64_t kMidnight = 1'530'028'800;  // in the tests' zone
    // Steps to one second past midnight, whatever the clock shows before it. The role is still
    // inside the lost dungeon then, and leaves afterwards.
    practice.step(static_cast<double>(kMidnight - practice.time()) + 1);
    EXPECT_EQ(Dungeons::runsOf(player(), 21101).left, 2);
    leave();
    EXPECT_FALSE(dungeons().isInDungeon());
}

TEST_F(PlayedDungeons, LeadFromFloorToFloor) {
    enter(150);
    record().addItem(30501, 1);
    go(20100);  // the player asks for the next
    for (int floor = 1; floor <= 3; ++floor) {
        ASSERT_EQ(dungeons().curDungInfo.floor, floor);
        fight();
        ASSERT_TRUE(dungeons().isPass);
        // Asks for the next floor from inside the dungeon, without leaving. After the third floor
        // there is nothing more to ask for.
        if (floor < 3) go(20100, floor + 1);
    }
    EXPECT_EQ(record().itemNum(30501), 0) << "one entry";
    leave();

    go(22000);  // floors that are dungeons of their own
    fight();
    go(22000, 2);
    // Floor 2 was asked for under 22000, but the run goes by the floor's own number, 22000 + 2 - 1
    // = 22001.
    EXPECT_EQ(dungeons().curDungInfo.bid, 22001);
    fight();
    leave();
    dungeons().c11163();
    run();
    EXPECT_EQ(dungeons().mysteryFloor, 2);
    EXPECT_GT(RoleController::getInstance().roleAssetsVo.virtual_soul, 0) << "for soul casting";

    for (const bool chooses : {true, false}) {  // they follow by themselves
        int64_t won = 0;
        // Counts the pieces of item 22616 in a list of drops and passes over other items.
        const auto first = [](const auto& items) {
            int64_t num = 0;
            for (const msg::DungeonItem& item : items) num += item.item_bid() == 22616 ? item.num() : 0;
            return num;
        };
        Owner watch;
        // Takes the final drops less those the client already knew of, which leaves what was added
        // at the end. The watch is declared after won, so it is destroyed before the variable its
        // callback writes to.
        EventManager::onMessage<msg::s11103>(watch, [&](const msg::s11103& d) { won = first(d.drop()) - first(dungeons()._dropItems); });
        go(20050);
        for (int i = 0; i < 20 && !isShown("Button_XuanZe"); ++i) strikeAll(), run(1);
        const int64_t had = record().itemNum(22617);
        // Sends the same choice twice when choosing. The bool then counts as 1 or 0 in the check,
        // so a second reward would show up as had + 2.
        for (int i = 0; i < 2 && chooses; ++i) dungeons().c11166(22617);
        run(0.1);
        EXPECT_EQ(record().itemNum(22617), had + chooses) << "a reward is chosen once";
        // A single fight() covers the remaining floors, since no request for the next one is
        // needed here.
        fight();
        EXPECT_EQ(dungeons().curDungInfo.floor, 3);
        // Three floors offer a reward each. With 22617 chosen on the first, two floors fall back
        // to 22616; with no choice, three do.
        EXPECT_EQ(won, chooses ? 2 : 3) << "whoever hasn't chosen gets the first one";
        leave();
    }
}

TEST_F(PlayedDungeons, TheMysteryEndsWhereTheRoleIsTooYoung) {
    enter(100);
    const auto levelOf = [](int floor) { return DungConfig::getDataByBid(22000 + floor - 1)["lev"].toInt(); };
    // Finds the highest floor open at level 100 from the table itself, so changed levels don't
    // break the test. It needs a later floor that asks for more than 100.
    int last = 1;
    while (levelOf(last + 1) <= 100) ++last;
    // Records the floors below as passed, since a floor is refused before the one ahead of it is
    // done.
    player().state<msg::KeptDungeons>().set_mystery_floor(last - 1);
    go(22000 + last - 1);
    fight();
    run(2);
    EXPECT_FALSE(isShown("ButtonContinue"));
    go(22000 + last, last + 1);
    EXPECT_EQ(toast(), fmt::format("等级达到{}级方可进入", levelOf(last + 1)));
    leave();
    record().addItem(30505, 1);
    // Sweeps with the number of a floor that the role may not enter yet, and the run must be
    // counted all the same.
    dungeons().c11138(22000 + last);  // the client stands before the next floor
    run();
    EXPECT_EQ(Dungeons::runsOf(player(), 22000).left, 0) << toast();
}

TEST_F(PlayedDungeons, OutlastALostConnection) {
    enter(150);
    record().addItem(30501, 1);
    dungeons().c11100(20100);
    run(1);
    // The first cut comes in the middle of a run, which must go on with its goal shown. The second
    // comes after the floor is won, when the end screen has to return with a working button.
    practice.cut();
    run(5);
    EXPECT_EQ(map(), 30200);
    EXPECT_EQ(text("Text_Hang1"), "通关目标");
    ASSERT_TRUE(dungeons()._isInDung);
    fight();
    run(2);
    practice.cut();
    run(10);
    tap("ButtonContinue");  // where it was over, its end is shown again
    run(5);
    EXPECT_EQ(dungeons().curDungInfo.floor, 2);
    EXPECT_TRUE(dungeons()._isInDung);
}

TEST_F(PlayedDungeons, KeepTheChoiceOfARewardForWhoComesBack) {
    enter(150);
    go(20050);
    for (int i = 0; i < 20 && !isShown("Button_XuanZe"); ++i) strikeAll(), run(1);
    comeBack(5);
    run(3);
    // Counted after coming back, so the one item gained below comes from the tap and not from the
    // time away.
    const int64_t had = record().itemNum(22616);
    tap("Button_XuanZe");
    run();
    EXPECT_EQ(record().itemNum(22616), had + 1);
    EXPECT_FALSE(isShown("Button_XuanZe"));
}

TEST_F(PlayedDungeons, WaitForWhoComesBackInTime) {
    enter(120);
    const int home = map();
    go(21100);
    // A minute away keeps the run. The 86,400 seconds further down are a whole day, after which
    // the role stands on its home map again.
    comeBack(60);
    run(2);
    EXPECT_EQ(dungeons().curDungInfo.bid, 21100);
    ASSERT_TRUE(dungeons()._isInDung);
    fight();
    EXPECT_EQ(Dungeons::gradeOf(player(), 21100), 1);
    leave();
    go(21100);
    comeBack(86'400);
    run(2);
    EXPECT_EQ(map(), home);
    EXPECT_FALSE(dungeons().isInDungeon());
}

TEST_F(PlayedDungeons, TellTheirGoalOnANewMapToo) {
    enter(120);
    go(21100);
    EventManager::dispatch(EVENT_SCENE_MODE_CHANGE, {.mode = SceneMode::dungeon, .lastMode = SceneMode::normal});  // later than the run
    run();
    EXPECT_EQ(text("Text_Hang1"), "通关目标");
}

TEST_F(PlayedDungeons, AreSweptBoughtAndMerged) {
    enter(200);
    record().addItem(30505, 5);
    // The client knows no runs of a type until the server has told them, and left() below
    // dereferences that answer without a check.
    dungeons().c11130(DungeonType::pet);
    dungeons().c11138(21100);
    run(0.5);
    EXPECT_EQ(toast(), "尚未通关该副本");
    Dungeons::keepGrade(player(), 21100, 1);
    const int64_t food = record().itemNum(23050);
    const auto left = [this] { return dungeons().runsOf(DungeonRuns::OfType, DungeonType::pet)->left; };
    const int before = left();
    dungeons().c11138(21100);
    run();
    EXPECT_EQ(record().itemNum(23050), food + 3);
    EXPECT_EQ(left(), before - 1);
    const int64_t gold = record().asset(2);
    dungeons().buy(DungeonRuns::OfType, DungeonType::pet);
    run();
    EXPECT_EQ(left(), before);
    EXPECT_LT(record().asset(2), gold);
    // Buying already changed the client's count. Asking again replaces it with the server's, and
    // the two must agree.
    dungeons().c11130(DungeonType::pet);
    run();
    EXPECT_EQ(left(), before) << "so does the server count";
    dungeons().buy(DungeonRuns::OfType, DungeonType::pet);
    run();
    EXPECT_EQ(toast(), "今日可购买的次数已用完");

    dungeons().c11167(DungeonType::demon, 1, 1);
    run();
    EXPECT_EQ(dungeons().getDungMerge(DungeonType::demon), 0) << "too young";
    record().setLev(450);
    // The same request as before, now at level 450. The value 1 stands for one run on top of the
    // usual one, hence the cost of 2 tickets.
    dungeons().c11167(DungeonType::demon, 1, 1);
    record().addItem(30500, 2);
    const int64_t tickets = record().itemNum(30500);
    go(20000);
    EXPECT_EQ(dungeons().curDungInfo.cost_cnt, 2);
    EXPECT_EQ(record().itemNum(30500), tickets - 2);
    // Merging is cut down to what is left: with 1 run remaining it becomes 0, with 2 it stays
    // possible at 1.
    EXPECT_EQ(dungeons().getDungMerge(DungeonType::demon), std::max(Dungeons::runsOf(player(), 20000).left - 1, 0))
        << "no more than are left";
    const auto buffs = RoleController::getInstance().roleOtherVo.buffs.size();
    const int64_t copper = record().asset(5);
    dungeons().c11152(0);
    run();
    EXPECT_EQ(toast(), "鼓舞成功");
    EXPECT_EQ(record().asset(5), copper - 2 * 2000) << "for two runs";
    EXPECT_EQ(RoleController::getInstance().roleOtherVo.buffs.size(), buffs + 1);
    EXPECT_EQ(Dungeons::inspired(player()), 10);
    run(180);
    EXPECT_TRUE(dungeons().isPass) << "its time is its end";
    dungeons().c11152(0);
    run();
    EXPECT_EQ(toast(), "此处无法鼓舞");
    leave();
    EXPECT_EQ(RoleController::getInstance().roleOtherVo.buffs.size(), buffs);
    // Asks the server directly, so that its cooldown refuses and not a check of the client.
    Dungeons::enter({&player()}, {}, 20000);
    run();
    EXPECT_EQ(toast(), "副本冷却中，请稍后再来");
    dungeons().c11161(20000, 1);
    run();
    // The stored time is when the cooldown ends, so one that isn't in the future means the dungeon
    // is open again.
    EXPECT_LE(dungeons().dungCDTbl[20000], practice.time());
}

TEST_F(PlayedDungeons, AreHeldWithTowers) {
    enter(340);
    go(20200);
    // With the role idle, beasts that fall in the next 20 seconds fall to the towers.
    AutoBattle::get()->stopHangUp("");
    const auto& places = Land::of(player()).map().elems;
    ASSERT_EQ(places.size(), 3u);
    for (const MapPlace& place : places) dungeons().c11165(DungController::PlaceTower, 47001, static_cast<int>(place.aId));
    dungeons().c11165(DungController::NextWave);
    run(2);
    const auto beasts = [this] { return Land::of(player()).beastsNear(placeOf(player()).cell, 1000); };
    EXPECT_EQ(beasts().size(), 6u) << "at once";
    run(20);
    EXPECT_LT(beasts().size(), 6u) << "the towers strike";
    // Taken right before the summons, so that the beast added by the boss can be told from those
    // of the wave.
    const size_t now = beasts().size();
    dungeons().c11165(DungController::SummonBoss);
    run();
    EXPECT_EQ(beasts().size(), now + 1);
    fight(200);
    EXPECT_TRUE(dungeons().isPass);
}

TEST_F(PlayedDungeons, AreWonByATeam) {
    enter(130);
    Dungeons::enter({&player()}, {somebody(7, 140), somebody(8, 140)}, 21000);
    run(5);
    // The player stands still for the whole run, so the two companions have to win it.
    AutoBattle::get()->stopHangUp("");
    run(30);
    EXPECT_EQ(text("Text_Hang3"), "组队经验加成：20%");
    run(210);
    EXPECT_FALSE(dungeons()._isInDung);
    EXPECT_TRUE(dungeons().isPass) << "without the player's help";
}

TEST_F(PlayedDungeons, HoldTheBossesOfChapters) {
    enter(70);
    // Looks for chapter 1005 across the pages and gives 0 if none of them lists it.
    const auto status = [this] {
        for (const msg::ChapterPage& page : player().state<msg::s10654>().page())
            for (const msg::Chapter& chapter : page.list())
                if (chapter.index() == 1005) return chapter.status();
        return 0;
    };
    EXPECT_EQ(status(), ChapterStatus::Doing);
    record().setLev(85);
    auto& quests = player().state<msg::KeptTasks>();
    // Leaves no open task and marks the last one as done, which together with level 85 moves the
    // chapter on to its boss.
    quests.clear_tasks();
    quests.add_done(10048);  // the chapter's last
    run(3);
    EXPECT_EQ(status(), ChapterStatus::Boss);
    go(10006);
    fight();
    run(3);
    EXPECT_EQ(status(), ChapterStatus::Done);
}

TEST_F(PlayedDungeons, AreWonWhenTheDaysKillsOfBossesAreUsedUp) {
    constexpr int kOrchard = 10007;
    enter(135);
    // Uses up the day's kills of world bosses in advance. The boss in the dungeon must still count
    // as beaten.
    player().timesToday("worldBoss") = BossConfig::getMisc()["maxTired"].toInt();
    go(kOrchard);
    fight();
    EXPECT_EQ(Dungeons::gradeOf(player(), kOrchard), 1);
}

TEST_F(PlayedDungeons, WithoutAnEndSuitTheRolesLevel) {
    constexpr int kAbyss = 20000;
    enter(250);
    go(kAbyss);
    ASSERT_TRUE(dungeons()._isInDung);
    // The beast's level must equal the role's 250, so it can't be a fixed one from a table.
    EXPECT_EQ(Land::of(player()).beastNear(placeOf(player()).cell, 1000)->look.lev(), 250);
}
