// Two players in one world: the own client, and another one without a window.
#include "chat.pb.h"
#include "core/config/GameConfig.h"
#include "core/figure/Drop.h"
#include "core/network/Neter.h"
#include "core/scene/EntityManager.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/social/ChatController.h"
#include "ctrl/social/FriendsController.h"
#include "ctrl/social/TeamController.h"
#include "ctrl/world/SceneController.h"
#include "dungeon.pb.h"
#include "icefire.pb.h"
#include "marry.pb.h"
#include "practice/RoleRecord.h"
#include "practice/contests/IceFire.h"
#include "practice/guild/Guilds.h"
#include "practice/server/Companion.h"
#include "practice/world/Fields.h"
#include "role.pb.h"
#include "skill.pb.h"
#include "team.pb.h"
#include "tests/Game.h"

using namespace GameConfig;

namespace {

constexpr int kAbyss = 20000, kCity = 10401;

// The companion is a member, so it is made after the base with the practice server and before the
// constructor's body lets the own client enter. Requests of the own client go through its
// controllers, those of the companion directly to the server. heard() hands out what has come
// since it was last asked for that message, and many counts below rest on that.
struct Together : testing::Test, Game {
    Companion bajie{practice, "八戒", 120};
    Together() { enter(120); }
    static TeamController& team() { return TeamController::getInstance(); }

    // Whoever leads founds the team, the other one joins. With bajie as leader, his team takes
    // applicants by itself, and the player applies with type 1 and the team's id. Otherwise the
    // player invites with type 0, and bajie answers with the id from the invitation. The runs
    // between are needed, since each step uses what the one before has brought. A failed assertion
    // at the end leaves only this helper, and the test goes on.
    void teamUp(bool bajieLeads = false) {
        if (bajieLeads) bajie.send<msg::c11200>([](auto& r) { r.set_type(TeamType::demon), r.set_arge2(kAbyss), r.set_can_auto_join(1); });
        else team().c11200({.typeId = TeamType::demon, .arg2 = kAbyss});
        run(0.5);
        if (bajieLeads) team().c11203(bajie.rid(), "1", 1, bajie.heard<msg::s11201>().at(0).team_id());
        else {
            team().c11203(bajie.rid(), "1", 0, 0);
            run(0.5);
            const auto invitation = bajie.heard<msg::s11204>().at(0);
            bajie.send<msg::c11205>([&](auto& r) { r.set_type(1), r.set_answer(1), r.set_team_id(invitation.team_id()); });
        }
        run(0.5);
        ASSERT_TRUE(team().isTeammate(bajie.rid(), "1"));
    }
    // Only for the time bajie is in the team, since the entry found is used without a check.
    const msg::TeamMember& mate() const { return *std::ranges::find(team().teammateInfo, bajie.rid(), &msg::TeamMember::role_id); }
    // Asks the own client what it shows, not the server who is on the map; the two differ in a
    // crowd.
    bool sees(int64_t id) const {
        for (const Player& one : EntityManager::getInstance().getPlayers())
            if (one.vo()->id == id) return true;
        return false;
    }
};

}  // namespace

// What a boss leaves is for who has slain it, also when he has lost the connection meanwhile, and his team.
TEST_F(Together, ABossLeavesNothingForOthers) {
    // The boss appears on the player's own cell and falls to one blow as strong as its whole
    // health, so the player alone has slain it. The result is how many messages of drops bajie has
    // heard of it.
    const auto slay = [this] {
        Land& land = Land::of(player());
        Land::Beast& boss = *land.summon(39000, placeOf(player()).cell);
        land.hurt(boss, boss.look.hp(), &player());
        run(0.5);
        return bajie.heard<msg::s10325>().size();
    };
    bajie.send<msg::c10302>();
    run(0.5);
    EXPECT_EQ(slay(), 0U);
    const msg::DropGroup found = Land::of(player()).drops().at(0).group;
    // Real ids, read from the server's land, which bajie was never told. Asking for them must
    // bring him no answer.
    bajie.send<msg::c10326>([&](auto& r) { r.set_id(found.id()), r.set_item_id(found.item(0).id()); });
    EXPECT_TRUE(bajie.heard<msg::s10326>().empty()) << "he can only have guessed it";
    // The player loses the connection while his drop lies there, and has to see it again once he
    // is back.
    practice.cut();
    bajie.comeBack();
    run(5);
    EXPECT_GT(EntityManager::getInstance().getDrops().size(), 0);
    // The first boss fell before there was a team, the second falls to both. So the return below
    // brings bajie one message, although he has heard nothing of the first.
    teamUp();
    EXPECT_GE(slay(), 1U);
    bajie.leave();
    bajie.comeBack();
    run(0.3);
    EXPECT_EQ(bajie.heard<msg::s10325>().size(), 1U) << "what lies there is still his";
}

