/*
 * Listens to scene events and keeps two places on the main screen filled: one countdown and one
 * panel. The handlers of the single scenes put something into them through count, setCountdown and
 * setPanel, which first take out what was there. A change of mode clears what belonged to the
 * former scene, closes windows and brings back those a dungeon had put aside. The nodes belong to
 * their parents and are only watched from here, so each use checks that they still exist.
 */
#include "gui/main/SceneModes.h"

#include "core/config/GameConfig.h"
#include "core/message/Message.h"
#include "core/pop/MainUI.h"
#include "core/pop/UIManager.h"
#include "core/system/GlobalManager.h"
#include "ctrl/world/SceneController.h"
#include "dungeon.pb.h"
#include "gui/dungeon/DungeonTimer.h"

using namespace GameConfig;

namespace {

constexpr int kIceFireWaiting = 41000;  // a map
constexpr int kServerBossRule = 267;
constexpr int kMapIntroduction = 524;
constexpr int kKeptWindows[] = {147};  // that a dungeon interrupts
constexpr int kDungeonCloses[] = {516, 301, 342, 321, 316, 322, 431, 313, 243}, kIslandCloses[] = {543};
constexpr int kPanelLevel = UILevel::UI_POP - 1;  // over the rest of the main screen

bool isOneOf(int mode, std::initializer_list<int> modes) { return std::ranges::find(modes, mode) != modes.end(); }

}  // namespace

SceneModes::SceneModes(UIer& screen) : screen_(screen) {
    on(EVENT_SCENE_MODE_CHANGE, &SceneModes::changed);
    for (const auto& entered : {EVENT_HEROTEST_ENTER, EVENT_PEAKEDNESS_ENTER, EVENT_FACTION_PROTECT_ENTER, EVENT_TOPDUEL_ENTER,
             EVENT_MARRY_SCENE_ENTER, EVENT_FACTION_BATTLE_SRV_ENTER})
        on(entered, [this](const SceneTimes& times) { count(times); });
    // This event is in the list above as well, so the scene gets a countdown and a panel.
    on(EVENT_MARRY_SCENE_ENTER, [this] { setPanel(SceneMode::marry, "marry.MarryScene", GetMainUI()->screen(), kPanelLevel); });
    // On the waiting map the same end time is shown as a time to get ready.
    on(EVENT_ICEFIRE_ENTER_INFO, [this](const SceneTimes& times) {
        count(DungeonTimer::Seconds, times.end, SceneController::getInstance().sceneBid == kIceFireWaiting);
    });
    on(EVENT_FACTION_BATTLE_INFO, &SceneModes::factionBattle);
    on(EVENT_FACTION_BOSS_ENTER, &SceneModes::factionBoss);
    on(EVENT_FACTION_DINNER_BEGIN, &SceneModes::factionDinner);
    on(EVENT_DUNG_ENTER, &SceneModes::enterDungeon);
    for (const auto& ended : {EVENT_FACTION_PROTECT_CLEAR, EVENT_FACTION_BOSS_CLEAR, EVENT_HEROTEST_CLEAR, EVENT_FACTION_BATTLE_CLEAR,
             EVENT_TOPDUEL_CLEAR, EVENT_DUNG_QUIT, EVENT_DUNG_CLEAR})
        on(ended, [this] { setCountdown(nullptr); });
    // An empty message only takes the present text away.
    on(EVENT_DUNG_SHOW_MSG, [this](const msg::s11109& d) {
        if (textTips_) textTips_->removeFromParent();
        if (!d.msg().empty()) textTips_ = screen_.add(UIer::create("dungeon.DungeonTextTips", Args(d.msg())));
    });
    // The wish is kept as well as applied, since the countdown of a dungeon is replaced when its
    // run begins.
    on(EVENT_MAINUI_DUNGTIMER_STATE, [this](const bool& isShown) {
        isTimerShown_ = isShown;
        if (countdown_) countdown_->setVisible(isShown);
    });
}

