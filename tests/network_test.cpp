// The connection to the game server, and the practice server at its other end.
#include <spawn.h>
#include <sys/wait.h>

#include <filesystem>
#include <set>
#include <thread>

#include <google/protobuf/text_format.h>

#include "core/network/Neter.h"
#include "core/network/Protoer.h"
#include "core/system/EventManager.h"
#include "core/system/TimerTool.h"
#include "engine/base/Clock.h"
#include "engine/base/Logger.h"
#include "engine/host/Files.h"
#include "engine/host/Link.h"
#include "practice/RoleRecord.h"
#include "practice/server/LocalLink.h"
#include "practice/server/LocalWeb.h"
#include "practice/server/PatchSet.h"
#include "practice/server/Sockets.h"
#include "practice/world/Land.h"

namespace {

// Builds one message as the stream carries it: a length, a message number, then the fields. Both
// head values take four bytes, high byte first, and the length also counts the four bytes of the
// number. So frame(10206, "\x12\xff") gives 00 00 00 06, 00 00 27 DE, 12 FF. Nothing checks the
// fields, which lets a test build messages that the encoder would not.
std::string frame(uint32_t number, std::string_view fields) {
    std::string out;
    for (uint32_t value : {static_cast<uint32_t>(fields.size() + 4), number})
        for (int shift = 24; shift >= 0; shift -= 8) out += static_cast<char>(value >> shift);
    return out.append(fields);
}

// Turns messages written as text into one unbroken stream, in the order in which they are written.
std::string encoded(std::string_view messages) {
    std::string out;
    for (const auto& message : Answers::messages(messages)) Protoer::encode(*message, out);
    return out;
}

// Counts the lines of the log that contain a text.
struct LogLines {
    std::vector<std::string> lines;
    // The listener holds this object's address, so the object must stay where it is for as long as
    // it listens. The destructor puts an empty listener in its place, before the lines go.
    LogLines() {
        Logger::listen([this](Logger::Level, const std::string& line) { lines.push_back(line); });
    }
    ~LogLines() { Logger::listen({}); }
    // Counts lines, not finds: a line that has the text twice still counts once.
    long with(std::string_view text) const {
        return std::count_if(lines.begin(), lines.end(), [&](const std::string& line) { return line.find(text) != line.npos; });
    }
};

// The third argument signs the request: it is the MD5 of account, time, the "0" that also goes out
// as argument 4, and the server's key, joined without separators. For "wukong" at the fixture's
// start that is "wukong15300000000" followed by the key. The time must be the same string in both
// places, so it is read from the clock only once.
msg::c10100 loginRequest(const std::string& account, const std::string& server, const std::string& key) {
    msg::c10100 request;
    const std::string time = std::to_string(Clock::time());
    for (const auto& [number, value] :
        std::map<int, std::string>{{1, account}, {2, time}, {3, md5Text(account + time + "0" + key)}, {4, "0"}, {6, server}}) {
        auto* argument = request.add_login_args();
        argument->set_key(number);
        argument->set_val(value);
    }
    return request;
}

struct TemporaryFolder {
    std::string path = (std::filesystem::temp_directory_path() / "network-test-XXXXXX").string();
    // mkdtemp writes the real name over the six X in place, so from here on the path names the new
    // folder.
    TemporaryFolder() { EXPECT_TRUE(mkdtemp(path.data())); }
    ~TemporaryFolder() { Files::remove(path); }
};

// The client's connection to a practice server in this process, in given time.
struct Network : testing::Test, Owner {
    Practice practice;
    int closed = 0;