// --- Teams

TEST_F(Together, ATeamGoesOnWithoutWhoIsOffline) {
    teamUp();
    bajie.leave();
    run(1);
    EXPECT_FALSE(mate().is_online());
    team().c11212();  // calls for more
    team().c11226();
    // Time enough for the ready check and the way into the dungeon. It must not wait for an answer
    // from who is offline.
    run(8);
    EXPECT_EQ(SceneController::getInstance().sceneMode, SceneMode::dungeon);

    bajie.comeBack();
    run(1);
    EXPECT_TRUE(mate().is_online());
    // Back in the world but not in the dungeon where the leader is: online and away at once.
    EXPECT_TRUE(mate().is_away());
    bajie.leave();
    run(1);
    // He has gone offline again before this, since taking somebody out of the team has to work
    // without his connection too.
    team().c11208(bajie.rid(), "1");
    run(1);
    EXPECT_FALSE(team().isTeammate(bajie.rid(), "1"));
}

TEST_F(Together, WhoIsLostInADungeonFindsItsResult) {
    constexpr int kTrial = 21000;
    teamUp();
    team().c11217({.typeId = TeamType::trial, .arg2 = kTrial});
    team().c11226();
    run(1);
    // Both have to be in the dungeon before bajie is lost, so he answers the ready check like a
    // player.
    bajie.send<msg::c11221>([](auto& r) { r.set_is_ready(1); });
    run(8);
    bajie.leave();
    Land& land = Land::of(player());
    // Beasts may come in several waves. Each turn slays all within 1000 and leaves three seconds
    // for the next ones, up to 20 times or until layer 321 opens.
    for (int i = 0; i < 20 && !UIManager::getRunningUILayer(321); ++i) {
        for (Land::Beast* beast : land.beastsNear(placeOf(player()).cell, 1000)) land.hurt(*beast, beast->look.hp(), &player());
        run(3);
    }
    // With the player gone as well, the dungeon stands empty for a minute. The result has to be
    // kept apart from it for who is offline.
    Neter::send<msg::c11101>();  // nobody is there any more
    run(60);
    // The first return brings the result once, the second none, so telling it also uses it up.
    for (const size_t told : {1, 0}) {
        bajie.comeBack();
        run(1);
        EXPECT_EQ(bajie.heard<msg::s11103>().size(), told);
        bajie.send<msg::c11101>();
        run(1);
        bajie.leave();
        run(1);
    }
}

TEST_F(Together, ANewLeaderHearsWhoHasApplied) {
    Companion shaseng(practice, "沙僧", 120);
    teamUp();
    // The application goes to the player, who leads at this time. He leaves it unanswered and
    // hands the lead to bajie, who then has to be told of it although it was never sent to him.
    shaseng.send<msg::c11203>([this](auto& r) { r.set_role_id(rid), r.set_type(1), r.set_team_id(team().teamInfo.team_id()); });
    run(0.5);
    team().c11210(bajie.rid(), "1");
    run(0.5);
    EXPECT_EQ(bajie.heard<msg::s11204>().at(0).mem().role_id(), shaseng.rid());
}

TEST_F(Together, SomebodyElseLeadsWhenTheLeaderIsGone) {
    teamUp(true);
    bajie.leave();
    run(1);
    // Both calls come while bajie still counts as leader. About four seconds after he has left the
    // lead has not moved; a minute later it has, so a short loss of connection does not cost it.
    team().c11212();  // calls in the name of who is offline
    team().c11228();
    run(3);
    EXPECT_EQ(toast(), "队长不在线");
    EXPECT_FALSE(team().isTeamLeader());
    run(60);
    EXPECT_TRUE(team().isTeamLeader());
}

