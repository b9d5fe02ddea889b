/*
 * Keeps the last state of the dragon vein that the server sent and tells the role's red dot
 * whether a further step is affordable. The state changes only with s12616; a refused step (code 0
 * in s12617) just shows its message.
 */
#include "ctrl/growth/DragonVeinController.h"

#include "core/Controller.h"
#include "core/Opening.h"
#include "core/config/DragonVeinConfig.h"
#include "core/config/Hooks.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "ctrl/role/RoleController.h"
#include "dragonvein.pb.h"

namespace {

constexpr int kFeature = 320;

}  // namespace

DragonVeinController::DragonVeinController() {
    on([this](const msg::s12616& d) {
        // Stored before the two notices, because checkRedPoint, which RoleController holds as a
        // callback, reads it.
        dragonVeinInfo = {d.dragon_vein(), d.stage(), d.lev(), d.dragon_soul(), d.power()};
        EventManager::dispatch(EVENT_DRAGON_INFO_UPDATE);
        RoleController::getInstance().updateRoleRedPoint();
    });
    on([](const msg::s12617& d) {
        if (!d.code()) Message::showMsg(d.msg());
    });
    RoleController::getInstance().addRoleRedPoint(*this, [this] { return checkRedPoint(); });
}

bool DragonVeinController::checkRedPoint() const {
    if (!dragonVeinInfo || !Hooks::isFunctionOpenById(kFeature)) return false;
    // The price stands in the row of the next step. After the last step there is none, and the
    // hint stays off however many souls are left.
    const Value& next = DragonVeinConfig::getNextConf(dragonVeinInfo->dragon_vein, dragonVeinInfo->stage, dragonVeinInfo->lev);
    return next && dragonVeinInfo->dragon_soul >= next["soulConsume"].toInt64();
}

void DragonVeinController::c12616() { Neter::send<msg::c12616>(); }
void DragonVeinController::c12617() { Neter::send<msg::c12617>(); }

CONTROLLER(DragonVeinController)
OPENING(DragonVeinController, c12616)
