// The peak arena: the search, the fight, its record and rewards; and the hero trial.
#include "core/config/GameConfig.h"
#include "core/figure/Role.h"
#include "core/scene/Services.h"
#include "ctrl/contests/PeakednessController.h"
#include "ctrl/contests/TopDuelController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/world/HangUpController.h"
#include "ctrl/world/HeroTestController.h"
#include "ctrl/world/SceneController.h"
#include "email.pb.h"
#include "engine/base/Clock.h"
#include "practice/RoleRecord.h"
#include "practice/server/Companion.h"
#include "practice/world/Fields.h"
#include "practice/world/Land.h"
#include "tests/Game.h"

namespace {

constexpr double kBegin = 3 * 60, kRound = 15 * 60;  // seconds after the start of the server; of the next opening, between servers
constexpr int kRewards = 530, kLost = 535, kWon = 536;

struct PeakArenas : testing::Test, Game {
    PeakArenas() { enter(120); }
    PeakednessController& peak = PeakednessController::getInstance();
    // Seconds count from the start of the server, so just the remainder is run: at second 5,
    // runTo(182) runs 177. The second must still lie ahead.
    void runTo(double second) { run(second - practice.now()); }
    void openTab() { open(522, Tag{2}); }
    static int map() { return SceneController::getInstance().sceneBid; }
    // A reference into the server's own record: what a test sets here is what the server reckons
    // with, and the client learns of it with the next message.
    msg::KeptPeak& kept() { return player().state<msg::KeptPeak>(); }
    // As if the opponent had little life left, or the own role.
    void weaken(bool isOwn) {
        // One point is left rather than none, so that the next blow ends the fight in the ordinary
        // way.
        if (isOwn) return record().setHp(1);
        Land& land = Land::of(player());
        // The damage is one less than the life the foe shows, with the player as the one who
        // strikes: a foe with 800 left takes 799 and keeps 1.
        for (const Land::Foe& foe : land.foesNear(player(), placeOf(player()).cell, 1000)) land.hurt(foe, foe.look.hp() - 1, player());
    }
};

}  // namespace

TEST_F(PeakArenas, OpenWithTheScheduleAndCloseAgain) {
    // The window is opened before the arena begins, so the button has to light up in a window that
    // is already open.
    openTab();
    EXPECT_EQ(text("Text_mingzi"), "青铜五阶");
    EXPECT_EQ(text("Text_exp"), "0/31");
    EXPECT_FALSE(shown<Button>("Button_pipei").isBright());
    // A tap on the dim button must not reach the server either.
    tap("Button_pipei");
    EXPECT_TRUE(requests<msg::c12280>().empty());
    runTo(kBegin + 2);
    EXPECT_TRUE(shown<Button>("Button_pipei").isBright());  // without being asked
    tap("Button_pipei");
    tap("Button_pipei");  // a hand that taps twice
    run(1.2);
    // The count starts at 30 and shows 29 after 1.2 seconds. It also proves that the second of the
    // two quick taps was ignored, for a later tap on the same button ends the search.
    EXPECT_EQ(shown<Button>("Button_pipei").title(), "匹配中（29）");
    tap("Button_pipei");
    run(0.5);
    EXPECT_EQ(shown<Button>("Button_pipei").title(), "开始匹配");
    EXPECT_FALSE(peak.isPeakednessMatching);
    tap("Button_pipei");
    run(0.5);
    // Throws away the request that ended the first search, so that the one counted below comes
    // from closing the window.
    requests<msg::c12281>();
    tap("ButtonClose");
    run(8);
    EXPECT_EQ(requests<msg::c12281>().size(), 1U);
    EXPECT_NE(map(), Fields::kPeak);
}

