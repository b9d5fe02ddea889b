/*
 * Keeps the teams of players and of the server's own people: how they are founded, filled, led,
 * asked whether they are ready and sent into a dungeon or a duel. The teams live in one map in the
 * practice's state; a handler finds the player's team there, changes it and tells the connected
 * members. Whoever joins a standing team passes through join, whoever goes passes through leave,
 * and both take a running ready check into account. A check begins in start or askForDuel, gathers
 * replies in answer and goes on in enterWhenReady once nobody is waited for. Delayed steps carry a
 * team's id and look it up again, since it may be gone by then.
 */
#include "practice/social/Teams.h"

#include <algorithm>

#include "core/config/GameConfig.h"
#include "core/config/TeamTargetConfig.h"
#include "core/system/GetConfig.h"
#include "engine/base/Format.h"
#include "practice/social/Chat.h"
#include "practice/social/Friends.h"
#include "practice/world/Dungeons.h"
#include "practice/world/Land.h"
#include "role.pb.h"
#include "team.pb.h"
#include "topduel.pb.h"

using namespace GameConfig;
using Player = Practice::Player;

namespace {

constexpr int kFull = 4, kOpenTeams = 3;  // those that wait for members, for each target
// People who look for a team take the numbers 700 to 759, see newcomer; the guild's take 800 to
// 807, see c11215. The two ranges must stay apart, or one person would turn up in both roles.
constexpr int kPeople = 700, kMembers = 800, kNear = 8;  // first numbers of the people who look for a team, and who are in the guild
constexpr double kThinks = 2, kComes = 4, kFirstInvitation = 90;
constexpr int kAbyss = 20000;  // a dungeon for everybody
constexpr int kAnswersWithin = 30, kDuelWithin = 15, kEntersAfter = 3;
// The server waits this much longer than the clients are told, so that an answer sent at the very
// end of their countdown still counts.
constexpr double kLate = 3;  // clients answer by themselves at the end
constexpr double kLeadsFrom = 60;  // seconds without a connection after which somebody else leads
constexpr int kInvitesFrom = 60;  // role levels
constexpr double kLooksAfter = 2;  // how often the members' life is told

// isAway: one of the server's people, who waits elsewhere.
struct Member {
    int64_t rid = 0;
    bool isReady = false, isAway = false;
};
// The message info doubles as the team's stored state: leader, target, limits and switches are set
// in it and it is sent as it stands. After a change to it the members must be told, or their
// clients keep the old values.
struct Team {
    msg::s11201 info;
    std::vector<Member> members;
    // A moment on the practice's clock, not a duration. No timer ends the check: once now reaches
    // this value isChecking is false, and 0 ends it at once.
    double checkEnds = 0;  // the ready check, while one runs
    // While set, the check is about a duel, and the questions and answers go out as s12212 and
    // s12213 instead of s11226 and s11221.
    std::function<void()> duel;  // what follows one for the peak duel
    std::string whereabouts;  // of the players, as the team was told
    // Role ids with an open request. An answer in c11205 counts only if its id is still in the
    // matching set, and takes it out; join clears both.
    std::set<int64_t> invited, applicants;  // who may still be let in
    size_t seats() const { return info.type() == TeamType::marry ? 2 : kFull; }
    bool isFull() const { return members.size() >= seats(); }
};
// One for the whole practice. Adding or erasing other teams leaves pointers into the map valid, so
// a Team& may be held while more are founded; it dangles only when that very team is erased.
struct All {
    std::map<int64_t, Team> teams;
    int64_t lastId = 0;
    int people = 0;  // who have come from somewhere
};

std::map<int64_t, Team>& teams(Practice& practice) { return practice.state<All>().teams; }
Team* find(Practice& practice, int64_t id) {
    const auto found = teams(practice).find(id);
    return found == teams(practice).end() ? nullptr : &found->second;
}
// Searches the members of the teams one by one. The first hit is enough, because join refuses
// whoever is in a team already and the handlers check before they found one.
Team* teamOf(Practice& practice, int64_t rid) {
    for (auto& [id, team] : teams(practice))
        if (std::ranges::find(team.members, rid, &Member::rid) != team.members.end()) return &team;
    return nullptr;
}
Team* teamOf(Player& player) { return teamOf(player.practice(), player.role().rid()); }
bool isLeader(const Team& team, Player& player) { return team.info.leader_id() == player.role().rid(); }

// Connected players only, in member order. The server's people and members who have lost their
// connection are left out, so the result can be shorter than the team, or empty.
std::vector<Player*> playersIn(Practice& practice, const Team& team) {
    std::vector<Player*> players;
    for (const Member& member : team.members)
        if (Player* player = practice.player(member.rid)) players.push_back(player);
    return players;
}
// The server's people count as present although they have no Player; a real member needs a
// connection.
bool isThere(Practice& practice, int64_t rid) { return isSomebody(rid) || practice.player(rid); }
bool isChecking(Practice& practice, const Team& team) { return practice.now() < team.checkEnds; }
void tell(Practice& practice, const Team& team, const google::protobuf::Message& message) {
    for (Player* player : playersIn(practice, team)) player->send(message);
}

// Somebody who has not been in a team yet, of about that level.
msg::SceneRole newcomer(Practice& practice, int lev) {
    const int number = practice.state<All>().people++;
    return somebody(kPeople + number % 60, std::max(1, lev + practice.random(-4, 6)));
}

template <class Message> void describe(Message& message, const msg::SceneRole& who) {
    message.set_role_id(who.rid());
    introduce(message, who);
}

// Whether a member is too far from a player to be led or followed on foot.
bool isAwayFrom(Practice& practice, const Member& member, Player& player) {
    if (isSomebody(member.rid)) return member.isAway;
    Player* other = practice.player(member.rid);
    return !other || &Land::of(*other) != &Land::of(player);
}

// One piece for each member, such as "12.1 - " for a player in copy 1 of map 12 and a member who
// is no connected player. Only compared with the text kept in the team, so that tellLife notices
// when somebody changes maps.
std::string whereabouts(Practice& practice, const Team& team) {
    std::string all;
    for (const Member& member : team.members) {
        Player* player = practice.player(member.rid);
        all += player ? fmt::format("{}.{} ", placeOf(*player).map, placeOf(*player).copy) : "- ";
    }
    return all;
}

void tellMembers(Practice& practice, Team& team) {
    // Kept before anything is sent, so the next tellLife compares with what the members are being
    // told now and doesn't send the list again.
    team.whereabouts = whereabouts(practice, team);
    msg::s11202 list;
    for (size_t i = 0; i < team.members.size(); ++i) {
        const Member& member = team.members[i];
        const auto who = knownPerson(practice, member.rid);
        if (!who) continue;
        msg::TeamMember& entry = *list.add_mems();
        describe(entry, *who);
        // Counts from 1 and follows the position in the team, so a member who was skipped above
        // leaves a gap rather than shifting those behind him.
        entry.set_index(static_cast<int>(i) + 1);
        entry.set_hp(who->hp());
        entry.set_hp_max(who->hp_max());
        entry.set_realm(who->realm());
        entry.set_is_online(isThere(practice, member.rid));
        entry.set_is_ready(member.isReady);
        // One list goes to all, yet distance differs for each reader. So every entry carries a
        // flag for each connected player, with his id to find his own.
        for (Player* player : playersIn(practice, team)) {
            auto* away = entry.add_away_list();
            away->set_role_id(player->role().rid());
            away->set_srv_id(player->role().srv_id());
            away->set_is_away(isAwayFrom(practice, member, *player));
        }
    }
    tell(practice, team, list);
}

// What a player looks for a team for.
struct Match {
    // Type 0 means that the player looks for nothing; that is also the state after a search has
    // ended.
    int type = 0, dungeon = 0;
};

void tellMatch(Player& player, const Match& of, bool isMatching, int flag = 0) {
    msg::s11211 answer;
    answer.set_type(of.type);
    answer.set_arge(of.dungeon);
    answer.set_is_match(isMatching);
    answer.set_flag(flag);
    player.send(answer);
}

// The full news after somebody has joined or come back: first the team, then its members. A search
// still open is cleared in the same step that reports it as ended, which also makes a waiting
// seekTeam give up.
void tellTeam(Practice& practice, Team& team) {
    tell(practice, team, team.info);
    tellMembers(practice, team);
    for (Player* player : playersIn(practice, team))  // who is in one looks for none
        if (player->state<Match>().type) tellMatch(*player, std::exchange(player->state<Match>(), {}), false);
}

// To all, for the case that they see him.
void tellTeamOf(Practice& practice, int64_t rid, int64_t teamId) {
    msg::s11229 news;
    news.set_rid(rid);
    news.set_srv_id(personOf(practice, rid).value_or(msg::SceneRole()).srv_id());
    news.set_team_id(teamId);
    for (Player* player : practice.players()) player->send(news);
}

// The caller must make sure that the leader is in no team yet, and tells the members afterwards,
// once the remaining settings are in place. The leader starts out ready, and a lower level limit
// below 1 is raised to 1.
Team& found(Practice& practice, const msg::SceneRole& leader, int type, int dungeon, TeamLevels levels) {
    const int64_t id = ++practice.state<All>().lastId;
    Team& team = teams(practice)[id];
    team.info.set_team_id(id);
    team.info.set_leader_id(leader.rid());
    team.info.set_leader_srv_id(leader.srv_id());
    team.info.set_type(type);
    team.info.set_arge2(dungeon);
    team.info.set_req_lev(std::max(1, levels.lv));
    team.info.set_req_max_lev(levels.maxLv);
    team.members = {{leader.rid(), true}};
    tellTeamOf(practice, leader.rid(), id);
    return team;
}

// Declared early because join and leave, further up, have to carry on a ready check that is
// running.
void askReady(Practice& practice, const Team& team, int64_t rid, double thinks);
void enterWhenReady(Practice& practice, Team& team);

// Does nothing, without a word, when the team is full or that one is already in a team. Callers
// who owe the player a reason check beforehand, as c11205 does; the delayed ones rely on this
// line, since things may have changed while they waited.
void join(Practice& practice, Team& team, int64_t rid) {
    if (team.isFull() || teamOf(practice, rid)) return;
    team.members.push_back({.rid = rid, .isAway = isSomebody(rid)});
    team.invited.erase(rid);
    team.applicants.erase(rid);
    tellTeamOf(practice, rid, team.info.team_id());
    // Ends the automatic search too: lookForMembers reads this switch on its next round and stops.
    if (team.isFull()) team.info.set_is_auto_match(0);
    tellTeam(practice, team);
    // The newcomer isn't ready, so the check now waits for him as well. Without a question of his
    // own he would hold it up until the time runs out.
    if (isChecking(practice, team)) askReady(practice, team, rid, kThinks);
}

// Asks the leader whether that one may join.
void tellWish(Practice& practice, const Team& team, const msg::SceneRole& who) {
    Player* leader = practice.player(team.info.leader_id());
    if (!leader) return;
    msg::s11204 wish;
    wish.set_push_type(2);
    wish.set_team_id(team.info.team_id());
    describe(*wish.mutable_mem(), who);
    leader->send(wish);
}
// To a leader who doesn't know of them: a new one, or one whose connection was lost.
void tellWishes(Practice& practice, const Team& team) {
    // Those who have found a team elsewhere or can't be identified any more are passed over but
    // stay in the set; c11205 deals with them if they are answered.
    for (const int64_t rid : team.applicants)
        if (const auto who = personOf(practice, rid); who && !teamOf(practice, rid)) tellWish(practice, team, *who);
}

// Changes only who leads; the order of the members stays. The applicants are told again because
// the new leader has not seen their wishes. If the person can't be found, the old leader remains.
void lead(Practice& practice, Team& team, int64_t rid) {
    const auto who = knownPerson(practice, rid);
    if (!who) return;
    team.info.set_leader_id(rid);
    team.info.set_leader_srv_id(who->srv_id());
    tell(practice, team, team.info);
    tellWishes(practice, team);
}
// The first player who is there, else the first of all.
void findLeader(Practice& practice, Team& team) {
    const auto next = std::ranges::find_if(team.members, [&](const Member& member) { return practice.player(member.rid); });
    lead(practice, team, (next == team.members.end() ? team.members.begin() : next)->rid);
}

// Calls off a running check and does nothing without one. For a dungeon an empty s11226 is sent;
// for a duel what was to follow is dropped, so it can't run later.
void endCheck(Practice& practice, Team& team, const std::string& why = "") {
    if (!isChecking(practice, team)) return;
    for (Player* player : playersIn(practice, team)) player->say(why);
    team.checkEnds = 0;
    if (!team.duel) return tell(practice, team, msg::s11226());
    msg::s12213 over;  // nothing else closes the question
    team.duel = {};
    tell(practice, team, over);
}

// Out of the team; the next one leads it when it was the leader.
void leave(Practice& practice, int64_t rid, std::string_view why) {
    Team* team = teamOf(practice, rid);
    if (!team) return;
    // Taken out first, so that the messages to the team below reach those who stay. The one who
    // goes gets his own message.
    std::erase_if(team->members, [rid](const Member& member) { return member.rid == rid; });
    if (Player* player = practice.player(rid)) player->send(fmt::format("s11206 {{ code: 1 msg: '{}' }}", why));
    const auto left = knownPerson(practice, rid);
    msg::s11209 gone;
    gone.set_role_id(rid);
    gone.set_srv_id(left ? left->srv_id() : "");
    tell(practice, *team, gone);
    tellTeamOf(practice, rid, 0);
    // True for an empty team as well. A team without real players isn't kept: when a player leaves
    // two of the server's people behind, it is gone. The pointer is invalid after the erase, hence
    // the return.
    if (std::ranges::all_of(team->members, isSomebody, &Member::rid)) return void(teams(practice).erase(team->info.team_id()));
    if (team->info.leader_id() == rid) findLeader(practice, *team);
    // He may have been the last one waited for: with two of three ready, the departure of the
    // third completes the check.
    enterWhenReady(practice, *team);
}

// Some for each target, led by people of about the player's level; gives the first of them.
Team& openTeam(Practice& practice, const Value& row, int lev) {
    // Pointers stay good while found adds teams below, since a std::map doesn't move its elements.
    std::vector<Team*> open;
    for (auto& [id, team] : teams(practice))
        if (team.info.type() == row["typeId"].toInt() && team.info.arge2() == row["arg2"].toInt() && !team.isFull() &&
            isSomebody(team.info.leader_id()))
            open.push_back(&team);
    while (open.size() < kOpenTeams) {
        const msg::SceneRole leader = newcomer(practice, std::max(lev, row["lev"].toInt()));
        Team& team = found(
            practice, leader, row["typeId"].toInt(), row["arg2"].toInt(), TeamTargetConfig::levels(row, leader.lev(), {1, RoleMaxLev}));
        // At most seats minus 2 besides the leader, so that a seat stays free: up to 2 more in a
        // team of 4, none in a team of 2. A full team here would be no use to whoever gets it.
        for (int more = practice.random(0, static_cast<int>(team.seats()) - 2); more > 0; --more)
            team.members.push_back({.rid = newcomer(practice, leader.lev()).rid(), .isAway = true});
        open.push_back(&team);
    }
    return *open.front();
}

// The text shows members and seats, such as 2/4; the second part carries the ids of leader and
// team for the request to join.
msg::ChatSaid callOf(Practice& practice, const Team& team) {
    msg::ChatSaid said = saidBy(knownPerson(practice, team.info.leader_id()).value_or(msg::SceneRole()), ChatChannel::world);
    const std::string& target = TeamTargetConfig::getDataByTypeIdAndArg2(team.info.type(), team.info.arge2())["argName"].text();
    *said.add_msg() = partOf(ChatEvent::text, fmt::format("{} {}/{}，速来！", target, team.members.size(), team.seats()));
    *said.add_msg() = partOf(ChatEvent::teamrequest, "【申请入队】",
        {std::to_string(team.info.leader_id()), team.info.leader_srv_id(), std::to_string(team.info.team_id())});
    return said;
}

// One of the server's people lets anybody in at once, and so does a team open to all; join still
// turns away those who don't fit. Otherwise the wish is noted before the leader hears of it, as
// his answer is checked against that set.
void apply(Practice& practice, Team& team, const msg::SceneRole& who) {
    if (isSomebody(team.info.leader_id()) || team.info.can_auto_join()) return join(practice, team, who.rid());
    team.applicants.insert(who.rid());
    tellWish(practice, team, who);
}

void somebodyApplies(Practice& practice, int64_t id, int lev) {
    practice.after(kComes, [&practice, id, lev] {
        if (Team* team = find(practice, id); team && !team->isFull()) apply(practice, *team, newcomer(practice, lev));
    });
}

// Noted before it is sent, because c11205 accepts a yes only from someone in this set. The team's
// limits are not looked at here.
void invite(Practice& practice, Team& team, Player& player) {
    const auto leader = knownPerson(practice, team.info.leader_id());
    if (!leader) return;
    team.invited.insert(player.role().rid());
    msg::s11204 invitation;
    invitation.set_type(team.info.type());
    invitation.set_arge(team.info.arge2());
    invitation.set_team_id(team.info.team_id());
    describe(*invitation.mutable_mem(), *leader);
    player.send(invitation);
}

// One after the other, as long as the team looks for some.
void lookForMembers(Practice& practice, int64_t id, int lev) {
    practice.after(kComes, [&practice, id, lev] {
        Team* team = find(practice, id);
        if (!team || !team->info.is_auto_match()) return;
        join(practice, *team, newcomer(practice, lev).rid());
        lookForMembers(practice, id, lev);
    });
}

// Only the server's people are affected in what is told; for real members the distance is worked
// out from where they stand.
void gather(Practice& practice, Team& team) {
    for (Member& member : team.members) member.isAway = false;
    tellMembers(practice, team);
}

// --- The ready check. Members without a connection stay behind.

void enter(Practice& practice, int64_t id) {
    Team* team = find(practice, id);
    if (!team) return;
    auto players = playersIn(practice, *team);
    // The leader goes first and the others keep their order.
    std::ranges::stable_partition(players, [team](Player* player) { return isLeader(*team, *player); });
    std::vector<msg::SceneRole> people;
    for (const Member& member : team->members)
        if (isSomebody(member.rid)) people.push_back(*personOf(practice, member.rid));
    if (players.empty()) return;
    Dungeons::enter(players, people, team->info.arge2());
    gather(practice, *team);
}

// Called after each event that may complete a check: an answer, a departure, the start itself.
// Members who aren't there aren't waited for, so one lost connection can't block the rest.
void enterWhenReady(Practice& practice, Team& team) {
    if (!isChecking(practice, team) ||
        !std::ranges::all_of(team.members, [&](const Member& member) { return member.isReady || !isThere(practice, member.rid); }))
        return;
    // The check is closed and the function taken out of the team before it runs. Whatever it does
    // then finds no check under way, and it can't be called twice.
    if (team.duel) {
        team.checkEnds = 0;
        return std::exchange(team.duel, {})();
    }
    // Must come before the countdown: with the check closed, a further call returns at the top and
    // no second entry is scheduled.
    endCheck(practice, team);
    msg::s11222 soon;
    soon.set_time(kEntersAfter);
    soon.set_dung_bid(team.info.arge2());
    tell(practice, team, soon);
    practice.after(kEntersAfter, [&practice, id = team.info.team_id()] { enter(practice, id); });
}

// Takes the replies of players and of the server's people alike. One that comes too late, or from
// somebody who has left, is dropped.
void answer(Practice& practice, Team& team, int64_t rid, bool isReady) {
    const auto member = std::ranges::find(team.members, rid, &Member::rid);
    if (!isChecking(practice, team) || member == team.members.end()) return;
    member->isReady = isReady;
    const auto who = personOf(practice, rid);
    const auto say = [&](auto told) {
        told.set_role_id(rid);
        told.set_srv_id(who->srv_id());
        told.set_is_ready(isReady);
        tell(practice, team, told);
    };
    // Has to come before the refusal is handled, which clears duel and with it the choice of the
    // message.
    team.duel ? say(msg::s12213()) : say(msg::s11221());
    // A single no ends the check for everybody. With checkEnds at 0 the call at the end returns
    // without doing anything.
    if (!isReady) {
        if (std::exchange(team.duel, {}))
            for (Player* player : playersIn(practice, team)) player->say(who->name() + "拒绝参加对决");
        team.checkEnds = 0;
    }
    enterWhenReady(practice, team);
}

void askReady(Practice& practice, const Team& team, int64_t rid, double thinks) {
    if (Player* player = practice.player(rid)) {
        const auto ask = [&](auto check) {
            // What is left of the clients' time, not the server's: 33 - 3 = 30 seconds at the
            // start of a dungeon check, and 20 for somebody who joins 10 seconds later.
            check.set_sec(static_cast<int>(team.checkEnds - kLate - practice.now()));
            player->send(check);
        };
        // Nothing is sent for a member who is neither connected nor one of the server's;
        // enterWhenReady passes over him. The server's people agree to any dungeon but turn down a
        // duel when the draw from 1 to 6 gives 1.
        team.duel ? ask(msg::s12212()) : ask(msg::s11226());
    } else if (isSomebody(rid))
        practice.after(thinks, [&practice, id = team.info.team_id(), rid] {
            if (Team* own = find(practice, id)) answer(practice, *own, rid, !own->duel || practice.random(1, 6) > 1);
        });
}

// Needs a connected player in the team, because the refusal below speaks to the first of them.
// Both callers come from such a player. A second start during a check changes nothing.
void start(Practice& practice, Team& team) {
    const auto players = playersIn(practice, team);
    if (isChecking(practice, team)) return;
    if (!team.info.arge2()) return players.front()->say("请先选择副本目标");
    team.checkEnds = practice.now() + kAnswersWithin + kLate;
    // Whoever leads has agreed by starting; answers left from an earlier check are wiped.
    for (Member& member : team.members) member.isReady = member.rid == team.info.leader_id();
    tellMembers(practice, team);
    // Nobody else to ask, so the leader's own yes completes the check at once.
    if (team.members.size() == 1) return answer(practice, team, team.info.leader_id(), true);
    double thinks = kThinks;
    // A leader who is a player gets the question too, though he counts as ready; one of the
    // server's people who leads doesn't. The delay grows by a second each time, so that the
    // server's people answer one after the other.
    for (const Member& member : team.members)
        if (!member.isReady || practice.player(member.rid)) askReady(practice, team, member.rid, thinks++);
    // For the case that the others have all lost their connection: no answer would come to set the
    // team going.
    enterWhenReady(practice, team);
}

// Its player asks the leader to set out; one of the server's own does.
void urge(Player& player) {
    Team* team = teamOf(player);
    if (!team) return;
    if (isSomebody(team->info.leader_id())) return start(player.practice(), *team);
    if (Player* leader = player.practice().player(team->info.leader_id())) leader->say(player.role().name() + "催促您开始副本");
    else player.say("队长不在线");
}

// --- Players who look for a team

void seekTeam(Player& player) {
    // The search is copied as it is now and compared when the time is up. If the player has given
    // up, wants something else or has found a team by then, this round does nothing.
    player.after(kComes, [&player, wanted = player.state<Match>()] {
        const auto& now = player.state<Match>();
        if (now.type != wanted.type || now.dungeon != wanted.dungeon || teamOf(player)) return;
        Value row = TeamTargetConfig::getDataByTypeIdAndArg2(wanted.type, wanted.dungeon);
        if (!row) row = Value::map({{"typeId", wanted.type}, {"arg2", wanted.dungeon}});  // some dungeons are no target of the hall
        // join also reports the search as ended, by way of tellTeam. The team is led by one of the
        // server's people, so the urging 8 seconds later starts the check, about 12 seconds after
        // the search began.
        join(player.practice(), openTeam(player.practice(), row, player.role().lev()), player.role().rid());
        player.after(2 * kComes, [&player] { urge(player); });
    });
}

// What has changed of a member since it was last told.
struct Told {
    int64_t hp = 0, hpMax = 0;
    int lev = 0;
    std::string name;
    bool operator==(const Told&) const = default;
};
void tellLife(Player& player) {
    Team* team = teamOf(player);
    const msg::SceneRole now = seenAs(player);
    const Told news{now.hp(), now.hp_max(), now.lev(), now.name()};
    // Stands before the test for changed values, since a member can change maps with his life
    // untouched.
    if (team && team->whereabouts != whereabouts(player.practice(), *team)) tellMembers(player.practice(), *team);
    // Without a team the news isn't stored either, so it still counts as new once he has joined
    // one.
    if (!team || player.state<Told>() == news) return;
    player.state<Told>() = news;
    msg::s11214 change;
    auto* mem = change.add_mem();
    mem->set_role_id(now.rid());
    mem->set_srv_id(now.srv_id());
    for (const auto& [key, val] : {std::pair<int, int64_t>{1, now.hp()}, {2, now.hp_max()}, {3, now.power()}, {5, now.lev()}}) {
        auto* value = mem->add_list();
        value->set_key(key);
        value->set_val(val);
    }
    // Apart from the others because it is sent as text, not as a number.
    auto* name = mem->add_list();
    name->set_key(11);
    name->set_text(now.name());
    tell(player.practice(), *team, change);
}

}  // namespace

