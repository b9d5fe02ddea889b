/*
 * Keeps the role's record and follows a match from the search to the result. s12283 replaces the
 * record as a whole, and other answers patch single fields of it in between. A search begins with
 * s12280 and ends with s12281 or with the opponent that s12284 brings; s12285 shows the result and
 * asks for a fresh record. Changes to rewards or to the fights left go through checkRewardUpdate,
 * which sets the tab's red dot.
 */
#include "ctrl/contests/PeakednessController.h"

#include <algorithm>

#include "core/Controller.h"
#include "core/Opening.h"
#include "core/config/GameConfig.h"
#include "core/network/Neter.h"
#include "core/pop/MainEvents.h"
#include "core/pop/SceneExit.h"
#include "core/pop/UIManager.h"
#include "ctrl/contests/TopDuelController.h"
#include "ctrl/events/ActivityController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/world/SceneController.h"

using GameConfig::SceneMode::peakedness;

namespace {

constexpr int kArena = 522, kVersus = 533, kLost = 535, kWon = 536;  // windows
constexpr int kTab = TopDuelController::Peakedness, kFeature = 340;
constexpr double kReturns = 1;

}  // namespace

PeakednessController::PeakednessController() {
    SceneExit::define(*this, peakedness, [this] { c12286(); });
    on([this](const msg::s12280& d) {
        // Without a positive timeout no search is running, so the state stays as it was.
        if (d.timeout() <= 0) return;
        isPeakednessMatching = true;
        EventManager::dispatch(EVENT_PEAKEDNESS_MATCH_BEGIN);
    });
    on([this](const msg::s12281& d) {
        // With another code the search goes on, and the flag must stay set.
        if (d.code() != 1) return;
        isPeakednessMatching = false;
        EventManager::dispatch(EVENT_PEAKEDNESS_MATCH_CANCLE);
    });
    on([this](const msg::s12282& d) {
        if (d.code() != 1) return;
        // The dan reward has a single state inside the record, while the other two kinds have one
        // state for each key in their maps.
        if (d.draw_type() == DanReward) peakednessInfo.set_dan_rw_status(ContestConfig::Claimed);
        if (d.draw_type() == ExploitReward) exploit_rws[d.key()] = ContestConfig::Claimed;
        if (d.draw_type() == JoinReward) fight_cnt_rws[d.key()] = ContestConfig::Claimed;
        checkRewardUpdate();
        EventManager::dispatch(EVENT_PEAKEDNESS_GETREWARD, d);
    });
    on(&PeakednessController::s12283);
    on(&PeakednessController::s12284);
    on(&PeakednessController::s12285);
    on([](const msg::s12287& d) { EventManager::dispatch(EVENT_PEAKEDNESS_SINGLE_SERVER_RANK, d); });
    on([](const msg::s12288& d) { EventManager::dispatch(EVENT_PEAKEDNESS_MULTIPLE_SERVER_RANK, d); });
    on([this](const msg::s12289& d) {
        if (d.code() != 1) return;
        // The bought fight is added here, without asking for the whole record again.
        peakednessInfo.set_surplus_cnt(peakednessInfo.surplus_cnt() + 1);
        checkRewardUpdate();
        EventManager::dispatch(EVENT_PEAKEDNESS_BUY_COUNT, peakednessInfo.surplus_cnt());
    });
    // The dot also depends on the schedule and on whether the feature is open, and both can change
    // without a message of this arena.
    for (const auto& event : {EVNET_ACTIVITY_ICON, EVENT_FUNCTION_OPEN_INIT, EVENT_NEWFUNCTION_UNLOCK})
        on(event, &PeakednessController::checkRewardUpdate);
    on(EVENT_IN_THE_SMALL_HOURS_24, &PeakednessController::c12283);
    // A lost connection leads back to the same field. Who has gone on into another scene by then is not held up.
    on(EVENT_SCENE_MODE_CHANGE, [this](const SceneModeChange& change) {
        // Only a change out of the field counts, not one from the field to the field.
        if (change.lastMode != peakedness || change.mode == peakedness) return;
        // The new mode is captured now and compared after the delay; the window opens only if the
        // role is still in that mode.
        after(kReturns, [mode = change.mode] {
            const bool showsResult = UIManager::getRunningUILayer(kWon) ||
                UIManager::getRunningUILayer(kLost);  // it came late, and would be covered
            if (SceneController::getInstance().sceneMode == mode && !showsResult) UIManager::loadUILayer(kArena, Tag{kTab});
        });
    });
}

