// What the peak arena and the peak duel have in common on the practice server: seasons, dans, and what both bring.
#pragma once

#include <algorithm>
#include <chrono>
#include <map>

#include "core/config/ContestConfig.h"
#include "core/item/Reward.h"
#include "engine/base/Format.h"
#include "practice/RoleRecord.h"
#include "practice/world/Fields.h"

namespace Contests {

// Counts the seasons: one ends each month.
inline int season(const Practice& practice, const ContestConfig& contest) {
    const std::chrono::year_month_day date{std::chrono::sys_days{std::chrono::days{practice.day()}}};
    return int{date.year()} * 12 + static_cast<int>(unsigned{date.month()}) +
        (static_cast<int>(unsigned{date.day()}) >= contest.rows("confData")["month_day"].toInt());
}

inline int danOf(const ContestConfig& contest, int64_t scores) { return contest.danByScore(scores)["danId"].toInt(1); }

// At a season's end: the reward for the rank, or else that for the dan.
inline std::vector<Reward> seasonGoal(const ContestConfig& contest, int career, int rank, int dan) {
    const auto &ranks = contest.rows("RankRwData").items(), &dans = contest.rows("DanRwData").items();
    const auto byRank = std::ranges::find_if(
        ranks, [rank](const Value& row) { return row["rankMin"].toInt() <= rank && rank <= row["rankMax"].toInt(); });
    const auto byDan = std::ranges::find_if(dans, [dan](const Value& row) { return row["danId"].toInt() <= dan; });
    return Reward::list((byRank != ranks.end() ? *byRank : *byDan)[fmt::format("rw{}", career)]);
}

// For Fields::add, of a feature's matches. Who comes back after the end has nothing more to see there.
template <class Matches> bool isKnown(Practice& practice, int copy) {
    const auto* match = Fields::find<Matches>(practice, copy);
    return match && !match->over && practice.time() < match->end;
}
template <class Matches> bool isFought(Practice& practice, int copy) {
    const auto* match = Fields::find<Matches>(practice, copy);
    return match && !match->over && match->begin && practice.time() >= match->begin;
}

// The search for a peak duel, of whomever the player looks with (duel.cpp). Until then their clients keep the arena's window open.
void endSearch(Practice& practice, int64_t rid);

// Another fight of a season and of today has begun. One that a restart of the server has broken off does not count.
void countFight(auto& season, auto& today) {
    season.set_is_fighting(true);
    season.set_total_fight_cnt(season.total_fight_cnt() + 1);
    today.set_fight_cnt(today.fight_cnt() + 1);
}
void giveBackFight(auto& season, auto& today) {
    if (!season.is_fighting()) return;
    season.set_is_fighting(false);
    season.set_total_fight_cnt(std::max(season.total_fight_cnt() - 1, 0));
    today.set_fight_cnt(std::max(today.fight_cnt() - 1, 0));
}

// The state of a reward for so many fights or points.
void addState(auto* rewards, int key, int64_t reached, const auto& claimed) {
    auto* one = rewards->Add();
    one->set_key(key);
    one->set_status(std::ranges::count(claimed, key) ? ContestConfig::Claimed : reached >= key ? ContestConfig::Due : ContestConfig::Early);
}

bool isDue(const auto& rewards, int key) {
    return std::ranges::any_of(rewards, [key](const auto& one) { return one.key() == key && one.status() == ContestConfig::Due; });
}

// One more fight today, for gold.
template <class Answer> void buyFight(Practice::Player& player, const ContestConfig& contest, auto& today) {
    constexpr int kGold = 2;
    const Value& rules = contest.rows("confData");
    if (today.bought() >= rules["ext_times"].toInt()) return player.refuse<Answer>("今日购买次数已用完");
    if (!RoleRecord::of(player).pay(kGold, rules["buy_need_gold"].toInt64())) return player.refuse<Answer>("元宝不足");
    today.set_bought(today.bought() + 1);
    player.grant<Answer>();
}

}  // namespace Contests
