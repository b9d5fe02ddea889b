/*
 * Carries the riddle messages between server and window, and runs the button and dot 20. Only the
 * current question and the rank rewards are kept; the standing, ranking and status go out with
 * their events and are not stored. The button depends on the activity's state and the player's
 * level, the dot on the day's first opening.
 */
#include "ctrl/events/LanternRiddles.h"

#include <algorithm>

#include "core/Controller.h"
#include "core/network/Neter.h"
#include "core/pop/EventIcon.h"
#include "core/system/GlobalManager.h"
#include "ctrl/events/ActivityController.h"
#include "ctrl/events/RechargeActController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/start/SetController.h"

using namespace GameConfig;

LanternRiddles::LanternRiddles() {
    // The question is stored before the event goes out, so listeners can read either the members
    // or the message.
    on([this](const msg::s13636& d) {
        dailyLanternQuesBid = d.ques_bid();
        dailyLanternQuesSeq = d.ques_seq();
        dailyLanternQuesNum = d.ques_num();
        dailyLanternQuesTs = d.ques_end_ts();
        EventManager::dispatch(EVENT_DAILY_LANTERN_RIDDLE_QUES, d);
    });
    on([this](const msg::s13637& d) {
        EventManager::dispatch(EVENT_DAILY_LANTERN_RIDDLE_INFO, d);
        // A new standing can change the places, so the ranking is asked for right after it.
        c13638();
    });
    on([](const msg::s13638& d) { EventManager::dispatch(EVENT_DAILY_LANTERN_RIDDLE_RANK, d); });
    on([this](const msg::s13640& d) {
        dailyLanternRiddle = {d.confs().begin(), d.confs().end()};
        // Puts the best places first; rewards with the same rank_min keep the server's order.
        std::ranges::stable_sort(dailyLanternRiddle, {}, &msg::RankReward::rank_min);
    });
    on([](const msg::s13641& d) { EventManager::dispatch(EVENT_DAILY_LANTERN_RIDDLE_STATUS, d); });
    for (const auto event : {EVENT_DAILY_RED_UPDATE, EVNET_ACTIVITY_ICON}) on(event, &LanternRiddles::checkLanternRiddleRed);
    for (const auto event : {EVNET_ACTIVITY_ICON, EVENT_FUNCTION_OPEN_INIT}) on(event, &LanternRiddles::showIcon);
    // The level decides whether the button shows, so reaching level 100 must bring it up without
    // waiting for an activity change.
    on(EVENT_ROLE_LEVEL_UP, &LanternRiddles::showIcon);
}

void LanternRiddles::checkLanternRiddleRed() {
    RechargeActController::getInstance().setRed(20, SetController::getInstance().isDailyFirstOpen(DailyRedIds::DailyLanternRiddle));
}

void LanternRiddles::showIcon() {
    constexpr int kLev = 100;
    const auto& schedule = ActivityController::getInstance();
    const int state = schedule.getActivityState(ActivityIconId::dailyLanternRiddle);
    // Shown both while announced and while running, but from level 100 only: at 99 it stays
    // hidden.
    EventIcon{.button = "BtnCaiDengMi",
        .isShown = state != ActivityController::Idle && RoleController::getInstance().roleBaseVo.lev >= kLev,
        .end = GM::getCurServerTime() + schedule.getActivityTime(ActivityIconId::dailyLanternRiddle),
        .color = state == ActivityController::Announced ? Color{255, 84, 84, 255} : Color{90, 226, 166, 255}}
        .show();
}

void LanternRiddles::c13636() { Neter::send<msg::c13636>(); }
void LanternRiddles::c13637() { Neter::send<msg::c13637>(); }
void LanternRiddles::c13638() { Neter::send<msg::c13638>(); }
// The answer goes out as typed; judging it is left to the server.
void LanternRiddles::c13639(const std::string& answer) {
    Neter::send<msg::c13639>([&](auto& r) { r.set_msg(answer); });
}
void LanternRiddles::c13640() { Neter::send<msg::c13640>(); }
void LanternRiddles::c13641() { Neter::send<msg::c13641>(); }

CONTROLLER(LanternRiddles)
ACTIVITY(ActivityIconId::dailyLanternRiddle, LanternRiddles, c13636)
ACTIVITY(ActivityIconId::dailyLanternRiddle, LanternRiddles, c13640)
