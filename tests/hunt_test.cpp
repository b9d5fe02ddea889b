// The two treasure hunts: draws, results, records and the shops for their points.
#include <gmock/gmock.h>

#include "controls/ItemIcon.h"
#include "core/pop/BarrageManager.h"
#include "core/pop/IconMenu.h"
#include "core/system/GlobalManager.h"
#include "ctrl/items/EquipController.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/items/RuneController.h"
#include "ctrl/role/RoleController.h"
#include "engine/base/Clock.h"
#include "equip.pb.h"
#include "exchange.pb.h"
#include "practice/RoleRecord.h"
#include "rune.pb.h"
#include "tests/Game.h"
#include "tests/LostAnswer.h"

using testing::HasSubstr;

namespace {

// The two are counted in different places: the token is an item held through Game::hold, the gold
// an asset in the role's record.
constexpr int kToken = 33131, kGold = 2;
constexpr int kResults = 405, kStorage = 406, kLog = 527;

bool isOpen(int uiId) { return UIManager::getRunningUILayer(uiId); }

}  // namespace

struct Hunts : testing::Test, Game {
    Hunts() { enter(360); }

    // Gold is set here, not added: the record changes by the difference to what it has, so going
    // from 900 to 79 adds -821. The method hides Game::hold, hence the qualified call for the
    // token.
    void hold(int token, int64_t count, int64_t gold) {
        Game::hold(token, count);
        record().addAsset(kGold, gold - record().asset(kGold));
        run();
    }
};

// The cases agree on 20 gold for a missing token. Button_ShiCi takes 9 tokens, so with 5 in hand 4
// are missing and 80 gold is asked; Button_WuShi takes 45, which makes 900 from nothing. With 79
// gold, one short of the price, the question still comes but Yes sends no draw.
TEST_F(Hunts, GoldMakesUpForMissingTokens) {
    open(404);
    const struct {
        int tokens, gold;
        const char *button, *price;
        bool isDrawn;
    } cases[] = {
        {9, 0, "Button_ShiCi", "", true},  // no question
        {5, 80, "Button_ShiCi", "80", true},
        {5, 79, "Button_ShiCi", "80", false},
        {0, 900, "Button_WuShi", "900", true},
    };
    for (const auto& now : cases) {
        hold(kToken, now.tokens, now.gold);
        // Called for what it takes away: requests sent so far are read off, so the counts further
        // down hold this case's alone.
        requests<msg::c10542>();
        tap(now.button);
        run();
        if (*now.price) {
            EXPECT_THAT(asked(), HasSubstr(now.price));
            EXPECT_TRUE(requests<msg::c10542>().empty());
            // Unticked before Yes, because the cases that follow expect to be asked again.
            shown<CheckBox>("CheckBoxTips").setChecked(false);
            tap("ButtonYes");
            run();
        }
        const auto sent = requests<msg::c10542>();
        // A bool against a count: true stands for exactly one request, false for none.
        ASSERT_EQ(sent.size(), now.isDrawn) << now.price;
        // The request says whether gold was agreed to, which must match whether a price was asked.
        if (now.isDrawn) { EXPECT_EQ(sent[0].is_fix_gold(), *now.price != 0); }
        EXPECT_EQ(isOpen(kResults), now.isDrawn);
        if (!now.isDrawn) tap("ButtonNo");  // no way to the recharge
        // The results have a Button_ShiCi of their own, so these windows go before the next case
        // taps by name.
        for (const int ui : {kResults, kStorage}) UIManager::closeRunningUILayer(ui);
        run();
    }
}

TEST_F(Hunts, ADoubleTapDrawsOnce) {
    open(404);
    // Enough for two draws of 45, so no question about gold can come between and the count of
    // requests speaks for the taps alone.
    hold(kToken, 100, 0);
    for (const char* button : {"Button_WuShi", "Button_ShiCi"}) {  // the latter draws again, in the results
        requests<msg::c10542>();
        Node& tapped = isOpen(kResults) ? *shown("Panel_Xia").find(button) : shown(button);
        // The game gets no turn between the two taps, so the second comes before the first has
        // been answered.
        tapped.tap();
        tapped.tap();
        run(0.5);
        EXPECT_EQ(requests<msg::c10542>().size(), 1) << button;
    }
    // Here a run parts the taps, so the second finds the tokens spent. The 900 gold would pay for
    // 45 more, and a tap that counted would bring up that question.
    hold(kToken, 45, 900);  // for one more
    for (int i = 0; i < 2; ++i) shown("Panel_Xia").find("Button_ShiCi")->tap(), run();
    EXPECT_EQ(asked(), "") << "the answer has just come";
}

