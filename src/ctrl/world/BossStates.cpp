/*
 * Keeps the state of bosses by id and puts a reminder on the main screen shortly before a followed
 * one returns. A change through set() or follow() goes to remind(), which drops the old timer and,
 * if there is time enough, starts a new one. When that ends, announce() shows the reminder or
 * waits for room in the row. States and reminders share the boss's id as key, so a boss has at
 * most one timer pending.
 */
#include "ctrl/world/BossStates.h"

#include <algorithm>

#include "core/config/GameConfig.h"
#include "core/pop/MainUI.h"
#include "core/system/EventManager.h"
#include "core/system/GlobalManager.h"
#include "ctrl/world/SceneController.h"
#include "engine/ui/Box.h"

namespace {

constexpr int kReminderAhead = 270;  // seconds before the boss is back
constexpr size_t kBeside = 2;  // reminders; the next one waits
constexpr double kWaits = 5;

// On the main screen, which hides while a window is open: between the icons and the skills, or on boss maps above the anger.
Box& reminders(Node& screen) {
    constexpr const char* kName = "BossReminders";
    auto* row = screen.child<Box>(kName);
    if (!row) {
        row = screen.make<Box>();
        row->setName(kName);
        row->setGap({12, 0});
    }
    const bool isBossMap = SceneController::getInstance().sceneMode == GameConfig::SceneMode::worldboss;
    row->bind(isBossMap ? Binding{.right = 90, .top = 112} : Binding{.right = 20, .top = 226});
    return *row;
}

}  // namespace

BossStates::BossStates(std::function<void(int monBid, bool isCare)> request) : request_(std::move(request)) {
    EventManager::on(*this, EVENT_SCENE_MODE_CHANGE, [] {
        if (MainUI* main = GetMainUI()) reminders(main->screen());
    });
}

int64_t BossState::secondsLeft() const { return isAlive ? 0 : std::max<int64_t>(0, cd - GM::getCurServerTime()); }

const BossState* BossStates::find(int monBid) const {
    const auto found = states_.find(monBid);
    return found == states_.end() ? nullptr : &found->second;
}
const BossState& BossStates::get(int monBid) const {
    static const BossState living;
    const BossState* state = find(monBid);
    return state ? *state : living;
}

// Replaces the whole state, the follow mark included: a caller that leaves isCare unset ends the
// reminder.
void BossStates::set(int monBid, BossState state) {
    states_[monBid] = std::move(state);
    remind(monBid);
}

void BossStates::follow(int monBid, bool isCare) {
    states_[monBid].isCare = isCare;
    remind(monBid);
    request_(monBid, isCare);
}

void BossStates::remind(int monBid) {
    Reminder& reminder = reminders_[monBid];
    TimerTool::remove(reminder.timer);
    const BossState& state = states_[monBid];
    if (reminder.shown && (state.isAlive || !state.isCare)) reminder.shown->removeFromParent();
    // With 600 seconds left the timer runs for 330. With 270 or fewer none is started, but a
    // reminder already on screen stays while the boss is dead and followed.
    const int64_t delay = state.secondsLeft() - kReminderAhead;
    if (state.isCare && delay > 0)
        reminder.timer = TimerTool::addDelay(*this, static_cast<double>(delay), [this, monBid] { announce(monBid); });
}

void BossStates::announce(int monBid) {
    MainUI* main = GetMainUI();
    if (!main || !SceneController::getInstance().isInNormalScene() || !states_[monBid].secondsLeft()) return;
    Box& row = reminders(main->screen());
    // A full row is tried again after 5 seconds. The retry uses the same timer, so remind() can
    // still cancel it.
    if (row.children().size() >= kBeside)
        reminders_[monBid].timer = TimerTool::addDelay(*this, kWaits, [this, monBid] { announce(monBid); });
    else if (auto tips = UIer::create("boss.BossRefreshTips", Args(monBid, states_[monBid].cd)))
        reminders_[monBid].shown = row.add(std::move(tips));
}
