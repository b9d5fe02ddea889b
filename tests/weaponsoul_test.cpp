// The spirit weapons and the dan soul, against the practice server.
#include <gmock/gmock.h>

#include "core/config/GameConfig.h"
#include "core/config/SoulConfig.h"
#include "core/pop/IconMenu.h"
#include "core/pop/MainUI.h"
#include "core/system/GlobalManager.h"
#include "ctrl/growth/AttrMediController.h"
#include "ctrl/growth/DanSoulController.h"
#include "ctrl/growth/SpiritController.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/start/ForceUpController.h"
#include "engine/ui/Image.h"
#include "engine/ui/ListView.h"
#include "practice/RoleRecord.h"
#include "practice/server/Companion.h"
#include "scene.pb.h"
#include "tests/Game.h"
#include "tests/LostAnswer.h"
#include "weaponsoul.pb.h"

using testing::ElementsAre;

namespace {

// The first two are window ids, kRedTip is the id under which the main screen hears of the dot,
// and kDanPower is the key of an asset.
constexpr int kWindow = 552, kResolve = 539, kRedTip = 174, kDanPower = 31;
// Items: two kSecondStone activate the second weapon, a kLowStone resolves into 80 points and a
// kHighStone into 1200, and a kPill gives 500 of kDanPower.
constexpr int kSecondStone = 23452, kLowStone = 23485, kHighStone = 23487, kSpirit = 20550, kPill = 40034;

// Common ground of both kinds of tests. They often change the practice server's state directly and
// then send the client's own request, so that the client takes over the new state in the usual
// way.
struct SoulGame : testing::Test, Game {
    SpiritController& spirits = SpiritController::getInstance();
    DanSoulController& dan = DanSoulController::getInstance();
    bool isLit = false;  // the dot of the main screen's button
    explicit SoulGame(int lev) {
        enter(lev);
        // Registered after enter(), so dots that were told during the entry are missed: isLit
        // stays false until the next message.
        EventManager::on(*this, EVENT_MAINUI_RED_TIPS, [this](const MainUIRedTips& red) {
            if (red.id == kRedTip) isLit = red.state;
        });
    }
    // Reads the look from the server's record and not from the client. A key that is absent counts
    // as 0, the same as nothing worn.
    int64_t seen(int key) {
        for (const auto& look : record().all.animate())
            if (look.key() == key) return look.val();
        return 0;
    }
    // Whether a skill is closed; the list has `perLine` of them in a line.
    bool isGrey(size_t skill, size_t perLine = 1) {
        const Node* line = shown<ListView>("ListView_jineng").item(skill / perLine);
        const Node& cell = perLine > 1 ? *line->children()[skill % perLine] : *line;
        return cell.find<Image>("Image_jineng")->isGrey();
    }
};

struct SpiritWeapons : SoulGame {
    SpiritWeapons() : SoulGame(180) {}
};

struct DanSouls : SoulGame {
    DanSouls() : SoulGame(200) {  // with a weapon that can't rise: the dot is that of the dan soul
        auto& weapons = player().state<msg::s13940>();
        weapons.Clear();
        weapons.add_eqm_list()->set_bid(1);
        weapons.mutable_eqm_list(0)->set_stage(1);
        // Without stones there is nothing to activate and nothing to resolve, so the weapons can't
        // light the dot that both systems share.
        for (int bid : {23453, kLowStone, 23486}) hold(bid, 0);
        spirits.c13940();
        begin(1, 1);
    }
    // Writes the given stage and level into the server's state and makes the client ask for them.
    // Tests call it again in their middle to jump to another level.
    void begin(int stage, int lev, int64_t power = 0) {
        auto& kept = player().state<msg::s12611>();
        kept.set_stage(stage);
        kept.set_lev(lev);
        kept.set_bid(50001);
        // Spirits left in the bag would light the dot by themselves and hide whether the level
        // does.
        for (int bid : {kSpirit, 20551, 20552}) hold(bid, 0);
        // Only the difference is added, so the role ends up with exactly this much: with 500 held
        // and 340 wanted, -160.
        record().addAsset(kDanPower, power - record().asset(kDanPower));
        record().update();
        dan.c12611();
        run(6);  // the bag's changes are counted
    }
};

}  // namespace

