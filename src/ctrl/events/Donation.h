// What all players donate together. EVENT_DAILY_DONATE_REFRESH, _GET_REWARD_REFRESH, _COMMIT_REFRESH and _WORLD_NUM_REFRESH.
#pragma once

#include <set>

#include "core/system/Session.h"
#include "engine/base/Value.h"
#include "rechargeact.pb.h"

class Donation final : public Ctrl<Donation> {
public:
    Donation();

    int donateGroupId = 0;  // its goals: worldDonate in the table daily
    google::protobuf::RepeatedPtrField<msg::RewardItem> ownRewardList;
    msg::ItemCost donateItem;
    int donateGold = 0;
    int worldDonateTime = 0, personalDonateTime = 0;
    std::set<int> alreadyTakenLists;  // what was claimed, by its goal
    int getDonateRewardState(int goal) const;  // 1: claimable
    int getCompleteMaxIndex(const Value& goals) const;  // how many of those rows are reached

    enum DonateStep { DonateItem, DonateGold, DonateClaim };
    void c14155();
    void c14156(int type, int goal = 0);
    void checkDailyDonateRed();  // also for the page, after it has marked the day's first opening
};
