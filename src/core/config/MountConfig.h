// The mounts. There are two types of looks: one comes with each stage of training, others are activated with their item and have stars.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "engine/base/Value.h"

class MountConfig {
public:
    enum Type { System = 1, Activity = 2 };
    static const Value& getMountBaseData(int bid);
    static const Value& getMountBaseDataByStage(int stage);  // nothing above the highest
    static int getMountBidByStage(int stage) { return getMountBaseDataByStage(stage)["bid"].toInt(); }
    static std::string getMountNameByStage(int64_t stage);  // of the mount that comes with a stage
    static int getMountBidByResId(int resId);
    static int getMountTypeByBid(int bid) { return getMountBaseData(bid)["type"].toInt(); }
    static std::vector<Value> getMountListByType(int type);

    // Its levels end one below: the next is the first of the next stage.
    static int getStageMaxLev(int stage);
    static Value getMountStageLevData(int stage, int lev);  // {"itemBid", "itemNum", "expMax"}
    static std::vector<int> getUnlockBidsByStage(int stage);  // whose attributes count at that stage
    static std::map<int, double> getTotalAttr(int stage, int lev, const std::vector<int>& bids);  // nothing for a level that is none

    static const Value& getShowMountSkill();  // [{"skillBid", "stage"}]
    static int getSkillUnLockStage(int skillBid);

    static const Value& getMountStarDataByStar(int bid, int star);  // {"itemBid", "progressMax", "attr"}: from 0; nothing above the highest
    static std::map<int, double> getMountStarAttr(int bid, int star);  // what the star adds to the look's own
    static std::map<int, double> getLookAttr(int bid, int star);  // both
    static Value getMonsterSoulData();  // the mounts' attribute medicines
};
