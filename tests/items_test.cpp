// Items: their rules, what forging makes of them, rewards, icons and the buttons of the tips.
#include <gmock/gmock.h>

#include "bag.pb.h"
#include "controls/RewardIcons.h"
#include "core/config/EquipConfig.h"
#include "core/config/ItemConfig.h"
#include "core/config/ItemSourceConfig.h"
#include "core/pop/UIManager.h"
#include "core/system/GetConfig.h"
#include "ctrl/items/EquipController.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/role/RoleController.h"
#include "engine/ui/Box.h"
#include "engine/ui/RichText.h"
#include "gui/common/ItemTipsBase.h"
#include "practice/RoleRecord.h"
#include "role.pb.h"
#include "tests/Game.h"

namespace {

// Puts small, hand-made records before the item rules and compares the answers with figures from
// the game's own tables. The fixture enters the game with a role of level 60; a test then writes
// career, level, attributes or worn pieces straight into the controllers, because many answers
// depend on them at the moment of asking. The first half asks config functions for prices,
// experience, rewards and scores. The second half goes through dialogs, icons and tip buttons,
// where a tap has to come before the check of what was sent or shown.
constexpr int kBlade = 10000, kKingBlade = 10047, kRing = 15227, kPill = 22670;

}  // namespace

struct Items : testing::Test, Game {
    Items() { enter(60); }
    RoleController& own = RoleController::getInstance();
    RoleBagController& bag = RoleBagController::getInstance();
};

// Walks whole tables instead of chosen rows, so a new row that names an unknown item fails here
// together with its table and id.
TEST_F(Items, EveryItemThatATableNamesExists) {
    const std::set<std::string_view> names = {"itemBid", "openBid", "item_bid", "consume_item_bid", "expand_item", "nextBid"};
    // Recursive, therefore a std::function that can name itself. A map hands down the name of each
    // entry, while a list hands down its own name: in "itemBid": [5, 0] both numbers are still
    // checked as itemBid.
    std::function<void(const Value&, std::string_view, const char*)> check = [&](const Value& value, std::string_view key,
                                                                                 const char* table) {
        for (const auto& [name, inner] : value.entries()) check(inner, name, table);
        for (const Value& inner : value.items()) check(inner, key, table);
        // Zero stands for no item and is passed over; numbers under other names are not looked at.
        const bool isItem = value.isNumber() && names.contains(key) && value.toInt();
        EXPECT_TRUE(!isItem || ItemConfig::getItemByBid(value.toInt())) << table << ": " << value.toInt();
    };
    for (const char* table : {"item", "giftDataDef", "giftDataRnd", "chooseGift", "jewel", "taozhuang", "eqmJinglian", "ringUpStage",
             "eqmDraw", "peakDraw", "bag", "eqmIdentify", "itemExt", "shop"})
        check(GetConfig(table), "", table);
}

TEST_F(Items, PillsOfGiftsAreWorthLessThanALevel) {
    constexpr int kOpens = 10;  // before, nothing is given
    // Strictly less: a pill worth exactly one level fails as well. The last level is part of the
    // range.
    for (const int pill : {22619, 22625})
        for (int lev = kOpens; lev <= GameConfig::RoleMaxLev; ++lev) EXPECT_LT(ItemConfig::getExpByLev(lev, pill), expOfLevel(lev)) << lev;
}

TEST_F(Items, AreUsedAsTheirRowsSay) {
    EXPECT_EQ(ItemConfig::getItemPrice(kBlade, 1), 291);
    EXPECT_EQ(ItemConfig::getItemPrice(kBlade, 6), 1);  // no price in that currency
    EXPECT_EQ(ItemConfig::getExpByLev(119, kPill), 5473608);
    EXPECT_EQ(ItemConfig::getExpByLev(125, kPill), 6291504);
    // A level beyond the rows gives 0, not the value of the last row.
    EXPECT_EQ(ItemConfig::getExpByLev(1000, kPill), 0);
    EXPECT_EQ(ItemConfig::getItemNextDataLv(1), 200);
    EXPECT_EQ(ItemConfig::getEquipPosNameByType(13), "护腕");
    EXPECT_TRUE(ItemConfig::isOpenUseUi(22690));
    EXPECT_FALSE(ItemConfig::isOpenUseUi(22655));  // of such a type, but left out
    // The fixture entered at 60, the very level the item asks for, so one less is enough to see
    // the refusal.
    own.roleBaseVo.lev = 59;
    EXPECT_FALSE(ItemConfig::isOpenUseUi(35070));  // from level 60 on
    EXPECT_FALSE(ItemConfig::isCanSell(30500));
    // Id 0 is a real row here and must not be taken for "none"; an unknown id gives an empty
    // answer.
    EXPECT_TRUE(ItemMakeFlagConfig::getItemMakeFlagById(0));
    EXPECT_FALSE(ItemMakeFlagConfig::getItemMakeFlagById(10));
}

