// God animals: what each wears, and what a single piece is worth. Their help in fight, their bag and its strengthening come on
// top of this.
#pragma once

#include <cstdint>
#include <map>

#include "core/item/BagItem.h"
#include "core/system/Session.h"

namespace msg { class Animal; class AnimalEquip; }

class GodAnimalController final : public Ctrl<GodAnimalController> {
public:
    GodAnimalController();
    static BagItem itemOf(const msg::AnimalEquip& part);

    std::map<int, std::map<int, BagItem>> animalEquips;      // by animal and part
    const BagItem* getAnimalPartEquip(int bid, const BagItem& item) const;           // what the animal wears where the item goes
    bool isEquiped(int64_t id) const;                        // by any animal

    static int64_t getEquipBaseScore(const BagItem& item);
    static int64_t getEquipScore(const BagItem& item);       // with its strengthening

    void c13911();
    void c13914(int bid, int64_t eqmId);                     // the animal puts it on
    void c13919(int bid, int64_t eqmId);                     // and off
    void c13921(int64_t id);                                 // sells it

private:
    void wear(const msg::Animal& animal);
};
