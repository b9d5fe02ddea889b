// What several servers do together: group buy, panic buy, cloud shop and flower rank.
#include <gmock/gmock.h>

#include "controls/ItemIcon.h"
#include "core/config/GameConfig.h"
#include "core/network/Neter.h"
#include "core/pop/IconMenu.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "ctrl/events/CrossServerController.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/role/RoleController.h"
#include "email.pb.h"
#include "flower.pb.h"
#include "practice/RoleRecord.h"
#include "practice/events/Activities.h"
#include "practice/server/Companion.h"
#include "tests/LostAnswer.h"

using namespace GameConfig;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

enum Window { kFlowerRank = 554, kRankRewards = 555, kGroupBuy = 557, kPanicBuy = 558, kPreview = 559, kCloudShop = 586, kWinners = 587 };
// These match the type field in the messages: a prize sent with type 3 turns up in the list for
// Gold and leaves the one for BoundGold empty.
enum Pool { BoundGold = 2, Gold = 3 };

struct CrossServer : testing::Test, Game {
    CrossServer() { enter(120); }
    // The gold goes into the role's record, and the half second lets the client hear of it. gold()
    // reads the client's copy, which could otherwise still be the old balance.
    void earn(int64_t gold) {
        record().addAsset(MoneyCodeMap("gold"), gold);
        run(0.5);
    }
    static int64_t gold() { return RoleController::getInstance().roleAssetsVo.gold; }
    // Such lists hold two cells in a row: cell 3 is the second child of row 1 (3 / 2 = 1, 3 % 2 =
    // 1), and cell 4 the first child of row 2.
    Node& cell(std::string_view list, size_t at) { return *shown<ListView>(list).item(at / 2)->children().at(at % 2); }
    // The icon is the last child of Image_2. The cast to a reference throws if anything else lies
    // there.
    ItemIcon& box(size_t at) {
        return dynamic_cast<ItemIcon&>(*shown("Node_JiangLi").children().at(at)->find("Image_2")->children().back());
    }
    // Empty for an icon without a TimeText. The icon itself must exist when this is called.
    std::string timeAt(std::string_view icon) {
        const Node* text = IconMenu::get()->getIconByName(icon)->child("TimeText");
        return text ? textOf(*text) : "";
    }
    static bool hasRed(const char* icon) { return IconMenu::get()->hasRedTips(icon); }
    // Bound after the Game base has been built and before the constructor's body calls enter().
    CrossServerController& cross = CrossServerController::getInstance();
};

}  // namespace

TEST_F(CrossServer, IconsCountDownWhileTheirActivitiesRun) {
    run(1);
    for (const char* icon : {"BtnKFTuanGou", "BtnKFQiangGou", "BtnKFYunGou", "BtnKFXianHuaBang"}) {
        ASSERT_TRUE(IconMenu::get()->getIconByName(icon)) << icon;
        EXPECT_THAT(timeAt(icon), HasSubstr("00:")) << icon;
    }
    // Moves the server's clock and the client's by the same amount, since the two must agree on
    // when an activity ends. The two seconds let the icons follow.
    const auto pass = [this](int seconds) {
        practice.step(seconds);
        GM::TimeDifference += seconds;
        run(2);
    };
    pass(600);  // flowers count no more
    EXPECT_EQ(timeAt("BtnKFXianHuaBang"), Language::get("corssServer", 4));
    pass(60);
    EXPECT_EQ(timeAt("BtnKFXianHuaBang"), Language::get("corssServer", 5));
    // 760 seconds in all, not counting the runs: the icons must be gone by now, not left with a
    // closing text.
    pass(100);
    for (const char* icon : {"BtnKFTuanGou", "BtnKFQiangGou", "BtnKFXianHuaBang"})
        EXPECT_FALSE(IconMenu::get()->getIconByName(icon)) << icon;
}

