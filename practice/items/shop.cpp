// The shops: how much of its goods a role can have today, this week or in a sale. Those for a limited time change every two minutes.
#include "core/config/ShopConfig.h"
#include "core/system/GetConfig.h"
#include "practice/RoleRecord.h"
#include "practice/events/Activities.h"
#include "rechargeact.pb.h"
#include "shop.pb.h"

namespace {

// A sale starts every 120 seconds and runs for 480, so up to four timed goods are on sale side by
// side; as a fifth starts, the first has just ended.
constexpr int kEachSale = 120, kSale = 480;  // seconds: from one to the next, and how long it lasts
constexpr int kMost = 999;
constexpr int kFavourable = GameConfig::ActivityIconId::favourableBuy;

int typeOf(const Value& goods) { return goods["type"].toInt(); }

// When the goods came on sale last; they take turns. 0: never.
int64_t saleBegin(const Practice& practice, int id) {
    // The position in the list of timed goods sets the turn, so adding or removing one there
    // shifts the sales of the others.
    const auto ids = ShopConfig::getShopListByType(ShopConfig::Timed);
    const auto found = std::ranges::find(ids, id);
    // An id outside the timed list gets 0, which isOnSale takes for a sale long over.
    if (found == ids.end()) return 0;
    const int64_t turn = found - ids.begin(), round = static_cast<int64_t>(ids.size()) * kEachSale;
    // The remainder is the time since this one's last start. With five goods a round is 600
    // seconds; for turn 2 at time 1000 it is (1000 + 600 - 240) % 600 = 160, so the sale began at
    // 840 and ends at 1320. Adding the round keeps the dividend from going negative.
    return practice.time() - (practice.time() + round - turn * kEachSale) % round;
}
bool isOnSale(const Practice& practice, int id) { return practice.time() < saleBegin(practice, id) + kSale; }

// What is counted since then.
int64_t periodOf(const Practice& practice, const Value& goods) {
    // Adding 3 makes the quotient change on Mondays: day 3, a Sunday, gives 6 / 7 = 0, and day 4
    // gives 7 / 7 = 1.
    constexpr int kWeek = 7, kMonday = 3;  // days; the first one of all was a Thursday
    switch (typeOf(goods)) {
        case ShopConfig::Weekly: return (practice.day() + kMonday) / kWeek;
        // The start itself is the period, so the count begins anew with each sale.
        case ShopConfig::Timed: return saleBegin(practice, goods["id"].toInt());
        case ShopConfig::Favourable: return beginOf(practice, kFavourable);
        // Goods without a daily number stay in period 0, so their count never runs out.
        default: return goods["dayNum"].toInt() ? practice.day() : 0;
    }
}

int boughtOf(const msg::KeptShop& kept, const Practice& practice, const Value& goods) {
    const auto sale = kept.goods().find(goods["id"].toInt());
    // A count from an earlier period reads as 0. The old entry stays in the map until addBought
    // overwrites it.
    return sale == kept.goods().end() || sale->second.period() != periodOf(practice, goods) ? 0 : sale->second.num();
}

int addBought(msg::KeptShop& kept, const Practice& practice, const Value& goods, int num) {
    // The old count has to be read before the new period is set, or it would pass for a current
    // one: 5 bought yesterday and 2 today would give 7, not 2.
    const int all = boughtOf(kept, practice, goods) + num;
    msg::KeptSale& sale = (*kept.mutable_goods())[goods["id"].toInt()];
    sale.set_period(periodOf(practice, goods));
    sale.set_num(all);
    return all;
}

// The most that the role can have of it; nothing: as much as it likes.
std::optional<int> limitOf(const Value& goods, int vipLev) {
    if (typeOf(goods) == ShopConfig::Weekly) {
        // Each band is the lowest VIP level, the highest one and the number allowed, with both
        // ends included.
        for (const Value& band : goods["weekNum"].items())
            if (band.at(0).toInt() <= vipLev && vipLev <= band.at(1).toInt()) return band.at(2).toInt();
        // A VIP level outside the bands may buy none. This 0 is a real limit, unlike the empty
        // result below.
        return 0;
    }
    // The first number that isn't 0 counts, so openNum goes before dayNum.
    for (const char* limit : {"openNum", "dayNum"})
        if (const int num = goods[limit].toInt()) return num;
    return {};
}

msg::s12540 stateOf(Practice::Player& player) {
    const Practice& practice = player.practice();
    const auto& kept = player.state<msg::KeptShop>();
    msg::s12540 state;
    const auto count = [&](auto* entry, const Value& goods) {
        entry->set_id(goods["id"].toInt());
        entry->set_day_num(boughtOf(kept, practice, goods));
    };
    for (const auto& [key, goods] : GetConfig("shop").entries()) {
        const int id = goods["id"].toInt(), type = typeOf(goods);
        // c13680 reports these, together with what all roles bought of them.
        if (type == ShopConfig::Favourable) continue;
        if (goods["openNum"].toInt()) count(state.add_open_list(), goods);
        else if (type == ShopConfig::Weekly) count(state.add_list(), goods);
        else if (goods["dayNum"].toInt()) count(state.add_list(), goods), state.add_reward()->set_shop_id(id);
        // Timed goods can stand in a list above for their count and also here for their end.
        if (type != ShopConfig::Timed || !isOnSale(practice, id)) continue;
        auto* sale = state.add_time_goods();
        sale->set_id(id);
        // The client gets the end of the sale; the timer in c10200 subtracts kSale again to find
        // its start.
        sale->set_timeout(saleBegin(practice, id) + kSale);
    }
    return state;
}

// An empty result means that the price has been paid, so the caller must then hand over the goods.
// Payment comes last, so that no earlier refusal costs anything.
std::string refusal(Practice::Player& player, const Value& goods, int num) {
    RoleRecord& role = RoleRecord::of(player);
    Practice& practice = player.practice();
    const int career = goods["career"].toInt(), lev = role.base().lev(), world = goods["worldNum"].toInt();
    if (!goods || num < 1 || num > kMost) return "该商品不存在";
    if (typeOf(goods) == ShopConfig::Timed && !isOnSale(practice, goods["id"].toInt())) return "该商品已下架";
    if (typeOf(goods) == ShopConfig::Favourable && !isRunning(practice, kFavourable)) return "活动尚未开启";
    if (lev < goods["levMin"].toInt() || lev > goods["levMax"].toInt()) return "等级不符，无法购买";
    if (career && career != role.base().career()) return "职业不符，无法购买";
    if (role.base().vip_lv() < goods["vip"].toInt()) return "VIP等级不足，无法购买";
    // The wish is compared with what is left: with a limit of 5 and 3 bought, asking for 3 fails
    // because 3 > 2.
    if (const auto limit = limitOf(goods, role.base().vip_lv());
        limit && num > *limit - boughtOf(player.state<msg::KeptShop>(), practice, goods))
        return "可购买次数不足";
    // The same message type is kept twice: in the player's state for the role's own purchases, in
    // the practice's state for those of all roles. A worldNum of 0 sets no limit.
    if (world && num > world - boughtOf(practice.state<msg::KeptShop>(), practice, goods)) return "该商品已售罄";
    if (!role.freeCells()) return "背包空间不足，请先整理背包";
    const Price price = ShopConfig::getPrice(goods, num);
    return role.pay(price.currency, price.num) ? "" : GameConfig::MoneyCodeMap(price.currency).name + "不足";
}

// What the player was told of.
struct ToldSales {
    // 0 until the player has asked for the shop with c12540; before that the timer sends nothing.
    int64_t time = 0;
    int day = 0;
};

}  // namespace

