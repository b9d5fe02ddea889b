// The server's schedule of timed activities: which are announced or run, and how long. EVNET_ACTIVITY_ICON tells what has changed.
//
// Whenever an activity has time left, its feature asks for it, and again after midnight or a lost connection: a line each at the
// end of its .cpp file, with the arguments of a request that does not just take the activity's id.
//
//     ACTIVITY(ActivityIconId::dailyTree, WishingTree, c13655)
//     ACTIVITY(MergeServerID::cloudShop, MergeServerController, c13695, 3)
//
// A new activity keeps its id in its own header.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>

#include "activity.pb.h"
#include "core/config/GameConfig.h"
#include "core/system/Session.h"
#include "engine/node/Node.h"

class ActivityController final : public Ctrl<ActivityController> {
public:
    ActivityController();

    enum Status { Idle, Announced = 2, Running };
    std::map<int, msg::Activity> activityDataList;  // by id
    int getActivityState(int id) const;  // Idle for an unknown one
    int64_t getActivityTime(int id) const;  // seconds left until it begins (Announced) or ends; below 0 after that, 0 for an unknown one
    int64_t getActivityBeginTime(int id) const;
    std::string getActivityDateStr(int id) const;  // "02月09日到02月17日"

    void c10910();
    void c12510(int id);  // the effect over maps

    template <class C, class... Taken, class... Given> static bool define(int id, void (C::*request)(Taken...), Given... given) {
        return addRequest(id, [=] {
            if constexpr (sizeof...(Taken) == 1 && sizeof...(Given) == 0) (C::getInstance().*request)(id);
            else (C::getInstance().*request)(given...);
        });
    }

private:
    static bool addRequest(int id, std::function<void()> request);
    void s10910(const msg::s10910& d);
    void s12510(const msg::s12510& d);
    void checkSceneEffect();
    std::map<int, std::string> dailyEffMapList_;  // by map
    Weak<Node> sceneEffect_;
};

#define ACTIVITY(id, Name, ...) ACTIVITY_LINE(__COUNTER__, id, Name, __VA_ARGS__)
#define ACTIVITY_LINE(number, ...) ACTIVITY_CALL(number, __VA_ARGS__)
#define ACTIVITY_CALL(number, id, Name, method, ...)                                     \
    [[maybe_unused]] static const bool activity##number = [] {                           \
        using namespace GameConfig;                                                      \
        return ActivityController::define(id, &Name::method __VA_OPT__(, ) __VA_ARGS__); \
    }();
