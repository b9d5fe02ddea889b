// A new name for the role. The first is free, every other one takes an item, which can be bought on the way.
#include "controls/ItemIcon.h"
#include "controls/Price.h"
#include "core/config/ItemConfig.h"
#include "core/message/Message.h"
#include "core/pop/UIer.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/role/RoleController.h"
#include "engine/base/Format.h"
#include "role.pb.h"

// The window never changes the name itself. It sends c10232 and closes when EVENT_ROLE_NAME_CHANGE
// tells that the name is new, so a refused name leaves it open with the text still there.
class RoleChangeName final : public UIer {
public:
    RoleChangeName() : UIer("JueSeXiTong.GaiMing") {
        addAlertBackground();
        setControlTouch("ButtonNo", &RoleChangeName::close);
        setControlTouch("ButtonYes", &RoleChangeName::confirm);
        on([this](const msg::s10240&) { showCost(); });
        on(EVENT_ROLE_BAG_CHANGE, &RoleChangeName::showCost);
        on(EVENT_ROLE_NAME_CHANGE, &RoleChangeName::close);
        // Code 1 needs no word here, because the change of the name closes the window.
        on([](const msg::s10232& d) {
            if (d.ret_code() != 1) Message::showMsg("此名号不可用，请另取一个");
        });
        role_.c10240();
        // Drawn at once with the count known so far; s10240 draws it again.
        showCost();
    }

private:
    // Counts the changes already made: with "free" at 1, a count of 0 is free and a count of 1 is
    // not.
    bool isFree() const { return role_.changeNameFreeTime < cost_["free"].toInt(); }
    int64_t held() const { return RoleBagController::getInstance().getBagItemNumByBid(cost_["item"].toInt()); }

    void showCost() {
        const int bid = cost_["item"].toInt();
        const ItemInfoVo* item = ItemConfig::getItemByBid(bid);
        // A free change hides both the item and the offer to buy it. Otherwise the item shows, and
        // the offer is added when none is held.
        getControl("Slot_XiaoHao").setVisible(!isFree());
        getControl("Row_GouMai").setVisible(!isFree() && held() < 1);
        setText("Text_XiaoHao", isFree() ? "首次改名免费" : "消耗：" + (item ? item->name : ""));
        showPrice(getControl("Price"), "gold", cost_["gold"].toInt64());
        ItemIcon::in(getControl("Slot_XiaoHao"), bid, {.Limit = {{held(), 1}}}).setItemTipEx(0);
    }

    // Why the name can't be asked for; empty when it can.
    std::string refusal(const std::string& name, bool buys) const {
        // The name is judged before the cost, so a bad name is told even to a role that could not
        // pay. With no free change, no item and the box unticked the item is missing; with the box
        // ticked and 50 gold against a price of 100, the gold is.
        if (name.empty()) return "请输入新的名号";
        if (name == role_.roleBaseVo.name) return "新名号与现在的名号相同";
        if (GM::filterSensitiveWords(name)) return "名号中含有敏感词，请另取一个";
        if (isFree() || held() > 0) return "";
        if (!buys) return "改名符不足";
        return role_.roleAssetsVo.gold < cost_["gold"].toInt64() ? "元宝不足" : "";
    }

    void confirm() {
        // Trimmed first, so that a name of blanks counts as empty and blanks around the present
        // name don't make it a new one.
        const std::string name = trimText(getControl<TextField>("Input_Name").text());
        const bool buys = getControl<CheckBox>("Check_GouMai").isChecked();
        if (const std::string reason = refusal(name, buys); !reason.empty()) return Message::showMsg(reason);
        // The box may be ticked although nothing has to be bought. The flag is sent as true just
        // when the change isn't free and no item is held.
        role_.c10232(name, buys && !isFree() && held() < 1);
    }

    RoleController& role_ = RoleController::getInstance();
    const Value& cost_ = GetConfig("misc")["change_name"];
};

WINDOW("rolenew.RoleChangeName", RoleChangeName)
