// What several servers buy together: a group buy, a panic buy and a cloud shop. People of other servers buy, too.
#include "crossserver.pb.h"

#include <algorithm>

#include "core/config/GameConfig.h"
#include "core/system/GetConfig.h"
#include "practice/RoleRecord.h"
#include "practice/events/Activities.h"
#include "practice/events/CrossServer.h"
#include "practice/role/Vip.h"
#include "practice/social/Mails.h"

using namespace GameConfig;
using ActivityIconId::crossCloudShop, ActivityIconId::groupBuy, ActivityIconId::panicBuy;
using Player = Practice::Player;

namespace {

// These numbers stand in the "type" of the offers and in the "pool" of the prizes, and they go to
// the client, so they must not be reordered.
enum Purse { BoundCoin = 1, BoundGold, Gold };
// Marks a limit or a stock that is not counted down: it is shown as it is, however many are
// bought.
constexpr int kUnlimited = 9999;

bool pay(RoleRecord& role, int type, int64_t price) {
    // A type other than Gold and BoundGold is paid in bound coins.
    return role.pay(MoneyCodeMap(type == Gold ? "gold" : type == BoundGold ? "gold_bind" : "coin_bind"), price);
}

// "六折" of the former price.
int64_t priceOf(int groupId, int64_t old) {
    const std::string& sale = GetConfig("crossServer")["groupBuyShow"][groupId]["onSale"].text();
    // The discount is read from its Chinese text: three, four or five tenths, and six for whatever
    // else stands there. A former price of 300 at "四折" gives 300 * 4 / 10 = 120. Multiplying first
    // keeps the division from losing more than a fraction.
    const int tenths = sale == "三折" ? 3 : sale == "四折" ? 4 : sale == "五折" ? 5 : 6;
    return old * tenths / 10;
}

// What a role, or all roles together, have bought in a period.
msg::KeptCrossSale& saleOf(auto& keeper, int activity, int64_t period) {
    // The keeper may be a Player or the Practice; both offer state(), so one function serves the
    // own count and the common one.
    msg::KeptCrossSale& sale = (*keeper.template state<msg::KeptCrossSales>().mutable_all())[activity];
    // The first access with another period wipes the old record. Whatever still needs it must run
    // before, as endGroupBuy() does, and a call with a wrong period would destroy the present
    // counts.
    if (sale.period() != period) sale.Clear(), sale.set_period(period);
    return sale;
}
// Asks before reading, because the map is constant and at() needs an existing key.
int bought(const msg::KeptCrossSale& sale, int id) { return sale.bought().contains(id) ? sale.bought().at(id) : 0; }

int64_t periodOf(const Practice& practice, int activity, int seconds) {  // when it began; 0: closed
    if (!isRunning(practice, activity)) return 0;
    const int64_t begin = beginOf(practice, activity);
    // Whole periods since the begin of the activity. With a begin of 5000, 240 seconds and the
    // time 5900, 900 / 240 gives 3, so the period began at 5720.
    return begin + (practice.time() - begin) / seconds * seconds;
}

// Pays for an offer. "": done.
std::string buy(Player& player, int activity, int64_t period, const auto* offer, int64_t left) {
    RoleRecord& role = RoleRecord::of(player);
    // While the activity is closed the lists are empty and no offer is found, so the function
    // leaves here and saleOf() is not reached with period 0.
    if (!offer) return "活动已结束";
    // The player's own limit is named before the common stock when both are used up.
    if (offer->remanent() <= 0 || left <= 0) return offer->remanent() <= 0 ? "购买次数已用完" : "该商品已售罄";
    if (!role.hasRoomFor(offer->item_bid())) return "背包已满";
    // The payment is the last check, since it takes the money: limits, stock and room in the bag
    // must be settled by then.
    if (!pay(role, offer->type(), offer->price())) return "货币不足";
    msg::KeptCrossSale& own = saleOf(player, activity, period);
    // Each purchase is counted twice: for the player, whose limit it uses up, and for all players
    // together, whose sum moves the stock or the goals.
    ++(*own.mutable_bought())[offer->agroup_id()];
    ++(*saleOf(player.practice(), activity, period).mutable_bought())[offer->agroup_id()];
    // Only purchases for unbound gold enter the sum shown as consumed.
    if (offer->type() == Gold) own.set_gold(own.gold() + offer->price());
    role.gainAll({Reward::of(*offer)});
    return "";
}

// The pointer leads into the list given, so the message that holds the list must outlive it. Null
// means that no offer has this id.
const auto* offerOf(const auto& offers, int id) {
    const auto found = std::ranges::find_if(offers, [id](const auto& offer) { return offer.agroup_id() == id; });
    return found == offers.end() ? nullptr : &*found;
}

// --- Group buy

constexpr int kGroupPeriod = 720, kJoinsEvery = 5;  // seconds; one of the others buys of each offer

// Packs an offer and one of its goals into a single number: offer 2 with the goal 50 is 2050. It
// stays unique while the goals are below 1000.
int claimOf(int id, int count) { return id * 1000 + count; }

// The table is the same for everybody. "remanent" is here the limit for one player; the price, the
// counts and the claim status are filled in by groupOffers().
const msg::s14105& groupTable() {
    static const auto offers = Answers::messages(R"(s14105 {
        kf_tuangou_infos { agroup_id: 3 type: 3 item_bid: 35009 item_num: 2 old_price: 300 remanent: 5
            kf_tuangou_rewards { buy_num_cnt: 20 awd_items { item_bid: 22619 item_num: 1 } } kf_tuangou_rewards { buy_num_cnt: 50 awd_items { item_bid: 35007 item_num: 1 } }
            kf_tuangou_rewards { buy_num_cnt: 100 awd_items { item_bid: 35010 item_num: 1 } } }
        kf_tuangou_infos { agroup_id: 2 type: 2 item_bid: 22618 item_num: 3 old_price: 500 remanent: 10
            kf_tuangou_rewards { buy_num_cnt: 20 awd_items { item_bid: 21100 item_num: 5 } } kf_tuangou_rewards { buy_num_cnt: 50 awd_items { item_bid: 35005 item_num: 1 } }
            kf_tuangou_rewards { buy_num_cnt: 100 awd_items { item_bid: 34000 item_num: 1 } } }
        kf_tuangou_infos { agroup_id: 1 type: 1 item_bid: 23121 item_num: 10 old_price: 200000 remanent: 9999
            kf_tuangou_rewards { buy_num_cnt: 20 awd_items { item_bid: 22625 item_num: 5 } } kf_tuangou_rewards { buy_num_cnt: 50 awd_items { item_bid: 22617 item_num: 1 } }
            kf_tuangou_rewards { buy_num_cnt: 100 awd_items { item_bid: 34001 item_num: 1 } } } })");
    return static_cast<const msg::s14105&>(*offers.at(0));
}

