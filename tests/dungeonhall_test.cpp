// The dungeon hall: its pages, and what the tabs share, seen in the first of them.
#include "core/system/GlobalManager.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/social/TeamController.h"
#include "ctrl/world/DungController.h"
#include "practice/RoleRecord.h"
#include "tests/Game.h"

namespace {

// Tests the dungeon hall, window 516, on small tables of its own. The fixture sets these tables
// before a role enters; open() then resets the used runs and loads the window, and tell() changes
// counts and grades later by pushing s11130. The tests tap their way through and check what is
// shown or which requests the client has sent. Reading requests also empties them, so each check
// sees only what came after the previous one.
enum { Token = 30501, SweepCard = 30505 };

struct DungeonHall : testing::Test, Game {
    DungeonHall() {
        // The levels are chosen around the roles below: at 140 dungeon 2 is the highest open one
        // of type 37, at 99 type 38 is just out of reach, and at 430 both dungeons of type 44 are
        // open.
        table("dungeon",
            R"({"1": {"bid": 1, "type": 37, "lev": 70}, "2": {"bid": 2, "type": 37, "lev": 120, "enterCost": [30501, 1]}, "3": {"bid": 3, "type": 37, "lev": 200},
                             "4": {"bid": 4, "type": 38, "lev": 100, "sweepLv": 110, "sweepCost": [30505, 1]}, "5": {"bid": 5, "type": 38, "lev": 200},
                             "6": {"bid": 6, "type": 44, "lev": 371}, "7": {"bid": 7, "type": 44, "lev": 420}})");
        table("misc",
            R"({"dung_class": {"37": [1, 2, 3], "38": [4, 5]}, "dung_count_type": {"37": 1, "38": 1, "44": 1}, "pet_sweep_min_dung": 5})");
        // The last number of typeCnt is the number of runs, so type 37 has one and shows "1/1".
        // Only type 38 has an entry in buyCnt, which is why runs can be bought there and not for
        // type 37.
        table("dungBox", R"({"show": [[{}, {}, {}], [{}, {}, {}]], "temple": [{"bid": 6}, {"bid": 7}],
                             "panel": {"37": [{"layerId": 516, "tab": [1, 3]}], "38": [{"layerId": 516, "tab": [1, 2]}], "44": [{"layerId": 516, "tab": [2, 3]}]},
                             "typeCnt": {"37": [[0, 9, 1]], "38": [[0, 9, 2]], "44": [[0, 9, 2]]}, "buyCnt": {"1": {"38": {"gold": 50, "vip": [[0, 9, 1]]}}}})");
    }
    // Takes the role's level first, not a window number. The counts are told before the window
    // loads, so that it is built with no run used.
    void open(int lev, Tag tab, bool buys = false) {
        enter(lev);
        for (int type : {37, 38, 44}) tell(type, 0);
        UIManager::loadUILayer(516, tab, buys);
        run(0.5);
    }
    // Runs that were used of a type, and the grades in its dungeons.
    void tell(int type, int used, const std::string& grades = "") {
        // The doubled braces are fmt's way of writing a single one: tell(38, 2) pushes "s11130 {
        // type: 38 times: 2 }".
        push(fmt::format("s11130 {{ type: {} times: {} {} }}", type, used, grades));
        run();
        // Throws away the sweeps and entries asked for so far. A test that wants to count them has
        // to do so before its next tell().
        requests<msg::c11138>(), requests<msg::c11100>();
    }
    std::string runsLeft() { return text("Text_Num"); }
    bool offersRuns() { return isShown("Button_GouMai"); }
    int sweeps() { return static_cast<int>(requests<msg::c11138>().size()); }
    static bool asksForItem() { return isShown("SourceTips"); }
};

}  // namespace

TEST_F(DungeonHall, OpensOnItsTabAndOffersARunOnlyThere) {
    open(140, Tag{1, 3}, true);
    shown("PanelPage").find("ListView_BiaoQian")->find("Button2")->tap();  // this tab comes later
    run(0.5);
    EXPECT_TRUE(isShown("Btn_DanRen"));
    // The wish to buy came with the tab the hall was opened on, so changing over to this one
    // offers nothing. Opened directly on it, the hall does offer a run.
    EXPECT_FALSE(offersRuns());
    UIManager::loadUILayer(516, Tag{1, 2}, true);
    run(0.5);
    EXPECT_TRUE(offersRuns());
}

TEST_F(DungeonHall, TellsWhoeverOpenedItThatThePlayerClosedIt) {
    enter(140);
    int closed = 0;
    const std::function<void()> call = [&] { ++closed; };
    UIManager::loadUILayer(516, Tag{1, 2}, call);
    run(0.5);
    UIManager::loadUILayer(516, Tag{1, 2}, call);  // replaced: nobody has closed it
    run(0.5);
    EXPECT_EQ(closed, 0);
    tap("ButtonClose");
    run(0.5);
    // One and not two: the window that was replaced has dropped its call for good.
    EXPECT_EQ(closed, 1);
    EXPECT_FALSE(isShown("Btn_TiaoZhan"));
}

TEST_F(DungeonHall, MarksThePagesAndTabsWhereRunsAreLeft) {
    open(140, Tag{1, 2});
    auto& dungeons = DungController::getInstance();
    // Sets every tab, so that no dot lit by the role's own state is left over and tab 3 alone
    // decides.
    for (int tab = 1; tab <= 7; ++tab) dungeons.setRedPointSingle(tab, tab == 3);
    for (int tab = 1; tab <= 3; ++tab) dungeons.setRedPointTeam(tab, false);
    const auto marked = [this](const char* tab) { return GM::hasRedPoint(&shown(tab)); };
    // The button of the whole page, which is marked while one of its tabs is. The same node is
    // asked again after the dot of tab 3 has gone.
    Node& single = *shown("ListView_BiaoQian").find("Button1");
    EXPECT_TRUE(GM::hasRedPoint(&single));
    EXPECT_TRUE(marked("Button3"));
    dungeons.setRedPointSingle(3, false);
    EXPECT_FALSE(GM::hasRedPoint(&single));
    EXPECT_FALSE(marked("Button3"));
}