// Includes the player himself, the server's people and members without a connection; empty when he
// has no team.
std::set<int64_t> Teams::of(Player& player) {
    std::set<int64_t> all;
    if (const Team* team = teamOf(player))
        for (const Member& member : team->members) all.insert(member.rid);
    return all;
}

// Gives an empty string on success, else the reason to show. A player without a team gets one of
// type 1 without a dungeon, but only after the checks, so a refused invitation founds nothing.
// With no dungeon set, start asks for a target first.
std::string Teams::invite(Player& player, int64_t rid) {
    Practice& practice = player.practice();
    if (teamOf(practice, rid)) return "对方已有队伍";
    if (Friends::isBlack(practice, player.role().rid(), rid)) return "对方拒绝接收您的邀请";
    if (!teamOf(player)) tellTeam(practice, found(practice, seenAs(player), 1, 0, {1, RoleMaxLev}));
    Team& team = *teamOf(player);
    // A connected player is asked and must accept; anybody else joins after a moment without a
    // question. The leading :: picks the function above instead of this method.
    if (Player* other = practice.player(rid)) ::invite(practice, team, *other);
    else
        practice.after(kThinks, [&practice, rid, id = team.info.team_id()] {
            if (Team* own = find(practice, id)) join(practice, *own, rid);
        });
    return "";
}

