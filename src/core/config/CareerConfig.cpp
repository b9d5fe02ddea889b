/*
 * Looks up careers, their stages, meridians and talents in the config tables. The row lookups hand
 * out references into the tables, while a talent comes back as a TalentRow that holds a Value of
 * its own beside the id. Name and art lookups replace career 0 by the career in RoleController's
 * roleBaseVo, read anew on each call.
 */
#include "core/config/CareerConfig.h"

#include <algorithm>

#include "core/system/GetConfig.h"
#include "ctrl/role/RoleController.h"

namespace {

int ownCareer() { return RoleController::getInstance().roleBaseVo.career; }

}  // namespace

const Value& CareerConfig::getCareerConf(int career, int turnNum) { return GetConfig("career")["career"][career][turnNum]; }
const Value& CareerConfig::getAllCreateCareer() { return GetConfig("career")["create"]; }
const Value& CareerConfig::getCreateCareerConf(int career, int turnNum) { return getAllCreateCareer()[career][turnNum]; }
const Value& CareerConfig::getCareerMisc() { return GetConfig("career")["misc"]; }

const std::string& CareerConfig::getCareerName(int career, int turnNum) {
    return getCareerConf(career ? career : ownCareer(), turnNum)["name"].text();
}
const std::string& CareerConfig::getCareerImg(int career, int turnNum) {
    return getCareerConf(career ? career : ownCareer(), turnNum)["art_name"].text();
}
int CareerConfig::getCareerSubLev(int turnNum) { return getCareerConf(ownCareer(), turnNum)["lev"].toInt(); }

const Value& CareerConfig::getMeridianList() { return GetConfig("career")["meridian"]; }
const Value& CareerConfig::getMeridianById(int id) { return getMeridianList()[id]; }

// Talent ids count from 1 and the list from 0, so talent 5 is entry 4.
TalentRow CareerConfig::getTalentDataById(int id) { return {id, GetConfig("talent")["data"].at(static_cast<size_t>(id) - 1)}; }

std::vector<TalentRow> CareerConfig::getTalentDataByType(int type) {
    std::vector<TalentRow> talents;
    // Ids whose talent has no row are dropped here, so callers get rows they can read.
    for (const Value& id : GetConfig("talent")["type"][type].items())
        if (TalentRow talent = getTalentDataById(id.toInt()); talent.row) talents.push_back(std::move(talent));
    // The sort is stable: talents with an equal `sort` keep the order of the type's id list.
    std::ranges::stable_sort(talents, {}, [](const TalentRow& talent) { return talent.row["sort"].toInt(); });
    return talents;
}
