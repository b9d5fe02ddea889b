/*
 * Manages the animals, the equipment they wear, the bag of that equipment and the animals chosen
 * to help in fights. The server's answers write animalEquips, animalBag and helpFightBids; the
 * lists, scores and red points are worked out from these and the tables. An answer therefore
 * stores its data first, then tells the windows, then runs the checks, and dispatchRedEvent comes
 * last because it reads what the checks left in redPointInfo. Parts are numbered from 1 to kParts,
 * and 0 stands for an item without a part.
 */
#include "ctrl/growth/GodAnimalController.h"

#include <algorithm>
#include <tuple>

#include "core/Controller.h"
#include "core/Opening.h"
#include "core/config/GodAnimalConfig.h"
#include "core/item/BoxResults.h"
#include "core/item/ItemTips.h"
#include "core/network/Neter.h"
#include "core/pop/MainUI.h"
#include "ctrl/start/ForceUpController.h"
#include "godanimal.pb.h"

namespace {

constexpr int kMaterial = 2;  // BagItem::is_part
constexpr int kWayHelp = 19, kWayStrengthen = 20, kWayBetter = 26;  // hints of what makes the role stronger

const Value& rowOf(const BagItem& item) { return GodAnimalConfig::getAnimalEquipData(item.bid); }
int qualityOf(const BagItem& item) { return rowOf(item)["qua"].toInt(); }
int partOf(const BagItem& item) { return GodAnimalConfig::getAnimalEquipPartByBid(item.bid); }
// Parts count from 1 but the table's list from 0, so part 1 reads index 0. Part 0 must not come
// here: the unsigned subtraction would wrap to a huge index.
int leastQuality(const Value& animal, int part) { return animal["parts"].at(static_cast<size_t>(part) - 1).at(0).toInt(); }

// Sorts upwards by the key. The tuples below negate a number to put high values first, and rely on
// false coming before true.
template <class Items, class Key> void sortBy(Items& items, Key key) { std::ranges::sort(items, {}, key); }

}  // namespace

