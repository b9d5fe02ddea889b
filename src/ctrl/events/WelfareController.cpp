/*
 * Holds the state of sign-in, level gifts, prayers and scriptures, and lights their red dots from
 * it. Answers are stored first; then a check method works out what is due and hands it to setRed,
 * or updateRedPoint does the same work for the scriptures. Both do nothing while their function is
 * locked, so the checks run again on EVENT_NEWFUNCTION_UNLOCK. When the day changes, the server's
 * days, sign-in and prayers are asked for again.
 */
#include "ctrl/events/WelfareController.h"

#include <algorithm>

#include "core/Controller.h"
#include "core/Opening.h"
#include "core/config/ChapterConfig.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "core/patch/ServerInfo.h"
#include "core/pop/IconMenu.h"
#include "core/pop/MainUI.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"

namespace {

constexpr int kPrayRed = 142, kScriptureRed = 132;
constexpr int kScriptures = 316;  // an open id
constexpr int kLastOffered = 150, kAround = 5;  // levels

}  // namespace

WelfareController::WelfareController() {
    // isLevGiftDue reads these rows with at(), which throws for an unknown level. The handlers of
    // s12502 and s12503 therefore keep gifts for levels in this map and drop the rest.
    for (const Value& row : GetConfig("welfareExt")["lvGift"].items()) curLevGifts[row["lv"].toInt()] = row;
    Hooks::openServerDays.provide(*this, [this] { return openServerDays; });
    Hooks::isGetAllLook.provide(*this, [this] { return isGetAllLook; });

    on([this](const msg::s12583& d) {
        openServerDays = ServerInfo::openDays = d.num();
        EventManager::dispatch(EVENT_OPEN_SERVER_DAY);
    });
    on(&WelfareController::s12500);
    on(&WelfareController::s12501);
    on([this](const msg::s12502& d) {
        for (const msg::LevGift& gift : d.list())
            if (curLevGifts.contains(gift.lev())) levUpRewardStatus[gift.lev()] = gift;
        checkLevRed();
    });
    on([this](const msg::s12503& d) {
        if (curLevGifts.contains(d.lev())) {
            // Creates the record if s12502 brought none, so the level is set as well. times keeps
            // its old value.
            msg::LevGift& gift = levUpRewardStatus[d.lev()];
            gift.set_lev(d.lev());
            gift.set_status(d.status());
        }
        checkLevRed();
        EventManager::dispatch(EVENT_WELFARE_GET_LEVREWARD, d);
    });
    on([this](const msg::s12526& d) {
        prayData = d;
        checkPrayRed();
    });
    on([](const msg::s12527& d) { Message::showMsg(d.msg()); });
    on([this](const msg::s10607& d) {
        for (const msg::ScriptureClass& one : d.class_list()) lookStates[one.class_id()] = one.state();
        for (const msg::Scripture& one : d.list()) lookProList[one.id()] = one;
        updateRedPoint();
    });
    on([this](const msg::s10608& d) {
        Message::showMsg(d.msg());
        if (d.code() == 0) return;
        if (const auto one = lookProList.find(d.id()); d.type() == OfScripture && one != lookProList.end()) one->second.set_status(Taken);
        updateRedPoint();
    });
    on(EVENT_IN_THE_SMALL_HOURS_24, [this] {
        c12583();
        c12500();
        c12526();
    });
    on(EVENT_NEWFUNCTION_UNLOCK, [this] {  // what was due before its page opened
        checkSignRed();
        checkLevRed();
        checkPrayRed();
        updateRedPoint();
    });
}

// --- Sign-in

void WelfareController::s12500(const msg::s12500& d) {
    // An answer without days is dropped whole, so it cannot wipe what is known.
    if (d.sign().empty()) return;
    dailySignDataList = {d.sign().begin(), d.sign().end()};
    dailySignAccDataList = {d.acc_list().begin(), d.acc_list().end()};
    dailySignCountInfo = {.acc = d.acc(), .day = d.day(), .times = d.times()};
    dailySignAccList = {d.take_list().begin(), d.take_list().end()};
    checkSignRed();
    EventManager::dispatch(EVENT_WELFARE_DAILY_SIGN_INFO);
}

void WelfareController::s12501(const msg::s12501& d) {
    if (d.code() == 0) return Message::showMsg(d.msg());
    const bool isClaim = d.type() == Accumulated;
    // The day of a claim goes into the set; a sign-in instead raises both acc and times, so that
    // checkSignRed sees it as done.
    if (isClaim) dailySignAccList.insert(d.day());
    else ++dailySignCountInfo.acc, ++dailySignCountInfo.times;
    checkSignRed();
    EventManager::dispatch(isClaim ? EVENT_WELFARE_DAILY_SIGN_ACC : EVENT_WELFARE_DAILY_SIGN);
}

void WelfareController::checkSignRed() {
    // With acc at 7, rewards at 3, 7 and 14 and the one at 3 taken, one is due; if times is still
    // 0, the open sign-in makes the count 2.
    const auto due = std::ranges::count_if(dailySignAccDataList,
        [this](const msg::SignDay& row) { return row.day() <= dailySignCountInfo.acc && !dailySignAccList.contains(row.day()); });
    setRed(SignIn, static_cast<int>(due) + (!dailySignDataList.empty() && dailySignCountInfo.times == 0));
}

// --- Level gifts

int WelfareController::levGiftStatus(int lev) const {
    const auto gift = levUpRewardStatus.find(lev);
    return gift == levUpRewardStatus.end() ? Early : gift->second.status();
}

