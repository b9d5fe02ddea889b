// The schedule of activities, their red dots and icons, and VIP.
#include <gmock/gmock.h>

#include "controls/ParticleNode.h"
#include "core/config/GameConfig.h"
#include "core/config/Hooks.h"
#include "core/pop/IconMenu.h"
#include "core/pop/MainUI.h"
#include "core/role/PayHooks.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "ctrl/events/ActivityController.h"
#include "ctrl/events/AllHappy.h"
#include "ctrl/events/DoubleDrops.h"
#include "ctrl/events/FavourableBuy.h"
#include "ctrl/events/FestivalBosses.h"
#include "ctrl/events/FestivalCloudShop.h"
#include "ctrl/events/FestivalLogin.h"
#include "ctrl/events/GoldenEggs.h"
#include "ctrl/events/LuckyTreasure.h"
#include "ctrl/events/PrayerDraw.h"
#include "ctrl/events/RechargeActController.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/role/VipController.h"
#include "ctrl/start/SetController.h"
#include "ctrl/world/SceneController.h"
#include "engine/base/Clock.h"
#include "practice/events/Payments.h"
#include "practice/role/Vip.h"
#include "practice/world/Land.h"
#include "tests/LostAnswer.h"
#include "vip.pb.h"

using namespace GameConfig;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Pushes schedules, activity states and VIP changes to the client and checks what it asks for,
// shows and marks in red. Activities starts with an empty schedule and adds single activities
// through schedule(), so the practice server's own turns don't interfere; the tests that need
// those turns use a plain Game instead. Vip lets the server change the role and reads the result
// from the controller and the open windows. As time decides much here, the tests move it on with
// run() and count in seconds of the server's time.
struct Activities : testing::Test, Game {
    Activities() {
        // This has to stand before enter(), or the question could be answered with the server's
        // own schedule.
        practice.answerOnce("c10910", "s10910 {}");  // the test's own schedule
        enter(120);
        run(1);
        push("s10920 {}");  // nothing was opened today
    }
    // Tells of one activity that starts now and ends the given seconds later; a negative number
    // gives an end that has already passed.
    void schedule(int id, int status, int64_t seconds, int type = 1) {
        push(fmt::format("s10910 {{ type: {} list {{ id: {} status: {} start_time: {} end_time: {} }} }}", type, id, status,
            GM::getCurServerTime(), GM::getCurServerTime() + seconds));
    }
    RechargeActController& acts() { return RechargeActController::getInstance(); }
    bool isRed(int tab) { return acts().redPointInfo[tab]; }
};

struct Vip : testing::Test, Game {
    Vip() {
        enter(60);
        run(1);
    }
    VipController& vip() { return VipController::getInstance(); }
    int shownLevel() { return RoleController::getInstance().roleBaseVo.vip_lv; }
    bool isOpen(const char* module) { return UIManager::getRunningUILayer(module); }
};

}  // namespace

