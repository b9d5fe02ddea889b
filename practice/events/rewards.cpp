// Rewards for recharging, spending and taking part: the first and the daily recharge, and the activities of the hub. What a role has
// claimed counts for the day, as the activities do.
#include "activity.pb.h"
#include "core/config/GameConfig.h"
#include "core/system/GetConfig.h"
#include "practice/People.h"
#include "practice/RoleRecord.h"
#include "practice/events/Activities.h"
#include "practice/events/Daily.h"
#include "practice/events/OpenDays.h"
#include "practice/events/Payments.h"
#include "practice/events/Points.h"
#include "practice/role/Ranks.h"
#include "rechargeact.pb.h"

using namespace GameConfig;
using namespace GameConfig::ActivityIconId;
using Player = Practice::Player;

namespace {

// The first is the asset id given to pay and addAsset. The second marks a message the server sends
// unasked; such a push leaves out the reward rows, which travel only in the answer to a request.
constexpr int kGold = 2, kPush = 1;

bool has(const auto& list, int64_t value) { return std::ranges::find(list, value) != list.end(); }
// Notes it in the list of what was claimed; false: it was there already.
bool take(auto& list, int value) { return !has(list, value) && (list.Add(value), true); }

// The key getter comes as a pointer to member, so one search serves gold, point and times rows
// alike. The result points into the rows given, so these must outlive it; the callers pass static
// tables. It is null when no row has the key.
const auto* rowOf(const auto& rows, int key, auto keyOf) {
    const auto found = std::ranges::find_if(rows, [&](const auto& row) { return (row.*keyOf)() == key; });
    return found == rows.end() ? nullptr : &*found;
}

// --- First and daily recharge

void tellFirst(Player& player, int type) {
    // The message sent is the kept state itself, so the type stays in it until the next call sets
    // another; the status beside it is what decides about claims.
    auto& first = player.state<msg::s12509>();
    first.set_type(type);
    player.send(first);
}

// Finds the first row for the role's career whose level range, both ends included, holds its
// level; with a key, that column must equal the value too. When nothing fits, an empty value comes
// back, so callers test the row before they use it.
const Value& forRole(Player& player, const Value& rows, const char* key = nullptr, int value = 0) {
    const msg::s10201& base = RoleRecord::of(player).base();
    for (const Value& row : rows.items())
        if (row["career"].toInt() == base.career() && row["lvMin"].toInt() <= base.lev() && base.lev() <= row["lvMax"].toInt() &&
            (!key || row[key].toInt() == value))
            return row;
    // Static, because the function returns a reference and a local would be gone by then.
    static const Value none;
    return none;
}

// Joins two records: the gold paid and the sums claimed today, and the number of days with a
// recharge and the days claimed, which outlast the day. It works on a copy, so the fields filled
// in here do not get into the day's record.
msg::s12518 dailyRecharge(Player& player) {
    const auto& days = player.state<msg::KeptRechargeDays>();
    msg::s12518 all = player.today<msg::s12518>();
    all.set_is_open(1);
    all.set_group(1);
    all.set_day(days.num());
    *all.mutable_day_list() = days.taken();
    return all;
}

// --- Sums of gold

const msg::s12586& rechargeRewards() {
    // The text is parsed on the first call only, and later calls share the result. The gold of a
    // row is also its key: a claim names it, and the list of claims stores it, so two rows must
    // not have the same gold.
    static const auto all = given<msg::s12586>(R"(s12586 { class: 101
        reward { gold: 60 items { bid: 35008 num: 5 bind: 1 } items { bid: 22625 num: 3 bind: 1 } items { bid: 21100 num: 2 bind: 1 } }
        reward { gold: 300 items { bid: 35008 num: 10 bind: 1 } items { bid: 22617 num: 2 bind: 1 } items { bid: 23121 num: 5 bind: 1 } }
        reward { gold: 980 items { bid: 35005 num: 3 bind: 1 } items { bid: 22618 num: 2 bind: 1 } items { bid: 21100 num: 10 bind: 1 } }
        reward { gold: 1980 items { bid: 35007 num: 2 bind: 1 } items { bid: 22619 num: 1 bind: 1 } items { bid: 23122 num: 10 bind: 1 } }
        reward { gold: 6480 items { bid: 35009 num: 1 bind: 1 } items { bid: 22619 num: 5 bind: 1 } items { bid: 35026 num: 1 bind: 1 } } })");
    return all;
}

