// The players' market. People of the server's own sell, buy and ask for things, players trade with each other and with them.
// Goods stand for ten minutes; what is sold or ended meanwhile waits in the stall.
#include "chat.pb.h"
#include "core/config/ItemConfig.h"
#include "core/config/MarketConfig.h"
#include "core/system/GetConfig.h"
#include "market.pb.h"
#include "practice/RoleRecord.h"
#include "practice/items/Ornaments.h"
#include "practice/social/Chat.h"

using GameConfig::BagCode::Bag;

namespace {

// A trader's number is the base plus 1 to 60, so these people run from 701 to 760.
constexpr int kPeople = 700, kMostPeople = 60;  // who trade
// Counted without what players post: refresh tops up the server's own entries to these numbers,
// however many the players have.
constexpr int kOffers = 240, kWanted = 60;  // that they have at a time
// The usual term, set by goodsOf. Offers of the server's people get a shorter or equal one in
// refresh.
constexpr int kLasts = 600;  // seconds
constexpr double kStep = 5;  // between two looks at a player's stall
constexpr int kGold = 2, kCopper = 5;
// Limits for the price of a whole lot, not of one piece.
constexpr int kLeast = 2, kMost = 99999;

int64_t rule(const char* key) { return MarketConfig::getMarketValueCnf()[key]["value"].toInt64(); }
msg::KeptMarket& marketOf(Practice& practice) { return practice.state<msg::KeptMarket>(); }
// Goods still count during the second of end_ts itself; they are over from the next one on.
bool isOver(const Practice& practice, const msg::MarketGoods& goods) { return goods.end_ts() < practice.time(); }
int64_t leftOf(const msg::MarketGoods& goods) { return goods.quantity() - goods.sold_num(); }

// What buyers pay for all that is left.
int64_t priceOfRest(const msg::MarketGoods& goods) {
    // The price kept in the goods is that of the whole original lot, so the share of the sold
    // pieces is taken off here. The floor of 1 keeps the last pieces from being given away when
    // the share comes to the full price.
    return std::max<int64_t>(1, goods.price() - MarketConfig::getShare(goods.price(), goods.quantity(), goods.sold_num()));
}
// What so many are usually worth.
int64_t worthOf(int bid, int64_t num) {
    const ItemInfoVo& info = ItemConfig::infoOf(bid);
    // An item without a market price of its own falls back on the reference price of its type.
    // With neither, a piece counts as 1, so that three of them are worth 3 and no worth is zero
    // for a positive number.
    return num * std::max(1, info.marketPrice ? info.marketPrice : MarketConfig::getReferencePrice(info.goodsType));
}

// Why an item can't change hands; "" when it can.
std::string refusal(const msg::BagItem& item) {
    // An empty text means that the item may be traded, so callers test the result with empty().
    if (item.bind()) return "绑定的物品无法交易";
    if (!ItemConfig::isCanTrade(item.bid())) return "该物品无法交易";
    // One trace of work on the item is enough to refuse it: strengthening, a set, jewels, washed
    // attributes or a jewel with a level.
    const bool isForged = item.strengthen_level() || item.taozhuang_id() || item.jewels_size() || item.wash_attrs_size() ||
        item.jinglian_jewel().lev();
    return isForged ? "锻造过的装备不能上架" : "";
}

// What the player has, in the bag and in that of the ornaments.
std::vector<msg::BagItem> heldBy(Practice::Player& player) {
    const auto& bag = RoleRecord::of(player).bag().items();
    // These are copies, so callers can take things from the player while they still read the list.
    // The bag is put in front of the ornaments, which makes it the first source when a request is
    // filled from several stacks.
    std::vector<msg::BagItem> items = Ornaments::held(player);
    items.insert(items.begin(), bag.begin(), bag.end());
    return items;
}
void takeFrom(Practice::Player& player, int64_t id, int64_t num) {
    // An id that the bag doesn't know is taken to be an ornament. That call gets no number, so num
    // matters for stacks in the bag alone.
    if (!RoleRecord::of(player).item(Bag, id)) return Ornaments::take(player, id);
    msg::ItemSale part;
    part.set_id(id);
    part.set_num(num);
    RoleRecord::of(player).take(Bag, {part});
}

msg::KeptGoods* offerOf(msg::KeptMarket& market, int64_t id) {
    // The pointer leads into the kept list itself, so changes through it stay. It must not be used
    // once that offer has been removed.
    const auto found = std::ranges::find(*market.mutable_offers(), id, [](const msg::KeptGoods& offer) { return offer.goods().goods_id(); });
    return found == market.mutable_offers()->end() ? nullptr : &*found;
}
msg::KeptGoods* offerOf(Practice::Player& player, int64_t id) {
    msg::KeptGoods* offer = offerOf(marketOf(player.practice()), id);
    // Somebody else's offer gives the same null as a missing one, so handlers of the own stall
    // need no further check of the owner.
    return offer && offer->goods().rid() == player.role().rid() ? offer : nullptr;
}
void remove(msg::KeptMarket& market, int64_t id) {
    auto& offers = *market.mutable_offers();
    // The id must be in the list, since the found place goes to erase without a check. Callers
    // have looked the offer up before.
    offers.erase(std::ranges::find(offers, id, [](const msg::KeptGoods& offer) { return offer.goods().goods_id(); }));
}
msg::MarketGoods* requestOf(msg::KeptMarket& market, int64_t id) {
    // Requests are kept as bare goods, without the item that an offer carries, hence a lookup of
    // their own.
    const auto found = std::ranges::find(*market.mutable_wanted(), id, &msg::MarketGoods::goods_id);
    return found == market.mutable_wanted()->end() ? nullptr : &*found;
}
void removeRequest(msg::KeptMarket& market, int64_t id) {
    auto& wanted = *market.mutable_wanted();
    // As with offers, the request must exist, and pointers to it are dead afterwards.
    wanted.erase(std::ranges::find(wanted, id, &msg::MarketGoods::goods_id));
}

msg::MarketGoods goodsOf(Practice& practice, const msg::SceneRole& who, const msg::BagItem& item, int64_t price) {
    msg::KeptMarket& market = marketOf(practice);
    // The counter is part of the kept state and only goes up here, so offers and requests share
    // one series of ids and a removed id isn't given out again.
    market.set_last_id(market.last_id() + 1);
    msg::MarketGoods goods;
    goods.set_goods_id(market.last_id());
    goods.set_bid(item.bid());
    goods.set_quantity(item.quantity());
    // Whatever the caller asks is brought into the range: 1 becomes 2, and 150000 becomes 99999.
    // Sold and collected numbers aren't set, so they begin at zero.
    goods.set_price(std::clamp<int64_t>(price, kLeast, kMost));
    goods.set_chuanqi_star(item.chuanqi_star());
    goods.mutable_chuanqi_ids()->CopyFrom(item.chuanqi_ids());
    // The type is copied into the goods, so lists can filter and count by it without another
    // lookup.
    goods.set_goods_type(ItemConfig::infoOf(item.bid()).goodsType);
    goods.set_end_ts(practice.time() + kLasts);
    goods.set_name(who.name());
    goods.set_rid(who.rid());
    goods.set_srv_id(who.srv_id());
    return goods;
}

// --- Its people

msg::SceneRole trader(Practice& practice) { return somebody(kPeople + practice.random(1, kMostPeople)); }
// They take what a thing is worth or more, and give no more than that: nobody can live by buying from some and selling to others.
int64_t priceAsked(Practice& practice, int64_t worth) { return worth * practice.random(100, 140) / 100; }
// Whole numbers round down: a worth of 7 at 60 percent is 420 / 100, that is 4. What falls below
// the least price is raised by goodsOf.
int64_t pricePaid(Practice& practice, int64_t worth) { return worth * practice.random(60, 100) / 100; }
const Value& anyOf(Practice& practice, const Value& rows) {
    // Rows must not be empty, or the range would be 0 to -1. Both lists that refresh draws from
    // are checked before.
    return rows.at(static_cast<size_t>(practice.random(0, static_cast<int>(rows.size()) - 1)));
}

// New goods and requests of theirs take the places of those whose time is over.
void refresh(Practice& practice) {
    msg::KeptMarket& market = marketOf(practice);
    // Many handlers call this, but the work is done once for each value of the practice's clock.
    if (market.time() == practice.time()) return;
    market.set_time(practice.time());
    // Goods of players are left alone even when their time is over: an offer still holds the item
    // and uncollected gold, and a request still holds the deposit. They go when the owner acts or
    // visit settles them.
    const auto isPast = [&](const msg::MarketGoods& goods) { return isSomebody(goods.rid()) && isOver(practice, goods); };
    auto& offers = *market.mutable_offers();
    auto& wanted = *market.mutable_wanted();
    offers.erase(std::remove_if(offers.begin(), offers.end(), [&](const auto& offer) { return isPast(offer.goods()); }), offers.end());
    wanted.erase(std::remove_if(wanted.begin(), wanted.end(), isPast), wanted.end());
    const Value& catalogue = GetConfig("buyMarketItem");
    // Without a catalogue the old entries are still cleared, but nothing new can be drawn.
    if (catalogue.empty()) return;
    const auto theirs = [](const auto& goods) { return isSomebody(goods.rid()); };
    // Counted after the clearing, so the loop adds just what is missing: with 230 left it runs ten
    // times.
    for (auto has = std::ranges::count_if(offers, [&](const auto& offer) { return theirs(offer.goods()); }); has < kOffers; ++has) {
        const Value& row = anyOf(practice, catalogue);
        // The lot is capped by the row and by 20: a limit of 5 gives 1 to 5 pieces, a limit of 99
        // gives 1 to 20.
        msg::BagItem item = itemOf(row["itemBid"].toInt(), practice.random(1, std::min(row["limitNum"].toInt(), 20)));
        // This has to come before goodsOf, which copies the star and the legendary ids from the
        // item into the goods that buyers see.
        if (ItemConfig::isEquipItem(item.bid())) makeLegendary(item);
        msg::KeptGoods& offer = *offers.Add();
        *offer.mutable_goods() = goodsOf(practice, trader(practice), item, priceAsked(practice, worthOf(item.bid(), item.quantity())));
        // Replaces the full term with one of 60 to 600 seconds, so that offers made in the same
        // moment don't all end together.
        offer.mutable_goods()->set_end_ts(practice.time() + practice.random(60, kLasts));
        *offer.mutable_item() = item;
    }
    // Requests keep the full term from goodsOf, and their lots stop at 10 pieces.
    for (auto has = std::ranges::count_if(wanted, theirs); has < kWanted; ++has) {
        const Value& row = anyOf(practice, catalogue);
        msg::BagItem item = itemOf(row["itemBid"].toInt(), practice.random(1, std::min(row["limitNum"].toInt(), 10)));
        // Where the row lists stars, the request names one of them, since a seller's item must
        // match the star exactly.
        if (!row["star"].empty()) item.set_chuanqi_star(anyOf(practice, row["star"]).toInt());
        *wanted.Add() = goodsOf(practice, trader(practice), item, pricePaid(practice, worthOf(item.bid(), item.quantity())));
    }
}

// Some of them always ask for what the player could sell.
void askFor(Practice::Player& player) {
    // Counted in stacks that have a buyer, not in requests.
    constexpr int kMostAsked = 3;
    Practice& practice = player.practice();
    auto& wanted = *marketOf(practice).mutable_wanted();
    // Must outlive items, which holds pointers into it.
    const std::vector<msg::BagItem> held = heldBy(player);
    std::vector<const msg::BagItem*> items;
    for (const msg::BagItem& item : held)
        if (refusal(item).empty() && MarketConfig::getBuyItemDataByItemBid(item.bid())) items.push_back(&item);
    // Builds the test whether a request of the server's people can be met from this one stack:
    // same item, same star, and no more pieces than the stack has.
    const auto isFor = [](const msg::BagItem& item) {
        return [&item](const msg::MarketGoods& request) {
            return isSomebody(request.rid()) && request.bid() == item.bid() && request.chuanqi_star() == item.chuanqi_star() &&
                request.quantity() <= item.quantity();
        };
    };
    // One request can serve two equal stacks, and both are counted then.
    auto asked = std::ranges::count_if(items, [&](const msg::BagItem* item) { return std::ranges::any_of(wanted, isFor(*item)); });
    for (const msg::BagItem* item : items) {
        if (asked >= kMostAsked) return;
        // Asked again inside the loop because a request added for an earlier stack may also fit
        // this one. Two equal stacks thus lead to one new request.
        if (std::ranges::any_of(wanted, isFor(*item))) continue;
        msg::BagItem one = *item;
        // A single piece can be delivered from any stack, whatever its size.
        one.set_quantity(1);
        *wanted.Add() = goodsOf(practice, trader(practice), one, pricePaid(practice, worthOf(item->bid(), 1)));
        ++asked;
    }
}

// --- Trade

void tellStall(Practice& practice, const msg::MarketGoods& goods) {
    Practice::Player* seller = practice.player(goods.rid());
    msg::s11528 news;
    *news.add_goods() = goods;
    // A seller who isn't there gets no message; the numbers are kept in the offer and are seen
    // when the stall is opened.
    if (seller) seller->send(news);
}

void sold(Practice& practice, msg::KeptGoods& offer, int64_t num) {
    msg::MarketGoods& goods = *offer.mutable_goods();
    // The number has to be raised first, because leftOf on the next line reads it. Callers make
    // sure that num is no more than what is left.
    goods.set_sold_num(goods.sold_num() + num);
    goods.set_is_sold(!leftOf(goods));
    tellStall(practice, goods);
    if (isSomebody(goods.rid())) return;  // players want to know what they may ask for
    auto& sales = (*marketOf(practice).mutable_sales())[goods.bid()];
    msg::MarketSale sale;
    // The record holds the price of one piece, rounded down: a lot of 3 for 100 is noted as 33.
    sale.set_price(goods.price() / goods.quantity());
    sale.set_chuanqi_star(goods.chuanqi_star());
    sales.set_item_bid(goods.bid());
    sales.set_last_sold_price(sale.price());
    *sales.add_lately_sell() = sale;
    // The newest sale is at the end, so dropping the first when there are six leaves the last
    // five.
    if (sales.lately_sell_size() > 5) sales.mutable_lately_sell()->erase(sales.lately_sell().begin());
}

// To somebody who may be offline: it waits for him.
void deliver(Practice& practice, int64_t rid, const msg::BagItem* item, int64_t gold) {
    // The server's people have no bag to fill, so what they bought simply vanishes here.
    if (isSomebody(rid)) return;
    // The entry is made on first use. Items line up in it and gold adds up until handOver empties
    // it.
    msg::KeptDue& due = (*marketOf(practice).mutable_due())[rid];
    if (item) *due.add_items() = *item;
    due.set_gold(due.gold() + gold);
}
void handOver(Practice::Player& player) {
    auto& all = *marketOf(player.practice()).mutable_due();
    const auto found = all.find(player.role().rid());
    if (found == all.end()) return;
    RoleRecord& role = RoleRecord::of(player);
    // Copied because the erase on the next line destroys the entry. With the entry gone before
    // anything is given, the same goods can't be handed out twice.
    const msg::KeptDue due = found->second;
    all.erase(found);
    // Gold comes in here just from requests that ran out, where visit returns the price paid in
    // advance. That is why the words speak of a deposit.
    if (due.gold()) role.addAsset(kGold, due.gold()), player.say(fmt::format("求购已到期，退还押金{}元宝", due.gold()));
    for (const msg::BagItem& item : due.items()) player.say(fmt::format("您求购的{}已购得", ItemConfig::infoOf(item.bid()).name));
    role.gain({due.items().begin(), due.items().end()});
}

void tellRequests(Practice::Player& player) {
    // The whole list goes out each time, even an empty one, so the client can replace what it
    // shows. Requests that are over stay in it until visit has settled them.
    msg::s11536 own;
    for (const msg::MarketGoods& request : marketOf(player.practice()).wanted())
        if (request.rid() == player.role().rid()) *own.add_goods() = request;
    player.send(own);
}

// What its people do with a player's goods and requests, as long as the price is fair.
void visit(Practice::Player& player) {
    Practice& practice = player.practice();
    msg::KeptMarket& market = marketOf(practice);
    const int64_t rid = player.role().rid();
    for (msg::KeptGoods& offer : *market.mutable_offers()) {
        const msg::MarketGoods& goods = offer.goods();
        // Compares whole lots. A price equal to the usual worth is still fair; one gold above it
        // and nobody of the server's people buys.
        const bool isDear = goods.price() > worthOf(goods.bid(), goods.quantity());
        // The dice come last, so they are thrown just for goods that can be sold. One chance in
        // eight every five seconds means a sale about every forty seconds on average.
        if (goods.rid() != rid || !leftOf(goods) || isOver(practice, goods) || isDear || practice.random(1, 8) > 1) continue;
        // Anything from one piece to the rest of the lot goes at once. The offer stays in the list
        // even when sold out, so the loop may go on.
        sold(practice, offer, practice.random(1, static_cast<int>(leftOf(goods))));
    }
    // Ids are gathered first, since removing requests inside the loop would upset the iteration.
    std::vector<int64_t> done;
    for (const msg::MarketGoods& request : market.wanted()) {
        if (request.rid() != rid) continue;
        // Checked before the end of the term, so a request whose time has just run out can still
        // be served in this round instead of being paid back.
        const bool isServed = request.price() >= worthOf(request.bid(), request.quantity()) && practice.random(1, 10) == 1;
        if (!isServed && !isOver(practice, request)) continue;
        msg::BagItem item = itemOf(request.bid(), request.quantity());
        // Equipment is made at the moment of delivery, with the star that was asked for.
        if (ItemConfig::isEquipItem(request.bid())) makeLegendary(item, request.chuanqi_star());
        // Either the item or the whole deposit goes to the waiting goods, never both.
        isServed ? deliver(practice, rid, &item, 0) : deliver(practice, rid, nullptr, request.price());
        done.push_back(request.goods_id());
    }
    for (const int64_t id : done) removeRequest(market, id);
    if (!done.empty()) tellRequests(player);
    // Called even if nothing happened in this round: goods that came in while the player was away
    // are handed over here, too.
    handOver(player);
}

void advertise(Practice& practice, const msg::SceneRole& who, const msg::MarketGoods& goods) {
    msg::s11010 line;
    *line.mutable_said() = saidBy(who, GameConfig::ChatChannel::world);
    *line.mutable_said()->add_msg() = partOf(GameConfig::ChatEvent::text, "低价出售，先到先得：");
    *line.mutable_said()->add_msg() = partOf(GameConfig::ChatEvent::marketAd, fmt::format("[{}]", ItemConfig::infoOf(goods.bid()).name),
        {std::to_string(goods.rid()), goods.srv_id(), std::to_string(goods.goods_id())});
    // Each player in the practice gets the line, the advertiser included.
    for (Practice::Player* player : practice.players()) player->send(line);
}

// --- Lists

template <class Query> bool fits(const Query& query, const msg::MarketGoods& goods) {
    const ItemInfoVo& info = ItemConfig::infoOf(goods.bid());
    // The value All in a query stands for no restriction on that field.
    const auto is = [](int wanted, int value) { return wanted == MarketConfig::All || wanted == value; };
    // Some queries have no star field; for those this check isn't compiled at all.
    if constexpr (requires { query.star(); })
        if (!is(query.star(), goods.chuanqi_star())) return false;
    // An empty list of items restricts nothing; otherwise the goods must be one of those named.
    if (query.item_bid_size() && std::ranges::count(query.item_bid(), goods.bid()) == 0) return false;
    return is(query.goods_type(), goods.goods_type()) && is(query.quality(), info.quality) && is(query.stage(), info.itemStage);
}

template <class Query, class Answer> void addPage(const Query& query, const std::vector<msg::MarketGoods>& all, Answer& answer) {
    // The places on a page count from 1, the vector from 0.
    for (const int i : placesOn(query.index(), query.num(), static_cast<int>(all.size())))
        *answer.add_goods() = all[static_cast<size_t>(i - 1)];
}

// As buyers see it.
msg::MarketGoods shownTo(const msg::KeptGoods& offer) {
    // A copy, because the kept price must stay that of the whole lot: shares and proceeds are
    // worked out from it.
    msg::MarketGoods goods = offer.goods();
    goods.set_price(priceOfRest(goods));
    return goods;
}
std::vector<msg::MarketGoods> onSale(Practice::Player& player, int group) {
    // Must come before the loop, so that the lists hold fresh offers. The result consists of
    // copies whose price is already that of the rest.
    refresh(player.practice());
    std::vector<msg::MarketGoods> all;
    for (const msg::KeptGoods& offer : marketOf(player.practice()).offers()) {
        const msg::MarketGoods& goods = offer.goods();
        // Sold-out and ended goods of players are still in the kept list and have to be skipped.
        // The own goods are shown by the stall instead.
        if (goods.rid() == player.role().rid() || !leftOf(goods) || isOver(player.practice(), goods)) continue;
        if (MarketConfig::getSmallType(group, goods.goods_type())) all.push_back(shownTo(offer));
    }
    return all;
}
std::vector<msg::MarketGoods> wanted(Practice::Player& player, int group) {
    refresh(player.practice());
    // After refresh, so that requests which have just ended aren't taken for ones that still serve
    // the player's items.
    askFor(player);
    std::vector<msg::MarketGoods> all;
    for (const msg::MarketGoods& request : marketOf(player.practice()).wanted()) {
        // Two group numbers are special, all requests and the player's own. Any other is looked up
        // with the type of the goods, and there the own requests may appear as well.
        const bool isIn = group == MarketConfig::AllRequests ||
            (group == MarketConfig::OwnRequests ? request.rid() == player.role().rid()
                                                : static_cast<bool>(MarketConfig::getBuySmallType(group, request.goods_type())));
        if (isIn && !isOver(player.practice(), request)) all.push_back(request);
    }
    return all;
}

template <class Answer> void sendCounts(Practice::Player& player, int group, const std::vector<msg::MarketGoods>& all) {
    // The entry under All begins with the total, then each type gets its own count. Three goods of
    // types 4, 4 and 7 give 3 in total, 2 and 1; types without goods are not listed.
    std::map<int, int> counts{{MarketConfig::All, static_cast<int>(all.size())}};
    for (const msg::MarketGoods& goods : all) ++counts[goods.goods_type()];
    Answer answer;
    answer.set_group_id(group);
    for (const auto& [type, num] : counts) {
        auto* count = answer.add_list();
        count->set_goods_type(type);
        count->set_num(num);
    }
    player.send(answer);
}

int freeAdverts(Practice::Player& player) {
    // Paid adverts are counted too, so the difference can go below zero: with 3 free ones and 5
    // placed, the answer is 0 and not -2.
    return std::max(0, static_cast<int>(rule("daily_free_ad")) - player.today<msg::KeptStall>().adverts());
}

std::string refusal(Practice::Player& player, const msg::c11522& request, const msg::BagItem* item) {
    // A null item means that the player doesn't hold it. This test has to be first, as the next
    // ones read the item.
    if (!item || request.quantity() < 1 || request.quantity() > item->quantity()) return "物品不存在";
    if (std::string why = refusal(*item); !why.empty()) return why;
    if (request.price() < kLeast || request.price() > kMost) return "价格不合理";
    // Sold-out and ended offers count as well: they keep their place in the stall until the player
    // collects or takes them back.
    const auto has = std::ranges::count_if(
        marketOf(player.practice()).offers(), [&](const auto& offer) { return offer.goods().rid() == player.role().rid(); });
    return has < MarketConfig::getSellPosLimit() ? "" : "摊位已满";
}

}  // namespace

