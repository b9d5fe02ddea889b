// The own role walks by itself through the world of the practice server.
#include "core/config/GameConfig.h"
#include "core/figure/Drop.h"
#include "core/figure/Elem.h"
#include "core/figure/Role.h"
#include "core/pop/MainUI.h"
#include "core/scene/EntityManager.h"
#include "core/scene/Pathfinding.h"
#include "core/scene/Services.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/world/HangUpController.h"
#include "ctrl/world/SceneController.h"
#include "practice/RoleRecord.h"
#include "practice/world/Land.h"
#include "tests/Game.h"

namespace {

// The item that pays for a flight: with none left, `flyShoes` is refused with a message.
constexpr int kShoes = 33100;

struct Walker : testing::Test, Game {
    struct Talk : NpcTalk {
        std::vector<int> talked;
        // Called only after the map has been entered, so `talked` holds nothing from the time of
        // entering.
        void begin() { provide(); }
        void showNpcLayer(int64_t, int bid) override { talked.push_back(bid); }
    } talk;
    std::vector<bool> indicator;

    Walker() {
        enter(60);  // in the city
        record().addItem(kShoes, 2);
        run();
        talk.begin();
        EventManager::on(*this, EVENT_MAINUI_EFFECT_MANAGE, [this](const MainUIEffect& effect) {
            if (effect.kind == GameConfig::MainUiEffectOrder::FindWay) indicator.push_back(effect.shown);
        });
    }
    // Until the walk is over; the seconds that it took.
    double walk(double limit = 120) {
        // Counts game time in steps of one second. A walk that never ends returns the limit, which
        // the callers' upper bounds then reject.
        double seconds = 0;
        for (; way().isFinding() && seconds < limit; ++seconds) run(1);
        return seconds;
    }
    Pathfinding& way() { return Pathfinding::getInstance(); }
    int map() { return SceneController::getInstance().sceneBid; }
    // While there is no role the distance is huge, so a check for nearness fails instead of
    // following a null pointer.
    float distanceTo(Cell cell) { return GetRole() ? MapPoint::getDistance(GetRole()->getGridPos(), cell) : 1e9f; }
};

}  // namespace

TEST_F(Walker, GoesToPeopleAndThroughPortals) {
    ASSERT_TRUE(GetRole());
    ASSERT_EQ(map(), 10401);
    int arrivals = 0;

    // An NPC on this map: the role stops before it and they talk.
    way().start({.type = GameConfig::ObjectType::NPC, .bid = 10151, .callBack = [&] { ++arrivals; }});
    // A walk to a person is protected against clicks, while one to a bare place, as in the next
    // test, is not.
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
    requests<msg::c10329>();
    // Both calls come before any time passes, so the first flight is still under way at the
    // second. Only one request and one callback may result, which brings `arrivals` from 1 to 2.
    for (int taps = 0; taps < 2; ++taps) way().flyShoes(26, 156, 99902, Pathfinding::Shoes, [&] { ++arrivals; });
    run(1);
    EXPECT_EQ(requests<msg::c10329>().size(), 1u) << "the second tap pays nothing";
    EXPECT_EQ(map(), 99902);
    EXPECT_EQ(arrivals, 2);
    EXPECT_LT(distanceTo({26, 156}), 1);
}

TEST_F(Walker, EndsWhenThePlayerSteersOrNoWayLeadsThere) {
    int arrivals = 0;
    way().start({.x = 127, .y = 182, .callBack = [&] { ++arrivals; }});
    run(1);
    EXPECT_TRUE(way().isFinding() && !way().isFindingClickProtect());
    // Ends the guided walk and drops its callback, but leaves the role's current move alone. Even
    // after thirty seconds `arrivals` is still 0.
    way().stop();
    EXPECT_TRUE(GetRole()->isMoving()) << "the player's own move goes on";
    run(30);
    EXPECT_EQ(arrivals, 0);

    const Cell near = GetRole()->getGridPos();
    way().start({.x = near.x - 12, .y = near.y, .callBack = [&] { ++arrivals; }});
    EventManager::dispatch(EVENT_DUNG_QUIT);
    EXPECT_FALSE(indicator.back());
    walk();
    EXPECT_EQ(arrivals, 1) << "only the indicator is hidden";
    arrivals = 0;

    // No way leads to this map, so the search gives up within the call itself.
    way().start({.mapId = 30550, .x = 72, .y = 40});
    EXPECT_FALSE(way().isFinding());
    way().flyShoes(89, 72, 20301, Pathfinding::Shoes, [&] { ++arrivals; });
    run(3);
    EXPECT_EQ(map(), 20301);
    EXPECT_EQ(arrivals, 1);
    const int64_t left = record().itemNum(kShoes);
    way().flyShoes(5, 5, 12345, Pathfinding::Shoes, [&] { ++arrivals; });
    run(1);
    EXPECT_EQ(arrivals, 1);
    EXPECT_EQ(record().itemNum(kShoes), left) << "a flight to nowhere costs nothing";
    // Takes away all that are left, so the next flight fails for want of the item and not because
    // of its target.
    record().takeItem(kShoes, left);
    way().flyShoes(26, 156, 99902, Pathfinding::Shoes, [&] { ++arrivals; });
    run(1);
    EXPECT_EQ(arrivals, 1);
    EXPECT_EQ(toast(), "筋斗云符不足，无法飞行");
}

TEST_F(Walker, ARoleRidesJumpsCollectsHuntsAndPicksUp) {
    Role& role = *GetRole();
    auto& all = EntityManager::getInstance();
    const auto goTo = [&](Cell cell) {
        role.targetMove({.pos = cell});
        // Waits at least one second, as the move may not have begun yet, and at most 200 steps of
        // 0.2 seconds, which is forty.
        for (int i = 0; i < 200 && (i < 5 || role.isMoving() || role.isJumping()); ++i) run(0.2);
        EXPECT_EQ(role.getGridPos(), cell);
        EXPECT_EQ(placeOf(*practice.players().at(0)).cell, cell) << "the server agrees";
    };
    run(2);
    EXPECT_TRUE(role.upDownMount({400, 200}, {400, 400}));
    run(2);
    EXPECT_TRUE(role.hasSitMountEx());

    goTo({86, 95});
    goTo({112, 74});  // over the canal, where no road leads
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
    // A slain monster need not leave anything behind, so up to eight are hunted until there has
    // been both a kill and a drop.
    for (int i = 0; i < 8 && !(slain && fallen); ++i) {
        // The monster may be removed while it is being fought. The weak reference then turns
        // empty, which counts as slain below.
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
    // Walking onto a drop picks it up and shrinks the collection, so the first one is looked up
    // afresh in every round.
    for (int i = 0; i < 10 && all.getDrops().size(); ++i) {
        goTo(static_cast<const DropVo&>(*(*all.getDrops().begin()).getInfo()).gridPos);
        run(1);
    }
    EXPECT_EQ(all.getDrops().size(), 0);
}
