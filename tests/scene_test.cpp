// The running scene: its map, its messages, and who may fight whom.
#include <gmock/gmock.h>

#include "core/Controller.h"
#include "core/Opening.h"
#include "core/config/GameConfig.h"
#include "core/config/ObjectsConfig.h"
#include "core/figure/Elem.h"
#include "core/figure/Monster.h"
#include "core/figure/Role.h"
#include "core/message/Message.h"
#include "core/patch/ServerInfo.h"
#include "core/pop/GuideManager.h"
#include "core/pop/MainUI.h"
#include "core/scene/EntityManager.h"
#include "core/scene/Pathfinding.h"
#include "core/scene/Services.h"
#include "core/system/App.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/world/HangUpController.h"
#include "ctrl/world/PrisonController.h"
#include "ctrl/world/SceneController.h"
#include "engine/base/Clock.h"
#include "login.pb.h"
#include "practice/RoleRecord.h"
#include "practice/world/Land.h"
#include "role.pb.h"
#include "scene.pb.h"
#include "scenes/MainScene.h"
#include "skill.pb.h"
#include "tests/Game.h"
#include "tests/Neighbours.h"

using namespace GameConfig;
using testing::ElementsAre;

namespace {

constexpr int kField = 90001, kTwin = 90002, kYard = 90003;  // the twin has the field's picture; the yard is smaller than the screen

// Rows of a grid: open, with a mark at some cells.
std::string grid(int width, int height, const std::vector<Cell>& marked, char mark) {
    // For a width of 3, a height of 2 and one mark at {1, 0} this gives [".#.","..."]. Marks in
    // rows outside the grid are skipped, but the column is not checked, so it must be less than
    // the width.
    std::string rows;
    for (int y = 0; y < height; ++y) {
        std::string row(width, '.');
        for (Cell cell : marked)
            if (cell.y == y) row[cell.x] = mark;
        rows += (y ? ",\"" : "\"") + row + "\"";
    }
    return "[" + rows + "]";
}

// The fixture delivers messages straight to the client's handlers, without a server in between, so
// that tests can choose any order. Its own enter, tap and player hide those of Game, which is why
// the tests at the end that do use the server write Game:: before them.
struct RunningScene : testing::Test, Game {
    // The map files must be there before a scene asks for them. The role's number and server are
    // set to the same 7 and s1 that roleArrives sends; by them the client tells its own role from
    // other players.
    RunningScene() {
        const std::vector<Cell> wall{{30, 20}, {30, 21}, {30, 22}}, safe{{10, 10}, {11, 10}};
        map(kField, "field", SceneMode::normalHangUp, 100, 60, wall, safe);
        map(kTwin, "field", SceneMode::normalboss, 100, 60, {}, {});
        map(kYard, "yard", SceneMode::dungeon, 20, 10, {}, {});
        RoleController::getInstance().setRoleInfo(7, "s1");
    }
    void map(int id, const char* image, int type, int width, int height, const std::vector<Cell>& blocked, const std::vector<Cell>& safe) {
        // A cell is 30 by 30 pixels, so the field of 100 by 60 cells measures 3000 by 1800.
        // Without any safe cell the file gets an empty list instead of a grid of dots.
        const std::string text = fmt::format(
            R"({{"Image": "{}", "name": "{}", "type": {}, "pixelW": {}, "pixelH": {}, "grids": {}, "safeGrids": {}}})", image, id, type,
            width * 30, height * 30, grid(width, height, blocked, '#'), safe.empty() ? "[]" : grid(width, height, safe, '+'));
        write(fmt::format("map/map/{}.json", id), text);
    }

    // Only opens the scene: without a role and a map the loading window is still up afterwards,
    // and one test builds on that.
    void open() {
        App::EnterScene("MainScene");
        run(0.3);
    }
    // The control belongs to what covers all the rest of the scene.
    static bool inFront(const char* control) {
        // The last child is drawn over the others, so a control found there is not covered by
        // another layer. The layout has to be brought up to date before the look.
        Stage::layOut();
        return Stage::scene()->children().back()->find(control);
    }
    // Sends the message that makes the role known. Tests send it a second time to act as a
    // reconnection, which must not make a second figure.
    static void roleArrives(int lev = 100) {
        msg::s10208 role;
        role.mutable_base()->set_rid(7);
        role.mutable_base()->set_srv_id("s1");
        role.mutable_base()->set_name("悟空");
        role.mutable_base()->set_career(1);
        role.mutable_base()->set_lev(lev);
        role.mutable_info()->set_hp(100);
        role.mutable_info()->set_hp_max(100);
        role.mutable_info()->set_mspd(300);
        EventManager::deliver(role);
    }
    static void enter(int mapId, Cell cell = {50, 30}) {
        msg::s10300 scene;
        scene.set_bid(mapId);
        scene.set_x(cell.x);
        scene.set_y(cell.y);
        scene.set_dir(4);
        EventManager::deliver(scene);
    }
    // Goes the usual way in: the scene, the role, the map and then its people. The loading window
    // has to be gone after 1.5 seconds, or taps would land on it.
    void start(int mapId = kField, Cell cell = {50, 30}) {
        open();
        roleArrives();
        enter(mapId, cell);
        EventManager::deliver(msg::s10302());
        run(1.5);
        EXPECT_FALSE(GetMainScene()->isLoading());
    }
    void monster(int64_t id, Cell cell, int bid = 30001) {
        msg::s10301 message;
        auto* data = message.add_mons();
        data->set_id(id);
        data->set_bid(bid);
        data->set_x(cell.x);
        data->set_y(cell.y);
        data->set_hp(10);
        data->set_hp_max(10);
        EventManager::deliver(message);
        run(0.2);
    }
    // The level is the same 100 as the role's, and the career is another one, so that no rule
    // about levels gets in the way unless a test changes it.
    static msg::SceneRole other(int64_t rid, Cell cell, int lev = 100) {
        msg::SceneRole data;
        data.set_rid(rid);
        data.set_srv_id("s1");
        data.set_name("八戒");
        data.set_career(2);
        data.set_lev(lev);
        data.set_x(cell.x);
        data.set_y(cell.y);
        data.set_hp(10);
        data.set_hp_max(10);
        data.set_mspd(300);
        return data;
    }
    // Returns what the registry holds after the message, which may be null: a player with the
    // role's own number gets no such figure. The registry owns the figure, and the pointer is of
    // no use once the player has left.
    Player* player(int64_t rid, Cell cell, int lev = 100) {
        msg::s10303 message;
        *message.add_roles() = other(rid, cell, lev);
        EventManager::deliver(message);
        run(0.2);
        return EntityManager::getInstance().getPlayerById(rid, "s1");
    }
    // On the figure's body, or on the ground of a cell, as the player sees it.
    static Vec2 seen(Vec2 point) {
        // First from the map to the screen, then away from the middle by the camera's scale. A tap
        // computed without the second step would miss by more the farther the point is from the
        // middle.
        const Vec2 middle = Stage::center(), at = GetMap()->toParent()(point);
        return middle + (at - middle) * GameMap::cameraScale();
    }
    // Begin and end fall on the same point with no time between them, so it counts as a tap and
    // not as a drag.
    void tap(Vec2 screen) {
        Stage::touch(Touch::Begin, screen);
        Stage::touch(Touch::End, screen);
    }
    SceneController& scene() { return SceneController::getInstance(); }
};

}  // namespace