TEST_F(Together, WhoJoinsDuringTheReadyCheckIsAskedToo) {
    teamUp();
    Companion shaseng(practice, "沙僧", 120);
    team().c11226();
    run(1);
    ASSERT_EQ(bajie.heard<msg::s11226>().size(), 1u);
    // The same answer is sent twice. First there is no invitation it could belong to, and it is
    // refused; after c11203 it lets shaseng in.
    const auto join = [&] {
        shaseng.send<msg::c11205>([this](auto& r) { r.set_type(1), r.set_answer(1), r.set_team_id(team().teamInfo.team_id()); });
    };
    join();
    run(0.5);
    EXPECT_EQ(shaseng.heard<msg::s11205>().at(0).msg(), "该请求已失效") << "nobody has invited him";
    team().c11203(shaseng.rid(), "1", 0, 0);
    run(0.5);
    join();
    run(1);
    // The time left, not a new start: one second passed after the check began and twice half a
    // second since, so 28 are left of 30.
    EXPECT_EQ(shaseng.heard<msg::s11226>().at(0).sec(), 28);
    for (Companion* one : {&bajie, &shaseng}) one->send<msg::c11221>([](auto& r) { r.set_is_ready(1); });
    run(6);
    // The addresses are compared and not the maps, since two copies of a dungeon share the number
    // of their map.
    EXPECT_EQ(&Land::of(player()), &Land::of(shaseng.player()));
    EXPECT_EQ(SceneController::getInstance().sceneMode, SceneMode::dungeon);
}

TEST_F(Together, TheReadyCheckTellsWhyItEnds) {
    teamUp();
    team().c11226();
    run(1);
    // Going offline during the check ends it for all. The player is told who it was, and the layer
    // of the check closes by itself.
    bajie.leave();
    run(1);
    EXPECT_EQ(toast(), "八戒已离线，准备已取消");
    EXPECT_FALSE(UIManager::getRunningUILayer(342));
}

TEST_F(Together, TheLeaderIsFollowedWhereOneMayGo) {
    teamUp(true);
    // Put there by the server at the cell where one arrives, so that following has a plain map as
    // its aim.
    const Cell there = Land::find(practice, 10501)->bornCell();
    Land::enter(bajie.player(), 10501, &there);
    team().c11224();
    run(1);
    EXPECT_EQ(&Land::of(player()), &Land::of(bajie.player()));

    // Now the leader is in a dungeon. The player must be refused with a reason and stay on 10501,
    // where he followed before.
    bajie.send<msg::c11100>([](auto& r) { r.set_dung_bid(kAbyss); });
    run(1);
    team().c11224();
    run(1);
    EXPECT_EQ(toast(), "队长所在之处无法直接前往");
    EXPECT_EQ(placeOf(player()).map, 10501);
}

TEST_F(Together, ANewTeamShowsOnceBesideItsDungeon) {
    constexpr int kTeams = 301;
    open(516, Tag{2});
    teamUp();
    EXPECT_TRUE(UIManager::getRunningUILayer(kTeams));
    // Closed by hand, so that anything that opens it again shows below. The change of map that
    // follows brings news of a teammate, but no new team.
    UIManager::closeRunningUILayer(kTeams);
    Land::enter(bajie.player(), 10501);
    run(3);
    EXPECT_FALSE(UIManager::getRunningUILayer(kTeams)) << "the other one has only passed a portal";
}

TEST_F(Together, TheyCallEachOther) {
    teamUp(true);
    // Thrown away: whatever came while the team was formed must not be taken for the call that
    // follows.
    bajie.heard<msg::s11000>();
    team().c11228();
    run(3);
    EXPECT_EQ(bajie.heard<msg::s11000>().at(0).msg(), "悟空催促您开始副本");
    bajie.send<msg::c11223>();
    run(1);
    EXPECT_EQ(toast(), "队长召唤您前往他的身边");

    // Once he has left he is alone again and can stand in the list that the player asks for. He
    // has to come first in it.
    bajie.send<msg::c11206>();
    team().c11215(3);
    int64_t first = 0;
    // May be registered after the request, as the answer comes with the next run(). Without an
    // answer first stays 0 and the comparison fails.
    EventManager::onMessage<msg::s11215>(*this, [&first](const msg::s11215& d) { first = d.list(0).role_id(); });
    run(1);
    EXPECT_EQ(first, bajie.rid());
}

