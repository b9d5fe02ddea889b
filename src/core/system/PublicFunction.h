// Numbers and texts in the forms that windows show.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/base/Geometry.h"

// Large numbers in 万 and 亿. Cut off, never rounded up: nobody reads more than there is.
std::string getShortNum(int64_t number, bool narrow = false);  // from 100 000 on: "12.3万"; narrow: from 10 000 on
std::string getShortNum2(int64_t number);  // from 10 000 on, finer: "12.34万"
std::string getEngNum(int64_t number);  // "12.3K", "4.5M"
std::string getConstNum(int64_t number);  // a price, exact: "50万", "123456"

std::string numToChar(int64_t number);  // "十二", "一百零五"
std::string strVertical(std::string_view text);  // one character a line
std::string colorToString(Color color);  // "#86DAF8", for markup
