// Boxes that cost gold to open: what may be in them, how many to open, and the price.
#include "controls/CountPicker.h"
#include "controls/Price.h"
#include "controls/RewardIcons.h"
#include "core/config/GameConfig.h"
#include "core/config/ItemConfig.h"
#include "core/message/Message.h"
#include "core/pop/UIer.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/role/RoleController.h"

namespace {

constexpr int kUi = 474;

}  // namespace

class ItemGoldCost final : public UIer {
public:
    explicit ItemGoldCost(const Args& args) : UIer("BeiBaoXiTong.YuanBaoKaiXiang"), box_(args.get<BagItem>()) {
        setControlTouch("Button_KaiQi", &ItemGoldCost::open);
        if (const ItemInfoVo* info = ItemConfig::getItemByBid(box_.bid)) {
            // The price of one box. It stays 0 if the item table lacks the box.
            price_ = info->effect["cost_gold"].toInt64();
            setText("Text_Name", info->name);
        }
        ItemIcon::in(getControl("Slot_BaoXiang"), box_).setItemTipEx(kUi);
        RewardIcons::in(getControl("ListView_Item"), Reward::list(ItemConfig::getGiftByBid(box_.bid)), kUi);
        // A kind without the Batch use is opened one at a time; otherwise a stack of 8 allows 1 to
        // 8.
        count_.setRange(1, ItemConfig::hasUseType(box_.bid, ItemConfig::UseType::Batch) ? static_cast<int>(box_.quantity) : 1);
        showCost();
    }

private:
    // Worked out anew from the picker: at 20 gold a box, 3 boxes cost 60.
    int64_t cost() const { return price_ * count_.value(); }
    void showCost() { showPrice(getControl("Price"), "gold", cost()); }

    void open() {
        // Checked at the tap, as the gold may have changed since the window opened. Gold equal to
        // the cost is enough.
        if (RoleController::getInstance().roleAssetsVo.gold < cost()) return Message::showMsg("元宝不足");
        RoleBagController::getInstance().c10510(GameConfig::BagCode::Bag, box_.id, count_.value());
        close();
    }

    const BagItem box_;
    int64_t price_ = 0;
    // Each change of the count shows the new price through this callback.
    CountPicker count_{getControl("Picker"), [this] { showCost(); }};
};

WINDOW("common.ItemGoldCost", ItemGoldCost)
