// The tips of ornaments, of god animals' equipment, of fashions and of what is sold, and the small ones with a text alone.
#include <gmock/gmock.h>

#include "core/config/DecorationConfig.h"
#include "core/config/GodAnimalConfig.h"
#include "core/config/ItemConfig.h"
#include "core/item/ItemTips.h"
#include "core/system/GetConfig.h"
#include "ctrl/growth/GodAnimalController.h"
#include "ctrl/items/DecorationController.h"
#include "ctrl/role/RoleController.h"
#include "decoration.pb.h"
#include "engine/ui/Box.h"
#include "godanimal.pb.h"
#include "role.pb.h"
#include "tests/Game.h"

namespace {

using testing::ElementsAre;

// Given as uiId, the window from which the tips are opened. It has a say in the buttons and in
// whether a comparison is shown: the same ornament is compared from kDecorationTab but not from
// kBag.
constexpr int kDecorationTab = 2005, kAnimalWindow = 445, kBag = 311;
// kSword is the item in the bag and kSwordFashion the fashion it activates; the two have separate
// numbers, and the requests and lists below must not mix them up.
constexpr int kSeal = 61301, kBlueSeal = 61101, kPill = 62003, kSword = 24400, kSwordFashion = 10000;

// Tests build ItemTips from a kind, perhaps with a held item, a uiId and extra data, open them and
// read the scene. No window has to be open for that; uiId merely says where the tips claim to come
// from.
struct OtherTips : testing::Test, Game {
    OtherTips() { enter(60); }
    // Hides the open() for windows by number that the other fixture gets from Game.
    void open(const ItemTips& tips) {
        tips.show();
        run(0.2);
    }
    // The lines of the list, without gaps and titles of the colour that sections have.
    std::vector<std::string> lines() {
        // Only items that are labels themselves count. Gaps and coloured titles are nodes of other
        // types, for which the cast gives null.
        std::vector<std::string> all;
        for (const Node* one : shown<ListView>("ListView_Zhong").items())
            if (const auto* label = dynamic_cast<const Label*>(one)) all.push_back(label->text());
        return all;
    }
    // What the ornament scores by itself, then the total with its strengthening and the like,
    // joined so that one comparison covers both.
    std::string scores() { return text("FNT_ZhuangBei_PingFen") + "/" + text("FNT_ZongHe_PingFen"); }
    // Tips that show the mark of what is worn.
    static long worn(const Node& below = *Stage::scene()) {
        // Walks the whole scene unless given another root. With a comparison open there are two
        // tips but a single mark, so 1 means that the worn one stands beside the other.
        long count = below.name() == "Image_yizhuangbei" && below.isShown();
        for (const auto& child : below.children()) count += worn(*child);
        return count;
    }
    bool hasButton(std::string_view caption) { return buttonOf(caption); }
    void press(std::string_view caption) {
        Node* button = buttonOf(caption);
        // ASSERT leaves this function, not the test that called it; a missing button is reported
        // and the test goes on to its next check.
        ASSERT_TRUE(button) << caption;
        button->tap();
        run(0.2);
    }

private:
    static Node* buttonOf(std::string_view caption) {
        // The caption and the button are separate children of a row, so the row is found by its
        // label and its button is returned. No list, or a hidden one, means that there are no
        // buttons.
        auto* list = Stage::scene()->find<ListView>("ListView_Button");
        if (!list || !list->isShown()) return nullptr;
        for (Node* row : list->items())
            if (row->find<Label>("Text_MuBan")->text() == caption) return row->find("Button_MuBan");
        return nullptr;
    }
};

}  // namespace

