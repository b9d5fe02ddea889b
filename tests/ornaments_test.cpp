// Ornaments: their page of the bag, and the windows that strengthen, raise and resolve them.
#include <gmock/gmock.h>

#include "controls/ItemIcon.h"
#include "core/config/DecorationConfig.h"
#include "core/system/GlobalManager.h"
#include "ctrl/items/DecorationController.h"
#include "ctrl/items/MarketController.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/role/RoleController.h"
#include "decoration.pb.h"
#include "email.pb.h"
#include "market.pb.h"
#include "practice/RoleRecord.h"
#include "practice/world/Dungeons.h"
#include "tests/Game.h"
#include "tests/LostAnswer.h"

using testing::ElementsAre, testing::HasSubstr;

namespace {

// Numbers of windows for open(). The bag is opened with Tag{2} to reach the ornaments' page; the
// three windows of strengthening, resolving and stage-up are opened with an empty Tag and the
// ornament they shall start with, or with the number alone.
constexpr int kBag = 311, kResolve = 583, kStrengthen = 584, kStageUp = 585;
// The first four are kinds of items, as gain() and the bags take them. kVoidOrigin is an asset
// instead: it goes to addAsset() and asset(), and no bag counts it.
constexpr int kCrystal = 61000, kBox = 35085, kSeal = 61301, kBlueSeal = 61101, kVoidOrigin = 32;

// The constructor enters the game before a test's body runs. From there a test works in two ways:
// push() hands the client a message written as text, which leaves the practice side's own record
// as it was, while a tap or a request such as c13951 needs run() afterwards, so that the practice
// side can answer and the client can take the answer in.
struct Ornaments : testing::Test, Game {
    Ornaments() { enter(360); }
    DecorationController& ornaments() { return DecorationController::getInstance(); }
    const BagItem* worn(int pos) { return ornaments().getWearDataByPos(pos); }
    // The client's own copy of the amount, unlike power() below, which reads the practice side's
    // record. After a change the two sides agree only once run() has delivered it.
    int64_t origin() { return RoleController::getInstance().roleAssetsVo.void_origin; }
    int64_t power() { return record().all.info().power(); }
    // An ornament of the bag that is no better than the others of its kind; its id.
    int64_t gain(int bid) {
        // The ids held before are remembered, and the first id that is not among them is the new
        // one. The half second is needed for the gain to reach bagList; without it the loop would
        // find nothing new and return 0.
        std::set<int64_t> before;
        for (const auto& [id, item] : ornaments().bagList) before.insert(id);
        record().gain({itemOf(bid, 1)});
        run(0.5);
        for (const auto& [id, item] : ornaments().bagList)
            if (!before.contains(id)) return id;
        return 0;
    }
    // A list item is a whole line and its children are the cells, so cell(6, 5) is the second cell
    // of the second line. perLine has to match the open window: 5 in the bag, 8 where ornaments
    // are resolved.
    Node& cell(size_t at, size_t perLine) { return *shown<ListView>("ListView_YouBian").item(at / perLine)->children()[at % perLine]; }
    std::vector<int> kindsShown(size_t count) {  // of the first cells of the bag
        std::vector<int> kinds;
        for (size_t i = 0; i < count; ++i) {
            // An empty cell has no icon and gives 0. A 0 at the end of an expected list therefore
            // says that the ornaments stop there.
            const auto* icon = cell(i, 5).child<ItemIcon>("ButtonFrame");
            kinds.push_back(icon ? icon->bid() : 0);
        }
        return kinds;
    }
    // The list is looked up after the tap on its menu, because shown() needs it open. The row
    // counts from 0.
    void choose(const char* menu, const char* list, size_t at) {
        tap(menu);
        shown<ListView>(list).item(at)->tap();
        run(0.5);
    }
};

}  // namespace