PRACTICE_AFTER(c10200) {
    // The timers hold the player by reference, so they must not run longer than he exists.
    player.every(kStep, [&player] { visit(player); });
    // 37 steps of 5 seconds: one advert every 185 seconds for each player's timer.
    player.every(37 * kStep, [&player] {
        if (player.practice().isChatQuiet) return;
        refresh(player.practice());
        const auto& offers = marketOf(player.practice()).offers();
        // The first in the list is the oldest, since new offers are added at the end.
        if (const auto one = std::ranges::find_if(offers, [](const auto& offer) { return isSomebody(offer.goods().rid()); });
            one != offers.end())
            advertise(player.practice(), *personOf(player.practice(), one->goods().rid()), one->goods());
    });
}

// --- Goods of others

PRACTICE(c11520) {
    std::vector<msg::MarketGoods> all = onSale(player, request.group_id());
    std::erase_if(all, [&](const msg::MarketGoods& goods) { return !fits(request, goods); });
    std::map<int64_t, double> values;  // by what they are sorted: price of one, of all, or score
    for (const msg::MarketGoods& goods : all) {
        // onSale has already reduced the price to that of the rest, so dividing it by the pieces
        // left gives the price of one. Goods with none left aren't in the list, so the divisor
        // isn't zero.
        const auto price = static_cast<double>(goods.price()),
                   score = static_cast<double>(offerOf(marketOf(player.practice()), goods.goods_id())->item().eqm_bscore());
        // Half of the sort type picks the value, its last bit the direction. Type 3 gives 3 / 2 =
        // 1, the price of all, and 3 % 2 = 1, the highest first; 4 and 5 sort by score.
        values[goods.goods_id()] = request.sort_type() / 2 == 0 ? price / static_cast<double>(leftOf(goods))
            : request.sort_type() / 2 == 1                      ? price
                                                                : score;
    }
    // Equal values keep the order of the list, so goods don't jump between pages while the list is
    // unchanged.
    std::ranges::stable_sort(all, [&](const msg::MarketGoods& a, const msg::MarketGoods& b) {
        const double one = values[a.goods_id()], other = values[b.goods_id()];
        return request.sort_type() % 2 ? one > other : one < other;
    });
    msg::s11520 answer;
    answer.set_group_id(request.group_id());
    // The number of all that fit, not of those on this page.
    answer.set_total_num(static_cast<int>(all.size()));
    addPage(request, all, answer);
    player.send(answer);
}

