/*
 * Looks pets up in `petData` and reckons what an item is worth to them as food. Searches by
 * something other than a pet's id walk the whole base table through one helper, and the experience
 * for an item is worked out only after the check that it can be swallowed.
 */
#include "core/config/PetConfig.h"

#include <algorithm>

#include "core/config/EquipConfig.h"
#include "core/config/ItemConfig.h"
#include "core/config/MarryConfig.h"
#include "core/item/BagItem.h"
#include "core/system/GetConfig.h"

namespace {

const Value& pets() { return GetConfig("petData")["baseData"]; }

// Goes through the pets in table order and stops at the first match, so where two pets fit, the
// earlier row wins.
const Value& findPet(auto isMeant) {
    static const Value none;
    for (const auto& [bid, pet] : pets().entries())
        if (isMeant(pet)) return pet;
    // Static, because callers get a reference and go on to read columns from it.
    return none;
}

}  // namespace

std::vector<Value> PetConfig::getPetList() {
    std::vector<Value> all;
    for (const auto& [bid, pet] : pets().entries()) all.push_back(pet);
    // Stable, so pets with an equal `seq` keep their table order.
    std::ranges::stable_sort(all, {}, [](const Value& pet) { return pet["seq"].toInt(); });
    return all;
}

const Value& PetConfig::getDataByBid(int bid) { return pets()[bid]; }
const Value& PetConfig::getCompanion(int bid) { return getDataByBid(bid) ? getDataByBid(bid) : MarryConfig::getBabyDataByBid(bid); }
const Value& PetConfig::getStageDataByBidAndStage(int bid, int stage) { return GetConfig("petData")["stage"][bid][stage]; }
const Value& PetConfig::getLevDataByLev(int lev) { return GetConfig("petData")["level"][lev]; }
const Value& PetConfig::getSoulList() { return GetConfig("petData")["soul"]; }

// The row holds kind, argument and count in this order: 2, 5001, 30 means thirty of item 5001.
PetConfig::Condition PetConfig::getUnlockCondition(const Value& pet) {
    const Value& row = pet["unlockCondition"];
    return {row.at(0).toInt(), row.at(1).toInt(), row.at(2).toInt()};
}

const Value& PetConfig::getPetByItem(int itemBid) {
    return findPet([itemBid](const Value& pet) {
        const Condition condition = getUnlockCondition(pet);
        return condition.kind == ByItem && condition.arg == itemBid;
    });
}

int PetConfig::getPetBidByResId(int resId) {
    return findPet([resId](const Value& pet) { return pet["resId"].toInt() == resId; })["bid"].toInt();
}

const std::string& PetConfig::getPetNameByNumber(int64_t number) { return pets()[number]["name"].text(); }

bool PetConfig::canSwallow(const BagItem& item) {
    constexpr int kNecklace = 15, kPurple = 2;
    const ItemInfoVo& info = ItemConfig::infoOf(item.bid);
    if (info.type == kSwallowMaterial) return true;
    // An item without a row has no `bid` and is refused here; swallow material has already passed
    // above, whatever its quality.
    return info.bid && info.type <= kNecklace && info.quality >= kPurple && !item.taozhuang_id && item.jewels.empty() &&
        !item.strengthen_level && !EquipConfig::getEquipForeverAdd(item.bid);
}

int64_t PetConfig::getSwallowExp(const BagItem& item) {
    constexpr int kPerStage = 20;
    const ItemInfoVo& info = ItemConfig::infoOf(item.bid);
    if (!canSwallow(item)) return 0;
    if (info.type == kSwallowMaterial) return info.effect["pet_exp"].toInt64();
    // Stage 3, quality 3 and one star give 20 * 3 * 2 * 2 = 240. Stage 0 counts as 1, or the
    // product would be 0; quality is at least 2 here, since canSwallow has passed.
    return int64_t{kPerStage} * std::max(info.itemStage, 1) * (info.quality - 1) * (1 + item.chuanqi_star);
}

int64_t PetConfig::getStageExp(const BagItem& item) { return ItemConfig::infoOf(item.bid).effect["pet_stage"].toInt64(); }