TEST_F(CrossServer, WhoTakesPartInAGroupBuyClaimsItsRewards) {
    earn(1000);
    practice.step(260);  // others have bought fifty
    open(kGroupBuy);
    // What others buy gives no right to a reward: the mark appears after the role has bought
    // something itself.
    EXPECT_FALSE(hasRed("BtnKFTuanGou"));
    const int64_t before = gold();
    Node& buy = *shown("YuanBaoZhuanChang").find("Button_GouMai");
    buy.tap();
    buy.tap();
    run(0.5);
    EXPECT_EQ(gold(), before - 90);
    EXPECT_EQ(text("Text_Num"), "90");
    EXPECT_EQ(textOf(*shown("YuanBaoZhuanChang").find("Text_ShengYu")), "购买剩余次数：4");
    EXPECT_TRUE(hasRed("BtnKFTuanGou"));

    practice.answerOnce("c14107", "s14107 { code: 0 }");  // two quick claims, of which the first is refused
    box(0).tap();
    box(1).tap();
    run(0.5);
    // Both claims were under way before the first answer came. The refusal has to be booked to the
    // first and the success to the second, or the wrong box would count as taken.
    const auto& rewards = cross._groupBuyData.kf_tuangou_infos(0).kf_tuangou_rewards();
    EXPECT_EQ(rewards.at(0).take_status(), 0);
    EXPECT_EQ(rewards.at(1).take_status(), 1);
    // A claim that gets no answer must not keep its place among those waiting. Otherwise the
    // success for box 0 would be booked to 99 and the red mark would stay.
    loseAnswer(*this, [this] { cross.c14107(1, 99); });  // the next answer is that of the next claim
    box(0).tap();
    run(0.5);
    EXPECT_FALSE(hasRed("BtnKFTuanGou"));
}

TEST_F(CrossServer, AGroupBuyShowsThePurseThatHasSomethingToClaimUntilItIsOver) {
    open(kGroupBuy);
    // One purse with a single reward, due at 20 purchases: 30 and 40 reach it, 10 and 11 do not.
    const auto offer = [](int type, int bought) {
        return fmt::format(
            "kf_tuangou_infos {{ agroup_id: {0} type: {0} item_bid: 21001 buy_num_total: {1} "
            "kf_tuangou_rewards {{ buy_num_cnt: 20 awd_items {{ item_bid: 21001 item_num: 1 }} }} }} ",
            type, bought);
    };
    push("s14105 { " + offer(3, 30) + offer(2, 40) + offer(1, 10) + "}");
    EXPECT_EQ(text("Text_BuyNum"), "30");
    // The offers were pushed to the client, so the success is scripted as well. With its reward
    // taken, purse 3 has nothing left to claim and the window moves on to purse 2, with 40.
    practice.answerOnce("c14107", "s14107 { code: 1 }");
    box(0).tap();
    run(0.5);
    EXPECT_EQ(text("Text_BuyNum"), "40");
    shown("TongQianZhuanChang").tap();
    // This message marks no reward as taken, so purses 3 and 2 have something to claim again. The
    // window must stay on purse 1 all the same.
    push("s14105 { " + offer(3, 30) + offer(2, 40) + offer(1, 11) + "}");
    EXPECT_EQ(text("Text_BuyNum"), "11") << "what the player has chosen stays";

    // No offers at all means the activity is over, and the boxes of the last one shown must not
    // linger.
    push("s14105 {}");
    EXPECT_TRUE(shown("Node_JiangLi").children().empty());
    EXPECT_FALSE(isShown("Image_Chose") || isShown("Text_BuyNum"));
}

TEST_F(CrossServer, ARefusedPanicPurchaseDoesNotBlockTheNext) {
    earn(5000);
    open(kPanicBuy);
    const int64_t before = gold();
    const auto buy = [this] { cell("ListView_Show", 3).find("Button_GouMai")->tap(); };
    practice.answerOnce("c14109", "s14109 { code: 0 }");
    buy();
    buy();
    // No time has run since the taps, so this text comes from the client itself, which holds the
    // second purchase back while the first waits for its answer.
    EXPECT_EQ(toast(), Language::get("corssServer", 13));
    run(1);
    buy();
    run(1);
    EXPECT_EQ(gold(), before - 600);
    EXPECT_THAT(textOf(*cell("ListView_Show", 3).find("Text_ShengYu")), HasSubstr("限购：1/2"));
    EXPECT_EQ(text("Text_Num"), "600");
    // Three taps but two requests: the refused one and the last. The one in between was never
    // sent.
    EXPECT_EQ(requests<msg::c14109>().size(), 2u);
}

