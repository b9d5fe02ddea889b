// The fairy that accompanies a role: an item of the bag brings it.
#pragma once

#include "bag.pb.h"
#include "practice/Practice.h"

namespace Fairies {
std::string wear(Practice::Player& player, const msg::BagItem& item, int64_t count);     // "" or why not; the caller takes the items
}
