// What the tips of equipment tell, of a piece with all that forging can give it, and the small windows around it.
#include <gmock/gmock.h>

#include "bag.pb.h"
#include "core/config/GameConfig.h"
#include "core/config/Hooks.h"
#include "core/item/ItemTips.h"
#include "ctrl/items/EquipController.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/role/RoleController.h"
#include "tests/Game.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// Opens the tips of pieces of equipment and reads back the lines they show, then does the same
// with the question of where a second ring goes and with the sums over worn pieces. A test writes
// role, worn pieces and bag straight into the controllers, shows an ItemTips, lets half a second
// run and compares labels and scores. The tips draw on the item, on what the opener hands over,
// and on the own role or another owner, and the tests set these against each other. The items
// carry ids and levels, so the expected numbers hang on the game's tables.
constexpr int kKingBlade = 10047, kHelmet = 11246, kFan = 10327, kRing = 15227, kNecklace = 14200, kRingChange = 504, kSuit = 1108;

}  // namespace

struct EquipTips : testing::Test, Game {
    EquipTips() {
        enter(300);
        // The expectations lean on these values: VIP 4 keeps the gem marked v4 working but not the
        // one marked v8, and level 300 gives the growing blade its 600.
        own.roleBaseVo.career = 1, own.roleBaseVo.career_sub = 2, own.roleBaseVo.vip_lv = 4, own.roleBaseVo.lev = 300;
    }
    RoleController& own = RoleController::getInstance();
    RoleBagController& bag = RoleBagController::getInstance();

    // Wash values are in tenths and stand here unsorted: 50, 240 and 175 are told as 24.0, 17.5
    // and 5.0, the greatest first. The legendary ids are sorted as well, 3001 coming before 4000,
    // and id 1 yields no line.
    const BagItem helmet{.id = 70,
        .bid = kHelmet,
        .quantity = 1,
        .pos = 2,
        .strengthen_level = 45,
        .jewels = {{1, 20050}, {2, 20053}, {5, 20054}, {6, 20059}},
        .jinglian_jewel = {.lev = 3},
        .wash_attrs = {{10, 50}, {10, 240}, {10, 175}},
        .taozhuang_id = kSuit,
        .chuanqi_star = 3,
        .chuanqi_ids = {2000, 4000, 3001, 1},
        .eqm_bscore = 30000,
        .total_score = 41000,
        .cast_soul_lev = 5,
        .cast_soul_rank = 3};

    // The lines of the tips that show.
    std::vector<std::string> lines() {
        std::vector<std::string> all;
        // Held in a std::function because the lambda calls itself, which it does through the
        // captured reference. A label is noted before its children, so the lines come in reading
        // order, and a hidden node cuts off all beneath it.
        const std::function<void(const Node&)> read = [&](const Node& node) {
            if (!node.isVisible()) return;
            if (const auto* label = dynamic_cast<const Label*>(&node); label && !label->text().empty()) all.push_back(label->text());
            for (const auto& child : node.children()) read(*child);
        };
        for (const Node* item : shown<ListView>("ListView_Zhong").items()) read(*item);
        return all;
    }
    std::vector<std::string> linesOf(const ItemTips& tips) {
        // The former tips must go first, or their list could be found instead of the new one. The
        // new window stays open afterwards, which is why text(), scores() and isShown() can follow
        // a call of this.
        UIManager::closeAllRunningUILayer();
        tips.show();
        run(0.5);
        return lines();
    }
    // Of one section, up to the next title.
    std::vector<std::string> section(const ItemTips& tips, const std::string& title) {
        const std::set<std::string> titles{"基础属性", "王者属性", "传奇属性", "宝石镶嵌", "宝石精炼", "洗炼属性", "铸魂属性"};
        const auto all = linesOf(tips);
        // The whole line has to match, so a preview titled 传奇属性（随机3条） is not found as 传奇属性. An
        // absent title gives an empty list, just as a title without lines does.
        const auto from = std::ranges::find(all, title);
        if (from == all.end()) return {};
        return {from + 1,
            std::find_if(from + 1, all.end(), [&](const std::string& line) { return titles.contains(line) || line.starts_with("【"); })};
    }
    std::string scores() { return text("FNT_ZhuangBei_PingFen") + " " + text("FNT_ZongHe_PingFen"); }
    void wear(std::initializer_list<BagItem> items) {
        // Takes the place of all that was worn before. The map is keyed by the item's id, so
        // pieces worn together need different ids.
        bag.roleEquipList.clear();
        for (const BagItem& item : items) bag.roleEquipList[item.id] = item;
    }
};