const msg::s12588& spendingRewards() {
    static const auto all = given<msg::s12588>(R"(s12588 { act_type: 102
        reward { gold: 100 items { bid: 22625 num: 5 bind: 1 } items { bid: 23121 num: 2 bind: 1 } }
        reward { gold: 500 items { bid: 35005 num: 1 bind: 1 } items { bid: 21100 num: 5 bind: 1 } }
        reward { gold: 2000 items { bid: 35007 num: 1 bind: 1 } items { bid: 22618 num: 1 bind: 1 } }
        reward { gold: 5000 items { bid: 35009 num: 1 bind: 1 } items { bid: 22619 num: 2 bind: 1 } } })");
    return all;
}

const msg::s12585& singleRewards() {
    // These rows must stay in rising order of gold, since the payment handler goes through them to
    // the end and keeps the last one that fits.
    static const auto all = given<msg::s12585>(R"(s12585 { class: 103
        reward { gold: 300 items { bid: 35005 num: 1 bind: 1 } items { bid: 22625 num: 5 bind: 1 } }
        reward { gold: 980 items { bid: 35007 num: 1 bind: 1 } items { bid: 21100 num: 10 bind: 1 } }
        reward { gold: 3280 items { bid: 35009 num: 1 bind: 1 } items { bid: 22619 num: 3 bind: 1 } } })");
    return all;
}

void tellRecharges(Player& player, int type) {
    // A copy of the day's record, which holds the sum and the claims. The reward table is added to
    // the copy only, so it is not stored with every role.
    auto sum = player.today<msg::s12586>();
    sum.set_class_(dailyRechargeTotal);
    sum.set_type(type);
    if (type != kPush) *sum.mutable_reward() = rechargeRewards().reward();
    player.send(sum);
}
void tellSingles(Player& player, int type) {
    // The day's record holds, for each row reached, how often it was earned and how often claimed;
    // both go out with the copy.
    auto singles = player.today<msg::s12585>();
    singles.set_class_(dailyRechargeOnce);
    singles.set_type(type);
    if (type != kPush) *singles.mutable_reward() = singleRewards().reward();
    player.send(singles);
}
void tellSpending(Player& player, int type) {
    auto sum = player.today<msg::s12588>();
    sum.set_act_type(dailyConsumeTotal);
    sum.set_push_type(type);
    // The gold spent is not kept in this message but read from the daily ranking count, the same
    // number claimSum checks.
    sum.set_gold(doneForRank(player, RankType::dailyConsume));
    if (type != kPush) *sum.mutable_reward() = spendingRewards().reward();
    player.send(sum);
}

// Whether it may be claimed; notes that it was.
bool claimSum(Player& player, int activity, int gold) {
    if (activity == dailyRechargeTotal) {
        auto& sum = player.today<msg::s12586>();
        // The order matters: take notes the claim, so it may run only once the sum is known to be
        // enough. With 350 paid, the row of 300 passes once and is refused the second time, and
        // 980 is refused without being noted.
        return sum.gold_acc() >= gold && take(*sum.mutable_list(), gold);
    }
    if (activity == dailyConsumeTotal)
        return doneForRank(player, RankType::dailyConsume) >= gold && take(*player.today<msg::s12588>().mutable_got_rewards(), gold);
    // What is left is the single payment, where a row may be claimed as often as it was earned.
    // With a count of 2 and 1 claim made, one more passes; a row never earned has 0 of 0 and is
    // refused. Callers must have ruled out other activities, as nothing here does.
    auto& times = entryOf(*player.today<msg::s12585>().mutable_list(), gold);
    return times.times() < times.count() && (times.set_times(times.times() + 1), true);
}

// --- Points for what the role does

const msg::s13675& happyRewards() {
    static const auto all = given<msg::s13675>(
        R"(s13675 { type: 111 reward { point: 60 items { bid: 22625 num: 5 bind: 1 } } reward { point: 120 items { bid: 35008 num: 5 bind: 1 } }
        reward { point: 200 items { bid: 35005 num: 2 bind: 1 } } reward { point: 300 items { bid: 35007 num: 1 bind: 1 } } })");
    return all;
}