TEST_F(Items, RewardsAreReadByPlaceAndByName) {
    own.roleBaseVo.career = 1;
    // By place come bid, bind, num and career, then a list of pairs read by name. The name "star"
    // stands there twice, and the first one counts: 3, not 4.
    const Reward placed = Reward::of(Value::parseJson(R"([23200, 1, 5, 2, [["star", 3], ["chuanqi_ids", [7, 9]], ["star", 4]]])"));
    EXPECT_EQ(std::tuple(placed.bid, placed.bind, placed.num, placed.career, placed.star), std::tuple(23200, 1, 5, 2, 3));
    EXPECT_EQ(placed.chuanqi_ids, (std::vector{7, 9}));
    // The reward is for career 2, while the role was given career 1 above.
    EXPECT_FALSE(placed.isForRole());
    // Every career: -1 in gifts with fixed or random contents, 0 in those with a choice.
    const auto offered = [](const char* rows) { return Reward::list(Value::parseJson(rows)).size(); };
    // The own career is 1, so the rows with -1 and 1 stay and the one with 2 falls out.
    EXPECT_EQ(
        offered(
            R"([{"openBid": 1, "openNum": 1, "career": -1}, {"openBid": 1, "openNum": 1, "career": 1}, {"openBid": 1, "openNum": 1, "career": 2}])"),
        2);
    // The same numbers mean something else under these keys: 0 and 1 stay, and -1 is no longer a
    // sign for everybody.
    EXPECT_EQ(
        offered(
            R"([{"itemBid": 1, "itemNum": 1, "career": -1}, {"itemBid": 1, "itemNum": 1, "career": 0}, {"itemBid": 1, "itemNum": 1, "career": 1}])"),
        2);
    const auto choices = Reward::list(ItemConfig::getGiftByBid(35026));
    ASSERT_EQ(choices.size(), 5);
    // The career is looked up whenever a list is made, so a list made earlier does not follow a
    // change. The first choice left for career 2 carries seq 6: seq is not the place within the
    // filtered list.
    own.roleBaseVo.career = 2;
    EXPECT_EQ(Reward::list(ItemConfig::getGiftByBid(35026)).front().seq, 6);
}

TEST_F(Items, WashedValuesHaveTheQualityOfTheirBand) {
    // Both ends of a band belong to it: 50 is already 1 and 250 still 4, while 49 and 251 lie
    // outside of all bands and give 0.
    for (const auto& [value, quality] : {std::pair{50, 1}, {49, 0}, {175, 3}, {250, 4}, {251, 0}})
        EXPECT_EQ(EquipConfig::getEquipWashAttrQuality(10, value), quality) << value;
    EXPECT_EQ(EquipConfig::getEquipWashAttrQuality(9999, 50), 0);
    bag.roleEquipList = {{1, {.id = 1, .bid = 14200, .pos = 7}}};
    // All ten places are listed, locked and empty ones too. The one that is unlocked and worn
    // leads; being unlocked alone moves nothing up, as place 3 at the very end shows.
    EquipController::getInstance().washUnLockPos = {7, 3};  // nothing is worn at 3
    std::vector<int> order;
    for (const auto& wash : EquipConfig::getEquipWashPosList()) order.push_back(wash.pos);
    EXPECT_EQ(order, (std::vector{7, 0, 8, 9, 4, 2, 5, 1, 6, 3}));
}

TEST_F(Items, StrengtheningCountsAsFarAsTheStageAllows) {
    BagItem blade{.bid = kBlade, .strengthen_level = 12};  // stage 1 allows 5
    EXPECT_EQ(EquipConfig::getEquipShowStrengthenLev(blade), 5);
    // The additions follow the capped level 5, not the 12 of the record: 50 each for attributes 4
    // and 5.
    EXPECT_EQ(EquipConfig::getEquipStrengthenAdd(blade), (std::map<int, double>{{4, 50}, {5, 50}}));
    blade.bid = 1;
    // An unknown item has no additions, and asking for them is no error.
    EXPECT_TRUE(EquipConfig::getEquipStrengthenAdd(blade).empty());
}

