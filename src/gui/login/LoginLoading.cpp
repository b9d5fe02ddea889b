// Asks for patience while the connection is made again.
#include "core/pop/UIer.h"
#include "engine/node/Action.h"

class LoginLoading final : public UIer {
public:
    explicit LoginLoading(const Args& args) : UIer("DengLuXiTong.DengDai") {
        addAlertBackground(.3f);
        getControl<Label>("Text_Msg").setText(args.get<std::string>());
        getControl("Image_Wheel").run(Act::forever(Act::rotateBy(1.2, 360)));
    }
};

WINDOW("login.LoginLoading", LoginLoading)