void Teams::leave(Player& player) { ::leave(player.practice(), player.role().rid(), "您已离开队伍"); }
bool Teams::isIn(Player& player) { return teamOf(player); }
bool Teams::isLedBy(Player& player) {
    const Team* team = teamOf(player);
    return team && isLeader(*team, player);
}

// Calls then once everybody present has agreed. It is not called after a refusal, and it is
// dropped right away when there is no team or a check is already running.
void Teams::askForDuel(Player& leader, std::function<void()> then) {
    Practice& practice = leader.practice();
    Team* team = teamOf(leader);
    if (!team || isChecking(practice, *team)) return;
    team->duel = std::move(then);
    team->checkEnds = practice.now() + kDuelWithin + kLate;
    // Unlike in start, the leader has to confirm as well.
    for (Member& member : team->members) member.isReady = false;
    double thinks = kThinks;
    for (const Member& member : team->members) askReady(practice, *team, member.rid, thinks++);
}

msg::ChatSaid Teams::callForMembers(Practice& practice, int lev) {
    return callOf(practice, openTeam(practice, TeamTargetConfig::getDataByTypeIdAndArg2(TeamType::demon, kAbyss), lev));
}

PRACTICE_AFTER(c10200) {
    // A lost connection doesn't take anybody out of his team, so one who still has a team is told
    // all of it again, and a leader also hears of the wishes made meanwhile.
    if (Team* team = teamOf(player)) {
        tellTeam(player.practice(), *team);
        if (isLeader(*team, player)) tellWishes(player.practice(), *team);
    }
    if (player.state<Match>().type) seekTeam(player);
    player.every(kLooksAfter, [&player] { tellLife(player); });
    // Whether he has a team is looked at when the time is up, not when the timer is set.
    player.after(kFirstInvitation, [&player] {
        if (player.role().lev() < kInvitesFrom || teamOf(player)) return;
        invite(player.practice(),
            openTeam(player.practice(), TeamTargetConfig::getDataByTypeIdAndArg2(TeamType::demon, kAbyss), player.role().lev()), player);
    });
}

