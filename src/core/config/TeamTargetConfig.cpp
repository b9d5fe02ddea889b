/*
 * Reads the team targets from the `team` table, groups them by type and works out which role
 * levels a target admits. Groups hold copies of the rows, while a single look-up returns a
 * reference into the table or to a shared empty value.
 */
#include "core/config/TeamTargetConfig.h"

#include <algorithm>

#include "core/system/GetConfig.h"

const std::vector<Value>& TeamTargetConfig::getTargets() { return GetConfig("team")["team"].items(); }

std::vector<TeamTargetGroup> TeamTargetConfig::getTargetData() {
    std::vector<TeamTargetGroup> groups;
    for (const Value& row : getTargets()) {
        const int typeId = row["typeId"].toInt();
        auto group = std::ranges::find(groups, typeId, &TeamTargetGroup::typeId);
        // A new type goes to the end, which keeps the order of the table. The insertion may move
        // the whole vector, so `group` has to take the iterator that it returns.
        if (group == groups.end()) group = groups.insert(group, {typeId, row["typeName"].text(), {}, {}});
        group->group.push_back(row);
    }
    for (TeamTargetGroup& group : groups)
        if (group.group.size() == 1) group.row = group.group[0], group.group.clear();
    return groups;
}

const Value& TeamTargetConfig::getDataByTypeIdAndArg2(int typeId, int arg2) {
    static const Value none;
    const auto& rows = getTargets();
    const auto row = std::ranges::find_if(
        rows, [&](const Value& one) { return one["typeId"].toInt() == typeId && one["arg2"].toInt() == arg2; });
    return row == rows.end() ? none : *row;
}

TeamLevels TeamTargetConfig::levels(const Value& row, int roleLev, TeamLevels otherwise) {
    enum Rule { Fixed = 1, AroundRole = 2 };
    const Value& rule = row["reLev"];
    // `reLev` holds the rule's number and then a pair, whose meaning depends on the rule.
    const int first = rule.at(1).at(0).toInt(), second = rule.at(1).at(1).toInt();
    switch (rule.at(0).toInt()) {
        case Fixed: return {first, second};
        // The pair is a distance below and above the role: level 45 with 5 and 10 admits 40 to 55.
        case AroundRole: return {roleLev - first, roleLev + second};
        default: return otherwise;
    }
}