TEST_F(SpiritWeapons, AreActivatedOneAfterTheOtherAndFloatBesideTheRole) {
    Companion bajie(practice, "八戒", 200);
    EXPECT_TRUE(spirits.checkActivateRedPoint()) << "the first one costs nothing";
    const int64_t power = record().all.info().power();
    Node* button = IconMenu::get()->getIconByName("BtnLingQi");
    ASSERT_TRUE(button);
    EXPECT_TRUE(GM::hasRedPoint(button));
    button->tap();
    run(0.5);
    ASSERT_TRUE(UIManager::getRunningUILayer(kWindow));
    EXPECT_FALSE(isShown("Image_item"));
    EXPECT_FALSE(isShown("Text_qianti"));
    EXPECT_TRUE(isGrey(0, 3));
    // Forgets the news so far, so that what the companion hears later comes from the activation.
    bajie.heard<msg::s10219>();
    tap("Button_jihuo");
    run(0.1);
    // Gives the points for a rise, so that a second tap which counted could really be paid.
    // Without them the weapon would stay at stage 1 for lack of points, and the check below would
    // prove nothing.
    player().state<msg::s13940>().set_soul_stone(500);
    tap("Button_jinjie");  // by now it lies where the finger taps again
    run(1);
    EXPECT_EQ(spirits.checkCurrentSpiritIsActivate(1), 1);
    EXPECT_GE(spirits.power, 10000);
    // The weapon's power goes into that of the role in full, and nothing else has changed it.
    EXPECT_EQ(record().all.info().power(), power + spirits.power);
    EXPECT_EQ(text("BitmapFontLabel_1"), std::to_string(spirits.power));
    EXPECT_FALSE(isGrey(0, 3));
    EXPECT_EQ(spirits.showBid, 1) << "the first one shows at once";
    EXPECT_EQ(RoleController::getInstance().getAnimateByKey(GameConfig::Look::Talisman), 20511);
    const auto news = bajie.heard<msg::s10219>();
    ASSERT_FALSE(news.empty());
    EXPECT_EQ(news.back().animate(0).val(), 20511);

    // Two taps in a row must act as one. If both counted, the second would show the weapon again
    // and the look would not be 0.
    for (int taps = 0; taps < 2; ++taps) tap("Button_qiehuan");
    run();
    EXPECT_EQ(seen(GameConfig::Look::Talisman), 0) << "for a double tap, too";
    EXPECT_EQ(text("Text_4"), "幻  化");

    // The stones are enough from here on, so the refusals below come from the stage of the first
    // weapon alone.
    hold(kSecondStone, 2);
    shown<ListView>("ListView_liebiao").item(1)->tap();
    run();
    EXPECT_EQ(text("Text_qianti"), "需要阳炎之灵达到10阶");
    tap("Button_jihuo");
    run(1);
    EXPECT_EQ(toast(), "前置灵器阶数不足");
    tap("Button_qiehuan");
    run();
    EXPECT_EQ(toast(), "尚未激活该灵器");
    // The refused attempt has cost nothing; the stones go only when the weapon is activated below.
    EXPECT_EQ(record().itemNum(kSecondStone), 2);
    player().state<msg::s13940>().mutable_eqm_list(0)->set_stage(10);
    spirits.c13940();
    run(1);
    tap("Button_jihuo");
    run(1);
    EXPECT_EQ(spirits.checkCurrentSpiritIsActivate(2), 1);
    EXPECT_EQ(record().itemNum(kSecondStone), 0);
    EXPECT_EQ(rows("ListView_liebiao", {"Text_name"}).size(), 4);
}

