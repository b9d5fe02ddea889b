// The practice server: a small local stand-in for the game server, which is somebody else's program. It
// speaks the same messages, so that the client can be tried and tested without the real one. What is only
// data stands in answers/*.txt (see Answers.h). What needs thought is a behaviour in the file of its
// feature:
//
//     PRACTICE(c12583) {                       // `request` is the message, `player` who sent it
//         msg::s12583 answer;
//         answer.set_num(++player.state<Signed>().days);
//         player.send(answer);
//         player.after(2, [&player] { player.send("s12584 { code: 1 }"); });
//     }
//
// What a role has is its state, an object of any type. A protobuf message is stored with the role and outlasts the
// server, without another line: `message KeptTribute { int32 lev = 1; }` at the end of proto/<feature>.proto, or the
// answer itself, where that tells all:
//
//     PRACTICE(c12801) { player.send(player.state<msg::s12801>()); }
//
// What counts by the day starts anew at midnight:
//
//     if (player.timesToday("tribute") >= 3) return player.refuse<msg::s12585>("今日进贡次数已尽");
//     ++player.timesToday("tribute");
//     player.grant<msg::s12585>("进贡成功");
//
// Both set code and words of the answer, `player.grant("进贡成功", answer)` of one that tells more.
// Where the answer has no field for words, they float over the screen, as `player.say` lets them.
//
// Each request is answered in one place. PRACTICE_AFTER(c10200) adds to an answer that another feature gives.
// PRACTICE_LEAVE { ... } runs when the connection of a player is over, and nothing reaches him any more.
// Only requests of the login (c101..) come without a role in the game; all others find `player.role()`.
#pragma once

#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <random>
#include <string>
#include <string_view>
#include <vector>

#include <google/protobuf/message.h>

#include "core/network/Protoer.h"
#include "engine/base/Owner.h"
#include "engine/base/Value.h"
#include "engine/host/Web.h"
#include "login.pb.h"
#include "practice/server/Accounts.h"
#include "practice/server/Answers.h"
#include "practice/server/States.h"

class Practice {
public:
    using Message = google::protobuf::Message;

    struct Settings {
        std::string store;  // the folder that keeps accounts and roles; empty: in memory only
        int64_t time = 1'530'000'000;  // the server's clock at the start
        uint64_t seed = 1;
        std::string patches;  // folder of the patch service; empty: every client is up to date
        bool isBusy = false;  // every activity runs in each quarter of an hour, as the tests have it
    };

    class Player;
    Practice() : Practice(Settings()) {}
    explicit Practice(Settings settings);
    ~Practice();

    static std::string file(std::string_view name);  // "server.json" → where it is

    void step(double seconds);  // the only time that passes here
    int64_t time() const;  // Unix time
    int day() const;  // counts the days
    double now() const { return now_; }  // seconds since the server's start
    int random(int least, int most);  // both included; the same in every run
    std::vector<Player*> players() const;  // all with a role in the game
    Player* player(int64_t rid) const;  // who plays that role; nothing while nobody does
    template <class T> T& state() { return states_.get<T>(); }  // what all players share, kept like a role's
    template <class T> const T& state() const { return states_.get<T>(); }
    // A protobuf message that a feature keeps of that role, also while nobody plays it; nothing for an unknown one.
    template <class T> T* stateOf(int64_t rid) {
        const msg::LoginRole* role = accounts_.find(rid);
        return role ? &statesOf(*role)->template get<T>() : nullptr;
    }
    void after(double seconds, std::function<void()> call) { start(life_, seconds, 0, std::move(call)); }  // whoever is still there
    Accounts& accounts() { return accounts_; }
    const Value& server(std::string_view id) const;  // its record in server.json
    const Settings& settings() const { return settings_; }

    int gamePort = 9100, webPort = 9180;  // as the server list names them

    // For tests.
    void answerOnce(std::string_view request, std::string_view replies);  // ("c10101", "s10101 { msg: '...' }")
    void answerWebOnce(const std::string& partOfPath, WebAnswer answer);
    void push(std::string_view messages);  // to every connection
    void pushBytes(std::string_view bytes);  // as they are, to try what the client does with garbage
    void cut();  // every connection drops
    bool refuse = false;  // no new connection comes about
    bool silent = false;  // nothing is sent any more
    bool isChatQuiet = false;  // the server's own people say nothing by themselves
    // The requests of a type that came since this was last asked for, the oldest first.
    template <class Request> std::vector<Request> requests();

    // The web services: server list, notice, patches, avatars and the center server's queries. `path` goes
    // with its query.
    WebAnswer answer(std::string_view method, std::string_view path, std::string_view body);

    // For what carries the bytes. Nothing when connections are refused.
    std::shared_ptr<Player> connect();

