/*
 * Fills a material's place with its icon, with the number held against the number needed, or
 * empties it and shows the lock, and opens the tip for a material.
 */
#include "gui/strengthen/ForgeCost.h"

#include "controls/ItemIcon.h"
#include "ctrl/RoleBagController.h"

namespace {

constexpr int kUi = 305;

}  // namespace

void ForgeCost::show(Node& place, const Reward& cost) {
    if (Node* lock = place.child("ImageSuo")) lock->setVisible(!cost.bid);
    if (cost.bid) ItemIcon::in(place, cost.bid, {.Limit = {{RoleBagController::getInstance().getBagItemNumByBid(cost.bid), cost.num}}}).setItemTipEx(kUi);
    else if (auto* icon = place.child("ButtonFrame")) icon->removeFromParent();
}

void ForgeCost::tell(const Reward& cost) { ItemTips{.bid = cost.bid, .uiId = kUi}.show(); }
