// The shared constants, the data tables that ship with the client, and their readers.
#include <unistd.h>

#include <filesystem>
#include <set>

#include <gtest/gtest.h>

#include "core/EventName.h"
#include "core/config/EquipConfig.h"
#include "core/config/GameConfig.h"
#include "core/config/GameDataConfig.h"
#include "core/config/Hooks.h"
#include "core/config/ItemConfig.h"
#include "core/config/MainUIConfig.h"
#include "core/config/RedTipsConfig.h"
#include "core/config/RuleConfig.h"
#include "core/config/ShopConfig.h"
#include "core/pop/UIer.h"
#include "core/system/GetConfig.h"
#include "core/system/Language.h"
#include "core/system/ResPathManager.h"
#include "engine/base/Format.h"
#include "engine/draw/DollLooks.h"
#include "engine/host/Files.h"

namespace {

// Works on the resources that ship.
class Data : public testing::Test, public Owner {
protected:
    // Sets the search path before the reload, so that whatever the reload reads is looked up in
    // the shipped folder. Running before each test, it also undoes a path that an earlier test has
    // pointed elsewhere, as the one on picture paths does.
    void SetUp() override {
        Files::setSearchPaths({SOURCE_DIR "/res/"});
        reloadConfig();
    }
};

// Walks lists and maps down to their leaves and enters each leaf as a whole number: {"a": [5,
// {"b": 7}]} gives 5 and 7. Amounts and levels go in beside item numbers. Keys do not, so a caller
// whose item numbers are keys has to add them itself. An empty list or map counts as a leaf too.
void collect(const Value& from, std::set<int>& numbers) {
    if (from.items().empty() && from.entries().empty()) numbers.insert(from.toInt());
    for (const Value& one : from.items()) collect(one, numbers);
    for (const auto& [key, one] : from.entries()) collect(one, numbers);
}

// Those in fields that name a price, however deep they lie.
void collectCosts(const Value& from, std::set<int>& numbers) {
    // Built once, although the function calls itself. The transparent comparison lets a key be
    // looked up in the string form that it has, without first being made a std::string.
    static const std::set<std::string, std::less<>> kCosts = {"sourceItems", "extraCost", "enterCost", "sweepCost", "consumeItemBid",
        "consume_item_bid", "needItem", "drawType", "privateEnterItem", "relicItem", "danling", "gradeItem", "kf_attack_dan_bids"};
    for (const Value& one : from.items()) collectCosts(one, numbers);
    // Below a listed field the whole subtree is taken; below another one the search goes on and
    // plain numbers are dropped. So {"needItem": [[24001, 2]], "lev": 5} gives 24001 and 2, but
    // not 5.
    for (const auto& [key, one] : from.entries()) kCosts.contains(key) ? collect(one, numbers) : collectCosts(one, numbers);
}

// Keeps the order of the rows, so a comparison with its result checks the order of the buttons as
// well as which are there.
std::vector<std::string> buttonsOf(const Value& rows) {
    std::vector<std::string> names;
    for (const Value& row : rows.items()) names.push_back(row["button"].text());
    return names;
}

}  // namespace

TEST_F(Data, EveryTableParses) {
    // Counted because the loop alone would also pass on a folder without a single table.
    int tables = 0;
    for (const auto& file : std::filesystem::recursive_directory_iterator(SOURCE_DIR "/res/config")) {
        if (file.path().extension() != ".json") continue;
        std::string error;
        // A file that cannot be read reaches the parser as an empty text. The path is printed with
        // the parser's own message, since one test covers the whole folder.
        EXPECT_TRUE(Value::parseJson(Files::read(file.path().string()).value_or(""), &error)) << file.path() << ": " << error;
        ++tables;
    }
    EXPECT_GE(tables, 18);
}

// The numbers follow from the order of the declarations, so an event put in or taken out ahead of
// one of these anchors moves it and fails here. The last one has to stay directly before Count: a
// new event behind it fails as well, and the lower bound keeps the list from shrinking.
TEST(EventName, TheFirstEventsAndTheLastKeepTheirPlaces) {
    EXPECT_EQ(EVENT_UPDATOR_REWARD.id, 1);
    EXPECT_EQ(EVENT_ROLE_BAG_CHANGE.id, 40);
    EXPECT_EQ(EVENT_GODWEAPON_INFO.id, 75);
    EXPECT_EQ(EVENT_DRAGON_INFO_UPDATE.id, static_cast<int>(EventId::Count) - 1);
    EXPECT_GE(EVENT_DRAGON_INFO_UPDATE.id, 419);
}

