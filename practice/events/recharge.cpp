// Sells what the recharge window offers, and takes in what players pay.
#include "core/config/GameConfig.h"
#include "core/item/Reward.h"
#include "core/system/GetConfig.h"
#include "engine/base/Clock.h"
#include "practice/RoleRecord.h"
#include "practice/events/Payments.h"
#include "recharge.pb.h"

using Player = Practice::Player;

namespace {

constexpr int kMonthCard = 3;  // in c12580
// For amounts that are no tier: 50 rmb bring 500 gold.
constexpr int kGoldOfRmb = 10;

int gold() { return GameConfig::MoneyCodeMap("gold"); }

// A static inside the function exists from the first call on, so handlers can be registered while
// other files' globals are still being initialised, in whatever order that happens.
std::vector<PaymentHandler>& handlers() {
    static std::vector<PaymentHandler> all;
    return all;
}

// Parsed at the first call and shared from then on, so references and iterators into it stay
// valid. The cast relies on the text holding an s12543 as its first message.
const msg::s12543& tiers() {
    static const auto parsed = Answers::messages(R"(s12543 {
        list { rmb: 6 gold: 60 gift_gold: 60 icon: 'chongzhi_yuanbao1' } list { rmb: 30 gold: 300 gift_gold: 300 icon: 'chongzhi_yuanbao2' }
        list { rmb: 68 gold: 680 gift_gold: 680 icon: 'chongzhi_yuanbao3' } list { rmb: 98 gold: 980 gift_gold: 980 icon: 'chongzhi_yuanbao4' }
        list { rmb: 198 gold: 1980 gift_gold: 1980 icon: 'chongzhi_yuanbao5' } list { rmb: 328 gold: 3280 gift_gold: 3280 icon: 'chongzhi_yuanbao6' }
        list { rmb: 488 gold: 4880 gift_gold: 4880 icon: 'chongzhi_yuanbao7' } list { rmb: 648 gold: 6480 gift_gold: 6480 icon: 'chongzhi_yuanbao8' }
    })");
    return static_cast<const msg::s12543&>(*parsed.at(0));
}

const msg::s13610& dayGifts() {
    static const auto parsed = Answers::messages(R"(s13610 {
        data { type: 11 rmb: 1 max_num: 1 items { bid: 34003 num: 1 bind: 1 } items { bid: 23400 num: 5 bind: 1 } items { bid: 34202 num: 100000 } }
        data { type: 12 rmb: 6 max_num: 2 items { bid: 20720 num: 2 bind: 1 } items { bid: 23401 num: 1 bind: 1 } items { bid: 22690 num: 2 bind: 1 } }
        data { type: 13 rmb: 30 max_num: 3 items { bid: 20721 num: 2 bind: 1 } items { bid: 23402 num: 1 bind: 1 } items { bid: 22694 num: 2 bind: 1 } }
    })");
    return static_cast<const msg::s13610&>(*parsed.at(0));
}

const msg::GoldBindGift& bindGift() {
    static const auto parsed = Answers::messages(
        "s13613 { data { rmb: 30 gold: 300 items { bid: 20721 num: 1 bind: 1 } items { bid: 34004 num: 1 bind: 1 } } }");
    return static_cast<const msg::s13613&>(*parsed.at(0)).data();
}

// The type says why the state is sent: 0 answers a question and alone brings the contents of the
// gift, 1 follows the taking, 2 tells that the gift has become due.
msg::s13613 bindState(Player& player, int type) {
    const auto& day = player.today<msg::KeptRechargeDay>();
    std::tm end = Clock::local(player.practice().time());
    // Hour 24 of today is the midnight at which the day ends.
    end.tm_hour = 24, end.tm_min = end.tm_sec = 0;
    msg::s13613 state;
    state.set_type(type);
    state.set_status(day.bind_due());
    state.set_is_take(day.bind_taken());
    state.set_timeout(Clock::fromLocal(end));
    if (type == 0) *state.mutable_data() = bindGift();
    return state;
}

// The day of purchase counts as day 1. With a monthDay of 30, a card bought on day 100 gives 30 on
// day 129 and 0 from day 130 on.
int dayOfCard(Player& player) {  // 0: none
    const auto& kept = player.state<msg::KeptRecharge>();
    const int day = player.practice().day() - kept.month_card() + 1;
    return kept.month_card() && day <= GetConfig("shopExt")["monthDay"].toInt() ? day : 0;
}

bool contains(const auto& list, int value) { return std::ranges::find(list, value) != list.end(); }

