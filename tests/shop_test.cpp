// The shop with its tabs, goods for a limited time, and what other windows offer of them.
#include <gmock/gmock.h>

#include "bag.pb.h"
#include "core/pop/IconMenu.h"
#include "core/pop/MainUI.h"
#include "core/system/GlobalManager.h"
#include "ctrl/items/ExchangeController.h"
#include "ctrl/items/ShopController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/role/VipController.h"
#include "ctrl/start/SetController.h"
#include "practice/RoleRecord.h"
#include "rechargeact.pb.h"
#include "shop.pb.h"
#include "tests/LostAnswer.h"

using testing::StartsWith;

namespace {

constexpr int kGold = 2, kBoundGold = 3, kHonour = 13;
// kShop and kSale are windows; kWashStones is an entry of the shop and kStone the item it sells.
// One purchase gives 5 stones for 25 gold, which the sums below rest on.
constexpr int kShop = 70, kSale = 457, kWashStones = 3004, kStone = 23400;
constexpr double kDay = 86400;

// Starts each test with gold to spend and no stones, so the number of stones held afterwards is
// exactly what was bought.
struct Shop : testing::Test, Game {
    Shop() {
        enter(60);
        record().addAsset(kGold, 5000);
        hold(kStone, 0);
    }
    ShopController& shop() { return ShopController::getInstance(); }
    Node& cell(size_t at, const char* list = "ListView_ShangPin") { return *shown<ListView>(list).item(at / 2)->children().at(at % 2); }
    std::string textIn(Node& cell, const char* label) { return cell.find<Label>(label)->text(); }
    void choose(Node& cell) { cell.find("Button_GouMai")->tap(), run(0.5); }
    void buy() { shown<ListView>("ListView_Button").item(0)->find("Button_MuBan")->tap(); }  // in the tips
    bool hasRed(const char* icon) { return IconMenu::get()->hasRedTips(icon); }
};

TEST_F(Shop, SellsSomeGoodsOnlySoOftenAWeek) {
    EXPECT_TRUE(hasRed("BtnShangCheng"));
    open(kShop);
    EXPECT_FALSE(hasRed("BtnShangCheng")) << "seen for today";
    EXPECT_EQ(textIn(cell(2), "Text_ShengYu"), "VIP1可购买");
    EXPECT_FALSE(cell(2).find("Button_GouMai")->isTouchable());
    EXPECT_EQ(textIn(cell(4), "Text_ShengYu"), "本周限购：10/10");
    // Remembers the balance instead of assuming 5000, as the role may have had gold before the
    // fixture added some.
    const int64_t gold = record().asset(kGold);
    choose(cell(4));
    // Starting from 1, twelve taps would lead to 13; the week's allowance stops the number at 10,
    // for 10 * 25 gold.
    for (int i = 0; i < 12; ++i) tap("Button_Jia");
    EXPECT_EQ(text("Text_ShuLiang"), "10") << "no more than the week allows";
    EXPECT_EQ(shown("Panel_JiaGe").find<Label>("Text_JiaGe")->text(), "250");
    buy();
    run(0.5);
    EXPECT_EQ(record().itemNum(kStone), 50);
    EXPECT_EQ(record().asset(kGold), gold - 250);
    EXPECT_EQ(textIn(cell(4), "Text_ShengYu"), "本周限购：0/10");
    EXPECT_FALSE(cell(4).find("Button_GouMai")->isTouchable());
    EXPECT_FALSE(shop().isWeekItemCanBuy(kWashStones));
    // Goes past the locked button straight to the request, so the refusal comes from the server
    // and not from the window.
    shop().buy(kWashStones, 1);  // the server has its own eyes
    run(0.5);
    EXPECT_EQ(toast(), "可购买次数不足");
    shop().buy(3002, 1);
    run(0.5);
    EXPECT_EQ(toast(), "VIP等级不足，无法购买");
    // A week later both the allowance and the daily hint are back.
    comeBack(7 * kDay);
    EXPECT_TRUE(shop().isWeekItemCanBuy(kWashStones));
    EXPECT_TRUE(hasRed("BtnShangCheng"));
}

TEST_F(Shop, CountsWhatWasBoughtThoughTheAnswerGotLost) {
    open(kShop);
    // The goods were paid for, but the client didn't hear of it. Four purchases must still show as
    // 20 stones and 6 left of 10, and the quick purchase must not stay marked as under way, since
    // its answer won't come any more.
    loseAnswer(*this, [this] { shop().buy(kWashStones, 4, true); });
    EXPECT_FALSE(shop().isQuickBuy);
    EXPECT_EQ(record().itemNum(kStone), 20);
    EXPECT_EQ(textIn(cell(4), "Text_ShengYu"), "本周限购：6/10");
}

TEST_F(Shop, HasAllowancesForEachVipLevel) {
    // Each entry of weekNum reads as lowest VIP level, highest VIP level, number a week. [1, 9, 2]
    // allows two from VIP 1 to 9 and nothing to VIP 0 or 10; at VIP 9 with one bought, one is
    // left.
    table("shop", R"({"3000": {"id": 3000, "type": 3, "itemBid": 23400, "levMin": 50, "levMax": 60, "weekNum": [[1, 9, 2]]},
                      "3001": {"id": 3001, "type": 3, "itemBid": 23400, "levMin": 61, "levMax": 70, "weekNum": [[0, 9, 2]]}})");
    RoleBaseVo& base = RoleController::getInstance().roleBaseVo;
    for (const auto& [vip, bought, left] :
        std::initializer_list<std::array<int, 3>>{{0, 0, 0}, {1, 0, 2}, {9, 1, 1}, {9, 2, 0}, {10, 0, 0}}) {
        base.vip_lv = vip;
        push(fmt::format("s12540 {{ list {{ id: 3000 day_num: {} }} }}", bought));
        EXPECT_EQ(shop().isWeekItemCanBuy(3000), left > 0) << vip;
        EXPECT_EQ(shop().checkWeekLimit(), left > 0) << vip;
        // The hint looks at the number bought but not at the VIP level: it shows at VIP 0, where
        // nothing can be bought, and goes once two are bought.
        EXPECT_EQ(hasRed("BtnShangCheng"), bought < 2) << "a hint for all, once a day";
    }
    EXPECT_FALSE(shop().isWeekItemCanBuy(3001)) << "not for this level";
    push("s12540 {}");
    // An empty list doesn't remove the entry; it has to be there with 0.
    EXPECT_EQ(shop().limitList.at(3000), 0);
}