PRACTICE_LEAVE {
    Practice& practice = player.practice();
    Team* team = teamOf(player);
    if (!team) return;
    endCheck(practice, *team, player.role().name() + "已离线，准备已取消");
    tellMembers(practice, *team);
    practice.after(kLeadsFrom, [&practice, id = team->info.team_id(), rid = player.role().rid()] {
        // The member keeps his seat. The lead passes on only if, after 60 seconds, the team still
        // exists, he still leads it and he hasn't come back; a short break thus changes nothing.
        Team* own = find(practice, id);
        if (own && own->info.leader_id() == rid && !practice.player(rid)) findLeader(practice, *own);
    });
}

// --- The team

PRACTICE(c11200) {
    if (teamOf(player)) return player.send("s11200 { msg: '您已经有队伍了' }");
    Team& team = found(player.practice(), seenAs(player), request.type(), request.arge2(), {request.lev(), request.max_lev()});
    // Set before tellTeam, so that the first news of the team is already complete.
    team.info.set_can_auto_join(request.can_auto_join());
    team.info.set_req_power(request.power());
    player.send("s11200 { msg: '创建队伍成功' }");
    tellTeam(player.practice(), team);
    if (request.type() != TeamType::marry)
        somebodyApplies(player.practice(), team.info.team_id(), player.role().lev());  // a couple keeps to itself
}

