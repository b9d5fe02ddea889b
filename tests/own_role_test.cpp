// The own role: its moves and what the server learns of them, what it collects, picks up and follows, and its death.
#include "core/figure/Drop.h"
#include "core/figure/Elem.h"
#include "core/message/Message.h"
#include "core/pop/UIManager.h"
#include "core/skill/ShowProgress.h"
#include "ctrl/start/LoginController.h"
#include "engine/host/Sound.h"
#include "tests/SceneWorld.h"

using namespace GameConfig;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Whether the role may leave its place, as a wedding or a guild war decides.
struct Neighbours : Relations, CampService, RideService {
    // Two of the bases have a `provide()` of their own, so each call has to name its base.
    Neighbours() { CampService::provide(), RideService::provide(); }
    // Cuts x down to 60 and leaves y alone: a target of {80, 30} becomes {60, 30}. Tests in the
    // normal mode reach columns 80 and 90, so the limit must only take effect in a mode such as
    // `factionbattle`.
    Cell moveLimit(Cell cell) const override { return {std::min(cell.x, 60), cell.y}; }
    int curFlagSeq() const override { return 0; }
    void c12602() override { rides += "up "; }
    void c12603() override { rides += "down "; }
    std::string rides;
};

// Plays the dungeon state from one number: type 0 means outside any dungeon, and a positive value
// is both "inside" and the kind of dungeon.
struct Dungeon : DungeonService {
    Dungeon() { provide(); }
    bool isInDungeon() const override { return type > 0; }
    int getCurDungeonType() const override { return type; }
    int reliveCd() const override { return 9; }
    bool enterAuto() const override { return false; }
    int type = 0;
};

struct OwnRole : SceneWorld {
    Neighbours neighbours;

    // `progress()` searches the children of this layer, so it has to exist before a test collects
    // anything.
    OwnRole() { Stage::scene()->make<MainUI>()->initMainUI = true; }

    // Asking for the requests also takes them away, so each call returns only the cells reported
    // since the previous one. A test that wants to ignore earlier reports calls `requests` or
    // `forget()` first.
    std::vector<Cell> reports() {
        std::vector<Cell> cells;
        for (const auto& report : requests<msg::c10306>()) cells.push_back({report.x(), report.y()});
        return cells;
    }
    // Returns the first bar that is still alive, or null. A finished bar may still hang among the
    // children, which is why being there is not enough.
    static ShowProgress* progress() {
        for (const auto& child : GetMainUI()->children())
            if (auto* bar = dynamic_cast<ShowProgress*>(child.get()); bar && bar->isAlive()) return bar;
        return nullptr;
    }
    // A gap of blocked cells over the whole height, `from` to `to`.
    void gap(int from, int to) {
        // Both ends are included: `gap(40, 45)` blocks six columns, so 39 and 46 are the nearest
        // free ones. The tests call this before `enter()`.
        for (int x = from; x <= to; ++x)
            for (int y = 0; y < kHeight; ++y) blocked.insert({x, y});
    }
};

}  // namespace

// --- What allows a move

TEST_F(OwnRole, MovesOnlyWhenItMay) {
    // `before` runs after the role has entered at {50, 30} and before the move is asked for. An
    // `end` of {50, 30} therefore means that the move was refused.
    struct Case {
        const char* name;
        std::function<void()> before;
        Cell target, end;
    };
    // The wall covers columns 40 to 45, so a role coming from column 50 towards 42 stops at 46. A
    // target outside the map is pulled to the nearest edge row, 59 or 0, and the smallest int must
    // survive that arithmetic as well.
    const Case cases[] = {
        {"free", [] {}, {60, 30}, {60, 30}},
        {"silenced", [] { role().setBuffStatus(BuffStatus::FBuffStatusSilence, 1); }, {60, 30}, {60, 30}},
        {"frozen", [] { role().setBuffStatus(BuffStatus::FBuffStatusFreeze, 1); }, {60, 30}, {50, 30}},
        {"taunted", [] { role().setBuffStatus(BuffStatus::FBuffStatusTaunt, 1); }, {60, 30}, {50, 30}},
        {"dead", [] { role().setIsDead(true); }, {60, 30}, {50, 30}},
        {"offline", [] { LoginController::getInstance().setOffline(true); }, {60, 30}, {50, 30}},
        {"in a wedding", [this] { neighbours.free = false; }, {60, 30}, {50, 30}},
        {"held back before a battle", [] { scene().sceneMode = SceneMode::factionbattle; }, {80, 30}, {60, 30}},
        {"onto a wall: before it", [] {}, {42, 30}, {46, 30}},
        {"off the map: to its edge", [] {}, {50, 70}, {50, 59}},
        {"where no map reaches: the same", [] {}, {50, std::numeric_limits<int>::min()}, {50, 0}},
    };
    gap(40, 45);
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        enter();
        c.before();
        role().targetMove({.pos = c.target});
        run(4);
        EXPECT_EQ(role().getGridPos(), c.end);
        // A refused move must also stay silent: there are reports exactly when the role has left
        // its starting cell.
        EXPECT_EQ(reports().empty(), c.end == (Cell{50, 30}));
        // These states belong to objects that outlive the round, so they are put back by hand.
        // Otherwise one case could block the moves of the next.
        neighbours.free = true;
        LoginController::getInstance().setOffline(false);
        for (const int status : {BuffStatus::FBuffStatusFreeze, BuffStatus::FBuffStatusTaunt, BuffStatus::FBuffStatusSilence})
            role().setBuffStatus(status, 0);
        role().setIsDead(false);
    }
}

