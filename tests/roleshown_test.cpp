// What the main screen shows of the role's changes: its power, what rose, what was gained, and that something is to be done.
#include <gmock/gmock.h>

#include "controls/ItemIcon.h"
#include "core/message/Message.h"
#include "core/pop/MainUI.h"
#include "core/system/GlobalManager.h"
#include "ctrl/role/RoleController.h"
#include "tests/Game.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Each test starts after the baseline push has been shown and has had four seconds to pass, so
// that what a test reads comes from its own pushes.
struct RoleShown : testing::Test, Game {
    RoleShown() {
        enter(60);
        // Later pushes count from these values: power 1500 reads as +500, hp_max 800 as +300.
        // Attack is told by its upper end, 20 to 26 as +6, and def, staying at 7, gets no line.
        push("s10203 { power: 1000 hp_max: 500 atk_min: 10 atk_max: 20 def: 7 }");
        run(4);
    }
    // Reads depth first, a node before its children, so the texts come in tree order. A null group
    // gives an empty list, which fails a comparison instead of crashing.
    static std::vector<std::string> textsIn(const Node* group) {
        std::vector<std::string> all;
        const std::function<void(const Node&)> read = [&](const Node& node) {
            if (const auto* label = dynamic_cast<const Label*>(&node)) all.push_back(label->text());
            for (const auto& child : node.children()) read(*child);
        };
        if (group) read(*group);
        return all;
    }
    bool counts() { return Stage::scene()->find("Text_Zeng"); }
};

}  // namespace

TEST_F(RoleShown, PowerCountsUpAndRisesMeanwhileJoinIn) {
    push("s10203 { power: 1500 hp_max: 800 atk_min: 15 atk_max: 26 def: 7 }");
    EXPECT_EQ(text("Text_Zeng"), "+500");
    EXPECT_EQ(text("FntFightNum"), "1500");
    const auto rises = textsIn(Stage::scene()->find("RisenAttributes"));
    EXPECT_THAT(rises, ElementsAre("气血 +300", "攻击 +6"));
    // The count is still running, so the new rise joins it: 1800 is told as +800 from 1000, not as
    // +300 from 1500.
    push("s10203 { power: 1800 hp_max: 800 atk_min: 15 atk_max: 26 def: 7 }");
    EXPECT_EQ(text("Text_Zeng"), "+800");
    run(1);
    EXPECT_EQ(text("ZhanLi"), "1800");
    run(2);
    EXPECT_FALSE(counts());
    // A loss of power starts no count, yet the number itself follows at once.
    push("s10203 { power: 1700 }");
    EXPECT_FALSE(counts());
    EXPECT_EQ(text("FntFightNum"), "1700");
}

// It shows over windows too, whose buttons stay in reach.
TEST_F(RoleShown, PowerShowsOverWindows) {
    UIManager::loadUILayer(308);
    push("s10203 { power: 1500 }");
    EXPECT_EQ(text("Text_Zeng"), "+500");
}

TEST_F(RoleShown, GainsAreToldOnce) {
    // Key 2 gains a line of text. Key 5 gains an icon for 20000 but only a toast for 5000, and a
    // loss is only toasted.
    const struct {
        const char* change;
        std::vector<std::string> lines;
        size_t items;
        bool isToast;
    } cases[] = {
        {"key: 2 val: 600 diff: 100", {"元宝 +100"}, 0, false},
        {"key: 5 val: 60000 diff: 20000", {}, 1, true},
        {"key: 5 val: 65000 diff: 5000", {}, 0, true},
        {"key: 2 val: 500 diff: -100", {}, 0, true},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.change);
        // A marker replaces the last message, so a toast left by the case before can't pass for a
        // new one.
        Message::showMsg("-");
        push(fmt::format("s10204 {{ asset_list {{ {} }} }}", c.change));
        EXPECT_EQ(textsIn(&shown("Panel_Lines")), c.lines);
        EXPECT_EQ(shown("Panel_Items").children().size(), c.items);
        EXPECT_EQ(Message::last() != "-", c.isToast);
        run(4);
        EXPECT_TRUE(shown("Panel_Lines").children().empty() && shown("Panel_Items").children().empty());
    }
}

TEST_F(RoleShown, HeadTellsThatSomethingIsToBeDone) {
    for (bool isDue : {true, false}) {
        EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {.id = 100, .state = isDue});
        // The second event carries the opposite state, so a head that listened to the wrong id
        // would show the wrong dot.
        EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {.id = 101, .state = !isDue});  // the bag's
        EXPECT_EQ(GM::hasRedPoint(&shown("RoleHeadUnder")), isDue);
    }
}
