/*
 * Turns the table `openFeatures` into a list of Feature objects and searches it by id, by what
 * opens a feature, or by the control that leads there. The searches run over the one list from
 * getOpenList and hand out pointers into it, not copies. They tell which features may be
 * concerned; whether the remaining conditions hold is not checked here. The levels that block
 * windows come straight from another section of the table.
 */
#include "core/config/OpenFeaturesConfig.h"

#include <algorithm>

#include "core/config/GameConfig.h"
#include "core/config/TableIndex.h"
#include "core/system/GetConfig.h"

namespace {

Feature read(const Value& row) {
    Feature feature{.id = row["id"].toInt(),
        .openId = row["openId"].toInt(),
        .name = row["name"].text(),
        .funcDesc = row["funcDesc"].text(),
        .funcDetail = row["funcDetail"].text(),
        .condDesc = row["condDesc"].text(),
        .lockTips = row["lockTips"].text(),
        .icon = row["icon"].text(),
        .openLv = row["openLv"].toInt(),
        .closeLv = row["closeLv"].toInt(),
        .taskBianhao = row["taskBianhao"].toInt(),
        .chapterType = row["chapterType"].toInt(),
        .sessionIndex = row["sessionIndex"].toInt(),
        .showType = row["showType"].toInt(Feature::Hide),
        .screenEffect = row["screenEffect"].toInt(),
        .hasBlock = row["hasBlock"].toBool(),
        .btnEffect = row["btnEffect"].toBool(),
        .preLvMin = row["preLvMin"].toInt(),
        .preLvMax = row["preLvMax"].toInt()};
    // Conditions and steps are pairs by position: kind and value, then window id and control. The
    // order of the steps must be kept, since the last one stands for the feature itself.
    for (const Value& cond : row["condEx"].items()) feature.condEx.push_back({cond.at(0).toInt(), cond.at(1).toInt()});
    for (const Value& step : row["ex"].items()) feature.ex.push_back({step.at(0).toInt(), step.at(1).text()});
    return feature;
}

// Results keep the order of the list. The pointers lead into that list and are good for as long as
// it stands unchanged.
template <class Fits> std::vector<const Feature*> all(Fits fits) {
    std::vector<const Feature*> found;
    for (const Feature& feature : OpenFeaturesConfig::getOpenList())
        if (fits(feature)) found.push_back(&feature);
    return found;
}

}  // namespace

const std::vector<Feature>& OpenFeaturesConfig::getOpenList() {
    static TableIndex<std::vector<Feature>> index;
    return index.of(GetConfig("openFeatures"), [](const Value& table, auto& made) {
        for (const Value& row : table["data"].items()) made.push_back(read(row));
    });
}

const Feature* OpenFeaturesConfig::getFeaturesByOpenId(int openId) {
    const auto& list = getOpenList();
    // Several features may share an openId; the search stops at the first in the table's order.
    const auto found = std::ranges::find(list, openId, &Feature::openId);
    return found == list.end() ? nullptr : &*found;
}

std::vector<const Feature*> OpenFeaturesConfig::getFeaturesListByLev(int lev) {
    // A feature that never closes has closeLv 0, and career turns come as negative numbers, so
    // closing is compared for real levels alone. Level 30 finds what opens or closes at 30; −2
    // finds just what has openLv −2.
    return all([lev](const Feature& feature) { return feature.openLv == lev || (lev > 0 && feature.closeLv == lev); });
}
std::vector<const Feature*> OpenFeaturesConfig::getFeaturesListByTask(int taskBianhao) {
    // Features that wait for no quest carry 0, so asking for quest 0 must find nothing rather than
    // all of those.
    return all([taskBianhao](const Feature& feature) { return taskBianhao && feature.taskBianhao == taskBianhao; });
}
std::vector<const Feature*> OpenFeaturesConfig::getFeaturesByChapter(int type, int index) {
    // Type 0 marks a feature without a chapter and is refused in the same way; the index may be 0.
    return all([=](const Feature& feature) { return type && feature.chapterType == type && feature.sessionIndex == index; });
}

const Feature* OpenFeaturesConfig::getFeaturesByLayerName(std::string_view module, std::string_view control) {
    const auto found = all([=](const Feature& feature) {
        // The last step alone counts: for a way {{0, "A"}, {5, "B"}} the control "B" in window 5
        // finds the feature, and "A" on the main screen does not. The check for an empty way must
        // come first, as back() needs an element.
        if (feature.ex.empty() || feature.ex.back().control != control) return false;
        return module.empty() ? feature.ex.back().uiId == 0 : GameConfig::UiMap(feature.ex.back().uiId) == module;
    });
    // If several features end at the same control, the first in the table's order is given.
    return found.empty() ? nullptr : found.front();
}

int OpenFeaturesConfig::getNpcOpen(std::string_view module) {
    if (module.empty()) return 0;
    // The section is keyed by window id, while callers know the module name, so every id is
    // translated and compared. A window that is not listed ends at 0, like one without a level.
    for (const auto& [uiId, gate] : GetConfig("openFeatures")["block"].entries())
        if (GameConfig::UiMap(Value(uiId).toInt()) == module) return gate["lev"].toInt();
    return 0;
}

const Value& OpenFeaturesConfig::getShow() { return GetConfig("openFeatures")["show"]; }
