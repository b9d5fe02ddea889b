/*
 * Turns the table of map links into a directed graph and finds the way with the fewest map changes
 * by breadth-first search.
 */
#include "core/scene/map/FindScenePath.h"

#include <algorithm>

FindScenePath::FindScenePath(const Value& mapLink) {
    // All maps get their entry first, so that links to maps in later rows pass the filter below.
    for (const Value& row : mapLink.items()) links_[row["bid"].toInt()];
    for (const Value& row : mapLink.items()) {
        int from = row["bid"].toInt();
        std::vector<int>& links = links_[from];
        // One entry for each element of the map; only portals name another map of the road network.
        for (const Value& entry : row["map"].items())
            if (int to = entry.toInt(); to != from && links_.contains(to) && std::find(links.begin(), links.end(), to) == links.end())
                links.push_back(to);
    }
}

const std::vector<int>& FindScenePath::linksOf(int mapId) const {
    static const std::vector<int> none;
    auto found = links_.find(mapId);
    return found != links_.end() ? found->second : none;
}

std::vector<int> FindScenePath::find(int from, int to) const {
    if (!links_.contains(from) || !links_.contains(to)) return from == to ? std::vector<int>{from} : std::vector<int>();
    std::unordered_map<int, int> cameFrom{{from, from}};
    std::vector<int> reached{from};
    // `reached` is the queue and grows while it is read, hence the index.
    for (size_t i = 0; i < reached.size() && !cameFrom.contains(to); ++i)
        for (int next : linksOf(reached[i]))
            if (cameFrom.emplace(next, reached[i]).second) reached.push_back(next);
    if (!cameFrom.contains(to)) return {};
    // Gathered backwards: with links 1 to 2 and 2 to 3, the way from 1 to 3 starts as 3, 2, 1.
    std::vector<int> way{to};
    while (way.back() != from) way.push_back(cameFrom[way.back()]);
    std::reverse(way.begin(), way.end());
    return way;
}
