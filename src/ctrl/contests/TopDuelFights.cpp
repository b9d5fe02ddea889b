// The peak duel: the search for opponents, the fight, the record of the own role and its rewards.
#include <algorithm>

#include "core/config/GameConfig.h"
#include "core/network/Neter.h"
#include "core/pop/MainEvents.h"
#include "core/pop/SceneExit.h"
#include "core/pop/UIManager.h"
#include "core/system/GlobalManager.h"
#include "ctrl/contests/TopDuelController.h"
#include "ctrl/social/TeamController.h"
#include "ctrl/world/SceneController.h"

namespace {

constexpr int kArena = 522, kReadyCheck = 459, kVersus = 467, kResult = 468;  // windows
constexpr int kMode = GameConfig::SceneMode::topduel;

}  // namespace

void TopDuelController::hearDuel() {
    // Leaving the scene of this mode through SceneExit tells the server with c12224.
    SceneExit::define(*this, kMode, [this] { c12224(); });
    on(&TopDuelController::s12210);
    on([this](const msg::s12211&) {
        TeamController::getInstance().clearReady();
        stopMatching();
    });
    // Zero or fewer seconds start no check. Otherwise the old ready marks must go before the
    // window opens, or it would start with answers to an earlier check.
    on([](const msg::s12212& d) {
        if (d.sec() <= 0) return;
        TeamController::getInstance().clearReady();  // of an earlier check
        UIManager::loadUILayer(kReadyCheck, d.sec());
    });
    on([](const msg::s12213& d) {
        TeamController::getInstance().setReady(d.role_id(), d.srv_id(), d.is_ready() == 1);
        EventManager::dispatch(EVENT_TOPDUEL_TEAM_READY, d);
    });
    on(&TopDuelController::s12214);
    on(&TopDuelController::s12220);
    on(&TopDuelController::s12221);
    on(&TopDuelController::s12222);
    on([this](const msg::s12223& d) {
        UIManager::loadUILayer(kResult, d);
        checkRewardUpdate();
        EventManager::dispatch(EVENT_TOPDUEL_CLEAR);
    });
    on([](const msg::s12225& d) { EventManager::dispatch(EVENT_TOPDUEL_RANK, d); });
    on([this](const msg::s12227& d) {
        if (d.code() != 1) return;
        // The answer carries no new count that is used here, so the bought fight is added to the
        // stored record, which the next s12220 replaces.
        topDuelInfo.set_surplus_cnt(topDuelInfo.surplus_cnt() + 1);
        EventManager::dispatch(EVENT_TOPDUEL_BUY_COUNT, topDuelInfo.surplus_cnt());
    });
    on(EVENT_IN_THE_SMALL_HOURS_24, &TopDuelController::c12220);
    // Coming out of the duel's scene leads back to its tab in the arena window. A change from this
    // mode to itself doesn't count as leaving.
    on(EVENT_SCENE_MODE_CHANGE, [](const SceneModeChange& change) {
        if (change.lastMode == kMode && change.mode != kMode) UIManager::loadUILayer(kArena, Tag{TopDuel});
    });
}

// The end may get lost on its way, so every search ends by itself. The team's leader then tells the server.
void TopDuelController::s12210(const msg::s12210& d) {
    if (d.code() != 1) return;
    isTopDuelMatching = true;
    isMatchingLost_ = false;
    matchingEnds = d.timeout();
    // The timer of an earlier search would otherwise still fire and end the new one too soon.
    TimerTool::remove(matching_);
    // Waits for what is left by the server's clock, at least 1: an end at 1000 gives 30 when it is
    // 970, and 1 when it is already 1005.
    matching_ = after(static_cast<double>(std::max<int64_t>(matchingEnds - GM::getCurServerTime(), 1)), [this] {
        if (TeamController::getInstance().isTeamLeader()) c12211();
        stopMatching();
    });
    if (!UIManager::getRunningUILayer(kArena)) UIManager::loadUILayer(kArena, Tag{TopDuel});
    EventManager::dispatch(EVENT_TOPDUEL_MATCHING);
}

