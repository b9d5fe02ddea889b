// The bag: what the server's messages make of it, in which order it holds things, and what it asks before it uses them.
#include <gmock/gmock.h>

#include "bag.pb.h"
#include "core/config/BagConfig.h"
#include "core/config/ItemConfig.h"
#include "core/item/Services.h"
#include "core/pop/MainUI.h"
#include "core/role/Services.h"
#include "core/system/GetConfig.h"
#include "ctrl/items/ItemController.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/role/RoleController.h"
#include "item.pb.h"
#include "practice/RoleRecord.h"
#include "tests/Game.h"

using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

namespace {

// The messages in the tests spell these numbers out again (20000 is kGem, 20700 is kOre), so
// changing a constant here means changing those texts as well.
constexpr int kBlade = 10000, kBlade3 = 10013, kFan = 10301, kCloth = 11801, kRing = 15203, kOre = 20700, kGem = 20000, kPeach = 22740;

// The fixture is also the owner under which its event listeners are registered. Tests feed
// messages in as text and then read the controllers' maps directly.
struct Bag : testing::Test, Game {
    struct Display : GainDisplay {
        using GainDisplay::provide;
        // The plus in the format puts a sign on gains too: 3 more of 20700 become "20700+3", a
        // loss of 2 becomes "20000-2", and a quantity of zero "21200+0".
        static void add(std::vector<std::string>& to, const std::vector<Gain>& gains) {
            for (const Gain& gain : gains) to.push_back(fmt::format("{}{:+}", gain.bid, gain.quantity));
        }
        void itemShow(const std::vector<Gain>& gains, int) override { add(flown, gains); }
        void itemGetMsgShow(const std::vector<Gain>& gains) override { add(told, gains); }
        std::vector<std::string> flown, told;
    };

    // Entering comes first, so that whatever it brings into these stores is emptied below and its
    // display is replaced. The boxList and peakBoxList are not emptied here; a test that counts on
    // them sets them or asks for them itself.
    Bag() {
        enter(60);
        display.provide();  // in place of the main screen's
        EventManager::on(*this, EVENT_ROLE_BAG_CHANGE, [this](const BagChange& change) {
            changes.push_back({change.updateType, change.items});
        });
        own.roleBaseVo.career = 1;
        bag.roleBagList.clear();
        bag.roleEquipList.clear();
        bag.vipBoxList.clear();
    }
    // Writes to the map directly, so this raises no change event. Items that name no pos share the
    // default cell, which matters to tests about cells. Of two items with one id the later stays.
    void hold(std::initializer_list<BagItem> items) {
        bag.roleBagList.clear();
        for (const BagItem& item : items) bag.roleBagList[item.id] = item;
    }
    // The sorted copy lets a test compare a whole store at once, whatever order the store itself
    // keeps.
    static std::map<int64_t, int> cells(const RoleBagController::Items& items) {
        std::map<int64_t, int> all;
        for (const auto& [id, item] : items) all[id] = item.pos;
        return all;
    }
    void get(std::string_view messages) {
        push(messages);
        run();
    }
    // Time has to pass first, so that what was just asked for reaches the practice server. Reading
    // the requests also empties their list: a second call counts only what came since.
    template <class Request> size_t sent() {
        run();
        return practice.requests<Request>().size();
    }

    RoleController& own = RoleController::getInstance();
    RoleBagController& bag = RoleBagController::getInstance();
    // One entry for each event: the update type, 1 for what comes into the bag and -1 for what
    // leaves it, and the kinds of the items, not their ids.
    std::vector<std::pair<int, std::vector<int>>> changes;
    Display display;
};

}  // namespace

// --- The stores

TEST_F(Bag, NewItemsTakeTheFirstFreeCells) {
    // Leaves the cells 2 and 7 free among the first twelve, so three new items must land in 2, 7
    // and then 12, behind the last one taken.
    for (int cell : {0, 1, 3, 4, 5, 6, 8, 9, 10, 11})
        bag.roleBagList[100 + cell] = {.id = 100 + cell, .bid = kOre, .quantity = 1, .pos = cell};
    get("s10500 { bags { bag_code: 'bag' items { id: 1 bid: 20000 } items { id: 2 bid: 20000 } items { id: 3 bid: 20000 } items { id: 100 "
        "bid: 20700 quantity: 9 pos: 7 } } }");
    // Item 100 is known already: its quantity is taken over, but the pos 7 in the message does not
    // move it from cell 0.
    auto now = cells(bag.roleBagList);
    EXPECT_THAT((std::vector{now[1], now[2], now[3], now[100]}), ElementsAre(2, 7, 12, 0));
    EXPECT_EQ(bag.getBagItemNumById(100), 9);
    // One message makes one event, and it names the three new items but not item 100, which only
    // changed its quantity.
    EXPECT_THAT(changes, ElementsAre(std::pair(1, std::vector{kGem, kGem, kGem})));
    get("s10506 { bag_code: 'bag' item_id: 105 item_id: 103 item_id: 77 } s10500 { bags { bag_code: 'bag' items { id: 4 bid: 20000 } } }");
    // Cells 5 and 3 were freed in that order, yet the lower one is filled first. The unknown item
    // 77 does no harm to the rest of the message.
    EXPECT_EQ(bag.roleBagList.at(4).pos, 3);
    bag.orderBag();
    // As many different cells as items means that none is shared, and a highest cell of one less
    // than the count means no gaps: 12 items stand in 0 to 11.
    std::set<int> all;
    for (const auto& [id, cell] : cells(bag.roleBagList)) all.insert(cell);
    EXPECT_EQ(all.size(), bag.roleBagList.size());
    EXPECT_EQ(*all.rbegin(), static_cast<int>(all.size()) - 1);
}

