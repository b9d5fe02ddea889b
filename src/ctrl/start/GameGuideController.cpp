/*
 * Starts play guides and remembers which the role is through with. A guide is picked by
 * checkGuideTrigger or named by the server; startGuide opens its layer, or queues it in `waiting_`
 * while another runs, and EVENT_GUIDE_END takes up the queue. s10900 replaces both sets of ids,
 * c10902 adds to them.
 */
#include "ctrl/start/GameGuideController.h"

#include "core/Controller.h"
#include "core/Opening.h"
#include "core/config/GameConfig.h"
#include "core/network/Neter.h"
#include "core/pop/GuideManager.h"
#include "core/pop/MainUI.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "engine/base/Clock.h"
#include "guide.pb.h"

GameGuideController::GameGuideController() {
    provide();
    GuideManager::checkGuildComplete.provide(*this, [this](int id) { return done_.contains(id); });
    on(&GameGuideController::s10900);
    on([this](const msg::s10901& d) { startGuide(d.id()); });
    on(EVENT_GUIDE_END, &GameGuideController::startNext);
}

void GameGuideController::c10900() { Neter::send<msg::c10900>(); }

// The id enters the local set at once, so later checks count it without waiting for the server.
void GameGuideController::c10902(int id, int type) {
    (type ? featureShow_ : done_).insert(id);
    Neter::send<msg::c10902>([&](auto& r) { r.set_id(id), r.set_type(type); });
}

void GameGuideController::s10900(const msg::s10900& d) {
    done_ = {d.ids().begin(), d.ids().end()};
    featureShow_ = {d.shows().begin(), d.shows().end()};
    regTime_ = d.reg_time();
}

int GameGuideController::getRoleRegDay() const {
    constexpr int64_t kDay = 24 * 3600;
    // The offset from UTC is added before dividing, so days change at local midnight: registered
    // at 23:50 and asked at 00:10 gives day 2.
    const auto dayOf = [](int64_t time) { return (time + Clock::local(time).tm_gmtoff) / kDay; };
    return regTime_ ? static_cast<int>(dayOf(GM::getCurServerTime()) - dayOf(regTime_)) + 1 : 1;
}

void GameGuideController::featureShown(int position) {
    if (!isFeatureShown(position)) c10902(position, 1);
}

void GameGuideController::checkGuideTrigger(int kind, int value, int second) {
    for (const auto& [key, row] : GetConfig("guideNew")["data"].entries()) {
        const Value& arge = row["arge"];
        // One entry in `arge` fits whatever `second` is; with two, both must match.
        const bool fits = row["type"].toInt() == kind && !arge.empty() && arge.at(0).toInt() == value &&
            (arge.size() < 2 || arge.at(1).toInt() == second);
        if (const int id = Value(key).toInt(); fits && !done_.contains(id)) return startGuide(id);
    }
}

void GameGuideController::startGuide(int guideId) {
    const Value& row = GetConfig("guideNew")["data"][guideId];
    const auto* dungeon = DungeonService::get();
    // A guide turned down here is dropped; only a running guide sends it to the queue.
    if (row["steps"].empty() || !GetMainUI() || (dungeon && dungeon->isInDungeon() && !row["isDung"].toBool())) return;
    if (GuideManager::isGuideStart()) return waiting_.push_back(guideId);
    if (auto guide = UIer::create("gameguide.GuideLayer", Args(guideId)))
        GetMainUI()->addNode(std::move(guide), GameConfig::UILevel::MESSAGE - 1);
}

void GameGuideController::startNext() {
    // Goes on past guides that startGuide turns down, so they don't hold up those behind them.
    while (!waiting_.empty() && !GuideManager::isGuideStart()) {
        const int next = waiting_.front();
        waiting_.pop_front();
        // An id can be queued twice, or be done while it waits.
        if (!done_.contains(next)) startGuide(next);
    }
}

CONTROLLER(GameGuideController)
OPENING(GameGuideController, c10900)
