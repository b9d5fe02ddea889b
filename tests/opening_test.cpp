// The events of the days after a server's opening and after a merge: when they run, what the server counts, and what can be claimed.
#include <gmock/gmock.h>

#include "core/config/GameConfig.h"
#include "core/item/Services.h"
#include "core/pop/IconMenu.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "ctrl/events/ActivityController.h"
#include "ctrl/events/MergeServerController.h"
#include "ctrl/events/OpenServerController.h"
#include "ctrl/events/RechargeActController.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/role/RoleController.h"
#include "email.pb.h"
#include "engine/base/Clock.h"
#include "engine/base/Format.h"
#include "practice/RoleRecord.h"
#include "practice/events/Festivals.h"
#include "practice/events/OpenDays.h"
#include "practice/events/OpenGoals.h"
#include "practice/events/Payments.h"
#include "practice/server/Companion.h"
#include "tests/LostAnswer.h"
#include "tests/Opening.h"

using namespace GameConfig;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// kGold is the asset number that record() adds, takes and reads here. kDay is in seconds, the unit
// of the server's time, so 2 * kDay is 172800.
constexpr int kGold = 2, kDay = 24 * 3600;

}  // namespace

// The table is replaced by a small one, and the opening date is moved around the present midnight
// instead of letting time run. An entry such as [1, 2, 7] starts on day 1, lasts two days and
// gives group 7, and [5, 2, 8] covers days 5 and 6.
TEST_F(Opening, EventsRunOnWholeDays) {
    table("open", R"({"openGroup": {"1": [[1, 2, 7], [5, 2, 8]], "2": [[-3, 2, 0]]}})");
    DayWindows days("open");
    EXPECT_EQ(days.getActivityRankTime(1), -1);  // nothing is known yet
    const int64_t now = GM::getCurServerTime();
    std::tm midnight = Clock::local(now);
    midnight.tm_hour = midnight.tm_min = midnight.tm_sec = 0;
    // What is left of the running day. At 10:00 it is 14 hours, or 50400 seconds, so a window that
    // closes after tomorrow has 50400 + 86400 = 136800 seconds to go.
    const int64_t today = Clock::fromLocal(midnight), left = today + kDay - now;
    struct Case {
        int day;
        int64_t time, rankTime;
        std::optional<int> group;
        int daysLeft;
    };
    // The two times differ outside a window: both are 0 before the first one, but in the gap on
    // day 3 and after the end on day 7 the rank time is -1. Days left count the present day, so
    // day 1 of a two-day window has 2, and day -1 gives -2 because the start is two days ahead.
    for (const Case& c : {Case{-1, 0, 0, {}, -2}, {1, left + kDay, left + kDay, 7, 2}, {2, left, left, 7, 1}, {3, 0, -1, {}, 0},
             {5, left + kDay, left + kDay, 8, 2}, {7, 0, -1, {}, 0}}) {
        // For day 3 this is two days ago at 15:00. The odd hour shows that days change at midnight
        // and not 24 hours after the opening; counted by hours, a morning run would still be on
        // day 2.
        days.date = today - (c.day - 1) * kDay + 15 * 3600;  // in the afternoon of the first day
        EXPECT_EQ(days.getActivityTime(1), c.time) << c.day;
        EXPECT_EQ(days.getActivityRankTime(1), c.rankTime) << c.day;
        EXPECT_EQ(days.getOpenActivityGroup(1), c.group) << c.day;
        EXPECT_EQ(days.daysLeft(1, c.day), c.daysLeft) << c.day;
    }
    days.date = now;
    EXPECT_EQ(days.getActivityTime(2), left + kDay);  // from the first day on
    EXPECT_EQ(days.getActivityRankTime(99), 0);
    EXPECT_EQ(days.calcActivityOpenTime(1, 2), today + 5 * kDay);
}

