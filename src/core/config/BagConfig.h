// Cells of the bag and of the storage, and what more of them cost, line by line.
#pragma once

#include <string_view>

class BagConfig {
public:
    static constexpr int kCells = 120, kLine = 5;  // when all are unlocked; in a line
    static int getExpandItem();  // what unlocks cells ...
    static int getGoldPerItem();  // ... and what stands in for each that is missing
    // How many of those items the next cells cost beyond `volume`; 0 when there are no such cells.
    static int getExpandItemNum(std::string_view bagCode, int volume, int cells);
};
