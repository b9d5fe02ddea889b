// What the days after the opening give to whoever comes: for logins, for the time online, along the journey, for a wedding, and at a
// good price.
#include <algorithm>

#include "core/config/Hooks.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "core/pop/EventIcon.h"
#include "core/pop/IconMenu.h"
#include "core/pop/MainUI.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "ctrl/events/OpenServerController.h"

using namespace GameConfig;

namespace {

// Keeps the state of the gifts for logins, time online, the journey, a wedding and the value
// gifts, and sets their dots and icons. The requests at the end only send; state changes when the
// server's answer reaches a handler in followGifts. A handler stores the answer before it
// dispatches its event, so a listener that reads the controller finds the new values. checkOnline
// and checkSevenTripRed then work out dot and icon from the whole stored state, which lets them be
// called repeatedly and from showIcons too.
constexpr int kJourney = 313;  // of the table openFeatures
constexpr const char *kJourneyIcon = "BtnQuJingZhiLv", *kOnlineIcon = "BtnZaiXianJiangLi";
constexpr int kOnlineRed = 162;

}  // namespace

void OpenServerController::followGifts() {
    // --- Logins
    const auto showSevenLogin = [this] {
        constexpr int kRed = 133;
        EventManager::dispatch(EVENT_SEVEN_LOGIN_INFO);
        // Lit while at least one day of the list is Due; without a list it is dark.
        EventManager::dispatch(EVENT_MAINUI_RED_TIPS,
            {kRed,
                _sevenLoginInfo && std::ranges::find(_sevenLoginInfo->list(), Due, &msg::LoginGift::state) != _sevenLoginInfo->list().end()});
    };
    on([this, showSevenLogin](const msg::s12560& d) {
        _sevenLoginInfo = d;
        showSevenLogin();
    });
    // The message is shown for a refusal as well, but only code 1 marks the day as claimed. Until
    // s12560 has come there is no list to mark.
    on([this, showSevenLogin](const msg::s12561& d) {
        Message::showMsg(d.msg());
        if (d.code() == 1 && _sevenLoginInfo)
            for (msg::LoginGift& day : *_sevenLoginInfo->mutable_list())
                if (day.day() == d.day()) day.set_state(Claimed);
        showSevenLogin();
    });

    // --- Time online
    on([this](const msg::s12528& d) {
        _onlineList.clear();
        for (const msg::OnlineReward& reward : d.list()) _onlineList[reward.minue()] = reward;
        _createRoleDay = d.day();
        // These two belong together: the seconds online and the server time at which they were
        // true. onlineSeconds() counts on from them, so 600 seconds stored at time 5000 give 660
        // at time 5060. Both must be set before checkOnline runs.
        _onlineTime = d.online_sec();
        _onlineTimeout = GM::getCurServerTime();
        EventManager::dispatch(EVENT_ONLINE_INFO);
        checkOnline();
    });
    on([this](const msg::s12529& d) {
        // Type 0 only tells which item it will be. It is passed on to the page and leaves the
        // stored rewards alone.
        if (d.type() == 0) return EventManager::dispatch(EVENT_ONLINE_ITEM_PRE, d);
        // Creates the entry if the list had none for these minutes, which is why the minutes are
        // written into it as well.
        msg::OnlineReward& reward = _onlineList[d.minue()];
        reward.set_minue(d.minue());
        reward.set_id(d.id());
        reward.set_is_take(1);
        EventManager::dispatch(EVENT_ONLINE_ITEM_GET, d);
        checkOnline();
    });

    // --- The journey
    on([this](const msg::s12530& d) {
        _sevenTripDay = d.day();
        _sevenTripProc = d.proc();
        // Claimed steps are added to those already known and never removed here, while the cells
        // below are replaced one by one by their id. Cells that the answer does not name keep
        // their state.
        _sevenTripProcList.insert(d.proc_list().begin(), d.proc_list().end());
        for (const msg::TripCell& cell : d.trip_list()) _sevenTripList[cell.id()] = cell;
        EventManager::dispatch(EVENT_OPEN_SERVER_TRIP_INFO, d.trip_list());
        EventManager::dispatch(EVENT_OPEN_SERVER_TRIP_PROC);
        checkSevenTripRed();
    });
    // Brings changed cells alone; the day, the points and the claimed steps stay as they are.
    on([this](const msg::s12531& d) {
        for (const msg::TripCell& cell : d.trip_list()) _sevenTripList[cell.id()] = cell;
        EventManager::dispatch(EVENT_OPEN_SERVER_TRIP_INFO, d.trip_list());
        checkSevenTripRed();
    });
    on([this](const msg::s12532& d) {
        // The meaning of `arg` hangs on the type: a number of points for Points, the id of a cell
        // for Cell.
        if (d.type() == Points) _sevenTripProcList.insert(d.arg());
        const auto cell = _sevenTripList.find(d.arg());
        if (d.type() == Cell && cell != _sevenTripList.end()) {
            cell->second.set_status(Claimed);
            // The answer does not carry the new total, so the cell's points from the table are
            // added here. The next s12530 overwrites the sum with the server's own.
            _sevenTripProc += GetConfig("open")["sevenTrip"][d.arg()]["point"].toInt();
            List<msg::TripCell> changed;
            *changed.Add() = cell->second;
            EventManager::dispatch(EVENT_OPEN_SERVER_TRIP_INFO, changed);
        }
        EventManager::dispatch(EVENT_OPEN_SERVER_TRIP_PROC);
        checkSevenTripRed();
    });

    // --- The gift for a wedding
    const auto setMarried = [this](int status) {
        constexpr int kRed = 179;
        _marryStatus = status;
        EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {kRed, status == GiftDue});
        EventManager::dispatch(EVENT_OPEN_MARRY_STATUS_REFRESH);
        if (status == GiftClaimed) EventIcon::calm("BtnXinHunHaoLi", {"openEffect"});
    };
    on([setMarried](const msg::s14126& d) { setMarried(d.status()); });
    on([setMarried](const msg::s14127& d) {
        // A failed claim keeps the old status, and with it the dot.
        if (d.code() == 1) setMarried(d.status());
    });

    // --- Value gifts
    on([this](const msg::s13606& d) {
        // Every answer replaces the list, but only a purchase sends the event.
        _flowGiftList = d.list();
        if (d.type() == 1) EventManager::dispatch(EVENT_FLOW_GIFT_REFRESH);
    });
}