// A patch may bring an activity whose tab no version has known before.
TEST(OpeningHubs, HaveTheTabsThatTheTablesName) {
    // Page 40 gets its name and its place from the popup table alone. The three hubs have
    // different windows and activity types, so the tab must come from the shared way of building
    // them and not from one window's own code.
    Game game;
    game.table("ui", R"({"list": {"1": [{"index": 416, "page": 40, "window": "openserver.OpenServerPet", "aType": 1, "aId": 14},
        {"index": 578, "page": 40, "window": "mergeServer.MergeServerRechargeTotal", "aType": 3, "aId": 121},
        {"index": 482, "page": 40, "window": "rechargereward.DailyDropDouble", "aType": 2, "aId": 127}]},
        "popup": {"416": {"tabs": [[40, "新活动", 3]]}, "578": {"tabs": [[40, "新活动", 3]]}, "482": {"tabs": [[40, "新活动", 3]]}}})");
    game.enter(120);
    // Hub 578 belongs to the events after a merge, so the server has to have been merged before
    // the hubs are opened.
    OpenDays::merge(game.player(), 1);
    game.run(2);
    for (const int hub : {416, 578, 482}) {
        game.open(hub);
        EXPECT_TRUE(Game::isShown("Button40")) << hub;
    }
}

// Each of the six requests must go out exactly once at midnight: none would leave yesterday's
// state on show, and two would mean that two listeners ask for the same thing.
TEST_F(Opening, TheNextDayAsksAnew) {
    const auto counted = [this] {
        auto gifts = requests<msg::c12512>();  // the festival has one, too
        std::erase_if(gifts, [](const msg::c12512& gift) { return gift.activity_type() != openServerID::minRecharge; });
        return std::vector{requests<msg::c12560>().size(), requests<msg::c12530>().size(), gifts.size(), requests<msg::c13653>().size(),
            requests<msg::c13668>().size(), requests<msg::c14161>().size()};
    };
    // Reading the requests also empties them. This call drops those of the login, so the next one
    // counts what the midnight event alone has caused.
    counted();
    EventManager::dispatch(EVENT_IN_THE_SMALL_HOURS_24);
    EXPECT_THAT(counted(), testing::Each(1u));
}

// The gift for recharges ends with the third day, double dungeons a day later.
TEST_F(Opening, WhatIsOverHasNoDotOnTheNextDay) {
    setDay(3);
    EXPECT_TRUE(opening.redPointInfo[9] && opening.redPointInfo[6]);
    setDay(4);
    EXPECT_FALSE(opening.redPointInfo[9]);
    EXPECT_TRUE(opening.redPointInfo[6]);
    // Going back to day 1 shows that the dots are worked out from the day and not merely switched
    // off: 9 returns, while 6 goes out because its event has not begun.
    setDay(1);  // its events are back
    EXPECT_TRUE(opening.redPointInfo[9]);
    EXPECT_FALSE(opening.redPointInfo[6]);
    mergeSince(3);
    // The merge's dot needs something to claim, so a payment comes first. Day 3 still shows it and
    // day 4 does not, although the reward was left unclaimed.
    receivePayment(player(), {.rmb = 30});
    run(1);
    EXPECT_TRUE(merge.redPointInfo[2]);
    mergeSince(4);
    EXPECT_FALSE(merge.redPointInfo[2]);
}

// The pair holds the opening's icon first and the merge's second. The opening's events last
// through day 7 and the merge's through day 5, so one day later both icons have to be gone. An
// icon that is not found is null, which the double negation turns into false.
TEST_F(Opening, IconsGoWithTheirLastDay) {
    const auto icons = [] {
        return std::pair(!!IconMenu::get()->getIconByName("BtnKaiFuHuoDong"), !!IconMenu::get()->getIconByName("BtnHeFuHuoDong"));
    };
    EXPECT_EQ(icons(), std::pair(true, false));
    setDay(7);
    mergeSince(5);
    EXPECT_EQ(icons(), std::pair(true, true));
    setDay(8);
    mergeSince(6);
    EXPECT_EQ(icons(), std::pair(false, false));
}

// The practice server books the claim, but its answer never arrives. The client has to learn the
// state again afterwards, or the dot would go on inviting the player to claim what is already
// taken.
TEST_F(Opening, AClaimWhoseAnswerWasLostIsKnownAgain) {
    OpenGoals::hunted(player(), 1, 10);
    run(1);
    ASSERT_TRUE(opening.redPointInfo[8]);
    loseAnswer(*this, [&] { opening.c14132(1); });
    EXPECT_FALSE(opening.redPointInfo[8]);
}

// The role enters one level below the gift's and rises while the game runs. The reference shows
// the controller's present state, so the second check proves that the rise is noticed without a
// new login.
TEST(OpeningOfNewcomers, TheLoginGiftComesWithItsLevel) {
    Game game;
    game.enter(99);
    game.run(2);
    const LoginDays& days = OpenServerController::getInstance().seriesLogin;
    EXPECT_FALSE(days.isDue());
    game.record().setLev(100);
    game.run(2);
    EXPECT_TRUE(days.isDue());
}

