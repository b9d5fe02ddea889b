/*
 * Turns the forging tables into answers about single pieces, holes, gems and suits. Rows that
 * depend on several numbers are read by a joined text key, lists that count from 1 go through one
 * helper, and ranges of stages or ratios are searched for the first fit. The washing order, the
 * gems held, the suit count of worn pieces, open holes, hunt previews and legendary scores also
 * depend on live state in the controllers, so they hold just for the moment of the call.
 */
#include "core/config/EquipConfig.h"

#include <algorithm>
#include <cmath>

#include "core/config/GameDataConfig.h"
#include "core/config/ItemConfig.h"
#include "core/system/GetConfig.h"
#include "core/system/Language.h"
#include "ctrl/items/EquipController.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/role/VipController.h"

namespace {

constexpr int kGemItem = 100, kPreviewed = 3;

// Joins the numbers with underscores: key(3, 5, 12) gives "3_5_12". The order of the arguments is
// part of the key and must match the table.
template <class... Numbers> std::string key(int first, Numbers... more) {
    return (std::to_string(first) + ... + ("_" + std::to_string(more)));
}

// Lists of the tables count from 1.
const Value& rowAt(const Value& list, int place) { return list.at(static_cast<size_t>(place) - 1); }

// A miss gives the static empty row, so callers can go on indexing the result without testing it,
// as getEquipWashAttrQuality does.
const Value& firstOf(const Value& rows, auto fits) {
    static const Value none;
    const auto found = std::ranges::find_if(rows.items(), fits);
    return found == rows.items().end() ? none : *found;
}

const Value& rowOfStage(const Value& rows, int stage) {
    // Both ends belong to the range, and where two ranges overlap the first row wins.
    return firstOf(rows, [stage](const Value& row) { return row["stageMin"].toInt() <= stage && stage <= row["stageMax"].toInt(); });
}

bool holds(const Value& numbers, int number) {
    return std::ranges::any_of(numbers.items(), [number](const Value& one) { return one.toInt() == number; });
}

std::vector<Value> previewOf(const char* hunt, int place) {
    std::vector<Value> rows;
    for (const Value& row : rowAt(GetConfig(hunt)["preview"], RoleController::getInstance().roleBaseVo.career).items())
        if (row["position"].toInt() == place) rows.push_back(row);
    // Rows with the same `seq` keep the order of the table, because the sort is stable.
    std::ranges::stable_sort(rows, {}, [](const Value& row) { return row["seq"].toInt(); });
    return rows;
}

}  // namespace

// --- Strengthening

const Value& EquipConfig::getEquipStrengthenData(int eType, int lev) {
    // The equipment type leads to another number, and that one goes into the key, so types with
    // the same number share their rows. With number 2, level 30 is read under "2_30".
    const Value& type = GetConfig("strengthen")["strengthenType"][eType];
    return GetConfig("strengthen")["strengthenData"][type ? key(type.toInt(), lev) : ""];
}
int EquipConfig::getEquipStrengthenMaxLev(int stage) { return GetConfig("strengthen")["strengthenMax"][stage].toInt(); }

int EquipConfig::getEquipShowStrengthenLev(const BagItem& item) {
    const ItemInfoVo* info = ItemConfig::getItemByBid(item.bid);
    // A piece strengthened to 50 whose stage allows 40 counts as 40. An item without info counts
    // as 0.
    return info ? std::min(item.strengthen_level, getEquipStrengthenMaxLev(info->itemStage)) : 0;
}

std::map<int, double> EquipConfig::getEquipStrengthenAdd(const BagItem& item) {
    std::map<int, double> added;
    // Goes by the capped level, so the attributes agree with the level shown. A code that appears
    // twice in `attr` keeps its last value; nothing is summed here.
    if (const ItemInfoVo* info = ItemConfig::getItemByBid(item.bid))
        for (const Value& pair : getEquipStrengthenData(info->type, getEquipShowStrengthenLev(item))["attr"].items())
            added[pair.at(0).toInt()] = pair.at(1).toDouble();
    return added;
}

// --- Washing

