// The carnival after a merge: what roles do brings points to them and to the whole server, and these start events for all.
#include <algorithm>

#include "core/config/BossConfig.h"
#include "core/config/GameConfig.h"
#include "core/system/GetConfig.h"
#include "mergeserver.pb.h"
#include "practice/RoleRecord.h"
#include "practice/events/OpenDays.h"
#include "practice/events/Payments.h"
#include "practice/world/Bosses.h"
#include "rechargeact.pb.h"

using namespace GameConfig;
using Player = Practice::Player;

namespace {

constexpr int kHappy = MergeServerID::happy, kEffectLasts = 4 * 3600;
// The numbers match the "type" column of the goals. begin() acts on Exp, Drops and Bosses_ when
// the total passes them; Gift starts nothing there and is claimed by each player through c13677.
enum GoalType { Gift = 1, Exp, Drops, Bosses_ };

const Value& goals() { return GetConfig("mergeServerOpen")["mergeScore"][100]; }
const std::vector<Reward>& gift() {
    static const std::vector<Reward> all{
        {.bid = 21700, .bind = 1, .num = 1}, {.bid = 34204, .bind = 1, .num = 30}, {.bid = 22625, .bind = 1, .num = 3}};
    return all;
}
bool has(const auto& list, int value) { return std::ranges::find(list, value) != std::end(list); }

// The server's points begin anew each day.
msg::KeptCarnival& carnival(Practice& practice) {
    auto& all = practice.state<msg::KeptCarnival>();
    // The total is reset at the first access of a new day, not by a timer, so code that needs it
    // must come through here. The ends of the effects are left alone: one begun just before the
    // day changes still runs its full time.
    if (all.day() != practice.day()) all.set_day(practice.day()), all.set_total(0);
    return all;
}

void begin(Practice& practice, int type) {
    msg::KeptCarnival& all = carnival(practice);
    // The end is counted from now, so an effect begun again while it runs lasts four hours from
    // this moment; the remaining time is not added.
    if (type == Exp) all.set_exp_until(practice.time() + kEffectLasts);
    if (type == Drops) all.set_drops_until(practice.time() + kEffectLasts);
    if (type != Bosses_) return;
    for (const auto& [bid, row] : GetConfig("boss")["boss"].entries())
        if (const int boss = Value(bid).toInt(); BossConfig::getKind(boss) == BossConfig::World ||
            BossConfig::getKind(boss) == BossConfig::Home || BossConfig::getKind(boss) == BossConfig::Hell)
            Bosses::bringBack(practice, boss);
}

void add(Practice& practice, int points) {
    msg::KeptCarnival& all = carnival(practice);
    const int before = all.total();
    all.set_total(before + points);
    // A goal begins only in the call that crosses it. With a goal at 100, a total of 98 and 5
    // points, 98 < 100 <= 103 holds; the next call starts from 103 and passes it by. One call may
    // cross several goals.
    for (const Value& goal : goals().items())
        if (const int num = goal["num"].toInt(); before < num && num <= all.total()) begin(practice, goal["type"].toInt());
    msg::s13679 news;
    news.set_cnt(all.total());
    for (Player* player : practice.players())
        if (OpenDays::isOn(*player, kHappy)) player->send(news);
}

}  // namespace

void Carnival::earn(Player& player, Aim aim) {
    if (!OpenDays::isOn(player, kHappy)) return;
    // Aims count from 1 and rows from 0, so aim 3 reads row 2.
    const Value& row = GetConfig("daily")["scoreDest"].at(static_cast<size_t>(aim) - 1);
    msg::GoalProgress& goal = entryOf(*player.state<msg::KeptCarnivalAims>().mutable_goals(), static_cast<int>(aim));
    // Past this cap a deed brings nothing, neither to the player nor to the server.
    if (goal.proc() >= row["maxProc"].toInt()) return;
    goal.set_proc(goal.proc() + 1);
    auto& own = player.state<msg::s13678>();
    own.set_personal_score(own.personal_score() + row["point"].toInt());
    msg::s13676 news;
    news.set_type(kHappy);
    news.set_point(own.personal_score());
    *news.add_dest_list() = goal;
    player.send(news);
    add(player.practice(), row["point"].toInt());
}

