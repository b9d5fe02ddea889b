// The flower rank of several servers. For ten minutes flowers count; a little later the best win rewards by mail.
#include <algorithm>

#include "core/config/GameConfig.h"
#include "crossserver.pb.h"
#include "practice/events/Activities.h"
#include "practice/events/CrossServer.h"
#include "practice/social/Friends.h"
#include "practice/social/Mails.h"
#include "role.pb.h"

using GameConfig::ActivityIconId::flowerRank;

namespace {

// Over also stands for no contest at all, since flowerRankStage returns it whenever the activity
// is not running.
enum Stage { Counts = 1, Ended, Announced, Over };
constexpr int kCounts = 600, kAnnounced = 660;  // seconds after the beginning
// kLeast does double work: players with less charm are left off the board, and the charm of
// invented people starts from it.
constexpr int kLeast = 1314, kLev = 100;  // charm for a place; the level for what the winner's server gets
constexpr int kFirst = 9000, kPeople = 25;  // of each board

// Both the reply to c11821 and the table reward pays from, so what is shown and what is mailed
// agree. The cast holds only while the text describes an s11821.
const msg::s11821& rewards() {
    static const auto all = Answers::messages(R"(s11821 {
        BoyInfo { rank_min: 1 rank_max: 1 items { bid: 35026 num: 1 } items { bid: 35009 num: 3 } items { bid: 22619 num: 5 } items { bid: 23314 num: 1 } }
        BoyInfo { rank_min: 2 rank_max: 3 items { bid: 35009 num: 2 } items { bid: 22619 num: 3 } items { bid: 23313 num: 3 } }
        BoyInfo { rank_min: 4 rank_max: 10 items { bid: 35009 num: 1 } items { bid: 22619 num: 2 } items { bid: 23313 num: 1 } }
        BoyInfo { rank_min: 11 rank_max: 20 items { bid: 35007 num: 2 } items { bid: 22618 num: 1 } }
        GirlInfo { rank_min: 1 rank_max: 1 items { bid: 35026 num: 1 } items { bid: 35009 num: 3 } items { bid: 22619 num: 5 } items { bid: 23314 num: 1 } }
        GirlInfo { rank_min: 2 rank_max: 3 items { bid: 35009 num: 2 } items { bid: 22619 num: 3 } items { bid: 23313 num: 3 } }
        GirlInfo { rank_min: 4 rank_max: 10 items { bid: 35009 num: 1 } items { bid: 22619 num: 2 } items { bid: 23313 num: 1 } }
        GirlInfo { rank_min: 11 rank_max: 20 items { bid: 35007 num: 2 } items { bid: 22618 num: 1 } } })");
    return static_cast<const msg::s11821&>(*all.at(0));
}

// Asks before reading, because at() on a protobuf map needs the key to exist. Whoever got no
// flowers counts as zero.
int64_t charmOf(const msg::KeptCharm& kept, int64_t rid) { return kept.charm().contains(rid) ? kept.charm().at(rid) : 0; }

// Works the places out anew from the clock and the kept charm, and stores nothing. The result
// holds kPeople invented people plus the players who qualify, so it can be longer than 25 and is
// not empty.
std::vector<msg::CharmPlace> board(Practice& practice, const msg::KeptCharm& kept, int career) {
    std::vector<msg::CharmPlace> places;
    const auto add = [&places](const msg::SceneRole& who, int64_t charm) {
        msg::CharmPlace& place = places.emplace_back();
        place.set_name(who.name());
        place.set_srv(who.srv_id());
        place.set_rid(who.rid());
        place.set_face_id(who.face_id());
        place.set_charm(charm);
    };
    // Capped at kCounts, so the charm of invented people stands still once flowers no longer
    // count, however late the rewards are worked out.
    const int64_t passed = std::min<int64_t>(practice.time() - kept.period(), kCounts);
    for (int number = kFirst; places.size() < kPeople; ++number) {
        const msg::SceneRole who = somebodyElsewhere(number);
        // Evaluated from left to right, multiplying before dividing. Number 9001 gives 63007 % 50
        // = 7, times 40 is 280; after 300 of the 600 seconds that adds 140 to 1314, and at the end
        // 280.
        constexpr int kMostGiven = 50, kEach = 40;
        if (who.career() == career && Friends::isOnline(practice, who.rid()))
            add(who, kLeast + number * 7 % kMostGiven * kEach * passed / kCounts + charmOf(kept, who.rid()));
    }
    // Invented people are skipped here, because the loop above has already added the flowers they
    // were given.
    for (const auto& [rid, charm] : kept.charm())
        if (const auto who = isSomebody(rid) ? std::nullopt : knownPerson(practice, rid); who && who->career() == career && charm >= kLeast)
            add(*who, charm);
    // Equal charm is settled by the greater rid, so the order does not depend on how the sort
    // treats ties.
    std::ranges::sort(places, std::greater(), [](const msg::CharmPlace& place) { return std::pair(place.charm(), place.rid()); });
    for (size_t i = 0; i < places.size(); ++i) places[i].set_rank(static_cast<int>(i) + 1);
    return places;
}