TEST_F(OwnRole, GoesOnWhenItsAttackHasEnded) {
    enter();
    // The attack takes a second, and the move asked for meanwhile is kept, not dropped. The role
    // stands still at first and walks its five cells once the attack is over.
    role().playAttack(ActionType::FStateAttack1, 1000);
    role().targetMove({.pos = {55, 30}});
    EXPECT_FALSE(role().isMoving());
    run(4);
    EXPECT_EQ(role().getGridPos(), (Cell{55, 30}));

    // The same again, but the role dies while the move to column 60 is waiting. Death has to
    // discard it: when the attack of the new life ends, the role must still be at column 55.
    role().playAttack(ActionType::FStateAttack1, 1000);
    role().targetMove({.pos = {60, 30}});
    role().updateHP({.value = 0});
    role().relive(500);
    role().playAttack(ActionType::FStateAttack1, 1000);
    run(4);
    EXPECT_EQ(role().getGridPos(), (Cell{55, 30})) << "not in its next life";
}

// --- What the server learns

TEST_F(OwnRole, ReportsItsCellEveryThirdOfASecondAndWhereItStops) {
    enter();
    role().targetMove({.pos = {61, 30}});  // eleven cells, at ten a second
    run(2);
    // At ten cells a second the role has covered 3.3, 6.7 and 10 cells after each third of a
    // second, which gives columns 53, 56 and 60. It stops at 61 after 1.1 seconds, between two
    // regular reports, so that cell is sent separately.
    EXPECT_THAT(reports(), ElementsAre(Cell{53, 30}, Cell{56, 30}, Cell{60, 30}, Cell{61, 30}));
    // The last cell is already known to the server, so standing still must not send it again.
    role().stand();
    run(1);
    EXPECT_THAT(reports(), IsEmpty());

    role().targetMove({.pos = {70, 30}});
    // Half a second falls between the reports at one and two thirds, so the role has moved on
    // since the last one. Entering another map has to drop that pending cell.
    run(0.5);
    const Cell left = role().getGridPos();
    requests<msg::c10306>();
    enter({10, 10});
    EXPECT_THAT(reports(), IsEmpty()) << "the cell " << left.x << " of the former map means nothing on the next one";
    run(1);
    EXPECT_THAT(reports(), IsEmpty());
}

TEST_F(OwnRole, NoticesOnItsWayThatItHasLeftASafeArea) {
    enter();
    // Set by hand, with no message from the server behind it. The role can only correct it by
    // checking the cells it walks through.
    role().safeState = true;  // as if it had begun in one
    role().targetMove({.pos = {60, 30}});
    run(1);
    EXPECT_FALSE(role().safeState);
}

TEST_F(OwnRole, ShowsItsLabelsAgainAfterAMapThatHidesThem) {
    // The name is set once, before both maps. The label missing from the `threepk` map must
    // therefore be built again from the stored data when the next map is entered.
    own().roleBaseVo.obj_name = "紫霞";
    enter({50, 30}, SceneMode::threepk);
    EXPECT_FALSE(role().find("marryName"));
    enter();
    EXPECT_TRUE(role().find("marryName"));
}

// --- Jumps