// --- Who may attack whom

TEST_F(RunningScene, OfAllRulesThatForbidAFightTheFirstOneDecides) {
    // Each row changes a peaceful pair of equal level and names the answer. Many rows break or
    // lift several rules at once, such as a criminal who is in the team, and so they fix which
    // rule is asked first.
    start();
    Relations relations;
    Player* they = player(9, {52, 30});
    ASSERT_TRUE(they);
    RoleBaseVo& me = RoleController::getInstance().roleBaseVo;
    // Copies, because the rows change the real data in place and the loop needs the untouched
    // state again.
    const auto plainMe = me;
    const auto plainThey = *they->vo();
    constexpr int allowed = 0, silent = -1;
    using Change = std::function<void(RoleBaseVo&, PlayerVo&)>;
    const struct {
        const char* what;
        // Zero means that the attack is allowed, a positive number picks the text that explains
        // the refusal, and -1 is a refusal without any text.
        int answer;  // or the number of the text
        Change change;
    } rules[] = {
        {"peace", 7, [](auto&, auto&) {}},
        {"a fight", allowed, [](auto& m, auto&) { m.mode = RoleMode::Fight; }},
        {"a criminal, in peace", allowed, [](auto&, auto& t) { t.crime = 1; }},
        {"the team, in peace", 11, [&](auto&, auto& t) { relations.mate = 9, t.crime = 1; }},
        {"the team, in a fight", 5, [&](auto& m, auto&) { relations.mate = 9, m.mode = RoleMode::Fight; }},
        {"the partner before the team", 12, [&](auto& m, auto&) { relations.mate = relations.partner = 9, m.mode = RoleMode::Fight; }},
        {"the team, when all may be fought", allowed, [&](auto& m, auto&) { relations.mate = 9, m.mode = RoleMode::Team; }},
        {"the guild", 6, [](auto& m, auto& t) { m.mode = RoleMode::Fight, m.gid = t.guild_id = 3, m.gsrv_id = t.guild_srv_id = "s1"; }},
        {"a guild of that number on another server", allowed,
            [](auto& m, auto& t) { m.mode = RoleMode::Fight, m.gid = t.guild_id = 3, m.gsrv_id = "s1", t.guild_srv_id = "s2"; }},
        {"too far apart in level", 8, [](auto& m, auto&) { m.lev = 300, m.mode = RoleMode::Fight; }},
        {"as far, where levels don't count", allowed,
            [&](auto& m, auto&) { m.lev = 300, m.mode = RoleMode::Fight, scene().sceneMode = SceneMode::factionbattle; }},
        {"too low oneself", 1, [](auto& m, auto& t) { m.lev = 60, t.lev = 60; }},
        {"too low they", 2, [](auto&, auto& t) { t.lev = 60, t.crime = 1; }},
        {"too low, but from another world", allowed, [](auto&, auto& t) { t.lev = 60, t.mode_ex_type = ModeEx::worldserver; }},
        {"one camp", 4, [](auto& m, auto& t) { m.mode_ex_type = t.mode_ex_type = ModeEx::territory, m.mode_ex_id = t.mode_ex_id = 1; }},
        {"fixed camps: the others, even of the team", allowed,
            [&](auto& m, auto& t) { relations.mate = 9, m.mode_ex_type = t.mode_ex_type = 5, m.mode_ex_id = 1; }},
        {"fixed camps: one side, whatever the kind", 4,
            [](auto& m, auto& t) { m.mode_ex_type = 5, t.mode_ex_type = 6, m.mode_ex_id = t.mode_ex_id = 3; }},
        {"in a safe area", 3,
            [&](auto&, auto& t) {
                // The crime alone would allow the attack, so the refusal can only come from the
                // place: {10, 10} is one of the two safe cells of the field.
                t.crime = 1, they->setPosition(MapPoint::getPixelPoint({10, 10}));
            }},
        {"in a safe area, but in the other world", allowed,
            [&](auto& m, auto&) {
                // The same cell as before, but now the role belongs to another world, and the safe
                // area no longer protects anyone from it.
                m.mode_ex_type = ModeEx::worldserver, they->setPosition(MapPoint::getPixelPoint({10, 10}));
            }},
        {"a peaceful map", 9, [&](auto& m, auto&) { m.mode = RoleMode::Fight, scene().sceneBid = 99901; }},
        {"while a guild is protected", silent, [&](auto&, auto& t) { t.crime = 1, scene().sceneMode = SceneMode::factionprotect; }},
        {"whom nobody sees", silent, [&](auto&, auto& t) { t.crime = 1, they->setBuffStatus(BuffStatus::FBuffStatusDisappear, 1); }},
        {"at seven in the morning", 10, [&](auto& m, auto&) { m.mode = RoleMode::Fight, Clock::advance(15 * 3600 + 59 * 60); }},
        {"at eight", allowed, [&](auto& m, auto&) { m.mode = RoleMode::Fight, Clock::advance(60); }},
    };
    // All that a row may change is set back before the next one, except the clock. The last two
    // rows therefore belong together and must keep their order: 15 hours 59 minutes are added
    // first and one more minute after that, which just passes the hour.
    for (const auto& rule : rules) {
        SCOPED_TRACE(rule.what);
        me = plainMe;
        *they->vo() = plainThey;
        relations.mate = relations.partner = 0;
        scene().sceneMode = SceneMode::normalHangUp;
        scene().sceneBid = kField;
        they->setPosition(MapPoint::getPixelPoint({52, 30}));
        they->setBuffStatus(BuffStatus::FBuffStatusDisappear, 0);
        rule.change(me, *they->vo());
        // A mark that no rule would show. If it is still the last message afterwards, then nothing
        // was said, which is how the silent refusals and the allowed attacks are checked.
        Message::showMsg("-");
        EXPECT_EQ(scene().canPK(they, true), rule.answer == allowed);
        EXPECT_EQ(Message::last(), rule.answer > 0 ? Language::get("cannotAttack", rule.answer) : "-");
    }
    // Without a target there is nobody whom a rule could protect, so the answer is yes.
    EXPECT_TRUE(scene().canPK(nullptr, true));
}