// --- Chat

TEST_F(Together, LinesReachWhomTheyAreFor) {
    Companion shaseng(practice, "沙僧", 120);
    teamUp();
    // Shaseng is on another map and in no team, bajie near and in the team. So the two tell apart
    // how far a channel reaches.
    Land::enter(shaseng.player(), 10501);
    run(1);
    const auto say = [this](int channel) {
        msg::ChatPart text;
        text.set_type(ChatEvent::text);
        text.set_msg("俺老孙来也");
        msg::c11010 line;
        line.set_channel(channel);
        *line.add_msg() = text;
        Neter::send(line);
        run();
    };
    const struct {
        // How many lines bajie and shaseng hear of one said there. Team and near reach bajie
        // alone. The guild's channel reaches neither, as no guild is shared.
        int channel;
        size_t near, far;
    } cases[] = {{ChatChannel::world, 1, 1}, {ChatChannel::team, 1, 0}, {ChatChannel::near, 1, 0}, {ChatChannel::faction, 0, 0}};
    for (const auto& c : cases) {
        say(c.channel);
        EXPECT_EQ(bajie.heard<msg::s11010>().size(), c.near) << c.channel;
        EXPECT_EQ(shaseng.heard<msg::s11010>().size(), c.far) << c.channel;
    }
}

TEST_F(Together, WhoHasBlockedTheOtherHearsNothingOfHim) {
    Guilds::join(practice, *Guilds::find(practice, 1), seenAs(player()));
    record().base().set_guild_position(1);
    // Three ways to address somebody, each with its own message to bajie. All three arriving makes
    // 3. As heard() empties what it counts, the second call begins at 0 again.
    const auto call = [this] {
        Neter::send<msg::c11022>([this](auto& r) { r.set_to_rid(bajie.rid()), r.set_to_srv_id("1"), r.set_emo_id(1); });
        Neter::send<msg::c11420>([this](auto& r) { r.set_rid(bajie.rid()), r.set_srv_id("1"); });
        team().c11203(bajie.rid(), "1", 0, 0);
        run(1);
        return bajie.heard<msg::s11022>().size() + bajie.heard<msg::s11421>().size() + bajie.heard<msg::s11204>().size();
    };
    EXPECT_EQ(call(), 3u);
    bajie.send<msg::c11608>([this](auto& r) { r.set_rid(rid); });
    EXPECT_EQ(call(), 0u);
}

TEST_F(Together, OnlyWhoBelongsThereSpeaksInGuildAndTeam) {
    // A reference to the server's own guild, so the player who joins in the next line is among its
    // members when they are counted at the end.
    const msg::KeptGuild& guild = *Guilds::find(practice, 1);
    Guilds::join(practice, *Guilds::find(practice, 1), seenAs(player()));
    teamUp();
    // Sets, so that who speaks often counts once.
    std::map<int, std::set<int64_t>> speakers;
    EventManager::onMessage<msg::s11010>(*this, [&](const msg::s11010& d) { speakers[d.said().channel()].insert(d.said().rid()); });
    for (const int channel : {ChatChannel::team, ChatChannel::faction}) Neter::send<msg::c11010>([&](auto& r) { r.set_channel(channel); });
    run(4);
    EXPECT_EQ(speakers[ChatChannel::faction].size(), 2u) << "somebody answers";
    // Up to here the guild spoke only when spoken to. Now others may also begin by themselves, and
    // for 100 seconds none of them may speak in the name of bajie or from outside the guild.
    practice.isChatQuiet = false;
    run(100);
    EXPECT_EQ(speakers[ChatChannel::team], std::set{rid}) << "the other one is a player";
    for (const int64_t one : speakers[ChatChannel::faction]) EXPECT_EQ(std::ranges::count(guild.members(), one, &msg::GuildMember::rid), 1);
}

