#include "core/config/PetConfig.h"

#include "core/system/GetConfig.h"

const std::string& PetConfig::getPetNameByNumber(int64_t number) { return GetConfig("petData")["baseData"][number]["name"].text(); }
