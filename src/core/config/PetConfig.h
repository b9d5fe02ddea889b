// The pets.
#pragma once

#include <string>

#include "engine/base/Value.h"

class PetConfig {
public:
    static const Value& getPetByItem(int itemBid);           // that the item brings; nothing for any other item
    static const std::string& getPetNameByNumber(int64_t number);            // the id by which rankings name a pet
};
