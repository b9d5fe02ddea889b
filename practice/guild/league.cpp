// The guild league: who comes early waits in the camp of his guild, then both sides fight for the scripture and the middle of the
// field. The first side with enough points wins, or the one that has more in the end.
#include "core/config/GameConfig.h"
#include "core/system/GetConfig.h"
#include "engine/base/Format.h"
#include "factionbattle.pb.h"
#include "practice/RoleRecord.h"
#include "practice/events/Activities.h"
#include "practice/events/Daily.h"
#include "practice/events/OpenGoals.h"
#include "practice/guild/GuildWar.h"
#include "practice/guild/Guilds.h"
#include "practice/role/Titles.h"
#include "practice/social/Teams.h"
#include "practice/world/Bosses.h"
#include "practice/world/Fields.h"

using namespace GameConfig;
using Player = Practice::Player;

namespace {

// All three count from the start of the round: the fight runs from second 45 to 210, at most 165
// seconds, and 30 more pass before the next round.
constexpr int kReady = 45, kRound = 240,
              kFight = 210;  // seconds of a round: until the fight, until the next one, and when it ends at the latest
constexpr int kRounds = 2, kPeople = 8;  // kPeople: of the server's own on each side
constexpr int kForKill = 20, kForStone = 10, kForScripture = 5, kForMiddle = 1;  // points; the last two each second
constexpr int kHolds = 30;  // seconds, then the scripture lies in the middle again
constexpr int kScripture = 20621, kStone = 20622;  // things
constexpr int kPhase = 1;
// The first round has 2, 3 and 4, the second 5, 6 and 7. Modulo 3 the round drops out: Ready
// leaves 2, Fight 0 and Over 1, which is how the code below compares phases.
enum Phase { Ready = 2, Fight, Over };  // of the first round; those of the second follow

const Value& rules() { return GetConfig("guildWar")["conf"]; }
// Reads the first two numbers only; multi_point_area has a third, the reach that fight() uses.
Cell cellOf(const Value& pair) { return {pair.at(0).toInt(), pair.at(1).toInt()}; }
Cell centre() { return cellOf(rules()["multi_point_area"]); }
Cell campOf(int side) { return cellOf(rules()[side == 1 ? "mode_1_xy" : "mode_2_xy"]); }

using Match = msg::KeptMatch;
using Fighter = msg::KeptFighter;
int64_t startOf(const Match& match) { return match.league() + match.round() * kRound; }
// A match that was won early is Over at once, whatever the clock says. In the second round, 100
// seconds after its start, the phase is 3 + 3 = 6. Before the start passed is negative, which
// counts as Ready.
int phaseOf(const Match& match, int64_t now) {
    const int64_t passed = now - startOf(match);
    return 3 * match.round() + (match.over() || passed >= kFight ? Over : passed < kReady ? Ready : Fight);
}
bool isFought(const Match& match, int64_t now) { return phaseOf(match, now) % 3 == Fight % 3; }
// A draw goes to side 1, which is the guild with the lower gid, or the one that has no partner.
int winner(const Match& match) { return match.points(0) >= match.points(1) ? 1 : 2; }
// The points count twice, for the fighter and for his side; sides are 1 and 2, their points lie at
// 0 and 1. Who is not enlisted scores nothing.
void score(Match& match, int64_t rid, int point) {
    Fighter* one = Fields::fighterIn(match, rid);
    if (!one) return;
    one->set_point(one->point() + point);
    match.set_points(one->side() - 1, match.points(one->side() - 1) + point);
}

Match* find(Practice& practice, int copy) { return Fields::find<msg::KeptMatches>(practice, copy); }
// Null outside the league map, and also when the match of this copy is no longer kept.
Match* matchOf(Player& player) { return placeOf(player).map == Fields::kLeague ? find(player.practice(), placeOf(player).copy) : nullptr; }

int64_t leagueOf(const Practice& practice) { return beginOf(practice, ActivityIconId::factionbattle); }
// The fraction is dropped: second 239 is still round 0, second 240 is round 1. After the last
// round it goes on counting, so callers compare it with kRounds.
int roundNow(const Practice& practice) { return static_cast<int>((practice.time() - leagueOf(practice)) / kRound); }

// In the first round neighbours meet, in the second those next but one. Who has no partner meets the guards of heaven.
int64_t rivalOf(Practice& practice, int64_t gid, int round) {
    const auto& guilds = Guilds::all(practice).guilds();
    const auto own = std::ranges::find(guilds, gid, [](const msg::KeptGuild& guild) { return guild.info().gid(); });
    // Flipping one bit of the index gives pairs that agree from both sides: 0 with 1 and 2 with 3
    // in the first round, 0 with 2 and 1 with 3 in the second. Of five guilds the last has index 4
    // and would meet 5, which does not exist, so it gets 0. This holds only while the order of the
    // guilds stays the same.
    const auto rival = (own - guilds.begin()) ^ (1 << round);
    return own != guilds.end() && rival < guilds.size() ? guilds[static_cast<int>(rival)].info().gid() : 0;
}
std::string nameOf(Practice& practice, int64_t gid) {
    const auto* guild = Guilds::find(practice, gid);
    return guild ? guild->info().name() : "天庭禁军";
}

// --- Before

std::string refusal(Player& player) {
    // An empty answer means that the role may enter. tellEntry asks every second, so nothing may
    // be changed here.
    const RoleRecord& role = RoleRecord::of(player);
    Practice& practice = player.practice();
    const int lev = GetConfig("activityHelp")["helper"][int{Daily::League}]["lev"].toInt();
    if (!role.all.base().gid()) return "请先加入帮派";
    if (role.all.base().lev() < lev) return fmt::format("等级达到{}级方可参加帮派联赛", lev);
    if (!isRunning(practice, ActivityIconId::factionbattle) || roundNow(practice) >= kRounds) return "帮派联赛尚未开启";
    // Only a clock for phaseOf and startOf: the real match may not exist before the first player
    // joins.
    Match round;
    round.set_round(roundNow(practice));
    round.set_league(leagueOf(practice));
    // A match that was won early closes the round for its two guilds, while others can still enter
    // until the time is up.
    const bool isOver = std::ranges::any_of(practice.state<msg::KeptMatches>().all(), [&](const Match& match) {
        return startOf(match) == startOf(round) && match.over() && std::ranges::count(match.gids(), role.all.base().gid());
    });
    return isOver || phaseOf(round, practice.time()) % 3 == Over % 3 ? "本轮比赛已经结束" : "";
}

// The server's own people of both guilds.
void fill(Player& player, int copy) {
    Practice& practice = player.practice();
    Match& match = *find(practice, copy);
    Land& land = *Land::find(practice, Fields::kLeague, copy);
    for (int side = 1; side <= 2; ++side)
        for (int i = 0; i < kPeople; ++i) {
            // Levels spread around that of the player: at level 50 the eight get 48 to 52, then 48
            // to 50 again.
            msg::SceneRole who = Fields::fighter(practice, match.gids(side - 1), i, RoleRecord::of(player).base().lev() - 2 + i % 5);
            // Makes it harmless to fill the same copy again: those who still stand there are
            // neither enlisted nor placed twice.
            if (land.somebodyHere(who.rid())) continue;
            who.set_mode_ex_type(ModeEx::factionbattle);
            who.set_mode_ex_id(side);
            Fields::enlist(match, who, side);
            land.join(who, Fields::placeIn(land, campOf(side), i));
        }
}

// The first to come from either guild opens the match for both, and later ones find it by their
// gid. Call it only when refusal() is empty, since the round is taken as it is.
Match& join(Player& player) {
    Practice& practice = player.practice();
    const int64_t gid = RoleRecord::of(player).base().gid(), league = leagueOf(practice);
    const int round = roundNow(practice);
    auto& all = *practice.state<msg::KeptMatches>().mutable_all();
    for (Match& match : all)
        if (match.league() == league && match.round() == round && std::ranges::count(match.gids(), gid)) return match;
    Match& match = *all.Add();
    match.set_copy(Fields::newCopy(practice));
    match.set_round(round);
    match.set_league(league);
    std::array gids{gid, rivalOf(practice, gid, round)};
    // The lower gid is side 1, no matter which guild came first. The 0 of the guards stays second.
    if (gids[1] && gids[1] < gid) std::swap(gids[0], gids[1]);
    for (const int64_t one : gids) {
        match.add_gids(one);
        match.add_names(nameOf(practice, one));
        match.add_points(0);
    }
    // Has to be last: fill() finds the match by its copy and reads both gids.
    fill(player, match.copy());
    return match;
}

// --- What the players see

msg::s11705 timesOf(const Match& match, int64_t now) {
    msg::s11705 told;
    // at is the phase without its round, so 6 in the second round becomes Fight again.
    const int phase = phaseOf(match, now), at = phase - 3 * match.round();
    auto* info = told.add_infos();
    info->set_code(kPhase);
    info->set_val(phase);
    // Ready shows seconds 0 to 45; Fight and Over both show 45 to 210.
    told.set_start_time(startOf(match) + (at == Ready ? 0 : kReady));
    told.set_end_time(startOf(match) + (at == Ready ? kReady : kFight));
    return told;
}

msg::s11706 sidesOf(const Match& match) {
    msg::s11706 told;
    for (int side = 1; side <= 2; ++side) {
        auto* one = told.add_sides();
        one->set_mode_ex_id(side);
        one->set_guild_name(match.names(side - 1));
        one->set_point(match.points(side - 1));
    }
    // Without a holder the name stays empty.
    for (const Fighter& one : match.fighters())
        if (one.rid() == match.holder()) told.set_holder(one.name());
    return told;
}

msg::s11715 rankOf(const Match& match, int64_t rid) {
    std::vector<Fighter> order(match.fighters().begin(), match.fighters().end());
    // Points decide, then kills; the sort is descending, so true, a player, stands before false.
    std::ranges::stable_sort(order, std::greater(), [](const Fighter& one) {  // of equals the players first
        return std::tuple(one.point(), one.kills(), !isSomebody(one.rid()));
    });
    msg::s11715 ranks;
    for (const Fighter& fighter : order) {
        msg::BattleRank& row = *ranks.add_tops();
        row.set_rank_num(ranks.tops_size());
        row.set_role_name(fighter.name());
        row.set_mode_ex_id(fighter.side());
        row.set_kill_num(fighter.kills());
        row.set_point(fighter.point());
        // For a rid that did not fight my_info stays unset with rank 0, which reward() checks.
        if (fighter.rid() == rid) *ranks.mutable_my_info() = row;
    }
    return ranks;
}

// --- Titles

std::vector<int> titlesFor(Player& player) {
    const auto& kept = player.state<msg::KeptGuildFields>();
    const auto& owned = RoleRecord::of(player).titles.titles();
    std::vector<int> due;
    for (const Value& row : GetConfig("guildWar")["titleItem"].items()) {
        const int bid = row["itemBid"].toInt();
        // Both limits must be reached, and titles that the role owns are left out.
        if (kept.honor() >= row["gwHonor"].toInt64() && kept.top_times() >= row["topTimes"].toInt() &&
            !std::ranges::count(owned, bid, &msg::Title::bid))
            due.push_back(bid);
    }
    return due;
}

msg::s11710 scheduleOf(Player& player) {
    Practice& practice = player.practice();
    auto& kept = player.state<msg::KeptGuildFields>();
    const int64_t gid = RoleRecord::of(player).base().gid(), league = leagueOf(practice);
    msg::s11710 told;
    // Without a guild the list stays empty. Rivals are worked out anew each time, so they are
    // shown before a match exists.
    for (int round = 0; gid && round < kRounds; ++round) {
        auto* match = told.add_matches();
        match->set_rival(nameOf(practice, rivalOf(practice, gid, round)));
        match->set_start_time(league + round * kRound);
        match->set_end_time(match->start_time() + kFight);
        // Matched by start time, so results kept from an older league do not show up here.
        for (const msg::BattleMatch& one : kept.matches())
            if (one.start_time() == match->start_time()) match->set_result(one.result());
    }
    told.set_honor(kept.honor());
    told.set_has_title(!titlesFor(player).empty());
    return told;
}

// --- How a match goes on

void reward(Player& player, const Match& match, bool isWon) {
    auto& kept = player.state<msg::KeptGuildFields>();
    // Results of an older league go first, so that the list holds one league and its size can be
    // compared with kRounds below.
    if (kept.league() != match.league()) kept.clear_matches();
    // The start time marks a match as paid. finish(), a return to the map and missed() can all
    // come here for the same match, and only the first call counts.
    if (std::ranges::count(kept.matches(), startOf(match), &msg::BattleMatch::start_time)) return;
    const int rank = rankOf(match, player.role().rid()).my_info().rank_num();
    // Rank 1 reads row 0.
    if (rank > 0) kept.set_honor(kept.honor() + GetConfig("guildWar")["rankAward"].at(static_cast<size_t>(rank - 1))["gwHonor"].toInt64());
    kept.set_top_times(kept.top_times() + (rank == 1));
    kept.set_league(match.league());
    auto* result = kept.add_matches();
    result->set_start_time(startOf(match));
    result->set_result(isWon ? 1 : 2);
    Daily::done(player, Daily::League);
    const bool hasLost = std::ranges::any_of(kept.matches(), [](const msg::BattleMatch& one) { return one.result() != 1; });
    // True only when both rounds were fought and won; after the first win the list has one entry,
    // which is not enough.
    OpenGoals::fought(player, !hasLost && kept.matches_size() == kRounds);
}

// Who had lost the connection is told when it is back.
void tellResult(Player& player, const Match& match) {
    msg::s11707 over;
    over.set_is_win(RoleRecord::of(player).base().mode_ex_id() == winner(match));
    // Paid before the schedule is sent, so that it already shows this result and the new honour.
    reward(player, match, over.is_win());
    player.send(over);
    player.send(scheduleOf(player));
}

// The palace goes to who wins in the last round; of several matches, that is the first that ends.
void decidePalace(Practice& practice, const Match& match) {
    auto& matches = practice.state<msg::KeptMatches>();
    const msg::KeptGuild* best = Guilds::find(practice, match.gids(winner(match) - 1));
    // If the guards of heaven win, there is no guild to be found and the palace stays undecided,
    // so a match that ends later can still give it away. decided keeps the start of the league,
    // which lets through one match per league.
    if (match.round() != kRounds - 1 || !best || matches.decided() >= match.league()) return;
    matches.set_decided(match.league());
    KingPalace::won(practice, GuildWar::known(*best));
}

void finish(Practice& practice, Match& match) {
    // From now on phaseOf gives Over. The time is kept as well, because goOn() counts from it
    // until the players are sent home.
    match.set_over(practice.time());
    match.clear_holder();
    Fields::tell(practice, match.copy(), sidesOf(match));
    for (Player* player : Fields::playersIn(practice, match.copy())) tellResult(*player, match);
    decidePalace(practice, match);
}

void fight(Practice& practice, Match& match) {
    Land& land = *Land::find(practice, Fields::kLeague, match.copy());
    const int64_t now = practice.time();
    const Cell middle = centre();
    const int reach = rules()["multi_point_area"].at(2).toInt();
    // Only a player can be dead here; one who has left this copy counts as dead, too. For the
    // server's people it is false.
    const auto isDead = [&](int64_t rid) {
        Player* player = practice.player(rid);
        return player && (RoleRecord::of(*player).isDead() || placeOf(*player).copy != match.copy());
    };
    const MapPlace* book = nullptr;
    for (const MapPlace& at : land.map().elems)
        if (at.bid == kScripture) book = land.thing(at.aId);
    // Before the loop, so that the scripture can change hands in the same second.
    if (match.holder() && (now >= match.until() || isDead(match.holder()))) match.clear_holder();
    for (const Fighter& fighter : match.fighters()) {
        const int64_t rid = fighter.rid();
        const Cell* cell = land.cellOf({rid, fighter.srv_id()});
        if (!cell || isDead(rid) || MapPoint::getDistance(*cell, middle) > static_cast<float>(reach)) continue;
        // Only even seconds count, so ten seconds in the middle bring 5 points.
        if (now % 2 == 0) score(match, rid, kForMiddle);
        // The server's people are slower than a player who wants it.
        if (!book || match.holder() || !isSomebody(rid) || practice.random(1, 100) > 2) continue;
        land.take(*book, kHolds);
        match.set_holder(rid);
        match.set_until(now + kHolds);
    }
    // The holder scores wherever he is, not only in the middle.
    if (match.holder()) score(match, match.holder(), kForScripture);
    Fields::tell(practice, match.copy(), sidesOf(match));
    // Comes last, as finish() clears the holder and sends the final points.
    if (std::ranges::max(match.points()) >= rules()["win_point"].toInt()) finish(practice, match);
}

void goOn(Practice& practice, Match& match) {
    const int64_t now = practice.time();
    // Every player's timer calls this for all matches, so without this check a match would be
    // stepped once per player in each second.
    if (match.stepped() == now) return;
    match.set_stepped(now);
    const bool isVisited = !Fields::playersIn(practice, match.copy()).empty();
    // Nobody scores while the field is empty of players, but the clock still ends the match at
    // second 210.
    if (isVisited && isFought(match, now)) fight(practice, match);
    else if (!match.over() && now >= startOf(match) + kFight) finish(practice, match);
    // Asked after the step above, as finish() may just have changed the phase.
    if (const int phase = phaseOf(match, now); match.told() != phase) {
        match.set_told(phase);
        Fields::tell(practice, match.copy(), timesOf(match, now));
    }
    if (match.over() && now >= match.over() + Fields::kShowsResult)
        for (Player* player : Fields::playersIn(practice, match.copy())) Fields::goHome(*player);
}

// Matches that everybody has left, when they are over.
void sweepUp(Practice& practice) {
    // The list is shared by all guilds; a match stays until its 240 seconds are over, even if it
    // was won early, because refusal() needs it.
    Fields::sweepUp(practice, *practice.state<msg::KeptMatches>().mutable_all(),
        [&](const Match& one) { return practice.time() >= startOf(one) + kRound; });
}

// What the client was told last of whether the role may enter.
struct Told {
    // Empty until the client has asked once with c11718; before that, changes are not sent.
    std::optional<bool> mayEnter;
};
void tellEntry(Player& player, bool isAsked) {
    const bool mayEnter = refusal(player).empty();
    auto& told = player.state<Told>().mayEnter;
    if (!isAsked && (!told || *told == mayEnter)) return;
    told = mayEnter;
    msg::s11718 answer;
    answer.set_code(mayEnter);
    player.send(answer);
}

}  // namespace

