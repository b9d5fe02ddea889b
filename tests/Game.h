// A role in the game without the world around it: the client's controllers, a main screen for its windows, and a
// practice server that answers them, all in given time.
#pragma once

#include <cmath>
#include <string>
#include <vector>

#include <gtest/gtest.h>

#include "core/network/Neter.h"
#include "core/pop/MainUI.h"
#include "core/system/Session.h"
#include "core/system/TimerTool.h"
#include "core/system/UIManager.h"
#include "engine/base/Clock.h"
#include "engine/base/Format.h"
#include "engine/host/Files.h"
#include "engine/node/Stage.h"
#include "login.pb.h"
#include "practice/LocalLink.h"

class Game : public testing::Test, public Owner {
protected:
    Practice practice;
    int64_t rid = 0;

    explicit Game(int width = 1280) {
        Clock::useManual(1'530'000'000);
        Files::setSearchPaths({SOURCE_DIR "/res"});
        Link::use([this] { return std::make_unique<LocalLink>(practice); });
        EXPECT_TRUE(Stage::open({width, 720}));
        Session::restart();
        Stage::setScene(std::make_unique<Node>());
        Stage::scene()->make<MainUI>()->initMainUI = true;
        enter();
    }
    ~Game() override {
        Neter::close();
        Session::restart();
        Stage::close();
        Link::use({});
        Clock::useDevice();
    }

    void run(double seconds = 0.1) {
        for (int steps = static_cast<int>(std::lround(seconds * 60)); steps > 0; --steps) {
            Clock::advance(1 / 60.0);
            practice.step(1 / 60.0);
            Neter::step();
            TimerTool::step(1 / 60.0);
            Stage::step(1 / 60.0);
            Stage::endFrame();
        }
    }
    // What the server tells by itself: "s10225 { world_lev: 80 }".
    void push(std::string_view messages) {
        practice.push(messages);
        run();
    }

    // The control of that name that the player sees; a test goes on with a control that nobody sees when there is none.
    template <class T = Node>
    T& shown(std::string_view name) {
        T* found = Stage::scene()->find<T>(name);
        EXPECT_TRUE(found && found->isShown()) << name;
        static T none;
        return found ? *found : none;
    }
    std::string text(std::string_view label) { return shown<Label>(label).text(); }
    void tap(std::string_view name) {
        shown(name).tap();
        run();
    }

private:
    void enter() {
        Neter::connect(*this, "", 0, "", [](bool) {}, "mobile_game_client-----");
        run();
        msg::c10100 login;
        const std::string key = practice.server("1")["server_key"].text();
        for (const auto& [number, value] : {std::pair<int, std::string>{1, "wukong"}, {3, md5Text("wukong" + key)}, {6, "1"}}) {
            auto* argument = login.add_login_args();
            argument->set_key(number);
            argument->set_val(value);
        }
        Neter::send(login);
        msg::c10101 role;
        role.set_name("悟空");
        role.set_sex(1);
        role.set_career(1);
        role.set_realm(1);
        Neter::send(role);
        run();
        const auto roles = practice.accounts().roles("wukong", "1");
        ASSERT_EQ(roles.size(), 1u);
        rid = roles[0]->rid();
        msg::c10102 chosen;
        chosen.set_rid(rid);
        chosen.set_srv_id("1");
        Neter::send(chosen);
        run();
    }
};
