// Ways on foot from map to map, by the table mapLink.
#pragma once

#include <unordered_map>
#include <vector>

#include "engine/base/Value.h"

class FindScenePath {
public:
    explicit FindScenePath(const Value& mapLink);
    const std::vector<int>& linksOf(int mapId) const;  // empty for a map off the roads
    // The maps to pass, both ends included; empty when there is no way.
    std::vector<int> find(int from, int to) const;

private:
    std::unordered_map<int, std::vector<int>> links_;
};