TEST_F(RunningScene, WhoAttackedMayBeAttackedBackForAWhile) {
    start();
    Player* they = player(9, {52, 30});
    msg::s10352 attack;
    attack.set_srv_id("s1");
    // Seven attacks, of which the list keeps the newest five, the latest first. So 1 and 2 fall
    // out, and 9 stands there twice, because a repeated attacker is not merged with the earlier
    // entry.
    for (int64_t rid : {1, 2, 9, 4, 5, 6, 9}) {
        attack.set_rid(rid);
        EventManager::deliver(attack);
    }
    std::vector<int64_t> listed;
    for (const auto& attacker : scene().counterAtkList) listed.push_back(attacker.rid);
    EXPECT_THAT(listed, ElementsAre(9, 6, 5, 4, 9));
    // Both are at peace, so only the list allows the attack. It still does after 599 seconds and
    // no longer after 601.
    Clock::advance(599);
    EXPECT_TRUE(scene().canPK(they));
    Clock::advance(2);
    EXPECT_FALSE(scene().canPK(they));
}

TEST_F(RunningScene, TheRoleGoesAndStrikesBack) {
    start();
    Battle battle;
    battle.running = true;  // it leaves the selection alone
    // Far, far and in the middle of a stroke, near, and where the role stands itself.
    for (const auto& [cell, strikes] : {std::pair(Cell{70, 30}, false), {{70, 30}, true}, {{52, 30}, false}, {{50, 30}, false}}) {
        // The role goes back to its place, the selection is cleared and the count starts at zero,
        // so that a later case cannot pass on what an earlier one left behind.
        GetRole()->placeAt({50, 30});
        if (strikes) GetRole()->playAttack(ActionType::FStateAttack1, 1000);
        GetMap()->showSelected(nullptr);
        battle.attacks = 0;
        Player* they = player(9, cell);
        msg::s10352 attack;
        attack.set_rid(9);
        attack.set_srv_id("s1");
        EventManager::deliver(attack);
        // The answer tells where the attacker stands. From {50, 30} to {70, 30} it is 20 cells, so
        // the role must walk at least 14 of them to come within the 6 that are checked below, and
        // must then attack exactly once.
        msg::s10353 answer;
        answer.set_rid(9);
        answer.set_srv_id("s1");
        answer.set_pos_x(cell.x);
        answer.set_pos_y(cell.y);
        EventManager::deliver(answer);
        run(3);
        EXPECT_EQ(GetMap()->getSelected(), they) << cell.x;
        EXPECT_EQ(battle.attacks, 1) << cell.x;
        EXPECT_LE(MapPoint::getDistance(GetRole()->getGridPos(), cell), 6) << cell.x;
    }
}

// --- Entering maps

TEST_F(RunningScene, TheNewestSceneWinsWhateverItHasToWaitFor) {
    std::vector<std::pair<int, int>> modes;
    EventManager::on(*this, EVENT_SCENE_MODE_CHANGE, [&](const SceneModeChange& change) {
        modes.push_back({change.lastMode, change.mode});
    });
    // The controller is fetched first so that it exists when the messages come, although there is
    // no scene yet to show a map.
    SceneController::getInstance();
    enter(kYard);  // before there is a main scene
    enter(kField, {10, 10});
    open();
    EXPECT_EQ(GetMainScene()->getMapID(), kField);
    EXPECT_TRUE(GetMainScene()->isInited());
    enter(kTwin, {20, 20});  // and before anybody knows the role
    EXPECT_FALSE(GetRole());
    // The role has not arrived yet, but its number is known. A figure made here would stand beside
    // the real one later.
    EXPECT_FALSE(player(7, {5, 5})) << "the own role is no other player";
    roleArrives();
    ASSERT_TRUE(GetRole());
    EXPECT_EQ(GetRole()->getGridPos(), (Cell{20, 20}));
    EXPECT_TRUE(GetRole()->isBelow(*GetMap()));
    roleArrives();  // as after a reconnection
    EXPECT_EQ(EntityManager::getInstance().getPlayers().size(), 1);
    // The yard left no trace: it was replaced before a scene could open it. The first change
    // therefore starts from -1 and goes straight to the field's mode.
    EXPECT_THAT(modes, ElementsAre(std::pair(-1, SceneMode::normalHangUp), std::pair(SceneMode::normalHangUp, SceneMode::normalboss)));
}

