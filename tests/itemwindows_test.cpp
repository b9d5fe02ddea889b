// The small windows around items: sell all, how many, more cells, and where to get one.
#include "bag.pb.h"
#include "core/item/Price.h"
#include "core/pop/UIManager.h"
#include "core/system/GlobalManager.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/role/RoleController.h"
#include "engine/ui/RichText.h"
#include "gui/common/ItemTipsItemSource.h"
#include "tests/Game.h"

namespace {

// Opens each window by its layer number over a bag filled by hand, changes the bag while the
// window is open, and checks its texts and the requests it sends. The change has to be announced
// by an event before a window follows it; taking a record out of the list tells nobody. Since
// these records exist in the client alone, answers that need them on the server are prepared
// beforehand.
constexpr int kBlade = 10000, kFan = 10300, kHangupCard = 22690, kPill = 22670, kMountPill = 21100, kExpandItem = 34120;
constexpr int kSellAll = 351, kCountChoose = 377, kExpand = 464, kSources = 492;

}  // namespace

struct ItemWindows : testing::Test, Game {
    ItemWindows() { enter(60); }
    // Puts a record in under its id, replacing one with the same id, then announces it and gives
    // open windows time to follow. It hides the hold of Game, which takes an item and a count.
    void hold(const BagItem& item) {
        bag.roleBagList[item.id] = item;
        EventManager::dispatch(EVENT_ROLE_BAG_CHANGE, BagChange{.items = {item.bid}});
        run(.1);
    }
    RoleBagController& bag = RoleBagController::getInstance();
};

TEST_F(ItemWindows, PoorEquipmentIsSoldAsChosen) {
    const std::vector<BagItem> poor = {{.id = 901, .bid = kBlade, .quantity = 1}, {.id = 902, .bid = kFan, .quantity = 1},
        {.id = 903, .bid = kFan, .quantity = 1, .strengthen_level = 2}};
    for (const BagItem& item : poor) hold(item);
    open(kSellAll, poor);
    // Three pieces at 291 each; the strengthening of the last adds nothing to the price.
    EXPECT_EQ(text("Text_HeJi"), "可获得铜钱：873");
    // All are chosen at first, so a tap takes this one out.
    shown<ListView>("ListView_WuPin").item(0)->tap();
    // Noticed with the event of the next line. Of the three, just 903 is left and still chosen:
    // 291.
    bag.roleBagList.erase(902);
    hold({.id = 904, .bid = kBlade, .quantity = 1});  // came later: not on the list
    EXPECT_EQ(text("Text_HeJi"), "可获得铜钱：291");
    tap("Button_QueDing");  // the last one is strengthened
    EXPECT_TRUE(requests<msg::c10538>().empty());
    tap("ButtonYes");
    run();
    const auto sales = requests<msg::c10538>();
    ASSERT_EQ(sales.size(), 1);
    EXPECT_EQ(sales[0].ShortDebugString(), "bag_items { id: 903 num: 1 }");

    // What the server never had cannot be sold there, so these go before the real sale.
    for (const BagItem& item : poor) bag.roleBagList.erase(item.id);
    ASSERT_FALSE(bag.getSellList().empty());  // what the server knows, too
    open(kSellAll, bag.getSellList());
    tap("Button_QueDing");
    run(.5);
    EXPECT_FALSE(isShown("ListView_WuPin"));
    EXPECT_LE(bag.getSellList().size(), 1);  // 904, which only the client has
}

TEST_F(ItemWindows, ACountIsChosenWithinTheStack) {
    const BagItem cards{.id = 901, .bid = kHangupCard, .quantity = 30};
    hold(cards);
    std::vector<int64_t> chosen;
    const std::function<void(int64_t)> choose = [&](int64_t count) { chosen.push_back(count); };
    const auto ask = [&](int mode) { open(kCountChoose, cards, choose, mode); };
    // Mode 1 starts with the whole stack.
    ask(1);
    EXPECT_EQ(text("Text_ShuLiang"), "30");
    // The open window comes down to 12, and one step less gives the 11 expected below.
    hold({.id = 901, .bid = kHangupCard, .quantity = 12});  // some were used meanwhile
    tap("Button_Jian");
    tap("ButtonYes");
    ask(2);
    // More taps than there are pieces. Mode 2 stops at 29, one less than the 30 of the record
    // handed over, so one stays behind.
    for (int i = 0; i < 40; ++i) tap("Button_Jia");
    tap("ButtonYes");
    EXPECT_EQ(chosen, (std::vector<int64_t>{11, 29}));
    bag.itemUseCounts[kPill] = 2;  // of six a day
    open(kCountChoose, BagItem{.id = 901, .bid = kPill, .quantity = 30}, choose, 1);
    // Six a day less two used leaves 4, though the stack has 30.
    EXPECT_EQ(text("Text_ShuLiang"), "4");
    ask(1);
    bag.roleBagList.erase(901);
    // Another item, whose event makes the window see that its own is gone and close.
    hold({.id = 902, .bid = kBlade, .quantity = 1});
    EXPECT_FALSE(isShown("Text_ShuLiang"));
}

