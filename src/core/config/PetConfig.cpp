#include "core/config/PetConfig.h"

#include "core/system/GetConfig.h"

const std::string& PetConfig::getPetNameByNumber(int64_t number) { return GetConfig("petData")["baseData"][number]["name"].text(); }

const Value& PetConfig::getPetByItem(int itemBid) {
    static const Value none;
    for (const auto& [bid, pet] : GetConfig("petData")["baseData"].entries())
        if (pet["unlockCondition"].at(1).toInt() == itemBid) return pet;
    return none;
}