void earnHappy(Player& player, Aim aim) {
    // The aims count from 1 and the rows of the table from 0.
    const Value& row = GetConfig("daily")["scoreDest"].at(static_cast<size_t>(aim) - 1);
    auto& state = player.today<msg::s13675>();
    auto& goal = entryOf(*state.mutable_dest_list(), static_cast<int>(aim));
    // Beyond maxProc a deed brings no more points. This cap is what lets callers report the same
    // aim again and again, as the payment handler does.
    if (!isRunning(player.practice(), allHappy) || goal.proc() >= row["maxProc"].toInt()) return;
    goal.set_proc(goal.proc() + 1);
    state.set_point(state.point() + row["point"].toInt());
    // Only the aim that moved goes out, with the new total; the whole list is sent on request.
    msg::s13676 news;
    news.set_type(allHappy);
    news.set_point(state.point());
    *news.add_dest_list() = goal;
    player.send(news);
}

}  // namespace

// Counts one deed for both point activities. The payment handler calls the two separately, because
// there a recharge counts once a day for the one and on each payment for the other.
void earnPoints(Player& player, Aim aim) {
    Carnival::earn(player, aim);
    earnHappy(player, aim);
}

namespace {

// --- The tree, the treasure and the riddles

const msg::s13655& tree() {
    // Two different counts are measured here: the times of a reward refer to the waterings of
    // everybody together, while private_cnt is how many the role must have done itself today
    // before it may claim.
    static const auto all = given<msg::s13655>(R"(s13655 { up_item { bid: 35008 num: 1 } up_gold: 10 private_cnt: 3
        tree_show { times: 0 pic: 1 } tree_show { times: 60 pic: 2 } tree_show { times: 150 pic: 3 }
        reward { times: 30 items { bid: 22625 num: 5 bind: 1 } } reward { times: 60 items { bid: 35005 num: 1 bind: 1 } items { bid: 21100 num: 5 bind: 1 } }
        reward { times: 100 items { bid: 22618 num: 1 bind: 1 } } reward { times: 150 items { bid: 35007 num: 1 bind: 1 } } reward { times: 200 items { bid: 35009 num: 1 bind: 1 } } })");
    return all;
}

// The points are not stored but worked out from today's spending less the cost of today's draws.
// With 350 gold spent and 2 draws made, 350 - 2 * 100 leaves 150, enough for one more draw.
msg::s13671 treasure(Player& player) {
    static const auto all = given<msg::s13671>(
        R"(s13671 { point_cost: 100 items { bid: 35009 num: 1 } items { bid: 22625 num: 5 } items { bid: 21100 num: 5 } items { bid: 35005 num: 1 }
        items { bid: 22617 num: 2 } items { bid: 23121 num: 5 } items { bid: 35007 num: 1 } items { bid: 22618 num: 1 } items { bid: 23122 num: 5 } items { bid: 35008 num: 10 }
        items { bid: 22619 num: 1 } items { bid: 23120 num: 5 } })");
    msg::s13671 answer = all;
    answer.set_point_curr(
        static_cast<int>(doneForRank(player, RankType::dailyConsume)) - all.point_cost() * player.timesToday("luckyTreasure"));
    return answer;
}

// A riddle every half minute, the same for all.
constexpr const char* kAnswers[] = {"雨", "桌子", "西瓜", "告", "花生", "日", "青蛙", "孙悟空"};
// The number of riddles follows from the list of answers, so adding an answer lengthens the cycle;
// with 8 answers it comes round after 240 seconds.
constexpr int kRiddles = std::size(kAnswers), kRiddleTime = 30;

// Works out the current riddle from the clock alone, so nothing is stored and all players get the
// same one. While the activity is not running, the message stays empty, and callers take a
// ques_bid of 0 as no riddle.
msg::s13636 riddle(Practice& practice) {
    msg::s13636 now;
    if (!isRunning(practice, dailyLanternRiddle)) return now;
    // At time 95, 95 / 30 gives 3, so riddle 4 is on, and it ends at (3 + 1) * 30 = 120. The
    // numbers start from 1 to leave 0 for none.
    const int number = static_cast<int>(practice.time() / kRiddleTime % kRiddles) + 1;
    now.set_ques_bid(number);
    now.set_ques_seq(number);
    now.set_ques_num(kRiddles);
    now.set_ques_end_ts((practice.time() / kRiddleTime + 1) * kRiddleTime);
    return now;
}

