// What the player sees and does while a run through a dungeon goes on.
#include <gmock/gmock.h>

#include "core/config/GameConfig.h"
#include "core/pop/SysDialogNewBox.h"
#include "ctrl/world/DungController.h"
#include "engine/base/Format.h"
#include "tests/Game.h"

using namespace GameConfig;
using testing::ElementsAre, testing::HasSubstr, testing::IsEmpty, testing::UnorderedElementsAre;

namespace {

// The fixture plays both sides of a run: it enters the game first, then the tests push the
// server's messages as text, tap the controls and read back what the client asked for.
struct RunScreens : testing::Test, Game {
    RunScreens() { enter(120); }
    UIer& show(std::string_view module, const Args& args = {}) {
        // The cast is unchecked and relies on addTipLayer handing back the very layer that was
        // just created.
        return static_cast<UIer&>(*UIManager::addTipLayer(UIer::create(module, args)));
    }
    // "type arg arg2" of the shrine's requests since the last call.
    std::vector<std::string> acts() {
        // The game has to run first, so that what the last tap caused has gone out before it is
        // counted.
        run();
        std::vector<std::string> all;
        for (const auto& act : requests<msg::c11165>()) all.push_back(fmt::format("{} {} {}", act.type(), act.arg(), act.arg2()));
        return all;
    }
    std::vector<int> inspirations() {
        run();
        std::vector<int> kinds;
        for (const auto& bought : requests<msg::c11152>()) kinds.push_back(bought.type());
        return kinds;
    }
    // The argument is pasted in as further fields of the same message, so it must be valid message
    // text by itself, or empty.
    void carry(const std::string& buffs) { push("s10208 { base { lev: 120 } info { hp: 9 hp_max: 9 } " + buffs + " }"); }
};

}  // namespace

TEST_F(RunScreens, ChestCountsWhatDrops) {
    push("s11102 { dung_bid: 21100 }");
    show("dungeon.DungeonDropBtn");
    for (const char* shrines : {"Button_kaishi", "Button_shengyu", "Button_zhaohuan"}) EXPECT_FALSE(isShown(shrines)) << shrines;
    EXPECT_EQ(text("Text_num"), "x0");
    tap("Button_baoxiang");
    EXPECT_TRUE(isShown("Text_Wu"));
    // The number on the button is the sum of the pieces, 3 + 2 = 5, while the list has one row for
    // each kind, hence 2.
    push("s11160 { list { item_bid: 20001 num: 3 } list { item_bid: 23050 num: 2 } }");
    EXPECT_EQ(text("Text_num"), "x5");
    EXPECT_EQ(shown<ListView>("List_DiaoLuo").items().size(), 2u);
    tap("alertBackground");
    EXPECT_FALSE(isShown("List_DiaoLuo"));
}

