// Cells and ways, the maps that ship with the client, and the tables that speak of them.
#include <unistd.h>

#include <filesystem>
#include <future>
#include <random>
#include <set>
#include <thread>

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/config/FrameConfig.h"
#include "core/config/GameConfig.h"
#include "core/config/Hooks.h"
#include "core/config/MapConfig.h"
#include "core/config/ObjectsConfig.h"
#include "core/figure/FrameAnimator.h"
#include "core/scene/map/AStarFindPath.h"
#include "core/scene/map/FindScenePath.h"
#include "core/scene/map/Maper.h"
#include "core/system/GetConfig.h"
#include "engine/base/Logger.h"
#include "engine/host/Files.h"
#include "engine/node/Stage.h"
#include "engine/ui/Image.h"
#include "tests/TextbookSearch.h"

namespace ObjectType = GameConfig::ObjectType;
namespace ElemType = GameConfig::ElemType;

namespace {

// Is an Owner too, so that a test can pass itself where a hook or a painting job wants one. The
// search path and the tables are set again before each test, since some of the tests point them to
// directories of their own.
class Maps : public testing::Test, public Owner {
protected:
    void SetUp() override {
        Files::setSearchPaths({SOURCE_DIR "/res/"});
        reloadConfig();
    }

    // Takes the id from the file's name, so the directory may hold nothing but files named by a
    // number; std::stoi throws on others. A map that can't be loaded fails the test but is left
    // out, so callers get no null.
    static std::vector<const MapData*> shipped() {
        std::vector<const MapData*> maps;
        for (const auto& file : std::filesystem::directory_iterator(SOURCE_DIR "/res/map/map")) {
            const MapData* map = MapConfig::getMapGridDataById(std::stoi(file.path().stem()));
            EXPECT_TRUE(map) << file.path();
            if (map) maps.push_back(map);
        }
        return maps;
    }
};

// Compares the finder with a plain search on the same grid. There may be several shortest ways, so
// the lengths have to agree and not the cells. A failed ASSERT leaves this function alone; a
// caller that loops has to look at HasFatalFailure itself.
void expectSameWays(const AStarFindPath& finder, TextbookSearch& textbook, int width, int height, int pairs, std::mt19937& random) {
    for (int i = 0; i < pairs; ++i) {
        // Ends may be blocked or the same cell, which tests those cases as well. Values in braces
        // are evaluated from left to right, so one seed gives the same pairs everywhere.
        Cell from{static_cast<int>(random() % width), static_cast<int>(random() % height)},
            to{static_cast<int>(random() % width), static_cast<int>(random() % height)};
        std::vector<Cell> way = finder.findWay(from, to), expected = textbook.findWay(from, to);
        ASSERT_EQ(way.empty(), expected.empty()) << from.x << "," << from.y << " to " << to.x << "," << to.y;
        ASSERT_EQ(finder.isReachable(from, to), !way.empty());
        // Both searches agree that there is no way; front() and back() below need one.
        if (way.empty()) continue;
        ASSERT_TRUE(way.front() == from && way.back() == to);
        ASSERT_EQ(textbook.lengthOf(way), textbook.lengthOf(expected)) << from.x << "," << from.y << " to " << to.x << "," << to.y;
    }
}

std::vector<Cell> cells(std::initializer_list<std::pair<int, int>> list) {
    std::vector<Cell> result;
    for (auto [x, y] : list) result.push_back({x, y});
    return result;
}

}  // namespace

