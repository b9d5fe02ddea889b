/*
 * Puts client and practice server into one process and moves both by a clock that advances only in
 * run. The constructor sets clock, files and link before it opens the stage, adds the account
 * before it logs in, and calls run between the steps so that messages get across. The destructor
 * closes the connection first, while the server it talks to still exists.
 */
#include "practice/LocalGame.h"

#include <cmath>

#include "core/Opening.h"
#include "core/network/Neter.h"
#include "core/pop/MainUI.h"
#include "ctrl/RoleController.h"
#include "engine/base/Clock.h"
#include "engine/host/Files.h"
#include "engine/node/Stage.h"
#include "practice/LocalLink.h"

namespace {

constexpr const char* kAccount = "wukong";
constexpr double kStep = 1 / 60.0;

}  // namespace

LocalGame::LocalGame(const std::string& resources, int width, int lev) {
    Clock::useManual(1'530'000'000);
    Files::setSearchPaths({resources});
    Link::use([this] { return std::make_unique<LocalLink>(practice); });
    if (!Stage::open({width, 720})) throw std::runtime_error("no screen");
    Session::restart();
    Stage::setScene(std::make_unique<Node>());
    Stage::scene()->make<MainUI>()->initMainUI = true;

    msg::LoginRole role;
    role.set_srv_id("1");
    role.set_name("悟空");
    role.set_sex(1);
    role.set_career(1);
    role.set_realm(1);
    role.set_lev(lev);
    rid = practice.accounts().add(kAccount, role).rid();

    Neter::connect(*this, "", 0, "", [](bool) {}, "mobile_game_client-----");
    run();
    msg::c10100 login;
    const std::string key = practice.server("1")["server_key"].text();
    // The signature is the hash of account and server key, the key being read from the same server
    // that receives the login.
    for (const auto& [number, value] : {std::pair<int, std::string>{1, kAccount}, {3, md5Text(kAccount + key)}, {6, "1"}}) {
        auto* argument = login.add_login_args();
        argument->set_key(number);
        argument->set_val(value);
    }
    Neter::send(login);
    msg::c10102 chosen;
    chosen.set_rid(rid);
    chosen.set_srv_id("1");
    Neter::send(chosen);
    run();

    RoleController::getInstance().init();
    Opening::requestServerData();
    run();
}

LocalGame::~LocalGame() {
    Neter::close();
    Session::restart();
    Stage::close();
    // The link's maker holds a pointer to this object, so it must not outlive it.
    Link::use({});
    Clock::useDevice();
}

void LocalGame::run(double seconds) {
    // Rounded, because 0.1 / kStep may fall just short of 6 and would be cut to 5 steps. Less than
    // half a step runs nothing.
    for (int steps = static_cast<int>(std::lround(seconds / kStep)); steps > 0; --steps) {
        Clock::advance(kStep);
        practice.step(kStep);
        Neter::step();
        TimerTool::step(kStep);
        Stage::step(kStep);
        Stage::endFrame();
    }
}
