// Plots and play guides: what starts them, what they show, and how they end.
#include "core/config/ChapterConfig.h"
#include "core/config/FrameConfig.h"
#include "core/config/GameConfig.h"
#include "core/pop/GuideManager.h"
#include "core/pop/MainUI.h"
#include "core/scene/Services.h"
#include "core/scene/map/GameMap.h"
#include "core/system/GetConfig.h"
#include "ctrl/start/GameGuideController.h"
#include "ctrl/story/StoryController.h"
#include "ctrl/world/SceneController.h"
#include "guide.pb.h"
#include "practice/world/Land.h"
#include "story.pb.h"
#include "tests/Game.h"

using namespace GameConfig;

namespace {

// The plot conditions below spell 99901 and 99902 out as plain text, so a change here must be made
// in those strings too.
constexpr int kFirstMap = 99901, kVillage = 99902;

// Builds one member of the plot table, without braces around it. Condition and actions go in as
// raw JSON: the inside of an object and a comma-separated list. Both may be empty, so plot(3, "",
// "") gives "3": {"isOnce": 0, "condition": {}, "step": [{"canSkip": 1, "action": []}]}.
std::string plot(int id, std::string_view condition, std::string_view actions, int isOnce = 0) {
    return fmt::format(
        R"("{}": {{"isOnce": {}, "condition": {{{}}}, "step": [{{"canSkip": 1, "action": [{}]}}]}})", id, isOnce, condition, actions);
}
// The key is written twice: later actions address the figure by the first, and figures() can
// report the same text. It stands at 50, 190, which the walking test counts on.
std::string actor(std::string_view key, double late = 0, int time = 8) {
    return fmt::format(R"({{"action_id": 1, "late_time": {}, "time": {}, "arge": ["{}", 35001, "{}", 50, 190, 0]}})", late, time, key, key);
}

struct Newcomer : testing::Test, Game {
    // The tables a test needs are set before this call, since plots may start as soon as the game
    // does. GetMainUI() can still be null in the first frames, hence the check before isInFront().
    void begin() {
        createRole("悟空");
        while (!GetMainUI() || !GetMainUI()->isInFront()) run();
    }
};

struct Stories : Newcomer {
    StoryController& stories() { return StoryController::getInstance(); }
    void plots(const std::vector<std::string>& rows) { table("plot", fmt::format("{{{}}}", fmt::join(rows, ","))); }
    // The expectations rely on each call giving only the requests made since the one before: after
    // {1}, the next case expects an empty list.
    std::vector<int> reported() {
        std::vector<int> ids;
        for (const auto& request : requests<msg::c10909>()) ids.push_back(request.id());
        return ids;
    }
    // The names over the figures that plots have placed, in the order of the alphabet.
    static std::string figures() {
        // The set sorts the names and drops doubles, so the result does not depend on the order of
        // nodes, but two figures of one name count as one.
        std::set<std::string> names;
        const std::function<void(const Node&)> look = [&](const Node& node) {
            if (const auto* label = node.child<Label>("objName")) names.insert(label->text());
            for (const auto& child : node.children()) look(*child);
        };
        look(*GetMap());
        return fmt::format("{}", fmt::join(names, ""));
    }
};

struct Guides : Newcomer {
    // The plot table is emptied so that no plot mixes with the guides. The four guides differ in
    // what ends them: 1 can be skipped, 2 has guideType 2, 3 points at a control that does not
    // exist, and 4 starts on 317, which no test triggers by hand.
    Guides() {
        table("plot", "{}");
        table("guideNew", R"({"data": {
            "1": {"type": 6, "arge": [78], "guideType": 1, "isSkip": 1, "steps": [["MapName", "第一步"], ["Button_GuaJi", "第二步"]]},
            "2": {"type": 4, "arge": [5, 6], "guideType": 2, "steps": [["MapName", "别处"]]},
            "3": {"type": 7, "arge": [9], "guideType": 2, "steps": [["NoSuchControl", "无"]]},
            "4": {"type": 6, "arge": [317], "guideType": 2, "steps": [["ButtonClose", "看完"]]}}})");
        begin();
    }
    void trigger(int kind, int value, int second = 0) {
        GuideService::get()->checkGuideTrigger(kind, value, second);
        run(.1);
    }
    // Touches a point instead of a named control, which lets a test hit a place outside the one
    // the guide points at.
    static void touch(Vec2 point) { Stage::touch(Touch::Begin, point), Stage::touch(Touch::End, point); }
    // The control must exist, as the result of find() is used unchecked. Half the size is a point
    // in the node's own space, so 100 by 40 gives 50, 20 before it is turned into screen
    // coordinates.
    static Vec2 middleOf(std::string_view name) {
        const Node& node = *GetMainUI()->find(name);
        return node.toScreen({node.size().width / 2, node.size().height / 2});
    }
    // Gives the first text that is not empty, depth first, in the last child of the guide layer.
    // An empty string means that there is no layer or no text in it.
    std::string says() {
        Node* bubble = GetMainUI()->find("GuideLayer") ? GetMainUI()->find("GuideLayer")->children().back().get() : nullptr;
        const std::function<std::string(const Node&)> read = [&](const Node& node) -> std::string {
            if (const auto* label = dynamic_cast<const Label*>(&node)) return label->text();
            for (const auto& child : node.children())
                if (std::string text = read(*child); !text.empty()) return text;
            return "";
        };
        return bubble ? read(*bubble) : "";
    }
};

}  // namespace

