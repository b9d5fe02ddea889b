// Teams, with the people of the practice server.
#include "core/config/GameConfig.h"
#include "core/config/TeamTargetConfig.h"
#include "core/pop/ChatLinks.h"
#include "core/scene/EntityManager.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/social/ChatController.h"
#include "ctrl/social/TeamController.h"
#include "ctrl/start/SetController.h"
#include "ctrl/world/SceneController.h"
#include "gui/common/PlayerMenu.h"
#include "practice/People.h"
#include "practice/world/Land.h"
#include "tests/LostAnswer.h"

using namespace GameConfig;

namespace {

constexpr int kTeams = 301, kApplications = 306, kAbyss = 20000, kTrial200 = 21002;

// Test bodies call run, push, tap and requests straight on themselves, as the fixture is a Game as
// well. gtest builds a new fixture for each TEST_F, so enter(120) runs before the body. 120 is
// also the level that later expectations rest on.
struct Teams : testing::Test, Game {
    Teams() { enter(120); }
    static TeamController& team() { return TeamController::getInstance(); }
    static bool isOpen(int ui) { return UIManager::getRunningUILayer(ui); }

    // The request goes out first and run(1) leaves time for its answer. ASSERT_TRUE leaves only
    // this helper when it fails, so the calling test then goes on without a team.
    void found(int type = TeamType::demon, int dungeon = kAbyss) {
        team().c11200({.typeId = type, .arg2 = dungeon});
        run(1);
        ASSERT_TRUE(team().isTeamCreated());
    }
    // Lets others join by switching c11219 on, waits in up to 40 steps of run(1) until enough are
    // there, then switches it off so that the team stops growing. More than the wanted number may
    // have come by then, hence the check with GE.
    void fillTo(int members) {
        team().c11219(1);
        for (int i = 0; i < 40 && team().getTeammateCount() < members; ++i) run(1);
        team().c11219(0);
        run(1);
        ASSERT_GE(team().getTeammateCount(), members);
    }
    // Gives the fields without braces, so that the same text fits into mems, away_list and s11221
    // alike.
    std::string own() const { return fmt::format("role_id: {} srv_id: '1'", rid); }
    // Of the players 11 and 12 and the own role; 11 leads it.
    void beMember() {
        // The members come in the order 3, 2, 1 on purpose of the index field: tests expect the
        // leader, index 1, at teammateInfo[0] and role 12 at teammateInfo[2], so the list has to
        // be sorted by index and not by arrival.
        push(
            "s11201 { team_id: 5 leader_id: 11 leader_srv_id: '1' type: 2 arge2: 20000 req_lev: 20 req_max_lev: 120 }"
            "s11202 { mems { role_id: 12 srv_id: '1' index: 3 name: '丙' is_online: 1 } mems { " +
            own() +
            " index: 2 is_online: 1 }"
            " mems { role_id: 11 srv_id: '1' index: 1 name: '甲' is_online: 1 away_list { " +
            own() + " is_away: 1 } } }");
        run();
    }
    // The tests see push types 0 and 3 in teamInviteList and 2 in teamApplyList. For an
    // application, teamId is the own team; for an invitation it is the team that invites. Doubled
    // braces are how fmt writes a single one.
    void invite(int who, int push_type, int teamId, int arge = kAbyss) {
        push(fmt::format(
            "s11204 {{ push_type: {} type: 2 arge: {} team_id: {} Mem {{ role_id: {} srv_id: '1' name: '某人' lev: 100 career: 1 }} }}",
            push_type, arge, teamId, who));
        run();
    }
};

// Keeps the order of the list, so one comparison covers who is in it, in which order, and that
// nobody is there twice.
std::vector<int64_t> ids(const std::vector<TeamInvite>& list) {
    std::vector<int64_t> all;
    for (const TeamInvite& one : list) all.push_back(one.player.role_id());
    return all;
}
using Ids = std::vector<int64_t>;

}  // namespace

