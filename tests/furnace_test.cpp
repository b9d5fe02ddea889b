// The furnace and its recipes, against the practice server.
#include <gmock/gmock.h>

#include "compose.pb.h"
#include "controls/GroupList.h"
#include "controls/ItemIcon.h"
#include "core/config/GameConfig.h"
#include "core/config/Hooks.h"
#include "core/config/ItemConfig.h"
#include "core/config/ItemSourceConfig.h"
#include "core/item/ItemTips.h"
#include "core/network/Neter.h"
#include "core/pop/GameLinkUtil.h"
#include "core/pop/MainUI.h"
#include "core/system/EventManager.h"
#include "core/system/GlobalManager.h"
#include "ctrl/items/ComposeController.h"
#include "ctrl/items/RoleBagController.h"
#include "practice/RoleRecord.h"
#include "tests/Game.h"

namespace {

using testing::ElementsAre, testing::HasSubstr, testing::IsEmpty, testing::SizeIs;
using Bag = std::map<int, int64_t>;

// The first two are ids of UI layers; kCoin is the code of the asset that recipes are paid with.
constexpr int kFurnace = 21, kTips = 335, kCoin = 5;
// Each better item is made from the one named before it: five ore make one better ore, three to
// five boots go into a try for better ones, and a ring needs a second ring and ten stones.
constexpr int kOre = 20700, kBetterOre = 20701, kBoots = 13014, kBetterBoots = 13015, kRing = 15215, kBetterRing = 15216, kRingStone = 20751;

// Items are given through the server's record, or pushed to the client alone where both sides
// shall disagree. The methods hold and open hide those of Game, so the base version has to be
// called by its full name.
struct Furnace : testing::Test, Game {
    ComposeController& furnace = ComposeController::getInstance();
    RoleBagController& bag = RoleBagController::getInstance();

    Furnace() {
        enter(60);
        run(1);
    }
    // The role holds exactly so many of them.
    void hold(const Bag& items) {
        // Clears each item first, so that pieces the role had before don't count. A number of 0
        // thus means none at all, and items not named here are left as they are.
        for (const auto& [bid, num] : items) {
            Game::hold(bid, 0);
            if (num) record().gain({itemOf(bid, num)});
        }
        run(0.5);
    }
    // A material opens the page at a recipe that uses it; 0 stands for none.
    void open(int tab, int material = 0) {
        UIManager::loadUILayer(kFurnace, Tag{tab}, BagItem{.bid = material});
        run(0.5);
    }
    void tapGroup(int group) { tap(fmt::format("buttonCell{}", group)), run(0.2); }
    void tapChild(int group, int child) {  // they stand in a row of their own, after their group
        // Groups count from 1 and list items from 0, so the index of a group is that of the row
        // behind its button: group 4 is item 3, its children are item 4. This holds as long as no
        // group above it is unfolded.
        shown<ListView>("listview").item(static_cast<size_t>(group))->childTagged(child)->tap();
        run(0.2);
    }
    std::string countOf(int group, int child) {
        return shown<ListView>("listview").item(static_cast<size_t>(group))->childTagged(child)->find<Label>("Text_KeHeCheng")->text();
    }
    void tapRecipe(int place) { shown("PanelEquip").children().at(static_cast<size_t>(place) - 1)->tap(), run(0.2); }
    // Reads the item that the tips show and closes them, so the next call can't see the same ones.
    // The id has to be read before closing, as the icon belongs to that layer. Gives 0 when no
    // tips are open.
    static int tipsOf() {
        auto* tips = UIManager::getRunningUILayer(kTips);
        const auto* icon = tips ? tips->find<ItemIcon>("ButtonFrame") : nullptr;
        const int bid = icon ? icon->bid() : 0;
        UIManager::closeRunningUILayer(kTips);
        return bid;
    }
    // Gives 0 for a place without an icon, which is how the tests recognise an empty one.
    int iconIn(std::string_view place) {
        const auto* icon = shown(place).child<ItemIcon>("ButtonFrame");
        return icon ? icon->bid() : 0;
    }
};

}  // namespace