TEST_F(Stories, PlayOnceAtTheirTriggers) {
    // Each plot has a trigger of its own. Only plot 3 passes isOnce as 1, and it is the one
    // expected to play twice below.
    plots({plot(1, R"("enter_map": 99901)", actor("a")), plot(2, R"("lev": 11)", actor("b")),
        plot(3, R"("kill_mon": 30001)", actor("c"), 1), plot(4, R"("task_bid": 7, "task_status": 1)", actor("d")),
        plot(5, R"("enter_xy": [99901, 100, 50, 5])", actor("e")), plot(6, R"("task_bid": 10001, "task_status": 1)", actor("f"))});
    begin();
    run(.2);
    EXPECT_EQ(figures(), "a") << "it has waited for the list of seen plots, and for the loading screen";
    EXPECT_EQ(reported(), std::vector{1});
    // The meaning of second depends on the kind: the status for a task, the y coordinate for an
    // area, otherwise 0.
    struct Case {
        int kind, value, second;
        std::vector<int> played;
    };
    // The order matters, as a plot played in one case stays played for the next. For the area
    // around 100, 50 with 5, x 103 is 3 off and does not count, while 102, 48 is 2 off both ways
    // and does. That fits a square of side 5, not a reach of 5.
    for (const Case& c : {Case{StroyCheckType::EnterMap, kFirstMap, 0, {}}, {StroyCheckType::Lv, 10, 0, {}},
             {StroyCheckType::Lv, 11, 0, {2}}, {StroyCheckType::Lv, 11, 0, {}}, {StroyCheckType::Mon, 30001, 0, {3}},
             {StroyCheckType::Mon, 30001, 0, {3}}, {StroyCheckType::Task, 7, 0, {}}, {StroyCheckType::Task, 7, 1, {4}},
             {StroyCheckType::Area, 103, 50, {}}, {StroyCheckType::Area, 102, 48, {5}}, {StroyCheckType::EnterMap, 0, 0, {}}}) {
        SCOPED_TRACE(fmt::format("{} {} {}", c.kind, c.value, c.second));
        stories().checkStory(c.kind, c.value, c.second);
        run(.1);
        EXPECT_EQ(reported(), c.played);
    }
    // Here the test does not call checkStory itself: the task arrives first, then its status, and
    // the game has to start plot 6 from that.
    push("s10602 { task { bid: 10001 } } s10604 { bid: 10001 status: 1 }");
    run(.1);
    EXPECT_EQ(reported(), std::vector{6});
    // Asks for the list of seen plots again. Seven reports were made, but plot 3 was among them
    // twice, so six ids remain.
    stories().c10908();
    run(.2);
    EXPECT_EQ(player().state<msg::s10908>().plot_ids_size(), 6) << "each once";
}