int WelfareController::levGiftTimes(int lev) const {
    const auto gift = levUpRewardStatus.find(lev);
    return gift == levUpRewardStatus.end() ? 0 : gift->second.times();
}

bool WelfareController::isLevGiftDue(int lev) const {
    const int times = levGiftTimes(lev);
    // The status is tested first, so at() is not reached for a level without a record. times of 0
    // or less skips the limit; with num 100, 99 is still due and 100 is not.
    return levGiftStatus(lev) == Due && (times <= 0 || times < curLevGifts.at(lev)["num"].toInt());
}

// A role of level 48 is offered gifts from 43 to 53, and none above 150 is offered to anyone. If
// several match, the last in the map's order wins; if none does, the caller gets a reference to an
// empty static Value.
const Value& WelfareController::nextLevGift() const {
    static const Value none;
    const Value* found = &none;
    const int own = Hooks::roleLevel();
    for (const auto& [lev, row] : curLevGifts)
        if (lev <= kLastOffered && std::abs(own - lev) <= kAround && levGiftStatus(lev) != Taken) found = &row;
    return *found;
}

void WelfareController::checkLevRed() {
    setRed(LevelGifts,
        static_cast<int>(std::ranges::count_if(levUpRewardStatus, [this](const auto& gift) { return isLevGiftDue(gift.first); })));
}

// --- Prayers

int64_t WelfareController::wishExp(int lev) {
    // Both ends of a band belong to it, the first that fits wins, and a level outside them all
    // gives 0.
    for (const Value& band : GetConfig("welfareExt")["wishExp"].items())
        if (band["lvMin"].toInt() <= lev && lev <= band["lvMax"].toInt()) return band["exp"].toInt64();
    return 0;
}

// Runs itself again when the wait ends. With coin_time 60 ahead of the server's time the dot goes
// out and a timer is set for 60; when it fires, nothing is left and the dot lights.
void WelfareController::checkPrayRed() {
    // Without this, a new s12526 during the wait would leave the older timer running beside the
    // new one.
    TimerTool::remove(prayer_);
    const int64_t left = prayData.coin_time() - GM::getCurServerTime();
    if (left > 0) prayer_ = after(static_cast<double>(left), [this] { checkPrayRed(); });
    // Before the first answer coin_time reads 0 and left is negative, so has_coin_time keeps the
    // dot off.
    setRed(Prayers, prayData.has_coin_time() && left <= 0);
}

// --- Red dots

int WelfareController::openIdOf(int page) { return page == SignIn ? 261 : page == LevelGifts ? 262 : page == Prayers ? 263 : 0; }

void WelfareController::setRed(Page page, int count) {
    // Returns before due_ changes, so a locked page adds nothing to the common dot.
    if (!Hooks::isFunctionOpenById(openIdOf(page))) return;
    due_[page] = count;
    EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {kWelfareRed, std::ranges::any_of(due_, [](int due) { return due > 0; })});
    EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {kPrayRed, due_[Prayers] > 0});
}

void WelfareController::updateRedPoint() {
    if (!Hooks::isFunctionOpenById(kScriptures)) return;
    lookClassReds.clear();
    for (const auto& [id, state] : lookStates)
        if (state == Due) lookClassReds.insert(id);
    // A scripture that is due lights its class, provided the server has told of that class.
    for (const auto& [id, one] : lookProList)
        if (const int of = ChapterConfig::getLookChapterById(id)["class"].toInt(); one.status() == Due && lookStates.contains(of))
            lookClassReds.insert(of);
    EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {kScriptureRed, !lookClassReds.empty()});
    checkGetAllLook();
}

void WelfareController::checkGetAllLook() {
    // A configured class that the server has not told of counts as not taken, so the result stays
    // false until its state arrives.
    isGetAllLook = std::ranges::all_of(ChapterConfig::getLookClassList().entries(), [this](const Value::Entry& row) {
        const auto state = lookStates.find(row.second["class"].toInt());
        return state != lookStates.end() && state->second == Taken;
    });
    const Feature* feature = OpenFeaturesConfig::getFeaturesByOpenId(kScriptures);
    if (auto* icons = IconMenu::get(); icons && feature && isGetAllLook) icons->setIconMenuLock("BtnJingShu", false, *feature);
}

// --- Requests

void WelfareController::c12583() { Neter::send<msg::c12583>(); }
void WelfareController::c12500() { Neter::send<msg::c12500>(); }
void WelfareController::c12501(int type, int day) {
    Neter::send<msg::c12501>([&](auto& r) {
        r.set_type(type);
        r.set_day(day);
    });
}
void WelfareController::c12502() { Neter::send<msg::c12502>(); }
void WelfareController::c12503(int lev) {
    Neter::send<msg::c12503>([&](auto& r) { r.set_lev(lev); });
}
void WelfareController::c12526() { Neter::send<msg::c12526>(); }
void WelfareController::c12527(int type) {
    Neter::send<msg::c12527>([&](auto& r) { r.set_type(type); });
}
void WelfareController::c10230(const std::string& code) {
    Neter::send<msg::c10230>([&](auto& r) { r.set_card_no(code); });
}
void WelfareController::c10607() { Neter::send<msg::c10607>(); }
void WelfareController::c10608(int type, int id) {
    Neter::send<msg::c10608>([&](auto& r) {
        r.set_type(type);
        r.set_id(id);
    });
}

CONTROLLER(WelfareController)
OPENING(WelfareController, c12583)
OPENING(WelfareController, c12500)
OPENING(WelfareController, c12502)
OPENING(WelfareController, c12526)
OPENING(WelfareController, c10607)
