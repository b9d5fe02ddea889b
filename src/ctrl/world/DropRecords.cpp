/*
 * Keeps a short sorted list of finds; a full one first loses its last entry, so common finds go
 * before rarities.
 */
#include "ctrl/world/DropRecords.h"

#include <algorithm>

#include "core/system/GetConfig.h"

void DropRecords::add(const DropRecord& drop) {
    if (list_.size() >= kMost) list_.pop_back();
    list_.insert(list_.begin(), drop);
    std::ranges::stable_sort(list_, std::ranges::greater(),
        [&rare = GetConfig("misc")["rare_item"]](const DropRecord& one) { return std::pair(rare[one.itemBid].toBool(), one.time); });
}