TEST_F(Activities, AreAskedForWhileTheyHaveTimeLeft) {
    const ActivityController& all = ActivityController::getInstance();
    // Reading the requests also takes them out, so the next look finds only what was sent since.
    requests<msg::c12553>(), requests<msg::c13695>();  // those of the server's opening
    schedule(ActivityIconId::dailySeven, ActivityController::Announced, 5);
    EXPECT_EQ(all.getActivityState(ActivityIconId::dailySeven), ActivityController::Announced);
    EXPECT_EQ(all.getActivityTime(ActivityIconId::dailySeven), 5);
    EXPECT_THAT(requests<msg::c12553>(), ElementsAre(testing::Property(&msg::c12553::activity_type, ActivityIconId::dailySeven)));

    // Both dates come from the server's time, so this relies on the day at which the clock of the
    // tests starts; five seconds later it is still the same day.
    EXPECT_EQ(all.getActivityDateStr(ActivityIconId::dailySeven), "06月26日到06月26日");

    schedule(ActivityIconId::dailyLanternRiddle, ActivityController::Running, 30);  // the other stays
    EXPECT_EQ(requests<msg::c13636>().size() + requests<msg::c13640>().size(), 2u);
    EXPECT_THAT(requests<msg::c12553>(), IsEmpty());
    schedule(ActivityIconId::dailycloudShop, ActivityController::Running, 30);
    EXPECT_THAT(requests<msg::c13695>(), ElementsAre(testing::Property(&msg::c13695::type, FestivalCloudShop::kDailyCloudShop)));

    run(6);
    // An activity that is over but still listed counts on below zero, while one that is gone from
    // the schedule gives 0, as the empty s10910 shows further down.
    EXPECT_LT(all.getActivityTime(ActivityIconId::dailySeven), 0);
    schedule(ActivityIconId::dailySeven, 0, -10);
    EXPECT_THAT(requests<msg::c12553>(), IsEmpty());
    push("s10910 {}");
    EXPECT_EQ(all.getActivityTime(ActivityIconId::dailySeven), 0);
    EXPECT_EQ(all.getActivityDateStr(ActivityIconId::dailySeven), "");
}

TEST_F(Activities, LayAnEffectOverTheirMaps) {
    const int map = SceneController::getInstance().sceneBid;
    const auto effects = [map](const char* name) {
        return fmt::format("s12510 {{ activity_type: 133 list {{ map_bid: {} effect_id: '{}' }} }}", map, name);
    };
    // An effect is known by its z of 99 on the main UI; isAlive leaves out children that were
    // removed but are still in the list.
    const auto count = [] {
        return std::ranges::count_if(GetMainUI()->children(), [](const auto& child) { return child->isAlive() && child->z() == 99; });
    };
    const auto before = count();
    push(effects("petal"));
    EXPECT_EQ(count(), before);  // it does not run
    schedule(ActivityIconId::dailySceneEffect, ActivityController::Running, 60);
    push(effects("petal"));
    // The same effect told twice must not lie on the map twice, so the count goes up by one only.
    push(effects("petal"));
    EXPECT_EQ(count(), before + 1);
    // A refused name also takes away the effect that was there, hence the count of the beginning
    // and not one more.
    push(effects("../petal"));  // no name of a file
    EXPECT_EQ(count(), before);
    push(effects("petal"));
    push("s10910 {}");  // it has ended during a lost connection
    EXPECT_EQ(count(), before);
}

TEST_F(Activities, TheNextSevenDaysBeginWithoutTheClaimsOfTheLast) {
    schedule(ActivityIconId::dailySeven, ActivityController::Running, 5);
    push("s12553 { activity_type: 105 reward { day: 1 } list { day: 1 state: 2 } list { day: 2 state: 2 } }");
    // Six seconds outlast the five of the schedule, so what follows is a new round and not a
    // longer first one.
    run(6);
    schedule(ActivityIconId::dailySeven, ActivityController::Running, 60);
    push("s12553 { activity_type: 105 reward { day: 1 } list { day: 1 state: 1 } }");
    auto& days = FestivalLogin::getInstance().dailySeven.get;
    EXPECT_EQ(days[1], 1);
    // Day 2 was claimed in the first round and the new message doesn't mention it; it would still
    // be here if the new list were merely laid over the old one.
    EXPECT_FALSE(days.contains(2));
}

// This needs the server's own schedule, which the fixture Activities replaces with an empty one,
// so it sets up its own Game.
TEST(SceneEffect, EndsWithItsActivity) {
    Game game;
    game.enter(120);
    Land::enter(game.player(), 10401);
    const auto falls = [] {
        return std::ranges::any_of(GetMainUI()->children(),
            [](const auto& child) { return child->isAlive() && child->z() == 99 && dynamic_cast<ParticleNode*>(child.get()); });
    };
    game.run(70);
    EXPECT_TRUE(falls());
    game.run(9 * 60);
    EXPECT_FALSE(falls());
}

