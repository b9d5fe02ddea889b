// What the server's messages make of the stores.
#include "bag.pb.h"
#include "core/config/GameConfig.h"
#include "core/scene/Services.h"
#include "ctrl/RoleBagController.h"
#include "ctrl/RoleController.h"

namespace {

constexpr double kDelay = 5;

}  // namespace

// Stores an item under its id and settles its place. A known one keeps the place it has, whatever
// the new data says; a new one takes the lowest free place.
void RoleBagController::put(Items& items, BagItem item) {
    if (const auto known = items.find(item.id); known != items.end()) item.pos = known->second.pos;
    else {
        std::set<int> taken;
        for (const auto& [id, other] : items) taken.insert(other.pos);
        // With 0, 1 and 3 taken, the new item gets 2, so gaps left by removed items fill up first.
        for (item.pos = 0; taken.contains(item.pos);) ++item.pos;
    }
    // Has to come last: the old entry was needed for its place.
    items[item.id] = std::move(item);
}

// Gains come in bursts: what is costly to work out from them waits for the delayed event.
void RoleBagController::changed(const google::protobuf::Message& message) {
    // Goes out at once for every message, while the delayed event is shared by all changes that
    // come as long as its timer is pending.
    EventManager::dispatch(EVENT_BAG_NETWORK_UPDATE, message);
    if (!delay_) delay_ = after(kDelay, [] { EventManager::dispatch(EVENT_ROLE_BAG_CHANGE_DELAY); });
}
void RoleBagController::changed(const google::protobuf::Message& message, const BagChange& change) {
    // Listeners of the network event hear of a change before those of EVENT_ROLE_BAG_CHANGE.
    changed(message);
    EventManager::dispatch(EVENT_ROLE_BAG_CHANGE, change);
}

// Registers the handlers that keep the stores in step with the server. listOf finds the store for
// a bag code; where it gives null, the bag is skipped.
void RoleBagController::followStores() {
    const auto take = [this](const auto& bags) {
        for (const msg::Bag& bag : bags)
            if (Items* list = listOf(bag.bag_code()))
                for (const msg::BagItem& item : bag.items()) {
                    // Only these two stores have their places settled by put; in the others the
                    // new data simply replaces the old.
                    if (list == &roleBagList || list == &vipBoxList) put(*list, BagItem::of(item));
                    else (*list)[item.id()] = BagItem::of(item);
                }
    };
    on([this, take](const msg::s10511& d) {
        // A full list replaces the stores that it names and leaves the others. All are cleared
        // before any is filled, so bags that share a store do not wipe each other.
        for (const msg::Bag& bag : d.bags())
            if (Items* list = listOf(bag.bag_code())) list->clear();
        take(d.bags());
        changed(d);
        if (!std::exchange(roleBagInit, true)) EventManager::dispatch(EVENT_ROLE_BAG_INIT);
    });
    on([this, take](const msg::s10500& d) {
        BagChange change{.updateType = 1};
        // Must run before take, after which every id would be known. It lists new stacks in the
        // role's bag; one that merely grew is not among them.
        for (const msg::Bag& bag : d.bags())
            if (bag.bag_code() == GameConfig::BagCode::Bag)
                for (const msg::BagItem& item : bag.items())
                    if (!roleBagList.contains(item.id())) change.items.push_back(item.bid());
        take(d.bags());
        changed(d, change);
        RoleController::getInstance().updateRoleWeaponRedPoint();
    });
    on([this](const msg::s10506& d) {
        BagChange change{.updateType = -1};
        // extract removes the entry but still hands over its bid for the change; an unknown id
        // yields an empty node and is passed over.
        if (Items* list = listOf(d.bag_code()))
            for (int64_t id : d.item_id())
                if (const auto gone = list->extract(id); gone && list == &roleBagList) change.items.push_back(gone.mapped().bid);
        changed(d, change);
        // Comes after the removal, so that the check sees the freed room.
        if (auto* battle = AutoBattle::get()) battle->checkAutoPickDrop();   // there is room again
    });
    on([this](const msg::s10508& d) {
        BagChange change{.updateType = 0};
        // Sets new totals for known stacks and skips unknown ones. The stores all follow, but the
        // change lists kinds from the role's bag alone.
        if (Items* list = listOf(d.bag_code()))
            for (const msg::QuantityChange& entry : d.num_up_arr())
                if (const auto held = list->find(entry.item_id()); held != list->end()) {
                    held->second.quantity = entry.new_qty();
                    if (list == &roleBagList) change.items.push_back(held->second.bid);
                }
        changed(d, change);
    });
}
