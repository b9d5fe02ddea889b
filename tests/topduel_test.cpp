// The peak duel: the search with its ready check, the fight, the record and its rewards.
#include "core/config/GameConfig.h"
#include "ctrl/contests/TopDuelController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/social/TeamController.h"
#include "ctrl/world/HangUpController.h"
#include "ctrl/world/SceneController.h"
#include "email.pb.h"
#include "practice/RoleRecord.h"
#include "practice/contests/Corps.h"
#include "practice/server/Companion.h"
#include "practice/world/Fields.h"
#include "practice/world/Land.h"
#include "tests/Game.h"

namespace {

// Searches begin at 242, two seconds after this, by runTo(kBegin + 2). What a test prepares before
// has to fit into the four minutes.
constexpr double kBegin = 4 * 60;  // seconds after the start of the server
constexpr int kArena = 522, kReadyCheck = 459, kVersus = 467, kResult = 468;

// Plays duels with the own client, and with companions where a team is needed. found() gives the
// player a corps, take() brings a companion into it and into the team, and meet() goes on to the
// banner of a fight. duel refers to the client's one controller, so it shows what the client
// believes; player() and Corps show what the server keeps.
struct TopDuels : testing::Test, Game {
    TopDuels() { enter(250); }
    TopDuelController& duel = TopDuelController::getInstance();
    static int map() { return SceneController::getInstance().sceneBid; }
    bool isOpen(int uiId) { return UIManager::getRunningUILayer(uiId); }
    void runTo(double second) { run(second - practice.now()); }
    size_t count(std::string_view list) { return shown<ListView>(list).items().size(); }
    // Looks inside one part only, as the same label occurs in several: Text_mingzi is in Panel_1
    // and in Panel_2.
    std::string textIn(std::string_view part, std::string_view label) { return shown<Node>(part).find<Label>(label)->text(); }
    // The 10,000 are given before the request for the corps. The run lets its id arrive, which
    // take() reads from topDuelInfo.
    void found() {
        record().addAsset(2, 10'000);
        duel.c12215("三圣", 3);
        run();
    }
    // Into the own corps, and the own team.
    void take(Companion& who) {
        // Needs found() before it. The companion applies to the corps while the player invites him
        // to the team, and one run carries both. Then each answers the other: the player accepts
        // the application, the companion the invitation.
        who.send<msg::c12217>([&](auto& r) { r.set_type(1), r.set_corps_id(duel.topDuelInfo.corps_id()); });
        TeamController::getInstance().c11203(who.rid(), "1", 0, 0);
        run(0.5);
        duel.c12218(TopDuelController::Application, who.rid(), "1", true, 0);
        const auto invitation = who.heard<msg::s11204>().at(0);
        who.send<msg::c11205>([&](auto& r) { r.set_type(1), r.set_answer(1), r.set_team_id(invitation.team_id()); });
        run(0.5);
    }
    // The player searches alone here. It waits at most 150 times 0.1, that is 15 seconds, for the
    // banner and does not check that it came, so the tests do so themselves.
    void meet() {
        found();
        runTo(kBegin + 2);
        duel.c12212();
        for (int i = 0; i < 150 && !isOpen(kVersus); ++i) run(0.1);
    }
};

}  // namespace

TEST_F(TopDuels, AreFoughtFromTheBannerToTheResultAndBackInTheHall) {
    const int home = map();
    meet();
    ASSERT_TRUE(isOpen(kVersus));
    EXPECT_EQ(map(), Fields::kDuel);
    EXPECT_FALSE(isOpen(kArena));
    EXPECT_FALSE(duel.isTopDuelMatching);
    // Three on each side, the own role among them. The result shows them as two lists of three.
    ASSERT_EQ(duel._roleList.size(), 6U);
    run(12);
    EXPECT_TRUE(HangUpController::getInstance().isHangUping());
    int64_t hurt = 0;
    for (const auto& one : duel._roleList) hurt += one.hurt_cnt();
    EXPECT_GT(hurt, 0);
    // Set on the server in the middle of the fight. Twelve seconds later the role has to be alive
    // again without any request from the player.
    record().setHp(0);
    run(12);
    EXPECT_FALSE(record().isDead()) << "it revives";
    for (int i = 0; i < 200 && !isOpen(kResult); ++i) run(1);
    ASSERT_TRUE(isOpen(kResult));
    EXPECT_EQ(count("ListView_1"), 3U);
    EXPECT_EQ(count("ListView_2"), 3U);
    run(14);  // it leaves by itself
    EXPECT_EQ(map(), home);
    ASSERT_TRUE(isOpen(kArena));
    EXPECT_EQ(text("Text_canyushu"), "1");
    EXPECT_EQ(duel.fight_cnt_rws.at(1), ContestConfig::Due);
    // Set by hand, as one fight would not bring enough for the reward asked for below.
    Corps::seasonOf(player()).set_exploit_val(1000);
    int granted = 0;
    EventManager::onMessage<msg::s12214>(*this, [&](const msg::s12214& d) { granted += d.code(); });
    // Each reward is asked for twice before any answer comes. The codes are added up, so 2 means
    // one grant of each kind, with nothing for the repeats.
    for (int i = 0; i < 2; ++i) {
        duel.c12214(TopDuelController::JoinReward, 1);
        duel.c12214(TopDuelController::ExploitReward, duel.exploit_rws.begin()->first);
    }
    run();
    EXPECT_EQ(granted, 2) << "each once";
    EXPECT_EQ(duel.fight_cnt_rws.at(1), ContestConfig::Claimed);
}

TEST_F(TopDuels, GoOnAfterALostConnectionAndAreLostByWhoLeaves) {
    const int home = map();
    meet();
    run(6);
    practice.cut();
    run(6);
    EXPECT_EQ(map(), Fields::kDuel);
    // The banner belongs to the beginning. Who comes back in the middle finds the fight and its
    // six roles, but no banner.
    EXPECT_FALSE(isOpen(kVersus));
    EXPECT_FALSE(isOpen(kArena));
    EXPECT_EQ(duel._roleList.size(), 6U);
    // Sent twice in a row, as by an impatient player. It still has to count as one fight, and as
    // one not won.
    duel.c12224();
    duel.c12224();
    run(3);
    EXPECT_EQ(map(), home);
    EXPECT_FALSE(isOpen(kResult));
    EXPECT_TRUE(isOpen(kArena));
    EXPECT_EQ(duel.topDuelInfo.total_fight_cnt(), 1);
    EXPECT_EQ(duel.topDuelInfo.win_cnt(), 0);
}

TEST_F(TopDuels, AreSoughtByAWholeTeamOnceAllAreReady) {
    found();
    Companion bajie(practice, "八戒", 250);
    take(bajie);
    runTo(kBegin + 2);
    // A mark of being ready that is older than this check. If it counted, the search would begin
    // without bajie's answer.
    TeamController::getInstance().teammateInfo.at(0).set_is_ready(1);  // left from a dungeon
    open(kArena, Tag{4});
    tap("Button_pipei");
    run(0.5);
    ASSERT_TRUE(isOpen(kReadyCheck));
    tap("Button_queding");
    run(0.5);
    EXPECT_TRUE(isOpen(kReadyCheck)) << "the other has not answered";
    EXPECT_FALSE(duel.isTopDuelMatching);
    bajie.send<msg::c12213>([](auto& r) { r.set_is_ready(1); });
    run(0.5);
    EXPECT_FALSE(isOpen(kReadyCheck));
    EXPECT_TRUE(duel.isTopDuelMatching);
    EXPECT_EQ(bajie.heard<msg::s12210>().size(), 1U);
    // Neither its own button nor closing all layers may take the arena away during a search. After
    // the search is called off, the same button closes it.
    tap("ButtonClose");
    EXPECT_TRUE(isOpen(kArena)) << "nobody leaves while opponents are looked for";
    UIManager::closeAllRunningUILayer();
    EXPECT_TRUE(isOpen(kArena));
    duel.c12211();
    run(0.5);
    EXPECT_EQ(bajie.heard<msg::s12211>().size(), 1U);
    tap("ButtonClose");
    EXPECT_FALSE(isOpen(kArena));
}

TEST_F(TopDuels, AreSoughtWithoutWhoLeavesTheTeamInsteadOfAnswering) {
    found();
    Companion bajie(practice, "八戒", 250), wujing(practice, "悟净", 250);
    take(bajie);
    take(wujing);
    runTo(kBegin + 2);
    duel.c12212();
    run(0.5);
    tap("Button_queding");
    bajie.send<msg::c12213>([](auto& r) { r.set_is_ready(1); });
    // Wujing never answers, but leaves the team. The two who stay are both ready, so the search
    // has to begin without him.
    wujing.send<msg::c11206>();
    run(0.5);
    EXPECT_TRUE(duel.isTopDuelMatching);
    EXPECT_FALSE(isOpen(kReadyCheck));
    // Now the player is left alone. A search made for a team ends with it, even though it had
    // begun.
    bajie.send<msg::c11206>();
    run(1.5);
    EXPECT_FALSE(duel.isTopDuelMatching) << "the team has broken up";
}

TEST_F(TopDuels, AreFoughtOnWithoutWhoIsGone) {
    found();
    Companion bajie(practice, "八戒", 250);
    take(bajie);
    // Set on the server before the search, to have a known score. It must stay at 200 while the
    // fight goes on without bajie, and change only with the result.
    Corps::of(practice, bajie.rid())->set_scores(200);
    // 20 below the limit of 6000 for a season. Whatever the fight is worth, 20 can be added, and
    // the player's assets show just these.
    player().state<msg::KeptDuel>().set_honor(5980);
    runTo(kBegin + 2);
    duel.c12212();
    run(0.5);
    tap("Button_queding");
    bajie.send<msg::c12213>([](auto& r) { r.set_is_ready(1); });
    for (int i = 0; i < 150 && !isOpen(kVersus); ++i) run(0.1);
    ASSERT_TRUE(isOpen(kVersus));
    run(40);  // the other one never has the map
    EXPECT_TRUE(std::ranges::any_of(duel._roleList, [](const auto& one) { return one.hurt_cnt() > 0; }));
    bajie.send<msg::c12224>();
    run(1);
    EXPECT_EQ(duel.topDuelInfo.scores(), 200) << "its corps fights on";
    for (int i = 0; i < 200 && !isOpen(kResult); ++i) run(1);
    ASSERT_TRUE(isOpen(kResult));
    run();
    EXPECT_NE(duel.topDuelInfo.scores(), 200);
    // Two answers are compared: the score has risen exactly if the fight was won. With 215 there
    // must be one win, with 185 none. That it stayed at 200 is excluded in the line before.
    EXPECT_EQ(duel.topDuelInfo.scores() > 200, duel.topDuelInfo.win_cnt() == 1);
    EXPECT_EQ(player().state<msg::KeptDuel>().honor(), 6000) << "no more in a season";
    EXPECT_EQ(RoleController::getInstance().roleAssetsVo.kfa_honor, 20);
}

TEST_F(TopDuels, AreNeverFoughtAgainstTheOwnCorps) {
    found();
    Companion bajie(practice, "八戒", 250);
    take(bajie);
    // Out of the team but still in the corps. Both then search on their own at the same time,
    // which is when they could be set against each other.
    bajie.send<msg::c11206>();
    runTo(kBegin + 2);
    duel.c12210();
    bajie.send<msg::c12212>();
    for (int i = 0; i < 150 && !isOpen(kVersus); ++i) run(0.1);
    ASSERT_TRUE(isOpen(kVersus));
    EXPECT_TRUE(std::ranges::none_of(duel._roleList, [&](const auto& one) { return one.rid() == bajie.rid(); }));
}

// The word that it is over may get lost.
TEST_F(TopDuels, AreSoughtNoMoreOnceAnotherFightBegins) {
    found();
    runTo(kBegin + 2);
    duel.c12212();
    run(1);
    ASSERT_TRUE(isOpen(kArena));
    // Puts the player into a new copy of the peak on the server's side, without any word to the
    // client that its search is over. The arena has to close because of the new scene alone.
    Fields::go(player(), Fields::kPeak, Fields::newCopy(practice), {11, 16}, 1);
    run(3);
    EXPECT_FALSE(isOpen(kArena)) << "it would cover the fight";
}

TEST_F(TopDuels, AreSoughtNoLongerThanTold) {
    // The server tells of a search that ends 5 seconds from now. One second passes before the
    // arena is looked at and six after, so the client has to end it by its own clock.
    practice.push("s12210 { code: 1 timeout: " + std::to_string(practice.time() + 5) + " }");
    run(1);
    ASSERT_TRUE(isOpen(kArena));
    // The layer is made again, so it has to take the running search from the controller and not
    // from a message it saw.
    open(kArena, Tag{4});  // made anew, it shows the search
    EXPECT_NE(textIn("Button_pipei", "Text").find("匹配中("), std::string::npos);
    run(6);
    EXPECT_FALSE(duel.isTopDuelMatching);
    EXPECT_EQ(textIn("Button_pipei", "Text"), "开始匹配");
    EXPECT_TRUE(requests<msg::c12211>().empty()) << "it leads no team";
}

TEST_F(TopDuels, AreSoughtNoMoreAfterALostConnection) {
    found();
    runTo(kBegin + 2);
    duel.c12212();
    run(0.5);
    ASSERT_TRUE(duel.isTopDuelMatching);
    // The search does not outlive the connection. The client must notice, or the arena could not
    // be closed any more.
    practice.cut();
    run(5);
    EXPECT_FALSE(duel.isTopDuelMatching);
    tap("ButtonClose");
    EXPECT_FALSE(isOpen(kArena));
}

TEST_F(TopDuels, ShowTheirResultToWhoComesBackSoon) {
    const int home = map();
    // With a companion connected, the fight goes on while the player is away.
    Companion bajie(practice, "八戒", 250);  // the server goes on
    meet();
    // Just before the end: the time of the battle from the configuration and one second more, with
    // no result shown yet.
    run(Corps::kContest.rows("confData")["battle_time"].toInt() + 1);
    ASSERT_FALSE(isOpen(kResult));
    // Keeps the client from coming back for four seconds, in which the fight ends without him.
    // After that he is let in and has to find the result at home.
    practice.refuse = true;
    player().leave();
    run(4);
    practice.refuse = false;
    run(6);
    EXPECT_EQ(map(), home);
    EXPECT_TRUE(isOpen(kResult));
}

TEST_F(TopDuels, ShowWhatIsKnownOfACorpsOrAFight) {
    open(kArena, Tag{4});
    practice.push(
        "s12220 { corps_id: 5 icon: 99 dan_id: 99 scores: 45 win_cnt: 1 total_fight_cnt: 3 members { rid: 1 srv_id: '1' name: '悟净' "
        "power: 9 career: 1 } members { rid: 2 srv_id: '1' name: '悟空' is_leader: 1 power: 5 career: 1 } }");
    run();
    // One win of three fights is 33.3 percent, shown without the fraction.
    EXPECT_EQ(text("Text_shenglv"), "33%");
    // The leader comes first although he is second in the message and has less power, 5 against 9.
    EXPECT_EQ(textIn("Panel_1", "Text_mingzi"), "悟空");
    EXPECT_EQ(textIn("Panel_2", "Text_mingzi"), "悟净");
    // A reward with status 1 waits to be fetched, and that alone has to light the red point.
    practice.push("s12220 { corps_id: 5 dan_id: 6 exploit_rws { key: 100 status: 1 } }");
    run();
    EXPECT_TRUE(duel._redPoint[TopDuelController::TopDuel]);
    practice.push(
        "s12223 { result: 2 scores_change: -15 exploit_change: 20 result_3v3 { rid: 1 faction: 1 kill_cnt: 2 } result_3v3 { rid: 2 "
        "faction: 2 kill_cnt: 3 } }");
    run();
    ASSERT_TRUE(isOpen(kResult));
    // Neither of the two is the own role, so there is no side to call the own. Both are listed
    // here, and their kills add up to 2 + 3 = 5.
    EXPECT_EQ(count("ListView_2"), 2U) << "the own role is missing";
    EXPECT_EQ(text("Text_difangjisha"), "5");
    EXPECT_EQ(text("Text_rank_1"), "（-15）");
}

TEST_F(TopDuels, ExplainTheirRulesAndDans) {
    open(kArena, Tag{4});
    // Tapped twice, since a second copy of the rules would lie under the first and still show
    // after one is closed.
    for (int i = 0; i < 2; ++i) tap("Button_wanfashuoming"), run(1);
    shown<ListView>("ListView_4").item(1)->tap();
    EXPECT_EQ(rows("ListView_10", {"Text_juese_0"}), (std::vector<std::string>{"0", "91", "181", "271", "361"}));
    shown("WanFaShuoMing").find("ButtonClose")->tap();
    EXPECT_FALSE(isShown("WanFaShuoMing")) << "the second tap has opened nothing";
}

TEST_F(TopDuels, RankTheirCorpsPageByPage) {
    open(576, Tag{3});
    run(1);
    EXPECT_EQ(count("ListView_PaiHang"), 6U);
    // Each jump to the end asks for the next page, and the half second lets it arrive. From 6 rows
    // it grows past 20, but never beyond 50.
    for (int i = 0; i < 10; ++i) {
        shown<ListView>("ListView_PaiHang").jumpToPercent(100);
        run(0.5);
    }
    EXPECT_GT(count("ListView_PaiHang"), 20U);
    EXPECT_LE(count("ListView_PaiHang"), 50U);
}

TEST_F(TopDuels, LeaveNobodyDeadWhoComesBackAfterTheEnd) {
    const int home = map();
    // Keeps the server running for the 300 seconds in which the player lies dead and away.
    Companion bajie(practice, "八戒", 250);  // the server goes on
    meet();
    run(6);
    record().setHp(0);
    comeBack(300);
    run(3);
    EXPECT_EQ(map(), home);
    // The server's record and the client's role are checked separately, because the client could
    // still show a dead role that lives on the server.
    EXPECT_FALSE(record().isDead());
    ASSERT_TRUE(RoleController::getInstance().role);
    EXPECT_FALSE(RoleController::getInstance().role->isDeath());
}

TEST_F(TopDuels, RewardTheSeasonOnceAlsoWithoutACorps) {
    found();
    auto& own = player().state<msg::KeptDuel>();
    // Sets the season of the server and that of the player to the same old number. The next c12220
    // then has to notice that it is over and send what is due.
    const auto endSeason = [&] { practice.state<msg::KeptCorpsList>().set_season(1), own.set_season(1); };
    const auto mails = [&] { return std::ranges::count(player().state<msg::KeptMails>().list(), "巅峰对决赛季奖励", &msg::Mail::title); };
    own.set_total_fight_cnt(20);
    endSeason();
    duel.c12220();
    run();
    EXPECT_EQ(mails(), 1);
    // The season ends again, but the fights were not set anew. The reward has used up the 20, so
    // no second mail may come.
    endSeason();
    duel.c12220();
    run();
    EXPECT_EQ(mails(), 1) << "it has not fought since";
    duel.c12233();
    run();
    // 20 new fights after c12233 earn the second mail, so the reward hangs on the player's own
    // record.
    own.set_total_fight_cnt(20);
    endSeason();
    duel.c12220();
    run();
    EXPECT_EQ(mails(), 2);
}
