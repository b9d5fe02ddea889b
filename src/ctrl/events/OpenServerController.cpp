// The days of the opening events, their icons, and what all of them share.
#include "ctrl/events/OpenServerController.h"

#include <algorithm>

#include "core/Controller.h"
#include "core/Opening.h"
#include "core/config/MainUIConfig.h"
#include "core/network/Neter.h"
#include "core/pop/EventIcon.h"
#include "core/pop/IconMenu.h"
#include "core/pop/MainUI.h"
#include "core/role/PayHooks.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/TimeUtils.h"
#include "ctrl/events/RechargeActController.h"
#include "ctrl/items/ShopController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/start/SetController.h"
#include "ctrl/world/DungController.h"

using namespace GameConfig;

// Keeps the icons and red dots of the opening events in step with the server's day, and answers
// hooks about which events run. A date from s12584 leads to checkOpenRequest, which redraws the
// icons, rechecks several dots and puts out those of events that are over. When the date differs
// from the one known before, the day's state is also requested again. setRedPoint keeps the dot of
// each tab in redPointInfo and derives the carnival's own dot from all of them.
OpenServerController::OpenServerController() {
    followDays();
    followGifts();
    followGoals();
    followSpending();
}

// The hooks compute their answer at each call, so they follow a new date without being provided
// again.
void OpenServerController::followDays() {
    Hooks::openActivityTimeLeft.provide(*this, [this](int id) { return static_cast<double>(getOpenActivityTime(id)); });
    Hooks::roleActivityTimeLeft.provide(*this, [this](int id) { return static_cast<double>(getOpenActivityTime2(id)); });
    Hooks::openActivityGroup.provide(*this, [this](int id) { return days.getOpenActivityGroup(id).value_or(0); });
    // Hands out the address of the member. The handler of s13653 assigns to that same vector, so
    // the pointer stays good while its contents are replaced.
    Hooks::openDoubleDungeons.provide(*this, [this] { return &_doubleDungeon; });
    Hooks::isSevenLoginShown.provide(*this, [this] { return _sevenLoginInfo && _sevenLoginInfo->is_show() == 1; });
    Hooks::canBuyOpenServerGift.provide(*this, [this] { return checkCurrentGiftIsCanBuy(); });

    // The first date finds `before` at 0 and only refreshes the icons and dots, and so does a
    // repeated date. A different one goes through the midnight event, whose handler calls
    // checkOpenRequest itself; hence the else, which spares a second run.
    on([this](const msg::s12584& d) {
        const int64_t before = std::exchange(days.date, d.time());
        EventManager::dispatch(EVENT_OPEN_SERVER_TIME);
        if (before && before != d.time())
            EventManager::dispatch(EVENT_IN_THE_SMALL_HOURS_24);  // the console has moved the server to another day
        else checkOpenRequest();
    });
    on([this](const msg::s13653& d) { _doubleDungeon = {d.list().begin(), d.list().end()}; });

    // The icons and dots come first, from the date already held. The requests after them fetch
    // what the server counts by day, and their answers refresh the rest as they arrive.
    on(EVENT_IN_THE_SMALL_HOURS_24, [this] {
        checkOpenRequest();
        c13650();
        c12560();
        c12530();
        c12528();
        c12589(0, 0);
        // What has begun with this day, and what the last one has won.
        for (const int wheel : {openServerID::goldDail, openServerID::bindGoldDail}) c13607(Ask, wheel);
        c12512();
        c12553();
        c13653();
        c13668();
    });
    // isRunning is asked when the timer fires, not when the event comes, so the dot follows the
    // date that holds by then.
    on(EVENT_OPEN_SERVER_TIME, [this] {
        constexpr double kAfterTheOthers = .05;
        after(kAfterTheOthers, [this] { setRedPoint(3, isRunning(openServerID::marryRank)); });
    });
    // Tabs 5 and 6 are only ever lit here. Once their event is over, checkOpenRequest puts them
    // out, provided that table 416 lists their page.
    on(EVENT_DAILY_RED_UPDATE, [this] {
        checkKingRed();
        if (isRunning(openServerID::petRebate)) setRedPoint(5, true);
        if (isRunning(openServerID::doubleDungeon)) setRedPoint(6, true);
        checkBossKillRed();
        checkDungShrine();
        checkTimeGiftRed();
        checkGoldDailRed();
        checkBindGoldDailRed();
    });
    // The number of spins allowed depends on the VIP level, so a new level can make a wheel's dot
    // due again.
    on(EVENT_ROLE_VIP_CHANGE, [this] {
        checkGoldDailRed();
        checkBindGoldDailRed();
    });
    // The cloud shop's events matter here because its icon takes the end time from cloudShop.end()
    // and not from the day windows.
    for (const auto event : {cloudShop.events.status, cloudShop.events.info, EVENT_FUNCTION_OPEN_INIT})
        on(event, &OpenServerController::showIcons);
    // Some icons wait for level 8 or 45, so reaching such a level has to draw them anew.
    on(EVENT_ROLE_LEVEL_UP, [this] { showIcons(); });
}

