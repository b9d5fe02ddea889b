/*
 * Turns bytes from clients into requests and replies, on a clock that moves only in step. Bytes
 * enter through receive, which checks the greeting and passes each decoded request to handle;
 * replies gather in the player's out_ until take fetches them. Behaviours register before main,
 * and the first Practice checks them against the answer texts. step fires due timers, then removes
 * players who left, runs the leave behaviours and saves. Once a player's life has ended, send
 * drops its messages and step its timers.
 */
#include "practice/Practice.h"

#include <algorithm>
#include <filesystem>
#include <stdexcept>

#include "chat.pb.h"
#include "engine/base/Clock.h"
#include "engine/base/Logger.h"
#include "engine/host/Files.h"

namespace {

constexpr std::string_view kGreeting = "mobile_game_client-----";
constexpr size_t kKeptRequests = 10000;
constexpr double kKeepEvery = 2;  // seconds
constexpr double kNearly = 1e-6;  // sums of steps miss the full second by less than this

struct Registered {
    Practice::Behaviour act;
    std::string file;
};
struct Behaviours {
    std::map<int, Registered> answers;
    std::map<int, std::map<std::string, Registered>> after;  // in the order of their files' names
    std::vector<std::function<void(Practice::Player&)>> leaving;
    std::string clash;  // a request that is answered twice
};
// A function's static is made at the first call, so registrations from other source files work
// whatever the order of their static initialisers.
Behaviours& behaviours() {
    static Behaviours all;
    return all;
}

int numberOf(std::string_view name) {
    auto message = Protoer::create(name);
    if (!message) throw std::runtime_error("there is no message " + std::string(name));
    return Protoer::number(*message);
}

// Read once for all practice servers of a test run.
const Answers& answers() {
    // Runs with the first Practice, after the static registrations, so a clash between behaviours
    // is known by now. If it throws, the static stays unmade and the next call tries again.
    static const Answers all = [] {
        if (!behaviours().clash.empty()) throw std::runtime_error(behaviours().clash);
        Answers made;
        made.readFolder(Practice::file("answers"));
        for (const auto& [number, behaviour] : behaviours().answers)
            if (!made.place(number).empty())
                throw std::runtime_error(fmt::format("c{} is answered in {} and in {}", number, behaviour.file, made.place(number)));
        return made;
    }();
    return all;
}

}  // namespace

// The first character is cut off, so "c12583" gives 12583. A clash is only noted, since an
// exception during static initialisation would end the program; answers() throws it later.
bool Practice::add(std::string_view request, Behaviour behaviour, const char* path, bool after) {
    // Runs before main: the message itself may not be known yet, so its number is read from the name.
    const int number = std::stoi(std::string(request.substr(1)));
    const std::string file = std::filesystem::path(path).filename();
    Behaviours& all = behaviours();
    if (after) all.after[number][file] = {std::move(behaviour), file};
    else if (auto [other, added] = all.answers.try_emplace(number, Registered{std::move(behaviour), file}); !added)
        all.clash = fmt::format("{} is answered in {} and in {}", request, other->second.file, file);
    return true;
}

bool Practice::addLeaving(std::function<void(Player&)> behaviour) {
    behaviours().leaving.push_back(std::move(behaviour));
    return true;
}

Practice::Practice(Settings settings)
    : settings_(std::move(settings)),
      accounts_(settings_.store.empty() ? "" : settings_.store + "/roles.json"),
      states_(settings_.store.empty() ? "" : settings_.store + "/world"),
      chance_(settings_.seed) {
    answers();  // complains at once of what is wrong in the texts
    std::string error;
    data_ = Value::parseJson(Files::read(file("server.json")).value_or(""), &error);
    if (!data_) throw std::runtime_error("server.json: " + error);
}

Practice::~Practice() {
    cut();
    keep();
}

std::string Practice::file(std::string_view name) { return fmt::format("{}/{}", PRACTICE_FOLDER, name); }

// Ten steps of 0.1 add up to 0.9999999999999999, which the cast alone would cut to 0; with kNearly
// it gives 1.
int64_t Practice::time() const { return settings_.time + static_cast<int64_t>(now_ + kNearly); }

