/*
 * Keeps count of what the role has bought and works out from the shop table what it can still buy.
 * The server's s12540 fills the counts and the ends of timed sales, and s12541 adds each purchase
 * that succeeded. The questions about what is left compare these counts with the limits in the
 * table and drive the red dots, the sale icon and the offers. An offer opens item tips whose buy
 * button leads back to buy(), which notes whether it is a quick purchase before it sends the
 * request.
 */
#include "ctrl/items/ShopController.h"

#include <algorithm>

#include "core/Controller.h"
#include "core/Opening.h"
#include "core/config/GameConfig.h"
#include "core/config/Hooks.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "core/pop/EventIcon.h"
#include "core/pop/MainUI.h"
#include "core/pop/UIManager.h"
#include "core/role/PayHooks.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "ctrl/items/ExchangeController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/start/NewFunctionManager.h"
#include "ctrl/start/NewTipsManager.h"
#include "shop.pb.h"

using namespace GameConfig;

namespace {

constexpr int kTimeGoods = 314;  // the feature
constexpr int kShopRed = 112, kTimeRed = 139;
constexpr int kHighestBand = 9;  // of VIP levels: what somebody can buy is worth a hint to all

int countOf(const std::map<int, int>& bought, int id) {
    const auto found = bought.find(id);
    return found == bought.end() ? 0 : found->second;
}

const Value& goodsOf(int id) { return ShopConfig::getShopItemInfoById(id); }

}  // namespace

ShopController::ShopController() {
    Hooks::isQuickBuy.provide(
        *this, [](int bid, int source) { return static_cast<bool>(QuickBuyConfig::getIdByBidAndSource(bid, source)); });
    Hooks::isQuickBuying.provide(*this, [this] { return isQuickBuy; });
    Hooks::hasTimeItems.provide(*this, [this] { return checkTimeItems(); });
    Hooks::hasWeekItems.provide(*this, [this] { return checkWeekLimit(); });

    on([this](const msg::s12540& d) {
        // Type 0 is the full answer and rebuilds the weekly and daily lists. With another type
        // these stay, and the red dot lights if one of the timed goods sent is still on sale.
        if (!d.type()) {
            limitList.clear(), dailyList.clear();
            // Zeros go in first, then the counts. The keys matter by themselves: s12541 adds only
            // to ids found here, and leftOf takes an id in dailyList as limited by the day.
            for (const int id : ShopConfig::getShopListByType(ShopConfig::Weekly)) limitList[id] = 0;
            for (const msg::DailyGoods& goods : d.reward()) dailyList[goods.shop_id()] = 0;
            for (const msg::GoodsCount& bought : d.list()) {
                limitList[bought.id()] = bought.day_num();
                if (const auto daily = dailyList.find(bought.id()); daily != dailyList.end()) daily->second = bought.day_num();
            }
            for (const msg::GoodsCount& bought : d.open_list()) openList[bought.id()] = bought.day_num();
            checkWeekLimitRed();
            EventManager::dispatch(EVENT_NETWORK_SHOP);
        } else if (std::ranges::any_of(d.time_goods(), [](const msg::TimeGoods& goods) { return goods.timeout() > GM::getCurServerTime(); }))
            setShopTimeRed(true);
        bool isNews = false;
        // The exchange stores the new end and hands back the old one, so only a changed end is
        // news: 500 to 800 is, 800 again isn't. An id seen for the first time starts from 0. The
        // |= evaluates its right side even when isNews is already true, so no end is skipped.
        for (const msg::TimeGoods& goods : d.time_goods())
            if (goodsOf(goods.id())) isNews |= std::exchange(timeIDList_[goods.id()], goods.timeout()) != goods.timeout();
        checkTimeIcon(isNews);
    });
    on([this](const msg::s12541& d) {
        // Cleared before the code is looked at, because a refused purchase is answered too.
        isQuickBuy = false;
        if (!d.code()) return Message::showMsg(d.msg());
        for (auto* list : {&limitList, &dailyList})
            if (const auto bought = list->find(d.id()); bought != list->end()) bought->second += d.num();
        if (goodsOf(d.id())["openNum"].toInt() > 0) {
            openList[d.id()] += d.num();
            // Goods that are now sold out must no longer set the icon's countdown.
            checkTimeIcon(false);
        }
        EventManager::dispatch(EVENT_NETWORK_SHOP);
    });
    on([this](const msg::s12544&) {
        // Only the counts go back to 0. Without its key, leftOf would take an item as unlimited.
        for (auto& [id, bought] : dailyList) bought = 0;
        EventManager::dispatch(EVENT_NETWORK_SHOP);
    });
    // The answer to a pending purchase may never come after this, and the flag would stay set.
    on(EVENT_NETWORK_CLOSE, [this] { isQuickBuy = false; });
    on(EVENT_IN_THE_SMALL_HOURS_24, &ShopController::c12540);
    on(EVENT_DAILY_RED_UPDATE, &ShopController::checkWeekLimitRed);
    on(EVENT_FUNCTION_OPEN_INIT, [this] { checkTimeIcon(false); });
    on(EVENT_NEWFUNCTION_UNLOCK, [this](const FeatureUnlock& unlock) {
        if (unlock.openId == kTimeGoods) checkTimeIcon(true);
    });
}

