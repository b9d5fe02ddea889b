/*
 * Finds the row of a pool type with the highest level not above the given one.
 */
#include "core/config/HpMpConfig.h"

#include "core/system/GetConfig.h"

const Value& HpMpConfig::getConfigByLevType(int lev, int type) {
    static const Value none;
    const Value* fitting = &none;
    // No early exit: with rows for levels 1, 10 and 20, level 15 ends on 10.
    for (const Value& row : GetConfig("hpMp").items())  // by rising levels
        if (row["type"].toInt() == type && row["lev"].toInt() <= lev) fitting = &row;
    return *fitting;
}
