// The tips of what a shop sells or exchanges: how many, and what they cost.
#include "controls/CountPicker.h"
#include "controls/Price.h"
#include "ctrl/items/ExchangeController.h"
#include "ctrl/items/ShopController.h"
#include "gui/common/ItemTipsBase.h"

namespace {

// Caps what the picker offers, and is the limit itself when neither the exchange nor the shop
// gives a number left.
constexpr int kMost = 999;

}  // namespace

class ItemTipsBuy final : public ItemTipsBase {
public:
    // Ends with showCost() so that the price and curNum match the first count without waiting for
    // a change in the picker.
    explicit ItemTipsBuy(const Args& args) : ItemTipsBase("DaoJuTiShiKuang.GouMai", args) {
        initTop();
        initItemType();
        initItemDesc();
        count_.setRange(1, most());
        count_.setValue(exData().initNum);
        showCost();
    }

private:
    // The goods, or the row of the exchange.
    const Value& goods() const {
        // The pointer form of any_cast gives null instead of throwing when `more` holds no Value;
        // the goods are then looked up by shopId.
        const auto* row = std::any_cast<Value>(&exData().more);
        return row ? *row : ShopConfig::getShopItemInfoById(exData().shopId);
    }
    bool isExchange() const { return tips().uiId == ShopController::Exchange; }

    int most() const {
        const auto left = isExchange() ? ExchangeController::getInstance().leftOf(goods()) : std::nullopt;
        const auto toBuy = isExchange() ? std::nullopt : ShopController::getInstance().leftOf(goods());
        // Never below 1, so the range stays valid even when nothing is left: 0 left gives 1, 40
        // gives 40, 5000 gives 999.
        return std::clamp(left ? *left : toBuy ? toBuy->num : kMost, 1, kMost);
    }
    void showCost() {
        setCurNum(count_.value());
        Price price = isExchange() ? Price::ofExchange(goods()) : ShopConfig::getPrice(goods());
        price.num *= count_.value();
        showPrice(getControl("Panel_JiaGe"), price);
    }

    CountPicker count_{getControl("Panel_jiajian"), [this] { showCost(); }};
};

WINDOW("common.ItemTipsBuy", ItemTipsBuy)
