// The schedule: activities are announced, run and end in turns.
#include "practice/events/Activities.h"

#include "activity.pb.h"
#include "core/config/GameConfig.h"
#include "engine/base/Clock.h"
#include "practice/events/CrossServer.h"
#include "practice/events/OpenDays.h"
#include "practice/guild/GuildWar.h"
#include "role.pb.h"

using namespace GameConfig::ActivityIconId;

namespace {

constexpr int kRound = 15 * 60, kNotice = 60;  // seconds
constexpr double kAsksWithin = 10;
enum Status { Idle, Announced = 2, Running };

// From which minute of a round, and how many; the league and the war of the guilds take turns.
const struct {
    int id, from, minutes, rounds = 1;
} kPlan[] = {
    {dailyRechargeTotal, 0, 10},
    {dailyConsumeTotal, 0, 10},
    {dailyRechargeOnce, 0, 10},
    {dailyTotalRank, 0, 10},
    {dailyConsumeRank, 0, 10},
    {dailyTree, 0, 6},
    {luckyTreasure, 5, 6},
    {allHappy, 0, 12},
    {shopLimit, 5, 6},
    {dailyRedPack, 2, 10},
    {dailyLanternRiddle, 3, 6},
    {dailyLanternRiddleShow, 2, 9},
    {dailySceneEffect, 1, 9},
    {doubleExp, 1, 10},
    {dailyDoubleEXP, 1, 10},
    {dailyDungDouble, 4, 9},
    {dailDoubleDungeon, 4, 9},
    {dailyDropDouble, 0, 10},
    {callBoss, 5, 9},
    {rechargeReward, 0, 12},
    {dailycloudShop, 0, 14},
    {dailyExchange, 0, 14},
    {onlyYou, 0, 12},
    {dailyMarry, 3, 12},
    {dailyDonate, 2, 12},
    {festivalBoss, 1, 12},
    {fireWork, 0, 12},
    {smashEgg, 0, 14},
    {actPrayDraw, 0, 14},
    {kQuizActivity, 1, 8},
    {dailyWechatGift, 0, 15},
    {icefire, 9, 6},
    {favourableBuy, 0, 12},
    {factionbattle, 1, 8, 2},
    {factionbattlesrv, 15, 15, 2},
    {factionprotect, 9, 6},
    {factionDinner, 2, 5},
    {factionCampBoss, 7, 5},
    {kPeakActivity, 3, 10},
    {kDuelActivity, 4, 9},
    {worldServer, 0, 15},
    {plunder, 0, 12},
    {plunderDouble, 5, 4},
    {kingWorship, 3, 10},
    {kRealmsActivity, 5, 8},
    {flowerRank, 0, 12},
    {groupBuy, 0, 12},
    {panicBuy, 0, 12},
    {crossCloudShop, 0, 13},
};

// The login activity goes on for seven days, and then for seven others.
constexpr int kDay = 24 * 3600, kWeek = 7;
msg::Activity sevenDays(const Practice& practice) {
    std::tm midnight = Clock::local(practice.time());
    midnight.tm_hour = midnight.tm_min = midnight.tm_sec = 0;
    msg::Activity activity;
    activity.set_id(dailySeven);
    activity.set_status(Running);
    activity.set_start_time(Clock::fromLocal(midnight) - practice.day() % kWeek * kDay);
    activity.set_end_time(activity.start_time() + kWeek * kDay);
    return activity;
}

msg::Activity stateOf(const Practice& practice, const auto& row) {
    constexpr double kNearly = 1e-6;  // a second is over as early as time() tells
    const int64_t start = practice.time() - static_cast<int64_t>(practice.now() + kNearly);
    const int round = row.rounds * kRound;
    const int64_t at = (practice.time() - start + round - row.from * 60) % round, begin = practice.time() - at;
    const int64_t end = begin + row.minutes * 60, next = begin + round;
    const int status = practice.time() < end ? Running : practice.time() >= next - kNotice ? Announced : Idle;
    msg::Activity activity;
    activity.set_id(row.id);
    activity.set_status(status);
    activity.set_start_time(status == Announced ? next : begin);
    activity.set_end_time(status == Announced ? next : end);
    return activity;
}

msg::s10910 schedule(Practice::Player& player) {
    const Practice& practice = player.practice();
    msg::s10910 all;
    for (const auto& row : kPlan) {
        msg::Activity& activity = *all.add_list() = stateOf(practice, row);
        if (row.id == flowerRank) activity.set_status(flowerRankStage(practice));
        if (row.id == factionbattle || row.id == factionbattlesrv) GuildWar::schedule(player.practice(), activity);
    }
    *all.add_list() = sevenDays(practice);
    for (const msg::Activity& event : OpenDays::schedule(player)) *all.add_list() = event;
    return all;
}

void sendEffects(Practice::Player& player, bool areShown) {
    msg::s12510 effects;
    effects.set_activity_type(dailySceneEffect);
    for (const auto& [map, effect] : {std::pair(10401, "petal"), {10501, "snow"}, {10601, "leaf"}}) {
        auto* one = effects.add_list();
        one->set_map_bid(map);
        if (areShown) one->set_effect_id(effect);
    }
    player.send(effects);
}

}  // namespace

bool isRunning(const Practice& practice, int activity) {
    if (activity == dailySeven) return true;
    const auto* row = std::ranges::find(kPlan, activity, [](const auto& one) { return one.id; });
    return row != std::end(kPlan) && stateOf(practice, *row).status() == Running;
}

int64_t beginOf(const Practice& practice, int activity) {
    if (activity == dailySeven) return sevenDays(practice).start_time();
    const auto& row = *std::ranges::find(kPlan, activity, [](const auto& one) { return one.id; });
    const msg::Activity state = stateOf(practice, row);
    return state.start_time() + (state.status() == Idle ? row.rounds * kRound : 0);
}

int64_t endOf(const Practice& practice, int activity) {
    return stateOf(practice, *std::ranges::find(kPlan, activity, [](const auto& one) { return one.id; })).end_time();
}

PRACTICE(c10910) {
    auto& told = player.state<std::optional<msg::s10910>>();
    told = schedule(player);
    player.send(*told);
}

// The client asks once. It hears of changes from then on, after a lost connection also of those that it has missed.
PRACTICE_AFTER(c10200) {
    player.every(1, [&player] {
        auto& told = player.state<std::optional<msg::s10910>>();
        if (!told) return;
        msg::s10910 changes;
        changes.set_type(1);
        const msg::s10910 now = schedule(player);
        for (int i = 0; i < now.list_size(); ++i)
            if (i >= told->list_size() || now.list(i).status() != told->list(i).status() ||
                now.list(i).end_time() != told->list(i).end_time())
                *changes.add_list() = now.list(i);
        told = now;
        if (changes.list_size()) player.send(changes);
        constexpr int kClears = 2;  // seconds: the client takes no effect away once the time is over
        if (isRunning(player.practice(), dailySceneEffect) &&
            endOf(player.practice(), dailySceneEffect) - player.practice().time() <= kClears)
            sendEffects(player, false);
    });
    // Whose client stayed open while the server was started anew does not ask again.
    player.after(kAsksWithin, [&player] {
        if (auto& told = player.state<std::optional<msg::s10910>>(); !told) told.emplace();
    });
}

PRACTICE(c12510) {
    if (request.activity_type() == dailySceneEffect) sendEffects(player, isRunning(player.practice(), dailySceneEffect));
}