// --- Time online

int64_t OpenServerController::onlineSeconds() const { return GM::getCurServerTime() - _onlineTimeout + _onlineTime; }
const Value& OpenServerController::onlineSteps() const { return GetConfig("open")["onlineTime"][_createRoleDay]; }

// An example with steps at 5, 10 and 30 minutes, none taken, after 400 seconds online: the first
// has -100 seconds left and is due, the second has 200 left and becomes `next`. The icon then
// counts down 200 seconds, and the timer calls this method again at that point. Without any steps
// isDone stays true, so the icon is hidden, the dot is dark and no timer starts.
void OpenServerController::checkOnline() {
    constexpr int kMinute = 60;
    const int64_t online = onlineSeconds();
    bool isDue = false, isDone = true;
    int64_t next = 0;  // seconds until the next step
    for (const Value& minutes : onlineSteps()["minues"].items()) {
        const auto reward = _onlineList.find(minutes.toInt());
        const bool isTaken = reward != _onlineList.end() && reward->second.is_take();
        const int64_t left = minutes.toInt() * kMinute - online;
        isDone = isDone && isTaken;
        isDue = isDue || (left <= 0 && !isTaken);
        // Takes the first step that is still ahead in the order of the table, which is the nearest
        // one only if the minutes there ascend.
        if (left > 0 && !next) next = left;
    }
    EventIcon{.button = kOnlineIcon, .isShown = !isDone, .end = next ? GM::getCurServerTime() + next : 0}.show();
    EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {kOnlineRed, isDue});
    // The method runs after each answer and each redraw of the icons. Without removing the old
    // timer, every run would leave one more behind.
    TimerTool::remove(online_);
    if (next) online_ = after(static_cast<double>(next), [this] { checkOnline(); });
}

// --- The journey

int OpenServerController::getOtherCellStarNum(int day) const {
    int points = 0;
    // The hundreds of an id are its day: 305 / 100 gives 3. Cells that are Due but not yet claimed
    // bring nothing.
    for (const auto& [id, cell] : _sevenTripList)
        if (id / 100 == day && cell.status() == Claimed) points += GetConfig("open")["sevenTrip"][id]["point"].toInt();
    return points;
}

// Each day opens the next one when its cells have brought enough, but not before its time.
int OpenServerController::getCurrentOpenDay() const {
    const Value& needed = GetConfig("open")["sevenPrevPoint"];
    int open = 1;
    // On day 1 the loop does not run and only day 1 is open. On day 3, with enough points from day
    // 1 but not from day 2, the result is 2. Stopping below the size of the table keeps the index
    // valid, and with seven entries the result cannot exceed 7.
    for (int day = 1; day < std::min<int>(_sevenTripDay, static_cast<int>(needed.size())); ++day)
        open += getOtherCellStarNum(day) >= needed.at(static_cast<size_t>(day)).toInt();
    return open;
}

// The map is ordered by id, so the first Early cell is that of the earliest day: 203 gives day 2.
// Cells that are Due count as done here. If no cell is Early, the answer is day 1.
int OpenServerController::getOldDayUnfinishCell() const {
    const auto cell = std::ranges::find(_sevenTripList, Early, [](const auto& one) { return one.second.status(); });
    return cell == _sevenTripList.end() ? 1 : cell->first / 100;
}

