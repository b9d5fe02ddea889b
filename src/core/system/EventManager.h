// The event bus: state changes of the features, messages of the server, and a few events of the device.
// Handlers run at once, in the order of their registration. Who registers during a dispatch waits for the
// next one; who is removed, or whose owner ends, is skipped.
//
// Controllers and windows do not call this directly: they have `on` (see Listening.h).
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <vector>

#include "core/EventName.h"
#include "engine/base/Owner.h"

namespace google::protobuf {
class Message;
}

// An event that the device or the platform's SDK raises, with its text fields.
struct SystemEvent {
    std::string name;
    std::vector<std::string> fields;
    const std::string& field(size_t number) const;  // from 1; "" when absent
};

namespace detail {  // the type of a handler's one argument
template <class Handler, class Result, class Taken> std::remove_cvref_t<Taken> takenBy(Result (Handler::*)(Taken) const);
template <class Handler, class Result, class Taken> std::remove_cvref_t<Taken> takenBy(Result (Handler::*)(Taken));
}  // namespace detail

class EventManager {
public:
    template <class Data, class Handler> static void on(Owner& owner, Event<Data> event, Handler handler, bool once = false) {
        if constexpr (std::is_invocable_v<Handler>)
            addHandler(
                event.id, owner, [handler](const void*) { handler(); }, once);
        else if constexpr (std::is_void_v<Data>) {
            using Taken = decltype(detail::takenBy(&Handler::operator()));
            addHandler(
                event.id, owner, [handler](const void* data) { handler(*static_cast<const Taken*>(data)); }, once, &typeid(Taken));
        } else
            addHandler(
                event.id, owner, [handler](const void* data) { handler(*static_cast<const Data*>(data)); }, once);
    }
    static void dispatch(Event<void> event) { run(event.id, nullptr); }
    // An event that the list names without data can bring some all the same. Its handlers take exactly that type; the log
    // tells of one that takes another, and leaves it out.
    template <class Data> static void dispatch(Event<void> event, const Data& data) { run(event.id, &data, &typeid(Data)); }
    template <class Data> static void dispatch(Event<Data> event, const std::type_identity_t<Data>& data) { run(event.id, &data); }
    // The same, but one handler a step: for an event that makes every feature work. The owner's end stops it.
    static void dispatchInSteps(Owner& owner, Event<void> event);
    template <class Data> static void remove(Event<Data> event, const Owner& owner) { removeHandler(event.id, owner); }

    // Messages of the server, by their type.
    template <class Message, class Handler> static void onMessage(Owner& owner, Handler handler) {
        addHandler(
            messageKey(Message::descriptor()->name()), owner, [handler](const void* data) { handler(*static_cast<const Message*>(data)); },
            false);
    }
    template <class Message> static void deliver(const Message& message) { run(messageKey(Message::descriptor()->name()), &message); }
    // A message whose type is known only by its number; `message` must be of that number's own type.
    static void deliver(int number, const google::protobuf::Message& message);

    // Events of the device, by name.
    static void registerSystem(Owner& owner, const std::string& name, std::function<void(const SystemEvent&)> handler);
    static void dispatchSystem(const std::string& name, std::vector<std::string> fields = {});

private:
    using Call = std::function<void(const void*)>;
    static int messageKey(std::string_view name);  // "s10100" → the key of message 10100
    static void addHandler(int key, Owner& owner, Call call, bool once, const std::type_info* taken = nullptr);  // nothing: whatever comes
    static void removeHandler(int key, const Owner& owner);
    static void run(int key, const void* data, const std::type_info* brought = nullptr);
};