TEST_F(OtherTips, TheTablesAgreeWithTheItems) {
    for (const auto& [id, row] : GetConfig("decoration")["decorationData"].entries()) {
        const ItemInfoVo* item = ItemConfig::getItemByBid(row["id"].toInt());
        ASSERT_TRUE(item && ItemConfig::isDecoration(item->bid)) << id;
        EXPECT_EQ(std::pair(item->name, item->quality), std::pair(row["name"].text(), row["qly"].toInt())) << id;
        // Addresses are compared, not contents: place, stage and quality together have to lead to
        // the very row that the kind leads to. Two rows with the same three values would make one
        // of them fail.
        EXPECT_EQ(&DecorationConfig::getDataByPosAndStage(row["pos"].toInt(), row["stage"].toInt(), row["qly"].toInt()),
            &DecorationConfig::getDataByBid(item->bid))
            << id;
        // The highest level of the stage needs a row of its own, as strengthening can reach it.
        EXPECT_TRUE(DecorationConfig::getLevData(row["pos"].toInt(), DecorationConfig::getStageMaxLev(row["stage"].toInt()))) << id;
        for (const Value& best : DecorationConfig::getBestAttrPreview(row).items())
            EXPECT_TRUE(DecorationConfig::getBestDataById(best.toInt())) << id;
    }
    for (const auto& [id, row] : GetConfig("animal")["equipData"].entries()) {
        const int bid = std::stoi(std::string(id));
        EXPECT_TRUE(ItemConfig::isGodAnimalEquip(bid)) << id;
        EXPECT_TRUE(GodAnimalConfig::getAnimalEquipLevData(bid, GodAnimalConfig::getAnimalEquipMaxLev(bid))) << id;
        // Checked on both sides of the limit: the highest level has data and the next has none, so
        // the maximum is neither too high nor too low.
        EXPECT_FALSE(GodAnimalConfig::getAnimalEquipLevData(bid, GodAnimalConfig::getAnimalEquipMaxLev(bid) + 1)) << id;
    }
    EXPECT_TRUE(ItemConfig::getItemByBid(GodAnimalConfig::getAddHelpNumCost().item_id));
    EXPECT_TRUE(ItemConfig::getItemByBid(DecorationConfig::getStageUpCost(1).bid));
    // The second of series 2 is 202. Past the end of a series, or for a series that does not
    // exist, the answer is 0 and not some neighbouring id.
    EXPECT_EQ(DecorationConfig::getNextStageBestId(2, 2), 202);
    EXPECT_EQ(DecorationConfig::getNextStageBestId(2, 99), 0);
    EXPECT_EQ(DecorationConfig::getNextStageBestId(0, 1), 0);
}

TEST_F(OtherTips, AHeldOrnamentTellsItsStrengtheningAndItsBestAttributesFirst) {
    // 999 has no row and is passed over, so four ids give three lines. Critical hits come first
    // although 501 is third in the list: the lines are sorted, not taken as they come.
    // Strengthening by 3 adds 60, which is shown apart from the 420.
    open({.bid = kSeal,
        .item = BagItem{.id = 5,
            .bid = kSeal,
            .quantity = 1,
            .pos = 1,
            .strengthen_level = 3,
            .chuanqi_star = 3,
            .chuanqi_ids = {101, 999, 501, 301},
            .stage = 1,
            .init_stage = 1},
        .uiId = kBag});
    EXPECT_EQ(text("Text_Title"), "一阶·练气印玺+3");
    EXPECT_EQ(scores(), "7200/7200");
    EXPECT_THAT(lines(),
        ElementsAre("基础属性", "攻击最小：420（强化+60）", "攻击最大：420（强化+60）", "传奇属性", "暴击 +3%", "伤害减免 +2%", "攻击 +60"));
    EXPECT_TRUE(isShown("Text_KeShengJie"));
    EXPECT_FALSE(isShown("Text_PuTong"));

    // What the server counts goes first; without legendary attributes there is no section, and no preview either.
    open({.bid = kBlueSeal, .item = BagItem{.id = 6, .bid = kBlueSeal, .eqm_bscore = 5000}});
    EXPECT_EQ(text("Text_Title"), "一阶·练气印玺");
    EXPECT_EQ(scores(), "5000/1610");
    EXPECT_EQ(lines().size(), 3);
    EXPECT_TRUE(isShown("Text_PuTong"));
}

