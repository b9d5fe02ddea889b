// The heads in the upper left corner of the main screen: the own role's, and the selected target's beside it.
#pragma once

#include "core/figure/SceneObject.h"
#include "core/pop/UIer.h"

class MainUIHead final : public UIer {
public:
    MainUIHead();
    void setSelectTarget(SceneObject* target);               // players, and monsters that look like players

private:
    void refreshRoleBaseInfo();
    void refreshRoleInfo();
    void refreshTarget(int what);
    void showTargetHp();

    Weak<SceneObject> target_;
};
