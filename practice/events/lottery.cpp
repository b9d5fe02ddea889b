// What the festival sells to chance, fireworks, golden eggs and prayers, and what all players donate together.
#include <algorithm>

#include "core/config/ExchangeConfig.h"
#include "core/config/GameConfig.h"
#include "core/system/GetConfig.h"
#include "lottery.pb.h"
#include "practice/People.h"
#include "practice/RoleRecord.h"
#include "practice/events/Activities.h"
#include "practice/events/Festivals.h"
#include "practice/social/Mails.h"
#include "rechargeact.pb.h"

using namespace GameConfig::ActivityIconId;
using Player = Practice::Player;

namespace {

// kTen is the number of draws in both the tenfold firework and the tenfold prayer.
constexpr int kGold = 2, kTen = 10;

// The best prizes stand first, and are rare.
const auto& anyOf(auto& practice, const auto& prizes) {
    // The list must not be empty, or last would be -1.
    const int last = prizes.size() - 1;
    // The greater of two draws favours the end of the list. With eight prizes and even draws, the
    // first comes up in 1 of 64 cases and the last in 15 of 64, so reordering a table changes its
    // odds.
    return prizes.Get(std::max(practice.random(0, last), practice.random(0, last)));
}

// The newest first.
void addWin(auto& list, const std::string& name, int bid) {
    constexpr int kKept = 20;
    auto* win = list.Add();
    win->set_name(name);
    win->set_item_bid(bid);
    // Add appends at the end, so the rotation brings the new win to the front and shifts the
    // others back by one. The last entry is then the oldest, which is the one dropped beyond
    // kKept.
    std::rotate(list.begin(), list.end() - 1, list.end());
    if (list.size() > kKept) list.RemoveLast();
}
void addWinsOfOthers(Practice& practice, auto& list, const auto& prizes) {
    // Every request for a list of wins puts eight more in front. A real win at the front stands
    // 17th after two requests and is gone after the third.
    constexpr int kOthers = 8;
    for (int i = 0; i < kOthers; ++i) addWin(list, somebody(practice.random(1, 400)).name(), anyOf(practice, prizes).bid());
}

// --- Fireworks

const msg::s12513& fireworks() {
    // Sent to the client as it is and also used for the price and the draw, so both sides work
    // from the same prizes. Their order sets their odds in anyOf.
    static const auto all = given<msg::s12513>(
        R"(s12513 { cost_gold: 30 roll { bid: 35009 num: 1 effect_id: 9002 } roll { bid: 35026 num: 1 effect_id: 9002 } roll { bid: 22619 num: 1 }
        roll { bid: 35007 num: 1 } roll { bid: 35005 num: 1 } roll { bid: 22618 num: 1 } roll { bid: 35011 num: 5 bind: 1 } roll { bid: 22625 num: 5 } })");
    return all;
}

// --- Golden eggs

constexpr int kEggs = 8;
// Picks the pool in inside and is sent as the egg's type. Breaking anything but an Ordinary egg is
// announced in the list of wins.
enum Kind { Ordinary, Rare, Best };
// Whole must stay zero: layEggs sets no status and relies on the default of a new egg.
enum EggStatus { Whole, Broken };

// The template for a player's state: eggsOf copies it whole when a run begins, with its prices,
// its rows of rewards and one free refresh to start with.
const msg::s14140& eggTable() {
    static const auto all = given<msg::s14140>(R"(s14140 { refresh_gold: 20 break_gold: 30 free_refresh_times: 1
        show_items { bid: 35009 effect_id: 9002 } show_items { bid: 35026 effect_id: 9002 } show_items { bid: 22619 } show_items { bid: 35007 } show_items { bid: 22618 } show_items { bid: 35005 } show_items { bid: 22617 }
        egg_rewards { cnt: 3 reward_items { bid: 22625 num: 5 bind: 1 } reward_items { bid: 21100 num: 5 bind: 1 } }
        egg_rewards { cnt: 8 reward_items { bid: 35005 num: 2 bind: 1 } reward_items { bid: 22617 num: 2 bind: 1 } }
        egg_rewards { cnt: 20 reward_items { bid: 35007 num: 1 bind: 1 } reward_items { bid: 22618 num: 2 bind: 1 } reward_items { bid: 35011 num: 10 bind: 1 } }
        egg_rewards { cnt: 50 reward_items { bid: 35009 num: 1 bind: 1 } reward_items { bid: 22619 num: 3 bind: 1 } } })");
    return all;
}

