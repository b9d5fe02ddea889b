// Ornaments of the practice server, as other features see them.
#pragma once

#include <vector>

#include "bag.pb.h"
#include "practice/Practice.h"

namespace Ornaments {
// They go into their own bag, and by mail when it is full. Those that have no legendary attributes yet get some. `boxBid`: they
// came out of that box, and its result shows.
void gain(Practice::Player& player, const std::vector<msg::BagItem>& items, int boxBid = 0);
int room(Practice::Player& player);  // for how many
std::vector<msg::BagItem> held(Practice::Player& player);  // in that bag
void take(Practice::Player& player, int64_t id);
void openStages(Practice::Player& player);  // those of the palace's floors that the role may enter
int find(Practice::Player& player, int stage);  // a kind of that stage, more often a plain one
}  // namespace Ornaments
