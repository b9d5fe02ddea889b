// The welfare window with its pages, the next level gift, the scriptures, and the days since the server's opening.
#include "core/config/Hooks.h"
#include "core/pop/IconMenu.h"
#include "core/system/EventManager.h"
#include "core/system/GlobalManager.h"
#include "ctrl/events/WelfareController.h"
#include "ctrl/role/RoleController.h"
#include "practice/RoleRecord.h"
#include "practice/events/Payments.h"
#include "practice/events/Welfare.h"
#include "tests/Game.h"

namespace {

// Plays the welfare and scripture windows in a running game: the tests open a window by its
// number, tap controls by name, let time pass with run() and then compare what the page shows,
// what WelfareController holds and what the role's record has gained. Answers reach the controller
// in two ways. push() and send() hand it a message made up by the test, while changes to
// player().state show once the controller asks for them with one of its requests. Either way a
// run() has to follow before the outcome can be checked.
constexpr int kWelfare = 46, kScriptures = 387;
// Numbered from 1, since the value goes to open() as the Tag that picks the page: Prayers is 3,
// Contact 5.
enum Tab { Signs = 1, Gifts, Prayers, Codes, Contact };

struct Welfare : testing::Test, Game {
    Welfare() { enter(100); }
    // Reads the role's record and not the page, so a gift counts when it has really been booked.
    int64_t held(int bid) { return record().itemNum(bid); }
    WelfareController& welfare = WelfareController::getInstance();
};

TEST_F(Welfare, TheDaysSinceTheOpeningCountOnAtMidnight) {
    EXPECT_EQ(Hooks::openServerDays(), 1);
    int told = 0;
    EventManager::on(*this, EVENT_OPEN_SERVER_DAY, [&told] { ++told; });
    push("s12583 { num: 5 }");
    run();
    EXPECT_EQ(Hooks::openServerDays(), 5);
    EXPECT_EQ(told, 1);

    // Fetched and dropped, so that the counts after midnight hold nothing that was sent while
    // entering the game.
    requests<msg::c12583>(), requests<msg::c12500>(), requests<msg::c12526>();
    EventManager::dispatch(EVENT_IN_THE_SMALL_HOURS_24);
    run();
    EXPECT_EQ(requests<msg::c12583>().size(), 1u);
    EXPECT_EQ(requests<msg::c12500>().size(), 1u);
    EXPECT_EQ(requests<msg::c12526>().size(), 1u);
}

TEST_F(Welfare, EachDayIsSignedOnceAndManyBringMore) {
    open(kWelfare, Tag{Signs});
    EXPECT_EQ(welfare.redPointInfo(WelfareController::SignIn), 1);
    shown("Button_QianDao").tap();
    // Comes before any run(), so the first tap has had no answer yet and the button must hold back
    // the second by itself.
    tap("Button_QianDao");
    run();
    EXPECT_EQ(requests<msg::c12501>().size(), 1u) << "for a double tap";
    EXPECT_EQ(text("Text_LeiJi"), "累计签到1天");
    EXPECT_EQ(shown<Button>("Button_QianDao").title(), "已签到");
    EXPECT_TRUE(isShown("Image_YiQian"));
    EXPECT_EQ(welfare.redPointInfo(WelfareController::SignIn), 0);
    // Goes round the button, which is spent by now, to see that the request itself is refused too.
    welfare.c12501(WelfareController::Sign, 1);
    run();
    EXPECT_EQ(toast(), "今日已签到");

    // Seven days signed and the gift for three already taken leave one gift to claim, the one for
    // seven.
    player().state<msg::s12500>().set_acc(7);
    player().state<msg::s12500>().add_take_list(3);
    welfare.c12500();
    run();
    EXPECT_EQ(welfare.redPointInfo(WelfareController::SignIn), 1);  // for seven days
    const int64_t before = held(34003);
    // Both requests leave before an answer comes; the item may still rise by 2 and not by 4.
    for (int times = 0; times < 2; ++times) welfare.c12501(WelfareController::Accumulated, 7);
    run();
    EXPECT_EQ(held(34003), before + 2) << "once";
    EXPECT_EQ(welfare.redPointInfo(WelfareController::SignIn), 0);

    push("s12500 {} s12500 { sign { day: 1 } acc: 3 acc_list { day: 3 } }");  // the first has no days and counts for nothing
    run();
    EXPECT_EQ(welfare.redPointInfo(WelfareController::SignIn), 2);  // a new round: what was claimed before is forgotten
}

TEST_F(Welfare, LevelGiftsAreDueWhileSomeAreLeft) {
    // The same count means different things by level: 200 is due up to 2999 taken and ends at
    // 3000, while 90 ends with the first one. Level 40 is not due even with none taken.
    const struct {
        int lev, times;
        bool isDue;
    } cases[] = {{200, 2999, true}, {200, 3000, false}, {90, 0, true}, {90, 1, false}, {40, 0, false}};
    for (const auto& [lev, times, isDue] : cases) {
        push(fmt::format("s12502 {{ list {{ lev: {} status: 1 times: {} }} }}", lev, times));
        run();
        EXPECT_EQ(welfare.isLevGiftDue(lev), isDue) << lev << " " << times;
    }
    // The lists pushed above have replaced the real one, so it is asked for again before the page
    // opens.
    welfare.c12502();
    run();
    open(kWelfare, Tag{Gifts});
    const int64_t before = held(21100);
    tap("Button_LingQu");  // for level 30
    run();
    EXPECT_EQ(held(21100), before + 5);
    EXPECT_EQ(welfare.levGiftStatus(30), WelfareController::Taken);
    welfare.c12503(30);
    run();
    EXPECT_EQ(held(21100), before + 5);
}

TEST_F(Welfare, TheMainScreenOffersTheNextLevelGift) {
    // The offer reaches from five levels below a gift to five above it. For 30 that is 25 to 35,
    // with 24 and 36 just outside; for 150 it ends at 155.
    const struct {
        int lev, gift;
        const char* text;
    } cases[] = {{24, 0, ""}, {25, 30, "再升5级"}, {30, 30, "可领取"}, {35, 30, "可领取"}, {36, 0, ""}, {155, 150, "可领取"}, {156, 0, ""}};
    for (const auto& [lev, gift, words] : cases) {
        // Sets the level on the client alone; the event is what makes the main screen look at it
        // again.
        RoleController::getInstance().roleBaseVo.lev = lev;
        EventManager::dispatch(EVENT_ROLE_LEVEL_UP, 1);
        EXPECT_EQ(welfare.nextLevGift()["lv"].toInt(), gift) << lev;
        EXPECT_EQ(isShown("Button_LiBao"), gift != 0) << lev;
        if (gift) { EXPECT_EQ(text("textTips"), words) << lev; }
    }
    // Level 152 lies within the reach of gift 150, so the button goes because of status 2 and not
    // because of the level.
    RoleController::getInstance().roleBaseVo.lev = 152;
    push("s12503 { Lev: 150 status: 2 }");
    run();
    EXPECT_FALSE(isShown("Button_LiBao"));
}

TEST_F(Welfare, APrayerIsFreeAgainAfterSomeHours) {
    open(kWelfare, Tag{Prayers});
    EXPECT_EQ(welfare.redPointInfo(WelfareController::Prayers), 1);
    const int64_t gold = RoleController::getInstance().roleAssetsVo.gold;
    tap("Button_QiYuan");
    run(.5);  // a double tap prays once
    EXPECT_EQ(RoleController::getInstance().roleAssetsVo.gold, gold);
    EXPECT_EQ(welfare.redPointInfo(WelfareController::Prayers), 0);
    tap("Button_QiYuan");
    run();
    EXPECT_EQ(RoleController::getInstance().roleAssetsVo.gold, gold - 10);

    // A copy of the present data with one time changed: free again in 3 seconds. After 1 second
    // nothing is due, after 4 it is.
    msg::s12526 soon = welfare.prayData;
    soon.set_coin_time(GM::getCurServerTime() + 3);
    player().send(soon);
    run(1);
    EXPECT_EQ(welfare.redPointInfo(WelfareController::Prayers), 0);
    run(3);
    EXPECT_EQ(welfare.redPointInfo(WelfareController::Prayers), 1);  // without a further word of the server
}

TEST_F(Welfare, ThePageTellsWhatAPrayerBringsByNow) {
    const int64_t before = welfare.prayData.coin();
    const int prayers = welfare.prayData.list(0).left();
    // Raised before the page opens, so the amount known from entering the game is out of date and
    // opening has to renew it.
    record().setLev(record().base().lev() + 20);
    open(kWelfare, Tag{Prayers});
    EXPECT_GT(welfare.prayData.coin(), before);
    receivePayment(player(), {.rmb = 648});
    run(0.5);
    EXPECT_GT(welfare.prayData.list(0).left(), prayers) << "VIP has more";
    // Taken anew after the payment, so that the last comparison measures the second rise in level
    // alone.
    const int64_t now = welfare.prayData.coin();
    record().setLev(record().base().lev() + 20);
    run(0.5);
    EXPECT_GT(welfare.prayData.coin(), now) << "while the page is open";
}

TEST_F(Welfare, TheWishGrowsWithTheLevel) {
    // Levels 0 and 1000 lie outside the range and bring nothing, and 1 to 79 share one amount. The
    // amounts do not rise throughout: 999 brings less than 530.
    const std::pair<int, int64_t> cases[] = {{0, 0}, {1, 1569007}, {79, 1569007}, {80, 2175659}, {300, 2955782024}, {320, 4963928945},
        {530, 49474459120}, {999, 43865924126}, {1000, 0}};
    for (const auto& [lev, exp] : cases) EXPECT_EQ(WelfareController::wishExp(lev), exp) << lev;
    for (int lev = 40; lev <= 600; lev += 20)
        EXPECT_LT(WelfareController::wishExp(lev), 2 * expOfLevel(lev)) << "one makes nobody rise far";
}

TEST_F(Welfare, ACodeBringsItsGiftOnce) {
    open(kWelfare, Tag{Codes});
    const int64_t before = held(22690);
    // Four tries raise the item by 2 once. The last repeats the code before it, and its refusal is
    // the toast checked below.
    for (const char* code : {"", "XIYOU", "XIYOU888", "XIYOU888"}) {
        shown<TextField>("Input_DuiHuanMa").setText(code);
        tap("Button_DuiHuan");
        run();
    }
    EXPECT_EQ(held(22690), before + 2);
    EXPECT_EQ(toast(), "该礼包已经领取过");
}

TEST_F(Welfare, TheContactIsShownAndThenCopied) {
    open(kWelfare, Tag{Contact});
    EXPECT_EQ(text("Text_2"), "显  示");
    tap("Button_DuiHuan");
    run(0.5);
    EXPECT_EQ(UIManager::getRunningUILayer("welfare.WelfareUI")->find<TextField>("TextField_ShuRu")->text(), "huaguoshan_yuanlao");
    EXPECT_EQ(text("Text_2"), "复  制");
}

TEST_F(Welfare, AScriptureIsDoneTaskByTask) {
    open(kScriptures, Tag{1});
    Scriptures::slain(player(), 30001);
    Scriptures::slain(player(), 30001);
    run();
    EXPECT_EQ(welfare.lookProList.at(101).proc(), 2);
    EXPECT_EQ(welfare.lookProList.at(102).proc(), 1);  // another one of the kind counts no more
    // Marks the five tasks as done on the player's side; the client learns of it through c10607.
    for (int id : {101, 102, 103, 104, 105}) entryOf(*player().state<msg::s10607>().mutable_list(), id).set_status(1);
    welfare.c10607();
    run();
    EXPECT_TRUE(welfare.lookClassReds.contains(1));
    // Four of five claimed: the button for the whole scripture has to stay hidden until the fifth.
    for (int id : {101, 102, 103, 104}) welfare.c10608(WelfareController::OfScripture, id);
    run();
    EXPECT_EQ(text("TextJinShuJinDu"), "(4/5)");
    EXPECT_FALSE(isShown("ButtonHuoDeJinShu"));
    welfare.c10608(WelfareController::OfScripture, 105);
    run();
    EXPECT_EQ(text("TextJinShuJinDu"), "(5/5)");
    tap("ButtonHuoDeJinShu");
    run();
    EXPECT_EQ(welfare.lookStates.at(1), WelfareController::Taken);
    EXPECT_FALSE(welfare.lookClassReds.contains(1));
    EXPECT_FALSE(Hooks::isGetAllLook());

    // Names classes 2 to 4 only. Class 1, taken above, must keep its state for the four to be
    // complete.
    push("s10607 { class_list { class_id: 2 state: 2 } class_list { class_id: 3 state: 2 } class_list { class_id: 4 state: 2 } }");
    run();
    EXPECT_TRUE(Hooks::isGetAllLook());
}

}  // namespace
