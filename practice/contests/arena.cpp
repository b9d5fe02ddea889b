// The single arena: a ladder of guards, the server's own people and players. Whoever beats somebody above him takes his place.
#include <algorithm>

#include "arena.pb.h"
#include "core/config/DuelConfig.h"
#include "core/config/GameConfig.h"
#include "practice/People.h"
#include "practice/RoleRecord.h"
#include "practice/events/Points.h"
#include "practice/social/Mails.h"
#include "practice/story/Tasks.h"

using Player = Practice::Player;

namespace {

constexpr int kOpenLev = 60, kPlaces = 3500;  // newcomers begin behind the last one
constexpr int kGold = 2, kPeople = 20'000, kGuardsFrom = 2000, kGuardEach = 3;
constexpr int kStarTitle = 33877;  // an item, for who has been first
constexpr const char *kFought = "duel", *kBought = "duelbought", *kInspired = "duelinspired";
enum RankReward { None, Due, Taken };
enum Guard { Name, Career, Lev, Wing, Pet, Mount };  // places of `robot_opts`

int rule(std::string_view key) { return DuelConfig::getConst(key).toInt(); }
const Value& guard(Guard what) { return DuelConfig::getConst("robot_opts").at(what); }

// Holds an entry just for places that changed hands or went to newcomers; elsewhere the first
// holder still stands.
auto& moved(Practice& practice) { return *practice.state<msg::KeptLadder>().mutable_holders(); }

// A player's id, or the negative place of somebody who stood there at first.
int64_t holderOf(Practice& practice, int rank) {
    // An untouched place 40 gives -40. That number stays with the person when he is moved, so it
    // tells his first place, not his present one.
    const auto holder = moved(practice).find(rank);
    return holder == moved(practice).end() ? -rank : holder->second;
}

// Where he stands by now; 0 for somebody who is gone.
int rankOf(Practice& practice, int64_t holder) {
    for (const auto& [rank, one] : moved(practice))
        if (one == holder) return rank;
    // Somebody from the beginning without an entry still stands on his own place, unless another
    // was written over it: -40 gives 40 while place 40 has no entry.
    return holder < 0 && !moved(practice).contains(static_cast<int>(-holder)) ? static_cast<int>(-holder) : 0;
}

// Enters the player as a side effect: without a place he gets the first free one from 3501 on, so
// the result is never 0.
int rankOf(Player& player) {
    if (const int rank = rankOf(player.practice(), player.role().rid())) return rank;
    auto& holders = moved(player.practice());
    int last = kPlaces + 1;
    while (holders.contains(last)) ++last;
    holders[last] = player.role().rid();
    return last;
}

msg::DuelFighter fighterAt(Practice& practice, int rank) {
    const int64_t holder = holderOf(practice, rank);
    // Somebody from the beginning is made from his first place, so he keeps his level wherever he
    // stands now.
    const int first = holder < 0 ? static_cast<int>(-holder) : rank;
    // Runs from 1 at the top to 0 from place 3501 on; cubed, it lets levels fall steeply. Place
    // 1751 has 0.5, an eighth of the way from kOpenLev to topLev.
    const double ahead = 1 - std::min(first - 1, kPlaces) / static_cast<double>(kPlaces);
    const int lev = kOpenLev + static_cast<int>((GameConfig::topLev - kOpenLev) * ahead * ahead * ahead);
    msg::DuelFighter fighter;
    const auto player = holder > 0 ? knownPerson(practice, holder) : std::nullopt;
    if (!player && first > kGuardsFrom && first % kGuardEach == 0) {
        fighter.set_name(guard(Name).text());
        fighter.set_career(guard(Career).toInt());
        fighter.set_lev(guard(Lev).toInt());
        // A guard shows the configured level, but his power follows from his place.
        fighter.set_power(natureOf(lev).power());
        fighter.set_pet_bid(guard(Pet).toInt());
        fighter.set_mount_bid(guard(Mount).toInt());
        return fighter;
    }
    const msg::SceneRole who = player.value_or(somebody(kPeople + first, lev));
    introduce(fighter, who);
    fighter.set_srvid(who.srv_id());
    fighter.set_pet_bid(who.pet_bid());
    *fighter.mutable_animates() = who.animate();
    return fighter;
}

msg::DuelRole opponentAt(Practice& practice, int rank) {
    const msg::DuelFighter fighter = fighterAt(practice, rank);
    msg::DuelRole role;
    role.set_rank(rank);
    introduce(role, fighter);
    role.set_srvid(fighter.srvid());
    *role.mutable_animates() = fighter.animates();
    if (fighter.srvid().empty()) role.set_wing_bid(guard(Wing).toInt());
    return role;
}

// From as many stretches of the ladder before the role; the best ones meet all others at the top.
void choose(Practice& practice, int own, msg::KeptArena& kept) {
    const int count = rule("challenge_option_num");
    kept.clear_offered();
    // Too few places lie before him, so the first ones are taken without his own: with a count of
    // 4, place 3 gets 1, 2, 4 and 5.
    if (own <= count) {
        for (int rank = 1; kept.offered_size() < count; ++rank)
            if (rank != own) *kept.add_offered() = opponentAt(practice, rank);
        return;
    }
    // The stretches cover the 30% before him, but at least count places, so that none is empty.
    // With a count of 3, place 1000 draws from 700-799, 800-899 and 900-999; they don't overlap,
    // so no place is offered twice.
    const int reach = std::max(count, own * 3 / 10);
    for (int i = 0; i < count; ++i)
        *kept.add_offered() = opponentAt(
            practice, practice.random(own - reach + reach * i / count, own - reach + reach * (i + 1) / count - 1));
}

// With each new day the place that the role holds is worth a reward.
msg::KeptArena& arenaOf(Player& player) {
    auto& kept = player.state<msg::KeptArena>();
    const int today = player.practice().day();
    // The first call on a new day settles the reward by the place held at that moment. A kept day
    // of 0 is a first visit and earns nothing; after several days away there is one reward, and
    // one not yet taken is replaced.
    if (kept.day() && kept.day() != today) {
        kept.set_rewarded_rank(rankOf(player));
        kept.set_rank_reward(DuelConfig::getBand(kept.rewarded_rank()) ? Due : None);
    }
    kept.set_day(today);
    // Whoever makes the offers outdated just clears them; the new choice is made here.
    if (!kept.offered_size()) choose(player.practice(), rankOf(player), kept);
    return kept;
}

int64_t powerOf(Player& player) {
    // The setting is used as a fraction: at 0.1, two inspirations give 1.2 times the power.
    const double more = player.timesToday(kInspired) * DuelConfig::getConst("inspire_percent").toDouble();
    return static_cast<int64_t>(static_cast<double>(RoleRecord::of(player).all.info().power()) * (1 + more));
}

void tellOpponents(Player& player) {
    msg::s13131 answer;
    answer.set_rank(rankOf(player));
    *answer.mutable_duel_roles() = arenaOf(player).offered();
    player.send(answer);
}

// So much is lost by one of them, a blow each second.
void addBlows(Practice& practice, int64_t loss, auto& process) {
    constexpr int kBlows = 5;
    for (int left = kBlows; left > 0; --left) {
        // A blow is 75 to 125% of an even share of what is left, and the last one takes the rest,
        // so the sum is exact. Of 1000, the first takes 150 to 250.
        const int64_t blow = left == 1 ? loss : loss / left * practice.random(75, 125) / 100;
        process.Add(blow);
        loss -= blow;
    }
}

bool isOpen(Player& player) { return RoleRecord::of(player).base().lev() >= kOpenLev; }

}  // namespace