TEST_F(OtherTips, AKindOfOrnamentTellsWhatItMayHave) {
    // No held item, so nothing is settled yet: the title gives the possible number and each line
    // says that it may appear.
    open({.bid = kSeal});
    EXPECT_THAT(lines(),
        ElementsAre("基础属性", "攻击最小：420", "攻击最大：420", "传奇属性（随机1~3条）", "攻击 +60（可能出现）", "气血 +1500（可能出现）",
            "伤害减免 +2%（可能出现）"));
    // With three stars the last line of the preview is no longer a chance but certain.
    open({.bid = kSeal, .exData = {.equipStar = 3}});
    EXPECT_EQ(lines().back(), "伤害减免 +2%（必定出现）");
    // Given ids settle the matter, so the lines lose their notes. Again 501 goes before 202.
    open({.bid = kSeal, .exData = {.chuanQiIds = std::vector{202, 501}}});
    EXPECT_THAT(lines(), ElementsAre("基础属性", "攻击最小：420", "攻击最大：420", "传奇属性", "暴击 +3%", "气血 +3000"));
    // An empty list is not the same as none given: here the preview has to go away, too.
    open({.bid = kSeal, .exData = {.chuanQiIds = std::vector<int>()}});
    EXPECT_EQ(lines().size(), 3);  // settled that it has none
}

TEST_F(OtherTips, OrnamentsAreComparedWornAndResolved) {
    push("s13956 { deco_pos { pos: 1 deco { id: 7 bid: 61402 pos: 1 stage: 2 init_stage: 1 } } }");
    // mine is a copy, because place 1 is emptied further down and getWearDataByPos() then returns
    // null.
    const BagItem other{.id = 5, .bid = kSeal, .pos = 1, .stage = 1, .init_stage = 1},
        mine = *DecorationController::getInstance().getWearDataByPos(1);
    open({.bid = kSeal, .item = other, .uiId = kBag, .custom = {.compare = true}});
    // The comparison is asked for in both calls; the uiId makes the difference.
    EXPECT_EQ(worn(), 0);  // alone: only its own tab compares
    open({.bid = kSeal, .item = other, .uiId = kDecorationTab, .custom = {.compare = true}});
    EXPECT_EQ(worn(), 1);
    press("佩  戴");
    EXPECT_EQ(requests<msg::c13951>().at(0).id(), 5);

    open({.bid = mine.bid, .item = mine, .uiId = kDecorationTab});
    EXPECT_FALSE(hasButton("佩  戴"));
    press("卸  下");
    EXPECT_EQ(requests<msg::c13952>().at(0).pos(), 1);

    // An ornament without fields stands for an empty place. From here on mine is no longer worn,
    // and the same tips offer to resolve it.
    push("s13956 { deco_pos { pos: 1 deco {} } }");
    EXPECT_FALSE(DecorationController::getInstance().getWearDataByPos(1));

    // One that was raised gives back what it was and what raised it; a plain one goes without a question.
    open({.bid = mine.bid, .item = mine, .uiId = kDecorationTab});
    press("分  解");
    EXPECT_THAT(asked(), testing::HasSubstr("一阶·练气印玺*1，太虚晶*10"));
    // Nothing may be sent before the question is answered, as the ornament would be gone.
    EXPECT_TRUE(requests<msg::c13954>().empty());
    tap("ButtonYes");
    run();
    EXPECT_EQ(requests<msg::c13954>().at(0).id_list(0), 7);
    // Without an init_stage below its stage there is nothing to give back, so the request goes out
    // at once. It is the first in the list again, since the earlier one was already taken out.
    DecorationController::getInstance().resolveDecoration({.id = 9, .bid = kBlueSeal});
    run();
    EXPECT_EQ(requests<msg::c13954>().at(0).id_list(0), 9);
}

