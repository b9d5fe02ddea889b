/*
 * Carries one TCP stream on the thread that calls step(), since the asio handlers run only inside
 * poll_one() there. TcpLink holds the current Connection and replaces it at each open(). A
 * Connection tries its hosts in turn, then keeps one read pending and writes its queue piece by
 * piece. Handlers share ownership of their Connection, so it outlives close() until the last of
 * them has run, and over_ makes those late ones do nothing.
 */
#include "engine/host/Link.h"

#include <chrono>
#include <deque>

#define ASIO_STANDALONE
#include <asio.hpp>

#include "engine/base/Logger.h"

namespace {

constexpr auto CONNECT_TIME = std::chrono::seconds(10);  // for each host
constexpr int EVENTS_A_STEP = 200;  // a flood of bytes must not stop the game

// Never destroyed: it would wait there for a name look-up that is still under way.
asio::io_context& network() {
    static asio::io_context& context = *new asio::io_context(1);
    return context;
}

// One attempt to connect and, when it succeeds, the connection. What the network still reports after
// close() is dropped.
class Connection : public std::enable_shared_from_this<Connection> {
public:
    Connection(std::vector<std::string> hosts, int port, Link::Events events)
        : hosts_(std::move(hosts)), port_(port), events_(std::move(events)) {}

    // Tries the next host, or ends when none is left. After the increment, tried_ is also the
    // number of the attempt: with two hosts the first attempt is 1, and once the second has begun
    // as 2, a late handler that carries 1 no longer passes isCurrent().
    void connect() {
        // The link may have been closed between open() and this posted call.
        if (over_) return;
        if (tried_ == hosts_.size()) return end();
        const std::string& host = hosts_[tried_++];
        size_t attempt = tried_;
        timer_.expires_after(CONNECT_TIME);
        // Setting a new expiry cancels the former wait, which then reports a fault and is ignored.
        // An expiry already queued as a success is stopped by its old attempt number.
        timer_.async_wait([self = shared_from_this(), attempt](std::error_code fault) {
            if (!fault) self->next(attempt, "no answer in time");
        });
        resolver_.async_resolve(host, std::to_string(port_), asio::ip::resolver_base::numeric_service,
            [self = shared_from_this(), attempt](std::error_code fault, const asio::ip::tcp::resolver::results_type& found) {
                if (!self->isCurrent(attempt)) return;
                if (fault) return self->next(attempt, fault.message());
                // Goes through the found addresses until one accepts. The timer keeps running, so
                // the look-up and all addresses share the ten seconds of the host.
                asio::async_connect(self->socket_, found, [self, attempt](std::error_code fault, const asio::ip::tcp::endpoint&) {
                    if (!self->isCurrent(attempt)) return;
                    if (fault) return self->next(attempt, fault.message());
                    self->opened();
                });
            });
    }

    void send(std::string_view bytes) {
        if (over_ || bytes.empty()) return;
        // A copy, because the caller's bytes need not last until they are written.
        waiting_.emplace_back(bytes);
        // A size of 1 means that no write is under way. Otherwise the handler of the running write
        // takes this piece in its turn, and before the connection is open, opened() starts the
        // queue.
        if (open_ && waiting_.size() == 1) write();
    }

    void close() {
        over_ = true;
        std::error_code ignored;
        timer_.cancel();
        resolver_.cancel();
        socket_.close(ignored);
    }

private:
    std::vector<std::string> hosts_;
    int port_;
    Link::Events events_;
    asio::ip::tcp::resolver resolver_{network()};
    asio::ip::tcp::socket socket_{network()};
    asio::steady_timer timer_{network()};
    size_t tried_ = 0;
    bool open_ = false, over_ = false;
    std::deque<std::string> waiting_;  // the first one is being written
    std::array<char, 1 << 16> buffer_;

    bool isCurrent(size_t attempt) const { return !over_ && !open_ && attempt == tried_; }

    // The timer, the look-up and the connecting can each report the end of one attempt; the check
    // lets only the first of them move on to the next host.
    void next(size_t attempt, const std::string& reason) {
        if (!isCurrent(attempt)) return;
        Logger::info("Cannot connect to", hosts_[tried_ - 1], "-", reason);
        std::error_code ignored;
        resolver_.cancel();
        socket_.close(ignored);
        connect();
    }

    void opened() {
        open_ = true;
        timer_.cancel();
        std::error_code ignored;
        socket_.set_option(asio::ip::tcp::no_delay(true), ignored);
        read();
        // Comes before the callback: a send() from there into an empty queue starts its own write,
        // and a check after it would write the same piece twice.
        if (!waiting_.empty()) write();
        if (events_.opened) events_.opened(true);
    }

    // Closes first, so that the callback finds the connection already over. A stream that was open
    // reports closed(), while one that ran out of hosts reports opened(false).
    void end() {
        bool wasOpen = open_;
        close();
        if (wasOpen && events_.closed) events_.closed();
        if (!wasOpen && events_.opened) events_.opened(false);
    }

    void read() {
        socket_.async_read_some(asio::buffer(buffer_), [self = shared_from_this()](std::error_code fault, size_t count) {
            if (self->over_) return;
            if (fault) return self->end();
            // The view points into buffer_, which the next read overwrites, so the receiver has to
            // copy what it keeps.
            if (self->events_.received) self->events_.received({self->buffer_.data(), count});
            // The receiver may have called close() just now.
            if (!self->over_) self->read();
        });
    }

    void write() {
        // The buffer only refers to the text, so the piece stays at the front of the queue until
        // it is written.
        asio::async_write(socket_, asio::buffer(waiting_.front()), [self = shared_from_this()](std::error_code fault, size_t) {
            if (self->over_) return;
            if (fault) return self->waiting_.clear();  // reading will end too, after what the other side still said
            self->waiting_.pop_front();
            if (!self->waiting_.empty()) self->write();
        });
    }
};

class TcpLink final : public Link {
public:
    // Pending handlers keep the Connection alive, so dropping the pointer alone would leave it
    // calling its events.
    ~TcpLink() override { close(); }

    void open(const std::string& host, int port, const std::string& secondHost, Events events) override {
        close();
        std::vector<std::string> hosts;
        // An empty name or a second one equal to the first is left out, so the same host isn't
        // tried twice.
        for (const std::string& name : {host, secondHost})
            if (!name.empty() && (hosts.empty() || hosts[0] != name)) hosts.push_back(name);
        connection_ = std::make_shared<Connection>(std::move(hosts), port, std::move(events));
        // Posted, so that no event arrives while open() still runs, even if there is no host at
        // all.
        asio::post(network(), [connection = connection_] { connection->connect(); });
    }
    void send(std::string_view bytes) override {
        if (connection_) connection_->send(bytes);
    }
    void close() override {
        if (auto connection = std::exchange(connection_, nullptr)) connection->close();
    }
    void step() override {
        // A context that ran out of work counts as stopped and would run nothing more until it is
        // restarted.
        if (network().stopped()) network().restart();
        for (int left = EVENTS_A_STEP; left && network().poll_one(); --left) {}
    }

private:
    std::shared_ptr<Connection> connection_;
};

std::function<std::unique_ptr<Link>()>& maker() {
    static std::function<std::unique_ptr<Link>()> current;
    return current;
}

}  // namespace

std::unique_ptr<Link> Link::create() { return maker() ? maker()() : std::make_unique<TcpLink>(); }

void Link::use(std::function<std::unique_ptr<Link>()> wanted) { maker() = std::move(wanted); }
