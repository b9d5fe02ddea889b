// The contests after a server's opening, the journey, and the gifts for logins and for the time online.
#include <gmock/gmock.h>

#include "controls/ItemIcon.h"
#include "core/config/GameConfig.h"
#include "core/pop/IconMenu.h"
#include "core/system/GlobalManager.h"
#include "ctrl/events/OpenServerController.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/start/NewFunctionManager.h"
#include "email.pb.h"
#include "practice/RoleRecord.h"
#include "practice/events/OpenDays.h"
#include "rank.pb.h"
#include "tests/Game.h"

using namespace GameConfig;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// The first four are window ids for open(). A day is counted in seconds, 24 * 3600 = 86400.
constexpr int kContests = 176, kJourney = 449, kLogin = 410, kOnline = 57, kDay = 24 * 3600;

// Fixture for a role of level 120. Tests set the day or the kept records on the practice server,
// let time run so that the client hears of it, and then read the window, the main screen's icons
// or the controller behind them.
struct Contests : testing::Test, Game {
    Contests() {
        enter(120);
        run();
    }
    void setDay(int day) {
        // The day changes on the server; the client needs the seconds after it to follow.
        OpenDays::set(player(), day);
        run(3);
    }
    Node& tab(int number) { return shown(fmt::format("Button{}", number)); }
    // A control of the page that the window shows; the others are still there.
    template <class T = Node> T& onPage(std::string_view name) {
        // The pages use the same names for their controls, so a plain search could hit a hidden
        // page. The first visible page that has the name wins; if none has it, the whole screen is
        // searched.
        for (const auto& page : shown("PanelPage").children())
            if (page->isVisible() && page->find<T>(name)) return *page->find<T>(name);
        return shown<T>(name);
    }
    std::string onPageText(std::string_view label) { return textOf(onPage(label)); }
    // Puts one question to the six tabs in order, so that a single ElementsAre can check the whole
    // row.
    std::vector<bool> states(const auto& of) {
        std::vector<bool> all;
        for (int i = 1; i <= 6; ++i) all.push_back(of(tab(i)));
        return all;
    }
    std::vector<bool> dots() {
        return states([](Node& tab) { return GM::hasRedPoint(&tab); });
    }
    int64_t held(int bid) const { return RoleBagController::getInstance().getBagItemNumByBid(bid); }
    OpenServerController& opening = OpenServerController::getInstance();
};

}  // namespace

TEST_F(Contests, AllOfItIsFoundOnTheMainScreen) {
    const std::pair<const char*, const char*> icons[] = {
        {"BtnKaiFuJingBang", "开服竞榜"}, {"BtnQuJingZhiLv", "取经之旅"}, {"BtnZaiXianJiangLi", "在线奖励"}, {"BtnQiRiHaoLi", "七日登录"}};
    for (const auto& [icon, title] : icons) {
        Node* button = IconMenu::get()->getIconByName(icon);
        ASSERT_TRUE(button) << icon;
        button->tap();
        run(0.5);
        EXPECT_EQ(text("Text_Title"), title);
        // The window must be gone before the next icon is tapped, or its title could be read in
        // place of the new one.
        UIManager::closeAllRunningUILayer();
        run(0.5);
    }
    // The list is filled up to seven entries, however many it had. All are marked as claimed
    // except the seventh, at index 6, which is due. Claiming it leaves nothing to fetch, and the
    // icon must go.
    auto& gifts = player().state<msg::s12560>();
    while (gifts.list_size() < 7) gifts.add_list();
    for (auto& gift : *gifts.mutable_list()) gift.set_state(OpenServerController::Claimed);
    gifts.mutable_list(6)->set_state(OpenServerController::Due);
    opening.c12561(7);
    run(1);
    EXPECT_FALSE(IconMenu::get()->getIconByName("BtnQiRiHaoLi"));
}

TEST_F(Contests, OpenOnTheOneThatRuns) {
    setDay(3);
    open(kContests, Tag{1});
    EXPECT_EQ(onPageText("Text_2_0"), "宠物竞榜");  // days 3 and 4; that of mounts ends today
    EXPECT_THAT(onPageText("Text_time"), HasSubstr("时"));
    // On day 3 the first three tabs are open and the others locked; the fourth follows on day 4.
    EXPECT_THAT(states([](Node& tab) { return NewFunctionManager::isLocked(tab); }), ElementsAre(false, false, false, true, true, true));
    // The lock is a child laid over the tab. The tap goes to the lock itself, which answers with
    // the day of opening.
    tab(4).children().back()->tap();  // its lock
    EXPECT_EQ(toast(), "开服第4天开启");
    // A contest that is over can still be opened; it shows that it has ended and the role's own
    // result.
    tab(1).tap();
    run(0.5);
    EXPECT_EQ(onPageText("Text_2_0"), "等级竞榜");
    EXPECT_EQ(onPageText("Text_time"), "已结束");
    EXPECT_EQ(onPageText("Text_DengJi"), "120级");
    // The window stays open over the change of day, so the lock must come off without reopening
    // it.
    OpenDays::set(player(), 4);  // midnight
    run(1);
    EXPECT_FALSE(NewFunctionManager::isLocked(tab(4)));
}

