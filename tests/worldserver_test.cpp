// The world server: its islands, journeys between the servers, and the plunder of elixirs.
#include "core/config/GameConfig.h"
#include "core/config/PlunderReward.h"
#include "core/pop/ChatLinks.h"
#include "core/pop/SceneExit.h"
#include "core/scene/Pathfinding.h"
#include "core/scene/Services.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "ctrl/contests/WorldServerController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/world/BossController.h"
#include "ctrl/world/SceneController.h"
#include "ctrl/world/SkillBar.h"
#include "engine/ui/Button.h"
#include "engine/ui/ListView.h"
#include "practice/RoleRecord.h"
#include "practice/contests/WorldServer.h"
#include "practice/server/Companion.h"
#include "practice/world/Bosses.h"
#include "practice/world/Land.h"
#include "tests/Game.h"

using namespace GameConfig;

namespace {

// kCapital is the map that holds both the crystal kCrystal and kNpc, so stand can place the role
// at either. kBoss belongs to kIsland.
constexpr int kUi = 543, kCapital = 10401, kIsland = 43000, kBoss = 39701, kCrystal = 20651, kNpc = 10158;
constexpr double kDouble = 5 * 60, kOver = 12 * 60;  // seconds after the start of the server

// Lets a role travel between servers and compares both sides: server() asks the practice server
// where the role is, while world and map() tell what the client believes. A journey is right only
// when the two agree.
struct WorldServers : testing::Test, Game {
    explicit WorldServers(int lev = 360) { enter(lev), run(1.5); }
    // Bound before the constructor's body runs, so the controller is fetched before the role
    // enters.
    WorldServerController& world = WorldServerController::getInstance();
    static int map() { return SceneController::getInstance().sceneBid; }
    // Takes a moment on the practice server's clock, whereas run takes a duration. The moment must
    // still lie ahead.
    void runTo(double second) { run(second - practice.now()); }
    // The own server is the empty string here, but "1" in the client's _curSrvId. After a journey
    // home the tests therefore expect "" from one and "1" from the other.
    std::string server() { return WorldServer::serverAt(placeOf(player())); }
    std::string side(std::string_view label) { return textOf(control<Label>(shown("XianDanCeBian"), label)); }
    void page(int tab) { open(kUi, Tag{tab}); }
    // The step is what the client does once it has arrived. With findMed it walks to the elixir,
    // and with None it stays where it is. The two seconds cover the answer and the change of map.
    void travel(const std::string& to, WorldServerController::Step then = WorldServerController::None) {
        world.c12271(WorldServerController::Go, to, then);
        run(2);
    }
    // As if the way there was walked.
    void stand(int objectType, int bid) {
        // The type and bid must name an object on the kCapital map, since the place is used
        // straight away.
        const MapPlace* at = MapConfig::getMapObjByBid(kCapital, objectType, bid);
        // Picks an open cell close to the object instead of the object's own cell.
        const Cell cell = Land::of(player()).openNear({at->x, at->y}, 2);
        // Passing on the copy keeps the role on the server it is visiting. Entering a map without
        // it brings the role home, as OnlyTheOwnJourneyLeadsToTheElixir does on purpose.
        Land::enter(player(), kCapital, &cell, placeOf(player()).copy);
        run(2);
    }
};

// TEST_F builds its fixture without arguments, so another level needs a type of its own.
struct TooLow : WorldServers {
    TooLow() : WorldServers(329) {}
};

}  // namespace

TEST_F(TooLow, TravelsNowhere) {
    EXPECT_FALSE(isShown("BtnShiJieFu") || isShown("BtnXianDanLueDuo"));
    page(1);
    tap("Panel_2");
    EXPECT_EQ(toast(), Language::get("worldServer", 1));
    // The client itself refuses, so no request may reach the server.
    EXPECT_TRUE(requests<msg::c12271>().empty());
}

