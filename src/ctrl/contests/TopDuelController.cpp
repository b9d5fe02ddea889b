/*
 * Keeps the state of the single arena and turns the server's answers into events, windows and red
 * dots. A challenge goes from c13126 through s13127, which opens the fight, to c13134, which
 * reports it, and s13134 closes it with the result. The report is held until then, so that a lost
 * connection doesn't lose the fight. The constructor also registers the listeners of the peak duel
 * and its corps, which share the red dots and the handling of a closed connection.
 */
#include "ctrl/contests/TopDuelController.h"

#include <algorithm>

#include "core/Controller.h"
#include "core/Opening.h"
#include "core/config/DuelConfig.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "core/pop/MainUI.h"
#include "core/pop/UIManager.h"

namespace {

constexpr int kRedTip = 170;
constexpr int kWon = 525, kLost = 526, kFight = 537;  // windows

}  // namespace

TopDuelController::TopDuelController() : _arenaMaxTimes(DuelConfig::getConst("challenge_times").toInt()) {
    on([this](const msg::s13125& d) {
        _arenaReward = d.rank_reward(), _arenaInspire = d.inspire_times(), _arenaBuy = d.extra_times(), _arenaTimes = d.challenge_times();
        _arenaPower = d.power(), arenaRank = d.rank();
        EventManager::dispatch(EVENT_ARENA_SINGLE_INFO, d);
        checkArenaSingleRed();
        // The flag is cleared even when no report is waiting; left standing, it would hold back
        // the next one in c13134. A waiting report stays in report_ until s13134 confirms it, so
        // it can be sent again after another loss.
        if (std::exchange(isReportLost_, false) && report_) Neter::send(*report_);
    });
    on([](const msg::s13126& d) {
        if (!d.result()) Message::showMsg(d.msg());
    });
    on([this](const msg::s13127& d) {
        report_.reset();
        EventManager::dispatch(EVENT_ARENA_SINGLE_BEGIN, d);
        if (!UIManager::loadUILayer(kFight, d, challenged_, arenaRank))
            c13134(arenaRank, challenged_);  // a guide allows no window: it counts all the same
    });
    on([this](const msg::s13128& d) {
        if (!d.code()) return Message::showMsg(d.msg());
        _arenaInspire = d.inspire_times(), _arenaPower = d.power();
        EventManager::dispatch(EVENT_ARENA_SINGLE_INSPIRE, d);
    });
    on([this](const msg::s13130& d) {
        if (!d.code()) return Message::showMsg(d.msg());
        _arenaBuy = d.extra_times(), _arenaTimes = d.challenge_times();
        checkArenaSingleRed();
        EventManager::dispatch(EVENT_ARENA_SINGLE_TIMES);
    });
    on([this](const msg::s13131& d) {
        arenaRank = d.rank();
        EventManager::dispatch(EVENT_ARENA_SINGLE_PLAYER, d);
    });
    on([this](const msg::s13132& d) {
        if (!d.result()) return Message::showMsg(d.msg());
        _arenaReward = Taken;
        checkArenaSingleRed();
    });
    on([this](const msg::s13133& d) {
        _arenaReward = d.code();
        checkArenaSingleRed();
    });
    on(&TopDuelController::s13134);
    on(EVENT_IN_THE_SMALL_HOURS_24, &TopDuelController::c13125);
    // Nobody can tell here whether a report got through, so it counts as lost until s13125
    // arrives. A running search is only marked; s12220 ends it once the record comes anew.
    on(EVENT_NETWORK_CLOSE, [this] { isReportLost_ = true, isMatchingLost_ = isTopDuelMatching; });
    hearDuel();
    hearCorps();
}

// The main icon shows one dot for all tabs, so it goes out only when the last tab is settled. Tabs
// start at 1, which leaves element 0 false; a tab beyond the array makes at() throw.
void TopDuelController::setRedPoint(int tab, bool isDue) {
    _redPoint.at(tab) = isDue;
    EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {kRedTip, std::ranges::any_of(_redPoint, std::identity{})});
}

// With 10 challenges a day, 2 bought and 12 used, 10 + 2 - 12 = 0 are left, and the dot then
// depends on the reward alone.
void TopDuelController::checkArenaSingleRed() { setRedPoint(Single, _arenaReward == Due || arenaTimesLeft() > 0); }

void TopDuelController::s13134(const msg::s13134& d) {
    report_.reset();
    ++_arenaTimes;
    // A rank of 0 or less brings no new one, and the former stays.
    if (d.rank() > 0) arenaRank = d.rank();
    EventManager::dispatch(EVENT_ARENA_SINGLE_TIMES);
    checkArenaSingleRed();
    if (!UIManager::loadUILayer(d.result() == 1 ? kWon : kLost, d)) EventManager::dispatch(EVENT_ARENA_SINGLE_RESULT);
    EventManager::dispatch(EVENT_ARENA_SINGLE_END, d);
}

void TopDuelController::c13125() { Neter::send<msg::c13125>(); }
// The opponent is kept because s13127 needs him for the fight window and for the report.
void TopDuelController::c13126(const msg::DuelRole& opponent) {
    challenged_ = opponent;
    Neter::send<msg::c13126>([&](auto& r) { r.set_rank(opponent.rank()); });
}
void TopDuelController::c13128() { Neter::send<msg::c13128>(); }
void TopDuelController::c13130(int times) {
    Neter::send<msg::c13130>([&](auto& r) { r.set_times(times); });
}
void TopDuelController::c13131() { Neter::send<msg::c13131>(); }
void TopDuelController::c13132() { Neter::send<msg::c13132>(); }
// Builds the report in report_ before looking at the connection, so that a fight shown while
// offline is kept and goes out with the next s13125. The |= leaves a loss noted earlier standing:
// until s13125 has come, nothing is sent from here.
void TopDuelController::c13134(int rank, const msg::DuelRole& opponent) {
    msg::c13134& report = report_.emplace();
    report.set_fighterpower(opponent.power());
    report.set_rank(rank);
    report.set_fighterrank(opponent.rank());
    report.set_fighterrid(opponent.rid());
    report.set_fightersrvid(opponent.srvid());
    isReportLost_ |= !Neter::isConnected();
    if (!isReportLost_) Neter::send(report);  // else once the server answers again
}

CONTROLLER(TopDuelController)
OPENING(TopDuelController, c13125)
OPENING(TopDuelController, c12220)
OPENING(TopDuelController, c12226)
OPENING(TopDuelController, c12219)
