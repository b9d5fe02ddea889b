// What a server gives in the days after its opening: for logins, for the time online, along the journey of seven days, and cheaply.
#include "core/config/GameConfig.h"
#include "core/system/GetConfig.h"
#include "openserver.pb.h"
#include "practice/RoleRecord.h"
#include "practice/events/OpenDays.h"
#include "practice/role/Feats.h"

using namespace GameConfig;
using Player = Practice::Player;

namespace {

constexpr int kGold = 2, kMinute = 60;
// These numbers go to the client as they stand. Early is 0, the protobuf default, so an entry that
// was not touched reads as not yet reached.
enum Status { Early, Due, Claimed };

bool has(const auto& list, int value) { return std::ranges::find(list, value) != list.end(); }
const Value& table() { return GetConfig("open"); }

// --- Seven-day login: a gift for each day with a login

msg::s12560 loginGifts(Player& player) {
    // Parsed once, on the first call, and then shared by all players. The gift of day n stands at
    // position n - 1.
    static const auto all = Answers::messages(R"(s12560 {
        list { day: 1 items { bid: 22625 num: 5 bind: 1 } items { bid: 34202 num: 50000 } items { bid: 21100 num: 5 bind: 1 } }
        list { day: 2 items { bid: 21101 num: 5 bind: 1 } items { bid: 21100 num: 10 bind: 1 } items { bid: 22690 num: 1 bind: 1 } }
        list { day: 3 items { bid: 35005 num: 3 bind: 1 } items { bid: 23400 num: 5 bind: 1 } items { bid: 34204 num: 100 } }
        list { day: 4 items { bid: 20612 num: 1 bind: 1 } items { bid: 23051 num: 10 bind: 1 } items { bid: 22625 num: 10 bind: 1 } }
        list { day: 5 items { bid: 20721 num: 2 bind: 1 } items { bid: 23401 num: 3 bind: 1 } items { bid: 34204 num: 150 } }
        list { day: 6 items { bid: 21172 num: 1 bind: 1 } items { bid: 22617 num: 2 bind: 1 } items { bid: 22694 num: 1 bind: 1 } }
        list { day: 7 items { bid: 35027 num: 1 bind: 1 } items { bid: 35009 num: 1 bind: 1 } items { bid: 34204 num: 300 } } })");
    auto& kept = player.state<msg::s12560>();
    // A copy, because the states set below belong to one player and must not reach the shared
    // table.
    msg::s12560 gifts = static_cast<const msg::s12560&>(*all.at(0));
    // The counter goes up with each call, so the first call of a day adds an entry and later ones
    // don't. Entries count days with a login, not calendar days: a role that comes on days 1, 4
    // and 5 has three entries, and with them gifts 1 to 3.
    if (!player.timesToday("sevenLogin")++ && kept.list_size() < gifts.list_size()) kept.add_list()->set_state(Due);
    for (int i = 0; i < kept.list_size(); ++i) gifts.mutable_list(i)->set_state(kept.list(i).state());
    // Days still Early count as well, so the page stays until the seventh gift is claimed.
    gifts.set_is_show(std::ranges::any_of(gifts.list(), [](const msg::LoginGift& day) { return day.state() != Claimed; }));
    return gifts;
}

// --- The time online

const Value& onlineSteps(Player& player) { return table()["onlineTime"][OpenDays::sinceCreation(player)]; }

msg::s12528 onlineRewards(Player& player) {
    msg::s12528 state;
    state.set_day(OpenDays::sinceCreation(player));
    state.set_online_sec(player.today<msg::KeptOnline>().seconds());
    *state.mutable_list() = player.today<msg::KeptOnline>().rewards();
    return state;
}

// --- The journey

