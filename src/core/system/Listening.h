// Gives controllers and windows their registrations: events, server messages and timers, all owned by them.
#pragma once

#include <utility>

#include "core/system/EventManager.h"
#include "core/system/TimerTool.h"

template <class Base> class Listening : public Base {
protected:
    using Base::Base;

    // A message of the server; its type is the type of the handler's argument.
    template <class Self, class Message> void on(void (Self::*handler)(const Message&)) {
        EventManager::onMessage<Message>(
            *this, [self = static_cast<Self*>(this), handler](const Message& message) { (self->*handler)(message); });
    }

    // The same with a lambda: on([this](const msg::s10225& d) { ... });
    template <class Handler>
    requires requires { &Handler::operator(); }
    void on(Handler handler) { take(&Handler::operator(), std::move(handler)); }

    // An event, with a handler that takes its data or nothing. `once`: for its next delivery only.
    template <class Data, class Self> void on(Event<Data> event, void (Self::*handler)(), bool once = false) {
        EventManager::on(
            *this, event, [self = static_cast<Self*>(this), handler] { (self->*handler)(); }, once);
    }
    template <class Data, class Self> void on(Event<Data> event, void (Self::*handler)(const Data&), bool once = false) {
        EventManager::on(
            *this, event, [self = static_cast<Self*>(this), handler](const Data& data) { (self->*handler)(data); }, once);
    }
    template <class Data, class Self> void on(Event<void> event, void (Self::*handler)(const Data&), bool once = false) {
        EventManager::on(
            *this, event, [self = static_cast<Self*>(this), handler](const Data& data) { (self->*handler)(data); }, once);
    }
    template <class Data, class Handler>
    requires(!std::is_member_pointer_v<Handler>) void on(Event<Data> event, Handler handler, bool once = false) {
        EventManager::on(*this, event, std::move(handler), once);
    }

    Timer every(double interval, std::function<void(double elapsed)> handler) {
        return TimerTool::add(*this, interval, std::move(handler));
    }
    Timer after(double delay, std::function<void()> handler) { return TimerTool::addDelay(*this, delay, std::move(handler)); }

private:
    template <class Handler, class Message> void take(void (Handler::*)(const Message&) const, Handler handler) {
        EventManager::onMessage<Message>(*this, std::move(handler));
    }
};
