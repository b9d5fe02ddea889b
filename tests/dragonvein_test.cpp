// The dragon vein, against the practice server.
#include <gmock/gmock.h>

#include "core/config/DragonVeinConfig.h"
#include "core/config/GameConfig.h"
#include "core/pop/MainUI.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "ctrl/growth/DragonVeinController.h"
#include "ctrl/items/RoleBagController.h"
#include "dragonvein.pb.h"
#include "practice/RoleRecord.h"
#include "tests/Game.h"
#include "tests/LostAnswer.h"

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

// Drives the dragon vein controller and its tab in window 308 against the practice server. The
// fixture enters a role at level 330; its tests then either let stand() write the server's kept
// state and ask for it again, or push an s12616 straight to the client. Taps and direct calls of
// c12617 move the vein on, and the checks compare the controller's info, the server's record and
// the labels on screen. The last two tests do without the fixture: one walks the configuration
// table, the other begins a level lower.
constexpr int kRole = 308, kDragon = 5, kSoulItem = 34229;

struct DragonVeins : testing::Test, Game {
    DragonVeinController& vein = DragonVeinController::getInstance();
    msg::s12616& kept() { return player().state<msg::s12616>(); }
    // Changes the server's side first and then has the client ask with c12616, so both agree once
    // run() is done. Without the request the controller would keep its old position. Four zeros
    // are a vein that is not yet activated.
    void stand(int dragon, int stage, int lev, int64_t soul) {
        kept().set_dragon_vein(dragon), kept().set_stage(stage), kept().set_lev(lev), kept().set_dragon_soul(soul);
        record().update();
        vein.c12616();
        run();
    }
    DragonVeins() { enter(330); }
    std::string lit(std::string_view name) { return shown<Button>(name).path(); }
    // Builds one string for each row: name, a space, the value, then the gain of the next step, as
    // in "攻击 0↑260". A row that gains nothing ends after its value, as "气血 0" does.
    std::vector<std::string> attrs() {
        std::vector<std::string> all;
        for (const auto& line : shown("ListView_1").children())
            all.push_back(textOf(*line->find("Text_Name")) + " " + textOf(*line->find("Text_Value")) + textOf(*line->find("Text_Next")));
        return all;
    }
};

}  // namespace

TEST_F(DragonVeins, AreActivatedForNothingAndClimbForDragonSoul) {
    stand(0, 0, 0, 0);
    EXPECT_TRUE(vein.checkRedPoint());
    open(kRole, Tag{kDragon});
    EXPECT_TRUE(GM::hasRedPoint(&shown("Button5")));
    EXPECT_EQ(text("Text_tisheng"), "激  活");
    EXPECT_EQ(text("BitmapFontLabel_1"), "1");
    EXPECT_EQ(text("Text_need"), "0");
    // Nothing owned still covers a price of 0, hence white; after the activation the next step has
    // a price and the same label turns red.
    EXPECT_EQ(shown<Label>("Text_now").textColor(), GameConfig::WHITE);
    EXPECT_THAT(attrs(), SizeIs(8));
    EXPECT_EQ(attrs()[0], "攻击 0↑260");
    EXPECT_EQ(attrs()[1], "气血 0");

    // Taken before the tap, so that the rise of the role's total can be held against the power the
    // vein reports for itself.
    const int64_t power = record().all.info().power();
    tap("Button_tisheng");
    run();
    EXPECT_EQ(vein.dragonVeinInfo->lev, 1);
    EXPECT_GT(vein.dragonVeinInfo->power, 0);
    EXPECT_EQ(record().all.info().power() - power, vein.dragonVeinInfo->power);
    EXPECT_EQ(text("Text_tisheng"), "提  升");
    EXPECT_EQ(shown<Label>("Text_now").textColor(), GameConfig::RED);
    EXPECT_FALSE(GM::hasRedPoint(&shown("Button5")));
    // The points light up in order with the level: at level 1 the first button has the effect and
    // the second has not.
    EXPECT_TRUE(shown("Button_1").child("effect"));
    EXPECT_FALSE(shown("Button_2").child("effect"));

    tap("Button_tisheng");
    run();
    EXPECT_EQ(toast(), "龙魂不足");
    // The step that follows vein 1, stage 1, level 1. Its price is read from the table, so the
    // test holds for any price from 1 to the 200 souls gained below.
    const int64_t cost = DragonVeinConfig::getNextConf(1, 1, 1)["soulConsume"].toInt64();
    hold(kSoulItem, 2);
    // The item has to reach the client's bag first, because its id is looked up there for the
    // request that uses it.
    run();
    RoleBagController::getInstance().c10510(GameConfig::BagCode::Bag, RoleBagController::getInstance().getBagItemByBid(kSoulItem)->id, 2);
    run();
    EXPECT_EQ(record().itemNum(kSoulItem), 0);
    // Two items gave 200, so each is worth 100. The window was open all along and has to follow
    // the new balance by itself.
    EXPECT_EQ(text("Text_now"), "200");
    EXPECT_TRUE(GM::hasRedPoint(&shown("Button5")));
    tap("Button_tisheng");
    run();
    EXPECT_EQ(text("Text_now"), std::to_string(200 - cost));
}

