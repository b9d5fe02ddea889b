// The peak arena: who looks for an opponent finds another player, or soon one of the server's people. In every second opening that
// comes from another server. Scores, and what the season has brought, are the same in both.
#include <algorithm>
#include <array>

#include "core/config/ContestConfig.h"
#include "core/config/GameConfig.h"
#include "engine/base/Format.h"
#include "peakedness.pb.h"
#include "practice/RoleRecord.h"
#include "practice/contests/Contests.h"
#include "practice/events/Activities.h"
#include "practice/events/Daily.h"
#include "practice/items/Runes.h"
#include "practice/social/Mails.h"
#include "practice/social/Teams.h"
#include "practice/world/Fields.h"

using Player = Practice::Player;

namespace {

constexpr ContestConfig kContest{"kfFight"};
// Indexed by side - 1, like Match::fighters.
constexpr Cell kCamps[] = {{11, 16}, {35, 16}};
constexpr int kSearches = 30, kAlone = 5;  // seconds; and after how many one of the server's people comes
constexpr int kBanner = 2, kAway = 20,
              kShowsResult = 12;  // seconds: before the blows; that a client may take for the map, or to come back; until all are sent home
constexpr int kHonour = 13, kWingFeather = 21200;
// kRewarded limits the experience and feathers of a day in tellResult(); kFightsForGoal is the
// least number of fights for the mail at the season's end.
constexpr int kRewarded = 10, kFightsForGoal = 20;  // fights of a day within the server, and of a season
// Opponents come from the thousand numbers from 30,000 on; the people in the ranking are 31,000 to
// 31,059.
constexpr int kFirstFoe = 30'000, kFirstRanked = 31'000, kRanked = 60,
              kOwnServer = 3;  // numbers of people; every third of them is from here

const Value& rules() { return kContest.rows("confData"); }

// Counts quarters of an hour up to the start of the opening, and an odd number is a cross-server
// one: 900,900 / 900 = 1,001 is, 900,000 / 900 = 1,000 isn't. It hangs on the start and not on the
// present time. Openings must follow a quarter apart to alternate.
bool isCross(const Practice& practice) {
    constexpr int64_t kRound = 15 * 60;
    return beginOf(practice, kPeakActivity) / kRound % 2;
}

// --- The record

int seasonNow(const Practice& practice) { return Contests::season(practice, kContest); }
int exploitOf(bool isWon) { return isWon ? 30 : 15; }
int danOf(int64_t scores) { return Contests::danOf(kContest, scores); }

// Everybody by score, the best first; of one server, or of all.
std::vector<msg::PeakRank> ranking(Practice& practice, bool isOfAll) {
    std::vector<msg::PeakRank> all;
    const auto add = [&all](const msg::SceneRole& who, int64_t scores, const std::string& server) {
        msg::PeakRank& row = all.emplace_back();
        row.set_rid(who.rid());
        row.set_srv_id(server);
        row.set_name(who.name());
        row.set_lev(who.lev());
        row.set_power(who.power());
        row.set_scores(scores);
    };
    // Their scores fall evenly, from 1,600 for the first to 66 for the sixtieth. Numbers 0, 3, 6
    // and so on are of server "1", the others of servers 2 to 8.
    for (int i = 0; i < kRanked; ++i)
        if (const bool isOwn = i % kOwnServer == 0; isOfAll || isOwn)
            add(somebody(kFirstRanked + i), 1600 - 26 * i, isOwn ? "1" : std::to_string(2 + i % 7));
    // Reads the kept state directly and not through seasonOf(), which itself calls this function
    // when a season changes.
    for (Player* player : practice.players())
        if (const auto& kept = player->state<msg::KeptPeak>(); kept.total_fight_cnt())
            add(seenAs(*player), kept.scores(), player->role().srv_id());
    // Stable, so with equal scores the server's people stay before the players.
    std::ranges::stable_sort(all, std::greater(), &msg::PeakRank::scores);
    for (size_t i = 0; i < all.size(); ++i) all[i].set_rank_num(static_cast<int>(i) + 1);
    return all;
}

// Gives 0 for who isn't in the list, which is also what the client is sent as his rank.
int rankOf(const std::vector<msg::PeakRank>& ranks, Player& player) {
    const auto own = std::ranges::find(ranks, player.role().rid(), &msg::PeakRank::rid);
    return own == ranks.end() ? 0 : own->rank_num();
}

// What the last season has earned comes by mail, the reward for the rank or else that for the dan. Then everybody begins anew.
msg::KeptPeak& seasonOf(Player& player) {
    auto& kept = player.state<msg::KeptPeak>();
    const int season = seasonNow(player.practice());
    if (kept.season() == season) return kept;
    if (kept.total_fight_cnt() >= kFightsForGoal) {
        // Both must be read before Clear() takes the old scores away.
        const int rank = rankOf(ranking(player.practice(), true), player), dan = danOf(kept.scores());
        Mails::send(player.practice(), player.role().rid(), "巅峰竞技赛季奖励",
            fmt::format("上赛季您的段位为{}，奖励请查收！", kContest.dan(dan)["danName"].text()),
            Contests::seasonGoal(kContest, RoleRecord::of(player).base().career(), rank, dan));
    }
    kept.Clear();
    kept.set_season(season);
    return kept;
}

// Calls seasonOf() first, so a record never mixes the scores of a past season with the present
// one.
msg::s12283 recordOf(Player& player) {
    const msg::KeptPeak& kept = seasonOf(player);
    const auto& today = player.today<msg::KeptPeakDay>();
    Practice& practice = player.practice();
    msg::s12283 record;
    record.set_dan_id(danOf(kept.scores()));
    record.set_scores(kept.scores());
    record.set_is_kf(isCross(practice));
    record.set_is_open(isRunning(practice, kPeakActivity));
    record.set_fight_cnt(today.fight_cnt());
    record.set_get_exp(today.get_exp());
    record.set_win_cnt(kept.win_cnt());
    record.set_total_fight_cnt(kept.total_fight_cnt());
    // With 10 free fights, 2 bought and 11 fought, 1 is left. More fights than that give 0, which
    // can happen since fights within the server aren't refused for lack of them.
    record.set_surplus_cnt(std::max(rules()["free_times"].toInt() + today.bought() - today.fight_cnt(), 0));
    // Due from the first fight of the season on, and once a day, as has_dan_reward is kept with
    // the day.
    record.set_dan_rw_status(today.has_dan_reward() ? ContestConfig::Claimed
            : kept.total_fight_cnt()                ? ContestConfig::Due
                                                    : ContestConfig::Early);
    record.set_exploit_val(kept.exploit_val());
    // The fights of today count here, the exploit of the whole season in the loop below.
    for (const int fights : {1, 5, 10}) Contests::addState(record.mutable_fight_cnt_rws(), fights, today.fight_cnt(), today.claimed());
    for (const Value& row : kContest.rows("exploitRwData").items())
        Contests::addState(record.mutable_exploit_rws(), row["exploit"].toInt(), kept.exploit_val(), kept.claimed());
    return record;
}

// --- Fights

struct Match {
    int copy = 0;
    // 0 stands for not yet. end is provisional until both have come, and stepped keeps goOn() to
    // once a second.
    int64_t begin = 0, end = 0, over = 0, stepped = 0;  // begin: of the blows
    // Side 1 is at index 0. The second may be one of the server's people, who is then not in
    // players.
    std::array<msg::PeakRole, 2> fighters;
    std::set<int64_t> players, come;
    // Set when the match is made and renewed by missPlayers(); who has been away for kAway seconds
    // since then is given up.
    std::map<int64_t, int64_t> seen;  // when each player was last there
    // Whoever isn't the first fighter is taken for side 2, without a check that he is in the match
    // at all.
    int sideOf(int64_t rid) const { return fighters[0].rid() == rid ? 1 : 2; }
};
struct Matches {
    std::map<int, Match> all;
};
struct Search {
    // 0 while the player looks for nobody. The search is in his own state, so there is no common
    // list to keep in order.
    int64_t since = 0;
};

Match* find(Practice& practice, int copy) { return Fields::find<Matches>(practice, copy); }
Match* matchOf(Player& player) { return placeOf(player).map == Fields::kPeak ? find(player.practice(), placeOf(player).copy) : nullptr; }

std::string refusal(Player& player) {
    // The level comes from the same table that describes the daily task.
    const int lev = GetConfig("activityHelp")["helper"][int{Daily::PeakArena}]["lev"].toInt();
    if (RoleRecord::of(player).base().lev() < lev) return fmt::format("等级达到{}级方可参加巅峰竞技", lev);
    if (!isRunning(player.practice(), kPeakActivity)) return "巅峰竞技尚未开启";
    if (placeOf(player).copy || Fields::isOne(placeOf(player).map) || RoleRecord::of(player).isDead()) return "当前状态无法参加巅峰竞技";
    // Just the cross-server fights are limited in number. Within the server one may go on
    // fighting, but tellResult() stops paying after the tenth.
    return isCross(player.practice()) && !recordOf(player).surplus_cnt() ? "今日挑战次数已用完" : "";
}

msg::PeakRole fighterOf(const msg::SceneRole& who, int64_t scores) {
    msg::PeakRole fighter;
    introduce(fighter, who);
    fighter.set_scores(scores);
    return fighter;
}

// player takes side 1 and rival side 2; a rival of nullptr means one of the server's people, made
// up here. Both players must have passed refusal() before.
void begin(Player& player, Player* rival) {
    Practice& practice = player.practice();
    // The latest possible end: kAway seconds for the clients to take the map, then the whole
    // battle.
    Match match{.copy = Fields::newCopy(practice), .end = practice.time() + kAway + rules()["battle_time"].toInt()};
    const int64_t scores = seasonOf(player).scores();
    match.fighters[0] = fighterOf(seenAs(player), scores);
    if (rival) match.fighters[1] = fighterOf(seenAs(*rival), seasonOf(*rival).scores());
    else {
        msg::SceneRole foe = somebody(kFirstFoe + practice.random(0, 999), RoleRecord::of(player).base().lev() + practice.random(-3, 2));
        // One to three times the player's life. Since blow() takes a share of the life whatever
        // the power, this doesn't make the foe harder to slay, it only makes the numbers differ.
        foe.set_hp_max(
            RoleRecord::of(player).all.info().hp_max() * practice.random(100, 300) / 100);  // a match for the role, whatever it wears
        foe.set_hp(foe.hp_max());
        foe.set_power(RoleRecord::of(player).all.info().power() * practice.random(85, 115) / 100);
        // In a cross-server opening he is shown as coming from server 2 to 9; otherwise he keeps
        // what somebody() gave him.
        if (isCross(practice)) foe.set_msrv_id(std::to_string(practice.random(2, 9)));
        foe.set_mode_ex_type(GameConfig::ModeEx::peakedness);
        foe.set_mode_ex_id(2);
        // Within 20 points of the player's own scores, but not below 0: with 10 points and a draw
        // of -20 he has 0.
        match.fighters[1] = fighterOf(foe, std::max<int64_t>(scores + practice.random(-20, 20), 0));
        Land::find(practice, Fields::kPeak, match.copy)->join(foe, kCamps[1]);
    }
    for (int side = 1; side <= 2; ++side) match.fighters[static_cast<size_t>(side - 1)].set_faction(side);
    for (Player* one : {&player, rival}) {
        if (!one) continue;
        match.players.insert(one->role().rid());
        // Counts as seen now, so the client has its 20 seconds to take the map before
        // missPlayers() gives the player up.
        match.seen[one->role().rid()] = practice.time();
        // Ends the search of both. Otherwise the rival's own clock would find him still looking
        // and begin another match.
        one->state<Search>() = {};
    }
    const int copy = match.copy;
    // Before anybody is moved, as the match is found by its copy from then on.
    practice.state<Matches>().all.emplace(copy, std::move(match));
    for (Player* one : {&player, rival}) {
        if (!one) continue;
        // Everybody fights for himself here, so a team is left before the player goes to the field
        // with full life.
        if (!Teams::of(*one).empty()) Teams::leave(*one);
        RoleRecord::of(*one).setHp(RoleRecord::of(*one).all.info().hp_max());
        const int side = one == &player ? 1 : 2;
        Fields::go(*one, Fields::kPeak, copy, kCamps[side - 1], side);
    }
}

// Runs on the clock of each player. Whoever's clock finds the other first becomes side 1, and
// begin() clears both searches, so the pair isn't made twice.
void search(Player& player) {
    auto& search = player.state<Search>();
    if (!search.since) return;
    Practice& practice = player.practice();
    const int64_t waits = practice.time() - search.since;
    // Being refused while searching, for example because the opening has closed or the role has
    // died, ends the search just like the timeout.
    if (waits >= kSearches || !refusal(player).empty()) {
        search = {};
        return player.send("s12281 { code: 1 }");
    }
    // Takes the first fitting player, whatever his scores or level.
    for (Player* other : practice.players())
        if (other != &player && other->state<Search>().since && refusal(*other).empty()) return begin(player, other);
    if (waits >= kAlone) begin(player, nullptr);
}

msg::s12285 score(Practice& practice, msg::KeptPeak& kept, bool isWon) {
    const int before = danOf(kept.scores());
    // A win brings 12 to 18 and a loss takes 5 to 9, so who wins half of his fights still rises.
    const int change = isWon ? practice.random(12, 18) : -practice.random(5, 9);
    // Held between 0 and the scoreMax of the last dan: at 3 points a loss of 7 leaves 0.
    kept.set_scores(std::clamp<int64_t>(kept.scores() + change, 0, kContest.rows("danData").items().back()["scoreMax"].toInt64()));
    kept.set_win_cnt(kept.win_cnt() + isWon);
    kept.set_exploit_val(kept.exploit_val() + exploitOf(isWon));
    kept.set_is_fighting(false);
    msg::s12285 over;
    over.set_result(isWon ? 1 : 2);
    // Compared with the dan read before the scores were changed. A fall isn't told separately.
    over.set_is_up_dan(danOf(kept.scores()) > before);
    over.set_new_scores(kept.scores());
    over.set_exploit(exploitOf(isWon));
    return over;
}

void tellResult(Player& player, msg::s12285 over, bool isShown) {
    const bool isWon = over.result() == 1;
    auto& today = player.today<msg::KeptPeakDay>();
    RoleRecord& role = RoleRecord::of(player);
    // After isWon is read, since the payment still depends on the true result. The message goes
    // out even so; a result of 0 tells the client to show no window.
    if (!isShown) over.set_result(0);
    // The present fight is in fight_cnt already, counted when the client had the map, so the tenth
    // of a day within the server is still paid and the eleventh isn't. Cross-server fights are
    // paid regardless.
    if (today.fight_cnt() <= kRewarded || isCross(player.practice())) {
        over.set_exp(expOfLevel(role.base().lev()) / (isWon ? 30 : 60));
        role.addItem(kWingFeather, isWon ? 5 : 3);
    }
    // exp() is 0 where nothing was paid, so this and addExp() need no condition.
    today.set_get_exp(today.get_exp() + over.exp());
    player.send(over);
    role.addExp(over.exp());
}

// What was decided before the client had the map, or a connection.
bool tellWaiting(Player& player) {
    const msg::KeptPeakResult waiting = std::exchange(player.state<msg::KeptPeakResult>(), {});
    if (waiting.has_result()) tellResult(player, waiting.result(), player.practice().time() < waiting.until());
    return waiting.has_result();
}

// It counts for who has lost the connection, too.
void finish(Practice& practice, Match& match, int winner) {
    // The first decision stands. A kill, a player leaving and the end of the time may follow each
    // other closely, and without this the scores would change twice.
    if (match.over) return;
    match.over = practice.time();
    for (const int64_t rid : match.players) {
        Player* player = practice.player(rid);
        msg::KeptPeak* kept = player ? &seasonOf(*player) : practice.stateOf<msg::KeptPeak>(rid);
        if (!kept) continue;
        const msg::s12285 over = score(practice, *kept, winner == match.sideOf(rid));
        const bool isThere = player && placeOf(*player).copy == match.copy;  // who has gone sees no window
        // Told at once if the player has gone elsewhere or his client has the map. One who is
        // still loading, or offline, finds the result waiting when his client has a map.
        if (player && (!isThere || match.come.contains(rid))) {
            tellResult(*player, over, isThere);
            continue;
        }
        auto& waiting = *practice.stateOf<msg::KeptPeakResult>(rid);
        *waiting.mutable_result() = over;
        waiting.set_until(match.over + kShowsResult);
    }
}

// Nobody waits long for a rival who has lost the connection. When both have, nobody wins.
void missPlayers(Practice& practice, Match& match) {
    std::vector<int64_t> present;
    for (const int64_t rid : match.players) {
        Player* player = practice.player(rid);
        if (player && placeOf(*player).copy == match.copy && match.come.contains(rid)) match.seen[rid] = practice.time();
        if (practice.time() < match.seen[rid] + kAway) present.push_back(rid);
    }
    // With two players, the one who is left wins. Against one of the server's people a missing
    // player leaves the list empty, so the winner is 0 and he loses all the same.
    if (present.size() < match.players.size()) finish(practice, match, present.empty() ? 0 : match.sideOf(present.front()));
}

// When the time is over, whoever has kept more of his life has won, and not who stays away.
int leading(Practice& practice, const Match& match) {
    // Against one of the server's people side 2 starts with a hundredth, so that it wins when the
    // player isn't there and nobody's life can be read. Between two players both start at 0.
    std::array<double, 2> left{0, match.players.size() == 1 ? 0.01 : 0};
    for (const int64_t rid : match.players) {
        Player* player = practice.player(rid);
        if (!player || placeOf(*player).copy != match.copy) continue;
        const auto own = static_cast<size_t>(match.sideOf(rid) - 1);
        left[own] = static_cast<double>(RoleRecord::of(*player).hp()) / static_cast<double>(RoleRecord::of(*player).all.info().hp_max());
        // Fills in the other side from what the player has around him. This is how the life of the
        // server's people gets in, for they aren't in match.players.
        for (const Land::Foe& foe : Land::of(*player).foesNear(*player, placeOf(*player).cell, 1000))
            left[1 - own] = static_cast<double>(foe.look.hp()) / static_cast<double>(foe.look.hp_max());
    }
    // Shares of life are compared, not points: 30 per cent of a large life loses to 45 per cent of
    // a small one. A tie goes to side 1.
    return left[0] >= left[1] ? 1 : 2;
}

void goOn(Practice& practice, Match& match) {
    const int64_t now = practice.time();
    // Every player's clock comes here for each match; only the first in a second goes on.
    if (std::exchange(match.stepped, now) == now) return;
    // Before the look at the time, so that who has been away too long loses for that, and
    // leading() isn't asked.
    if (!match.over) missPlayers(practice, match);
    if (!match.over && now >= match.end) finish(practice, match, leading(practice, match));
    if (match.over && now >= match.over + kShowsResult)
        for (Player* player : Fields::playersIn(practice, match.copy)) Fields::goHome(*player);
}

msg::s12284 entryOf(const Match& match, bool isFirst) {
    msg::s12284 entry;
    entry.set_is_first(isFirst);
    for (const msg::PeakRole& fighter : match.fighters) *entry.add_kff_roles() = fighter;
    entry.set_end_ts(match.end);
    return entry;
}

template <class Answer> void sendRanks(Player& player, int from, int num, bool isOfAll) {
    const std::vector<msg::PeakRank> ranks = ranking(player.practice(), isOfAll);
    Answer answer;
    answer.set_start_index(from);
    answer.set_total_num(static_cast<int>(ranks.size()));
    answer.set_my_rank(rankOf(ranks, player));
    // Places count from 1 and the vector from 0, hence i - 1.
    for (const int i : placesOn(from, num, answer.total_num())) *answer.add_rank_list() = ranks[static_cast<size_t>(i - 1)];
    player.send(answer);
}

// He is a match for the role, whatever his power.
int64_t blow(Practice& practice, const msg::SceneRole&, const msg::SceneRole& foe, bool) {
    return foe.hp_max() * practice.random(8, 14) / 100;
}

// The first death decides the match, for the side of who struck the blow.
void slain(Practice& practice, int copy, const msg::SceneRole& by) {
    if (Match* match = find(practice, copy)) finish(practice, *match, match->sideOf(by.rid()));
}

// Where there is no such match, the server was started anew.
void missed(Player& player, int copy) {
    if (!find(player.practice(), copy)) Contests::giveBackFight(seasonOf(player), player.today<msg::KeptPeakDay>());
}

// Hands the hooks to Fields as the program starts. There is none for single blows, since damage
// isn't counted here.
[[maybe_unused]] const bool isField = Fields::add({.maps = {Fields::kPeak},
    .isKnown = Contests::isKnown<Matches>,
    .camp = GameConfig::ModeEx::peakedness,
    .isFought = Contests::isFought<Matches>,
    .goalOf =
        [](auto&&...) {
            // The middle between the camps: (11 + 35) / 2 = 23.
            return Cell{23, 16};
        },
    .blow = blow,
    .slain = slain,
    .missed = missed});

}  // namespace

