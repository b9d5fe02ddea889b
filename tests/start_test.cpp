// From the program's start to the entry into the game.
#include <filesystem>
#include <thread>

#include <gmock/gmock.h>

#include "core/Controller.h"
#include "core/message/Message.h"
#include "core/patch/Backdoor.h"
#include "core/patch/PatchUpdate.h"
#include "core/patch/Updator.h"
#include "core/system/App.h"
#include "core/system/GlobalManager.h"
#include "core/system/SDKInterface.h"
#include "core/system/autoconfig.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/start/LoginController.h"
#include "engine/base/Clock.h"
#include "engine/draw/Picture.h"
#include "engine/host/Device.h"
#include "engine/host/Files.h"
#include "engine/host/Steps.h"
#include "engine/host/UserDefault.h"
#include "engine/host/Web.h"
#include "practice/server/LocalWeb.h"
#include "practice/server/PatchSet.h"
#include "practice/server/Sockets.h"
#include "role.pb.h"
#include "scenes/MainScene.h"
#include "tests/Game.h"

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

struct Start : testing::Test, Game {};

// --- Configuration

TEST_F(Start, SettingsComeFromTheBuildThenTheBrandingThenTheDevice) {
    // Later sources win: the branding file over the build, the device's own "OPEN" or "CLOSED"
    // over both. In the third row both files say false and the device says "OPEN", so the result
    // is true, while the name still comes from the branding.
    struct {
        const char *build, *branding, *device;
        bool sdk;
        const char* title;
    } const cases[] = {
        {R"({"PLATSDK": false, "GAME_NAME": "A"})", nullptr, "", false, "A"},
        {R"({"PLATSDK": true, "GAME_NAME": "A"})", R"({"PLATSDK": false})", "", false, "A"},
        {R"({"PLATSDK": false})", R"({"PLATSDK": false, "GAME_NAME": "B"})", "OPEN", true, "B"},
        {R"({"PLATSDK": true})", R"({"PLATSDK": false, "GAME_NAME": "C"})", "CLOSED", false, "C"},
        {R"({"PLATSDK": true, "GAME_NAME": "D"})", R"({"PLATSDK": fal)", "", true, "D"},  // half a file changes nothing
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.build);
        write("autoconfig.json", c.build);
        // The cases share one folder, so a row without branding writes an empty object; otherwise
        // the file of the row before would still apply. The device's setting is overwritten with
        // "" for the same reason.
        write("backdoor/game_config.json", c.branding ? c.branding : "{}");
        UserDefault::set("PLATSDK", c.device);
        Controller::reloadUpdatedRequires();
        EXPECT_EQ(autoconfig::PLATSDK, c.sdk);
        EXPECT_EQ(autoconfig::GAME_NAME, c.title);
    }
    // One row in the table has a branding file that breaks off, and one line in the log is
    // expected for it.
    EXPECT_EQ(logged("the branding file can't be read"), 1);
    EXPECT_FALSE(Backdoor::getHideNotice());
    write("backdoor/game_config.json", R"({"HIDE_LEFT_TOP": true, "VERSION_CONTENT": "1.0", "MAIN_ICON_COLOR": [255, 300, 0]})");
    Backdoor::loadConfig();
    EXPECT_TRUE(Backdoor::getHideNotice());
    EXPECT_EQ(Backdoor::getVersionContent(), "1.0");
    // 300 is beyond the range of a colour channel and is cut to 255.
    EXPECT_EQ(Backdoor::getMainIconColor(), (Color{255, 255, 0}));
}

// --- Patches

// A patch service on the loopback address, and a client of version 1250 that asks it.
struct Patches : Start {
    PatchSet set{folder + "/patches"};
    std::vector<std::string> lines;
    std::string end;  // "current", "patched", or what the player is asked

    Patches() { Web::use({}); }  // the real one
    void check(int server = 0) {
        // The server loops in its own thread, while the updater's steps run in this one.
        Sockets sockets(practice, 0, 0);
        std::thread thread([&] { sockets.run(); });
        EXPECT_TRUE(ServerInfo::read(practice.answer("GET", "/servers", "").body));
        PatchUpdate update({
            .status = [this](const std::string& line) { lines.push_back(line); },
            .current = [this] { end = "current"; },
            .fails = [this](const std::string& text) { end = text; },
            .patched = [this] { end = "patched"; },
        });
        // The paths depend on the server's channel, so they are set before the updater asks
        // anything.
        PatchUpdate::setPaths(ServerInfo::all_srvs[server]);
        update.check(ServerInfo::all_srvs[server]);
        // A run is over when a callback has spoken or when the latest status line tells of a
        // failure, since some failures are only shown as a line. back() needs a line to be there,
        // so this relies on check() having reported one.
        const auto over = [&] { return !end.empty() || lines.back().find("失败") != std::string::npos; };
        // Real sockets need real time: up to 2000 rounds of at least 2 ms, about four seconds,
        // before the run is taken for stuck. Web::step() and Steps::run() move the client on in
        // between.
        for (int i = 0; i < 2000 && !over(); ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
            Web::step();
            Steps::run();
        }
        // EXPECT and not ASSERT: leaving here would destroy a thread that has not been joined, and
        // that ends the whole program.
        EXPECT_TRUE(over());
        sockets.stop();
        thread.join();
    }
    // "none" stands for a file that cannot be found, so that presence and content are checked by
    // one comparison.
    std::string patched(const std::string& file) { return Files::read(file).value_or("none"); }
};