TEST_F(EquipTips, TellAllThatForgingHasMade) {
    wear({helmet, {.id = 71, .bid = 11846, .pos = 3, .taozhuang_id = kSuit}, {.id = 72, .bid = 12446, .pos = 4, .taozhuang_id = kSuit}});
    // Working gems come first, the greatest ahead, then the two empty places, and last the gem
    // whose VIP level is not reached. The suit counts 3 of 5 because the helmet itself is worn
    // along with pieces 71 and 72.
    EXPECT_THAT(linesOf({.bid = kHelmet, .item = helmet, .uiId = 311}),
        ElementsAre("基础属性", "气血：24060（强化+4000）", "防御：802（强化+200）", "传奇属性", "宠物伤害 +15%", "命中加成 +5%",
            "宠物伤害 +5%", "宝石镶嵌", "5级气血石", "v4", "气血 +18000", "4级气血石", "气血 +12000", "1级气血石", "气血 +1200", "未镶嵌",
            "未镶嵌", "10级气血石", "v8", "（已失效）", "宝石精炼", "宝石属性提升9%", "洗炼属性", "攻速 +24.0", "攻速 +17.5", "攻速 +5.0",
            "铸魂属性", "攻击加成：2%", "基础属性提升47.5%", "【普通】8阶套装（3/5）", "2件： 攻击 +2594", "              防御 +432",
            "              攻击加成 +2%", "3件： 气血 +103645", "              伤害加成 +8%", "              伤害减免 +8%",
            "5件： 攻击 +2594", "              防御 +432", "              伤害减免 +20%", "              攻击加成 +2%"));
    EXPECT_EQ(text("Text_Title"), "普通：8阶·赤霄战盔+40");  // strengthened to 45, of which the stage allows 40
    EXPECT_EQ(scores(), "30000 41000");
    EXPECT_TRUE(isShown("Image_yizhuangbei"));
    EXPECT_EQ(text("Text_ZhiYe") + text("Text_BuWei") + text("Text_JieShu"), "剑宗头饰8阶");
    // By strengthening alone, so it stands before its own attributes.
    EXPECT_THAT(section({.bid = kRing, .item = BagItem{.bid = kRing, .strengthen_level = 2}}, "基础属性"),
        ElementsAre("攻击最小：（强化+20）", "攻击最大：（强化+20）", "攻击：323", "暴伤：323"));
    push("s10945 { vip_lv: 4 status: 1 }");  // over
    // IsSupersetOf gives each expected entry a line of its own, so naming （已失效） twice asks for two
    // lapsed gems, where there was one while the VIP lasted.
    EXPECT_THAT(section({.bid = kHelmet, .item = helmet, .uiId = 311}, "宝石镶嵌"),
        testing::IsSupersetOf({"v4", "（已失效）", "v8", "（已失效）"}));
    // With function 130 closed the section of gems goes, though the helmet still has gems in it.
    Hooks::isFunctionOpenById.provide(*this, [](int openId) { return openId != 130; });
    EXPECT_THAT(linesOf({.bid = kHelmet, .item = helmet}), testing::Not(testing::Contains("宝石镶嵌")));
}