// Whatever a message names: unknown, doubled or misplaced items.
TEST_F(Bag, NoTwoItemsShareACell) {
    // The standard fixes the numbers of this generator for a seed, but not those of its
    // distributions. Taking the remainder therefore gives the same 400 messages on every platform,
    // and a failure can be repeated.
    std::mt19937 chance(7);
    const auto any = [&](int most) { return static_cast<int>(chance() % static_cast<unsigned>(most)); };
    const char* codes[] = {"bag", "store", "eqm", "box", "peak_box", "?"};
    for (int i = 0; i < 400; ++i) {
        // Twelve ids are few enough that messages keep hitting items that are held, worn or gone.
        // Each draw stands in its own declaration, which fixes the order of the draws.
        const std::string code = codes[any(6)];
        const int id = any(12), other = any(12), pos = any(3);
        const std::string item = fmt::format("{{ id: {} bid: {} quantity: 1 pos: {} }}", id, any(2) ? kBlade : kOre, pos);
        switch (any(7)) {
            // The same item twice in one message must still end up as one entry in one cell.
            case 0: push(fmt::format("s10500 {{ bags {{ bag_code: '{}' items {} items {} }} }}", code, item, item)); break;
            case 1: push(fmt::format("s10506 {{ bag_code: '{}' item_id: {} item_id: {} }}", code, id, other)); break;
            case 2:
                push(fmt::format("s10514 {{ code: 1 from_code: '{}' items {{ item_id: {} }} items {{ item_id: {} }} }}", code, id, other));
                break;
            case 3: push(fmt::format("s10527 {{ code: 1 bag_item_id: {} eqm_item_id: {} eqm_new_pos: {} }}", id, other, pos)); break;
            case 4: push(fmt::format("s10528 {{ code: 1 eqm_item_id: {} }}", id)); break;
            case 5: push(fmt::format("s10544 {{ code: 1 id_list: {} id_list: {} }}", id, other)); break;
            default: push(fmt::format("s10511 {{ bags {{ bag_code: '{}' items {} }} }}", code, item));
        }
        // The rule is checked after each message and not just at the end, so the number in the
        // failure text points to the message that broke it.
        run(0.02);
        for (const auto* items : {&bag.roleBagList, &bag.vipBoxList}) {
            std::set<int> taken;
            // Three rules at once: the cell is not negative, the key matches the item's own id,
            // and the insertion fails if another item has taken the cell.
            for (const auto& [key, held] : *items)
                ASSERT_TRUE(held.pos >= 0 && key == held.id && taken.insert(held.pos).second) << i << ": " << key;
        }
    }
}

// As after a reconnection: what was sold meanwhile is gone, and only the stores that are named are told.
TEST_F(Bag, ContentsReplaceWhatWasKnown) {
    // Item 1 is missing from the contents that follow and must go, while item 2 moves from cell 1
    // to cell 0.
    hold({{.id = 1, .bid = kOre, .quantity = 1}, {.id = 2, .bid = kGem, .quantity = 1, .pos = 1}});
    bag.vipBoxList[3] = {.id = 3, .bid = kOre, .quantity = 1, .pos = 4};
    get("s10511 { bags { bag_code: 'bag' items { id: 2 bid: 20000 quantity: 5 } } }");
    EXPECT_EQ(cells(bag.roleBagList), (std::map<int64_t, int>{{2, 0}}));
    // The message named the bag alone, so the storage keeps its item in cell 4.
    EXPECT_EQ(cells(bag.vipBoxList), (std::map<int64_t, int>{{3, 4}}));
    get("s10511 { bags { bag_code: 'store' items { id: 3 bid: 20700 quantity: 5 } items { id: 5 bid: 20700 } } }");
    // Item 3 is known and stays in cell 4; item 5 is new and gets the first free cell, 0.
    EXPECT_EQ(cells(bag.vipBoxList), (std::map<int64_t, int>{{3, 4}, {5, 0}}));
}