TEST_F(Stories, FiguresWalkSpeakAndGo) {
    // Figure a stands from 0 to 8 s, walks from x 50 to 60 between 1 and 3 s, and speaks from 1 to
    // 3 s. An action for an unknown figure and one with an unknown id are mixed in and must not
    // disturb the rest.
    const std::string scene = actor("a") +
        R"(, {"action_id": 3, "late_time": 1, "arge": ["a", 60, 190, 2, 0]}, {"action_id": 6, "late_time": 1, "arge": ["a", "桃子！", 2]},
        {"action_id": 3, "late_time": 1, "arge": ["nobody", 1, 1, 1, 0]}, {"action_id": 21, "late_time": 0, "arge": ["fx", 4103, 50, 190, 2, 0]}, {"action_id": 99, "late_time": 0}, )" +
        actor("late", 9);
    plots({plot(1, "", scene), plot(2, "", actor("b", 0, 3)), plot(3, "", "")});
    begin();
    stories().GMTestStory(1);
    run(.5);
    EXPECT_EQ(figures(), "a");
    // This reference holds only while the figure is on the map, so it is last used before the run
    // that outlasts the plot.
    const Node& figure = *GetMap()->find("objName")->parent();
    // Now at 2.1 s, about one second into the two-second walk, hence x 55 with some pixels to
    // spare.
    run(1.6);  // half way
    EXPECT_NEAR(figure.position().x, MapPoint::getPixelPoint({55, 190}).x, 40);
    EXPECT_TRUE(figure.child("objBubble"));
    run(3);
    EXPECT_EQ(figure.position(), MapPoint::getPixelPoint({60, 190}));
    EXPECT_FALSE(figure.child("objBubble"));
    // Now at 10.1 s. The late figure was due at 9 s for 8 s, so it would be standing here if the
    // plot had not ended before.
    run(5);
    EXPECT_EQ(figures(), "") << "all of it ends with the plot, also what was still to come";

    stories().GMTestStory(1);
    run(.5);
    stories().GMTestStory(2);  // takes the place of the first
    run(.5);
    EXPECT_EQ(figures(), "b");
    // A plot without actions and an id without a row must both be harmless.
    stories().GMTestStory(3);
    stories().GMTestStory(77);
    Land::enter(player(), kVillage);
    run(1);
    EXPECT_EQ(figures(), "") << "it stays behind with its map";
}

TEST_F(Stories, AreAlsoToldInWords) {
    // In a raw string the \n stays two characters, and the JSON parser turns it into the line
    // break.
    const std::string words = R"({"action_id": 34, "time": 9, "text": "第一行\n第二行", "arge": [1001, ""]})";
    plots({plot(7, "", words), plot(10500, R"("enter_map": 99902)", words)});
    begin();
    stories().GMTestStory(7);
    run(.2);
    EXPECT_EQ(text("Text_Ming"), "南天论道");
    EXPECT_FALSE(UIManager::isMainUI()) << "it is no window, and holds nothing back";
    tap("ZhangJie");  // the rest of the words
    EXPECT_TRUE(isShown("ZhangJie"));
    tap("ZhangJie");
    EXPECT_FALSE(isShown("ZhangJie"));

    // Entering the map starts plot 10500. Its action is the same as that of plot 7 but another
    // title is expected, so the title does not come from arge alone.
    Land::enter(player(), kVillage);
    run(1);
    EXPECT_EQ(text("Text_Ming"), "高家庄");
    run(9.5);
    EXPECT_FALSE(UIManager::isMainUI()) << "it closes by itself";
}