// The kind chooses the pool and anyOf the prize in it. Of the three rare prizes the first has 1
// chance in 9, the second 3 and the last 5.
msg::RewardItem inside(auto& dice, Kind kind) {
    static const auto ordinary = given<msg::s12513>(
        "s12513 { roll { bid: 22617 num: 1 } roll { bid: 21100 num: 3 } roll { bid: 23121 num: 3 } roll { bid: 22625 num: 3 } }");
    static const auto rare = given<msg::s12513>(
        "s12513 { roll { bid: 35007 num: 1 } roll { bid: 22618 num: 1 } roll { bid: 35005 num: 1 } }");
    static const auto best = given<msg::s12513>(
        "s12513 { roll { bid: 35009 num: 1 effect_id: 9002 } roll { bid: 35026 num: 1 effect_id: 9002 } roll { bid: 22619 num: 2 "
        "effect_id: 9002 } }");
    return anyOf(dice, (kind == Best ? best : kind == Rare ? rare : ordinary).roll());
}

// Eggs lie there from the start: they are laid by the clock, so that what others leave to chance stays as it is.
struct Dice {
    std::minstd_rand engine;
    // Both ends are included, as anyOf expects: for 1 to 20 the remainder is 0 to 19, and 1 is
    // added.
    int random(int least, int most) { return least + static_cast<int>(engine() / 7 % static_cast<unsigned>(most - least + 1)); }
};

void layEggs(Practice& practice, msg::s14140& state) {
    // The eggs follow from the clock and the player's two counters alone. The counters must
    // therefore be up to date before this is called.
    Dice dice{std::minstd_rand(static_cast<unsigned>(practice.time() * 31 + state.break_times() * 7 + state.free_refresh_times()))};
    // Broken and whole eggs alike make way, while break_times and the rewards already taken stay.
    state.clear_eggs();
    for (int id = 1; id <= kEggs; ++id) {
        const int luck = dice.random(1, 20);
        // Of the 20 equally wide cases, 1 gives Best, 2 to 5 give Rare and the other 15 Ordinary.
        const Kind kind = luck == 1 ? Best : luck <= 5 ? Rare : Ordinary;
        msg::Egg& egg = *state.add_eggs();
        egg.set_id(id);
        egg.set_type(kind);
        *egg.mutable_pool_item() = inside(dice, kind);
    }
}

// The rewards for so many eggs that are due.
bool isDue(const msg::s14140& state, const msg::EggReward& row) {
    // The reward list holds the counts already paid, by claim or by mail. After 8 broken eggs the
    // rows for 3 and 8 are due until their counts stand in it.
    return state.break_times() >= row.cnt() && !std::ranges::count(state.reward(), row.cnt());
}

// What is due when the activity is over comes by mail.
void endEggs(Player& player) {
    const Practice& practice = player.practice();
    auto& state = player.state<msg::s14140>();
    // Goes on only if the player broke eggs and their run is over, either because nothing runs now
    // or because the running one has another end.
    if (!state.break_times() || (isRunning(practice, smashEgg) && state.end_ts() == endOf(practice, smashEgg))) return;
    for (const msg::EggReward& row : state.egg_rewards()) {
        if (!isDue(state, row)) continue;
        // Noted as paid along with the mail, since this function is called again and again and
        // would otherwise send it each time.
        state.add_reward(row.cnt());
        Mails::send(player.practice(), player.role().rid(), "砸金蛋", "您砸金蛋的奖励尚未领取，特此补发，请查收！",
            Reward::list(row.reward_items()));
    }
}

