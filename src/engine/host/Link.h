// One stream connection. Bytes and ends are reported on the engine's thread.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

class Link {
public:
    struct Events {
        std::function<void(bool ok)> opened;  // once
        std::function<void(std::string_view bytes)> received;
        std::function<void()> closed;  // by the other side or by a fault; not after close()
    };
    virtual ~Link() = default;  // closes without a call
    virtual void open(const std::string& host, int port, const std::string& secondHost, Events events) = 0;
    virtual void send(std::string_view bytes) = 0;
    virtual void close() = 0;
    virtual void step() = 0;  // once in every step of the engine

    static std::unique_ptr<Link> create();  // a TCP connection, or what `use` says
    static void use(std::function<std::unique_ptr<Link>()> maker);  // an empty one: back to TCP
};
