/*
 * Gives access to the sections of the decoration table, mostly by a direct key. Some sections use
 * keys joined from several numbers, and the search by place, stage and quality goes through an
 * index built from the rows.
 */
#include "core/config/DecorationConfig.h"

#include <map>
#include <tuple>

#include "core/config/TableIndex.h"
#include "core/system/GetConfig.h"

namespace {

const Value& table(std::string_view name) { return GetConfig("decoration")[name]; }

}  // namespace

const Value& DecorationConfig::getOptsByKey(std::string_view key) { return table("opts")[key]; }
const Value& DecorationConfig::getDataByBid(int bid) { return table("decorationData")[bid]; }

// The rows are keyed by bid, so this index maps place, stage and quality to it. If two rows share
// all three, the one visited later replaces the earlier.
const Value& DecorationConfig::getDataByPosAndStage(int pos, int stage, int qly) {
    static TableIndex<std::map<std::tuple<int, int, int>, int>> index;
    const auto& kinds = index.of(table("decorationData"), [](const Value& rows, auto& made) {
        for (const auto& [bid, row] : rows.entries())
            made[{row["pos"].toInt(), row["stage"].toInt(), row["qly"].toInt()}] = row["id"].toInt();
    });
    const auto found = kinds.find({pos, stage, qly});
    // A combination that is not in the index is looked up as bid 0, which gives nothing as long as
    // the table has no such row.
    return getDataByBid(found == kinds.end() ? 0 : found->second);
}

const Value& DecorationConfig::getBagConditions() { return table("typeArg"); }
const Value& DecorationConfig::getResolveConditions() { return table("resolveArg"); }

int DecorationConfig::getStageMaxLev(int stage) { return table("maxLevInStage")[stage]["maxLev"].toInt(); }
// The key is place and level joined: place 2 at level 10 is "2_10".
const Value& DecorationConfig::getLevData(int pos, int lev) { return table("upLevConf")[fmt::format("{}_{}", pos, lev)]; }
const Value& DecorationConfig::getLevCostData(int lev) { return table("upLevLoss")[lev]; }
DecorationConfig::Cost DecorationConfig::getStageUpCost(int stage) {
    const Value& loss = table("upStage")[stage]["loss"];
    return {loss.at(0).toInt(), loss.at(1).toInt()};
}

const Value& DecorationConfig::getBestDataById(int id) { return table("speicalAttrs")[id]; }
// `index` counts from 1, so series 1 is the first entry of the stage's list.
int DecorationConfig::getNextStageBestId(int index, int stage) {
    return table("specialAttrPreview")[stage].at(static_cast<size_t>(index) - 1).toInt();
}
const std::string& DecorationConfig::getBestAttrNumDesc(int star) { return table("perviewConf")[star]["desc"].text(); }
const Value& DecorationConfig::getBestAttrPreview(const Value& row) {
    return table("previewList")[fmt::format("{}_{}_{}", row["pos"].toInt(), row["stage"].toInt(), row["qly"].toInt())]["attrs"];
}
