/*
 * Finds mounts by id, stage, look or type in the table `mount`, and adds up the attributes they
 * give. Sums are maps from attribute code to value that the helper `add` fills in place, so
 * several sources can go into one map. A training level becomes a number of steps over all stages,
 * while stars have rows of their own for each mount.
 */
#include "core/config/MountConfig.h"

#include <algorithm>

#include "core/system/GetConfig.h"

namespace {

const Value& table(const char* section) { return GetConfig("mount")[section]; }

// Gives the first row that fits, in the order of the table's entries. The empty row is static
// since it is handed out by reference.
template <class Fits> const Value& find(Fits fits) {
    static const Value none;
    for (const auto& [id, row] : table("mountData").entries())
        if (fits(row)) return row;
    return none;
}

// Adds to what the map already holds; a code that is new to it starts from 0.
void add(std::map<int, double>& sums, const Value& attrs, double times = 1) {
    for (const Value& attr : attrs.items()) sums[attr["code"].toInt()] += times * attr["value"].toDouble();
}

}  // namespace

const Value& MountConfig::getMountBaseData(int bid) { return table("mountData")[bid]; }
const Value& MountConfig::getMountBaseDataByStage(int stage) {
    // Stage 0 must be refused here, or it would match a row that has no stage.
    return find([stage](const Value& row) { return stage > 0 && row["stage"].toInt() == stage; });
}
std::string MountConfig::getMountNameByStage(int64_t stage) { return getMountBaseDataByStage(Value(stage).toInt())["name"].text(); }
int MountConfig::getMountBidByResId(int resId) {
    return find([resId](const Value& row) { return row["resId"].toInt() == resId; })["bid"].toInt();
}

std::vector<Value> MountConfig::getMountListByType(int type) {
    std::vector<Value> rows;
    for (const auto& [id, row] : table("mountData").entries())
        if (row["type"].toInt() == type) rows.push_back(row);
    return rows;
}

int MountConfig::getStageMaxLev(int stage) { return table("levels")[stage]["count"].toInt(); }

Value MountConfig::getMountStageLevData(int stage, int lev) {
    const Value& row = table("levels")[stage];
    // Levels count from 1, and the length of `expMax` sets the highest. Item and number are the
    // same for the whole stage; the experience differs by level.
    if (lev < 1 || lev > static_cast<int>(row["expMax"].size())) return {};
    return Value::map(
        {{"itemBid", row["itemBid"]}, {"itemNum", row["itemNum"]}, {"expMax", row["expMax"].at(static_cast<size_t>(lev) - 1)}});
}

// At most one bid: that of the mount coming with this very stage, not those of earlier stages. The
// list is empty if there is none.
std::vector<int> MountConfig::getUnlockBidsByStage(int stage) {
    const int bid = getMountBidByStage(stage);
    return bid ? std::vector{bid} : std::vector<int>();
}

std::map<int, double> MountConfig::getTotalAttr(int stage, int lev, const std::vector<int>& bids) {
    std::map<int, double> sums;
    if (!getMountStageLevData(stage, lev)) return sums;
    // Counts the steps taken since the very first level. The last level of a stage is the first of
    // the next, so a finished stage adds one less than its count: with 10 levels each, stage 3
    // level 4 makes 3 + 9 + 9 = 21 steps.
    int levels = lev - 1;
    for (int before = 1; before < stage; ++before) levels += getStageMaxLev(before) - 1;
    add(sums, table("levelAttr"), levels);
    // The caller chooses the mounts; a bid listed twice counts twice.
    for (const int bid : bids) add(sums, getMountBaseData(bid)["attr"]);
    // At stage 1 level 1 there are no steps yet, and the level attributes stand in the map with 0.
    // They are dropped here.
    std::erase_if(sums, [](const auto& sum) { return sum.second == 0; });
    return sums;
}

const Value& MountConfig::getShowMountSkill() { return table("skills"); }
int MountConfig::getSkillUnLockStage(int skillBid) {
    const auto& skills = table("skills").items();
    const auto found = std::ranges::find_if(skills, [skillBid](const Value& skill) { return skill["skillBid"].toInt() == skillBid; });
    // 0 means that no stage unlocks this skill, as it is not in the list.
    return found == skills.end() ? 0 : (*found)["stage"].toInt();
}

const Value& MountConfig::getMountStarDataByStar(int bid, int star) {
    static const Value none;
    // Star 0 is the first row. A negative star would become a huge index in the cast.
    return star < 0 ? none : table("stars")[bid].at(static_cast<size_t>(star));
}
std::map<int, double> MountConfig::getMountStarAttr(int bid, int star) {
    std::map<int, double> sums;
    add(sums, getMountStarDataByStar(bid, star)["attr"]);
    return sums;
}
std::map<int, double> MountConfig::getLookAttr(int bid, int star) {
    std::map<int, double> sums = getMountStarAttr(bid, star);
    add(sums, getMountBaseData(bid)["attr"]);
    return sums;
}
Value MountConfig::getMonsterSoulData() { return table("monsterSouls"); }
