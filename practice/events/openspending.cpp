// What gold brings in the days after an opening or a merge: wheels of fortune, sums of recharges, and group buys.
#include <algorithm>

#include "core/config/GameConfig.h"
#include "core/system/GetConfig.h"
#include "openserver.pb.h"
#include "practice/People.h"
#include "practice/RoleRecord.h"
#include "practice/events/OpenDays.h"
#include "practice/events/Payments.h"
#include "practice/role/Ranks.h"
#include "practice/social/Mails.h"

using namespace GameConfig;
using Player = Practice::Player;

namespace {

constexpr int kGold = 2, kGoldBind = 3;
enum Status { Early, Due, Claimed };

const Value& table() { return GetConfig("open"); }
bool has(const auto& list, int value) { return std::ranges::find(list, value) != list.end(); }

// --- Wheels

constexpr int kRecords = 30, kFormer = 12;
bool isWheel(int event) { return event == openServerID::goldDail || event == openServerID::bindGoldDail; }
// The tables that limit the spins by VIP level, a separate one for each wheel.
const char* capsOf(int wheel) { return wheel == openServerID::goldDail ? "goldTurnVipCnt" : "goldBindTurnVipCnt"; }
int currencyOf(int wheel) { return wheel == openServerID::goldDail ? kGold : kGoldBind; }

msg::WheelRecord recordOf(const std::string& name, int wheel, int64_t val, int rate) {
    msg::WheelRecord record;
    record.set_name(name);
    record.set_val(val);
    record.set_rate(rate);
    record.set_type(wheel == openServerID::goldDail ? 1 : 2);
    return record;
}

msg::WheelRecord winOfSomebody(Player& player, int wheel) {
    const Value& spins = table()["goldTurn"][OpenDays::group(player, wheel)];
    // Picks with equal chance. The bounds of random are inclusive, hence size - 1, and the list
    // must not be empty.
    const auto any = [&player](const Value& list) -> const Value& {
        return list.at(static_cast<size_t>(player.practice().random(0, static_cast<int>(list.size()) - 1)));
    };
    // First one of the spins, then one of its sectors, so the invented win shows a stake and a
    // rate that the table really has.
    const Value& sector = any(any(spins));
    return recordOf(somebody(player.practice().random(1, 400)).name(), wheel, sector["costGold"].toInt64(), sector["rate"].toInt());
}

// By server and wheel.
struct Records {
    std::map<std::string, msg::s13608> all;
};
msg::s13608& recordsOf(Player& player, int wheel) {
    msg::s13608& records = player.practice().state<Records>().all[fmt::format("{}/{}", player.server(), wheel)];
    // Set at each access, because a record made just now by the lookup has no wheel number yet.
    records.set_open_type(wheel);
    while (OpenDays::isOn(player, wheel) && records.list_size() < kFormer) *records.add_list() = winOfSomebody(player, wheel);
    return records;
}

void tellWin(Player& player, int wheel, const msg::WheelRecord& win) {
    auto& records = *recordsOf(player, wheel).mutable_list();
    *records.Add() = win;
    // New wins go to the end, so the oldest are cut from the front: with 31 records, 1 goes.
    if (const int old = records.size() - kRecords; old > 0) records.DeleteSubrange(0, old);
    msg::s13608 news;
    news.set_open_type(wheel);
    // Type 1 marks a single new win, in contrast to the whole list that c13608 sends.
    news.set_type(1);
    *news.add_list() = win;
    for (Player* other : player.practice().players())
        if (other->server() == player.server()) other->send(news);
}

// Each period of a wheel has spins of its own.
msg::KeptWheel& keptOf(Player& player, int wheel) {
    msg::KeptWheel& kept = (*player.state<msg::KeptWheels>().mutable_all())[wheel];
    // Group 0 means that no period is running and leaves the count alone. A new group, such as 3
    // after 2, starts the spins at 0. A win not yet taken stays and can still be paid.
    if (const int group = OpenDays::group(player, wheel); group && group != kept.group()) {
        kept.set_group(group);
        kept.set_cnt(0);
    }
    return kept;
}

// The prize of a spin waits until the pointer stands. It comes at the latest when the player asks again.
void takeWin(Player& player, int wheel) {
    msg::KeptWheel& kept = keptOf(player, wheel);
    // A val of 0 means that no win is waiting, so calling this again does nothing.
    if (!kept.val()) return;
    // The rate is a percentage: 500 staked at 120 gives 600. The division drops fractions.
    RoleRecord::of(player).addAsset(currencyOf(wheel), kept.val() * kept.rate() / 100);
    // Made before val is cleared, since the record still needs the stake.
    const msg::WheelRecord win = recordOf(player.role().name(), wheel, kept.val(), kept.rate());
    kept.set_val(0);
    tellWin(player, wheel, win);
}

std::string spin(Player& player, int wheel, msg::s13607& answer) {
    constexpr int kSectors = 8;
    RoleRecord& role = RoleRecord::of(player);
    // Fetched first, as keptOf() also resets the count for a new period, and the limits below rely
    // on that count.
    msg::KeptWheel& kept = keptOf(player, wheel);
    const Value& spins = table()["goldTurn"][OpenDays::group(player, wheel)];
    if (!OpenDays::isOn(player, wheel)) return "活动已结束";
    // Two limits hold: the one for the VIP level, and the number of spins in the table. The second
    // also keeps the count a valid index for the line below.
    if (kept.cnt() >= table()["misc"][capsOf(wheel)][role.base().vip_lv()].at(1).toInt() || kept.cnt() >= static_cast<int>(spins.size()))
        return "您的转盘次数已用完";
    const Value& sectors = spins.at(static_cast<size_t>(kept.cnt()));
    // The price is taken in kGold for both wheels; the win comes in the wheel's own currency, in
    // takeWin().
    if (!role.pay(kGold, sectors.at(0)["costGold"].toInt64())) return "元宝不足";
    const int sector = player.practice().random(0, kSectors - 1);
    kept.set_cnt(kept.cnt() + 1);
    // Stake and rate are stored here but not paid out. takeWin() does that at the next request for
    // this wheel.
    kept.set_val(sectors.at(0)["costGold"].toInt64());
    kept.set_rate(sectors.at(static_cast<size_t>(sector))["rate"].toInt());
    answer.set_id(sector);
    return "";
}

// --- Sums of recharges: since the opening, and since a merge

constexpr int kSinceOpening = 0, kClaimSinceOpening = 1;  // as the messages name the first one
bool isSum(int event) { return event == kSinceOpening || event == MergeServerID::rechargeReward; }
// The sum since the opening is kept under 0, which is no event, so its dates come from
// totalRecharge.
bool isSumOn(Player& player, int event) { return OpenDays::isOn(player, event == kSinceOpening ? openServerID::totalRecharge : event); }

msg::s12586& sumOf(Player& player, int event) { return (*player.state<msg::KeptSums>().mutable_events())[event]; }

const Value& tierOf(Player& player, int event, int gold) {
    // The merge table has the amount of gold as its key; the opening's tiers are a list and must
    // be searched.
    if (event != kSinceOpening) return GetConfig("mergeServerOpen")["sumCharge"][OpenDays::group(player, event)][gold];
    static const Value none;
    const auto& tiers = table()["sum"][OpenDays::group(player, openServerID::totalRecharge)].items();
    const auto tier = std::ranges::find(tiers, gold, [](const Value& one) { return one["gold"].toInt(); });
    return tier == tiers.end() ? none : *tier;
}

void tellSum(Player& player, int event, int type) {
    // A copy, so that class, type and the reward list don't end up in the stored sum.
    msg::s12586 answer = sumOf(player, event);
    answer.set_class_(event);
    answer.set_type(type);
    // Type 0 is the answer to a page and brings the tiers of a merge, too. After a payment, type 1
    // sends the sum alone.
    if (event != kSinceOpening && !type)
        for (const auto& [gold, tier] : GetConfig("mergeServerOpen")["sumCharge"][OpenDays::group(player, event)].entries())
            answer.add_reward()->set_gold(tier["gold"].toInt());
    player.send(answer);
}

// --- Recharges of each day since the role's creation

int chargeDay(Player& player) { return OpenDays::day(player, openServerID::dailyTotalRecharge); }

msg::s12589 chargeDays(Player& player) {
    auto& kept = player.state<msg::s12589>();
    msg::s12589 state;
    const int64_t created = player.role().reg_time();
    // A role without a creation time gets the present time instead.
    state.set_reg_day(created ? created : player.practice().time());
    int reached = 0;
    for (const Value& row : table()["bigSumChargeDay"].items()) {
        msg::RechargeDay& day = *state.add_list();
        // The entry is copied. Due is worked out anew on each call and set on the copy alone; the
        // stored status changes just when a prize is claimed or mailed.
        day = entryOf(*kept.mutable_list(), row["day"].toInt());
        const bool isReached = day.gold() >= row["gold"].toInt64();
        if (isReached && day.status() != Claimed) day.set_status(Due);
        // Counts the days that reached their gold, claimed or not, and they need not follow one
        // another. With days 1, 2 and 5 reached, the prizes for up to 3 days are listed below.
        reached += isReached;
    }
    for (const Value& prize : table()["bigSumChargeAcc"].items())
        if (prize["day"].toInt() <= reached) state.add_day_list(prize["day"].toInt());
    return state;
}

// The grand prizes come by mail, each once.
void sendGrandPrizes(Player& player) {
    // In the stored message this list holds the prizes already sent; in the one from chargeDays()
    // it holds those reached. The difference is what still has to go out.
    auto& sent = *player.state<msg::s12589>().mutable_day_list();
    const msg::s12589 reached = chargeDays(player);
    for (const int days : reached.day_list()) {
        if (has(sent, days)) continue;
        sent.Add(days);
        for (const Value& prize : table()["bigSumChargeAcc"].items())
            if (prize["day"].toInt() == days)
                Mails::send(player.practice(), player.role().rid(), "累充豪礼",
                    fmt::format("恭喜您累计{}天达成充值目标，特奉上豪礼！", days), OpenDays::rewards(player, prize["reward"]));
    }
}

// Initializing this constant registers the handler at program start. Its value is not used again
// here.
const bool payments = onPayment([](Player& player, const Payment& payment) {
    // Counts for the contest board whether or not one of the sums below is running.
    countForRank(player, RankType::openRecharge, payment.gold);
    for (const int event : {kSinceOpening, MergeServerID::rechargeReward}) {
        if (!isSumOn(player, event)) continue;
        sumOf(player, event).set_gold_acc(sumOf(player, event).gold_acc() + payment.gold);
        tellSum(player, event, 1);
    }
    // 0 means that the daily recharges are not running for this role, and the payment then counts
    // for no day.
    if (const int today = chargeDay(player)) {
        msg::RechargeDay& day = entryOf(*player.state<msg::s12589>().mutable_list(), today);
        day.set_gold(day.gold() + payment.gold);
        // Must follow the new gold above, because the prizes are worked out from the stored days.
        sendGrandPrizes(player);
        player.send(chargeDays(player));
    }
});

// --- Group buys

constexpr int kTypes[] = {
    openServerID::ridAssistance, openServerID::petAssistance, openServerID::jewelAssistance, openServerID::stoneAssistance};
constexpr int kUnlimited = 9999;
// Types count from 1 in the order of kTypes, so moving an entry changes what a client's number
// means. 0 for an unknown type also ends the loop over all types in the timer.
int eventOf(int type) { return type < 1 || type > static_cast<int>(std::size(kTypes)) ? 0 : kTypes[type - 1]; }
const Value& goodsOf(int type, int id) {
    static const Value none;
    const auto& rows = table()["mountPetHelp"][type].items();
    const auto row = std::ranges::find(rows, id, [](const Value& one) { return one["id"].toInt(); });
    return row == rows.end() ? none : *row;
}

int& boughtByPlayers(Player& player, int type, int id) {
    // The count is shared by all players of a server, one for each type and id.
    return (*player.practice().state<msg::KeptCounts>().mutable_times())[fmt::format("group buy {}/{}/{}", player.server(), type, id)];
}

// The server's people buy, too: each kind of goods all the time, the cheap ones more often.
int boughtByAll(Player& player, int type, int id) {
    // Seconds per invented purchase, by id. After two hours, 7200 / 1800 makes 4 for id 1, and
    // 7200 / 450 makes 16 for id 3. Ids above 3 are treated as 3.
    constexpr int kEvery[] = {1800, 900, 450}, kDay = 24 * 3600;
    const int event = eventOf(type);
    // When the event is over, its full length counts instead, so the number stops growing: 3 days
    // give 259200 / 1800 = 144 for id 1.
    const int64_t lasted = OpenDays::isOn(player, event) ? player.practice().time() - OpenDays::begin(player, event)
                                                         : table()["openGroup"][event].at(0).at(1).toInt() * kDay;
    return boughtByPlayers(player, type, id) + static_cast<int>(lasted / kEvery[std::clamp(id, 1, 3) - 1]);
}

msg::s14121& ownBuys(Player& player, int type) { return (*player.state<msg::KeptGroupBuys>().mutable_types())[type]; }

void tellGroupBuy(Player& player, int type) {
    msg::s14121 answer;
    answer.set_gold(ownBuys(player, type).gold());
    for (const Value& row : table()["mountPetHelp"][type].items()) {
        msg::GroupGoods& goods = *answer.add_items();
        goods = entryOf(*ownBuys(player, type).mutable_items(), row["id"].toInt());
        const int limit = row["buy_times"].toInt();
        // Here goods.times() is still the player's own count. It is replaced by everybody's two
        // lines below, so the rest and is_apart must be set before that.
        goods.set_rest_times(limit == kUnlimited ? limit : limit - goods.times());
        goods.set_is_apart(!goods.times());
        goods.set_times(boughtByAll(player, type, goods.id()));
    }
    player.send(answer);
}

// --- What was paid for, but not claimed until its icon went, comes by mail

void mail(Player& player, const std::vector<Reward>& rewards) {
    Mails::send(player.practice(), player.role().rid(), "活动奖励补发", "您在开服活动中的奖励尚未领取，特此补发，请查收！", rewards);
}

void mailSum(Player& player, int event, int gold, const Value& items) {
    msg::s12586& sum = sumOf(player, event);
    // The same list that a claim in c12587 fills, so a tier is either claimed or mailed.
    if (sum.gold_acc() < gold || has(sum.list(), gold)) return;
    sum.add_list(gold);
    mail(player, OpenDays::rewards(player, items));
}
void mailSums(Player& player) {
    // Takes the group straight from the event's row in the table, its third number, as these sums
    // are settled when their event is no longer on.
    const auto groupOf = [](const Value& table, int event) { return table["openGroup"][event].at(0).at(2).toInt(); };
    if (!isSumOn(player, kSinceOpening))
        for (const Value& tier : table()["sum"][groupOf(table(), openServerID::totalRecharge)].items())
            mailSum(player, kSinceOpening, tier["gold"].toInt(), tier["item"]);
    constexpr int kMerge = MergeServerID::rechargeReward;
    // Without gold there is nothing to settle. As the sum is cleared below, the looks that follow
    // end here.
    if (isSumOn(player, kMerge) || !sumOf(player, kMerge).gold_acc()) return;
    const Value& merge = GetConfig("mergeServerOpen");
    for (const auto& [gold, tier] : merge["sumCharge"][groupOf(merge, kMerge)].entries())
        mailSum(player, kMerge, tier["gold"].toInt(), tier["items"]);
    sumOf(player, kMerge).Clear();  // the next merge counts anew
}

void mailDays(Player& player) {
    const msg::s12589 days = chargeDays(player);
    // Goes through a copy made beforehand, so marking the stored entries doesn't disturb the loop.
    for (const msg::RechargeDay& day : days.list())
        if (day.status() == Due) {
            entryOf(*player.state<msg::s12589>().mutable_list(), day.day()).set_status(Claimed);
            // Takes the row by position, so day n has to be the n-th row of the table.
            mail(player, OpenDays::rewards(player, table()["bigSumChargeDay"].at(static_cast<size_t>(day.day()) - 1)["reward"]));
            player.send(chargeDays(player));
        }
}

void mailGroupBuys(Player& player, int type) {
    for (msg::GroupGoods& goods : *ownBuys(player, type).mutable_items())
        for (const Value& prize : goodsOf(type, goods.id())["award"].items()) {
            const int count = prize.at(0).toInt();
            // Three things are needed: an own purchase, a level not yet had, and enough purchases
            // by all. The invented ones count here, too.
            if (!goods.times() || has(goods.got_level(), count) || boughtByAll(player, type, goods.id()) < count) continue;
            goods.add_got_level(count);
            mail(player, {{.bid = prize.at(1).toInt(), .bind = 1, .num = prize.at(3).toInt64()}});
        }
}

}  // namespace