TEST_F(Furnace, EveryRecipeIsOfItemsThatExist) {
    const auto known = [](int bid) { return ItemConfig::getItemByBid(bid) != nullptr; };
    for (int kind = ComposeConfig::Ticket; kind <= ComposeConfig::Jewel; ++kind)
        for (const auto& group : ComposeConfig::getComposeGroup(kind)) {
            // A group either has recipes below it, and then at least two, or is a recipe itself.
            // The next check makes sure that it is never both or neither.
            EXPECT_NE(group.group.size(), 1);
            EXPECT_EQ(group.group.empty(), group.compseData.has_value());
            auto recipes = group.group;
            if (group.compseData) recipes.push_back(*group.compseData);
            for (const ItemRecipe& recipe : recipes) {
                EXPECT_TRUE(known(recipe.returnBid) && !recipe.sourceItems.empty()) << recipe.id;
                for (const ItemCost& cost : recipe.sourceItems) EXPECT_TRUE(known(cost.bid) && cost.num > 0) << recipe.id;
            }
        }
    for (const auto& group : ComposeConfig::getEquipComposeGroup())
        for (const auto& type : group.group)
            for (int id : type.ids) {
                const EquipRecipe recipe = ComposeConfig::getEquipComposeById(id);
                EXPECT_TRUE(known(recipe.returnBid) && recipe.slotCount() >= recipe.sourceNum && !recipe.sourceBids.empty()) << id;
                // Recipes for rings, and no others, have to name a piece that is worn.
                EXPECT_EQ(ItemConfig::isRing(recipe.returnBid), recipe.equippedBid != 0) << id;
            }
}

TEST_F(Furnace, TheScarcestMaterialCounts) {
    using Cells = std::vector<ComposeController::Cell>;
    // A cell holds what is there and what is needed. 7 of 3 suffices twice; a second cell with 1
    // of 1 lowers that to once; 2 of 3 is not enough. A recipe without cells gives 0, not an
    // endless number.
    for (const auto& [cells, num] : {std::pair(Cells{{7, 3}}, 2), {Cells{{7, 3}, {1, 1}}, 1}, {Cells{{2, 3}}, 0}, {Cells{}, 0}})
        EXPECT_EQ(ComposeController::getCanComposeNum(cells), num);
}

TEST_F(Furnace, ForgedPiecesAreNoMaterialUnlessTheyAreRings) {
    // The boots 2, 3 and 4 drop out for their strengthening, their taozhuang_id and their jewel,
    // and 5 because it has two stars where one is asked for. The ring 6 passes in spite of level
    // 9. The boots are named twice in the call, yet piece 1 may come just once.
    push(
        fmt::format("s10511 {{ bags {{ bag_code: 'bag' items {{ id: 1 bid: {0} chuanqi_star: 1 }} items {{ id: 2 bid: {0} chuanqi_star: 1 "
                    "strengthen_level: 1 }}"
                    "items {{ id: 3 bid: {0} chuanqi_star: 1 taozhuang_id: 5 }} items {{ id: 4 bid: {0} chuanqi_star: 1 jewels {{ pos: 1 "
                    "bid: 20000 }} }}"
                    "items {{ id: 5 bid: {0} chuanqi_star: 2 }} items {{ id: 6 bid: {1} chuanqi_star: 1 strengthen_level: 9 }} }} }}",
            kBoots, kRing));
    std::vector<int64_t> ids;
    for (const auto& [id, piece] : ComposeConfig::getCanComposeEquip({kBoots, kRing, kBoots}, 1)) ids.push_back(id);
    EXPECT_THAT(ids, ElementsAre(1, 6));
}

