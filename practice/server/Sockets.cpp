/*
 * Serves a Practice object over TCP with asio, on the thread that calls run(). Game connections
 * hand incoming bytes to a Player and send what it has ready; web connections read one request,
 * have it answered and end. A timer moves the server's time on and sends what has gathered for the
 * players. Handlers hold a shared pointer to their connection, which therefore lives as long as an
 * operation on it is pending.
 */
#include "practice/server/Sockets.h"

#include <array>
#include <charconv>
#include <chrono>
#include <csignal>
#include <list>

#include <fcntl.h>

#define ASIO_STANDALONE
#include <asio.hpp>

using asio::ip::tcp;
using Failure = std::error_code;

namespace {

constexpr auto kStep = std::chrono::milliseconds(16);
// 1 MiB, for headers and body together.
constexpr size_t kMaxRequest = 1 << 20;

// A client of the game.
struct GameConnection : std::enable_shared_from_this<GameConnection> {
    tcp::socket socket;
    std::shared_ptr<Practice::Player> player;
    std::array<char, 8192> in{};
    std::string out;
    bool writing = false;

    GameConnection(tcp::socket s, std::shared_ptr<Practice::Player> p) : socket(std::move(s)), player(std::move(p)) {}
    // Also reached when pending handlers are discarded without being called. The player may have
    // left before, so leave() can come more than once.
    ~GameConnection() { player->leave(); }

    void read() {
        socket.async_read_some(asio::buffer(in), [self = shared_from_this()](Failure failure, size_t count) {
            if (failure) return self->player->leave();
            self->player->receive({self->in.data(), count});
            // Answers go out at once instead of waiting for the next timer step.
            self->write();
            self->read();
        });
    }
    void write() {
        // One write at a time, because out must not change while asio sends it. What gathers
        // meanwhile is taken by the write() in the handler.
        if (writing) return;
        out = player->take();
        if (out.empty()) {
            Failure ignored;
            // Closed only when nothing is left to send, so the last messages still go out. Closing
            // also ends the pending read, whose handler lets go of the connection.
            if (player->hasLeft()) socket.close(ignored);
            return;
        }
        writing = true;
        asio::async_write(socket, asio::buffer(out), [self = shared_from_this()](Failure failure, size_t) {
            self->writing = false;
            if (failure) self->player->leave();
            self->write();
        });
    }
};

// One web request; the connection ends with its answer.
struct WebConnection : std::enable_shared_from_this<WebConnection> {
    tcp::socket socket;
    Practice& practice;
    std::string text;
    size_t head = 0;  // length of the request up to its body

    WebConnection(tcp::socket s, Practice& p) : socket(std::move(s)), practice(p) {}

    void read() {
        asio::async_read_until(
            socket, asio::dynamic_buffer(text, kMaxRequest), "\r\n\r\n", [self = shared_from_this()](Failure failure, size_t head) {
                if (failure) return;
                self->head = head;
                const size_t wanted = head + self->bodyLength();
                if (wanted > kMaxRequest) return self->send({.status = 413, .error = "too large"});
                // The first read may bring part of the body along. With a head of 100, a body of
                // 50 and 120 bytes in text, 30 are missing; with 0 missing the read completes at
                // once.
                const size_t missing = wanted > self->text.size() ? wanted - self->text.size() : 0;
                asio::async_read(self->socket, asio::dynamic_buffer(self->text, kMaxRequest), asio::transfer_exactly(missing),
                    [self](Failure cut, size_t) {
                        if (!cut) self->answer();
                    });
            });
    }
    size_t bodyLength() const {
        std::string headers = text.substr(0, head);
        // Header names may come in any case. The line break in the searched name makes it match
        // only at the start of a line.
        for (char& c : headers) c = static_cast<char>(std::tolower(static_cast<unsigned char>(c)));
        constexpr std::string_view name = "\r\ncontent-length:";
        size_t at = headers.find(name), length = 0;
        if (at == headers.npos) return 0;
        at = headers.find_first_not_of(' ', at + name.size());
        std::from_chars(headers.data() + at, headers.data() + headers.size(), length);
        // The cap keeps the sum in read() from overflowing. A capped length plus the head is still
        // above kMaxRequest, so it gets the 413.
        return std::min(length, kMaxRequest);
    }
    void answer() {
        const std::string_view all(text), line = all.substr(0, all.find("\r\n"));
        // In "GET /servers HTTP/1.1" the spaces are at 3 and 12, which leaves the 8 characters of
        // "/servers" between them.
        const size_t first = line.find(' '), second = line.find(' ', first + 1);
        if (first == line.npos || second == line.npos) return send({.status = 400, .error = "no request"});
        send(practice.answer(line.substr(0, first), line.substr(first + 1, second - first - 1), all.substr(head)));
    }
    void send(const WebAnswer& answer) {
        if (!answer.status) return;  // the connection ends without a word
        // The request is no longer needed, so text becomes the reply's buffer, which has to
        // outlive the asynchronous write.
        text = fmt::format("HTTP/1.1 {} {}\r\nContent-Length: {}\r\nConnection: close\r\n\r\n", answer.status,
                   answer.ok() ? "OK" : answer.error, answer.body.size()) +
            answer.body;
        // The empty handler only holds the connection until the write is over; then the last
        // reference goes and the socket closes.
        asio::async_write(socket, asio::buffer(text), [self = shared_from_this()](Failure, size_t) {});
    }
};

tcp::acceptor listenOn(asio::io_context& io, int port) {
    try {
        tcp::acceptor acceptor(io, {asio::ip::address_v4::loopback(), static_cast<unsigned short>(port)});
        fcntl(acceptor.native_handle(), F_SETFD, FD_CLOEXEC);  // the game that the server starts must not keep the port
        return acceptor;
    } catch (const std::exception& fault) {
        throw std::runtime_error(
            fmt::format("port {} can't be used, perhaps because another practice server runs ({})", port, fault.what()));
    }
}

}  // namespace