// Stands outside the fixture because it has to enter with 100 instead of 120.
TEST(PeakArena, CallsWhoMayEnter) {
    Game game;
    game.enter(100);
    game.run(kBegin + 2 - game.practice.now());
    const auto calls = [] { return TopDuelController::getInstance()._redPoint[TopDuelController::Peakedness]; };
    EXPECT_FALSE(calls());
    game.record().base().set_lev(115);
    // The level was changed on the server alone; this request lets the client hear of it.
    RoleController::getInstance().c10201();
    game.run(5);
    EXPECT_TRUE(calls());
    game.push("s12283 { dan_rw_status: 1 }");  // no fight is left, but a reward
    EXPECT_TRUE(calls());
    // The reward is drawn and no fight is left, so there is nothing more to call for.
    game.push("s12282 { code: 1 draw_type: 1 }");
    EXPECT_FALSE(calls());
}

TEST_F(PeakArenas, AreFoughtByThemselvesFromTheBannerToTheResult) {
    const int home = map();
    runTo(kBegin + 2);
    peak.c12280();
    // The time until an opponent is found is not fixed, so this looks ten times a second for up to
    // ten seconds. Stopping as soon as the banner stands lets the wait below measure how long it
    // stays.
    for (int i = 0; i < 100 && !UIManager::getRunningUILayer(533); ++i) run(0.1);
    ASSERT_TRUE(UIManager::getRunningUILayer(533));
    EXPECT_EQ(map(), Fields::kPeak);
    run(2.1);
    EXPECT_FALSE(UIManager::getRunningUILayer(533));
    EXPECT_TRUE(HangUpController::getInstance().isHangUping());
    run(3);
    // A copy of the foes at this moment, against which their later life is compared.
    const auto foes = Land::of(player()).foesNear(player(), placeOf(player()).cell, 1000);
    ASSERT_EQ(foes.size(), 1U);
    run(4);
    EXPECT_LT(record().hp(), record().all.info().hp_max());  // both strike
    const auto now = Land::of(player()).foesNear(player(), placeOf(player()).cell, 1000);
    // No foe at all is fine too: it may already have fallen in these four seconds.
    EXPECT_TRUE(now.empty() || now[0].look.hp() < foes[0].look.hp());
    weaken(false);
    run(4);
    ASSERT_TRUE(UIManager::getRunningUILayer(kWon));
    EXPECT_EQ(text("Text_fenshu"), std::to_string(kept().scores()));
    // The record started from zero, so what was won equals the whole score after the first fight.
    EXPECT_EQ(text("Text_bianhua"), "+" + std::to_string(kept().scores()));
    EXPECT_EQ(peak.peakednessInfo.fight_cnt(), 1);
    EXPECT_TRUE(peak.hasJoinReward());
    int granted = 0;
    // The answers' codes are added up, and a granted reward counts 1. Asking twice must leave the
    // sum at 1, whether the second request is refused or not even sent.
    EventManager::onMessage<msg::s12282>(*this, [&](const msg::s12282& d) { granted += d.code(); });
    for (int i = 0; i < 2; ++i) peak.c12282(PeakednessController::JoinReward, 1);
    run();
    EXPECT_EQ(granted, 1);
    tap("Button_tuichu");
    run(3);
    EXPECT_EQ(map(), home);
    EXPECT_EQ(RoleController::getInstance().roleBaseVo.mode_ex_type, 0);
}

TEST_F(PeakArenas, AreLostByWhoFallsOrLeavesAndHealsAtHome) {
    const int home = map();
    runTo(kBegin + 2);
    // A record with season 0 must not get in the way: both fights of this test still count below.
    kept().set_season(0);
    peak.c12280();
    run(14);
    ASSERT_EQ(map(), Fields::kPeak);
    weaken(true);
    run(6);
    ASSERT_TRUE(UIManager::getRunningUILayer(kLost));
    run(14);  // it leaves by itself
    EXPECT_EQ(map(), home);
    EXPECT_FALSE(record().isDead());

    peak.c12280();
    run(14);
    ASSERT_EQ(map(), Fields::kPeak);
    // Leaving is asked for twice, yet the fight is counted once: together with the first one that
    // makes 2.
    peak.c12286();
    peak.c12286();
    run(3);
    EXPECT_EQ(map(), home);
    // The window of the lost shows up for who falls, not for who walks out.
    EXPECT_FALSE(UIManager::getRunningUILayer(kLost));
    EXPECT_EQ(peak.peakednessInfo.total_fight_cnt(), 2);
    EXPECT_EQ(peak.peakednessInfo.win_cnt(), 0);
}