TEST_F(CrossServer, WhatWasBoughtWhileTheConnectionDroppedIsKnownAfterIt) {
    earn(5000);
    open(kPanicBuy);
    const int64_t before = gold();
    cell("ListView_Show", 3).find("Button_GouMai")->tap();
    Neter::reconnect();  // the answer is lost
    // Long enough to connect again. The price and the limit must then come from newly fetched
    // data, as no answer to the purchase will tell them.
    run(8);
    EXPECT_EQ(gold(), before - 600);
    EXPECT_THAT(textOf(*cell("ListView_Show", 3).find("Text_ShengYu")), HasSubstr("限购：1/2"));
}

TEST_F(CrossServer, WhatOthersBoughtFirstIsSoldOutAfterTheRefusal) {
    earn(5000);
    open(kPanicBuy);
    // 200 / 4 = 50 is more than the stock, so the server refuses what the open window still
    // offers.
    practice.step(200);  // forty at one every four seconds
    cell("ListView_Show", 0).find("Button_GouMai")->tap();
    run(0.5);
    EXPECT_EQ(toast(), "该商品已售罄");
    EXPECT_TRUE(cell("ListView_Show", 0).find("Image_NoBuy")->isShown());
}

TEST_F(CrossServer, WhatIsSoldOutHasNoButtonAndEachPurseItsOwnGoods) {
    open(kPanicBuy);
    // Group 103 has none left to sell, though the role could still take two. Group 104 has 9999
    // left, but the role has used up its own limit. The other two belong to other purses.
    push(
        "s14108 { kf_qianggou_infos_now { agroup_id: 103 type: 3 item_bid: 22619 item_num: 1 price: 5 remanent: 2 person_limit: 2 }"
        " kf_qianggou_infos_now { agroup_id: 104 type: 3 item_bid: 22619 item_num: 1 price: 5 person_limit: 2 sell_num_rest: 9999 }"
        " kf_qianggou_infos_now { agroup_id: 105 type: 1 item_bid: 22619 } kf_qianggou_infos_next { agroup_id: 205 type: 2 item_bid: 22619 "
        "} }");
    EXPECT_FALSE(cell("ListView_Show", 0).find("Button_GouMai")->isShown());
    EXPECT_TRUE(cell("ListView_Show", 0).find("Image_NoBuy")->isShown());
    EXPECT_FALSE(cell("ListView_Show", 1).find<Button>("Button_GouMai")->isTouchable());
    // Two goods fill one row; the one of type 1 would have needed a second.
    EXPECT_EQ(shown<ListView>("ListView_Show").items().size(), 1u);
    tap("Button_NextShow");
    EXPECT_EQ(toast(), Language::get("corssServer", 12));
    tap("Button_BangYuanZhuanChang");
    EXPECT_TRUE(shown<ListView>("ListView_Show").items().empty());
    tap("Button_NextShow");
    run(0.5);
    EXPECT_EQ(shown<ListView>("ListView_JiangLi").items().size(), 1u);
}

TEST_F(CrossServer, TheNextPeriodOfAPanicBuyComesByItself) {
    open(kPanicBuy);
    const int first = cross._panicBuyData.kf_qianggou_infos_now(0).agroup_id();
    practice.step(240);
    // The message brings an end two seconds away and no goods. The run passes that end, so the
    // goods found afterwards are ones the client asked for by itself.
    push(fmt::format("s14108 {{ end_ts: {} }}", GM::getCurServerTime() + 2));
    run(4);
    ASSERT_FALSE(cross._panicBuyData.kf_qianggou_infos_now().empty());
    EXPECT_NE(cross._panicBuyData.kf_qianggou_infos_now(0).agroup_id(), first);
}

