/*
 * Keeps two lists of market goods, those on offer from others in goldList and the role's own in
 * myGoldList, and sends the requests that fill and change them. Replies show their text first and
 * touch the lists only when the code allows it. goldList grows page by page and starts anew with
 * page 1 or another group, while myGoldList is merged by goods id and emptied when the connection
 * closes. Changes to the own goods that can matter for the red tip run through checkRedData, which
 * also sets a timer for the next offer to end.
 */
#include "ctrl/items/MarketController.h"

#include "core/Controller.h"
#include "core/Opening.h"
#include "core/config/Hooks.h"
#include "core/config/ItemConfig.h"
#include "core/item/ItemTips.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "core/pop/ChatLinks.h"
#include "core/pop/MainUI.h"
#include "core/pop/UIManager.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "ctrl/items/DecorationController.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/start/SetController.h"
#include "engine/base/Format.h"
#include "market.pb.h"

namespace {

constexpr int kMarket = 18, kOpen = 250, kRed = 114;

// An empty text shows nothing, so handlers can call this before they look at the code.
void tell(const std::string& text) {
    if (!text.empty()) Message::showMsg(text);
}

// Serves both the search for goods and the one for purchase requests, whose messages share these
// fields.
template <class Query> void ask(const MarketQuery& query) {
    Neter::send<Query>([&](auto& r) {
        r.set_group_id(query.group), r.set_index(query.index), r.set_num(MarketQuery::kCount), r.set_goods_type(query.goodsType),
            r.set_sort_type(query.sort);
        r.mutable_item_bid()->Add(query.itemBids.begin(), query.itemBids.end());
        r.set_quality(query.quality), r.set_stage(query.stage);
        // Only a message type that has a star field gets one. The check is made at compile time,
        // so the same template also fits the type without it.
        if constexpr (requires { r.set_star(0); }) r.set_star(query.star);
    });
}

template <class Request> void askFor(int64_t goodsId) {
    Neter::send<Request>([&](auto& r) { r.set_goods_id(goodsId); });
}
template <class Request> void askGroup(int group) {
    Neter::send<Request>([&](auto& r) { r.set_group_id(group); });
}

}  // namespace

MarketGoods MarketGoods::of(const msg::MarketGoods& from) {
    MarketGoods goods;
    goods.bid = from.bid(), goods.quantity = from.quantity(), goods.chuanqi_star = from.chuanqi_star();
    goods.chuanqi_ids.assign(from.chuanqi_ids().begin(), from.chuanqi_ids().end());
    goods.stage = from.stage(), goods.init_stage = from.init_stage();
    goods.goods_id = from.goods_id(), goods.sold_num = from.sold_num(), goods.price = from.price(), goods.goods_type = from.goods_type();
    goods.profit_num = from.profit_num(), goods.is_sold = from.is_sold(), goods.end_ts = from.end_ts();
    goods.name = from.name(), goods.srv_id = from.srv_id(), goods.rid = from.rid();
    return goods;
}
// The end itself still belongs to the offer: with end_ts 100 it is not over at 100, but it is at
// 101. The timer in checkRedData relies on this.
bool MarketGoods::isOver() const { return end_ts < GM::getCurServerTime(); }