TEST_F(Shop, TakesTheCurrencyOfEachTab) {
    // Brings each currency to exactly 4000, whatever the role came with, so that the price can be
    // read off the balance.
    for (const int currency : {kBoundGold, kHonour, 95}) record().addAsset(currency, 4000 - record().asset(currency));
    run();
    for (const auto& [tab, currency, price] : std::initializer_list<std::array<int, 3>>{{4, kBoundGold, 10}, {5, kHonour, 100}}) {
        open(kShop, Tag{tab});
        choose(cell(0));
        buy();
        run(0.5);
        EXPECT_EQ(record().asset(currency), 4000 - price) << tab;
    }
    open(kShop, Tag{4});
    EXPECT_EQ(textIn(cell(4), "Text_ShengYu"), "今日限购：5/5");
    shop().buy(10004, 5);
    run(0.5);
    EXPECT_EQ(textIn(cell(4), "Text_ShengYu"), "今日限购：0/5");
    // The window stays open meanwhile; its line has to change by itself.
    push("s12544 {}");  // a new day
    run(0.5);
    EXPECT_EQ(textIn(cell(4), "Text_ShengYu"), "今日限购：5/5");

    open(kShop, Tag{3, 1});
    choose(cell(4, "ListView"));
    tap("Button_Jia");
    EXPECT_EQ(shown("Panel_JiaGe").find<Label>("Text_JiaGe")->text(), "6000");
    // Two would cost 6000 and only 4000 are there, so the number goes back to one. One costs 3000,
    // which leaves 1000.
    tap("Button_Jian");
    buy();
    run(0.5);
    EXPECT_EQ(record().asset(95), 1000);
    EXPECT_EQ(textIn(cell(4, "ListView"), "Text_ShengYu"), "今日可兑换：1/2");
}

