#include "core/config/RuneConfig.h"

#include "core/system/GetConfig.h"
#include "core/system/Language.h"
#include "engine/base/Format.h"

const Value& RuneConfig::getTowerData(int floor) { return GetConfig("rune")["tower"][floor]; }
bool RuneConfig::getBtnConNoShow(int floor) { return static_cast<bool>(GetConfig("rune")["rune_tower_hide"][floor]); }
const Value& RuneConfig::getRuneInfoById(int id) { return GetConfig("rune")["rune"][id]; }

std::string RuneConfig::getRuneTowerName(int64_t floor) {
    const Value& row = GetConfig("rune")["tower"][floor];
    return row ? ::fill(Language::get("rune", 32), row["name"].text(), floor % 10) : std::to_string(floor);
}
