// The festival's pages in the hub, the cloud shop, and what the activities change elsewhere.
#include <gmock/gmock.h>

#include "controls/ItemIcon.h"
#include "core/config/GameConfig.h"
#include "core/config/ItemConfig.h"
#include "core/config/MarryConfig.h"
#include "core/config/TitleConfig.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "ctrl/events/DoubleDungeons.h"
#include "ctrl/events/FestivalCloudShop.h"
#include "ctrl/events/FestivalLogin.h"
#include "ctrl/events/RechargeActController.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/role/RoleController.h"
#include "gui/activity/GroupBuyWindow.h"
#include "practice/RoleRecord.h"
#include "practice/events/Activities.h"
#include "practice/events/Festivals.h"
#include "practice/events/Payments.h"
#include "practice/server/Companion.h"
#include "practice/world/Dungeons.h"
#include "tests/Game.h"

using namespace GameConfig;
using testing::ElementsAre;

namespace {

constexpr int kHub = 482, kCloudShop = 506, kPinwheel = 35011, kCall = 35012;

// gtest builds a new fixture for each test, so each one enters the game anew, while acts refers to
// a singleton that outlives them.
struct Festival : testing::Test, Game {
    Festival() { enter(120); }
    int64_t held(int bid) const { return RoleBagController::getInstance().getBagItemNumByBid(bid); }
    Node& row(std::string_view list, size_t at) { return *shown<ListView>(list).item(at); }
    // A tap alone lets no time pass. Tests therefore write tap() and then tapAndWait() on one
    // button for a double tap, whose second half comes before any answer to the first.
    void tapAndWait(Node& control) {
        control.tap();
        run(0.5);
    }
    RechargeActController& acts = RechargeActController::getInstance();
};

// Three goods for 100 gold each, of which the second has something to claim.
struct TestBuy final : GroupBuyWindow {
    // UIManager owns the window once it is added, so what its handlers were told is kept in
    // statics for the test to read. bought grows with each purchase, while claimed is replaced by
    // the last one.
    inline static std::vector<int> bought, claimed;
    TestBuy() : GroupBuyWindow(kHub, "团购", [](int id, int count) { claimed = {id, count}; }) {
        std::vector<GroupOffer> offers;
        for (const int id : {11, 12, 13})
            offers.push_back({.id = id,
                .goods = {.item = {.bid = kCall, .num = 1}, .price = {"gold", 100}, .buy = [id] { bought.push_back(id); }},
                .count = 30,
                .goals = {{.num = 30, .state = id == 12 ? GoalState::Due : GoalState::Done, .rewards = {{.bid = kCall, .num = 1}}}}});
        showOffers(offers, 0, 0);
    }
};

}  // namespace

// With an empty purse a purchase ends in a question and calls no handler. With 100 gold, the price
// of one, two taps without a pause give a single 13. The handler of TestBuy takes no gold, so it
// is not a lack of money that stops the second tap.
TEST_F(Festival, AGroupBuyLooksIntoThePurseAndBuysOnce) {
    record().pay(MoneyCodeMap("gold"), record().asset(MoneyCodeMap("gold")));
    run();
    UIManager::addTipLayer(std::make_unique<TestBuy>());
    const auto buy = [this](const char* place) { shown(place).find("Button_GouMai")->tap(); };
    dynamic_cast<ItemIcon&>(*shown("Node_JiangLi").children().at(0)->find("Image_2")->children().back()).tap();
    EXPECT_THAT(TestBuy::claimed, ElementsAre(12, 30));
    buy("YuanBaoZhuanChang");
    EXPECT_TRUE(TestBuy::bought.empty());
    EXPECT_NE(asked(), "");
    record().addAsset(MoneyCodeMap("gold"), 100);
    run();
    buy("TongQianZhuanChang");
    buy("TongQianZhuanChang");
    EXPECT_THAT(TestBuy::bought, ElementsAre(13));
}

