/*
 * Mirrors the server's bag in roleBagList, by stack id. Two messages add or overwrite stacks, one
 * removes them and one sets quantities; each handler changes the list first and dispatches
 * afterwards, so listeners count the new state. Costly followers can wait for the delayed event
 * that checkRedWithBag starts.
 */
#include "ctrl/RoleBagController.h"

#include "bag.pb.h"
#include "core/Controller.h"
#include "core/Opening.h"
#include "core/config/GameConfig.h"
#include "core/config/Hooks.h"
#include "core/config/ItemConfig.h"
#include "core/network/Neter.h"
#include "ctrl/RoleController.h"

namespace {

constexpr double kDelay = 5;

// Lets through the items of the bag with the code Bag alone; c10511 also asks for others, which
// must not mix into roleBagList.
template <class Bags>
void forBagItems(const Bags& bags, auto handler) {
    for (const msg::Bag& bag : bags)
        if (bag.bag_code() == GameConfig::BagCode::Bag)
            for (const msg::BagItem& item : bag.items()) handler(item);
}

}  // namespace

RoleBagController::RoleBagController() {
    Hooks::bagItemNum.provide(*this, [this](int bid) { return getBagItemNumByBid(bid); });
    on([this](const msg::s10511& d) {
        forBagItems(d.bags(), [this](const msg::BagItem& item) { store(item); });
        // The exchange returns the old flag, so the init event goes out on the first list and not
        // on later ones.
        if (!std::exchange(roleBagInit, true)) EventManager::dispatch(EVENT_ROLE_BAG_INIT);
        checkRedWithBag();
    });
    on([this](const msg::s10500& d) {
        forBagItems(d.bags(), [this](const msg::BagItem& item) { store(item); });
        EventManager::dispatch(EVENT_ROLE_BAG_CHANGE);
        RoleController::getInstance().updateRoleWeaponRedPoint();
        checkRedWithBag();
    });
    on([this](const msg::s10506& d) {
        if (d.bag_code() == GameConfig::BagCode::Bag)
            for (int64_t id : d.item_id()) roleBagList.erase(id);
        EventManager::dispatch(EVENT_ROLE_BAG_CHANGE);
        checkRedWithBag();
    });
    on([this](const msg::s10508& d) {
        // The quantity is the new total, not a difference. Unknown stacks are skipped, as
        // operator[] would create an empty one.
        if (d.bag_code() == GameConfig::BagCode::Bag)
            for (const msg::QuantityChange& change : d.num_up_arr())
                if (const auto held = roleBagList.find(change.item_id()); held != roleBagList.end()) held->second.quantity = change.new_qty();
        EventManager::dispatch(EVENT_ROLE_BAG_CHANGE);
        checkRedWithBag();
    });
}

void RoleBagController::store(const msg::BagItem& item) {
    // Overwrites a known stack: 10 followed by 15 leaves 15, not 25.
    roleBagList[item.id()] = {.id = item.id(), .bid = item.bid(), .quantity = item.quantity(), .bind = item.bind(), .expire_ts = item.expire_ts()};
}

// Adds up all stacks of the kind, so 99 and 20 give 119; none gives 0.
int64_t RoleBagController::getBagItemNumByBid(int bid) const {
    int64_t sum = 0;
    for (const auto& [id, item] : roleBagList)
        if (item.bid == bid) sum += item.quantity;
    return sum;
}

// The pointers lead into roleBagList and hold until their stack is erased. Items whose kind
// ItemConfig does not know are left out.
std::vector<const BagItem*> RoleBagController::getBagByType(int itemType) const {
    std::vector<const BagItem*> found;
    for (const auto& [id, item] : roleBagList)
        if (const ItemInfoVo* info = ItemConfig::getItemByBid(item.bid); info && info->type == itemType) found.push_back(&item);
    return found;
}

// Gains come in bursts: what is costly to work out from them waits for this.
void RoleBagController::checkRedWithBag() {
    // A pending timer is not restarted: gains at 0, 1 and 4 seconds share one event at 5.
    if (!delay_) delay_ = after(kDelay, [] { EventManager::dispatch(EVENT_ROLE_BAG_CHANGE_DELAY); });
}

void RoleBagController::c10511(const std::vector<std::string>& bagCodes) {
    Neter::send<msg::c10511>([&](auto& r) { for (const std::string& code : bagCodes) r.add_bag_code(code); });
}

CONTROLLER(RoleBagController)
OPENING(RoleBagController, c10511, {"bag", "eqm", "store"})