TEST_F(RunScreens, ShrineIsCommanded) {
    push("s11102 { dung_bid: 20200 }");
    show("dungeon.DungeonDropBtn");
    // With towers still standing the start button asks before it sends, and the question names
    // their number. Until the player says yes, no request may go out.
    push("s11164 { tower_num: 3 next_sec: 5 }");
    EXPECT_EQ(text("Text_time"), "00:00:05");
    tap("Button_kaishi");
    EXPECT_THAT(asked(), HasSubstr("3座"));
    EXPECT_THAT(acts(), IsEmpty());
    tap("ButtonYes");
    EXPECT_THAT(acts(), ElementsAre("2 0 0"));

    // The first countdown would end after 3 seconds, but after one of them a new one of 9 begins.
    // Five seconds later the old one would be over and the new one still has 4 to go, so the
    // button must still be there. The next 5 seconds end it.
    push("s11164 { tower_num: 0 next_sec: 3 }");
    run(1);
    push("s11164 { tower_num: 0 next_sec: 9 }");
    run(5);
    tap("Button_kaishi");  // the newest countdown counts
    EXPECT_THAT(acts(), ElementsAre("2 0 0")) << "without a question";
    run(5);
    EXPECT_FALSE(isShown("Button_kaishi"));

    tap("Button_zhaohuan");
    EXPECT_THAT(asked(), HasSubstr("召唤"));
    tap("ButtonYes");
    EXPECT_THAT(acts(), ElementsAre("1 0 0"));
    // From here on this question is skipped, so a tap sends at once, unless a former summons may
    // still be unanswered. Five seconds without an answer lift that lock, and then three quick
    // taps still make one request.
    SysDialogNewBox::setQuickTips(48401);
    tap("Button_zhaohuan");
    EXPECT_THAT(acts(), IsEmpty()) << "it may still be under way";
    run(5);
    for (int taps = 0; taps < 3; ++taps) tap("Button_zhaohuan");
    EXPECT_THAT(acts(), ElementsAre("1 1 0"));
    // The answer is recognised by what was paid: a message that an asset has shrunk opens the way
    // for the next summons well before the 5 seconds are over.
    push("s10204 { asset_list { key: 2 val: 1 diff: -50 } }");
    run(0.5);
    tap("Button_zhaohuan");
    EXPECT_THAT(acts(), ElementsAre("1 1 0")) << "the former one is paid";

    // The argument of the window comes back as arg2 of the request, and arg is the tower in the
    // tapped row, here the second one.
    show("dungeon.DungeonShrineTowerList", Args(77));
    shown<ListView>("List_Ta").item(1)->tap();
    EXPECT_THAT(acts(), ElementsAre("3 47002 77"));
    EXPECT_FALSE(isShown("List_Ta"));
}

TEST_F(RunScreens, InspirationIsProposedForGoldWhenCopperBuysNoMore) {
    // Two stacks of the buff make 20%, thus 10% for one. The count of 3 in the window comes from
    // cost_cnt, not from the 4 purchases in the list.
    push("s11102 { dung_bid: 20000 cost_cnt: 3 } s11153 { list { type: 0 num: 4 } }");
    carry("buffs { bid: 105060 multiple: 2 }");
    show("dungeon.DungeonExpBuff");
    EXPECT_EQ(text("Text_ShangHai"), "+20%");
    tap("Button_GuWu");
    EXPECT_EQ(text("Text_fenzi"), "20%");
    EXPECT_EQ(text("Text_CiShu1"), "6000/次");
    EXPECT_EQ(text("Text_CiShu2"), "15/次");
    EXPECT_EQ(text("Text_HeBingCiShu"), "3");
    tap("CheckBox_JinBi");  // stays selected
    tap("Button_QueDing");
    EXPECT_THAT(inspirations(), ElementsAre(0));
    // The confirmed purchase comes on top of the 4 already listed, and now the window moves the
    // choice to type 1 by itself. This is only a proposal: the player can go back to type 0, and
    // the request is sent all the same.
    push("s11152 { code: 1 type: 0 }");
    tap("Button_QueDing");
    EXPECT_THAT(inspirations(), ElementsAre(1));
    tap("CheckBox_JinBi");
    tap("Button_QueDing");
    EXPECT_THAT(inspirations(), ElementsAre(0)) << "the server judges";
}

TEST_F(RunScreens, TempleRefusesTheEleventhInspiration) {
    push("s11102 { dung_bid: 21300 cost_cnt: 1 }");
    // Both buffs are carried, but here the window counts only 105061: 9 stacks show as 90, and the
    // 5 of the other buff add nothing.
    carry("buffs { bid: 105061 multiple: 9 } buffs { bid: 105060 multiple: 5 }");
    UIManager::loadUILayer(570);
    EXPECT_EQ(text("Text_fenzi"), "90");
    tap("Button_QueDing");
    EXPECT_THAT(inspirations(), ElementsAre(1));
    // With 10 stacks the limit is reached. The client refuses by itself: a toast appears and no
    // request leaves.
    carry("buffs { bid: 105061 multiple: 10 }");
    EXPECT_EQ(text("Text_fenzi"), "100");
    tap("Button_QueDing");
    EXPECT_THAT(inspirations(), IsEmpty());
    EXPECT_EQ(toast(), "鼓舞已达上限");
}