TEST_F(ItemWindows, CellsAreUnlockedUpToTheTouchedOne) {
    const int volume = bag.getBagVolume("bag");
    // Just the three items put in next may count, not what the role had before.
    bag.roleBagList.clear();
    hold({.id = 901, .bid = kExpandItem, .quantity = 3});
    // The touched cell is 7 beyond the last open one, so 7 are to be unlocked. Three items do not
    // cover that, and a price appears for the rest.
    open(kExpand, volume + 7, "bag");
    EXPECT_EQ(text("Text_ShuLiang"), "7");
    EXPECT_TRUE(isShown("Text_JiaGe"));
    RoleController::getInstance().roleAssetsVo.gold = 0;
    tap("ButtonYes");
    EXPECT_EQ(toast(), "元宝不足");
    hold({.id = 901, .bid = kExpandItem, .quantity = 1000});
    EXPECT_FALSE(isShown("Text_JiaGe"));
    // Has to be in place before the tap, as the server knows nothing of the thousand items.
    practice.answerOnce("c10517", fmt::format("s10517 {{ code: 1 add_bag_code: 'bag' now_volume: {} }}", volume + 7));
    tap("ButtonYes");
    run();
    const auto sent = requests<msg::c10517>();
    ASSERT_EQ(sent.size(), 1);
    // The request carries how many cells are added, not the new size.
    EXPECT_EQ(sent[0].ShortDebugString(), "add_bag_code: \"bag\" volume_add: 7");
    EXPECT_FALSE(isShown("Text_JiaGe") || isShown("Slot_XiaoHao"));  // it has closed
}

TEST_F(ItemWindows, WaysLeadWhereTheGameHasThem) {
    // Looks the row up anew each time, because the list belongs to whichever window is open.
    const auto way = [this](size_t at) -> Node& { return *shown<ListView>("ListView_TuJing").item(at); };
    GM::showItemSourceTips({Reward{.bid = 22612, .num = 99999}});
    run(.5);
    EXPECT_EQ(text("Text_Name"), "剑诀·天罡");
    EXPECT_EQ(way(0).find<Label>("Text_QianWang")->text(), "80级开启");
    way(0).tap();
    EXPECT_EQ(toast(), "该功能尚未开启");
    tap("ButtonClose");
    open(kSources, kMountPill);
    // Two shops' worth of steps: first the goods to choose from, then the window with the price.
    way(0).tap();  // it has goods of its own
    run(.5);
    ListView& choices = shown<ListView>("ListView");
    EXPECT_EQ(choices.items().size(), 1u);
    choices.item(0)->find("Image_item2")->tap();
    run(.5);
    EXPECT_FALSE(isShown("Image_item2"));
    EXPECT_EQ(text("Text_JiaGe"), "10");
    UIManager::closeAllRunningUILayer();
    open(kSources, 20550);  // only one shop sells it
    // With a single offer the choice is skipped, and the price shows at once.
    way(0).tap();
    run(.5);
    EXPECT_EQ(text("Text_JiaGe"), "20");
    bool closed = false;
    UIManager::closeAllRunningUILayer();
    // The manager owns the tips from here on; this pointer is for calling them and must not be
    // deleted.
    auto* tips = static_cast<ItemTipsItemSource*>(
        UIManager::addTipLayer(std::make_unique<ItemTipsItemSource>(Args(kHangupCard, std::function([&] { closed = true; })))));
    tips->initPos(300);
    run(.5);
    // Placed, but not to be seen until the show action has been played.
    EXPECT_FALSE(isShown("SourceTips"));
    tips->playShowAction();
    run(1);
    way(1).tap();
    // Choosing a way calls back whoever made the tips. They stay until they are told to hide.
    EXPECT_TRUE(closed);
    EXPECT_TRUE(UIManager::getRunningUILayer(70));
    tips->playHideAction();
    run(1);
    EXPECT_FALSE(isShown("SourceTips"));
}
