// The wings: one level, which materials raise, and looks that are activated with their item and rise by stars.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "core/config/Hooks.h"
#include "core/item/BagItem.h"
#include "engine/base/Value.h"

namespace Hooks {
inline Hook<bool(int bid)> isWingAct{false};  // by WingController
}

class WingConfig {
public:
    enum Type { Base = 0, Activity = 1 };
    static const Value& getWingDataByBid(int bid);
    static const Value& getWingDataByItem(int itemBid);  // of the wing that the item activates
    static int getWingTypeByBid(int bid) { return getWingDataByBid(bid)["wing_type"].toInt(); }
    static int getWingBidByResId(int resId);
    static std::vector<Value> getWingList();  // both by their bid
    static std::vector<Value> getWingListByType(int type);  // some only while the role has them, or their item

    static const Value& getWingLevDataByLev(int lev);  // {"expMax", "attr"}; nothing above the highest
    static const Value& getWingLevUpCost();  // the materials: [{"itemBid", "exp"}]
    static const Value& getShowWingSkill();  // [{"skillBid", "unlockLev"}]
    static int getWingSkillUnLockLev(int skillBid);

    static const Value& getWingStarDataByStar(int bid, int star);  // {"score", "item": [bid, count], "attr"}: what reaching it takes
    static const Value& getWingStarAttr(int bid, int star) { return getWingStarDataByStar(bid, star)["attr"]; }
    static int64_t getWingStarPower(int bid, int star) { return getWingStarDataByStar(bid, star)["score"].toInt64(); }
    static const Value& getWingFeatherData();  // the wings' attribute medicines

    // --- Composing. Grades count from 1.
    struct ComposeGroup {
        int grade = 0;
        std::string name;
        std::vector<Value> wings;
    };
    static const Value& getWingComposeData(int grade);
    static std::vector<ComposeGroup> getWingComposeList();
    static int getEquipSuccessRate(int grade, int itemBid);
    static const Value& getWingConfData(std::string_view key);
    static const Value& getFrontGradeWingData(int grade, int career);
    // Those of the items that bring a wing of that grade, by their ids; -1: for any career.
    static std::map<int64_t, BagItem> getBagWingItem(const std::vector<BagItem>& bag, int grade, int career = -1);
};