TEST_F(Ornaments, TheBagFiltersThemAndMarksWhatFillsAPlace) {
    // The ornaments come with ids 3, 4, 6, 5, 2 and places mixed, so the order expected below
    // can't be the order of the message. Place 1 wears kSeal and place 2 is empty, which gives the
    // bag something to compare with and something to fill. Doubled braces stand for single ones in
    // fmt; the one plain pair takes kSeal.
    push(
        fmt::format("s13950 {{ active_stage: 1 pos_list {{ pos: 2 }} pos_list {{ pos: 5 }} }} s13956 {{ deco_pos {{ pos: 1 deco {{ id: 1 "
                    "bid: {} pos: 1 stage: 1 init_stage: 1 }} }} }}"
                    "s13956 {{ deco_pos {{ pos: 2 }} }} s13959 {{ deco_list {{ id: 3 bid: 61101 pos: 1 stage: 1 }} deco_list {{ id: 4 bid: "
                    "61401 pos: 1 stage: 1 }}"
                    "deco_list {{ id: 6 bid: 62102 pos: 2 stage: 2 }} deco_list {{ id: 5 bid: 62101 pos: 2 stage: 1 }} deco_list {{ id: 2 "
                    "bid: 62101 pos: 2 stage: 1 }} }}",
            kSeal));
    open(kBag, Tag{2});
    EXPECT_EQ(text("Text_KePeiJieShu"), "一阶");
    EXPECT_THAT(kindsShown(6), ElementsAre(61401, 62102, 62101, 62101, 61101, 0));  // better than the worn one, for an empty place, worse
    // First whether the cell has a visible sign of being better, then whether it is marked. An
    // icon without a "Better" child counts the same as one whose child is hidden.
    const auto marks = [this](size_t at) {
        const Node* better = cell(at, 5).child<ItemIcon>("ButtonFrame")->child("Better");
        return std::pair(better && better->isVisible(), cell(at, 5).find("XuanZhong")->isVisible());
    };
    EXPECT_EQ(marks(0), std::pair(true, false));
    // 62102 belongs to the empty place 2 as well, but its stage is 2 while active_stage is 1, so
    // the mark goes to the 62101 behind it.
    EXPECT_EQ(marks(1), std::pair(false, false));  // a stage too high
    EXPECT_EQ(marks(2), std::pair(false, true));
    // 61101 is for place 1, where something better is worn: neither sign.
    EXPECT_EQ(marks(4), std::pair(false, false));

    // Row 0 leaves the ornaments of place 1 alone, so 62102 and both 62101 go. The choice of
    // quality below works on top of this one: of 61401 and 61101 just the latter remains.
    choose("Button_BuWei", "ListView_BuWei", 0);
    EXPECT_THAT(kindsShown(3), ElementsAre(61401, 61101, 0));
    choose("Button_PinZhi", "ListView_PinZhi", 2);  // blue
    EXPECT_THAT(kindsShown(2), ElementsAre(61101, 0));
    // Id 3 is the 61101 still on show; 99 was never in the bag and has to be passed over without
    // harm to the rest.
    push("s13958 { id_list: 3 id_list: 99 }");
    run(0.2);
    EXPECT_THAT(kindsShown(2), ElementsAre(0, 0));
}

