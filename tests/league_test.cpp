// The guild league and the guild's defence, with the people of the practice server on all sides.
#include "core/config/GameConfig.h"
#include "core/figure/Role.h"
#include "core/network/Neter.h"
#include "core/scene/Services.h"
#include "ctrl/guild/FactionBattleController.h"
#include "ctrl/guild/FactionController.h"
#include "ctrl/world/HangUpController.h"
#include "ctrl/world/SceneController.h"
#include "practice/RoleRecord.h"
#include "practice/guild/Guilds.h"
#include "practice/server/Companion.h"
#include "practice/world/Fields.h"
#include "tests/Game.h"

using namespace GameConfig;

namespace {

// Plays the guild battles through the client's windows and controllers against the practice
// server, then compares what the client shows with what the server has recorded. The fixture puts
// the player into a guild; a test moves the clock to the start of a battle, enters by button or by
// request and lets time pass with run. Requests and their answers need that time, so checks on
// their effects come after a run. Some tests write to the server's state directly to reach a
// situation without playing up to it.
constexpr double kLeague = 60, kDefence = 9 * 60, kReady = 45;  // seconds; the first two after the start of the server

// The constructor enters the game before it joins the guild, since join works on the record of the
// player who has entered; the short run follows so that the client can take in the change.
struct GuildBattles : testing::Test, Game {
    GuildBattles() {
        enter(220);
        join(player(), 0);
        run(1);
    }
    // Does nothing for a player who already has a guild, so whoever changes guilds must leave the
    // old one first. The guild is an index from 0 into the server's list.
    void join(Practice::Player& who, int guild) {
        if (!RoleRecord::of(who).base().gid()) Guilds::join(practice, *Guilds::all(practice).mutable_guilds(guild), seenAs(who));
    }
    // Takes a moment on the server's clock, not a duration. A moment already past gives a run of
    // 0: at second 100, runTo(60) does not try to run for -40.
    void runTo(double second) { run(std::max(second - practice.now(), 0.0)); }
    static FactionBattleController& league() { return FactionBattleController::getInstance(); }
    static int map() { return SceneController::getInstance().sceneBid; }
    // Opens the guild window afresh on one page; in these tests 3 is the league and 4 the defence.
    void openTab(int tab) {
        UIManager::closeAllRunningUILayer();  // a guild may have asked whether the role joins
        open(346, Tag{4, tab});
    }
};

}  // namespace

TEST_F(GuildBattles, LeagueIsFoughtFromItsPageToTheRecord) {
    const int home = map();
    openTab(3);
    tap("Button_JiaRuZhanChang");  // before it begins
    run(0.5);
    EXPECT_EQ(toast(), "帮派联赛尚未开启");
    runTo(kLeague + 2);
    EXPECT_TRUE(FactionController::getInstance().redPoint(FactionController::League));
    // Together with the tap below, this asks twice to join; the player must still end up in the
    // field once.
    league().c11703();  // a fast finger
    tap("Button_JiaRuZhanChang");
    run(3);
    ASSERT_EQ(map(), Fields::kLeague);
    const Cell start = GetRole()->getGridPos(), middle = Fields::goalOf(practice, Fields::kLeague, 0, {}, {});
    // Until the fight begins, moveLimit pulls a distant goal back to the edge of the camp. The
    // larger of the two axis distances counts, so an offset of 7 and 3 cells gives 7.
    const Cell held = CampService::get()->moveLimit(middle);
    EXPECT_EQ(std::max(std::abs(held.x - start.x), std::abs(held.y - start.y)), 7);
    HangUpController::getInstance().startHangUp(HangUpType::Attack);  // waits in the camp as well
    // The camp opens 60 + 45 = 105 seconds after the start; at 108 the same goal must come back
    // from moveLimit unchanged.
    runTo(kLeague + kReady + 3);
    EXPECT_EQ(CampService::get()->moveLimit(middle), middle);

    run(60);
    EXPECT_GT(std::stoi(text("Num_Wo")), 0);
    EXPECT_LT(MapPoint::getDistance(GetRole()->getGridPos(), middle), 20);
    tap("Button_ZhanKuang");
    run(0.5);
    EXPECT_FALSE(isShown("Button_tuichu"));
    tap("ButtonClose");  // and the fight goes on
    run(0.5);
    EXPECT_FALSE(isShown("ListView_1"));
    // Waits up to 60 * 3 = 180 seconds for the end of the match and stops as soon as the client
    // knows of it.
    for (int i = 0; i < 60 && !league()._isClear; ++i) run(3);
    run(11);  // the result closes by itself
    EXPECT_GT(player().state<msg::KeptGuildFields>().honor(), 350);
    tap("Button_tuichu");
    run(3);
    EXPECT_EQ(map(), home);
    EXPECT_FALSE(record().base().mode_ex_type());
    openTab(3);
    EXPECT_NE(shown("Panel_Lun1").find<Label>("Text_JieGuo")->text(), "未参战");
}

