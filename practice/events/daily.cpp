// Counts what the roles do each day, rewards it, and gives back what they missed the day before.
#include "practice/events/Daily.h"

#include "core/config/DailyConfig.h"
#include "core/config/GameConfig.h"
#include "daily.pb.h"
#include "practice/RoleRecord.h"
#include "practice/events/Activities.h"

using Player = Practice::Player;

namespace {

// Seconds in a day. back_time is set this far before the current time, which puts it in the day
// before.
constexpr int64_t kDay = 86400;
// The asset code in a price row that stands for experience. Retrieving sends it to addExp, and the
// other codes to addAsset.
constexpr int kExp = 1;
enum Mode { ForGold = 1, ForCoin };

// The activity behind what can be retrieved.
const struct { int back, activity; } kMissed[] = {{1, Daily::Bounty}, {3, Daily::Trial}, {7, Daily::IceFire}, {13, Daily::PeakDuel}};

// Both bounds are inclusive, and a maxLev of 0 means no upper bound: a row with lev 50 and maxLev
// 0 fits a role of level 300.
bool isFor(int lev, const Value& row) { return row["lev"].toInt() <= lev && (!row["maxLev"].toInt() || lev <= row["maxLev"].toInt()); }
int timesOf(int activity) { return DailyConfig::getDataById(activity)["times"].toInt(); }

// The day changes here, on the first access and not at midnight, so the handlers below reach the
// record through this call. What was left undone must be worked out from the old today list before
// that list is cleared.
msg::KeptDaily& recordOf(Player& player) {
    auto& kept = player.state<msg::KeptDaily>();
    if (kept.day() == player.practice().day()) return kept;
    // The old list describes yesterday only if it was kept yesterday. After a longer absence
    // nothing counts as done, yet just one day's times are given back.
    const bool wasHere = kept.day() == player.practice().day() - 1;
    kept.clear_back();
    kept.mutable_back()->set_back_time(player.practice().time() - kDay);
    for (const auto& [back, activity] : kMissed) {
        if (!kept.day()) break;  // somebody new has missed nothing
        // With 5 times a day and 3 done, 2 can be retrieved. An activity done in full gets no
        // entry.
        const int done = wasHere ? entryOf(*kept.mutable_today()->mutable_list(), activity).proc() : 0;
        const auto row = std::ranges::find(DailyConfig::getBackList(), back, [](const Value& one) { return one["id"].toInt(); });
        const int lev = RoleRecord::of(player).base().lev();
        if (done < timesOf(activity) && isFor(lev, *row) && isFor(lev, DailyConfig::getDataById(activity)))
            entryOf(*kept.mutable_back()->mutable_list(), back).set_cnt(timesOf(activity) - done);
    }
    kept.clear_today();
    // This comes after the loop, which still needs the old day to tell a new role (day 0) from one
    // that was away.
    kept.set_day(player.practice().day());
    return kept;
}

bool pay(Player& player, int mode, int64_t each, int count) {
    return RoleRecord::of(player).pay(GameConfig::MoneyCodeMap(mode == ForGold ? "gold" : "coin_bind"), each * count);
}

// False: it costs too much.
bool retrieve(Player& player, msg::ExpBack& back, int mode, int count) {
    // The price follows the role's level now, not the level it had on the missed day.
    const Value& price = DailyConfig::getBackPrice(back.id(), RoleRecord::of(player).base().lev());
    const bool isGold = mode == ForGold;
    // Payment comes first, so a refusal leaves both the role's rewards and the counts untouched.
    if (!pay(player, mode, price[isGold ? "gold" : "coin"].toInt64(), count)) return false;
    for (const Value& asset : price[isGold ? "goldAssets" : "coinAssets"].items())
        if (asset.at(0).toInt() == kExp) RoleRecord::of(player).addExp(asset.at(1).toInt64() * count);
        else RoleRecord::of(player).addAsset(asset.at(0).toInt(), asset.at(1).toInt64() * count);
    // Ordinary times are used up before the vip ones. With cnt 2, vip_cnt 3 and count 4, cnt falls
    // to 0 and vip_cnt to 1. The caller must keep count within countOf, or vip_cnt would drop
    // below zero.
    const int ordinary = std::min(count, back.cnt());
    back.set_cnt(back.cnt() - ordinary);
    back.set_vip_cnt(back.vip_cnt() - (count - ordinary));
    return true;
}

// Vip times can be had for gold alone. In the other mode count stays within cnt, so retrieve takes
// nothing from vip_cnt.
int countOf(const msg::ExpBack& back, int mode) { return back.cnt() + (mode == ForGold ? back.vip_cnt() : 0); }

}  // namespace

void Daily::done(Player& player, int activity) {
    msg::s13630& today = *recordOf(player).mutable_today();
    msg::DailyProgress& one = entryOf(*today.mutable_list(), activity);
    one.set_proc(one.proc() + 1);
    // proc goes on counting past the daily times, but points stop there: with 3 times, a fourth
    // run raises proc to 4 and adds no points.
    if (one.proc() <= timesOf(activity)) today.set_point(today.point() + DailyConfig::getDataById(activity)["point"].toInt());
    msg::s13631 news;
    news.set_point(today.point());
    *news.add_list() = one;
    player.send(news);
}

PRACTICE(c13630) { player.send(recordOf(player).today()); }

PRACTICE(c13632) {
    msg::s13630& today = *recordOf(player).mutable_today();
    const auto& steps = DailyConfig::getActData().items();
    const auto step = std::ranges::find(steps, request.arge(), [](const Value& one) { return one["point"].toInt(); });
    if (step == steps.end() || today.point() < request.arge()) return player.send("s13632 { msg: '活跃度不足' }");
    if (std::ranges::count(today.point_list(), request.arge())) return player.send("s13632 { msg: '奖励已领取' }");
    // Noted before the reward is given. The list is part of today's record, so the steps open
    // again on the next day.
    today.add_point_list(request.arge());
    RoleRecord::of(player).gainAll({Reward::of((*step)["reward"])});
    msg::s13632 answer;
    answer.set_code(1);
    answer.set_arge(request.arge());
    player.send(answer);
}

PRACTICE(c12555) { player.send(recordOf(player).back()); }

PRACTICE(c12556) {
    auto& list = *recordOf(player).mutable_back()->mutable_list();
    const auto back = std::ranges::find(list, request.id(), &msg::ExpBack::id);
    if (back == list.end() || request.cnt() < 1 || request.cnt() > countOf(*back, request.mode()))
        return player.send("s12556 { msg: '没有可以找回的次数' }");
    if (!retrieve(player, *back, request.mode(), request.cnt())) return player.send("s12556 { msg: '货币不足' }");
    msg::s12556 answer;
    answer.set_code(1);
    answer.set_id(back->id());
    answer.set_cnt(back->cnt());
    answer.set_vip_cnt(back->vip_cnt());
    player.send(answer);
}

PRACTICE(c12557) {
    msg::s12557 answer;
    answer.set_mode(request.mode());
    // Entries are paid for one by one. One that the role can't afford is left as it was, and a
    // cheaper one after it may still succeed; the answer names those retrieved.
    for (msg::ExpBack& back : *recordOf(player).mutable_back()->mutable_list())
        if (const int count = countOf(back, request.mode()); count && retrieve(player, back, request.mode(), count))
            answer.add_id(back.id());
    player.send(answer);
}

PRACTICE(c12258) { player.send(isRunning(player.practice(), GameConfig::ActivityIconId::icefire) ? "s12258 { is_tips: 1 }" : "s12258 {}"); }
