// Golden eggs, each with something inside. EVENT_DAILY_REFRESH_EGGS; EVENT_DAILY_SMASH_EGGS_REFRESH brings the broken ones as
// msg::s14141, EVENT_DAILY_GET_REWARD_REFRESH the claimed count, an int. The records of c14143 are the window's own matter (msg::s14143).
#pragma once

#include <cstdint>
#include <deque>
#include <set>
#include <vector>

#include "core/system/Session.h"
#include "rechargeact.pb.h"

class GoldenEggs final : public Ctrl<GoldenEggs> {
public:
    GoldenEggs();

    template <class T> using List = google::protobuf::RepeatedPtrField<T>;
    int64_t dailySmashEggsEndTs = 0, dailySmashEggsNextRefreshTs = 0;
    int dailySmashEggsRefreshNum = 0;  // free ones left
    int dailySmashEggsTotalAmashNum = 0;  // broken so far
    List<msg::Egg> dailySmashEggsList;
    std::set<int> dailySmashGetList;  // what was claimed, by its count
    List<msg::ShownItem> dailySmashShowItemList;
    List<msg::EggReward> dailySmashRewardList;
    int refreshGold = 0, breakGold = 0;
    bool _isBarrage = true;  // the records scroll over the window
    int checkRewardCellStatus(int count) const;  // 0 not reached, 1 claimable, 2 claimed

    void c14140();
    void c14141(const std::vector<int>& ids);  // breaks them
    void c14142(int type);  // other eggs; 0: free, 1: for gold
    void c14143();
    void c14145(int count);  // claims

private:
    void checkSmashEggRedPoint();
    std::deque<int> claims_;  // on their way
};
