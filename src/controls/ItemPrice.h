// A price in items: the item's icon with "3/5", how many the role has and how many it takes. It follows the bag.
//
//     ItemPrice::in(getControl("Image_LingPai"), Reward::of(row["enterCost"]), kUi);       // no item: the place shows its "ImageSuo", if it has one
#pragma once

#include "core/item/Price.h"
#include "core/system/Listening.h"
#include "engine/node/Node.h"

class ItemPrice final : public Listening<Node> {
public:
    ItemPrice(const Reward& price, int fromUI, bool isBound = false);  // isBound: marks it so
    static void in(Node& place, const Reward& price, int fromUI, bool isBound = false);  // called again, for another price or none
};