// Whoever has taken part gets what he has not claimed, once that group buy is over: then enough have bought for every goal.
void endGroupBuy(Player& player) {
    auto& sales = *player.state<msg::KeptCrossSales>().mutable_all();
    const auto found = sales.find(groupBuy);
    // Nothing is due if the player has no record or if his record belongs to the period that is
    // on.
    if (found == sales.end() || found->second.period() == periodOf(player.practice(), groupBuy, kGroupPeriod)) return;
    // Copied before erasing, which destroys the entry. Without the erasing, the timer would send
    // the same mails again every second.
    const msg::KeptCrossSale own = found->second;
    sales.erase(found);
    // The total is not checked, because in a full period the others alone buy 720 / 5 = 144 times,
    // above the highest goal of 100. Each unclaimed goal of an offer the player bought brings a
    // mail of its own.
    for (const msg::GroupBuyOffer& offer : groupTable().kf_tuangou_infos())
        for (const msg::GroupBuyReward& reward : offer.kf_tuangou_rewards())
            if (bought(own, offer.agroup_id()) && !std::ranges::count(own.claimed(), claimOf(offer.agroup_id(), reward.buy_num_cnt())))
                Mails::send(player.practice(), player.role().rid(), "跨服团购", "您参加的团购已达成目标，奖励尚未领取，特此补发，请查收！",
                    Reward::list(reward.awd_items()));
}