TEST_F(Ornaments, AreWornAndTakenOffAndCountIntoPower) {
    open(kBag, Tag{2});
    // power() is read before gain(), since declarators are evaluated from left to right. The
    // equality after taking the ornament off thus also shows that one merely held adds nothing.
    const int64_t before = power(), id = gain(65301);
    ASSERT_FALSE(worn(5));
    ornaments().c13951(id);
    run(0.5);
    ASSERT_TRUE(worn(5));
    EXPECT_EQ(worn(5)->id, id);
    // Wearing moves the ornament: it is in the place or in bagList, not in both, and it keeps its
    // id on the way there and back.
    EXPECT_FALSE(ornaments().bagList.contains(id));
    EXPECT_GT(power(), before);
    EXPECT_TRUE(shown("Image_BuWei5").child<ItemIcon>("ButtonFrame"));
    ornaments().c13952(5);
    run(0.5);
    EXPECT_FALSE(worn(5));
    EXPECT_TRUE(ornaments().bagList.contains(id));
    EXPECT_EQ(power(), before);
    EXPECT_FALSE(shown("Image_BuWei5").child<ItemIcon>("ButtonFrame"));

    const int64_t high = gain(65304);  // until the palace's fourth floor is open
    ornaments().c13951(high);
    run(0.5);
    EXPECT_EQ(toast(), "阶数过高，尚不能佩戴");
    EXPECT_FALSE(worn(5));
    // Set on the practice side between two equal requests. The refused one must have left the
    // ornament in the bag under its id, or the second could not succeed.
    Dungeons::keepGrade(player(), 26020, 1);
    ornaments().c13951(high);
    run(0.5);
    EXPECT_TRUE(worn(5));
    EXPECT_EQ(text("Text_KePeiJieShu"), "四阶");
}

TEST_F(Ornaments, StrengtheningRunsUntilItIsRefusedAndStaysWithThePlace) {
    // Place 2 has to be filled from the start, as worn() returns a pointer that is followed here
    // without a check.
    open(kStrengthen, Tag{}, *worn(2));
    EXPECT_EQ(text("Test_DengJi1"), "2");
    tap("Button_QiangHua");
    run(0.5);
    EXPECT_EQ(ornaments().posList.at(2).exp, 40);
    tap("Button_ZiDong");
    // The run asks again after each success, and 20 seconds are enough for it to get from level 2
    // to 5, the top of stage 1, where the refusal ends it.
    run(20);
    EXPECT_TRUE(isShown("Panel_2"));  // at the top of its stage
    EXPECT_EQ(worn(2)->strengthen_level, 5);
    EXPECT_EQ(toast(), "已达当前阶数的强化上限");
    // At the top the bar has no next level to count towards, so it shows the surplus of the place
    // against itself, as a full bar.
    const int64_t kept = ornaments().getExccedExp(*worn(2));
    EXPECT_EQ(shown<ProgressBar>("LoadingBar").caption().text(), fmt::format("{}/{}", kept, kept));
    // Void origin pays for strengthening. If the run went on trying after the refusal, five more
    // seconds would show in the amount.
    const int64_t left = origin();
    run(5);
    EXPECT_EQ(origin(), left);

    ornaments().c13951(gain(62301));  // the next one there has it, too; a plain one not
    run(0.5);
    EXPECT_EQ(worn(2)->strengthen_level, 5);
    ornaments().c13951(gain(62101));
    run(0.5);
    // The level belongs to the place, not to the ornament. 62301 takes over the 5; 62101 can't be
    // strengthened and shows 0, yet posList keeps the 5 for whatever is worn there next.
    EXPECT_EQ(std::pair(worn(2)->strengthen_level, ornaments().posList.at(2).lev), std::pair(0, 5));
    EXPECT_TRUE(isShown("Text_PuTong"));
    EXPECT_FALSE(isShown("Button_QiangHua"));
}

