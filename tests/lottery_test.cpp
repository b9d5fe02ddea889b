// The festival's lotteries, its bosses, what all donate, and red packets.
#include <gmock/gmock.h>

#include "controls/ItemIcon.h"
#include "core/config/GameConfig.h"
#include "core/network/Neter.h"
#include "core/scene/Pathfinding.h"
#include "core/system/GlobalManager.h"
#include "ctrl/events/Donation.h"
#include "ctrl/events/FestivalBosses.h"
#include "ctrl/events/FestivalCloudShop.h"
#include "ctrl/events/FestivalExchange.h"
#include "ctrl/events/GoldenEggs.h"
#include "ctrl/events/PrayerDraw.h"
#include "ctrl/events/RechargeActController.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/world/SceneController.h"
#include "practice/RoleRecord.h"
#include "practice/events/Activities.h"
#include "practice/events/Festivals.h"
#include "tests/Game.h"

using namespace GameConfig;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// Drives the festival's windows by taps, and its controllers by direct requests, against the
// practice server, then checks gold, items, texts and the requests that were sent. Each test sets
// up its own gold and goods and, where an activity starts later, waits for it. Time moves in two
// ways: run lets the client and its answers proceed, while practice.step advances the server,
// after which the client may have to be brought up to date. Exact sums matter throughout, since
// they show that a doubled tap or a lost connection was not charged twice.
constexpr int kHub = 482, kEggs = 565, kReveal = 571, kPrayers = 541, kResults = 542, kShop = 544, kPinwheel = 35011;

struct Lotteries : testing::Test, Game {
    Lotteries() { enter(120); }
    int64_t gold() const { return RoleController::getInstance().roleAssetsVo.gold; }
    // Sets the gold to exactly this amount by booking the difference, which may be negative: with
    // 1000 in hand, give(89) books -911.
    void give(int64_t amount) {
        const int code = MoneyCodeMap("gold");
        record().addAsset(code, amount - record().asset(code));
        run();
    }
    // Half a second lets the answer arrive and the window redraw before the next check.
    void tapAndWait(std::string_view name) {
        tap(name);
        run(0.5);
    }
    // The activity begins some minutes after the server.
    void waitFor(int activity) {
        while (!isRunning(practice, activity)) practice.step(30);
        // The server has been stepped in strides of 30 seconds until the activity runs; the client
        // now gets time to hear of it.
        run(2);
    }
    // Red points are kept per page, under the same number as the Tag that opens the page in the
    // hub.
    RechargeActController& acts = RechargeActController::getInstance();
};

// Three whole eggs, a rare one among them, and one that is broken.
constexpr const char* kFourEggs =
    R"(s14140 { end_ts: 2000000000 next_free_refresh_ts: 2000000000 break_times: 30 reward: 10 refresh_gold: 20 break_gold: 30
    eggs { id: 1 pool_item { bid: 22625 num: 1 } } eggs { id: 2 type: 1 pool_item { bid: 35007 num: 1 } } eggs { id: 3 pool_item { bid: 22625 num: 2 } } eggs { id: 4 status: 1 pool_item { bid: 22625 num: 3 } }
    egg_rewards { cnt: 10 } egg_rewards { cnt: 30 } egg_rewards { cnt: 50 } })";

}  // namespace

// --- Golden eggs

TEST_F(Lotteries, EggsAreBrokenForGoldAndShowWhatWasInThem) {
    give(1000);
    open(kEggs);
    const int eggs = GoldenEggs::getInstance().dailySmashEggsList.size();
    ASSERT_EQ(eggs, 8);
    // Eight eggs at 30 gold each make 240, which leaves 760 of the 1000.
    EXPECT_EQ(text("Text_AllCost"), "240");
    tapAndWait("Button_QuanKai");
    EXPECT_THAT(asked(), HasSubstr("240元宝砸开8个"));
    tapAndWait("ButtonYes");
    EXPECT_EQ(gold(), 760);
    ASSERT_TRUE(UIManager::getRunningUILayer(kReveal));
    EXPECT_EQ(shown("Panel_HuoDe").children().size(), 8u);
    tapAndWait("Button_QueDing");
    EXPECT_EQ(text("Text_AllCost"), "0");
    // The first claim succeeds and the second is refused, so the toast left at the end belongs to
    // the second.
    for (int i = 0; i < 2; ++i) GoldenEggs::getInstance().c14145(3);
    run();
    EXPECT_EQ(toast(), "尚不可领取") << "the second time";
    tapAndWait("Button_QuanKai");
    EXPECT_EQ(toast(), "没有可以砸开的金蛋了");

    // Eight new eggs, 240 to break them all, and no gold spent; the next refresh costs 20.
    tapAndWait("Button_ShuaXin");  // the free one
    EXPECT_EQ(gold(), 760);
    EXPECT_EQ(text("Text_AllCost"), "240");
    EXPECT_EQ(text("Text_ShuaXinCost"), "刷新需20元宝");
}