msg::s12530 journey(Player& player) {
    const auto& kept = player.state<msg::KeptOpenGoals>();
    msg::s12530 state;
    state.set_day(std::min(OpenDays::sinceCreation(player), static_cast<int>(table()["sevenTripDay"].size())));
    *state.mutable_proc_list() = kept.points();
    for (const auto& [key, row] : table()["sevenTrip"].entries()) {
        const int id = Value(key).toInt();
        const Value& goal = row["goal"];
        msg::TripCell& cell = *state.add_trip_list();
        cell.set_id(id);
        // The goal names a feat and the amount it needs. Progress stops at that amount: 12 of 10
        // is told as 10.
        cell.set_proc(std::min(featOf(player, goal.at(0).text()), goal.at(1).toInt64()));
        // Claimed is looked up first, because a claimed goal has still reached its amount and
        // would otherwise read as Due again.
        cell.set_status(has(kept.cells(), id) ? Claimed : cell.proc() >= goal.at(1).toInt64() ? Due : Early);
        // The points are summed anew from the claimed cells on each call; no total is stored.
        if (cell.status() == Claimed) state.set_proc(state.proc() + row["point"].toInt());
    }
    return state;
}

// The last day that is open: the one before has brought enough.
int openDay(const msg::s12530& state) {
    // Day 1 needs nothing before it. With state.day() at 3, enough points from day 1 and too few
    // from day 2, the result is 1 + 1 + 0 = 2.
    int open = 1;
    for (int day = 1; day < state.day(); ++day) {
        int points = 0;
        for (const msg::TripCell& cell : state.trip_list())
            if (cell.id() / 100 == day && cell.status() == Claimed) points += table()["sevenTrip"][cell.id()]["point"].toInt();
        open += points >= table()["sevenPrevPoint"].at(static_cast<size_t>(day)).toInt();
    }
    return open;
}

}  // namespace

PRACTICE(c12560) { player.send(loginGifts(player)); }

PRACTICE(c12561) {
    const msg::s12560 gifts = loginGifts(player);
    msg::s12561 answer;
    answer.set_day(request.day());
    // The range is checked before the index is used. Due can come from a kept entry alone, so the
    // write below finds its entry.
    if (request.day() < 1 || request.day() > gifts.list_size() || gifts.list(request.day() - 1).state() != Due)
        return player.refuse("尚不能领取该奖励", answer);
    player.state<msg::s12560>().mutable_list(request.day() - 1)->set_state(Claimed);
    RoleRecord::of(player).gainAll(Reward::list(gifts.list(request.day() - 1).items()));
    player.grant("领取成功", answer);
    if (const msg::s12560 left = loginGifts(player); !left.is_show()) player.send(left);  // that was the last one
}

PRACTICE(c12528) { player.send(onlineRewards(player)); }

// One of the step's prizes is drawn when the player first asks, and stays.
PRACTICE(c12529) {
    auto& online = player.today<msg::KeptOnline>();
    const auto& minutes = onlineSteps(player)["minues"].items();
    // The place of the minutes in their list is also the place of the prizes in "items", so both
    // lists must keep the same order.
    const auto step = std::ranges::find(minutes, request.minue(), [](const Value& one) { return one.toInt(); });
    if (step == minutes.end() || online.seconds() < request.minue() * kMinute) return player.say("在线时间不足");
    const Value& prizes = onlineSteps(player)["items"].at(static_cast<size_t>(step - minutes.begin()));
    msg::OnlineReward& reward = entryOf(*online.mutable_rewards(), request.minue());
    // An id of 0 means not drawn yet. Ids start at 1, hence the - 1 where the prize is looked up.
    // Storing the id makes the prize shown and the prize given the same.
    if (!reward.id()) reward.set_id(player.practice().random(1, static_cast<int>(prizes.size())));
    // With type 0 the player just sees the drawn prize; any other type claims it.
    if (request.type()) {
        if (reward.is_take()) return player.say("您已领取过该奖励");
        reward.set_is_take(1);
        RoleRecord::of(player).gainAll({Reward::of(prizes.at(static_cast<size_t>(reward.id()) - 1))});
    }
    msg::s12529 answer;
    answer.set_type(request.type());
    answer.set_minue(request.minue());
    answer.set_id(reward.id());
    player.send(answer);
}