TEST_F(Furnace, MaterialsBecomeItemsOnceOrAllAtOnce) {
    // At five ore each, 17 suffice for three: one is made singly, the other two at once, and 2 ore
    // are left. Each costs 5000 coins.
    hold({{kOre, 17}, {kBetterOre, 0}});
    open(1);
    EXPECT_EQ(text("Text_chenggonglv") + text("Text_tongbi"), "00");
    tap("Button_hecheng");
    EXPECT_EQ(toast(), "请先选择要合成的物品");
    tapGroup(1);
    tapChild(1, 1);
    EXPECT_EQ(countOf(1, 1), "可合成：3");
    EXPECT_EQ(iconIn("Panel_yulan"), kBetterOre);
    EXPECT_EQ(iconIn("Image_wupin2"), 0);
    const int64_t coins = record().asset(kCoin);
    tap("Button_hecheng");
    run(0.5);
    EXPECT_EQ(bag.getBagItemNumByBid(kBetterOre), 1);
    EXPECT_EQ(countOf(1, 1), "可合成：2") << "counted anew by itself";
    tap("Button_quanbu");
    run(0.5);
    EXPECT_EQ(bag.getBagItemNumByBid(kBetterOre), 3);
    EXPECT_EQ(bag.getBagItemNumByBid(kOre), 2);
    EXPECT_EQ(record().asset(kCoin), coins - 3 * 5000);
    practice.requests<msg::c11370>();
    tap("Button_quanbu");
    run(0.5);
    // Five are needed and 2 are there, so the window offers the missing 3, and no request to
    // compose goes out.
    EXPECT_EQ(text("Text_ShuLiang"), "3") << "so many are missing, and on sale";
    EXPECT_THAT(requests<msg::c11370>(), IsEmpty());
    // Calling the controller directly goes past the check in the window, so it is the server that
    // refuses here, and the ore must stay untouched.
    furnace.c11370(2001);  // the server has its own eyes
    run(0.5);
    EXPECT_EQ(toast(), "材料不足");
    EXPECT_EQ(bag.getBagItemNumByBid(kOre), 2);
}

TEST_F(Furnace, ATicketNeedsItsMaterialsAndThenTheCoins) {
    hold({{20440, 2}, {20441, 0}, {30500, 0}});
    open(3, 20440);  // leads to its recipe
    tap("Button_hecheng");
    EXPECT_EQ(tipsOf(), 20441);
    hold({{20441, 2}});
    const int64_t coins = record().asset(kCoin);
    // Sets the coins to exactly 9999, one less than a ticket costs. The 10001 added later make
    // 20000, just enough for both tickets.
    record().addAsset(kCoin, 9999 - coins);
    run(0.5);
    tap("Button_hecheng");
    EXPECT_EQ(tipsOf(), GameConfig::MoneyCodeMap(kCoin).itemBid);
    EXPECT_THAT(requests<msg::c11370>(), IsEmpty());
    record().addAsset(kCoin, 10001);
    run(0.5);
    tap("Button_quanbu");
    run(0.5);
    EXPECT_EQ(bag.getBagItemNumByBid(30500), 2);
}

TEST_F(Furnace, PiecesBecomeABetterOneOrAreLost) {
    hold({{kBoots, 0}, {kBetterBoots, 0}});
    msg::BagItem boots = itemOf(kBoots, 48);  // enough for good and bad luck
    boots.set_chuanqi_star(1);
    record().gain({boots});
    run(0.5);
    open(2);
    tapGroup(1);
    tapRecipe(6);
    EXPECT_EQ(text("Text_chenggonglv"), "0%");
    tap("Button_hecheng");
    EXPECT_EQ(toast(), "放入的装备不足");
    int made = 0, failed = 0;
    // A success uses up three pieces and a failure two, so 48 last for 16 to 23 rounds, and the
    // loop ends by the break below.
    for (int i = 0; i < 24; ++i) {
        const int64_t before = bag.getBagItemNumByBid(kBoots);
        tap("Button_fangru");
        EXPECT_EQ(text("Text_chenggonglv"), before >= 5 ? "100%" : before == 4 ? "80%" : "60%");
        // Takes out the fifth and the fourth piece, as far as they were put in, so that each round
        // is tried with three at 60% and can go either way.
        for (int place : {5, 4})
            if (before >= place) shown(fmt::format("Image_zhuangbei{}", place)).child("ButtonClear")->tap();
        EXPECT_EQ(text("Text_chenggonglv"), "60%");
        tap("Button_hecheng");
        EXPECT_THAT(asked(), HasSubstr("60"));
        tap("ButtonYes");
        run(0.5);
        EXPECT_THAT(requests<msg::c11374>(), SizeIs(1));
        const int64_t lost = before - bag.getBagItemNumByBid(kBoots);
        // The number of lost pieces tells how the try ended: three mean a success, two a failure,
        // as one piece then stays.
        lost == 3 ? ++made : ++failed;
        EXPECT_TRUE(lost == 3 || lost == 2) << lost;
        EXPECT_EQ(bag.getBagItemNumByBid(kBetterBoots), made);
        EXPECT_EQ(text("Text_chenggonglv"), "0%") << "the places are free again";
        // Fewer than three pieces would not reach the 60% expected above.
        if (bag.getBagItemNumByBid(kBoots) < 3) break;
    }
    EXPECT_GT(made, 0);
    EXPECT_GT(failed, 0);
    EXPECT_EQ(bag.getBagItemByBid(kBetterBoots)->chuanqi_star, 2);
}