TEST_F(RunScreens, WarningLetsTheWeakGoOn) {
    // The call alone sends nothing, because the warning with the recommended strength comes in
    // between. The request goes out once the player insists, and the window closes with it.
    DungController::getInstance().c11100(21005);
    run();
    EXPECT_EQ(text("Text_TuiJian"), "273030");
    EXPECT_THAT(requests<msg::c11100>(), IsEmpty());
    tap("Button_TiaoZhan");
    EXPECT_EQ(requests<msg::c11100>().size(), 1u);
    EXPECT_FALSE(isShown("Button_TiaoZhan"));
}

TEST_F(RunScreens, RewardIsChosenBetweenFloors) {
    push(
        fmt::format("s11102 {{ dung_bid: 20050 }} s11104 {{ dung_bid: 20050 floor: 1 next_time: {} drop {{ item_bid: 22616 num: 1 }} asset "
                    "{{ type: 1 num: 500 }} }} "
                    "s11166 {{ items {{ item_bid: 22616 num: 1 }} items {{ item_bid: 22617 num: 1 }} }}",
            practice.time() + 5));
    EXPECT_EQ(shown<ListView>("List_JiangLi").items().size(), 2u);
    // Row 1 is the second item, 22617, and the request must name that one and not the first.
    shown<ListView>("ListView_Item").item(1)->find("Slot_Item")->children()[0]->tap();
    tap("Button_XuanZe");
    const auto chosen = requests<msg::c11166>();
    ASSERT_EQ(chosen.size(), 1u);
    EXPECT_EQ(chosen[0].item_bid(), 22617);
    // After the choice the empty message takes the selection away, but the floor's title stays
    // until next_time, 5 seconds from the start, has passed.
    push("s11166 { choose: 22617 items { item_bid: 22617 num: 1 } } s11166 {}");
    EXPECT_FALSE(isShown("Button_XuanZe"));
    EXPECT_EQ(text("Text_Ceng"), "幻境第一层");
    run(6);
    EXPECT_FALSE(isShown("Text_Ceng"));
}

TEST_F(RunScreens, HintsComeAndGo) {
    push("s11109 { msg: '妖王现身' }");
    EXPECT_EQ(text("Text_TiShi"), "妖王现身");
    push("s11109 { msg: '妖王狂暴' }");
    EXPECT_EQ(text("Text_TiShi"), "妖王狂暴");
    push("s11109 {}");
    EXPECT_FALSE(isShown("Text_TiShi"));

    // The run begins in 2 seconds, so its goal must not be told yet. After 3 seconds it stands
    // there, and 8 seconds later it has gone by itself.
    push(fmt::format("s11102 {{ dung_bid: 21000 start_time: {} end_time: {} }}", practice.time() + 2, practice.time() + 60));
    EXPECT_FALSE(isShown("Text_TiShi"));
    run(3);
    EXPECT_EQ(text("Text_TiShi"), "通关越快，评级越高！");
    run(8);
    EXPECT_FALSE(isShown("Text_TiShi"));

    // A run that has started already begins again with its map, and still has one goal to tell.
    push("s11102 { dung_bid: 21000 } s10300 { bid: 30550 x: 40 y: 40 }");
    run(1);
    // Taking one hint away by hand shows whether a second one was hidden under it, which isShown
    // alone could not tell.
    shown("Text_TiShi").removeFromParent();
    EXPECT_FALSE(isShown("Text_TiShi"));
}