std::vector<EquipConfig::WashPos> EquipConfig::getEquipWashPosList() {
    std::vector<WashPos> list;
    for (const auto& [pos, lev] : GetConfig("eqmWash")["posUnlock"].entries()) list.push_back({Value(pos).toInt(), lev.toInt()});
    std::ranges::stable_sort(list, {}, [](const WashPos& wash) {
        // Open means both that the position is unlocked and that something is worn there.
        const bool isOpen = EquipController::getInstance().washUnLockPos.contains(wash.pos) &&
            RoleBagController::getInstance().getEquipByPos(wash.pos);
        // false sorts before true, hence the negation: an open position of level 60 comes before a
        // closed one of level 40, and within each group the lower level leads.
        return std::pair(!isOpen, wash.lev);
    });
    return list;
}
const Value& EquipConfig::getEquipPosWashOpenLev(int pos) { return GetConfig("eqmWash")["posUnlock"][pos]; }
const Value& EquipConfig::getEquipWashCost(int lockCount) { return GetConfig("eqmWash")["washCost"][lockCount]; }
int EquipConfig::getEquipWashAttrBaseVal(int code) { return GetConfig("eqmWash")["attrCode"][code]["baseVal"].toInt(); }

int EquipConfig::getEquipWashAttrQuality(int code, int64_t value) {
    const int base = getEquipWashAttrBaseVal(code);
    // A base of 0 gives ratio 0 instead of a division by zero. With base 200, a value of 300 has
    // ratio 1.5 and takes the quality of the first band that holds 1.5.
    const double ratio = base ? static_cast<double>(value) / base : 0;
    return firstOf(GetConfig("eqmWash")["attrQuality"],
        [ratio](const Value& band) { return band["ratioMin"].toDouble() <= ratio && ratio <= band["ratioMax"].toDouble(); })["quality"]
        .toInt();
}

// --- Legendary attributes

const Value& EquipConfig::getEquipChuanQiAdd(int id) { return GetConfig("eqmChuanqi")["data"][id]; }
const Value& EquipConfig::getChuanQiAttrNumDesc(int quality, int star, int stage) {
    return rowOfStage(GetConfig("eqmChuanqi")["chuanqiDescribe"][key(quality, star)], stage);
}
const Value& EquipConfig::getChuanQiAttrPreIds(int quality, int star, int stage) {
    return rowOfStage(GetConfig("eqmChuanqi")["ringChuanqiDescribe"][key(quality, star)], stage)["chuanqiId"];
}

std::vector<int> EquipConfig::getChuanQiAttrPreview(const ItemInfoVo& item, int chuanqiQuality) {
    static constexpr const char* kLists[] = {"whitePreview", "bluePreview", "purplePreview"};
    const std::string of = key(item.quality, item.itemStage, item.type);
    std::vector<int> ids;
    for (const Value& id : GetConfig("eqmChuanqi")["orangePreview"][of].items()) ids.push_back(id.toInt());
    // The range must be checked before kLists is indexed. Any other quality leaves the orange ids
    // alone.
    if (chuanqiQuality < 0 || chuanqiQuality > 2) return ids;
    const auto& more = GetConfig("eqmChuanqi")[kLists[chuanqiQuality]][of].items();
    // With quality 1, up to three ids of bluePreview follow the orange ones; a shorter list gives
    // what it has.
    for (size_t i = 0; i < more.size() && i < kPreviewed; ++i) ids.push_back(more[i].toInt());
    return ids;
}

