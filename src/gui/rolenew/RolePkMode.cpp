// Chooses whom the role may fight.
#include "core/config/GameConfig.h"
#include "core/config/MainUIConfig.h"
#include "core/pop/UIer.h"
#include "ctrl/role/RoleController.h"

// Lists the configured modes, one row each, and marks the one that the role is in. Tapping another
// row only sends c10216; the window stays open until EVENT_ROLE_PK_STATE_CHANGE closes it, so a
// request that changes nothing leaves the list standing.
class RolePkMode final : public UIer {
public:
    RolePkMode() : UIer("JueSeXiTong.PKMoShi"), row_(takeRow("Row_MoShi")) {
        setLayerType(LT_DIALOG);
        on(EVENT_ROLE_PK_STATE_CHANGE, &RolePkMode::close);
        getControl<ListView>("List_MoShi").fill(*row_, MainUIConfig::getPkModeList().items(), [this](Node& row, const Value& mode) {
            const int number = mode["mode"].toInt();
            getControl<Image>(row, "Image_MoShi").setPicture("UIImages/" + mode["icon"].text() + ".png");
            const GameConfig::PKColor look = GameConfig::PKModeColor(number);
            auto& name = getControl<Label>(row, "Text_MoShi");
            name.setText(mode["name"].text());
            name.setTextColor(look.text);
            name.setOutline(look.outlineSize, look.outline);
            setText(row, "Text_ShuoMing", mode["desc"].text());
            getControl(row, "Image_XuanZhong").setVisible(role_.roleBaseVo.mode == number);
            // The mode is read at the tap, not when the row was filled. Tapping the mode already
            // in force sends nothing and just closes the window.
            setControlTouch(row, [this, number] { role_.roleBaseVo.mode == number ? close() : role_.c10216(number); });
        });
    }

private:
    RoleController& role_ = RoleController::getInstance();
    std::unique_ptr<Node> row_;
};

WINDOW("rolenew.RolePkMode", RolePkMode)
