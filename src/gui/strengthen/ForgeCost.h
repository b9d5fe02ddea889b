// A material in its place on a page that forges: its icon with "3/5". Without one the place shows its lock, "ImageSuo".
//
//     ForgeCost::show(getControl("ImageXiaoHao1"), Reward::of(costs.at(0)));
//     if (!ItemPrice::isHeld(cost)) return ForgeCost::tell(cost);
#pragma once

#include "core/item/Reward.h"

class Node;

namespace ForgeCost {

void show(Node& place, const Reward& cost = {});
void tell(const Reward& cost);                               // about what is missing: where to get it

}  // namespace ForgeCost
