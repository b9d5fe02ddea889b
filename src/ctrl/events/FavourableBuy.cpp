/*
 * Keeps how many of each reduced item were bought, by all players and by this one. The full state
 * comes with s13680; later messages only amend it, so they are dropped while there is none.
 */
#include "ctrl/events/FavourableBuy.h"

#include <algorithm>

#include "core/Controller.h"
#include "core/config/ShopConfig.h"
#include "core/network/Neter.h"
#include "ctrl/events/ActivityController.h"
#include "shop.pb.h"

namespace {

int numOf(const auto& bought, int shopId) {
    const auto found = std::ranges::find(bought, shopId, &msg::ShopNum::shop_id);
    return found == bought.end() ? 0 : found->num();
}

// Adds an entry for an item not bought before. Add can move the storage, so the iterator is taken
// anew from the end.
void setNum(auto& bought, int shopId, int num) {
    auto found = std::ranges::find(bought, shopId, &msg::ShopNum::shop_id);
    if (found == bought.end()) {
        bought.Add()->set_shop_id(shopId);
        found = std::prev(bought.end());
    }
    found->set_num(num);
}

}  // namespace

FavourableBuy::FavourableBuy() {
    on([this](const msg::s13680& d) { _favourableList = d; });
    on([this](const msg::s13681& d) {
        if (!_favourableList) return;
        setNum(*_favourableList->mutable_world(), d.shop_id(), d.num());
        EventManager::dispatch(EVENT_ALL_FAVOURABLE_BUY_UPDATE);
    });
    on([this](const msg::s12541& d) {
        // This answers purchases in general, so failed ones and other shop types are sorted out.
        if (!_favourableList || d.code() != 1 || ShopConfig::getShopItemInfoById(d.id())["type"].toInt() != ShopConfig::Favourable) return;
        // The message brings the amount just bought, not a total: 2 before and 3 now give 5.
        setNum(*_favourableList->mutable_self(), d.id(), getSelfBuyNumById(d.id()) + d.num());
        EventManager::dispatch(EVENT_ALL_FAVOURABLE_BUY_UPDATE);
    });
}

int FavourableBuy::getWorldBuyNumById(int shopId) const { return _favourableList ? numOf(_favourableList->world(), shopId) : 0; }
int FavourableBuy::getSelfBuyNumById(int shopId) const { return _favourableList ? numOf(_favourableList->self(), shopId) : 0; }

void FavourableBuy::c13680(int id) {
    Neter::send<msg::c13680>([id](auto& r) { r.set_activity_type(id); });
}

CONTROLLER(FavourableBuy)
ACTIVITY(ActivityIconId::favourableBuy, FavourableBuy, c13680)
