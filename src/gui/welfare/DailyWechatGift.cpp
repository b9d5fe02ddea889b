// Invites the player to befriend the game master's account: shows what that brings, and the contact to copy.
#include "controls/RewardIcons.h"
#include "core/config/GameConfig.h"
#include "core/message/Message.h"
#include "core/pop/UIer.h"
#include "core/system/GetConfig.h"
#include "core/system/Language.h"
#include "core/system/SystemUtils.h"
#include "ctrl/start/GmContact.h"

// Lays out the reward icons and takes one button through two stages: the first press asks for the
// contact, and once that arrives the same button copies it.
class DailyWechatGift final : public UIer {
public:
    DailyWechatGift() : UIer("FuLiXiTong.WeiXinTuiSong") {
        constexpr int kWindow = 439;
        auto& awards = getControl<ListView>("ListView_Award");
        const auto icons = static_cast<float>(
            RewardIcons::in(awards, Reward::list(GetConfig("open")["misc"]["weixinItem"]), kWindow).size());
        // Only the gaps between icons count, so the last margin comes off: 3 icons of width 80
        // with margin 10 would give 3 * 90 - 10 = 260.
        awards.setWidth(icons * (GameConfig::ItemWidth + awards.margin()) - awards.margin());  // in the middle of their frame
        setControlTouch("Button_DuiHuan", &DailyWechatGift::ask);
    }

private:
    void ask() {
        askGmContact(*this, [this](const std::string& contact) {
            getControl<TextField>("TextField_ShuRu").setText(contact);
            setText("Text_2", Language::get("welfare", 24));
            // Switched only after the contact is in the field, because copy reads it from there.
            setControlTouch("Button_DuiHuan", &DailyWechatGift::copy);
        });
    }
    void copy() {
        if (SystemUtils::copyContent(getControl<TextField>("TextField_ShuRu").text())) Message::showMsg(Language::get("set", 1));
    }
};

WINDOW("welfare.DailyWechatGift", DailyWechatGift)