// Who is not yet old enough has no place, but all challenges, so that the red dot shows with the icon.
PRACTICE(c13125) {
    msg::s13125 answer;
    // arenaOf() and rankOf() would enter the player on the ladder, so they wait until he is old
    // enough.
    if (isOpen(player)) {
        const msg::KeptArena& kept = arenaOf(player);
        answer.set_rank_reward(kept.rank_reward());
        answer.set_rank(rankOf(player));
        *answer.mutable_duel_roles() = kept.offered();
    }
    answer.set_inspire_times(player.timesToday(kInspired));
    answer.set_extra_times(player.timesToday(kBought));
    answer.set_challenge_times(player.timesToday(kFought));
    answer.set_power(powerOf(player));
    player.send(answer);
}

PRACTICE(c13131) {
    if (!isOpen(player)) return;
    choose(player.practice(), rankOf(player), arenaOf(player));
    tellOpponents(player);
}

PRACTICE(c13126) {
    if (!isOpen(player)) return player.refuse<msg::s13126>("等级不足，无法参加竞技");
    msg::KeptArena& kept = arenaOf(player);
    // The count grows in c13134, once a fight has been shown, not here.
    if (player.timesToday(kFought) >= rule("challenge_times") + player.timesToday(kBought))
        return player.refuse<msg::s13126>("今日挑战次数已用完");
    Practice& practice = player.practice();
    msg::s13127 fight;
    const auto offered = std::ranges::find(kept.offered(), request.rank(), &msg::DuelRole::rank);
    // The offer is a copy from an earlier moment, so the rival is looked up afresh and compared
    // with it.
    if (offered != kept.offered().end()) *fight.mutable_duel_role() = fighterAt(practice, offered->rank());
    if (offered == kept.offered().end() || offered->rid() != fight.duel_role().rid()) {  // another player was faster
        kept.clear_offered();
        player.refuse<msg::s13126>("对手的名次已有变化，请重新选择");
        return tellOpponents(player);
    }
    player.send("s13126 { result: 1 }");
    const int64_t own = powerOf(player), rival = fight.duel_role().power();
    // Luck weighs the player's power, and a tie is his. With 1000 against 1100 he needs a draw of
    // 110 or more.
    const bool wins = own * practice.random(85, 115) >= rival * 100;
    fight.set_result(wins);
    // The loser's blows add up to his whole power, the winner's to 30 to 80% of his own.
    addBlows(practice, wins ? rival : own, *fight.mutable_lose_process());
    addBlows(practice, (wins ? own : rival) * practice.random(30, 80) / 100, *fight.mutable_win_process());
    kept.set_fought_rank(request.rank());
    // The person is kept besides the place, as the place may change hands before c13134.
    kept.set_fought(holderOf(practice, request.rank()));
    kept.set_result(wins);
    player.send(fight);
}

