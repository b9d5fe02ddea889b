// The marriage: its constants, what a proposal costs, the ceremony, and the babies. A look-up that finds no row gives nothing.
#pragma once

#include <string_view>

#include "engine/base/Value.h"

class MarryConfig {
public:
    static const Value& getMiscCnfByKey(std::string_view key);
    static const Value& getBridePrices();  // by their `id`, from 1
    static const Value& getBridePrice(int grade);
    static const Value& getFirework(int itemBid);
    static const Value& getFormal(int stage);  // of the ceremony, from 1
    static const Value& getTitles();  // that a couple earns, and what each takes

    // The heart lock, by its level over all stages: 1 when it is activated, 300 at the top.
    static int getHeartLockLev(int stage, int lev);  // of one that stands at that level of its stage
    static int getHeartLockStage(int lev);
    static int getHeartLockTop();
    static int64_t getHeartLockExp(int lev);  // that leads to the next level; 0 at the top
    static Value getHeartLockAttr(int lev);
    static Value getCoupleAttr(int lev, int objLev);  // that the locks of both give besides; nothing while one of them is not active

    static const Value& getMarryBabyGroupList();  // `sex`, `name`, and the rows of its babies as `group`
    static const Value& getBabyDataByBid(int bid);
    static const Value& getBabyStageData(int bid, int stage);  // from 0, a baby that is not activated; nothing above the top
    static int getSkillUnLockStage(int bid, int skillBid);
    static const Value& getSkillAttr(int skillBid);
};
