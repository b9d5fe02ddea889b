// The pages of the carnival after a server's opening, and of the events after a merge.
#include <gmock/gmock.h>

#include "core/config/GameConfig.h"
#include "practice/RoleRecord.h"
#include "practice/events/OpenGoals.h"
#include "practice/events/Payments.h"
#include "practice/server/Companion.h"
#include "tests/Opening.h"

using testing::HasSubstr;
using testing::StartsWith;

namespace {

// Opens pages of two hub windows by their tab and checks what they show and send, on a practice
// server whose opening day or merge day is set beforehand. Server state comes from real actions,
// from pushed messages, or from a prepared answer given once; then run lets the page take it in. A
// repeated theme is the double tap: two taps before any answer has come must count as one.
constexpr int kCarnival = 416, kMerge = 578;

struct Carnivals : Opening {
    // Looks the row up afresh at each call, so a helper used after an update sees the list as it
    // is then. The list and the index must exist.
    Node& row(size_t at, std::string_view list = "ListView_LieBiao") { return *shown<ListView>(list).item(at); }
    Button& button(size_t at, const char* name = "Button_LingQu") { return *row(at).find<Button>(name); }
    // No time passes between the taps, so the second one meets a request that is still unanswered.
    // The answer arrives during the wait.
    void tapTwice(Node& control) {
        control.tap();
        control.tap();
        run(0.5);
    }
};

}  // namespace

TEST_F(Carnivals, EachTabTellsItsTime) {
    setDay(3);
    // Index 0 is empty because tabs are numbered from 1. Tab 11 counts towards its start: on day 3
    // it says two days, which makes it day 5.
    const std::string_view left[] = {"", "4天8时", "5天", "5天", "1天", "3天8时", "1天8时", "1天8时", "5天", "1天", "5天", "2天", "5天"};
    for (int tab = 1; tab <= 12; ++tab) {
        open(kCarnival, Tag{tab});
        EXPECT_THAT(text("Text_ShiJian"), StartsWith(left[tab])) << tab;
        EXPECT_EQ(text("Text_1"), tab == 11 ? "距离活动开始：" : "活动结束倒计时：") << tab;
        // Closed before the next one is opened, so that the texts are looked up on the new page
        // and not on the one before.
        UIManager::closeAllRunningUILayer();
    }
    mergeSince(1);
    const std::string_view merged[] = {"", "5天", "3天", "5天", "1天", "4天", "", "1天"};
    // Tab 6 is left out, which is why its text above is empty.
    for (const int tab : {1, 2, 3, 4, 5, 7}) {
        open(kMerge, Tag{tab});
        EXPECT_EQ(text("Text_ShiJian"), merged[tab]) << tab;
        EXPECT_EQ(text("Text_1"), tab == 4 || tab == 5 || tab == 7 ? "距离活动开始：" : "活动结束倒计时：") << tab;
        UIManager::closeAllRunningUILayer();
    }
}

TEST_F(Carnivals, TabsThatAreOpenAtMidnightTellTheNewDay) {
    const auto told = [this] { return text("Text_1") + text("Text_ShiJian"); };
    for (const auto& [hub, tabs] : {std::pair(kCarnival, 12), {kMerge, 7}})
        for (int tab = 1; tab <= tabs; ++tab) {
            // Both clocks are set although a page follows one of them; that way the same steps
            // serve both hubs.
            setDay(1);
            mergeSince(1);
            open(hub, Tag{tab});
            const std::string before = told();
            setDay(2);
            mergeSince(2);
            // Read from the page that stayed open over the change of day. It must differ from the
            // old text and equal what a freshly opened page says, so neither a stale nor a
            // half-updated countdown passes.
            const std::string now = told();
            EXPECT_NE(now, before) << hub << "/" << tab;
            UIManager::closeAllRunningUILayer();
            open(hub, Tag{tab});
            EXPECT_EQ(now, told()) << hub << "/" << tab;
            UIManager::closeAllRunningUILayer();
        }
}

