// Runes: what is worn, raised, taken apart, composed and bought.
#include <gmock/gmock.h>

#include "controls/RuneIcon.h"
#include "core/pop/MainUI.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/items/RuneController.h"
#include "ctrl/items/ShopController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/start/ForceUpController.h"
#include "engine/ui/Button.h"
#include "practice/RoleRecord.h"
#include "practice/items/Runes.h"
#include "rune.pb.h"
#include "tests/Game.h"
#include "tests/LostAnswer.h"

namespace {

using testing::ElementsAre;

constexpr int kWindow = 131, kBag = 329;
constexpr int kEssence = 15, kPieces = 16, kStones = 17;

// Tests set up the role's runes with hold(), then act through windows or pushed answers and
// compare what the controller keeps. isRed holds the last state sent for red tip 107.
struct Runes : testing::Test, Game {
    RuneController& runes = RuneController::getInstance();
    bool isRed = false;

    Runes() {
        enter(70);
        EventManager::on(owner_, EVENT_MAINUI_RED_TIPS, [this](const MainUIRedTips& tips) {
            if (tips.id == 107) isRed = tips.state;
        });
    }

    // The role has these runes and no others, by slot and in the bag.
    void hold(const std::map<int, int>& worn, const std::vector<int>& bag) {
        // Writes the practice server's state directly and then has the controller ask for it, so
        // both sides agree after run(). A rune of 0 makes an open but empty slot, while a position
        // missing from the map is no slot at all: {{1, 0}} is one empty slot.
        auto& slots = *player().state<msg::s12301>().mutable_list();
        slots.Clear();
        player().state<msg::s12300>().clear_list();
        // Worn runes and those in the bag draw from one counter, starting at 101, so no two share
        // an id.
        int id = 100;
        for (const auto& [pos, rune] : worn) {
            msg::RuneSlot& slot = *slots.Add();
            slot.set_pos(pos);
            slot.set_is_open(1);
            if (rune) make(*slot.mutable_rune(), ++id, rune);
        }
        for (const int rune : bag) make(*player().state<msg::s12300>().add_list(), ++id, rune);
        // The slots known to the client are dropped first, so that none from an earlier state
        // outlives the answers.
        runes.runeList.clear();
        runes.c12300();
        runes.c12301();
        run();
    }
    // A kind is type * 1000 + quality * 100 + level, so 18301 is type 18, quality 3, level 1.
    // Quality has one digit and level two.
    static void make(msg::Rune& rune, int id, int kind) {
        rune.set_id(id), rune.set_type(kind / 1000), rune.set_qly(kind / 100 % 10), rune.set_lev(kind % 100);
    }

    // Keeps the list's own order, so comparing with ElementsAre also checks the sorting.
    std::vector<int> bag() {
        std::vector<int> ids;
        for (const Rune& rune : runes.runeBagList) ids.push_back(rune.runeId());
        return ids;
    }
    // -1 means there is no such slot, while an open slot without a rune gives 0.
    int wornAt(int pos) { return runes.runeList.contains(pos) ? runes.runeList[pos].runeId() : -1; }
    Node& slot(int pos) { return shown(fmt::format("Image_FuWenCao{}", pos)); }
    // Counts cells across the rows: with two to a line, cell 3 is the second child of the second
    // row. The index must exist, as nothing is checked here.
    Node& cell(const char* list, size_t at, size_t perLine) { return *shown<ListView>(list).item(at / perLine)->children()[at % perLine]; }
    int64_t held(int currency) { return record().asset(currency); }

private:
    Owner owner_;
};

}  // namespace

// --- The tables