PRACTICE(c11206) { Teams::leave(player); }

PRACTICE(c11208) {
    const Team* team = teamOf(player);
    // The last test keeps a leader from removing people of other teams; for himself there is
    // c11206.
    if (team && isLeader(*team, player) && request.role_id() != player.role().rid() && teamOf(player.practice(), request.role_id()) == team)
        leave(player.practice(), request.role_id(), "您被请离了队伍");
}

PRACTICE(c11210) {
    Team* team = teamOf(player);
    if (!team || !isLeader(*team, player) || teamOf(player.practice(), request.role_id()) != team) return;
    lead(player.practice(), *team, request.role_id());
}

PRACTICE(c11217) {
    Team* team = teamOf(player);
    if (!team || !isLeader(*team, player)) return player.send("s11217 { msg: '只有队长可以更改目标' }");
    // Those already in the team stay, whatever the new limits say.
    team->info.set_type(request.type());
    team->info.set_arge2(request.arge2());
    team->info.set_req_lev(request.lev());
    team->info.set_req_max_lev(request.max_lev());
    team->info.set_req_power(request.power());
    player.send("s11217 { msg: '队伍目标已更改' }");
    tell(player.practice(), *team, team->info);
}

PRACTICE(c11218) {
    Team* team = teamOf(player);
    if (!team || !isLeader(*team, player)) return;
    team->info.set_can_auto_join(request.can_auto_join());
    tell(player.practice(), *team, team->info);
}

