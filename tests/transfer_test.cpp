// Career advancement and talents, against the practice server.
#include <gmock/gmock.h>

#include "core/config/CareerConfig.h"
#include "core/config/GameConfig.h"
#include "core/config/Hooks.h"
#include "core/pop/MainUI.h"
#include "core/pop/UIer.h"
#include "ctrl/role/ChapterController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/role/TransferController.h"
#include "practice/RoleRecord.h"
#include "practice/world/Land.h"
#include "tests/Game.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// The first two are window ids; kLev is the level at which the role of each test enters.
constexpr int kCareer = 318, kSuccess = 471, kLev = 360;

// The role is in the game as soon as the fixture is built. A turn of the career is walked through
// with step(), which sends a request and lets the answer arrive, and with passTrial() or
// openMeridians(), which do what a stage asks for. Finish is accepted only after that.
struct Careers : testing::Test, Game {
    TransferController& transfer = TransferController::getInstance();
    // Filled by the handlers of listen() in the order in which the events come; without listen()
    // it stays empty.
    std::vector<std::string> heard;

    Careers() { enter(kLev); }
    static int turns() { return RoleController::getInstance().roleBaseVo.career_sub; }
    static bool isOpen(int window) { return UIManager::getRunningUILayer(GameConfig::UiMap(window)); }
    void listen() {
        EventManager::on(*this, EVENT_ROLE_HEAD_CHANGE, [this] { heard.push_back("head"); });
        EventManager::on(*this, EVENT_ROLE_CAREER_NAME_CHANGE, [this] { heard.push_back("name"); });
        EventManager::on(*this, EVENT_ROLE_TRANSFER, [this] { heard.push_back("transfer"); });
        EventManager::on(*this, EVENT_NETWORK_CAREER, [this] { heard.push_back("career"); });
    }
    std::vector<std::string> after(std::string_view messages) {
        // Emptied first, so the result holds only what these messages have brought about, and a
        // test can compare the exact order.
        heard.clear();
        push(messages);
        return heard;
    }
    void step(int type) {
        transfer.c10660(type);
        run();
    }
    void passTrial() {
        Land& land = Land::of(player());
        // The radius of 1e6 takes in the whole land. The list is made once, so each beast is
        // checked again for being alive when its turn comes, and the rest are spared when the
        // trial is done.
        for (Land::Beast* beast : land.beastsNear(placeOf(player()).cell, 1e6))
            if (transfer.status != TransferController::Done && beast->isAlive())
                land.hurt(*beast, beast->look.hp_max(), &player()), run(1.1);
        // Fails here, and not later at Finish, if the land had too few beasts for the trial.
        EXPECT_EQ(transfer.status, TransferController::Done);
    }
    void openMeridians() {
        UIManager::addTipLayer(UIer::create("career.MeridianTips", Args(1)));
        run();
        Node& button = shown("Button_DaTong");
        // The node is looked up once and touched twice without any time in between, as a nervous
        // finger does.
        touch(button), touch(button);
        run();
        const int count = static_cast<int>(CareerConfig::getMeridianList().size());
        for (int id = 2; id <= count; ++id) {  // a double tap has opened the first one alone
            EXPECT_EQ(transfer.getCurActMeridianId(), id);
            // The cost items are alternatives, tried in turn until one is accepted. The request
            // names only the item, so without the check a second payment would already go to the
            // next meridian.
            for (const Value& cost : CareerConfig::getMeridianById(id)["costItems"].items())
                if (transfer.getCurActMeridianId() == id) transfer.c10663(TransferController::Activate, cost.at(0).toInt()), run();
        }
        EXPECT_EQ(transfer.status, TransferController::Done);
    }
};