msg::s14105 groupOffers(Player& player) {
    // Must stand before saleOf(), which would clear the record of the former period together with
    // the rewards still owed from it.
    endGroupBuy(player);
    Practice& practice = player.practice();
    const int64_t period = periodOf(practice, groupBuy, kGroupPeriod);
    if (!period) return {};
    // A copy of the shared table, to be changed for this player.
    msg::s14105 all = groupTable();
    const msg::KeptCrossSale &own = saleOf(player, groupBuy, period), &together = saleOf(practice, groupBuy, period);
    // The last period ends with the activity if that comes first.
    all.set_end_ts(std::min(period + kGroupPeriod, endOf(practice, groupBuy)));
    all.set_gold_consume(own.gold());
    for (msg::GroupBuyOffer& offer : *all.mutable_kf_tuangou_infos()) {
        // The order is what the client gets as numbers, and c14107 takes anything but 0 as a
        // reason to refuse.
        enum { Unclaimed, Claimed, NotForThisOne };
        const int id = offer.agroup_id(), times = bought(own, id);
        offer.set_price(priceOf(id, offer.old_price()));
        if (offer.remanent() != kUnlimited) offer.set_remanent(std::max(offer.remanent() - times, 0));
        // The others' purchases come from the clock: 100 seconds after the begin they make 20, and
        // 3 by players bring the total to 23.
        offer.set_buy_num_total((practice.time() - period) / kJoinsEvery + bought(together, id));
        for (msg::GroupBuyReward& reward : *offer.mutable_kf_tuangou_rewards()) {
            const bool isClaimed = std::ranges::find(own.claimed(), claimOf(id, reward.buy_num_cnt())) != own.claimed().end();
            // Unclaimed says only that the player has bought and not yet claimed. Whether the goal
            // is reached is checked by c14107 against the total.
            reward.set_take_status(!times ? NotForThisOne : isClaimed ? Claimed : Unclaimed);
        }
    }
    return all;
}

// --- Panic buy

constexpr int kPanicPeriod = 240, kSoldEvery = 4;  // seconds

// Two sets take turns, the first with the ids from 100 on and the second from 200 on; the last seven of each are for bound gold.
struct Sold {
    // The limit is for one player and the stock for all together, both for a single period; "old"
    // is the price before the discount.
    int bid, num, old, limit, stock;
};
constexpr int kForGold = 7;
constexpr Sold kSold[2][14] = {
    {{15259, 1, 2000, 1, 40}, {14247, 1, 1500, 1, 60}, {13947, 1, 1500, 1, 60}, {35026, 1, 1000, 2, 80}, {35009, 1, 300, 5, 200},
        {22619, 2, 200, 5, kUnlimited}, {35007, 3, 200, kUnlimited, 300}, {21100, 20, 200, 5, 300}, {22617, 5, 300, 5, 200},
        {22618, 1, 200, 5, 200}, {23121, 20, 150, 9, 400}, {22625, 20, 150, 9, 400}, {35005, 2, 200, 5, 200}, {32752, 5, 250, 5, kUnlimited}},
    {{15265, 1, 2500, 1, 30}, {13347, 1, 1500, 1, 60}, {13647, 1, 1500, 1, 60}, {35027, 1, 1000, 2, 80}, {35010, 1, 400, 5, 200},
        {34000, 2, 200, 5, kUnlimited}, {35009, 2, 600, kUnlimited, 300}, {22625, 30, 200, 5, 300}, {23121, 30, 250, 5, 200},
        {22617, 3, 200, 5, 200}, {21100, 15, 150, 9, 400}, {34001, 1, 250, 9, 400}, {22618, 2, 400, 5, 200}, {35005, 3, 300, 5, kUnlimited}},
};

// Builds one set for one player. A period of 0 asks for a preview with full limits and stocks.
std::vector<msg::PanicBuyOffer> panicOffers(Player& player, int set, int64_t period) {
    Practice& practice = player.practice();
    std::vector<msg::PanicBuyOffer> all;
    for (const Sold& sold : kSold[set]) {
        // The position is read before the offer is added. It yields the id, so the fourth offer of
        // the second set is 203, and moving a row in the table also changes the id by which its
        // discount is found.
        const int at = static_cast<int>(all.size()), id = 100 * (set + 1) + at;
        msg::PanicBuyOffer& offer = all.emplace_back();
        offer.set_agroup_id(id);
        offer.set_type(at < kForGold ? Gold : BoundGold);
        offer.set_item_bid(sold.bid);
        offer.set_item_num(sold.num);
        offer.set_old_price(sold.old);
        offer.set_price(priceOf(id, sold.old));
        offer.set_person_limit(sold.limit);
        offer.set_remanent(sold.limit);
        offer.set_sell_num_rest(sold.stock);
        // The preview must stop here: saleOf() with period 0 would wipe what has been bought in
        // the present period.
        if (!period) continue;  // the next one's
        if (sold.limit != kUnlimited) offer.set_remanent(sold.limit - bought(saleOf(player, panicBuy, period), id));
        // Purchases of the others and of the players use the same stock. After 100 seconds, 25 are
        // gone by the clock; with 2 bought by players, a stock of 40 shows 13.
        const int gone = static_cast<int>(practice.time() - period) / kSoldEvery + bought(saleOf(practice, panicBuy, period), id);
        if (sold.stock != kUnlimited) offer.set_sell_num_rest(std::max(sold.stock - gone, 0));
    }
    return all;
}