// The server's people come; players read where they are wanted, and a tap leads them there.
PRACTICE(c11223) {
    Team* team = teamOf(player);
    if (!team || !isLeader(*team, player)) return;
    const Place& place = placeOf(player);
    msg::s11010 call;
    *call.mutable_said() = saidBy(seenAs(player), ChatChannel::team);
    *call.mutable_said()->add_msg() = partOf(ChatEvent::text, "大家快到我身边来！");
    // The link is left out where others couldn't go directly; c11224 applies the same rule to the
    // leader's land.
    if (Land::of(player).isFree())
        *call.mutable_said()->add_msg() = partOf(
            ChatEvent::maplink, "【前往】", {std::to_string(place.map), std::to_string(place.cell.x), std::to_string(place.cell.y)});
    for (Player* other : playersIn(player.practice(), *team)) {
        other->send(call);
        if (other != &player) other->say("队长召唤您前往他的身边");
    }
    // Looks the team up anew, as the player may have left it or changed to another during the
    // delay.
    player.after(kThinks, [&player] {
        if (Team* own = teamOf(player)) gather(player.practice(), *own);
    });
}

PRACTICE(c11224) {
    const Team* team = teamOf(player);
    Player* leader = team ? player.practice().player(team->info.leader_id()) : nullptr;
    // Looked up on the player's own land, and so it also finds a leader who is one of the server's
    // people and has no Player.
    const Cell* cell = team ? Land::of(player).cellOf({team->info.leader_id(), team->info.leader_srv_id()}) : nullptr;
    if (leader == &player) return;
    // On the same land he goes straight to that cell and stays in his copy. The tests below matter
    // only when the leader is elsewhere: then both lands have to be free.
    if (cell) return void(Land::enter(player, placeOf(player).map, cell, placeOf(player).copy));
    if (!leader) return player.say(team && !isThere(player.practice(), team->info.leader_id()) ? "队长不在线" : "队长离得太远了");
    if (!Land::of(player).isFree()) return player.say("请先离开此处");
    if (!Land::of(*leader).isFree()) return player.say("队长所在之处无法直接前往");
    Land::enter(player, placeOf(*leader).map, &placeOf(*leader).cell);
}