TEST_F(PeakArenas, LetWhoFellAndWentOfflineWakeUpAtHome) {
    const int home = map();
    runTo(kBegin + 2);
    peak.c12280();
    run(14);
    weaken(true);
    run(4);
    ASSERT_TRUE(record().isDead());
    // The role goes offline while it lies dead in the arena, before the result could bring it
    // home.
    comeBack(3);
    run(1);
    EXPECT_EQ(map(), home);
    // Server and client keep their own idea of who is dead, so both are asked.
    EXPECT_FALSE(record().isDead());
    EXPECT_FALSE(GetRole()->isDead());
}

TEST_F(PeakArenas, GoOnAfterALostConnectionWithoutAnotherBanner) {
    runTo(kBegin + 2);
    peak.c12280();
    run(12);
    ASSERT_EQ(map(), Fields::kPeak);
    practice.cut();
    run(6);
    EXPECT_EQ(map(), Fields::kPeak);
    EXPECT_FALSE(UIManager::getRunningUILayer(533));
    EXPECT_FALSE(UIManager::getRunningUILayer(522));
    // Coming back into the same fight is not a new one, so the count stays at 1.
    EXPECT_EQ(peak.peakednessInfo.fight_cnt(), 1);
}

TEST_F(PeakArenas, AreLostByWhoStaysAway) {
    Companion rival(practice, "八戒", 130);
    runTo(kBegin + 2);
    rival.send<msg::c12280>();
    run(8);
    rival.send<msg::c10302>();
    run(1);
    // Without some score there would be nothing to lose, and the comparison at the end could not
    // tell a defeat.
    rival.player().state<msg::KeptPeak>().set_scores(50);
    rival.leave();
    run(200);
    // The rival is no longer connected, so its record is read through its id.
    EXPECT_LT(practice.stateOf<msg::KeptPeak>(rival.rid())->scores(), 50);
}

TEST_F(PeakArenas, LetTwoPlayersMeet) {
    Companion rival(practice, "八戒", 130);
    runTo(kBegin + 2);
    rival.send<msg::c12280>();
    peak.c12280();
    // Two who search at the same time find each other within two seconds; alone, the tests above
    // allow up to fourteen.
    run(2);
    ASSERT_EQ(map(), Fields::kPeak);
    rival.send<msg::c10302>();
    run(1);
    // Like the requests, what was heard is handed over once and then forgotten.
    const auto entries = rival.heard<msg::s12284>();
    ASSERT_FALSE(entries.empty());
    EXPECT_EQ(entries[0].kff_roles_size(), 2);
    run(3);
    RoleRecord::of(rival.player()).setHp(1);
    run(7);
    ASSERT_TRUE(UIManager::getRunningUILayer(kWon));
    // Each side gets its own result: 2 for the one who fell, while this player sees the window of
    // the won.
    ASSERT_EQ(rival.heard<msg::s12285>().at(0).result(), 2);
}

TEST_F(PeakArenas, ShowTheirResultToWhoComesBackSoon) {
    const int home = map();
    Companion rival(practice, "八戒", 130);
    runTo(kBegin + 2);
    rival.send<msg::c12280>();
    peak.c12280();
    run(2);
    rival.send<msg::c10302>();
    run(4);
    ASSERT_EQ(map(), Fields::kPeak);
    // Keeps the client from getting back in until the rival has given up, so that the fight ends
    // while the player is away.
    practice.refuse = true;
    player().leave();
    run(1);
    rival.send<msg::c12286>();
    run(3);
    practice.refuse = false;
    run(6);
    EXPECT_EQ(map(), home);
    EXPECT_TRUE(UIManager::getRunningUILayer(kWon));
    EXPECT_FALSE(UIManager::getRunningUILayer(522)) << "it would cover the result";
    EXPECT_EQ(peak.peakednessInfo.win_cnt(), 1);
}

