// What came out of a box, or fell to the role in another way: a window shows it piece by piece, and offers the next box.
//
//     BoxResults{.boxBid = d.item_bid(), .items = {BagItem::of(d.item())}}.show();
//
// The window of an open box takes whatever comes; without one, another opens.
#pragma once

#include <cstdint>
#include <vector>

#include "core/config/Hooks.h"
#include "core/item/BagItem.h"

struct BoxResults {
    int boxBid = 0;  // 0: it came out of none
    std::vector<BagItem> items = {};
    std::vector<int> runes = {};  // their ids
    int64_t runeStone = 0;  // rune fusion stones that came with them
    std::vector<int> spirits = {};  // the ids of spirit stones

    void show() const;
    static inline Hook<bool(const BoxResults&)> taken{false};  // by ItemOpenBox
};