TEST_F(Activities, HaveRedDotsUntilTheyEnd) {
    schedule(ActivityIconId::dailyRechargeTotal, ActivityController::Running, 20);
    // With 500 paid the step of 300 can be claimed and that of 600 can't, so the dot stands for
    // the first alone and goes out with its claim.
    push("s12586 { class: 101 gold_acc: 500 reward { gold: 300 } reward { gold: 600 } }");
    EXPECT_TRUE(isRed(1));
    push("s12587 { code: 1 gold: 300 type: 101 }");
    EXPECT_FALSE(isRed(1));
    // This message brings a new sum but no rewards; the dot comes back only if the steps of the
    // first message were kept, as 600 now reaches the second.
    push("s12586 { class: 101 gold_acc: 600 type: 1 }");
    EXPECT_TRUE(isRed(1));
    // An answer without a code is a refusal: it must not mark the step as claimed, so the dot
    // stays.
    push("s12587 { msg: '尚未达到' gold: 600 type: 101 }");
    EXPECT_EQ(toast(), "尚未达到");
    EXPECT_TRUE(isRed(1));
    push("s12586 { class: 121 gold_acc: 0 reward { gold: 5 } }");  // of merged servers
    EXPECT_EQ(acts().dailyTotalList.size(), 2);
    schedule(ActivityIconId::dailyRechargeTotal, 0, -1);
    EXPECT_FALSE(isRed(1));

    schedule(ActivityIconId::dailyDropDouble, ActivityController::Running, 20);  // new every day
    EXPECT_TRUE(isRed(21));
    // The dot is for the first look of the day; c10920 notes that look, and the check has to be
    // made again to see it.
    SetController::getInstance().c10920(1, DailyRedIds::DailyDropDouble);
    DoubleDrops::getInstance().checkDropDoubleRed();
    EXPECT_FALSE(isRed(21));

    schedule(ActivityIconId::dailyExchange, ActivityController::Running, 20);
    constexpr int kBid = 20700;
    // The price is built from what the role holds: one more than that is too dear, exactly that is
    // enough.
    const int64_t held = RoleBagController::getInstance().getBagItemNumByBid(kBid);
    const auto offer = [](int64_t cost) {
        return fmt::format("s10572 {{ type: 119 data {{ id: 1 limit_num: 1 lv_max: 200 cost_list {{ bid: 20700 num: {} }} }} }}", cost);
    };
    push(offer(held + 1));
    EXPECT_FALSE(isRed(19));
    push(offer(held));
    EXPECT_TRUE(isRed(19));
    // The offer may be taken once, so the dot goes out after one exchange.
    push("s10573 { id: 1 type: 119 }");
    EXPECT_FALSE(isRed(19));
}

// Two claims may be on their way at once, and their answers do not say which they mean.
TEST_F(Activities, EggRewardsAreMarkedInTheOrderOfTheirClaims) {
    schedule(ActivityIconId::smashEgg, ActivityController::Running, 20);
    // Seven broken eggs reach the rewards for 3 and 5 but not the one for 9.
    push("s14140 { break_times: 7 egg_rewards { cnt: 3 } egg_rewards { cnt: 5 } egg_rewards { cnt: 9 } }");
    // The prepared answers are used in their order: the claim for 3 is refused and the one for 5
    // granted. So 3 can still be claimed (1), 5 is claimed (2) and 9 is out of reach (0).
    practice.answerOnce("c14145", "s14145 { msg: '背包已满' }");
    practice.answerOnce("c14145", "s14145 { code: 1 }");
    GoldenEggs::getInstance().c14145(3);
    GoldenEggs::getInstance().c14145(5);
    run();
    EXPECT_EQ(GoldenEggs::getInstance().checkRewardCellStatus(3), 1);
    EXPECT_EQ(GoldenEggs::getInstance().checkRewardCellStatus(5), 2);
    EXPECT_EQ(GoldenEggs::getInstance().checkRewardCellStatus(9), 0);

    // The claim for 9 loses its answer with the connection. If it were still waiting, the next
    // answer would be taken for it and the reward for 3 would stay unmarked.
    loseAnswer(*this, [] { GoldenEggs::getInstance().c14145(9); });
    practice.answerOnce("c14145", "s14145 { code: 1 }");
    GoldenEggs::getInstance().c14145(3);
    run();
    EXPECT_EQ(GoldenEggs::getInstance().checkRewardCellStatus(3), 2);
}

