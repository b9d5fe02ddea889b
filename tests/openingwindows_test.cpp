// The windows of the days after a server's opening that have icons of their own: wheels, recharges, shops and gifts.
#include <gmock/gmock.h>

#include "controls/ItemIcon.h"
#include "core/config/GameConfig.h"
#include "core/config/ShopConfig.h"
#include "core/system/GetConfig.h"
#include "ctrl/events/MergeServerController.h"
#include "ctrl/events/OpenServerController.h"
#include "ctrl/events/RechargeActController.h"
#include "ctrl/events/RechargeController.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/role/RoleController.h"
#include "email.pb.h"
#include "engine/base/Format.h"
#include "practice/RoleRecord.h"
#include "practice/events/OpenDays.h"
#include "practice/events/OpenGoals.h"
#include "practice/events/Payments.h"
#include "tests/Game.h"
#include "tests/LostAnswer.h"

using namespace GameConfig;
using testing::ElementsAre;
using testing::StartsWith;

namespace {

// Gold and bound gold are different assets with different numbers. The shop comparison below
// accepts prices in either and passes over the other currencies.
constexpr int kGold = 2, kGoldBind = 3, kDay = 24 * 3600;

// Each test gets a fresh game with a role that has already entered. Game is a base class, so its
// helpers can be called directly, and it is built before the reference to the controller is taken.
struct OpeningWindows : testing::Test, Game {
    OpeningWindows() {
        enter(120);
        run();
    }
    // The second of running time lets the server's news of the new day reach the client. A test
    // that needs the moment before calls OpenDays::set itself.
    void setDay(int day) {
        OpenDays::set(player(), day);
        run(1);
    }
    int64_t held(int bid) const { return RoleBagController::getInstance().getBagItemNumByBid(bid); }
    // Both the row and its button are dereferenced unchecked, so the list has to be on screen and
    // have that row. Rows change places after a claim; look the button up again instead of keeping
    // it.
    Button& buttonOf(std::string_view list, size_t row) { return *shown<ListView>(list).item(row)->find<Button>("Button_LingQu"); }
    OpenServerController& opening = OpenServerController::getInstance();
};

struct Wheels : OpeningWindows {
    static constexpr int kWindow = 574;
    // The level is set in the server's record and in the client's copy, so that both sides agree
    // at once on how many spins are allowed.
    Wheels() {
        record().base().set_vip_lv(3);
        RoleController::getInstance().roleBaseVo.vip_lv = 3;
    }
    // The pointer turns whole rounds before it stops, so its rotation grows past 360. The
    // remainder may be near 0 or near 360 for the same place.
    float pointer() { return std::fmod(shown("Node_ZhiZhen").rotation(), 360.f); }
};

}  // namespace

// The price leaves the purse when the turn is accepted, and the win enters it when the pointer
// stands. Between the two, further taps must send nothing, or a hasty player would pay twice.
TEST_F(Wheels, ASpinIsPaidOnceAndWonWhenThePointerStands) {
    open(kWindow);
    const int64_t before = record().asset(kGold);
    EXPECT_EQ(text("Text_JiaGe"), "100");
    // Empties the record of requests, so that the count below covers the three taps and nothing
    // earlier.
    requests<msg::c13607>();
    tap("Button_Choujiang");
    tap("Button_Choujiang");
    run(1);
    tap("Button_Choujiang");  // while it turns
    EXPECT_EQ(requests<msg::c13607>().size(), 1u);
    EXPECT_EQ(record().asset(kGold), before - 100);
    run(2);
    EXPECT_GT(record().asset(kGold), before);
    EXPECT_EQ(text("Text_JiaGe"), "200");  // that of the next one
    EXPECT_EQ(text("Text_yuanbaozhi"), std::to_string(record().asset(kGold)));
    const Node& last = *shown<ListView>("ListView_Show").items().back();
    EXPECT_THAT(textOf(last), StartsWith(player().role().name() + "投入100元宝"));
    tap("Button_Choujiang");
    run(4);
    EXPECT_EQ(opening._goldCnt, 2);
    tap("Button_Choujiang");
    EXPECT_THAT(asked(), testing::HasSubstr("VIP"));  // only two at this level
}