TEST_F(Together, OnlyWhoIsNearSpeaksNearby) {
    // Nobody may begin by himself here, or the five answers to five lines could not be counted.
    practice.isChatQuiet = true;
    Land::enter(player(), kCity);
    run(1);
    int answers = 0;
    EventManager::onMessage<msg::s11010>(*this, [&](const msg::s11010& d) {
        // The player hears his own lines too; they are no answers.
        if (d.said().rid() == rid) return;
        ++answers;
        // Null when the speaker is not on the player's land, which must fail like a distance of 60
        // or more.
        const Cell* at = Land::of(player()).cellOf({d.said().rid(), d.said().srv_id()});
        EXPECT_TRUE(at && MapPoint::getDistance(*at, placeOf(player()).cell) < 60) << d.said().name();  // he may have gone on
    });
    for (int i = 0; i < 5; ++i) {
        Neter::send<msg::c11010>([](auto& r) { r.set_channel(ChatChannel::near); });
        run(4);
    }
    EXPECT_EQ(answers, 5);
}

TEST_F(Together, ANewNameReachesWhoKnowsIt) {
    teamUp();
    bajie.send<msg::c11600>([this](auto& r) { r.add_list()->set_rid(rid); });
    run(1);
    // Bajie has asked to be friends, and this accepts. The new name then has to reach two lists
    // kept apart, the team and the friends.
    FriendsController::getInstance().c11602(bajie.rid(), "1", true);
    run(1);
    bajie.send<msg::c10232>([](auto& r) { r.set_new_name("悟能"); });
    run(3);
    EXPECT_EQ(mate().name(), "悟能");
    EXPECT_EQ(FriendsController::getInstance().getFriendInfo(bajie.rid(), "1")->name, "悟能");
}

// --- On the maps

TEST_F(Together, NobodyFliesThroughClosedGates) {
    // He has no window, so the server's place tells whether he got there. He aims at the cell
    // where one arrives, so a refusal is due to the map and not to the cell.
    const auto fliesTo = [this](int map) {
        const Cell cell = Land::find(practice, map)->bornCell();
        bajie.send<msg::c10329>([&](auto& r) { r.set_map_bid(map), r.set_x(cell.x), r.set_y(cell.y), r.set_is_free(1); });
        run(0.5);
        return placeOf(bajie.player()).map == map;
    };
    for (const int map : {Fields::kWedding, Fields::kDen, IceFire::kBattle, 30100}) EXPECT_FALSE(fliesTo(map)) << map;
    // An open map as a counter-test: the refusals above are not for every flight.
    EXPECT_TRUE(fliesTo(10501));
    // The other direction: the server puts him inside, and from there he must not fly out to the
    // city.
    for (const auto& [map, copy] : {std::pair(30100, 7), {IceFire::kBattle, 0}}) {
        Land::enter(bajie.player(), map, nullptr, copy);
        EXPECT_FALSE(fliesTo(kCity)) << map;
    }
}

TEST_F(Together, OnTheBattlefieldTheyFight) {
    teamUp();
    run(9 * 60);
    bajie.send<msg::c12250>();
    Neter::send<msg::c12250>();
    run(4 * 60);
    // The battlefield has dissolved the team. Otherwise the blow below would go against a
    // teammate.
    EXPECT_FALSE(team().isTeamCreated());
    ASSERT_EQ(&Land::of(player()), &Land::of(bajie.player()));
    // On the same cell, so that the blow cannot miss for want of reach.
    placeOf(bajie.player()).cell = placeOf(player()).cell;
    for (Practice::Player* one : {&player(), &bajie.player()}) RoleRecord::of(*one).wake();
    Neter::send<msg::c10401>([this](auto& r) {
        r.set_skill_bid(10000), r.set_target_type(ObjectType::PLAYER), r.set_target_id(bajie.rid()), r.set_target_srv_id("1");
    });
    run();
    const auto blows = bajie.heard<msg::s10408>();
    // Others fight there as well, so the player's own blow is picked out by its user before its
    // target is looked at.
    const auto own = std::ranges::find(blows, rid, &msg::s10408::user_id);
    ASSERT_NE(own, blows.end());
    EXPECT_EQ(own->target_infos(0).target_id(), bajie.rid());
}

