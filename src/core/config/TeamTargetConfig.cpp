#include "core/config/TeamTargetConfig.h"

#include <algorithm>

#include "core/system/GetConfig.h"

std::vector<TeamTargetGroup> TeamTargetConfig::getTargetData() {
    std::vector<TeamTargetGroup> groups;
    for (const Value& row : GetConfig("team")["team"].items()) {
        const int typeId = row["typeId"].toInt();
        auto group = std::ranges::find(groups, typeId, &TeamTargetGroup::typeId);
        if (group == groups.end()) group = groups.insert(group, {typeId, row["typeName"].text(), {}});
        group->group.push_back(row);
    }
    return groups;
}

const Value& TeamTargetConfig::getDataByTypeIdAndArg2(int typeId, int arg2) {
    static const Value none;
    const auto& rows = GetConfig("team")["team"].items();
    const auto row = std::ranges::find_if(rows, [&](const Value& one) { return one["typeId"].toInt() == typeId && one["arg2"].toInt() == arg2; });
    return row == rows.end() ? none : *row;
}

TeamLevels TeamTargetConfig::levels(const Value& row, int roleLev, TeamLevels otherwise) {
    enum Rule { Fixed = 1, AroundRole = 2 };
    const Value& rule = row["reLev"];
    const int first = rule.at(1).at(0).toInt(), second = rule.at(1).at(1).toInt();
    switch (rule.at(0).toInt()) {
        case Fixed: return {first, second};
        case AroundRole: return {roleLev - first, roleLev + second};
        default: return otherwise;
    }
}
