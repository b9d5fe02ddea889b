// The own stall, and beside it what the role could put there.
#include "controls/BagBox.h"
#include "controls/ItemIcon.h"
#include "core/pop/AskOnce.h"
#include "core/pop/UIManager.h"
#include "core/system/Language.h"
#include "ctrl/role/RoleController.h"
#include "gui/market/MarketList.h"
#include "market.pb.h"

namespace {

// Shows the player's own lots beside a bag of things that could be sold. The lots live in the
// controller; messages and a check each second cause the list to be redrawn from there. A touch on
// a lot does the one thing that is due, such as collecting money, taking it back or opening its
// actions. The bag hands an item on to the sale through a button in its tip.
constexpr int kBagTips = 2004;

MarketController& market() { return MarketController::getInstance(); }

}  // namespace

// What can be put on sale. A touch tells about it, with the button that does so.
class PlayerSellBag final : public UIer {
public:
    PlayerSellBag() : UIer("ShiChangXiTong.BeiBao") {
        getControl("FileNode_GeZi")
            .make<BaseBagBox>(BagBoxKind{.getAllBagData = [this] { return offered(); },
                .onSelectGrid =
                    [](const BagItem& item) {
                        // The item is copied into both the tip and its button, since the reference
                        // belongs to the bag and the tip stays open after this call returns.
                        ItemTips{.bid = item.bid,
                            .item = item,
                            .uiId = kBagTips,
                            .exData = {.callFunc = [item] { MarketController::putOnSale(item); }}}
                            .show();
                    },
                .perLine = 4,
                .cells = 20});
    }

private:
    std::vector<const BagItem*> offered() {
        // The box gets pointers into items_, so the items are kept as a member and the pointers
        // hold only until the next call. items_ is complete before the first address is taken;
        // adding to it later could move the elements.
        items_ = market().getSellList();
        getControl("Text_Wu").setVisible(items_.empty());
        std::vector<const BagItem*> all;
        for (const BagItem& item : items_) all.push_back(&item);
        return all;
    }
    std::vector<BagItem> items_;
};

class PlayerSellNewList final : public UIer {
public:
    PlayerSellNewList() : UIer("ShiChangXiTong.TradeNewBooth") {
        getControl("FileNode_1").add(UIer::create("market.PlayerSellBag"));
        on([this](const msg::s11521&) { show(); });
        on([this](const msg::s11528&) { show(); });
        on([this](const msg::s11523& d) { answered(d); });
        on([this](const msg::s11525& d) { answered(d); });
        on([this](const msg::s11529&) { ask_.answered(); });
        on([this](const msg::s11531& d) {
            if (d.code()) show();
        });
        on([this](const msg::s11526& d) { setText("goldNum", std::to_string(d.gold())); });
        // Time alone makes a lot run out, without any message. If over_ is 1 and a second lot
        // expires, the count is 2 and the list is redrawn; in other seconds nothing is built.
        every(1, [this](double) {
            if (overNum() != over_) show();
        });
        for (const auto event : {EVENT_IN_THE_SMALL_HOURS_24, EVENT_ROLE_INIT})  // free adverts, and what today brought
            on(event, &PlayerSellNewList::request);
        // First draws what the controller already holds, then asks for fresh data, whose answers
        // draw again.
        show();
        request();
    }

private:
    static void request() { market().c11521(), market().c11526(); }
    // Serves withdrawing and collecting alike: the wait ends in either case, but only a success
    // changes the list.
    void answered(const auto& d) {
        ask_.answered();
        if (d.code()) show();
    }

    // What was sold goes first, then what is over, and then the newest.
    static std::pair<int, int64_t> place(const MarketGoods& goods) { return {goods.is_sold ? 0 : goods.isOver() ? 1 : 2, -goods.end_ts}; }
    static int64_t overNum() { return std::ranges::count_if(market().getMyGoldListBySort(), &MarketGoods::isOver); }

    void show() {
        std::vector<MarketGoods> all = market().getMyGoldListBySort();
        // Sorts a copy by the pair from place. Lots on sale that end at 500 and 300 get (2, -500)
        // and (2, -300), so the later end comes first; a sold one has 0 in front and goes before
        // both.
        std::ranges::sort(all, {}, place);
        // Noted at each drawing, so that the check each second compares with what is on screen.
        over_ = overNum();
        getControl("TextTips").setVisible(all.empty());
        setText("ItemNum", fmt::format("{}/{}", all.size(), MarketConfig::getSellPosLimit()));
        getControl<ListView>("ListViewShop")
            .fill(
                *row_, all, [this](Node& row, const MarketGoods& goods) { showRow(row, goods); }, &MarketGoods::goods_id);
    }

    void showRow(Node& row, const MarketGoods& goods) {
        // A lot sold in part still has is_sold off but due() above 0, and counts as having
        // proceeds even if it has run out. It is on sale only if neither that nor its time stands
        // against it.
        const bool hasProceeds = !goods.is_sold && goods.due() > 0, isOnSale = !goods.is_sold && !hasProceeds && !goods.isOver();
        const int64_t share = MarketConfig::getShare(goods.price, goods.quantity, goods.due());
        // The number on the icon follows the state: pieces due for payment, the full quantity once
        // sold, otherwise what is left.
        showMarketItem(row, goods, hasProceeds ? goods.due() : goods.is_sold ? goods.quantity : goods.left()).setItemTipEx(0, goods);
        setText(row, "Text_1", Language::get("market", hasProceeds ? 7 : 13));
        setText(row, "Score1",
            std::to_string(hasProceeds ? MarketConfig::getProceeds(share, RoleController::getInstance().roleBaseVo.vip_lv) : goods.price));
        getControl(row, "Sold1").setVisible(goods.is_sold || hasProceeds);
        getControl(row, "ImagexiaoLaba").setVisible(isOnSale);
        // What remains after sold, proceeds and on sale is a lot that has run out with nothing to
        // collect.
        getControl(row, "Down1").setVisible(!goods.is_sold && !hasProceeds && !isOnSale);
        setControlTouch(getControl(row, "ImagexiaoLaba"), [this, id = goods.goods_id] { advertise(id); });
        setControlTouch(row, [this, goods] { act(goods); });
    }

    void advertise(int64_t goodsId) {
        // The flag is read at the touch, so turning the confirmation off takes effect without
        // redrawing the rows.
        if (market().isOpenAdTips) UIManager::addPanel(*this, create("market.PlayerSellAdLayer", Args(goodsId)));
        else ask_([goodsId] { market().c11529(goodsId); });
    }

    void act(const MarketGoods& goods) {
        // Proceeds go first: a lot that ran out after a partial sale is collected on this touch,
        // and only when due() is 0 does a touch take it back.
        if (goods.is_sold || goods.due() > 0) ask_([id = goods.goods_id] { market().c11525(id); });
        else if (goods.isOver()) ask_([id = goods.goods_id] { market().c11523(id); });
        else UIManager::addPanel(*this, create("market.PlayerGoldListTips", Args(goods)));
    }

    const std::unique_ptr<Node> row_ = takeRow("ButtonItem1");
    int64_t over_ = 0;
    const AskOnce ask_{*this};
};

WINDOW("market.PlayerSellBag", PlayerSellBag)
WINDOW("market.PlayerSellNewList", PlayerSellNewList)
