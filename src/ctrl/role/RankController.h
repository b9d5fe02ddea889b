// The ranking boards. Whoever shows one asks for its pages and hears all answers, also those that others asked for.
#pragma once

#include <map>
#include <vector>

#include "core/config/Hooks.h"
#include "core/item/Reward.h"
#include "core/system/Session.h"

// What the places of an activity's ranking win, by the order of the places.
using PlaceRewards = std::map<int, std::vector<Reward>>;
inline Hook<PlaceRewards(int activityId)> placeRewards{{}};  // by PlaceGifts

class RankController final : public Ctrl<RankController> {
public:
    RankController();

    // `type`: a GameConfig::RankType.
    void c11800(int type, int page);  // from 1; comes with EVENT_RANK: msg::s11800
    void c11805(int type);  // the own standing; comes with EVENT_OPEN_SERVER_RANK: msg::s11805
};