TEST_F(Items, LegendsCountByWhatTheRoleIs) {
    // The attributes are optional: until they have come, a score is 0 instead of a guess.
    own._roleAttr.reset();
    EXPECT_EQ(EquipConfig::getScoreById(1000), 0);
    own._roleAttr.emplace();
    own._roleAttr->hitrate = 5000;
    own.roleBaseVo.lev = 301;
    EXPECT_EQ(EquipConfig::getScoreById(1000), 500);
    // 25 per mille of 5000 are 125 hits; at 1000 points that makes 8 for each.
    EXPECT_EQ(EquipConfig::getScoreById(1001), 1000);  // 25 per mille more hits
    EXPECT_NEAR(EquipConfig::getScoreById(1009), 1003.33, 0.01);
    EXPECT_EQ(EquipConfig::getScoreById(1), 0);
    const BagItem ring{.bid = kRing, .chuanqi_ids = {1009, 1009}};
    // The same legend twice counts twice. Two times 1003.33 are 2006.67, and the fraction is
    // dropped, not rounded up to 2007.
    EXPECT_EQ(EquipController::getRealScore(kRing, &ring) - EquipController::getRealScore(kRing), 2006);
    EXPECT_EQ(EquipController::getForeverScore(kKingBlade, 200), 4000);
    EXPECT_EQ(EquipController::getForeverScore(kKingBlade, 500), 8000);
}

TEST_F(Items, WearingAsksForWhatIsMissing) {
    const BagItem robe{.id = 77, .bid = 11814};  // asks for 60 of strength
    own.roleBaseVo.career = 1;
    bag.roleBagList[robe.id] = robe;
    auto& equip = EquipController::getInstance();
    own.roleInfoVo.liliang = 50;
    own.leftRolePoint = 4;
    equip.checkCanWear(robe);
    // 60 are asked for and 50 are there, so 10 are missing. The 4 free points leave 6, and at 5
    // points a level that takes 2 levels, rounded up.
    EXPECT_THAT(asked(), testing::HasSubstr("再提升2级"));  // 5 points a level
    tap("ButtonOnlyYes");
    // Now the free points cover the gap exactly, so the dialog offers to spend them instead of
    // asking for levels.
    own.leftRolePoint = 10;
    equip.checkCanWear(robe);
    // Reading requests also takes them away. This empties the list, so that what is counted below
    // comes from the tap.
    practice.requests<msg::c10242>();
    tap("ButtonYes");
    run();
    const auto spent = practice.requests<msg::c10242>();
    ASSERT_EQ(spent.size(), 1);
    EXPECT_EQ(spent[0].lists(0).ShortDebugString(), "code: 28 val: 10");
    // The piece is put on in a second step: first the points are spent and answered, then this is
    // confirmed, and after that the request to wear it goes out.
    tap("ButtonOnlyYes");
    run();
    ASSERT_EQ(practice.requests<msg::c10527>().size(), 1);
    bag.roleEquipList[5] = {.id = 5, .bid = kRing, .pos = 8};
    EXPECT_FALSE(EquipController::equipCondtionMatch(ItemConfig::getItemByBid(kRing)));  // of a higher grade
}

// Copies: whatever the tips or the caller do with a record, the icon keeps what it was given.
TEST_F(Items, AnIconTellsAboutWhatItShows) {
    // Null both when no tips are open and when that layer holds some other window.
    const auto seen = [] { return dynamic_cast<ItemTipsBase*>(UIManager::getRunningUILayer(335)); };
    auto* icon = Stage::scene()->make<ItemIcon>(kRing, ItemMarks{.Num = 3, .EquipStar = 2});
    BagItem ring{.id = 9, .bid = kRing, .chuanqi_ids = {1000}};
    icon->setItemTipEx(311, ring, {.compare = true}, {.chuanQiIds = std::vector{7}});
    // Emptied after it was handed over: the tips must still show 1000, which proves that the icon
    // does not look at the caller's record.
    ring.chuanqi_ids.clear();
    // Twice, because showing the tips must not use up or change what the icon holds.
    for (int touch = 0; touch < 2; ++touch) {
        icon->tap();
        ASSERT_TRUE(seen());
        const ItemTips& tips = seen()->tips();
        EXPECT_EQ(std::tuple(tips.bid, tips.uiId, tips.custom.compare, tips.custom.showMode), std::tuple(kRing, 311, true, false));
        // The marks given to the icon at its making reach the tips as extra data, without being
        // handed over again.
        EXPECT_EQ(std::tuple(tips.exData.itemNum, tips.exData.equipStar), std::tuple(3, 2));
        ASSERT_TRUE(tips.item);
        EXPECT_EQ(tips.item->chuanqi_ids, (std::vector{1000}));
    }
    seen()->close();
    icon->disableItemTips();
    icon->tap();
    EXPECT_FALSE(seen());
}

