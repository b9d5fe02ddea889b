/*
 * Answers questions about marriage from sections of one table, `marry`. The heart lock is handled
 * as a single level running through all stages; the stage is derived from it and picks the row
 * that holds experience and attributes. Attributes are summed up anew on each call, while the list
 * of baby groups is put together once and kept.
 */
#include "core/config/MarryConfig.h"

#include <algorithm>
#include <map>
#include <vector>

#include "core/system/GetConfig.h"

namespace {

const Value& table(const char* section) { return GetConfig("marry")[section]; }
const Value& none() {
    static const Value nothing;
    return nothing;
}
// A negative number would turn into a huge index in the cast, so it is caught first. Callers that
// count from 1 subtract 1 before they come here.
const Value& rowOf(const Value& rows, int number) { return number < 0 ? none() : rows.at(static_cast<size_t>(number)); }
// Without the setting a stage has 10 levels. The conversions between stage and level all use this
// number, so they stay in step.
int levelsOfStage() { return table("misc")["marry_heart_locket_lev"].toInt(10); }

}  // namespace

const Value& MarryConfig::getMiscCnfByKey(std::string_view key) { return table("misc")[key]; }
const Value& MarryConfig::getBridePrices() { return table("bride_price"); }
const Value& MarryConfig::getBridePrice(int grade) { return getBridePrices().at(static_cast<size_t>(grade) - 1); }
const Value& MarryConfig::getFirework(int itemBid) { return table("firework")[itemBid]; }
const Value& MarryConfig::getFormal(int stage) { return rowOf(table("formal"), stage - 1); }
const Value& MarryConfig::getTitles() { return table("title"); }

// With 10 levels a stage, level 4 of stage 3 is 2 * 10 + 4 = 24.
int MarryConfig::getHeartLockLev(int stage, int lev) { return (stage - 1) * levelsOfStage() + lev; }
// Rounds up, so that the last level still belongs to its stage: with 10 levels, 10 gives stage 1
// and 11 gives stage 2. Level 0 gives stage 0, which getCoupleAttr takes for not active.
int MarryConfig::getHeartLockStage(int lev) { return (lev + levelsOfStage() - 1) / levelsOfStage(); }
int MarryConfig::getHeartLockTop() { return levelsOfStage() * getMiscCnfByKey("marry_heart_locket_stage").toInt(); }
int64_t MarryConfig::getHeartLockExp(int lev) {
    // The step out of a stage is paid at that stage's own rate: from 10 to 11 the row of stage 1
    // counts.
    return lev < getHeartLockTop() ? rowOf(table("heart_lock"), getHeartLockStage(lev) - 1)["exp"].toInt64() : 0;
}

// A stage's row tells what each of its levels gives.
Value MarryConfig::getHeartLockAttr(int lev) {
    std::map<int, int64_t> sums;
    // The codes of the first stage are entered with 0, so a lock at level 0 still lists its
    // attributes.
    for (const Value& attr : rowOf(table("heart_lock"), 0)["attr"].items()) sums[attr["code"].toInt()] = 0;
    // Every level adds the values of its stage's row. With 10 levels a stage, level 12 gives ten
    // times the first row and twice the second; levels beyond the top add nothing.
    for (int one = 1; one <= std::min(lev, getHeartLockTop()); ++one)
        for (const Value& attr : rowOf(table("heart_lock"), getHeartLockStage(one) - 1)["attr"].items())
            sums[attr["code"].toInt()] += attr["value"].toInt64();
    std::vector<Value> attrs;
    for (const auto& [code, value] : sums) attrs.push_back(Value::map({{"code", code}, {"value", value}}));
    return Value::list(std::move(attrs));
}

Value MarryConfig::getCoupleAttr(int lev, int objLev) {
    // The weaker lock decides: levels 25 and 12 give stage 2, and so twice the couple's value.
    const int stage = getHeartLockStage(std::min(lev, objLev));
    if (stage < 1) return {};
    return Value::list({Value::map({{"code", table("couple")["code"]}, {"value", table("couple")["value"].toInt() * stage}})});
}

const Value& MarryConfig::getMarryBabyGroupList() {
    // Built on the first call, with the bids of each group replaced by the rows of the babies.
    static const Value groups = [] {
        std::vector<Value> all;
        for (const Value& group : table("baby_group").items()) {
            std::vector<Value> babies;
            for (const Value& bid : group["group"].items()) babies.push_back(getBabyDataByBid(bid.toInt()));
            all.push_back(Value::map({{"sex", group["sex"]}, {"name", group["name"]}, {"group", Value::list(std::move(babies))}}));
        }
        return Value::list(std::move(all));
    }();
    return groups;
}
const Value& MarryConfig::getBabyDataByBid(int bid) { return table("baby")[bid]; }
// Stages count from 0 here, so the number is the index itself, unlike in getFormal.
const Value& MarryConfig::getBabyStageData(int bid, int stage) { return rowOf(table("baby_stage")[bid], stage); }
int MarryConfig::getSkillUnLockStage(int bid, int skillBid) {
    const Value& baby = getBabyDataByBid(bid);
    // `skills` and `skillStages` run in parallel: the place of a skill in the one is the place of
    // its stage in the other. A skill the baby does not have gives 0.
    for (size_t i = 0; i < baby["skills"].size(); ++i)
        if (baby["skills"].at(i).toInt() == skillBid) return baby["skillStages"].at(i).toInt();
    return 0;
}
const Value& MarryConfig::getSkillAttr(int skillBid) { return table("baby_skill")[skillBid]; }
