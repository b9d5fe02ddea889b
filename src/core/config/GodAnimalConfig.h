// God animals, which help the role in fight, and what they wear in their five parts. What the table lacks is an empty Value.
#pragma once

#include "engine/base/Value.h"

class GodAnimalConfig {
public:
    static const Value& getAnimalList();  // by animal id, in the order in which they show
    static const Value& getAnimalData(int bid);  // `name`, `bas_score`, `attr`; `parts`: least quality and label of each

    // --- Their equipment, and the materials that strengthen it, by item id
    static const Value& getAnimalEquipData(int bid);  // `qua`, `part`, `score`, `max_lev`, `attr`, `break_gold`
    static int getAnimalEquipPartByBid(int bid) { return getAnimalEquipData(bid)["part"].toInt(); }  // 0 for a material
    static int getAnimalEquipMaxLev(int bid) { return getAnimalEquipData(bid)["max_lev"].toInt(); }
    static const Value& getAnimalEquipLevData(int bid, int lev);  // in all: `up_score`, `attr_imp`, `base_prof`; to the next: `prof`
    static int64_t getAnimalEquipProf(int bid, int lev);  // what one gives when it strengthens another
    static const Value& getStarAttrById(int id);  // `attr`, `type` (its quality), `score`

    struct Cost {
        int item_id = 0, item_num = 0;
    };
    static Cost getAddHelpNumCost();  // of one more animal that may help
};