[[maybe_unused]] static const bool payments = onPayment([](Player& player, const Payment& payment) {
    if (!OpenDays::isOn(player, kHappy)) return;
    auto& own = player.state<msg::KeptCarnivalAims>();
    own.set_paid(own.paid() + payment.gold);
    // The sum paid only grows, so a sum once reached is reported again with each later payment.
    // The cap in earn() is what bounds how often it counts.
    for (const auto& [aim, gold] : kSumsPaid)
        if (own.paid() >= gold) Carnival::earn(player, aim);
});

bool Carnival::isExpDoubled(Practice& practice) { return practice.time() < carnival(practice).exp_until(); }
bool Carnival::isDoubled(Practice& practice, int dungeonType) {
    constexpr int kDoubled[] = {DungeonType::chapterSoul, DungeonType::trial, DungeonType::shrine, DungeonType::pet};
    return practice.time() < carnival(practice).drops_until() && has(kDoubled, dungeonType);
}

PRACTICE_AFTER(c10200) {
    constexpr int kPeopleEarn = 10, kPoints = 5;  // so many seconds bring so many points of the server's people: in two hours the last goal
    player.every(1, [&player] {
        Practice& practice = player.practice();
        // Each player has this timer, but only the first in the list adds the points; otherwise
        // they would grow with the number of players online. In two hours that makes 7200 / 10 * 5
        // = 3600 points.
        if (practice.time() % kPeopleEarn == 0 && OpenDays::isOn(player, kHappy) && practice.players().front() == &player)
            add(practice, kPoints);
    });
}

PRACTICE_AFTER(c13675) {
    if (request.activity_type() != kHappy || !OpenDays::isOn(player, kHappy)) return;
    msg::s13675 answer;
    answer.set_type(kHappy);
    answer.set_point(player.state<msg::s13678>().personal_score());
    *answer.mutable_dest_list() = player.state<msg::KeptCarnivalAims>().goals();
    // Called for its effect on the list: aims without progress get an entry too, so the client
    // receives all of them.
    for (int aim = 1; aim <= kAims; ++aim) entryOf(*answer.mutable_dest_list(), aim);
    player.send(answer);
}

PRACTICE(c13678) {
    // A copy, because the server's total and the claimed gifts are filled in for the answer only
    // and must not end up in the player's kept state.
    msg::s13678 answer = player.state<msg::s13678>();
    answer.set_merge_score_cnt(carnival(player.practice()).total());
    *answer.mutable_already_take_world_list() = player.today<msg::KeptCarnivalDay>().gifts();
    player.send(answer);
}

PRACTICE_AFTER(c13677) {
    enum Type { Own = 1, World };
    if (request.activity_type() > World || !OpenDays::isOn(player, kHappy)) return;
    msg::s13677 answer;
    answer.set_activity_type(request.activity_type());
    auto& own = player.state<msg::s13678>();
    if (request.activity_type() == World) {
        auto& gifts = *player.today<msg::KeptCarnivalDay>().mutable_gifts();
        const auto& all = goals().items();
        const bool isGift = std::ranges::any_of(
            all, [&](const Value& goal) { return goal["num"].toInt() == request.point() && goal["type"].toInt() == Gift; });
        // The point number sent by the client must be exactly that of a Gift goal, the server must
        // have reached it today, and the player must not have claimed it yet.
        if (!isGift || carnival(player.practice()).total() < request.point() || has(gifts, request.point()))
            return player.say("尚不能领取该奖励");
        gifts.Add(request.point());
        answer.set_point(request.point());
        RoleRecord::of(player).gainAll(gift());
    } else
        for (const Value& box : GetConfig("mergeServerOpen")["mergePersonScore"][OpenDays::group(player, kHappy)].items()) {
            const int cnt = box["cnt"].toInt();
            // The loop walks the configured boxes, not the request, so a count sent twice pays
            // once and an unknown one is ignored. One request may open several boxes.
            if (!has(request.score(), cnt) || own.personal_score() < cnt || has(own.already_taken_lists(), cnt)) continue;
            own.add_already_taken_lists(cnt);
            answer.add_score(cnt);
            RoleRecord::of(player).gainAll(OpenDays::rewards(player, box["items"]));
        }
    player.send(answer);
}