// `scoreType` picks the way: 0 is a fixed score, 1 weighs the attribute by what the role has now,
// 2 goes by the role's level. Ways 1 and 2 look at the first entry of `attr` alone.
double EquipConfig::getScoreById(int id) {
    const RoleController& role = RoleController::getInstance();
    const Value& row = getEquipChuanQiAdd(id);
    // This comes before the choice of the way, so fixed scores are 0 as well while the role's
    // attributes are missing.
    if (!role._roleAttr || !row) return 0;
    const RoleInfoVo& own = *role._roleAttr;
    const int code = row["attr"].at(0)["code"].toInt(), type = row["scoreType"].toInt();
    const double v = row["attr"].at(0)["value"].toDouble(), lev = role.roleBaseVo.lev;
    // The sum of both ends, not their average: 400 and 600 give 1000, and code 40 with a value of
    // 20 then scores 1000 * 20 * 5 / 1000 = 100.
    const double attack = static_cast<double>(own.atk_min) + static_cast<double>(own.atk_max);
    const auto ofWhole = [&](double weight) {  // of the attribute that this one raises by so many per mille: "def_per"
        const std::string& atom = GameDataConfig::getGameInfo("role_attr", code)["atom"].text();
        // Cuts the last four characters, so "def_per" reads the role's "def". With 2000 of it, a
        // value of 50 and weight 0.5, the score is 2000 * 50 / 1000 * 0.5 = 50. A name of four
        // characters or fewer would leave nothing to read and gives 0.
        return atom.size() > 4 ? static_cast<double>(own[atom.substr(0, atom.size() - 4)]) * v / 1000 * weight : 0;
    };
    if (type == 0) return row["score"].toDouble();
    // At level 90 with a value of 2, code 48 gives 90 and code 49 gives 600.
    if (type == 2) return code == 48 ? lev * v * 0.5 : code == 49 ? lev * v * 10 / 3 : 0;
    if (type != 1) return 0;
    switch (code) {
        case 40: return attack * v * 5 / 1000;
        case 38: return ofWhole(0.5);
        case 41: return ofWhole(10);
        case 43: return ofWhole(8);
        case 45: return ofWhole(2);
        // The first term is a minimum: health takes over above 400000, where 0.0005 * hp_max
        // passes 200.
        case 33: return std::max(200 * v, v * 0.0005 * static_cast<double>(own.hp_max));
        case 11:
        // Here the minimum holds up to an attack sum of 40000, as 40000 * 0.005 = 200. Code 10
        // turns at the same sum, 30 / 0.00075.
        case 32: return std::max(200 * v, attack * v * 0.005);
        case 10: return std::max(30 * v, attack * v * 0.00075);
        default: return 0;
    }
}

// --- Gems

const Value& EquipConfig::getGemPosList(int eType) { return GetConfig("jewel")["jewelPos"][eType]["posCondition"]; }
const Value& EquipConfig::getGemPosActCondition(int eType, int hole) { return rowAt(getGemPosList(eType), hole); }

bool EquipConfig::isGemPosAct(int eType, int stage, int hole) {
    const Value& condition = getGemPosActCondition(eType, hole);
    return condition && stage >= condition["eqmStage"].toInt() && VipController::getInstance().getRoleVipLev() >= condition["vip"].toInt();
}

int EquipConfig::getJewelNum(int eType, int stage) {
    int open = 0;
    // Holes are tried from 1 until one has no row. A closed hole doesn't end the count, since a
    // later one may ask for less.
    for (int hole = 1; getGemPosActCondition(eType, hole); ++hole) open += isGemPosAct(eType, stage, hole);
    return open;
}

// 1 is the fallback for a hole that the list doesn't have.
int EquipConfig::getGemPosType(int eType, int hole) { return rowAt(GetConfig("jewel")["jewelPos"][eType]["typeList"], hole).toInt(1); }

std::string EquipConfig::getGemPosName(int eType, int hole) {
    return GetConfig("jewel")["jewelType"][rowAt(GetConfig("jewel")["jewelPos"][eType]["typeList"], hole).toInt()].text();
}

const Value& EquipConfig::getGemDataById(int bid) { return GetConfig("jewel")["jewelData"][bid]; }

std::vector<EquipConfig::HeldGem> EquipConfig::getGemsByGemType(int gemType) {
    std::map<int, int64_t> held;
    // Several stacks of a gem are merged: 5 and 7 become one entry of 12.
    for (const BagItem* item : RoleBagController::getInstance().getBagByType(kGemItem)) held[item->bid] += item->quantity;
    std::vector<HeldGem> gems;
    for (const auto& [bid, quantity] : held)
        if (const Value& row = getGemDataById(bid); row && row["type"].toInt() == gemType) gems.push_back({bid, quantity, row});
    // The map has already ordered the gems by id, and the stable sort keeps that order among equal
    // levels.
    std::ranges::stable_sort(gems, std::greater(), [](const HeldGem& gem) { return gem.row["lev"].toInt(); });
    return gems;
}

std::map<int, int64_t> EquipConfig::getEquipGemTotalAttrs(const std::vector<ItemJewel>& jewels) {
    std::map<int, int64_t> sums;
    // Adds up over the gems: two that give 50 of the same code count as 100.
    for (const ItemJewel& jewel : jewels)
        for (const Value& attr : getEquipGemAdd(jewel.bid).items()) sums[attr["code"].toInt()] += attr["value"].toInt64();
    return sums;
}

