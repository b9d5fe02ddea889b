#include "core/config/BagConfig.h"

#include "core/config/GameConfig.h"
#include "core/system/GetConfig.h"

namespace {

// A row for each line that can be unlocked.
const Value& linesOf(std::string_view bagCode) {
    static const Value none;
    if (bagCode == GameConfig::BagCode::Bag) return GetConfig("bag")["bagExpand"];
    return bagCode == GameConfig::BagCode::Storage ? GetConfig("bag")["storeExpand"] : none;
}

}  // namespace

int BagConfig::getExpandItem() { return GetConfig("bag")["value"]["expand_item"].toInt(); }
int BagConfig::getGoldPerItem() { return GetConfig("bag")["value"]["gold_per_item"].toInt(); }
int BagConfig::getStartVolume(std::string_view bagCode) { return bagCode == GameConfig::BagCode::Bag ? 60 : bagCode == GameConfig::BagCode::Storage ? 30 : 0; }
int BagConfig::getMaxVolume(std::string_view bagCode) { return getStartVolume(bagCode) + kLine * static_cast<int>(linesOf(bagCode).size()); }

int BagConfig::getExpandItemNum(std::string_view bagCode, int volume, int cells) {
    const int start = getStartVolume(bagCode);
    if (cells <= 0 || volume < start || cells > getMaxVolume(bagCode) - volume) return 0;
    int sum = 0;
    for (int cell = volume - start; cell < volume - start + cells; ++cell) sum += linesOf(bagCode).at(static_cast<size_t>(cell / kLine))["itemNum"].toInt();
    return sum;
}