TEST_F(DragonVeins, ShowTheirDotWhenTheNextStepCanJustBePaid) {
    // Tests both sides of the limit: one soul short keeps the dot away, the exact price brings it.
    const int64_t cost = DragonVeinConfig::getNextConf(1, 2, 3)["soulConsume"].toInt64();
    stand(1, 2, 3, cost - 1);
    EXPECT_FALSE(vein.checkRedPoint());
    stand(1, 2, 3, cost);
    EXPECT_TRUE(vein.checkRedPoint());
    // The last row is taken as the top of the ladder, so the table must stay in ascending order.
    // No step follows it, and even a million souls must not light the dot.
    const Value& top = GetConfig("dragonVein")["upLev"].items().back();
    stand(top["dragon"].toInt(), top["stage"].toInt(), top["lev"].toInt(), 1'000'000);
    EXPECT_FALSE(vein.checkRedPoint());
    push("s12616 { dragon_vein: 9 stage: 99 lev: 3 dragon_soul: 1000 }");
    EXPECT_FALSE(vein.checkRedPoint()) << "no such place";
}

TEST_F(DragonVeins, WriteTheirStageInNumeralsAndEndAtTheTop) {
    open(kRole, Tag{kDragon});
    // One digit to a line, with "0" as the sign for ten: 15 is ten and five, "0\n5", while 23 is
    // two, ten and three, "2\n0\n3". A bare 10 has no leading "1".
    for (const auto& [stage, numeral] : {std::pair(9, "9"), {10, "0"}, {15, "0\n5"}, {20, "2\n0"}, {23, "2\n0\n3"}}) {
        push("s12616 { dragon_vein: 1 stage: " + std::to_string(stage) + " lev: 8 }");
        EXPECT_EQ(text("BitmapFontLabel_1"), numeral);
    }
    // The last push left the level at 8, which lights all eight points.
    for (int i = 1; i <= 8; ++i) EXPECT_TRUE(shown("Button_" + std::to_string(i)).child("effect"));
    const Value& top = GetConfig("dragonVein")["upLev"].items().back();
    stand(top["dragon"].toInt(), top["stage"].toInt(), top["lev"].toInt(), 5);
    EXPECT_EQ(text("Text_need"), "0");
    EXPECT_EQ(attrs()[0].find("↑"), std::string::npos);
    tap("Button_tisheng");
    run();
    EXPECT_EQ(toast(), "龙脉已升至最高阶");
    tap("Button_ShuXingJiaCheng");
    EXPECT_TRUE(isShown("Text_max"));
    EXPECT_FALSE(isShown("Panel_xiaji"));
    EXPECT_EQ(text("Text_Target"), "12阶1级");
}

