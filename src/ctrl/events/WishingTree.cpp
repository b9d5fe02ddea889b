/*
 * Keeps a copy of the server's state of the shared tree and derives one red dot from it. s13655
 * replaces the whole state, while s13656 and s13657 patch single fields of it. These answers and a
 * delayed change of the bag lead to checkDailyTreeRed, which reads the fields, so they must be set
 * before it runs.
 */
#include "ctrl/events/WishingTree.h"

#include <algorithm>

#include "core/Controller.h"
#include "core/network/Neter.h"
#include "ctrl/events/ActivityController.h"
#include "ctrl/events/RechargeActController.h"
#include "ctrl/items/RoleBagController.h"

WishingTree::WishingTree() {
    const auto changed = [this] {
        EventManager::dispatch(EVENT_DAILY_TREE);
        checkDailyTreeRed();
    };
    on([this](const msg::s13655& d) {
        dailyTreeUpItem = d.up_item();
        dailyTreeUpGold = d.up_gold();
        dailyTreeTimes = d.curr_times();
        dailyTreeTimesOwn = d.single_cnt();
        dailyTreeShow = d.tree_show();
        dailyTreeList = d.reward();
        dailyTreeMinTimes = d.private_cnt();
        dailyTreeGet = {d.take_list().begin(), d.take_list().end()};
        checkDailyTreeRed();
    });
    on([this, changed](const msg::s13656& d) {
        // A claim only marks its goal as taken. The other types are actions, which count for the
        // role and for the total of all players alike.
        if (d.type() == TreeClaim) dailyTreeGet.insert(d.arg());
        else ++dailyTreeTimesOwn, ++dailyTreeTimes;
        changed();
    });
    on([this, changed](const msg::s13657& d) {
        dailyTreeTimes = d.times();
        changed();
    });
    on(EVENT_ROLE_BAG_CHANGE_DELAY, &WishingTree::checkDailyTreeRed);
}

void WishingTree::checkDailyTreeRed() {
    constexpr int kWater = 35008, kEnough = 5;
    // The own actions open the claims, but the goals are measured by the total. With
    // dailyTreeMinTimes 5, a total of 100 and an unclaimed goal of 50, 4 own actions leave it
    // closed and the fifth makes it due.
    const bool isDue = dailyTreeTimesOwn >= dailyTreeMinTimes && std::ranges::any_of(dailyTreeList, [this](const msg::TimesReward& row) {
        return row.times() <= dailyTreeTimes && !dailyTreeGet.contains(row.times());
    });
    RechargeActController::getInstance().setRed(6, isDue || RoleBagController::getInstance().getBagItemNumByBid(kWater) >= kEnough);
}

void WishingTree::c13655() { Neter::send<msg::c13655>(); }
void WishingTree::c13656(int type, int arg) {
    Neter::send<msg::c13656>([&](auto& r) { r.set_type(type), r.set_arg(arg); });
}

CONTROLLER(WishingTree)
ACTIVITY(ActivityIconId::dailyTree, WishingTree, c13655)
