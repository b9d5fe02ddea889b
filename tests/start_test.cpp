// From the program's start to the entry into the game.
#include <filesystem>
#include <thread>

#include <gmock/gmock.h>

#include "core/network/Neter.h"
#include "core/system/Backdoor.h"
#include "core/system/GlobalManager.h"
#include "core/system/PatchUpdate.h"
#include "core/system/autoconfig.h"
#include "core/Controller.h"
#include "engine/base/Clock.h"
#include "engine/base/Logger.h"
#include "engine/host/Files.h"
#include "engine/host/Steps.h"
#include "engine/host/UserDefault.h"
#include "engine/host/Web.h"
#include "practice/PatchSet.h"
#include "practice/Sockets.h"

using testing::Contains;
using testing::HasSubstr;
using testing::Not;

namespace {

// A device of its own: an empty writable folder in front of what the game ships with.
struct Start : testing::Test, Owner {
    std::string folder = (std::filesystem::temp_directory_path() / "start-test-XXXXXX").string();
    std::vector<std::string> search = Files::searchPaths();

    Start() {
        EXPECT_TRUE(mkdtemp(folder.data()));
        Files::setWritablePath(folder + "/client");
        Files::setSearchPaths({folder + "/shipped", SOURCE_DIR "/res"});
        UserDefault::reload();
        Clock::useManual(1'530'000'000);
        autoconfig::load();
        autoconfig::LOGGER_LEVEL = 1;
        Logger::setLevel(1);
    }
    ~Start() override {
        Files::setSearchPaths(search);
        Files::remove(folder);
        Clock::useDevice();
    }
    void ship(const std::string& path, const std::string& text) { EXPECT_TRUE(Files::write(folder + "/shipped/" + path, text)); }
};

// --- Configuration

TEST_F(Start, SettingsComeFromTheBuildThenTheBrandingThenTheDevice) {
    struct {
        const char *build, *branding, *device;
        bool sdk;
        const char* title;
    } const cases[] = {
        {R"({"PLATSDK": false, "GAME_NAME": "A"})", nullptr, "", false, "A"},
        {R"({"PLATSDK": true, "GAME_NAME": "A"})", R"({"PLATSDK": false})", "", false, "A"},
        {R"({"PLATSDK": false})", R"({"PLATSDK": false, "GAME_NAME": "B"})", "OPEN", true, "B"},
        {R"({"PLATSDK": true})", R"({"PLATSDK": false, "GAME_NAME": "C"})", "CLOSED", false, "C"},
        {R"({"PLATSDK": true, "GAME_NAME": "D"})", R"({"PLATSDK": fal)", "", true, "D"},       // half a file changes nothing
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.build);
        ship("autoconfig.json", c.build);
        ship("backdoor/game_config.json", c.branding ? c.branding : "{}");
        UserDefault::set("PLATSDK", c.device);
        Controller::reloadUpdatedRequires();
        EXPECT_EQ(autoconfig::PLATSDK, c.sdk);
        EXPECT_EQ(autoconfig::GAME_NAME, c.title);
    }
    EXPECT_FALSE(Backdoor::getHideNotice());
    ship("backdoor/game_config.json", R"({"HIDE_LEFT_TOP": true, "VERSION_CONTENT": "1.0", "MAIN_ICON_COLOR": [255, 300, 0]})");
    Backdoor::loadConfig();
    EXPECT_TRUE(Backdoor::getHideNotice());
    EXPECT_EQ(Backdoor::getVersionContent(), "1.0");
    EXPECT_EQ(Backdoor::getMainIconColor(), (Color{255, 255, 0}));
}

// --- Patches

// A patch service on the loopback address, and a client of version 1250 that asks it.
struct Patches : Start {
    std::string served = folder + "/served";
    PatchSet set{served};
    Practice practice{{.patches = served}};
    std::vector<std::string> lines;
    std::string end;                           // "current", "patched", or what the player is asked