// The client has shown the fight.
PRACTICE(c13134) {
    msg::KeptArena& kept = arenaOf(player);
    // 0 means that no fight is open; clearing the place lets each fight count once.
    if (!kept.fought_rank() || kept.fought_rank() != request.fighterrank()) return;
    kept.clear_fought_rank();
    ++player.timesToday(kFought);
    earnPoints(player, Aim::Arena);
    Tasks::did(player, Tasks::Duel);

    Practice& practice = player.practice();
    const int64_t beaten = kept.fought();
    const int own = rankOf(player), fought = rankOf(practice, beaten);  // others may have moved both meanwhile
    // If the beaten one is gone or already behind the player, the fight counts but nobody moves.
    const bool rises = kept.result() && fought && fought < own;
    msg::s13134 answer;
    answer.set_result(kept.result());
    if (rises) answer.set_rank(fought);
    player.send(answer);
    if (!rises) return;
    // They swap, and both entries are needed: from 3501 against -40, place 3501 gets -40 and place
    // 40 the player.
    moved(practice)[own] = beaten;
    moved(practice)[fought] = player.role().rid();
    kept.clear_offered();
    tellOpponents(player);
    if (fought == 1 && !kept.was_first()) {
        kept.set_was_first(true);
        Mails::send(practice, player.role().rid(), "竞技之星", "恭喜您登上竞技场榜首，特授予称号“竞技之星”，请查收！",
            {{.bid = kStarTitle, .num = 1}});
    }
    // The beaten player's offers were made for his former place; they are cleared even when he
    // isn't there to be told.
    if (auto* theirs = beaten > 0 ? practice.stateOf<msg::KeptArena>(beaten) : nullptr) theirs->clear_offered();
    if (Player* other = practice.player(beaten)) tellOpponents(*other);
}

PRACTICE(c13128) {
    int& times = player.timesToday(kInspired);
    if (times >= rule("inspire_times")) return player.refuse<msg::s13128>("今日鼓舞次数已达上限");
    if (!RoleRecord::of(player).payGold(rule("inspire_cost"))) return player.refuse<msg::s13128>("元宝不足");
    msg::s13128 answer;
    // Counted up before powerOf() reads the same counter, so the answer shows the new power.
    answer.set_inspire_times(++times);
    answer.set_power(powerOf(player));
    player.grant("", answer);
}

PRACTICE(c13130) {
    int& bought = player.timesToday(kBought);
    // With 5 allowed and 3 bought, 2 is the most he can ask for.
    if (request.times() < 1 || request.times() > rule("extra_times") - bought) return player.refuse<msg::s13130>("今日购买次数已达上限");
    if (!RoleRecord::of(player).pay(kGold, rule("extra_cost") * request.times())) return player.refuse<msg::s13130>("元宝不足");
    msg::s13130 answer;
    answer.set_extra_times(bought += request.times());
    answer.set_challenge_times(player.timesToday(kFought));
    player.grant("", answer);
}

PRACTICE(c13132) {
    msg::KeptArena& kept = arenaOf(player);
    if (kept.rank_reward() != Due) return player.refuse<msg::s13132>("没有可领取的奖励");
    // Marked first, so a reward is given once. Its worth depends on the place kept by arenaOf(),
    // not on the present one.
    kept.set_rank_reward(Taken);
    RoleRecord::of(player).gainAll(DuelConfig::getRewards(DuelConfig::getBand(kept.rewarded_rank())));
    player.send("s13132 { result: 1 }");
}

PRACTICE_AFTER(c10200) {
    constexpr double kLooks = 30;
    player.every(kLooks, [&player] {
        // Reads the state directly, since arenaOf() would set the day and hide that a new one has
        // begun.
        if (!isOpen(player) || player.state<msg::KeptArena>().day() == player.practice().day()) return;
        msg::s13133 news;
        news.set_code(arenaOf(player).rank_reward());
        player.send(news);
    });
}

// Testers find a reward from yesterday.
NEW_ROLE {
    constexpr int kRank = 88;
    if (role.base().lev() <= kOpenLev) return;
    auto& holders = moved(player.practice());
    if (!holders.contains(kRank)) holders[kRank] = player.role().rid();
    auto& kept = player.state<msg::KeptArena>();
    kept.set_day(player.practice().day());
    kept.set_rewarded_rank(rankOf(player));
    kept.set_rank_reward(DuelConfig::getBand(kept.rewarded_rank()) ? Due : None);
}