PRACTICE(c11524) {
    // Codes for the client. Refusals without a code of their own are sent as 0.
    enum { All = 1, Some, Gone, Fewer, OtherPrice, NoGold };
    RoleRecord& role = RoleRecord::of(player);
    msg::KeptMarket& market = marketOf(player.practice());
    msg::KeptGoods* offer = offerOf(market, request.goods_id());
    msg::s11524 answer;
    answer.set_goods_id(request.goods_id());
    // Sends the answer as filled so far, so refusals after the price is set also tell the client
    // the present state.
    const auto reply = [&](int code, const char* words) {
        answer.set_code(code);
        answer.set_msg(words);
        player.send(answer);
    };
    if (!offer || !leftOf(offer->goods()) || isOver(player.practice(), offer->goods())) return reply(Gone, "该商品已售出或下架");
    // A reference to the kept goods: after sold it shows the new numbers.
    const msg::MarketGoods& goods = offer->goods();
    // Taken before the sale on purpose: the last line compares with what was left then, when the
    // offer itself may be gone.
    const int64_t left = leftOf(goods), all = priceOfRest(goods);
    answer.set_sold_num(goods.sold_num());
    answer.set_price(all);
    if (goods.rid() == player.role().rid()) return reply(0, "不能购买自己的商品");
    if (request.num() < 1) return reply(0, "请选择购买数量");
    if (request.num() > left) return reply(Fewer, "该商品剩余数量不足");
    // The buyer must have seen the present price of the rest. If someone bought a part or the
    // seller changed the price meanwhile, nothing is charged and the new price goes back.
    if (request.look_price() != all) return reply(OtherPrice, "该商品价格已变化");
    if (!role.hasRoomFor(goods.bid())) return reply(0, "背包空间不足，请先整理背包");
    // Paying is the last check, since it takes the gold. Whoever buys the rest pays exactly the
    // price shown; a part costs its share of that price, but at least 1.
    if (!role.pay(kGold, request.num() == left ? all : std::max<int64_t>(1, MarketConfig::getShare(all, left, request.num()))))
        return reply(NoGold, "元宝不足");
    // Copied before the offer may be removed below.
    msg::BagItem item = offer->item();
    item.set_quantity(request.num());
    sold(player.practice(), *offer, request.num());
    answer.set_sold_num(goods.sold_num());
    answer.set_price(priceOfRest(goods));
    // A player's sold-out offer stays, because its proceeds are still to be collected. For the
    // server's people nobody collects, so it goes at once, and goods and offer must not be read
    // after this.
    if (isSomebody(goods.rid()) && goods.is_sold()) remove(market, request.goods_id());
    role.gain({item});
    reply(request.num() == left ? All : Some, "购买成功");
}

