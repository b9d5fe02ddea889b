/*
 * Handles the item costs that a furnace window shows in its numbered slots. Costs gathers the
 * slots once, show() fills them and records what is held against what is needed, and
 * leadToMissing() turns such a record into an offer from the shop or the item's tips. The free
 * functions pick an item from a window's arguments, clear an icon and show tips.
 */
#include "gui/furnace/ComposeCosts.h"

#include <algorithm>

#include "controls/ItemIcon.h"
#include "controls/ItemPrice.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/items/ShopController.h"

// The first bag item or non-zero number wins: the arguments 0 and 45 give 45, and 0 means that
// none was found.
int Furnace::wantedItem(const Args& args) {
    for (size_t i = 0; i < args.size(); ++i) {
        if (const auto* item = args.find<BagItem>(i)) return item->bid;
        if (const int bid = args.get<int>(i)) return bid;
    }
    return 0;
}

Node& Furnace::emptied(Node& place) {
    if (auto* icon = place.child<ItemIcon>("ButtonFrame")) icon->removeFromParent();
    return place;
}

void Furnace::showTips(int bid) { ItemTips{.bid = bid, .uiId = kUi}.show(); }

// Slots count from 1 up to the first missing name, so with 1, 2 and 4 in the layout only two are
// taken.
Furnace::Costs::Costs(UIer& window) {
    while (Node* place = window.find(fmt::format("Image_wupin{}", places_.size() + 1))) places_.push_back(place);
}

void Furnace::Costs::show(const std::vector<ItemCost>& costs, bool marksBound) {
    const auto& bag = RoleBagController::getInstance();
    data_.clear();
    haveBind_ = false;
    for (size_t i = 0; i < places_.size(); ++i) {
        // Slots beyond the costs are emptied, as an earlier show() may have filled them, and get
        // no record in data_.
        if (i >= costs.size()) {
            ItemPrice::in(*places_[i], {}, kUi);
            continue;
        }
        const auto& [bid, need] = costs[i];
        const int64_t have = bag.getBagItemNumByBid(bid);
        const bool isBound = std::ranges::any_of(bag.getBagItemsByBid(bid), [](const BagItem* held) { return held->bind == 1; });
        // Noted even if marksBound is false, which only keeps the mark off the slot.
        haveBind_ = haveBind_ || isBound;
        ItemPrice::in(*places_[i], {.bid = bid, .num = need}, kUi, marksBound && isBound);
        data_.push_back({have, need, bid});
    }
}

// Returns true if the shortage was dealt with by an offer or tips. With 3 held of 5 needed, 2 are
// offered; an item not sold gives false unless asked is set.
bool Furnace::Costs::leadToMissing(const Cost& cost, bool asked) {
    if (cost.haveNum >= cost.needNum) return false;
    const auto sale = ShopController::getInstance().offerMissing(cost.itemBid, cost.needNum - cost.haveNum);
    if (sale == ShopController::NotSold && !asked) return false;
    if (sale != ShopController::Offered) showTips(cost.itemBid);
    return true;
}
