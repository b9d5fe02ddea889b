// What is missing can be bought: in one of several shops, or so many of it at once.
#include "controls/CellList.h"
#include "controls/Goods.h"
#include "controls/ItemIcon.h"
#include "controls/ItemName.h"
#include "controls/Price.h"
#include "core/config/ExchangeConfig.h"
#include "core/config/GameConfig.h"
#include "ctrl/items/ExchangeController.h"
#include "ctrl/items/ShopController.h"
#include "ctrl/start/SetController.h"

// Offers the choices that the table has for one item. A touch on a choice buys nothing yet: it
// closes this window and opens the tips of those goods.
class ItemQuickBuy final : public UIer {
public:
    explicit ItemQuickBuy(const Args& args) : UIer("ShangChengXiTong.KuaiJieGouMai") {
        setLayerType(LT_DIALOG);
        cells_.fill(
            QuickBuyConfig::getIdByBidAndSource(args.get<int>(), QuickBuyConfig::Choices).items(), [this](Node& cell, const Value& choice) {
                // The choice names the goods by their shop id and brings the currency and the ui
                // to open; the item and the price come from the goods.
                const int id = choice["id"].toInt();
                const Value& goods = ShopConfig::getShopItemInfoById(id);
                const int bid = goods["itemBid"].toInt();
                // The icon takes no touches, so that the whole cell acts as one button.
                ItemIcon::in(getControl(cell, "Image_Box_Bg"), bid).setTouchable(false);
                showItemName(getControl<Label>(cell, "Text_wupinming"), bid);
                showPrice(getControl(cell, "JiaGe"), choice["code"].toInt(), goods["price"].toInt64());
                setControlTouch(cell, [this, id, ui = choice["ui"].toInt()] {
                    close();
                    ShopController::tipsOf({id, ui}).show();
                });
            });
    }

private:
    // Members are initialised after the base class, so UIer has been given its layout when the
    // list and its row are looked up.
    CellList cells_{getControl<ListView>("ListView"), takeRow("Panel_Hang")};
};

// Opened by GM::quickBuyCheck: item, source, how many are needed, and the kind of purchase that may ask no more.
class NewQuickBuy final : public UIer {
public:
    explicit NewQuickBuy(const Args& args) : UIer("ShangChengXiTong.QueHuoGouMai") {
        addAlertBackground();
        // The source decides what id means: goods of the shop, or goods of the exchange. Price and
        // purchase below have to follow the same choice.
        const int bid = args.get<int>(), source = args.get<int>(1), id = QuickBuyConfig::getIdByBidAndSource(bid, source)["id"].toInt();
        const int64_t held = Price(Reward{.bid = bid}).held(), needed = args.get<int64_t>(2);
        // Buys what is missing, and at least one: with 10 needed and 3 held it is 7, with 5 needed
        // and 5 held it is 1.
        const int num = static_cast<int>(std::max<int64_t>(needed - held, 1));
        const std::string key = args.get<std::string>(3);
        const bool isShop = source == GameConfig::GoodsSource::Shop;
        Price price = isShop ? ShopConfig::getPrice(ShopConfig::getShopItemInfoById(id)) : Price::ofExchange(ExchangeConfig::getGoods(id));
        // The price so far is for one; 7 pieces at 20 come to 140.
        price.num *= num;
        // The tick is looked at when the player buys. Ticking the box without buying leaves
        // isQuickBuyTips as it was.
        showGoods(*this, {.item = {.bid = bid, .num = num}, .price = price, .buy = [this, isShop, id, num, key] {
                              if (getControl<CheckBox>("CheckBox_TiShi").isChecked())
                                  SetController::getInstance().isQuickBuyTips.insert(key);
                              isShop ? ShopController::getInstance().buy(id, num, true) : ExchangeController::getInstance().c10540(id, num);
                              close();
                          }});
        // Without a key there is nothing to remember the choice by, so the row with the box is
        // hidden.
        getControl("Row_BuZaiTiShi").setVisible(!key.empty());
    }
};

WINDOW("QuickBuy", ItemQuickBuy)
WINDOW("common.NewQuickBuy", NewQuickBuy)