// The reward is earned on day 3, the last day, and left unclaimed. Moving to day 4 has to turn it
// into one mail.
TEST_F(Opening, WhatWasPaidForAfterAMergeComesByMail) {
    const auto mails = [this] { return player().state<msg::KeptMails>().list_size(); };
    mergeSince(3);
    receivePayment(player(), {.rmb = 30});
    run(3);
    // Counted after the payment has settled, so that a mail which the payment itself may cause is
    // not taken for the late reward.
    const int before = mails();
    mergeSince(4);
    run(3);
    EXPECT_EQ(mails(), before + 1);  // of the first tier
    // The payment belongs to the earlier merge. If it counted again, the new merge would show a
    // dot for a reward that was already sent.
    mergeSince(1);  // another merge
    run(3);
    EXPECT_FALSE(merge.redPointInfo[2]);
}

// A role may appear among both the losers and the winners of a league, yet gets one mail, for the
// better place. The opening and the merge each grant such a prize once, hence one mail more after
// the merge but none for a second league before it.
TEST_F(Opening, TheGuildLeagueSendsItsBestPrizeOnce) {
    const auto prizes = [this] { return player().state<msg::KeptMails>().list_size(); };
    setDay(3);
    const int before = prizes();
    // The lesser result comes first on purpose: a prize sent at once for it would leave either the
    // wrong index or two mails.
    for (const bool isChampion : {false, true}) OpenGoals::fought(player(), isChampion);
    run(3);
    EXPECT_EQ(prizes(), before + 1);
    EXPECT_EQ(opening.kingIndex, 2);  // of the champions, but not their leader
    OpenGoals::fought(player(), false);  // the league after that
    run(3);
    EXPECT_EQ(prizes(), before + 1);
    mergeSince(2);
    OpenGoals::fought(player(), false);
    run(3);
    EXPECT_EQ(prizes(), before + 2);
}

// The title asks for three different grades with the same partner, not for three weddings.
TEST_F(Opening, ThreeGradesOfWeddingsWinTheTitle) {
    Companion zixia(practice, "紫霞", 120, 2), other(practice, "白晶晶", 120, 2);
    const int title = GetConfig("open")["misc"]["marryOpenTitle"].toInt();
    // Titles are counted by their number instead of looked up, so that one granted twice would
    // show as 2.
    const auto titles = [&] { return std::ranges::count(player().state<msg::s12801>().titles(), title, &msg::Title::bid); };
    const auto couples = [this] { return practice.state<msg::s13070>().list_size(); };
    // Three weddings but two grades, as 2 comes twice. Neither count can be negative, so their sum
    // is 0 only if there is no title and no couple.
    for (const int grade : {1, 2, 2}) Festivals::married(practice, player().role().rid(), zixia.rid(), grade);
    EXPECT_EQ(titles() + couples(), 0);
    Festivals::married(practice, player().role().rid(), zixia.rid(), 3);
    EXPECT_EQ(titles(), 1);
    EXPECT_EQ(couples(), 1);
    Festivals::married(practice, player().role().rid(), other.rid(), 1);
    EXPECT_EQ(couples(), 1);  // she has not won it
}

// Eleven shares are asked for and ten are sold, so the limit holds on the server even when the
// requests come without a window. The draw follows when the day has moved past the sale, and it
// leaves three winners on record.
TEST_F(Opening, ACloudShopDrawsItsPrizeInTheEnd) {
    setDay(2);
    record().addAsset(kGold, 1000);
    for (int i = 0; i < 11; ++i) opening.cloudShop.c13697();
    run(1);
    EXPECT_EQ(opening.cloudShop.info.buy_num(), 10);
    setDay(7);
    run(1);
    EXPECT_EQ(opening.cloudShop.end(), 0);
    // Looking up a key that is absent adds an empty entry, which would have no winners, so a draw
    // that never took place fails here too.
    EXPECT_EQ((*practice.state<msg::KeptCloudShops>().mutable_all())["2/1"].last().roles_size(), 3);
}