void SceneModes::changed(const SceneModeChange& change) {
    const auto [mode, last] = change;
    // True only for a real change away from that mode; an event that repeats the mode leaves its
    // panel in place.
    const auto leaves = [&](int former) { return last == former && mode != former; };
    EventManager::dispatch(EVENT_DUNG_BOSS_HP_UPDATE, {.isHide = true, .id = 0});
    // In modes not listed here a running countdown stays until another event ends or replaces it.
    if (isOneOf(mode,
            {SceneMode::save, SceneMode::normal, SceneMode::newplayer, SceneMode::normalHangUp, SceneMode::worldboss, SceneMode::normalboss}))
        setCountdown(nullptr);
    if (panel_.node && leaves(panel_.mode)) panel_.node->removeFromParent();
    if (textTips_) textTips_->removeFromParent();
    isTimerShown_ = true;

    // Going from one dungeon straight to the next leaves the list alone, so windows noted at the
    // first entry still open again at the end.
    if (mode == SceneMode::dungeon && last != mode) {
        waitOpenViews_.clear();
        for (int window : kKeptWindows)
            if (UIManager::getRunningUILayer(window)) waitOpenViews_.push_back(window);
    }
    closeWindows(mode);
    if (mode == SceneMode::serverboss) UIManager::addTipLayer(UIer::create("DungRuleTips", Args(kServerBossRule)));
    // Comes after closeWindows, which in many modes closes everything and would take these along.
    // The exchange empties the list, so they open once.
    if (leaves(SceneMode::dungeon))
        for (int window : std::exchange(waitOpenViews_, {})) UIManager::loadUILayer(window);
    Message::resetList();
}

// A dungeon and the boss island close a fixed list, the modes named below close nothing, and any
// other mode closes all running windows.
void SceneModes::closeWindows(int mode) {
    const auto close = [](auto& windows) {
        for (int window : windows) UIManager::closeRunningUILayer(window);
    };
    if (mode == SceneMode::dungeon) close(kDungeonCloses);
    else if (mode == SceneMode::bossisland) close(kIslandCloses);
    else if (!isOneOf(mode,
                 {SceneMode::save, SceneMode::normal, SceneMode::normalboss, SceneMode::newplayer, SceneMode::normalHangUp,
                     SceneMode::icefire}))
        UIManager::closeAllRunningUILayer();
}

// --- Scenes that end after a time

void SceneModes::enterDungeon(const DungeonRun& run) {
    setPanel(SceneMode::dungeon, "main.MainDungTemplate", screen_.getControl("Panel_zuocelan"), 0, Args(run));
    if (panel_.node) panel_.node->bind({.left = 0, .top = 0});
    // The goal is copied into the closure, because it may be called long after this method and its
    // run are gone.
    const auto tellGoal = [this, goal = run.config["startMsgId"].toInt()] {
        if (goal_) goal_->removeFromParent();  // the run may have begun before its map came
        if (goal > 0) goal_ = screen_.add(UIer::create("dungeon.DungeonPassTips", Args(goal)));
    };
    const int64_t wait = run.start_time - GM::getCurServerTime();
    if (wait <= 0) return tellGoal();
    // When the wait is over, the callback replaces this timer with one that counts to the end of
    // the run, and tells the goal.
    setCountdown(UIer::create("dungeon.DungeonBeginTimer",
        Args(wait, std::function<void()>([this, tellGoal, kind = run.config["timeShow"].toInt(), end = run.end_time] {
            count(kind, end, false);
            // The new timer knows nothing of a request to hide that came during the wait.
            countdown_->setVisible(isTimerShown_);
            tellGoal();
        }))));
    // The countdown starts hidden while the map introduction is open; EVENT_MAINUI_DUNGTIMER_STATE
    // can show it later.
    countdown_->setVisible(!UIManager::getRunningUILayer(kMapIntroduction));
}

