// The quick tips: when each is due, which of several shows, and what their buttons do.
#include <gmock/gmock.h>

#include "bag.pb.h"
#include "core/config/MainUIConfig.h"
#include "core/item/Services.h"
#include "core/pop/IconMenu.h"
#include "core/pop/MainUI.h"
#include "ctrl/items/EquipController.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/start/NewTipsManager.h"
#include "ctrl/world/SceneController.h"
#include "role.pb.h"
#include "tests/Game.h"

namespace {

// The numbers under which NewTipsManager keeps its tips. The enum is unscoped so that a kind
// passes as an int, and 0, which none of them uses, stands for no tip in the case tables below.
enum Kind {
    BagFull = 1,
    OffLine = 3,
    Activity = 5,
    Use = 8,
    Compare = 9,
    Wear = 10,
    Fashion = 11,
    HpPool = 12,
    MpPool = 13,
    BetterFairy = 18,
    MapFairy = 19,
    CallBoss = 22
};
constexpr int kCard = 22690, kFairy = 22581, kFashion = 24400, kBox = 35009;

// Starts each test with a level 100 role of career 1, an empty bag, nothing worn and no tips open.
// The references at the end have initialisers, so they are set before the constructor's body uses
// them.
struct QuickTips : testing::Test, Game {
    QuickTips() {
        enter(100);
        own.roleBaseVo.career = 1;
        bag.roleBagList.clear();
        bag.roleEquipList.clear();
        for (int kind = 0; kind < 30; ++kind) tips.removeTips(kind, 0, true);
        // Types 1 and 16 are pieces to wear, told apart by quality, stage and score. Items 7 and
        // 13 score highest but ask for an attribute of 99999999, out of the role's reach. Item 23
        // is one level too high for the role, and 25 is for another career.
        table("item", R"({
            "1": {"bid": 1, "type": 1, "quality": 0, "itemStage": 3, "equipScore": 100},
            "2": {"bid": 2, "type": 1, "quality": 1, "itemStage": 3, "equipScore": 300},
            "3": {"bid": 3, "type": 1, "quality": 2, "itemStage": 3, "equipScore": 400},
            "4": {"bid": 4, "type": 1, "quality": 2, "itemStage": 4, "equipScore": 500},
            "5": {"bid": 5, "type": 1, "quality": 2, "itemStage": 1, "equipScore": 50},
            "6": {"bid": 6, "type": 1, "quality": 3, "itemStage": 1, "equipScore": 50},
            "7": {"bid": 7, "type": 1, "quality": 1, "itemStage": 3, "equipScore": 900, "condition": {"career": 1, "careerSub": 0, "lv": 0, "attr": [[28, 99999999]]}},
            "11": {"bid": 11, "type": 16, "quality": 0, "itemStage": 3, "equipScore": 100},
            "12": {"bid": 12, "type": 16, "quality": 1, "itemStage": 3, "equipScore": 300},
            "13": {"bid": 13, "type": 16, "quality": 1, "itemStage": 3, "equipScore": 900, "condition": {"career": 1, "careerSub": 0, "lv": 0, "attr": [[28, 99999999]]}},
            "22": {"bid": 22, "type": 650, "name": "丹药", "useType": [{"useTypeCode": 1}]},
            "23": {"bid": 23, "type": 650, "condition": {"career": 0, "careerSub": 0, "lv": 101}},
            "24": {"bid": 24, "type": 650, "endDate": 5},
            "25": {"bid": 25, "type": 650, "condition": {"career": 2, "careerSub": 0, "lv": 1}},
            "26": {"bid": 26, "type": 120, "effect": {"mount": 1}},
            "27": {"bid": 27, "type": 650, "useType": [{"useTypeCode": 0}], "popDef": [{"layerId": 58, "tag": [1]}]},
            "31": {"bid": 31, "type": 504, "useType": [{"useTypeCode": 1}, {"useTypeCode": 5}]},
            "32": {"bid": 32, "type": 504, "useType": [{"useTypeCode": 0}], "popDef": [{"layerId": 308, "tag": [3]}]},
            "10000": {"bid": 10000, "type": 1, "quality": 0, "itemStage": 1, "equipScore": 240, "condition": {"career": 1, "careerSub": 0, "lv": 0}},
            "22690": {"bid": 22690, "type": 516, "effect": {"autobot": 3600}},
            "22580": {"bid": 22580, "type": 149, "effect": {"fairy": 1}},
            "22581": {"bid": 22581, "type": 149, "effect": {"fairy": 2}},
            "24400": {"bid": 24400, "type": 450, "effect": {"fashion": 10000}},
            "35009": {"bid": 35009, "type": 614}
        })");
        table("itemQuickUse", R"({"120": 1, "504": 1, "614": 1, "650": 1})");
    }
    // Puts the item straight into the client's bag without telling the tips; get() does both. A
    // second call with the same id replaces the item, which is how a stack grows.
    BagItem& hold(int64_t id, int bid, int64_t quantity = 1) { return bag.roleBagList[id] = {.id = id, .bid = bid, .quantity = quantity}; }
    void wear(int64_t id, int bid, int pos, int strengthened = 0) {
        bag.roleEquipList[id] = {.id = id, .bid = bid, .quantity = 1, .pos = pos, .strengthen_level = strengthened};
    }
    void get(int64_t id, int bid, int64_t quantity = 1) { tips.checkItemUse(hold(id, bid, quantity)); }
    // Looks among the direct children of the main UI and of its screen, hidden ones included, so
    // an empty result also rules out tips that wait unseen.
    static std::vector<UIer*> panels() {
        std::vector<UIer*> all;
        for (const Node* place : {static_cast<const Node*>(GetMainUI()), static_cast<const Node*>(&GetMainUI()->screen())})
            for (const auto& child : place->children())
                if (auto* window = dynamic_cast<UIer*>(child.get()); window && window->layerName() == "common.CommonQuickTips")
                    all.push_back(window);
        return all;
    }
    // Runs the game first so that pending requests arrive. Requests once taken don't come back, so
    // a test can drop earlier ones by calling requests() before the step it counts.
    template <class Request> std::vector<Request> sent() {
        run();
        return requests<Request>();
    }