TEST_F(RunningScene, MapsOfOnePictureShareTheirNodeAndNothingElse) {
    start(kField);
    // A weak pointer, so that the test can see both whether the node is kept and, at the end,
    // whether it is really gone.
    Weak<GameMap> map = GetMap();
    EXPECT_TRUE(map->isSafeArea({10, 10}));
    // The field has the columns 0 to 99 and the rows 0 to 59. Cells just past these edges must
    // give a plain no instead of a read beyond the grid.
    EXPECT_FALSE(map->isSafeArea({12, 10}) || map->isSafeArea({-1, 0}) || map->isSafeArea({100, 0}) || map->isSafeArea({0, 60}));

    msg::s10340 change;
    change.set_map_id(kField);
    change.set_type(MapGridType::Collide);
    // The first two are opposite corners of the grid, the other three lie outside and must be
    // dropped. For the last one, row times width would no longer fit into an int, so the check has
    // to come before any such product.
    for (Cell cell : {Cell{0, 0}, Cell{99, 59}, Cell{-1, 5}, Cell{100, 5}, Cell{5, 1 << 30}}) {
        change.add_list()->set_x(cell.x);
        change.mutable_list()->rbegin()->set_y(cell.y);
    }
    EventManager::deliver(change);
    EXPECT_FALSE(map->isCanMove({0, 0}) || map->isCanMove({99, 59}));
    EXPECT_TRUE(map->isCanMove({1, 0}) && map->isCanMove({0, 5}));
    // The same cells once more, but for the twin. While the field is open this must not touch its
    // grid, so the corner stays blocked.
    change.set_map_id(kTwin);  // another map's
    change.set_type(MapGridType::SAFE);
    EventManager::deliver(change);
    EXPECT_FALSE(map->isCanMove({0, 0}));

    enter(kTwin);
    // Both maps use the same picture, so the node stays, while the type, the safe cells and the
    // wall must all be the twin's. A grid left over from the field would show in the next checks.
    EXPECT_EQ(GetMap(), map.get());
    EXPECT_EQ(GetMainScene()->getMapType(), SceneMode::normalboss);
    EXPECT_FALSE(map->isSafeArea({10, 10}));
    EXPECT_TRUE(map->isCanMove({30, 20}));
    // Coming back loads the grid afresh: the corner that a message had blocked is open again, and
    // the wall is back.
    enter(kField);  // as the file has it
    EXPECT_TRUE(map->isCanMove({0, 0}));
    EXPECT_FALSE(map->isCanMove({30, 20}));
    enter(kYard);
    // The yard has another picture, so the old node goes. The role must have been moved to the new
    // one before that, or it would vanish with its map.
    EXPECT_FALSE(map);
    EXPECT_TRUE(GetRole()->isBelow(*GetMap()));
}

TEST_F(RunningScene, AnUnknownMapChangesNothingAndThePlayerIsTold) {
    start(kField, {40, 20});
    const auto born = RoleController::getInstance().getBornInfo();
    // There is no file for this map. The controller must find that out before it takes over the
    // number or the birthplace, or the client would believe itself in a place it never reached.
    enter(77777, {1, 1});
    EXPECT_EQ(scene().sceneBid, kField);
    EXPECT_EQ(RoleController::getInstance().getBornInfo().bornX, born.bornX);
    EXPECT_EQ(Message::last(), "前方云雾封路，暂时无法前往！");
    // The cell is drawn back to the nearest one in the yard of 20 by 10 cells: -5 becomes 0 and
    // 4000 becomes 9.
    enter(kYard, {-5, 4000});  // beyond its edge
    EXPECT_EQ(GetRole()->getGridPos(), (Cell{0, 9}));

    Session::restart();  // as the first map, where there is no way back
    open();
    enter(77777);
    run(0.5);
    EXPECT_TRUE(inFront("ButtonOnlyYes"));
}

TEST_F(RunningScene, ALostConnectionIsToldOverTheLoadingWindow) {
    open();
    // The check makes sure that there is a loading window to be covered. Without it the test would
    // pass without showing anything.
    ASSERT_TRUE(GetMainScene()->isLoading());
    LoginController::getInstance().openRoleOffline();
    EXPECT_TRUE(inFront("ButtonReLogin"));
}

TEST_F(RunningScene, OpeningRequestsGoOutOnceAndInTheirOrder) {
    static std::vector<std::string> calls;  // the places keep what they were told
    // The places outlive a single test, so they are defined once, and what they write to has to be
    // static as well. The first four letters of a name are enough to tell them apart.
    static const bool defined = [] {
        for (const char* place : {"SetController.c10920", "EmailController.c10800", "RoleController.c11341", "FactionController.initData",
                 "SpecialNoticeManager.init"})
            Opening::define(place, [place] { calls.push_back(std::string(place).substr(0, 4)); });
        return true;
    }();
    ASSERT_TRUE(defined);
    calls.clear();
    open();
    // This is not the order of the definitions above, so it must come from the opening itself.
    EXPECT_THAT(calls, ElementsAre("Spec", "Role", "Emai", "SetC"));
    // These three calls together add just one Spec and one Fact. What has been sent is not sent
    // again, and the second arrival of the role adds nothing.
    GetMainScene()->initControllers();  // as after a reconnection
    roleArrives();
    roleArrives();
    EXPECT_THAT(calls, ElementsAre("Spec", "Role", "Emai", "SetC", "Spec", "Fact"));

    // Lost before the answers were there: all once more, later only what may have changed.
    calls.clear();
    GetMainScene()->connectionLost();
    // The first call after the loss repeats the three requests, since their answers may never have
    // come. The second one repeats only the role's.
    GetMainScene()->reconnectRequest();
    GetMainScene()->reconnectRequest();
    EXPECT_THAT(calls, ElementsAre("Role", "Emai", "SetC", "Role"));
}

// --- The camera

