// The cloud shops: in each period the players and the server's own people buy shares, and when it is over three of them win the prize.
#include <algorithm>

#include "core/config/GameConfig.h"
#include "engine/base/Clock.h"
#include "practice/People.h"
#include "practice/RoleRecord.h"
#include "practice/events/Activities.h"
#include "practice/events/OpenDays.h"
#include "practice/social/Mails.h"
#include "rechargeact.pb.h"

using Player = Practice::Player;

namespace {

// Seconds: how long a prize is sold, and how often one of the server's people buys.
const struct Shop {
    // The type is the number the client sends. The people's purchases follow from the last two
    // fields: 240 / 5 = 48 shares in a full daily period, 3600 / 15 = 240 in the others.
    int type, activity, period, buysEvery;
} kShops[] = {{1, GameConfig::ActivityIconId::dailycloudShop, 240, 5}, {2, GameConfig::openServerID::openCloudShop, 3600, 15},
    {3, GameConfig::MergeServerID::cloudShop, 3600, 15}};
constexpr int kShares = 300, kMost = 10, kPrice = 50, kNoLimitHour = 18;
constexpr int kOfSomebody = 5, kCrowd = 700;  // shares that one of the server's people has; their first number
constexpr int kGold = 2, kWinners = 3;

// Parsed once and shared. "items" is the prize of the draw, while "buy_items" are what a buyer may
// get at once, one of them for each share.
const msg::s13695& goods() {
    static const auto all = Answers::messages(R"(s13695 { items { bid: 35026 num: 1 }
        buy_items { bid: 35011 num: 3 bind: 1 } buy_items { bid: 22625 num: 3 } buy_items { bid: 21100 num: 2 } buy_items { bid: 35005 num: 1 }
        buy_items { bid: 22617 num: 1 } buy_items { bid: 23121 num: 3 } buy_items { bid: 22618 num: 1 } buy_items { bid: 35007 num: 1 } })");
    return static_cast<const msg::s13695&>(*all.at(0));
}

// Null for a type that is not in the table. The type comes from the client, so each handler checks
// this and leaves without an answer.
const Shop* shopOf(int type) {
    const auto shop = std::ranges::find(kShops, type, &Shop::type);
    return shop == std::end(kShops) ? nullptr : shop;
}

bool isDaily(const Shop& shop) { return shop.type == 1; }  // the others run on certain days of each server

int64_t periodOf(Player& player, const Shop& shop) {  // when it began; 0: closed
    const Practice& practice = player.practice();
    if (!(isDaily(shop) ? isRunning(practice, shop.activity) : OpenDays::isOn(player, shop.activity))) return 0;
    const int64_t begin = isDaily(shop) ? beginOf(practice, shop.activity) : OpenDays::begin(player, shop.activity);
    // The integer division rounds down to whole periods. With a begin of 1000, a period of 240 and
    // the time 1550, 550 / 240 gives 2, so the period began at 1480.
    return begin + (practice.time() - begin) / shop.period * shop.period;
}

int64_t endOfPeriod(Player& player, const Shop& shop) {
    const int64_t begin = periodOf(player, shop);
    return begin
        ? std::min(begin + shop.period, isDaily(shop) ? endOf(player.practice(), shop.activity) : OpenDays::end(player, shop.activity))
        : 0;
}

msg::CloudWinner asWinner(const msg::SceneRole& who) {
    msg::CloudWinner winner;
    introduce(winner, who);
    return winner;
}

// Whoever has more shares has more chances.
void draw(Practice& practice, msg::KeptCloudShop& kept) {
    // One entry for each share, so a plain random index gives the right chances: a player with 10
    // shares beside the 30 added below has 10 of 40 in the first draw.
    std::vector<msg::CloudWinner> shares;
    for (const msg::CloudBuyer& buyer : kept.buyers()) shares.insert(shares.end(), static_cast<size_t>(buyer.num()), buyer.who());
    // Six of the server's people with five shares each are put in whether or not anybody bought,
    // so there is a list to draw from even in a period without buyers.
    for (int i = 0; i < kWinners * 2; ++i) shares.insert(shares.end(), kOfSomebody, asWinner(somebody(kCrowd + i)));
    kept.mutable_last()->Clear();
    *kept.mutable_last()->mutable_items() = goods().items();
    for (int i = 0; i < kWinners; ++i) {
        // Copied, because the erasing below moves the entries of the list. It removes all shares
        // of the winner, so nobody wins twice in one draw.
        const msg::CloudWinner winner = shares[static_cast<size_t>(practice.random(0, static_cast<int>(shares.size()) - 1))];
        *kept.mutable_last()->add_roles() = winner;
        std::erase_if(shares, [&winner](const msg::CloudWinner& one) { return one.rid() == winner.rid(); });
        if (!isSomebody(winner.rid()))
            Mails::send(practice, winner.rid(), "幸运云购", "恭喜您赢得本期云购大奖！", Reward::list(goods().items()));
    }
}

