/*
 * Answers questions about what the role holds and wears from maps of item records, and sends the
 * requests that would change them. Lookups walk a map in the order of record ids and hand out
 * pointers to the records themselves, with null or an empty list when nothing fits. A request
 * leaves the maps untouched; their new contents come with messages, whose handlers followStores
 * and followUse set up at construction. A caller therefore waits for the events and doesn't read a
 * map right after asking.
 */
#include "ctrl/items/RoleBagController.h"

#include <algorithm>

#include "bag.pb.h"
#include "core/Controller.h"
#include "core/Opening.h"
#include "core/config/GameConfig.h"
#include "core/config/Hooks.h"
#include "core/config/ItemConfig.h"
#include "core/network/Neter.h"
#include "ctrl/items/EquipController.h"
#include "ctrl/role/RoleController.h"

namespace {

// The pointers lead into the map. They survive the insertion or removal of other records, but not
// the removal of their own, so they are for use at once and not for keeping.
std::vector<const BagItem*> allOf(const RoleBagController::Items& items, auto fits) {
    std::vector<const BagItem*> found;
    for (const auto& [id, item] : items)
        if (fits(item)) found.push_back(&item);
    return found;
}

// Where several records fit, the one with the lowest id is returned, as the map is ordered by it.
const BagItem* firstOf(const RoleBagController::Items& items, auto fits) {
    const auto found = std::ranges::find_if(items, [&](const auto& entry) { return fits(entry.second); });
    return found == items.end() ? nullptr : &found->second;
}

const BagItem* withId(const RoleBagController::Items& items, int64_t id) {
    const auto found = items.find(id);
    return found == items.end() ? nullptr : &found->second;
}

}  // namespace

RoleBagController::RoleBagController() {
    // The hooks ask this object each time they are called, so they give the present state and not
    // that of the start.
    Hooks::bagItemNum.provide(*this, [this](int bid) { return getBagItemNumByBid(bid); });
    Hooks::freeBagCells.provide(*this, [this] { return getBagLeftGridNum(); });
    followStores();
    followUse();
}

// The caller gets the member itself and may change it, and has to check for null. Codes must match
// exactly; the table holds addresses of this object's lists and is built anew with each call.
RoleBagController::Items* RoleBagController::listOf(std::string_view bagCode) {
    const std::pair<std::string_view, Items*> lists[] = {{GameConfig::BagCode::Bag, &roleBagList},
        {GameConfig::BagCode::Equip, &roleEquipList}, {GameConfig::BagCode::Storage, &vipBoxList}, {"box", &boxList},
        {"peak_box", &peakBoxList}};
    for (const auto& [code, list] : lists)
        if (code == bagCode) return list;
    return nullptr;
}

// Reads the role's own data, where only the bag and the storage have a volume. For other codes 0
// means that no limit is known, not that there is no room.
int RoleBagController::getBagVolume(std::string_view bagCode) const {
    const RoleBaseVo& role = RoleController::getInstance().roleBaseVo;
    return bagCode == GameConfig::BagCode::Bag ? role.bag_volume : bagCode == GameConfig::BagCode::Storage ? role.store_volume : 0;
}

// --- Counting and finding

int64_t RoleBagController::getBagItemNumByBid(int bid) const {
    int64_t sum = 0;
    for (const auto& [id, item] : roleBagList)
        if (item.bid == bid) sum += item.quantity;
    return sum;
}
// Takes the id of a record, not of a kind of item, and so gives the size of that one stack, or 0
// if it isn't in the bag.
int64_t RoleBagController::getBagItemNumById(int64_t id) const {
    const BagItem* item = withId(roleBagList, id);
    return item ? item->quantity : 0;
}
const BagItem* RoleBagController::getBagItemByBid(int bid) const {
    return firstOf(roleBagList, [bid](const BagItem& item) { return item.bid == bid; });
}
std::vector<const BagItem*> RoleBagController::getBagItemsByBid(int bid) const {
    return allOf(roleBagList, [bid](const BagItem& item) { return item.bid == bid; });
}
// Item ids without a configuration are sorted out first, so infoOf is asked only about those that
// have one.
std::vector<const BagItem*> RoleBagController::getBagByType(int itemType) const {
    return allOf(roleBagList,
        [itemType](const BagItem& item) { return ItemConfig::getItemByBid(item.bid) && ItemConfig::infoOf(item.bid).type == itemType; });
}
std::vector<const BagItem*> RoleBagController::getRoleBagEquip() const {
    return allOf(roleBagList, [](const BagItem& item) { return ItemConfig::isEquipItem(item.bid); });
}
std::vector<const BagItem*> RoleBagController::getRoleBagMaterial() const {
    return allOf(roleBagList, [](const BagItem& item) { return ItemConfig::isMaterialItem(item.bid); });
}

bool RoleBagController::isBagFull() const { return getRestBagVolume() == 0; }
int RoleBagController::getBagLeftGridNum() const { return std::max(0, getRestBagVolume()); }
// Counts records, not pieces, as each stack fills one cell. The cast keeps the difference signed:
// 100 cells and 103 records give -3, which getBagLeftGridNum turns into 0.
int RoleBagController::getRestBagVolume() const { return getBagVolume(GameConfig::BagCode::Bag) - static_cast<int>(roleBagList.size()); }

// --- What is worn

const BagItem* RoleBagController::getDataById(int64_t id) const {
    const BagItem* worn = withId(roleEquipList, id);
    return worn ? worn : withId(roleBagList, id);
}
const BagItem* RoleBagController::getEquipByPos(int pos) const {
    return firstOf(roleEquipList, [pos](const BagItem& item) { return item.pos == pos; });
}
const BagItem* RoleBagController::getEquipByBidAndStar(int bid, int star) const {
    return firstOf(roleEquipList, [&](const BagItem& item) { return item.bid == bid && item.chuanqi_star == star; });
}