TEST(MapPoint, DirectionsFollowTheAngle) {
    struct Case {
        Cell to;
        float angle;
        int direction;
    };
    // The y axis points down, so a step up, {0, -1}, is 270 degrees. Directions are numbered
    // against the angle: 315 is 1, 270 is 2, and so on to 45, which is 7.
    for (const Case& c : {Case{{1, 0}, 0, 0}, {{1, -1}, 315, 1}, {{0, -1}, 270, 2}, {{-1, -1}, 225, 3}, {{-1, 0}, 180, 4},
             {{-1, 1}, 135, 5}, {{0, 1}, 90, 6}, {{1, 1}, 45, 7}}) {
        EXPECT_FLOAT_EQ(MapPoint::getDirAngle(Cell{}, c.to), c.angle);
        // The same angle must come out between the pixel points of two neighbouring cells.
        EXPECT_FLOAT_EQ(MapPoint::getDirAngle(MapPoint::getPixelPoint({4, 9}), MapPoint::getPixelPoint(Cell{4, 9} + c.to)), c.angle);
        // A direction covers 45 degrees, 22.5 to each side of its middle. For the first row this
        // asks for -22 degrees, which must still give 0.
        for (float off : {-22.f, 0.f, 22.f}) EXPECT_EQ(MapPoint::getDirType(c.angle + off), c.direction) << c.angle + off;
        EXPECT_EQ(MapPoint::getDirPoint(c.direction), c.to);
    }
    EXPECT_EQ(MapPoint::getDirAngle(Cell{3, 3}, Cell{3, 3}), 0);
    // The angle is a tiny bit below 0. Adding 360 to it in a float would round to 360 itself,
    // which is outside the range.
    EXPECT_LT(MapPoint::getDirAngle(Vec2{0, 0}, Vec2{1, -1e-9f}), 360);
    EXPECT_EQ(MapPoint::getDirPoint(GameConfig::ActionDir::FDirNone), Cell{});
    // Cells are 30 pixels wide and are found by rounding down: -0.5 lies in cell -1, where cutting
    // off the fraction would give 0.
    EXPECT_EQ(MapPoint::getGridPoint({-0.5f, 29.9f}), (Cell{-1, 0}));
}

TEST(MapPoint, WaysAreCombinedAndCutShort) {
    struct Case {
        std::vector<Cell> way, combined, within2;
    };
    // Combining keeps the ends and the corners. The cut goes back from the target as long as the
    // cells are within 2 of it. In the fourth way, {1, 0} is near the target {1, 2} but behind the
    // wall; going back from the end, {4, 1} is the first that is too far, so the way stops at {3,
    // 2}. The start stays even if it is near enough, and an empty way stays empty.
    for (const Case& c : {Case{cells({{0, 0}, {1, 0}, {2, 0}, {3, 0}}), cells({{0, 0}, {3, 0}}), cells({{0, 0}, {1, 0}})},
             {cells({{0, 0}, {1, 1}, {2, 2}, {3, 2}, {4, 2}}), cells({{0, 0}, {2, 2}, {4, 2}}), cells({{0, 0}, {1, 1}, {2, 2}})},
             {cells({{0, 0}, {1, 0}}), cells({{0, 0}, {1, 0}}), cells({{0, 0}})},
             // Past the target behind a wall, and round it.
             {cells({{0, 0}, {1, 0}, {2, 0}, {3, 0}, {4, 1}, {3, 2}, {2, 2}, {1, 2}}), cells({{0, 0}, {3, 0}, {4, 1}, {3, 2}, {1, 2}}),
                 cells({{0, 0}, {1, 0}, {2, 0}, {3, 0}, {4, 1}, {3, 2}})},
             {cells({{5, 5}}), cells({{5, 5}}), cells({{5, 5}})}, {{}, {}, {}}}) {
        EXPECT_EQ(MapPoint::combinePath(c.way), c.combined);
        EXPECT_EQ(MapPoint::deletePointByRange(c.way, 2), c.within2);
    }
}

TEST(AStarFindPath, FindsTheShortestWaysOnAnyGrid) {
    // A fixed seed, so a failure comes again with the same grids.
    std::mt19937 random(1);
    // Ends the loop after a failure in expectSameWays, whose ASSERTs don't leave this test.
    for (int round = 0; round < 120 && !HasFatalFailure(); ++round) {
        int width = 1 + random() % 30, height = 1 + random() % 30, blocked = random() % 60;
        std::vector<uint8_t> grid(width * height);
        // 1 is blocked and 2 is shade, about one in nine of the remaining cells. With up to 59 in
        // a hundred blocked, there are grids with long detours and grids in pieces.
        for (uint8_t& zone : grid) zone = static_cast<int>(random() % 100) < blocked ? 1 : random() % 9 == 0 ? 2 : 0;
        AStarFindPath finder;
        finder.init(grid, width, height);
        // A change of some cells gives the same as a new grid.
        for (int i = 0; i < round % 8; ++i) {
            int x = random() % width, y = random() % height, zone = random() % 3;
            // The cell changes in both places: in the finder, and in the list from which the
            // textbook search is built below.
            grid[y * width + x] = zone;
            finder.setZone({x, y}, zone);
        }
        // Called once after the last setZone and before the first question; every eighth round has
        // changed nothing and calls it all the same.
        finder.changed();
        TextbookSearch textbook(grid, width, height);
        expectSameWays(finder, textbook, width, height, 60, random);
    }
}