TEST_F(PeakArenas, DoNotWaitForWhoVanishes) {
    Companion rival(practice, "八戒", 130);
    runTo(kBegin + 2);
    peak.c12280();
    run(0.5);
    practice.cut();  // the search ends with the connection, also for the button
    run(5);
    EXPECT_FALSE(peak.isPeakednessMatching);
    rival.comeBack();
    rival.send<msg::c12280>();
    peak.c12280();
    run(2);
    ASSERT_EQ(map(), Fields::kPeak);
    rival.leave();
    // The rival does not return, and within these seconds the fight is decided for the one who
    // stayed.
    run(24);
    EXPECT_TRUE(UIManager::getRunningUILayer(kWon));
    // Leaves time for the result to close by itself and bring the player home before the next
    // search.
    run(14);

    rival.comeBack();
    EXPECT_EQ(rival.heard<msg::s12285>().at(0).result(), 0) << "too late for its window";
    rival.send<msg::c12280>();
    // Goes on in single steps, so that the player leaves at the very moment of arriving in the
    // arena.
    peak.c12280();
    while (placeOf(player()).map != Fields::kPeak) run(kStep);
    peak.c12286();
    run(2 * kStep);
    EXPECT_TRUE(rival.heard<msg::s12285>().empty()) << "its window would close as the map opens";
    run(0.2);
    // The result was held back just long enough for the map to open, and then it names the rival
    // as the winner.
    EXPECT_EQ(rival.heard<msg::s12285>().at(0).result(), 1);
}

TEST_F(PeakArenas, BetweenServersHaveSeasonsAndCountChallenges) {
    runTo(kBegin + kRound + 2);
    kept().set_exploit_val(350);
    kept().set_total_fight_cnt(9);
    kept().set_win_cnt(7);
    kept().set_scores(45);
    openTab();
    // 7 of 9 is 77.7 percent, and the fraction is cut off rather than rounded.
    EXPECT_EQ(text("Text_shenglv"), "77%");
    EXPECT_EQ(text("Text_exp"), "45/61");
    EXPECT_EQ(text("Text_shengyucishu"), "10");
    record().addAsset(2, 100);
    // Buys one more challenge, which lifts the number left from 10 to 11.
    peak.c12289();
    run(0.5);
    EXPECT_EQ(text("Text_shengyucishu"), "11");
    // With ten fights noted for today, the next one is the eleventh, the one that was bought.
    player().today<msg::KeptPeakDay>().set_fight_cnt(10);  // one more was bought, and rewards as the others
    const int64_t had = record().itemNum(21200);
    peak.c12280();
    run(14);
    peak.c12286();
    run(3);
    EXPECT_EQ(record().itemNum(21200), had + 3);
    EXPECT_GT(peak.peakednessInfo.get_exp(), 0);

    tap("Button_lingqu");  // once a day, and the button comes back with the next one
    run(0.5);
    EXPECT_FALSE(shown<Button>("Button_lingqu").isBright());
    EXPECT_EQ(RoleController::getInstance().roleAssetsVo.assist, 1400);
    // The day has to end on both sides: here for the server's record, and with the event below for
    // the client.
    player().endDay();
    EventManager::dispatch(EVENT_IN_THE_SMALL_HOURS_24);
    run(0.5);
    EXPECT_TRUE(shown<Button>("Button_lingqu").isBright());

    open(kRewards);
    const int64_t feathers = record().itemNum(21200);
    const auto goals = [this] { return rows("ListView_LieBiao", {"Text_MuBiao"}); };
    EXPECT_EQ(goals()[0], "功勋达到100");
    tap("Button_LingQu");
    run(0.5);
    // The 350 set above cover the goals of 100 and 300. Once the first is drawn, it moves to the
    // end and the next one leads.
    EXPECT_EQ(goals()[0], "功勋达到300");
    EXPECT_EQ(goals().back(), "功勋达到100");
    // This goes past the button straight to the server; the five feathers of the first time must
    // remain the sum.
    peak.c12282(PeakednessController::ExploitReward, 100);  // once more
    run();
    EXPECT_EQ(record().itemNum(21200), feathers + 5);
    open(kRewards, Tag{3});
    run(1);
    EXPECT_EQ(rows("ListView_PaiHang", {"Text_duanwei"})[0], "王者一阶");
}

