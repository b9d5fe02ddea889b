// The practice server as a program: practice-server [--game-port N] [--web-port N] [--res DIR] [--keep DIR] [GAME...]
// It keeps roles, and looks for patches, in var/practice/ or the folder that --keep names. With the command of a
// game, it starts that as soon as it listens, tells it where, and ends with it.
#include <cerrno>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <filesystem>
#include <string>
#include <system_error>
#include <thread>

#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/base/Format.h"
#include "engine/host/Files.h"
#include "practice/server/Sockets.h"

namespace {

// Serves until the game ends, and returns its exit code.
int serveGame(Sockets& sockets, int webPort, char** command) {
    const std::string address = "127.0.0.1:" + std::to_string(webPort);
    setenv("JOURNEY_GATEWAY_HOST", address.c_str(), 0);  // unless the player has set another
    setenv("JOURNEY_CENTER_HOST", ("http://" + address).c_str(), 0);
    setenv("JOURNEY_PAY_DESK", ("http://" + address + "/pay").c_str(), 0);
    setenv("JOURNEY_VOICE_DESK", ("http://" + address + "/voice").c_str(), 0);
    const pid_t game = fork();
    if (game < 0) throw std::system_error(errno, std::generic_category(), "the game can't be started");
    if (game == 0) {
        prctl(PR_SET_PDEATHSIG, SIGTERM);  // it doesn't outlive a server that crashes
        execvp(command[0], command);
        std::perror(command[0]);
        _exit(127);
    }
    std::thread watch([&] {
        siginfo_t end{};
        waitid(P_PID, static_cast<id_t>(game), &end, WEXITED | WNOWAIT);
        sockets.stop();
    });
    sockets.run();
    kill(game, SIGTERM);  // the server may have been asked to end before it
    watch.join();
    int status = 0;
    waitpid(game, &status, 0);
    return WIFEXITED(status) ? WEXITSTATUS(status) : 128 + WTERMSIG(status);
}

}  // namespace

int main(int count, char** words) try {
    int gamePort = 9100, webPort = 9180;
    const std::filesystem::path home = std::filesystem::path(Practice::file("server.json")).parent_path().parent_path();
    std::string resources = (home / "res").string(), kept = (home / "var/practice").string();
    int i = 1;
    for (; i < count && words[i][0] == '-'; i += 2) {
        const std::string option = words[i], value = i + 1 < count ? words[i + 1] : "";
        const auto port = static_cast<int>(parseWhole(value, -1));
        if (option == "--game-port" && port >= 0 && port < 65536) gamePort = port;
        else if (option == "--web-port" && port >= 0 && port < 65536) webPort = port;
        else if (option == "--res" && std::filesystem::is_directory(value)) resources = std::filesystem::absolute(value).string();
        else if (option == "--keep" && !value.empty()) kept = std::filesystem::absolute(value).string();
        else {
            std::fprintf(stderr, "usage: %s [--game-port N] [--web-port N] [--res DIR] [--keep DIR] [GAME...]\n", words[0]);
            return 2;
        }
    }
    Files::addSearchPath(resources + "/");

    Practice practice(
        {.store = kept, .time = std::time(nullptr), .seed = static_cast<uint64_t>(std::time(nullptr)), .patches = kept + "/patches"});
    Sockets sockets(practice, gamePort, webPort);
    sockets.stopOnSignals();
    std::printf("practice server: game 127.0.0.1:%d, web http://127.0.0.1:%d\n", practice.gamePort, practice.webPort);
    std::fflush(stdout);
    if (i < count) return serveGame(sockets, practice.webPort, words + i);
    sockets.run();
} catch (const std::exception& fault) {
    std::fprintf(stderr, "practice server: %s\n", fault.what());
    return 1;
}
