// The tips of what a shop sells or exchanges: how many, and what they cost.
#include "controls/CountPicker.h"
#include "controls/Price.h"
#include "core/config/ShopConfig.h"
#include "gui/common/ItemTipsBase.h"

namespace {

constexpr int kExchange = 341, kForBoundGold = 340;          // openers; all others sell for gold
constexpr int kMost = 999;

}  // namespace

class ItemTipsBuy final : public ItemTipsBase {
public:
    explicit ItemTipsBuy(const Args& args) : ItemTipsBase("DaoJuTiShiKuang.GouMai", args) {
        initTop();
        initItemType();
        initItemDesc();
        count_.setRange(1, kMost);
        count_.setValue(exData().initNum);
        showCost();
    }

private:
    void showCost() {
        setCurNum(count_.value());
        if (tips().uiId == kExchange) {                      // `more` is the row of the exchange
            const auto* row = std::any_cast<Value>(&exData().more);
            return showPrice(getControl("Panel_JiaGe"), row ? (*row)["consumeType"].toInt() : 0, row ? (*row)["consumeNum"].toInt64() * count_.value() : 0);
        }
        const int64_t price = ShopConfig::getShopItemInfoById(exData().shopId)["price"].toInt64();
        showPrice(getControl("Panel_JiaGe"), tips().uiId == kForBoundGold ? "gold_bind" : "gold", price * count_.value());
    }

    CountPicker count_{getControl("Panel_jiajian"), [this] { showCost(); }};
};

WINDOW("common.ItemTipsBuy", ItemTipsBuy)