TEST_F(Activities, AnswersBeforeTheFirstStateChangeNothing) {
    // Each of these answers changes a state that the server has not told yet; none of them may
    // create one or fail for want of it.
    for (const char* early : {"s13662 { mon_bid: 1 }", "s13672 { code: 1 }", "s12514 { activity_type: 109 }",
             "s13676 { type: 111 point: 3 }", "s13677 { activity_type: 111 point: 3 }", "s13681 { shop_id: 1 num: 2 }",
             "s14101 { code: 1 }", "s14103 { code: 1 }", "s14145 { code: 1 }", "s12587 { code: 1 gold: 5 type: 103 }"})
        push(early);
    EXPECT_FALSE(FestivalBosses::getInstance()._festivalBoss || LuckyTreasure::getInstance()._luckyTreasure || acts().gift._rechargeReward ||
        AllHappy::getInstance()._allHappyInfo || FavourableBuy::getInstance()._favourableList || PrayerDraw::getInstance()._prayDrawInfo);
    EXPECT_EQ(FavourableBuy::getInstance().getWorldBuyNumById(1), 0);
}

TEST_F(Activities, TheFirstRechargeChangesItsIcon) {
    // The three windows become plain ones here, so opening them runs none of their own code.
    for (int window : {303, 424, 462}) UIer::define(UIManager::moduleOf(window), [](const Args&) { return std::make_unique<UIer>(); });
    const auto icon = [](const char* name) { return IconMenu::get()->getIconByName(name); };
    push("s12509 {}");
    ASSERT_TRUE(icon("BtnShouChong"));
    EXPECT_FALSE(icon("BtnChongZhi"));
    acts().checkIsOpenFRTips();
    // The second call must not hang another bubble on the icon, so the count below is still one.
    acts().checkIsOpenFRTips();
    EXPECT_EQ(std::ranges::count(icon("BtnShouChong")->children(), "Tips", [](const auto& child) { return child->name(); }), 1);
    run(9);
    EXPECT_FALSE(icon("BtnShouChong")->child("Tips")) << "it hides the icon below";
    // This only lights the icon; it is the status 2 of type 1 further down that replaces
    // BtnShouChong with BtnChongZhi.
    push("s12509 { type: 2 status: 1 }");
    EXPECT_TRUE(Hooks::isFinishFirstRecharge());
    EXPECT_TRUE(GM::hasRedPoint(icon("BtnShouChong")));
    push("s12509 { type: 1 status: 2 }");
    EXPECT_FALSE(icon("BtnShouChong"));
    EXPECT_TRUE(icon("BtnChongZhi"));
}

