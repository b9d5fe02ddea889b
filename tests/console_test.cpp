// The console for testers, and what the practice server does on its orders.
#include <gmock/gmock.h>

#include "core/config/GameConfig.h"
#include "core/config/MapConfig.h"
#include "core/config/ObjectsConfig.h"
#include "core/figure/Monster.h"
#include "core/figure/Role.h"
#include "core/scene/EntityManager.h"
#include "core/system/GlobalManager.h"
#include "core/system/autoconfig.h"
#include "ctrl/events/QuestionController.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/world/DungController.h"
#include "ctrl/world/SceneController.h"
#include "ctrl/world/SkillController.h"
#include "engine/host/Files.h"
#include "engine/ui/TextField.h"
#include "gm.pb.h"
#include "gui/gm/GmCommands.h"
#include "practice/world/Dungeons.h"
#include "tests/Game.h"

using namespace GameConfig;
using testing::ElementsAre;

namespace {

// Fixture for a tester's session: the role enters first, then GMMODE is turned on. That flag is
// global, so the destructor turns it off again; otherwise later tests in the same process would
// run as testers too.
struct Console : testing::Test, Game {
    Console() {
        enter(60);
        autoconfig::GMMODE = true;
        run(1);
    }
    ~Console() override { autoconfig::GMMODE = false; }
    void open() {
        UIManager::loadUILayer(998);
        run(0.5);
        sent();
    }
    // Each call takes away what it returns, so a test sees only the lines sent since the previous
    // call. Calling it and dropping the result, as open() does, gives a clean start.
    std::vector<std::string> sent() {  // since the last time
        std::vector<std::string> lines;
        for (const auto& request : requests<msg::c11016>()) lines.push_back(request.msg());
        return lines;
    }
    // Gives the line straight to the command code without the window. An empty result means that
    // nothing went to the server, so the client dealt with the line alone.
    std::vector<std::string> order(const std::string& line) {
        c11016(line);
        run(0.5);
        return sent();
    }
    Node& row(size_t at) { return *shown<ListView>("ListViewGM").item(at); }
    void choose(size_t tab) {
        shown<ListView>("ListViewMenu").item(tab)->tap();
        run(0.5);
    }
};

}  // namespace

TEST_F(Console, SendsWhatIsTypedAndElseWhatAFieldAsksFor) {
    open();
    TextField& item = *row(0).find("Write1")->find<TextField>("Num");
    item.focus();
    item.type("2320");
    run();
    auto& found = shown<ListView>("ListViewItem");
    ASSERT_FALSE(found.items().empty());
    // Tapping a suggestion puts its number into the field, so bid can only be read afterwards. The
    // check at the end ties it to the 2320 that was typed.
    found.item(0)->tap();
    const std::string bid = item.text();
    row(0).find("Button")->tap();
    row(3).find("Button")->tap();  // without fields
    run();
    // Only the first field was filled. The other two go out as their own captions, 数量 and 是否绑定, so
    // the tester sees which arguments are open. Row 3 has no fields and sends the bare command.
    EXPECT_THAT(sent(), ElementsAre("-加道具 " + bid + " 数量 是否绑定", "-凌晨"));
    EXPECT_EQ(bid.substr(0, 4), "2320");

    choose(2);
    // The row is looked up by its caption, so the test doesn't depend on its place in the list.
    for (size_t i = 0; i < shown<ListView>("ListViewGM").items().size(); ++i)
        if (row(i).find<Label>("Text")->text() == "技能无CD") row(i).find("Button")->tap();
    // This command works on both sides: the flag is set in the client, and the line is sent as
    // well, as the list below shows.
    EXPECT_TRUE(SkillController::getInstance().noSkillCdMode);
    // Blanks around the line are cut off before it is sent.
    shown<TextField>("TextGM").setText("  -满血 ");
    tap("ButtonSend");
    // This field takes a bare number, and its button makes the command of it: 70 becomes "-设等级
    // 70".
    shown<TextField>("RoleLv").setText("70");
    tap("ButtonGm2");
    run();
    EXPECT_THAT(sent(), ElementsAre("-技能无cd", "-满血", "-设等级 70"));
    EXPECT_EQ(RoleController::getInstance().roleBaseVo.lev, 70);
}

