// A test of what the player sees and does in the running game, against the practice server.
#pragma once

#include <string>

#include <gtest/gtest.h>

#include "core/system/UIManager.h"
#include "engine/node/Stage.h"
#include "practice/LocalGame.h"

class Game : public testing::Test, public LocalGame {
protected:
    explicit Game(int lev = 1) : LocalGame(SOURCE_DIR "/res", 1280, lev) {}

    // What the server tells by itself: "s10225 { world_lev: 80 }".
    void push(std::string_view messages) {
        practice.push(messages);
        run();
    }

    // The control of that name, which the player must see. Without one the test goes on with a control that nobody sees.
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
};