// timegm reads the local calendar time as if it were UTC, so the number changes at local midnight.
// Two hours east of UTC, 23:30 UTC already counts as the next day.
int Practice::day() const {
    constexpr int kDay = 86400;
    std::tm local = Clock::local(time());
    return static_cast<int>(timegm(&local) / kDay);
}

// random(3, 5) adds a remainder of 0 to 2 to 3. When most is below least, the span is held at 0
// and least comes back.
int Practice::random(int least, int most) {
    return least + static_cast<int>(chance_() % static_cast<uint64_t>(std::max(most - least, 0) + 1));
}

// Fires what is due up to the end of the step, in order of time. A timer leaves the map before its
// call, and now_ stands at its due moment meanwhile, so that timers started by the call count from
// there. Repeats count from the due moment too: an interval of 0.25 fires four times in a first
// step of 1 second, without drifting.
void Practice::step(double seconds) {
    const double end = now_ + seconds;
    while (!timers_.empty() && timers_.begin()->first <= end + kNearly) {
        auto [due, timer] = std::move(*timers_.begin());
        timers_.erase(timers_.begin());
        if (timer.life.over()) continue;
        now_ = std::max(now_, due);
        timer.call();
        if (timer.interval > 0) timers_.emplace(due + timer.interval, std::move(timer));
    }
    now_ = end;
    std::vector<std::shared_ptr<Player>> left;
    // Players go from the list before the leave behaviours run, so these no longer meet them
    // there; `left` keeps them alive until then.
    std::erase_if(players_, [&left](const auto& player) { return player->hasLeft() && (left.push_back(player), true); });
    for (const auto& player : left)
        if (player->role_ && !this->player(player->role_->rid()))  // else it plays on with another connection
            for (const auto& behaviour : behaviours().leaving) behaviour(*player);
    if (!left.empty() || now_ - kept_ >= kKeepEvery) keep();
}

void Practice::keep() {
    kept_ = now_;
    states_.save();
    for (const auto& [role, states] : roleStates_) states->save();
}

void Practice::start(const Owner& owner, double seconds, double interval, std::function<void()> call) {
    timers_.emplace(now_ + seconds, Timer{owner.life(), interval, std::move(call)});
}

std::vector<Practice::Player*> Practice::players() const {
    std::vector<Player*> playing;
    for (const auto& player : players_)
        if (player->isPlaying()) playing.push_back(player.get());
    return playing;
}

Practice::Player* Practice::player(int64_t rid) const {
    const auto found = std::ranges::find_if(
        players_, [rid](const auto& player) { return player->isPlaying() && player->role_->rid() == rid; });
    return found == players_.end() ? nullptr : found->get();
}

// Connections of the same role get the same object, which is how state outlasts a connection.
std::shared_ptr<States>& Practice::statesOf(const msg::LoginRole& role) {
    auto& states = roleStates_[{role.srv_id(), role.rid()}];
    const std::string& store = settings_.store;  // ids may come again when somebody removes the accounts, the moment does not
    if (!states)
        states = std::make_shared<States>(
            store.empty() ? "" : fmt::format("{}/roles/{}-{}-{}", store, role.srv_id(), role.rid(), role.reg_time()));
    return states;
}

const Value& Practice::server(std::string_view id) const {
    static const Value none;
    for (const Value& server : data_["all_srvs"].items())
        if (server["srv_id"].text() == id) return server;
    return none;
}

std::shared_ptr<Practice::Player> Practice::connect() {
    if (refuse) return nullptr;
    return players_.emplace_back(new Player(*this));
}

void Practice::answerOnce(std::string_view request, std::string_view replies) {
    Answers::messages(replies);  // complains here, where the mistake is
    once_[numberOf(request)].emplace_back(replies);
}

void Practice::push(std::string_view messages) {
    for (const auto& player : players_) player->send(messages);
}

void Practice::pushBytes(std::string_view bytes) {
    for (const auto& player : players_) player->out_ += bytes;
}

void Practice::cut() {
    for (const auto& player : players_) player->leave();
}

