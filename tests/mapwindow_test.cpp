// The map window, and which maps are open.
#include <gmock/gmock.h>

#include "core/config/GameConfig.h"
#include "core/figure/Role.h"
#include "core/scene/Pathfinding.h"
#include "core/scene/map/GameMap.h"
#include "core/system/GlobalManager.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/world/HangUpController.h"
#include "ctrl/world/MapController.h"
#include "ctrl/world/SceneController.h"
#include "practice/RoleRecord.h"
#include "practice/world/Land.h"
#include "set.pb.h"
#include "tests/Game.h"

using namespace GameConfig;
using testing::ElementsAre;

namespace {

// The map on which a freshly entered role stands; the tests expect sceneBid to hold it until
// something moves the role.
constexpr int kCity = 10401;

// Each test starts with a role of level 60 and one second of game time behind it. The helpers load
// the window, touch its controls and count what it draws, while the server side is driven through
// Land and through the requests the client has sent.
struct MapWindow : testing::Test, Game {
    MapWindow() {
        enter(60);
        run(1);
    }
    static MapController& maps() { return MapController::getInstance(); }
    // Loads the window and lets half a second pass before the test looks at it. Calling it again
    // while the window is open loads it anew, which the tests use to have the marks drawn from the
    // present state.
    void open(int tab = 1, const MapLayer& layer = {}) {
        UIManager::loadUILayer(317, Tag{tab}, layer);
        run(0.5);
    }
    // A finger on the middle of a control.
    void press(Node& node, Touch::Phase phase) {
        // The layout has to be brought up to date first, because the touch point is worked out
        // from the control's size and place.
        Stage::layOut();
        Stage::touch(phase, node.toScreen({node.size().width / 2, node.size().height / 2}));
        run();
    }
    // The main screen has a control of that name, too.
    Node& picture() { return *UIManager::getRunningUILayer("map.MapUI")->find("Image_Map"); }
    static bool isOpen() { return UIManager::getRunningUILayer("map.MapUI"); }
    // How many marks of the local map have that picture.
    long marks(std::string_view file) {
        // Children that are no Image fail the cast and are not counted, so labels and other nodes
        // among the marks do no harm.
        return std::ranges::count_if(picture().children(), [&](const auto& mark) {
            const auto* image = dynamic_cast<Image*>(mark.get());
            return image && image->path() == fmt::format("UIImages/{}.png", file);
        });
    }
    Node& mapNode(int mapBid) { return *shown("Panel_Map").childTagged(mapBid); }
    // One request can carry several pairs of key and value, and only those under key 999 count
    // here. Reading takes the requests away, so a second call tells only of newer ones.
    std::vector<int> presented() {  // since the last time
        std::vector<int> values;
        for (const auto& request : requests<msg::c10917>())
            for (const auto& value : request.list())
                if (value.key() == 999) values.push_back(value.val());
        return values;
    }
};

}  // namespace

TEST_F(MapWindow, MapsAskForLevelChapterAndStory) {
    // The texts in "unlock" go by position: level first, then chapter, then story. Maps 3 and 4
    // leave the earlier places empty, so a text taken from the wrong place would show up in the
    // words below.
    table("mapConf", R"({
        "1": {"bid": 1, "lev": 60, "taskPage": [1], "unlock": ["六十级"]},
        "2": {"bid": 2, "lev": 61, "unlock": ["六十一级"]},
        "3": {"bid": 3, "taskPage": [1, 9999], "unlock": ["", "得经"]},
        "4": {"bid": 4, "taskBianhao": 99999999, "unlock": ["", "", "主线"]}})");
    // Joins the locks of a map into one string, with a plus before a condition that is met and a
    // minus before one that is not.
    const auto words = [](int map) {
        std::string all;
        for (const auto& lock : MapController::getMapLockInfo(map)) all += (lock.isMet ? "+" : "-") + lock.text;
        return all;
    };
    // The role has level 60, so 60 is just enough and 61 is one too many. Map 1 also names a
    // chapter but has no second text, and only its level is told.
    EXPECT_EQ(words(1), "+六十级");
    EXPECT_EQ(words(2), "-六十一级");
    EXPECT_EQ(words(3), "-得经");
    EXPECT_EQ(words(4), "-主线");
    // Map 5 has no row in the table, which gives no locks rather than a failure.
    EXPECT_EQ(words(5), "");
    EXPECT_FALSE(MapController::isMapLock(1));
    EXPECT_TRUE(MapController::isMapLock(2));
}