// Needs no entered role, as only the configuration is read. The pair {7, 8} is the fallback: it
// comes back unchanged for 20050, which has no row, while a row that is found replaces it.
TEST(TeamTargets, TellWhomATeamTakes) {
    Game game;
    const auto levels = [](int type, int dungeon, int lev) {
        const TeamLevels found = TeamTargetConfig::levels(TeamTargetConfig::getDataByTypeIdAndArg2(type, dungeon), lev, {7, 8});
        return std::pair(found.lv, found.maxLv);
    };
    // The numbers fit a range of 50 levels to either side of the role: 70 - 50 = 20 and 70 + 50 =
    // 120. The trial below has its own fixed range, whatever the role's level.
    EXPECT_EQ(levels(TeamType::demon, kAbyss, 70), std::pair(20, 120));
    EXPECT_EQ(levels(TeamType::trial, kTrial200, 70), std::pair(200, 370));
    EXPECT_EQ(levels(TeamType::bookSoul, 20050, 70), std::pair(7, 8));
    std::vector<size_t> groups;
    // An entry either is a target itself (row is set) and counts as 1, or holds several targets
    // and counts as many as it has.
    for (const TeamTargetGroup& group : TeamTargetConfig::getTargetData()) groups.push_back(group.row ? 1 : group.group.size());
    EXPECT_EQ(groups, (std::vector<size_t>{1, 1, 6, 1, 1, 3}));
}

// --- What the server tells

TEST_F(Teams, FollowTheServer) {
    beMember();
    EXPECT_EQ(team().getTeammateIndex(rid, "1"), 2);
    EXPECT_EQ(team().getCurTeamStatus(), TeamController::team_member);
    EXPECT_EQ(team().teamTarget.name, "东海魔渊");
    // The leader's entry is the one marked away, because the own role stands in his away_list.
    EXPECT_TRUE(team().teammateInfo[0].is_away());
    EXPECT_EQ(text("Text_renshu"), "X3");

    // Both messages are merged into the known members. A missing is_online reads as 0, so role 12
    // goes offline while the others stay. In s11214, key 5 sets the level and key 11 the name; the
    // unknown key 77 and the unknown member 99 must change nothing.
    push(
        "s11202 { mems { role_id: 12 srv_id: '1' } }"  // offline; the others stay
        "s11214 { mem { role_id: 11 srv_id: '1' list { key: 5 val: 99 } list { key: 11 text: '乙' } list { key: 77 val: 1 } } mem { "
        "role_id: 99 } }");
    run();
    ASSERT_EQ(team().getTeammateCount(), 3);
    EXPECT_FALSE(team().teammateInfo[2].is_online());
    EXPECT_EQ(team().teammateInfo[0].name() + std::to_string(team().teammateInfo[0].lev()), "乙99");

    // Reading the requests also takes them out, so this call drops the earlier ones and the count
    // below starts at zero.
    practice.requests<msg::c11218>();
    push("s11201 { team_id: 5 leader_id: " + std::to_string(rid) + " leader_srv_id: '1' type: 5 arge2: 20050 req_lev: 1 }");
    run();
    EXPECT_TRUE(team().isTeamLeader());
    EXPECT_EQ(team().getTeammateIndex(rid, "1"), 1);  // in the former leader's place
    EXPECT_EQ(requests<msg::c11218>().size(), 1u);  // nobody joins without the new leader's knowledge
    EXPECT_EQ(team().teamTarget.arg2, kAbyss);  // a target without a row changes nothing
    invite(31, 2, 5);
    EXPECT_EQ(ids(team().teamApplyList), Ids{31});
    // No run() is needed before the check: push has handled the message when it returns.
    push("s11201 { team_id: 5 leader_id: 11 leader_srv_id: '1' type: 2 arge2: 20000 }");
    EXPECT_EQ(ids(team().teamApplyList), Ids()) << "the new leader's matter";

    // Code 0 in s11206 is a refusal that only shows its message, so the team remains, now without
    // role 12. Code 1 further down is what ends it.
    push("s11209 { role_id: 12 srv_id: '1' } s11206 { code: 0 msg: '战斗中不能离队' }");
    run();
    EXPECT_EQ(team().getTeammateCount(), 2);
    EXPECT_EQ(toast(), "战斗中不能离队");
    push(fmt::format("s11010 {{ said {{ rid: 11 srv_id: '1' channel: {} msg {{ type: 1 msg: '走' }} }} }}", +ChatChannel::team));
    // Held by reference, so that the last check of this test reads the live count. That entry has
    // to be set to 0 in place; erasing it would leave the reference dangling.
    const auto& unread = ChatController::getInstance().msgTipsCount().at(ChatChannel::team);
    EXPECT_EQ(unread, 1);
    push("s11206 { code: 1 }");
    run();
    EXPECT_FALSE(team().isTeamCreated());
    EXPECT_FALSE(isShown("Text_renshu"));
    EXPECT_EQ(unread, 0) << "the lines are gone, too";
}

