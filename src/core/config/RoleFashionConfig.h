// The fashions: what activates them, what they give each time, and how they look.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "engine/base/Value.h"

struct FashionRow {
    FashionRow() = default;
    explicit FashionRow(const Value& row);
    int id = 0, actItem = 0;  // actItem: the item that activates it
    int type = 0;  // 121 weapon, 132 cloth, 142 off-hand, 151 chat bubble, 161 head frame
    int career = 0;  // 0: any
    std::string name;
    int index = 0;  // order within its type
    bool show = false;  // listed only once it is activated or could be
    int maxNum = 0;  // of activations
    int resId = 0, panelId = 0;  // panelId: the large model
    int64_t exp = 0;  // for the fashion level, when its item is taken apart
    // By attribute code.
    struct Grade {
        std::map<int, int64_t> attr;
        int64_t power = 0;
    };
    const Grade& grade(int activations) const;  // empty for none
    std::vector<Grade> attr;
};

class RoleFashionConfig {
public:
    static const FashionRow* getFashion(int fashionId);  // nothing for an unknown id
    static const FashionRow* getFashionByItem(int itemBid);  // that it activates; nothing for other items
    static const std::vector<int>& getFashionByType(int type);
    static int getMaxActivateNum(int fashionId);
    static const Value& getFashionBag(int64_t level);  // `expMax` (0 at the top) and `power` of a fashion level
    // What all activated fashions give together, from `activeFashionLs` of the role.
    static std::map<int, int64_t> getFashionAttrByMap(const std::map<int, int>& active);
    // The pictures of a bubble or head frame: `sub_id` (0 itself, 1 to 4 at its corners), `path`, `x_axis`, `y_axis`, `fontColor`.
    static const Value& getOtherFashionImgs(int resId);
};
