/*
 * Runs the guild league and the guild's defence on the client. For the league, 11705 brings phase
 * and start time, which decide how far the role may walk and how long it waits to revive, while
 * 11710 and 11718 bring the honour and the right to enter, from which the red dots follow. These
 * two are asked for again when the guild changes or the activity starts or stops. The defence
 * mostly passes its messages on as events and windows, and keeps only the state of the siege.
 */
#include "ctrl/guild/FactionBattleController.h"

#include "core/Controller.h"
#include "core/Opening.h"
#include "core/config/GameConfig.h"
#include "core/figure/Monster.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "core/pop/IconMenu.h"
#include "core/pop/MainEvents.h"
#include "core/pop/SceneExit.h"
#include "core/pop/UIManager.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "ctrl/events/ActivityController.h"
#include "ctrl/events/DailyController.h"
#include "ctrl/guild/FactionController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/world/SceneController.h"
#include "guildwar.pb.h"

using namespace GameConfig;

namespace {

constexpr int kFailure = 347, kVictory = 396, kRecord = 412;  // windows
constexpr int kResultStays = 10;  // seconds
constexpr int kPhase = 1;  // a code
constexpr int kLeagueRow = 1003, kDefenceRow = 1006;  // of the table activityHelp

const Value& rules() { return GetConfig("guildWar")["conf"]; }

}  // namespace

FactionBattleController::FactionBattleController() {
    provide();
    Hooks::isFactionBattleIn.provide(*this, [this] { return _isBattleIn; });
    // Each of the two scenes has its own request to leave, so they must not be swapped.
    SceneExit::define(*this, SceneMode::factionbattle, [this] { c11704(); });
    SceneExit::define(*this, SceneMode::factionprotect, [this] { c11721(); });
    hearLeague();
    hearDefence();
    // The matches and the right to enter depend on the guild, so what was known for the old one is
    // asked for anew.
    on(EVENT_ROLE_FACTION_CHANGE, [this] { c11710(), c11718(); });
    on([this](const msg::s11750&) { c11710(); });  // a war between servers begins or ends
    on(EVNET_ACTIVITY_ICON, [this](const std::vector<ActivityIcon>&) {
        const bool isRunning = ActivityController::getInstance().getActivityState(ActivityIconId::factionbattle) ==
            ActivityController::Running;
        // The event also comes for changes of other icons. Comparing with the stored state sends
        // the two requests once per start or stop; as isOn_ begins as false, a first event that
        // finds the league not running sends nothing.
        if (std::exchange(isOn_, isRunning) != isRunning) c11710(), c11718();
    });
}

// --- The league

void FactionBattleController::hearLeague() {
    on([](const msg::s11703& d) { Message::showMsg(d.msg()); });
    on([](const msg::s11704& d) { Message::showMsg(d.msg()); });
    on([this](const msg::s11705& d) {
        FactionBattleInfo info{{}, d.end_time()};
        for (const msg::BattleInfo& one : d.infos()) {
            info.infos.push_back({one.code(), one.val()});
            // The phase is one entry among the infos; if the message has none, the former phase
            // stays.
            if (one.code() == kPhase) phase_ = static_cast<int>(one.val());
        }
        begin_ = d.start_time();
        // The first match leaves _isClear set through Over1. When Ready2 arrives the flag falls,
        // so the second match does not start as one that is over.
        if (phase_ != Over1 && phase_ != Over2) _isClear = false;
        EventManager::dispatch(EVENT_FACTION_BATTLE_INFO, info);
    });
    on([this](const msg::s11706& d) {
        // Cleared first, so that no side of an earlier match stays in the list.
        _infoList.clear();
        for (const msg::BattleSide& side : d.sides()) _infoList[side.mode_ex_id()] = {side.guild_name(), side.point()};
        holder = d.holder();
    });
    on([this](const msg::s11707& d) {
        _isClear = true;
        EventManager::dispatch(EVENT_FACTION_BATTLE_CLEAR);
        UIManager::closeRunningUILayer(kRecord);  // it comes again when the result was read, with the way out
        UIManager::loadUILayer(d.is_win() ? kVictory : kFailure, kResultStays);
    });
    on([this](const msg::s11710& d) {
        league = d;
        refreshDots();
    });
    on([this](const msg::s11711& d) {
        Message::showMsg(d.msg());
        // Asking again renews has_title, and with it the reward dot, after titles were taken.
        if (d.code()) c11710();
    });
    on([](const msg::s11715& d) { EventManager::dispatch(EVENT_FACTION_BATTLE_RANK, d); });
    on([this](const msg::s11718& d) {
        // Only code 1 lets the role in; any other code takes the right away, along with the dot.
        _isBattleIn = d.code() == 1;
        refreshDots();
        if (auto* icons = IconMenu::get()) icons->checkDailyTime();
    });
    on(EVENT_SCENE_MODE_CHANGE, [this](const SceneModeChange& change) {
        if (change.lastMode != SceneMode::factionbattle || change.mode == change.lastMode) return;
        // moveLimit looks at the phase and not at the scene, so a Ready phase kept after leaving
        // would go on holding cells near the old start.
        phase_ = 0;
        UIManager::closeRunningUILayer(kRecord);
        c11710();
    });
}

