// The guild's boss and its feast.
#include "core/Opening.h"
#include "core/config/GameConfig.h"
#include "core/figure/Role.h"
#include "core/message/Message.h"
#include "core/network/Neter.h"
#include "core/pop/MainEvents.h"
#include "core/pop/SceneExit.h"
#include "core/pop/UIManager.h"
#include "core/scene/Pathfinding.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "ctrl/events/DailyController.h"
#include "ctrl/guild/FactionController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/social/ChatController.h"

using namespace GameConfig;

namespace {

constexpr int kFeast = 1005, kBoss = 1009;  // daily activities
constexpr int kFail = 347, kFailSeconds = 5;

// The level that an activity asks for comes from its row in activityHelp; a role exactly at that
// level is old enough.
bool isOldEnoughFor(int activity) {
    return RoleController::getInstance().roleBaseVo.lev >= GetConfig("activityHelp")["helper"][activity]["lev"].toInt();
}

// The role stops walking before the request goes out. While there is no role the request is sent
// all the same.
template <class Request> void standAndSend() {
    if (Role* role = GetRole()) role->stand();
    Neter::send<Request>();
}

}  // namespace

// Registers everything that the guild controller hears about the boss and the feast. The server's
// answers fill the members, and windows learn of them through events; the scene exits and hooks
// let other code leave or answer without knowing this class.
void FactionController::hearActivities() {
    SceneExit::define(*this, SceneMode::factionboss, [this] { c11445(); });
    SceneExit::define(*this, SceneMode::faction, [this] { c11461(); });
    // True between 11446, which sets the result to -1, and 11447, which brings the real one; an
    // end time of 0 means that no fight was told yet.
    Hooks::isFactionBossFought.provide(*this, [this] { return _bossEnd && _bossKill == -1; });
    // The return value tells the caller whether the feast took the text as an answer; outside the
    // feast nothing is sent and false comes back.
    Hooks::answerDinner.provide(*this, [this](const std::string& text) {
        if (isOnDinner()) c11487(text);
        return isOnDinner();
    });

    // --- The boss
    on([this](const msg::s11441& d) {
        _bossLev = d.boss_lev();
        _bossExp = d.boss_exp();
        checkBossMaterial();  // the bag that the role comes with is no change
        EventManager::dispatch(EVENT_FACTION_BOSS_INFO);
    });
    on([this](const msg::s11442& d) {
        _bossLev = d.boss_lev();
        _bossExp = d.boss_exp();
        Message::showMsg(d.msg());
        EventManager::dispatch(EVENT_FACTION_BOSS_INFO);
        checkBossMaterial();
    });
    on([](const msg::s11443& d) { EventManager::dispatch(EVENT_FACTION_BOSS_DONATE, d); });
    on([](const msg::s11444& d) { Message::showMsg(d.msg()); });
    on([](const msg::s11445& d) {
        Message::showMsg(d.msg());
        if (d.code() == 1) EventManager::dispatch(EVENT_FACTION_BOSS_QUIT);
    });
    on([this](const msg::s11446& d) {
        // -1 stands for a fight without a result, and the hook isFactionBossFought relies on it.
        _bossKill = -1;
        _bossBegin = d.boss_ts();
        _bossEnd = d.end_ts();
        EventManager::dispatch(EVENT_FACTION_BOSS_ENTER, SceneTimes{_bossEnd, _bossBegin});
    });
    on([this](const msg::s11447& d) {
        _bossKill = d.result();
        // Result 1 is the victory; any other opens the failure window for 5 seconds. The event
        // goes out in both cases.
        if (_bossKill != 1) UIManager::loadUILayer(kFail, kFailSeconds);
        EventManager::dispatch(EVENT_FACTION_BOSS_CLEAR, d);
    });
    on([this](const msg::s11448& d) {
        // For a role below the level the state is not even stored, so the first 11448 after it is
        // old enough still counts as an opening.
        if (!isOldEnoughFor(kBoss)) return;
        // The tip comes only on the step from closed to open. If 11448 says open twice in a row,
        // wasOpen is true the second time and only the red dot is set again.
        const bool wasOpen = std::exchange(_bossState, d.is_open_boss() == 1);
        setRedPoint(BossOpen, _bossState);
        if (_bossState && !wasOpen) DailyController::getInstance().addTips(kBoss);
    });

    // --- The feast
    on([](const msg::s11460& d) {
        // Code 0 is a refusal, so its message is shown and the role does not set out for the
        // feast.
        if (!d.code()) return Message::showMsg(d.msg());
        const Value& place = GetConfig("guildMap")["values"]["feast_to_pos"];
        Pathfinding::getInstance().start({.x = place.at(0).toInt(), .y = place.at(1).toInt()});
    });
    on([](const msg::s11461& d) {
        if (!d.code()) Message::showMsg(d.msg());
    });
    on([this](const msg::s11486& d) {
        // The end time must be stored before the events, because isOnDinner reads it to choose
        // between entering and clearing.
        _dinnerEndTime = d.end_ts();
        _dinnerProc = d.correct_award();
        _dinnerBeginTime = d.question_ts();
        _dinnerDrink = d.drink();
        EventManager::dispatch(isOnDinner() ? EVENT_FACTION_DINNER_ENTER : EVENT_FACTION_DINNER_CLEAR);
        EventManager::dispatch(EVENT_FACTION_DINNER_BEGIN, SceneTimes{_dinnerEndTime, _dinnerBeginTime});
        // A question is passed on only while the feast lasts and when its bid has a row in the
        // config. Begin and drink events go out regardless.
        const Value& question = GetConfig("guildQuestion")["question"][d.bid()];
        if (isOnDinner() && question)
            EventManager::dispatch(EVENT_FACTION_DINNER_QUESTION, DinnerQuestion{d.question_seq(), d.question_end_ts(), question});
        EventManager::dispatch(EVENT_FACTION_DINNER_DRINK, d.drink());
    });
    on(EVENT_SCENE_MODE_CHANGE, [this](const SceneModeChange& change) {  // who leaves early hears no more of it
        if (change.lastMode == SceneMode::faction && change.mode != SceneMode::faction) _dinnerEndTime = 0;
    });
    // The question dispatched by 11486 is also kept here, for whoever needs it after the event has
    // passed.
    on(EVENT_FACTION_DINNER_QUESTION, [this](const DinnerQuestion& asked) { _dinnerQuestion = asked; });
    on([this](const msg::s11488& d) {
        _dinnerProc = d.correct_award();
        EventManager::dispatch(EVENT_FACTION_DINNER_UPDATE);
    });
    // Unlike the boss, the feast keeps no open state, so a repeated 11489 adds the tip again.
    on([](const msg::s11489& d) {
        if (d.is_open() == 1 && isOldEnoughFor(kFeast)) DailyController::getInstance().addTips(kFeast);
    });
}

// With an end time of 1000 the feast is on at 999 and over at 1000. The 0 that is set on leaving
// the scene therefore ends it at once.
bool FactionController::isOnDinner() const { return _dinnerEndTime > GM::getCurServerTime(); }

void FactionController::c11441() { Neter::send<msg::c11441>(); }
void FactionController::c11442() { Neter::send<msg::c11442>(); }
void FactionController::c11443() { Neter::send<msg::c11443>(); }
void FactionController::c11444() { standAndSend<msg::c11444>(); }
void FactionController::c11445() { standAndSend<msg::c11445>(); }
void FactionController::c11448() { Neter::send<msg::c11448>(); }
void FactionController::c11460() { standAndSend<msg::c11460>(); }
void FactionController::c11461() { standAndSend<msg::c11461>(); }
void FactionController::c11487(const std::string& answer) {
    Neter::send<msg::c11487>([&](auto& r) { r.set_msg(answer); });
}
void FactionController::c11489() { Neter::send<msg::c11489>(); }

OPENING(FactionController, c11441)
OPENING(FactionController, c11489)
OPENING(FactionController, c11448)
