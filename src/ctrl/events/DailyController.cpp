/*
 * Combines the server's counts of daily activities with the table, the role's level and guild, and
 * the running schedule to give states, red dots and quick tips. Server answers overwrite the
 * stored counts, then an event tells the windows and the dots are worked out anew; nothing is
 * counted up here. Level-ups and schedule changes also refresh the dots, and midnight requests
 * both lists again. stateOf() and the dots rest on the same small rules (isOpen, isRunning,
 * countOf), so a change to one of these shows in both. go() turns a table row into a quest, a walk
 * to an NPC or a window.
 */
#include "ctrl/events/DailyController.h"

#include <algorithm>

#include "core/Controller.h"
#include "core/Opening.h"
#include "core/config/DailyConfig.h"
#include "core/config/GameConfig.h"
#include "core/config/MapConfig.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "core/pop/GameLinkUtil.h"
#include "core/pop/IconMenu.h"
#include "core/pop/MainUI.h"
#include "core/pop/SysDialogNewBox.h"
#include "core/pop/UIManager.h"
#include "core/scene/Pathfinding.h"
#include "core/system/GlobalManager.h"
#include "core/system/ResPathManager.h"
#include "ctrl/events/ActivityController.h"
#include "ctrl/guild/FactionController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/start/NewTipsManager.h"
#include "ctrl/story/TaskLogic.h"
#include "ctrl/world/SceneController.h"
#include "engine/base/Clock.h"

using namespace GameConfig;

namespace {

constexpr int kFeature = 220, kWindow = 322, kRed = 123;
constexpr int kBackTip = 2, kBeginTip = 5;  // quick tips
constexpr int kBelowWindows = UILevel::UI_POP - 1;
// Ids from kFirstTimed on depend on day and hour, those below are open all day. kEndless is never
// shown as Done, however often it was done.
constexpr int kEndless = 10, kFirstTimed = 1000, kWorship = 1010, kWorshipDay = 3;
constexpr int kOfGuild[] = {3, 1003, 1005, 1006};
constexpr int kForEver = 999;  // as the last day of an activity

const RoleBaseVo& role() { return RoleController::getInstance().roleBaseVo; }
// Closed up to and including day 3 of the server, so day 4 is the first on which it can count as
// open.
bool isTooEarly(int id) { return id == kWorship && Hooks::openServerDays() <= kWorshipDay; }
// Times in the table are pairs of hour and minute: 20 and 30 give 1230, which compares directly
// with minuteNow().
int minuteOf(const Value& time) { return 60 * time.at(0).toInt() + time.at(1).toInt(); }

std::tm now() { return Clock::local(GM::getCurServerTime()); }
int minuteNow() { return 60 * now().tm_hour + now().tm_min; }

// On one of the first days of the server an activity may have a day of its own.
bool isToday(const Value& row) {
    // With an openDay of 3, days 1 and 2 are refused, day 3 is accepted, and from day 4 on only
    // the weekdays decide.
    const int day = Hooks::openServerDays(), own = row["openDay"].toInt();
    if (own > 0 && day <= own) return day == own;
    // tm_wday starts at 0 for Sunday while the table starts at 1, so Sunday is 1 and Saturday 7.
    return std::ranges::any_of(row["week"].items(), [today = now().tm_wday + 1](const Value& one) { return one.toInt() == today; });
}

// Features decide where the table names some, else the level.
bool isUnlocked(const Value& row) {
    const auto& features = row["openId"].items();
    // A maxLev of 0 means no upper limit. The upper limit holds even where features replace the
    // lower one.
    const bool hasLevel = role().lev >= row["lev"].toInt(), isYoung = !row["maxLev"].toInt() || role().lev <= row["maxLev"].toInt();
    return isYoung &&
        (features.empty() ? hasLevel : std::ranges::all_of(features, [](const Value& id) { return Hooks::isFunctionOpenById(id.toInt()); }));
}

void walkTo(int npc, bool canFly) {
    UIManager::closeAllRunningUILayer();
    Pathfinding::getInstance().start({.mapId = SceneController::getInstance().getSceneObjMapId(ObjectType::NPC, npc),
        .type = ObjectType::NPC,
        .bid = npc,
        .canFly = canFly});
}

}  // namespace