TEST(AStarFindPath, OutsideTheGridEverythingIsBlocked) {
    AStarFindPath finder;
    // Before init there is no grid, so everything is outside it.
    EXPECT_FALSE(finder.isCanMove({0, 0}));
    // The list goes row by row: the 2 at index 4 is cell {1, 1} of a grid 3 wide.
    finder.init({0, 0, 0, 0, 2, 0}, 3, 2);
    // Outside the grid, so it must open nothing. Taken simply as y * width + x, this cell would be
    // index 3, which is {0, 1}.
    finder.setZone({3, 0}, 0);
    for (Cell out : {Cell{-1, 0}, {0, -1}, {3, 0}, {0, 2}}) {
        EXPECT_FALSE(finder.isCanMove(out));
        EXPECT_TRUE(finder.findWay({0, 0}, out).empty());
        EXPECT_TRUE(finder.findWay(out, {0, 0}).empty());
    }
    EXPECT_EQ(finder.getZoneInfo({1, 1}), GameConfig::MapGridType::Shade);
    // A way from a cell to itself is that one cell, not an empty way, which means that there is
    // none.
    EXPECT_EQ(finder.findWay({1, 1}, {1, 1}), cells({{1, 1}}));
    // One value for 10,000 cells.
    finder.init({0}, 100, 100);  // what the list lacks is blocked
    EXPECT_FALSE(finder.isCanMove({1, 0}));
}

TEST_F(Maps, RoutesFollowTheRoads) {
    FindScenePath routes(GetConfig("mapLink"));
    EXPECT_EQ(routes.linksOf(99903), (std::vector<int>{10401, 99902}));
    // A route names the maps in the order in which they are passed, with both ends in it. From a
    // map to itself it is that map alone, and with no road it is empty.
    EXPECT_EQ(routes.find(99901, 20301), (std::vector<int>{99901, 99902, 99903, 10401, 10501, 10601, 10701, 10801, 10901, 11001, 20301}));
    EXPECT_EQ(routes.find(11202, 11102), (std::vector<int>{11202, 11201, 11101, 11102}));
    EXPECT_EQ(routes.find(10401, 10401), std::vector<int>{10401});
    EXPECT_TRUE(routes.find(10401, 42900).empty());
    EXPECT_TRUE(routes.find(30550, 10401).empty());
}