GodAnimalController::GodAnimalController() {
    // Replaces everything worn, so animals missing from the list lose their entries. The red
    // points wait for the bag's list, whose handler runs checkAll.
    on([this](const msg::s13911& d) {
        follow(d);
        animalEquips.clear();
        for (const msg::Animal& animal : d.animal_list()) wear(animal);
        maxHelpFightNum = d.help_num();
        animalPower = d.power();
    });
    on([this](const msg::s13912& d) {
        if (!d.code()) return;
        follow(d);
        checkAfterHelp(true);
    });
    on([this](const msg::s13913& d) {
        // Adds without clearing, since c13913 has emptied the bag when asking for the list.
        for (const msg::AnimalEquip& part : d.backpack()) animalBag[part.id()] = itemOf(part);
        checkAll();
    });
    on([this](const msg::s13914& d) {
        if (!d.code()) return;
        wear(d.animal());
        EventManager::dispatch(EVENT_GODANIMAL_EQUIP_UPDATE);
        checkHelpFightRed();
        checkBetterEquip();
        dispatchRedEvent();
    });
    on([this](const msg::s13915& d) {
        if (!d.code()) return;
        maxHelpFightNum = d.max_num();
        EventManager::dispatch(EVENT_GODANIMAL_ADD_HELP_NUM);
        checkHelpFightRed();
        dispatchRedEvent();
    });
    on([this](const msg::s13916& d) {
        follow(d);
        EventManager::dispatch(EVENT_GODANIMAL_ADD_HELP_NUM);
    });
    on([this](const msg::s13917& d) {
        if (!d.code()) return;
        // The answer names only the animal, and all its parts come off at once.
        animalEquips[d.bid()].clear();
        follow(d);
        checkAfterHelp(true);
    });
    on([this](const msg::s13918& d) {
        const int part = GodAnimalConfig::getAnimalEquipPartByBid(d.part().bid());
        // An item that the table gives no part is dropped, so that 0 does not become a key among
        // the worn parts.
        if (!d.code() || !part) return;
        animalEquips[d.bid()][part] = itemOf(d.part());
        EventManager::dispatch(EVENT_GODANIMAL_STRENGTHEN_UPDATE);
    });
    on([this](const msg::s13919& d) {
        if (!d.code()) return;
        wear(d.animal());
        follow(d);
        checkAfterHelp(true);
    });
    on([this](const msg::s13920& d) {
        if (!d.code()) return;
        follow(d);
        checkAfterHelp(false);
    });
    // The sale's answer does not touch animalBag; ids are taken out by s13923.
    on([this](const msg::s13921& d) {
        if (!d.code()) return;
        checkHelpFightRed();
        checkBetterEquip();
        dispatchRedEvent();
    });
    on([this](const msg::s13922& d) {
        // Keyed by id, so an item already in the bag is overwritten with its new state rather than
        // doubled.
        for (const msg::AnimalEquip& part : d.list()) animalBag[part.id()] = itemOf(part);
        EventManager::dispatch(EVENT_GODANIMAL_BAG_UPDATE);
        checkAll();
    });
    on([this](const msg::s13923& d) {
        for (const int64_t id : d.list()) animalBag.erase(id);
        EventManager::dispatch(EVENT_GODANIMAL_BAG_UPDATE);
        checkAll();
    });
    on([this](const msg::s13926& d) { animalPower = d.power(); });
    on([](const msg::s13924& d) {  // those of a kind together
        BoxResults results{.boxBid = d.item_bid()};
        for (const msg::AnimalEquip& part : d.list()) {
            // Merges by bid, with itemOf starting each at quantity 1: bids 7, 7, 9 become 7 twice
            // and 9 once. A merged entry keeps the level and stars of the first item.
            const auto same = std::ranges::find(results.items, part.bid(), &BagItem::bid);
            if (same == results.items.end()) results.items.push_back(itemOf(part));
            else ++same->quantity;
        }
        results.show();
    });
}

BagItem GodAnimalController::itemOf(const msg::AnimalEquip& from) {
    return {.id = from.id(),
        .bid = from.bid(),
        .quantity = 1,
        .is_part = from.is_part(),
        .lev = from.lev(),
        .star = from.star(),
        .prof = from.prof(),
        .star_ids = {from.star_ids().begin(), from.star_ids().end()}};
}

// Takes the message as the animal's complete equipment: what it does not list is no longer worn.
// Items without a part in the table are left out.
void GodAnimalController::wear(const msg::Animal& animal) {
    auto& parts = animalEquips[animal.bid()];
    parts.clear();
    for (const msg::AnimalEquip& part : animal.part_list())
        if (const int at = GodAnimalConfig::getAnimalEquipPartByBid(part.bid())) parts[at] = itemOf(part);
}

// A template because several answers carry follow_bids without a common base. The list replaces
// the old one, so it must be the complete set of helpers.
template <class Answer> void GodAnimalController::follow(const Answer& answer) {
    helpFightBids = {answer.follow_bids().begin(), answer.follow_bids().end()};
}

void GodAnimalController::checkAfterHelp(bool isStrengthenNews) {
    EventManager::dispatch(EVENT_GODANIMAL_EQUIP_UPDATE);
    EventManager::dispatch(EVENT_GODANIMAL_ADD_HELP_NUM);
    // This can only switch the flag on. An answer passing false, as s13920 does, leaves an earlier
    // true in place.
    showStrengthenRed_ |= isStrengthenNews;
    checkAll();
}

void GodAnimalController::checkAll() {
    checkHelpFightRed();
    checkBetterEquip();
    checkEquipStrengthen();
    dispatchRedEvent();
}

// Uses find instead of [], which would add an empty entry for an unknown animal and is not
// possible in a const method.
int GodAnimalController::wornCount(int bid) const {
    const auto animal = animalEquips.find(bid);
    return animal == animalEquips.end() ? 0 : static_cast<int>(animal->second.size());
}