TEST_F(MapWindow, ANewMapIsPresentedOnce) {
    Land::enter(player(), 99902);
    run(2);
    // The role has gone on to 99902, yet the map still waiting to be presented is the city.
    ASSERT_EQ(maps().checkCurNewMapUnlock(), kCity);
    int closed = 0;
    // A refused map must not run the callback either; the counter is still zero further down.
    EXPECT_FALSE(maps().showNewMap(99901, [&] { ++closed; }));
    EXPECT_TRUE(maps().showNewMap(kCity, [&] { ++closed; }));
    run(3);
    EXPECT_THAT(presented(), ElementsAre(kCity));
    EXPECT_TRUE(shown("Image_JieSuo").isVisible());
    // The callback belongs to the closing of the picture, not to its showing, so it has not run
    // after three seconds.
    EXPECT_EQ(closed, 0);
    tap("ButtonClose");
    EXPECT_EQ(closed, 1);
    EXPECT_FALSE(maps().showNewMap(kCity, [&] { ++closed; }));
    // Opening the world tab by hand must neither show the picture again nor report the map a
    // second time.
    open(2);
    EXPECT_FALSE(isShown("Image_JieSuo"));
    EXPECT_THAT(presented(), ElementsAre());
}

TEST_F(MapWindow, TheWorldFliesToOpenMapsAndTellsWhatLocksTheOthers) {
    open(2);
    EXPECT_TRUE(isShown("Image_TouXiangDi"));
    Node& locked = *mapNode(10601).find("Button_Click");
    // The world is larger than its view. The map has to be scrolled into sight, and a frame run,
    // before a touch can land on its button.
    shown<ListView>("ScrollView_DaDiTu").centerOn(mapNode(10601).position());
    run();
    press(locked, Touch::Begin);
    // The tips with both conditions are there only while the finger is down; lifting it hides them
    // and leaves the role where it was.
    EXPECT_EQ(shown<ListView>("ListView_Tips").items().size(), 2);
    press(locked, Touch::End);
    EXPECT_FALSE(isShown("ImageJieSuoTiaoJian"));
    EXPECT_EQ(SceneController::getInstance().sceneBid, kCity);

    shown<ListView>("ScrollView_DaDiTu").centerOn(mapNode(99902).position());
    run();
    Node& free = *mapNode(99902).find("Button_Click");
    press(free, Touch::Begin);
    press(free, Touch::End);
    run(3);
    EXPECT_FALSE(isOpen());
    EXPECT_EQ(SceneController::getInstance().sceneBid, 99902);
    // The flight has to end on a cell the role can walk from.
    EXPECT_TRUE(GetMap()->isCanMove(GetRole()->getGridPos()));
}

TEST_F(MapWindow, ATapWalksTheRoleAlongAPathThatAReopenedMapShows) {
    open();
    EXPECT_EQ(marks("ditu_icon_mudidi"), 0);
    // The goal lies 40 units to the right of the role on the picture, which is why the role's mark
    // must have a larger x shortly afterwards.
    const Vec2 role = shown("Image_Role").position(), goal = role + Vec2{40, 0};
    Stage::layOut();
    Stage::touch(Touch::Begin, picture().toScreen(goal));
    Stage::touch(Touch::End, picture().toScreen(goal));
    // Long enough for the walk to begin, too short for it to end.
    run(0.5);
    EXPECT_TRUE(GetRole()->isMoving());
    EXPECT_EQ(marks("ditu_icon_mudidi"), 1);
    EXPECT_GT(shown("Image_Role").position().x, role.x);
    open();
    // Still one mark and not two: the reopened window draws the goal of the walk under way and
    // keeps nothing of its former drawing.
    EXPECT_EQ(marks("ditu_icon_mudidi"), 1);
    open(1, {.mapid = 99902});  // of another map: only what stands there
    EXPECT_EQ(marks("ditu_icon_mudidi"), 0);
    EXPECT_FALSE(isShown("Image_Role"));
    open();
    run(20);
    EXPECT_FALSE(GetRole()->isMoving());
    // The mark of the goal goes when the role arrives.
    EXPECT_EQ(marks("ditu_icon_mudidi"), 0);
}

TEST_F(MapWindow, APointTellsWhatItGivesAndTheRoleGoesThere) {
    // The second point has exp, suitPieces and blue filled where the first has zeros and an empty
    // list. These three make the difference in the panel's height.
    table("point",
        R"({"19": {"bid": 19, "name": "甲", "quality": 2, "position": [160, 128], "lev": [61], "def": 1, "exp": 0, "suitPieces": 0, "blue": [], "purple": [], "orange": []},
                       "20": {"bid": 20, "name": "乙", "quality": 2, "position": [155, 128], "lev": [50, 52], "def": 99999, "exp": 5, "suitPieces": 2, "blue": [12, 60]}})");
    table("mapConf", R"({"10401": {"bid": 10401, "name": "长安城", "hangupPoint": [19, 20]}})");
    // Points are counted from 1 here, so this is point 19 with its single level 61, while the list
    // items below are counted from 0.
    open(1, {.hangupPoint = 1});
    EXPECT_EQ(text("Text_DengJiShu"), "61");
    EXPECT_EQ(shown("ShuaGuaiDianXinXi").size().height, 116);
    shown<ListView>("ListView_ShuaGuaiDian").item(1)->tap();
    run();
    EXPECT_EQ(text("Text_LanZhuang"), "十二阶蓝装");
    // Three more lines of 28 each: 116 + 84 = 200.
    EXPECT_EQ(shown("ShuaGuaiDianXinXi").size().height, 116 + 3 * 28);
    tap("ButtonQianWangGuaJi");
    EXPECT_FALSE(isOpen());
    run(5);
    EXPECT_TRUE(HangUpController::getInstance().isHangUping());
    // The same place can be given as a map and a point; the 2 leads to point 20 again.
    UIManager::loadUILayer(317, Tag{1}, MapConfig::HangupPlace{kCity, 2});
    run();
    EXPECT_EQ(text("Text_LanZhuang"), "十二阶蓝装");
}