// The controller alone turns the wheel, and nobody sends the claim that the window would send. The
// server therefore pays the win out by itself after a few seconds.
TEST_F(Opening, ASpinIsClaimedAlsoWithoutItsWindow) {
    record().base().set_vip_lv(3);
    // The price has to be read before the turn, because nextSpin describes the next one and moves
    // on with the count.
    const int64_t before = record().asset(kGold), cost = opening.nextSpin(openServerID::goldDail).at(0)["costGold"].toInt64();
    opening.c13607(OpenServerController::Turn, openServerID::goldDail);
    run(1);
    EXPECT_EQ(opening._goldCnt, 1);
    EXPECT_EQ(record().asset(kGold), before - cost);
    run(5);
    EXPECT_GT(record().asset(kGold), before);  // each sector brings more than it costs
    const int64_t won = record().asset(kGold);
    // A claim that comes after the server has paid out must bring nothing more.
    opening.c13607(OpenServerController::Claim, openServerID::goldDail);
    run(1);
    EXPECT_EQ(record().asset(kGold), won);
}

// Wins arrive as a whole list or as news, and only news is written into the chat. The amount is
// val * rate / 100, and the entry's type chooses the currency: 1 for gold, 2 for bound gold.
TEST_F(Opening, PlayersAreNamedAsTheyAreInTheChatOfWins) {
    struct Chat : SystemChat {
        // The object puts itself in the place of the game's chat, so it has to exist before the
        // first push. It keeps the markup as it is sent, which lets the test see how names are
        // escaped.
        Chat() { provide(); }
        void s11011(int, const std::string& markup) override { lines.push_back(markup); }
        std::vector<std::string> lines;
    } chat;
    push("s13608 { open_type: 22 list { name: '八戒' val: 100 rate: 150 } }");  // all records: they are no news
    // The name contains markup of its own. Unescaped, it would change how the rest of the line is
    // drawn. The amount is 100 * 150 / 100 = 150.
    push("s13608 { open_type: 22 type: 1 list { name: '<b>悟空' val: 100 rate: 150 type: 1 } }");
    // One message with two wins gives two lines, in their order. The second, 5 * 110 / 100 = 5.5,
    // shows that halves are not rounded away.
    push(
        "s13608 { open_type: 23 type: 1 list { name: '悟空' val: 200 rate: 110 type: 2 } list { name: '悟空' val: 5 rate: 110 type: 2 } }");
    ASSERT_EQ(chat.lines.size(), 3u);
    EXPECT_THAT(chat.lines[0],
        testing::HasSubstr(escapeMarkup("<b>悟空") + "</font>在招财进宝中投入100元宝，获得1.5倍返利，赢得<font color='#FFF056'>150元宝"));
    EXPECT_THAT(chat.lines[1], testing::HasSubstr("投入200元宝，获得1.1倍返利，赢得<font color='#FFF056'>220绑定元宝"));
    EXPECT_THAT(chat.lines[2], testing::HasSubstr("5.5绑定元宝"));
}

// Two rules open the journey's days: the days since the role was registered, and the points earned
// on the days before. The third day can thus be reached by the calendar while the first is still
// the one to play.
TEST_F(Opening, TheJourneyOpensDayByDay) {
    EXPECT_EQ(opening.getCurrentOpenDay(), 1);
    const int64_t dews = held(22625);
    EXPECT_EQ(opening._sevenTripList[101].status(), OpenServerController::Due);  // level 30
    opening.c12532(OpenServerController::Cell, 101);
    opening.c12532(OpenServerController::Cell, 101);  // twice
    // Of the three claims one succeeds: the second finds the cell taken, and cell 201 is not open
    // yet. Two items and 10 points are what a single cell brings.
    opening.c12532(OpenServerController::Cell, 201);  // of the next day
    run(1);
    EXPECT_EQ(held(22625), dews + 2);
    EXPECT_EQ(opening._sevenTripProc, 10);
    EXPECT_EQ(opening.getOtherCellStarNum(1), 10);
    // The age of the role is changed on the server, and c12530 fetches the state that follows from
    // it.
    player().role().set_reg_time(practice.time() - 2 * kDay);
    opening.c12530();
    run(1);
    EXPECT_EQ(opening._sevenTripDay, 3);
    EXPECT_EQ(opening.getCurrentOpenDay(), 1);  // it has not brought enough yet
    // Together with 101, claimed above, the whole first day from 101 to 106 is now on record,
    // which is enough for the prize at 60 points. It is asked for twice and given once.
    for (int id = 102; id <= 106; ++id) player().state<msg::KeptOpenGoals>().add_cells(id);
    const int64_t scrolls = held(22616);
    for (int i = 0; i < 2; ++i) opening.c12532(OpenServerController::Points, 60);
    run();
    EXPECT_EQ(held(22616), scrolls + 1) << "once";
}

