// What is dear is paid once: however fast one taps, and when the connection drops before the answer.
#include <gmock/gmock.h>

#include "bag.pb.h"
#include "core/config/GameConfig.h"
#include "core/scene/Pathfinding.h"
#include "ctrl/events/RechargeController.h"
#include "ctrl/events/WelfareController.h"
#include "ctrl/items/ExchangeController.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/world/DungController.h"
#include "exchange.pb.h"
#include "practice/RoleRecord.h"
#include "tests/Game.h"
#include "vip.pb.h"

using testing::IsEmpty, testing::SizeIs;

namespace {

constexpr int kGold = 2, kMedal = 30510;

struct Payments : testing::Test, Game {
    Payments() {
        enter(120);
        server().addAsset(kGold, 100'000);
        run();
    }
    RoleRecord& server() { return RoleRecord::of(player()); }
    // Takes the first row without asking whether there is one, so the list must already be filled.
    Node& inRow(const char* list, const char* button) { return *shown<ListView>(list).item(0)->find(button); }
    // Opens a window and gives a button of it.
    Node& open(int uiId, const Args& args, const char* list, const char* button) {
        // What is still open goes first, so that the button can't be found in a window left from
        // the step before.
        UIManager::closeAllRunningUILayer();
        UIManager::loadUILayer(uiId, args);
        run(0.5);
        // An empty list name means that the button stands in the window itself, otherwise in the
        // first row of that list.
        return *list ? inRow(list, button) : shown(button);
    }
    RechargeController& recharge = RechargeController::getInstance();
};

}  // namespace

TEST_F(Payments, AreMadeOnceHoweverFastOneTaps) {
    server().addItem(kMedal, 500);
    const struct {
        const char* what;
        int uiId;
        Args args;
        const char *list, *button;
        // Reading the requests also takes them away, so a count covers what was sent since the
        // last call.
        std::function<size_t()> asked;
    } cases[] = {
        {"cells of the bag", 464, Args(server().base().bag_volume() + 2, std::string("bag")), "", "ButtonYes",
            [&] { return requests<msg::c10517>().size(); }},
        {"an exchange", 369, {}, "ListView", "Button_GouMai", [&] { return requests<msg::c10540>().size(); }},
        {"an investment", 303, Args(Tag{2}), "ListView_JiHua", "Button_TouZi", [&] { return requests<msg::c12580>().size(); }},
        {"VIP", 423, {}, "List_Ka", "Button_Ka", [&] { return requests<msg::c10947>().size(); }},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        // Held weakly because an answer may close the window, and the button with it; the loop
        // then stops tapping.
        const Weak<Node> button = &open(c.uiId, c.args, c.list, c.button);
        c.asked();
        for (int taps = 0; taps < 3 && button; ++taps) {
            button->tap();
            run(2 * kStep);
        }
        EXPECT_EQ(c.asked(), 1u);
        // When no answer comes, it can be tried again.
        run(1);
        practice.silent = true;
        Node& again = open(c.uiId, c.args, c.list, c.button);
        again.tap();
        // While no answer comes, a tap four seconds after the first is still held back and the
        // count stays 1. The tap a second later goes out. The lock therefore lasts longer than
        // four seconds and is over after little more than five.
        run(4);
        again.tap();
        run();
        EXPECT_EQ(c.asked(), 1u);
        run(1);
        again.tap();
        run();
        EXPECT_EQ(c.asked(), 1u);
        practice.silent = false;
    }
}

TEST_F(Payments, AreKnownAlsoWhenTheConnectionDropsBeforeTheAnswer) {
    auto& dungeons = DungController::getInstance();
    auto& welfare = WelfareController::getInstance();
    const int64_t before = server().all.assets().gold();
    // The server still carries out what it is asked and just keeps its answers back: its gold
    // falls below, while the client does not know of the investment.
    practice.silent = true;
    recharge.c12580(1);
    recharge.c12580(RechargeController::kBuyMonthCard);
    welfare.c12501(WelfareController::Sign, 0);
    dungeons.buy(DungController::OfDungeon, DungController::dungExpBid);
    run();
    EXPECT_LT(server().all.assets().gold(), before);
    practice.cut();
    // Answers must flow again before the client reconnects, or it could not learn what it missed.
    practice.silent = false;
    EXPECT_FALSE(recharge.checkIsInVest());
    run(8);
    EXPECT_EQ(recharge._investData.times, 1);
    EXPECT_TRUE(recharge._monthInfo.isBuy);
    EXPECT_EQ(welfare.dailySignCountInfo.times, 1);
    EXPECT_EQ(dungeons.bought(DungController::OfDungeon, DungController::dungExpBid), 1);
    EXPECT_EQ(RoleController::getInstance().roleAssetsVo.gold, server().all.assets().gold());
}

TEST_F(Payments, CloseTheirSmallWindowsWithTheConnection) {
    constexpr int kFairy = 22581;
    auto& bag = RoleBagController::getInstance();
    server().addItem(kFairy, 1);
    run();
    bag.c10510("bag", bag.getBagItemByBid(kFairy)->id);
    run();
    // The last window needs the id of an item that is really held, so the bag must not be empty
    // here.
    const int64_t held = bag.roleBagList.begin()->first;
    const std::pair<const char*, Args> windows[] = {{"vip.VipRenewal", {}}, {"arena.ArenaSingleInspire", {}},
        {"common.FairyRenewal", Args(0LL)}, {"common.GiftChooseTips", Args(BagItem{.bid = 35027})},
        {"rune.RuneExchangeCount", Args(Value())}, {"dungeon.DungeonExpInspire", {}}, {"market.PlayerGoldMoreTips", Args(held, false)}};
    // The windows are handed over to UIManager below; weak pointers can still tell whether they
    // exist.
    std::vector<Weak<UIer>> open;
    for (const auto& [module, args] : windows) {
        auto window = UIer::create(module, args);
        ASSERT_TRUE(window) << module;
        // The pointer has to be noted before the move on the next line empties it.
        open.emplace_back(window.get());
        UIManager::addTipLayer(std::move(window));
    }
    practice.cut();
    run();
    // A window counts as closed when it is destroyed or just taken off its parent. Both lists
    // share the index because the ASSERT above ends the test at the first window that can't be
    // made.
    for (size_t i = 0; i < open.size(); ++i)
        EXPECT_FALSE(open[i] && open[i]->parent()) << windows[i].first << ": a second tap would pay again";
}