// --- Requests

PRACTICE(c12280) {
    if (const std::string why = refusal(player); !why.empty()) return player.refuse<msg::s12280>(why);
    // A second request during a search starts the time anew. The timeout sent below is a length in
    // seconds, not a point in time.
    player.state<Search>().since = player.practice().time();
    msg::s12280 answer;
    answer.set_timeout(kSearches);
    player.send(answer);
}

PRACTICE(c12281) {
    player.state<Search>() = {};
    player.send("s12281 { code: 1 }");
}

PRACTICE(c12282) {
    enum { Dan = 1, Exploit, Join };
    // Read once, before anything is given, and the three cases are checked against it. If none
    // fits, the answer goes out without a code.
    const msg::s12283 record = recordOf(player);
    msg::s12282 answer;
    answer.set_draw_type(request.draw_type());
    answer.set_key(request.key());
    RoleRecord& role = RoleRecord::of(player);
    auto& today = player.today<msg::KeptPeakDay>();
    if (request.draw_type() == Dan && record.dan_rw_status() == ContestConfig::Due) {
        // Noted with the day, so the reward for the dan can be had again tomorrow.
        today.set_has_dan_reward(true);
        role.addAsset(kHonour, kContest.dan(record.dan_id())["honor"].toInt64());
        answer.set_code(1);
    }
    if (request.draw_type() == Exploit && Contests::isDue(record.exploit_rws(), request.key())) {
        seasonOf(player).add_claimed(request.key());
        role.gainAll(Reward::list(kContest.exploitReward(request.key())["rw"]));
        answer.set_code(1);
    }
    if (request.draw_type() == Join && Contests::isDue(record.fight_cnt_rws(), request.key())) {
        today.add_claimed(request.key());
        role.gainAll(Reward::list(kContest.joinReward(request.key(), runeTowerFloor(player))["rw"]));
        answer.set_code(1);
    }
    player.send(answer);
}

