/*
 * Merges and looks up the appearance entries of figures by linear search, and compares server
 * names.
 */
#include "core/scene/SceneVo.h"

#include <algorithm>

void mergeAppearances(Appearances& into, const Appearances& changes) {
    for (const Appearance& change : changes) {
        const auto known = std::find_if(into.begin(), into.end(), [&](const Appearance& a) { return a.key == change.key; });
        // A key that comes twice in `changes` also ends here: its later value wins.
        if (known != into.end()) known->val = change.val;
        else into.push_back(change);
    }
}

int64_t appearanceOf(const Appearances& list, int key) {
    for (const Appearance& a : list)
        if (a.key == key) return a.val;
    return 0;
}

bool sameServer(const std::string& a, const std::string& b) {
    // So "" matches "0", but neither matches "12".
    const auto isHome = [](const std::string& server) { return server.empty() || server == "0"; };
    return a == b || (isHome(a) && isHome(b));
}