PRACTICE(c12540) {
    // Noted together with the full state, so that the timer reports just the sales that start
    // later.
    player.state<ToldSales>() = {player.practice().time(), player.practice().day()};
    player.send(stateOf(player));
}

PRACTICE_AFTER(c10200) {
    player.every(1, [&player] {
        const Practice& practice = player.practice();
        ToldSales& told = player.state<ToldSales>();
        if (!told.time) return;
        if (told.day != practice.day()) player.send(msg::s12544());
        msg::s12540 state = stateOf(player), news;
        news.set_type(1);
        // The end less kSale is the start. A sale that began exactly at the noted time was already
        // in the state sent then, hence the strict comparison.
        for (const msg::TimeGoods& sale : state.time_goods())
            if (sale.timeout() - kSale > told.time) *news.add_time_goods() = sale;
        // Moved on at each run, even without news, so that a sale is announced once.
        told = {practice.time(), practice.day()};
        // The full state goes first, then a message of type 1 with just the new sales.
        if (news.time_goods_size()) player.send(state), player.send(news);
    });
}

PRACTICE(c12541) {
    Practice& practice = player.practice();
    const Value& goods = ShopConfig::getShopItemInfoById(request.id());
    // This also takes the payment, so it must run once per request and before anything is counted
    // or given.
    const std::string refused = refusal(player, goods, request.num());
    msg::s12541 answer;
    answer.set_id(request.id());
    answer.set_num(request.num());
    if (!refused.empty()) return player.refuse(refused, answer);
    addBought(player.state<msg::KeptShop>(), practice, goods, request.num());
    // The reward is for one purchase; its number is multiplied, so 3 purchases of a pack of 10
    // give 30.
    const Reward bought = Reward::of(goods);
    RoleRecord::of(player).gain({itemOf(bought.bid, bought.num * request.num(), bought.bind)});
    player.grant("", answer);
    // Just the favourable goods have a count shared by all roles, and everybody present hears the
    // new total.
    if (typeOf(goods) != ShopConfig::Favourable) return;
    msg::s13681 world;
    world.set_shop_id(request.id());
    world.set_num(addBought(practice.state<msg::KeptShop>(), practice, goods, request.num()));
    for (Practice::Player* other : practice.players()) other->send(world);
}

PRACTICE(c13680) {
    msg::s13680 answer;
    for (const int id : ShopConfig::getShopListByType(ShopConfig::Favourable)) {
        const Value& goods = ShopConfig::getShopItemInfoById(id);
        const auto count = [&](auto* entry, const msg::KeptShop& kept) {
            entry->set_shop_id(id), entry->set_num(boughtOf(kept, player.practice(), goods));
        };
        // Both lists get an entry for each of the goods, in the same order, with 0 where none were
        // bought in this event.
        count(answer.add_world(), player.practice().state<msg::KeptShop>());
        count(answer.add_self(), player.state<msg::KeptShop>());
    }
    player.send(answer);
}

NEW_ROLE {
    if (role.base().lev() < 300) return;
    for (const char* currency : {"gold_bind", "assist", "kfa_honor", "kfbf_feat"}) role.addAsset(GameConfig::MoneyCodeMap(currency), 20000);
}
