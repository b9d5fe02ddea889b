// The fight of the three realms, against the people of the practice server.
#include "core/config/GameConfig.h"
#include "core/network/Neter.h"
#include "core/pop/IconMenu.h"
#include "core/scene/Services.h"
#include "ctrl/contests/ThreePKController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/world/HangUpController.h"
#include "ctrl/world/SceneController.h"
#include "email.pb.h"
#include "practice/RoleRecord.h"
#include "practice/events/Activities.h"
#include "practice/events/CrossServer.h"
#include "practice/server/Companion.h"
#include "practice/world/Fields.h"
#include "practice/world/Land.h"
#include "tests/Game.h"
#include "threepk.pb.h"

namespace {

// Both are moments on the clock of practice.now(), as runTo() takes them. join() goes in at 302,
// two seconds after the begin, and the test of the rewards looks for the result at 782, two
// seconds after the end.
constexpr double kBegin = 5 * 60, kEnd = 13 * 60;  // seconds after the start of the server
constexpr int kBoard = 547;

// Drives the own client against the practice server in the same process. The tests tap and read
// the client's layers, and check the server's record and mails beside them. join() goes the way of
// a player, while win() tells the server of kills directly, so that a score does not hang on how a
// fight goes.
struct Realms3 : testing::Test, Game {
    Realms3() { enter(200); }
    static int map() { return SceneController::getInstance().sceneBid; }
    // run() takes a span and not a moment, so what has passed is subtracted: at second 10,
    // runTo(302) runs 292. The moment has to lie ahead.
    void runTo(double second) { run(second - practice.now()); }
    void join() {
        runTo(kBegin + 2);
        open(522, Tag{3});
        tap("Button_pipei");
        run(3);
    }
    // Needs join() first, since the kills count in the copy where the player stands. Each is worth
    // 100, so 5 lead to 500. The run at the end brings the new score to the client before a label
    // is read.
    void win(int kills) {
        const auto by = seenAs(player());
        for (int i = 0; i < kills; ++i) Fields::slain(practice, placeOf(player()).copy, by);
        run(1.2);
    }
};

}  // namespace

TEST_F(Realms3, AreEnteredFromTheArena) {
    open(522, Tag{3});
    tap("Button_pipei");
    EXPECT_EQ(toast(), "三界斗法尚未开启");
    tap("Button_paihang");
    run(0.5);
    EXPECT_EQ(shown<ListView>("ListView_LieBiao").items().size(), 5U);
    UIManager::closeAllRunningUILayer();
    // Taken before join(), as leaving has to lead back to this very map.
    const int home = map();
    join();
    EXPECT_TRUE(IconMenu::get()->getIconByName("BtnSanJieDouFa"));
    EXPECT_EQ(map(), Fields::kRealms);
    EXPECT_EQ(RoleController::getInstance().roleBaseVo.mode_ex_type, GameConfig::ModeEx::threepk);
    EXPECT_EQ(text("Text1"), "500积分可得：");
    EXPECT_EQ(text("role_Point"), "0");
    tap("Button_TuiChu");
    run(0.5);
    // Leaving before the end asks first; the way home begins with ButtonYes.
    EXPECT_NE(asked().find("尚未结束"), std::string::npos);
    tap("ButtonYes");
    run(3);
    EXPECT_EQ(map(), home);
    EXPECT_EQ(RoleController::getInstance().roleBaseVo.mode_ex_id, 0);
    EXPECT_FALSE(isShown("role_Point"));
}

TEST_F(Realms3, FightByThemselvesForScore) {
    join();
    HangUpController::getInstance().startHangUp(GameConfig::HangUpType::Attack);
    // True once a foe within 1000 has less than its full health. The place is read anew at each
    // call, because the player moves while he fights by himself.
    const auto strikes = [this] {
        Land& land = Land::of(player());
        const auto foes = land.foesNear(player(), placeOf(player()).cell, 1000);
        return std::ranges::any_of(foes, [](const Land::Foe& foe) { return foe.look.hp() < foe.look.hp_max(); });
    };
    // Waits at most 300 times 0.2, that is 60 seconds, and ends with the first wound.
    for (int i = 0; i < 300 && !strikes(); ++i) run(0.2);
    EXPECT_TRUE(strikes());
    const int own = RoleController::getInstance().roleBaseVo.mode_ex_id;
    for (const Land::Foe& foe : Land::of(player()).foesNear(player(), placeOf(player()).cell, 1000)) EXPECT_NE(foe.look.mode_ex_id(), own);
    practice.cut();
    run(8);
    EXPECT_EQ(map(), Fields::kRealms);  // the same realm goes on
    EXPECT_EQ(RoleController::getInstance().roleBaseVo.mode_ex_id, own);
    EXPECT_NE(text("role_Point"), "");
}