TEST_F(OwnRole, CrossesGapsOverTheJumpPoints) {
    // `announced` is the number of points in the first jump message, with 0 for no jump at all.
    // `end` is where the role stands afterwards.
    struct Case {
        const char* name;
        const char* table;
        const char* places;
        Cell target;
        int announced;
        Cell end;
    };
    // `elemBid` links point 1 to point 2, while 2 names no successor. The case "back again" swaps
    // their places and expects the same crossing, so a link has to work in both directions.
    constexpr const char* kPair =
        R"({"1": {"bid": 1, "type": 7, "resId": 8510, "elemBid": 2, "jumpAttr": [17, 0.5, 100]}, "2": {"bid": 2, "type": 7, "resId": 8510}})";
    constexpr const char* kChain =
        R"({"1": {"bid": 1, "type": 7, "resId": 8510, "elemBid": 2}, "2": {"bid": 2, "type": 7, "resId": 8510, "elemBid": 3},
                                       "3": {"bid": 3, "type": 7, "resId": 8510}})";
    // Each point leads to the other and both lie on the near side of the gap. The search has to
    // notice that it has been there already, or it would never end.
    constexpr const char* kCircle =
        R"({"1": {"bid": 1, "type": 7, "resId": 8510, "elemBid": 2}, "2": {"bid": 2, "type": 7, "resId": 8510, "elemBid": 1}})";
    // The pair lies at columns 38 and 48, either side of the blocked columns 40 to 46. {50, 32} is
    // close enough to 48 to be landed on directly, while {58, 30} is reached by walking ten more
    // cells. Without a usable link the role does not even set out from {20, 30}.
    const Case cases[] = {
        {"lands on a target near the point", kPair, R"([{"aId": 1, "bid": 1, "x": 38, "y": 30}, {"aId": 2, "bid": 2, "x": 48, "y": 30}])",
            {50, 32}, 2, {50, 32}},
        {"walks on from the point", kPair, R"([{"aId": 1, "bid": 1, "x": 38, "y": 30}, {"aId": 2, "bid": 2, "x": 48, "y": 30}])", {58, 30},
            2, {58, 30}},
        {"back again", kPair, R"([{"aId": 1, "bid": 2, "x": 38, "y": 30}, {"aId": 2, "bid": 1, "x": 48, "y": 30}])", {58, 30}, 2, {58, 30}},
        {"over an island", kChain,
            R"([{"aId": 1, "bid": 1, "x": 38, "y": 30}, {"aId": 2, "bid": 2, "x": 43, "y": 30}, {"aId": 3, "bid": 3, "x": 48, "y": 30}])",
            {58, 30}, 3, {58, 30}},
        {"a circle that leads nowhere", kCircle, R"([{"aId": 1, "bid": 1, "x": 38, "y": 30}, {"aId": 2, "bid": 2, "x": 30, "y": 20}])",
            {58, 30}, 0, {20, 30}},
        {"no points", "{}", "[]", {58, 30}, 0, {20, 30}},
    };
    gap(40, 46);
    // The middle point of the chain stands here. Were the cell still blocked, the role would have
    // to land on a wall.
    blocked.erase({43, 30});  // the island
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        table("elem", c.table);
        elems = c.places;
        enter({20, 30});
        place(
            "s10302 { elems { id: 101 bid: 1 type: 7 x: 38 y: 30 } elems { id: 102 bid: 2 type: 7 x: 48 y: 30 } elems { id: 103 bid: 3 "
            "type: 7 x: 48 y: 30 } }");
        // Counts the calls, so that a jump on the way can neither fire the callback early nor a
        // second time. With no way to the target it must not be called at all.
        int ends = 0;
        role().targetMove({.pos = c.target, .endCallBack = [&] { ++ends; }});
        run(8);
        EXPECT_EQ(role().getGridPos(), c.end);
        EXPECT_EQ(ends, c.announced ? 1 : 0);
        // The whole chain is announced at once: crossing the island gives one path with three
        // points, not one message for each jump.
        const auto jumps = requests<msg::c10351>();
        EXPECT_EQ(jumps.empty() ? 0 : jumps[0].jump_path_size(), c.announced);
        for (const Cell cell : reports()) EXPECT_TRUE(GetMap()->isCanMove(cell)) << "reported over the gap: " << cell.x;
    }
}

TEST_F(OwnRole, StandsWhereTheServerPutsItWhateverItDoes) {
    enter();
    // Each way of moving is broken off by each of the two messages, four rounds in all. Only the
    // first starts from the entry cell; the later ones start from {40, 20}, where the server has
    // put the role.
    const std::pair<const char*, std::function<void()>> ways[] = {
        {"walk",
            [] {
                role().targetMove({.pos = {80, 30}});
            }},
        {"jump",
            [] {
                role().jumpToPos({{{70, 30}}, {{90, 30}}});
            }},
    };
    for (const auto& [name, begin] : ways)
        for (const char* word : {"s10307 { x: 40 y: 20 }", "s10308 { type: 1 target_id: 1 target_srv_id: 's_1' x: 40 y: 20 }"}) {
            SCOPED_TRACE(std::string(name) + word);
            begin();
            // Long enough to be under way and too short to arrive: the walk from column 50 to 80
            // takes three seconds.
            run(0.5);
            push(word);
            run(2);
            EXPECT_EQ(role().getGridPos(), (Cell{40, 20}));
            EXPECT_FALSE(role().isMoving() || role().isJumping());
            // {40, 0} is a point in the role's own space, not a cell: the same argument is used in
            // another test where the role stands at column 75.
            EXPECT_NEAR(role().toScreen({40, 0}).x, Stage::center().x, 1) << "the view has come along";
        }
}

TEST_F(OwnRole, MakesNoStepsWhereTheServerHasPutIt) {
    int steps = 0;
    Sound::listen([&](Sound::Kind, const std::string& name) { steps += name.starts_with("role_move"); });
    enter();
    role().targetMove({.pos = {80, 30}});
    run(2);
    EXPECT_GE(steps, 3);
    push("s10307 { x: 40 y: 20 }");
    // Steps and reports made before the server's message are discarded, so whatever is counted
    // from here on comes from a walk that should have ended.
    steps = 0;
    forget();
    run(2);
    EXPECT_EQ(steps, 0);
    EXPECT_THAT(reports(), IsEmpty()) << "the server knows the place";
    // The listener holds a reference to the local `steps`, so it has to be removed before the test
    // returns.
    Sound::listen({});
}