TEST_F(Carnivals, TheGoldenBossLeadsToItsDungeonAsSoonAsThatOpens) {
    setDay(5);
    open(kCarnival, Tag{11});
    tap("Button_Go");
    // The refusal leaves the hub open. Once the level is raised, the same button on the same page
    // leads on, so the condition is checked at the tap and not when the page is built.
    EXPECT_EQ(toast(), "该功能尚未开启");
    EXPECT_TRUE(UIManager::getRunningUILayer(kCarnival));
    record().setLev(150);
    run(1);
    tap("Button_Go");
    run(.5);
    EXPECT_TRUE(UIManager::getRunningUILayer(516));
}

TEST_F(Carnivals, BeginWithTheGuildWhenNoDotCalls) {
    // A lit dot could draw the hub to another tab, so they are removed to see which one it chooses
    // by default.
    opening.redPointInfo.clear();
    open(kCarnival);
    EXPECT_TRUE(shown<Button>("Button2").isSelected());
}

TEST_F(Carnivals, WordsAreExchangedOnceForADoubleTap) {
    // Two of one word and one of the other are enough for a single exchange in the first row; the
    // second word is raised to two later.
    hold(35038, 2);
    hold(35039, 1);
    open(kCarnival, Tag{1});
    // The rows are laid out for the longest word. The first uses two places, so the third is
    // hidden, while the last row shows its fifth.
    EXPECT_FALSE(row(0).find("Row_Dui3")->isShown());
    EXPECT_FALSE(row(0).find("Row_Dui2")->find("Text_Jia")->isShown());
    EXPECT_TRUE(row(4).find("Row_Dui5")->isShown());
    EXPECT_FALSE(button(1, "Button_DuiHuan").isTouchable());
    EXPECT_EQ(rows("ListView_LieBiao", {"Text_ShuLiang"}), (std::vector<std::string>{"不限", "不限", "不限", "20", "5"}));
    const int64_t before = held(21100);
    // Now two exchanges would be possible, so the words alone don't stop the second tap. Held
    // words falling from 2 to 1, not to 0, proves that it was ignored.
    hold(35039, 2);
    run(0.5);
    tapTwice(button(0, "Button_DuiHuan"));
    EXPECT_EQ(held(21100), before + 5);
    EXPECT_EQ(held(35038), 1);
    tapTwice(button(0, "Button_DuiHuan"));
    EXPECT_EQ(held(35038), 0);
    EXPECT_FALSE(button(0, "Button_DuiHuan").isTouchable());
}

TEST_F(Carnivals, AfterAMergeTheWholeServerSharesItsExchanges) {
    mergeSince(1);
    // Has to be online before the exchange to hear the news of it.
    Companion bajie(practice, "八戒", 120);
    for (int word = 35044; word <= 35049; ++word) hold(word, 1);
    open(kMerge, Tag{3});
    EXPECT_TRUE(row(3).find("Row_Dui6")->isShown());
    tapTwice(button(3, "Button_DuiHuan"));
    EXPECT_EQ(textOf(*row(3).find("Text_ShuLiang")), "9");
    const auto news = bajie.heard<msg::s13651>();
    // One message for two taps, sent to a player who took no part: the count belongs to the
    // server, not to the role.
    ASSERT_EQ(news.size(), 1u);
    EXPECT_EQ(news[0].num(), 1);
}

TEST_F(Carnivals, GoalsStandInTheOrderOfTheirStateAndKeepTheirPlaces) {
    OpenGoals::slain(player(), 40003, true);
    run(1);
    open(kCarnival, Tag{7});
    EXPECT_THAT(textOf(*row(0).find("Text_MuBiao")), HasSubstr("Lv."));
    EXPECT_EQ(button(0).title(), "领取");
    // Goals that can be claimed stand above those still to be done.
    EXPECT_EQ(button(1).title(), "前往击杀");
    OpenGoals::slain(player(), 40002, true);  // while the page is open
    run(1);
    // The goal turns claimable where it stands. Sorting it upwards under an open page would put
    // another button beneath the player's finger.
    EXPECT_EQ(button(3).title(), "领取");
    tapTwice(button(0));
    EXPECT_EQ(button(0).title(), "已领取");
    EXPECT_FALSE(button(0).isTouchable());
    // For a living boss the button opens the boss's window instead of sending a claim.
    button(1).tap();  // this one still lives
    run(0.5);
    EXPECT_TRUE(UIManager::getRunningUILayer(316));
}

