// The activities of each day: when each can be done, what they bring, and what can be had back the day after.
#include <gmock/gmock.h>

#include "core/config/GameConfig.h"
#include "core/config/Hooks.h"
#include "core/pop/IconMenu.h"
#include "core/system/GlobalManager.h"
#include "ctrl/events/ActivityController.h"
#include "ctrl/events/DailyController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/start/NewTipsManager.h"
#include "ctrl/world/SceneController.h"
#include "engine/base/Clock.h"
#include "practice/RoleRecord.h"
#include "practice/events/Daily.h"
#include "tests/Game.h"
#include "tests/LostAnswer.h"

using namespace GameConfig;
using testing::ElementsAre;

namespace {

struct DailyActs : testing::Test, Game {
    DailyActs() {
        // Must be set before enter(), which asks for the running activities. With none running at
        // login, no tip is left over to disturb the tests.
        practice.answerOnce("c10910", "s10910 {}");
        enter(100);
        run(1);
        // From here on the game takes the server's age from the member day, so a test changes it
        // by a plain assignment.
        Hooks::openServerDays.provide(*this, [this] { return day; });
    }
    DailyController& daily() { return DailyController::getInstance(); }
    // One message with all running activities, each ending ten minutes from now.
    void schedule(std::initializer_list<int> running) {
        std::string all = "s10910 { type: 1";
        for (int id : running) all += fmt::format(" list {{ id: {} status: 3 end_time: {} }}", id, GM::getCurServerTime() + 600);
        push(all + " }");
    }
    static bool hasTip(int activity) { return NewTipsManager::getInstance().isTipsOpen(5, activity); }
    int day = 10;
};

}  // namespace

TEST_F(DailyActs, HaveTheirHoursAndDays) {  // it is Tuesday, 16:00
    using enum DailyController::State;
    // A row that is open every day, with more put at its end. Where a case repeats a key such as
    // week or lev, the later value has to win over the one given here.
    const auto row = [](const char* more) {
        return fmt::format(R"({{"lev": 50, "times": 1, "openBegin": 1, "openEnd": 999, "week": [1, 2, 3, 4, 5, 6, 7], {}}})", more);
    };
    const struct {
        const char* row;
        int day;
        DailyController::State state;
        // The start expected from nextStart(), empty where none is left today. Of 21:00 and 20:05
        // the earlier counts, although the table lists it last.
        const char* next = "";
    } cases[] = {
        {R"("openTime": [[[15, 59], [16, 30]]])", 10, Open},
        {R"("openTime": [[[15, 0], [16, 0]]])", 10, Over},  // the end is no longer in it
        {R"("openTime": [[[12, 0], [13, 0]], [[21, 0], [22, 0]], [[20, 5], [20, 30]]])", 10, Later, "20:05"},
        {R"("openTime": [])", 10, Over},
        {R"("week": [2, 4], "openTime": [[[15, 0], [17, 0]]])", 10, OtherDay},
        {R"("openDay": 3, "openTime": [[[15, 0], [17, 0]]])", 2, OtherDay},
        {R"("openDay": 3, "week": [2], "openTime": [[[15, 0], [17, 0]]])", 3, Open},  // the server's third day, whatever the weekday
        {R"("openDay": 3, "week": [2], "openTime": [[[15, 0], [17, 0]]])", 4, OtherDay},
        {R"("lev": 101, "openTime": [[[15, 0], [17, 0]]])", 10, Locked},
        {R"("maxLev": 99, "openTime": [[[15, 0], [17, 0]]])", 10, Locked},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.row);
        day = one.day;
        table("activityHelp", fmt::format(R"({{"helper": {{"1000": {}}}}})", row(one.row)));
        EXPECT_EQ(daily().stateOf(1000), one.state);
        EXPECT_EQ(DailyController::nextStart(1000), one.next);
    }
    // By this row alone nothing would be open, for it has no weekdays and no hours. All three ids
    // share it, so their different states come from the server's list and from rules tied to the
    // id.
    table("activityHelp",
        fmt::format(R"({{"helper": {{"1000": {0}, "1005": {0}, "1010": {0}}}}})", row(R"("activityId": 201, "week": [], "openTime": [])")));
    schedule({ActivityIconId::icefire});
    EXPECT_EQ(daily().stateOf(1000), Open);  // the server decides
    EXPECT_EQ(daily().stateOf(1005), Locked);  // without a guild
    day = 3;
    EXPECT_EQ(daily().stateOf(1010), OtherDay);
    EXPECT_FALSE(daily().isActOpen(ActivityIconId::kingWorship));
}

