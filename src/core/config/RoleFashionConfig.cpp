/*
 * Turns rows of the `fashion` table into typed records and answers questions about them by id,
 * item or type. Look-ups by item go through the item's `fashion` effect to the id, and the sum
 * over a role's fashions picks one grade from each record.
 */
#include "core/config/RoleFashionConfig.h"

#include "core/config/ItemConfig.h"
#include "core/config/TableIndex.h"
#include "core/config/TableRows.h"
#include "core/system/GetConfig.h"

FashionRow::FashionRow(const Value& row)
    : id(row["id"].toInt()),
      actItem(row["actItem"].toInt()),
      type(row["type"].toInt()),
      career(row["career"].toInt()),
      name(row["name"].text()),
      index(row["index"].toInt()),
      show(row["show"].toBool()),
      maxNum(row["maxNum"].toInt()),
      resId(row["resId"].toInt()),
      panelId(row["panelId"].toInt()),
      exp(row["exp"].toInt64()) {
    // Each stage is a pair: first the list of code and value pairs, then the power. A code listed
    // twice in one stage adds up.
    for (const Value& stage : row["attr"].items()) {
        Grade& made = attr.emplace_back();
        made.power = stage.at(1).toInt64();
        for (const Value& pair : stage.at(0).items()) made.attr[pair.at(0).toInt()] += pair.at(1).toInt64();
    }
}

// Grades are counted from 1: with three of them, 3 reads the last entry, while 0 or 4 gives the
// empty grade.
const FashionRow::Grade& FashionRow::grade(int activations) const {
    static const Grade none;
    return activations > 0 && static_cast<size_t>(activations) <= attr.size() ? attr[activations - 1] : none;
}

const FashionRow* RoleFashionConfig::getFashion(int fashionId) {
    static TableRows<FashionRow> rows;
    return rows.find(GetConfig("fashion")["data"], fashionId);
}

const FashionRow* RoleFashionConfig::getFashionByItem(int itemBid) {
    const ItemInfoVo* item = ItemConfig::getItemByBid(itemBid);
    return item ? getFashion(item->effect["fashion"].toInt()) : nullptr;
}

// Ids stay in table order within a type, not in the order of `index`; a caller that shows them
// must sort them itself.
const std::vector<int>& RoleFashionConfig::getFashionByType(int type) {
    static TableIndex<std::map<int, std::vector<int>>> index;
    static const std::vector<int> none;
    const auto& byType = index.of(GetConfig("fashion")["data"], [](const Value& table, auto& made) {
        for (const auto& [id, row] : table.entries()) made[row["type"].toInt()].push_back(row["id"].toInt());
    });
    const auto found = byType.find(type);
    return found == byType.end() ? none : found->second;
}

int RoleFashionConfig::getMaxActivateNum(int fashionId) {
    const FashionRow* row = getFashion(fashionId);
    return row ? row->maxNum : 0;
}

const Value& RoleFashionConfig::getFashionBag(int64_t level) { return GetConfig("fashion")["bag"][level]; }

// Only the grade reached counts, without adding the lower ones, so a grade's row has to hold its
// full value. Codes shared by several fashions are added together, and unknown ids are skipped.
std::map<int, int64_t> RoleFashionConfig::getFashionAttrByMap(const std::map<int, int>& active) {
    std::map<int, int64_t> sum;
    for (const auto& [id, activations] : active)
        if (const FashionRow* row = getFashion(id))
            for (const auto& [code, value] : row->grade(activations).attr) sum[code] += value;
    return sum;
}

const Value& RoleFashionConfig::getOtherFashionImgs(int resId) { return GetConfig("fashion")["imgs"][resId]; }