msg::s14108 panicOffers(Player& player) {
    Practice& practice = player.practice();
    const int64_t period = periodOf(practice, panicBuy, kPanicPeriod);
    msg::s14108 all;
    if (!period) return all;
    // Even periods show the first set and odd ones the second: 720 seconds after the begin is
    // period 3, so the second set is on.
    const int set = static_cast<int>((period - beginOf(practice, panicBuy)) / kPanicPeriod % 2);
    const auto now = panicOffers(player, set, period), next = panicOffers(player, 1 - set, 0);
    all.mutable_kf_qianggou_infos_now()->Assign(now.begin(), now.end());
    // The preview is left out in the last period, when no other begins before the activity ends.
    if (period + kPanicPeriod < endOf(practice, panicBuy)) all.mutable_kf_qianggou_infos_next()->Assign(next.begin(), next.end());
    all.set_gold_consume(saleOf(player, panicBuy, period).gold());
    all.set_end_ts(period + kPanicPeriod);
    return all;
}

// --- Cloud shop

constexpr int kCloudPeriod = 260, kDrawn = 220;  // seconds; when its prizes are drawn
// kTarget is the number of shares at which a prize is given as often as its "awards" say. kBuyers
// is the number from which the others are counted, and kRecords the length of the list of
// purchases.
constexpr int kTarget = 100, kBuyers = 9500, kRecords = 20;

// One of the others buys each so many seconds.
struct Prize {
    // The pool is a Purse: it decides what a share costs and which items come with it. The price
    // is for one share.
    int id, pool, bid, num, awards, price, every;
};
// The ids are what the client asks for, and the first row also sets the pace of the purchases
// shown by fillRecords(). c14166 finds the pool of an award by its item, so no item may stand in
// both pools.
constexpr Prize kPrizes[] = {
    {1, Gold, 35026, 1, 2, 50, 4},
    {2, Gold, 35027, 1, 3, 40, 3},
    {3, Gold, 35010, 2, 5, 30, 3},
    {4, Gold, 35009, 5, 5, 20, 2},
    {5, Gold, 22619, 10, 10, 10, 2},
    {6, BoundGold, 34000, 2, 3, 50, 3},
    {7, BoundGold, 35007, 5, 5, 40, 3},
    {8, BoundGold, 22618, 5, 5, 30, 4},
    {9, BoundGold, 21100, 50, 10, 20, 2},
};
const msg::s14165& withEachShare() {
    static const auto all = Answers::messages(
        R"(s14165 { gold_buy_items { bid: 22625 num: 2 } gold_buy_items { bid: 21100 num: 1 } gold_buy_items { bid: 23121 num: 1 }
        gbind_buy_items { bid: 22625 num: 1 } gbind_buy_items { bid: 23121 num: 1 } })");
    return static_cast<const msg::s14165&>(*all.at(0));
}

const Prize* prizeOf(int id) {
    const auto found = std::ranges::find(kPrizes, id, &Prize::id);
    return found == std::end(kPrizes) ? nullptr : found;
}

int sharesOf(const msg::KeptCrossCloudShop& kept, int prize, int64_t rid = 0) {  // of all players, or of one
    // Each share is an entry of its own, so counting entries is enough. A rid of 0 leaves out the
    // test for the owner.
    return static_cast<int>(std::ranges::count_if(
        kept.shares(), [=](const msg::KeptCloudShare& share) { return share.prize() == prize && (!rid || share.rid() == rid); }));
}
int soldToOthers(const Practice& practice, const msg::KeptCrossCloudShop& kept, const Prize& prize) {
    // The time is capped at the draw, so a draw that comes late still counts what was sold by
    // then: at most 220 / 4 = 55 shares of the first prize.
    return static_cast<int>(std::min<int64_t>(practice.time() - kept.period(), kDrawn)) / prize.every;
}

