/*
 * Keeps the eggs, their prices and the rewards for the number broken. A full state comes with
 * s14140; the answers to breaking, refreshing and claiming then amend it and tell the window by
 * events. Dot 180 is lit while a reward can be claimed and the activity runs.
 */
#include "ctrl/events/GoldenEggs.h"

#include <algorithm>

#include "core/Controller.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "core/pop/MainUI.h"
#include "ctrl/events/ActivityController.h"
#include "ctrl/events/RechargeActController.h"
#include "login.pb.h"

using GameConfig::ActivityIconId::smashEgg;

GoldenEggs::GoldenEggs() {
    on([this](const msg::s14140& d) {
        dailySmashEggsEndTs = d.end_ts();
        dailySmashEggsNextRefreshTs = d.next_free_refresh_ts();
        dailySmashEggsRefreshNum = d.free_refresh_times();
        dailySmashEggsTotalAmashNum = d.break_times();
        dailySmashEggsList = d.eggs();
        // Claims are known by their count, so a set makes a repeated one harmless.
        dailySmashGetList = {d.reward().begin(), d.reward().end()};
        dailySmashShowItemList = d.show_items();
        dailySmashRewardList = d.egg_rewards();
        refreshGold = d.refresh_gold();
        breakGold = d.break_gold();
        EventManager::dispatch(EVENT_DAILY_REFRESH_EGGS);
        checkSmashEggRedPoint();
    });
    on([this](const msg::s14141& d) {
        // A code of 0 is a refusal: its message is shown and the state stays as it was.
        if (!d.code()) return Message::showMsg(d.msg());
        // The answer lists only the broken eggs, so their status is copied over by id and the
        // others stay.
        for (const msg::Egg& broken : d.eggs())
            for (msg::Egg& egg : dailySmashEggsList)
                if (egg.id() == broken.id()) egg.set_status(broken.status());
        // With 5 broken before and 3 now, the total is 8, which makes rewards up to count 8
        // claimable.
        dailySmashEggsTotalAmashNum += d.eggs_size();
        EventManager::dispatch(EVENT_DAILY_SMASH_EGGS_REFRESH, d);
        checkSmashEggRedPoint();
    });
    on([this](const msg::s14142& d) {
        if (!d.code()) return Message::showMsg(d.msg());
        dailySmashEggsList = d.eggs();
        dailySmashEggsRefreshNum = d.refresh_time();
        EventManager::dispatch(EVENT_DAILY_REFRESH_EGGS);
    });
    on([this](const msg::s14145& d) {  // which count it answers, only the order tells
        if (claims_.empty()) return;
        const int count = claims_.front();
        claims_.pop_front();
        // The count was taken off the queue before this test, because a refusal answers a request
        // too. Left in, it would be credited to the next answer.
        if (!d.code()) return Message::showMsg(d.msg());
        dailySmashGetList.insert(count);
        EventManager::dispatch(EVENT_DAILY_GET_REWARD_REFRESH, count);
        checkSmashEggRedPoint();
    });
    on([this](const msg::s10102&) { claims_.clear(); });  // a new connection: what was under way on the former one stays unanswered
    on(EVNET_ACTIVITY_ICON, &GoldenEggs::checkSmashEggRedPoint);
    RechargeActController::getInstance().addIcon("BtnZaJinDan", smashEgg);
}

int GoldenEggs::checkRewardCellStatus(int count) const {
    // Claimed is tested first, since a claimed count is also a reached one. With 8 broken, an
    // unclaimed reward for 8 gives 1 and one for 10 gives 0.
    return dailySmashGetList.contains(count) ? 2 : count <= dailySmashEggsTotalAmashNum ? 1 : 0;
}

void GoldenEggs::checkSmashEggRedPoint() {
    constexpr int kRed = 180;
    const bool isDue = std::ranges::any_of(
        dailySmashRewardList, [this](const msg::EggReward& row) { return checkRewardCellStatus(row.cnt()) == 1; });
    EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {kRed, isDue && Hooks::activityTimeLeft(smashEgg) > 0});
}

void GoldenEggs::c14140() { Neter::send<msg::c14140>(); }
void GoldenEggs::c14141(const std::vector<int>& ids) {
    Neter::send<msg::c14141>([&](auto& r) { r.mutable_id_list()->Assign(ids.begin(), ids.end()); });
}
void GoldenEggs::c14142(int type) {
    Neter::send<msg::c14142>([type](auto& r) { r.set_type(type); });
}
void GoldenEggs::c14143() { Neter::send<msg::c14143>(); }
void GoldenEggs::c14145(int count) {
    // The answer doesn't name its count, so requests are queued in the order they are sent; a
    // claim sent by another way would shift the pairing.
    claims_.push_back(count);
    Neter::send<msg::c14145>([count](auto& r) { r.set_cnt(count); });
}

CONTROLLER(GoldenEggs)
ACTIVITY(ActivityIconId::smashEgg, GoldenEggs, c14140)