TEST_F(Teams, KeepOneInvitationForEachTeam) {
    // Finds an icon by its tag among the items of the scene's icon list.
    const auto hasIcon = [](int id) {
        for (Node* icon : Stage::scene()->find<ListView>("ListView_TuBiao")->items())
            if (icon->tag() == id) return true;
        return false;
    };
    // Role 21 and role 23 both invite to team 7. The later one replaces the earlier and goes to
    // the end, which leaves {22, 23}.
    invite(21, 0, 7);
    invite(22, 0, 8);
    invite(23, 0, 7);
    EXPECT_EQ(ids(team().teamInviteList), (Ids{22, 23}));
    EXPECT_TRUE(hasIcon(1));
    // Unlike a new invitation, push type 3 changes the entry of team 8 where it stands, so it is
    // still at index 0.
    invite(22, 3, 8, kTrial200);  // its target is another one now
    EXPECT_EQ(team().teamInviteList[0].arge2, kTrial200);
    EXPECT_FALSE(hasIcon(1));

    open(kTeams, Tag{2});
    practice.requests<msg::c11205>();
    // Refuses the first entry only: one c11205 for team 8 goes out and the invitation to team 7
    // stays.
    tap("Button_no");
    run();
    const auto answers = requests<msg::c11205>();
    ASSERT_EQ(answers.size(), 1u);
    EXPECT_EQ(answers[0].team_id(), 8);
    EXPECT_EQ(ids(team().teamInviteList), Ids{23});

    // With setting 6 on, an invitation is answered at once and never enters the list. It is
    // switched off again because the next invitation has to get there.
    SetController::getInstance().playerSets(6, true);
    invite(24, 0, 9);
    EXPECT_EQ(requests<msg::c11205>().size(), 1u);  // agreed at once
    EXPECT_EQ(ids(team().teamInviteList), Ids{23});
    SetController::getInstance().playerSets(6, false);
    UIManager::closeAllRunningUILayer();
    team().clearInviteAndApplyList();
    // Team 5 is the very team that beMember() puts the role into, so its invitation is settled by
    // joining and the icon has to go.
    invite(11, 0, 5);
    EXPECT_TRUE(hasIcon(1));
    beMember();  // by the list of teams
    EXPECT_FALSE(hasIcon(1));
}