// The pointer leads into animalEquips, so use it at once: the next answer that changes this
// animal's equipment may clear the entry.
const BagItem* GodAnimalController::wornAt(int bid, int part) const {
    const auto animal = animalEquips.find(bid);
    if (animal == animalEquips.end()) return nullptr;
    const auto worn = animal->second.find(part);
    return worn == animal->second.end() ? nullptr : &worn->second;
}
const BagItem* GodAnimalController::getAnimalPartEquip(int bid, const BagItem& item) const { return wornAt(bid, partOf(item)); }
bool GodAnimalController::isEquiped(int64_t id) const {
    return std::ranges::any_of(animalEquips,
        [id](const auto& animal) { return std::ranges::any_of(animal.second, [id](const auto& part) { return part.second.id == id; }); });
}

// The score without strengthening: the table's value plus that of each star attribute.
// getEquipScore adds the part that comes from the level.
int64_t GodAnimalController::getEquipBaseScore(const BagItem& item) {
    int64_t score = GodAnimalConfig::getAnimalEquipData(item.bid)["score"].toInt64();
    for (int id : item.star_ids) score += GodAnimalConfig::getStarAttrById(id)["score"].toInt64();
    return score;
}
int64_t GodAnimalController::getEquipScore(const BagItem& item) {
    return getEquipBaseScore(item) + GodAnimalConfig::getAnimalEquipLevData(item.bid, item.lev)["up_score"].toInt64();
}

int64_t GodAnimalController::getAnimalScore(int bid) const {
    int64_t score = GodAnimalConfig::getAnimalData(bid)["bas_score"].toInt64();
    for (int part = 1; part <= kParts; ++part)
        if (const BagItem* worn = wornAt(bid, part)) score += getEquipScore(*worn);
    return score;
}
// Gives 1 if the item is better than the worn one, 0 if equal, -1 if worse; an empty part counts
// as better. Only base scores are compared, so levels do not hide a better item: worn 500 with 80
// from its level against 520 in the bag gives 1, although the worn one totals 580.
int GodAnimalController::isHeightScore(int bid, const BagItem& item) const {
    const BagItem* worn = getAnimalPartEquip(bid, item);
    if (!worn) return 1;
    const int64_t now = getEquipBaseScore(*worn), then = getEquipBaseScore(item);
    return now == then ? 0 : now < then ? 1 : -1;
}

std::map<int, double> GodAnimalController::getAnimalEquipAddAttr(int bid) const {
    std::map<int, double> sums;
    for (int part = 1; part <= kParts; ++part)
        if (const BagItem* worn = wornAt(bid, part))
            for (const Value* attrs : {&rowOf(*worn)["attr"], &GodAnimalConfig::getAnimalEquipLevData(worn->bid, worn->lev)["attr_imp"]})
                for (const Value& attr : attrs->items()) sums[attr["code"].toInt()] += attr["value"].toDouble();
    return sums;
}

// --- Lists. What the tables lack is left out.

std::vector<BagItem> GodAnimalController::getBagEquips(int bid, int quality, int star, int part) const {
    std::vector<BagItem> items;
    for (const auto& [id, item] : animalBag) {
        // 0 switches a filter off. Materials have no place in a choice by quality or star, so they
        // show only when both are 0.
        const bool fits = item.is_part == kMaterial ? !quality && !star
                                                    : (!quality || quality == qualityOf(item)) && (!star || star == item.star);
        if (fits && rowOf(item)) items.push_back(item);
    }
    sortBy(items, [&](const BagItem& item) {
        // Within the same is_part, the chosen part comes first (with part 0 this key is the same
        // for everything), then items better than the worn one, then high quality, stars and
        // level. The id at the end keeps equal items in a fixed order.
        return std::tuple(item.is_part, part && partOf(item) != part, -isHeightScore(bid, item), -qualityOf(item), -item.star, -item.lev,
            partOf(item), item.id);
    });
    return items;
}

