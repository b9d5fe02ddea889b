// The windows of the magic treasures, with what a server could tell of them.
#include <gmock/gmock.h>

#include "core/pop/UIManager.h"
#include "gui/fabao/FaBao.h"
#include "tests/Game.h"

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

// Opens the windows of the magic treasures on a FaBaoState written by hand and reads back what
// they show. show() hands that state to a window, with the bid of a treasure where one is meant.
// Buttons that want something done call state.ask, which here only notes the wish, so the
// treasures stay as they are between taps and a test can compare the whole list of wishes.
struct FaBaos : testing::Test, Game {
    std::vector<std::pair<int, int>> wishes;
    FaBaoState state{.treasures = {{.bid = 50211,
                                       .lev = 60,
                                       .star = 1,
                                       .score = 3200,
                                       .souls = {{.code = 1, .value = 420, .ratio = 1250}, {.code = 11, .value = 35, .ratio = 800}}},
                         {.bid = 50212, .star = 5, .score = 900}, {.bid = 50221, .lev = 3}},
        .money = {12, 345, 6},
        .ask = [this](FaBaoState::Wish wish, int bid) { wishes.emplace_back(wish, bid); }};
    FaBaos() { enter(60); }
    void show(const char* window, int bid = 0) {
        UIManager::addTipLayer(UIer::create(window, Args(state, bid)));
        run(0.5);
    }
    std::vector<std::string> attrs(const char* list) { return rows(list, {"Text_Name", "Text_Value", "Text_Next"}); }
};

}  // namespace

TEST_F(FaBaos, AreListedByTheirKinds) {
    show("fabao.FaBaoMain");
    EXPECT_EQ(text("Text_mingzi"), "千机伞");
    EXPECT_EQ(text("Text_Lv"), "60级");
    EXPECT_EQ(text("FaQiNum1"), "345");
    EXPECT_THAT(attrs("ListView_1"), ElementsAre("气血 25 ", "攻击 344 ", "暴击 267.1% ", "防御 200 "));
    // A ratio is in hundredths of a percent, so 1250 reads 12.50%. The value depends on its code:
    // 420 stands as it is, while 35 of code 11 is a rate in tenths and reads 3.5%.
    EXPECT_THAT(attrs("ListView_2"), ElementsAre("气血 420 （12.50%）", "暴击 3.5% （8.00%）"));
    EXPECT_TRUE(isShown("Image_1_0"));
    EXPECT_FALSE(isShown("Image_2_0"));
    for (const auto& [button, title] : {std::pair("Btn_TuBiao2", "法宝升星"), {"Btn_QiangHua", "法宝强化"}, {"Btn_FuLing", "法宝附灵"}}) {
        tap(button);
        run(0.5);
        EXPECT_EQ(text("Text_BiaoTi"), title);
        // Climbs from the title to the nearest UIer, the window that holds it, and closes that, so
        // that the next button of the main window can be tapped.
        for (Node* part = &shown("Text_BiaoTi"); part; part = part->parent())
            if (auto* panel = dynamic_cast<UIer*>(part)) {
                panel->close();
                break;
            }
        run(0.5);
    }
    tap("Btn_FenJie");
    run(0.5);
    EXPECT_EQ(text("Text_biaoti"), "灵石分解");
}

TEST_F(FaBaos, ShowWhatTheNextStepBrings) {
    show("fabao.FaBaoStarUp", 50211);
    EXPECT_THAT(attrs("ListView_ShuXing")[1], "攻击 825 ↑1100");
    tap("Button_jihuo");
    EXPECT_THAT(wishes, ElementsAre(std::pair(FaBaoState::StarUp, 50211)));
    tap("ButtonClose");
    show("fabao.FaBaoStarUp", 50212);  // it has all five
    EXPECT_THAT(attrs("ListView_ShuXing")[1], "攻击 1204 ");
    // Without a next step there is no third column and the tap sends no wish. The count of one at
    // the end covers this tap and the last one.
    tap("Button_jihuo");
    tap("ButtonClose");
    show("fabao.FaBaoStrengthen", 50211);  // as strong as one star lets it be
    EXPECT_THAT(attrs("ListView_ShuXing")[1], "攻击 825 ");
    tap("Button_jihuo");
    EXPECT_THAT(wishes, SizeIs(1));
}

TEST_F(FaBaos, DecomposeStonesSixALine) {
    for (int i = 1; i <= 20; ++i) state.stones.push_back({.id = i, .bid = 20000, .quantity = i});
    show("fabao.FaBaoDecompose");
    // Twenty stones at six a line fill three lines and leave two stones for a fourth.
    EXPECT_THAT(shown<ListView>("ListView_zhuangbei").items(), SizeIs(4));
    tap("Button_tunshi");
    EXPECT_THAT(wishes, ElementsAre(std::pair(FaBaoState::Decompose, 0)));
}