TEST_F(Activities, WhatTheRechargeWindowsPutOutComesAgainWithTheNextDay) {
    constexpr double kDay = 86400;
    const struct {
        const char *icon, *effect;
        int window;
    } cases[] = {{"BtnShouChong", "Effect", 424}, {"BtnMeiRiShouChong", "Effect", 440}, {"BtnMeiRiShouChong", "BubbleTxt", 440}};
    // Gives one digit for each case in their order, so a failure tells which effect is wrong; a
    // missing effect and a hidden one both count as 0.
    const auto shines = [&] {
        std::string all;
        for (const auto& c : cases) {
            const Node* effect = IconMenu::get()->getIconByName(c.icon)->child(c.effect);
            all += effect && effect->isVisible() ? '1' : '0';
        }
        return all;
    };
    // Server and client are moved on by the same time while the connection is cut, so they agree
    // on the day when the client comes back; the ten seconds leave it time to connect again.
    const auto comeBack = [this](double seconds) {
        practice.cut();
        practice.step(seconds);
        Clock::advance(seconds);
        run(10);
    };
    comeBack(kDay);
    EXPECT_EQ(shines(), "111");
    for (const auto& c : cases) open(c.window), UIManager::closeRunningUILayer(c.window);
    run();
    EXPECT_EQ(shines(), "000");
    // Coming back on the same day must not light anything again: it is the new day that does, not
    // the new connection.
    comeBack(1);
    EXPECT_EQ(shines(), "000");
    comeBack(kDay);
    EXPECT_EQ(shines(), "111");
}

TEST(PracticeServer, ItsActivitiesTakeTurns) {
    Game game;
    game.enter(60);
    const auto run = [&game](double seconds) { game.run(seconds); };
    run(1);
    const auto state = [] { return ActivityController::getInstance().getActivityState(ActivityIconId::dailyTree); };
    EXPECT_EQ(state(), ActivityController::Running);
    // Without the schedule kept for this player the server begins its turns anew, and the cut
    // makes the client fetch them.
    game.player().state<std::optional<msg::s10910>>().reset();  // the server is started anew
    game.practice.cut();  // the changes go on after that
    run(6 * 60);
    EXPECT_EQ(state(), ActivityController::Idle);
    // Counted from the cut, this look comes after 360 + 490 = 850 seconds and the next after 910,
    // so the turn has to begin in the minute between them.
    run(8 * 60 + 10);
    EXPECT_EQ(state(), ActivityController::Idle) << "festivals are not announced";
    run(60);
    EXPECT_EQ(state(), ActivityController::Running);
}

TEST_F(Vip, IsTriedRunsOutAndIsRenewed) {
    constexpr int kTrial = 34130, kWeek = 34131;
    const int64_t cards = RoleBagController::getInstance().getBagItemNumByBid(kTrial);
    UIManager::loadUILayer(422);
    tap("Button_TiYan");
    run(1);
    EXPECT_TRUE(Hooks::isVipExperience());
    EXPECT_EQ(vip().getRoleVipLev(), 3);
    EXPECT_TRUE(vip().checkIsFlyFree());
    EXPECT_EQ(RoleBagController::getInstance().getBagItemNumByBid(kTrial), cards - 1);

    // This outlasts the trial, so the level falls back to 0 and the offer to renew opens by
    // itself.
    run(600);
    EXPECT_TRUE(Hooks::isVipExpire());
    EXPECT_EQ(vip().getRoleVipLev(), 0);
    ASSERT_TRUE(isOpen("vip.VipRenewal"));
    EXPECT_FALSE(vip().checkIsFlyFree());
    vip().c10947(kWeek);
    run(1);
    EXPECT_FALSE(isOpen("vip.VipRenewal"));
    EXPECT_EQ(vip().getRoleVipLev(), 1) << "what was only tried is not kept";
    // The one second missing from the week is the one that run(1) has just used up.
    EXPECT_EQ(vip()._data.vipTime - GM::getCurServerTime(), 7 * 86400 - 1);
    vip().c10947(kWeek);
    run(1);
    // The second week is added to the end of the first and not counted from now; the two seconds
    // are those of the two runs.
    EXPECT_EQ(vip()._data.vipTime - GM::getCurServerTime(), 14 * 86400 - 2) << "another week on top";
}

