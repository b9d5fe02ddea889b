// The items of the game, by item id (`bid`).
#pragma once

#include <string>

#include "engine/base/Value.h"

struct ItemInfoVo {
    ItemInfoVo() = default;
    explicit ItemInfoVo(const Value& row);
    int bid = 0, type = 0, quality = 0;                      // quality: 0 white to 5 pink
    std::string name, itemRes, descTop;
    struct Condition { int career = 0, careerSub = 0, lv = 0; } condition;   // career 0: any
    Value effect;                                            // what using it does, by name: `fashion`, `god_weapon`, ...
};

class ItemConfig {
public:
    static const ItemInfoVo* getItemByBid(int bid);          // nothing for an id without a row
    // False for an id without a row.
    static bool isFashion(int bid) { return isOfType(bid, 450); }
    static bool isEffectItem(int bid) { return isOfType(bid, 650); }
    static bool isTransFormItem(int bid) { return isOfType(bid, 651); }
    static bool isTitleItem(int bid) { return isOfType(bid, 652); }          // its id is also the title's

private:
    static bool isOfType(int bid, int type);
};