// --- Purchases

void ShopController::c12540() { Neter::send<msg::c12540>(); }
void ShopController::c12541(int id, int num) {
    Neter::send<msg::c12541>([=](auto& r) { r.set_id(id), r.set_num(num); });
}

void ShopController::buy(int id, int num, bool isQuick) {
    isQuickBuy = isQuick;
    c12541(id, num);
}

ShopController::Opener ShopController::openerOf(const Value& goods) {
    switch (goods["type"].toInt()) {
        case ShopConfig::Weekly: return WeekGoods;
        case ShopConfig::Growth: return GrowthGoods;
        case ShopConfig::ForBoundGold: return BoundGoods;
        case ShopConfig::Timed: return TimeGoods;
        default: return GeneralGoods;
    }
}

// --- What can still be had

bool ShopController::isForRole(const Value& goods) const {
    const RoleBaseVo& role = RoleController::getInstance().roleBaseVo;
    const int career = goods["career"].toInt();
    // Both ends of the level range are included, and career 0 fits everybody. Goods without a row
    // are for nobody.
    return goods && role.lev >= goods["levMin"].toInt() && role.lev <= goods["levMax"].toInt() && (!career || career == role.career);
}

int ShopController::weekLeft(const Value& goods, int vipLev) const {
    const auto& bands = goods["weekNum"].items();
    // A band is the lowest VIP level, the highest and the number allowed. With a band of 0, 3, 5
    // and two bought, a role of VIP level 2 has 5 - 2 = 3 left. Without a matching band the
    // allowance is 0, so the result can be negative.
    const auto band = std::ranges::find_if(
        bands, [=](const Value& one) { return one.at(0).toInt() <= vipLev && vipLev <= one.at(1).toInt(); });
    return (band == bands.end() ? 0 : band->at(2).toInt()) - countOf(limitList, goods["id"].toInt());
}

std::optional<ShopController::Left> ShopController::leftOf(const Value& goods) const {
    const int id = goods["id"].toInt(), daily = goods["dayNum"].toInt(), open = goods["openNum"].toInt();
    if (goods["type"].toInt() == ShopConfig::Weekly) {
        const int left = weekLeft(goods, RoleController::getInstance().roleBaseVo.vip_lv);
        // Adding the count back gives the allowance: 3 left and 2 bought make 5. This needs the
        // value before it is raised to 0, or the sum would come out too high.
        return Left{std::max(left, 0), left + countOf(limitList, id)};
    }
    // The first limit that applies decides: a sale's limit hides a daily one. Goods that reach the
    // end have none that is known here.
    if (open) return Left{std::max(open - countOf(openList, id), 0), open};
    if (daily && dailyList.contains(id)) return Left{std::max(daily - countOf(dailyList, id), 0), daily};
    return {};
}

bool ShopController::isWeekItemCanBuy(int id) const {
    return isForRole(goodsOf(id)) && weekLeft(goodsOf(id), RoleController::getInstance().roleBaseVo.vip_lv) > 0;
}
bool ShopController::checkWeekLimit() const {
    return std::ranges::any_of(ShopConfig::getShopListByType(ShopConfig::Weekly), [this](int id) { return isWeekItemCanBuy(id); });
}

int64_t ShopController::timeOf(int id) const {
    const auto end = timeIDList_.find(id);
    return end == timeIDList_.end() ? 0 : end->second;
}

bool ShopController::isTimeItemCanBuy(int id) const {
    return Hooks::isFunctionOpenById(kTimeGoods) && timeOf(id) > GM::getCurServerTime() &&
        goodsOf(id)["openNum"].toInt() > countOf(openList, id);
}
bool ShopController::checkTimeItems() const {
    return std::ranges::any_of(ShopConfig::getShopListByType(ShopConfig::Timed), [this](int id) { return isTimeItemCanBuy(id); });
}

// --- On the spot

ItemTips ShopController::tipsOf(const Offer& offer) {
    const Reward item = Reward::of(goodsOf(offer.id));
    return {.bid = item.bid, .uiId = offer.uiId, .exData = {.itemNum = item.num, .shopId = offer.id, .initNum = offer.initNum}};
}