void reward(Practice& practice, const msg::KeptCharm& kept) {
    const auto send = [&practice](int64_t rid, const std::string& text, const std::vector<Reward>& rewards) {
        Mails::send(practice, rid, "跨服鲜花榜", text, rewards);
    };
    const std::vector<Reward> consolation{{.bid = 35007, .num = 1}, {.bid = 23313, .num = 1}}, forServer{{.bid = 35005, .num = 1}};
    for (const int career : {1, 2}) {
        const auto places = board(practice, kept, career);
        const auto& bands = career == 1 ? rewards().boyinfo() : rewards().girlinfo();
        for (const msg::CharmPlace& place : places) {
            if (isSomebody(place.rid())) continue;
            // Bands include both ends: rank 10 falls into 4 to 10, rank 11 into 11 to 20. Rank 21
            // fits none and gets the consolation.
            const auto band = std::ranges::find_if(
                bands, [&place](const msg::CharmBand& one) { return one.rank_min() <= place.rank() && place.rank() <= one.rank_max(); });
            if (band == bands.end()) send(place.rid(), "您的魅力令人倾倒，特奉上保底奖励！", consolation);
            else send(place.rid(), fmt::format("恭喜您名列第{}，特奉上排名奖励！", place.rank()), Reward::list(band->items()));
        }
        // Runs once for each board, so a server that wins both gets two mails.
        for (Practice::Player* player : practice.players())
            if (player->role().lev() >= kLev && player->role().srv_id() == places.front().srv())
                send(player->role().rid(), fmt::format("{}为本服赢得了鲜花榜第一名，全服同庆！", places.front().name()), forServer);
    }
}

// Of the contest that is on. The one before wins its rewards.
msg::KeptCharm& now(Practice& practice) {
    auto& kept = practice.state<msg::KeptCharm>();
    // Zero marks that no contest is on; otherwise its beginning tells one contest from the next.
    const int64_t period = isRunning(practice, flowerRank) ? beginOf(practice, flowerRank) : 0;
    if (kept.period() == period) return kept;
    // Copied before Clear, as reward still needs the old charm. With the new period set, later
    // calls return early and the same contest is not paid twice.
    const msg::KeptCharm former = kept;
    kept.Clear();
    kept.set_period(period);
    if (former.period()) reward(practice, former);
    return kept;
}

}  // namespace

msg::SceneRole somebodyElsewhere(int number) {
    constexpr int kServers = 3;
    msg::SceneRole who = somebody(number);
    // Number 9000 lands on server 1, 9001 on server 2 and 9002 on server 3.
    who.set_srv_id(std::to_string(1 + number % kServers));
    return who;
}

int flowerRankStage(const Practice& practice) {
    if (!isRunning(practice, flowerRank)) return Over;
    const int64_t passed = practice.time() - beginOf(practice, flowerRank);
    // Second 599 still counts, 600 to 659 is Ended, and from 660 the result is Announced.
    return passed < kCounts ? Counts : passed < kAnnounced ? Ended : Announced;
}

void countForFlowerRank(Practice& practice, int64_t rid, int charm) {
    // Going through now first closes a former contest, so its charm and the new flowers do not
    // mix.
    if (flowerRankStage(practice) == Counts) (*now(practice).mutable_charm())[rid] += charm;
}

PRACTICE_AFTER(c10200) {
    // Called for its side effect: a finished contest is paid even if nobody opens the board.
    player.every(1, [&player] { now(player.practice()); });
}

PRACTICE(c11820) {
    Practice& practice = player.practice();
    const msg::KeptCharm& kept = now(practice);
    const int64_t own = player.role().rid();
    msg::s11820 answer;
    if (!kept.period()) return player.send(answer);
    answer.set_end_sec(kept.period() + kCounts);
    answer.set_charm(charmOf(kept, own));
    // The pairs hold pointers into the answer, so the loop fills its two lists directly. Career 1
    // is the boys' board, as in reward.
    for (const auto& [career, list] : {std::pair(1, answer.mutable_boy_list()), std::pair(2, answer.mutable_girl_list())})
        for (const msg::CharmPlace& place : board(practice, kept, career)) {
            *list->Add() = place;
            // Stays unset for a player who is not on the board.
            if (place.rid() == own) answer.set_my_rank(place.rank());
        }
    player.send(answer);
}

PRACTICE(c11821) { player.send(rewards()); }