TEST_F(Ornaments, EachWindowHearsItsOwnAnswers) {
    open(kStrengthen, Tag{}, *worn(2));
    // Three requests get no answer from the practice side, so that the test can give the answers
    // itself, one at a time: one for the run, one for the stage-up and one for the run's next
    // step.
    for (int i = 0; i < 3; ++i) practice.answerOnce("c13953", "");
    tap("Button_ZiDong");  // a run,
    run(0.1);
    open(kStageUp, Tag{}, *worn(1));
    // Both windows have a Button_ZiDong, so the upper one is addressed through its own layer and
    // not by name in the whole scene.
    UIer& above = *UIManager::getRunningUILayer("bagnew.DecorationStageUp");
    above.getControl("Button_ZiDong").tap();  // and a stage-up meanwhile
    run(0.1);
    // Takes out what was asked so far; the count at the end then covers just what follows the
    // answers.
    requests<msg::c13953>();
    const auto shines = [&above] { return !above.getControl("Panel_Effect").children().empty(); };
    // The answer names neither place nor type, so it can be matched by the order of the requests
    // alone. The first belongs to the run below and must not light the effect of the stage-up; the
    // second does.
    push("s13953 { code: 1 }");
    EXPECT_FALSE(shines());
    push("s13953 { code: 1 }");
    EXPECT_TRUE(shines());
    run(1);
    // Two answers arrived but one was the run's. A second request here would mean that it had
    // taken the stage-up's answer for its own.
    EXPECT_EQ(requests<msg::c13953>().size(), 1) << "the run goes on once";
}

TEST_F(Ornaments, AStageUpLeadsBackToStrengthening) {
    record().addAsset(kVoidOrigin, 100000);
    run(0.5);
    open(kStrengthen, Tag{}, *worn(1));  // ready for its next stage
    tap("Button_ShengJie");
    run(0.5);
    requests<msg::c13953>();
    UIer& above = *UIManager::getRunningUILayer("bagnew.DecorationStageUp");
    // No run() between the taps, so the second comes while the first request is still waiting for
    // its answer and must not send another.
    for (int i = 0; i < 2; ++i) above.getControl("Button_ZiDong").tap();  // twice: once
    run(3);
    const auto asked = requests<msg::c13953>();
    ASSERT_EQ(asked.size(), 1);
    EXPECT_EQ(std::pair(asked[0].pos(), asked[0].type()), std::pair(1, 1));
    EXPECT_EQ(worn(1)->bid, 61302);
    // A stage-up from stage 1 costs 10 crystals: 40 at the start less 10 leaves 30.
    EXPECT_EQ(RoleBagController::getInstance().getBagItemNumByBid(kCrystal), 30);
    // Each stage adds 5 levels, so stage 2 ends at 10 while the place stands at 5. The window
    // therefore offers strengthening before a further stage-up, and the one below takes over the
    // new target of 10.
    EXPECT_TRUE(isShown("Column_QiangHua"));  // first to level 10
    above.getControl("Button_QiangHua").tap();
    run(0.5);
    EXPECT_TRUE(isShown("Panel_1"));  // back in the window below
    EXPECT_EQ(text("FNT_MuBiao_DengJi"), "10");
}

TEST_F(Ornaments, AWindowActsOnItsOwnPlaceAlone) {
    open(kStageUp, Tag{}, *worn(1));
    const std::string name = text("Text_Ming");
    // News of place 4 while the window shows place 1. If it took whatever place the message names,
    // the name would change.
    push("s13956 { deco_pos { pos: 4 lev: 5 deco { id: 77 bid: 64301 pos: 4 stage: 1 init_stage: 1 strengthen_level: 5 } } }");
    EXPECT_EQ(text("Text_Ming"), name);
    // Fetched while it is on show and kept, so that it can still be tapped after place 1 has been
    // emptied. Such a late tap must send nothing.
    Node& button = shown("Button_ZiDong");
    push("s13956 { deco_pos { pos: 1 lev: 5 } }");
    EXPECT_TRUE(isShown("Text_Kong"));
    EXPECT_FALSE(isShown("Panel_Zuo"));
    button.tap();
    run(0.5);
    EXPECT_TRUE(requests<msg::c13953>().empty());

    // Nothing worn at all: only a hint where they come from.
    for (int pos = 1; pos <= 6; ++pos) push(fmt::format("s13956 {{ deco_pos {{ pos: {} }} }}", pos));
    // Opened without an ornament, the window has to look for one itself, and with all six places
    // empty it finds none.
    open(kStrengthen);
    EXPECT_TRUE(isShown("Text_ShuoMing"));
    EXPECT_FALSE(isShown("Panel_You"));
}

