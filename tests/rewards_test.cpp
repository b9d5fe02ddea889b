// The windows of recharge activities: first and daily recharge, the hub and its pages, against the practice server.
#include <gmock/gmock.h>

#include "controls/Goals.h"
#include "core/config/GameConfig.h"
#include "core/pop/BaseWindow.h"
#include "core/pop/IconMenu.h"
#include "core/pop/MainUI.h"
#include "core/system/GlobalManager.h"
#include "ctrl/events/LimitedShop.h"
#include "ctrl/events/RechargeActController.h"
#include "ctrl/events/RedPackets.h"
#include "ctrl/events/WishingTree.h"
#include "practice/RoleRecord.h"
#include "practice/events/Payments.h"
#include "practice/role/Ranks.h"
#include "tests/Game.h"
#include "vip.pb.h"

namespace {

using namespace GameConfig;
using testing::ElementsAre;

// Window numbers for open and isOpen, except kGold, which is the number of an asset in addAsset,
// pay and asset.
constexpr int kHub = 482, kFirst = 424, kFirstGift = 462, kDaily = 440, kGold = 2;

// Game brings the helpers that the tests call unqualified, such as open, tap, push and run. gtest
// builds a new fixture for each test, so the constructor has entered the game before a test body
// starts.
struct Rewards : testing::Test, Game {
    RechargeActController& acts = RechargeActController::getInstance();

    Rewards() {
        enter(100);
        run(1);
    }
    static bool isOpen(int window) { return UIManager::getRunningUILayer(GameConfig::UiMap(window)); }
    // The run comes before the closing, as the windows that a payment opens are there only once
    // its messages have been handled. Afterwards no window is left, so a test has to open its page
    // itself.
    void pay(int rmb) {
        receivePayment(player(), {.rmb = rmb});
        run();
        UIManager::closeAllRunningUILayer();  // what the payment itself opens
    }
    int64_t owned(int bid) { return record().itemNum(bid); }
    // Rows count from 0. The button is looked up anew at each call, so a title read after a claim
    // is the current one; the page with this list must be open and the row must exist, since
    // nothing is checked before the dereference.
    Button& claim(size_t row) { return *shown<ListView>("ListView_LieBiao").item(row)->find<Button>("Button_LingQu"); }
    std::string said(const char* button) { return shown<Button>(button).title(); }
};

}  // namespace

TEST_F(Rewards, LimitedGoodsAreSoldUntilTheActivityEnds) {
    // The end is an absolute time, taken from the server time plus the given seconds. Doubled
    // braces are how fmt writes a single one.
    const auto schedule = [this](int seconds) {
        push(fmt::format("s10910 {{ type: 1 list {{ id: 113 status: 3 end_time: {} }} }}", GM::getCurServerTime() + seconds));
    };
    schedule(5);
    run();
    open(kHub, Args(Tag{13}));
    const auto isOnSale = [this] { return shown<ListView>("ListView_ShangPin").item(0)->find<Button>("Button_GouMai")->isBright(); };
    EXPECT_TRUE(isOnSale());
    // The end lies 5 seconds ahead, so 7 seconds reach past it while the hub stays open: the goods
    // must change without being opened again.
    run(7);
    EXPECT_FALSE(isOnSale());
}