TEST_F(RunningScene, TheMapNeverShowsPastItsEdges) {
    // The middle of cell {50, 30} is at 50 * 30 + 15 = 1515 and 30 * 30 + 15 = 915. The view puts
    // it at 640 across and 260 up, which gives -875 and -655. At the corners the edge of the map
    // stops the view, and the yard, smaller than the screen, stays at zero.
    start();
    const struct {
        int map;
        Cell cell;
        Vec2 shown;
    } places[] = {
        {kField, {50, 30}, {-875, -655}},  // the role's cell 100 pixels below the middle
        {kField, {0, 0}, {0, 0}},
        {kField, {99, 59}, {1280 - 3000, 720 - 1800}},
        {kYard, {10, 5}, {0, 0}},
    };
    for (const auto& place : places) {
        // No time passes between entering and the check: the view must be right in the first
        // picture and not glide there.
        enter(place.map, place.cell);
        EXPECT_EQ(GetMap()->position(), place.shown) << place.cell.x;
    }
    // The camera enlarges the map around the middle of the screen. The middle stays where it is,
    // and a corner of the screen falls 70 across and 35 up or down further in on the map.
    for (auto [screen, map] : {std::pair<Vec2, Vec2>{{640, 360}, {640, 360}}, {{0, 0}, {70, 35}}, {{1280, 720}, {1210, 685}}})
        EXPECT_EQ(GameMap::cameraPoint(screen), map);
}

TEST_F(RunningScene, WhateverMovesTheViewItComesBackToTheRole) {
    start();
    // At rest means less than 8 pixels from the place that the role's position asks for, and no
    // zoom left over.
    const auto rests = [&] {
        return (GetMap()->position() - GetMap()->getMapMovePos(GetRole()->position())).length() < 8 && GetMap()->scale() == Vec2{1, 1};
    };
    const Vec2 before = GetMap()->position();
    GetMap()->mapQuake(5);
    run(0.1);
    // The second shake begins while the first has the map out of place. If it took that place as
    // its start, the map would end up shifted.
    GetMap()->mapQuake(5);
    run(0.5);
    EXPECT_EQ(GetMap()->position(), before);

    GetRole()->targetMove({.pos = {60, 36}});
    run(0.5);
    EXPECT_FALSE(GetMap()->position() == before);
    run(4);
    EXPECT_TRUE(rests());
    // The view must come to rest on a whole pixel.
    EXPECT_EQ(GetMap()->position().x, std::floor(GetMap()->position().x));

    // This time the right place changes during the shake, so going back to where the shake began
    // would be wrong: the view has to end at the role.
    GetRole()->targetMove({.pos = {50, 36}});  // a shake until it stands
    run(0.9);
    GetMap()->mapQuake(5);
    run(1);
    EXPECT_FALSE(GetRole()->isMoving());
    EXPECT_TRUE(rests());

    GetMap()->mapScale();
    run(0.3);
    EXPECT_GT(GetMap()->scale().x, 1.1f);
    GetMap()->mapMoveTo({100, 100}, 200);  // not now
    // The twin keeps the field's node, and with it the zoom that is under way. Entering must not
    // leave the map enlarged, and the move asked for during the zoom must not follow later.
    enter(kTwin, {50, 30});  // in the midst of it
    run(1);
    EXPECT_TRUE(rests());
    // Now that nothing else holds the view the move is carried out. The point is so near the
    // corner that the edge stops the view at zero.
    GetMap()->mapMoveTo({100, 100}, 200);
    run(0.3);
    EXPECT_LT(GetMap()->position().length(), 0.01f);
}

// --- Touches and the selection

TEST_F(RunningScene, TapsSelectWhatTheyHitAndWalkWhereNothingIs) {
    start();
    Battle battle;
    monster(100, {55, 30});
    Player* they = player(9, {55, 30});
    // The position is at the feet, so 40 pixels above it is a point on the body.
    const Vec2 body = seen(they->position() + Vec2{0, 40});
    // The first tap only selects and, since both are at peace, says why there is no attack. A
    // second tap on what is already selected hands it over to the battle.
    tap(body);
    EXPECT_EQ(GetMap()->getSelected(), they);  // before the monster at the same place
    EXPECT_EQ(Message::last(), Language::get("cannotAttack", 7));
    EXPECT_EQ(battle.attacks, 0);
    tap(body);
    EXPECT_EQ(battle.attacks, 1);

    // When the selected player leaves, the selection must be cleared, or it would point to a
    // figure that is gone. The same tap then reaches the monster that stood behind.
    msg::s10304 leaves;
    leaves.set_rid(9);
    leaves.set_srv_id("s1");
    EventManager::deliver(leaves);
    run(0.1);
    EXPECT_FALSE(GetMap()->getSelected());
    tap(body);
    ASSERT_TRUE(GetMap()->getSelected());
    EXPECT_EQ(GetMap()->getSelected()->id, 100);

    msg::s10302 people;
    auto* npc = people.add_npcs();
    npc->set_id(5), npc->set_bid(10023), npc->set_x(45), npc->set_y(30);
    EventManager::deliver(people);
    run(0.2);
    SceneObject* pig = EntityManager::getInstance().getObjectByBid(ObjectType::NPC, 10023);
    ASSERT_TRUE(pig);
    // He is in the registry but not to be seen, so the tap must go through him to the ground and
    // start a walk there.
    pig->setVisible(false);  // a later quest is to bring him
    tap(seen(MapPoint::getPixelPoint({45, 30})));
    EXPECT_TRUE(GetRole()->isMoving());
    EXPECT_EQ(battle.tookOver, 1);
    run(3);
    EXPECT_LE(MapPoint::getDistance(GetRole()->getGridPos(), {45, 30}), 1);
}

TEST_F(RunningScene, ATapOnAProtectedPlayerEndsTheWalk) {
    start();
    const Player* they = player(9, {55, 30});
    auto& way = Pathfinding::getInstance();
    // The walk is 25 rows long and is broken off after 0.6 seconds. If it went on, the role would
    // get well past row 45 in the 4 seconds that follow.
    way.start({.x = 50, .y = 55});
    run(0.6);
    tap(seen(they->position() + Vec2{0, 40}));
    EXPECT_EQ(GetMap()->getSelected(), they);
    run(4);
    EXPECT_FALSE(way.isFinding() || GetRole()->isMoving());
    EXPECT_LT(GetRole()->getGridPos().y, 45);
}