TEST_F(Lotteries, EggRewardsKeepTheirPlacesWhileTheWindowIsOpen) {
    push(kFourEggs);
    open(kEggs);
    // Pushed once more after opening, so that the window shows these eggs whatever the opening
    // itself fetched.
    push(kFourEggs);
    EXPECT_THAT(rows("ListView_LieBiao", {"Text_MuBiao"}),
        ElementsAre("累计砸蛋30/30次，可领取", "累计砸蛋30/50次，可领取", "累计砸蛋30/10次，可领取"));
    // The server knows nothing of the pushed eggs, so its answer to the claim is given in advance.
    practice.answerOnce("c14145", "s14145 { code: 1 }");
    shown<ListView>("ListView_LieBiao").item(0)->find("Button_LingQu")->tap();
    run(0.5);
    // The claimed reward is still the first row and has merely changed its button, so a second tap
    // at the same spot cannot hit another reward.
    EXPECT_EQ(shown<ListView>("ListView_LieBiao").item(0)->find<Button>("Button_LingQu")->title(), "已领取");
}

TEST_F(Lotteries, NothingIsAskedForWithoutEnoughGoldAndRareEggsAreNotLostByMistake) {
    // One short of the price: the three whole eggs cost 3 * 30 = 90, and the broken fourth is not
    // counted.
    give(89);
    push(kFourEggs);
    open(kEggs);
    push(kFourEggs);
    tapAndWait("Button_QuanKai");
    EXPECT_THAT(asked(), HasSubstr("90元宝砸开3个"));
    tapAndWait("ButtonYes");
    EXPECT_THAT(asked(), HasSubstr("元宝不足"));
    // The client refuses by itself, before anything is sent.
    EXPECT_TRUE(requests<msg::c14141>().empty());
    tapAndWait("ButtonNo");
    tapAndWait("Button_ShuaXin");
    // Egg 2 is rare and still whole, so a refresh would lose it. The request goes out only after
    // the confirmation, with type 1 for a paid refresh where the free one sends 0.
    EXPECT_THAT(asked(), HasSubstr("稀有金蛋"));
    EXPECT_TRUE(requests<msg::c14142>().empty());
    tapAndWait("ButtonYes");
    EXPECT_EQ(requests<msg::c14142>().at(0).type(), 1);
}

TEST_F(Lotteries, AFreeRefreshThatCameWhileTheWindowWasClosedIsNotPaidFor) {
    GoldenEggs::getInstance().c14142(0);
    run(0.5);
    EXPECT_EQ(GoldenEggs::getInstance().dailySmashEggsRefreshNum, 0);
    practice.step(200);
    // The client's clock is moved by the same 200 seconds as the server's; otherwise the window
    // would still count down to the free refresh.
    GM::TimeDifference += 200;
    open(kEggs);
    EXPECT_EQ(text("Text_ShuaXinCost"), "免费刷新：1次");
}

// --- Prayers

TEST_F(Lotteries, APrayerIsDrawnOnceForADoubleTapAndMoreFromItsResults) {
    give(1000);
    open(kPrayers);
    // Two taps without time between them must cost one draw of ten: 1000 - 480 = 520.
    tap("Button_BuyTen");
    tapAndWait("Button_BuyTen");
    EXPECT_EQ(gold(), 520);
    ASSERT_TRUE(UIManager::getRunningUILayer(kResults));
    EXPECT_EQ(text("Text_3_0"), "100");
    tapAndWait("Button_Ok");
    tapAndWait("Button_BuyOne");
    run(0.5);
    // Two single draws at 50 each, one from the prayer window and one from the results, take 520
    // to 420. The results show 10 points for the latest draw, while the total is 100 + 10 + 10 =
    // 120.
    tapAndWait("Button_BuyOne");  // of the results
    EXPECT_EQ(gold(), 420);
    EXPECT_EQ(text("Text_3_0"), "10");
    EXPECT_EQ(PrayerDraw::getInstance()._prayDrawInfo->score_cnt(), 120);
}

