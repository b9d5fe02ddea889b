// The pets.
#pragma once

#include <string>

class PetConfig {
public:
    static const std::string& getPetNameByNumber(int64_t number);            // the id by which rankings name a pet
};
