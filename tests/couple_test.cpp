// What a couple shares: heart lock, love box, dungeon and babies.
#include <gmock/gmock.h>

#include "core/config/MarryConfig.h"
#include "core/figure/Pet.h"
#include "core/figure/Role.h"
#include "core/scene/EntityManager.h"
#include "ctrl/social/MarryController.h"
#include "ctrl/social/TeamController.h"
#include "ctrl/world/DungController.h"
#include "practice/RoleRecord.h"
#include "practice/server/Companion.h"
#include "practice/social/Friends.h"
#include "practice/social/Marriages.h"
#include "practice/world/Land.h"
#include "tests/Game.h"

using testing::HasSubstr;

namespace {

// kGold is the number of an asset, for asset() and addAsset(); the others on this line are item
// numbers, for hold() and itemNum().
constexpr int kGold = 2, kLock = 23351, kStone = 23350, kCrystal = 23352, kToken = 23353, kGirlsToken = 23354, kFirstAward = 22662;
// The window is opened with a tag that picks its page. kBoy is the id of a baby, not of the token
// that belongs to it.
constexpr int kWindow = 243, kBoy = 30001;

// A role of level 360, which is married to one of the server's people.
struct Couple : testing::Test, Game {
    // The second after entering brings the marriage data to the client.
    Couple() {
        enter(360);
        run(1);
    }
    static MarryController& marriage() { return MarryController::getInstance(); }
    void agree() {
        tap("ButtonYes");
        run(1);
    }
    // Gives 2 for a player of career 1 and 1 for any other, to make a Companion who can be
    // married.
    static int otherSex(Practice::Player& player) { return player.role().career() == 1 ? 2 : 1; }
    void marry(Companion& who) {
        // Both are parted first, since the role starts out married to one of the server's people.
        Marriages::part(who.player());
        Marriages::part(player());
        Marriages::marry(practice, rid, who.rid(), 1);
        run(1);
    }
    // As far as the choice of a reward at its end.
    void fightThroughDungeonWith(Companion& partner, bool isAlone = false) {
        marriage().c13065(1);
        run(1);
        // The team's id is known only from the invitation the partner heard, so the answer has to
        // wait for it.
        const auto invitation = partner.heard<msg::s11204>().at(0);
        partner.send<msg::c11205>([&](auto& r) { r.set_type(1), r.set_answer(1), r.set_team_id(invitation.team_id()); });
        run(1);
        open(kWindow, Tag{3});
        tap("ButtonTiaoZhan");
        run(1);
        // The run starts only when the partner is ready too; the seconds after it cover the way
        // into the dungeon.
        partner.send<msg::c11221>([](auto& r) { r.set_is_ready(1); });
        run(9);
        // A failed ASSERT leaves only this helper, not the test that called it. The last message
        // is printed because it tells why the entry was refused.
        ASSERT_EQ(DungController::getInstance().curDungInfo.bid, DungController::dungMarry) << toast();
        // The partner leaves only once the dungeon has begun, so the run itself is still that of a
        // couple.
        if (isAlone) partner.leave();
        // New beasts may come after the first are slain, so it goes round by round until the
        // window for the reward, 245, opens. The limit of 20 keeps a stuck dungeon from looping
        // for ever.
        for (int i = 0; i < 20 && !UIManager::getRunningUILayer(245); ++i) slayAll();
    }
    void slayAll() {
        Land& land = Land::of(player());
        // Each beast is hit for just as much life as it has.
        for (Land::Beast* beast : land.beastsNear(placeOf(player()).cell, 1000)) land.hurt(*beast, beast->look.hp(), &player());
        run(3);
    }
};

}  // namespace

