// What skills, buffs, potentials and talents do in fights, by the names that docs/skills.md lists: {"damage": 3, "critical": 1}.
#pragma once

#include <map>
#include <string>
#include <string_view>

#include "engine/base/Value.h"

struct Effects {
    std::map<std::string, double, std::less<>> all;
    Effects() = default;
    explicit Effects(const Value& row) {
        for (const auto& [name, value] : row.entries()) all[name] = value.toDouble();
    }
    void add(const Effects& more, double times = 1) {
        for (const auto& [name, value] : more.all) all[name] += value * times;
    }
    double operator[](std::string_view name) const {
        const auto found = all.find(name);
        return found == all.end() ? 0 : found->second;
    }
};