TEST_F(Opening, TheJourneysIconStaysForDaysThatAreToCome) {
    std::string cells;
    for (int id = 101; id <= 106; ++id) cells += fmt::format("trip_list {{ id: {} status: 2 }} ", id);
    // Cleared so that the pushed cells are the whole journey known to the client. Each has status
    // 2 and nothing is left to claim among them, yet later days would bring more, so the icon may
    // not go.
    opening._sevenTripList.clear();
    push("s12530 { day: 1 " + cells + "}");
    EXPECT_TRUE(IconMenu::get()->getIconByName("BtnQuJingZhiLv"));
}

// Reaching the level during the contest is not enough: the reward becomes due when the contest is
// over, on day 3. Two claims in a row bring the prize once.
TEST_F(Opening, ContestsAreWonWhenTheyAreOver) {
    record().setLev(185);
    run(3);
    EXPECT_FALSE(opening.isHaveRewardCanGet(openServerID::openLevel).isDue);
    setDay(3);
    run(3);
    const auto reward = opening.isHaveRewardCanGet(openServerID::openLevel);
    EXPECT_TRUE(reward.isDue);
    EXPECT_EQ(reward.index, 4);  // by the level alone
    opening.c13667(openServerID::openLevel);
    opening.c13667(openServerID::openLevel);
    run(1);
    EXPECT_EQ(held(31095), 1);
    EXPECT_EQ(opening.isHaveRewardCanGet(openServerID::openLevel).isGet, 1);
}

// One payment of 30 is 300 gold and has to reach several counters at the same time: the gift, the
// server's total and the day's recharges.
TEST_F(Opening, RechargesCountForAllThatRewardsThem) {
    receivePayment(player(), {.rmb = 30});
    run(1);
    // The reward is an optional value that is read on the next line, so the test stops here if
    // none has arrived.
    ASSERT_TRUE(opening.gift._rechargeReward);
    EXPECT_EQ(opening.gift._rechargeReward->status(), OpenServerController::Due);
    EXPECT_TRUE(opening.redPointInfo[9]);
    EXPECT_EQ(RechargeActController::getInstance()._serverTotalRecharge, 300);
    RechargeActController::getInstance().c12587(300, RechargeActController::kServerTotal);
    // With 300 gold paid, the reward at 980 is out of reach. The request goes out all the same,
    // and the list of claims must hold 300 alone.
    RechargeActController::getInstance().c12587(980, RechargeActController::kServerTotal);
    opening.c12589(1, 1);
    run(1);
    EXPECT_THAT(RechargeActController::getInstance()._serverTotalList, ElementsAre(300));
    EXPECT_GT(held(22625), 0);  // the first day's 60 gold
    // The claim is written straight into the server's record. A second payment must not make the
    // gift due again.
    player().state<msg::s12512>().set_status(2);  // claimed
    receivePayment(player(), {.rmb = 30});
    EXPECT_EQ(player().state<msg::s12512>().status(), 2) << "once";
}

TEST_F(Opening, FirstKillsAndHuntsAreClaimedOnce) {
    constexpr int kBoss = 40001;
    OpenGoals::slain(player(), kBoss, true);
    // The same boss falls twice, but the list is kept by boss, so one entry remains and one prize
    // can be claimed.
    OpenGoals::slain(player(), kBoss, true);
    OpenGoals::hunted(player(), 1, 10);
    run(1);
    EXPECT_EQ(opening._bossKillList.size(), 1);
    EXPECT_TRUE(opening.redPointInfo[7] && opening.redPointInfo[8]);
    const int64_t gems = held(35005), tokens = held(33131);
    // The commas make all three claims the body of the loop, so each is sent twice. Hunt 2 was
    // never recorded and must not bring anything.
    for (int i = 0; i < 2; ++i) opening.c14116(kBoss), opening.c14132(1), opening.c14132(2);
    run(1);
    EXPECT_EQ(held(35005), gems + 1);
    EXPECT_EQ(held(33131), tokens + 1);
    EXPECT_FALSE(opening.redPointInfo[7] || opening.redPointInfo[8]);
}