// The sectors belong to the coming spin. As soon as the answer has raised the count to 1, the next
// spin's rates are known, but showing them at once would put the pointer on a prize that was not
// won.
TEST_F(Wheels, ThePointerStandsOnWhatWasWonUntilItWasSeen) {
    open(kWindow);
    const auto sectors = [this] {
        std::vector<std::string> all;
        for (int i = 1; i <= 8; ++i) all.push_back(textOf(*shown("Panel" + std::to_string(i)).find("Rate")));
        return all;
    };
    const auto first = sectors();
    tap("Button_Choujiang");
    run(3);
    ASSERT_EQ(opening._goldCnt, 1);
    EXPECT_EQ(sectors(), first);
    // After a pause to read the result, the window moves on to the rates of the second spin.
    run(4);
    EXPECT_NE(sectors(), first);
}

TEST_F(Wheels, ALostConnectionLosesNoWin) {
    open(kWindow);
    const int64_t before = record().asset(kGold);
    tap("Button_Choujiang");
    run(1);
    EXPECT_EQ(record().asset(kGold), before - 100);
    // Cut between payment and win: the 100 gold are gone and nothing has come back. The win must
    // arrive without a claim from the window, and the reconnect may not start a second turn.
    practice.cut();
    run(8);
    EXPECT_GT(record().asset(kGold), before);
    EXPECT_EQ(opening._goldCnt, 1);
}

// What was paid shows again after a lost answer, so that nobody pays for it twice.
TEST_F(Wheels, ALostAnswerShowsWhatWasPaid) {
    // Enough gold for every purchase below, so that no refusal for lack of money hides what is
    // tested.
    record().addAsset(kGold, 5000);
    open(kWindow);
    const int64_t before = record().asset(kGold);
    loseAnswer(*this, [this] { tap("Button_Choujiang"); });
    EXPECT_GT(record().asset(kGold), before);  // the win came, too
    EXPECT_EQ(text("Text_JiaGe"), "200");

    // The windows share names such as Button_Buy, so the earlier one is closed before the next is
    // searched.
    UIManager::closeAllRunningUILayer();
    open(563);
    Node& first = shown("YuanBaoZhuanChang");
    loseAnswer(*this, [&first] { first.find("Button_GouMai")->tap(); });
    // The reference was taken before the connection was lost. The open window has to update its
    // row in place, and one purchase out of five leaves four.
    EXPECT_EQ(first.find<Label>("Text_ShengYu")->text(), "购买剩余次数：4");

    UIManager::closeAllRunningUILayer();
    open(521);
    loseAnswer(*this, [this] { tap("Button_Buy"); });
    EXPECT_FALSE(shown("Button_Buy").isTouchable());

    UIManager::closeAllRunningUILayer();
    // The cloud shop sells from the second day on, so the day moves before its window opens.
    setDay(2);
    open(572);
    loseAnswer(*this, [this] { tap("Button_Buy"); });
    EXPECT_EQ(text("Text_BuyNum"), "1");

    UIManager::closeAllRunningUILayer();
    open(410);
    Node& gift = *shown<ListView>("List_Tian").item(0);
    loseAnswer(*this, [&gift] { gift.find("Button_LingQu")->tap(); });
    EXPECT_EQ(gift.find<Button>("Button_LingQu")->title(), "已领取");
}

// The wheel's count belongs to a period of the opening and not to the role for good: a spin on the
// first day must not use up one of the period that is open on day 5.
TEST_F(Wheels, EachPeriodHasItsOwnSpins) {
    open(kWindow);
    tap("Button_Choujiang");
    run(4);
    EXPECT_EQ(opening._goldCnt, 1);
    OpenDays::set(player(), 5);
    EventManager::dispatch(EVENT_IN_THE_SMALL_HOURS_24);
    run(1);
    EXPECT_EQ(opening._goldCnt, 0);
}

// Eight sectors lie 45 degrees apart: 2 stands at 90, 3 at 135, and 8 completes the round at 0.
// Numbers above 8 have to find their sector as well, so 12 stops where 2 does.
TEST_F(Wheels, ThePointerStopsAtTheSectorOfTheAnswer) {
    open(kWindow);
    for (const auto& [id, angle] : {std::pair{3, 135.f}, {12, 90.f}, {2, 90.f}, {8, 0.f}, {19, 45.f}}) {
        push(fmt::format("s13607 {{ type: 1 open_type: 22 cnt: 1 id: {} }}", id));
        run(2.5);
        // The cosine of the difference is 1 for equal directions, whatever the number of rounds:
        // 359.9 and 0 count as the same place. A tolerance of .001 allows about 2.5 degrees.
        EXPECT_NEAR(std::cos((pointer() - angle) * 3.14159f / 180), 1, .001) << id;
    }
}