TEST_F(Hunts, PrizesRiseUntilThePlayerReadsAboutOne) {
    // At 50 a second and 100 per prize, a strip of 10 prizes is around after 20 seconds, and a
    // prize is then back where it was. The tolerances widen from 1 to 4 to allow for the small
    // errors that add up over the runs.
    constexpr float kEach = 100, kSpeed = 50;
    open(404);
    Node& strip = *shown("Panel_ZhanShi_Zuo").children().front();
    // A reference to the node itself, so the same prize is followed while the strip turns.
    const Node& second = *strip.children().at(1);
    const float start = second.position().y;
    run(1);
    EXPECT_NEAR(second.position().y, start + kSpeed, 1);
    second.find<ItemIcon>("ButtonFrame")->tap();
    // Two seconds of movement would make 100; with the tip open the prize must stay where it is.
    run(2);
    EXPECT_NEAR(second.position().y, start + kSpeed, 2);
    UIManager::closeRunningUILayer("common.ItemTips");
    run(static_cast<double>(strip.children().size()) * kEach / kSpeed);  // once around
    EXPECT_NEAR(second.position().y, start + kSpeed, 3);
    run(1);
    EXPECT_NEAR(second.position().y, start + 2 * kSpeed, 4);
}

TEST_F(Hunts, ResultsFollowEachAnswer) {
    // Builds the answer as protobuf text; the doubled braces are fmt's escape for single ones.
    // answer(3, 12) holds type 3, a score of 120 and the items 900001 to 900012. It is pushed
    // without a draw before it, so the windows must open from the message alone.
    const auto answer = [](int type, int items) {
        std::string drawn = fmt::format("s10542 {{ code: 1 type: {} add_score: {}", type, items * 10);
        for (int id = 1; id <= items; ++id)
            drawn += fmt::format(" items {{ id: {} bid: 15227 quantity: 1 chuanqi_star: 1 }}", 900'000 + id);
        return drawn + " }";
    };
    const auto rows = [this] { return shown<ListView>("ListView_1").items(); };
    open(404);
    push(answer(1, 1));
    run(1);
    EXPECT_TRUE(isOpen(kStorage));
    ASSERT_TRUE(isOpen(kResults));
    EXPECT_EQ(text("Text_ShuLiang_JiFen"), "10");

    push(answer(3, 12));
    run(1);
    // Five items go in a row: 12 fill two rows and leave 2 for the third.
    ASSERT_EQ(rows().size(), 3);
    EXPECT_EQ(rows()[2]->children().size(), 2);
    EXPECT_EQ(shown("Panel_Xia").find<Label>("Text_ShuLiang")->text(), "45");  // a draw of the new type once more
    EXPECT_EQ(shown("Panel_Xia").find<Label>("Text_1")->text(), "900");

    // An odd type and a draw without items both leave the results open, but neither offers another
    // draw.
    for (const std::string& odd : {answer(7, 2), answer(2, 0)}) {
        push(odd);
        run();
        EXPECT_FALSE(shown("Panel_Xia").find("Button_ShiCi")->isShown());
    }
    // With no code in the message the field reads as its default 0, so this is a refusal and takes
    // both windows down.
    push("s10542 { msg: '寻宝令不足' }");
    run();
    EXPECT_FALSE(isOpen(kResults) || isOpen(kStorage));
}

TEST_F(Hunts, WinsOfOthersDriftOverTheScreen) {
    // Walks the scene breadth first and answers for the first rich text with exactly these words;
    // if there is none, nothing drifts. The vector grows during the loop, so it is gone through by
    // index, since push_back may move its elements.
    const auto drifting = [](const std::string& words) {
        std::vector<const Node*> open{Stage::scene()};
        for (size_t i = 0; i < open.size(); ++i) {
            if (auto* line = dynamic_cast<const RichText*>(open[i]); line && line->plainText() == words) return line->isShown();
            for (const auto& child : open[i]->children()) open.push_back(child.get());
        }
        return false;
    };
    // Code 0 marks the lists that answer c10588, code 1 the single win that is pushed later.
    const auto wins = [](int code, std::string_view name) {
        return fmt::format("s10588 {{ code: {} list {{ name: '{}' item_bid: 20560 }} }}", code, name);
    };
    // Set before the window opens, as the opening is what asks for the list.
    practice.answerOnce("c10588", wins(0, "<b>悟空</b>"));
    open(430);
    EXPECT_TRUE(drifting("恭喜<b>悟空</b>获得天外陨铁"));  // a name is plain text
    tap("Button_DanMu");
    EXPECT_EQ(text("Text_DanMuKaiGuan"), "弹幕关");
    EXPECT_FALSE(drifting("恭喜<b>悟空</b>获得天外陨铁"));

    practice.answerOnce("c10588", wins(0, "八戒"));
    UIManager::loadUILayer(527, 2);  // it asks again: that starts no other barrage
    run(0.5);
    push(wins(1, "沙僧") + " s10543 { list { name: '小白龙' item_bid: 20560 } }");
    run(0.5);
    // Three wins have come in since the log was opened but two rows are expected, so not each
    // message feeds this list.
    EXPECT_EQ(shown<ListView>("ListView1").items().size(), 2);
    UIManager::closeRunningUILayer(527);
    tap("Button_DanMu");
    run(1);
    // What was pushed while the barrage was off drifts once it is on again; what the log merely
    // fetched does not.
    EXPECT_FALSE(drifting("恭喜八戒获得天外陨铁"));
    EXPECT_TRUE(drifting("恭喜沙僧获得天外陨铁"));

    UIManager::closeRunningUILayer(430);
    run();
    EXPECT_FALSE(drifting("恭喜沙僧获得天外陨铁"));
    // Closing the window ends its drift but must not leave the manager's own switch off.
    EXPECT_TRUE(BarrageManager::isBarrageVisible());
}

TEST_F(Hunts, PointsBuyWhatTheShopHas) {
    constexpr int kPoints = 27, kRing = 15227;
    // The expected order is not that of the table: goods without a career limit come first by
    // exchangeId, 3 before 4, then the one for the own career, last the one for the other.
    table("exchange", R"({"201": {"items": [
        {"exchangeId": 1, "itemBid": 24502, "consumeType": 27, "consumeNum": 50, "careerLimit": 2},
        {"exchangeId": 2, "itemBid": 24402, "consumeType": 27, "consumeNum": 50, "careerLimit": 1},
        {"exchangeId": 4, "itemBid": 20560, "consumeType": 27, "consumeNum": 70, "careerLimit": 0},
        {"exchangeId": 3, "itemBid": 15227, "consumeType": 27, "consumeNum": 60, "careerLimit": 0, "opt": [{"key": "star", "val": 2}]}]}})");
    record().addAsset(kPoints, 110);
    run();
    open(435);
    // Two goods share a row: number 3 is in row 1, Panel_2.
    const auto cell = [this](size_t at) -> Node& {
        return *shown<ListView>("ListView_ZhuangBei").item(at / 2)->find(at % 2 ? "Panel_2" : "Panel_1");
    };
    const int own = RoleController::getInstance().roleBaseVo.career, others = own == 1 ? 24502 : 24402;
    std::vector<int> goods;
    for (size_t at = 0; at < 4; ++at) goods.push_back(cell(at).find<ItemIcon>("ButtonFrame")->bid());
    EXPECT_EQ(goods, (std::vector{kRing, 20560, own == 1 ? 24402 : 24502, others}));

    requests<msg::c10540>();
    for (int taps = 0; taps < 2; ++taps) cell(0).find("Button_GouMai")->tap();
    run(0.5);
    EXPECT_EQ(requests<msg::c10540>().size(), 1);
    // 110 points less 60 for one ring leave 50, exactly the price of the other career's good
    // bought further down.
    EXPECT_EQ(record().asset(kPoints), 50);
    const auto bought = RoleBagController::getInstance().getBagItemsByBid(kRing);
    ASSERT_FALSE(bought.empty());
    EXPECT_EQ(bought.back()->chuanqi_ids.size(), 2) << "one for each of its stars";
    cell(3).find("Button_GouMai")->tap();
    run(0.5);
    // The tap on goods for another career only raises a question; the purchase waits for Yes.
    EXPECT_EQ(record().itemNum(others), 0);
    EXPECT_THAT(asked(), HasSubstr("职业"));
    tap("ButtonYes");
    run(0.5);
    EXPECT_EQ(record().itemNum(others), 1);
}

