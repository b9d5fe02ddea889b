// The connection to the game server, one at a time. Requests are the generated message types:
//
//     Neter::send<msg::c10101>([&](auto& r) { r.set_name(name); });
//
// Answers and pushes reach the handlers that are registered for their type (see Listening.h).
#pragma once

#include <functional>
#include <string>

#include "engine/base/Owner.h"

namespace google::protobuf {
class Message;
}

class Neter {
public:
    // Closes an earlier connection. Calls back once, in a later step: true when connected. Not after `close`.
    static void connect(Owner& owner, const std::string& host, int port, const std::string& secondHost,
        std::function<void(bool ok)> connected, const std::string& tag);
    // Without a connection: one log line.
    static void send(const google::protobuf::Message& request);
    template <class Request> static void send() { send(Request()); }
    template <class Request, class Fill> static void send(Fill fill) {
        Request request;
        fill(request);
        send(request);
    }
    // What `ask` sends is sent again by `askAgain` until it was answered, as long as the asker lives that `ask` gives. Windows have
    // it for what they ask for while they open.
    static void untilAnswered(const std::function<const Owner*()>& ask);
    static void askAgain();  // after a lost connection
    static void close();  // without EVENT_NETWORK_CLOSE
    static bool isConnected();

    // While it runs, EVENT_HEART_BEAT_TIME tells the latency, and a server that stays silent counts as gone.
    static void startHeartBeat();
    static void stopHeartBeat();

    // Gives the connection up: EVENT_NETWORK_CLOSE follows in the next step, and with it the login's own way back.
    static void reconnect();

    static void step();  // the engine's, once a step
};
