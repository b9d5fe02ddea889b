/*
 * Reads the daily activities, their point rewards and the prices for retrieving missed ones. Lists
 * hold only ids, which getDataById resolves to rows; the server's activity numbers are mapped to
 * these ids through the activityIcon table.
 */
#include "core/config/DailyConfig.h"

#include <algorithm>

#include "core/system/GetConfig.h"

const Value& DailyConfig::getDataById(int id) { return GetConfig("activityHelp")["helper"][id]; }

std::vector<int> DailyConfig::getActListByIndex(int list) {
    std::vector<int> ids;
    // Ids without a helper row are left out, so each id returned can be looked up.
    for (const Value& id : GetConfig("activityHelp")["lists"][list].items())
        if (getDataById(id.toInt())) ids.push_back(id.toInt());
    return ids;
}

const Value& DailyConfig::getActData() { return GetConfig("activityHelp")["points"]; }
int DailyConfig::getAutoBotItem() { return GetConfig("activityHelp")["autoBotItem"].toInt(); }
int DailyConfig::getIdOfActivity(int activity) { return GetConfig("activityIcon")[activity]["helpId"].toInt(); }
bool DailyConfig::isAnnounced(int activity) { return GetConfig("activityIcon")[activity]["show"].toInt() == 1; }

const std::vector<Value>& DailyConfig::getBackList() { return GetConfig("expBack")["data"].items(); }

// Picks the first level band of that entry, both ends included; a level outside all bands gives an
// empty Value.
const Value& DailyConfig::getBackPrice(int backId, int lev) {
    static const Value none;
    const auto& bands = GetConfig("expBack")["back"][backId].items();
    const auto band = std::ranges::find_if(
        bands, [lev](const Value& one) { return one["levMin"].toInt() <= lev && lev <= one["levMax"].toInt(); });
    return band == bands.end() ? none : *band;
}