// Whatever the player does.
TEST_F(Realms3, AreAMatchForEachOther) {
    // The first round leaves the player idle, the second lets him attack by himself.
    // beginActivity() starts each one at once, without waiting for kBegin.
    for (const bool helps : {false, true}) {
        beginActivity(practice, kRealmsActivity);
        run(1);
        Neter::send<msg::c12272>();
        run(3);
        if (helps) HangUpController::getInstance().startHangUp(GameConfig::HangUpType::Attack);
        run(460);
        std::vector<int64_t> scores(3);
        // Realms count from 1 and the vector from 0. With at(), a realm outside 1 to 3 throws
        // instead of writing beside the vector.
        for (const msg::RealmFighter& one : Fields::find<msg::KeptRealmFights>(practice, placeOf(player()).copy)->fighters())
            scores.at(static_cast<size_t>(one.realm()) - 1) += one.score();
        std::ranges::sort(scores, std::greater());
        // The second realm needs at least half the score of the first: 1500 against 3000 passes,
        // 1499 does not.
        EXPECT_GE(2 * scores[1], scores[0]) << helps;
        run(60);
    }
}

TEST_F(Realms3, AreRewardedForScoreAndPlace) {
    join();
    const int64_t stones = record().itemNum(23110);
    // 400 is just below the first step of 500, so no stone may come yet. The fifth kill reaches
    // it, brings one stone and moves the label on to 800.
    win(4);
    EXPECT_EQ(text("role_Point"), "400");
    EXPECT_EQ(record().itemNum(23110), stones);
    win(1);
    EXPECT_EQ(record().itemNum(23110), stones + 1);
    EXPECT_EQ(text("Text1"), "800积分可得：");
    EXPECT_FALSE(isShown("Image_YiLingWan"));
    win(60);
    EXPECT_TRUE(isShown("Image_YiLingWan"));
    EXPECT_EQ(text("role_Num"), "第1名");
    shown<RichText>("jifenbang").tapLink("score");
    run(0.5);
    ASSERT_TRUE(UIManager::getRunningUILayer(kBoard));
    EXPECT_EQ(text("Text_FenShu"), "6500");
    // The board is closed here, so that the one found after the end can only have opened by
    // itself.
    UIManager::closeAllRunningUILayer();

    // The rules stay open on purpose: they have to outlast the result, but not the scene.
    tap("Button_ShuoMing");
    runTo(kEnd + 2);  // it tells the result by itself, and later leads home
    ASSERT_TRUE(UIManager::getRunningUILayer(kBoard));
    EXPECT_EQ(textOf(*UIManager::getRunningUILayer(kBoard)->find("Text_Title")), "斗法结果");
    EXPECT_TRUE(isShown("GuiZeShuoMing"));
    run(25);
    EXPECT_NE(map(), Fields::kRealms);
    EXPECT_FALSE(isShown("GuiZeShuoMing"));  // the rules of a scene that was left
    const auto& mails = player().state<msg::KeptMails>().list();
    // An assertion that stops the test, because the next line follows the found mail without
    // asking whether there is one.
    ASSERT_EQ(std::ranges::count(mails, "三界斗法排名奖励", &msg::Mail::title), 1);
    EXPECT_EQ(std::ranges::find(mails, "三界斗法排名奖励", &msg::Mail::title)->items(1).quantity(), 5) << "of the first place";
}

TEST_F(Realms3, AreOverForWhoComesBackTheNextDay) {
    const int home = map();
    join();
    win(1);
    // A whole day in seconds, so the fight ended without him. Its mail still has to be there, and
    // just once.
    comeBack(86'400);  // when another one is fought
    run(2);
    EXPECT_EQ(map(), home);
    EXPECT_EQ(RoleController::getInstance().roleBaseVo.mode_ex_id, 0);
    EXPECT_EQ(std::ranges::count(player().state<msg::KeptMails>().list(), "三界斗法排名奖励", &msg::Mail::title), 1);
}
