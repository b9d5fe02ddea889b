// God animals: their help in fight, their own bag, and the strengthening of what they wear.
#include <gmock/gmock.h>

#include "controls/ItemIcon.h"
#include "core/config/GodAnimalConfig.h"
#include "core/system/GlobalManager.h"
#include "ctrl/growth/GodAnimalController.h"
#include "ctrl/items/RoleBagController.h"
#include "godanimal.pb.h"
#include "gui/gm/GmCommands.h"
#include "practice/RoleRecord.h"
#include "tests/Game.h"
#include "tests/LostAnswer.h"

using testing::ElementsAre, testing::HasSubstr;

namespace {

// Plays through the window of the god animals: dressing one, letting it help, strengthening a
// piece and the red points that tell of these. The tests tap the client's controls and then
// compare three things: the labels, the controller's own bag, and the role as the practice server
// has it. Two of them take materials away between choosing and sending or lose the answer, to see
// that the choice follows the bag. The red points are checked without the practice server's data,
// from pushed messages that describe a whole state.
constexpr int kWindow = 445, kToken = 62000, kBox = 35081, kSoul = 62100, kHide = 62042;
// Numbers of the window's tabs, handed to open() as its tag.
enum { HelpFight = 1, Strengthen };

struct AnimalsGame : testing::Test, Game {
    AnimalsGame() { enter(360); }
    GodAnimalController& animals() { return GodAnimalController::getInstance(); }
    // Gives the id of the first piece found of a kind, or 0 when the animals' bag has none.
    int64_t ofKind(int bid) {
        for (const auto& [id, item] : animals().animalBag)
            if (item.bid == bid) return id;
        return 0;
    }
    void select(size_t at) {
        shown<ListView>("ListView_LieBiao").item(at)->find("Button_cell")->tap();
        run(0.2);
    }
    // Compares the caption exactly, its inner spaces included. An unknown caption is recorded as a
    // failure and taps nothing.
    void press(std::string_view caption) {  // a button of the item tips
        for (Node* row : shown<ListView>("ListView_Button").items())
            if (row->find<Label>("Text_MuBan")->text() == caption) {
                row->find("Button_MuBan")->tap();
                return run(1);
            }
        ADD_FAILURE() << caption;
    }
    Node& cell(size_t at) {  // of the bag in front
        auto& list = shown<ListView>("ListView_BeiBao");
        const size_t perLine = list.item(0)->children().size();
        return *list.item(at / perLine)->children()[at % perLine];
    }
    void tapCell(size_t at) {
        cell(at).child<ItemIcon>("ButtonFrame")->tap();
        run(0.2);
    }
};

}  // namespace

TEST_F(AnimalsGame, TheFifthPieceWakesAnAnimalThatHelpsOnceThereIsAPlace) {
    open(kWindow, Tag{HelpFight});
    // Row 1 is animal 2, whose pieces are counted below.
    select(1);
    EXPECT_FALSE(shown<Button>("Button_ZhuZhan").isTouchable());
    tap("Button_BeiBao");
    run(0.5);
    shown("Image_ZhuangBei5").tap();  // what fits there comes first
    run(0.2);
    tapCell(0);
    press("穿  戴");
    run(1);
    EXPECT_EQ(animals().wornCount(2), 5);
    EXPECT_TRUE(shown<Button>("Button_ZhuZhan").isTouchable());
    tap("Button_ZhuZhan");  // the only place is taken: the server says so
    run(0.5);
    EXPECT_EQ(toast(), "助战位已满");

    // Taken with five pieces on but before the animal helps. The same value comes back at the end,
    // when they are off, so the pieces add to the role's power only while their animal helps.
    const int64_t power = record().all.info().power();
    tap("Button_JiaHao");
    EXPECT_THAT(asked(), HasSubstr("驭兽令×1"));
    tap("ButtonYes");
    run(0.5);
    EXPECT_EQ(text("Text_ShuLiang"), "1/2");
    for (int taps = 0; taps < 2; ++taps) tap("Button_ZhuZhan");  // a double tap doesn't call it back
    run(0.5);
    EXPECT_EQ(text("Text_ShuLiang"), "2/2");
    EXPECT_EQ(text("Text_ZhuZhan"), "召  回");
    EXPECT_GT(record().all.info().power(), power);
    EXPECT_EQ(RoleBagController::getInstance().getBagItemNumByBid(kToken), 1);

    tap("Button_XieXia");  // it helps: asks first
    // Nothing comes off while the question is open.
    EXPECT_EQ(animals().wornCount(2), 5);
    tap("ButtonYes");
    run(0.5);
    EXPECT_EQ(animals().wornCount(2), 0);
    EXPECT_EQ(text("Text_ShuLiang"), "1/2");
    EXPECT_EQ(record().all.info().power(), power);
}