MarketController::MarketController() {
    on([this](const msg::s11520& d) {
        // A groupId of 0 means that no page has come yet. A reply for another group drops the
        // goods of the former one, so that the list doesn't mix groups; within a group, pages are
        // appended.
        if (goldInfo.groupId && goldInfo.groupId != d.group_id()) goldList.clear();
        goldInfo = {d.group_id(), d.total_num()};
        for (const msg::MarketGoods& goods : d.goods()) goldList.push_back(MarketGoods::of(goods));
    });
    on([this](const msg::s11521& d) {
        freeAdCount = d.free_ad();
        setMyGoldList(d.goods());
    });
    on(EVENT_NETWORK_CLOSE, [this] { myGoldList.clear(); });  // it is asked for again: much may happen to it meanwhile
    on([this](const msg::s11522& d) {
        tell(d.msg());
        if (d.code()) freeAdCount = d.free_ad();
    });
    on([this](const msg::s11523& d) {
        tell(d.msg());
        if (d.code()) removeMyGoldList(d.goods_id());
    });
    on([this](const msg::s11524& d) {
        enum { Bought = 1, Gone = 3, NoGold = 6 };
        tell(d.msg());
        // Both codes mean that the offer can't be had any more, so it leaves the list. With other
        // codes the list stays as it was.
        if (d.code() == Bought || d.code() == Gone) {
            const auto found = std::ranges::find(goldList, d.goods_id(), &MarketGoods::goods_id);
            if (found != goldList.end()) goldList.erase(found);
        }
        if (d.code() == NoGold) SetController::getInstance().createGoldNotEnoughTips();
    });
    on([this](const msg::s11525& d) {
        enum { All = 1, Part = 2 };
        tell(d.msg());
        if (d.code() == All) removeMyGoldList(d.goods_id());
        // Looked up after the removal above, which would have made an earlier iterator to that
        // entry invalid.
        const auto found = myGoldList.find(d.goods_id());
        if (d.code() != Part || found == myGoldList.end()) return;
        // The server sends the new amount, so it replaces the old one and nothing is subtracted
        // here.
        found->second.profit_num = d.profit_num();
        checkRedData();
    });
    on([](const msg::s11527&) {});
    on([this](const msg::s11528& d) { setMyGoldList(d.goods()); });
    on([this](const msg::s11529& d) {
        tell(d.msg());
        if (d.code()) freeAdCount = d.free_ad();
    });
    on([](const msg::s11530& d) {
        tell(d.msg());
        // While the market is running, the reply does no more than show its text; the shop is
        // handed over only when the layer is loaded here.
        if (!d.code() || UIManager::getRunningUILayer(kMarket)) return;
        MarketShop shop{.role_name = d.role_name(), .goods_id = d.goods_id()};
        for (const msg::MarketGoods& goods : d.goods()) shop.goods.push_back(MarketGoods::of(goods));
        UIManager::loadUILayer(kMarket, Tag{1}, shop);
    });
    on([this](const msg::s11531& d) {
        tell(d.msg());
        if (const auto found = myGoldList.find(d.goods_id()); d.code() && found != myGoldList.end()) found->second.price = d.price();
    });
    on([](const msg::s11533& d) { EventManager::dispatch(EVENT_MARKET_TYPE_NUM, d); });
    on([](const msg::s11535& d) { EventManager::dispatch(EVENT_BUY_MARKET_TYPE_NUM, d); });
    // A success shows a fixed text of the client, a failure the one from the server.
    on([](const msg::s11537& d) { tell(d.code() ? Language::get("market", 25) : d.msg()); });
    on([](const msg::s11540& d) { EventManager::dispatch(EVENT_PLAYER_BUY_MARKET_ITEM_IPDATE, d); });

    ChatLinks::define(*this, GameConfig::ChatEvent::marketAd, [this](const ChatLink& link) {
        // The link carries role id, server id and goods id in this order. Whether the market is
        // open to the role is checked at the click, not when the line appears.
        if (Hooks::isFunctionOpenById(kOpen)) c11530(link.number(0), link.text(1), link.number(2));
        else Message::showMsg(Language::get("common", 4));
    });
}

// --- Goods of others

void MarketController::c11520(const MarketQuery& query) {
    // Emptied when asking, not when the answer comes, so the list is empty in between. Asking for
    // index 1 and then 2 leaves both pages in it, one after the other.
    if (query.index == 1) goldList.clear();
    ask<msg::c11520>(query);
}
// The type of the goods travels in the group_id field. The price the player saw goes along as
// look_price.
void MarketController::c11524(int64_t goodsId, int goodsType, int64_t num, int64_t priceSeen) {
    Neter::send<msg::c11524>(
        [&](auto& r) { r.set_goods_id(goodsId), r.set_group_id(goodsType), r.set_num(num), r.set_look_price(priceSeen); });
}
void MarketController::c11530(int64_t rid, const std::string& serverId, int64_t goodsId) {
    Neter::send<msg::c11530>([&](auto& r) { r.set_rid(rid), r.set_rsrv_id(serverId), r.set_goods_id(goodsId); });
}
void MarketController::c11533(int group) { askGroup<msg::c11533>(group); }

// --- The own stall