TEST(RuneTables, LevelsComeFromExperience) {
    // No role enters, as the tables can be read with the game merely set up.
    const Game game;
    // The experience is added to that of the rune's own level. For 1001, 885 isn't enough and 886
    // reaches 1002; a huge amount stops at level 5. An unknown id gives a row whose fields read as
    // 0, hence 0.
    const struct {
        int id;
        int64_t exp;
        int reached;
    } cases[] = {{1001, 0, 1001}, {1001, 885, 1001}, {1001, 886, 1002}, {1002, 979, 1003}, {1001, 1'000'000'000, 1005}, {999, 5, 0}};
    for (const auto& [id, exp, reached] : cases) {
        const Value& row = RuneConfig::getExpCanUpLevData(id, exp);
        EXPECT_EQ(RuneConfig::getRuneId(row["type"].toInt(), row["qly"].toInt(), row["lev"].toInt()), reached) << id << " + " << exp;
    }
}

TEST(RuneTables, TheTowerHasEightFloorsAClass) {
    const Game game;
    // The last digit is the floor, 1 to 8, and the rest is the class, so 18 is followed by 21.
    // From 0 the way leads to 11, the top floor 108 leads to itself, and 19, being no floor, gives
    // 0.
    for (const auto& [floor, next] : {std::pair(0, 11), {11, 12}, {18, 21}, {108, 108}, {19, 0}})
        EXPECT_EQ(RuneConfig::getNextRuneTower(floor), next) << floor;
    // Once 18 is passed the tower shows the next class, with its highest floor, 28, in front.
    const auto floors = RuneConfig::getCurRuneTowerData(18);
    ASSERT_EQ(floors.size(), 8u);
    EXPECT_EQ(floors[0].floor, 28);
    EXPECT_EQ(floors[0].rewardText, "开启符文槽、解锁符文");
    // A reward mixes two kinds of numbers, told apart by isType: here slot 5 is opened and rune
    // types 7 and 8 are unlocked.
    std::vector<std::pair<bool, int>> opened;
    for (const auto& one : floors[0].reward) opened.emplace_back(one.isType, one.id);
    EXPECT_THAT(opened, ElementsAre(std::pair(false, 5), std::pair(true, 7), std::pair(true, 8)));
    EXPECT_EQ(RuneConfig::getRuneTowerPosTip(2), "通关聚灵塔第四层后开启");
    EXPECT_EQ(RuneConfig::getNextRunePosTip(8), "");
}

// --- The controller

TEST_F(Runes, ArriveInFrontUntilTheBagIsSorted) {
    hold({{1, 0}}, {1101});
    push(
        "s12305 { rune { id: 1 type: 99 qly: 3 lev: 1 } rune { id: 2 type: 100 qly: 4 lev: 1 } rune { id: 3 type: 2 qly: 1 lev: 1 } rune { "
        "id: 4 type: 2 qly: 1 lev: 2 } rune { id: 5 type: 999 lev: 1 } }");
    // Each arriving rune goes to the front, so the last one pushed comes first and the one held
    // before comes last.
    EXPECT_THAT(bag(), ElementsAre(2102, 2101, 100401, 99301, 1101)) << "one that no table knows is left out";
    runes.sortRuneBagList();
    // Level decides first, which puts 2102 ahead. Types 99 and 100 go to the end in spite of their
    // higher quality.
    EXPECT_THAT(bag(), ElementsAre(2102, 1101, 2101, 99301, 100401));
    // Id 3 is the 2101 pushed above. Id 77 isn't in the bag and is passed over without harm to the
    // rest.
    push("s12304 { id: 3 id: 77 }");
    EXPECT_THAT(bag(), ElementsAre(2102, 1101, 99301, 100401));
}

TEST_F(Runes, TheDotFollowsWhatCanBeDone) {
    // Adding the negative of what is held brings it to exactly zero, whatever the role came with.
    record().addAsset(kEssence, -held(kEssence));
    hold({{1, 1101}}, {100401, 99401});
    EXPECT_FALSE(isRed) << "essence and crystals are not for wearing";
    // 1063 is just what raising 1101 costs: with one less, the dot goes out again. A change of
    // essence is given six seconds to reach the dot, while pushed runes are checked at once.
    record().addAsset(kEssence, 1063);
    run(6);
    EXPECT_TRUE(isRed) << "enough to raise it";
    record().addAsset(kEssence, -1);
    run(6);
    EXPECT_FALSE(isRed);
    // 1201 has the type of the worn 1101 and a higher quality, so it's worth a swap. Taking it
    // away puts the dot out.
    push("s12305 { rune { id: 1 type: 1 qly: 2 lev: 1 } }");
    EXPECT_TRUE(isRed) << "a better one";
    push("s12304 { id: 1 }");
    EXPECT_FALSE(isRed);

    // This entry asks for more than the dot does: an empty slot alone lights the dot, but the
    // entry is due only once the bag has a rune that can go there.
    const auto isWay = [] { return ForceUpController::getInstance().isDue(Value::parseJson(R"({"id": 16})")); };
    push("s12311 { code: 1 pos: 2 }");
    EXPECT_TRUE(isRed) << "an empty slot";
    EXPECT_FALSE(isWay()) << "but nothing to put there";
    // Type 5 isn't worn yet, so even the lowest quality fits the empty slot.
    push("s12305 { rune { id: 2 type: 5 qly: 0 lev: 1 } }");
    EXPECT_TRUE(isWay());
}

TEST_F(Runes, AFullBagLeadsToTheResolveTab) {
    // Both refusals carry code 0 and differ only in their text. The first is just toasted, the
    // second asks whether to clear the bag and leads on to it.
    push("s12318 { code: 0 msg: '元宝不足' }");
    EXPECT_EQ(toast(), "元宝不足");
    EXPECT_EQ(asked(), "");
    push("s12318 { code: 0 msg: '您的符文背包满了，请先清理哦！' }");
    tap("ButtonYes");
    run(0.5);
    EXPECT_TRUE(isShown("Button_FenJie"));
}

// --- The slots

TEST_F(Runes, AreWornRaisedAndReplaced) {
    // The better 1201 stands before 1101 in the list, so cell 1 is the weaker one. The crystal
    // counts towards the 3 of 200 places, too.
    hold({{1, 0}}, {1101, 1201, 99101});
    record().addAsset(kEssence, 10'000);
    run();
    // Taken before anything is worn, so the later comparison shows that the rune really adds to
    // the role's power.
    const int64_t power = record().all.info().power();
    open(kWindow);
    EXPECT_TRUE(isShown("Text_TiShi"));
    slot(1).tap();
    run(0.5);
    EXPECT_EQ(text("Text_RongLiang"), "3/200");
    // The second tap falls while the first is still being answered. It must neither keep the
    // window open nor change what is worn.
    cell("ListView_BeiBao", 1, 2).tap();  // the weaker one
    cell("ListView_BeiBao", 1, 2).tap();
    run(1);
    EXPECT_FALSE(UIManager::getRunningUILayer(kBag));
    EXPECT_EQ(wornAt(1), 1101);
    EXPECT_GT(record().all.info().power(), power);
    EXPECT_EQ(text("Text_Word_Name"), "破军Lv.1");
    EXPECT_TRUE(isShown("Image_JianTou")) << "there is a better one";

    tap("Button_ShengJi");
    tap("Button_ShengJi");
    run(1);
    EXPECT_EQ(wornAt(1), 1102) << "two quick taps raise it once";
    tap("ButtonTiHuan");
    run(0.5);
    cell("ListView_BeiBao", 0, 2).tap();
    run(1);
    EXPECT_EQ(wornAt(1), 1201);
    // The replaced rune goes back into the bag with the level it was raised to. The order doesn't
    // matter here.
    EXPECT_THAT(bag(), testing::UnorderedElementsAre(99101, 1102));
    // Slot 2 isn't among those held, so tapping it tells which floor opens it instead of opening
    // the bag.
    slot(2).tap();
    EXPECT_EQ(toast(), "通关聚灵塔第四层后开启");
}

TEST_F(Runes, WhatOtherSlotsGiveComesLast) {
    // The bag is opened for slot 2 while slot 1 wears type 1. So 1401 comes last although it has
    // the highest quality of the four.
    hold({{1, 1101}, {2, 0}}, {1401, 3001, 2001, 2101});
    open(kBag, 2);
    std::vector<std::string> names;
    for (size_t i = 0; i < 4; ++i) names.push_back(textOf(*cell("ListView_BeiBao", i, 2).find("Text_Name")));
    EXPECT_THAT(names, ElementsAre("长生Lv.1", "长生Lv.1", "磐石Lv.1", "破军Lv.1"));
    EXPECT_TRUE(cell("ListView_BeiBao", 3, 2).find("Image_YiYou")->isVisible());
    cell("ListView_BeiBao", 3, 2).tap();
    run(1);
    // The refused rune leaves the window open, so that another can be chosen.
    EXPECT_EQ(toast(), "已镶嵌相同属性的符文");
    EXPECT_TRUE(UIManager::getRunningUILayer(kBag));
}

TEST_F(Runes, WithoutEssenceTheShopOffersSome) {
    record().addAsset(kEssence, -held(kEssence));
    hold({{1, 1101}}, {});
    open(kWindow);
    // The result is dropped on purpose: it clears requests sent earlier, so the check after the
    // tap sees only new ones.
    requests<msg::c12317>();
    tap("Button_ShengJi");
    run(0.5);
    EXPECT_TRUE(requests<msg::c12317>().empty());
    EXPECT_TRUE(isShown("Panel_jiajian"));  // how many of the boxes that hold some
    tapBeside();
    // With the weekly limit reached, the same tap offers a list of other ways instead of the box
    // purchase.
    ShopController::getInstance().limitList[3001] = 99;  // no more this week
    tap("Button_ShengJi");
    run(0.5);
    shown<ListView>("ListView_Button").item(0)->find("Button_MuBan")->tap();
    run(0.5);
    EXPECT_TRUE(UIManager::getRunningUILayer(492)) << "the other ways to get some";
}

// --- Taking them apart

TEST_F(Runes, AreTakenApartByQuality) {
    hold({{1, 0}}, {1001, 2101, 3201, 18301, 99301});
    open(kWindow, Tag{2});
    const int64_t essence = held(kEssence);
    // 1001 gives 100, 2101 gives 160 and the crystal 99301 gives 1590. 3201 and 18301 aren't
    // chosen beforehand, as their quality is higher.
    EXPECT_EQ(text("Text_ZengJiaShu"), fmt::format("+{}", 100 + 160 + 1590)) << "white, blue and all crystals";
    shown<CheckBox>("CheckBox_0").tap();
    EXPECT_EQ(text("Text_ZengJiaShu"), fmt::format("+{}", 160 + 1590));
    // Tapping a chosen rune takes it out of the sum. The changed sum must outlast a dropped
    // connection and the fresh data that follows, which would otherwise choose the rune again.
    Node& spared = cell("ListView_CangKu", 0, 2);
    spared.tap();
    const std::string rest = text("Text_ZengJiaShu");
    practice.cut();
    run(5);
    EXPECT_EQ(text("Text_ZengJiaShu"), rest) << "what the player spares stays spared";
    spared.tap();

    // The first attempt is refused once: the reason is toasted and all five runes stay. The button
    // must work again afterwards, which the next taps show.
    practice.answerOnce("c12316", "s12316 { code: 0 msg: '稍后再试' }");
    tap("Button_FenJie");
    run(0.6);
    EXPECT_EQ(toast(), "稍后再试");
    EXPECT_EQ(runes.runeBagList.size(), 5u);
    // Two quick taps pay out once: essence grows by 1750, not by twice that.
    tap("Button_FenJie");
    tap("Button_FenJie");
    run(2.5);
    EXPECT_EQ(held(kEssence), essence + 160 + 1590);
    EXPECT_THAT(bag(), ElementsAre(18301, 3201, 1001));

    const int64_t stones = held(kStones);
    cell("ListView_CangKu", 0, 4).tap();  // an orange one
    tap("Button_FenJie");
    // 18301 isn't taken apart at once as the lesser ones were. The player is asked first, and the
    // stones come only after the yes.
    EXPECT_NE(asked(), "");
    tap("ButtonYes");
    run(2.5);
    EXPECT_EQ(held(kStones), stones + 60) << "what its composing costs comes back";
}

TEST_F(Runes, ALongBagShowsAsItIsScrolled) {
    hold({{1, 0}}, std::vector<int>(200, 1401));
    open(kWindow, Tag{2});
    auto& list = shown<ListView>("ListView_CangKu");
    // Rows are made as they are needed: fewer than ten at first, and more with each jump to the
    // end. 200 runes at four to a row make 50.
    EXPECT_LT(list.items().size(), 10u);
    for (int i = 0; i < 12; ++i) list.jumpToPercent(100), run();
    EXPECT_EQ(list.items().size(), 50u);
}

TEST_F(Runes, AnAnswerThatWasLostIsMadeUpFor) {
    hold({{1, 1101}}, {1001});
    record().addAsset(kEssence, 5000);
    run();
    open(kWindow);
    // The server carries out the raise but its answer doesn't arrive. The client has to show level
    // 2 from what it asks for afterwards, not from the answer.
    loseAnswer(*this, [&] { tap("Button_ShengJi"); });
    EXPECT_EQ(wornAt(1), 1102);
    EXPECT_EQ(text("Text_Word_Name"), "破军Lv.2");

    tap("ButtonTiHuan");
    run(0.5);
    loseAnswer(*this, [&] { cell("ListView_BeiBao", 0, 2).tap(); });
    // 1102 came back into the bag when 1001 took its place, so a list drawn from old data would
    // still show 1001 here.
    EXPECT_EQ(textOf(*cell("ListView_BeiBao", 0, 2).find("Text_Name")), "破军Lv.2") << "the one that was worn";
}

// --- Composing

TEST_F(Runes, ComposingTakesWornOnesAndKeepsTheirLevels) {
    // Floor 18 is far enough for the first rune of the group but not for the second, whose tap
    // names the floor it needs.
    passRuneTower(player(), 18);
    // The composed rune takes 1305 out of slot 1, although 1301 lies in the bag, and so comes out
    // as 18305 with level 5. 2302 is used up as well, which leaves slot 1 empty and 1301 over.
    hold({{1, 1305}, {2, 4101}}, {1301, 2302});
    record().addAsset(kStones, 100);
    const int64_t stones = record().asset(kStones);
    run();
    open(kWindow);
    slot(1).tap();
    open(kWindow, Tag{4});
    auto& groups = shown<ListView>("listview");
    groups.item(0)->tap();
    run(0.5);
    EXPECT_FALSE(isShown("Button_HeCheng"));
    groups.item(1)->childTagged(2)->tap();
    EXPECT_EQ(toast(), "通关炼魂塔8层后解锁");
    groups.item(1)->childTagged(1)->tap();
    run(0.5);
    // The second tap must not start another composing. The later single tap shows that the runes
    // no longer suffice.
    tap("Button_HeCheng");
    tap("Button_HeCheng");
    run(1);
    EXPECT_EQ(wornAt(1), 0);
    EXPECT_THAT(bag(), ElementsAre(18305, 1301));
    EXPECT_LT(record().asset(kStones), stones);
    tap("Button_HeCheng");
    EXPECT_EQ(toast(), "合成所需的符文不足");
}

TEST_F(Runes, AnotherOneIsSelectedWhenTheSelectedOneIsUsedUp) {
    hold({{1, 1101}, {2, 4101}}, {});
    open(kWindow);
    slot(1).tap();
    EXPECT_EQ(text("Text_Word_Name"), "破军Lv.1");
    // An empty rune message means the slot has been emptied. The selection then moves to slot 2,
    // where a rune is still worn, and with the last one gone the details are hidden.
    push("s12307 { pos { pos: 1 is_open: 1 rune {} } }");
    run();
    EXPECT_EQ(text("Text_Word_Name"), "天眼Lv.1");
    EXPECT_TRUE(slot(1).find("Button_Jia")->isVisible());
    push("s12307 { pos { pos: 2 is_open: 1 rune {} } }");
    run();
    EXPECT_FALSE(isShown("Panel_You"));
}

// --- Exchange, boxes and tips

TEST_F(Runes, AreBoughtForPieces) {
    hold({{1, 0}}, {});
    // Exactly what the three purchases below cost together, so the pieces end at 0 and a wrong
    // price or count would show.
    record().addAsset(kPieces, 2400 + 150 - held(kPieces));
    run();
    open(kWindow, Tag{3});
    const auto buy = [&](size_t at) {
        cell("ListView", at, 3).find("Button_DuiHuan")->tap();
        run(0.5);
    };
    buy(0);
    // Raises the quantity from one to two, hence two of the same rune in the bag.
    tap("Button_Jia");
    // Searched inside the quantity window, because the cells of the list behind it have a button
    // of the same name.
    Stage::scene()->find("DuiHuanShuLiang")->find("Button_DuiHuan")->tap();
    run(1);
    EXPECT_THAT(bag(), ElementsAre(100301, 100301));
    EXPECT_FALSE(isShown("Button_QueDing")) << "essence is no news";
    buy(2);
    Stage::scene()->find("DuiHuanShuLiang")->find("Button_DuiHuan")->tap();
    run(1);
    EXPECT_TRUE(isShown("Button_QueDing"));
    EXPECT_EQ(runes.runeBagList.size(), 3u);
    EXPECT_EQ(held(kPieces), 0);
}

TEST_F(Runes, ComeOutOfBoxes) {
    hold({{1, 0}}, {});
    record().addItem(32760, 3);
    run();
    ItemTips{.bid = 32760, .uiId = 311}.show();
    run(0.5);
    EXPECT_EQ(text("Text_LeiXing"), "符文宝箱");
    UIManager::closeRunningUILayer("common.ItemTips");
    // The items are copied into a variable first, since std::ranges::find on a temporary gives no
    // usable iterator.
    const auto boxes = record().bag().items();
    const auto box = std::ranges::find(boxes, 32760, &msg::BagItem::bid);
    // Opening goes by the id of the stack in the bag, not by the kind of item. Two of the three
    // boxes are opened, and the third is left for the check below.
    RoleBagController::getInstance().c10510("bag", box->id(), 2);
    run(1);
    EXPECT_EQ(runes.runeBagList.size(), 2u);
    EXPECT_EQ(text("Text_RongHeShiShuLiang"), "10");
    // 200 runes fill the bag, so the third box can't be opened without making room.
    hold({{1, 0}}, std::vector<int>(200, 1001));
    tap("Button_ShiYong");  // the next box
    run();
    EXPECT_NE(asked(), "") << "whether to make room";
}

TEST_F(Runes, TipsSlideAsideForTheWaysToGetOne) {
    UIManager::addTipLayer(UIer::create("common.RuneTipsGain", Args(5401)));
    run(0.5);
    // Kept to check that the panel first moves to the left and then returns to exactly this place.
    const float home = shown("Panel_TiShiKuang").position().x;
    tap("Button_HuoDe");
    run(1);
    EXPECT_LT(shown("Panel_TiShiKuang").position().x, home);
    EXPECT_TRUE(isShown("SourceTips"));
    tap("Button_HuoDe");
    run(1);
    EXPECT_EQ(shown("Panel_TiShiKuang").position().x, home);
    EXPECT_FALSE(isShown("SourceTips"));
}