TEST_F(Items, OneTextStandsBelowAnIcon) {
    ItemIcon icon(kBlade, {.Num = 5, .EquipLev = 0});
    // No text at all and an empty text both come out as empty here.
    const auto below = [&] {
        auto* text = icon.find<RichText>("");
        return text ? text->plainText() : "";
    };
    EXPECT_EQ(below(), "");
    icon.refresh(kBlade, {.Num = 5, .Limit = {{2, 5}}});
    EXPECT_EQ(below(), "2/5");
    // Each of these calls replaces the text of the one before; none is added beside it.
    icon.setCost({5, 1});
    EXPECT_EQ(below(), "");
    icon.setCost({0, 3});
    EXPECT_EQ(below(), "3");
    icon.setNumStr(1, true);
    EXPECT_EQ(below(), "1");
    // The icon shows the level that counts, not the one given: stage 1 caps 12 at 5.
    icon.setEquipLv(12);
    EXPECT_EQ(below(), "+5");
}

TEST_F(Items, ButtonsOfTipsShowWhereSomebodyKnowsWhatTheyDo) {
    const int func = 901, cond = 902;
    const auto button = [](const char* condition, int func, int window) {
        return Value::map({{"funcId", func}, {"funcArg", window}, {"condition", Value::parseJson(condition)}});
    };
    // The first knows only which item it is, the second has a record with a stack of 4.
    const ItemTips kind{.bid = kBlade}, held{.bid = kBlade, .item = BagItem{.id = 1, .bid = kBlade, .quantity = 4}};
    // An empty condition list is not enough: without a defined action the button stays hidden.
    EXPECT_FALSE(ItemTipsButtons::isShown(held, button("[]", func, 0)));
    int64_t used = 0;
    // The result of an action says whether the tips may close; false keeps them open.
    ItemTipsButtons::defineAction(func, [&](const BagItem& item) {
        used += item.quantity;
        return false;
    });
    ItemTipsButtons::defineCondition(cond, [](const BagItem& item, int value) { return item.quantity > value; });
    EXPECT_TRUE(ItemTipsButtons::isShown(held, button("[[902, 3]]", func, 0)));
    EXPECT_FALSE(ItemTipsButtons::isShown(held, button("[[902, 4]]", func, 0)));
    EXPECT_FALSE(ItemTipsButtons::isShown(kind, button("[[902, 3]]", func, 0)));  // there is no record to ask
    EXPECT_FALSE(ItemTipsButtons::isShown(held, button("[[903, 1]]", func, 0)));  // nobody knows that condition
    EXPECT_FALSE(ItemTipsButtons::run(held, button("[]", func, 0)));  // the tips stay
    EXPECT_TRUE(ItemTipsButtons::run(kind, button("[]", func, 0)));
    // Just one of the two runs reached the action. Without a record it is not called, and the tips
    // may close.
    EXPECT_EQ(used, 4);
}

TEST_F(Items, RewardsStandInARowAndInGivenPlaces) {
    const auto rewards = [](size_t count) { return std::vector<Reward>(count, {.bid = kBlade, .num = 2}); };
    ListView list(ListView::Direction::Horizontal, {500, 80});
    Box row;
    // Fewer after more, then more again: icons of an earlier call must be neither left over nor
    // added to.
    for (size_t count : {3, 1, 2}) {
        EXPECT_EQ(RewardIcons::in(list, rewards(count), 0).size(), count);
        EXPECT_EQ(list.items().size(), count);
        EXPECT_EQ(RewardIcons::in(row, rewards(count), 0).size(), count);
        EXPECT_EQ(row.children().size(), count);
    }
    Node places;
    for (const char* name : {"Slot_1", "Slot_2"}) places.make<Node>(Size{80, 80})->setName(name);
    // Places are counted from 1 and set the limit: the third reward finds no Slot_3 and is left
    // out without an error.
    EXPECT_EQ(RewardIcons::in(places, "Slot_{}", rewards(3), 0).size(), 2);
    EXPECT_EQ(RewardIcons::in(places, "Slot_{}", rewards(1), 0).size(), 1);
    // A place without a reward is hidden, so that no empty frame remains.
    EXPECT_FALSE(places.find("Slot_2")->isVisible());
}
