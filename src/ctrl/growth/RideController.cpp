/*
 * Holds the mount's stage, level, worn look and power, along with the stars of the looks the
 * player owns, as the server's 126xx replies report them. s12601 replaces the whole state, while
 * the other handlers change parts of it. Changes that can affect what is available end in
 * dispatchRedEvent, which joins training, looks and the medicine count handed in by
 * AttrMediController into one red point.
 */
#include "ctrl/growth/RideController.h"

#include <algorithm>

#include "core/Controller.h"
#include "core/Opening.h"
#include "core/config/Hooks.h"
#include "core/config/MountConfig.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "core/pop/MainUI.h"
#include "core/skill/SkillTip.h"
#include "core/system/Language.h"
#include "ctrl/growth/AttrMediController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/start/ForceUpController.h"
#include "engine/base/Format.h"
#include "ride.pb.h"

namespace {

constexpr int kFeature = 190, kRedTip = 108, kLooks = 1, kMedicines = 2;
constexpr int kWayTrain = 13;  // to more power

}  // namespace

RideController::RideController() {
    provide();
    on(&RideController::s12601);
    on(&RideController::s12604);
    on(&RideController::s12605);
    on(&RideController::s12607);
    // Training and raising a look both cost items, so a changed bag can switch the red point
    // either way.
    on(EVENT_ROLE_BAG_CHANGE_DELAY, [this] { dispatchRedEvent(); });
    Hooks::mountSkill.provide(
        *this, [this](int bid) { return SkillUnlock{.stage = MountConfig::getSkillUnLockStage(bid), .isDone = isHaveSKill(bid)}; });
    // Medicines are keyed by mount stage. Their count arrives through hint and is kept in
    // redPointInfo until the next one.
    AttrMediController::getInstance().define(AttrMediController::Mount,
        {.feature = kFeature,
            .uiId = 214,
            .entries = &MountConfig::getMonsterSoulData,
            .isMet = [this](int stage) { return rideInfo.stage >= stage; },
            .lockText = [](int stage) { return fill(Language::get("ride", 17), MountConfig::getMountNameByStage(stage)); },
            .hint = [this](int count) { redPointInfo[kMedicines] = count, dispatchRedEvent(); },
            .title = Language::get("ride", 16),
            .rule = 45003});
}

const RideController::RideStar* RideController::getRideStarData(int bid) const {
    const auto it = looks_.find(bid);
    return it == looks_.end() ? nullptr : &it->second;
}

bool RideController::isRideAct(int bid) const {
    const int stage = MountConfig::getMountBaseData(bid)["stage"].toInt();
    // A look is active if it is owned or if its stage has been reached: at mount stage 5 a look of
    // stage 3 is active, one of stage 6 is not. Stage 0 never counts as reached.
    return getRideStarData(bid) || (stage > 0 && stage <= rideInfo.stage);
}

bool RideController::isHaveSKill(int bid) const {
    const int stage = MountConfig::getSkillUnLockStage(bid);
    // An unlock stage of 0 must be ruled out first, or the comparison would hold even before the
    // mount has a stage.
    return stage > 0 && rideInfo.stage >= stage;
}

bool RideController::isStageMax() const {
    // The last level is one below getStageMaxLev: if that gives 10, level 9 is already the end.
    // This matters only in a stage that has none after it.
    return rideInfo.stage > 0 && !MountConfig::getMountBaseDataByStage(rideInfo.stage + 1) &&
        rideInfo.lev >= MountConfig::getStageMaxLev(rideInfo.stage) - 1;
}

bool RideController::checkTrainStatus() const {
    const Value row = MountConfig::getMountStageLevData(rideInfo.stage, rideInfo.lev);
    // The row is tested before its fields are read, so a stage and level without one simply cannot
    // be trained.
    return row && !isStageMax() && Hooks::bagItemNum(row["itemBid"].toInt()) >= row["itemNum"].toInt();
}

std::map<int, double> RideController::getRideTotalAddAttr(int stage, int lev, const std::vector<int>& bids) const {
    return MountConfig::getTotalAttr(stage, lev, bids);
}

