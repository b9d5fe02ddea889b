// Gifts with a choice, and what boxes give.
#include <gmock/gmock.h>

#include "bag.pb.h"
#include "controls/ItemIcon.h"
#include "core/item/BoxResults.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/role/RoleController.h"
#include "item.pb.h"
#include "tests/Game.h"

namespace {

// Checks the windows for gifts and boxes by playing the server's part by hand. Messages are pushed
// as text, the client's windows react, and the requests they send are read back. The practice
// server's own answers to using and choosing are blanked out beforehand, so the pushed messages
// decide how a window goes on. Bag contents are made up in the same way and exist on the client
// alone.
constexpr int kBoxResults = 349, kPlainResults = 463, kGoldCost = 474, kTips = 335, kChooseGift = 538;
constexpr int kRandomBox = 32000, kGoldBox = 35019, kChoice = 35026, kOre = 23120, kBlade = 10000;

struct Gifts : testing::Test, Game {
    RoleBagController& bag = RoleBagController::getInstance();
    Gifts() {
        enter(60);
        push("s10511 { bags { bag_code: 'bag' } }");  // the tests bring their own, of which the server knows nothing
        // An empty answer serves one request, so nine are laid up for each kind; otherwise the
        // practice server would reply about boxes it doesn't hold.
        for (int i = 0; i < 9; ++i)
            for (const char* request : {"c10510", "c10555"}) practice.answerOnce(request, "");
    }

    static bool isOpen(int uiId) { return UIManager::getRunningUILayer(uiId); }
    // What the results window shows by now, place by place.
    std::vector<int> results() {
        std::vector<int> bids;
        // Places without an icon are passed over, so the size of the result is the number of icons
        // shown so far.
        for (const Node* line : shown<ListView>("Panel_FuWenJieJing").items())
            for (const auto& place : line->children())
                if (const auto* icon = place->find<ItemIcon>("ButtonFrame")) bids.push_back(icon->bid());
        return bids;
    }
    void hold(int64_t id, int bid, int count) {
        push(fmt::format("s10500 {{ bags {{ bag_code: 'bag' items {{ id: {} bid: {} quantity: {} }} }} }}", id, bid, count));
    }
};

}  // namespace

TEST_F(Gifts, OneOfAChoiceIsTaken) {
    RoleController::getInstance().roleBaseVo.career = 2;
    const BagItem gift{.id = 5, .bid = kChoice, .quantity = 3};
    const auto tells = [] { return isOpen(kTips) || !toast().empty(); };
    // The window takes the gift alone or behind a tag, and both ways have to lead to the same
    // list.
    for (const Args& args : {Args(gift), Args(Tag{1}, gift)}) {
        open(kChooseGift, args);
        auto& list = shown<ListView>("ListView_Item");
        ASSERT_EQ(list.items().size(), 5);  // those for the own career
        const auto touch = [&](size_t at) { list.item(at)->find<ItemIcon>("ButtonFrame")->tap(); };
        tap("Button_XuanZe");
        touch(2);
        EXPECT_FALSE(tells()) << "the first touch only chooses";
        tap("Button_XuanZe");
        std::vector<std::string> sent;
        for (const auto& request : requests<msg::c10555>()) sent.push_back(request.ShortDebugString());
        // seq counts within the whole gift, not within the filtered list: row 0 is 6 here, so row
        // 2 is 8. Without a touch the first row counts as chosen.
        EXPECT_THAT(sent, testing::ElementsAre("num: 1 gift_bid: 35026 seq: 6", "num: 1 gift_bid: 35026 seq: 8"));
    }
    // Row 2 is still chosen from the last round, so this touch counts as the second one.
    shown<ListView>("ListView_Item").item(2)->find<ItemIcon>("ButtonFrame")->tap();
    EXPECT_TRUE(tells());
    UIManager::closeRunningUILayer(kTips);
    // A refusal, code 0, keeps the window open for another try; success closes it.
    push("s10555 { code: 0 msg: '背包已满' }");
    EXPECT_TRUE(isOpen(kChooseGift));
    push("s10555 { code: 1 msg: '成功' }");
    EXPECT_FALSE(isOpen(kChooseGift));
    UIManager::loadUILayer(kChooseGift, BagItem{.bid = 1});  // of no such gift
    tap("Button_XuanZe");
    run();
    EXPECT_TRUE(requests<msg::c10555>().empty());
}