void PeakednessController::s12283(const msg::s12283& d) {
    peakednessInfo = d;
    // Must be set before checkRewardUpdate, which does nothing while the record is unknown.
    isKnown_ = true;
    // The maps are rebuilt together with the record, because hasJoinReward and hasExploitReward
    // read only them.
    fight_cnt_rws = kContest.joinStates(d.fight_cnt_rws());
    exploit_rws = kContest.exploitStates(d.exploit_rws());
    checkRewardUpdate();
    EventManager::dispatch(EVENT_PEAKEDNESS_INFO);
}

void PeakednessController::s12284(const msg::s12284& d) {
    isPeakednessMatching = false;  // an opponent was found
    EventManager::dispatch(EVENT_PEAKEDNESS_ENTER, SceneTimes{.end = d.end_ts()});
    // Entering the same fight again passes on the end time, but neither shows the opponent again
    // nor uses up another fight.
    if (d.is_first() != 1) return;
    // The list may contain the own role too, which is left out so that the window shows the
    // opponent.
    for (const msg::PeakRole& fighter : d.kff_roles())
        if (!RoleController::getInstance().isRole(fighter.rid(), fighter.srv_id())) UIManager::loadUILayer(kVersus, fighter);
    // Counted down here at once and held at 0, so a count that is already 0 doesn't turn negative.
    peakednessInfo.set_surplus_cnt(std::max(peakednessInfo.surplus_cnt() - 1, 0));
    checkRewardUpdate();
}

void PeakednessController::s12285(const msg::s12285& d) {
    if (d.is_up_dan() == 1) {
        // The new dan is stored first, since the tip below reads it from the record. If no dan
        // fits the score, the old id stays.
        if (const Value& dan = kContest.danByScore(d.new_scores())) peakednessInfo.set_dan_id(dan["danId"].toInt());
        UIManager::addTipLayer(UIer::create("arena.ArenaPeakednessRankUp", Args(peakednessInfo.dan_id())));
    }
    // Worked out before c12283, whose answer overwrites the old score. From 1200 to 1230 the
    // change is 30. Without a known record it is 0, as the whole score would otherwise appear as
    // the gain.
    const PeakResult result{d, isKnown_ ? d.new_scores() - peakednessInfo.scores() : 0};
    if (d.result() == 1) UIManager::loadUILayer(kWon, result);
    if (d.result() == 2) UIManager::loadUILayer(kLost, result);
    c12283();
}

void PeakednessController::checkRewardUpdate() {
    // Until the first record arrives the dot is left as it is, since the empty record says nothing
    // about fights or rewards.
    if (!isKnown_) return;
    const bool canFight = peakednessInfo.surplus_cnt() > 0 &&
        ActivityController::getInstance().getActivityState(kActivity) == ActivityController::Running;
    // A due reward lights the dot even with no fights left or outside the activity's hours, while
    // fights count only when the activity is running. Three fights left, no reward and no running
    // activity give no dot. A closed feature turns it off in either case.
    TopDuelController::getInstance().setRedPoint(kTab, Hooks::isFunctionOpenById(kFeature) && (canFight || isRewardGet()));
}

void PeakednessController::c12280() { Neter::send<msg::c12280>(); }
void PeakednessController::c12281() { Neter::send<msg::c12281>(); }
void PeakednessController::c12282(int drawType, int key) {
    Neter::send<msg::c12282>([&](auto& r) { r.set_draw_type(drawType), r.set_key(key); });
}
void PeakednessController::c12283() { Neter::send<msg::c12283>(); }
void PeakednessController::c12284() { Neter::send<msg::c12284>(); }
void PeakednessController::c12286() { Neter::send<msg::c12286>(); }
void PeakednessController::c12287(int startIndex, int num) {
    Neter::send<msg::c12287>([&](auto& r) { r.set_start_index(startIndex), r.set_num(num); });
}
void PeakednessController::c12288(int startIndex, int num) {
    Neter::send<msg::c12288>([&](auto& r) { r.set_start_index(startIndex), r.set_num(num); });
}
void PeakednessController::c12289() { Neter::send<msg::c12289>(); }

CONTROLLER(PeakednessController)
OPENING(PeakednessController, c12283)