msg::s13637 guesses(Player& player) {
    msg::s13637 own = player.today<msg::s13637>();
    // Turns the kept end time into a yes or no for the current riddle. The next riddle has another
    // end, so the mark lapses by itself. The second test is needed when no riddle is on: then both
    // ends may be 0 and would count as equal.
    own.set_is_right(own.is_right() == riddle(player.practice()).ques_end_ts() && own.is_right());  // what it keeps is when that riddle ended
    return own;
}

// --- What happens while the player looks on

void watch(Player& player) {
    // What this player was last told, so that a message goes out only on a change. It is held by a
    // shared pointer because the repeated function has to alter it between its runs.
    struct Told {
        int64_t spent, riddle;
    };
    // Spending starts from its present value, so nothing is pushed for gold spent earlier. The
    // riddle starts from 0, so one that is already on is sent at the first look.
    auto told = std::make_shared<Told>(Told{doneForRank(player, RankType::dailyConsume), 0});
    // The function keeps a reference to the player, so the timer must not outlive the player.
    player.every(1, [&player, told] {
        Practice& practice = player.practice();
        // The exchange stores the new value and yields the old one, so comparing and remembering
        // are one step. The treasure is told as well, since its points come from the same
        // spending.
        if (const int64_t spent = doneForRank(player, RankType::dailyConsume); std::exchange(told->spent, spent) != spent) {
            tellSpending(player, kPush);
            if (isRunning(practice, luckyTreasure)) player.send(treasure(player));
        }
        const auto now = riddle(practice);
        // The end time serves as the mark of a riddle. When the activity stops it falls to 0,
        // which sends one empty riddle.
        if (std::exchange(told->riddle, now.ques_end_ts()) != now.ques_end_ts()) player.send(now);
        constexpr int kOthersWater = 5;
        // Waterings by others are played here: the shared count grows by one when the clock is at
        // a multiple of 5. The answer to a player's own watering carries no total, so that too
        // becomes visible with this message.
        if (auto& all = practice.state<msg::s13657>(); isRunning(practice, dailyTree) && practice.time() % kOthersWater == 0) {
            all.set_times(all.times() + 1);
            player.send(all);
        }
    });
}

// The constant exists only so that the handler is registered when the program starts. Within it,
// one payment feeds the first recharge, the recharge days, the points, the day's sum, the single
// payments and the ranking.
const bool payments = onPayment([](Player& player, const Payment& payment) {
    // The status goes from 0 to 1 with the first payment ever and to 2 when the gift is claimed,
    // so later payments leave it alone.
    if (auto& first = player.state<msg::s12509>(); !first.status()) {
        first.set_status(1);
        tellFirst(player, 2);
    }
    auto& days = player.state<msg::KeptRechargeDays>();
    auto& day = player.today<msg::s12518>();
    // A sum of 0 means nothing was paid yet today. This has to be asked before the payment is
    // added below, or the day would not be counted.
    if (!day.sum()) {
        days.set_num(days.num() + 1);
        Carnival::earn(player, Aim::Recharge);  // on each day once
    }
    earnHappy(player, Aim::Recharge);
    day.set_sum(day.sum() + payment.gold);
    // Once a sum is reached, each further payment of the day reports its aim again; the cap in
    // earnHappy decides whether that still brings points.
    for (const auto& [aim, gold] : kSumsPaid)
        if (day.sum() >= gold) earnHappy(player, aim);
    msg::s12519 news;
    news.set_sum(day.sum());
    news.set_day(days.num());
    player.send(news);

    // The same gold is added up a second time in the record of the total recharge, because
    // claimSum checks that one and not the sum above.
    auto& sum = player.today<msg::s12586>();
    sum.set_gold_acc(sum.gold_acc() + payment.gold);
    tellRecharges(player, kPush);
    int reached = 0;  // the best row
    // A single payment counts for one row only. Paying 1000 fits both 300 and 980 and is noted
    // under 980 alone; paying 200 fits none and leaves 0.
    for (const msg::GoldReward& row : singleRewards().reward())
        if (row.gold() <= payment.gold) reached = row.gold();
    if (reached) {
        constexpr int kMost = 3;
        auto& times = entryOf(*player.today<msg::s12585>().mutable_list(), reached);
        // A row can be earned three times a day at most; a fourth payment of that size leaves the
        // count at 3.
        times.set_count(std::min(times.count() + 1, kMost));
        tellSingles(player, kPush);
    }
    countForRank(player, RankType::dailyRecharge, payment.gold);
});

}  // namespace

