/*
 * Keeps the state of bosses by id and reminds the player of those that are followed. set and
 * follow store the change first and then call remind, which works out the delay from that state
 * and replaces the earlier timer.
 */
#include "ctrl/BossStates.h"

#include <algorithm>

#include "core/pop/UIManager.h"
#include "core/system/GlobalManager.h"
#include "ctrl/SceneController.h"

namespace {

constexpr int kReminderAhead = 270;                          // seconds before the boss is back

}  // namespace

// `cd` is a moment in server time, not a length; once it has passed, 0 is left.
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

void BossStates::set(int monBid, BossState state) {
    states_[monBid] = std::move(state);
    remind(monBid);
}

void BossStates::follow(int monBid, bool isCare) {
    states_[monBid].isCare = isCare;
    remind(monBid);
    request_(monBid, isCare);
}

// The old timer goes first even if no new one follows, so unfollowing ends the reminder. With 1000
// seconds left it fires after 730; with 270 or less there is none.
void BossStates::remind(int monBid) {
    Timer& reminder = timeList_[monBid];
    TimerTool::remove(reminder);
    const BossState& state = states_[monBid];
    const int64_t delay = state.secondsLeft() - kReminderAhead;
    if (!state.isCare || delay <= 0) return;
    reminder = TimerTool::addDelay(*this, static_cast<double>(delay), [monBid] {
        // Checked when the timer fires; in another scene the reminder is dropped, not put off.
        if (SceneController::getInstance().isInNormalScene())
            if (auto tips = UIer::create("boss.BossRefreshTips", Args(monBid))) UIManager::addTipLayer(std::move(tips));
    });
}
