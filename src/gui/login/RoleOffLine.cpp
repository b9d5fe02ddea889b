// Shown when the connection could not be made again by itself: tells why, and offers to try once more.
#include "core/pop/UIer.h"
#include "ctrl/start/LoginController.h"

class RoleOffLine final : public UIer {
public:
    // With the state that the server gave (0: the connection is lost) and the text.
    explicit RoleOffLine(const Args& args) : UIer("DengLuXiTong.DuanXian") {
        addAlertBackground();
        getControl<RichText>("Text_Msg").setText(args.get<std::string>(1));
        setControlTouch("ButtonReLogin", [] { LoginController::getInstance().reLogin(); });
        setControlTouch("ButtonBack", [] { LoginController::getInstance().backLogin(); });
        startUIEffect(0);
    }
};

WINDOW("login.RoleOffLine", RoleOffLine)
