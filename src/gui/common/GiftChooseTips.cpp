// A gift of which the player takes one thing.
#include "controls/RewardIcons.h"
#include "core/config/ItemConfig.h"
#include "core/message/Message.h"
#include "core/pop/UIer.h"
#include "ctrl/ItemController.h"
#include "item.pb.h"

namespace {

constexpr int kUi = 361;

}  // namespace

class GiftChooseTips final : public UIer {
public:
    explicit GiftChooseTips(const Args& args)
        : UIer("BeiBaoXiTong.RenXuanLiBao"), giftBid_((args.find<BagItem>() ? args.get<BagItem>() : args.get<BagItem>(1)).bid),
          choices_(Reward::list(ItemConfig::getGiftByBid(giftBid_))) {
        if (const ItemInfoVo* gift = ItemConfig::getItemByBid(giftBid_)) setText("Text_Title", gift->name);
        setControlTouch("ButtonClose", &GiftChooseTips::close);
        setControlTouch("Button_XuanZe", &GiftChooseTips::take);
        on([this](const msg::s10555& d) {
            Message::showMsg(d.msg());
            if (d.code() == 1) close();
        });
        showChoices();
    }

private:
    void showChoices() {
        const auto cell = takeRow("Image_JiangLi");
        auto& list = getControl<ListView>("ListView_Item");
        const auto count = static_cast<float>(choices_.size());
        list.setWidth(std::clamp(count * (cell->size().width + list.margin()) - list.margin(), 0.f, list.size().width));
        list.fill(*cell, choices_, [this](Node& place, const Reward& reward) {
            ItemIcon& icon = RewardIcons::in(getControl(place, "Slot_Item"), reward, kUi);
            icon.disableItemTips();
            icon.setCallBack([this, &icon, &reward] { choose(icon, reward); });
            if (const ItemInfoVo* info = ItemConfig::getItemByBid(reward.bid)) setText(place, "Text_Name", info->name);
            if (!icon_) choose(icon, reward);
        });
    }

    // A touch on what is chosen tells about it.
    void choose(ItemIcon& icon, const Reward& reward) {
        const ItemTipsEx extras{.itemNum = reward.num, .equipStar = reward.star, .chuanQiIds = reward.legends()};
        if (icon_ == &icon) return ItemTips{.bid = reward.bid, .uiId = kUi, .exData = extras}.show();
        if (icon_) icon_->setHL(false);
        icon.setHL(true);
        icon_ = &icon;
        seq_ = reward.seq;
    }

    void take() {
        if (icon_) ItemController::getInstance().c10555(giftBid_, seq_);
    }

    const int giftBid_;
    const std::vector<Reward> choices_;
    ItemIcon* icon_ = nullptr;                               // of what is chosen
    int seq_ = 0;
};

WINDOW("common.GiftChooseTips", GiftChooseTips)