void OpenServerController::checkSevenTripRed() {
    constexpr int kRed = 138;
    // Before the function opens or the first cells arrive, icon and dot are left as they are.
    if (!Hooks::isFunctionOpenById(kJourney) || _sevenTripList.empty()) return;
    const Value& table = GetConfig("open");
    const int openDay = getCurrentOpenDay();
    _sevenTripRed.clear();
    // Adds 1 for a claimable cell and 0 otherwise, so every day that has cells gets an entry. A
    // Due cell of a day that is not open yet does not count.
    for (const auto& [id, cell] : _sevenTripList) _sevenTripRed[id / 100] += cell.status() == Due && id / 100 <= openDay;
    // A step is a gift when its points are reached and it was not claimed. With 25 points and
    // steps at 10, 20 and 30, of which 10 is claimed, the one at 20 is due.
    const bool hasGift = std::ranges::any_of(table["sevenTripProc"].items(),
        [this](const Value& step) { return step["proc"].toInt() <= _sevenTripProc && !_sevenTripProcList.contains(step["proc"].toInt()); });
    const bool isDue = hasGift || std::ranges::any_of(_sevenTripRed, [](const auto& day) { return day.second > 0; });
    // Goes by the table and not by the received cells: one that the server has not sent counts as
    // unclaimed, so a partial list cannot hide the icon.
    const bool isAllClaimed = !hasGift && std::ranges::all_of(table["sevenTripDay"].items(), [this](const Value& day) {
        return std::ranges::all_of(day.items(), [this](const Value& id) {
            const auto cell = _sevenTripList.find(id.toInt());
            return cell != _sevenTripList.end() && cell->second.status() == Claimed;
        });
    });
    if (isAllClaimed) IconMenu::show(kJourneyIcon, false);
    // Both the menu and the icon may be absent, so each is tested before the effect is added.
    Node* icon = IconMenu::get() ? IconMenu::get()->getIconByName(kJourneyIcon) : nullptr;
    if (icon && isDue) EventIcon::sparkle(*icon, "Effect");
    if (!isDue) EventIcon::calm(kJourneyIcon, {"Effect"});
    EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {kRed, isDue});
}

// --- Value gifts

const Value& OpenServerController::getGiftDataByType(int type) const {
    // The result is a reference, so the empty row has to outlive the call.
    static const Value none;
    const auto& gifts = GetConfig("open")["panicBuying"][1].items();
    const auto gift = std::ranges::find(gifts, type, [](const Value& row) { return row["id"].toInt(); });
    return gift == gifts.end() ? none : *gift;
}

int OpenServerController::getFlowGiftBuyNum(int id) const {
    const auto gift = std::ranges::find(_flowGiftList, id, &msg::GiftBought::id);
    return gift == _flowGiftList.end() ? 0 : gift->buy_num();
}

// The window begins on openDay and lasts `days` days: with 3 and 2 it covers days 3 and 4, and on
// day 5 the gift is gone. One purchase is enough to close it.
bool OpenServerController::getGiftStatus(int id) const {
    const Value& gift = getGiftDataByType(id);
    const int today = Hooks::openServerDays(), first = gift["openDay"].toInt();
    return first <= today && today < first + gift["days"].toInt() && getFlowGiftBuyNum(id) <= 0;
}

// Testing one type suffices, because getDefaultType returns the first gift that can be bought. If
// there is none it returns 1, for which the status is false.
bool OpenServerController::checkCurrentGiftIsCanBuy() const { return getGiftStatus(getDefaultType()); }

int OpenServerController::getDefaultType() const {
    for (const int type : {1, 2, 3})
        if (getGiftStatus(type)) return type;
    return 1;
}

// --- Requests

void OpenServerController::c12560() { Neter::send<msg::c12560>(); }
void OpenServerController::c12561(int day) {
    Neter::send<msg::c12561>([&](auto& r) { r.set_day(day); });
}
void OpenServerController::c12528() { Neter::send<msg::c12528>(); }
void OpenServerController::c12529(int type, int minue) {
    Neter::send<msg::c12529>([&](auto& r) { r.set_type(type), r.set_minue(minue); });
}
void OpenServerController::c12530() { Neter::send<msg::c12530>(); }
// Points and cell status do not change until s12532 confirms the claim.
void OpenServerController::c12532(int type, int arg) {
    Neter::send<msg::c12532>([&](auto& r) { r.set_type(type), r.set_arg(arg); });
}
void OpenServerController::c14126() { Neter::send<msg::c14126>(); }
void OpenServerController::c14127() { Neter::send<msg::c14127>(); }
void OpenServerController::c13606(int type, int id) {
    Neter::send<msg::c13606>([&](auto& r) { r.set_type(type), r.set_id(id); });
}
