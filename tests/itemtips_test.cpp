// The tips of items: which show, with which buttons, what these do, and where it all stands.
#include <gmock/gmock.h>

#include "bag.pb.h"
#include "controls/ItemIcon.h"
#include "core/config/Hooks.h"
#include "core/figure/Role.h"
#include "core/system/GlobalManager.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/world/SceneController.h"
#include "gui/common/ItemTipsBase.h"
#include "marry.pb.h"
#include "tests/Game.h"

namespace {

// Opens the tips of hand-made bag records in a running game, reads their captions and texts back
// from the window, presses buttons and looks at the messages that go to the server. What the tips
// offer depends on three things: the record, the id of the window that opened them, and the worn
// pieces in the bag controller, so tests set the last of these first. Requests are taken away when
// read, which lets one check follow another. The closing tests start a game of their own and let
// the practice server answer the use of items.
constexpr int kBlade = 10000, kGoodBlade = 10003, kPink = 10047, kPill = 22670, kSmallPill = 22625, kTopGem = 20009, kTimed = 22740,
              kGift = 32000, kChoice = 35026;
// The first is the window that the tips are opened from and helps to choose the buttons. The
// second is a type of item, not the id of one.
constexpr int kBag = 311, kForWeddings = 507;

// As many lines as the id says.
class Lines final : public ItemTipsBase {
public:
    // The item count of the extra data serves as the number of lines, so any height can be asked
    // for without an item that has so much to tell. Zero gives empty tips.
    explicit Lines(const Args& args) : ItemTipsBase("DaoJuTiShiKuang.DaoJuWenZi", args) {
        for (int64_t i = 0; i < exData().itemNum; ++i) pushText("攻击 +20");
    }
};

}  // namespace

// A game with a role of level 60 and short ways to open the tips, read their buttons and press
// them.
struct ItemTipsShown : testing::Test, Game {
    ItemTipsShown() { enter(60); }

    // Null once the tips are closed, which is how the tests tell whether a button closed them.
    static UIer* window() { return UIManager::getRunningUILayer(335); }
    // The record is copied into the tips, so later changes to the bag do not reach it by
    // themselves.
    static void show(const BagItem& item, int uiId = kBag, const ItemTipsCustom& custom = {}) {
        ItemTips{.bid = item.bid, .item = item, .uiId = uiId, .custom = custom}.show();
    }
    // From the lowest one up.
    std::vector<std::string> buttons() {
        std::vector<std::string> all;
        const auto* column = window()->find("Panel_You");
        // A hidden column counts as no buttons, whatever its list may still hold.
        if (column->isVisible())
            for (const Node* row : column->find<ListView>("ListView_Button")->items())
                all.insert(all.begin(), row->find<Label>("Text_MuBan")->text());
        return all;
    }
    // Presses the first button with that caption and gives the game 0.2 seconds. It leaves the
    // loop at once, since the press may close the window together with the rows being walked. A
    // missing caption fails the test but does not stop it.
    void press(std::string_view caption) {
        for (Node* row : window()->find<ListView>("ListView_Button")->items())
            if (row->find<Label>("Text_MuBan")->text() == caption) return row->find("Button_MuBan")->tap(), run(0.2);
        ADD_FAILURE() << caption;
    }
    // Goes to a point of the screen instead of a known node, for touches that are meant to miss
    // the tips.
    static void touch(Vec2 at) { Stage::touch(Touch::Begin, at), Stage::touch(Touch::End, at); }

    RoleBagController& bag = RoleBagController::getInstance();
};