TEST_F(WorldServers, AreIslandsThatTheRoleTravelsTo) {
    EXPECT_TRUE(isShown("BtnShiJieFu") && isShown("BtnXianDanLueDuo"));
    page(1);
    EXPECT_EQ(control<Label>(shown("Panel_1"), "Text_1").text(), "本服");
    EXPECT_EQ(control<Label>(shown("Panel_2"), "Text_1").text(), GM::getSrvName("2"));
    EXPECT_FALSE(control<Node>(shown("Panel_5"), "bg").isVisible());
    EXPECT_TRUE(control<Node>(shown("Panel_2"), "Image_1").isVisible());
    // The first panel is the server where the role already is, so tapping it only brings a
    // message.
    tap("Panel_1");
    EXPECT_EQ(toast(), Language::get("worldServer", 2));
    // No server stands behind this panel, as its hidden background shows, so the tap must send
    // nothing.
    tap("Panel_5");
    EXPECT_TRUE(requests<msg::c12271>().empty());
    tap("Panel_2");
    run(2);
    EXPECT_FALSE(UIManager::getRunningUILayer(kUi));
    EXPECT_EQ(server(), "2");
    EXPECT_EQ(world._curSrvId, "2");
    EXPECT_EQ(RoleController::getInstance().roleBaseVo.mode_ex_type, ModeEx::worldserver);
    EXPECT_EQ(side("Num"), "3/3");
    EXPECT_EQ(side("shouyi"), "120%");

    practice.cut();  // after a lost connection it is still there
    run(8);
    EXPECT_EQ(server(), "2");
    EXPECT_EQ(world._curSrvId, "2");

    page(1);
    // Leads home again, which also has to clear the mode that was set on arrival.
    tap("Button_12");
    run(2);
    EXPECT_EQ(server(), "");
    EXPECT_EQ(world._curSrvId, "1");
    EXPECT_EQ(RoleController::getInstance().roleBaseVo.mode_ex_type, 0);
}

// Follows one elixir all the way: choosing another server, confirming the journey, gathering at
// the crystal, returning, and handing it in to the NPC. Each stage needs the state that the one
// before it left.
TEST_F(WorldServers, LoseAnElixirToWhoBringsItHome) {
    record().base().set_bag_volume(200);
    page(3);
    EXPECT_EQ(shown<Button>("Btn_Lueduo").title(), Language::get("worldServer", 6));  // the own server is selected
    // Nothing is held yet, so handing in is refused.
    tap("Btn_Tijiao");
    EXPECT_EQ(toast(), Language::get("worldServer", 11));
    // Row 1 is another server, so the button changes its title and now offers the journey.
    shown<ListView>("ListView_PaiHang").item(1)->tap();
    const std::string victim = GM::getSrvName("2") == textOf(control<Label>(*shown<ListView>("ListView_PaiHang").item(1), "Text_qufu"))
        ? "2"
        : "";
    EXPECT_EQ(shown<Button>("Btn_Lueduo").title(), Language::get("worldServer", 5));
    tap("Btn_Lueduo");
    run();
    ASSERT_TRUE(requests<msg::c12271>().empty()) << "outside the double time it asks first";
    tap("ButtonYes");
    run(2);
    ASSERT_NE(server(), "");
    EXPECT_TRUE(Pathfinding::getInstance().isFinding());
    // Places the role at the crystal to save the walk, then carries out the step again from there.
    stand(ObjectType::ELEM, kCrystal);
    WorldServerController::carryOut(WorldServerController::findMed);
    // Gathering takes a while, so this looks every half second for at most 20 seconds and stops at
    // the first elixir.
    for (int i = 0; i < 40 && !WorldServerController::heldElixir(); ++i) run(0.5);
    ASSERT_TRUE(WorldServerController::heldElixir());
    EXPECT_FALSE(AutoBattle::get()->isHangUping()) << "one is enough";
    // Gathering counts for goal 3. Handing in counts for goal 1, which is checked at the end.
    EXPECT_EQ(world.goal(3), 1);
    EXPECT_EQ(side("Num"), "2/3");
    EXPECT_EQ(shown<Button>("Button_10").title(), Language::get("worldServer", 7));

    // With an elixir held, the same button leads home and on to the NPC, for which six seconds are
    // allowed.
    tap("Button_10");
    run(6);
    EXPECT_EQ(server(), "");
    // Has to be read before handing in, because afterwards it is 0 and the expected reward could
    // not be worked out.
    const int elixir = WorldServerController::heldElixir();
    const int64_t before = record().asset(31);
    tap("ButtonQueDing");  // of the NPC, who is near
    run();
    EXPECT_EQ(record().asset(31) - before, PlunderReward::of(elixir, 360, false, 110).danLingli);
    EXPECT_EQ(world.goal(1), 1);
    EXPECT_EQ(WorldServerController::heldElixir(), 0);
}

