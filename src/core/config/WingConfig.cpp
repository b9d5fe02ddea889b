/*
 * Looks up wings, their levels, stars, skills and composing in the sections of the `wing` table,
 * and filters a bag for wing items. Rows are reached by key where the section has a fitting one,
 * by grade as a position in a list, or else by a scan for a field. The lists that it returns are
 * copies, put together anew on each call because what the role owns can change which wings are
 * shown.
 */
#include "core/config/WingConfig.h"

#include <algorithm>

#include "core/config/ItemConfig.h"
#include "core/system/GetConfig.h"
#include "core/system/Language.h"
#include "core/system/PublicFunction.h"
#include "engine/base/Format.h"

namespace {

constexpr int kFirstPreview = 4;  // the grade from which wings are shown

const Value& table(const char* section) { return GetConfig("wing")[section]; }
// Grades count from 1, positions from 0. Grades below 1 are stopped before the cast, which would
// turn a negative number into a huge position.
const Value& ofGrade(const Value& list, int grade) {
    static const Value none;
    return grade < 1 ? none : list.at(static_cast<size_t>(grade) - 1);
}

// Scans a keyed section and returns the first row that fits, as a reference into the table or to
// the static empty value.
template <class Fits> const Value& find(const char* section, Fits fits) {
    static const Value none;
    for (const auto& [id, row] : table(section).entries())
        if (fits(row)) return row;
    return none;
}

}  // namespace

const Value& WingConfig::getWingDataByBid(int bid) { return table("wingData")[bid]; }
const Value& WingConfig::getWingDataByItem(int itemBid) {
    return find("wingData", [itemBid](const Value& row) { return row["itemBid"].toInt() == itemBid; });
}
int WingConfig::getWingBidByResId(int resId) {
    return find("wingData", [resId](const Value& row) { return row["resId"].toInt() == resId; })["bid"].toInt();
}

std::vector<Value> WingConfig::getWingList() {
    std::vector<Value> rows;
    for (const auto& [id, row] : table("wingData").entries()) rows.push_back(row);
    // Sorted by number, so the order doesn't depend on how the table keeps its keys.
    std::ranges::sort(rows, {}, [](const Value& row) { return row["bid"].toInt(); });
    return rows;
}
std::vector<Value> WingConfig::getWingListByType(int type) {
    std::vector<Value> rows = getWingList();
    // A wing of the type stays if its row says to show it, if the bag holds its item, or if it is
    // active. With a `show` of 0 it thus appears once the role has it. The hooks are asked just
    // for wings of the right type that aren't shown anyway.
    std::erase_if(rows, [type](const Value& row) {
        return row["wing_type"].toInt() != type ||
            (row["show"].toInt() != 1 && Hooks::bagItemNum(row["itemBid"].toInt()) < 1 && !Hooks::isWingAct(row["bid"].toInt()));
    });
    return rows;
}

const Value& WingConfig::getWingLevDataByLev(int lev) { return table("uplev")[lev]; }
const Value& WingConfig::getWingLevUpCost() { return table("wingItemExp"); }
const Value& WingConfig::getShowWingSkill() { return table("wingSkill"); }
int WingConfig::getWingSkillUnLockLev(int skillBid) {
    const auto& skills = table("wingSkill").items();
    const auto found = std::ranges::find_if(skills, [skillBid](const Value& skill) { return skill["skillBid"].toInt() == skillBid; });
    // A skill that isn't in the table counts as unlocked from level 1.
    return found == skills.end() ? 1 : (*found)["unlockLev"].toInt();
}

const Value& WingConfig::getWingStarDataByStar(int bid, int star) { return table("upstar")[fmt::format("{}_{}", bid, star)]; }
const Value& WingConfig::getWingFeatherData() { return table("wingXianyu"); }

const Value& WingConfig::getWingComposeData(int grade) { return ofGrade(table("composeData"), grade); }

std::vector<WingConfig::ComposeGroup> WingConfig::getWingComposeList() {
    std::vector<ComposeGroup> groups;
    for (const Value& row : table("composeData").items()) {
        // The grade is the row's place in the list, taken before the group is added: the first row
        // is grade 1.
        const int grade = static_cast<int>(groups.size()) + 1;
        ComposeGroup& group = groups.emplace_back(ComposeGroup{grade, fill(Language::get("wing", 3), numToChar(grade)), {}});
        // Grades 1 to 3 keep their group and name but list no wings. Leaving the groups out would
        // shift the numbers of all later grades.
        if (grade < kFirstPreview) continue;
        for (const Value& bid : row["previewBids"].items()) group.wings.push_back(getWingDataByBid(bid.toInt()));
    }
    return groups;
}

int WingConfig::getEquipSuccessRate(int grade, int itemBid) {
    const ItemInfoVo* item = ItemConfig::getItemByBid(itemBid);
    // The item's stage and quality choose the row, the grade an entry in it: stage 5, quality 3
    // and grade 2 read the second entry of "5_3". An unknown item has a rate of 0.
    return item ? ofGrade(table("eqmSuccess")[fmt::format("{}_{}", item->itemStage, item->quality)], grade).toInt() : 0;
}

const Value& WingConfig::getWingConfData(std::string_view key) { return table("confData")[key]; }
const Value& WingConfig::getFrontGradeWingData(int grade, int career) {
    // Looks one grade down: for grade 5 it finds the career's row of grade 4.
    return find("baseData", [=](const Value& row) { return row["grade"].toInt() == grade - 1 && row["career"].toInt() == career; });
}

std::map<int64_t, BagItem> WingConfig::getBagWingItem(const std::vector<BagItem>& bag, int grade, int career) {
    // Keyed by the id of the bag entry, so several entries of the same wing item stay apart and
    // come out in the order of their ids.
    std::map<int64_t, BagItem> found;
    for (const BagItem& item : bag) {
        const Value& row = getWingDataByItem(item.bid);
        // A negative career admits wings of all careers. An item without a wing row is passed
        // over, even if it counts as a wing item.
        if (ItemConfig::isWingItem(item.bid) && row && row["grade"].toInt() == grade && (career < 0 || row["career"].toInt() == career))
            found[item.id] = item;
    }
    return found;
}
