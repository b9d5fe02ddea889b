// The bag window and the boards of cells.
#include "bag.pb.h"
#include "controls/ItemIcon.h"
#include "core/config/GameConfig.h"
#include "core/pop/MainUI.h"
#include "core/pop/UIManager.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/role/RoleController.h"
#include "practice/RoleRecord.h"
#include "tests/Game.h"

struct BagWindow : testing::Test, Game {
    BagWindow() { enter(60); }

    // Ids run from 1 to count, and each quantity equals its id. The result is just the bags field,
    // so the caller wraps it in a message such as s10511.
    static std::string bag(std::string_view code, int count, int bid = 23200) {
        std::string items;
        for (int i = 1; i <= count; ++i) items += fmt::format(" items {{ id: {} bid: {} quantity: {} }}", i, bid, i);
        return fmt::format("bags {{ bag_code: '{}'{} }}", code, items);
    }
    // The cells, as the player counts them.
    Node& cell(int number) {
        // Numbers start at 1 and rows at 0. With five cells in a row, number 7 would be row 6 / 5
        // = 1 and place 6 % 5 = 1. The width is read from the first row, which must exist.
        const auto& lines = shown<ListView>("ListView_YouBian").items();
        const int perLine = static_cast<int>(lines.at(0)->children().size());
        return *lines.at((number - 1) / perLine)->children().at((number - 1) % perLine);
    }
    // Item kinds from the first cell on: 0 for an empty one, -1 for a locked one.
    std::vector<int> cells(int from, int to) {
        std::vector<int> held;
        for (int number = from; number <= to; ++number) {
            const auto* icon = cell(number).find<ItemIcon>("ButtonFrame");
            const bool isLocked = cell(number).find("Suo")->isVisible();
            // A cell with both an icon and a lock would be reported as filled, so the
            // contradiction is caught here.
            EXPECT_FALSE(icon && isLocked) << number;
            held.push_back(icon ? icon->bid() : isLocked ? -1 : 0);
        }
        return held;
    }
    RoleBaseVo& role = RoleController::getInstance().roleBaseVo;
};

TEST_F(BagWindow, CellsFollowTheirRecords) {
    push("s10511 { " + bag("bag", 3) + " }");
    tap("ButtonChangeDown");
    run(1);
    tap("BtnBeiBao");
    run(1);
    EXPECT_EQ(cells(1, 4), (std::vector{23200, 23200, 23200, 0}));
    // The record counts cells from 0, and the helper counts them from 1.
    const int pos = RoleBagController::getInstance().roleBagList.at(2).pos + 1;
    push("s10500 { bags { bag_code: 'bag' items { id: 2 bid: 10000 quantity: 1 } } }");  // the same item, another record
    run();
    EXPECT_EQ(cells(pos, pos), std::vector{10000});
    // The tap must open the new record as well: an icon that was redrawn over old data would still
    // show 23200 here.
    cell(pos).tap();
    ASSERT_TRUE(UIManager::getRunningUILayer("common.ItemTips"));
    EXPECT_EQ(UIManager::getRunningUILayer("common.ItemTips")->find<ItemIcon>("ButtonFrame")->bid(), 10000);
    push("s10506 { bag_code: 'bag' item_id: 2 }");
    run();
    EXPECT_EQ(cells(pos, pos), std::vector{0});
    // The new contents are shorter than the old, so the icons of cells 2 and 3 have to disappear.
    push("s10511 { " + bag("bag", 1, 22670) + " }");  // after a reconnection
    run();
    EXPECT_EQ(cells(1, 4), (std::vector{22670, 0, 0, 0}));
}

