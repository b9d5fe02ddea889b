// The harness of the tests: the whole client without a display, in given time, with a practice server inside. Every
// test has a client of its own: nothing is left of the one before.
//
//     TEST(Login, ARefusedNameIsSaid) {
//         Game game;
//         game.practice.answerOnce("c10101", "s10101 { msg: '名字已被使用' }");
//         game.createRole("悟空");
//         EXPECT_EQ(game.toast(), "名字已被使用");
//         EXPECT_EQ(game.scene(), "StartScene");
//     }
//
// Several tests of one feature share a fixture, and call all this without `game.`:
//
//     struct Shop : testing::Test, Game {
//         Shop() { enter(60); }
//     };
#pragma once

#include <string>
#include <vector>

#include <gtest/gtest.h>

#include "core/pop/UIManager.h"
#include "core/pop/WindowModules.h"
#include "engine/base/Logger.h"
#include "engine/node/Stage.h"
#include "practice/server/LocalGame.h"

class RoleRecord;

// Keeps the warnings and errors of the log, and shows them when the test fails.
class LogWatch {
public:
    LogWatch();
    ~LogWatch();  // fails the test for errors that it has not asked for
    // How many lines contain the text.
    long logged(std::string_view text);

private:
    struct Line {
        Logger::Level level;
        std::string text;
        bool isAskedFor = false;
    };
    std::vector<Line> lines_;
};

class Game : public LogWatch, public LocalGame {  // run, enter, player, table, practice: see there
public:
    explicit Game(int width = 1280);
    ~Game() { windowModules() = windows_; }

    // --- From the start screen on, as the player does it
    void start();
    void createRole(std::string_view name);  // and enter with it, where the server agrees

    // --- The server
    void push(std::string_view messages);  // "s10225 { world_lev: 80 }"
    template <class Request> std::vector<Request> requests() { return practice.requests<Request>(); }  // since the last call
    RoleRecord& record();  // what the server knows of the role (practice/RoleRecord.h)
    void hold(int bid, int64_t count);  // the role has so many of an item, and no more

    // --- What the player sees
    // The control of that name. One that is missing fails the test, which goes on with a control that nobody sees.
    template <class T = Node> T& shown(std::string_view name) {
        T* found = Stage::scene()->find<T>(name);
        EXPECT_TRUE(found && found->isShown()) << name;
        static T none;
        return found ? *found : none;
    }
    static bool isShown(std::string_view name);
    std::string text(std::string_view label) { return textOf(shown(label)); }  // without its markup
    static std::string textOf(const Node& label);
    // What is written in each row of a list: rows("ListView_ShuXing", {"Text_Name", "Text_Value"}) is {"气血 900", "防御 12"}.
    std::vector<std::string> rows(std::string_view list, std::initializer_list<const char*> labels);
    static std::string toast();
    static std::string asked();  // what the dialog in front says
    static const std::string& scene();
    static void savePicture(const std::string& file);  // as PNG, to look at

    // --- What the player does
    static void touch(Node& control);  // with a finger, where it stands: what lies above it is in the way
    void tap(std::string_view name);  // the same, and a moment passes
    void tapBeside();  // the window in front, which closes a small one
    template <class... More> void open(int uiId, More&&... args) {  // a window, as UIManager::loadUILayer does
        UIManager::loadUILayer(uiId, std::forward<More>(args)...);
        run(0.5);
    }

private:
    const std::map<std::string, UIer::Maker, std::less<>> windows_ = windowModules();  // a test may put others in their place
};