    RoleController& own = RoleController::getInstance();
    RoleBagController& bag = RoleBagController::getInstance();
    NewTipsManager& tips = NewTipsManager::getInstance();
};

}  // namespace

// --- One at a time

TEST_F(QuickTips, ComeOneAfterAnother) {
    tips.addTips(BagFull, {});
    // The action adds another tip while this one's button is being handled; this one must still
    // close and the new one show.
    tips.addTips(HpPool, {.action = [this] { tips.addTips(MpPool, {}); }});
    EXPECT_EQ(text("Text_Title"), "背包已满");
    tap("ButtonClose");
    EXPECT_EQ(text("Text_Title"), "气血池不足");
    tap("Button_Yes");
    EXPECT_EQ(text("Text_Title"), "法力池不足");
    EXPECT_FALSE(tips.isTipsOpen(HpPool));
    tips.removeTips(MpPool);
    run();
    EXPECT_TRUE(panels().empty());
}

TEST_F(QuickTips, WaitBehindTheWindowsThatOpen) {
    tips.addTips(HpPool, {});
    // The pointer is used again after the window closes, so the tip must be hidden and shown
    // again, not built anew.
    const UIer* hpPool = panels().at(0);
    const UIer* window = UIManager::loadUILayer(78);
    EXPECT_FALSE(hpPool->isShown());
    tips.addTips(MpPool, {});
    EXPECT_GT(panels().at(0)->z(), window->z());
    UIManager::closeRunningUILayer(78);
    EXPECT_TRUE(hpPool->isShown());
}

TEST_F(QuickTips, AreOnlyForTheLevelsOfTheirRow) {
    own.roleBaseVo.lev = 59;
    tips.addTips(HpPool, {});
    tips.addTips(99, {});
    EXPECT_TRUE(panels().empty());
}

TEST_F(QuickTips, AGrowingStackHasOneTip) {
    get(1, 22, 1);
    get(2, 22, 1);
    get(1, 22, 5);
    run();
    // Three calls leave two panels, because the stack of 5 replaces the earlier tip for id 1
    // instead of joining it.
    ASSERT_EQ(panels().size(), 2u);
    EXPECT_FALSE(panels()[0]->isVisible());
    panels()[1]->getControl("Button_Yes").tap();  // the newer one has taken the turn of the older
    const auto used = sent<msg::c10510>();
    ASSERT_EQ(used.size(), 1u);
    EXPECT_EQ(used[0].item_id(), 1);
    tips.cancelItemUse(bag.roleBagList.at(2));
    run();
    EXPECT_TRUE(panels().empty());
}

// --- Items