PRACTICE_AFTER(c10200) {
    constexpr double kLooks = 2;
    player.every(kLooks, [&player] {
        mailSums(player);
        // The days are settled once chargeDay() is 0; until then the player can still claim them.
        if (!chargeDay(player)) mailDays(player);
        for (int type = 1; eventOf(type); ++type)
            if (!OpenDays::isOn(player, eventOf(type))) mailGroupBuys(player, type);
    });
}

PRACTICE(c13607) {
    enum Type { Ask, Turn, Claim };
    if (!isWheel(request.open_type())) return;
    msg::s13607 answer;
    answer.set_type(request.type());
    answer.set_open_type(request.open_type());
    // A waiting win must be paid before the next spin, which would overwrite its stake and rate.
    takeWin(player, request.open_type());
    if (request.type() == Turn)
        if (const std::string why = spin(player, request.open_type(), answer); !why.empty()) return player.say(why);
    // Read after the spin, so the answer already counts it.
    answer.set_cnt(keptOf(player, request.open_type()).cnt());
    player.send(answer);
}

PRACTICE(c13608) {
    constexpr double kNextWin = 9;
    const int wheel = request.open_type();
    if (!isWheel(wheel)) return;
    // A copy, because the stored list must stay in order of age: tellWin() cuts the oldest from
    // its front.
    msg::s13608 answer = recordsOf(player, wheel);
    std::ranges::reverse(*answer.mutable_list());  // the newest first
    player.send(answer);
    // Runs once for each request, not again and again. The wheel is copied into the lambda, since
    // the timer fires after this handler has returned.
    player.after(kNextWin, [&player, wheel] {  // while somebody looks on, the others win, too
        if (OpenDays::isOn(player, wheel)) tellWin(player, wheel, winOfSomebody(player, wheel));
    });
}

