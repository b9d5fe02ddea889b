// Unlocks cells of the bag or the storage, up to the one that was touched: loadUILayer(464, 57, "bag"). That takes items, and
// gold for those that are missing. The items themselves open it for the next cell of the bag.
#include "bag.pb.h"
#include "controls/CountPicker.h"
#include "controls/ItemIcon.h"
#include "controls/Price.h"
#include "core/config/BagConfig.h"
#include "core/config/GameConfig.h"
#include "core/config/ItemConfig.h"
#include "core/message/Message.h"
#include "core/pop/AskOnce.h"
#include "core/pop/UIer.h"
#include "core/system/EventManager.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/role/RoleController.h"

class BagExpand final : public UIer {
public:
    // The window is built before the check, because its volume_ is read for the bag named in the
    // arguments. If no cell is left to open, the window is dropped again and the caller gets null
    // after the message.
    static std::unique_ptr<UIer> make(const Args& args) {
        auto window = std::make_unique<BagExpand>(args);
        if (window->volume_ < BagConfig::kCells) return window;
        return Message::showMsg("格子已全部开启"), nullptr;
    }

    explicit BagExpand(const Args& args) : UIer("BeiBaoXiTong.KaiQiGeZi"), code_(args.get<std::string>(1, GameConfig::BagCode::Bag)) {
        setLayerType(LT_DIALOG);
        setControlTouch("ButtonYes", &BagExpand::confirm);
        on(EVENT_ROLE_BAG_CHANGE, &BagExpand::showPrices);
        on(EVENT_ROLE_ASSETS_CHANGE, &BagExpand::showPrices);
        on(EVENT_BAG_NETWORK_UPDATE, &BagExpand::follow);
        on([this](const msg::s10517&) { ask_.answered(); });
        count_.setRange(1, BagConfig::kCells - volume_);
        // The first argument is the cell that was touched, counted from the start of the bag: with
        // 40 cells open, a touch on cell 45 asks for 5.
        count_.setValue(args.get<int>() - volume_);
        showPrices();
    }

private:
    int volume() const { return RoleBagController::getInstance().getBagVolume(code_); }
    int needed() const { return BagConfig::getExpandItemNum(code_, volume_, count_.value()); }
    int64_t held() const { return RoleBagController::getInstance().getBagItemNumByBid(item_); }
    // Only the missing items cost gold. With 8 needed, 5 held and 10 gold per item that is 30;
    // with 8 or more held it is 0.
    int64_t gold() const { return std::max<int64_t>(needed() - held(), 0) * BagConfig::getGoldPerItem(); }

    void showPrices() {
        const ItemInfoVo* item = ItemConfig::getItemByBid(item_);
        ItemIcon::in(getControl("Slot_XiaoHao"), item_, {.Limit = {{held(), needed()}}}).setItemTipEx(464);
        setText("Text_XiaoHao", "消耗：" + (item ? item->name : ""));
        getControl("Row_YuanBao").setVisible(gold() > 0);
        showPrice(getControl("Price"), "gold", gold());
    }

    // gold() is 0 when enough items are held, so a role without gold gets past this check.
    void confirm() {
        if (RoleController::getInstance().roleAssetsVo.gold < gold()) return Message::showMsg("元宝不足");
        ask_([this] { RoleBagController::getInstance().c10517(code_, count_.value()); });
    }

    // The range of the picker and the prices were counted from volume_ as it was at opening. Once
    // the bag has another size they no longer fit, so the window closes instead of counting anew.
    void follow() {
        if (volume() != volume_) close();
    }

    const std::string code_;
    // The order of these members matters: volume() reads code_, which must be set before, and the
    // picker's callback uses volume_ and item_, so count_ comes last.
    const int volume_ = volume(), item_ = BagConfig::getExpandItem();
    const AskOnce ask_{*this};
    CountPicker count_{getControl("Picker"), [this] { showPrices(); }};
};

WINDOW("bagnew.BagExpand", BagExpand)
