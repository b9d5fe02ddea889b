// Opens a practice server to other programs of this machine: one port for the game, one for the web.
#pragma once

#include <memory>

#include "practice/Practice.h"

class Sockets {
public:
    // Port 0 takes any free one. Throws std::runtime_error when a port is taken.
    Sockets(Practice& practice, int gamePort, int webPort);
    ~Sockets();
    void run();  // serves, and lets the time pass, until it is stopped
    void stop();  // from any thread
    void stopOnSignals();  // also when the program is asked to end

private:
    struct Inside;
    std::unique_ptr<Inside> inside_;
};
