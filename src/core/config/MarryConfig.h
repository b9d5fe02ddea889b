// The marriage: its constants, what a proposal costs, the ceremony, and the babies. A look-up that finds no row gives nothing.
#pragma once

#include <string_view>

#include "engine/base/Value.h"

class MarryConfig {
public:
    static const Value& getMiscCnfByKey(std::string_view key);
    static const Value& getBridePrices();                    // by their `id`, from 1
    static const Value& getBridePrice(int grade);
    static const Value& getFirework(int itemBid);
    static const Value& getFormal(int stage);                // of the ceremony, from 1
    static const Value& getTitles();                         // that a couple earns, and what each takes

    static const Value& getMarryBabyGroupList();             // `sex`, `name`, and the rows of its babies as `group`
    static const Value& getBabyDataByBid(int bid);
    static const Value& getBabyStageData(int bid, int stage);            // from 0, a baby that is not activated; nothing above the top
    static int getSkillUnLockStage(int bid, int skillBid);
};