TEST_F(Rewards, OfTheFirstRechargeAreClaimedOnce) {
    open(kFirst);
    EXPECT_EQ(text("Text_17"), "前往充值");
    EXPECT_EQ(shown<ListView>("ListView_1").items().size(), 4u);
    UIManager::closeAllRunningUILayer();

    // Not through pay(), which would close the very window that has to open by itself here.
    receivePayment(player(), {.rmb = 6});
    run();
    ASSERT_TRUE(isOpen(kFirst));  // it comes by itself
    EXPECT_EQ(text("Text_17"), "领取奖励");
    EXPECT_TRUE(GM::hasRedPoint(&shown("ButtonGO")));
    // The argument names what is spared: the window of the first recharge has to survive, since
    // its button is tapped next.
    UIManager::closeAllRunningUILayer(UIManager::moduleOf(kFirst));  // what else follows a payment
    tap("ButtonGO");
    run();
    EXPECT_TRUE(isOpen(kFirstGift));
    EXPECT_EQ(owned(31024), 1);
    for (const int bid : {15500, 15510}) {  // as their icons told
        const auto piece = std::ranges::find(record().bag().items(), bid, &msg::BagItem::bid);
        // Leaves the test when the piece is missing, before the iterator is dereferenced below.
        ASSERT_NE(piece, record().bag().items().end());
        EXPECT_EQ(piece->chuanqi_star(), 1);
        EXPECT_THAT(piece->chuanqi_ids(), ElementsAre(3200, 1009, 1010));
    }
    EXPECT_EQ(text("Text_17"), "已领取");
    EXPECT_FALSE(GM::hasRedPoint(&shown("ButtonGO")));
    EXPECT_FALSE(shown<Button>("ButtonGO").isTouchable());
    // The button can't be touched any more, so the second claim goes straight through the
    // controller. The count must stay at 1 even when the window is bypassed.
    acts.c12509(1);
    run();
    EXPECT_EQ(owned(31024), 1);
}

// Follows one window through a day by its progress text, "paid/goal". Which goal is chosen depends
// on what is due: the highest when nothing is, otherwise one that can be claimed.
TEST_F(Rewards, OfTheDayLeadToWhatIsDue) {
    const auto chosen = [this] { return text("TextJinDu"); };
    open(kDaily);
    EXPECT_EQ(chosen(), "0/980");  // nothing is due: the highest
    pay(6);
    open(kDaily);
    // A payment of 6 counts as 60, which reaches the goal of 60, so this one is chosen instead of
    // 980.
    EXPECT_EQ(chosen(), "60/60");
    tap("ButtonChongZhi");
    run();
    EXPECT_TRUE(acts._sumList.contains(60));
    // Read after the first claim has paid out, so that any difference further down can only come
    // from the second.
    const int64_t dews = owned(22625);
    acts.c12515(0, 60);  // once more
    run();
    EXPECT_EQ(owned(22625), dews);
    // With 60 claimed nothing is due again, and the choice returns to 980 while the 60 that were
    // paid still count.
    EXPECT_EQ(chosen(), "60/980");

    tap("Image_1");
    EXPECT_EQ(text("Text_24"), "已领取");
    tap("Image_2");
    push("s12519 { sum: 5000 day: 4 }");  // it counts at once, and leaves the choice alone
    run();
    // The sum of 5000 is shown no higher than the goal, and the goal is still the one that Image_2
    // chose.
    EXPECT_EQ(chosen(), "300/300");
    EXPECT_EQ(text("Text_24"), "领取奖励");

    // Rows count from 0. With 4 days counted the second row is due, while the third asks for 3
    // more, that is for 7.
    const auto day = [this](size_t row) { return shown<ListView>("ListView_1").item(row)->find<Button>("Button"); };
    EXPECT_TRUE(GM::hasRedPoint(day(1)));
    day(2)->tap();
    EXPECT_EQ(toast(), "再充值3天即可领取");
    push("s12515 { code: 1 type: 1 val: 2 }");
    run();
    EXPECT_FALSE(day(0)->isTouchable());

    // The day ends for the practice player first, then the event tells the client's listeners. The
    // choice of 300 outlives the night, its progress doesn't.
    player().endDay();
    EventManager::dispatch(EVENT_IN_THE_SMALL_HOURS_24);
    run();
    EXPECT_EQ(chosen(), "0/300");
}