// No table is replaced here, so this checks the real plot table against the other real tables.
TEST_F(Stories, ThatShipBeginWithTheGameAndNameOnlyWhatThereIs) {
    begin();
    run(.2);
    EXPECT_EQ(text("Text_Ming"), "石破天惊");
    for (const auto& [id, row] : GetConfig("plot").entries()) {
        SCOPED_TRACE(id);
        const Value& when = row["condition"];
        // A missing condition reads as 0, which the two checks below take as nothing to look up.
        const int task = when["task_bid"].toInt(), map = when["enter_map"].toInt();
        EXPECT_TRUE(!task || GetConfig("task")[task]);
        EXPECT_TRUE(!map || MapConfig::getMapById(map));
        for (const Value& action : row["step"].at(0)["action"].items()) {
            const Value& arge = action["arge"];
            const int kind = action["action_id"].toInt();
            // Kinds 1 and 21 carry their frame id as the second argument, like 35001 in actor().
            EXPECT_TRUE((kind != 1 && kind != 21) || FrameConfig::getWithID(arge.at(1).toInt()));
            EXPECT_TRUE(kind != 34 || arge.empty() || ChapterConfig::getChapterInfoByIndex(ChapterType::MainLine, arge.at(0).toInt()));
        }
    }
}

TEST_F(Guides, LeadFromControlToControlOnce) {
    trigger(GuideTriggerType::FirstOpenUI, 77);
    EXPECT_FALSE(GuideManager::isGuideStart());
    trigger(GuideTriggerType::FirstOpenUI, 78);
    EXPECT_EQ(says(), "第一步");
    EXPECT_FALSE(GuideManager::canShowUILayer(308));
    touch({640, 200});  // takes all other touches
    run(.1);
    EXPECT_EQ(says(), "第一步");
    touch(middleOf("MapName"));
    run(.1);
    EXPECT_EQ(says(), "第二步");
    // The last step's touch both ends the guide and reaches the button beneath.
    touch(middleOf("Button_GuaJi"));
    run(.1);
    EXPECT_FALSE(GuideManager::isGuideStart());
    EXPECT_EQ(text("Text_GuaJi"), "自动中") << "the button itself was tapped";
    EXPECT_TRUE(GuideManager::checkGuildComplete(1));
    trigger(GuideTriggerType::FirstOpenUI, 78);
    EXPECT_FALSE(GuideManager::isGuideStart());
    EXPECT_EQ(player().state<msg::s10900>().ids_size(), 1);
}

TEST_F(Guides, EndWhenThePlayerDoesSomethingElse) {
    trigger(GuideTriggerType::FirstOpenUI, 78);
    trigger(GuideTriggerType::NpcTask, 5, 6);  // waits for the first
    EXPECT_EQ(says(), "第一步");
    tap("Button_TiaoGuo");
    run(.1);
    EXPECT_EQ(says(), "别处");
    // The same point as in the test above, where guide 1 swallowed the touch and went on. Guide 2
    // has guideType 2, and there it ends the guide.
    touch({640, 200});
    run(.1);
    EXPECT_FALSE(GuideManager::isGuideStart());

    // Guide 3 counts as started while it looks for its control. Giving up must not mark it as
    // complete.
    trigger(GuideTriggerType::NewFunction, 9);
    EXPECT_TRUE(GuideManager::isGuideStart());
    run(3);
    EXPECT_FALSE(GuideManager::isGuideStart()) << "its control never came";
    EXPECT_FALSE(GuideManager::checkGuildComplete(3));

    // The point is taken once, before the first touch, so that the second lands on the same spot
    // whatever has opened there. Unlike guide 2, guide 4 must survive that touch.
    const Vec2 map = middleOf("ButtonMap");
    for (const char* tap : {"first", "second"}) {
        touch(map);
        run(.1);
        EXPECT_EQ(says(), "看完") << "the " << tap << " of a double tap";
    }
}