TEST_F(Hunts, WhatALostAnswerBroughtLiesInTheWarehouse) {
    auto& bag = RoleBagController::getInstance();
    open(404);
    hold(kToken, 9, 0);
    const size_t before = bag.listOf("box")->size();
    // Only the answer is lost, the draw itself took place. Its effects must therefore show without
    // the results window: a longer box list and no tokens left.
    loseAnswer(*this, [&] { tap("Button_ShiCi"); });
    EXPECT_FALSE(isOpen(kResults));
    EXPECT_GT(bag.listOf("box")->size(), before);
    EXPECT_EQ(text("Text_ShuLiang_Ling"), "0");
    open(kLog, 1);
    loseAnswer(*this, [this] { tap("Button_GeRen"); });
    EXPECT_FALSE(shown<ListView>("ListView2").items().empty());
    UIManager::closeRunningUILayer(kLog);
    tap("Button_ShiCi");  // it can be played on
    EXPECT_THAT(asked(), HasSubstr("180"));
}

TEST_F(Hunts, EachDayInvitesOnce) {
    constexpr double kToMidnight = 8 * 3600, kLate = 6;  // red dots follow the bag after seconds
    // Tokens in the bag could light the dot as well; with none left it can only be the day's
    // invitation.
    for (const int token : {kToken, 33132, 33130}) hold(token, 0, 0);
    // This lies more than eleven days ahead, so the wait still lasts after the step over midnight.
    // The request that follows lets the client learn of it.
    player().state<msg::s12300>().set_drop_cd(practice.time() + 1'000'000);  // nor do runes invite
    RuneController::getInstance().c12300();
    run(kLate);
    const auto isRed = [] { return GM::hasRedPoint(IconMenu::get()->getIconByName("BtnXunBao")); };
    EXPECT_TRUE(isRed());
    open(430);
    UIManager::closeRunningUILayer(430);
    run();
    EXPECT_FALSE(isRed());
    practice.cut();  // it quits in the evening
    // The practice server and the client's clock move by the same eight hours, or they would
    // disagree about the day.
    practice.step(kToMidnight);
    Clock::advance(kToMidnight);
    run(2 * kLate);
    EXPECT_TRUE(isRed());
}
