// A window in which the player takes one of several things. It selects the first, and tells about the selected one on a touch.
#pragma once

#include "controls/ItemIcon.h"
#include "core/item/Reward.h"
#include "core/pop/UIer.h"

class RewardChoice : public UIer {
protected:
    RewardChoice(int uiId, std::string_view title, std::vector<Reward> choices);
    virtual void take(const Reward& chosen) = 0;

private:
    void choose(ItemIcon& icon, const Reward& reward);

    const int uiId_;
    const std::vector<Reward> choices_;
    ItemIcon* icon_ = nullptr;  // of what is chosen
    const Reward* chosen_ = nullptr;
};
