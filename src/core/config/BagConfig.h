// Cells of the bag and of the storage: how many a role has from the start, and what more of them cost, line by line.
#pragma once

#include <string_view>

class BagConfig {
public:
    static constexpr int kLine = 5;                          // cells
    static int getExpandItem();                              // what unlocks cells ...
    static int getGoldPerItem();                             // ... and what stands in for each that is missing
    static int getStartVolume(std::string_view bagCode);
    static int getMaxVolume(std::string_view bagCode);
    // How many of those items the next cells cost beyond `volume`; 0 when there are no such cells.
    static int getExpandItemNum(std::string_view bagCode, int volume, int cells);
};
