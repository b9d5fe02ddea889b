// The recharge window: what payments bring, what can be claimed, and what it hints at.
#include "core/config/GameConfig.h"
#include "core/item/Services.h"
#include "core/pop/IconMenu.h"
#include "core/pop/MainUI.h"
#include "core/role/PayHooks.h"
#include "core/system/EventManager.h"
#include "core/system/GlobalManager.h"
#include "ctrl/events/RechargeActController.h"
#include "ctrl/events/RechargeController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/start/NewTipsManager.h"
#include "engine/host/Web.h"
#include "practice/RoleRecord.h"
#include "practice/events/OpenDays.h"
#include "practice/events/Payments.h"
#include "tests/Game.h"

namespace {

constexpr int kWindow = 303;
// The values serve twice: as the tag that opens the window on a tab, and as the index of that
// tab's dot in _redPoint. They must therefore start at 1.
enum Tab { Tiers = 1, Invest, MonthCard };

// Entering at level 100 matters to the tests: the investment's rewards for 80 and 100 are in
// reach, while those from 120 on are not. The window stays closed until a test calls open, so
// hints can be checked without it.
struct Recharge : testing::Test, Game {
    Recharge() { enter(100); }
    // The gold as the game knows it, not as the server's record has it. A change shows only after
    // a run has brought the server's message.
    int64_t gold() const { return RoleController::getInstance().roleAssetsVo.gold; }
    void open(Tab tab) {
        UIManager::loadUILayer(kWindow, Tag{tab});
        run(0.5);
    }
    void tapAndWait(Node& control) {
        control.tap();
        run();
    }
    RechargeController& recharge = RechargeController::getInstance();
};

TEST_F(Recharge, APaymentBringsItsGoldAndTheFirstOfEachKindMore) {
    open(Tiers);
    const int64_t before = gold();
    // Buys the second tier, which costs 30 and brings 300 gold.
    const auto buy = [this] {
        tapAndWait(*shown("Grid_Dang").children().at(1));
        run(0.5);
    };
    buy();
    // The first payment of a kind brings its gold twice, 300 + 300. The second purchase below adds
    // 300 once, which makes 900 in total.
    EXPECT_EQ(gold(), before + 300 + 300);
    EXPECT_EQ(text("Text_YuanBao"), "300元宝");  // in the window that thanks
    EXPECT_TRUE(isShown("Button_QueDing"));
    // The thanks are dismissed before the next purchase.
    tap("Button_QueDing");
    EXPECT_EQ(recharge._gold, std::set{300});
    buy();
    EXPECT_EQ(gold(), before + 300 + 300 + 300);

    // One of 30 earns the day's gift.
    tap("Button_QueDing");
    run(0.5);
    EXPECT_TRUE(recharge._redPoint[1]);
    // The recharge window itself has to stay open, as its gift button is tapped next.
    UIManager::closeAllRunningUILayer(UIManager::moduleOf(303));  // what else follows a payment
    tap("Button_BangYuan");
    run();
    EXPECT_EQ(shown<Button>("Button_BangYuan").title(), "已领取");
    EXPECT_FALSE(recharge._redPoint[1]);
}

// This needs a game of its own, because the fixture would enter at level 100. The payment goes
// straight to the server, without the window, and the icon must appear on its own.
TEST(FirstRecharge, ShowsWhatItHasEarnedAtAnyLevel) {
    Game game;
    game.enter(50);
    game.run(1);
    // Looks the icon up anew at each call, since it does not exist before the payment.
    const auto icon = [] { return IconMenu::get()->getIconByName("BtnKaiLeiChong"); };
    EXPECT_FALSE(icon());
    receivePayment(game.player(), {.rmb = 98});
    game.run(1);
    EXPECT_TRUE(icon());
    EXPECT_TRUE(RechargeController::getInstance()._redPoint[6]);
}

TEST_F(Recharge, AnOrderIsPaidOnce) {
    // Reports an order as paid, the way the pay screen does, and returns the status: 200 for an
    // open order, 409 for one that is unknown or already settled.
    const auto pay = [this](const std::string& order) {
        return practice.answer("POST", "/pay", "info=" + Web::encode("{\"orderId\": \"" + order + "\"}")).status;
    };
    EXPECT_EQ(pay("1"), 409);  // nobody has ordered that
    open(Tiers);
    const int64_t before = gold();
    // The game's own payment fails once, so the order stays open on the server and the test can
    // settle it by hand. The order's number is then the first key among the open orders.
    practice.answerWebOnce("/pay", {.status = 500});
    tapAndWait(*shown("Grid_Dang").children().at(0));
    run(0.5);
    EXPECT_EQ(gold(), before);
    const std::string order = practice.state<OpenOrders>().begin()->first;
    EXPECT_EQ(pay(order), 200);
    EXPECT_EQ(pay(order), 409);
    run();
    // The smallest tier brings 60, doubled as the first of its kind. The refused repetition has
    // added nothing.
    EXPECT_EQ(gold(), before + 120);
}

TEST_F(Recharge, APaymentIsMadeOnceAndALostConnectionLosesNoGold) {
    record().addAsset(GameConfig::MoneyCodeMap("gold"), 10000);
    open(Tiers);
    const int64_t before = gold();
    const auto buy = [this] { shown("Grid_Dang").children().at(0)->tap(); };
    buy();
    // The second tap comes before the game has run at all and must not start another payment. If
    // it did, the gold would rise by 180 instead of 120.
    buy();
    run(0.5);
    EXPECT_EQ(gold(), before + 60 + 60);  // the first of its kind brings as much again
    buy();
    // The connection is cut before the payment could be answered. The five seconds leave time to
    // connect again, and the 60 gold must be there afterwards.
    practice.cut();  // the pay screen has taken the place of the game
    run(5);
    EXPECT_EQ(gold(), before + 60 + 60 + 60);
}

TEST_F(Recharge, GiftsOfTheDayAreLimited) {
    open(Tiers);
    const int64_t before = gold();
    // The same row is read again after the purchase, so its count and its button have to change in
    // place.
    Node& row = *shown<ListView>("ListView_LiBao").item(0);
    tapAndWait(*row.find("Button_GouMai"));
    run(0.5);
    EXPECT_EQ(gold(), before);
    EXPECT_EQ(row.find<Label>("Text_CiShu")->text(), "已购完");
    EXPECT_FALSE(row.find("Button_GouMai")->isTouchable());
    EXPECT_FALSE(isShown("Button_QueDing"));  // no gold, no thanks for it

    Node& next = *shown<ListView>("ListView_LiBao").item(1);
    for (int taps = 0; taps < 2; ++taps) tapAndWait(*next.find("Button_GouMai"));
    run(0.5);
    EXPECT_EQ(next.find<Label>("Text_CiShu")->text(), "剩余1次") << "for a double tap";
}

TEST_F(Recharge, TheMonthCardPaysBackAtOnceAndByTheDay) {
    record().addAsset(GameConfig::MoneyCodeMap("gold"), 10000);
    open(MonthCard);
    const int64_t before = gold();
    // Clears the record, so that the count further down covers just the purchases made here.
    requests<msg::c12580>();
    practice.answerOnce("c12516", "");  // a slow connection: what the role has now is told later
    // The first tap is at 0 seconds and the loop's first tap at 0.5, both before the game learns
    // at 0.7 that it holds the card. Without this delay the second tap would not test anything, as
    // the card would be known by then.
    TimerTool::addDelay(*this, .7, [this] { recharge.c12516(); });
    shown("Button_GouMai").tap();
    run(.5);
    // The changes add up from the start: the card costs 300, the day's share returns 70, which
    // makes -230, and the payback of 300 leads to 70. The dot stays on until the last of them has
    // been claimed.
    for (const auto& [button, change] : {std::pair{"Button_GouMai", -300}, {"Button_LingQu", -230}, {"Button_LiFan", 70}}) {
        tap(button);
        run(.5);
        EXPECT_EQ(gold(), before + change) << button;
        EXPECT_EQ(recharge._redPoint[MonthCard], change < 70) << button;
    }
    EXPECT_EQ(requests<msg::c12580>().size(), 1u) << "for a double tap";
    for (const int type : {1, 5}) recharge.c12517(type);  // both once more
    run();
    EXPECT_EQ(gold(), before + 70);
    EXPECT_EQ(recharge._monthCardGet, std::set{1});

    auto& kept = player().state<msg::KeptRecharge>();  // the next day
    // One day less on the card is how the server sees that a day has passed. The event makes the
    // game ask again, and the day's share can be claimed once more.
    kept.set_month_card(kept.month_card() - 1);
    EventManager::dispatch(EVENT_IN_THE_SMALL_HOURS_24);
    run();
    EXPECT_EQ(recharge._monthInfo.day, 2);
    EXPECT_TRUE(recharge._redPoint[MonthCard]);
}

TEST_F(Recharge, AnInvestmentPaysForEachLevelAsOftenAsItWasMade) {
    record().addAsset(GameConfig::MoneyCodeMap("gold"), 10000);
    bool isOffered = false;
    Owner owner;
    EventManager::on(owner, EVENT_RECHARGE_INVEST_ICON, [&](const bool& offered) { isOffered = offered; });
    open(Invest);
    const int64_t before = gold();
    // Taps the claim buttons that show and counts them. A row may lack the button or hide it, and
    // both are passed over.
    const auto claim = [this] {  // all that can be claimed
        int claimed = 0;
        for (Node* row : shown<ListView>("ListView_DengJi").items())
            if (Node* button = row->find("Button_LingQu"); button && button->isShown()) tapAndWait(*button), ++claimed;
        return claimed;
    };
    const auto invest = [this](size_t plan) { tapAndWait(*shown<ListView>("ListView_JiHua").item(plan)->find("Button_TouZi")); };
    // This plan costs 1980 and pays 980 at once, 580 for level 80 and 780 for level 100.
    invest(1);
    EXPECT_TRUE(recharge._redPoint[Invest]);
    EXPECT_EQ(claim(), 3);  // at once, for level 80 and for 100
    EXPECT_EQ(gold(), before - 1980 + 980 + 580 + 780);
    EXPECT_FALSE(recharge._redPoint[Invest]);
    // A plan that was bought leaves the list, so the other one moves to index 0 and is what
    // invest(0) takes.
    EXPECT_EQ(shown<ListView>("ListView_JiHua").items().size(), 1u);
    invest(0);
    EXPECT_TRUE(recharge._redPoint[Invest]);
    // The second investment opens the same three rewards again, although they were claimed for the
    // first.
    EXPECT_EQ(claim(), 3);
    EXPECT_TRUE(isOffered);

    // With the rewards of all nine levels taken there is nothing left to offer, and the icon has
    // to go.
    push(
        "s12581 { type: 1 buy_cnt: 1 list: [{ lev: 1 is_get: 1 }, { lev: 80 is_get: 1 }, { lev: 100 is_get: 1 }, { lev: 120 is_get: 1 }, { "
        "lev: 150 is_get: 1 },"
        " { lev: 180 is_get: 1 }, { lev: 220 is_get: 1 }, { lev: 260 is_get: 1 }, { lev: 300 is_get: 1 }] }");
    EXPECT_FALSE(recharge.isInvestShow());
    EXPECT_FALSE(isOffered);
}

// Its dot and its button lead there still.
TEST_F(Recharge, AnInvestmentThatIsClosedSaysSo) {
    record().setLev(351);
    run(1);
    // The dot is on although nothing can be bought, and opening the tab once puts it out.
    EXPECT_TRUE(recharge._redPoint[Invest]);
    open(Invest);
    EXPECT_EQ(text("Text_YiTouZi"), "投资已截止");
    EXPECT_FALSE(isShown("Button_TouZi"));
    EXPECT_FALSE(recharge._redPoint[Invest]);
}

// A phone may end the game while its pay screen is in front.
TEST_F(Recharge, WhoHasPaidWhileAwayIsOfferedWhatHeLacks) {
    record().addAsset(GameConfig::MoneyCodeMap("gold"), 10000);
    OpenDays::set(player(), 30);  // the gifts after the opening are over
    // Enters a payment in the server's record, comes back after a minute and collects the hints
    // that are open. Successive calls show what is offered next, once the earlier offers have been
    // taken up.
    const auto offered = [this](int rmb) {
        player().state<msg::KeptPaid>().add_list()->set_rmb(rmb);
        comeBack(60);
        run(2);
        std::vector<int> tips;
        for (const int tip : {23, 24, 25, 26, 27, 29})
            if (NewTipsManager::getInstance().isTipsOpen(tip)) tips.push_back(tip);
        return tips;
    };
    EXPECT_EQ(offered(648), std::vector{25});  // the investment
    // With the investment and the month card bought, neither may be hinted at again.
    for (const int type : {1, RechargeController::kBuyMonthCard}) RechargeController::getInstance().c12580(type);
    run();
    EXPECT_EQ(offered(648), std::vector{23});  // limited goods
}

TEST_F(Recharge, RefusalsAndRepeatedAnswersChangeNothing) {
    // Asking for the lists a second time must replace them, not add to them.
    const auto tiers = recharge._rechargeList.size();
    recharge.c12543();
    recharge.c13610();
    run();
    EXPECT_EQ(recharge._rechargeList.size(), tiers);
    EXPECT_EQ(recharge._giftList.size(), 3u);
    for (const char* refusal :
        {"s12517 { type: 1 msg: '没有一' }", "s12580 { type: 1 msg: '没有二' }", "s12582 { type: 1 lev: 80 msg: '没有三' }"}) {
        push(refusal);
        EXPECT_NE(std::string(refusal).find(toast()), std::string::npos) << toast();
        // An empty toast would be found in any text, so the line above needs this one to mean
        // something.
        EXPECT_FALSE(toast().empty());
    }
    // The investment is type 1, so this message of type 2 must leave both the card and the
    // investment untouched.
    push("s12581 { is_push: 1 type: 2 buy_cnt: 5 }");
    EXPECT_FALSE(recharge._monthInfo.isGet);
    EXPECT_FALSE(recharge.checkIsInVest());
    EXPECT_EQ(recharge.investTaken(80), 0);
}

TEST_F(Recharge, OffersAreHintedAtFromTheFreeLevelOrTheFirstRechargeOn) {
    const Owner owner;
    bool isNew = true;
    Hooks::isDailyFirstOpen.provide(owner, [&](int) { return isNew; });
    const auto dots = [this] {
        // The event makes the controller work out its dots anew before they are read.
        EventManager::dispatch(EVENT_DAILY_RED_UPDATE);
        return std::vector<bool>{recharge._redPoint[1], recharge._redPoint[2], recharge._redPoint[3]};
    };
    EXPECT_EQ(dots(), (std::vector{true, true, true}));
    // At 79 just the first tab keeps its dot, while level 100 had all three. A first recharge
    // lifts this limit below.
    RoleController::getInstance().roleBaseVo.lev = 79;
    EXPECT_EQ(dots(), (std::vector{true, false, false}));
    RechargeActController::getInstance()._firstState = RechargeActController::Recharged;
    EXPECT_EQ(dots(), (std::vector{true, true, true}));
    isNew = false;
    EXPECT_EQ(dots(), (std::vector{false, false, false}));
}

TEST_F(Recharge, APaymentHintsAtOneFurtherOfferAndAtEachOnce) {
    auto& tips = NewTipsManager::getInstance();
    // Returns the first hint that is open and removes it, so that the next call finds only what
    // its own payment brings, or 0.
    const auto hintAfter = [&](int gold) {
        push("s13684 { gold: " + std::to_string(gold) + " }");
        for (const int tip : {23, 24, 25, 26, 27, 29})
            if (tips.isTipsOpen(tip)) return tips.removeTips(tip), tip;
        return 0;
    };
    const Owner owner;
    bool hasItems = true;
    Hooks::hasTimeItems.provide(owner, [&] { return hasItems; });
    Hooks::hasWeekItems.provide(owner, [] { return true; });
    Hooks::canBuyOpenServerGift.provide(owner, [] { return false; });
    // Empty windows take the place of the shop's, so that an offer can open them without their
    // contents.
    for (const char* window : {"shop.ShopTimeLimit", "shop.ShopWindow"})
        UIer::define(window, [](const Args&) { return std::make_unique<UIer>(); });
    // The sums lie on both sides of the borders: 60 and 61 lead to different offers, 61 and 980 to
    // the same one, and 981 to a third. With vip_lv 1, the same 981 leads to 25 instead of 24.
    EXPECT_EQ(hintAfter(60), 23);
    EXPECT_EQ(hintAfter(61), 26);
    EXPECT_EQ(hintAfter(980), 0);  // that was offered, and nothing comes instead
    EXPECT_EQ(hintAfter(981), 24);
    RoleController::getInstance().roleBaseVo.vip_lv = 1;
    EXPECT_EQ(hintAfter(981), 25);
    EXPECT_TRUE(isShown("Button_QueDing"));
    UIManager::closeAllRunningUILayer();
    // The same sum as in the first call, but a payment with this rebate_type gets no thanks.
    push("s13684 { gold: 60 rebate_type: 2 }");
    EXPECT_FALSE(isShown("Button_QueDing"));
}

}  // namespace
