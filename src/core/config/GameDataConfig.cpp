/*
 * Reads rows of the "gameData" table by section mark and then by code or atom, and turns attribute
 * values into display text. Look-ups by code index the section directly, while those by atom go
 * through an index kept per mark. Both pass through one helper that logs a missing section; the
 * currency and item type getters skip it.
 */
#include "core/config/GameDataConfig.h"

#include <cmath>
#include <map>

#include "core/config/TableIndex.h"
#include "core/system/GetConfig.h"
#include "core/system/Language.h"
#include "engine/base/Format.h"
#include "engine/base/Logger.h"

namespace {

const Value& section(std::string_view mark, const char* caller) {
    const Value& found = GetConfig("gameData")[mark];
    if (!found) Logger::debug(std::string(caller) + "标记错误", mark, "#");
    return found;
}

}  // namespace

const std::string& GameDataConfig::getGameDat(std::string_view mark, int code) {
    return section(mark, "getGameDat")[code]["elemDesc"].text();
}
const Value& GameDataConfig::getGameInfo(std::string_view mark, int code) { return section(mark, "getGameInfo")[code]; }

// The static `none` lets a failed look-up return a reference that outlives the call. The index
// stores pointers to the table's own rows, not copies, and if two rows share an atom, emplace
// keeps the first.
const Value& GameDataConfig::getGameInfoByAtom(std::string_view mark, std::string_view atom) {
    using Rows = std::map<std::string, const Value*, std::less<>>;
    static std::map<std::string, TableIndex<Rows>, std::less<>> indexes;
    static const Value none;
    const Value& rows = section(mark, "getGameInfoByAtom");
    if (!rows) return none;
    const Rows& byAtom = indexes[std::string(mark)].of(rows, [](const Value& table, Rows& made) {
        for (const auto& entry : table.entries()) made.emplace(entry.second["atom"].text(), &entry.second);
    });
    auto found = byAtom.find(atom);
    return found == byAtom.end() ? none : *found->second;
}

const Value& GameDataConfig::getGameDataByMark(std::string_view mark) { return GetConfig("gameData")[mark]; }
const Value& GameDataConfig::getAssetsByCode(int code) { return getGameDataByMark("role_assets")[code]; }

// Without the row check an unknown code would give the path "UIImages/.png".
std::string GameDataConfig::getAssetsIcon(int code) {
    const Value& row = getAssetsByCode(code);
    return row ? "UIImages/" + row["icon"].text() + ".png" : "";
}

int GameDataConfig::getItemTypeSort(int itemType) { return getGameDataByMark("item_type")[itemType]["sort"].toInt(100); }

std::string GameDataConfig::getAttackNameByCareer(int career) {
    static TableIndex<Value> names;
    return names
        .of(GetConfig("language/cn")["rolebag"],
            [](const Value&, Value& made) { made = Value::parseLiteral(Language::get("rolebag", 3)); })[career]
        .text();
}

// Types 1 and 2 hold tenths: 35 gives "3.5%" or "3.5", and type 1 drops the decimal for multiples
// of ten, so 30 gives "3%". Whole percents are cut, not rounded: 12.9 gives "12%".
std::string GameDataConfig::formatAttrNum(const Value& attrRow, double value) {
    switch (attrRow["showType"].toInt(-1)) {
        case 0:
            return attrRow["atom"].text().find("per") != std::string::npos ? fill("%d%%", std::llround(std::trunc(value)))
                                                                           : Value(value).toText();
        case 1: return std::fmod(value, 10) == 0 ? fill("%d%%", std::llround(value / 10)) : fill("%0.1f%%", value / 10);
        case 2: return fill("%0.1f", value / 10);
        case 3: return fill("%d%%", std::llround(std::trunc(value)));
        default: return "";
    }
}