    // What PRACTICE registers.
    using Behaviour = std::function<void(Player&, const Message&)>;
    static bool add(std::string_view request, Behaviour behaviour, const char* path, bool after);
    static bool addLeaving(std::function<void(Player&)> behaviour);

private:
    friend class Player;
    struct Timer {
        Life life;
        double interval;  // 0: once
        std::function<void()> call;
    };
    void handle(Player& player, int number, const Message& request);
    void start(const Owner& owner, double seconds, double interval, std::function<void()> call);
    std::shared_ptr<States>& statesOf(const msg::LoginRole& role);
    void keep();
    Value serverList() const;
    WebAnswer patch(std::string_view path) const;
    WebAnswer center(std::string_view query, std::string_view body);

    Settings settings_;
    Value data_;  // server.json
    Accounts accounts_;
    mutable States states_;  // each is made when it is first asked for
    std::map<std::pair<std::string, int64_t>, std::shared_ptr<States>> roleStates_;
    double now_ = 0, kept_ = 0;  // kept_: when the states were last saved
    std::multimap<double, Timer> timers_;  // by when they are due
    std::mt19937_64 chance_;
    std::vector<std::shared_ptr<Player>> players_;
    std::map<int, std::deque<std::string>> once_;
    std::deque<std::pair<std::string, WebAnswer>> webOnce_;
    int orders_ = 0;
    Owner life_;
    std::deque<std::unique_ptr<Message>> requests_;
    std::vector<int> unanswered_;
};

// One connection, and from the login on the account and role that use it.
class Practice::Player : public Owner {
public:
    void send(const Message& message);
    void send(std::string_view messages);  // "s12583 { num: 3 }"
    template <class Answer> void reply(bool isDone, std::string_view words = "", Answer answer = {}) {
        if constexpr (requires { answer.set_code(1); }) answer.set_code(isDone);  // some have words only
        if constexpr (requires { answer.set_msg(std::string()); }) answer.set_msg(std::string(words));
        else say(words);
        send(answer);
    }
    template <class Answer> void grant(std::string_view words = "", Answer answer = {}) { reply(true, words, std::move(answer)); }
    template <class Answer> void refuse(std::string_view why, Answer answer = {}) { reply(false, why, std::move(answer)); }
    void after(double seconds, std::function<void()> call);  // both end with the connection
    void every(double seconds, std::function<void()> call);
    void leave();  // the connection ends after what was sent
    void say(std::string_view words);  // they float over the screen
    void silently(const std::function<void()>& call);  // what it sends to this player is dropped

    Practice& practice() { return practice_; }
    const std::string& account() const { return account_; }
    const std::string& server() const { return server_; }
    msg::LoginRole& role() { return *role_; }  // after changes: practice().accounts().save()
    bool isPlaying() const { return role_ && isAlive(); }
    // What a feature keeps of this role. It outlasts the connection, and a protobuf message also the server.
    template <class T> T& state() { return states_->get<T>(); }
    template <class T> T& today() { return states_->ofDay<T>(practice_.day()); }  // a message that is empty again after midnight
    void endDay() { states_->endDay(); }  // as if it were midnight
    int& timesToday(const std::string& of) { return (*today<msg::KeptCounts>().mutable_times())[of]; }

    void logIn(std::string account, std::string server);
    void enter(msg::LoginRole& role);  // who plays this role elsewhere must leave

    // For what carries the bytes.
    void receive(std::string_view bytes);
    std::string take();  // what is to be sent
    bool hasLeft() const { return !isAlive(); }

private:
    friend class Practice;
    explicit Player(Practice& practice) : practice_(practice) {}

    Practice& practice_;
    std::string account_, server_;
    msg::LoginRole* role_ = nullptr;
    std::shared_ptr<States> states_ = std::make_shared<States>();
    Protoer::Reader reader_{'c'};
    std::string greeting_;  // the client's first bytes, until they are complete
    bool greeted_ = false;
    std::string out_;
};

template <class Request> std::vector<Request> Practice::requests() {
    std::vector<Request> found;
    std::erase_if(requests_, [&](const auto& request) {
        if (request->GetDescriptor() != Request::descriptor()) return false;
        found.push_back(static_cast<const Request&>(*request));
        return true;
    });
    return found;
}

#define PRACTICE(name) PRACTICE_BEHAVIOUR(name, answer, false)
#define PRACTICE_AFTER(name) PRACTICE_BEHAVIOUR(name, after, true)
#define PRACTICE_LEAVE                                                             \
    static void leave_(Practice::Player&);                                         \
    [[maybe_unused]] static const bool leave_added = Practice::addLeaving(leave_); \
    static void leave_(Practice::Player& player)
#define PRACTICE_BEHAVIOUR(name, kind, after)                                                                                              \
    static void kind##_##name(Practice::Player&, const msg::name&);                                                                        \
    [[maybe_unused]] static const bool kind##_##name##_added = Practice::add(                                                              \
        #name,                                                                                                                             \
        [](Practice::Player& player, const Practice::Message& request) { kind##_##name(player, static_cast<const msg::name&>(request)); }, \
        __FILE__, after);                                                                                                                  \
    static void kind##_##name([[maybe_unused]] Practice::Player& player, [[maybe_unused]] const msg::name& request)