TEST_F(Data, EveryWindowThatATableOpensExists) {
    // Goes the way of a number in two steps: the map turns it into a module's name, and that name
    // has to be defined as a window. A number without a module fails like a module that nobody
    // defined.
    auto opens = [](int uiId, const std::string& from) {
        EXPECT_TRUE(UIer::isDefined(GameConfig::UiMap(uiId))) << from << " opens window " << uiId;
    };

    for (const auto& [id, module] : GetConfig("uiMap").entries()) {
        int uiId = Value(id).toInt();
        // Compares two truths, so it holds in both directions: the rows 2000 to 2005 must have no
        // module, and a row outside them, such as 1999 or 2006, must have one.
        EXPECT_EQ(module.text().empty(), uiId >= 2000 && uiId <= 2005) << uiId;
    }
    EXPECT_EQ(GameConfig::UiMap(16), "chat.ChatUINew");
    EXPECT_EQ(GameConfig::UiMap(13), "");

    const Value& ui = GetConfig("ui");
    for (const auto& [id, popup] : ui["popup"].entries()) opens(Value(id).toInt(), "popup");
    // Gathers the buttons of the main screen while they are checked for duplicates; the check of
    // the red dots at the end looks them up here.
    std::set<std::string> icons;
    for (const Value& area : ui["data"].items())
        for (const Value& line : area.items())
            for (const Value& icon : line.items()) {
                EXPECT_TRUE(icons.insert(icon["button"].text()).second) << icon["button"].text() << " stands there twice";
                // An index of 0 means that the icon opens no window of its own, and a list of 0
                // that no group hangs below it. Other numbers have to lead somewhere, and an icon
                // may have both.
                if (int uiId = icon["index"].toInt()) opens(uiId, icon["button"].text());
                int group = icon["list"].toInt();
                EXPECT_TRUE(group == 0 || !MainUIConfig::getGroupById(group).empty()) << icon["button"].text();
            }
    for (const auto& [id, group] : ui["list"].entries())
        for (const Value& entry : group.items()) {
            // An entry of a group gets no exception for 0, unlike an icon: it must open a window.
            // The name in its window field is optional, and as it is no number it is looked up
            // without the map.
            opens(entry["index"].toInt(), entry["button"].text());
            EXPECT_TRUE(entry["window"].text().empty() || UIer::isDefined(entry["window"].text())) << entry["button"].text();
        }
    for (const auto& [id, row] : GetConfig("function").entries()) opens(row["layerId"].toInt(), row["name"].text());
    for (const auto& [id, way] : GetConfig("itemGet")["allWays"].entries()) {
        opens(way["link"]["layerId"].toInt(), way["name"].text());
        // Window 403 is defined and so would pass the line above, but it needs an icon to hang
        // from, which someone who comes from an item's tips does not have.
        EXPECT_NE(way["link"]["layerId"].toInt(), 403) << way["name"].text() << ": a list that hangs below its icon";
    }
    for (const auto& [id, npc] : GetConfig("npc").entries())
        for (const Value& button : npc["buttons"].items()) opens(button["ext"].toInt(), npc["name"].text());

    // A red dot finds its button: an icon, an entry of a group, or a fixed button of the main screen.
    for (const auto& [id, row] : GetConfig("redTipsMain").entries()) {
        const std::string& button = row["buttonName"].text();
        // The last of the three ways goes by the name alone: whatever begins with "Button" is
        // taken for a fixed button and is not looked up.
        EXPECT_TRUE(icons.count(button) || !MainUIConfig::getIconNameByListName(button).empty() || button.starts_with("Button"))
            << id << " " << button;
    }
}

TEST_F(Data, DialogsAndTabbedWindowsAreWellFormed) {
    for (const auto& [id, notice] : GetConfig("ui")["notice"].entries()) {
        int type = notice["type"].toInt();
        EXPECT_TRUE(type >= 1 && type <= 3 && !notice["msg"].text().empty()) << "notice " << id;
    }
    for (const auto& [id, popup] : GetConfig("ui")["popup"].entries()) {
        int kind = popup["uiType"].toInt();
        EXPECT_TRUE(kind >= 1 && kind <= 9 && !popup["tabs"].empty()) << "popup " << id;
        std::set<int> numbers;
        for (const Value& tab : popup["tabs"].items()) {
            // Stops the test instead of going on, because the columns are read by their place
            // below: 0 is the tab's number, 1 its caption, 2 its kind and 3 the number of its
            // description.
            ASSERT_EQ(tab.size(), 6u) << "popup " << id;
            EXPECT_TRUE(numbers.insert(tab.at(0).toInt()).second) << "popup " << id;
            // Both sides have to agree: a tab of kind 3 must have no description under its number,
            // and a tab of another kind must have one. A text left behind fails just like one that
            // is missing.
            EXPECT_EQ(tab.at(2).toInt() != 3, !RuleConfig::getDescById(tab.at(3).toInt()).empty())
                << "popup " << id << " " << tab.at(1).text();
        }
    }
    EXPECT_EQ(RuleConfig::getDescById(216).size(), 8u);
    for (const auto& [id, button] : GetConfig("ui")["item"].entries())
        for (const auto& [from, row] : button.entries()) {
            // 0 stands for a tip without buttons; another number has to name a set that is not
            // empty.
            int buttons = row["buttonsId"].toInt();
            EXPECT_TRUE(buttons == 0 || !MainUIConfig::getItemTipButton(buttons).empty()) << id << " " << from;
        }
}

