// Codes that bring a gift. The server says what became of one.
#include "core/message/Message.h"
#include "core/pop/UIer.h"
#include "ctrl/events/WelfareController.h"

class WelfareExchange final : public UIer {
public:
    WelfareExchange() : UIer("FuLiXiTong.DuiHuan") {
        setControlTouch("Button_DuiHuan", [this] {
            const std::string code = getControl<TextField>("Input_DuiHuanMa").text();
            if (code.empty()) return Message::showMsg("请输入礼包兑换码");
            WelfareController::getInstance().c10230(code);
        });
    }
};

WINDOW("welfare.WelfareExchange", WelfareExchange)