PRACTICE(c11212) {
    const Team* team = teamOf(player);
    if (!team) return;
    msg::s11010 call;
    *call.mutable_said() = callOf(player.practice(), *team);
    for (Player* other : player.practice().players()) other->send(call);
    // Each call brings one person after some seconds, who then applies like anybody else.
    somebodyApplies(player.practice(), team->info.team_id(), player.role().lev());
}

// --- Invitations and applications

PRACTICE(c11203) {
    Practice& practice = player.practice();
    const auto who = personOf(practice, request.role_id());
    if (!who) return player.send("s11203 { msg: '对方不在线' }");
    // A type other than 0 is a wish to join the given team; 0 invites the person named.
    if (request.type()) {
        Team* team = find(practice, request.team_id());
        if (!team || team->isFull()) return player.send(team ? "s11203 { msg: '队伍已满员' }" : "s11203 { msg: '队伍已解散' }");
        if (teamOf(player)) return player.send("s11203 { msg: '您已经有队伍了' }");
        if (Friends::isBlack(practice, player.role().rid(), team->info.leader_id()))
            return player.refuse<msg::s11203>("对方拒绝接收您的申请");
        player.send("s11203 { msg: '申请已发送' }");
        // A player who leads gets the wish at once. One of the server's people takes a moment, and
        // by then the team is looked up again.
        if (!isSomebody(team->info.leader_id())) return apply(practice, *team, seenAs(player));
        player.after(kThinks, [&player, id = request.team_id()] {
            if (Team* wanted = find(player.practice(), id)) apply(player.practice(), *wanted, seenAs(player));
        });
        return;
    }
    const std::string why = Teams::invite(player, who->rid());
    player.send(fmt::format("s11203 {{ msg: '{}' }}", why.empty() ? "邀请已发送" : why));
}

PRACTICE(c11205) {
    Practice& practice = player.practice();
    Team* team = find(practice, request.team_id());
    const bool isInvited = request.type();  // else somebody has applied
    // An invited player answers for himself; an applicant is named by the leader who answers.
    const int64_t rid = isInvited ? player.role().rid() : request.role_id();
    if (team && !isInvited && !isLeader(*team, player)) return;
    // Tests and removes in one step, so each request can be answered once. A no uses it up as well
    // and ends on the next line.
    const bool isKnown = team && (isInvited ? team->invited : team->applicants).erase(rid);
    if (!request.answer()) return;
    if (!isKnown) return player.refuse<msg::s11205>(team ? "该请求已失效" : "队伍已解散");
    // join would refuse these cases silently, so they are checked here for the sake of a reason.
    if (team->isFull()) return player.refuse<msg::s11205>("队伍已满员");
    if (teamOf(practice, rid)) return player.refuse<msg::s11205>("对方已有队伍");
    if (!isThere(practice, rid)) return player.refuse<msg::s11205>("对方不在线");
    join(practice, *team, rid);
}

