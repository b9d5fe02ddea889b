// The interface texts, by section and number (from 1).
#pragma once

#include <string>
#include <string_view>

class Language {
public:
    // A missing text gives its own name ("chat 14"), so that it is seen and found.
    static const std::string& get(std::string_view section, int number);
};