TEST_F(Data, GiftsHoldItemsThatThereAreAndGemsNameAWayToThem) {
    // A number without a row gives an empty value, which is how an unknown item shows itself.
    const auto isItem = [](const Value& bid) { return !GetConfig("item")[bid.toInt()].empty(); };
    for (const char* table : {"giftDataDef", "giftDataRnd"})
        for (const auto& [gift, row] : GetConfig(table).entries())
            for (const Value& one : row["openGet"].items()) EXPECT_TRUE(isItem(one["openBid"])) << gift << " " << one["openBid"].toText();
    for (const auto& [gift, choices] : GetConfig("chooseGift").entries())
        for (const Value& one : choices.items()) EXPECT_TRUE(isItem(one["itemBid"])) << gift << " " << one["itemBid"].toText();
    for (const auto& [bid, row] : GetConfig("item").entries()) {
        // Type 100 are the gems. The condition reads as "if it is a gem, then it has a way", so
        // other items may go without one. The line after it holds for each item: its type needs a
        // row among the kinds.
        EXPECT_TRUE(row["type"].toInt() != 100 || !GetConfig("itemGet")["itemGetways"][bid]["wayIds"].empty()) << row["name"].text();
        EXPECT_TRUE(GetConfig("gameData")["item_type"][row["type"].toInt()]) << row["name"].text() << " is of no kind";
    }
}

TEST_F(Data, WhatTheGuildsBossLeavesHasLegendaryAttributes) {
    constexpr int kPurple = 2;
    for (const Value& boss : GetConfig("guildMap")["boss"].items())
        for (const Value& bid : boss["showItems"].items())
            for (const ItemInfoVo& piece = ItemConfig::infoOf(bid.toInt()); const int list : {0, 1, 2})
                EXPECT_TRUE(piece.quality < kPurple || EquipConfig::getChuanQiAttrPreview(piece, list).size() >= 3) << piece.name;
}

TEST_F(Data, PortraitsShowTheMonsterItself) {
    for (const auto& [id, row] : GetConfig("mon").entries())
        for (const Value& portrait : {row["bid"], row["icon"], row["halfResid"]})
            EXPECT_EQ(art::monsterOf(std::stoi(portrait.toText())).set, row["resId"].toInt()) << row["name"].text();
}