TEST_F(Furnace, BoundPiecesAskAfterTheRateAndARefusalLeavesThemInPlace) {
    // The pieces are pushed to the client alone. The window accepts them, while the server must
    // refuse the request at the end.
    push("s10511 { bags { bag_code: 'bag' } }");  // pieces of which the server knows nothing
    for (int id = 901; id <= 903; ++id)
        push(fmt::format("s10500 {{ bags {{ bag_code: 'bag' items {{ id: {} bid: {} quantity: 1 chuanqi_star: 1 bind: {} }} }} }}", id,
            kBoots, id == 902 ? 1 : 0));
    open(2);
    tapGroup(1);
    tapRecipe(6);
    shown("Image_zhuangbei1").child("Text_zengjia")->tap();
    run(0.2);
    ASSERT_THAT(shown<ListView>("ListView_WuPin").items(), SizeIs(3));
    // Picks the second piece, 902, which is the bound one, for the first place; Button_fangru then
    // fills up with the others. The request must name 902 first.
    shown<ListView>("ListView_WuPin").item(1)->tap();
    run(0.2);
    tap("Button_fangru");
    tap("Button_hecheng");
    EXPECT_THAT(asked(), HasSubstr("成功率"));
    tap("ButtonYes");
    run(0.2);
    EXPECT_THAT(asked(), HasSubstr("绑定"));
    // The first consent alone must not send anything; the request goes out after the second
    // question is answered.
    EXPECT_THAT(requests<msg::c11374>(), IsEmpty());
    tap("ButtonYes");
    run(0.5);
    EXPECT_EQ(requests<msg::c11374>().at(0).eqm_item_ids(0), 902) << "of pieces that fail, the one put in first stays";
    EXPECT_EQ(toast(), "请放入符合要求的装备");
    EXPECT_EQ(iconIn("Image_zhuangbei1"), kBoots);
    EXPECT_EQ(text("Text_chenggonglv"), "60%");
}

TEST_F(Furnace, TheWornRingRises) {
    hold({{kRing, 1}, {kRingStone, 10}});
    // The role already wears such a ring when it enters; the one given above lies in the bag and
    // serves as material.
    const BagItem* worn = bag.getEquipByPos(GameConfig::EquipPos::Ring1);
    ASSERT_EQ(worn->bid, kRing);
    // Kept as a number, as the piece is fetched anew after the change. The same id then shows that
    // the worn ring itself has risen and was not replaced.
    const int64_t id = worn->id;
    open(2);
    tapGroup(4);
    tapChild(4, 2);
    tapRecipe(1);
    EXPECT_EQ(iconIn("Image_zhuangbeiWear"), kRing);
    tap("Button_hecheng");
    EXPECT_EQ(toast(), "放入的装备不足");
    tap("Button_fangru");
    tap("Button_hecheng");
    EXPECT_THAT(asked(), HasSubstr("绑定")) << "the worn one is bound";
    tap("ButtonYes");
    run(0.5);
    worn = bag.getEquipByPos(GameConfig::EquipPos::Ring1);
    EXPECT_EQ(worn->bid, kBetterRing);
    EXPECT_EQ(worn->id, id);
    EXPECT_EQ(worn->chuanqi_star, 3);
    EXPECT_EQ(bag.getBagItemNumByBid(kRing) + bag.getBagItemNumByBid(kRingStone), 0);
    tap("Button_hecheng");  // the worn one fits no more
    EXPECT_EQ(toast(), "放入的装备不足");
}

