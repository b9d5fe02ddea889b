// The game without its world, in one process and in given time: a role that plays on a practice server, all that the
// features ask for when the game opens, and a main screen to open windows over. For tests and for pictures of windows.
//
//     LocalGame game(SOURCE_DIR "/res");
//     UIManager::loadUILayer(308);
//     game.run(1);
#pragma once

#include <string>

#include "practice/Practice.h"

class LocalGame : public Owner {
public:
    explicit LocalGame(const std::string& resources, int width = 1280, int lev = 1);
    ~LocalGame() override;

    void run(double seconds = 0.1);

    Practice practice;
    int64_t rid = 0;                                         // the role's, on server "1"
    Practice::Player& player() { return *practice.players().at(0); }
};