// Each time the activity runs it begins anew, and brings a free refresh every few minutes.
msg::s14140& eggsOf(Player& player) {
    constexpr int kFreeEvery = 180;
    Practice& practice = player.practice();
    auto& state = player.state<msg::s14140>();
    // The end time identifies the run. A different one means the state belongs to an earlier run,
    // or to none yet.
    if (const int64_t end = endOf(practice, smashEgg); state.end_ts() != end) {
        // Must come before the state is overwritten, which wipes the count of broken eggs and the
        // list of paid rewards.
        endEggs(player);
        state = eggTable();
        state.set_end_ts(end);
        state.set_next_free_refresh_ts(practice.time() + kFreeEvery);
        layEggs(practice, state);
    }
    // Makes up for the time since the last call. If the next refresh was due at 1000 and it is now
    // 1400, those of 1000, 1180 and 1360 are added and the next is due at 1540.
    for (; state.next_free_refresh_ts() <= practice.time(); state.set_next_free_refresh_ts(state.next_free_refresh_ts() + kFreeEvery))
        state.set_free_refresh_times(state.free_refresh_times() + 1);
    return state;
}

// --- Prayers

constexpr int kPrayerGoods = 203, kScore = 10;

// Ten prayers cost 480 instead of 500. The same message type also holds a player's own state, of
// which the code here uses just the score.
const msg::s14102& prayers() {
    static const auto all = given<msg::s14102>(R"(s14102 { draw_one_gold: 50 draw_ten_gold: 480 exchange_group: 203
        roll { bid: 35009 num: 2 } roll { bid: 35026 num: 1 } roll { bid: 20728 num: 1 bind: 1 } roll { bid: 35009 num: 1 } roll { bid: 22619 num: 3 } roll { bid: 35007 num: 2 } roll { bid: 20721 num: 1 bind: 1 }
        roll { bid: 22619 num: 1 } roll { bid: 35007 num: 1 } roll { bid: 22618 num: 3 } roll { bid: 35005 num: 3 } roll { bid: 35012 num: 1 } roll { bid: 22618 num: 1 } roll { bid: 20712 num: 3 bind: 1 }
        roll { bid: 35005 num: 1 } roll { bid: 22617 num: 3 } roll { bid: 23122 num: 2 } roll { bid: 22617 num: 1 } roll { bid: 21100 num: 5 } roll { bid: 23121 num: 5 } roll { bid: 22625 num: 5 } })");
    return all;
}

int limitOf(Player& player, const Value& goods) {
    const int id = goods["exchangeId"].toInt();
    // What is left today. A limitNum of zero means no limit, so callers must check for it before
    // they read zero or less as used up. The key has to match the one c14103 counts under.
    return goods["limitNum"].toInt() - player.timesToday(fmt::format("prayer {}", id));
}

// --- Donations

const msg::s14155& donations() {
    static const auto all = given<msg::s14155>(R"(s14155 { group_id: 1 donate_item { bid: 35011 num: 5 } donate_gold: 30
        personal_reward { bid: 35009 num: 1 bind: 1 effect_id: 9002 } personal_reward { bid: 35007 num: 1 bind: 1 } personal_reward { bid: 22618 num: 1 bind: 1 }
        personal_reward { bid: 35005 num: 1 bind: 1 } personal_reward { bid: 21100 num: 3 bind: 1 } personal_reward { bid: 22625 num: 3 bind: 1 } })");
    return all;
}
// The keys are totals of the day's donations by all, and also what a client sends as cnt to claim
// the gift.
const std::map<int, std::vector<Reward>> kMilestones{
    {50, {{.bid = 35005, .bind = 1, .num = 2}, {.bid = 22625, .bind = 1, .num = 10}}}, {300, {{.bid = 35009, .bind = 1, .num = 1}}}};

msg::KeptDonations& donated(Practice& practice) {
    auto& all = practice.state<msg::KeptDonations>();
    // The total is reset on first use in a new day. Reading the state directly instead of through
    // here could show yesterday's number.
    if (all.day() != practice.day()) all.set_day(practice.day()), all.set_num(0);
    return all;
}

// Of the server's people.
struct NextGift {
    // No gift is made before this time. It starts at zero, so the first call during the activity
    // gives at once.
    int64_t time = 0;
};