    // The clock is set by hand before anything reads the time, and each link the client opens from
    // now on ends in this fixture's own practice server.
    Network() {
        Clock::useManual(1'530'000'000);
        Link::use([this] { return std::make_unique<LocalLink>(practice); });
        EventManager::on(*this, EVENT_NETWORK_CLOSE, [this] { ++closed; });
    }
    // The body runs while the practice server still exists, since members are destroyed after it.
    // The connection is closed and stepped once more first. Then the link factory, which holds
    // this fixture's address, is withdrawn, and the clock goes back to the device's time.
    ~Network() override {
        Neter::close();
        Neter::step();
        Link::use({});
        Clock::useDevice();
    }
    // Moves the clock, the server, the client's timers and the client's connection forward
    // together, in steps of a sixtieth of a second, so nothing depends on how fast the test runs.
    // The clock goes first, so that the others see the new time within the same step.
    void run(double seconds) {
        constexpr double step = 1.0 / 60;
        // The small margin absorbs rounding: 0.1 seconds must be six steps, and a remainder of
        // about 1e-17 must not add a seventh.
        for (double left = seconds; left > 1e-6; left -= step) {
            Clock::advance(step);
            practice.step(step);
            TimerTool::step(step);
            Neter::step();
        }
    }
    // True only when exactly one answer came and it was a yes. The callback writes to a local
    // list, so it has to come within the 0.1 seconds that are run here.
    bool connect() {
        std::vector<bool> answers;
        Neter::connect(
            *this, "127.0.0.1", 9100, "", [&](bool ok) { answers.push_back(ok); }, "mobile_game_client-----");
        EXPECT_TRUE(answers.empty()) << "called back before the next step";
        run(0.1);
        EXPECT_EQ(answers.size(), 1u);
        return answers == std::vector{true};
    }
    // Sends a request and gives the answer that comes for it.
    template <class Answer> Answer ask(const google::protobuf::Message& request) {
        Owner waiting;
        std::vector<Answer> answers;
        EventManager::onMessage<Answer>(waiting, [&](const Answer& answer) { answers.push_back(answer); });
        Neter::send(request);
        EXPECT_TRUE(answers.empty()) << "answered inside the caller";
        run(0.1);
        EXPECT_EQ(answers.size(), 1u) << Answer::descriptor()->name();
        return answers.empty() ? Answer() : answers.front();
    }
    // The default values make a role that the server accepts, so a caller changes just the one
    // value it wants refused.
    msg::s10101 create(const std::string& name, int sex = 1, int career = 1, int realm = 1) {
        msg::c10101 request;
        request.set_name(name);
        request.set_sex(sex);
        request.set_career(career);
        request.set_realm(realm);
        return ask<msg::s10101>(request);
    }
    msg::s10102 enter(int64_t rid) {
        msg::c10102 request;
        request.set_rid(rid);
        request.set_srv_id("1");
        return ask<msg::s10102>(request);
    }
};

}  // namespace

TEST(Protoer, TakesAStreamApartWhereverItIsCut) {
    const std::string stream = encoded("s10101 { code: 1 msg: '取经' rid: 7 } s10199 {} s10206 { msg: '再会' }");
    // The cut runs from 0 up to and including the full size, so either piece may also be empty.
    // Other cuts fall inside a length, a number or the fields, and the reader has to keep the
    // beginning until the rest arrives.
    for (size_t cut = 0; cut <= stream.size(); ++cut) {
        Protoer::Reader reader('s');
        std::string seen;
        const auto see = [&](int number, const google::protobuf::Message& message) {
            seen += fmt::format("{} {};", number, message.ByteSizeLong());
        };
        EXPECT_TRUE(reader.add(std::string_view(stream).substr(0, cut), see));
        EXPECT_TRUE(reader.add(std::string_view(stream).substr(cut), see));
        // The sizes are those of the fields alone. The first message has 2 bytes for the code, 2 +
        // 6 for a text of two Chinese characters and 2 for the rid, which makes 12.
        EXPECT_EQ(seen, "10101 12;10199 0;10206 8;") << "cut at " << cut;
    }
}

TEST(Protoer, PassesOverWhatItCannotRead) {
    // The first message has a number nobody knows. The other two are damaged inside: 0x12 opens
    // field 2 as a value with a length, but in one the length breaks off after 0xff, and in the
    // other the single byte of text is not valid UTF-8. All of them have a correct length in
    // front, so the reader can find where the next message begins.
    const std::string stream = frame(54321, "what") + frame(10206, "\x12\xff") + frame(10206, std::string_view("\x12\x01\xff", 3)) +
        encoded("s10199 { mark: 3 }");
    LogLines log;
    Protoer::Reader reader('s');
    std::vector<int> seen;
    // Fed byte by byte, and every call must return true: a message that cannot be read is logged
    // and skipped, and does not end the stream.
    for (char c : stream) EXPECT_TRUE(reader.add({&c, 1}, [&](int number, const auto&) { seen.push_back(number); }));
    EXPECT_EQ(seen, std::vector{10199});
    EXPECT_EQ(log.with("Unknown message: 54321"), 1);
    EXPECT_EQ(log.with("Unreadable message: 10206"), 2);
    EXPECT_EQ(log.lines.size(), 3u);
}

TEST(Protoer, GivesUpAStreamWithAnImpossibleLength) {
    // Read as lengths these are 1048577, two values near the limits of 32 bits, 3, which is too
    // short even for the message number, and 1213486160, which is what the letters "HTTP" amount
    // to.
    for (std::string_view head : {"\x00\x10\x00\x01", "\x7f\xff\xff\xff", "\xff\xff\xff\xff", "\x00\x00\x00\x03", "HTTP"}) {
        Protoer::Reader reader('s');
        // The four bytes are taken by an explicit size, because a string_view made from a literal
        // ends at the first zero byte and would be empty for the heads that begin with one.
        EXPECT_FALSE(reader.add(std::string(head.data(), 4) + "anything", [](int, const auto&) { FAIL(); }));
    }
    std::string out = "before";
    msg::s10206 large;
    // The text alone fills the limit, and its tag and length bring the message over it. The
    // encoder must then leave the output as it was, without half a message at its end.
    large.set_msg(std::string(Protoer::kMaxSize, 'x'));
    Protoer::encode(large, out);
    EXPECT_EQ(out, "before");
}

TEST_F(Network, DeliversInOrderUntilAHandlerClosesTheConnection) {
    ASSERT_TRUE(connect());
    std::string order;
    EventManager::onMessage<msg::s10101>(*this, [&](const msg::s10101& d) { order += d.msg(); });
    EventManager::onMessage<msg::s10206>(*this, [&](const msg::s10206& d) {
        order += d.msg();
        // The close happens in the middle of a batch: 'e' has been pushed along with 'd', but must
        // not be delivered any more.
        if (d.offline_code() == 1) Neter::close();
    });
    practice.push("s10101 { msg: 'a' } s10206 { msg: 'b' } s10101 { msg: 'c' } s10206 { msg: 'd' offline_code: 1 } s10101 { msg: 'e' }");
    run(1);
    EXPECT_EQ(order, "abcd");
    EXPECT_FALSE(Neter::isConnected());
    EXPECT_EQ(closed, 0) << "the client's own closing is no lost connection";

    // A new connection may begin inside a handler, and starts with a clean stream.
    EventManager::onMessage<msg::s10215>(*this, [&](const auto&) {
        Neter::connect(
            *this, "", 0, "", [](bool ok) { EXPECT_TRUE(ok); }, "mobile_game_client-----");
    });
    ASSERT_TRUE(connect());
    practice.push("s10215 {} s10101 { msg: 'f' }");
    // One stray byte, the start of a message that never goes on. If it, or the 'f' before it, were
    // carried over into the connection begun by the handler, 'g' would be misread or "f" would
    // show up in the order.
    practice.pushBytes("\x01");
    run(1);
    EXPECT_TRUE(Neter::isConnected());
    practice.push("s10101 { msg: 'g' }");
    run(1);
    EXPECT_EQ(order, "abcdg");
}

TEST_F(Network, EveryLossIsAnnouncedOnce) {
    practice.refuse = true;
    EXPECT_FALSE(connect());
    EXPECT_EQ(closed, 0) << "a connection that never was";
    practice.refuse = false;

    // Three ways to lose a connection: the server cuts it, the stream turns out to be unreadable,
    // or the client asks for a reconnect. The last one also only ends the connection and announces
    // it; connecting again is left to whoever hears the event.
    const std::function<void()> losses[] = {
        [&] { practice.cut(); },
        [&] { practice.pushBytes("HTTP/1.1 400 Bad Request"); },
        [&] { Neter::reconnect(); },
    };
    for (const auto& lose : losses) {
        ASSERT_TRUE(connect());
        closed = 0;
        lose();
        // The event has to wait for a later step, so that code which causes a loss is not called
        // back before it has finished.
        EXPECT_EQ(closed, 0) << "inside the caller";
        run(1);
        EXPECT_EQ(closed, 1);
        EXPECT_FALSE(Neter::isConnected());
    }
    LogLines log;
    // Without a connection the message is dropped, with one line in the log that names it.
    Neter::send(msg::c10215());
    EXPECT_EQ(log.with("c10215"), 1);
}

TEST_F(Network, TheHeartbeatTellsTheLatencyAndNoticesASilentServer) {
    std::vector<int> latencies;
    EventManager::on(*this, EVENT_HEART_BEAT_TIME, [&](int latency) { latencies.push_back(latency); });
    ASSERT_TRUE(connect());
    Neter::startHeartBeat();
    Neter::startHeartBeat();  // a second start changes nothing
    // Beats go out at 5, 10 and 15 seconds, and the extra 0.1 leaves time for the third answer.
    // Had the second start added another timer, there would be more than three latencies.
    run(15.1);
    ASSERT_EQ(latencies.size(), 3u);
    // One step lasts 16.7 milliseconds, so an answer that arrives within a step measures at most
    // 17.
    EXPECT_LE(latencies[0], 17);

    practice.silent = true;  // the next beats, at 20, 25 and 30 seconds, stay unanswered
    // This leads to 34.6 seconds, when three beats are unanswered but the last has not had its
    // five seconds yet. One more second passes the 35 at which the connection is given up.
    run(19.5);
    EXPECT_EQ(closed, 0);
    run(1);
    EXPECT_EQ(closed, 1);
    run(30);
    EXPECT_EQ(closed, 1);

    practice.silent = false;
    ASSERT_TRUE(connect());  // without a heartbeat nothing is watched
    practice.silent = true;
    // This also shows that the heartbeat ended with the old connection: had it gone on, a minute
    // of silence would have closed this one too.
    run(60);
    EXPECT_TRUE(Neter::isConnected());
}

TEST_F(Network, SignsInCreatesARoleAndEnters) {
    ASSERT_TRUE(connect());
    // A refused sign-in leaves the connection open, so the same one is used for the further
    // attempts.
    EXPECT_EQ(ask<msg::s10100>(loginRequest("wukong", "1", "a wrong key")).code(), 0);
    EXPECT_EQ(create("悟空").code(), 0) << "without an account";
    const std::string key = practice.server("1")["server_key"].text();
    msg::s10100 login = ask<msg::s10100>(loginRequest("wukong", "1", key));
    ASSERT_EQ(login.code(), 1) << login.msg();
    EXPECT_EQ(login.roles_size(), 0);

    const msg::s10101 created = create("齐天大圣孙悟空");
    ASSERT_EQ(created.code(), 1) << created.msg();
    // Refused in turn: no name, eight characters where seven were accepted, a name already taken,
    // a space, angle brackets, and then a sex, a career and a realm out of range. Each refusal
    // must also carry a text to show.
    for (const msg::s10101& refused : {create(""), create("齐天大圣孙悟空A"), create("齐天大圣孙悟空"), create("悟 空"), create("<b>"),
             create("八戒", 2), create("八戒", 1, 3), create("八戒", 1, 1, 0)}) {
        EXPECT_EQ(refused.code(), 0);
        EXPECT_NE(refused.msg(), "");
    }

    EXPECT_EQ(enter(created.rid() + 1).code(), 0);
    const msg::s10102 entered = enter(created.rid());
    EXPECT_EQ(entered.code(), 1);
    EXPECT_EQ(entered.timestamp(), Clock::time());
    ASSERT_EQ(practice.players().size(), 1u);
    EXPECT_EQ(practice.players()[0]->role().name(), "齐天大圣孙悟空");

    // Somebody else enters with the same role: the first one must go.
    std::vector<int> codes;
    EventManager::onMessage<msg::s10206>(*this, [&](const msg::s10206& d) { codes.push_back(d.offline_code()); });
    // The second player is attached to the server directly, without the client's network code. Its
    // bytes must therefore begin with the greeting that the client otherwise passes to connect;
    // the sign-in and the entry follow in the same piece.
    const auto other = practice.connect();
    std::string bytes = "mobile_game_client-----";
    Protoer::encode(loginRequest("wukong", "1", key), bytes);
    msg::c10102 request;
    request.set_rid(created.rid());
    request.set_srv_id("1");
    Protoer::encode(request, bytes);
    other->receive(bytes);
    run(1);
    // The first player is told the reason before the connection goes, so the client sees both the
    // message and a loss.
    EXPECT_EQ(codes, std::vector{1});
    EXPECT_EQ(closed, 1);
    EXPECT_TRUE(other->isPlaying());
    bytes.clear();
    Protoer::encode(loginRequest("wukong", "1", key), bytes);
    other->receive(bytes);  // the clocks of its role would go on without it
    EXPECT_TRUE(other->hasLeft());

    practice.answerOnce("c10215", "s10215 { unix_timestamp: 5 }");
    ASSERT_TRUE(connect());
    EXPECT_EQ(ask<msg::s10215>(msg::c10215()).unix_timestamp(), 5);
    // Asking for the recorded requests also takes them out, which is why the second call finds
    // none.
    EXPECT_EQ(practice.requests<msg::c10215>().size(), 1u);
    EXPECT_TRUE(practice.requests<msg::c10215>().empty());
}

namespace {

// A practice server with a folder, as it comes back after each restart, and the role that plays there.
struct Kept {
    Practice practice;
    // Must stay below the server, which has to exist before it can give a player and has to be
    // destroyed after the player is let go.
    std::shared_ptr<Practice::Player> player = practice.connect();

