#include "core/network/Neter.h"

#include "core/network/Protoer.h"
#include "core/system/EventManager.h"
#include "core/system/TimerTool.h"
#include "engine/base/Clock.h"
#include "engine/base/Logger.h"
#include "engine/host/Link.h"
#include "login.pb.h"

namespace {

constexpr double kBeat = 5;  // seconds from one heartbeat to the next
constexpr size_t kUnanswered = 3;  // so many without an answer: the connection is gone

struct Connection : Owner {
    std::unique_ptr<Link> link;
    std::vector<std::unique_ptr<Link>> ended;  // one of them may be at work right now: they go with the next step
    Protoer::Reader reader{'s'};
    bool connected = false;
    bool lost = false;  // to be announced in the next step
    bool stepping = false;
    Timer heartBeat;
    int64_t mark = 0;
    std::map<int64_t, double> unanswered;  // heartbeats by their mark, with the time of sending
} current;

struct Request {
    int number;
    std::string bytes;
    Life asker = {};
};
std::vector<Request> unanswered;
std::vector<Request>* asked = nullptr;  // by the `untilAnswered` that runs

void end() {
    if (current.link) {
        current.link->close();
        current.ended.push_back(std::move(current.link));
    }
    current.reader.clear();
    current.connected = current.lost = false;
    Neter::stopHeartBeat();
}

void drop(const char* reason) {
    Logger::warn("The connection is lost:", reason);
    end();
    EventManager::dispatch(EVENT_NETWORK_CLOSE);
}

void beat() {
    if (current.unanswered.size() >= kUnanswered) return drop("the server is silent");
    msg::c10199 request;
    request.set_mark(++current.mark);
    current.unanswered[current.mark] = Clock::now();
    Neter::send(request);
}

void answered(const msg::s10199& answer) {
    auto sent = current.unanswered.find(answer.mark());
    if (sent == current.unanswered.end()) return;
    const double latency = Clock::now() - sent->second;
    current.unanswered.erase(current.unanswered.begin(), std::next(sent));  // the earlier ones count as answered too
    EventManager::dispatch(EVENT_HEART_BEAT_TIME, static_cast<int>(std::lround(std::clamp(latency, 0.0, 60.0) * 1000)));
}

void deliver(int number, const google::protobuf::Message& message) {
    if (number == 10199) answered(static_cast<const msg::s10199&>(message));
    if (const auto request = std::ranges::find(unanswered, number, &Request::number); request != unanswered.end())
        unanswered.erase(request);
    EventManager::deliver(number, message);
}

}  // namespace

void Neter::connect(Owner& owner, const std::string& host, int port, const std::string& secondHost, std::function<void(bool)> connected,
    const std::string& tag) {
    end();
    current.link = Link::create();
    Link::Events events;
    events.opened = [owner = owner.life(), connected = std::move(connected), tag](bool ok) {
        if (!ok || owner.over()) end();  // without its owner there is nobody to log in
        if (owner.over()) return;
        if (ok) {
            current.connected = true;
            current.link->send(tag);
        }
        connected(ok);
    };
    events.received = [](std::string_view bytes) {
        if (!current.reader.add(bytes, deliver)) drop("nothing more can be read from it");
    };
    events.closed = [] { drop("it was closed"); };
    current.link->open(host, port, secondHost, std::move(events));
}

void Neter::send(const google::protobuf::Message& request) {
    std::string bytes;
    Protoer::encode(request, bytes);
    if (asked) asked->push_back({Protoer::number(request), bytes});
    if (!current.connected) return Logger::warn("No connection, not sent:", request.GetDescriptor()->name());
    current.link->send(bytes);
}

void Neter::untilAnswered(const std::function<const Owner*()>& ask) {
    std::vector<Request> requests;
    auto* const outer = std::exchange(asked, &requests);
    const Owner* asker = ask();
    asked = outer;
    std::erase_if(unanswered, [](const Request& request) { return request.asker.over(); });
    if (!asker) return;
    for (Request& request : requests) unanswered.push_back({request.number, std::move(request.bytes), asker->life()});
}

void Neter::askAgain() {
    for (const Request& request : unanswered)
        if (current.connected && !request.asker.over()) current.link->send(request.bytes);
}

void Neter::close() { end(); }

bool Neter::isConnected() { return current.connected; }

void Neter::startHeartBeat() {
    if (!current.heartBeat) current.heartBeat = TimerTool::add(current, kBeat, [](double) { beat(); });
}

void Neter::stopHeartBeat() {
    TimerTool::remove(current.heartBeat);
    current.unanswered.clear();
}

void Neter::reconnect() {
    // A new connection has to log in first. The login does that by itself when it hears that this one is gone.
    end();
    current.lost = true;
}

void Neter::step() {
    if (std::exchange(current.stepping, true)) return;
    current.ended.clear();
    if (std::exchange(current.lost, false)) EventManager::dispatch(EVENT_NETWORK_CLOSE);
    if (current.link) current.link->step();
    current.stepping = false;
}
