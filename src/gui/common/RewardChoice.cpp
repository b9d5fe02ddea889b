/*
 * Lists the rewards and keeps one of them selected until the button hands it to the derived
 * window's take. Selection is shared between two pointers that change together: the icon that is
 * lit and the reward behind it.
 */
#include "gui/common/RewardChoice.h"

#include "controls/RewardIcons.h"
#include "core/config/ItemConfig.h"

RewardChoice::RewardChoice(int uiId, std::string_view title, std::vector<Reward> choices)
    : UIer("BeiBaoXiTong.RenXuanLiBao"), uiId_(uiId), choices_(std::move(choices)) {
    if (!title.empty()) setText("Text_Title", title);
    setControlTouch("Button_XuanZe", [this] {
        // Nothing is chosen when the list of choices is empty, and the button then does nothing.
        if (chosen_) take(*chosen_);
    });
    const auto cell = takeRow("Image_JiangLi");
    auto& list = getControl<ListView>("ListView_Item");
    const auto count = static_cast<float>(choices_.size());
    // Few cells narrow the list to fit them: 3 cells of 100 with a margin of 10 need 3 * 110 - 10
    // = 320. The layout's own width stays the upper limit.
    list.setWidth(std::clamp(count * (cell->size().width + list.margin()) - list.margin(), 0.f, list.size().width));
    list.fill(*cell, choices_, [this](Node& place, const Reward& reward) {
        ItemIcon& icon = RewardIcons::in(getControl(place, "Slot_Item"), reward, uiId_);
        icon.disableItemTips();
        icon.setIsBind(0);  // they show without a lock
        // The reference points into choices_, which is const and so keeps its elements in place as
        // long as the window lives.
        icon.setCallBack([this, &icon, &reward] { choose(icon, reward); });
        if (const ItemInfoVo* info = ItemConfig::getItemByBid(reward.bid)) setText(place, "Text_Name", info->name);
        if (!icon_) choose(icon, reward);
    });
}

void RewardChoice::choose(ItemIcon& icon, const Reward& reward) {
    const ItemTipsEx extras{.itemNum = reward.num, .equipStar = reward.star, .chuanQiIds = reward.legends()};
    // A touch on the icon already selected opens its tips instead of selecting again.
    if (icon_ == &icon) return ItemTips{.bid = reward.bid, .uiId = uiId_, .exData = extras}.show();
    if (icon_) icon_->setHL(false);
    icon.setHL(true);
    icon_ = &icon;
    chosen_ = &reward;
}
