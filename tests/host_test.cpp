// What the engine asks of the machine: files, stored texts, archives, the web, connections, sound.
#include <chrono>
#include <filesystem>

#include <SDL.h>
#include <SDL_mixer.h>
#include <gmock/gmock.h>
#include <zip.h>

#include "core/system/SoundController.h"
#include "core/system/SystemUtils.h"
#include "engine/base/Format.h"
#include "engine/base/Logger.h"
#include "engine/host/Files.h"
#include "engine/host/Link.h"
#include "engine/host/Steps.h"
#include "engine/host/UserDefault.h"
#include "engine/host/Web.h"
#include "tests/LoopServer.h"

namespace {

// A folder of its own for every test, as the writable and the only searched one.
class Host : public testing::Test {
protected:
    // Ends with a slash, so that file names can be appended directly.
    std::string folder;
    // Read while the fixture is built, before SetUp() replaces the paths, so TearDown() can put
    // them back.
    std::vector<std::string> search = Files::searchPaths();
    std::vector<std::string> logged;

    void SetUp() override {
        // mkdtemp writes the name it has found over the X's, so it needs a buffer that it may
        // change and not a constant text.
        std::string name = (std::filesystem::temp_directory_path() / "host-test-XXXXXX").string();
        folder = std::string(mkdtemp(name.data())) + "/";
        Files::setWritablePath(folder);
        Files::setSearchPaths({folder});
        // The stored texts must be forgotten once the writable folder has changed, or those read
        // from the former folder would show up in the test.
        UserDefault::reload();
        Logger::listen([this](Logger::Level, const std::string& line) { logged.push_back(line); });
    }
    void TearDown() override {
        // The listener holds a pointer to this fixture and must be gone before the fixture is.
        Logger::listen({});
        Files::setSearchPaths(search);
        UserDefault::reload();
        Files::remove(folder);
        EXPECT_FALSE(std::filesystem::exists(folder));
    }
};

using FilesTest = Host;
using UserDefaultTest = Host;
using UnzipTest = Host;
using SoundTest = Host;

// Runs the engine's steps until `done` holds; false after a few seconds in which it did not.
bool runUntil(const std::function<bool()>& done, const std::function<void()>& step) {
    // The condition is asked before each step, so nothing is stepped if it holds already. The
    // short sleep keeps the loop from spinning while a server thread works.
    for (auto end = std::chrono::steady_clock::now() + std::chrono::seconds(5); !done();) {
        if (std::chrono::steady_clock::now() > end) return false;
        step();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return true;
}

}  // namespace

TEST_F(FilesTest, TheFirstFolderWithTheFileWinsAndNothingOutsideIsFound) {
    EXPECT_TRUE(Files::write(folder + "res/ui/a.txt", "shipped"));
    // The length is given because the text has a zero byte inside. Without it the string would end
    // after "new".
    EXPECT_TRUE(Files::write(folder + "patch/ui/a.txt", std::string("new\0er", 6)));
    EXPECT_TRUE(Files::write(folder + "secret.txt", "x"));
    Files::setSearchPaths({folder + "res"});
    int version = Files::searchVersion();
    EXPECT_EQ(Files::read("ui/a.txt"), "shipped");
    // `true` puts the folder in front of the others, so its file hides the shipped one of the same
    // name.
    Files::addSearchPath(folder + "patch", true);
    EXPECT_GT(Files::searchVersion(), version);
    EXPECT_EQ(Files::read("ui/a.txt"), std::string("new\0er", 6));
    // An absolute path to an existing file is returned as it is, even though its folder is not
    // among the searched ones.
    EXPECT_EQ(Files::fullPath(folder + "secret.txt"), folder + "secret.txt");

    // secret.txt really lies one level above both searched folders, so a path that climbs with
    // either kind of slash would find it if it were followed. The others are an empty name, a
    // folder in place of a file, a missing file, a drive and a leading backslash.
    for (const char* path : {"../secret.txt", "ui/../../secret.txt", "ui\\..\\..\\secret.txt", "", "ui", "ui/b.txt", "c:/a", "\\a"}) {
        EXPECT_EQ(Files::fullPath(path), "") << path;
        EXPECT_FALSE(Files::read(path)) << path;
    }
    // Two dots climb only if they are a whole part of the path, not if they belong to a longer
    // name.
    EXPECT_TRUE(Files::isInside("a..b/c.."));
}

TEST_F(FilesTest, AFailedWriteKeepsTheOldFile) {
    EXPECT_TRUE(Files::write(folder + "a", "old"));
    // Writing goes through a file with ".tmp" added to the name, and a folder of that name makes
    // it fail before the old content is touched.
    std::filesystem::create_directory(folder + "a.tmp");  // in the way
    EXPECT_FALSE(Files::write(folder + "a", "new"));
    EXPECT_EQ(Files::read("a"), "old");
    EXPECT_FALSE(Files::write(folder + "a/b", "below a file"));
}

TEST_F(FilesTest, DigestsAreTheCommonOnes) {
    EXPECT_EQ(md5Text(""), "d41d8cd98f00b204e9800998ecf8427e");
    // Long enough that a file read in pieces must give the same digest as the text taken at once.
    std::string long_(200'000, 'a');
    Files::write(folder + "a", long_);
    EXPECT_EQ(Files::md5(folder + "a"), md5Text(long_));
    // A missing file and a folder give an empty text, which cannot be taken for the digest of an
    // empty file above.
    EXPECT_EQ(Files::md5(folder + "none"), "");
    EXPECT_EQ(Files::md5(folder), "");
}

TEST_F(UserDefaultTest, TextsOutliveTheRun) {
    EXPECT_EQ(UserDefault::get("Account", "none"), "none");
    UserDefault::set("Account", "悟空\"\n");
    // A stored empty text is a value of its own: further down get() returns it and not the default
    // "none".
    UserDefault::set("RoleID", "");
    EXPECT_FALSE(Files::exists("UserDefault.json"));  // the engine's step writes it once, at its end
    // set() changes only what is in memory. Without the flush, reload() would forget both texts.
    UserDefault::flush();
    UserDefault::reload();
    EXPECT_EQ(UserDefault::get("Account"), "悟空\"\n");
    EXPECT_EQ(UserDefault::get("RoleID", "none"), "");
}

TEST_F(UserDefaultTest, AnUnreadableFileIsPutAsideAndTheGameGoesOn) {
    // A file cut off in the middle of a text, sound JSON that is not an object, and a file with
    // nothing in it.
    for (const char* broken : {"{\"Account\":\"悟", "[1]", ""}) {
        Files::write(folder + "UserDefault.json", broken);
        UserDefault::reload();
        // Cleared after reload(), and still one line is logged below: the file is read at the
        // first get(), not by reload() itself.
        logged.clear();
        EXPECT_EQ(UserDefault::get("Account"), "");
        EXPECT_EQ(logged.size(), 1u);
        // The unreadable content is kept byte for byte under another name. Each round replaces
        // what the round before put there.
        EXPECT_EQ(Files::read("UserDefault.json.bad"), broken);
        UserDefault::set("Account", "悟空");
        UserDefault::flush();
        UserDefault::reload();
        EXPECT_EQ(UserDefault::get("Account"), "悟空");
    }
}

TEST(Steps, WorkGoesOnUntilItIsDoneOrItsOwnerEnds) {
    std::string seen;
    auto brief = std::make_unique<Owner>();
    Owner owner;
    // The comma gives back its last part, so the work goes on while `left` is above 0 after the
    // decrement: it runs twice, with the count kept inside the lambda.
    Steps::add(owner, [&, left = 2]() mutable { return seen += 'a', --left > 0; });
    Steps::add(*brief, [&] { return seen += 'b', true; });
    // Ends another owner and adds new work while the steps are running. The first run gives "abc":
    // the added 'd' has to wait for the next one. The second gives "ad", as 'b' went with its
    // owner and 'a' runs for the last time. The remaining two add nothing.
    Steps::add(owner, [&] {
        brief.reset();
        Steps::add(owner, [&] { return seen += 'd', false; });
        return seen += 'c', false;
    });
    for (int i = 0; i < 4; ++i) Steps::run();
    EXPECT_EQ(seen, "abcad");
}

namespace {

// For a link, `content` is the path it points to.
struct Entry {
    std::string name, content;
    bool isLink = false;
};

void pack(const std::string& file, const std::vector<Entry>& entries) {
    zip_t* zip = zip_open(file.c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
    for (const Entry& entry : entries) {
        // A name that ends with a slash becomes a folder and has no content. zip_source_buffer
        // does not copy, so the entries must live until zip_close, which does the writing.
        zip_int64_t index = entry.name.ends_with('/')
            ? zip_dir_add(zip, entry.name.c_str(), ZIP_FL_ENC_UTF_8)
            : zip_file_add(zip, entry.name.c_str(), zip_source_buffer(zip, entry.content.data(), entry.content.size(), 0), ZIP_FL_ENC_UTF_8);
        // The upper 16 bits hold the Unix mode: 0120000 marks a symbolic link, 0777 are its
        // rights.
        if (entry.isLink) zip_file_set_external_attributes(zip, index, 0, ZIP_OPSYS_UNIX, 0120777u << 16);
    }
    ASSERT_EQ(zip_close(zip), 0) << zip_strerror(zip);
}

// Unpacks into "out/"; gives the error, or "ok".
std::string unpack(const std::string& folder, int64_t limit, std::vector<int>* progress = nullptr) {
    Owner owner;
    std::string result;
    unzip(
        owner, folder + "a.zip", folder + "out", limit,
        [&](int total, int done) {
            if (progress) progress->push_back(done * 100 / total);
        },
        [&](bool ok, const std::string& error) { result = ok ? "ok" : error; });
    EXPECT_EQ(result, "");  // never before the next step
    // The number of steps is bounded, so an unpacking that never reports gives an empty text,
    // which is neither "ok" nor an error.
    for (int i = 0; i < 1000 && result.empty(); ++i) Steps::run();
    return result;
}

}  // namespace

TEST_F(UnzipTest, PutsTheFilesOverThoseThatAreThere) {
    std::string large;
    // Numbers that keep changing, so a piece that is lost or put in the wrong place makes a
    // difference, as it would not with one repeated letter.
    for (int i = 0; large.size() < 2'000'000; ++i) large += std::to_string(i * 7919);
    std::vector<Entry> entries = {{"Res/", ""}, {"Res/ui/图.png", "new"}, {"Script/large", large}, {"empty", ""}};
    for (int i = 0; i < 120; ++i) entries.push_back({fmt::format("many/{}", i), "x"});
    pack(folder + "a.zip", entries);
    Files::write(folder + "out/Res/ui/图.png", "old");
    Files::write(folder + "out/Res/ui/kept.png", "kept");
    // The folder used while unpacking is named after target and archive. What an earlier run left
    // in it must be cleared away and not carried over into "out".
    Files::write(folder + "out.a.zip/stale", "left by a game that was closed while it unpacked");

    std::vector<int> progress;
    // The limit lies above the roughly two million bytes that the entries have when unpacked.
    EXPECT_EQ(unpack(folder, 3'000'000, &progress), "ok");
    EXPECT_EQ(Files::read("out/Res/ui/图.png"), "new");
    EXPECT_EQ(Files::read("out/Res/ui/kept.png"), "kept");
    EXPECT_EQ(Files::read("out/Script/large"), large);
    EXPECT_EQ(Files::read("out/empty"), "");
    EXPECT_FALSE(Files::exists("out/stale"));
    EXPECT_GT(progress.size(), 3u);  // in several steps
    EXPECT_EQ(progress.back(), 100);
}

TEST_F(UnzipTest, AHostileOrBrokenArchiveChangesNothing) {
    // The zeros shrink to very little in the archive, so only a limit on the unpacked size can
    // stop them: 100,000 bytes against 50,000.
    Entry good{"good", "x"}, zeros{"zeros", std::string(100'000, '0')};
    // Each archive begins with a good entry, so something may already be unpacked when the bad one
    // is met. That too must be gone in the end.
    struct {
        const char* what;
        std::vector<Entry> entries;
        const char* error;
    } cases[] = {
        {"above the folder", {good, {"../x", "x"}}, "leads out"},
        {"hidden above", {good, {"a/../../x", "x"}}, "leads out"},
        {"absolute", {good, {"/tmp/x", "x"}}, "leads out"},
        {"too large", {good, zeros}, "more than allowed"},
        {"a link", {good, {"link", "/etc/passwd", true}}, "a link"},
        {"a file as a folder", {good, {"good/x", "x"}}, "cannot write"},
    };
    // Looks for more than "out": counting what is in the folder would also reveal a working folder
    // that was left behind.
    auto expectUntouched = [&](const char* what) {
        EXPECT_FALSE(std::filesystem::exists(folder + "out")) << what;
        auto left = std::filesystem::directory_iterator(folder);
        EXPECT_EQ(std::distance(begin(left), end(left)), 1) << what;  // the archive
    };
    for (auto& [what, entries, error] : cases) {
        pack(folder + "a.zip", entries);
        EXPECT_THAT(unpack(folder, 50'000), testing::HasSubstr(error)) << what;
        expectUntouched(what);
    }

    pack(folder + "a.zip", {good, zeros});
    std::string lying = *Files::read("a.zip");
    // The listing at the end of an archive has one such record for each entry, so the last match
    // belongs to "zeros".
    size_t entry = lying.rfind("PK\1\2");  // the listing of the last entry
    // At offset 24 the record holds the unpacked size, four bytes with the lowest first. The
    // listing now says 10 bytes where 100,000 come out, so the size must not be taken from it
    // alone.
    lying.replace(entry + 24, 4, std::string("\x0a\0\0\0", 4));  // says: 10 bytes
    Files::write(folder + "a.zip", lying);
    EXPECT_NE(unpack(folder, 50'000), "ok");
    expectUntouched("a false size");

    // A reader finds the listing from the end of the archive. With only the first 90 bytes there
    // is none to find.
    Files::write(folder + "a.zip", lying.substr(0, 90));
    EXPECT_THAT(unpack(folder, 50'000), testing::HasSubstr("no archive"));
    expectUntouched("cut off");
}

TEST_F(UnzipTest, EndsWithItsOwner) {
    pack(folder + "a.zip", {{"a", "x"}, {"b", "x"}});
    auto owner = std::make_unique<Owner>();
    // The first report of progress ends the owner from inside the callback. The unpacking must
    // bear that, never report an end and leave no target folder.
    unzip(
        *owner, folder + "a.zip", folder + "out", 100, [&](int, int) { owner.reset(); }, [](bool, const std::string&) { FAIL(); });
    for (int i = 0; i < 5; ++i) Steps::run();
    EXPECT_FALSE(owner);
    EXPECT_FALSE(std::filesystem::exists(folder + "out"));
}

namespace {

// Each test has a server of its own on this machine, which answers by path. ask() turns a path
// into a full address and steps the web until the answer is there, so a test can use it like a
// plain call.
class WebTest : public Host {
protected:
    LoopServer server{[](int connection) {
        std::string request = LoopServer::hear(connection, [](const std::string& heard) {
            // A request is whole once the blank line has come and the body after it is as long as
            // announced. The length counts only if it stands before the blank line; with none the
            // body is taken as empty. 16 is the length of "Content-Length: ".
            size_t head = heard.find("\r\n\r\n"), length = heard.find("Content-Length: ");
            return head != std::string::npos && heard.size() - head - 4 >= (length < head ? std::stoul(heard.substr(length + 16)) : 0);
        });
        // Takes what lies between the first two spaces: "GET /hello HTTP/1.1" gives "/hello".
        std::string path = request.substr(request.find(' ') + 1);
        path = path.substr(0, path.find(' '));
        // No length is sent unless `more` gives one, so the end of the connection marks the end of
        // the body. Each line in `more` must bring its own line end, as the blank line follows
        // directly.
        auto answer = [&](const std::string& status, const std::string& more, const std::string& body) {
            LoopServer::say(connection, "HTTP/1.1 " + status + "\r\nConnection: close\r\n" + more + "\r\n" + body);
        };
        // "/cut" announces 1000 bytes and sends 4, "/silent" gets no reply at all, and "/echo"
        // returns the first five letters of the request followed by its body.
        if (path == "/hello") answer("200 OK", "", "你好");
        else if (path == "/echo") answer("200 OK", "", request.substr(0, 5) + request.substr(request.find("\r\n\r\n") + 4));
        else if (path == "/cut") answer("200 OK", "Content-Length: 1000\r\n", "half");
        else if (path == "/long") answer("200 OK", "", std::string(5000, 'x'));
        else if (path == "/away") answer("302 Found", "Location: /hello\r\n", "");
        else if (path == "/steal") answer("302 Found", "Location: file:///etc/passwd\r\n", "");
        else if (path != "/silent") answer("404 Not Found", "", "no such page");
    }};
    // Declared after the server and so destroyed before it: open requests end while the server is
    // still there.
    Owner owner;

    WebAnswer ask(WebRequest request) {
        std::optional<WebAnswer> answer;
        request.url = "http://127.0.0.1:" + std::to_string(server.port) + request.url;
        Web::start(owner, std::move(request), [&](const WebAnswer& came) { answer = came; });
        EXPECT_TRUE(runUntil([&] { return answer.has_value(); }, Web::step));
        // If no answer came in time, the expectation above has failed already and an empty answer
        // lets the test go on.
        return answer.value_or(WebAnswer());
    }
};

}  // namespace

TEST_F(WebTest, AnswersComeWholeOrNotAtAll) {
    // An answer that did not come whole has status 0 and no body, not even the part that arrived.
    // A 404 is whole: it keeps its status and body but still counts as an error. A redirection is
    // followed to another page but not to a local file.
    struct {
        const char* path;
        int status;
        const char* body;
        const char* error;
    } cases[] = {
        {"/hello", 200, "你好", ""},
        {"/away", 200, "你好", ""},
        {"/none", 404, "no such page", "404"},
        {"/cut", 0, "", ""},
        {"/silent", 0, "", ""},
        {"/long", 0, "", "too long"},
        {"/steal", 0, "", ""},
    };
    for (auto& [path, status, body, error] : cases) {
        // The limit is below the 5000 bytes of "/long" and above all the other bodies.
        WebAnswer answer = ask({.url = path, .limit = 4096});
        EXPECT_EQ(answer.status, status) << path;
        EXPECT_EQ(answer.body, body) << path;
        EXPECT_THAT(answer.error, testing::HasSubstr(error)) << path;
        EXPECT_EQ(answer.error.empty(), answer.ok()) << path;
    }
}

TEST_F(WebTest, FieldsArePostedByName) {
    std::string body;
    Web::post(owner, "http://127.0.0.1:" + std::to_string(server.port) + "/echo", {{"name", "悟空&co=1"}, {"amt", "6"}},
        [&](const WebAnswer& answer) { body = answer.body; });
    EXPECT_TRUE(runUntil([&] { return !body.empty(); }, Web::step));
    // Fields go out in the order given, with their values encoded byte by byte. The & and = inside
    // the name become %26 and %3D, or "co" would arrive as a field of its own.
    EXPECT_EQ(body, "POST name=%E6%82%9F%E7%A9%BA%26co%3D1&amt=6");
}

TEST_F(WebTest, ADownloadReplacesItsTargetOnlyWhenItIsComplete) {
    std::string file = folder + "downloaded/a.zip";
    Files::write(file, "old");
    // Three ways to fail: an error page, a body that breaks off, and one above the limit. None may
    // touch the old file or leave the partial one behind.
    for (const char* path : {"/none", "/cut", "/long"}) {
        EXPECT_FALSE(ask({.url = path, .file = file, .limit = 4096}).ok()) << path;
        EXPECT_EQ(Files::read(file), "old") << path;
        EXPECT_FALSE(Files::exists(file + ".tmp")) << path;
    }
    int64_t got = 0;
    // Without the limit of 4096 the same page is let through. The progress gives the sum so far,
    // so its last value is the whole size.
    EXPECT_TRUE(ask({.url = "/long", .file = file, .progress = [&](int64_t sofar, int64_t) { got = sofar; }}).ok());
    EXPECT_EQ(got, 5000);
    EXPECT_EQ(Files::read(file)->size(), 5000u);
}

TEST_F(WebTest, NobodyIsAnsweredAfterItsEnd) {
    auto brief = std::make_unique<Owner>();
    std::string url = "http://127.0.0.1:" + std::to_string(server.port) + "/hello";
    Web::get(*brief, url, [](const WebAnswer&) { FAIL(); });
    // Sets the request going before its owner ends, so that it is one under way and not merely one
    // waiting.
    Web::step();
    brief.reset();
    // Keeps the web stepping until a later request is answered, which gives the ended one the
    // chance to report by mistake.
    EXPECT_EQ(ask({.url = "/hello"}).body, "你好");

    // Two answers that come in the same step, the first of which ends the owner of the second.
    auto first = std::make_unique<Owner>();
    int answers = 0;
    // Nothing is expected to listen on port 1, so both requests fail soon. The owner is still
    // needed for the second request, so no answer may come from within get() itself.
    for (int i = 0; i < 2; ++i) Web::get(*first, "http://127.0.0.1:1/", [&](const WebAnswer&) { ++answers, first.reset(); });
    EXPECT_TRUE(runUntil([&] { return answers > 0; }, Web::step));
    // Again a later request gives the second answer time to turn up before the count is checked.
    EXPECT_EQ(ask({.url = "/hello"}).body, "你好");
    EXPECT_EQ(answers, 1);
}

TEST(LinkTest, ConnectsTalksAndReportsEachEndOnce) {
    // 200,003 is the sum of the two texts sent below, 3 and 200,000 bytes. The server replies only
    // when all have come, and its end then closes the connection.
    LoopServer server([](int connection) {
        std::string heard = LoopServer::hear(connection, [](const std::string& so_far) { return so_far.size() >= 200'003; });
        LoopServer::say(connection, fmt::format("{} bytes, {}", heard.size(), heard.substr(0, 3)));
    });
    std::string seen, received;
    auto link = Link::create();
    Link::Events events{
        [&](bool ok) { seen += ok ? "open " : "failed "; }, [&](std::string_view bytes) { received += bytes; }, [&] { seen += "closed "; }};
    auto step = [&] { link->step(); };

    // Nobody listens on the first host, so the second one serves.
    link->open("127.0.0.2", server.port, "127.0.0.1", events);
    // open() itself reports nothing. The reports come from the steps, so the caller is never
    // called back while it is still opening.
    EXPECT_EQ(seen, "");
    link->send("abc");  // waits for the connection
    // Large enough that it may not go out in one piece. The reply shows that nothing was lost and
    // that "abc" still came first.
    link->send(std::string(200'000, 'x'));
    // The exact text also proves that the failure of the first host is not reported when the
    // second one answers.
    EXPECT_TRUE(runUntil([&] { return seen == "open closed "; }, step)) << seen;
    EXPECT_EQ(received, "200003 bytes, abc");

    seen.clear();
    // Both hosts fail, and yet there is a single report.
    link->open("127.0.0.2", server.port, "127.0.0.2", events);  // nobody there
    EXPECT_TRUE(runUntil([&] { return seen == "failed "; }, step)) << seen;

    seen.clear();
    link->open("127.0.0.1", server.port, "", events);
    EXPECT_TRUE(runUntil([&] { return seen == "open "; }, step)) << seen;
    link->close();  // our own end is no news
    // Some more steps, in which a late "closed" would show itself.
    for (int i = 0; i < 20; ++i) step();
    EXPECT_EQ(seen, "open ");

    // A link may end inside its own report.
    link->open("127.0.0.1", server.port, "", {[&](bool) { link.reset(); }, {}, {}});
    // The first link vanishes during the report, so it cannot be the one whose step is running.
    // Stepping another link serves it too.
    auto other = Link::create();
    EXPECT_TRUE(runUntil([&] { return !link; }, [&] { other->step(); }));
}

TEST_F(SoundTest, PlaysWhatIsThereAndIsSilentOtherwise) {
    // The length is given because of the zero bytes in the header, at the first of which the text
    // would otherwise end.
    std::string wave(
        "RIFF\0\0\0\0WAVEfmt \x10\0\0\0\1\0\1\0\x44\xac\0\0\x88\x58\1\0\2\0\x10\0"
        "data\0\0\1\0",
        44);
    // The size at offset 4, lowest byte first, becomes 36 + 65536: the rest of the header after
    // its first 8 bytes, and the samples.
    wave[4] = 36, wave[6] = 1;
    // The sound must last longer than the checks below take, as they count voices that are still
    // playing.
    wave.append(65536, '\0');  // three quarters of a second
    Files::write(folder + "sound/ui_click.wav", wave);
    Files::write(folder + "music/scene_7.wav", wave);
    Files::write(folder + "sound/broken.ogg", "no sound at all");
    SoundController& sounds = SoundController::getInstance();

    // The driver is looked up when the device is opened, so Sound::close() has to follow for the
    // change to take effect at the next sound.
    setenv("SDL_AUDIODRIVER", "none such", 1);
    Sound::close();
    sounds.playClickSound();
    sounds.playMusic("scene_7");
    EXPECT_EQ(logged.size(), 1u);  // there is no device, said once

    // SDL's dummy driver plays without a real device, so voices can be counted on any machine.
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    Sound::close();
    logged.clear();
    sounds.playClickSound();
    sounds.playClickSound();
    sounds.playNpcSound(10001);
    sounds.playNpcSound(10001);
    sounds.playEffect("broken");
    sounds.playEffect("../music/scene_7");
    // Only the two clicks sound, one over the other. The other four requests fail: a missing file
    // asked for twice, one that is no sound, and a path that leads out of the folder. They add
    // three lines to the log, so a failure is not told every time.
    EXPECT_EQ(Mix_Playing(-1), 2);
    EXPECT_EQ(logged.size(), 3u);
    sounds.playOnceSound("ui_click");
    sounds.playOnceSound("ui_click");
    EXPECT_EQ(Mix_Playing(-1), 3);  // the second voice ended the first
    sounds.setBackgroundSound("scene_7");
    sounds.playBackgroundSound();
    EXPECT_TRUE(Mix_PlayingMusic());

    sounds.setSoundVolume(1, 0.5f);
    // 1 was the music and 2 are the effects. Switching effects off keeps new ones from starting,
    // so the count stays at 3, and leaves their volume as it was. The music at 0.5 gives 64 of
    // SDL's 128.
    sounds.settingSound(2, false);
    sounds.playClickSound();
    EXPECT_EQ(Mix_Playing(-1), 3);
    EXPECT_EQ(Mix_VolumeMusic(-1), 64);
    EXPECT_EQ(sounds.effectVolume(), 1);
    sounds.stopAllSound();
    EXPECT_EQ(Mix_Playing(-1) + Mix_PlayingMusic(), 0);
    // The controller is shared and outlives this test, so its settings are put back.
    sounds.settingSound(2, true);
    sounds.setSoundVolume(1, 1);
    Sound::close();
}

TEST(SystemUtils, AnswersForTheDevice) {
    struct Phone : Device {
        int network() override { return Mobile; }
        DeviceInfo info() override { return {.model = "iPhone X"}; }
    };
    // The device in use for the tests counts as 1, the phone's Mobile below as 0.
    EXPECT_EQ(SystemUtils::getCurrentNetStatus(), 1);
    EXPECT_GT(SystemUtils::getUsedMemory(), 1);
    EXPECT_FALSE(SystemUtils::getDeviceInfo().system.empty());
    Device::use(std::make_unique<Phone>());
    EXPECT_EQ(SystemUtils::getCurrentNetStatus(), 0);
    EXPECT_EQ(SystemUtils::getDeviceModelName(), "iPhone X");
    // Takes the phone away again, so that later tests do not run on it.
    Device::use(nullptr);

    // The table is replaced as a whole. An id that is not in it gives an empty text, and the empty
    // table at the end leaves nothing for other tests.
    SystemUtils::setMsrvHosts({{"s_1", "one.example"}});
    EXPECT_EQ(SystemUtils::getHostByMsrvId("s_1"), "one.example");
    EXPECT_EQ(SystemUtils::getHostByMsrvId("s_2"), "");
    SystemUtils::setMsrvHosts({});
}