void SceneModes::factionBattle(const FactionBattleInfo& info) {
    // The phase is the value under key 1; a message without it changes nothing.
    const auto phase = std::ranges::find(info.infos, 1, &KeyVal::key);
    if (phase == info.infos.end()) return;
    // Later messages of the same battle find the score panel in place and only renew the
    // countdown.
    if (panel_.mode != SceneMode::factionbattle || !panel_.node)
        setPanel(SceneMode::factionbattle, "factionbattle.FactionBattleScore", GetMainUI()->screen(), kPanelLevel);
    // Phases 2 and 5 count as getting ready, 3 and 6 as fighting, both towards endTime; any other
    // phase has no countdown.
    const bool isReady = phase->val == 2 || phase->val == 5, isFought = phase->val == 3 || phase->val == 6;
    if (isReady || isFought) count(DungeonTimer::Seconds, info.endTime, isReady);
    else setCountdown(nullptr);
}

void SceneModes::factionBoss(const SceneTimes& times) {
    const auto begin = [this, end = times.end] {
        // This may run only when the countdown to the start is over, and the scene may be another
        // by then.
        if (SceneController::getInstance().sceneMode != SceneMode::factionboss) return;
        setPanel(SceneMode::factionboss, "factionactivity.FactionBossScore", GetMainUI()->screen(), kPanelLevel);
        count(DungeonTimer::Seconds, end, false);
    };
    if (times.begin > GM::getCurServerTime()) count(DungeonTimer::Seconds, times.begin, true, begin);
    else begin();
}

// Whoever has left by then has another scene's countdown.
void SceneModes::factionDinner(const SceneTimes& times) {
    const auto begin = [this, end = times.end] {
        // The panel's place may meanwhile hold that of another mode, which has to stay.
        if (panel_.node && panel_.mode == SceneMode::faction) panel_.node->removeFromParent();
        if (SceneController::getInstance().sceneMode == SceneMode::faction) count(DungeonTimer::Seconds, end, false);
    };
    // A repeated notice replaces the pending start, so that begin doesn't run twice.
    TimerTool::remove(dinner_);
    const int64_t wait = times.begin - GM::getCurServerTime();
    if (wait > 0) {
        setPanel(SceneMode::faction, "factionactivity.FactionDinnerText", screen_, -1);
        dinner_ = after(static_cast<double>(wait), begin);
    } else begin();
}

// --- Countdown and panel

void SceneModes::count(const SceneTimes& times) {
    // With a begin of 1000, an end of 1600 and the time now 940, it counts 60 seconds to the
    // start, then 600 to the end. Once the start has passed, an end of zero means no countdown.
    if (times.begin > GM::getCurServerTime())
        count(DungeonTimer::Seconds, times.begin, true, [this, end = times.end] { count(DungeonTimer::Seconds, end, false); });
    else if (times.end) count(DungeonTimer::Seconds, times.end, false);
    else setCountdown(nullptr);
}

void SceneModes::count(int kind, int64_t end, bool isReady, std::function<void()> callback) {
    setCountdown(std::make_unique<DungeonTimer>(kind, end, isReady, std::move(callback)));
}

void SceneModes::setCountdown(std::unique_ptr<UIer> countdown) {
    if (countdown_) countdown_->removeUI(false);
    // The pointer is noted before the move below, which hands ownership to the screen and leaves
    // the argument empty.
    countdown_ = countdown.get();
    if (countdown) screen_.add(std::move(countdown));
}

void SceneModes::setPanel(int mode, std::string_view module, Node& parent, int z, const Args& args) {
    if (panel_.node) panel_.node->removeFromParent();
    auto panel = UIer::create(module, args);
    // If nothing could be created, the mode is still noted but the node is empty, which is why
    // enterDungeon checks it before binding.
    panel_ = {mode, panel.get()};
    if (panel) parent.add(std::move(panel), z);
}