TEST_F(RunningScene, ATapOnWhatTheMainScreenShowsIsNoneOnTheMap) {
    start();
    // This line and the next two bring up as much of the main screen as possible: the prison's
    // parts, the selected target and the button for striking back.
    EventManager::dispatch(EVENT_SCENE_MODE_CHANGE, {.mode = SceneMode::prison, .lastMode = SceneMode::normal});
    MainHud::get()->setSelectTarget(player(9, {55, 30}));
    EventManager::deliver(msg::s10352());  // somebody to strike back at
    int parts = 0;
    const std::function<void(const Node&)> check = [&](const Node& node) {
        // What is hidden hides its children too, so the whole branch is left out.
        if (!node.isVisible()) return;
        const auto* image = dynamic_cast<const Image*>(&node);
        const auto* label = dynamic_cast<const Label*>(&node);
        // Only parts that the player can see count: a node without a picture or with an empty text
        // may well let a touch through to the map.
        if ((image && image->picture()) || (label && !label->text().empty())) {
            ++parts;
            EXPECT_NE(Stage::hit(node.toScreen({node.size().width / 2, node.size().height / 2})), GetMap()) << node.name();
        }
        for (const auto& child : node.children()) check(*child);
    };
    check(GetMainUI()->screen());
    // Guards the test itself: if the screen were empty, the check above would have nothing to
    // object to.
    EXPECT_GT(parts, 30);
}

TEST_F(RunningScene, WhoIsKilledInViewIsDead) {
    start();
    // In this mode the scene chooses a target by itself, first the player 2 cells away and, once
    // that one has no life left, the one 5 cells away.
    RoleController::getInstance().roleBaseVo.mode = RoleMode::Fight;
    Player *near = player(9, {52, 30}), *far = player(10, {55, 30});
    run(0.6);
    EXPECT_EQ(GetMap()->getSelected(), near);
    near->updateHP({.value = 0});
    run(0.6);
    EXPECT_EQ(GetMap()->getSelected(), far);
    msg::s10306 late;
    late.set_rid(9);
    late.set_srv_id("s1");
    late.set_x(60);
    late.set_y(30);
    // The same move is delivered twice. The first time it finds a dead player, who must stay at
    // {52, 30}; after the revival it is obeyed and leads to {60, 30}.
    for (const Cell end : {Cell{52, 30}, Cell{60, 30}}) {
        EventManager::deliver(late);
        run(2);
        EXPECT_EQ(near->getGridPos(), end);
        near->relive(10);
    }
}

TEST_F(RunningScene, TheSceneChoosesBossesThenWhatIsNear) {
    start();
    constexpr int boss = 40003, plain = 30001;
    // The distances set the limits. A boss 14 cells away is still preferred to a monster next to
    // the role, but not one 16 cells away; a plain monster is taken at 1 cell and no longer at 6.
    // Zero stands for no choice.
    const struct {
        const char* what;
        Cell boss, plain;
        int64_t chosen;
    } cases[] = {
        {"a boss that is farther", {50, 44}, {51, 30}, 1},
        {"a boss out of reach", {50, 46}, {51, 30}, 2},
        {"all out of reach", {50, 46}, {56, 30}, 0},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        enter(kTwin, {50, 30});
        monster(1, c.boss, boss);
        monster(2, c.plain, plain);
        run(0.6);
        const SceneObject* chosen = GetMap()->getSelected();
        EXPECT_EQ(chosen ? chosen->id : 0, c.chosen);
    }
}

// --- Whatever comes, and in whatever order