// A journey that is refused, or ends outside the plunder, leaves nothing that a later map would carry out.
TEST_F(WorldServers, OnlyTheOwnJourneyLeadsToTheElixir) {
    // Walking is the visible sign that a step was carried out, so each check below asks whether a
    // step took effect or was dropped.
    const auto isWalking = [] { return Pathfinding::getInstance().isFinding(); };
    travel("2");
    EXPECT_FALSE(isWalking());
    // The server refuses this journey, and its findMed must go with it. Otherwise the plain
    // journey to "3" that follows would set the role walking.
    travel("9", WorldServerController::findMed);
    EXPECT_EQ(toast(), "该服务器不在世界服中");
    travel("3");
    EXPECT_EQ(server(), "3");
    EXPECT_FALSE(isWalking());
    travel("2", WorldServerController::findMed);
    EXPECT_TRUE(isWalking());

    Pathfinding::getInstance().stop();
    // The next journey gets an empty answer, so its step is still waiting when the role changes
    // maps in another way.
    practice.answerOnce("c12271", "");
    world.atHome(WorldServerController::findMed);
    run();
    Land::enter(player(), 10402);  // the player went home by a portal instead
    run(2);
    EXPECT_EQ(world._curSrvId, "1");
    EXPECT_FALSE(isWalking());
    travel("2");

    // Runs to second 724, four seconds past the end, which leaves time for the visitors to be sent
    // home.
    runTo(kOver + 4);  // the plunder is over, and visitors are sent home
    EXPECT_EQ(server(), "");
    EXPECT_EQ(world._curSrvId, "1");
    Pathfinding::getInstance().stop();
    world.c12271(WorldServerController::Go, "2", WorldServerController::findMed);
    run(1);
    EXPECT_EQ(toast(), "仙丹掠夺尚未开启");
    // Entering a map again would carry out a step left over from the refused journey, so the role
    // must stand still here.
    stand(ObjectType::NPC, kNpc);
    EXPECT_FALSE(isWalking());
}

TEST_F(WorldServers, TheWayToTheElixirBeginsWithAQuestionInTheUnderworld) {
    constexpr int kHell = 40600, kFlight = 33100;
    hold(kFlight, 2);
    // With an elixir in the bag Btn_Tijiao has something to hand in. Without one it would be
    // refused before any question is asked.
    hold(GetConfig("kfWorld")["misc"]["kf_attack_dan_bids"].at(0).toInt(), 1);
    for (const char* button : {"Btn_Lueduo", "Btn_Tijiao"}) {
        // Repeated for each button, because the round before ended in the capital.
        BossController::getInstance().c10904(BossController::Enter, kHell, 0);
        run(4);
        ASSERT_EQ(map(), kHell);
        page(3);
        tap(button);
        EXPECT_FALSE(UIManager::getRunningUILayer(kUi));
        // The page closes, but the role leaves only after the answer. Both buttons have to go
        // through this question.
        ASSERT_FALSE(asked().empty()) << button;
        tap("ButtonYes");
        run(4);
        EXPECT_EQ(map(), kCapital) << button;
    }
}

