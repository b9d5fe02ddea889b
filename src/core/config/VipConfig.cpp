/*
 * Looks up VIP levels and cards, and joins a level's benefits into one text.
 */
#include "core/config/VipConfig.h"

#include "core/system/GetConfig.h"

const Value& VipConfig::getVip(int lev) { return GetConfig("vip")["data"][lev]; }

std::string VipConfig::getBenefits(int lev) {
    std::string text;
    for (const char* part : {"lawDesc", "lawDesc2"})
        for (const Value& line : getVip(lev)[part].items()) text += (text.empty() ? "" : "<br/>") + std::string(line.text());
    return text;
}

const Value& VipConfig::getCards() { return GetConfig("vip")["cards"]; }
