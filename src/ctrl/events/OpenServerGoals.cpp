// The goals of the days after the opening: contests, the guild league, what the guild and pets reach, first kills, hunts and couples.
#include <algorithm>

#include "core/config/Hooks.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "core/pop/MainUI.h"
#include "core/system/GetConfig.h"
#include "ctrl/events/OpenServerController.h"

using namespace GameConfig;

namespace {

// Two handlers drive this red dot: s13667 works it out from _rewardList after a claim, s13668
// takes it from the server's answer.
constexpr int kRankRed = 150;

// Fits any request that has a target_id field; c13686 and c13693 go through it.
template <class Request> void claim(int targetId) {
    Neter::send<Request>([targetId](auto& r) { r.set_target_id(targetId); });
}

// A key that is not in the list gives 0, so callers cannot tell a row that is absent from one
// whose status is 0. With two rows of the same key the first one counts.
int statusOf(const auto& list, int key, auto keyOf) {
    const auto found = std::ranges::find(list, key, keyOf);
    return found == list.end() ? 0 : found->status();
}
// Changes the local copy alone, so the red points can be worked out again without asking the
// server for the whole list. An unknown key changes nothing.
void setClaimed(auto& list, int key, auto keyOf) {
    for (auto& one : list)
        if ((one.*keyOf)() == key) one.set_status(OpenServerController::Claimed);
}
bool isAnyDue(const auto& list) {
    return std::ranges::any_of(list, [](const auto& one) { return one.status() == OpenServerController::Due; });
}

}  // namespace

void OpenServerController::followGoals() {
    // --- Contests and the guild league
    on([this](const msg::s13666& d) {
        _rewardList = d.list();
        EventManager::dispatch(EVENT_OPEN_RANK_INFO);
    });
    on([this](const msg::s13667& d) {
        if (d.code() != 1) return Message::showMsg(d.msg());
        // The row has to be marked before the dot is worked out below. With is_get values {1, 0}
        // the dot is on; once the second row is claimed too, the search for a 0 reaches the end
        // and the dot goes off.
        for (msg::RankClaim& reward : _rewardList)
            if (reward.open_id() == d.open_id()) reward.set_is_get(1);
        EventManager::dispatch(EVENT_OPEN_SERVER_RANK_GET_REWARD);
        EventManager::dispatch(
            EVENT_MAINUI_RED_TIPS, {kRankRed, std::ranges::find(_rewardList, 0, &msg::RankClaim::is_get) != _rewardList.end()});
        // The openFcation reward has a second flag, kingIsGet, which the king item shows. It is
        // kept in step here; a claim for another id ends at this line.
        if (d.open_id() != openServerID::openFcation) return;
        kingIsGet = 1;
        EventManager::dispatch(EVENT_OPEN_SERVER_KING_ITEM);
    });
    on([](const msg::s13668& d) {
        // Code 1 is not enough: once no time is left for openRank the dot goes off even if the
        // server still reports a reward.
        EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {kRankRed, d.code() == 1 && Hooks::activityTimeLeft(openServerID::openRank) > 0});
    });
    on([this](const msg::s13669& d) {
        kingIndex = d.index();
        kingIsGet = d.is_get();
        EventManager::dispatch(EVENT_OPEN_SERVER_KING_ITEM);
    });

    // --- Guild and couples
    on([this](const msg::s13685& d) {
        // A goal that is Due but has a rest_num of 0 does not light the point, since nothing is
        // left of it to claim.
        setRedPoint(
            2, std::ranges::any_of(d.list(), [](const msg::GuildGoal& goal) { return goal.status() == Due && goal.rest_num() > 0; }));
        EventManager::dispatch(EVENT_OPEN_SERVER_FACTION_LIST, d);
    });
    // The message is shown for success and failure alike. After a success c13687 is sent, and its
    // answer sets red point 2 again, so this handler does not touch the point itself.
    on([this](const msg::s13686& d) {
        Message::showMsg(d.msg());
        if (d.code() != 1) return;
        EventManager::dispatch(EVENT_OPEN_SERVER_FACTION_ITEM, d);
        c13687();  // is there more to claim?
    });
    // Last step after a guild claim. It overwrites what s13685 worked out for the same point 2.
    on([this](const msg::s13687& d) { setRedPoint(2, d.code() == 1 && isRunning(openServerID::faction)); });
    on([](const msg::s13070& d) { EventManager::dispatch(EVENT_OPEN_SERVER_MARRY_RANK, d); });

    // --- Pets
    const auto petsChanged = [this] {
        EventManager::dispatch(EVENT_OPEN_SERVER_PET_REBATE);
        checkPetRed();
    };
    // petsChanged is copied into the handlers: the local lambda ends with followGoals, while the
    // handlers run later.
    on([this, petsChanged](const msg::s13692& d) {
        _petRebateList = d.list();
        petsChanged();
    });
    on([this, petsChanged](const msg::s13693& d) {
        if (d.code() != 1) return Message::showMsg(d.msg());
        // Marked first, because checkPetRed, called through petsChanged, looks for rows that are
        // still Due.
        setClaimed(_petRebateList, d.target_id(), &msg::PetGoal::target_id);
        petsChanged();
    });

    // --- First kills
    const auto killsChanged = [this] {
        EventManager::dispatch(EVENT_OPEN_SERVER_BOSS_KILL);
        checkBossKillRed();
    };
    on([this, killsChanged](const msg::s14115& d) {
        // Type 1 brings additions, which go behind the kills already known. Other types bring the
        // whole list and replace it; appending those would double the rows.
        constexpr int kNewKill = 1;
        if (d.type() == kNewKill) _bossKillList.MergeFrom(d.list());
        else _bossKillList = d.list();
        killsChanged();
    });
    on([this, killsChanged](const msg::s14116& d) {
        setClaimed(_bossKillList, d.mon_bid(), &msg::FirstKill::mon_bid);
        killsChanged();
    });

    // --- Hunts
    on([this](const msg::s14131& d) {
        // Claimed ids are added to those already known, while the counts overwrite the former ones
        // of the same draw_type. Both must be in place before checkDrawRed, which compares them.
        drawGet.insert(d.rewarded_id().begin(), d.rewarded_id().end());
        for (const msg::HuntCount& hunt : d.draw_times()) drawTimes[hunt.draw_type()] = hunt.draw_times();
        checkDrawRed();
        EventManager::dispatch(EVENT_OPEN_SERVER_DRAW_INFO);
    });
    on([this](const msg::s14132& d) {
        if (!d.code()) return Message::showMsg(d.msg());
        drawGet.insert(d.id());
        EventManager::dispatch(EVENT_OPEN_SERVER_DRAW_ITEM);
        checkDrawRed();
    });
}

