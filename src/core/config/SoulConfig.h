// The spirit weapons with their soul stones, and the dan soul with its dan spirits. What a look-up doesn't find is nothing, or 0.
#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/Value.h"

class SoulConfig {
public:
    // --- Spirit weapons: {"bid", "itemBid", "name", "resId", "cost": [itemBid, count], "condition": [weapon before it, its stage], "skills"}
    static const Value& getSoulList();
    static const Value& getSpiritDataByBid(int bid);
    static int getMaxLevelByBid(int bid);  // its highest stage
    static const Value& getAttrByBidAndLev(int bid, int stage);  // all that it gives there
    static int64_t getCurrentLevConsumeStone(int bid, int stage);  // points that lead to the next stage
    static const Value& getSkillListByBid(int bid) { return getSpiritDataByBid(bid)["skills"]; }
    static bool skillIsLock(int bid, int stage, int skillBid);  // true: the stage has opened it
    static int getSkillOpenStage(int bid, int skillBid);
    static int64_t getTotalPowerNum(const std::vector<std::pair<int, int>>& weapons);  // of weapons at their stages
    static int getFrontLevel(int bid) { return getSpiritDataByBid(bid)["condition"].at(1).toInt(); }
    static std::string getFrontName(int bid);
    static int getItemId(int bid) { return getSpiritDataByBid(bid)["cost"].at(0).toInt(); }

    // --- Soul stones, which are resolved into points
    static const Value& getSoulStone();  // all, by their items
    static int getItemBidByBid(int itemBid) { return getSoulStone()[itemBid]["bid"].toInt(); }
    static int64_t caluConsumeGetStoneNum(int itemBid, int64_t count) { return getSoulStone()[itemBid]["soulStone"].toInt64() * count; }

    // --- The dan soul: its looks {"bid", "itemBid", "name", "resId", "stage"}, and its levels {"consumeNum", "attr"}
    static const Value& getDanSoulBaseData(int bid);
    static const Value& getDanSoulBaseDataByStage(int stage);
    static int getDanSoulMaxStage();
    static const Value& getDanSoulStageLevData(int stage, int lev);
    static const Value& getNextDanSoulData(int stage, int lev);  // where a level-up leads to
    static std::vector<Value> getDanSoulSkillsByType(int type);  // 1 guard, 2 attack: {"skillBid", "skillType", "stage", "lev"}
    static Value getNextActSkill();  // the first that is not active
    static std::pair<int, int> getDanSoulUnLockLev(int skillBid);  // the stage and level that open it
    static const Value& getDanSpiritList();  // the dan soul's attribute medicines
};
