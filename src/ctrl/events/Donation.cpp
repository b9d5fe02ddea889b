/*
 * Mirrors the state of the shared donation: the world's and the role's counts, the cost, and the
 * goals already claimed. s14155 replaces everything, s14156 confirms one's own step and s14157
 * brings a new world count; after each of them the windows get an event and the red dot is worked
 * out again. Bag changes recheck the dot too, because they decide whether the item can be given.
 */
#include "ctrl/events/Donation.h"

#include <algorithm>

#include "core/Controller.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "core/system/GetConfig.h"
#include "ctrl/events/ActivityController.h"
#include "ctrl/events/RechargeActController.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/start/SetController.h"

Donation::Donation() {
    on([this](const msg::s14155& d) {
        donateGroupId = d.group_id();
        ownRewardList = d.personal_reward();
        donateItem = d.donate_item();
        donateGold = d.donate_gold();
        worldDonateTime = d.world_donate_time();
        personalDonateTime = d.personal_donate_time();
        alreadyTakenLists = {d.already_taken_lists().begin(), d.already_taken_lists().end()};
        EventManager::dispatch(EVENT_DAILY_DONATE_REFRESH);
        checkDailyDonateRed();
    });
    on([this](const msg::s14156& d) {
        if (!d.code()) Message::showMsg(d.msg());
        else if (d.type() == DonateClaim) {
            // For a claim, cnt is the goal itself, the same number that getDonateRewardState()
            // looks up.
            alreadyTakenLists.insert(d.cnt());
            EventManager::dispatch(EVENT_DAILY_DONATE_GET_REWARD_REFRESH);
        } else {
            // One's own donation is added here at once. A later s14157 sets the world count
            // outright, so nothing is counted twice.
            ++personalDonateTime, ++worldDonateTime;
            EventManager::dispatch(EVENT_DAILY_DONATE_COMMIT_REFRESH);
        }
        checkDailyDonateRed();
    });
    on([this](const msg::s14157& d) {
        worldDonateTime = d.cnt();
        EventManager::dispatch(EVENT_DAILY_DONATE_WORLD_NUM_REFRESH);
        checkDailyDonateRed();
    });
    on(EVENT_ROLE_BAG_CHANGE_DELAY, &Donation::checkDailyDonateRed);
}

// 0 covers both a goal not yet reached and one already claimed.
int Donation::getDonateRewardState(int goal) const { return goal <= worldDonateTime && !alreadyTakenLists.contains(goal); }

// With goals of 10, 50 and 100 and 60 donations this gives 2. It equals the position of the last
// reached row only if the rows ascend.
int Donation::getCompleteMaxIndex(const Value& goals) const {
    return static_cast<int>(
        std::ranges::count_if(goals.items(), [this](const Value& goal) { return goal["num"].toInt() <= worldDonateTime; }));
}

void Donation::checkDailyDonateRed() {
    const bool isNew = SetController::getInstance().isDailyFirstOpen(GameConfig::DailyRedIds::DailyDonate);
    // The test of bid matters before the first s14155: item and amount are 0 then, and 0 >= 0
    // would light the dot.
    const bool canGive = donateItem.bid() && RoleBagController::getInstance().getBagItemNumByBid(donateItem.bid()) >= donateItem.num();
    // Only rows of type 1 can light the dot; others are skipped even when their number is reached.
    const bool isDue = std::ranges::any_of(GetConfig("daily")["worldDonate"][donateGroupId].items(),
        [this](const Value& goal) { return goal["type"].toInt() == 1 && getDonateRewardState(goal["num"].toInt()) == 1; });
    RechargeActController::getInstance().setRed(25, isNew || canGive || isDue);
}

void Donation::c14155() { Neter::send<msg::c14155>(); }
// goal matters for DonateClaim; for the two kinds of donation it stays 0.
void Donation::c14156(int type, int goal) {
    Neter::send<msg::c14156>([&](auto& r) { r.set_type(type), r.set_cnt(goal); });
}

CONTROLLER(Donation)
ACTIVITY(ActivityIconId::dailyDonate, Donation, c14155)
