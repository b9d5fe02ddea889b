// The guild league and the guild's defence, with the people of the practice server on all sides.
#include "core/config/GameConfig.h"
#include "core/figure/Role.h"
#include "core/scene/Services.h"
#include "core/system/GetConfig.h"
#include "ctrl/FactionBattleController.h"
#include "ctrl/FactionController.h"
#include "ctrl/HangUpController.h"
#include "ctrl/SceneController.h"
#include "practice/GuildFields.h"
#include "practice/Guilds.h"
#include "practice/RoleRecord.h"
#include "practice/server/Companion.h"
#include "tests/Game.h"

using namespace GameConfig;

namespace {

constexpr double kLeague = 60, kDefence = 9 * 60;            // seconds after the start of the server
constexpr int kReady = 45;

struct GuildBattles : testing::Test, Game {
    GuildBattles() {
        enter(220);
        if (!record().base().gid()) Guilds::join(practice, *Guilds::all(practice).mutable_guilds(0), seenAs(player()));
        run(1);
    }
    void runTo(double second) { run(std::max(second - practice.now(), 0.0)); }
    static FactionBattleController& league() { return FactionBattleController::getInstance(); }
    static int map() { return SceneController::getInstance().sceneBid; }
    void joinLeague() {
        runTo(kLeague + 2);
        league().c11703();
        run(3);
        ASSERT_EQ(map(), GuildFields::kLeague);
    }
};

}  // namespace

TEST_F(GuildBattles, LeagueIsFoughtFromItsPageToTheRecord) {
    const int home = map();
    UIManager::loadUILayer(346, Tag{4, 3});
    run(1);
    league().c11703();                                       // before it begins
    run(0.5);
    EXPECT_EQ(toast(), "帮派联赛尚未开启");
    runTo(kLeague + 2);
    EXPECT_TRUE(FactionController::getInstance().redPoint(FactionController::League));
    if (isShown("Button_JiaRuZhanChang")) tap("Button_JiaRuZhanChang");
    else league().c11703();
    run(3);
    ASSERT_EQ(map(), GuildFields::kLeague);
    ASSERT_EQ(league()._infoList.size(), 2U);
    const auto* camps = CampService::get();
    const Cell start = GetRole()->getGridPos(), held = camps->moveLimit({74, 62});
    EXPECT_LE(std::max(std::abs(held.x - start.x), std::abs(held.y - start.y)), 7);

    runTo(kLeague + kReady + 3);
    EXPECT_EQ(camps->moveLimit({74, 62}), (Cell{74, 62}));
    HangUpController::getInstance().startHangUp(HangUpType::Attack);
    savePicture("/tmp/league/camp.png");
    run(60);
    savePicture("/tmp/league/fight.png");
    tap("Button_ZhanKuang");
    run(1);
    savePicture("/tmp/league/record.png");
    EXPECT_FALSE(isShown("Button_tuichu"));
    tap("ButtonClose");                                      // and the fight goes on
    run(0.5);
    EXPECT_FALSE(isShown("ListView_1"));
    for (int i = 0; i < 60 && !league()._isClear; ++i) run(3);
    ASSERT_TRUE(league()._isClear);
    savePicture("/tmp/league/result.png");
    run(11);
    savePicture("/tmp/league/end.png");
    EXPECT_TRUE(isShown("Button_tuichu"));
    EXPECT_GT(player().state<msg::KeptGuildFields>().honor(), 350);
    for (const auto& [side, guild] : league()._infoList) std::printf("%s %d\n", guild.guild_name.c_str(), guild.point);
    tap("Button_tuichu");
    run(3);
    EXPECT_EQ(map(), home);
    EXPECT_FALSE(record().base().mode_ex_type());
}

TEST_F(GuildBattles, DefenceHoldsItsTowers) {
    const int home = map();
    runTo(kDefence + 2);
    league().c11720();
    run(3);
    ASSERT_EQ(map(), GuildFields::kDefence);
    HangUpController::getInstance().startHangUp(HangUpType::Attack);
    run(70);
    savePicture("/tmp/league/siege.png");
    EXPECT_GT(league().siege.wave(), 0);
    const int64_t contrib = record().asset(9);
    for (int i = 0; i < 100 && !isShown("Button_tuichu"); ++i) { run(3); if (i % 10 == 0) std::printf("wave %d mons %d\n", league().siege.wave(), league().siege.mon_num()); }
    savePicture("/tmp/league/siege_end.png");
    ASSERT_TRUE(isShown("Button_tuichu"));
    EXPECT_GT(record().asset(9), contrib);
    tap("Button_tuichu");
    run(3);
    EXPECT_EQ(map(), home);
    league().c11720();                                       // once each time
    run(0.5);
    EXPECT_EQ(toast(), "本次帮派守卫已经结束");
}