TEST_F(BagWindow, CellsBeyondTheVolumeAreLockedUnlessTheyHoldSomething) {
    // Twelve items in a volume of 10: cells 11 and 12 lie beyond it but hold something and stay
    // open, and the lock begins at 13.
    role.bag_volume = 10;
    push("s10511 { " + bag("bag", 12) + " }");
    open(311);
    EXPECT_EQ(cells(10, 14), (std::vector{23200, 23200, 23200, -1, -1}));
    EXPECT_EQ(cells(120, 120), std::vector{-1});
    // Starts with a text that is not empty, so the check at the end passes only if a tip really
    // came.
    std::string sign = "-";
    EventManager::on(*this, EVENT_MAINUI_RED_TIPS, [&](const MainUIRedTips& tips) {
        if (tips.id == 101) sign = tips.text;
    });
    push("s10517 { code: 1 add_bag_code: 'bag' now_volume: 13 }");
    run();
    // With 13 cells for 12 items one is free again: number 13 is empty, and 14 is still locked.
    EXPECT_EQ(cells(10, 14), (std::vector{23200, 23200, 23200, 0, -1}));
    EXPECT_EQ(sign, "") << "the bag is full no more";
}

TEST_F(BagWindow, WornPiecesStandAroundTheFigure) {
    push("s10511 { bags { bag_code: 'bag' } bags { bag_code: 'eqm' items { id: 70 bid: 15227 quantity: 1 pos: 9 } } }");
    open(311);
    // Looks the icon up anew on each call, since it comes and goes with the worn piece.
    const auto ring = [this] { return shown("Image_DaoJu9").find<ItemIcon>("ButtonFrame"); };
    ASSERT_TRUE(ring());
    EXPECT_EQ(ring()->bid(), 15227);
    EXPECT_FALSE(shown("Image_DaoJu8").find<ItemIcon>("ButtonFrame"));
    push("s10528 { code: 1 eqm_item_id: 70 }");
    run();
    EXPECT_FALSE(ring());
    // The bag was empty, so the ring that was taken off stands in its first cell.
    EXPECT_EQ(cells(1, 1), std::vector{15227});
    // Takes away the one piece in the bag, which leaves the button with nothing to sell.
    push("s10506 { bag_code: 'bag' item_id: 70 }");
    tap("Button_YiJian");
    EXPECT_EQ(toast(), "没有可以出售的装备");
}

TEST_F(BagWindow, ThingsGoIntoTheStorageAndBack) {
    open(311, Tag{3});
    RoleBagController& bag = RoleBagController::getInstance();
    const int held = static_cast<int>(bag.vipBoxList.size());
    // A copy of the entry, because it is removed from the bag by the move below, while its id and
    // kind are still needed.
    const auto [id, item] = *bag.roleBagList.begin();
    const auto check = [&](int count, int next) {  // the storage stands first
        EXPECT_EQ(shown("Panel_CangKu").find<Label>("Text_RongLiang")->text(), fmt::format("{}/60", count));
        // The cell behind the items that were there before: it shows the new one after the first
        // move and is empty after the second.
        EXPECT_EQ(cells(held + 1, held + 1), std::vector{next});
    };
    bag.c10514("bag", "store", {id});
    run();
    check(held + 1, item.bid);
    bag.c10514("store", "bag", {id});
    run();
    check(held, 0);
}

TEST_F(BagWindow, AnEffectThatWasUsedOffersTheNext) {
    constexpr int kFlowers = 22731, kQuickUse = 9;
    hold(kFlowers, 3);
    auto& held = RoleBagController::getInstance();
    held.c10510(GameConfig::BagCode::Bag, held.getBagItemByBid(kFlowers)->id, 1);
    run(0.5);
    // One of three is used by the request above. The window then offers the next, leaving 1 and
    // then 0, and it must not come back once none are left.
    for (const int left : {1, 0}) {
        EXPECT_TRUE(UIManager::getRunningUILayer(kQuickUse));
        tap("Button_ShiYong");
        run(0.5);
        EXPECT_EQ(record().itemNum(kFlowers), left);
    }
    EXPECT_FALSE(UIManager::getRunningUILayer(kQuickUse));
}

TEST_F(BagWindow, WarehousesOfTheHuntsAreEmptiedIntoTheBag) {
    open(406);
    // Drops earlier requests, so that the count at the end belongs to the tap.
    requests<msg::c10544>();
    push("s10511 { " + bag("box", 50) + " }");
    run(1);
    EXPECT_EQ(cells(50, 51), (std::vector{23200, 0}));
    tap("Button_QuChu");
    // Fifty items, and still a single request.
    EXPECT_EQ(requests<msg::c10544>().size(), 1);
}
