/*
 * Turns the two ranking answers into events that carry the whole message; nothing is cached here,
 * so a listener must take what it needs from the event.
 */
#include "ctrl/role/RankController.h"

#include "core/Controller.h"
#include "core/network/Neter.h"
#include "rank.pb.h"

RankController::RankController() {
    on([](const msg::s11800& d) { EventManager::dispatch(EVENT_RANK, d); });
    on([](const msg::s11805& d) { EventManager::dispatch(EVENT_OPEN_SERVER_RANK, d); });
}

void RankController::c11800(int type, int page) {
    Neter::send<msg::c11800>([&](auto& r) { r.set_type(type), r.set_page(page); });
}
void RankController::c11805(int type) {
    Neter::send<msg::c11805>([&](auto& r) { r.set_type(type); });
}

CONTROLLER(RankController)