void donateWithOthers(Practice& practice) {
    constexpr int kEvery = 5, kNum = 3;
    // A reference into the shared state. The tick of each player comes here, but this one time
    // limits them together to one gift every kEvery seconds.
    int64_t& next = practice.state<NextGift>().time;
    if (!isRunning(practice, dailyDonate) || practice.time() < next) return;
    // Counted from now and not from the previous due time, so a pause is not made up for.
    next = practice.time() + kEvery;
    auto& all = donated(practice);
    all.set_num(all.num() + kNum);
    msg::s14157 news;
    news.set_cnt(all.num());
    for (Player* player : practice.players()) player->send(news);
}

}  // namespace

int Festivals::expPercent(Practice& practice) {
    constexpr int kGoal = 150, kMore = 20;  // as the goal itself tells
    // Gives 120 once the day's total reaches 150, and 100 again when the next day resets it.
    return 100 + (isRunning(practice, dailyDonate) && donated(practice).num() >= kGoal ? kMore : 0);
}

// --- Fireworks

PRACTICE(c12513) { player.send(fireworks()); }

PRACTICE_AFTER(c12514) {
    constexpr int kTenFireWorks = 1061;
    // A single launch comes with the activity's own id, ten with a type of their own. Anything
    // else yields zero.
    const int count = request.activity_type() == fireWork ? 1 : request.activity_type() == kTenFireWorks ? kTen : 0;
    if (!count) return;  // another activity's
    if (!isRunning(player.practice(), fireWork)) return player.say("活动未开启");
    // The price is taken before the draw, so a failed payment leaves without a prize. Ten launches
    // cost ten times 30, with no discount.
    if (!RoleRecord::of(player).pay(kGold, int64_t{count} * fireworks().cost_gold())) return player.say("元宝不足");
    std::vector<Reward> won;
    for (int i = 0; i < count; ++i) won.push_back(Reward::of(anyOf(player.practice(), fireworks().roll())));
    RoleRecord::of(player).gainAll(won);
    msg::s12514 answer;
    answer.set_activity_type(request.activity_type());
    player.send(answer);
}

// --- Golden eggs

PRACTICE(c14140) { player.send(eggsOf(player)); }

PRACTICE(c14141) {
    if (!isRunning(player.practice(), smashEgg)) return player.refuse<msg::s14141>("活动未开启");
    // Fetched before choosing, because eggsOf may begin a new run and lay other eggs.
    auto& state = eggsOf(player);
    // Pointers into the player's state. They hold because no egg is added or removed before the
    // last use.
    std::vector<msg::Egg*> chosen;
    // Walks the eggs and not the request, so a repeated id counts once and an unknown one is
    // ignored. Ids 3, 3 and 9 with egg 3 whole break one egg for 30 gold.
    for (msg::Egg& egg : *state.mutable_eggs())
        if (egg.status() == Whole && std::ranges::count(request.id_list(), egg.id())) chosen.push_back(&egg);
    if (chosen.empty()) return player.refuse<msg::s14141>("金蛋已经砸开了");
    if (!RoleRecord::of(player).pay(kGold, static_cast<int64_t>(chosen.size()) * state.break_gold()))
        return player.refuse<msg::s14141>("元宝不足");
    msg::s14141 answer;
    std::vector<msg::BagItem> won;
    for (msg::Egg* egg : chosen) {
        // Set before the copy into the answer, so that the client gets the egg as broken.
        egg->set_status(Broken);
        *answer.add_eggs() = *egg;
        won.push_back(itemOf(Reward::of(egg->pool_item())));
        if (egg->type() != Ordinary)
            addWin(*player.practice().state<msg::s14143>().mutable_msg_list(), player.role().name(), egg->pool_item().bid());
    }
    // Counts eggs, not requests: breaking all eight at once makes the rewards for 3 and 8 due
    // together.
    state.set_break_times(state.break_times() + answer.eggs_size());
    RoleRecord::of(player).gain(won, GameConfig::BagCode::Bag, false);
    player.grant("", answer);
}