TEST_F(Ornaments, AStageUpIsKnownAfterALostConnection) {
    open(kStageUp);  // finds the one that is ready by itself
    // The answer to the tap is lost on the way, so the new stage has to be learned from what comes
    // after the connection is back.
    loseAnswer(*this, [&] { tap("Button_ZiDong"); });
    EXPECT_EQ(worn(1)->stage, 2);
    EXPECT_FALSE(isShown("Button_ZiDong"));
}

TEST_F(Ornaments, WhatIsGoneAfterALostConnectionIsNotOffered) {
    open(kResolve);
    // Same loss, but here the selection has to follow: it still held ornaments that no longer
    // exist, so the sum must fall to 0 and the amount held must match the practice side's.
    loseAnswer(*this, [&] { tap("Button_FenJie"); });
    EXPECT_EQ(text("Text_XinZeng"), "+0");
    EXPECT_EQ(text("Text_YiYou"), std::to_string(record().asset(kVoidOrigin)));
    EXPECT_TRUE(isShown("Text_Wu"));
}

TEST_F(Ornaments, WhatWasSelectedAtTheTapIsResolved) {
    const int64_t good = gain(kSeal);
    open(kResolve);
    // Asked anew at each call, because the bag changes during the test. Whatever is needed from
    // before a change has to be stored, as held and selected are.
    const auto offered = [this] { return ornaments().getResolveList(1, 9); };
    int64_t exp = 0, gold = 0;
    for (const BagItem* item : offered()) {
        // Counted double because the box for double resolving is ticked below; the gold is the
        // price of that. The sum runs over everything offered, since all of it is selected when
        // the window opens.
        exp += 2 * DecorationConfig::getDataByBid(item->bid)["resolve_exp"].toInt64();
        gold += DecorationConfig::getDataByBid(item->bid)["resolve_double_cost"].toInt64();
    }
    const size_t held = ornaments().bagList.size();
    shown<CheckBox>("CheckBox_ShuangBei").tap();
    run(0.1);
    EXPECT_EQ(text("Text_XinZeng"), fmt::format("+{}", exp));
    EXPECT_EQ(text("Text_JiaGe"), std::to_string(gold));
    cell(0, 8).tap();  // one of them stays
    run(0.1);
    EXPECT_FALSE(cell(0, 8).find("XuanZhong")->isVisible());
    const int64_t before = origin(), money = record().asset(2);
    // offered() knows nothing of the selection and still has the ornament that was just
    // deselected, hence one less.
    const size_t selected = offered().size() - 1;
    tap("Button_FenJie");
    EXPECT_THAT(asked(), HasSubstr("双倍分解"));
    gain(kBlueSeal);  // the bag comes anew, and selects anew
    tap("ButtonYes");
    run(0.5);
    const auto sent = requests<msg::c13954>();
    ASSERT_EQ(sent.size(), 1);
    // Type 2 asks for double resolving. The count is that of the tap on the button: neither the
    // deselected ornament nor the seal that came while the question was open may be in it.
    EXPECT_EQ(std::pair(sent[0].type(), static_cast<size_t>(sent[0].id_list_size())), std::pair(2, selected));
    EXPECT_FALSE(isShown("Button_FenJie"));
    // One more for the blue seal gained meanwhile, less those resolved.
    EXPECT_EQ(ornaments().bagList.size(), held + 1 - selected);
    EXPECT_GT(origin(), before);
    EXPECT_LT(record().asset(2), money);
    EXPECT_TRUE(ornaments().bagList.contains(good));

    // Good ones are asked about, and what has left the bag meanwhile goes out of the selection.
    open(kResolve);
    choose("Button_PinZhi", "ListView_PinZhi", 1);  // orange
    // Taken from the client alone, after the choice of orange has put it into the selection. The
    // request must leave it out.
    push(fmt::format("s13958 {{ id_list: {} }}", good));
    tap("Button_FenJie");
    EXPECT_THAT(asked(), HasSubstr("橙色或更高"));
    tap("ButtonYes");
    run(0.2);
    const auto more = requests<msg::c13954>();
    ASSERT_EQ(more.size(), 1);
    EXPECT_EQ(std::ranges::count(more[0].id_list(), good), 0);
}