TEST_F(Teams, AnswerOneApplicationAtATime) {
    found();
    const auto id = static_cast<int>(team().teamInfo.team_id());
    // The practice server lets somebody apply by itself in this time. Clearing the list afterwards
    // leaves room for exactly the applications pushed below.
    run(5);  // somebody of the server's own
    team().clearInviteAndApplyList();
    // Role 31 applies twice but is kept once, at the place of the later application: {32, 31, 33}.
    for (int who : {31, 32, 31, 33}) invite(who, 2, id);
    EXPECT_EQ(ids(team().teamApplyList), (Ids{32, 31, 33}));
    open(kApplications);
    tap("Button_no");
    EXPECT_EQ(ids(team().teamApplyList), (Ids{31, 33}));
    // The leader is the same as before, so this repeated message must keep the applications. Only
    // a change of leader empties the list.
    push(fmt::format("s11201 {{ team_id: {} leader_id: {} leader_srv_id: '1' type: 2 arge2: 20000 }}", id, rid));
    run();
    EXPECT_EQ(ids(team().teamApplyList), (Ids{31, 33}));
    practice.requests<msg::c11205>();
    // One tick answers both remaining applications, 31 and 33, with a c11205 each. The window
    // closes since nothing is left to decide.
    tap("CheckBox_huang");
    run();
    EXPECT_EQ(requests<msg::c11205>().size(), 2u);
    EXPECT_FALSE(isOpen(kApplications));

    invite(34, 2, id);
    EXPECT_TRUE(team().newApplyNotic);
    // Role 34 now appears among the members, which settles his open application and takes back the
    // notice.
    push(fmt::format("s11202 {{ mems {{ role_id: {} srv_id: '1' }} mems {{ role_id: 34 srv_id: '1' }} }}", rid));
    EXPECT_FALSE(team().newApplyNotic) << "he has joined by the leader's invitation";
}

// --- Finding one

TEST_F(Teams, AreFoundInTheHall) {
    open(kTeams, kTrial200);
    const auto asked = requests<msg::c11216>();
    // Opening the window may ask more than once, so only the latest request is compared.
    EXPECT_EQ(asked.back().arge(), kTrial200);
    EXPECT_TRUE(isShown("Image_wuduiwu_bg"));  // the role is too young for them
    open(kTeams, kAbyss);
    EXPECT_FALSE(isShown("Image_wuduiwu_bg"));
    Node& apply = shown("Button_shenqing");
    apply.tap();
    EXPECT_EQ(text("Text_shenqing"), "已申请");
    EXPECT_FALSE(apply.isTouchable());
    tap("Button_shuaxin");
    run(0.2);
    EXPECT_EQ(text("Text_shenqing"), "申  请") << "once more, if it was turned down";
    run(4);
    EXPECT_GE(team().getTeammateCount(), 2);
    EXPECT_TRUE(isShown("Row_DuiYou"));  // the window turns to the own team
    tap("Button_likai");
    run(1);
    EXPECT_TRUE(isShown("ListView_team"));
}

TEST_F(Teams, AreListedInTheHallAlsoWhenTheFirstAnswerWasLost) {
    loseAnswer(*this, [this] { open(kTeams, kAbyss); });
    EXPECT_TRUE(isShown("Button_shenqing"));
}

TEST_F(Teams, AreFoundedForAWholeTarget) {
    // Dungeon 0 names just the kind of target. Neither button may found a team then: the toast
    // asks for a particular target and no c11200 is sent.
    open(kTeams, 0, TeamType::trial);
    tap("Button_chuangjian");
    tap("Button_zidong");
    EXPECT_EQ(toast(), "请先选择一个具体的目标");
    EXPECT_TRUE(requests<msg::c11200>().empty());
    // Level 40 meets the lower end of the range: 40 - 50 would be negative and becomes 1, while 40
    // + 50 gives 90.
    RoleController::getInstance().roleBaseVo.lev = 40;
    team().c11200({.typeId = TeamType::demon, .arg2 = kAbyss});
    run();
    const auto sent = requests<msg::c11200>();
    ASSERT_EQ(sent.size(), 1u);
    EXPECT_EQ(std::pair(sent[0].lev(), sent[0].max_lev()), std::pair(1, 90));
}