TEST_F(Maps, EveryShippedMapIsSound) {
    const Value &links = GetConfig("mapLink"), &points = GetConfig("point");
    std::mt19937 random(2);
    for (const MapData* map : shipped()) {
        SCOPED_TRACE(map->name);
        // Rounded up, since a strip of less than 30 pixels still needs a cell: 61 pixels make 3.
        EXPECT_EQ(map->width, (map->pixelW + 29) / 30);
        EXPECT_EQ(map->height, (map->pixelH + 29) / 30);
        const Value& settings = MapConfig::getMapById(map->bid);
        EXPECT_EQ(settings["name"].text(), map->name);
        // The count becomes a bool: whether 3 is among the map's types. Such a map must also be of
        // the type normalboss; other maps pass.
        const bool isNeutral = std::ranges::count(settings["MapType"].items(), Value(3));
        EXPECT_TRUE(!isNeutral || map->type == GameConfig::SceneMode::normalboss) << "all may fight there";
        // An ASSERT, as the first of them is read below.
        ASSERT_FALSE(map->borns.empty());
        AStarFindPath finder;
        finder.init(map->grids, map->width, map->height);
        TextbookSearch textbook(map->grids, map->width, map->height);
        expectSameWays(finder, textbook, map->width, map->height, 20, random);

        // One set for all seven lists, so a number may not come twice even in two different kinds.
        std::set<int64_t> numbers;
        auto is = [&](const auto& places) {
            for (const auto& place : places) EXPECT_TRUE(numbers.insert(place.aId).second) << place.aId;
        };
        is(map->borns), is(map->relives), is(map->npcs), is(map->mons), is(map->elems), is(map->effects), is(map->particles);

        // All that one goes to on foot can be reached from where one arrives, or by jumping.
        Cell born{map->borns[0].x, map->borns[0].y};
        std::vector<Cell> starts{born};
        for (const MapJumpPoint& point : MapConfig::getJumpPointByMapId(map->bid)) starts.push_back(point.cell);
        // Reachable from the place of arrival or from one of the jump points, which may lie where
        // no way on foot leads.
        auto isNear = [&](int x, int y) {
            return std::any_of(starts.begin(), starts.end(), [&](Cell from) { return finder.isReachable(from, {x, y}); });
        };
        // Checks one place on the map against the tables: its look has frames and is the one in
        // its row, and the position table leads to a place where the same bid stands. That may be
        // on another map than this one, if the bid stands on several. The ASSERTs leave this
        // lambda, not the test.
        auto stands = [&](const MapPlace& place, const char* kind, const char* table, int look) {
            EXPECT_TRUE(FrameConfig::getWithID(look)) << kind << place.bid << " looks like " << look;
            EXPECT_EQ(place.resId, look);
            const Value& pos = GetConfig(table)[place.bid]["pos"];
            ASSERT_EQ(pos.size(), 3u) << kind << place.bid;
            const MapData* home = MapConfig::getMapGridDataById(pos.at(0).toInt());
            ASSERT_TRUE(home);
            // The string is made so that the text is compared; two plain pointers would be
            // compared by address.
            const auto& list = table == std::string("elemPos") ? home->elems : table == std::string("npcPos") ? home->npcs : home->mons;
            EXPECT_TRUE(std::any_of(list.begin(), list.end(),
                [&](const MapPlace& p) { return p.bid == place.bid && p.x == pos.at(1).toInt() && p.y == pos.at(2).toInt(); }))
                << kind << place.bid;
        };
        for (const MapPlace& place : map->npcs) {
            const auto* row = ObjectsConfig::getConfigByBid<NpcRow>(place.bid);
            ASSERT_TRUE(row) << place.bid;
            stands(place, "npc ", "npcPos", row->resId);
            // Asked from the place of arrival alone: a way by jumping is not enough for these, nor
            // for the monsters below.
            EXPECT_TRUE(finder.isReachable(born, {place.x, place.y})) << row->name;
        }
        for (const MapPlace& place : map->mons) {
            const auto* row = ObjectsConfig::getConfigByBid<MonsterRow>(place.bid);
            ASSERT_TRUE(row) << place.bid;
            stands(place, "monster ", "monPos", row->resId);
            EXPECT_TRUE(finder.isReachable(born, {place.x, place.y})) << row->name;
            // Safe zones are optional, and no list means that there are none. Where there is one,
            // monsters must stand outside them.
            EXPECT_TRUE(map->safeGrids.empty() || map->safeGrids[place.y * map->width + place.x] == 0) << row->name;
        }
        // Sorted by bid, which is the order of the entries in the link table. A bid that stands
        // twice on the map has one entry.
        std::map<int, int> leadsTo;  // by element, in ascending id
        for (const MapPlace& place : map->elems) {
            const auto* row = ObjectsConfig::getConfigByBid<ElemRow>(place.bid);
            ASSERT_TRUE(row) << place.bid;
            stands(place, "element ", "elemPos", row->resId);
            // These two kinds need not be near any ground that can be walked on.
            bool inTheAir = row->type == ElemType::Jump || row->type == ElemType::Collide;
            EXPECT_TRUE(inTheAir || isNear(place.x, place.y)) << row->name << place.bid;
            EXPECT_TRUE(row->type != ElemType::Passageway || finder.isReachable(born, {place.x, place.y})) << row->name;
            leadsTo[place.bid] = row->mapBid;
        }
        // The link table has an entry for each element, and for a portal the map that it leads to.
        for (const Value& link : links.items())
            if (link["bid"].toInt() == map->bid) {
                // The sizes must agree before the entries are compared by their position, or each
                // one after a gap would be held against the wrong element.
                ASSERT_EQ(link["map"].size(), leadsTo.size());
                size_t at = 0;
                for (auto [bid, target] : leadsTo) {
                    // Elements that lead nowhere have 0 here, and their entry is not looked at.
                    EXPECT_TRUE(!target || link["map"].at(at).toInt() == target) << bid;
                    ++at;
                }
            }
        for (const Value& id : settings["hangupPoint"].items()) {
            // The settings hold just the id of the point; its cell is in the table of points.
            const Value& position = points[id.toInt()]["position"];
            EXPECT_TRUE(finder.isReachable(born, {position.at(0).toInt(), position.at(1).toInt()})) << "hang-up point " << id.toInt();
        }
    }
}