PRACTICE(c11530) {
    msg::s11530 answer;
    const auto seller = knownPerson(player.practice(), request.rid());
    answer.set_goods_id(request.goods_id());
    for (const msg::KeptGoods& offer : marketOf(player.practice()).offers())
        if (offer.goods().rid() == request.rid() && leftOf(offer.goods()) && !isOver(player.practice(), offer.goods()))
            *answer.add_goods() = shownTo(offer);
    // An unknown seller and an empty shop get the same refusal. The check of seller protects the
    // next line.
    if (!seller || answer.goods().empty()) return player.refuse("该店铺的商品已全部售出", answer);
    answer.set_role_name(seller->name());
    player.grant("", answer);
}

PRACTICE(c11533) { sendCounts<msg::s11533>(player, request.group_id(), onSale(player, request.group_id())); }
// Answered with an empty message; nothing is looked up or changed.
PRACTICE(c11527) { player.send(msg::s11527()); }

// --- The own stall

PRACTICE(c11521) {
    msg::s11521 answer;
    answer.set_free_ad(freeAdverts(player));
    // Unlike what buyers get, this includes sold-out and ended goods and leaves the price at that
    // of the whole lot.
    for (const msg::KeptGoods& offer : marketOf(player.practice()).offers())
        if (offer.goods().rid() == player.role().rid()) *answer.add_goods() = offer.goods();
    player.send(answer);
}