// Several obstacles can hold at once, and the player is told one. With enough gold and ten spins
// used, the toast names the spent count and not the VIP level. Without gold, the missing gold
// comes first.
TEST_F(Wheels, WhatForbidsASpinIsSaidInItsOrder) {
    open(kWindow);
    record().addAsset(kGold, 10000);
    run(1);
    push("s13607 { open_type: 22 cnt: 10 }");  // all that anybody may have
    tap("Button_Choujiang");
    EXPECT_EQ(toast(), "您的转盘次数已全部用完");
    record().pay(kGold, record().asset(kGold));
    run(1);
    tap("Button_Choujiang");
    EXPECT_THAT(asked(), StartsWith("元宝不足"));
    // Neither of the two taps may have sent a turn.
    EXPECT_EQ(requests<msg::c13607>().size(), 2u);  // those of the beginning
}

TEST_F(Wheels, TheNewestWinStandsLast) {
    // Loaded without letting time run, so the pushed records are the first that the list gets.
    UIManager::loadUILayer(575);  // its own records have yet to come
    // The whole list arrives with the newest win first and is shown the other way round, A before
    // B. News is added at the end, and a win with the other wheel's number is left out. The
    // amounts are 100 * 200 / 100 = 200 and 300 * 110 / 100 = 330.
    push("s13608 { open_type: 23 list { name: 'B' val: 100 rate: 150 type: 2 } list { name: 'A<b>' val: 100 rate: 200 type: 2 } }");
    push("s13608 { open_type: 23 type: 1 list { name: 'C' val: 300 rate: 110 type: 2 } }");
    push("s13608 { open_type: 22 type: 1 list { name: 'D' val: 300 rate: 110 type: 1 } }");  // of the other wheel
    std::vector<std::string> lines;
    for (const Node* row : shown<ListView>("ListView_Show").items()) lines.push_back(textOf(*row));
    EXPECT_THAT(lines,
        ElementsAre("A<b>投入100元宝，获得2倍，赢得200绑定元宝", "B投入100元宝，获得1.5倍，赢得150绑定元宝",
            "C投入300元宝，获得1.1倍，赢得330绑定元宝"));
}

// The days count from the role's registration, so two days back make this the third. Today's row
// comes first, because it is the one that a payment can still fill.
TEST_F(OpeningWindows, EachDaysRechargesAreClaimed) {
    player().role().set_reg_time(practice.time() - 2 * kDay);
    open(520);
    EXPECT_THAT(rows("ListView_LieBiao", {"Text_MuBiao"}).front(), StartsWith("第3天"));
    EXPECT_THAT(rows("ListView_LieBiao", {"Text_MuBiao"}).back(), StartsWith("第2天"));
    EXPECT_EQ(text("Text_Day"), "3天");
    EXPECT_FALSE(buttonOf("ListView_LieBiao", 0).isTouchable());
    receivePayment(player(), {.rmb = 30});
    run(1);
    const int64_t pets = held(20614);
    buttonOf("ListView_LieBiao", 0).tap();
    run(1);
    EXPECT_EQ(held(20614), pets + 1);
    EXPECT_EQ(buttonOf("ListView_LieBiao", 0).title(), "已领取");
    // Day 1 is claimed and so is the prize for 3 days, so the heading has to move on to the prize
    // for 5.
    push("s12589 { reg_day: 1 day_list: 3 }");
    EXPECT_EQ(text("Text_Day"), "5天");  // the next prize
}

// 30 paid are 300 gold, which fill the first reward and leave the next at 300 of 980. The claimed
// row sinks below the open ones, to index 3.
TEST_F(OpeningWindows, AllRechargesCountInTheRechargeWindow) {
    receivePayment(player(), {.rmb = 30});
    run(1);
    RechargeActController::getInstance().c12587(300, RechargeActController::kServerTotal);
    run(1);
    // A reference and not a copy: the second check has to see what opening the window changed.
    const bool& isDue = RechargeController::getInstance()._redPoint[6];
    EXPECT_TRUE(isDue);  // news of the day
    open(303, Tag{6});
    EXPECT_FALSE(isDue);
    EXPECT_EQ(rows("ListView_LieBiao", {"Text_MuBiao"}).front(), "累计充值980元宝\n(300/980)");
    EXPECT_EQ(buttonOf("ListView_LieBiao", 3).title(), "已领取");
    // The row in front is not reached yet, so its button leads to the place where gold is bought
    // instead of claiming.
    buttonOf("ListView_LieBiao", 0).tap();
    run(.5);
    EXPECT_TRUE(isShown("Grid_Dang"));  // where gold is sold
    setDay(8);
    open(303, Tag{6});
    EXPECT_FALSE(isShown("ListView_LieBiao"));
}

