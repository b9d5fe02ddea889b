/*
 * Mirrors what the server says the animals wear, by animal and part, and works out scores from the
 * config tables. A full list replaces everything, while the replies to putting on and taking off
 * replace the pieces of one animal and then dispatch the update event. The entries for the tips at
 * the end test and change equipment through the same controller; their requests alter nothing here
 * until a reply comes.
 */
#include "ctrl/GodAnimalController.h"

#include "core/Controller.h"
#include "core/Opening.h"
#include "core/config/GodAnimalConfig.h"
#include "core/item/BoxResults.h"
#include "core/item/ItemTips.h"
#include "core/network/Neter.h"
#include "godanimal.pb.h"

GodAnimalController::GodAnimalController() {
    on([this](const msg::s13911& d) {
        // Animals that the new list leaves out must not keep their old pieces.
        animalEquips.clear();
        for (const msg::Animal& animal : d.animal_list()) wear(animal);
    });
    on([this](const msg::s13914& d) {
        // The comma ties both the change and the event to the code: with 0, nothing is touched and
        // nobody is told.
        if (d.code()) wear(d.animal()), EventManager::dispatch(EVENT_GODANIMAL_EQUIP_UPDATE);
    });
    on([this](const msg::s13919& d) {
        if (d.code()) wear(d.animal()), EventManager::dispatch(EVENT_GODANIMAL_EQUIP_UPDATE);
    });
    on([](const msg::s13924& d) {                            // those of a kind together
        BoxResults results{.boxBid = d.item_bid()};
        for (const msg::AnimalEquip& part : d.list()) {
            // Pieces with the bids 7, 9, 7 become 7 twice and 9 once, in the order of first
            // appearance. The merged entry keeps the id, level and stars of its first piece.
            const auto same = std::ranges::find(results.items, part.bid(), &BagItem::bid);
            if (same == results.items.end()) results.items.push_back(itemOf(part));
            else ++same->quantity;
        }
        results.show();
    });
}

// The message has no count, so a piece stands for a quantity of 1.
BagItem GodAnimalController::itemOf(const msg::AnimalEquip& from) {
    return {.id = from.id(), .bid = from.bid(), .quantity = 1, .is_part = from.is_part(), .lev = from.lev(), .star = from.star(), .prof = from.prof(),
            .star_ids = {from.star_ids().begin(), from.star_ids().end()}};
}

void GodAnimalController::wear(const msg::Animal& animal) {
    // Makes an entry even for an animal that wears nothing. Clearing it first is what makes a
    // piece vanish once it is taken off.
    auto& parts = animalEquips[animal.bid()];
    parts.clear();
    // The part is derived from the bid; should two pieces share a part, the later one stays.
    for (const msg::AnimalEquip& part : animal.part_list()) parts[GodAnimalConfig::getAnimalEquipPartByBid(part.bid())] = itemOf(part);
}

// Looks up with find, so asking never adds an animal or a part. The pointer leads into
// animalEquips and must not be kept past the next message, which may clear those entries; it is
// null where nothing is worn.
const BagItem* GodAnimalController::getAnimalPartEquip(int bid, const BagItem& item) const {
    const auto animal = animalEquips.find(bid);
    if (animal == animalEquips.end()) return nullptr;
    const auto part = animal->second.find(GodAnimalConfig::getAnimalEquipPartByBid(item.bid));
    return part == animal->second.end() ? nullptr : &part->second;
}
// The maps are keyed by part, not by piece, so this has to search through them.
bool GodAnimalController::isEquiped(int64_t id) const {
    return std::ranges::any_of(animalEquips, [id](const auto& animal) {
        return std::ranges::any_of(animal.second, [id](const auto& part) { return part.second.id == id; });
    });
}

int64_t GodAnimalController::getEquipBaseScore(const BagItem& item) {
    // Sums the score of the piece's row and that of its star ids: 100 with stars of 20 and 30
    // gives 150. An id listed twice counts twice.
    int64_t score = GodAnimalConfig::getAnimalEquipData(item.bid)["score"].toInt64();
    for (int id : item.star_ids) score += GodAnimalConfig::getStarAttrById(id)["score"].toInt64();
    return score;
}
int64_t GodAnimalController::getEquipScore(const BagItem& item) {
    return getEquipBaseScore(item) + GodAnimalConfig::getAnimalEquipLevData(item.bid, item.lev)["up_score"].toInt64();
}

void GodAnimalController::c13911() { Neter::send<msg::c13911>(); }
void GodAnimalController::c13914(int bid, int64_t eqmId) { Neter::send<msg::c13914>([&](auto& r) { r.set_bid(bid), r.set_id(eqmId); }); }
void GodAnimalController::c13919(int bid, int64_t eqmId) { Neter::send<msg::c13919>([&](auto& r) { r.set_bid(bid), r.set_id(eqmId); }); }
void GodAnimalController::c13921(int64_t id) { Neter::send<msg::c13921>([&](auto& r) { r.set_id(id); }); }

CONTROLLER(GodAnimalController)
OPENING(GodAnimalController, c13911)

// --- In the tips of their equipment

namespace {

GodAnimalController& animals() { return GodAnimalController::getInstance(); }

}  // namespace

// The bool is compared as a number: value 1 asks for a worn piece, 0 for one that is not worn.
TIPS_CONDITION(animalEquiped, [](const BagItem& item, int value) { return animals().isEquiped(item.id) == value; })
TIPS_BUTTON(SaleAnimal, [](const BagItem& item) { animals().c13921(item.id); })
TIPS_BUTTON(WearAnimal, [](const ItemTips& tips) { if (tips.item) animals().c13914(tips.exData.animalBid, tips.item->id); })
TIPS_BUTTON(TakeOffAnimal, [](const ItemTips& tips) { if (tips.item) animals().c13919(tips.exData.animalBid, tips.item->id); })