TEST_F(Couple, RaisesTheHeartLockByItself) {
    // The lock is emptied on the server, and the request after it brings this to the client.
    player().state<msg::s13050>().mutable_lock()->Clear();
    marriage().sendMarryRequest();
    run(0.5);
    // One lock and no stones: the first step must be paid with the lock item alone.
    hold(kLock, 1);
    hold(kStone, 0);
    open(kWindow, Tag{2});
    const int64_t power = record().powerFrom(RoleRecord::Marriage);
    EXPECT_TRUE(shown("Image_WeiJiHuo").isShown());
    tap("Button_17");
    run(1);
    EXPECT_EQ(marriage().heartLockLev(), 1);
    EXPECT_EQ(record().itemNum(kLock), 0);
    EXPECT_GT(record().powerFrom(RoleRecord::Marriage), power);

    // 41 stones pay for ten levels at four each, and one is left over. The ten levels lead to
    // stage 2, level 1, and the last stone shows as 10 exp.
    hold(kStone, 41);  // four for each level
    run(0.5);
    tap("Btn_ZiDong");
    run(30);
    EXPECT_EQ(record().itemNum(kStone), 0);
    EXPECT_EQ(marriage().heartLockInfo.stage(), 2);
    EXPECT_EQ(marriage().heartLockInfo.lev(), 1);
    EXPECT_EQ(marriage().heartLockInfo.exp(), 10);
    EXPECT_TRUE(UIManager::getRunningUILayer(492));  // where there are more
}

TEST_F(Couple, GivesEachOtherLoveBoxes) {
    // Emptied first, so that the counts below are exactly what the love box gives.
    hold(kFirstAward, 0);
    hold(kStone, 0);
    open(kWindow, Tag{6});
    EXPECT_EQ(text("Text_MyDay"), "剩余15天");
    tap("Button_LingQu1");
    // Comes before the answer to the first request; the award must still be given only once.
    marriage().c13056(1);  // a second tap
    run(1);
    tap("Button_LingQu2");
    run(1);
    EXPECT_EQ(record().itemNum(kFirstAward), 1);
    EXPECT_EQ(record().itemNum(kStone), 4);
    EXPECT_FALSE(isShown("Button_LingQu2"));
    // The daily part can be claimed again after the day has ended: four stones each time, so 8 in
    // all.
    player().endDay();
    marriage().c13055();
    run(1);
    tap("Button_LingQu2");
    run(1);
    EXPECT_EQ(record().itemNum(kStone), 8);

    // Adds the difference, which may be negative, so that the role has exactly 1000. The box costs
    // 520 and leaves 480.
    record().addAsset(kGold, 1000 - record().asset(kGold));
    tap("Btn_ChengHao");
    run(0.5);
    agree();
    EXPECT_EQ(record().asset(kGold), 480);
    EXPECT_EQ(text("Text_ObjDay"), "剩余30天");
    // While the partner's box still runs, another can't be bought, so the gold stays at 480.
    marriage().c13058();  // one at a time
    run(1);
    EXPECT_EQ(record().asset(kGold), 480);
    // Parting ends the box as well, though it had days left.
    Marriages::part(player());
    run(1);
    EXPECT_EQ(text("Text_MyDay"), "剩余0天");
}

TEST_F(Couple, OfTwoPlayersSharesRunsAndWishes) {
    Companion zixia(practice, "紫霞", 360, otherSex(player()));
    marry(zixia);
    ASSERT_EQ(marriage().dungTimes, 1);
    EXPECT_EQ(marriage().objHeartLockLev, 24);
    // Drops what was heard so far, so that the record read below is a new one.
    zixia.heard<msg::s13066>();
    const auto gold = [this] { return record().asset(kGold) + record().asset(3); };
    const int64_t before = gold();
    marriage().c13062();
    // The second request must be refused: just one price of 50 is paid, and the runs go from 1 to
    // 2.
    marriage().c13062();  // each may buy one
    run(1);
    EXPECT_EQ(gold(), before - 50);
    EXPECT_EQ(marriage().dungTimes, 2);
    EXPECT_EQ(zixia.heard<msg::s13066>().back().times(), 2);
    // These two don't buy anything but ask the partner for a run and for a love box. The partner
    // hears each wish once.
    marriage().c13063();
    marriage().c13057();
    run(1);
    EXPECT_EQ(zixia.heard<msg::s13064>().size(), 1u);
    EXPECT_EQ(zixia.heard<msg::s13059>().size(), 1u);
    zixia.send<msg::c13062>();
    zixia.send<msg::c13058>();
    run(1);
    // The partner's purchase counts for both, so the runs reach 3, and the box bought by the
    // partner runs on the role's side.
    EXPECT_EQ(marriage().dungTimes, 3);
    EXPECT_TRUE(marriage().hasLoveBox(marriage().loveBox.own().end_time()));

    // The role has used up its own purchase, so the partner's wish is answered with a refusal.
    zixia.send<msg::c13063>();  // bought already
    zixia.send<msg::c13057>();
    run(1);
    EXPECT_THAT(zixia.heard<msg::s13063>().at(0).msg(), HasSubstr("已购买过"));
}