// Starts after the fourth turn with 6 levels in talent 1, 5 in talent 2 and 4 points left; the
// numbers in the tests below are counted from these.
struct Talents : Careers {
    Talents() {
        push(
            fmt::format("s10201 {{ rid: {} srv_id: '1' lev: {} career: 1 career_sub: 4 }} s10665 {{ list {{ id: 1 lev: 6 }} list {{ id: 2 "
                        "lev: 5 }} point: 4 }}",
                rid, kLev));
        UIManager::addTipLayer(UIer::create("newSkill.RoleTalent"));
        run();
    }
    std::string levOf(const char* tree, const char* cell) { return shown(tree).find(cell)->find<Label>("Text")->text(); }
    void choose(const char* tree, const char* cell) { shown(tree).find(cell)->tap(), run(); }
};

}  // namespace

TEST_F(Careers, LeadThroughAllFourTurns) {
    UIManager::loadUILayer(kCareer);
    run();
    tap("Button_XingDong");
    run();
    EXPECT_TRUE(transfer.isTransfer);
    // Hardly any time has passed since the first tap, so this one must not count. Half a second
    // later the same button does send the role off.
    tap("Button_XingDong");
    EXPECT_TRUE(isOpen(kCareer)) << "a double tap only begins";
    run(0.5);
    tap("Button_XingDong");
    EXPECT_FALSE(isOpen(kCareer)) << "the role goes to its trial";
    // Opened again, because the loop below checks whether the window survives each turn.
    UIManager::loadUILayer(kCareer);
    const int64_t power = RoleController::getInstance().roleInfoVo.power;
    for (int turn = 1; turn <= 4; ++turn) {
        SCOPED_TRACE(turn);
        step(TransferController::Begin);
        // Sent too early on purpose: the request must change nothing before the stage is done.
        step(TransferController::Finish);
        EXPECT_EQ(turns(), turn - 1) << "there is nothing to finish yet";
        if (turn == 2) {  // at once, for gold
            const int64_t gold = RoleController::getInstance().roleAssetsVo.gold;
            // Takes the place of all three stages of this turn. The other turns go through them
            // one by one.
            step(TransferController::FinishAll);
            EXPECT_EQ(RoleController::getInstance().roleAssetsVo.gold, gold - TransferController::getOneCompletedGold());
        } else
            for (int stage = 1; stage <= 3; ++stage) {
                EXPECT_EQ(transfer.grade, stage);
                // Only the fourth turn begins with the meridians; its other stages, and all those
                // of the first and third turn, are trials.
                turn == 4 && stage == 1 ? openMeridians() : passTrial();
                step(TransferController::Finish);
            }
        EXPECT_EQ(turns(), turn);
        EXPECT_EQ(text("Text_GongXi"), TransferController::getTransferDataBTurn(turn)["desc"].text());
        // The window stays for the next turn, and closes after the fourth since there is none
        // left.
        EXPECT_EQ(isOpen(kCareer), turn < 4);
        UIManager::closeRunningUILayer(GameConfig::UiMap(kSuccess));
    }
    EXPECT_GT(RoleController::getInstance().roleInfoVo.power, power);
    EXPECT_GT(transfer.leftTalentPoint, 0);
}

TEST_F(Careers, APassedTrialLeadsOnToTheNextAtOnce) {
    step(TransferController::Begin);
    passTrial();
    open(kCareer);
    tap("Button_XingDong");
    // A single tap both finishes the first stage and begins the second. It takes another tap to
    // leave for the trial.
    run(1);
    EXPECT_EQ(transfer.grade, 2);
    tap("Button_XingDong");
    EXPECT_FALSE(isOpen(kCareer)) << "the role goes to its second trial";
}