std::vector<BagItem> GodAnimalController::getBagData(int material) const {
    std::vector<BagItem> items;
    for (const auto& [id, item] : animalBag) {
        // Beyond OnlyMaterials, the distance from it is the highest quality admitted:
        // OnlyMaterials + 2 lets qualities up to 2 through. Numbers above UpToOrange match
        // nothing, unless it is All.
        const bool fits = material == All ||
            (material == OnlyMaterials ? item.is_part == kMaterial : material <= UpToOrange && qualityOf(item) <= material - OnlyMaterials);
        if (fits && rowOf(item)) items.push_back(item);
    }
    sortBy(items, [](const BagItem& item) {
        const bool isMaterial = item.is_part == kMaterial;
        // Materials lead, best quality first. Equipment follows with the highest level first, but
        // then the lowest quality and score: level 5 of quality 4, then level 0 of quality 2, then
        // level 0 of quality 3.
        return std::tuple(!isMaterial, isMaterial ? 0 : -item.lev, isMaterial ? -qualityOf(item) : qualityOf(item),
            isMaterial ? 0 : rowOf(item)["score"].toInt64(), item.id);
    });
    return items;
}

std::vector<GodAnimalController::Worn> GodAnimalController::getHelpAnimalEquips() const {
    std::vector<Worn> all;
    for (const int bid : helpFightBids)
        for (int part = 1; part <= kParts; ++part)
            if (const BagItem* worn = wornAt(bid, part)) all.push_back({bid, *worn});
    sortBy(all, [](const Worn& worn) {
        // The best quality comes first, then the parts in order; within a part the higher table
        // score leads, and the animal's bid settles ties.
        return std::tuple(-qualityOf(worn.item), partOf(worn.item), -rowOf(worn.item)["score"].toInt64(), worn.animalBid);
    });
    return all;
}

// --- Red points

void GodAnimalController::checkHelpFightRed() {
    redPointInfo.canHelp = false;
    // Cleared before the early return, so that no animal stays marked once there is no room for
    // more helpers.
    animalCanHelps.clear();
    if (!canMoreHelp()) return;
    std::map<int, int> best;  // quality in the bag, by part
    // Keeps the best quality per part, as one good item is enough to fill it. Materials and items
    // without a part cannot fill one.
    for (const auto& [id, item] : animalBag)
        if (item.is_part != kMaterial && partOf(item)) best[partOf(item)] = std::max(best[partOf(item)], qualityOf(item));
    for (const auto& [key, animal] : GodAnimalConfig::getAnimalList().entries()) {
        const int bid = animal["bid"].toInt();
        bool isReady = !isHelping(bid);
        for (int part = 1; part <= kParts && isReady; ++part)
            isReady = wornAt(bid, part) || (best.contains(part) && best[part] >= leastQuality(animal, part));
        if (isReady) animalCanHelps.insert(bid);
    }
    redPointInfo.canHelp = !animalCanHelps.empty();
    // Only as many animals stay marked as there are free places: with a maximum of 3, one helping
    // and four ready, 2 are free and the first two of the set go. The difference is unsigned, so
    // the helpers must not outnumber the maximum here, or it would wrap and nothing would be
    // trimmed.
    const size_t free = static_cast<size_t>(maxHelpFightNum) - helpFightBids.size();
    while (animalCanHelps.size() > free) animalCanHelps.erase(animalCanHelps.begin());
}

void GodAnimalController::checkBetterEquip() {
    animalBetterEquips.clear();
    for (const int bid : helpFightBids)
        for (const auto& [id, item] : animalBag) {
            const BagItem* worn = item.is_part == kMaterial ? nullptr : getAnimalPartEquip(bid, item);
            // Requires a worn item, because isHeightScore also gives 1 for an empty part. That
            // also guarantees a part of at least 1 for leastQuality. The item must reach the
            // animal's least quality for the part, and an equal score is not enough.
            if (worn && qualityOf(item) >= leastQuality(GodAnimalConfig::getAnimalData(bid), partOf(item)) && isHeightScore(bid, item) > 0)
                animalBetterEquips.insert(bid);
        }
    redPointInfo.better = !animalBetterEquips.empty();
}