TEST_F(Shop, OpensAtTheGoodsThatAnOfferNames) {
    open(kShop, Tag{2}, 2016);
    auto& list = shown<ListView>("ListView_ShangPin");
    const auto& lines = list.items();
    // Searches all cells by the name shown, because the place of the goods depends on the table.
    // That they exist isn't enough: the list must also have moved down to them.
    const auto wanted = std::ranges::find_if(lines, [this](Node* line) {
        return std::ranges::any_of(line->children(), [this](auto& one) { return textIn(*one, "Text_Name") == "悟道残篇"; });
    });
    ASSERT_NE(wanted, lines.end());
    EXPECT_GT(list.percent(), 50) << "it has scrolled there";
}

TEST_F(Shop, SellsOthersForSomeMinutes) {
    constexpr const char* kIcon = "BtnXianGouTeHui";
    // Asks for each timed entry whether it can be bought now, so the same check serves before and
    // after the offers change.
    const auto onSale = [this] {
        std::vector<int> ids;
        for (const int id : ShopConfig::getShopListByType(ShopConfig::Timed))
            if (shop().isTimeItemCanBuy(id)) ids.push_back(id);
        return ids;
    };
    const std::vector<int> first = onSale();
    ASSERT_EQ(first.size(), 4u);
    ASSERT_TRUE(IconMenu::get()->getIconByName(kIcon));
    open(kSale);
    EXPECT_FALSE(hasRed(kIcon));
    EXPECT_THAT(textIn(cell(0), "Text_ShengYu"), StartsWith("限购："));
    run(125);
    EXPECT_NE(onSale(), first) << "the next ones have come";
    EXPECT_TRUE(hasRed(kIcon));

    const auto now = GM::getCurServerTime();
    // The unknown entry ends far in the future. If it counted as an offer, the icon would stay
    // after all the known ones have run out.
    push("s12540 { type: 1 time_goods { id: 99 timeout: 9999999999 } }");  // unknown goods
    // Each message names a single entry and ends it a second before now; the others keep their
    // times until their turn.
    for (const int id : onSale()) push(fmt::format("s12540 {{ type: 1 time_goods {{ id: {} timeout: {} }} }}", id, now - 1));
    EXPECT_FALSE(IconMenu::get()->getIconByName(kIcon));
    // The icon counts down to the nearest end: first the 30 seconds, and after 31 have passed, the
    // 59 left of the 90.
    push(fmt::format(
        "s12540 {{ type: 1 time_goods {{ id: 12000 timeout: {} }} time_goods {{ id: 12001 timeout: {} }} }}", now + 30, now + 90));
    const auto timeLeft = [&] { return IconMenu::get()->getIconByName(kIcon)->find<Label>("TimeText")->text(); };
    EXPECT_THAT(timeLeft(), StartsWith("00:00:"));
    run(31);
    EXPECT_THAT(timeLeft(), StartsWith("00:00:5")) << "the next end";
    // 12000 has run out and 12001 is bought up here, so nothing holds the icon any longer.
    push("s12541 { code: 1 id: 12001 num: 5 }");  // the last of them
    EXPECT_FALSE(IconMenu::get()->getIconByName(kIcon));
}

TEST_F(Shop, OffersOnTheSpotWhatIsMissing) {
    EXPECT_EQ(shop().offerMissing(30117, 1), ShopController::NotSold);
    // Twelve stones at five a purchase need three purchases, rounded up: 15 stones for 75 gold.
    EXPECT_EQ(shop().offerMissing(kStone, 12), ShopController::Offered) << "also weekly goods";
    run();
    EXPECT_EQ(text("Text_ShuLiang"), "3") << "five in each";
    const int64_t gold = record().asset(kGold);
    buy();
    // The mark is set from the tap until the answer has come, so it is checked on both sides of
    // run().
    EXPECT_TRUE(shop().isQuickBuy);
    run();
    EXPECT_FALSE(shop().isQuickBuy);
    EXPECT_EQ(record().itemNum(kStone), 15);
    EXPECT_EQ(record().asset(kGold), gold - 75);
    // Three were bought above, so seven more use up the ten of the week. The item is then sold
    // out, which is told apart from never being sold.
    shop().buy(kWashStones, 7);
    run();
    EXPECT_EQ(shop().offerMissing(kStone, 1), ShopController::SoldOut);
    EXPECT_FALSE(shop().offerWeekItem(kWashStones));

    // Recognises the purchase panels by a part they contain, among everything else that hangs on
    // the main interface.
    const auto panels = [] {
        std::vector<UIer*> found;
        for (const auto& node : GetMainUI()->getParentNode().children())
            if (auto* panel = dynamic_cast<UIer*>(node.get()); panel && panel->find("Panel_jiajian")) found.push_back(panel);
        return found;
    };
    shop().quickBuy({});
    EXPECT_TRUE(panels().empty());
    shop().quickBuy({{2000, 339}, {24, 339}, {1002, 338}, {1003, 338}});  // the second is unknown
    run();
    const auto two = panels();
    ASSERT_EQ(two.size(), 2u);
    const Rect left = two[0]->box(), right = two[1]->box();
    // The two panels stand side by side without overlapping, and y plus height agrees even if
    // their heights differ.
    EXPECT_LT(left.x + left.width, right.x);
    EXPECT_FLOAT_EQ(left.y + left.height, right.y + right.height);
    two[1]->find("ButtonClose")->tap();
    run();
    EXPECT_TRUE(panels().empty()) << "both";
}