TEST_F(Gifts, ABoxShowsItsResultsOneByOneAndOffersTheNext) {
    hold(7, kRandomBox, 1);
    hold(8, kRandomBox, 1);
    std::string items;
    for (int i = 0; i < 12; ++i) items += fmt::format("items {{ bid: {} quantity: 2 }} ", i == 1 ? 1 : kOre);  // the second has no row
    push(fmt::format("s10513 {{ item_bid: {} {} }}", kRandomBox, items));
    const size_t first = results().size();
    EXPECT_LE(first, 2);
    run(0.3);
    // Two more come within 0.3 seconds, and after another 2 seconds the eleven known ones are out.
    EXPECT_EQ(results().size(), first + 2);
    run(2);
    EXPECT_EQ(results(), std::vector<int>(11, kOre));

    requests<msg::c10510>();
    tap("Button_ShiYong");
    run();
    ASSERT_EQ(requests<msg::c10510>().size(), 1);
    // Both stacks are gone now, so the button has no next box to offer and closes the window
    // further down.
    push("s10506 { bag_code: 'bag' item_id: [7, 8] }");
    push(fmt::format("s10513 {{ item_bid: {} items {{ bid: {} quantity: 1 }} }}", kRandomBox, kBlade));
    run(0.5);
    EXPECT_EQ(results(), std::vector{kBlade});  // in place of the others
    tap("Button_ShiYong");
    EXPECT_FALSE(isOpen(kBoxResults));
}

TEST_F(Gifts, WhatCameOutOfNoBoxHasItsOwnWindow) {
    push(fmt::format("s10513 {{ items {{ bid: {} quantity: 1 }} }}", kBlade));
    run(0.5);
    EXPECT_TRUE(isOpen(kPlainResults) && !isOpen(kBoxResults));
    EXPECT_EQ(results(), std::vector{kBlade});
    EXPECT_FALSE(isShown("Image_JiangLi"));
    tap("Button_ShiYong");
    EXPECT_FALSE(isOpen(kPlainResults));

    push(fmt::format("s10513 {{ item_bid: {} items {{ bid: {} quantity: 1 }} }}", kRandomBox, kOre));
    push(fmt::format("s10513 {{ items {{ bid: {} quantity: 1 }} }}", kBlade));
    EXPECT_TRUE(isOpen(kPlainResults));
    // This window has to go first, so that results() reads the list of the box window.
    UIManager::closeRunningUILayer(kPlainResults);
    run(0.5);
    EXPECT_EQ(results(), std::vector{kBlade});  // an open box takes them, too
}

// Runes are no items; an unknown one leaves no gap.
TEST_F(Gifts, RunesShowByTheirOwnIcons) {
    push("s12326 { rune: 1201 rune: 999999 rune: 2301 item_bid: 32752 rune_compose_st: 15 }");
    run(1);
    const auto& places = shown<ListView>("Panel_FuWenJieJing").item(0)->children();
    ASSERT_EQ(places.size(), 2u);
    EXPECT_EQ(places[1]->find<Label>("Name")->text(), "长生Lv.1");
    EXPECT_EQ(text("Text_RongHeShiShuLiang"), "15");
    // No rune_compose_st comes with this one, so the panel that went with the 15 has to vanish.
    push("s12326 { rune: 1201 item_bid: 32752 }");  // the open window takes them
    run(1);
    EXPECT_FALSE(isShown("Panel_RongHeShi"));
}

TEST_F(Gifts, ABoxForGoldAsksFirst) {
    hold(9, kGoldBox, 4);
    push(fmt::format("s10513 {{ item_bid: {} }}", kGoldBox));
    requests<msg::c10510>();
    tap("Button_ShiYong");
    run(0.5);
    EXPECT_TRUE(requests<msg::c10510>().empty());
    ASSERT_TRUE(isOpen(kGoldCost));
    // One box costs 50 and two are asked for, so 99 is one short and 100 just enough.
    RoleController::getInstance().roleAssetsVo.gold = 99;
    tap("Button_Jia");
    EXPECT_EQ(text("Text_JiaGe"), "100");
    tap("Button_KaiQi");
    EXPECT_EQ(toast(), "元宝不足");
    RoleController::getInstance().roleAssetsVo.gold = 100;
    tap("Button_KaiQi");
    run();
    const auto sent = requests<msg::c10510>();
    // One request in total, so the refused tap sent none.
    ASSERT_EQ(sent.size(), 1);
    EXPECT_EQ(sent[0].use_num(), 2);
    EXPECT_FALSE(isOpen(kGoldCost));
}
