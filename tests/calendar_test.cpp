// When activities run on the calm server, the one that players meet.
#include "activity.pb.h"
#include "core/config/GameConfig.h"
#include "core/system/GetConfig.h"
#include "engine/base/Format.h"
#include "gm.pb.h"
#include "kingworship.pb.h"
#include "peakedness.pb.h"
#include "practice/events/Activities.h"
#include "practice/events/OpenDays.h"
#include "practice/server/Companion.h"
#include "tests/Game.h"

using namespace GameConfig::ActivityIconId;

namespace {

// Checks the timetable of activities by stepping a practice server's clock and asking what runs,
// from when and until when. The first test walks through two full rounds by the minute, the second
// listens as a player to the announcements, and the third starts activities by the testers'
// command. A round is seven quarters of an hour, 105 minutes or 6300 seconds, and the checks rest
// on the timetable repeating after exactly that long.
constexpr int kMinute = 60, kQuarter = 15 * kMinute, kRound = 7 * kQuarter;
// Integer division drops the remainder, so the start falls on the beginning of a round: 1530000000
// / 6300 gives 242857, and times 6300 that is 1529999100.
constexpr int64_t kStart = 1'530'000'000 / kRound * kRound;

const Value& command() { return GetConfig("gmData")[1016]; }  // of the testers' console: it lists all that take turns
// Relies on the order of the ids: contests are numbered from icefire upwards, so an id added there
// counts as a contest.
bool isContest(int id) { return id >= icefire; }

}  // namespace

TEST(Calendar, BringsEverythingOnceInAnHourAndThreeQuartersALittleAtATime) {
    Practice practice({.time = kStart});
    struct Quarter {
        std::set<int> festivals, contests;
    };
    // Keyed by the beginning divided by 900, so an activity seen running in many minutes lands
    // once in the quarter in which it began.
    std::map<int64_t, Quarter> quarters;
    // A set, because the same beginning is met again in each minute of a run; what remains are the
    // distinct runs.
    std::map<int, std::set<int64_t>> begins;
    ASSERT_GE(command()["list"].size(), 44u);
    // Two rounds are 210 minutes. Two are needed to see each activity begin twice and to measure
    // the distance between.
    for (int minute = 0; minute < 2 * kRound / kMinute; ++minute, practice.step(kMinute)) {
        int contests = 0;
        for (const Value& row : command()["list"].items()) {
            const int id = row.at(0).toInt();
            if (!isRunning(practice, id)) continue;
            const int64_t begin = beginOf(practice, id), minutes = (endOf(practice, id) - begin) / kMinute;
            begins[id].insert(begin);
            EXPECT_TRUE(id == plunderDouble || (minutes >= 5 && minutes <= 15)) << id;
            // It may last longer than a quarter and would also count beside the contest it belongs
            // to, so it stays out of both tallies.
            if (id == plunderDouble) continue;  // a part of another one
            contests += isContest(id);
            Quarter& quarter = quarters[begin / kQuarter];
            (isContest(id) ? quarter.contests : quarter.festivals).insert(id);
        }
        // Two contests may not overlap even for a minute, while festivals may.
        EXPECT_LE(contests, 1) << minute;
        for (const int id : {dailySeven, dailyWechatGift, worldServer}) EXPECT_TRUE(isRunning(practice, id)) << id;
    }
    EXPECT_EQ(begins.size(), command()["list"].size());
    // Exactly two beginnings, 6300 seconds apart: nothing is left out of a round and nothing comes
    // twice in one.
    for (const auto& [id, all] : begins) EXPECT_TRUE(all.size() == 2 && *all.rbegin() - *all.begin() == kRound) << id;
    for (const auto& [number, quarter] : quarters) {
        EXPECT_GE(quarter.festivals.size(), 4u) << number;
        EXPECT_GE(quarter.contests.size(), 1u) << number;
    }
}

TEST(Calendar, AnnouncesContestsAndBothTheirKindsTakeTurns) {
    std::set<bool> peaks, worships;  // against other servers, and of other servers
    for (int round = 0; round < 2; ++round)
        for (const int contest : {kPeakActivity, kingWorship}) {
            // A throwaway server is asked only for the first beginning. Adding a round gives the
            // second, without walking there.
            const int64_t first = beginOf(Practice({.time = kStart}), contest) + round * kRound;
            Practice practice({.time = first - 2 * kMinute});
            Companion player(practice, "悟空", 200);
            OpenDays::set(player.player(), 4);
            player.send<msg::c10910>();
            // Takes the answer to the request away, so that what is recorded below is news sent
            // later. The loop relies on the same: if messages stayed, their times would be
            // overwritten each second.
            player.heard<msg::s10910>();
            std::map<int, std::map<int, int64_t>> told;  // when, by activity and status
            // Runs from two minutes before the contest up to its first second, so both the
            // announcement and the start fall inside.
            for (int second = 0; second < 2 * kMinute; ++second) {
                practice.step(1);
                for (const msg::s10910& news : player.heard<msg::s10910>())
                    for (const msg::Activity& one : news.list()) told[one.id()][one.status()] = practice.time();
            }
            enum Status { Announced = 2, Running };
            // The warning comes 60 seconds ahead, to the second.
            EXPECT_EQ(told[contest][Announced], first - kMinute);
            // Of what was seen to start, contests must have been announced and festivals must not.
            // What has not started is let pass.
            for (const auto& [id, times] : told) EXPECT_TRUE(!times.contains(Running) || times.contains(Announced) == isContest(id)) << id;
            player.send<msg::c12283>();
            player.send<msg::c14001>();
            practice.step(1);
            // Both pages are asked for in each pass, whichever contest is due, so a record that
            // isn't open is skipped. After two rounds each set must hold both true and false.
            for (const msg::s12283& record : player.heard<msg::s12283>())
                if (record.is_open()) peaks.insert(record.is_kf());
            for (const msg::s14001& hall : player.heard<msg::s14001>()) worships.insert(hall.is_local());
        }
    EXPECT_EQ(peaks.size(), 2u);
    EXPECT_EQ(worships.size(), 2u);
}

TEST(Calendar, TestersBeginAnythingAtOnce) {
    Practice practice({.time = kStart});
    Companion player(practice, "悟空", 200);
    const auto order = [&](int id) {
        player.send<msg::c11016>([&](auto& r) { r.set_msg(fmt::format("{} {}", command()["cmd"].text(), id)); });
    };
    for (const Value& row : command()["list"].items()) {
        const int id = row.at(0).toInt();
        order(id);
        // The clock is not moved between the orders, so an accepted one has to have begun at this
        // very second.
        EXPECT_TRUE(isRunning(practice, id) && beginOf(practice, id) == practice.time()) << id;
    }
    for (const int part : {dailyLanternRiddle, dailyDoubleEXP, dailDoubleDungeon}) EXPECT_TRUE(isRunning(practice, part)) << part;
    // The orders also displace one another: the war, ordered in the same loop, ended this one.
    // Ordering it again turns that around.
    EXPECT_FALSE(isRunning(practice, factionbattle)) << "a war has taken its place";
    order(factionbattle);
    EXPECT_TRUE(isRunning(practice, factionbattle) && !isRunning(practice, factionbattlesrv));
    // An id that no activity has; the server must get through it without harm to the rest.
    order(4711);
    player.leave();
    // Nobody is online while these seven minutes pass. One activity has ended by then and another
    // is still running, so they keep their own lengths.
    practice.step(7 * kMinute);
    EXPECT_FALSE(isRunning(practice, icefire));
    EXPECT_TRUE(isRunning(practice, callBoss));
}
