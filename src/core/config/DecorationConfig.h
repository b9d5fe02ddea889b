// Ornaments: worn beside the equipment, one in each of six places, GameConfig::DecorationPosName. Its row has the item's id:
// `pos`, `qly`, `stage`, `attr`. What the table lacks is an empty Value, a price 0.
#pragma once

#include <string>

#include "engine/base/Value.h"

class DecorationConfig {
public:
    static const Value& getOptsByKey(std::string_view key);
    static const Value& getDataByBid(int bid);
    static const Value& getDataByPosAndStage(int pos, int stage, int qly);  // nothing after the last stage
    static const Value& getBagConditions();  // filters by stage, quality and place: `index`, 0 for all, and `val`
    static const Value& getResolveConditions();  // by quality and stage: the highest

    // --- Strengthening, which belongs to the place, and raising the stage
    static int getStageMaxLev(int stage);
    static const Value& getLevData(int pos, int lev);  // `attr`: what it adds
    static const Value& getLevCostData(int lev);  // `each_loss`, `next_lev_exp`
    struct Cost {
        int bid = 0, num = 0;
    };
    static Cost getStageUpCost(int stage);

    // --- Legendary attributes
    static const Value& getBestDataById(int id);  // `attr`, `attr_type` (its quality), `score`, `index`
    static int getNextStageBestId(int index, int stage);  // what that series is at a stage; 0 for none
    static const std::string& getBestAttrNumDesc(int star);
    static const Value& getBestAttrPreview(const Value& row);  // ids that an ornament of this kind may have
};