std::vector<MarketGoods> MarketController::getMyGoldListBySort() const {
    std::vector<MarketGoods> all;
    for (const auto& [id, goods] : myGoldList) all.push_back(goods);
    return all;
}

// Merges by goods id: known goods are overwritten, new ones added, and those the message doesn't
// name stay. Goods whose bid the item configuration doesn't know are skipped. Entries leave only
// through removeMyGoldList or when the connection closes.
void MarketController::setMyGoldList(const auto& goods) {
    for (const msg::MarketGoods& one : goods)
        if (ItemConfig::getItemByBid(one.bid())) myGoldList[one.goods_id()] = MarketGoods::of(one);
    checkRedData();
}
void MarketController::removeMyGoldList(int64_t goodsId) {
    myGoldList.erase(goodsId);
    checkRedData();
}

void MarketController::checkRedData() {
    // The old timer goes first, even if the market turns out to be closed, so at most one is
    // pending however often this is called.
    TimerTool::remove(nextEnd_);
    if (!Hooks::isFunctionOpenById(kOpen)) return;
    const int64_t now = GM::getCurServerTime();
    int64_t next = 0;
    marketRedNum = 0;
    for (const auto& [id, goods] : myGoldList) {
        // Sold goods count once. Others count once for money due and once more for being over, so
        // one sold offer and one unsold that is both give 1 + 2 = 3.
        marketRedNum += goods.is_sold ? 1 : (goods.due() > 0) + goods.isOver();
        // Finds the earliest end still ahead among unsold goods, with 0 for none. At 100, ends of
        // 90, 100 and 130 give 100; the 90 is over and already counted.
        if (!goods.is_sold && goods.end_ts >= now && (!next || goods.end_ts < next)) next = goods.end_ts;
    }
    EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {kRed, marketRedNum > 0, marketRedNum ? std::to_string(marketRedNum) : ""});
    // The extra 1 takes the timer past the end, as isOver is still false at end_ts itself. With
    // now 100 and next 130 it waits 31, and the check then finds the offer over and looks for the
    // one after it.
    if (next) nextEnd_ = after(static_cast<double>(next - now + 1), [this] { checkRedData(); });
}

void MarketController::c11521() { Neter::send<msg::c11521>(); }
void MarketController::c11522(int64_t itemId, int64_t num, int64_t price, bool isAdvert, bool isDecoration) {
    Neter::send<msg::c11522>(
        [&](auto& r) { r.set_item_id(itemId), r.set_quantity(num), r.set_price(price), r.set_is_ad(isAdvert), r.set_type(isDecoration); });
}
void MarketController::c11523(int64_t goodsId) { askFor<msg::c11523>(goodsId); }
void MarketController::c11525(int64_t goodsId) { askFor<msg::c11525>(goodsId); }
void MarketController::c11526() { Neter::send<msg::c11526>(); }
void MarketController::c11527(int type, int bid) {
    Neter::send<msg::c11527>([&](auto& r) { r.set_type(type), r.set_item_bid(bid); });
}
void MarketController::c11529(int64_t goodsId) { askFor<msg::c11529>(goodsId); }
void MarketController::c11531(int64_t goodsId, int64_t price) {
    Neter::send<msg::c11531>([&](auto& r) { r.set_goods_id(goodsId), r.set_price(price); });
}
void MarketController::c11532(int bid) {
    Neter::send<msg::c11532>([&](auto& r) { r.set_item_bid(bid); });
}

std::vector<BagItem> MarketController::getSellList() const {
    std::vector<BagItem> all = RoleBagController::getInstance().getMarketSellList();
    // Decorations are kept apart from the bag, so they are added here, leaving out bound ones and
    // those that can't be traded.
    for (const auto& [id, item] : DecorationController::getInstance().bagList)
        if (!item.bind && ItemConfig::isCanTrade(item.bid)) all.push_back(item);
    return all;
}
// For bag items the pointer leads into roleBagList and is no copy, so it must not be kept beyond a
// change to the bag. An id that isn't there gives null.
const BagItem* MarketController::getHeld(int64_t id, bool isDecoration) {
    if (isDecoration) return DecorationController::getInstance().conversionItemData(id);
    const auto& items = RoleBagController::getInstance().roleBagList;
    const auto found = items.find(id);
    return found == items.end() ? nullptr : &found->second;
}

