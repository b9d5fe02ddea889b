/*
 * Keeps a list of handlers under each integer key and passes them an untyped pointer to the data.
 * Listed events, own events and server messages share this table through separate key ranges;
 * device events have a second list, searched by name. Removal merely marks a handler, and marked
 * ones are erased when no dispatch runs over their list, so a handler may register or remove
 * others while it is called.
 */
#include "core/system/EventManager.h"

#include <cxxabi.h>

#include <charconv>
#include <cstdlib>
#include <deque>
#include <memory>
#include <unordered_map>

#include <google/protobuf/message.h>

#include "core/system/OwnEvent.h"
#include "core/system/TimerTool.h"
#include "engine/base/Logger.h"

namespace {

constexpr int kMessages = 1'000'000;  // message 10100 has the key 1010100; events are below
constexpr int kOwn = 10'000;  // the first event that is not in the list
std::vector<const char*>& ownNames() {
    static std::vector<const char*> names;
    return names;
}

struct Handler {
    const Owner* owner;
    Life life;
    std::function<void(const void*)> call;
    bool once;
    const std::type_info* taken;
    bool removed = false;
    bool waits = false;  // for its step, when an event takes several
    bool gone() const { return removed || life.over(); }
};

struct Handlers {
    std::deque<Handler> list;  // a deque: a running handler stays in its place while others register
    int running = 0;
};

// Keys are never erased, and an unordered_map keeps its elements in place when it grows, so run
// may hold its Handlers while a handler registers for a new key.
std::unordered_map<int, Handlers> handlers;

struct SystemHandler {
    std::string name;
    Life life;
    std::function<void(const SystemEvent&)> call;
};
// A deque, so that a call that registers another handler leaves the running one where it is.
std::deque<SystemHandler> systemHandlers;

const char* eventName(int id) {
    if (id >= kOwn) return ownNames()[static_cast<size_t>(id - kOwn)];
#define EVENT(name, data) #name,
    static constexpr const char* names[] = {"", EVENT_LIST(EVENT)};
#undef EVENT
    return names[id];
}

std::string typeName(const std::type_info* type) {
    if (!type) return "nothing";
    const std::unique_ptr<char, decltype(&std::free)> name(abi::__cxa_demangle(type->name(), nullptr, nullptr, nullptr), &std::free);
    return name ? name.get() : type->name();
}

void tell(Handler& h, int key, const void* data, const std::type_info* brought) {
    if (h.gone()) return;
    if (h.taken && (!brought || *h.taken != *brought))
        return Logger::error(eventName(key), "brings", typeName(brought), "to a handler of", typeName(h.taken));
    // Marked before the call: a handler that raises the same event again is then not called a
    // second time.
    if (h.once) h.removed = true;
    h.call(data);
}

// Calls the first handler still marked as waiting, then has the timer come back with delay 0 for
// the next, until none waits.
void tellNext(Owner& owner, int key) {
    Handlers& all = handlers[key];
    const auto next = std::ranges::find_if(all.list, [](const Handler& h) { return h.waits && !h.gone(); });
    if (next == all.list.end()) return;
    // Taken before the call, because the handler may end the owner, which must not be used
    // afterwards.
    const Life life = owner.life();
    next->waits = false;
    // While this is above 0, addHandler and run erase nothing, so the called handler stays where
    // it is.
    ++all.running;
    tell(*next, key, nullptr, nullptr);
    --all.running;
    if (!life.over()) TimerTool::addDelay(owner, 0, [&owner, key] { tellNext(owner, key); });
}

}  // namespace

Event<void> ownEvent(const char* name) {
    // The pointer is kept, not the text, so the name must outlive the event. The first call gets
    // 10000 + 1 - 1 = 10000, which eventName turns back into index 0.
    ownNames().push_back(name);
    return {kOwn + static_cast<int>(ownNames().size()) - 1};
}

const std::string& SystemEvent::field(size_t number) const {
    static const std::string none;
    return number >= 1 && number <= fields.size() ? fields[number - 1] : none;
}

int EventManager::messageKey(std::string_view name) {
    int number = 0;
    // Skips the leading letter. A name without digits after it leaves 0 and so shares the key
    // 1000000.
    if (name.size() > 1) std::from_chars(name.data() + 1, name.data() + name.size(), number);
    return kMessages + number;
}

void EventManager::addHandler(int key, Owner& owner, Call call, bool once, const std::type_info* taken) {
    Handlers& found = handlers[key];
    if (!found.running) std::erase_if(found.list, [](const Handler& h) { return h.gone(); });
    found.list.push_back({&owner, owner.life(), std::move(call), once, taken});
}

void EventManager::removeHandler(int key, const Owner& owner) {
    auto found = handlers.find(key);
    if (found == handlers.end()) return;
    for (Handler& h : found->second.list)
        if (h.owner == &owner) h.removed = true;
}

void EventManager::run(int key, const void* data, const std::type_info* brought) {
    auto found = handlers.find(key);
    if (found == handlers.end()) return;
    Handlers& all = found->second;
    ++all.running;
    bool leftovers = false;
    // Counted before the first call, so handlers appended during the loop are left for the next
    // dispatch.
    const size_t count = all.list.size();
    for (size_t i = 0; i < count; ++i) {
        Handler& h = all.list[i];
        tell(h, key, data, brought);
        leftovers |= h.gone();
    }
    // A nested run of the same key leaves the erasing to the outermost one, whose index would
    // otherwise point at the wrong handler.
    if (--all.running == 0 && leftovers) std::erase_if(all.list, [](const Handler& h) { return h.gone(); });
}

void EventManager::dispatchInSteps(Owner& owner, Event<void> event) {
    // Marks those registered now. One that registers between two steps has no mark and is passed
    // over.
    for (Handler& h : handlers[event.id].list) h.waits = true;
    tellNext(owner, event.id);
}

void EventManager::deliver(int number, const google::protobuf::Message& message) {
    // Handlers were registered with the message's generated type, whose objects are what the factory makes.
    run(kMessages + number, &message);
}

void EventManager::registerSystem(Owner& owner, const std::string& name, std::function<void(const SystemEvent&)> handler) {
    systemHandlers.push_back({name, owner.life(), std::move(handler)});
}

void EventManager::dispatchSystem(const std::string& name, std::vector<std::string> fields) {
    Logger::debug("系统事件:", name);
    const SystemEvent event{name, std::move(fields)};
    const size_t count = systemHandlers.size();
    for (size_t i = 0; i < count; ++i)
        if (systemHandlers[i].name == name && !systemHandlers[i].life.over()) systemHandlers[i].call(event);
}