PRACTICE(c12283) { player.send(recordOf(player)); }

PRACTICE(c12284) {
    if (const Match* match = matchOf(player)) player.send(entryOf(*match, false));
}

// Who leaves early has lost.
PRACTICE(c12286) {
    Match* match = matchOf(player);
    if (!match) return;  // it was tapped twice
    // The match is looked up before, while the place still names it, and finish() comes after, so
    // that it finds the player gone and shows him no window.
    Fields::goHome(player);
    // The other side wins: 3 - 1 = 2 and 3 - 2 = 1. If the match was decided before, finish()
    // changes nothing and this is merely the way home.
    finish(player.practice(), *match, 3 - match->sideOf(player.role().rid()));
    player.send(msg::s12286());
}

PRACTICE(c12287) { sendRanks<msg::s12287>(player, request.start_index(), request.num(), false); }
PRACTICE(c12288) { sendRanks<msg::s12288>(player, request.start_index(), request.num(), true); }

PRACTICE(c12289) { Contests::buyFight<msg::s12289>(player, kContest, player.today<msg::KeptPeakDay>()); }

PRACTICE_AFTER(c10200) {
    // The state may still hold a search from before; cleared here, it can't put the player into a
    // fight he no longer waits for.
    if (std::exchange(player.state<Search>(), {}).since) player.send("s12281 { code: 1 }");  // it ended with the connection
    player.every(1, [&player] {
        Practice& practice = player.practice();
        search(player);
        // Each clock goes through all matches and not just the own one, so a match goes on as long
        // as anybody is online, even when both of its players have gone.
        for (auto& [copy, match] : practice.state<Matches>().all) goOn(practice, match);
        Fields::sweepUp(practice, practice.state<Matches>().all, [&](const Match& one) { return one.over || practice.time() >= one.end; });
        if (Fields::isNews(player, kPeakActivity, isRunning(practice, kPeakActivity))) player.send(recordOf(player));
    });
}