// Keeps a copy for requests(), dropping the oldest beyond 10000. A reply from answerOnce replaces
// all that follows, even the login check and the after-behaviours. Otherwise a behaviour wins over
// a text, and the additions come last.
void Practice::handle(Player& player, int number, const Message& request) {
    requests_.emplace_back(request.New())->CopyFrom(request);
    if (requests_.size() > kKeptRequests) requests_.pop_front();

    if (auto once = once_.find(number); once != once_.end() && !once->second.empty()) {
        const std::string replies = std::move(once->second.front());
        once->second.pop_front();
        return player.send(replies);
    }
    // c10101 / 100 is 101 and passes; c10200 gives 102 and needs a role, because role()
    // dereferences a pointer that is null until enter.
    if (!player.isPlaying() && number / 100 != 101)
        return Logger::warn("Practice server: no role is in the game yet for", request.GetDescriptor()->name());

    const Answers::Send send = [&player](const Message& reply) { player.send(reply); };
    if (auto behaviour = behaviours().answers.find(number); behaviour != behaviours().answers.end()) behaviour->second.act(player, request);
    else if (!answers().answer(number, request, send) && std::find(unanswered_.begin(), unanswered_.end(), number) == unanswered_.end()) {
        unanswered_.push_back(number);
        Logger::info("Practice server: nothing answers", request.GetDescriptor()->name(), "{", request.ShortDebugString(), "}");
    }
    if (auto after = behaviours().after.find(number); after != behaviours().after.end())
        for (const auto& [file, behaviour] : after->second) behaviour.act(player, request);
    answers().answerAfter(number, request, send);
}

void Practice::Player::send(const Message& message) {
    if (!practice_.silent && isAlive()) Protoer::encode(message, out_);
}

void Practice::Player::send(std::string_view messages) {
    for (const auto& message : Answers::messages(messages)) send(*message);
}

void Practice::Player::say(std::string_view words) {
    if (words.empty()) return;
    msg::s11000 said;
    said.set_type(1);
    said.set_msg(std::string(words));
    send(said);
}

void Practice::Player::after(double seconds, std::function<void()> call) { practice_.start(*this, seconds, 0, std::move(call)); }

// The lower bound matters: step takes an interval of 0 as once, and a tiny one would keep its loop
// busy for very many rounds.
void Practice::Player::every(double seconds, std::function<void()> call) {
    seconds = std::max(seconds, 0.01);
    practice_.start(*this, seconds, seconds, std::move(call));
}

void Practice::Player::leave() { endLife(); }

// Cuts the buffer back to its old length, so `call` must not take() it. Messages to other players
// still go out.
void Practice::Player::silently(const std::function<void()>& call) {
    const size_t before = out_.size();
    call();
    out_.resize(before);
}

void Practice::Player::logIn(std::string account, std::string server) {
    account_ = std::move(account);
    server_ = std::move(server);
    role_ = nullptr;
    states_ = std::make_shared<States>();
}

// Another connection is recognised by the address of the role, so pass the account's own object,
// not a copy. The notice goes out before leave, since send drops everything afterwards.
void Practice::Player::enter(msg::LoginRole& role) {
    for (Player* other : practice_.players()) {
        if (other == this || other->role_ != &role) continue;
        other->send("s10206 { offline_code: 1 msg: '仙友，您的元神已在别处显化，此处只得退下了！' }");
        other->leave();
    }
    role_ = &role;
    states_ = practice_.statesOf(role);
}

// The greeting of 23 bytes may come in pieces. If 10 bytes arrive and then 20, 13 of these
// complete it and the other 7 go on to the reader as the start of the requests.
void Practice::Player::receive(std::string_view bytes) {
    if (!isAlive()) return;
    if (!greeted_) {
        const size_t part = std::min(bytes.size(), kGreeting.size() - greeting_.size());
        greeting_ += bytes.substr(0, part);
        bytes.remove_prefix(part);
        if (greeting_.size() < kGreeting.size()) return;
        greeted_ = true;
        if (greeting_ != kGreeting) {
            Logger::warn("Practice server: this is no client of the game");
            return leave();
        }
    }
    // A request may end the connection; clearing the reader then drops what it still holds.
    const bool readable = reader_.add(bytes, [this](int number, const Message& request) {
        practice_.handle(*this, number, request);
        if (!isAlive()) reader_.clear();
    });
    if (!readable) leave();
}

std::string Practice::Player::take() { return std::exchange(out_, {}); }