TEST_F(QuickTips, OfferWhatTheRoleCanUse) {
    // Item 22581 gives fairy 2, the one worn here, and stays silent; 22580 gives fairy 1 and is
    // offered.
    Hooks::wornFairy.provide(*this, [] { return WornFairy{.id = 2}; });
    Hooks::isFuncOpen.provide(*this, [](std::string_view, std::string_view button) { return button != "BtnZuoQi"; });
    const struct {
        const char* what;
        int bid, kind;
    } cases[] = {
        {"a pill", 22, Use},
        {"above the level", 23, 0},
        {"run out", 24, 0},
        {"of another career", 25, 0},
        {"unknown", 77, 0},
        {"a mount, before there are any", 26, 0},
        {"food for mounts", 27, 0},
        {"a fashion", kFashion, Fashion},
        {"a better fairy", 22580, BetterFairy},
        {"the worn fairy", kFairy, 0},
    };
    for (const auto& [what, bid, kind] : cases) {
        get(bid, bid);
        // The item's id equals its bid here. Three kinds are asked about, so a tip of the wrong
        // kind among them fails as well as a missing one.
        for (int other : {Use, Fashion, BetterFairy}) EXPECT_EQ(tips.isTipsOpen(other, bid), other == kind) << what;
    }
    get(9, kBox);
    EXPECT_FALSE(tips.isTipsOpen(Use, 9));
    EXPECT_EQ(sent<msg::c10510>().size(), 1u);  // it opens by itself
    // Opening this layer withdraws the Use tip and leaves the Fashion one.
    UIManager::loadUILayer(311);
    EXPECT_FALSE(tips.isTipsOpen(Use, 22));
    EXPECT_TRUE(tips.isTipsOpen(Fashion, kFashion));
    get(10, 22);
    EXPECT_FALSE(tips.isTipsOpen(Use, 10));  // the bag shows it
}

TEST_F(QuickTips, UseItemsInTheWayOfTheirKind) {
    hold(1, 31, 5), hold(2, kCard, 1), hold(3, kCard, 2), hold(4, 32);
    requests<msg::c10510>();
    // Item 31 goes out as its whole stack and the single card goes out directly; 99 isn't held and
    // sends nothing, which leaves two requests.
    for (int id : {1, 2, 99}) tips.useItemById(id);
    const auto used = sent<msg::c10510>();
    ASSERT_EQ(used.size(), 2u);
    EXPECT_EQ(used[0].use_num(), 5);  // all at once
    tips.useItemById(3);
    EXPECT_TRUE(UIManager::getRunningUILayer("common.ItemCountChoose"));
    Hooks::isFuncOpen.provide(*this, [](std::string_view, std::string_view button) { return button != "Button3"; });
    // Item 32 is used by opening a window; with the function closed a notice comes instead.
    tips.useItemById(4);
    EXPECT_EQ(toast(), "功能尚未开启，物品不可使用");
    EXPECT_FALSE(UIManager::getRunningUILayer("rolenew.RoleLayer"));
}

TEST_F(QuickTips, TheFirstWeaponIsWornAtOnce) {
    requests<msg::c10527>();
    get(1, 10000);
    EXPECT_EQ(sent<msg::c10527>().size(), 1u);
    // The worn piece scores 300 against 240, so this time nothing is sent or offered.
    wear(50, 2, 0);
    get(2, 10000);
    EXPECT_TRUE(sent<msg::c10527>().empty());
    EXPECT_TRUE(panels().empty());
}

TEST_F(QuickTips, CompareNewEquipment) {
    // Worn and bid name rows of the item table; 0 means nothing worn or no tip. A lower score
    // brings nothing, as 100 against 300. A higher one brings Wear, as 300 against 100, but just
    // Compare when the worn piece has the better quality, as 300 against a purple 50 or 400
    // against an orange 50, or when the new piece is of stage 4. Strengthening of 99999 outweighs
    // a gain of 200.
    const struct {
        const char* what;
        int worn, strengthened, bid, kind;
    } cases[] = {
        {"nothing worn", 0, 0, 1, Wear},
        {"lower", 2, 0, 1, 0},
        {"blue for white", 1, 0, 2, Wear},
        {"blue for purple", 5, 0, 2, Compare},
        {"purple for white", 1, 0, 3, Wear},
        {"of a high stage", 1, 0, 4, Compare},
        {"for orange", 6, 0, 3, Compare},
        {"would lose its strengthening", 1, 99999, 2, 0},
        {"can't be worn", 1, 0, 7, 0},
    };
    for (const auto& [what, worn, strengthened, bid, kind] : cases) {
        bag.roleEquipList.clear();
        if (worn) wear(50, worn, 0, strengthened);
        get(bid, bid);
        for (int other : {Compare, Wear}) EXPECT_EQ(tips.isTipsOpen(other, bid), other == kind) << what;
        // Items 2 and 3 come up again with another outcome, so the earlier tip has to go or it
        // would still be open in the later case.
        tips.cancelItemUse(bag.roleBagList.at(bid));
    }
}