// Each tier adds its gift_gold once per role: the first 30 rmb bring 300 + 300, the next 300. The
// gift is left out of payment.gold, so the handlers and the final message see 300 both times.
void buyGold(Player& player, Payment& payment) {
    const auto tier = std::ranges::find(tiers().list(), payment.rmb, &msg::RechargeTier::rmb);
    payment.gold = tier == tiers().list().end() ? payment.rmb * kGoldOfRmb : tier->gold();
    auto& bought = *player.state<msg::KeptRecharge>().mutable_gold();
    const bool isFirst = tier != tiers().list().end() && !contains(bought, tier->gold());
    RoleRecord::of(player).addAsset(gold(), payment.gold + (isFirst ? tier->gift_gold() : 0));
    if (isFirst) {
        // Tiers are remembered by their gold, not by their price; the lookup above relies on the
        // same.
        bought.Add(tier->gold());
        msg::s12542 news;
        *news.mutable_gold() = bought;
        player.send(news);
    }
    auto& day = player.today<msg::KeptRechargeDay>();
    // One payment has to reach the amount by itself, as smaller ones are not added up. The flag
    // keeps a second large payment on the same day from announcing the gift again.
    if (payment.rmb >= bindGift().rmb() && !day.bind_due()) {
        day.set_bind_due(true);
        player.send(bindState(player, 2));
    }
}

// False means that nothing was given, and the caller then turns the money into gold. Both type and
// price must match: type 12 paid with 30 rmb is no gift.
bool buyGift(Player& player, const Payment& payment) {
    const auto gift = std::ranges::find(dayGifts().data(), payment.rebateType, &msg::DayGift::type);
    if (gift == dayGifts().data().end() || gift->rmb() != payment.rmb) return false;
    msg::DayGiftNum& bought = entryOf(*player.today<msg::KeptRechargeDay>().mutable_gifts(), gift->type());
    bought.set_num(bought.num() + 1);
    RoleRecord::of(player).gainAll(Reward::list(gift->items()));
    // Type 1 carries only the entry that changed, unlike the full answer to c13610.
    msg::s13610 news;
    news.set_type(1);
    *news.add_list() = bought;
    player.send(news);
    return true;
}

}  // namespace

// The result is there so that a call can initialise a global and thereby register at start.
// Handlers run in the order in which they were added.
bool onPayment(PaymentHandler handler) {
    handlers().push_back(std::move(handler));
    return true;
}

// Takes its own copy of the payment, because buyGold fills in the gold and a rebateType that led
// to no gift is reset. The handlers run after the gold has been credited.
void receivePayment(Player& player, Payment payment) {
    if (!buyGift(player, payment)) {  // what is no gift brings gold
        payment.rebateType = 0;
        buyGold(player, payment);
    }
    // A gift leaves the gold as it was, so a payment that came in without any does not reach the
    // handlers.
    if (payment.gold)
        for (const PaymentHandler& handler : handlers()) handler(player, payment);
    msg::s13684 news;
    news.set_rebate_type(payment.rebateType);
    news.set_gold(payment.gold);
    player.send(news);
}

void receivePaid(Player& player) {
    // The list is emptied before the first payment is handled, so another call in the meantime
    // cannot credit the same payments twice.
    const msg::KeptPaid paid = std::exchange(player.state<msg::KeptPaid>(), {});
    for (const msg::KeptPayment& one : paid.list()) receivePayment(player, {.rmb = one.rmb(), .rebateType = one.rebate_type()});
}

PRACTICE_AFTER(c10200) { receivePaid(player); }

PRACTICE(c12543) { player.send(tiers()); }

PRACTICE(c12542) {
    msg::s12542 answer;
    *answer.mutable_gold() = player.state<msg::KeptRecharge>().gold();
    player.send(answer);
}

// --- Month card

PRACTICE(c12516) {
    const auto& kept = player.state<msg::KeptRecharge>();
    const Value& terms = GetConfig("shopExt");
    const int day = dayOfCard(player);
    msg::s12516 answer;
    answer.set_gold(terms["monthGold"].toInt());
    answer.set_all_day(terms["monthDay"].toInt());
    // Without a running card only the terms are sent, and the other fields keep their defaults.
    if (day) {
        answer.set_is_buy(1);
        answer.set_day(day);
        answer.set_is_take(contains(kept.month_taken(), day));
        answer.set_reback_take(kept.month_back());
        *answer.mutable_take_list() = kept.month_taken();
    }
    player.send(answer);
}

