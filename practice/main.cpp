// The practice server as a program: practice-server [--game-port N] [--web-port N] [--res DIR]
// It keeps roles, and looks for patches, in var/practice/.
#include <cstdio>
#include <ctime>
#include <filesystem>
#include <string>

#include "engine/base/Format.h"
#include "engine/host/Files.h"
#include "practice/Sockets.h"

int main(int count, char** words) try {
    int gamePort = 9100, webPort = 9180;
    // Two levels above the folder's file: from /a/practice/server.json this gives /a, where res
    // and var/practice are looked for.
    const std::filesystem::path home = std::filesystem::path(Practice::file("server.json")).parent_path().parent_path();
    std::string resources = (home / "res").string();
    // Options come in pairs. A last one without a value gets an empty string, which no branch
    // accepts, so the usage is printed.
    for (int i = 1; i < count; i += 2) {
        const std::string option = words[i], value = i + 1 < count ? words[i + 1] : "";
        // Parsed for each option, even --res; text that is no number gives -1 and fails the range
        // checks of the two ports.
        const auto port = static_cast<int>(parseWhole(value, -1));
        if (option == "--game-port" && port >= 0 && port < 65536) gamePort = port;
        else if (option == "--web-port" && port >= 0 && port < 65536) webPort = port;
        else if (option == "--res" && std::filesystem::is_directory(value)) resources = std::filesystem::absolute(value).string();
        else {
            std::fprintf(stderr, "usage: %s [--game-port N] [--web-port N] [--res DIR]\n", words[0]);
            return 2;
        }
    }
    // Added once after all options are read, so the last --res counts.
    Files::addSearchPath(resources + "/");

    const std::string kept = (home / "var/practice").string();
    Practice practice({.store = kept + "/roles.json", .time = std::time(nullptr), .seed = static_cast<uint64_t>(std::time(nullptr)), .patches = kept + "/patches"});
    Sockets sockets(practice, gamePort, webPort);
    sockets.stopOnSignals();
    std::printf("practice server: game 127.0.0.1:%d, web http://127.0.0.1:%d\n", practice.gamePort, practice.webPort);
    // run() keeps the program busy from here, and output to a pipe would otherwise wait in the
    // buffer.
    std::fflush(stdout);
    sockets.run();
} catch (const std::exception& fault) {
    std::fprintf(stderr, "practice server: %s\n", fault.what());
    return 1;
}
