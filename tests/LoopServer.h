// A real server on the loopback address, in a thread of its own: it hands every connection to `talk`, one
// after another, and closes it when `talk` returns.
#pragma once

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <functional>
#include <string>
#include <string_view>
#include <thread>

class LoopServer {
public:
    explicit LoopServer(std::function<void(int connection)> talk) {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t length = sizeof address;
        bind(listener_, reinterpret_cast<sockaddr*>(&address), length);
        listen(listener_, 16);
        getsockname(listener_, reinterpret_cast<sockaddr*>(&address), &length);
        port = ntohs(address.sin_port);
        thread_ = std::thread([this, talk = std::move(talk)] {
            for (int connection; (connection = accept(listener_, nullptr, nullptr)) >= 0; close(connection)) talk(connection);
        });
    }
    ~LoopServer() {
        shutdown(listener_, SHUT_RDWR);
        thread_.join();
        close(listener_);
    }

    int port = 0;

    static void say(int connection, std::string_view bytes) { ::send(connection, bytes.data(), bytes.size(), MSG_NOSIGNAL); }
    // Reads until `enough` says so or the other side ends.
    static std::string hear(int connection, const std::function<bool(const std::string&)>& enough) {
        std::string heard;
        char bytes[4096];
        for (ssize_t count; !enough(heard) && (count = recv(connection, bytes, sizeof bytes, 0)) > 0;) heard.append(bytes, count);
        return heard;
    }

private:
    int listener_ = socket(AF_INET, SOCK_STREAM, 0);
    std::thread thread_;
};
