// What the first places of the day's rankings win: one for recharges, one for spending. The pages ask for it by the hook `placeRewards`.
#pragma once

#include <map>

#include "core/system/Session.h"
#include "rechargeact.pb.h"

class PlaceGifts final : public Ctrl<PlaceGifts> {
public:
    PlaceGifts();

    std::map<int, google::protobuf::RepeatedPtrField<msg::PlaceReward>> dailyRank;  // by activity
    void c13690(int id);
};
