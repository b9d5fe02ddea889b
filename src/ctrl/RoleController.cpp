/*
 * Asks the server for the role's data with an empty message.
 */
#include "ctrl/RoleController.h"

#include "core/Controller.h"
#include "core/network/Neter.h"
#include "role.pb.h"

void RoleController::c10200() { Neter::send(msg::c10200()); }

CONTROLLER(RoleController)