TEST_F(RunningScene, AStormOfSceneMessagesLeavesASoundScene) {
    start();
    HangUpController::getInstance();
    // The ranges are small on purpose: numbers from 1 to 6 or 6 to 12 soon repeat, so messages hit
    // figures that are there, have gone or have never come. The role's own number, 7, is among
    // them.
    const auto some = [](int least, int most) { return Random::between(least, most); };
    // The cells reach beyond the edges on all sides, even for the largest map of 100 by 60.
    const auto place = [&](auto& data) { data.set_x(some(-3, 110)), data.set_y(some(-3, 70)); };
    const std::function<void()> messages[] = {
        [&] {
            msg::s10303 m;
            auto& r = *m.add_roles();
            r = other(some(6, 12), {0, 0});
            place(r);
            // Directions and careers go below zero and well above the small numbers used
            // elsewhere, so nothing may use them as an index unchecked.
            r.set_dir(some(-5, 20)), r.set_career(some(-1, 5)), r.set_pet_bid(some(0, 2));
            EventManager::deliver(m);
        },
        [&] {
            msg::s10301 m;
            auto& r = *m.add_mons();
            // Life can be 0 on arrival, so a monster may come into view already dead.
            r.set_id(some(1, 6)), r.set_bid(some(30000, 30003)), r.set_hp(some(0, 3)), r.set_hp_max(3);
            place(r);
            EventManager::deliver(m);
        },
        [&] {
            msg::s10302 m;
            auto& r = *m.add_npcs();
            r.set_id(some(1, 6)), r.set_bid(some(10000, 10005)), r.set_dir(some(-9, 9));
            place(r);
            auto& e = *m.add_elems();
            e.set_id(some(1, 6)), e.set_bid(some(0, 30000));
            place(e);
            EventManager::deliver(m);
        },
        [&] {
            msg::s10304 m;
            m.set_rid(some(6, 12)), m.set_srv_id("s1");
            EventManager::deliver(m);
        },
        [&] {
            msg::s10306 m;
            m.set_rid(some(6, 12)), m.set_srv_id("s1");
            place(m);
            EventManager::deliver(m);
        },
        [&] {
            msg::s10308 m;
            m.set_type(some(0, 3)), m.set_target_id(some(1, 12)), m.set_target_srv_id("s1"), m.set_action(some(0, 2)),
                m.set_dir(some(-1, 9));
            place(m);
            EventManager::deliver(m);
        },
        [&] {
            msg::s10309 m;
            m.add_mon_ids(some(1, 6));
            m.add_elem_ids(some(1, 6));
            auto& k = *m.add_role_ids();
            k.set_rid(some(6, 12)), k.set_srv_id("s1");
            EventManager::deliver(m);
        },
        [&] {
            msg::s10312 m;
            m.set_mon_aid(some(1, 6));
            place(m);
            EventManager::deliver(m);
        },
        [&] {
            msg::s10313 m;
            m.set_mon_aid(some(1, 6)), m.set_type(some(0, 2)), m.set_talk_id(std::to_string(some(0, 9)));
            EventManager::deliver(m);
        },
        [&] {
            msg::s10324 m;
            m.set_rid(some(6, 12)), m.set_srv_id("s1"), m.set_pet_bid(some(0, 3));
            EventManager::deliver(m);
        },
        [&] {
            msg::s10325 m;
            auto& g = *m.add_drop();
            g.set_id(some(1, 3));
            place(g);
            // Heaps may be empty. The items are numbered from 1 up to their count, while the
            // message for picking up asks for 1 to 4, and so sometimes for one that is not there.
            for (int i = some(0, 4); i > 0; --i) g.add_item()->set_id(i);
            EventManager::deliver(m);
        },
        [&] {
            msg::s10326 m;
            m.set_code(some(0, 1)), m.set_id(some(1, 3)), m.set_item_id(some(1, 4)), m.set_type(some(0, 2));
            EventManager::deliver(m);
        },
        [&] {
            msg::s10330 m;
            m.set_mon_id(some(1, 6));
            auto& a = *m.add_attr();
            a.set_code(some(2, 4)), a.set_val(some(-5, 5));
            EventManager::deliver(m);
        },
        [&] {
            msg::s10336 m;
            m.set_rid(some(6, 12)), m.set_srv_id("s1"), m.set_hidden(some(0, 1));
            EventManager::deliver(m);
        },
        [&] {
            msg::s10342 m;
            m.set_effect_id(some(8400, 8405)), m.set_type(some(0, 1)), m.set_pos_x(some(-9, 200)), m.set_pos_y(some(-9, 200));
            EventManager::deliver(m);
        },
        [&] {
            msg::s10351 m;
            m.set_code(1), m.set_rid(some(6, 12)), m.set_srv_id("s1");
            // A path may have no point at all, and only the x of a point is set, so the y is left
            // at its default.
            for (int i = some(0, 3); i > 0; --i) m.add_jump_path()->set_jump_x(some(-9, 200));
            EventManager::deliver(m);
        },
        [&] {
            msg::s10354 m;
            m.set_mon_aid(some(1, 6));
            EventManager::deliver(m);
        },
        [&] {
            msg::s10408 m;
            m.set_user_type(some(0, 3)), m.set_user_id(some(1, 12)), m.set_user_srv_id("s1");
            for (int i = some(0, 3); i > 0; --i) {
                // The same target can be named twice in one message, and it can be the attacker
                // itself.
                auto& t = *m.add_target_infos();
                t.set_target_type(some(0, 3)), t.set_target_id(some(1, 12)), t.set_target_srv_id("s1"), t.set_target_hp(some(-5, 5));
            }
            EventManager::deliver(m);
        },
        [&] {
            msg::s10321 m;
            m.set_code(some(0, 1)), m.set_id(some(1, 6));
            EventManager::deliver(m);
            msg::s10320 n;
            n.set_code(some(0, 1)), n.set_id(some(1, 6));
            EventManager::deliver(n);
        },
        [&] {
            // Taps go in between as well, near the middle of the screen, because they change the
            // selection and the walk while figures come and go.
            tap({static_cast<float>(some(300, 1000)), static_cast<float>(some(200, 560))});
        },
    };
    for (int i = 0; i < 3000; ++i) {
        // The map changes 15 times, at times to the one already open or to 5, for which the
        // fixture has written no file. The cell may again lie outside.
        if (i % 200 == 0) enter(std::array{kField, kTwin, kYard, 5}[some(0, 3)], {some(-5, 110), some(-5, 70)});
        messages[some(0, std::size(messages) - 1)]();
        // Only about one message in four is followed by 1 to 8 frames. The others pile up within a
        // single frame, where the order matters most.
        if (some(0, 3) == 0) run(some(1, 8) / 60.0);
    }
    run(3);
    auto& registry = EntityManager::getInstance();
    ASSERT_TRUE(GetMap() && GetRole());
    EXPECT_TRUE(GetRole()->isBelow(*GetMap()));
    // The controller and the map must agree on the number, also when the last change was refused.
    EXPECT_EQ(GetMap()->mapId(), scene().sceneBid);
    std::set<int64_t> players, monsters;
    // The insertion fails for a number that is already in the set, so this finds doubles as well
    // as figures left on an old map.
    for (const Player& figure : registry.getPlayers()) EXPECT_TRUE(players.insert(figure.id).second && figure.isBelow(*GetMap()));
    for (const Monster& figure : registry.getMonsters()) EXPECT_TRUE(monsters.insert(figure.id).second && figure.isBelow(*GetMap()));
    // The storm also tells the client that player 7 has left. Its own role must survive that.
    EXPECT_TRUE(players.contains(7));
}