PRACTICE(c11522) {
    msg::s11522 answer;
    answer.set_free_ad(freeAdverts(player));
    const std::vector<msg::BagItem> held = heldBy(player);
    // The place points into held, which therefore has to live until the item has been copied into
    // the offer.
    const auto item = std::ranges::find(held, request.item_id(), &msg::BagItem::id);
    if (const std::string refused = refusal(player, request, item == held.end() ? nullptr : &*item); !refused.empty())
        return player.refuse(refused, answer);
    msg::KeptGoods& offer = *marketOf(player.practice()).add_offers();
    *offer.mutable_item() = *item;
    // Set before goodsOf is called, which takes the quantity of the lot from this item.
    offer.mutable_item()->set_quantity(request.quantity());
    *offer.mutable_goods() = goodsOf(player.practice(), seenAs(player), offer.item(), request.price());
    // The copy in the offer is complete by now, so the pieces can leave the player.
    takeFrom(player, request.item_id(), request.quantity());
    player.grant("上架成功", answer);
    tellStall(player.practice(), offer.goods());
}

static int64_t collect(Practice::Player& player, msg::MarketGoods& goods) {
    RoleRecord& role = RoleRecord::of(player);
    // The share for pieces whose proceeds were collected earlier.
    const int64_t before = MarketConfig::getShare(goods.price(), goods.quantity(), goods.profit_num());
    // Of 10 pieces with 4 already collected, 7 sold give the share of 3. When all 10 are sold, the
    // seller gets the full price less the share of those 4, so what rounding left over comes with
    // the last payment.
    const int64_t due = goods.is_sold() ? goods.price() - before
                                        : MarketConfig::getShare(goods.price(), goods.quantity(), goods.sold_num() - goods.profit_num());
    const int64_t gold = MarketConfig::getProceeds(due, role.base().vip_lv());
    // Marks the sold pieces as collected. Without it the next call would pay for them again.
    goods.set_profit_num(goods.sold_num());
    role.addAsset(kGold, gold);
    msg::KeptStall& today = player.today<msg::KeptStall>();
    // The day's sum counts what the player really received, after getProceeds.
    today.set_gold(today.gold() + gold);
    msg::s11526 sum;
    sum.set_gold(today.gold());
    player.send(sum);
    return gold;
}

