// The server's world level, and what trailing it brings.
#include "core/pop/UIer.h"
#include "ctrl/role/RoleController.h"

// Shows the world level and the percentage from getWorldExpAdd(), both read once on opening.
class RoleWorldExpAdd final : public UIer {
public:
    RoleWorldExpAdd() : UIer("JueSeXiTong.ShiJie") {
        addAlertBackground();
        const RoleController& role = RoleController::getInstance();
        RoleController::showRoleLev(&getControl<Label>("DengJi_num"), role.roleOtherVo.world_lev);
        setText("JingYan_num", fmt::format("{}%", role.getWorldExpAdd()));
        setControlTouch("Button_GuanBi", &RoleWorldExpAdd::close);
        setControlTouch("QueRen", &RoleWorldExpAdd::close);
    }
};

// The registered name differs from the class name; whoever opens the window by name needs this
// one.
WINDOW("rolenew.WorldLevelAdd", RoleWorldExpAdd)