// Of the period that is on. What was before is drawn, and all are told.
msg::KeptCloudShop& now(Player& player, const Shop& shop) {
    Practice& practice = player.practice();
    // The daily shop has one record for all servers, under the empty key. The others have one for
    // each type and server, such as "2/7" for type 2 on server 7.
    msg::KeptCloudShop& kept =
        (*practice.state<msg::KeptCloudShops>().mutable_all())[isDaily(shop) ? "" : fmt::format("{}/{}", shop.type, player.server())];
    const int64_t period = periodOf(player, shop);
    if (kept.period() == period) return kept;
    // Must come before the buyers are cleared, since the draw reads them. A record with period 0
    // was closed and has nothing to draw. The result stays in "last" until the next draw.
    if (kept.period()) draw(practice, kept);
    kept.set_period(period);
    kept.clear_buyers();
    kept.clear_records();
    msg::s13694 news;
    news.set_type(shop.type);
    news.set_status(period > 0);
    news.set_end_ts(endOfPeriod(player, shop));
    for (Player* other : practice.players())
        if (isDaily(shop) || other->server() == player.server()) other->send(news);
    return kept;
}

int sharesOf(const msg::KeptCloudShop& kept, int64_t rid) {
    for (const msg::CloudBuyer& buyer : kept.buyers())
        if (buyer.who().rid() == rid) return buyer.num();
    return 0;
}

int soldToPeople(const Practice& practice, const Shop& shop, const msg::KeptCloudShop& kept) {
    // Derived from the clock and not stored: 62 seconds after the begin, at one share every 5
    // seconds, 12 are sold. With period 0 the number is huge, which sharesLeft() turns into 0.
    return static_cast<int>((practice.time() - kept.period()) / shop.buysEvery);
}

int sharesLeft(const Practice& practice, const Shop& shop, const msg::KeptCloudShop& kept) {
    int left = kShares - soldToPeople(practice, shop, kept);
    for (const msg::CloudBuyer& buyer : kept.buyers()) left -= buyer.num();
    // The people's count goes on with the clock even when all shares are gone, so the difference
    // can fall below zero.
    return std::max(left, 0);
}

bool isLimited(const Practice& practice) { return Clock::local(practice.time()).tm_hour < kNoLimitHour; }

}  // namespace

PRACTICE_AFTER(c10200) {
    player.every(1, [&player] {
        // This keeps the draws on time when nobody opens a shop. The first player's timer to meet
        // a new period does the work; for the rest now() returns at once.
        for (const Shop& shop : kShops) now(player, shop);
    });
}

PRACTICE(c13695) {
    constexpr int kShown = 20;
    const Shop* shop = shopOf(request.type());
    if (!shop) return;
    Practice& practice = player.practice();
    const msg::KeptCloudShop& kept = now(player, *shop);
    msg::s13695 answer = goods();
    answer.set_type(shop->type);
    answer.set_status(kept.period() > 0);
    answer.set_end_ts(endOfPeriod(player, *shop));
    answer.set_limit_num(kMost);
    answer.set_no_limit_hour(kNoLimitHour);
    answer.set_cost_gold(kPrice);
    answer.set_world_rest_num(sharesLeft(practice, *shop, kept));
    answer.set_buy_num(sharesOf(kept, player.role().rid()));
    *answer.mutable_buy_records() = kept.records();
    // The names of players come first, then the people's, the latest purchase at the front. They
    // repeat after forty: purchase 41 shows number 701, as purchase 1 does.
    for (int i = soldToPeople(practice, *shop, kept); i > 0 && answer.buy_records_size() < kShown; --i)
        answer.add_buy_records(somebody(kCrowd + i % 40).name());
    player.send(answer);
}

PRACTICE(c13696) {
    const Shop* shop = shopOf(request.type());
    if (!shop) return;
    // now() goes first, so that a period which has just ended is drawn before its winners are
    // shown.
    msg::s13696 answer = now(player, *shop).last();
    answer.set_type(shop->type);
    player.send(answer);
}

PRACTICE(c13697) {
    const Shop* shop = shopOf(request.type());
    if (!shop) return;
    Practice& practice = player.practice();
    RoleRecord& role = RoleRecord::of(player);
    msg::KeptCloudShop& kept = now(player, *shop);
    const int64_t rid = player.role().rid();
    msg::s13697 answer;
    answer.set_type(shop->type);
    // The order matters: pay() takes the gold, so it stands last and is reached only when nothing
    // else forbids the purchase.
    const char* why = !kept.period()                          ? "云购尚未开启"
        : !sharesLeft(practice, *shop, kept)                  ? "本期份额已售完"
        : isLimited(practice) && sharesOf(kept, rid) >= kMost ? "您的限购份数已用完"
        : !role.pay(kGold, kPrice)                            ? "元宝不足"
                                                              : nullptr;
    if (why) return player.refuse(why, answer);
    // A first purchase adds the buyer with no shares; the loop below then raises the number to 1,
    // as it does for later purchases.
    if (!sharesOf(kept, rid)) *kept.add_buyers()->mutable_who() = asWinner(seenAs(player));
    for (msg::CloudBuyer& buyer : *kept.mutable_buyers())
        if (buyer.who().rid() == rid) buyer.set_num(buyer.num() + 1);
    auto& records = *kept.mutable_records();
    *records.Add() = player.role().name();
    // A repeated field grows at its end only, so the new name is turned to the front: A B C and a
    // new D become D A B C.
    std::rotate(records.begin(), records.end() - 1, records.end());
    role.gainAll({Reward::of(goods().buy_items(practice.random(0, goods().buy_items_size() - 1)))});
    // Counted again after the purchase, so the answer includes the share just bought.
    answer.set_world_rest_num(sharesLeft(practice, *shop, kept));
    answer.set_buy_num(sharesOf(kept, rid));
    player.grant("", answer);
}
