// Spirit stones: what is worn, raised, taken apart, composed and bought.
#include <gmock/gmock.h>

#include <set>

#include "controls/SpiritIcon.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "ctrl/items/MentalController.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/start/ForceUpController.h"
#include "ctrl/world/DungController.h"
#include "engine/ui/Button.h"
#include "mental.pb.h"
#include "practice/RoleRecord.h"
#include "practice/world/Dungeons.h"
#include "tests/Game.h"
#include "tests/LostAnswer.h"

namespace {

using testing::ElementsAre, testing::UnorderedElementsAre;

// The first row holds window numbers for open() and getRunningUILayer(), the second currency codes
// for own() and held().
constexpr int kRole = 308, kTips = 478, kDecompose = 479, kRise = 480, kExchange = 493, kGet = 494;
constexpr int kEssence = 28, kRefining = 29, kPieces = 30;
const Tag kPage{4};

// Fixture for the spirit stones. hold() and own() set up the server's side and let the client
// catch up; bag() and worn() read what the client then believes; slot(), cell() and act() work on
// the windows, which must be open. Stones are written as one number for type, quality and level.
struct SpiritStones : testing::Test, Game {
    MentalController& spirits = MentalController::getInstance();
    SpiritStones() { enter(330); }

    // The role has these stones and no others, by slot and in the bag.
    void hold(const std::map<int, int>& worn, const std::vector<int>& bag) {
        auto& slots = *player().state<msg::s12330>().mutable_spirit_pos_list();
        player().state<msg::s12339>().clear_spirit_list();
        int id = 100;
        // The slots themselves stay, with their index and whether they are open; only the stones
        // are replaced. A worn stone whose index matches no slot is silently left out.
        for (msg::SpiritSlot& slot : slots) {
            slot.clear_spirit();
            if (worn.contains(slot.index())) make(*slot.mutable_spirit(), ++id, worn.at(slot.index()));
        }
        // The count of ids goes on from the slots, so a worn and a carried stone never share one:
        // two worn and three in the bag get 101 to 105.
        for (const int stone : bag) make(*player().state<msg::s12339>().add_spirit_list(), ++id, stone);
        record().update();
        // The state was changed without a message, so the client asks for it anew and run() lets
        // the answer in.
        spirits.c12330();
        run();
    }
    // Splits the number into its parts: 21303 is type 21, quality 3, level 3, and 1301 is type 1,
    // quality 3, level 1.
    static void make(msg::SpiritStone& stone, int id, int kind) {
        stone.set_id(id), stone.set_spirit_index(kind), stone.set_type(kind / 1000), stone.set_qlty(kind / 100 % 10),
            stone.set_lev(kind % 100);
    }
    // Sets the balance by adding the difference, which is negative where there is too much.
    void own(int currency, int64_t amount) { record().addAsset(currency, amount - held(currency)), run(); }
    int64_t held(int currency) { return record().asset(currency); }

    // Keeps the client's order, so ElementsAre on it also checks the sorting.
    std::vector<int> bag() {
        std::vector<int> all;
        for (const Spirit& spirit : spirits.spirit_list) all.push_back(spirit.index);
        return all;
    }
    // One entry for each slot, 0 for an empty one; the position is the slot's number less one.
    std::vector<int> worn() {
        std::vector<int> all;
        for (const auto& slot : spirits.equipSpiritList) all.push_back(slot.spirit.index);
        return all;
    }
    // Slots count from 1 and belong to the role window's spirit page.
    Node& slot(int i) { return *shown("ShenShiJieMian").find(fmt::format("Image_{}", i)); }
    Node& cell(const char* list, size_t at, size_t perLine) { return *shown<ListView>(list).item(at / perLine)->children()[at % perLine]; }
    // The button with that caption in the tips of the stone there.
    void act(Node& place, std::string_view caption) {
        place.tap();
        run(0.5);
        for (Node* row : shown<ListView>("ListView_Button").items())
            if (textOf(*row->find("Text_MuBan")) == caption) return row->find("Button_MuBan")->tap(), run(0.5);
        // Reached when no row has the caption. The failure is noted but the test goes on, so later
        // checks may fail because of it.
        ADD_FAILURE() << "no button " << caption;
    }
};

}  // namespace

// --- The tables