void RideController::dispatchRedEvent() {
    // Only the looks are counted anew; the medicines keep the number last given by hint.
    redPointInfo[kLooks] = 0;
    for (const Value& row : MountConfig::getMountListByType(MountConfig::Activity)) {
        const int bid = row["bid"].toInt();
        const RideStar* look = getRideStarData(bid);
        // The whole condition is added as 0 or 1. A look at 2 stars needs a row for star 3, one
        // not yet owned a row for star 0, so a look at its last star adds nothing.
        redPointInfo[kLooks] += Hooks::bagItemNum(row["itemBid"].toInt()) > 0 &&
            MountConfig::getMountStarDataByStar(bid, look ? look->star + 1 : 0);
    }
    const bool isDue = rideInfo.stage > 0 &&
        (checkTrainStatus() || std::ranges::any_of(redPointInfo, [](const auto& red) { return red.second > 0; }));
    if (Hooks::isFunctionOpenById(kFeature))
        ForceUpController::getInstance().setIdList(kWayTrain, rideInfo.stage > 0 && checkTrainStatus());
    EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {kRedTip, isDue});
}

// The role's mountBid and rideInfo.bid have to stay equal, so both are set here together.
void RideController::wear(int bid) { RoleController::getInstance().mountBid = rideInfo.bid = bid; }

void RideController::s12601(const msg::s12601& d) {
    // The new stage must be in place before checkRed, because isMet compares against it. Clearing
    // looks_ drops those the server no longer lists.
    rideInfo = {d.stage(), d.lev(), d.exp(), d.bid(), d.power()};
    looks_.clear();
    for (const auto& look : d.looks()) looks_[look.bid()] = {look.star(), look.star_progress()};
    wear(d.bid());
    AttrMediController::getInstance().checkRed(AttrMediController::Mount);
    dispatchRedEvent();
}

void RideController::s12604(const msg::s12604& d) { d.code() == 1 ? wear(d.bid()) : Message::showMsg(d.msg()); }

void RideController::s12605(const msg::s12605& d) {
    if (!d.code()) {
        if (!d.msg().empty()) Message::showMsg(d.msg());
        return;
    }
    // The stages are compared before rideInfo is overwritten. Medicines depend on the stage, so a
    // mere rise in level needs no new check of them. The worn look is carried over from the old
    // state.
    const bool isRisen = d.stage() > rideInfo.stage;
    rideInfo = {d.stage(), d.lev(), d.exp(), rideInfo.bid, d.power()};
    if (isRisen) AttrMediController::getInstance().checkRed(AttrMediController::Mount);
    dispatchRedEvent();
}

void RideController::s12607(const msg::s12607& d) {
    if (d.code() != 1) return Message::showMsg(d.msg());
    // Adds a look just gained or updates the stars of one already owned.
    looks_[d.look().bid()] = {d.look().star(), d.look().star_progress()};
    rideInfo.power = d.power();
    dispatchRedEvent();
}

void RideController::c12601() { Neter::send<msg::c12601>(); }
void RideController::c12602() { Neter::send<msg::c12602>(); }
void RideController::c12603() { Neter::send<msg::c12603>(); }
// Nothing is worn ahead of the reply: the look changes when s12604 grants it.
void RideController::c12604(int bid) {
    Neter::send<msg::c12604>([&](auto& r) { r.set_bid(bid); });
}
void RideController::c12605(int autoBuy, int kind) {
    Neter::send<msg::c12605>([&](auto& r) { r.set_auto_buy(autoBuy), r.set_type(kind); });
}
void RideController::c12607(int bid, int isAct) {
    Neter::send<msg::c12607>([&](auto& r) { r.set_bid(bid), r.set_is_act(isAct); });
}
void RideController::c12609(int isAuto) {
    Neter::send<msg::c12609>([&](auto& r) { r.set_is_auto(isAuto); });
}

CONTROLLER(RideController)
OPENING(RideController, c12601)
