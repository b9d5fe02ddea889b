// Which controllers and managers are loaded, and when: those that are needed from the login on when the player
// enters a server, the rest with the main scene. A feature puts one line at the end of its .cpp file,
//
//     CONTROLLER(ShopController)
//
// Where the order matters, Controller.cpp lists its place. What is not listed comes with the main scene, last, by name.
#pragma once

#include <functional>
#include <string_view>

class Controller {
public:
    // Reads the configuration again that a patch can change: build settings, texts, branding.
    static void reloadUpdatedRequires();
    static void preloadRequires();
    static void delayLoadRequires();

    static bool define(std::string_view name, std::function<void()> load);
};

#define CONTROLLER(Name) [[maybe_unused]] static const bool controller##Name = Controller::define(#Name, [] { Name::getInstance(); });
