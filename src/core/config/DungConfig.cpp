/*
 * Answers questions about dungeons straight from the tables, through chains of look-ups that
 * mostly hand back a reference to a row instead of a copy. Searches by content, such as a temple
 * boss or a mystery floor, go through one helper that has a static empty row for a miss. The run
 * and purchase counts also read the role's current VIP level on each call, so nothing has to be
 * refreshed here when it changes.
 */
#include "core/config/DungConfig.h"

#include <algorithm>

#include "core/config/GameConfig.h"
#include "core/system/GetConfig.h"
#include "core/system/Language.h"
#include "ctrl/role/RoleController.h"
#include "engine/base/Format.h"

namespace {

// The result is a reference, so a miss needs a static row that outlives the call, and `rows` must
// outlive the result too. The first fitting row wins.
const Value& find(const Value& rows, auto&& fits) {
    static const Value none;
    const auto row = std::ranges::find_if(rows.items(), fits);
    return row == rows.items().end() ? none : *row;
}

int roleVip() { return RoleController::getInstance().roleBaseVo.vip_lv; }

}  // namespace

const Value& DungConfig::getDataByBid(int bid) { return GetConfig("dungeon")[bid]; }

std::vector<int> DungConfig::getDungBidsByType(int type) {
    std::vector<int> bids;
    // The id comes from the row's own `bid`, not from the entry's key.
    for (const auto& [bid, row] : GetConfig("dungeon").entries())
        if (row["type"].toInt() == type) bids.push_back(row["bid"].toInt());
    return bids;
}

std::string DungConfig::getDungOpenTime(int bid) {
    // Just the first range is shown. {{9, 0}, {22, 30}} becomes "9:00 - 22:30": minutes are padded
    // to two digits, hours are not.
    const Value& range = getDataByBid(bid)["openTime"].at(0);
    if (!range) return Language::get("dungeontips", 4);
    const Value &from = range.at(0), &to = range.at(1);
    return ::fill("%d:%02d - %d:%02d", from.at(0).toInt(), from.at(1).toInt(), to.at(0).toInt(), to.at(1).toInt());
}

std::string DungConfig::getDungLevLimitStr(int bid) {
    const int lev = getDataByBid(bid)["lev"].toInt();
    // topLev itself still counts as an ordinary level. Above it the prefix is added and the
    // remainder shown, so topLev + 5 reads as 5.
    const bool isPeak = lev > GameConfig::topLev;
    return ::fill(Language::get("dungeontips", 6), isPeak ? Language::get("dungeontips", 23) : "", isPeak ? lev % GameConfig::topLev : lev);
}

const std::string& DungConfig::getFloorName(const Value& dungeon, int floor) {
    const Value& name = dungeon["sideName"][floor];
    return (name ? name : dungeon["name"]).text();
}

// Grade 0 has to be caught here, because TrialBossJudgeTxt(0) has a text of its own.
std::string DungConfig::getGrade(int grade) { return grade ? GameConfig::TrialBossJudgeTxt(grade) : ""; }
std::string DungConfig::getGradePicture(int grade) { return ::fill("UIImages/common_word_%s.png", getGrade(grade)); }

const Value& DungConfig::getBox(std::string_view section) { return GetConfig("dungBox")[section]; }
const Value& DungConfig::getDungDrop(int bid) { return getBox("dung")[bid]; }
const Value& DungConfig::getDropItemInfo(int dropId) { return getBox("drop")[dropId]; }
const Value& DungConfig::getClearConf(int key) { return getBox("endCalc")[key]; }
const Value& DungConfig::getDungChallengeTipsConf(int challengeId, int floor) { return getBox("challengeTips")[challengeId][floor]; }
const Value& DungConfig::getTestBossConf() { return getBox("trialBoss"); }
const Value& DungConfig::getTempleBossConf() { return getBox("temple"); }

bool DungConfig::isTempleDungon(int bid) {
    return static_cast<bool>(find(getTempleBossConf(), [bid](const Value& boss) { return boss["bid"].toInt() == bid; }));
}

const Value& DungConfig::getMysteryClass(int floor) {
    return find(getBox("demonClass"),
        [floor](const Value& one) { return std::ranges::find(one["floor"].items(), Value(floor)) != one["floor"].items().end(); });
}

int DungConfig::ofVipBand(const Value& bands, int vip) {
    // Both ends belong to a band. With {0, 3, 1} and {4, 6, 2}, level 5 gives 2, while level 7
    // finds no band and gives 0.
    return find(bands, [vip](const Value& band) { return band.at(0).toInt() <= vip && vip <= band.at(1).toInt(); }).at(2).toInt();
}
int DungConfig::getDungCountByType(int type) { return ofVipBand(getBox("typeCnt")[type], roleVip()); }
int DungConfig::getBuyCount(int kind, int key) { return ofVipBand(getBox("buyCnt")[kind][key]["vip"], roleVip()); }
bool DungConfig::isCountedByType(int type) { return static_cast<bool>(GetConfig("misc")["dung_count_type"][type]); }

// Floors count from 1, list places from 0.
const Value& DungConfig::getTowerConfByFloor(int floor) { return GetConfig("dungTower").at(static_cast<size_t>(floor) - 1); }

std::vector<Value> DungConfig::getDungTowerList(int floor) {
    const int floors = static_cast<int>(GetConfig("dungTower").size());
    // Keeps three rows at both ends of the tower: of 10 floors, floor 1 gives 1 to 3 and floor 10
    // gives 8 to 10. The upper bound of the loop shortens the list when the table has fewer than
    // three.
    const int middle = std::max(2, std::min(floor, floors - 1));
    std::vector<Value> rows;
    for (int at = middle - 1; at <= std::min(middle + 1, floors); ++at) rows.push_back(getTowerConfByFloor(at));
    return rows;
}

const Value& DungConfig::getStarDes(int bid) { return GetConfig("dungStar")[bid]; }