    explicit Kept(const std::string& folder, int64_t time = 1'530'000'000) : practice({.store = folder, .time = time}) {
        Accounts& accounts = practice.accounts();
        player->logIn("sha", "1");
        // Only the first start in a folder creates the role. Later ones must find it there under
        // the same number, 1001, or the checks below fail.
        if (accounts.roles("sha", "1").empty()) {
            msg::LoginRole role;
            role.set_srv_id("1");
            role.set_name("悟净");
            role.set_career(1);
            EXPECT_EQ(accounts.add("sha", role).rid(), 1001);
        }
        EXPECT_EQ(accounts.roles("sha", "1").at(0)->name(), "悟净");
        player->enter(*accounts.find("sha", "1", 1001));
    }
};

}  // namespace

TEST(Practice, RolesOutlastTheServer) {
    const TemporaryFolder folder;
    msg::s10208 before;
    {
        Kept first(folder.path);
        EXPECT_FALSE(first.practice.accounts().find("zhu", "1", 1001)) << "somebody else's";
        RoleRecord& role = RoleRecord::of(*first.player);
        role.addExp(1000);
        role.addItem(23210, 7);
        role.setHp(5);
        placeOf(*first.player) = {10401, {12, 34}, 3};
        placeOf(*first.player);
        before = role.all;
        first.player->timesToday("tribute") = 2;
        // This state belongs to the server as a whole and not to the role, and has to survive the
        // restart in the same way.
        first.practice.state<msg::KeptRole>().set_killer("shared");
    }
    // The first server was destroyed at the end of the block, so what is read here comes from the
    // folder. The start is set an hour later, which must appear as 3600 seconds away.
    Kept second(folder.path, 1'530'000'000 + 3600);
    RoleRecord& role = RoleRecord::of(*second.player);
    EXPECT_EQ(role.all.ShortDebugString(), before.ShortDebugString());
    EXPECT_EQ(role.itemNum(23210), 7);
    EXPECT_EQ(role.awayTime, 3600);
    EXPECT_EQ(placeOf(*second.player).cell, (Cell{12, 34}));
    EXPECT_EQ(second.player->timesToday("tribute"), 2);
    EXPECT_EQ(second.practice.state<msg::KeptRole>().killer(), "shared");
    // A whole day in one step: the daily count starts again at 0, while the items stay.
    second.practice.step(24 * 3600);
    EXPECT_EQ(second.player->timesToday("tribute"), 0) << "a new day";
    EXPECT_EQ(role.itemNum(23210), 7);
}

// Neither half a file nor what a newer server wrote costs the role, or stops the server.
TEST(Practice, RolesOutlastDamagedAndNewerFiles) {
    const TemporaryFolder folder;
    const std::string accounts = folder.path + "/roles.json", states = folder.path + "/roles/1-1001-0";
    // One complete life of the server: start, add, save, count. The count is taken before the
    // server is destroyed, so what is written on its way out lies in the folder by the time the
    // caller goes on.
    const auto items = [&](int more) {
        Kept server(folder.path);
        RoleRecord& role = RoleRecord::of(*server.player);
        if (more) role.addItem(23210, more);
        server.practice.accounts().save();
        return role.itemNum(23210);
    };
    // Two runs, so that there is an earlier state with one item to fall back on when the current
    // file is damaged. The pair at the end of the loop below does the same for the next damage.
    items(1);
    items(1);
    Files::write(accounts, "[{");
    for (const char* damaged : {"", "half a file"}) {
        Files::write(states, damaged);
        EXPECT_GE(items(0), 1) << "as it was a little before";
        // The damaged file is set aside under another name with its content unchanged, and not
        // overwritten.
        EXPECT_EQ(Files::read(states + ".unreadable"), damaged);
        items(1);
        items(1);
    }
    msg::KeptStates newer;
    ASSERT_TRUE(newer.ParseFromString(*Files::read(states)));
    (*newer.mutable_parts())["KeptTomorrow"].set_state("abc");
    (*newer.mutable_parts())["s10223"].set_state("\xff");
    // The file now holds a part this server does not know and a known part with content it cannot
    // parse. After a run that saves, the first must still be there under its own name and the
    // second under a name with ".unreadable" added.
    Files::write(states, newer.SerializeAsString());
    EXPECT_GE(items(1), 2);
    ASSERT_TRUE(newer.ParseFromString(*Files::read(states)));
    EXPECT_EQ(newer.parts().at("KeptTomorrow").state(), "abc");
    EXPECT_EQ(newer.parts().at("s10223.unreadable").state(), "\xff");
}

TEST(Practice, TimersRunInGivenTime) {
    Practice practice;
    const auto player = practice.connect();
    std::string order;
    // Although a single step covers three seconds, each timer sees the time at which it was due: b
    // prints 2, not 3.
    player->after(2, [&] { order += fmt::format("b{} ", practice.time() % 100); });
    player->after(1, [&] {
        order += "a ";
        player->after(1, [&] { order += "c "; });
    });
    player->every(1.5, [&] { order += "e "; });
    practice.step(3);
    // Due times are a at 1, e at 1.5, b at 2, c at 1 + 1 = 2 and e again at 3. At equal times the
    // one set first runs first, so b comes before c. A timer due exactly at the end of the step
    // still runs.
    EXPECT_EQ(order, "a e b2 c e ");
    player->leave();
    practice.step(10);
    EXPECT_EQ(order, "a e b2 c e ");
}

TEST(Answers, PairRequestsWithReplies) {
    Answers answers;
    answers.read(R"(# signing in
c10101 { sex: 0 }
    s10101 { code: 2 msg: $name }          # with the request's own field
c10101
    s10101 { code: 1 msg: '{not $name} # "' }
    s10206
c10101 { sex: 1 career: 2 }
    s10101 { code: 3 }
after c10102
    s10215 { unix_timestamp: 7 }
c10100                                      # taken in silence
)",
        "test.txt");
    // Takes the six characters of the name off the front and reads the rest as fields. A "?" in
    // the result means that no entry fits, which differs from an entry that fits but has no
    // replies and so gives an empty text.
    const auto said = [&](const std::string& request) {
        auto message = Protoer::create(request.substr(0, 6));
        EXPECT_TRUE(google::protobuf::TextFormat::ParseFromString(request.substr(6), message.get()));
        std::string all;
        const Answers::Send send = [&](const auto& reply) { all += reply.GetDescriptor()->name() + " " + reply.ShortDebugString() + ";"; };
        if (!answers.answer(Protoer::number(*message), *message, send)) all += "?";
        answers.answerAfter(Protoer::number(*message), *message, send);
        return all;
    };
    EXPECT_EQ(said("c10101 name: 'a\"b'"), "s10101 code: 2 msg: \"a\\\"b\";");
    // The entry with conditions wins although it stands below the one without. With sex 1 alone it
    // does not fit, and the general entry answers; inside its quotes the braces, $name and # are
    // plain text.
    EXPECT_EQ(said("c10101 sex: 1 career: 2"), "s10101 code: 3;");
    EXPECT_EQ(said("c10101 sex: 1"), "s10101 code: 1 msg: \"{not $name} # \\\"\";s10206 ;");
    EXPECT_EQ(said("c10102"), "?s10215 unix_timestamp: 7;");
    EXPECT_EQ(said("c10100"), "");
}

TEST(Answers, MistakesNameFileAndLine) {
    // Lines count from 1 and include blank ones. A mistake inside a message is reported on its own
    // line, as in the first case, but a brace that is never closed on the line where it opens,
    // since the end of the file would say little.
    const std::pair<const char*, const char*> cases[] = {
        {"c10101\n  s10101 {\n    code: 1\n    mgs: 'a' }", "test.txt:4: s10101: "},
        {"c10101\n  s10101 { code: 'one' }", "test.txt:2: s10101: "},
        {"\n\ns10101 {}", "test.txt:3: s10101 stands before any request"},
        {"c99999", "test.txt:1: there is no request c99999"},
        {"c10101\n s99999 {}", "test.txt:2: there is no message s99999"},
        {"c10101\n s10101 {\n msg: '}'\n", "test.txt:2: the brace that opens here is never closed"},
        {"c10101\n s10101 { msg: 'a\n }", "test.txt:2: a text without its closing quote"},
        {"c10101\n s10101 { msg: $nam }", "test.txt:2: c10101 has no field nam"},
        {"c10101\n s10101 { code: $name }", "test.txt:2: s10101: "},
        {"c10101\nc10102\n\nc10101", "test.txt:4: c10101 is answered in test.txt:1 already"},
        {"c10101 { sex: 1 }\nc10101 { sex: 1 }", "test.txt:2: c10101 is answered in test.txt:1 already"},
        {"c10101\n = 3", "test.txt:2: a message's name was expected here"},
    };
    for (const auto& [text, wanted] : cases) {
        try {
            Answers().read(text, "test.txt");
            ADD_FAILURE() << "accepted: " << text;
        } catch (const std::runtime_error& error) { EXPECT_TRUE(std::string(error.what()).starts_with(wanted)) << error.what(); }
    }
}

TEST(Practice, ServesListPatchesAndOrders) {
    const TemporaryFolder temporary;
    const std::string folder = temporary.path + "/patches";
    Practice practice({.patches = folder});
    const auto get = [&](const std::string& path) { return practice.answer("GET", path, ""); };

    const Value list = Value::parseJson(get("/servers").body);
    std::set<std::string> states;
    for (const Value& server : list["all_srvs"].items()) states.insert(server["status"].text() + "/" + server["is_pre_update"].text());
    EXPECT_EQ(states, (std::set<std::string>{"5/0", "2/0", "3/0", "5/1"}));
    EXPECT_NE(get("/notice").body, "");
    EXPECT_TRUE(get("/avatar/1_1001.png").body.starts_with("\x89PNG"));

    EXPECT_EQ(get("/any/diff/win32/version.info?time=1").body, "0") << "without patches every client is up to date";
    PatchSet(folder).add(1251, {{"Res/a.txt", "甲"}}).add(1252, {{"../../b.txt", "乙"}}).damage(1252).newest(1252).newest(1300, true);
    EXPECT_EQ(get("/any/diff/win32/version.info?time=1").body, "1252");
    EXPECT_EQ(get("/any/diff/win32/pre_version.info?time=1").body, "1300");
    const Value files = Value::parseLiteral(get("/any/diff/win32/pack/patchs.list?time=1").body)["files"];
    for (int version : {1251, 1252}) {
        const std::string archive = get(fmt::format("/any/diff/win32/pack/patch_{}.zip?ver=99", version)).body;
        // Both archives are listed with a checksum, but it must match only for 1251; 1252 was
        // damaged so that a client has something to reject.
        EXPECT_EQ(files[version]["md5"].text() == md5Text(archive), version == 1251);
    }
    // The file really exists one folder above the patches, so the 404 below cannot come from a
    // missing file.
    Files::write(folder + "/../secret.txt", "x");
    EXPECT_EQ(get("/any/diff/../secret.txt").status, 404);

    const std::string fields =
        "amt=6&time=1&server=1&srv_id=1&player_id=7&player_lv=85&nickname=%E6%82%9F%E7%A9%BA&accname=a+b&channel=&sign=";
    const auto order = [&](const std::string& ticket) {
        return Value::parseJson(
            practice.answer("POST", "//API2/?s=game/bkPay/getOrderNo", fields + md5Text("6111785悟空a b" + ticket)).body);
    };
    EXPECT_EQ(order("practice:pay/ticket-of-huaguo.shan-1")["data"]["money"].toInt(), 6);
    EXPECT_EQ(order("another ticket")["errorcode"].toInt(), 1);

    // An empty answer counts as a failure and is used up by the first request, after which the
    // server answers by itself again.
    practice.answerWebOnce("version.info", {});
    EXPECT_FALSE(get("/any/diff/win32/version.info").ok());
    EXPECT_TRUE(get("/any/diff/win32/version.info").ok());
}

TEST(Practice, AnswersTheClientsOwnWebRequests) {
    const TemporaryFolder folder;
    Practice practice;
    Web::use(std::make_unique<LocalWeb>(practice));
    Owner owner;
    std::string log;
    const auto note = [&](const WebAnswer& answer) { log += fmt::format("{} {} {};", answer.status, answer.body, answer.error.empty()); };
    practice.answerWebOnce("list", {200, "abcd"});
    Web::start(owner,
        {.url = "http://any.host:80/list",
            .file = folder.path + "/list",
            .progress = [&](int64_t sofar, int64_t total) { log += fmt::format("{}/{};", sofar, total); }},
        note);
    Web::get(owner, "any.host/x/diff/ios/version.info?time=1", note);
    Web::get(owner, "any.host", note);
    {
        Owner gone;
        Web::get(gone, "any.host/servers", note);
    }
    EXPECT_EQ(log, "") << "inside the caller";
    Web::step();
    // The download reports its progress and then an empty body, because its content went to the
    // file. The address without a path gives 404 with an error text. The request whose owner is
    // gone leaves no trace, though it was started before the step.
    EXPECT_EQ(log, "2/4;4/4;200  true;200 0 true;404  false;");
    EXPECT_EQ(Files::read(folder.path + "/list"), "abcd");
    Web::use({});
}

// The game that it starts may outlive the server.
static bool leavesItsPorts() {
    Practice practice;
    // Port 0 lets the system pick free ports. The numbers are read back from the practice server
    // and copied, so that the same two can be asked for again later.
    auto sockets = std::make_unique<Sockets>(practice, 0, 0);
    const int gamePort = practice.gamePort, webPort = practice.webPort;
    pid_t game = 0;
    std::string name = "sleep", seconds = "60";
    char* const command[] = {name.data(), seconds.data(), nullptr};
    // Started while the sockets are open: a listening socket passed on to the child would keep its
    // port taken after the server is gone, and opening the ports again would throw.
    EXPECT_EQ(posix_spawnp(&game, command[0], nullptr, nullptr, command, environ), 0);
    sockets.reset();
    bool isLeft = true;
    try {
        Sockets(practice, gamePort, webPort);
    } catch (const std::exception&) { isLeft = false; }
    kill(game, SIGKILL);
    // Collects the ended child, so that it does not remain in the process table.
    waitpid(game, nullptr, 0);
    return isLeft;
}

TEST(Practice, LeavesItsPortsToTheNextOne) {
    EXPECT_TRUE(leavesItsPorts() || leavesItsPorts() || leavesItsPorts());  // any program may take a free port meanwhile
}

TEST(Practice, ServesOtherProgramsOverTheNetwork) {
    Practice practice;
    auto sockets = std::make_unique<Sockets>(practice, 0, 0);
    const int webPort = practice.webPort;
    // Read before the thread starts, because from then on the practice server is in use there.
    const std::string key = practice.server("1")["server_key"].text();
    // From here on the thread must be joined before the test returns, as destroying a running one
    // ends the whole program. The checks in between are therefore EXPECT, which goes on after a
    // failure, and not ASSERT, which would return.
    std::thread server([&] { sockets->run(); });

    Owner owner;
    // Waits in real time, at least five seconds before giving up. The web and network steps run on
    // this thread, so the handlers and the conditions can share local variables without a lock.
    const auto waitFor = [](const std::function<bool()>& done) {
        for (int i = 0; i < 1000 && !done(); ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
            Web::step();
            Neter::step();
        }
        return done();
    };
    Value list;
    Web::get(owner, fmt::format("127.0.0.1:{}/servers", webPort), [&](const WebAnswer& answer) { list = Value::parseJson(answer.body); });
    EXPECT_TRUE(waitFor([&] { return bool(list); }));
    const Value& record = list["all_srvs"].at(0);

    msg::s10100 login;
    int closed = 0;
    EventManager::onMessage<msg::s10100>(owner, [&](const msg::s10100& d) { login = d; });
    EventManager::on(owner, EVENT_NETWORK_CLOSE, [&] { ++closed; });
    Neter::connect(
        owner, record["ip"].text(), record["port"].toInt(), "",
        [&](bool ok) {
            EXPECT_TRUE(ok);
            Neter::send(loginRequest("wukong", "1", key));
        },
        "mobile_game_client-----");
    EXPECT_TRUE(waitFor([&] { return login.code() == 1; }));

    sockets->stop();
    // The thread works on the sockets, so it has to end before they are destroyed. Stopping alone
    // leaves the client's connection open; only the reset closes it, and the client must then
    // notice.
    server.join();
    EXPECT_EQ(closed, 0);
    sockets.reset();
    EXPECT_TRUE(waitFor([&] { return closed == 1; }));
}