// The server has moved the role, and the client never heard of it.
TEST_F(WorldServers, LeadOnWhoseConnectionWasLostOnTheWay) {
    // The length before the connection is lost. If the list were filled a second time after the
    // reconnection, the comparison below would show it.
    const size_t drops = world._dropBroadcastList.list().size();
    ASSERT_GT(drops, 0U);
    // The server still moves the role while its answers are held back. It has to speak again
    // before the run below, or the reconnection would get no answers either.
    practice.silent = true;
    travel("2", WorldServerController::findMed);
    practice.cut();
    practice.silent = false;
    run(3);
    EXPECT_EQ(world._curSrvId, "2");
    EXPECT_EQ(side("shouyi"), "120%");
    // The step was still waiting when the connection went, and it is carried out once the client
    // learns where it is.
    EXPECT_TRUE(Pathfinding::getInstance().isFinding());
    EXPECT_EQ(world._dropBroadcastList.list().size(), drops) << "nothing is told twice";
    // Who stands there already is led to the elixir, too.
    Pathfinding::getInstance().stop();
    travel("2", WorldServerController::findMed);
    EXPECT_TRUE(Pathfinding::getInstance().isFinding());
}

TEST_F(WorldServers, TellHowMuchIsToBeHadOnTheirIslands) {
    // Times are given relative to the server's clock, so that the boss, with 90 seconds to go,
    // still counts as dead.
    const int64_t now = GM::getCurServerTime();
    push(
        fmt::format("s12260 {{ map {{ map_bid: {} boss {{ mon_bid: {} cd: {} is_care: 1 kill_list {{ time: 5 name: '悟空' }} }} elem {{ "
                    "elem_bid: 20614 num: 3 }} mon {{ mon_bid: 31091 num: 2 }} }} }}",
            kIsland, kBoss, now + 90));
    EXPECT_FALSE(world._bossList.get(kBoss).isAlive);
    EXPECT_TRUE(world._bossList.get(kBoss).isCare);
    // Of an update only the lists of its type count, and who is followed stays so.
    push(fmt::format(
        "s12263 {{ type: 1 map {{ map_bid: {} boss {{ mon_bid: {} is_alive: 1 }} elem {{ elem_bid: 20614 num: 2 cd: {} }} }} }}", kIsland,
        kBoss, now + 20));
    EXPECT_FALSE(world._bossList.get(kBoss).isAlive);
    EXPECT_EQ(world.bossMapInfo[kIsland].elem[20614].num, 2);
    // Type 3 is about the bosses: this one comes alive, while both nines are ignored and the
    // counts stay at 2. The message says nothing of is_care, so that stays as well.
    push(
        fmt::format("s12263 {{ type: 3 map {{ map_bid: {} boss {{ mon_bid: {} is_alive: 1 }} elem {{ elem_bid: 20614 num: 9 }} mon {{ "
                    "mon_bid: 31091 num: 9 }} }} }}",
            kIsland, kBoss));
    EXPECT_EQ(world.bossMapInfo[kIsland].elem[20614].num, 2);
    EXPECT_EQ(world.bossMapInfo[kIsland].mon[31091].num, 2);
    EXPECT_TRUE(world._bossList.get(kBoss).isAlive);
    EXPECT_TRUE(world._bossList.get(kBoss).isCare);
    // What a full state leaves out is gone, on the maps that it tells of.
    push("s12260 { map { map_bid: 43100 } }");
    EXPECT_EQ(world.bossMapInfo[kIsland].mon[31091].num, 2);
    // Now the island itself is named with nothing on it, so its monsters and the mark on its boss
    // are gone.
    push(fmt::format("s12260 {{ map {{ map_bid: {} }} }}", kIsland));
    EXPECT_TRUE(world.bossMapInfo[kIsland].mon.empty());
    EXPECT_FALSE(world._bossList.get(kBoss).isCare);
}