TEST_F(QuickTips, CompareRingsWithTheLowerOne) {
    // The worn ring scores 300, yet the one of 100 is worth wearing because the other place is
    // free. Ring 13 asks for an attribute the role lacks and is still shown for comparison.
    wear(50, 12, GameConfig::EquipPos::Ring2);
    get(1, 11);
    EXPECT_TRUE(tips.isTipsOpen(Wear, 1));  // there is a free place
    get(2, 13);
    EXPECT_TRUE(tips.isTipsOpen(Compare, 2));
    // Now the places hold 100 and 300, and the lower one counts: a ring of 300 beats it, another
    // of 100 doesn't.
    wear(51, 11, GameConfig::EquipPos::Ring1);
    get(3, 12);
    EXPECT_TRUE(tips.isTipsOpen(Wear, 3));
    get(4, 11);
    EXPECT_FALSE(tips.isTipsOpen(Wear, 4));
}

TEST_F(QuickTips, LesserPiecesAreNoLongerOffered) {
    wear(50, 1, 0);
    get(2, 2);
    get(3, 3);
    EXPECT_TRUE(tips.isTipsOpen(Wear, 2) && tips.isTipsOpen(Wear, 3));
    // The answer says that item 3, scoring 400, has replaced 50. Its own tip has served, and item
    // 2 with 300 is no longer a gain, so both must go.
    push("s10527 { code: 1 bag_item_id: 3 eqm_item_id: 50 eqm_new_pos: 0 }");
    EXPECT_FALSE(tips.isTipsOpen(Wear, 2) || tips.isTipsOpen(Wear, 3));
}

// --- The bag, the time away, the pools

TEST_F(QuickTips, TellOfAFullBag) {
    own.roleBaseVo.bag_volume = 100;
    // The limit lies between 96 and 97 of 100 places: with four free no tip comes, with three it
    // does.
    for (int id = 1; id <= 96; ++id) hold(id, 22);
    tips.init();
    EXPECT_FALSE(tips.isTipsOpen(BagFull));
    hold(97, 22);
    tips.init();
    EXPECT_TRUE(tips.isTipsOpen(BagFull));
    tap("ButtonClose");
    tips.addBagFullTips();
    EXPECT_FALSE(tips.isTipsOpen(BagFull));
    // A closed tip keeps quiet for a while, so time has to pass before it can be raised again.
    run(61);
    tips.addBagFullTips();
    tap("Button_Yes");
    EXPECT_TRUE(UIManager::getRunningUILayer("bagnew.RoleBagLayer"));  // there is no poor equipment to sell
}

TEST_F(QuickTips, TellThatTheTimeAwayRunsOut) {
    hold(1, kCard);
    // Due at level 70 with less than 3600 left; the first two cases each miss one of these bounds.
    // The due case stands last, since the tap below needs its tip open.
    const struct {
        int lev;
        int64_t left;
        bool isDue;
    } cases[] = {{69, 10, false}, {70, 3600, false}, {70, 3599, true}};
    for (const auto& [lev, left, isDue] : cases) {
        own.roleBaseVo.lev = lev, own.offLineLeftTime = left;
        tips.init();
        EXPECT_EQ(tips.isTipsOpen(OffLine), isDue) << lev << " " << left;
    }
    tap("Button_Yes");
    EXPECT_EQ(sent<msg::c10510>().size(), 1u);
}

TEST_F(QuickTips, EmptyPoolsAreFilledOrTold) {
    bool buys = true;
    Hooks::isSetOn.provide(*this, [&buys](int) { return buys; });
    // Hp stands at 30 percent, under the rate of 50, and mp at 60 percent is above it. Both pools
    // are empty, yet just one purchase, of type 1, may follow.
    own.roleInfoVo.hp = 30, own.roleInfoVo.hp_max = 100, own.roleInfoVo.mp = 60, own.roleInfoVo.mp_max = 100;
    own.roleOtherVo.hp_pool_rate = own.roleOtherVo.mp_pool_rate = 50;
    own.leftHpPoolNum = own.leftMpPoolNum = 0;
    own.roleAssetsVo.coin_bind = 100'000'000;
    requests<msg::c10552>();
    own.roleBaseVo.lev = 59;
    tips.checkHpMp();
    EXPECT_TRUE(sent<msg::c10552>().empty());
    own.roleBaseVo.lev = 60;
    tips.checkHpMp();
    const auto bought = sent<msg::c10552>();
    ASSERT_EQ(bought.size(), 1u);
    EXPECT_EQ(bought[0].buy_type(), 1);
}