DailyController::DailyController() {
    Hooks::dailyCount.provide(*this, [this](int id) { return countOf(id); });
    Hooks::isActOpen.provide(*this, [this](int activity) { return isActOpen(activity); });
    on([this](const msg::s13630& d) {
        _actPoint = d.point();
        // This answer is the whole list, so old entries must go, or yesterday's counts would
        // outlive midnight. s13631 below brings only changes and leaves the other entries alone.
        _actList.clear();
        for (const msg::DailyProgress& one : d.list()) _actList[one.id()] = one.proc();
        _actGetReward = {d.point_list().begin(), d.point_list().end()};
        EventManager::dispatch(EVENT_DAILY_ACT_POINT);  // also for lists that are open at midnight
        checkRed();
    });
    on([this](const msg::s13631& d) {
        _actPoint = d.point();
        for (const msg::DailyProgress& one : d.list()) _actList[one.id()] = one.proc();
        EventManager::dispatch(EVENT_DAILY_ACT_POINT);
        checkRed();
    });
    on([this](const msg::s13632& d) {
        if (!d.code()) return Message::showMsg(d.msg());
        // The dots do not depend on claimed point rewards, so no checkRed() is needed here.
        _actGetReward.insert(d.arge());
        EventManager::dispatch(EVENT_DAILY_ACT_REWARD);
    });
    on([this](const msg::s12555& d) {
        _expBackList.clear();
        for (const msg::ExpBack& one : d.list()) _expBackList[one.id()] = one;
        // exchange() stores the new day and returns the old one. back_time starts at 0, so the
        // first answer after login counts as news as well, provided it names a day.
        const bool isNews = std::exchange(back_time, d.back_time()) != d.back_time();  // else it was asked for after a lost connection
        EventManager::dispatch(EVENT_DAILY_EXP_BACK_ALL);
        // checkBackRed() has to stand first: it also sets the dot, which must happen even when the
        // list is no news and no tip follows.
        if (checkBackRed() && isNews)
            NewTipsManager::getInstance().addTips(kBackTip, {.uiId = kWindow, .args = Args(Tag{Back}), .z = kBelowWindows});
    });
    on([this](const msg::s12556& d) {
        if (!d.code()) return Message::showMsg(d.msg());
        if (const auto back = _expBackList.find(d.id()); back != _expBackList.end()) {
            // The answer carries what is left, not what was used, so the counts are replaced
            // rather than reduced.
            back->second.set_cnt(d.cnt());
            back->second.set_vip_cnt(d.vip_cnt());
        }
        EventManager::dispatch(EVENT_DAILY_EXP_BACK);
        checkBackRed();
    });
    on([this](const msg::s12557& d) {
        for (const int id : d.id())
            if (const auto back = _expBackList.find(id); back != _expBackList.end()) {
                back->second.set_cnt(0);
                // Retrieving everything for coin leaves the VIP times in place; they can still be
                // bought back for gold and keep the dot lit.
                if (d.mode() == ForGold) back->second.set_vip_cnt(0);
            }
        EventManager::dispatch(EVENT_DAILY_EXP_BACK_ALL);
        checkBackRed();
    });
    on([this](const msg::s12258& d) {
        const int id = DailyConfig::getIdOfActivity(ActivityIconId::icefire);
        // Answers the question that addActTips() sent. Level and scene are tested again because
        // the role may have entered another scene while the answer was on its way.
        if (d.is_tips() == 1 && isUnlocked(DailyConfig::getDataById(id)) && SceneController::getInstance().isInNormalScene()) addTips(id);
    });
    on(EVENT_SCENE_MODE_CHANGE, [] {  // whoever fights in one, or elsewhere, is past being called
        if (!SceneController::getInstance().isInNormalScene()) NewTipsManager::getInstance().removeTips(kBeginTip, 0, true);
    });
    on(EVENT_IN_THE_SMALL_HOURS_24, [this] { c13630(), c12555(); });
    on(EVENT_ROLE_LEVEL_UP, [this] { checkRed(); });
    on(EVNET_ACTIVITY_ICON, [this](const std::vector<ActivityIcon>& activities) {
        addActTips(activities);
        checkRed();
    });
}

// --- The rules

int DailyController::timesOf(int id) { return DailyConfig::getDataById(id)["times"].toInt(); }

int DailyController::countOf(int id) const {
    const auto done = _actList.find(id);
    // The server's list need not name an activity; one without an entry was done 0 times.
    return done == _actList.end() ? 0 : done->second;
}

// With times at 0 there is no limit to reach, so this stays false. canGoOn() is false for such an
// id too, as 0 < 0 fails, so it never lights a dot.
bool DailyController::isUsedUp(int id) const { return timesOf(id) > 0 && countOf(id) >= timesOf(id); }

bool DailyController::isOpen(int id) const {
    const Value& row = DailyConfig::getDataById(id);
    // An unknown id gives an empty row and is not open. The guild's activities also need a guild,
    // whatever the level.
    return row && isUnlocked(row) && (role().gid || std::ranges::find(kOfGuild, id) == std::end(kOfGuild));
}

