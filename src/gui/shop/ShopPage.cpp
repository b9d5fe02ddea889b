/*
 * Gathers the goods of a page's classes, leaves out those the role may not see, and draws the rest
 * as cells. show() rebuilds shelf_ from the tables each time, and showCell() then turns one entry
 * into price, limit and button. The shop, asset and role events lead back to show() through
 * refresh_, so changes of level, money or remaining counts need no code of their own. Goods that
 * are visible but can't be bought yet stay on the shelf with the reason from lockOf().
 */
#include "gui/shop/ShopPage.h"

#include "controls/Countdown.h"
#include "controls/Goods.h"
#include "controls/ItemIcon.h"
#include "controls/Price.h"
#include "core/config/ItemConfig.h"
#include "core/system/GlobalManager.h"
#include "ctrl/role/RoleController.h"

namespace {

constexpr int kShop = 70;

const RoleBaseVo& role() { return RoleController::getInstance().roleBaseVo; }

// Both ends of the level range count: with levShow 10 and levMax 50, the goods are seen at 10 and
// at 50, but not at 51. Career 0 means all careers. Timed goods go in the very second their time
// is reached. levMin isn't tested here, as it locks goods and doesn't hide them.
bool isOnShelf(const Value& goods) {
    const int career = goods["career"].toInt(), lev = role().lev, id = goods["id"].toInt();
    if (goods["type"].toInt() == ShopConfig::Timed && ShopController::getInstance().timeOf(id) <= GM::getCurServerTime()) return false;
    return ItemConfig::getItemByBid(goods["itemBid"].toInt()) && goods["levShow"].toInt() <= lev && lev <= goods["levMax"].toInt() &&
        (!career || career == role().career);
}

// Why the role can't buy it yet.
std::string lockOf(const Value& goods) {
    // The level comes first: a role short of both level and VIP is told of the level. An empty
    // text means that neither stands in the way.
    const int lev = goods["levMin"].toInt(), vip = goods["vip"].toInt();
    return role().lev < lev ? RoleController::getTextLev(lev) + "级可购买" : role().vip_lv < vip ? fmt::format("VIP{}可购买", vip) : "";
}

}  // namespace

ShopPage::ShopPage(const Args& args, std::vector<int> classes, std::string_view layout)
    : UIer(layout), classes_(std::move(classes)), wanted_(args.get<int>(1)) {
    for (const auto event : {EVENT_NETWORK_SHOP, EVENT_ROLE_ASSETS_CHANGE}) on(event, refresh_);
    on(EVENT_ROLE_BASE_CHANGE, refresh_);
    show();
    // Searches what show() has just put on the shelf. Goods that are hidden from the role aren't
    // found, and the page then stays at its top.
    const auto wanted = std::ranges::find(shelf_, wanted_, [](const Value& goods) { return goods["id"].toInt(); });
    if (wanted != shelf_.end())
        after(0, [this, at = static_cast<size_t>(wanted - shelf_.begin())] { cells_.showCell(at); });  // the page has its size then
}

void ShopPage::show() {
    shelf_.clear();
    for (const int shopClass : classes_)
        for (const int id : ShopConfig::getShopListByType(shopClass))
            if (const Value& goods = ShopConfig::getShopItemInfoById(id); isOnShelf(goods)) shelf_.push_back(goods);
    // Sorts by type, then by sort. Goods equal in both keep the order in which they were gathered.
    std::ranges::stable_sort(shelf_, {}, [](const Value& goods) { return std::pair(goods["type"].toInt(), goods["sort"].toInt()); });
    getControl("Text_Wu").setVisible(shelf_.empty());
    getControl("Row_WoDe").setVisible(!shelf_.empty());
    if (!shelf_.empty()) {
        // One balance is shown for the whole page, in the currency of the first goods.
        const Price price = ShopConfig::getPrice(shelf_.front());
        showPrice(getControl("JiaGe_WoDe"), price.currency, price.held());
    }
    cells_.fill(shelf_, [this](Node& cell, const Value& goods) { showCell(cell, goods); });
}

void ShopPage::showCell(Node& cell, const Value& goods) {
    const int id = goods["id"].toInt(), opener = ShopController::openerOf(goods);
    const char* limit = opener == ShopController::WeekGoods ? "本周限购" : opener == ShopController::TimeGoods ? "限购" : "今日限购";
    // Empty for goods without a limit. A lock takes the place of the count and blocks the purchase
    // as if sold out; otherwise 3 left of 5 a day reads 今日限购：3/5.
    const auto left = shop_.leftOf(goods);
    const std::string lock = lockOf(goods);
    showGoods(cell,
        {.item = Reward::of(goods),
            .uiId = kShop,
            .price = ShopConfig::getPrice(goods),
            .oldPrice = goods["oldPrice"].toInt64(),
            .sign = goods["sign"].text(),
            .left = !lock.empty() || !left ? lock : fmt::format("{}：{}/{}", limit, left->num, left->of),
            .isSoldOut = !lock.empty() || (left && !left->num),
            .buy =
                [id, opener] {
                    ShopController::tipsOf({id, opener}).show();
                }})
        .setHL(id == wanted_);
    // A layout without this label simply has no countdown.
    if (auto* time = cell.find<Label>("Text_ShiJian")) Countdown::show(*time, shop_.timeOf(id), refresh_);
}