TEST_F(Lotteries, PointsBuyGoodsWhoseLimitCountsDownFromTheTable) {
    // The points are set on the server and reach the client with the request that follows.
    player().state<msg::s14102>().set_score_cnt(500);
    PrayerDraw::getInstance().c14102();
    run();
    open(kShop);
    auto& list = shown<ListView>("ListView_JiangLi");
    // Finds the goods by the name shown in the cell, so the test does not depend on their order in
    // the shop.
    const auto cellOf = [&list](std::string_view name) -> Node& {
        for (Node* line : list.items())
            for (const auto& cell : line->children())
                if (textOf(*cell->find("Text_Name")) == name) return *cell;
        return list;
    };
    Node& peach = cellOf("蟠桃");
    EXPECT_EQ(textOf(*peach.find("Text_ShengYu")), "可兑换：5/5");
    // The double tap buys a single peach: the limit falls from 5 to 4 and the points from 500 to
    // 300.
    peach.find("Button_GouMai")->tap();
    peach.find("Button_GouMai")->tap();
    run(0.5);
    EXPECT_EQ(textOf(*peach.find("Text_ShengYu")), "可兑换：4/5");
    EXPECT_EQ(text("Text_24_0"), "300");
    cellOf("天宫宝箱").find("Button_GouMai")->tap();
    run(0.5);
    EXPECT_EQ(toast(), "祈愿积分不足");
    EXPECT_EQ(text("Text_24_0"), "300");
    player().state<msg::s14102>().set_score_cnt(1000);
    // With the peach bought above, the fifth request asks for a sixth. Four peaches cost 4 * 200 =
    // 800 of the 1000 points, and the 200 left would pay for another, so it is the daily limit
    // that refuses.
    for (int i = 0; i < 5; ++i) PrayerDraw::getInstance().c14103(20306);  // the sixth peach of the day
    run();
    EXPECT_EQ(toast(), "今日可兑换次数不足");
}

// --- Pages of the hub

TEST_F(Lotteries, FireworksAreLitOneOrTenAtATime) {
    // Ten cost 300 and one costs 30, so the gold goes 400, 100, 70. The second attempt at ten is
    // refused and takes nothing.
    give(400);
    open(kHub, Tag{8});
    EXPECT_FALSE(acts.redPointInfo[8]);
    tapAndWait("Button_ChongZhi");
    EXPECT_EQ(gold(), 100);
    tapAndWait("Button_GouMai");
    EXPECT_EQ(gold(), 70);
    tapAndWait("Button_ChongZhi");
    EXPECT_EQ(toast(), "元宝不足");
    EXPECT_EQ(gold(), 70);
}

TEST_F(Lotteries, DonationsReachGoalsThatEachClaimsOnce) {
    waitFor(ActivityIconId::dailyDonate);
    // A donation takes 5, so 7 are enough for one and leave 2; the second tap is refused without a
    // request.
    hold(kPinwheel, 7);
    open(kHub, Tag{25});
    tapAndWait("Button_ItemCost");
    EXPECT_EQ(text("Text_Num"), "1");
    EXPECT_EQ(text("Text_HaveNum"), "2");
    tapAndWait("Button_ItemCost");
    EXPECT_EQ(toast(), "道具不足");
    EXPECT_EQ(requests<msg::c14156>().size(), 1u);

    practice.step(60);
    push("s14157 { cnt: 150 }");
    const auto tapBox = [this](size_t box) {
        shown("Node_JiangLi").children().at(box)->find("Image_Item")->tap();
        run(0.5);
    };
    tapBox(1);  // it holds for all
    // The request counted above is no longer in the list: requests returns what was sent since it
    // was last asked.
    EXPECT_TRUE(requests<msg::c14156>().empty());
    practice.step(60);
    run(1);
    tapBox(0);
    EXPECT_THAT(Donation::getInstance().alreadyTakenLists, ElementsAre(50));
    // The first goal, at 50, is already claimed, so this tap sends nothing and the count below
    // stays at one.
    tapBox(0);
    EXPECT_EQ(requests<msg::c14156>().size(), 1u);
    practice.step(180);
    EXPECT_EQ(Festivals::expPercent(practice), 120);
}

TEST_F(Lotteries, TheTenthDonationBringsAllThatOthersMayBring) {
    waitFor(ActivityIconId::dailyDonate);
    // Ten donations of 5 use up all fifty.
    hold(kPinwheel, 50);
    const auto donate = [this] { Donation::getInstance().c14156(Donation::DonateItem), run(0.2); };
    for (int i = 0; i < 9; ++i) donate();
    std::map<int, int64_t> before;
    // Notes how many of each possible gift the role holds before the tenth donation. Each of the
    // six kinds must have grown after it, which a single gift drawn from the list would not
    // achieve.
    for (const msg::RewardItem& gift : Donation::getInstance().ownRewardList) before[gift.bid()] = record().itemNum(gift.bid());
    ASSERT_EQ(before.size(), 6u);
    donate();
    for (const auto& [bid, num] : before) EXPECT_GT(record().itemNum(bid), num) << bid;
}

