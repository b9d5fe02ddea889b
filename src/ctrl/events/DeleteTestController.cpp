/*
 * Holds what the server reports about the test, its login rewards and its red packets, and derives
 * icons and two red dots from that. s14136 sets the flags that decide whether there is anything to
 * show; the other answers fill in days and packets, recheck their dot and notify the windows. The
 * dot checks send nothing while _isDelTest is false. Midnight asks for days and packets again,
 * since both depend on the date.
 */
#include "ctrl/events/DeleteTestController.h"

#include <algorithm>
#include <numeric>

#include "core/Controller.h"
#include "core/Opening.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "core/pop/IconMenu.h"
#include "core/pop/MainUI.h"
#include "core/system/GetConfig.h"
#include "ctrl/start/NewFunctionManager.h"

namespace {

constexpr int kCashTip = 183;  // a red dot of the main screen
constexpr int kFeedback = 16;  // an open id
constexpr int kSavingDays = 3;  // on which spent gold goes into red packets

}  // namespace

DeleteTestController::DeleteTestController() {
    // The hook reads the flags at the time of asking, so it needs no update when s14136 changes
    // them.
    Hooks::isClosedTest.provide(*this, [this] { return _isDelTest || _isFirst; });
    on([this](const msg::s14136& d) {
        _isDelTest = d.is_test() == 1;
        _isFirst = d.is_first() == 1;
        switchIcons();
    });
    on([this](const msg::s14137& d) {
        day = d.day();
        // Claimed days are added, not replaced: a claim confirmed by s14138 stays even if it is
        // told again here.
        dayGet.insert(d.list().begin(), d.list().end());
        checkLoginTips();
    });
    on([this](const msg::s14138& d) {
        dayGet.insert(d.day());
        EventManager::dispatch(EVENT_DEL_TEST_LOGIN_GET, d.day());
        checkLoginTips();
    });
    on([this](const msg::s14151& d) {
        redPacketList = d.red_packet_list();
        getCashStatus = d.is_withdraw() == 1;
        checkCashTips();
        EventManager::dispatch(EVENT_DEL_TEST_RED_PACKET_REFRESH);
    });
    on([this](const msg::s14152& d) {
        if (d.code() == 0) Message::showMsg(d.msg());
        // Only code 1 marks the gold as cashed out. Code 0 shows the server's message, and other
        // codes change nothing.
        if (d.code() != 1) return;
        getCashStatus = true;
        checkCashTips();
        EventManager::dispatch(EVENT_DEL_TEST_RED_PACKET_REFRESH);
    });
    on(EVENT_IN_THE_SMALL_HOURS_24, [this] { c14137(), c14151(); });
}

void DeleteTestController::switchIcons() {
    for (const char* icon : {"BtnShanCeLianDeng", "BtnShanCeFanLi", "BtnShanCeTiXian"}) IconMenu::show(icon, _isDelTest);
    // Comes after both flags are set, so whatever asks Hooks::isClosedTest from here on gets the
    // new answer.
    if (const Feature* feedback = OpenFeaturesConfig::getFeaturesByOpenId(kFeedback))
        NewFunctionManager::getInstance().setMainIcon(*feedback);
}

// --- Logins

const std::vector<Value>& DeleteTestController::rewards() { return GetConfig("openTest")["dayReward"].items(); }

// On login day 2 the unclaimed rewards of days 1 and 2 are due and that of day 3 is not. Missed
// days stay claimable, and rewards that come by mail are never due.
bool DeleteTestController::isDue(const Value& reward) const {
    const int ofDay = reward["day"].toInt();
    return isClaimedHere(reward) && ofDay <= day && !dayGet.contains(ofDay);
}

void DeleteTestController::checkLoginTips() {
    if (_isDelTest)
        EventManager::dispatch(EVENT_MAINUI_RED_TIPS,
            MainUIRedTips{kLoginTip, std::ranges::any_of(rewards(), [this](const Value& one) { return isDue(one); })});
}

// --- Red packets

int64_t DeleteTestController::getSomeDayGoldNum(int ofDay) const {
    const auto packet = std::ranges::find(redPacketList, ofDay, &msg::TestRedPacket::day);
    // A day without a packet counts as 0 gold.
    return packet == redPacketList.end() ? 0 : packet->gold_num();
}

int64_t DeleteTestController::getTotalGoldNum() const {
    // The start value sets the type of the sum: with a plain 0 it would be cut to int at each
    // step.
    return std::accumulate(redPacketList.begin(), redPacketList.end(), int64_t{0},
        [](int64_t sum, const msg::TestRedPacket& packet) { return sum + packet.gold_num(); });
}

// True from day 4 of the server on, and only if gold was gathered. It stays true after cashing
// out, so checkCashTips() tests getCashStatus as well.
bool DeleteTestController::isCashTime() const { return Hooks::openServerDays() > kSavingDays && getTotalGoldNum() > 0; }

void DeleteTestController::checkCashTips() {
    if (_isDelTest) EventManager::dispatch(EVENT_MAINUI_RED_TIPS, MainUIRedTips{kCashTip, isCashTime() && !getCashStatus});
}

void DeleteTestController::c14136() { Neter::send<msg::c14136>(); }
void DeleteTestController::c14137() { Neter::send<msg::c14137>(); }
void DeleteTestController::c14138(int ofDay) {
    Neter::send<msg::c14138>([&](auto& r) { r.set_day(ofDay); });
}
void DeleteTestController::c14151() { Neter::send<msg::c14151>(); }
void DeleteTestController::c14152() { Neter::send<msg::c14152>(); }

CONTROLLER(DeleteTestController)
OPENING(DeleteTestController, c14136)
OPENING(DeleteTestController, c14137)
OPENING(DeleteTestController, c14151)