TEST_F(Festival, DoubleExperienceCountsToItsBeginningAndToItsEnd) {
    run(60);
    open(kHub, Tag{10});
    // Makes times relative to the moment of the call, in seconds despite the field names: a start
    // 2 ahead is shown as 00:00:02. The doubled braces are how fmt writes single ones.
    const auto hours = [](int from, int to) {
        return fmt::format(
            "s12511 {{ multi: 1 start_hour: {} close_hour: {} }}", GM::getCurServerTime() + from, GM::getCurServerTime() + to);
    };
    push(hours(2, 5));
    EXPECT_EQ(text("Text_NeiRong"), "2倍");
    EXPECT_EQ(text("Text_JieDuan") + text("Text_KaiQiDaoJiShi"), "距离开启：00:00:02");
    // Four seconds on, the start at 2 has passed and the end at 5 has not, so the countdown
    // changes its goal. Four more make 8, past the end.
    run(4);
    EXPECT_EQ(text("Text_JieDuan"), "距离结束：");
    run(4);
    EXPECT_EQ(text("Text_KaiQiDaoJiShi"), "活动已结束");
    EXPECT_FALSE(acts.redPointInfo[10]);
}

// Works on a Practice of its own, without the fixture. The steps add up: 30 is before the event,
// 150 within it and 750 after it, so the factor goes 1, 2, 1.
TEST(Festivals, BringMoreWhileTheyRun) {
    Practice practice({.isBusy = true});
    practice.step(30);
    EXPECT_EQ(Festivals::expTimes(practice), 1);
    practice.step(120);
    EXPECT_EQ(Festivals::expTimes(practice), 2);
    practice.step(600);
    EXPECT_EQ(Festivals::expTimes(practice), 1);
}

TEST_F(Festival, DoubledDungeonsGiveTwiceAsManyItems) {
    DoubleDungeons::getInstance().c13652();
    run();
    ASSERT_EQ(DoubleDungeons::getInstance().dailyDungDouble.size(), 2u);
    // Finds the first dungeon of this type that gives anything, and returns the count of its first
    // gain with its bid, so that the same dungeon can be asked again during the event. A pair of
    // zeros means that none did.
    const auto wonIn = [this](int type) {
        for (const auto& [id, row] : GetConfig("dungeon").entries())
            if (row["type"].toInt() == type && row["showReward"].size()) {
                const msg::DungeonSweep won = Dungeons::reward(player(), row["bid"].toInt(), 1);
                if (won.gain_list_size()) return std::pair(won.gain_list(0).num(), row["bid"].toInt());
            }
        return std::pair<int64_t, int>();
    };
    const auto [before, dungeon] = wonIn(DoubleDungeons::getInstance().dailyDungDouble[0]);
    ASSERT_GT(before, 0);
    practice.step(300);
    EXPECT_EQ(Dungeons::reward(player(), dungeon, 1).gain_list(0).num(), 2 * before);
}

// One exchange takes 10 pinwheels, so 12 leave 2 and the double tap counts once. The third tap
// finds 2 where 10 are needed, and must be refused with a message and without taking anything.
TEST_F(Festival, ItemsAreExchangedOnceForADoubleTapAndNotWithoutEnough) {
    hold(kPinwheel, 12);
    const int64_t before = held(kCall);
    open(kHub, Tag{19});
    Node& offer = *row("ListView_4", 0).children().at(0);
    offer.find("Button_GouMai")->tap();
    tapAndWait(*offer.find("Button_GouMai"));
    EXPECT_EQ(held(kCall), before + 1);
    EXPECT_EQ(held(kPinwheel), 2);
    EXPECT_EQ(textOf(*offer.find("Text_ShengYu")), "可兑换：2");
    tapAndWait(*offer.find("Button_GouMai"));
    EXPECT_EQ(toast(), "兑换所需的道具不足");
    EXPECT_EQ(held(kPinwheel), 2);
}

