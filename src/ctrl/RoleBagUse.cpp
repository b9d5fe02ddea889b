// Using and wearing items, and what the bag does by itself.
#include "bag.pb.h"
#include "core/network/Neter.h"
#include "ctrl/RoleBagController.h"

// Only the items a message lists are touched. Their counts are assigned, not added, so a repeated
// message does no harm, and an item left out keeps its earlier count.
void RoleBagController::followUse() {
    on([this](const msg::s10595& d) {
        for (const msg::ItemUses& uses : d.item_used_list()) itemUseCounts[uses.item_bid()] = uses.used_num();
    });
}

bool RoleBagController::canUseItem(const BagItem& item) const { return !isItemDue(item); }
bool RoleBagController::isItemDue(const BagItem&) { return false; }

void RoleBagController::c10510(const std::string& bagCode, int64_t id, int64_t num) {
    Neter::send<msg::c10510>([&](auto& r) { r.set_bag_code(bagCode), r.set_item_id(id), r.set_use_num(num); });
}
void RoleBagController::c10560(const std::string& bagCode, int64_t id, int64_t num) {
    Neter::send<msg::c10560>([&](auto& r) { r.set_bag_code(bagCode), r.set_item_id(id), r.set_use_num(num); });
}
// A negative position is sent as 0, so -1 and 0 ask for the same place; others pass unchanged.
void RoleBagController::c10527(int64_t id, int toPos) {
    Neter::send<msg::c10527>([&](auto& r) { r.set_bag_item_id(id), r.set_to_pos(std::max(0, toPos)); });
}