TEST_F(OwnRole, FallsWhereItsJumpsEndWhenItDiesInTheAir) {
    gap(55, 73);
    enter();
    // The first landing, column 65, lies inside the blocked columns 55 to 73 and only the last
    // one, 75, is free. A role that dies after half a second must fall at 75, or it would revive
    // on a cell it cannot leave.
    role().jumpToPos({{{65, 30}}, {{75, 30}}});
    run(0.5);
    role().updateHP({.value = 0});
    run(2);
    EXPECT_EQ(role().getGridPos(), (Cell{75, 30}));
    EXPECT_NEAR(role().toScreen({40, 0}).x, Stage::center().x, 1);
    role().relive(500);
    role().targetMove({.pos = {78, 30}});
    run(2);
    EXPECT_EQ(role().getGridPos(), (Cell{78, 30}));
}

TEST_F(OwnRole, WalksWhereAChainIsInterruptedByARoad) {
    // From 2 a road leads to 3: 3 needs no jump of its own, and the way goes on from there.
    table("elem", R"({"1": {"bid": 1, "type": 7, "resId": 8510, "elemBid": 2}, "2": {"bid": 2, "type": 7, "resId": 8510, "elemBid": 3},
                      "3": {"bid": 3, "type": 7, "resId": 8510, "elemBid": 4}, "4": {"bid": 4, "type": 7, "resId": 8510}})");
    // The way from column 15: walk to 18, jump the first gap to 26, walk to 50, jump the second
    // gap to 58, and walk on to 90. The target and its callback have to survive both jumps and the
    // road between them.
    elems =
        R"([{"aId": 1, "bid": 1, "x": 18, "y": 30}, {"aId": 2, "bid": 2, "x": 26, "y": 30}, {"aId": 3, "bid": 3, "x": 50, "y": 30}, {"aId": 4, "bid": 4, "x": 58, "y": 30}])";
    gap(20, 24);
    gap(52, 56);
    enter({15, 30});
    bool arrived = false;
    role().targetMove({.pos = {90, 30}, .endCallBack = [&] { arrived = true; }});
    run(15);
    EXPECT_EQ(role().getGridPos(), (Cell{90, 30}));
    EXPECT_TRUE(arrived);
}

TEST_F(OwnRole, JumpsWhereTheJoystickPointsOverAGap) {
    // `rocketMove` is given the address of a field of this object, so the joystick has to outlive
    // the moves.
    Joystick joystick;
    table("elem", R"({"1": {"bid": 1, "type": 7, "resId": 8510, "elemBid": 2}, "2": {"bid": 2, "type": 7, "resId": 8510}})");
    elems = R"([{"aId": 1, "bid": 1, "x": 38, "y": 30}, {"aId": 2, "bid": 2, "x": 48, "y": 31}])";
    gap(40, 46);
    // Column 39 is the last free one before the gap. Pointing right, or up and right, takes the
    // role over to {48, 31}; pointing down must not trigger the jump, though the role stands just
    // as near to the point.
    for (const auto& [direction, end] :
        std::map<int, Cell>{{ActionDir::FDirRight, {48, 31}}, {ActionDir::FDirUpAndRight, {48, 31}}, {ActionDir::FDirDown, {39, 30}}}) {
        SCOPED_TRACE(direction);
        // The joystick is shared by all rounds. It is released while the map is entered, so that
        // the old direction cannot steer the role there, and its record is emptied.
        joystick.held = false;
        joystick.resumed.clear();
        enter({35, 30});
        joystick.held = true;
        joystick.direction = direction;
        joystick.end = {39, 30};
        role().rocketMove(&joystick.end);
        run(3);
        EXPECT_EQ(role().getGridPos(), end);
        // After landing the joystick is asked to take over again, exactly once and in the
        // direction held. Without a jump there is nothing to resume.
        EXPECT_EQ(joystick.resumed, end.x > 40 ? std::vector{direction} : std::vector<int>{});
    }
}

TEST_F(OwnRole, IsSteeredOnFromWhereItLands) {
    Joystick joystick;
    table("elem", R"({"1": {"bid": 1, "type": 7, "resId": 8510, "elemBid": 2}, "2": {"bid": 2, "type": 7, "resId": 8510}})");
    elems = R"([{"aId": 1, "bid": 1, "x": 38, "y": 30}, {"aId": 2, "bid": 2, "x": 48, "y": 30}])";
    gap(40, 46);
    enter({35, 30});
    role().targetMove({.pos = {80, 30}});
    run(0.5);
    // The three cells to the jump point take 0.3 seconds, so the role should be in the air now. If
    // it is not, the rest of the test proves nothing, hence an assertion that ends it.
    ASSERT_TRUE(role().isJumping());
    joystick.held = true;
    joystick.direction = ActionDir::FDirUp;
    run(2);
    EXPECT_THAT(joystick.resumed, ElementsAre(ActionDir::FDirUp));
    EXPECT_EQ(role().getGridPos(), (Cell{48, 30})) << "the rest of the way is forgotten";
}

// --- Swipes

