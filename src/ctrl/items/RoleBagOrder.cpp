// In which order items are held, and which piece of equipment is better.
#include <algorithm>
#include <array>

#include "core/config/GameConfig.h"
#include "core/config/GameDataConfig.h"
#include "core/config/ItemConfig.h"
#include "ctrl/items/EquipController.h"
#include "ctrl/items/RoleBagController.h"

namespace {

constexpr int kAppraisalMaterial = 102, kFairy = 149;

// Rows with bid 0 are ruled out before the config is asked, so such an item gets no score and
// isHigherScore classes it as Due.
bool isEquip(const ItemInfoVo& info) { return info.bid && ItemConfig::isEquipItem(info.bid); }
double scoreOf(const BagItem& item) { return EquipController::getRealScore(item.bid, &item); }

// Less goes first. Worked out once for each item, as its score is costly.
using Place = std::pair<std::array<double, 7>, int64_t>;
// The arrays compare column by column, and negated values put the larger first. The columns mean
// different things in each branch, but the class in the first one separates the branches. The id
// comes last, so two different items do not tie.
Place placeOf(const BagItem& item) {
    const ItemInfoVo& info = ItemConfig::infoOf(item.bid);
    const auto [kind, score] = RoleBagController::getInstance().isHigherScore(item, info);
    const double first = -kind, quality = -info.quality, type = info.type, bid = item.bid;
    if (kind == RoleBagController::Due) return {{first, info.type == kFairy ? 0.0 : 1.0, bid}, item.id};
    if (kind == RoleBagController::Ordinary)
        return {{first, static_cast<double>(GameDataConfig::getItemTypeSort(info.type)), type, quality, -bid}, item.id};
    // Pieces that meet their conditions go first. Then quality outweighs score: quality 4 becomes
    // -4 and goes before -3, however high the other piece scores.
    const double rank = GameConfig::EquipTypeSort(info.type), stage = -info.itemStage;
    return {{first, EquipController::equipCondtionMatch(&info) ? 0.0 : 1.0, quality, stage, rank, -score}, item.id};
}

template <class Item> void order(std::vector<Item>& items, auto recordOf) {
    std::vector<std::pair<Place, size_t>> places;
    // The size is read before the new entry is added, so it is the index of this item in the old
    // vector.
    for (const Item& item : items) places.emplace_back(placeOf(recordOf(item)), places.size());
    std::ranges::sort(places);
    std::vector<Item> ordered;
    // Elements are moved out after all places are known, as placeOf still reads them. Each index
    // occurs once, so nothing is moved twice.
    for (const auto& [place, index] : places) ordered.push_back(std::move(items[index]));
    items = std::move(ordered);
}

// The pointers lead into the store itself and hold as long as their entries stay in it.
std::vector<const BagItem*> ordered(const RoleBagController::Items& items) {
    std::vector<const BagItem*> all;
    for (const auto& [id, item] : items) all.push_back(&item);
    order(all, [](const BagItem* item) -> const BagItem& { return *item; });
    return all;
}

std::vector<const BagItem*> arranged(RoleBagController::Items& items) {
    const auto all = ordered(items);
    // Cells become 0, 1, 2 and so on without gaps. The write goes through the map because the
    // sorted pointers are const.
    for (size_t i = 0; i < all.size(); ++i) items.at(all[i]->id).pos = static_cast<int>(i);
    return all;
}

// Filters first, so places are worked out for the fitting items alone. The result is copies, which
// a caller may change without touching the store.
std::vector<BagItem> copies(const RoleBagController::Items& items, auto fits) {
    std::vector<BagItem> all;
    for (const auto& [id, item] : items)
        if (fits(item, ItemConfig::infoOf(item.bid))) all.push_back(item);
    order(all, std::identity());
    return all;
}

}  // namespace

bool RoleBagController::sortBag(const BagItem& a, const BagItem& b) const { return placeOf(a) < placeOf(b); }

std::vector<const BagItem*> RoleBagController::orderBag() { return arranged(roleBagList); }
std::vector<const BagItem*> RoleBagController::orderVipBag() { return arranged(vipBoxList); }
// The two boxes are sorted for display without writing pos, unlike the bag and the VIP store
// above.
std::vector<const BagItem*> RoleBagController::getOrderBoxData() const { return ordered(boxList); }
std::vector<const BagItem*> RoleBagController::getOrderPeakBoxData() const { return ordered(peakBoxList); }