TEST_F(Careers, AChangeOfTurnIsToldInOrder) {
    listen();
    EXPECT_THAT(after("s10659 { is_transfer: 1 grade: 2 }"), ElementsAre("career"));
    // With is_play the change is told by the transfer event and no window opens; without it, two
    // checks below, the window takes the place of that event.
    EXPECT_THAT(after("s10659 { type: 2 status: 0 is_play: 1 }"), ElementsAre("head", "name", "transfer", "career"));
    EXPECT_FALSE(isOpen(kSuccess));
    EXPECT_THAT(after("s10659 { type: 2 status: 1 }"), ElementsAre("head", "name")) << "the window of the success opens instead";
    EXPECT_TRUE(isOpen(kSuccess));
    // A refusal carries only its message: it is shown to the player, and no part of the career is
    // told as changed.
    EXPECT_THAT(after("s10660 { msg: '等级不足' }"), IsEmpty());
    EXPECT_EQ(toast(), "等级不足");
}

TEST_F(Careers, MeridiansHaveARedDotWhenOneOfTheItemsIsThere) {
    // The dot needs a transfer under way, exactly three turns done, a meridian left to open and
    // enough of the item. Twelve are enough and eleven are not; each later case breaks one other
    // condition although 99 are held.
    const struct {
        int isTransfer, turns, active;
        int64_t held;
        bool due;
    } cases[] = {
        {1, 3, 2, 12, true}, {1, 3, 2, 11, false}, {0, 3, 2, 99, false}, {1, 2, 2, 99, false}, {1, 4, 2, 99, false}, {1, 3, 10, 99, false}};
    std::vector<bool> told;
    EventManager::on(*this, EVENT_MAINUI_RED_TIPS, [&](const MainUIRedTips& tips) {
        if (tips.id == 173) told.push_back(tips.state);
    });
    int64_t held = 0;
    // The lambda reads held by reference, so each case below only has to set the variable. Other
    // items count as none.
    Hooks::bagItemNum.provide(*this, [&](int bid) { return bid == 23410 ? held : 0; });
    for (const auto& c : cases) {
        SCOPED_TRACE(fmt::format("{} {} {} {}", c.isTransfer, c.turns, c.active, c.held));
        held = c.held;
        transfer.meridianIds = {c.active};  // the highest one counts
        push(fmt::format("s10201 {{ rid: {} srv_id: '1' lev: {} career: 1 career_sub: {} }} s10659 {{ is_transfer: {} }}", rid, kLev,
            c.turns, c.isTransfer));
        // The message above may have lit or put out the dot itself; only the answer to the bag's
        // change is of interest.
        told.clear();
        EventManager::dispatch(EVENT_ROLE_BAG_CHANGE_DELAY);
        // One element also means that the dot is told exactly once.
        EXPECT_THAT(told, ElementsAre(c.due));
    }
}

TEST_F(Careers, TheSkillButtonHasARedDotForPointsAndPotentials) {
    std::vector<bool> told;
    EventManager::on(*this, EVENT_MAINUI_RED_TIPS, [&](const MainUIRedTips& tips) {
        if (tips.id == 102) told.push_back(tips.state);
    });
    for (const bool canUpgrade : {false, true}) {
        ChapterController::getInstance().canUpgradeRed = canUpgrade;
        told.clear();
        push("s10665 { type: 1 point: 2 } s10666 { id: 1 lev: 2 point: 0 }");
        // The first message brings 2 points, so the dot is lit in either case. The second takes
        // them away, and then canUpgradeRed alone decides.
        EXPECT_THAT(told, ElementsAre(true, canUpgrade));
    }
}