TEST_F(Console, OnlyExistsForTesters) {
    // The fixture has turned the flag on, so it must go off before the window is asked for. The
    // refusal is a null result and one line in the log.
    autoconfig::GMMODE = false;
    EXPECT_EQ(UIManager::loadUILayer(998), nullptr);
    EXPECT_EQ(logged("没有加载到:GmLayer"), 1);
}

TEST_F(Console, TheServerObeys) {
    const auto& role = RoleController::getInstance();
    const auto& bag = RoleBagController::getInstance();
    const int64_t gold = role.roleAssetsVo.gold;
    order("-加元宝 500");
    EXPECT_EQ(role.roleAssetsVo.gold, gold + 500);
    // What a recharge adds isn't fixed here, so the gold only has to pass the 500 of the order
    // before.
    order("-充值 6 0 0");
    EXPECT_GT(role.roleAssetsVo.gold, gold + 500);
    order("-加道具 23200 7 1");
    EXPECT_GE(bag.getBagItemNumByBid(23200), 7);
    order("-加道具 1 7 1");
    EXPECT_EQ(toast(), "没有编号为1的道具");
    order("-清背包");
    EXPECT_TRUE(bag.roleBagList.empty());
    order("-设等级 130");
    EXPECT_EQ(toast(), "等级已设为130");
    // A word in place of the number must leave the level at the 130 set just before.
    order("-设等级 数字");
    EXPECT_EQ(role.roleBaseVo.lev, 130);
    run(5);  // the level's titles come, and are told
    // The order of the pairs matters. The last line is handled by the client and raises no
    // message, so toast() still gives the answer to "-飞升 3" before it.
    for (const auto& [line, answer] : {std::pair("-活动 116", "活动116已开始"), {"-活动 5", "没有编号为5的活动"}, {"-离婚", "您还没有仙侣"},
             {"-飞升 3", "没有这条命令：-飞升"}, {"显示人物", "没有这条命令：-飞升"}}) {
        order(line);
        EXPECT_EQ(toast(), answer) << line << " (the client itself does the last)";
    }
    order("-传送 10601");
    run(3);
    EXPECT_EQ(SceneController::getInstance().sceneBid, 10601);
    order("-传送 5");
    order("-进副本 21100");
    run(3);
    EXPECT_TRUE(DungController::getInstance().isInDungeon());
    order("-退出副本");
    run(3);
    EXPECT_FALSE(DungController::getInstance().isInDungeon());
    // One run is used up first, so that the count has room to rise when the day ends.
    Dungeons::useRuns(player(), 21100, 1);
    const int left = Dungeons::runsOf(player(), 21100).left;
    order("-凌晨");
    EXPECT_GT(Dungeons::runsOf(player(), 21100).left, left) << "all that a day counts";
    // Counted before the summons, because the scene may have monsters of its own. Clearing must
    // then remove those too, down to 0.
    const int beasts = EntityManager::getInstance().getMonsters().size();
    order("-召唤怪物 40001");
    run(1);
    EXPECT_EQ(EntityManager::getInstance().getMonsters().size(), beasts + 1);
    order("-清怪");
    run(3);
    EXPECT_EQ(EntityManager::getInstance().getMonsters().size(), 0);
}

