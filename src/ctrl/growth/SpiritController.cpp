/*
 * Holds which spirit weapons are active and at which stage, the points and the shown weapon, all
 * as the server last told them. Requests only send; the state changes when the answer arrives, and
 * answers to activating, resolving, raising and showing are dropped unless their code is 1. The
 * red dot follows from this state, the bag and SoulConfig together, so showRedPoint reckons it
 * afresh after the answers that can change it and when the role's assets change.
 */
#include "ctrl/growth/SpiritController.h"

#include <algorithm>

#include "core/Controller.h"
#include "core/Opening.h"
#include "core/config/Hooks.h"
#include "core/config/ItemConfig.h"
#include "core/config/SoulConfig.h"
#include "core/network/Neter.h"
#include "core/pop/MainUI.h"
#include "ctrl/growth/DanSoulController.h"
#include "ctrl/start/ForceUpController.h"
#include "weaponsoul.pb.h"

namespace {

constexpr int kFeature = 255, kRedTip = 174, kForceUp = 25;

// Goes through the configured weapons and not through eqmList, because a weapon that can be
// activated is not in that list yet.
bool isAnyWeapon(auto fits) {
    return std::ranges::any_of(SoulConfig::getSoulList().items(), [&](const Value& row) { return fits(row["bid"].toInt()); });
}

}  // namespace

SpiritController::SpiritController() {
    on([this](const msg::s13940& d) {
        // The list is rebuilt, so a repeated 13940 leaves no weapon in it twice.
        eqmList.clear();
        for (const auto& weapon : d.eqm_list()) eqmList.push_back({weapon.bid(), weapon.stage()});
        std::ranges::sort(eqmList, {}, &Weapon::bid);
        soulStone = d.soul_stone(), showBid = d.show_bid(), power = d.power();
        showRedPoint();
    });
    on([this](const msg::s13941& d) {
        if (d.code() != 1) return;
        power = d.power();
        eqmList.push_back({d.eqm().bid(), d.eqm().stage()});
        EventManager::dispatch(EVENT_SPIRIT_ACTIVATE_UPDATE);
        showRedPoint();
    });
    on([this](const msg::s13942& d) {
        if (d.code() != 1) return;
        soulStone = d.soul_stone();
        EventManager::dispatch(EVENT_SPIRIT_CONSUME_UPDATE);
        showRedPoint();
    });
    on([this](const msg::s13943& d) {
        if (d.code() != 1) return;
        soulStone = d.soul_stone(), power = d.power();
        // Only a weapon that is already in the list takes the new stage; points and power are
        // taken over even if it is not found.
        const auto risen = std::ranges::find(eqmList, d.eqm().bid(), &Weapon::bid);
        if (risen != eqmList.end()) risen->stage = d.eqm().stage();
        EventManager::dispatch(EVENT_SPIRIT_UPGRADE_UPDATE);
        showRedPoint();
    });
    on([this](const msg::s13944& d) {
        if (d.code() != 1) return;
        // Type 0 sets showBid to 0, while the event still carries the bid from the answer. The red
        // dot is left alone, as none of its checks reads showBid.
        if (d.type() == 0 || d.type() == 1) showBid = d.type() ? d.bid() : 0;
        EventManager::dispatch(EVENT_SPIRIT_CHANGE_UPDATE, d.bid());
    });
    on(EVENT_ROLE_ASSETS_CHANGE, [this] { showRedPoint(); });
}

int SpiritController::checkCurrentSpiritIsActivate(int bid) const {
    const auto found = std::ranges::find(eqmList, bid, &Weapon::bid);
    return found == eqmList.end() ? 0 : found->stage;
}

bool SpiritController::canActivate(int bid) const {
    const Value& row = SoulConfig::getSpiritDataByBid(bid);
    if (!row || checkCurrentSpiritIsActivate(bid)) return false;
    // The stage of the weapon before this one counts as at least 1, so a front level of 1 is met
    // even while that weapon is inactive. With a front level of 3, stage 2 before it fails and
    // stage 3 passes.
    const int before = std::max(checkCurrentSpiritIsActivate(bid - 1), 1);
    return Hooks::bagItemNum(SoulConfig::getItemId(bid)) >= row["cost"].at(1).toInt64() && SoulConfig::getFrontLevel(bid) <= before;
}

bool SpiritController::canRise(int bid) const {
    // Stage 0 means inactive and is a case for canActivate, so the two checks are never both true
    // for one weapon.
    const int stage = checkCurrentSpiritIsActivate(bid);
    return stage > 0 && stage < SoulConfig::getMaxLevelByBid(bid) && soulStone > SoulConfig::getCurrentLevConsumeStone(bid, stage);
}

bool SpiritController::checkActivateRedPoint() const {
    return isAnyWeapon([this](int bid) { return canActivate(bid); });
}
bool SpiritController::checkUpGradeRedPoint() const {
    return isAnyWeapon([this](int bid) { return canRise(bid); });
}
bool SpiritController::checkRoleBagHaveConsumeStone() const { return std::ranges::count(getSoulList(), kConsumed, &Stone::type); }

std::vector<SpiritController::Stone> SpiritController::getSoulList() const {
    std::vector<Stone> held;
    for (const auto& [key, row] : SoulConfig::getSoulStone().entries()) {
        const int bid = row["bid"].toInt();
        // Stones of which the bag holds none are left out.
        if (const int64_t num = Hooks::bagItemNum(bid)) held.push_back({bid, num, ItemConfig::infoOf(bid).type});
    }
    return held;
}

void SpiritController::showRedPoint() {
    const bool isDue = Hooks::isFunctionOpenById(kFeature) &&
        (checkActivateRedPoint() || checkUpGradeRedPoint() || checkRoleBagHaveConsumeStone());
    // The dan soul shares this dot but is not bound to kFeature here, so it can light the dot
    // alone. ForceUpController hears only of the weapons' own part.
    EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {kRedTip, isDue || DanSoulController::getInstance().isDue()});
    ForceUpController::getInstance().setIdList(kForceUp, isDue);
}

void SpiritController::c13940() { Neter::send<msg::c13940>(); }
void SpiritController::c13941(int bid) {
    Neter::send<msg::c13941>([&](auto& r) { r.set_bid(bid); });
}
void SpiritController::c13942(const std::vector<Stone>& stones) {
    Neter::send<msg::c13942>([&](auto& r) {
        for (const Stone& stone : stones) {
            auto* one = r.add_list();
            one->set_bid(stone.bid);
            one->set_num(static_cast<int>(stone.num));
        }
    });
}
void SpiritController::c13943(int bid) {
    Neter::send<msg::c13943>([&](auto& r) { r.set_bid(bid); });
}
void SpiritController::c13944(int bid, int type) {
    Neter::send<msg::c13944>([&](auto& r) { r.set_bid(bid), r.set_type(type); });
}

CONTROLLER(SpiritController)
OPENING(SpiritController, c13940)
