#include "core/config/MarryConfig.h"

#include <vector>

#include "core/system/GetConfig.h"

namespace {

const Value& table(const char* section) { return GetConfig("marry")[section]; }
const Value& none() {
    static const Value nothing;
    return nothing;
}
const Value& rowOf(const Value& rows, int number) { return number < 0 ? none() : rows.at(static_cast<size_t>(number)); }

}  // namespace

const Value& MarryConfig::getMiscCnfByKey(std::string_view key) { return table("misc")[key]; }
const Value& MarryConfig::getBridePrices() { return table("bride_price"); }
const Value& MarryConfig::getBridePrice(int grade) { return rowOf(getBridePrices(), grade - 1); }
const Value& MarryConfig::getFirework(int itemBid) { return table("firework")[itemBid]; }
const Value& MarryConfig::getFormal(int stage) { return rowOf(table("formal"), stage - 1); }
const Value& MarryConfig::getTitles() { return table("title"); }

const Value& MarryConfig::getMarryBabyGroupList() {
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
const Value& MarryConfig::getBabyStageData(int bid, int stage) { return rowOf(table("baby_stage")[bid], stage); }
int MarryConfig::getSkillUnLockStage(int bid, int skillBid) {
    const Value& baby = getBabyDataByBid(bid);
    for (size_t i = 0; i < baby["skills"].size(); ++i)
        if (baby["skills"].at(i).toInt() == skillBid) return baby["skillStages"].at(i).toInt();
    return 0;
}