TEST_F(Bag, EveryMoveIsToldOnceAndTheCostlyPartLater) {
    // The cases below build on each other: ore goes to the storage and back, the blade is put on
    // and taken off, and then the two boxes are emptied. Reordering them breaks the later ones.
    hold({{.id = 1, .bid = kBlade, .quantity = 1, .pos = 6}, {.id = 2, .bid = kOre, .quantity = 3}});
    bag.boxList = {{7, {.id = 7, .bid = kGem, .quantity = 2}}};
    bag.peakBoxList = {{8, {.id = 8, .bid = kRing, .quantity = 1}}};
    // Lets the delayed event of earlier changes pass before the listener is added, so that late
    // counts just the changes made below.
    run(6);
    int late = 0;
    EventManager::on(*this, EVENT_ROLE_BAG_CHANGE_DELAY, [&] { ++late; });
    // The first case also names item 99, which nobody holds: it is left out of the event, and the
    // ore is still moved.
    const struct {
        const char* message;
        int type;
        std::vector<int> items;
    } cases[] = {
        {"s10514 { code: 1 from_code: 'bag' items { item_id: 2 } items { item_id: 99 } }", -1, {kOre}},
        {"s10514 { code: 1 from_code: 'store' items { item_id: 2 } }", 1, {kOre}},
        {"s10527 { code: 1 bag_item_id: 1 eqm_new_pos: 0 }", -1, {kBlade}},
        {"s10528 { code: 1 eqm_item_id: 1 }", 1, {kBlade}},
        {"s10544 { code: 1 id_list: 7 }", 1, {kGem}},
        {"s10590 { code: 1 id_list: 8 }", 1, {kRing}},
    };
    for (const auto& c : cases) {
        changes.clear();
        get(c.message);
        EXPECT_THAT(changes, ElementsAre(std::pair(c.type, c.items))) << c.message;
    }
    // None of these four may change anything: the first and the last lack code 1, and the other
    // two name an item that does not exist.
    changes.clear();
    get("s10514 { from_code: 'bag' items { item_id: 2 } } s10527 { code: 1 bag_item_id: 99 } s10528 { code: 1 eqm_item_id: 99 } s10590 { "
        "id_list: 8 }");  // refused, or unknown
    EXPECT_THAT(changes, IsEmpty());
    // The ore, the blade and one item from each box: 1, 2, 7 and 8.
    EXPECT_EQ(bag.roleBagList.size(), 4u);
    EXPECT_EQ(logged("not in the bag"), 1);
    EXPECT_EQ(late, 0);
    // Six moves lead to a single delayed event, which had not come yet when the last message was
    // handled.
    run(5);
    EXPECT_EQ(late, 1);
    // Only what came out of the two boxes flies. Moves between bag, storage and body are not
    // gains.
    EXPECT_THAT(display.flown, ElementsAre("20000+2", "15203+1"));
}

// No frame pays for all features at once. Each hears of the changes all the same, in the order in which they began to listen.
TEST_F(Bag, TheCostlyPartTakesAStepForEachFeature) {
    // Clears away a round that may still be due from entering, which would otherwise mix with the
    // one under test.
    run(6);
    std::vector<int> told, steps;
    int step = 0;
    std::vector<std::unique_ptr<Owner>> features;
    // Each listener has an owner of its own, so that one can be ended alone. The owners are held
    // by pointer, because listener 1 adds to the vector during a round and the objects must not
    // move.
    const auto listen = [&](
                            int number, std::function<void()> more = [] {}) {
        features.push_back(std::make_unique<Owner>());
        EventManager::on(
            *features.back(), EVENT_ROLE_BAG_CHANGE_DELAY, [&, number, more] { told.push_back(number), steps.push_back(step), more(); });
    };
    listen(0);
    listen(1, [&] { features[2].reset(), listen(5); });  // one ends before its turn, and one begins to listen
    listen(2);
    listen(3, [&] { push("s10506 { bag_code: 'bag' }"); });  // and the bag changes meanwhile
    listen(4);
    get("s10506 { bag_code: 'bag' }");
    // The step is counted by hand and noted by the listeners, which shows in the end that the four
    // calls fell into four different steps.
    for (; step < 330; ++step) run(kStep);
    // Number 2 lost its owner before its turn and is skipped; number 5 began during the round and
    // has to wait for the next.
    EXPECT_THAT(told, ElementsAre(0, 1, 3, 4));
    EXPECT_EQ(std::set(steps.begin(), steps.end()).size(), 4u);
    run(5.5);
    // The message pushed by listener 3 starts a second round of its own. The 5 added in the first
    // round now takes its turn last; the one added in this round is not heard yet.
    EXPECT_THAT(told, ElementsAre(0, 1, 3, 4, 0, 1, 3, 4, 5));
}