PRACTICE_AFTER(c12586) {
    if (isSum(request.class_())) tellSum(player, request.class_(), 0);
}

PRACTICE_AFTER(c12587) {
    // The message says 1 for the sum since the opening, which is kept under 0. A type of 0 would
    // name the same sum and is turned away below.
    const int event = request.type() == kClaimSinceOpening ? kSinceOpening : request.type();
    if (!isSum(event) || !request.type()) return;
    auto& sum = sumOf(player, event);
    const Value& tier = tierOf(player, event, request.gold());
    msg::s12587 answer;
    answer.set_gold(request.gold());
    answer.set_type(request.type());
    // An unknown amount gives an empty tier and is refused. Without that test, any number below
    // the sum would pass.
    if (!isSumOn(player, event) || !tier || sum.gold_acc() < request.gold() || has(sum.list(), request.gold()))
        return player.refuse("尚不可领取", answer);
    sum.add_list(request.gold());
    // The two tables name their column of prizes differently.
    RoleRecord::of(player).gainAll(OpenDays::rewards(player, tier[event == kSinceOpening ? "item" : "items"]));
    player.grant("", answer);
}

PRACTICE(c12589) {
    if (request.type()) {
        const msg::s12589 state = chargeDays(player);
        const auto day = std::ranges::find(state.list(), request.day(), &msg::RechargeDay::day);
        if (day == state.list().end() || day->status() != Due) return player.say("尚不能领取该奖励");
        // The state above is a copy, so the mark has to go to the stored entry.
        entryOf(*player.state<msg::s12589>().mutable_list(), request.day()).set_status(Claimed);
        RoleRecord::of(player).gainAll(
            OpenDays::rewards(player, table()["bigSumChargeDay"].at(static_cast<size_t>(request.day()) - 1)["reward"]));
    }
    player.send(chargeDays(player));
}