PRACTICE_AFTER(c10200) { watch(player); }

// --- First and daily recharge

PRACTICE(c12509) {
    auto& first = player.state<msg::s12509>();
    // Type 0 only asks for the state; anything else is a claim. A claim passes only in status 1,
    // so before a payment and after the claim it ends without an answer.
    if (request.type() == 0) return tellFirst(player, 0);
    if (first.status() != 1) return;
    RoleRecord& role = RoleRecord::of(player);
    std::vector<msg::BagItem> items;
    for (const Value& row : GetConfig("shopExt")["firstReward"].at(static_cast<size_t>(role.base().career()) - 1).at(2).items()) {
        // The reference is good only until the next emplace_back, which may move the items, so it
        // is used up within this turn. Star and ids are set on the item itself, which is why the
        // gift goes through gain with finished items.
        msg::BagItem& item = items.emplace_back(itemOf(row.at(0).toInt(), row.at(1).toInt(), true));
        item.set_chuanqi_star(row.at(3).toInt());
        for (const Value& id : row.at(4).items()) item.add_chuanqi_ids(id.toInt());
    }
    role.gain(items, BagCode::Bag, false);
    first.set_status(2);
    tellFirst(player, 1);
}

PRACTICE(c12518) { player.send(dailyRecharge(player)); }

PRACTICE(c12515) {
    const msg::s12518 now = dailyRecharge(player);
    const Value& table = GetConfig("shopExt");
    // Type 1 claims by the number of recharge days, anything else by the gold paid today. The rows
    // for days lie in one list and are told apart by their num; those for sums are already grouped
    // by the sum.
    const bool isDay = request.type() == 1;
    const Value& row = isDay ? forRole(player, table["dailyChargeDay"][1], "num", request.val())
                             : forRole(player, table["dailyCharge"][1][request.val()]);
    const bool isReached = row && (isDay ? now.day() : now.sum()) >= request.val();
    msg::s12515 answer;
    answer.set_type(request.type());
    answer.set_val(request.val());
    // Only a reached row gets as far as take. Days claimed go into the lasting record and can be
    // had once, while sums claimed go into the day's record and can be had again tomorrow.
    answer.set_code(isReached &&
        take(isDay ? *player.state<msg::KeptRechargeDays>().mutable_taken() : *player.today<msg::s12518>().mutable_sum_list(),
            request.val()));
    if (answer.code()) RoleRecord::of(player).gainAll(Reward::list(row["item"]));
    player.send(answer);
}

// --- Sums

PRACTICE(c12585) { tellSingles(player, 0); }
PRACTICE(c12586) {
    if (request.class_() == dailyRechargeTotal) tellRecharges(player, 0);
}
PRACTICE(c12588) { tellSpending(player, 0); }

PRACTICE(c12587) {
    // This check is needed because both the choice of table and claimSum treat an unknown type as
    // the single payment.
    if (request.type() != dailyRechargeTotal && request.type() != dailyConsumeTotal && request.type() != dailyRechargeOnce) return;
    const auto& rewards = request.type() == dailyRechargeTotal ? rechargeRewards().reward()
        : request.type() == dailyConsumeTotal                  ? spendingRewards().reward()
                                                               : singleRewards().reward();
    // Stays null while the activity is not running or when no row has this gold. The claim below
    // then stops before claimSum, so nothing is noted for it.
    const msg::GoldReward* row = isRunning(player.practice(), request.type()) ? rowOf(rewards, request.gold(), &msg::GoldReward::gold)
                                                                              : nullptr;
    msg::s12587 answer;
    answer.set_gold(request.gold());
    answer.set_type(request.type());
    if (!row || !claimSum(player, request.type(), request.gold())) return player.refuse("尚不可领取", answer);
    RoleRecord::of(player).gainAll(Reward::list(row->items()));
    player.grant("", answer);
}

// --- Points

PRACTICE(c13675) {
    if (request.activity_type() != allHappy) return;
    auto state = player.today<msg::s13675>();
    state.set_type(allHappy);
    *state.mutable_reward() = happyRewards().reward();
    // Adds the aims without progress, so the client gets the full list. This happens in the copy
    // and leaves the day's record as it was.
    for (int aim = 1; aim <= kAims; ++aim) entryOf(*state.mutable_dest_list(), aim);
    player.send(state);
}

