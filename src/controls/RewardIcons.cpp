/*
 * Pairs rewards with places in order and makes an icon in each. Both list forms rely on the single
 * one, which sets the marks and the tips, and they return the icons in the order of the rewards.
 */
#include "controls/RewardIcons.h"

#include "core/config/GameConfig.h"
#include "engine/ui/ListView.h"

ItemIcon& RewardIcons::in(Node& place, const Reward& reward, int fromUI) {
    ItemIcon& icon = ItemIcon::in(place, reward.bid, {.Num = reward.num, .EquipStar = reward.star, .Bind = reward.bind});
    icon.setItemTipEx(fromUI, {}, {}, {.chuanQiIds = reward.legends()});
    return icon;
}

std::vector<ItemIcon*> RewardIcons::in(Node& row, const std::vector<Reward>& rewards, int fromUI) {
    std::vector<ItemIcon*> icons;
    const auto show = [&](Node& place, const Reward& reward) { icons.push_back(&in(place, reward, fromUI)); };
    const Node place({GameConfig::ItemWidth, GameConfig::ItemHeight});
    if (auto* list = dynamic_cast<ListView*>(&row)) list->fill(place, rewards, show);
    else {
        while (row.children().size() > rewards.size()) row.children().back()->removeFromParent();
        while (row.children().size() < rewards.size()) row.add(place.clone());
        for (size_t i = 0; i < rewards.size(); ++i) show(*row.children()[i], rewards[i]);
    }
    return icons;
}

std::vector<ItemIcon*> RewardIcons::in(Node& below, std::string_view places, const std::vector<Reward>& rewards, int fromUI) {
    std::vector<ItemIcon*> icons;
    // The pattern gets numbers from 1 and the loop ends at the first name not found. Rewards
    // beyond the last place get no icon, so fewer may come back.
    for (size_t i = 0; Node* place = below.find(fmt::format(fmt::runtime(places), i + 1)); ++i) {
        place->setVisible(i < rewards.size());
        if (i < rewards.size()) icons.push_back(&in(*place, rewards[i], fromUI));
    }
    return icons;
}