TEST_F(EquipTips, AnothersPieceCountsWithItsOwner) {
    // The own role wears one piece of the suit and the owner's list holds two, so the 2/5 below
    // can come from the owner alone.
    wear({{.id = 90, .bid = kHelmet, .pos = 2, .taozhuang_id = kSuit}});
    const ItemOwner owner{.rid = 12345, .srv_id = "9", .roleLv = 400, .vipLev = 8, .equipList = {helmet, helmet}};
    const auto all = linesOf({.bid = kHelmet, .item = helmet, .uiId = 441, .exData = {.owner = owner}, .custom = {.compare = true}});
    EXPECT_THAT(all, testing::Contains("【普通】8阶套装（2/5）"));
    EXPECT_THAT(all, testing::Contains("气血 +66000"));  // of the gem that needs VIP 8
    const BagItem blade{.id = 6, .bid = kKingBlade};
    // For another's blade the grown value is kept back as question marks, yet the score counts it.
    EXPECT_THAT(section({.bid = kKingBlade, .item = blade, .exData = {.owner = owner}}, "王者属性"),
        ElementsAre(HasSubstr("????"), "（成长上限800）"));
    EXPECT_EQ(scores(), "26380 26380");  // 8000 at level 400, 6000 at the own one
    EXPECT_THAT(section({.bid = kKingBlade, .item = blade}, "王者属性"), ElementsAre(HasSubstr("：600"), "（成长上限800）"));
    // The item is unchanged and only the role's level rises, so the value is worked out when the
    // tips open. At 2 a level, 300 gives 600; 500 would give 1000, but the limit holds it at 800.
    own.roleBaseVo.lev = 500;
    EXPECT_THAT(section({.bid = kKingBlade, .item = blade}, "王者属性"), ElementsAre(HasSubstr("：800"), "（成长上限800）"));
}

TEST_F(EquipTips, ANewPieceTellsWhatItMayHave) {
    EXPECT_THAT(linesOf({.bid = kHelmet}), testing::IsSupersetOf({"传奇属性（随机3条）", "宠物伤害 +15%（可能出现）"}));
    EXPECT_TRUE(isShown("Panel_Zhuangbei_PingFen"));  // question marks
    // Without an item it depends on what the opener knows: nothing gives lines that may appear, a
    // number of stars makes them certain, and a list of ids gives a plain section without any such
    // remark.
    EXPECT_THAT(linesOf({.bid = kHelmet, .exData = {.equipStar = 3}}), testing::Contains("宠物伤害 +15%（必定出现）"));
    EXPECT_THAT(section({.bid = kHelmet, .exData = {.chuanQiIds = std::vector{2000, 4000}}}, "传奇属性"),
        ElementsAre("宠物伤害 +15%", "宠物伤害 +5%"));
    EXPECT_EQ(scores(), "22050 22050");
    // The same kind of call had a score just before; notShowScore alone turns it back into
    // question marks.
    linesOf({.bid = kHelmet, .exData = {.chuanQiIds = std::vector{2000}, .notShowScore = true}});
    EXPECT_TRUE(isShown("Panel_ZongHe_PingFen"));
    // Settled, but none: neither a section nor a preview. A score that the opener knows shows, 0 too.
    EXPECT_TRUE(section({.bid = kHelmet, .exData = {.chuanQiIds = std::vector<int>()}}, "传奇属性").empty());
    EXPECT_FALSE(isShown("Panel_Zhuangbei_PingFen"));
    linesOf({.bid = kHelmet, .item = BagItem{.id = 4, .bid = kHelmet}, .exData = {.eqm_bscore = 0, .total_score = 0}});
    EXPECT_EQ(scores(), "0 0");
    // What a ring has is settled by its stars, and counts.
    EXPECT_THAT(section({.bid = kRing, .exData = {.equipStar = 2}}, "传奇属性"), ElementsAre("宠物伤害 +10%", "命中加成 +5%"));
    EXPECT_EQ(scores(), "5076 5076");
    // Scores handed over by the opener win over the 5076 worked out from the table and the stars.
    linesOf({.bid = kRing, .exData = {.equipStar = 2, .eqm_bscore = 7, .total_score = 9}});
    EXPECT_EQ(scores(), "7 9");
}

