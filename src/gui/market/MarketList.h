// A list of the market: goods on sale, or purchase requests. It comes page by page as the player scrolls, narrowed down by the
// filters of its kind of goods, and begins anew when these or the order change.
//
// The layout has "ListView", its row "ButtonItem1", "TextTips_2" for an empty list, and the part ShiChangXiTong.ShaiXuan.
#pragma once

#include "ctrl/items/MarketController.h"
#include "gui/market/MarketFilters.h"

class ItemIcon;

class MarketList : public UIer {
protected:
    MarketList(std::string_view layout, const MarketQuery& query, const Value& smallType);

    virtual void ask(const MarketQuery& query) = 0;
    virtual void showRow(Button& row, const MarketGoods& goods) = 0;
    virtual bool isPaged() const { return true; }

    void begin(int sort);  // from its first page
    template <class Page> void take(const Page& page) {  // with every answer
        std::vector<MarketGoods> goods;
        for (const auto& one : page) goods.push_back(MarketGoods::of(one));
        received(std::move(goods));
    }
    void showGoods(std::vector<MarketGoods> goods);  // these alone, without pages
    MarketGoods* find(int64_t goodsId);
    void show();  // after a change of one
    void remove(int64_t goodsId);

    MarketQuery query_;  // the first page

private:
    void request(const MarketQuery& query);
    void received(std::vector<MarketGoods> page);
    void scrolled();

    ListView& list_ = getControl<ListView>("ListView");
    const std::unique_ptr<Button> row_ = takeRow<Button>("ButtonItem1");
    std::vector<MarketGoods> goods_;
    int pages_ = 0;  // that have come
    int unanswered_ = 0, outdated_ = 0;  // requests, and how many of their answers nobody waits for any more
    MarketFilters filters_;
};

// What both show of the goods in their rows: icon with its stars and a number, and the name.
ItemIcon& showMarketItem(Node& row, const MarketGoods& goods, int64_t num);
