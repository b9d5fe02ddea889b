// The whole client without a display, in given time, with a practice server in the same process and a writable
// folder of its own. For tests and for pictures of windows.
//
//     LocalGame game(SOURCE_DIR "/res");
//     game.enter(100);
//     UIManager::loadUILayer(308);
//     game.run(1);
#pragma once

#include <string>

#include "practice/Practice.h"

class LocalGame : public Owner {
public:
    explicit LocalGame(const std::string& resources, int width = 1280);  // an empty scene
    ~LocalGame() override;

    void enter(int lev = 1);  // into the main scene, with a role of that level
    void comeBack(double seconds);  // leaves the game, and is in it again after that time
    static constexpr double kStep = 1 / 60.0;
    void run(double seconds = 0.1);

    const std::string folder;  // all of it; "/client" below is what the game writes
    Practice practice{{.patches = folder + "/patches", .isBusy = true}};
    int64_t rid = 0;  // of the role that entered, on server "1"
    Practice::Player& player() {  // as the server knows it
        Practice::Player* own = practice.player(rid);
        return own ? *own : *practice.players().at(0);  // a test may have created the role on the screen
    }

    // What stands here goes before the resources that ship: "config/buff.json".
    void write(const std::string& path, std::string_view text);
    void table(const std::string& name, std::string_view json) { write("config/" + name + ".json", json); }

private:
    void logIn();
};