TEST_F(Ornaments, ARaisedOneComesBackAsItWas) {
    ornaments().c13953(1, DecorationController::StageUp);
    run(0.5);
    ASSERT_EQ(worn(1)->stage, 2);
    const int64_t id = worn(1)->id;
    // Read after the stage-up, so these are the raised ids; at the end they are compared with
    // those of the ornament given back.
    const std::vector<int> legends = worn(1)->chuanqi_ids;
    ornaments().c13952(1);
    run(0.5);
    ornaments().resolveDecoration(ornaments().bagList.at(id));
    EXPECT_THAT(asked(), HasSubstr("一阶·练气印玺*1，太虚晶*10"));
    tap("ButtonYes");
    run(0.5);
    // The 10 crystals of the stage-up are back on top of the 30 that were left. The ornament
    // returns too, under the same id but as the kind it was before.
    EXPECT_EQ(RoleBagController::getInstance().getBagItemNumByBid(kCrystal), 40);
    const BagItem& back = ornaments().bagList.at(id);
    EXPECT_EQ(back.bid, kSeal);
    ASSERT_EQ(back.chuanqi_ids.size(), legends.size());
    EXPECT_EQ(back.chuanqi_ids.front(), legends.front() - 1);  // of the same series
}

TEST_F(Ornaments, HaveABagOfTheirOwnThatBoxesAndTheMarketUse) {
    EXPECT_EQ(RoleBagController::getInstance().getBagItemNumByBid(kSeal), 0);
    const size_t held = ornaments().bagList.size();
    RoleBagController::getInstance().c10510("bag", RoleBagController::getInstance().getBagItemByBid(kBox)->id, 3);
    run(1);
    EXPECT_EQ(ornaments().bagList.size(), held + 3);
    EXPECT_TRUE(isShown("Panel_FuWenJieJing"));

    Dungeons::reward(player(), 26010, 1);  // the second floor of the palace
    run(0.5);
    // The entry with the highest id, which is the newest one.
    EXPECT_EQ(ornaments().bagList.rbegin()->second.stage, 2);

    const int64_t id = gain(kSeal);
    const std::vector<int> legends = ornaments().bagList.at(id).chuanqi_ids;
    MarketController::getInstance().c11522(id, 1, 500, false, true);
    run(0.5);
    EXPECT_FALSE(ornaments().bagList.contains(id));
    const auto goods = std::ranges::find_if(
        MarketController::getInstance().myGoldList, [](const auto& one) { return one.second.bid == kSeal; });
    // goods is followed right below, so the test has to stop here if nothing is on sale. Its key,
    // and not the ornament's id, is what takes it off the market.
    ASSERT_NE(goods, MarketController::getInstance().myGoldList.end());
    MarketController::getInstance().c11523(goods->first);
    run(0.5);
    EXPECT_TRUE(std::ranges::any_of(
        ornaments().bagList, [&](const auto& one) { return one.second.bid == kSeal && one.second.chuanqi_ids == legends; }));

    const int mails = player().state<msg::KeptMails>().list_size();
    // As many as the bag holds at most, while it already holds some: a part can't fit and has to
    // go out by mail.
    record().gain({itemOf(kSeal, DecorationConfig::getOptsByKey("max_num").toInt())});
    EXPECT_GT(player().state<msg::KeptMails>().list_size(), mails) << "what finds no room waits there";
}