TEST_F(Careers, TalentsShortenCoolDownsAtOnce) {
    const ChapterController& chapters = ChapterController::getInstance();
    const auto cuts = [&] {
        return std::vector{chapters.getSkillCDCut(11100), chapters.getSkillCDCut(20800), chapters.getSkillCDCut(10500)};
    };
    push("s10665 { list { id: 13 lev: 2 } list { id: 5 lev: 9 } point: 3 }");
    // Talent 13 takes 1000 off the first skill per level, so level 2 gives -2000. Talent 5 touches
    // none of the three, in spite of its 9 levels.
    EXPECT_THAT(cuts(), ElementsAre(-2000, 0, 0));
    push("s10666 { id: 13 lev: 15 point: 2 } s10666 { id: 18 lev: 1 point: 1 }");
    EXPECT_THAT(cuts(), ElementsAre(-15000, -1000, 0));
    push("s10665 { type: 1 point: 0 }");
    // Talents 13 and 18 still stand at 15 and 1, together 16. Talent 5 belongs to another type and
    // is not in the sum.
    EXPECT_EQ(transfer.getSetPointNumByType(2), 16) << "points alone change no levels";
    // A reset takes all levels back, and the cuts must go with them.
    push("s10667 { point: 30 }");
    EXPECT_THAT(cuts(), ElementsAre(0, 0, 0));
}

TEST_F(Talents, TellWhatTheyDoAndNeed) {
    const Color red = GameConfig::RED, green = GameConfig::GREEN;
    EXPECT_EQ(text("Text_JiNengDengJi"), "6/10");
    EXPECT_FALSE(isShown("Text_11") || isShown("Text_TianFuTouRu")) << "the first one needs nothing";
    choose("Panel_type1", "Button_2");
    // The first number is what has been put into the tree, 6 + 5 = 11. This is just what the
    // talent asks for.
    EXPECT_EQ(text("Text_TianFuTouRu_num"), "11/11");
    EXPECT_EQ(text("Text_QianZhiTouRu"), "破甲 6/6");
    EXPECT_EQ(shown<Label>("Text_QianZhiTouRu").textColor(), green) << "met exactly";
    choose("Panel_type1", "Button_4");
    EXPECT_EQ(shown<Label>("Text_TianFuTouRu_num").textColor(), red);
    // This talent is still at level 0, so it has a next effect but no current one. At level 10 of
    // 10 there is no next effect any more.
    choose("Panel_type1", "Button_5");
    EXPECT_EQ(text("Text_DangQianXiaoGuo"), "");
    EXPECT_THAT(text("Text_XiaJiXiaoGuo"), testing::StartsWith("疾风连斩"));
    push("s10666 { id: 5 lev: 10 point: 0 }");
    EXPECT_EQ(text("Text_XiaJiXiaoGuo"), "") << "it is at its highest";
    EXPECT_EQ(levOf("Panel_type1", "Button_5"), "10/10");
}

TEST_F(Talents, AreRaisedAndReset) {
    tap("Button_type2");
    push("s10666 { id: 1 lev: 7 point: 3 }");
    // The total on the button of the tree that is not open follows, too: 7 + 5 = 12.
    EXPECT_EQ(shown("Button_type1").find<Label>("Text_Num")->text(), "12");
    EXPECT_EQ(text("Text_JiNengMingCheng"), "铁骨") << "what shows stays";
    EXPECT_EQ(text("Text_ShengYuDianShu"), "3");
    requests<msg::c10667>();
    for (const bool hasItem : {false, true}) {
        // Any item counts as there, or none does. Either way the question comes, only its words
        // differ.
        Hooks::bagItemNum.provide(*this, [=](int) { return hasItem ? 1 : 0; });
        tap("Button_QIeHuan");
        EXPECT_THAT(asked(), testing::HasSubstr(hasItem ? "1个洗点道具" : "没有洗点道具"));
        // Nothing may go out before the player has said yes. The call also empties the list for
        // the count after the answer.
        EXPECT_THAT(requests<msg::c10667>(), IsEmpty());
        run(0.2);
        tap("ButtonYes");
        EXPECT_EQ(requests<msg::c10667>().size(), 1u);
    }
    push("s10667 { point: 15 }");
    tap("Button_type1");
    EXPECT_EQ(levOf("Panel_type1", "Button_1"), "0/10");
    // All comes back: the 7 and 5 levels and the 3 points that were left make 15.
    EXPECT_EQ(text("Text_ShengYuDianShu"), "15");
}