// The offer to renew waits for the end of a dungeon.
TEST_F(Vip, RunsOutQuietlyInADungeon) {
    // The mode is set directly and the old one kept. Setting it tells nobody, so the change back
    // has to be announced by the event below before the offer can open.
    const int normal = std::exchange(SceneController::getInstance().sceneMode, SceneMode::dungeon);
    push("s10946 { list { key: 3 val: 1 } }");
    EXPECT_FALSE(isOpen("vip.VipRenewal"));
    SceneController::getInstance().sceneMode = normal;
    EventManager::dispatch(EVENT_SCENE_MODE_CHANGE, {normal, SceneMode::dungeon});
    EXPECT_TRUE(isOpen("vip.VipRenewal"));
}

TEST_F(Vip, RisesWithPayments) {
    // 160 points lead to level 2 with 10 left over, so the levels up to there take 150.
    addVipExp(player(), 160);
    run(1);
    EXPECT_EQ(shownLevel(), 2);
    EXPECT_EQ(vip()._data.vipExp, 10);
    EXPECT_EQ(vip()._data.vipState, VipController::Active);
    EXPECT_TRUE(isOpen("vip.VipLevUp"));
    tap("alertBackground");
    // A payment of 1 adds 10 points, from 10 to 20, which is not enough for another level.
    receivePayment(player(), {.rmb = 1});
    run(1);
    EXPECT_EQ(vip()._data.vipExp, 20);
    // All windows are closed first, so that a VipLevUp found below could only come from the fall.
    UIManager::closeAllRunningUILayer();
    push("s10946 { list { key: 2 val: 1 } }");  // it falls without a word
    EXPECT_EQ(shownLevel(), 1);
    EXPECT_FALSE(isOpen("vip.VipLevUp"));
}

TEST_F(Vip, OffersRunsOfDungeonsByItsLevel) {
    // Answers for the runs already bought today: nothing is known for key 7, and the other keys
    // give `times`. Purchases are only written down in `paid`.
    struct Runs : DungeonRuns {
        Runs() { provide(); }
        std::optional<int> bought(int, int key) const override { return key == 7 ? std::nullopt : std::optional(times); }
        void buy(int, int key) override { paid.push_back(key); }
        int times = 0;
        std::vector<int> paid;
    } runs;
    // Key 5 allows one purchase at levels 0 to 2 and two at levels 3 to 5, which gives 1/1 at
    // level 0 and the hint at VIP3. Key 6 is missing and so has none left; key 7 is listed, but
    // its count is unknown, so no window opens.
    table("dungBox",
        R"({"buyCnt": {"2": {"5": {"desc": "再战一次", "gold": 50, "vip": [[0, 2, 1], [3, 5, 2]]}, "7": {"vip": [[0, 9, 1]]}}}})");
    vip().openVipTimesTips(DungeonRuns::OfDungeon, 6);
    EXPECT_EQ(toast(), "今日可购买的次数已用完");
    vip().openVipTimesTips(DungeonRuns::OfDungeon, 7);  // not known yet
    EXPECT_FALSE(Stage::scene()->find("Text_CiShu"));

    vip().openVipTimesTips(DungeonRuns::OfDungeon, 5);
    EXPECT_EQ(text("Text_CiShu"), "今日还可购买：1/1");
    EXPECT_EQ(text("Text_XiaJi"), "VIP3每日可购买2次");
    tap("Button_GouMai");
    EXPECT_THAT(runs.paid, ElementsAre(5));

    // At level 3 both purchases are used up. With status 3 nothing opens; with status 1 at the
    // same level the client asks about the expired VIP instead.
    runs.times = 2;
    push("s10945 { vip_lv: 3 status: 3 }");
    vip().openVipTimesTips(DungeonRuns::OfDungeon, 5);  // no better level has more
    run();
    EXPECT_FALSE(Stage::scene()->find("Text_CiShu"));
    push("s10945 { vip_lv: 3 status: 1 }");
    vip().openVipTimesTips(DungeonRuns::OfDungeon, 5);
    EXPECT_NE(asked().find("VIP已过期"), std::string::npos);
}
