// God animals of the practice server, as other features see them.
#pragma once

#include <vector>

#include "bag.pb.h"
#include "practice/Practice.h"

namespace GodAnimals {
// Their equipment and materials go into their own bag. `boxBid`: they came out of that box, and its result shows.
void gain(Practice::Player& player, const std::vector<msg::BagItem>& items, int boxBid = 0);
}  // namespace GodAnimals