PRACTICE(c11523) {
    RoleRecord& role = RoleRecord::of(player);
    msg::KeptGoods* offer = offerOf(player, request.goods_id());
    msg::s11523 answer;
    answer.set_goods_id(request.goods_id());
    // Goods whose time is over may be taken back like any others; just a sold-out lot has nothing
    // to return.
    if (!offer || !leftOf(offer->goods())) return player.refuse("该商品已售出", answer);
    if (!role.hasRoomFor(offer->item().bid())) return player.refuse("背包空间不足，请先整理背包", answer);
    // Pays what is still open first, as the record of sold pieces disappears with the offer.
    if (offer->goods().sold_num() > offer->goods().profit_num()) collect(player, *offer->mutable_goods());
    msg::BagItem item = offer->item();
    item.set_quantity(leftOf(offer->goods()));
    remove(marketOf(player.practice()), request.goods_id());
    role.gain({item});
    player.grant("物品已取回", answer);
}

PRACTICE(c11525) {
    enum { All = 1, Part };
    msg::KeptGoods* offer = offerOf(player, request.goods_id());
    msg::s11525 answer;
    answer.set_goods_id(request.goods_id());
    // Equal numbers mean that no piece was sold since the last collection.
    if (!offer || offer->goods().sold_num() == offer->goods().profit_num()) return player.refuse("没有可以领取的收益", answer);
    const int64_t gold = collect(player, *offer->mutable_goods());
    answer.set_code(offer->goods().is_sold() ? All : Part);
    answer.set_msg(fmt::format("获得{}元宝", gold));
    answer.set_profit_num(offer->goods().profit_num());
    // Comes after the answer is filled from the offer. A lot that still has pieces keeps its place
    // and can be collected from again.
    if (offer->goods().is_sold()) remove(marketOf(player.practice()), request.goods_id());
    player.send(answer);
}