// Looks mostly at what the practice server keeps, without any window. The payments build on each
// other, so the sums further down depend on the order.
TEST_F(Rewards, CountRechargesAndNotTheGiftsThatAreBought) {
    const auto days = [this] { return player().state<msg::KeptRechargeDays>().num(); };
    // A payment with this rebate type counts neither as a day of recharging nor as the first
    // recharge.
    receivePayment(player(), {.rmb = 1, .rebateType = 11});
    EXPECT_EQ(days(), 0);
    EXPECT_FALSE(player().state<msg::s12509>().status());
    // Three payments on one day are one day, but bring 10 points each, which makes the 30 below.
    for (int i = 0; i < 3; ++i) receivePayment(player(), {.rmb = 6});
    EXPECT_EQ(days(), 1);
    EXPECT_EQ(player().today<msg::s13675>().point(), 30) << "each of them makes happy";
    receivePayment(player(), {.rmb = 15});
    EXPECT_TRUE(player().today<msg::s12585>().list().empty()) << "330 together, but no single one of 300";
    receivePayment(player(), {.rmb = 648});
    EXPECT_EQ(player().today<msg::s12585>().list(0).gold(), 3280) << "the best that a single one reaches";
    EXPECT_EQ(player().state<msg::s10945>().vip_lv(), 7) << "6810 gold";
    // Three times 60, then 150 and 6480, make 6810; the rebate payment at the start adds nothing.
    EXPECT_EQ(doneForRank(player(), RankType::dailyRecharge), 6810);

    const auto points = [this] { return player().today<msg::s13675>().point(); };
    const int before = points();
    // That is 54 points: the payments of 15 and 648 bring no further tens, only the sums that they
    // reach, at 8 each.
    EXPECT_EQ(before, 30 + 3 * 8) << "and all three sums";
    for (int i = 0; i < 2; ++i) record().pay(kGold, 10);
    EXPECT_EQ(points(), before + 2 * 4) << "each purchase, too";
    // Running on both sides of the day's end lets everything pending arrive first, and then shows
    // that the new day starts from 0.
    run(2);
    player().endDay();
    run(2);
    EXPECT_EQ(points(), 0) << "midnight is none";
    const int64_t gold = record().asset(kGold);
    receivePayment(player(), {.rmb = 98, .rebateType = 11});
    EXPECT_GE(record().asset(kGold), gold + 980) << "more than the gift costs";
}

TEST_F(Rewards, OfActivitiesHaveATabAsLongAsTheyRun) {
    // Keeps the order of the list, so the comparison also checks how the tabs are sorted.
    const auto tabs = [this] {
        std::vector<std::string> names;
        for (const Node* tab : shown<ListView>("ListView_BiaoQian").items()) names.push_back(tab->name());
        return names;
    };
    // Builds one message with an entry for each id, all ending 600 seconds from now. Each call
    // sends the complete list of what runs.
    const auto schedule = [this](std::initializer_list<int> ids) {
        std::string all = "s10910 {";
        for (int id : ids) all += fmt::format(" list {{ id: {} status: 3 end_time: {} }}", id, practice.time() + 600);
        push(all + " }");
        run();
    };
    schedule({ActivityIconId::dailyConsumeTotal, ActivityIconId::allHappy});
    // Both pages are marked, but 4 is not scheduled, so the hub has to open on page 11 instead of
    // on the first mark.
    acts.redPointInfo[4] = acts.redPointInfo[11] = true;  // the first of them does not run
    open(kHub);
    EXPECT_THAT(tabs(), ElementsAre("Button2", "Button11"));
    EXPECT_TRUE(isShown("ListView_MuBiao"));
    EXPECT_TRUE(GM::hasRedPoint(&shown("Button11")));
    acts.redPointInfo[11] = false;
    // Changing the flag alone redraws nothing; the event is what makes the open hub look at it
    // again.
    EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {134, false});
    EXPECT_FALSE(GM::hasRedPoint(&shown("Button11")));

    open(kHub, Tag{2});
    EXPECT_TRUE(isShown("Text_LeiJi"));
    EXPECT_EQ(text("Text_ShiJian"), "10分");
    // One second past the end of 600, which was shown as 10 minutes before.
    run(601);
    EXPECT_EQ(text("Text_ShiJian"), "活动已结束");

    push(fmt::format("s10910 {{ list {{ id: {} }} }}", ActivityIconId::allHappy));  // the last of them is over
    EXPECT_FALSE(IconMenu::get()->getIconByName("BtnRiChangHuoDong"));
}

