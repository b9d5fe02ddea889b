// How items are come by, and how a gain shows.
#pragma once

#include "engine/base/Value.h"

class ItemSourceConfig {
public:
    static const Value& getItemGetways(int bid);  // `wayIds` in their order, `layerId`, `linkId`, `linkItem`
    static const Value& getWayById(int wayId);  // `name`, `icon`, `openLev`, `link`
};

class ItemMakeFlagConfig {
public:
    static const Value& getItemMakeFlagById(int flag);  // by the reason of a gain: `isFly` 1 flies into the bag, all else is a line
};
