// A group buy: three goods, each paid from another purse. What all players buy of one of them fills its bar, and whoever took part
// claims the rewards on it.
//
//     struct CrossServerGroupBuy final : GroupBuyWindow {
//         CrossServerGroupBuy() : GroupBuyWindow(557, "跨服团购", [](int id, int count) { cross().c14107(id, count); }) {
//             on([this](const msg::s14106&) { answered(); });
//             ...
//         }
//         void show() { showOffers(offers, spent, end); }   // again after every change
//     };
#pragma once

#include "controls/Goals.h"
#include "controls/Goods.h"
#include "core/pop/AskOnce.h"

struct GroupOffer {
    int id = 0;  // in requests
    std::string name = {};  // else that of the item
    Goods goods;  // `buy` sends the request: the window has looked into the purse
    int64_t count = 0;  // bought by all
    std::vector<Goal> goals = {};  // by that count
};

class GroupBuyWindow : public UIer {
protected:
    using Claim = std::function<void(int id, int count)>;
    GroupBuyWindow(int uiId, std::string_view title, Claim claim);
    void showOffers(std::vector<GroupOffer> offers, int64_t spent, int64_t end);  // from the left; gold spent; when the period is over
    void answered() const { ask_.answered(); }  // a purchase

private:
    void choose(size_t at);
    void show(size_t at);
    bool hasDue(size_t at) const;
    std::vector<GroupOffer> offers_;
    size_t shown_ = 0;
    bool isChosen_ = false;  // by the player, until the last reward there is claimed; else the first with something to claim shows
    GoalBar bar_;
    const AskOnce ask_{*this};
    Timer time_;
};
