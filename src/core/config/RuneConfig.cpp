#include "core/config/RuneConfig.h"

#include "core/system/GetConfig.h"
#include "core/system/Language.h"
#include "engine/base/Format.h"

std::string RuneConfig::getRuneTowerName(int64_t floor) {
    const Value& row = GetConfig("rune")["tower"][floor];
    return row ? ::fill(Language::get("rune", 32), row["name"].text(), floor % 10) : std::to_string(floor);
}
