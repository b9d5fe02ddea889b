/*
 * Drives players on a small map of their own and checks what can be seen of them: position,
 * height, action, worn parts, labels and buffs. A test makes a record, puts a player of it on the
 * map with place() and lets time pass with run(), which updates the figures and then the rest of
 * the game in equal steps. The tables for mounts, wings, titles and buffs are replaced first, so
 * that the expected heights and times follow from the rows given here. Several tests share one map
 * for many figures, and others call enter() for another kind of scene, which drops the old map and
 * what stands on it.
 */
#include "core/config/ObjectsConfig.h"
#include "core/figure/FigureNameLable.h"
#include "core/figure/Player.h"
#include "core/scene/EntityManager.h"
#include "core/scene/Services.h"
#include "core/scene/map/GameMap.h"
#include "core/skill/BuffController.h"
#include "core/skill/SkillHandler.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/world/SceneController.h"
#include "engine/base/Clock.h"
#include "engine/ui/Widgets.h"
#include "tests/Game.h"
#include "tests/Neighbours.h"

using namespace GameConfig;

namespace {

// A mount's pedestalId names the row that carries the player when the mount itself may not be
// ridden, as in a fight. The heights expected below follow from roleHeight, and the buff's
// duration is in milliseconds, so it ends after 60 seconds.
constexpr const char* kTables[][2] = {
    {"mount", R"({"mountData": {
        "40001": {"bid": 40001, "rideType": 2, "resId": 21001, "isSplit": 1, "pedestalId": 40020, "height": 390, "roleHeight": 60, "zoom": 0},
        "40002": {"bid": 40002, "rideType": 2, "resId": 21002, "isSplit": 1, "pedestalId": 40020, "height": 390, "roleHeight": 70, "zoom": 0},
        "40007": {"bid": 40007, "rideType": 2, "resId": 21005, "isSplit": 0, "pedestalId": 40020, "height": 390, "roleHeight": 60, "zoom": 0.8},
        "40020": {"bid": 40020, "rideType": 1, "resId": 21009, "isSplit": 0, "pedestalId": 0, "height": 390, "roleHeight": 50, "zoom": 0}}})"},
    {"wing", R"({"wingData": {"10001": {"bid": 10001, "resId": 20001}, "10002": {"bid": 10002, "resId": 20002}}})"},
    {"title", R"({"titleData": {"33801": {"bid": 33801, "name": "联赛王者", "resId": 200018, "wordResId": 100053, "effectId": 0, "speed": 0},
                                "33802": {"bid": 33802, "name": "战场新兵", "resId": 200019, "wordResId": 100054, "effectId": 0, "speed": 0}}})"},
    {"dan", R"({"danShow": {"50001": {"bid": 50001, "resId": 20530}}})"},
    {"buff", R"({"999900": {"bid": 999900, "duration": 60000, "casterbuff": [{"location": 3, "res": 9020, "sacle": 100, "speed": 100}]}})"},
};

struct Players : testing::Test, Game {
    // The tables have to be in place before the first map and player read them.
    Players() {
        for (auto& [name, text] : kTables) table(name, text);
        enter(SceneMode::topduel);
    }
    // Takes the place of the enter() of Game: here it means a kind of scene. The old map goes
    // first, together with the players on it, so pointers to them must not be used afterwards
    // unless they were detached.
    void enter(int mode) {
        if (map) map->removeFromParent();
        MapData data{.type = mode, .width = 60, .height = 40};
        data.grids.assign(60 * 40, MapGridType::SAFE);
        // Cells lie row by row, so column 20 of row y is y * 60 + 20. Rows 0 to 29 are blocked,
        // and from row 30 on one can pass.
        for (int y = 0; y < 30; ++y) data.grids[y * 60 + 20] = MapGridType::Collide;  // a wall with a way around it
        map = Stage::scene()->make<GameMap>(10001, data);
    }
    static std::shared_ptr<PlayerVo> record(Cell cell = {5, 5}) {
        // Counts on through the tests, so that no two records share an id and buffs or relations
        // can't be mixed up.
        static int64_t rid = 0;
        auto vo = std::make_shared<PlayerVo>();
        vo->id = ++rid, vo->srv_id = "s_1", vo->msrv_id = "s_1", vo->name = "悟空";
        // A speed of 300 pixels a second with cells 30 pixels wide makes ten cells a second, from
        // which the times in the tests follow.
        vo->x = cell.x, vo->y = cell.y, vo->career = 1, vo->hp = vo->hp_max = 100, vo->mspd = 300;
        return vo;
    }
    template <class T = Player, class... Args> T* place(std::shared_ptr<PlayerVo> vo = record(), Args... args) {
        auto made = std::make_unique<T>(args...);
        // The map takes over the player below, so the plain pointer is noted before the move. It
        // stays good until the player is disposed or its map goes.
        T* player = made.get();
        player->init(vo);
        player->setPosition(MapPoint::getPixelPoint(vo->cell()));
        map->addElement(std::move(made));
        // Comes after the player is on the map, since how it looks depends on the scene it stands
        // in.
        player->refreshStatus();
        figures.push_back(player);
        return player;
    }
    void run(double seconds) {
        // Rounded to whole steps, so a time that is no multiple of the step may end up to half a
        // step early or late.
        for (int steps = static_cast<int>(std::lround(seconds / kStep)); steps > 0; --steps) {
            // The pointers are weak because a figure may vanish during any step. place() must not
            // be called from within an update, since a growing vector would break this loop.
            for (const Weak<Player>& figure : figures)
                if (figure) figure->update(kStep);
            Game::run(kStep);
        }
    }