// --- What the fights tell

namespace {

// The same limit as in sweepUp(): the round's whole 240 seconds, not just its fight.
bool isKnown(Practice& practice, int copy) {
    const Match* match = find(practice, copy);
    return match && practice.time() < startOf(*match) + kRound;
}
// Pays without any message. If the match was swept up already, there is nothing to pay from.
void missed(Player& player, int copy) {
    const Match* match = find(player.practice(), copy);
    if (match) reward(player, *match, RoleRecord::of(player).base().mode_ex_id() == winner(*match));
}

bool isFought(Practice& practice, int copy) {
    const Match* match = find(practice, copy);
    return match && isFought(*match, practice.time());
}

std::optional<Cell> reliveCell(Player& player) {
    return matchOf(player) ? std::optional(campOf(RoleRecord::of(player).base().mode_ex_id())) : std::nullopt;
}

// Kills count only during the fight and only for those who are enlisted.
void slain(Practice& practice, int copy, const msg::SceneRole& by) {
    Match* match = find(practice, copy);
    Fighter* fighter = match && isFought(*match, practice.time()) ? Fields::fighterIn(*match, by.rid()) : nullptr;
    if (!fighter) return;
    fighter->set_kills(fighter->kills() + 1);
    score(*match, by.rid(), kForKill);
}

void collected(Player& player, int thing) {
    Match* match = matchOf(player);
    if (!match || !isFought(*match, player.practice().time())) return;
    if (thing == kStone) score(*match, player.role().rid(), kForStone);
    if (thing != kScripture) return;
    // This is how a player gets the scripture. From the next step on fight() gives the holder 5
    // points a second, until the time is up, he dies or he leaves.
    match->set_holder(player.role().rid());
    match->set_until(player.practice().time() + kHolds);
}

// Runs while the program starts and hooks the league into Fields. The value itself is not needed,
// only the call.
[[maybe_unused]] const bool isField = Fields::add({.maps = {Fields::kLeague},
    .isKnown = isKnown,
    .camp = ModeEx::factionbattle,
    .isFought = isFought,
    .goalOf = [](auto&&...) { return centre(); },
    .campOf = reliveCell,
    .slain = slain,
    .taken = collected,
    .fill = fill,
    .missed = missed});

}  // namespace

