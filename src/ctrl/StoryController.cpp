/*
 * Asks the server which plots have been seen and collects their ids. s10908 adds to the set and
 * does not replace it, so ids from earlier answers stay.
 */
#include "ctrl/StoryController.h"

#include "core/Controller.h"
#include "core/Opening.h"
#include "core/network/Neter.h"
#include "story.pb.h"

StoryController::StoryController() {
    provide();
    on(&StoryController::s10908);
}

void StoryController::c10908() { Neter::send<msg::c10908>(); }

void StoryController::c10909(int plotId) {
    // Plot 0 stands for none and sends nothing.
    if (plotId) Neter::send<msg::c10909>([&](auto& r) { r.set_id(plotId); });
}

void StoryController::s10908(const msg::s10908& d) {
    played_.insert(d.plot_ids().begin(), d.plot_ids().end());
    init_ = true;
}

void StoryController::checkStory(int, int, int) {}
void StoryController::createStory(int) {}

CONTROLLER(StoryController)
OPENING(StoryController, c10908)