TEST_F(Bag, AnnouncedGainsFlyOrAreToldInALine) {
    // Quantities carry over from case to case. Ore goes 5, 6, 9, 10, 20, and gems go 5, 6, 4,
    // which is where the differences in the expected texts come from.
    hold({{.id = 1, .bid = kOre, .quantity = 5}, {.id = 2, .bid = kGem, .quantity = 5, .pos = 1}});
    // The list in s10548 holds the number of the message it announces. In the second case item 1
    // is sent with the 5 it already has, so nothing is shown for it. In the fourth, ore from 6 to
    // 9 flies as +3, while the gem with cflag 10 is told instead.
    const struct {
        const char* message;
        std::vector<std::string> flown, told;
    } cases[] = {
        {"s10500 { bags { bag_code: 'bag' items { id: 3 bid: 20001 quantity: 2 } } }", {}, {}},  // nothing announced it
        {"s10548 { list: 10500 } s10500 { bags { bag_code: 'bag' items { id: 4 bid: 20002 quantity: 2 } items { id: 1 bid: 20700 quantity: "
         "5 } } }",
            {"20002+2"}, {}},
        {"s10508 { bag_code: 'bag' num_up_arr { item_id: 1 new_qty: 6 } }", {}, {}},
        {"s10548 { list: 10508 } s10508 { bag_code: 'bag' num_up_arr { item_id: 1 new_qty: 9 } num_up_arr { item_id: 2 new_qty: 6 cflag: "
         "10 } }",
            {"20700+3"}, {"20000+1"}},
        {"s10548 { list: 10508 } s10508 { bag_code: 'bag' num_up_arr { item_id: 1 new_qty: 10 } num_up_arr { item_id: 2 new_qty: 4 } "
         "num_up_arr { item_id: 1 new_qty: 20 } }",
            {}, {"20000-2"}},
        {"s10506 { bag_code: 'bag' item_id: 1 }", {}, {"20700-20"}},
        {"s10512 { bid: 21200 }", {"21200+0"}, {}},
    };
    for (const auto& c : cases) {
        // The recordings are emptied for each case, but the bag is not.
        display.flown.clear(), display.told.clear();
        get(c.message);
        EXPECT_EQ(display.flown, c.flown) << c.message;
        EXPECT_EQ(display.told, c.told) << c.message;
    }
}

// --- Order and comparison

TEST_F(Bag, HoldsBetterEquipmentFirstAndWhatIsOverLast) {
    own.roleInfoVo.liliang = 200;
    own.roleBaseVo.career_sub = 0;
    // The worn 10001 is the measure: 10002 comes before the ore, while a second 10001 and the
    // lesser 10000 come after it.
    bag.roleEquipList = {{50, {.id = 50, .bid = 10001, .pos = 0}}};
    // An expire_ts of 5 is five seconds after the start of 1970 and so long past. The peach
    // therefore goes behind the usable things, and only the unknown kind 99999 stands after it.
    hold({{.id = 1, .bid = kPeach, .expire_ts = 5}, {.id = 2, .bid = kFan}, {.id = 3, .bid = kBlade}, {.id = 4, .bid = kOre},
        {.id = 5, .bid = kBlade3}, {.id = 6, .bid = 10002}, {.id = 7, .bid = 10001}, {.id = 8, .bid = kRing}, {.id = 9, .bid = 10046},
        {.id = 10, .bid = 99999}});
    std::vector<int64_t> order;
    for (const BagItem* item : bag.orderBag()) order.push_back(item->id);
    EXPECT_THAT(order, ElementsAre(8, 6, 5, 9, 4, 7, 3, 2, 1, 10));
    // Ordering also writes the cells: item 6 is second in the list and so gets cell 1.
    EXPECT_EQ(bag.roleBagList.at(6).pos, 1);
    EXPECT_TRUE(bag.sortBag(bag.roleBagList.at(5), bag.roleBagList.at(9)));
}