TEST_F(Couple, ThatChoosesAlikeIsRewardedTwice) {
    Companion zixia(practice, "紫霞", 360, otherSex(player()));
    marry(zixia);
    fightThroughDungeonWith(zixia);
    const msg::s11166 choice = zixia.heard<msg::s11166>().at(0);
    // The partner picks the stone, and the first reward, selected for the role, is the same one.
    // Equal choices double the reward.
    zixia.send<msg::c11166>([](auto& r) { r.set_item_bid(kStone); });
    tap("Button_XuanZe");  // the first one is selected
    run(2);
    EXPECT_EQ(zixia.heard<msg::s11103>().at(0).is_same_choose(), 1);
    EXPECT_FALSE(UIManager::getRunningUILayer(245));
    EXPECT_THAT(text("Text_Xuanze"), HasSubstr("奖励翻倍"));
}

TEST_F(Couple, OfWhichOneIsGoneChoosesNothingAlike) {
    Companion zixia(practice, "紫霞", 360, otherSex(player()));
    marry(zixia);
    // Nobody is left to choose the same, so the reward must not be doubled.
    fightThroughDungeonWith(zixia, true);
    tap("Button_XuanZe");
    run(2);
    EXPECT_THAT(text("Text_Xuanze"), testing::Not(HasSubstr("奖励翻倍")));
}

TEST_F(Couple, IsRewardedEvenIfOneHasVanished) {
    Companion zixia(practice, "紫霞", 360, otherSex(player()));
    marry(zixia);
    fightThroughDungeonWith(zixia);
    // Counted before the partner leaves, so that the difference at the end is what came in the
    // absence.
    const int64_t stones = RoleRecord::of(zixia.player()).itemNum(kStone);
    zixia.leave();
    // Long enough for the time to choose to run out, so the result comes without either choice.
    run(20);
    EXPECT_TRUE(UIManager::getRunningUILayer(321));
    zixia.comeBack();
    run(1);
    EXPECT_EQ(zixia.heard<msg::s11103>().size(), 1u);
    EXPECT_GE(RoleRecord::of(zixia.player()).itemNum(kStone), stones + 15);
}

// The gift comes also when the connection was lost meanwhile.
TEST_F(Couple, OfThePracticeServersPeopleIsGenerous) {
    player().state<msg::s13055>().Clear();
    marriage().c13057();
    marriage().c13063();
    run(0.5);
    // The connection is cut while both wishes are still unanswered. The seconds after it cover
    // coming back and the partner's gifts.
    practice.cut();
    run(12);
    EXPECT_TRUE(marriage().hasLoveBox(marriage().loveBox.own().end_time()));
    EXPECT_EQ(marriage().dungTimes, 2);
    marriage().c13063();  // one a day
    run(4);
    EXPECT_EQ(marriage().dungTimes, 2);
}

TEST_F(Couple, FightsThroughItsDungeon) {
    open(kWindow, Tag{3});
    tap("ButtonTiaoZhan");
    EXPECT_EQ(toast(), "请先与仙侣组成队伍");
    run(0.5);
    // The window is closed while the team is made and is opened again below to see it.
    UIManager::closeAllRunningUILayer();
    TeamTarget target;
    target.typeId = GameConfig::TeamType::marry, target.arg2 = DungController::dungMarry;
    TeamController::getInstance().c11200(target);
    run(1);
    open(kWindow, Tag{3});
    tap("Text_YaoQing1");
    run(6);
    ASSERT_TRUE(TeamController::getInstance().isTeammate(marriage().marriage.obj().rid(), marriage().marriage.obj().srv_id()));
    // Emptied so that the stones at the end can only come from the reward.
    hold(kStone, 0);
    tap("ButtonTiaoZhan");
    run(12);
    ASSERT_EQ(DungController::getInstance().curDungInfo.bid, DungController::dungMarry) << toast();
    EXPECT_EQ(marriage().dungTimes, 0);
    for (int i = 0; i < 20 && !UIManager::getRunningUILayer(245); ++i) slayAll();
    ASSERT_TRUE(UIManager::getRunningUILayer(245));
    run(16);  // who doesn't choose gets the first
    EXPECT_FALSE(UIManager::getRunningUILayer(245));
    EXPECT_TRUE(UIManager::getRunningUILayer(321));
    EXPECT_GE(record().itemNum(kStone), 15);
}

