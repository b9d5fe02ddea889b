// Fashions, divine weapons, other players, the power guide, and death, against the practice server.
#include <gmock/gmock.h>

#include "core/config/GameConfig.h"
#include "core/config/Hooks.h"
#include "core/config/RoleFashionConfig.h"
#include "core/figure/Figure.h"
#include "core/figure/Talisman.h"
#include "core/message/Message.h"
#include "core/pop/MainUI.h"
#include "core/pop/PlayerActions.h"
#include "core/role/Services.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/role/RoleController.h"
#include "practice/RoleRecord.h"
#include "tests/Game.h"
#include "tests/LostAnswer.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

constexpr int kRoleWindow = 308;
// Fashion ids and the items that activate them. The third item belongs to fashion 10004, which is
// listed only under certain conditions.
constexpr int kSword = 10000, kSword2 = 10002, kSwordItem = 24400, kSword2Item = 24401, kSword3Item = 24402;
constexpr int kMaterial = 23100;  // gives 10 to the first weapon, which takes 100 to unseal

// The constructor enters the game, and the helpers below read a window's state back from its
// nodes, so the tests compare what a player would see and not just the controller's fields.
struct RoleParts : testing::Test, Game {
    RoleController& role = RoleController::getInstance();
    RoleParts() { enter(); }
    int64_t held(int bid) const { return RoleBagController::getInstance().getBagItemNumByBid(bid); }

    // --- Fashions
    void openFashions(int item = 0) {
        // The tag picks the window's tab, and an item of 0 asks for no fashion in particular.
        UIManager::loadUILayer(kRoleWindow, Tag{2}, item);
        run();
    }
    // Gives the name in the first cell whose selection mark is visible, or an empty string if
    // nothing is chosen.
    std::string chosenFashion() {
        for (const Node* cell : shown<ListView>("ListViewQiangHuaLieBiao").items())
            if (cell->find("imgSelect")->isVisible()) return cell->find<Label>("TextMingZi")->text();
        return "";
    }
    // Searches depth first below the panel and returns the first node of type T, or null. It goes
    // by type, so it needs no node name. The lambda is held in a std::function because it has to
    // call itself.
    template <class T> T* ofModel() {
        std::function<T*(const Node&)> search = [&](const Node& node) -> T* {
            for (const auto& child : node.children()) {
                if (auto* found = dynamic_cast<T*>(child.get())) return found;
                if (T* below = search(*child)) return below;
            }
            return nullptr;
        };
        return search(shown("Panel_RenWu"));
    }
    // Gives the id of the sprite that the figure wears at this part, or 0 if there is no figure or
    // nothing at that part.
    int modelPart(int part) {
        Figure* figure = ofModel<Figure>();
        auto* shownPart = figure ? figure->getBodySprite(part) : nullptr;
        return shownPart ? shownPart->id() : 0;
    }
    int weaponModel() { return modelPart(GameConfig::FigureType::FWEAPON); }

    // --- Weapons
    void openWeapons(const Args& args = Args(Tag{3})) {
        UIManager::loadUILayer(kRoleWindow, args);
        run();
    }
    // Gives the number of the selected weapon button, 1 to 3, or 0 if none is selected.
    int chosenWeapon() {
        for (int type = 1; type <= 3; ++type)
            if (shown<Button>(fmt::format("Btn_Zuo{}", type)).isSelected()) return type;
        return 0;
    }
    // The button's second caption is visible while the feeding runs on its own.
    bool feedsByItself() { return shown("Button_yijian").find("Text_2")->isVisible(); }
};

}  // namespace

// --- Fashions

