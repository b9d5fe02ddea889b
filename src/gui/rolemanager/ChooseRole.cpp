// The account's roles on the chosen server, and the way into the game with one of them.
#include "controls/Tabber.h"
#include "core/config/GameConfig.h"
#include "core/pop/UIer.h"
#include "core/system/ResPathManager.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/start/LoginController.h"
#include "engine/base/Format.h"
#include "engine/host/UserDefault.h"
#include "gui/login/StartScreen.h"
#include "gui/rolemanager/RolePicture.h"

// Lists the roles that LoginController holds and lets choice_ keep the chosen one. Cells are added
// in the order of the list, so an index of choice_ is also an index into roles(); show() and
// enter() both depend on that.
class ChooseRole final : public UIer {
public:
    ChooseRole() : UIer("DengLuXiTong.XuanJue") {
        int last = 0;
        getControl<ListView>("ListRoles").fill(*takeRow("CellRole"), roles(), [&](Node& cell, const LoginRoleVo& role) {
            // The stored id is text, hence the comparison as text. The distance from the first
            // element gives the index, 2 for the third role; this needs references into the list
            // itself, not copies. Without a match the first role stays chosen.
            if (std::to_string(role.rid) == UserDefault::get("RoleID")) last = static_cast<int>(&role - roles().data());
            getControl<Image>(cell, "Image_Head").setPicture(role.sex == 1 ? "icon/head/player/1.png" : "icon/head/player/2.png");
            setText(cell, "Text_Name", role.name);
            setText(cell, "Text_Lev", RoleController::getTextLev(role.lev, true) + "  " + GameConfig::CareerName(role.career));
            choice_.addBtn(cell);
        });
        setControlTouch("ButtonEnter", &ChooseRole::enter);
        setControlTouch("ButtonCreate", [] { StartScreen::get()->showCreateRole(); });
        setControlTouch("ButtonBack", [] { StartScreen::get()->showStart(); });
        // Only after the cells are added, since there is no button to focus before.
        choice_.focusOn(last);
    }

private:
    static const std::vector<LoginRoleVo>& roles() { return LoginController::getInstance().getRoleList(); }

    void show(int index) {
        const LoginRoleVo& role = roles()[index];
        getControl<Image>("Image_Role").setPicture(rolePicture(role.career, role.sex));
        getControl<Image>("Image_Realm").setPicture(ResPathManager::getRealmIcon(role.realm));
        getControl<Label>("Text_RoleName").setText(role.name);
    }

    void enter() {
        // Without a chosen cell there is no role to read.
        if (choice_.curIndex() < 0) return;
        // A copy, so both calls below use the same role whatever happens to the controller's list.
        const LoginRoleVo role = roles()[choice_.curIndex()];
        LoginController::getInstance().setChooseData(role);
        LoginController::getInstance().c10102(role.rid, role.srv_id);
    }

    Tabber choice_{this, &ChooseRole::show};
};

WINDOW("rolemanager.ChooseRole", ChooseRole)