// The whole way with a server: into the game, through a portal, and back after the line was cut.
TEST_F(RunningScene, ARoleWalksFromMapToMapAndFindsBackAfterALostConnection) {
    Controller::preloadRequires();
    auto& login = LoginController::getInstance();
    login.login("wukong", {.srv_id = "1", .ip = "127.0.0.1", .port = {1}, .server_key = "practice-huaguoshan"});
    run(0.2);
    // A new role is made for this account, and entering the game follows from it without a further
    // call.
    login.c10101("悟空", 1, 1, 1);
    run(3);
    ASSERT_TRUE(GetMainScene() && GetMainScene()->isReady());
    EXPECT_FALSE(GetMainScene()->isLoading());
    EXPECT_EQ(scene().sceneBid, 99901);
    EXPECT_EQ(RoleController::getInstance().roleBaseVo.name, "悟空");

    Elem* portal = EntityManager::getInstance().getElemByMapId(99902);
    // The portal may not be in view at first. The loop waits up to 20 times half a second for it
    // and stops as soon as it is there.
    for (int i = 0; !portal && i < 20; ++i) run(0.5), portal = EntityManager::getInstance().getElemByMapId(99902);
    ASSERT_TRUE(portal);
    RoleRecord::of(*practice.players().front()).addItem(33100, 1);  // flying takes it
    scene().c10329(portal->getGridPos(), 99901);
    run(0.5);
    EXPECT_EQ(GetRole()->getGridPos(), portal->getGridPos());
    // Only now does the role stand on the portal's cell, and using the portal leads to map 99902.
    scene().c10320(portal->id, 2);
    run(1);
    EXPECT_EQ(scene().sceneBid, 99902);
    EXPECT_TRUE(GetRole()->isBelow(*GetMap()));

    // Takes away the requests of the first entry, so that the count after the cut shows only those
    // of the reconnection.
    practice.requests<msg::c10102>();
    GuideManager::start(*this, {});  // speaks of what was before
    practice.cut();
    // The client has to reconnect by itself in this time, with exactly one request to enter, and
    // end the guide that was running.
    run(4);
    EXPECT_FALSE(GuideManager::isGuideStart());
    EXPECT_EQ(practice.requests<msg::c10102>().size(), 1u);
    EXPECT_EQ(scene().sceneBid, 99902);
    EXPECT_TRUE(GetRole()->isBelow(*GetMap()) && GetMainScene()->isReady());
    int roles = 0;
    // isRole counts as 0 or 1, so the sum is the number of own figures, and a second one left from
    // before the cut would show.
    for (const Player& figure : EntityManager::getInstance().getPlayers()) roles += figure.isRole();
    EXPECT_EQ(roles, 1);
}

TEST_F(RunningScene, WhoHasDiedComesBackDeadAndCanRevive) {
    Game::enter(60);
    RoleRecord& record = RoleRecord::of(Game::player());
    record.setHp(0, "牛魔王");
    run(0.5);
    practice.cut();
    // Changed in the server's record while the line is down, so the client can only learn it from
    // what it is sent on coming back.
    record.all.mutable_info()->set_hp_max(30000);
    run(4);
    EXPECT_EQ(GetRole()->maxHp, 30000);
    RoleController::getInstance().c10211(2);
    run(0.5);
    // The reconnection told the client of the same death again. If that had opened a second
    // window, its button would still be there after the revival.
    EXPECT_FALSE(GetRole()->isDeath() || isShown("Button_fuhuo2"));  // nor another one under the first

    record.setHp(0);
    run(0.5);
    EXPECT_TRUE(GetRole()->isDeath());
    // The opposite case: the client still shows the role as dead while the server has it alive.
    // After the reconnection the server's word counts, and the window must close by itself.
    record.revive(500);  // its client does not hear of it
    practice.cut();
    run(4);
    EXPECT_FALSE(GetRole()->isDeath() || isShown("Button_fuhuo2"));

    record.setHp(0);
    // This time the player goes back to the login and enters with the same role. The death is kept
    // in the record, so the window must come up again, and its button must work.
    LoginController::getInstance().backLogin();
    run(1);
    LoginController::getInstance().login("wukong", ServerInfo::all_srvs.at(0));
    run(0.1);
    LoginController::getInstance().c10102(rid, "1");
    run(3);
    EXPECT_TRUE(GetRole()->isDeath());
    Game::tap("Button_fuhuo2");
    run(0.5);
    EXPECT_FALSE(GetRole()->isDeath());
}

TEST_F(RunningScene, TheOfflineWindowLeadsBackAlsoAfterAnotherScene) {
    Game::enter(60);
    // Another map arrives right after the notice that the player is offline. The window must
    // outlast that change, and its button must still lead back to the server.
    push("s10206 { offline_code: 3 } s10300 { bid: 10501 x: 40 y: 40 }");
    run(1);
    Game::tap("ButtonReLogin");
    run(4);
    EXPECT_EQ(practice.players().size(), 1u);
}

// --- Prison

TEST_F(RunningScene, ThePrisonCountsDownFromTheServersTime) {
    start();
    msg::s10247 notice;
    // 3661 seconds are one hour, one minute and one second. The message comes before the panel
    // exists, so the time has to be kept somewhere until the panel reads it.
    notice.set_time(GM::getCurServerTime() + 3661);
    EventManager::deliver(notice);  // before there is a panel
    auto panel = UIer::create("prison.PrisonInfo");
    auto* time = panel->find<Label>("Text_DaoJiShi");
    ASSERT_TRUE(time);
    EXPECT_EQ(time->text(), "1时1分1秒");
    // Slightly more than 2 seconds, so that the second tick has surely come: 3659 seconds are
    // left, which is 1 hour, 0 minutes and 59 seconds.
    run(2.01);
    EXPECT_EQ(time->text(), "1时0分59秒");
    // The new end must replace the old one, of which almost an hour is left. After 5 seconds the
    // new 2 are over, and the display has to stand at zero instead of going below.
    notice.set_time(GM::getCurServerTime() + 2);  // the first countdown ends
    EventManager::deliver(notice);
    run(5);
    EXPECT_EQ(time->text(), "0时0分0秒");
}

TEST(MonsterTalk, OneLineStandsForAnyRangeOfOthers) {
    Game game;
    game.table("monTalk", R"({"1": {"text": "{{S='-2147483648',E='2147483647'}}"}, "7": {"text": "哪里逃！"}})");
    const MonsterTalk* line = ObjectsConfig::getMonsterTalkMsg(1);
    ASSERT_TRUE(line);
    EXPECT_EQ(line->text, "哪里逃！");
}