TEST_F(ItemTipsShown, HaveTheButtonsThatFitItemAndOpener) {
    using testing::ElementsAre, testing::IsEmpty;
    show({.id = 1, .bid = kPill, .quantity = 5});
    EXPECT_THAT(buttons(), ElementsAre("使  用", "拆  分", "出  售"));
    // A single piece cannot be split, so that button is gone while the others stay.
    show({.id = 1, .bid = kPill, .quantity = 1});
    EXPECT_THAT(buttons(), ElementsAre("使  用", "出  售"));
    show({.id = 1, .bid = 20700, .quantity = 1});
    EXPECT_THAT(buttons(), ElementsAre("合  成", "出  售", "上  架"));
    show({.id = 1, .bid = 23120, .quantity = 5});  // without a price
    EXPECT_THAT(buttons(), ElementsAre("拆  分"));
    // The same record from another window gets wholly different buttons; from window 0 it gets
    // none.
    show({.id = 1, .bid = kPill, .quantity = 5}, 2000);
    EXPECT_THAT(buttons(), ElementsAre("存  入"));
    show({.id = 1, .bid = kPill, .quantity = 5}, 0);
    EXPECT_THAT(buttons(), IsEmpty());
    ItemTips{.bid = kPill, .uiId = kBag, .custom = {.showMode = true}}.show();
    EXPECT_THAT(buttons(), IsEmpty());

    show({.id = 1, .bid = kBlade});
    EXPECT_THAT(buttons(), ElementsAre("穿  戴", "出  售"));
    show({.id = 1, .bid = 10300});  // another career's
    EXPECT_THAT(buttons(), ElementsAre("出  售"));
    // The record shown stays the same. What makes it a worn piece is that its id is now found
    // among the worn ones.
    bag.roleEquipList[1] = {.id = 1, .bid = kBlade};
    show({.id = 1, .bid = kBlade});
    EXPECT_THAT(buttons(), ElementsAre("卸  下", "强  化", "镶  嵌"));
}

TEST_F(ItemTipsShown, SellAtOnceOnlyWhatIsNotPrecious) {
    // With a better blade worn, the plain one is no improvement and may go without a question.
    bag.roleEquipList[9] = {.id = 9, .bid = kGoodBlade};
    const struct {
        BagItem item;
        bool asks;
    } cases[] = {
        {{.id = 1, .bid = kBlade, .quantity = 1}, false},
        {{.id = 1, .bid = kGoodBlade, .quantity = 1}, true},
        {{.id = 1, .bid = kBlade, .quantity = 1, .strengthen_level = 1}, true},
        {{.id = 1, .bid = kSmallPill, .quantity = 7}, false},
        {{.id = 1, .bid = kTopGem, .quantity = 20}, true},
    };
    for (const auto& [item, asks] : cases) {
        show(item);
        press("出  售");
        // The tips close in either case, even while the question is still open.
        EXPECT_FALSE(window());
        // The first count shows what was sent at once. As reading empties the list, the count
        // after ButtonYes holds the confirmed sale alone.
        EXPECT_EQ(requests<msg::c10538>().size(), asks ? 0 : 1) << item.bid;
        if (!asks) continue;
        tap("ButtonYes");
        run();
        EXPECT_EQ(requests<msg::c10538>().size(), 1) << item.bid;
    }
    // The sale takes the number in the bag at the time of the press: opened with 5, it sells 4 or
    // 7.
    for (const int now : {4, 7}) {  // the stack changes while its tips are open
        show({.id = 50, .bid = kSmallPill, .quantity = 5});
        bag.roleBagList[50] = {.id = 50, .bid = kSmallPill, .quantity = now};
        press("出  售");
        EXPECT_EQ(requests<msg::c10538>().at(0).bag_items(0).num(), now);
    }
    bag.roleEquipList.clear();  // nothing is worn: any weapon is better
    // The very case that went through without a question above; only the empty hand makes the
    // difference.
    show(cases[0].item);
    press("出  售");
    EXPECT_TRUE(requests<msg::c10538>().empty());
}

// The plus beside a currency leads there.
TEST_F(ItemTipsShown, TellHowToGetACurrencyAndHowMuchThereIs) {
    for (const char* currency : {"coin_bind", "gold_bind"}) {
        // Asked twice: the name gives the code, and the code gives the row with the item that
        // stands for the currency.
        const GameConfig::Money& money = GameConfig::MoneyCodeMap(GameConfig::MoneyCodeMap(currency));
        // There is no bag record for a currency, and still the button has to appear.
        ItemTips{.bid = money.itemBid, .uiId = kBag}.show();
        EXPECT_THAT(buttons(), testing::ElementsAre("获  取")) << currency;
        press("获  取");
        EXPECT_EQ(text("Text_YongYou"), fmt::format("拥有：{}", Hooks::roleAsset(money.code)));
        EXPECT_FALSE(shown<ListView>("ListView_TuJing").items().empty()) << currency;
        // Without this the next round could read the texts of the windows left open by this one.
        UIManager::closeAllRunningUILayer();
    }
    constexpr int kRole = 308, kEssence = 50108;
    ItemTips{.bid = kEssence, .uiId = kRole}.show();
    EXPECT_THAT(buttons(), testing::ElementsAre("获  取"));
}

