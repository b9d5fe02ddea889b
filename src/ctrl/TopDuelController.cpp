/*
 * Gathers the dots of the arena tabs into one for the main window.
 */
#include "ctrl/TopDuelController.h"

#include <algorithm>

#include "core/Controller.h"
#include "core/pop/MainUI.h"

namespace {

constexpr int kRedTip = 170;

}  // namespace

void TopDuelController::setRedPoint(int tab, bool isDue) {
    // A tab outside 0 to 4 throws.
    _redPoint.at(tab) = isDue;
    EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {kRedTip, std::ranges::any_of(_redPoint, std::identity{})});
}

CONTROLLER(TopDuelController)
