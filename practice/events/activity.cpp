// The schedule: activities are announced, run and end in turns.
#include "practice/events/Activities.h"

#include "activity.pb.h"
#include "core/config/GameConfig.h"
#include "engine/base/Clock.h"
#include "practice/events/CrossServer.h"
#include "practice/events/OpenDays.h"
#include "role.pb.h"

using namespace GameConfig::ActivityIconId;

namespace {

// Works out from the server's clock when each activity begins and ends, so no timer has to start
// or stop one. A row of kPlans gives the last begin, lastRun may put a called run in its place,
// and stateOf turns the result into a status and times. beginActivity only records such a run,
// which the same path then picks up. For each player the schedule last told is kept: c10910 fills
// it, and a check every second compares it with a fresh one and sends what differs.
constexpr int64_t kMinute = 60, kQuarter = 15 * kMinute, kDay = 24 * 3600, kWeek = 7;
constexpr double kAsksWithin = 10;
enum Status { Idle, Announced = 2, Running };

// On the calm plan seven groups take turns, a quarter of an hour each: festivals, and one contest after the other. On the busy one
// each runs in every quarter, or in every second.
constexpr int kTurns = 7;
// The busy plan ignores turn and from, the calm one busyFrom and busyRounds. The minutes must stay
// below the length of a round on both, or the next begin comes before the end and the activity is
// never idle.
struct Plan {
    int id, turn, from, minutes;  // from: the minute of its quarter
    int busyFrom, busyRounds = 1;
};
// For example, callBoss runs from minute 15 to 24 of each 105 on the calm plan, and from minute 5
// to 14 of each quarter on the busy one.
constexpr Plan kPlans[] = {
    {dailyRechargeTotal, 1, 0, 10, 0},
    {dailyTree, 1, 0, 6, 0},
    {allHappy, 1, 0, 12, 0},
    {favourableBuy, 1, 0, 12, 0},
    {dailyRedPack, 1, 0, 10, 2},
    {kPeakActivity, 1, 0, 10, 3},
    {factionCampBoss, 1, 10, 5, 7},

    {callBoss, 2, 0, 9, 5},
    {dailyExchange, 2, 0, 14, 0},
    {dailyDropDouble, 2, 0, 10, 0},
    {dailyDonate, 2, 0, 12, 2},
    {actPrayDraw, 2, 0, 14, 0},
    {kQuizActivity, 2, 0, 8, 1},
    {kRealmsActivity, 2, 8, 8, 5},

    {dailyConsumeTotal, 3, 0, 10, 0},
    {festivalBoss, 3, 0, 12, 1},
    {luckyTreasure, 3, 0, 6, 5},
    {dailySceneEffect, 3, 0, 9, 1},
    {groupBuy, 3, 0, 12, 0},
    {plunder, 3, 2, 12, 0},
    {plunderDouble, 3, 7, 4, 5},

    {dailyRechargeOnce, 4, 0, 10, 0},
    {fireWork, 4, 0, 12, 0},
    {dailyLanternRiddleShow, 4, 0, 9, 2},
    {dailyLanternRiddle, 4, 1, 6, 3},
    {flowerRank, 4, 0, 12, 0},
    {kingWorship, 4, 0, 10, 3},
    {factionDinner, 4, 10, 5, 2},

    {doubleExp, 5, 0, 10, 1},
    {dailyDoubleEXP, 5, 0, 10, 1},
    {shopLimit, 5, 0, 6, 5},
    {dailyTotalRank, 5, 0, 10, 0},
    {dailycloudShop, 5, 0, 14, 0},
    {factionbattle, 5, 0, 8, 1, 2},
    {icefire, 5, 8, 6, 9},

    {rechargeReward, 6, 0, 12, 0},
    {onlyYou, 6, 0, 12, 0},
    {dailyMarry, 6, 0, 12, 3},
    {panicBuy, 6, 0, 12, 0},
    {kDuelActivity, 6, 0, 9, 4},
    {factionprotect, 6, 9, 6, 9},

    {dailyConsumeRank, 7, 0, 10, 0},
    {dailyDungDouble, 7, 0, 9, 4},
    {dailDoubleDungeon, 7, 0, 9, 4},
    {smashEgg, 7, 0, 14, 0},
    {crossCloudShop, 7, 0, 13, 0},
    {factionbattlesrv, 7, 0, 15, 15, 2},
};
constexpr int kAlways[] = {dailySeven, dailyWechatGift, worldServer};  // for seven days, and then for seven others

// One is an icon or a part of the other.
constexpr std::pair<int, int> kTogether[] = {{doubleExp, dailyDoubleEXP}, {dailyDungDouble, dailDoubleDungeon},
    {dailyLanternRiddleShow, dailyLanternRiddle}, {plunder, plunderDouble}};

using Run = msg::KeptRun;
Run runOf(int64_t begin, int64_t seconds) {
    Run run;
    run.set_begin(begin);
    run.set_end(begin + seconds);
    return run;
}

// Null for those in kAlways and for unknown ids, which is how callers tell them from planned ones.
const Plan* planOf(int id) {
    const auto* plan = std::ranges::find(kPlans, id, &Plan::id);
    return plan == std::end(kPlans) ? nullptr : plan;
}

int64_t roundOf(const Practice& practice, const Plan& plan) { return kQuarter * (practice.settings().isBusy ? plan.busyRounds : kTurns); }
// The remainder is the time since the last begin. With a calm round of 6300 seconds and a begin at
// 900, second 1000 of a round gives 100, so the run began at 900; at exactly 900 it begins now.
int64_t lastBegin(const Practice& practice, const Plan& plan) {
    const int64_t from = practice.settings().isBusy ? plan.busyFrom * kMinute : (plan.turn - 1) * kQuarter + plan.from * kMinute;
    return practice.time() - (practice.time() - from) % roundOf(practice, plan);
}

// The last one, which may still go on.
Run lastRun(const Practice& practice, const Plan& plan) {
    const int64_t begin = lastBegin(practice, plan);
    Run run = runOf(begin, plan.minutes * kMinute);
    const auto& called = practice.state<msg::KeptRuns>().called();  // by testers
    // A called run holds until the plan begins one after its end. If it lasts from 10:00 to 10:10
    // and a planned one would begin at 10:05, that one is left out entirely, also its rest after
    // 10:10.
    if (const auto own = called.find(plan.id); own != called.end() && begin <= own->second.end())
        run = own->second;  // in place of those that it meets
    // The rows of the two do not overlap on either plan, so this matters for called runs. An end
    // equal to the begin makes the league idle at once. The recursion stops after one step, as the
    // war has another id.
    if (plan.id == factionbattle)  // there is no league while there is a war
        if (const Run war = lastRun(practice, *planOf(factionbattlesrv)); run.begin() < war.end() && war.begin() < run.end())
            run.set_end(run.begin());
    return run;
}

msg::Activity stateOf(const Practice& practice, int id) {
    msg::Activity activity;
    activity.set_id(id);
    if (const Plan* plan = planOf(id)) {
        // This compares the numbers of the ids, so a new activity's id decides whether it is
        // announced.
        const bool isContest = id >= icefire;  // the pages of festivals know no announcement
        const int64_t now = practice.time(), next = lastBegin(practice, *plan) + roundOf(practice, *plan);
        const Run run = lastRun(practice, *plan);
        // The end itself no longer belongs to the run. Running comes before Announced, so a run
        // that lasts into the minute before the next one is not cut short.
        activity.set_status(now < run.end() ? Running : isContest && now >= next - kMinute ? Announced : Idle);
        activity.set_start_time(activity.status() == Announced ? next : run.begin());
        activity.set_end_time(activity.status() == Announced ? next : run.end());
    } else if (std::ranges::count(kAlways, id)) {
        std::tm midnight = Clock::local(practice.time());
        midnight.tm_hour = midnight.tm_min = midnight.tm_sec = 0;
        activity.set_status(Running);
        // kWeek counts days, while kDay is in seconds. On day 9 the remainder is 2, so the period
        // began at midnight two days ago and ends five days from today's midnight.
        activity.set_start_time(Clock::fromLocal(midnight) - practice.day() % kWeek * kDay);
        activity.set_end_time(activity.start_time() + kWeek * kDay);
    }
    return activity;
}

msg::s10910 schedule(Practice::Player& player) {
    const Practice& practice = player.practice();
    msg::s10910 all;
    for (const Plan& plan : kPlans) *all.add_list() = stateOf(practice, plan.id);
    for (const int id : kAlways) *all.add_list() = stateOf(practice, id);
    // The flower rank has stages of its own in place of the status. isRunning does not see them,
    // as it asks stateOf directly.
    for (msg::Activity& activity : *all.mutable_list())
        if (activity.id() == flowerRank) activity.set_status(flowerRankStage(practice));
    for (const msg::Activity& event : OpenDays::schedule(player)) *all.add_list() = event;
    return all;
}

// Every map is listed even when nothing is shown: an entry without an effect is what clears the
// map.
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

bool isRunning(const Practice& practice, int activity) { return stateOf(practice, activity).status() == Running; }

// Goes by the plan alone, without regard to called runs; 0 if the activity has no row.
int64_t nextBeginOf(const Practice& practice, int activity) {
    const Plan* plan = planOf(activity);
    return plan ? lastBegin(practice, *plan) + roundOf(practice, *plan) : 0;
}
// An idle state still carries the times of the last run, so the next begin has to come from the
// plan.
int64_t beginOf(const Practice& practice, int activity) {
    const msg::Activity state = stateOf(practice, activity);
    return planOf(activity) && state.status() == Idle ? nextBeginOf(practice, activity) : state.start_time();
}

int64_t endOf(const Practice& practice, int activity) { return stateOf(practice, activity).end_time(); }
int64_t nextEndOf(const Practice& practice, int activity) {
    const msg::Activity state = stateOf(practice, activity);
    return state.status() == Running ? state.end_time() : beginOf(practice, activity) + state.end_time() - state.start_time();
}

bool beginActivity(Practice& practice, int activity, int secondsAgo) {
    if (!planOf(activity)) return false;
    const int64_t begin = practice.time() - secondsAgo;
    auto& runs = *practice.state<msg::KeptRuns>().mutable_called();
    const auto call = [&](int id) {
        if (const Plan* plan = planOf(id)) runs[id] = runOf(begin, plan->minutes * kMinute);
    };
    call(activity);
    // An empty war at the same moment replaces the one that may be on; otherwise lastRun would
    // cancel the league just called.
    if (activity == factionbattle) runs[factionbattlesrv] = runOf(begin, 0);
    // The partner gets the same begin but its own length. One that is already running is left
    // alone, so that its times do not change.
    for (const auto& [one, other] : kTogether)
        if (const int second = activity == one ? other : activity == other ? one : 0; second && !isRunning(practice, second)) call(second);
    return true;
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
        // Entries are compared by position, so schedule must keep a steady order. Anything beyond
        // the end of the old list counts as new.
        for (int i = 0; i < now.list_size(); ++i)
            if (i >= told->list_size() || now.list(i).status() != told->list(i).status() ||
                now.list(i).end_time() != told->list(i).end_time())
                *changes.add_list() = now.list(i);
        told = now;
        if (changes.list_size()) player.send(changes);
        constexpr int kClears = 2;  // seconds: the client takes no effect away once the time is over
        // A run at its end no longer counts as running, so the maps are cleared in its last two
        // seconds.
        if (isRunning(player.practice(), dailySceneEffect) &&
            endOf(player.practice(), dailySceneEffect) - player.practice().time() <= kClears)
            sendEffects(player, false);
    });
    // Whose client stayed open while the server was started anew does not ask again.
    player.after(kAsksWithin, [&player] {
        // The empty list makes the next check find every entry new and send the whole schedule as
        // changes. If the client has asked by then, nothing is done.
        if (auto& told = player.state<std::optional<msg::s10910>>(); !told) told.emplace();
    });
}

PRACTICE(c12510) {
    if (request.activity_type() == dailySceneEffect) sendEffects(player, isRunning(player.practice(), dailySceneEffect));
}