TEST_F(Carnivals, HuntsCountUpToWhatTheGoalAsks) {
    // Fourteen hunts against a goal of ten: the text stops at 10/10. The second kind of hunt has
    // its own count and stays at 0.
    OpenGoals::hunted(player(), 1, 14);
    run(1);
    open(kCarnival, Tag{8});
    EXPECT_EQ(textOf(*row(0).find("Text_MuBiao")), "装备寻宝：10/10次");
    EXPECT_EQ(textOf(*row(1).find("Text_MuBiao")), "巅峰寻宝：0/10次");
    EXPECT_EQ(button(1).title(), "前往寻宝");
    const int64_t before = held(33131);
    tapTwice(button(0));
    EXPECT_EQ(held(33131), before + 1);
    EXPECT_FALSE(opening.redPointInfo[8]);
}

TEST_F(Carnivals, AGuildGoalWithoutPlacesIsTheServersToRefuse) {
    // This answer replaces the server's own for the next request only, and the page must build two
    // rows from it.
    practice.answerOnce("c13685", "s13685 { list { target_id: 1 } list { target_id: 3 } }");  // it doesn't know the second one
    open(kCarnival, Tag{2});
    EXPECT_EQ(shown<ListView>("ListView_LieBiao").items().size(), 2u);
    // Sent in the order 3, 2, 1 and shown as 1, 2, 3, with the unfinished goal last. Goal 2 comes
    // without rest_num, which must not be read as no places left: its button stays usable.
    push(
        "s13685 { list { target_id: 3 status: 0 rest_num: 9 } list { target_id: 2 status: 1 } list { target_id: 1 status: 1 rest_num: 4 } "
        "}");
    EXPECT_THAT(textOf(*row(0).find("Text_MuBiao")), HasSubstr("剩余名额：4"));
    EXPECT_TRUE(button(1).isTouchable());
    EXPECT_FALSE(button(2).isTouchable());
    push("s13686 { code: 1 target_id: 1 rest_num: 3 }");
    EXPECT_EQ(button(0).title(), "已领取");
    EXPECT_THAT(textOf(*row(0).find("Text_MuBiao")), HasSubstr("剩余名额：3"));
    // Empties the recorded requests, so that the counts below begin at the tap.
    requests<msg::c13686>(), requests<msg::c13685>();
    button(1).tap();
    // Read without waiting, as the claim leaves with the tap itself. A second later the page asks
    // for the list once more, so that it doesn't depend on the claim's answer.
    EXPECT_EQ(requests<msg::c13686>().at(0).target_id(), 2);
    run(1);
    EXPECT_EQ(requests<msg::c13685>().size(), 1u) << "others were faster, or an answer was lost";
}

TEST_F(Carnivals, TheLeaguesDotIsOutOnceItsPageWasSeen) {
    setDay(3);
    opening.checkKingRed();
    EXPECT_TRUE(opening.redPointInfo[4]);
    open(kCarnival, Tag{4});
    EXPECT_EQ(shown<ListView>("ListView_LieBiao").items().size(), 3u);
    EXPECT_FALSE(row(0).find("Button_LingQu")->isShown());
    EXPECT_FALSE(opening.redPointInfo[4]);
    // This event makes the dots be worked out again; having seen the page has to be remembered, or
    // the dot would light up anew.
    EventManager::dispatch(EVENT_DAILY_RED_UPDATE);
    EXPECT_FALSE(opening.redPointInfo[4]);
}

