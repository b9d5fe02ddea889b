// In which order items are held, and which piece of equipment is better.
#include <algorithm>

#include "core/config/ItemConfig.h"
#include "ctrl/EquipController.h"
#include "ctrl/RoleBagController.h"

namespace {

// Collects pointers to the stored items themselves, in the container's own order. The loop must
// bind by reference, or they would point to a copy that is gone. They hold until their item is
// removed from the store.
template <class Items>
auto pointers(Items& items) {
    std::vector<const BagItem*> all;
    for (const auto& [id, item] : items) all.push_back(&item);
    return all;
}

}  // namespace

// Ascending by id. Strictly less, as a sort needs: an item never comes before itself.
bool RoleBagController::sortBag(const BagItem& a, const BagItem& b) const { return a.id < b.id; }

// Gives a fresh list of pointers, so a caller may rearrange it without touching the bag.
std::vector<const BagItem*> RoleBagController::orderBag() { return pointers(roleBagList); }
std::vector<const BagItem*> RoleBagController::orderVipBag() { return pointers(vipBoxList); }
std::vector<const BagItem*> RoleBagController::getOrderBoxData() const { return pointers(boxList); }
std::vector<const BagItem*> RoleBagController::getOrderPeakBoxData() const { return pointers(peakBoxList); }

std::pair<RoleBagController::Class, double> RoleBagController::isHigherScore(const BagItem&, const ItemInfoVo&) const { return {Ordinary, 0}; }
int RoleBagController::isBadEquip(const BagItem&) const { return 0; }
bool RoleBagController::hasBetterEquip() const { return false; }

std::vector<BagItem> RoleBagController::getSellList() const { return {}; }
std::vector<BagItem> RoleBagController::getMarketSellList() const { return {}; }
std::vector<const BagItem*> RoleBagController::getFactionBoxList() const { return {}; }
std::vector<const BagItem*> RoleBagController::getAppraisalByEquipBid(int) const { return {}; }

// Adds up stacks of the same kind: bid 7 with 3, bid 9 with 1 and bid 7 with 5 give 8 and 1. Apart
// from the quantity, an entry keeps the fields of its first stack, its id included, so it does not
// stand for one real stack.
std::map<int, BagItem> RoleBagController::resetSameBidData(const std::vector<BagItem>& items) {
    std::map<int, BagItem> sums;
    // try_emplace copies the item if its kind is new and otherwise leaves the entry alone, so the
    // first quantity is not counted twice.
    for (const BagItem& item : items)
        if (const auto [known, isNew] = sums.try_emplace(item.bid, item); !isNew) known->second.quantity += item.quantity;
    return sums;
}