PRACTICE(c12530) { player.send(journey(player)); }

PRACTICE_AFTER(c10200) {
    // The timer holds the player by reference and must not outlive it. The mutable copy in told
    // remembers the journey as last compared.
    player.every(1, [&player, told = journey(player)]() mutable {
        auto& online = player.today<msg::KeptOnline>();
        // One second is added per run, so this step and the timer's period must change together.
        online.set_seconds(online.seconds() + 1);
        const msg::s12530 now = journey(player);
        msg::s12531 changes;
        // Both lists are built from the same table in the same order, so the same index means the
        // same goal. Comparing the serialized bytes notices a change in any field.
        for (int i = 0; i < now.trip_list_size(); ++i)
            if (now.trip_list(i).SerializeAsString() != told.trip_list(i).SerializeAsString()) *changes.add_trip_list() = now.trip_list(i);
        told = now;
        if (changes.trip_list_size()) player.send(changes);
    });
}

PRACTICE(c12532) {
    enum Type { Cell, Points };
    const msg::s12530 state = journey(player);
    auto& kept = player.state<msg::KeptOpenGoals>();
    const auto refuse = [&player] { player.say("尚不能领取该奖励"); };
    if (request.type() == Cell) {
        const auto cell = std::ranges::find(state.trip_list(), request.arg(), &msg::TripCell::id);
        // The hundreds of an id are its day: cell 305 needs day 3 to be open, even if its goal is
        // already reached.
        if (cell == state.trip_list().end() || cell->status() != Due || cell->id() / 100 > openDay(state)) return refuse();
        kept.add_cells(request.arg());
        RoleRecord::of(player).gainAll(OpenDays::rewards(player, table()["sevenTrip"][request.arg()]["items"]));
    } else {
        const auto& steps = table()["sevenTripProc"].items();
        const auto step = std::ranges::find(steps, request.arg(), [](const Value& one) { return one["proc"].toInt(); });
        // The argument must be the exact "proc" of a step. With 55 points, the step at 60 is
        // refused.
        if (step == steps.end() || state.proc() < request.arg() || has(kept.points(), request.arg())) return refuse();
        kept.add_points(request.arg());
        RoleRecord::of(player).gainAll({{.bid = (*step)["showBid"].toInt(), .bind = 1, .num = 1}});
    }
    msg::s12532 answer;
    answer.set_type(request.type());
    answer.set_arg(request.arg());
    player.send(answer);
}

PRACTICE(c13606) {
    auto& bought = player.state<msg::s13606>();
    const auto buy = [&]() -> const char* {
        const auto& gifts = table()["panicBuying"][1].items();
        const auto gift = std::ranges::find(gifts, request.id(), [](const Value& one) { return one["id"].toInt(); });
        const int today = openServerDays(player);
        // The end is exclusive: with openDay 3 and days 2, the gift sells on days 3 and 4, but not
        // on day 5.
        if (gift == gifts.end() || today < (*gift)["openDay"].toInt() || today >= (*gift)["openDay"].toInt() + (*gift)["days"].toInt())
            return "该礼包不在出售时间内";
        msg::GiftBought& own = entryOf(*bought.mutable_list(), request.id());
        if (own.buy_num() >= (*gift)["num"].toInt()) return "可购买次数不足";
        // Paying comes last among the checks, so that a refusal for another reason costs nothing.
        if (!RoleRecord::of(player).pay(kGold, (*gift)["gold"].toInt64())) return "元宝不足";
        own.set_buy_num(own.buy_num() + 1);
        RoleRecord::of(player).gainAll(OpenDays::rewards(player, (*gift)["item"]));
        return nullptr;
    };
    const char* why = request.type() ? buy() : nullptr;
    if (why) player.say(why);
    // The kept purchases double as the answer. The copy keeps type and id of this request out of
    // them.
    msg::s13606 answer = bought;
    answer.set_type(why ? 0 : request.type());  // what was refused is answered, too
    answer.set_id(request.id());
    player.send(answer);
}
