/*
 * Holds the state of the dan soul and its two hints, the next level and the spirits. s12611
 * replaces the state as a whole; the answer to a level-up, s12612, brings at most a message. The
 * hints are worked out again when assets, role level or opened features change, and pass through
 * dispatchRedEvent to SpiritController. The constructor also gives skill tips their unlock data
 * and defines the spirits as a kind of attribute medicine.
 */
#include "ctrl/growth/DanSoulController.h"

#include "core/Controller.h"
#include "core/Opening.h"
#include "core/config/Hooks.h"
#include "core/config/SoulConfig.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "core/pop/Refresh.h"
#include "core/skill/SkillTip.h"
#include "core/system/Language.h"
#include "ctrl/growth/AttrMediController.h"
#include "ctrl/growth/SpiritController.h"
#include "ctrl/role/RoleController.h"
#include "engine/base/Format.h"
#include "weaponsoul.pb.h"

namespace {

constexpr int kFeature = 258, kSpiritUi = 553, kSpiritRule = 55202;

}  // namespace

DanSoulController::DanSoulController() {
    on([this](const msg::s12611& d) {
        danSoulInfo = {d.stage(), d.lev(), d.bid(), d.power(), {d.skill_bids().begin(), d.skill_bids().end()}};
        checkDanSoulRed();
        EventManager::dispatch(EVENT_DAN_SOUL_INFO);
    });
    on([](const msg::s12612& d) {
        if (!d.msg().empty()) Message::showMsg(d.msg());
    });
    // The price of a level is paid from dan_lingli, one of the role's assets.
    on(EVENT_ROLE_ASSETS_CHANGE_DELAY, [this] { checkDanSoulRed(); });
    const Refresh hints(*this, [this] {  // a level opens the feature, and lets the role take more spirits
        AttrMediController::getInstance().checkRed(AttrMediController::DanSoul);
        checkDanSoulRed();
    });
    on(EVENT_ROLE_LEVEL_UP, hints);
    on(EVENT_FUNCTION_OPEN_INIT, hints);
    Hooks::danSoulSkill.provide(*this, [this](int bid) {
        const auto [stage, lev] = SoulConfig::getDanSoulUnLockLev(bid);
        // Whether a skill is unlocked comes from the server's list in danSoulInfo, not from
        // comparing stages; the table only tells where it unlocks.
        return SkillUnlock{.stage = stage, .lev = lev, .isDone = isActSKill(bid)};
    });
    // The kind's condition is the role's level here, which is why the refresh above has to call
    // checkRed for it. Its hint stores the count before it asks for the dot, since isDue reads the
    // stored numbers.
    AttrMediController::getInstance().define(AttrMediController::DanSoul,
        {.feature = kFeature,
            .uiId = kSpiritUi,
            .entries = &SoulConfig::getDanSpiritList,
            .isMet = [](int lev) { return Hooks::roleLevel() >= lev; },
            .lockText = [](int lev) { return fill(Language::get("common", 10), lev); },
            .hint = [this](int count) { redPointInfo[Spirits] = count, dispatchRedEvent(); },
            .title = Language::get("danSoul", 7),
            .rule = kSpiritRule});
}

// The end is reached when the last stage has no row for a further level. If the last stage is 10
// and its rows end at level 5, then 10/5 is the end, as 10/6 is missing; 9/5 is not, whatever
// follows. Stage 0 is ruled out because nothing is known yet.
bool DanSoulController::isMaxStageMaxLev() const {
    return danSoulInfo.stage > 0 && danSoulInfo.stage == SoulConfig::getDanSoulMaxStage() &&
        !SoulConfig::getDanSoulStageLevData(danSoulInfo.stage, danSoulInfo.lev + 1);
}

void DanSoulController::checkDanSoulRed() {
    const Value& row = SoulConfig::getDanSoulStageLevData(danSoulInfo.stage, danSoulInfo.lev);
    // The price stands in the row of the current level, not of the next one, so the last level
    // needs its own test. A missing row gives no hint, and it is tested first, before its price is
    // read.
    redPointInfo[LevUp] = row && Hooks::isFunctionOpenById(kFeature) && !isMaxStageMaxLev() &&
        RoleController::getInstance().roleAssetsVo.dan_lingli >= row["consumeNum"].toInt64();
    dispatchRedEvent();
}

void DanSoulController::dispatchRedEvent() { SpiritController::getInstance().showRedPoint(); }

void DanSoulController::c12611() { Neter::send<msg::c12611>(); }
void DanSoulController::c12612() { Neter::send<msg::c12612>(); }
void DanSoulController::c12613(int bid) {
    Neter::send<msg::c12613>([&](auto& r) { r.set_bid(bid); });
}

CONTROLLER(DanSoulController)
OPENING(DanSoulController, c12611)
