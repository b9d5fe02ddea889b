// What the pages of the furnace have in common: the materials of a recipe, with how many the role has. They stand in
// the places Image_wupin1, Image_wupin2, ... of the layout; what goes beyond them is neither shown nor asked for.
#pragma once

#include <vector>

#include "core/config/ComposeConfig.h"
#include "core/pop/UIer.h"

namespace Furnace {

inline constexpr int kUi = 21, kForging = 305;  // for the tips of materials, and those of equipment

// The item for which the window was opened, as its page gets it; 0: none.
int wantedItem(const Args& args);
Node& emptied(Node& place);  // takes its icon away
void showTips(int bid);

class Costs {
public:
    struct Cost {
        int64_t haveNum, needNum;
        int itemBid;
    };

    explicit Costs(UIer& window);
    void show(const std::vector<ItemCost>& costs, bool marksBound = false);
    size_t slots() const { return places_.size(); }
    bool haveBind() const { return haveBind_; }
    const std::vector<Cost>& data() const { return data_; }
    // The shop's offer for what is missing of it, or what the item's tips know. False: it isn't missing, or, unless it is
    // `asked` for in any case, no shop sells it.
    static bool leadToMissing(const Cost& cost, bool asked);

private:
    std::vector<Node*> places_;
    std::vector<Cost> data_;
    bool haveBind_ = false;
};

}  // namespace Furnace