int OpenServerController::daysLeft(int id) const { return days.daysLeft(id, Hooks::openServerDays()); }

// The keys of `openGroup` are the event ids; the values beside them are not looked at.
int OpenServerController::getOpenActNum() const {
    return static_cast<int>(std::ranges::count_if(
        days.table()["openGroup"].entries(), [this](const auto& event) { return isRunning(Value(event.first).toInt()); }));
}

void OpenServerController::checkOpenRequest() {
    showIcons();
    checkGoldDailRed();
    checkBindGoldDailRed();
    checkAssistance();
    // This dot goes out directly and not through setRedPoint, so it has no part in the carnival's
    // dot.
    EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {188, isRunning(openServerID::openCloudShop)});
    // Only a dot that is lit and whose event no longer runs is touched. Asking redPointInfo for an
    // unknown page adds it as false, which leaves the carnival's dot as it was.
    for (const Value& tab : MainUIConfig::getEntriesOf(416))  // what is over has no page left that could put out its dot
        if (const int page = tab["page"].toInt(); redPointInfo[page] && !isRunning(tab["aId"].toInt())) setRedPoint(page, false);
}

// Can be called at any time, since it works out each icon from the present state. Icons that are
// not due are passed on as well, with isShown false, so that show() learns of both cases.
void OpenServerController::showIcons() {
    constexpr int kLev = 45;
    const bool isGrown = RoleController::getInstance().roleBaseVo.lev >= kLev;
    // Turns the seconds left into a moment of server time: with 3600 left at 1000000 the end is
    // 1003600. An event that does not run gives 0.
    const auto endOf = [this](int id) { return isRunning(id) ? GM::getCurServerTime() + getOpenActivityTime(id) : 0; };
    for (const EventIcon& icon : {EventIcon{.button = "BtnWeiXinLiBao", .isShown = isRunning(openServerID::weChatGift)},
             {.button = "BtnZhaoCaiJinBao",
             .isShown = isGrown && isRunning(openServerID::goldDail),
             .end = endOf(openServerID::goldDail),
             .inDays = true},
             {.button = "BtnCaiYuanGuangJin",
             .isShown = isRunning(openServerID::bindGoldDail),
             .end = endOf(openServerID::bindGoldDail),
             .inDays = true},
             {.button = "BtnLeiChongHaoLi",
             .isShown = RoleController::getInstance().roleBaseVo.lev >= 8 && getOpenActivityTime2(openServerID::dailyTotalRecharge) > 0,
             .sparkles = true},
             {.button = "BtnChaoZhiLiBao", .isShown = isGrown && isRunning(openServerID::openFlowGift), .sparkles = true},
             {.button = "BtnZuoQiZhuLi", .isShown = isGrown && isRunning(openServerID::ridAssistance), .sparkles = true},
             {.button = "BtnChongWuZhuLi", .isShown = isGrown && isRunning(openServerID::petAssistance), .sparkles = true},
             {.button = "BtnBaoShiTuanGou", .isShown = isGrown && isRunning(openServerID::jewelAssistance), .sparkles = true},
             {.button = "BtnTaoZhuangShiTuanGou", .isShown = isGrown && isRunning(openServerID::stoneAssistance), .sparkles = true},
             {.button = "BtnXinHunHaoLi",
             .isShown = isGrown && isRunning(openServerID::marryCourtesy),
             .sparkles = _marryStatus != GiftClaimed},
             {.button = "BtnKaiFuYunGou",
             .isShown = isGrown && isRunning(openServerID::openCloudShop),
             .end = cloudShop.end(),
             .over = Language::get("rechargeAct", 32)}})
        icon.show();
    // The icons for the time online and for the journey are not in the list above; these two
    // methods look after them.
    checkOnline();
    checkSevenTripRed();
}

