// In dungeons and contests the role revives by itself after some seconds.
#include "gui/roledead/DeathWindow.h"

class RoleDeadCountdown final : public DeathWindow {
public:
    explicit RoleDeadCountdown(const Args& args) : DeathWindow("FuHuoXiTong.DaoJiShi") {
        setControlTouch("Button_fuhuo", [] { revive(AtPoint); });
        countDown(
            *this, args.get<int>(), [this](int left) { setText("Text_DaoJiShi", std::to_string(left)); },
            [this] {
                revive(AtPoint);
                getControl("Row_DaoJiShi").setVisible(false);
                getControl("Button_fuhuo").setVisible(true);  // in case the server refuses
            });
    }
};

WINDOW("roledead.RoleDeadCountdown", RoleDeadCountdown)
