/*
 * Runs client and practice server together on a manual clock. The constructor replaces global
 * services (files, settings, clock, web, link) before it opens the stage, and the destructor takes
 * the replacements out again, so two games can't live side by side. enter() creates a role and
 * logs in; afterwards run() moves clock, server and client forward in equal steps.
 */
#include "practice/server/LocalGame.h"

#include <cmath>
#include <cstdlib>
#include <filesystem>

#include "core/Controller.h"
#include "core/network/Neter.h"
#include "core/patch/ServerInfo.h"
#include "core/system/App.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "ctrl/start/LoginController.h"
#include "engine/base/Clock.h"
#include "engine/base/Logger.h"
#include "engine/host/Files.h"
#include "engine/host/UserDefault.h"
#include "engine/host/Web.h"
#include "engine/node/Stage.h"
#include "engine/ui/Layout.h"
#include "practice/server/LocalLink.h"
#include "practice/server/LocalWeb.h"
#include "scenes/MainScene.h"

namespace {

constexpr const char* kAccount = "wukong";
constexpr double kPatience = 20;  // seconds until the main scene must stand

std::string newFolder() {
    std::string folder = (std::filesystem::temp_directory_path() / "journey-XXXXXX").string();
    // mkdtemp() writes the real name over the six X in place, so the string returned is the folder
    // made.
    if (!mkdtemp(folder.data())) throw std::runtime_error("no folder for the game");
    return folder;
}

}  // namespace

LocalGame::LocalGame(const std::string& resources, int width) : folder(newFolder()) {
    // The last argument 0 leaves a value alone that the environment already has.
    setenv("SDL_AUDIODRIVER", "dummy", 0);
    setenv("JOURNEY_LOGGER_LEVEL", "2", 0);  // warnings and errors, whatever autoconfig.json says
    Logger::setLevel(Logger::Warn);
    Files::setWritablePath(folder + "/client");
    Files::setSearchPaths({folder + "/res", resources});
    UserDefault::reload();
    UserDefault::set("Account", kAccount);
    reloadConfig();
    // Fixed time and fixed seed make runs repeatable. The number is 08:00 UTC, thus 16:00 at
    // UTC+8.
    Clock::useManual(1'530'000'000);  // four in the afternoon
    Random::seed(1);
    Web::use(std::make_unique<LocalWeb>(practice));
    Link::use([this] { return std::make_unique<LocalLink>(practice); });
    if (!Stage::open({width, 720})) throw std::runtime_error("no screen");
    Session::restart();
    ServerInfo::openDays = INT_MAX;
    GM::init();
    App::define("EmptyScene", [] { return std::make_unique<Node>(); });
    App::EnterScene("EmptyScene");
}

LocalGame::~LocalGame() {
    endLife();  // who waits on its behalf hears nothing of the end
    Neter::close();
    Stage::setScene(nullptr);
    Session::restart();
    Stage::close();
    // Both factories refer to practice, which is destroyed after this body, so they must go first.
    Link::use({});
    Web::use({});
    Files::setSearchPaths({Files::searchPaths().back()});
    Files::remove(folder);
    reloadConfig();
    Layout::reload();
    Logger::setLevel(Logger::Debug);
    Clock::useDevice();
}

void LocalGame::enter(int lev) {
    msg::LoginRole role;
    role.set_srv_id("1");
    role.set_name("悟空");
    role.set_sex(1);
    role.set_career(1);
    role.set_realm(1);
    role.set_lev(lev);
    rid = practice.accounts().add(kAccount, role).rid();
    logIn();
}

void LocalGame::comeBack(double seconds) {
    GM::restartGame();
    run();
    // Server and clock jump in one go, without App::step(), so the client doesn't live through the
    // time away.
    practice.step(seconds);
    Clock::advance(seconds);
    logIn();
}

void LocalGame::logIn() {
    Controller::preloadRequires();
    ServerInfo::read(practice.answer("GET", "/servers", "").body);
    LoginController& login = LoginController::getInstance();
    login.login(kAccount, ServerInfo::all_srvs.at(0));
    run();
    login.c10102(rid, "1");
    const auto isThere = [] { return GetMainScene() && GetMainScene()->isInited() && !GetMainScene()->isLoading(); };
    // Each round is 0.1 seconds of game time, so it gives up after about 200 rounds.
    for (double waited = 0; !isThere() && waited < kPatience; waited += 0.1) run();
    if (!isThere()) throw std::runtime_error("the main scene does not come");
}

void LocalGame::run(double seconds) {
    // Rounded because 0.1 / (1/60) may come out just below 6. Less than half a step does nothing.
    for (int steps = static_cast<int>(std::lround(seconds / kStep)); steps > 0; --steps) {
        Clock::advance(kStep);
        practice.step(kStep);
        App::step();
    }
}

void LocalGame::write(const std::string& path, std::string_view text) {
    if (!Files::write(folder + "/res/" + path, text)) throw std::runtime_error(path + " can't be written");
    reloadConfig();
}