// --- Red dots

void OpenServerController::setRedPoint(int tab, bool isDue) {
    // The carnival's dot stays lit while any tab is due. With tabs 3 and 9 lit, putting out 3
    // still sends true; putting out 9 after it sends false.
    constexpr int kCarnival = 135;
    redPointInfo[tab] = isDue;
    EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {kCarnival, std::ranges::any_of(redPointInfo, &std::pair<const int, bool>::second)});
}

// Turns false once the page has marked its first opening of the day. A page therefore has to mark
// first and call the check afterwards, or its dot stays lit.
bool OpenServerController::isFirstOpening(int id, int mark) const {
    return isRunning(id) && SetController::getInstance().isDailyFirstOpen(mark);
}

void OpenServerController::checkKingRed() { setRedPoint(4, isFirstOpening(openServerID::openFcation, DailyRedIds::OpenServerKing)); }
void OpenServerController::checkDungShrine() {
    setRedPoint(11, isFirstOpening(openServerID::dungShrine, DailyRedIds::OpenServerDungShrine));
}

// Needs both the day's first opening and at least one item still below its purchase limit. When
// everything is bought up, the dot stays dark on a new day too.
void OpenServerController::checkTimeGiftRed() {
    const auto canBuy = [](const Value& id) {
        const auto& bought = ShopController::getInstance().openList;
        const auto count = bought.find(id.toInt());
        // An item missing from openList counts as bought 0 times. With a limit of 5, four
        // purchases still leave it buyable and five do not.
        return (count == bought.end() ? 0 : count->second) < ShopConfig::getShopItemInfoById(id.toInt())["openNum"].toInt();
    };
    setRedPoint(12,
        isFirstOpening(openServerID::timeGift, DailyRedIds::OpenServerTimeGift) &&
            std::ranges::any_of(days.table()["misc"]["openSuitStoneBuy"].items(), canBuy));
}

// --- Requests

void OpenServerController::c12584() { Neter::send<msg::c12584>(); }
void OpenServerController::c13653() { Neter::send<msg::c13653>(); }

// What follows a method's name below are its arguments. They are chosen so that they ask and
// change nothing: c13607 gets Ask, c12589 gets 0, 0 and c13606 gets type 0. Other values would
// claim, spin or buy.
CONTROLLER(OpenServerController)
OPENING(OpenServerController, c12584)
OPENING(OpenServerController, c12560)
OPENING(OpenServerController, c13650)
OPENING(OpenServerController, c12530)
OPENING(OpenServerController, c13666)
OPENING(OpenServerController, c13668)
OPENING(OpenServerController, c13687)
OPENING(OpenServerController, c12528)
OPENING(OpenServerController, c13607, OpenServerController::Ask, openServerID::goldDail)
OPENING(OpenServerController, c13607, OpenServerController::Ask, openServerID::bindGoldDail)
OPENING(OpenServerController, c13669)
OPENING(OpenServerController, c13692)
OPENING(OpenServerController, c13653)
OPENING(OpenServerController, c14115)
OPENING(OpenServerController, c14126)
OPENING(OpenServerController, c12589, 0, 0)
OPENING(OpenServerController, c13606, 0, 1)
OPENING(OpenServerController, c14131)
OPENING(OpenServerController, c13695)
OPENING(OpenServerController, c12512)
OPENING(OpenServerController, c12553)
OPENING(OpenServerController, checkAssistance)