// Of several worn pieces of the type the one with the lowest score is returned, as that is the one
// to compare a new piece with: of rings with 1200 and 1500 it is the first. Equal scores leave the
// one with the lower record id, and null means that none is worn.
const BagItem* RoleBagController::getEquipDataByType(int itemType, bool byRealScore) const {
    const auto worn = allOf(roleEquipList, [itemType](const BagItem& item) { return ItemConfig::infoOf(item.bid).type == itemType; });
    const auto least = std::ranges::min_element(worn, {}, [byRealScore](const BagItem* item) {
        return byRealScore ? EquipController::getRealScore(item->bid, item) : static_cast<double>(item->total_score);
    });
    return least == worn.end() ? nullptr : *least;
}

// Compares places, not types, so a worn piece of another type that belongs in the same place
// counts too.
bool RoleBagController::haveEquipByType(int itemType) const {
    const int pos = GameConfig::EquipTypePos(itemType);
    return firstOf(roleEquipList, [pos](const BagItem& item) { return GameConfig::EquipTypePos(ItemConfig::infoOf(item.bid).type) == pos; });
}

std::vector<const BagItem*> RoleBagController::getOrderEquipData() const { return getEquipDataByLv(); }
// Both bounds are inclusive and refer to the item's configuration, not to the role: with lev 60 a
// piece for level 60 stays and one for 59 drops out. The defaults of 0 are what getOrderEquipData
// relies on to get the worn pieces by place.
std::vector<const BagItem*> RoleBagController::getEquipDataByLv(int lev, int quality) const {
    auto worn = allOf(roleEquipList, [&](const BagItem& item) {
        return ItemConfig::infoOf(item.bid).condition.lv >= lev && ItemConfig::infoOf(item.bid).quality >= quality;
    });
    std::ranges::sort(worn, {}, &BagItem::pos);
    return worn;
}

// --- Requests

void RoleBagController::c10501(const std::string& bagCode, int64_t id) {
    Neter::send<msg::c10501>([&](auto& r) { r.set_bag_code(bagCode), r.add_id(id); });
}
void RoleBagController::c10503(const std::string& bagCode, int64_t id, int64_t num) {
    Neter::send<msg::c10503>([&](auto& r) { r.set_bag_code(bagCode), r.set_item_id(id), r.set_sp_num(num); });
}
void RoleBagController::c10505(const std::vector<std::string>& bagCodes) {
    Neter::send<msg::c10505>([&](auto& r) {
        for (const std::string& code : bagCodes) r.add_bag_code(code);
    });
}
void RoleBagController::c10509(const std::string& bagCode, int pos) {
    Neter::send<msg::c10509>([&](auto& r) { r.set_bag_code(bagCode), r.set_pos(pos); });
}
void RoleBagController::c10511(const std::vector<std::string>& bagCodes) {
    Neter::send<msg::c10511>([&](auto& r) {
        for (const std::string& code : bagCodes) r.add_bag_code(code);
    });
}
// Only the ids are sent with the two codes, no quantities.
void RoleBagController::c10514(const std::string& from, const std::string& to, const std::vector<int64_t>& ids) {
    Neter::send<msg::c10514>([&](auto& r) {
        r.set_from_code(from), r.set_target_code(to);
        for (int64_t id : ids) r.add_items()->set_item_id(id);
    });
}
void RoleBagController::c10517(const std::string& bagCode, int cells) {
    Neter::send<msg::c10517>([&](auto& r) { r.set_add_bag_code(bagCode), r.set_volume_add(cells); });
}
void RoleBagController::c10522() { Neter::send<msg::c10522>(); }
void RoleBagController::c10528(int64_t id) {
    Neter::send<msg::c10528>([&](auto& r) { r.set_eqm_item_id(id); });
}
void RoleBagController::c10538(const std::vector<Sale>& items, bool isAuto) {
    // Set before sending, so that it is in place when the answer comes. Each call overwrites it, a
    // sale by hand with false, so it speaks only for the latest request.
    isAutoSell_ = isAuto;
    Neter::send<msg::c10538>([&](auto& r) {
        for (const auto& [id, num] : items) {
            auto* sale = r.add_bag_items();
            sale->set_id(id), sale->set_num(num);
        }
    });
}
void RoleBagController::c10544() { Neter::send<msg::c10544>(); }
void RoleBagController::c10590() { Neter::send<msg::c10590>(); }
void RoleBagController::c10547(int type) {
    Neter::send<msg::c10547>([&](auto& r) { r.set_type(type); });
}
void RoleBagController::c10570(int bid) {
    Neter::send<msg::c10570>([&](auto& r) { r.set_item_bid(bid); });
}
void RoleBagController::c10571(bool isAuto) {
    Neter::send<msg::c10571>([&](auto& r) { r.set_is_auto(isAuto); });
}
void RoleBagController::c10595() { Neter::send<msg::c10595>(); }

// The codes in the openings are those that listOf knows. Bag, equipment and storage are asked for
// together, each warehouse by itself.
CONTROLLER(RoleBagController)
OPENING(RoleBagController, c10511, {"bag", "eqm", "store"})
OPENING(RoleBagController, c10511, {"box"})
OPENING(RoleBagController, c10511, {"peak_box"})
OPENING(RoleBagController, c10547, 1)
OPENING(RoleBagController, c10522)
OPENING(RoleBagController, c10595)