TEST_F(AnimalsGame, MaterialsRaiseAPieceAndNoMoreAreTakenThanItNeeds) {
    open(kWindow, Tag{Strengthen});
    EXPECT_FALSE(GM::hasRedPoint(&shown("Button2")));
    EXPECT_EQ(text("Text_ShenLi"), "0/30");
    tapCell(0);
    EXPECT_EQ(text("Text_ShenLi"), "0+50/30");
    EXPECT_EQ(text("Text_XiaYiJi"), "+1");
    shown<CheckBox>("CheckBox_Shuang").tap();
    run(0.1);
    EXPECT_EQ(text("Text_ShenLi"), "0+100/30");
    EXPECT_EQ(text("TextGold"), "2");
    // Back to the single value: of the 50, 30 pay for +1 and the other 20 stay towards the next
    // 50.
    shown<CheckBox>("CheckBox_Shuang").tap();
    tap("Button_QiangHua");
    tap("Button_QiangHua");  // twice: once
    run(1);
    EXPECT_EQ(requests<msg::c13918>().size(), 1);
    EXPECT_EQ(text("Text_DangQianJi"), "+1");
    EXPECT_EQ(text("Text_ShenLi"), "20/50");

    // All that the bag has is more than the highest level needs: the best stay.
    const size_t held = animals().animalBag.size();
    shown<CheckBox>("CheckBox_Quan").tap();
    run(0.1);
    tap("Button_QiangHua");
    run(1);
    const size_t used = held - animals().animalBag.size();
    EXPECT_GT(used, 4);
    EXPECT_LT(used, held);
    EXPECT_EQ(text("Text_ShenLi"), "MAX");
    EXPECT_FALSE(shown<CheckBox>("CheckBox_Quan").isChecked());
}

TEST_F(AnimalsGame, AMaterialThatLeftTheBagIsNotSent) {
    open(kWindow, Tag{Strengthen});
    tapCell(0);
    tapCell(1);
    // This has to be one of the two chosen, or the request would still list both.
    const int64_t gone = ofKind(kSoul);
    animals().c13921(gone);
    run(0.5);
    requests<msg::c13918>();
    tap("Button_QiangHua");
    run(0.5);
    const auto asks = requests<msg::c13918>();
    ASSERT_EQ(asks.size(), 1);
    EXPECT_EQ(asks[0].list_size(), 1);
    EXPECT_NE(asks[0].list(0), gone);
}

TEST_F(AnimalsGame, MaterialsUsedWhileTheConnectionDroppedAreGone) {
    open(kWindow, Tag{Strengthen});
    tapCell(0);
    tapCell(1);
    const size_t held = animals().animalBag.size();
    const std::string before = text("Text_ShenLi");
    // The server carries out the strengthening but its answer is lost, so the client learns of it
    // after coming back.
    loseAnswer(*this, [&] { tap("Button_QiangHua"); });
    EXPECT_EQ(animals().animalBag.size(), held - 2);
    EXPECT_NE(text("Text_ShenLi"), before);
    requests<msg::c13918>();
    tap("Button_QiangHua");
    run(0.5);
    EXPECT_TRUE(requests<msg::c13918>().empty()) << "nothing is selected any more";
}