TEST_F(Teams, AreJoinedFromTheChat) {
    found();
    // The parts between the bars are the event, the role, its server and the team. This link names
    // the own team, so it ends in a toast.
    ChatLinks::hrefFunc(fmt::format("{}|{}|1|{}", ChatEvent::teamrequest, rid, team().teamInfo.team_id()));
    EXPECT_EQ(toast(), "您已在该队伍中");
    practice.requests<msg::c11203>();
    ChatLinks::hrefFunc(fmt::format("{}|77|1|4711", ChatEvent::teamrequest));
    EXPECT_NE(asked().find("退出当前队伍"), std::string::npos);
    // Agreeing does both steps in order: the role leaves its team, and then a single request goes
    // out for team 4711.
    tap("ButtonYes");
    run(1);
    EXPECT_FALSE(team().isTeamCreated());
    const auto sent = requests<msg::c11203>();
    ASSERT_EQ(sent.size(), 1u);
    EXPECT_EQ(sent[0].team_id(), 4711);
}

TEST_F(Teams, GrowByThePlayerMenu) {
    const msg::SceneRole other = somebody(3, 100);
    PlayerMenu::show({.rid = other.rid(), .srv_id = other.srv_id()}, {300, 300});
    run(1);
    Node* invites = nullptr;
    // The row is found by its tag, so the test depends neither on the order of the menu nor on its
    // wording.
    for (Node* row : shown<ListView>("ListView_1").items())
        if (row->tag() == PlayerActions::invite_team) invites = row;
    ASSERT_TRUE(invites);
    invites->tap();
    // There was no team before. The invitation has to found one with the own role as leader, and
    // the other player needs some time to accept.
    run(4);
    EXPECT_TRUE(team().isTeammate(other.rid(), other.srv_id()));
    EXPECT_TRUE(team().isTeamLeader());
}

// --- Matching

TEST_F(Teams, MatchForADungeon) {
    int begun = 0;
    const auto count = [&begun] { ++begun; };
    team().dungeonAutoMatch(TeamType::demon, kAbyss, count);
    run(0.5);
    EXPECT_EQ(begun, 1);
    EXPECT_TRUE(team().isTeammateMatching());
    // Ends the running search and opens the team window, whose button the loop below uses.
    team().dungSingleMatch(kAbyss);
    run(0.5);
    EXPECT_FALSE(team().isTeammateMatching());
    EXPECT_TRUE(isOpen(kTeams));
    // The same button starts the search and stops it. The loop ends on false, so nothing is
    // running afterwards.
    for (const bool matches : {true, false}) {
        tap("Button_zidong");
        run(0.5);
        EXPECT_EQ(team().isTeammateMatching(), matches);
    }

    found();
    open(kTeams);
    for (const bool matches : {true, false}) {
        tap("Button_zidong");
        run(0.5);
        EXPECT_EQ(team().isLeaderMatching(), matches);
    }
    practice.requests<msg::c11217>();
    // The team already has this target, so matching begins without a c11217. The trial below is
    // another target and needs exactly one, with that trial's levels.
    team().dungeonAutoMatch(TeamType::demon, kAbyss, count);
    run(0.5);
    EXPECT_TRUE(requests<msg::c11217>().empty());
    EXPECT_TRUE(team().isLeaderMatching());
    team().dungeonAutoMatch(TeamType::trial, kTrial200, count);
    run(0.5);
    const auto sent = requests<msg::c11217>();
    ASSERT_EQ(sent.size(), 1u);
    EXPECT_EQ(std::pair(sent[0].lev(), sent[0].max_lev()), std::pair(200, 370));
    // Counts one callback for each of the three calls of dungeonAutoMatch up to here; the taps on
    // the button add none.
    EXPECT_EQ(begun, 3);

    team().c11206();
    run(1);
    // The role is a plain member now. Matching is the leader's right, so the call ends in a toast
    // and sends no c11219.
    beMember();
    practice.requests<msg::c11219>();
    team().dungeonAutoMatch(TeamType::demon, kAbyss, count);
    run(0.5);
    EXPECT_EQ(toast(), "您不是队长，不能自动匹配");
    EXPECT_TRUE(requests<msg::c11219>().empty());
}