struct Sockets::Inside {
    Practice& practice;
    asio::io_context io{1};
    tcp::acceptor game, web;
    asio::steady_timer timer{io};
    asio::signal_set signals{io};
    // Weak, so that the list keeps no connection alive; step() removes those that are gone.
    std::list<std::weak_ptr<GameConnection>> connections;
    std::chrono::system_clock::time_point last = std::chrono::system_clock::now();

    Inside(Practice& p, int gamePort, int webPort) : practice(p), game(listenOn(io, gamePort)), web(listenOn(io, webPort)) {
        // The ports are read back because for port 0 the system has chosen one.
        practice.gamePort = game.local_endpoint().port();
        practice.webPort = web.local_endpoint().port();
        acceptGame();
        acceptWeb();
        step();
    }
    void acceptGame() {
        game.async_accept([this](Failure failure, tcp::socket socket) {
            // When connect() gives no player, the socket closes as it goes out of scope.
            if (auto player = failure ? nullptr : practice.connect()) {
                // Small messages leave at once and are not held back to be joined with later ones.
                socket.set_option(tcp::no_delay(true));
                auto connection = std::make_shared<GameConnection>(std::move(socket), std::move(player));
                connections.push_back(connection);
                connection->read();
            }
            acceptGame();
        });
    }
    void acceptWeb() {
        web.async_accept([this](Failure failure, tcp::socket socket) {
            if (!failure) std::make_shared<WebConnection>(std::move(socket), practice)->read();
            acceptWeb();
        });
    }
    void step() {
        const auto now = std::chrono::system_clock::now();  // the device's clock: it also runs while the machine sleeps
        // Measured time, not kStep, so a late timer loses nothing. A clock that was set back
        // counts as 0 seconds.
        practice.step(std::max(std::chrono::duration<double>(now - last).count(), 0.0));
        last = now;
        connections.remove_if([](const auto& connection) { return connection.expired(); });
        // Messages that come from passing time have no request whose handler would send them.
        for (const auto& connection : connections)
            if (auto alive = connection.lock()) alive->write();
        timer.expires_after(kStep);
        timer.async_wait([this](Failure failure) {
            if (!failure) step();
        });
    }
};

Sockets::Sockets(Practice& practice, int gamePort, int webPort) : inside_(std::make_unique<Inside>(practice, gamePort, webPort)) {}
Sockets::~Sockets() = default;
void Sockets::run() { inside_->io.run(); }
void Sockets::stop() { inside_->io.stop(); }

void Sockets::stopOnSignals() {
    inside_->signals.add(SIGINT);
    inside_->signals.add(SIGTERM);
    inside_->signals.async_wait([this](Failure failure, int) {
        if (!failure) stop();
    });
}