// The first group buy runs on days 1 and 2, the second from day 3. A reward needs two things:
// enough purchases by everybody, and one by the role itself, which moves the state from Early to
// Due.
TEST_F(Opening, GroupBuysFollowEachOther) {
    setDay(2);
    EXPECT_EQ(opening._assistanceType, 1);
    EXPECT_EQ(opening.getRewardState(1, 10), OpenServerController::Early);  // others have bought enough, but the role has not
    record().addAsset(kGold, 1000);
    opening.c14123(1, 1);
    run(1);
    EXPECT_EQ(opening.getRewardState(1, 10), OpenServerController::Due);
    EXPECT_EQ(opening.getGroupBuyDataById(1)->rest_times(), 4);
    EXPECT_EQ(opening._assistanceData.gold(), 480);
    setDay(3);
    EXPECT_EQ(opening._assistanceType, 2);
    // What was spent belongs to one group buy, so the 480 of the first may not count towards the
    // second.
    EXPECT_EQ(opening._assistanceData.gold(), 0);
}

// The same open window is used on both days: the button has to judge the day when it is tapped and
// not when the window was built.
TEST_F(Opening, TheMergeLeadsToItsCloudShop) {
    mergeSince(1);
    open(578, Tag{6});
    tap("Button_Go");
    EXPECT_EQ(toast(), Language::get("openServer", 7));  // it begins on the third day
    mergeSince(3);
    tap("Button_Go");
    run(.5);
    EXPECT_TRUE(isShown("Text_ShengYuFenShu"));
}

// This checks the tables and not the game: a player who never pays must be able to fill the last
// box.
TEST_F(Opening, AimsBringTheLastBoxOfTheCarnivalAlsoWithoutPayments) {
    constexpr int kRecharge = 303;
    int points = 0;
    const auto& aims = GetConfig("daily")["scoreDest"].items();
    for (const Value& aim : aims)
        if (aim["link"].at(0)["layerId"].toInt() != kRecharge) points += aim["maxProc"].toInt() * aim["point"].toInt();
    EXPECT_GE(points, GetConfig("mergeServerOpen")["mergePersonScore"][0].items().back()["cnt"].toInt());
    // The code counts the aims by a constant of its own, so a row added to the table needs a
    // change there, too.
    EXPECT_EQ(aims.size(), kAims);
}

TEST_F(Opening, AMergeBringsItsEvents) {
    EXPECT_EQ(merge.getMergeActivityTime(MergeServerID::seriesLogin), 0);
    mergeSince(2);
    EXPECT_GT(merge.getMergeActivityTime(MergeServerID::seriesLogin), 0);
    EXPECT_GT(ActivityController::getInstance().getActivityTime(MergeServerID::happy), 0);
    EXPECT_EQ(merge.openMergeServerDays, 2);
    // The key is the day and the value its state: the second day can be claimed, and the missed
    // first day is not listed.
    EXPECT_THAT(merge.seriesLogin.get, ElementsAre(testing::Pair(2, 1)));
    EXPECT_TRUE(merge.redPointInfo[1]);
    merge.seriesLogin.c12554(2);
    run(1);
    EXPECT_FALSE(merge.redPointInfo[1]);
    EXPECT_EQ(held(20731), 3);

    // Words for a reward; one set brings one.
    hold(35044, 1), hold(35045, 1);
    run(5);
    EXPECT_TRUE(merge.redPointInfo[3]);
    merge.words.c13651(1);
    // The second exchange finds no words left, since the first used up the set.
    merge.words.c13651(1);
    run(1);
    EXPECT_EQ(merge.words.buyNum(1), 1);

    // What the role does brings points, from which boxes follow.
    const int points = merge.personNumPoint;
    earnPoints(player(), Aim::Boss);
    run(1);
    EXPECT_EQ(merge.personNumPoint, points + 12);
    receivePayment(player(), {.rmb = 98});
    run(1);
    EXPECT_EQ(merge.personNumPoint, points + 12 + 10 + 8);  // any payment, and the first of the sums
    // The server's score is set directly and then fetched. With 310 points the boxes at 160 and
    // 300 are open, and claiming both in one request brings a chest for each.
    player().state<msg::s13678>().set_personal_score(310);
    merge.c13678();
    const int64_t chests = held(35027);
    run(1);
    EXPECT_THAT(merge.getPersonRewardList(), ElementsAre(160, 300));
    merge.c13677(MergeServerController::Own, 0, merge.getPersonRewardList());
    run(1);
    EXPECT_THAT(merge.getPersonRewardList(), IsEmpty());
    EXPECT_EQ(held(35027), chests + 2);
}