TEST_F(ItemTipsShown, UseAnItemAsItsRowSays) {
    // Opens the tips of a single piece and presses use; the id is 7 each time, so requests can be
    // told by it.
    const auto use = [&](int bid) { show({.id = 7, .bid = bid, .quantity = 1}), press("使  用"); };
    use(40034);
    const auto sent = requests<msg::c10510>();
    ASSERT_EQ(sent.size(), 1);
    EXPECT_EQ(std::tuple(sent[0].bag_code(), sent[0].item_id(), sent[0].use_num()), std::tuple("bag", 7, 1));
    use(23320);
    EXPECT_EQ(toast(), "只能在婚礼中使用");
    // Wedding items go out as a message of their own, and just while the scene is a wedding. The
    // mode is set back afterwards, since it is shared by the whole game.
    SceneController::getInstance().sceneMode = GameConfig::SceneMode::marry;
    use(23301);
    EXPECT_EQ(requests<msg::c13023>().at(0).item_bid(), 23301);
    SceneController::getInstance().sceneMode = GameConfig::SceneMode::normal;
    use(23200);  // has a window for it
    EXPECT_TRUE(UIManager::getRunningUILayer(367));
    use(34120);  // for the next cell of the bag
    EXPECT_EQ(text("Text_ShuLiang"), "1");
    // The list was last emptied after the first item, so this covers all the later ones: none of
    // them was also used in the ordinary way.
    EXPECT_TRUE(requests<msg::c10510>().empty());
}

TEST_F(ItemTipsShown, StayWhenAPieceCannotBeTakenOff) {
    bag.roleEquipList[1] = {.id = 1, .bid = kBlade, .strengthen_level = 1};
    show(bag.roleEquipList[1]);
    press("卸  下");
    EXPECT_EQ(toast(), "已强化的装备不能卸下，只能更换");
    // A refusal leaves the tips open and sends nothing.
    EXPECT_TRUE(window());
    EXPECT_TRUE(requests<msg::c10528>().empty());
    // Same id, but the record shown has no strengthening, while the worn list still has it: the
    // decision follows the record in the tips.
    show({.id = 1, .bid = kBlade});
    press("卸  下");
    EXPECT_FALSE(window());
    EXPECT_EQ(requests<msg::c10528>().size(), 1);
}

// The icon's own record stays as it was: the second touch shows the same as the first. A touch beside them closes both.
TEST_F(ItemTipsShown, StandBesideTheWornPiece) {
    bag.roleEquipList[1] = {.id = 1, .bid = kGoodBlade};
    auto* icon = Stage::scene()->make<ItemIcon>(kBlade);
    // With compare set, the tips of the worn piece open as well when there is one for the same
    // place.
    icon->setItemTipEx(kBag, BagItem{.id = 2, .bid = kBlade}, {.compare = true});
    for (int time = 0; time < 2; ++time) {
        icon->tap();
        run();
        ASSERT_TRUE(window());
        // The second tips are a child of the first, so they move and close together with them.
        const UIer* worn = nullptr;
        for (const auto& child : window()->children())
            if (auto* other = dynamic_cast<ItemTipsBase*>(child.get())) worn = other;
        ASSERT_TRUE(worn);
        EXPECT_EQ(worn->find<Label>("Text_Title")->text(), "1阶·古纹刀");
        // The worn piece is there to be looked at: it has neither a close button nor actions.
        EXPECT_FALSE(worn->find("ButtonClose")->isVisible());
        EXPECT_FALSE(worn->find("Panel_You")->isVisible());
        EXPECT_EQ(buttons().size(), 2);
        const Node* column = window()->find("Panel_You");
        EXPECT_GE(worn->toScreen({0, 0}).x, 0);
        // The right edge of the worn piece meets the left edge of the window. With the checks
        // around it, all three parts stand side by side within the screen.
        EXPECT_FLOAT_EQ(worn->toScreen({worn->size().width, 0}).x, window()->toScreen({0, 0}).x);
        EXPECT_LE(column->toScreen({column->size().width, 0}).x, Stage::size().width);
        // The first round touches the worn piece itself, the second a far corner. Both count as
        // beside the tips and close them.
        touch(time ? Vec2{100, 100} : worn->toScreen({worn->size().width / 2, 30}));
        run();
        EXPECT_FALSE(window());
    }
    bag.roleEquipList.clear();
    icon->tap();
    // With nothing to compare, the window needs no room beside it and stands in the middle.
    EXPECT_EQ(window()->position(), Stage::center());
}