TEST_F(Maps, TheCapitalIsWhereTheTablesSay) {
    const MapData& city = *MapConfig::getMapGridDataById(10401);
    EXPECT_EQ(city.width, 317);
    EXPECT_EQ(city.height, 224);
    EXPECT_EQ(city.type, GameConfig::SceneMode::normalHangUp);
    EXPECT_EQ(GetConfig("monPos")[30301]["pos"], Value::list({10401, 200, 147}));
    EXPECT_EQ(GetConfig("npcPos")[10151]["pos"], Value::list({10401, 156, 139}));
    EXPECT_EQ(MapConfig::getMapObjByBid(10401, ObjectType::NPC, 10151)->x, 156);
    EXPECT_EQ(MapConfig::getMapObjByBid(10401, ObjectType::ELEM, 10006)->resId, 8400);
    // The table above has a row for 30301 on this map, but the map itself has no such monster. The
    // tests on the maps go from the map to the table, not back, so this is allowed.
    EXPECT_FALSE(MapConfig::getMapObjByBid(10401, ObjectType::MONSTER, 30301));
    EXPECT_FALSE(MapConfig::getMapObjByBid(12345, ObjectType::NPC, 10151));
    // Two ids may share one picture of the ground.
    EXPECT_EQ(MapConfig::getMapGridDataById(10402)->Image, city.Image);
}

TEST_F(Maps, JumpPointsAreLinkedBothWays) {
    const auto& points = MapConfig::getJumpPointByMapId(10401);
    ASSERT_EQ(points.size(), 3u);
    // A bid of 0 means that there is no neighbour: the first point has none before it, the third
    // none after it.
    EXPECT_EQ(points[0].last.bid, 0);
    // Written with i + 1, because size() - 1 would wrap round for an empty list. The height
    // belongs to the jump, so both of its ends must give the same.
    for (size_t i = 0; i + 1 < points.size(); ++i) {
        EXPECT_EQ(points[i].next.bid, points[i + 1].bid);
        EXPECT_EQ(points[i + 1].last.bid, points[i].bid);
        EXPECT_EQ(points[i + 1].last.height, points[i].next.height);
    }
    EXPECT_EQ(points[0].next.action, GameConfig::ActionType::FStateJump1);
    EXPECT_EQ(points[2].next.bid, 0);

    // They lead where no way on foot does.
    const MapData& city = *MapConfig::getMapGridDataById(10401);
    AStarFindPath finder;
    finder.init(city.grids, city.width, city.height);
    EXPECT_TRUE(finder.isReachable({149, 125}, points[0].cell));
    EXPECT_FALSE(finder.isReachable({149, 125}, points[2].cell));
    // The last point can be stood on, so it is out of reach for want of a way and not because its
    // cell is blocked.
    EXPECT_TRUE(finder.isCanMove(points[2].cell));
    EXPECT_TRUE(MapConfig::getJumpPointByMapId(12345).empty());
}