// The codes are 1 for better, -1 for worse, 0 for equal or not comparable, and 2 for a piece that
// would fill an empty place but cannot be worn.
TEST_F(Bag, ComparesWithTheWeakerPieceThatIsWorn) {
    own.roleInfoVo.liliang = 200;
    own.leftRolePoint = 0;
    const BagItem blade{.id = 1, .bid = 10014};  // stage 3
    // For rings two places count. The 15203 is measured against the worn 15200 and not against the
    // 15204, so it is an improvement. Strengthening or gems that the better piece could not take
    // over turn a 1 into a 0.
    const struct {
        const char* name;
        RoleBagController::Items worn;
        BagItem item;
        int code;
    } cases[] = {
        {"nothing worn", {}, blade, 1},
        {"nothing worn, and not to be worn", {}, {.id = 1, .bid = 10046}, 2},
        {"no equipment", {}, {.id = 1, .bid = kOre}, 0},
        {"unknown", {}, {.id = 1, .bid = 99999}, 0},
        {"worse", {{5, {.id = 5, .bid = 10015}}}, blade, -1},
        {"the same", {{5, {.id = 5, .bid = 10014}}}, blade, 0},
        {"better", {{5, {.id = 5, .bid = kBlade}}}, blade, 1},
        {"better, with less strengthening", {{5, {.id = 5, .bid = kBlade, .strengthen_level = 99}}}, blade, 0},
        {"better, with fewer holes", {{5, {.id = 5, .bid = kBlade, .jewels = {{1, 1}, {2, 1}, {3, 1}, {4, 1}, {5, 1}, {6, 1}, {7, 1}}}}},
            blade, 0},
        {"the weaker ring", {{5, {.id = 5, .bid = 15204}}, {6, {.id = 6, .bid = 15200}}}, {.id = 1, .bid = kRing}, 1},
    };
    for (const auto& c : cases) {
        bag.roleEquipList = c.worn;
        hold({c.item});
        EXPECT_EQ(bag.isBadEquip(c.item), c.code) << c.name;
        // An empty place is no reason to report better equipment: the first case has code 1, but
        // nothing is worn and the answer is no.
        EXPECT_EQ(bag.hasBetterEquip(), c.code == 1 && !c.worn.empty()) << c.name;
    }
}

TEST_F(Bag, ListsWhatMayBeSold) {
    // The worn 10002 divides the blades: 10000 and 10001 may be sold, 10003 may not. Being bound
    // or strengthened does not keep a piece off this list, but it does keep it off the market
    // list.
    bag.roleEquipList = {{50, {.id = 50, .bid = 10002, .pos = 0}}};
    hold({{.id = 1, .bid = kBlade, .quantity = 1}, {.id = 2, .bid = kFan, .quantity = 1}, {.id = 3, .bid = 15200, .quantity = 1},
        {.id = 4, .bid = 10003, .quantity = 1}, {.id = 5, .bid = 10001, .quantity = 1, .bind = 1},
        {.id = 6, .bid = 10001, .quantity = 1, .strengthen_level = 1}, {.id = 7, .bid = kCloth, .quantity = 1}});
    const auto ids = [](const std::vector<BagItem>& items) {
        std::vector<int64_t> all;
        for (const BagItem& item : items) all.push_back(item.id);
        return all;
    };
    EXPECT_THAT(ids(bag.getSellList()), UnorderedElementsAre(1, 2, 5, 6));  // neither rings, better ones, nor good ones
    const auto goods = bag.getMarketSellList();
    EXPECT_THAT(ids(goods), UnorderedElementsAre(2, 4, 7));  // what can be traded, unbound and as it was made
    // The items were held without a cell, so this 2 is given by the list, which numbers its three
    // entries from 0.
    EXPECT_EQ(goods.back().pos, 2);
}

// --- Use

TEST_F(Bag, AsksBeforeSomethingIsLost) {
    // Gives the three effects plain levels, so that the running 200302 has one weaker and one
    // stronger neighbour.
    table("buff", R"({"200301": {"lev": 1}, "200302": {"lev": 2}, "200303": {"lev": 3}})");
    reloadConfig();
    hold({{.id = 1, .bid = 34002, .quantity = 1}, {.id = 2, .bid = 34003, .quantity = 1}, {.id = 3, .bid = 34004, .quantity = 1},
        {.id = 4, .bid = 22690, .quantity = 9}, {.id = 5, .bid = kBlade}});
    bag.roleEquipList = {{6, {.id = 6, .bid = kBlade3, .pos = 0, .jewels = {{2, 20150}}}}};
    own.roleOtherVo.buffs = {{.bid = 200302}};
    enum { Sends, Asks, Refuses };
    // Runs one request and tells the three outcomes apart: sent at once, held back by a question,
    // or refused. After a question it also says yes and expects exactly one request.
    const auto check = [&](const char* what, auto ask, int expected) {
        // Drops what earlier checks left behind, since the counts below would include it.
        practice.requests<msg::c10510>(), practice.requests<msg::c10527>();
        ask();
        run();
        const size_t before = sent<msg::c10510>() + sent<msg::c10527>();
        // The comparison gives 1 or 0, so this demands exactly one request or none.
        EXPECT_EQ(before, expected == Sends) << what;
        EXPECT_EQ(isShown("ButtonYes"), expected == Asks) << what;
        if (expected != Asks) return;
        tap("ButtonYes");
        EXPECT_EQ(sent<msg::c10510>() + sent<msg::c10527>(), 1u) << what;
    };
    const auto use = [&](int64_t id, int64_t num = 1) { return [this, id, num] { bag.c10510("bag", id, num); }; };
    // Without answers the items stay in the bag and each check starts from the same holdings.
    practice.silent = true;
    check("a weaker effect", use(1), Refuses);
    EXPECT_EQ(toast(), "当前的经验加成效果更强，无需使用");
    check("the same", use(2), Sends);
    check("a stronger one", use(3), Asks);
    // The limit is 72000 seconds, or 20 hours, and one item brings an hour: 68400 + 3600 is just
    // the limit. With 59 seconds more the loss is under a minute and passes; with 60 the question
    // comes.
    own.offLineLeftTime = 72'000 - 3600;
    check("up to the most", use(4), Sends);
    own.offLineLeftTime += 59;
    check("less than a minute beyond", use(4), Sends);
    own.offLineLeftTime += 1;
    check("more", use(4), Asks);
    own.offLineLeftTime = 72'000;
    check("there is nothing left to lose", use(4, 9), Sends);
    check(
        "a piece without room for a gem", [&] { bag.c10527(5, 0); }, Asks);
    // Without a place in the call nothing is asked, though the same piece needed a yes for place
    // 0.
    check(
        "where it belongs", [&] { bag.c10527(5); }, Sends);
}

