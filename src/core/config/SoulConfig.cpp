/*
 * Answers questions about spirit weapons and the dan soul by reading the `soul` and `dan` tables
 * anew on each call, so no result is kept between calls. A weapon's own row is found by scanning
 * for its bid, while what it has at a stage sits under a joined key of bid and stage. Questions
 * that no key answers, such as the highest stage or the stage that opens a skill, walk through all
 * stage rows. Misses come back as an empty value or 0, which lets callers chain further look-ups
 * without a check.
 */
#include "core/config/SoulConfig.h"

#include <algorithm>
#include <cmath>

#include "core/skill/SkillTip.h"
#include "core/system/GetConfig.h"
#include "engine/base/Format.h"

namespace {

const Value& soul(const char* section) { return GetConfig("soul")[section]; }
const Value& dan(const char* section) { return GetConfig("dan")[section]; }
// Stage rows are keyed by both numbers: weapon 3 at stage 12 is "3_12".
const Value& stageOf(int bid, int stage) { return soul("soul_stage")[fmt::format("{}_{}", bid, stage)]; }

// The first row that fits wins. The empty value is static because a reference to it is returned
// and has to outlive the call.
template <class Fits> const Value& find(const Value& list, Fits fits) {
    static const Value none;
    const auto found = std::ranges::find_if(list.items(), fits);
    return found == list.items().end() ? none : *found;
}

}  // namespace

const Value& SoulConfig::getSoulList() { return soul("soulEqm"); }
const Value& SoulConfig::getSpiritDataByBid(int bid) {
    return find(getSoulList(), [bid](const Value& row) { return row["bid"].toInt() == bid; });
}

int SoulConfig::getMaxLevelByBid(int bid) {
    int most = 0;
    for (const auto& [key, row] : soul("soul_stage").entries())
        if (row["bid"].toInt() == bid) most = std::max(most, row["stage"].toInt());
    return most;
}
const Value& SoulConfig::getAttrByBidAndLev(int bid, int stage) { return stageOf(bid, stage)["attr"]; }
int64_t SoulConfig::getCurrentLevConsumeStone(int bid, int stage) { return stageOf(bid, stage)["cost"].toInt64(); }

// Despite the name, true means opened. An opening stage of 0 says that no stage opens the skill,
// so it is ruled out first; otherwise 0 <= stage would pass for open.
bool SoulConfig::skillIsLock(int bid, int stage, int skillBid) {
    const int opens = getSkillOpenStage(bid, skillBid);
    return opens > 0 && opens <= stage;
}
int SoulConfig::getSkillOpenStage(int bid, int skillBid) {
    int first = 0;
    for (const auto& [key, row] : soul("soul_stage").entries()) {
        const int stage = row["stage"].toInt();
        // Keeps the lowest stage, whatever order the rows come in: 30 and then 10 gives 10. A
        // `first` of 0 means none found yet.
        if (row["bid"].toInt() == bid && row["skill"].toInt() == skillBid && (!first || stage < first)) first = stage;
    }
    return first;
}

int64_t SoulConfig::getTotalPowerNum(const std::vector<std::pair<int, int>>& weapons) {
    int64_t sum = 0;
    // Each weapon is rounded up before it is added, so two of 10.2 give 22, not 21.
    for (const auto& [bid, stage] : weapons) sum += static_cast<int64_t>(std::ceil(stageOf(bid, stage)["power"].toDouble()));
    return sum;
}

std::string SoulConfig::getFrontName(int bid) {
    // Two look-ups: the weapon's condition names the bid of the one before it, whose row then
    // gives the name.
    return getSpiritDataByBid(getSpiritDataByBid(bid)["condition"].at(0).toInt())["name"].text();
}

const Value& SoulConfig::getSoulStone() { return soul("soul_stone"); }

const Value& SoulConfig::getDanSoulBaseData(int bid) { return dan("danShow")[bid]; }
const Value& SoulConfig::getDanSoulBaseDataByStage(int stage) {
    static const Value none;
    for (const auto& [bid, row] : dan("danShow").entries())
        if (row["stage"].toInt() == stage) return row;
    return none;
}
int SoulConfig::getDanSoulMaxStage() {
    int most = 0;
    for (const auto& [bid, row] : dan("danShow").entries()) most = std::max(most, row["stage"].toInt());
    return most;
}

const Value& SoulConfig::getDanSoulStageLevData(int stage, int lev) { return dan("danUplev")[fmt::format("{}_{}", stage, lev)]; }
const Value& SoulConfig::getNextDanSoulData(int stage, int lev) {
    // The next level of the same stage comes first, else level 1 of the next stage: without a row
    // "3_11", level 10 of stage 3 leads to "4_1". After the last row of all, the result is empty.
    const Value& next = getDanSoulStageLevData(stage, lev + 1);
    return next ? next : getDanSoulStageLevData(stage + 1, 1);
}

std::vector<Value> SoulConfig::getDanSoulSkillsByType(int type) {
    std::vector<Value> skills;
    std::ranges::copy_if(
        dan("danSkill").items(), std::back_inserter(skills), [type](const Value& row) { return row["skillType"].toInt() == type; });
    return skills;
}
Value SoulConfig::getNextActSkill() {
    // The order of the table decides which inactive skill is next; when all are done, the result
    // is empty.
    return find(dan("danSkill"), [](const Value& row) { return !Hooks::danSoulSkill(row["skillBid"].toInt()).isDone; });
}
std::pair<int, int> SoulConfig::getDanSoulUnLockLev(int skillBid) {
    const Value& row = find(dan("danSkill"), [skillBid](const Value& skill) { return skill["skillBid"].toInt() == skillBid; });
    return {row["stage"].toInt(), row["lev"].toInt()};
}

const Value& SoulConfig::getDanSpiritList() { return dan("danling"); }
