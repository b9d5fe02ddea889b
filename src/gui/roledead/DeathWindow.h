// Base of the windows that a dead role sees. They close when it lives again. Until then it can ask for it once more: a
// refusal says why.
#pragma once

#include "controls/Countdown.h"
#include "core/figure/Role.h"
#include "core/message/Message.h"
#include "core/pop/UIer.h"
#include "ctrl/role/RoleController.h"
#include "role.pb.h"

class DeathWindow : public UIer {
protected:
    enum Method { AtPoint = 1, OnTheSpot = 2, FromRelic = 3 };

    explicit DeathWindow(std::string_view layout) : UIer(layout) {
        setLayerType(LT_DIALOG);  // the scene stays in sight
        on(EVENT_ROLE_REVIVE, &DeathWindow::close);
        on([this](const msg::s10211& d) {
            if (d.code() == 1) return;
            if (!d.msg().empty()) Message::showMsg(d.msg());
            if (const auto& role = RoleController::getInstance().role; role && !role->isDead() && role->getCurHp() > 0)
                close();  // it lives already
        });
    }

    static void revive(int method) { RoleController::getInstance().c10211(method); }
};
