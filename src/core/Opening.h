// What the features do when the game's main screen stands: controllers start, then the opening requests go out. A feature
// takes its places with a line each at the end of its .cpp file, and names the arguments:
//
//     OPENING(RoleController, init)
//     OPENING(TeamController, c11211, 0, 0, 2, 0)
//
// Several lines for one place run one after the other. After a lost connection they run again, as answers and news may have got
// lost. Opening.cpp lists the places whose order matters, and what is asked for only once. The others come last, by name.
#pragma once

#include <functional>
#include <string_view>

class Opening {
public:
    static void initControllers();  // also after a reconnection that finds the role still unknown
    static void requestServerData();
    static void requestForRole();  // once the role's records are there
    static void reconnectRequest();

    static bool define(std::string_view place, std::function<void()> call);
};

#define OPENING(Name, method, ...) OPENING_LINE(__COUNTER__, Name, method, __VA_ARGS__)
#define OPENING_LINE(number, ...) OPENING_CALL(number, __VA_ARGS__)
#define OPENING_CALL(number, Name, method, ...)                           \
    [[maybe_unused]] static const bool opening##number = Opening::define( \
        #Name "." #method, [] { Name::getInstance().method(__VA_ARGS__); });