TEST_F(AnimalsGame, TheirEquipmentGoesIntoTheirOwnBag) {
    const size_t held = animals().animalBag.size();
    record().addItem(kHide, 2);
    run(0.5);
    EXPECT_EQ(animals().animalBag.size(), held + 2);
    EXPECT_EQ(RoleBagController::getInstance().getBagItemNumByBid(kHide), 0);
    const BagItem* box = RoleBagController::getInstance().getBagItemByBid(kBox);
    ASSERT_TRUE(box);
    RoleBagController::getInstance().c10510("bag", box->id, 3);
    run(1);
    // Two hides came before, and the three boxes add three pieces: 2 + 3.
    EXPECT_EQ(animals().animalBag.size(), held + 5);
    EXPECT_TRUE(isShown("Panel_FuWenJieJing"));
}

TEST_F(AnimalsGame, RedPointsTellWhatCanBeDone) {
    // Animal 1 takes white pieces, 3 purple ones for its first two parts.
    const struct {
        // state fills s13911 and bag fills s13913; the flags are the red points expected from the
        // two together.
        const char *what, *state, *bag;
        // A better kind counts even against a worn piece of lev 5. One of the same kind is mere
        // material for strengthening, and unknown ids light nothing.
        bool canHelp, strengthen, better;
    } cases[] = {
        {"nothing", "help_num: 1", "", false, false, false},
        {"one is whole",
            "help_num: 1 animal_list { bid: 2 part_list { id: 1 bid: 62002 is_part: 1 } part_list { id: 2 bid: 62012 is_part: 1 } "
            "part_list { id: 3 bid: 62022 is_part: 1 } part_list { id: 4 bid: 62032 is_part: 1 } part_list { id: 5 bid: 62042 is_part: 1 } "
            "}",
            "", true, false, false},
        {"no place", "follow_bids: 1 help_num: 1", "backpack { id: 9 bid: 62100 is_part: 2 }", false, false, false},
        {"a better one", "follow_bids: 1 help_num: 1 animal_list { bid: 1 part_list { id: 1 bid: 62002 is_part: 1 lev: 5 } }",
            "backpack { id: 9 bid: 62003 is_part: 1 }", false, false, true},
        {"as good", "follow_bids: 1 help_num: 1 animal_list { bid: 1 part_list { id: 1 bid: 62002 is_part: 1 } }",
            "backpack { id: 9 bid: 62002 is_part: 1 }", false, true, false},
        {"unknown pieces", "help_num: 1 animal_list { bid: 1 part_list { id: 1 bid: 99 is_part: 1 } }",
            "backpack { id: 9 bid: 98 is_part: 1 }", false, false, false},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        // Clears what an earlier case put in, so that each one starts from its own bag.
        animals().animalBag.clear();
        push(fmt::format("s13911 {{ {} }} s13913 {{ {} }}", c.state, c.bag));
        const auto& reds = animals().redPointInfo;
        EXPECT_THAT((std::vector{reds.canHelp, reds.strengthen, reds.better}), ElementsAre(c.canHelp, c.strengthen, c.better));
    }

    // Animal 2 is whole, but animal 1 holds the single place, so no red point shows until max_num
    // rises to 2.
    animals().animalBag.clear();
    push(fmt::format("s13911 {{ follow_bids: 1 {} }} s13913 {{}}", cases[1].state));
    open(kWindow, Tag{HelpFight});
    EXPECT_FALSE(GM::hasRedPoint(&shown("Button1")));
    push("s13915 { code: 1 max_num: 2 }");  // a place was bought
    EXPECT_TRUE(GM::hasRedPoint(&shown("Button1")));
}

TEST_F(AnimalsGame, TheConsoleTakesPartsOfTheirListAway) {
    open(kWindow, Tag{HelpFight});
    c11016("神兽调试 3");
    // The reference is kept over both commands, so the row has to live on while they change it.
    Node& cell = *shown<ListView>("ListView_LieBiao").item(0);
    EXPECT_FALSE(cell.find("Text_MingZi")->isShown());
    EXPECT_TRUE(cell.find("Image_ShenShou")->isShown());
    // 4 brings the names back and leaves the pictures in colour.
    c11016("神兽调试 4");
    EXPECT_TRUE(cell.find("Text_MingZi")->isShown());
    EXPECT_FALSE(cell.find<Image>("Image_ShenShou")->isGrey());
}