PRACTICE(c13677) {
    if (request.activity_type() != allHappy || !isRunning(player.practice(), allHappy)) return;
    auto& state = player.today<msg::s13675>();
    const auto* row = rowOf(happyRewards().reward(), request.point(), &msg::PointReward::point);
    // The claim is noted last, after both other tests. Points are not used up: with 130 points the
    // rows of 60 and 120 can both be claimed, and 200 is refused.
    if (!row || state.point() < request.point() || !take(*state.mutable_take_list(), request.point())) return;
    RoleRecord::of(player).gainAll(Reward::list(row->items()));
    msg::s13677 answer;
    answer.set_activity_type(allHappy);
    answer.set_point(request.point());
    player.send(answer);
}

// --- The tree

PRACTICE(c13655) {
    // A copy of the table, completed with the total of everybody and the role's own count and
    // claims of today.
    auto state = tree();
    const auto& own = player.today<msg::s13655>();
    state.set_curr_times(player.practice().state<msg::s13657>().times());
    state.set_single_cnt(own.single_cnt());
    *state.mutable_take_list() = own.take_list();
    player.send(state);
}

PRACTICE(c13656) {
    if (!isRunning(player.practice(), dailyTree)) return;
    enum Step { ByItem, ByGold, Claim };
    RoleRecord& role = RoleRecord::of(player);
    auto& own = player.today<msg::s13655>();
    auto& all = player.practice().state<msg::s13657>();
    if (request.type() == Claim) {
        const auto* row = rowOf(tree().reward(), request.arg(), &msg::TimesReward::times);
        // Needs a known row, enough waterings by everybody and three by the role itself. A role
        // that watered twice gets nothing even at a total of 200, and no claim is noted.
        if (!row || all.times() < request.arg() || own.single_cnt() < tree().private_cnt() || !take(*own.mutable_take_list(), request.arg()))
            return;
        role.gainAll(Reward::list(row->items()));
    } else {
        // Any type other than item or claim pays with gold. The price is taken first, and if that
        // fails, neither count moves and no answer is sent.
        if (!(request.type() == ByItem ? role.takeItem(tree().up_item().bid(), tree().up_item().num()) : role.pay(kGold, tree().up_gold())))
            return;
        own.set_single_cnt(own.single_cnt() + 1);
        all.set_times(all.times() + 1);
    }
    msg::s13656 answer;
    answer.set_type(request.type());
    answer.set_arg(request.arg());
    player.send(answer);
}

// --- The treasure, the limited shop, rewards by rank

PRACTICE(c13671) { player.send(treasure(player)); }

PRACTICE(c13672) {
    msg::s13671 state = treasure(player);
    msg::s13672 answer;
    if (isRunning(player.practice(), luckyTreasure) && state.point_curr() >= state.point_cost()) {
        // This refers into the state, which is replaced further down, so the item must be handed
        // over and its id copied before that.
        const msg::RewardItem& won = state.items(player.practice().random(0, state.items_size() - 1));
        // Raising the count is the payment for the draw: treasure then works out 100 points less.
        // With too few points the answer keeps code 0 and shows the points unchanged.
        ++player.timesToday("luckyTreasure");
        RoleRecord::of(player).gain({itemOf(Reward::of(won))}, BagCode::Bag, false);
        answer.set_code(1);
        answer.set_item_bid(won.bid());
        state = treasure(player);
    }
    answer.set_point_curr(state.point_curr());
    player.send(answer);
}

static const msg::s13682& limitedGoods() {
    // The price is also the key under which purchases are counted, so no two goods may cost the
    // same.
    static const auto all = given<msg::s13682>(R"(s13682 { activity_type: 113
        datas { gold: 60 max_cnt: 5 items { bid: 22625 num: 10 bind: 1 } items { bid: 23121 num: 5 bind: 1 } } datas { gold: 188 max_cnt: 3 items { bid: 35005 num: 2 bind: 1 } items { bid: 35008 num: 10 bind: 1 } }
        datas { gold: 388 max_cnt: 2 items { bid: 22618 num: 3 bind: 1 } items { bid: 21100 num: 15 bind: 1 } items { bid: 23122 num: 10 bind: 1 } } datas { gold: 888 max_cnt: 1 items { bid: 35009 num: 1 bind: 1 } items { bid: 22619 num: 3 bind: 1 } } })");
    return all;
}