void GodAnimalController::checkEquipStrengthen() {
    // The cheap tests come first, so the sorted list of the helpers' equipment is built only when
    // they pass. One worn item below its highest level is enough, and the bag only has to hold
    // something.
    redPointInfo.strengthen = showStrengthenRed_ && !animalBag.empty() && std::ranges::any_of(getHelpAnimalEquips(), [](const Worn& worn) {
        return worn.item.lev < GodAnimalConfig::getAnimalEquipMaxLev(worn.item.bid);
    });
}

void GodAnimalController::dispatchRedEvent() {
    // The names are bound by position, so they must follow the order of the fields in
    // redPointInfo; swapping two fields there would silently swap the hints.
    const auto [canHelp, strengthen, better] = redPointInfo;
    ForceUpController::getInstance().setIdList(kWayHelp, canHelp);
    ForceUpController::getInstance().setIdList(kWayStrengthen, strengthen);
    ForceUpController::getInstance().setIdList(kWayBetter, better);
    EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {kRed, canHelp || strengthen || better});
}

// --- Requests

void GodAnimalController::c13911() { Neter::send<msg::c13911>(); }
void GodAnimalController::c13912(int bid) {
    Neter::send<msg::c13912>([&](auto& r) { r.set_bid(bid); });
}
void GodAnimalController::c13913() {
    animalBag.clear();  // after a lost connection, what was used meanwhile is gone
    Neter::send<msg::c13913>();
}
void GodAnimalController::c13914(int bid, int64_t eqmId) {
    Neter::send<msg::c13914>([&](auto& r) { r.set_bid(bid), r.set_id(eqmId); });
}
void GodAnimalController::c13915() { Neter::send<msg::c13915>(); }
void GodAnimalController::c13917(int bid) {
    Neter::send<msg::c13917>([&](auto& r) { r.set_bid(bid); });
}
void GodAnimalController::c13918(int64_t id, const std::vector<int64_t>& materials, bool isDouble) {
    Neter::send<msg::c13918>(
        [&](auto& r) { r.set_id(id), r.mutable_list()->Assign(materials.begin(), materials.end()), r.set_is_double(isDouble); });
}
void GodAnimalController::c13919(int bid, int64_t eqmId) {
    Neter::send<msg::c13919>([&](auto& r) { r.set_bid(bid), r.set_id(eqmId); });
}
void GodAnimalController::c13920(int bid) {
    Neter::send<msg::c13920>([&](auto& r) { r.set_bid(bid); });
}
void GodAnimalController::c13921(int64_t id) {
    Neter::send<msg::c13921>([&](auto& r) { r.set_id(id); });
}

CONTROLLER(GodAnimalController)
OPENING(GodAnimalController, c13911)
OPENING(GodAnimalController, c13913)

// --- In the tips of their equipment

namespace {

// The instance is looked up when a condition or button runs, not when the entries below are set
// up.
GodAnimalController& animals() { return GodAnimalController::getInstance(); }

}  // namespace

TIPS_CONDITION(animalEquiped, [](const BagItem& item, int value) { return animals().isEquiped(item.id) == value; })
TIPS_BUTTON(SaleAnimal, [](const BagItem& item) { animals().c13921(item.id); })
TIPS_BUTTON(WearAnimal, [](const ItemTips& tips) {
    // Tips can be shown without an item, and then there is nothing to wear. The animal comes from
    // the tip's extra data, as the item itself does not know it.
    if (tips.item) animals().c13914(tips.exData.animalBid, tips.item->id);
})
TIPS_BUTTON(TakeOffAnimal, [](const ItemTips& tips) {
    if (tips.item) animals().c13919(tips.exData.animalBid, tips.item->id);
})