TEST_F(Rewards, ForRechargesAndSpendingAreClaimedInRows) {
    pay(30);
    open(kHub, Tag{1});
    EXPECT_EQ(text("Text_LeiJi"), "累计充值：300元宝");
    // The 300 that were paid reach the second row but not the third, whose button still leads to
    // the recharge.
    EXPECT_EQ(claim(2).title(), "充  值");
    const int64_t before = owned(23121);
    claim(1).tap();
    run();
    EXPECT_EQ(claim(1).title(), "已领取");
    EXPECT_EQ(owned(23121), before + 5);

    UIManager::closeAllRunningUILayer();
    open(kHub, Tag{3});
    // Takes the first entry of the map without a check, so a single recharge must have been
    // recorded before it is called.
    const auto single = [this] { return *acts.dailyOnceRechargeGet.begin(); };
    EXPECT_EQ(single().second.count(), 1);
    EXPECT_EQ(claim(0).title(), "领取");
    EXPECT_EQ(claim(1).title(), "充  值");
    acts.c12587(980, ActivityIconId::dailyRechargeOnce);
    run();
    EXPECT_EQ(toast(), "尚不可领取") << "nobody has paid that";
    // Both claims leave before any answer is in. One recharge allows one of them, so the count
    // ends at 1 and the other gives the message checked below.
    acts.c12587(300, ActivityIconId::dailyRechargeOnce);
    acts.c12587(300, ActivityIconId::dailyRechargeOnce);  // one recharge, one claim
    run();
    EXPECT_EQ(single().second.times(), 1);
    EXPECT_EQ(claim(0).title(), "已领取");
    EXPECT_FALSE(acts.redPointInfo[3]);
    EXPECT_EQ(toast(), "尚不可领取");

    // The gold has to be there before it can be spent; only the 500 that are paid count for the
    // page, not the 1000 received.
    record().addAsset(kGold, 1000);
    record().pay(kGold, 500);
    run(1.5);
    EXPECT_EQ(acts.dailyTotalConsume, 500);
    EXPECT_TRUE(acts.redPointInfo[2]);
    acts.c12587(500, ActivityIconId::dailyConsumeTotal);
    run();
    EXPECT_TRUE(acts.dailyTotalConsumeGet.contains(500));

    player().endDay();  // and all of it can be won again
    // The three lists are asked for again after the day's end, and each answer must empty what the
    // client had kept, not add to it.
    acts.c12585(ActivityIconId::dailyRechargeOnce);
    acts.c12586(ActivityIconId::dailyRechargeTotal);
    acts.c12588(ActivityIconId::dailyConsumeTotal);
    run();
    EXPECT_TRUE(acts.dailyOnceRechargeGet.empty() && acts.dailyTotalGet.empty() && acts.dailyTotalConsumeGet.empty());
}