TEST_F(SpiritWeapons, RiseWithThePointsOfResolvedStones) {
    spirits.c13941(1);
    hold(kLowStone, 3);
    hold(kSecondStone, 2);
    run(1);
    open(kWindow);
    tap("Button_jinjie");
    run(1);
    EXPECT_EQ(toast(), "灵石点数不足");
    EXPECT_TRUE(GM::hasRedPoint(&shown("Button_fenjie")));
    tap("Button_fenjie");
    run(0.5);
    // Three low stones at 80 points each. The two kSecondStone are not in the sum.
    EXPECT_EQ(text("Text_HeJi"), "可获得灵石点数：240") << "what activates a weapon is left to the player";
    tap("Button_QueDing");
    // The second tap of a double tap: the stones may be resolved only once.
    tap("Button_QueDing");
    run(1);
    EXPECT_EQ(spirits.soulStone, 240);
    EXPECT_EQ(record().itemNum(kLowStone), 0);
    EXPECT_EQ(record().itemNum(kSecondStone), 2);
    UIManager::closeRunningUILayer(kResolve);
    run();
    EXPECT_FALSE(GM::hasRedPoint(&shown("Button_fenjie")));
    const int64_t power = spirits.power;
    tap("Button_jinjie");
    run(1);
    EXPECT_EQ(spirits.checkCurrentSpiritIsActivate(1), 2);
    // The step from stage 1 to 2 costs 85 points, which leaves 155.
    EXPECT_EQ(spirits.soulStone, 240 - 85);
    EXPECT_GT(spirits.power, power);
    EXPECT_THAT(rows("ListView_liebiao", {"Text_stage"}), testing::Contains("2阶"));

    const int top = SoulConfig::getMaxLevelByBid(1);
    player().state<msg::s13940>().mutable_eqm_list(0)->set_stage(top);
    // Far more points than any need, so it can only be the top stage that refuses the rise.
    player().state<msg::s13940>().set_soul_stone(1'000'000);
    spirits.c13940();
    run();
    EXPECT_FALSE(isShown("Image_item"));
    tap("Button_jinjie");
    run();
    EXPECT_EQ(toast(), "该灵器已达到满阶");
    EXPECT_FALSE(isGrey(3, 3)) << "all skills are open";
}

TEST_F(SpiritWeapons, StonesThatTheRoleLacksGiveNothing) {
    hold(kLowStone, 3);
    hold(kHighStone, 1);
    // Two entries of 2 stones each would pass alone, but together they ask for 4 of the 3 held.
    // The others are a negative number, an item that has no points to give, and an empty list.
    for (const auto& stones :
        {std::vector<SpiritController::Stone>{{kLowStone, 2, 0}, {kLowStone, 2, 0}}, {{kHighStone, -1, 0}}, {{21000, 1, 0}}, {}}) {
        spirits.c13942(stones);
        run();
        EXPECT_EQ(spirits.soulStone, 0);
        EXPECT_EQ(record().itemNum(kLowStone), 3);
    }
}

