// The single arena, from the challenge to the new rank, against the practice server.
#include "arena.pb.h"
#include "core/config/DuelConfig.h"
#include "core/figure/Player.h"
#include "core/scene/EntityManager.h"
#include "ctrl/contests/TopDuelController.h"
#include "ctrl/start/LoginController.h"
#include "ctrl/story/TaskController.h"
#include "email.pb.h"
#include "engine/ui/Widgets.h"
#include "practice/RoleRecord.h"
#include "practice/server/Companion.h"
#include "practice/story/Tasks.h"
#include "tests/LostAnswer.h"

namespace {

// Plays challenges from the choice of an opponent to the report of the fight, and checks that each
// counts once whatever happens to taps, windows or the connection. The fixture opens the arena
// window; setPower decides who wins, challenge() picks a place and starts, and the server answers
// with the fight. The client plays it and reports its end with c13134, and only then do rank and
// times change. Several tests cut the connection or swallow an answer between these steps.
constexpr int kArena = 522, kWon = 525, kLost = 526, kFight = 537, kHonour = 13;

struct Arena : testing::Test, Game {
    TopDuelController& arena = TopDuelController::getInstance();
    Arena() {
        enter(60);
        open(kArena);
    }
    // Written straight into the server's record, where the fight is decided: a huge number wins
    // and 1 loses.
    void setPower(int64_t power) { record().all.mutable_info()->set_power(power); }
    void challenge(const char* place = "Panel_1") {
        tap(place);
        tap("Button_tiaozhan");
    }
    static bool isOpen(int uiId) { return UIManager::getRunningUILayer(uiId); }
    // Skips three bytes, which is one Chinese character in UTF-8, to get to the digits; stoi stops
    // after them.
    int rankIn(const char* place) { return std::stoi(textOf(*shown(place).find("Text_paiming")).substr(3)); }
};

}  // namespace

