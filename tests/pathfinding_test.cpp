// The own role walks by itself through the world of the practice server.
#include <gtest/gtest.h>

#include "core/config/GameConfig.h"
#include "core/figure/Drop.h"
#include "core/figure/Elem.h"
#include "core/figure/Role.h"
#include "core/network/Neter.h"
#include "core/pop/MainUI.h"
#include "core/scene/Services.h"
#include "core/system/App.h"
#include "core/system/EntityManager.h"
#include "core/system/Pathfinding.h"
#include "ctrl/HangUpController.h"
#include "ctrl/LoginController.h"
#include "ctrl/RoleController.h"
#include "ctrl/SceneController.h"
#include "engine/base/Clock.h"
#include "engine/base/Logger.h"
#include "engine/host/Files.h"
#include "engine/node/Stage.h"
#include "practice/Land.h"
#include "practice/LocalLink.h"
#include "scene.pb.h"

namespace {

class Walker : public testing::Test, public Owner {
protected:
    Practice practice;
    struct Talk : NpcTalk {
        std::vector<int> talked;
        Talk() { provide(); }
        void showNpcLayer(int64_t, int bid) override { talked.push_back(bid); }
    } talk;
    std::vector<bool> indicator;

    Walker() {
        Clock::useManual(1'530'000'000);
        Files::setSearchPaths({SOURCE_DIR "/res"});
        Logger::setLevel(1);
        Link::use([this] { return std::make_unique<LocalLink>(practice); });
        EXPECT_TRUE(Stage::open({}));
        Session::restart();
        Neter::connect(*this, "", 0, "", [](bool) {}, "mobile_game_client-----");
        run(0.1);
        msg::c10100 login;
        for (const auto& [number, value] : {std::pair<int, std::string>{1, "wukong"}, {3, md5Text("wukong" + practice.server("1")["server_key"].text())}, {6, "1"}}) {
            auto* argument = login.add_login_args();
            argument->set_key(number);
            argument->set_val(value);
        }
        Neter::send(login);
        msg::c10101 role;
        role.set_name("悟空");
        role.set_sex(1);
        role.set_career(1);
        role.set_realm(1);
        Neter::send(role);
        run(0.1);
        msg::c10102 chosen;
        chosen.set_rid(practice.accounts().roles("wukong", "1").at(0)->rid());
        chosen.set_srv_id("1");
        Neter::send(chosen);
        run(0.1);
        RoleController::getInstance().setRoleInfo(chosen.rid(), "1");
        App::EnterScene("MainScene");
        run(1);
        EventManager::on(*this, EVENT_MAINUI_EFFECT_MANAGE, [this](const MainUIEffect& effect) {
            if (effect.kind == GameConfig::MainUiEffectOrder::FindWay) indicator.push_back(effect.shown);
        });
    }
    ~Walker() override {
        Neter::close();
        Session::restart();
        Stage::close();
        Link::use({});
        Clock::useDevice();
    }
    void run(double seconds) {
        for (int steps = static_cast<int>(std::lround(seconds / App::kStep)); steps > 0; --steps) {
            Clock::advance(App::kStep);
            practice.step(App::kStep);
            App::step();
        }
    }
    // Until the walk is over; the seconds that it took.
    double walk(double limit = 120) {
        double seconds = 0;
        for (; way().isFinding() && seconds < limit; ++seconds) run(1);
        return seconds;
    }
    Pathfinding& way() { return Pathfinding::getInstance(); }
    int map() { return SceneController::getInstance().sceneBid; }
    float distanceTo(Cell cell) { return GetRole() ? MapPoint::getDistance(GetRole()->getGridPos(), cell) : 1e9f; }
};

}  // namespace

TEST_F(Walker, GoesToPeopleAndThroughPortals) {
    ASSERT_TRUE(GetRole());
    ASSERT_EQ(map(), 10401);
    int arrivals = 0;

    // An NPC on this map: the role stops before it and they talk.
    way().start({.type = GameConfig::ObjectType::NPC, .bid = 10151, .callBack = [&] { ++arrivals; }});
    EXPECT_TRUE(way().isFinding() && way().isFindingClickProtect());
    EXPECT_LT(walk(), 10);
    EXPECT_EQ(talk.talked, std::vector<int>{10151});
    EXPECT_EQ(arrivals, 1);
    EXPECT_EQ(indicator, (std::vector<bool>{true, false}));

    // To the gate of heaven, three maps away; a flight back.
    way().start({.mapId = 99901, .type = GameConfig::ObjectType::NPC, .bid = 10002});
    double seconds = walk(900);
    EXPECT_LT(seconds, 600);
    EXPECT_EQ(map(), 99901);
    EXPECT_EQ(talk.talked, (std::vector<int>{10151, 10002}));
    EXPECT_LE(distanceTo({56, 188}), 3);
    way().flyShoes(26, 156, 99902, Pathfinding::Shoes, [&] { ++arrivals; });
    run(1);
    EXPECT_EQ(map(), 99902);
    EXPECT_EQ(arrivals, 2);
    EXPECT_LT(distanceTo({26, 156}), 1);
}

TEST_F(Walker, EndsWhenThePlayerSteersOrNoWayLeadsThere) {
    int arrivals = 0;
    way().start({.x = 127, .y = 182, .callBack = [&] { ++arrivals; }});
    run(1);
    EXPECT_TRUE(way().isFinding() && !way().isFindingClickProtect());
    way().hideFindingEffect();
    EXPECT_TRUE(GetRole()->isMoving()) << "the player's own move goes on";
    run(30);
    EXPECT_EQ(arrivals, 0);

    way().start({.mapId = 30550, .x = 72, .y = 40});
    EXPECT_FALSE(way().isFinding());
    way().start({.mapId = 30550, .x = 72, .y = 40, .callBack = [&] { ++arrivals; }, .canFly = true});
    walk();
    EXPECT_EQ(map(), 30550);
    EXPECT_EQ(arrivals, 1);
    way().flyShoes(5, 5, 12345, Pathfinding::Shoes, [&] { ++arrivals; });
    run(1);
    EXPECT_EQ(arrivals, 1);
}

TEST_F(Walker, ANewcomerRidesJumpsCollectsHuntsAndPicksUp) {
    Role& role = *GetRole();
    auto& all = EntityManager::getInstance();
    const auto goTo = [&](Cell cell) {
        role.targetMove({.pos = cell});
        for (int i = 0; i < 200 && (i < 5 || role.isMoving() || role.isJumping()); ++i) run(0.2);
        EXPECT_EQ(role.getGridPos(), cell);
        EXPECT_EQ(placeOf(*practice.players().at(0)).cell, cell) << "the server agrees";
    };
    run(2);
    EXPECT_TRUE(role.upDownMount({400, 200}, {400, 400}));
    run(2);
    EXPECT_TRUE(role.hasSitMountEx());

    goTo({86, 95});
    goTo({112, 74});                                         // over the canal, where no road leads
    Elem* herb = all.getElemByBid(20036);
    ASSERT_TRUE(herb);
    role.moveToElement(herb);
    run(10);
    EXPECT_EQ(practice.requests<msg::c10321>().size(), 1u);
    EXPECT_FALSE(role.isCollect());

    goTo({80, 95});
    goTo({190, 147});
    run(2);
    int slain = 0, fallen = 0;
    for (int i = 0; i < 8 && !fallen; ++i) {
        const Weak<SceneObject> prey = RoleController::getInstance().selectTarget(true);
        ASSERT_TRUE(prey);
        HangUpController::getInstance().startAttack();
        for (int seconds = 0; seconds < 30 && prey && !prey->isDeath(); ++seconds) run(1);
        slain += !prey || prey->isDeath();
        fallen = all.getDrops().size();
        run(1);
    }
    EXPECT_GT(slain, 0);
    EXPECT_GT(fallen, 0);
    for (int i = 0; i < 10 && all.getDrops().size(); ++i) {
        goTo(static_cast<const DropVo&>(*(*all.getDrops().begin()).getInfo()).gridPos);
        run(1);
    }
    EXPECT_EQ(all.getDrops().size(), 0);
}