std::string MarketController::getTaxText() {
    const int vip = RoleController::getInstance().roleBaseVo.vip_lv;
    // Text 15 gets the percent sign as an argument after the vip level, so it needs places for
    // both, in that order.
    return vip < 1 ? Language::get("market", 14) : fill(Language::get("market", 15), vip, "%");
}

void MarketController::putOnSale(const BagItem& item) {
    if (item.jinglian_jewel.lev > 0) return Message::showMsg(Language::get("itemtips", 45));
    // The kind alone doesn't decide: the item must also be found among the held decorations. If
    // not, the window is told to treat it as a bag item.
    const bool isDecoration = ItemConfig::isDecoration(item.bid) && getHeld(item.id, true);
    if (auto window = UIer::create("market.PlayerGoldMoreTips", Args(item.id, isDecoration))) UIManager::addTipLayer(std::move(window));
}

// --- Purchase requests

void MarketController::c11534(const MarketQuery& query) { ask<msg::c11534>(query); }
void MarketController::c11535(int group) { askGroup<msg::c11535>(group); }
void MarketController::c11536() { Neter::send<msg::c11536>(); }
void MarketController::c11537(int bid, int64_t num, int64_t price, int star) {
    Neter::send<msg::c11537>([&](auto& r) { r.set_item_bid(bid), r.set_quantity(num), r.set_price(price), r.set_star(star); });
}
void MarketController::c11538(int64_t goodsId) { askFor<msg::c11538>(goodsId); }
void MarketController::c11539(int64_t goodsId, int64_t itemId) {
    Neter::send<msg::c11539>([&](auto& r) { r.set_goods_id(goodsId), r.set_item_id(itemId); });
}
void MarketController::c11540(int group) { askGroup<msg::c11540>(group); }

std::vector<Value> MarketController::getBuyItemList(int group, int goodsType) {
    const auto& groups = MarketConfig::getBuyMarketItemCnf();
    const auto found = groups.find(group);
    // A copy, as the rows of other types are erased from it and the configuration must stay whole.
    // An unknown group gives an empty list.
    std::vector<Value> rows = found == groups.end() ? std::vector<Value>() : found->second;
    if (goodsType != MarketConfig::All)
        std::erase_if(rows, [goodsType](const Value& row) { return row["goodsType"].toInt() != goodsType; });
    return rows;
}

std::vector<Value> MarketController::screenBuyItemList(const std::vector<Value>& list, int stage, int quality) {
    std::vector<Value> rows;
    std::ranges::copy_if(list, std::back_inserter(rows), [&](const Value& row) {
        // A row must pass both tests, and All switches off the one it is given for. The order of
        // the list is kept.
        return (stage == MarketConfig::All || row["stage"].toInt() == stage) &&
            (quality == MarketConfig::All || row["quality"].toInt() == quality);
    });
    return rows;
}

std::string MarketController::getItemStageOrLevel(bool isEquip, const Value& row) {
    constexpr int kPeak = 370;  // the last ordinary level
    const int lev = row["lev"].toInt();
    if (isEquip) return fill(Language::get("market", 16), row["stage"].toInt());
    // Levels above 370 are counted from there: 370 is shown as 370 with the ordinary text, 371 as
    // 1 with the other.
    return lev <= kPeak ? fill(Language::get("common", 3), lev) : fill(Language::get("market", 33), lev - kPeak);
}

CONTROLLER(MarketController)
OPENING(MarketController, c11521)

// --- In the tips of items

TIPS_BUTTON(MarketBuy, [](const ItemTips& tips) {
    // Buys all that is left of the offer at the price shown: of 10 pieces with 4 sold, it asks for
    // 6. Tips without an item do nothing.
    if (tips.item)
        MarketController::getInstance().c11524(
            tips.item->goods_id, tips.item->goods_type, tips.item->quantity - tips.item->sold_num, tips.item->price);
})
TIPS_CONDITION(canTrade, [](const ItemTips& tips, int value) { return ItemConfig::isCanTrade(tips.bid) == value; })
TIPS_BUTTON(Put, MarketController::putOnSale)