TEST_F(Contests, PrizesAreClaimedWhereTheyWereWon) {
    // The level is raised on the server while the level contest still runs, so that a prize has
    // been won when it ends.
    record().setLev(185);
    setDay(2);
    open(kContests);
    tab(1).tap();
    run(0.5);
    // Nothing can be claimed before the contest is over.
    EXPECT_FALSE(onPage("Button_lingqu").isShown());
    OpenDays::set(player(), 3);  // it ends while the window is open
    run(3);
    EXPECT_THAT(dots(), ElementsAre(true, false, false, false, false, false));
    EXPECT_TRUE(IconMenu::get()->hasRedTips("BtnKaiFuJingBang"));
    // Drops the requests sent so far, so that the count below covers the two taps alone.
    requests<msg::c13667>();
    onPage("Button_lingqu").tap();
    // The second tap comes before the server has answered. Only one request may go out, and the
    // prize may arrive only once.
    onPage("Button_lingqu").tap();
    run(1);
    EXPECT_EQ(requests<msg::c13667>().size(), 1u);
    EXPECT_EQ(held(31095), 1);
    EXPECT_THAT(dots(), testing::Each(false));
    EXPECT_FALSE(onPage("Button_lingqu").isTouchable());
    // Only the row of the prize won gets the mark for claimed; its neighbour, row 2, stays without
    // it.
    EXPECT_TRUE(onPage<ListView>("ListView_1").item(3)->find("Image_yiling")->isShown());
    EXPECT_FALSE(onPage<ListView>("ListView_1").item(2)->find("Image_yiling")->isShown());
    EXPECT_FALSE(IconMenu::get()->hasRedTips("BtnKaiFuJingBang"));
}

// The last contest ends after seven days; its prizes can be claimed for some days more, then they come by mail.
TEST_F(Contests, LastPrizesAreNotLost) {
    // The level has to stand before the jump to day 8, since that jump passes the end of the level
    // contest.
    record().setLev(185);
    setDay(8);
    EXPECT_TRUE(IconMenu::get()->hasRedTips("BtnKaiFuJingBang"));
    EXPECT_TRUE(opening.isHaveRewardCanGet(openServerID::openLevel).isDue);
    setDay(11);
    EXPECT_EQ(IconMenu::get()->getIconByName("BtnKaiFuJingBang"), nullptr);
    EXPECT_GE(std::ranges::count(player().state<msg::KeptMails>().list(), "开服竞榜奖励", &msg::Mail::title), 1);
    // Once the mail has come, the contest must no longer count the prize as due, or it would be
    // offered in two places.
    EXPECT_FALSE(opening.isHaveRewardCanGet(openServerID::openLevel).isDue);
}

TEST_F(Contests, BoardsTellWhatTheyAreAbout) {
    // The same record, 385 with an extra 3, is read differently on each board. As a level it is
    // 巅峰15级, 15 above 370; for mounts the extra gives the second figure, 385阶3级. A null value
    // means that the column is hidden.
    const struct {
        int board;
        const char *title, *value;
    } kCases[] = {{RankType::openLevel, "等级", "巅峰15级"}, {RankType::openMount, "坐骑", "385阶3级"},
        {RankType::openGem, "宝石", "385级"}, {RankType::openFight, "战力", "385"}, {RankType::openRecharge, "充值", nullptr}};
    for (const auto& [board, title, value] : kCases) {
        // The prepared answer holds two boards. The first, of type 99, isn't the one asked for and
        // must be passed over, which is why exactly one row is expected. The name has a tag in it
        // that must appear as plain text.
        practice.answerOnce("c11800",
            fmt::format("s11800 {{ type: 99 page: 1 total_page: 1 rank_lists {{ rank_num: 1 name: '别榜' }} }} "
                        "s11800 {{ type: {} page: 1 total_page: 1 my_value: 5 rank_lists {{ rank_num: 4 name: '<b>八戒' sort_key: 385 "
                        "sort_key_extra: 3 }} }}",
                board));
        UIManager::addTipLayer(UIer::create("openrank.OpenServerRankList", Args(board)));
        run(0.5);
        EXPECT_EQ(text("Text_Title"), title);
        EXPECT_EQ(text("Text_xuhao1"), "未上榜");
        ASSERT_EQ(shown<ListView>("ListView_PaiHang").items().size(), 1u);
        const Node& row = *shown<ListView>("ListView_PaiHang").item(0);
        EXPECT_EQ(textOf(*row.find("Text_juese")), "<b>八戒");
        EXPECT_EQ(row.find("Text_zhanli")->isShown(), value != nullptr);
        // A null pointer can't be compared as text, so in that case both sides become empty.
        EXPECT_EQ(value ? textOf(*row.find("Text_zhanli")) : "", value ? value : "");
        tap("ButtonClose");
        run(0.5);
    }
}