TEST_F(Festival, WhatADayAllowsIsThereAgainAfterMidnight) {
    hold(kPinwheel, 100);
    open(kHub, Tag{19});
    auto& dear = *row("ListView_4", 1).children().at(1)->find<Button>("Button_GouMai");
    tapAndWait(dear);
    EXPECT_FALSE(dear.isTouchable());
    // The player's day ends before the event is sent, so that whatever the page asks for on the
    // event already belongs to the new day. The page must keep this very button, as dear still
    // refers to it.
    player().endDay();
    EventManager::dispatch(EVENT_IN_THE_SMALL_HOURS_24);
    run(0.5);
    EXPECT_TRUE(dear.isTouchable());
}

TEST_F(Festival, EachLoginIsClaimedOnceAndStaysInItsPlace) {
    open(kHub, Tag{5});
    ASSERT_EQ(shown<ListView>("ListView_LieBiao").items().size(), 7u);
    EXPECT_TRUE(acts.redPointInfo[5]);
    auto& claim = *row("ListView_LieBiao", 0).find<Button>("Button_LingQu");
    claim.tap();
    tapAndWait(claim);
    EXPECT_EQ(claim.title(), "已领取");
    EXPECT_FALSE(claim.isTouchable());
    EXPECT_FALSE(acts.redPointInfo[5]);
    // requests() hands out what was sent since it was last asked: the single claim is counted
    // here, although the button was tapped twice, and is gone when the list is asked again below.
    EXPECT_EQ(requests<msg::c12554>().size(), 1u);
    auto& tomorrow = *row("ListView_LieBiao", 1).find<Button>("Button_LingQu");
    EXPECT_TRUE(tomorrow.isTouchable());
    tapAndWait(tomorrow);
    EXPECT_TRUE(requests<msg::c12554>().empty());
}

TEST_F(Festival, LoginsStandByWhatCanBeDoneAndThenByTheirDay) {
    // The 73 hours since the beginning are three whole days and one hour. The end lies seven days
    // after it, so days 5 to 7 are still to come.
    const int64_t begin = GM::getCurServerTime() - 3 * 24 * 3600 - 3600;  // it is the fourth day
    const auto order = [&](const char* states) {
        UIManager::closeAllRunningUILayer();
        push(fmt::format("s10910 {{ type: 1 list {{ id: 105 status: 3 start_time: {} end_time: {} }} }}", begin, begin + 7 * 24 * 3600));
        run();
        // Drops the states of the call before, so that a day which the next message leaves out has
        // none. The third case relies on this, as it names days 1 and 4 only.
        FestivalLogin::getInstance().dailySeven.get.clear();
        push(fmt::format("s12553 {{ activity_type: 105 {} }}", states));
        open(kHub, Tag{5});
        std::string days;
        // The character 第 takes several bytes in UTF-8, so the digit is looked for behind its byte
        // length and not at index 1. One byte is enough for days up to 7.
        for (const std::string& row : rows("ListView_LieBiao", {"Text_MuBiao"})) days += row.substr(std::string("第").size(), 1);
        return days;
    };
    // Days 3 and 4 can be claimed and lead, 5 to 7 are yet to come, and 1 and 2 with state 2 go
    // last. In the third case days 2 and 3 are not in the message and count as missed: they stand
    // after 7 and before day 1.
    EXPECT_EQ(order("list { day: 1 state: 2 } list { day: 2 state: 2 } list { day: 3 state: 1 } list { day: 4 state: 1 }"), "3456712");
    EXPECT_EQ(order("list { day: 1 state: 2 } list { day: 2 state: 2 } list { day: 3 state: 2 } list { day: 4 state: 2 }"), "5671234");
    EXPECT_EQ(order("list { day: 1 state: 2 } list { day: 4 state: 1 }"), "4567231") << "and missed ones before those";
}

