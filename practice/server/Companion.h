// A second player on a practice server, without a window: for tests of what players do together. It enters the game as
// soon as it is made, and lives with the server's time. After a restart of the server it comes back with the role that it had.
//
//     Companion bajie(practice, "八戒", 120);
//     bajie.send<msg::c11203>([&](auto& r) { r.set_role_id(rid); });        // an invitation to the own role
//     run(1);
//     EXPECT_EQ(bajie.heard<msg::s11203>().at(0).msg(), "邀请已发送");
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "practice/Practice.h"

class Companion {
public:
    Companion(Practice& practice, const std::string& name, int lev = 1, int career = 1);
    ~Companion() { leave(); }
    Companion(const Companion&) = delete;

    void leave() { player_->leave(); }  // its connection is lost
    void comeBack();
    Practice::Player& player() { return *player_; }  // as the server knows it
    int64_t rid() const { return rid_; }

    void send(const google::protobuf::Message& request);
    template <class Request, class Fill> void send(Fill fill) {
        Request request;
        fill(request);
        send(request);
    }
    template <class Request> void send() { send(Request()); }
    // What came of a kind since it was last asked for, the oldest first.
    template <class Message> std::vector<Message> heard() {
        hear();
        std::vector<Message> found;
        std::erase_if(news_, [&](const auto& message) {
            if (message->GetDescriptor() != Message::descriptor()) return false;
            found.push_back(static_cast<const Message&>(*message));
            return true;
        });
        return found;
    }

private:
    void hear();

    Practice& practice_;
    std::string name_;
    int64_t rid_ = 0;
    std::shared_ptr<Practice::Player> player_;
    Protoer::Reader reader_{'s'};
    std::vector<std::unique_ptr<google::protobuf::Message>> news_;
};
