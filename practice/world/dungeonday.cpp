// The runs of a day: those that are left, bought, merged and swept, and what a role has passed.
#include "core/config/DecorationConfig.h"
#include "core/config/DungConfig.h"
#include "core/config/GameConfig.h"
#include "core/config/ItemConfig.h"
#include "core/system/GetConfig.h"
#include "practice/RoleRecord.h"
#include "practice/events/Festivals.h"
#include "practice/items/Ornaments.h"
#include "practice/items/SpiritStones.h"
#include "practice/social/Marriages.h"
#include "practice/world/Dungeons.h"

using namespace GameConfig;
using Player = Practice::Player;

namespace {

constexpr int kGold = 2;
// The values double as keys: c11151 looks up "buyCnt" with 1 for a type and 2 for a single
// dungeon, so renumbering them would read other offers.
enum Kind { OfType = 1, OfDungeon };

int vipOf(Player& player) { return RoleRecord::of(player).base().vip_lv(); }
// A type that has an entry in "typeCnt" shares one count among all its dungeons; the others are
// counted dungeon by dungeon.
bool isOfType(int type) { return static_cast<bool>(DungConfig::getBox("typeCnt")[type]); }

// Used and bought today.
msg::DungeonCount& countOf(Player& player, Kind kind, int key) {
    // The result refers into the day's record, so setting a field on it changes what is kept.
    auto& day = player.today<msg::KeptDungeonDay>();
    return entryOf(kind == OfType ? *day.mutable_types() : *day.mutable_dungeons(), key);
}
// Allowed plus bought minus used: with 3 allowed, 1 bought and 2 used, 2 are left. The result may
// fall below zero, so callers that show it or store it clamp it first.
int leftOf(Player& player, Kind kind, int key) {
    const int most = kind == OfType ? DungConfig::ofVipBand(DungConfig::getBox("typeCnt")[key], vipOf(player))
                                    : DungConfig::getDataByBid(key)["times"].toInt();
    const msg::DungeonCount& count = countOf(player, kind, key);
    // Runs bought for a marriage dungeon are read from Couples, not from the role's own buy_times.
    const bool isForCouples = kind == OfDungeon && DungConfig::getDataByBid(key)["type"].toInt() == DungeonType::marry;
    return most + (isForCouples ? Couples::runsBought(player) : count.buy_times()) - count.times();
}
std::pair<Kind, int> countedAs(int dungBid) {
    const int type = DungConfig::getDataByBid(dungBid)["type"].toInt();
    return isOfType(type) ? std::pair(OfType, type) : std::pair(OfDungeon, dungBid);
}

// Returns the reason for a refusal, or an empty string once the runs are paid for, counted and
// rewarded. Each check stands before the first thing taken, so a refused sweep costs nothing and
// leaves results empty.
std::string sweep(Player& player, const msg::c11138& request, msg::s11125& results) {
    RoleRecord& role = RoleRecord::of(player);
    const Value &row = DungConfig::getDataByBid(request.dung_bid()), &misc = GetConfig("misc");
    // A request for 0 runs counts as 1 and one for 50 as 10. Bosses count only in a shrine;
    // elsewhere they are 0, whatever was asked.
    const int times = std::clamp(request.times(), 1, 10),
              bosses = row["type"].toInt() == DungeonType::shrine ? std::clamp(request.boss_num(), 0, misc["hall_boss_max"].toInt()) : 0;
    if (!row || !row["canSweep"].toBool()) return "该副本无法扫荡";
    // Of the mystery floors the highest that was passed is swept, whichever the role stands before.
    const Value& floor = DungConfig::getBox("demon")[player.state<msg::KeptDungeons>().mystery_floor()];
    // For mystery floors two dungeons are in play: grade, level and reward go by the swept one,
    // while costs and the day's runs go by the requested one.
    const int swept = row["type"].toInt() == DungeonType::mystery ? floor["dungBid"].toInt() : request.dung_bid(),
              grade = Dungeons::gradeOf(player, swept);
    if (!grade) return "尚未通关该副本";
    // The higher of the two levels decides: with lev 30 and sweepLv 35, a role of level 34 is
    // refused.
    if (const Value& own = DungConfig::getDataByBid(swept); role.base().lev() < std::max(own["lev"].toInt(), own["sweepLv"].toInt()))
        return "等级不足，无法扫荡";
    if (Dungeons::runsOf(player, request.dung_bid()).left < times) return "今日次数已用完";
    if (role.freeCells() < 3) return "背包空间不足，请先整理背包";
    for (const char* cost : {"enterCost", "sweepCost"})
        if (role.itemNum(row[cost].at(0).toInt()) < row[cost].at(1).toInt64() * times) return "扫荡所需道具不足";
    // Paying is itself the last check, so it must follow all the others; a refusal after it would
    // lose the gold. 2 bosses over 3 runs cost 6 times the price.
    if (!role.payGold(misc["hall_boss_gold"].toInt64() * bosses * times)) return "元宝不足";
    for (const char* cost : {"enterCost", "sweepCost"}) role.takeItem(row[cost].at(0).toInt(), row[cost].at(1).toInt64() * times);
    Dungeons::useRuns(player, request.dung_bid(), times);
    // Each run gets its own entry in the results, and bosses multiply its reward: with 2 of them a
    // run pays threefold.
    for (int i = 0; i < times; ++i) *results.add_list() = Dungeons::reward(player, swept, grade, 1 + bosses);
    return "";
}

}  // namespace