TEST_F(Teams, EndTheSearchForOthers) {
    team().dungeonAutoMatch(TeamType::demon, kAbyss, {});
    run(0.5);
    EXPECT_TRUE(team().isTeammateMatching());
    found();
    EXPECT_FALSE(team().isTeammateMatching());
    // A search started while the role is in a team must not stay on. Otherwise, after leaving, it
    // could bring the role into another team; the ten seconds below check that none comes.
    team().c11211(TeamType::demon, kAbyss, 1);  // begun in the same moment
    run(0.5);
    EXPECT_FALSE(team().isTeammateMatching());
    team().c11206();
    run(10);
    EXPECT_FALSE(team().isTeamCreated());
}

TEST_F(Teams, CallEveryTenSeconds) {
    found();
    // The second call is held back and only shows the toast. c11228 has a wait of its own and goes
    // through right after it. With 10.1 seconds gone c11212 is free again, which makes two sent
    // out of three calls.
    team().c11212();
    team().c11212();
    EXPECT_EQ(toast(), "你的操作太频繁了,休息下吧！");
    team().c11228();
    EXPECT_EQ(toast(), "已催促队长开始副本");
    run(10.1);
    team().c11212();
    run();
    EXPECT_EQ(requests<msg::c11212>().size(), 2u);
}

// --- Into the dungeon

TEST_F(Teams, AgreeBeforeTheyEnter) {
    const std::string check = "s11226 { sec: 30 }";
    beMember();
    push(check);
    run(0.5);
    EXPECT_EQ(text("Text_fubenming"), "东海魔渊 Lv.20-Lv.120");
    EXPECT_EQ(text("Text_miao"), "30秒");
    // The panels follow the members' index: 1 is the leader, 2 the own role, 3 role 12. A name
    // appears once its member has agreed.
    EXPECT_EQ(shown("Panel_juese1").find<Label>("Text_renming")->text(), "甲");  // the leader has agreed
    EXPECT_EQ(shown("Panel_juese3").find<Label>("Text_renming")->text(), "");
    push("s11221 { role_id: 12 srv_id: '1' is_ready: 1 }");
    run();
    EXPECT_EQ(shown("Panel_juese3").find<Label>("Text_renming")->text(), "丙");
    // With the half second above, a little over 29.4 of the 30 seconds are gone. The rest of about
    // 0.6 is rounded up and shows as 1.
    run(28.9);
    EXPECT_EQ(text("Text_miao"), "1秒");
    run(1);
    EXPECT_FALSE(isShown("Text_miao"));
    // Nobody has tapped anything: when the time runs out the window closes and agrees for the
    // role.
    auto sent = requests<msg::c11221>();
    ASSERT_EQ(sent.size(), 1u);
    EXPECT_EQ(sent[0].is_ready(), 1);

    push(check);
    run(0.5);
    // A missing is_ready reads as 0, a refusal. One refusal ends the check for the whole team, and
    // the toast names who it was.
    push("s11221 { role_id: 12 srv_id: '1' }");
    run();
    EXPECT_FALSE(isShown("Text_miao"));
    EXPECT_EQ(toast(), "丙拒绝进入副本");

    push(check);
    // The window has to outlive the change of scene, since the check is still running.
    Land::enter(player(), 10402);  // a quest walks on through the portal
    run(3);
    EXPECT_TRUE(isShown("Text_miao"));
    push("s11209 { role_id: 11 srv_id: '1' }");  // the own role moves up
    EXPECT_TRUE(shown("Panel_juese1").find("Image_Wo")->isVisible());
    EXPECT_FALSE(shown("Panel_juese2").find("Image_Wo")->isVisible());
    push("s11206 { code: 1 msg: '您被请离了队伍' }");
    EXPECT_FALSE(isShown("Text_miao"));

    beMember();
    // The own role gets index 4 while the window has only three places. The button therefore has
    // to follow the own answer itself and not the state of a panel. The members stand before the
    // check in the push, so they are known when the window opens.
    push(
        "s11202 { mems { role_id: 11 srv_id: '1' index: 1 } mems { role_id: 12 srv_id: '1' index: 2 } mems { role_id: 13 srv_id: '1' "
        "index: 3 } mems { " +
        own() + " index: 4 } }" + check);
    run(0.5);
    EXPECT_TRUE(shown<Button>("Button_queding").isTouchable());
    push("s11221 { " + own() + " is_ready: 1 }");
    EXPECT_FALSE(shown<Button>("Button_queding").isTouchable()) << "though the fourth one has no place";
}

