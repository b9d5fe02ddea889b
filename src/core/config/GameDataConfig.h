// The numeric codes of the game: attributes ("role_attr"), currencies ("role_assets"), item types ("item_type").
#pragma once

#include <string>
#include <string_view>

#include "engine/base/Value.h"

class GameDataConfig {
public:
    // An unknown code gives nothing or an empty text; an unknown section also writes a line to the log.
    static const std::string& getGameDat(std::string_view mark, int code);  // display name
    static const Value& getGameInfo(std::string_view mark, int code);
    static const Value& getGameInfoByAtom(std::string_view mark, std::string_view atom);
    static const Value& getGameDataByMark(std::string_view mark);  // the whole section

    static const Value& getAssetsByCode(int code);
    static std::string getAssetsIcon(int code);
    static int getItemTypeSort(int itemType);  // 100 for a type without a row
    static std::string getAttackNameByCareer(int career);
    // The value as the row's `showType` wants it: "3.5%", "1.5", "5000". Empty for a row without one.
    static std::string formatAttrNum(const Value& attrRow, double value);
};