    void check(int server = 0) {
        Sockets sockets(practice, 0, 0);
        std::thread thread([&] { sockets.run(); });
        EXPECT_TRUE(ServerInfo::read(practice.answer("GET", "/servers", "").body));
        PatchUpdate update({
            .status = [this](const std::string& line) { lines.push_back(line); },
            .current = [this] { end = "current"; },
            .fails = [this](const std::string& text) { end = text; },
            .patched = [this] { end = "patched"; },
        });
        PatchUpdate::setPaths(ServerInfo::all_srvs[server]);
        update.check(ServerInfo::all_srvs[server]);
        const auto over = [&] { return !end.empty() || lines.back().find("失败") != std::string::npos; };
        for (int i = 0; i < 2000 && !over(); ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
            Web::step();
            Steps::run();
        }
        EXPECT_TRUE(over());
        sockets.stop();
        thread.join();
    }
    std::string patched(const std::string& file) { return Files::read(file).value_or("none"); }
};

TEST_F(Patches, AnOutdatedClientGetsWhatIsMissingAndIsCurrentAfterwards) {
    for (int version : {1249, 1251, 1252, 1260}) set.add(version, {{"Res/mark.txt", std::to_string(version)}, {fmt::format("Res/{}.txt", version), "x"}, {"Script/autoconfig.json", fmt::format(R"({{"RESVERSION": {}}})", version)}});
    set.newest(1252);
    practice.answerWebOnce("patch_1251.zip", {.status = 200, .body = "something else"});
    check();
    EXPECT_EQ(end, "patched");
    EXPECT_EQ(patched("mark.txt"), "1252");
    EXPECT_EQ(patched("1251.txt") + patched("1249.txt") + patched("1260.txt"), "xnonenone");
    EXPECT_THAT(lines, Contains("下载编号1251补丁包").Times(2));
    EXPECT_THAT(lines, Contains(HasSubstr("正在下载补丁 100.00%【")));
    EXPECT_FALSE(std::filesystem::exists(Files::writablePath() + "downloaded/patch_1252.zip"));

    end.clear(), lines.clear();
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

TEST_F(Patches, WhatCannotBeHadOrTrustedIsSaidAndChangesNothing) {
    const std::string noVersion = "获取版本信息异常！\n请确定网络连接正常。", noList = "获取更新信息失败，请稍后重试！";
    const WebAnswer page{.status = 200, .body = "<html>sign in</html>"}, gone{.status = 404};
    struct {
        const char* what;
        std::function<void()> serve;
        std::string end;
    } const cases[] = {
        {"a line end after the version", [&] { practice.answerWebOnce("version.info", {.status = 200, .body = "1250\r\n"}); }, "current"},
        {"two long answers", [&] { for (int i = 0; i < 2; ++i) practice.answerWebOnce("version.info", page); set.newest(1250); }, "current"},
        {"three long answers", [&] { for (int i = 0; i < 3; ++i) practice.answerWebOnce("version.info", page); }, noVersion},
        {"no version", [&] { practice.answerWebOnce("version.info", gone); }, noVersion},
        {"no number", [&] { practice.answerWebOnce("version.info", {.status = 200, .body = "12x"}); }, noVersion},
        {"no list", [&] { practice.answerWebOnce("patchs.list", gone); }, noList},
        {"a page for a list", [&] { practice.answerWebOnce("patchs.list", page); }, noList},
        {"an empty list", [&] { practice.answerWebOnce("patchs.list", {.status = 200, .body = "{files = {}}"}); }, noList},
        {"no archive", [&] { for (int i = 0; i < 3; ++i) practice.answerWebOnce("patch_1251", gone); }, "下载补丁包[1251]失败，请联系游戏管理员！"},
        {"longer than listed", [&] { set.damage(1251); }, "下载补丁包[1251]失败，请联系游戏管理员！"},
        {"not what was listed", [&] { for (int i = 0; i < 3; ++i) practice.answerWebOnce("patch_1251", {.status = 200, .body = "x"}); }, "检验补丁包[1251]失败，请联系游戏管理员！"},
        {"an archive that leaves its folder", [&] { set.add(1251, {{"Res/mark.txt", "new"}, {"../../../evil.txt", "x"}}); }, "检验补丁包[1251]失败，请联系游戏管理员！"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        set.add(1251, {{"Res/mark.txt", "new"}}).newest(1251);
        end.clear(), lines.clear();
        c.serve();
        check();
        EXPECT_EQ(end.empty() ? lines.back() : end, c.end);
        EXPECT_EQ(patched("mark.txt"), "none");
    }
    EXPECT_FALSE(std::filesystem::exists(folder + "/evil.txt"));
}

TEST(PatchUpdateText, SizesReadAsThePlayerKnowsThem) {
    EXPECT_EQ(PatchUpdate::sizeText(20000 << 10), "13.67MB");
    EXPECT_EQ(PatchUpdate::sizeText(2048 << 10), "2.00MB");
    EXPECT_EQ(PatchUpdate::sizeText(512 << 10), "512.00KB");
}

}  // namespace