TEST_F(EquipTips, ShowWhoMayWearIt) {
    // The fan asks for 100 of zhili, so 60 leaves 40 lacking. The blade's 160 is told without a
    // shortfall, which fits the 500 of liliang.
    own.roleInfoVo.zhili = 60, own.roleInfoVo.liliang = 500;
    linesOf({.bid = kFan, .item = BagItem{.id = 4, .bid = kFan}});
    EXPECT_EQ(text("Text_SuoXu_ShuXing1") + text("Num_SuoXu_ShuXing1"), "需智力：100（差40）");
    EXPECT_FALSE(isShown("Text_SuoXu_ShuXing2"));
    EXPECT_EQ(shown<Label>("Text_ZhiYe").textColor(), GameConfig::RED);
    EXPECT_TRUE(isShown("Forbidden"));
    linesOf({.bid = kKingBlade, .item = BagItem{.id = 4, .bid = kKingBlade}});
    EXPECT_EQ(text("Num_SuoXu_ShuXing1"), "160");
    EXPECT_NE(shown<Label>("Text_ZhiYe").textColor(), GameConfig::RED);
    EXPECT_FALSE(isShown("Forbidden"));
}

TEST_F(EquipTips, LeaveOutWhatTheTablesLack) {
    // Ids, places and levels here are unknown, negative or far too high. The tips must still open
    // with their sections, and the title takes neither a suit's name nor a "+" from the level of
    // -5.
    const BagItem odd{.id = 3,
        .bid = kNecklace,
        .pos = 99,
        .strengthen_level = -5,
        .jewels = {{1, 77}, {-1, 20050}, {99, 20050}},
        .jinglian_jewel = {.lev = 999},
        .wash_attrs = {{9999, 5}},
        .taozhuang_id = 77,
        .chuanqi_star = 99,
        .chuanqi_ids = {77},
        .cast_soul_lev = -1,
        .cast_soul_rank = 99};
    EXPECT_THAT(linesOf({.bid = kNecklace, .item = odd}),
        testing::IsSupersetOf({"基础属性", "传奇属性", "77", "宝石精炼", "洗炼属性", "铸魂属性"}));
    EXPECT_EQ(text("Text_Title"), "1阶·古纹项链");
}

TEST_F(EquipTips, ASecondRingAsksWhichOneItReplaces) {
    const BagItem ring{.id = 82, .bid = 15228, .quantity = 1};
    wear({{.id = 80, .bid = kRing, .pos = 8}});
    bag.roleBagList[ring.id] = ring;
    // A ring has two places, so this asks first and sends nothing, even though place 9 is free.
    // Only the button beside the empty place sends the request, with that place in to_pos.
    EquipController::getInstance().checkCanWear(ring);
    run(0.5);
    EXPECT_TRUE(requests<msg::c10527>().empty());
    EXPECT_EQ(shown("Panel_JieZhi3").find<Label>("Text_Title")->text(), "空位");
    shown("Panel_JieZhi3").find("Button_TiHuan")->tap();
    run(0.5);
    const auto worn = requests<msg::c10527>();
    ASSERT_EQ(worn.size(), 1);
    EXPECT_EQ(worn[0].ShortDebugString(), "bag_item_id: 82 to_pos: 9");
    EXPECT_FALSE(isShown("Panel_JieZhi3"));
}

TEST_F(EquipTips, TheBonusOfAllWornPiecesIsAddedUp) {
    wear({helmet, {.id = 71, .bid = 11846, .pos = 3, .strengthen_level = 10, .chuanqi_star = 1, .chuanqi_ids = {3000}}});
    const auto open = [&](int kind) {
        UIManager::addTipLayer(UIer::create("strengthen.EquipAdditionTips", Args(kind)));
        run(0.5);
        // Read before the window closes. It has to be closed between two calls, since both kinds
        // use the same controls.
        const std::string told = text("Text_Zong") + " " + shown("Column_Attr").find<Label>("Text_Value")->text();
        tap("ButtonClose");
        run(0.5);
        return told;
    };
    // The helmet's 45 counts as the 40 its stage allows, so 40 + 10 makes 50, not 55. The stars
    // below are 3 + 1.
    EXPECT_EQ(open(1), "总等级：50 5000");
    EXPECT_EQ(open(2), "总星级：4 30%");
}