// The client has the map. The blows begin when everybody has come, and has seen the other.
PRACTICE_AFTER(c10302) {
    Match* match = matchOf(player);
    // The match may be gone by the time the player is back. His result has been kept apart from
    // it, and is told on whatever map he comes to.
    if (!match) return void(tellWaiting(player));
    // Coming back to the same match is no new fight, so it is counted and the daily task given
    // only the first time.
    const bool isFirst = match->come.insert(player.role().rid()).second;
    if (isFirst) {
        Contests::countFight(seasonOf(player), player.today<msg::KeptPeakDay>());
        Daily::done(player, Daily::PeakArena);
    }
    // Without this the provisional end would hold. When the last one comes at 1,008, the blows
    // begin at 1,010 and the battle_time runs from there.
    if (match->come == match->players && !match->begin) {
        match->begin = player.practice().time() + kBanner;
        match->end = match->begin + rules()["battle_time"].toInt();
        for (Player* other : Fields::playersIn(player.practice(), match->copy))
            if (other != &player) other->send(entryOf(*match, false));  // who has waited counts anew
    }
    // If the match was decided while the map was loading, the result takes the place of the entry.
    if (!tellWaiting(player)) player.send(entryOf(*match, isFirst));
}

// The season must be set to the present one, or seasonOf() would clear it all at the first look.
// Any fight at all puts the role into the ranking and makes the reward for the dan due; 14 are
// still too few for the mail at the season's end. With 210 points it stands behind 54 of the
// server's people, whose scores there go down to 222.
NEW_ROLE {
    if (role.base().lev() < 200) return;
    auto& kept = player.state<msg::KeptPeak>();  // a season that has gone well so far
    kept.set_season(seasonNow(player.practice()));
    kept.set_scores(210);
    kept.set_total_fight_cnt(14);
    kept.set_win_cnt(9);
    kept.set_exploit_val(520);
}