PRACTICE(c12517) {
    enum Type { Today = 1, Back = 5 };
    auto& kept = player.state<msg::KeptRecharge>();
    const Value& terms = GetConfig("shopExt");
    const int day = dayOfCard(player);
    // For a type that is neither Today nor Back this is true, so unknown types are refused as
    // well.
    const bool isTaken = request.type() == Today ? contains(kept.month_taken(), day) : request.type() != Back || kept.month_back();
    if (!day || isTaken) return player.refuse<msg::s12517>("没有可领取的奖励");
    // Only the present day can be taken; one that was missed is not made up for later.
    if (request.type() == Today) kept.add_month_taken(day);
    else kept.set_month_back(true);
    // Back returns monthGold, the same amount that c12580 charges for the card, once for each
    // card.
    RoleRecord::of(player).addAsset(gold(), terms[request.type() == Today ? "monthDayGold" : "monthGold"].toInt());
    msg::s12517 answer;
    answer.set_type(request.type());
    player.grant("", answer);
}

// --- Buying the month card or a plan

PRACTICE(c12580) {
    auto& kept = player.state<msg::KeptRecharge>();
    const Value& terms = GetConfig("shopExt");
    const bool isCard = request.type() == kMonthCard;
    const Value& plan = terms["rebate"][request.type()];
    const char* why = nullptr;
    // The first reason found wins. A card can be bought again only after the last one has run out;
    // of the plans a role keeps to one, but may buy it up to its limit.
    if (isCard ? dayOfCard(player) > 0 : !plan) why = isCard ? "月卡尚未到期" : "没有这项投资";
    else if (!isCard && kept.invest() && kept.invest() != request.type()) why = "已参与另一项投资";
    else if (!isCard && kept.invest_times() >= plan["times"].toInt()) why = "投资次数已达上限";
    else if (!RoleRecord::of(player).pay(gold(), (isCard ? terms["monthGold"] : plan["price"]).toInt())) why = "元宝不足";
    if (why) return player.refuse<msg::s12580>(why);

    if (isCard) {
        kept.set_month_card(player.practice().day());
        // The days of the new card count from 1 again, so what was taken with the old one would
        // block them.
        kept.clear_month_taken();
        kept.clear_month_back();
    } else {
        kept.set_invest(request.type());
        kept.set_invest_times(kept.invest_times() + 1);
    }
    msg::s12580 answer;
    answer.set_type(request.type());
    player.grant("", answer);
}

PRACTICE(c12581) {
    const auto& kept = player.state<msg::KeptRecharge>();
    msg::s12581 answer;
    answer.set_type(kept.invest());
    answer.set_buy_cnt(kept.invest_times());
    *answer.mutable_list() = kept.invest_levels();
    player.send(answer);
}

// Each level pays once for every time the plan was bought. With two purchases and one reward
// taken, a second is granted and a third refused; buying again opens the level once more.
PRACTICE(c12582) {
    auto& kept = player.state<msg::KeptRecharge>();
    const auto& rows = GetConfig("shopExt")["rebate"][kept.invest()]["lev"].items();
    const auto row = std::ranges::find(rows, request.lev(), [](const Value& one) { return one["lev"].toInt(); });
    msg::InvestLevel& taken = entryOf(*kept.mutable_invest_levels(), request.lev());
    // The row is tested first, as it is read further down and must not be the end of the list.
    if (row == rows.end() || request.type() != kept.invest() || RoleRecord::of(player).base().lev() < request.lev() ||
        taken.is_get() >= kept.invest_times())
        return player.refuse<msg::s12582>("没有可领取的奖励");
    taken.set_is_get(taken.is_get() + 1);
    RoleRecord::of(player).addAsset(gold(), (*row)["gold"].toInt());
    msg::s12582 answer;
    answer.set_type(request.type());
    answer.set_lev(request.lev());
    player.grant("", answer);
}

// --- Gifts

PRACTICE(c13610) {
    // A copy, so that the player's own counts do not get into the shared list of gifts.
    msg::s13610 answer = dayGifts();
    *answer.mutable_list() = player.today<msg::KeptRechargeDay>().gifts();
    player.send(answer);
}

PRACTICE(c13613) {
    auto& day = player.today<msg::KeptRechargeDay>();
    // A request to take that cannot be met is not refused, but answered like a question, with type
    // 0.
    const bool takes = request.type() == 1 && day.bind_due() && !day.bind_taken();
    if (takes) {
        // Set before bindState is called, so the reply already shows the gift as taken.
        day.set_bind_taken(true);
        RoleRecord::of(player).gainAll(Reward::list(bindGift().items()));
        RoleRecord::of(player).addAsset(GameConfig::MoneyCodeMap("gold_bind"), bindGift().gold());
    }
    player.send(bindState(player, takes ? 1 : 0));
}