// What recipes, upgrades and pages of looks ask for can be had somewhere: bought, exchanged, won, made or hunted.
TEST_F(Data, WhatPagesAskForHasASource) {
    constexpr int kRing = 16, kGoodGear = 3, kHunting = 7, kFirstSpirit = 61898, kLastSpirit = 61903;
    std::set<int> given;
    for (const char* table : {"shop", "exchange", "boss", "kfWorld", "dungeon", "chooseGift", "giftDataDef", "giftDataRnd", "achieve",
             "task", "eqmDraw", "peakDraw", "marry", "dan", "vip", "welfareExt", "open", "openTest"})
        collect(GetConfig(table), given);
    collect(GetConfig("misc")["hall_boss_drop"], given);
    // What recipes make is entered before a recipe is checked, so one may use the product of
    // another, whichever stands first in the table.
    for (const auto& [kind, recipes] : GetConfig("compose").entries())
        for (const auto& [id, recipe] : recipes.entries()) given.insert(recipe["returnBid"].toInt());
    // Tells whether an item can be had. Types up to 16 are gear, which counts as hunted up to
    // quality 3; other items count when way 7 is among theirs. A ring of quality 3 therefore
    // passes at once, while one of quality 4 must be among the given. Numbers without an item
    // pass, as there is nothing to look for.
    const auto has = [&](int bid) {
        const Value& item = GetConfig("item")[bid];
        const bool isHunted = item["type"].toInt() <= kRing ? item["quality"].toInt() <= kGoodGear
                                                            : std::ranges::any_of(GetConfig("itemGet")["itemGetways"][bid]["wayIds"].items(),
                                                                  [](const Value& way) { return way.toInt() == kHunting; });
        return !item || isHunted || given.contains(bid);
    };

    for (const auto& [kind, recipes] : GetConfig("compose").entries())
        for (const auto& [id, recipe] : recipes.entries()) {
            // A recipe needs all of its sourceItems, so each must have a source. The sourceBids
            // are a choice: one that can be had is enough, and an empty list asks for nothing.
            for (const Value& source : recipe["sourceItems"].items()) EXPECT_TRUE(has(source.at(0).toInt())) << "recipe " << id;
            const auto& pieces = recipe["sourceBids"].items();
            EXPECT_TRUE(pieces.empty() || std::ranges::any_of(pieces, [&](const Value& bid) { return has(bid.toInt()); }))
                << "recipe " << id;
        }
    for (const Value& souls : {GetConfig("mount")["monsterSouls"], GetConfig("petData")["soul"], GetConfig("wing")["wingXianyu"],
             GetConfig("wing")["wingItemExp"]})
        for (const Value& soul : souls.items()) EXPECT_TRUE(has(soul["itemBid"].toInt())) << soul["itemBid"].toInt();
    // The flag works the opposite way in the two loops: a wing needs a source if it is shown, a
    // fashion if it is not.
    for (const auto& [bid, wing] : GetConfig("wing")["wingData"].entries())
        EXPECT_TRUE(!wing["show"].toBool() || has(wing["itemBid"].toInt())) << wing["name"].text();
    for (const auto& [id, fashion] : GetConfig("fashion")["data"].entries())
        EXPECT_TRUE(fashion["show"].toBool() || has(fashion["actItem"].toInt())) << fashion["name"].text();
    for (const auto& [bid, part] : GetConfig("animal")["equipData"].entries()) EXPECT_TRUE(has(parseWhole(bid, 0))) << part["name"].text();
    // Both ends belong to the range, which makes six spirits.
    for (int bid = kFirstSpirit; bid <= kLastSpirit; ++bid) EXPECT_TRUE(has(bid)) << bid;
}

// What is paid somewhere is given somewhere.
TEST_F(Data, EachCurrencyHasASource) {
    // Payments, flowers, the guild's store and its defence, hunts and what is taken apart; nothing costs the last five.
    std::set<int> byFeatures = {2, 10, 14, 99, 17, 26, 27, 28, 32, 4, 6, 7, 11, 12}, given;
    // These tables give item numbers, whereas the set of features holds currency codes. The check
    // below therefore asks for a row under both of its names: its code among the features, or its
    // item among what is given.
    for (const char* table : {"dungeon", "eqmDraw", "giftDataDef", "kfArena", "kfFight", "open"}) collect(GetConfig(table), given);
    for (const auto& [code, asset] : GetConfig("gameData")["role_assets"].entries())
        EXPECT_TRUE(byFeatures.contains(parseWhole(code, 0)) || given.contains(asset["itemBid"].toInt())) << asset["elemDesc"].text();
}

// The ways to get something name the shop where it sells that, and only there.
TEST_F(Data, TheShopIsNamedForWhatItSells) {
    constexpr int kShop = 70, kGoods = 2;  // a window and its tab
    const Value &items = GetConfig("itemGet")["itemGetways"], &ways = GetConfig("itemGet")["allWays"];
    // Both parts of the link have to fit. A way that opens window 70 at another tab does not count
    // as one to these goods.
    const auto isSentThere = [&](const Value& row) {
        return std::ranges::any_of(row["wayIds"].items(), [&](const Value& way) {
            const Value& link = ways[way.toInt()]["link"];
            return link["layerId"].toInt() == kShop && link["tag"].at(0).toInt() == kGoods;
        });
    };
    std::set<int> sold;
    for (const auto& [id, goods] : GetConfig("shop").entries()) {
        const int bid = goods["itemBid"].toInt();
        sold.insert(bid);
        // Goods that turn into a currency when used also count as selling that currency, so the
        // ways of the currency's own item may lead to the shop.
        if (const Value& asset = GetConfig("item")[bid]["effect"]["asset"])
            sold.insert(GameConfig::MoneyCodeMap(asset.at(0).toInt()).itemBid);
        const int shelf = goods["type"].toInt();
        // Only these two shelves oblige an item to name the shop. An item without a row of ways is
        // let off, and a direct link to goods does as well as a way.
        if (shelf == ShopConfig::General || shelf == ShopConfig::Growth) {
            EXPECT_TRUE(!items[bid] || items[bid]["linkId"].toInt() || isSentThere(items[bid])) << GetConfig("item")[bid]["name"].text();
        }
    }
    for (const auto& [bid, row] : items.entries()) {
        // The other direction: an item that sends its reader to the shop must be sold there, on
        // whichever shelf. A direct link has to end at goods that are this very item; it is
        // compared as text because the item's number is a key here.
        EXPECT_TRUE(!isSentThere(row) || sold.contains(parseWhole(bid, 0))) << GetConfig("item")[bid]["name"].text();
        if (const int goods = row["linkId"].toInt()) { EXPECT_EQ(GetConfig("shop")[goods]["itemBid"].toText(), bid); }
    }
}