TEST_F(Bag, ThingsCanBeUsedInTheirTime) {
    const int64_t now = practice.time();
    const auto can = [&](const BagItem& item) { return bag.canUseItem(item); };
    EXPECT_TRUE(can({.bid = kPeach, .expire_ts = now + 60}));
    EXPECT_FALSE(can({.bid = kPeach, .expire_ts = now - 60}));
    EXPECT_FALSE(can({.bid = kFan}));
    EXPECT_FALSE(can({.bid = 99999}));
    // The role entered at level 60; one level less and 35070 is refused.
    own.roleBaseVo.lev = 59;
    EXPECT_FALSE(can({.bid = 35070}));
    // Comes after the checks above, which rely on the usual item records. The braces are doubled
    // because the text goes through the formatter.
    table("item",
        fmt::format(R"({{"1": {{"bid": 1, "beginDate": 5, "endDate": 0}}, "2": {{"bid": 2, "beginDate": 5, "endDate": {}}}}})", now + 60));
    reloadConfig();
    EXPECT_FALSE(can({.bid = 1}));  // it never ends, and so it never holds
    EXPECT_TRUE(can({.bid = 2}));
    // A time on the item itself outweighs the dates of its kind: the same kind 1 was refused just
    // before.
    EXPECT_TRUE(can({.bid = 1, .expire_ts = now + 60}));
}

TEST_F(Bag, SellsUsesAndOffersByItself) {
    std::set<int> on = {20, 21};
    // The hook stands in for the player's settings, so that what is switched on does not depend on
    // saved ones.
    Hooks::isSetOn.provide(*this, [&](int id) { return on.contains(id); });
    table("itemAutoUse", R"({"101": true})");
    reloadConfig();
    std::vector<int> good;
    int swallows = 0;
    EventManager::on(*this, EVENT_ROLE_BAG_HIGH_QUALITY_GET, [&](const std::vector<BagItem>& items) {
        for (const BagItem& item : items) good.push_back(item.bid);
    });
    EventManager::on(*this, EVENT_PET_AUTO_SWALLOW, [&] { ++swallows; });
    bag.roleEquipList = {{50, {.id = 50, .bid = 10002, .pos = 0}}, {51, {.id = 51, .bid = 15200, .pos = 8}}};  // rings are kept
    // Chosen for the count of free cells: six items leave 17 - 6 = 11, which is still enough to
    // hold back the event for the pets. The next item brings it.
    own.roleBaseVo.bag_volume = 17;
    practice.requests<msg::c10538>(), practice.requests<msg::c10560>();
    practice.silent = true;
    const std::string items =
        "items { id: 1 bid: 10000 quantity: 1 } items { id: 2 bid: 10301 quantity: 1 } items { id: 3 bid: 15200 quantity: 1 } items { id: "
        "4 bid: 10002 quantity: 1 }"
        "items { id: 5 bid: 10003 quantity: 1 } items { id: 6 bid: 20700 quantity: 8 }";
    practice.silent = false;
    get("s10500 { bags { bag_code: 'bag' " + items + " } }");
    // Both weaker pieces go into one request. The ring 15200 is no better than the worn one but is
    // left out, as rings are kept.
    const auto sales = practice.requests<msg::c10538>();
    ASSERT_EQ(sales.size(), 1u);
    EXPECT_EQ(sales[0].ShortDebugString(), "bag_items { id: 1 num: 1 } bag_items { id: 2 num: 1 }");
    const auto uses = practice.requests<msg::c10560>();
    ASSERT_EQ(uses.size(), 1u);
    // The whole stack of 8 is used with one request.
    EXPECT_EQ(uses[0].use_num(), 8);
    // The 10002 equals the worn piece and is offered as well as the better 10003.
    EXPECT_THAT(good, ElementsAre(10002, 10003));
    EXPECT_EQ(swallows, 0);  // 11 cells are free
    own.roleBaseVo.lev = 250;
    get("s10500 { bags { bag_code: 'bag' items { id: 7 bid: 10002 quantity: 1 } } }");
    // At level 250 the same 10002 that was offered before is no longer announced.
    EXPECT_EQ(good.size(), 2u);
    EXPECT_EQ(swallows, 1);
}

