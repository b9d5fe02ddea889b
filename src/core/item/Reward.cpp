/*
 * Reads a reward from a number, a list or a named row into one form, and tells whether it suits
 * the role's career.
 */
#include "core/item/Reward.h"

#include "ctrl/role/RoleController.h"

namespace {

constexpr const char* kNames[][2] = {{"itemBid", "itemNum"}, {"openBid", "openNum"}, {"bid", "num"}};

}  // namespace

Reward Reward::of(const Value& row) {
    // The count stays 0 here, as the number names just the item.
    if (row.isNumber()) return {.bid = row.toInt()};
    Reward reward;
    if (row.isList() && row.size() == 2) reward = {.bid = row.at(0).toInt(), .num = row.at(1).toInt64()};
    else if (row.isList())
        reward = {.bid = row.at(0).toInt(), .bind = row.at(1).toInt(), .num = row.at(2).toInt64(), .career = row.at(3).toInt()};
    else {
        reward = {.bind = row[row.has("isBind") ? "isBind" : "bind"].toInt(), .career = row["career"].toInt(), .seq = row["seq"].toInt()};
        // The loop does not stop at a match, so with several pairs in a row the last one in kNames
        // counts.
        for (const auto& [bid, num] : kNames)
            if (row.has(bid)) reward.bid = row[bid].toInt(), reward.num = row[num].toInt64();
        if (row.has("openBid") && reward.career == -1) reward.career = 0;  // gifts write "every career" like that
    }
    const Value& extras = row.isList() ? row.at(4) : row["opt"];
    // Finds the value beside a key: "star" in [["star", 3]] gives 3. A missing key gives an empty
    // Value, and the star stays 0.
    const auto extra = [&extras](std::string_view key) {
        for (const Value& pair : extras.items())
            if (pair.at(0).text() == key) return pair.at(1);
        return Value();
    };
    reward.star = extra("star").toInt();
    for (const Value& id : extra("chuanqi_ids").items()) reward.chuanqi_ids.push_back(id.toInt());
    return reward;
}

bool Reward::isForRole() const { return career == 0 || career == RoleController::getInstance().roleBaseVo.career; }
