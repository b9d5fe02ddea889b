// The heads in the upper left corner of the main screen: the own role's, and the selected target's beside it.
#pragma once

#include "core/figure/SceneObject.h"
#include "core/pop/UIer.h"
#include "core/role/Services.h"
#include "gui/main/PowerChange.h"

class MainUIHead final : public UIer, public RoleDisplay {
public:
    MainUIHead();
    void setSelectTarget(SceneObject* target);  // players, and monsters that look like players
    void setPower(int64_t power) override;
    void showPowerRise(int64_t rise, int64_t from) override;
    void playBloogBagEffect(int64_t hp) override;

private:
    void refreshRoleBaseInfo();
    void refreshRoleInfo();
    void updateRolePKState();
    void refreshVip();
    void openRecharge();
    void openBuffs();
    void openPkMode();

    void refreshTarget(int what);
    void showTargetHp();
    void openTargetMenu();

    Weak<SceneObject> target_;
    Weak<PowerChange> powerChange_;
    Weak<Node> buffs_;
    bool isBossShown_ = false;
};
