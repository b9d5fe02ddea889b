// The peak duel: three against three, for the score of their corps. Teams look for each other; soon the server's people take the free
// places. Who has slain more in the end has won.
#include <algorithm>
#include <set>

#include "core/config/GameConfig.h"
#include "engine/base/Format.h"
#include "practice/RoleRecord.h"
#include "practice/contests/Contests.h"
#include "practice/contests/Corps.h"
#include "practice/events/Activities.h"
#include "practice/events/Daily.h"
#include "practice/items/Runes.h"
#include "practice/social/Teams.h"
#include "practice/world/Fields.h"

using Player = Practice::Player;

namespace {

// kSide is both the greatest size of a group that may search and the size fill() brings a side to.
// Smaller groups, even one player alone, are welcome.
constexpr int kSide = 3, kFromLev = 200;
constexpr int kSearches = 30, kAlone = 6;  // seconds; and after how many the server's people come
constexpr int kBanner = 3, kComes = 20,
              kShowsResult = 14;  // seconds: before the blows; that a client may take for the map; until all are sent home
// Indexed by side - 1, since sides count from 1: side 1 stands at {34, 34}, side 2 at {74, 34}.
constexpr Cell kCamps[] = {{34, 34}, {74, 34}};
constexpr int kHonour = 95;  // between servers
// fill() draws from the thousand numbers that begin here, 35,000 to 35,999.
constexpr int kFirstFighter = 35'000;  // numbers of people

const Value& rules() { return Corps::kContest.rows("confData"); }

// Who looks for opponents, its leader first.
struct Group {
    // The order matters: search() finds a group by members.front(), and begin() takes the measure
    // for both sides from the player there.
    std::vector<int64_t> members;
    // The practice's time, in seconds, when the search began; search() subtracts it from the
    // present time.
    int64_t since = 0;
};
struct Groups {
    std::vector<Group> all;
};

struct Fighter {
    msg::TopDuelRole info;
    int kills = 0, deaths = 0;
    // The damage as follow() last sent it. While it differs from info.hurt_cnt(), the clients have
    // an old number.
    int64_t told = 0;  // the damage
};
struct Match {
    // Sides are 1 and 2, so winner == 0 stands for a match not yet decided; finish() sets it.
    int copy = 0, winner = 0;  // winner: a side
    // Each is a time in seconds, 0 until it has happened. Only end is set from the start, first as
    // the latest possible end, then anew when the last player has come. stepped is the second in
    // which goOn() last did its work.
    int64_t begin = 0, end = 0, over = 0, stepped = 0;  // begin: of the blows
    std::vector<Fighter> fighters;
    // players holds the real players of both sides, come those whose client has had the map,
    // rewarded those whose result is settled. Nobody is taken out of players, so who leaves early
    // is known by rewarded.
    std::set<int64_t> players, come, rewarded;
    std::map<int64_t, int> changes;  // of the corps' scores, once however many of its members fight
    Fighter* find(int64_t rid) {
        const auto found = std::ranges::find(fighters, rid, [](const Fighter& one) { return one.info.rid(); });
        return found == fighters.end() ? nullptr : &*found;
    }
    // The rid must be a fighter of this match, for find() gives nullptr for others and nothing
    // here checks it. campOf() asks find() first for that reason.
    int sideOf(int64_t rid) { return find(rid)->info.faction(); }
};
struct Matches {
    std::map<int, Match> all;
};

Match* find(Practice& practice, int copy) { return Fields::find<Matches>(practice, copy); }
// Gives nullptr for a player on another map, and also where the copy has no match any more, so
// callers must check.
Match* matchOf(Player& player) { return placeOf(player).map == Fields::kDuel ? find(player.practice(), placeOf(player).copy) : nullptr; }

// Why a member can't fight now; "" when it can. People of the server's own always can.
std::string refusal(Practice& practice, int64_t rid) {
    if (isSomebody(rid)) return "";
    Player* player = practice.player(rid);
    if (!player) return "有队员不在线";
    const std::string& name = player->role().name();
    if (player->role().lev() < kFromLev) return fmt::format("{}未达到{}级", name, kFromLev);
    if (!Corps::of(practice, rid)) return name + "还没有加入战队";
    if (!Corps::recordOf(*player).surplus_cnt()) return name + "今日的挑战次数已用完";
    // One who already stands in a copy or on a field, or who is dead, can't be sent into a fight.
    return placeOf(*player).copy || Fields::isOne(placeOf(*player).map) || RoleRecord::of(*player).isDead() ? name + "当前状态无法参加对决"
                                                                                                            : "";
}
// The group's check: first the activity, then the size, then the members in order, and the first
// reason found is the one given. search() uses it as a plain yes or no, where "" means ready.
std::string refusal(Practice& practice, const std::vector<int64_t>& members) {
    if (!isRunning(practice, kDuelActivity)) return "巅峰对决尚未开启";
    if (members.size() > kSide) return fmt::format("队伍人数不能超过{}人", kSide);
    for (const int64_t rid : members)
        if (const std::string why = refusal(practice, rid); !why.empty()) return why;
    return "";
}

// The player comes first, then the rest of the team. The comparison keeps him from being listed
// twice when Teams::of() names him as well; without a team the list is just him.
std::vector<int64_t> groupOf(Player& player) {
    std::vector<int64_t> members{player.role().rid()};
    for (const int64_t rid : Teams::of(player))
        if (rid != player.role().rid()) members.push_back(rid);
    return members;
}

// Members without a Player, be it people of the server's own or somebody offline, are passed over.
void tell(Practice& practice, const std::vector<int64_t>& members, const google::protobuf::Message& message) {
    for (const int64_t rid : members)
        if (Player* player = practice.player(rid)) player->send(message);
}

void beginSearch(Player& leader) {
    Practice& practice = leader.practice();
    const std::vector<int64_t> members = groupOf(leader);
    auto& groups = practice.state<Groups>().all;
    // Looks through the members of the groups, not just their leaders: whoever is already
    // searching in somebody's group starts no second search.
    if (std::ranges::any_of(groups, [&](const Group& one) { return std::ranges::count(one.members, leader.role().rid()); }))
        return;  // it was tapped twice
    // Asked before old searches are ended, so that a refused request leaves the members' own
    // searches as they were.
    if (const std::string why = refusal(practice, members); !why.empty()) return leader.refuse<msg::s12210>(why);
    // Ends the whole group such a member belonged to, and tells its people. This must come before
    // push_back, or it would find and remove the new group itself.
    for (const int64_t rid : members) Contests::endSearch(practice, rid);  // it was alone before
    groups.push_back({members, practice.time()});
    msg::s12210 told;
    told.set_code(1);
    // A point in time, not a length: a search begun at 1,000 is told 1,030.
    told.set_timeout(practice.time() + kSearches);
    tell(practice, members, told);
}

// --- The fight

void add(Match& match, const msg::SceneRole& who, int side, int64_t scores) {
    msg::TopDuelRole& info = match.fighters.emplace_back().info;
    introduce(info, who);
    info.set_msrv_id(who.msrv_id());
    info.set_faction(side);
    info.set_scores(scores);
    info.set_life(who.hp_max());
}

// Players first, then their corps' people, then others until the side is full. All of them are a match for the one who is looked at;
// opponents without a player are sometimes the better ones.
void fill(Practice& practice, Match& match, int side, std::vector<int64_t> members, const msg::KeptCorps& corps, Player& measure) {
    // Must be read before the list is filled up, for afterwards no side is empty.
    const bool hasPlayers = !members.empty();
    // Drawn once for the side, so its three people are strong or weak together; each gets a
    // further 90 to 110 per cent of his own below.
    const int form = hasPlayers ? 100 : practice.random(90, 135);  // per cent of the measure's power
    for (const int64_t rid : corps.members())
        if (isSomebody(rid) && members.size() < kSide && !std::ranges::count(members, rid)) members.push_back(rid);
    const RoleRecord& role = RoleRecord::of(measure);
    // A number that is already on the side is not taken, and the loop draws again. With a thousand
    // numbers for three places it soon ends.
    while (members.size() < kSide)
        if (const int64_t rid = somebody(kFirstFighter + practice.random(0, 999), role.all.base().lev()).rid();
            !std::ranges::count(members, rid))
            members.push_back(rid);
    int number = 0;
    for (const int64_t rid : members) {
        if (Player* player = practice.player(rid)) {
            // This set decides who is rewarded, who is sent to the field and for whom the
            // beginning of the blows waits.
            match.players.insert(rid);
            RoleRecord& own = RoleRecord::of(*player);
            // Players begin with full life, to match the life that add() notes for them.
            own.setHp(own.all.info().hp_max());
            add(match, seenAs(*player), side, Corps::of(practice, rid)->scores());
            continue;
        }
        // A copy: life, power and side are changed for this match, and the person the server keeps
        // stays as he was.
        msg::SceneRole who = *personOf(practice, rid);
        // Per cent of the measure's life. For a measure of 10,000, a side with players gets people
        // of 9,000 to 18,000, a side without gets 20,000 to 32,000.
        who.set_hp_max(role.all.info().hp_max() * (hasPlayers ? practice.random(90, 180) : practice.random(200, 320)) / 100);
        who.set_hp(who.hp_max());
        // Two percentages multiplied, hence the 10,000. With a measure of 50,000, a form of 120
        // and a draw of 110 the power is 66,000.
        who.set_power(role.all.info().power() * form * practice.random(90, 110) / 10'000);
        who.set_msrv_id(Corps::serverOf(corps));
        who.set_mode_ex_type(GameConfig::ModeEx::athletices);
        who.set_mode_ex_id(side);
        add(match, who, side, corps.scores());
        // The copy must already have its land, which is why begin() asks for the new copy before
        // it calls fill(). number counts only the server's people, since players are placed later
        // by Fields::go().
        Land::find(practice, Fields::kDuel, match.copy)
            ->join(who, Fields::placeIn(*Land::find(practice, Fields::kDuel, match.copy), kCamps[side - 1], number++));
    }
}

// The first member of group must be online, and those of both groups in a corps; search() has
// checked it just before. rivals is nullptr when no other group was found, and then a corps is
// made up to suit the own scores.
void begin(Practice& practice, const Group& group, const Group* rivals) {
    Player& leader = *practice.player(group.members.front());
    const msg::KeptCorps& own = *Corps::of(practice, group.members.front());
    // The end is provisional: with a battle_time of 300, a match made at 1,000 ends at 1,320 at
    // the latest, and goOn() opens it at 1,020 if somebody still hasn't come.
    Match match{.copy = Fields::newCopy(practice), .end = practice.time() + kComes + rules()["battle_time"].toInt()};
    fill(practice, match, 1, group.members, own, leader);
    // Both sides are measured by the first group's leader. An empty list tells fill() that this
    // side has no players, which gives its people more life and a varying form.
    fill(practice, match, 2, rivals ? rivals->members : std::vector<int64_t>(),
        rivals ? *Corps::of(practice, rivals->members.front()) : Corps::rival(practice, own.scores()), leader);
    const int copy = match.copy;
    // Stored before anybody is sent off, because matchOf() and the hooks below find a match by its
    // copy in Matches.
    Match& kept = practice.state<Matches>().all.emplace(copy, std::move(match)).first->second;
    // Goes over a copy of the set, so that the loop doesn't depend on what happens to kept.players
    // while people are moved.
    for (const int64_t rid : std::set(kept.players))
        Fields::go(*practice.player(rid), Fields::kDuel, copy, kCamps[kept.sideOf(rid) - 1], kept.sideOf(rid));
}

// Nobody fights against the own corps.
bool areOfOneCorps(Practice& practice, const Group& some, const Group& others) {
    return std::ranges::any_of(some.members, [&](int64_t rid) {
        const msg::KeptCorps* corps = Corps::of(practice, rid);
        return corps && std::ranges::any_of(others.members, [&](int64_t other) { return std::ranges::count(corps->members(), other); });
    });
}

// Called by every player's clock: each group is looked at by its leader's.
void search(Player& player) {
    Practice& practice = player.practice();
    auto& groups = practice.state<Groups>().all;
    // Only the leader's clock finds a group here; for the other members there is nothing to do.
    const auto own = std::ranges::find(groups, player.role().rid(), [](const Group& one) { return one.members.front(); });
    if (own == groups.end()) return;
    const int64_t waits = practice.time() - own->since;
    const std::vector<int64_t> team = groupOf(player);
    // Everybody who began must still be in the leader's team. Somebody who has joined the team
    // since doesn't end the search, but doesn't fight either.
    const bool isWhole = std::ranges::all_of(own->members, [&](int64_t rid) { return std::ranges::count(team, rid); });
    // endSearch() erases the group, so own must not be used after it.
    if (waits >= kSearches || !isWhole || !refusal(practice, own->members).empty())
        return Contests::endSearch(practice, player.role().rid());
    // Groups are added at the back, so the first fit is the one that has waited longest. A group
    // that can't fight at the moment is passed over, and its own leader's clock ends its search.
    const auto rivals = std::ranges::find_if(
        groups, [&](const Group& other) { return !areOfOneCorps(practice, *own, other) && refusal(practice, other.members).empty(); });
    // Without rivals the group waits on until its sixth second; from then on begin() is called
    // with nullptr and the server's people come.
    if (rivals == groups.end() && waits < kAlone) return;
    // Both groups are copied before the erasing, which makes own and rivals invalid.
    const Group first = *own;
    const std::optional<Group> second = rivals == groups.end() ? std::nullopt : std::optional(*rivals);
    std::erase_if(groups, [&](const Group& one) { return one.members == first.members || (second && one.members == second->members); });
    begin(practice, first, second ? &*second : nullptr);
}

// A corps has won when one of its players has stayed until the victory, and lost when the last one has left. Gives the change.
int score(Practice& practice, Match& match, msg::KeptCorps& corps, int side) {
    const auto isIn = [&](int64_t rid) { return match.players.contains(rid) && !match.rewarded.contains(rid); };
    const auto isThere = [&](int64_t rid) {
        return match.players.contains(rid) && practice.player(rid) && placeOf(*practice.player(rid)).copy == match.copy;
    };
    // The first settlement draws the number, and later members of the same corps get that same
    // change, so the corps' scores move once a match.
    if (const auto scored = match.changes.find(corps.corps_id()); scored != match.changes.end()) return scored->second;
    // While the match runs, a corps with a player not yet settled neither wins nor loses: the
    // leaver sees 0, and nothing is noted in changes. reward() enters him in rewarded beforehand,
    // so the last one to leave no longer counts as being in.
    if (!match.over && std::ranges::any_of(corps.members(), isIn)) return 0;
    const bool isWon = match.winner == side && std::ranges::any_of(corps.members(), isThere);
    const int64_t before = corps.scores(), best = Corps::kContest.rows("danData").items().back()["scoreMax"].toInt64();
    // Scores stay between 0 and the scoreMax of the last dan. The change is measured after that:
    // with 5 points and a loss of 9 the corps falls to 0, and -5 is told.
    corps.set_scores(std::clamp<int64_t>(before + (isWon ? practice.random(16, 24) : -practice.random(6, 12)), 0, best));
    return match.changes[corps.corps_id()] = static_cast<int>(corps.scores() - before);
}

// Takes the result by value, because honour and experience are worked out here for this one
// player. They are given even when isShown is false; just the message is left out.
void tellResult(Player& player, msg::s12223 over, bool isShown) {
    const bool isWon = over.result() == 1;
    msg::KeptDuel& season = Corps::seasonOf(player);
    RoleRecord& role = RoleRecord::of(player);
    // What the season still allows, but at most 100 for a win and 50 for a loss. With an honor_max
    // of 2,000 and 1,970 already earned, a win brings 30; at the limit it brings 0.
    over.set_honor(std::clamp<int64_t>(rules()["honor_max"].toInt64() - season.honor(), 0, isWon ? 100 : 50));
    season.set_honor(season.honor() + over.honor());
    over.set_exp(expOfLevel(role.base().lev()) / (isWon ? 30 : 60));
    season.set_get_exp(season.get_exp() + over.exp());
    role.addAsset(kHonour, over.honor());
    if (isShown) player.send(over);
    role.addExp(over.exp());
}

// What the fight has brought. Who has left the field has lost, and sees no window; who has lost
// the connection has lost, too, and sees it when he is back soon.
void reward(Practice& practice, Match& match, int64_t rid) {
    // Settles each player once. Who left early is already in the set when finish() comes to him,
    // and keeps the loss he got then.
    if (!match.rewarded.insert(rid).second) return;
    Player* player = practice.player(rid);
    const bool isThere = player && placeOf(*player).copy == match.copy, isWon = isThere && match.winner == match.sideOf(rid);
    msg::s12223 over;
    over.set_result(isWon ? 1 : 2);
    // For who leaves while the fight goes on, match.over is still 0 and the difference negative,
    // so 0 is told.
    over.set_sec(static_cast<int>(std::max<int64_t>(match.over - match.begin, 0)));
    // Without a corps at this moment there are no scores to change, but exploit, honour and
    // experience are still given.
    if (msg::KeptCorps* corps = Corps::of(practice, rid)) {
        over.set_scores_change(score(practice, match, *corps, match.sideOf(rid)));
        over.set_new_scores(corps->scores());
    }
    // For somebody offline the season is changed in the state kept under his rid.
    msg::KeptDuel& season = player ? Corps::seasonOf(*player) : *practice.stateOf<msg::KeptDuel>(rid);
    over.set_exploit_change(isWon ? 30 : 15);
    season.set_win_cnt(season.win_cnt() + isWon);
    season.set_is_fighting(false);
    season.set_exploit_val(season.exploit_val() + over.exploit_change());
    over.set_new_exploit(season.exploit_val());
    // The table shows everybody as they stand at this moment; an early leaver gets the numbers
    // reached so far.
    for (const Fighter& one : match.fighters) {
        msg::TopDuelResult& row = *over.add_result_3v3();
        introduce(row, one.info);
        row.set_msrv_id(one.info.msrv_id());
        row.set_faction(one.info.faction());
        row.set_kill_cnt(one.kills);
        row.set_dead_cnt(one.deaths);
        row.set_hurt_hp_cnt(one.info.hurt_cnt());
    }
    if (player) tellResult(*player, over, isThere);
    else {
        // Kept until his client next has a map, where c10302 hands it to tellResult(). After the
        // time in until he gets what he earned without the window.
        auto& waiting = *practice.stateOf<msg::KeptDuelResult>(rid);
        *waiting.mutable_result() = over;
        waiting.set_until(match.over + kShowsResult);
    }
    if (const msg::KeptCorps* corps = Corps::of(practice, rid)) Corps::tell(practice, *corps);
}

// Nothing else decides a match: goOn() calls this when the time is up, however many have been
// slain.
void finish(Practice& practice, Match& match) {
    const auto sum = [&](int side) {
        std::pair<int, int64_t> all;
        for (const Fighter& one : match.fighters)
            if (one.info.faction() == side) all.first += one.kills, all.second += one.info.hurt_cnt();
        return all;
    };
    // Pairs compare by their first number, then by the second: kills decide, and damage only where
    // they are equal. At 4 kills each, 90,000 damage beats 80,000; a complete tie goes to side 1.
    match.winner = sum(1) >= sum(2) ? 1 : 2;
    // Must be set before the rewards, since score() settles nothing for a corps with players still
    // in while over is 0, and reward() counts the duration and the waiting time from it.
    match.over = practice.time();
    for (const int64_t rid : match.players) reward(practice, match, rid);
}

// Everybody's life and damage, where they have changed.
void follow(Practice& practice, Match& match) {
    const Land& land = *Land::find(practice, Fields::kDuel, match.copy);
    for (Fighter& one : match.fighters) {
        Player* player = practice.player(one.info.rid());
        const msg::SceneRole* who = land.somebodyHere(one.info.rid());
        // A player's life comes from his record, that of the server's people from the land. Who is
        // no longer there has 0, and so leaving counts as a death in the next line.
        const int64_t life = player && placeOf(*player).copy == match.copy ? RoleRecord::of(*player).hp() : who ? who->hp() : 0;
        if (life == one.info.life() && one.told == one.info.hurt_cnt()) continue;
        // Compared with the life told before, so it must precede set_life(). From 500 to 0 is one
        // death; the following seconds at 0 add none, until he has had life again.
        if (life <= 0 && one.info.life() > 0) ++one.deaths;
        one.info.set_life(life);
        one.told = one.info.hurt_cnt();
        msg::s12222 change;
        change.set_rid(one.info.rid());
        change.set_srv_id(one.info.srv_id());
        change.set_life(life);
        change.set_hurt_cnt(one.info.hurt_cnt());
        Fields::tell(practice, match.copy, change);
    }
}

void goOn(Practice& practice, Match& match) {
    const int64_t now = practice.time();
    // The clock of every player calls this for each match. Only the first call in a second passes,
    // so changes are told once.
    if (std::exchange(match.stepped, now) == now) return;
    if (!match.begin && now >= match.end - rules()["battle_time"].toInt()) match.begin = now;  // somebody hasn't come
    // Before the finish, so that the last blows and deaths are in the numbers that decide.
    if (!match.over) follow(practice, match);
    if (!match.over && now >= match.end) finish(practice, match);
    if (match.over && now >= match.over + kShowsResult)
        for (Player* player : Fields::playersIn(practice, match.copy)) Fields::goHome(*player);
}

// Life and damage are those of the moment, because follow() and struck() keep them in the same
// info. That lets a client that comes back in mid-fight show the right numbers.
msg::s12221 entryOf(const Match& match, bool isFirst) {
    msg::s12221 entry;
    entry.set_is_first(isFirst);
    for (const Fighter& one : match.fighters) *entry.add_kfa_roles() = one.info;
    entry.set_end_ts(match.end);
    return entry;
}

std::optional<Cell> campOf(Player& player) {
    Match* match = matchOf(player);
    return match && match->find(player.role().rid()) ? std::optional(kCamps[match->sideOf(player.role().rid()) - 1]) : std::nullopt;
}

// For equal powers and a middle draw of 100, a player takes 11 per cent: 11,000 of 100,000. The
// draw makes that 6.6 to 15.4 per cent, and twice the foe's power doubles it. A foe without power
// counts as 1, to avoid dividing by zero.
int64_t blow(Practice& practice, const msg::SceneRole& by, const msg::SceneRole& foe, bool isPlayer) {
    const int share = isPlayer ? 11 : 7;  // per cent of the life of one who is as strong
    return foe.hp_max() * share * practice.random(60, 140) / 10'000 * by.power() / std::max<int64_t>(foe.power(), 1);
}

// Counts the kill for whoever struck last, and nothing after the match is decided, so the table no
// longer changes while people wait to go home.
void slain(Practice& practice, int copy, const msg::SceneRole& by) {
    Match* match = find(practice, copy);
    if (Fighter* fighter = match && !match->over ? match->find(by.rid()) : nullptr) ++fighter->kills;
}

// Adds up the damage without sending it; follow() tells the sum at most once a second, however
// many blows fall.
void struck(Practice& practice, int copy, const msg::SceneRole& by, int64_t damage) {
    Match* match = find(practice, copy);
    if (Fighter* fighter = match && !match->over ? match->find(by.rid()) : nullptr)
        fighter->info.set_hurt_cnt(fighter->info.hurt_cnt() + damage);
}

// Where there is no such match, the server was started anew.
void missed(Player& player, int copy) {
    if (!find(player.practice(), copy)) Contests::giveBackFight(Corps::seasonOf(player), player.today<msg::KeptDuelDay>());
}

// Hands the hooks above to Fields as the program starts. Nobody reads the variable; its
// initializer is what counts.
[[maybe_unused]] const bool isField = Fields::add({.maps = {Fields::kDuel},
    .isKnown = Contests::isKnown<Matches>,
    .camp = GameConfig::ModeEx::athletices,
    .isFought = Contests::isFought<Matches>,
    .goalOf =
        [](auto&&...) {
            // The middle between the camps: (34 + 74) / 2 = 54.
            return Cell{54, 34};
        },
    .campOf = campOf,
    .blow = blow,
    .slain = slain,
    .struck = struck,
    .missed = missed});

}  // namespace

// Any member ends it for the whole group, not just the leader. Without a group nothing happens, so
// callers needn't ask first.
void Contests::endSearch(Practice& practice, int64_t rid) {
    auto& groups = practice.state<Groups>().all;
    const auto group = std::ranges::find_if(groups, [rid](const Group& one) { return std::ranges::count(one.members, rid); });
    if (group == groups.end()) return;
    // Before the erasing, while the list of members still exists.
    tell(practice, group->members, msg::s12211());
    groups.erase(group);
}

// --- Requests

PRACTICE(c12210) {
    if (!Teams::isIn(player) || Teams::isLedBy(player)) beginSearch(player);
}

PRACTICE(c12211) { Contests::endSearch(player.practice(), player.role().rid()); }

// Who is alone need ask nobody.
PRACTICE(c12212) {
    if (!Teams::isIn(player)) return beginSearch(player);
    if (!Teams::isLedBy(player)) return;
    // Asked now so that the team isn't bothered in vain, and again by beginSearch(), since things
    // may have changed by the time they have answered.
    if (const std::string why = refusal(player.practice(), groupOf(player)); !why.empty()) return player.say(why);
    // Keeps the rid rather than the player, who may have gone before the answers are in; he is
    // looked up again then.
    Teams::askForDuel(player, [&practice = player.practice(), rid = player.role().rid()] {
        if (Player* leader = practice.player(rid)) beginSearch(*leader);
    });
}

PRACTICE(c12214) {
    enum { Exploit = 1, Join };
    const msg::s12220 record = Corps::recordOf(player);
    RoleRecord& role = RoleRecord::of(player);
    msg::s12214 answer;
    answer.set_draw_type(request.draw_type());
    answer.set_key(request.key());
    // isDue() works on the record made at the top. If neither reward is due, the answer still goes
    // out, without a code.
    if (request.draw_type() == Exploit && Contests::isDue(record.exploit_rws(), request.key())) {
        Corps::seasonOf(player).add_claimed(request.key());
        role.gainAll(Reward::list(Corps::kContest.exploitReward(request.key())["rw"]));
        answer.set_code(1);
    }
    if (request.draw_type() == Join && Contests::isDue(record.fight_cnt_rws(), request.key())) {
        // Rewards for fights are noted with the day, those for exploit with the season, so they
        // become due again at different times.
        player.today<msg::KeptDuelDay>().add_claimed(request.key());
        role.gainAll(Reward::list(Corps::kContest.joinReward(request.key(), runeTowerFloor(player))["rw"]));
        answer.set_code(1);
    }
    player.send(answer);
}

// Who leaves early has lost; the others fight on.
PRACTICE(c12224) {
    Match* match = matchOf(player);
    if (!match) return;  // it was tapped twice
    // In this order: the match was looked up while the player still stood in it, and reward() must
    // find him gone, which makes it a loss without a window.
    Fields::goHome(player);
    reward(player.practice(), *match, player.role().rid());
    player.send(msg::s12224());
}

PRACTICE(c12227) { Contests::buyFight<msg::s12227>(player, Corps::kContest, player.today<msg::KeptDuelDay>()); }

PRACTICE_AFTER(c10200) {
    player.every(1, [&player] {
        Practice& practice = player.practice();
        search(player);
        for (auto& [copy, match] : practice.state<Matches>().all) goOn(practice, match);
        Fields::sweepUp(practice, practice.state<Matches>().all, [&](const Match& one) { return one.over || practice.time() >= one.end; });
        if (Fields::isNews(player, kDuelActivity, isRunning(practice, kDuelActivity))) player.send(Corps::recordOf(player));
    });
}

// Who disconnects takes the whole group out of the search, and the others are told.
PRACTICE_LEAVE { Contests::endSearch(player.practice(), player.role().rid()); }

// The client has the map. The blows begin when everybody has come, and has seen the others.
PRACTICE_AFTER(c10302) {
    // Takes the waiting result and clears it in one step, so it is paid out once.
    if (const auto waiting = std::exchange(player.state<msg::KeptDuelResult>(), {}); waiting.has_result())
        tellResult(player, waiting.result(), player.practice().time() < waiting.until());
    Match* match = matchOf(player);
    if (!match) return;
    // False when the player has had this map before, for example after a lost connection. The
    // fight is then not counted a second time.
    const bool isFirst = match->come.insert(player.role().rid()).second;
    if (isFirst) {
        Contests::countFight(Corps::seasonOf(player), player.today<msg::KeptDuelDay>());
        Daily::done(player, Daily::PeakDuel);
    }
    // Replaces the provisional end. If the last one comes at 1,008, the blows begin at 1,011, and
    // a battle_time of 300 ends the match at 1,311.
    if (match->come == match->players && !match->begin) {
        match->begin = player.practice().time() + kBanner;
        match->end = match->begin + rules()["battle_time"].toInt();
        for (Player* other : Fields::playersIn(player.practice(), match->copy))
            if (other != &player) other->send(entryOf(*match, false));  // who has waited counts anew
    }
    player.send(entryOf(*match, isFirst));
}
