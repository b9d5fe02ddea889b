/*
 * Stores the prison time that the server sends before announcing it, so that listeners already
 * read the new value.
 */
#include "ctrl/world/PrisonController.h"

#include "core/Controller.h"
#include "core/network/Neter.h"
#include "scene.pb.h"

PrisonController::PrisonController() { on(&PrisonController::s10247); }

void PrisonController::s10247(const msg::s10247& d) {
    _endTime = d.time();
    EventManager::dispatch(EVENT_ROLE_PRISON_TIME);
}

void PrisonController::c10257() { Neter::send<msg::c10257>(); }

CONTROLLER(PrisonController)