    static FigureNameLable& plate(Player& player) { return *player.find<FigureNameLable>("nameLable"); }

    Relations relations;
    GameMap* map = nullptr;
    std::vector<Weak<Player>> figures;
};

// Walks, and counts how often it arrived.
struct Walker final : Player {
    explicit Walker(bool own = false) : own_(own) {}
    // Lets a test decide whether the figure passes for the own role, which is treated differently
    // at walls, when hidden and in scenes of names.
    bool isRole() const override { return own_; }
    void moveEndCall() override { ++arrivals; }
    int arrivals = 0;

private:
    bool own_;
};

}  // namespace

TEST_F(Players, WalkToTheirTargetAtTheirSpeed) {
    struct Case {
        const char* name;
        Cell from, to;
        float range, offset;
        double seconds;
        Cell end;
    };
    // Ten cells take one second. An offset of 300 doubles the speed and halves the time. With a
    // range of 3 the walk from 5 to 15 ends at 12, seven cells and 0.7 seconds later. Whoever is
    // near enough stays put, but still arrives.
    const Case cases[] = {
        {"straight", {5, 5}, {15, 5}, 0, 0, 1, {15, 5}},
        {"faster", {5, 5}, {15, 5}, 0, 300, 0.5, {15, 5}},
        {"around the wall", {19, 29}, {21, 29}, 0, 0, 0.39, {21, 29}},
        {"to within three cells", {5, 5}, {15, 5}, 3, 0, 0.7, {12, 5}},
        {"it is there", {5, 5}, {5, 5}, 0, 0, 0, {5, 5}},
        {"near enough", {5, 5}, {7, 5}, 3, 0, 0, {5, 5}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        auto* walker = place<Walker>(record(c.from));
        walker->setMoveSpeedOffset(c.offset);
        ASSERT_TRUE(walker->createPathAndMove(c.to, c.range));
        if (c.seconds > 0) {
            // Looks 0.07 seconds before the expected end and again 0.07 after it, so the arrival
            // is pinned to that span.
            run(c.seconds - 0.07);
            EXPECT_TRUE(walker->isMoving() && walker->arrivals == 0);
            EXPECT_EQ(walker->action(), ActionType::FStateMove);
            run(0.14);
        }
        EXPECT_EQ(walker->arrivals, 1);
        EXPECT_EQ(walker->getGridPos(), c.end);
        EXPECT_EQ(walker->action(), ActionType::FStateStand);
    }
    auto* stuck = place<Walker>();
    // The target is a wall cell, so there is no path. The call says so, and no arrival may be
    // told.
    EXPECT_FALSE(stuck->createPathAndMove({20, 5}));
    EXPECT_EQ(stuck->arrivals, 0);
}

TEST_F(Players, OnlyTheOwnRoleMindsWalls) {
    for (const bool own : {true, false}) {
        auto* walker = place<Walker>(record({17, 5}), own);
        // A straight move without a search for a path. The own role stops at 19, the last cell
        // before the wall, and others go through to 23, because where they walk was decided
        // elsewhere.
        walker->moveToPos({23, 5});
        run(1);
        EXPECT_EQ(walker->getGridPos(), (own ? Cell{19, 5} : Cell{23, 5}));
        EXPECT_EQ(walker->arrivals, 1);
    }
    auto* dead = place<Walker>();
    dead->moveToPos({15, 5});
    // The death breaks off the walk at its start, but its end is still told, once.
    dead->setIsDead(true);
    run(0.1);
    EXPECT_EQ(dead->getGridPos(), (Cell{5, 5}));
    EXPECT_EQ(dead->arrivals, 1);
}

TEST_F(Players, ApplyLooksFromTheHighestKeyAndKeepTheCareersOwnParts) {
    // Stands in for a figure and just notes the keys it is given. Returning true tells the caller
    // that the look was taken.
    struct Order final : BaseObject {
        Order() : BaseObject(ObjectType::MONSTER) { createFigure(35001); }
        const SceneVo* getInfo() const override { return nullptr; }
        bool showAppearance(const Appearance& record) override { return keys.push_back(record.key), true; }
        std::vector<int> keys;
    } order;
    // Given in mixed order, they have to come sorted downwards.
    order.updateShow({{Look::Cloth, 0}, {Look::Transform, 0}, {Look::ChatBubble, 0}, {Look::Weapon, 0}});
    EXPECT_EQ(order.keys, (std::vector<int>{24, 11, 10, 1}));

    const auto part = [](Player& player, int which) {
        // A missing part counts as 0, so that a failed comparison shows a number instead of ending
        // in a null pointer.
        return player.getFigure()->getBodySprite(which) ? player.getFigure()->getBodySprite(which)->id() : 0;
    };
    auto vo = record();
    vo->career = 2;
    vo->animate = {{Look::Weapon, 421}, {Look::Cloth, 221}};
    Player& lady = *place(vo);
    EXPECT_EQ(part(lady, FigureType::FWEAPON), 421);
    EXPECT_EQ(part(lady, FigureType::FCLOTH), 221);
    // Nobody named this part in the record: it comes with the career.
    EXPECT_EQ(part(lady, FigureType::FAUXILIARY), 600);
    // A value of 0 takes off what was worn and brings back the plain parts of the career, not an
    // empty place.
    lady.updateShow({{Look::Weapon, 0}, {Look::Cloth, 0}});
    EXPECT_EQ(part(lady, FigureType::FWEAPON), 400);
    EXPECT_EQ(part(lady, FigureType::FCLOTH), 200);
}

TEST_F(Players, RideAndGetOffInEveryState) {
    // What carries the player: nothing, a pedestal or a real mount.
    enum { None, Pedestal, Mount };
    using Act = std::function<void(Player&)>;
    const auto look = [](int key, int64_t val) -> Act { return [=](Player& p) { p.updateShow({{key, val}}); }; };
    const Act fight = [](Player&p) { p.setFighting(true); }, peace = [](Player&p) { p.setFighting(false); },
              die = [](Player&p) { p.updateHP({0}); }, revive = [](Player&p) { p.relive(); }, walk = [](Player&p) {
                  p.moveToPos({50, 5});
              };
    struct Case {
        const char* name;
        std::vector<Act> acts;
        int rides;
        float body, plate;
        int action;
        bool wings;
    };
    // The acts run in order, and the row tells what is left after the last. Roles of height 60 and
    // 70 sit at 90 and 100 on their mounts, on a pedestal at 60 and on foot at 50. A fight or
    // death swaps the mount for its pedestal; an unknown mount changes nothing; and what is given
    // to the dead is kept until they live again.
    const Case cases[] = {
        {"on foot", {}, None, 50, 175, ActionType::FStateStand, true},
        {"a mount", {look(2, 40001)}, Mount, 90, 190, ActionType::FStateHorseStand, true},
        {"a mount that walks", {look(2, 40001), walk}, Mount, 90, 190, ActionType::FStateHorseMove, true},
        {"a pedestal glides", {look(2, 40020), walk}, Pedestal, 60, 180, ActionType::FStateStand, true},
        {"another mount", {look(2, 40001), look(2, 40002)}, Mount, 100, 200, ActionType::FStateHorseStand, true},
        {"a whole one after a split one", {look(2, 40001), look(2, 40007)}, Mount, 90, 190, ActionType::FStateHorseStand, true},
        {"an unknown one", {look(2, 40001), look(2, 77777)}, Mount, 90, 190, ActionType::FStateHorseStand, true},
        {"off again", {look(2, 40001), look(2, 0)}, None, 50, 175, ActionType::FStateStand, true},
        {"in a fight", {look(2, 40001), fight}, Pedestal, 60, 180, ActionType::FStateStand, false},
        {"off during a fight", {look(2, 40001), fight, look(2, 0)}, None, 50, 175, ActionType::FStateStand, false},
        {"after the fight", {look(2, 40001), fight, peace}, Pedestal, 60, 180, ActionType::FStateStand, true},
        {"dead", {look(2, 40001), die}, Pedestal, 60, 180, ActionType::FStateDeath, false},
        {"alive again", {look(2, 40001), die, revive}, Mount, 90, 190, ActionType::FStateHorseStand, true},
        {"given to the dead", {die, look(2, 40001)}, None, 50, 175, ActionType::FStateDeath, false},
        {"and shown to the living", {die, look(2, 40001), revive}, Mount, 90, 190, ActionType::FStateHorseStand, true},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        auto vo = record();
        vo->animate = {{Look::Wing, 10001}};
        Player& player = *place(vo);
        // A second after each act lets the hop onto a mount or a fall come to its end before the
        // next one.
        for (const Act& act : c.acts) act(player), run(1);
        // The mount is asked first, so the pedestal counts just when no mount is sat on.
        EXPECT_EQ(player.hasSitMountEx() ? Mount : player.hasMountPedestal() ? Pedestal : None, c.rides);
        EXPECT_EQ(player.getFigure()->position(), (Vec2{40, c.body}));
        EXPECT_EQ(plate(player).position().y, c.plate);
        EXPECT_EQ(player.getCurAction(), c.action);
        EXPECT_EQ(player.hasWearWing(), c.wings);
        player.dispose();
    }
}

TEST_F(Players, HopOntoTheirMount) {
    Player& player = *place();
    player.updateShow({{Look::Mount, 40001}});
    // 0.4 seconds is in the middle of the hop: the figure is above 150, although the seat is at
    // 90.
    run(0.4);
    EXPECT_TRUE(player.isRiding());
    EXPECT_EQ(player.getCurAction(), ActionType::FStateRideUp);
    EXPECT_GT(player.getFigure()->position().y, 150);
    player.updateHP({0});  // a death ends the hop
    EXPECT_TRUE(player.isDeath());
    EXPECT_FALSE(player.isRiding());
    // No time has passed since the death, so the height must be that of the pedestal at once and
    // not where the hop was.
    EXPECT_EQ(player.getFigure()->position().y, 60);
}

TEST_F(Players, JumpThroughAChainAndTakeUpWhatCameMeanwhile) {
    auto vo = record({5, 5});
    vo->animate = {{Look::Mount, 40001}, {Look::Wing, 10001}};
    Player& player = *place(vo);
    int ends = 0, closed = 0;
    // Three jumps in one chain, with a single call at the very end.
    player.jumpToPos({{{8, 5}}, {{22, 5}}, {{58, 5}}}, [&] { ++ends; });  // 90, 420 and 1080 pixels
    player.setJumpCloseCallBack([&] { ++closed; });
    // Looks that arrive in the air are held back and put on after landing. Of the two weapons the
    // later one counts, and the wing is taken away for good.
    player.updateShow({{Look::Weapon, 321}, {Look::Title, 33801}});
    player.updateShow({{Look::Weapon, 322}, {Look::Wing, 0}});
    struct Stop {
        double wait;
        Cell cell;
        float height;
    };
    // The waits are added one after another, each just past the end of a jump. Between two jumps
    // the figure is still high up, so it does not come down to the ground or the mount in between.
    for (const Stop& stop : {Stop{0.61, {8, 5}, 190}, Stop{0.84, {22, 5}, 190}}) {
        run(stop.wait);
        EXPECT_EQ(player.getGridPos(), stop.cell);
        EXPECT_NEAR(player.getFigure()->position().y, stop.height, 25);
        EXPECT_TRUE(player.isJumping() && !player.hasSitMountEx() && !player.hasWearWing());
    }
    EXPECT_EQ(player.getCurAction(), ActionType::FStateJump3);  // the long one
    player.moveToPos({50, 5});  // told to walk while it still flies
    run(1.31);
    // Told once for the whole chain, not for each of the three jumps.
    EXPECT_EQ(ends, 1);
    EXPECT_EQ(closed, 1);
    EXPECT_EQ(player.getFigure()->position().y, 90);
    EXPECT_TRUE(player.hasSitMountEx());
    EXPECT_EQ(player.getFigure()->getBodySprite(FigureType::FWEAPON)->id(), 322);
    EXPECT_FALSE(player.hasWing());
    EXPECT_TRUE(player.find("titleEffect"));
    // The order to walk was given in the air and is carried out after landing; the eight cells
    // back from 58 take 0.8 seconds.
    EXPECT_TRUE(player.isMoving());
    run(1);
    EXPECT_EQ(player.getGridPos(), (Cell{50, 5}));

    player.jumpToPos({{{40, 5}}}, [&] { ++ends; });
    run(0.3);
    // Stopped halfway: the player stays where it is and sits on its mount, but the end is not
    // told, so the count remains 1.
    player.jumpStop();
    EXPECT_EQ(player.getCurAction(), ActionType::FStateHorseStand);
    const Vec2 here = player.position();
    run(1);
    EXPECT_EQ(player.position(), here);
    EXPECT_EQ(ends, 1);
    // An empty chain is no jump, and its callback is not called.
    player.jumpToPos({}, [&] { ++ends; });
    EXPECT_EQ(ends, 1);
}

TEST_F(Players, TurnIntoMonstersAndBack) {
    auto vo = record();
    vo->animate = {{Look::Mount, 40001}, {Look::Weapon, 321}};
    Player& player = *place(vo);
    // An attack that is under way puts off the change until it is over.
    player.setFigureState({ActionType::FStateAttack1});
    player.updateTransform(30102);
    EXPECT_EQ(player.getFigure()->figureType(), ObjectType::PLAYER);  // the attack comes first
    run(1);
    const MonsterRow& wolf = *ObjectsConfig::getConfigByBid<MonsterRow>(30102);
    const auto size = SceneObject::sizeOfSet(wolf.resId);
    EXPECT_EQ(player.getFigure()->figureType(), ObjectType::MONSTER);
    EXPECT_EQ(player.getFigure()->getBodySprite(FigureType::FBODY)->id(), wolf.resId);
    EXPECT_EQ(player.getFigure()->getBodySprite(FigureType::FWEAPON), nullptr);
    // As a monster the name stands over the height of that figure's set, no longer over that of a
    // player.
    EXPECT_EQ(plate(player).position().y, size.nameH + 25);
    EXPECT_FALSE(player.hasSitMountEx());
    // Neither may show on the monster. They are meant for the time after.
    player.updateShow({{Look::Weapon, 322}, {Look::Mount, 40002}});  // for later
    EXPECT_FALSE(player.hasSitMountEx());
    EXPECT_EQ(player.getCurAction(), ActionType::FStateStand);
    // The player does not write new looks into the record, so the test does. Turning back dresses
    // it from there.
    mergeAppearances(vo->animate, {{Look::Weapon, 322}, {Look::Mount, 40002}});

    player.updateShow({{Look::Transform, 0}});
    EXPECT_EQ(player.getFigure()->figureType(), ObjectType::PLAYER);
    EXPECT_EQ(player.getFigure()->getBodySprite(FigureType::FWEAPON)->id(), 322);
    // The height of the second mount, so it was not the one from before the change that came back.
    EXPECT_EQ(player.getFigure()->position().y, 100);
    EXPECT_EQ(player.getCurAction(), ActionType::FStateHorseStand);
    EXPECT_TRUE(player.hasSitMountEx());
}

TEST_F(Players, NamesTellWhoIsWho) {
    // The own camp is 1, against which the camps below are compared.
    RoleController::getInstance().roleBaseVo.mode_ex_id = 1;
    struct Case {
        const char* name;
        int scene;
        std::function<void(PlayerVo&)> is;
        const char* shown;
        Color color;
    };
    const Case cases[] = {
        {"another player", SceneMode::normal, [](PlayerVo&) {}, "悟空", WHITE},
        {"a criminal", SceneMode::normal, [](PlayerVo& v) { v.crime = 1; }, "悟空", RED},
        {"an enemy camp", SceneMode::factionbattle, [](PlayerVo& v) { v.mode_ex_type = ModeEx::factionbattle, v.mode_ex_id = 2; }, "悟空",
            RED},
        {"the own camp", SceneMode::factionbattle, [](PlayerVo& v) { v.mode_ex_type = ModeEx::factionbattle, v.mode_ex_id = 1; }, "悟空",
            WHITE},
        {"from another world", SceneMode::normal, [](PlayerVo& v) { v.mode_ex_type = ModeEx::worldserver; }, "悟空", RED},
        {"among servers", SceneMode::serverboss, [](PlayerVo& v) { v.msrv_id = "wk_12"; }, "S12、悟空", WHITE},
        {"in the war of ice and fire", SceneMode::icefire, [](PlayerVo& v) { v.guild_name = "花果山"; }, "神秘人", RED},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        // The kind of scene decides how names are shown, so each case gets a fresh map before its
        // player.
        enter(c.scene);
        auto vo = record();
        c.is(*vo);
        Player& player = *place(vo);
        // The name plate has several texts; the mark of the server and the name itself stand in
        // the first and third.
        EXPECT_EQ(plate(player).nameText(1) + plate(player).nameText(3), c.shown);
        EXPECT_EQ(plate(player).nameColor(3), c.color);
        EXPECT_EQ(vo->name, "悟空");  // whatever is shown
        if (c.scene == SceneMode::icefire) {
            // In this scene nobody may be recognised, and news that comes later must not give the
            // guild or the colour away.
            player.setFactionName("花果山");
            player.setCrime(0);
            EXPECT_FALSE(player.find("factionName"));
            EXPECT_EQ(plate(player).nameColor(3), RED);
        }
    }
    enter(SceneMode::normal);
    Player& player = *place();
    // The colour has to go back to white when the crime is over, not stay red.
    player.setCrime(2);
    player.setCrime(0);
    EXPECT_EQ(plate(player).nameColor(3), WHITE);
}

TEST_F(Players, TheOwnRoleHasAllAgainAfterASceneOfNamesOnly) {
    enter(SceneMode::normal);
    auto vo = record();
    vo->animate = {{Look::Title, 33801}, {Look::Wing, 10001}, {Look::RankTitle, 3}};
    // The plain pointer lives on through the journeys, because the player itself moves from map to
    // map.
    auto* own = place<Walker>(vo, true);
    own->updateVip(4);
    const auto travel = [&](int mode) {
        // Detached before enter() drops the old map, which would otherwise take the player with
        // it.
        auto node = own->detach();
        enter(mode);
        map->addElement(std::move(node));
        own->refreshStatus();
    };
    const auto badges = [&] { return plate(*own).children().size(); };
    travel(SceneMode::threepk);
    EXPECT_TRUE(!own->find("titleEffect") && badges() == 0);
    // Coming alive again puts the looks back on; it must do so for the wing here as well.
    own->updateHP({0});
    own->relive();
    EXPECT_TRUE(own->hasWearWing());
    travel(SceneMode::normal);
    // What the scene of names had hidden was kept and comes back without being sent again.
    EXPECT_TRUE(own->find("titleEffect") && badges() == 2);
}

TEST_F(Players, LabelsStandOverEachOther) {
    enter(SceneMode::worldboss);
    struct Case {
        const char* name;
        std::function<void(PlayerVo&)> is;
        // Heights over the name plate. A label that is not listed must not exist at all.
        std::map<std::string, float> above;
    };
    // Guild and spouse take 25 each. A title stands 50 over what is below it, so over both labels
    // it is at 100, and the mark for the drop comes 20 above that. An unknown title leaves no gap,
    // and the mark moves down to 25.
    const Case cases[] = {
        {"guild", [](PlayerVo& v) { v.guild_name = "花果山"; }, {{"factionName", 25}}},
        {"spouse", [](PlayerVo& v) { v.obj_name = "紫霞"; }, {{"marryName", 25}}},
        {"title",
            [](PlayerVo& v) {
                v.animate = {{Look::Title, 33801}};
            },
            {{"titleEffect", 50}}},
        {"all",
            [](PlayerVo& v) {
                v.guild_name = "花果山", v.obj_name = "紫霞", v.animate = {{Look::Title, 33801}, {Look::DropBelong, 1}};
            },
            {{"factionName", 25}, {"marryName", 50}, {"titleEffect", 100}, {"dropBelong", 120}}},
        {"unknown title",
            [](PlayerVo& v) {
                v.animate = {{Look::Title, 5}, {Look::DropBelong, 1}};
            },
            {{"dropBelong", 25}}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        auto vo = record();
        c.is(*vo);
        Player& player = *place(vo);
        for (const char* label : {"factionName", "marryName", "titleEffect", "dropBelong"}) {
            SCOPED_TRACE(label);
            const Node* node = player.find(label);
            ASSERT_EQ(node != nullptr, c.above.contains(label));
            if (!node) continue;
            // Measured from the name plate, whose own height depends on the figure.
            EXPECT_EQ(node->position().y - plate(player).position().y, c.above.at(label));
        }
    }
}

TEST_F(Players, AProtectTitleLiesOverTheOther) {
    auto vo = record();
    vo->animate = {{Look::Title, 33801}};
    enter(SceneMode::worldboss);
    Player& player = *place(vo);
    // The text is the second child of the title. With no title there is nothing to look at and the
    // helper gives null.
    const auto shown = [&] { return player.find("titleEffect") ? player.find("titleEffect")->children().at(1).get() : nullptr; };
    const auto text = [&] {
        auto* label = dynamic_cast<Label*>(shown());
        return label ? label->text() : "";
    };
    // Type 2 is the protecting title: it covers the ordinary one until it is set to 0.
    player.updateTitleName({.val = 33802, .type = 2});
    EXPECT_EQ(text(), "战场新兵");
    player.updateTitleName({.val = 33802});
    // Ordinary titles may change beneath it. The last of them is remembered and shows when the
    // cover goes.
    player.updateTitleName({.val = 33801});
    EXPECT_EQ(text(), "战场新兵");
    player.updateTitleName({.val = 0, .type = 2});
    EXPECT_EQ(text(), "联赛王者");
}

TEST_F(Players, AreHiddenAsTheSettingsSay) {
    struct Case {
        int hides;
        bool ally, body, full;
    };
    // Type 0 hides nothing and type 1 the body and title of everyone. Type 2 leaves allies their
    // title but no body, and others the body without a title. Type 3 hides just those who are no
    // allies.
    const Case cases[] = {{0, true, true, true}, {0, false, true, true}, {1, true, false, false}, {1, false, false, false},
        {2, true, false, true}, {2, false, true, false}, {3, true, true, true}, {3, false, false, false}};
    enter(SceneMode::worldboss);
    for (const Case& c : cases) {
        SCOPED_TRACE(testing::Message() << "type " << c.hides << (c.ally ? ", an ally" : ", no ally"));
        auto vo = record();
        vo->animate = {{Look::Title, 33801}};
        // The mate is the ally here; 0 fits nobody, as the ids start at 1.
        relations.mate = c.ally ? vo->id : 0;
        // Set before the player is made, so that it has to come into view already hidden.
        EntityManager::getInstance().updatePlayerHide(c.hides);
        Player& player = *place(vo);
        EXPECT_EQ(player.getFigureVisible(), c.body);
        EXPECT_EQ(player.find("titleEffect") != nullptr, c.full);
        // Whatever is hidden, one can still see by the name that somebody stands there.
        EXPECT_TRUE(plate(player).isShown());

        EntityManager::getInstance().updatePlayerHide(0);
        // A figure that is already there takes up a new setting with this call.
        player.updateHideState();
        EXPECT_TRUE(player.getFigureVisible() && player.find("titleEffect"));
    }
}

TEST_F(Players, CarryBuffsAndTheirStates) {
    auto vo = record();
    // Both come with the record, as for a player who already carries them when it comes into view.
    vo->buff_bids = {999900};
    vo->slave_status = {{BuffStatus::FBuffStatusFreeze, 1}};
    Player& player = *place(vo);
    BuffController& buffs = BuffController::getInstance();
    EXPECT_EQ(player.getBuffStatus(BuffStatus::FBuffStatusFreeze), 1);
    ASSERT_TRUE(buffs.getBuffEffect(player.id, player.srv_id));
    EXPECT_TRUE(buffs.getBuffEffect(player.id, player.srv_id)->getBuffInfo(999900));
    player.updateShow({{Look::Mount, 40001}});
    run(1);
    // The effect has to rise with the rider, to the 60 of that mount's row.
    EXPECT_EQ(buffs.getBuffEffect(player.id, player.srv_id)->position().y, 60);
    // The 60000 milliseconds of the table are over, and the buff must have gone by itself.
    run(61);
    EXPECT_FALSE(buffs.getBuffEffect(player.id, player.srv_id)->getBuffInfo(999900));

    map->showSelected(&player);
    player.setBuffStatus(BuffStatus::FBuffStatusDisappear, 1);
    // Who disappears also stops being the selected target, or one could go on aiming at it.
    EXPECT_FALSE(player.isVisible() || map->getSelected());
    player.setBuffStatus(BuffStatus::FBuffStatusDisappear, 0);
    EXPECT_TRUE(player.isVisible());
    auto* own = place<Walker>(record(), true);
    own->setBuffStatus(BuffStatus::FBuffStatusDisappear, 1);
    EXPECT_TRUE(own->isVisible());
    // The own role must still be seen by its player, so it is drawn at half opacity, 128 of 255,
    // instead of being hidden.
    EXPECT_EQ(own->getFigure()->opacity(), 128);

    player.dispose();
    // The buffs are kept by id outside the player, so they have to be removed with it. The ids
    // come from the record, since the player is gone.
    EXPECT_FALSE(buffs.getBuffEffect(vo->id, vo->srv_id));
}

TEST_F(Players, DieOnceAndLiveAgain) {
    Player& player = *place();
    player.setBuffStatus(BuffStatus::FBuffStatusSleep, 1);
    player.moveToPos({15, 5});
    // Zero life alone is no death when the message says so.
    player.updateHP({.value = 0, .isNotDead = true});
    EXPECT_FALSE(player.isDeath());
    player.updateHP({0});
    run(0.5);
    EXPECT_TRUE(player.isDeath());
    EXPECT_EQ(player.getGridPos(), (Cell{5, 5}));  // the dead don't walk on
    // The dead do not get up because some other part asks for another action.
    player.setFigureState({ActionType::FStateStand});
    EXPECT_EQ(player.getCurAction(), ActionType::FStateDeath);

    player.setIsDead(true);
    // Life that arrives after the death changes nothing; just relive() brings it back, then to the
    // full 100.
    player.updateHP({50});
    EXPECT_EQ(player.getCurHp(), 0);
    player.relive();
    EXPECT_FALSE(player.isDead());
    EXPECT_EQ(player.getCurHp(), 100);
    EXPECT_EQ(player.getCurAction(), ActionType::FStateStand);
    // States such as sleep do not outlast the death.
    EXPECT_EQ(player.getBuffStatus(BuffStatus::FBuffStatusSleep), 0);

    auto vo = record();
    // In the record this marks the dead. Mount and wing must then wait until the player is alive.
    vo->status = 2;
    vo->animate = {{Look::Mount, 40001}, {Look::Wing, 10001}};
    Player& found = *place(vo);  // dead when it comes into view
    EXPECT_EQ(found.getCurAction(), ActionType::FStateDeath);
    EXPECT_FALSE(found.hasSitMountEx() || found.hasWearWing());
    found.relive();
    EXPECT_TRUE(found.hasSitMountEx() && found.hasWearWing());
}

TEST_F(Players, SprintAndTellItsEnd) {
    Player& player = *place();
    int ends = 0;
    // The position is checked inside the call, because the end may not be told before the target
    // is reached.
    player.sprintToGridPos({15, 5}, [&] {
        ++ends;
        EXPECT_EQ(player.getGridPos(), (Cell{15, 5}));
    });
    run(0.05);
    EXPECT_TRUE(player.isDoingAttack() && !ends);
    run(1);
    EXPECT_EQ(ends, 1);
    EXPECT_EQ(player.getCurAction(), ActionType::FStateStand);
    // The cell is part of the wall, so the sprint can't get there and its end is never told.
    player.sprintToGridPos({20, 5}, [&] { ++ends; });  // into the wall
    run(1);
    EXPECT_EQ(ends, 1);
}

TEST_F(Players, MayVanishInTheMiddleOfAnything) {
    using Act = std::function<void(Player&)>;
    // Each of the nine leaves something unfinished that may still refer to the player: a path, a
    // chain of jumps, a delayed look, a callback, an effect or the target of somebody else.
    const std::pair<const char*, Act> acts[] = {
        {"a walk",
            [](Player& p) {
                p.createPathAndMove({15, 5});
            }},
        {"a jump",
            [](Player& p) {
                p.jumpToPos({{{15, 5}}, {{25, 5}}}, [&p] { p.stand(); });
            }},
        {"a ride",
            [](Player& p) {
                p.updateShow({{Look::Mount, 40001}});
            }},
        {"a transformation", [](Player& p) { p.setFigureState({ActionType::FStateAttack1}), p.updateTransform(30102); }},
        {"a sprint",
            [](Player& p) {
                p.sprintToGridPos({15, 5}, [&p] { p.stand(); });
            }},
        {"a hit", [](Player& p) { p.hurt(); }},
        {"its buffs", [](Player& p) { BuffController::getInstance().addBuff({.bid = 999900, .end_time = Clock::time() + 1}, p); }},
        {"going offline", [](Player& p) { p.setBuffStatus(BuffStatus::FBuffStatusOffHangUp, 1); }},
        {"the attack of another", [this](Player& p) { place()->setAttackEnemy(&p); }},
    };
    for (const auto& [name, act] : acts)
        for (const double when : {0.0, 0.05, 0.5}) {
            SCOPED_TRACE(testing::Message() << name << " after " << when);
            Player& player = *place();
            act(player);
            run(when);
            player.dispose();
            // The time after the end matters most: whatever was still waiting comes due now and
            // must not touch the lost player.
            run(2);
        }
    // And from within its own calls.
    auto* player = place();
    // Here the player removes itself while its own jump is still calling, so nothing in the jump
    // may use it after the call.
    player->jumpToPos({{{8, 5}}}, [=] { player->dispose(); });
    player->setFigureState({ActionType::FStateAttack1});
    run(2);
    for (const Weak<Player>& figure : figures)
        if (figure) figure->playAttack(ActionType::FStateAttack1, 1000);  // at whom it had
    run(1);
}
