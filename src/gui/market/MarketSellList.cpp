// What players have put on sale of one kind of goods, or the shop of one of them, which an advert in the chat opens. A touch
// tells about the goods, with the button that buys them.
#include <set>

#include "controls/ItemIcon.h"
#include "core/config/ItemConfig.h"
#include "core/system/Language.h"
#include "ctrl/items/EquipController.h"
#include "ctrl/items/RoleBagController.h"
#include "engine/base/Format.h"
#include "gui/market/MarketList.h"
#include "market.pb.h"

namespace {

constexpr int kTips = 2003;
// The place in these arrays is the column number from which sortBy() works out the order.
constexpr const char* kArrows[] = {"ImageShangJianTou1", "ImageShangJianTou2", "Image_PingFen"};  // unit price, price, score
constexpr const char* kTitles[] = {"TextDanJia", "TextZongJia", "Text_PingFen"};

// The price of one piece with at most one decimal, in whole numbers throughout. A price of 20 for
// 3 pieces gives (400 + 3) / 6 = 67, shown as 6.7. With isWhole the fraction is cut off: 25 for 10
// pieces is 2, not 2.5. Less than 1 for a piece shows as "< 1", and nothing left as an empty text.
std::string unitPrice(const MarketGoods& goods, bool isWhole) {
    if (goods.left() <= 0) return "";
    if (goods.price < goods.left()) return "< 1";
    const int64_t tenths = isWhole ? goods.price / goods.left() * 10 : (goods.price * 20 + goods.left()) / (goods.left() * 2);  // rounded
    return tenths % 10 ? fmt::format("{}.{}", tenths / 10, tenths % 10) : std::to_string(tenths / 10);
}

}  // namespace

// Shows either a shop handed over with the arguments, which is complete and has no pages, or the
// paged list from the server. isShop_ decides between them, also for isPaged().
class MarketSellList final : public MarketList {
public:
    // The query, and the shop where one is shown.
    explicit MarketSellList(const Args& args) : MarketList("ShiChangXiTong.TradeNewMarket2", args.get<MarketQuery>(), kindOf(args)) {
        for (size_t i = 0; i < std::size(kArrows); ++i)
            for (const char* control : {kArrows[i], kTitles[i]}) setControlTouch(control, [this, i] { sortBy(static_cast<int>(i)); });
        for (const char* control : {kArrows[2], kTitles[2]}) getControl(control).setVisible(query_.group <= 2);
        // Sorting or filtering in a shop asks for the general list. Its answer ends the shop view
        // before the goods are taken in.
        on([this](const msg::s11520& d) {
            showShop(nullptr);
            take(d.goods());
        });
        on([this](const msg::s11524& d) { bought(d); });
        // A shop is not asked for again, as its goods came with the window's arguments.
        on(EVENT_ROLE_INIT, [this] {  // somebody may have bought them while the connection was lost
            if (!isShop_) begin(query_.sort);
        });
        showShop(args.find<MarketShop>(1));
        if (!isShop_) begin(0);
    }

private:
    static const Value& kindOf(const Args& args) {
        return MarketConfig::getSmallType(args.get<MarketQuery>().group, args.get<MarketQuery>().goodsType);
    }

    void ask(const MarketQuery& query) override {
        // Position 1 means a new list with fresh prices; later pages must keep the marks of goods
        // already shown.
        if (query.index == 1) repriced_.clear();
        MarketController::getInstance().c11520(query);
    }
    bool isPaged() const override { return !isShop_; }

    // Each arrow turns with every touch, and the others keep their sides.
    void sortBy(int column) {
        // Each column has two orders: column 1 gives 3 when its arrow turns to flipped, and 2 when
        // it turns back.
        Node& arrow = getControl(kArrows[column]);
        const bool wasDown = arrow.flippedY();
        arrow.setFlipped(false, !wasDown);
        begin(2 * column + !wasDown);
    }

    void showShop(const MarketShop* shop) {
        isShop_ = shop;
        getControl("PanelShop").setVisible(isShop_);
        getControl(kArrows[0]).setVisible(!isShop_);
        if (!shop) return;
        advertised_ = shop->goods_id;
        setText("TextShopName", fill(Language::get("market", 4), shop->role_name));
        std::vector<MarketGoods> goods = shop->goods;
        // Brings the advertised goods to the top and keeps the order of the others. The shop
        // itself is const, so this works on a copy.
        std::ranges::stable_partition(goods, [this](const MarketGoods& one) { return one.goods_id == advertised_; });
        showGoods(std::move(goods));
    }

    void showRow(Button& row, const MarketGoods& goods) override {
        const ItemInfoVo* info = ItemConfig::getItemByBid(goods.bid);
        const bool isEquip = EquipController::isEquipmentItem(goods.bid);
        ItemIcon& icon = showMarketItem(row, goods, goods.left());
        if (EquipController::isEquipCareerMatchEx(info)) icon.setBadEquip(RoleBagController::getInstance().isBadEquip(goods));
        // Holds the id, not the goods: these move in memory as pages arrive and change with each
        // purchase. The touch looks them up afresh, and does nothing if they are gone.
        const auto tell = [id = goods.goods_id, this] {
            if (const MarketGoods* now = find(id))
                ItemTips{.bid = now->bid, .item = *now, .uiId = kTips, .custom = {.compare = true}}.show();
        };
        icon.setCallBack(tell);
        setControlTouch(row, tell);
        row.setSelected(isShop_ && goods.goods_id == advertised_);
        setText(row, "Score1", unitPrice(goods, repriced_.contains(goods.goods_id)));
        setText(row, "Score2", std::to_string(goods.price));
        getControl(row, "Row_PingFen").setVisible(isEquip);
        if (isEquip) setText(row, "Text_PingFen", fmt::format("{:.0f}", EquipController::getEquipScore(goods.bid, &goods)));
    }

    // Brings the row in line with the result of a purchase. Goods no longer listed, perhaps after
    // a new search, are left alone.
    void bought(const msg::s11524& d) {
        enum { All = 1, Some, Gone, Fewer, OtherPrice };
        MarketGoods* goods = find(d.goods_id());
        if (!goods) return;
        // Returns at once, since remove() erases the entry that goods points to.
        if (d.code() == All || d.code() == Gone) return remove(d.goods_id());
        if (d.code() == Some || d.code() == Fewer) goods->sold_num = d.sold_num();
        // A price of 0 in the answer means that none was sent, and the old one stays.
        if (d.code() >= Some && d.code() <= OtherPrice && d.price()) goods->price = d.price();
        // From now on unitPrice() cuts off the fraction for these goods.
        if (d.code() == OtherPrice) repriced_.insert(d.goods_id());
        show();
    }

    bool isShop_ = false;
    int64_t advertised_ = 0;
    std::set<int64_t> repriced_;  // since they were listed: a piece costs whole gold
};

WINDOW("market.MarketSellList", MarketSellList)
