// The running program: opens the screen, turns the steps, and starts again from the start screen.
#pragma once

#include <functional>
#include <memory>
#include <string>

class Node;

class App {
public:
    static constexpr double kStep = 1.0 / 60;

    // One step of the game: answers and messages that have arrived, timers, movements. Drawing is apart.
    static void step(double elapsed = kStep);
    static void run();  // until the player leaves; draws as often as the screen allows
    static void quit();
    static inline double timeScale = 1;  // for developers: the pace of timers and movements
    static double frameRate();  // that the device manages, up to one frame a step

    // The scenes, by name: "StartScene", "MainScene". They register themselves with SCENE in their .cpp file.
    static void EnterScene(const std::string& name);
    static const std::string& CURRENT_SCENE_NAME();
    static bool define(const std::string& name, std::function<std::unique_ptr<Node>()> maker);
    static bool isDefined(const std::string& name);

    static void restart();  // a new session, and the start scene
};

#define SCENE(Scene) \
    [[maybe_unused]] static const bool scene##Scene = App::define(#Scene, [] { return std::unique_ptr<Node>(std::make_unique<Scene>()); });
