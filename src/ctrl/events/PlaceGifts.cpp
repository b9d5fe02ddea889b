/*
 * Keeps the rewards the server sends for each activity and hands them out by place. c13690 asks,
 * s13690 replaces that activity's entry in dailyRank, and the hook builds its result from there.
 */
#include "ctrl/events/PlaceGifts.h"

#include "core/Controller.h"
#include "core/network/Neter.h"
#include "ctrl/events/ActivityController.h"
#include "ctrl/role/RankController.h"

PlaceGifts::PlaceGifts() {
    on([this](const msg::s13690& d) { dailyRank[d.activity_id()] = d.confs(); });
    placeRewards.provide(*this, [this](int activity) {
        PlaceRewards rewards;
        // Before the activity's answer has come, the result is empty.
        if (const auto places = dailyRank.find(activity); places != dailyRank.end())
            for (const msg::PlaceReward& place : places->second) rewards[place.index()] = Reward::list(place.items());
        return rewards;
    });
}

void PlaceGifts::c13690(int id) {
    Neter::send<msg::c13690>([id](auto& r) { r.set_activity_id(id); });
}

CONTROLLER(PlaceGifts)
ACTIVITY(ActivityIconId::dailyTotalRank, PlaceGifts, c13690)
ACTIVITY(ActivityIconId::dailyConsumeRank, PlaceGifts, c13690)