// The one way a search ends here, be it by the server's word, the timer, found opponents or a lost
// connection. The flag falls before the event, so listeners see the search as over.
void TopDuelController::stopMatching() {
    isTopDuelMatching = false;
    TimerTool::remove(matching_);
    EventManager::dispatch(EVENT_TOPDUEL_MATCHING);
}

// Marks just the claimed entry, in the map its draw type belongs to, so the red dot can be checked
// without asking for the whole record.
void TopDuelController::s12214(const msg::s12214& d) {
    if (d.code() != 1) return;
    if (d.draw_type() == ExploitReward) exploit_rws[d.key()] = ContestConfig::Claimed;
    if (d.draw_type() == JoinReward) fight_cnt_rws[d.key()] = ContestConfig::Claimed;
    checkRewardUpdate();
    EventManager::dispatch(EVENT_TOPDUEL_REWARD, d);
}

// Replaces the record and all that is derived from it. isKnown_ must be set before
// checkRewardUpdate, which does nothing without it, and the event comes last, when members,
// rewards and applicants agree with each other.
void TopDuelController::s12220(const msg::s12220& d) {
    topDuelInfo = d;
    isKnown_ = true;
    // The connection broke during a search and no new s12210 has come since, so that search is
    // given up.
    if (std::exchange(isMatchingLost_, false)) stopMatching();
    // Sorts by leadership, then power, both falling: a leader with 100 stands before members with
    // 300 and 200. Equal ones keep the server's order.
    std::ranges::stable_sort(*topDuelInfo.mutable_members(), std::greater(),
        [](const msg::CorpsMember& one) { return std::pair(one.is_leader(), one.power()); });
    fight_cnt_rws = kContest.joinStates(d.fight_cnt_rws());
    exploit_rws = kContest.exploitStates(d.exploit_rws());
    checkRewardUpdate();
    checkApplicants();
    EventManager::dispatch(EVENT_TOPDUEL_INFO);
}

// Ends the search and keeps a copy of the fighters, which s12222 updates during the fight. The
// versus window opens only if is_first is 1, while the event with the end time goes out
// regardless.
void TopDuelController::s12221(const msg::s12221& d) {
    TeamController::getInstance().clearReady();
    stopMatching();  // opponents were found
    _roleList.assign(d.kfa_roles().begin(), d.kfa_roles().end());
    if (d.is_first() == 1) UIManager::loadUILayer(kVersus, _roleList);
    EventManager::dispatch(EVENT_TOPDUEL_ENTER, SceneTimes{.end = d.end_ts()});
}

void TopDuelController::s12222(const msg::s12222& d) {
    const auto fighter = std::ranges::find_if(
        _roleList, [&](const msg::TopDuelRole& one) { return one.rid() == d.rid() && one.srv_id() == d.srv_id(); });
    // Somebody not in the list of the last s12221 is passed over, without an event.
    if (fighter == _roleList.end()) return;
    fighter->set_life(d.life());
    fighter->set_hurt_cnt(d.hurt_cnt());
    EventManager::dispatch(EVENT_TOPDUEL_UPDATE);
}

void TopDuelController::checkRewardUpdate() {
    // Before the first s12220 the maps are empty and would say that nothing is due, so the dot
    // isn't touched until then. It follows the rewards for points.
    if (isKnown_) setRedPoint(TopDuel, hasExploitReward());
}

void TopDuelController::c12210() { Neter::send<msg::c12210>(); }
void TopDuelController::c12211() { Neter::send<msg::c12211>(); }
void TopDuelController::c12212() { Neter::send<msg::c12212>(); }
void TopDuelController::c12213(bool isReady) {
    Neter::send<msg::c12213>([&](auto& r) { r.set_is_ready(isReady); });
}
void TopDuelController::c12214(int drawType, int key) {
    Neter::send<msg::c12214>([&](auto& r) { r.set_draw_type(drawType), r.set_key(key); });
}
void TopDuelController::c12220() { Neter::send<msg::c12220>(); }
void TopDuelController::c12224() { Neter::send<msg::c12224>(); }
void TopDuelController::c12225(int startIndex, int num) {
    Neter::send<msg::c12225>([&](auto& r) { r.set_start_index(startIndex), r.set_num(num); });
}
void TopDuelController::c12227() { Neter::send<msg::c12227>(); }