TEST_F(OwnRole, MountsAndDismountsBySwipes) {
    // `end` is the offset of the swipe in pixels, with up as positive y. `gesture` is whether the
    // swipe is taken as one at all, `asked` what is requested because of it; the two can differ.
    struct Case {
        const char* name;
        Vec2 end;
        int mount;
        bool rides, gesture;
        const char* asked;
    };
    // The limit lies between 99 and 100 pixels. A swipe that is long enough counts as a gesture
    // even where there is nothing to ask for: without a mount, when already on foot, or to the
    // side.
    const Case cases[] = {
        {"short", {0, 99}, 1, false, false, ""},
        {"up", {0, 100}, 1, false, true, "up "},
        {"up without a mount", {0, 150}, 0, false, true, ""},
        {"down on foot", {0, -150}, 1, false, true, ""},
        {"down from the mount", {0, -150}, 1, true, true, "down "},
        {"aside", {150, 0}, 1, true, true, ""},
    };
    table("mount",
        R"({"mountData": {"40001": {"bid": 40001, "rideType": 2, "resId": 21001, "isSplit": 0, "height": 390, "roleHeight": 60}}})");
    enter();
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        neighbours.rides.clear();
        own().mountBid = c.mount;
        // The value 0 puts the role on foot. The riding state is set directly in each round,
        // because the requests recorded here get no answer that would change it.
        role().updateMount({.val = c.rides ? 40001 : 0, .notAnim = true});
        EXPECT_EQ(role().upDownMount({600, 300}, Vec2{600, 300} + c.end), c.gesture);
        EXPECT_EQ(neighbours.rides, c.asked);
    }
}

// --- Collecting

TEST_F(OwnRole, CollectsWithABarAndLetsTheServerConfirm) {
    Battle battle;
    battle.running = true;
    table("elem", R"({"1": {"bid": 1, "type": 3, "resId": 8530, "time": 2000, "clear": 1}})");
    enter();
    place("s10318 { elems { id: 5 bid: 1 type: 3 x: 51 y: 30 } }");
    // The element is one column away, so the request goes out at once, without any time passing.
    role().moveToElement(registry().getElemById(5));
    EXPECT_EQ(requests<msg::c10320>().size(), 1u);
    role().startCollect({.id = 6});
    EXPECT_EQ(requests<msg::c10320>().size(), 0u) << "one at a time";
    push("s10320 { code: 1 id: 5 }");
    EXPECT_TRUE(progress() && role().isCollect());
    // A little more than the 2000 milliseconds in the table, so the bar has run out and the end of
    // the use has been sent. No c10345 may go out, as that would cancel the collection.
    run(2.2);
    EXPECT_FALSE(progress());
    EXPECT_EQ(requests<msg::c10321>().size(), 1u);
    EXPECT_EQ(requests<msg::c10345>().size(), 0u);
    EXPECT_TRUE(role().isCollect()) << "until the server confirms it";
    push("s10321 { code: 1 id: 5 }");
    EXPECT_FALSE(role().isCollect());
    EXPECT_TRUE(registry().getElemById(5)->collectState);
    EXPECT_THAT(battle.collected, ElementsAre(1));
}

TEST_F(OwnRole, StaysWithWhatIsTappedNearIt) {
    enter();
    place("s10318 { elems { id: 5 bid: 20024 type: 3 x: 54 y: 30 } }");
    Pathfinding::getInstance().start({.x = 90, .y = 30});
    // The role has walked about three cells and is at column 53, next to the element at 54. It is
    // still on its way to 90 when the tap comes.
    run(0.3);
    role().moveToElement(registry().getElemById(5));
    const Cell here = role().getGridPos();
    run(4);
    EXPECT_EQ(role().getGridPos(), here) << "neither slides on nor takes its walk up again";
    EXPECT_EQ(requests<msg::c10320>().size(), 1u);

    // The end of one use is not confirmed yet: the next one is refused, but not for long.
    role().stopCollect();
    scene().c10321(5, 2, {});
    role().startCollect({.id = 6, .time = 2000});
    EXPECT_FALSE(role().isCollect());
    push("s10321 { code: 1 id: 5 }");
    role().startCollect({.id = 6, .time = 2000});
    // The single request is that of the last call. The refused one before the confirmation must
    // not have sent anything.
    EXPECT_EQ(requests<msg::c10320>().size(), 1u);
}

TEST_F(OwnRole, GoesToTheOneThatIsNamedOrStaysWithItsFirstChoice) {
    auto& way = Pathfinding::getInstance();
    enter();
    // All three are fifteen columns or rows from {50, 30}, so none is plainly the nearest and a
    // wrong choice cannot hide behind the distance.
    place(
        "s10318 { elems { id: 5 bid: 20024 type: 3 x: 35 y: 30 } elems { id: 6 bid: 20024 type: 3 x: 65 y: 30 } elems { id: 7 bid: 20024 "
        "type: 3 x: 50 y: 45 } }");
    // Zero names no element and gives the cell {-1, -1}. It is tried six times, because a role
    // that changed its mind on the way might still arrive in time now and then.
    for (const int64_t named : {6, 5, 7, 0, 0, 0, 0, 0, 0}) {
        SCOPED_TRACE(named);
        role().stopCollect();
        role().placeAt({50, 30});
        forget();
        const Cell cell = named ? registry().getElemById(named)->getGridPos() : Cell{-1, -1};
        way.start({.type = ObjectType::ELEM, .bid = 20024, .x = cell.x, .y = cell.y});
        run(1.7);  // as long as the way to any of them
        const auto asked = requests<msg::c10320>();
        ASSERT_EQ(asked.size(), 1u);
        EXPECT_TRUE(!named || asked[0].id() == named) << asked[0].id();
    }
}