TEST_F(Festival, TheGiftForARechargeCallsOnceADay) {
    EXPECT_TRUE(acts.redPointInfo[9]);
    open(kHub, Tag{9});
    EXPECT_FALSE(acts.redPointInfo[9]);
    // Opening the page once is enough for the day: neither cut() nor the eight seconds after it
    // may light the red point again.
    practice.cut();
    run(8);
    EXPECT_FALSE(acts.redPointInfo[9]);
    EventManager::dispatch(EVENT_IN_THE_SMALL_HOURS_24);
    run(1);
    EXPECT_TRUE(acts.redPointInfo[9]);
}

TEST_F(Festival, ARechargeGiftIsClaimedAfterAPayment) {
    open(kHub, Tag{9});
    tap("Button_LingQu");
    run(0.5);
    EXPECT_EQ(toast(), "充值任意金额后即可领取");
    receivePayment(player(), {.rmb = 6});
    run(1);
    tap("Button_QueDing");
    UIManager::closeAllRunningUILayer(UIManager::moduleOf(kHub));  // what else follows a payment
    const int64_t before = held(kPinwheel);
    tap("Button_LingQu");
    run(0.5);
    EXPECT_EQ(held(kPinwheel), before + 20);
    EXPECT_EQ(shown<Button>("Button_LingQu").title(), "已领取");
    EXPECT_FALSE(acts.redPointInfo[9]);
    // Sends the claim past the button, which already reads as claimed, so that the refusal has to
    // come from behind the page.
    acts.gift.c12514();  // once more
    run(0.5);
    EXPECT_EQ(toast(), "您已领取过该奖励");
}

TEST_F(Festival, ABossIsCalledOnItsMapsAndDoesNotComeBack) {
    hold(kCall, 2);
    practice.step(360);  // the activity has begun
    run(1);
    const auto call = [this](int map) {
        Land::enter(player(), map);
        run(2);
        RoleBagController& bag = RoleBagController::getInstance();
        bag.c10510(BagCode::Bag, bag.getBagItemByBid(kCall)->id);
        run(0.5);
    };
    call(10401);
    EXPECT_EQ(toast(), "请前往世界BOSS地图召唤");
    EXPECT_EQ(held(kCall), 2);
    call(10402);
    EXPECT_EQ(held(kCall), 1);
    Land& land = Land::of(player());
    const auto called = [&land] {
        Land::Beast* found = nullptr;
        for (Land::Beast* beast : land.beastsNear({0, 0}, 10000))
            if (beast->isCalled) found = beast;
        return found;
    };
    ASSERT_TRUE(called());
    const BagItem& left = *RoleBagController::getInstance().getBagItemByBid(kCall);
    EXPECT_EQ(left.expire_ts, endOf(practice, ActivityIconId::callBoss)) << "then nothing can be called any more";
    land.hurt(*called(), called()->look.hp(), &player());
    practice.step(120);
    EXPECT_FALSE(called());

    int red = 0, wings = 0;
    // Drops vary from kill to kill, so 80 are counted and the bounds are wide: more than 5 red
    // items, more than 1 wing, and fewer than 60 of both together.
    for (int i = 0; i < 80; ++i) {
        Land::Beast& boss = *land.summon(39600, placeOf(player()).cell, 200);
        // The drops are cleared before each kill, otherwise those of earlier ones would be counted
        // again.
        land.drops().clear();
        land.hurt(boss, boss.look.hp(), &player());
        for (const Land::Drop& drop : land.drops())
            for (const msg::DropItem& item : drop.group.item()) {
                constexpr int kRed = 4;
                red += ItemConfig::isEquipItem(item.bid()) && ItemConfig::infoOf(item.bid()).quality == kRed;
                wings += ItemConfig::isWingItem(item.bid());
            }
    }
    EXPECT_GT(red, 5);
    EXPECT_GT(wings, 1);
    EXPECT_LT(red + wings, 60) << "they are rare";
}