// --- The practice server, by the player's own requests

TEST_F(Bag, ThePracticeServerPlaysAlong) {
    RoleRecord& role = record();
    // The fixture emptied the stores on the player's side, so they have to be asked for again
    // before both sides can be compared.
    bag.c10511({"bag", "eqm", "store"}), bag.c10511({"box"}), bag.c10511({"peak_box"});
    run();
    const int64_t before = own.roleInfoVo.power;
    // A copy, because the call returns a pointer into the store and the piece leaves that store in
    // the next step.
    const BagItem blade = *bag.getEquipByPos(0);
    bag.c10528(blade.id);
    run();
    EXPECT_FALSE(bag.getEquipByPos(0));
    EXPECT_LT(own.roleInfoVo.power, before);
    bag.c10527(blade.id);  // needs more strength than the role has
    run();
    EXPECT_FALSE(bag.getEquipByPos(0));
    // Supplies the strength that was missing, and the same request then succeeds.
    entryOf(*role.points.mutable_lists(), 28).set_val(60);
    role.update();
    bag.c10527(blade.id);
    run();
    ASSERT_TRUE(bag.getEquipByPos(0));
    EXPECT_GT(own.roleInfoVo.power, before);
    const BagItem next = *bag.getBagItemByBid(10001);  // strengthening and gems go over to it
    bag.c10527(next.id);
    run();
    EXPECT_EQ(bag.roleEquipList.at(next.id).strengthen_level, blade.strengthen_level);
    EXPECT_EQ(bag.roleEquipList.at(next.id).jewels.size(), blade.jewels.size());
    // The values are moved and not copied: the old blade goes back to the bag without its
    // strengthening.
    EXPECT_EQ(bag.roleBagList.at(blade.id).strengthen_level, 0);
    const int64_t copper = own.roleAssetsVo.coin_bind;
    bag.c10538({{blade.id, 1}});
    run();
    EXPECT_EQ(own.roleAssetsVo.coin_bind, copper + ItemConfig::getItemPrice(blade.bid, 1));

    const BagItem ore = *bag.getBagItemByBid(kOre);
    // Splitting 2 off makes a second stack and leaves the total alone. The c10505 below joins them
    // again, and the stack keeps its old id, which the move to the storage relies on.
    bag.c10503("bag", ore.id, 2);
    run();
    EXPECT_EQ(bag.getBagItemsByBid(kOre).size(), 2u);
    EXPECT_EQ(bag.getBagItemNumByBid(kOre), ore.quantity);
    bag.c10505({"bag"});
    run();
    EXPECT_EQ(bag.getBagItemsByBid(kOre).size(), 1u);
    bag.c10514("bag", "store", {ore.id});
    run();
    EXPECT_TRUE(bag.vipBoxList.contains(ore.id));
    const size_t held = bag.roleBagList.size(), boxed = bag.boxList.size();
    // Without a list of ids the whole box is emptied, and each of its items takes an entry of its
    // own in the bag.
    bag.c10544();
    run();
    EXPECT_EQ(bag.roleBagList.size(), held + boxed);

    const int volume = bag.getBagVolume("bag");
    bag.c10517("bag", 1);  // dearer than what is held
    run();
    EXPECT_EQ(bag.getBagVolume("bag"), volume + 1);
    // The expansion items are used up first, although they do not cover the price. The 1000 cells
    // asked for next are refused, and the volume stays.
    EXPECT_EQ(role.itemNum(BagConfig::getExpandItem()), 0);
    bag.c10517("bag", 1000);
    run();
    EXPECT_EQ(bag.getBagVolume("bag"), volume + 1);

    const BagItem pill = *bag.getBagItemByBid(22670);  // six a day
    // Adds to the supply, so that the request for 7 fails at the daily limit of 6 and not for want
    // of pills.
    role.addItem(22670, 5);
    run();
    bag.c10510("bag", pill.id, 7);
    run();
    EXPECT_EQ(toast(), "今日使用次数已达上限");
    bag.c10510("bag", pill.id, 6);
    run();
    EXPECT_EQ(bag.itemUseCounts[22670], 6);
    EXPECT_GT(own.roleBaseVo.lev, 60);
    // The day ends for the server's record and, by the event, for the player's side. The count
    // must be back at zero afterwards.
    player().endDay();
    EventManager::dispatch(EVENT_IN_THE_SMALL_HOURS_24);
    run();
    EXPECT_EQ(bag.itemUseCounts[22670], 0);

    role.addAsset(2, 100);
    role.addItem(35019, 2);
    run();
    // Read after the gift of 100, which makes sure that there is enough: two chests at 50 each
    // cost 100.
    const int64_t gold = role.asset(2);
    bag.c10510("bag", bag.getBagItemByBid(35019)->id, 2);
    run();
    EXPECT_EQ(role.asset(2), gold - 100) << "for each chest";

    bag.c10510("bag", bag.getBagItemByBid(35027)->id, 1);  // gives nothing without a choice
    run();
    EXPECT_EQ(role.itemNum(35027), 5);
    // The same chest with a choice: now one of the five is used, and what it gave is the last item
    // in the record.
    ItemController::getInstance().c10555(35027, 1);
    run();
    EXPECT_EQ(role.bag().items().rbegin()->chuanqi_star(), 2);
    EXPECT_EQ(role.itemNum(35027), 4);

    // Both sides know the same.
    bag.orderBag();
    // Equal counts rule out extra items on the player's side, and the loop then compares the
    // quantity of each id the server holds.
    ASSERT_EQ(bag.roleBagList.size(), static_cast<size_t>(role.bag().items_size()));
    for (const msg::BagItem& item : role.bag().items()) EXPECT_EQ(bag.getBagItemNumById(item.id()), item.quantity()) << item.bid();
}