TEST_F(PeakArenas, EndASeasonWithItsRewards) {
    // Brings the record into the running season first, so that one less is surely a season that is
    // over.
    peak.c12283();
    run(0.5);
    kept().set_total_fight_cnt(25);
    kept().set_scores(200);
    kept().set_season(kept().season() - 1);
    peak.c12283();
    run(0.5);
    const auto& mails = player().state<msg::KeptMails>().list();
    // Exactly one mail: asking again must not send the reward a second time.
    EXPECT_EQ(std::ranges::count(mails, "巅峰竞技赛季奖励", &msg::Mail::title), 1);
    EXPECT_EQ(peak.peakednessInfo.scores(), 0);
    EXPECT_EQ(peak.peakednessInfo.dan_id(), 1);
    EXPECT_EQ(peak.peakednessInfo.total_fight_cnt(), 0);
}

TEST_F(PeakArenas, PlayToTheirEndWithWhateverTheServerTells) {
    // A career that may not exist and an end long past: the banner has to come and go all the
    // same.
    push("s12284 { is_first: 1 kff_roles { rid: 7 career: 9 faction: 5 } end_ts: 1 }");
    run(1);
    EXPECT_TRUE(UIManager::getRunningUILayer(533));
    run(2);
    EXPECT_FALSE(UIManager::getRunningUILayer(533));
    push("s12283 { dan_id: 99 scores: 5 }");
    push("s12285 { result: 1 is_up_dan: 1 new_scores: 99999 }");
    run(1);
    EXPECT_EQ(text("Text_fenshu"), "99999");
    EXPECT_EQ(peak.peakednessInfo.dan_id(), 1);  // as the server has it
    push("s12283 { surplus_cnt: 2 } s12284 { is_first: 0 }");
    EXPECT_EQ(peak.peakednessInfo.surplus_cnt(), 2) << "who comes back into a fight has paid for it";
}

// Moves the clock by hand through a year and reads the month in which the season then ends.
TEST(PeakSeasons, EndOnTheirDayOfTheMonth) {
    constexpr ContestConfig contest{"kfFight"};
    const auto month = [&](int m, int day) {
        std::tm date{};
        // tm_year counts from 1900 and tm_mon from 0, so 127 is 2027 and May is 4. Noon keeps
        // clear of the edges of the day.
        date.tm_year = 127, date.tm_mon = m - 1, date.tm_mday = day, date.tm_hour = 12;
        Clock::useManual(static_cast<double>(Clock::fromLocal(date)));
        return contest.seasonEnd().month;
    };
    Clock::useManual(0);
    // The 21st still belongs to the season that ends in the same month, the 22nd to the next.
    // After the one of December comes January, so the year has to roll over too.
    EXPECT_EQ(month(5, 21), 5);
    EXPECT_EQ(month(5, 22), 6);
    EXPECT_EQ(month(12, 25), 1);
    // 31 is the score that the window shows as the goal of the first grade, as in "0/31", so
    // reaching it gives the second. A score beyond the table finds no row.
    EXPECT_EQ(contest.danByScore(31)["danName"].text(), "青铜四阶");
    EXPECT_FALSE(contest.danByScore(1'000'000));
}

TEST_F(PeakArenas, HeroesAreTriedForSomeMinutes) {
    Land::enter(player(), 41900);  // as the console does
    run(3);
    ASSERT_EQ(SceneController::getInstance().sceneMode, GameConfig::SceneMode::herotest);
    HeroTestController::getInstance().c13103();
    run(3);
    EXPECT_NE(map(), 41900);
    Land::enter(player(), 41900);
    // The first visit ended on request; this one has to end by itself after some five minutes.
    run(303);
    EXPECT_NE(map(), 41900);
}