TEST_F(ItemTipsShown, AreAsHighAsWhatTheyHoldAndScrollBeyond) {
    // Makes the window without showing it; its size is settled once it has been made.
    const auto heightOf = [](int bid, int lines) {
        return UIer::create("test.Lines", Args(ItemTips{.bid = bid, .exData = {.itemNum = lines}}))->size().height;
    };
    // Has to come before the first call of heightOf, which makes the window by this name.
    UIer::define("test.Lines", detail::makeWindow<Lines>);
    // One line gives 380, twelve lie between 480 and 660, and sixty stop at 660, from where the
    // text scrolls. The extra line of the last item adds 24 on top of that limit.
    EXPECT_EQ(heightOf(kPill, 1), 380);
    EXPECT_GT(heightOf(kPill, 12), 480);
    EXPECT_LT(heightOf(kPill, 12), 660);
    EXPECT_EQ(heightOf(kPill, 60), 660);
    EXPECT_EQ(heightOf(kPink, 60), 684);  // with the line that tells that it can be dismantled
}

TEST_F(ItemTipsShown, TellHowLongAnItemLasts) {
    // Read once, so that all cases are counted from the same moment.
    const int64_t now = GM::getCurServerTime();
    const struct {
        int64_t left;
        // Units are rounded up: 86399 seconds are a little less than 24 hours and read as 24, and
        // 61 seconds read as 2 minutes. Nothing left reads as expired, not as 0 minutes.
        const char* text;
    } cases[] = {{86400, "剩余1天"}, {86399, "剩余24小时"}, {3600, "剩余1小时"}, {61, "剩余2分钟"}, {60, "剩余1分钟"}, {1, "剩余1分钟"},
        {0, "已过期"}};
    for (const auto& [left, expected] : cases) {
        show({.id = 1, .bid = kTimed, .expire_ts = now + left});
        EXPECT_EQ(text("Text_GuoQi_ShiJian"), expected);
        // Red is for the last minute alone; an expired item is not shown in it.
        EXPECT_EQ(window()->find<Label>("Text_GuoQi_ShiJian")->textColor() == GameConfig::RED, left > 0 && left <= 60);
    }
    show({.id = 1, .bid = kPill});
    EXPECT_FALSE(isShown("Text_GuoQi_ShiJian"));
}

TEST_F(ItemTipsShown, TellWhatAnItemGives) {
    // Joins labels and rich texts from top to bottom, with a bar after each so that the borders
    // between lines are checked too. Other nodes, such as pictures, are passed over.
    const auto lines = [] {
        std::string all;
        for (const Node* line : window()->find<ListView>("ListView_Zhong")->items())
            if (auto* label = dynamic_cast<const Label*>(line)) all += label->text() + "|";
            else if (auto* rich = dynamic_cast<const RichText*>(line)) all += rich->plainText() + "|";
        return all;
    };
    // Two of the six uses a day are gone. The gift further down has no such limit and must hide
    // the count.
    bag.itemUseCounts[kPill] = 2;
    ItemTips{.bid = kPill}.show();
    EXPECT_EQ(text("Text_CiShu"), "2/6");
    EXPECT_EQ(lines(), "服用后立即获得547.3万经验，等级越高获得越多|");
    ItemTips{.bid = kGift}.show();
    EXPECT_FALSE(isShown("Text_CiShu"));
    EXPECT_EQ(lines(), "可能获得：|精铁矿*5|金精砂*3|挂机符*1|2倍经验丹*1|打开后随机获得其中一件|");
    ItemTips{.bid = kChoice}.show();  // those for the own career, and a count only where there are several
    EXPECT_THAT(lines(), testing::HasSubstr("碧霄长剑|"));
    EXPECT_THAT(lines(), testing::Not(testing::HasSubstr("碧霄羽扇")));
    ItemTips{.bid = 20000}.show();
    EXPECT_THAT(lines(), testing::StartsWith("宝石属性|攻击 +"));
}