TEST_F(WorldServers, SendTheRoleToTheBossesOfTheirIslands) {
    // Makes sure the boss is alive, whatever the time at which the test begins.
    Bosses::bringBack(practice, kBoss);
    run();
    open(kUi);  // begins with the islands
    const auto choose = [this](size_t row) { shown<ListView>("ListView").item(row)->tap(), run(0.1); };
    EXPECT_EQ(text("Text_cishu"), "今日可采集次数：20/20");
    choose(2);
    EXPECT_EQ(text("Text_huangjin"), "夫诸 Lv.350");
    EXPECT_EQ(text("Text_cishu"), "上古BOSS可击杀次数：5/5");
    tap("CheckBox_guanzhu");
    EXPECT_EQ(requests<msg::c12264>().at(0).is_care(), 1);
    tap("ButtonOnlyYes");
    tap("Button_qianwang");
    // Looks every 0.2 seconds for at most 4 seconds, and goes on as soon as the island is reached.
    for (int i = 0; i < 20 && map() != kIsland; ++i) run(0.2);
    ASSERT_EQ(map(), kIsland);
    EXPECT_FALSE(UIManager::getRunningUILayer(kUi));
    run(1);
    EXPECT_TRUE(Pathfinding::getInstance().isFinding());
    EXPECT_EQ(rows("ListView1", {"Text_name"}).size(), 6U);  // the side panel

    Land& land = Land::of(player());
    // Finds the boss by its bid and takes all its health in one blow. The player is named as the
    // one who struck, so the drop below bears the role's name.
    for (Land::Beast* beast : land.beastsNear(placeOf(player()).cell, 1000))
        if (beast->look.bid() == kBoss) land.hurt(*beast, beast->look.hp(), &player());
    run(2);
    EXPECT_FALSE(world._bossList.get(kBoss).isAlive);
    EXPECT_EQ(world._dropBroadcastList.list().at(0).roleName, record().base().name());
    EXPECT_EQ(BossController::getInstance()._ridgeTired, 1);  // they share it
    EXPECT_TRUE(Hooks::isCanAttackIslandBoss(kBoss));
    // Sets the count to the limit of 5 that the page showed. The boss may then no longer be
    // attacked, but an ordinary monster of the island still may.
    BossController::getInstance()._ridgeTired = 5;
    EXPECT_FALSE(Hooks::isCanAttackIslandBoss(kBoss));
    EXPECT_TRUE(Hooks::isCanAttackIslandBoss(31091));
    EXPECT_TRUE(BossController::getInstance().isOpenBossRevive(22710));  // a card works here, too

    SceneExit::leave(SceneMode::bossisland);
    run(2);
    EXPECT_EQ(map(), kCapital);
    ChatLinks::hrefFunc("15|39702");
    EXPECT_EQ(requests<msg::c12261>().back().mon_bid(), 39702);
    // The line above already took out the first request, so the empty result here belongs to this
    // link alone.
    ChatLinks::hrefFunc("15|30301");  // no boss of the islands
    EXPECT_TRUE(requests<msg::c12261>().empty());
}

TEST_F(WorldServers, HaveVisitorsWhoMeetTheirPeople) {
    Companion friendly(practice, "八戒", 350);
    // Sends the request directly, so a companion from the role's own server is visiting "2" as
    // well. The loop below would fail if that companion were counted among the foes.
    friendly.send<msg::c12271>([](auto& r) { r.set_srv_id("2"); });
    travel("2");
    const MapPlace* crystal = MapConfig::getMapObjByBid(kCapital, ObjectType::ELEM, kCrystal);
    const Cell there{crystal->x, crystal->y};
    const auto foes = Land::of(player()).foesNear(player(), there, 1000);
    EXPECT_TRUE(foes.empty()) << "nobody fights on the market";
    stand(ObjectType::ELEM, kCrystal);
    // The same question as before, but asked with the role beside the crystal. Where the role
    // stands decides whether there is anyone to fight.
    const auto people = Land::of(player()).foesNear(player(), there, 1000);
    ASSERT_FALSE(people.empty());
    for (const Land::Foe& foe : people) EXPECT_EQ(foe.look.srv_id(), "2") << foe.look.name();
    // A blow as large as the foe's health defeats it at once, which adds 5 to goal 2 and shows as
    // 5/100 at the side.
    Land::of(player()).hurt(people[0], people[0].look.hp(), player());
    run(1);
    EXPECT_EQ(world.goal(2), 5);
    EXPECT_EQ(side("lingli"), "5/100");
}