TEST_F(OwnRole, LeavesACollectionThatIsRefusedBrokenOffOrForgotten) {
    enter();
    role().startCollect({.id = 5, .time = 2000});
    push("s10320 { code: 0 id: 5 }");
    EXPECT_FALSE(role().isCollect());

    // With `callServer` set, breaking the collection off is also reported to the server, which the
    // single c10345 below shows.
    role().startCollect({.id = 6, .time = 2000, .callServer = true});
    push("s10320 { code: 1 id: 6 }");
    forget();
    role().targetMove({.pos = {55, 30}});
    EXPECT_FALSE(role().isCollect() || progress());
    EXPECT_EQ(requests<msg::c10345>().size(), 1u);

    // The answer comes after the player has gone on: nothing begins any more.
    run(1);
    role().startCollect({.id = 7, .time = 2000});
    role().stopCollect();
    push("s10320 { code: 1 id: 7 }");
    EXPECT_FALSE(progress());

    // Without an answer the next request may go out after ten seconds, and has ten seconds of its own.
    role().startCollect({.id = 8, .time = 2000});
    run(6);
    role().stopCollect();
    role().startCollect({.id = 9, .time = 2000});
    run(6);
    EXPECT_TRUE(role().isCollect());
    run(4.2);
    EXPECT_FALSE(role().isCollect());
}

TEST_F(OwnRole, TakesWhatItWalksOver) {
    struct Case {
        const char* name;
        Vec2 from;
        size_t asked;
    };
    // The reach lies between 60 and 70 pixels. The farther place comes first, since the nearer one
    // already uses up the request.
    const Case cases[] = {{"70 pixels", {70, 0}, 0}, {"60 pixels", {0, -60}, 1}};
    enter({20, 30});
    place("s10318 { elems { id: 5 bid: 20024 type: 6 x: 51 y: 30 } }");
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        forget();
        role().setPosition(MapPoint::getPixelPoint({51, 30}) + c.from);
        run(0.6);
        EXPECT_EQ(requests<msg::c10320>().size(), c.asked);
    }

    place("s10325 { drop { id: 9 x: 20 y: 20 item { id: 1 bid: 22000 } } }");
    // The drop lies at {20, 20}. Two columns and two rows away is too far, two columns and one row
    // is near enough. Standing right on it afterwards sends nothing, because the request is still
    // open.
    for (const auto& [cell, asked] : std::vector<std::pair<Cell, size_t>>{{{18, 18}, 0}, {{18, 19}, 1}, {{20, 20}, 0}}) {
        SCOPED_TRACE(fmt::format("a drop from {} {}", cell.x, cell.y));
        role().setPosition(MapPoint::getPixelPoint(cell));
        run(0.6);
        EXPECT_EQ(requests<msg::c10326>().size(), asked) << "asked for once";
    }
    push("s10326 { code: 0 msg: '背包已满' id: 9 item_id: 1 }");
    run(0.6);
    EXPECT_EQ(requests<msg::c10326>().size(), 1u) << "and again after a refusal";
    // The drop has the same id 9 as the one before. What was asked for on the former map has to be
    // forgotten, or this one would never be picked up.
    enter({20, 20});
    place("s10325 { drop { id: 9 x: 20 y: 20 item { id: 1 bid: 22000 } } }");
    run(0.6);
    EXPECT_EQ(requests<msg::c10326>().size(), 1u) << "another one of the next map";
}

TEST_F(OwnRole, TellsTheAnswersToTwoQuickCollectionsApart) {
    // The answer to the first collection arrives when the second has already been requested.
    // Whether it is a yes or a no, it must neither open the bar nor end the second one, so answers
    // are matched by id.
    for (const char* first : {"s10320 { code: 1 id: 5 }", "s10320 { code: 0 id: 5 }"}) {
        SCOPED_TRACE(first);
        enter();
        role().startCollect({.id = 5, .time = 2000, .callServer = true});
        role().stopCollect();
        role().startCollect({.id = 6, .time = 2000, .callServer = true});
        push(first);
        EXPECT_FALSE(progress());
        push("s10320 { code: 1 id: 6 }");
        EXPECT_TRUE(progress());
        // Breaking off the first collection may have sent a cancellation too. It is discarded
        // here, so that the one counted below belongs to the second.
        forget();
        role().targetMove({.pos = {55, 30}});
        const auto cancelled = requests<msg::c10345>();
        ASSERT_EQ(cancelled.size(), 1u);
        EXPECT_EQ(cancelled[0].id(), 6);
    }
}

