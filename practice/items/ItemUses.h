// What happens when a role uses an item. Where that is the matter of a feature, its own file says so:
//
//     [[maybe_unused]] const bool isUsed = ItemUses::add([](const ItemInfoVo& info) { return ItemConfig::isPetEgg(info.bid); }, hatch);
#pragma once

#include <string>

#include "bag.pb.h"
#include "core/config/ItemConfig.h"
#include "practice/Practice.h"

namespace ItemUses {
using Fits = bool (*)(const ItemInfoVo& info);
using Use = std::string (*)(Practice::Player& player, const msg::BagItem& item, int64_t count);  // "", then the bag takes them; or why not
bool add(Fits fits, Use use);
}  // namespace ItemUses