// Gives whether the reward can be claimed, its index and the raw is_get. Without a row for openId
// the result is a default RankReward. A row with is_get 0 is claimable until s13667 sets it to 1.
OpenServerController::RankReward OpenServerController::isHaveRewardCanGet(int openId) const {
    const auto reward = std::ranges::find(_rewardList, openId, &msg::RankClaim::open_id);
    if (reward == _rewardList.end()) return {};
    return {reward->is_get() == 0, reward->index(), reward->is_get()};
}

// 0 also stands for a goal the server has not listed, for instance before the first s13692.
int OpenServerController::checkPetCellStatus(int targetId) const { return statusOf(_petRebateList, targetId, &msg::PetGoal::target_id); }
int OpenServerController::checkBossKillCellStatus(int monBid) const { return statusOf(_bossKillList, monBid, &msg::FirstKill::mon_bid); }

// A goal still Due does not light the point once its event has stopped running.
void OpenServerController::checkPetRed() { setRedPoint(5, isAnyDue(_petRebateList) && isRunning(openServerID::petRebate)); }
void OpenServerController::checkBossKillRed() { setRedPoint(7, isAnyDue(_bossKillList) && isRunning(openServerID::bossFirstKill)); }

// Hunt rewards have no status from the server: a row is due when its draw type has been drawn
// often enough and its id is not in drawGet.
void OpenServerController::checkDrawRed() {
    // A reward's id is its position in drawReward, from 1. Moving rows in the table would
    // therefore change which ones count as claimed.
    int id = 0;
    const bool isDue = std::ranges::any_of(GetConfig("open")["drawReward"].items(), [&](const Value& goal) {
        const auto times = drawTimes.find(goal["drawType"].toInt());
        // ++id stands first so that it runs for every row visited, even where the later tests are
        // skipped. If row 2 is claimed, its test stops at once, yet the next row still gets id 3.
        // A draw type without a count is not due.
        return !drawGet.contains(++id) && times != drawTimes.end() && times->second >= goal["drawTimes"].toInt();
    });
    setRedPoint(8, isDue && isRunning(openServerID::draw));
}

// --- Requests

void OpenServerController::c13666() { Neter::send<msg::c13666>(); }
void OpenServerController::c13667(int openId) {
    Neter::send<msg::c13667>([&](auto& r) { r.set_open_id(openId); });
}
void OpenServerController::c13668() { Neter::send<msg::c13668>(); }
void OpenServerController::c13669() { Neter::send<msg::c13669>(); }
void OpenServerController::c13685() { Neter::send<msg::c13685>(); }
void OpenServerController::c13686(int targetId) { claim<msg::c13686>(targetId); }
void OpenServerController::c13687() { Neter::send<msg::c13687>(); }
void OpenServerController::c13070() { Neter::send<msg::c13070>(); }
void OpenServerController::c13692() { Neter::send<msg::c13692>(); }
void OpenServerController::c13693(int targetId) { claim<msg::c13693>(targetId); }
void OpenServerController::c14115() { Neter::send<msg::c14115>(); }
void OpenServerController::c14116(int monBid) {
    Neter::send<msg::c14116>([&](auto& r) { r.set_mon_bid(monBid); });
}
void OpenServerController::c14131() { Neter::send<msg::c14131>(); }
// id is the position in drawReward, from 1, and comes back in s14132 to be put into drawGet.
void OpenServerController::c14132(int id) {
    Neter::send<msg::c14132>([&](auto& r) { r.set_id(id); });
}