TEST_F(Furnace, RecipesWithoutAPageAreMadeToo) {
    hold({{61903, 3}, {61900, 0}, {20560, 30}, {10046, 1}, {10047, 0}});
    // Enough coins for both recipes, so that a refusal can't come from the price.
    record().addAsset(kCoin, 2'000'000);
    furnace.c11373(3001);
    run(0.5);
    EXPECT_EQ(bag.getBagItemNumByBid(61900), 1);
    // Without the id of a piece, recipe 4001 is refused although 10046 is in the bag: the request
    // has to name the piece to be used.
    furnace.c11373(4001);
    run(0.5);
    EXPECT_EQ(toast(), "请放入符合要求的装备");
    furnace.c11373(4001, {bag.getBagItemByBid(10046)->id});
    run(0.5);
    EXPECT_EQ(bag.getBagItemNumByBid(10047), 1);
}

TEST_F(Furnace, DotsTellWhatCanBeMadeAndTipsLeadThere) {
    // Both hooks say that everything is open, so the dots depend on the materials alone and not on
    // the role's progress.
    Hooks::isFunctionOpenById.provide(*this, [](int) { return true; });
    Hooks::isFuncOpen.provide(*this, [](std::string_view, std::string_view) { return true; });
    push("s10511 { bags { bag_code: 'bag' } }");
    // Starts as true, so that the false below proves that checkRed() has really sent an event.
    bool isDue = true;
    EventManager::on(*this, EVENT_MAINUI_RED_TIPS, [&](const MainUIRedTips& tips) {
        if (tips.id == 105) isDue = tips.state;
    });
    furnace.checkRed();
    EXPECT_FALSE(isDue);
    push("s10500 { bags { bag_code: 'bag' items { id: 901 bid: 20444 quantity: 1 } items { id: 902 bid: 20445 quantity: 1 } } }");
    // checkRed() is not called again: the new items alone must bring the dot within these six
    // seconds.
    run(6);
    EXPECT_TRUE(isDue);
    ItemTips{.bid = 20444, .item = *bag.getBagItemByBid(20444), .uiId = 311}.show();
    run(0.5);
    // The button is searched by its text, which has two blanks in it, so the test doesn't depend
    // on its place in the list.
    for (Node* row : shown<ListView>("ListView_Button").items())
        if (row->find<Label>("Text_MuBan")->text() == "合  成") {
            row->find("Button_MuBan")->tap();
            break;
        }
    run(0.5);
    EXPECT_TRUE(GM::hasRedPoint(&shown("Button3")));
    EXPECT_FALSE(GM::hasRedPoint(&shown("Button1")));
    EXPECT_EQ(iconIn("Panel_yulan"), 30502);
    UIManager::closeRunningUILayer(kFurnace);
    UIManager::loadUILayer(305, Tag{2, 2}, BagItem{.bid = 20001});  // gems have theirs in the forging window
    run(0.5);
    EXPECT_EQ(iconIn("Panel_yulan"), 20002);
}

TEST_F(Furnace, MaterialsTellWhereTheyAreFound) {
    // A way counts if its link can really be followed. Each material of a ticket or item recipe
    // needs at least one such way, or the tips would lead nowhere.
    const auto leads = [](const Value& way) { return GameLinkUtil::leadsAnywhere(ItemSourceConfig::getWayById(way.toInt())["link"]); };
    for (const int kind : {ComposeConfig::Ticket, ComposeConfig::Item})
        for (const auto& group : ComposeConfig::getComposeGroup(kind))
            for (const ItemRecipe& recipe : group.compseData ? std::vector{*group.compseData} : group.group)
                for (const ItemCost& cost : recipe.sourceItems)
                    EXPECT_TRUE(std::ranges::any_of(ItemSourceConfig::getItemGetways(cost.bid)["wayIds"].items(), leads)) << cost.bid;
    ItemTips{.bid = 20440, .uiId = kFurnace}.show();
    run(0.5);
    shown<ListView>("ListView_Button").item(0)->find("Button_MuBan")->tap();
    run(0.5);
    EXPECT_EQ(text("Text_TuJing"), "野外挂机");
    tap("Panel_Hang");
    run(0.5);
    EXPECT_TRUE(UIManager::getRunningUILayer(UIManager::moduleOf(317)));
}