// --- Requests

PRACTICE(c11703) {
    if (matchOf(player)) return;
    // Must stand before join(), which would open a match even when no round is on.
    if (const std::string why = refusal(player); !why.empty()) return player.refuse<msg::s11703>(why);
    if (!Teams::of(player).empty()) Teams::leave(player);
    Match& match = join(player);
    const int side = match.gids(0) == RoleRecord::of(player).base().gid() ? 1 : 2;
    // Enlisted before the move, so that the role can score as soon as it arrives.
    Fields::enlist(match, player.role(), side);
    player.grant<msg::s11703>();
    Fields::go(player, Fields::kLeague, match.copy(), campOf(side), side);
}

PRACTICE(c11704) {
    if (placeOf(player).map != Fields::kLeague) return;  // it was tapped twice
    player.grant<msg::s11704>();
    Fields::goHome(player);
}

PRACTICE(c11710) { player.send(scheduleOf(player)); }

PRACTICE(c11711) {
    // All titles that are due are given at once.
    const std::vector<int> due = titlesFor(player);
    if (due.empty()) return player.refuse<msg::s11711>("联赛荣誉不足，暂无可领取的称号");
    for (const int bid : due) giveTitle(player, bid);
    player.grant<msg::s11711>("称号领取成功");
}

PRACTICE(c11715) {
    if (const Match* match = matchOf(player)) player.send(rankOf(*match, player.role().rid()));
}

PRACTICE(c11718) { tellEntry(player, true); }

PRACTICE_AFTER(c10200) {
    player.every(1, [&player] {
        // sweepUp() waits until this loop is done, because it removes from the same list.
        // tellEntry() comes last and so sees what both have changed.
        for (Match& match : *player.practice().state<msg::KeptMatches>().mutable_all()) goOn(player.practice(), match);
        sweepUp(player.practice());
        tellEntry(player, false);
    });
}

// The client has the map.
PRACTICE_AFTER(c10302) {
    const Match* match = matchOf(player);
    if (!match) return;
    player.send(sidesOf(*match));
    player.send(timesOf(*match, player.practice().time()));
    // For those who were away when the match ended. reward() pays only once, so coming back again
    // just repeats the message.
    if (match->over()) tellResult(player, *match);
}

// Roles that begin at level 200 or above get honour in advance, and reward() adds to it. top_times
// stays 0, so titles that ask for first places must still be earned.
NEW_ROLE {
    if (role.base().lev() >= 200) player.state<msg::KeptGuildFields>().set_honor(350);
}
