/*
 * Passes the server's answers about red packets straight on as events, a window and a dot, and
 * stores nothing itself; the dot is number 17 of RechargeActController.
 */
#include "ctrl/events/RedPackets.h"

#include "core/Controller.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "core/pop/UIManager.h"
#include "ctrl/events/ActivityController.h"
#include "ctrl/events/RechargeActController.h"

RedPackets::RedPackets() {
    on([](const msg::s13625& d) { EventManager::dispatch(EVENT_DAILY_REDPACK_LIST, d); });
    on([](const msg::s13626& d) {
        constexpr int kOpened = 500;
        // Shown for success and failure alike, before the code is checked; a failure then opens no
        // window and sends no event.
        Message::showMsg(d.msg());
        if (!d.code()) return;
        UIManager::loadUILayer(kOpened, d);
        EventManager::dispatch(EVENT_DAILY_REDPACK_ITEM, d);
    });
    on([](const msg::s13627& d) { RechargeActController::getInstance().setRed(17, d.code() == 1); });
}

void RedPackets::c13625() { Neter::send<msg::c13625>(); }
void RedPackets::c13626(int64_t redId) {
    Neter::send<msg::c13626>([&](auto& r) { r.set_red_id(redId); });
}
void RedPackets::c13627() { Neter::send<msg::c13627>(); }

CONTROLLER(RedPackets)
ACTIVITY(ActivityIconId::dailyRedPack, RedPackets, c13627)
