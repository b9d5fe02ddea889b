/*
 * Fetches a list in pages and shows it in rows that the derived class fills in. begin() starts
 * anew, scrolled() asks for the next page, and take() hands every answer to received(). Answers
 * are matched to requests by counting alone, so they have to come in the order of asking.
 */
#include "gui/market/MarketList.h"

#include "controls/ItemIcon.h"
#include "controls/ItemName.h"
#include "core/config/ItemConfig.h"
#include "core/network/Neter.h"
#include "engine/ui/Control.h"

// Does not load anything yet: ask() belongs to the derived class, which starts the list from its
// own constructor.
MarketList::MarketList(std::string_view layout, const MarketQuery& query, const Value& smallType)
    : UIer(layout), query_(query), filters_(*this, smallType, [this] { begin(query_.sort); }) {
    list_.onScroll([this] { scrolled(); });
    getControl("TextTips_2").setVisible(false);
}

void MarketList::begin(int sort) {
    query_.sort = sort;
    query_.quality = filters_.quality(), query_.stage = filters_.stage(), query_.star = filters_.star();
    // With two requests open, a new order makes three: the next two answers are dropped, and the
    // third is shown.
    outdated_ = unanswered_;
    pages_ = 0;
    request(query_);
}

void MarketList::request(const MarketQuery& query) {
    ++unanswered_;
    Neter::untilAnswered([&] {
        ask(query);
        return this;
    });
}

void MarketList::scrolled() {
    constexpr float kNear = -60;
    if (unanswered_ || !isPaged() || list_.innerPosition().y < kNear) return;
    MarketQuery next = query_;
    // Positions count from 1: after two pages of 10 it would be 21. Pages are counted rather than
    // goods_, which loses entries.
    next.index = pages_ * MarketQuery::kCount + 1;
    request(next);
}

void MarketList::received(std::vector<MarketGoods> page) {
    if (outdated_) return void((--outdated_, --unanswered_));
    if (unanswered_) --unanswered_;
    else pages_ = 0;  // nobody has asked: it is a new list
    if (!pages_) return showGoods(std::move(page));
    if (page.empty()) return;
    ++pages_;
    // Goods may move to a later page between two requests and come twice.
    std::ranges::copy_if(page, std::back_inserter(goods_), [this](const MarketGoods& goods) { return !find(goods.goods_id); });
    show();
}

void MarketList::showGoods(std::vector<MarketGoods> goods) {
    goods_ = std::move(goods);
    pages_ = !goods_.empty();
    list_.jumpToPercent(0);
    show();
    getControl("TextTips_2").setVisible(goods_.empty());
}

void MarketList::show() {
    std::erase_if(goods_, [](const MarketGoods& goods) { return !ItemConfig::getItemByBid(goods.bid); });
    list_.fill(
        *row_, goods_, [this](Button& row, const MarketGoods& goods) { showRow(row, goods); }, &MarketGoods::goods_id);
}

MarketGoods* MarketList::find(int64_t goodsId) {
    const auto found = std::ranges::find(goods_, goodsId, &MarketGoods::goods_id);
    return found == goods_.end() ? nullptr : &*found;
}
void MarketList::remove(int64_t goodsId) {
    if (std::erase_if(goods_, [goodsId](const MarketGoods& goods) { return goods.goods_id == goodsId; })) show();
}

ItemIcon& showMarketItem(Node& row, const MarketGoods& goods, int64_t num) {
    ItemIcon& icon = ItemIcon::in(control(row, "Item1"), goods.bid, {.Num = num, .EquipStar = goods.chuanqi_star});
    showItemName(control<Label>(row, "ItemName1"), goods.bid);
    return icon;
}