TEST_F(Patches, AnOutdatedClientGetsWhatIsMissingAndIsCurrentAfterwards) {
    // Only 1251 and 1252 lie between the client's 1250 and the newest version. 1249 is older and
    // 1260 is not announced yet, so neither may be fetched. All write mark.txt, and its final
    // "1252" shows that the patches are laid on in rising order.
    for (int version : {1249, 1251, 1252, 1260})
        set.add(version,
            {{"Res/mark.txt", std::to_string(version)}, {fmt::format("Res/{}.txt", version), "x"},
                {"Script/autoconfig.json", fmt::format(R"({{"RESVERSION": {}}})", version)}});
    set.newest(1252);
    // The first download of 1251 does not match the list, so it is fetched once more; that is why
    // its line appears twice below.
    practice.answerWebOnce("patch_1251.zip", {.status = 200, .body = "something else"});
    check();
    EXPECT_EQ(end, "patched");
    EXPECT_EQ(patched("mark.txt"), "1252");
    EXPECT_EQ(patched("1251.txt") + patched("1249.txt") + patched("1260.txt"), "xnonenone");
    EXPECT_THAT(lines, Contains("下载编号1251补丁包").Times(2));
    EXPECT_THAT(lines, Contains(HasSubstr("正在下载补丁 100.00%【")));
    EXPECT_FALSE(std::filesystem::exists(Files::writablePath() + "downloaded/patch_1252.zip"));

    end.clear(), lines.clear();
    // The version now comes from the autoconfig.json inside the last patch, so the same server has
    // nothing more to offer.
    check();
    EXPECT_EQ(end, "current");
    EXPECT_EQ(autoconfig::RESVERSION, 1252);

    // Another channel has its own patches, and none of these.
    set.newest(1250, true);
    end.clear();
    check(3);
    EXPECT_EQ(end, "current");
    EXPECT_EQ(patched("mark.txt"), "none");
    EXPECT_EQ(autoconfig::RESVERSION, 1250);
}