TEST_F(DailyActs, BringPointsAndRewardsForThem) {
    open(322);
    EXPECT_EQ(text("Text_CiShu"), "次数：0/20");
    for (int i = 0; i < 10; ++i) Daily::done(player(), Daily::Bounty);
    run(0.5);
    EXPECT_EQ(text("Text_CiShu"), "次数：10/20");
    EXPECT_EQ(text("Text_huoyuedu"), "10");
    const auto copper = [this] { return record().asset(5); };
    const int64_t before = copper();
    // Ten points are not enough for the reward at 20. The refusal must leave the reward at 10
    // still to be had.
    daily().c13632(20);
    run();
    EXPECT_EQ(toast(), "活跃度不足");
    daily().c13632(10);
    run(0.5);
    EXPECT_THAT(daily()._actGetReward, ElementsAre(10));
    EXPECT_TRUE(isShown("Image_LingQu"));
    daily().c13632(10);
    run();
    EXPECT_EQ(toast(), "奖励已领取");
    // Compared after both claims, so it also proves that the second one paid nothing.
    EXPECT_EQ(copper(), before + 200'000);
    EXPECT_FALSE(isShown("Image_ZhiYin"));
    UIManager::closeAllRunningUILayer();
    UIManager::loadUILayer(322, Tag{1}, 10);  // points at that activity
    EXPECT_TRUE(isShown("Image_ZhiYin"));
}

TEST_F(DailyActs, BeginAnewAtMidnightAndCanBeRetrieved) {
    for (int i = 0; i < 17; ++i) Daily::done(player(), Daily::Bounty);
    run();
    UIManager::loadUILayer(322);
    // Makes the seventeen bounties yesterday's for the server. The event then tells the client
    // that midnight has passed; both are needed, as each side keeps its own count.
    player().state<msg::KeptDaily>().set_day(practice.day() - 1);
    EventManager::dispatch(EVENT_IN_THE_SMALL_HOURS_24);
    run(0.5);
    EXPECT_EQ(text("Text_CiShu"), "次数：0/20");  // the list was open all the time
    // 20 - 17 = 3 were left undone.
    EXPECT_EQ(daily()._expBackList.at(1).cnt(), 3);
    EXPECT_FALSE(daily()._expBackList.contains(3));  // the role is too young for the trial

    EXPECT_TRUE(NewTipsManager::getInstance().isTipsOpen(2));
    // Stands for the player closing the tip, which later news about the same list must not bring
    // back.
    NewTipsManager::getInstance().removeTips(2);

    const auto gold = [this] { return record().asset(MoneyCodeMap("gold")); };
    const int64_t before = gold();
    daily().c12556(1, DailyController::ForGold, 4);  // more than there are
    run();
    EXPECT_EQ(gold(), before);
    // Two are bought at 6 gold each, and the client has to learn of it although the answer is
    // lost.
    loseAnswer(*this, [this] { daily().c12556(1, DailyController::ForGold, 2); });
    EXPECT_EQ(gold(), before - 12);
    EXPECT_EQ(daily()._expBackList.at(1).cnt(), 1);
    EXPECT_FALSE(NewTipsManager::getInstance().isTipsOpen(2)) << "the player has closed it";
    EXPECT_TRUE(daily().hasRedPoint(DailyController::Back));
    daily().c12557(DailyController::ForGold);
    run();
    EXPECT_FALSE(daily().hasRedPoint(DailyController::Back));
    EXPECT_FALSE(NewTipsManager::getInstance().isTipsOpen(2));
    // A new list replaces the old one as a whole; entries it does not name are gone.
    push("s12555 { list { id: 2 cnt: 1 } }");  // the next day
    EXPECT_FALSE(daily()._expBackList.contains(1));
}

TEST_F(DailyActs, TellOneAfterTheOtherThatTheyHaveBegun) {
    table("activityIcon", R"({"132": {"show": 1, "helpId": 1}, "113": {"show": 1, "helpId": 2}, "111": {"show": 1, "helpId": 4}})");
    table("activityHelp", R"({"helper": {
        "1": {"name": "灯谜", "lev": 30, "times": 2, "activityId": 132, "link": [{"layerId": 513, "tab": []}]},
        "2": {"name": "讨伐", "lev": 30, "times": 2, "activityId": 113, "npcBid": 10020},
        "4": {"name": "做完", "lev": 30, "times": 2, "activityId": 111, "npcBid": 10020}}})");
    // Two of two times are done. This has to arrive before the schedule, because the tips are
    // decided when that comes.
    push("s13631 { list { id: 4 proc: 2 } }");
    schedule({132, 113, 111});
    run();
    EXPECT_TRUE(hasTip(132) && hasTip(113));
    EXPECT_FALSE(hasTip(111));  // done for today
    EXPECT_EQ(text("Text_Title"), "灯谜");
    tap("Button_Yes");
    run(1);
    EXPECT_TRUE(UIManager::getRunningUILayer(513));
    // The second notice waits until the window opened by the first is closed.
    UIManager::closeAllRunningUILayer();
    run(0.5);
    EXPECT_EQ(text("Text_Title"), "讨伐");
    // The mode is set before the event, so that listeners already find the new one. Entering such
    // a scene takes the open tip back.
    SceneController::getInstance().sceneMode = SceneMode::icefire;
    EventManager::dispatch(EVENT_SCENE_MODE_CHANGE, {SceneMode::icefire, SceneMode::normal});
    EXPECT_FALSE(hasTip(113));
}

TEST(DailyActivities, ThatRunAtTheLoginAreOfferedUnlessTheyAreDone) {
    for (const int done : {0, 5}) {
        // A new game for each pass, because both answers must be in place before the login and no
        // tip may remain from the pass before.
        Game game;
        game.practice.answerOnce(
            "c10910", fmt::format("s10910 {{ list {{ id: 132 status: 3 end_time: {} }} }}", game.practice.time() + 600));
        game.practice.answerOnce("c13630", fmt::format("s13630 {{ list {{ id: 1011 proc: {} }} }}", done));
        game.enter(100);
        game.run(1);
        EXPECT_EQ(NewTipsManager::getInstance().isTipsOpen(5, 132), done == 0);
    }
}