TEST_F(Carnivals, ABargainIsBoughtOnceForADoubleTapAndUntilItIsSoldOut) {
    const int gold = GameConfig::MoneyCodeMap("gold");
    // Enough for the whole limit: ten purchases at 60 cost 600.
    record().addAsset(gold, 1000);
    run();
    open(kCarnival, Tag{12});
    EXPECT_FALSE(opening.redPointInfo[12]);
    const int64_t before = held(20721), purse = record().asset(gold);
    tapTwice(shown("Button_GouMai"));
    EXPECT_EQ(held(20721), before + 2);
    EXPECT_EQ(record().asset(gold), purse - 60);
    EXPECT_EQ(text("Text_ShengYu"), "限购：9/10");
    // One refusal, for a full bag. It must use up nothing and must free the button again, because
    // the nine double taps below are just enough to bring 9 down to 0.
    practice.answerOnce("c12541", "s12541 { msg: '背包空间不足' }");
    tapTwice(shown("Button_GouMai"));
    for (int i = 0; i < 9; ++i) tapTwice(shown("Button_GouMai"));
    EXPECT_EQ(text("Text_ShengYu"), "限购：0/10");
    EXPECT_FALSE(shown<Button>("Button_GouMai").isTouchable());
}

TEST_F(Carnivals, RechargesAfterAMergeAreClaimedByTheirSum) {
    mergeSince(1);
    // A payment of 70 counts as 700 on the page, so it reaches the first two goals but not the
    // third at 1288.
    receivePayment(player(), {.rmb = 70});
    run(1);
    open(kMerge, Tag{2});
    EXPECT_EQ(textOf(*row(2).find("Text_MuBiao")), "累计充值\n700/1288元宝");
    tapTwice(button(0));
    EXPECT_EQ(button(0).title(), "已领取");
    EXPECT_EQ(button(1).title(), "领取");
    EXPECT_EQ(button(2).title(), "充  值");
    // Clearing the kept sums also forgets the claims. The new payment of 30 counts as 300, enough
    // for the first goal, which must be offered again instead of appearing as claimed.
    player().state<msg::KeptSums>().Clear();  // the next merge
    receivePayment(player(), {.rmb = 30});
    merge.c12586();
    run();
    EXPECT_EQ(button(0).title(), "领取");
}

TEST_F(Carnivals, PointsOfTheRoleAndOfTheServerOpenBoxes) {
    mergeSince(3);
    const int before = merge.totalNumPoint;
    run(60);
    // Scales one minute to two hours: 28 points in the minute give 3360, which passes, while 27
    // give 3240 and fail.
    EXPECT_GT(120 * (merge.totalNumPoint - before), 3344) << "in two hours the server reaches its last goal";
    open(kMerge, Tag{7});
    EXPECT_FALSE(shown<Button>("Button_GetAward").isTouchable());
    // Written straight into the server's state, so the client doesn't know of it until c13678
    // asks.
    player().state<msg::s13678>().set_personal_score(310);
    push("s13679 { cnt: 1225 }");
    merge.c13678();
    run(1);
    EXPECT_EQ(text("Text_HaiDianNum"), "310");
    const int64_t boxes = held(35027);
    tapTwice(shown("Button_GetAward"));
    EXPECT_EQ(held(35027), boxes + 2);
    EXPECT_FALSE(shown<Button>("Button_GetAward").isTouchable());

    // The total grows by itself while time runs, as the first check shows, so it is set again just
    // before it is compared.
    push("s13679 { cnt: 1225 }");
    run();
    EXPECT_EQ(text("Text_AllNum"), "1225/3344");
    requests<msg::c13677>();
    const auto box = [this](
                         size_t at) { return shown("Panel_AllAward").find("Node_JiangLi")->children().at(at)->find<Image>("Image_Item"); };
    // This goal lies above 1225, so the tap sends no claim. The first one, at 720, is reached and
    // does.
    box(1)->tap();  // tells what has begun
    EXPECT_TRUE(requests<msg::c13677>().empty());
    box(0)->tap();
    const auto claim = requests<msg::c13677>();
    ASSERT_EQ(claim.size(), 1u);
    EXPECT_EQ(claim[0].point(), 720);
    // After the claim is confirmed a further tap must stay silent. The box is looked up again each
    // time, as the update may have replaced it.
    push("s13677 { activity_type: 2 point: 720 }");
    run();
    box(0)->tap();
    EXPECT_TRUE(requests<msg::c13677>().empty());
}
