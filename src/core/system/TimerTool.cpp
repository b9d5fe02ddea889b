/*
 * Keeps the timers in one queue and runs those that are due when step moves the game clock
 * forward. A Timer holds only an id, which find looks up on each use, so a handle to an ended
 * timer does no harm. Removal just marks an entry; step drops the marked ones after its loop,
 * which lets handlers add and remove timers while it runs.
 */
#include "core/system/TimerTool.h"

#include <algorithm>
#include <deque>
#include <limits>
#include <map>

#include "engine/base/Logger.h"
#include "engine/host/TestAndroid.h"

namespace {

constexpr double kNearly = 1e-6;  // sums of steps miss the full second by less than this

struct Entry {
    uint64_t id;
    Life life;
    double interval;
    double last;  // when it ran, or was started
    double next;
    int left;  // calls still to come; below 0: without end
    std::function<void(double, bool)> call;
    bool removed = false;
    bool gone() const { return removed || life.over(); }
};

// It must be a deque: push_back leaves references to its elements valid, and step holds one while
// a handler may add timers.
std::deque<Entry> entries;  // in order of their ids; a running handler stays in its place
uint64_t lastId = 0;
double now = 0;
bool running = false;

// Ids only rise and new entries go to the back, so a binary search works. No timer gets id 0, so
// an empty Timer finds nothing.
Entry* find(uint64_t id) {
    auto at = std::lower_bound(entries.begin(), entries.end(), id, [](const Entry& e, uint64_t wanted) { return e.id < wanted; });
    return at != entries.end() && at->id == id && !at->gone() ? &*at : nullptr;
}

uint64_t start(Owner& owner, double interval, int count, std::function<void(double, bool)> call) {
    entries.push_back({++lastId, owner.life(), interval, now, now + interval, count, std::move(call)});
    return lastId;
}

}  // namespace

Timer::operator bool() const { return id_ && find(id_); }

Timer TimerTool::add(Owner& owner, double interval, std::function<void(double)> handler) {
    Timer timer;
    timer.id_ = start(owner, interval, -1, [handler = std::move(handler)](double elapsed, bool) { handler(elapsed); });
    return timer;
}

Timer TimerTool::addDelay(Owner& owner, double delay, std::function<void()> handler) {
    Timer timer;
    timer.id_ = start(owner, delay, 1, [handler = std::move(handler)](double, bool) { handler(); });
    return timer;
}

Timer TimerTool::addCountdown(Owner& owner, double interval, int count, std::function<void(double, bool)> handler) {
    Timer timer;
    // Without this check a negative count would run without end.
    if (count > 0) timer.id_ = start(owner, interval, count, std::move(handler));
    return timer;
}

void TimerTool::resetDelay(const Timer& timer, double delay) {
    // Counts from now, not from the old due time.
    if (Entry* entry = find(timer.id_)) entry->next = now + delay;
}

void TimerTool::remove(Timer& timer) {
    if (Entry* entry = find(timer.id_)) entry->removed = true;
    timer.id_ = 0;
}

void TimerTool::removeAll() {
    for (Entry& entry : entries) entry.removed = true;
}

void TestAndroid::dumpTimer() {
    std::map<double, int> counts;
    for (const Entry& entry : entries) counts[entry.interval] += !entry.gone();
    for (const auto& [interval, count] : counts) Logger::info(fmt::format("定时器：间隔{}秒，{}个", interval, count));
}

void TimerTool::step(double elapsed) {
    // A handler that calls step gets nothing; an inner pass would erase entries under the outer
    // loop.
    if (running) return;
    running = true;
    now += elapsed;
    bool leftovers = false;
    const size_t count = entries.size();  // who comes now waits for the next step
    for (size_t i = 0; i < count; ++i) {
        Entry& entry = entries[i];
        // Ten steps of 0.1 add up to 0.9999999999999999; kNearly still lets a timer of one second
        // run on the tenth.
        if (!entry.gone() && entry.next <= now + kNearly) {
            const double since = now - entry.last;
            entry.last = now;
            // A slightly late call keeps the rhythm: due at 5, run at 5.02, next at 6. Calls
            // missed in a long step are not made up one by one: due at 5, run at 8.5, next is 8.5,
            // not 6.
            entry.next = std::max(entry.next + entry.interval, now);
            const bool finished = entry.left > 0 && --entry.left == 0;
            if (finished) entry.removed = true;  // before the call: the handler may start it anew
            entry.call(since, finished);
        }
        leftovers |= entry.gone();
    }
    if (leftovers) std::erase_if(entries, [](const Entry& e) { return e.gone(); });
    running = false;
}
