/*
 * Prices the unlocking of bag and storage cells, which goes up line by line.
 */
#include "core/config/BagConfig.h"

#include "core/config/GameConfig.h"
#include "core/system/GetConfig.h"

namespace {

// A row for each line that can be unlocked: the last ones.
const Value& linesOf(std::string_view bagCode) {
    static const Value none;
    if (bagCode == GameConfig::BagCode::Bag) return GetConfig("bag")["bagExpand"];
    return bagCode == GameConfig::BagCode::Storage ? GetConfig("bag")["storeExpand"] : none;
}

}  // namespace

int BagConfig::getExpandItem() { return GetConfig("bag")["value"]["expand_item"].toInt(); }
int BagConfig::getGoldPerItem() { return GetConfig("bag")["value"]["gold_per_item"].toInt(); }

int BagConfig::getExpandItemNum(std::string_view bagCode, int volume, int cells) {
    const auto& lines = linesOf(bagCode).items();
    const int first = kCells - kLine * static_cast<int>(lines.size());
    // Without lines `first` is 120, so every request gives 0.
    if (cells <= 0 || volume < first || cells > kCells - volume) return 0;
    int sum = 0;
    // `itemNum` is the price of one cell. With 12 lines `first` is 60: going from 60 to 70 adds
    // the first line's price five times, then the second's five times.
    for (int cell = volume - first; cell < volume - first + cells; ++cell)
        sum += lines[static_cast<size_t>(cell / kLine)]["itemNum"].toInt();
    return sum;
}