TEST_F(Bag, DrawsAreToldToEverybody) {
    // Takes the place of the chat and keeps each line with its type in front, which is why the
    // line is expected to start with "12 ".
    struct Chat : SystemChat {
        Chat() { provide(); }
        void s11011(int type, const std::string& markup) override { lines.push_back(fmt::format("{} {}", type, markup)); }
        std::vector<std::string> lines;
    } chat;
    get("s10591 { type: 1 name: '<b>悟空' list { item_bid: 10047 bind: 1 chuanqi_star: 3 chuanqi_ids: 7 chuanqi_ids: 9 eqm_bscore: 50 } "
        "list { item_bid: 20700 } }");
    ASSERT_EQ(chat.lines.size(), 2u);
    // The link carries the kind, bind, star, the list of ids and the score, in that order. The
    // name in the message contains a tag, which must not reach the line as one.
    EXPECT_THAT(
        chat.lines[0], testing::HasSubstr("<a href='5|10047|1|3|[7,9,]|50|50'><font color='#FF549B'>8阶·赤霄刀（评分50）</font></a>"));
    EXPECT_THAT(chat.lines[0], testing::StartsWith("12 "));
    EXPECT_THAT(chat.lines[0], testing::Not(testing::HasSubstr("<b>")));
    // Ore has none of these values, so the link holds zeros and an empty list.
    EXPECT_THAT(chat.lines[1], testing::HasSubstr("5|20700|0|0|[]|0|0"));

    std::vector<bool> red;
    bool isDue = true, isOpen = true;
    Hooks::isDailyFirstOpen.provide(*this, [&](int) { return isDue; });
    Hooks::isFunctionOpenById.provide(*this, [&](int) { return isOpen; });
    EventManager::on(*this, EVENT_MAINUI_RED_TIPS, [&](const MainUIRedTips& tips) {
        if (tips.id == 141) red.push_back(tips.state);
    });
    // Five checks give four entries: off at level 349, on at 350, off when it is not due, and on
    // again through the held 33132. With the function closed no tip is sent at all.
    auto& items = ItemController::getInstance();
    own.roleBaseVo.lev = 349, items.checkRedTips();
    own.roleBaseVo.lev = 350, items.checkRedTips();
    isDue = false, items.checkRedTips();
    hold({{.id = 1, .bid = 33132, .quantity = 1}}), items.checkRedTips();
    isOpen = false, items.checkRedTips();
    EXPECT_THAT(red, ElementsAre(false, true, false, true));
}

// Builds its own Game, since the Bag fixture enters at level 60 and empties the stores.
TEST(TrialRole, HasRoomForWhatItWins) {
    Game game;
    game.enter(360);
    EXPECT_GE(game.record().freeCells(), 30);
}