// Whoever has more shares has more chances.
void draw(Practice& practice, msg::KeptCrossCloudShop& kept) {
    // The mark closes the sale: c14167 refuses from now on, and now() does not draw this period
    // again.
    kept.set_is_drawn(true);
    kept.clear_awards();
    for (const Prize& prize : kPrizes) {
        std::vector<int64_t> tickets;  // those of the others are below 0
        // One ticket for each share. The negative numbers keep the others apart from players,
        // whose tickets carry their rid.
        for (int i = soldToOthers(practice, kept, prize); i > 0; --i) tickets.push_back(-i);
        for (const msg::KeptCloudShare& share : kept.shares())
            if (share.prize() == prize.id) tickets.push_back(share.rid());
        // The awards grow with the tickets, rounded to the nearest whole. With 2 awards for 100
        // shares, 80 tickets give (80 * 2 * 2 + 100) / 200 = 2, and 55 give 1. There is at least
        // one, but no more than there are tickets.
        const int awards = std::min<int>(
            static_cast<int>(tickets.size()), std::max(1, (static_cast<int>(tickets.size()) * prize.awards * 2 + kTarget) / (2 * kTarget)));
        for (int i = 0; i < awards; ++i) {
            const auto at = tickets.begin() + practice.random(0, static_cast<int>(tickets.size()) - 1);
            const int64_t winner = *at;
            // Only the ticket drawn is taken out, so a player with several shares can win the same
            // prize more than once.
            tickets.erase(at);
            // Subtracting the negative ticket gives the number used by fillRecords(): ticket -7 is
            // number 9507, the buyer shown for purchase 7. A player who is not known gets an empty
            // name in the list, but still his mail.
            const auto who = winner < 0 ? somebodyElsewhere(kBuyers - static_cast<int>(winner))
                                        : knownPerson(practice, winner).value_or(msg::SceneRole());
            msg::CloudAward& award = *kept.add_awards();
            award.mutable_items()->set_bid(prize.bid);
            award.mutable_items()->set_num(prize.num);
            award.set_srv_id(who.srv_id());
            award.set_name(who.name());
            if (winner < 0) continue;
            Mails::send(practice, winner, "跨服云购", "恭喜您赢得跨服云购大奖！", Reward::list(std::vector{award.items()}));
            msg::s14168 news;
            news.set_is_award(1);
            // The mail reaches each winning player; this notice goes only to one who is found
            // here.
            if (Player* player = practice.player(winner)) player->send(news);
        }
    }
}

void fillRecords(const Practice& practice, const msg::KeptCrossCloudShop& kept, auto& records) {  // the newest first
    records = kept.records();
    // Names of the others fill the list behind the players' up to 20, from the latest purchase
    // down. Their pace is that of the first prize: after 100 seconds it starts at purchase 25.
    for (int i = soldToOthers(practice, kept, kPrizes[0]); i > 0 && records.size() < kRecords; --i) {
        const msg::SceneRole who = somebodyElsewhere(kBuyers + i);
        msg::CloudRecord& record = *records.Add();
        record.set_srv_id(who.srv_id());
        record.set_name(who.name());
    }
}

msg::s14165 cloudShop(Player& player, const msg::KeptCrossCloudShop& kept) {
    // Works on the record it is given and must not call now(), which itself calls this function
    // while it changes the period.
    Practice& practice = player.practice();
    msg::s14165 info = withEachShare();
    info.set_all_buy_num(kTarget);
    // While the activity is closed, only the items for each share and the target are filled in.
    if (!kept.period()) return info;
    const bool isOpen = !kept.is_drawn();
    // After the draw no end is set, and the prizes below are sent with status 0 until the next
    // period begins.
    if (isOpen) info.set_end_ts(kept.period() + kDrawn);
    // The third period after the first begins at 780 seconds: 780 / 260 = 3 is odd, so it has no
    // limits.
    info.set_no_limit_hours((kept.period() - beginOf(practice, crossCloudShop)) / kCloudPeriod % 2);  // every second period has no limits
    for (const Prize& prize : kPrizes) {
        msg::CloudPrize& row = *info.add_award_struct();
        row.set_id(prize.id);
        row.set_type(prize.pool);
        row.mutable_items()->set_bid(prize.bid);
        row.mutable_items()->set_num(prize.num);
        row.set_status(isOpen);
        row.set_world_buy_num(soldToOthers(practice, kept, prize) + sharesOf(kept, prize.id));
        row.set_buy_num(sharesOf(kept, prize.id, player.role().rid()));
        row.set_award_num(prize.awards);
        row.set_cost_gold(prize.price);
    }
    fillRecords(practice, kept, *info.mutable_buy_records());
    return info;
}

