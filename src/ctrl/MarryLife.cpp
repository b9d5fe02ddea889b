// What a couple shares: heart lock, love box, dungeon and babies.
#include "core/config/MarryConfig.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "ctrl/MarryController.h"

// Registers the handlers for the couple's shared state. They store first and then check red dots
// or dispatch, so that whoever reads the controller from there finds the new values.
void MarryController::followLife() {
    on([this](const msg::s13050& d) {
        heartLockInfo = d.lock();
        objHeartLockLev = d.obj_lev();
        checkMarryTitleRed();
        dispatchRedEvent();
        EventManager::dispatch(EVENT_MARRY_HEARTLOCK_UPDATE);
    });
    // The whole message is kept and the next one replaces it.
    on([this](const msg::s13055& d) { loveBox = d; });
    on([this](const msg::s13066& d) { dungTimes = d.times(); });
    on([this](const msg::s13067& d) { dungBuyTimes = d.times(); });
    on([this](const msg::s13074& d) {
        // The message carries the full list, so babies missing from it have to go.
        marryBabys.clear();
        for (const msg::Baby& baby : d.babies()) marryBabys[baby.bid()] = baby;
        showBabyBid = d.show_bid();
        checkMarryTitleRed();
        dispatchRedEvent();
    });
}

int MarryController::heartLockLev() const {
    // Turns stage and level into one running level, with stages counted from 1. With 10 levels to
    // a stage, stage 3 at level 4 gives (3 - 1) * 10 + 4 = 24. A lock that is not active gives 0.
    const int levels = MarryConfig::getMiscCnfByKey("marry_heart_locket_lev").toInt();
    return isActHeartLock() ? (heartLockInfo.stage() - 1) * levels + heartLockInfo.lev() : 0;
}

bool MarryController::checkBabyRedByBid(int) const { return false; }

// These requests leave the local state alone; it changes when the messages handled in followLife
// arrive.
void MarryController::c13051() { Neter::send<msg::c13051>(); }
void MarryController::c13052(int num) { Neter::send<msg::c13052>([&](auto& r) { r.set_num(num); }); }
void MarryController::c13055() { Neter::send<msg::c13055>(); }
void MarryController::c13056(int type) { Neter::send<msg::c13056>([&](auto& r) { r.set_type(type); }); }
void MarryController::c13057() { Neter::send<msg::c13057>(); }
void MarryController::c13058() { Neter::send<msg::c13058>(); }
void MarryController::c13062() { Neter::send<msg::c13062>(); }
void MarryController::c13063() { Neter::send<msg::c13063>(); }
void MarryController::c13065(int type) { Neter::send<msg::c13065>([&](auto& r) { r.set_type(type); }); }
void MarryController::c13071(int bid) { Neter::send<msg::c13071>([&](auto& r) { r.set_bid(bid); }); }
void MarryController::c13072(int bid) { Neter::send<msg::c13072>([&](auto& r) { r.set_bid(bid); }); }
void MarryController::c13073(int bid, int type) { Neter::send<msg::c13073>([&](auto& r) { r.set_bid(bid), r.set_type(type); }); }
