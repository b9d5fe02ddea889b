/*
 * Keeps one icon with held and needed counts and redraws it at each bag change. A new price
 * replaces the whole node, its listener included.
 */
#include "controls/ItemPrice.h"

#include "controls/ItemIcon.h"
#include "core/config/GameConfig.h"
#include "core/config/Hooks.h"

ItemPrice::ItemPrice(const Reward& price, int fromUI, bool isBound) {
    setName("ItemPrice");
    setSize(GameConfig::ItemWidth, GameConfig::ItemHeight);
    // Holds the price by value, because the listener below calls it long after the constructor has
    // returned.
    const auto show = [this, price, isBound]() -> ItemIcon& {
        return ItemIcon::in(*this, price.bid, {.Limit = {{Hooks::bagItemNum(price.bid), price.num}}, .Bind = isBound});
    };
    show().setItemTipEx(fromUI);
    on(EVENT_ROLE_BAG_CHANGE, [show] { show(); });
}

void ItemPrice::in(Node& place, const Reward& price, int fromUI, bool isBound) {
    if (Node* lock = place.child("ImageSuo")) lock->setVisible(!price.bid);
    if (Node* former = place.child("ItemPrice")) former->removeFromParent();
    // With bid 0 nothing is made: the former price is gone and the lock shows instead.
    if (price.bid) place.make<ItemPrice>(price, fromUI, isBound)->bind({});
}