// What the bag offers to use opens a window, or the server knows what it is for.
TEST(ItemUses, AllLeadSomewhere) {
    using Do = MainUIConfig::ItemTipsBtnFunc;
    // These are left out of the trial with the server below, not out of the checks of buttons and
    // windows.
    const std::set nowhereToBeHad = {21300, 21301, 50211, 50221};
    Game game;
    game.enter(360);
    std::string told;
    EventManager::onMessage<msg::s10510>(game, [&](const msg::s10510& d) { told = d.msg(); });
    for (const auto& [key, row] : ItemConfig::getCnfItem().entries()) {
        const ItemInfoVo& info = ItemConfig::infoOf(row["bid"].toInt());
        SCOPED_TRACE(info.name);
        // A type without tips of its own falls back to the row of type 0.
        const Value &ofType = MainUIConfig::getItemTip(info.type, kBag), &tips = ofType ? ofType : MainUIConfig::getItemTip(0, kBag);
        // Looks at the buttons of the row as such, without asking whether their conditions hold at
        // the moment.
        const auto does = [&](int what) {
            return std::ranges::any_of(MainUIConfig::getItemTipButton(tips["buttonsId"].toInt()).items(),
                [what](const Value& button) { return button["funcId"].toInt() == what; });
        };
        const int use = ItemConfig::getItemUseType(info.bid);
        const bool isForUse = use == 0 || use == 1;
        EXPECT_TRUE(!isForUse || does(Do::UseItem) || does(Do::OpenUI) || does(Do::ActivateFashion));
        // An address in the item's effect goes before the window of its own row.
        const Value &url = info.effect["openUrl"], &window = url ? url.at(0) : info.popDef.at(0)["layerId"];
        if (url || use == ItemConfig::UseType::OpenUI) {
            EXPECT_TRUE(UIer::isDefined(GameConfig::UiMap(window.toInt())));
        } else if (does(Do::UseItem) && info.type != kForWeddings && !nowhereToBeHad.contains(info.bid)) {
            // No window to open, so the item is really used: one is put into the bag, sent off,
            // and the answer must not be the refusal. Afterwards it is taken out again, so that
            // the next item starts without it.
            game.hold(info.bid, 1);
            RoleBagController& bag = RoleBagController::getInstance();
            bag.c10510("bag", bag.getBagItemByBid(info.bid)->id);
            game.run();
            EXPECT_FALSE(told.starts_with("机缘未到"));
            game.hold(info.bid, 0);
        }
    }
}

TEST(ItemUses, ASpellTurnsTheRoleIntoAMonkeyForAWhile) {
    Game game;
    game.enter(60);
    game.hold(22730, 1);
    RoleBagController& bag = RoleBagController::getInstance();
    bag.c10510("bag", bag.getBagItemByBid(22730)->id);
    game.run(1);
    EXPECT_TRUE(GetRole()->isTransForm());
    // The connection is cut while the spell lasts: the client has to keep the changed figure
    // without hearing from the server.
    game.practice.cut();
    game.run(10);
    EXPECT_TRUE(GetRole()->isTransForm());
    EXPECT_TRUE(game.isShown("ButtonSkill1")) << "it fights as before";
    // By the time of the return the spell has run out, and the role has to be itself again.
    game.comeBack(600);
    EXPECT_FALSE(GetRole()->isTransForm());
}