TEST_F(Together, ElsewhereTheyFightAsTheirModesHaveIt) {
    constexpr int kNeutral = 20101;
    for (Practice::Player* one : {&player(), &bajie.player()}) Land::enter(*one, kNeutral);
    run(2);
    placeOf(bajie.player()).cell = placeOf(player()).cell;
    const auto strike = [](int64_t whom) {
        msg::c10401 stroke;
        stroke.set_skill_bid(10000);
        stroke.set_target_type(ObjectType::PLAYER);
        stroke.set_target_id(whom);
        stroke.set_target_srv_id("1");
        return stroke;
    };
    // Changes the mode of whoever sends it. Here bajie alone does so; the player remains peaceful
    // to the end.
    const auto setMode = [](int mode) {
        msg::c10216 request;
        request.set_mode(mode);
        return request;
    };
    RoleRecord &own = record(), &his = RoleRecord::of(bajie.player());
    const int64_t hp = own.hp(), hisHp = his.hp();
    // Both strike while both are peaceful, and the health noted before must stay the same on both
    // sides.
    Neter::send(strike(bajie.rid()));
    bajie.send(strike(rid));
    run(2);
    EXPECT_EQ(std::pair(own.hp(), his.hp()), std::pair(hp, hisHp)) << "both are peaceful";
    bajie.send(setMode(RoleMode::Team));
    bajie.send(strike(rid));
    run(0.5);
    EXPECT_LT(own.hp(), hp);
    // The player strikes back from the button without having changed his mode. Having been struck
    // is enough.
    tap("Text_JiSha");
    run(2);
    EXPECT_LT(his.hp(), hisHp) << "who was struck may strike back";
}

TEST_F(Together, WhoBeginMarriedAtTheSameTimeHaveDifferentSpouses) {
    // Keeps both connections open until the end, so that the first role is still there when the
    // second looks for a spouse.
    std::vector<std::shared_ptr<Practice::Player>> players;
    std::set<int64_t> spouses;
    for (const char* name : {"白龙马", "红孩儿"}) {
        msg::LoginRole role;
        role.set_srv_id("1");
        role.set_name(name);
        role.set_career(1);
        role.set_lev(360);
        const int64_t own = practice.accounts().add(name, role).rid();
        players.push_back(practice.connect());
        players.back()->logIn(name, "1");
        players.back()->enter(*practice.accounts().find(name, "1", own));
        // Called for what it does and not for its result: it makes the record before a client has
        // asked for anything.
        RoleRecord::of(*players.back());  // its client still loads
        // A set, so a spouse given twice would leave one entry where two are expected.
        spouses.insert(players.back()->state<msg::KeptMarriage>().obj());
    }
    EXPECT_EQ(spouses.size(), 2u);
}

TEST_F(Together, TheyLookAtEachOthersEquipment) {
    msg::s10209 seen;
    // Holds the latest answer. Both requests below use it, each after its own run().
    EventManager::onMessage<msg::s10209>(*this, [&seen](const msg::s10209& d) { seen = d; });
    RoleController::getInstance().c10209(bajie.rid(), "1");
    run();
    EXPECT_EQ(seen.player_info().eqms_size(), RoleRecord::of(bajie.player()).store(BagCode::Equip)->items_size());
    RoleController::getInstance().c10209(somebody(5, 200).rid(), "1");
    run();
    EXPECT_EQ(seen.player_info().eqms_size(), 9);
}

TEST_F(Together, InACrowdTeammatesAndWhoIsNearAreSeen) {
    Land::enter(player(), kCity);
    run(1);
    // The corner is 12 from the player. Later bajie stands at 18, behind the whole crowd, so that
    // distance alone decides against him.
    const Cell here = placeOf(player()).cell, corner = Land::of(player()).openNear(here, 12);
    // Owns the companions, as each has to stay connected while the crowd is needed.
    std::deque<std::unique_ptr<Companion>> crowd;
    const auto put = [&](Companion& one, Cell at) { Land::enter(one.player(), kCity, &at); };
    for (int i = 0; i < 25; ++i) put(*crowd.emplace_back(std::make_unique<Companion>(practice, fmt::format("妖{}", i), 60)), corner);
    run(5);
    // 25 are on the map, but the client is shown 15 at most. The places are therefore contested in
    // what follows.
    EXPECT_LE(EntityManager::getInstance().getPlayers().size(), 15u);
    put(bajie, here);
    run(5);
    EXPECT_TRUE(sees(bajie.rid())) << "he is near";
    put(bajie, Land::of(player()).openNear(here, 18));
    run(5);
    EXPECT_FALSE(sees(bajie.rid())) << "others are nearer";
    // Bajie stays at 18 where he was just left out. Only the team is new, and it goes before
    // distance.
    teamUp();
    run(5);
    EXPECT_TRUE(sees(bajie.rid())) << "he is in the team";
}