// Career is tested before score, so a stronger piece for another career is not Better. An empty
// slot counts as 0 and a tie is NotBetter: 120 against 100 is Better, 100 against 100 is not.
std::pair<RoleBagController::Class, double> RoleBagController::isHigherScore(const BagItem& item, const ItemInfoVo& info) const {
    if (!isEquip(info)) return {isItemDue(item) ? Due : Ordinary, 0};
    const double score = scoreOf(item);
    if (!EquipController::isEquipCareerMatchEx(&info)) return {OtherCareer, score};
    const BagItem* worn = getEquipDataByType(info.type);
    return {score > (worn ? scoreOf(*worn) : 0) ? Better : NotBetter, score};
}

// Gives -1 for a lower score, 2 for a higher one whose conditions are not met, and 1 for a higher
// one that can replace the worn piece. The rest is 0: no equipment, an equal score, or a refusal
// by carriesOver. The sell lists take anything up to 0.
int RoleBagController::isBadEquip(const BagItem& item) const {
    const ItemInfoVo& info = ItemConfig::infoOf(item.bid);
    if (!isEquip(info)) return 0;
    const BagItem* worn = getEquipDataByType(info.type, true);
    // With nothing worn the difference is set to 1, so the piece counts as better whatever its
    // score.
    const double difference = worn ? scoreOf(item) - scoreOf(*worn) : 1;
    if (difference <= 0) return difference < 0 ? -1 : 0;
    if (!EquipController::equipCondtionMatch(&info)) return 2;
    return !worn || EquipController::carriesOver(info, *worn);
}

// Goes out from the worn pieces, so an empty slot does not count here even if the bag could fill
// it. The search ends at the first hit.
bool RoleBagController::hasBetterEquip() const {
    return std::ranges::any_of(roleEquipList, [this](const auto& entry) {
        const BagItem& worn = entry.second;
        return std::ranges::any_of(getBagByType(ItemConfig::infoOf(worn.bid).type), [&](const BagItem* item) {
            const ItemInfoVo& info = ItemConfig::infoOf(item->bid);
            return isEquip(info) && EquipController::equipCondtionMatch(&info) && scoreOf(*item) > scoreOf(worn) &&
                EquipController::carriesOver(info, worn);
        });
    });
}

std::vector<BagItem> RoleBagController::getSellList() const {
    return copies(roleBagList, [this](const BagItem& item, const ItemInfoVo& info) {
        return isEquip(info) && ItemConfig::isCanSell(item.bid) && !ItemConfig::isRingOrNecklace(item.bid) &&
            ItemConfig::qualityIsBlue(item.bid) && (!EquipController::isEquipCareerMatchEx(&info) || isBadEquip(item) <= 0);
    });
}

std::vector<BagItem> RoleBagController::getMarketSellList() const {
    auto goods = copies(roleBagList, [](const BagItem& item, const ItemInfoVo& info) {
        return info.bid && ItemConfig::isCanTrade(item.bid) && !item.bind && !(isEquip(info) && EquipController::isEquipForged(item));
    });
    // Renumbers the copies from 0 for the market list, while the items in the bag keep their
    // cells.
    for (size_t i = 0; i < goods.size(); ++i) goods[i].pos = static_cast<int>(i);
    return goods;
}

std::vector<const BagItem*> RoleBagController::getFactionBoxList() const {
    std::vector<const BagItem*> fitting;
    for (const auto& [id, item] : roleBagList) {
        const ItemInfoVo& info = ItemConfig::infoOf(item.bid);
        if (info.quality >= 2 && info.itemStage >= 4 && !item.bind && item.chuanqi_star > 0 && !EquipController::isEquipForged(item))
            fitting.push_back(&item);
    }
    return fitting;
}

std::vector<const BagItem*> RoleBagController::getAppraisalByEquipBid(int bid) const {
    auto materials = getBagByType(kAppraisalMaterial);
    // Keeps materials up to the level of the equipment: for level 80, those of 60 and 80 stay and
    // one of 90 goes.
    std::erase_if(materials,
        [lev = ItemConfig::infoOf(bid).condition.lv](const BagItem* item) { return ItemConfig::infoOf(item->bid).condition.lv > lev; });
    return materials;
}

std::map<int, BagItem> RoleBagController::resetSameBidData(const std::vector<BagItem>& items) {
    std::map<int, BagItem> sums;
    // The first record of a bid stands for all later ones and lends them its id and other fields.
    // Quantities of 5 and 3 become one entry of 8.
    for (const BagItem& item : items)
        if (const auto [known, isNew] = sums.try_emplace(item.bid, item); !isNew) known->second.quantity += item.quantity;
    return sums;
}