PRACTICE(c14142) {
    // Free is zero, and any other type is treated as a paid refresh.
    enum { Free };
    if (!isRunning(player.practice(), smashEgg)) return player.refuse<msg::s14142>("活动未开启");
    auto& state = eggsOf(player);
    if (request.type() == Free) {
        if (!state.free_refresh_times()) return player.refuse<msg::s14142>("免费刷新次数不足");
        // Taken off before layEggs, whose seed includes this number.
        state.set_free_refresh_times(state.free_refresh_times() - 1);
    } else if (!RoleRecord::of(player).pay(kGold, state.refresh_gold())) return player.refuse<msg::s14142>("元宝不足");
    layEggs(player.practice(), state);
    msg::s14142 answer;
    *answer.mutable_eggs() = state.eggs();
    answer.set_refresh_time(state.free_refresh_times());
    player.grant("", answer);
}

PRACTICE(c14143) {
    auto& wins = player.practice().state<msg::s14143>();
    addWinsOfOthers(player.practice(), *wins.mutable_msg_list(), eggTable().show_items());
    player.send(wins);
}

PRACTICE(c14145) {
    auto& state = eggsOf(player);
    const auto row = std::ranges::find(state.egg_rewards(), request.cnt(), &msg::EggReward::cnt);
    if (row == state.egg_rewards().end() || !isDue(state, *row)) return player.refuse<msg::s14145>("尚不可领取");
    // Noting the count keeps it from being claimed again, and keeps endEggs from mailing it later.
    state.add_reward(request.cnt());
    RoleRecord::of(player).gainAll(Reward::list(row->reward_items()));
    player.grant<msg::s14145>();
}

// --- Prayers

PRACTICE(c14100) {
    auto& wins = player.practice().state<msg::s14100>();
    addWinsOfOthers(player.practice(), *wins.mutable_pray_draw_msgs(), prayers().roll());
    player.send(wins);
}

PRACTICE(c14102) {
    msg::s14102 answer = prayers();
    // The table is the same for everyone; the score and today's limits are what is added for this
    // player.
    answer.set_score_cnt(player.state<msg::s14102>().score_cnt());
    for (const Value& goods : ExchangeConfig::getDataByGroup(kPrayerGoods)["items"].items()) {
        const int left = limitOf(player, goods);
        if (left == goods["limitNum"].toInt()) continue;  // the table tells
        msg::ExchangeLimit& limit = *answer.add_exchange_limits();
        limit.set_exchange_id(goods["exchangeId"].toInt());
        limit.set_limit_num(left);
    }
    player.send(answer);
}

PRACTICE(c14101) {
    enum { Once = 1, TenTimes };
    const bool isTen = request.type() == TenTimes;
    // The order matters: pay stands in the last condition, so gold is taken only after the
    // activity and the type have passed.
    const char* why = !isRunning(player.practice(), actPrayDraw)                                            ? "活动未开启"
        : !isTen && request.type() != Once                                                                  ? "祈愿方式有误"
        : !RoleRecord::of(player).pay(kGold, isTen ? prayers().draw_ten_gold() : prayers().draw_one_gold()) ? "元宝不足"
                                                                                                            : nullptr;
    msg::s14101 answer;
    auto& state = player.state<msg::s14102>();
    // Filled in before the check, so that a refusal also carries the current score.
    answer.set_score_cnt(state.score_cnt());
    if (why) return player.refuse(why, answer);
    std::vector<msg::BagItem> won;
    for (int i = 0; i < (isTen ? kTen : 1); ++i) {
        // The prize is copied into the answer first, and the bag and the list of wins then use
        // that same copy.
        const msg::RewardItem& prize = *answer.add_item_list() = anyOf(player.practice(), prayers().roll());
        won.push_back(itemOf(Reward::of(prize)));
        addWin(*player.practice().state<msg::s14100>().mutable_pray_draw_msgs(), player.role().name(), prize.bid());
    }
    // Ten points for each prize drawn, so a tenfold prayer brings 100.
    state.set_score_cnt(state.score_cnt() + kScore * answer.item_list_size());
    answer.set_score_cnt(state.score_cnt());
    RoleRecord::of(player).gain(won, GameConfig::BagCode::Bag, false);
    player.grant("", answer);
    player.send(player.practice().state<msg::s14100>());
}

