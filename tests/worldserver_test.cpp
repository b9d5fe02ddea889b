// The world server: its islands, journeys between the servers, and the plunder of elixirs.
#include "core/config/GameConfig.h"
#include "core/config/PlunderReward.h"
#include "core/pop/ChatLinks.h"
#include "core/pop/SceneExit.h"
#include "core/scene/Pathfinding.h"
#include "core/scene/Services.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "ctrl/BossController.h"
#include "ctrl/RoleController.h"
#include "ctrl/SceneController.h"
#include "ctrl/SkillBar.h"
#include "ctrl/WorldServerController.h"
#include "engine/ui/Button.h"
#include "engine/ui/ListView.h"
#include "practice/Bosses.h"
#include "practice/Land.h"
#include "practice/RoleRecord.h"
#include "practice/WorldServer.h"
#include "practice/server/Companion.h"
#include "tests/Game.h"

using namespace GameConfig;

namespace {

constexpr int kUi = 543, kCapital = 10401, kIsland = 43000, kBoss = 39701, kElixir = 23441, kCrystal = 20651, kNpc = 10158;
constexpr double kDouble = 5 * 60, kOver = 12 * 60;          // seconds after the start of the server

struct WorldServers : testing::Test, Game {
    explicit WorldServers(int lev = 360) { enter(lev), run(1.5); }
    WorldServerController& world = WorldServerController::getInstance();
    static int map() { return SceneController::getInstance().sceneBid; }
    void runTo(double second) { run(second - practice.now()); }
    std::string server() { return WorldServer::serverAt(placeOf(player())); }
    void page(int tab) { open(kUi, Tag{tab}); }
    void travel(const std::string& to, WorldServerController::Step then = WorldServerController::None) {
        world.c12271(WorldServerController::Go, to, then);
        run(2);
    }
    // As if the way there was walked.
    void stand(int objectType, int bid) {
        const MapPlace* at = MapConfig::getMapObjByBid(kCapital, objectType, bid);
        const Cell cell = Land::of(player()).openNear({at->x, at->y}, 2);
        Land::enter(player(), kCapital, &cell, placeOf(player()).copy);
        run(2);
    }
};

}  // namespace

TEST_F(WorldServers, OpenAtTheLevelOfTheirIslands) {
    EXPECT_TRUE(Hooks::isFunctionOpenById(350));
    record().setLev(329);
    run();
    EXPECT_FALSE(Hooks::isFunctionOpenById(350));
    page(1);
    tap("Panel_2");
    EXPECT_EQ(toast(), Language::get("worldServer", 1));
    EXPECT_TRUE(requests<msg::c12271>().empty());
}

TEST_F(WorldServers, AreIslandsThatTheRoleTravelsTo) {
    page(1);
    EXPECT_EQ(control<Label>(shown("Panel_1"), "Text_1").text(), "本服");
    EXPECT_EQ(control<Label>(shown("Panel_2"), "Text_1").text(), GM::getSrvName("2"));
    EXPECT_FALSE(control<Node>(shown("Panel_5"), "bg").isVisible());
    EXPECT_TRUE(control<Node>(shown("Panel_2"), "Image_1").isVisible());
    tap("Panel_1");
    EXPECT_EQ(toast(), Language::get("worldServer", 2));
    tap("Panel_5");
    EXPECT_TRUE(requests<msg::c12271>().empty());
    tap("Panel_2");
    run(2);
    EXPECT_FALSE(UIManager::getRunningUILayer(kUi));
    EXPECT_EQ(server(), "2");
    EXPECT_EQ(world._curSrvId, "2");
    EXPECT_EQ(RoleController::getInstance().roleBaseVo.mode_ex_type, ModeEx::worldserver);
    EXPECT_EQ(text("Num"), "3/3");                           // the side panel
    EXPECT_EQ(text("shouyi"), "120%");

    practice.cut();                                           // after a lost connection it is still there
    run(8);
    EXPECT_EQ(server(), "2");
    EXPECT_EQ(world._curSrvId, "2");

    page(1);
    tap("Button_12");
    run(2);
    EXPECT_EQ(server(), "");
    EXPECT_EQ(world._curSrvId, "1");
    EXPECT_EQ(RoleController::getInstance().roleBaseVo.mode_ex_type, 0);
}

TEST_F(WorldServers, LoseAnElixirToWhoBringsItHome) {
    page(3);
    EXPECT_EQ(shown<Button>("Btn_Lueduo").title(), Language::get("worldServer", 6));     // the own server is selected
    tap("Btn_Tijiao");
    EXPECT_EQ(toast(), Language::get("worldServer", 11));
    shown<ListView>("ListView_PaiHang").item(1)->tap();
    const std::string victim = GM::getSrvName("2") == textOf(control<Label>(*shown<ListView>("ListView_PaiHang").item(1), "Text_qufu")) ? "2" : "";
    EXPECT_EQ(shown<Button>("Btn_Lueduo").title(), Language::get("worldServer", 5));
    tap("Btn_Lueduo");
    run();
    ASSERT_TRUE(requests<msg::c12271>().empty()) << "outside the double time it asks first";
    tap("ButtonYes");
    run(2);
    ASSERT_NE(server(), "");
    EXPECT_TRUE(Pathfinding::getInstance().isFinding());
    stand(ObjectType::ELEM, kCrystal);
    WorldServerController::carryOut(WorldServerController::findMed);
    for (int i = 0; i < 40 && !WorldServerController::heldElixir(); ++i) run(0.5);
    ASSERT_TRUE(WorldServerController::heldElixir());
    EXPECT_EQ(world.goal(3), 1);
    EXPECT_EQ(text("Num"), "2/3");
    EXPECT_EQ(shown<Button>("Button_10").title(), Language::get("worldServer", 7));

    tap("Button_10");
    run(2);
    EXPECT_EQ(server(), "");
    EXPECT_TRUE(Pathfinding::getInstance().isFinding());     // on its way to the NPC
    stand(ObjectType::NPC, kNpc);
    const int elixir = WorldServerController::heldElixir();
    const int64_t before = record().asset(31);
    NpcTalk::get()->createNpcTalk(0, kNpc, 0);
    run();
    tap("ButtonQueDing");
    run();
    EXPECT_EQ(record().asset(31) - before, PlunderReward::of(elixir, 360, false, 110).danLingli);
    EXPECT_EQ(world.goal(1), 1);
    EXPECT_EQ(WorldServerController::heldElixir(), 0);
}
