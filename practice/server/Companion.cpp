/*
 * Goes through the steps of a client without a window: connect, greet, log in, enter with a role,
 * then send requests. A repeating task on the player collects what the server has sent and puts a
 * copy of each message into news_, where heard() finds it by type.
 */
#include "practice/server/Companion.h"

#include "role.pb.h"
#include "scene.pb.h"

namespace {

constexpr const char* kServer = "1";
constexpr double kHears = 0.1;

}  // namespace

Companion::Companion(Practice& practice, const std::string& name, int lev, int career) : practice_(practice), name_(name) {
    const auto known = practice.accounts().roles(name, kServer);
    msg::LoginRole role;
    role.set_srv_id(kServer);
    role.set_name(name);
    role.set_career(career);
    role.set_realm(1);
    role.set_lev(lev);
    // A name that already has a role takes up its first one; lev and career then have no effect.
    rid_ = known.empty() ? practice.accounts().add(name, role).rid() : known[0]->rid();
    comeBack();
}

void Companion::comeBack() {
    player_ = practice_.connect();
    reader_.clear();
    player_->receive("mobile_game_client-----");
    player_->logIn(name_, kServer);
    player_->enter(*practice_.accounts().find(name_, kServer, rid_));
    player_->every(kHears, [this] { hear(); });
    send<msg::c10200>();
    hear();
}

void Companion::send(const google::protobuf::Message& request) {
    std::string bytes;
    Protoer::encode(request, bytes);
    player_->receive(bytes);
}

void Companion::hear() {
    bool isNewMap = false;
    reader_.add(player_->take(), [&](int, const google::protobuf::Message& message) {
        isNewMap = isNewMap || message.GetDescriptor() == msg::s10300::descriptor();
        news_.emplace_back(message.New())->CopyFrom(message);
    });
    // Sent after the whole batch is read, so several s10300 in it lead to one request.
    if (isNewMap) send<msg::c10302>();  // it wants to see who is there
}