PRACTICE(c13682) {
    auto state = limitedGoods();
    *state.mutable_list() = player.today<msg::s13682>().list();
    for (const msg::LimitedGoods& goods : limitedGoods().datas())
        entryOf(*state.mutable_list(), goods.gold());  // also what was not bought today
    player.send(state);
}

PRACTICE(c13683) {
    const auto* goods = rowOf(limitedGoods().datas(), request.gold(), &msg::LimitedGoods::gold);
    if (!goods || !isRunning(player.practice(), shopLimit)) return;
    auto& bought = entryOf(*player.today<msg::s13682>().mutable_list(), request.gold());
    // The limit is tested before paying, so a request for sold-out goods costs nothing. The goods
    // for 888 can be bought once a day, those for 60 five times.
    if (bought.buy_cnt() >= goods->max_cnt() || !RoleRecord::of(player).pay(kGold, goods->gold())) return;
    bought.set_buy_cnt(bought.buy_cnt() + 1);
    RoleRecord::of(player).gainAll(Reward::list(goods->items()));
    msg::s13683 answer;
    answer.set_activity_type(shopLimit);
    answer.set_gold(request.gold());
    answer.set_buy_cnt(bought.buy_cnt());
    player.send(answer);
}

// Returned by value, since the handler writes the activity's id into it; the rewards are the same
// whatever id was asked for.
msg::s13690 rewardsOfDay() {
    return given<msg::s13690>(
        R"(s13690 { confs { index: 1 items { bid: 35009 num: 5 bind: 1 } } confs { index: 2 items { bid: 35009 num: 3 bind: 1 } } confs { index: 3 items { bid: 35009 num: 2 bind: 1 } }
        confs { index: 4 items { bid: 35007 num: 3 bind: 1 } } confs { index: 5 items { bid: 35007 num: 2 bind: 1 } } confs { index: 6 items { bid: 35005 num: 5 bind: 1 } } })");
}

PRACTICE(c13690) {
    msg::s13690 rewards = rewardsOfDay();
    rewards.set_activity_id(request.activity_id());
    player.send(rewards);
}

// --- Red packets, each from somebody else

static msg::s13625 redPacks(Player& player) {
    // The packs are made anew on each call; of all this only the opened numbers are stored, for
    // the day.
    constexpr int kPacks = 8, kEmptyAfter = 150;
    msg::s13625 all;
    for (int number = 1; number <= kPacks; ++number) {
        const msg::SceneRole giver = somebody(400 + number);
        msg::RedPack& pack = *all.add_red_list();
        pack.set_red_id(number);
        pack.set_red_bid(number % 3 + 1);
        pack.set_name(giver.name());
        pack.set_career(giver.career());
        pack.set_rid(giver.rid());
        pack.set_srv_id(giver.srv_id());
        // These values go to the client and are compared as bare numbers elsewhere: 0 in
        // tellRedPacks and 2 when a pack is claimed. Keep them in step.
        enum { Full, Opened, Empty };
        const int64_t age = player.practice().time() - beginOf(player.practice(), dailyRedPack);
        const bool isOpened = has(player.today<msg::KeptRedPacks>().opened(), number);
        // Pack 1 is empty 150 seconds after the beginning and pack 8 after 1200. Having opened a
        // pack comes first, so it does not turn empty later.
        pack.set_status(isOpened ? Opened : age >= kEmptyAfter * number ? Empty : Full);  // others take them, too
    }
    return all;
}

static void tellRedPacks(Player& player) {
    const msg::s13625 all = redPacks(player);
    // The code is 1 as long as at least one pack is still full for this player, and 0 otherwise.
    player.send(std::ranges::count(all.red_list(), 0, &msg::RedPack::status) ? "s13627 { code: 1 }" : "s13627 {}");
}

PRACTICE(c13625) { player.send(redPacks(player)); }
PRACTICE(c13627) { tellRedPacks(player); }