bool DailyController::isListed(int id) const {
    const Value& row = DailyConfig::getDataById(id);
    const int other = Hooks::isBattleSrvOpen() ? ActivityIconId::factionbattle
                                               : ActivityIconId::factionbattlesrv;  // they take each other's place
    if (row["activityId"].toInt() == other) return false;
    const int maxLev = row["maxLev"].toInt(), end = row["openEnd"].toInt(), day = Hooks::openServerDays();
    // openEnd is the first day no longer included: from 3 to 5 lists the activity on days 3 and 4.
    // The value 999 lifts that end. Ids of the whole day skip this test.
    return (!maxLev || role().lev <= maxLev) && (id < kFirstTimed || (row["openBegin"].toInt() <= day && (day < end || end == kForEver)));
}

bool DailyController::isRunning(int activity) const {
    const ActivityController& schedule = ActivityController::getInstance();
    // Both are needed: a state of Running with no time left does not count.
    return schedule.getActivityState(activity) == ActivityController::Running && schedule.getActivityTime(activity) > 0;
}

DailyController::State DailyController::stateOf(int id) const {
    const Value& row = DailyConfig::getDataById(id);
    // The order of these tests decides which reason the player sees: a locked activity is Locked
    // even on a wrong day, and the weekday is looked at before the hour.
    if (!isOpen(id)) return Locked;
    // Without contains(), an activity with no limit and no entry would be Done at once, since 0 >=
    // 0.
    if (id < kFirstTimed) return id != kEndless && _actList.contains(id) && countOf(id) >= timesOf(id) ? Done : Open;
    if (isTooEarly(id)) return OtherDay;
    if (isRunning(row["activityId"].toInt())) return Open;  // whatever the table says
    if (!isToday(row)) return OtherDay;
    // A period includes its first minute and excludes its last: 20:00 to 20:30 is on at 20:00 and
    // off at 20:30.
    const bool isOn = std::ranges::any_of(row["openTime"].items(),
        [now = minuteNow()](const Value& time) { return minuteOf(time.at(0)) <= now && now < minuteOf(time.at(1)); });
    // With periods at 12:00-12:30 and 20:00-20:30 the state is Later at 13:00, because 20:00 is
    // still to come, and Over from 20:30 on.
    return isOn ? Open : nextStart(id).empty() ? Over : Later;
}

std::string DailyController::nextStart(int id) {
    // INT_MAX stands for nothing found. The rows need not be sorted, as the smallest later start
    // wins.
    int next = INT_MAX;
    // Strictly later: a period that starts in this very minute is already on and not the next one.
    for (const Value& time : DailyConfig::getDataById(id)["openTime"].items())
        if (const int start = minuteOf(time.at(0)); start > minuteNow()) next = std::min(next, start);
    // 1205 minutes become "20:05".
    return next == INT_MAX ? "" : fmt::format("{:02}:{:02}", next / 60, next % 60);
}

// Tells whether the role may take part, not whether it runs now. The two faction battles are left
// to their own controllers through hooks, and an activity without a row in the daily table has no
// conditions here, so it counts as open.
bool DailyController::isActOpen(int activity) const {
    using namespace ActivityIconId;
    if ((activity == factionCampBoss || activity == factionDinner || activity == factionprotect) && !role().gid) return false;
    if (activity == factionbattle) return Hooks::isFactionBattleIn();
    if (activity == factionbattlesrv) return Hooks::isFactionBattleSrvIn();
    const Value& row = DailyConfig::getDataById(DailyConfig::getIdOfActivity(activity));
    return !row || (isUnlocked(row) && !isTooEarly(DailyConfig::getIdOfActivity(activity)));
}

// --- The way to it

bool DailyController::leadsAnywhere(int id) {
    const Value& row = DailyConfig::getDataById(id);
    return row["npcBid"].toInt() > 0 || GameLinkUtil::leadsAnywhere(row["link"]);
}

void DailyController::go(int id) const {
    enum Kind { Bounty = 1, Assists, Buys, HangUp, Guild };
    const Value row = DailyConfig::getDataById(id);
    const int kind = row["cliType"].toInt(), npc = row["npcBid"].toInt(), window = row["link"].at(0)["layerId"].toInt();
    const Tag tab = GameLinkUtil::tabOf(row["link"].at(0));
    // Captures copies, because the dialog below may call it after go() has returned.
    const auto open = [window, tab] { UIManager::loadUILayer(window, tab); };
    if (kind == Bounty || kind == Guild) {
        // If a quest of this kind is already accepted, the first one is followed straight away;
        // otherwise the role is sent to the NPC, with flying allowed.
        const auto tasks = TaskLogic::getTasksByType(kind == Bounty ? TaskType::Reward : TaskType::Guild);
        if (tasks.empty()) return walkTo(npc, true);
        UIManager::closeAllRunningUILayer();
        return TaskLogic::getInstance().autoGuide(tasks.front()->bid);
    }
    // Once the counted assists are used up the player is asked first, and the window opens only
    // from the dialog's callback.
    if (kind == Assists && isUsedUp(id)) SysDialogNewBox::show({.msgId = 35601, .callback = open});
    else if (kind == Buys) UIManager::loadUILayer(window, tab, isUsedUp(id));
    else if (kind == HangUp) UIManager::loadUILayer(window, tab, MapConfig::getHangupPoint());
    else if (npc > 0) walkTo(npc, false);
    else open();
}

