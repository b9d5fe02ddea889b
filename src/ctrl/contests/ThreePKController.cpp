/*
 * Passes the messages of the three realms on as events and keeps just the score board, which is
 * stored before its window is loaded. Leaving the threepk scene by way of SceneExit sends c12272
 * with Leave.
 */
#include "ctrl/contests/ThreePKController.h"

#include "core/Controller.h"
#include "core/config/GameConfig.h"
#include "core/network/Neter.h"
#include "core/pop/SceneExit.h"
#include "core/pop/UIManager.h"
#include "ctrl/role/RoleController.h"

namespace {

constexpr int kBoard = 547, kExp = 1;  // a window; a currency

}  // namespace

ThreePKController::ThreePKController() {
    SceneExit::define(*this, GameConfig::SceneMode::threepk, [this] { c12272(Leave); });
    on([](const msg::s12273& d) { EventManager::dispatch(EVENT_THREEPK_RELAM_INFO, d); });
    on([this](const msg::s12274& d) {
        scoreBoard = d;
        UIManager::loadUILayer(kBoard);
    });
    on([](const msg::s12275& d) { EventManager::dispatch(EVENT_THREEPK_INFO, d); });
}

// Realms count from 1, the names from 0: realm 2 takes kNames[1] and gives
// UIImages/sanjie_tubiao_mo.png.
std::string ThreePKController::realmPicture(int realm) {
    constexpr const char* kNames[] = {"xian", "mo", "fo"};
    return realm >= 1 && realm <= 3 ? fmt::format("UIImages/sanjie_tubiao_{}.png", kNames[realm - 1]) : "";
}

// Puts experience, the level squared times the amount in the row's first asset, before the items:
// level 50 and amount 2 give 5000.
std::vector<Reward> ThreePKController::rewardsOf(const Value& row) {
    const int64_t lev = RoleController::getInstance().roleBaseVo.lev;
    std::vector<Reward> rewards = Reward::list(row["item"]);
    rewards.insert(rewards.begin(), {.bid = GameConfig::MoneyCodeMap(kExp).itemBid, .num = lev * lev * row["assets"].at(0).at(1).toInt64()});
    return rewards;
}

void ThreePKController::c12272(int type) {
    Neter::send<msg::c12272>([&](auto& r) { r.set_type(type); });
}
void ThreePKController::c12274() { Neter::send<msg::c12274>(); }

CONTROLLER(ThreePKController)