TEST_F(RunScreens, GoalsStandAtOnceHoweverFastTheServerIs) {
    // All three messages come in one go, before the screen had time to open. The first val picks
    // the wave and the second is the count, 3; the 5 it is measured against is not in the message.
    push("s10300 { bid: 30550 x: 40 y: 40 } s11102 { dung_bid: 21400 } s11158 { list { line: 2 val: 1 val: 3 } }");
    run(1);
    EXPECT_EQ(text("Text_Hang2"), "第一波 书页精魄 3/5");
}

TEST_F(RunScreens, NothingThatIsAskedInARunOutlastsIt) {
    push("s11102 { dung_bid: 20200 }");
    show("dungeon.DungeonDropBtn");
    // A run can end in two ways, by its result or by the player's leaving, and both must close
    // whatever is open.
    for (const char* end : {"s11103 { dung_bid: 20200 is_pass: 1 }", "s11101 { code: 1 }"}) {
        push("s11164 { tower_num: 3 next_sec: 5 }");
        // Checks that the window is there, ends the run, checks that it is gone, and begins a new
        // run, so that the next window again has one to belong to.
        const auto finish = [&](const char* gone) {
            EXPECT_TRUE(isShown(gone));
            push(end);
            EXPECT_FALSE(isShown(gone)) << gone << " after " << end;
            push("s11102 { dung_bid: 20200 }");
        };
        push("s11107 { dung_type: 40 start_floor: 3 max_floor: 12 }");
        EXPECT_THAT(asked(), HasSubstr("太行山第3层"));
        finish("ButtonOnlyYes");
        for (const char* button : {"Button_kaishi", "Button_zhaohuan"}) tap(button), finish("ButtonYes");
        show("dungeon.DungeonShrineTowerList", Args(77));
        finish("List_Ta");
        show("dungeon.DungeonExpInspire");
        finish("Button_QueDing");
    }
}

TEST_F(RunScreens, QuestionHasItsBoxBesideTheWordsBeforePicturesAreThere) {
    // While pictures load in the background they have no size to lay out by, so the row must get
    // its width from elsewhere. The switch is static and is set back at once, before other screens
    // need their pictures.
    Stage::setLoadsInBackground(true);
    SysDialogNewBox::show({.msgId = 48401});
    Stage::setLoadsInBackground(false);
    const Node &box = shown("CheckBoxTips"), &row = *box.parent();
    EXPECT_GE(row.size().width, box.size().width + row.children()[1]->size().width + 10);
    EXPECT_GT(box.size().width, 20);
}

// --- The grade of the fight

namespace {

// Adds a listener for the timer's state to the run tests. It is registered before the panel is
// shown, so that no change the panel causes is missed.
struct ScoreCard : RunScreens {
    ScoreCard() {
        EventManager::on(*this, EVENT_MAINUI_DUNGTIMER_STATE, [this](const bool& shown) { isTimerShown = shown; });
        show("main.MainDungeonPanel");
    }
    void begin(int bid) { push(fmt::format("s11102 {{ dung_bid: {} }}", bid)); }
    // Seconds count from the practice server's present time, so a negative number means that the
    // limit is already over. Type 1 lets the card fly in, type 0 puts it in place at once.
    void judge(int bid, int wave, int score, int seconds, int type) {
        push(fmt::format(
            "s11155 {{ dung_bid: {} floor: 1 wave: {} score: {} sec: {} type: {} }}", bid, wave, score, practice.time() + seconds, type));
    }
    // What the cards say, the hindmost first.
    static std::vector<std::string> cards() {
        std::vector<std::string> texts;
        // The cards have no list of their own here: the way leads from a known panel two levels up
        // to the node that holds them. Without a card the result is empty.
        if (const Node* place = Stage::scene()->find("Panel_dingwei2"))
            for (const auto& card : place->parent()->parent()->children())
                if (const auto* text = card->child<RichText>("Text_Markup")) texts.push_back(std::string(trimText(text->plainText())));
        return texts;
    }
    bool isTimerShown = true;
};

}  // namespace

