/*
 * Feeds announcement rows from a config table into one queue and shows them one after another.
 * checkLevel pushes the row of the role's level, while two cycles each run a repeating timer whose
 * choose picks a random row that fits at that moment. A one-second timer calls playNext, which
 * takes the front row unless busy_ is set, and play sets busy_ for the time of display plus a
 * pause. init drops the old queue, timers and listeners before it sets up new ones, so it may run
 * again.
 */
#include "ctrl/start/SpecialNoticeManager.h"

#include "core/Controller.h"
#include "core/Opening.h"
#include "core/config/GameConfig.h"
#include "core/config/Hooks.h"
#include "core/pop/MainEvents.h"
#include "core/pop/MainUI.h"
#include "core/system/GetConfig.h"
#include "engine/base/Clock.h"

namespace {

constexpr int kSystemLine = 12;  // a type of message, and its channel

const Value& table(const char* section) { return GetConfig("specialBroadcast")[section]; }
// The upper bound is exclusive: 10 and 20 let levels 10 to 19 through.
bool isWithin(const Value& low, const Value& high) { return low.toInt() <= Hooks::roleLevel() && Hooks::roleLevel() < high.toInt(); }

// endDay counts days from the start and is no day of its own: startDay 3 with endDay 2 fits days 3
// and 4, since on day 5 the difference 2 is no longer below 2.
bool isOpeningLine(const Value& row) {
    const int first = std::max(row["startDay"].toInt(), 1), day = Hooks::openServerDays();
    return first <= day && day - first < row["endDay"].toInt() && isWithin(row["arg"].at(0), row["arg"].at(1));
}
bool isLevelLine(const Value& row) { return isWithin(row["lowLev"], row["upLev"]); }

}  // namespace

SpecialNoticeManager::SpecialNoticeManager() : cycles_{{"openServerBroadcast", isOpeningLine}, {"intervalBroadcast", isLevelLine}} {}

void SpecialNoticeManager::init() {
    queue_.clear();
    TimerTool::remove(busy_);
    EventManager::remove(EVENT_ROLE_LEVEL_UP, *this);
    EventManager::remove(EVENT_ROLE_INIT, *this);
    on(EVENT_ROLE_LEVEL_UP, &SpecialNoticeManager::checkLevel);
    if (Hooks::roleLevel()) checkLevel();
    else on(EVENT_ROLE_INIT, &SpecialNoticeManager::checkLevel, true);  // the role is known only then
    for (Cycle& cycle : cycles_) start(cycle, 0);
    TimerTool::remove(queueTimer_);
    queueTimer_ = every(1, [this](double) { playNext(); });
}

void SpecialNoticeManager::GMTest(double period) {
    for (Cycle& cycle : cycles_) start(cycle, period);
}

// The timer keeps a reference to the cycle, so a cycle must be an element of cycles_ and not a
// temporary.
void SpecialNoticeManager::start(Cycle& cycle, double period) {
    TimerTool::remove(cycle.timer);
    cycle.played.clear();
    const Value& rows = table(cycle.section);
    if (!rows.empty())
        cycle.timer = every(
            period > 0 ? period : std::max(rows.at(0)["timeInterval"].toInt(), 1), [this, &cycle](double) { choose(cycle); });
}

void SpecialNoticeManager::checkLevel() {
    if (const Value& row = table("levBroadcast")[Hooks::roleLevel()]) queue_.push_back(row);
}

void SpecialNoticeManager::choose(Cycle& cycle) {
    std::vector<Value> left;
    // The first pass skips rows already played; the second runs only if that left nothing.
    for (const bool again : {false, true}) {
        if (again) cycle.played.clear();  // all that fit now have had their turn
        for (const Value& row : table(cycle.section).items())
            if (cycle.fits(row) && !cycle.played.contains(row["id"].toInt())) left.push_back(row);
        if (!left.empty()) break;
    }
    if (left.empty()) return;
    // Random::index counts from 1 here, hence the minus 1.
    const Value& row = left[static_cast<size_t>(Random::index(static_cast<int>(left.size())) - 1)];
    cycle.played.insert(row["id"].toInt());
    queue_.push_back(row);
}

void SpecialNoticeManager::playNext() {
    if (busy_ || queue_.empty()) return;
    // A copy, because pop_front destroys the element.
    const Value row = queue_.front();
    queue_.pop_front();
    if (GetMainUI()) play(row);
}

void SpecialNoticeManager::play(const Value& row) {
    busy_ = after(table("time")["broadcastTime"].toInt() + table("time")["timeInterval"].toInt(), [] {});
    const std::string& text = row["text"].text();
    if (row["isSpecialBroadcast"].toInt() == 1)
        GetMainUI()->addNode(UIer::create("specialNotice.SpecialNoticeItem", Args(text)), GameConfig::UILevel::TIPS);
    if (row["isSystemBroadcast"].toInt() == 1) EventManager::dispatch(EVENT_CHAT_SYSTEM, SystemLine{{kSystemLine}, text});
}

CONTROLLER(SpecialNoticeManager)
OPENING(SpecialNoticeManager, init)