// Shows the same three goals on two kinds of bar. BySteps spaces them evenly, ByValue places each
// at its share of the highest.
TEST_F(Rewards, StandOnABarWhereTheirGoalsAre) {
    // Serves only as the source of the control that is cloned, so each bar starts from an
    // untouched copy.
    struct Page : UIer {
        Page() : UIer("XianShiHuoDong.KuangHuan") {}
    } page;
    std::vector<int> claims;
    // The callback writes into claims by reference, so the list must outlive the bars.
    const GoalUse use{.uiId = kHub, .claim = [&](int num) { claims.push_back(num); }};
    const std::vector<Goal> goals = {
        {10, GoalState::Done, {{.bid = 23200}}}, {20, GoalState::Due, {{.bid = 23200}}}, {100, GoalState::Early, {{.bid = 23200}}}};
    for (const auto places : {GoalBar::BySteps, GoalBar::ByValue}) {
        const auto part = page.getControl("Bar_JiangLi").clone();
        GoalBar bar(*part, use, places);
        bar.show(50, goals);
        bar.show(50, goals);  // the same boxes again
        const auto& boxes = part->find("Node_JiangLi")->children();
        // Three and not six: showing the goals a second time must not add boxes.
        ASSERT_EQ(boxes.size(), 3u);
        const bool isByValue = places == GoalBar::ByValue;
        // Goal 20 is the second of three, at 2/3 of the width by steps, and 20 of 100, at 0.2, by
        // value.
        EXPECT_NEAR(boxes[1]->position().x, part->size().width * (isByValue ? 0.2f : 2 / 3.f), 1);
        // The value 50 fills half of the bar by value. By steps it has passed two goals of three,
        // which gives 66.7 percent; the way from 20 to 100 adds nothing.
        EXPECT_NEAR(part->find<ProgressBar>("LoadingBar_JinDu")->percent(), isByValue ? 50 : 200 / 3.f, 0.1);
        // Every box is tapped, but only the goal that is Due may claim. So each bar adds one 20,
        // and done or early goals add none.
        for (const auto& box : boxes) box->find("Image_2")->children().front()->tap();
        // A goal of 0 would be a division by zero when the share is taken; the bar has to stay at
        // 0 percent.
        bar.show(5, {{.num = 0}});  // a false row
        EXPECT_EQ(part->find<ProgressBar>("LoadingBar_JinDu")->percent(), 0);
    }
    EXPECT_THAT(claims, ElementsAre(20, 20));
}

TEST_F(Rewards, OfTheTreeNeedTheOwnShare) {
    // The common count is set past 30 on the practice side, then requested, so that only the own
    // share is missing when the first claim is refused.
    practice.state<msg::s13657>().set_times(40);
    WishingTree::getInstance().c13655();
    record().addAsset(kGold, 1000);
    run();
    open(kHub, Tag{6});
    const auto take = [this] {
        WishingTree::getInstance().c13656(WishingTree::TreeClaim, 30);
        run();
        return WishingTree::getInstance().dailyTreeGet.contains(30);
    };
    EXPECT_FALSE(take());
    // Six taps, but only three count: the second of each pair comes before the first is answered,
    // and the pause lets the next pair begin afresh.
    for (int i = 0; i < 3; ++i) tap("Button_YuanBao"), tap("Button_YuanBao"), run(0.5);  // in haste: each time once
    EXPECT_EQ(text("Text_GeRen"), "3/3");
    const int64_t dews = owned(22625);
    // take() tells whether 30 is among the claimed, so it is true both times. Only the item count
    // below shows that the second claim paid nothing.
    EXPECT_TRUE(take() && take());
    EXPECT_EQ(owned(22625), dews + 5) << "once";

    run(6 * 60);  // it is over
    const int64_t before = record().asset(kGold);
    WishingTree::getInstance().c13656(WishingTree::TreeByGold);
    // After the end the request must cost no gold, although the role could pay.
    run();
    EXPECT_EQ(record().asset(kGold), before);
}