PRACTICE(c11526) {
    msg::s11526 answer;
    answer.set_gold(player.today<msg::KeptStall>().gold());
    player.send(answer);
}

PRACTICE(c11529) {
    msg::s11529 answer;
    msg::KeptGoods* offer = offerOf(player, request.goods_id());
    answer.set_free_ad(freeAdverts(player));
    if (!offer || !leftOf(offer->goods()) || isOver(player.practice(), offer->goods())) return player.refuse("该商品已售出或到期", answer);
    // Gold is asked for just when no free advert is left; the first test stops the payment
    // otherwise.
    if (!answer.free_ad() && !RoleRecord::of(player).pay(kGold, rule("ad_cost_gold"))) return player.refuse("元宝不足", answer);
    msg::KeptStall& today = player.today<msg::KeptStall>();
    today.set_adverts(today.adverts() + 1);
    // Worked out again because the advert just counted may have used up a free one.
    answer.set_free_ad(freeAdverts(player));
    player.grant("宣传成功", answer);
    advertise(player.practice(), seenAs(player), offer->goods());
}

PRACTICE(c11531) {
    msg::s11531 answer;
    msg::KeptGoods* offer = offerOf(player, request.goods_id());
    answer.set_goods_id(request.goods_id());
    // One sold piece fixes the price: shares for buyer and seller are worked out from a single
    // price for the whole lot, and a change would alter what was already sold.
    if (!offer || offer->goods().sold_num() || isOver(player.practice(), offer->goods())) return player.refuse("该商品不能改价", answer);
    if (request.price() < kLeast || request.price() > kMost) return player.refuse("价格不合理", answer);
    // The fee is taken after the other checks, so a refused change costs nothing.
    if (!RoleRecord::of(player).pay(kCopper, rule("change_price_coin"))) return player.refuse("铜钱不足", answer);
    offer->mutable_goods()->set_price(request.price());
    answer.set_price(request.price());
    player.grant("改价成功", answer);
}

PRACTICE(c11532) {
    // Sent as the last price when the item has no record of sales.
    constexpr int64_t kNeverSold = 999999;
    const auto& sales = marketOf(player.practice()).sales();
    const auto found = sales.find(request.item_bid());
    msg::s11532 answer;
    if (found != sales.end()) answer = found->second;
    else answer.set_item_bid(request.item_bid()), answer.set_last_sold_price(kNeverSold);
    player.send(answer);
}

// --- Purchase requests

PRACTICE(c11534) {
    std::vector<msg::MarketGoods> all = wanted(player, request.group_id());
    std::erase_if(all, [&](const msg::MarketGoods& goods) { return !fits(request, goods); });
    // 1 puts the cheapest first and 2 the dearest; any other number leaves the order of the list.
    if (request.sort_type() == 1) std::ranges::stable_sort(all, std::less(), &msg::MarketGoods::price);
    if (request.sort_type() == 2) std::ranges::stable_sort(all, std::greater(), &msg::MarketGoods::price);
    msg::s11534 answer;
    addPage(request, all, answer);
    player.send(answer);
}
PRACTICE(c11535) { sendCounts<msg::s11535>(player, request.group_id(), wanted(player, request.group_id())); }
PRACTICE(c11536) { tellRequests(player); }
PRACTICE(c11540) {
    msg::s11540 answer;
    answer.set_group_id(request.group_id());
    // Ended requests aren't counted, but those that askFor has just added are.
    answer.set_num(static_cast<int>(wanted(player, request.group_id()).size()));
    player.send(answer);
}

