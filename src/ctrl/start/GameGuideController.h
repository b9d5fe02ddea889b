// The play guides of the table `guideNew`: what a guide waits for happens, a frame and a bubble lead to the control to be
// tapped, and the role is through with it for good. GuideManager tells the one that runs what the player does.
//
//     if (auto* guides = GuideService::get()) guides->checkGuideTrigger(GuideTriggerType::NewFunction, openId);
#pragma once

#include <deque>
#include <set>

#include "core/scene/Services.h"
#include "core/system/Session.h"

namespace msg {
class s10900;
class s10901;
}

class GameGuideController final : public Ctrl<GameGuideController>, public GuideService {
public:
    GameGuideController();
    void checkGuideTrigger(int kind, int value, int second = 0) override;
    void startGuide(int guideId);
    int getRoleRegDay() const;  // the role's days in the game, 1 on the first

    // --- Presented features, by their place in the table openFeatures
    bool isFeatureShown(int position) const { return featureShow_.contains(position); }
    void featureShown(int position);

    void c10900();  // the guides that the role has been through
    void c10902(int id, int type = 0);  // one more; type 1: a presented feature

private:
    void s10900(const msg::s10900& d);
    void startNext();
    std::deque<int> waiting_;  // while another one runs
    std::set<int> done_, featureShow_;
    int64_t regTime_ = 0;
};