TEST_F(OwnRole, IsNotHeldUpByWhatItTakesOnItsWay) {
    Joystick joystick;
    joystick.end = {70, 30};
    // Both ways of moving are tried, steered by the joystick and sent to a target. In each the
    // role has to pick up the element at column 56 and still reach 70.
    for (const bool steered : {true, false}) {
        SCOPED_TRACE(steered);
        joystick.held = steered;
        enter();
        place("s10318 { elems { id: 5 bid: 20024 type: 6 x: 56 y: 30 } }");
        if (steered) role().rocketMove(&joystick.end);
        else role().targetMove({.pos = joystick.end});
        run(1);
        EXPECT_EQ(requests<msg::c10320>().size(), 1u);
        push("s10320 { code: 1 id: 5 } s10319 { elem_del_ids: 5 }");
        run(2);
        EXPECT_EQ(role().getGridPos(), joystick.end);
    }
}

TEST_F(OwnRole, PassesAPortalOnceWhileTheJoystickIsHeld) {
    Joystick joystick;
    enter();
    place("s10318 { elems { id: 5 bid: 10001 type: 1 x: 60 y: 30 } }");
    joystick.held = true;
    joystick.end = {70, 30};
    role().rocketMove(&joystick.end);
    run(3);
    EXPECT_EQ(requests<msg::c10320>().size(), 1u);
    EXPECT_FALSE(role().isMoving());
    joystick.held = false;
    // Moving again after the joystick is released lifts the block. Earlier requests have been
    // taken out by the check above, so the one counted below is new.
    role().targetMove({.pos = {60, 30}});  // the server did not let it pass: it tries again
    run(1);
    EXPECT_EQ(requests<msg::c10320>().size(), 1u);
}

// --- Fights

TEST_F(OwnRole, RunsAfterItsEnemyUntilTheSkillReaches) {
    Skills skills;
    enter();
    place("s10310 { mon { id: 4 bid: 30001 x: 70 y: 30 hp: 9 hp_max: 9 mspd: 300 } }");
    Monster* enemy = registry().getMonsterById(4);
    role().followAttack(*enemy, {.bid = 71001, .distance = 6});
    run(0.5);
    EXPECT_TRUE(role().isFollowAttacking());
    // The enemy changes its place while the role is about five cells on its way. The role has to
    // turn towards the new cell; going on to the old one would leave it fifteen rows away, far
    // beyond the skill's six.
    push("s10312 { mon_aid: 4 x: 70 y: 45 }");
    run(4);
    EXPECT_THAT(skills.used, ElementsAre(71001));
    EXPECT_FALSE(role().isFollowAttacking());
    EXPECT_LE(MapPoint::getDistance(role().getGridPos(), {70, 45}), 6);

    // Near enough already.
    role().followAttack(*enemy, {.bid = 71002, .distance = 9});
    run(0.2);
    EXPECT_THAT(skills.used, ElementsAre(71001, 71002));

    // It vanishes on the way.
    push("s10308 { type: 2 target_id: 4 x: 20 y: 30 }");
    role().followAttack(*enemy, {.bid = 71003, .distance = 6});
    run(0.3);
    // The monster is taken out of the world, so `enemy` must not be used from here on. The role
    // has to notice by itself that its target is gone, and stop without striking.
    push("s10311 { mon_aid: 4 }");
    run(6);
    EXPECT_FALSE(role().isFollowAttacking());
    EXPECT_EQ(skills.used.size(), 2u);
}

TEST_F(OwnRole, NoLongerFollowsOnceSomethingHasHeldItUp) {
    Skills skills;
    const std::pair<const char*, std::function<void()>> ends[] = {
        {"put back", [this] { push("s10307 { x: 40 y: 30 }"); }},
        {"slain and revived", [] { role().updateHP({.value = 0}), role().relive(500); }},
        {"a use of something", [] { scene().c10320(5, 2); }},
        {"the enemy out of reach",
            [this] {
                // Blocks all eight cells around the enemy at {70, 30}. No way leads to it any
                // more, so the pursuit ends and `followAttack` returns false when it is tried
                // again.
                push(
                    "s10340 { map_id: 77 type: 1 list { x: 69 y: 30 } list { x: 71 y: 30 } list { x: 70 y: 29 } list { x: 70 y: 31 }"
                    " list { x: 69 y: 29 } list { x: 71 y: 29 } list { x: 69 y: 31 } list { x: 71 y: 31 } }");
            }},
    };
    for (const auto& [name, end] : ends) {
        SCOPED_TRACE(name);
        enter();
        place("s10310 { mon { id: 4 bid: 30001 x: 70 y: 30 hp: 9 hp_max: 9 mspd: 300 } }");
        Monster& enemy = *registry().getMonsterById(4);
        EXPECT_TRUE(role().followAttack(enemy, {.bid = 71001, .distance = 3}));
        run(0.5);
        end();
        run(4);
        EXPECT_FALSE(role().isFollowAttacking());
        skills.used.clear();
        const bool isFree = GetMap()->isCanMove({69, 30});
        // An interrupted pursuit must not keep a new one from starting. Where the enemy can be
        // reached, the longest way is from column 40 to within three cells of 70, about 2.7 of the
        // four seconds allowed.
        EXPECT_EQ(role().followAttack(enemy, {.bid = 71001, .distance = 3}), isFree);
        run(4);
        EXPECT_EQ(skills.used.size(), isFree ? 1u : 0u);
    }
}

