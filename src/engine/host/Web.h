// Web requests. They run beside the game; answers come back on the engine's thread, and never after
// their owner has ended.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/Owner.h"

struct WebRequest {
    std::string url;
    std::string body;  // empty: a GET
    std::string file;  // where to write the answer; empty: into memory
    int64_t limit = 16 << 20;  // an answer of more bytes fails
    std::function<void(int64_t sofar, int64_t total)> progress;  // total 0: not known
};

struct WebAnswer {
    int status = 0;  // 0: no answer at all
    std::string body;
    std::string error;
    bool ok() const { return status >= 200 && status < 300; }
};

using WebReply = std::function<void(const WebAnswer&)>;

// What carries the requests: the network, or a test's own answers.
class WebCarrier {
public:
    virtual ~WebCarrier() = default;
    virtual void start(WebRequest request, Life owner, WebReply reply) = 0;
    virtual void step() = 0;  // once in every step of the engine
};

class Web {
public:
    static void get(Owner& owner, const std::string& url, WebReply reply);
    static void post(Owner& owner, const std::string& url, const std::vector<std::pair<std::string, std::string>>& fields, WebReply reply);
    static void start(Owner& owner, WebRequest request, WebReply reply);
    static std::string encode(std::string_view text);  // a text as a part of an address
    static void step();
    static void use(std::unique_ptr<WebCarrier> carrier);  // nothing: back to the network
};