TEST_F(Rewards, AreDrawnForPointsAndSoldInNumbers) {
    run(5 * 60);  // these begin later
    record().addAsset(kGold, 1000);
    record().pay(kGold, 250);
    run(2);
    open(kHub, Tag{7});
    // Each of the 250 gold spent is a point, and a draw takes 100 of them, which leaves 150
    // further down.
    EXPECT_EQ(text("Text_JiFen"), "250/100");
    tap("Button_ChouQu");
    run(0.5);
    // While the draw is running the button is locked, so a second tap can't spend the other
    // points.
    EXPECT_FALSE(shown<Button>("Button_ChouQu").isTouchable());
    run(4);
    EXPECT_EQ(text("Text_JiFen"), "150/100");
    EXPECT_TRUE(toast().starts_with("恭喜获得")) << toast();

    tap("Button13");
    run(0.5);
    EXPECT_FALSE(acts.redPointInfo[13]);  // it has been seen today
    // The reference is kept across the purchase, so the list must update this row in place instead
    // of building a new one.
    const Node& card = *shown<ListView>("ListView_ShangPin").item(3);
    EXPECT_EQ(card.find<Label>("Text_ShengYu")->text(), "剩余1/1");
    record().addAsset(kGold, 1000);
    run();
    card.find("Button_GouMai")->tap();
    run();
    EXPECT_EQ(card.find<Label>("Text_ShengYu")->text(), "剩余0/1");
    EXPECT_FALSE(card.find("Button_GouMai")->isTouchable());
    const int64_t gold = record().asset(kGold);
    // The button is locked by now, so the request goes past the window; the limit of 1 must hold
    // there too, and no gold may leave.
    LimitedShop::getInstance().c13683(ActivityIconId::shopLimit, 888);
    run();
    EXPECT_EQ(record().asset(kGold), gold) << "no more than that";
}

TEST_F(Rewards, OfTheRiddlesGoToTheQuickest) {
    constexpr int kRiddles = 513;
    push(fmt::format("s13636 {{ ques_bid: 3 ques_seq: 2 ques_num: 8 ques_end_ts: {} }}", practice.time() + 20));
    practice.answerOnce("c13636", "");
    open(kRiddles);
    EXPECT_EQ(text("Text_XuHao"), "第2/8题");
    // The next answer is fixed beforehand, so the outcome doesn't depend on the text typed: an
    // empty s13637 is wrong, the later one is right.
    practice.answerOnce("c13639", "s13637 {}");
    shown<TextField>("Input_MiDi").setText("冬瓜");
    tap("Button_HuiDa");
    run();
    EXPECT_EQ(toast(), "谜底不对，再想一想");
    practice.answerOnce("c13639", "s13637 { right_num: 1 score: 25 is_right: 1 }");
    tap("Button_HuiDa");
    run();
    EXPECT_FALSE(shown<Button>("Button_HuiDa").isTouchable());
    EXPECT_FALSE(shown<ListView>("ListView_PaiMing").items().empty());
}

TEST_F(Rewards, TheRiddlesAreAnnouncedUntilTheyAreOver) {
    run(2 * 60);
    open(kHub, Tag{20});
    push(fmt::format("s13641 {{ status: 1 end_ts: {} }}", practice.time() + 20));
    EXPECT_TRUE(shown("Button_Go").isTouchable());
    push("s13641 {}");
    EXPECT_FALSE(shown("Button_Go").isTouchable());
    // The practice clock moves on while the connection is cut, so no message can announce the
    // start. The page has to learn it after reconnecting.
    practice.cut();  // they begin meanwhile
    practice.step(60);
    run(5);
    EXPECT_TRUE(shown("Button_Go").isTouchable());
    push("s13641 { status: 2 }");
    EXPECT_EQ(text("Text_KaiQiDaoJiShi"), "该活动已结束");
}

TEST_F(Rewards, InRedPacketsAreShared) {
    RedPackets::getInstance().c13626(1);
    run();
    EXPECT_EQ(toast(), "活动未开启");
    run(2 * 60);  // it begins later
    RedPackets::getInstance().c13626(1);
    run();
    ASSERT_TRUE(isOpen(500));
    EXPECT_EQ(shown<ListView>("ListView_LingQu").items().size(), 5u);
    RedPackets::getInstance().c13626(1);
    run();
    EXPECT_EQ(toast(), "红包已经领过了");
}