TEST_F(SpiritWeapons, TellWhatCanBeDone) {
    // Each row is a record of the server with the stones in the bag, then the three reasons for a
    // dot. The second weapon needs stage 10 of the first and two stones. A step from stage 1 costs
    // 85 points, and the dot comes from 86 on. At stage 30 no number of points helps.
    const struct {
        const char* record;
        int secondStones, lowStones;
        bool activate, rise, resolve;
    } cases[] = {
        {"s13940 {}", 0, 0, true, false, false},
        {"s13940 { eqm_list { bid: 1 stage: 9 } }", 2, 0, false, false, false},
        {"s13940 { eqm_list { bid: 1 stage: 10 } }", 2, 0, true, false, false},
        {"s13940 { eqm_list { bid: 1 stage: 10 } }", 1, 0, false, false, false},
        {"s13940 { eqm_list { bid: 1 stage: 1 } soul_stone: 85 }", 0, 0, false, false, false},
        {"s13940 { eqm_list { bid: 1 stage: 1 } soul_stone: 86 }", 0, 0, false, true, false},
        {"s13940 { eqm_list { bid: 1 stage: 30 } soul_stone: 999999 }", 0, 0, false, false, false},
        {"s13940 { eqm_list { bid: 2 stage: 1 } eqm_list { bid: 1 stage: 30 } soul_stone: 900 }", 0, 1, false, true, true},
    };
    for (const auto& c : cases) {
        hold(kSecondStone, c.secondStones);
        hold(kLowStone, c.lowStones);
        run();
        // Sent after the stones are in place, so that the reasons are worked out from both
        // together.
        push(c.record);
        EXPECT_EQ(spirits.checkActivateRedPoint(), c.activate) << c.record;
        EXPECT_EQ(spirits.checkUpGradeRedPoint(), c.rise) << c.record;
        EXPECT_EQ(spirits.checkRoleBagHaveConsumeStone(), c.resolve) << c.record;
        // The button has a single dot for all three reasons; any one of them lights it.
        EXPECT_EQ(isLit, c.activate || c.rise || c.resolve) << c.record;
    }
    EXPECT_EQ(spirits.eqmList.at(0).bid, 1) << "in their order";
    // Answers with code 0 are refusals. None of their other fields may be taken over: the list
    // stays at two weapons, the points at 900.
    push("s13941 { code: 0 power: 5 eqm { bid: 3 stage: 1 } } s13943 { code: 0 soul_stone: 1 } s13944 { code: 0 type: 1 bid: 2 }");
    EXPECT_EQ(spirits.eqmList.size(), 2);
    EXPECT_EQ(spirits.soulStone, 900);
    EXPECT_EQ(spirits.showBid, 0);
    push("s13944 { code: 1 type: 1 bid: 1 } s13944 { code: 1 type: 0 bid: 1 }");  // shown, and hidden again
    EXPECT_EQ(spirits.showBid, 0);

    push("s13940 { eqm_list { bid: 1 stage: 1 } }");
    // The record holds no points, so the dot comes from the one low stone that can still be
    // resolved. Once it is, no reason is left.
    EXPECT_TRUE(isLit);
    spirits.c13942({{kLowStone, 1}});  // for 80 points, which are too few
    run();
    EXPECT_FALSE(isLit);
}

TEST_F(SpiritWeapons, AnActivationWhoseAnswerWasLostIsKnownAfterwards) {
    // The request is carried out, but the client gets no answer to it. It must still find out that
    // the weapon is active.
    loseAnswer(*this, [&] { spirits.c13941(1); });
    EXPECT_EQ(spirits.checkCurrentSpiritIsActivate(1), 1);
}

TEST(NewSpiritWeapons, ShowTheirDotWhenTheirLevelIsReached) {
    Game game;
    // One level too low on entry, so the button has to appear in the running game. That is why
    // SoulGame, which enters at 180, is not used.
    game.enter(179);
    game.run(6);
    game.record().setLev(180);
    game.run(10);  // the button has been presented
    Node* button = IconMenu::get()->getIconByName("BtnLingQi");
    ASSERT_TRUE(button);
    EXPECT_TRUE(GM::hasRedPoint(button)) << "the first one costs nothing";
}