// --- Activities and maps

TEST_F(QuickTips, FollowActivities) {
    // The role's level of 100 meets actLv 70 of activity 201 but not 101 of 202, and 999 has no
    // link. As 201 is told twice, the single panel also shows that a repeat adds none.
    table("ui",
        R"({"right": {"5": {"levMin": 1, "levMax": 999}}, "rightLink": {"5": [{"actType": 2, "actId": 201, "actLv": 70, "link": {"layerId": 311}, "actName": "冰火战场"},
                                                                                      {"actType": 2, "actId": 202, "actLv": 101, "link": {"layerId": 311}}]}})");
    const auto tell = [](int id, int status) {
        EventManager::dispatch(EVNET_ACTIVITY_ICON, std::vector<ActivityIcon>{{.id = id, .status = status}});
    };
    for (int id : {201, 201, 202, 999}) tell(id, 3);
    run();
    ASSERT_EQ(panels().size(), 1u);
    EXPECT_EQ(text("Text_Title"), "冰火战场");
    tell(201, 2);
    EXPECT_TRUE(tips.isTipsOpen(Activity, 201));
    tell(201, 0);
    EXPECT_FALSE(tips.isTipsOpen(Activity, 201));
}

TEST_F(QuickTips, OfferWhatServesOnTheMap) {
    const int map = SceneController::getInstance().sceneBid;
    // Fairy 7 is listed for this map but has no data, which leaves 2 with item 22581. Item 22 is
    // listed for this map and item 77 isn't. The doubled braces are for fmt, which turns them into
    // single ones.
    table("fairy", fmt::format(R"({{"data": {{"2": {{"itemBid": 22581, "desc": "PK打Boss必备"}}}}, "mapFairy": {{"{}": [7, 2]}}}})", map));
    table("daily", fmt::format(R"({{"callBoss": {{"77": [1], "22": [1, {}]}}}})", map));
    double activityLasts = 60;
    // The variable is captured by reference, so changing it below is enough to end or restart the
    // activity.
    Hooks::activityTimeLeft.provide(*this, [&](int id) { return id == GameConfig::ActivityIconId::callBoss ? activityLasts : 0; });
    // Hides the fixture's own enter() within this test. Both modes are equal, so the tips have to
    // answer the event even when the mode stays the same.
    const auto enter = [] { EventManager::dispatch(EVENT_SCENE_MODE_CHANGE, {.mode = 1, .lastMode = 1}); };
    enter();
    EXPECT_FALSE(tips.isTipsOpen(MapFairy) || tips.isTipsOpen(CallBoss));
    hold(1, kFairy), hold(2, 22);
    // hold() told the tips nothing, so the event is sent again for them to find the items.
    enter();
    EXPECT_TRUE(tips.isTipsOpen(MapFairy) && tips.isTipsOpen(CallBoss));
    const auto tellActivity = [] {
        EventManager::dispatch(EVNET_ACTIVITY_ICON, std::vector<ActivityIcon>{{.id = GameConfig::ActivityIconId::callBoss}});
    };
    // The time left is looked at when the icon event comes, so changing the variable has to be
    // followed by telling it.
    activityLasts = 0, tellActivity();
    EXPECT_FALSE(tips.isTipsOpen(CallBoss)) << "nothing can be called any more";
    activityLasts = 60, tellActivity();
    EXPECT_TRUE(tips.isTipsOpen(CallBoss));
    SceneController::getInstance().sceneBid = map + 1, enter();
    EXPECT_FALSE(tips.isTipsOpen(CallBoss)) << "on another map";
    // Back on the map the boss tip can return, so that cancelling item 2 is seen to close it and
    // leave the fairy's alone.
    SceneController::getInstance().sceneBid = map, enter();
    tips.cancelItemUse({.id = 2});
    EXPECT_TRUE(tips.isTipsOpen(MapFairy));
    tips.cancelItemUse({.id = 1});
    EXPECT_FALSE(tips.isTipsOpen(MapFairy) || tips.isTipsOpen(CallBoss)) << "they go with their items";
    Hooks::wornFairy.provide(*this, [] { return WornFairy{.id = 2}; });
    enter();
    EXPECT_FALSE(tips.isTipsOpen(MapFairy));
}
