/*
 * Keeps the last fireworks state from the server and reports it as news on tab 8, until the page
 * calls fireworkRedPoint.
 */
#include "ctrl/events/Fireworks.h"

#include "core/Controller.h"
#include "core/network/Neter.h"
#include "ctrl/events/ActivityController.h"
#include "ctrl/events/RechargeActController.h"

namespace {

constexpr int kTab = 8;

}  // namespace

Fireworks::Fireworks() {
    on([this](const msg::s12513& d) {
        _fireWorkInfo = d;
        RechargeActController::getInstance().tellOfNews(kTab);
    });
}

void Fireworks::fireworkRedPoint() { RechargeActController::getInstance().setRed(kTab, false); }

void Fireworks::c12513(int id) {
    Neter::send<msg::c12513>([id](auto& r) { r.set_activity_type(id); });
}
// Despite its name, the parameter can also be kTenFireWorks, which asks for ten instead of one.
void Fireworks::c12514(int id) {
    Neter::send<msg::c12514>([id](auto& r) { r.set_activity_type(id); });
}

CONTROLLER(Fireworks)
ACTIVITY(ActivityIconId::fireWork, Fireworks, c12513)
