// The connection to a practice server in the same process:
//
//     Link::use([&practice] { return std::make_unique<LocalLink>(practice); });
//
// What the server answers arrives in the next step, never inside the call that asked for it.
#pragma once

#include "engine/host/Link.h"
#include "practice/Practice.h"

class LocalLink final : public Link {
public:
    explicit LocalLink(Practice& practice) : practice_(practice) {}
    ~LocalLink() override { close(); }

    void open(const std::string&, int, const std::string&, Events events) override {
        events_ = std::move(events);
        opening_ = true;
    }
    void send(std::string_view bytes) override {
        if (player_) player_->receive(bytes);
    }
    void close() override {
        opening_ = false;
        if (player_) player_->leave();
        player_ = nullptr;
    }
    void step() override {
        if (std::exchange(opening_, false)) {
            player_ = practice_.connect();
            return events_.opened(player_ != nullptr);
        }
        if (!player_) return;
        if (const std::string bytes = player_->take(); !bytes.empty()) events_.received(bytes);
        if (player_ && player_->hasLeft()) {
            player_ = nullptr;
            events_.closed();
        }
    }

private:
    Practice& practice_;
    std::shared_ptr<Practice::Player> player_;
    Events events_;
    bool opening_ = false;
};