TEST(Souls, LookUpsFindNothingWhereThereIsNothing) {
    Game game;
    EXPECT_FALSE(SoulConfig::getAttrByBidAndLev(1, 99));
    EXPECT_EQ(SoulConfig::getMaxLevelByBid(9), 0);
    EXPECT_EQ(SoulConfig::getCurrentLevConsumeStone(1, 99), 0);
    EXPECT_EQ(SoulConfig::caluConsumeGetStoneNum(21000, 5), 0);
    EXPECT_EQ(SoulConfig::caluConsumeGetStoneNum(kHighStone, 2), 2400);
    // In spite of its name it gives true when the skill is open: 72700 opens at stage 1, so stage
    // 0 gives false.
    EXPECT_FALSE(SoulConfig::skillIsLock(1, 0, 72700));
    EXPECT_TRUE(SoulConfig::skillIsLock(1, 1, 72700));
    EXPECT_EQ(SoulConfig::getSkillOpenStage(1, 72701), 10);
    EXPECT_EQ(SoulConfig::getFrontName(1), "");
    EXPECT_EQ(SoulConfig::getFrontName(2), "阳炎之灵");
    EXPECT_EQ(SoulConfig::getDanSoulUnLockLev(1), std::pair(0, 0));
    EXPECT_EQ(SoulConfig::getNextActSkill()["skillBid"].toInt(), 72800);
    // Each weapon's power is rounded up before it is added: 10269.2 counts as 10270. The pair {1,
    // 2} is given twice and counts twice, {3, 1} has no row and adds nothing, so the sum is 20547.
    game.table("soul", R"({"soul_stage": {"1_2": {"power": 10269.2}, "2_1": {"power": 7}}})");
    EXPECT_EQ(SoulConfig::getTotalPowerNum({{1, 2}, {2, 1}, {1, 2}, {3, 1}}), 2 * 10270 + 7);
}

// --- The dan soul