TEST_F(Lotteries, ARedPacketIsOpenedAndStaysInItsPlace) {
    waitFor(ActivityIconId::dailyRedPack);
    open(kHub, Tag{17});
    auto& list = shown<ListView>("ListView_HongBao");
    ASSERT_EQ(list.items().size(), 2u);
    // The reference is taken before the packet is opened and read again afterwards, so the changed
    // title proves that the packet kept its cell.
    Node& first = *list.item(0)->children().at(0);
    const int64_t before = gold();
    first.find("Button_1")->tap();
    run(0.5);
    EXPECT_GT(gold(), before);
    EXPECT_TRUE(UIManager::getRunningUILayer(500));
    EXPECT_EQ(first.find<Button>("Button_1")->title(), "已领取");
    EXPECT_TRUE(acts.redPointInfo[17]) << "there are more";
}

TEST_F(Lotteries, WhatWasPaidForWhileTheConnectionDroppedIsNotOfferedAgain) {
    give(100000);
    waitFor(ActivityIconId::dailyRedPack);
    hold(kPinwheel, 100);
    run(1);
    // Sends a request and drops the connection at once, before the client can handle the answer.
    // The 8 seconds leave time to log in again, after which the client must know the outcome from
    // the fresh state alone.
    const auto lose = [this](const std::function<void()>& request) {
        request();
        Neter::reconnect();
        run(8);
    };
    lose([] { GoldenEggs::getInstance().c14141({1}); });
    EXPECT_EQ(GoldenEggs::getInstance().dailySmashEggsList.Get(0).status(), 1);
    EXPECT_EQ(GoldenEggs::getInstance().dailySmashEggsTotalAmashNum, 1);
    lose([] { Donation::getInstance().c14156(Donation::DonateGold); });
    EXPECT_EQ(Donation::getInstance().personalDonateTime, 1);
    lose([] { FestivalExchange::getInstance().c10573(1, ActivityIconId::dailyExchange); });
    EXPECT_EQ(FestivalExchange::getInstance().dailyExchangeGet[1], 1);
    lose([] { FestivalCloudShop::getInstance().cloudShop.c13697(); });
    EXPECT_EQ(FestivalCloudShop::getInstance().cloudShop.info.buy_num(), 1);
    lose([] { PrayerDraw::getInstance().c14101(1); });
    EXPECT_EQ(PrayerDraw::getInstance()._prayDrawInfo->score_cnt(), 10);

    open(kHub, Tag{17});
    // The button is held by reference across the reconnection, so the page has to keep this node
    // rather than build its list anew.
    auto& button = *shown<ListView>("ListView_HongBao").item(0)->children().at(0)->find<Button>("Button_1");
    lose([&] { button.tap(); });
    EXPECT_EQ(button.title(), "已领取");
}

// --- Bosses

TEST_F(Lotteries, FestivalBossesAreReachedFoughtAndLeft) {
    waitFor(ActivityIconId::festivalBoss);
    open(kHub, Tag{4});
    auto& list = shown<ListView>("ListView_JiangLi");
    ASSERT_EQ(list.items().size(), 1u) << "the others are for higher levels";
    EXPECT_EQ(textOf(*list.item(0)->find("Text_BossNum")), "4/4");
    const int from = SceneController::getInstance().sceneBid;
    list.item(0)->find("Button_LiJiQianWang_0")->tap();
    run(3);
    ASSERT_EQ(SceneController::getInstance().sceneBid, 41510);
    EXPECT_EQ(SceneController::getInstance().sceneMode, SceneMode::festivalboss);
    EXPECT_EQ(rows("ListView1", {"Text_name"}).size(), 4u);

    Land& land = Land::of(player());
    const Cell far{134, 102};
    // Reads the client's list of bosses, not the server's field. The point is found by its x
    // alone, so 134 must occur in the list and belong to one boss.
    const auto isAlive = [&] {
        const auto& points = FestivalBosses::getInstance()._festivalBoss->list(0).xy_list();
        return std::ranges::find(points, far.x, &msg::BossPoint::pos_x)->is_alive() == 1;
    };
    Land::Beast* boss = land.beastNear(far, 12);
    ASSERT_TRUE(boss && Festivals::isFestivalBoss(boss->look.bid()));
    // The damage equals the boss's remaining health, which is just enough to defeat it.
    land.hurt(*boss, boss->look.hp(), &player());
    run(1);
    EXPECT_FALSE(isAlive());
    practice.step(180);
    run(1);
    // After three minutes the boss must be back on both sides: marked alive in the client's list
    // and standing in the server's field.
    EXPECT_TRUE(isAlive() && land.beastNear(far, 12));

    tap("Button_TuiChu");
    run(3);
    // Leaving returns the role to the map it came from, remembered before the journey.
    EXPECT_EQ(SceneController::getInstance().sceneBid, from);
}
