// The shop. An offer elsewhere opens it at its goods.
#include "core/config/GameConfig.h"
#include "core/item/ItemTips.h"
#include "core/pop/BaseWindow.h"
#include "ctrl/items/ExchangeController.h"
#include "ctrl/start/SetController.h"
#include "gui/common/ExchangeWindow.h"
#include "gui/shop/ShopPage.h"

namespace {

constexpr int kShop = 70, kExchanges = 703;  // the latter is the third tab, with pages of its own

// The body runs once for each page built, after ShopPage has drawn the goods. A later refresh of
// the goods doesn't repeat these two calls.
struct ShopWeek final : ShopPage {
    explicit ShopWeek(const Args& args) : ShopPage(args, {ShopConfig::Weekly}) {
        SetController::getInstance().c10920(1, GameConfig::DailyRedIds::ShopLimit);
        ShopController::getInstance().checkWeekLimitRed();
    }
};
// Three classes share this page. Their order here matters little, as ShopPage sorts the goods by
// their type field.
struct ShopCommon final : ShopPage {
    explicit ShopCommon(const Args& args) : ShopPage(args, {ShopConfig::General, ShopConfig::Growth, ShopConfig::Flowers}) {}
};
struct ShopBound final : ShopPage {
    explicit ShopBound(const Args& args) : ShopPage(args, {ShopConfig::ForBoundGold}) {}
};
struct ShopHonour final : ShopPage {
    explicit ShopHonour(const Args& args) : ShopPage(args, {ShopConfig::ForHonour}) {}
};

// What the battles between servers bring, by its currency.
template <int kType> struct ShopExchange final : ExchangeWindow {
    // kType selects the currency within kHonours. The two aliases below give the instances the
    // names that they are registered under.
    ShopExchange() : ExchangeWindow("ShangChengXiTong.DuiHuan", kShop, ExchangeController::kHonours, kType) {}
    // Nothing is exchanged yet: the tips open with an amount of 1 and receive the whole row of
    // goods.
    void take(const Value& goods) override {
        ItemTips{.bid = goods["itemBid"].toInt(), .uiId = ShopController::Exchange, .exData = {.initNum = 1, .more = goods}}.show();
    }
};
using ShopHonours = ShopExchange<1>;
using ShopFeats = ShopExchange<2>;

// Serves as the third tab of ShopSystem and is itself a window with two tabs.
class ShopExchanges final : public BaseWindow {
public:
    explicit ShopExchanges(const Args& args) : BaseWindow(kExchanges, args) { navList = {{1, "shop.ShopHonours"}, {2, "shop.ShopFeats"}}; }
};

class ShopSystem final : public BaseWindow {
public:
    explicit ShopSystem(const Args& args) : BaseWindow(kShop, args) {
        // Pages are given as text, so a misspelt name isn't noticed when compiling. Each has to
        // match a WINDOW line below.
        navList = {{1, "shop.ShopWeek"}, {2, "shop.ShopCommon"}, {3, "shop.ShopExchanges"}, {4, "shop.ShopBound"}, {5, "shop.ShopHonour"}};
    }
};

}  // namespace

// The pages are registered along with the shop because the tabs refer to them by name. That is
// also why their types can stay in the unnamed namespace.
WINDOW("shop.ShopSystem", ShopSystem)
WINDOW("shop.ShopWeek", ShopWeek)
WINDOW("shop.ShopCommon", ShopCommon)
WINDOW("shop.ShopBound", ShopBound)
WINDOW("shop.ShopHonour", ShopHonour)
WINDOW("shop.ShopExchanges", ShopExchanges)
WINDOW("shop.ShopHonours", ShopHonours)
WINDOW("shop.ShopFeats", ShopFeats)