TEST_F(CrossServer, SharesOfThePrizesFollowTheSales) {
    // Shares are sold * awards / all, with halves rounded up: 10 * 5 / 100 = 0.5 gives 1, 29 gives
    // 1.45 and so 1, 30 gives 1.5 and so 2. Without awards or a total there are none, and nothing
    // may be divided by zero.
    const struct {
        int sold, awards, all, shares;
    } kCases[] = {{0, 5, 100, 0}, {10, 5, 100, 1}, {20, 5, 100, 1}, {29, 5, 100, 1}, {30, 5, 100, 2}, {100, 5, 100, 5}, {10, 0, 100, 0},
        {10, 5, 0, 0}};
    for (const auto& [sold, awards, all, shares] : kCases) {
        push(
            fmt::format("s14165 {{ all_buy_num: {} award_struct {{ id: 1 type: 3 status: 1 world_buy_num: {} award_num: {} items {{ bid: "
                        "22619 num: 1 }} }} }}",
                all, sold, awards));
        EXPECT_EQ(cross.awardShares(cross.getBuyItemList(Gold).at(0)), shares) << sold << " of " << all;
        EXPECT_EQ(cross.getRewardPlayerList(Gold).size(), static_cast<size_t>(shares));
        EXPECT_TRUE(cross.getBuyItemList(BoundGold).empty());
    }
}

TEST_F(CrossServer, SharesAreLimitedByVipUntilTheLastHoursOfEachPeriod) {
    earn(1000);
    open(kCloudShop);
    // Whether a tap leads to a request, with that many hours left and shares bought. The limit by
    // VIP is lifted for the last 3 hours, so 4 hours left is limited and 2 is free.
    const auto tryToBuy = [this](int hoursLeft, int bought) {
        push(
            fmt::format("s14165 {{ end_ts: {} no_limit_hours: 3 all_buy_num: 100 award_struct {{ id: 1 type: 3 status: 1 cost_gold: 1 "
                        "buy_num: {} items {{ bid: 22619 num: 1 }} }} }}",
                GM::getCurServerTime() + hoursLeft * 3600, bought));
        run(0.5);
        // Takes out the requests of earlier calls, so that the last line sees those of this tap
        // alone.
        requests<msg::c14167>();
        cell("ListView_AwardShow", 0).find("Button_GouMai")->tap();
        run(0.5);
        return !requests<msg::c14167>().empty();
    };
    EXPECT_FALSE(tryToBuy(4, 30));
    EXPECT_THAT(toast(), HasSubstr("VIP1"));
    EXPECT_TRUE(tryToBuy(2, 30));
    // Being free of the limit must not outlast the period: with 5 hours left, the same 30 shares
    // are too many again.
    EXPECT_FALSE(tryToBuy(5, 30)) << "the next period";
    EXPECT_FALSE(tryToBuy(2, 60));
    EXPECT_EQ(toast(), Language::get("corssServer", 16));
}

TEST_F(CrossServer, ASharePaysOnceAndItsPrizeIsDrawn) {
    earn(1000);
    open(kCloudShop);
    const int64_t before = gold();
    // The reference is used until the next period, so the list has to keep its cells and update
    // them in place.
    Node& prize = cell("ListView_AwardShow", 4);
    prize.find("Button_GouMai")->tap();
    prize.find("Button_GouMai")->tap();
    run(0.5);
    EXPECT_EQ(gold(), before - 10);
    EXPECT_THAT(textOf(*prize.find("Text_ShengYu")), HasSubstr("已购份数：1"));
    EXPECT_THAT(textOf(*shown<ListView>("ListView_Record").items().back()->find("Text_Record")), HasSubstr(player().role().name()));

    practice.step(225);
    run(1);
    EXPECT_FALSE(prize.find<Button>("Button_GouMai")->isTouchable());
    EXPECT_EQ(text("Text_DaoJiShi"), Language::get("rechargeAct", 32));
    tap("Button_AwardReCord");
    run(0.5);
    EXPECT_THAT(textOf(*shown<ListView>("ListView_JiangLi").item(0)->find("Text_AwardName")), HasSubstr("服"));
    UIManager::closeRunningUILayer(kWinners);
    practice.step(40);
    run(1);
    EXPECT_TRUE(prize.find<Button>("Button_GouMai")->isTouchable()) << "the next period";

    // Emptied first, so that any award found below was drawn after this point.
    practice.state<msg::KeptCrossCloudShop>().clear_awards();
    practice.step(30);
    beginActivity(practice, ActivityIconId::crossCloudShop);
    run(1.5);
    EXPECT_TRUE(practice.state<msg::KeptCrossCloudShop>().awards_size()) << "what was sold before is drawn, too";
}