TEST_F(Couple, MergesItsRuns) {
    open(kWindow, Tag{3});
    // With a single run there is nothing to merge. Buying one makes two, the least that is needed.
    tap("CheckBox_HeBing");
    EXPECT_EQ(toast(), "剩余次数至少为2次才可合并");
    tap("ButtonGouMai");
    run(1);
    EXPECT_EQ(text("Text_FuBenNum"), "2次");
    tap("CheckBox_HeBing");
    run(0.5);
    ASSERT_TRUE(UIManager::getRunningUILayer(582));
    // The box is checked only after this second window has been confirmed.
    tap("Button_QueDing");
    run(1);
    EXPECT_TRUE(shown<CheckBox>("CheckBox_HeBing").isChecked());
    // Only the client is told of one run, to show that the minimum of two applies to starting the
    // merge and not to ending it.
    push("s13066 { times: 1 }");
    run(0.5);
    tap("CheckBox_HeBing");  // ends it, however few are left
    run(1);
    EXPECT_EQ(DungController::getInstance().getDungMerge(GameConfig::DungeonType::marry), 0);
}

TEST_F(Couple, RaisesBabies) {
    // The babies are emptied on the server and asked for anew, so that this test can activate one
    // itself.
    player().state<msg::s13074>().Clear();
    marriage().sendMarryRequest();
    run(0.5);
    hold(kCrystal, 3);
    hold(kToken, 1);
    // The token passed along picks the baby that is shown, so the window opens on the girl's page
    // and then on the boy's.
    open(kWindow, Tag{4}, kGirlsToken);
    EXPECT_EQ(textOf(*shown("Row_Ming").find("Text_Name")), "圆圆");
    open(kWindow, Tag{4}, kToken);
    EXPECT_EQ(text("NumBoy1"), "24");
    EXPECT_TRUE(marriage().checkBabyRedByBid(kBoy));
    tap("Btn_JiHuo");
    run(1);
    EXPECT_TRUE(marriage().isActBaby(kBoy));
    EXPECT_EQ(record().itemNum(kToken), 1);  // both locks are high enough
    tap("Btn_ZiDong_0");
    run(1);
    // The first step took two of the three crystals. One isn't enough for the next, so it stays
    // and the stage remains at 2.
    tap("Btn_ZiDong_0");  // the next one takes more
    run(1);
    EXPECT_EQ(marriage().marryBabys[kBoy].stage(), 2);
    EXPECT_EQ(record().itemNum(kCrystal), 1);

    // A switch: the first tap gives the role's pet the baby's shape, the next takes it back.
    tap("Button_qiehuan");
    run(1);
    EXPECT_EQ(text("Text_4"), "取消幻化");
    ASSERT_TRUE(GetRole()->getPet());
    EXPECT_EQ(GetRole()->getPet()->getInfo()->bid, kBoy);
    tap("Button_qiehuan");
    run(1);
    EXPECT_NE(GetRole()->getPet()->getInfo()->bid, kBoy);

    tap("Button_qiehuan");  // the pet can be called back in its own window, too
    run(1);
    open(366, Tag{2});
    // Looks for the row marked as the pet in use and touches it, so that the button below acts on
    // that pet.
    for (Node* row : shown<ListView>("ListView_4").items())
        if (row->find("Image_ShangZhen")->isVisible()) touch(*row);
    tap("Button_waiguan");
    run(1);
    EXPECT_EQ(GetRole()->getPet()->getInfo()->bid, record().all.pet_bid());
    // Both sides must agree: the pet follows in its own shape, and the marriage no longer counts a
    // baby as shown.
    EXPECT_EQ(marriage().showBabyBid, 0);
}