TEST_F(Shop, SellsAFlightToWhoeverHasNoShoes) {
    // Takes all the item at once, or canFly() would succeed from the start.
    record().takeItem(33100, record().itemNum(33100));
    record().addAsset(kBoundGold, 10);
    run();
    int flights = 0;
    const auto fly = [&] { ++flights; };
    EXPECT_FALSE(VipController::getInstance().canFly(fly));
    run(0.5);
    EXPECT_EQ(toast(), "筋斗云符不足，无法飞行");
    // This tick is what lets the later purchase go through without asking again.
    shown<CheckBox>("CheckBox_TiShi").tap();
    tap("Button_GouMai");
    run(0.5);
    EXPECT_EQ(record().itemNum(33100), 1);
    EXPECT_TRUE(VipController::getInstance().canFly(fly));
    record().takeItem(33100, 1);
    run();
    EXPECT_FALSE(VipController::getInstance().canFly(fly));
    EXPECT_EQ(flights, 1) << "bought and used, without a question";
    run(0.5);
    EXPECT_EQ(record().itemNum(33100), 1);
    // Four are wanted and one is held, so three are offered, at 1 each.
    GM::quickBuyCheck("", 33100, 4, {});
    EXPECT_EQ(shown("JiaGe").find<Label>("Text_JiaGe")->text(), "3") << "for those that are missing";
}

TEST_F(Shop, HasFavourableGoodsForEachAndForAll) {
    open(482, Tag{12});
    EXPECT_EQ(textIn(cell(4), "Text_ShengYu"), "限购：3/3  全服剩余：50");
    // No time passes between the taps, so the second comes before the first is answered. It must
    // not buy again: both the own and the common count go down by one.
    for (int taps = 0; taps < 2; ++taps) cell(4).find("Button_GouMai")->tap();
    run(0.5);
    EXPECT_EQ(textIn(cell(4), "Text_ShengYu"), "限购：2/3  全服剩余：49") << "once";
    // The number counts what has been sold to all, not what is left: at 50 of 50 the button locks,
    // although the player still has two of his own.
    push("s13681 { shop_id: 150105 num: 50 }");
    EXPECT_FALSE(cell(4).find("Button_GouMai")->isTouchable());
    shop().buy(150201, 1);
    run(0.5);
    EXPECT_EQ(toast(), "等级不符，无法购买");
}

// Without the fixture, because each round needs a fresh game. The table has to be emptied before
// entering; at level 20 the icon must then stay away, which shows that the level alone doesn't
// bring it.
TEST(ShopIcon, ComesWithItsLevelWhileSomethingIsOnSale) {
    const auto hasIcon = [] { return IconMenu::get()->getIconByName("BtnXianGouTeHui") != nullptr; };
    for (const bool isOnSale : {true, false}) {
        Game game;
        if (!isOnSale) game.table("shopClass", "{}");
        game.enter(19);
        EXPECT_FALSE(hasIcon());
        RoleRecord::of(game.player()).setLev(20);
        game.run(3);
        EXPECT_EQ(hasIcon(), isOnSale);
    }
}

}  // namespace