// Its last reward is one, and shows.
TEST_F(OpeningWindows, AMissingMountLeadsToTheRecharges) {
    hold(21050, 0);
    open(58, Tag{2}, BagItem{.bid = 21050});
    tap("Btn_ShengXing");
    run(.5);
    EXPECT_THAT(rows("ListView_LieBiao", {"Text_MuBiao"}), testing::Contains(StartsWith("累计充值6480元宝")));
    EXPECT_FALSE(RechargeActController::getInstance().isScrollToBottom);
    UIManager::closeAllRunningUILayer();
    setDay(8);
    open(58, Tag{2}, BagItem{.bid = 21050});
    tap("Btn_ShengXing");
    run(.5);
    EXPECT_FALSE(isShown("ListView_LieBiao"));
}

// The gifts go on sale and off again by the opening day, and each can be bought once. The limit
// has to hold in the window, where the button locks, and on the server, which gets a direct
// request below.
TEST_F(OpeningWindows, ValueGiftsAreSoldOnTheirDays) {
    record().addAsset(kGold, 10000);
    open(521);
    EXPECT_EQ(text("Text_CiShu"), "1/1");
    const int64_t before = record().asset(kGold);
    tap("Button_Buy");
    tap("Button_Buy");
    run(1);
    EXPECT_EQ(record().asset(kGold), before - 188);
    EXPECT_EQ(text("Text_CiShu"), "0/1");
    EXPECT_FALSE(shown("Button_Buy").isTouchable());
    // Sent past the locked button, so that the server alone has to refuse it.
    OpenServerController::getInstance().c13606(1, 1);
    run();
    EXPECT_EQ(record().asset(kGold), before - 188) << "one for each";
    tap("Button2");  // from tomorrow on
    EXPECT_EQ(text("Text_ShiJian"), "1天");
    EXPECT_FALSE(shown("Button_Buy").isTouchable());
    // The window stays open over midnight, and the second gift's button must unlock without
    // reopening.
    setDay(2);  // midnight
    EXPECT_TRUE(shown("Button_Buy").isTouchable());
    setDay(5);
    open(521);
    EXPECT_EQ(text("BitmapFontLabel_1"), "520");  // the first one that is on sale
    tap("Button1");
    EXPECT_EQ(text("Text_ShiJian"), "活动已结束");
}

TEST_F(OpeningWindows, APrizeIsShownAsTheRowsSay) {
    // Builds a table with one gift, putting the given rows and picture into it, opens the window
    // and returns how many nodes the prize panel holds.
    const auto look = [this](const std::string& rows, const std::string& picture = "") {
        table("open",
            R"({"panicBuying": {"1": [{"id": 1, "name": "礼包", "openDay": 1, "days": 3, "gold": 1, "num": 1, "item": [[35027, 1, 1, 0, []], [22625, 1, 1, 0, []]], "showItem": [22625],
                          "res": 9002, "resRate": [50, 100], "careerRes": )" +
                rows + R"(, "res2": ")" + picture + R"("}]}})");
        open(521);
        return shown("Panel_Show").children().size();
    };
    const int career = RoleController::getInstance().roleBaseVo.career;
    // The careers are 1 and 2, so 3 minus the role's own is the other one. Rows with career 0 hold
    // for both.
    EXPECT_EQ(look(fmt::format("[[{}, 21005, 0]]", 3 - career)), 0u);  // nothing for this career
    for (const char* rows : {"[[0, 120, 11]]", "[[0, 20001, 0]]", "[[0, 21005, 0]]", "[[0, 22313, 0]]"}) EXPECT_EQ(look(rows), 1u) << rows;
    EXPECT_EQ(look("[]", "default_image.png"), 1u);
    // showItem names 22625, the second of the two items, so the effect belongs to Item2 alone.
    EXPECT_FALSE(shown("Item1").find("Effect"));
    EXPECT_EQ(shown("Item2").find("Effect")->scale().x, .5f);
}

