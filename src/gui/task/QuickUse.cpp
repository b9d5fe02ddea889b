// Offers what a quest wants to be used or worn, or an item of which there are more to use: one tap, without the bag.
#include "controls/ItemIcon.h"
#include "core/config/GameConfig.h"
#include "core/config/ItemConfig.h"
#include "core/message/Message.h"
#include "core/pop/UIer.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/story/TaskLogic.h"

using namespace GameConfig;

namespace {
constexpr int kUi = 9;
}

class QuickUse final : public UIer {
public:
    // The item, how many are wanted, what is to be done with it (a TaskContentType, or ItemUseType::OverlayOnce), and the quest.
    explicit QuickUse(const Args& args)
        : UIer("RenWuXiTong.KuaiSuShiYong"),
          bid_(args.get<int>(0)),
          num_(args.get<int>(1, 1)),
          code_(args.get<int>(2)),
          taskBid_(args.get<int>(3)) {
        setLayerType(LT_DIALOG);
        setControlTouch("Button_ShiYong", &QuickUse::use);
        ItemIcon::in(getControl("Slot_Item"), bid_).setItemTipEx(kUi);
        setText("Text_Name", ItemConfig::infoOf(bid_).name);
        if (code_ == TaskContentType::EquipItem) getControl<Button>("Button_ShiYong").setTitle("穿  戴");
        on(EVENT_ROLE_BAG_CHANGE, &QuickUse::showNum);
        showNum();
        startUIEffect(0);
    }

private:
    void showNum() {
        const int64_t num = bag_.getBagItemNumByBid(bid_);
        setText("Text_Num", fmt::format("拥有：{}", num));
        getControl("Text_Num").setVisible(code_ != TaskContentType::VirtualItem);
        if (!num && code_ == ItemUseType::OverlayOnce) close();
    }

    void use() {
        const TaskRecord* task = TaskController::getInstance().getTaskDataByBid(taskBid_);
        const BagItem* item = bag_.getBagItemByBid(bid_);
        if (code_ != ItemUseType::OverlayOnce) close();
        if (code_ == TaskContentType::VirtualItem) {  // only the quest knows it
            if (task) TaskLogic::fire(*task);
        } else if (!item) Message::showMsg("背包中没有该物品");
        else if (code_ == TaskContentType::EquipItem) bag_.c10527(item->id);
        else bag_.c10510(BagCode::Bag, item->id, code_ == ItemUseType::OverlayOnce ? 1 : std::min<int64_t>(num_, item->quantity));
    }

    RoleBagController& bag_ = RoleBagController::getInstance();
    const int bid_, num_, code_, taskBid_;
};

WINDOW("task.QuickUse", QuickUse)