// Each row spoils one answer on the way to patch 1251 and names what the player is then told. The
// number of spoiled answers matters: a page in place of the version is asked for again twice, so
// two are overcome and three are not, while one 404 for the version or the list is final.
TEST_F(Patches, WhatCannotBeHadOrTrustedIsSaidAndChangesNothing) {
    const std::string noVersion = "获取版本信息异常！\n请确定网络连接正常。", noList = "获取更新信息失败，请稍后重试！";
    const WebAnswer page{.status = 200, .body = "<html>sign in</html>"}, gone{.status = 404};
    struct {
        const char* what;
        std::function<void()> serve;
        std::string end;
    } const cases[] = {
        {"a line end after the version", [&] { practice.answerWebOnce("version.info", {.status = 200, .body = "1250\r\n"}); }, "current"},
        {"two long answers",
            [&] {
                for (int i = 0; i < 2; ++i) practice.answerWebOnce("version.info", page);
                // Sets the newest version to the client's own, so that the third, proper answer
                // ends in "current" and not in a download.
                set.newest(1250);
            },
            "current"},
        {"three long answers",
            [&] {
                for (int i = 0; i < 3; ++i) practice.answerWebOnce("version.info", page);
            },
            noVersion},
        {"no version", [&] { practice.answerWebOnce("version.info", gone); }, noVersion},
        {"no number", [&] { practice.answerWebOnce("version.info", {.status = 200, .body = "12x"}); }, noVersion},
        {"no list", [&] { practice.answerWebOnce("patchs.list", gone); }, noList},
        {"a page for a list", [&] { practice.answerWebOnce("patchs.list", page); }, noList},
        {"an empty list", [&] { practice.answerWebOnce("patchs.list", {.status = 200, .body = "{files = {}}"}); }, noList},
        {"no archive",
            [&] {
                for (int i = 0; i < 3; ++i) practice.answerWebOnce("patch_1251", gone);
            },
            "下载补丁包[1251]失败，请联系游戏管理员！"},
        {"longer than listed", [&] { set.damage(1251); }, "下载补丁包[1251]失败，请联系游戏管理员！"},
        {"not what was listed",
            [&] {
                for (int i = 0; i < 3; ++i) practice.answerWebOnce("patch_1251", {.status = 200, .body = "x"});
            },
            "检验补丁包[1251]失败，请联系游戏管理员！"},
        {"an archive that leaves its folder",
            [&] {
                set.add(1251, {{"Res/mark.txt", "new"}, {"../../../evil.txt", "x"}});
            },
            "检验补丁包[1251]失败，请联系游戏管理员！"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        // Written anew for each row, which also undoes the damage and the changed archive of rows
        // before it.
        set.add(1251, {{"Res/mark.txt", "new"}}).newest(1251);
        end.clear(), lines.clear();
        c.serve();
        check();
        // Some failures are put to the player, others are only the last status line; whichever
        // there is gets compared.
        EXPECT_EQ(end.empty() ? lines.back() : end, c.end);
        EXPECT_EQ(patched("mark.txt"), "none");
    }
    EXPECT_FALSE(std::filesystem::exists(folder + "/evil.txt"));
}

TEST_F(Patches, ASplitBuildFetchesItsRestOnceAndThenGoesOnAtOnce) {
    // Replaces the socket connection of this fixture with answers given within the program, so no
    // server thread and no waiting are needed.
    Web::use(std::make_unique<LocalWeb>(practice));
    EXPECT_TRUE(ServerInfo::read(practice.answer("GET", "/servers", "").body));
    set.add(1, {{"map/east_sea.txt", "waves"}});
    // An archive made as a patch serves as the split pack too, so its size and checksum can be
    // worked out from its bytes.
    const std::string pack = Files::read(folder + "/patches/win32/pack/patch_1.zip").value();
    EXPECT_TRUE(Files::write(folder + "/patches/win32/split/east.zip", pack));
    GM::resetSplitDownloadedState();
    Node host;
    int wentOn = 0;
    // Gives back how often the game went on, times ten, plus how often it had already done so when
    // the call returned. 11 is once and at once, 10 is once but after the download, 20 would be
    // twice. std::exchange sets the count back for the next call.
    const auto download = [&] {
        GM::downloadSplitPack(&host, [&] { ++wentOn; });
        const int atOnce = wentOn;
        for (int i = 0; i < 20; ++i) Web::step(), Steps::run();
        return std::exchange(wentOn, 0) * 10 + atOnce;
    };
    EXPECT_EQ(download(), 11);  // no split build
    write("split.json", fmt::format(R"({{"packs": [{{"name": "east.zip", "size": {}, "md5": "{}"}}]}})", pack.size(), md5Text(pack)));
    EXPECT_EQ(download(), 10);
    EXPECT_EQ(patched("map/east_sea.txt"), "waves");
    EXPECT_EQ(download(), 11);
    EXPECT_TRUE(Updator::isDownloaded());
    write("split.json", R"({"packs": [{"name": "east.zip"}, {"name": "west.zip"}]})");
    // What was fetched is held against the present list, so a list with one more pack makes the
    // download incomplete again.
    EXPECT_FALSE(Updator::isDownloaded()) << "a newer build has more";
    GM::resetSplitDownloadedState();
    write("split.json", R"({"packs": []})");
    EXPECT_EQ(download(), 11);  // nothing in the list
    // The state outlasts this test, so it is cleared for those that follow.
    GM::resetSplitDownloadedState();
}

TEST(StartTexts, VersionsAndSizesReadAsThePlayerKnowsThem) {
    // The number is split at 10'000: 10'250 becomes 1 and 250, 1250 becomes 0 and 1250. Negative
    // numbers read like zero. With 1 as the second argument the number is padded to six digits
    // instead.
    const std::map<int, std::string> versions{
        {-1, "0.0"}, {0, "0.0"}, {1250, "0.1250"}, {10'005, "1.5"}, {10'250, "1.250"}, {10'000'000, ""}};
    for (const auto& [number, text] : versions) EXPECT_EQ(GM::formatVersion(number), text);
    EXPECT_EQ(GM::formatVersion(1250, 1), "001250");
    const std::map<int64_t, std::string> sizes{{512, "512.00KB"}, {2048, "2.00MB"}, {20'000, "13.67MB"}};
    for (const auto& [kilobytes, text] : sizes) EXPECT_EQ(PatchUpdate::sizeText(kilobytes << 10), text);
}

// --- Signing in, and the connection

// A plain scene takes the main scene's place.
struct Client : Start {
    // Counts what the connection code tells the running game. It registers itself when the fixture
    // is built, and takeOver() does so again once the game has been entered.
    struct Running : OnlineGame {
        int lost = 0, requested = 0;
        Running() { provide(); }
        void takeOver() { provide(); }  // from the main scene
        void connectionLost() override { ++lost; }
        void reconnectRequest() override { ++requested; }
    } game;

    Client() {
        App::define("MainScene", [] { return std::make_unique<Node>(); });
    }
    ~Client() override {
        App::define("MainScene", [] { return std::make_unique<MainScene>(); });
    }

    void press(const char* name) {  // and wait for what the server says
        tap(name);
        run(0.4);
    }
    // ASSERT_EQ leaves only this helper, not the test that called it, and can be used here because
    // the helper returns nothing.
    void enterAs(const char* name) {
        createRole(name);
        ASSERT_EQ(scene(), "MainScene");
    }
    LoginController& login() { return LoginController::getInstance(); }
};

TEST_F(Client, LogsInWithWhatTheServerChecks) {
    ServerInfo::Server server{.srv_id = "1", .ip = "127.0.0.1", .port = {7, 8, 9}, .server_key = "practice-huaguoshan"};
    ServerInfo::all_srvs = {server};
    autoconfig::RESVERSION = 1250;
    login().login("wukong", server);
    run(0.1);
    const auto requests = practice.requests<msg::c10100>();
    ASSERT_EQ(requests.size(), 1u);
    std::map<int, std::string> args;
    std::vector<int> keys;
    // The map keeps one value for each key, so the keys are collected separately as well: the list
    // shows their order and would show a double one. 10 and 11 are not sent.
    for (const auto& arg : requests[0].login_args()) keys.push_back(arg.key()), args[arg.key()] = arg.val();
    EXPECT_THAT(keys, ElementsAre(1, 2, 3, 4, 5, 6, 7, 8, 9, 12, 13, 14, 15, 16, 17, 18, 19, 20, 21, 22, 23, 24));
    EXPECT_EQ(args[2], "1530000000");
    // The signature is taken over the account, the time from argument 2, a "0" and the server's
    // key, joined without separators.
    EXPECT_EQ(args[3], md5Text("wukong15300000000practice-huaguoshan"));
    // The two blanks in a row come from argument 9, which is sent but empty. 1250 is the resource
    // version set above.
    EXPECT_EQ(args[6] + " " + args[7] + " " + args[9] + " " + args[20] + " " + args[22], "1 1250  3 1.0000");
    // One port of several, and then the same for good.
    EXPECT_EQ(login().getLoginServer().port.size(), 1u);
    EXPECT_EQ(ServerInfo::all_srvs[0].port, login().getLoginServer().port);
    EXPECT_EQ(UserDefault::get("SrvIP") + UserDefault::get("Account"), "127.0.0.1wukong");
}

TEST_F(Client, WhatKeepsThePlayerOutIsSaidAndCanBeTriedAgain) {
    struct {
        const char* what;
        WebAnswer answer;
        std::string says;
    } const lists[] = {
        {"no gateway", {.error = "unreachable"}, "获取服务器信息异常"},
        {"half an answer", {.status = 200, .body = R"({"all_srvs": [{"srv_id": "1")"}, "获取服务器信息异常"},
        {"another page", {.status = 200, .body = "<html></html>"}, "获取服务器信息异常"},
        {"no server", {.status = 200, .body = R"({"all_srvs": []})"}, "暂时没有开放的服务器，请稍后再试！"},
    };
    // The answers are queued before the scene opens. Each attempt takes one, and pressing the
    // button starts the next attempt, so the second loop meets the rows in the same order.
    for (const auto& c : lists) practice.answerWebOnce("/servers", c.answer);
    App::EnterScene("StartScene");
    for (const auto& c : lists) {
        SCOPED_TRACE(c.what);
        run(0.5);
        EXPECT_EQ(asked(), c.says);
        EXPECT_FALSE(isShown("Button_Enter"));
        press("ButtonOnlyYes");
    }
    // Only the broken JSON and the foreign page count as unreadable; the failed connection and the
    // empty list are not logged this way.
    EXPECT_EQ(logged("the server information can't be read"), 2);
    start();

    practice.refuse = true;
    press("Button_Enter");
    EXPECT_EQ(asked(), "登录服务器失败,请确认后重连!");
    practice.refuse = false;
    practice.answerOnce("c10100", "s10100 { msg: '通关文牒有误' }");
    press("ButtonOnlyYes");
    EXPECT_EQ(asked(), "通关文牒有误");
    press("ButtonOnlyYes");

    ServerInfo::all_srvs[0].status = "3";
    // 1530000000 leaves 28800 when divided by 86400, so this is 1529971200 + 300, five past
    // midnight in UTC and 08:05 eight hours further east.
    ServerInfo::all_srvs[0].maintain_ts = 1'530'000'000 - 1'530'000'000 % 86400 + 5 * 60;  // 08:05 here
    press("Button_Enter");
    EXPECT_EQ(asked(), "服务器正在维护中，预计将于08:05开启，请稍后重启游戏进入！");
    // With the server under maintenance the window offers no button to go on with.
    EXPECT_FALSE(isShown("ButtonOnlyYes") || isShown("ButtonClose"));
}

// Status "5" is open here, "3" and "4" are not. The server of the last visit is offered if it is
// still in the list, otherwise the first open one, and with none open the first of all.
TEST_F(Client, TheServerPlayedOnLastIsOfferedElseTheFirstThatIsOpen) {
    const auto list = [](std::initializer_list<const char*> states) {
        ServerInfo::all_srvs.clear();
        for (const char* status : states) {
            const std::string id = std::to_string(ServerInfo::all_srvs.size() + 1);
            ServerInfo::all_srvs.push_back({.srv_id = id, .srv_name = id, .status = status, .port = {1}});
        }
    };
    struct {
        std::initializer_list<const char*> states;
        const char* last;
        const char* offered;
        bool keepsRole;
    } const cases[] = {{{"3", "5", "5"}, "", "2", false}, {{"3", "5", "5"}, "3", "3", true}, {{"3", "5", "5"}, "9", "2", false},
        {{"3", "4"}, "", "1", false}};
    for (const auto& c : cases) {
        list(c.states);
        UserDefault::set("ChooseServerID", c.last);
        UserDefault::set("RoleID", "7");
        // Creating the window makes the choice and stores it. The remembered role belongs to a
        // server, so it survives only when that same server is offered again: last "3" keeps it,
        // the unknown "9" loses it.
        auto window = UIer::create("login.StartGame", Args(false));
        ASSERT_TRUE(window);
        EXPECT_EQ(window->getControl<Label>("Text_Server").text(), c.offered);
        EXPECT_EQ(UserDefault::get("ChooseServerID"), c.offered);
        EXPECT_EQ(UserDefault::get("RoleID") == "7", c.keepsRole);
    }
    // The list still holds the two servers of the last row, so the argument 3 points at none of
    // them.
    EXPECT_TRUE(UIer::create("login.ChooseServer", Args(3))->getControl("GridServers").children().empty())
        << "a server that is no longer there";
}

TEST_F(Client, RepairingAsksThenDropsWhatWasFetchedAndStartsAnew) {
    start();
    const std::string patch = Files::writablePath() + "patchs/normal/Res/x.txt", own = Files::writablePath() + "Res/x.txt";
    EXPECT_TRUE(Files::write(patch, "x") && Files::write(own, "x"));
    press("ButtonFixed");
    EXPECT_EQ(asked(), "是否修复？确认后游戏将会重启，再次进入后会执行修复流程。");
    press("ButtonNo");
    EXPECT_TRUE(Files::exists(patch));
    press("ButtonFixed");
    // A weak pointer, so that its turning null shows that the old scene was destroyed and the
    // start scene built anew.
    Weak<Node> scene = Stage::scene();
    press("ButtonYes");
    EXPECT_FALSE(Files::exists(patch));
    EXPECT_TRUE(Files::exists(own));  // only phones keep resources there
    EXPECT_FALSE(scene);
    EXPECT_TRUE(isShown("Button_Enter"));
}

TEST_F(Client, APatchIsSeenAfterTheRestart) {
    start();
    const char* icon = "UIImages/main_icon_gonggao.png";
    EXPECT_TRUE(Pictures::get(icon)->standIn);
    const std::string_view former = "点击选服";
    std::string layout = Files::read("ui/DengLuXiTong/DengLu.json").value();
    layout.replace(layout.find(former), former.size(), "换个山头");
    PatchSet(folder + "/patches")
        .add(1251,
            {{"Script/autoconfig.json", R"({"RESVERSION": 1251})"},
                {std::string("Res/") + icon, Files::read(Practice::file("avatar.png")).value()},
                {"Res/ui/DengLuXiTong/DengLu.json", layout}, {"Res/backdoor/game_config.json", R"({"VERSION_CONTENT": "新版"})"},
                {"Res/config/createRole.json", R"({"names": {"family": ["新"]}})"}})
        .newest(1251);
    // The first press finds the patch and restarts the game, the second one signs in. The name
    // offered then comes from the patched list, which has a single family name.
    press("Button_Enter");
    run(1);
    EXPECT_EQ(text("Text_VersionContent"), "新版");
    EXPECT_FALSE(Pictures::get(icon)->standIn);
    EXPECT_EQ(text("Text_Choose"), "换个山头");
    press("Button_Enter");
    EXPECT_EQ(shown<TextField>("InputName").text(), "新");
}

TEST_F(Client, ACareerComesWithItsSexAndASexWithItsCareer) {
    start();
    press("Button_Enter");
    const std::pair<const char*, int> choices[] = {{"ButtonSex2", 2}, {"ButtonSex1", 1}, {"ButtonCareer2", 2}, {"ButtonCareer1", 1}};
    for (const auto& [button, career] : choices) {
        // Each choice is sent to the server and refused there, which leaves the window open for
        // the next one. Career 1 goes with sex 1 and career 2 with sex 0, whichever of the two was
        // pressed.
        press(button);
        practice.answerOnce("c10101", "s10101 { msg: '请稍后' }");
        press("ButtonCreate");
        const auto asked = requests<msg::c10101>();
        ASSERT_EQ(asked.size(), 1u);
        EXPECT_EQ(asked[0].career(), career) << button;
        EXPECT_EQ(asked[0].sex(), career == 1 ? 1 : 0) << button;
    }
}

TEST_F(Client, AConnectionLostBeforeTheGameLeadsBackToTheStartWindow) {
    start();
    press("Button_Enter");
    practice.refuse = true;
    practice.cut();
    run(0.5);
    EXPECT_EQ(asked(), "登录服务器失败,请确认后重连!");
    EXPECT_TRUE(isShown("Button_Enter"));
    EXPECT_FALSE(isShown("ButtonCreate"));
    practice.refuse = false;
    // The way back in starts with the look for patches, so this is where the second failure is
    // placed.
    practice.answerWebOnce("version.info", {.status = 404});
    press("ButtonOnlyYes");
    EXPECT_EQ(asked(), "获取版本信息异常！\n请确定网络连接正常。");
    EXPECT_FALSE(isShown("ButtonClose"));  // there would be nothing left on the screen
    press("ButtonOnlyYes");
    EXPECT_TRUE(isShown("ButtonCreate"));

    // Nor does the role that was about to enter go on by itself after the next login.
    practice.answerOnce("c10102", "");
    press("ButtonCreate");
    practice.refuse = true;
    practice.cut();
    run(0.5);
    practice.refuse = false;
    press("ButtonOnlyYes");
    requests<msg::c10102>();
    practice.cut();
    run(0.5);
    EXPECT_TRUE(requests<msg::c10102>().empty());
    EXPECT_TRUE(isShown("ButtonEnter"));
}

TEST_F(Client, ANewRoleEntersTheGameAtTheServersTime) {
    start();
    // Puts the device's clock 100 seconds back; after the login the difference to the server's
    // time must make up for it, give or take a second.
    Clock::advance(-100);
    press("Button_Enter");
    practice.answerOnce("c10101", "s10101 { msg: '此名号已有仙友使用，请另取一个！' }");
    press("ButtonCreate");
    EXPECT_EQ(Message::last(), "此名号已有仙友使用，请另取一个！");
    press("ButtonCreate");
    EXPECT_EQ(App::CURRENT_SCENE_NAME(), "MainScene");
    EXPECT_NEAR(static_cast<double>(GM::TimeDifference), 100, 1);
    EXPECT_EQ(std::to_string(RoleController::getInstance().rid), UserDefault::get("RoleID"));
    EXPECT_FALSE(login().isOffline());
}

TEST_F(Client, ANewDayIsToldOnceAndOnlyWhileTheServerHears) {
    start();
    enterAs("悟空");
    int days = 0;
    EventManager::on(*this, EVENT_IN_THE_SMALL_HOURS_24, [&] { ++days; });
    // Sixteen hours UTC on the day of the tests' start time 1530000000, 28800 seconds after it,
    // which is midnight eight hours further east.
    constexpr int64_t kMidnight = 1530028800, kDay = 24 * 3600;  // in the tests' zone
    // Jumps to the given time and then lets 1.1 seconds pass, so that a check made once a second
    // takes place at least once. goTo(kMidnight - 3) therefore ends 1.9 seconds before the new
    // day.
    const auto goTo = [&](int64_t time) {
        Clock::advance(static_cast<double>(time) - Clock::now());
        run(1.1);
    };
    goTo(kMidnight - 3);
    EXPECT_EQ(days, 0);
    goTo(kMidnight + 3);
    EXPECT_EQ(days, 1);
    // At about four seconds past midnight this leads back into the old day, and within the next 20
    // seconds midnight passes a second time. So small a step must not bring a second message.
    GM::TimeDifference -= 10;  // the server's time is put right
    run(20);
    EXPECT_EQ(days, 1);
    GM::TimeDifference += 10;

    practice.cut();
    run(0.5);
    goTo(kMidnight + kDay + 5);
    EXPECT_EQ(days, 1);
    // While the connection was gone the new day was held back, not dropped: it is told as soon as
    // the server's scene counts as received.
    login().isReceive10300Data = true;
    run(2.2);
    EXPECT_EQ(days, 2);

    // The device's clock was set ahead for a while.
    goTo(kMidnight + 4 * kDay + 5);
    EXPECT_EQ(days, 3);
    goTo(kMidnight + 2 * kDay - 9);
    EXPECT_EQ(days, 3);
    goTo(kMidnight + 2 * kDay + 5);
    EXPECT_EQ(days, 4);
}

TEST_F(Client, ALostConnectionIsMadeAgainAndTheRoleGoesOn) {
    start();
    enterAs("悟空");
    // The counters below are fed only if this object is the registered game. The two reads after
    // it empty the record, so that what is counted later belongs to the reconnection.
    game.takeOver();
    const int64_t rid = RoleController::getInstance().rid;
    practice.requests<msg::c10102>();
    practice.requests<msg::c10200>();

    practice.cut();
    run(0.5);
    // The order is: the game hears of the loss, the waiting window comes, the same role is entered
    // again and the scene is asked for. Only afterwards is the game told to repeat its own
    // requests, and the window stays until the scene's data counts as received.
    EXPECT_EQ(game.lost, 1);
    EXPECT_TRUE(isShown("DengDai"));
    const auto entered = practice.requests<msg::c10102>();
    ASSERT_EQ(entered.size(), 1u);
    EXPECT_EQ(entered[0].rid(), rid);
    EXPECT_EQ(practice.requests<msg::c10200>().size(), 1u);
    run(1);
    EXPECT_EQ(game.requested, 1);
    login().isReceive10300Data = true;
    run(1.1);
    EXPECT_FALSE(isShown("DengDai"));

    // It lets the account in no more.
    practice.answerOnce("c10100", "s10100 { msg: '此账号已被封禁' }");
    practice.cut();
    run(5);
    EXPECT_EQ(asked(), "此账号已被封禁");
    press("ButtonOnlyYes");
    EXPECT_EQ(scene(), "StartScene");
}

// Three attempts are made before the player is asked. The time depends on where they get stuck:
// refused connections take 6 seconds in all, a missing scene 18, and a silent server 75.
TEST_F(Client, EachReconnectionEndsInTheGameOrInTheOfflineWindow) {
    start();
    enterAs("悟空");
    struct {
        const char *what, *request, *answer;  // that the server gives to three attempts
        double seconds;  // until the player is asked
        std::string says;
    } const cases[] = {
        {"no connection", "", "", 6, "仙友，您的网络有波动，请重新连接哦！"},
        {"the role is not taken back", "c10102", "s10102 { msg: '元神尚未归位' }", 6, "元神尚未归位"},
        {"no scene", "c10200", "", 18, "仙友，您的网络有波动，请重新连接哦！"},
        {"no answer", "c10102", "", 75, "仙友，您的网络有波动，请重新连接哦！"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        // A row without a request means that no connection is made at all. In that case no login
        // may arrive, in the others there must be three.
        practice.refuse = !*c.request;
        for (int i = 0; i < 3 && *c.request; ++i) practice.answerOnce(c.request, c.answer);
        requests<msg::c10100>();
        practice.cut();
        // The check stands half a second on each side of the given time, so the offline window may
        // come neither early nor late.
        run(c.seconds - 0.5);
        EXPECT_TRUE(isShown("DengDai"));
        EXPECT_FALSE(isShown("DuanXian"));
        run(1);
        EXPECT_FALSE(isShown("DengDai"));
        EXPECT_EQ(text("Text_Msg"), c.says);
        EXPECT_EQ(requests<msg::c10100>().size(), practice.refuse ? 0u : 3u);

        practice.refuse = false;
        press("ButtonReLogin");
        login().isReceive10300Data = true;
        run(1);
        EXPECT_FALSE(isShown("DuanXian") || isShown("DengDai") || login().isOffline());
    }
    practice.refuse = true;
    practice.cut();
    run(2);  // the server starts again
    practice.refuse = false;
    // The server is back before the three attempts are used up, so the game goes on without asking
    // the player.
    run(1.5);
    login().isReceive10300Data = true;
    run(1);
    EXPECT_FALSE(isShown("DuanXian") || isShown("DengDai") || login().isOffline());

    practice.refuse = true;
    practice.cut();
    run(6.5);
    press("ButtonReLogin");
    run(6.5);
    // Pressed while the server still refuses, the button leads to a further round that fails, and
    // a toast says so.
    EXPECT_EQ(Message::last(), "一键重连失败，请检查网络状况");
}

TEST_F(Client, TapsTwiceAndLateAnswersAskNothingTwice) {
    start();
    const auto tapTwice = [&](const char* name) {
        // Taps at once, shortly after and after the answer may have come. A button that has gone
        // by then is passed over, as the window may have been closed by the first tap.
        for (double pause : {0.0, 0.05, 0.5}) {
            if (isShown(name)) shown(name).tap();
            run(pause);
        }
    };
    autoconfig::RESVERSION = 0;  // no look for patches comes between
    tapTwice("Button_Enter");
    EXPECT_EQ(requests<msg::c10100>().size(), 1u);
    tapTwice("ButtonCreate");
    EXPECT_EQ(requests<msg::c10101>().size(), 1u);
    EXPECT_EQ(requests<msg::c10102>().size(), 1u);
    EXPECT_EQ(scene(), "MainScene");

    const int64_t rid = RoleController::getInstance().rid;
    // These answers belong to no open request. They must neither change the role, though one names
    // rid 99, nor start another entry.
    push("s10101 { code: 1 rid: 99 srv_id: '1' } s10102 { code: 1 } s10102 { msg: '请稍后' }");
    run(4);
    EXPECT_TRUE(requests<msg::c10102>().empty());
    EXPECT_EQ(RoleController::getInstance().rid, rid);

    login().backLogin();
    run(0.5);
    tapTwice("Button_Enter");
    tapTwice("ButtonEnter");
    EXPECT_EQ(requests<msg::c10102>().size(), 1u);
    EXPECT_EQ(scene(), "MainScene");
}

TEST_F(Client, ARefusedLoginEndsThere) {
    start();
    practice.answerOnce("c10100", "s10100 { msg: '通关文牒有误' }");
    press("Button_Enter");
    press("ButtonOnlyYes");
    practice.cut();
    // Long enough for the reconnection to have run its course, had it been started: after a
    // refusal the lost connection is simply left alone.
    run(90);
    EXPECT_EQ(asked(), "");
    EXPECT_TRUE(isShown("Button_Enter"));
    EXPECT_EQ(requests<msg::c10100>().size(), 1u);
}

TEST_F(Client, WhoHasLeftTheRolesEntersWithNone) {
    start();
    msg::LoginRole role;
    role.set_srv_id("1");
    practice.accounts().add("wukong", role);
    press("Button_Enter");
    // The entry stays unanswered, so the role is still waiting to go in when the player steps back
    // to the server list. Leaving must drop that wish and the connection's upkeep with it.
    practice.answerOnce("c10102", "");
    press("ButtonEnter");
    press("ButtonBack");
    press("Button_Server");
    requests<msg::c10100>();
    run(60);
    EXPECT_TRUE(requests<msg::c10100>().empty());
    press("ButtonClose");
    EXPECT_TRUE(isShown("Button_Enter"));
    EXPECT_EQ(asked(), "");
}

TEST_F(Client, AShortLossKeepsTheTypedNameUnlessTheRoleIsThere) {
    start();
    press("Button_Enter");
    shown<TextField>("InputName").setText("齐天大圣");
    practice.cut();
    // Tapped without a connection: the request is lost, but the window and the name typed into it
    // are kept through the new login.
    shown("ButtonCreate").tap();
    run(0.5);
    EXPECT_EQ(shown<TextField>("InputName").text(), "齐天大圣");

    msg::LoginRole role;  // the answer was lost
    role.set_srv_id("1");
    role.set_name("齐天大圣");
    // Puts the role on the server as if it had been created there. The next login brings it along,
    // so the window for an existing role takes the place of the name field.
    practice.accounts().add("wukong", role);
    practice.cut();
    run(0.5);
    EXPECT_EQ(text("Text_RoleName"), "齐天大圣");
}

TEST_F(Client, AServerThatHangsUpAtOnceIsNotAskedForEver) {
    start();
    // Both logins are met with silence and a cut. One retry is made without a word, and the second
    // loss brings the message.
    for (int i = 0; i < 2; ++i) practice.answerOnce("c10100", "");
    press("Button_Enter");
    practice.cut();
    run(0.1);
    EXPECT_EQ(asked(), "");
    practice.cut();
    run(0.5);
    EXPECT_EQ(asked(), "登录服务器失败,请确认后重连!");
    press("ButtonOnlyYes");
    press("ButtonCreate");
    ASSERT_EQ(scene(), "MainScene");

    // Here the login itself succeeds each time, but the role's entry gets no answer before the
    // next cut. Four such rounds must lead to the offline window, although a connection was made
    // in each.
    for (int i = 0; i < 4; ++i) {
        practice.answerOnce("c10102", "");
        EXPECT_FALSE(isShown("DuanXian"));
        practice.cut();
        run(3.1);
    }
    EXPECT_TRUE(isShown("DuanXian"));
}

TEST_F(Start, WhoWasSentAwayIsNotBroughtBackByAScene) {
    enter(60);
    requests<msg::c10100>();
    // Both messages come in one push, so the scene arrives after the notice. It must not count as
    // a return to the game, or the cut would start a reconnection.
    push("s10206 { offline_code: 1 msg: '你的账号在别处登录' } s10300 { bid: 10501 x: 40 y: 40 }");
    practice.cut();
    run(10);
    EXPECT_EQ(asked(), "你的账号在别处登录");
    EXPECT_TRUE(requests<msg::c10100>().empty());
    EXPECT_TRUE(LoginController::getInstance().isOffline());
}

TEST_F(Start, TheOpeningRequestsStayDueUntilTheyAreSent) {
    start();
    createRole("悟空");
    ASSERT_EQ(scene(), "MainScene");
    practice.cut();
    run(0.3);
    practice.refuse = true;
    practice.cut();
    run(2);
    practice.refuse = false;
    // Empties the record, so that the count below holds only what is sent after the server accepts
    // connections again. The two cuts came before the opening requests were through, and they must
    // follow once.
    requests<msg::c12801>();
    run(5);
    EXPECT_EQ(requests<msg::c12801>().size(), 1u);
    EXPECT_FALSE(LoginController::getInstance().isOffline());
}

TEST_F(Client, WhoWasSentAwayEntersAnotherServerWithAnotherRole) {
    start();
    enterAs("悟空");
    const int64_t first = RoleController::getInstance().rid;
    practice.push("s10206 { offline_code: 1 msg: '你的账号在别处登录' }");
    run(0.1);
    practice.cut();
    run(0.5);
    EXPECT_EQ(asked(), "你的账号在别处登录");
    practice.requests<msg::c10102>();
    press("ButtonOnlyYes");
    run(1);
    EXPECT_EQ(App::CURRENT_SCENE_NAME(), "StartScene");
    // The server id of the former role is cleared, so that the next entry cannot be taken for a
    // reconnection of that role.
    EXPECT_TRUE(RoleController::getInstance().srv_id.empty());

    press("Button_Server");
    shown<ListView>("ListGroups").item(1)->tap();
    run(0.1);
    // The second server in the grid is chosen, which the entry request below confirms with the id
    // "2" and a different role.
    shown("GridServers").children()[1]->tap();
    run(0.1);
    enterAs("八戒");
    const auto entered = practice.requests<msg::c10102>();
    ASSERT_EQ(entered.size(), 1u);
    EXPECT_EQ(entered[0].srv_id(), "2");
    EXPECT_NE(entered[0].rid(), first);
}

// --- The platform's SDK

// A phone that keeps what the game asks of it.
struct Phone : Device {
    // Static, because the game owns the device through a pointer and the tests read the record
    // without it. The record therefore outlives each phone, and Sdk clears it for each test.
    static inline std::vector<std::string> calls;
    static inline int restarts = 0;
    Platform platform() const override { return Platform::Android; }
    void restart() override { ++restarts; }
    bool call(const std::string&, const std::string& method, const std::vector<std::string>& args, std::string& result) override {
        // Keeps the method and its first argument, parted by a blank; further arguments are
        // dropped. The payment test cuts the JSON out of such an entry.
        calls.push_back(method + (args.empty() ? "" : " " + args[0]));
        result = method == "GetHeadingCode" ? "code7" : method == "CallGetInitStatus" ? "false" : "";
        return true;
    }
};

struct Sdk : Client {
    Sdk() {
        // The phone and the flag have to be in place before init(), which is meant to find both.
        // The destructor takes the phone away again, as it would otherwise stay for later tests.
        Device::use(std::make_unique<Phone>());
        Phone::calls.clear(), Phone::restarts = 0;
        autoconfig::PLATSDK = true;
        SDKInterface::init();
    }
    ~Sdk() override { Device::use({}); }
    static void raise(const char* event, const char* text) { EventManager::dispatchSystem(event, {"", text}); }
};

// The event's text is split at blanks into kind, code, message and account. That is why "no money
// left" arrives as "no". A text that is too short is reported as error -1 and an unknown kind not
// at all, and in both cases the waiting callback stays.
TEST_F(Sdk, EventsOfThePhoneAnswerTheSignIn) {
    struct {
        const char* text;
        std::string heard;  // "state account errorCode errorMsg"
        bool forgotten;  // the next event finds nobody waiting
    } const cases[] = {
        {"1 0 ok union42", "0 union42  ", true},
        {"1 0 ok", "0   ", true},
        {"3 17 no money left", "1  17 no", true},
        {"1 0", "1  -1 登录返回参数异常", false},
        {"9 0 ok x", "", false},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.text);
        std::vector<std::string> heard;
        SDKInterface::callLogin("", [&](const SDKLogin& login) {
            heard.push_back(fmt::format("{} {} {} {}", login.state, login.account, login.errorCode, login.errorMsg));
        });
        raise("PLAT_LOGIN_EVENT", c.text);
        EXPECT_EQ(heard.empty() ? "" : heard[0], c.heard);
        const size_t before = heard.size();
        // A second, proper event shows whether somebody is still waiting. It also uses up a
        // callback that was left, which matters because that one refers to heard, and heard ends
        // with this round.
        raise("PLAT_LOGIN_EVENT", "1 0 ok again");
        EXPECT_EQ(heard.size() == before, c.forgotten);
    }
    raise("PLAT_LOGIN_EVENT", "2 0 again");
    EXPECT_EQ(Phone::restarts, 1);

    int ready = 0;
    SDKInterface::setSDKInitCallback([&] { ++ready; });
    raise("PLAT_INIT_SUCC_EVENT", "0 key9");
    raise("PLAT_INIT_SUCC_EVENT", "0 key9");
    // The callback is for the first event only; the key is the second word of the text.
    EXPECT_EQ(ready, 1);
    EXPECT_EQ(SDKInterface::vertify_key, "key9");
    EXPECT_FALSE(GM::isCheckingVersion());  // a review is an affair of the other kind of phone
}

TEST_F(Sdk, APaymentIsSignedOrderedAndHandedToTheSdkInHundredths) {
    RoleController& role = RoleController::getInstance();
    role.setRoleInfo(7, "1");
    role.roleBaseVo.lev = 85;
    role.roleBaseVo.name = "悟空";
    UserDefault::set("ChooseServerID", "1");
    // At the finest level the call itself is in the log; the check below makes sure that the
    // ticket is not, even then.
    Logger::setLevel(Logger::Debug);
    int answered = 0;
    SDKInterface::callPay({.count = 6, .ext = "2"}, [&] { ++answered; });
    run(0.1);
    EXPECT_EQ(answered, 1);
    // ASSERT, since the next line cuts off the eight characters of "CallPay " and makes sense only
    // for such an entry.
    ASSERT_TRUE(Phone::calls.back().starts_with("CallPay "));
    const Value order = Value::parseJson(Phone::calls.back().substr(8));
    // The count of 6 is handed over in hundredths as 600. The four joined texts below end in
    // "852": level 85 and the ext "2".
    EXPECT_EQ(order["amount"].toInt(), 600);
    EXPECT_EQ(order["goodName"].text() + order["roleName"].text() + order["rolelevel"].text() + order["ext"].text(), "元宝悟空852");
    EXPECT_GT(logged("CallPay"), 0);
    EXPECT_EQ(logged(autoconfig::PAY_TICKET), 0);

    SDKInterface::callSaveRoleInfo({.type = 3});
    const Value report = Value::parseJson(Phone::calls.back().substr(17));
    EXPECT_EQ(report["type"].toInt(), 3);
    // A report of type 3 carries zeros in these fields even though a role with name and level has
    // been set above.
    for (const char* field : {"rid", "serverId", "sex", "level", "roleName", "regTime"}) EXPECT_EQ(report[field].text(), "0") << field;

    const size_t calls = Phone::calls.size();
    autoconfig::PLATSDK = false;
    SDKInterface::callPay({.count = 6});
    SDKInterface::callSaveRoleInfo({.type = 3});
    // With PLATSDK off, neither a payment nor a report reaches the phone.
    EXPECT_EQ(Phone::calls.size(), calls);
}

}  // namespace
