/*
 * Passes the server's two hero trial messages on as events, the first with the end time of the
 * countdown, and names the leave request as the exit of scenes in herotest mode.
 */
#include "ctrl/world/HeroTestController.h"

#include "core/Controller.h"
#include "core/config/GameConfig.h"
#include "core/network/Neter.h"
#include "core/pop/MainEvents.h"
#include "core/pop/SceneExit.h"

HeroTestController::HeroTestController() {
    SceneExit::define(*this, GameConfig::SceneMode::herotest, [this] { c13103(); });
    on([](const msg::s13101& d) { EventManager::dispatch(EVENT_HEROTEST_ENTER, SceneTimes{.end = d.end_time()}); });
    on([](const msg::s13102&) { EventManager::dispatch(EVENT_HEROTEST_CLEAR); });
}

void HeroTestController::c13103() { Neter::send<msg::c13103>(); }

CONTROLLER(HeroTestController)