TEST_F(RoleParts, FashionsOfTheCareerAreListedInOrderAndTheMostUsefulIsChosen) {
    // A worn fashion is chosen before the first in the list, and the fashion that the window was
    // opened for goes before one whose item is in the bag. A secret one is listed once its item is
    // held or it is known; being known does not make it the chosen one, holding its item does.
    const struct {
        const char* what;
        std::map<int, int> active;
        std::set<int> worn;
        std::map<int, int> bag;
        int openedFor;
        std::vector<std::string> listed;
        const char* chosen;
    } cases[] = {
        {"nothing at all", {}, {}, {}, 0, {"霜天长剑", "流火长剑"}, "霜天长剑"},
        {"one is worn", {{kSword2, 5}}, {kSword2}, {{kSword2Item, 1}}, 0, {"霜天长剑", "流火长剑"}, "流火长剑"},
        {"an item for a secret one", {}, {}, {{kSword3Item, 1}}, 0, {"霜天长剑", "流火长剑", "星河长剑"}, "星河长剑"},
        {"a secret one is known", {{10004, 1}}, {}, {}, 0, {"霜天长剑", "流火长剑", "星河长剑"}, "霜天长剑"},
        {"opened for an item", {}, {}, {{kSwordItem, 1}}, kSword2Item, {"霜天长剑", "流火长剑"}, "流火长剑"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        // Sets the three counts in each round, with 0 for those that the case does not name, so
        // nothing is left from the round before.
        for (int bid : {kSwordItem, kSword2Item, kSword3Item}) hold(bid, c.bag.contains(bid) ? c.bag.at(bid) : 0);
        msg::s11341& fashion = record().fashion;
        fashion.Clear();
        for (const auto& [id, count] : c.active) entryOf(*fashion.mutable_list(), id).set_num(count);
        fashion.mutable_wear()->Add(c.worn.begin(), c.worn.end());
        // The record was changed behind the client's back, so the controller has to ask for it
        // before the window opens.
        role.c11341();
        run();
        openFashions(c.openedFor);
        EXPECT_EQ(rows("ListViewQiangHuaLieBiao", {"TextMingZi"}), c.listed);
        EXPECT_EQ(chosenFashion(), c.chosen);
    }
}

// The code says which part of a message counts: 1 the list, 2 the level and its experience, 3 what
// is worn. Without a code the message replaces all of it. Other fields may be filled in and must
// be ignored, as the tests of code 1 and code 7 show.
TEST_F(RoleParts, EachFashionMessageChangesItsOwnPart) {
    openFashions();
    // The cell is looked up once and read after each message, so the list has to update it in
    // place; a rebuilt list would leave this reference dangling.
    const Node& cell = *shown<ListView>("ListViewQiangHuaLieBiao").item(0);
    // One line for the whole state: lit marks, power, fashion level, progress, and whether the
    // cell shows as worn.
    const auto state = [&] {
        int marks = 0;
        for (int i = 1; i <= 5; ++i) marks += cell.find<CheckBox>(fmt::format("CheckBox_{}", i))->isChecked();
        return fmt::format("{} {} {} {} {}", marks, text("BitmapFontLabel_2"), text("DengJi"), text("JinDuBi"),
            cell.find("ImageYiZhuangBei")->isVisible() ? "worn" : "-");
    };
    EXPECT_EQ(state(), "0 0 时装0级 0/100 -");
    // The level 9 and the worn id do not belong to code 1, so the level stays at 0 and the mark
    // stays off.
    push("s11341 { code: 1 list { id: 10000 num: 2 } lev: 9 wear: 10000 }");
    EXPECT_EQ(state(), "2 16000 时装0级 0/100 -");
    EXPECT_EQ(text("Text_JiaCheng1") + text("Text_Num1"), "气血16640");
    // Level 3 adds 3000 to the 16000 from the list, which makes 19000.
    push("s11341 { code: 2 lev: 3 exp: 50 }");
    EXPECT_EQ(state(), "2 19000 时装3级 50/400 -");
    push("s11341 { code: 3 wear: 10000 }");
    EXPECT_EQ(state(), "2 19000 时装3级 50/400 worn");
    EXPECT_EQ(shown("Btn_ShiZhuangChuan").find<Label>("Text")->text(), "脱  下");
    push("s11341 { code: 7 lev: 1 }");
    EXPECT_EQ(state(), "2 19000 时装3级 50/400 worn");
    // No code, so the missing list and worn ids clear what was known. Level 20 is the top: there
    // is no next amount to write, which leaves two spaces in the line, and the bar stands full.
    push("s11341 { lev: 20 }");
    EXPECT_EQ(state(), "0 105000 时装20级  -");
    EXPECT_EQ(shown<ProgressBar>("JinDu_ShiZhuang").percent(), 100);
}

TEST_F(RoleParts, AFashionIsActivatedWornAndTakenOff) {
    // Two items are held, so a double tap that counted twice would show as a count of 2.
    hold(kSwordItem, 2);
    openFashions();
    const auto caption = [this] { return shown("Btn_ShiZhuangChuan").find<Label>("Text")->text(); };
    EXPECT_EQ(weaponModel(), 371) << "tried on";
    EXPECT_EQ(caption(), "穿  上");
    for (int i = 0; i < 2; ++i) tap("Btn_ShiZhuangJiHuo");  // a double tap takes one item
    run();  // worn at once
    EXPECT_EQ(role.activeFashionLs, (std::map<int, int>{{kSword, 1}}));
    // In this test the weapon sprite's id is the look plus 50: 321 is drawn as 371 and 323 as 373.
    // Without a weapon fashion it is 350.
    EXPECT_EQ(role.getAnimateByKey(GameConfig::Look::Weapon), 321);
    EXPECT_EQ(caption(), "脱  下");
    EXPECT_TRUE(shown("ShiZhuangDi1").find("icon"));

    tap("Btn_ShiZhuangChuan");
    EXPECT_EQ(role.getAnimateByKey(GameConfig::Look::Weapon), 0);
    EXPECT_FALSE(shown("ShiZhuangDi1").find("icon"));
    // A tap on the chosen cell takes the choice back, and the figure returns to what it really
    // wears.
    shown<ListView>("ListViewQiangHuaLieBiao").item(0)->tap();  // chosen no more
    EXPECT_EQ(weaponModel(), 350);
    EXPECT_FALSE(GM::hasRedPoint(&shown("Btn_ShiZhuangJiHuo")));
    for (const char* button : {"Btn_ShiZhuangChuan", "Btn_ShiZhuangJiHuo"}) {
        // Overwrites the last message, so the second button cannot pass on the words that the
        // first one left.
        Message::showMsg("-");
        tap(button);
        EXPECT_EQ(Message::last(), "请先选择一件时装");
    }

    // What the figure puts on replaces what was tried on.
    shown<ListView>("ListViewQiangHuaLieBiao").item(1)->tap();
    EXPECT_EQ(weaponModel(), 372);
    // Key 10 carries the weapon's look. The fashion from the list was shown as 372 until this
    // arrives.
    EventManager::dispatch(EVENT_ROLE_MODEL_UPDATE, {{5, 1}, {10, 323}});
    EXPECT_EQ(weaponModel(), 373);

    // Five is the highest count, one for each of the cell's check boxes.
    entryOf(*record().fashion.mutable_list(), kSword).set_num(5);
    role.c11341();
    run();
    shown<ListView>("ListViewQiangHuaLieBiao").item(0)->tap();
    tap("Btn_ShiZhuangJiHuo");
    EXPECT_EQ(Message::last(), "该时装已激活至最高");
}

TEST_F(RoleParts, BubblesAndHeadFramesShowWithoutTheFigure) {
    openFashions();
    tap("Button_LeiXing4");
    EXPECT_EQ(text("fashionName"), "青莲语");
    EXPECT_EQ(shown<Label>("fashionName").textColor(), (Color{90, 226, 166}));
    // Both a bubble and a weapon are worn. The open page shows the bubble's slot and keeps the
    // figure's slots hidden.
    push("s11341 { code: 3 wear: 13000 wear: 10000 }");
    EXPECT_TRUE(shown("ShiZhuangDi2").find("icon"));
    EXPECT_FALSE(Stage::scene()->find("ShiZhuangDi1")->isShown());
    tap("Button_LeiXing1");
    EXPECT_EQ(weaponModel(), 371);
    EXPECT_TRUE(shown("ShiZhuangDi1").find("icon"));
    // Back on the first page the second slot must be empty again, though the bubble is still worn.
    EXPECT_FALSE(shown("ShiZhuangDi2").find("icon"));
}

TEST_F(RoleParts, FashionItemsAreTakenApartForTheFashionLevel) {
    for (const int item : {kSwordItem, kSword2Item}) hold(item, 2);
    UIManager::loadUILayer(453);
    run();
    const auto names = rows("ListView_WuPin", {"Text_Name"});
    ASSERT_FALSE(names.empty());
    EXPECT_EQ(names[0], "霜天长剑");
    // Positions have to be settled before the row's middle can be turned into a point on the
    // screen.
    Stage::layOut();
    const Node& row = *shown<ListView>("ListView_WuPin").item(0);
    const Vec2 finger = row.toScreen(Vec2{row.size().width / 2, row.size().height / 2});
    // The touch is sent in two halves so that the bag changes between them. The row under the
    // finger has to survive that, or the tap would be lost and the total would stay at 0.
    Stage::touch(Touch::Begin, finger);
    hold(kMaterial, 5);  // comes into the bag meanwhile
    Stage::touch(Touch::End, finger);
    EXPECT_EQ(text("Text_HeJi"), "可获得时装经验：200");
    tap("Button_QueDing");
    // Two items give 200: the first level takes 100 of it, and 100 remains towards the next.
    EXPECT_EQ(std::pair(role.fashionLev, role.fashionExp), std::pair(1, int64_t{100}));
    EXPECT_EQ(held(kSwordItem), 0);
    EXPECT_EQ(rows("ListView_WuPin", {"Text_Name"}).size(), names.size() - 1);
    EXPECT_EQ(text("Text_HeJi"), "可获得时装经验：0");
    shown<ListView>("ListView_WuPin").item(0)->tap();
    // Even if the answer is lost, the row must go, or the player could offer items that are
    // already used up.
    loseAnswer(*this, [this] { tap("Button_QueDing"); });
    EXPECT_EQ(shown<ListView>("ListView_WuPin").items().size(), names.size() - 2) << "it is gone, too";
}

// --- Divine weapons

TEST_F(RoleParts, TheWeaponThatIsAskedForOrCanBeFedIsShownFirst) {
    // A weapon's number, the third argument, goes before the item in the second, and the item goes
    // before the bag. From the bag the lowest weapon that can be fed is taken: 23120 and 23111
    // belong to the third and the second, so the second is shown. A third argument of 0 leads to
    // the third weapon although the bag feeds the second.
    const struct {
        Args args;
        std::vector<int> bag;
        int chosen;
    } cases[] = {
        {Args(Tag{3}), {}, 1},
        {Args(Tag{3}), {23122}, 3},
        {Args(Tag{3}), {23120, 23111}, 2},
        {Args(Tag{3}, 23121), {23111}, 3},
        {Args(Tag{3}, 23121, 1), {23111}, 1},
        {Args(Tag{3}, 0, 0), {23111}, 3},
    };
    for (const auto& c : cases) {
        // Each weapon has three materials, and their ids start ten apart: 23100, 23110 and 23120.
        // All nine are set, so a case starts without those of the one before.
        for (int type : {0, 10, 20})
            for (int i : {0, 1, 2}) hold(kMaterial + type + i, std::ranges::count(c.bag, kMaterial + type + i));
        openWeapons(c.args);
        EXPECT_EQ(chosenWeapon(), c.chosen);
    }
}

TEST_F(RoleParts, AWeaponIsUnsealedAndFed) {
    table("skill", R"({"61101": {"resId": 10300}})");
    // Ten are needed for the unsealing, at 10 of 100 for each, so two are left over at the end.
    hold(kMaterial, 12);
    openWeapons();
    EXPECT_EQ(shown("Btn_JieJiImage1").find<Image>("Icon")->path(), "icon/skill/10300.png");
    EXPECT_EQ(text("HuoDe"), "解封混元金斗可获得");
    EXPECT_EQ(text("JieFengBaiFen"), "0%");
    EXPECT_THAT(rows("ListView_ShuXing", {"Text_Value"}), ElementsAre("900", "12"));
    EXPECT_TRUE(GM::hasRedPoint(&shown("Btn_Zuo1")));
    tap("Btn_JieSuoChuiLian");
    EXPECT_EQ(text("JieFengBaiFen"), "10%");
    EXPECT_EQ(held(kMaterial), 11);
    for (int i = 0; i < 9; ++i) tap("Btn_JieSuoChuiLian");
    EXPECT_EQ(text("JieShu"), "1级");
    EXPECT_EQ(shown("Btn_JieSuoChuiLian").find<Label>("Text")->text(), "锤  炼");
    // Before the unsealing these values were a promise; now they are what the weapon gives, and
    // the rise to the next level stands beside them.
    EXPECT_THAT(rows("ListView_ShuXing", {"Text_Value"}), ElementsAre("900", "12"));
    EXPECT_THAT(rows("ListView_ShuXing", {"Text_Next"}), ElementsAre("↑2700", "↑36"));
    EXPECT_FALSE(shown("Btn_JieJiImage1").find("Lock")->isVisible());
    EXPECT_TRUE(shown("Btn_JieJiImage2").find("Lock")->isVisible());
    // Two materials are still in the bag, but they are not enough to light the mark again.
    EXPECT_FALSE(GM::hasRedPoint(&shown("Btn_Zuo1")));

    push("s11354 { list { type: 1 lev: 20 } }");
    EXPECT_EQ(text("JinDuBi"), "MAX");
    EXPECT_FALSE(shown("Btn_JieSuoChuiLian").isTouchable());
    EXPECT_THAT(rows("ListView_ShuXing", {"Text_Value"}), ElementsAre("189000", "2520"));
    // The button was switched off for the first weapon at its top level, and that must not stick
    // when another is chosen.
    tap("Btn_Zuo2");
    EXPECT_TRUE(shown("Btn_JieSuoChuiLian").isTouchable());
}

TEST_F(RoleParts, FeedingGoesOnByItselfUntilSomethingEndsIt) {
    constexpr const char* kOffer = "Panel_jiajian";  // how many the player wants to buy
    RoleController::getInstance().roleBaseVo.vip_lv = 1;
    // Ten unseal the weapon and four more go into its first level, so the feeding has to carry on
    // across the change between the two.
    hold(kMaterial, 14);
    openWeapons();
    // Empties the list of requests, so that what is counted next comes from the tap.
    requests<msg::c11355>();
    tap("Button_yijian");
    EXPECT_EQ(requests<msg::c11355>().size(), 1u) << "at once";
    tap("Button1");  // the window's first tab
    run(2.05);
    EXPECT_EQ(role.getGodWeapon(1).lev, 1) << "it goes on behind another tab, and through the unsealing";
    tap("Button3");
    EXPECT_TRUE(feedsByItself());
    EXPECT_FALSE(isShown(kOffer));
    // The last materials run out in this time. The feeding then stops and the offer to buy more
    // appears, which was not there while some were left.
    run(2);
    EXPECT_FALSE(feedsByItself()) << "nothing left";
    EXPECT_EQ(held(kMaterial), 0);
    EXPECT_TRUE(isShown(kOffer));
    tap("alertBackground");

    hold(kMaterial, 9);
    tap("Button_yijian");
    tap("Button_yijian");
    EXPECT_TRUE(feedsByItself()) << "a double tap counts once";
    // Long enough for the next tap to count by itself; it is the one that stops the feeding.
    run(0.3);
    tap("Button_yijian");
    requests<msg::c11355>();
    run(1);
    EXPECT_THAT(requests<msg::c11355>(), IsEmpty());

    tap("Button_yijian");
    push("s11354 { list { type: 1 lev: 20 } }");
    EXPECT_FALSE(feedsByItself()) << "the top";
    // Once the windows are closed no timer may go on asking for more.
    UIManager::closeAllRunningUILayer();
    requests<msg::c11355>();
    run(1);
    EXPECT_THAT(requests<msg::c11355>(), IsEmpty());
}

TEST_F(RoleParts, TheBarRunsThroughTheLevelsToTheNewState) {
    // Level 1 takes 200, so 100 puts the first bar at 50 percent and 20 puts the second at 10.
    push("s11354 { list { type: 1 lev: 1 exp: 100 } list { type: 2 lev: 1 exp: 20 } }");
    openWeapons(Args(Tag{3}, 0, 1));
    auto& bar = shown<ProgressBar>("Bar_exp");
    EXPECT_EQ(bar.percent(), 50);
    // From here the loop runs the frames, so the bar is seen on its way. 140 and 180 of 200 give
    // 70 and 90; the next 40 pass the level with 20 left, which is 5 percent of 400, and then come
    // 15 and 25. The 800 in total take 20 steps and end at 300 of 600.
    practice.push("s11354 { list { type: 1 lev: 3 exp: 300 } }");  // 100 + 400 + 300, 40 for each step
    std::vector<float> seen{50};
    for (int i = 0; i < 40; ++i) {
        run(1 / 60.0);
        // Frames in which the bar stands still add nothing, so the list holds the steps
        // themselves.
        if (bar.percent() != seen.back()) seen.push_back(bar.percent());
    }
    EXPECT_THAT(std::vector(seen.begin(), seen.begin() + 6), ElementsAre(50, 70, 90, 5, 15, 25));
    EXPECT_EQ(bar.percent(), 50);
    EXPECT_EQ(text("JinDuBi"), "300/600");
    EXPECT_GE(seen.size(), 18u);

    practice.push("s11354 { list { type: 1 lev: 3 exp: 480 } }");
    run(0.1);
    // The run of the first weapon must end with the change, or it would go on writing its numbers
    // over those of the second.
    tap("Btn_Zuo2");  // while it still moves
    run(0.5);
    EXPECT_EQ(text("JinDuBi"), "20/200");
    EXPECT_EQ(bar.percent(), 10);
}

// --- Other players

TEST_F(RoleParts, AnotherPlayerIsLookedAtFromItsMenu) {
    record().addItem(kSwordItem, 1);
    // The role looks at itself here, which is enough to fill the window from the practice server.
    // It has no guild, spouse or title, and a word stands in for each.
    PlayerActions::run(PlayerActions::check_info, {.rid = rid, .srv_id = "1"});
    run();
    EXPECT_EQ(text("Text_Name"), "悟空");
    EXPECT_EQ(text("Text_Guild1") + text("Text_Marry1") + text("Text_Title1"), "无无无");

    // New details arrive while the window is open. Level 371 is written as 1, and position 99
    // matches none of the twelve slots, so that piece is left out.
    push(
        "s10209 { player_info { name: '八戒' lev: 371 guild_name: '高家庄' fairy: 1 animates { key: 20 val: 3 } eqms { bid: 24600 pos: 3 } "
        "eqms { bid: 24400 pos: 99 } } }");
    EXPECT_EQ(text("Text_Lv1"), "1");
    EXPECT_EQ(text("Text_Guild1") + text("Text_Marry1"), "高家庄无");
    // With a rank under key 20 the text for "no title" is hidden.
    EXPECT_FALSE(Stage::scene()->find("Text_Title1")->isShown());
    std::vector<int> filled;
    for (int i = 1; i <= 12; ++i)
        if (const Node& slot = shown(fmt::format("Image_DaoJu{}", i)); slot.find("ButtonFrame")) filled.push_back(slot.tag());
    EXPECT_THAT(filled, ElementsAre(3, 10));
}

TEST_F(RoleParts, AnotherPlayersRecordMayHoldMoreThanFits) {
    // The power needs more than 32 bits and eleven digits, and the star count is far beyond what a
    // slot can draw. The stars must be capped, and the number must be fitted to its label's width.
    push(
        "s10209 { player_info { name: '八戒' power: 12345678901 animates { key: 23 val: 1 } eqms { bid: 24600 pos: 3 chuanqi_star: 200000 "
        "} } }");
    EXPECT_TRUE(ofModel<Talisman>());
    EXPECT_LT(shown("ButtonFrame").children().size(), 20u) << "stars";
    const auto& power = shown<Label>("FntFightNum");
    EXPECT_LE(power.textArea().x + power.textArea().width, power.size().width);
}

// The last row is what remains of the total after the listed systems: 5000 - 400 - 300 - 50 is
// 4250, and 9000 - 700 - 300 - 90 is 7910. System 3 is closed, so it gets no row and its 1000
// stays in that remainder. The remainder has no arrow and no button, as there is no one place to
// raise it.
TEST_F(RoleParts, PowerIsComparedSystemBySystem) {
    Hooks::isFunctionOpenById.provide(*this, [](int openId) { return openId <= 1 || openId == 130; });  // equipment, gems, fashions
    push("s10203 { power: 5000 }");
    push(
        "s10209 { player_info { name: '八戒' power: 9000 "
        "helf_power_list { id: 1 val: 700 } helf_power_list { id: 2 val: 300 } helf_power_list { id: 3 val: 1000 } helf_power_list { id: 7 "
        "val: 90 } "
        "self_power_list { id: 1 val: 400 } self_power_list { id: 2 val: 300 } self_power_list { id: 7 val: 50 } } }");
    tap("Btn_DuiBi");
    std::vector<std::string> rows;
    for (const Node* row : shown<ListView>("ListView_ShuXing").items()) {
        const auto word = [row](const char* label) { return row->find<Label>(label)->text(); };
        const auto mark = [row](const char* name, const char* sign) { return row->find(name)->isVisible() ? sign : ""; };
        rows.push_back(word("Text_ShuXing") + " " + word("Text_MineNum") + ":" + word("Text_PlayerNum") + mark("Image_Up", " up") +
            mark("Image_Down", " down") + mark("Button_TiSheng", "!"));
    }
    EXPECT_THAT(rows, ElementsAre("装备 400:700 down!", "宝石 300:300", "时装 50:90 down!", "其它 4250:7910"));
}

// --- The power guide

TEST_F(RoleParts, ThePowerGuideRatesTheRoleAndLeadsToWhatMakesItStronger) {
    // A copy of the function table gets one more entry and is put back in place of the old one, so
    // that the rest of the guide stays as it was.
    auto ways = GetConfig("function").entries();
    ways.emplace_back(
        "99", Value::parseJson(R"({"id": 99, "name": "御剑术", "layerId": 308, "tag": [1], "showLv": 0, "mostLv": 0, "showType": 1})"));
    table("function", Value::map(ways).toJson());
    reloadConfig("function");
    push("s10201 { lev: 400 }");
    UIManager::loadUILayer(205);
    run();
    EXPECT_THAT(rows("ListView_TuJing", {"Text_Name"}), testing::Not(testing::Contains("御剑术"))) << "a feature that this game lacks";
    // At level 1 the S grade begins at 4041, which is 1041 more than 3000. Reaching exactly that
    // number counts.
    push("s10201 { lev: 1 } s10203 { power: 3000 }");
    UIManager::loadUILayer(205);
    run();
    EXPECT_EQ(text("Text_ChaJu"), "再提升1041战力可达S级");
    push("s10203 { power: 4041 }");
    EXPECT_EQ(text("Text_ChaJu"), "战力已远超同级仙友");
    // The item makes a weapon ready to be fed, and the guide has to move that way up in its list.
    record().addItem(23102, 1);  // raises a weapon
    role.c11354();
    run();
    EXPECT_EQ(rows("ListView_TuJing", {"Text_Name"})[1], "神兵锤炼");
    shown<ListView>("ListView_TuJing").item(1)->find("Button_QianWang")->tap();
    run();
    EXPECT_TRUE(shown("Btn_JieSuoChuiLian").isShown());
}

TEST_F(RoleParts, ThePowerGuideSaysWhyItHasNothingToTell) {
    UIManager::loadUILayer(205, Tag{2});
    run();
    EXPECT_EQ(text("Text_Kong"), "10级后，这里会告诉你各种资源从何而来");
    // The level changes while the window is open, so the hint has to give way to the list without
    // a reload.
    push("s10201 { lev: 10 }");
    EXPECT_FALSE(Stage::scene()->find("Text_Kong")->isShown());
    EXPECT_EQ(rows("ListView_ZiYuan", {"Text_Name"}).size(), 3u);

    // With an empty table both tabs must still open. The second is loaded last, and its text is
    // the one read below.
    table("strong", "{}");
    for (int tab : {1, 2}) {
        UIManager::loadUILayer(205, Tag{tab});
        run();
    }
    EXPECT_EQ(text("Text_Kong"), "暂无可获取的资源");
}

// --- Death

TEST_F(RoleParts, EachDeathWindowAsksForItsRevival) {
    // These numbers are used both in the list of ways that a death message offers and as the
    // method of the request.
    enum { AtPoint = 1, OnTheSpot = 2, FromRelic = 3 };
    msg::s10210 death;
    death.add_type_list(AtPoint);
    death.add_type_list(OnTheSpot);
    death.set_cd(30);
    // A case either waits for the countdown to run out or taps a button at once, in which case the
    // wait is 0. The growth window takes its 30 seconds from the message; the first window takes
    // its 5 from its argument.
    const struct {
        const char* module;
        Args args;
        const char* button;
        double wait;
        int method;
    } cases[] = {
        {"roledead.RoleDeadCountdown", Args(5), "", 5, AtPoint},
        {"roledead.RoleDeadBossHell", Args(1), "", 5, FromRelic},
        {"roledead.RoleDeadBossThree", Args(), "", 5, FromRelic},
        {"roledead.RoleDeadBossThree", Args(1), "Button_Enter", 0, FromRelic},
        {"roledead.RoleDeathGrowTips", Args(death), "", 30, AtPoint},
        {"roledead.RoleDeathGrowTips", Args(death), "Button_fuhuo1", 0, AtPoint},
        {"roledead.RoleDeadWorldBoss", Args(death), "Button_fuhuo2", 0, OnTheSpot},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(fmt::format("{} {}", c.module, c.button));
        record().setHp(0);
        run();
        // The map opens a death window of its own, which could ask for a revival too and spoil the
        // count.
        static_cast<UIer&>(*GetMainUI()->children().back()).close();  // this map's own one
        const Weak<Node> window = UIManager::addTipLayer(UIer::create(c.module, c.args));
        ASSERT_TRUE(window);
        requests<msg::c10211>();
        // Stops a tenth of a second before the end, and the 0.2 after the checks carry it just
        // past. A request that came too early would be caught in between.
        if (c.wait) run(c.wait - 0.1);
        EXPECT_THAT(requests<msg::c10211>(), IsEmpty());
        EXPECT_TRUE(window);
        if (*c.button) tap(c.button);
        run(0.2);
        const auto asked = requests<msg::c10211>();
        ASSERT_EQ(asked.size(), 1u);
        EXPECT_EQ(asked[0].method(), c.method);
        EXPECT_FALSE(record().isDead());
        EXPECT_FALSE(window) << "alive again";
        // Longer than the countdowns of 5 seconds, so one that kept running after a tap would ask
        // a second time here.
        run(6);
        EXPECT_THAT(requests<msg::c10211>(), IsEmpty());
    }
}

TEST_F(RoleParts, ADeadRoleKeepsItsWindowUntilItLives) {
    record().setHp(0);
    run();
    static_cast<UIer&>(*GetMainUI()->children().back()).close();  // this map's own one
    const Weak<Node> window = UIManager::addTipLayer(UIer::create("roledead.RoleDeadBossThree", Args(1)));
    // Refuses a single request; the tap further down gets the server's usual answer.
    practice.answerOnce("c10211", "s10211 { msg: '此刻无法复活' }");
    // Runs past the countdown of 5 seconds, so the window asks by itself and is refused.
    run(5.2);
    EXPECT_EQ(Message::last(), "此刻无法复活");
    ASSERT_TRUE(window);
    tap("Button_Enter");
    EXPECT_FALSE(window);
}

TEST_F(RoleParts, TheLivingAreNotHeldByAWindowThatCameTooLate) {
    // The role is alive when this window opens. Its button has nothing to revive, so it has to
    // explain that and close, or the player would be stuck behind it.
    const Weak<Node> window = UIManager::addTipLayer(UIer::create("roledead.RoleDeadBossThree", Args(1)));
    tap("Button_Enter");
    EXPECT_EQ(Message::last(), "仙友安然无恙，无需复活！");
    EXPECT_FALSE(window);
}

TEST_F(RoleParts, ARefusedRevivalSaysWhyAndCanBeTriedAgain) {
    msg::s10210 death;
    // The only way offered is the one on the spot, so the button for the other must be hidden.
    death.add_type_list(2);
    record().setHp(0);
    // Both balances are emptied, so neither kind can pay for the revival.
    record().all.mutable_assets()->set_gold(0);
    record().all.mutable_assets()->set_gold_bind(0);
    run();
    static_cast<UIer&>(*GetMainUI()->children().back()).close();  // this map's own one
    const Weak<Node> window = UIManager::addTipLayer(UIer::create("roledead.RoleDeathGrowTips", Args(death)));
    EXPECT_FALSE(Stage::scene()->find("Button_fuhuo1")->isShown()) << "not offered";
    tap("Button_fuhuo2");
    EXPECT_EQ(Message::last(), "元宝不足，无法原地复活！");
    ASSERT_TRUE(window);
    // Ten are enough. The window stayed open after the refusal, so the same button can be tapped
    // again.
    record().addAsset(2, 10);
    tap("Button_fuhuo2");
    EXPECT_FALSE(window);
}

TEST_F(RoleParts, TimeAwayIsMadeUpFor) {
    // Two hours are 7200 seconds, for which the window shows 720, one for every ten seconds.
    record().awayTime = 2 * 3600;
    role.c10246();
    run();
    EXPECT_EQ(text("Text_ExpNum"), "720");
    EXPECT_GT(role.roleBaseVo.lev, 1);
    // The record is new and starts at level 1, and the level reached is the one that the
    // controller already holds.
    EXPECT_EQ(text("Text_LevNum"), "1 → " + std::to_string(role.roleBaseVo.lev));
    EXPECT_EQ(shown<ListView>("ListView_Item").items().size(), 1u);
    tap("Button_QueDing");
    // The time was used up by the first answer, so a second request must not open the window
    // again.
    role.c10246();
    run();
    EXPECT_FALSE(Stage::scene()->find("LiXian")) << "only once";
}
