// What the role has gained while the player was away.
#include "controls/RewardIcons.h"
#include "core/pop/UIer.h"
#include "core/system/PublicFunction.h"
#include "core/system/TimeUtils.h"
#include "ctrl/role/RoleController.h"
#include "role.pb.h"

// Fills one window from the s10245 message in its arguments: time away, experience, coins, levels
// and items. It reads the message once, in the constructor, and listens for no events; the confirm
// button only closes it.
class RoleOffline final : public UIer {
public:
    explicit RoleOffline(const Args& args) : UIer("JueSeXiTong.LiXian") {
        constexpr int kUi = 314;
        const auto gain = args.get<msg::s10245>();
        addAlertBackground();
        setControlTouch("Button_QueDing", &RoleOffline::close);
        setText("Text_ShiJian", "你离线的" + TimeUtils::sec2DayHourMin(gain.time()) + "里，分身仍在降妖除魔");
        setText("Text_ExpNum", getShortNum(gain.exp()));
        setText("Text_CoinNum", getShortNum(gain.coin()));
        // The comparison is strict: levels 41 and 41 show 无, for no gain, while 41 and 43 show
        // both with an arrow.
        const bool rose = gain.new_lev() > gain.old_lev();
        setText(
            "Text_LevNum", rose ? RoleController::getTextLev(gain.old_lev()) + " → " + RoleController::getTextLev(gain.new_lev()) : "无");
        RewardIcons::in(getControl("ListView_Item"), Reward::list(gain.items()), kUi);
    }
};

WINDOW("rolenew.RoleOffline", RoleOffline)
