// A trial of VIP that the role has been given: what it brings, and to begin it.
#include "core/config/VipConfig.h"
#include "core/message/Message.h"
#include "core/pop/UIer.h"
#include "core/system/ResPathManager.h"
#include "core/system/TimeUtils.h"
#include "ctrl/role/VipController.h"

// Presents one fixed trial card, whose config row gives the VIP level for the icon and benefits as
// well as the duration. The button sends the card's id to the VIP controller, then closes the
// window without waiting for an answer.
class VipExperience final : public UIer {
public:
    VipExperience() : UIer("VipXiTong.TiYan") {
        setLayerType(LT_DIALOG);
        constexpr int kCard = 34130;
        const Value& card = VipConfig::getCards()[kCard];
        getControl<Image>("Image_Vip").setPicture(ResPathManager::getVipIcon(card["trial"].toInt()));
        setText("Text_ShiJian", "立即体验" + TimeUtils::sec2DayHourMin(card["seconds"].toInt64()));
        getControl<RichText>("Text_TeQuan").setText(VipConfig::getBenefits(card["trial"].toInt()));
        setControlTouch("Button_TiYan", [this] {
            VipController& vip = VipController::getInstance();
            // An active VIP gets only a message, so no request is sent.
            if (vip._data.vipState == VipController::Active) Message::showMsg("您已经是VIP，无需体验");
            else vip.c10947(kCard);
            close();
        });
    }
};

WINDOW("vip.VipExperience", VipExperience)