TEST_F(OtherTips, GodAnimalEquipmentCountsItsStarsAndIsWornByItsAnimal) {
    // The animal wears piece 11 in part 1, the same part that piece 12 from the bag is for; that
    // makes a comparison possible further down.
    push("s13911 { animal_list { bid: 2 part_list { id: 11 bid: 62004 is_part: 1 lev: 2 } } }");
    const BagItem other{.id = 12, .bid = kPill, .is_part = 1, .lev = 2, .star = 2, .star_ids = {1, 77, 4}};
    const ItemTipsEx fromBag{.animalBid = 2, .isGodAnimalBag = true};
    open({.bid = kPill, .item = other, .uiId = kAnimalWindow, .exData = fromBag});
    EXPECT_EQ(text("Text_Title"), "仙·兽丹+2");
    EXPECT_EQ(scores(), "1450/1642");  // 800 + 150 + 500, and 2 × 96 for its levels
    // The star id 77 has no row and gives no line, so three ids leave two. The two levels are
    // shown apart as 346.
    EXPECT_THAT(lines(), ElementsAre("基础属性", "气血：1440（强化+346）", "星级属性", "伤害减免 +1%", "气血 +600"));
    EXPECT_EQ(worn(), 0);
    press("穿  戴");
    const auto asks = requests<msg::c13914>();
    // bid is the animal, not the kind of the equipment; id is the piece itself.
    EXPECT_EQ(std::pair(asks.at(0).bid(), asks.at(0).id()), std::pair(2, int64_t{12}));

    open({.bid = kPill, .item = other, .uiId = kAnimalWindow, .exData = fromBag, .custom = {.compare = true}});
    EXPECT_EQ(worn(), 1);
    // Both answers bring the animal without parts. With code 0 that must be ignored, with code 1
    // it replaces what was known, so piece 11 is no longer worn.
    push("s13919 { code: 0 animal { bid: 2 } }");  // refused: nothing changes
    EXPECT_TRUE(GodAnimalController::getInstance().isEquiped(11));
    push("s13919 { code: 1 animal { bid: 2 } }");
    EXPECT_FALSE(GodAnimalController::getInstance().isEquiped(11));
}

TEST_F(OtherTips, FashionsOfferWhatCanBeDoneWithThem) {
    // How often the fashion was activated, up to 5. At 0 there is nothing to wear yet, at 5 no
    // star is left to gain, and being worn turns putting on into taking off.
    const struct {
        int times;
        bool worn;
        std::vector<std::string> buttons;
    } cases[] = {{0, false, {"激  活"}}, {1, false, {"升  星", "穿  戴"}}, {2, true, {"升  星", "脱  下"}}, {5, false, {"穿  戴"}}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.times);
        // Both lists are set whole for each case, so nothing is left over from the one before.
        RoleController::getInstance().activeFashionLs = {{kSwordFashion, c.times}};
        RoleController::getInstance().wearFashionLs = c.worn ? std::set{kSwordFashion} : std::set<int>();
        open({.bid = kSword, .item = BagItem{.id = 1, .bid = kSword, .quantity = 1}, .uiId = kBag});
        EXPECT_EQ(text("Text_JiHuo"), fmt::format("已激活：{}/5", c.times));
        std::vector<std::string> found;
        // Just these four captions are looked for, and in this order, so the expected lists have
        // to keep it.
        for (const char* caption : {"激  活", "升  星", "穿  戴", "脱  下"})
            if (hasButton(caption)) found.push_back(caption);
        EXPECT_EQ(found, c.buttons);
    }
}

