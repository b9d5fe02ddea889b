// The events that features announce on the event bus. The first 75 keep their places and the last one
// stays last; a new event goes anywhere in between. The second word is the type of the data that comes
// with the event: void for none. A feature that sends data declares its type below and names it in the list.
#pragma once

template <class Data>
struct Event {
    int id;
};

struct LoginNetwork;        // ctrl/LoginController.h

#define EVENT_LIST(EVENT) \
    EVENT(EVENT_UPDATOR_REWARD, void) \
    EVENT(EVENT_DRAGON_INFO_UPDATE, void)

enum class EventId {
    None,
#define EVENT(name, data) name,
    EVENT_LIST(EVENT)
#undef EVENT
    Count
};

#define EVENT(name, data) inline constexpr Event<data> name{static_cast<int>(EventId::name)};
EVENT_LIST(EVENT)
#undef EVENT