TEST_F(MapWindow, FollowsTheRoleThroughPortals) {
    // The name stands upright on the window, one character to a line, hence the line breaks in the
    // expected texts.
    const auto name = [this] { return shown("Image_MingZiDiWen").find<Label>("Text_MingZi")->text(); };
    open();
    EXPECT_EQ(name(), "长\n安\n城");
    // The window stays open while the role changes maps, and has to take over the new name by
    // itself.
    Land::enter(player(), 99902);
    run(3);
    EXPECT_EQ(name(), "高\n家\n庄");
    EXPECT_TRUE(isShown("Image_Role"));
}

TEST_F(MapWindow, StaysClosedWhereAMapBansIt) {
    MapController::openMap();
    EXPECT_TRUE(isOpen());
    // The window from the first call has to go, or it would still count as open after the refused
    // one.
    UIManager::closeAllRunningUILayer();
    table("mapConf", R"({"10401": {"bid": 10401, "name": "长安城", "isBanLittlemap": 1}})");
    MapController::openMap();
    run();
    EXPECT_FALSE(isOpen());
    EXPECT_EQ(toast(), "当前场景不能查看地图");
}

TEST_F(MapWindow, EventsBetweenServersAddTheirMarks) {
    // Each entry begins with its map. The second one belongs to 99901, so the city shows one boss
    // only.
    table("kfBattlefieldConst", R"({"boss_pos": [[10401, 40001, 150, 120], [99901, 40002, 1, 1]]})");
    table("KfGuildWar",
        R"({"conf": {"crystal_location": [[10001, 150, 125], [10002, 152, 125]], "faction_red_xy": [140, 120], "faction_blue_xy": [160, 120]}})");
    // Decides which side is the role's own: with 2 the blue birthplace is ours and the red one the
    // enemy's.
    RoleController::getInstance().roleBaseVo.mode_ex_id = 2;
    Hooks::crystalResId.provide(*this, [](int bid) { return bid == 10002 ? 8512 : 8511; });
    int64_t back = GM::getCurServerTime() + 60;
    // The hook reads the variable by reference, so setting it later changes the answer for the
    // next drawing.
    Hooks::bossReviveTime.provide(*this, [&](int) { return back; });
    SceneController& scene = SceneController::getInstance();

    scene.sceneMode = SceneMode::serverwar;
    open();
    // The revival is still 60 seconds away, so the boss has its own mark and the one for being
    // dead.
    EXPECT_EQ(marks("ditu_icon_lingxing"), 1);
    EXPECT_EQ(marks("ditu_tubiao_yijisha"), 1);
    back = GM::getCurServerTime();  // it has come back
    open();
    EXPECT_EQ(marks("ditu_tubiao_yijisha"), 0);

    scene.sceneMode = SceneMode::factionbattlesrv;
    open();
    EXPECT_EQ(marks("common_icon_ziyuanbai"), 1);
    EXPECT_EQ(marks("common_icon_ziyuanhong"), 1);
    std::vector<std::string> sides;
    for (const MapMark& mark : MapController::sceneMarks())
        if (!mark.text.empty()) sides.push_back(mark.text);
    EXPECT_THAT(sides, ElementsAre("敌方出生点", "我方出生点"));
}

TEST_F(MapWindow, TheSidePanelTellsAboutAMapWithADescription) {
    ASSERT_TRUE(Land::enter(player(), 20101));
    run(3);
    // The window is never opened here; these texts belong to the side panel, which changes as the
    // role enters a map.
    EXPECT_EQ(text("Text_MingZi"), "流沙荒漠");
    EXPECT_THAT(text("Text_ShuoMing"), testing::StartsWith("中立地图"));
    ASSERT_TRUE(Land::enter(player(), 20201));  // its own, not that of the one before
    run(3);
    EXPECT_EQ(text("Text_MingZi"), "东海之镜");
    ASSERT_TRUE(Land::enter(player(), kCity));
    run(3);
    // The city has no such description, so the texts of the map before must go and not linger.
    EXPECT_FALSE(isShown("Text_MingZi"));
}
