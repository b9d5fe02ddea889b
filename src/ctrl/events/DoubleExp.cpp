/*
 * Keeps the server's last answer about the double experience hours and reports it as news on tab
 * 10. The dot goes out when the page calls doubleExpRedpoint.
 */
#include "ctrl/events/DoubleExp.h"

#include "core/Controller.h"
#include "core/network/Neter.h"
#include "ctrl/events/ActivityController.h"
#include "ctrl/events/RechargeActController.h"

namespace {

constexpr int kTab = 10;

}  // namespace

DoubleExp::DoubleExp() {
    on([this](const msg::s12511& d) {
        _doubleExp = d;
        RechargeActController::getInstance().tellOfNews(kTab);
    });
    RechargeActController::getInstance().addIcon("BtnShuangBeiJingYan", GameConfig::ActivityIconId::dailyDoubleEXP, true);
}

// Only puts the dot out; the next s12511 reports news again.
void DoubleExp::doubleExpRedpoint() { RechargeActController::getInstance().setRed(kTab, false); }

void DoubleExp::c12511(int id) {
    Neter::send<msg::c12511>([id](auto& r) { r.set_activity_type(id); });
}

CONTROLLER(DoubleExp)
ACTIVITY(ActivityIconId::doubleExp, DoubleExp, c12511)