TEST_F(GuildBattles, PlayersOfTwoGuildsMeetInTheLeague) {
    Companion rival(practice, "八戒", 220), third(practice, "沙僧", 30);
    join(rival.player(), 1);
    runTo(kLeague + 2);
    league().c11703();
    rival.send<msg::c11703>();
    third.send<msg::c11703>();
    run(3);
    EXPECT_EQ(placeOf(rival.player()).copy, placeOf(player()).copy);
    // Both stand in the same copy of the field, but mode_ex_id tells their sides apart.
    EXPECT_NE(RoleRecord::of(rival.player()).base().mode_ex_id(), record().base().mode_ex_id());
    // The third player was put into no guild, so the answer carries code 0 and no entry.
    EXPECT_FALSE(third.heard<msg::s11703>().at(0).code());
    practice.cut();
    rival.comeBack();
    run(8);  // back in the same match
    EXPECT_EQ(placeOf(rival.player()).copy, placeOf(player()).copy);
    // Coming back must not add a side a second time: one entry for each of the two guilds.
    EXPECT_EQ(league()._infoList.size(), 2U);
    runTo(kLeague + kReady + 3);
    // The rival is set onto the player's cell on the server, which spares the walk and brings him
    // within the 3 cells searched next.
    placeOf(rival.player()).cell = placeOf(player()).cell;
    const auto foes = Land::of(player()).foesNear(player(), placeOf(player()).cell, 3);
    ASSERT_EQ(foes.size(), 1U);  // none of the own side
    const int before = league()._infoList[record().base().mode_ex_id()].point;
    // Far more damage than needed, so that a single blow defeats the rival and the points for it
    // can be measured.
    Land::of(player()).hurt(foes[0], 100'000'000, player());
    run(2);
    EXPECT_GE(league()._infoList[record().base().mode_ex_id()].point, before + 20);

    record().setHp(0, "八戒");
    run(1);
    EXPECT_TRUE(isShown("Text_DaoJiShi"));  // and nothing covers it
    EXPECT_FALSE(isShown("Text_zidongfuhuo"));
    // The connection is lost while the role lies dead. After the revival both the server's record
    // and the client's role must be alive, and the role must stand near the camp of its side:
    // around 23, 24 for side 1, otherwise around 130, 106.
    practice.cut();
    run(12);
    EXPECT_FALSE(record().isDead());
    EXPECT_FALSE(GetRole()->isDead());
    EXPECT_LT(MapPoint::getDistance(GetRole()->getGridPos(), record().base().mode_ex_id() == 1 ? Cell{23, 24} : Cell{130, 106}), 10);

    comeBack(600);  // the match is long over
    EXPECT_NE(map(), Fields::kLeague);
    EXPECT_FALSE(record().base().mode_ex_type());
}

TEST_F(GuildBattles, WhoChangesTheGuildFightsForTheNewOne) {
    runTo(kLeague + 2);
    // Joins the league and returns the side twice: as the server recorded it and as the score
    // message tells the client. Without an answer the second stays 0 and the comparison fails.
    const auto sides = [this] {
        int scored = 0;
        EventManager::onMessage<msg::s11715>(*this, [&scored](const msg::s11715& d) { scored = d.my_info().mode_ex_id(); });
        league().c11703();
        run(3);
        Neter::send<msg::c11715>();
        run(0.5);
        return std::pair(record().base().mode_ex_id(), scored);
    };
    EXPECT_EQ(sides(), std::pair(1, 1));
    // The role leaves the field and then the guild; without the latter, join would skip it. Guild
    // index 0 fought as side 1, index 1 now fights as side 2.
    league().c11704();
    FactionController::getInstance().c11409();
    run(3);
    join(player(), 1);
    EXPECT_EQ(sides(), std::pair(2, 2));
}

TEST_F(GuildBattles, RecordShowsRanksAndTheirHonour) {
    // The ranking below gives only mode_ex_id, so the guild's name in a row has to come from this
    // message.
    push("s11706 { sides { mode_ex_id: 1 guild_name: '水帘洞' point: 7 } }");
    open(412);
    // The ranks arrive as 31, 4, 1, 30 and must be shown in ascending order. Rank 30 still earns
    // 2000 and 31 nothing, which marks the edge of the rewards; the own entry has no rank at all
    // and counts as unranked.
    push(
        "s11715 { my_info { role_name: '悟空' point: 3 } tops { rank_num: 31 role_name: '丁' mode_ex_id: 2 } tops { rank_num: 4 role_name: "
        "'丙' mode_ex_id: 1 kill_num: 2 } "
        "tops { rank_num: 1 role_name: '甲' mode_ex_id: 1 point: 9 } tops { rank_num: 30 role_name: '乙' } }");
    run(0.5);
    EXPECT_EQ(rows("ListView_1", {"BitmapFontLabel_xuhao", "Text_name", "Text_bangpai", "Text_kill", "Text_point", "Text_reward"}).at(0),
        "1 甲 水帘洞 0 9 10000");
    const auto honours = rows("ListView_1", {"Text_name", "Text_reward"});
    EXPECT_EQ(honours, (std::vector<std::string>{"甲 10000", "丙 5000", "乙 2000", "丁 "}));
    Node& own = shown("Image_Diban2");
    EXPECT_EQ(own.find<Label>("Text_xuhao")->text(), "未上榜");
    EXPECT_EQ(own.find<Label>("Text_reward")->text(), "");
}