TEST_F(Data, TheDungeonHallShowsWhatThereIs) {
    const Value& box = GetConfig("dungBox");
    for (const auto& [number, floor] : box["demon"].entries())
        for (size_t i = 0; i < floor["assets"].size(); ++i) {
            // Shown and won are matched by their place, so the same rewards in another order fail.
            // The hall names a currency by its code and the dungeon by its item, hence the way
            // through the map of currencies; the second column is the amount on both sides.
            const Value &shown = floor["assets"].at(i), &won = GetConfig("dungeon")[floor["dungBid"].toInt()]["showReward"].at(i);
            EXPECT_EQ(GameConfig::MoneyCodeMap(shown.at(0).toInt()).itemBid, won.at(0).toInt()) << "floor " << number;
            EXPECT_EQ(shown.at(1), won.at(1)) << "floor " << number;
        }
    std::map<int, int> opens;  // features and their levels
    for (const Value& row : GetConfig("openFeatures")["data"].items()) opens[row["openId"].toInt()] = row["openLv"].toInt();
    for (const auto& [type, panel] : box["panel"].entries()) {
        // Tabs are counted from 1 in the table and from 0 in the lists: a tab of [2, 1] leads to
        // show.at(1).at(0).
        const auto at = [&tab = panel.at(0)["tab"]](size_t i) { return static_cast<size_t>(tab.at(i).toInt() - 1); };
        const int feature = box["show"].at(at(0)).at(at(1))["openId"].toInt();
        const Value& first = GetConfig("dungeon")[GetConfig("misc")["dung_class"][type].at(0).toInt()];
        // The feature may not open below the level that the first dungeon of its type asks for.
        // One without a listed level reads as 0 from the map and is let through.
        EXPECT_TRUE(!opens[feature] || opens[feature] >= first["lev"].toInt()) << first["name"].text();
    }
}

// What is won, bought or hunted can be worn or used, or something asks for it.
TEST_F(Data, WhatIsGivenIsOfUse) {
    constexpr int kRing = 16, kHunting = 7;
    std::set<int> given, wanted = {24001, 24003, 33100, 35008, 35011};  // flights and festivals ask for these
    const std::vector<const char*> sources = {"shop", "exchange", "boss", "kfWorld", "chooseGift", "giftDataDef", "giftDataRnd", "achieve",
        "task", "eqmDraw", "peakDraw", "marry", "vip", "welfareExt", "open", "openTest", "mergeServerOpen"};
    // These tables give and ask at once. Only their fields of cost count as wanted; taken whole,
    // they would make each thing that they give look wanted, and the test could not fail for it.
    for (const char* table : sources) collect(GetConfig(table), given), collectCosts(GetConfig(table), wanted);
    for (const char* table : {"compose", "dungeon", "dan"}) collectCosts(GetConfig(table), wanted);
    // Tables of features that take items. They are read whole, so an item is wanted wherever its
    // number stands in them.
    for (const char* table :
        {"animal", "bag", "career", "decoration", "eqmIdentify", "eqmJinglian", "eqmWash", "fabao", "fashion", "flower", "godWeapon",
            "guildMap", "jewel", "mount", "petData", "ringUpStage", "rune", "soul", "taozhuang", "title", "touxian", "wing", "misc", "sns"})
        collect(GetConfig(table), wanted);
    for (const auto& [bid, part] : GetConfig("animal")["equipData"].entries()) wanted.insert(parseWhole(bid, 0));
    for (const auto& [key, asset] : GetConfig("gameData")["role_assets"].entries()) wanted.insert(asset["itemBid"].toInt());
    // What is hunted stands in no table of rewards; it is known by way 7 in its own row.
    for (const auto& [bid, ways] : GetConfig("itemGet")["itemGetways"].entries())
        if (std::ranges::count(ways["wayIds"].items(), Value(kHunting))) given.insert(parseWhole(bid, 0));
    for (const int bid : given) {
        const Value& item = GetConfig("item")[bid];
        // The default of -1 keeps an item without any use apart from one whose code is 0, which
        // counts as usable.
        const int use = item["useType"].at(0)["useTypeCode"].toInt(-1);
        const bool isUsed = item["type"].toInt() <= kRing || use == 0 || use == 1;  // ItemUses.AllLeadSomewhere tries it
        // The numbers gathered above include amounts and levels, so most of the sense of the first
        // condition lies in letting those that are no item pass.
        EXPECT_TRUE(!item || isUsed || wanted.contains(bid)) << bid << " " << item["name"].text();
    }
}

