// On which day the events after an opening and after a merge are.
#include "core/config/GameConfig.h"
#include "ctrl/events/DayWindows.h"
#include "engine/base/Clock.h"
#include "mergeserver.pb.h"
#include "openserver.pb.h"
#include "practice/RoleRecord.h"
#include "practice/events/OpenDays.h"
#include "welfare.pb.h"

using namespace GameConfig;
using Player = Practice::Player;

namespace {

constexpr int64_t kDay = 24 * 3600;
const DayWindows kOpening("open"), kMerge("mergeServerOpen");

// Relies on the ids: those of merge events start at seriesLogin, and those of opening events lie
// below it.
bool isOfMerge(int event) { return event >= MergeServerID::seriesLogin; }

// The first day is 1. For merge events 0 means that the server has not been merged.
int today(Player& player, int event) {
    if (event == openServerID::dailyTotalRecharge) return OpenDays::sinceCreation(player);
    return isOfMerge(event) ? OpenDays::sinceMerge(player) : openServerDays(player);
}
// The row for today, or an empty one if the event is not on. As read below, its columns are the
// first day, the number of days and the group.
const Value& rowOf(Player& player, int event) { return (isOfMerge(event) ? kMerge : kOpening).rowOn(event, today(player, event)); }

int64_t midnight(int64_t time) {
    std::tm date = Clock::local(time);
    // Goes through the local calendar, because cutting time to whole multiples of kDay would give
    // midnight in UTC.
    date.tm_hour = date.tm_min = date.tm_sec = 0;
    return Clock::fromLocal(date);
}
// That of the first day.
int64_t dateOf(Player& player, int event) { return midnight(player.practice().time()) - (today(player, event) - 1) * kDay; }

void tellOpening(Player& player) {
    msg::s12584 answer;
    answer.set_time(dateOf(player, openServerID::openRank));
    player.send(answer);
}
void tellMerge(Player& player) {
    msg::s14162 answer;
    // Without a merge there is no first day to tell, so the time stays unset.
    if (OpenDays::sinceMerge(player)) answer.set_time(dateOf(player, MergeServerID::happy));
    player.send(answer);
}
void tellMergeDay(Player& player) {
    msg::s14161 answer;
    // Tells 1 even without a merge, where sinceMerge gives 0.
    answer.set_num(std::max(OpenDays::sinceMerge(player), 1));
    player.send(answer);
}

void forServer(Player& player, const auto& tell) {
    for (Player* other : player.practice().players())
        if (other->server() == player.server()) tell(*other);
}

}  // namespace

int OpenDays::sinceMerge(Player& player) {
    const auto& merged = player.practice().state<msg::KeptOpening>().merged();
    const auto before = merged.find(player.server());
    // The map keeps the day before the first one. If merge is called with 3 on day 10 it stores 7,
    // which gives 3 today and 4 tomorrow.
    return before == merged.end() ? 0 : player.practice().day() - before->second;
}

int OpenDays::sinceCreation(Player& player) {
    const int64_t created = player.role().reg_time(), now = player.practice().time();
    // Counts calendar days, not spans of 24 hours: a role made yesterday at 23:00 is on its second
    // day after midnight. A missing or future creation time counts as day 1.
    return created && created < now ? static_cast<int>((midnight(now) - midnight(created)) / kDay) + 1 : 1;
}

void OpenDays::set(Player& player, int days) {
    (*player.practice().state<msg::KeptOpening>().mutable_days())[player.server()] = player.practice().day() - days;
    // The day belongs to the whole server, so all its players are told, not just the one who set
    // it.
    forServer(player, [days](Player& other) {
        msg::s12583 news;
        news.set_num(days);
        other.send(news);
        tellOpening(other);
    });
}

void OpenDays::merge(Player& player, int days) {
    auto& merged = *player.practice().state<msg::KeptOpening>().mutable_merged();
    // Zero days undoes the merge, and sinceMerge then finds no entry and gives 0.
    if (days) merged[player.server()] = player.practice().day() - days;
    else merged.erase(player.server());
    forServer(player, [](Player& other) {
        tellMerge(other);
        tellMergeDay(other);
    });
}

bool OpenDays::isOn(Player& player, int event) { return !rowOf(player, event).empty(); }
// Reads a column of today's row, so ask isOn first; the same holds for begin and end.
int OpenDays::group(Player& player, int event) { return rowOf(player, event).at(2).toInt(); }
int OpenDays::day(Player& player, int event) {
    // With a row that starts on day 3, day 5 is the event's third day. Zero means it is not on.
    return isOn(player, event) ? today(player, event) - rowOf(player, event).at(0).toInt() + 1 : 0;
}
int64_t OpenDays::begin(Player& player, int event) { return dateOf(player, event) + (rowOf(player, event).at(0).toInt() - 1) * kDay; }
// The midnight after the last day. An event of 2 days from day 3 begins with day 3 and ends as day
// 5 begins.
int64_t OpenDays::end(Player& player, int event) { return begin(player, event) + rowOf(player, event).at(1).toInt() * kDay; }

std::vector<msg::Activity> OpenDays::schedule(Player& player) {
    enum Status { Idle, Running = 3 };
    std::vector<msg::Activity> events;
    for (const int event : {openServerID::openRank, MergeServerID::seriesLogin, MergeServerID::rechargeReward, MergeServerID::collectWord,
             MergeServerID::king, MergeServerID::againKing, MergeServerID::cloudShop, MergeServerID::happy}) {
        msg::Activity& one = events.emplace_back();
        one.set_id(event);
        // Events that are not on are still listed, with their id alone and the status left at its
        // default.
        if (!isOn(player, event)) continue;
        one.set_status(Running);
        one.set_start_time(begin(player, event));
        one.set_end_time(end(player, event));
    }
    return events;
}

std::vector<Reward> OpenDays::rewards(Player& player, const Value& rows) {
    std::vector<Reward> kept;
    // A reward without a career is for everyone; the others are kept only for the player's own.
    // The order of the rows stays.
    for (const Value& row : rows.items())
        if (Reward reward = Reward::of(row); !reward.career || reward.career == RoleRecord::of(player).base().career())
            kept.push_back(std::move(reward));
    return kept;
}

PRACTICE(c12584) { tellOpening(player); }
PRACTICE(c14162) { tellMerge(player); }
PRACTICE(c14161) { tellMergeDay(player); }