// Two quick taps cost 480 once. The row is kept by reference while the day changes, which shows
// that the open window swaps its offer in place.
TEST_F(OpeningWindows, GroupBuysAreSharedByAll) {
    record().addAsset(kGold, 1000);
    open(563);
    EXPECT_EQ(text("Text_Title"), "坐骑助力");
    Node& first = shown("YuanBaoZhuanChang");
    EXPECT_EQ(first.find<Label>("Text_Name")->text(), "坐骑大礼");
    const int64_t before = record().asset(kGold);
    first.find("Button_GouMai")->tap();
    first.find("Button_GouMai")->tap();
    run(1);
    EXPECT_EQ(record().asset(kGold), before - 480);
    EXPECT_EQ(first.find<Label>("Text_ShengYu")->text(), "购买剩余次数：4");
    setDay(3);  // the next one has begun, while the window is open
    EXPECT_EQ(first.find<Label>("Text_Name")->text(), "宠物大礼");
}

// A check of the tables: a group buy that costs as much as the shop's daily offer would be no
// bargain.
TEST_F(OpeningWindows, GroupBuysCostLessThanTheShopAsksEveryDay) {
    for (const auto& [type, offers] : GetConfig("open")["mountPetHelp"].entries())
        for (const Value& offer : offers.items()) {
            const Price price(offer["gold_bind"].toInt() ? "gold_bind" : "gold", offer["price"].toInt64());
            for (const auto& [id, goods] : GetConfig("shop").entries()) {
                // Goods with a limit by day, by week or for the opening may be cheaper on purpose,
                // so they are not compared.
                const bool isLimited = goods["dayNum"].toInt() || goods["weekNum"].size() || goods["openNum"].toInt();
                if (isLimited || goods["itemBid"].toInt() != offer["item_bid"].toInt()) continue;
                const Price inShop = ShopConfig::getPrice(goods);
                if (inShop.currency == kGold || inShop.currency == kGoldBind) { EXPECT_LT(price.num, inShop.num) << offer["name"].text(); }
            }
        }
}

// What was not claimed in time comes by mail, once.
TEST_F(OpeningWindows, NoPaidPrizeIsLost) {
    record().addAsset(kGold, 1000);
    receivePayment(player(), {.rmb = 30});
    opening.c14123(1, 1);
    run(3);
    // Counts by title, so that the wedding gift, which has a title of its own, does not mix with
    // the other late rewards.
    const auto mails = [this](const char* title = "活动奖励补发") {
        return std::ranges::count(player().state<msg::KeptMails>().list(), title, &msg::Mail::title);
    };
    EXPECT_EQ(mails(), 0);
    setDay(3);  // the first group buy is over: two days with a purchase each half an hour
    run(3);
    EXPECT_EQ(mails(), 3);
    OpenGoals::married(practice, player().role().rid(), 1);
    setDay(8);
    run(3);
    EXPECT_EQ(mails(), 4);
    EXPECT_EQ(mails("新婚豪礼"), 1);
    // Moving the registration alone brings the fifth mail, as these days end apart from the
    // server's.
    player().role().set_reg_time(practice.time() - 8 * kDay);
    run(3);
    EXPECT_EQ(mails(), 5);
}

// The same button first leads to the wedding and then claims the gift. The marriage takes place
// while the window is open, so the title has to follow the news, and after the claim the button
// locks.
TEST_F(OpeningWindows, NewlywedsAreGivenAGift) {
    setDay(2);
    open(564);
    EXPECT_EQ(shown<Button>("Button_1").title(), "前往结婚");
    OpenGoals::married(practice, player().role().rid(), 1);
    run(1);
    EXPECT_EQ(shown<Button>("Button_1").title(), "领取奖励");
    const int64_t gems = held(35007);
    tap("Button_1");
    run(1);
    EXPECT_EQ(held(35007), gems + 1);
    EXPECT_FALSE(shown("Button_1").isTouchable());
}

// The opening's and the merge's cloud shops run at the same time and use the same messages, told
// apart by their type. A share bought in the first must not show in the second, which still starts
// at 0.
TEST_F(OpeningWindows, EachCloudShopSellsItsOwnShares) {
    record().addAsset(kGold, 1000);
    setDay(2);
    OpenDays::merge(player(), 3);
    run(2);
    for (const int window : {572, 579}) {
        UIManager::closeAllRunningUILayer();
        open(window);
        EXPECT_EQ(text("Text_BuyNum"), "0") << window;
        tap("Button_Buy");
        run(1);
        EXPECT_EQ(text("Text_BuyNum"), "1") << window;
    }
    EXPECT_EQ(opening.cloudShop.info.buy_num(), 1);
    // The merge's window is the one still open. The news of its draw has to show the winner's name
    // there at once.
    push("s13696 { type: 3 items { bid: 35026 num: 1 } roles { rid: 7 name: '八戒' } }");
    run(.5);
    EXPECT_EQ(text("Text_Name"), "八戒");
}
