// Where the red dots of the main screen sit, and the hint bubbles that float beside them.
#pragma once

#include <string_view>

#include "engine/base/Value.h"

class RedTipsConfig {
public:
    static const Value& getMainUIInfoById(int redId);  // nothing for an id without a button
    static const Value& getInfoByBtnName(std::string_view button);  // the first row that names the button
};