TEST_F(OtherTips, APanelActivatesAFashionUntilItIsComplete) {
    RoleController::getInstance().activeFashionLs = {};
    // The item needs to be in the client's bag under the same id 901 as in the tips, for the panel
    // to have something to use up.
    push(fmt::format("s10500 {{ bags {{ bag_code: 'bag' items {{ id: 901 bid: {} quantity: 2 }} }} }}", kSword));
    open({.bid = kSword, .item = BagItem{.id = 901, .bid = kSword, .quantity = 2}, .uiId = kBag});
    press("激  活");
    EXPECT_TRUE(UIManager::getRunningUILayer("rolenew.RoleLayer"));
    // Each activation is worth 8000. The number after the arrow is the total after the next one
    // and not the gain: 8000 at 0, 40000 at 4.
    EXPECT_EQ(text("Text_ZhanLi"), "战力 0  ↑8000");
    // The answer jumps from 0 to 4. 32000 below can thus come only from the count in the message,
    // not from the panel adding one by itself.
    practice.answerOnce("c11342", fmt::format("s11341 {{ code: 1 list {{ id: {} num: 4 }} }}", kSwordFashion));
    for (int i = 0; i < 2; ++i) tap("Button_JiHuo");
    run(0.2);
    const auto asked = requests<msg::c11342>();
    ASSERT_EQ(asked.size(), 1u) << "a double tap takes one item";
    EXPECT_EQ(asked[0].item_bid(), kSword);
    EXPECT_EQ(text("Text_ZhanLi"), "战力 32000  ↑40000");
    push(fmt::format("s11341 {{ code: 1 list {{ id: {} num: 5 }} }}", kSwordFashion));
    run(0.2);
    EXPECT_TRUE(isShown("Text_ManJi"));
    EXPECT_FALSE(isShown("Button_JiHuo"));
    // For a kind that belongs to no fashion there is no panel at all: create() gives null.
    EXPECT_FALSE(UIer::create("rolenew.RoleDressActivate", Args(kSeal)));  // no fashion
}

TEST_F(OtherTips, WhatIsSoldTellsThePriceOfAsManyAsAreWanted) {
    // 25 for one piece: 3 of them make 75, and one more makes 100.
    open({.bid = 22690, .uiId = 337, .exData = {.shopId = 1004, .initNum = 3}});
    EXPECT_EQ(text("Text_ShuLiang") + "/" + text("Text_JiaGe"), "3/75");
    tap("Button_Jia");
    EXPECT_EQ(text("Text_ShuLiang") + "/" + text("Text_JiaGe"), "4/100");
    // Here the price comes with the tips instead of from a shop, and without initNum the number
    // starts at 1.
    open({.bid = kSword, .uiId = 341, .exData = {.more = Value::parseJson(R"({"exchangeId": 1, "consumeType": 95, "consumeNum": 20000})")}});
    EXPECT_EQ(text("Text_ShuLiang") + "/" + text("Text_JiaGe"), "1/20000");
    // An unknown shop gives the price 0, and a number below 1 is raised to 1.
    open({.bid = 22690, .uiId = 337, .exData = {.shopId = 424242, .initNum = -7}});
    EXPECT_EQ(text("Text_ShuLiang") + "/" + text("Text_JiaGe"), "1/0");
}

TEST_F(OtherTips, ASimpleTextFloatsUntilItIsTouched) {
    // The tips hang below a node of their own making, as they would below the button that opens
    // them.
    Node& button = *Stage::scene()->make<Node>(Size{100, 60});
    Node* tips = button.add(UIer::create("common.SimpleTips",
        Args(std::string("全服捐献达到<font color='#FFA650'>100000</font>次后，每位参与捐献的玩家都可以领取一份奖励，每日零点重置"))));
    tips->setPosition(300, 300);
    auto& words = shown<RichText>("Text_Tips");
    // The width is fixed and the text wraps in it, so a long one grows in height to more than two
    // lines.
    EXPECT_EQ(words.width(), 298);
    EXPECT_GT(words.lineCount(), 2);
    // The touch takes effect with the next run(), so the check has to wait for it.
    tips->tap();
    run();
    EXPECT_FALSE(isShown("Text_Tips"));
}
