// The players' market: its goods, the own stall and purchase requests.
#include <gmock/gmock.h>

#include "bag.pb.h"
#include "chat.pb.h"
#include "core/item/ItemTips.h"
#include "core/pop/ChatLinks.h"
#include "core/pop/IconMenu.h"
#include "core/system/GlobalManager.h"
#include "ctrl/items/MarketController.h"
#include "ctrl/items/RoleBagController.h"
#include "market.pb.h"
#include "practice/RoleRecord.h"
#include "practice/server/Companion.h"
#include "tests/Game.h"
#include "tests/LostAnswer.h"

using testing::ElementsAre, testing::HasSubstr;

namespace {

// In order: the number of the market's window, the asset that pays for everything here, and the
// item most tests trade with.
constexpr int kMarket = 18, kGold = 2, kStone = 20000;
// The tabs of the market, counted from 1 as the window's Tag expects them.
enum { Buy = 1, Stall, Wanted };

// Each test begins with a role of level 100, 10,000 gold, twenty stones and a market of which the
// server has kept nothing. The tests act as the player through the window or through
// MarketController, and compare that with what the practice server holds in record() and
// KeptMarket.
struct Market : testing::Test, Game {
    Market() {
        enter(100);
        record().addAsset(kGold, 10'000);
        hold(kStone, 20);
        player().practice().state<msg::KeptMarket>().Clear();
    }
    MarketController& market() { return MarketController::getInstance(); }
    int64_t gold() { return record().asset(kGold); }
    // The id of the stack in the bag, which the stall is told instead of the item's bid. There has
    // to be a stone in the bag, as the result is not checked.
    int64_t stone() { return RoleBagController::getInstance().getBagItemByBid(kStone)->id; }
    Node& row(size_t at, const char* list = "ListView") { return *shown<ListView>(list).item(at); }
    std::string in(Node& row, const char* label) { return row.find<Label>(label)->text(); }
    // Enters a number as a player does: tap the field, then one key for each digit, then the key
    // that confirms. "101" thus taps 1, 0 and 1.
    void type(std::string_view field, const std::string& digits) {
        tap(field);
        for (const char digit : digits) tap(fmt::format("Button_{}", digit));
        tap("Button_Hao");
    }
    // Gives the server's own record of an offer, so a change made here is unknown to the client
    // until a message or an answer tells it. An unknown id gives one shared empty object.
    msg::MarketGoods& kept(int64_t id) {
        for (auto& offer : *practice.state<msg::KeptMarket>().mutable_offers())
            if (offer.goods().goods_id() == id) return *offer.mutable_goods();
        static msg::MarketGoods none;
        return none;
    }
};

}  // namespace

// --- Goods of others

TEST_F(Market, SellsWhatOthersOffer) {
    open(kMarket, Tag{Buy});
    ASSERT_GT(shown<ListView>("ListView").items().size(), 3U);
    // A copy, because the purchase takes the entry out of the list while its price and number are
    // still needed for the checks.
    const MarketGoods goods = market().goldList.front();
    const int64_t before = gold(), held = record().itemNum(goods.bid);
    const size_t offers = shown<ListView>("ListView").items().size();
    row(0).tap();
    run(0.5);
    // The tap on the row has brought up the item's tips, whose first button buys all that is left
    // of the goods.
    shown<ListView>("ListView_Button").item(0)->find("Button_MuBan")->tap();
    run(0.5);
    EXPECT_EQ(toast(), "购买成功");
    EXPECT_EQ(gold(), before - goods.price);
    EXPECT_EQ(record().itemNum(goods.bid), held + goods.left());
    EXPECT_EQ(std::ranges::count(market().goldList, goods.goods_id, &MarketGoods::goods_id), 0);
    EXPECT_EQ(shown<ListView>("ListView").items().size(), offers - 1);
    // Asks for the same goods once more, past the window that no longer lists them, to see the
    // server's refusal.
    market().c11524(goods.goods_id, goods.goods_type, 1, goods.price);
    run();
    EXPECT_EQ(toast(), "该商品已售出或下架");
    UIManager::closeAllRunningUILayer();
    open(kMarket, Tag{Buy});
    EXPECT_EQ(market().goldList.size(), shown<ListView>("ListView").items().size()) << "it begins anew";
}

TEST_F(Market, CountsPagesAnewWithEachOrder) {
    open(kMarket, Tag{Buy});
    // Reading the requests throws away those of the opening, so that the first one counted below
    // comes from the first tap.
    requests<msg::c11520>();
    const auto answer = [](int first, int num) {
        std::string goods = "s11520 { group_id: 1";
        for (int i = 0; i < num; ++i) goods += fmt::format(" goods {{ goods_id: {} bid: 20000 quantity: 3 price: 10 }}", first + i);
        return goods + " }";
    };
    // The answers are used up in order: one for each of the two taps and a third for the next
    // page.
    practice.answerOnce("c11520", answer(100, 20));
    practice.answerOnce("c11520", answer(200, 20));
    practice.answerOnce("c11520", answer(300, 5));
    // Two taps without a pause send two orders, sort type 3 and then 2, before either answer is
    // there.
    shown("ImageShangJianTou2").tap();
    shown("ImageShangJianTou2").tap();
    run(0.5);
    EXPECT_EQ(shown<ListView>("ListView").items().size(), 20U) << "both answers have come, and the later one counts";
    // Reaching the end of the list asks for more. With 20 rows shown the next index is 21, and the
    // five goods that come are added to make 25.
    shown<ListView>("ListView").jumpToPercent(100);
    run(0.5);
    const auto asked = requests<msg::c11520>();
    ASSERT_GE(asked.size(), 3U);
    EXPECT_THAT((std::vector{asked[0].sort_type(), asked[1].sort_type(), asked[2].index()}), ElementsAre(3, 2, 21));
    EXPECT_EQ(shown<ListView>("ListView").items().size(), 25U);
}

TEST_F(Market, NamesPricesOfOnePiece) {
    open(kMarket, Tag{Buy});
    // The price is that of all the pieces left. Goods 1 has 5 - 2 = 3 of them, and 11 / 3 gives
    // 3.7; goods 2 has 2 / 3, which is told as less than 1. Goods 4 is sold out and gets no price
    // for one piece, and goods 5 gets no row.
    push(
        "s11520 { group_id: 4 goods { goods_id: 1 bid: 20000 quantity: 5 sold_num: 2 price: 11 } goods { goods_id: 2 bid: 20000 quantity: "
        "3 price: 2 }"
        " goods { goods_id: 3 bid: 20000 quantity: 5 price: 10 } goods { goods_id: 4 bid: 20000 quantity: 5 sold_num: 5 price: 10 } goods "
        "{ goods_id: 5 bid: 4711 quantity: 1 price: 1 } }");
    EXPECT_EQ(rows("ListView", {"Score1", "Score2"}), (std::vector<std::string>{"3.7 11", "< 1 2", "2 10", "10"}));
    // Each code changes the list in its own way. Code 4 leaves goods 3 with one piece at 2, code 3
    // takes goods 2 out, and code 6 leaves the list alone and asks the player with the text of the
    // server.
    push(
        "s11524 { code: 4 goods_id: 3 sold_num: 4 price: 2 } s11524 { code: 3 goods_id: 2 } s11524 { code: 6 goods_id: 1 msg: '元宝不足' "
        "}");
    EXPECT_EQ(rows("ListView", {"Score1", "Score2"}), (std::vector<std::string>{"3.7 11", "2 2", "10"}));
    EXPECT_THAT(asked(), HasSubstr("元宝不足"));
    push("s11524 { code: 5 goods_id: 1 price: 11 }");
    // 11 for three pieces was 3.7 before and is cut to 3 here.
    EXPECT_EQ(rows("ListView", {"Score1", "Score2"}).at(0), "3 11") << "a new price is told in whole gold";
}

TEST_F(Market, TellsStagesAndLevels) {
    const auto told = [](bool isEquip, const char* row) { return MarketController::getItemStageOrLevel(isEquip, Value::parseJson(row)); };
    EXPECT_EQ(told(true, R"({"stage": 5})"), "5阶");
    // Level 370 is the last told as such; from there on counting begins again, so 371 is 371 - 370
    // = 1.
    EXPECT_EQ(told(false, R"({"lev": 370})"), "Lv.370");
    EXPECT_EQ(told(false, R"({"lev": 371})"), "巅峰1级");
}

TEST_F(Market, FindsGoodsByAPartOfTheirName) {
    open(kMarket, Tag{Buy});
    tap("Button_SouSuo");
    auto& field = shown<TextField>("TextField_MingZi");
    field.focus();
    field.type("断蛟");
    run();
    // Three kinds of the item share this name. They make a single row here, and tapping it asks
    // for all three at once.
    EXPECT_EQ(rows("ListView_JieGuo", {"Text_Name"}), (std::vector<std::string>{"5阶·断蛟刀"}));
    requests<msg::c11520>();
    row(0, "ListView_JieGuo").tap();
    run(0.5);
    EXPECT_THAT(requests<msg::c11520>().at(0).item_bid(), ElementsAre(10025, 10027, 10028));
    row(1, "listview").children()[0]->tap();  // the first kind of the open group
    // Choosing a kind by hand must drop the names of the search, or the list would stay narrowed
    // to them.
    EXPECT_THAT(requests<msg::c11520>().at(0).item_bid(), ElementsAre()) << "back to all of them";
    // The search is opened again so that closing the windows finds it open.
    tap("Button_SouSuo");
    UIManager::closeAllRunningUILayer();
    run();
    EXPECT_FALSE(isShown("TextField_MingZi")) << "it ends with the market";
}

TEST_F(Market, AsksAgainForAPageThatWasLost) {
    // The request for the first page gets no answer, and then the connection goes. The ten seconds
    // leave time to connect again and to ask once more.
    practice.silent = true;
    open(kMarket, Tag{Buy});
    practice.cut();
    practice.silent = false;
    run(10);
    EXPECT_FALSE(shown<ListView>("ListView").items().empty());
}

// --- The own stall

TEST_F(Market, PaysForOneAdvertWhenTappedTwice) {
    market().isOpenAdTips = false;
    market().c11522(stone(), 10, 100);
    run();
    market().c11529(market().myGoldList.begin()->first);  // the free one
    open(kMarket, Tag{Stall});
    const int64_t before = gold();
    // Both taps come before the first answer. One piece of gold may go, not two.
    for (int i = 0; i < 2; ++i) row(0, "ListViewShop").find("ImagexiaoLaba")->tap();
    run(0.5);
    EXPECT_EQ(gold(), before - 1);
}

TEST_F(Market, PutsGoodsOnSaleAndBringsTheirGold) {
    // One gold for ten pieces is below what the server accepts, and the goods stay in the bag.
    market().c11522(stone(), 10, 1);
    run();
    EXPECT_EQ(toast(), "价格不合理");
    open(kMarket, Tag{Stall});
    EXPECT_EQ(text("ItemNum"), "0/10");
    // A copy of the bag's entry, since the tips keep it while the stack leaves the bag.
    const BagItem stones = *RoleBagController::getInstance().getBagItemByBid(kStone);
    ItemTips{.bid = kStone, .item = stones, .uiId = 311}.show();
    shown<ListView>("ListView_Button").items().front()->find("Button_MuBan")->tap();
    run(0.5);
    EXPECT_EQ(text("TextLatelyPrice"), "30") << "nobody sold one yet: the usual price";
    EXPECT_EQ(text("ItemRequire"), "使用等级：不限");
    tap("ButtonYes");
    EXPECT_EQ(toast(), "请输入总价");
    // All twenty stones are to be sold, and the lowest total is 2: the form raises the 1 by
    // itself. For one piece that is 2 / 20, hence less than 1.
    type("ImageAllPriceDi", "1");
    EXPECT_EQ(text("TextAllPrice"), "2");
    EXPECT_EQ(text("TextlPrice"), "< 1");
    type("ImageAllPriceDi", "101");
    // 101 / 20 is 5.05, and whole gold is shown.
    EXPECT_EQ(text("TextlPrice"), "5");
    tap("ButtonYes");
    run(0.5);
    EXPECT_FALSE(isShown("ButtonYes"));
    EXPECT_EQ(record().itemNum(kStone), 0);
    EXPECT_EQ(text("ItemNum"), "1/10") << "the server tells of it";

    const int64_t id = market().myGoldList.begin()->first, before = gold();
    msg::s11528 news;
    // Plays a sale to others: the server's record is changed first, then the player is told of it
    // with the same numbers.
    kept(id).set_sold_num(7);
    *news.add_goods() = kept(id);
    player().send(news);
    run();
    // 7 / 20 of 101 is 35.35, so 35, and a fifth of that is 7.
    EXPECT_EQ(in(row(0, "ListViewShop"), "Score1"), "28") << "seven of twenty, 35, less a fifth";
    EXPECT_TRUE(IconMenu::get()->hasRedTips("BtnJiaoYi"));
    for (int i = 0; i < 2; ++i) row(0, "ListViewShop").tap();  // too fast
    run(0.5);
    EXPECT_EQ(toast(), "获得28元宝");
    // The two taps together bring the gold once, and the pieces already paid for must not be paid
    // again later.
    EXPECT_EQ(gold(), before + 28);
    EXPECT_EQ(text("goldNum"), "28");
    market().c11531(id, 500);
    run();
    EXPECT_EQ(toast(), "该商品不能改价") << "some have paid the old one";
    EXPECT_FALSE(IconMenu::get()->hasRedTips("BtnJiaoYi"));
    // Lets the offer run out with thirteen pieces unsold; the client has to notice the end by its
    // own clock.
    kept(id).set_end_ts(practice.time() + 2);
    kept(id).set_price(1'000'000);  // nobody buys more until then
    *news.mutable_goods(0) = kept(id);
    player().send(news);
    run(5);
    EXPECT_TRUE(IconMenu::get()->hasRedTips("BtnJiaoYi")) << "it has ended meanwhile";
    EXPECT_TRUE(row(0, "ListViewShop").find("Down1")->isVisible());
    // Only the server knows of the eighth piece. Taking the goods back has to go by its count,
    // which returns 20 - 8 = 12 stones and pays for one more.
    kept(id).set_sold_num(8);  // in the last moment
    row(0, "ListViewShop").tap();
    run(0.5);
    EXPECT_EQ(record().itemNum(kStone), 12);
    EXPECT_GT(gold(), before + 28);
    EXPECT_TRUE(isShown("TextTips"));
}

TEST_F(Market, ForgetsWhatWentWhileTheConnectionWasLost) {
    market().c11522(stone(), 10, 100);
    run();
    // The server has carried out the order but the client never hears so. After the connection is
    // back, both the bag and the stall have to agree with the server.
    loseAnswer(*this, [&] { market().c11523(market().myGoldList.begin()->first); });
    EXPECT_EQ(record().itemNum(kStone), 20);
    EXPECT_TRUE(market().myGoldList.empty());

    market().c11522(stone(), 10, 100);
    run();
    open(kMarket, Tag{Stall});
    const int64_t id = market().myGoldList.begin()->first;
    kept(id).set_sold_num(5);
    loseAnswer(*this, [&] { market().c11525(id); });
    // Five of ten sold at 100 make 50, less a fifth.
    EXPECT_EQ(text("goldNum"), "40");

    open(kMarket, Tag{Buy});
    const MarketGoods goods = market().goldList.front();
    loseAnswer(*this, [&] { market().c11524(goods.goods_id, goods.goods_type, goods.quantity, goods.price); });
    // The bought goods must go from the list even though no answer named them.
    EXPECT_FALSE(std::ranges::count(market().goldList, goods.goods_id, &MarketGoods::goods_id));

    market().c11537(kStone, 1, 10, 0);
    run();
    open(kMarket, Tag{Wanted});
    tap("buttonCell2");  // the own ones
    run(0.5);
    ASSERT_EQ(shown<ListView>("ListView").items().size(), 1U);
    // A new request is the last one the server keeps, so the element before the end is the
    // player's own.
    loseAnswer(*this, [&] { market().c11538(std::prev(practice.state<msg::KeptMarket>().wanted().end())->goods_id()); });
    EXPECT_TRUE(shown<ListView>("ListView").items().empty());
}

TEST_F(Market, OrdersTheStall) {
    const int64_t now = GM::getCurServerTime();
    // Goods 1 and 2 are still running, goods 3 is over unsold, goods 4 is sold, and goods 5 is
    // over with one of its two pieces sold.
    push(
        fmt::format("s11521 {{ goods {{ goods_id: 1 bid: 20000 quantity: 1 price: 1 end_ts: {} }} goods {{ goods_id: 2 bid: 20000 "
                    "quantity: 1 price: 2 end_ts: {} }}"
                    " goods {{ goods_id: 3 bid: 20000 quantity: 1 price: 3 end_ts: {} }} goods {{ goods_id: 4 bid: 20000 quantity: 1 "
                    "sold_num: 1 price: 4 is_sold: 1 end_ts: {} }}"
                    " goods {{ goods_id: 5 bid: 20000 quantity: 2 sold_num: 1 price: 5 end_ts: {} }} }}",
            now + 100, now + 300, now - 100, now - 500, now - 50));
    // Goods 3 and 4 count once each and goods 5 twice, once for its gold and once for its end: 1 +
    // 1 + 2 = 4.
    EXPECT_EQ(market().marketRedNum, 4) << "sold, over, and both at once";
    practice.silent = true;  // the server knows of none of them
    open(kMarket, Tag{Stall});
    // Goods with something sold come first, then the one that is merely over, then those still
    // running, of which the later end stands higher.
    EXPECT_EQ(rows("ListViewShop", {"Score1"}), (std::vector<std::string>{"4", "2", "3", "2", "1"}));
}

TEST_F(Market, TellsAtOnceWhichGoodsOfTheStallHaveEnded) {
    std::string goods;
    // The ends are out of order on purpose: ids 1, 2 and 3 end after 40, 60 and 20 seconds.
    for (int id = 0; const int seconds : {40, 60, 20})
        goods += fmt::format("goods {{ goods_id: {} bid: 20000 quantity: 1 price: 1 end_ts: {} }} ", ++id, GM::getCurServerTime() + seconds);
    push("s11521 { " + goods + "}");
    // After 21, 42 and 63 seconds one, two and three goods have ended. No window is open and no
    // message comes, so the count has to move by itself.
    for (const int ended : {0, 1, 2, 3}) {
        EXPECT_EQ(market().marketRedNum, ended);
        run(21);
    }
}

// --- Purchase requests

TEST_F(Market, AsksForGoodsAndSellsToOthers) {
    open(kMarket, Tag{Wanted});
    tap("Button_QieHuan");
    run(0.5);
    // Taps a kind of item in the form and runs a frame, so that the form has changed before the
    // next step.
    const auto choose = [this](size_t at) { row(at, "ListView_Cell").children()[0]->tap(), run(); };
    choose(1);  // one with stars
    tap("Button_XingJiSaiXuan");
    shown("Panel_XingJi").find<ListView>("ListView_bg3")->item(1)->tap();
    EXPECT_EQ(text("Text_XingJI"), "一星");
    choose(0);  // one without
    EXPECT_FALSE(isShown("Text_XingJI"));
    // Coming back to the item with stars must not bring back the star chosen earlier; the request
    // sent below tells 0.
    choose(1);
    requests<msg::c11537>();
    Node& form = shown("Panel_Zhong");
    form.find("Button_FaBu")->tap();
    EXPECT_EQ(toast(), "请输入求购总价");
    form.find("Image_DiBan2")->tap();
    run();
    // The keys for 500 and the one that confirms.
    for (const char* key : {"Button_5", "Button_0", "Button_0", "Button_Hao"}) tap(key);
    EXPECT_EQ(text("Text_DiYa"), "500");
    const int64_t before = gold();
    // The gold is taken when the request is made, and a second tap before the answer must not take
    // it twice.
    for (int i = 0; i < 2; ++i) form.find("Button_FaBu")->tap();  // too fast
    run(0.5);
    EXPECT_EQ(gold(), before - 500);
    const auto& wanted = practice.state<msg::KeptMarket>().wanted();
    // The market keeps requests of others as well, so the own one is found by the role's id.
    const auto own = std::ranges::find(wanted, player().role().rid(), &msg::MarketGoods::rid);
    ASSERT_NE(own, wanted.end());
    EXPECT_EQ(requests<msg::c11537>().at(0).star(), 0) << "the one that shows";
    tap("Button_QieHuan");  // back to the list
    run(0.5);
    // Withdrawing a request of another role changes nothing: no gold comes for it.
    market().c11538(wanted.begin()->goods_id());  // somebody else's
    run();
    EXPECT_EQ(gold(), before - 500);
    market().c11538(own->goods_id());
    run();
    EXPECT_EQ(toast(), "已取消求购");
    // The whole 500 comes back, with no fifth kept for a request that was withdrawn.
    EXPECT_EQ(gold(), before);

    market().isOpenAdTips = false;  // has nothing to do with it
    push(fmt::format("s11534 {{ goods {{ goods_id: 77 bid: {} quantity: 2 price: 101 name: '八戒' rid: 5 srv_id: '1' }} }}", kStone));
    row(0).find("Button_CaoZuo")->tap();
    run(0.5);
    // The seller gets the price less a fifth: 101 brings 80.8, told as 80.
    EXPECT_THAT(text("Text_ShuoMing1"), HasSubstr("80元宝"));
    requests<msg::c11539>();
    tap("Button_QueDing");
    EXPECT_EQ(requests<msg::c11539>().at(0).goods_id(), 77);

    push("s11534 { goods { goods_id: 78 bid: 10028 quantity: 1 price: 101 name: '八戒' rid: 5 srv_id: '1' } }");
    // The window opens all the same when the bag has nothing to give, but its button cannot be
    // pressed.
    touch(*row(0).find("Button_CaoZuo"));
    run(0.5);
    EXPECT_TRUE(isShown("Text_Wu")) << "the role has no such piece";
    EXPECT_FALSE(shown("Button_QueDing").isTouchable());
}

// --- Between players

struct MarketTogether : Market {
    Companion bajie{practice, "八戒", 100};
    RoleRecord& his() { return RoleRecord::of(bajie.player()); }
    // Gives the companion num stones, has him offer them at price for the lot, and returns the id
    // of the goods from the news he gets of his stall.
    int64_t offer(int64_t num, int64_t price) {
        his().gain({itemOf(kStone, num)});
        const auto& items = his().bag().items();
        // Bound stones are passed over, so the offer is made from a stack that may be traded.
        const auto stone = std::ranges::find_if(items, [](const msg::BagItem& item) { return item.bid() == kStone && !item.bind(); });
        bajie.send<msg::c11522>([&](auto& r) { r.set_item_id(stone->id()), r.set_quantity(num), r.set_price(price); });
        run();
        return bajie.heard<msg::s11528>().at(0).goods(0).goods_id();
    }
};

TEST_F(MarketTogether, PlayersTradeWithEachOther) {
    const int64_t id = offer(5, 1000), before = his().asset(kGold), own = gold();
    // The sale happens while its owner is away, so it has to be kept on the server until he
    // returns.
    bajie.leave();
    market().c11524(id, 401, 2, 1000);
    run();
    // Five for 1000 makes 200 a piece, and two of them 400.
    EXPECT_EQ(gold(), own - 400);
    EXPECT_EQ(record().itemNum(kStone), 22);
    // The price sent is that of all the pieces left. After the first purchase three remain for
    // 600, so a buyer who still names 1000 is turned away.
    market().c11524(id, 401, 3, 1000);
    run();
    EXPECT_EQ(toast(), "该商品价格已变化");
    bajie.comeBack();
    bajie.send<msg::c11521>();
    run();
    EXPECT_EQ(bajie.heard<msg::s11521>().at(0).goods(0).sold_num(), 2);
    bajie.send<msg::c11525>([&](auto& r) { r.set_goods_id(id); });
    run();
    // The 400 from the buyer less a fifth, 80.
    EXPECT_EQ(his().asset(kGold), before + 320);
}

TEST_F(MarketTogether, WhoWasOfflineGetsWhatHeAskedFor) {
    his().addAsset(kGold, 1000);
    const auto ask = [this](int price) {
        bajie.send<msg::c11537>(
            [price](auto& r) { r.set_item_bid(kStone), r.set_quantity(4), r.set_price(price), r.set_star(MarketConfig::All); });
        run();
    };
    ask(100);
    // The newest request stands last. What the companion has is noted after he has asked, so the
    // gain below is only the delivery.
    const int64_t id = practice.state<msg::KeptMarket>().wanted().rbegin()->goods_id(), own = gold(), had = his().itemNum(kStone);
    bajie.leave();
    market().c11539(id, 0);
    run();
    // The request offered 100 for four stones; the seller gets 80 and gives four of his twenty.
    EXPECT_EQ(gold(), own + 80);
    EXPECT_EQ(record().itemNum(kStone), 16);
    bajie.comeBack();
    // The stones could not be handed over while he was away; they reach him within a few seconds
    // of his return.
    run(6);
    EXPECT_EQ(his().itemNum(kStone), had + 4);

    const int64_t held = his().asset(kGold);
    ask(2);
    EXPECT_EQ(his().asset(kGold), held - 2);
    // An end at 0 lies far in the past, so the next look at the requests finds this one over and
    // pays back the 2.
    practice.state<msg::KeptMarket>().mutable_wanted()->rbegin()->set_end_ts(0);
    run(6);
    EXPECT_EQ(his().asset(kGold), held) << "nobody had any for that";
}

TEST_F(MarketTogether, ARequestTakesNoForgedEquipment) {
    constexpr int kBlade = 10013;
    his().addAsset(kGold, 1000);
    bajie.send<msg::c11537>([](auto& r) { r.set_item_bid(kBlade), r.set_quantity(1), r.set_price(100), r.set_star(MarketConfig::All); });
    run();
    const int64_t id = practice.state<msg::KeptMarket>().wanted().rbegin()->goods_id();
    // Leaves none in the bag, so that the blades put in below are the only ones.
    hold(kBlade, 0);
    msg::BagItem blade = itemOf(kBlade, 1);
    blade.set_strengthen_level(40);
    record().gain({blade});
    market().c11539(id, 0);
    run();
    // The only blade is strengthened to 40, so the request is refused and the blade stays.
    EXPECT_EQ(record().itemNum(kBlade), 1);
    record().gain({itemOf(kBlade, 1)});
    market().c11539(id, 0);
    run();
    ASSERT_EQ(record().itemNum(kBlade), 1);
    // With a plain blade beside it the plain one goes, whichever stands first in the bag. Counting
    // alone would not tell which was taken, hence the look at the level.
    EXPECT_EQ(std::ranges::find(record().bag().items(), kBlade, &msg::BagItem::bid)->strengthen_level(), 40);
}

TEST_F(MarketTogether, AnAdvertLeadsToTheShop) {
    offer(5, 1000);
    const int64_t id = offer(3, 500);
    bajie.send<msg::c11529>([&](auto& r) { r.set_goods_id(id); });
    run();
    const auto lines = bajie.heard<msg::s11010>();
    ASSERT_EQ(lines.size(), 1U);
    const msg::ChatPart* link = ChatLinks::find(lines[0].said().msg(), GameConfig::ChatEvent::marketAd);
    ASSERT_TRUE(link);
    // Follows the link as a tap in the chat would: the event and its three arguments, joined by
    // bars.
    ChatLinks::hrefFunc(fmt::format("{}|{}|{}|{}", GameConfig::ChatEvent::marketAd, link->arg(0), link->arg(1), link->arg(2)));
    run(1);
    EXPECT_EQ(text("TextShopName"), "八戒的店铺");
    // The shop shows both offers of the companion, the advertised one first although it was made
    // second.
    EXPECT_EQ(rows("ListView", {"Score2"}), (std::vector<std::string>{"500", "1000"}));
    requests<msg::c11520>();
    shown<ListView>("ListView").jumpToPercent(100);
    run(0.5);
    // A shop is there in full at once, so reaching its end must not ask for another page of the
    // common market.
    EXPECT_TRUE(requests<msg::c11520>().empty());
}