void FactionBattleController::refreshDots() {
    auto& guild = FactionController::getInstance();
    guild.setRedPoint(FactionController::League, _isBattleIn);
    // This depends on the war between servers too, and is set anew when that changes, because
    // 11750 asks for 11710.
    guild.setRedPoint(FactionController::LeagueReward, league.has_title() && !Hooks::isBattleSrvOpen());  // its page is away then
}

// Until the match begins nobody leaves the place around the start of his side.
Cell FactionBattleController::moveLimit(Cell cell) const {
    if (phase_ != Ready1 && phase_ != Ready2) return cell;
    const Value& start = rules()[RoleController::getInstance().roleBaseVo.mode_ex_id == 1 ? "mode_1_xy" : "mode_2_xy"];
    // Each axis is clamped by itself, so the area is a square. With a start of (50, 80) and a
    // reach of 10, the cell (70, 75) becomes (60, 75).
    const int x = start.at(0).toInt(), y = start.at(1).toInt(), reach = rules()["ready_distance"].toInt();
    return {std::clamp(cell.x, x - reach, x + reach), std::clamp(cell.y, y - reach, y + reach)};
}

int FactionBattleController::getReliveCountdown() const {
    // Whole minutes since the phase began: 179 seconds give 2. If the clock is still before the
    // start, the result is 0 and not negative.
    const int64_t minutes = std::max<int64_t>(GM::getCurServerTime() - begin_, 0) / 60;
    const Value& rows = GetConfig("guildWar")["relive"];
    // The first row whose lastMax lies above the minutes wins, so the rows must be in rising
    // order; 2 minutes fit a lastMax of 3 but not one of 2. Beyond the last limit the last row
    // holds, and an empty table gives 0.
    for (const Value& row : rows.items())
        if (minutes < row["lastMax"].toInt()) return row["reliveSec"].toInt();
    return rows.empty() ? 0 : rows.items().back()["reliveSec"].toInt();
}

void FactionBattleController::c11703() { Neter::send<msg::c11703>(); }
void FactionBattleController::c11704() { Neter::send<msg::c11704>(); }
void FactionBattleController::c11710() { Neter::send<msg::c11710>(); }
void FactionBattleController::c11711() { Neter::send<msg::c11711>(); }
void FactionBattleController::c11715() { Neter::send<msg::c11715>(); }
void FactionBattleController::c11718() { Neter::send<msg::c11718>(); }

// --- The defence

void FactionBattleController::hearDefence() {
    on([](const msg::s11720& d) { Message::showMsg(d.msg()); });
    on([](const msg::s11721& d) { Message::showMsg(d.msg()); });
    on([](const msg::s11722& d) {
        EventManager::dispatch(EVENT_FACTION_PROTECT_ENTER, SceneTimes{.end = d.end_time(), .begin = d.start_time()});
    });
    on([this](const msg::s11723& d) { siege = d; });
    on([this](const msg::s11724& d) {
        EventManager::dispatch(EVENT_FACTION_PROTECT_CLEAR);
        // Unlike the league's result window, this one gets a callback that sends the request to
        // leave the scene.
        UIManager::loadUILayer(d.is_win() ? kVictory : kFailure, kResultStays, std::function<void()>([this] { c11721(); }));
    });
}

// The guild's own towers show what they are.
void FactionBattleController::checkFactionProtect(SceneObject& figure) {
    auto* monster = dynamic_cast<Monster*>(&figure);
    // The test for a gid other than 0 is needed because a role without a guild would otherwise
    // match monsters that belong to none.
    const bool isOwn = monster && monster->getInfo() && monster->getInfo()->gid &&
        monster->getInfo()->gid == RoleController::getInstance().roleBaseVo.gid;
    if (isOwn && SceneController::getInstance().sceneMode == SceneMode::factionprotect) monster->showName(true);
}

void FactionBattleController::c11720() { Neter::send<msg::c11720>(); }
void FactionBattleController::c11721() { Neter::send<msg::c11721>(); }

CONTROLLER(FactionBattleController)
OPENING(FactionBattleController, c11710)
OPENING(FactionBattleController, c11718)
