/*
 * Holds the finished guides, the features already shown and the registration time, all three
 * replaced whenever s10900 arrives in answer to c10900. Finished guides answer
 * GuideManager::checkGuildComplete, so other code can ask without knowing this controller.
 */
#include "ctrl/GameGuideController.h"

#include "core/Controller.h"
#include "core/Opening.h"
#include "core/network/Neter.h"
#include "core/system/GlobalManager.h"
#include "core/system/GuideManager.h"
#include "engine/base/Clock.h"
#include "guide.pb.h"

GameGuideController::GameGuideController() {
    provide();
    GuideManager::checkGuildComplete.provide(*this, [this](int id) { return done_.contains(id); });
    on(&GameGuideController::s10900);
    on([this](const msg::s10901& d) { startGuide(d.id()); });
}

void GameGuideController::c10900() { Neter::send<msg::c10900>(); }

void GameGuideController::c10902(int id, int type) { Neter::send<msg::c10902>([&](auto& r) { r.set_id(id), r.set_type(type); }); }

void GameGuideController::s10900(const msg::s10900& d) {
    done_ = {d.ids().begin(), d.ids().end()};
    featureShow_ = {d.shows().begin(), d.shows().end()};
    regTime_ = d.reg_time();
}

int GameGuideController::getRoleRegDay() const {
    constexpr int64_t kDay = 24 * 3600;
    // Shifts by the local offset valid at that time, so that days change at local midnight.
    // Registered at 23:00, the role is in day 2 at 00:30, not after 24 hours.
    const auto dayOf = [](int64_t time) { return (time + Clock::local(time).tm_gmtoff) / kDay; };
    // Without a registration time the answer is day 1.
    return regTime_ ? static_cast<int>(dayOf(GM::getCurServerTime()) - dayOf(regTime_)) + 1 : 1;
}

void GameGuideController::featureShown(int position) {
    // The insertion succeeds once for a position, so repeated calls send nothing more.
    if (featureShow_.insert(position).second) c10902(position, 1);
}

void GameGuideController::checkGuideTrigger(int, int, int) {}
void GameGuideController::startGuide(int) {}

CONTROLLER(GameGuideController)
OPENING(GameGuideController, c10900)