// Two panels stand with their heads level, their buttons beside them. A touch elsewhere falls through the second one, and the
// first closes both.
void ShopController::quickBuy(const std::vector<Offer>& offers) {
    // Shared, because each tip keeps closeAll after this method has returned. The weak entries let
    // it pass over a panel that is already gone.
    const auto panels = std::make_shared<std::vector<Weak<UIer>>>();
    const auto closeAll = [panels] {
        for (const Weak<UIer>& panel : *panels)
            if (panel && panel->parent()) panel->close();
    };
    for (const Offer& offer : offers) {
        if (!goodsOf(offer.id) || panels->size() == 2) continue;
        ItemTips tips = tipsOf(offer);
        tips.exData.isQuickBuy = true;
        tips.exData.closeCallBack = closeAll;
        auto panel = tips.create();
        if (!panel) continue;
        // Noted before the move, which leaves the local pointer empty.
        panels->push_back(panel.get());
        UIManager::addTipLayer(std::move(panel));
    }
    if (panels->size() < 2) return;
    constexpr float kGap = 20;
    const Size first = panels->front()->size(), second = panels->back()->size();
    const Node* column = panels->front()->find("Panel_You");  // of buttons, to the right of each
    // Half is half the width of the whole group. With widths 400 and 300, a column of 100 and the
    // gap of 20 it is 460: the first panel shifts by -260 and covers -460 to -60, its buttons end
    // at 40, and the second shifts by 210 and begins at 60. With heights 600 and 500, lower is 50,
    // and only the second panel moves, so that both tops are at 300.
    const float buttons = column ? column->size().width : 0, half = (first.width + second.width + kGap) / 2 + buttons,
                lower = (first.height - second.height) / 2;
    panels->front()->bind({.shift = {first.width / 2 - half, std::max(-lower, 0.0f)}});
    panels->back()->bind({.shift = {half - buttons - second.width / 2, std::max(lower, 0.0f)}});
    if (Node* behind = panels->back()->child("alertBackground")) behind->setTouchable(false);
}

bool ShopController::offerWeekItem(int id) {
    const bool canBuy = isWeekItemCanBuy(id);
    if (canBuy) quickBuy({{id}});
    return canBuy;
}

ShopController::Sale ShopController::offerMissing(int bid, int64_t count) {
    const Value& goods = ShopConfig::getShopItemInfoByBid(bid, ShopConfig::Growth);
    if (!goods) return NotSold;
    const int id = goods["id"].toInt();
    if (goods["type"].toInt() == ShopConfig::Weekly && !isWeekItemCanBuy(id)) return SoldOut;
    // At least 1, as it divides below. The division rounds up: 25 wanted in packs of 10 gives (25
    // + 9) / 10 = 3 packs.
    const int64_t each = std::max<int64_t>(goods["itemNum"].toInt64(), 1);
    quickBuy({{id, openerOf(goods), static_cast<int>((count + each - 1) / each)}});
    return Offered;
}

// --- Hints

void ShopController::checkWeekLimitRed() {
    const bool isDue = Hooks::isDailyFirstOpen(DailyRedIds::ShopLimit) &&
        std::ranges::any_of(ShopConfig::getShopListByType(ShopConfig::Weekly),
            [this](int id) { return isForRole(goodsOf(id)) && weekLeft(goodsOf(id), kHighestBand) > 0; });
    EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {kShopRed, isDue});
}

void ShopController::setShopTimeRed(bool state) { EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {kTimeRed, state}); }

// The icon counts down to the first end, and then to the next one.
void ShopController::checkTimeIcon(bool isNews) {
    int64_t first = 0;
    // Finds the earliest end among goods that can still be bought; 0 stands for none yet and would
    // otherwise win each comparison.
    for (const int id : ShopConfig::getShopListByType(ShopConfig::Timed))
        if (isTimeItemCanBuy(id)) first = first ? std::min(first, timeOf(id)) : timeOf(id);
    EventIcon{.button = "BtnXianGouTeHui", .isShown = first > 0, .sparkles = true, .isNews = isNews, .end = first}.show();
    TimerTool::remove(firstEnd_);
    // The delay is above 0, since only ends later than now were taken. With ends at 500 and 800
    // and the time at 400 it waits 100; then the first item drops out and the next wait is 300.
    if (first) firstEnd_ = after(static_cast<double>(first - GM::getCurServerTime()), [this] { checkTimeIcon(false); });
}

CONTROLLER(ShopController)
OPENING(ShopController, c12540)

TIPS_BUTTON(Buy, [](const ItemTips& tips) {
    const int num = static_cast<int>(tips.curNum);
    if (num <= 0) return Message::showMsg(Language::get("itemtips", 9));
    if (tips.uiId != ShopController::Exchange) return ShopController::getInstance().buy(tips.exData.shopId, num, tips.exData.isQuickBuy);
    // The cast gives null if something other than a table row was stored, and then nothing is
    // sent.
    if (const auto* row = std::any_cast<Value>(&tips.exData.more))
        ExchangeController::getInstance().c10540((*row)["exchangeId"].toInt(), num);
})