// Of the period that is on. When one begins or is drawn, all are told.
msg::KeptCrossCloudShop& now(Practice& practice) {
    auto& kept = practice.state<msg::KeptCrossCloudShop>();
    const int64_t period = periodOf(practice, crossCloudShop, kCloudPeriod);
    // A draw is due 220 seconds after the begin, or when a new period has come and the old one was
    // not drawn, as happens if nothing called this function in between.
    const bool isNew = kept.period() != period,
               isDue = kept.period() && !kept.is_drawn() && (isNew || practice.time() >= kept.period() + kDrawn);
    if (!isNew && !isDue) return kept;
    // Must come before Clear(), since it needs the old shares and the old period.
    if (isDue) draw(practice, kept);
    if (isNew) {
        // Clear() wipes the whole record, the mark of the draw included. The awards are carried
        // over so that c14166 can show them until the next draw.
        const auto awards = kept.awards();
        kept.Clear();
        *kept.mutable_awards() = awards;
        kept.set_period(period);
    }
    msg::s14168 news;
    news.set_refresh_type(1);
    for (Player* player : practice.players()) {
        // Built for each player anew, because it holds his own number of shares. The second
        // message goes out only when a period opens, not after a draw or at the close.
        player->send(cloudShop(*player, kept));
        if (isNew && period) player->send(news);
    }
    return kept;
}

msg::s14168 refresh(Player& player) {
    // The changing figures are taken from the full answer, so both messages agree. now() runs
    // first and may draw or begin a period.
    const msg::s14165 info = cloudShop(player, now(player.practice()));
    msg::s14168 changes;
    for (const msg::CloudPrize& prize : info.award_struct()) {
        msg::CloudChange& change = *changes.add_award_struct();
        change.set_buy_type(prize.type());
        change.set_id(prize.id());
        change.set_status(prize.status());
        change.set_world_buy_num(prize.world_buy_num());
        change.set_buy_num(prize.buy_num());
    }
    *changes.mutable_buy_records() = info.buy_records();
    return changes;
}

int mostShares(Player& player, bool isLimited) {
    int most = 0;
    // Each row holds a VIP level and a number of shares; the best row the player qualifies for
    // counts. Without limits the level is not asked, but the highest number of the table still
    // binds. Without a fitting row the result is 0.
    for (const Value& limit : GetConfig("crossServer")["misc"]["cloudBuyVipMax"].items())
        if (!isLimited || limit.at(0).toInt() <= vipLevOf(player)) most = std::max(most, limit.at(1).toInt());
    return most;
}

}  // namespace

PRACTICE_AFTER(c10200) {
    player.every(1, [&player] {
        // These two calls each second draw the prizes on time and mail unclaimed group rewards
        // without the player opening a window.
        now(player.practice());
        endGroupBuy(player);
    });
}

PRACTICE(c14105) { player.send(groupOffers(player)); }

PRACTICE(c14106) {
    const msg::s14105 offers = groupOffers(player);
    // A group buy has no common stock, so the last argument is a constant and only the player's
    // own limit can stop him.
    const std::string why = buy(player, groupBuy, periodOf(player.practice(), groupBuy, kGroupPeriod),
        offerOf(offers.kf_tuangou_infos(), request.agroup_id()), kUnlimited);
    // Made again after the purchase, so that the answer shows the new counts.
    const msg::s14105 left = groupOffers(player);
    msg::s14106 answer;
    answer.set_agroup_id(request.agroup_id());
    if (!why.empty()) return player.refuse(why, answer);
    const msg::GroupBuyOffer* offer = offerOf(left.kf_tuangou_infos(), request.agroup_id());
    answer.set_remanent(offer->remanent());
    answer.set_buy_num_total(offer->buy_num_total());
    player.grant("", answer);
    player.send(left);  // who takes part may claim from now on
}