TEST_F(Festival, WeddingsOfAllGradesWinTheTitle) {
    practice.step(240);
    Companion bride(practice, "嫦娥", 120);
    const int title = GetConfig("daily")["misc"]["marryTitle"].toInt();
    // Counts instead of only searching, so that the comparison with 1 below also rules out a title
    // given twice.
    const auto hasTitle = [&] { return std::ranges::count(record().titles.titles(), title, &msg::Title::bid); };
    const int64_t own = player().role().rid();
    // These are three weddings, but grade 3 is lacking: it is the different grades that count, not
    // the number of weddings.
    for (const int grade : {1, 1, 2}) Festivals::married(practice, own, bride.rid(), grade);
    EXPECT_FALSE(hasTitle());
    Festivals::married(practice, own, bride.rid(), 3);
    EXPECT_EQ(hasTitle(), 1);
    const int opening = GetConfig("open")["misc"]["marryOpenTitle"].toInt();  // whose power stands beside both
    EXPECT_EQ(TitleConfig::getTitleInfoByBid(title)["attr"], TitleConfig::getTitleInfoByBid(opening)["attr"]);
    for (const Value& grade : MarryConfig::getBridePrices().items())
        EXPECT_NE(grade["title"].toInt(), title) << "every couple has that one";
    run(1);
    open(kHub, Tag{24});
    EXPECT_EQ(textOf(*row("lsv_content", 0).find("Text_2")), "嫦娥");
    open(kHub, Tag{23});
    EXPECT_EQ(shown<ListView>("ListView_LieBiao").items().size(), 3u);
    EXPECT_FALSE(row("ListView_LieBiao", 0).find("Button_LingQu")->isShown());
    for (int grade = 1; grade <= 3; ++grade)
        EXPECT_EQ(rows("ListView_LieBiao", {"Text_MuBiao"}).at(static_cast<size_t>(grade - 1)),
            "完成" + MarryConfig::getBridePrice(grade)["type"].text() + "的档次");
}

TEST_F(Festival, SharesOfThePrizeAreSoldUntilTheLimit) {
    record().addAsset(MoneyCodeMap("gold"), 10000);
    open(kHub, Tag{18});
    tap("Button_Go");
    run(0.5);
    const int64_t before = RoleController::getInstance().roleAssetsVo.gold;
    tap("Button_Buy");
    tap("Button_Buy");
    run(0.5);
    EXPECT_EQ(RoleController::getInstance().roleAssetsVo.gold, before - 50);
    EXPECT_EQ(text("Text_BuyNum"), "1");
    EXPECT_THAT(
        textOf(*shown<ListView>("ListView_BuyRecord").items().back()->find("Text_JiLu")), testing::HasSubstr(player().role().name()));

    // This shop's own messages carry type 1, as the next test pushes them. With type 2 the 9 must
    // not reach the page, so the count stays 1.
    push("s13697 { type: 2 code: 1 buy_num: 9 }");  // another shop's
    EXPECT_EQ(text("Text_BuyNum"), "1");
}

TEST_F(Festival, TheNextPeriodSellsAnewAndTheLastHasWinners) {
    record().addAsset(MoneyCodeMap("gold"), 10000);
    open(kCloudShop);
    tap("Button_ShangQiJiangLi");
    run(0.5);
    EXPECT_EQ(toast(), "上期无人中奖");
    // The two messages close the sale on the page only, while practice keeps its own time. When
    // that comes to the next period, the button must open again without the page being opened
    // anew.
    push("s13694 { type: 1 status: 0 }");
    push("s13695 { type: 1 status: 0 }");
    EXPECT_FALSE(shown<Button>("Button_Buy").isTouchable());
    practice.step(240);
    run(2);
    EXPECT_TRUE(shown<Button>("Button_Buy").isTouchable());
    const size_t buyers = shown<ListView>("ListView_BuyRecord").items().size();
    // Asks for the same list once more: the answer must replace the records on the page, not be
    // added to them.
    FestivalCloudShop::getInstance().c13695();
    run(0.5);
    EXPECT_EQ(shown<ListView>("ListView_BuyRecord").items().size(), buyers);
    tap("Button_ShangQiJiangLi");
    run(0.5);
    EXPECT_EQ(shown<ListView>("ListView_Award").items().size(), 3u);
}
