/*
 * Reads achievements and their groups from the tables and gathers a row's rewards into one list.
 */
#include "core/config/AchieveConfig.h"

#include "core/config/GameConfig.h"
#include "core/system/GetConfig.h"

const std::vector<Value>& AchieveConfig::getAll() { return GetConfig("achieve")["data"].items(); }
// Id 1 is index 0; id 0 wraps round to the largest index, past the end of the table.
const Value& AchieveConfig::getAchieve(int id) { return GetConfig("achieve")["data"].at(static_cast<size_t>(id) - 1); }
const std::vector<Value>& AchieveConfig::getClasses() { return GetConfig("achieveGroups")["data"].items(); }

std::vector<Reward> AchieveConfig::getRewards(int id, int career) {
    const Value& row = getAchieve(id);
    std::vector<Reward> rewards;
    // Career 1 takes `item`, every other value `item2`. Currencies follow after the items.
    for (const Value& item : row[career == 1 ? "item" : "item2"].items()) rewards.push_back(Reward::of(item));
    for (const Value& asset : row["assets"].items())
        rewards.push_back({.bid = GameConfig::MoneyCodeMap(asset.at(0).toInt()).itemBid, .num = asset.at(1).toInt64()});
    return rewards;
}