TEST_F(ScoreCard, FliesInAndStaysUntilTheRunIsLeft) {
    begin(21000);
    judge(21000, 1, 1, 30, 1);
    EXPECT_THAT(cards(), ElementsAre("全力以赴，夺取S级！"));
    EXPECT_FALSE(isTimerShown);
    // The flight takes between 3.2 and 3.6 seconds, and the timer is hidden until it ends. Of the
    // 30 seconds 26.4 are left then, shown rounded up as 00:27.
    run(3.2);
    EXPECT_FALSE(isTimerShown);
    run(0.4);
    EXPECT_TRUE(isTimerShown);
    EXPECT_THAT(cards(), ElementsAre("在时限内击败本波妖魔，可得S级评价"));
    EXPECT_EQ(text("Text_time"), "00:27");

    judge(21000, 1, 2, 20, 0);  // the next grade
    EXPECT_THAT(cards(), ElementsAre("在时限内击败本波妖魔，可得A级评价"));
    EXPECT_TRUE(isTimerShown);
    judge(21000, 2, 1, 20, 1);  // the next wave: the card that stands says it, too
    EXPECT_THAT(cards(), UnorderedElementsAre("全力以赴，夺取S级！", "在时限内击败本波妖魔，可得S级评价"));
    run(4);
    EXPECT_THAT(cards(), ElementsAre("在时限内击败本波妖魔，可得S级评价"));
    judge(21000, 2, 5, -1, 0);
    EXPECT_THAT(cards(), ElementsAre("时限已过，本波评价为D级"));
    judge(21000, 2, 3, -1, 0);  // the table has no word for it
    judge(21000, 9, 1, 20, 1);  // nor for this wave
    EXPECT_THAT(cards(), ElementsAre("时限已过，本波评价为D级"));
    for (const char* next : {"s11102 { dung_bid: 21000 }", "s11101 { code: 1 }"}) {  // the team's next run, or none
        // The grade counts even though the card had no words for it: score 3 comes back as B in
        // the final verdict.
        judge(21000, 2, 3, -1, 0);
        push("s11103 { dung_bid: 21000 is_pass: 1 }");
        EXPECT_THAT(cards(), ElementsAre("战斗结束，最终评价：B级"));
        push(next);
        EXPECT_THAT(cards(), IsEmpty()) << next;
    }
}

TEST_F(ScoreCard, StandsAtOnceForAFightThatIsOn) {
    begin(21300);
    judge(21300, 1, 1, 30, 0);
    EXPECT_TRUE(isTimerShown);
    EXPECT_EQ(cards().size(), 1u);
    EXPECT_FALSE(isShown("Image_pingjia")) << "the temple has no grades";
    // The run is longer than the 30 seconds given, and the clock must stop at zero instead of
    // going below it.
    run(40);
    EXPECT_EQ(text("Text_time"), "00:00");
    push("s11103 { dung_bid: 21300 is_pass: 0 }");
    EXPECT_THAT(cards(), IsEmpty());
}

TEST_F(ScoreCard, EndsWithTheFightWhileItFlies) {
    begin(21000);
    judge(21000, 1, 1, 30, 1);
    run(1);
    // The second card starts while the first still flies. The end of the fight must clear away
    // both and leave one verdict, made from the newest score, 2, which is an A.
    judge(21000, 1, 2, 30, 1);  // two at once
    push("s11103 { dung_bid: 21000 is_pass: 1 }");
    run(5);
    EXPECT_THAT(cards(), ElementsAre("战斗结束，最终评价：A级"));
    EXPECT_TRUE(isTimerShown);

    begin(21000);
    judge(21000, 1, 1, 30, 1);
    // Leaving in mid-flight must bring the timer back at once, since no card will land any more to
    // do it.
    push("s11101 { code: 1 }");
    EXPECT_THAT(cards(), IsEmpty());
    EXPECT_TRUE(isTimerShown);
}