TEST_F(DungeonHall, MarksOnlyWhatTheRoleMayEnter) {
    // One level short of dungeon 4, which asks for 100, but enough for dungeon 1 at 70. Hence tab
    // 3 is marked and tab 2 is not.
    open(99, Tag{1, 2});
    auto& dungeons = DungController::getInstance();
    EXPECT_TRUE(dungeons.redListSingle[3]);
    EXPECT_FALSE(dungeons.redListSingle[2]);
    RoleRecord& role = record();
    // Adds exactly the experience that is missing, so the role rises to level 100 and tab 2 lights
    // up. The team tab needs 371 and stays dark.
    role.addExp(role.base().exp_max() - role.all.assets().exp());
    run();
    EXPECT_TRUE(dungeons.redListSingle[2]);
    EXPECT_FALSE(dungeons.redListTeam[3]);
}

TEST_F(DungeonHall, TheSilkHoleTakesAToken) {
    open(140, Tag{1, 3});
    tell(37, 0);
    EXPECT_EQ(text("Text_DengJiXianZhi"), "120级");  // the highest that the role has reached
    EXPECT_EQ(runsLeft(), "1/1");
    tap("Btn_TiaoZhan");
    // No token is held yet, so nothing may be sent.
    EXPECT_TRUE(requests<msg::c11100>().empty());
    shown<ListView>("ListView_Button").item(0)->find("Button_MuBan")->tap();  // it is on sale
    run();
    tap("Btn_TiaoZhan");
    const auto sent = requests<msg::c11100>();
    ASSERT_EQ(sent.size(), 1u);
    EXPECT_EQ(sent[0].dung_bid(), 2);

    // The only run is used and none can be bought for this type, so the tap ends in a toast.
    tell(37, 1);
    EXPECT_EQ(runsLeft(), "0/1");
    tap("Btn_TiaoZhan");
    EXPECT_TRUE(requests<msg::c11100>().empty());
    EXPECT_EQ(toast(), "今日次数已用完，且无法继续购买");
}

TEST_F(DungeonHall, ASweepWaitsForWhatItCosts) {
    open(140, Tag{1, 2});
    // A grade in dungeon 4 alone is not enough: pet_sweep_min_dung names dungeon 5, whose level
    // 200 appears in the toast.
    tell(38, 0, "list { bid: 4 star: 1 }");
    tap("Btn_DanRen");
    EXPECT_EQ(toast(), "通关200级副本后可扫荡");
    tell(38, 0, "list { bid: 4 star: 1 } list { bid: 5 star: 4 }");
    tap("Btn_DanRen");
    run(0.5);
    tap("ButtonYes");
    run(0.5);
    EXPECT_TRUE(asksForItem());
    EXPECT_EQ(sweeps(), 0);
    // Closes only the hint about the missing item. The question beneath stays open, and its price
    // turns to "1/1" as soon as the card arrives.
    tapBeside();
    hold(SweepCard, 1);
    EXPECT_EQ(shown("ItemPrice").find<RichText>("")->plainText(), "1/1");
    tap("ButtonYes");
    run();
    EXPECT_EQ(sweeps(), 1);
    EXPECT_FALSE(isShown("ButtonYes"));

    UIManager::closeRunningUILayer(392);  // what it has brought
    // Both runs of type 38 are used now, so the same button leads to buying more instead of to a
    // sweep.
    tell(38, 2);
    tap("Btn_DanRen");
    run(0.5);
    EXPECT_TRUE(offersRuns());
}

TEST_F(DungeonHall, ATeamIsTurnedToItsDungeon) {
    open(430, Tag{2, 3});
    tell(44, 0);
    auto& team = TeamController::getInstance();
    const auto& own = RoleController::getInstance().roleBaseVo;
    // The role leads its own team; the leader is named by role id and server id together, so both
    // are set.
    team.teamInfo.set_team_id(7);
    team.teamInfo.set_leader_id(own.rid);
    team.teamInfo.set_leader_srv_id(own.srv_id);
    team.teammateInfo.resize(2);
    // The team is set to dungeon 6, while a role of level 430 gets dungeon 7. The request must
    // carry the other values on unchanged and replace only the 6.
    team.teamTarget = {.lv = 371, .maxLv = 500, .typeId = 7, .arg2 = 6, .power = 5};
    requests<msg::c11217>(), requests<msg::c11226>();
    tap("Btn_TiaoZhan");
    const auto targets = requests<msg::c11217>();
    ASSERT_EQ(targets.size(), 1u);
    EXPECT_EQ(targets[0].ShortDebugString(), "type: 7 lev: 371 max_lev: 500 arge2: 7 power: 5");
    EXPECT_EQ(requests<msg::c11226>().size(), 1u);

    // The target fits already, so no c11217 may go out. With one member left, c11226 waits for the
    // player's yes.
    team.teamTarget.arg2 = 7;
    team.teammateInfo.resize(1);
    tap("Btn_TiaoZhan");
    run(0.5);
    EXPECT_TRUE(requests<msg::c11226>().empty());  // asks first, alone
    tap("ButtonYes");
    EXPECT_TRUE(requests<msg::c11217>().empty());
    EXPECT_EQ(requests<msg::c11226>().size(), 1u);
}
