/*
 * Sends the requests to enter and leave the battlefield, and turns the server's messages into
 * tips, an event, the stored standing and the result window. Leaving is registered with SceneExit
 * for this scene mode, so the common way out ends in c12251.
 */
#include "ctrl/contests/IceFireController.h"

#include "core/Controller.h"
#include "core/config/GameConfig.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "core/pop/MainEvents.h"
#include "core/pop/SceneExit.h"
#include "core/pop/UIManager.h"
#include "core/system/GetConfig.h"
#include "ctrl/start/NewFunctionManager.h"
#include "ctrl/world/SceneController.h"

namespace {

constexpr int kBattlefield = 41100, kResult = 91;  // a map; a window

}  // namespace

IceFireController::IceFireController() {
    SceneExit::define(*this, GameConfig::SceneMode::icefire, [this] { c12251(); });
    on([](const msg::s12250& d) { Message::showMsg(d.msg()); });
    on([](const msg::s12252& d) { EventManager::dispatch(EVENT_ICEFIRE_ENTER_INFO, SceneTimes{.end = d.end_time()}); });
    on([this](const msg::s12253& d) { standing = d; });
    on([this](const msg::s12254& d) {
        // Stored before the window is loaded, so that the window can read the final standing.
        standing = d.result();
        UIManager::loadUILayer(kResult);
    });
}

// Takes the first fitting band in table order. The score must be strictly higher: with bands at
// 100 and 200, a score of 100 gives the second. Both ends of the floor range count.
const Value& IceFireController::nextReward(int64_t score) {
    const int floor = Hooks::runeTowerFloor();
    for (const Value& stage : GetConfig("binghuo")["stageScore"].items())
        for (const Value& band : stage.items())
            if (band["score"].toInt() > score && band["runeMin"].toInt() <= floor && floor <= band["runeMax"].toInt()) return band;
    // Static, because the caller gets a reference that must outlive the call.
    static const Value none;
    return none;
}

bool IceFireController::isInFightScene() { return SceneController::getInstance().sceneBid == kBattlefield; }

void IceFireController::c12250() { Neter::send<msg::c12250>(); }
void IceFireController::c12251() { Neter::send<msg::c12251>(); }

CONTROLLER(IceFireController)