TEST_F(GuildBattles, TitlesAreTakenOnceTheHonourIsEnough) {
    // A reference into the server's own state, so the values set here are what the page receives
    // when it opens.
    auto& kept = player().state<msg::KeptGuildFields>();
    kept.set_honor(20000);
    kept.set_top_times(3);
    const int before = record().titles.titles_size();
    openTab(3);
    run(0.5);
    EXPECT_TRUE(FactionController::getInstance().redPoint(FactionController::LeagueReward));
    tap("Button_ChengHao");
    run(0.5);
    EXPECT_EQ(record().titles.titles_size(), before + 7);  // the last one needs ten victories
    EXPECT_FALSE(isShown("Button_ChengHao"));
    EXPECT_FALSE(FactionController::getInstance().redPoint(FactionController::LeagueReward));
}

TEST_F(GuildBattles, DefenceIsWonWithTheGuild) {
    const int home = map();
    openTab(4);
    EXPECT_FALSE(shown<Button>("Button_JinRu").isTouchable());
    runTo(kDefence + 2);
    tap("Button_JinRu");
    run(3);
    ASSERT_EQ(map(), Fields::kDefence);
    HangUpController::getInstance().startHangUp(HangUpType::Attack);
    const int64_t contrib = record().asset(9);
    // Up to 100 * 3 = 300 seconds for all waves; the exit button appearing ends the wait early.
    for (int i = 0; i < 100 && !isShown("Button_tuichu"); ++i) run(3);
    EXPECT_EQ(league().siege.wave(), 12);
    EXPECT_EQ(record().asset(9), contrib + 4500);
    tap("Button_tuichu");
    run(3);
    EXPECT_EQ(map(), home);
    league().c11720();  // once each time
    run(0.5);
    EXPECT_EQ(toast(), "本次帮派守卫已经结束");
}

TEST_F(GuildBattles, DefenceIsLostWithTheTowers) {
    runTo(kDefence + 2);
    league().c11720();
    run(3);
    Land& land = Land::of(player());
    // Thirty beasts on one cell overrun the defence within seconds. The defeat still pays 1500,
    // against 4500 for the victory.
    for (int i = 0; i < 30; ++i) land.summon(80102, {26, 21}, 300);
    const int64_t contrib = record().asset(9);
    run(3);
    EXPECT_EQ(toast(), "妖怪已攻破防线，帮派守卫战失败！");
    EXPECT_EQ(record().asset(9), contrib + 1500);
    run(30);  // and home by itself
    EXPECT_NE(map(), Fields::kDefence);
}

TEST_F(GuildBattles, WhoLosesTheConnectionAtTheEndIsRewardedOnce) {
    Companion mate(practice, "八戒", 220);
    join(mate.player(), 0);
    runTo(kLeague + 2);
    league().c11703();
    mate.send<msg::c11703>();
    // The mate leaves 208 seconds after the start and the match ends within the next 5, so he is
    // away when the rewards are given.
    runTo(kLeague + 208);
    mate.leave();
    run(5);  // the match ends
    const int64_t honour = player().state<msg::KeptGuildFields>().honor();
    EXPECT_GT(honour, 350);
    practice.cut();
    mate.comeBack();
    mate.send<msg::c10302>();
    run(8);
    EXPECT_TRUE(isShown("Text_time"));  // the result again
    // The result is shown again after the reconnection, but the honour must equal the amount read
    // before it.
    EXPECT_EQ(player().state<msg::KeptGuildFields>().honor(), honour);
    EXPECT_FALSE(mate.heard<msg::s11707>().empty());
    // One match on record and at least 350 + 2000 = 2350 honour: the absent mate was rewarded, and
    // his return added no second match.
    EXPECT_EQ(mate.player().state<msg::KeptGuildFields>().matches_size(), 1);
    EXPECT_GE(mate.player().state<msg::KeptGuildFields>().honor(), 350 + 2000);
}

TEST_F(GuildBattles, FromTheLeagueToAnotherFieldAndHome) {
    const int home = map();
    // Second 122 lies within the league, which began at 60, so both events are open at once.
    runTo(2 * 60 + 2);  // the feast runs, too
    league().c11703();
    run(3);
    // Goes straight from the league to the other field. The mode of the league must be cleared on
    // the way, and home must still be the map from before both.
    FactionController::getInstance().c11460();
    run(3);
    EXPECT_EQ(map(), Fields::kCourt);
    EXPECT_FALSE(record().base().mode_ex_type());
    FactionController::getInstance().c11461();
    FactionController::getInstance().c11461();  // a fast finger
    run(3);
    EXPECT_EQ(map(), home);
    EXPECT_NE(toast(), "您不在帮派驻地");
}