// Only the second list is asked, so a position in neither list is of type 1.
int EquipConfig::getEquipRefineType(int pos) { return holds(rowAt(GetConfig("eqmJinglian")["pos_type"], 2), pos) ? 2 : 1; }
const Value& EquipConfig::getJewelRefineData(int pos, int lev) {
    return GetConfig("eqmJinglian")["jewel"][key(getEquipRefineType(pos), lev)];
}
const Value& EquipConfig::getJewelRefineCostData(int pos) { return rowAt(GetConfig("eqmJinglian")["cost"], getEquipRefineType(pos)); }

// --- Suits

int EquipConfig::getEquipIsCanSuit(int eType) { return GetConfig("taozhuang")["posType"][eType].toInt(); }
int EquipConfig::getEquipSuitId(int suitType, int eType, int stage) {
    // The key holds the number from `posType`, whereas getEquipSuitCost uses the equipment type
    // itself. Suit type 2, number 1 and stage 4 read "2_1_4".
    return GetConfig("taozhuang")["findId"][key(suitType, getEquipIsCanSuit(eType), stage)].toInt();
}
const Value& EquipConfig::getEquipSuitCost(int suitId, int eType) { return GetConfig("taozhuang")["costData"][key(suitId, eType)]; }
const Value& EquipConfig::getEquipSuitData(int suitId) { return GetConfig("taozhuang")["taozhuangData"][suitId]; }

int EquipConfig::getEquipSuitNum(int suitId, const std::vector<BagItem>& equipList) {
    return static_cast<int>(std::ranges::count(equipList, suitId, &BagItem::taozhuang_id));
}
int EquipConfig::getEquipSuitNum(int suitId) {
    return static_cast<int>(std::ranges::count(
        RoleBagController::getInstance().roleEquipList, suitId, [](const auto& worn) { return worn.second.taozhuang_id; }));
}

std::string EquipConfig::getEquipSuitName(const BagItem& item) {
    const Value& suit = getEquipSuitData(item.taozhuang_id);
    // The colon belongs to the suit's text alone, so a piece without a suit gets nothing before
    // its name.
    return suit ? Language::get("strengthen", suit["type"].toInt() == 1 ? 10 : 11) + "：" : "";
}

// --- King equipment, cast souls, rings

const Value& EquipConfig::getEquipForeverCnf(int bid) { return GetConfig("foreverEqm")["eqmData"][bid]; }
double EquipConfig::getForeverScore(int bid, int ownerLev) {
    const Value& king = getEquipForeverCnf(bid);
    // Grows with the level up to a ceiling: with `scoreRatio` 60 and `scoreMax` 5000, level 70
    // gives 4200 and level 90 gives 5000.
    return std::min(king["scoreMax"].toDouble(), ownerLev * king["scoreRatio"].toDouble());
}

const Value& EquipConfig::getEquipCastSoul(int eType) {
    // `eqm_type` is a list, so one row can serve several equipment types.
    return firstOf(GetConfig("castSoul")["posRank"], [eType](const Value& row) { return holds(row["eqm_type"], eType); });
}
const Value& EquipConfig::getCastSoulCnf(int pos, int rank) { return GetConfig("castSoul")["specialAtrr"][key(pos, rank)]; }
const Value& EquipConfig::getCastSoulNeed(int pos, int rank, int lev) { return GetConfig("castSoul")["levBaseAtrr"][key(pos, rank, lev)]; }
const Value& EquipConfig::getProtectSoulCnf(int lev) { return GetConfig("castSoul")["protectedSoul"][lev]; }

const Value& EquipConfig::getRingStageUpData(int stage) { return rowAt(GetConfig("ringUpStage")["ringUpStageData"], stage); }
int EquipConfig::getRingBidByStage(int stage, int quality) { return GetConfig("ringNext")[key(stage, quality)].toInt(); }

// --- Treasure hunts

std::vector<Value> EquipConfig::getEquipDrawPreviewByPos(int place) { return previewOf("eqmDraw", place); }
std::vector<Value> EquipConfig::getPeakDrawPreviewByPos(int place) { return previewOf("peakDraw", place); }
const Value& EquipConfig::getEquipDrawCostByType(int type) { return rowAt(GetConfig("eqmDraw")["drawType"], type); }
int EquipConfig::getEquipDrawCostGold() { return GetConfig("eqmDraw")["confData"]["draw_one_gold"].toInt(); }
int EquipConfig::getEquipDrawGetEffectId(int bid) { return GetConfig("eqmDraw")["effectItems"][bid].toInt(); }
