// Goods at a reduced price for the role's level: some for each, and some for all players together.
#include "controls/CellList.h"
#include "controls/Goods.h"
#include "core/config/GameConfig.h"
#include "core/pop/AskOnce.h"
#include "core/system/GlobalManager.h"
#include "ctrl/events/FavourableBuy.h"
#include "ctrl/items/ShopController.h"
#include "ctrl/role/RoleController.h"
#include "gui/activity/ActivityPage.h"
#include "shop.pb.h"

// Lists discounted goods that fit the role's level and sells them one at a time. The constructor
// picks the goods once into shelf_; after that show() only refreshes the cells, on sale updates,
// asset changes and the sale message. Buying goes through ask_, whose wait ends with s12541.
class ActFavourableBuy final : public ActivityPage {
public:
    ActFavourableBuy() : ActivityPage("XianShiHuoDong.ChaoZhiTeHui", GameConfig::ActivityIconId::favourableBuy, "word_xianshihuo_tehui") {
        const int lev = RoleController::getInstance().roleBaseVo.lev;
        // Both limits are inclusive: goods for levels 20 to 39 are offered at 39 but not at 40. A
        // level-up while the page is open does not change the shelf.
        for (const int id : ShopConfig::getShopListByType(ShopConfig::Favourable))
            if (const Value& goods = ShopConfig::getShopItemInfoById(id); goods["levMin"].toInt() <= lev && lev <= goods["levMax"].toInt())
                shelf_.push_back(goods);
        for (const auto event : {EVENT_ALL_FAVOURABLE_BUY_UPDATE, EVENT_ROLE_ASSETS_CHANGE}) on(event, &ActFavourableBuy::show);
        on([this](const msg::s13680&) { show(); });
        on([this](const msg::s12541&) { ask_.answered(); });
        show();
    }

private:
    void show() {
        cells_.fill(shelf_, [this](Node& cell, const Value& goods) {
            const int id = goods["id"].toInt(), of = goods["dayNum"].toInt();
            // Held at 0 because isSoldOut tests for exactly 0: with a limit of 5 and 7 bought, -2
            // would pass as goods still on sale.
            const int own = std::max(of - sale_.getSelfBuyNumById(id), 0),
                      all = std::max(goods["worldNum"].toInt() - sale_.getWorldBuyNumById(id), 0);
            const Price price = ShopConfig::getPrice(goods);
            showGoods(cell,
                {.item = Reward::of(goods),
                    .uiId = kHub,
                    .price = price,
                    .oldPrice = goods["oldPrice"].toInt64(),
                    .sign = goods["sign"].text(),
                    .left = fmt::format("限购：{}/{}  全服剩余：{}", own, of, all),
                    .isSoldOut = !own || !all,
                    .buy = [this, id, price] {
                        // A request goes out only if showItemSourceTips() returns false for the
                        // price.
                        if (!GM::showItemSourceTips({price})) ask_([id] { ShopController::getInstance().buy(id, 1); });
                    }});
        });
    }

    FavourableBuy& sale_ = FavourableBuy::getInstance();
    std::vector<Value> shelf_;
    CellList cells_{getControl<ListView>("ListView_ShangPin"), takeRow("Panel_Hang")};
    const AskOnce ask_{*this};
};

WINDOW("rechargereward.ActFavourableBuy", ActFavourableBuy)