// --- What others ask

Dungeons::Runs Dungeons::runsOf(Player& player, int dungBid) {
    // The second value tells whether the runs are limited at all: those counted by type are, a
    // single dungeon only if its "times" is above zero.
    const auto [kind, key] = countedAs(dungBid);
    return {leftOf(player, kind, key), kind == OfType || DungConfig::getDataByBid(dungBid)["times"].toInt() > 0};
}
void Dungeons::useRuns(Player& player, int dungBid, int runs) {
    const auto [kind, key] = countedAs(dungBid);
    msg::DungeonCount& count = countOf(player, kind, key);
    // A negative number of runs gives some back, but the used count stops at zero.
    count.set_times(std::max(count.times() + runs, 0));
    // No more of them are merged than are left.
    const int type = DungConfig::getDataByBid(dungBid)["type"].toInt();
    if (type == DungeonType::marry) Couples::tellRuns(player);
    // What is stored is the extra runs beyond the first, hence the one taken off: with 3 left at
    // most 2 extra may stay merged. This has to be worked out after the count above has changed.
    const int most = std::max(leftOf(player, kind, key) - 1, 0);
    if (mergedRuns(player, type) - 1 <= most) return;
    auto& merges = player.state<msg::s11167>();
    entryOf(*merges.mutable_list(), type).set_ext_cnt(most);
    player.send(merges);
}
// The stored number holds only the extras, so 0 means a plain single run.
int Dungeons::mergedRuns(Player& player, int dungType) {
    return 1 + entryOf(*player.state<msg::s11167>().mutable_list(), dungType).ext_cnt();
}

// Zero means the dungeon was never passed; sweep relies on that.
int Dungeons::gradeOf(Player& player, int dungBid) { return entryOf(*player.state<msg::KeptDungeons>().mutable_passed(), dungBid).star(); }
void Dungeons::keepGrade(Player& player, int dungBid, int grade) {
    auto& pass = entryOf(*player.state<msg::KeptDungeons>().mutable_passed(), dungBid);
    // A lower grade is the better one, so the smallest is kept: 3 and then 2 leaves 2, and a later
    // 4 changes nothing. A stored 0 is no grade and must not win the comparison.
    pass.set_star(pass.star() ? std::min(pass.star(), grade) : grade);
    if (DungConfig::getDataByBid(dungBid)["type"].toInt() == DungeonType::palace) Ornaments::openStages(player);
}

int64_t Dungeons::coolUntil(Player& player, int dungBid) { return entryOf(*player.state<msg::s11161>().mutable_list(), dungBid).timeout(); }
void Dungeons::coolDown(Player& player, int dungBid) {
    // Without an "enterCd" nothing is stored or sent.
    const int seconds = DungConfig::getDataByBid(dungBid)["enterCd"].toInt();
    if (!seconds) return;
    // The end is kept as a point in time, not as a duration, so it is compared with the practice's
    // clock.
    entryOf(*player.state<msg::s11161>().mutable_list(), dungBid).set_timeout(player.practice().time() + seconds);
    player.send(player.state<msg::s11161>());
}

// Both hands the reward to the role and returns the account of it, so each call pays out again.
msg::DungeonSweep Dungeons::reward(Player& player, int dungBid, int grade, int runs) {
    constexpr int kGrades = 5, kExp = 1;
    msg::DungeonSweep won;
    won.set_dung_bid(dungBid);
    std::vector<Reward> rewards;
    const int times = Festivals::isDoubled(player, DungConfig::getDataByBid(dungBid)["type"].toInt()) ? 2 : 1;
    for (const Value& item : DungConfig::getDataByBid(dungBid)["showReward"].items()) {
        const int bid = item.at(0).toInt(), currency = GameConfig::MoneyOfItem(bid);
        // Grade 1 gives the full number and each grade below it a fifth less: 100 at grade 3 for
        // one run is 100 * 3 / 5 = 60. Multiplying before dividing keeps small numbers from being
        // cut early, and at least 1 is given. Doubling comes last and leaves out experience.
        const int64_t num = std::max<int64_t>(item.at(1).toInt64() * runs * (kGrades + 1 - grade) / kGrades, 1) *
            (currency == kExp ? 1 : times);
        // Of ornaments one tells the stage of those that may fall.
        rewards.push_back(
            {.bid = ItemConfig::isDecoration(bid) ? Ornaments::find(player, DecorationConfig::getDataByBid(bid)["stage"].toInt()) : bid,
                .num = num});
        if (currency) entryOf(*won.mutable_assets(), currency).set_num(num);
        else entryOf(*won.mutable_gain_list(), rewards.back().bid).set_num(num);
    }
    // Rewards that SpiritStones::drop accepts are removed here, so gainAll does not give them a
    // second time. They were already entered in won and still show in the result.
    std::erase_if(rewards, [&player](const Reward& reward) { return SpiritStones::drop(player, reward.bid, reward.num); });
    RoleRecord::of(player).gainAll(rewards);
    return won;
}