PRACTICE(c14121) {
    if (eventOf(request.type()) && OpenDays::isOn(player, eventOf(request.type()))) tellGroupBuy(player, request.type());
}

PRACTICE(c14123) {
    const Value& row = goodsOf(request.type(), request.id());
    if (!row || !OpenDays::isOn(player, eventOf(request.type()))) return player.refuse<msg::s14123>("活动已结束");
    RoleRecord& role = RoleRecord::of(player);
    msg::s14121& own = ownBuys(player, request.type());
    msg::GroupGoods& goods = entryOf(*own.mutable_items(), request.id());
    const int limit = row["buy_times"].toInt(), currency = row["gold_bind"].toInt() ? kGoldBind : kGold;
    // The order matters: the limit is checked first, because pay() in the next branch takes the
    // price.
    const char* why = limit != kUnlimited && goods.times() >= limit ? "购买次数已用完"
        : !role.pay(currency, row["price"].toInt64())               ? "元宝不足"
                                                                    : nullptr;
    if (why) return player.refuse<msg::s14123>(why);
    goods.set_times(goods.times() + 1);
    // Adds up what was spent in kGold on this type; purchases with kGoldBind are left out.
    if (currency == kGold) own.set_gold(own.gold() + row["price"].toInt64());
    // Counts for the whole server and so brings the group levels nearer for the others as well.
    ++boughtByPlayers(player, request.type(), request.id());
    role.gainAll({{.bid = row["item_bid"].toInt(), .bind = row["bind"].toInt(), .num = 1}});
    player.grant<msg::s14123>();
    tellGroupBuy(player, request.type());
}

PRACTICE(c14122) {
    msg::GroupGoods& goods = entryOf(*ownBuys(player, request.type()).mutable_items(), request.id());
    msg::s14122 answer;
    answer.set_id(request.id());
    answer.set_level(request.level());
    for (const Value& prize : goodsOf(request.type(), request.id())["award"].items()) {
        // A level is the number of purchases that it asks for. The second test skips one that was
        // already had, whether claimed or mailed.
        if (prize.at(0).toInt() != request.level() || has(goods.got_level(), request.level())) continue;
        if (!goods.times()) player.say("购买该礼包后方可领取团购奖励");
        else if (boughtByAll(player, request.type(), request.id()) >= request.level()) {
            goods.add_got_level(request.level());
            RoleRecord::of(player).gainAll({{.bid = prize.at(1).toInt(), .bind = 1, .num = prize.at(3).toInt64()}});
            // Set just when the prize is given. In other cases the answer goes out with code 0.
            answer.set_code(1);
        }
    }
    player.send(answer);
}