PRACTICE(c11537) {
    const Value& row = MarketConfig::getBuyItemDataByItemBid(request.item_bid());
    // No choice of star is treated as star 0, which then has to be in the item's list if it has
    // one.
    const int star = request.star() == MarketConfig::All ? 0 : request.star();
    const auto& stars = row["star"].items();
    if (!row || request.quantity() < 1 || request.quantity() > row["limitNum"].toInt64())
        return player.refuse<msg::s11537>("该物品无法求购");
    if (!stars.empty() && std::ranges::none_of(stars, [star](const Value& one) { return one.toInt() == star; }))
        return player.refuse<msg::s11537>("请选择星级");
    if (request.price() < kLeast) return player.refuse<msg::s11537>("价格不合理");
    // Requests that are over don't count against the limit, even if visit hasn't settled them yet.
    if (static_cast<int64_t>(wanted(player, MarketConfig::OwnRequests).size()) >= rule("buy_num_limit"))
        return player.refuse<msg::s11537>("求购数量已达上限");
    // The full price is paid in advance. It goes to the seller later, less what getRequestProceeds
    // keeps, or comes back.
    if (!RoleRecord::of(player).pay(kGold, request.price())) return player.refuse<msg::s11537>("元宝不足");
    msg::BagItem item = itemOf(request.item_bid(), request.quantity());
    item.set_chuanqi_star(stars.empty() ? 0 : star);
    msg::MarketGoods& posted = *marketOf(player.practice()).add_wanted() = goodsOf(player.practice(), seenAs(player), item, request.price());
    // goodsOf has cut the price to the range for offers. Here it must equal the deposit: for
    // 150000 paid, a kept 99999 would return too little.
    posted.set_price(request.price());
    player.grant<msg::s11537>();
}

PRACTICE(c11538) {
    msg::KeptMarket& market = marketOf(player.practice());
    const msg::MarketGoods* posted = requestOf(market, request.goods_id());
    msg::s11538 answer;
    answer.set_goods_id(request.goods_id());
    if (!posted || posted->rid() != player.role().rid()) return player.refuse("该求购已结束", answer);
    // The whole deposit comes back. It is read before the removal, which ends the life of posted.
    RoleRecord::of(player).addAsset(kGold, posted->price());
    removeRequest(market, request.goods_id());
    player.grant("", answer);
}

PRACTICE(c11539) {
    RoleRecord& role = RoleRecord::of(player);
    msg::KeptMarket& market = marketOf(player.practice());
    const msg::MarketGoods* wanted = requestOf(market, request.goods_id());
    msg::s11539 answer;
    answer.set_goods_id(request.goods_id());
    if (!wanted || isOver(player.practice(), *wanted)) return player.refuse("该求购已结束", answer);
    if (wanted->rid() == player.role().rid()) return player.refuse("不能出售给自己", answer);
    std::map<int64_t, int64_t> parts;  // how many of each stack
    msg::BagItem given;
    int64_t missing = wanted->quantity();
    for (const msg::BagItem& item : heldBy(player)) {
        // Without an item id, any fitting stack may be used, and several together.
        const bool isChosen = request.item_id() ? item.id() == request.item_id() : true;
        if (!isChosen || !missing || item.bid() != wanted->bid() || item.chuanqi_star() != wanted->chuanqi_star()) continue;
        if (!refusal(item).empty()) continue;
        // Takes no more than is needed: for 5 pieces and stacks of 3 and 4, it notes 3 and then 2,
        // and missing reaches 0.
        missing -= parts[item.id()] = std::min(missing, item.quantity());
        given = item;
    }
    // Up to here stacks were only noted, so a refusal leaves the player's things untouched.
    if (missing) return player.refuse("未绑定的物品数量不足", answer);
    // The last fitting stack serves as the model; the buyer gets one item with the full number.
    given.set_quantity(wanted->quantity());
    for (const auto& [id, num] : parts) takeFrom(player, id, num);
    role.addAsset(kGold, MarketConfig::getRequestProceeds(wanted->price(), role.base().vip_lv()));
    // Kept aside because the request is removed before the buyer is told.
    const int64_t buyer = wanted->rid();
    deliver(player.practice(), buyer, &given, 0);
    removeRequest(market, request.goods_id());
    player.grant("", answer);
    // A buyer who is present gets the goods at once; for others they wait until a later visit.
    if (Practice::Player* other = player.practice().player(buyer)) handOver(*other), tellRequests(*other);
}

// Something of everything in the stall: sold, sold in part, over, and on sale.
NEW_ROLE {
    if (role.base().lev() < 300) return;
    struct Offer {
        // left is counted in seconds from now; -60 makes an offer that ended a minute ago.
        int bid, num, sold, left;
    };
    for (const auto& [bid, num, soldNum, left] :
        {Offer{20051, 5, 5, kLasts}, {20700, 10, 4, kLasts}, {20741, 3, 0, -60}, {20720, 6, 0, kLasts}}) {
        msg::KeptGoods& offer = *marketOf(player.practice()).add_offers();
        *offer.mutable_item() = itemOf(bid, num);
        // The price is the usual worth, so what is still on sale counts as fair in visit and finds
        // buyers.
        msg::MarketGoods& goods = *offer.mutable_goods() = goodsOf(player.practice(), seenAs(player), offer.item(), worthOf(bid, num));
        goods.set_sold_num(soldNum);
        goods.set_is_sold(soldNum == num);
        goods.set_end_ts(player.practice().time() + left);
    }
}