PRACTICE(c13626) {
    if (!isRunning(player.practice(), dailyRedPack)) return player.refuse<msg::s13626>("活动未开启");
    const msg::s13625 all = redPacks(player);
    const auto pack = std::ranges::find(all.red_list(), request.red_id(), &msg::RedPack::red_id);
    if (pack != all.red_list().end() && pack->status() == 2) return player.refuse<msg::s13626>("手慢了，红包已被领完");
    // Empty packs are dealt with above, so take fails here only for a pack opened before. An
    // unknown number gets the same refusal, and the first test keeps it from being noted.
    if (pack == all.red_list().end() || !take(*player.today<msg::KeptRedPacks>().mutable_opened(), static_cast<int>(request.red_id())))
        return player.refuse<msg::s13626>("红包已经领过了");
    msg::s13626 answer;
    answer.set_red_id(request.red_id());
    *answer.mutable_pack() = *pack;
    // Draws one share, lists it under the name and adds it to the total, so gold_all is the sum of
    // the shares listed.
    const auto share = [&](const std::string& name) {
        msg::RedPackShare& one = *answer.add_list();
        one.set_name(name);
        one.set_gold(player.practice().random(5, 60));
        answer.set_gold_all(answer.gold_all() + one.gold());
        return one.gold();
    };
    for (int i = 1; i <= 4; ++i) share(somebody(410 + i).name());
    // The player's share is drawn last, after four others, and is the only one paid out.
    answer.set_gold(share(RoleRecord::of(player).base().name()));
    RoleRecord::of(player).addAsset(kGold, answer.gold());
    player.grant("恭喜发财", answer);
    tellRedPacks(player);  // nobody asks for it
}

// --- Riddles

PRACTICE(c13636) { player.send(riddle(player.practice())); }
PRACTICE(c13637) { player.send(guesses(player)); }
PRACTICE(c13640) {
    player.send(
        "s13640 { confs { rank_min: 1 rank_max: 1 items { bid: 35009 num: 1 bind: 1 } } confs { rank_min: 2 rank_max: 3 items { bid: 35007 "
        "num: 1 bind: 1 } } "
        "confs { rank_min: 4 rank_max: 10 items { bid: 35005 num: 1 bind: 1 } } }");
}

PRACTICE(c13639) {
    const msg::s13636 now = riddle(player.practice());
    auto& own = player.today<msg::s13637>();
    // The test for a riddle must come first, since number 0 would index the answers at -1. The
    // second test lets a riddle score once, and the text must match exactly.
    if (now.ques_bid() && !guesses(player).is_right() && request.msg() == kAnswers[now.ques_bid() - 1]) {
        own.set_right_num(own.right_num() + 1);
        // With 12 seconds left this gives 10 + 12 = 22 points; the range is from 11 to 40.
        own.set_score(own.score() + 10 + static_cast<int>(now.ques_end_ts() - player.practice().time()));  // the quicker, the more
        Daily::done(player, Daily::Riddle);
        // Stores the end time and not a plain yes, so go through guesses to ask whether the
        // current riddle is solved.
        own.set_is_right(static_cast<int>(now.ques_end_ts()));
    }
    player.send(guesses(player));
}

PRACTICE(c13638) {
    constexpr int kOthers = 9;
    std::vector<msg::RiddleRank> all;
    for (int i = 1; i <= kOthers; ++i) {
        const msg::SceneRole other = somebody(300 + i);
        all.emplace_back().set_name(other.name());
        all.back().set_rid(other.rid());
        // The others get fixed scores from 180 down to 20, in steps of 20.
        all.back().set_score(200 - 20 * i);
    }
    const msg::s10201& base = RoleRecord::of(player).base();
    // Without a point today the player is not in the list, and my_rank stays 0.
    if (const int score = guesses(player).score()) {
        all.emplace_back().set_name(base.name());
        all.back().set_rid(base.rid());
        all.back().set_score(score);
    }
    // Highest first. The sort is stable and the player was added last, so at equal scores, say
    // 100, the other one stays ahead.
    std::ranges::stable_sort(all, std::greater(), &msg::RiddleRank::score);
    msg::s13638 answer;
    for (msg::RiddleRank& one : all) {
        // The rank is taken from the number of rows already in the answer, so it runs from 1
        // without gaps, even at equal scores.
        one.set_rank_num(answer.rank_lists_size() + 1);
        if (one.rid() == base.rid()) answer.set_my_rank(one.rank_num());
        *answer.add_rank_lists() = one;
    }
    player.send(answer);
}