TEST_F(Console, KeepsSomeLinesToItself) {
    // The c1 stands where the level should be, yet it is taken as the switch and the whole line is
    // held back.
    EXPECT_THAT(order("-设等级 c1"), ElementsAre());  // a trial switch, wherever it stands
    EXPECT_FALSE(TaskEffectSwitch);
    // The switch is global, so it is put back by hand for whatever runs next.
    TaskEffectSwitch = true;
    // A bare number opens the window with that id. When there is none, as for 99999, the line goes
    // to the server unchanged.
    EXPECT_THAT(order("308"), ElementsAre());
    EXPECT_TRUE(UIManager::getRunningUILayer(308));
    EXPECT_THAT(order("99999"), ElementsAre("99999"));  // no window
    // These lines do both: they switch the drawing here and are sent on. With 1 it goes on,
    // without an argument it goes off.
    EXPECT_THAT(order("-dl 1"), ElementsAre("-dl 1"));
    EXPECT_TRUE(GM::IsDrawPathLine);
    EXPECT_THAT(order("-dl"), ElementsAre("-dl"));
    EXPECT_FALSE(GM::IsDrawPathLine);
    EXPECT_THAT(order("H2"), ElementsAre());
    EXPECT_TRUE(QuestionController::getInstance().openGuessGm);
    order("z2");  // the scene stands still, and goes on
    const Cell from = GetRole()->getGridPos();
    GetRole()->targetMove({.pos = {from.x - 4, from.y}});
    run(2);
    EXPECT_EQ(GetRole()->getGridPos(), from);
    order("z2");
    run(2);
    // No second targetMove is given: the walk ordered while the scene stood still is kept and goes
    // on after the second z2.
    EXPECT_NE(GetRole()->getGridPos(), from);
    // A short form that is written out before sending: the server gets the full command, not
    // "-kfbz 3".
    EXPECT_THAT(order("-kfbz 3"), ElementsAre("-跨服帮战第一轮开始"));
    const auto hasBot = [](int id) { return EntityManager::getInstance().getObjectById(ObjectType::PLAYER, id, "bot") != nullptr; };
    EXPECT_THAT(order("-bot 3 1"), ElementsAre());
    run(1);
    EXPECT_TRUE(hasBot(3));
    order("-bot 0");
    EXPECT_FALSE(hasBot(3));
    // The client makes one line for each place in the bag, so a volume of 5 gives five lines from
    // one order.
    RoleController::getInstance().roleBaseVo.bag_volume = 5;
    EXPECT_EQ(order("-一键背包").size(), 5);
}

TEST_F(Console, TunesJumps) {
    open();
    tap("ButtonJumpSet");
    // Fills in the id alone; height and time are left as the window has them.
    const auto tune = [this](const char* id) {
        shown<TextField>("JumpId").setText(id);
        tap("ButtonSet");
    };
    // An end point has no jump of its own to tune. Setting it must not disturb the next one.
    tune("20403");  // where a jump only ends
    tune("20401");
    const auto& points = MapConfig::getJumpPointByMapId(10401);
    const auto start = std::ranges::find(points, 20401, &MapJumpPoint::bid);
    ASSERT_NE(start, points.end());
    EXPECT_EQ(start->next.height, 120);
    EXPECT_EQ(start->next.seconds, 0.8);
    // The configs outlive the test. The jump is set away from the tuned values, and map 10401 is
    // forgotten so that its points aren't kept with them.
    ObjectsConfig::setJump(20401, {17, 0.9, 170});
    MapConfig::forget(10401);
}

TEST_F(Console, ListsWhatWasUsedOverSeveralRuns) {
    const std::string file = Files::writablePath() + "exportList_ios.lua";
    // The list as an earlier run could have left it: one map that exists, one that is gone, and a
    // line of code after the table.
    Files::write(file, "local list = {\n   map = {\n       \"map/map/30550.json\",\n       \"map/map/gone.json\",\n   },\n}\nos.exit()");
    order("小包i");
    const std::string text = Files::read(file).value_or("");
    // The old entry stays in front and the map of this session follows. The missing map and the
    // trailing code are dropped.
    EXPECT_LT(text.find("\"map/map/30550.json\""), text.find("\"map/map/10401.json\""));
    EXPECT_EQ(text.find("gone"), text.npos);
    EXPECT_EQ(text.find("os.exit"), text.npos);
    // With nothing new to add, a second export must give the same text, character for character.
    order("小包i");
    EXPECT_EQ(Files::read(file).value_or(""), text);
}