PRACTICE(c11215) {
    enum { OfFriends = 1, Guild, Near };
    msg::s11215 answer;
    answer.set_type(request.type());
    // Covers the guild and those nearby; for friends nobody passes this test, and they are added
    // from their own list below.
    for (Player* other : player.practice().players()) {
        const bool isAsked = request.type() == Near ? &Land::of(*other) == &Land::of(player)
                                                    : request.type() == Guild && areInOneGuild(seenAs(player), seenAs(*other));
        if (isAsked && other != &player && !teamOf(*other)) describe(*answer.add_list(), seenAs(*other));
    }
    if (request.type() == OfFriends)
        for (const int64_t rid : Friends::of(player))
            if (Friends::isOnline(player.practice(), rid) && !teamOf(player.practice(), rid))
                describe(*answer.add_list(), *personOf(player.practice(), rid));
    for (int i = 0; i < kNear && request.type() != OfFriends; ++i) {
        if (request.type() == Guild && !seenAs(player).guild_id()) break;
        // Those nearby depend on the map, so the same ones are met there each time: map 10003
        // gives 3 * 100 + i, so 300 to 307. Guild members are 800 to 807, and for a player of
        // level 60 they have levels 55 to 62.
        const int number = request.type() == Near ? placeOf(player).map % 10'000 * 100 + i : kMembers + i;
        const msg::SceneRole who = somebody(number, request.type() == Near ? 0 : std::max(1, player.role().lev() - 5 + i));
        if (!teamOf(player.practice(), who.rid())) describe(*answer.add_list(), who);
    }
    player.send(answer);
}

PRACTICE(c11216) {
    Practice& practice = player.practice();
    // Fills up the open teams first, so that the list below has some to offer for each target
    // asked for. An arge of 0 stands for every dungeon of the type.
    for (const Value& row : TeamTargetConfig::getTargets())
        if (row["typeId"].toInt() == request.type() && (!request.arge() || row["arg2"].toInt() == request.arge()))
            openTeam(practice, row, player.role().lev());
    msg::s11216 answer;
    answer.set_type(request.type());
    answer.set_arge(request.arge());
    for (const auto& [id, team] : teams(practice)) {
        if (team.info.type() != request.type() || (request.arge() && team.info.arge2() != request.arge())) continue;
        const auto leader = personOf(practice, team.info.leader_id());
        if (!leader) continue;  // nobody would answer
        msg::TeamInList& entry = *answer.add_team();
        entry.set_team_id(id);
        entry.set_leader_id(leader->rid());
        entry.set_srv_id(leader->srv_id());
        entry.set_leader_name(leader->name());
        // Not everybody has such a title; without one the field stays unset.
        const auto title = std::ranges::find(leader->animate(), Look::RankTitle, &msg::Show::key);
        if (title != leader->animate().end()) entry.set_leader_touxian(static_cast<int>(title->val()));
        entry.set_leader_career(leader->career());
        entry.set_leader_career_sub(leader->career_sub());
        entry.set_req_lev(team.info.req_lev());
        entry.set_req_max_lev(team.info.req_max_lev());
        entry.set_count(static_cast<int>(team.members.size()));
    }
    player.send(answer);
}

PRACTICE(c11230) {
    const Team* team = teamOf(player.practice(), request.rid());
    msg::s11230 answer;
    answer.set_rid(request.rid());
    answer.set_srv_id(request.srv_id());
    if (team) answer.set_team_id(team->info.team_id());
    player.send(answer);
}

// --- Matching

PRACTICE(c11211) {
    enum { Ends, Begins, Asks };
    auto& match = player.state<Match>();
    // The type serves as the yes or no here: 0 while nothing is looked for.
    if (request.is_match() == Asks) return tellMatch(player, match, match.type);
    // Already being in a team ends a search just like the player's own wish. The answer names the
    // search that was cleared.
    if (request.is_match() == Ends || teamOf(player)) return tellMatch(player, std::exchange(match, {}), false, request.flag());
    // Replaces an earlier search. The timer of that one finds a different wish and gives up.
    match = {request.type(), request.arge()};
    tellMatch(player, match, true, request.flag());
    seekTeam(player);
}

PRACTICE(c11219) {
    Team* team = teamOf(player);
    if (!team || !isLeader(*team, player)) return player.send("s11219 { code: 0 msg: '只有队长可以匹配队员' }");
    if (request.auto_match() && team->isFull()) return player.send("s11219 { code: 0 msg: '队伍已满员' }");
    team->info.set_is_auto_match(request.auto_match());
    player.send(fmt::format(
        "s11219 {{ code: 1 msg: '{}' flag: {} }}", request.auto_match() ? "已开始自动匹配,请稍候" : "已取消自动匹配", request.flag()));
    tell(player.practice(), *team, team->info);
    // The members hear of the switch first; the first newcomer follows after 4 seconds. Switching
    // it off needs no more than the flag, which the next round reads.
    if (request.auto_match()) lookForMembers(player.practice(), team->info.team_id(), player.role().lev());
}

PRACTICE(c11220) {
    msg::s11220 answer;
    // Drawn anew for each request, not counted from the teams.
    answer.set_leader_num(player.practice().random(5, 20));
    answer.set_mem_num(player.practice().random(10, 60));
    player.send(answer);
}

// --- Into the dungeon

PRACTICE(c11226) {
    Team* team = teamOf(player);
    if (team && isLeader(*team, player)) start(player.practice(), *team);
    else player.say("只有队长可以开始副本");
}

PRACTICE(c11221) {
    if (Team* team = teamOf(player)) answer(player.practice(), *team, player.role().rid(), request.is_ready());
}

PRACTICE(c12213) {
    // Only 1 is a yes here; other values refuse. answer itself decides by the running check which
    // message the team gets, so both handlers lead to the same place.
    if (Team* team = teamOf(player)) answer(player.practice(), *team, player.role().rid(), request.is_ready() == 1);
}

PRACTICE(c11228) {
    player.after(kThinks, [&player] { urge(player); });
}