TEST_F(CrossServer, TheBestTenHavePanelsAndAllOthersRows) {
    open(kFlowerRank);
    std::string places;
    // Sent from last to first, so the client has to sort. Places 10, 11 and 12 share rank 10, yet
    // a single one of them fits into Panel_10.
    for (int i = 12; i > 0; --i)
        places += fmt::format("girl_list {{ rank: {} name: '<b>{}' rid: {} srv: '1' charm: 2000 }} ", std::min(i, 10), i, 7000 + i);
    push("s11820 { " + places + fmt::format("girl_list {{ rank: 13 rid: {} srv: '1' }} }}", player().role().rid()));
    EXPECT_FALSE(shown("Panel_1").find("Button_SongHua")->isShown());
    tap("Button_NvShenBang");
    EXPECT_EQ(textOf(*shown("Panel_1").find("Text_Name")), "<b>1");
    EXPECT_TRUE(shown("Panel_10").find("Button_SongHua")->isShown());
    const auto& rows = shown<ListView>("ListView_PaiMing").items();
    // Thirteen places less ten panels leaves three rows. The last is the player's own, and nobody
    // can send flowers to themselves.
    ASSERT_EQ(rows.size(), 3u);
    rows.back()->find("Text_SongHua")->tap();
    EXPECT_EQ(toast(), Language::get("corssServer", 8));
    rows.front()->find("Text_SongHua")->tap();
    run(0.5);
    EXPECT_TRUE(isShown("ButtonXianHua"));
}

TEST_F(CrossServer, FlowersBringAPlaceAndRewards) {
    open(kFlowerRank);
    requests<msg::c11820>();
    EventManager::dispatch(EVENT_IN_THE_SMALL_HOURS_24);
    run();
    EXPECT_EQ(requests<msg::c11820>().size(), 1u);
    tap("Button_15");
    run(0.5);
    EXPECT_GT(shown<ListView>("ListView_LieBiao").items().size(), 2u);
    EXPECT_EQ(text("Text_PaiMing"), Language::get("corssServer", 7));
    for (int i = 0; i < 2; ++i) {
        tap("Button_Want");
        run(5);
        tapBeside();  // the flowers that came
    }
    cross.c11820();
    run(0.5);
    EXPECT_EQ(text("Text_MeiLiZhi"), "1998");
    EXPECT_NE(text("Text_PaiMing"), Language::get("corssServer", 7));
    // A second role on the same practice server, which shows that the place is kept there and not
    // just in the player's client.
    Companion bajie(practice, "八戒", 120);  // sees the same board
    bajie.send<msg::c11820>();
    run(0.5);
    const auto board = bajie.heard<msg::s11820>().at(0);
    const auto& own = player().role().career() == 1 ? board.boy_list() : board.girl_list();
    EXPECT_NE(std::ranges::find(own, player().role().rid(), &msg::CharmPlace::rid), own.end());

    practice.step(730);
    bool hasMail = false;
    for (const msg::Mail& mail : player().state<msg::KeptMails>().list()) hasMail |= mail.title() == "跨服鲜花榜";
    EXPECT_TRUE(hasMail);
}