// Who begins at a high level has passed those of the lower ones.
NEW_ROLE {
    constexpr int kBest = 1;
    const auto isBehind = [&role](const Value& row) { return 0 < row["lev"].toInt() && row["lev"].toInt() < role.base().lev(); };
    for (const auto& [id, row] : GetConfig("dungeon").entries())
        if (isBehind(row)) Dungeons::keepGrade(player, row["bid"].toInt(), kBest);
    int floor = 0;
    while (isBehind(DungConfig::getDataByBid(DungConfig::getBox("demon")[floor + 1]["dungBid"].toInt()))) ++floor;
    player.state<msg::KeptDungeons>().set_mystery_floor(floor);
}

// --- Counts

PRACTICE(c11106) {
    msg::s11106 answer;
    for (const int bid : request.bid()) {
        auto* count = answer.add_list();
        count->set_bid(bid);
        // Here times is what is left, shown as no less than zero, whereas c11130 sends the number
        // used.
        count->set_times(std::max(leftOf(player, OfDungeon, bid), 0));
        count->set_buy_times(countOf(player, OfDungeon, bid).buy_times());
    }
    player.send(answer);
}

PRACTICE(c11130) {
    msg::s11130 answer;
    const msg::DungeonCount& count = countOf(player, OfType, request.type());
    answer.set_type(request.type());
    answer.set_times(count.times());
    answer.set_buy_times(count.buy_times());
    for (const int bid : DungConfig::getDungBidsByType(request.type())) {
        auto* pass = answer.add_list();
        pass->set_bid(bid);
        pass->set_star(Dungeons::gradeOf(player, bid));
    }
    player.send(answer);
}

PRACTICE(c11151) {
    // Type 0 buys for a whole dungeon type, with arge as the type; any other value buys for the
    // single dungeon arge.
    const Kind kind = request.type() ? OfDungeon : OfType;
    const Value& offer = DungConfig::getBox("buyCnt")[int{kind}][request.arge()];
    msg::DungeonCount& count = countOf(player, kind, request.arge());
    msg::s11151 answer;
    answer.set_type(request.type());
    answer.set_arge(request.arge());
    if (count.buy_times() >= DungConfig::ofVipBand(offer["vip"], vipOf(player))) return player.refuse("今日可购买的次数已用完", answer);
    // Payment comes after the limit check and before the count is raised, so a refusal on either
    // ground changes neither gold nor count.
    if (!RoleRecord::of(player).pay(kGold, offer["gold"].toInt64())) return player.refuse("元宝不足", answer);
    count.set_buy_times(count.buy_times() + 1);
    player.grant("", answer);
}

PRACTICE(c11138) {
    msg::s11138 answer;
    msg::s11125 results;
    answer.set_dung_bid(request.dung_bid());
    answer.set_boss_num(request.boss_num());
    answer.set_ret_str(sweep(player, request, results));
    // An empty text from sweep means success and becomes code 1; only then do the results follow
    // the answer.
    answer.set_ret_code(answer.ret_str().empty());
    player.send(answer);
    if (answer.ret_code()) player.send(results);
}

// --- Cool-downs, merged runs, and how far the role is among the mystery floors

PRACTICE(c11161) {
    auto& all = player.state<msg::s11161>();
    if (request.type() == 1) {
        auto& one = entryOf(*all.mutable_list(), request.bid());
        // Gold is taken only while the cool-down still runs, and the price is the same however
        // much time remains.
        if (one.timeout() > player.practice().time()) {
            if (RoleRecord::of(player).payGold(GetConfig("misc")["enter_cd_gold"].toInt64())) one.set_timeout(0);
            else player.say("元宝不足");
        }
    }
    // The whole list goes out in every case, also when nothing was asked to change or the gold
    // fell short.
    player.send(all);
}

PRACTICE(c11163) {
    msg::s11163 answer;
    answer.set_floor(player.state<msg::KeptDungeons>().mystery_floor());
    player.send(answer);
}

PRACTICE(c11167) {
    constexpr int kMost = 20;
    const bool isOldEnough = RoleRecord::of(player).base().lev() >=
        GetConfig("misc")[request.dung_type() == DungeonType::marry ? "marry_compose_lev" : "compose_lev"].toInt();
    auto& all = player.state<msg::s11167>();
    // Setting the extras back to 0 is open to any level; only merging needs the level. At most 20
    // extras are kept, which makes 21 runs in one, and useRuns lowers the number later if fewer
    // are left.
    if (request.type() == 1 && (isOldEnough || !request.ext_cnt()))
        entryOf(*all.mutable_list(), request.dung_type()).set_ext_cnt(std::clamp(request.ext_cnt(), 0, kMost));
    player.send(all);
}
