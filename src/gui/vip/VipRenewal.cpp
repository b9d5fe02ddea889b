// VIP that has run out, or is to last longer: cards from the bag or for gold, or a recharge.
#include "controls/ItemIcon.h"
#include "controls/Price.h"
#include "core/config/ItemConfig.h"
#include "core/config/VipConfig.h"
#include "core/pop/AskOnce.h"
#include "core/pop/UIer.h"
#include "core/system/TimeUtils.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/role/VipController.h"
#include "ctrl/start/SetController.h"
#include "engine/base/Format.h"

// Lists the VIP cards that are not trials and lets each be used from the bag or paid for with
// gold. The rows are rebuilt whenever the bag or the assets change, because each tap handler keeps
// the verdict reached when its row was drawn. The window closes itself once VIP time has been
// added or the connection is lost.
class VipRenewal final : public UIer {
public:
    VipRenewal() : UIer("VipXiTong.XuFei"), row_(takeRow("Panel_Ka")) {
        const VipController& vip = VipController::getInstance();
        setLayerType(LT_DIALOG);
        // An expired VIP matches neither branch and keeps the text of the layout.
        if (vip._data.vipState == VipController::None) setText("Text_ShiJian", "成为VIP，尊享以下特权");
        else if (!vip.isVipExpire()) setText("Text_ShiJian", "VIP有效期至" + TimeUtils::convertTimeStampToDateStr2(vip._data.vipTime));
        // A role at level 0 is shown the benefits of level 1.
        getControl<RichText>("Text_TeQuan").setText(VipConfig::getBenefits(std::max(vip._data.vipLv, 1)));
        setControlOpen("Button_ChongZhi", 303, Args(Tag{4}));
        on(EVENT_ROLE_VIP_TIME_ADD, &VipRenewal::close);
        on(EVENT_NETWORK_CLOSE, &VipRenewal::close);
        on(EVENT_ROLE_BAG_CHANGE, &VipRenewal::show);
        on(EVENT_ROLE_ASSETS_CHANGE, &VipRenewal::show);
        show();
    }

private:
    void show() {
        std::vector<int> cards;
        // Trial cards are left out; a key that is no number would become 0.
        for (const auto& [bid, card] : VipConfig::getCards().entries())
            if (!card["trial"].toInt()) cards.push_back(static_cast<int>(parseWhole(bid, 0)));
        getControl<ListView>("List_Ka").fill(*row_, cards, [this](Node& row, int bid) {
            constexpr int kUi = 423;
            const Value& card = VipConfig::getCards()[bid];
            const int64_t held = RoleBagController::getInstance().getBagItemNumByBid(bid);
            ItemIcon::in(getControl(row, "Slot_Ka"), bid, {.Num = held}).setItemTipEx(kUi);
            setText(row, "Text_Ming", ItemConfig::infoOf(bid).name);
            setText(row, "Text_ChangDu", "延长" + TimeUtils::sec2DayOrHourMinSec(card["seconds"].toInt64()));
            // A held card shows that it can be used, otherwise its price takes that place.
            getControl(row, "Text_ShiYong").setVisible(held > 0);
            getControl(row, "JiaGe").setVisible(!held);
            showPrice(getControl(row, "JiaGe"), "gold", card["gold"].toInt64());
            // One held card is enough whatever the gold. With none held, 100 gold and a price of
            // 300, a tap leads to the tip about missing gold.
            setControlTouch(getControl(row, "Button_Ka"),
                [this, bid, isPaid = held > 0 || RoleController::getInstance().roleAssetsVo.gold >= card["gold"].toInt64()] {
                    if (!isPaid) return SetController::getInstance().createGoldNotEnoughTips();
                    ask_([&] { VipController::getInstance().c10947(bid); });  // the card closes the window
                });
        });
    }

    std::unique_ptr<Node> row_;
    const AskOnce ask_{*this};
};

WINDOW("vip.VipRenewal", VipRenewal)