// Who buys for gold what can be sold again, gets no more for it; nor for what is made of it.
TEST_F(Data, NothingIsWorthMoreThanItCosts) {
    const auto worth = [](const Value& bid) { return GetConfig("item")[bid.toInt()]["marketPrice"].toInt64(); };
    for (const auto& [id, goods] : GetConfig("shop").entries()) {
        const auto& shelf = GetConfig("shopClass")[goods["type"].toInt()]["ids"].items();
        EXPECT_TRUE(std::ranges::count(shelf, goods["id"])) << id << " stands on no shelf";
        // Bound goods cannot be sold on and so are worth 0. Otherwise the whole pack counts: two
        // pieces worth 50 each may cost 100, but at 51 each they come to 102 and fail.
        const int64_t resale = goods["bind"].toBool() ? 0 : worth(goods["itemBid"]) * goods["itemNum"].toInt();
        EXPECT_LE(resale, goods["price"].toInt64()) << id;
    }
    for (const auto& [kind, recipes] : GetConfig("compose").entries())
        for (const auto& [id, recipe] : recipes.entries()) {
            int64_t cost = 0;
            for (const Value& source : recipe["sourceItems"].items()) cost += worth(source.at(0)) * source.at(1).toInt64();
            // Ingredients that all lack a market price leave a cost of 0, and then there is
            // nothing to compare with. Otherwise the product may be worth as much as its
            // sourceItems together, but not more.
            EXPECT_TRUE(!cost || worth(recipe["returnBid"]) <= cost) << "recipe " << id;
        }
}

TEST_F(Data, TextsAreFoundByNumberAndMissingOnesNameThemselves) {
    EXPECT_EQ(Language::get("common", 12), "确  定");
    EXPECT_EQ(Language::get("update", 11), "登录平台账号失败 (%s)\n确定再尝试登录吗？");
    // A text that is missing gives its table and number instead of an empty string, so the gap can
    // be seen on the screen and traced.
    EXPECT_EQ(Language::get("chat", 999), "chat 999");
    // This text is itself a literal list, which has to be parsed before the names of the positions
    // can be read from it.
    Value positions = Value::parseLiteral(Language::get("common", 1));
    EXPECT_EQ(positions[0].text(), "武器");
    EXPECT_EQ(positions[8].text(), "戒指");
    EXPECT_NE(GameDataConfig::getAttackNameByCareer(1), "");
    EXPECT_NE(GameDataConfig::getAttackNameByCareer(2), GameDataConfig::getAttackNameByCareer(1));
    EXPECT_EQ(GameDataConfig::getAttackNameByCareer(3), "");
}

TEST_F(Data, AttributesAreWrittenAsTheirRowWantsIt) {
    struct Case {
        const char* atom;
        double value;
        const char* text;
    };
    // The row of the attribute chooses the unit. A critrate counts tenths of a percent, so 35 is
    // 3.5% and 120 is 12% without a trailing zero; atk_speed counts tenths without a sign;
    // evasion_per is a whole percent already; hp_max stays as it is.
    for (const Case& c : {Case{"critrate", 35, "3.5%"}, {"critrate", 120, "12%"}, {"critrate", 0, "0%"}, {"critrate", 5, "0.5%"},
             {"critrate", -10, "-1%"}, {"atk_speed", 15, "1.5"}, {"atk_speed", 1207, "120.7"}, {"hp_max", 5000, "5000"},
             {"evasion_per", 12, "12%"}, {"exp_add", 500, "50%"}})
        EXPECT_EQ(GameDataConfig::formatAttrNum(GameDataConfig::getGameInfoByAtom("role_attr", c.atom), c.value), c.text)
            << c.atom << " " << c.value;
    EXPECT_EQ(GameDataConfig::formatAttrNum(Value::map({{"showType", 3}}), 30), "30%");
    // Without a row there is no way to write the number, and the text stays empty. Unknown types
    // get the sort 100, and unknown currencies no icon.
    EXPECT_EQ(GameDataConfig::formatAttrNum(Value(), 7), "");
    EXPECT_EQ(GameDataConfig::getItemTypeSort(12345), 100);
    EXPECT_EQ(GameDataConfig::getAssetsIcon(12345), "");
}