TEST_F(Maps, UnsoundFilesAreRefusedWithOneLine) {
    // The process id keeps the directories apart when the tests run in several processes at once.
    std::filesystem::path root = std::filesystem::temp_directory_path() / ("map_test-" + std::to_string(::getpid()));
    std::vector<std::string> complaints;
    // The listener holds the list by reference and is replaced at the end, before the list is
    // gone.
    Logger::listen([&](Logger::Level level, const std::string& line) {
        if (level <= Logger::Warn) complaints.push_back(line);
    });
    struct Case {
        const char* text;
        bool sound;
    };
    int id = 500;
    // 61 by 60 pixels make 3 by 2 cells, so each row must add up to 3: "3." is three free cells.
    // Refused are a missing row, rows of 2 or 4, a count too big for a number, an unknown sign, a
    // count without a sign, a safe grid that is too short, a place at x 3, one without y, a huge
    // size and broken JSON.
    for (const Case& c :
        {Case{R"({"pixelW": 61, "pixelH": 60, "grids": ["3.", "#,."], "safeGrids": ["+2.", "3."], "npcs": [{"x": 2, "y": 1}]})", true},
            {R"({"pixelW": 61, "pixelH": 60, "grids": ["3."]})", false}, {R"({"pixelW": 61, "pixelH": 60, "grids": ["3.", "2."]})", false},
            {R"({"pixelW": 61, "pixelH": 60, "grids": ["3.", "4."]})", false},
            {R"({"pixelW": 61, "pixelH": 60, "grids": ["3.", "99999999999999999999."]})", false},
            {R"({"pixelW": 61, "pixelH": 60, "grids": ["3.", "2.?"]})", false},
            {R"({"pixelW": 61, "pixelH": 60, "grids": ["3.", "3"]})", false},
            {R"({"pixelW": 61, "pixelH": 60, "grids": ["3.", "3."], "safeGrids": ["3."]})", false},
            {R"({"pixelW": 61, "pixelH": 60, "grids": ["3.", "3."], "mons": [{"x": 3, "y": 0}]})", false},
            {R"({"pixelW": 61, "pixelH": 60, "grids": ["3.", "3."], "effects": [{"x": 0}]})", false},
            {R"({"pixelW": 2000000000, "pixelH": 2000000000, "grids": []})", false}, {"{", false}}) {
        // A new id for each case, so no answer can come from a map that was loaded before.
        Files::write((root / "map" / "map" / (std::to_string(++id) + ".json")).string(), c.text);
        Files::setSearchPaths({root.string() + "/"});
        complaints.clear();
        EXPECT_EQ(MapConfig::getMapGridDataById(id) != nullptr, c.sound) << c.text;
        // Asked a second time on purpose: the answer must be the same, and the complaint must not
        // be repeated, as the count below covers both calls.
        EXPECT_EQ(MapConfig::getMapGridDataById(id) != nullptr, c.sound) << c.text;
        EXPECT_EQ(complaints.size(), c.sound ? 0u : 1u) << c.text;
    }
    const MapData& map = *MapConfig::getMapGridDataById(501);
    // Of the rows "3." and "#,.": '.' is 0, '#' is 1 and ',' is 2. In the safe grid '+' is 1.
    EXPECT_EQ(map.grids, (std::vector<uint8_t>{0, 0, 0, 1, 2, 0}));
    EXPECT_EQ(map.safeGrids, (std::vector<uint8_t>{1, 0, 0, 0, 0, 0}));

    // The developer has changed the file; who stands on the former map stays there.
    Files::write((root / "map/map/501.json").string(), R"({"name": "新", "pixelW": 30, "pixelH": 30, "grids": ["."]})");
    // The next question reads the file again. The reference taken above must stay good, which the
    // width of 3 shows: the new map is 1 wide.
    MapConfig::forget(501);
    EXPECT_EQ(MapConfig::getMapGridDataById(501)->name, "新");
    EXPECT_EQ(map.width, 3);
    Logger::listen({});
    std::filesystem::remove_all(root);
}

TEST_F(Maps, RowsHaveTheirDefaultsAndUnknownIdsGiveNothing) {
    EXPECT_FALSE(ObjectsConfig::getConfigByBid<MonsterRow>(1));
    EXPECT_FALSE(ObjectsConfig::getConfigByBid<ElemRow>(-1));
    EXPECT_FALSE(FrameConfig::getWithID(0));
    EXPECT_FALSE(ObjectsConfig::getMonsterTalkMsg(8));
    const auto& guard = *ObjectsConfig::getConfigByBid<MonsterRow>(40002);
    EXPECT_EQ(guard.name, "异草守卫");
    EXPECT_EQ(guard.zoom, 100);
    ASSERT_EQ(guard.attr.size(), 5u);
    EXPECT_EQ(guard.attr[0].value, 585694);
    const auto& portal = *ObjectsConfig::getConfigByBid<ElemRow>(10003);
    EXPECT_TRUE(portal.isShow && portal.isShowName && portal.mapLayer == 1 && portal.mapBid == 10401 && portal.name == "长安城");
    reloadConfig();
    // The same address as before, not just an equal row, since figures hold pointers to it.
    EXPECT_EQ(ObjectsConfig::getConfigByBid<MonsterRow>(40002), &guard) << "figures keep their rows";

    const FrameSet& body = *FrameConfig::getWithID(100);
    ASSERT_EQ(body.actions.size(), 24u);
    EXPECT_NEAR(body.action(GameConfig::ActionType::FStateAttack2)->seconds(), 0.51, 1e-9);
    EXPECT_FALSE(body.size);
    EXPECT_EQ(FrameConfig::getWithID(300)->actions.size(), 24u) << "a weapon keeps step with the body";
    EXPECT_FALSE(FrameConfig::getWithID(35001)->action(GameConfig::ActionType::FStateAttackMove));
    // The set has 24 actions, numbered from 1, so 25 and 0 are both just outside and must give
    // null.
    EXPECT_FALSE(body.action(25));
    EXPECT_FALSE(body.action(0));

    // Asked twenty times, so that a line which is not given each time has its chance to appear. A
    // text that begins with a brace would be the table's raw entry and not a line to say.
    for (int i = 0; i < 20; ++i) {  // the first row stands for the lines up to 12
        const MonsterTalk* line = ObjectsConfig::getMonsterTalkMsg(1);
        ASSERT_TRUE(line && !line->text.empty() && line->text[0] != '{');
    }
}

TEST_F(Maps, HangUpPointsSuitTheRole) {
    struct Case {
        int level, map, position;
    };
    // The levels lie near the borders: 49 still belongs to 99903 and 50 goes on to 10401. Within
    // one map the position changes too, from 1 at level 1 to 3 at level 12. Level 400 still gets a
    // place.
    for (const Case& c :
        {Case{1, 99901, 1}, {12, 99901, 3}, {30, 99903, 2}, {49, 99903, 5}, {50, 10401, 1}, {99, 10501, 7}, {400, 11101, 1}}) {
        Hooks::roleLevel.provide(*this, [&] { return c.level; });
        MapConfig::HangupPlace place = MapConfig::getHangupPoint();
        EXPECT_EQ(place.mapId, c.map) << c.level;
        EXPECT_EQ(place.position, c.position) << c.level;
    }
    auto unlocks = MapConfig::getUnlockShowList();
    ASSERT_EQ(unlocks.size(), 15u);
    EXPECT_EQ(unlocks.front().mapId, 11201);
    EXPECT_EQ(unlocks.back().mapId, 99901);
    // The list starts with the highest index, so the map that comes first in the game is at its
    // end.
    EXPECT_TRUE(std::is_sorted(unlocks.begin(), unlocks.end(), [](const auto& a, const auto& b) { return a.index > b.index; }));
}

TEST_F(Maps, TheGroundHasTilesWhereItIsSeen) {
    // One tile has its real picture; the map of the cave has no plan and is painted by its grid.
    std::filesystem::path root = std::filesystem::temp_directory_path() / ("maper_test-" + std::to_string(::getpid()));
    // One letter is no picture, but the test asks just for the path of the tile and not for what
    // it shows.
    Files::write((root / "map/mdata/changancheng/0_26.png").string(), "x");
    // 300 by 90 pixels are 10 by 3 cells: a wall all round, with 8 free cells in the middle row.
    Files::write((root / "map/map/77.json").string(), R"({"Image": "cave", "pixelW": 300, "pixelH": 90, "grids": ["10#", "#8.#", "10#"]})");
    Files::addSearchPath(root.string());
    ASSERT_TRUE(Stage::open({1280, 720}));
    Stage::setScene(std::make_unique<Node>());
    // Moves the view from corner to corner over one ground, so the tiles of the former view have
    // to make room for those of the next. Gives the ground back as it is at the last corner.
    auto look = [](const MapData& data, std::initializer_list<Vec2> corners) {
        auto* ground = Stage::scene()->make<Maper>(data);
        for (Vec2 corner : corners) {
            Rect view{corner.x, corner.y, 1280, 720};
            ground->setPosition(-corner.x, -corner.y);
            ground->refresh(view);
            Stage::draw();
            Stage::endFrame();
            // The bound holds after each move, so tiles that are no longer seen can't pile up.
            EXPECT_LE(ground->children().size(), 63u);
            // Looks at a point every 100 pixels, in the part of the view that lies on the map. The
            // view may begin before the map does, and may end beyond it.
            for (float x = std::max(1.f, view.x); x < std::min(view.x + view.width, ground->size().width); x += 100)
                for (float y = std::max(1.f, view.y); y < std::min(view.y + view.height, ground->size().height); y += 100) {
                    int covers = 0;
                    for (const auto& tile : ground->children())
                        covers += Rect{tile->position().x, tile->position().y, tile->size().width, tile->size().height}.contains({x, y});
                    // No tile would be a hole in the ground, two would be an overlap.
                    EXPECT_EQ(covers, 1) << x << "," << y;
                }
        }
        return ground;
    };
    // The third corner is close to the lower right end of the map, which is 317 by 224 cells. The
    // last is its beginning, where the tile with the picture must be the one that has a path.
    Maper* city = look(*MapConfig::getMapGridDataById(10401), {{4000, 3000}, {4100, 3000}, {8220, 5982}, {0, 0}});
    EXPECT_EQ(std::count_if(city->children().begin(), city->children().end(),
                  [](const auto& tile) { return !static_cast<Image&>(*tile).path().empty(); }),
        1);
    // The map is smaller than the screen and lies in its middle: (1280 - 300) / 2 = 490 and (720 -
    // 90) / 2 = 315.
    look(*MapConfig::getMapGridDataById(77), {{-490, -315}});
    Stage::close();
    std::filesystem::remove_all(root);
}

TEST_F(Maps, WhatIsSeenNowIsPaintedBeforeWhatWasSeen) {
    ASSERT_TRUE(Stage::open({320, 180}));
    Maper* ground = nullptr;
    FrameAnimator* walker = nullptr;
    const auto enter = [&] {  // somebody walks while the map passes below him, there and back
        Stage::setScene(std::make_unique<Node>());
        ground = Stage::scene()->make<Maper>(*MapConfig::getMapGridDataById(10402));
        walker = Stage::scene()->add(FrameAnimator::create(100));
        walker->setPosition(640, 360);
        walker->play({.action = GameConfig::ActionType::FStateMove});
        // The third view is the first again. Its tiles are wanted, given up while the second is
        // seen, and wanted once more.
        for (Vec2 corner : {Vec2{3000, 2000}, {1000, 1000}, {3000, 2000}}) {
            ground->setPosition(-corner.x, -corner.y);
            ground->refresh({corner.x, corner.y, 1280, 720});
            for (int i = 0; i < 24; ++i) Stage::step(1.0 / 60), Stage::draw();
            Stage::endFrame();
        }
    };
    // Starts the walk from its beginning, so that two looks can be compared picture by picture
    // however long the walker has been walking.
    const auto look = [&] {  // the screen at each picture of the walk
        std::vector<std::vector<Color>> seen;
        walker->play({.action = GameConfig::ActionType::FStateMove, .setChange = true});
        for (int i = 0; i < 8; ++i) Stage::step(0.136), seen.push_back(Stage::snapshot().pixels);
        return seen;
    };
    enter();
    // What it should look like, taken before loading in the background is turned on.
    const auto wanted = look();

    // Lets go of the pictures from the first visit; otherwise the second would have nothing left
    // to paint.
    Pictures::reload();
    Stage::setLoadsInBackground(true);
    std::promise<void> begun, free;
    // A job that says when it has begun and then waits. While it holds the painter, what the map
    // asks for has to stand in line, where it can be counted.
    Pictures::paint(
        *this, false, [&] { return begun.set_value(), free.get_future().wait(), Bitmap(); }, [](const PictureRef&) {});
    // Without this wait, the jobs of the map might get ahead of the one that is to hold them up.
    begun.get_future().wait();
    enter();
    Pictures::step();
    // The tiles of the present view and one more for the walker. A higher number would mean that
    // tiles of the view in between are still in line.
    EXPECT_THAT(Pictures::report(), testing::HasSubstr(fmt::format(" {} to be painted", ground->children().size() + 1)));
    free.set_value();
    bool isWhole = false;  // all of it comes, also what was dropped once
    // Gives the painter at least ten seconds in small steps and ends as soon as all eight pictures
    // are the same as before. Pictures::step() has to be called here, as this loop is what moves
    // things on.
    for (int i = 0; i < 1000 && !isWhole; ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
        Pictures::step();
        isWhole = look() == wanted;
    }
    EXPECT_TRUE(isWhole);
    Stage::close();
}
