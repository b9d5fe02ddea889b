/*
 * Keeps the own role's mount as s12601 tells it and hands its bid to RoleController. Getting on
 * and off just sends requests.
 */
#include "ctrl/RideController.h"

#include "core/Controller.h"
#include "core/Opening.h"
#include "core/network/Neter.h"
#include "ctrl/RoleController.h"
#include "ride.pb.h"

RideController::RideController() {
    provide();
    on(&RideController::s12601);
}

void RideController::s12601(const msg::s12601& d) {
    // Filled by position, so the values must follow the order of RideInfo's fields.
    rideInfo = {d.stage(), d.lev(), d.exp(), d.bid(), d.power()};
    RoleController::getInstance().mountBid = rideInfo.bid;
}

void RideController::c12601() { Neter::send<msg::c12601>(); }
void RideController::c12602() { Neter::send<msg::c12602>(); }
void RideController::c12603() { Neter::send<msg::c12603>(); }

CONTROLLER(RideController)
OPENING(RideController, c12601)