TEST_F(Arena, AWonChallengeBringsThePlaceOfTheBeaten) {
    setPower(1'000'000'000);
    EXPECT_EQ(text("Text_paiming"), "3501");
    // Read before the fight, since the places show other opponents afterwards.
    const int rank = rankIn("Panel_1");
    tap("Button_tiaozhan");
    EXPECT_EQ(toast(), "请先选择一名对手");
    challenge();
    tap("Button_tiaozhan");
    run();
    EXPECT_EQ(requests<msg::c13126>().size(), 1u) << "a hand that taps twice";
    ASSERT_TRUE(isOpen(kFight));
    run(2.5);
    EXPECT_LT(shown<ProgressBar>("LoadingBar_2").percent(), 100);
    run(4);
    ASSERT_TRUE(isOpen(kWon));
    EXPECT_EQ(requests<msg::c13134>().size(), 1u);
    tap("Button_tuichu");
    run();
    EXPECT_FALSE(isOpen(kFight));
    EXPECT_EQ(text("Text_paiming"), std::to_string(rank));
    EXPECT_EQ(text("Text_cishu"), "9");
    EXPECT_LT(rankIn("Panel_4"), rank) << "the next opponents are those above";
}

TEST_F(Arena, ALostChallengeCountsAndCanBeSkipped) {
    constexpr int kQuest = 20009;
    Tasks::give(player(), kQuest);
    TaskController::getInstance().c10610(kQuest, 1);
    run();
    setPower(1);
    challenge();
    run(0.6);
    tap("Button_1");
    // The second tap to skip must not send a second report.
    tap("Button_1");
    run(1.2);
    EXPECT_EQ(requests<msg::c13134>().size(), 1u);
    ASSERT_TRUE(isOpen(kLost));
    EXPECT_EQ(TaskController::getInstance().getTaskDataByBid(kQuest)->status, GameConfig::TaskState::Finish);
    run(11);  // the result leaves by itself
    EXPECT_FALSE(isOpen(kLost) || isOpen(kFight));
    EXPECT_EQ(text("Text_paiming"), "3501");
    EXPECT_EQ(text("Text_cishu"), "9");
}

TEST_F(Arena, ARefusalLeavesTheButtonFree) {
    // Changed only on the server, so the client still sends the challenge and the refusal comes as
    // an answer.
    player().timesToday("duel") = 10;
    challenge();
    run(0.5);
    EXPECT_EQ(toast(), "今日挑战次数已用完");
    player().timesToday("duel") = 0;
    // Tapped without choosing an opponent again: the choice outlives the refusal, and the button
    // isn't left waiting.
    tap("Button_tiaozhan");
    run();
    ASSERT_TRUE(isOpen(kFight));
    UIManager::closeAllRunningUILayer();  // as when the scene changes
    open(kArena);
    challenge();
    run();
    EXPECT_TRUE(isOpen(kFight)) << "a fight that was left holds up nothing";
}

// The opponents changed before the fight came, it is full of nonsense, and other players are hidden: it plays, and is counted.
TEST_F(Arena, EveryFightIsShownToItsEnd) {
    EntityManager::getInstance().updatePlayerHide(1);
    const int rank = rankIn("Panel_2");
    // The new rank comes before the fight, as if the list had moved on meanwhile, and the careers
    // and levels are out of range. The report must still name the rank that was tapped, which is
    // why it was read above.
    practice.answerOnce("c13126",
        "s13126 { result: 1 } s13131 { rank: 3501 } s13127 { result: 7 win_process: 5 lose_process: [3, 4] duel_role { career: 9 lev: 999 "
        "} }");
    // The report gets no answer, so the window has to close by itself.
    practice.answerOnce("c13134", "");
    challenge("Panel_2");
    run();
    ASSERT_TRUE(isOpen(kFight));
    for (const auto& figure : shown("Node_ZhanDou").children()) EXPECT_TRUE(dynamic_cast<Player&>(*figure).getFigureVisible());
    run(3.5);
    const auto reports = requests<msg::c13134>();
    ASSERT_EQ(reports.size(), 1u);
    EXPECT_EQ(reports[0].fighterrank(), rank);
    run(5);
    EXPECT_FALSE(isOpen(kFight)) << "nobody answers";
}

TEST_F(Arena, AFightThatEndsWithoutAConnectionIsCounted) {
    setPower(1'000'000'000);
    challenge();
    run();
    tap("Button_1");
    // Refusing comes before the cut, or the client would be back at once and the fight would not
    // end without a connection.
    practice.refuse = true;
    practice.cut();
    run(1.5);
    practice.refuse = false;
    run(4);
    EXPECT_TRUE(isOpen(kWon));
    EXPECT_EQ(requests<msg::c13134>().size(), 1u);

    tap("Button_tuichu");
    run();
    challenge();
    run();
    // The report is sent but dropped, then the connection goes. The client has to send it again
    // after coming back, or the second fight would be missing from the count.
    practice.answerOnce("c13134", "");  // the report got lost on its way
    tap("Button_1");
    run(1.2);
    practice.cut();
    run(4);
    EXPECT_EQ(player().timesToday("duel"), 2);
}

TEST_F(Arena, AWinIsCountedHoweverLongTheConnectionStaysAway) {
    setPower(1'000'000'000);
    challenge();
    run();
    tap("Button_1");
    practice.refuse = true;
    practice.cut();
    // After these seconds the fight window is gone and there is still no connection; the win has
    // to be kept until the new login.
    run(8);
    EXPECT_FALSE(isOpen(kFight));
    practice.refuse = false;
    LoginController::getInstance().reLogin();  // as the offline window does
    run(5);
    EXPECT_TRUE(isOpen(kWon));
    EXPECT_LT(arena.arenaRank, 3501);
    EXPECT_EQ(player().timesToday("duel"), 1);
    EXPECT_EQ(arena.arenaTimesLeft(), 9);
}

TEST_F(Arena, ChallengesAndPowerAreBoughtUpToALimit) {
    record().addAsset(GameConfig::MoneyCodeMap("gold"), 1000);
    player().timesToday("duel") = 10;
    arena.c13125();
    run();
    EXPECT_EQ(text("Text_cishu"), "0");
    EXPECT_FALSE(arena._redPoint[TopDuelController::Single]);
    tap("Button_jiacishu");
    run();
    // Six taps go one past the limit, so the number stops at 5 and the price at 50.
    for (int i = 0; i < 6; ++i) tap("Button_Jia");
    const int64_t bound = record().asset(GameConfig::MoneyCodeMap("gold_bind")), gold = record().asset(GameConfig::MoneyCodeMap("gold"));
    tap("ButtonYes");
    run();
    EXPECT_EQ(record().asset(GameConfig::MoneyCodeMap("gold_bind")), bound) << "the price was in gold";
    EXPECT_EQ(record().asset(GameConfig::MoneyCodeMap("gold")), gold - 5 * 10);
    EXPECT_EQ(text("Text_cishu"), "5");
    EXPECT_TRUE(arena._redPoint[TopDuelController::Single]);
    tap("Button_jiacishu");
    EXPECT_EQ(toast(), "今日购买次数已达上限");

    const int64_t power = arena._arenaPower;
    tap("Button_jili");
    run();
    // Twelve tries go past the limit of the day. The bonus stops at 50 percent, so a power of 1000
    // would become 1500.
    for (int i = 0; i < 12; ++i) tap("Button_QueDing"), run(0.5);
    EXPECT_EQ(toast(), "今日鼓舞次数已达上限");
    EXPECT_EQ(text("Text_fenzi"), "50");
    EXPECT_EQ(arena._arenaPower, power + power / 2);
}

TEST_F(Arena, ADialogThatPaysClosesWithTheConnection) {
    record().addAsset(GameConfig::MoneyCodeMap("gold"), 1000);
    run();
    tap("Button_jiacishu");
    run();
    // The purchase may have gone through although its answer was lost, so the dialog must not stay
    // open for another try.
    loseAnswer(*this, [this] { tap("ButtonYes"); });
    EXPECT_FALSE(isShown("ButtonYes")) << "a second tap would buy once more";
}

TEST_F(Arena, TheRankBringsAReward) {
    player().state<msg::KeptArena>().set_rewarded_rank(3);
    player().state<msg::KeptArena>().set_rank_reward(1);
    push("s13133 { code: 1 }");
    run();
    const int64_t before = record().asset(kHonour);
    tap("Button_paihang");
    // Two taps with no answer between them, and the c13132 sent later, bring the 12000 only once.
    tap("Button_paihang");
    run();
    EXPECT_EQ(record().asset(kHonour), before + 12000);
    arena.c13132();  // once more
    tap("Button_paihang");
    run();
    EXPECT_EQ(record().asset(kHonour), before + 12000);
    EXPECT_EQ(rows("ListView_JiangLi", {"Text_MingCi"}),
        (std::vector<std::string>{"第1名", "前3名", "前10名", "前20名", "前50名", "前100名", "前3500名"}));
}

TEST_F(Arena, PlayersTakeEachOthersPlaces) {
    Companion bajie(practice, "八戒", 60);
    bajie.send<msg::c13125>();
    RoleRecord::of(bajie.player()).all.mutable_info()->set_power(1'000'000'000);
    auto& kept = bajie.player().state<msg::KeptArena>();
    const auto challenge = [&] { bajie.send<msg::c13126>([this](auto& r) { r.set_rank(arena.arenaRank); }); };
    // The offer names the right rank but not who holds it, so the server refuses with result 0;
    // with the rid set as well the fight is granted.
    kept.mutable_offered(0)->set_rank(arena.arenaRank);
    challenge();
    EXPECT_EQ(bajie.heard<msg::s13126>().at(0).result(), 0) << "somebody else stood there";
    kept.mutable_offered(0)->set_rank(arena.arenaRank);
    kept.mutable_offered(0)->set_rid(rid);
    challenge();
    EXPECT_EQ(bajie.heard<msg::s13127>().at(0).duel_role().rid(), rid);
    // Two reports for one fight give one result: the challenger takes 3501 and the own role moves
    // to 3502.
    for (int i = 0; i < 2; ++i) bajie.send<msg::c13134>([](auto& r) { r.set_fighterrank(3501); });
    run();
    const auto results = bajie.heard<msg::s13134>();
    ASSERT_EQ(results.size(), 1u) << "a fight counts once";
    EXPECT_EQ(results[0].rank(), 3501);
    EXPECT_EQ(text("Text_paiming"), "3502");

    // Writes a fight for the first rank into the kept state, so the report alone is enough to take
    // that place and bring the mail with the title.
    kept.set_fought_rank(1);
    kept.set_fought(-1);
    bajie.send<msg::c13134>([](auto& r) { r.set_fighterrank(1); });
    EXPECT_EQ(std::ranges::count(bajie.player().state<msg::KeptMails>().list(), "竞技之星", &msg::Mail::title), 1)
        << "the title of the first";
}
