// Web requests to a practice server in the same process:
//
//     Web::use(std::make_unique<LocalWeb>(practice));
//
// Answers arrive in the next step. The host in an address does not matter.
#pragma once

#include "engine/host/Files.h"
#include "practice/Practice.h"

// Answers web requests straight from a Practice object. start() only queues them; step() asks the
// server for each one, reports progress, writes the body to a file if one is named, and replies. A
// request whose owner is over is dropped.
class LocalWeb final : public WebCarrier {
public:
    explicit LocalWeb(Practice& practice) : practice_(practice) {}

    void start(WebRequest request, Life owner, WebReply reply) override {
        waiting_.push_back({std::move(request), std::move(owner), std::move(reply)});
    }

    void step() override {
        // The queue is emptied first, so a request started from within a reply waits for the next
        // step.
        for (auto& [request, owner, reply] : std::exchange(waiting_, {})) {
            if (owner.over()) continue;
            const size_t host = request.url.find("://");
            const size_t path = request.url.find('/', host == std::string::npos ? 0 : host + 3);
            WebAnswer answer = practice_.answer(
                request.body.empty() ? "GET" : "POST", path == std::string::npos ? "/" : request.url.substr(path), request.body);
            const auto size = static_cast<int64_t>(answer.body.size());
            if (size > request.limit) answer = {.error = "the answer is too large"};
            // A progress call may end the owner, so it is asked again before each call.
            if (answer.ok() && request.progress)
                for (const int64_t sofar : {size / 2, size})
                    if (!owner.over()) request.progress(sofar, size);
            // The body moves into the file; the reply then carries an empty one.
            if (answer.ok() && !request.file.empty() && !Files::write(request.file, std::exchange(answer.body, {})))
                answer = {.error = "the file can't be written"};
            if (!owner.over()) reply(answer);
        }
    }

private:
    struct Waiting {
        WebRequest request;
        Life owner;
        WebReply reply;
    };
    Practice& practice_;
    std::vector<Waiting> waiting_;
};
