/*
 * Keeps the server's list of timed activities and makes each feature ask for its data while its
 * activity has time left. Features register requests by id through define(); s10910 stores the
 * list, tells the icons what changed, then runs the requests of the activities it named, and the
 * event of the small hours runs them again. Other code reads states and times through the getters
 * or the two hooks the constructor provides. The same data decides whether the current scene shows
 * its particle effect.
 */
#include "ctrl/events/ActivityController.h"

#include "controls/ParticleNode.h"
#include "core/Controller.h"
#include "core/Opening.h"
#include "core/config/Hooks.h"
#include "core/network/Neter.h"
#include "core/pop/IconMenu.h"
#include "core/pop/MainUI.h"
#include "core/system/GlobalManager.h"
#include "ctrl/world/SceneController.h"
#include "engine/base/Clock.h"

namespace {

constexpr int kBelowWindows = 99;

std::multimap<int, std::function<void()>>& requests() {
    static std::multimap<int, std::function<void()>> all;
    return all;
}

// It becomes a part of a file's name.
bool isPlainName(std::string_view name) {
    // std::isalnum is undefined for negative values, so each character is taken as unsigned char.
    // An empty name fails.
    return !name.empty() && std::ranges::all_of(name, [](unsigned char c) { return std::isalnum(c) || c == '_'; });
}

}  // namespace

bool ActivityController::addRequest(int id, std::function<void()> request) {
    requests().emplace(id, std::move(request));
    return true;
}

ActivityController::ActivityController() {
    on(&ActivityController::s10910);
    on(&ActivityController::s12510);
    on(EVENT_SCENE_MODE_CHANGE, [this] { checkSceneEffect(); });
    on(EVENT_IN_THE_SMALL_HOURS_24, [this] {  // much of what they give is counted by the day
        for (const auto& [id, request] : requests())
            if (getActivityTime(id) > 0) request();
    });
    Hooks::activityState.provide(*this, [this](int id) { return getActivityState(id); });
    Hooks::activityTimeLeft.provide(*this, [this](int id) { return static_cast<double>(getActivityTime(id)); });
}

int ActivityController::getActivityState(int id) const {
    const auto found = activityDataList.find(id);
    return found == activityDataList.end() ? Idle : found->second.status();
}

int64_t ActivityController::getActivityTime(int id) const {
    const auto found = activityDataList.find(id);
    return found == activityDataList.end() ? 0 : found->second.end_time() - GM::getCurServerTime();
}

int64_t ActivityController::getActivityBeginTime(int id) const {
    const auto found = activityDataList.find(id);
    return found == activityDataList.end() ? 0 : found->second.start_time();
}

std::string ActivityController::getActivityDateStr(int id) const {
    const auto found = activityDataList.find(id);
    if (found == activityDataList.end()) return "";
    const std::tm start = Clock::local(found->second.start_time()), end = Clock::local(found->second.end_time());
    return fmt::format("{:02}月{:02}日到{:02}月{:02}日", start.tm_mon + 1, start.tm_mday, end.tm_mon + 1, end.tm_mday);
}

void ActivityController::s10910(const msg::s10910& d) {
    const auto former = activityDataList;
    const auto isKnown = [&former](const msg::Activity& activity) {
        const auto known = former.find(activity.id());
        return known != former.end() && known->second.status() == activity.status() && known->second.end_time() == activity.end_time();
    };
    // Type 0 brings the whole list, so what it no longer names must go. Other types add or
    // overwrite, and everything they name counts as changed.
    if (d.type() == 0) activityDataList.clear();
    std::vector<ActivityIcon> changed;
    for (const msg::Activity& activity : d.list()) {
        activityDataList[activity.id()] = activity;
        if (d.type() || !isKnown(activity)) changed.push_back({activity.id(), activity.status()});
    }
    // A dropped activity leaves nothing in `changed`; only the size shows it. With 3 known before
    // and 2 of them sent again unaltered, `changed` is empty but 2 != 3.
    const bool isNews = !changed.empty() || former.empty() || activityDataList.size() != former.size();
    if (isNews) EventManager::dispatch(EVNET_ACTIVITY_ICON, changed);  // else it was asked for after a lost connection
    checkSceneEffect();
    for (const msg::Activity& one : d.list())
        if (getActivityTime(one.id()) > 0)
            for (auto [request, end] = requests().equal_range(one.id()); request != end; ++request) request->second();
}

void ActivityController::s12510(const msg::s12510& d) {
    if (d.activity_type() == GameConfig::ActivityIconId::dailySceneEffect)
        for (const msg::MapEffect& map : d.list()) dailyEffMapList_[map.map_bid()] = isPlainName(map.effect_id()) ? map.effect_id() : "";
    checkSceneEffect();
}

void ActivityController::checkSceneEffect() {
    MainUI* screen = GetMainUI();
    if (!screen) return;
    const auto effect = dailyEffMapList_.find(SceneController::getInstance().sceneBid);
    // The map's entry must be found before its name is read. An empty name, which s12510 also
    // stores in place of one that is not plain, shows nothing.
    const bool isShown = getActivityTime(GameConfig::ActivityIconId::dailySceneEffect) > 0 && effect != dailyEffMapList_.end() &&
        !effect->second.empty();
    if (!isShown && sceneEffect_) sceneEffect_->removeFromParent();
    if (!isShown || sceneEffect_) return;
    auto particles = std::make_unique<ParticleNode>();
    particles->setParticleFile(effect->second);
    particles->bind({.top = 0});
    particles->circlePlay();
    // Taken before the move below, which hands the node to the screen; only a weak reference stays
    // here.
    sceneEffect_ = particles.get();
    screen->addNode(std::move(particles), kBelowWindows);
}

void ActivityController::c10910() { Neter::send<msg::c10910>(); }
void ActivityController::c12510(int id) {
    Neter::send<msg::c12510>([&](auto& r) { r.set_activity_type(id); });
}

// c12510 takes one argument and its ACTIVITY line gives none, so define() passes it the activity's
// id.
CONTROLLER(ActivityController)
OPENING(ActivityController, c10910)
ACTIVITY(ActivityIconId::dailySceneEffect, ActivityController, c12510)