TEST_F(Data, CurrenciesAreKnownBothWays) {
    EXPECT_EQ(GameConfig::MoneyCodeMap(5).atom, "coin_bind");
    EXPECT_EQ(GameConfig::MoneyCodeMap("coin_bind"), 5);
    EXPECT_EQ(GameConfig::MoneyCodeMap(4).color, (Color{255, 255, 255}));  // its row has no colour
    EXPECT_EQ(GameConfig::MoneyCodeMap(12345).code, 0);
    EXPECT_EQ(GameConfig::MoneyCodeMap("no_such_thing"), 0);
    const GameConfig::Money& before = GameConfig::MoneyCodeMap(5);
    // The reference is taken before the reload and read after it, so names handed out earlier have
    // to stay valid while the tables are replaced. The currency's name is copied, to be compared
    // with a fresh lookup.
    const std::string& window = GameConfig::UiMap(16);
    std::string name = before.name;
    reloadConfig();  // a patch came
    EXPECT_EQ(window, "chat.ChatUINew");
    EXPECT_EQ(GameConfig::MoneyCodeMap(5).name, name);
}

TEST_F(Data, UnknownKeysOfTheConstantsAreHarmless) {
    // Nothing is expected of the results: the calls only have to return for a key that is
    // negative, zero, unlisted or huge.
    for (int key : {-5, 0, 7, 99, 1 << 30}) {
        GameConfig::ColorMap::item(key), GameConfig::ColorMap::itemEx(key), GameConfig::ColorMap::map(key), GameConfig::PKModeColor(key);
        GameConfig::CharNum(key), GameConfig::EquipPosMap(key), GameConfig::MainLeftPanel(key), GameConfig::ChatOpenUI(key);
    }
    EXPECT_EQ(GameConfig::ColorMap::qualityEffect(2), "");
    EXPECT_EQ(GameConfig::ColorMap::qualityEffect(4), "9045");
    // Type 16 is the last that has a position and goes to the first of the ring's places; 17 lies
    // just beyond it.
    EXPECT_EQ(GameConfig::EquipTypePos(16), GameConfig::EquipPos::Ring1);
    EXPECT_EQ(GameConfig::EquipTypePos(17), GameConfig::EquipPos::Invalid);
    EXPECT_EQ(GameConfig::EquipTypeSort(16), 1);
    EXPECT_EQ(GameConfig::EquipTypeSort(13), 12);
    EXPECT_EQ(GameConfig::EquipTypeSort(130), 3);
}

TEST_F(Data, IconsThatLeadToPaymentGoWhileTheStoreReviewsTheClient) {
    const Value& all = MainUIConfig::getAllIcons();
    std::vector<std::string> first = buttonsOf(all.at(0).at(0));
    EXPECT_EQ(first,
        (std::vector<std::string>{"BtnShouChong", "BtnChongZhi", "BtnShangCheng", "BtnDaBao", "BtnFuBen", "BtnJingJi", "BtnShiJieFu",
            "BtnJiaoYi", "BtnWangZhe", "BtnYiJianFanKui"}));
    // The icons are asked for again after the hook is set. The first three must be gone and the
    // rest must keep their order, which is why the expected list is the old one from its fourth
    // name on.
    Hooks::isPayHidden.provide(*this, [] { return true; });
    EXPECT_EQ(buttonsOf(MainUIConfig::getAllIcons().at(0).at(0)), std::vector<std::string>(first.begin() + 3, first.end()));
    EXPECT_FALSE(MainUIConfig::getIconInfoByName("BtnXunBao"));
    EXPECT_TRUE(MainUIConfig::getIconInfoByName("BtnMeiRiShouChong"));
}

// On its icon, in the calendar, and in its window's title or on the tab that it opens.
TEST_F(Data, AFeatureHasOneName) {
    std::map<int, std::string> calendar;
    for (const auto& [id, row] : GetConfig("activityHelp")["helper"].entries()) calendar[row["activityId"].toInt()] = row["name"].text();
    // The caption is a copy because its blanks are taken out before the search: "商 城" is found to
    // hold "商城". The name may be a part of the caption.
    const auto isCalled = [](const std::string& name, std::string caption) {
        std::erase(caption, ' ');
        return caption.find(name) != caption.npos;
    };
    const auto check = [&](const Value& icon) {
        const std::string& name = icon["name"].text();
        // The comparison counts as 1 or 0, so an aId is added only if its type is the normal one;
        // with another type it would be a number of another kind and could hit a foreign row of
        // the calendar.
        const int activity = icon["activityId"].toInt() + icon["aId"].toInt() * (icon["aType"].toInt() == MainUIConfig::ActType::Normal);
        if (activity && calendar.contains(activity)) { EXPECT_EQ(name, calendar[activity]); }
        const Value& window = GetConfig("ui")["popup"][icon["index"].toInt()];
        // Icons without a popup, or with a list for their page, have no single title or tab to
        // compare; for them the calendar is the whole check.
        if (!window || icon["page"].isList()) return;
        bool isNamed = isCalled(name, window["title"].text());
        // One place is enough: the title, or the caption of the tab whose number is the icon's
        // page. A fitting name on another tab does not help.
        for (const Value& tab : window["tabs"].items())
            isNamed |= tab.at(0).toInt() == icon["page"].toInt() && isCalled(name, tab.at(1).text());
        EXPECT_TRUE(isNamed) << name;
    };
    for (const Value& area : MainUIConfig::getAllIcons().items())
        for (const Value& line : area.items())
            for (const Value& icon : line.items()) check(icon);
    for (const auto& [id, group] : GetConfig("ui")["list"].entries())
        for (const Value& entry : group.items()) check(entry);
}