// --- Tips and red dots

// They come one after the other, each when the one before was read.
void DailyController::addTips(int id) {
    const Value& row = DailyConfig::getDataById(id);
    // A tip whose button led nowhere would be useless, so activities without NPC or link get none.
    if (!row || !leadsAnywhere(id)) return;
    const int activity = row["activityId"].toInt();
    // The key is the schedule's activity where there is one, else the table id. The action looks
    // up the controller again when it is pressed and keeps nothing but the id.
    NewTipsManager::getInstance().addTips(kBeginTip,
        {
            .action = [id] { getInstance().go(id); },
            .custom = {.title = row["name"].text(),
                .desc = row["form"].text() + "\n活动已经开始",
                .icon = ResPathManager::getItemImageByBid(row["icon"].toInt())},
            .key = activity ? activity : id,
            .z = kBelowWindows,
        });
}

void DailyController::addActTips(const std::vector<ActivityIcon>& activities) {
    using namespace ActivityIconId;
    for (const ActivityIcon& one : activities) {
        const int id = DailyConfig::getIdOfActivity(one.id);
        const Value& row = DailyConfig::getDataById(id);
        if (one.status != ActivityController::Running || !DailyConfig::isAnnounced(one.id) || !row) continue;
        // Nobody is called who cannot take part, has used up the times or is outside a normal
        // scene.
        if (!isUnlocked(row) || isUsedUp(id) || isTooEarly(id) || !SceneController::getInstance().isInNormalScene()) continue;
        // Here no tip is added yet: the s12258 handler does that if the server agrees.
        // factionCampBoss gets no tip from here at all.
        if (one.id == icefire) c12258();  // the server knows whether there is still room
        else if (one.id != factionCampBoss) addTips(id);
    }
}

void DailyController::checkRed() {
    // Due means open to the role, times left and a way to get there; fits adds what a single tab
    // demands besides.
    const auto isAnyDue = [this](int list, auto fits) {
        return std::ranges::any_of(DailyConfig::getActListByIndex(list), [&](int id) { return isOpen(id) && canGoOn(id) && fits(id); });
    };
    setRedPoint(Need, isAnyDue(DailyConfig::Need, [](int) { return true; }));
    // Timed activities light the dot only while the schedule runs them, so a period in the table
    // alone is not enough.
    setRedPoint(Time, isAnyDue(DailyConfig::Time, [this](int id) {
        return isListed(id) && !isTooEarly(id) && isRunning(DailyConfig::getDataById(id)["activityId"].toInt());
    }));
}

// Nobody is offered again what is left of a list once it was told.
bool DailyController::checkBackRed() {
    // Ordinary and VIP times count alike: 0 and 2 left still light the dot.
    const bool isDue = std::ranges::any_of(_expBackList, [](const auto& back) { return back.second.cnt() + back.second.vip_cnt() > 0; });
    setRedPoint(Back, isDue);
    if (!isDue) NewTipsManager::getInstance().removeTips(kBackTip);
    return isDue;
}

void DailyController::setRedPoint(Tab tab, bool state) {
    // While the feature is closed the state is not even stored, so hasRedPoint() keeps its old
    // value until a later check.
    if (!Hooks::isFunctionOpenById(kFeature)) return;
    // Tab starts at 1, the array at 0.
    _redPoint[tab - 1] = state;
    // The main screen has one dot for the three tabs, so it goes out only when none of them is
    // due.
    EventManager::dispatch(EVENT_MAINUI_RED_TIPS, {kRed, hasRedPoint(Need) || hasRedPoint(Time) || hasRedPoint(Back)});
}

// --- Requests

void DailyController::c13630() { Neter::send<msg::c13630>(); }
void DailyController::c13632(int point) {
    Neter::send<msg::c13632>([&](auto& r) {
        r.set_type(1);
        r.set_arge(point);
    });
}
void DailyController::c12555() { Neter::send<msg::c12555>(); }
void DailyController::c12556(int backId, BackMode mode, int count) {
    Neter::send<msg::c12556>([&](auto& r) {
        r.set_id(backId);
        r.set_mode(mode);
        r.set_cnt(count);
    });
}
void DailyController::c12557(BackMode mode) {
    Neter::send<msg::c12557>([&](auto& r) { r.set_mode(mode); });
}
void DailyController::c12258() { Neter::send<msg::c12258>(); }

CONTROLLER(DailyController)
OPENING(DailyController, c13630)
OPENING(DailyController, c12555)