TEST_F(Contests, TheJourneyIsPlayedInItsWindow) {
    // The role is made a day old, so the second tab is locked for want of points and not for its
    // date.
    player().role().set_reg_time(practice.time() - kDay);
    opening.c12530();
    run(1);
    open(kJourney);
    EXPECT_TRUE(NewFunctionManager::isLocked(tab(2)));
    auto& list = shown<ListView>("ListView_LieBiao");
    ASSERT_EQ(list.items().size(), 6u);
    // Goals of the first day have keys below 200. How many are already due depends on the role, so
    // the test counts them.
    const int64_t due = std::ranges::count_if(
        opening._sevenTripList, [](const auto& cell) { return cell.first < 200 && cell.second.status() == OpenServerController::Due; });
    ASSERT_GE(due, 1);
    // Goals that are due stand at the top of the list, so the first rows are the ones to claim.
    for (int i = 0; i < due; ++i) list.item(static_cast<size_t>(i))->find("Button_LingQu")->tap();
    run(1);
    EXPECT_EQ(text("Text_huoyuedu"), std::to_string(due * 10));
    // Each goal gives 10 points and the second day needs 30: three goals open the tab, two leave
    // it at 20 and locked.
    EXPECT_EQ(NewFunctionManager::isLocked(tab(2)), due < 3);

    // A prize on the bar: a tap tells about it, or claims it.
    auto& boxes = shown("Node_JiangLi");
    const auto tapBox = [&](size_t at) {
        boxes.children().at(at)->find("Image_2")->children().front()->tap();
        run(1);
    };
    tapBox(1);
    EXPECT_TRUE(isShown("Panel_chongwu"));
    // One request for each goal and none for the box, so the tap on a prize out of reach only told
    // about it. The call also clears the list for the next count.
    EXPECT_THAT(requests<msg::c12532>(), testing::SizeIs(due));
    // Only the client is told of 60 points, while the server's record is emptied. The tap must
    // still send a request, since the client goes by what it was told.
    push("s12530 { day: 2 proc: 60 }");
    run();
    player().state<msg::KeptOpenGoals>().clear_points();
    tapBox(0);
    EXPECT_EQ(requests<msg::c12532>().size(), 1u);
}

TEST_F(Contests, EachDayOfLoginHasItsGift) {
    open(kLogin);
    auto& days = shown<ListView>("List_Tian");
    const auto caption = [&](size_t day) { return days.item(day)->find<Button>("Button_LingQu")->title(); };
    ASSERT_EQ(days.items().size(), 7u);
    EXPECT_EQ(caption(1), "明日可领");
    EXPECT_EQ(caption(2), "未达成");
    const int64_t dews = held(22625);
    // Two taps in a row, but the five pieces may come only once.
    for (int i = 0; i < 2; ++i) days.item(0)->find("Button_LingQu")->tap();
    run(1);
    EXPECT_EQ(held(22625), dews + 5);
    EXPECT_EQ(caption(0), "已领取");
    player().endDay();
    // endDay() changes the server's records; the event tells the client that the night has passed.
    // Then the second gift, at index 1, can be claimed.
    EventManager::dispatch(EVENT_IN_THE_SMALL_HOURS_24);
    run(1);
    EXPECT_EQ(caption(1), "领取");
}

TEST_F(Contests, TheTimeOnlineWinsPrizes) {
    open(kOnline);
    EXPECT_FALSE(shown<Button>("Button_ChouJiang").isTouchable());
    // 25 minutes are 1500 seconds, enough for the prizes at 5 and 15 minutes. The request after it
    // brings the new time to the client.
    player().today<msg::KeptOnline>().set_seconds(25 * 60);
    opening.c12528();
    run(1);
    const auto taken = [this](int minutes) { return opening._onlineList[minutes].is_take() != 0; };
    tap("Button_ChouJiang");
    // A second tap while the light runs must not start another draw.
    tap("Button_ChouJiang");
    run(1);
    EXPECT_FALSE(taken(5));  // the light still runs
    run(4);
    EXPECT_TRUE(taken(5));
    // Asks for the 5 minutes again past the window, so the refusal comes from the server.
    opening.c12529(1, 5);
    run();
    EXPECT_EQ(toast(), "您已领取过该奖励");
    shown<ListView>("List_BuZhou").item(1)->tap();
    run(0.5);
    tap("Button_ChouJiang");
    run(0.5);
    // Closing the window in the middle of a draw must still bring the prize of the 15 minutes.
    tap("ButtonClose");  // the prize is the role's, though nobody waits for the light
    run(1);
    EXPECT_TRUE(taken(15));
    // With 5 and 15 minutes taken, nothing is left to claim at 25, so the icon has no dot.
    EXPECT_FALSE(IconMenu::get()->hasRedTips("BtnZaiXianJiangLi"));
    player().endDay();
    opening.c12528();
    run();
    EXPECT_FALSE(taken(5)) << "a new day";
}
