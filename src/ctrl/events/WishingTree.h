// The tree that all players water together. EVENT_DAILY_TREE.
#pragma once

#include <set>

#include "core/system/Session.h"
#include "rechargeact.pb.h"

class WishingTree final : public Ctrl<WishingTree> {
public:
    WishingTree();

    template <class T> using List = google::protobuf::RepeatedPtrField<T>;
    List<msg::TreeStage> dailyTreeShow;
    List<msg::TimesReward> dailyTreeList;
    std::set<int> dailyTreeGet;  // what was claimed, by its goal
    msg::ItemCost dailyTreeUpItem;  // what one action costs
    int dailyTreeUpGold = 0;
    int dailyTreeTimes = 0, dailyTreeTimesOwn = 0;  // actions of all players, and the own ones
    int dailyTreeMinTimes = 0;  // own ones that a claim needs

    enum TreeStep { TreeByItem, TreeByGold, TreeClaim };
    void c13655();
    void c13656(int type, int arg = 0);  // arg: the goal to claim

private:
    void checkDailyTreeRed();
};
