// Shows what can be won: an icon each, with count, stars and lock, that tells about itself when it is touched.
//
//     RewardIcons::in(getControl("List_JiangLi"), Reward::list(row["item"]), kUi);          // in a List or a Row of the layout
//     RewardIcons::in(*this, "Slot_JiangLi{}", Reward::list(d.items()), kUi);               // in Slot_JiangLi1, Slot_JiangLi2, ...
//
// Called again, the icons that stand show the other rewards. They are given back in that order, for windows that want more of
// them: a callback, an effect.
#pragma once

#include <string_view>
#include <vector>

#include "controls/ItemIcon.h"
#include "core/item/Reward.h"

class RewardIcons {
public:
    static std::vector<ItemIcon*> in(Node& row, const std::vector<Reward>& rewards, int fromUI);
    static std::vector<ItemIcon*> in(
        Node& below, std::string_view places, const std::vector<Reward>& rewards, int fromUI);  // places left over hide
    static ItemIcon& in(Node& place, const Reward& reward, int fromUI);
};