TEST_F(DanSouls, RiseByLevelsAndStagesWhichOpenSkills) {
    // One level below the 26 that opens the first skill, with power for many steps.
    begin(1, 25, 100'000);
    open(kWindow, Tag{2});
    EXPECT_TRUE(GM::hasRedPoint(&shown("Button_tisheng")));
    EXPECT_EQ(text("Text_67"), "一阶·碧灵丹");
    EXPECT_EQ(text("Text_79"), "1阶26级解锁攻击技能【丹火】");
    tap("Button_gong");
    EXPECT_TRUE(isGrey(0));
    const int64_t power = dan.danSoulInfo.power;
    tap("Button_tisheng");
    run();
    EXPECT_EQ(text("Text_dengji"), "Lv.26");
    EXPECT_FALSE(isGrey(0)) << "the new skill";
    EXPECT_EQ(text("Text_79"), "2阶1级解锁守护技能【固本培元】");
    EXPECT_GT(dan.danSoulInfo.power, power);
    EXPECT_EQ(text("FntNum"), std::to_string(dan.danSoulInfo.power));

    // Level 30 is the last of a stage, so the next step leads to level 1 of the stage after it.
    begin(1, 30, 100'000);
    tap("Button_tisheng");
    run();
    EXPECT_EQ(toast(), "丹魂进阶为“宝花玉露丹”");
    EXPECT_EQ(std::pair(dan.danSoulInfo.stage, dan.danSoulInfo.lev), std::pair(2, 1));
    EXPECT_EQ(text("Text_67"), "二阶·宝花玉露丹") << "the page follows to the new stage";
    // Reaching a stage does not change what is worn; the player has to choose the new look.
    EXPECT_FALSE(isShown("Image_shiyongzhong"));
    tap("Button_qiehuan");
    run();
    EXPECT_TRUE(isShown("Image_shiyongzhong"));
    EXPECT_EQ(seen(GameConfig::Look::DanSoul), 50002);

    // The last level of the last stage. The tap must be refused and leave the 100,000 untouched.
    begin(3, 30, 100'000);
    EXPECT_TRUE(dan.isMaxStageMaxLev());
    EXPECT_FALSE(isLit);
    EXPECT_FALSE(isShown("Text_79"));
    tap("Button_tisheng");
    run();
    EXPECT_EQ(toast(), "丹魂已升至最高阶");
    EXPECT_EQ(record().asset(kDanPower), 100'000);
}

TEST_F(DanSouls, ShowTheirNextStageButWearOnlyWhatIsReached) {
    open(kWindow, Tag{2});
    EXPECT_FALSE(isShown("Button_toleft"));
    tap("Button_toright");
    EXPECT_EQ(text("Text_67"), "二阶·宝花玉露丹");
    // Only one stage ahead can be looked at, although a third one exists.
    EXPECT_FALSE(isShown("Button_toright"));
    EXPECT_FALSE(isShown("Button_qiehuan"));
    EXPECT_EQ(text("Text_dengji"), "Lv.1");
    EXPECT_EQ(text("Text_xiaohao"), "340");
    // Goes past the hidden button straight to the server, which must keep the old look as well.
    dan.c12613(50002);
    run();
    EXPECT_EQ(dan.danSoulInfo.bid, 50001);
}

TEST_F(DanSouls, AskForTheirLevelOnlyWhenItCanBePaid) {
    // The first step costs 340, so these are the two sides of the limit.
    for (const int64_t power : {339, 340}) {
        begin(1, 1, power);
        EXPECT_EQ(isLit, power == 340) << power;
    }
    // Back to one too few, since the loop above has left the role with enough.
    begin(1, 1, 339);
    dan.c12612();
    run();
    EXPECT_EQ(toast(), "丹灵力不足");
    hold(kPill, 1);
    run();
    // A thing is used by the id of its place in the bag and not by its bid, so it is looked up
    // first.
    RoleBagController::getInstance().c10510("bag", RoleBagController::getInstance().getBagItemByBid(kPill)->id, 1);
    run(6);
    // 339 + 500: the refused request before has taken nothing.
    EXPECT_EQ(record().asset(kDanPower), 839);
    EXPECT_TRUE(isLit);
}

TEST_F(DanSouls, TakeDanSpiritsAsManyAsTheLevelAllows) {
    // More than the 180 that the role may take at level 200, so it is the level that sets the
    // limit shown below and not the bag.
    hold(kSpirit, 200);
    run(6);
    EXPECT_EQ(dan.redPointInfo[DanSoulController::Spirits], 1);
    open(kWindow, Tag{2});
    EXPECT_TRUE(GM::hasRedPoint(&shown("Btn_TuBiao2")));
    const int64_t power = dan.danSoulInfo.power;
    tap("Btn_TuBiao2");
    run(0.5);
    shown<ListView>("ListViewItem").item(1)->tap();
    EXPECT_EQ(text("TextJinDu"), "0/180");
    tap("Btn_Up");
    run();
    EXPECT_EQ(text("TextJinDu"), "1/180");
    EXPECT_EQ(record().itemNum(kSpirit), 199);
    // One spirit is used up and gives 1000 power.
    EXPECT_EQ(dan.danSoulInfo.power, power + 1000);
    record().setLev(245);
    run();
    // The limit grows with the role: 180 at level 200, 200 at level 245.
    EXPECT_EQ(AttrMediController::getInstance().getMaxLev(SoulConfig::getDanSpiritList().at(0)["maxLev"], AttrMediController::DanSoul), 200);
}

TEST(NewDanSouls, ComeWithTheirLevel) {
    Game game;
    game.enter(199);
    const auto& dan = DanSoulController::getInstance();
    EXPECT_EQ(dan.danSoulInfo.stage, 0);
    // The soul must come with the level itself; the test sends no request for it.
    game.record().setLev(200);
    game.run();
    EXPECT_EQ(dan.danSoulInfo.stage, 1);
    game.open(kWindow, Tag{2});
    EXPECT_EQ(game.text("Text_67"), "一阶·碧灵丹");
    game.comeBack(86400);
    // A day (86400 seconds) later the level is still there. The controller is asked for anew here,
    // not through the reference taken before the role left.
    EXPECT_EQ(DanSoulController::getInstance().danSoulInfo.lev, 1);
}