TEST_F(Ornaments, RedPointsTellWhatCanBeDone) {
    EXPECT_TRUE(ornaments().curRedStage) << "from the start";
    // worn and held are the inner text of a message, for place 1 and for the bag; the four flags
    // are what redPointInfo shall say. The pairs of rows mark the limits: 20 void origin pay for a
    // strengthening and 19 do not, and level 5 of stage 1 turns strengthening into a stage-up,
    // while level 45 of stage 9 leaves neither.
    const struct {
        const char *what, *worn, *held;
        int64_t origin;
        bool wear, strengthen, stageUp, resolve;
    } cases[] = {
        {"nothing", "", "", 5000, false, false, false, false},
        {"an empty place", "", "id: 9 bid: 65301 pos: 5 stage: 1 init_stage: 1", 0, true, false, false, false},
        {"a stage too high", "", "id: 9 bid: 65305 pos: 5 stage: 5 init_stage: 5", 0, false, false, false, false},
        {"as good as the worn one", "id: 1 bid: 61101 pos: 1 stage: 1", "id: 9 bid: 61101 pos: 1 stage: 1 init_stage: 1", 5000, false,
            false, false, true},
        {"just enough", "id: 1 bid: 61301 pos: 1 stage: 1", "", 20, false, true, false, false},
        {"too little", "id: 1 bid: 61301 pos: 1 stage: 1", "", 19, false, false, false, false},
        {"at the top of its stage", "id: 1 bid: 61301 pos: 1 stage: 1 strengthen_level: 5", "", 5000, false, false, true, false},
        {"at the last stage", "id: 1 bid: 61309 pos: 1 stage: 9 strengthen_level: 45", "", 5000, false, false, false, false},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        // A plain assignment tells nobody, so it comes before the messages, whose arrival brings
        // the red points up to date.
        RoleController::getInstance().roleAssetsVo.void_origin = c.origin;
        // The other places are emptied, so that place 1 and the bag alone decide.
        for (int pos = 2; pos <= 6; ++pos) push(fmt::format("s13956 {{ deco_pos {{ pos: {} }} }}", pos));
        // An empty worn gives "deco { }", which counts as nothing worn. An empty held has to drop
        // deco_list altogether, or the bag would get an entry without a kind.
        push(fmt::format("s13950 {{ active_stage: 2 }} s13956 {{ deco_pos {{ pos: 1 deco {{ {} }} }} }} s13959 {{ {} }}", c.worn,
            *c.held ? fmt::format("deco_list {{ {} }}", c.held) : ""));
        const auto& due = ornaments().redPointInfo;
        EXPECT_THAT(
            (std::vector{due.wear, due.strengthen, due.stageUp, due.resolve}), ElementsAre(c.wear, c.strengthen, c.stageUp, c.resolve));
        EXPECT_EQ(ornaments().curRedStage, c.wear || c.strengthen || c.stageUp || c.resolve);
    }
    push("s13956 { deco_pos { pos: 1 lev: 7 exp: 30 deco { id: 1 bid: 61301 pos: 1 stage: 1 strengthen_level: 5 } } }");
    // The ornament stops at level 5 while the place is at 7: 400 for the step to 6, 460 for the
    // step to 7 and the 30 already gathered make 890.
    EXPECT_EQ(ornaments().getExccedExp(*worn(1)), 400 + 460 + 30);  // what the place has beyond its stage
}

TEST_F(Ornaments, AnUnknownKindHasAStandInAndOneLine) {
    open(kBag, Tag{2});
    // 69999 is in no table. It must still take its cell, and drawing it a second time must not
    // write a second line to the log.
    push("s13959 { deco_list { id: 9 bid: 69999 pos: 1 stage: 1 } }");
    run(0.5);
    push("s13956 { deco_pos { pos: 3 } }");  // drawn again
    run(0.5);
    EXPECT_THAT(kindsShown(2), ElementsAre(69999, 0));
    EXPECT_EQ(logged("69999"), 1);
}
