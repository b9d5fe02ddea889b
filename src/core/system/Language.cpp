#include "core/system/Language.h"

#include <map>

#include "core/system/GetConfig.h"

const std::string& Language::get(std::string_view section, int number) {
    const Value& text = GetConfig("language/cn")[section][number];
    if (text.isText()) return text.text();
    static std::map<std::string, std::string> missing;  // their names live as long as the references to them
    std::string name = std::string(section) + " " + std::to_string(number);
    return missing.try_emplace(name, name).first->second;
}