TEST(SpiritTables, LevelsFollowFromTheFirst) {
    const Game game;
    const struct {
        int id;
        // exp is the total a level stands at, next the step to the following one: 100 + 886 = 986
        // and 986 + 979 = 1965. Numbers outside the table, such as level 51 or level 0, give zeros
        // instead of an error.
        int64_t exp, next;
    } rows[] = {{50001, 100, 886}, {50002, 986, 979}, {50003, 1965, 1072}, {50051, 0, 0}, {50000, 0, 0}, {99002, 0, 0}, {7777, 0, 0}};
    for (const auto& [id, exp, next] : rows) {
        EXPECT_EQ(SpiritConfig::getSpiritCnf(id)["exp"].toInt64(), exp) << id;
        EXPECT_EQ(SpiritConfig::getSpiritCnf(id)["nextExp"].toInt64(), next) << id;
    }
    // The given amount is spent from level 1 on: 885 is one short of the first step, 886 just pays
    // it, and a huge sum stops at level 50.
    for (const auto& [exp, lev] : {std::pair<int64_t, int>(0, 1), {885, 1}, {886, 2}, {1'000'000'000, 50}})
        EXPECT_EQ(SpiritConfig::getExpCanUpLevData(50001, exp)["lev"].toInt(), lev) << exp;
}

TEST(SpiritTables, FitTogether) {
    const Game game;
    const auto isKnown = [](int id) { return SpiritConfig::getSpiritCnf(id) && Spirit{.index = id}.kind(); };
    const auto offers = SpiritConfig::getExchangeList();
    // An assertion, since the next line reads the 26th entry.
    ASSERT_EQ(offers.size(), 26u);
    EXPECT_EQ(offers[25].id, 12401);
    for (const auto& offer : offers) EXPECT_TRUE(isKnown(offer.id)) << offer.id;
    std::set<int> composed;
    for (const auto& group : SpiritConfig::getSpiritComposeGroup())
        for (const Value& recipe : group.group) {
            // A stone here is just its number; type and quality are worked out from it.
            const Spirit made{.index = recipe["spirit_id"].toInt()};
            composed.insert(made.index);
            EXPECT_TRUE(isKnown(made.index));
            EXPECT_EQ(SpiritConfig::getBaseCellByType(made.type(), made.qlty()).size(), 2u) << made.index;
            const Value& costs = recipe["cost_spirits"];
            EXPECT_TRUE(costs.size() == 1 || !(costs.at(0) == costs.at(1))) << "one stone can't serve for both";
            // Costs name a type and a quality, not a stone's number, so they are turned into one
            // before the lookup.
            for (const Value& cost : costs.items())
                EXPECT_TRUE(isKnown(SpiritConfig::getSpiritId(cost.at(0).toInt(), cost.at(1).toInt()))) << made.index;
        }
    // Checked both ways: a kind with cells must have a recipe, and a kind with a recipe must have
    // cells.
    for (const Value& kind : GetConfig("spiritRes").items())
        EXPECT_EQ(composed.contains(SpiritConfig::getSpiritId(kind["type"].toInt(), kind["qua"].toInt())), !kind["cell"].empty())
            << kind.toJson();
}

// --- Against what is worn

TEST_F(SpiritStones, AreComparedWithTheWornOnes) {
    hold({{1, 1201}, {2, 21301}, {7, 50101}}, {});  // 21 is made of 1 and 2
    const struct {
        int kind;
        bool isBetter, isAsGood, hasPlace;
    } cases[] = {{1301, false, false, false}, {3001, false, true, true}, {21201, true, false, false}, {21401, true, true, false},
        {50201, true, true, false}, {51301, false, true, false}, {99401, false, true, false}};
    // The three questions are asked apart because their answers differ: 21201 is better by the
    // first but not by the second, and 3001 the other way round.
    for (const auto& [kind, isBetter, isAsGood, hasPlace] : cases) {
        const Spirit spirit{.index = kind};
        EXPECT_EQ(spirits.checkSpiritList(spirit.type(), spirit.qlty()), isBetter) << kind;
        EXPECT_EQ(spirits.isBatterByType(spirit.type(), spirit.qlty()), isAsGood) << kind;
        EXPECT_EQ(spirits.isHaveOtherCanPut(spirit.type()), hasPlace) << kind;
    }
    // Given in mixed order. 50201 beats the worn 50101; types 1 and 3 still find a slot; 51001 and
    // 99101 don't, and close the list.
    hold({{7, 50101}}, {99101, 1001, 3301, 3305, 50201, 51001});
    EXPECT_THAT(bag(), ElementsAre(50201, 3305, 3301, 1001, 51001, 99101)) << "better, then what has a place, then by score";
}

TEST_F(SpiritStones, TheDotTellsWhatCanBeDone) {
    open(kRole, Tag{1});
    // Lets the client settle first and looks the button up again each time.
    const auto isRed = [this] { return run(), GM::hasRedPoint(&shown("Button4")); };
    const auto isWay = [](int id) { return ForceUpController::getInstance().isDue(Value::map({{"id", id}})); };
    own(kEssence, 885);
    // Apart from 1001 the worn stones are at level 50, so only that one can be raised, for 886.
    // With 885 and an equal stone in the bag there is nothing to do.
    hold({{1, 1001}, {2, 2050}, {3, 3050}, {4, 4050}, {5, 5050}, {7, 50050}}, {1001});
    EXPECT_FALSE(isRed() || isWay(23) || isWay(24));
    own(kEssence, 886);
    EXPECT_TRUE(isRed() && isWay(24)) << "enough to raise it";
    // Without essence a raise is ruled out, so what follows is due to the stones alone.
    own(kEssence, 0);
    push("s12337 { spirit_list { id: 7 spirit_index: 1101 } }");
    EXPECT_TRUE(isWay(23)) << "a better one";
    hold({{2, 2050}, {3, 3050}, {4, 4050}, {5, 5050}, {7, 50050}}, {2001, 51001});
    EXPECT_TRUE(isRed()) << "an empty slot";
    EXPECT_FALSE(isWay(23)) << "but nothing to put there";
}

// --- The page

TEST_F(SpiritStones, AreWornRaisedAndTakenOff) {
    hold({{2, 2301}}, {1301, 2101, 50301});
    // 1683 is the price from 1301 to 1302. The 100 on top show in the window as 1783/1683 and are
    // too little for a second raise.
    own(kEssence, 1683 + 100);
    const int64_t power = record().all.info().power();
    open(kRole, kPage);
    EXPECT_EQ(textOf(*slot(6).find("Text_Name")), "巅峰10级开启");
    slot(7).tap();
    EXPECT_EQ(toast(), "请在右侧选择要佩戴的魂心");
    // The second cell goes first, because taking a stone out moves up those behind it and the
    // first cell stays where it is.
    act(cell("ListView_BeiBao", 1, 5), "佩  戴");
    act(cell("ListView_BeiBao", 0, 5), "佩  戴");
    EXPECT_THAT(worn(), ElementsAre(1301, 2301, 0, 0, 0, 0, 50301));
    EXPECT_GT(record().all.info().power(), power);
    // Only 2101 is left in the bag, while slot 2 wears 2301 of the same type.
    act(cell("ListView_BeiBao", 0, 5), "佩  戴");
    EXPECT_NE(asked(), "") << "a worse one in place of a better one";
    tap("ButtonYes");
    run(0.5);
    EXPECT_THAT(worn(), ElementsAre(1301, 2101, 0, 0, 0, 0, 50301));
    EXPECT_THAT(bag(), ElementsAre(2301));

    act(slot(1), "升  级");
    EXPECT_EQ(text("Text_SuoXuJingHua"), "1783/1683");
    tap("Button_ShengJi");
    tap("Button_ShengJi");
    run(1);
    EXPECT_EQ(worn()[0], 1302) << "two quick taps raise it once";
    tap("Button_ShengJi");
    run(0.5);
    EXPECT_EQ(toast(), "神识精华不足");
    // Empties slot 1 while the window for raising its stone is open; the window must close by
    // itself.
    spirits.c12333(1);
    run(0.5);
    EXPECT_FALSE(UIManager::getRunningUILayer(kRise)) << "nothing is there to raise";
    act(slot(7), "卸  下");
    EXPECT_THAT(worn(), ElementsAre(0, 2101, 0, 0, 0, 0, 0));

    tap("Button_ShuXingJiaCheng");
    run();
    // 2101 is the only stone still worn, so the single row is its doing.
    EXPECT_THAT(rows("ListView_1", {"Text_Name", "Text_Value"}), ElementsAre("气血 720"));
    EXPECT_GT(std::stoll(textOf(*shown("ShenShiJieMian").find("FntFightNum"))), 0);
    tap("Button_ShuXingJiaCheng");
    EXPECT_FALSE(isShown("Panel_DiBan"));
    tap("Button_ShuXingJiaCheng");
    touch(slot(2));  // which opens at once
    run(0.5);
    EXPECT_TRUE(UIManager::getRunningUILayer(kTips));
    EXPECT_FALSE(isShown("Panel_DiBan"));
}

// A composed stone takes the place of those that are in it.
TEST_F(SpiritStones, AComposedOneReplacesItsParts) {
    // Type 21 is made of types 1 and 2, which sit in slots 1 and 3. The new stone takes slot 1,
    // slot 3 falls empty, both parts return to the bag, and 3301 isn't touched.
    hold({{1, 1301}, {2, 3301}, {3, 2301}}, {21301});
    spirits.c12332(spirits.spirit_list[0].id);
    run();
    EXPECT_THAT(worn(), ElementsAre(21301, 3301, 0, 0, 0, 0, 0));
    EXPECT_THAT(bag(), UnorderedElementsAre(1301, 2301));
}

TEST_F(SpiritStones, AnUnknownOneHasAStandInAndOneLineInTheLog) {
    hold({}, {1301});
    open(kRole, kPage);
    // Two stones of one unknown kind, so that one line in the log proves the second wasn't
    // reported again, and a slot 99 that the page has no place for, with a negative number in it.
    push(
        "s12337 { spirit_list { id: 7 spirit_index: 77301 } } s12337 { spirit_list { id: 8 spirit_index: 77301 } } s12330 { "
        "spirit_pos_list { index: 99 is_open: 1 spirit { id: 9 spirit_index: -5 } } }");
    run(1);
    EXPECT_TRUE(cell("ListView_BeiBao", 2, 5).find("spirit"));
    EXPECT_EQ(logged("找不到该神识魂心的配置 77301"), 1);
    cell("ListView_BeiBao", 2, 5).tap();
    run(0.5);
    EXPECT_TRUE(UIManager::getRunningUILayer(kTips));
}

TEST_F(SpiritStones, TellWhatTheirCurrenciesAre) {
    open(kRole, kPage);
    for (const auto& [button, name] :
        {std::pair("Button_jia_JingHua", "神识精华"), {"Button_jia_SuiPian", "神识碎片"}, {"Button_jia_LianShenShi", "炼神石"}}) {
        tap(button);
        run(0.5);
        EXPECT_EQ(textOf(*UIManager::getRunningUILayer("common.ItemTips")->find("Text_Title")), name);
        // Closed each time, or the next lookup by name could find the tips of the currency before.
        UIManager::closeRunningUILayer("common.ItemTips");
    }
}

// --- Taking them apart

TEST_F(SpiritStones, AreTakenApartByQuality) {
    // Quality is the third digit from the right. At first 99001, 2101 and 1301 are chosen, the
    // last because 1401 is worn; 1402 and 3401 must stay in the bag.
    hold({{1, 1401}}, {1301, 1402, 3401, 2101, 2201, 99001});
    own(kEssence, 0);
    open(kRole, kPage);
    tap("Button_YiJianFenJie");
    run(0.5);
    EXPECT_EQ(text("Text_add"), fmt::format("+{}", 500 + 300 + 1500)) << "the crystal, the blue one, and what is worse than the worn one";
    tap("Button_ShaiXuan");
    shown<ListView>("ListView_CaiLiao").item(1)->tap();
    run();
    EXPECT_EQ(text("Text_ShaiXuan"), "紫色及以下");
    // The wider filter adds 2201 with 700, making 3000, which is what the essence must come to
    // afterwards.
    EXPECT_EQ(text("Text_add"), fmt::format("+{}", 500 + 300 + 1500 + 700));
    tap("CheckBox_ZiDong");
    run();
    EXPECT_EQ(player().state<msg::s12341>().resolve_qlty(), 2);
    EXPECT_TRUE(player().state<msg::s12341>().is_auto_resolve());
    Node& button = *shown("ShenShiFenJie").find("Button_FenJie");
    // The place on the screen is worked out once, because the button is gone by the second tap,
    // which must still land there without opening the exchange behind it.
    const Vec2 there = button.toScreen({button.size().width / 2, button.size().height / 2});
    for (int taps = 0; taps < 2; ++taps, run())  // the second one falls on what lies below
        for (const auto phase : {Touch::Begin, Touch::End}) Stage::touch(phase, there);
    run(0.5);
    EXPECT_FALSE(UIManager::getRunningUILayer(kDecompose));
    EXPECT_FALSE(UIManager::getRunningUILayer(kExchange));
    EXPECT_EQ(toast(), "分解成功");
    EXPECT_EQ(held(kEssence), 3000);
    EXPECT_THAT(bag(), UnorderedElementsAre(1402, 3401));
}

TEST_F(SpiritStones, AFullBagIsEmptiedByItselfWhereThePlayerWantsIt) {
    const auto fill = [this] {
        hold({{1, 1401}}, std::vector(449, 2101));
        // Drops the requests noted so far, so that the count afterwards covers just the opening of
        // the gift.
        requests<msg::c12335>();
        record().addItem(61901, 1);
        const auto& items = record().bag().items();
        // Items are opened by their own id, not by their kind, so the id is looked up first.
        RoleBagController::getInstance().c10510("bag", std::ranges::find(items, 61901, &msg::BagItem::bid)->id(), 1);
        run(1);
    };
    fill();
    // 449 stones and the one from the gift; nothing is taken apart while the player hasn't asked
    // for it.
    EXPECT_EQ(spirits.spirit_list.size(), 450u);
    EXPECT_TRUE(requests<msg::c12335>().empty());
    spirits.autoDecompose = true;
    fill();
    EXPECT_EQ(requests<msg::c12335>().size(), 1u);
    // The 2101 stones are worse than 1401 and go; the one from the gift may stay.
    EXPECT_LE(spirits.spirit_list.size(), 1u);
}

TEST_F(SpiritStones, ComposedOnesFallBackIntoTheirParts) {
    hold({}, {21303});
    // With both at zero, the balances at the end are exactly what was given back.
    own(kEssence, 0), own(kRefining, 0);
    open(kRole, kPage);
    act(cell("ListView_BeiBao", 0, 5), "拆  解");
    // The parts come back at level 1, so what level 3 had cost is returned as essence. The dialog
    // has to name the same sum that is paid out.
    const int64_t learned = SpiritConfig::getCanAddExp(21, 3, 3);
    EXPECT_THAT(asked(), testing::HasSubstr(fmt::format("炼神石80、神识碎片0、神识精华{}", learned)));
    tap("ButtonYes");
    run(0.5);
    EXPECT_THAT(bag(), UnorderedElementsAre(1301, 2301));
    EXPECT_EQ(held(kEssence), learned);
    EXPECT_EQ(held(kRefining), 80);
}

// --- Where they come from

TEST_F(SpiritStones, AreComposedOfTheBest) {
    // Two stones of type 1 are there, the better one worn, which shows which of them the recipe
    // takes.
    hold({{1, 1305}}, {1301, 2303});
    // Enough for one composition, so a second one from the double tap would have nothing to pay
    // with.
    own(kRefining, 80);
    open(kExchange, Tag{2});
    tap("Button_HeCheng");
    EXPECT_EQ(toast(), "请先选择要合成的神识");
    auto& groups = shown<ListView>("listview");
    groups.item(0)->tap();
    run(0.5);
    groups.item(1)->childTagged(4)->tap();
    run(0.5);
    tap("Button_HeCheng");
    EXPECT_EQ(toast(), "等级不足，无法合成");
    groups.item(1)->childTagged(3)->tap();
    run(0.5);
    // The preview counts what the parts have learned: 1305 and 2303 together give level 6, not 1.
    EXPECT_EQ(textOf(*shown("Panel_yulan").find("Text_Ming")), "橙色金刚幻石 Lv.6");
    tap("Button_HeCheng");
    tap("Button_HeCheng");
    run(1);
    EXPECT_THAT(bag(), UnorderedElementsAre(21306, 1301));
    EXPECT_EQ(worn()[0], 0) << "the worn one was the best";
    EXPECT_EQ(held(kRefining), 0);
    tap("Button_HeCheng");
    EXPECT_EQ(toast(), "合成所需的金刚幻石不足");
}

TEST_F(SpiritStones, AreBoughtForPieces) {
    hold({}, {});
    // Just the price of the first offer; the second costs more. Its button is dimmed but still
    // answers a tap with the reason.
    own(kPieces, 250);
    open(kExchange);
    const auto buy = [this](size_t at) { cell("ListView_DuiHuan", at, 2).find("Button_DuiHuan")->tap(), run(0.5); };
    EXPECT_FALSE(cell("ListView_DuiHuan", 1, 2).find<Button>("Button_DuiHuan")->isBright());
    buy(1);
    EXPECT_EQ(toast(), "神识碎片不足");
    buy(0);
    EXPECT_TRUE(UIManager::getRunningUILayer(kGet));
    EXPECT_EQ(text("Text_Name"), "锐金幻石 Lv.1");
    EXPECT_THAT(bag(), ElementsAre(1301));
    shown<ListView>("ListView_DuiHuan").jumpToPercent(100);
    run();
    Node& last = cell("ListView_DuiHuan", 23, 2);
    // The role enters with 330 and this offer asks for 340, so the button gives way to the
    // requirement.
    EXPECT_FALSE(last.find("Button_DuiHuan")->isVisible());
    EXPECT_EQ(textOf(*last.find("Text_DengJi")), "340级可兑换");
}

TEST_F(SpiritStones, ComeOutOfGiftsAndTheShrine) {
    hold({}, {});
    EXPECT_EQ(Hooks::freeSpiritCells(), 505);
    // Each of the four gifts holds one stone, hence the 4 below.
    for (const int gift : {35080, 61900, 61901, 61902}) {
        record().addItem(gift, 1);
        const auto& items = record().bag().items();
        RoleBagController::getInstance().c10510("bag", std::ranges::find(items, gift, &msg::BagItem::bid)->id(), 1);
        run(0.5);
    }
    EXPECT_EQ(bag().size(), 4u);
    // The unknown kind stands between two known ones, where a gap would show.
    push("s12343 { spirit_ids: [50301, 77301, 1401] item_bid: 35080 }");
    run(1);
    const auto& places = shown<ListView>("Panel_FuWenJieJing").item(0)->children();
    ASSERT_EQ(places.size(), 2u) << "the unknown one leaves no gap";
    places[0]->find("spirit")->tap();
    run(0.5);
    EXPECT_EQ(text("Text_LeiXing"), "类型：魂心");
    // These stones are only being shown, so their tips offer nothing to do with them.
    EXPECT_FALSE(isShown("ListView_Button"));

    const int64_t pieces = held(kPieces), refining = held(kRefining);
    Dungeons::reward(player(), DungController::dungShrine, 1);
    run();
    // The four from the gifts are still there, so the shrine has given at least five.
    EXPECT_GT(bag().size(), 8u);
    EXPECT_GT(held(kPieces), pieces);
    EXPECT_GT(held(kRefining), refining);
    // Fills the 505 places that were free above.
    hold({}, std::vector(505, 1001));
    const int64_t gifts = record().itemNum(61900);
    Dungeons::reward(player(), DungController::dungShrine, 1);
    EXPECT_GT(record().itemNum(61900), gifts) << "without room they stay gifts";
}

TEST_F(SpiritStones, AnAnswerThatWasLostIsMadeUpFor) {
    hold({{1, 1301}}, {});
    // 5000 would leave 3317 after the raise for 1683, so lack of essence isn't what keeps it at a
    // single level.
    own(kEssence, 5000);
    open(kRise, spirits.equipSpiritList[0].spirit, 1);
    loseAnswer(*this, [&] { tap("Button_ShengJi"); });
    EXPECT_EQ(worn()[0], 1302);
}

TEST_F(SpiritStones, APurchaseWithoutAnAnswerShowsInTheWindow) {
    own(kPieces, 300);
    open(kExchange);
    loseAnswer(*this, [&] { cell("ListView_DuiHuan", 0, 2).find("Button_DuiHuan")->tap(); });
    // 300 less the price of 250: the window itself must show the new balance, not merely the
    // record.
    EXPECT_EQ(textOf(*shown("Panel_Xia").find("Text_ShuLiang")), "50");
}