PRACTICE(c14107) {
    const msg::s14105 offers = groupOffers(player);
    const msg::GroupBuyOffer* offer = offerOf(offers.kf_tuangou_infos(), request.agroup_id());
    msg::s14107 answer;
    // An unknown offer gives the empty list of the default message, so the loop does not run and
    // its body may use the offer without a check.
    for (const msg::GroupBuyReward& reward :
        offer ? offer->kf_tuangou_rewards() : msg::GroupBuyOffer::default_instance().kf_tuangou_rewards()) {
        // The reward must be the one asked for, be open to this player, and have its goal reached
        // by all together.
        if (reward.buy_num_cnt() != request.buy_num_cnt() || reward.take_status() || offer->buy_num_total() < reward.buy_num_cnt())
            continue;
        // Noted as claimed under the number endGroupBuy() looks for, so it is not mailed again
        // later.
        saleOf(player, groupBuy, periodOf(player.practice(), groupBuy, kGroupPeriod))
            .add_claimed(claimOf(request.agroup_id(), reward.buy_num_cnt()));
        RoleRecord::of(player).gainAll(Reward::list(reward.awd_items()));
        answer.set_code(1);
    }
    // The code stays 0 when no reward fitted; the answer is sent in either case.
    if (!answer.code()) player.say("暂时无法领取该奖励");
    player.send(answer);
}

PRACTICE(c14108) { player.send(panicOffers(player)); }

PRACTICE(c14109) {
    const msg::s14108 offers = panicOffers(player);
    // Searched among the present offers only, so an id from the preview cannot be bought early.
    const msg::PanicBuyOffer* offer = offerOf(offers.kf_qianggou_infos_now(), request.agroup_id());
    const std::string why = buy(
        player, panicBuy, periodOf(player.practice(), panicBuy, kPanicPeriod), offer, offer ? offer->sell_num_rest() : 0);
    msg::s14109 answer;
    answer.set_agroup_id(request.agroup_id());
    if (!why.empty()) return player.refuse(why, answer);
    const msg::s14108 left = panicOffers(player);
    // The pointer is set to the new list, which has the limit and stock after the purchase.
    offer = offerOf(left.kf_qianggou_infos_now(), request.agroup_id());
    answer.set_remanent(offer->remanent());
    answer.set_sell_num_rest(offer->sell_num_rest());
    player.grant("", answer);
}

PRACTICE(c14165) { player.send(cloudShop(player, now(player.practice()))); }

PRACTICE(c14166) {
    msg::s14166 answer;
    // An award does not keep its pool, so it is looked up by item among the prizes of the pool
    // asked for.
    for (const msg::CloudAward& award : now(player.practice()).awards())
        if (std::ranges::any_of(
                kPrizes, [&](const Prize& prize) { return prize.pool == request.buy_type() && prize.bid == award.items().bid(); }))
            *answer.add_award_record() = award;
    player.send(answer);
}

PRACTICE(c14167) {
    Practice& practice = player.practice();
    msg::KeptCrossCloudShop& kept = now(practice);
    const Prize* prize = prizeOf(request.id());
    // An unknown prize, a closed activity and a period already drawn get the same refusal.
    if (!prize || !kept.period() || kept.is_drawn()) return player.refuse<msg::s14167>("本期云购已开奖");
    const msg::s14165 info = cloudShop(player, kept);
    // The limit holds for each prize separately, not for all shares of the player.
    if (sharesOf(kept, prize->id, player.role().rid()) >= mostShares(player, !info.no_limit_hours()))
        return player.refuse<msg::s14167>("购买次数已达上限");
    // Paying comes after the other checks, since nothing below gives the money back.
    if (!pay(RoleRecord::of(player), prize->pool, prize->price))
        return player.refuse<msg::s14167>(prize->pool == Gold ? "元宝不足" : "绑定元宝不足");
    msg::KeptCloudShare& share = *kept.add_shares();
    share.set_rid(player.role().rid());
    share.set_prize(prize->id);
    auto& records = *kept.mutable_records();
    msg::CloudRecord& record = *records.Add();
    record.set_srv_id(player.role().srv_id());
    record.set_name(player.role().name());
    // The new record is turned from the end to the front; then the oldest, now last, is dropped if
    // there are more than 20.
    std::rotate(records.begin(), records.end() - 1, records.end());
    if (records.size() > kRecords) records.RemoveLast();
    RoleRecord::of(player).gainAll(Reward::list(prize->pool == Gold ? info.gold_buy_items() : info.gbind_buy_items()));
    player.grant<msg::s14167>();
    player.send(refresh(player));  // the client does not ask at once
}

PRACTICE(c14168) { player.send(refresh(player)); }