PRACTICE(c14103) {
    auto& state = player.state<msg::s14102>();
    const auto& all = ExchangeConfig::getDataByGroup(kPrayerGoods)["items"].items();
    const auto goods = std::ranges::find_if(all, [&](const Value& row) { return row["exchangeId"].toInt() == request.exchange_id(); });
    // An unknown id leaves both at zero without touching the end iterator, and the next check
    // refuses it.
    const int career = goods == all.end() ? 0 : (*goods)["careerLimit"].toInt(),
              price = goods == all.end() ? 0 : (*goods)["consumeNum"].toInt();
    // A careerLimit of zero lets every career have it.
    if (goods == all.end() || (career && career != RoleRecord::of(player).base().career()))
        return player.refuse<msg::s14103>("该物品无法兑换");
    if ((*goods)["limitNum"].toInt() && limitOf(player, *goods) <= 0) return player.refuse<msg::s14103>("今日可兑换次数不足");
    if (state.score_cnt() < price) return player.refuse<msg::s14103>("祈愿积分不足");
    state.set_score_cnt(state.score_cnt() - price);
    // timesToday hands back a reference, so this raises the very count that limitOf subtracts.
    ++player.timesToday(fmt::format("prayer {}", request.exchange_id()));
    RoleRecord::of(player).gainAll({Reward::of(*goods)});
    msg::s14103 answer;
    answer.set_score_cnt(state.score_cnt());
    answer.set_exchange_id(request.exchange_id());
    player.grant("兑换成功", answer);
}

// --- Donations

PRACTICE_AFTER(c10200) {
    // Runs for each player: the common gifts are held back by their own clock, while unclaimed egg
    // rewards are looked after player by player.
    player.every(1, [&player] {
        donateWithOthers(player.practice());
        endEggs(player);
    });
}

PRACTICE(c14155) {
    msg::s14155 answer = donations();
    // Three spans of time meet here: the total of all players today, the player's own count that
    // is kept beyond the day, and the gifts taken today.
    answer.set_world_donate_time(donated(player.practice()).num());
    answer.set_personal_donate_time(player.state<msg::s14155>().personal_donate_time());
    *answer.mutable_already_taken_lists() = player.today<msg::s14155>().already_taken_lists();
    player.send(answer);
}

PRACTICE(c14156) {
    enum { ByItem, ByGold, Claim };
    RoleRecord& role = RoleRecord::of(player);
    // Fetched first, so that a new day has reset the total before a claim is measured against it.
    auto& all = donated(player.practice());
    msg::s14156 answer;
    answer.set_type(request.type());
    answer.set_cnt(request.cnt());
    if (!isRunning(player.practice(), dailyDonate)) return player.refuse("活动未开启", answer);
    if (request.type() == Claim) {
        auto& taken = *player.today<msg::s14155>().mutable_already_taken_lists();
        const auto gift = kMilestones.find(request.cnt());
        // Refuses a count that is no milestone, one the total has not reached, and one already
        // taken today.
        if (gift == kMilestones.end() || all.num() < request.cnt() || std::ranges::count(taken, request.cnt()))
            return player.refuse("尚不可领取", answer);
        taken.Add(request.cnt());
        role.gainAll(gift->second);
        return player.grant("", answer);
    }
    const msg::ItemCost& cost = donations().donate_item();
    // Each type tries only its own payment. An unknown type passes both lines unpaid and is
    // refused after them.
    if (request.type() == ByItem && !role.takeItem(cost.bid(), cost.num())) return player.refuse("道具不足", answer);
    if (request.type() == ByGold && !role.pay(kGold, donations().donate_gold())) return player.refuse("元宝不足", answer);
    if (request.type() != ByItem && request.type() != ByGold) return player.refuse("捐献方式有误", answer);
    all.set_num(all.num() + 1);
    auto& own = player.state<msg::s14155>();
    own.set_personal_donate_time(own.personal_donate_time() + 1);
    constexpr int kSure = 10;  // as the page's rules tell
    // The count already includes this donation, so the 10th, 20th and so on give all six rewards.
    // The others give one, drawn with the first as the rarest.
    role.gainAll(own.personal_donate_time() % kSure ? std::vector{Reward::of(anyOf(player.practice(), donations().personal_reward()))}
                                                    : Reward::list(donations().personal_reward()));
    player.grant("", answer);
}