TEST_F(DragonVeins, TellWhatAPointAddsAndWhatAStageGrants) {
    stand(0, 0, 0, 0);
    open(kRole, Tag{kDragon});
    tap("Button_2");
    EXPECT_EQ(text("Text_GaiJiZhi"), "+5200");
    tap("Button_3");
    EXPECT_EQ(text("Text_GaiJiShuXing"), "穿透");
    // A second tap on the same point closes its panel, whereas going from Button_2 to Button_3
    // only changed what it tells.
    tap("Button_3");
    EXPECT_FALSE(isShown("Panel_GaiJiJiaCheng"));
    tap("Button_8");
    EXPECT_TRUE(isShown("Panel_GaiJiJiaCheng"));

    tap("Button_ShuXingJiaCheng");
    EXPECT_TRUE(isShown("Text_WeiJiHuo"));
    EXPECT_EQ(text("Text_Target2"), "1阶1级");
    // Sent directly, since the panel with the bonuses is open and must change with the answer,
    // without being opened again.
    vein.c12617();
    run();
    EXPECT_FALSE(isShown("Text_WeiJiHuo")) << "it follows while it is open";
    EXPECT_EQ(textOf(*shown("ListView_2").children().back()->find("Text_Value")), "+5%");
    tap("Panel_ZheDang");
    EXPECT_FALSE(isShown("Panel_DiBan"));
}

TEST_F(DragonVeins, KnowAfterALostConnectionWhatWasPaid) {
    stand(1, 1, 1, 200);
    // The server has taken the payment but the client has not heard of it. Level 2 is the only
    // right end: 1 would mean the step went unnoticed, 3 that it was paid twice.
    loseAnswer(*this, [&] { vein.c12617(); });
    EXPECT_EQ(vein.dragonVeinInfo->lev, 2);
}

// Each step leads on by what it adds.
TEST(DragonVeinTable, AddsUp) {
    Game game;
    const auto& rows = GetConfig("dragonVein")["upLev"].items();
    // Starts at 1 because each row is compared with the one before it.
    for (size_t i = 1; i < rows.size(); ++i) {
        const Value& gain = rows[i]["addAttr"].at(0);
        for (size_t a = 0; a < rows[0]["allAddAttr"].size(); ++a) {
            // Attributes are matched by position, so every row has to list them in the same order.
            // If a row gains 260 of one code, that one must differ by 260 from the previous row
            // and the others by 0.
            const Value &now = rows[i]["allAddAttr"].at(a), &before = rows[i - 1]["allAddAttr"].at(a);
            EXPECT_EQ(now["value"].toInt() - before["value"].toInt(), now["code"].toInt() == gain["code"].toInt() ? gain["value"].toInt() : 0)
                << i;
        }
        EXPECT_TRUE(DragonVeinConfig::getStageAdd(rows[i]["dragon"].toInt(), rows[i]["stage"].toInt())) << i;
    }
}

TEST(NewDragonVeins, ShowTheirDotWhenTheirLevelIsReached) {
    Game game;
    // One level below the opening, so the request is refused with a toast; reaching 330 then
    // lights the dot without another request for the vein.
    game.enter(329);
    DragonVeinController& vein = DragonVeinController::getInstance();
    EXPECT_FALSE(vein.checkRedPoint());
    vein.c12617();
    game.run();
    EXPECT_EQ(game.toast(), "达到330级后开启");
    game.record().setLev(330);
    game.run();
    EXPECT_TRUE(vein.checkRedPoint());
    vein.c12617();
    // The role returns after 86400 seconds, a day, and the activated level must still be there.
    game.comeBack(86400);
    EXPECT_EQ(DragonVeinController::getInstance().dragonVeinInfo->lev, 1);
}