TEST_F(Data, AGroupShowsTheEntriesThatAreUnlockedAndRunning) {
    using Names = std::vector<std::string>;
    auto open = [](int group) { return buttonsOf(Value::list(MainUIConfig::getGroupOpenList(group))); };
    EXPECT_EQ(open(9999), Names());
    EXPECT_EQ(open(4), Names()) << "no activity runs";
    EXPECT_EQ(open(7), Names()) << "the seven-day login is not shown";
    Hooks::isSevenLoginShown.provide(*this, [] { return true; });
    EXPECT_EQ(open(7), Names{"BtnQiRiDengLu"});

    int plunder = GameConfig::ActivityIconId::plunder;
    // Only this one activity has time left, so the other entries of group 4 have to stay away.
    Hooks::activityTimeLeft.provide(*this, [&](int id) { return id == plunder ? 60.0 : 0.0; });
    EXPECT_EQ(open(4), Names{"BtnShiJieFuLueDuo"});
    EXPECT_EQ(open(2).size(), 3u);
    // Also pins the question that is asked: an entry is open only under the module
    // main.MainIconList, so asking with another name would empty the group. One of the three
    // entries is closed, and two remain.
    Hooks::isFuncOpen.provide(*this,
        [](std::string_view module, std::string_view button) { return module == "main.MainIconList" && button != "BtnDianFengXunBao"; });
    EXPECT_EQ(open(2), (Names{"BtnZhuangBeiXunBao", "BtnFuWenXunBao"}));
}

TEST_F(Data, PicturePathsFallBackToTheirFoldersDefault) {
    // Nothing but the defaults and one big skill icon are there.
    std::filesystem::path root = std::filesystem::temp_directory_path() / ("data_test_pictures-" + std::to_string(::getpid()));
    for (const char* file : {"icon/skill/10300.png", "icon/skill_big/71100.png", "icon/vip/1.png"})
        Files::write((root / file).string(), "x");
    Files::setSearchPaths({SOURCE_DIR "/res/", root.string() + "/"});
    // The big icon exists and is used; with the flag the small one is wanted, which does not exist
    // for 71100, so the folder's default takes its place.
    EXPECT_EQ(ResPathManager::getSkillIcon(71100), "icon/skill_big/71100.png");
    EXPECT_EQ(ResPathManager::getSkillIcon(71100, true), "icon/skill/10300.png");
    EXPECT_EQ(ResPathManager::getVipIcon(0), (root / "icon/vip/1.png").string());
    EXPECT_EQ(ResPathManager::getRunePosIcon(2), "UIImages/word_feng2.png");
    EXPECT_EQ(ResPathManager::getRealmIcon(0), "UIImages/message_professional_xian.png");
    EXPECT_EQ(ResPathManager::getItemQualityImage(6), "");
    EXPECT_EQ(ResPathManager::getGuildPosName(4), "");
    // With the folder gone not even the default is left. Then the path names the picture that was
    // asked for, and level 0 still borrows that of level 1.
    std::filesystem::remove_all(root);
    EXPECT_EQ(ResPathManager::getVipIcon(5), "icon/vip/5.png") << "where there is no art, each is drawn as its own";
    EXPECT_EQ(ResPathManager::getVipIcon(0), "icon/vip/1.png");
}

// By their goals, or from a table of what is won or given.
TEST_F(Data, ListedTitlesCanBeHad) {
    std::set<int> sources{33814, 33877, 33885};  // at the beginning, in the arena, for a year of marriage
    for (const char* table : {"achieve", "daily", "guildWar", "kfArena", "marry", "open", "rank", "vip"})
        collect(GetConfig(table), sources);
    for (const auto& [bid, row] : GetConfig("title")["titleData"].entries()) {
        // A goal or a number in the tables makes a title obtainable. One that has neither is
        // accepted only if it is not shown.
        const bool isKnown = row["goal"] || sources.contains(row["bid"].toInt());
        EXPECT_TRUE(isKnown || !row["isShow"].toBool()) << bid << " " << row["name"].text();
    }
}