TEST_F(Teams, OfPlayersNearByAreKnown) {
    run(3);
    Player* other = nullptr;
    // Takes some player other than the own role; the three seconds before give the others time to
    // appear.
    for (Player& player : EntityManager::getInstance().getPlayers())
        if (!player.isRole()) other = &player;
    ASSERT_TRUE(other);
    push(fmt::format("s11229 {{ rid: {} srv_id: '{}' team_id: 5 }}", other->id, other->srv_id));
    EXPECT_EQ(other->vo()->team_id, 5);
}

TEST_F(Teams, FightAlong) {
    found();
    fillTo(3);
    open(kTeams);
    // The own role leads and so counts as agreed. The others give their answers within the time
    // that runs below.
    tap("Button_kaishi");
    run(1);
    EXPECT_TRUE(isShown("Text_miao"));
    run(13);
    EXPECT_EQ(SceneController::getInstance().sceneMode, SceneMode::dungeon);
    for (const msg::TeamMember& member : TeamController::getInstance().teammateInfo)  // they may be out of sight, after other beasts
        EXPECT_TRUE(member.role_id() == player().role().rid() || Land::of(player()).somebodyHere(member.role_id())) << member.name();
    int lost = 0;
    EventManager::on(*this, EVENT_TEAM_QUIT, [&lost] { ++lost; });
    // Losing the connection has to report the end of the team once, not again while connecting
    // anew. Afterwards the server's list brings back the same three members.
    practice.cut();
    run(10);
    EXPECT_EQ(lost, 1);
    EXPECT_EQ(team().getTeammateCount(), 3);  // the server tells about it again
}

TEST_F(Teams, AreAskedAgainAfterALostConnection) {
    team().dungeonAutoMatch(TeamType::demon, kAbyss, {});
    // The search may take a while until a team led by somebody else is ready, so the test waits
    // for the window and not for a fixed time.
    for (int i = 0; i < 30 && !isShown("Text_miao"); ++i) run(1);  // somebody else leads
    ASSERT_TRUE(isShown("Text_miao"));
    // The lost connection closes the window of the old check. Urging the leader with c11228 then
    // has to bring a new one.
    practice.cut();
    run(8);
    EXPECT_FALSE(isShown("Text_miao"));
    team().c11228();
    run(3);
    EXPECT_TRUE(isShown("Text_miao"));
}

TEST_F(Teams, TakeAnotherTarget) {
    found();
    UIManager::addTipLayer(UIer::create("team.TeamSetUI"));
    run(0.5);
    // The own role has level 120, and 120 - 50 = 70.
    EXPECT_EQ(shown("Panel_min").find<Label>("Text_ShuLiang")->text(), "70");  // as the team has it
    for (const char* key : {"Button_9", "Button_9", "Button_9", "Button_9"}) {
        // The digit keys are tapped open through the number whenever they are not on the screen.
        if (!isShown(key)) shown("Panel_min").find("Image_ShuLiang")->tap();
        tap(key);
    }
    tap("Button_Hao");
    tap("Button_queding");
    run();
    const auto sent = requests<msg::c11217>();
    ASSERT_EQ(sent.size(), 1u);
    // Four nines are typed, but 999 is the most that goes out. Only the lower level was touched;
    // the upper one follows it to 999, so the range never ends below its start.
    EXPECT_EQ(std::pair(sent[0].lev(), sent[0].max_lev()), std::pair(999, 999));
    EXPECT_EQ(sent[0].arge2(), kAbyss);
}