TEST_F(OwnRole, StrikesAfterAJumpToItsEnemy) {
    Skills skills;
    table("elem", R"({"1": {"bid": 1, "type": 7, "resId": 8510, "elemBid": 2}, "2": {"bid": 2, "type": 7, "resId": 8510}})");
    elems = R"([{"aId": 1, "bid": 1, "x": 38, "y": 30}, {"aId": 2, "bid": 2, "x": 48, "y": 30}])";
    gap(40, 46);
    enter({20, 30});
    // The enemy stands beyond the gap, two columns and two rows from the landing point {48, 30}.
    // That is within the skill's reach, so the pursuit has to be completed after the jump.
    place("s10310 { mon { id: 4 bid: 30001 x: 50 y: 32 hp: 9 hp_max: 9 mspd: 300 } }");
    role().followAttack(*registry().getMonsterById(4), {.bid = 71001, .distance = 3});
    run(6);
    EXPECT_THAT(skills.used, ElementsAre(71001));
    EXPECT_FALSE(role().isFollowAttacking());
}

TEST_F(OwnRole, LeavesItsEnemyWhereTheJoystickPointsAway) {
    Joystick joystick;
    Skills skills;
    enter();
    place("s10310 { mon { id: 4 bid: 30001 x: 70 y: 30 hp: 9 hp_max: 9 mspd: 300 } }");
    role().followAttack(*registry().getMonsterById(4), {.bid = 71001, .distance = 6});
    run(0.2);
    joystick.held = true;
    joystick.end = {30, 30};
    role().rocketMove(&joystick.end);
    // An enemy that moves makes a pursuing role turn towards it. Here the joystick has ended the
    // pursuit, so the message must not draw the role back.
    push("s10312 { mon_aid: 4 x: 70 y: 45 }");
    run(4);
    EXPECT_EQ(role().getGridPos(), joystick.end);
    EXPECT_THAT(skills.used, IsEmpty());
}

TEST_F(OwnRole, PlaysTheSkillsThatWerePressedDuringAnAttack) {
    Skills skills;
    enter();
    // Starts an attack and closes it at once, without letting time pass. Each call is one chance
    // for the queue to play its next skill.
    const auto attackEnds = [] {
        role().playAttack(ActionType::FStateAttack1, 1000);
        role().attackClose();
    };
    for (const int skill : {1, 2, 3}) EXPECT_TRUE(role().pushSkillToQueue(skill));
    EXPECT_FALSE(role().pushSkillToQueue(4) || role().pushSkillToQueue(1)) << "three are enough";
    attackEnds();
    EXPECT_TRUE(role().pushSkillToQueue(2)) << "the queued one goes to the end";
    EXPECT_FALSE(role().pushSkillToQueue(0));
    role().setNextAttackSkill(9);
    EXPECT_FALSE(role().pushSkillToQueue(9));
    // The queue now holds 3 and 2, with 9 set to come before them. The first three calls play 9, 3
    // and 2; the fourth finds nothing and leaves the role standing.
    for (int i = 0; i < 4; ++i) attackEnds();
    EXPECT_THAT(skills.used, ElementsAre(1, 9, 3, 2));
    EXPECT_EQ(role().action(), ActionType::FStateStand);
    skills.works = false;
    role().pushSkillToQueue(5);
    attackEnds();
    EXPECT_EQ(role().action(), ActionType::FStateStand) << "it could not be used";
}

// In each round the role dies in another kind of scene. Its own battle has to be stopped once
// every time, while the window appears only in some of them.
TEST_F(OwnRole, OpensTheRevivalWindowWhereNoOtherOneComes) {
    struct Case {
        const char* name;
        int mode, dungeon;
        bool opens;
    };
    const Case cases[] = {
        {"on the road", SceneMode::normal, 0, false},
        {"in a guild war", SceneMode::factionbattle, 0, true},
        {"in a trial", SceneMode::dungeon, DungeonType::trial, true},
        {"in a ring dungeon", SceneMode::dungeon, DungeonType::ring, false},
    };
    const std::string module = UIManager::moduleOf(497);
    Battle battle;
    battle.running = true;
    Dungeon dungeon;
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        dungeon.type = c.dungeon;
        enter({50, 30}, c.mode);
        role().maxHp = 100;
        // Brings the role back after the death of the previous round, so that the fatal blow below
        // is a real change from alive to dead.
        role().relive(100);
        battle.stops = 0;
        role().updateHP({.value = 0});
        EXPECT_TRUE(role().isDeath());
        EXPECT_EQ(battle.stops, 1);
        EXPECT_EQ(UIManager::getRunningUILayer(module) != nullptr, c.opens);
        // Closed by hand, so that a window opened in this round is not taken for one of the next.
        UIManager::closeRunningUILayer(module);
        run(0.1);
    }
    // No battle of the role's own is running now, but the dungeon's is. Exactly one start is
    // expected, so the revivals in the loop above must not have started any.
    battle.running = false;
    battle.dungeon = true;
    role().relive(100);
    run(1.1);
    EXPECT_THAT(battle.started, ElementsAre(HangUpType::Attack)) << "the dungeon's battle goes on";
    EXPECT_FALSE(role().isDeath());
}
